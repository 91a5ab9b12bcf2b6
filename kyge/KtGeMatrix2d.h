// Affine matrices of the plane, and the three standard planes of space.
#pragma once
#include "kyge/KtGePoint.h"

class KtGeLineSeg2d;

// 3 x 3 with column vectors: x' = m(0,0)*x + m(0,1)*y + m(0,2). In a * b, b acts first.
class KtGeMatrix2d {
public:
    constexpr KtGeMatrix2d() = default;  // the identity
    static const KtGeMatrix2d kIdentity;

    double operator()(int row, int column) const { return entry_[row][column]; }
    double& operator()(int row, int column) { return entry_[row][column]; }
    friend KtGeMatrix2d operator*(const KtGeMatrix2d& a, const KtGeMatrix2d& b);
    friend KtGePoint2d operator*(const KtGeMatrix2d& m, const KtGePoint2d& p) {
        return {m(0, 0) * p.x + m(0, 1) * p.y + m(0, 2), m(1, 0) * p.x + m(1, 1) * p.y + m(1, 2)};
    }
    KtGeMatrix2d& operator*=(const KtGeMatrix2d& b) { return *this = *this * b; }

    // Turns +x toward +y. Within 1e-12 of a quarter turn cosine and sine are exactly 0 or +-1.
    static KtGeMatrix2d rotation(double angle, const KtGePoint2d& centre = KtGePoint2d::kOrigin);
    static KtGeMatrix2d translation(const KtGeVector2d& by);
    static KtGeMatrix2d scaling(double factor, const KtGePoint2d& centre = KtGePoint2d::kOrigin);
    // About the unbounded line through the segment's points.
    static KtGeMatrix2d mirroring(const KtGeLineSeg2d& line);
    // x' = x + fx * (y - about.y), y' = y + fy * (x - about.x)
    static KtGeMatrix2d shear(double fx, double fy, const KtGePoint2d& about);

    KtGeMatrix2d& setToRotation(double angle, const KtGePoint2d& centre = KtGePoint2d::kOrigin) {
        return *this = rotation(angle, centre);
    }
    KtGeMatrix2d& setTranslation(const KtGeVector2d& by) { return *this = translation(by); }

    // The axes are the first two columns, the origin the third.
    KtGeMatrix2d& setCoordSystem(const KtGePoint2d& origin, const KtGeVector2d& xAxis, const KtGeVector2d& yAxis);
    void getCoordSystem(KtGePoint2d& origin, KtGeVector2d& xAxis, KtGeVector2d& yAxis) const;

    double scale() const;    // the length of the longer axis column
    KtGeMatrix2d& invert();  // in place; a singular matrix stays as it is

private:
    double entry_[3][3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
};
inline constexpr KtGeMatrix2d KtGeMatrix2d::kIdentity{};

class KtGePlane {
public:
    KtGePoint3d origin;
    KtGeVector3d xAxis, yAxis;
    static KtGePlane kXYPlane, kYZPlane, kZXPlane;
    // The kernel calls it with 0, 1 and 2, in this order, at start-up.
    static void Init(int plane);
};
