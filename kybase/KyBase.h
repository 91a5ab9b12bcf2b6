// Constants, tolerance tests, and the rectangle and angle helpers that every subsystem shares.
#pragma once
#include <cmath>
#include <numbers>

namespace KyBase {
// The tolerance of comparisons. With less than 1e-13 equal width factors would differ by their rounding, and with more
// than 2e-11 different places would be equal in a deep zoom.
inline constexpr double kDblEpsilon = 1e-12;
inline constexpr double kPI = std::numbers::pi;
inline constexpr double k2PI = 2 * kPI;
inline constexpr double kPIDiv180 = kPI / 180;
inline constexpr double k180DivPI = 180 / kPI;
}  // namespace KyBase

namespace KyT {
// True also when the value, or the difference, is exactly eps; false for not-a-number.
inline bool IsZero(const double& v, const double& eps = KyBase::kDblEpsilon) { return std::fabs(v) <= eps; }
inline bool IsEqual(const double& a, const double& b, const double& eps = KyBase::kDblEpsilon) {
    return std::fabs(a - b) <= eps;
}
// Brings each non-null angle into [0, 2 pi).
void NormalizerAng(double* a, double* b = nullptr);
// The rectangle that both have in common, with x1 < x2 and y1 < y2. False, and the outputs stay as they were, when the
// two are apart or only touch. The flag is not used.
bool RectIntersect(double ax1, double ay1, double ax2, double ay2, double bx1, double by1, double bx2, double by2,
                   double& x1, double& y1, double& x2, double& y2, bool& flag);
}  // namespace KyT
