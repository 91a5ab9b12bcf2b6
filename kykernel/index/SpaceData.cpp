#include "inc/SpaceData.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <optional>

#include "exgeo/ExGeoImp.h"
#include "kybase/KyMem.h"
#include "kykernel/index/Entity.h"
#include "kykernel/index/Store.h"
#include "kykernel/index/UnitGeometry.h"

SpaceData::SpaceData() : store_(std::make_unique<Store>()) {}
SpaceData::~SpaceData() { ReSet(); }

bool SpaceData::ReSet() {
    ++timesEmptied_;
    ++removed_;
    largestGridMark_ = 0;
    heaviestLine_ = 0;
    store_->clear();
    return true;
}

// ---- Making and filing units ----------------------------------------------------------------------------------------

namespace {
// The sub-entity, then its containers. None when one of them is unknown, or for more than the unit can count.
void keepIds(SpaceData::stuGraphUnit& unit, std::int64_t subEntityId, const std::deque<std::int64_t>& containers) {
    constexpr std::size_t kMost = 65534;
    if (subEntityId == 0 || containers.empty() || containers.size() > kMost) return;
    if (std::ranges::find(containers, 0) != containers.end()) return;
    unit.idCount = static_cast<std::uint16_t>(containers.size() + 1);
    unit.ids = new std::int64_t[unit.idCount];
    unit.ids[0] = subEntityId;
    std::ranges::copy(containers, unit.ids + 1);
}

// The line weight of a unit. Values above the heaviest stand for "by default" and the like, and count as the heaviest.
std::uint32_t weightOf(const SpaceData::stuGraphUnit& unit) {
    const auto* const property = static_cast<const Ky::stuLineGraphProperty*>(unit.graphProperty());
    return property ? std::min(*property->pLineWeight, Ky::stuLineGraphProperty::kHeaviest) : 0;
}

// How far the letters of a unit lie outside its box; what lies outside the square doesn't count.
unsigned reachOf(const SpaceData::stuGraphUnit& unit) {
    constexpr double kSquare = SpaceData::c_uiX2, kUnderline = 0.25;  // how far below a character, in its size
    const auto kind = unit.kind();
    const bool isCharacter = kind == SpaceData::kTrueTypeFill;
    if (!isCharacter && kind != SpaceData::kShxText && kind != SpaceData::kDashedLine &&
        kind != SpaceData::kPlDashedLineFill)
        return 0;
    double reach = 0;
    UnitGeometry(unit).everyPoint([&](KtGePoint2d p) {
        const double x = std::clamp(p.x, 0.0, kSquare), y = std::clamp(p.y, 0.0, kSquare);
        reach = std::max({reach, unit.x1 - x, x - unit.x2, unit.y1 - y, y - unit.y2});
        return true;
    });
    if (isCharacter) {
        const auto& record = unit.record<SpaceData::stuTrueTypePropery>();
        if (record.ttFlags & record.c_underline)
            reach = std::max(reach, std::min(kUnderline * record.charSize, kSquare));
    }
    return static_cast<unsigned>(reach);
}
}  // namespace

bool SpaceData::BulidGraphUnit(bool noDisplay, const std::deque<std::int64_t>* containerIds, std::int64_t subEntityId,
                               std::int64_t drawOrder, stuGraphUnit*& unit, double x1, double y1, double x2, double y2,
                               std::int64_t exdata, bool pooled, stuGraphUnit* previous, bool isLine,
                               unsigned extraFlags) {
    unit = nullptr;
    if (!std::isfinite(x1) || !std::isfinite(y1) || !std::isfinite(x2) || !std::isfinite(y2)) return false;
    unsigned left, bottom, right, top;
    bool reversed = false;
    Code code1 = 0, code2 = 0;
    if (isLine) {
        if (!LineClip(x1, y1, x2, y2, left, bottom, right, top, code1, code2)) return false;
        ProcRegionCoord(left, bottom, right, top, reversed);
    } else if (!RectIntersectSpace(x1, y1, x2, y2, left, bottom, right, top)) {
        return false;
    }

    if (pooled)
        unit = &store_->units.take();
    else if (void* const memory = MemPoolAlloc::allocate(c_uiGraphUnitSize))
        unit = new (memory) stuGraphUnit{};
    else
        return false;

    unit->x1 = left;
    unit->y1 = bottom;
    unit->x2 = right;
    unit->y2 = top;
    unit->extent = std::max(right - left, top - bottom);
    unit->flags = extraFlags | (reversed ? c_uiFlagLineReversed : 0) | (code1 | code2 ? c_uiFlagLineClipped : 0) |
                  (noDisplay ? c_uiFlagNoDisplay : 0);
    unit->exdata = exdata;
    unit->drawOrder = drawOrder;
    unit->prev = previous;
    if (previous) previous->next = unit;
    keepIds(*unit, subEntityId, *containerIds);
    return true;
}

