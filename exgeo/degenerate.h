// Whether a shape has collapsed, so that operations on it have no meaningful answer. A degenerate value, whose
// coordinates are infinite, is none of these.
#pragma once
#include "exgeo/polygon.h"

namespace Kyexgeo {

// A segment, a line or a rectangle whose two points are equal.
template <class T, std::size_t D>
inline bool is_degenerate(const slots<T, D, 2>& s) {
    return is_equal(s[0], s[1]);
}

template <class T, std::size_t D>
inline bool is_degenerate(const triangle<T, D>& t) {
    return is_equal(t[0], t[1]) || is_equal(t[0], t[2]) || is_equal(t[1], t[2]) || robust_collinear(t[0], t[1], t[2]);
}

// Three of the corners make no triangle, or opposite edges meet. In the plane a quadrilateral must be convex too.
template <class T, std::size_t D>
inline bool is_degenerate(const quadrilateral<T, D>& q) {
    for (std::size_t i = 0; i < 4; ++i)
        if (is_degenerate(make_triangle(q[i], q[(i + 1) % 4], q[(i + 2) % 4]))) return true;
    const auto edge = edges(q);
    if constexpr (D == 2)
        return segments_intersect(edge[0], edge[2]) || segments_intersect(edge[1], edge[3]) ||
               !is_convex_quadrilateral(q);
    else
        return segments_intersect(edge[0], edge[2], 0) || segments_intersect(edge[1], edge[3], 0);
}

// The radius is 0 within the default tolerance, or negative.
template <class T>
inline bool is_degenerate(const circle<T>& c) {
    return less_than_or_equal(c.radius, T(0));
}
template <class T>
inline bool is_degenerate(const sphere<T, 3>& s) {
    return less_than_or_equal(s.radius, T(0));
}

// Its fields contradict each other. The third point's direction must equal the difference of the other two, and nothing
// is rounded, so nearly every arc counts as degenerate.
template <class T>
inline bool is_degenerate(const circular_arc<T>& a) {
    const point2d<T> first{a.x1, a.y1}, second{a.x2, a.y2}, third{a.px, a.py}, centre{a.cx, a.cy};
    const bool sound = !is_equal(first, second) && !is_equal(first, centre) && !is_equal(second, centre) &&
                       squared_distance(first, centre) == squared_distance(second, centre) &&
                       squared_distance(first, centre) == squared_distance(third, centre) &&
                       cartesian_angle(first, centre) == a.start_angle &&
                       cartesian_angle(second, centre) == a.end_angle &&
                       cartesian_angle(third, centre) == abs(a.start_angle - a.end_angle) &&
                       orientation(first, second, third) == a.orientation;
    return !sound;
}

}  // namespace Kyexgeo
