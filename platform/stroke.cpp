#include "platform/stroke.h"

#include <algorithm>
#include <cmath>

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
}  // namespace platform
