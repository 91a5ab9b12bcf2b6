// What a pen with flat ends covers.
#pragma once
#include "platform/area.h"

namespace platform {
// A join whose tip would lie further out, in half widths, is cut off.
inline constexpr double kMitreLimit = 10;

// Within half the width of the figure, joins mitred. One that ends on its first point is closed. Fill it by winding.
std::vector<Figure> strokeArea(const Figure& figure, double width);

// The same area by one outline that runs round it, and between its two borders when it is closed.
void strokeOutline(std::span<const RealPoint> points, double width, Figure& outline);

// Adds the border of such an area that lies to the left of the points, or with a negative distance to their right. A
// closed one ends where it begins. No tip reaches further past a segment than so many times the segment's length.
void addBorder(std::span<const RealPoint> points, bool isClosed, double distance, double longestTip, Figure& border);
}  // namespace platform
