// Whether a point lies in a filled shape; the border counts as inside.
//
// The tests are exact, but for spheres, whose squared radius may be missed by the tolerance.
#pragma once
#include <algorithm>

#include "exgeo/circle.h"

namespace Kyexgeo {

// ---- Rectangles and boxes -------------------------------------------------------------------------------------------

template <class T, std::size_t D>
inline bool lies_between(const pointnd<T, D>& p, const pointnd<T, D>& low, const pointnd<T, D>& high) {
    for (std::size_t i = 0; i < D; ++i)
        if (!(low[i] <= p[i] && p[i] <= high[i])) return false;
    return true;
}

// Either corner may be the minimum, the same on every axis: mixed corners contain nothing.
template <class T>
inline bool point_in_rectangle(const point2d<T>& p, const point2d<T>& c1, const point2d<T>& c2) {
    return lies_between(p, c1, c2) || lies_between(p, c2, c1);
}
template <class T>
inline bool point_in_rectangle(const point2d<T>& p, const slots<T, 2, 2>& rectangle_or_segment) {
    return point_in_rectangle(p, rectangle_or_segment[0], rectangle_or_segment[1]);
}
template <class T>
inline bool point_in_rectangle(const scalar<T>& px, const scalar<T>& py, const rectangle<T>& r) {
    return point_in_rectangle(point2d<T>{px, py}, r);
}
template <class T>
inline bool point_in_rectangle(const point2d<T>& p, const scalar<T>& x1, const scalar<T>& y1, const scalar<T>& x2,
                               const scalar<T>& y2) {
    return point_in_rectangle(p, point2d<T>{x1, y1}, point2d<T>{x2, y2});
}
template <std::floating_point T>
inline bool point_in_rectangle(const T& px, const T& py, const T& x1, const T& y1, const T& x2, const T& y2) {
    return point_in_rectangle(make_point(px, py), x1, y1, x2, y2);
}

template <class T>
inline bool point_in_box(const point3d<T>& p, const point3d<T>& c1, const point3d<T>& c2) {
    return lies_between(p, c1, c2) || lies_between(p, c2, c1);
}
template <class T>
inline bool point_in_box(const point3d<T>& p, const box<T, 3>& b) {
    return point_in_box(p, b[0], b[1]);
}
template <class T>
inline bool point_in_box(const point3d<T>& p, const segment<T, 3>& s) {
    return point_in_box(p, s[0], s[1]);
}
template <class T>
inline bool point_in_box(const scalar<T>& px, const scalar<T>& py, const scalar<T>& pz, const box<T, 3>& b) {
    return point_in_box(point3d<T>{px, py, pz}, b);
}
template <class T>
inline bool point_in_box(const point3d<T>& p, const scalar<T>& x1, const scalar<T>& y1, const scalar<T>& z1,
                         const scalar<T>& x2, const scalar<T>& y2, const scalar<T>& z2) {
    return point_in_box(p, point3d<T>{x1, y1, z1}, point3d<T>{x2, y2, z2});
}
template <std::floating_point T>
inline bool point_in_box(const T& px, const T& py, const T& pz, const T& x1, const T& y1, const T& z1, const T& x2,
                         const T& y2, const T& z2) {
    return point_in_box(make_point(px, py, pz), x1, y1, z1, x2, y2, z2);
}
// From four dimensions on slot 0 is the minimum, and a coordinate that is not a number passes.
template <class T, std::size_t D>
inline bool point_in_box(const pointnd<T, D>& p, const box<T, D>& b) {
    for (std::size_t i = 0; i < D; ++i)
        if (b[0][i] > p[i] || p[i] > b[1][i]) return false;
    return true;
}

// ---- Triangles and quadrilaterals, of either winding ----------------------------------------------------------------

template <class T>
inline bool point_in_triangle(const point2d<T>& p, const point2d<T>& a, const point2d<T>& b, const point2d<T>& c) {
    const int ab = orientation(a, b, p), bc = orientation(b, c, p), ca = orientation(c, a, p);
    return (ab >= 0 && bc >= 0 && ca >= 0) || (ab <= 0 && bc <= 0 && ca <= 0);
}
template <class T>
inline bool point_in_triangle(const point2d<T>& p, const triangle<T, 2>& t) {
    return point_in_triangle(p, t[0], t[1], t[2]);
}
template <class T>
inline bool point_in_triangle(const scalar<T>& px, const scalar<T>& py, const triangle<T, 2>& t) {
    return point_in_triangle(point2d<T>{px, py}, t);
}
template <std::floating_point T>
inline bool point_in_triangle(const T& px, const T& py, const T& x1, const T& y1, const T& x2, const T& y2, const T& x3,
                              const T& y3) {
    return point_in_triangle(make_point(px, py), make_triangle(x1, y1, x2, y2, x3, y3));
}

// A point on the line of an edge is in when the neighbouring edges do not see it on different sides. Of a quadrilateral
// that is not convex, parts of the inside count as outside. With a corner on its neighbours' line it is a triangle.
template <class T>
inline bool point_in_quadrilateral(const point2d<T>& p, const quadrilateral<T, 2>& q) {
    int side[4];
    for (std::size_t i = 0; i < 4; ++i) side[i] = orientation(q[i], q[(i + 1) % 4], p);
    if (side[0] == side[1] && side[1] == side[2] && side[2] == side[3]) return true;
    const std::size_t on = static_cast<std::size_t>(std::ranges::find(side, 0) - side);
    if (on == 4) return false;
    for (std::size_t i = 0; i < 4; ++i)
        if (orientation(q[i], q[(i + 1) % 4], q[(i + 2) % 4]) == 0)
            return point_in_triangle(p, q[i], q[(i + 2) % 4], q[(i + 3) % 4]);
    return side[(on + 1) % 4] * side[(on + 3) % 4] >= 0;
}
template <class T>
inline bool point_in_quadrilateral(const point2d<T>& p, const point2d<T>& q1, const point2d<T>& q2,
                                   const point2d<T>& q3, const point2d<T>& q4) {
    return point_in_quadrilateral(p, make_quadrilateral(q1, q2, q3, q4));
}
template <class T>
inline bool point_in_quadrilateral(const scalar<T>& px, const scalar<T>& py, const quadrilateral<T, 2>& q) {
    return point_in_quadrilateral(point2d<T>{px, py}, q);
}
template <std::floating_point T>
inline bool point_in_quadrilateral(const T& px, const T& py, const T& x1, const T& y1, const T& x2, const T& y2,
                                   const T& x3, const T& y3, const T& x4, const T& y4) {
    return point_in_quadrilateral(make_point(px, py), make_quadrilateral(x1, y1, x2, y2, x3, y3, x4, y4));
}

// For the tests above, a shape whose corners lie on one line, also but for rounding, contains that whole line. Here it
// ends at its corners.
template <class T>
inline bool lies_in(const point2d<T>& p, const triangle<T, 2>& t) {
    return point_in_triangle(p, t) && point_in_rectangle(p, triangle_bounding_rectangle(t));
}
template <class T>
inline bool lies_in(const point2d<T>& p, const quadrilateral<T, 2>& q) {
    return point_in_quadrilateral(p, q) && point_in_rectangle(p, quadrilateral_bounding_rectangle(q));
}

// ---- Circles and spheres --------------------------------------------------------------------------------------------

template <class T>
inline bool point_in_circle(const point2d<T>& p, const circle<T>& c) {
    return sqr(c.radius) >= squared_distance(p, make_point(c));
}
template <class T>
inline bool point_in_circle(const scalar<T>& px, const scalar<T>& py, const circle<T>& c) {
    return point_in_circle(point2d<T>{px, py}, c);
}
template <std::floating_point T>
inline bool point_in_circle(const T& px, const T& py, const T& cx, const T& cy, const T& radius) {
    return point_in_circle(make_point(px, py), make_circle(cx, cy, radius));
}

template <class T, std::size_t D>
inline bool point_in_sphere(const pointnd<T, D>& p, const sphere<T, D>& s) {
    return less_than_or_equal(squared_distance(p, make_point(s)), sqr(s.radius));
}
template <class T>
inline bool point_in_sphere(const scalar<T>& px, const scalar<T>& py, const scalar<T>& pz, const sphere<T, 3>& s) {
    return point_in_sphere(point3d<T>{px, py, pz}, s);
}
template <std::floating_point T>
inline bool point_in_sphere(const T& px, const T& py, const T& pz, const T& cx, const T& cy, const T& cz,
                            const T& radius) {
    return point_in_sphere(make_point(px, py, pz), make_sphere(cx, cy, cz, radius));
}

}  // namespace Kyexgeo
