#include "kykernel/draw/UnitWalk.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <numeric>
#include <optional>
#include <ranges>

#include "inc/DebugDrawCount.h"
#include "inc/KernelData.h"
#include "inc/KyAnimationStatus.h"
#include "inc/KyDisplayRecord.h"
#include "kybase/HugePages.h"

namespace draw {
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

void fetchLaterThan(const Unit* unit) {
    const auto* const later =
        reinterpret_cast<const Unit*>(reinterpret_cast<std::intptr_t>(unit) + std::intptr_t{unit->laterInResult} * 8);
    __builtin_prefetch(&later->flags);
    __builtin_prefetch(&later->nextResult);
}

struct DrawCounted {
    DrawCounted() { DEBUG_DRAW_COUNT::Increase(); }
    DrawCounted(const DrawCounted&) = delete;
    DrawCounted& operator=(const DrawCounted&) = delete;
    ~DrawCounted() { DEBUG_DRAW_COUNT::Decrease(); }
};

// The shown units of a chain, as they are drawn. What order and pixels need is copied when the chain is followed: its
// units lie all over the memory, so a second visit would cost as much as the first.
class Shown {
public:
    void read(const Unit* head) {
        entries_.clear();
        places_.clear();
        fills_ = 0;
        isInOrder_ = true;
        for (const Unit* unit = head; unit; unit = unit->nextResult) {
            fetchLaterThan(unit);
            isInOrder_ = isInOrder_ && (entries_.empty() || !isBelow(*unit, unit->drawOrder, entries_.back()));
            entries_.push_back({*unit, unit->drawOrder, unit});
            fills_ += isFill(*unit);
        }
    }
    void putInOrder();
    struct Entry {
        SpaceData::stuGraphUnitHead unit;
        std::int64_t order;
        const Unit* from;
    };
    // Until one answers false.
    template <class Draw>
    void each(Draw draw) const {
        if (places_.empty()) {
            std::ranges::all_of(entries_, draw);
            return;
        }
        constexpr std::size_t kAhead = 8;
        for (std::size_t i = 0; i < places_.size(); ++i) {
            __builtin_prefetch(&entries_[places_[std::min(i + kAhead, places_.size() - 1)].entry]);
            if (!draw(entries_[places_[i].entry])) return;
        }
    }

private:
    template <class T>
    using Array = std::vector<T, HugePages<T>>;
    struct Place {
        std::uint64_t order;  // above the least
        std::uint32_t entry;
    };
    static bool isFill(const SpaceData::stuGraphUnitHead& unit) { return unit.kind() == SpaceData::kSolidFill; }
    // Within one order the solid fills lie under the rest.
    static bool isBelow(const SpaceData::stuGraphUnitHead& unit, std::int64_t order, const Entry& other) {
        return order != other.order ? order < other.order : isFill(unit) && !isFill(other.unit);
    }

    Array<Entry> entries_;
    Array<Place> places_, sorted_;  // in which order to draw the entries; none: as they are
    std::size_t fills_ = 0;
    bool isInOrder_ = true;
};

// By digits, from the lowest on; each pass keeps the order of equals.
void Shown::putInOrder() {
    if (isInOrder_) return;
    const auto [least, most] = std::ranges::minmax(entries_ | std::views::transform(&Entry::order));
    places_.resize(entries_.size());
    sorted_.resize(entries_.size());
    auto fill = places_.begin(), rest = fill + static_cast<std::ptrdiff_t>(fills_);
    for (std::uint32_t i = 0; i < entries_.size(); ++i)
        *(isFill(entries_[i].unit) ? fill : rest)++ = {std::uint64_t(entries_[i].order) - std::uint64_t(least), i};

    constexpr unsigned kBits = 11, kDigits = 1 << kBits;
    const std::uint64_t range = std::uint64_t(most) - std::uint64_t(least);
    for (unsigned shift = 0; shift < 64 && range >> shift; shift += kBits) {
        const auto digit = [=](const Place& place) { return place.order >> shift & (kDigits - 1); };
        std::array<std::uint32_t, kDigits> at{};
        for (const Place& place : places_) ++at[digit(place)];
        std::exclusive_scan(at.begin(), at.end(), at.begin(), 0u);
        for (const Place& place : places_) sorted_[at[digit(place)]++] = place;
        places_.swap(sorted_);
    }
}

// Its memory serves the next drawing: new pages would cost a third of every thin line. A viewport draws in the middle
// of another drawing, and animations in threads of their own.
class KeptShown {
public:
    KeptShown() : shown_(spare_.exchange(nullptr)) {
        if (!shown_) shown_ = new Chains;
    }
    KeptShown(const KeptShown&) = delete;
    KeptShown& operator=(const KeptShown&) = delete;
    ~KeptShown() { delete spare_.exchange(shown_); }
    std::vector<Shown>& operator*() const { return *shown_; }

private:
    using Chains = std::vector<Shown>;
    struct Spare : std::atomic<Chains*> {
        using std::atomic<Chains*>::atomic;
        ~Spare() { delete load(); }
    };
    static inline Spare spare_{nullptr};
    Chains* shown_;
};

class Walk {
public:
    Walk(const LayerRules& rules, const Pass& pass, UnitPainter& painter)
        : rules_(rules), pass_(pass), painter_(painter) {}
    void chains(const std::vector<Unit*>& heads);

private:
    void chain(Shown& shown, bool isFirst);
    // What the host draws itself may empty the index, whose memory then holds other things.
    bool isOver() const { return Ky::stuDisplayRecord::timesEmptied(pass_.display) != timesEmptied_; }
    void draw(const SpaceData::stuGraphUnitHead& unit, bool isOrdered, bool isFirst);
    Ky::stuPixel colourOf(const Ky::stuLineGraphProperty& property, bool isFirst) const;
    int widthOf(const Ky::stuLineGraphProperty& property) const;

