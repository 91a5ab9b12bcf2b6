#include "kykernel/draw/UnitOrder.h"

#include <array>
#include <numeric>
#include <ranges>
#include <tuple>

namespace kydraw {
std::size_t UnitOrder::layerOf(const SpaceData::stuGraphUnitHead& unit, Rule rule) {
    const bool isFill = unit.kind() == SpaceData::kSolidFill;
    if (unit.liesBelow() && rule.byDrawOrder) return 0;
    return rule.fillsAndImagesFirst && (isFill || unit.kind() == SpaceData::kImage) ? 1 : 2;
}

void UnitOrder::read(const Unit* head, Rule rule) {
    entries_.clear();
    places_.clear();
    bool isInOrder = true, isAsBuilt = true, isOneLayer = true, isOneOrder = true;
    std::tuple<std::int64_t, std::size_t, std::uint64_t> last;
    const auto& [lastOrder, lastLayer, lastMade] = last;
    for (const Unit* unit = head; unit; unit = unit->nextResult) {
        const std::tuple now(rule.byDrawOrder ? unit->drawOrder : 0, layerOf(*unit, rule), std::uint64_t{unit->made});
        const auto& [order, layer, made] = now;
        if (unit == head) last = now;
        isInOrder = isInOrder && last <= now;
        isAsBuilt = isAsBuilt && lastMade <= made;
        isOneLayer = isOneLayer && lastLayer == layer;
        isOneOrder = isOneOrder && lastOrder == order;
        last = now;
        entries_.push_back({*unit, order, unit});
    }
    if (isInOrder) return;
    // What decides first is sorted last.
    if (!isAsBuilt) sortBy([](const Entry& entry) { return entry.from->made; });
    if (!isOneLayer) sortBy([rule](const Entry& entry) { return layerOf(entry.unit, rule); });
    if (!isOneOrder) sortBy([](const Entry& entry) { return entry.order; });
}

// A radix sort from the lowest digit on: each pass keeps the order of equals.
template <class Key>
void UnitOrder::sortBy(Key key) {
    if (places_.empty())
        for (std::uint32_t i = 0; i < entries_.size(); ++i) places_.push_back({0, i});
    for (Place& place : places_) place.key = key(entries_[place.entry]);
    const auto [least, most] = std::ranges::minmax(places_ | std::views::transform(&Place::key));
    sorted_.resize(places_.size());
    const auto above = [=](std::int64_t key) { return std::uint64_t(key) - std::uint64_t(least); };
    constexpr unsigned kBits = 11, kDigits = 1 << kBits;
    for (unsigned shift = 0; shift < 64 && above(most) >> shift; shift += kBits) {
        const auto digit = [=](const Place& place) { return above(place.key) >> shift & (kDigits - 1); };
        std::array<std::uint32_t, kDigits> at{};
        for (const Place& place : places_) ++at[digit(place)];
        std::exclusive_scan(at.begin(), at.end(), at.begin(), 0u);
        for (const Place& place : places_) sorted_[at[digit(place)]++] = place;
        places_.swap(sorted_);
    }
}
}  // namespace kydraw
