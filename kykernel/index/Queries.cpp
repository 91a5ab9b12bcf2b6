/*
 * Searches the stored units by region, for display or by exdata, and hands back those found,
 * linked through their own nextResult. Region searches turn their arguments into a Region and go
 * through select, which walks the cells and lets isWanted judge. Stamps mark what a search has
 * dealt with, so a new one is drawn before the walk. Display calls go through forDisplay, which
 * uses no stamps and orders its chains by the units' numbers. Since a unit has just one
 * nextResult, a later search that finds it relinks it, so an earlier chain must be read before
 * that.
 */
#include "inc/SpaceDataForGet.h"

#include <algorithm>

#include "kykernel/index/Entity.h"
#include "kykernel/index/Region.h"
#include "kykernel/index/Store.h"
#include "platform/message.h"

namespace {
bool mouseWaits() {
    // The last argument, 0, leaves the message in the queue for the normal message loop; the null
    // window takes in the windows of the calling thread.
    MSG message;
    return PeekMessageW(&message, nullptr, WM_MOUSEFIRST, WM_MOUSELAST, 0);
}

void prepend(SpaceData::stuGraphUnit*& result, SpaceData::stuGraphUnit& unit) {
    // The exchange makes the unit the new head and yields the old one, so a chain built this way
    // runs from the last unit found to the first.
    unit.nextResult = std::exchange(result, &unit);
}

// A result that grows at its end.
class Chain {
public:
    Chain() = default;
    // end_ may point at the object's own head_, so a copy would go on writing into the original.
    Chain(const Chain&) = delete;
    Chain& operator=(const Chain&) = delete;
    void append(SpaceData::stuGraphUnit& unit) {
        *end_ = &unit;
        // The unit's nextResult may still hold a link of an earlier search. It is overwritten by
        // the next append or by finish.
        end_ = &unit.nextResult;
    }
    // Without the closing null the chain would run on into an old result. When nothing was
    // appended, end_ still points at head_, so the answer is null.
    SpaceData::stuGraphUnit* finish() { return *end_ = nullptr, head_; }

private:
    SpaceData::stuGraphUnit* head_ = nullptr;
    SpaceData::stuGraphUnit** end_ = &head_;
};

// Hands on those units in the cells touched by a box that are wanted, in the order of their places. The cells' order
// depends on the box, and what is drawn again in part must look as before.
template <class IsWanted, class Take>
void eachInOrder(const Cells& cells, UnitPool& units, const Box& box, IsWanted isWanted, Take take) {
    struct Met {
        SpaceData::stuGraphUnit* unit;
        std::uint32_t number;
    };
    std::array<Met, 256> few;
    auto end = few.begin();
    const bool isAll = cells.visitNumbered(box, [&](SpaceData::stuGraphUnit& unit, std::uint32_t number) {
        // Exactly 256 units still fit. The 257th stops the walk, isAll becomes false, and what was
        // gathered so far is dropped.
        if (end == few.end()) return false;
        fetch(unit);
        *end++ = {&unit, number};
        return true;
    });
    // Of few units only those that are wanted are put in order. Many are looked at in their order, which is the one in
    // memory, too.
    if (isAll) {
        end = std::remove_if(few.begin(), end, [&](const Met& met) { return !isWanted(*met.unit); });
        std::ranges::sort(few.begin(), end, {}, &Met::number);
        std::for_each(few.begin(), end, [&](const Met& met) { take(*met.unit); });
        return;
    }
    // The walk starts again from the beginning, since the first one broke off. The comma makes the
    // answer true, so this one runs to its end.
    cells.visitNumbered(box, [&](auto&, std::uint32_t number) { return units.found.insert(number), true; });
    const auto look = [&](SpaceData::stuGraphUnit& unit) {
        if (isWanted(unit)) take(unit);
        return true;
    };
    Delayed delayed{look};
    // Numbers come in ascending order, the same order the sort above gives, so the result doesn't
    // depend on which way was taken. Taking them also leaves the set empty for the next search.
    units.found.takeEach([&](std::size_t number) { delayed(units.at(number)); });
    delayed.finish();
}
}  // namespace

