// The circle through three points, and the points where the tangents from a point touch a circle.
#pragma once
#include "exgeo/centroid.h"

namespace Kyexgeo {

// The degenerate point when the corners lie on one line: when four times the triangle's area is within the default
// tolerance of 0. Measured from a, so that a small figure far from the origin keeps its centre.
template <class T>
inline point2d<T> circumcenter(const point2d<T>& a, const point2d<T>& b, const point2d<T>& c) {
    const vector2d<T> u = b - a, v = c - a;
    const T divisor = 2 * cross_product(u, c - b);
    if (is_equal(divisor, T(0))) return degenerate_point<T, 2>();
    const T u2 = dot_product(u, u), v2 = dot_product(v, v);
    return {a.x + (v.y * u2 - u.y * v2) / divisor, a.y + (u.x * v2 - v.x * u2) / divisor};
}
template <class T>
inline point2d<T> circumcenter(const triangle<T, 2>& t) {
    return circumcenter(t[0], t[1], t[2]);
}
template <std::floating_point T>
inline void circumcenter(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3, T& cx, T& cy) {
    unpack(circumcenter(make_triangle(x1, y1, x2, y2, x3, y3)), cx, cy);
}

// The degenerate circle for corners on one line.
template <class T>
inline circle<T> circumcircle(const point2d<T>& a, const point2d<T>& b, const point2d<T>& c) {
    const point2d<T> centre = circumcenter(a, b, c);
    return make_circle(centre, distance(centre, a));
}
template <class T>
inline circle<T> circumcircle(const triangle<T, 2>& t) {
    return circumcircle(t[0], t[1], t[2]);
}
template <std::floating_point T>
inline circle<T> circumcircle(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3) {
    return circumcircle(make_triangle(x1, y1, x2, y2, x3, y3));
}

// Seen from the centre, first lies counter-clockwise of the direction to p and second clockwise. Both are p for a point
// on the circle, and the degenerate point for one inside.
template <class T>
inline void circle_tangent_points(const circle<T>& c, const point2d<T>& p, point2d<T>& first, point2d<T>& second) {
    const point2d<T> centre = make_point(c);
    const vector2d<T> v = p - centre;
    const T squared_length = dot_product(v, v), squared_radius = sqr(c.radius);
    if (!greater_than_or_equal(squared_length, squared_radius)) {
        first = second = degenerate_point<T, 2>();
        return;
    }
    const T tangent = sqrt(abs(squared_length - squared_radius)), scale = c.radius / squared_length;
    const vector2d<T> towards = v * (c.radius * scale), aside = perpendicular(v) * (tangent * scale);
    first = centre + (towards - aside);
    second = centre + (towards + aside);
}

}  // namespace Kyexgeo
