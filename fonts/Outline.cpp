/*
 * Makes polygons of a glyph's curved contours and tells where their ink is. Each contour is
 * flattened on its own; the direction of running is looked at only when all are there, since isInk
 * counts the windings of the whole shape. isInkBetween samples a path with isInk, and so is only
 * as fine as its steps.
 */
#include "fonts/Outline.h"

#include <algorithm>
#include <cmath>

namespace {

// The curve's points after the first, so close that its chords stay within a few units.
void addCurve(KtGePoint2d from, KtGePoint2d control, KtGePoint2d to, Polyline& out) {
    constexpr double kFlatness = 2;
    // A curve lies at most a quarter of bend's length off its chord, and n chords divide that by n
    // squared. A bend of 200 gives 25, so 5 chords, each at most 2 units off.
    const KtGeVector2d bend = (from - control) + (to - control);
    const int chords = std::max(1, static_cast<int>(std::ceil(std::sqrt(bend.length() / 4 / kFlatness))));
    for (int i = 1; i <= chords; ++i) {
        const double t = static_cast<double>(i) / chords;
        out.push_back(from + (control - from) * (2 * t * (1 - t)) + (to - from) * (t * t));
    }
}

Polyline flattened(const std::vector<platform::Glyph::Point>& contour) {
    Polyline out;
    const auto point = [&](std::size_t i) {
        return KtGePoint2d(contour[i % contour.size()].x, contour[i % contour.size()].y);
    };
    const auto onCurve = [&](std::size_t i) { return contour[i % contour.size()].onCurve; };
    out.push_back(point(0));
    // Goes one past the last point to close the contour. A point on the curve is added only after
    // another such point, as a curve before it has already ended there.
    for (std::size_t i = 1; i <= contour.size(); ++i) {
        if (onCurve(i)) {
            if (onCurve(i - 1)) out.push_back(point(i));
            continue;
        }
        // Between two control points in a row, the curve passes through their middle.
        const KtGePoint2d to = onCurve(i + 1) ? point(i + 1) : between(point(i), point(i + 1));
        addCurve(out.back(), point(i), to, out);
    }
    // Points within 1 unit of the last kept one are dropped, also across the closing, so that no
    // side is too short to have a sure direction.
    Polyline distinct;
    for (const KtGePoint2d p : out)
        if (distinct.empty() || distinct.back().distanceTo(p) > 1) distinct.push_back(p);
    while (distinct.size() > 1 && distinct.back().distanceTo(distinct.front()) <= 1) distinct.pop_back();
    return distinct;
}

// Some contours run the other way round.
void turnInkToTheRight(Outline& outline) {
    for (Polyline& contour : outline.contours) {
        std::size_t longest = 0;
        const auto side = [&](std::size_t i) { return contour[(i + 1) % contour.size()] - contour[i]; };
        for (std::size_t i = 1; i < contour.size(); ++i)
            if (side(i).length() > side(longest).length()) longest = i;
        const KtGeVector2d way = side(longest);
        const KtGeVector2d right = KtGeVector2d(way.y, -way.x) * (2 / way.length());
        const KtGePoint2d middle = contour[longest] + way * 0.5;
        if (!outline.isInk(middle + right) && outline.isInk(middle - right))
            std::reverse(contour.begin(), contour.end());
    }
}

}  // namespace

bool Outline::isInk(KtGePoint2d p) const {
    int winding = 0;
    for (const Polyline& contour : contours)
        for (std::size_t i = 0; i < contour.size(); ++i) {
            const KtGePoint2d a = contour[i], b = contour[i + 1 < contour.size() ? i + 1 : 0];
            // Counting an end on the ray as below makes a shared corner count once, and skips
            // level sides, which would divide by zero.
            if ((a.y <= p.y) == (b.y <= p.y)) continue;
            if (a.x + (p.y - a.y) / (b.y - a.y) * (b.x - a.x) > p.x) winding += a.y < b.y ? 1 : -1;
        }
    return winding != 0;
}

bool Outline::isInkBetween(KtGePoint2d a, KtGePoint2d b) const {
    // A distance of 100 gives 4 samples, at 12.5, 37.5, 62.5 and 87.5. The ends themselves aren't
    // tested, except that equal points give one sample there.
    const int steps = 1 + static_cast<int>(a.distanceTo(b) / 30);
    for (int i = 0; i < steps; ++i)
        if (!isInk(between(a, b, (i + 0.5) / steps))) return false;
    return true;
}

Outline readOutline(platform::Face& face, char32_t character) {
    Outline outline;
    const UINT index = face.glyphIndex(character);
    // Index 0 stands for a missing character.
    const platform::Glyph* const glyph = index ? face.glyph(index) : nullptr;
    if (!glyph) return outline;
    outline.advance = glyph->advance;
    for (const auto& contour : glyph->contours)
        if (Polyline points = flattened(contour); points.size() > 2) outline.contours.push_back(std::move(points));
    turnInkToTheRight(outline);
    return outline;
}
