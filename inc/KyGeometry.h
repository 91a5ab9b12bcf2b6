// Where two lines meet, each taken as a segment or as extended; for the index's polygon tests and for the host.
#pragma once
#include "kyge/KtGePoint.h"

class CKyGeometry {
public:
    enum Intersect : int { kOnBothSegments = 0, kExtendFirst = 1, kExtendSecond = 2, kExtendBoth = 3 };
    // Where a point may lie beyond a line's end.
    enum EndMask { kBeyondP1 = 1, kBeyondP2 = 2, kBeyondP3 = 4, kBeyondP4 = 8, kAnywhere = 15 };

    // A shared end point counts in every mode and is returned with its z; otherwise only x and y are written. Segments
    // that touch meet. Parallel segments don't, even when they overlap; when the lines are extended and lie on each
    // other, the answer is p4.
    static bool intersecLineAndLine(KtGePoint3d p1, KtGePoint3d p2, KtGePoint3d p3, KtGePoint3d p4, Intersect mode,
                                    KtGePoint3d& out, int mask);
    // Does a point of the extended line lie on the segment, or beyond an end where the mask allows it?
    static bool IsAddIntersectPoint(const KtGePoint2d& a, const KtGePoint2d& b, const KtGePoint2d& point, int mask);
    static bool IsAddIntersectPoint(const KtGePoint3d& a, const KtGePoint3d& b, const KtGePoint3d& point, int mask) {
        return IsAddIntersectPoint(a.convertXYPlanar2d(), b.convertXYPlanar2d(), point.convertXYPlanar2d(), mask);
    }
    // On the unbounded line; its first point when the line has no length.
    static void ClosestPointOnLine(const double& x1, const double& y1, const double& x2, const double& y2,
                                   const double& px, const double& py, double& outX, double& outY);
    static double distanceTo(const double& x1, const double& y1, const double& x2, const double& y2);
};
