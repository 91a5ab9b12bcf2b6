// Whether segments, lines, rays and shapes meet, overlap or lie in one another.
//
// Shapes count as filled, and touching counts as meeting. The tests are exact unless their comment says otherwise.
#pragma once
#include <algorithm>
#include <optional>

#include "exgeo/measure.h"

namespace Kyexgeo {

// ---- Two segments ---------------------------------------------------------------------------------------------------

// Where the lines of two plane segments cross: d / f of the way along the first, e / f along the second.
template <class T>
struct crossing {
    // The values are kept undivided, so f may be 0, which it is for parallel segments. Code that
    // divides by f must rule that out first, while is_part_of works without dividing.
    T d, e, f;
};
template <class T>
inline crossing<T> crossing_of(const segment<T, 2>& s, const segment<T, 2>& other) {
    // b runs backwards along the second segment, which fixes the signs of all three values. For
    // (0, 0) to (4, 0) and (1, -1) to (1, 3), a = (4, 0), b = (0, -4) and c = (-1, 1) give d = 4,
    // e = 4 and f = 16: both segments cross a quarter of the way along, at (1, 0).
    const vector2d<T> a = s[1] - s[0], b = other[0] - other[1], c = s[0] - other[0];
    return {b.y * c.x - b.x * c.y, a.x * c.y - a.y * c.x, a.y * b.x - a.x * b.y};
}
// Whether k / f lies in [0, 1] when k may miss by epsilon.
template <std::floating_point T>
inline bool is_part_of(const T& k, const T& f, const T& epsilon) {
    // Compares k with the range from 0 to f, whichever sign f has, instead of dividing. For f =
    // -16 and k = -4 the checks are 12 >= -epsilon and -4 <= epsilon, so k is part of the range.
    // For f = 0 only k within epsilon of 0 passes.
    return k - min(f, T(0)) >= -epsilon && k - max(f, T(0)) <= epsilon;
}
template <std::floating_point T>
inline bool ranges_meet(const T& a1, const T& a2, const T& b1, const T& b2) {
    // The two ends of each range may come in either order, and ranges that share just one end
    // meet.
    return min(b1, b2) <= max(a1, a2) && min(a1, a2) <= max(b1, b2);
}
// Whether the bounding boxes of the segments meet. This is a quick way to reject, and for
// collinear segments it is the test that decides.
template <class T>
inline bool bounds_meet(const segment<T, 2>& s, const segment<T, 2>& other) {
    return ranges_meet(s[0].x, s[1].x, other[0].x, other[1].x) && ranges_meet(s[0].y, s[1].y, other[0].y, other[1].y);
}

// Exact: ends that touch and collinear segments that overlap do intersect.
template <class T>
inline bool segments_intersect(const segment<T, 2>& s, const segment<T, 2>& other) {
    // This is more than a short cut. Collinear segments have d, e and f all 0 and pass the checks
    // below wherever they lie. From (0, 0) to (1, 0) and from (2, 0) to (3, 0), only the x ranges
    // show that they are apart.
    if (!bounds_meet(s, other)) return false;
    const auto [d, e, f] = crossing_of(s, other);
    // Both crossing places must lie within their own segment. For parallel segments on different
    // lines f is 0 but d and e are not, so they fail here.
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
    // The check on f rejects parallel segments, also those that overlap, before the division by f
    // below. ip is left untouched whenever the result is false.
    if (!is_part_of(d, f, epsilon) || !is_part_of(e, f, epsilon) || !not_equal(f, T(0))) return false;
    ip = point_at_ratio(s[0], s[1], d / f);
    return true;
}
template <class T>
inline bool segments_intersect_with_point(const segment<T, 2>& s, const segment<T, 2>& other, scalar<T>& ix,
                                          scalar<T>& iy) {
    // The local point keeps ix and iy unchanged when there is no crossing.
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

// From three dimensions on segments meet when they come within `fuzzy` of each other; in three that bounds the squared
// distance.
template <class T, std::size_t D>
inline bool gap_within(const approach<T, D>& nearest, const T& fuzzy) {
    // In three dimensions a caller with a length in mind must pass its square: fuzzy 0.01 accepts
    // segments up to 0.1 apart there, but in four dimensions only up to 0.01. The comparison adds
    // the usual tolerance.
    return less_than_or_equal(D == 3 ? nearest.squared_gap : sqrt(nearest.squared_gap), fuzzy);
}
template <class T, std::size_t D>
inline bool segments_intersect(const segment<T, D>& s, const segment<T, D>& other, const scalar<T>& fuzzy) {
    // The flag true keeps the nearest points within both segments; lines_intersect passes false
    // for lines without ends.
    return gap_within(closest_approach<true>(s, other), fuzzy);
}
template <class T>
inline bool segments_intersect(const point3d<T>& p1, const point3d<T>& p2, const point3d<T>& p3, const point3d<T>& p4,
                               const scalar<T>& fuzzy) {
    return segments_intersect(make_segment(p1, p2), make_segment(p3, p4), fuzzy);
}
template <std::floating_point T>
inline bool segments_intersect(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                               const T& x3, const T& y3, const T& z3, const T& x4, const T& y4, const T& z4,
                               const T& fuzzy) {
    return segments_intersect(make_segment(x1, y1, z1, x2, y2, z2), make_segment(x3, y3, z3, x4, y4, z4), fuzzy);
}

// Whether neither segment has both ends on one side of the other's line. Collinear segments pass wherever they lie.
template <class T>
inline bool segments_straddle(const segment<T, 2>& s, const segment<T, 2>& other) {
    // A product of two sides is negative when the ends lie on opposite sides and 0 when an end
    // lies on the line. From (0, 0) to (1, 0) and from (5, 0) to (6, 0) all sides are 0, so the
    // result is true although the segments are apart. Where a common point is needed,
    // segments_intersect is the one to call.
    return orientation(s, other[0]) * orientation(s, other[1]) <= 0 &&
           orientation(other, s[0]) * orientation(other, s[1]) <= 0;
}
template <class T>
inline bool segments_straddle(const point2d<T>& p1, const point2d<T>& p2, const point2d<T>& p3, const point2d<T>& p4) {
    return segments_straddle(make_segment(p1, p2), make_segment(p3, p4));
}
template <std::floating_point T>
inline bool segments_straddle(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3, const T& x4,
                              const T& y4) {
    return segments_straddle(make_segment(x1, y1, x2, y2), make_segment(x3, y3, x4, y4));
}

// Of segments parallel to the axes: v is read as vertical at v[0].x, h as horizontal at h[0].y.
template <class T>
inline bool vertical_horizontal_segments_intersect(const segment<T, 2>& v, const segment<T, 2>& h) {
    // A single value passed twice makes a range of no width, so each call asks whether a value
    // lies in a range. For v at x = 2 from y = 0 to 5 and h at y = 3 from x = 1 to 4 both hold.
    return ranges_meet(v[0].y, v[1].y, h[0].y, h[0].y) && ranges_meet(h[0].x, h[1].x, v[0].x, v[0].x);
}
// Both segments must really be vertical, since only slot 0 is read for x. The two x values are
// compared without tolerance, and touching ends count as overlap.
template <class T>
inline bool vertical_segments_overlap(const segment<T, 2>& a, const segment<T, 2>& b) {
    return a[0].x == b[0].x && ranges_meet(a[0].y, a[1].y, b[0].y, b[1].y);
}
// The same with the axes exchanged: y must be equal and is read from slot 0.
template <class T>
inline bool horizontal_segments_overlap(const segment<T, 2>& a, const segment<T, 2>& b) {
    return a[0].y == b[0].y && ranges_meet(a[0].x, a[1].x, b[0].x, b[1].x);
}

// ---- Two lines ------------------------------------------------------------------------------------------------------

// Within the tolerance and the rounding of the coordinates, without which parallel lines of a large drawing cross.
template <class T>
inline bool lines_cross(const line<T, 2>& a, const line<T, 2>& b) {
    // The cross product of the two directions is 0 for parallel lines and grows with their
    // lengths, so it has to be judged against the size of the numbers.
    const vector2d<T> u = a[1] - a[0], v = b[1] - b[0];
    T size = 0;
    for (const point2d<T>& p : {a[0], a[1], b[0], b[1]}) size = max3(size, abs(p.x), abs(p.y));
    // A coordinate may be off by about epsilon times its size, and the cross product multiplies
    // that error by the length of the other direction. With doubles near 1e6 and two directions of
    // length 1000 along an axis the allowance is about 1.8e-6, far above the starting default
    // tolerance of 1e-11.
    const T rounding = 4 * std::numeric_limits<T>::epsilon() * size * (abs(u.x) + abs(u.y) + abs(v.x) + abs(v.y));
    return not_equal(cross_product(u, v), T(0), T(default_epsilon) + rounding);
}
// Crossing lines, and two that are the same line.
template <class T>
inline bool lines_intersect(const line<T, 2>& a, const line<T, 2>& b) {
    // Lines that do not cross are parallel, so a single point of b on a is enough to show that
    // they are the same line.
    return lines_cross(a, b) || collinear(a[0], a[1], b[0]);
}
template <std::floating_point T>
inline bool lines_intersect(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3, const T& x4,
                            const T& y4) {
    return lines_intersect(make_line(x1, y1, x2, y2), make_line(x3, y3, x4, y4));
}
template <class T, std::size_t D>
requires(D > 3) inline bool lines_intersect(const line<T, D>& a, const line<T, D>& b, const scalar<T>& fuzzy) {
    // Here D is above 3, so gap_within compares the distance itself with fuzzy, not its square.
    return gap_within(closest_approach<false>(a, b), fuzzy);
}

// ---- Rectangles and boxes that overlap; corner 0 is the minimum -----------------------------------------------------

template <class T, std::size_t D, std::size_t N>
inline bool corners_overlap(const slots<T, D, N>& a, const slots<T, D, N>& b) {
    // Two ranges overlap when each starts no later than the other ends, and one axis on which they
    // do not is enough to keep the shapes apart. The negated form makes a coordinate that is not a
    // number end in false. Corners in the wrong order also fail: a range from 5 down to 0 does not
    // even overlap itself.
    for (std::size_t i = 0; i < D; ++i)
        if (!(a[0][i] <= b[1][i] && b[0][i] <= a[1][i])) return false;
    return true;
}
template <class T>
inline bool rectangles_intersect(const rectangle<T>& a, const rectangle<T>& b) {
    return corners_overlap(a, b);
}
template <std::floating_point T>
inline bool rectangles_intersect(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3,
                                 const T& x4, const T& y4) {
    return corners_overlap(make_rectangle(x1, y1, x2, y2), make_rectangle(x3, y3, x4, y4));
}
template <class T>
inline bool boxes_intersect(const box<T, 3>& a, const box<T, 3>& b) {
    return corners_overlap(a, b);
}
template <std::floating_point T>
inline bool boxes_intersect(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2, const T& x3,
                            const T& y3, const T& z3, const T& x4, const T& y4, const T& z4) {
    return corners_overlap(make_box(x1, y1, z1, x2, y2, z2), make_box(x3, y3, z3, x4, y4, z4));
}

// ---- Segments and lines against flat shapes -------------------------------------------------------------------------

// Whether the corners lie on both sides of the line or on it.
template <class T, std::size_t N>
inline bool line_meets_corners(const slots<T, 2, 2>& l, const slots<T, 2, N>& corners) {
    // The side of corner 0 is the reference. If it is 0 the line touches that corner; otherwise
    // one corner with another value, be it the opposite side or 0, proves a meeting. For the line
    // y = 0 and corners (0, 1), (2, 1) and (1, -1) the third one differs. A segment passed as l is
    // treated as an endless line.
    const int side = orientation(l, corners[0]);
    return side == 0 || std::any_of(corners.point + 1, corners.point + N,
                                    [&](const point2d<T>& p) { return orientation(l, p) != side; });
}

template <class T>
inline bool segment_line_intersect(const segment<T, 2>& s, const line<T, 2>& l) {
    // The ends of the segment serve as two corners, so the line meets the segment when they are
    // not both on one side.
    return line_meets_corners(l, s);
}
// Compares the segment with its own projection onto the line.
template <class T>
inline bool segment_line_intersect(const segment<T, 3>& s, const line<T, 3>& l, const scalar<T>& fuzzy) {
    // A point where the segment meets the line is its own projection, so the gap is then 0. fuzzy
    // bounds the squared gap, as in every test of this kind in three dimensions.
    return segments_intersect(s, projection_onto(l, s), fuzzy);
}

// Corner 0 of the rectangle is the minimum.
template <class T>
inline bool segment_rectangle_intersect(const segment<T, 2>& s, const rectangle<T>& r) {
    // Both parts are needed. For the rectangle from (0, 0) to (4, 4) and the segment from (3, 6)
    // to (6, 3) the bounding rectangles overlap, yet all corners lie on one side of the line x + y
    // = 9. The other way round, the line may cut the rectangle while the segment ends before it.
    return rectangles_intersect(r, segment_bounding_rectangle(s)) && line_meets_corners(s, make_quadrilateral(r));
}
template <class T>
inline bool segment_triangle_intersect(const segment<T, 2>& s, const triangle<T, 2>& t) {
    for (const segment<T, 2>& edge : edges(t))
        if (segments_intersect(s, edge)) return true;
    // No edge is met, so the segment lies wholly inside or wholly outside and its ends decide.
    return lies_in(s[0], t) || lies_in(s[1], t);
}
template <class T>
inline bool segment_quadrilateral_intersect(const segment<T, 2>& s, const quadrilateral<T, 2>& q) {
    // The quadrilateral is split along the diagonal from corner 0 to corner 2. That covers just
    // the shape itself when this diagonal runs inside it, as it does in every convex one with its
    // corners in order around the outline.
    return segment_triangle_intersect(s, make_triangle(q[0], q[1], q[2])) ||
           segment_triangle_intersect(s, make_triangle(q[0], q[2], q[3]));
}
template <class T>
inline bool line_triangle_intersect(const line<T, 2>& l, const triangle<T, 2>& t) {
    return line_meets_corners(l, t);
}
template <class T>
inline bool line_quadrilateral_intersect(const line<T, 2>& l, const quadrilateral<T, 2>& q) {
    return line_meets_corners(l, q);
}

// ---- Segments and lines against circles, spheres, boxes and planes --------------------------------------------------

template <class T>
inline bool segment_circle_intersect(const segment<T, 2>& s, const circle<T>& c) {
    // If any point of the segment is in the circle, the one closest to the centre is. A segment
    // wholly inside therefore counts too.
    return point_in_circle(closest_point_on_segment(s, make_point(c)), c);
}
template <class T>
inline bool segment_sphere_intersect(const segment<T, 3>& s, const sphere<T, 3>& sp) {
    return point_in_sphere(closest_point_on_segment(s, make_point(sp)), sp);
}
// Lines that touch a circle or sphere meet it within the tolerance. A line through two equal points meets everything.
template <class T, std::size_t D, class Round>
inline bool line_meets_round(const line<T, D>& l, const Round& c) {
    bool meets = false;
    // The callback ignores where the meeting is and only notes that there was one, so a touch and
    // a crossing give the same answer.
    at_each_meeting(l, c, [&](const T&, const pointnd<T, D>&) { meets = true; });
    return meets;
}
template <class T>
inline bool line_circle_intersect(const line<T, 2>& l, const circle<T>& c) {
    return line_meets_round(l, c);
}
template <class T>
inline bool line_sphere_intersect(const line<T, 3>& l, const sphere<T, 3>& s) {
    return line_meets_round(l, s);
}

// Looks for an axis that separates the two, within the tolerance where the axis is no side of the box. Slot 0 of the
// box is the minimum.
template <class T>
inline bool segment_box_intersect(const segment<T, 3>& s, const box<T, 3>& b) {
    // The box and the segment are both described by a middle and half extents. Slot 1 minus the
    // centre is negative on an axis whose corners are swapped, which would wrongly separate the
    // two, hence the need for the minimum in slot 0.
    const point3d<T> centre = (b[0] + b[1]) * T(0.5), middle = (s[0] + s[1]) * T(0.5);
    const vector3d<T> size = b[1] - centre, half = s[1] - middle, between = middle - centre;
    for (std::size_t i = 0; i < 3; ++i)
        if (abs(between[i]) > size[i] + abs(half[i])) return false;
    // Holds the distance of the middles along the three axes at right angles to the segment and to
    // one side of the box, scaled by the segment, so one cross product serves all three.
    const vector3d<T> apart = cross_product(between, half);
    for (std::size_t i = 0; i < 3; ++i) {
        const std::size_t j = (i + 1) % 3, k = (i + 2) % 3;
        const T slack = T(default_epsilon);
        // For a box of half size 1 around the origin and the segment from (3, 0, 0) to (0, 3, 0)
        // the box axes find no gap, but apart[2] is 4.5 and the limit 1.5 + 1.5 = 3, so they are
        // apart. The slack matters for a segment almost parallel to an axis, where both sides come
        // close to 0 and rounding could separate what touches.
        if (abs(apart[i]) > size[j] * (abs(half[k]) + slack) + size[k] * (abs(half[j]) + slack)) return false;
    }
    return true;
}
template <class T>
inline bool segment_plane_intersect(const segment<T, 3>& s, const plane<T, 3>& p) {
    // Heights within the tolerance become exactly 0 before they are multiplied. Otherwise heights
    // of 5e-12 and 1000 would give 5e-9, too much for a tolerance of 1e-11, although one end
    // touches the plane.
    const auto height = [&](const point3d<T>& q) {
        const T d = signed_distance_to_plane(q, p);
        return is_equal(d, T(0)) ? T(0) : d;
    };
    // The product is negative for ends on opposite sides and 0 when an end lies on the plane.
    return less_than_or_equal(height(s[0]) * height(s[1]), T(0));
}

// ---- Two shapes -----------------------------------------------------------------------------------------------------

// A corner may miss the other triangle by the tolerance.
template <class T>
inline bool triangles_intersect(const triangle<T, 2>& a, const triangle<T, 2>& b) {
    // Builds a test for one triangle that any_of can apply to the corners of the other. The inner
    // function refers to the triangle and does not copy it, so it must not outlive a and b.
    const auto touches = [](const triangle<T, 2>& t) {
        // distance_to_triangle stands in distance.h. The call depends on T and is looked up when
        // the template is instantiated, so it has to be declared by then.
        return [&t](const point2d<T>& p) { return is_equal(distance_to_triangle(p, t), T(0)); };
    };
    if (std::any_of(a.point, a.point + 3, touches(b)) || std::any_of(b.point, b.point + 3, touches(a))) return true;
    // Finds triangles that cross without a corner of either in the other, such as two that form a
    // star.
    for (const segment<T, 2>& edge : edges(a))
        if (segment_triangle_intersect(edge, b)) return true;
    return false;
}
// Corner 0 of the rectangle is the minimum.
template <class T>
inline bool triangle_rectangle_intersect(const triangle<T, 2>& t, const rectangle<T>& r) {
    for (const segment<T, 2>& edge : edges(t))
        if (segment_rectangle_intersect(edge, r)) return true;
    // Left is the case of a rectangle wholly inside the triangle, where no edge meets it. All its
    // corners are then inside, so one is enough.
    return lies_in(r[0], t);
}
template <class T>
inline bool triangle_circle_intersect(const triangle<T, 2>& t, const circle<T>& c) {
    // A centre inside the triangle is its own closest point, so a circle wholly within the
    // triangle counts as meeting it.
    return point_in_circle(closest_point_on_triangle(t, make_point(c)), c);
}
template <class T>
inline bool rectangle_circle_intersect(const rectangle<T>& r, const circle<T>& c) {
    return point_in_circle(closest_point_on_rectangle(r, make_point(c)), c);
}
template <class T>
inline bool circles_intersect(const circle<T>& a, const circle<T>& b) {
    // Comparing squares avoids the root and keeps touching exact for simple numbers: radii 1 and 2
    // with centres 3 apart give 9 >= 9. The radii must not be negative, since squaring would hide
    // the sign.
    return sqr(a.radius + b.radius) >= squared_distance(make_point(a), make_point(b));
}
template <class T>
inline bool spheres_intersect(const sphere<T, 3>& a, const sphere<T, 3>& b) {
    return sqr(a.radius + b.radius) >= squared_distance(make_point(a), make_point(b));
}
template <class T>
inline bool box_sphere_intersect(const box<T, 3>& b, const sphere<T, 3>& s) {
    return point_in_sphere(closest_point_on_box(b, make_point(s)), s);
}
template <class T>
inline bool plane_normals_agree(const plane<T, 3>& a, const plane<T, 3>& b) {
    // For normals of length 1 the dot product is 1 when they point the same way, 0 at a right
    // angle and -1 when opposed, so opposed normals do not agree. The constants of the planes are
    // not compared.
    return is_equal(dot_product(a.normal, b.normal), T(1));
}
// True for every sphere behind the plane, however far.
template <class T>
inline bool sphere_not_in_front_of_plane(const plane<T, 3>& p, const sphere<T, 3>& s) {
    // The signed distance is negative behind the plane and so below any radius. In front, a sphere
    // of radius 2 passes while its centre is at most 2 away, which includes touching.
    return less_than_or_equal(signed_distance_to_plane(make_point(s), p), s.radius);
}

// ---- Rays, within the tolerance; directions count as of unit length -------------------------------------------------

template <class T>
inline bool rays_intersect(const ray<T, 2>& a, const ray<T, 2>& b) {
    // Relies on ray_intersection_point giving a point that is not finite when the rays miss each
    // other.
    return std::isfinite(ray_intersection_point(a, b).x);
}
template <class T>
inline bool rays_intersect(const ray<T, 3>& a, const ray<T, 3>& b) {
    // Rays that do not lie in one plane cannot meet. Past this check, rays that are not parallel
    // lie on lines that cross.
    if (!coplanar(a, b)) return false;
    const vector3d<T> normal = cross_product(a.direction, b.direction);
    // Parallel rays, facing the same way or each other, share a point just when the origin of one
    // lies on the other.
    if (is_equal(dot_product(normal, normal), T(0))) return point_on_ray(b.origin, a) || point_on_ray(a.origin, b);
    const approach<T, 3> nearest = closest_approach<false>(make_line(a), make_line(b));
    // s and t are the places of the crossing along the two lines. Only their signs matter: a
    // negative one lies behind that ray's origin.
    return greater_than_or_equal(nearest.s, T(0)) && greater_than_or_equal(nearest.t, T(0));
}

template <class T>
inline bool ray_segment_intersect(const ray<T, 2>& r, const segment<T, 2>& s) {
    const vector2d<T> along = s[1] - s[0], w = s[0] - r.origin;
    const T d = cross_product(r.direction, along);
    // With a direction of unit length d is the sine of the angle times the segment length, so
    // scaling the tolerance by that length makes the test depend on the angle alone. A parallel
    // segment meets the ray if it starts on it or if it contains the origin.
    if (is_equal(d, T(0), T(default_epsilon) * vector_norm(along)))
        return point_on_ray(s[0], r) || point_on_segment(r.origin, s);
    // Solves origin + on_ray * direction = s[0] + on_segment * along. For the ray from (0, 0)
    // along (1, 0) and the segment from (3, -1) to (3, 1), d is 2, on_segment 1 / 2 and on_ray 6 /
    // 2 = 3, so they meet at (3, 0). The segment has two limits, the ray just one.
    const T on_segment = cross_product(w, r.direction) / d, on_ray = cross_product(w, along) / d;
    return greater_than_or_equal(on_segment, T(0)) && less_than_or_equal(on_segment, T(1)) &&
           greater_than_or_equal(on_ray, T(0));
}
// The segment against its own projection onto the ray.
template <class T>
inline bool ray_segment_intersect(const ray<T, 3>& r, const segment<T, 3>& s) {
    const segment<T, 3> projection = make_segment(closest_point_on_ray(r, s[0]), closest_point_on_ray(r, s[1]));
    // With fuzzy 0 the squared gap has to be 0 within the tolerance of the comparison.
    return segments_intersect(s, projection, T(0));
}

template <class T, class Shape>
inline bool ray_meets_edges(const ray<T, 2>& r, const Shape& shape) {
    // Testing the edges is enough for a filled shape: a ray has no far end, so one that starts
    // inside must leave through an edge.
    for (const segment<T, 2>& edge : edges(shape))
        if (ray_segment_intersect(r, edge)) return true;
    return false;
}
template <class T>
inline bool ray_rectangle_intersect(const ray<T, 2>& r, const rectangle<T>& q) {
    return ray_meets_edges(r, q);
}
template <class T>
inline bool ray_triangle_intersect(const ray<T, 2>& r, const triangle<T, 2>& t) {
    return ray_meets_edges(r, t);
}
template <class T>
inline bool ray_quadrilateral_intersect(const ray<T, 2>& r, const quadrilateral<T, 2>& q) {
    return ray_meets_edges(r, q);
}
// False under 3 vertices.
template <class T>
inline bool ray_polygon_intersect(const ray<T, 2>& r, const polygon<T, 2>& p) {
    if (p.size() < 3) return false;
    // The last edge returns to vertex 0, so the outline is closed and the caller must not repeat
    // the first vertex.
    for (std::size_t i = 0; i < p.size(); ++i)
        if (ray_segment_intersect(r, polygon_edge(p, i))) return true;
    return false;
}

// Keeps the stretch of the ray that lies between the two corners on every axis.
template <class T>
inline bool ray_box_intersect(const ray<T, 3>& r, const box<T, 3>& b) {
    // Starting at 0 leaves out what lies behind the origin. Each axis can only narrow the stretch
    // from `from` to `to`, and the order of the axes does not matter.
    T from = 0, to = infinity<T>();
    for (std::size_t i = 0; i < 3; ++i) {
        // Distances from the origin to the two faces on this axis. Sorting them here lets the
        // corners of the box come in any order.
        const T low = min(b[0][i], b[1][i]) - r.origin[i], high = max(b[0][i], b[1][i]) - r.origin[i];
        const T d = r.direction[i];
        if (std::isnan(d)) return false;
        // A ray that runs along the faces never reaches them, and an origin on a face would give 0
        // / 0 below. So the axis either rules the box out at once or sets no limit.
        if (d == 0) {
            if (low > 0 || high < 0) return false;
        } else {
            // A negative direction reaches the high face first, hence the minimum for entering and
            // the maximum for leaving.
            from = max(from, min(low / d, high / d));
            to = min(to, max(low / d, high / d));
        }
    }
    // For a box from (1, -1, -1) to (3, 1, 1) and a ray from the origin along (1, 0, 0) the
    // stretch is 1 to 3. Along (-1, 0, 0) it would run from 0 to -1, which is empty, so the box
    // behind the ray is missed.
    return less_than_or_equal(from, to);
}

// The distance from the origin to the triangle, in lengths of the direction; nothing when the ray misses it.
template <class T>
inline std::optional<T> way_to_triangle(const point3d<T>& origin, const vector3d<T>& direction,
                                        const triangle<T, 3>& t) {
    // Solves origin + way * direction = t[0] + u * e1 + v * e2 by cross and dot products. For the
    // triangle (0, 0, 0), (4, 0, 0), (0, 4, 0), the origin (1, 1, 2) and the direction (0, 0, -1),
    // det is 16, u and v are both 4 / 16 and way is 32 / 16 = 2.
    const vector3d<T> e1 = t[1] - t[0], e2 = t[2] - t[0], w = origin - t[0];
    const vector3d<T> p = cross_product(direction, e2), q = cross_product(w, e1);
    const T det = dot_product(e1, p);
    // det is 0 when the direction runs parallel to the triangle, or when the triangle or the
    // direction has no extent. A ray that lies in the plane of the triangle therefore counts as a
    // miss. Either sign of det is accepted, so both faces can be hit.
    if (is_equal(det, T(0))) return {};
    const T u = dot_product(w, p) / det, v = dot_product(direction, q) / det, way = dot_product(e2, q) / det;
    // u and v must not be negative and must add up to at most 1, or the point lies outside an
    // edge. The tolerance applies to the way alone, so a start on the triangle counts.
    if (u >= 0 && v >= 0 && u + v <= 1 && greater_than_or_equal(way, T(0))) return way;
    return {};
}
template <class T>
inline bool ray_triangle_intersect(const ray<T, 3>& r, const triangle<T, 3>& t) {
    return way_to_triangle(r.origin, r.direction, t).has_value();
}

template <class T, std::size_t D, class Round>
inline bool ray_meets_round(const ray<T, D>& r, const Round& c) {
    const vectornd<T, D> w = r.origin - make_point(c);
    // outside is negative when the origin lies within the shape, and away is negative when the ray
    // heads towards the centre.
    const T outside = dot_product(w, w) - sqr(c.radius), away = dot_product(w, r.direction);
    if (less_than_or_equal(outside, T(0))) return true;
    // A point t along the ray is on the rim when t * t + 2 * away * t + outside = 0, which has a
    // solution when away squared reaches outside. This needs a unit direction. With w = (-5, 0),
    // radius 2 and direction (1, 0) it is 25 against 21, a meeting; with w = (-5, 3) it is 25
    // against 30, a miss.
    return !greater_than_or_equal(away, T(0)) && greater_than_or_equal(sqr(away), outside);
}
template <class T>
inline bool ray_circle_intersect(const ray<T, 2>& r, const circle<T>& c) {
    return ray_meets_round(r, c);
}
template <class T>
inline bool ray_sphere_intersect(const ray<T, 3>& r, const sphere<T, 3>& s) {
    return ray_meets_round(r, s);
}

// ---- One shape within another ---------------------------------------------------------------------------------------

// Whether all points lie in the container, whose corners may be given in either order, the same on every axis. No point
// at all lies in every container.
template <class T, class Points>
inline bool all_within(const Points& points, const rectangle<T>& container) {
    // Works on a plain array of corners as well as on a polygon. Since the container is convex, a
    // shape with straight sides lies in it as soon as its corners do, so the functions below test
    // nothing else.
    return std::all_of(std::begin(points), std::end(points),
                       [&](const point2d<T>& p) { return point_in_rectangle(p, container); });
}
template <class T, class Points>
inline bool all_within(const Points& points, const box<T, 3>& container) {
    return std::all_of(std::begin(points), std::end(points),
                       [&](const point3d<T>& p) { return point_in_box(p, container); });
}

template <class T>
inline bool rectangle_within_rectangle(const rectangle<T>& inner, const rectangle<T>& container) {
    // Two opposite corners hold the extremes on both axes, so the other two corners need no test.
    return all_within(inner.point, container);
}
template <std::floating_point T>
inline bool rectangle_within_rectangle(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3,
                                       const T& x4, const T& y4) {
    return rectangle_within_rectangle(make_rectangle(x1, y1, x2, y2), make_rectangle(x3, y3, x4, y4));
}
template <class T>
inline bool segment_within_rectangle(const segment<T, 2>& inner, const rectangle<T>& container) {
    return all_within(inner.point, container);
}
template <std::floating_point T>
inline bool segment_within_rectangle(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3,
                                     const T& x4, const T& y4) {
    return segment_within_rectangle(make_segment(x1, y1, x2, y2), make_rectangle(x3, y3, x4, y4));
}
template <class T>
inline bool triangle_within_rectangle(const triangle<T, 2>& inner, const rectangle<T>& container) {
    return all_within(inner.point, container);
}
template <std::floating_point T>
inline bool triangle_within_rectangle(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3,
                                      const T& x4, const T& y4, const T& x5, const T& y5) {
    return triangle_within_rectangle(make_triangle(x1, y1, x2, y2, x3, y3), make_rectangle(x4, y4, x5, y5));
}
template <class T>
inline bool quadrilateral_within_rectangle(const quadrilateral<T, 2>& inner, const rectangle<T>& container) {
    return all_within(inner.point, container);
}
template <std::floating_point T>
inline bool quadrilateral_within_rectangle(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3,
                                           const T& x4, const T& y4, const T& x5, const T& y5, const T& x6,
                                           const T& y6) {
    return quadrilateral_within_rectangle(make_quadrilateral(x1, y1, x2, y2, x3, y3, x4, y4),
                                          make_rectangle(x5, y5, x6, y6));
}
template <class T>
inline bool polygon_within_rectangle(const polygon<T, 2>& inner, const rectangle<T>& container) {
    return all_within(inner, container);
}
template <class T>
inline bool circle_within_rectangle(const circle<T>& inner, const rectangle<T>& container) {
    // A circle reaches as far on each axis as its bounding rectangle, so the one fits exactly when
    // the other does.
    return rectangle_within_rectangle(circle_bounding_rectangle(inner), container);
}
template <std::floating_point T>
inline bool circle_within_rectangle(const T& x, const T& y, const T& radius, const T& x1, const T& y1, const T& x2,
                                    const T& y2) {
    return circle_within_rectangle(make_circle(x, y, radius), make_rectangle(x1, y1, x2, y2));
}

template <class T>
inline bool box_within_box(const box<T, 3>& inner, const box<T, 3>& container) {
    // The temporary segment carries the two opposite corners and lives until all_within has
    // returned.
    return all_within(make_segment(inner[0], inner[1]).point, container);
}
template <std::floating_point T>
inline bool box_within_box(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2, const T& x3,
                           const T& y3, const T& z3, const T& x4, const T& y4, const T& z4) {
    return box_within_box(make_box(x1, y1, z1, x2, y2, z2), make_box(x3, y3, z3, x4, y4, z4));
}
template <class T>
inline bool segment_within_box(const segment<T, 3>& inner, const box<T, 3>& container) {
    return all_within(inner.point, container);
}
template <std::floating_point T>
inline bool segment_within_box(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                               const T& x3, const T& y3, const T& z3, const T& x4, const T& y4, const T& z4) {
    return segment_within_box(make_segment(x1, y1, z1, x2, y2, z2), make_box(x3, y3, z3, x4, y4, z4));
}
template <class T>
inline bool triangle_within_box(const triangle<T, 3>& inner, const box<T, 3>& container) {
    return all_within(inner.point, container);
}
template <std::floating_point T>
inline bool triangle_within_box(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                const T& x3, const T& y3, const T& z3, const T& x4, const T& y4, const T& z4,
                                const T& x5, const T& y5, const T& z5) {
    return triangle_within_box(make_triangle(x1, y1, z1, x2, y2, z2, x3, y3, z3), make_box(x4, y4, z4, x5, y5, z5));
}
template <class T>
inline bool quadrilateral_within_box(const quadrilateral<T, 3>& inner, const box<T, 3>& container) {
    return all_within(inner.point, container);
}
template <std::floating_point T>
inline bool quadrilateral_within_box(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                     const T& x3, const T& y3, const T& z3, const T& x4, const T& y4, const T& z4,
                                     const T& x5, const T& y5, const T& z5, const T& x6, const T& y6, const T& z6) {
    return quadrilateral_within_box(make_quadrilateral(x1, y1, z1, x2, y2, z2, x3, y3, z3, x4, y4, z4),
                                    make_box(x5, y5, z5, x6, y6, z6));
}
template <class T>
inline bool polygon_within_box(const polygon<T, 3>& inner, const box<T, 3>& container) {
    return all_within(inner, container);
}
template <class T>
inline bool sphere_within_box(const sphere<T, 3>& inner, const box<T, 3>& container) {
    // The bounding box has the same extremes as the sphere on every axis, so testing its corners
    // is enough.
    return box_within_box(sphere_bounding_box(inner), container);
}
template <std::floating_point T>
inline bool sphere_within_box(const T& x, const T& y, const T& z, const T& radius, const T& x1, const T& y1,
                              const T& z1, const T& x2, const T& y2, const T& z2) {
    return sphere_within_box(make_sphere(x, y, z, radius), make_box(x1, y1, z1, x2, y2, z2));
}

// Within the tolerance.
template <class T>
inline bool circle_within_circle(const circle<T>& inner, const circle<T>& outer) {
    // The farthest point of the inner circle from the outer centre. Radius 1 around (3, 0) reaches
    // 4 and so just fits into radius 4 around the origin, touching from inside.
    const T reach = distance(make_point(inner), make_point(outer)) + inner.radius;
    return greater_than_or_equal(outer.radius - reach, T(0));
}

// Whether the segment touches the circle at a point between its ends. The tolerance bounds products of lengths.
template <class T>
inline bool segment_tangent_to_circle(const segment<T, 2>& s, const circle<T>& c) {
    const vector2d<T> along = s[1] - s[0], to_centre = make_point(c) - s[0];
    const T length2 = dot_product(along, along), foot = dot_product(to_centre, along);
    // The centre is |cross| / length away from the line; multiplying by length2 avoids both the
    // division and the root. For (0, 0) to (4, 0) and radius 2 around (1, 2) this is 4 * 16 - 8 *
    // 8 = 0, and foot 4 lies between 0 and 16, so it touches. With the centre at (6, 2) foot is
    // 24, past the end.
    return is_equal(sqr(c.radius) * length2 - sqr(cross_product(along, to_centre)), T(0)) &&
           greater_than_or_equal(foot, T(0)) && less_than_or_equal(foot, length2);
}

}  // namespace Kyexgeo
