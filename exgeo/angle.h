// Angles in degrees, counter-clockwise from the positive x axis: brought into one turn, mirrored, sorted into
// quadrants, and measured at a corner or from the origin.
#pragma once
#include "exgeo/orientation.h"

namespace Kyexgeo {

// In double for float too, so that the angle is rounded once.
template <std::floating_point T>
inline T to_degrees(const T& radians) {
    return T(radians * 57.29577951308232);
}

// From 0 to 360: both ends stay as they are. An angle that is not finite gives not a number.
template <std::floating_point T>
inline T normalize_angle(const T& angle) {
    T a = abs(angle) > 360000 ? std::fmod(angle, T(360)) : angle;
    if (a > 360) return a - std::trunc(a / 360) * 360;
    while (a < 0) a += 360;
    return a;
}

// The direction mirrored in the x axis. The angle is not brought into one turn first.
template <std::floating_point T>
inline T horizontal_mirror_angle(const T& angle) {
    return is_equal(angle, T(0)) || is_equal(angle, T(180)) || is_equal(angle, T(360)) ? angle : 360 - angle;
}
// The direction mirrored in the y axis.
template <std::floating_point T>
inline T vertical_mirror_angle(const T& angle) {
    return (angle <= 180 ? 180 : 540) - angle;
}

// The quadrant of an angle, 1 to 4. An angle on an axis belongs to the quadrant that begins there. 0 for one outside 0
// to 360.
template <std::floating_point T>
inline int quadrant(const T& angle) {
    if (!(angle >= 0 && angle <= 360)) return 0;
    return angle == 360 ? 1 : int(angle / 90) + 1;
}
// 0 at the origin.
template <std::floating_point T>
inline int quadrant(const T& x, const T& y) {
    if (x > 0 && y >= 0) return 1;
    if (x <= 0 && y > 0) return 2;
    if (x < 0 && y <= 0) return 3;
    return x >= 0 && y < 0 ? 4 : 0;
}
template <class T>
inline int quadrant(const point2d<T>& p) {
    return quadrant(p.x, p.y);
}

// The angle at b between the directions to a and c, 0 to 180. It is 0 when the product of the squared arm lengths lies
// within the default tolerance of 0.
template <class T, std::size_t D>
inline T vertex_angle(const pointnd<T, D>& a, const pointnd<T, D>& b, const pointnd<T, D>& c) {
    const vectornd<T, D> u = a - b, v = c - b;
    const T squared_lengths = dot_product(u, u) * dot_product(v, v);
    if (is_equal(squared_lengths, T(0))) return 0;
    const T cosine = dot_product(u, v) / sqrt(squared_lengths);
    if (is_equal(cosine, T(1))) return 0;
    if (is_equal(cosine, T(-1))) return 180;
    return to_degrees(acos(clamp(cosine, T(-1), T(1))));  // rounding may carry it past 1
}
template <std::floating_point T>
inline T vertex_angle(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3) {
    return vertex_angle(make_point(x1, y1), make_point(x2, y2), make_point(x3, y3));
}
template <std::floating_point T>
inline T vertex_angle(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2, const T& x3,
                      const T& y3, const T& z3) {
    return vertex_angle(make_point(x1, y1, z1), make_point(x2, y2, z2), make_point(x3, y3, z3));
}

// The same angle when c lies on the given side of the line from a to b, else what it lacks to a full turn.
template <class T>
inline T oriented_vertex_angle(const point2d<T>& a, const point2d<T>& b, const point2d<T>& c, int side) {
    const T angle = vertex_angle(a, b, c);
    return orientation(a, b, c) == side ? angle : 360 - angle;
}
template <std::floating_point T>
inline T oriented_vertex_angle(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3, int side) {
    return oriented_vertex_angle(make_point(x1, y1), make_point(x2, y2), make_point(x3, y3), side);
}

// The direction of (x, y) seen from the origin, from 0 up; just below the x axis it rounds to 360. The origin gives 0.
template <std::floating_point T>
inline T cartesian_angle(const T& x, const T& y) {
    if (x > 0 && y > 0) return to_degrees(atan(y / x));
    if (x < 0 && y > 0) return to_degrees(atan(-x / y)) + 90;
    if (x < 0 && y < 0) return to_degrees(atan(y / x)) + 180;
    if (x > 0 && y < 0) return to_degrees(atan(-x / y)) + 270;
    if (y == 0) return x < 0 ? 180 : 0;
    if (x == 0) return y > 0 ? 90 : y < 0 ? 270 : 0;
    return 0;  // a coordinate is not a number
}
template <class T>
inline T cartesian_angle(const point2d<T>& p) {
    return cartesian_angle(p.x, p.y);
}
// The direction of the first point seen from the second.
template <class T>
inline T cartesian_angle(const point2d<T>& p, const point2d<T>& origin) {
    return cartesian_angle(p - origin);
}
template <std::floating_point T>
inline T cartesian_angle(const T& x1, const T& y1, const T& x2, const T& y2) {
    return cartesian_angle(x1 - x2, y1 - y2);
}

// The same forms and answers under a second name.
template <class... Arguments>
inline auto robust_cartesian_angle(const Arguments&... arguments) {
    return cartesian_angle(arguments...);
}

}  // namespace Kyexgeo
