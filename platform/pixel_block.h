// The memory behind bitmaps.
#pragma once
#include <memory>

#include "platform/types.h"

namespace platform {
struct GiveBackPixels {
    std::size_t count = 0;
    void operator()(DWORD* pixels) const;
};
using PixelBlock = std::unique_ptr<DWORD, GiveBackPixels>;

// All zero; null when memory is short.
PixelBlock newPixels(std::size_t count);
PixelBlock unclearedPixels(std::size_t count);  // for callers that write every pixel anyway
void freeSparePixels();                         // those that are kept for the next bitmaps
}  // namespace platform
