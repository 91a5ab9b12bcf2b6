// Where a selection looks, and how a unit's geometry lies to it.
#pragma once
#include "kykernel/index/Box.h"

struct SpaceData::Region {
    Box box = {};                                       // what units' boxes must overlap
    Box frame = {};                                     // the rectangle, as toFrame turns L
    KtGeMatrix2d toFrame = {};                          // its translation is not used
    const std::vector<KtGePoint2d>* polygon = nullptr;  // in place of a rectangle

    // By two opposite corners; the angle turns its sides.
    static Region rectangle(double x1, double y1, double x2, double y2, double angle = 0);
    static Region inside(const std::vector<KtGePoint2d>& polygon);

    // Does a stroke or an outline of the unit touch it? Never when the unit is hidden.
    bool isMetBy(const stuGraphUnit& unit) const;
    // Do all points of the unit lie in it? Not when the unit is hidden.
    bool contains(const stuGraphUnit& unit) const;

private:
    bool holds(KtGePoint2d p) const;
    bool meets(KtGePoint2d a, KtGePoint2d b) const;
    KtGePoint2d inFrame(KtGePoint2d p) const;
};
