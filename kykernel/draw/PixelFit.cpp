#include "kykernel/draw/PixelFit.h"

#include <algorithm>
#include <cmath>

namespace draw {
using platform::RealPoint;

namespace {
bool isNear(const RealPoint& a, const RealPoint& b) {
    constexpr double kNear = 0.75;  // pixels: a corner between two such short segments is too small to see
    const double x = a.x - b.x, y = a.y - b.y;
    return x * x + y * y < kNear * kNear;
}
}  // namespace

void fitStroke(std::span<const RealPoint> stroke, int width, double slack, platform::Figure& fitted) {
    const double half = width % 2 != 0 ? 0.5 : 0;
    const auto onPixel = [half](const RealPoint& p) {
        return RealPoint{std::floor(p.x + 0.5 - half) + half, std::floor(p.y + 0.5 - half) + half};
    };

    fitted.clear();
    if (stroke.empty()) return;
    RealPoint last = stroke.front();
    bool isFitted = false;
    fitted.push_back(last);
    for (std::size_t i = 1; i < stroke.size(); ++i) {
        RealPoint p = stroke[i];
        if (i + 1 < stroke.size() && isNear(p, last) && isNear(p, stroke[i + 1])) continue;
        const bool isLevel = std::fabs(p.y - last.y) <= slack, isUpright = std::fabs(p.x - last.x) <= slack;
        if (isLevel && isUpright) continue;
        if (isLevel) p.y = last.y;
        if (isUpright) p.x = last.x;
        isFitted = isLevel || isUpright;
        if (isFitted) fitted.back() = onPixel(last);
        fitted.push_back(isFitted ? onPixel(p) : p);
        last = p;
    }
    // A closed stroke begins where it ends.
    if (stroke.front() == stroke.back())
        (isFitted ? fitted.front() : fitted.back()) = isFitted ? fitted.back() : fitted.front();
    if (std::ranges::all_of(fitted, [&](const RealPoint& p) { return p == fitted.front(); }))
        fitted.assign(1, stroke.front());
}

void fitOutline(platform::Figure& outline, double slack) {
    std::size_t kept = 1;
    for (std::size_t i = 1; i < outline.size(); ++i) {
        const bool isSeen =
            i + 1 == outline.size() || !isNear(outline[i], outline[kept - 1]) || !isNear(outline[i], outline[i + 1]);
        if (isSeen) outline[kept++] = outline[i];
    }
    outline.resize(kept);
    const platform::Figure exact = outline;
    for (double RealPoint::*across : {&RealPoint::x, &RealPoint::y}) {
        for (std::size_t i = 0, last = exact.size() - 1; i < exact.size(); last = i++)
            if (std::fabs(exact[i].*across - exact[last].*across) <= slack)
                outline[i].*across = outline[last].*across = std::floor(exact[last].*across + 0.5);
        const auto [low, high] = std::ranges::minmax(outline, {}, across);
        if (low.*across < high.*across) continue;
        const auto [first, last] = std::ranges::minmax(exact, {}, across);
        const double middle = (first.*across + last.*across) / 2;
        for (std::size_t i = 0; i < exact.size(); ++i)
            outline[i].*across = std::floor(middle) + (exact[i].*across > middle);
    }
}
}  // namespace draw
