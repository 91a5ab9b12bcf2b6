// The units of one index, in blocks of 32. A new unit takes the place of the one that was given back last.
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
            block->pool = this;
        }
        Unit& unit = blocks_->units[blocks_->taken];
        unit.slotIndex = blocks_->taken++;
        return unit;
    }
    // Frees the unit's place, but not what the unit owns: that is left to the caller.
    void give(Unit& unit) {
        const std::uint32_t slotIndex = unit.slotIndex;
        unit = {};
        unit.slotIndex = slotIndex;
        unit.prev = std::exchange(free_, &unit);
    }
    // Ends every unit, with what it owns. Those that the host makes meanwhile stay.
    void clear() {
        free_ = nullptr;
        for (Block* block = std::exchange(blocks_, nullptr); block; block = block->next)
            for (unsigned i = 0; i < block->taken; ++i) {
                Unit ended = std::exchange(block->units[i], {});
                SpaceData::FreePropData(&ended);
            }
    }
    bool isEmpty() const { return !blocks_; }
    // The pool of a unit that it has made.
    static UnitPool& of(Unit& unit) { return *reinterpret_cast<Block*>(&unit - unit.slotIndex)->pool; }

    std::vector<SpaceData::ChangedHighlight> changedHighlights;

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
        Unit units[kUnits] = {};  // first, so that each of them leads to the pool
        UnitPool* pool = nullptr;
        Block* next = nullptr;
        std::uint32_t taken = 0;  // units from here on were never used
    };

    KySlabs& memory_;
    Block* blocks_ = nullptr;
    Unit* free_ = nullptr;
};