void SpaceData::AddGraphUnit(stuGraphUnit* unit) {
    KY_ASSERT(unit);
    if (!unit) return;
    const auto reachBits = static_cast<unsigned>(std::bit_width(reachOf(*unit)));
    unit->flags = (unit->flags & ~c_uiReachMask) | reachBits * c_uiOneReachBit;
    if (unit->kind() == kPermanentGrid)
        largestGridMark_ = std::max(largestGridMark_, unit->record<stuPermanentGridPropery>().gridSize);
    heaviestLine_ = std::max(heaviestLine_, weightOf(*unit));
    Add(unit);
}

void SpaceData::Add(stuGraphUnit* unit) {
    if (unit->x1 != c_uiInvalid && RectIsCrossOrWithinSpace(unit->x1, unit->y1, unit->x2, unit->y2))
        store_->file(*unit);
}

void SpaceData::Free(stuGraphUnit* unit, bool pooled, stuGraphUnit* previous) {
    KY_ASSERT(unit);
    if (!unit) return;
    if (pooled) {
        ++removed_;
        if (unit->prev) unit->prev->next = unit->next;
        if (unit->next) unit->next->prev = unit->prev;
        store_->unfile(*unit);
        stuGraphUnit ended = *unit;
        store_->units.give(*unit);
        FreePropData(&ended);
    } else {
        // The other units of its entity may be gone already, so only the given one is touched.
        if (previous && previous->next == unit) previous->next = nullptr;
        FreePropData(unit);
        MemPoolAlloc::deallocate(unit, c_uiGraphUnitSize);
    }
}

// Calls free(unit) for every unit. The host may remove units while its data is freed; then the walk begins anew.
template <class FreePart>
void SpaceData::freeOfAll(FreePart free) {
    std::size_t removed;
    do {
        removed = TimesRemoved();
    } while (!store_->units.all([&](stuGraphUnit& unit) { return free(&unit), TimesRemoved() == removed; }));
}
void SpaceData::FreeAllImageData() { freeOfAll(FreeImageData); }
void SpaceData::FreeAllOleData() { freeOfAll(FreeOleData); }

// ---- Changing entities ----------------------------------------------------------------------------------------------

void SpaceData::ModifyDisplayOrder(stuGraphUnit* unit, unsigned order) {
    eachOfEntity(unit, [=](stuGraphUnit& u) { u.flags = (u.flags & ~c_uiDisplayOrderMask) | order; });
}

namespace {
using Changed = SpaceData::ChangedHighlight;

Changed changedOf(const SpaceData::stuGraphUnit& unit) {
    const PaintedBox box(unit);
    return {double(box.x1), double(box.y1), double(box.x2), double(box.y2), weightOf(unit)};
}
Changed around(const Changed& a, const Changed& b) {
    return {std::min(a.x1, b.x1), std::min(a.y1, b.y1), std::max(a.x2, b.x2), std::max(a.y2, b.y2),
            std::max(a.lineWeight, b.lineWeight)};
}
}  // namespace

void SpaceData::SetEntityDisplayDataVirtualFalg(const stuGraphUnit* unit, bool on) {
    constexpr std::size_t kMost = 1000;
    UnitPool* pool = nullptr;
    std::optional<Changed> place;
    // Queries give hosts constant units, but every unit is the index's or the builder's own.
    eachOfEntity(const_cast<stuGraphUnit*>(unit), [&](stuGraphUnit& u) {
        if (!(u.flags & c_uiFlagVirtual) == !on) return;
        u.flags ^= c_uiFlagVirtual;
        UnitPool* const its = u.cellLink ? UnitPool::listHighlighted(u, on) : nullptr;
        if (!its) return;  // not in an index
        pool = its;
        place = place ? around(*place, changedOf(u)) : changedOf(u);
    });
    if (!place) return;
    auto& places = pool->changedHighlights;
    if (places.size() < kMost)
        places.push_back(*place);
    else
        places.back() = around(places.back(), *place);
}

bool SpaceData::HasChangedHighlights() const { return !store_->units.changedHighlights.empty(); }
std::vector<Changed> SpaceData::TakeChangedHighlights() { return std::exchange(store_->units.changedHighlights, {}); }

