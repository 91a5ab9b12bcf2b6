// An index with units that tests know by their values.
#pragma once
#include <gmock/gmock.h>

#include <memory>

#include "inc/KernelType.h"
#include "inc/KyViewData.h"
#include "inc/SpaceDataForGet.h"

using Unit = SpaceData::stuGraphUnit;
using Ids = std::vector<std::int64_t>;

// Follows the links that a query left in the units. A null result gives an empty list.
inline Ids idsOf(const Unit* result) {
    Ids ids;
    for (; result; result = result->nextResult) ids.push_back(result->exdata);
    return ids;
}
template <class Cursor>
Ids idsOf(const std::unique_ptr<Cursor>& cursor) {
    return cursor ? idsOf(cursor->Data()) : Ids();
}

struct Drawing {
    struct Index : SpaceData {
        // By default the whole square counts as shown, so no change is left out for being out of
        // sight.
        void ForgetChanges(const DisplayArea& shown = {0, 0, c_uiX2, c_uiX2}) { SpaceData::ForgetChanges(shown, 1); }
    };
    Ky::stuLineGraphProperty shown;
    Index index;
    KyViewData view{nullptr, 800, 600};

    // Later ones are drawn on top.
    Unit* build(std::int64_t id, double x1, double y1, double x2, double y2, bool isLine, Unit* previous = nullptr) {
        // Gives null if nothing of the box lies in the square.
        const std::deque<std::int64_t> none;
        Unit* unit;
        index.BulidGraphUnit(false, &none, 0, 0, unit, x1, y1, x2, y2, id, true, previous, isLine, 0x10000);
        return unit;
    }
    // The coordinates must reach into the square, since the unit is used without a check for null.
    Unit* line(std::int64_t id, double x1, double y1, double x2, double y2, Unit* previous = nullptr) {
        Unit* const unit = build(id, x1, y1, x2, y2, true, previous);
        SpaceData::BulidLine(unit, &shown);
        index.AddGraphUnit(unit);
        return unit;
    }

    using Cursor = std::unique_ptr<SpaceDataForGet>;
    // The caller owns the cursor, which is null when nothing was found. An entity appears once,
    // however many of its units are hit.
    Cursor select(double x1, double y1, double x2, double y2, SpaceData::GetFlag flag = SpaceData::kBox,
                  double angle = 0) {
        return Cursor(index.Get(x1, y1, x2, y2, flag, angle));
    }
    // Unlike select, names an entity once for each of its units that is hit.
    Cursor units(double x1, double y1, double x2, double y2, SpaceData::GetFlag flag = SpaceData::kBox) {
        return Cursor(index.GetSubEntity(x1, y1, x2, y2, flag, 0));
    }
    const Unit* pick(double x, double y, double tolerance) {
        // The cursor ends here, but the unit belongs to the index and stays valid.
        return SpaceDataForGetPoint(&index, x, y, tolerance, view).Data();
    }
    // The last is drawn on top.
    Ids drawn(double x1 = 0, double y1 = 0, double x2 = SpaceData::c_uiX2, double y2 = SpaceData::c_uiY2) {
        std::vector<Unit*> chains;
        index.GetForDisplayNoVirtual(x1, y1, x2, y2, chains);
        // Units from build carry 0x10000, which is order class 1, hence the second chain. There
        // are no chains if the view misses the square.
        return idsOf(chains.empty() ? nullptr : chains[1]);
    }
};
