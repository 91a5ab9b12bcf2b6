// The steps that make a unit, the same for every kind, and the way from the document to L.
#pragma once
#include <memory>
#include <optional>

#include "inc/GraphUnitOpt.h"
#include "inc/KernelData.h"
#include "inc/KyGeometryTools.h"
#include "inc/KyViewData.h"

inline KtGePoint2d toLogic(const KyViewData& view, const KtGePoint2d& p) {
    return {view.DxToLxDouble(p.x), view.DyToLyDouble(p.y)};
}

inline KtGePoint2d toDocument(const KyViewData& view, const KtGePoint2d& p) {
    return {view.LxToDxDouble(p.x), view.LyToDyDouble(p.y)};
}

// The display-order class of fills. Without a draw order they would hide the lines of their own class, so they lie in
// the one below.
inline unsigned fillOrder() {
    return KernelData::Instance()->IsEnableDrawOrder() ? SpaceData::kOrdinary : SpaceData::kUnderneath;
}

// Where a unit lies in L, and how it differs from what the display parameters say.
struct UnitPlace {
    KtGePoint2d from, to;
    bool isLine = false;  // a segment with these ends, else a box
    std::optional<unsigned> flags{};
    int orderShift = 0;
    bool isNeverSmall = false;  // drawn at every scale
};

using Corners = std::array<KtGePoint2d, 4>;
inline Corners toLogic(const KyViewData& view, const Corners& c) {
    return {toLogic(view, c[0]), toLogic(view, c[1]), toLogic(view, c[2]), toLogic(view, c[3])};
}
inline UnitPlace boxRound(const Corners& corners) {
    UnitPlace box;
    KyT::GetOrthoBound(corners[0], corners[1], corners[2], corners[3], box.from, box.to);
    return box;
}
inline bool isInSquare(const UnitPlace& box) {
    return SpaceData::RectIswithinSpace(box.from.x, box.from.y, box.to.x, box.to.y);
}
template <class Record>
void setCorners(Record& r, const Corners& c) {
    r.corner1X = c[0].x, r.corner1Y = c[0].y;
    r.corner2X = c[1].x, r.corner2Y = c[1].y;
    r.corner3X = c[2].x, r.corner3Y = c[2].y;
    r.corner4X = c[3].x, r.corner4Y = c[3].y;
}

// How long the line type's pattern is in L; 0 for none.
inline double lineTypeSpace(const KyViewData& view, const Ky::stuDisplayParam& look) {
    const bool isNone = look.dashPattern.empty() && look.complexLineType.empty();
    return isNone ? 0 : view.DlongToLlongDoubleForViewPortLineType(look.patternLength);
}
inline bool isDashed(const KyViewData& view, const Ky::stuDisplayParam& look) {
    return lineTypeSpace(view, look) >= GraphUnitOpt::c_dMinLineTypeSpace;
}
// Null when nothing of the line lies in the square: the unit then gets no record, and `emit` drops it.
inline void attachDashes(GraphUnitOpt::Unit* unit, void* property, SpaceData::stuDashedLinePropery* dashes) {
    if (dashes) SpaceData::BulidDashedLine(unit, property, dashes);
}

// attach(unit, graphProperty) gives the unit its kind and record. False, and there is no unit, when it would lie
// outside the square or gets no record.
template <class Attach>
bool GraphUnitOpt::emit(const UnitPlace& place, Attach attach) {
    KY_ASSERT(displayParam_ && index_);
    if (!displayParam_ || !index_) return false;
    const Ky::stuDisplayParam& look = *displayParam_;
    // One below the lowest would be the highest.
    const std::int64_t order = look.drawOrder == INT64_MIN ? INT64_MIN : look.drawOrder + place.orderShift;
    Unit* made;
    if (!index_->BulidGraphUnit(look.notDisplayed, &look.containerIds, subEntityId_, order, made, place.from.x,
                                place.from.y, place.to.x, place.to.y, entityId_, toSearchSpace_, lastUnit_,
                                place.isLine, place.flags.value_or(look.unitFlags)))
        return leaveOut(place), false;
    const auto free = [this](Unit* unit) { FreeGraphUnit(unit); };
    std::unique_ptr<Unit, decltype(free)> unit(made, free);
    if (place.isNeverSmall) unit->extent = SpaceData::c_uiX2;
    attach(unit.get(), look.graphProperty);
    if (unit->kind() == 0) return leaveOut(place), false;
    AddGraphUnitData(unit.release());
    return true;
}
