// Small functions on arcs, curves and polygons that the kernel shares with its host. Angles are radians.
#pragma once
#include <vector>

#include "kt-api/KtArray.h"
#include "kyge/KtGePoint.h"

namespace KyT {
// tan(angle / 4) of the arc through three points, below 0 when it runs clockwise; false for points on one line.
bool GetArcBulge(KtGePoint2d start, KtGePoint2d mid, KtGePoint2d end, double& bulge);
// The point halfway along the arc; without a bulge the chord's middle.
bool GetAtArcCenPt(KtGePoint2d start, KtGePoint2d end, double bulge, KtGePoint2d& midPoint);
// Drops the end point of a sampled spline that lies far off round a sharp corner: the first for i = 0, else the last.
bool ProcNurbCurveDispersePoint(int i, KtArray<KtGePoint2d>& points, KtArray<double>& params);
void GetOrthoBound(const KtGePoint2d& p1, const KtGePoint2d& p2, const KtGePoint2d& p3, const KtGePoint2d& p4,
                   KtGePoint2d& minPoint, KtGePoint2d& maxPoint);
// The box round a turned rectangle. Any pointer may be null; the centre is read, and is the rectangle's middle when
// null.
void CalcRotationRect(double x1, double y1, double x2, double y2, double angle, double* width, double* height,
                      const double* centerX, const double* centerY, double* minX, double* minY, double* maxX,
                      double* maxY);
// By the even-odd rule; left and bottom edges belong to the area, right and top edges don't.
bool PointInPolyline(const std::vector<KtGePoint2d>& polygon, double x, double y);
// 1 with the size in pixels; 0 and 10 by 10 for a file that can't be read.
int GetImageSize(const wchar_t* path, int& width, int& height);
}  // namespace KyT
