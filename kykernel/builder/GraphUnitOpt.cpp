/*
 * Connects a builder with its view and the search index, and passes finished units on or frees
 * them. A unit goes to the index or, when toSearchSpace_ is false, to OnAddGraphUnitData, which
 * such a builder must supply itself. The methods share lastUnit_, which has to be moved off a unit
 * before that unit is freed.
 */
#include "inc/GraphUnitOpt.h"

#include "inc/KyDisplay.h"
#include "inc/KyViewData.h"
#include "kybase/KyMem.h"
#include "kykernel/builder/Emit.h"

namespace {
// A builder without a display builds nothing, but it still converts lengths. For that it gets a plain transform.
KyViewData* viewOf(void* display) {
    static KyViewData none(nullptr, 100, 100);
    KyViewData* const view = KyDisplay::TraitsViewData(display);
    return view ? view : &none;
}
}  // namespace

GraphUnitOpt::GraphUnitOpt(void* display, bool toSearchSpace)
    : display_(display),
      view_(viewOf(display)),
      index_(KyDisplay::TraitsSearchSpace(display)),
      toSearchSpace_(toSearchSpace) {}

// What has no finite place lies nowhere.
void GraphUnitOpt::leaveOut(const UnitPlace& place) {
    const KtGePoint2d &a = place.from, &b = place.to;
    // One infinite or NaN coordinate makes the sum not finite, even infinity plus minus infinity,
    // which is NaN. So a single test covers all four.
    if (std::isfinite(a.x + a.y + b.x + b.y)) leftOut_ |= SpaceData::ClipCode(a.x, a.y, b.x, b.y);
    setLastUnit(lastUnit_);
}

void GraphUnitOpt::AddGraphUnitData(Unit* unit) {
    setLastUnit(unit);
    if (toSearchSpace_)
        index_->AddGraphUnit(unit);
    else
        OnAddGraphUnitData(unit);
}

void GraphUnitOpt::OnAddGraphUnitData(Unit*) {
    KY_ASSERT_TEXT(false, "a builder that doesn't fill the index must take its units");
}

void GraphUnitOpt::FreeGraphUnit(Unit* unit) {
    KY_ASSERT(index_ && unit);
    if (!index_ || !unit) return;
    // This reads unit->prev, so it must come before Free. Otherwise lastUnit_ would still point to
    // the freed unit.
    if (unit == lastUnit_) setLastUnit(unit->prev);
    index_->Free(unit, toSearchSpace_, lastUnit_);
}

void GraphUnitOpt::FreeGraphUnitNoPrvGraph(Unit* unit) {
    KY_ASSERT(index_ && unit);
    if (!index_ || !unit) return;
    if (unit == lastUnit_) setLastUnit(toSearchSpace_ ? unit->prev : nullptr);
    index_->Free(unit, toSearchSpace_, nullptr);
}

void GraphUnitOpt::FreeGraphUnitStatic(Unit* unit) {
    KY_ASSERT(unit);
    if (!unit) return;
    // The property data is reached through the unit, so it has to go before the unit's own memory.
    SpaceData::FreePropData(unit);
    MemPoolAlloc::deallocate(unit, SpaceData::c_uiGraphUnitSize);
}

void GraphUnitOpt::Point(const KtGePoint3d&) { KY_ASSERT_TEXT(false, "points are no units"); }
