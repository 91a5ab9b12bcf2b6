// Tolerances, points and vectors of the plane and of space, in doubles; angles are radians.
// Sums run in the order written, since callers truncate the results to pixels.
#pragma once
#include <cmath>

// Declared only, since the matrix header includes this one; a full include would go round in a
// circle.
class KtGeMatrix2d;

// Two absolute limits, which don't grow with the size of the coordinates. They are separate so
// that points and vectors can be compared to different measures.
class KtGeTol {
public:
    double equalPoint() const { return point_; }
    double equalVector() const { return vector_; }

private:
    double point_ = 1e-10;
    double vector_ = 1e-10;
};
// Holds the default tolerance outside KtGeTol, because a class can't have a constexpr member of
// its own type while it is still incomplete.
struct KtGeContext {
    static constexpr KtGeTol gTol{};
};

// A difference or direction. Keeping it apart from the point type lets the compiler reject the sum
// of two points, while point plus vector and point minus point have their operators below.
class KtGeVector2d {
public:
    double x = 0, y = 0;
    constexpr KtGeVector2d() = default;
    constexpr KtGeVector2d(double vx, double vy) : x(vx), y(vy) {}
    // Just declared here and defined after the class, where the type is complete.
    static const KtGeVector2d kXAxis;

    friend constexpr KtGeVector2d operator*(const KtGeVector2d& v, double f) { return {v.x * f, v.y * f}; }
    friend constexpr KtGeVector2d operator*(double f, const KtGeVector2d& v) { return v * f; }
    // Divides each component instead of multiplying by a reciprocal, which would round twice. A
    // zero f is not checked and gives infinities or NaN.
    friend constexpr KtGeVector2d operator/(const KtGeVector2d& v, double f) { return {v.x / f, v.y / f}; }
    friend constexpr KtGeVector2d operator+(const KtGeVector2d& a, const KtGeVector2d& b) {
        return {a.x + b.x, a.y + b.y};
    }
    friend constexpr KtGeVector2d operator-(const KtGeVector2d& a, const KtGeVector2d& b) {
        return {a.x - b.x, a.y - b.y};
    }
    double length() const { return std::sqrt(x * x + y * y); }
    // The limit itself still counts as zero.
    bool isZeroLength(const KtGeTol& tol = KtGeContext::gTol) const { return length() <= tol.equalVector(); }
    // From +x toward +y in (-pi, pi]; 0 for the zero vector.
    double angle() const;
    // The unsigned angle between the two, 0 to pi.
    double angleTo(const KtGeVector2d& v) const;
};
// Inline allows the definition in a header that many sources include. Being constexpr, the value
// is there before any dynamic initialisation runs.
inline constexpr KtGeVector2d KtGeVector2d::kXAxis{1, 0};

class KtGePoint2d {
public:
    double x = 0, y = 0;
    constexpr KtGePoint2d() = default;
    constexpr KtGePoint2d(double px, double py) : x(px), y(py) {}
    static const KtGePoint2d kOrigin;

    friend constexpr KtGeVector2d operator-(const KtGePoint2d& a, const KtGePoint2d& b) {
        return {a.x - b.x, a.y - b.y};
    }
    friend constexpr KtGePoint2d operator+(const KtGePoint2d& p, const KtGeVector2d& v) {
        return {p.x + v.x, p.y + v.y};
    }
    friend constexpr KtGePoint2d operator-(const KtGePoint2d& p, const KtGeVector2d& v) {
        return {p.x - v.x, p.y - v.y};
    }
    double distanceTo(const KtGePoint2d& p) const { return (*this - p).length(); }
    // Goes by distance, not by coordinate, and is not transitive: of three points in a row, each
    // 0.8e-10 from the next, neighbours are equal but the outer two, 1.6e-10 apart, are not.
    bool isEqualTo(const KtGePoint2d& p, const KtGeTol& tol = KtGeContext::gTol) const {
        return distanceTo(p) <= tol.equalPoint();
    }
    // Changes the point itself and returns it. The body is in the source file because the matrix
    // is an incomplete type here.
    KtGePoint2d& transformBy(const KtGeMatrix2d& m);
};
inline constexpr KtGePoint2d KtGePoint2d::kOrigin{0, 0};

class KtGeVector3d {
public:
    double x = 0, y = 0, z = 0;
    constexpr KtGeVector3d() = default;
    constexpr KtGeVector3d(double vx, double vy, double vz) : x(vx), y(vy), z(vz) {}
    static const KtGeVector3d kXAxis;

    friend constexpr KtGeVector3d operator*(const KtGeVector3d& v, double f) { return {v.x * f, v.y * f, v.z * f}; }
    double length() const { return std::sqrt(x * x + y * y + z * z); }
    // normal() uses this test before it divides by the length.
    bool isZeroLength(const KtGeTol& tol = KtGeContext::gTol) const { return length() <= tol.equalVector(); }
    // The unit vector; the zero vector for one of zero length.
    KtGeVector3d normal(const KtGeTol& tol = KtGeContext::gTol) const;
};
inline constexpr KtGeVector3d KtGeVector3d::kXAxis{1, 0, 0};

class KtGePoint3d {
public:
    double x = 0, y = 0, z = 0;
    constexpr KtGePoint3d() = default;
    constexpr KtGePoint3d(double px, double py, double pz) : x(px), y(py), z(pz) {}
    static const KtGePoint3d kOrigin;

    friend constexpr KtGePoint3d operator+(const KtGePoint3d& p, const KtGeVector3d& v) {
        return {p.x + v.x, p.y + v.y, p.z + v.z};
    }
    friend constexpr KtGePoint3d operator-(const KtGePoint3d& p, const KtGeVector3d& v) {
        return {p.x - v.x, p.y - v.y, p.z - v.z};
    }
    friend constexpr KtGeVector3d operator-(const KtGePoint3d& a, const KtGePoint3d& b) {
        return {a.x - b.x, a.y - b.y, a.z - b.z};
    }
    // Straight-line distance in space, so a difference in z alone makes two points unequal.
    bool isEqualTo(const KtGePoint3d& p, const KtGeTol& tol = KtGeContext::gTol) const {
        return (*this - p).length() <= tol.equalPoint();
    }
    // Drops z without any projection along a view: (3, 4, 5) becomes (3, 4).
    KtGePoint2d convertXYPlanar2d() const { return {x, y}; }
};
inline constexpr KtGePoint3d KtGePoint3d::kOrigin{0, 0, 0};
