/*
 * Files units in the tree of cells and takes them out again. file lets fileIn go one space deeper
 * at a time until the unit has a slot, dividing a full cell on the way. A unit's cellLink leads to
 * its slot, or to a chain of slots if it is shared, and c_uiFlagPublicLink tells which, so unfile
 * needs no search. Emptied blocks wait in spare lists for their next use.
 */
#include "kykernel/index/Cells.h"

#include "kykernel/index/UnitPool.h"

namespace {
// Cells with a side of 2^12 = 4096 aren't divided further, so units crowded at one point can't
// deepen the tree without end. visitNumbered sizes its array for the resulting depth.
constexpr std::uint32_t kLeafLevel = 12;

template <class Block>
Block* takeBlock(Block*& spare, KySlabs& memory, stuSearchPane& pane) {
    Block* const block = spare ? std::exchange(spare, spare->nextSpare) : memory.make<Block>();
    block->pane = &pane;
    return block;
}
template <class Block>
void giveBlock(Block*& spare, Block& block) {
    block.clear();
    block.nextSpare = std::exchange(spare, &block);
}

using Link = SharedBlock::Link;
// at points to whatever pointer leads to the block, the head or the next of the block before, so
// remove needs neither the head nor a search.
void pushFront(SharedBlock*& head, Link SharedBlock::*link, SharedBlock& block) {
    block.*link = {head, &head};
    if (head) (head->*link).at = &(block.*link).next;
    head = &block;
}
void remove(Link SharedBlock::*link, SharedBlock& block) {
    const Link old = std::exchange(block.*link, {});
    *old.at = old.next;
    if (old.next) (old.next->*link).at = old.at;
}
}  // namespace

void Cells::clear() {
    root_ = {};
    current_ = &root_;
    spareAlone_ = nullptr;
    spareShared_ = nullptr;
}

void Cells::file(Unit& unit) {
    const stuSearchSpaceUnit& s = *current_;
    const PaintedBox box(unit);
    if (box.x1 < s.x1 || box.y1 < s.y1 || box.x2 > s.x2 || box.y2 > s.y2) current_ = &root_;
    const std::uint32_t number = UnitPool::numberOf(unit);
    while (stuSearchSpaceUnit* const deeper = fileIn(*current_, unit, number)) current_ = deeper;
}

// Files the unit in one of the space's own cells, or answers the space inside a cell where it has to be filed instead.
stuSearchSpaceUnit* Cells::fileIn(stuSearchSpaceUnit& space, Unit& unit, std::uint32_t number) {
    // The chain that fileShared builds must end in null, and units that come from divide still
    // have the link to their old slot.
    unit.cellLink = nullptr;
    const PaintedBox box(unit);
    const std::uint64_t cells = space.touchedBy(box);
    space.filled |= cells;
    if (space.isLeaf || !std::has_single_bit(cells)) {
        const stuTouches touches = space.touches(box);
        // Lowest cell first: for cells = 0b1100 these are 2 and 3, and only in 3 is the unit
        // marked as also lying to the left.
        for (std::uint64_t left = cells; left; left &= left - 1) {
            const int i = std::countr_zero(left);
            fileShared(space.panes[i], unit, number, {cells, i}, touches.of(i));
        }
        return nullptr;
    }
    const int i = std::countr_zero(cells);
    stuSearchPane& pane = space.panes[i];
    // block and space share their memory; this bit tells which of them is valid.
    if (!(space.divided >> i & 1)) {
        if (!pane.block) pane.block = takeBlock(spareAlone_, memory_, pane);
        if (!pane.block->isFull()) {
            unit.cellLink = &pane.block->take(unit, number, memory_);
            return nullptr;
        }
        divide(space, i);
    }
    return pane.space;
}

void Cells::fileShared(stuSearchPane& pane, Unit& unit, std::uint32_t number, Neighbours alsoIn, stuTouch touch) {
    if (!pane.openShared) {
        SharedBlock* const block = takeBlock(spareShared_, memory_, pane);
        pushFront(pane.shared, &SharedBlock::inPane, *block);
        pushFront(pane.openShared, &SharedBlock::inOpen, *block);
    }
    SharedBlock& block = *pane.openShared;
    SharedSlot& slot = block.take(unit, number, memory_);
    slot.nextOfUnit = static_cast<SharedSlot*>(std::exchange(unit.cellLink, &slot));
    slot.touch = touch;
    const std::uint32_t bit = 1u << slot.slotIndex;
    // The bits are cleared as well as set, since the slot may have served another unit before.
    block.alsoLeft = alsoIn.left ? block.alsoLeft | bit : block.alsoLeft & ~bit;
    block.alsoBelow = alsoIn.below ? block.alsoBelow | bit : block.alsoBelow & ~bit;
    unit.flags |= SpaceData::c_uiFlagPublicLink;
    // Thus the first block in openShared has room whenever there is one.
    if (block.isFull()) remove(&SharedBlock::inOpen, block);
}

// The full cell becomes a space, and its units move there. They always fit, since any cell of the new space has room
// for all of them.
void Cells::divide(stuSearchSpaceUnit& space, int cell) {
    stuSearchPane& pane = space.panes[cell];
    stuSearchSpaceUnit& inner = *memory_.make<stuSearchSpaceUnit>();
    static_cast<stuCellSquare&>(inner) = space.inside(cell);
    inner.isLeaf = inner.level <= kLeafLevel;

    // Taken before pane.space overwrites the pointer to the block.
    AloneBlock& full = *pane.block;
    pane.space = &inner;
    space.divided |= 1ull << cell;
    const auto move = [&](Unit& unit, std::uint32_t number) { return fileIn(inner, unit, number), true; };
    full.visit(move);
    // Only now, after the visit: as a spare, the block could be taken by fileIn while its units
    // are still being read.
    giveBlock(spareAlone_, full);
}

void Cells::unfile(Unit& unit) {
    void* const link = std::exchange(unit.cellLink, nullptr);
    if (!link) return;
    if (unit.flags & SpaceData::c_uiFlagPublicLink) {
        unit.flags &= ~SpaceData::c_uiFlagPublicLink;
        // The chain moves on before the slot is given up.
        for (auto* slot = static_cast<SharedSlot*>(link); slot;) unfileShared(*std::exchange(slot, slot->nextOfUnit));
        return;
    }
    auto& slot = *static_cast<AloneSlot*>(link);
    auto& block = static_cast<AloneBlock&>(AloneBlock::of(slot));
    block.give(slot);
    if (!block.isEmpty()) return;
    block.pane->block = nullptr;
    giveBlock(spareAlone_, block);
}

void Cells::unfileShared(SharedSlot& slot) {
    auto& block = static_cast<SharedBlock&>(SharedBlock::of(slot));
    // A full block isn't in the open list. It returns there before the slot is freed, so that an
    // emptied block can be removed from both lists.
    if (block.isFull()) pushFront(block.pane->openShared, &SharedBlock::inOpen, block);
    block.give(slot);
    if (!block.isEmpty()) return;
    remove(&SharedBlock::inPane, block);
    remove(&SharedBlock::inOpen, block);
    giveBlock(spareShared_, block);
}
