// What a pen covers.
#pragma once
#include "platform/area.h"

namespace platform {
// The tip of a mitred corner that would lie further out, in half widths, is cut off.
inline constexpr double kMitreLimit = 10;

// How far from its points a line may be painted.
inline double reachOf(double width, bool isRound) { return width / 2 * (isRound ? 1 : kMitreLimit) + 2; }

// The line without corners of which nothing shows in the box: they lie beyond one side of it by more than the reach of
// the pen, as do the corners before and after them. Its ends stay.
void seenLine(std::span<const RealPoint> points, const RECT& box, double reach, Figure& seen);

// What lies within half the width of the points: with round ends and joins, or with flat ends and mitred joins. Closed
// when it ends on its first point. Fill it by winding.
void strokeOutline(std::span<const RealPoint> points, double width, bool isRound, Figure& outline);

// Two sides of a border meet at a tip, unless it lies too far out.
struct Corners {
    double limit = kMitreLimit;  // how far it may lie from the corner, in distances of the border
    double longest;              // how far it may reach past a segment, in lengths of the segment
    bool isRound = false;        // whether an arc takes its place, or a straight cut
};
// Adds the border that lies to the left of a closed line, or with a negative distance to its right. It ends where it
// begins.
void addBorder(std::span<const RealPoint> loop, double distance, const Corners& corners, Figure& border);
}  // namespace platform
