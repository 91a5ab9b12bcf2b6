/*
 * Turns each contour into sides that lie on the middle lines of its strokes. The sides come with
 * the stroke width measured at each; from these a contour is judged solid or not, then its cut
 * corners are mended, and only then are odd widths replaced. Neighbouring sides are moved to a
 * common corner where there is one, and last the short sides that end a stroke shrink to a point.
 * Contours and sides keep their order throughout, as the steps find each other's results by index.
 */
#include "fonts/MiddleLines.h"

#include <algorithm>
#include <optional>

#include "fonts/Sides.h"

namespace {

// Weighs by length, not by number of sides: 800 units of wide sides out of 1400 make an area. Ends
// count towards the whole only.
bool isArea(const Sides& contour) {
    double all = 0, wide = 0;
    for (const Side& side : contour) {
        all += side.length;
        if (side.width > kWidestStroke && !side.isEnd) wide += side.length;
    }
    return wide > all / 2;
}

struct Box {
    double left, bottom, right, top;
    double width() const { return right - left; }
    double height() const { return top - bottom; }
    bool holds(KtGePoint2d p) const { return p.x > left && p.x < right && p.y > bottom && p.y < top; }
};

Box boxOf(const Polyline& contour) {
    Box box{contour[0].x, contour[0].y, contour[0].x, contour[0].y};
    for (const KtGePoint2d p : contour)
        box = {std::min(box.left, p.x), std::min(box.bottom, p.y), std::max(box.right, p.x), std::max(box.top, p.y)};
    return box;
}

// Nearly as wide as high, and without a hole.
bool isDot(const Outline& outline, const Polyline& contour) {
    const Box box = boxOf(contour);
    const double longer = std::max(box.width(), box.height()), shorter = std::min(box.width(), box.height());
    // A box of 100 by 130 can pass the second test, one of 100 by 140 can't.
    if (longer > kWidestStroke || longer > 1.35 * shorter) return false;  // i ё
    for (const Polyline& other : outline.contours)
        if (box.holds(other.front())) return false;
    // The middle must be ink, so the contour of a hole is no dot.
    return outline.isInk({(box.left + box.right) / 2, (box.bottom + box.top) / 2});
}

// Where the moved sides meet at the corner between them; nothing when that is far away.
std::optional<KtGePoint2d> movedCorner(const Side& a, const Side& b, const Outline& outline) {
    const KtGePoint2d corner = a.to;
    const KtGePoint2d onA = corner + a.inwards * (a.width / 2), onB = corner + b.inwards * (b.width / 2);
    const Cut cut = cutOf(onA, a.way, onB, b.way);
    // Sides that nearly go on in one line cross at an unsteady place, so the middle is taken.
    // Nearly parallel sides that run back have no corner at all.
    if (dot(a.way, b.way) > 0 && std::abs(cut.turn) < 0.2) return between(onA, onB);
    if (std::abs(cut.turn) < 0.05) return {};
    const KtGePoint2d moved = onA + a.way * cut.fromA;
    if (moved.distanceTo(corner) > 3 * std::max(a.width, b.width) || !outline.isInk(moved)) return {};
    return moved;
}

// The corner that was cut off by a short side; nothing when the side is none of these.
std::optional<KtGePoint2d> cutOffCorner(const Side& before, const Side& side, const Side& after,
                                        const Outline& outline) {
    const Cut cut = cutOf(before.from, before.way, after.from, after.way);
    const double widest = 1.2 * std::min(before.width, after.width);  // 1 ^ ¾
    // A bend of a round letter is no corner.
    const bool isConvex = std::max({cross(before.way, side.way), cross(side.way, after.way), cut.turn}) < -0.3;
    if (side.length >= std::min({widest, before.length, after.length}) || !isConvex) return {};
    const KtGePoint2d corner = before.from + before.way * cut.fromA;
    // Only a copy is lengthened, to try whether the mended corner could be moved. The answer is
    // the sharp corner itself, still on the shape's edge.
    Side longer = before;
    longer.to = corner;
    return movedCorner(longer, after, outline) ? std::optional(corner) : std::nullopt;
}

// Replaces each cut by lengthening its two neighbours to their crossing. Their ways stay true
// since the corner lies on both lines. At least three sides remain, and i stays after an erasure,
// because another side has taken its place.
void mendCorners(Sides& contour, const Outline& outline) {
    for (std::size_t i = 0; i < contour.size() && contour.size() > 3;) {
        const std::size_t n = contour.size();
        Side &before = contour[(i + n - 1) % n], &after = contour[(i + 1) % n];
        const std::optional<KtGePoint2d> corner = cutOffCorner(before, contour[i], after, outline);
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

// Without a corner, an end is just shifted inwards, so neighbours may then be apart.
MovedSide movedSide(const Side& side, const std::optional<KtGePoint2d>& start, const std::optional<KtGePoint2d>& end) {
    const KtGeVector2d inwards = side.inwards * (side.width / 2);
    const KtGePoint2d from = side.from + inwards, to = side.to + inwards;
    MovedSide moved{start.value_or(from), end.value_or(to), std::abs(side.way.y) < 0.01, std::abs(side.way.x) < 0.01,
                    side.isEnd};
    if (moved.isLevel || moved.isUpright) {
        // It doesn't follow a stroke that leaves it at a small angle.
        if (dot(side.from - moved.from, side.way) > side.width) moved.from = from;
        if (dot(moved.to - side.to, side.way) > side.width) moved.to = to;
    }
    return moved;
}

// Both sides of a stroke end in one point.
void closeEnds(const Sides& contour, std::vector<MovedSide>& moved) {
    const std::size_t n = contour.size();
    for (std::size_t i = 0; i < n; ++i) {
        const Side& side = contour[i];
        const std::size_t before = (i + n - 1) % n, after = (i + 1) % n;
        // Only an end whose neighbours run nearly opposite ways belongs to a stroke with two
        // sides.
        if (!side.isEnd || dot(contour[before].way, contour[after].way) > -0.9) continue;  // w
        const KtGeVector2d into = contour[after].way - contour[before].way;
        // into points along the stroke, even if its end is slanted. The division makes the depth,
        // measured square to the end, half the width: with width 20 and a square end, the point
        // lies 10 inside.
        const KtGePoint2d end = between(side.from, side.to) + into * (side.width / 2 / dot(into, side.inwards));
        moved[before].to = moved[i].from = moved[i].to = moved[after].from = end;
    }
}

}  // namespace

std::vector<MovedContour> moveSidesInwards(const Outline& outline, const StrokeStyle& style) {
    std::vector<Sides> shape = sidesOf(outline);
    const double usual = usualWidth(shape);
    std::vector<MovedContour> moved;
    for (Sides& contour : shape) {
        // moved has one entry for each contour done, so its size is the index of this one. This
        // must be read before the next entry is added.
        const Polyline& points = outline.contours[moved.size()];
        const bool isSolid = isArea(contour) || (style.hasDots && isDot(outline, points));
        mendCorners(contour, outline);
        for (Side& side : contour) {
            // With a usual width of 50, 90 becomes 50 and 75 stays.
            if (side.width > 1.6 * usual) side.width = usual;  // ┕ ╀
            // Sides move by half their width, so twice the inset moves an end by the inset.
            if (side.isEnd) side.width = 2 * style.inset;
        }
        MovedContour& to = moved.emplace_back(MovedContour{{}, isSolid});
        const std::size_t n = contour.size();
        std::vector<std::optional<KtGePoint2d>> corners;  // where each side begins
        for (std::size_t i = 0; i < n; ++i)
            corners.push_back(movedCorner(contour[(i + n - 1) % n], contour[i], outline));
        // Corner i begins side i and ends the one before, so both get the same point.
        for (std::size_t i = 0; i < n; ++i) to.sides.push_back(movedSide(contour[i], corners[i], corners[(i + 1) % n]));
        closeEnds(contour, to.sides);
    }
    return moved;
}
