/*
 * Draws the figures of a technical drawing as calls on a GraphUnitOpt: outlines, fills, hatches,
 * texts, and the dimensions and signs composed of them. Lengths are sheet millimetres and angles
 * radians. The figures keep no state of their own; what they draw goes to whatever the given
 * GraphUnitOpt has begun. The composed ones rely on arrow, text and rectangle, and on widthOf,
 * which measures a label so that lines and cells can be sized to it.
 */
#include "demo/Figures.h"

#include <algorithm>

#include "inc/KyExtents.h"
#include "inc/KyKernel.h"
#include "inc/KyShxFilesManage.h"

namespace demo {
namespace {
constexpr double kTextHeight = 3.5, kTextWidthFactor = 0.75;  // of dimensions
constexpr double kAboveLine = 1.0;                            // from a line to the text on it
constexpr double kArrowLength = 3.5, kArrowWidth = 1.2;

KyExtents boxOf(const Points& points) {
    KyExtents box;
    for (const Point& p : points) box.addPoint(p);
    return box;
}
double widthOf(const CString& text, double height) {
    return Ky::ShxFilesManager().ComputeShxTextWidth(text, 0, 0, height, kTextWidthFactor, true);
}
double dot(KtGeVector2d a, KtGeVector2d b) { return a.x * b.x + a.y * b.y; }
Point middle(Point a, Point b) { return a + (b - a) / 2; }
}  // namespace

void closed(GraphUnitOpt& on, Points points) {
    // The list is a copy, so adding the first point again does not touch the caller's; it must not
    // be empty.
    points.push_back(points.front());
    on.Lines(points, true, true);
}

void rectangle(GraphUnitOpt& on, Point a, Point b) { closed(on, {a, {b.x, a.y}, b, {a.x, b.y}}); }

void solid(GraphUnitOpt& on, const Points& points) {
    const KyExtents box = boxOf(points);
    const Point min = box.minPoint(), max = box.maxPoint();
    const GraphUnitOpt::stuLoop loop{KtArray<KtGePoint2d>(points), min.x, min.y, max.x, max.y, 0};
    on.SolidFill({loop}, min.x, min.y, max.x, max.y, false, 255, false);
}

void hatch(GraphUnitOpt& on, const std::vector<Points>& loops, double distance) {
    // In a frame turned by -45 degrees the hatch lines are level, so each is one y to cut the
    // edges at; back returns the pieces to the sheet.
    const auto turn = KtGeMatrix2d::rotation(-kPi / 4), back = KtGeMatrix2d::rotation(kPi / 4);
    std::vector<Points> turned = loops;
    KyExtents box, turnedBox;
    for (Points& loop : turned)
        for (Point& p : loop) {
            box.addPoint(p);
            turnedBox.addPoint(p.transformBy(turn));
        }

    std::vector<Ky::stuLineSeg> lines;
    // Starting from a multiple of distance gives neighbouring hatches lines that meet: from 2.3
    // with distance 2 the first is at 4. distance must be above 0.
    for (double y = std::ceil(turnedBox.minPoint().y / distance) * distance; y < turnedBox.maxPoint().y;
         y += distance) {
        std::vector<double> crossings;
        for (const Points& loop : turned)
            for (std::size_t i = 0; i < loop.size(); ++i) {
                const Point a = loop[i], b = loop[(i + 1) % loop.size()];
                // Only edges with one end above y and the other not are cut. This skips level
                // edges, whose b.y - a.y would be 0, and gives each closed loop an even number of
                // crossings, even with a corner exactly on the line.
                if ((a.y > y) != (b.y > y)) crossings.push_back(a.x + (y - a.y) / (b.y - a.y) * (b.x - a.x));
            }
        std::ranges::sort(crossings);
        for (std::size_t i = 1; i < crossings.size(); i += 2) {
            const Point from = Point(crossings[i - 1], y).transformBy(back);
            const Point to = Point(crossings[i], y).transformBy(back);
            lines.push_back({from.x, from.y, to.x, to.y});
        }
    }
    on.PatternFill(box.minPoint().x, box.minPoint().y, box.maxPoint().x, box.maxPoint().y, lines);
}

void wide(GraphUnitOpt& on, const Points& corners, double width) {
    const auto corner = [&](std::size_t i) { return corners[i % corners.size()]; };
    const auto aside = [](Point a, Point b) {
        const KtGeVector2d along = (b - a) / (b - a).length();
        return KtGeVector2d(-along.y, along.x);
    };
    std::vector<KtGeVector2d> mitre;  // from each corner to the outline's
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const KtGeVector2d before = aside(corner(i + corners.size() - 1), corner(i)),
                           after = aside(corner(i), corner(i + 1));
        // For a right angle with width 2, the normals (0, 1) and (-1, 0) give (-1, 1), which is 1
        // away from either centre line. The path must not turn straight back, where the dot is -1
        // and the divisor 0.
        mitre.push_back((before + after) * (width / 2 / (1 + dot(before, after))));
    }
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const Point from = corner(i), to = corner(i + 1);
        const KtGeVector2d atFrom = mitre[i], atTo = mitre[(i + 1) % corners.size()];
        // Neighbouring pieces share a mitre, so they join without gap or overlap.
        const Points outline{from - atFrom, from + atFrom, to + atTo, to - atTo};
        const KyExtents box = boxOf(outline);
        on.PlLineFill(outline, width, from, to, box.minPoint(), box.maxPoint());
    }
}

