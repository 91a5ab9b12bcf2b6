#include "fonts/Sides.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <limits>
#include <numeric>

namespace {

Sides withoutWidths(const Polyline& contour) {
    Sides sides;
    for (std::size_t i = 0; i < contour.size(); ++i) {
        const KtGePoint2d from = contour[i], to = contour[(i + 1) % contour.size()];
        const KtGeVector2d way = direction(from, to);
        sides.push_back({from, to, way, {way.y, -way.x}, from.distanceTo(to)});
    }
    return sides;
}

// How far it is from the point to the other side of the ink. Only what faces the ray counts, and no stroke's end.
double through(KtGePoint2d from, KtGeVector2d way, const std::vector<Sides>& shape) {
    double nearest = std::numeric_limits<double>::infinity();
    for (const Sides& contour : shape)
        for (const Side& side : contour) {
            const double towards = -dot(way, side.inwards);
            if (towards < 0.5 || side.isEnd) continue;
            const KtGeVector2d to = side.from - from;
            const double away = -dot(to, side.inwards);
            if (away < towards || away >= nearest * towards) continue;
            const double distance = away / towards, at = distance * dot(way, side.way) - dot(to, side.way);
            if (at >= 0 && at <= side.length) nearest = distance;
        }
    return nearest;
}

// A side between two sharp corners that is shorter than the stroke behind it.
bool isEndOfStroke(const Side& before, const Side& side, const Side& after, const std::vector<Sides>& shape) {
    if (side.length > kWidestStroke || dot(before.way, after.way) > -0.6) return false;
    if (cross(before.way, side.way) > -0.5 || cross(side.way, after.way) > -0.5) return false;  // 鬣
    if (2 * side.length < std::min(before.length, after.length)) return true;                   // 质 멍
    const KtGeVector2d into = after.way - before.way;
    return side.length < through(between(side.from, side.to), into / into.length(), shape);
}

// Of two sides in a row only the shorter one can be an end.
std::vector<bool> endsOf(const Sides& contour, const std::vector<Sides>& shape) {
    const std::size_t n = contour.size();
    std::vector<bool> could(n), ends(n);
    for (std::size_t i = 0; i < n; ++i)
        could[i] = isEndOfStroke(contour[(i + n - 1) % n], contour[i], contour[(i + 1) % n], shape);
    for (std::size_t i = 0; i < n; ++i) {
        const auto isBetter = [&](std::size_t other) {
            return could[other] && contour[other].length < contour[i].length;
        };
        ends[i] = could[i] && !isBetter((i + n - 1) % n) && !isBetter((i + 1) % n);
    }
    return ends;
}

// Rays that run on into another stroke are left out.
double widthAt(const Side& side, const std::vector<Sides>& shape) {
    constexpr double kShort = 150;  // ç ҫ
    const auto at = [&](double part) { return through(between(side.from, side.to, part), side.inwards, shape); };
    if (side.length < kShort) return at(0.5);
    std::array widths{at(0.2), at(0.3), at(0.4), at(0.5), at(0.6), at(0.7), at(0.8)};
    std::sort(widths.begin(), widths.end());
    const auto end = std::upper_bound(widths.begin(), widths.end(), widths[0] * 1.3);  // 目 里
    return std::accumulate(widths.begin(), end, 0.) / static_cast<double>(end - widths.begin());
}

// The first clearly smaller width further on along the same stroke, in one direction.
double widthFurtherOn(const Sides& contour, std::size_t side, bool backwards) {
    constexpr double kFarthest = 400;
    const std::size_t n = contour.size(), step = backwards ? n - 1 : 1;
    const double width = contour[side].width;
    double run = 0;
    for (std::size_t i = side, count = 0; count < n && run < kFarthest; ++count) {
        const std::size_t next = (i + step) % n;
        if (dot(contour[i].way, contour[next].way) < 0.85) break;  // 4 ^
        i = next;
        run += contour[i].length;
        if (contour[i].width * 1.15 < width) return contour[i].width;  // ∷ ∴
    }
    return width;
}

// Where a stroke joins another, the rays run on into that one: the width is that of the same side further on.
void mendWidths(Sides& contour) {
    std::vector<double> mended;
    for (std::size_t i = 0; i < contour.size(); ++i)
        mended.push_back(std::min(widthFurtherOn(contour, i, false), widthFurtherOn(contour, i, true)));
    for (std::size_t i = 0; i < contour.size(); ++i) contour[i].width = mended[i];
}

}  // namespace

std::vector<Sides> sidesOf(const Outline& outline) {
    std::vector<Sides> shape;
    std::vector<std::vector<bool>> ends;
    for (const Polyline& contour : outline.contours) shape.push_back(withoutWidths(contour));
    for (const Sides& contour : shape) ends.push_back(endsOf(contour, shape));
    for (std::size_t i = 0; i < shape.size(); ++i)
        for (std::size_t k = 0; k < shape[i].size(); ++k) shape[i][k].isEnd = ends[i][k];
    for (Sides& contour : shape)
        for (Side& side : contour) side.width = widthAt(side, shape);
    for (Sides& contour : shape) mendWidths(contour);
    return shape;
}

double usualWidth(const std::vector<Sides>& shape) {
    std::vector<Side> strokes;
    for (const Sides& contour : shape)
        std::copy_if(contour.begin(), contour.end(), std::back_inserter(strokes),
                     [](const Side& side) { return !side.isEnd && side.width < kWidestStroke; });
    std::sort(strokes.begin(), strokes.end(), [](const Side& a, const Side& b) { return a.width < b.width; });
    double left = 0;
    for (const Side& side : strokes) left += side.length / 2;
    for (const Side& side : strokes)
        if ((left -= side.length) <= 0) return side.width;
    return 0;
}
