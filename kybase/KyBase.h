// Constants, tolerance tests, and the rectangle and angle helpers that every subsystem shares.
#pragma once
#include <cmath>
#include <numbers>

namespace KyBase {
// Below 1e-13 width factors fail, above 2e-11 deep zooms do.
inline constexpr double kDblEpsilon = 1e-12;
inline constexpr double kPI = std::numbers::pi;
inline constexpr double k2PI = 2 * kPI;
inline constexpr double kPIDiv180 = kPI / 180;
inline constexpr double k180DivPI = 180 / kPI;
}  // namespace KyBase

namespace KyT {
// Equality included; false for not-a-number.
inline bool IsZero(const double& v, const double& eps = KyBase::kDblEpsilon) { return std::fabs(v) <= eps; }
inline bool IsEqual(const double& a, const double& b, const double& eps = KyBase::kDblEpsilon) {
    return std::fabs(a - b) <= eps;
}
// Brings each non-null angle into [0, 2 pi).
void NormalizerAng(double* a, double* b = nullptr);
// The ordered overlap; false, outputs untouched, when the rectangles are apart or only touch. The flag is not read.
bool RectIntersect(double ax1, double ay1, double ax2, double ay2, double bx1, double by1, double bx2, double by2,
                   double& x1, double& y1, double& x2, double& y2, bool& flag);
}  // namespace KyT
