// Bisectors and parallels, and the lines, centres and circles of a triangle.
//
// Corners are counted 0 to 2; an index past them gives the degenerate value. Corners that coincide, or lie on one line
// where an operation crosses two lines, mostly have no answer; what comes back then is not a number, infinite or (0,
// 0).
#pragma once
#include "exgeo/bezier.h"

namespace Kyexgeo {

template <class T, std::size_t D>
inline bool is_equilateral_triangle(const triangle<T, D>& t) {
    const T side = distance(t[0], t[1]);
    return is_equal(distance(t[1], t[2]), side) && is_equal(distance(t[0], t[2]), side);
}
// By the squared lengths.
template <class T, std::size_t D>
inline bool is_isosceles_triangle(const triangle<T, D>& t) {
    const T a = squared_distance(t[0], t[1]), b = squared_distance(t[1], t[2]), c = squared_distance(t[2], t[0]);
    return is_equal(a, b) || is_equal(a, c) || is_equal(b, c);
}

// ---- Bisectors and parallels ----------------------------------------------------------------------------------------

// The bisector of the angle at b, from b to the side ac.
template <class T, std::size_t D>
inline segment<T, D> angle_bisector_segment(const pointnd<T, D>& a, const pointnd<T, D>& b, const pointnd<T, D>& c) {
    const T ab = distance(a, b), bc = distance(b, c);
    return make_segment(b, point_at_ratio(c, a, bc / (ab + bc)));
}
template <std::floating_point T>
inline segment<T, 2> angle_bisector_segment(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3,
                                            const T& y3) {
    return angle_bisector_segment(make_point(x1, y1), make_point(x2, y2), make_point(x3, y3));
}
template <std::floating_point T>
inline segment<T, 3> angle_bisector_segment(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2,
                                            const T& z2, const T& x3, const T& y3, const T& z3) {
    return angle_bisector_segment(make_point(x1, y1, z1), make_point(x2, y2, z2), make_point(x3, y3, z3));
}

template <class T, std::size_t D>
inline line<T, D> angle_bisector_line(const pointnd<T, D>& a, const pointnd<T, D>& b, const pointnd<T, D>& c) {
    return make_line(angle_bisector_segment(a, b, c));
}
template <std::floating_point T>
inline line<T, 2> angle_bisector_line(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3) {
    return make_line(angle_bisector_segment(x1, y1, x2, y2, x3, y3));
}
template <std::floating_point T>
inline line<T, 3> angle_bisector_line(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                      const T& x3, const T& y3, const T& z3) {
    return make_line(angle_bisector_segment(x1, y1, z1, x2, y2, z2, x3, y3, z3));
}

template <class T, std::size_t D>
inline ray<T, D> angle_bisector_ray(const pointnd<T, D>& a, const pointnd<T, D>& b, const pointnd<T, D>& c) {
    return make_ray(b, angle_bisector_segment(a, b, c)[1] - b);
}
template <std::floating_point T>
inline ray<T, 2> angle_bisector_ray(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3) {
    return angle_bisector_ray(make_point(x1, y1), make_point(x2, y2), make_point(x3, y3));
}
template <std::floating_point T>
inline ray<T, 3> angle_bisector_ray(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                    const T& x3, const T& y3, const T& z3) {
    return angle_bisector_ray(make_point(x1, y1, z1), make_point(x2, y2, z2), make_point(x3, y3, z3));
}

// From the midpoint, to the left of the direction from p to q.
template <class T>
inline line<T, 2> perpendicular_bisector(const point2d<T>& p, const point2d<T>& q) {
    const point2d<T> middle = midpoint(p, q);
    return make_line(middle, middle + perpendicular(p - q));
}
template <class T>
inline line<T, 2> perpendicular_bisector(const segment<T, 2>& s) {
    return perpendicular_bisector(s[0], s[1]);
}
template <std::floating_point T>
inline line<T, 2> perpendicular_bisector(const T& x1, const T& y1, const T& x2, const T& y2) {
    return perpendicular_bisector(make_point(x1, y1), make_point(x2, y2));
}
// From the line's second point, to the right of its direction.
template <class T>
inline line<T, 2> perpendicular_at_end(const line<T, 2>& l) {
    return make_line(l[1], l[1] + perpendicular(l[1] - l[0]));
}

template <class T, std::size_t D>
inline line<T, D> parallel_line(const line<T, D>& l, const pointnd<T, D>& p) {
    return make_line(p, p + (l[1] - l[0]));
}
template <class T, std::size_t D>
inline segment<T, D> parallel_segment(const line<T, D>& l, const pointnd<T, D>& p) {
    return make_segment(parallel_line(l, p));
}

// ---- Lines through a corner of a triangle ---------------------------------------------------------------------------

template <class T, std::size_t D>
inline line<T, D> internal_bisector_line(const triangle<T, D>& t, const std::size_t& i) {
    if (i > 2) return degenerate_line<T, D>();
    return angle_bisector_line(t[i == 0 ? 2 : 0], t[i], t[i == 1 ? 2 : 1]);
}
// Through corner j, between the third corner and the edge from i to j drawn on.
template <class T, std::size_t D>
inline line<T, D> external_bisector_line(const triangle<T, D>& t, const std::size_t& i, const std::size_t& j) {
    if (i > 2 || j > 2) return degenerate_line<T, D>();
    return angle_bisector_line(point_at_ratio(t[i], t[j], T(2)), t[j], t[(j + 1) % 3]);
}
template <class T, std::size_t D>
inline line<T, D> median_line(const triangle<T, D>& t, const std::size_t& i) {
    return i > 2 ? degenerate_line<T, D>() : make_line(t[i], midpoint(opposite_edge(t, i)));
}
// The median mirrored in the bisector.
template <class T, std::size_t D>
inline line<T, D> symmedian_line(const triangle<T, D>& t, const std::size_t& i) {
    return i > 2 ? degenerate_line<T, D>() : mirror_line(median_line(t, i), internal_bisector_line(t, i));
}
// From the corner through p to the line of the opposite edge. In the plane a cevian that runs parallel to it ends
// beside the end of the edge.
template <class T, std::size_t D>
inline line<T, D> cevian_line(const triangle<T, D>& t, const pointnd<T, D>& p, const std::size_t& i) {
    if (i > 2) return degenerate_line<T, D>();
    const line<T, D> cevian = make_line(t[i], p);
    if constexpr (D == 2)
        return make_line(t[i], segment_line_intersection_point(opposite_edge(t, i), cevian));
    else
        return make_line(t[i], meeting_point(cevian, make_line(opposite_edge(t, i))));
}
// The fourth corner of the parallelogram on the two edges at corner i.
template <class T, std::size_t D>
inline pointnd<T, D> anticomplementary_vertex(const triangle<T, D>& t, const std::size_t& i) {
    if (i > 2) return degenerate_point<T, D>();
    const pointnd<T, D>&a = t[(i + 2) % 3], &b = t[(i + 1) % 3];
    return meeting_point(parallel_line(make_line(t[i], b), a), parallel_line(make_line(t[i], a), b));
}

// ---- Centres --------------------------------------------------------------------------------------------------------

// The centre of the circle that touches all three sides, from the length of the side opposite p. With a minus sign
// before it, that of the circle beyond this side.
template <class T, std::size_t D>
inline pointnd<T, D> touching_centre(const pointnd<T, D>& p, const pointnd<T, D>& q, const pointnd<T, D>& r,
                                     const T& opposite) {
    const T pq = distance(p, q), pr = distance(p, r);
    return p + ((q - p) * pr + (r - p) * pq) * (1 / (pq + pr + opposite));
}
template <class T, std::size_t D>
inline pointnd<T, D> incenter(const pointnd<T, D>& p1, const pointnd<T, D>& p2, const pointnd<T, D>& p3) {
    return touching_centre(p1, p2, p3, distance(p2, p3));
}
template <class T, std::size_t D>
inline pointnd<T, D> incenter(const triangle<T, D>& t) {
    return incenter(t[0], t[1], t[2]);
}
template <std::floating_point T>
inline void incenter(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3, T& cx, T& cy) {
    unpack(incenter(make_triangle(x1, y1, x2, y2, x3, y3)), cx, cy);
}
template <std::floating_point T>
inline void incenter(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2, const T& x3,
                     const T& y3, const T& z3, T& cx, T& cy, T& cz) {
    unpack(incenter(make_triangle(x1, y1, z1, x2, y2, z2, x3, y3, z3)), cx, cy, cz);
}

// Where the altitudes cross. Solved from corner 0: two altitudes of a thin triangle run too close to be crossed.
template <class T, std::size_t D>
inline pointnd<T, D> orthocenter(const triangle<T, D>& t) {
    const vectornd<T, D> u = t[1] - t[0], v = t[2] - t[0];
    const T uu = dot_product(u, u), uv = dot_product(u, v), vv = dot_product(v, v);
    return t[0] + (u * (vv - uv) + v * (uu - uv)) * (uv / (uu * vv - uv * uv));
}

// The centre of the circle that touches the side opposite corner i from outside.
template <class T, std::size_t D>
inline pointnd<T, D> excenter(const triangle<T, D>& t, const std::size_t& i) {
    if (i > 2) return degenerate_point<T, D>();
    const pointnd<T, D>&q = t[(i + 1) % 3], &r = t[(i + 2) % 3];
    return touching_centre(t[i], q, r, -distance(q, r));
}

// The point whose distances to the corners have the least sum: a corner of 120 degrees or more, else where the lines
// from two corners to the equilateral triangles outside the opposite sides cross.
template <class T>
inline point2d<T> fermat_point(const point2d<T>& p1, const point2d<T>& p2, const point2d<T>& p3) {
    const auto wide = [](const T& angle) { return greater_than_or_equal(angle, T(120)); };
    if (wide(vertex_angle(p1, p2, p3))) return p2;
    if (wide(vertex_angle(p3, p1, p2))) return p1;
    if (wide(vertex_angle(p2, p3, p1))) return p3;
    const bool clockwise = orientation(p1, p2, p3) == -1;
    const auto apex = [&](const point2d<T>& a, const point2d<T>& b) {
        return clockwise ? equilateral_triangle_apex(a, b) : equilateral_triangle_apex(b, a);
    };
    return segment_intersection_point(make_segment(apex(p1, p2), p3), make_segment(apex(p2, p3), p1));
}
template <class T>
inline point2d<T> fermat_point(const triangle<T, 2>& t) {
    return fermat_point(t[0], t[1], t[2]);
}
template <std::floating_point T>
inline void fermat_point(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3, T& px, T& py) {
    unpack(fermat_point(make_triangle(x1, y1, x2, y2, x3, y3)), px, py);
}

// From the centroid to the orthocentre.
template <class T, std::size_t D>
inline line<T, D> euler_line(const triangle<T, D>& t) {
    return make_line(triangle_centroid(t), orthocenter(t));
}

// ---- Circles --------------------------------------------------------------------------------------------------------

template <class T>
inline circle<T> incircle(const point2d<T>& p1, const point2d<T>& p2, const point2d<T>& p3) {
    const T a = distance(p1, p2), b = distance(p2, p3), c = distance(p3, p1);
    // Rounding carries it below 0 for corners nearly on one line.
    const T square = max((-a + b + c) * (a - b + c) * (a + b - c) * (1 / (a + b + c)), T(0));
    return make_circle(incenter(p1, p2, p3), sqrt(square) * T(0.5));
}
template <class T>
inline circle<T> incircle(const triangle<T, 2>& t) {
    return incircle(t[0], t[1], t[2]);
}
template <std::floating_point T>
inline circle<T> incircle(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3) {
    return incircle(make_triangle(x1, y1, x2, y2, x3, y3));
}

// Through the middles of the sides, and with them the feet of the altitudes.
template <class T>
inline circle<T> nine_point_circle(const point2d<T>& p1, const point2d<T>& p2, const point2d<T>& p3) {
    return circumcircle(midpoint(p2, p3), midpoint(p1, p3), midpoint(p1, p2));
}
template <class T>
inline circle<T> nine_point_circle(const triangle<T, 2>& t) {
    return nine_point_circle(t[0], t[1], t[2]);
}
template <std::floating_point T>
inline circle<T> nine_point_circle(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3) {
    return nine_point_circle(make_triangle(x1, y1, x2, y2, x3, y3));
}

template <class T>
inline circle<T> excircle(const triangle<T, 2>& t, const std::size_t& i) {
    if (i > 2) return degenerate_circle<T>();
    const point2d<T> centre = excenter(t, i);
    return make_circle(centre, distance_to_segment(centre, opposite_edge(t, i)));
}

// Where the incircle touches the nine-point circle.
template <class T>
inline point2d<T> feuerbach_point(const triangle<T, 2>& t) {
    return closest_point_on_circle(nine_point_circle(t), incenter(t));
}

}  // namespace Kyexgeo
