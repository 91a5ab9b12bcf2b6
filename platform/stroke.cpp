#include "platform/stroke.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace platform {
namespace {
RealPoint operator+(RealPoint a, RealPoint b) { return {a.x + b.x, a.y + b.y}; }
RealPoint operator-(RealPoint a, RealPoint b) { return {a.x - b.x, a.y - b.y}; }
RealPoint operator*(RealPoint a, double f) { return {a.x * f, a.y * f}; }
double dot(RealPoint a, RealPoint b) { return a.x * b.x + a.y * b.y; }
double cross(RealPoint a, RealPoint b) { return a.x * b.y - a.y * b.x; }
}  // namespace

std::vector<Figure> strokeArea(const Figure& figure, double width) {
    struct Segment {
        RealPoint from, to, normal;  // the normal has length 1
    };
    std::vector<Segment> segments;
    for (std::size_t i = 1; i < figure.size(); ++i) {
        const RealPoint d = figure[i] - figure[i - 1];
        if (const double length = std::hypot(d.x, d.y); length > 0)
            segments.push_back({figure[i - 1], figure[i], RealPoint{-d.y, d.x} * (1 / length)});
    }

    const double half = width / 2;
    std::vector<Figure> area;
    for (const Segment& s : segments) {
        const RealPoint aside = s.normal * half;
        area.push_back({s.from - aside, s.to - aside, s.to + aside, s.from + aside});
    }
    const auto join = [&](const Segment& a, const Segment& b) {
        const double turn = cross(a.normal, b.normal), cosine = dot(a.normal, b.normal);
        if (turn == 0) return;
        const double outside = turn > 0 ? -half : half;
        Figure wedge{a.to, a.to + a.normal * outside, a.to + b.normal * outside};
        // The tip lies sqrt(2 / (1 + cosine)) times half the width away.
        if (2 <= kMitreLimit * kMitreLimit * (1 + cosine))
            wedge.insert(wedge.begin() + 2, a.to + (a.normal + b.normal) * (outside / (1 + cosine)));
        if (turn < 0) std::reverse(wedge.begin(), wedge.end());  // turns as the segments do
        area.push_back(std::move(wedge));
    };
    for (std::size_t i = 1; i < segments.size(); ++i) join(segments[i - 1], segments[i]);
    if (segments.size() > 1 && figure.front() == figure.back()) join(segments.back(), segments.front());
    return area;
}

void strokeOutline(std::span<const RealPoint> points, double width, Figure& outline) {
    constexpr double kAnyTip = std::numeric_limits<double>::infinity();
    outline.clear();
    if (points.empty()) return;
    const bool isClosed = points.front() == points.back();
    addBorder(points, isClosed, width / 2, kAnyTip, outline);
    const auto middle = std::ssize(outline);
    addBorder(points, isClosed, -width / 2, kAnyTip, outline);
    std::reverse(outline.begin() + middle, outline.end());
}

void addBorder(std::span<const RealPoint> points, bool isClosed, double distance, double longestTip, Figure& border) {
    struct Segment {
        RealPoint normal;  // has length 1, unless the segment has none
        double length;
    };
    const auto between = [](RealPoint from, RealPoint to) {
        const RealPoint d = to - from;
        const double length = std::sqrt(dot(d, d));
        return length > 0 ? Segment{{-d.y / length, d.x / length}, length} : Segment{};
    };
    const auto add = [&](RealPoint at, RealPoint normal, double far) { border.push_back(at + normal * far); };
    const auto join = [&](RealPoint at, const Segment& a, const Segment& b) {
        const double cosine = dot(a.normal, b.normal), turn = cross(a.normal, b.normal) * distance;
        // Both borders meet at a tip. On the inside it must not lie past the middle of a segment, whose border would
        // run backwards then.
        const double most = turn > 0 ? 0.5 : longestTip;
        if (2 <= kMitreLimit * kMitreLimit * (1 + cosine) &&
            std::abs(turn) <= most * std::min(a.length, b.length) * (1 + cosine)) {
            add(at, a.normal + b.normal, distance / (1 + cosine));
        } else {
            add(at, a.normal, distance);
            if (turn > 0) border.push_back(at);  // so that no part of the stroke is left out
            add(at, b.normal, distance);
        }
    };

    const std::size_t n = points.size(), start = border.size();
    Segment before{};
    if (isClosed)
        for (std::size_t i = n; i > 0 && before.length == 0; --i) before = between(points[i - 1], points[i % n]);
    for (std::size_t i = 0; i < (isClosed ? n : n - 1); ++i) {
        const Segment now = between(points[i], points[(i + 1) % n]);
        if (now.length == 0) continue;
        if (before.length > 0)
            join(points[i], before, now);
        else
            add(points[i], now.normal, distance);
        before = now;
    }
    if (before.length == 0) return;
    if (isClosed)
        border.push_back(RealPoint(border[start]));
    else
        add(points.back(), before.normal, distance);
}
}  // namespace platform
