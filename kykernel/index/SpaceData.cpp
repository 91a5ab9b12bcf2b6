/*
 * Cuts boxes and lines to the index's square, makes units of them and files those in a shared
 * store. BulidGraphUnit makes a unit and links it to its entity's previous one through prev and
 * next. AddGraphUnit then works out the bounds that depend on the unit's record and files it, so
 * the record must be in place by then. Deleting and moving take an entity's whole chain out of the
 * store first, and data that a host may be called back about is freed last. The emptying count
 * tells walks and result lists that their unit pointers have gone stale.
 */
#include "inc/SpaceData.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <optional>

#include "exgeo/ExGeoImp.h"
#include "inc/SpaceDataForGet.h"
#include "kybase/KyMem.h"
#include "kykernel/index/Entity.h"
#include "kykernel/index/Store.h"
#include "kykernel/index/UnitGeometry.h"

SpaceData::SpaceData() : store_(std::make_shared<Store>()) {}
// Empties the store while the object is still whole, since freeing a record can call back into the
// host.
SpaceData::~SpaceData() { ReSet(); }

bool SpaceData::ReSet() {
    // The counts go up before the store is cleared, so that a callback during the clearing already
    // sees its old units as ended.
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
    // idCount has 16 bits and counts the sub-entity too: 65534 containers give 65535, the highest
    // value it can hold.
    constexpr std::size_t kMost = 65534;
    if (subEntityId == 0 || containers.empty() || containers.size() > kMost) return;
    if (std::ranges::find(containers, 0) != containers.end()) return;
    unit.idCount = static_cast<std::uint16_t>(containers.size() + 1);
    // One array holds all the ids; FreePropData releases it with delete[].
    unit.ids = new std::int64_t[unit.idCount];
    unit.ids[0] = subEntityId;
    std::ranges::copy(containers, unit.ids + 1);
}

// How far a unit paints outside its box; what lies outside the square doesn't count.
unsigned reachOf(const SpaceData::stuGraphUnit& unit) {
    constexpr double kSquare = SpaceData::c_uiX2, kUnderline = 0.25;  // how far below a character, in its size
    switch (unit.kind()) {
        case SpaceData::kShxText:
        case SpaceData::kDashedLine:
        case SpaceData::kPlDashedLineFill:
        case SpaceData::kTrueTypeFill:
            break;
        case SpaceData::kViewPort:
        case SpaceData::kOle:
        case SpaceData::kOwnerDraw: {  // upright in turned views as well, somewhere in the circle round the box
            const double w = unit.x2 - unit.x1, h = unit.y2 - unit.y1;
            // The circle's radius less half the shorter side: a box of 30 by 40 has a diagonal of
            // 50, so the reach is (50 - 30) / 2 = 10.
            double reach = (std::hypot(w, h) - std::min(w, h)) / 2;
            if (unit.kind() == SpaceData::kOwnerDraw) {  // round its own middle, wherever the index has moved the box
                const auto& record = unit.record<SpaceData::stuOwnerDrawPropery>();
                reach += std::max(std::abs(record.x - unit.x1 - w / 2), std::abs(record.y - unit.y1 - h / 2));
            }
            // The cap also keeps the conversion to unsigned in range.
            return static_cast<unsigned>(std::min(reach, kSquare));
        }
        default:
            return 0;
    }
    double reach = 0;
    // The callback returns true each time, so the walk goes through every point and doesn't stop
    // early.
    UnitGeometry(unit).everyPoint([&](KtGePoint2d p) {
        const double x = std::clamp(p.x, 0.0, kSquare), y = std::clamp(p.y, 0.0, kSquare);
        // Each of the four distances is negative for a point within that side, so only points
        // outside the box raise the reach. With x1 = 100, a point at x = 92 gives 8.
        reach = std::max({reach, unit.x1 - x, x - unit.x2, unit.y1 - y, y - unit.y2});
        return true;
    });
    if (unit.kind() == SpaceData::kTrueTypeFill) {
        const auto& record = unit.record<SpaceData::stuTrueTypePropery>();
        // The underline is not among the stored points, so it is added by size: characters of 40
        // reach at least 10.
        if (record.ttFlags & record.c_underline)
            reach = std::max(reach, std::min(kUnderline * record.charSize, kSquare));
    }
    return static_cast<unsigned>(reach);
}
}  // namespace