// ---- Stamps ---------------------------------------------------------------------------------------------------------

void SpaceData::IncreaseRetFlagCount() {
    if (stamp_ < c_uiRetFlagMaxConnt) {
        stamp_ += c_uiRetFlagIncreaseValue;
    } else {
        // Here stamp values begin to repeat. The round moves on with them, so that stamp and round
        // together still differ from those of earlier searches.
        stamp_ = c_uiRetFlagMinCount;
        ++stampRound_;
    }
}

void SpaceData::stamp(stuGraphUnit& unit, Scope scope) const {
    stamp(unit);
    // With the whole entity stamped, select passes over its other units when it comes to them, and
    // the entity is found through one unit only.
    if (scope == Scope::entity) eachOfEntity(&unit, [this](stuGraphUnit& u) { stamp(u); });
}

// ---- Selection ------------------------------------------------------------------------------------------------------

bool SpaceData::isWanted(const Region& region, stuGraphUnit& unit, GetFlag flag, Scope scope) const {
    KY_ASSERT(flag != 0);
    // A unit without display order bits can't be selected, whatever the flag. The box test spares
    // the costly look at the geometry.
    if (!(unit.flags & c_uiDisplayOrderMask) || !region.box.overlaps(unit)) return false;
    // The flag must suit the shape: kWindow with a polygon, or kWindowPolyline with a rectangle,
    // matches neither here nor below and selects nothing.
    if (flag == (region.polygon ? kWindowPolyline : kWindow)) {
        bool inside = true;
        // Stamping goes on after the first unit that lies outside; only the geometry test is
        // skipped then. One such unit settles it for the entity, so the others needn't be tried
        // again in this search.
        const auto look = [&](stuGraphUnit& u) { stamp(u), inside = inside && region.contains(u, scope); };
        scope == Scope::entity ? eachOfEntity(&unit, look) : look(unit);
        return inside;
    }
    // For kBox the overlap tested above is enough. With a turned rectangle that is the upright box
    // around it, not its turned sides.
    const bool wanted =
        flag == (region.polygon ? kCrossPolyline : kCross) ? region.isMetBy(unit) : flag == kBox && !region.polygon;
    // Unlike above, a refused unit leaves no stamp: another unit of the same entity may still
    // touch the region, and one is enough.
    if (wanted) stamp(unit, scope);
    return wanted;
}

// Adds to the chain that comes in with result, which may be null. The answer is true only if the
// walk was finished and the chain isn't empty, even when its units all came from before. A walk
// that gave way answers false but leaves what it had found in result.
bool SpaceData::select(const Region& region, stuGraphUnit*& result, GetFlag flag, Scope scope, bool giveWay,
                       SpaceDataForGet* cursor) {
    if (!region.box.overlapsSquare() || (giveWay && mouseWaits())) return false;
    ++asked_;
    IncreaseRetFlagCount();
    // What the chain already holds gets the new stamp, so it isn't linked a second time; that
    // would cut the chain or close it to a ring. By entity, the check saves stamping the same
    // entity once for each of its units.
    for (stuGraphUnit* unit = result; unit; unit = unit->nextResult)
        if (!isStamped(*unit)) stamp(*unit, scope);
    const bool finished = store_->cells.visit(region.box, [&](stuGraphUnit& unit) {
        if (region.box.overlaps(unit) && !isStamped(unit) && isWanted(region, unit, flag, scope)) {
            prepend(result, unit);
            // Put in front as in the chain, so both keep the same order.
            if (cursor) cursor->units_.push_front(&unit);
        }
        return !giveWay || !mouseWaits();
    });
    return finished && result;
}

