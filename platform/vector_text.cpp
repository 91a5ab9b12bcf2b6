/*
 * Measures text and turns it into outlines. Both advance() and line() ask the font for a glyph and
 * its scale per character and skip characters without one, so the measured width agrees with the
 * drawn one. Glyph contours hold quadratic curves with y pointing up; the paths hold cubic ones
 * with y pointing down.
 */
#include "platform/face.h"
#include "platform/vector.h"

namespace Gdiplus {
using platform::Glyph;
using platform::RealPoint;

namespace {
// A control point of the cubic curve that equals a quadratic one: it lies two thirds of the way from the end to the
// control point.
RealPoint towards(RealPoint end, RealPoint control) {
    return {end.x + (control.x - end.x) * 2 / 3, end.y + (control.y - end.y) * 2 / 3};
}
}  // namespace

Font::Font(HDC, HFONT font)
    : font_(font ? std::static_pointer_cast<const FontObject>(font->shared_from_this()) : nullptr) {}

double Font::ascent() const { return font_->face.measures().ascent * font_->scale; }
double Font::advance(const wchar_t* text, int n) const {
    double sum = 0;
    for (int i = 0; i < n; ++i)
        if (const auto [glyph, scale] = font_->draw(static_cast<UINT>(text[i])); glyph) sum += glyph->advance * scale;
    return sum;
}

GraphicsPath Font::line(const wchar_t* text, int n, RealPoint start) const {
    // With the winding rule, contours that overlap in the same direction stay filled; the
    // alternate rule would leave holes there.
    GraphicsPath path(FillModeWinding);
    for (int i = 0; i < n; ++i) {
        const auto [glyph, scale] = font_->draw(static_cast<UINT>(text[i]));
        if (!glyph) continue;
        const auto place = [&start, size = scale](Glyph::Point p) {
            return RealPoint{start.x + p.x * size, start.y - p.y * size};
        };
        for (const auto& contour : glyph->contours) {
            path.reserve(3 * contour.size());
            // The start is taken as a point on the curve without a test, so a contour needs at
            // least one point and has to begin on the curve.
            RealPoint from = place(contour[0]);
            path.add(GraphicsPath::start, from);
            for (std::size_t k = 1; k < contour.size(); ++k) {
                const RealPoint point = place(contour[k]);
                if (contour[k].onCurve) {
                    path.add(GraphicsPath::line, from = point);
                    continue;
                }
                // After the last point comes the first again, so a curve at the end of a contour
                // closes it.
                const Glyph::Point& next = contour[(k + 1) % contour.size()];
                const RealPoint after = place(next);
                // Between two control points in a row, the curve passes through their middle: with
                // controls at x = 10 and x = 20, this piece ends at 15.
                const RealPoint end =
                    next.onCurve ? after : RealPoint{(point.x + after.x) / 2, (point.y + after.y) / 2};
                for (const RealPoint p : {towards(from, point), towards(end, point), end})
                    path.add(GraphicsPath::curve, p);
                from = end;
                // A next point on the curve has just been used as the end, so it is skipped. A
                // control point is not: it shapes the next piece.
                k += next.onCurve;
            }
        }
        start.x += glyph->advance * scale;
    }
    return path;
}

GraphicsPath Font::underline(RealPoint start, double width) const {
    const auto& design = font_->face.measures();
    // The position counts upwards and y downwards, hence the minus: position -100 at scale 0.01
    // puts the middle 1 below start.y.
    const double middle = start.y - design.underlinePosition * font_->scale;
    const double half = design.underlineThickness * font_->scale / 2;
    GraphicsPath path;
    for (const RealPoint p : {RealPoint{start.x, middle - half},
                              {start.x + width, middle - half},
                              {start.x + width, middle + half},
                              {start.x, middle + half}})
        path.add(GraphicsPath::line, p);
    return path;
}
}  // namespace Gdiplus