// On failure the unit is null and nothing has been allocated or linked. That happens for a
// coordinate that isn't finite, for a shape outside the square and when memory runs out. The
// caller still has to supply the record; only the box, flags, ids and links are set here.
bool SpaceData::BulidGraphUnit(bool noDisplay, const std::deque<std::int64_t>* containerIds, std::int64_t subEntityId,
                               std::int64_t drawOrder, stuGraphUnit*& unit, double x1, double y1, double x2, double y2,
                               std::int64_t exdata, bool pooled, stuGraphUnit* previous, bool isLine,
                               unsigned extraFlags) {
    unit = nullptr;
    if (!std::isfinite(x1) || !std::isfinite(y1) || !std::isfinite(x2) || !std::isfinite(y2)) return false;
    unsigned left, bottom, right, top;
    bool reversed = false;
    // These stay 0 for a rectangle, so only lines get the clipped flag here.
    Code code1 = 0, code2 = 0;
    const Code outside = ClipCode(x1, y1, x2, y2);
    if (isLine ? !LineClip(x1, y1, x2, y2, left, bottom, right, top, code1, code2)
               : !RectIntersectSpace(x1, y1, x2, y2, left, bottom, right, top)) {
        // A part that gets no unit still leaves its sides on the previous unit, so the entity
        // keeps a trace of having gone beyond the square.
        if (previous) previous->outside |= outside;
        return false;
    }
    // The box is stored with its corners in order, which loses the direction of a falling line;
    // the reversed flag keeps it.
    if (isLine) ProcRegionCoord(left, bottom, right, top, reversed);

    // Free must be told the same value of pooled, because the two kinds of memory are given back
    // in different ways.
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
    unit->outside = outside;
    unit->exdata = exdata;
    unit->drawOrder = drawOrder;
    unit->prev = previous;
    // The previous unit must be the last of its chain, as its next pointer is overwritten.
    if (previous) previous->next = unit;
    if (containerIds) keepIds(*unit, subEntityId, *containerIds);
    return true;
}

// Files a pooled unit once its record is complete. The reach and both maxima are read from the
// record, so a later change to it isn't noticed here.
void SpaceData::AddGraphUnit(stuGraphUnit* unit) {
    KY_ASSERT(unit && store_->units.owns(*unit));
    if (!unit) return;
    // Only the bit width is kept, which bounds the reach by a power of two. A reach of 9.7 was cut
    // to 9, has width 4 and so counts as below 16; the lost fraction can't cross that bound.
    const auto reachBits = static_cast<unsigned>(std::bit_width(reachOf(*unit)));
    unit->flags = (unit->flags & ~c_uiReachMask) | reachBits * c_uiOneReachBit;
    // This maximum and the next are upper bounds: removing a unit doesn't lower them, only ReSet
    // brings them back to 0.
    if (unit->kind() == kPermanentGrid)
        largestGridMark_ = std::max(largestGridMark_, unit->record<stuPermanentGridPropery>().gridSize);
    if (const auto* const property = static_cast<const Ky::stuLineGraphProperty*>(unit->graphProperty()))
        heaviestLine_ = std::max(heaviestLine_, property->shownWeight());
    Add(unit);
}

// Files a unit with the reach it already has. One that isn't from this pool, has no valid box or
// lies off the square is silently left unfiled, but stays in its entity's chain.
void SpaceData::Add(stuGraphUnit* unit) {
    if (store_->units.owns(*unit) && unit->x1 != c_uiInvalid &&
        RectIsCrossOrWithinSpace(unit->x1, unit->y1, unit->x2, unit->y2))
        store_->file(*unit);
}

