#include "platform/stroke.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <utility>

namespace platform {
namespace {
RealPoint operator+(RealPoint a, RealPoint b) { return {a.x + b.x, a.y + b.y}; }
RealPoint operator-(RealPoint a, RealPoint b) { return {a.x - b.x, a.y - b.y}; }
RealPoint operator*(RealPoint a, double f) { return {a.x * f, a.y * f}; }
double dot(RealPoint a, RealPoint b) { return a.x * b.x + a.y * b.y; }
double cross(RealPoint a, RealPoint b) { return a.x * b.y - a.y * b.x; }
bool same(RealPoint a, RealPoint b) { return a.x == b.x && a.y == b.y; }

// The shares of one row's pixels that lie inside a closed outline. Each edge adds the area to its right, as the change
// from pixel to pixel; x counts from the first pixel.
class RowCover {
public:
    explicit RowCover(int width) {
        if (width >= static_cast<int>(few_.size())) many_.resize(width + 1), changes_ = many_.data();
    }

    void add(double x0, double x1, double height) {
        if (x0 > x1) std::swap(x0, x1);
        const int first = static_cast<int>(x0), last = static_cast<int>(x1);
        first_ = std::min(first_, first), end_ = std::max(end_, last + 1);
        // What the edge covers of pixel i is the integral, from i to i + 1, of the height it has passed.
        double passed = 0, before = 0;
        const double steepness = first < last ? height / (x1 - x0) / 2 : 0;
        for (int i = first; i < last; ++i) {
            const double sum = steepness * (i + 1 - x0) * (i + 1 - x0);
            changes_[i] += static_cast<float>(sum - passed - before);
            before = sum - passed, passed = sum;
        }
        const double covered = height * (last + 1 - (x0 + x1) / 2) - passed;
        changes_[last] += static_cast<float>(covered - before);
        changes_[last + 1] += static_cast<float>(height - covered);
    }

