#include "platform/stroke.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

namespace platform {
namespace {
// Adds a border that follows a circle round the point, from the end of an arm on, as tips within the limit.
void addArc(RealPoint middle, RealPoint arm, double angle, double limit, Figure& border) {
    const double tips = std::ceil(std::abs(angle) / std::sqrt(8 * (limit - 1)));
    const double sine = std::sin(angle / tips), cosine = std::cos(angle / tips);
    RealPoint tip = arm + RealPoint{-arm.y, arm.x} * (sine / (1 + cosine));
    for (int i = 0; i < tips; ++i) {
        border.push_back(middle + tip);
        tip = {tip.x * cosine - tip.y * sine, tip.x * sine + tip.y * cosine};
    }
}
}  // namespace

void strokeOutline(std::span<const RealPoint> points, double width, const LineForm& form, Figure& outline) {
    outline.clear();
    if (points.empty()) return;
    const double half = width / 2;
    Corners corners{.longest = std::numeric_limits<double>::infinity(), .isRound = form.isRound};
    // Tips of a tenth of a pixel aren't seen. Those of a huge pen are longer, or its arcs would have too many.
    if (form.isRound) corners.limit = 1 + std::max(0.1 / half, 1e-4);
    if (points.size() > 1 && points.front() == points.back()) {
        addBorder(points, half, corners, outline);
        const auto middle = std::ssize(outline);
        addBorder(points, -half, corners, outline);
        std::reverse(outline.begin() + middle, outline.end());
    } else {  // once round: there and back
        const RealPoint ends[]{points.front(), points.back()};
        corners.flat = {ends + !form.hasFlatStart, ends + 1 + form.hasFlatEnd};
        Figure loop(points.begin(), points.end());
        if (points.size() > 2) loop.insert(loop.end(), points.rbegin() + 1, points.rend() - 1);
        addBorder(loop, half, corners, outline);
    }
    if (form.isRound && outline.empty()) addArc(points[0], {half, 0}, 2 * std::numbers::pi, corners.limit, outline);
}

void addBorder(std::span<const RealPoint> loop, double distance, const Corners& corners, Figure& border) {
    struct Segment {
        RealPoint normal;  // has length 1, unless the segment has none
        double length;
    };
    const auto between = [](RealPoint from, RealPoint to) {
        const RealPoint d = to - from;
        const double length = platform::length(d);
        return length > 0 ? Segment{{-d.y / length, d.x / length}, length} : Segment{};
    };
    const double sharpest = 2 / (corners.limit * corners.limit);
    const auto add = [&](RealPoint at, RealPoint normal, double far) { border.push_back(at + normal * far); };
    const auto join = [&](RealPoint at, const Segment& a, const Segment& b) {
        const double cosine = dot(a.normal, b.normal), sine = cross(a.normal, b.normal);
        // 1 + cosine, of which rounding would leave nothing where a line turns back.
        const double bend = cosine < 0 ? sine * sine / (1 - cosine) : 1 + cosine;
        const bool isBack = sine == 0 && cosine < 0;
        const bool isFlatEnd = isBack && std::ranges::find(corners.flat, at) != corners.flat.end();
        // A line that turns straight back has the inside of the turn on its right.
        const double turn = isBack ? -distance : sine * distance;
        // Both borders meet at a tip. On the inside it must not lie past the middle of a segment, whose border would
        // run backwards then.
        const double most = turn > 0 ? 0.5 : corners.longest;
        if (std::abs(turn) <= most * std::min(a.length, b.length) * bend && (turn > 0 || sharpest <= bend)) {
            add(at, a.normal + b.normal, distance / bend);
        } else if (turn <= 0 && corners.isRound && !isFlatEnd) {
            const double angle = std::acos(std::max(cosine, -1.0));
            addArc(at, a.normal * distance, distance > 0 ? -angle : angle, corners.limit, border);
        } else {
            add(at, a.normal, distance);
            if (turn > 0) border.push_back(at);  // so that no part of the stroke is left out
            add(at, b.normal, distance);
        }
    };

    const std::size_t n = loop.size(), start = border.size();
    Segment before{};
    for (std::size_t i = n; i > 0 && before.length == 0; --i) before = between(loop[i - 1], loop[i % n]);
    if (before.length == 0) return;
    for (std::size_t i = 0; i < n; ++i) {
        const Segment now = between(loop[i], loop[(i + 1) % n]);
        if (now.length == 0) continue;
        join(loop[i], before, now);
        before = now;
    }
    border.push_back(RealPoint(border[start]));
}
}  // namespace platform
