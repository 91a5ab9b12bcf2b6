#include "platform/cover.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/stroke.h"
#include "platform/whole.h"

namespace platform {
namespace {
constexpr int kSmall = 64;
constexpr double kEdge = 0.5;  // how far it reaches; its tips reach further
constexpr int kMost = kSmall + 2 * static_cast<int>(kEdge * kMitreLimit + 1);

RECT boxOf(std::span<const Figure> figures) {
    constexpr double kFar = 1 << 30;
    double left = kFar, top = kFar, right = -kFar, bottom = -kFar;
    for (const Figure& figure : figures)
        for (const RealPoint p : figure) {
            left = std::min(left, p.x), right = std::max(right, p.x);
            top = std::min(top, p.y), bottom = std::max(bottom, p.y);
        }
    return {floored(left + 0.5), floored(top + 0.5), floored(right + 0.5) + 1, floored(bottom + 0.5) + 1};
}

// The share of each pixel in a small box that lies inside the figures. An edge adds the height that it passes in a row
// to all pixels right of it, which is kept as the change from one pixel to the next.
class Cover {
public:
    Cover(const RECT& box, std::span<const Figure> figures, Fill rule)
        : left_(box.left), top_(box.top), stride_(box.right - box.left + kSpare), rows_(box.bottom - box.top) {
        std::fill_n(cells_, stride_ * rows_, 0.0f);
        for (const Figure& figure : figures) {
            if (figure.empty()) continue;
            RealPoint last = figure.back();
            for (const RealPoint p : figure) edge(std::exchange(last, p), p);
        }
        for (int y = 0; y < rows_; ++y) {
            float sum = 0;
            for (float& cell : std::span(cells_ + y * stride_, stride_)) {
                sum += cell;
                const float share = std::abs(sum);
                cell = rule == Fill::winding || share <= 1 ? std::min(share, 1.0f)
                                                           : std::abs(share - 2 * std::round(share / 2));
            }
        }
    }
    // Each pixel keeps the larger share; the other one has the same box.
    void join(const Cover& other) {
        for (int i = 0; i < stride_ * rows_; ++i) cells_[i] = std::max(cells_[i], other.cells_[i]);
    }
    void paint(const Surface& surface, const Area* clip, DWORD colour) const {
        const float opaque = static_cast<float>(colour >> 24);
        colour &= 0xFFFFFF;
        const Span whole{std::max(left_, 0), std::min(left_ + stride_, surface.width)};
        for (int y = std::max(top_, 0); y < std::min(top_ + rows_, surface.height); ++y) {
            const float* const shares = cells_ + (y - top_) * stride_;
            DWORD* const row = surface.row(y);
            for (const Span& span : clip ? clip->row(y) : std::span(&whole, 1))
                for (int x = std::max(span.left, whole.left); x < std::min(span.right, whole.right); ++x)
                    if (const int alpha = static_cast<int>(shares[x - left_] * opaque + 0.5f))
                        row[x] = blended(row[x], colour | static_cast<DWORD>(alpha) << 24);
        }
    }

private:
    void edge(RealPoint from, RealPoint to) {
        if (from.y == to.y) return;
        const float sign = from.y < to.y ? 1 : -1;
        if (from.y > to.y) std::swap(from, to);
        const double slope = (to.x - from.x) / (to.y - from.y);
        // Pixel 0 of the box reaches from 0 to 1 here.
        const double top = from.y + 0.5 - top_, bottom = to.y + 0.5 - top_;
        double x = from.x + 0.5 - left_;
        for (int y = static_cast<int>(top); y < bottom; ++y) {
            const double height = std::min(bottom, y + 1.0) - std::max<double>(top, y), next = x + slope * height;
            pass(cells_ + y * stride_, static_cast<float>(std::min(x, next)), static_cast<float>(std::max(x, next)),
                 sign * static_cast<float>(height));
            x = next;
        }
    }
    static void pass(float* changes, float x0, float x1, float height) {
        const int first = static_cast<int>(x0), last = static_cast<int>(x1);
        if (first == last) {
            const float beside = height * ((x0 + x1) / 2 - first);
            changes[first] += height - beside;
            changes[first + 1] += beside;
            return;
        }
        // What the edge covers of pixel i is the integral, from i to i + 1, of the height it has passed.
        const float steepness = height / (x1 - x0) / 2;
        float passed = 0, before = 0;
        for (int i = first; i < last; ++i) {
            const float way = static_cast<float>(i + 1) - x0, sum = steepness * way * way;
            changes[i] += sum - passed - before;
            before = sum - passed, passed = sum;
        }
        const float covered = height * (static_cast<float>(last + 1) - (x0 + x1) / 2) - passed;
        changes[last] += covered - before;
        changes[last + 1] += height - covered;
    }

