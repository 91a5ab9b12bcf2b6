// Pictures in files, as pixels that cairo can draw.
#pragma once
#include <memory>
#include <span>

#include "platform/surface.h"

struct _cairo_surface;

namespace platform {
// Shared by every picture, brush and pen that shows it.
using Pixels = std::shared_ptr<_cairo_surface>;

// Each side has 1 to 32767 pixels, and both together make at most 2 GB.
bool isPictureSize(long long width, long long height);
// All zero; null for another size, or when memory is short.
Pixels newPixels(long long width, long long height);
// The same pixels: blue, green, red, and alpha by which the other three are multiplied.
Surface surfaceOf(const Pixels& pixels);
// Each pixel is the mean of four. An odd last column or row counts twice. Null when memory is short.
Pixels halved(const Pixels& pixels);

// A whole PNG, JPEG or BMP file, told by its first bytes. Null when it is broken, cut off or of another kind.
Pixels readPicture(std::span<const BYTE> file);
Pixels readBmp(std::span<const BYTE> file);
}  // namespace platform
