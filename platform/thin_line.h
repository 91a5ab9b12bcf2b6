// The pixels of a thin line, as Bresenham draws it. Those of surface.h leave out their last pixel, and the raster lines
// of the kernel's memory bitmap include it.
#pragma once
#include <algorithm>

#include "platform/surface.h"
#include "platform/whole.h"

namespace platform {
// Pixel k of 0 to n lies k pixels along the longer axis and floor((2 k m + n) / 2 n) along the shorter one, counted
// from the end with the smaller x. Counted from the other end, the same pixels begin with n - 1 in place of n. They are
// the same wherever the line is cut, so that what a pan has kept of it meets what is drawn anew.
class ThinLine {
public:
    enum class End { leftOut, included };
    ThinLine(POINT from, POINT to, End end = End::leftOut) : at_(from) {
        const std::int64_t dx = std::int64_t{to.x} - from.x, dy = std::int64_t{to.y} - from.y;
        const POINT across{dx < 0 ? -1 : 1, 0}, down{0, dy < 0 ? -1 : 1};
        const bool flat = std::abs(dx) > std::abs(dy);
        along_ = flat ? across : down;
        aside_ = flat ? down : across;
        n_ = std::max(std::abs(dx), std::abs(dy));
        m_ = std::min(std::abs(dx), std::abs(dy));
        rest_ = n_ - (dx < 0);
        end_ = end == End::included ? n_ + 1 : std::max<std::int64_t>(n_, 1);
    }
    std::int64_t length() const { return n_; }
    std::int64_t first() const { return k_; }  // the first pixel that a cut has left
    std::int64_t pixelsLeft() const { return end_ - k_; }

    // Leaves out the pixels outside the box; the others stay where they are.
    void cut(const RECT& box) {
        const Steps along = inside(box, along_), aside = inside(box, aside_);
        std::int64_t first = std::max<std::int64_t>(along.first, 0);
        end_ = std::min(end_, along.end);
        if (first >= end_ || aside.first > m_ || aside.end <= 0) {  // as most pieces of a huge outline
            end_ = 0;
            return;
        }
        if (m_ > 0) {
            first = std::max(first, whenAside(aside.first));
            end_ = std::min(end_, whenAside(aside.end));
        }
        if (first >= end_)
            end_ = 0;
        else if (first > 0)
            skip(first);
    }

    // Calls visit(place, k) for each pixel.
    template <class Visit>
    void each(Visit visit) {
        for (; k_ < end_; ++k_) {
            visit(at_, k_);
            at_.x += along_.x, at_.y += along_.y;
            if (turn()) at_.x += aside_.x, at_.y += aside_.y;
        }
    }
    // Gives each pixel the next colour, faster than each() could. What is left of the line lies in the picture, whose
    // pixel (0, 0) and distance from one row to the next are given.
    template <class Pixel, class Next>
    void draw(Pixel* origin, std::ptrdiff_t stride, Next next) const {
        const std::ptrdiff_t along = along_.x + along_.y * stride, aside = aside_.x + aside_.y * stride;
        const std::uint64_t slope = n_ ? fraction(m_, n_) : 0;
        std::uint64_t at = rest_ == n_ ? kOne / 2 : fraction(rest_, 2 * n_);
        Pixel* pixel = origin + at_.y * stride + at_.x;
        for (std::int64_t left = pixelsLeft(); left > 0; --left, at += slope, pixel += along)
            pixel[static_cast<std::ptrdiff_t>(at / kOne) * aside] = next();
    }

private:
    // A part of a pixel, in steps of 2^-48. It is a step or two too large, never too small: a line that comes exactly
    // halfway between two pixels has to step aside. Over all pixels of a picture that stays too little to show.
    static constexpr std::uint64_t kOne = 1ull << 48;
    static std::uint64_t fraction(std::int64_t part, std::int64_t whole) {
        return static_cast<std::uint64_t>(static_cast<std::int64_t>(double(part) / double(whole) * kOne)) + 2;
    }
    struct Steps {
        std::int64_t first, end;
    };
    // The steps in one direction that stay inside the box.
    Steps inside(const RECT& box, POINT direction) const {
        const bool across = direction.x != 0;
        const std::int64_t at = across ? at_.x : at_.y;
        const std::int64_t low = across ? box.left : box.top, high = across ? box.right : box.bottom;
        return direction.x + direction.y > 0 ? Steps{low - at, high - at} : Steps{at - high + 1, at - low + 1};
    }
    // The first pixel that lies that many steps aside.
    std::int64_t whenAside(std::int64_t steps) const {
        const Wide k = ceilDiv<Wide>(Wide{2} * n_ * steps - rest_, 2 * m_);
        return static_cast<std::int64_t>(std::clamp<Wide>(k, 0, end_));
    }
    void skip(std::int64_t k) {
        const Wide sum = Wide{2} * k * m_ + rest_;
        const auto aside = static_cast<std::int64_t>(sum / (2 * n_));
        rest_ = static_cast<std::int64_t>(sum % (2 * n_));
        at_.x = static_cast<LONG>(at_.x + along_.x * k + aside_.x * aside);
        at_.y = static_cast<LONG>(at_.y + along_.y * k + aside_.y * aside);
        k_ = k;
    }
    bool turn() {
        rest_ += 2 * m_;
        if (rest_ < 2 * n_) return false;
        rest_ -= 2 * n_;
        return true;
    }

    POINT at_, along_, aside_;
    std::int64_t n_, m_;
    std::int64_t rest_;  // 2 k m + n, less 2 n for each step aside
    std::int64_t k_ = 0, end_;
};

// Hands the line's pixels inside the box to the painter, in runs.
template <class Paint>
void thinLine(const RECT& box, POINT from, POINT to, Dashes* dashes, const Paint& paint) {
    ThinLine line(from, to);
    if (!contains(box, from) || !contains(box, to)) line.cut(box);
    if (!dashes) return line.each([&](POINT p, std::int64_t) { paint(p.y, p.x, p.x + 1); });
    const int period = dashes->on + dashes->off;
    line.each([&](POINT p, std::int64_t k) {
        if ((dashes->place + k) % period < dashes->on) paint(p.y, p.x, p.x + 1);
    });
    dashes->place = static_cast<int>((dashes->place + line.length()) % period);
}
}  // namespace platform
