// The units of one index, in blocks of 32. A new unit takes the place of the one that was given back last.
//
// Each place has a number, and searches hand on units in the order of these: that is their order in memory, and as long
// as none was removed also the one in which they were made.
#pragma once
#include <ranges>

#include "inc/SpaceData.h"
#include "kybase/KySlabs.h"
#include "kykernel/index/Changes.h"
#include "kykernel/index/NumberSet.h"

class UnitPool {
public:
    using Unit = SpaceData::stuGraphUnit;

    explicit UnitPool(KySlabs& memory) : memory_(memory) {}
    UnitPool(const UnitPool&) = delete;
    UnitPool& operator=(const UnitPool&) = delete;
    ~UnitPool() { clear(); }

    Unit& take() {
        Unit& unit = place();
        unit.made = ++made_;
        return unit;
    }
    // Frees the unit's place, but not what the unit owns: that is left to the caller.
    void give(Unit& unit) {
        // While its index is emptied, the host may remove a unit that it still points to: its place ends with the
        // others.
        const bool isFree = of(unit) != nullptr;
        const std::uint32_t slotIndex = unit.slotIndex;
        unit = {};
        unit.slotIndex = slotIndex;
        changes.end(unit);
        if (isFree) unit.prev = std::exchange(free_, &unit);
    }
    // Ends every unit, with what it owns. Those that the host makes meanwhile stay.
    void clear() {
        free_ = nullptr;
        highlighted = {};
        viewPorts = {};
        found = {};
        changes.addAll();
        const std::vector<Block*> ending = std::exchange(blocks_, {});
        for (Block* block : ending) block->pool = nullptr;
        for (Block* block : ending | std::views::reverse)
            for (unsigned i = 0; i < block->taken; ++i) {
                Unit ended = std::exchange(block->units[i], {});
                SpaceData::FreePropData(&ended);
            }
    }
    bool isEmpty() const { return blocks_.empty(); }
    std::uint64_t made() const { return made_; }

    Unit& at(std::size_t number) const { return blocks_[number / kUnits]->units[number % kUnits]; }
    static std::uint32_t numberOf(Unit& unit) { return blockOf(unit).first + unit.slotIndex; }
    // The pool of a unit that lies in an index; null for others, and once that index has been emptied.
    static UnitPool* ofFiled(Unit& unit) { return unit.cellLink ? of(unit) : nullptr; }
    bool owns(Unit& unit) const { return of(unit) == this; }
    bool isOthers(Unit& unit) const { return of(unit) && !owns(unit); }

    NumberSet highlighted;  // those that are filed
    std::vector<Unit*> viewPorts;
    NumberSet found;  // by the query at work
    Changes changes;

    // Every unit, those that were given back too (their kind is 0), until one answers false.
    template <class Visit>
    bool all(Visit visit) {
        for (std::size_t n = blocks_.size(); n > 0; --n) {
            Block& block = *blocks_[n - 1];
            for (unsigned i = 0; i < block.taken; ++i)
                if (!visit(block.units[i])) return false;
        }
        return true;
    }

private:
    static constexpr unsigned kUnits = 32;
    struct Block {
        Unit units[kUnits] = {};  // first, so that each of them leads to the pool
        UnitPool* pool = nullptr;
        std::uint32_t first = 0;  // its first unit's number
        std::uint32_t taken = 0;  // units from here on were never used
    };
    Unit& place() {
        if (Unit* const unit = free_) {
            free_ = std::exchange(unit->prev, nullptr);
            return *unit;
        }
        if (blocks_.empty() || blocks_.back()->taken == kUnits) addBlock();
        Block& block = *blocks_.back();
        Unit& unit = block.units[block.taken];
        unit.slotIndex = block.taken++;
        return unit;
    }
    // Only pools count the units that they make.
    static UnitPool* of(Unit& unit) { return unit.made ? blockOf(unit).pool : nullptr; }
    static Block& blockOf(Unit& unit) { return *reinterpret_cast<Block*>(&unit - unit.slotIndex); }
    void addBlock() {
        const std::size_t first = blocks_.size() * kUnits;
        highlighted.makeRoom(first + kUnits);
        found.makeRoom(first + kUnits);
        Block* const block = blocks_.emplace_back(memory_.make<Block>());
        block->pool = this;
        block->first = static_cast<std::uint32_t>(first);
    }

    KySlabs& memory_;
    std::vector<Block*> blocks_;
    Unit* free_ = nullptr;
    std::uint64_t made_ = 0;  // units so far; an emptied index counts on, since the host may make some meanwhile
};
