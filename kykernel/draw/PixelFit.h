// Fits level and upright lines to the pixels, so that frames, tables and letters stay crisp when they are smoothed.
// Points are exact, rows counted from the bottom: pixel 0 reaches from 0 to 1.
#pragma once
#include <span>
#include <vector>

#include "kyge/KtGePoint.h"

namespace draw {
// Leaves out points that lie closer than can be seen, and brings both ends of each level or upright segment to the
// middle of their pixel, for an odd width, or to the nearest corner of one. Ends that differ by no more than the slack
// are level. One point is left of a stroke without length.
void fitStroke(std::span<const KtGePoint2d> stroke, int width, double slack, std::vector<KtGePoint2d>& fitted);
}  // namespace draw
