/*
 * Builds affine matrices of the plane, multiplies and inverts them, and fills the three standard
 * planes of space. The factories work out the translation column directly, so that the given
 * centre, line or point stays fixed without a chain of products. Inversion reads just the upper
 * two rows and so relies on a bottom row of 0, 0, 1.
 */
#include "kyge/KtGeMatrix2d.h"

#include <algorithm>

#include "kyge/KtGeCurve2d.h"

namespace {
KtGeMatrix2d matrix(double xx, double xy, double x0, double yx, double yy, double y0) {
    KtGeMatrix2d m;
    m(0, 0) = xx, m(0, 1) = xy, m(0, 2) = x0;
    m(1, 0) = yx, m(1, 1) = yy, m(1, 2) = y0;
    return m;
}

// The value itself, but exactly 0 or +-1 next to them: a view turned by a quarter must stay on the pixel grid.
double snapped(double v) {
    const double whole = std::round(v);
    // Adding 0.0 turns a rounded -0 into +0.
    return std::fabs(v - whole) <= 1e-12 ? whole + 0.0 : v;
}
}  // namespace

KtGeMatrix2d operator*(const KtGeMatrix2d& a, const KtGeMatrix2d& b) {
    KtGeMatrix2d m;
    for (int i = 0; i < 3; ++i)
        for (int j = 0; j < 3; ++j) m(i, j) = a(i, 0) * b(0, j) + a(i, 1) * b(1, j) + a(i, 2) * b(2, j);
    return m;
}

KtGeMatrix2d KtGeMatrix2d::rotation(double angle, const KtGePoint2d& centre) {
    double c = std::cos(angle), s = std::sin(angle);
    if (std::fabs(std::remainder(angle, M_PI_2)) <= 1e-12) c = snapped(c), s = snapped(s);
    // The last column is the centre minus the turned centre. A quarter turn about (1, 0) has c =
    // 0, s = 1 and the last column (1, -1), so (2, 0) goes to (1, 1).
    return matrix(c, -s, centre.x - centre.x * c + centre.y * s, s, c, centre.y - centre.x * s - centre.y * c);
}

KtGeMatrix2d KtGeMatrix2d::translation(const KtGeVector2d& by) { return matrix(1, 0, by.x, 0, 1, by.y); }

KtGeMatrix2d KtGeMatrix2d::scaling(double factor, const KtGePoint2d& centre) {
    return matrix(factor, 0, centre.x - factor * centre.x, 0, factor, centre.y - factor * centre.y);
}

KtGeMatrix2d KtGeMatrix2d::mirroring(const KtGeLineSeg2d& line) {
    const KtGePoint2d p = line.startPoint();
    const KtGeVector2d d = line.endPoint() - p;
    const double square = d.x * d.x + d.y * d.y;
    // Two equal end points give no direction. The negated test also catches NaN.
    if (!(square > 0)) return kIdentity;
    // Cosine and sine of twice the line's angle, without trigonometry: the direction (1, 1) gives
    // c = 0, s = 1, which swaps x and y.
    const double c = (d.x * d.x - d.y * d.y) / square, s = 2 * d.x * d.y / square;
    return matrix(c, s, p.x - c * p.x - s * p.y, s, -c, p.y - s * p.x + c * p.y);
}

KtGeMatrix2d KtGeMatrix2d::shear(double fx, double fy, const KtGePoint2d& about) {
    return matrix(1, fx, -fx * about.y, fy, 1, -fy * about.x);
}

KtGeMatrix2d& KtGeMatrix2d::setCoordSystem(const KtGePoint2d& origin, const KtGeVector2d& xAxis,
                                           const KtGeVector2d& yAxis) {
    return *this = matrix(xAxis.x, yAxis.x, origin.x, xAxis.y, yAxis.y, origin.y);
}

void KtGeMatrix2d::getCoordSystem(KtGePoint2d& origin, KtGeVector2d& xAxis, KtGeVector2d& yAxis) const {
    const KtGeMatrix2d& m = *this;
    xAxis = {m(0, 0), m(1, 0)};
    yAxis = {m(0, 1), m(1, 1)};
    origin = {m(0, 2), m(1, 2)};
}

double KtGeMatrix2d::scale() const {
    return std::max(std::hypot(entry_[0][0], entry_[1][0]), std::hypot(entry_[0][1], entry_[1][1]));
}

KtGeMatrix2d& KtGeMatrix2d::invert() {
    const KtGeMatrix2d& m = *this;
    const double det = m(0, 0) * m(1, 1) - m(0, 1) * m(1, 0);
    // A determinant so small that its reciprocal overflows counts as singular, and so does NaN.
    if (det == 0 || !std::isfinite(1 / det)) return *this;
    const double xx = m(1, 1) / det, xy = -m(0, 1) / det, yx = -m(1, 0) / det, yy = m(0, 0) / det;
    // The new translation is the old one taken through the inverted 2 x 2 part, with its sign
    // changed.
    return *this = matrix(xx, xy, -(xx * m(0, 2) + xy * m(1, 2)), yx, yy, -(yx * m(0, 2) + yy * m(1, 2)));
}

KtGePlane KtGePlane::kXYPlane, KtGePlane::kYZPlane, KtGePlane::kZXPlane;

void KtGePlane::Init(int plane) {
    const KtGeVector3d x(1, 0, 0), y(0, 1, 0), z(0, 0, 1);
    if (plane == 0) kXYPlane = {{}, x, y};
    if (plane == 1) kYZPlane = {{}, y, z};
    // z comes before x so that the cross product of the two axes is +y, in step with the other
    // planes.
    if (plane == 2) kZXPlane = {{}, z, x};
}