bool SpaceData::Get(double x1, double y1, double x2, double y2, stuGraphUnit*& result, GetFlag flag) {
    // By entity, one unit stands in the result for all units joined by prev and next.
    return select(Region::rectangle(x1, y1, x2, y2), result, flag, Scope::entity);
}
bool SpaceData::Get(const std::vector<KtGePoint2d>& polygon, stuGraphUnit*& result, GetFlag flag) {
    // The region keeps only a pointer to the polygon, which the caller's reference keeps alive
    // during the call.
    return select(Region::inside(polygon), result, flag, Scope::entity);
}
bool SpaceData::GetForRotation(double x1, double y1, double x2, double y2, double angle, stuGraphUnit*& result,
                               GetFlag flag) {
    return select(Region::rectangle(x1, y1, x2, y2, angle), result, flag, Scope::entity);
}
bool SpaceData::GetForFastExitWhenMessage(double x1, double y1, double x2, double y2, stuGraphUnit*& result,
                                          GetFlag flag) {
    // A false answer can mean that nothing was found or that a mouse message was waiting.
    return select(Region::rectangle(x1, y1, x2, y2), result, flag, Scope::entity, true);
}
bool SpaceData::GetForFastExitWhenMessageForRotation(double x1, double y1, double x2, double y2, stuGraphUnit*& result,
                                                     GetFlag flag, double angle) {
    return select(Region::rectangle(x1, y1, x2, y2, angle), result, flag, Scope::entity, true);
}
bool SpaceData::GetSubEntity(double x1, double y1, double x2, double y2, stuGraphUnit*& result, GetFlag flag) {
    // By unit, neighbours in the entity are neither judged nor stamped along, so several units of
    // one entity can be in the result.
    return select(Region::rectangle(x1, y1, x2, y2), result, flag, Scope::unit);
}
bool SpaceData::GetForRotationSubEntity(double x1, double y1, double x2, double y2, double angle, stuGraphUnit*& result,
                                        GetFlag flag) {
    return select(Region::rectangle(x1, y1, x2, y2, angle), result, flag, Scope::unit);
}

SpaceDataForGet* SpaceData::cursor(const Region& region, GetFlag flag, Scope scope, bool giveWay) {
    auto found = std::make_unique<SpaceDataForGet>(this, nullptr);
    // The cursor exists before the search because select fills its head_ and units_. If select
    // answers false, also after giving way halfway, the cursor is destroyed and the caller gets
    // null; otherwise the caller owns it.
    return select(region, found->head_, flag, scope, giveWay, found.get()) ? found.release() : nullptr;
}
SpaceDataForGet* SpaceData::Get(double x1, double y1, double x2, double y2, GetFlag flag, double angle) {
    return cursor(Region::rectangle(x1, y1, x2, y2, angle), flag, Scope::entity);
}
SpaceDataForGet* SpaceData::Get(const std::vector<KtGePoint2d>& polygon, GetFlag flag) {
    // Fewer than three points enclose nothing, and other flags would match no polygon in isWanted.
    if (polygon.size() < 3 || (flag != kCrossPolyline && flag != kWindowPolyline)) return nullptr;
    return cursor(Region::inside(polygon), flag, Scope::entity);
}
SpaceDataForGet* SpaceData::GetSubEntity(double x1, double y1, double x2, double y2, GetFlag flag, double angle) {
    return cursor(Region::rectangle(x1, y1, x2, y2, angle), flag, Scope::unit);
}
SpaceDataForGet* SpaceData::GetForFastExitWhenMessage(double x1, double y1, double x2, double y2, GetFlag flag,
                                                      double angle) {
    return cursor(Region::rectangle(x1, y1, x2, y2, angle), flag, Scope::entity, true);
}

// ---- One unit and a region ------------------------------------------------------------------------------------------

