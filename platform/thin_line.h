// The pixels of a thin line, for surface.cpp.
#pragma once
#include <algorithm>

#include "platform/surface.h"
#include "platform/whole.h"

namespace platform {
// Pixel k of 0 to n lies k pixels along the longer axis and floor((2 k m + n) / 2 n) along the shorter one, counted
// from the end with the smaller x. Counted from the other end, the same pixels begin with n - 1 in place of n.
class ThinLine {
public:
    ThinLine(POINT from, POINT to) : at_(from) {
        const std::int64_t dx = std::int64_t{to.x} - from.x, dy = std::int64_t{to.y} - from.y;
        const POINT across{dx < 0 ? -1 : 1, 0}, down{0, dy < 0 ? -1 : 1};
        const bool flat = std::abs(dx) > std::abs(dy);
        along_ = flat ? across : down;
        aside_ = flat ? down : across;
        n_ = std::max(std::abs(dx), std::abs(dy));
        m_ = std::min(std::abs(dx), std::abs(dy));
        rest_ = n_ - (dx < 0);
        end_ = std::max<std::int64_t>(n_, 1);
    }
    std::int64_t length() const { return n_; }

    // Leaves out the pixels outside the box; the others stay where they are.
    void cut(const RECT& box) {
        const Steps along = inside(box, along_), aside = inside(box, aside_);
        std::int64_t first = std::max<std::int64_t>(along.first, 0);
        end_ = std::min(end_, along.end);
        if (m_ > 0) {
            first = std::max(first, whenAside(aside.first));
            end_ = std::min(end_, whenAside(aside.end));
        } else if (aside.first > 0 || aside.end <= 0) {
            end_ = 0;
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
    // The same for a line that lies on the surface as a whole.
    void paint(const Surface& surface, DWORD colour) {
        const std::ptrdiff_t along = along_.x + std::ptrdiff_t{along_.y} * surface.stride;
        const std::ptrdiff_t aside = aside_.x + std::ptrdiff_t{aside_.y} * surface.stride;
        for (DWORD* pixel = surface.row(at_.y) + at_.x; k_ < end_; ++k_, pixel += along) {
            *pixel = colour;
            if (turn()) pixel += aside;
        }
    }

private:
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
