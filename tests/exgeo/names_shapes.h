// The operations of angle.h, point_at.h, centroid.h, circle.h, measure.h, polygon.h, degenerate.h, bezier.h, triangle.h
// and random.h.
#pragma once
#include "tests/exgeo/samples.h"

namespace Kyexgeo {

// Calls the library's shape functions on ready-made samples and hands returned values to is, along
// with the type they should have. No coordinate, length or area is compared with an expected
// number, so the calls pin down names, overloads and return types. call_shape_names is the way in:
// it builds one set of plane samples and one of space samples and passes them by const reference
// to the helpers, none of which uses another's result. Helpers with a D parameter serve several
// dimensions; the others are tied to the plane or to space by their parameter type.
template <class T, std::size_t D>
void call_shared_shape_names(const samples<T, D>& of) {
    // Structured bindings go by position, so this list has to name all 18 members of samples in
    // their order of declaration. A member added there stops this line from compiling, while
    // swapping two members of the same type would compile and silently exchange the shapes.
    const auto& [a, b, c, d, v, w, s, s2, l, l2, r, r2, t, t2, q, q2, many, list] = of;
    using P = pointnd<T, D>;
    using S = segment<T, D>;
    // Serves both as a ratio and as a distance in the two calls below. It is a T, so no argument
    // brings in a second number type.
    const T x = T(0.5);

    is<P>(point_at_ratio(a, b, x));
    is<P>(point_at_distance(a, b, x));

    is<T>(triangle_perimeter(t));
    is<T>(quadrilateral_perimeter(q));
    is<T>(polygon_perimeter(many));
    // All four projections are expected to give a segment, even that of a single point, so a
    // caller can treat the results alike.
    is<S>(project_point_onto_line(a, l));
    is<S>(project_triangle_onto_line(t, l));
    is<S>(project_quadrilateral_onto_line(q, l));
    is<S>(project_polygon_onto_line(many, l));

    is<P>(random_point_on_segment(s));
    is<P>(random_point_in_triangle(t));
    is<P>(random_point_in_quadrilateral(q));
    // The fill functions are given no count; the two points made here are all they learn about the
    // size. The same vector then serves all three calls.
    std::vector<P> points(2);
    fill_random_points_on_segment(s, points);
    fill_random_points_in_triangle(t, points);
    fill_random_points_in_quadrilateral(q, points);
}

// In two and three dimensions.
template <class T, std::size_t D, class Curve>
void call_curve_names(const Curve& curve, const pointnd<T, D>& p) {
    const T x = T(0.5);
    // The element type of the output vector picks the overload: plain points here, curve_point
    // records in the second vector. The other arguments of the two generate calls are the same.
    std::vector<pointnd<T, D>> points;
    std::vector<curve_point<T, D>> curve_points;
    generate_bezier_points(curve, 3, points);
    generate_bezier_points(curve, 3, curve_points);
    is<T>(bezier_curve_length(curve, 3));
    is<pointnd<T, D>>(closest_point_on_bezier(curve, p, 3));
    is<bool>(point_on_bezier(p, curve, 3, x));
}
// Covers the functions called for two and three dimensions but not for higher ones, which is why
// call_shape_names leaves it out of its in_many_dimensions step. Both curve degrees go on to
// call_curve_names.
template <class T, std::size_t D>
void call_small_shape_names(const samples<T, D>& of) {
    const auto& [a, b, c, d, v, w, s, s2, l, l2, r, r2, t, t2, q, q2, many, list] = of;
    using P = pointnd<T, D>;
    using L = line<T, D>;
    const T x = T(0.5);

    is<T>(vertex_angle(a, b, c));
    is<P>(point_on_segment_at(s, x));
    is<P>(point_on_ray_at(r, x));
    is<P>(midpoint(a, b));
    is<P>(midpoint(s));
    is<P>(triangle_centroid(t));
    is<T>(triangle_area(a, b, c));
    is<T>(triangle_area(t));
    is<T>(quadrilateral_area(q));
    is<T>(triangle_perimeter(a, b, c));
    is<bool>(is_convex_quadrilateral(q));

    // The shape's type selects the overload. Rectangle, circle and arc are checked in
    // call_plane_random_names, and the sphere in call_space_shape_names, because those types
    // belong to one kind of space.
    is<bool>(is_degenerate(s));
    is<bool>(is_degenerate(l));
    is<bool>(is_degenerate(t));
    is<bool>(is_degenerate(q));

    // A quadratic curve has three control points and a cubic one four, so just the cubic uses d.
    const quadratic_bezier<T, D> quadratic{{{a, b, c}}};
    const cubic_bezier<T, D> cubic{{{a, b, c, d}}};
    quadratic_coefficients<T, D> quadratic_form;
    cubic_coefficients<T, D> cubic_form;
    // The forms are declared without values, so they have to be calculated before bezier_point_at
    // reads them. That function also takes the first control point a, the constant term of the
    // curve's polynomial, which is its value at parameter 0.
    calculate_bezier_coefficients(quadratic, quadratic_form);
    calculate_bezier_coefficients(cubic, cubic_form);
    is<P>(bezier_point_at(a, quadratic_form, x));
    is<P>(bezier_point_at(a, cubic_form, x));
    // Curve is deduced as one whole type, so T and D come from the point a.
    call_curve_names(quadratic, a);
    call_curve_names(cubic, a);

    is<bool>(is_equilateral_triangle(t));
    is<bool>(is_isosceles_triangle(t));
    // One angle, three results: the same corners give a line, a segment or a ray depending on the
    // function, and the named types keep them apart.
    is<L>(angle_bisector_line(a, b, c));
    is<segment<T, D>>(angle_bisector_segment(a, b, c));
    is<ray<T, D>>(angle_bisector_ray(a, b, c));
    // A triangle has three medians, symmedians and excenters, so such functions take an index
    // beside the triangle; the external bisector takes two. Incenter, orthocenter and Euler line
    // are unique to a triangle and need none.
    is<L>(internal_bisector_line(t, 0));
    is<L>(external_bisector_line(t, 0, 1));
    is<L>(median_line(t, 0));
    is<L>(symmedian_line(t, 0));
    is<L>(cevian_line(t, d, 0));
    is<P>(anticomplementary_vertex(t, 0));
    is<L>(parallel_line(l, c));
    is<segment<T, D>>(parallel_segment(l, c));
    is<P>(incenter(a, b, c));
    is<P>(incenter(t));
    is<P>(orthocenter(t));
    is<P>(excenter(t, 0));
    is<L>(euler_line(t));
}

// Overloads here differ mainly in how a point is given: as an object or as loose numbers. The
// loose numbers are all 1, so the points they describe coincide and the resulting angles mean
// nothing; their type is what counts.
template <class T>
void call_angle_names(const plane_samples<T>& of) {
    // Declared as T because calls made of loose numbers have no shape to take the type from; a
    // literal 1 would be an int.
    const T x = 1;
    is<T>(normalize_angle(x));
    is<T>(horizontal_mirror_angle(x));
    is<T>(vertical_mirror_angle(x));
    is<int>(quadrant(x));
    is<int>(quadrant(x, x));
    is<int>(quadrant(of.a));
    // Six numbers are three points in the plane, nine are three points in space, so the argument
    // count alone decides the dimension.
    is<T>(vertex_angle(x, x, x, x, x, x));
    is<T>(vertex_angle(x, x, x, x, x, x, x, x, x));
    is<T>(oriented_vertex_angle(x, x, x, x, x, x, 1));
    is<T>(oriented_vertex_angle(of.a, of.b, of.c, 1));
    is<T>(cartesian_angle(x, x));
    is<T>(cartesian_angle(of.a));
    is<T>(cartesian_angle(x, x, x, x));
    is<T>(cartesian_angle(of.a, of.b));
    is<T>(robust_cartesian_angle(x, x));
    is<T>(robust_cartesian_angle(of.a));
    is<T>(robust_cartesian_angle(x, x, x, x));
    is<T>(robust_cartesian_angle(of.a, of.b));
}

template <class T>
void call_point_at_names(const plane_samples<T>& of) {
    using P = point2d<T>;
    const T x = 1;
    // Left without values because they are pure outputs. The calls with loose numbers write the
    // point here instead of returning it: two points and a ratio make five inputs, then u and v.
    T u, v;
    point_at_ratio(x, x, x, x, x, u, v);
    point_at_distance(x, x, x, x, x, u, v);
    is<P>(point_at_angle(of.a, x, x));
    point_at_angle(x, x, x, x, u, v);
    is<P>(point_east(of.a, x));
    is<P>(point_north_east(of.a, x));
    is<P>(point_north(of.a, x));
    is<P>(point_north_west(of.a, x));
    is<P>(point_west(of.a, x));
    is<P>(point_south_west(of.a, x));
    is<P>(point_south(of.a, x));
    is<P>(point_south_east(of.a, x));
    // The same eight directions again with the start point as two numbers, so three inputs come
    // before the two outputs.
    point_east(x, x, x, u, v);
    point_north_east(x, x, x, u, v);
    point_north(x, x, x, u, v);
    point_north_west(x, x, x, u, v);
    point_west(x, x, x, u, v);
    point_south_west(x, x, x, u, v);
    point_south(x, x, x, u, v);
    point_south_east(x, x, x, u, v);
}

template <class T>
void call_plane_centre_names(const plane_samples<T>& of) {
    using P = point2d<T>;
    // Every name needs its own ampersand; without it that name would be a copy. Separate
    // references are used because plane_samples has members beyond those of samples, such as box
    // and round.
    const auto &a = of.a, &b = of.b, &c = of.c, &d = of.d;
    const T x = 1;
    T u, v;
    midpoint(x, x, x, x, u, v);
    midpoint(of.s, u, v);
    segment_centroid(x, x, x, x, u, v);
    is<P>(segment_centroid(a, b));
    is<P>(segment_centroid(of.s));
    triangle_centroid(x, x, x, x, x, x, u, v);
    triangle_centroid(of.t, u, v);
    is<P>(triangle_centroid(a, b, c));
    quadrilateral_centroid(x, x, x, x, x, x, x, x, u, v);
    quadrilateral_centroid(of.q, u, v);
    is<P>(quadrilateral_centroid(a, b, c, d));
    is<P>(quadrilateral_centroid(of.q));
    rectangle_centroid(of.box, u, v);
    is<P>(rectangle_centroid(of.box));
    polygon_centroid(of.many, u, v);
    is<P>(polygon_centroid(of.many));

    circumcenter(x, x, x, x, x, x, u, v);
    is<P>(circumcenter(a, b, c));
    is<P>(circumcenter(of.t));
    is<circle<T>>(circumcircle(x, x, x, x, x, x));
    is<circle<T>>(circumcircle(a, b, c));
    is<circle<T>>(circumcircle(of.t));
    // A point outside a circle has two tangents, so the two points of contact come back through p
    // and q rather than as one return value.
    P p, q;
    circle_tangent_points(of.round, a, p, q);
}

template <class T>
void call_plane_measure_names(const plane_samples<T>& of) {
    using R = rectangle<T>;
    // Two opposite corners of a bounding rectangle, filled by the second group of calls, which
    // repeats the six shapes of the first group without a returned rectangle.
    T x1, y1, x2, y2;
    is<T>(rectangle_area(of.box));
    is<T>(circle_area(of.round));
    is<T>(polygon_area(of.many));
    is<T>(rectangle_perimeter(of.box));
    is<T>(circle_perimeter(of.round));
    is<R>(segment_bounding_rectangle(of.s));
    is<R>(triangle_bounding_rectangle(of.t));
    is<R>(rectangle_bounding_rectangle(of.box));
    is<R>(quadrilateral_bounding_rectangle(of.q));
    is<R>(circle_bounding_rectangle(of.round));
    is<R>(polygon_bounding_rectangle(of.many));
    segment_bounding_rectangle(of.s, x1, y1, x2, y2);
    triangle_bounding_rectangle(of.t, x1, y1, x2, y2);
    rectangle_bounding_rectangle(of.box, x1, y1, x2, y2);
    quadrilateral_bounding_rectangle(of.q, x1, y1, x2, y2);
    circle_bounding_rectangle(of.round, x1, y1, x2, y2);
    polygon_bounding_rectangle(of.many, x1, y1, x2, y2);
    is<R>(grow_rectangle_to_point(of.box, of.a));
    is<circle<T>>(grow_circle_to_point(of.round, of.a));
    is<segment<T, 2>>(project_rectangle_onto_line(of.box, of.l));
    is<segment<T, 2>>(project_circle_onto_line(of.round, of.l));
}

template <class T>
void call_polygon_names(const plane_samples<T>& of) {
    // Structured bindings cannot reach across a base class and the members added by a derived one,
    // so the samples part is taken out first. The cast makes a temporary copy, which the const
    // reference keeps alive to the end of the function.
    const auto& [a, b, c, d, v, w, s, s2, l, l2, r, r2, t, t2, q, q2, many, list] = static_cast<samples<T, 2>>(of);
    const T x = 1;
    is<bool>(point_in_convex_polygon(x, x, many));
    is<bool>(point_in_convex_polygon(a, many));
    is<bool>(point_on_polygon(x, x, many));
    is<bool>(point_on_polygon(a, many));
    is<bool>(point_in_polygon(x, x, many));
    is<bool>(point_in_polygon(a, many));
    is<bool>(point_in_polygon_winding(x, x, many));
    is<bool>(point_in_polygon_winding(a, many));
    is<bool>(is_convex_polygon(many));
    is<polygon<T, 2>>(remove_collinear_points(many));
    std::vector<point2d<T>> out;
    // Unlike the polygon overload above, which returns a new polygon, the list form writes into a
    // vector given by the caller.
    remove_collinear_points(list, out);
    is<bool>(vertex_has_orientation(0, many, 1));
    is<bool>(vertex_is_collinear(0, many));
    is<bool>(vertex_is_ear(0, many));
    is<triangle<T, 2>>(vertex_triangle(0, many));
    is<int>(polygon_orientation(many));

    is<point2d<T>>(point_set_sum(a, b));
    is<point2d<T>>(point_set_difference(a, b));
    // Both parameters are generic, so one body serves pairs of different shapes. The result is
    // expected to be a polygon even for two circles, whereas two points above give a point.
    const auto combine = [](const auto& first, const auto& second) {
        is<polygon<T, 2>>(point_set_sum(first, second));
        is<polygon<T, 2>>(point_set_difference(first, second));
    };
    combine(of.box, of.box2);
    combine(t, t2);
    combine(q, q2);
    combine(of.round, of.round2);
    // Triangle, quadrilateral, rectangle and circle make six mixed pairs. Each is passed in one
    // order, so a new overload for the reverse order needs its own line.
    combine(t, of.box);
    combine(t, q);
    combine(t, of.round);
    combine(q, of.round);
    combine(q, of.box);
    combine(of.box, of.round);
    combine(many, many);
}

template <class T>
void call_plane_triangle_names(const plane_samples<T>& of) {
    const auto &a = of.a, &b = of.b, &c = of.c;
    const T x = 1;
    T u, v;
    is<line<T, 2>>(angle_bisector_line(x, x, x, x, x, x));
    is<segment<T, 2>>(angle_bisector_segment(x, x, x, x, x, x));
    is<ray<T, 2>>(angle_bisector_ray(x, x, x, x, x, x));
    is<line<T, 2>>(perpendicular_bisector(x, x, x, x));
    is<line<T, 2>>(perpendicular_bisector(a, b));
    is<line<T, 2>>(perpendicular_bisector(of.s));
    is<line<T, 2>>(perpendicular_at_end(of.l));
    incenter(x, x, x, x, x, x, u, v);
    fermat_point(x, x, x, x, x, x, u, v);
    is<point2d<T>>(fermat_point(a, b, c));
    is<point2d<T>>(fermat_point(of.t));
    is<circle<T>>(incircle(x, x, x, x, x, x));
    is<circle<T>>(incircle(a, b, c));
    is<circle<T>>(incircle(of.t));
    is<circle<T>>(nine_point_circle(x, x, x, x, x, x));
    is<circle<T>>(nine_point_circle(a, b, c));
    is<circle<T>>(nine_point_circle(of.t));
    // Takes an index because a triangle has three excircles but one incircle and one nine-point
    // circle.
    is<circle<T>>(excircle(of.t, 0));
    is<point2d<T>>(feuerbach_point(of.t));
}

template <class T>
void call_plane_curve_names(const plane_samples<T>& of) {
    const quadratic_bezier<T, 2> quadratic{{{of.a, of.b, of.c}}};
    const cubic_bezier<T, 2> cubic{{{of.a, of.b, of.c, of.d}}};
    const T t = 1;
    T ax, bx, cx, ay, by, cy;
    // The order matters: the quadratic call fills four of the six numbers, and its point must be
    // taken before the cubic call below overwrites them. cx and cy have no value until then.
    calculate_bezier_coefficients(quadratic, ax, bx, ay, by);
    is<point2d<T>>(bezier_point_at(of.a, ax, bx, ay, by, t));
    calculate_bezier_coefficients(cubic, ax, bx, cx, ay, by, cy);
    is<point2d<T>>(bezier_point_at(of.a, ax, bx, cx, ay, by, cy, t));
    is<triangle<T, 2>>(bezier_control_triangle(quadratic));
    is<quadrilateral<T, 2>>(bezier_control_quadrilateral(cubic));
}

template <class T>
void call_plane_random_names(const plane_samples<T>& of) {
    // As bounds, x, x, y, y stand for the corners (0, 0) and (1, 1). Equal values would leave an
    // area of no size to draw from.
    const T x = 0, y = 1;
    is<T>(random_value(y));
    is<point2d<T>>(random_point(y, y));
    is<point2d<T>>(random_point_in_rectangle(of.box));
    std::vector<point2d<T>> points(2);
    fill_random_points_in_rectangle(x, x, y, y, points);
    fill_random_points_in_rectangle(of.box, points);
    fill_random_points_in_circle(of.round, points);
    segment<T, 2> s;
    rectangle<T> r;
    triangle<T, 2> t;
    quadrilateral<T, 2> q;
    circle<T> c;
    random_segment(x, x, y, y, s);
    random_rectangle(x, x, y, y, r);
    random_triangle(x, x, y, y, t);
    random_quadrilateral(x, x, y, y, q);
    random_circle(x, x, y, y, c);
    // Comes after the random calls because r and c receive their values there. The answer itself
    // is not compared, just its type.
    is<bool>(is_degenerate(r));
    is<bool>(is_degenerate(c));
    is<bool>(is_degenerate(circular_arc<T>{}));
}

template <class T>
void call_space_shape_names(const space_samples<T, 3>& of) {
    using B = box<T, 3>;
    const T x = 1;
    // Space needs three outputs per point and six per bounding box. point_at_ratio thus takes
    // seven inputs, two points of three numbers and the ratio, before u, v and w.
    T u, v, w, x1, y1, z1, x2, y2, z2;
    point_at_ratio(x, x, x, x, x, x, x, u, v, w);
    point_at_distance(x, x, x, x, x, x, x, u, v, w);
    midpoint(x, x, x, x, x, x, u, v, w);
    midpoint(of.s, u, v, w);
    triangle_centroid(x, x, x, x, x, x, x, x, x, u, v, w);
    triangle_centroid(of.t, u, v, w);
    box_centroid(of.box, u, v, w);
    is<point3d<T>>(box_centroid(of.box));
    incenter(x, x, x, x, x, x, x, x, x, u, v, w);

    is<B>(segment_bounding_box(of.s));
    is<B>(triangle_bounding_box(of.t));
    is<B>(box_bounding_box(of.box));
    is<B>(quadrilateral_bounding_box(of.q));
    is<B>(sphere_bounding_box(of.round));
    is<B>(polygon_bounding_box(of.many));
    segment_bounding_box(of.s, x1, y1, z1, x2, y2, z2);
    triangle_bounding_box(of.t, x1, y1, z1, x2, y2, z2);
    box_bounding_box(of.box, x1, y1, z1, x2, y2, z2);
    quadrilateral_bounding_box(of.q, x1, y1, z1, x2, y2, z2);
    sphere_bounding_box(of.round, x1, y1, z1, x2, y2, z2);
    polygon_bounding_box(of.many, x1, y1, z1, x2, y2, z2);
    is<B>(grow_box_to_point(of.box, of.a));
    is<sphere<T, 3>>(grow_sphere_to_point(of.round, of.a));
    is<bool>(is_degenerate(of.round));

    is<line<T, 3>>(angle_bisector_line(x, x, x, x, x, x, x, x, x));
    is<segment<T, 3>>(angle_bisector_segment(x, x, x, x, x, x, x, x, x));
    is<ray<T, 3>>(angle_bisector_ray(x, x, x, x, x, x, x, x, x));
    is<point3d<T>>(random_point(x, x, x));

    const quadratic_bezier<T, 3> quadratic{{{of.a, of.b, of.c}}};
    const cubic_bezier<T, 3> cubic{{{of.a, of.b, of.c, of.d}}};
    T ax, bx, cx, ay, by, cy, az, bz, cz;
    // Two coefficients for each of three axes make six numbers, and the cubic needs nine. As in
    // the plane, the point must be read before the cubic call reuses the variables.
    calculate_bezier_coefficients(quadratic, ax, bx, ay, by, az, bz);
    is<point3d<T>>(bezier_point_at(of.a, ax, bx, ay, by, az, bz, x));
    calculate_bezier_coefficients(cubic, ax, bx, cx, ay, by, cy, az, bz, cz);
    is<point3d<T>>(bezier_point_at(of.a, ax, bx, cx, ay, by, cy, az, bz, cz, x));
}

template <class T, std::size_t D>  // from three dimensions on
void call_box_and_sphere_names(const space_samples<T, D>& of) {
    is<segment<T, D>>(project_box_onto_line(of.box, of.l));
    is<segment<T, D>>(project_sphere_onto_line(of.round, of.l));
    is<pointnd<T, D>>(random_point_in_box(of.box));
    std::vector<pointnd<T, D>> points(2);
    fill_random_points_in_box(of.box, points);
}

template <class T>
void call_shape_names() {
    // A const object without an initializer compiles only if its class sets up its own members, so
    // the sample types must keep doing so.
    const plane_samples<T> flat;
    const space_samples<T, 3> solid;
    call_shared_shape_names<T, 2>(flat);
    call_shared_shape_names<T, 3>(solid);
    call_small_shape_names<T, 2>(flat);
    call_small_shape_names<T, 3>(solid);
    call_angle_names(flat);
    call_point_at_names(flat);
    call_plane_centre_names(flat);
    call_plane_measure_names(flat);
    call_polygon_names(flat);
    call_plane_triangle_names(flat);
    call_plane_curve_names(flat);
    call_plane_random_names(flat);
    call_space_shape_names(solid);
    call_box_and_sphere_names(solid);
    // D is a template parameter of the lambda, so its body is instantiated anew for each dimension
    // it is called with. It holds just the two helpers written for any such dimension.
    in_many_dimensions<T>([]<std::size_t D>(const space_samples<T, D>& of) {
        call_shared_shape_names<T, D>(of);
        call_box_and_sphere_names(of);
    });
}

}  // namespace Kyexgeo
