#include "kykernel/draw/UnitOrder.h"

#include <array>
#include <numeric>
#include <ranges>

namespace kydraw {
namespace {
bool isFill(const SpaceData::stuGraphUnitHead& unit) { return unit.kind() == SpaceData::kSolidFill; }
bool isBelow(const SpaceData::stuGraphUnitHead& unit, std::int64_t order, const UnitOrder::Entry& other) {
    return order != other.order ? order < other.order : isFill(unit) && !isFill(other.unit);
}
}  // namespace

void UnitOrder::read(const Unit* head) {
    entries_.clear();
    places_.clear();
    fills_ = 0;
    isInOrder_ = true;
    for (const Unit* unit = head; unit; unit = unit->nextResult) {
        isInOrder_ = isInOrder_ && (entries_.empty() || !isBelow(*unit, unit->drawOrder, entries_.back()));
        entries_.push_back({*unit, unit->drawOrder, unit});
        fills_ += isFill(*unit);
    }
}

// A radix sort from the lowest digit on: each pass keeps the order of equals.
void UnitOrder::sort() {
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
}  // namespace kydraw
