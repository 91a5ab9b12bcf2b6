/*
 * Finds where two lines meet, seen from above, and the point of a line nearest to another point.
 * intersecLineAndLine settles shared ends first, then lengthens both lines slightly and either
 * intersects them as segments or solves for the crossing of the endless lines. In the second case,
 * mode and mask decide how far beyond the ends the crossing may lie. Comparisons rest on the
 * global point tolerance.
 */
#include "inc/KyGeometry.h"

#include "exgeo/ExGeo.h"
#include "exgeo/ExGeoImp.h"
#include "kybase/KyBase.h"

namespace {
double equalPoint() { return KtGeContext::gTol.equalPoint(); }
// The distance by which ends are moved out, and the slack when a crossing is placed.
double reach() { return 10 * equalPoint(); }

enum class Position { onSegment, beyondFirst, beyondSecond };

// Expects p to lie on the line through a and b, as only distances are compared. With a at 0 and b
// at 10, a point at 13 is 13 from a and 3 from b, so it is beyond the second; one at -2 is beyond
// the first.
Position positionOf(const KtGePoint2d& p, const KtGePoint2d& a, const KtGePoint2d& b, double tolerance) {
    const double pa = p.distanceTo(a), pb = p.distanceTo(b), length = a.distanceTo(b);
    if (pa <= length + tolerance && pb <= length + tolerance) return Position::onSegment;
    return pa > pb ? Position::beyondSecond : Position::beyondFirst;
}

bool allowed(Position position, int mask, int beyondFirst, int beyondSecond) {
    if (position == Position::beyondFirst) return mask & beyondFirst;
    return position == Position::onSegment || (mask & beyondSecond);
}

struct Line {
    KtGePoint2d from, to;
    // Runs from the second end back to the first, and the formula in meetExtended counts on that.
    KtGeVector2d along() const { return from - to; }
};

// The line with both ends moved out a little, so that a crossing exactly at an end is found.
Line lengthened(const KtGePoint3d& p, const KtGePoint3d& q, double whenPoint) {
    KtGeVector3d by = (p - q).normal() * reach();
    // A line without length gets a tiny one along x, so that it still has a direction.
    if ((p - q).isZeroLength()) by = KtGeVector3d::kXAxis * whenPoint;
    return {(p + by).convertXYPlanar2d(), (q - by).convertXYPlanar2d()};
}

// Where two lines meet that go on beyond their ends. False when the mode and the mask do not allow the point to lie
// there.
bool meetExtended(const Line& a, const Line& b, CKyGeometry::Intersect mode, int mask, KtGePoint2d& out) {
    // Take a from (0,0) to (4,0) and b from (2,3) to (2,1): u is (-4,0), v is (0,2), w is (-2,1)
    // and det is 8. The factor on v is then -4 / 8, and out is (2,1) less (0,1), which is (2,0).
    const KtGeVector2d u = a.along(), v = b.along(), w = b.to - a.to;
    const double det = v.x * u.y - v.y * u.x;
    // Parallel lines meet only if they lie on each other. The second line's end then stands for
    // all the common points, and neither mode nor mask is looked at.
    if (KyT::IsZero(det, equalPoint())) {
        out = b.to;
        return KyT::IsEqual(v.x * w.y, v.y * w.x, equalPoint());
    }
    out = b.to + v * ((u.x * w.y - u.y * w.x) / det);
    using G = CKyGeometry;
    if (mode == G::kExtendBoth && mask == G::kAnywhere) return true;
    // A line that may not be extended loses its bits in the mask, so the crossing has to lie on
    // it.
    if (mode == G::kExtendFirst) mask &= ~(G::kBeyondP3 | G::kBeyondP4);
    if (mode == G::kExtendSecond) mask &= ~(G::kBeyondP1 | G::kBeyondP2);
    return allowed(positionOf(out, a.from, a.to, reach()), mask, G::kBeyondP1, G::kBeyondP2) &&
           allowed(positionOf(out, b.from, b.to, reach()), mask, G::kBeyondP3, G::kBeyondP4);
}

bool meetAsSegments(const Line& a, const Line& b, KtGePoint2d& out) {
    const CKyExGeoTol tolerance(equalPoint());
    return Kyexgeo::segments_intersect_with_point(a.from.x, a.from.y, a.to.x, a.to.y, b.from.x, b.from.y, b.to.x,
                                                  b.to.y, out.x, out.y);
}
}  // namespace

bool CKyGeometry::intersecLineAndLine(KtGePoint3d p1, KtGePoint3d p2, KtGePoint3d p3, KtGePoint3d p4, Intersect mode,
                                      KtGePoint3d& out, int mask) {
    // A shared end is the answer whatever the mode and mask, and it is copied with its z.
    for (const KtGePoint3d& end : {p3, p4})
        if (p1.isEqualTo(end) || p2.isEqualTo(end)) {
            out = end;
            return true;
        }
    if (mode < kOnBothSegments || mode > kExtendBoth) return false;
    const Line a = lengthened(p1, p2, 1e-9 * reach()), b = lengthened(p3, p4, 1e-9);
    KtGePoint2d at;
    if (!(mode == kOnBothSegments ? meetAsSegments(a, b, at) : meetExtended(a, b, mode, mask, at))) return false;
    // A computed crossing has no height, so z stays as the caller set it. On failure nothing in
    // out changes.
    out.x = at.x;
    out.y = at.y;
    return true;
}

// With both bits for the second line set, any point is accepted. Otherwise the point is placed
// against a and b, here with the plain tolerance, since these ends have not been moved out.
bool CKyGeometry::IsAddIntersectPoint(const KtGePoint2d& a, const KtGePoint2d& b, const KtGePoint2d& point, int mask) {
    constexpr int both = kBeyondP3 | kBeyondP4;
    return (mask & both) == both || allowed(positionOf(point, a, b, equalPoint()), mask, kBeyondP1, kBeyondP2);
}

void CKyGeometry::ClosestPointOnLine(const double& x1, const double& y1, const double& x2, const double& y2,
                                     const double& px, const double& py, double& outX, double& outY) {
    const KtGeVector2d d(x2 - x1, y2 - y1);
    const double square = d.x * d.x + d.y * d.y;
    // The factor is not held between 0 and 1, so the point may lie beyond the ends: from (0,0) to
    // (10,0), the point (15,3) gives 1.5 and so (15,0). A line of almost no length gives its first
    // point.
    const double t = KyT::IsZero(square, equalPoint()) ? 0 : (d.x * (px - x1) + d.y * (py - y1)) / square;
    const KtGePoint2d at = KtGePoint2d(x1, y1) + d * t;
    outX = at.x;
    outY = at.y;
}

double CKyGeometry::distanceTo(const double& x1, const double& y1, const double& x2, const double& y2) {
    return KtGePoint2d(x1, y1).distanceTo({x2, y2});
}
