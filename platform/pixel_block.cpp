#include "platform/pixel_block.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <mutex>
#include <new>
#include <vector>

#include "platform/memory.h"

namespace platform {
namespace {
// Every paint makes pictures and gives them back. The system takes longer to hand out the memory of a new one than it
// takes to draw on it, so blocks are kept for the next paint. Small ones are left to malloc, which keeps them by
// itself. Those larger than any screen belong to plots, and would hold too much.
constexpr std::size_t kSmallest = 1 << 16, kLargest = 1 << 25;  // pixels
class SparePixels {
public:
    SparePixels() { spare_.reserve(kForgotten + 1); }  // so that giving a block back never needs memory
    DWORD* take(std::size_t count) {
        const std::lock_guard lock(mutex_);
        const auto found = std::ranges::find(spare_, count, &Block::count);
        if (found == spare_.end()) return nullptr;
        DWORD* const pixels = found->pixels;
        spare_.erase(found);
        return pixels;
    }
    void keep(DWORD* pixels, std::size_t count) {
        const std::lock_guard lock(mutex_);
        spare_.push_back({pixels, count, ++kept_});
        while (areTooMany() || kept_ - spare_.front().number >= kForgotten) freeOldest();
    }
    bool freeAll() {  // false: there were none
        const std::lock_guard lock(mutex_);
        if (spare_.empty()) return false;
        while (!spare_.empty()) freeOldest();
        return true;
    }

private:
    // All blocks together are no larger than so many of the largest. A paint needs fewer pictures of the view's size,
    // but a sheet has many smaller ones, for its viewports.
    static constexpr std::size_t kMost = 6;
    // A block is freed when so many others came back after it: its size is no longer in use.
    static constexpr std::size_t kForgotten = 100;
    struct Block {
        DWORD* pixels;
        std::size_t count, number;
    };
    bool areTooMany() const {
        std::size_t all = 0, largest = 0;
        for (const Block& block : spare_) all += block.count, largest = std::max(largest, block.count);
        return all > kMost * largest;
    }
    void freeOldest() {
        std::free(spare_.front().pixels);
        spare_.erase(spare_.begin());
    }

    std::mutex mutex_;
    std::vector<Block> spare_;  // the oldest first
    std::size_t kept_ = 0;
};

SparePixels& sparePixels = *new SparePixels;  // never destroyed: bitmaps may end after everything else

// Also `new` finds what is kept, in the library and in its host, unless the host has a handler of its own: where memory
// is short, `new` calls this and then asks again.
const struct Handler {
    Handler() {
        if (!std::get_new_handler()) std::set_new_handler(makeRoom);
    }
    ~Handler() {
        if (std::get_new_handler() == makeRoom) std::set_new_handler(nullptr);
        sparePixels.freeAll();  // the process may go on without the library
    }
    static void makeRoom() {
        if (!sparePixels.freeAll()) throw std::bad_alloc();
    }
} handler;

bool isKept(std::size_t count) { return count >= kSmallest && count <= kLargest; }

PixelBlock newBlock(std::size_t count, bool isCleared) {
    if (DWORD* const spare = isKept(count) ? sparePixels.take(count) : nullptr) {
        if (isCleared) std::memset(spare, 0, count * sizeof(DWORD));
        return {spare, {count}};
    }
    void* const pixels =
        memoryFrom([=] { return isCleared ? std::calloc(count, sizeof(DWORD)) : std::malloc(count * sizeof(DWORD)); });
    return {static_cast<DWORD*>(pixels), {count}};
}
}  // namespace

PixelBlock newPixels(std::size_t count) { return newBlock(count, true); }
PixelBlock unclearedPixels(std::size_t count) { return newBlock(count, false); }
void freeSparePixels() { sparePixels.freeAll(); }

void GiveBackPixels::operator()(DWORD* pixels) const {
    isKept(count) ? sparePixels.keep(pixels, count) : std::free(pixels);
}
}  // namespace platform