    // What changes behind the last pixel, one further when an edge is rounded up to it.
    static constexpr int kSpare = 2;
    const int left_, top_, stride_, rows_;
    float cells_[(kMost + kSpare) * kMost];
};

// The border of a closed figure, moved to its left, or with a negative distance to its right.
Figure beside(const Figure& figure, double distance) {
    struct Segment {
        RealPoint end, normal;  // the normal has length 1
        double length;
    };
    std::vector<Segment> segments;
    segments.reserve(figure.size());
    for (RealPoint last = figure.back(); const RealPoint p : figure) {
        const double x = p.x - last.x, y = p.y - last.y, length = std::sqrt(x * x + y * y);
        if (length > 0) segments.push_back({p, {-y / length, x / length}, length});
        last = p;
    }
    Figure border;
    border.reserve(2 * segments.size());
    const auto add = [&](RealPoint from, RealPoint normal, double far) {
        border.push_back({from.x + normal.x * far, from.y + normal.y * far});
    };
    for (std::size_t i = 0; i < segments.size(); ++i) {
        const auto& [at, a, before] = segments[i ? i - 1 : segments.size() - 1];
        const auto& [end, b, after] = segments[i];
        const double cosine = a.x * b.x + a.y * b.y, turn = (a.x * b.y - a.y * b.x) * distance;
        // The borders of both meet at a tip, unless it lies far past the end of a short one. That is a chord of a
        // curve, which itself begins in another direction.
        constexpr double kFar = 8;
        if (std::abs(turn) <= kFar * std::min(before, after) * (1 + cosine) &&
            2 <= kMitreLimit * kMitreLimit * (1 + cosine)) {
            add(at, {a.x + b.x, a.y + b.y}, distance / (1 + cosine));
        } else {
            add(at, a, distance);
            if (turn > 0) border.push_back(at);  // so that nothing is covered less than once
            add(at, b, distance);
        }
    }
    return border;
}
}  // namespace

bool isSmall(std::span<const RealPoint> points) {
    if (points.empty()) return false;
    const auto [left, right] = std::ranges::minmax(points, {}, &RealPoint::x);
    const auto [top, bottom] = std::ranges::minmax(points, {}, &RealPoint::y);
    return right.x - left.x <= kSmall && bottom.y - top.y <= kSmall;
}

void coverArea(const Surface& surface, const Area* clip, std::span<const Figure> figures, Fill rule, DWORD colour) {
    Cover(boxOf(figures), figures, rule).paint(surface, clip, colour);
}

// Which side of a border is the outer one depends on the way that it runs, and fonts disagree. The area with its
// borders moved to one side is larger there than with them on the other.
void coverWithEdge(const Surface& surface, const Area* clip, std::span<const Figure> figures, DWORD colour) {
    std::vector<Figure> moved;
    moved.reserve(2 * figures.size());
    for (const double distance : {kEdge, -kEdge})
        for (const Figure& figure : figures) moved.push_back(beside(figure, distance));
    const RECT box = boxOf(moved);
    if (box.left >= box.right) return;  // single points have no border
    const std::span<const Figure> all = moved;
    Cover cover(box, all.first(figures.size()), Fill::winding);
    cover.join(Cover(box, all.last(figures.size()), Fill::winding));
    cover.paint(surface, clip, colour);
}
}  // namespace platform