void text(GraphUnitOpt& on, Point at, const CString& text, double height, Align align, double angle) {
    on.ShxText(at, text, align, GraphUnitOpt::kTextBase, 0, 0, height, angle, kTextWidthFactor, 0, false, false, false,
               nullptr);
}

void letters(GraphUnitOpt& on, Point at, const CString& text, double height, const wchar_t* face, bool bold) {
    on.TrueTypeText(at, text, GraphUnitOpt::kTextLeft, GraphUnitOpt::kTextBase, face, bold, 0, 0, 0, height, 0, 1,
                    false, false, false, nullptr);
}

// ---- Dimensions ----------------------------------------------------------------------------------------------------

// A piece of a wide line that tapers: so small that it would vanish, it still shows as a thin line.
void arrow(GraphUnitOpt& on, Point tip, double direction) {
    const Point foot = polar(tip, -kArrowLength, direction);
    const Points outline{tip, polar(foot, kArrowWidth / 2, direction + kPi / 2),
                         polar(foot, -kArrowWidth / 2, direction + kPi / 2)};
    const KyExtents box = boxOf(outline);
    on.PlLineFill(outline, kArrowWidth, foot, tip, box.minPoint(), box.maxPoint());
}

void dimension(GraphUnitOpt& on, Point from, Point to, double angle, Point through, const CString& label) {
    constexpr double kGap = 1.0, kBeyond = 2.0;  // of the extension lines
    const KtGeVector2d along = polar({}, 1, angle) - Point(), up(-along.y, along.x);
    const auto extend = [&](Point p) {
        // distance is signed, so extension lines also work downwards: 10 above, the line runs from
        // 1 to 12; 10 below, from -1 to -12.
        const double distance = dot(through - p, up), sign = distance < 0 ? -1 : 1;
        if (std::abs(distance) > kGap) on.Line(p + up * (sign * kGap), p + up * (distance + sign * kBeyond));
        return p + up * distance;
    };
    Point start = extend(from), end = extend(to);
    // Puts end further along the angle, whichever point came first, since tails, arrows and text
    // rely on it.
    if (dot(end - start, along) < 0) std::swap(start, end);
    const double length = (end - start).length();
    // The limit is 12.25 mm; up to it the arrows point inwards from tails of 7 mm.
    const bool fits = length > 3.5 * kArrowLength;  // else the arrows stand outside
    const double tail = fits ? 0 : 2 * kArrowLength;
    on.Line(start - along * tail, end + along * tail);
    arrow(on, start, fits ? angle + kPi : angle);
    arrow(on, end, fits ? angle : angle + kPi);
    const bool textFits = widthOf(label, kTextHeight) < length - 1;
    const Point place = textFits ? middle(start, end) : end + along * (fits ? kBeyond : tail + 0.5);
    text(on, place + up * kAboveLine, label, kTextHeight, textFits ? GraphUnitOpt::kTextMid : GraphUnitOpt::kTextLeft,
         angle);
    if (!textFits) on.Line(end, place + along * widthOf(label, kTextHeight));
}

