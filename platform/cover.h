// Small smoothed areas, which are drawn in great numbers: characters and polygons. Each pixel takes the colour by the
// share of its square that lies inside; near a point where borders cross, the share may be a little off. A whole
// coordinate is the middle of a pixel, and the colour's high byte is its alpha.
#pragma once
#include "platform/surface.h"

namespace platform {
// Do the points lie within 64 pixels in each direction? The figures below must, and no further out than 2^20.
bool isSmall(std::span<const RealPoint> points);

// The area inside closed figures.
void coverArea(const Surface& surface, const Area* clip, std::span<const Figure> figures, Fill rule, DWORD colour);
// The area inside them by winding, and all within half a pixel of their borders, with mitred corners.
void coverWithEdge(const Surface& surface, const Area* clip, std::span<const Figure> figures, DWORD colour);
}  // namespace platform