    // Calls paint(i, share) for the pixels touched, and begins anew.
    template <class Paint>
    void take(const Paint& paint) {
        float share = 0;
        for (int i = first_; i < end_; ++i) {
            share += std::exchange(changes_[i], 0.0f);
            paint(i, share);
        }
        changes_[end_] = 0;  // behind the last edge nothing is covered
        first_ = std::numeric_limits<int>::max(), end_ = 0;
    }

private:
    std::array<float, 32> few_{};
    std::vector<float> many_;
    float* changes_ = few_.data();
    int first_ = std::numeric_limits<int>::max(), end_ = 0;
};

// Cuts the line to a box that is larger than the surface by so much that its new ends stay out of sight.
bool cutNear(const Surface& surface, double margin, RealPoint& from, RealPoint& to) {
    const auto near = [&](RealPoint p) {
        return p.x >= 0 && p.y >= 0 && p.x <= surface.width && p.y <= surface.height;
    };
    if (near(from) && near(to)) return true;
    const RealPoint d = to - from;
    double first = 0, last = 1;
    const auto cut = [&](double at, double step, double low, double high) {
        if (step == 0) {
            if (at < low || at > high) last = -1;
            return;
        }
        const double a = (low - at) / step, b = (high - at) / step;
        first = std::max(first, std::min(a, b)), last = std::min(last, std::max(a, b));
    };
    cut(from.x, d.x, -margin, surface.width + margin);
    cut(from.y, d.y, -margin, surface.height + margin);
    if (!(first < last)) return false;
    const RealPoint start = from;
    if (first > 0) from = start + d * first;
    if (last < 1) to = start + d * last;
    return true;
}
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
    if (segments.size() > 1 && same(figure.front(), figure.back())) join(segments.back(), segments.front());
    return area;
}

// Calls paint(row, column, share) for the pixels that a line with flat ends covers. Rows lie on the surface, columns
// may lie beside it.
template <class Paint>
static void coverLine(const Surface& surface, RealPoint from, RealPoint to, double width, const Paint& paint) {
    if (same(from, to) || !cutNear(surface, width + 2, from, to)) return;
    const RealPoint d = to - from;
    const RealPoint aside = RealPoint{-d.y, d.x} * (width / 2 / std::sqrt(dot(d, d)));
    // Pixel 0 reaches from 0 to 1 here.
    from = from + RealPoint{0.5, 0.5}, to = to + RealPoint{0.5, 0.5};
    const RealPoint corners[] = {from - aside, to - aside, to + aside, from + aside};

    struct Edge {
        double top, bottom, x, slope, sign;
    };
    Edge edges[4];
    int count = 0;
    RealPoint low = corners[0], high = corners[0];
    for (int i = 0; i < 4; ++i) {
        const RealPoint a = corners[i], b = corners[(i + 1) % 4];
        low = {std::min(low.x, a.x), std::min(low.y, a.y)}, high = {std::max(high.x, a.x), std::max(high.y, a.y)};
        if (a.y < b.y) edges[count++] = {a.y, b.y, a.x, (b.x - a.x) / (b.y - a.y), -1};
        if (a.y > b.y) edges[count++] = {b.y, a.y, b.x, (a.x - b.x) / (a.y - b.y), 1};
    }

    const int left = static_cast<int>(std::floor(low.x));
    RowCover cover(static_cast<int>(std::floor(high.x)) - left + 2);
    const int end = std::min(surface.height, static_cast<int>(std::ceil(high.y)));
    for (int y = std::max(0, static_cast<int>(std::floor(low.y))); y < end; ++y) {
        for (int i = 0; i < count; ++i) {
            const Edge& e = edges[i];
            const double top = std::max<double>(e.top, y), bottom = std::min<double>(e.bottom, y + 1);
            if (top < bottom)
                cover.add(e.x + (top - e.top) * e.slope - left, e.x + (bottom - e.top) * e.slope - left,
                          e.sign * (bottom - top));
        }
        cover.take([&](int i, float share) { paint(y, left + i, share); });
    }
}

// Mixes a colour into pixels by the share of them that is covered. They come row by row, from left to right.
class SmoothInk {
public:
    SmoothInk(const Surface& surface, const Area* clip, DWORD colour)
        : surface_(surface), clip_(clip), colour_(colour & 0xFFFFFF), opaque_(static_cast<float>(colour >> 24)) {}
    void paint(int y, int x, float share) const {
        const int alpha = static_cast<int>(share * opaque_ + 0.5f);
        if (alpha <= 0 || x < 0 || x >= surface_.width || !isVisible(y, x)) return;
        DWORD& pixel = surface_.row(y)[x];
        pixel = blended(pixel, colour_ | static_cast<DWORD>(std::min(alpha, 255)) << 24);
    }

private:
    bool isVisible(int y, int x) const {
        if (!clip_) return true;
        return std::ranges::any_of(clip_->row(y), [x](const Span& s) { return s.left <= x && x < s.right; });
    }
    const Surface& surface_;
    const Area* const clip_;
    const DWORD colour_;
    const float opaque_;
};

void drawSmoothLine(const Surface& surface, const Area* clip, RealPoint from, RealPoint to, double width,
                    DWORD colour) {
    const SmoothInk ink(surface, clip, colour);
    coverLine(surface, from, to, width, [&](int y, int x, float share) { ink.paint(y, x, share); });
}

void SmoothStroke::draw(const Surface& surface, const Area* clip, std::span<const RealPoint> points, double width,
                        DWORD colour) {
    if (points.size() == 2) return drawSmoothLine(surface, clip, points[0], points[1], width, colour);
    if (points.empty()) return;

    // The sums lie close together, in a box round the stroke.
    const auto [left, right] = std::ranges::minmax(points, {}, &RealPoint::x);
    const auto [top, bottom] = std::ranges::minmax(points, {}, &RealPoint::y);
    const double margin = width / 2 + 1;
    const auto near = [](double v, int end) { return static_cast<int>(std::clamp<double>(v, 0, end)); };
    const int x0 = near(left.x - margin, surface.width), x1 = near(right.x + margin + 1, surface.width);
    const int y0 = near(top.y - margin, surface.height), y1 = near(bottom.y + margin + 1, surface.height);
    const int stride = x1 - x0;
    if (x0 >= x1 || y0 >= y1) return;
    if (const std::size_t size = static_cast<std::size_t>(stride) * (y1 - y0); sums_.size() < size) sums_.resize(size);

    const auto sum = [&](int y, int x) -> float& {
        return sums_[static_cast<std::size_t>(y - y0) * stride + (x - x0)];
    };
    touched_.clear();
    for (std::size_t i = 1; i < points.size(); ++i)
        coverLine(surface, points[i - 1], points[i], width, [&](int y, int x, float share) {
            if (x < x0 || x >= x1 || share <= 0) return;
            if (std::exchange(sum(y, x), sum(y, x) + share) == 0) touched_.push_back({x, y});
        });
    const SmoothInk ink(surface, clip, colour);
    for (const POINT& p : touched_) ink.paint(p.y, p.x, std::exchange(sum(p.y, p.x), 0.0f));
}
}  // namespace platform
