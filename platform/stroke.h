// What a pen covers.
#pragma once
#include <algorithm>

#include "platform/area.h"

namespace platform {
// The tip of a mitred corner that would lie further out, in half widths, is cut off.
inline constexpr double kMitreLimit = 10;

// How a line bends and ends: mitred with flat ends, or round, where each end may still be flat.
struct LineForm {
    bool isRound, hasFlatStart = !isRound, hasFlatEnd = !isRound;
};

// How far from its points a line may be painted.
inline double reachOf(double width, bool isRound) { return width / 2 * (isRound ? 1 : kMitreLimit) + 2; }

// The part of a box where lines through the points may be painted, so far beside them.
template <class Points>
RECT paintedBox(const RECT& box, const Points& points, double beside) {
    RealPoint least = *std::begin(points), most = least;
    for (const RealPoint& p : points) {
        least = {std::min(least.x, p.x), std::min(least.y, p.y)};
        most = {std::max(most.x, p.x), std::max(most.y, p.y)};
    }
    const auto near = [](double v, int first, int end) {
        return static_cast<int>(std::min<double>(std::max<double>(first, v), end));
    };
    return {near(least.x - beside, box.left, box.right), near(least.y - beside, box.top, box.bottom),
            near(most.x + beside + 1, box.left, box.right), near(most.y + beside + 1, box.top, box.bottom)};
}

// What lies within half the width of the points. Closed when it ends on its first point. Fill it by winding.
void strokeOutline(std::span<const RealPoint> points, double width, const LineForm& form, Figure& outline);

// Two sides of a border meet at a tip, unless it lies too far out.
struct Corners {
    double limit = kMitreLimit;  // how far it may lie from the corner, in distances of the border
    double longest;              // how far it may reach past a segment, in lengths of the segment
    bool isRound = false;        // whether an arc takes its place, or a straight cut

    // Where there is a cut all the same when the line turns straight back.
    std::span<const RealPoint> flat = {};
};
// Adds the border that lies to the left of a closed line, or with a negative distance to its right. It ends where it
// begins.
void addBorder(std::span<const RealPoint> loop, double distance, const Corners& corners, Figure& border);
}  // namespace platform
