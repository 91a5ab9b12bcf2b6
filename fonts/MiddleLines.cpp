#include "fonts/MiddleLines.h"

#include <algorithm>
#include <array>
#include <limits>
#include <numeric>
#include <optional>

namespace {

constexpr double kWidest = 260;

struct Side {
    KtGePoint2d from, to;
    KtGeVector2d way, inwards;  // of length 1
    double length = 0, width = 0;
    bool isEnd = false, isEndOf = false;
};
using Sides = std::vector<Side>;

Sides SidesOf(const Polyline& contour) {
    Sides sides;
    for (std::size_t i = 0; i < contour.size(); ++i) {
        const KtGePoint2d from = contour[i], to = contour[(i + 1) % contour.size()];
        const double length = from.distanceTo(to);
        const KtGeVector2d way = (to - from) / length;
        sides.push_back({from, to, way, {way.y, -way.x}, length, 0, false, false});
    }
    return sides;
}

// How far it is from the point to the other side of the ink. Only what faces the ray counts, and no stroke's end.
double Through(KtGePoint2d from, KtGeVector2d way, const std::vector<Sides>& shape) {
    double nearest = std::numeric_limits<double>::infinity();
    for (const Sides& contour : shape)
        for (const Side& side : contour) {
            const double towards = -Dot(way, side.inwards);
            const KtGeVector2d to = side.from - from;
            const double away = -Dot(to, side.inwards);
            if (towards < 0.5 || away < towards || away >= nearest * towards || side.isEnd) continue;
            const double distance = away / towards, at = distance * Dot(way, side.way) - Dot(to, side.way);
            if (at >= 0 && at <= side.length) nearest = distance;
        }
    return nearest;
}

// Rays that run on into another stroke are left out.
double WidthAt(const Side& side, const std::vector<Sides>& shape) {
    const auto at = [&](double part) { return Through(side.from + (side.to - side.from) * part, side.inwards, shape); };
    if (side.length < 150) return at(0.5);
    std::array widths{at(0.2), at(0.3), at(0.4), at(0.5), at(0.6), at(0.7), at(0.8)};
    std::sort(widths.begin(), widths.end());
    const auto end = std::upper_bound(widths.begin(), widths.end(), widths[0] * 1.3);
    return std::accumulate(widths.begin(), end, 0.) / static_cast<double>(end - widths.begin());
}

bool GoesOn(const Side& a, const Side& b) { return Dot(a.way, b.way) > 0.85; }

// Where a stroke joins another, the ray runs on into that one: the width is that of the same side further on.
void MendWidths(Sides& contour) {
    const std::size_t n = contour.size();
    std::vector<double> mended(n);
    for (std::size_t i = 0; i < n; ++i) {
        double best = contour[i].width;
        for (const int step : {1, -1}) {
            double run = 0;
            for (std::size_t k = i, count = 0; count < n && run < 400; ++count) {
                const std::size_t next = (k + n + step) % n;
                if (!(step > 0 ? GoesOn(contour[k], contour[next]) : GoesOn(contour[next], contour[k]))) break;
                k = next;
                run += contour[k].length;
                if (contour[k].width * 1.15 < best) {
                    best = contour[k].width;
                    break;
                }
            }
        }
        mended[i] = best;
    }
    for (std::size_t i = 0; i < n; ++i) contour[i].width = mended[i];
}

// Where the moved sides meet at the corner between them; nothing when that is far away.
std::optional<KtGePoint2d> Corner(const Side& a, const Side& b, const Outline& outline) {
    const KtGePoint2d corner = a.to;
    const double turn = Cross(a.way, b.way);
    const KtGePoint2d onA = corner + a.inwards * (a.width / 2), onB = corner + b.inwards * (b.width / 2);
    if (Dot(a.way, b.way) > 0 && std::abs(turn) < 0.2) return onA + (onB - onA) * 0.5;
    if (std::abs(turn) < 0.05) return {};
    const KtGePoint2d cut = onA + a.way * (Cross(onB - onA, b.way) / turn);
    if (cut.distanceTo(corner) > 3 * std::max(a.width, b.width) || !outline.IsInk(cut)) return {};
    return cut;
}

// The end of a stroke: a side between two sharp corners that is shorter than the stroke behind it.
bool IsEnd(const Side& before, const Side& side, const Side& after, const std::vector<Sides>& shape) {
    if (side.length > kWidest || Cross(before.way, side.way) > -0.5 || Cross(side.way, after.way) > -0.5) return false;
    const KtGeVector2d into = after.way - before.way;
    if (Dot(before.way, after.way) > -0.6) return false;
    if (2 * side.length < std::min(before.length, after.length)) return true;
    return side.length < Through(side.from + (side.to - side.from) * 0.5, into / into.length(), shape);
}

// The width of most strokes.
double UsualWidth(const std::vector<Sides>& shape) {
    std::vector<double> widths;
    for (const Sides& contour : shape)
        for (const Side& side : contour)
            if (!side.isEnd && side.width < kWidest) widths.push_back(side.width);
    if (widths.empty()) return 0;
    const auto middle = widths.begin() + static_cast<std::ptrdiff_t>(widths.size() / 2);
    std::nth_element(widths.begin(), middle, widths.end());
    return *middle;
}

bool IsArea(const Sides& contour) {
    double all = 0, wide = 0;
    for (const Side& side : contour) {
        all += side.length;
        if (side.width > kWidest && !side.isEnd) wide += side.length;
    }
    return wide > all / 2;
}

struct Box {
    double left, bottom, right, top;
    double Width() const { return right - left; }
    double Height() const { return top - bottom; }
    bool Holds(KtGePoint2d p) const { return p.x > left && p.x < right && p.y > bottom && p.y < top; }
};

Box BoxOf(const Polyline& contour) {
    const auto [left, right] =
        std::minmax_element(contour.begin(), contour.end(), [](auto a, auto b) { return a.x < b.x; });
    const auto [bottom, top] =
        std::minmax_element(contour.begin(), contour.end(), [](auto a, auto b) { return a.y < b.y; });
    return {left->x, bottom->y, right->x, top->y};
}

// Nearly as wide as high, and without a hole.
bool IsDot(const Outline& outline, std::size_t contour) {
    const Box box = BoxOf(outline.contours[contour]);
    const double longer = std::max(box.Width(), box.Height()), shorter = std::min(box.Width(), box.Height());
    if (longer > kWidest || longer > 1.35 * shorter) return false;
    for (const Polyline& other : outline.contours)
        if (box.Holds(other.front())) return false;
    return outline.IsInk({(box.left + box.right) / 2, (box.bottom + box.top) / 2});
}

// Of two sides in a row only the shorter one can be an end.
void FindEnds(std::vector<Sides>& shape) {
    for (Sides& contour : shape) {
        const std::size_t n = contour.size();
        std::vector<bool> isEnd(n);
        for (std::size_t i = 0; i < n; ++i)
            isEnd[i] = IsEnd(contour[(i + n - 1) % n], contour[i], contour[(i + 1) % n], shape);
        for (std::size_t i = 0; i < n; ++i) {
            const std::size_t before = (i + n - 1) % n, after = (i + 1) % n;
            contour[i].isEndOf = isEnd[i] && !(isEnd[before] && contour[before].length < contour[i].length) &&
                                 !(isEnd[after] && contour[after].length < contour[i].length);
        }
    }
    for (Sides& contour : shape)
        for (Side& side : contour) side.isEnd = side.isEndOf;
}

// A corner that was cut off becomes whole again.
void MendCorners(Sides& contour, const Outline& outline) {
    for (std::size_t i = 0; i < contour.size() && contour.size() > 3;) {
        const std::size_t n = contour.size();
        Side &before = contour[(i + n - 1) % n], &after = contour[(i + 1) % n];
        const Side& side = contour[i];
        const double turn = Cross(before.way, after.way);
        const bool isCut =
            side.length < std::min({1.2 * before.width, 1.2 * after.width, before.length, after.length}) &&
            Cross(before.way, side.way) < -0.3 && Cross(side.way, after.way) < -0.3 && turn < -0.3;
        if (!isCut) {
            ++i;
            continue;
        }
        const KtGePoint2d corner = before.from + before.way * (Cross(after.from - before.from, after.way) / turn);
        Side longer = before, earlier = after;
        longer.to = earlier.from = corner;
        const auto meeting = Corner(longer, earlier, outline);
        if (!meeting) {
            ++i;
            continue;
        }
        before.to = after.from = corner;
        before.length = before.from.distanceTo(corner);
        after.length = corner.distanceTo(after.to);
        contour.erase(contour.begin() + static_cast<std::ptrdiff_t>(i));
    }
}

std::vector<MovedSide> Moved(const Sides& contour, const Outline& outline) {
    std::vector<MovedSide> moved;
    const std::size_t n = contour.size();
    for (std::size_t i = 0; i < n; ++i) {
        const Side &before = contour[(i + n - 1) % n], &side = contour[i], &after = contour[(i + 1) % n];
        const KtGeVector2d inwards = side.inwards * (side.width / 2);
        MovedSide& to = moved.emplace_back();
        to = {Corner(before, side, outline).value_or(side.from + inwards),
              Corner(side, after, outline).value_or(side.to + inwards), std::abs(side.way.y) < 0.01,
              std::abs(side.way.x) < 0.01, side.isEnd};
        if (!to.isLevel && !to.isUpright) continue;
        // It doesn't follow a stroke that leaves it at a small angle.
        if (Dot(side.from - to.from, side.way) > side.width) to.from = side.from + inwards;
        if (Dot(to.to - side.to, side.way) > side.width) to.to = side.to + inwards;
    }
    return moved;
}

// Both sides of a stroke end in one point.
void CloseEnds(const Sides& contour, std::vector<MovedSide>& moved) {
    const std::size_t n = contour.size();
    for (std::size_t i = 0; i < n; ++i) {
        const Side& side = contour[i];
        const std::size_t before = (i + n - 1) % n, after = (i + 1) % n;
        if (!side.isEnd || Dot(contour[before].way, contour[after].way) > -0.9) continue;
        const KtGeVector2d into = contour[after].way - contour[before].way;
        const KtGePoint2d end =
            side.from + (side.to - side.from) * 0.5 + into * (side.width / 2 / Dot(into, side.inwards));
        moved[before].to = moved[i].from = moved[i].to = moved[after].from = end;
    }
}

}  // namespace

std::vector<MovedContour> MoveSidesInwards(const Outline& outline, const StrokeStyle& style) {
    std::vector<Sides> shape;
    for (const Polyline& contour : outline.contours) shape.push_back(SidesOf(contour));
    FindEnds(shape);
    for (Sides& contour : shape)
        for (Side& side : contour) side.width = WidthAt(side, shape);
    const double usual = UsualWidth(shape);
    std::vector<MovedContour> moved;
    for (std::size_t i = 0; i < shape.size(); ++i) {
        Sides& contour = shape[i];
        const bool isSolid = IsArea(contour) || (style.hasDots && IsDot(outline, i));
        MendWidths(contour);
        MendCorners(contour, outline);
        for (Side& side : contour) {
            if (side.width > 1.6 * usual) side.width = usual;
            if (side.isEnd) side.width = 2 * style.inset;
        }
        std::vector<MovedSide> sides = Moved(contour, outline);
        CloseEnds(contour, sides);
        moved.push_back({std::move(sides), isSolid});
    }
    return moved;
}
