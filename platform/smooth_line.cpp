#include "platform/smooth_line.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "platform/smooth_blend.h"

namespace platform {
namespace {
Shares atLeast0(Shares v) { return v > 0 ? v : Shares{}; }
Shares atMost(Shares v, Shares most) { return v < most ? v : most; }

// The shares of pixels that a line covers: those beside its middle, but for what lies past its ends.
class LineCover {
public:
    LineCover(RealPoint from, RealPoint to, double width, const LineForm& form)
        : from_(from), isWide_(width > 1), form_(isWide_ ? form : LineForm{false}) {
        const double dx = to.x - from.x, dy = to.y - from.y;
        length_ = std::sqrt(dx * dx + dy * dy);
        if (length_ > 0) x_ = dx / length_, y_ = dy / length_;
        const double wide = std::max(std::abs(x_), std::abs(y_)), narrow = std::min(std::abs(x_), std::abs(y_));
        corner_ = (wide + narrow) / 2;
        reach_ = width / 2 + corner_;

        const auto four = [](double v) { return Shares{} + static_cast<float>(v); };
        constexpr double kLevel = 1e-4;  // never 0, since it is a divisor
        const double slope = std::max(narrow / wide, kLevel);
        scale_ = four(1 / wide);
        all_ = four((1 + slope) / 2);
        straight_ = four((1 - slope) / 2);
        factor_ = four(1 / (2 * slope));
        halfWidth_ = four(width / 2);

        const double rest = x_ * (kAtOnce - 1) / 2;
        middle_ = length_ / 2 - rest;
        inner_ = length_ / 2 - std::abs(rest) - (form_.hasFlatStart || form_.hasFlatEnd ? corner_ : 0);

        const bool isFlat = form_.hasFlatStart && form_.hasFlatEnd;
        const double asideX = (isFlat ? std::abs(y_) : 1) * width / 2;
        const double asideY = (isFlat ? std::abs(x_) : 1) * width / 2;
        left_ = std::min(from.x, to.x) - asideX, right_ = std::max(from.x, to.x) + asideX;
        top_ = std::min(from.y, to.y) - asideY, bottom_ = std::max(from.y, to.y) + asideY;
    }

    // Calls paint(y, x, shares) for four pixels at a time, of which the first one lies in the box.
    template <class Paint>
    void paint(const RECT& box, const Paint& paint) const {
        // Pixels left of the box and above it don't matter, so what is below 0 may be truncated.
        const int first = std::max<int>(box.left, static_cast<int>(left_ + 0.5));
        const int last = std::min<int>(box.right - 1, static_cast<int>(right_ + 0.5));
        if (first > last) return;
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
    [[gnu::always_inline]] Shares at(int x, int y) const {
        const double dx = x - from_.x, dy = y - from_.y;
        constexpr Shares kPlaces{0, 1, 2, 3};
        const Shares aside = static_cast<float>(y_ * dx - x_ * dy) + kPlaces * static_cast<float>(y_);
        const double along = x_ * dx + y_ * dy;
        const bool isWithin = std::abs(along - middle_) <= inner_;
        const Shares way = static_cast<float>(along) + kPlaces * static_cast<float>(x_);
        const float length = static_cast<float>(length_);
        const Shares shares =
            isWide_ ? half(halfWidth_ - magnitude(aside)) : half(aside + halfWidth_) - half(aside - halfWidth_);
        if (isWithin) return shares;
        if (form_.hasFlatStart && form_.hasFlatEnd) return shares * (half(way) - half(way - length));
        const Shares past = way < 0 ? way : atLeast0(way - length);
        const Shares round = past == 0 ? shares : spot(aside * aside + past * past);
        return form_.hasFlatStart ? round * half(way) : form_.hasFlatEnd ? round * half(length - way) : round;
    }
    // The share of a pixel's square on one side of a border that lies so far from its middle: a trapezoid.
    Shares half(Shares distance) const {
        const Whole sign = signs(distance);
        const Shares far = atMost(turned(distance, sign) * scale_, all_), bend = atLeast0(far - straight_);
        return 0.5f + turned(far - bend * bend * factor_, sign);
    }
    // The share within half the width of an end, by the square of the distance from there.
    Shares spot(Shares square) const { return atMost1(atLeast0((halfWidth_ + 1 - square / halfWidth_) / 2)); }

    RealPoint from_;
    bool isWide_;
    LineForm form_;
    double length_, x_ = 1, y_ = 0;  // the direction has length 1
    double middle_, inner_;          // of the way on which no end is near
    double corner_, reach_;          // how far a pixel's square reaches aside, and how far pixels are touched
    double left_, top_, right_, bottom_;
    Shares scale_, all_, straight_, factor_, halfWidth_;
};

// Cuts a line to a box that is larger than the surface by so much that its new ends stay out of sight.
bool cutNear(const Surface& surface, double margin, RealPoint& from, RealPoint& to) {
    const auto near = [&](RealPoint p) {
        return p.x >= 0 && p.y >= 0 && p.x <= surface.width && p.y <= surface.height;
    };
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
                       const LineForm& form, DWORD colour) {
    if (!cutNear(surface, width + 2, from, to)) return;
    const RECT all = boxOf(surface);
    const Visible visible(surface, clip, clip ? paintedBox(all, std::array{from, to}, width / 2 + 1) : all);
    if (!isEmpty(visible.box))
        LineCover(from, to, width, form).paint(visible.box, Blend(visible.surface, visible.clip, colour));
}

void SmoothLines::draw(const Surface& surface, const Area* clip, std::span<const RealPoint> points, double width,
                       const LineForm& form, DWORD colour) {
    if (points.size() == 2) return draw(surface, clip, points[0], points[1], width, form, colour);
    if (points.empty()) return;

    // The sums lie close together, in a box round the stroke.
    const double beside = width / 2 + 1;
    const Visible visible(surface, clip, paintedBox(boxOf(surface), points, beside));
    const RECT& box = visible.box;
    if (isEmpty(box)) return;
    const std::size_t stride = static_cast<std::size_t>(box.right - box.left + kAtOnce);
    sums_.resize(std::max(sums_.size(), stride * static_cast<std::size_t>(box.bottom - box.top)));
    const auto at = [&](int y, int x) {
        return &sums_[static_cast<std::size_t>(y - box.top) * stride + static_cast<std::size_t>(x - box.left)];
    };

    touched_.clear();
    for (std::size_t i = 1; i < points.size(); ++i) {
        RealPoint from = points[i - 1], to = points[i];
        const RECT part = clip ? visible.partFor(from, to, beside) : box;
        if (isEmpty(part) || !cutNear(surface, width + 2, from, to)) continue;
        LineCover(from, to, width, form).paint(part, [&](int y, int x, Shares shares) {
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
