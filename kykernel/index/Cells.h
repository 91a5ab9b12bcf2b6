// Where an index files its units: a tree of spaces of 8 by 8 cells, like a quadtree. A cell keeps the units that lie in
// it alone, up to 32; then it becomes a space of its own. Units that reach into several cells of a space, and all units
// of the smallest spaces, are filed in every cell that they touch.
//
// The order in which units are met follows from the order of the cells, of the blocks in a cell and of the slots in a
// block: selections hand it on.
#pragma once
#include <array>
#include <bit>

#include "kykernel/index/Box.h"
#include "kykernel/index/SlotBlock.h"

struct stuSearchSpaceUnit;

struct stuSearchPane {
    union {
        AloneBlock* block = nullptr;
        stuSearchSpaceUnit* space;  // once the cell is divided
    };
    SharedBlock* shared = nullptr;
    SharedBlock* openShared = nullptr;
};

// A square of 8 by 8 cells, each with a side of 2^level.
struct stuCellSquare {
    std::uint32_t x1 = SpaceData::c_uiX1, y1 = SpaceData::c_uiY1, x2 = SpaceData::c_uiX2, y2 = SpaceData::c_uiY2;
    std::uint32_t level = SpaceData::c_uiSpaceByteNum;

    // One of its cells, as such a square.
    stuCellSquare inside(int cell) const {
        const std::uint32_t side = 1u << level, x = x1 + cell % 8 * side, y = y1 + cell / 8 * side;
        return {x, y, x + side, y + side, level - 3};
    }
    // The cells that a box touches: one whose edge lies on the border of two cells touches both. It touches the square.
    template <class B>
    std::uint64_t touchedBy(const B& box) const {
        const std::uint64_t columns = bits(first(box.x1, x1, level), last(box.x2, x1, x2, level));
        const std::uint64_t rows = bits(8 * first(box.y1, y1, level), 8 * last(box.y2, y1, y2, level) + 7);
        return columns * 0x0101010101010101 & rows;
    }
    // The same for the eighths of all cells.
    template <class B>
    stuTouches touches(const B& box) const {
        const std::uint32_t eighth = level - 3;
        return {bits(first(box.x1, x1, eighth), last(box.x2, x1, x2, eighth)),
                bits(first(box.y1, y1, eighth), last(box.y2, y1, y2, eighth))};
    }

private:
    static std::uint64_t bits(std::uint32_t from, std::uint32_t to) { return ~0ull >> (63 - to) & ~0ull << from; }
    // Coordinates are compared before they are converted to whole numbers, since a box may stick out of the space and
    // even of the index square.
    template <class T>
    static std::uint32_t first(T from, std::uint32_t low, std::uint32_t level) {
        const std::uint32_t whole = from > low ? static_cast<std::uint32_t>(from) : low;
        return whole > low ? (whole - low - 1) >> level : 0;
    }
    template <class T>
    static std::uint32_t last(T to, std::uint32_t low, std::uint32_t high, std::uint32_t level) {
        return ((to < high ? static_cast<std::uint32_t>(to) : high - 1) - low) >> level;
    }
};

struct stuSearchSpaceUnit : stuCellSquare {
    // Sets of cells: bit 8 * row + column.
    std::uint64_t filled = 0;  // those that ever held a unit
    std::uint64_t divided = 0;
    std::uint32_t isLeaf = 0;
    stuSearchPane panes[64];
};

// What a query reads and writes of a unit it will soon look at.
inline void fetch(SpaceData::stuGraphUnit& unit) {
    __builtin_prefetch(&unit.flags);
    __builtin_prefetch(&unit.nextResult, 1);
}

// Hands units on in their order, but each only when 16 more have come. By then its memory, which may lie anywhere in
// the index, has been fetched. Together with the prefetch of blocks below, this halves the time of a query.
template <class Visit>
class Delayed {
public:
    explicit Delayed(Visit& visit) : visit_(visit) {}
    bool operator()(SpaceData::stuGraphUnit& unit) {
        fetch(unit);
        return next(&unit);
    }
    bool finish() {
        for (unsigned i = 0; i < kUnits; ++i)
            if (!next(nullptr)) return false;
        return true;
    }

private:
    static constexpr unsigned kUnits = 16;
    bool next(SpaceData::stuGraphUnit* unit) {
        SpaceData::stuGraphUnit* const due = std::exchange(waiting_[n_++ % kUnits], unit);
        return !due || visit_(*due);
    }

    Visit& visit_;
    SpaceData::stuGraphUnit* waiting_[kUnits] = {};
    unsigned n_ = 0;
};

