#include "kykernel/draw/PixelFit.h"

#include <algorithm>
#include <cmath>

namespace kydraw {
using platform::Figure;
using platform::RealPoint;

bool isWithin(std::span<const RealPoint> stroke, double reach) {
    return std::ranges::all_of(stroke, [&](const RealPoint& p) { return length(p - stroke.front()) <= reach; });
}

namespace {
bool isNear(const RealPoint& a, const RealPoint& b) {
    constexpr double kNear = 0.75;  // pixels: a corner between two such short segments is too small to see
    return dot(a - b, a - b) < kNear * kNear;
}

// Reads a stroke, leaving out points that lie too close to others to be seen.
void readStroke(std::span<const RealPoint> stroke, int width, double slack, Figure& kept) {
    kept.assign(1, stroke.front());
    const bool isSmall = isWithin(stroke, width);  // keeps all its points, and with them its place
    for (std::size_t i = 1; i < stroke.size(); ++i) {
        const RealPoint &p = stroke[i], &last = kept.back();
        const bool isLast = i + 1 == stroke.size();
        if (!isLast && !isSmall && isNear(p, last) && isNear(p, stroke[i + 1])) continue;
        const bool isSame = std::fabs(p.y - last.y) <= slack && std::fabs(p.x - last.x) <= slack;
        if (!isSame)
            kept.push_back(p);
        else if (isLast && kept.size() > 1)
            kept.back() = p;
    }
}

// Moves the sides that lie along an axis across it, and their free ends along it, too.
void fitSides(std::span<const RealPoint> exact, double RealPoint::*along, double RealPoint::*across, double half,
              double slack, const platform::LineForm& form, std::span<RealPoint> fitted) {
    constexpr double kSide = 3;  // pixels: letters lose their form when shorter ones are moved
    const auto onPixel = [half](double v) { return std::floor(v + 0.5 - half) + half; };
    const std::size_t pieces = exact.size() - 1;
    const bool isClosed = pieces > 1 && exact.front() == exact.back();
    const auto isOnAxis = [&](std::size_t piece) {
        return std::fabs(exact[piece + 1].*across - exact[piece].*across) <= slack;
    };
    const auto moveEnd = [&](std::size_t end, std::size_t next) {
        const double by = onPixel(exact[end].*along) - exact[end].*along;
        fitted[end].*along += by;
        if (pieces > 1 && isNear(exact[end], exact[next]))
            fitted[next].*along += by;  // or the line may turn back there
    };
    std::size_t start = 0;  // a closed stroke is read from a point where one of its sides begins
    while (isClosed && start < pieces && isOnAxis(start ? start - 1 : pieces - 1)) ++start;
    const auto at = [&](std::size_t i) { return isClosed && start + i >= pieces ? start + i - pieces : start + i; };

    for (std::size_t first = 0, end = 0; first < pieces; first = end + 1) {
        for (end = first; end < pieces && isOnAxis(at(end));) ++end;
        if (end == first) continue;
        const RealPoint &from = exact[at(first)], &to = exact[at(end)];
        const bool isWhole = end - first == pieces;
        if (std::fabs(to.*along - from.*along) < kSide && !isWhole) continue;
        for (std::size_t i = first; i <= end; ++i) fitted[at(i)].*across = onPixel(from.*across);
        if (isClosed) continue;
        if (first == 0 && !form.hasFlatStart) moveEnd(0, 1);
        if (end == pieces && !form.hasFlatEnd) moveEnd(pieces, pieces - 1);
    }
    if (isClosed) fitted.back() = fitted.front();
}
}  // namespace

void fitStroke(std::span<const RealPoint> stroke, int width, double slack, Figure& fitted,
               const platform::LineForm& form) {
    const double half = width % 2 != 0 ? 0.5 : 0;
    readStroke(stroke, width, slack, fitted);
    const std::size_t count = fitted.size();
    fitted.resize(2 * count);  // the exact points lie behind the fitted ones
    std::copy_n(fitted.begin(), count, fitted.begin() + static_cast<std::ptrdiff_t>(count));
    const std::span<const RealPoint> exact(&fitted[count], count);
    fitSides(exact, &RealPoint::x, &RealPoint::y, half, slack, form, {fitted.data(), count});
    fitSides(exact, &RealPoint::y, &RealPoint::x, half, slack, form, {fitted.data(), count});
    fitted.resize(count);
}
}  // namespace kydraw
