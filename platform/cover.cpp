#include "platform/cover.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/edge_sums.h"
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

// The share of each pixel in a small box that lies inside the figures.
class Cover {
public:
    Cover(const RECT& box, std::span<const Figure> figures, Fill rule)
        : left_(box.left), top_(box.top), stride_(box.right - box.left + kSpare), rows_(box.bottom - box.top) {
        std::fill_n(cells_, stride_ * rows_, 0.0f);
        const EdgeSums sums{cells_, stride_, left_, top_, box.right - box.left, rows_};
        for (const Figure& figure : figures) {
            if (figure.empty()) continue;
            RealPoint last = figure.back();
            for (const RealPoint p : figure) sums.add(std::exchange(last, p), p, [](int, int, int) {});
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
    static constexpr int kSpare = EdgeSums::kSpare;
    const int left_, top_, stride_, rows_;
    float cells_[(kMost + kSpare) * kMost];
};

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
    // What reaches further is a chord of a curve, which itself begins in another direction.
    constexpr double kLongestTip = 8;
    std::vector<Figure> moved;
    moved.reserve(2 * figures.size());
    for (const double distance : {kEdge, -kEdge})
        for (const Figure& figure : figures) {
            moved.emplace_back().reserve(2 * figure.size());
            addBorder(figure, true, distance, kLongestTip, moved.back());
        }
    const RECT box = boxOf(moved);
    if (box.left >= box.right) return;  // single points have no border
    const std::span<const Figure> all = moved;
    Cover cover(box, all.first(figures.size()), Fill::winding);
    cover.join(Cover(box, all.last(figures.size()), Fill::winding));
    cover.paint(surface, clip, colour);
}
}  // namespace platform
