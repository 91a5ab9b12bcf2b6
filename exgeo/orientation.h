// On which side of a line, a plane or a circle a point lies, as +1, -1 or 0.
//
// `orientation` compares the determinant exactly, `robust_orientation` and the circle and sphere tests take it for 0
// within the tolerance; what is not a number gives 0. In the plane +1 is the left side, with the y axis up. In space
// the side to which the normal of three points looks, from where they run counter-clockwise, is -1.
#pragma once
#include "exgeo/edge.h"

namespace Kyexgeo {

template <std::floating_point T>
inline int sign_of(const T& x) {
    return (x > 0) - (x < 0);
}

// ---- A point beside a line ------------------------------------------------------------------------------------------

// Twice the area of the triangle p1, p2, p.
template <class T>
inline T orientation_determinant(const point2d<T>& p1, const point2d<T>& p2, const point2d<T>& p) {
    return cross_product(p2 - p1, p - p1);
}
template <class T>
inline T orientation_determinant(const point2d<T>& p1, const point2d<T>& p2, const scalar<T>& px, const scalar<T>& py) {
    return orientation_determinant(p1, p2, point2d<T>{px, py});
}
template <class T>
inline T orientation_determinant(const segment<T, 2>& s, const point2d<T>& p) {
    return orientation_determinant(s[0], s[1], p);
}
template <std::floating_point T>
inline T orientation_determinant(const T& x1, const T& y1, const T& x2, const T& y2, const T& px, const T& py) {
    return orientation_determinant(make_point(x1, y1), make_point(x2, y2), make_point(px, py));
}

template <class T>
inline int orientation(const point2d<T>& p1, const point2d<T>& p2, const point2d<T>& p) {
    return sign_of(orientation_determinant(p1, p2, p));
}
template <class T>
inline int orientation(const point2d<T>& p1, const point2d<T>& p2, const scalar<T>& px, const scalar<T>& py) {
    return orientation(p1, p2, point2d<T>{px, py});
}
template <class T>
inline int orientation(const slots<T, 2, 2>& line_or_segment, const point2d<T>& p) {
    return orientation(line_or_segment[0], line_or_segment[1], p);
}
template <class T>
inline int orientation(const triangle<T, 2>& t) {
    return orientation(t[0], t[1], t[2]);
}
template <std::floating_point T>
inline int orientation(const T& x1, const T& y1, const T& x2, const T& y2, const T& px, const T& py) {
    return orientation(make_point(x1, y1), make_point(x2, y2), make_point(px, py));
}

// ---- A point beside a plane -----------------------------------------------------------------------------------------

// Six times the volume of the tetrahedron p1, p2, p3, p.
template <class T>
inline T orientation_determinant(const point3d<T>& p1, const point3d<T>& p2, const point3d<T>& p3,
                                 const point3d<T>& p) {
    return triple_product(p1 - p, p2 - p, p3 - p);
}
template <class T>
inline T orientation_determinant(const point3d<T>& p1, const point3d<T>& p2, const point3d<T>& p3, const scalar<T>& px,
                                 const scalar<T>& py, const scalar<T>& pz) {
    return orientation_determinant(p1, p2, p3, point3d<T>{px, py, pz});
}
template <class T>
inline T orientation_determinant(const triangle<T, 3>& t, const point3d<T>& p) {
    return orientation_determinant(t[0], t[1], t[2], p);
}
template <std::floating_point T>
inline T orientation_determinant(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                 const T& x3, const T& y3, const T& z3, const T& px, const T& py, const T& pz) {
    return orientation_determinant(make_triangle(x1, y1, z1, x2, y2, z2, x3, y3, z3), make_point(px, py, pz));
}

template <class T>
inline int orientation(const point3d<T>& p1, const point3d<T>& p2, const point3d<T>& p3, const point3d<T>& p) {
    return sign_of(orientation_determinant(p1, p2, p3, p));
}
template <class T>
inline int orientation(const point3d<T>& p1, const point3d<T>& p2, const point3d<T>& p3, const scalar<T>& px,
                       const scalar<T>& py, const scalar<T>& pz) {
    return orientation(p1, p2, p3, point3d<T>{px, py, pz});
}
template <class T>
inline int orientation(const triangle<T, 3>& t, const point3d<T>& p) {
    return orientation(t[0], t[1], t[2], p);
}
template <std::floating_point T>
inline int orientation(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2, const T& x3,
                       const T& y3, const T& z3, const T& px, const T& py, const T& pz) {
    return orientation(make_triangle(x1, y1, z1, x2, y2, z2, x3, y3, z3), make_point(px, py, pz));
}

// ---- Within the tolerance -------------------------------------------------------------------------------------------

template <std::floating_point T>
inline int robust_sign(const T& determinant) {
    return is_equal(determinant, T(0)) ? 0 : sign_of(determinant);
}
template <std::floating_point T>
inline int robust_orientation(const T& x1, const T& y1, const T& x2, const T& y2, const T& px, const T& py) {
    return robust_sign(orientation_determinant(x1, y1, x2, y2, px, py));
}
template <std::floating_point T>
inline int robust_orientation(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2, const T& x3,
                              const T& y3, const T& z3, const T& px, const T& py, const T& pz) {
    return robust_sign(orientation_determinant(x1, y1, z1, x2, y2, z2, x3, y3, z3, px, py, pz));
}

// ---- A point in a circle or a sphere --------------------------------------------------------------------------------

// +1 inside the circle through p1, p2, p3 when these run counter-clockwise; clockwise corners turn the signs round.
template <class T>
inline int in_circumcircle(const point2d<T>& p1, const point2d<T>& p2, const point2d<T>& p3, const point2d<T>& p) {
    const vector2d<T> a = p1 - p, b = p2 - p, c = p3 - p;
    return robust_sign(dot_product(a, a) * cross_product(b, c) + dot_product(b, b) * cross_product(c, a) +
                       dot_product(c, c) * cross_product(a, b));
}
template <class T>
inline int in_circumcircle(const triangle<T, 2>& t, const point2d<T>& p) {
    return in_circumcircle(t[0], t[1], t[2], p);
}
template <std::floating_point T>
inline int in_circumcircle(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3, const T& px,
                           const T& py) {
    return in_circumcircle(make_triangle(x1, y1, x2, y2, x3, y3), make_point(px, py));
}

// +1 inside the sphere through the four points when orientation(p1, p2, p3, p4) is +1, else the signs are turned round.
template <class T>
inline int in_circumsphere(const point3d<T>& p1, const point3d<T>& p2, const point3d<T>& p3, const point3d<T>& p4,
                           const point3d<T>& p) {
    const vector3d<T> a = p1 - p, b = p2 - p, c = p3 - p, d = p4 - p;
    return robust_sign((dot_product(d, d) * triple_product(a, b, c) - dot_product(c, c) * triple_product(d, a, b)) +
                       (dot_product(b, b) * triple_product(c, d, a) - dot_product(a, a) * triple_product(b, c, d)));
}
template <class T>
inline int in_circumsphere(const quadrilateral<T, 3>& q, const point3d<T>& p) {
    return in_circumsphere(q[0], q[1], q[2], q[3], p);
}
template <std::floating_point T>
inline int in_circumsphere(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2, const T& x3,
                           const T& y3, const T& z3, const T& x4, const T& y4, const T& z4, const T& px, const T& py,
                           const T& pz) {
    return in_circumsphere(make_quadrilateral(x1, y1, z1, x2, y2, z2, x3, y3, z3, x4, y4, z4), make_point(px, py, pz));
}

// Whether d lies outside the circle through a, b, c or on it, when these run counter-clockwise.
template <class T>
inline bool point_outside_circumcircle(const point2d<T>& a, const point2d<T>& b, const point2d<T>& c,
                                       const point2d<T>& d) {
    const vector2d<T> u = b - a, v = c - a, w = d - a;
    const T value = cross_product(w, v) * dot_product(u, b - d) - dot_product(v, c - d) * cross_product(w, u);
    return less_than_or_equal(value, T(0));
}
template <std::floating_point T>
inline bool point_outside_circumcircle(const T& ax, const T& ay, const T& bx, const T& by, const T& cx, const T& cy,
                                       const T& dx, const T& dy) {
    return point_outside_circumcircle(make_point(ax, ay), make_point(bx, by), make_point(cx, cy), make_point(dx, dy));
}

}  // namespace Kyexgeo
