// Fits level and upright lines to the pixels, so that frames, tables and letters stay crisp when they are smoothed.
// Points are exact, rows counted from the bottom: pixel 0 reaches from 0 to 1.
#pragma once
#include "platform/area.h"

namespace draw {
// Leaves out points that lie closer than can be seen, and brings both ends of each level or upright segment to the
// middle of their pixel, for an odd width, or to the nearest corner of one. Ends that differ by no more than the slack
// are level. One point is left of a stroke without length.
void fitStroke(std::span<const platform::RealPoint> stroke, int width, double slack, platform::Figure& fitted);
// The same for an outline, whose level and upright edges go to the nearest border of a pixel, so that areas that meet
// there show no seam. One that would vanish is a pixel wide.
void fitOutline(platform::Figure& outline, double slack);
}  // namespace draw
