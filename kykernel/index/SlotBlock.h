// The blocks in which cells keep their units, 32 slots in each. Slots are used in order, but the one given back last
// comes first.
#pragma once
#include <bit>
#include <cstddef>

#include "inc/SpaceData.h"
#include "kybase/KySlabs.h"

// The first slots lie in the block, the others follow when they are needed: most cells hold few units.
template <class Slot, std::uint32_t kFirst>
class Slots {
public:
    bool isFull() const { return used_ == ~0u; }
    bool isEmpty() const { return used_ == 0; }

    Slot& take(SpaceData::stuGraphUnit& unit, std::uint32_t number, KySlabs& memory) {
        const std::uint32_t i = free_ == kNone ? fresh_++ : std::exchange(free_, at(free_).nextFree);
        if (i >= kFirst && !more_) {
            more_ = memory.make<More>();
            more_->owner = this;
        }
        Slot& slot = at(i);
        slot.unit = &unit;
        slot.number = number;
        slot.slotIndex = static_cast<std::uint8_t>(i);
        used_ |= 1u << i;
        return slot;
    }
    void give(Slot& slot) {
        slot.nextFree = std::exchange(free_, slot.slotIndex);
        used_ &= ~(1u << slot.slotIndex);
    }
    void clear() {
        used_ = fresh_ = 0;
        free_ = kNone;
    }
    // Fetches the slots that don't lie in the block itself, since they will be read soon.
    void fetch() const {
        constexpr std::size_t kCacheLine = 64;
        const char* const more = reinterpret_cast<const char*>(more_);
        for (std::size_t at = 0; more && at < sizeof(More); at += kCacheLine) __builtin_prefetch(more + at);
    }
    // The block that holds a slot.
    static Slots& of(Slot& slot) {
        if (slot.slotIndex < kFirst) return *containing<Slots>(&slot - slot.slotIndex, offsetof(Slots, first_));
        return *containing<More>(&slot - (slot.slotIndex - kFirst), offsetof(More, slots))->owner;
    }

    // Calls visit(unit, number) for every unit until a call answers false; then the answer is false, too. Slots with a
    // bit in `skipped`, and those that isWanted refuses, are left out.
    template <class Visit>
    bool visit(Visit& visit) const {
        return this->visit(visit, 0, [](const Slot&) { return true; });
    }
    template <class Visit, class IsWanted>
    bool visit(Visit& visit, std::uint32_t skipped, IsWanted isWanted) const {
        for (std::uint32_t left = used_ & ~skipped; left; left &= left - 1) {
            const Slot& slot = at(std::countr_zero(left));
            if (isWanted(slot) && !visit(*slot.unit, slot.number)) return false;
        }
        return true;
    }

private:
    static constexpr std::uint8_t kUnits = 32, kNone = kUnits;
    struct More {
        Slots* owner;
        Slot slots[kUnits - kFirst];
    };

    template <class Whole>
    static Whole* containing(Slot* part, std::size_t offset) {
        return reinterpret_cast<Whole*>(reinterpret_cast<char*>(part) - offset);
    }
    Slot& at(std::uint32_t i) { return i < kFirst ? first_[i] : more_->slots[i - kFirst]; }
    const Slot& at(std::uint32_t i) const { return const_cast<Slots*>(this)->at(i); }

    std::uint32_t used_ = 0;     // bit i: slot i holds a unit
    std::uint8_t fresh_ = 0;     // slots from here on were never used
    std::uint8_t free_ = kNone;  // the slot given back last
    More* more_ = nullptr;
    Slot first_[kFirst];
};

struct stuSearchPane;
struct SharedBlock;

// For a unit that lies in one cell alone.
struct AloneSlot {
    SpaceData::stuGraphUnit* unit;
    std::uint32_t number;  // in the pool: a search puts units in their order without a look at them
    std::uint8_t slotIndex, nextFree;
};
struct AloneBlock : Slots<AloneSlot, 6> {
    stuSearchPane* pane = nullptr;
    AloneBlock* nextSpare = nullptr;
};

// Which eighths of a cell a box touches: a bit for each column and each row. Boxes that have none in common don't
// overlap, so a query needn't read the unit, whose memory lies elsewhere.
struct stuTouch {
    std::uint8_t columns = 0xFF, rows = 0xFF;
    bool meets(stuTouch other) const { return columns & other.columns && rows & other.rows; }
};
// The same for all 8 by 8 cells of a space.
struct stuTouches {
    std::uint64_t columns, rows;
    stuTouch of(int cell) const {
        return {static_cast<std::uint8_t>(columns >> 8 * (cell % 8)),
                static_cast<std::uint8_t>(rows >> 8 * (cell / 8))};
    }
};

// For a unit that lies in several cells: it has a slot in each of them.
struct SharedSlot {
    SpaceData::stuGraphUnit* unit;
    std::uint32_t number;
    std::uint8_t slotIndex, nextFree;
    stuTouch touch;
    SharedSlot* nextOfUnit;
};
// The blocks of a cell form a list, and those of them that have room another.
struct SharedLinks {
    struct Link {
        SharedBlock* next = nullptr;
        SharedBlock** at = nullptr;  // what points here: the head of the list or the block before
    };
    Link inPane, inOpen;
    union {
        stuSearchPane* pane = nullptr;
        SharedBlock* nextSpare;  // of a block that no cell has
    };
    // Bits of the slots whose units also lie in the cell to the left, and of those whose units also lie in the cell
    // below.
    std::uint32_t alsoLeft = 0, alsoBelow = 0;
};
struct SharedBlock : SharedLinks, Slots<SharedSlot, 8> {};
