#include "kybase/KyBase.h"

#include <algorithm>

namespace KyT {
void NormalizerAng(double* a, double* b) {
    for (double* angle : {a, b}) {
        if (!angle) continue;
        *angle = std::fmod(*angle, KyBase::k2PI);
        if (*angle < 0) *angle += KyBase::k2PI;
        if (*angle >= KyBase::k2PI) *angle = 0;  // a tiny negative angle was rounded up to the full circle
    }
}

bool RectIntersect(double ax1, double ay1, double ax2, double ay2, double bx1, double by1, double bx2, double by2,
                   double& x1, double& y1, double& x2, double& y2, bool&) {
    const double left = std::max(std::min(ax1, ax2), std::min(bx1, bx2));
    const double right = std::min(std::max(ax1, ax2), std::max(bx1, bx2));
    const double low = std::max(std::min(ay1, ay2), std::min(by1, by2));
    const double high = std::min(std::max(ay1, ay2), std::max(by1, by2));
    if (!(left < right && low < high)) return false;
    x1 = left, y1 = low, x2 = right, y2 = high;
    return true;
}
}  // namespace KyT
