// The operations of trig_table.h, intersection_point.h, transform.h, derived.h and stream.h.
#pragma once
#include <gtest/gtest.h>

#include <sstream>

#include "tests/exgeo/samples.h"

namespace Kyexgeo {

// ---- transform.h ----------------------------------------------------------------------------------------------------

// By a number, a vector, or a number for each axis.
template <class T, std::size_t D, class... Offset>
void call_translations(const samples<T, D>& of, const Offset&... by) {
    // The pack stands before the shape, so one body covers three ways of calling: with 1, 2 it
    // becomes translate_point(1, 2, of.a), with a vector translate_point(of.v, of.a).
    is<pointnd<T, D>>(translate_point(by..., of.a));
    is<line<T, D>>(translate_line(by..., of.l));
    is<segment<T, D>>(translate_segment(by..., of.s));
    is<triangle<T, D>>(translate_triangle(by..., of.t));
    is<quadrilateral<T, D>>(translate_quadrilateral(by..., of.q));
    is<polygon<T, D>>(translate_polygon(by..., of.many));
}
// The number of factors has to match D: the plane passes 1, 2 and space 1, 2, 3. Rectangles,
// circles, boxes and spheres are not part of samples and are scaled by the callers.
template <class T, std::size_t D, class... Factor>  // one for each axis
void call_scalings(const samples<T, D>& of, const Factor&... by) {
    is<pointnd<T, D>>(scale_point(by..., of.a));
    is<line<T, D>>(scale_line(by..., of.l));
    is<segment<T, D>>(scale_segment(by..., of.s));
    is<triangle<T, D>>(scale_triangle(by..., of.t));
    is<quadrilateral<T, D>>(scale_quadrilateral(by..., of.q));
    is<polygon<T, D>>(scale_polygon(by..., of.many));
}
// Five shapes are turned, each without and with the extra point of.b, first by the rotate
// functions and then by their table_rotate counterparts. Both families must therefore accept the
// same argument lists, including int angles.
template <class T, std::size_t D, class... Angle>  // one in the plane, three in space
void call_rotations(const samples<T, D>& of, const Angle&... by) {
    is<pointnd<T, D>>(rotate_point(by..., of.a));
    is<pointnd<T, D>>(rotate_point(by..., of.a, of.b));
    is<segment<T, D>>(rotate_segment(by..., of.s));
    is<segment<T, D>>(rotate_segment(by..., of.s, of.b));
    is<triangle<T, D>>(rotate_triangle(by..., of.t));
    is<triangle<T, D>>(rotate_triangle(by..., of.t, of.b));
    is<quadrilateral<T, D>>(rotate_quadrilateral(by..., of.q));
    is<quadrilateral<T, D>>(rotate_quadrilateral(by..., of.q, of.b));
    is<polygon<T, D>>(rotate_polygon(by..., of.many));
    is<polygon<T, D>>(rotate_polygon(by..., of.many, of.b));

    is<pointnd<T, D>>(table_rotate_point(by..., of.a));
    is<pointnd<T, D>>(table_rotate_point(by..., of.a, of.b));
    is<segment<T, D>>(table_rotate_segment(by..., of.s));
    is<segment<T, D>>(table_rotate_segment(by..., of.s, of.b));
    is<triangle<T, D>>(table_rotate_triangle(by..., of.t));
    is<triangle<T, D>>(table_rotate_triangle(by..., of.t, of.b));
    is<quadrilateral<T, D>>(table_rotate_quadrilateral(by..., of.q));
    is<quadrilateral<T, D>>(table_rotate_quadrilateral(by..., of.q, of.b));
    is<polygon<T, D>>(table_rotate_polygon(by..., of.many));
    is<polygon<T, D>>(table_rotate_polygon(by..., of.many, of.b));
}
// The mirror comes last, after the shape, unlike the numbers in the translate and scale calls. Its
// type is left open, so the same body works for a line and for a plane.
template <class T, std::size_t D, class Mirror>  // a line, in space also a plane
void call_mirrors(const samples<T, D>& of, const Mirror& in) {
    is<pointnd<T, D>>(mirror_point(of.a, in));
    // Uses l2 because l is itself the mirror in several calls of this helper; a line mirrored in
    // itself would show nothing.
    is<line<T, D>>(mirror_line(of.l2, in));
    is<segment<T, D>>(mirror_segment(of.s, in));
    is<triangle<T, D>>(mirror_triangle(of.t, in));
    is<quadrilateral<T, D>>(mirror_quadrilateral(of.q, in));
    is<polygon<T, D>>(mirror_polygon(of.many, in));
}
// The factor 2 sits between shape and mirror. Lines are left out here, although call_mirrors has
// them.
template <class T, std::size_t D, class Mirror>  // a line in the plane, a plane in space
void call_scaled_mirrors(const samples<T, D>& of, const Mirror& in) {
    is<pointnd<T, D>>(scaled_mirror_point(of.a, 2, in));
    is<segment<T, D>>(scaled_mirror_segment(of.s, 2, in));
    is<triangle<T, D>>(scaled_mirror_triangle(of.t, 2, in));
    is<quadrilateral<T, D>>(scaled_mirror_quadrilateral(of.q, 2, in));
    is<polygon<T, D>>(scaled_mirror_polygon(of.many, 2, in));
}
// With all that goes in two and three dimensions alike.
template <class T, std::size_t D, class Round>
void call_small_transforms(const samples<T, D>& of, const Round& round) {
    // One number and one vector are the two forms that do not depend on the dimension. The form
    // with a number per axis is called separately, with two numbers in the plane and three in
    // space.
    call_translations(of, 2);
    call_translations(of, of.v);
    call_mirrors(of, of.l);
    // round is a circle in the plane and a sphere in space, hence the open type. Inversion has no
    // image for the center itself, so of.b has to be a different point.
    is<pointnd<T, D>>(invert_point(of.b, round));
    is<pointnd<T, D>>(mirror_point_through_center(of.b, round));
    is<segment<T, D>>(center_segment_at(of.s, of.a));
    is<segment<T, D>>(shorten_segment(of.s, 1));
    is<segment<T, D>>(lengthen_segment(of.s, 1));
}

// Runs the helpers shared with space first, then what exists in the plane alone: rectangles,
// circles, polar moves and the overloads that take loose numbers.
template <class T>
void call_plane_transforms(const plane_samples<T>& of) {
    const T x = 1;
    // These need starting values because the last two calls of this function read them as the ends
    // of a segment. The calls before those use nx and ny just as outputs.
    T nx = 1, ny = 1, mx = 2, my = 2;
    const auto& box = of.box;
    const auto& round = of.round;
    using R = rectangle<T>;
    using C = circle<T>;

    call_small_transforms<T, 2>(of, round);
    // T and 2 are given outright while the trailing pack is still deduced, here as two ints. The
    // functions called must therefore take int offsets beside shapes of T.
    call_translations<T, 2>(of, 1, 2);
    call_scalings<T, 2>(of, 1, 2);
    call_rotations<T, 2>(of, 30);
    call_scaled_mirrors<T, 2>(of, of.l);
    is<R>(translate_rectangle(1, box));
    is<R>(translate_rectangle(of.v, box));
    is<R>(translate_rectangle(1, 2, box));
    is<R>(scale_rectangle(1, 2, box));
    is<R>(mirror_rectangle(box, of.l));
    is<R>(scaled_mirror_rectangle(box, 2, of.l));
    is<C>(translate_circle(1, round));
    is<C>(translate_circle(of.v, round));
    is<C>(translate_circle(1, 2, round));
    // One factor, where a rectangle takes two: different factors for each axis would turn a circle
    // into an ellipse.
    is<C>(scale_circle(2, round));
    is<C>(mirror_circle(round, of.l));
    is<C>(scaled_mirror_circle(round, 2, of.l));
    // Inverting a circle gives a circle again unless it passes through the center of inversion,
    // where the image is a straight line. The two sample circles have to respect that.
    is<C>(invert_circle(round, of.round2));

    // The shape comes first and the two polar numbers after it, the reverse of the translate
    // functions.
    is<point2d<T>>(polar_translate_point(of.a, 30, 2));
    is<segment<T, 2>>(polar_translate_segment(of.s, 30, 2));
    is<triangle<T, 2>>(polar_translate_triangle(of.t, 30, 2));
    is<quadrilateral<T, 2>>(polar_translate_quadrilateral(of.q, 30, 2));
    is<C>(polar_translate_circle(round, 30, 2));
    is<polygon<T, 2>>(polar_translate_polygon(of.many, 30, 2));

    // The form with a point was already called in call_small_transforms, so the segment appears
    // here just with loose numbers; the other shapes need both forms.
    is<segment<T, 2>>(center_segment_at(of.s, 1, 2));
    is<triangle<T, 2>>(center_triangle_at(of.t, 1, 2));
    is<triangle<T, 2>>(center_triangle_at(of.t, of.a));
    is<quadrilateral<T, 2>>(center_quadrilateral_at(of.q, 1, 2));
    is<quadrilateral<T, 2>>(center_quadrilateral_at(of.q, of.a));
    is<polygon<T, 2>>(center_polygon_at(of.many, 1, 2));
    is<polygon<T, 2>>(center_polygon_at(of.many, of.a));
    is<R>(center_rectangle_at(box, 1, 2));
    is<R>(center_rectangle_at(box, of.a));
    is<C>(center_circle_at(round, 1, 2));
    is<C>(center_circle_at(round, of.a));

    // Three inputs are an angle and a point; five add the point to turn about. The new position
    // goes to nx and ny.
    rotate_point(x, x, x, nx, ny);
    rotate_point(x, x, x, x, x, nx, ny);
    table_rotate_point(30, x, x, nx, ny);
    table_rotate_point(30, x, x, x, x, nx, ny);
    // The second point of the mirror line has T(2) as its first number so that the line runs from
    // (1, 1) to (2, 1). With x there, both points would coincide and the line would have no
    // direction. The mirrored point (1, 1) lies on the line and is its own image.
    mirror_point(x, x, x, x, T(2), x, nx, ny);
    scaled_mirror_point(x, x, x, x, T(2), x, x, nx, ny);
    // There are no separate outputs: the ends go in and come out through the same four variables,
    // so lengthen_segment works on what shorten_segment left.
    shorten_segment(nx, ny, mx, my, x);
    lengthen_segment(nx, ny, mx, my, x);
}

template <class T>
void call_space_transforms(const space_samples<T, 3>& of) {
    const T x = 1;
    T nx = 1, ny = 1, nz = 1, mx = 2, my = 2, mz = 2;
    // From here on the local name box hides the class template, which is why the alias below
    // spells out Kyexgeo::box.
    const auto& box = of.box;
    const auto& round = of.round;
    using B = Kyexgeo::box<T, 3>;
    using S = sphere<T, 3>;

    call_small_transforms<T, 3>(of, of.round);
    call_translations<T, 3>(of, 1, 2, 3);
    call_scalings<T, 3>(of, 1, 2, 3);
    call_rotations<T, 3>(of, 10, 20, 30);
    // Mirroring in a line already happened inside call_small_transforms; this adds the plane.
    // Scaled mirroring in space is called with the plane alone.
    call_mirrors<T, 3>(of, of.plane);
    call_scaled_mirrors<T, 3>(of, of.plane);
    is<B>(translate_box(1, box));
    is<B>(translate_box(of.v, box));
    is<B>(translate_box(1, 2, 3, box));
    is<B>(scale_box(1, 2, 3, box));
    is<B>(mirror_box(box, of.l));
    is<B>(mirror_box(box, of.plane));
    is<B>(scaled_mirror_box(box, 2, of.plane));
    is<B>(center_box_at(box, 1, 2, 3));
    is<B>(center_box_at(box, of.a));
    is<S>(translate_sphere(1, round));
    is<S>(translate_sphere(of.v, round));
    is<S>(translate_sphere(1, 2, 3, round));
    is<S>(scale_sphere(2, round));
    is<S>(mirror_sphere(round, of.l));
    is<S>(mirror_sphere(round, of.plane));
    is<S>(scaled_mirror_sphere(round, 2, of.plane));
    is<S>(invert_sphere(round, of.round2));
    is<segment<T, 3>>(center_segment_at(of.s, 1, 2, 3));

    rotate_point(x, x, x, x, x, x, nx, ny, nz);
    rotate_point(x, x, x, x, x, x, x, x, x, nx, ny, nz);
    table_rotate_point(10, 20, 30, x, x, x, nx, ny, nz);
    table_rotate_point(10, 20, 30, x, x, x, x, x, x, nx, ny, nz);
    // Nine inputs: the point (1, 1, 1) and a line through (1, 1, 1) and (2, 1, 1). T(2) again
    // keeps the two points of the line apart.
    mirror_point(x, x, x, x, x, x, T(2), x, x, nx, ny, nz);
    shorten_segment(nx, ny, nz, mx, my, mz, x);
    lengthen_segment(nx, ny, nz, mx, my, mz, x);
}

// ---- intersection_point.h -------------------------------------------------------------------------------------------

template <class T>
void call_plane_intersection_points(const plane_samples<T>& of) {
    const T x = 1;
    T ix, iy;
    point2d<T> p1, p2;
    // Collects results whose number varies: a line can meet a circle in no, one or two points.
    // Where one point is expected, it is returned or written to ix and iy instead.
    std::vector<point2d<T>> out;
    const auto &a = of.a, &b = of.b, &c = of.c, &d = of.d;
    using P = point2d<T>;

    is<P>(segment_intersection_point(of.s, of.s2));
    // Four points are read as two segments, a to b and c to d. The next two calls describe the
    // same kind of pair but write the result to two numbers.
    is<P>(segment_intersection_point(a, b, c, d));
    segment_intersection_point(a, b, c, d, ix, iy);
    segment_intersection_point(x, x, x, x, x, x, x, x, ix, iy);
    is<P>(segment_line_intersection_point(of.s, of.l2));
    is<P>(line_intersection_point(of.l, of.l2));
    is<P>(ray_intersection_point(of.r, of.r2));
    segment_triangle_intersection_points(of.s, of.t2, out);
    circle_intersection_points(of.round, of.round2, p1, p2);
    segment_circle_intersection_points(of.s, of.round, out);
    // Seven numbers: four for the ends of the segment, two for the center of the circle and one
    // for its radius.
    segment_circle_intersection_points(x, x, x, x, x, x, x, out);
    line_circle_intersection_points(of.l, of.round, out);
    ray_circle_intersection_points(of.r, of.round, out);
    // The bool is the return value and the point goes through the last argument, so a caller can
    // tell whether there is a point to read.
    is<bool>(reflection_point_on_segment(of.s, c, d, p1));
    is<bool>(reflection_point_on_segment(x, x, x, x, x, x, x, x, ix, iy));
}

template <class T>
void call_space_intersection_points(const space_samples<T, 3>& of) {
    const T x = 1;
    T ix, iy, iz;
    point3d<T> p;
    std::vector<point3d<T>> out;
    const auto &a = of.a, &b = of.b, &c = of.c, &d = of.d;
    using P = point3d<T>;

    // Lines in space can pass each other without meeting. These forms take one more number at the
    // end than those in the plane, after the outputs where there are any.
    is<P>(segment_intersection_point(a, b, c, d, 1));
    segment_intersection_point(a, b, c, d, ix, iy, iz, 1);
    segment_intersection_point(x, x, x, x, x, x, x, x, x, x, x, x, ix, iy, iz, x);
    is<P>(segment_line_intersection_point(of.s, of.l2, 1));
    line_intersection_point(x, x, x, x, x, x, x, x, x, x, x, x, ix, iy, iz, x);
    // The line form writes its point to p, while the ray form below returns it, so the two are not
    // interchangeable in a caller.
    line_triangle_intersection_point(of.l, of.t2, p);
    is<P>(ray_triangle_intersection_point(of.r, of.t2));
    line_sphere_intersection_points(of.l, of.round, out);
    segment_sphere_intersection_points(of.s, of.round, out);
    ray_sphere_intersection_points(of.r, of.round, out);
}

// ---- derived.h ------------------------------------------------------------------------------------------------------

template <class T, std::size_t D>  // in two and three dimensions
void call_small_derived(const samples<T, D>& of) {
    const auto& [a, b, c, d, v, w, s, s2, l, l2, r, r2, t, t2, q, q2, many, list] = of;
    using Triangle = triangle<T, D>;

    is<Triangle>(medial_triangle(t));
    is<Triangle>(anticomplementary_triangle(t));
    // A triangle alone does not fix its cevians, so the point d is needed too. Here the triangle
    // comes first, but pedal_triangle below takes the point first; the differing types make the
    // compiler reject a mix-up.
    is<Triangle>(cevian_triangle(t, d));
    is<Triangle>(anticevian_triangle(t, d));
    is<Triangle>(contact_triangle(t));
    is<Triangle>(orthic_triangle(t));
    is<Triangle>(pedal_triangle(d, t));
    is<Triangle>(incentral_triangle(t));
    is<Triangle>(excentral_triangle(t));
    is<Triangle>(extouch_triangle(t));
    // Two overloads, with a point of the caller's choice and with the triangle alone; both give a
    // point.
    is<pointnd<T, D>>(median_reflection_conjugate(d, t));
    is<pointnd<T, D>>(median_reflection_conjugate(t));
    is<bool>(triangles_in_perspective(t, t2));
    is<line<T, D>>(perspective_axis(t, t2));
}

template <class T>
void call_plane_derived(const plane_samples<T>& of) {
    const T x = 1;
    // The numbers 3 and 4 count corners: two are given, and the functions supply the rest, one for
    // an equilateral triangle and two for a square.
    T x3, y3, x4, y4;
    point2d<T> p3, p4;
    const auto &a = of.a, &b = of.b, &d = of.d;
    const auto& t = of.t;
    using Triangle = triangle<T, 2>;
    using Q = quadrilateral<T, 2>;

    equilateral_triangle_apex(x, x, x, x, x3, y3);
    equilateral_triangle_apex(a, b, p3);
    is<Triangle>(equilateral_triangle(x, x, x, x));
    is<Triangle>(equilateral_triangle(a, b));
    is<Triangle>(equilateral_triangle_at(x, x, x));
    is<Triangle>(equilateral_triangle_at(a, 1));
    square_corners(x, x, x, x, x3, y3, x4, y4);
    square_corners(a, b, p3, p4);
    is<Q>(square_on_segment(x, x, x, x));
    is<Q>(square_on_segment(a, b));
    is<Q>(square_on_segment(of.s));
    is<Q>(centered_square(x, x, x));
    is<Q>(centered_square(a, 1));

    is<Triangle>(triangle_from_base_angles(a, b, 30, 40));
    is<Triangle>(triangle_from_base_angles(of.s, 30, 40));
    // One angle is enough because both base angles of an isosceles triangle are equal;
    // triangle_from_base_angles needs two.
    is<Triangle>(isosceles_triangle(a, b, 30));
    is<Triangle>(isosceles_triangle(of.s, 30));
    is<Triangle>(trisector_triangle(t));
    is<Triangle>(inner_napoleon_triangle(t));
    is<Triangle>(outer_napoleon_triangle(t));
    is<Triangle>(inner_vecten_triangle(t));
    is<Triangle>(outer_vecten_triangle(t));
    is<Triangle>(line_cevian_triangle(t, d));
    is<Triangle>(feuerbach_triangle(t));
    is<Triangle>(pedal_perpendicular_triangle(d, t));
    is<circle<T>>(extouch_circle(t));
    is<point2d<T>>(cyclocevian_conjugate(d, t));
}

// ---- stream.h -------------------------------------------------------------------------------------------------------

template <class... Values>
void print(const Values&... values) {
    // The fold below chains the values from left to right into this one stream, so every type
    // passed needs an output operator. Nothing is written between the values.
    std::ostringstream out;
    (out << ... << values);
    // Tests the state of the stream, which turns false once an insertion has failed. The text
    // itself is not looked at.
    EXPECT_TRUE(out);
}

// The way in for this header: it builds the samples once, runs the helpers for plane and space,
// and adds the calls that hold for further dimensions.
template <class T>
void call_transform_names() {
    // The element type is double whatever T is, so the tables do not change with the number type
    // of the shapes.
    is<const double*>(sin_table);
    is<const double*>(cos_table);
    const plane_samples<T> flat;
    const space_samples<T, 3> solid;
    call_plane_transforms(flat);
    call_space_transforms(solid);
    call_plane_intersection_points(flat);
    call_space_intersection_points(solid);
    call_small_derived<T, 2>(flat);
    call_small_derived<T, 3>(solid);
    call_plane_derived(flat);
    // Mirrors in a line, not in a plane, are what the lambda calls for each dimension; no local
    // variable named box exists here, so the template needs no qualification.
    in_many_dimensions<T>([]<std::size_t D>(const space_samples<T, D>& of) {
        call_mirrors<T, D>(of, of.l);
        is<box<T, D>>(mirror_box(of.box, of.l));
        is<sphere<T, D>>(mirror_sphere(of.round, of.l));
        is<pointnd<T, D>>(segment_intersection_point(of.s, of.s2, 1));
        is<pointnd<T, D>>(line_intersection_point(of.l, of.l2, 1));
    });
    // call_space_intersection_points passes loose points and numbers to these two functions; the
    // forms with two whole shapes in three dimensions are called here.
    is<point3d<T>>(segment_intersection_point(solid.s, solid.s2, 1));
    is<point3d<T>>(line_intersection_point(solid.l, solid.l2, 1));
    // Prints one sample of each kind, in the plane and then in space, where box and round are a
    // box and a sphere.
    print(flat.a, flat.v, flat.r, flat.s, flat.l, flat.t, flat.q, flat.box, flat.round);
    print(solid.a, solid.v, solid.r, solid.s, solid.l, solid.t, solid.q, solid.box, solid.round);
}

}  // namespace Kyexgeo