// Whether the cells to the left of a cell and below it belong to a set of cells, too. These are visited first, so the
// units that a cell shares with them have been met already.
struct Neighbours {
    bool left, below;
    Neighbours(std::uint64_t cells, int cell)
        : left(cell % 8 != 0 && (cells << 1 >> cell & 1)), below(cells << 8 >> cell & 1) {}
};

class Cells {
public:
    using Unit = SpaceData::stuGraphUnit;

    explicit Cells(KySlabs& memory) : memory_(memory) {}
    Cells(const Cells&) = delete;
    Cells& operator=(const Cells&) = delete;

    void file(Unit& unit);    // its box overlaps the index square
    void unfile(Unit& unit);  // nothing when it isn't filed
    void clear();             // forgets all cells, before their memory is cleared

    // Calls visit(unit) once for each unit in the cells that a box touches, until a call answers false; then the answer
    // is false, too. The units of a space come before those of the spaces inside it, and of these spaces the one in the
    // last cell comes first. The box must overlap the index square.
    template <class Visit>
    bool visit(const Box& box, Visit visit) const {
        Delayed<Visit> delayed{visit};
        return visitNumbered(box, [&](Unit& unit, std::uint32_t) { return delayed(unit); }) && delayed.finish();
    }
    // The same with visit(unit, number), which gets units whose memory hasn't been fetched: it shouldn't look at them.
    template <class Visit>
    bool visitNumbered(const Box& box, Visit visit) const {
        std::array<const stuSearchSpaceUnit*, 6 * 64> waiting;  // six levels, with at most 64 spaces waiting on each
        std::size_t n = 0;
        waiting[n++] = &root_;
        while (n) {
            const stuSearchSpaceUnit& space = *waiting[--n];
            const std::uint64_t cells = space.filled & space.touchedBy(box);
            const stuTouches touches = space.touches(box);
            for (std::uint64_t left = cells; left; left &= left - 1) {
                const stuSearchPane& pane = space.panes[std::countr_zero(left)];
                __builtin_prefetch(pane.shared);
                __builtin_prefetch(pane.block);
            }
            for (std::uint64_t left = cells; left; left &= left - 1) {
                const int i = std::countr_zero(left);
                const stuSearchPane& pane = space.panes[i];
                if (!visitShared(pane, visit, {cells, i}, touches.of(i))) return false;
                if (space.divided >> i & 1)
                    waiting[n++] = pane.space;
                else if (pane.block && !pane.block->visit(visit))
                    return false;
            }
        }
        return true;
    }
    // The same for the one cell in which a unit with exactly this box would be filed.
    template <class Visit>
    bool visitFiled(const Box& box, Visit visitUnit) const {
        const auto visit = [&](Unit& unit, std::uint32_t) { return visitUnit(unit); };
        const stuSearchSpaceUnit* space = &root_;
        for (;;) {
            const std::uint64_t cells = space->touchedBy(box);
            const int i = std::countr_zero(cells);
            const stuSearchPane& pane = space->panes[i];
            if (space->isLeaf || !std::has_single_bit(cells)) return visitShared(pane, visit, {0, i}, {});
            if (!(space->divided >> i & 1)) return !pane.block || pane.block->visit(visit);
            space = pane.space;
        }
    }

private:
    template <class Visit>
    static bool visitShared(const stuSearchPane& pane, Visit& visit, Neighbours visited, stuTouch touch) {
        for (const SharedBlock* block = pane.shared; block; block = block->inPane.next) {
            if (const SharedBlock* const next = block->inPane.next) {
                next->fetch();
                __builtin_prefetch(next->inPane.next);
            }
            const std::uint32_t met = (visited.left ? block->alsoLeft : 0) | (visited.below ? block->alsoBelow : 0);
            if (!block->visit(visit, met, [touch](const SharedSlot& slot) { return touch.meets(slot.touch); }))
                return false;
        }
        return true;
    }

    stuSearchSpaceUnit* fileIn(stuSearchSpaceUnit& space, Unit& unit, std::uint32_t number);
    void fileShared(stuSearchPane& pane, Unit& unit, std::uint32_t number, Neighbours alsoIn, stuTouch touch);
    void divide(stuSearchSpaceUnit& space, int cell);
    void unfileShared(SharedSlot& slot);

    KySlabs& memory_;
    stuSearchSpaceUnit root_;
    stuSearchSpaceUnit* current_ = &root_;  // where the last unit was filed: the next one is often near it
    AloneBlock* spareAlone_ = nullptr;
    SharedBlock* spareShared_ = nullptr;
};
