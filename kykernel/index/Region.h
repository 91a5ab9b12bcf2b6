// Where a selection looks, and how a unit's geometry lies to it.
#pragma once
#include <cmath>

#include "kykernel/index/Box.h"

struct SpaceData::Region {
    Box box = {};                                       // what units' boxes must overlap
    Box frame = {};                                     // the rectangle, as toFrame turns L
    KtGeMatrix2d toFrame = {};                          // its translation is not used
    const std::vector<KtGePoint2d>* polygon = nullptr;  // in place of a rectangle

    // By two opposite corners; the angle turns its sides.
    static Region rectangle(double x1, double y1, double x2, double y2, double angle = 0);
    static Region turned(const Box& frame, const KtGeMatrix2d& toFrame);
    static Region inside(const std::vector<KtGePoint2d>& polygon);

    // Of a rectangle with turned sides: does the box overlap it, as far as these sides tell?
    template <class B>
    bool overlaps(const B& b) const {
        const KtGePoint2d middle = inFrame({(double(b.x1) + b.x2) / 2, (double(b.y1) + b.y2) / 2});
        const double w = double(b.x2) - b.x1, h = double(b.y2) - b.y1;
        const auto half = [&](int row) { return (std::abs(toFrame(row, 0)) * w + std::abs(toFrame(row, 1)) * h) / 2; };
        const double x = half(0), y = half(1);
        return middle.x - x < frame.x2 && middle.x + x > frame.x1 && middle.y - y < frame.y2 && middle.y + y > frame.y1;
    }

    // Does it show any of what the unit paints?
    bool shows(const stuGraphUnit& unit) const {
        const PaintedBox painted(unit);
        const bool isTurned = toFrame(0, 1) != 0;
        return box.overlaps(painted) && (!isTurned || overlaps(painted));
    }

    // Does a stroke or an outline of the unit touch it? Never when the unit is hidden.
    bool isMetBy(const stuGraphUnit& unit) const;
    // Do all points of the unit lie in it? Not when the unit is hidden, nor when it reaches beyond a side of the square
    // and the region doesn't. By entity, parts without a unit count, too.
    bool contains(const stuGraphUnit& unit, Scope scope = Scope::unit) const;

private:
    bool holds(KtGePoint2d p) const;
    bool meets(KtGePoint2d a, KtGePoint2d b) const;
    KtGePoint2d inFrame(KtGePoint2d p) const {
        return {toFrame(0, 0) * p.x + toFrame(0, 1) * p.y, toFrame(1, 0) * p.x + toFrame(1, 1) * p.y};
    }
};