bool SpaceData::IsNeedGet(double x1, double y1, double x2, double y2, stuGraphUnit* unit, GetFlag flag) {
    // Goes by the current stamp and doesn't draw a new one, yet isWanted stamps here as in a
    // search. The unit must not be null.
    return isWanted(Region::rectangle(x1, y1, x2, y2), *unit, flag, Scope::entity);
}
bool SpaceData::IsNeedGet(double x1, double y1, double x2, double y2, const std::vector<KtGePoint2d>& polygon,
                          stuGraphUnit* unit, GetFlag flag) {
    // The box is taken as given, not worked out from the polygon. It has to enclose the polygon,
    // because units and segments outside the box are refused first.
    return isWanted({.box = {x1, y1, x2, y2}, .polygon = &polygon}, *unit, flag, Scope::entity);
}
bool SpaceData::IsNeedGetSubEntity(double x1, double y1, double x2, double y2, stuGraphUnit* unit, GetFlag flag) {
    return isWanted(Region::rectangle(x1, y1, x2, y2), *unit, flag, Scope::unit);
}
bool SpaceData::IsNeedGetForRotation(double x1, double y1, double x2, double y2, double fx1, double fy1, double fx2,
                                     double fy2, const KtGeMatrix2d& toFrame, stuGraphUnit* unit, GetFlag flag) {
    // Box, frame and matrix must belong together as Region::turned would make them: the box
    // refuses quickly, the frame decides.
    return isWanted({{x1, y1, x2, y2}, {fx1, fy1, fx2, fy2}, toFrame}, *unit, flag, Scope::entity);
}
bool SpaceData::IsNeedGetForRotationSubEntity(double x1, double y1, double x2, double y2, double fx1, double fy1,
                                              double fx2, double fy2, const KtGeMatrix2d& toFrame, stuGraphUnit* unit,
                                              GetFlag flag) {
    return isWanted({{x1, y1, x2, y2}, {fx1, fy1, fx2, fy2}, toFrame}, *unit, flag, Scope::unit);
}

bool SpaceData::isNeedGetForCross(double x1, double y1, double x2, double y2, stuGraphUnit* unit) {
    // This and the calls below ask for the geometry alone: no flag, no display order and no stamp.
    return Region::rectangle(x1, y1, x2, y2).isMetBy(*unit);
}
bool SpaceData::isNeedGetForCrossForRotation(double fx1, double fy1, double fx2, double fy2,
                                             const KtGeMatrix2d& toFrame, stuGraphUnit* unit) {
    // The box may stay empty, since a rectangle is met by its frame and matrix alone. The window
    // test below needs the box, too, and therefore goes through turned.
    return Region{.frame = {fx1, fy1, fx2, fy2}, .toFrame = toFrame}.isMetBy(*unit);
}
bool SpaceData::isNeedGetForCrossPolyline(const std::vector<KtGePoint2d>& polygon, stuGraphUnit* unit) {
    return Region::inside(polygon).isMetBy(*unit);
}
bool SpaceData::isNeedGetForWindow(double x1, double y1, double x2, double y2, stuGraphUnit* unit) {
    return Region::rectangle(x1, y1, x2, y2).contains(*unit);
}
bool SpaceData::isNeedGetForWindowForRotation(double fx1, double fy1, double fx2, double fy2,
                                              const KtGeMatrix2d& toFrame, stuGraphUnit* unit) {
    return Region::turned({fx1, fy1, fx2, fy2}, toFrame).contains(*unit);
}
bool SpaceData::isNeedGetForWindowPolyline(const std::vector<KtGePoint2d>& polygon, stuGraphUnit* unit) {
    return Region::inside(polygon).contains(*unit);
}

// ---- Display --------------------------------------------------------------------------------------------------------

