// Fits level and upright lines to the pixels, so that frames, tables and letters stay crisp when they are smoothed.
// Points are exact, rows counted from the bottom: pixel 0 reaches from 0 to 1.
#pragma once
#include "platform/stroke.h"

namespace kydraw {
// Does all of a stroke lie within so many pixels of its first point?
bool isWithin(std::span<const platform::RealPoint> stroke, double reach);
// Leaves out points that lie closer than can be seen. Each side, a row of points on one level or upright line, moves
// across its direction to the middle of its pixels, for an odd width, or to the nearest border between two, and its
// free ends do so along it as well. Flat ones lie between two pixels, but those of short dashes stay. Points that
// differ by no more than the slack are level.
void fitStroke(std::span<const platform::RealPoint> stroke, int width, double slack, platform::Figure& fitted,
               const platform::LineForm& form = {true});
}  // namespace kydraw
