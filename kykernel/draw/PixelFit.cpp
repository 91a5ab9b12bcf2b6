#include "kykernel/draw/PixelFit.h"

#include <algorithm>
#include <cmath>

namespace draw {
namespace {
bool isSame(const KtGePoint2d& a, const KtGePoint2d& b) { return a.x == b.x && a.y == b.y; }
bool isNear(const KtGePoint2d& a, const KtGePoint2d& b) {
    constexpr double kNear = 0.75;
    const KtGeVector2d d = a - b;
    return d.x * d.x + d.y * d.y < kNear * kNear;
}
}  // namespace

void fitStroke(std::span<const KtGePoint2d> stroke, int width, double slack, std::vector<KtGePoint2d>& fitted) {
    const double half = width % 2 != 0 ? 0.5 : 0;
    const auto onPixel = [half](const KtGePoint2d& p) {
        return KtGePoint2d(std::floor(p.x + 0.5 - half) + half, std::floor(p.y + 0.5 - half) + half);
    };

    fitted.clear();
    if (stroke.empty()) return;
    KtGePoint2d last = stroke.front();
    bool isFitted = false;
    fitted.push_back(last);
    for (std::size_t i = 1; i < stroke.size(); ++i) {
        KtGePoint2d p = stroke[i];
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
    if (isSame(stroke.front(), stroke.back()))
        (isFitted ? fitted.front() : fitted.back()) = isFitted ? fitted.back() : fitted.front();
    if (std::ranges::all_of(fitted, [&](const KtGePoint2d& p) { return isSame(p, fitted.front()); }))
        fitted.assign(1, stroke.front());
}
}  // namespace draw
