/*
 * Plane geometry helpers that keep no state between calls and hand their results back through
 * reference or pointer parameters. They convert between an arc and its bulge, drop stray end
 * points of a sampled curve, find bounding boxes, test whether a point is in a polygon and read an
 * image's size. GetArcBulge and GetAtArcCenPt undo each other: one takes a point on the arc and
 * gives the bulge, the other takes the bulge and gives the arc's middle.
 */
#include "inc/KyGeometryTools.h"

#include <memory>
#include <stdexcept>

#include "inc/KyExtents.h"
#include "kybase/KyBase.h"
#include "kyge/KtGeCurve2d.h"
#include "platform/vector.h"

bool KyT::GetArcBulge(KtGePoint2d start, KtGePoint2d mid, KtGePoint2d end, double& bulge) {
    bulge = 0;
    // Two equal points fix no circle. The bulge is then 0, as it is after a domain_error.
    if (start.isEqualTo(mid) || mid.isEqualTo(end) || end.isEqualTo(start)) return false;
    try {
        const KtGeCircArc2d arc(start, mid, end);
        // The bulge is the tangent of a quarter of the sweep, below zero when clockwise: a half
        // circle gives 1, a quarter circle about 0.414.
        const double quarter = std::tan(0.25 * (arc.endAng() - arc.startAng()));
        bulge = arc.isClockWise() ? -quarter : quarter;
        return true;
    } catch (const std::domain_error&) {
        return false;
    }
}

bool KyT::GetAtArcCenPt(KtGePoint2d start, KtGePoint2d end, double bulge, KtGePoint2d& midPoint) {
    // The arc's height over the chord is bulge times half the chord, to the right of a chord that it leaves upward.
    const KtGeVector2d half = (end - start) * 0.5;
    // From (0,0) to (2,0) with bulge 1, half is (1,0) and the middle of the arc is (1,-1).
    midPoint = start + half + KtGeVector2d(half.y, -half.x) * bulge;
    return true;
}

// Judges the four points from i on. With i at 0 the first point may go; with any other i it is the
// last point of the whole array, so i should then be the length less 4. Returns true only if a
// point was removed.
bool KyT::ProcNurbCurveDispersePoint(int i, KtArray<KtGePoint2d>& points, KtArray<double>& params) {
    if (i < 0 || i + 3 >= points.length()) return false;
    KY_ASSERT(points.length() == params.length());
    const KtGeVector2d first = points.at(i) - points.at(i + 1), middle = points.at(i + 2) - points.at(i + 1),
                       last = points.at(i + 3) - points.at(i + 2);
    if (first.isZeroLength() || middle.isZeroLength() || last.isZeroLength()) return false;
    // Both vectors start at the shared point, so a straight run has the angle pi and a turn of 0.
    const double turn1 = std::fabs(first.angleTo(middle) - KyBase::kPI);
    const double turn2 = std::fabs((middle * -1).angleTo(last) - KyBase::kPI);
    constexpr double kSharper = 3, kLonger = 20;
    const bool atStart = i == 0;
    // The end leg must both turn over three times as sharply as the next corner and be over twenty
    // times as long as the middle leg. Turns of 0.9 and 0.2 with lengths 50 and 2 remove the
    // point.
    const bool stray = atStart ? turn1 > kSharper * turn2 && first.length() > kLonger * middle.length()
                               : turn2 > kSharper * turn1 && last.length() > kLonger * middle.length();
    if (!stray) return false;
    points.removeAt(atStart ? 0 : points.length() - 1);
    // Each parameter belongs to the point at the same place, so both arrays must shrink at the
    // same end.
    params.removeAt(atStart ? 0 : params.length() - 1);
    return true;
}

void KyT::GetOrthoBound(const KtGePoint2d& p1, const KtGePoint2d& p2, const KtGePoint2d& p3, const KtGePoint2d& p4,
                        KtGePoint2d& minPoint, KtGePoint2d& maxPoint) {
    // With a braced list minmax returns copies, and all corners are read before a result is
    // written, so an output may also be one of the inputs.
    const auto [x1, x2] = std::minmax({p1.x, p2.x, p3.x, p4.x});
    const auto [y1, y2] = std::minmax({p1.y, p2.y, p3.y, p4.y});
    minPoint = {x1, y1};
    maxPoint = {x2, y2};
}

void KyT::CalcRotationRect(double x1, double y1, double x2, double y2, double angle, double* width, double* height,
                           const double* centerX, const double* centerY, double* minX, double* minY, double* maxX,
                           double* maxY) {
    // A centre counts only if both coordinates are given; otherwise the rectangle's own middle is
    // used. A rectangle 4 by 2 turned by a right angle comes out 2 wide and 4 high.
    const bool given = centerX && centerY;
    const KtGePoint2d centre = given ? KtGePoint2d(*centerX, *centerY) : KtGePoint2d((x1 + x2) / 2, (y1 + y2) / 2);
    const KtGeMatrix2d turn = KtGeMatrix2d::rotation(angle, centre);
    KyExtents box;
    for (const double x : {x1, x2})
        for (const double y : {y1, y2}) box.addPoint(KtGePoint2d(x, y).transformBy(turn));
    const KtGePoint2d min = box.minPoint(), max = box.maxPoint();
    const std::pair<double*, double> results[] = {{width, max.x - min.x}, {height, max.y - min.y}, {minX, min.x},
                                                  {minY, min.y},          {maxX, max.x},           {maxY, max.y}};
    // Callers pass null for the results they do not want.
    for (const auto& [out, value] : results)
        if (out) *out = value;
}

// Counts the edges that cross the level y to the right of the point; an odd number means inside.
// Starting from the last point closes the polygon, and repeating the first point at the end does
// no harm, as an edge without length crosses nothing.
bool KyT::PointInPolyline(const std::vector<KtGePoint2d>& polygon, double x, double y) {
    if (polygon.size() < 3) return false;
    bool inside = false;
    KtGePoint2d from = polygon.back();
    for (const KtGePoint2d& to : polygon) {
        // A corner exactly at y counts as below, so two edges that pass through it count once. A
        // level edge never crosses, which keeps the division in the next test from having a zero
        // divisor.
        const bool crosses = (to.y <= y) != (from.y <= y);
        if (crosses && to.x + (from.x - to.x) * (y - to.y) / (from.y - to.y) > x) inside = !inside;
        from = to;
    }
    return inside;
}

int KyT::GetImageSize(const wchar_t* path, int& width, int& height) {
    // Without an image the caller gets 0 and a size of 10 by 10.
    width = height = 10;
    const std::unique_ptr<Gdiplus::Image> image(Gdiplus::Image::FromFile(path));
    if (!image) return 0;
    width = static_cast<int>(image->GetWidth());
    height = static_cast<int>(image->GetHeight());
    return 1;
}