// Ends a single unit and leaves the rest of its entity standing, unlike the deletions below, which
// end whole entities.
void SpaceData::Free(stuGraphUnit* unit, bool pooled, stuGraphUnit* previous) {
    KY_ASSERT(unit);
    if (!unit) return;
    if (pooled) {
        ++removed_;
        if (unit->prev) unit->prev->next = unit->next;
        if (unit->next) unit->next->prev = unit->prev;
        store_->unfile(*unit);
        // The copy keeps the record reachable after the unit's place has been given back. The
        // record is freed last, so a host called back from there finds the unit already gone.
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

// Calls free(unit) for every unit. The host may remove units while its data is freed, whose places stay, or empty the
// index, which ends the walk.
template <class FreePart>
void SpaceData::freeOfAll(FreePart free) {
    store_->units.all([&, before = timesEmptied_](stuGraphUnit& unit) { return free(&unit), timesEmptied_ == before; });
}
// The units stay filed and keep their records. The freed pointers in them become null, so ending a
// unit later doesn't free the same data again.
void SpaceData::FreeAllImageData() { freeOfAll(FreeImageData); }
void SpaceData::FreeAllOleData() { freeOfAll(FreeOleData); }

// ---- Changing entities ----------------------------------------------------------------------------------------------

namespace {
// For flags that decide whether the unit is drawn as highlighted, and in which class.
void setFlags(SpaceData::stuGraphUnit& unit, unsigned flags) {
    // The flags are written even if the unit isn't filed; filing it later reads them. The
    // exclusive or leaves just the bits that differ, and with none there is nothing to note.
    const unsigned changed = std::exchange(unit.flags, flags) ^ flags;
    UnitPool* const pool = changed ? UnitPool::ofFiled(unit) : nullptr;
    if (!pool) return;
    pool->changes.add(unit);
    if (!(changed & SpaceData::c_uiFlagVirtual)) return;
    const bool isOn = flags & SpaceData::c_uiFlagVirtual;
    const std::uint32_t number = UnitPool::numberOf(unit);
    // The set of highlighted units has to agree with the flag, because filing and unfiling a unit
    // go by the flag as well.
    isOn ? pool->highlighted.insert(number) : pool->highlighted.erase(number);
}
}  // namespace

// The order must fit within the mask, since it is combined with the other flags unshifted. With
// order 0 the entity can't be picked by a point.
void SpaceData::ModifyDisplayOrder(stuGraphUnit* unit, unsigned order) {
    eachOfEntity(unit, [=](stuGraphUnit& u) { setFlags(u, (u.flags & ~c_uiDisplayOrderMask) | order); });
}

void SpaceData::SetEntityDisplayDataVirtualFalg(const stuGraphUnit* unit, bool on) {
    // Queries give hosts constant units, but every unit is the index's or the builder's own.
    eachOfEntity(const_cast<stuGraphUnit*>(unit),
                 [=](stuGraphUnit& u) { setFlags(u, on ? u.flags | c_uiFlagVirtual : u.flags & ~c_uiFlagVirtual); });
}

bool SpaceData::HasChanged() const { return !store_->units.changes.isEmpty(); }
const std::optional<std::vector<SpaceData::ChangedPlace>>& SpaceData::ChangedPlaces() const {
    return store_->units.changes.places();
}
void SpaceData::ForgetChanges(const DisplayArea& shown, double pixel) { store_->units.changes.forget(shown, pixel); }

void SpaceData::unfile(stuGraphUnit* entity) {
    eachOfEntity(entity, [this](stuGraphUnit& u) { store_->unfile(u); });
}

// Ends the whole entity, whichever of its units is given. The caller's pointer is cleared even
// when nothing is deleted.
void SpaceData::DelGrapUnitAndPriPubConnection(stuGraphUnit*& unit) {
    stuGraphUnit* const entity = std::exchange(unit, nullptr);
    if (!entity || !entity->kind()) return;  // without a kind it has ended already
    const bool isOthers = store_->units.isOthers(*entity);
    KY_ASSERT(!isOthers);
    if (!isOthers) end({&entity, 1});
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
        // This walks the whole chain, so it has to come before the first unit of it is given back.
        unfile(unit);
        while (unit->next) unit = unit->next;
        while (unit) store_->units.give(*std::exchange(unit, unit->prev));
    }
    for (stuGraphUnit& unit : ended) FreePropData(&unit);
}

// The unit is taken as the head of a result list linked through nextResult. An entity that appears
// there several times is handled once.
void SpaceData::Del(stuGraphUnit*& head) { SpaceDataForGet(this, std::exchange(head, nullptr)).Del(); }
void SpaceData::Move(stuGraphUnit* head, double dx, double dy) { SpaceDataForGet(this, head).Move(dx, dy); }

void SpaceData::move(std::span<stuGraphUnit* const> entities, double dx, double dy) {
    for (stuGraphUnit* unit : entities)
        eachOfEntity(unit, [this](stuGraphUnit& u) {
            if (u.kind() != kLine) store_->units.changes.keepPainted(u);
        });
    // Unfiling notes the old places as changed and filing notes the new ones; beginPlace stands
    // between the two.
    for (stuGraphUnit* unit : entities) unfile(unit);
    store_->units.changes.beginPlace();
    for (stuGraphUnit* unit : entities) {
        while (unit->prev) unit = unit->prev;
        for (; unit; unit = unit->next) {
            Code code1, code2;
            // The sums are temporaries, so the results can go into the very fields they were made
            // from. The box was already cut to the square, so moving it back doesn't restore what
            // an earlier cut took away.
            LineClipNoModifyParam(unit->x1 + dx, unit->y1 + dy, unit->x2 + dx, unit->y2 + dy, unit->x1, unit->y1,
                                  unit->x2, unit->y2, code1, code2);
            unit->flags = (unit->flags & ~c_uiFlagLineClipped) | (code1 | code2 ? c_uiFlagLineClipped : 0);
            // The clipped flag tells of this move alone, while the outside bits add up over all
            // moves.
            unit->outside |= code1 | code2;
            // The record's own middle stays put while the box moves, so the reach has to be worked
            // out again: a box first centred on it and moved by 50 gains 50. Other kinds keep
            // their reach.
            unit->kind() == kOwnerDraw ? AddGraphUnit(unit) : Add(unit);  // the host draws where it did
        }
    }
}

// ---- Clips ----------------------------------------------------------------------------------------------------------

bool SpaceData::clip(double& x1, double& y1, double& x2, double& y2, unsigned xMax, unsigned yMax, Code& code1,
                     Code& code2) {
    ClipCode(x1, y1, xMax, yMax, code1);
    ClipCode(x2, y2, xMax, yMax, code2);
    for (Code c1 = code1, c2 = code2; c1 | c2;) {
        // Both ends lie beyond the same side, so no part of the line can be inside.
        if (c1 & c2) return false;
        const Code c = c1 ? c1 : c2;
        double x = c & 1 ? 0 : xMax, y = c & 4 ? 0 : yMax;
        // The divisor can't be 0 for finite ends: one end is beyond this side and the other isn't.
        // From (-10, 20) to (30, 60), the cut at x = 0 gives y = 20 + 40 * 10 / 40 = 30.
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

// The corners may come in any order. When the result is false the outputs are left untouched.
bool SpaceData::RectIntersectSpace(double x1, double y1, double x2, double y2, unsigned& ox1, unsigned& oy1,
                                   unsigned& ox2, unsigned& oy2) {
    ProcRegionCoord(x1, y1, x2, y2);
    if (RectIswithoutSpace(x1, y1, x2, y2)) return false;
    // Limiting comes before the conversion, as a negative double has no defined unsigned value.
    // Fractions are cut off: 12.9 becomes 12.
    ox1 = static_cast<unsigned>(std::max(x1, 0.0));
    oy1 = static_cast<unsigned>(std::max(y1, 0.0));
    ox2 = static_cast<unsigned>(std::min<double>(x2, c_uiX2));
    oy2 = static_cast<unsigned>(std::min<double>(y2, c_uiY2));
    return true;
}
