// A rectangle in L, and how units' boxes lie to it.
#pragma once
#include "inc/SpaceData.h"

struct Box {
    double x1, y1, x2, y2;  // x1 <= x2, y1 <= y2

    static Box of(double x1, double y1, double x2, double y2) {
        SpaceData::ProcRegionCoord(x1, y1, x2, y2);
        return {x1, y1, x2, y2};
    }
    bool overlapsSquare() const { return SpaceData::RectIsCrossOrWithinSpace(x1, y1, x2, y2); }
    bool overlaps(const SpaceData::stuGraphUnit& u) const {
        return SpaceData::RegionIsCross(u.x1, u.y1, u.x2, u.y2, x1, y1, x2, y2);
    }
    bool touches(const SpaceData::stuGraphUnit& u) const {
        return u.x1 <= x2 && x1 <= u.x2 && u.y1 <= y2 && y1 <= u.y2;
    }
};
