#include "platform/smooth_line.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "platform/smooth_blend.h"

namespace platform {
namespace {
Shares atLeast0(Shares v) { return v > 0 ? v : Shares{}; }

// The shares of pixels that a line covers: those beside its middle, but for what lies past its ends.
class LineCover {
public:
    LineCover(RealPoint from, RealPoint to, double width) : from_(from) {
        const double dx = to.x - from.x, dy = to.y - from.y;
        length_ = std::sqrt(dx * dx + dy * dy);
        x_ = dx / length_, y_ = dy / length_;
        const double wide = std::max(std::abs(x_), std::abs(y_)), narrow = std::min(std::abs(x_), std::abs(y_));
        corner_ = (wide + narrow) / 2;
        reach_ = width / 2 + corner_;

        constexpr double kLevel = 1e-4;  // never 0, since it is a divisor
        const double slope = std::max(narrow / wide, kLevel);
        scale_ = static_cast<float>(1 / wide);
        slope_ = static_cast<float>(slope);
        factor_ = static_cast<float>(1 / (2 * slope));
        halfWidth_ = static_cast<float>(width / 2);

        const double asideX = std::abs(y_) * width / 2, asideY = std::abs(x_) * width / 2;
        left_ = std::min(from.x, to.x) - asideX, right_ = std::max(from.x, to.x) + asideX;
        top_ = std::min(from.y, to.y) - asideY, bottom_ = std::max(from.y, to.y) + asideY;
    }

    // Calls paint(y, x, shares) for four pixels at a time, of which the first one lies in the box.
    template <class Paint>
    void paint(const RECT& box, const Paint& paint) const {
        // Pixels left of the box and above it don't matter, so what is below 0 may be truncated.
        const int first = std::max<int>(box.left, static_cast<int>(left_ + 0.5));
        const int last = std::min<int>(box.right - 1, static_cast<int>(right_ + 0.5));
        const int end = std::min<int>(box.bottom, static_cast<int>(bottom_ + 0.5) + 1);
        const double steep = std::copysign(std::max(std::abs(y_), 1e-6), y_);
        const double step = x_ / steep, around = reach_ / std::abs(steep);
        for (int y = std::max<int>(box.top, static_cast<int>(top_ + 0.5)); y < end; ++y) {
            const double middle = from_.x + (y - from_.y) * step;
            const int right = static_cast<int>(std::min<double>(last, middle + around));
            for (int x = static_cast<int>(std::clamp<double>(middle - around + 1, first, last + 1)); x <= right;
                 x += kAtOnce)
                paint(y, x, at(x, y));
        }
    }

private:
    Shares at(int x, int y) const {
        const double dx = x - from_.x, dy = y - from_.y;
        constexpr Shares kPlaces{0, 1, 2, 3};
        const Shares aside = static_cast<float>(y_ * dx - x_ * dy) + kPlaces * static_cast<float>(y_);
        const Shares shares = half(aside + halfWidth_) - half(aside - halfWidth_);
        const double along = x_ * dx + y_ * dy, next = along + x_ * (kAtOnce - 1);
        if (std::min(along, next) >= corner_ && std::max(along, next) <= length_ - corner_) return shares;
        const Shares way = static_cast<float>(along) + kPlaces * static_cast<float>(x_);
        return shares * (half(way) - half(way - static_cast<float>(length_)));
    }
    // The share of a pixel's square on one side of a border that lies so far from its middle.
    Shares half(Shares distance) const {
        const Shares v = distance * scale_ + 0.5f;
        return below(v) - below(v - 1);
    }
    Shares below(Shares v) const {
        const Shares start = atLeast0(v + slope_ / 2), rest = atLeast0(v - slope_ / 2), bend = start - rest;
        return bend * bend * factor_ + rest;
    }

    RealPoint from_;
    double length_, x_, y_;  // the direction has length 1
    double corner_, reach_;  // how far a pixel's square reaches aside, and how far pixels are touched
    double left_, top_, right_, bottom_;
    float scale_, slope_, factor_, halfWidth_;
};

// The part of the visible box where lines of such a width through the points may paint.
RECT paintedBox(const RECT& visible, std::span<const RealPoint> points, double width) {
    const auto [left, right] = std::ranges::minmax(points, {}, &RealPoint::x);
    const auto [top, bottom] = std::ranges::minmax(points, {}, &RealPoint::y);
    const double margin = width / 2 + 1;
    const auto near = [](double v, int first, int end) {
        return v > first ? v < end ? static_cast<int>(v) : end : first;
    };
    return {near(left.x - margin, visible.left, visible.right), near(top.y - margin, visible.top, visible.bottom),
            near(right.x + margin + 1, visible.left, visible.right),
            near(bottom.y + margin + 1, visible.top, visible.bottom)};
}

// Cuts a line that has a length to a box that is larger than the surface by so much that its new ends stay out of
// sight.
bool cutNear(const Surface& surface, double margin, RealPoint& from, RealPoint& to) {
    const auto near = [&](RealPoint p) {
        return p.x >= 0 && p.y >= 0 && p.x <= surface.width && p.y <= surface.height;
    };
    if (from == to) return false;
    if (near(from) && near(to)) return true;
    const RealPoint d{to.x - from.x, to.y - from.y};
    if (!std::isfinite(d.x + d.y)) return false;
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
    if (first > 0) from = {start.x + d.x * first, start.y + d.y * first};
    if (last < 1) to = {start.x + d.x * last, start.y + d.y * last};
    return true;
}
}  // namespace

void SmoothLines::draw(const Surface& surface, const Area* clip, RealPoint from, RealPoint to, double width,
                       DWORD colour) {
    if (!cutNear(surface, width + 2, from, to)) return;
    const RealPoint ends[]{from, to};
    const Visible visible(surface, clip);
    const RECT box = clip ? paintedBox(visible.box, ends, width) : visible.box;
    if (!isEmpty(box)) LineCover(from, to, width).paint(box, Blend(visible.surface, visible.clip, colour));
}

void SmoothLines::draw(const Surface& surface, const Area* clip, std::span<const RealPoint> points, double width,
                       DWORD colour) {
    if (points.size() == 2) return draw(surface, clip, points[0], points[1], width, colour);
    if (points.empty()) return;

    // The sums lie close together, in a box round the stroke.
    const Visible visible(surface, clip);
    const RECT box = paintedBox(visible.box, points, width);
    if (isEmpty(box)) return;
    const std::size_t stride = static_cast<std::size_t>(box.right - box.left + kAtOnce);
    sums_.resize(std::max(sums_.size(), stride * static_cast<std::size_t>(box.bottom - box.top)));
    const auto at = [&](int y, int x) {
        return &sums_[static_cast<std::size_t>(y - box.top) * stride + static_cast<std::size_t>(x - box.left)];
    };

    touched_.clear();
    for (std::size_t i = 1; i < points.size(); ++i) {
        RealPoint from = points[i - 1], to = points[i];
        if (!cutNear(surface, width + 2, from, to)) continue;
        LineCover(from, to, width).paint(box, [&](int y, int x, Shares shares) {
            float* const sums = at(y, x);
            shares += load<Shares>(sums);
            std::memcpy(sums, &shares, sizeof shares);
            touched_.push_back({x, y});
        });
    }
    const Blend blend(visible.surface, visible.clip, colour);
    for (const POINT& p : touched_) {
        float* const sums = at(p.y, p.x);
        blend(p.y, p.x, load<Shares>(sums));
        std::memset(sums, 0, sizeof(Shares));
    }
}
}  // namespace platform