bool SpaceData::forDisplay(std::span<const DisplayArea> areas, std::vector<stuGraphUnit*>* chains,
                           stuGraphUnit** highlight, bool withHighlighted) {
    // Cleared before the first return, so a false answer leaves no old chains with the caller.
    if (chains) chains->clear();
    if (highlight) *highlight = nullptr;
    std::vector<Region> regions;
    for (const auto& [x1, y1, x2, y2, angle] : areas)
        if (const Region region = Region::rectangle(x1, y1, x2, y2, angle); region.box.overlapsSquare())
            regions.push_back(region);
    if (regions.empty()) return false;
    ++asked_;
    Chain classes[4], highlighted;
    const auto take = [&](stuGraphUnit& unit) {
        // This comes before the test for c_uiFlagNoDisplay, so a unit with both flags still counts
        // as highlighted. With withHighlighted it is treated like an ordinary unit.
        if (unit.flags & c_uiFlagVirtual && !withHighlighted)
            highlighted.append(unit);
        else if (!(unit.flags & c_uiFlagNoDisplay))
            classes[(unit.flags & c_uiDisplayOrderMask) / 0x10000].append(unit);
    };
    UnitPool& units = store_->units;
    if (!chains) {
        // Only highlighted units are asked for, so their own set is gone through instead of the
        // cells. any_of takes a unit once even if several areas show it.
        units.highlighted.each([&](std::size_t number) {
            stuGraphUnit& unit = units.at(number);
            if (std::ranges::any_of(regions, [&](const Region& region) { return region.shows(unit); })) take(unit);
        });
    } else if (regions.size() == 1) {
        const auto isSeen = [&](const stuGraphUnit& unit) { return regions[0].shows(unit); };
        eachInOrder(store_->cells, units, regions[0].box, isSeen, take);
    } else {
        for (const Region& region : regions)
            store_->cells.visit(region.box, [&](stuGraphUnit& unit) {
                // The set keeps a number once, however many areas or cells the unit lies in, and
                // hands the units on in the same order as for a single area.
                if (region.shows(unit)) units.found.insert(UnitPool::numberOf(unit));
                return true;
            });
        units.found.takeEach([&](std::size_t number) { take(units.at(number)); });
    }
    if (chains)
        for (Chain& chain : classes) chains->push_back(chain.finish());
    if (highlight) *highlight = highlighted.finish();
    return true;
}

const std::vector<SpaceData::stuGraphUnit*>& SpaceData::ViewPorts() const { return store_->units.viewPorts; }

bool SpaceData::GetForDisplayAndVirtual(const DisplayArea& area, std::vector<stuGraphUnit*>& chains,
                                        stuGraphUnit*& highlight) {
    return forDisplay({&area, 1}, &chains, &highlight);
}
bool SpaceData::GetForDisplayNoVirtual(const DisplayArea& area, std::vector<stuGraphUnit*>& chains) {
    return forDisplay({&area, 1}, &chains, nullptr);
}
bool SpaceData::GetForDisplayNoVirtual(std::span<const DisplayArea> areas, std::vector<stuGraphUnit*>& chains,
                                       bool withHighlighted) {
    return forDisplay(areas, &chains, nullptr, withHighlighted);
}
bool SpaceData::GetForDisplayOnlyVirtual(std::span<const DisplayArea> areas, stuGraphUnit*& highlight) {
    // The other display calls answer true even if nothing was found, as long as an area overlaps
    // the square; this one needs a highlighted unit.
    return forDisplay(areas, nullptr, &highlight) && highlight;
}

// ---- By value -------------------------------------------------------------------------------------------------------

SpaceDataForGetWithExdata* SpaceData::withExdata(stuGraphUnit* unit) {
    if (!unit) return nullptr;
    ++asked_;
    // The result is this one unit, so a link left by an earlier search must go.
    unit->nextResult = nullptr;
    return new SpaceDataForGetWithExdata(this, unit);
}

SpaceDataForGetWithExdata* SpaceData::GetWithExdata(std::int64_t exdata) {
    stuGraphUnit* found = nullptr;
    // Goes through the pool unit by unit and stops at the first match, so the time grows with the
    // number of units.
    store_->units.all([&](stuGraphUnit& unit) {
        if (unit.kind() && unit.exdata == exdata) found = &unit;
        return !found;
    });
    return withExdata(found);
}

SpaceDataForGetWithExdata* SpaceData::GetWithExdata(double x1, double y1, double x2, double y2, std::int64_t exdata) {
    const Box box = Box::of(x1, y1, x2, y2);
    if (!box.overlapsSquare()) return nullptr;
    stuGraphUnit* found = nullptr;
    // The cell in which a unit with just this box is usually filed comes first. The unit may be in another one: filing
    // starts in the space that was used last, and there a box on the border of the space belongs to that space alone.
    const auto look = [&](stuGraphUnit& unit) {
        if (unit.exdata == exdata && box.touches(unit)) found = &unit;
        return !found;
    };
    // A walk answers false once look has stopped it, so the wider one runs only if the first found
    // nothing.
    if (store_->cells.visitFiled(box, look)) store_->cells.visit(box, look);
    return withExdata(found);
}
