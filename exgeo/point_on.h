// Whether points, lines and planes lie on, along or across one another.
//
// The plain tests bound an area or a product by the tolerance, so small figures pass more easily. The robust ones bound
// a distance. From four dimensions on all tests take the default tolerance.
#pragma once
#include <algorithm>

#include "exgeo/closest.h"

namespace Kyexgeo {

// ---- Parallel and perpendicular -------------------------------------------------------------------------------------

// By (u * v)^2 against u^2 * v^2, which for long vectors differ by their rounding alone.
template <class T, std::size_t D>
inline bool vectors_parallel(const vectornd<T, D>& u, const vectornd<T, D>& v) {
    // The left side is the product times the squared cosine of the angle between u and v, so the
    // two agree for the same and for opposite directions. For (1, 0, 0, 0) and (1, 1, 0, 0) it is
    // 1 against 2: not parallel. A zero vector makes both sides 0 and counts as parallel to
    // everything.
    const T product = dot_product(u, u) * dot_product(v, v);
    // This share grows with the product. When the product is near 1e20, neighbouring doubles are
    // 16384 apart, so a fixed tolerance alone would turn down parallel vectors for the last bit of
    // their rounding.
    const T rounding = 4 * D * std::numeric_limits<T>::epsilon() * product;
    return is_equal(sqr(dot_product(u, v)), product, T(default_epsilon) + rounding);
}

// The cross product is the area spanned by the two directions, so it depends on both lengths as
// well as on the angle. Directions (2, 0) and (3, 1) give 2 * 1 - 0 * 3 = 2. Opposite directions
// pass, and so does a pair whose two points coincide, for its direction is zero.
template <class T>
inline bool lines_parallel(const slots<T, 2, 2>& a, const slots<T, 2, 2>& b, const scalar<T>& epsilon) {
    return is_equal(cross_product(a[1] - a[0], b[1] - b[0]), T(0), epsilon);
}
// In space the cross product is a vector, which vanishes under the same conditions as the plane's
// single number, so it is held against the zero vector.
template <class T>
inline bool lines_parallel(const slots<T, 3, 2>& a, const slots<T, 3, 2>& b, const scalar<T>& epsilon) {
    return !not_equal(cross_product(a[1] - a[0], b[1] - b[0]), vector3d<T>{}, epsilon);
}
// There is no cross product to use here, so the dot products decide. Taking the differences as
// first minus second is harmless, because the sign is lost in the square.
template <class T, std::size_t D>
requires(D > 3) inline bool lines_parallel(const line<T, D>& a, const line<T, D>& b) {
    return vectors_parallel(a[0] - a[1], b[0] - b[1]);
}
template <class T, std::size_t D>
requires(D > 3) inline bool segments_parallel(const segment<T, D>& a, const segment<T, D>& b) {
    return vectors_parallel(a[0] - a[1], b[0] - b[1]);
}
template <class T, std::size_t D>
inline bool lines_parallel(const pointnd<T, D>& p1, const pointnd<T, D>& p2, const pointnd<T, D>& p3,
                           const pointnd<T, D>& p4, const scalar<T>& epsilon) {
    return lines_parallel(make_line(p1, p2), make_line(p3, p4), epsilon);
}
template <std::floating_point T>
inline bool lines_parallel(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3, const T& x4,
                           const T& y4, const scalar<T>& epsilon) {
    return lines_parallel(make_line(x1, y1, x2, y2), make_line(x3, y3, x4, y4), epsilon);
}
template <std::floating_point T>
inline bool lines_parallel(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2, const T& x3,
                           const T& y3, const T& z3, const T& x4, const T& y4, const T& z4, const scalar<T>& epsilon) {
    return lines_parallel(make_line(x1, y1, z1, x2, y2, z2), make_line(x3, y3, z3, x4, y4, z4), epsilon);
}

// The dot product is the product of both lengths and the cosine, so epsilon is not an angle: long
// lines need a larger one for the same deviation. Directions (4, 0) and (1, 5) give 4. A pair of
// equal points has a zero direction and counts as perpendicular to everything, just as it counts
// as parallel.
template <class T, std::size_t D>
inline bool lines_perpendicular(const slots<T, D, 2>& a, const slots<T, D, 2>& b, const scalar<T>& epsilon) {
    return is_equal(dot_product(a[0] - a[1], b[0] - b[1]), T(0), epsilon);
}
template <class T, std::size_t D>
requires(D > 3) inline bool lines_perpendicular(const line<T, D>& a, const line<T, D>& b) {
    // The third argument selects the overload for slots above, so this does not call itself.
    return lines_perpendicular(a, b, T(default_epsilon));
}
template <class T, std::size_t D>
requires(D > 3) inline bool segments_perpendicular(const segment<T, D>& a, const segment<T, D>& b) {
    return lines_perpendicular(a, b, T(default_epsilon));
}
template <class T, std::size_t D>
inline bool lines_perpendicular(const pointnd<T, D>& p1, const pointnd<T, D>& p2, const pointnd<T, D>& p3,
                                const pointnd<T, D>& p4, const scalar<T>& epsilon) {
    return lines_perpendicular(make_line(p1, p2), make_line(p3, p4), epsilon);
}
template <std::floating_point T>
inline bool lines_perpendicular(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3,
                                const T& x4, const T& y4, const scalar<T>& epsilon) {
    return lines_perpendicular(make_line(x1, y1, x2, y2), make_line(x3, y3, x4, y4), epsilon);
}
template <std::floating_point T>
inline bool lines_perpendicular(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                const T& x3, const T& y3, const T& z3, const T& x4, const T& y4, const T& z4,
                                const scalar<T>& epsilon) {
    return lines_perpendicular(make_line(x1, y1, z1, x2, y2, z2), make_line(x3, y3, z3, x4, y4, z4), epsilon);
}

// The robust tests drop both points of b onto the line of a. Parallel: the two ways down are the same vector;
// perpendicular: both arrive at one foot.
template <class T, std::size_t D>
inline bool robust_lines_parallel(const slots<T, D, 2>& a, const slots<T, D, 2>& b, const scalar<T>& epsilon) {
    // Both points of a are taken as a full line, also when a is a segment, so the feet of b may
    // lie beyond its ends.
    const line<T, D> l = make_line(a[0], a[1]);
    // With a on the x axis and b from (0, 1) to (5, 1), both ways are (0, 1) and their difference
    // is 0. With b ending at (5, 3) they are (0, 1) and (0, 3), which are 2 apart.
    const vectornd<T, D> down0 = b[0] - closest_point_on_line(l, b[0]), down1 = b[1] - closest_point_on_line(l, b[1]);
    // What is measured is how far b drifts away from a over its own length. It grows with the
    // length of b but not with that of a, so swapping the arguments can change the answer near the
    // limit.
    return is_equal(vector_norm(down0 - down1), T(0), epsilon);
}
template <class T, std::size_t D>
inline bool robust_lines_parallel(const pointnd<T, D>& p1, const pointnd<T, D>& p2, const pointnd<T, D>& p3,
                                  const pointnd<T, D>& p4, const scalar<T>& epsilon) {
    return robust_lines_parallel(make_line(p1, p2), make_line(p3, p4), epsilon);
}
template <std::floating_point T>
inline bool robust_lines_parallel(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3,
                                  const T& x4, const T& y4, const scalar<T>& epsilon) {
    return robust_lines_parallel(make_line(x1, y1, x2, y2), make_line(x3, y3, x4, y4), epsilon);
}
template <std::floating_point T>
inline bool robust_lines_parallel(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                  const T& x3, const T& y3, const T& z3, const T& x4, const T& y4, const T& z4,
                                  const scalar<T>& epsilon) {
    return robust_lines_parallel(make_line(x1, y1, z1, x2, y2, z2), make_line(x3, y3, z3, x4, y4, z4), epsilon);
}

template <class T, std::size_t D>
inline bool robust_lines_perpendicular(const slots<T, D, 2>& a, const slots<T, D, 2>& b, const scalar<T>& epsilon) {
    const line<T, D> l = make_line(a[0], a[1]);
    // The feet are as far apart as b is long in the direction of a. With a on the x axis, b from
    // (2, 1) to (2, 7) has both feet at (2, 0), while b from (2, 1) to (3, 7) has them 1 apart. A
    // short b passes more easily.
    return is_equal(distance(closest_point_on_line(l, b[0]), closest_point_on_line(l, b[1])), T(0), epsilon);
}
template <class T, std::size_t D>
inline bool robust_lines_perpendicular(const pointnd<T, D>& p1, const pointnd<T, D>& p2, const pointnd<T, D>& p3,
                                       const pointnd<T, D>& p4, const scalar<T>& epsilon) {
    return robust_lines_perpendicular(make_line(p1, p2), make_line(p3, p4), epsilon);
}
template <std::floating_point T>
inline bool robust_lines_perpendicular(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3,
                                       const T& x4, const T& y4, const scalar<T>& epsilon) {
    return robust_lines_perpendicular(make_line(x1, y1, x2, y2), make_line(x3, y3, x4, y4), epsilon);
}
template <std::floating_point T>
inline bool robust_lines_perpendicular(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                       const T& x3, const T& y3, const T& z3, const T& x4, const T& y4, const T& z4,
                                       const scalar<T>& epsilon) {
    return robust_lines_perpendicular(make_line(x1, y1, z1, x2, y2, z2), make_line(x3, y3, z3, x4, y4, z4), epsilon);
}

// ---- Three points on a line -----------------------------------------------------------------------------------------

template <class T>
inline bool collinear(const point2d<T>& p1, const point2d<T>& p2, const point2d<T>& p3,
                      const scalar<T>& epsilon = T(default_epsilon)) {
    // The product is twice the area of the triangle. The points (0, 0), (1, 1), (2, 2) give 1 * 2
    // - 1 * 2 = 0, and with (2, 3) as the third it is 1. If two of the points are equal the area
    // is 0, so they count as collinear.
    return is_equal(cross_product(p2 - p1, p3 - p1), T(0), epsilon);
}
// The tolerance bounds the square of the cross product's length, which passes far more than in the plane.
template <class T>
inline bool collinear(const point3d<T>& p1, const point3d<T>& p2, const point3d<T>& p3,
                      const scalar<T>& epsilon = T(default_epsilon)) {
    const vector3d<T> normal = cross_product(p2 - p1, p3 - p1);
    // Comparing the square saves a root, but changes what epsilon means: 0.0001 admits a cross
    // product up to about 0.01 long.
    return is_equal(dot_product(normal, normal), T(0), epsilon);
}
template <class T, std::size_t D>
requires(D > 3) inline bool collinear(const pointnd<T, D>& p1, const pointnd<T, D>& p2, const pointnd<T, D>& p3) {
    // Both vectors start at p1, so when p2 or p3 equals p1 one of them is zero and the answer is
    // true.
    return vectors_parallel(p2 - p1, p3 - p1);
}
template <std::floating_point T>
inline bool collinear(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3,
                      const scalar<T>& epsilon = T(default_epsilon)) {
    return collinear(make_point(x1, y1), make_point(x2, y2), make_point(x3, y3), epsilon);
}
template <std::floating_point T>
inline bool collinear(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2, const T& x3,
                      const T& y3, const T& z3, const scalar<T>& epsilon = T(default_epsilon)) {
    return collinear(make_point(x1, y1, z1), make_point(x2, y2, z2), make_point(x3, y3, z3), epsilon);
}

// By the distance of one point to the line of the other two, which are the ends of the longest side.
template <class T, std::size_t D>
requires(D <= 3) inline bool robust_collinear(const pointnd<T, D>& p1, const pointnd<T, D>& p2, const pointnd<T, D>& p3,
                                              const scalar<T>& epsilon = T(default_epsilon)) {
    // Squared lengths suffice to find the longest side. The height over that side is the smallest
    // of the three, and its ends fix the line best; two points close together would magnify their
    // rounding along the line.
    const T d12 = squared_distance(p1, p2), d23 = squared_distance(p2, p3), d31 = squared_distance(p3, p1);
    const auto is_near = [&](const pointnd<T, D>& p, const pointnd<T, D>& a, const pointnd<T, D>& b) {
        return is_equal(distance_to_line(p, make_line(a, b)), T(0), epsilon);
    };
    // For (0, 0), (0, 1), (10, 0) the squares are 1, 101 and 100, so the line runs through p2 and
    // p3 and the distance of p1, about 0.995, is compared with epsilon. Sides of equal length are
    // taken in the order 12, 23, 31.
    if (d12 >= d23 && d12 >= d31) return is_near(p3, p1, p2);
    return d23 >= d31 ? is_near(p1, p2, p3) : is_near(p2, p3, p1);
}
// By the squared distance of p3 to the line through p1 and p2.
template <class T, std::size_t D>
requires(D > 3) inline bool robust_collinear(const pointnd<T, D>& p1, const pointnd<T, D>& p2,
                                             const pointnd<T, D>& p3) {
    // Here the line is fixed by p1 and p2, whatever the longest side is, so the order of the
    // arguments matters. The tolerance applies to the square, which lets a distance up to its root
    // pass.
    return less_than_or_equal(squared_distance_to_line(p3, make_line(p1, p2)), T(0));
}
template <class T, std::size_t D>
inline bool robust_collinear(const line<T, D>& l, const pointnd<T, D>& p, const scalar<T>& epsilon) {
    // The points of the line are treated like any other two, so p may become an end of the longest
    // side. With the line through (0, 0) and (1, 0) and p = (100, 1), the distance measured is
    // that of (1, 0) to the line through the other two, about 0.01, although p lies 1 away from
    // the given line.
    return robust_collinear(l[0], l[1], p, epsilon);
}
template <std::floating_point T>
inline bool robust_collinear(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3,
                             const scalar<T>& epsilon = T(default_epsilon)) {
    return robust_collinear(make_point(x1, y1), make_point(x2, y2), make_point(x3, y3), epsilon);
}
template <std::floating_point T>
inline bool robust_collinear(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2, const T& x3,
                             const T& y3, const T& z3, const scalar<T>& epsilon = T(default_epsilon)) {
    return robust_collinear(make_point(x1, y1, z1), make_point(x2, y2, z2), make_point(x3, y3, z3), epsilon);
}

// ---- A point on a segment or a ray ----------------------------------------------------------------------------------

// Within the ranges of the ends, and on their line by the robust or the plain test. From four dimensions on the ranges
// are exact.
template <class T, std::size_t D>
inline bool point_on_segment(const segment<T, D>& s, const pointnd<T, D>& p, bool robust) {
    // A segment along an axis has no extent on the others. The slack keeps a point that is off by
    // rounding there from failing before its distance is looked at.
    const T slack = D > 3 ? T(0) : T(default_epsilon);
    // This check keeps the point between the ends, as the test after it knows only the endless
    // line: for the segment from (0, 0) to (4, 4), the point (5, 5) is on the line but 5 exceeds
    // 4. The ends may come in either order, hence min and max.
    for (std::size_t i = 0; i < D; ++i)
        if (!less_than_or_equal(min(s[0][i], s[1][i]), p[i], slack) ||
            !less_than_or_equal(p[i], max(s[0][i], s[1][i]), slack))
            return false;
    // Both run with the default tolerance. The robust test bounds the distance to the line, the
    // plain one the cross product, or its square in space, so the two can disagree on short or
    // very long segments.
    return robust ? robust_collinear(s[0], s[1], p) : collinear(s[0], s[1], p);
}
// With the point first there is no choice of test: it is the robust one, and the outline tests
// below rely on it.
template <class T, std::size_t D>
inline bool point_on_segment(const pointnd<T, D>& p, const segment<T, D>& s) {
    return point_on_segment(s, p, true);
}
template <class T, std::size_t D>
inline bool point_on_segment(const pointnd<T, D>& a, const pointnd<T, D>& b, const pointnd<T, D>& p, bool robust) {
    return point_on_segment(make_segment(a, b), p, robust);
}
template <class T>
inline bool point_on_segment(const point2d<T>& a, const point2d<T>& b, const scalar<T>& px, const scalar<T>& py,
                             bool robust) {
    return point_on_segment(make_segment(a, b), point2d<T>{px, py}, robust);
}
template <std::floating_point T>
inline bool point_on_segment(const T& x1, const T& y1, const T& x2, const T& y2, const T& px, const T& py,
                             bool robust) {
    return point_on_segment(make_segment(x1, y1, x2, y2), make_point(px, py), robust);
}
template <std::floating_point T>
inline bool point_on_segment(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2, const T& px,
                             const T& py, const T& pz, bool robust) {
    return point_on_segment(make_segment(x1, y1, z1, x2, y2, z2), make_point(px, py, pz), robust);
}

// The direction counts as of unit length. Behind the origin the tolerance does not help.
template <class T, std::size_t D>
inline bool point_on_ray(const pointnd<T, D>& p, const ray<T, D>& r) {
    // For a direction of unit length, t is how far along the ray the foot of p lies, and the next
    // line compares p with that foot. Other lengths fail: with origin (0, 0), direction (2, 0) and
    // p = (3, 0), t is 6 and the point compared is (12, 0).
    const T t = dot_product(r.direction, p - r.origin);
    return t >= 0 && is_equal(p, r.origin + r.direction * t);
}
template <std::floating_point T>
inline bool point_on_ray(const T& px, const T& py, const T& ox, const T& oy, const T& dx, const T& dy) {
    return point_on_ray(make_point(px, py), make_ray(ox, oy, dx, dy));
}
template <std::floating_point T>
inline bool point_on_ray(const T& px, const T& py, const T& pz, const T& ox, const T& oy, const T& oz, const T& dx,
                         const T& dy, const T& dz) {
    return point_on_ray(make_point(px, py, pz), make_ray(ox, oy, oz, dx, dy, dz));
}

// ---- A point on an outline ------------------------------------------------------------------------------------------

template <class T, std::size_t N>
inline bool point_on_edges(const point2d<T>& p, const slots<T, 2, N>& corners) {
    for (const segment<T, 2>& edge : edges(corners))
        if (point_on_segment(p, edge)) return true;
    return false;
}

template <class T>
inline bool point_on_triangle(const point2d<T>& p, const triangle<T, 2>& t) {
    return point_on_edges(p, t);
}
template <class T>
inline bool point_on_triangle(const point2d<T>& p, const point2d<T>& a, const point2d<T>& b, const point2d<T>& c) {
    return point_on_edges(p, make_triangle(a, b, c));
}
template <class T>
inline bool point_on_triangle(const scalar<T>& px, const scalar<T>& py, const triangle<T, 2>& t) {
    return point_on_edges(point2d<T>{px, py}, t);
}
template <std::floating_point T>
inline bool point_on_triangle(const T& px, const T& py, const T& x1, const T& y1, const T& x2, const T& y2, const T& x3,
                              const T& y3) {
    return point_on_edges(make_point(px, py), make_triangle(x1, y1, x2, y2, x3, y3));
}

template <class T>
inline bool point_on_quadrilateral(const point2d<T>& p, const quadrilateral<T, 2>& q) {
    return point_on_edges(p, q);
}
template <class T>
inline bool point_on_quadrilateral(const point2d<T>& p, const point2d<T>& q1, const point2d<T>& q2,
                                   const point2d<T>& q3, const point2d<T>& q4) {
    return point_on_edges(p, make_quadrilateral(q1, q2, q3, q4));
}
template <class T>
inline bool point_on_quadrilateral(const scalar<T>& px, const scalar<T>& py, const quadrilateral<T, 2>& q) {
    return point_on_edges(point2d<T>{px, py}, q);
}
template <std::floating_point T>
inline bool point_on_quadrilateral(const T& px, const T& py, const T& x1, const T& y1, const T& x2, const T& y2,
                                   const T& x3, const T& y3, const T& x4, const T& y4) {
    return point_on_edges(make_point(px, py), make_quadrilateral(x1, y1, x2, y2, x3, y3, x4, y4));
}

// Exact. Corner 0 must be the minimum.
template <class T>
inline bool point_on_rectangle(const point2d<T>& p, const rectangle<T>& r) {
    // The range test is needed beside the equalities, since a side's coordinate alone describes an
    // endless line: for corners (0, 0) and (4, 2), the point (0, 9) shares x = 0 but lies above
    // the rectangle.
    return lies_between(p, r[0], r[1]) && (p.x == r[0].x || p.x == r[1].x || p.y == r[0].y || p.y == r[1].y);
}
template <class T>
inline bool point_on_rectangle(const scalar<T>& px, const scalar<T>& py, const rectangle<T>& r) {
    return point_on_rectangle(point2d<T>{px, py}, r);
}
template <class T>
inline bool point_on_rectangle(const point2d<T>& p, const scalar<T>& x1, const scalar<T>& y1, const scalar<T>& x2,
                               const scalar<T>& y2) {
    return point_on_rectangle(p, make_rectangle(point2d<T>{x1, y1}, point2d<T>{x2, y2}));
}
template <std::floating_point T>
inline bool point_on_rectangle(const T& px, const T& py, const T& x1, const T& y1, const T& x2, const T& y2) {
    return point_on_rectangle(make_point(px, py), make_rectangle(x1, y1, x2, y2));
}

// Exact; `cocircular` takes a tolerance.
template <class T>
inline bool point_on_circle(const point2d<T>& p, const circle<T>& c) {
    // Squares on both sides avoid the rounding of a root: (3, 4) is on the circle of radius 5
    // round the origin, as 9 + 16 = 25. Points computed with sines and cosines often miss by a
    // last bit and are then turned down.
    return squared_distance(p, make_point(c)) == sqr(c.radius);
}
template <class T>
inline bool point_on_circle(const scalar<T>& px, const scalar<T>& py, const circle<T>& c) {
    return point_on_circle(point2d<T>{px, py}, c);
}
template <std::floating_point T>
inline bool point_on_circle(const T& px, const T& py, const T& cx, const T& cy, const T& radius) {
    return point_on_circle(make_point(px, py), make_circle(cx, cy, radius));
}

// Compares lengths rather than squares, so epsilon is the width allowed on either side of the
// circle. For radius 5 round the origin, (3, 4.1) is about 5.08 away and needs an epsilon above
// 0.08.
template <class T>
inline bool cocircular(const circle<T>& c, const point2d<T>& p, const scalar<T>& epsilon) {
    return is_equal(distance(p, make_point(c)), c.radius, epsilon);
}
// The first three points define the circle and only the last is tested against it. Distinct points
// on one line have no such circle, so callers should rule them out beforehand.
template <class T>
inline bool cocircular(const point2d<T>& p1, const point2d<T>& p2, const point2d<T>& p3, const point2d<T>& p,
                       const scalar<T>& epsilon) {
    return cocircular(circumcircle(p1, p2, p3), p, epsilon);
}
template <class T>
inline bool cocircular(const triangle<T, 2>& t, const point2d<T>& p, const scalar<T>& epsilon) {
    return cocircular(t[0], t[1], t[2], p, epsilon);
}
template <std::floating_point T>
inline bool cocircular(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3, const T& px,
                       const T& py, const scalar<T>& epsilon) {
    return cocircular(make_triangle(x1, y1, x2, y2, x3, y3), make_point(px, py), epsilon);
}

// ---- In one plane ---------------------------------------------------------------------------------------------------

// Always true when the first three points lie on a line. The squared distance of p4 may miss by the tolerance.
template <class T>
inline bool coplanar(const point3d<T>& p1, const point3d<T>& p2, const point3d<T>& p3, const point3d<T>& p4,
                     const scalar<T>& epsilon = T(default_epsilon)) {
    // Points on one line fix no plane, and some plane through that line also holds p4, hence true.
    // Asking p1 == p2 first settles the case of three equal points, for which `robust_collinear`
    // would have to measure against a line without direction. This step uses the default
    // tolerance, not epsilon.
    if (p1 == p2 || robust_collinear(p1, p2, p3)) return true;
    // The distance is squared, so epsilon is squared too and stays a distance in the units of the
    // coordinates.
    return less_than_or_equal(squared_distance_to_plane(p4, make_plane(p1, p2, p3)), sqr(epsilon));
}
// Two lines in space share a plane when they are parallel or meet, which the four points decide.
// Where segments end plays no part, so segments that do not touch can still be coplanar.
template <class T>
inline bool coplanar(const slots<T, 3, 2>& a, const slots<T, 3, 2>& b) {
    return coplanar(a[0], a[1], b[0], b[1]);
}
// Each ray is replaced by its whole line, so it does not matter which way the rays point or
// whether they reach each other.
template <class T>
inline bool coplanar(const ray<T, 3>& a, const ray<T, 3>& b) {
    return coplanar(make_line(a), make_line(b));
}
// Triangles or quadrilaterals. The plane is that of the first one's corners 0, 1, 2, or of the second one's when these
// lie on a line.
template <class T, std::size_t N>
requires(N > 2) inline bool coplanar(const slots<T, 3, N>& a, const slots<T, 3, N>& b) {
    // Three corners on a line would make `coplanar` accept every point, so the plane must come
    // from the shape whose first corners do span one.
    const slots<T, 3, N>& base = robust_collinear(a[0], a[1], a[2]) ? b : a;
    const auto in_plane = [&](const point3d<T>& p) { return coplanar(base[0], base[1], base[2], p); };
    // Corners 0 to 2 of the base lie in the plane by construction. Its own corner 3, if it is a
    // quadrilateral, need not, which is why both shapes are checked in full.
    return std::all_of(a.point, a.point + N, in_plane) && std::all_of(b.point, b.point + N, in_plane);
}

}  // namespace Kyexgeo
