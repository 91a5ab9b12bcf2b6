#include "platform/pixel_block.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <mutex>
#include <vector>

namespace platform {
namespace {
// Every paint makes pictures and gives them back. The system takes longer to hand out the memory of a new one than it
// takes to draw on it, so blocks are kept for the next paint. Small ones are left to malloc, which keeps them by
// itself. Those larger than any screen belong to plots, and would hold too much.
constexpr std::size_t kSmallest = 1 << 18, kLargest = 1 << 25;  // pixels
class SparePixels {
public:
    SparePixels() { spare_.reserve(kForgotten + 1); }  // so that giving a block back never needs memory
    PixelBlock take(std::size_t count) {
        const std::lock_guard lock(mutex_);
        const auto found = std::ranges::find(spare_, count, &Block::count);
        if (found == spare_.end()) return nullptr;
        PixelBlock block(found->pixels, {count, found->uses + 1});
        spare_.erase(found);
        pixels_ -= count;
        return block;
    }
    void keep(DWORD* pixels, std::size_t count, int uses) {
        const std::lock_guard lock(mutex_);
        const Block block{pixels, count, uses, ++kept_};
        if (uses >= kOften && (count >= largest_.count || isForgotten(largest_))) largest_ = block;
        spare_.insert(spare_.begin(), block);
        pixels_ += count;
        while ((spare_.size() > kMost && pixels_ > kMost * largest_.count) || isForgotten(spare_.back())) freeOldest();
    }
    void freeAll() {
        const std::lock_guard lock(mutex_);
        while (!spare_.empty()) freeOldest();
    }

private:
    // More than a paint needs of its view's size. Viewports need many smaller ones: so there may be more, while
    // together they take no more memory than so many of the largest that is used often, which is the view's.
    static constexpr std::size_t kMost = 6;
    static constexpr int kOften = 2;  // plots in several sizes don't come to this
    // A block is freed when so many others came back after it: its size is no longer in use.
    static constexpr std::size_t kForgotten = 100;
    struct Block {
        DWORD* pixels;
        std::size_t count;
        int uses;
        std::size_t number;
    };
    bool isForgotten(const Block& block) const { return kept_ - block.number >= kForgotten; }
    void freeOldest() {
        std::free(spare_.back().pixels);
        pixels_ -= spare_.back().count;
        spare_.pop_back();
    }

    std::mutex mutex_;
    std::vector<Block> spare_;  // the newest first
    std::size_t pixels_ = 0;    // of them all
    std::size_t kept_ = 0;
    Block largest_{};  // of those used often; it may be in use again
};

SparePixels& sparePixels() {
    static auto& spare = *new SparePixels;  // never destroyed: bitmaps may end after everything else
    return spare;
}
bool isKept(std::size_t count) { return count >= kSmallest && count <= kLargest; }

PixelBlock newBlock(std::size_t count, bool isCleared) {
    const std::size_t bytes = count * sizeof(DWORD);
    if (PixelBlock spare = isKept(count) ? sparePixels().take(count) : nullptr) {
        if (isCleared) std::memset(spare.get(), 0, bytes);
        return spare;
    }
    const auto ask = [=] { return static_cast<DWORD*>(isCleared ? std::calloc(1, bytes) : std::malloc(bytes)); };
    DWORD* pixels = ask();
    if (!pixels) sparePixels().freeAll(), pixels = ask();  // what is kept may be what is missing
    return {pixels, {count}};
}
}  // namespace

PixelBlock newPixels(std::size_t count) { return newBlock(count, true); }
PixelBlock unclearedPixels(std::size_t count) { return newBlock(count, false); }

void GiveBackPixels::operator()(DWORD* pixels) const {
    isKept(count) ? sparePixels().keep(pixels, count, uses) : std::free(pixels);
}
}  // namespace platform
