// What the index's queries hand to the host, who deletes it: the units found, with the index that they belong to. The
// units stay in the index when a cursor ends. One whose units were removed in another way must not be used.
#pragma once
#include "inc/SpaceData.h"

class KyViewData;

// The result of a selection: a chain linked by nextResult, with a unit or more of each entity.
//
//     const std::unique_ptr<SpaceDataForGet> found(
//         KyDisplay::GetFastSelectData(x1, y1, x2, y2, display, SpaceData::kCross, false));
//     for (const auto* unit = found ? found->Data() : nullptr; unit; unit = unit->nextResult)
//         selected.insert(unit->exdata);
class SpaceDataForGet {
public:
    SpaceDataForGet(SpaceData* owner, SpaceData::stuGraphUnit* head) : head_(head), owner_(owner) {}
    virtual ~SpaceDataForGet() = default;
    const SpaceData::stuGraphUnit* Data() const { return head_; }
    const SpaceData::stuGraphUnit* operator->() const { return head_; }

    void Del();                       // removes and frees the entities
    void Move(double dx, double dy);  // shifts their boxes; the host builds again what it drew
    // Selects in another rectangle too, or instead when clear is set. Entities that the result holds are not repeated.
    const SpaceData::stuGraphUnit* Get(double x1, double y1, double x2, double y2, SpaceData::GetFlag flag, bool clear);

private:
    SpaceData::stuGraphUnit* head_;
    SpaceData* owner_;
};

// The unit that holds a value.
class SpaceDataForGetWithExdata {
public:
    SpaceDataForGetWithExdata(SpaceData* owner, SpaceData::stuGraphUnit* unit) : unit_(unit), owner_(owner) {}
    SpaceDataForGetWithExdata(const SpaceDataForGetWithExdata&) = default;
    virtual ~SpaceDataForGetWithExdata() = default;
    const SpaceData::stuGraphUnit* Data() const { return unit_; }
    const SpaceData::stuGraphUnit* operator->() const { return unit_; }
    void Del();  // removes and frees its entity

private:
    SpaceData::stuGraphUnit* unit_;
    SpaceData* owner_;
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
