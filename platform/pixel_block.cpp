#include "platform/pixel_block.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <mutex>
#include <vector>

namespace platform {
namespace {
// Every paint makes pictures and gives them back. The system takes longer to hand out the memory of a new one than it
// takes to draw on it, so the last few blocks are kept for the next paint, however large they are. Small blocks are
// left to malloc, which keeps them by itself.
constexpr std::size_t kLarge = 1 << 18;  // pixels
class SparePixels {
public:
    SparePixels() { spare_.reserve(kMost + 1); }  // so that giving a block back never needs memory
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
        while (spare_.size() > kMost || kept_ - spare_.front().number > kForgotten) {
            std::free(spare_.front().pixels);
            spare_.erase(spare_.begin());
        }
    }

private:
    static constexpr std::size_t kMost = 6;  // more than a paint needs at once
    // A block is freed when so many others came back after it: its size is no longer in use.
    static constexpr std::size_t kForgotten = 100;
    struct Block {
        DWORD* pixels;
        std::size_t count, number;
    };
    std::mutex mutex_;
    std::vector<Block> spare_;  // the oldest first
    std::size_t kept_ = 0;
};

SparePixels& sparePixels() {
    static auto& spare = *new SparePixels;  // never destroyed: bitmaps may end after everything else
    return spare;
}
bool isLarge(std::size_t count) { return count >= kLarge; }
}  // namespace

PixelBlock unclearedPixels(std::size_t count) {
    DWORD* const spare = isLarge(count) ? sparePixels().take(count) : nullptr;
    return {spare ? spare : static_cast<DWORD*>(std::malloc(count * sizeof(DWORD))), {count}};
}

PixelBlock newPixels(std::size_t count) {
    DWORD* const spare = isLarge(count) ? sparePixels().take(count) : nullptr;
    if (spare) std::memset(spare, 0, count * sizeof(DWORD));
    return {spare ? spare : static_cast<DWORD*>(std::calloc(count, sizeof(DWORD))), {count}};
}

void GiveBackPixels::operator()(DWORD* pixels) const {
    isLarge(count) ? sparePixels().keep(pixels, count) : std::free(pixels);
}
}  // namespace platform
