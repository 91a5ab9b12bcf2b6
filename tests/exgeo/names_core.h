// The operations of scalar.h, types.h, vector.h, make.h and edge.h.
#pragma once
#include "tests/exgeo/samples.h"

namespace Kyexgeo {

template <class T>
void call_scalar_names() {
    // The value suits all the functions below: 0.5 lies within [-1, 1] as acos needs, is not
    // negative for sqrt, and is far from a pole of tan. A replacement has to keep to that range.
    // Declaring it as T makes the calls resolve for the scalar type under test and not for double.
    const T x = T(0.5);
    is<T>(sqr(x));
    is<T>(abs(x));
    is<T>(min(x, x));
    is<T>(max(x, x));
    is<T>(min3(x, x, x));
    is<T>(max3(x, x, x));
    // With three equal arguments the lower bound cannot exceed the upper one, whichever order the
    // parameters have.
    is<T>(clamp(x, x, x));
    is<T>(infinity<T>());
    is<T>(sqrt(x));
    is<T>(sin(x));
    is<T>(cos(x));
    is<T>(tan(x));
    is<T>(atan(x));
    is<T>(acos(x));
    is<T>(approx_sin_deg(x));
    is<T>(approx_cos_deg(x));
    is<T>(approx_tan_deg(x));
    // These forms differ in the number of arguments alone, so each count in use has a call of its
    // own.
    is<bool>(is_equal(x, x));
    is<bool>(is_equal(x, x, x));
    is<bool>(is_equal(x, x, x, x));
    is<bool>(is_equal(x, x, x, x, x, x));
    is<bool>(not_equal(x, x));
    is<bool>(not_equal(x, x, x));
    is<bool>(less_than_or_equal(x, x));
    is<bool>(less_than_or_equal(x, x, x));
    is<bool>(greater_than_or_equal(x, x));
    is<bool>(greater_than_or_equal(x, x, x));
    is<bool>(less_than(x, x));
    is<bool>(greater_than(x, x));
}

// The samples come by value because swap and the polygon calls below change them. The caller's
// objects are const and go on to other lists, which still need the points that many.clear()
// removes here.
template <class T, std::size_t D>
void call_shared_core_names(samples<T, D> of) {
    // A structured binding has to name all the members, in the order of their declaration. Adding
    // a member to samples therefore breaks this line and its twins in the other lists until they
    // name it too, and reordering members silently shifts the names.
    auto& [a, b, c, d, v, w, s, s2, l, l2, r, r2, t, t2, q, q2, many, list] = of;
    using P = pointnd<T, D>;
    using V = vectornd<T, D>;

    is<T>(vector_norm(v));
    is<V>(normalize(v));
    is<T>(dot_product(v, w));
    is<V>(v + w);
    is<V>(v - w);
    // The factor is the int literal 2, not a T. An operator that deduced T from both operands
    // would meet two different types and not compile.
    is<V>(v * 2);
    is<V>(2 * v);
    is<P>(a * 2);
    is<P>(2 * a);
    is<P>(a + b);
    is<P>(a + v);
    is<P>(v + a);
    is<V>(a - b);
    // Subtraction is checked to give a vector for a point less a point and also for a point less a
    // vector, whereas adding a vector to a point gives a point.
    is<V>(a - v);
    is<T>(distance(a, b));
    is<T>(squared_distance(a, b));
    is<bool>(is_equal(a, b));
    is<bool>(is_equal(a, b, T(1)));
    is<bool>(not_equal(a, b));
    is<bool>(not_equal(a, b, T(1)));
    is<bool>(a == b);
    is<bool>(a != b);
    is<bool>(a < b);
    is<bool>(a > b);
    // From here on a and b hold each other's former values. That does no harm, since the calls
    // below depend on their types alone.
    swap(a, b);

    is<V>(make_vector(a));
    is<ray<T, D>>(make_ray(a, v));
    is<segment<T, D>>(make_segment(a, b));
    is<line<T, D>>(make_line(a, b));
    is<triangle<T, D>>(make_triangle(a, b, c));
    is<quadrilateral<T, D>>(make_quadrilateral(a, b, c, d));
    is<polygon<T, D>>(make_polygon(list));

    // The order matters: one point has to be in place before front, back and [0] are called, as an
    // empty polygon has no element to give.
    many.clear();
    many.reserve(2);
    many.push_back(a);
    is<std::size_t>(many.size());
    is<P>(many.front());
    is<P>(many.back());
    is<P>(many[0]);
    is<bool>(many.begin() == many.end());
}

// Nothing is changed here, so a const reference is enough and the samples are shared with the
// other lists.
template <class T, std::size_t D>  // in two and three dimensions
void call_small_core_names(const samples<T, D>& of) {
    const auto& [a, b, c, d, v, w, s, s2, l, l2, r, r2, t, t2, q, q2, many, list] = of;
    using S = segment<T, D>;

    is<vectornd<T, D>>(perpendicular(v));
    is<T>(distance(make_curve_point(a, T(1)), make_curve_point(b, T(1))));
    is<pointnd<T, D>>(make_point(v));
    is<curve_point<T, D>>(make_curve_point(a, T(1)));
    is<pointnd<T, D>>(make_curve_point(a, T(1)).point());
    is<S>(make_segment(l));
    is<line<T, D>>(make_line(s));
    is<line<T, D>>(make_line(r));

    is<S>(triangle_edge(t, 0));
    is<S>(quadrilateral_edge(q, 0));
    // Edge 0 needs points in many. They are still there because call_shared_core_names cleared its
    // own copy.
    is<S>(polygon_edge(many, 0));
    is<S>(opposite_edge(t, 0));
    is<S>(reverse_segment(s));

    // Without arguments there is nothing to deduce T and D from, so both are spelled out at these
    // calls.
    is<pointnd<T, D>>(degenerate_point<T, D>());
    is<vectornd<T, D>>(degenerate_vector<T, D>());
    is<ray<T, D>>(degenerate_ray<T, D>());
    is<line<T, D>>(degenerate_line<T, D>());
    is<S>(degenerate_segment<T, D>());
    is<triangle<T, D>>(degenerate_triangle<T, D>());
    is<quadrilateral<T, D>>(degenerate_quadrilateral<T, D>());
    is<pointnd<T, D>>(positive_infinite_point<T, D>());
    is<pointnd<T, D>>(negative_infinite_point<T, D>());
}

// The number of scalars picks the overload: two make a point, four a segment, six a triangle,
// eight a quadrilateral. With all of them 1 the shapes collapse to a single place, which is enough
// to check types.
template <class T>
void call_plane_core_names(const plane_samples<T>& of) {
    const T x = 1;
    const auto &a = of.a, &b = of.b;

    is<T>(cross_product(of.v, of.w));
    is<T>(perp_product(of.v, of.w));
    is<T>(distance(x, x, x, x));
    is<T>(squared_distance(x, x, x, x));
    is<bool>(of.box == of.box2);
    is<bool>(of.round == of.round2);

    is<point2d<T>>(make_point(x, x));
    // A point with one more scalar gains a dimension, as does a vector below. The way back, from
    // three dimensions to two, is called in call_space_core_names.
    is<point3d<T>>(make_point(a, x));
    is<point2d<T>>(make_point(of.round));
    is<vector2d<T>>(make_vector(x, x));
    is<vector3d<T>>(make_vector(of.v, x));
    is<curve_point<T, 2>>(make_curve_point(x, x, x));
    is<ray<T, 2>>(make_ray(x, x, x, x));
    is<ray<T, 2>>(make_ray(a, x));
    is<segment<T, 2>>(make_segment(x, x, x, x));
    is<line<T, 2>>(make_line(x, x, x, x));
    is<rectangle<T>>(make_rectangle(x, x, x, x));
    is<rectangle<T>>(make_rectangle(a, b));
    is<triangle<T, 2>>(make_triangle(x, x, x, x, x, x));
    is<quadrilateral<T, 2>>(make_quadrilateral(x, x, x, x, x, x, x, x));
    is<quadrilateral<T, 2>>(make_quadrilateral(x, x, x, x));
    is<quadrilateral<T, 2>>(make_quadrilateral(of.box));
    is<circle<T>>(make_circle(x, x, x));
    is<circle<T>>(make_circle(a, x));
    is<circle<T>>(make_circle(a, b));
    is<circle<T>>(make_circle(a, b, of.c));
    is<polygon<T, 2>>(make_polygon(of.t));
    is<polygon<T, 2>>(make_polygon(of.q));
    is<polygon<T, 2>>(make_polygon(of.box));
    is<polygon<T, 2>>(make_polygon(of.round, 12));

    is<segment<T, 2>>(rectangle_edge(of.box, 0));
    is<point2d<T>>(rectangle_corner(of.box, 0));
    is<rectangle<T>>(degenerate_rectangle<T>());
    is<circle<T>>(degenerate_circle<T>());
}

template <class T>
void call_space_core_names(const space_samples<T, 3>& of) {
    const T x = 1;
    const auto &a = of.a, &b = of.b, &c = of.c;

    is<vector3d<T>>(cross_product(of.v, of.w));
    is<T>(triple_product(of.v, of.w, of.v));
    // Six scalars are two points of three coordinates; the plane list passes four to the same name
    // for two points of two.
    is<T>(distance(x, x, x, x, x, x));
    is<T>(squared_distance(x, x, x, x, x, x));
    is<bool>(of.box == of.box2);
    is<bool>(of.round == of.round2);

    is<point3d<T>>(make_point(x, x, x));
    is<point2d<T>>(make_point(a));
    is<point3d<T>>(make_point(of.round));
    is<vector3d<T>>(make_vector(x, x, x));
    is<vector2d<T>>(make_vector(of.v));
    is<curve_point<T, 3>>(make_curve_point(x, x, x, x));
    is<ray<T, 3>>(make_ray(x, x, x, x, x, x));
    is<segment<T, 3>>(make_segment(x, x, x, x, x, x));
    is<line<T, 3>>(make_line(x, x, x, x, x, x));
    is<box<T, 3>>(make_box(x, x, x, x, x, x));
    is<box<T, 3>>(make_box(a, b));
    is<triangle<T, 3>>(make_triangle(x, x, x, x, x, x, x, x, x));
    is<quadrilateral<T, 3>>(make_quadrilateral(x, x, x, x, x, x, x, x, x, x, x, x));
    is<sphere<T, 3>>(make_sphere(x, x, x, x));
    is<sphere<T, 3>>(make_sphere(a, x));
    is<sphere<T, 3>>(make_sphere(a, b));
    is<plane<T, 3>>(make_plane(x, x, x, x, x, x, x, x, x));
    is<plane<T, 3>>(make_plane(a, b, c));
    is<plane<T, 3>>(make_plane(of.t));

    is<point3d<T>>(box_corner(of.box, 0));
    is<sphere<T, 3>>(degenerate_sphere<T>());
}

// The makers without arguments carry an nd suffix here, unlike the names that
// call_small_core_names uses for two and three dimensions.
template <class T, std::size_t D>  // from four dimensions on
void call_large_core_names(const space_samples<T, D>& of) {
    is<box<T, D>>(make_box(of.a, of.b));
    is<sphere<T, D>>(make_sphere(of.a, T(1)));
    is<polygon<T, D>>(make_polygon(of.t));
    is<polygon<T, D>>(make_polygon(of.q));

    is<pointnd<T, D>>(degenerate_pointnd<T, D>());
    is<vectornd<T, D>>(degenerate_vectornd<T, D>());
    is<ray<T, D>>(degenerate_raynd<T, D>());
    is<line<T, D>>(degenerate_linend<T, D>());
    is<segment<T, D>>(degenerate_segmentnd<T, D>());
    is<triangle<T, D>>(degenerate_trianglend<T, D>());
    is<quadrilateral<T, D>>(degenerate_quadrilateralnd<T, D>());
    is<box<T, D>>(degenerate_boxnd<T, D>());
    is<sphere<T, D>>(degenerate_spherend<T, D>());
    is<pointnd<T, D>>(positive_infinite_pointnd<T, D>());
    is<pointnd<T, D>>(negative_infinite_pointnd<T, D>());
}

template <class T>
void call_core_names() {
    call_scalar_names<T>();
    // A const object without an initialiser compiles only if its type sets its own defaults, so
    // the sample types have to keep doing that.
    const plane_samples<T> flat;
    const space_samples<T, 3> solid;
    call_shared_core_names<T, 2>(flat);
    call_shared_core_names<T, 3>(solid);
    call_small_core_names<T, 2>(flat);
    call_small_core_names<T, 3>(solid);
    call_plane_core_names(flat);
    call_space_core_names(solid);
    // D is deduced from the sample object passed in, so one lambda serves all the dimensions it is
    // called with.
    in_many_dimensions<T>([]<std::size_t D>(const space_samples<T, D>& of) {
        call_shared_core_names<T, D>(of);
        call_large_core_names(of);
    });
}

}  // namespace Kyexgeo
