// Fits smoothed areas to the pixels: level and upright borders lie between two pixels, so that plates and frames are
// crisp and areas that meet there show no seam; what is too small to be seen otherwise gets a pixel. Points are exact,
// rows counted from the bottom: pixel 0 reaches from 0 to 1.
#pragma once
#include "platform/area.h"

namespace kydraw {
// The first loop is the area's border, and the others are its holes. Edges between points that differ by no more than
// the slack, in pixels, are level or upright.
// Thin parts of a transparent area aren't kept, since pixels that it shares with the next one show.
void fitArea(std::span<platform::Figure> loops, double slack, bool isOpaque = true);
// Hosts fill leaders, too: the bent line along which a loop without width runs to and fro. Empty for all other loops.
std::span<const platform::RealPoint> bentLine(std::span<const platform::RealPoint> loop);
// Gives a level or upright segment of a wide polyline that lies between two bends to the same side, one of them a mitre
// of 45 degrees, a width of whole pixels. Else the sides of a frame would differ by a pixel, as their places do.
// Segments with a square end and the rows of a zigzag keep their exact width: others may lie right beside them.
void evenMitres(platform::Figure& segment, double slack);
}  // namespace kydraw
