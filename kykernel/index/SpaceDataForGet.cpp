/*
 * Keeps a list of found units and lets callers extend, delete or move it, or picks the topmost
 * unit at a point. The index can change between calls, so the list is first rid of units that have
 * ended. Deleting and moving then reduce it to one unit per entity and hand that to the owner.
 */
#include "inc/SpaceDataForGet.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <ranges>
#include <tuple>
#include <utility>
#include <vector>

#include "exgeo/ExGeoImp.h"
#include "inc/KyViewData.h"
#include "kybase/KyBase.h"
#include "kykernel/index/Region.h"
#include "kykernel/index/Store.h"
#include "kykernel/index/UnitGeometry.h"

using Unit = SpaceData::stuGraphUnit;

SpaceDataForGet::SpaceDataForGet(SpaceData* owner, Unit* head) : head_(head), owner_(owner) {
    // This must precede the filling of the list: it takes over the index's current counts, and
    // with the initial ones it could drop the units just given.
    if (owner) index_ = owner->store_, forgetEnded();
    for (; head; head = head->nextResult) units_.push_back(head);
}

// Once the index has been emptied, the memory of its units serves other records.
bool SpaceDataForGet::forgetEnded() {
    // Tested first, because without the store the owner may be gone too and must not be touched.
    if (index_.expired()) return units_.clear(), false;
    if (std::exchange(timesEmptied_, owner_->TimesEmptied()) != owner_->TimesEmptied()) units_.clear();
    // A place that was given back is either empty, with made at 0, or holds a newer unit. If made_
    // is 40 and the place now shows 57, the listed unit has ended.
    std::erase_if(units_, [this](const Unit* unit) { return !unit->made || unit->made > made_; });
    made_ = owner_->store_->units.made();
    return true;
}

std::vector<Unit*> SpaceDataForGet::entities() {
    std::vector<Unit*> entities;
    if (!forgetEnded()) return entities;
    // Begins a new round of stamps. Stamping one unit covers its entity, so three listed units of
    // one entity yield one entry.
    owner_->IncreaseRetFlagCount();
    for (Unit* const unit : units_) {
        if (owner_->isStamped(*unit)) continue;
        owner_->stamp(*unit, SpaceData::Scope::entity);
        entities.push_back(unit);
    }
    return entities;
}

void SpaceDataForGet::Del() {
    head_ = nullptr;
    if (const auto all = entities(); !all.empty()) owner_->end(all);
}
void SpaceDataForGet::Move(double dx, double dy) {
    if (const auto all = entities(); !all.empty()) owner_->move(all, dx, dy);
}

const Unit* SpaceDataForGet::Get(double x1, double y1, double x2, double y2, SpaceData::GetFlag flag, bool clear) {
    KY_ASSERT(owner_);
    if (clear) units_.clear();
    head_ = nullptr;
    if (!forgetEnded()) return nullptr;
    ++owner_->asked_;
    // Links the kept units anew, from the last to the first, so the chain has the order of the
    // list.
    for (Unit* const unit : units_ | std::views::reverse) unit->nextResult = std::exchange(head_, unit);
    owner_->select(SpaceData::Region::rectangle(x1, y1, x2, y2), head_, flag, SpaceData::Scope::entity, false, this);
    return head_;
}

// Takes this one unit, without following its nextResult.
SpaceDataForGetWithExdata::SpaceDataForGetWithExdata(SpaceData* owner, Unit* unit) : SpaceDataForGet(owner, nullptr) {
    head_ = unit;
    if (unit) units_.push_back(unit);
}

SpaceDataForGetPoint::SpaceDataForGetPoint(SpaceData* owner, double x, double y, double tolerance,
                                           const KyViewData& view) {
    KY_ASSERT(owner && !KyT::IsZero(tolerance));
    if (!owner) return;
    // Only the point is cut to whole numbers: 12.8 with a tolerance of 3 searches from 9 to 15.
    const double px = std::trunc(x), py = std::trunc(y);
    const Box near{px - tolerance, py - tolerance, px + tolerance, py + tolerance};
    if (!near.overlapsSquare()) return;
    std::vector<const Unit*> candidates;
    owner->store_->cells.visit(near, [&](const Unit& unit) {
        const bool isNever =
            !(unit.flags & SpaceData::c_uiDisplayOrderMask) || unit.kind() == SpaceData::kPermanentGrid;
        if (near.overlaps(PaintedBox(unit)) && !isNever && UnitGeometry(unit).isShown()) candidates.push_back(&unit);
        return true;
    });
    // Topmost first: by draw order, then those that don't lie below, then the latest made.
    std::ranges::sort(candidates, std::greater(), [](const Unit* unit) {
        return std::tuple(unit->drawOrder, !unit->liesBelow(), std::uint64_t{unit->made});
    });

    // Only segments are tested, so a point deep inside a filled outline misses it.
    const auto top = std::ranges::find_if(candidates, [&](const Unit* unit) {
        return UnitGeometry(*unit, &view).anySegment([&](KtGePoint2d a, KtGePoint2d b) {
            return KyT::PointOnLine(a.x, a.y, b.x, b.y, px, py, tolerance);
        });
    });
    if (top != candidates.end()) unit_ = *top;
}
