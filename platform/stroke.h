// What a pen with flat ends covers: the area of a wide stroke, and one smoothed line, which is drawn in great numbers.
#pragma once
#include "platform/surface.h"

namespace platform {
// A join whose tip would lie further out, in half widths, is cut off.
inline constexpr double kMitreLimit = 10;

// Within half the width of the figure, joins mitred. One that ends on its first point is closed. Fill it by winding.
std::vector<Figure> strokeArea(const Figure& figure, double width);

// Each pixel takes the colour by the share of its square that the line covers. The colour's high byte is its alpha.
void drawSmoothLine(const Surface& surface, const Area* clip, RealPoint from, RealPoint to, double width, DWORD colour);
}  // namespace platform
