// The operations of trig_table.h, intersection_point.h, transform.h, derived.h and stream.h.
#pragma once
#include <sstream>

#include "tests/exgeo/samples.h"

namespace Kyexgeo {

// ---- transform.h ----------------------------------------------------------------------------------------------------

template <class T, std::size_t D>
void call_shared_transforms(const samples<T, D>& of) {
    const auto& [a, b, c, d, v, w, s, s2, l, l2, r, r2, t, t2, q, q2, many, list] = of;
    using P = pointnd<T, D>;
    using S = segment<T, D>;
    using Q = quadrilateral<T, D>;

    is<P>(mirror_point(a, l));
    is<S>(mirror_segment(s, l));
    is<line<T, D>>(mirror_line(l2, l));
    is<triangle<T, D>>(mirror_triangle(t, l));
    is<Q>(mirror_quadrilateral(q, l));
    is<polygon<T, D>>(mirror_polygon(many, l));
}

template <class T, std::size_t D>  // in two and three dimensions
void call_small_transforms(const samples<T, D>& of) {
    const auto& [a, b, c, d, v, w, s, s2, l, l2, r, r2, t, t2, q, q2, many, list] = of;
    const auto by_each = [&](const auto& offset) {
        is<pointnd<T, D>>(translate_point(offset, a));
        is<line<T, D>>(translate_line(offset, l));
        is<segment<T, D>>(translate_segment(offset, s));
        is<triangle<T, D>>(translate_triangle(offset, t));
        is<quadrilateral<T, D>>(translate_quadrilateral(offset, q));
        is<polygon<T, D>>(translate_polygon(offset, many));
    };
    by_each(2);
    by_each(T(2));
    by_each(v);
    by_each(a);
    is<segment<T, D>>(center_segment_at(s, a));
    is<segment<T, D>>(shorten_segment(s, 1));
    is<segment<T, D>>(lengthen_segment(s, 1));
}

template <class T>
void call_plane_transforms(const plane_samples<T>& of) {
    const T x = 1;
    T nx = 1, ny = 1, mx = 2, my = 2;
    const auto &a = of.a, &b = of.b;
    const auto& s = of.s;
    const auto& t = of.t;
    const auto& q = of.q;
    const auto& l = of.l;
    const auto& many = of.many;
    const auto& box = of.box;
    const auto& round = of.round;
    using P = point2d<T>;
    using S = segment<T, 2>;
    using Q = quadrilateral<T, 2>;

    is<P>(translate_point(1, 2, a));
    is<line<T, 2>>(translate_line(1, 2, l));
    is<S>(translate_segment(1, 2, s));
    is<triangle<T, 2>>(translate_triangle(1, 2, t));
    is<Q>(translate_quadrilateral(1, 2, q));
    is<polygon<T, 2>>(translate_polygon(1, 2, many));
    is<rectangle<T>>(translate_rectangle(1, box));
    is<rectangle<T>>(translate_rectangle(of.v, box));
    is<rectangle<T>>(translate_rectangle(1, 2, box));
    is<circle<T>>(translate_circle(1, round));
    is<circle<T>>(translate_circle(of.v, round));
    is<circle<T>>(translate_circle(1, 2, round));

    is<P>(polar_translate_point(a, 30, 2));
    is<S>(polar_translate_segment(s, 30, 2));
    is<triangle<T, 2>>(polar_translate_triangle(t, 30, 2));
    is<Q>(polar_translate_quadrilateral(q, 30, 2));
    is<circle<T>>(polar_translate_circle(round, 30, 2));
    is<polygon<T, 2>>(polar_translate_polygon(many, 30, 2));

    is<P>(scale_point(1, 2, a));
    is<line<T, 2>>(scale_line(1, 2, l));
    is<S>(scale_segment(1, 2, s));
    is<triangle<T, 2>>(scale_triangle(1, 2, t));
    is<Q>(scale_quadrilateral(1, 2, q));
    is<rectangle<T>>(scale_rectangle(1, 2, box));
    is<polygon<T, 2>>(scale_polygon(1, 2, many));
    is<circle<T>>(scale_circle(2, round));

    is<P>(rotate_point(30, a));
    is<P>(rotate_point(30, a, b));
    rotate_point(x, x, x, nx, ny);
    rotate_point(x, x, x, x, x, nx, ny);
    is<S>(rotate_segment(30, s));
    is<S>(rotate_segment(30, s, b));
    is<triangle<T, 2>>(rotate_triangle(30, t));
    is<triangle<T, 2>>(rotate_triangle(30, t, b));
    is<Q>(rotate_quadrilateral(30, q));
    is<Q>(rotate_quadrilateral(30, q, b));
    is<polygon<T, 2>>(rotate_polygon(30, many));
    is<polygon<T, 2>>(rotate_polygon(30, many, b));

    is<P>(table_rotate_point(30, a));
    is<P>(table_rotate_point(30, a, b));
    table_rotate_point(30, x, x, nx, ny);
    table_rotate_point(30, x, x, x, x, nx, ny);
    is<S>(table_rotate_segment(30, s));
    is<S>(table_rotate_segment(30, s, b));
    is<triangle<T, 2>>(table_rotate_triangle(30, t));
    is<triangle<T, 2>>(table_rotate_triangle(30, t, b));
    is<Q>(table_rotate_quadrilateral(30, q));
    is<Q>(table_rotate_quadrilateral(30, q, b));
    is<polygon<T, 2>>(table_rotate_polygon(30, many));
    is<polygon<T, 2>>(table_rotate_polygon(30, many, b));

    mirror_point(x, x, x, x, T(2), x, nx, ny);
    is<rectangle<T>>(mirror_rectangle(box, l));
    is<circle<T>>(mirror_circle(round, l));
    is<P>(scaled_mirror_point(a, 2, l));
    scaled_mirror_point(x, x, x, x, T(2), x, x, nx, ny);
    is<S>(scaled_mirror_segment(s, 2, l));
    is<rectangle<T>>(scaled_mirror_rectangle(box, 2, l));
    is<triangle<T, 2>>(scaled_mirror_triangle(t, 2, l));
    is<Q>(scaled_mirror_quadrilateral(q, 2, l));
    is<circle<T>>(scaled_mirror_circle(round, 2, l));
    is<polygon<T, 2>>(scaled_mirror_polygon(many, 2, l));
    is<P>(invert_point(a, round));
    is<P>(mirror_point_through_center(a, round));
    is<circle<T>>(invert_circle(round, of.round2));

    shorten_segment(nx, ny, mx, my, x);
    lengthen_segment(nx, ny, mx, my, x);
    is<S>(center_segment_at(s, 1, 2));
    is<triangle<T, 2>>(center_triangle_at(t, 1, 2));
    is<triangle<T, 2>>(center_triangle_at(t, a));
    is<Q>(center_quadrilateral_at(q, 1, 2));
    is<Q>(center_quadrilateral_at(q, a));
    is<rectangle<T>>(center_rectangle_at(box, 1, 2));
    is<rectangle<T>>(center_rectangle_at(box, a));
    is<polygon<T, 2>>(center_polygon_at(many, 1, 2));
    is<polygon<T, 2>>(center_polygon_at(many, a));
    is<circle<T>>(center_circle_at(round, 1, 2));
    is<circle<T>>(center_circle_at(round, a));
}

template <class T>
void call_space_transforms(const space_samples<T, 3>& of) {
    const T x = 1;
    T nx = 1, ny = 1, nz = 1, mx = 2, my = 2, mz = 2;
    const auto &a = of.a, &b = of.b;
    const auto& s = of.s;
    const auto& t = of.t;
    const auto& q = of.q;
    const auto& l = of.l;
    const auto& many = of.many;
    const auto& box = of.box;
    const auto& round = of.round;
    const auto& plane = of.plane;
    using P = point3d<T>;
    using S = segment<T, 3>;
    using Q = quadrilateral<T, 3>;
    using B = Kyexgeo::box<T, 3>;

    is<P>(translate_point(1, 2, 3, a));
    is<line<T, 3>>(translate_line(1, 2, 3, l));
    is<S>(translate_segment(1, 2, 3, s));
    is<triangle<T, 3>>(translate_triangle(1, 2, 3, t));
    is<Q>(translate_quadrilateral(1, 2, 3, q));
    is<polygon<T, 3>>(translate_polygon(1, 2, 3, many));
    is<B>(translate_box(1, box));
    is<B>(translate_box(of.v, box));
    is<B>(translate_box(1, 2, 3, box));
    is<sphere<T, 3>>(translate_sphere(1, round));
    is<sphere<T, 3>>(translate_sphere(of.v, round));
    is<sphere<T, 3>>(translate_sphere(1, 2, 3, round));

    is<P>(scale_point(1, 2, 3, a));
    is<line<T, 3>>(scale_line(1, 2, 3, l));
    is<S>(scale_segment(1, 2, 3, s));
    is<triangle<T, 3>>(scale_triangle(1, 2, 3, t));
    is<Q>(scale_quadrilateral(1, 2, 3, q));
    is<B>(scale_box(1, 2, 3, box));
    is<polygon<T, 3>>(scale_polygon(1, 2, 3, many));
    is<sphere<T, 3>>(scale_sphere(2, round));

    is<P>(rotate_point(10, 20, 30, a));
    is<P>(rotate_point(10, 20, 30, a, b));
    rotate_point(x, x, x, x, x, x, nx, ny, nz);
    rotate_point(x, x, x, x, x, x, x, x, x, nx, ny, nz);
    is<S>(rotate_segment(10, 20, 30, s));
    is<S>(rotate_segment(10, 20, 30, s, b));
    is<triangle<T, 3>>(rotate_triangle(10, 20, 30, t));
    is<triangle<T, 3>>(rotate_triangle(10, 20, 30, t, b));
    is<Q>(rotate_quadrilateral(10, 20, 30, q));
    is<Q>(rotate_quadrilateral(10, 20, 30, q, b));
    is<polygon<T, 3>>(rotate_polygon(10, 20, 30, many));
    is<polygon<T, 3>>(rotate_polygon(10, 20, 30, many, b));

    is<P>(table_rotate_point(10, 20, 30, a));
    is<P>(table_rotate_point(10, 20, 30, a, b));
    table_rotate_point(10, 20, 30, x, x, x, nx, ny, nz);
    table_rotate_point(10, 20, 30, x, x, x, x, x, x, nx, ny, nz);
    is<S>(table_rotate_segment(10, 20, 30, s));
    is<S>(table_rotate_segment(10, 20, 30, s, b));
    is<triangle<T, 3>>(table_rotate_triangle(10, 20, 30, t));
    is<triangle<T, 3>>(table_rotate_triangle(10, 20, 30, t, b));
    is<Q>(table_rotate_quadrilateral(10, 20, 30, q));
    is<Q>(table_rotate_quadrilateral(10, 20, 30, q, b));
    is<polygon<T, 3>>(table_rotate_polygon(10, 20, 30, many));
    is<polygon<T, 3>>(table_rotate_polygon(10, 20, 30, many, b));

    mirror_point(x, x, x, x, x, x, T(2), x, x, nx, ny, nz);
    is<B>(mirror_box(box, l));
    is<sphere<T, 3>>(mirror_sphere(round, l));
    is<P>(mirror_point(a, plane));
    is<S>(mirror_segment(s, plane));
    is<line<T, 3>>(mirror_line(l, plane));
    is<B>(mirror_box(box, plane));
    is<triangle<T, 3>>(mirror_triangle(t, plane));
    is<Q>(mirror_quadrilateral(q, plane));
    is<sphere<T, 3>>(mirror_sphere(round, plane));
    is<polygon<T, 3>>(mirror_polygon(many, plane));
    is<P>(scaled_mirror_point(a, 2, plane));
    is<S>(scaled_mirror_segment(s, 2, plane));
    is<B>(scaled_mirror_box(box, 2, plane));
    is<triangle<T, 3>>(scaled_mirror_triangle(t, 2, plane));
    is<Q>(scaled_mirror_quadrilateral(q, 2, plane));
    is<sphere<T, 3>>(scaled_mirror_sphere(round, 2, plane));
    is<polygon<T, 3>>(scaled_mirror_polygon(many, 2, plane));
    is<P>(invert_point(a, of.round2));
    is<P>(mirror_point_through_center(a, round));
    is<sphere<T, 3>>(invert_sphere(round, of.round2));

    shorten_segment(nx, ny, nz, mx, my, mz, x);
    lengthen_segment(nx, ny, nz, mx, my, mz, x);
    is<S>(center_segment_at(s, 1, 2, 3));
    is<B>(center_box_at(box, 1, 2, 3));
    is<B>(center_box_at(box, a));
}

// ---- intersection_point.h -------------------------------------------------------------------------------------------

template <class T>
void call_plane_intersection_points(const plane_samples<T>& of) {
    const T x = 1;
    T ix, iy;
    point2d<T> p1, p2;
    std::vector<point2d<T>> out;
    const auto &a = of.a, &b = of.b, &c = of.c, &d = of.d;
    using P = point2d<T>;

    is<P>(segment_intersection_point(of.s, of.s2));
    is<P>(segment_intersection_point(a, b, c, d));
    segment_intersection_point(a, b, c, d, ix, iy);
    segment_intersection_point(x, x, x, x, x, x, x, x, ix, iy);
    is<P>(segment_line_intersection_point(of.s, of.l2));
    is<P>(line_intersection_point(of.l, of.l2));
    is<P>(ray_intersection_point(of.r, of.r2));
    segment_triangle_intersection_points(of.s, of.t2, out);
    circle_intersection_points(of.round, of.round2, p1, p2);
    segment_circle_intersection_points(of.s, of.round, out);
    segment_circle_intersection_points(x, x, x, x, x, x, x, out);
    line_circle_intersection_points(of.l, of.round, out);
    ray_circle_intersection_points(of.r, of.round, out);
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

    is<P>(segment_intersection_point(a, b, c, d, 1));
    segment_intersection_point(a, b, c, d, ix, iy, iz, 1);
    segment_intersection_point(x, x, x, x, x, x, x, x, x, x, x, x, ix, iy, iz, x);
    is<P>(segment_line_intersection_point(of.s, of.l2, 1));
    line_intersection_point(x, x, x, x, x, x, x, x, x, x, x, x, ix, iy, iz, x);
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
    is<Triangle>(cevian_triangle(t, d));
    is<Triangle>(anticevian_triangle(t, d));
    is<Triangle>(contact_triangle(t));
    is<Triangle>(orthic_triangle(t));
    is<Triangle>(pedal_triangle(d, t));
    is<Triangle>(incentral_triangle(t));
    is<Triangle>(excentral_triangle(t));
    is<Triangle>(extouch_triangle(t));
    is<pointnd<T, D>>(median_reflection_conjugate(d, t));
    is<pointnd<T, D>>(median_reflection_conjugate(t));
    is<bool>(triangles_in_perspective(t, t2));
    is<line<T, D>>(perspective_axis(t, t2));
}

template <class T>
void call_plane_derived(const plane_samples<T>& of) {
    const T x = 1;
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
    std::ostringstream out;
    (out << ... << values);
    EXPECT_TRUE(out);
}

template <class T>
void call_transform_names() {
    is<const double*>(sin_table);
    is<const double*>(cos_table);
    const plane_samples<T> flat;
    const space_samples<T, 3> solid;
    call_shared_transforms<T, 2>(flat);
    call_shared_transforms<T, 3>(solid);
    call_small_transforms<T, 2>(flat);
    call_small_transforms<T, 3>(solid);
    call_plane_transforms(flat);
    call_space_transforms(solid);
    call_plane_intersection_points(flat);
    call_space_intersection_points(solid);
    call_small_derived<T, 2>(flat);
    call_small_derived<T, 3>(solid);
    call_plane_derived(flat);
    in_many_dimensions<T>([]<std::size_t D>(const space_samples<T, D>& of) {
        call_shared_transforms<T, D>(of);
        is<box<T, D>>(mirror_box(of.box, of.l));
        is<sphere<T, D>>(mirror_sphere(of.round, of.l));
        is<pointnd<T, D>>(segment_intersection_point(of.s, of.s2, 1));
        is<pointnd<T, D>>(line_intersection_point(of.l, of.l2, 1));
    });
    is<point3d<T>>(segment_intersection_point(solid.s, solid.s2, 1));
    is<point3d<T>>(line_intersection_point(solid.l, solid.l2, 1));
    print(flat.a, flat.v, flat.r, flat.s, flat.l, flat.t, flat.q, flat.box, flat.round);
    print(solid.a, solid.v, solid.r, solid.s, solid.l, solid.t, solid.q, solid.box, solid.round);
}

}  // namespace Kyexgeo
