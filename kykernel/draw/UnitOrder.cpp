#include "kykernel/draw/UnitOrder.h"

#include <numeric>
#include <ranges>
#include <utility>

namespace kydraw {
std::size_t UnitOrder::layerOf(const SpaceData::stuGraphUnitHead& unit, Rule rule) {
    const bool isFill = unit.kind() == SpaceData::kSolidFill;
    if (unit.liesBelow() && rule.byDrawOrder) return 0;
    return rule.fillsAndImagesFirst && (isFill || unit.kind() == SpaceData::kImage) ? 1 : 2;
}

void UnitOrder::read(const Unit* head, Rule rule) {
    entries_.clear();
    places_.clear();
    Layers counts{};
    bool isAsBuilt = true, isInOrder = true, isAlike = true;
    std::uint64_t lastMade = 0;
    std::pair<std::int64_t, std::size_t> last;
    for (const Unit* unit = head; unit; unit = unit->nextResult) {
        const std::pair now(rule.byDrawOrder ? unit->drawOrder : 0, layerOf(*unit, rule));
        isAsBuilt = isAsBuilt && lastMade <= unit->made;
        isAlike = isAlike && (unit == head || last == now);
        isInOrder = isInOrder && (unit == head || last <= now);
        lastMade = unit->made;
        last = now;
        ++counts[now.second];
        entries_.push_back({*unit, now.first, unit});
    }
    if (!isAsBuilt) sortByMaking();
    if (!isAlike && !(isAsBuilt && isInOrder)) sortByDrawOrder(rule, counts);
}

void UnitOrder::sortByMaking() {
    for (std::uint32_t i = 0; i < entries_.size(); ++i) places_.push_back({entries_[i].from->made, i});
    sortPlaces();
}

void UnitOrder::sortByDrawOrder(Rule rule, Layers next) {
    std::exclusive_scan(next.begin(), next.end(), next.begin(), 0u);
    sorted_.resize(entries_.size());
    for (std::uint32_t i = 0; i < entries_.size(); ++i) {
        const std::uint32_t entry = places_.empty() ? i : places_[i].entry;
        const Entry& e = entries_[entry];
        constexpr std::uint64_t kZero = std::uint64_t{1} << 63;  // so that negative ones come first
        sorted_[next[layerOf(e.unit, rule)]++] = {static_cast<std::uint64_t>(e.order) + kZero, entry};
    }
    places_.swap(sorted_);
    sortPlaces();
}

// A radix sort from the lowest digit on: each pass keeps the order of equals.
void UnitOrder::sortPlaces() {
    const auto [least, most] = std::ranges::minmax(places_ | std::views::transform(&Place::key));
    sorted_.resize(places_.size());
    constexpr unsigned kBits = 11, kDigits = 1 << kBits;
    for (unsigned shift = 0; shift < 64 && (most - least) >> shift; shift += kBits) {
        const auto digit = [=](const Place& place) { return (place.key - least) >> shift & (kDigits - 1); };
        std::array<std::uint32_t, kDigits> at{};
        for (const Place& place : places_) ++at[digit(place)];
        std::exclusive_scan(at.begin(), at.end(), at.begin(), 0u);
        for (const Place& place : places_) sorted_[at[digit(place)]++] = place;
        places_.swap(sorted_);
    }
}
}  // namespace kydraw