    const LayerRules& rules_;
    const Pass& pass_;
    UnitPainter& painter_;
    const bool isAnimating_ = KyAnimationStatus::Instance()->IsAnimation();
    const bool drawsSmall_ = isAnimating_ || KernelData::Instance()->IsDisplaySmallObject();
    const unsigned selection_ = rules_.selection ? KernelData::Instance()->GetSelectColor() : 0;
    const std::optional<std::size_t> timesEmptied_ = Ky::stuDisplayRecord::timesEmptied(pass_.display);
    const std::size_t timesRemoved_ = SpaceData::TimesRemoved();
};

// All are read first: what the host draws itself may remove units, or ask the index, which links them anew.
void Walk::chains(const std::vector<Unit*>& heads) {
    const KeptShown kept;
    std::vector<Shown>& shown = *kept;
    if (shown.size() < heads.size()) shown.resize(heads.size());
    for (std::size_t i = 0; i < heads.size(); ++i) shown[i].read(heads[i]);
    for (std::size_t i = 0; i < heads.size(); ++i)
        if (i > 0 || !rules_.firstArranged || !pass_.isPrintSetup) chain(shown[i], i == 0);
}

void Walk::chain(Shown& shown, bool isFirst) {
    const bool isOrdered =
        !isAnimating_ && KernelData::Instance()->IsEnableDrawOrder() && (!isFirst || rules_.firstOrdered);
    if (isOrdered) shown.putInOrder();
    shown.each([&](const Shown::Entry& entry) {
        const bool isAsItWas = SpaceData::TimesRemoved() == timesRemoved_;
        if (!isAsItWas && isOver()) return false;
        const SpaceData::stuGraphUnitHead& unit = isAsItWas ? entry.unit : *entry.from;
        if (unit.kind()) draw(unit, isOrdered, isFirst);  // else the host has removed it
        return true;
    });
}

void Walk::draw(const SpaceData::stuGraphUnitHead& unit, bool isOrdered, bool isFirst) {
    const auto* const property = static_cast<const Ky::stuLineGraphProperty*>(unit.graphProperty());
    KY_ASSERT(property);
    if (!property) return;

    const bool isDot = unit.extent <= pass_.onePixel;
    const bool isShown = *property->pLayerIsShow != 0 && property->isShow != 0;
    if (!isShown && (isDot || unit.kind() != SpaceData::kViewPort)) return;

    const DrawCounted counted;
    const Job job{unit, *property, colourOf(*property, isFirst), widthOf(*property), isShown};
    if (!isDot || (isOrdered && unit.kind() == SpaceData::kSolidFill))
        painter_.unit(job);
    else if (isOrdered || drawsSmall_)
        painter_.dot(job);
}

Ky::stuPixel Walk::colourOf(const Ky::stuLineGraphProperty& property, bool isFirst) const {
    constexpr unsigned kWhite = 0xFFFFFF;
    Ky::stuPixel colour = *property.pColor;
    if (selection_ != 0)
        colour.value = (colour.value & ~kWhite) | selection_;
    else if (pass_.whiteToBlack && (!isFirst || rules_.firstRecoloured) && (colour.value & kWhite) == kWhite)
        colour.value &= ~kWhite;

    constexpr int kDarkest = 110;  // dark colours turn into grey instead, or dimming would hide them on black
    const int dimming = rules_.dimmed ? *property.pLayerBright : 0;
    if (dimming != 0)
        for (std::uint8_t* const channel : {&colour.red, &colour.green, &colour.blue})
            *channel = static_cast<std::uint8_t>(std::max(*channel - dimming, kDarkest));
    return colour;
}

int Walk::widthOf(const Ky::stuLineGraphProperty& property) const {
    if (!pass_.showWidths) return 1;
    constexpr int kMost = std::numeric_limits<int>::max();
    const unsigned weight = *property.pLineWeight;  // the largest stand for "by default" and the like
    const double width = weight * pass_.widthScale;
    return weight <= kMost && width > 1 && width <= kMost ? static_cast<int>(width) : 1;
}
}  // namespace

void drawUnits(std::vector<Unit*>& chains, const LayerRules& rules, const Pass& pass, UnitPainter& painter) {
    if (chains.empty()) return;
    if (rules.firstArranged) chains.front() = arranged(chains.front());
    Walk(rules, pass, painter).chains(chains);
}
}  // namespace draw
