// The operations of orientation.h, point_in.h, closest.h, point_on.h, intersect.h, clip.h and distance.h, and the curve
// tests of bezier.h.
#pragma once
#include "tests/exgeo/samples.h"

namespace Kyexgeo {

// These calls have one form that holds for all dimensions, so the list is instantiated for two,
// three and the higher ones alike. An operation that lacks a form in one of them belongs in a
// narrower list, or behind a constexpr test as at the end of this one.
template <class T, std::size_t D>  // in every dimension
void call_shared_predicate_names(const samples<T, D>& of) {
    const auto& [a, b, c, d, v, w, s, s2, l, l2, r, r2, t, t2, q, q2, many, list] = of;
    using P = pointnd<T, D>;
    const T x = 1;

    // Argument order differs between families: the closest_point functions take the shape first
    // and the point second, while the distance functions take the point first.
    is<P>(closest_point_on_segment(s, a));
    is<P>(closest_point_on_line(l, a));
    is<bool>(collinear(a, b, c));
    is<bool>(robust_collinear(a, b, c));
    is<bool>(point_on_segment(s, a, true));
    is<T>(distance_to_segment(a, s));
    is<T>(distance_to_line(a, l));
    is<T>(squared_distance_between_segments(s, s2));
    is<T>(distance_between_segments(s, s2));
    is<T>(distance_between_lines(l, l2));
    is<T>(coordinate_sum_distance(a, b));
    is<T>(coordinate_max_distance(a, b));
    is<T>(coordinate_min_distance(a, b));
    // The condition has to be constexpr: for D = 2 the branch is then dropped without being
    // instantiated, so these two forms need not exist there. In the plane, segments_intersect is
    // called without the extra scalar, and squared_distance_between_lines with eight coordinates,
    // in call_intersect_plane_names and call_distance_names.
    if constexpr (D > 2) {
        is<bool>(segments_intersect(s, s2, x));
        is<T>(squared_distance_between_lines(l, l2));
    }
}

// Holds the forms shared by two and three dimensions but not asked of higher ones. Most take whole
// objects, because the forms with loose coordinates need a different number of arguments in each
// dimension and so stand in the plane and space lists.
template <class T, std::size_t D>  // in two and three dimensions
void call_small_predicate_names(const samples<T, D>& of) {
    const auto& [a, b, c, d, v, w, s, s2, l, l2, r, r2, t, t2, q, q2, many, list] = of;
    using P = pointnd<T, D>;
    const T x = 1;
    // A quadratic curve takes three control points and a cubic one four. Both are built from the
    // sample points, and the two kinds go through the same calls, so an overload missing for one
    // of them shows up.
    const quadratic_bezier<T, D> arc{{{a, b, c}}};
    const cubic_bezier<T, D> wave{{{a, b, c, d}}};

    is<P>(closest_point_on_ray(r, a));
    is<P>(closest_point_on_triangle(t, a));

    is<bool>(collinear(a, b, c, x));
    is<bool>(robust_collinear(a, b, c, x));
    is<bool>(robust_collinear(l, a, x));
    // Two argument orders are in use for this name: three points with a flag, and a point followed
    // by a segment without one. The shared list adds a third, with the segment first and a flag
    // last.
    is<bool>(point_on_segment(a, b, c, true));
    is<bool>(point_on_segment(a, s));
    is<bool>(point_on_ray(a, r));
    is<bool>(lines_parallel(a, b, c, d, x));
    is<bool>(lines_parallel(s, s2, x));
    is<bool>(lines_parallel(l, l2, x));
    is<bool>(robust_lines_parallel(a, b, c, d, x));
    is<bool>(robust_lines_parallel(s, s2, x));
    is<bool>(robust_lines_parallel(l, l2, x));
    // This form mixes a line with a segment. Its perpendicular counterpart is called in
    // call_point_in_plane_names, for two dimensions alone.
    is<bool>(robust_lines_parallel(l, s, x));
    is<bool>(lines_perpendicular(a, b, c, d, x));
    is<bool>(lines_perpendicular(s, s2, x));
    is<bool>(lines_perpendicular(l, l2, x));
    is<bool>(robust_lines_perpendicular(a, b, c, d, x));
    is<bool>(robust_lines_perpendicular(s, s2, x));
    is<bool>(robust_lines_perpendicular(l, l2, x));

    is<bool>(rays_intersect(r, r2));
    is<bool>(ray_segment_intersect(r, s));
    is<bool>(ray_triangle_intersect(r, t));
    // The 3 is passed as an int beside arguments of type T. If that parameter were deduced as T as
    // well, the two would conflict and the call would not compile.
    is<bool>(point_on_bezier(a, arc, 3, x));
    is<bool>(point_on_bezier(a, wave, 3, x));
    is<bool>(segment_bezier_intersect(s, arc, 3));
    is<bool>(segment_bezier_intersect(s, wave, 3));
    is<bool>(line_bezier_intersect(l, arc, 3));
    is<bool>(line_bezier_intersect(l, wave, 3));

    is<T>(squared_distance_between_points(a, b));
    is<T>(distance_between_points(a, b));
    is<T>(segment_length(s));
    is<T>(segment_squared_length(s));
    is<T>(coordinate_sum_distance(s));
    is<T>(coordinate_max_distance(s));
    is<T>(coordinate_min_distance(s));
    // Of the three coordinate distances, the sum is the one that also has a form for a point and a
    // ray.
    is<T>(coordinate_sum_distance(a, r));
    is<T>(distance(a, s));
    is<T>(distance(a, r));
    is<T>(squared_distance(a, r));
    is<T>(distance(s, t));
    is<T>(squared_distance(s, t));
}

// Both sample sets come in together because the same names serve the plane and space, told apart
// by the arguments: three points of two coordinates make six scalars, four points of three make
// twelve. The orientation and circumcircle tests have to give int, the determinants T.
template <class T>
void call_orientation_names(const samples<T, 2>& flat, const samples<T, 3>& solid) {
    const T x = 1;
    {
        // The inner block ends the life of these names, so that the same ones can be bound to the
        // solid samples further down. Without it the second binding would be a redefinition.
        const auto& [a, b, c, d, v, w, s, s2, l, l2, r, r2, t, t2, q, q2, many, list] = flat;
        is<int>(orientation(x, x, x, x, x, x));
        is<int>(orientation(a, b, x, x));
        is<int>(orientation(a, b, c));
        is<int>(orientation(l, a));
        is<int>(orientation(s, a));
        // In the plane a triangle already holds the three points needed. In space orientation
        // takes four, so there the triangle comes with a point.
        is<int>(orientation(t));
        is<int>(robust_orientation(x, x, x, x, x, x));
        is<T>(orientation_determinant(x, x, x, x, x, x));
        is<T>(orientation_determinant(a, b, x, x));
        is<T>(orientation_determinant(a, b, c));
        is<T>(orientation_determinant(s, a));
        // Eight scalars are four points of the plane: three for the circle and one to test. The
        // sphere below needs four and one, so 5 * 3 = 15 scalars.
        is<int>(in_circumcircle(x, x, x, x, x, x, x, x));
        is<int>(in_circumcircle(a, b, c, d));
        is<int>(in_circumcircle(t, a));
        is<bool>(point_outside_circumcircle(x, x, x, x, x, x, x, x));
        is<bool>(point_outside_circumcircle(a, b, c, d));
    }
    const auto& [a, b, c, d, v, w, s, s2, l, l2, r, r2, t, t2, q, q2, many, list] = solid;
    is<int>(orientation(x, x, x, x, x, x, x, x, x, x, x, x));
    is<int>(orientation(a, b, c, x, x, x));
    is<int>(orientation(a, b, c, d));
    is<int>(orientation(t, a));
    is<int>(robust_orientation(x, x, x, x, x, x, x, x, x, x, x, x));
    is<T>(orientation_determinant(x, x, x, x, x, x, x, x, x, x, x, x));
    is<T>(orientation_determinant(a, b, c, x, x, x));
    is<T>(orientation_determinant(a, b, c, d));
    is<T>(orientation_determinant(t, a));
    is<int>(in_circumsphere(x, x, x, x, x, x, x, x, x, x, x, x, x, x, x));
    is<int>(in_circumsphere(a, b, c, d, a));
    // The quadrilateral stands for four points here, so with a it makes up the five that the loose
    // form spells out.
    is<int>(in_circumsphere(q, a));
}

// An operation may come in up to four forms: all scalars, a point with scalars, scalars with a
// shape, and a point with a shape. The scalar count follows from the shape: the point takes 2,
// then a rectangle adds 4, a triangle 6, a quadrilateral 8 and a circle 3, giving 6, 8, 10 and 5.
template <class T>
void call_point_in_plane_names(const plane_samples<T>& of) {
    const T x = 1;
    const auto &a = of.a, &b = of.b, &c = of.c, &d = of.d;

    is<bool>(point_in_rectangle(x, x, x, x, x, x));
    is<bool>(point_in_rectangle(a, x, x, x, x));
    is<bool>(point_in_rectangle(x, x, of.box));
    is<bool>(point_in_rectangle(a, of.box));
    // The rectangle may also be given by two points, or by a segment in their place.
    is<bool>(point_in_rectangle(a, b, c));
    is<bool>(point_in_rectangle(a, of.s));
    is<bool>(point_in_triangle(x, x, x, x, x, x, x, x));
    is<bool>(point_in_triangle(a, b, c, d));
    is<bool>(point_in_triangle(x, x, of.t));
    is<bool>(point_in_triangle(a, of.t));
    is<bool>(point_in_quadrilateral(x, x, x, x, x, x, x, x, x, x));
    is<bool>(point_in_quadrilateral(a, a, b, c, d));
    is<bool>(point_in_quadrilateral(x, x, of.q));
    is<bool>(point_in_quadrilateral(a, of.q));
    is<bool>(point_in_circle(x, x, x, x, x));
    is<bool>(point_in_circle(x, x, of.round));
    is<bool>(point_in_circle(a, of.round));

    is<bool>(collinear(x, x, x, x, x, x));
    // One scalar beyond the three points selects another overload: 6 arguments without it, 7 with
    // it. The space forms take 9 and 10, so the four counts never meet.
    is<bool>(collinear(x, x, x, x, x, x, x));
    is<bool>(robust_collinear(x, x, x, x, x, x));
    is<bool>(robust_collinear(x, x, x, x, x, x, x));
    // The flag has to be a bool literal. In this form it follows six coordinates, and in the next
    // one two points and two coordinates.
    is<bool>(point_on_segment(x, x, x, x, x, x, true));
    is<bool>(point_on_segment(a, b, x, x, true));
    is<bool>(point_on_ray(x, x, x, x, x, x));
    is<bool>(point_on_rectangle(x, x, x, x, x, x));
    is<bool>(point_on_rectangle(a, x, x, x, x));
    is<bool>(point_on_rectangle(x, x, of.box));
    is<bool>(point_on_rectangle(a, of.box));
    is<bool>(point_on_triangle(x, x, x, x, x, x, x, x));
    is<bool>(point_on_triangle(a, b, c, d));
    is<bool>(point_on_triangle(x, x, of.t));
    is<bool>(point_on_triangle(a, of.t));
    is<bool>(point_on_quadrilateral(x, x, x, x, x, x, x, x, x, x));
    is<bool>(point_on_quadrilateral(a, a, b, c, d));
    is<bool>(point_on_quadrilateral(x, x, of.q));
    is<bool>(point_on_quadrilateral(a, of.q));
    is<bool>(point_on_circle(x, x, x, x, x));
    is<bool>(point_on_circle(x, x, of.round));
    is<bool>(point_on_circle(a, of.round));
    // Nine scalars are four points and one more value, as the next form shows with a, b, c, d and
    // x.
    is<bool>(cocircular(x, x, x, x, x, x, x, x, x));
    is<bool>(cocircular(a, b, c, d, x));
    is<bool>(cocircular(of.t, a, x));
    is<bool>(cocircular(of.round, a, x));

    is<bool>(lines_parallel(x, x, x, x, x, x, x, x, x));
    is<bool>(robust_lines_parallel(x, x, x, x, x, x, x, x, x));
    is<bool>(lines_perpendicular(x, x, x, x, x, x, x, x, x));
    is<bool>(lines_perpendicular(of.l, of.s, x));
    is<bool>(robust_lines_perpendicular(x, x, x, x, x, x, x, x, x));
    is<bool>(robust_lines_perpendicular(of.l, of.s, x));
}

// A point takes three scalars here, so a box test has 3 + 6 = 9 and a sphere test 3 + 4 = 7. A new
// form whose count equals that of an existing plane form under the same name would clash with it,
// as loose scalars do not tell the dimension.
template <class T>
void call_point_in_space_names(const space_samples<T, 3>& of) {
    const T x = 1;
    const auto &a = of.a, &b = of.b, &c = of.c, &d = of.d;

    is<bool>(point_in_box(x, x, x, x, x, x, x, x, x));
    is<bool>(point_in_box(a, x, x, x, x, x, x));
    is<bool>(point_in_box(x, x, x, of.box));
    is<bool>(point_in_box(a, of.box));
    is<bool>(point_in_box(a, b, c));
    is<bool>(point_in_box(a, of.s));
    is<bool>(point_in_sphere(x, x, x, x, x, x, x));
    is<bool>(point_in_sphere(x, x, x, of.round));
    is<bool>(point_in_sphere(a, of.round));

    is<bool>(collinear(x, x, x, x, x, x, x, x, x));
    is<bool>(collinear(x, x, x, x, x, x, x, x, x, x));
    is<bool>(robust_collinear(x, x, x, x, x, x, x, x, x));
    is<bool>(robust_collinear(x, x, x, x, x, x, x, x, x, x));
    is<bool>(point_on_segment(x, x, x, x, x, x, x, x, x, true));
    is<bool>(point_on_ray(x, x, x, x, x, x, x, x, x));
    is<bool>(coplanar(a, b, c, d));
    is<bool>(coplanar(a, b, c, d, x));
    // The pairs are of one kind each: two rays, two segments, two lines, two triangles or two
    // quadrilaterals.
    is<bool>(coplanar(of.r, of.r2));
    is<bool>(coplanar(of.s, of.s2));
    is<bool>(coplanar(of.l, of.l2));
    is<bool>(coplanar(of.t, of.t2));
    is<bool>(coplanar(of.q, of.q2));

    // Thirteen scalars are four points of three coordinates and one value more; the plane form has
    // 4 * 2 + 1 = 9.
    is<bool>(lines_parallel(x, x, x, x, x, x, x, x, x, x, x, x, x));
    is<bool>(robust_lines_parallel(x, x, x, x, x, x, x, x, x, x, x, x, x));
    is<bool>(lines_perpendicular(x, x, x, x, x, x, x, x, x, x, x, x, x));
    is<bool>(robust_lines_perpendicular(x, x, x, x, x, x, x, x, x, x, x, x, x));
}

template <class T>
void call_closest_plane_names(const plane_samples<T>& of) {
    using P = point2d<T>;
    const T x = 1;
    // This scalar takes the trailing result positions, so unlike x it must not be const: a const
    // object cannot bind to a reference that is written through.
    T y = 0;
    const P& a = of.a;

    is<P>(closest_point_on_segment(x, x, x, x, x, x));
    // The six inputs are followed by two places for the result, and the returned type is not
    // checked. Passing y twice makes both coordinates land in one variable, which is fine as long
    // as nobody reads it.
    closest_point_on_segment(x, x, x, x, x, x, y, y);
    is<P>(closest_point_on_line(x, x, x, x, x, x));
    closest_point_on_line(x, x, x, x, x, x, y, y);
    is<P>(closest_point_on_ray(x, x, x, x, x, x));
    closest_point_on_ray(x, x, x, x, x, x, y, y);
    is<P>(closest_point_on_triangle(x, x, x, x, x, x, x, x));
    closest_point_on_triangle(x, x, x, x, x, x, x, x, y, y);
    // With a shape object the point follows it, here as two loose coordinates.
    is<P>(closest_point_on_triangle(of.t, x, x));
    is<P>(closest_point_on_quadrilateral(x, x, x, x, x, x, x, x, x, x));
    closest_point_on_quadrilateral(x, x, x, x, x, x, x, x, x, x, y, y);
    is<P>(closest_point_on_quadrilateral(of.q, a));
    is<P>(closest_point_on_rectangle(x, x, x, x, x, x));
    closest_point_on_rectangle(x, x, x, x, x, x, y, y);
    is<P>(closest_point_on_rectangle(of.box, x, x));
    is<P>(closest_point_on_rectangle(of.box, a));
    // Two names differ by one word, on and in, and take the same arguments; both are called so
    // that neither can go missing behind the other.
    is<P>(closest_point_in_rectangle(of.box, a));
    is<P>(closest_point_on_circle(of.round, a));
    is<P>(closest_point_on_circle(of.round, of.s));
    is<P>(closest_point_on_circle(of.round, of.round2));
}

// The counterpart for three dimensions: results need three places, so the segment form grows from
// 9 scalars to 12 and the triangle form from 12 to 15. The form of the sphere with a point is not
// here but in call_solid_predicate_names, which covers higher dimensions too.
template <class T>
void call_closest_space_names(const space_samples<T, 3>& of) {
    using P = point3d<T>;
    const T x = 1;
    T y = 0;

    is<P>(closest_point_on_segment(x, x, x, x, x, x, x, x, x));
    closest_point_on_segment(x, x, x, x, x, x, x, x, x, y, y, y);
    is<P>(closest_point_on_line(x, x, x, x, x, x, x, x, x));
    closest_point_on_line(x, x, x, x, x, x, x, x, x, y, y, y);
    is<P>(closest_point_on_ray(x, x, x, x, x, x, x, x, x));
    closest_point_on_ray(x, x, x, x, x, x, x, x, x, y, y, y);
    is<P>(closest_point_on_triangle(x, x, x, x, x, x, x, x, x, x, x, x));
    closest_point_on_triangle(x, x, x, x, x, x, x, x, x, x, x, x, y, y, y);
    is<P>(closest_point_on_triangle(of.t, x, x, x));
    // A box takes as many scalars as a segment does, two corners and the point, so these calls are
    // told apart by name and not by count.
    is<P>(closest_point_on_box(x, x, x, x, x, x, x, x, x));
    closest_point_on_box(x, x, x, x, x, x, x, x, x, y, y, y);
    is<P>(closest_point_on_box(of.box, x, x, x));
    is<P>(closest_point_on_sphere(of.round, of.s));
    is<P>(closest_point_on_sphere(of.round, of.round2));
}

template <class T>
void call_intersect_plane_names(const plane_samples<T>& of) {
    const T x = 1;
    T y = 0;
    point2d<T> p;
    // The cast picks out the samples part, as a structured binding needs all the members to belong
    // to one class. The box and the circle lie outside that part and are fetched from the full
    // object below.
    const auto& [a, b, c, d, v, w, s, s2, l, l2, r, r2, t, t2, q, q2, many, list] =
        static_cast<const samples<T, 2>&>(of);
    const auto &box = of.box, &box2 = of.box2;
    const auto &round = of.round, &round2 = of.round2;

    is<bool>(segments_intersect(x, x, x, x, x, x, x, x));
    is<bool>(segments_intersect(a, b, c, d));
    is<bool>(segments_intersect(s, s2));
    // The meeting point can be received as two scalars or as one point object. Both y and p are
    // therefore non-const, and later calls simply overwrite them.
    is<bool>(segments_intersect_with_point(x, x, x, x, x, x, x, x, y, y));
    is<bool>(segments_intersect_with_point(a, b, c, d, p));
    is<bool>(segments_intersect_with_point(s, s2, y, y));
    is<bool>(segments_intersect_with_point(s, s2, p));
    is<bool>(segments_straddle(x, x, x, x, x, x, x, x));
    is<bool>(segments_straddle(a, b, c, d));
    is<bool>(segments_straddle(s, s2));
    // The same pair goes to the vertical, horizontal and mixed tests, so the answers say nothing
    // about the geometry; what counts is that the calls compile and give bool.
    is<bool>(vertical_horizontal_segments_intersect(s, s2));
    is<bool>(vertical_segments_overlap(s, s2));
    is<bool>(horizontal_segments_overlap(s, s2));
    is<bool>(lines_intersect(x, x, x, x, x, x, x, x));
    is<bool>(lines_intersect(l, l2));
    is<bool>(rectangles_intersect(x, x, x, x, x, x, x, x));
    is<bool>(rectangles_intersect(box, box2));

    is<bool>(segment_rectangle_intersect(s, box));
    is<bool>(segment_triangle_intersect(s, t));
    is<bool>(segment_quadrilateral_intersect(s, q));
    is<bool>(segment_line_intersect(s, l));
    is<bool>(segment_circle_intersect(s, round));
    is<bool>(line_triangle_intersect(l, t));
    is<bool>(line_quadrilateral_intersect(l, q));
    is<bool>(line_circle_intersect(l, round));
    is<bool>(triangles_intersect(t, t2));
    is<bool>(triangle_circle_intersect(t, round));
    is<bool>(triangle_rectangle_intersect(t, box));
    is<bool>(rectangle_circle_intersect(box, round));
    is<bool>(circles_intersect(round, round2));
    is<bool>(ray_rectangle_intersect(r, box));
    is<bool>(ray_quadrilateral_intersect(r, q));
    is<bool>(ray_circle_intersect(r, round));
    is<bool>(ray_polygon_intersect(r, many));

    // The counts add up from both shapes, with the rectangle always taking 4: another rectangle
    // makes 8, a circle 3 + 4 = 7, a triangle 6 + 4 = 10, a segment 4 + 4 = 8 and a quadrilateral
    // 8 + 4 = 12.
    is<bool>(rectangle_within_rectangle(x, x, x, x, x, x, x, x));
    is<bool>(rectangle_within_rectangle(box, box2));
    is<bool>(circle_within_rectangle(x, x, x, x, x, x, x));
    is<bool>(circle_within_rectangle(round, box));
    is<bool>(triangle_within_rectangle(x, x, x, x, x, x, x, x, x, x));
    is<bool>(triangle_within_rectangle(t, box));
    is<bool>(segment_within_rectangle(x, x, x, x, x, x, x, x));
    is<bool>(segment_within_rectangle(s, box));
    is<bool>(quadrilateral_within_rectangle(x, x, x, x, x, x, x, x, x, x, x, x));
    is<bool>(quadrilateral_within_rectangle(q, box));
    is<bool>(polygon_within_rectangle(many, box));
    is<bool>(circle_within_circle(round, round2));
    is<bool>(segment_tangent_to_circle(s, round));

    // The curves are tested here against the closed shapes of the plane. Segments and lines
    // against curves have forms in three dimensions as well and are called in
    // call_small_predicate_names.
    const quadratic_bezier<T, 2> arc{{{a, b, c}}};
    const cubic_bezier<T, 2> wave{{{a, b, c, d}}};
    is<bool>(triangle_bezier_intersect(t, arc, 3));
    is<bool>(triangle_bezier_intersect(t, wave, 3));
    is<bool>(rectangle_bezier_intersect(box, arc, 3));
    is<bool>(rectangle_bezier_intersect(box, wave, 3));
    is<bool>(quadrilateral_bezier_intersect(q, arc, 3));
    is<bool>(quadrilateral_bezier_intersect(q, wave, 3));
    is<bool>(circle_bezier_intersect(round, arc, 3));
    is<bool>(circle_bezier_intersect(round, wave, 3));
}

template <class T>
void call_intersect_space_names(const space_samples<T, 3>& of) {
    const T x = 1;
    const auto& [a, b, c, d, v, w, s, s2, l, l2, r, r2, t, t2, q, q2, many, list] =
        static_cast<const samples<T, 3>&>(of);
    const auto &box = of.box, &box2 = of.box2;
    const auto &round = of.round, &round2 = of.round2;

    // Two segments in space are passed with an extra scalar, 4 * 3 + 1 = 13, whereas the plane
    // forms take none. The same holds for a segment with a line below. The form with two segment
    // objects is reached through call_shared_predicate_names.
    is<bool>(segments_intersect(x, x, x, x, x, x, x, x, x, x, x, x, x));
    is<bool>(segments_intersect(a, b, c, d, x));
    is<bool>(boxes_intersect(x, x, x, x, x, x, x, x, x, x, x, x));
    is<bool>(boxes_intersect(box, box2));
    is<bool>(segment_line_intersect(s, l, x));
    is<bool>(segment_box_intersect(s, box));
    is<bool>(segment_sphere_intersect(s, round));
    is<bool>(segment_plane_intersect(s, of.plane));
    is<bool>(line_sphere_intersect(l, round));
    is<bool>(box_sphere_intersect(box, round));
    is<bool>(spheres_intersect(round, round2));
    is<bool>(ray_box_intersect(r, box));
    is<bool>(ray_sphere_intersect(r, round));
    is<bool>(plane_normals_agree(of.plane, of.plane2));
    is<bool>(sphere_not_in_front_of_plane(of.plane, round));

    is<bool>(box_within_box(x, x, x, x, x, x, x, x, x, x, x, x));
    is<bool>(box_within_box(box, box2));
    // As in the plane, both shapes are spelled out, now with 6 scalars for the box: a sphere gives
    // 4 + 6 = 10, a triangle 9 + 6 = 15, a segment 6 + 6 = 12 and a quadrilateral 12 + 6 = 18.
    is<bool>(sphere_within_box(x, x, x, x, x, x, x, x, x, x));
    is<bool>(sphere_within_box(round, box));
    is<bool>(triangle_within_box(x, x, x, x, x, x, x, x, x, x, x, x, x, x, x));
    is<bool>(triangle_within_box(t, box));
    is<bool>(segment_within_box(x, x, x, x, x, x, x, x, x, x, x, x));
    is<bool>(segment_within_box(s, box));
    is<bool>(quadrilateral_within_box(x, x, x, x, x, x, x, x, x, x, x, x, x, x, x, x, x, x));
    is<bool>(quadrilateral_within_box(q, box));
    is<bool>(polygon_within_box(many, box));

    // The curves are built inside the calls, as no other call in this list uses them.
    is<bool>(sphere_bezier_intersect(round, quadratic_bezier<T, 3>{{{a, b, c}}}, 3));
    is<bool>(sphere_bezier_intersect(round, cubic_bezier<T, 3>{{{a, b, c, d}}}, 3));
}

template <class T>
void call_clip_names(const plane_samples<T>& flat, const space_samples<T, 3>& solid) {
    const T x = 1;
    T y = 0;
    // These locals receive the clipped shapes, so they cannot be const. The four segment calls
    // write to the same s in turn, and nothing reads it between them.
    segment<T, 2> s;
    rectangle<T> r;
    box<T, 3> b;

    is<int>(rectangle_region_code(flat.a, flat.box));
    is<bool>(clip_segment_to_rectangle(flat.s, flat.box, s));
    is<bool>(clip_segment_to_triangle(flat.s, flat.t, s));
    is<bool>(clip_segment_to_quadrilateral(flat.s, flat.q, s));
    is<bool>(clip_segment_to_circle(flat.s, flat.round, s));
    // Two rectangles of four scalars are followed by four places for the result, 12 arguments in
    // all. The box form has 6 + 6 + 6 = 18.
    is<bool>(clip_rectangle_to_rectangle(x, x, x, x, x, x, x, x, y, y, y, y));
    is<bool>(clip_rectangle_to_rectangle(flat.box, flat.box2, r));
    is<bool>(clip_box_to_box(x, x, x, x, x, x, x, x, x, x, x, x, y, y, y, y, y, y));
    is<bool>(clip_box_to_box(solid.box, solid.box2, b));
}

// Covers the distances that are not common to all dimensions, together with the loose forms of
// those that are. Both sample sets are needed because spheres and planes come from the solid one.
template <class T>
void call_distance_names(const plane_samples<T>& of, const space_samples<T, 3>& solid) {
    const T x = 1;
    const auto& [a, b, c, d, v, w, s, s2, l, l2, r, r2, t, t2, q, q2, many, list] =
        static_cast<const samples<T, 2>&>(of);
    const auto &box = of.box, &box2 = of.box2;
    const auto &round = of.round, &round2 = of.round2;

    is<T>(distance_to_segment(x, x, x, x, x, x));
    is<T>(distance_to_segment(x, x, x, x, x, x, x, x, x));
    is<T>(distance_to_line(x, x, x, x, x, x));
    is<T>(distance_to_line(x, x, x, x, x, x, x, x, x));
    is<T>(squared_distance_between_segments(x, x, x, x, x, x, x, x));
    is<T>(squared_distance_between_segments(x, x, x, x, x, x, x, x, x, x, x, x));
    is<T>(distance_between_segments(x, x, x, x, x, x, x, x));
    is<T>(distance_between_segments(x, x, x, x, x, x, x, x, x, x, x, x));
    is<T>(squared_distance_between_lines(x, x, x, x, x, x, x, x));
    is<T>(squared_distance_between_lines(x, x, x, x, x, x, x, x, x, x, x, x));
    is<T>(distance_between_lines(x, x, x, x, x, x, x, x));
    is<T>(distance_between_lines(x, x, x, x, x, x, x, x, x, x, x, x));
    is<T>(coordinate_sum_distance(x, x, x, x));
    is<T>(coordinate_sum_distance(x, x, x, x, x, x));
    is<T>(coordinate_max_distance(x, x, x, x));
    is<T>(coordinate_max_distance(x, x, x, x, x, x));
    is<T>(coordinate_min_distance(x, x, x, x));
    is<T>(coordinate_min_distance(x, x, x, x, x, x));

    // One name, distance, covers many pairs of shapes, so here the argument types choose the
    // overload. The pairs are called in one order only, such as a segment before a box.
    is<T>(distance(a, t));
    is<T>(distance(a, q));
    is<T>(distance(a, box));
    is<T>(distance(a, round));
    is<T>(squared_distance(a, t));
    is<T>(squared_distance(a, q));
    is<T>(distance_to_triangle(x, x, x, x, x, x, x, x));
    is<T>(distance_to_triangle(a, t));
    is<T>(distance_to_rectangle(x, x, x, x, x, x));
    is<T>(distance_to_rectangle(a, box));
    is<T>(distance(s, box));
    is<T>(distance(s, round));
    is<T>(distance(t, t2));
    is<T>(distance(t, box));
    is<T>(distance(t, round));
    is<T>(distance(box, box2));
    is<T>(distance(box, round));
    is<T>(distance(round, round2));

    is<T>(distance(solid.round, solid.round2));
    is<T>(signed_distance_to_plane(solid.a, solid.plane));
    is<T>(squared_distance_to_plane(solid.a, solid.plane));
}

// Lines and segments have names of their own for the parallel and perpendicular tests here, where
// the lower dimensions use the lines name for both. These tests also take no extra scalar, unlike
// the calls with line objects in call_small_predicate_names.
template <class T, std::size_t D>  // from four dimensions on
void call_large_predicate_names(const space_samples<T, D>& of) {
    is<bool>(lines_parallel(of.l, of.l2));
    is<bool>(segments_parallel(of.s, of.s2));
    is<bool>(lines_perpendicular(of.l, of.l2));
    is<bool>(segments_perpendicular(of.s, of.s2));
    is<bool>(lines_intersect(of.l, of.l2, T(1)));
    is<T>(squared_distance_to_segment(of.a, of.s));
    is<T>(squared_distance_to_line(of.a, of.l));
}

// Three dimensions and the higher ones share these forms, so the list runs once on the solid
// samples and again for each dimension of the lambda in call_predicate_names.
template <class T, std::size_t D>  // from three dimensions on
void call_solid_predicate_names(const space_samples<T, D>& of) {
    is<bool>(point_in_box(of.a, of.box));
    is<bool>(point_in_sphere(of.a, of.round));
    is<pointnd<T, D>>(closest_point_on_sphere(of.round, of.b));
    is<pointnd<T, D>>(closest_point_on_plane(of.plane, of.a));
    is<pointnd<T, D>>(closest_point_on_box(of.box, of.a));
}

// The samples are made once and read through const references by the lists, which keep their
// results in locals. The calls can therefore stand in any order. A new operation goes into the
// widest list whose dimensions all have it, so that no dimension is left out.
template <class T>
void call_predicate_names() {
    const plane_samples<T> flat;
    const space_samples<T, 3> solid;
    call_shared_predicate_names<T, 2>(flat);
    call_shared_predicate_names<T, 3>(solid);
    call_small_predicate_names<T, 2>(flat);
    call_small_predicate_names<T, 3>(solid);
    call_solid_predicate_names(solid);
    call_orientation_names<T>(flat, solid);
    call_point_in_plane_names(flat);
    call_point_in_space_names(solid);
    call_closest_plane_names(flat);
    call_closest_space_names(solid);
    call_intersect_plane_names(flat);
    call_intersect_space_names(solid);
    call_clip_names(flat, solid);
    call_distance_names(flat, solid);
    in_many_dimensions<T>([]<std::size_t D>(const space_samples<T, D>& of) {
        // The template arguments are given explicitly because this list is declared for samples,
        // while the object passed is a space_samples. The next two lists take space_samples itself
        // and deduce both arguments.
        call_shared_predicate_names<T, D>(of);
        call_solid_predicate_names(of);
        call_large_predicate_names(of);
    });
}

}  // namespace Kyexgeo
