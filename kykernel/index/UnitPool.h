// The units of one index, in blocks of 32. One that was given back is used next.
#pragma once
#include "inc/SpaceData.h"
#include "kybase/KySlabs.h"

class UnitPool {
public:
    using Unit = SpaceData::stuGraphUnit;

    explicit UnitPool(KySlabs& memory) : memory_(memory) {}
    UnitPool(const UnitPool&) = delete;
    UnitPool& operator=(const UnitPool&) = delete;
    ~UnitPool() { clear(); }

    Unit& take() {
        if (Unit* const unit = free_) {
            free_ = std::exchange(unit->prev, nullptr);
            return *unit;
        }
        if (!blocks_ || blocks_->taken == kUnits) {
            Block* const block = memory_.make<Block>();
            block->next = std::exchange(blocks_, block);
        }
        Unit& unit = blocks_->units[blocks_->taken];
        unit.slotIndex = blocks_->taken++;
        return unit;
    }
    // With what it owns.
    void give(Unit& unit) {
        release(unit);
        unit.prev = std::exchange(free_, &unit);
    }
    void clear() {
        all([](Unit& unit) { return release(unit), true; });
        blocks_ = nullptr;
        free_ = nullptr;
    }

    // Every unit, those that were given back too (their kind is 0), until one answers false.
    template <class Visit>
    bool all(Visit visit) {
        for (Block* block = blocks_; block; block = block->next)
            for (unsigned i = 0; i < block->taken; ++i)
                if (!visit(block->units[i])) return false;
        return true;
    }

private:
    static constexpr unsigned kUnits = 32;
    struct Block {
        Block* next = nullptr;
        std::uint32_t taken = 0;  // units from here on were never used
        Unit units[kUnits] = {};
    };

    static void release(Unit& unit) {
        SpaceData::FreePropData(&unit);
        const std::uint32_t slotIndex = unit.slotIndex;
        unit = {};
        unit.slotIndex = slotIndex;
    }

    KySlabs& memory_;
    Block* blocks_ = nullptr;
    Unit* free_ = nullptr;
};
