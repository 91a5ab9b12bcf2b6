#include "kykernel/draw/UnitWalk.h"

#include <memory>
#include <optional>
#include <utility>

#include "inc/DebugDrawCount.h"
#include "inc/KernelData.h"
#include "inc/KyAnimationStatus.h"
#include "inc/KyDisplayRecord.h"
#include "kykernel/draw/UnitLook.h"
#include "kykernel/draw/UnitOrder.h"

namespace kydraw {
using Unit = SpaceData::stuGraphUnit;

namespace {
// Solid fills and images first, each part in its order.
Unit* arranged(Unit* head) {
    Unit *first = nullptr, *rest = nullptr;
    Unit **firstEnd = &first, **restEnd = &rest;
    for (Unit* unit = head; unit; unit = unit->nextResult) {
        const bool isFirst = unit->kind() == SpaceData::kSolidFill || unit->kind() == SpaceData::kImage;
        Unit**& end = isFirst ? firstEnd : restEnd;
        *end = unit;
        end = &unit->nextResult;
    }
    *restEnd = nullptr;
    *firstEnd = rest;
    return first;
}

// A blank in a text: where letters are too small to read, its whole cell would be filled.
bool isBlank(const SpaceData::stuGraphUnitHead& unit) {
    return unit.kind() == SpaceData::kTrueTypeFill && !unit.record<SpaceData::stuTrueTypePropery>().contours;
}

// Is the unit, or a part of it, drawn by the host?
bool isHosts(SpaceData::GraphUnitKind kind) {
    return kind == SpaceData::kOwnerDraw || kind == SpaceData::kOle || kind == SpaceData::kViewPort;
}

struct DrawCounted {
    DrawCounted() { DEBUG_DRAW_COUNT::Increase(); }
    DrawCounted(const DrawCounted&) = delete;
    DrawCounted& operator=(const DrawCounted&) = delete;
    ~DrawCounted() { DEBUG_DRAW_COUNT::Decrease(); }
};

class Walk {
public:
    Walk(const LayerRules& rules, const Pass& pass, UnitPainter& painter)
        : rules_(rules), pass_(pass), painter_(painter) {}
    void chains(std::vector<Unit*>& heads);

private:
    bool isOrdered(bool isFirst) const { return followsOrder_ && (!isFirst || rules_.firstOrdered); }
    void chain(const UnitOrder& units, bool isFirst);
    // What the host draws itself may empty the index, whose memory then holds other things.
    bool isOver() const { return Ky::stuDisplayRecord::timesEmptied(pass_.display) != timesEmptied_; }
    void draw(const Unit& from, const SpaceData::stuGraphUnitHead& unit, bool isOrdered, bool isFirst);
    template <class Paint>
    void byHost(const Job& job, const Unit& unit, Paint paint);

    const LayerRules& rules_;
    const Pass& pass_;
    const UnitLook look_{rules_, pass_};
    UnitPainter& painter_;
    const bool isAnimating_ = KyAnimationStatus::Instance()->IsAnimation();
    const bool drawsSmall_ = isAnimating_ || KernelData::Instance()->IsDisplaySmallObject();
    const bool followsOrder_ = !isAnimating_ && KernelData::Instance()->IsEnableDrawOrder();
    const std::optional<std::size_t> timesEmptied_ = Ky::stuDisplayRecord::timesEmptied(pass_.display);
    const std::size_t timesRemoved_ = SpaceData::TimesRemoved();
};

// All are read first: what the host draws itself may remove units, or ask the index, which links them anew.
void Walk::chains(std::vector<Unit*>& heads) {
    const KeptOrders kept;
    std::vector<UnitOrder>& orders = *kept;
    if (orders.size() < heads.size()) orders.resize(heads.size());
    for (std::size_t i = 0; i < heads.size(); ++i)
        orders[i].read(heads[i], {isOrdered(i == 0), i == 0 && rules_.firstArranged});
    if (rules_.firstArranged) heads.front() = arranged(heads.front());
    for (std::size_t i = 0; i < heads.size(); ++i)
        if (i > 0 || !rules_.firstArranged || !pass_.isPrintSetup) chain(orders[i], i == 0);
}

void Walk::chain(const UnitOrder& units, bool isFirst) {
    units.each([&](const UnitOrder::Entry& entry) {
        const bool isAsItWas = SpaceData::TimesRemoved() == timesRemoved_;
        if (!isAsItWas && isOver()) return false;
        const SpaceData::stuGraphUnitHead& unit = isAsItWas ? entry.unit : *entry.from;
        // A kind of 0: the host has removed the unit.
        if (unit.kind()) draw(*entry.from, unit, isOrdered(isFirst), isFirst);
        return true;
    });
}

void Walk::draw(const Unit& from, const SpaceData::stuGraphUnitHead& unit, bool isOrdered, bool isFirst) {
    const auto* const property = static_cast<const Ky::stuLineGraphProperty*>(unit.graphProperty());
    KY_ASSERT(property);
    if (!property) return;

    const bool isDot = unit.extent <= pass_.onePixel;
    const bool isShown = *property->pLayerIsShow != 0 && property->isShow != 0;
    if (!isShown && (isDot || unit.kind() != SpaceData::kViewPort)) return;
    if (isBlank(unit)) return;

    const Job job{unit, *property, look_.colour(*property, isFirst), look_.width(*property), isShown};
    const auto paint = [&] {
        if (!isDot || (isOrdered && unit.kind() == SpaceData::kSolidFill))
            painter_.unit(job);
        else if (isOrdered || drawsSmall_)
            painter_.dot(job);
    };
    if (!isHosts(unit.kind())) return paint();
    byHost(job, from, paint);
}

// Behind its unit the host finds the colour in which that is shown. Others share the unit's property and the layer's
// colour, and the host may draw them meanwhile. It may also build units with what it finds: so the display keeps that.
template <class Paint>
void Walk::byHost(const Job& job, const Unit& unit, Paint paint) {
    if (isOver()) return;
    if (job.colour.value == job.property.pColor->value) return paint();
    Ky::stuLineGraphProperty own(job.property);
    own.color = job.colour;
    own.colorByRef = 0;
    own.pColor = &own.color;
    own.pLayerBright = &own.s_byteLayerBrightFromEmptyLayerRec;  // it is dimmed already
    const void* shown = &own;
    if (auto* const display = Ky::stuDisplayRecord::of(pass_.display))  // loose units have none
        shown = display->shownProperties[{own.tag, own.whiteAsBlack}].GetLineGraphProperty(own);

    auto* const record = static_cast<const void**>(unit.property);  // every one begins with the graphic property
    const void* const usual = std::exchange(*record, shown);
    const auto restore = [&](const void*) {  // unless the host has ended the unit, or changed it
        if (!isOver() && unit.property == record && *record == shown) *record = usual;
    };
    const std::unique_ptr<const void, decltype(restore)> lent(shown, restore);
    paint();
}
}  // namespace

void drawUnits(std::vector<Unit*>& chains, const LayerRules& rules, const Pass& pass, UnitPainter& painter) {
    if (chains.empty()) return;
    const DrawCounted counted;
    Walk(rules, pass, painter).chains(chains);
}
}  // namespace kydraw
