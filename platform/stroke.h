// What a pen with flat ends covers.
#pragma once
#include "platform/area.h"

namespace platform {
// A join whose tip would lie further out, in half widths, is cut off.
inline constexpr double kMitreLimit = 10;

// Within half the width of the figure, joins mitred. One that ends on its first point is closed. Fill it by winding.
std::vector<Figure> strokeArea(const Figure& figure, double width);
}  // namespace platform
