// What the index's queries hand to the host, who deletes it: the units found, with the index that they belong to. The
// units stay in the index when a cursor ends. Del, Move and Get work on what was found, whatever was painted or asked
// since. They leave out what has left the index, and do nothing once the display has ended. What Data() gives may be
// gone by then. Lengths are in L.
#pragma once
#include "inc/SpaceData.h"

class KyViewData;

// The result of a selection: a chain linked by nextResult, with a unit or more of each entity. Walk it before the next
// paint or query, and collect the ids before you remove or build: it ends at a removed unit, so a loop that recolours
// would change the first one only. To keep a selection over a zoom, keep ids.
//
//     const std::unique_ptr<SpaceDataForGet> found(
//         KyDisplay::GetFastSelectData(x1, y1, x2, y2, display, SpaceData::kCross, true));
//     for (const auto* unit = found ? found->Data() : nullptr; unit; unit = unit->nextResult)
//         selected.insert(unit->exdata);
class SpaceDataForGet {
public:
    SpaceDataForGet(SpaceData* owner, SpaceData::stuGraphUnit* head);
    virtual ~SpaceDataForGet() = default;
    const SpaceData::stuGraphUnit* Data() const { return head_; }
    const SpaceData::stuGraphUnit* operator->() const { return head_; }

    void Del();                       // removes and frees the entities
    void Move(double dx, double dy);  // shifts their boxes; to show them there, remove them and build them anew
    // Selects in another rectangle too, or instead when clear is set. Its sides lie along the document's axes. Entities
    // that the result holds are not repeated.
    const SpaceData::stuGraphUnit* Get(double x1, double y1, double x2, double y2, SpaceData::GetFlag flag, bool clear);

private:
    friend class SpaceData;
    friend class SpaceDataForGetWithExdata;
    using Unit = SpaceData::stuGraphUnit;
    bool forgetEnded();             // units that have left the index; false when it has ended itself
    std::vector<Unit*> entities();  // one unit of each

    Unit* head_;
    SpaceData* owner_;
    std::weak_ptr<const SpaceData::Store> index_;  // tells whether the owner is still there
    std::deque<Unit*> units_;                      // those of the chain, which other queries link anew
    std::size_t timesEmptied_ = 0;
    std::uint64_t made_ = 0;  // how many units the index had made: one in the place of a unit found came later
};

// The unit that holds a value.
class SpaceDataForGetWithExdata : private SpaceDataForGet {
public:
    SpaceDataForGetWithExdata(SpaceData* owner, SpaceData::stuGraphUnit* unit);
    using SpaceDataForGet::Data;
    using SpaceDataForGet::Del;
    using SpaceDataForGet::operator->;
};

// The unit under a point: of those with a line within the tolerance the one drawn on top. Display-order classes don't
// count. What is hidden is not picked, nor is a fill by its inside: its box is found with SpaceData::kBox.
class SpaceDataForGetPoint {
public:
    SpaceDataForGetPoint(SpaceData* owner, double x, double y, double tolerance, const KyViewData& view);
    SpaceDataForGetPoint(const SpaceDataForGetPoint&) = default;
    SpaceDataForGetPoint& operator=(const SpaceDataForGetPoint&) = default;
    virtual ~SpaceDataForGetPoint() = default;
    const SpaceData::stuGraphUnit* Data() const { return unit_; }  // null when nothing was hit

private:
    const SpaceData::stuGraphUnit* unit_ = nullptr;
};
