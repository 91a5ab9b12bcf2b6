// The centre of a shape as one point: midpoints and centroids.
#pragma once
#include "exgeo/point_at.h"

namespace Kyexgeo {

template <class T, std::size_t D>
inline pointnd<T, D> midpoint(const pointnd<T, D>& p, const pointnd<T, D>& q) {
    // The sum is formed before it is halved, so two coordinates of the same sign beyond half the
    // range of T overflow to infinity.
    return (p + q) * T(0.5);
}
template <class T, std::size_t D>
inline pointnd<T, D> midpoint(const segment<T, D>& s) {
    return midpoint(s[0], s[1]);
}
// The result is complete before the outputs are written, so x and y may be the same variables as
// the inputs. This holds for the other forms with output parameters too.
template <std::floating_point T>
inline void midpoint(const T& x1, const T& y1, const T& x2, const T& y2, T& x, T& y) {
    unpack(midpoint(make_point(x1, y1), make_point(x2, y2)), x, y);
}
template <std::floating_point T>
inline void midpoint(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2, T& x, T& y, T& z) {
    unpack(midpoint(make_point(x1, y1, z1), make_point(x2, y2, z2)), x, y, z);
}
template <class T>
inline void midpoint(const segment<T, 2>& s, T& x, T& y) {
    unpack(midpoint(s), x, y);
}
template <class T>
inline void midpoint(const segment<T, 3>& s, T& x, T& y, T& z) {
    unpack(midpoint(s), x, y, z);
}

// Another name for midpoint, in two dimensions only.
template <class T>
inline point2d<T> segment_centroid(const point2d<T>& p, const point2d<T>& q) {
    return midpoint(p, q);
}
template <class T>
inline point2d<T> segment_centroid(const segment<T, 2>& s) {
    return midpoint(s);
}
template <std::floating_point T>
inline void segment_centroid(const T& x1, const T& y1, const T& x2, const T& y2, T& x, T& y) {
    midpoint(x1, y1, x2, y2, x, y);
}

// The mean of the corners, also for corners on one line.
template <class T, std::size_t D>
inline pointnd<T, D> triangle_centroid(const pointnd<T, D>& a, const pointnd<T, D>& b, const pointnd<T, D>& c) {
    // The finished sum is divided once, because a third has no exact binary form and multiplying
    // by it would round once more.
    return build<pointnd<T, D>, D>([&](std::size_t i) { return (a[i] + b[i] + c[i]) / 3; });
}
template <class T, std::size_t D>
inline pointnd<T, D> triangle_centroid(const triangle<T, D>& t) {
    return triangle_centroid(t[0], t[1], t[2]);
}
template <std::floating_point T>
inline void triangle_centroid(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3, T& x,
                              T& y) {
    unpack(triangle_centroid(make_triangle(x1, y1, x2, y2, x3, y3)), x, y);
}
template <std::floating_point T>
inline void triangle_centroid(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2, const T& x3,
                              const T& y3, const T& z3, T& x, T& y, T& z) {
    unpack(triangle_centroid(make_triangle(x1, y1, z1, x2, y2, z2, x3, y3, z3)), x, y, z);
}
template <class T>
inline void triangle_centroid(const triangle<T, 2>& t, T& x, T& y) {
    unpack(triangle_centroid(t), x, y);
}
template <class T>
inline void triangle_centroid(const triangle<T, 3>& t, T& x, T& y, T& z) {
    unpack(triangle_centroid(t), x, y, z);
}

// The centroid of the area inside n corners. When twice that area lies within epsilon of 0 it is the mean of the
// corners. The sums are taken from corner 0: far from the origin the products of the coordinates themselves would lose
// the figure.
template <class Shape, class T>
inline point2d<T> area_centroid(const Shape& corners, std::size_t n, const T& epsilon) {
    // n must be at least 1, since n - 1 would wrap around for 0. Starting a at the last corner
    // closes the outline.
    vector2d<T> a = corners[n - 1] - corners[0], moment, sum;
    T area = 0;
    // Each edge spans a triangle with corner 0. The cross product is twice its signed area, and a
    // + b is three times its centroid, measured from corner 0. Edges that touch corner 0 add
    // nothing to area or moment. Parts of a concave outline that are counted too much are taken
    // off again by triangles of the opposite sign.
    for (std::size_t i = 0; i < n; ++i) {
        const vector2d<T> b = corners[i] - corners[0];
        const T product = cross_product(a, b);
        area = area + product;
        moment = moment + (a + b) * product;
        sum = sum + b;
        a = b;
    }
    // An outline that crosses itself can also land here, when its two halves turn opposite ways
    // and their areas cancel.
    const bool flat = !not_equal(area, T(0), epsilon);
    const vector2d<T> total = flat ? sum : moment;
    // The factor 3 belongs to the a + b above. For the corners (10,10), (14,10), (14,12), (10,12)
    // the area sums to 16 and the moment to (96,48), so dividing by 48 gives (2,1), and the
    // centroid is (12,11). Corners in clockwise order flip both signs, which leaves the quotient
    // as it is.
    const T parts = flat ? T(n) : 3 * area;
    return {corners[0].x + total.x / parts, corners[0].y + total.y / parts};
}

template <class T>
inline point2d<T> quadrilateral_centroid(const quadrilateral<T, 2>& q) {
    // With a tolerance of 0, even a tiny quadrilateral keeps its area centroid, where
    // polygon_centroid may already take the mean of the same corners.
    return area_centroid(q, 4, T(0));
}
// The corners must follow one another around the outline; swapping two neighbours makes it cross
// itself and changes the result.
template <class T>
inline point2d<T> quadrilateral_centroid(const point2d<T>& a, const point2d<T>& b, const point2d<T>& c,
                                         const point2d<T>& d) {
    return quadrilateral_centroid(make_quadrilateral(a, b, c, d));
}
template <std::floating_point T>
inline void quadrilateral_centroid(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3,
                                   const T& x4, const T& y4, T& x, T& y) {
    unpack(quadrilateral_centroid(make_quadrilateral(x1, y1, x2, y2, x3, y3, x4, y4)), x, y);
}
template <class T>
inline void quadrilateral_centroid(const quadrilateral<T, 2>& q, T& x, T& y) {
    unpack(quadrilateral_centroid(q), x, y);
}

// Fewer than three vertices give the origin.
template <class T>
inline point2d<T> polygon_centroid(const polygon<T, 2>& p) {
    // The size test also keeps an empty polygon away from the n - 1 index. The origin can be a
    // true centroid as well, so a caller that must tell the two apart has to check the size. The
    // tolerance is read at each call, so a changed default_epsilon moves the limit below which the
    // mean is taken.
    return p.size() < 3 ? point2d<T>{} : area_centroid(p, p.size(), T(default_epsilon));
}
template <class T>
inline void polygon_centroid(const polygon<T, 2>& p, T& x, T& y) {
    unpack(polygon_centroid(p), x, y);
}

template <class T>
inline point2d<T> rectangle_centroid(const rectangle<T>& r) {
    // Opposite corners are enough, and their order does not matter here.
    return midpoint(r[0], r[1]);
}
template <class T>
inline void rectangle_centroid(const rectangle<T>& r, T& x, T& y) {
    unpack(rectangle_centroid(r), x, y);
}
template <class T>
inline point3d<T> box_centroid(const box<T, 3>& b) {
    return midpoint(b[0], b[1]);
}
template <class T>
inline void box_centroid(const box<T, 3>& b, T& x, T& y, T& z) {
    unpack(box_centroid(b), x, y, z);
}

}  // namespace Kyexgeo
