// Fits smoothed areas to the pixels: level and upright borders lie between two pixels, so that plates and frames are
// crisp and areas that meet there show no seam; what is too small to be seen otherwise gets a pixel. Points are exact,
// rows counted from the bottom: pixel 0 reaches from 0 to 1.
#pragma once
#include "platform/area.h"

namespace draw {
// The first loop is the area's border, and the others are its holes. Edges between points that differ by no more than
// the slack, in pixels, are level or upright.
void fitArea(std::span<platform::Figure> loops, double slack);
}  // namespace draw
