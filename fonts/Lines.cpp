/*
 * Measures lines and thins them out. The functions that drop points work on a copy or build a new
 * line. withoutNeedlessPoints cuts a line into runs and has keepFarthest thin each of them,
 * sharing the point between two runs.
 */
#include "fonts/Lines.h"

#include <algorithm>

namespace {

// The nearest point is held within the piece: from (0, 0) to (10, 0), the point (14, 3) gives 1.4,
// held to 1, and so a distance of 5. A piece without length is measured from a.
double distanceToPiece(KtGePoint2d a, KtGePoint2d b, KtGePoint2d point) {
    const KtGeVector2d way = b - a;
    const double square = dot(way, way);
    return point.distanceTo(square > 0 ? a + way * std::clamp(dot(point - a, way) / square, 0., 1.) : a);
}

// Splits at the point farthest from the chord until none is farther than closeness. It adds only
// the point at to, so the caller must have added the one at from. farthest 0 means none, as i
// starts above 0.
void keepFarthest(const Polyline& line, std::size_t from, std::size_t to, double closeness, Polyline& out) {
    std::size_t farthest = 0;
    double distance = closeness;
    for (std::size_t i = from + 1; i < to; ++i)
        if (const double d = distanceToPiece(line[from], line[to], line[i]); d > distance) distance = d, farthest = i;
    if (!farthest) return out.push_back(line[to]);
    keepFarthest(line, from, farthest, closeness, out);
    keepFarthest(line, farthest, to, closeness, out);
}

}  // namespace

double lengthOf(const Polyline& line) {
    double length = 0;
    for (std::size_t i = 1; i < line.size(); ++i) length += line[i - 1].distanceTo(line[i]);
    return length;
}

KtGeVector2d direction(KtGePoint2d from, KtGePoint2d to) {
    const KtGeVector2d way = to - from;
    const double length = way.length();
    return length > 0 ? way / length : way;
}

std::vector<Part> partsOf(const Polyline& line) {
    std::vector<Part> parts;
    for (std::size_t i = 1; i < line.size(); ++i)
        parts.push_back({line[i - 1], direction(line[i - 1], line[i]), line[i - 1].distanceTo(line[i])});
    return parts;
}

Polyline withoutHooks(Polyline line) {
    constexpr double kShort = 60;
    for (std::size_t i = 1; i + 1 < line.size();) {
        const double before = line[i - 1].distanceTo(line[i]), after = line[i].distanceTo(line[i + 1]);
        const bool turnsBack = dot(direction(line[i - 1], line[i]), direction(line[i], line[i + 1])) < -0.99;
        if (!turnsBack || std::min(before, after) > kShort) {
            ++i;
            continue;
        }
        // The outer point goes at a line's ends, so that its full extent stays: of x = 20, 0, 100
        // the 20 is dropped, not the 0. Elsewhere the turning point goes. i stays, since its new
        // neighbours may form a hook too.
        const bool isAtStart = i == 1 && before < after, isAtEnd = i + 2 == line.size() && after < before;
        line.erase(line.begin() + static_cast<std::ptrdiff_t>(isAtStart ? 0 : isAtEnd ? i + 1 : i));
    }
    return line;
}

Polyline withoutNeedlessPoints(const Polyline& line, double closeness) {
    Polyline out{line.front()};
    const auto isStraight = [&](std::size_t i) { return ::isStraight(line[i] - line[i - 1]); };
    // A run ends where a straight piece meets a slanted one, which keeps that point. line must
    // hold at least one point.
    for (std::size_t from = 0, i = 1; i < line.size(); ++i)
        if (i + 1 == line.size() || isStraight(i) != isStraight(i + 1)) {
            keepFarthest(line, from, i, closeness, out);
            from = i;
        }
    return out;
}
