// A rectangle in L, and how units' boxes lie to it.
#pragma once
#include <algorithm>

#include "inc/SpaceData.h"

// What a unit paints: its box with what reaches beyond it. Units are filed, displayed and picked by it; selections ask
// for the box alone.
struct PaintedBox {
    std::uint32_t x1, y1, x2, y2;

    explicit PaintedBox(const SpaceData::stuGraphUnit& u) : PaintedBox(u, u.reach()) {}

private:
    PaintedBox(const SpaceData::stuGraphUnit& u, std::uint32_t reach)
        : x1(u.x1 - std::min(reach, u.x1)), y1(u.y1 - std::min(reach, u.y1)), x2(u.x2 + reach), y2(u.y2 + reach) {}
};

struct Box {
    double x1, y1, x2, y2;  // x1 <= x2, y1 <= y2

    static Box of(double x1, double y1, double x2, double y2) {
        SpaceData::ProcRegionCoord(x1, y1, x2, y2);
        return {x1, y1, x2, y2};
    }
    bool overlapsSquare() const { return SpaceData::RectIsCrossOrWithinSpace(x1, y1, x2, y2); }
    template <class Other>
    bool overlaps(const Other& u) const {
        return SpaceData::RegionIsCross(u.x1, u.y1, u.x2, u.y2, x1, y1, x2, y2);
    }
    bool touches(const SpaceData::stuGraphUnit& u) const {  // whose coordinates were truncated
        return u.x1 <= x2 && x1 < u.x2 + 1.0 && u.y1 <= y2 && y1 < u.y2 + 1.0;
    }
};