void angularDimension(GraphUnitOpt& on, Point centre, double radius, double from, double to, const CString& label) {
    on.Arc(centre, radius, from, to);
    // With radius 35 half is 0.05: the arrow turns from the tangent by that angle so that its
    // foot, too, comes to lie about on the arc.
    const double half = kArrowLength / radius / 2;  // an arrow follows its chord
    arrow(on, polar(centre, radius, from), from + half - kPi / 2);
    arrow(on, polar(centre, radius, to), to - half + kPi / 2);
    // A plain mean, so an arc across 0 is given as -0.5 to 0.5, not 5.8 to 0.5.
    const double between = (from + to) / 2;
    text(on, polar(centre, radius + kAboveLine, between), label, kTextHeight, GraphUnitOpt::kTextMid,
         between - kPi / 2);
}

void leader(GraphUnitOpt& on, const Points& points, const CString& label) {
    on.Lines(points, true, true);
    arrow(on, points[0], (points[0] - points[1]).angle());
    // The last stretch should be level, since the text takes its height from a and its left end
    // from the lesser x. At least two points are needed.
    const Point a = points[points.size() - 2], b = points.back();
    text(on, {std::min(a.x, b.x) + 0.5, a.y + kAboveLine}, label, kTextHeight);
}

void roughness(GraphUnitOpt& on, Point at, double angle, const CString& value) {
    constexpr double kShort = 5, kLong = 10, kSlope = kPi / 3;
    // Dividing by the sine makes kShort and kLong heights rather than lengths: at a slope of 60
    // degrees, 5 high takes 5.77.
    const Point left = polar(at, kShort / std::sin(kSlope), angle + kPi - kSlope);
    const Point right = polar(at, kShort / std::sin(kSlope), angle + kSlope);
    const Point top = polar(at, kLong / std::sin(kSlope), angle + kSlope);
    on.Lines({left, at, top, polar(top, widthOf(value, kTextHeight) + 2, angle)}, true, true);
    on.Line(left, right);
    text(on, polar(polar(top, 1, angle), -kTextHeight - kAboveLine, angle + kPi / 2), value, kTextHeight,
         GraphUnitOpt::kTextLeft, angle);
}

void toleranceFrame(GraphUnitOpt& on, Point corner, Characteristic sign, const std::vector<CString>& texts) {
    constexpr double kHeight = 2 * kTextHeight;
    rectangle(on, corner, corner + KtGeVector2d(kHeight, kHeight));
    const Point centre = corner + KtGeVector2d(kHeight / 2, kHeight / 2);
    const auto at = [&](double x, double y) { return centre + KtGeVector2d(x, y); };
    if (sign == Characteristic::position) {
        on.circle(inSpace(centre), 1.5);
        on.Line(at(-2.5, 0), at(2.5, 0));
        on.Line(at(0, -2.5), at(0, 2.5));
    } else {
        on.Line(at(-2, -1.8), at(2, -1.8));
        on.Line(at(0, -1.8), at(0, 2));
    }
    corner.x += kHeight;
    for (const CString& content : texts) {
        // A cell is never narrower than high: text 2 wide gets 7, text 10 wide gets 13.
        const double width = std::max(kHeight, widthOf(content, kTextHeight) + 3);
        rectangle(on, corner, corner + KtGeVector2d(width, kHeight));
        text(on, corner + KtGeVector2d(width / 2, kTextHeight / 2), content, kTextHeight, GraphUnitOpt::kTextMid);
        corner.x += width;
    }
}

void datum(GraphUnitOpt& on, Point at, const CString& name) {
    constexpr double kHalf = kTextHeight;
    solid(on, {at + KtGeVector2d(-2, 0), at + KtGeVector2d(2, 0), at + KtGeVector2d(0, -3.5)});
    const Point top(at.x, at.y - 7);
    on.Line(at, top);
    rectangle(on, top + KtGeVector2d(-kHalf, -2 * kHalf), top + KtGeVector2d(kHalf, 0));
    // The base line is 5.25 under the top of a box 7 high, so letters 3.5 high have 1.75 above and
    // below.
    text(on, top + KtGeVector2d(0, -1.5 * kHalf), name, kTextHeight, GraphUnitOpt::kTextMid);
}
}  // namespace demo
