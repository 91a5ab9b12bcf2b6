// Pictures in files, as pixels that cairo can draw.
#pragma once
#include <memory>
#include <span>

#include "platform/surface.h"

struct _cairo_surface;

namespace platform {
// Shared by every picture, brush and pen that shows it.
using Pixels = std::shared_ptr<_cairo_surface>;

// All zero; null when a side is below 1 or beyond 32767, or memory is short.
Pixels newPixels(long long width, long long height);
// The same pixels: blue, green, red, and alpha by which the other three are multiplied.
Surface surfaceOf(const Pixels& pixels);

// A whole PNG, JPEG or BMP file, told by its first bytes. Null when it is broken, cut off or of another kind.
Pixels readPicture(std::span<const BYTE> file);
Pixels readBmp(std::span<const BYTE> file);
}  // namespace platform
