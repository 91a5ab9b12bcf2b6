// Where a view lies in its logic square: the calculation behind every zoom.
#include <cmath>

#include "inc/KyExtents.h"
#include "inc/KyViewData.h"

namespace {
// Keeps the centre of a view so far from the largest numbers of a double that its corners are numbers, too.
double inRange(double centre, double extent) {
    return std::min(std::max(centre, KyViewData::c_dDoubleMin + extent), KyViewData::c_dDoubleMax - extent);
}

KyExtents turned(double angle, std::initializer_list<KtGePoint2d> points) {
    const KtGeMatrix2d turn = KtGeMatrix2d::rotation(angle, KtGePoint2d::kOrigin);
    KyExtents box;
    for (KtGePoint2d p : points) box.addPoint(p.transformBy(turn));
    return box;
}
}  // namespace

bool KyViewData::isWindow(double x1, double y1, double x2, double y2, double angle) {
    constexpr double kNarrowest = 1e-7;
    const auto isNarrow = [](KtGePoint2d size) { return std::min(std::fabs(size.x), std::fabs(size.y)) < kNarrowest; };
    const KtGePoint2d size(x2 - x1, y2 - y1);
    const KtGePoint2d seen = KtGePoint2d(size).transformBy(KtGeMatrix2d::rotation(-angle, KtGePoint2d::kOrigin));
    // Narrow along the view's axes alone, it may be a square box of the document seen from a corner.
    return std::isfinite(seen.x) && std::isfinite(seen.y) && !(isNarrow(size) && isNarrow(seen));
}

// A turned view whose window lies near the largest numbers of a double may have corners beyond them.
bool KyViewData::isFinite(const stuCDPRet& at) {
    const double values[] = {at.dDscale, at.dVscale, at.dDx1, at.dDy1, at.dVLBx, at.dVLBy};
    return std::ranges::all_of(values, [](double v) { return std::isfinite(v); });
}

void KyViewData::AllCalculateOrthoDisplayParameter(double s, double cx, double cy, double w, double h,
                                                   stuCDPRet& result, double f) {
    constexpr double side = c_uiLlong;
    const double larger = std::max(w, h);
    s = std::min(s, c_dDoubleMax * 0.8 / larger);
    const double extent = larger * s;
    f = std::min(f, c_dDoubleMax / extent);
    const double span = std::max(f * extent, side * c_dDoubleEpsilon);
    cx = inRange(cx, extent);
    cy = inRange(cy, extent);
    result.dDscale = span / side;
    result.dVscale = result.dDscale / s;
    KY_ASSERT(result.dVscale <= c_dVscaleMax);
    result.dDx1 = cx - span / 2;
    result.dDy1 = cy - span / 2;
    result.dVLBx = (side * result.dVscale - w) / 2;
    result.dVLBy = (side * result.dVscale - h) / 2;
}

bool KyViewData::CalculateOrthoDisplayParameter(double s, double cx, double cy, double w, double h, double dscale,
                                                double dx1, double dy1, bool recalculate, stuCDPRet& result,
                                                unsigned& status) {
    const double larger = std::max(w, h);
    s = std::min(s, c_dDoubleMax / larger);
    const double extent = larger * s, half = extent / 2, side = c_uiLlong * dscale;
    cx = inRange(cx, extent);
    cy = inRange(cy, extent);
    status = (dx1 > cx - half ? kOverflowLeft : 0u) | (dy1 > cy - half ? kOverflowBottom : 0u) |
             (cx + half > dx1 + side ? kOverflowRight : 0u) | (cy + half > dy1 + side ? kOverflowTop : 0u);
    if (status == 0 && dscale / s > c_dVscaleMax) status = kVscaleTooLarge;
    if (status != 0) {
        if (!recalculate) return false;
        status = 0;
        AllCalculateOrthoDisplayParameter(s, cx, cy, w, h, result, kSquareFactor);
        return true;
    }
    result = {dscale, dscale / s, dx1, dy1, 0, 0};
    result.dVLBx = (cx - dx1) / dscale * result.dVscale - w / 2;
    result.dVLBy = (cy - dy1) / dscale * result.dVscale - h / 2;
    return true;
}

void KyViewData::CalculateOrthDisplayData(double x1, double y1, double x2, double y2, double w, double h, double angle,
                                          double& s, KtGePoint2d& centre, double& extentWidth, double& extentHeight,
                                          KtGePoint2d& base) {
    constexpr double kFewestPixels = 10;  // so that a window without a size yet gives a scale, too
    if (std::fabs(w) < kFewestPixels) w = kFewestPixels;
    if (std::fabs(h) < kFewestPixels) h = kFewestPixels;

    const KyExtents window = turned(-angle, {{x1, y1}, {x2, y2}});
    const KtGePoint2d corner = window.minPoint();
    const double dw = std::max(window.maxPoint().x - corner.x, w * c_dDoubleEpsilon);
    const double dh = std::max(window.maxPoint().y - corner.y, h * c_dDoubleEpsilon);
    s = std::max(dw / w, dh / h);

    const KtGePoint2d middle(corner.x + dw / 2, corner.y + dh / 2);
    const KtGeVector2d reach(w * s / 2, (h - 1) * s / 2);
    const KtGePoint2d p1 = middle - reach, p2 = middle + reach;
    const KyExtents view = turned(angle, {p1, p2, {p1.x, p2.y}, {p2.x, p1.y}});
    const KtGePoint2d min = view.minPoint();
    const KtGeVector2d size = view.maxPoint() - min;
    centre = {min.x + size.x / 2, min.y + size.y / 2};
    extentWidth = size.x / s;
    extentHeight = size.y / s;
    base = turned(angle, {p1}).minPoint();
}

// The base of a turned view is its own lower left corner, not that of the box round it.
void KyViewData::AllCalculateDisplayParameter(double x1, double y1, double x2, double y2, double w, double h,
                                              double angle, stuCDPRet& result, double f) {
    double s, extentWidth, extentHeight;
    KtGePoint2d centre, base;
    CalculateOrthDisplayData(x1, y1, x2, y2, w, h, angle, s, centre, extentWidth, extentHeight, base);
    AllCalculateOrthoDisplayParameter(s, centre.x, centre.y, extentWidth, extentHeight, result, f);
    setBase(result, base);
}

bool KyViewData::CalculateDisplayParameter(double x1, double y1, double x2, double y2, double w, double h, double angle,
                                           double dscale, double dx1, double dy1, bool recalculate, stuCDPRet& result,
                                           unsigned& status) {
    if (!isWindow(x1, y1, x2, y2, angle)) return false;
    double s, extentWidth, extentHeight;
    KtGePoint2d centre, base;
    CalculateOrthDisplayData(x1, y1, x2, y2, w, h, angle, s, centre, extentWidth, extentHeight, base);
    if (!CalculateOrthoDisplayParameter(s, centre.x, centre.y, extentWidth, extentHeight, dscale, dx1, dy1, recalculate,
                                        result, status))
        return false;
    setBase(result, base);
    return isFinite(result);
}
