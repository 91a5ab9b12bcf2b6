#include "kykernel/index/Cells.h"

#include <cstddef>

namespace {
constexpr std::uint32_t kLeafLevel = 12;

// The block that holds a slot.
template <class Block>
Block& blockOf(typename Block::Slot& slot) {
    char* const first = reinterpret_cast<char*>(&slot - slot.slotIndex);
    return *reinterpret_cast<Block*>(first - offsetof(Block, slots));
}

template <class Block>
Block* takeBlock(Block*& spare, KySlabs& memory, stuSearchPane& pane) {
    Block* const block = spare ? std::exchange(spare, spare->nextSpare) : memory.make<Block>();
    block->pane = &pane;
    return block;
}
template <class Block>
void giveBlock(Block*& spare, Block& block) {
    new (&block) Block;
    block.nextSpare = std::exchange(spare, &block);
}

using Link = stuPublicData::Link;
void pushFront(stuPublicData*& head, Link stuPublicData::*link, stuPublicData& block) {
    block.*link = {head, &head};
    if (head) (head->*link).at = &(block.*link).next;
    head = &block;
}
void remove(Link stuPublicData::*link, stuPublicData& block) {
    const Link old = std::exchange(block.*link, {});
    *old.at = old.next;
    if (old.next) (old.next->*link).at = old.at;
}
}  // namespace

void Cells::clear() {
    root_ = {};
    current_ = &root_;
    sparePrivate_ = nullptr;
    sparePublic_ = nullptr;
}

void Cells::file(Unit& unit) {
    const stuSearchSpaceUnit& s = *current_;
    if (unit.x1 < s.x1 || unit.y1 < s.y1 || unit.x2 > s.x2 || unit.y2 > s.y2) current_ = &root_;
    while (stuSearchSpaceUnit* const deeper = fileIn(*current_, unit)) current_ = deeper;
}

// The space in one of the cells, when the unit belongs there.
stuSearchSpaceUnit* Cells::fileIn(stuSearchSpaceUnit& space, Unit& unit) {
    unit.cellLink = nullptr;
    const std::uint64_t cells = space.touchedBy(unit.x1, unit.y1, unit.x2, unit.y2);
    space.filled |= cells;
    if (space.isLeaf || !std::has_single_bit(cells)) {
        for (std::uint64_t left = cells; left; left &= left - 1) fileShared(space.panes[std::countr_zero(left)], unit);
        return nullptr;
    }
    const int i = std::countr_zero(cells);
    stuSearchPane& pane = space.panes[i];
    if (!(space.divided >> i & 1)) {
        if (!pane.block) pane.block = takeBlock(sparePrivate_, memory_, pane);
        if (!pane.block->use.isFull()) {
            unit.cellLink = &pane.block->use.take(pane.block->slots, unit);
            return nullptr;
        }
        divide(space, i);
    }
    return pane.space;
}

void Cells::fileShared(stuSearchPane& pane, Unit& unit) {
    if (!pane.openPublicList) {
        stuPublicData* const block = takeBlock(sparePublic_, memory_, pane);
        pushFront(pane.publicList, &stuPublicData::inPane, *block);
        pushFront(pane.openPublicList, &stuPublicData::inOpen, *block);
    }
    stuPublicData& block = *pane.openPublicList;
    stuPublicData::Slot& slot = block.use.take(block.slots, unit);
    slot.nextOfUnit = static_cast<stuPublicData::Slot*>(std::exchange(unit.cellLink, &slot));
    unit.flags |= SpaceData::c_uiFlagPublicLink;
    if (block.use.isFull()) remove(&stuPublicData::inOpen, block);
}

// The full cell becomes a space, and its units move there; no cell of the new space can be too small for them.
void Cells::divide(stuSearchSpaceUnit& space, int cell) {
    stuSearchPane& pane = space.panes[cell];
    stuSearchSpaceUnit& inner = *memory_.make<stuSearchSpaceUnit>();
    inner.x1 = space.x1 + (cell % 8 << space.level);
    inner.y1 = space.y1 + (cell / 8 << space.level);
    inner.x2 = inner.x1 + (1u << space.level);
    inner.y2 = inner.y1 + (1u << space.level);
    inner.level = space.level - 3;
    inner.isLeaf = inner.level <= kLeafLevel;

    stuPrivateData& full = *pane.block;
    pane.space = &inner;
    space.divided |= 1ull << cell;
    for (const stuPrivateData::Slot& slot : full.slots) fileIn(inner, *slot.unit);
    giveBlock(sparePrivate_, full);
}

void Cells::unfile(Unit& unit) {
    void* const link = std::exchange(unit.cellLink, nullptr);
    if (!link) return;
    if (unit.flags & SpaceData::c_uiFlagPublicLink) {
        unit.flags &= ~SpaceData::c_uiFlagPublicLink;
        for (auto* slot = static_cast<stuPublicData::Slot*>(link); slot;)
            unfileShared(*std::exchange(slot, slot->nextOfUnit));
        return;
    }
    auto& slot = *static_cast<stuPrivateData::Slot*>(link);
    auto& block = blockOf<stuPrivateData>(slot);
    block.use.give(slot);
    if (block.use.used) return;
    block.pane->block = nullptr;
    giveBlock(sparePrivate_, block);
}

void Cells::unfileShared(stuPublicData::Slot& slot) {
    auto& block = blockOf<stuPublicData>(slot);
    if (block.use.isFull()) pushFront(block.pane->openPublicList, &stuPublicData::inOpen, block);
    block.use.give(slot);
    if (block.use.used) return;
    remove(&stuPublicData::inPane, block);
    remove(&stuPublicData::inOpen, block);
    giveBlock(sparePublic_, block);
}
