// In which order the units of a chain are drawn. The walk over them reads each chain into one of these lists.
#pragma once
#include <algorithm>
#include <atomic>
#include <cstdint>
#include <vector>

#include "inc/SpaceData.h"
#include "kybase/HugePages.h"

namespace kydraw {
// Copies what order and pixels need while it follows the chain: the units lie all over the memory, so a second visit
// would cost as much as the first.
class UnitOrder {
public:
    using Unit = SpaceData::stuGraphUnit;
    struct Entry {
        SpaceData::stuGraphUnitHead unit;
        std::int64_t order;
        const Unit* from;
    };
    struct Rule {
        bool byDrawOrder;          // and within one order the solid fills first
        bool fillsAndImagesFirst;  // of the chain, or of each draw order
    };

    void read(const Unit* head, Rule rule);

    // Hands on the entries in their order until one answers false.
    template <class Visit>
    void each(Visit visit) const {
        if (places_.empty()) {
            for (const Entry& entry : entries_) {
                if (!visit(entry)) return;
            }
            return;
        }
        // After edits neither the entries nor the records of their units lie in this order.
        constexpr std::size_t kAhead = 8;
        const auto ahead = [this](std::size_t i) -> const Entry& {
            return entries_[places_[std::min(i, places_.size() - 1)].entry];
        };
        for (std::size_t i = 0; i < places_.size(); ++i) {
            const Entry& later = ahead(i + 2 * kAhead);
            __builtin_prefetch(&later.unit);
            __builtin_prefetch(&later.from);
            __builtin_prefetch(ahead(i + kAhead).unit.property);
            if (!visit(entries_[places_[i].entry])) return;
        }
    }

private:
    template <class T>
    using Array = std::vector<T, HugePages<T>>;
    struct Place {
        std::int64_t key;
        std::uint32_t entry;
    };
    // Of units with the same draw order those of a lower layer lie below.
    static std::size_t layerOf(const SpaceData::stuGraphUnitHead& unit, Rule rule);
    template <class Key>
    void sortBy(Key key);

    Array<Entry> entries_;
    Array<Place> places_, sorted_;  // places_ stays empty while the chain's own order is the right one
};

// The lists of one drawing. Their memory serves the next drawing: new pages would add a third to the time of every thin
// line. Whoever draws meanwhile gets lists of their own: a viewport within the drawing, an animation in its thread.
class KeptOrders {
public:
    KeptOrders() : orders_(spare_.exchange(nullptr)) {
        if (!orders_) orders_ = new Orders;
    }
    KeptOrders(const KeptOrders&) = delete;
    KeptOrders& operator=(const KeptOrders&) = delete;
    ~KeptOrders() { delete spare_.exchange(orders_); }
    std::vector<UnitOrder>& operator*() const { return *orders_; }

private:
    using Orders = std::vector<UnitOrder>;
    struct Spare : std::atomic<Orders*> {
        using std::atomic<Orders*>::atomic;
        ~Spare() { delete load(); }
    };
    static inline Spare spare_{nullptr};
    Orders* orders_;
};
}  // namespace kydraw
