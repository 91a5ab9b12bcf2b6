// What the kernel asks of the geometry templates, in its own types: clips, and whether a point lies on a segment.
#pragma once
#include <vector>

#include "kyge/KtGePoint.h"

// Replaces the templates' process-wide tolerance for its lifetime.
class CKyExGeoTol {
public:
    explicit CKyExGeoTol(double tolerance);
    virtual ~CKyExGeoTol();

private:
    double saved_;
};

namespace KyT {
// The part of the segment in the rectangle, first end first; the border belongs to it. The outputs are written only
// when something is left.
bool Clip(double minX, double minY, double maxX, double maxY, double x1, double y1, double x2, double y2, double& outX1,
          double& outY1, double& outX2, double& outY2);
// Cuts a closed polygon to the rectangle. False, the points untouched, when fewer than 3 would be left. A point on the
// border counts as outside, so the cut polygon holds it twice.
bool RegionClip(std::vector<KtGePoint2d>& points, double x1, double y1, double x2, double y2);
// Within the tolerance of the segment, ends included; a segment without length is a point.
bool PointOnLine(double x1, double y1, double x2, double y2, double px, double py, double tolerance);
}  // namespace KyT
