// Where two figures meet, as a point or as points appended to the caller's list.
//
// None of these asks first whether the figures meet: a missing answer is the value that each operation names, and
// nothing is appended to a list.
#pragma once
#include "exgeo/intersect.h"

namespace Kyexgeo {

// ---- Two segments or two lines
// ---------------------------------------------------------------------------------------

// Where the carrying lines cross, also beyond the ends. Of parallel segments: the start of b when they share a line,
// else the end of b.
template <class T>
inline point2d<T> segment_intersection_point(const segment<T, 2>& a, const segment<T, 2>& b) {
    const vector2d<T> u = a[1] - a[0], v = b[1] - b[0], w = a[0] - b[0];
    const T d = cross_product(u, v);
    if (not_equal(d, T(0))) return point_at_ratio(a[0], a[1], cross_product(v, w) / d);
    return b[is_equal(cross_product(w, u), T(0)) ? 0 : 1];
}
// Where two lines cross. Of parallel lines: b[1] when they are one line, else (0, 0).
template <class T>
inline point2d<T> line_intersection_point(const line<T, 2>& a, const line<T, 2>& b) {
    const vector2d<T> u = a[0] - a[1], v = b[0] - b[1], w = b[1] - a[1];
    const T d = cross_product(v, u);
    if (!is_equal(d, T(0))) return point_at_ratio(b[1], b[0], cross_product(u, w) / d);
    return is_equal(cross_product(v, w), T(0)) ? b[1] : point2d<T>{};
}

// From three dimensions on figures meet when they come within `fuzzy` of each other, in the middle of their nearest
// points; else the answer is +infinity.
template <class T, std::size_t D>
inline pointnd<T, D> middle_of(const approach<T, D>& nearest, const T& fuzzy) {
    const T gap = nearest.squared_gap, allowed = sqr(fuzzy);
    const bool meet = D == 3 ? gap <= allowed : less_than_or_equal(gap, allowed);
    return meet ? (nearest.p + nearest.q) * T(0.5) : positive_infinite_point<T, D>();
}
template <class T, std::size_t D>
inline pointnd<T, D> segment_intersection_point(const segment<T, D>& a, const segment<T, D>& b,
                                                const scalar<T>& fuzzy) {
    return middle_of(closest_approach<true>(a, b), fuzzy);
}
template <class T, std::size_t D>
inline pointnd<T, D> line_intersection_point(const line<T, D>& a, const line<T, D>& b, const scalar<T>& fuzzy) {
    return middle_of(closest_approach<false>(a, b), fuzzy);
}

// Where two lines meet that are known to meet, such as the altitudes of a triangle: in space they do so only up to
// rounding, which the size of the coordinates decides.
template <class T, std::size_t D>
inline pointnd<T, D> meeting_point(const line<T, D>& a, const line<T, D>& b) {
    if constexpr (D == 2) {
        return line_intersection_point(a, b);
    } else {
        const approach<T, D> nearest = closest_approach<false>(a, b);
        T size = 0;
        for (const pointnd<T, D>& p : {a[0], a[1], b[0], b[1], nearest.p, nearest.q})
            for (std::size_t i = 0; i < D; ++i) size = max(size, abs(p[i]));
        return middle_of(nearest, 1024 * std::numeric_limits<T>::epsilon() * size);
    }
}

template <class T>
inline point2d<T> segment_intersection_point(const point2d<T>& p1, const point2d<T>& p2, const point2d<T>& p3,
                                             const point2d<T>& p4) {
    return segment_intersection_point(make_segment(p1, p2), make_segment(p3, p4));
}
template <class T>
inline point3d<T> segment_intersection_point(const point3d<T>& p1, const point3d<T>& p2, const point3d<T>& p3,
                                             const point3d<T>& p4, const scalar<T>& fuzzy) {
    return segment_intersection_point(make_segment(p1, p2), make_segment(p3, p4), fuzzy);
}
template <class T>
inline void segment_intersection_point(const point2d<T>& p1, const point2d<T>& p2, const point2d<T>& p3,
                                       const point2d<T>& p4, T& ix, T& iy) {
    unpack(segment_intersection_point(p1, p2, p3, p4), ix, iy);
}
template <class T>
inline void segment_intersection_point(const point3d<T>& p1, const point3d<T>& p2, const point3d<T>& p3,
                                       const point3d<T>& p4, T& ix, T& iy, T& iz, const scalar<T>& fuzzy) {
    unpack(segment_intersection_point(p1, p2, p3, p4, fuzzy), ix, iy, iz);
}
template <std::floating_point T>
inline void segment_intersection_point(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3,
                                       const T& x4, const T& y4, T& ix, T& iy) {
    unpack(segment_intersection_point(make_segment(x1, y1, x2, y2), make_segment(x3, y3, x4, y4)), ix, iy);
}
template <std::floating_point T>
inline void segment_intersection_point(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                       const T& x3, const T& y3, const T& z3, const T& x4, const T& y4, const T& z4,
                                       T& ix, T& iy, T& iz, const T& fuzzy) {
    unpack(
        segment_intersection_point(make_segment(x1, y1, z1, x2, y2, z2), make_segment(x3, y3, z3, x4, y4, z4), fuzzy),
        ix, iy, iz);
}
template <std::floating_point T>
inline void line_intersection_point(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                    const T& x3, const T& y3, const T& z3, const T& x4, const T& y4, const T& z4, T& ix,
                                    T& iy, T& iz, const T& fuzzy) {
    unpack(line_intersection_point(make_line(x1, y1, z1, x2, y2, z2), make_line(x3, y3, z3, x4, y4, z4), fuzzy), ix, iy,
           iz);
}

// ---- A segment and a line
// --------------------------------------------------------------------------------------------

// The segment meets its own projection onto the line.
template <class T, std::size_t D>
inline segment<T, D> projection_onto(const line<T, D>& l, const segment<T, D>& s) {
    return make_segment(closest_point_on_line(l, s[0]), closest_point_on_line(l, s[1]));
}
template <class T>
inline point2d<T> segment_line_intersection_point(const segment<T, 2>& s, const line<T, 2>& l) {
    return segment_intersection_point(s, projection_onto(l, s));
}
template <class T>
inline point3d<T> segment_line_intersection_point(const segment<T, 3>& s, const line<T, 3>& l, const scalar<T>& fuzzy) {
    return segment_intersection_point(s, projection_onto(l, s), fuzzy);
}

// ---- Rays
// ------------------------------------------------------------------------------------------------------------

// The degenerate point when the rays do not meet. Of rays on one line: the origin that lies on the other ray, that of b
// first.
template <class T>
inline point2d<T> ray_intersection_point(const ray<T, 2>& a, const ray<T, 2>& b) {
    const vector2d<T> w = a.origin - b.origin;
    const T d = cross_product(a.direction, b.direction);
    if (is_equal(d, T(0))) {
        if (point_on_ray(b.origin, a)) return b.origin;
        return point_on_ray(a.origin, b) ? a.origin : degenerate_point<T, 2>();
    }
    const T ta = cross_product(b.direction, w) / d, tb = cross_product(a.direction, w) / d;
    if (!greater_than_or_equal(ta, T(0)) || !greater_than_or_equal(tb, T(0))) return degenerate_point<T, 2>();
    return a.origin + a.direction * ta;
}

}  // namespace Kyexgeo
