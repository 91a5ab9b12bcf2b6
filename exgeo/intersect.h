// Whether segments, lines, rays and shapes meet.
#pragma once
#include "exgeo/measure.h"

namespace Kyexgeo {

// ---- Two segments ---------------------------------------------------------------------------------------------------

// Where the lines of two plane segments cross: d / f of the way along the first, e / f along the second.
template <class T>
struct crossing {
    T d, e, f;
};
template <class T>
inline crossing<T> crossing_of(const segment<T, 2>& s, const segment<T, 2>& other) {
    const vector2d<T> a = s[1] - s[0], b = other[0] - other[1], c = s[0] - other[0];
    return {b.y * c.x - b.x * c.y, a.x * c.y - a.y * c.x, a.y * b.x - a.x * b.y};
}
// Whether k / f lies in [0, 1] when k may miss by epsilon.
template <std::floating_point T>
inline bool is_part_of(const T& k, const T& f, const T& epsilon) {
    return k - min(f, T(0)) >= -epsilon && k - max(f, T(0)) <= epsilon;
}
template <std::floating_point T>
inline bool ranges_meet(const T& a1, const T& a2, const T& b1, const T& b2) {
    return min(b1, b2) <= max(a1, a2) && min(a1, a2) <= max(b1, b2);
}
template <class T>
inline bool bounds_meet(const segment<T, 2>& s, const segment<T, 2>& other) {
    return ranges_meet(s[0].x, s[1].x, other[0].x, other[1].x) && ranges_meet(s[0].y, s[1].y, other[0].y, other[1].y);
}

// Exact: ends that touch and collinear segments that overlap do intersect.
template <class T>
inline bool segments_intersect(const segment<T, 2>& s, const segment<T, 2>& other) {
    if (!bounds_meet(s, other)) return false;
    const auto [d, e, f] = crossing_of(s, other);
    return is_part_of(d, f, T(0)) && is_part_of(e, f, T(0));
}
template <class T>
inline bool segments_intersect(const point2d<T>& p1, const point2d<T>& p2, const point2d<T>& p3, const point2d<T>& p4) {
    return segments_intersect(make_segment(p1, p2), make_segment(p3, p4));
}
template <std::floating_point T>
inline bool segments_intersect(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3,
                               const T& x4, const T& y4) {
    return segments_intersect(make_segment(x1, y1, x2, y2), make_segment(x3, y3, x4, y4));
}

// Whether two segments cross in one point, which is then written to ip. The tolerance holds for products of coordinate
// differences, so a crossing may lie a little past an end. Parallel segments have no such point, even where they
// overlap.
template <class T>
inline bool segments_intersect_with_point(const segment<T, 2>& s, const segment<T, 2>& other, point2d<T>& ip) {
    if (!bounds_meet(s, other)) return false;
    const auto [d, e, f] = crossing_of(s, other);
    const T epsilon = T(default_epsilon);
    if (!is_part_of(d, f, epsilon) || !is_part_of(e, f, epsilon) || !not_equal(f, T(0))) return false;
    ip = point_at_ratio(s[0], s[1], d / f);
    return true;
}
template <class T>
inline bool segments_intersect_with_point(const segment<T, 2>& s, const segment<T, 2>& other, scalar<T>& ix,
                                          scalar<T>& iy) {
    point2d<T> ip;
    if (!segments_intersect_with_point(s, other, ip)) return false;
    unpack(ip, ix, iy);
    return true;
}
template <class T>
inline bool segments_intersect_with_point(const point2d<T>& p1, const point2d<T>& p2, const point2d<T>& p3,
                                          const point2d<T>& p4, point2d<T>& ip) {
    return segments_intersect_with_point(make_segment(p1, p2), make_segment(p3, p4), ip);
}
template <std::floating_point T>
inline bool segments_intersect_with_point(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3,
                                          const T& x4, const T& y4, T& ix, T& iy) {
    return segments_intersect_with_point(make_segment(x1, y1, x2, y2), make_segment(x3, y3, x4, y4), ix, iy);
}

}  // namespace Kyexgeo