void SpaceData::unfile(stuGraphUnit* entity) {
    eachOfEntity(entity, [this](stuGraphUnit& u) { store_->unfile(u); });
}

void SpaceData::DelGrapUnitAndPriPubConnection(stuGraphUnit*& unit) {
    stuGraphUnit* const entity = std::exchange(unit, nullptr);
    if (entity && entity->kind()) end({&entity, 1});  // without a kind it has ended already
}

// All are out of the index before the host hears of the end of what it brought along.
void SpaceData::end(std::span<stuGraphUnit* const> entities) {
    ++removed_;
    std::vector<stuGraphUnit> ended;
    for (stuGraphUnit* unit : entities) {
        while (unit->next) unit = unit->next;
        for (; unit; unit = unit->prev) ended.push_back(*unit);
    }
    for (stuGraphUnit* unit : entities) {
        unfile(unit);
        while (unit->next) unit = unit->next;
        while (unit) store_->units.give(*std::exchange(unit, unit->prev));
    }
    for (stuGraphUnit& unit : ended) FreePropData(&unit);
}

// One unit of each entity in a result.
std::vector<SpaceData::stuGraphUnit*> SpaceData::entitiesOf(stuGraphUnit* result) {
    std::vector<stuGraphUnit*> entities;
    IncreaseRetFlagCount();
    for (; result; result = result->nextResult) {
        if (isStamped(*result)) continue;
        stamp(*result, Scope::entity);
        entities.push_back(result);
    }
    return entities;
}

void SpaceData::Del(stuGraphUnit*& head) { end(entitiesOf(std::exchange(head, nullptr))); }

void SpaceData::Move(stuGraphUnit* head, double dx, double dy) {
    const std::vector<stuGraphUnit*> entities = entitiesOf(head);
    for (stuGraphUnit* unit : entities) unfile(unit);
    for (stuGraphUnit* unit : entities) {
        while (unit->prev) unit = unit->prev;
        for (; unit; unit = unit->next) {
            Code code1, code2;
            LineClipNoModifyParam(unit->x1 + dx, unit->y1 + dy, unit->x2 + dx, unit->y2 + dy, unit->x1, unit->y1,
                                  unit->x2, unit->y2, code1, code2);
            unit->flags = (unit->flags & ~c_uiFlagLineClipped) | (code1 | code2 ? c_uiFlagLineClipped : 0);
            Add(unit);
        }
    }
}

// ---- Clips ----------------------------------------------------------------------------------------------------------

bool SpaceData::clip(double& x1, double& y1, double& x2, double& y2, unsigned xMax, unsigned yMax, Code& code1,
                     Code& code2) {
    ClipCode(x1, y1, xMax, yMax, code1);
    ClipCode(x2, y2, xMax, yMax, code2);
    for (Code c1 = code1, c2 = code2; c1 | c2;) {
        if (c1 & c2) return false;
        const Code c = c1 ? c1 : c2;
        double x = c & 1 ? 0 : xMax, y = c & 4 ? 0 : yMax;
        if (c & 3)
            y = y1 + (y2 - y1) * (x - x1) / (x2 - x1);
        else
            x = x1 + (x2 - x1) * (y - y1) / (y2 - y1);
        (c1 ? x1 : x2) = x;
        (c1 ? y1 : y2) = y;
        ClipCode(x, y, xMax, yMax, c1 ? c1 : c2);
    }
    // A coordinate that is not a number has passed all comparisons as if it lay inside.
    return std::isfinite(x1 + y1 + x2 + y2);
}

bool SpaceData::RegionClip(std::vector<KtGePoint2d>& points) {
    return KyT::RegionClip(points, c_uiX1, c_uiY1, c_uiX2, c_uiY2);
}

bool SpaceData::RectIntersectSpace(double x1, double y1, double x2, double y2, unsigned& ox1, unsigned& oy1,
                                   unsigned& ox2, unsigned& oy2) {
    ProcRegionCoord(x1, y1, x2, y2);
    if (RectIswithoutSpace(x1, y1, x2, y2)) return false;
    ox1 = static_cast<unsigned>(std::max(x1, 0.0));
    oy1 = static_cast<unsigned>(std::max(y1, 0.0));
    ox2 = static_cast<unsigned>(std::min<double>(x2, c_uiX2));
    oy2 = static_cast<unsigned>(std::min<double>(y2, c_uiY2));
    return true;
}
