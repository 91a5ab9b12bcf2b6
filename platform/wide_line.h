// The pixels under a wide pen, for surface.cpp.
#pragma once
#include <algorithm>
#include <span>

#include "platform/types.h"
#include "platform/whole.h"

namespace platform {
// The pixels whose middle lies within half a pen's width of a segment. Everything is counted in half pixels, so that
// the middle of an even pen, which lies between pixels, is a whole number. Int holds the products.
template <class Int>
class WideLine {
public:
    WideLine(POINT from, POINT to, std::int64_t width)
        : even_(width % 2 == 0),
          ax_(Int{2} * from.x - even_),
          ay_(Int{2} * from.y - even_),
          bx_(Int{2} * to.x - even_),
          by_(Int{2} * to.y - even_),
          dx_(Int{to.x} - from.x),
          dy_(Int{to.y} - from.y),
          width_(width),
          square_(dx_ * dx_ + dy_ * dy_),
          reach_(squareRoot(Wide{width} * width * square_ - (square_ > 0))) {}

    template <class Paint>
    void paint(const RECT& box, const Paint& paint) const {
        const Int first = std::max<Int>(box.top, floorDiv<Int>(std::min(ay_, by_) - width_, 2));
        const Int last = std::min<Int>(box.bottom - 1, ceilDiv<Int>(std::max(ay_, by_) + width_, 2));
        for (Int y = first; y <= last; ++y) {
            // The two round ends and the body. Together they are one convex shape, so its row has no gap.
            const Columns parts[] = {cap(ax_, 2 * y - ay_), cap(bx_, 2 * y - by_), body(box, 2 * y - ay_)};
            Int left = box.right, right = box.left - 1;
            for (const Columns& c : parts)
                if (c.first <= c.last) left = std::min(left, c.first), right = std::max(right, c.last);
            left = std::max<Int>(left, box.left), right = std::min<Int>(right, box.right - 1);
            if (left <= right) paint(static_cast<int>(y), static_cast<int>(left), static_cast<int>(right) + 1);
        }
    }

private:
    struct Columns {
        Int first, last;
        // Keeps the x with low <= factor * x <= high.
        void limit(Int factor, Int low, Int high) {
            if (factor < 0) return limit(-factor, -high, -low);
            if (factor > 0)
                first = std::max(first, ceilDiv(low, factor)), last = std::min(last, floorDiv(high, factor));
            else if (low > 0 || high < 0)
                last = first - 1;
        }
    };
    Columns cap(Int middle, Int v) const {
        if (v <= -width_ || v >= width_) return {1, 0};
        const Int half = squareRoot(width_ * width_ - v * v - 1);
        return {ceilDiv<Int>(middle - half, 2), floorDiv<Int>(middle + half, 2)};
    }
    Columns body(const RECT& box, Int v) const {
        if (square_ == 0) return {1, 0};
        Columns columns{box.left, box.right - 1};
        columns.limit(2 * dy_, ax_ * dy_ + v * dx_ - reach_, ax_ * dy_ + v * dx_ + reach_);
        columns.limit(2 * dx_, ax_ * dx_ - v * dy_, ax_ * dx_ - v * dy_ + 2 * square_);
        return columns;
    }

    Int even_;
    Int ax_, ay_, bx_, by_;
    Int dx_, dy_;
    Int width_;
    Int square_;  // of the length in pixels
    Int reach_;   // the largest cross product within the pen
};

// Hands the pixels inside the box to the painter, in runs that overlap where the segments meet.
template <class Paint>
void wideLines(const RECT& box, std::span<const POINT> points, int width, const Paint& paint) {
    // With pens up to this width, 64 bits hold the products. A wider pen covers every surface anyway.
    constexpr int most = 1 << 28;
    const auto small = [](POINT p) { return std::abs(std::int64_t{p.x}) < most && std::abs(std::int64_t{p.y}) < most; };
    width = std::min(width, most);
    for (std::size_t i = 1; i < points.size(); ++i)
        if (small(points[i - 1]) && small(points[i]))
            WideLine<std::int64_t>(points[i - 1], points[i], width).paint(box, paint);
        else
            WideLine<Wide>(points[i - 1], points[i], width).paint(box, paint);
}
}  // namespace platform
