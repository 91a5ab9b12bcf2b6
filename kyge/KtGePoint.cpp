/*
 * Measures the angles of plane vectors, moves points by a matrix and brings space vectors to unit
 * length.
 */
#include "kyge/KtGePoint.h"

#include "kyge/KtGeMatrix2d.h"

double KtGeVector2d::angle() const {
    const double a = std::atan2(y, x);
    return a == -M_PI ? M_PI : a;  // std::atan2 answers -pi where y is a negative zero
}

double KtGeVector2d::angleTo(const KtGeVector2d& v) const {
    // Cross and dot product share the factor of both lengths, so neither vector needs to be
    // normalised first.
    return std::atan2(std::fabs(x * v.y - y * v.x), x * v.x + y * v.y);
}

KtGePoint2d& KtGePoint2d::transformBy(const KtGeMatrix2d& m) { return *this = m * *this; }

KtGeVector3d KtGeVector3d::normal(const KtGeTol& tol) const {
    if (isZeroLength(tol)) return {};
    return *this * (1 / length());
}
