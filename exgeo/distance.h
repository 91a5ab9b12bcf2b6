// Distances of points, segments, lines and filled shapes; shapes that meet are 0 apart. The distance of two points
// stands in vector.h.
#pragma once
#include "exgeo/clip.h"

namespace Kyexgeo {

// ---- From a point to a segment or a line ----------------------------------------------------------------------------

template <class T, std::size_t D>
inline T squared_distance_to_segment(const pointnd<T, D>& p, const segment<T, D>& s) {
    // Finds the place on the segment nearest to p and then measures as between two points. No root
    // is taken, so comparing many distances in this form is cheaper and gives the same order.
    return squared_distance(p, closest_point_on_segment(s, p));
}
// The root of the squared form. The overload distance(p, s) further down forwards here, so both
// names give the same number.
template <class T, std::size_t D>
inline T distance_to_segment(const pointnd<T, D>& p, const segment<T, D>& s) {
    return sqrt(squared_distance_to_segment(p, s));
}
template <std::floating_point T>
inline T distance_to_segment(const T& px, const T& py, const T& x1, const T& y1, const T& x2, const T& y2) {
    // The first pair is the point, the other two pairs are the ends of the segment. The forms that
    // take bare coordinates build the shapes and leave the work to the overload for shapes.
    return distance_to_segment(make_point(px, py), make_segment(x1, y1, x2, y2));
}
template <std::floating_point T>
inline T distance_to_segment(const T& px, const T& py, const T& pz, const T& x1, const T& y1, const T& z1, const T& x2,
                             const T& y2, const T& z2) {
    return distance_to_segment(make_point(px, py, pz), make_segment(x1, y1, z1, x2, y2, z2));
}

// The line goes on past the two points that define it. For p = (5, 3) and the line through (0, 0)
// and (1, 0) the nearest place is (5, 0) and the result 9, while the segment between the same two
// points would give 16 + 9 = 25.
template <class T, std::size_t D>
inline T squared_distance_to_line(const pointnd<T, D>& p, const line<T, D>& l) {
    return squared_distance(p, closest_point_on_line(l, p));
}
template <class T, std::size_t D>
inline T distance_to_line(const pointnd<T, D>& p, const line<T, D>& l) {
    return sqrt(squared_distance_to_line(p, l));
}
template <std::floating_point T>
inline T distance_to_line(const T& px, const T& py, const T& x1, const T& y1, const T& x2, const T& y2) {
    // The last two pairs are any two different points of the line, not ends.
    return distance_to_line(make_point(px, py), make_line(x1, y1, x2, y2));
}
template <std::floating_point T>
inline T distance_to_line(const T& px, const T& py, const T& pz, const T& x1, const T& y1, const T& z1, const T& x2,
                          const T& y2, const T& z2) {
    return distance_to_line(make_point(px, py, pz), make_line(x1, y1, z1, x2, y2, z2));
}

// ---- To a plane, and along a segment --------------------------------------------------------------------------------

// Positive on the side to which the normal points. The normal is taken to have length 1.
template <class T, std::size_t D>
inline T signed_distance_to_plane(const pointnd<T, D>& p, const plane<T, D>& pl) {
    // A point lies on the plane when the dot product of the normal and its position equals the
    // constant, so the difference is its height. With normal (0, 0, 1) and constant 2 the point
    // (0, 0, 5) gives 5 - 2 = 3 and the origin gives -2. A normal of another length would scale
    // these heights.
    return dot_product(pl.normal, make_vector(p)) - pl.constant;
}
// Squaring drops the sign, so points at the same height on either side of the plane get the same
// value.
template <class T, std::size_t D>
inline T squared_distance_to_plane(const pointnd<T, D>& p, const plane<T, D>& pl) {
    return sqr(signed_distance_to_plane(p, pl));
}
template <class T, std::size_t D>
inline T segment_length(const segment<T, D>& s) {
    return distance(s[0], s[1]);
}
template <class T, std::size_t D>
inline T segment_squared_length(const segment<T, D>& s) {
    return squared_distance(s[0], s[1]);
}

// ---- Between two points, two segments or two lines ------------------------------------------------------------------

template <class T, std::size_t D>
inline T squared_distance_between_points(const pointnd<T, D>& a, const pointnd<T, D>& b) {
    return squared_distance(a, b);
}
template <class T, std::size_t D>
inline T distance_between_points(const pointnd<T, D>& a, const pointnd<T, D>& b) {
    return distance(a, b);
}

// The flag true asks for the closest approach within the ends of both segments; the functions for
// lines pass false. The squared gap is returned as it stands, and distance_between_segments takes
// the root.
template <class T, std::size_t D>
inline T squared_distance_between_segments(const segment<T, D>& a, const segment<T, D>& b) {
    return closest_approach<true>(a, b).squared_gap;
}
template <std::floating_point T>
inline T squared_distance_between_segments(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3,
                                           const T& x4, const T& y4) {
    // The first four numbers are the two ends of one segment, the last four those of the other.
    return squared_distance_between_segments(make_segment(x1, y1, x2, y2), make_segment(x3, y3, x4, y4));
}
template <std::floating_point T>
inline T squared_distance_between_segments(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                           const T& x3, const T& y3, const T& z3, const T& x4, const T& y4,
                                           const T& z4) {
    return squared_distance_between_segments(make_segment(x1, y1, z1, x2, y2, z2),
                                             make_segment(x3, y3, z3, x4, y4, z4));
}
template <class T, std::size_t D>
inline T distance_between_segments(const segment<T, D>& a, const segment<T, D>& b) {
    return sqrt(squared_distance_between_segments(a, b));
}
template <std::floating_point T>
inline T distance_between_segments(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3,
                                   const T& x4, const T& y4) {
    return distance_between_segments(make_segment(x1, y1, x2, y2), make_segment(x3, y3, x4, y4));
}
template <std::floating_point T>
inline T distance_between_segments(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                   const T& x3, const T& y3, const T& z3, const T& x4, const T& y4, const T& z4) {
    return distance_between_segments(make_segment(x1, y1, z1, x2, y2, z2), make_segment(x3, y3, z3, x4, y4, z4));
}

// In the plane lines that are not parallel cross. A second line through two equal points gives no number.
template <class T, std::size_t D>
inline T squared_distance_between_lines(const line<T, D>& a, const line<T, D>& b) {
    // The test at compile time is needed because lines_cross takes plane lines only; for other
    // dimensions the call would not compile. Lines that cross share a point, so the answer is 0
    // without any further work.
    if constexpr (D == 2)
        if (lines_cross(a, b)) return 0;
    // Reached by plane lines that count as parallel within the tolerance of lines_cross, and by
    // lines of every other dimension, which can pass each other without being parallel.
    return closest_approach<false>(a, b).squared_gap;
}
template <std::floating_point T>
inline T squared_distance_between_lines(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3,
                                        const T& x4, const T& y4) {
    return squared_distance_between_lines(make_line(x1, y1, x2, y2), make_line(x3, y3, x4, y4));
}
template <std::floating_point T>
inline T squared_distance_between_lines(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                        const T& x3, const T& y3, const T& z3, const T& x4, const T& y4, const T& z4) {
    return squared_distance_between_lines(make_line(x1, y1, z1, x2, y2, z2), make_line(x3, y3, z3, x4, y4, z4));
}
// In the plane a result above 0 means that the lines count as parallel, and is then the gap
// between them.
template <class T, std::size_t D>
inline T distance_between_lines(const line<T, D>& a, const line<T, D>& b) {
    return sqrt(squared_distance_between_lines(a, b));
}
template <std::floating_point T>
inline T distance_between_lines(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3,
                                const T& x4, const T& y4) {
    return distance_between_lines(make_line(x1, y1, x2, y2), make_line(x3, y3, x4, y4));
}
template <std::floating_point T>
inline T distance_between_lines(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                const T& x3, const T& y3, const T& z3, const T& x4, const T& y4, const T& z4) {
    return distance_between_lines(make_line(x1, y1, z1, x2, y2, z2), make_line(x3, y3, z3, x4, y4, z4));
}

// ---- By coordinate --------------------------------------------------------------------------------------------------

template <class T, std::size_t D, class F>
inline T fold_differences(const pointnd<T, D>& a, const pointnd<T, D>& b, F&& f) {
    // Axis 0 supplies the starting value, so f needs no neutral element; starting from 0 would
    // make the smallest difference 0 every time. The dimension must be at least 1.
    T r = abs(a[0] - b[0]);
    // f takes the value so far and the next absolute difference. For (1, 2) and (4, 6) the
    // differences are 3 and 4, so a sum gives 7, the maximum 4 and the minimum 3.
    for (std::size_t i = 1; i < D; ++i) r = f(r, abs(a[i] - b[i]));
    return r;
}

// The length of a path that runs parallel to the axes, 7 for the points (1, 2) and (4, 6), where
// the straight distance is 5.
template <class T, std::size_t D>
inline T coordinate_sum_distance(const pointnd<T, D>& a, const pointnd<T, D>& b) {
    return fold_differences(a, b, [](const T& x, const T& y) { return x + y; });
}
// For a segment this is the sum of the sides of its bounding box.
template <class T, std::size_t D>
inline T coordinate_sum_distance(const segment<T, D>& s) {
    return coordinate_sum_distance(s[0], s[1]);
}
template <class T, std::size_t D>
inline T coordinate_sum_distance(const pointnd<T, D>& p, const ray<T, D>& r) {
    return coordinate_sum_distance(p, closest_point_on_ray(r, p));
}
template <std::floating_point T>
inline T coordinate_sum_distance(const T& x1, const T& y1, const T& x2, const T& y2) {
    return coordinate_sum_distance(make_point(x1, y1), make_point(x2, y2));
}
template <std::floating_point T>
inline T coordinate_sum_distance(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2) {
    return coordinate_sum_distance(make_point(x1, y1, z1), make_point(x2, y2, z2));
}

// The largest difference on a single axis, which is never more than the straight distance.
template <class T, std::size_t D>
inline T coordinate_max_distance(const pointnd<T, D>& a, const pointnd<T, D>& b) {
    return fold_differences(a, b, max<T>);
}
template <class T, std::size_t D>
inline T coordinate_max_distance(const segment<T, D>& s) {
    return coordinate_max_distance(s[0], s[1]);
}
template <std::floating_point T>
inline T coordinate_max_distance(const T& x1, const T& y1, const T& x2, const T& y2) {
    return coordinate_max_distance(make_point(x1, y1), make_point(x2, y2));
}
template <std::floating_point T>
inline T coordinate_max_distance(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2) {
    return coordinate_max_distance(make_point(x1, y1, z1), make_point(x2, y2, z2));
}

// The smallest difference on a single axis. It is 0 as soon as the points share one coordinate, as
// (1, 2) and (1, 9) do, so a result of 0 does not mean that the points are equal.
template <class T, std::size_t D>
inline T coordinate_min_distance(const pointnd<T, D>& a, const pointnd<T, D>& b) {
    return fold_differences(a, b, min<T>);
}
// For a segment this is the shortest side of its bounding box, so a segment parallel to an axis in
// the plane gives 0.
template <class T, std::size_t D>
inline T coordinate_min_distance(const segment<T, D>& s) {
    return coordinate_min_distance(s[0], s[1]);
}
template <std::floating_point T>
inline T coordinate_min_distance(const T& x1, const T& y1, const T& x2, const T& y2) {
    return coordinate_min_distance(make_point(x1, y1), make_point(x2, y2));
}
template <std::floating_point T>
inline T coordinate_min_distance(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2) {
    return coordinate_min_distance(make_point(x1, y1, z1), make_point(x2, y2, z2));
}

// ---- From a point to a shape ----------------------------------------------------------------------------------------

template <class T, std::size_t D>
inline T distance(const pointnd<T, D>& p, const segment<T, D>& s) {
    return distance_to_segment(p, s);
}
// A ray has one end. A point behind the origin is therefore measured to the origin, any other to
// its foot on the ray.
template <class T, std::size_t D>
inline T squared_distance(const pointnd<T, D>& p, const ray<T, D>& r) {
    return squared_distance(p, closest_point_on_ray(r, p));
}
template <class T, std::size_t D>
inline T distance(const pointnd<T, D>& p, const ray<T, D>& r) {
    return sqrt(squared_distance(p, r));
}
template <class T>
inline T squared_distance(const point2d<T>& p, const triangle<T, 2>& t) {
    // The triangle is filled, so a point inside it has itself as the closest point and the
    // distance is 0. No separate test for being inside is needed as long as
    // closest_point_on_triangle keeps to this.
    return squared_distance(p, closest_point_on_triangle(t, p));
}
template <class T>
inline T distance(const point2d<T>& p, const triangle<T, 2>& t) {
    return sqrt(squared_distance(p, t));
}
// Works as for the triangle and relies in the same way on a point inside being its own closest
// point.
template <class T>
inline T squared_distance(const point2d<T>& p, const quadrilateral<T, 2>& q) {
    return squared_distance(p, closest_point_on_quadrilateral(q, p));
}
template <class T>
inline T distance(const point2d<T>& p, const quadrilateral<T, 2>& q) {
    return sqrt(squared_distance(p, q));
}
// Rectangles have no squared form here, so the root is taken within distance for the two points.
template <class T>
inline T distance(const point2d<T>& p, const rectangle<T>& r) {
    return distance(p, closest_point_on_rectangle(r, p));
}
template <class T>
inline T distance(const point2d<T>& p, const circle<T>& c) {
    // Points in the circle are answered first, and closest_point_on_circle is asked only about
    // points outside. For radius 2 around the origin and p = (5, 0) the closest point is (2, 0)
    // and the distance 3.
    return point_in_circle(p, c) ? T(0) : distance(p, closest_point_on_circle(c, p));
}

// The named form for the same number. triangles_intersect uses it to decide whether a corner
// touches the other triangle.
template <class T>
inline T distance_to_triangle(const point2d<T>& p, const triangle<T, 2>& t) {
    return distance(p, t);
}
template <std::floating_point T>
inline T distance_to_triangle(const T& px, const T& py, const T& x1, const T& y1, const T& x2, const T& y2, const T& x3,
                              const T& y3) {
    return distance(make_point(px, py), make_triangle(x1, y1, x2, y2, x3, y3));
}
template <class T>
inline T distance_to_rectangle(const point2d<T>& p, const rectangle<T>& r) {
    return distance(p, r);
}
template <std::floating_point T>
inline T distance_to_rectangle(const T& px, const T& py, const T& x1, const T& y1, const T& x2, const T& y2) {
    return distance(make_point(px, py), make_rectangle(x1, y1, x2, y2));
}

// ---- Between two shapes; the corners of a rectangle may come in any order -------------------------------------------

template <class T, std::size_t D, class Shape>
inline T squared_distance_to_edges(const segment<T, D>& s, const Shape& shape) {
    // Starting from infinity lets the first edge set the value. The shape must have an overload of
    // edges() that yields segments of the same type. Only the outline is measured: a segment deep
    // inside the shape gets its distance to the nearest edge, not 0, so the callers test for a
    // meeting or for the inside themselves.
    T least = infinity<T>();
    for (const segment<T, D>& edge : edges(shape)) least = min(squared_distance_between_segments(s, edge), least);
    return least;
}

template <class T>
inline T squared_distance(const segment<T, 2>& s, const triangle<T, 2>& t) {
    // When the two do not meet, the nearest point of a filled plane triangle lies on its outline,
    // so the edges are enough.
    return segment_triangle_intersect(s, t) ? T(0) : squared_distance_to_edges(s, t);
}
template <class T>
inline T squared_distance(const segment<T, 3>& s, const triangle<T, 3>& t) {
    // The direction is the whole segment and not a unit vector, so the way counts in segment
    // lengths and 1 is the far end. From z = 4 to z = -4 through a triangle at z = 0 the way is
    // 0.5 and the result 0; from z = 4 to z = 1 it is 4/3, and the triangle lies beyond the end.
    const std::optional<T> way = way_to_triangle(s[0], s[1] - s[0], t);
    if (way && *way <= 1) return 0;
    // In space the nearest point may lie inside the face, opposite one end of the segment, so both
    // ends are measured to the filled triangle besides the edges. This also covers segments
    // parallel to the triangle, for which way_to_triangle gives nothing.
    return min3(squared_distance_to_edges(s, t), squared_distance(s[0], closest_point_on_triangle(t, s[0])),
                squared_distance(s[1], closest_point_on_triangle(t, s[1])));
}
template <class T, std::size_t D>
inline T distance(const segment<T, D>& s, const triangle<T, D>& t) {
    return sqrt(squared_distance(s, t));
}
template <class T>
inline T distance(const segment<T, 2>& s, const rectangle<T>& r) {
    // The intersection test needs corner 0 to be the minimum, so the corners are sorted first. The
    // outline has the same four sides in either order, which is why the edges can be taken from r
    // as given.
    const bool meet = segment_rectangle_intersect(s, rectangle_bounding_rectangle(r));
    return meet ? T(0) : sqrt(squared_distance_to_edges(s, r));
}
template <class T>
inline T distance(const segment<T, 2>& s, const circle<T>& c) {
    // The point of the segment nearest to the centre is also nearest to the circle. For radius 1
    // around the origin and the segment from (-3, 4) to (3, 4) it is (0, 4), and the distance is 4
    // - 1 = 3.
    return distance(closest_point_on_segment(s, make_point(c)), c);
}

template <class T>
inline T distance(const triangle<T, 2>& a, const triangle<T, 2>& b) {
    // This must come first: two triangles laid over each other as a six-pointed star overlap
    // although no corner lies in the other, and the loop below would then give more than 0.
    if (triangles_intersect(a, b)) return 0;
    T least = infinity<T>();
    // Between plane triangles that are apart, some shortest connection starts at a corner of one
    // of them, so three corners of each against the other filled triangle are enough.
    for (std::size_t i = 0; i < 3; ++i) least = min3(distance(a[i], b), distance(b[i], a), least);
    return least;
}
template <class T>
inline T distance(const triangle<T, 2>& t, const rectangle<T>& r) {
    // Settles overlap, and also a triangle wholly inside the rectangle, whose distance to the
    // rectangle's edges would be above 0. The corners are sorted because the test needs the
    // minimum first.
    if (triangle_rectangle_intersect(t, rectangle_bounding_rectangle(r))) return 0;
    T least = infinity<T>();
    for (const segment<T, 2>& edge : edges(r)) least = min(distance(edge, t), least);
    return least;
}
template <class T>
inline T distance(const triangle<T, 2>& t, const circle<T>& c) {
    return distance(closest_point_on_triangle(t, make_point(c)), c);
}

template <class T>
inline T distance(const rectangle<T>& a, const rectangle<T>& b) {
    // With the corners sorted, slot 0 is the minimum and slot 1 the maximum, which the gaps below
    // rely on.
    const rectangle<T> p = rectangle_bounding_rectangle(a), q = rectangle_bounding_rectangle(b);
    // On each axis at most one of the two differences is positive, depending on which rectangle
    // comes first; where the ranges overlap the gap is 0. For a square from (0, 0) to (1, 1) and
    // one from (4, 5) to (5, 6) the gaps are 3 and 4, so the distance is 5.
    const auto gap = [&](std::size_t i) { return max3(T(0), p[0][i] - q[1][i], q[0][i] - p[1][i]); };
    return vector_norm(make_vector(gap(0), gap(1)));
}
template <class T>
inline T distance(const rectangle<T>& r, const circle<T>& c) {
    return distance(closest_point_on_rectangle(r, make_point(c)), c);
}
template <class T>
inline T distance(const circle<T>& a, const circle<T>& b) {
    // Circles that overlap, or lie in one another, give a negative difference, which is raised to
    // 0. Radii 1 and 2 with centres 5 apart leave a distance of 2.
    return max(T(0), distance(make_point(a), make_point(b)) - (a.radius + b.radius));
}
template <class T>
inline T distance(const sphere<T, 3>& a, const sphere<T, 3>& b) {
    return max(T(0), distance(make_point(a), make_point(b)) - (a.radius + b.radius));
}

}  // namespace Kyexgeo
