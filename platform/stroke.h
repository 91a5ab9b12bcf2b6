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
inline RECT paintedBox(const RECT& box, std::span<const RealPoint> points, double beside) {
    const auto [left, right] = std::ranges::minmax(points, {}, &RealPoint::x);
    const auto [top, bottom] = std::ranges::minmax(points, {}, &RealPoint::y);
    const auto near = [](double v, int first, int end) {
        return v > first ? v < end ? static_cast<int>(v) : end : first;
    };
    return {near(left.x - beside, box.left, box.right), near(top.y - beside, box.top, box.bottom),
            near(right.x + beside + 1, box.left, box.right), near(bottom.y + beside + 1, box.top, box.bottom)};
}

// May the line between two points, painted so far beside it, show in the box?
inline bool reaches(const RECT& box, RealPoint a, RealPoint b, double beside) {
    return std::max(a.x, b.x) >= box.left - beside && std::min(a.x, b.x) <= box.right + beside &&
           std::max(a.y, b.y) >= box.top - beside && std::min(a.y, b.y) <= box.bottom + beside;
}

// Leaves out pieces of a line of which nothing shows: calls take with each row of pieces for which isSeen(from, to) is
// true. A closed line stays closed when all are seen; else it is cut only where one isn't.
template <class IsSeen, class Take>
void eachSeen(std::span<const RealPoint> points, Figure& row, IsSeen isSeen, Take take) {
    if (points.size() < 2) return take(points);
    const std::size_t pieces = points.size() - 1;
    std::size_t start = 0;
    if (pieces > 1 && points.front() == points.back())
        while (start < pieces && isSeen(points[start], points[start + 1])) ++start;
    row.clear();
    for (std::size_t i = 0; i < pieces; ++i) {
        const std::size_t at = start + i < pieces ? start + i : start + i - pieces;
        if (isSeen(points[at], points[at + 1])) {
            if (row.empty()) row.push_back(points[at]);
            row.push_back(points[at + 1]);
        } else if (!row.empty()) {
            take(row);
            row.clear();
        }
    }
    if (!row.empty()) take(row);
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
