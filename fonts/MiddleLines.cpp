#include "fonts/MiddleLines.h"

#include <algorithm>
#include <optional>

#include "fonts/Sides.h"

namespace {

bool IsArea(const Sides& contour) {
    double all = 0, wide = 0;
    for (const Side& side : contour) {
        all += side.length;
        if (side.width > kWidestStroke && !side.isEnd) wide += side.length;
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
    Box box{contour[0].x, contour[0].y, contour[0].x, contour[0].y};
    for (const KtGePoint2d p : contour)
        box = {std::min(box.left, p.x), std::min(box.bottom, p.y), std::max(box.right, p.x), std::max(box.top, p.y)};
    return box;
}

// Nearly as wide as high, and without a hole.
bool IsDot(const Outline& outline, const Polyline& contour) {
    const Box box = BoxOf(contour);
    const double longer = std::max(box.Width(), box.Height()), shorter = std::min(box.Width(), box.Height());
    if (longer > kWidestStroke || longer > 1.35 * shorter) return false;
    for (const Polyline& other : outline.contours)
        if (box.Holds(other.front())) return false;
    return outline.IsInk({(box.left + box.right) / 2, (box.bottom + box.top) / 2});
}

// Where the moved sides meet at the corner between them; nothing when that is far away.
std::optional<KtGePoint2d> MovedCorner(const Side& a, const Side& b, const Outline& outline) {
    const KtGePoint2d corner = a.to;
    const KtGePoint2d onA = corner + a.inwards * (a.width / 2), onB = corner + b.inwards * (b.width / 2);
    const Cut cut = CutOf(onA, a.way, onB, b.way);
    if (Dot(a.way, b.way) > 0 && std::abs(cut.turn) < 0.2) return Between(onA, onB);
    if (std::abs(cut.turn) < 0.05) return {};
    const KtGePoint2d moved = onA + a.way * cut.fromA;
    if (moved.distanceTo(corner) > 3 * std::max(a.width, b.width) || !outline.IsInk(moved)) return {};
    return moved;
}

// The corner that was cut off by a short side; nothing when the side is none of these.
std::optional<KtGePoint2d> CutOffCorner(const Side& before, const Side& side, const Side& after,
                                        const Outline& outline) {
    const Cut cut = CutOf(before.from, before.way, after.from, after.way);
    const double most = std::min({1.2 * before.width, 1.2 * after.width, before.length, after.length});
    const bool isConvex = std::max({Cross(before.way, side.way), Cross(side.way, after.way), cut.turn}) < -0.3;
    if (side.length >= most || !isConvex) return {};
    const KtGePoint2d corner = before.from + before.way * cut.fromA;
    Side longer = before;
    longer.to = corner;
    return MovedCorner(longer, after, outline) ? std::optional(corner) : std::nullopt;
}

void MendCorners(Sides& contour, const Outline& outline) {
    for (std::size_t i = 0; i < contour.size() && contour.size() > 3;) {
        const std::size_t n = contour.size();
        Side &before = contour[(i + n - 1) % n], &after = contour[(i + 1) % n];
        const std::optional<KtGePoint2d> corner = CutOffCorner(before, contour[i], after, outline);
        if (!corner) {
            ++i;
            continue;
        }
        before.to = after.from = *corner;
        before.length = before.from.distanceTo(*corner);
        after.length = corner->distanceTo(after.to);
        contour.erase(contour.begin() + static_cast<std::ptrdiff_t>(i));
    }
}

MovedSide Moved(const Side& side, const std::optional<KtGePoint2d>& start, const std::optional<KtGePoint2d>& end) {
    const KtGeVector2d inwards = side.inwards * (side.width / 2);
    const KtGePoint2d from = side.from + inwards, to = side.to + inwards;
    MovedSide moved{start.value_or(from), end.value_or(to), std::abs(side.way.y) < 0.01, std::abs(side.way.x) < 0.01,
                    side.isEnd};
    if (moved.isLevel || moved.isUpright) {
        // It doesn't follow a stroke that leaves it at a small angle.
        if (Dot(side.from - moved.from, side.way) > side.width) moved.from = from;
        if (Dot(moved.to - side.to, side.way) > side.width) moved.to = to;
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
        const KtGePoint2d end = Between(side.from, side.to) + into * (side.width / 2 / Dot(into, side.inwards));
        moved[before].to = moved[i].from = moved[i].to = moved[after].from = end;
    }
}

}  // namespace

std::vector<MovedContour> MoveSidesInwards(const Outline& outline, const StrokeStyle& style) {
    std::vector<Sides> shape = SidesOf(outline);
    const double usual = UsualWidth(shape);
    std::vector<MovedContour> moved;
    for (Sides& contour : shape) {
        const Polyline& points = outline.contours[moved.size()];
        const bool isSolid = IsArea(contour) || (style.hasDots && IsDot(outline, points));
        MendCorners(contour, outline);
        for (Side& side : contour) {
            if (side.width > 1.6 * usual) side.width = usual;
            if (side.isEnd) side.width = 2 * style.inset;
        }
        MovedContour& to = moved.emplace_back(MovedContour{{}, isSolid});
        const std::size_t n = contour.size();
        std::vector<std::optional<KtGePoint2d>> corners;  // where each side begins
        for (std::size_t i = 0; i < n; ++i)
            corners.push_back(MovedCorner(contour[(i + n - 1) % n], contour[i], outline));
        for (std::size_t i = 0; i < n; ++i) to.sides.push_back(Moved(contour[i], corners[i], corners[(i + 1) % n]));
        CloseEnds(contour, to.sides);
    }
    return moved;
}
