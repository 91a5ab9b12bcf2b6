#include "kykernel/draw/UnitWalk.h"

#include <algorithm>

#include "inc/DebugDrawCount.h"
#include "inc/KernelData.h"
#include "inc/KyAnimationStatus.h"
#include "kybase/KyBase.h"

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

class Walk {
public:
    Walk(const LayerRules& rules, const Pass& pass, UnitPainter& painter)
        : rules_(rules), pass_(pass), painter_(painter) {
        if (KyT::IsZero(pass.widthScale, KyBase::kDblEpsilon)) pass_.widthScale = 0.1;
        if (pass.widthScale > 100) pass_.widthScale = 100;
    }
    void chain(const Unit* head, bool isFirst);

private:
    struct Place {
        explicit Place(const Unit& u) : order(u.drawOrder), isFill(u.kind() == SpaceData::kSolidFill), unit(&u) {}
        std::int64_t order;
        bool isFill;
        const Unit* unit;
        // Within one order the solid fills lie under the rest.
        bool operator<(const Place& other) const {
            return order != other.order ? order < other.order : isFill > other.isFill;
        }
    };
    void putInOrder();
    void draw(const Unit& unit, bool isOrdered, bool isFirst);
    Ky::stuPixel colourOf(const Ky::stuLineGraphProperty& property, bool isFirst) const;
    int widthOf(const Ky::stuLineGraphProperty& property) const;

    const LayerRules& rules_;
    Pass pass_;
    UnitPainter& painter_;
    const bool isAnimating_ = KyAnimationStatus::Instance()->IsAnimation();
    const bool drawsSmall_ = isAnimating_ || KernelData::Instance()->IsDisplaySmallObject();
    const unsigned selection_ = rules_.selection ? KernelData::Instance()->GetSelectColor() : 0;
    std::vector<const Unit*> units_;  // of the chain that is being drawn
};

void Walk::chain(const Unit* head, bool isFirst) {
    const bool isOrdered =
        !isAnimating_ && KernelData::Instance()->IsEnableDrawOrder() && (!isFirst || rules_.firstOrdered);
    bool isInOrder = true;
    units_.clear();
    for (const Unit* unit = head; unit; unit = unit->nextResult) {
        fetchLaterThan(unit);
        isInOrder = isInOrder && (units_.empty() || !(Place(*unit) < Place(*units_.back())));
        units_.push_back(unit);
    }
    if (isOrdered && !isInOrder) putInOrder();

    // A query's units lie all over the memory, so the next ones are fetched meanwhile.
    constexpr std::size_t kAhead = 8;
    for (std::size_t i = 0; i < units_.size(); ++i) {
        __builtin_prefetch(units_[std::min(i + kAhead, units_.size() - 1)]);
        draw(*units_[i], isOrdered, isFirst);
    }
}

void Walk::putInOrder() {
    std::vector<Place> places;
    places.reserve(units_.size());
    for (const Unit* unit : units_) places.emplace_back(*unit);
    std::stable_sort(places.begin(), places.end());
    std::transform(places.begin(), places.end(), units_.begin(), [](const Place& place) { return place.unit; });
}

void Walk::draw(const Unit& unit, bool isOrdered, bool isFirst) {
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

    const int dimming = rules_.dimmed ? *property.pLayerBright : 0;
    if (dimming != 0)
        for (std::uint8_t* const channel : {&colour.red, &colour.green, &colour.blue})
            *channel = static_cast<std::uint8_t>(std::max(*channel - dimming, 110));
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
    Walk walk(rules, pass, painter);
    for (std::size_t i = 0; i < chains.size(); ++i)
        if (i > 0 || !rules.firstArranged || !pass.isPrintSetup) walk.chain(chains[i], i == 0);
}
}  // namespace draw
