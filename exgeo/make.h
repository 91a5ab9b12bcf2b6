// The builders of points, vectors and shapes, and the degenerate values by which an operation says that it has no
// answer.
//
// A builder stores what it is given, in the order given: it checks, sorts and normalises nothing, but for the direction
// of a ray in two and three dimensions.
#pragma once
#include "exgeo/vector.h"

namespace Kyexgeo {

// ---- Points and vectors ---------------------------------------------------------------------------------------------

template <std::floating_point T>
inline point2d<T> make_point(const T& x, const T& y) {
    return {x, y};
}
// The argument count picks the dimension. All coordinates must share one floating-point type,
// since T is deduced from each of them: a float beside a double, or a plain integer, does not
// match this builder.
template <std::floating_point T>
inline point3d<T> make_point(const T& x, const T& y, const T& z) {
    return {x, y, z};
}
template <class T>
inline point2d<T> make_point(const point3d<T>& p) {
    // Drops z, so points that differ only in height become the same plane point.
    return {p.x, p.y};
}
template <class T>
inline point3d<T> make_point(const point2d<T>& p, const scalar<T>& z) {
    return {p.x, p.y, z};
}
template <class T, std::size_t D>
inline pointnd<T, D> make_point(const vectornd<T, D>& v) {
    // Relies on a vector converting to a point by itself. The way back, make_vector of a point,
    // has to copy coordinate by coordinate.
    return v;
}
template <class T>
inline point2d<T> make_point(const circle<T>& c) {
    return {c.x, c.y};
}
// The sphere of three dimensions keeps its centre in x, y and z, the others in one centre field.
// This overload is the more specialised, so it wins for D of 3. With the circle overload it lets
// grow_ball_to_point ask any ball for its centre in the same way.
template <class T>
inline point3d<T> make_point(const sphere<T, 3>& s) {
    return {s.x, s.y, s.z};
}
template <class T, std::size_t D>
inline pointnd<T, D> make_point(const sphere<T, D>& s) {
    return s.centre;
}

template <std::floating_point T>
inline vector2d<T> make_vector(const T& x, const T& y) {
    return {x, y};
}
template <std::floating_point T>
inline vector3d<T> make_vector(const T& x, const T& y, const T& z) {
    return {x, y, z};
}
template <class T>
inline vector2d<T> make_vector(const vector3d<T>& v) {
    return {v.x, v.y};
}
template <class T>
inline vector3d<T> make_vector(const vector2d<T>& v, const scalar<T>& z) {
    return {v.x, v.y, z};
}
// Template arguments T and D are deduced from the point; build asks the lambda for coordinate i
// and fills the vector with the answers.
template <class T, std::size_t D>
inline vectornd<T, D> make_vector(const pointnd<T, D>& p) {
    return build<vectornd<T, D>, D>([&](std::size_t i) { return p[i]; });
}

template <class T, std::size_t D>
inline curve_point<T, D> make_curve_point(const pointnd<T, D>& p, const scalar<T>& t) {
    return {p, t};
}
// The last number is stored beside the point and is not a coordinate: (1.0, 2.0, 0.5) holds the
// point (1, 2) and 0.5. Four numbers therefore make a curve point in space, not one of four
// dimensions.
template <std::floating_point T>
inline curve_point<T, 2> make_curve_point(const T& x, const T& y, const T& t) {
    return {{x, y}, t};
}
template <std::floating_point T>
inline curve_point<T, 3> make_curve_point(const T& x, const T& y, const T& z, const T& t) {
    return {{x, y, z}, t};
}

// ---- Rays, segments and lines ---------------------------------------------------------------------------------------

// Of unit direction in two and three dimensions; beyond, the direction stays as given.
template <class T, std::size_t D>
inline ray<T, D> make_ray(const pointnd<T, D>& origin, const vectornd<T, D>& direction) {
    if constexpr (D > 3) return {origin, direction};
    // The length of the given direction is lost here: (3, 4) is stored as (0.6, 0.8). Code that
    // needs the length must keep it apart from the ray.
    return {origin, normalize(direction)};
}
template <std::floating_point T>
inline ray<T, 2> make_ray(const T& ox, const T& oy, const T& dx, const T& dy) {
    // Goes through the general builder instead of filling the ray itself, so that loose
    // coordinates get a unit direction too.
    return make_ray(make_point(ox, oy), make_vector(dx, dy));
}
template <std::floating_point T>
inline ray<T, 3> make_ray(const T& ox, const T& oy, const T& oz, const T& dx, const T& dy, const T& dz) {
    return make_ray(make_point(ox, oy, oz), make_vector(dx, dy, dz));
}
// The angle in degrees, counter-clockwise from the x axis.
template <class T>
inline ray<T, 2> make_ray(const point2d<T>& origin, const scalar<T>& angle) {
    // The point one unit from the origin at this angle serves as the direction: 90 degrees gives
    // (0, 1), up to rounding.
    return make_ray(origin, make_vector(point_at_angle(point2d<T>{}, angle, T(1))));
}

template <class T, std::size_t D>
inline segment<T, D> make_segment(const pointnd<T, D>& a, const pointnd<T, D>& b) {
    return {{{a, b}}};
}
template <std::floating_point T>
inline segment<T, 2> make_segment(const T& x1, const T& y1, const T& x2, const T& y2) {
    return make_segment(make_point(x1, y1), make_point(x2, y2));
}
template <std::floating_point T>
inline segment<T, 3> make_segment(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2) {
    return make_segment(make_point(x1, y1, z1), make_point(x2, y2, z2));
}
// Keeps the two points that define the line as the ends, so the segment's length depends on which
// two points the line was built from.
template <class T, std::size_t D>
inline segment<T, D> make_segment(const line<T, D>& l) {
    return make_segment(l[0], l[1]);
}

template <class T, std::size_t D>
inline line<T, D> make_line(const pointnd<T, D>& a, const pointnd<T, D>& b) {
    return {{{a, b}}};
}
template <std::floating_point T>
inline line<T, 2> make_line(const T& x1, const T& y1, const T& x2, const T& y2) {
    return make_line(make_point(x1, y1), make_point(x2, y2));
}
template <std::floating_point T>
inline line<T, 3> make_line(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2) {
    return make_line(make_point(x1, y1, z1), make_point(x2, y2, z2));
}
template <class T, std::size_t D>
inline line<T, D> make_line(const segment<T, D>& s) {
    return make_line(s[0], s[1]);
}
template <class T, std::size_t D>
inline line<T, D> make_line(const ray<T, D>& r) {
    // The second point lies one direction further on: origin (1, 2) with direction (0, 1) gives
    // (1, 2) and (1, 3). The line also runs behind the origin, and a zero direction would leave
    // two equal points that fix no line.
    return make_line(r.origin, r.origin + r.direction);
}

// ---- Shapes ---------------------------------------------------------------------------------------------------------

template <class T>
inline rectangle<T> make_rectangle(const point2d<T>& a, const point2d<T>& b) {
    return {{{a, b}}};
}
template <std::floating_point T>
inline rectangle<T> make_rectangle(const T& x1, const T& y1, const T& x2, const T& y2) {
    return make_rectangle(make_point(x1, y1), make_point(x2, y2));
}

// As with rectangles, the corners may come in either order; box_bounding_box gives the same box
// with its least corner first.
template <class T, std::size_t D>
inline box<T, D> make_box(const pointnd<T, D>& a, const pointnd<T, D>& b) {
    return {{{a, b}}};
}
template <std::floating_point T>
inline box<T, 3> make_box(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2) {
    return make_box(make_point(x1, y1, z1), make_point(x2, y2, z2));
}

// The order of the corners decides the sign of triangle_area in the plane: (0, 0), (4, 0), (0, 3)
// measure 6, and with the last two swapped -6.
template <class T, std::size_t D>
inline triangle<T, D> make_triangle(const pointnd<T, D>& a, const pointnd<T, D>& b, const pointnd<T, D>& c) {
    return {{{a, b, c}}};
}
template <std::floating_point T>
inline triangle<T, 2> make_triangle(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3) {
    return make_triangle(make_point(x1, y1), make_point(x2, y2), make_point(x3, y3));
}
template <std::floating_point T>
inline triangle<T, 3> make_triangle(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                    const T& x3, const T& y3, const T& z3) {
    return make_triangle(make_point(x1, y1, z1), make_point(x2, y2, z2), make_point(x3, y3, z3));
}

// The corners must follow the outline. quadrilateral_area in the plane takes 0 to 2 and 1 to 3 as
// the diagonals, and quadrilateral_perimeter walks 0, 1, 2, 3 and back to 0, so corners in another
// order measure another figure.
template <class T, std::size_t D>
inline quadrilateral<T, D> make_quadrilateral(const pointnd<T, D>& a, const pointnd<T, D>& b, const pointnd<T, D>& c,
                                              const pointnd<T, D>& d) {
    return {{{a, b, c, d}}};
}
template <std::floating_point T>
inline quadrilateral<T, 2> make_quadrilateral(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3,
                                              const T& y3, const T& x4, const T& y4) {
    return make_quadrilateral(make_point(x1, y1), make_point(x2, y2), make_point(x3, y3), make_point(x4, y4));
}
template <std::floating_point T>
inline quadrilateral<T, 3> make_quadrilateral(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2,
                                              const T& z2, const T& x3, const T& y3, const T& z3, const T& x4,
                                              const T& y4, const T& z4) {
    return make_quadrilateral(make_point(x1, y1, z1), make_point(x2, y2, z2), make_point(x3, y3, z3),
                              make_point(x4, y4, z4));
}
// The outline of the rectangle between two opposite corners.
template <std::floating_point T>
inline quadrilateral<T, 2> make_quadrilateral(const T& x1, const T& y1, const T& x2, const T& y2) {
    // Corners (0, 0) and (4, 3) give (0, 0), (4, 0), (4, 3), (0, 3), which is counter-clockwise.
    // If just one of x and y falls from the first corner to the second, the outline runs clockwise
    // and its signed area is below 0.
    return make_quadrilateral(x1, y1, x2, y1, x2, y2, x1, y2);
}
template <class T>
inline quadrilateral<T, 2> make_quadrilateral(const rectangle<T>& r) {
    return make_quadrilateral(r[0].x, r[0].y, r[1].x, r[1].y);
}

template <class T>
inline circle<T> make_circle(const point2d<T>& centre, const scalar<T>& radius) {
    return {centre.x, centre.y, radius};
}
template <std::floating_point T>
inline circle<T> make_circle(const T& x, const T& y, const T& radius) {
    return {x, y, radius};
}
template <class T, std::size_t D>
inline sphere<T, D> make_sphere(const pointnd<T, D>& centre, const scalar<T>& radius) {
    // Decided at compile time, because the two kinds of sphere have different fields: the branch
    // not taken is discarded and need not fit the type.
    if constexpr (D == 3)
        return {centre.x, centre.y, centre.z, radius};
    else
        return {centre, radius};
}
template <std::floating_point T>
inline sphere<T, 3> make_sphere(const T& x, const T& y, const T& z, const T& radius) {
    return {x, y, z, radius};
}
// The circle that has ab as its diameter.
template <class T>
inline circle<T> make_circle(const point2d<T>& a, const point2d<T>& b) {
    // The centre is the midpoint and the radius half the distance: (0, 0) and (4, 0) give centre
    // (2, 0) and radius 2. Equal points give radius 0.
    return make_circle((a + b) * T(0.5), distance(a, b) * T(0.5));
}
template <class T>
inline sphere<T, 3> make_sphere(const point3d<T>& a, const point3d<T>& b) {
    return make_sphere((a + b) * T(0.5), distance(a, b) * T(0.5));
}
template <class T>
inline circle<T> make_circle(const point2d<T>& a, const point2d<T>& b, const point2d<T>& c) {
    // The circle through all three points, unlike the builder from two, which takes them as the
    // ends of a diameter.
    return circumcircle(a, b, c);
}

// The normal points to the side from which a, b, c run counter-clockwise.
template <class T>
inline plane<T, 3> make_plane(const point3d<T>& a, const point3d<T>& b, const point3d<T>& c) {
    // The three points must not lie on one line: the cross product is then zero and fixes no
    // normal. Swapping b and c turns the normal round.
    const vector3d<T> normal = normalize(cross_product(b - a, c - a));
    // The first value is the dot product that the normal has with every point of the plane. For
    // (0, 0, 5), (1, 0, 5), (0, 1, 5) the normal is (0, 0, 1) and the value 5; with b and c
    // swapped both change sign, and the plane is the same.
    return {dot_product(normal, make_vector(a)), normal};
}
template <std::floating_point T>
inline plane<T, 3> make_plane(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2, const T& x3,
                              const T& y3, const T& z3) {
    return make_plane(make_point(x1, y1, z1), make_point(x2, y2, z2), make_point(x3, y3, z3));
}
template <class T>
inline plane<T, 3> make_plane(const triangle<T, 3>& t) {
    return make_plane(t[0], t[1], t[2]);
}

// ---- Polygons -------------------------------------------------------------------------------------------------------

template <class T, std::size_t D>
inline polygon<T, D> polygon_of(const pointnd<T, D>* points, std::size_t n) {
    // Starts with no vertices, so that push_back puts points[i] at index i; reserve only sets
    // memory aside. The caller must provide n readable points, and with n of 0 the pointer is not
    // read.
    polygon<T, D> r(0);
    r.reserve(n);
    for (std::size_t i = 0; i < n; ++i) r.push_back(points[i]);
    return r;
}
template <class T, std::size_t D>
inline polygon<T, D> make_polygon(const std::vector<pointnd<T, D>>& points) {
    // The vertices are copied, so the polygon does not depend on the vector afterwards. The first
    // vertex should not be repeated at the end, as polygon_perimeter adds the closing edge itself.
    return polygon_of(points.data(), points.size());
}
template <class T, std::size_t D>
inline polygon<T, D> make_polygon(const triangle<T, D>& t) {
    return polygon_of(t.point, 3);
}
template <class T, std::size_t D>
inline polygon<T, D> make_polygon(const quadrilateral<T, D>& q) {
    return polygon_of(q.point, 4);
}
template <class T>
inline polygon<T, 2> make_polygon(const rectangle<T>& r) {
    // Takes its winding from the outline, so signed_double_area depends on the corner order: (0,
    // 0) and (4, 3) give 24, (4, 0) and (0, 3) give -24.
    return make_polygon(make_quadrilateral(r));
}
// The regular polygon of n vertices inscribed in the circle, from the direction of the x axis counter-clockwise.
template <class T>
inline polygon<T, 2> make_polygon(const circle<T>& c, std::uint32_t n) {
    // Degrees between neighbouring vertices. The 360.0 keeps the division from being one of
    // integers, which would cut 360 / 7 down to 51.
    const T step = T(360.0 / n);
    polygon<T, 2> r(0);
    r.reserve(n);
    // Each vertex is turned from the start point by its own multiple of the step, so rounding does
    // not add up from one to the next. Radius 2 about the origin with n of 4 gives (2, 0), (0, 2),
    // (-2, 0), (0, -2), up to rounding. An n of 0 leaves the polygon empty.
    for (std::uint32_t i = 0; i < n; ++i)
        r.push_back(rotate_point(step * T(i), make_point(c.x + c.radius, c.y), make_point(c)));
    return r;
}

// ---- Degenerate values: every coordinate and radius is +infinity ----------------------------------------------------

template <class T, std::size_t D>
inline pointnd<T, D> positive_infinite_point() {
    return build<pointnd<T, D>, D>([](std::size_t) { return infinity<T>(); });
}
// Not a degenerate value: its coordinates are -infinity, below those of any finite point.
template <class T, std::size_t D>
inline pointnd<T, D> negative_infinite_point() {
    return build<pointnd<T, D>, D>([](std::size_t) { return -infinity<T>(); });
}
template <class T, std::size_t D>
inline pointnd<T, D> degenerate_point() {
    // The same value as positive_infinite_point, so a caller cannot tell the two apart. Test the
    // coordinates themselves and not a difference or distance: infinity minus infinity is NaN,
    // which compares equal to nothing.
    return positive_infinite_point<T, D>();
}
template <class T, std::size_t D>
inline vectornd<T, D> degenerate_vector() {
    return build<vectornd<T, D>, D>([](std::size_t) { return infinity<T>(); });
}
template <class T, std::size_t D>
inline ray<T, D> degenerate_ray() {
    // Filled directly and not through make_ray, whose normalising would divide infinity by
    // infinity and put NaN where the infinite direction should be.
    return {degenerate_point<T, D>(), degenerate_vector<T, D>()};
}
template <class T, std::size_t D>
inline line<T, D> degenerate_line() {
    const pointnd<T, D> p = degenerate_point<T, D>();
    return make_line(p, p);
}
// What project_points_onto_line returns for an empty list of points.
template <class T, std::size_t D>
inline segment<T, D> degenerate_segment() {
    const pointnd<T, D> p = degenerate_point<T, D>();
    return make_segment(p, p);
}
template <class T, std::size_t D>
inline triangle<T, D> degenerate_triangle() {
    const pointnd<T, D> p = degenerate_point<T, D>();
    return make_triangle(p, p, p);
}
template <class T, std::size_t D>
inline quadrilateral<T, D> degenerate_quadrilateral() {
    const pointnd<T, D> p = degenerate_point<T, D>();
    return make_quadrilateral(p, p, p, p);
}
template <class T>
inline rectangle<T> degenerate_rectangle() {
    const point2d<T> p = degenerate_point<T, 2>();
    return make_rectangle(p, p);
}
template <class T>
inline circle<T> degenerate_circle() {
    // The radius is infinite as well as the centre, so either one shows that there is no circle.
    return make_circle(degenerate_point<T, 2>(), infinity<T>());
}
template <class T>
inline sphere<T, 3> degenerate_sphere() {
    return make_sphere(degenerate_point<T, 3>(), infinity<T>());
}

// The names of four dimensions and more.
template <class T, std::size_t D>
inline pointnd<T, D> degenerate_pointnd() {
    // The name sets no limit on D: with 2 or 3 it gives the same value as degenerate_point. T and
    // D must be written out, as there is no argument to deduce them from.
    return degenerate_point<T, D>();
}
template <class T, std::size_t D>
inline vectornd<T, D> degenerate_vectornd() {
    return degenerate_vector<T, D>();
}
template <class T, std::size_t D>
inline ray<T, D> degenerate_raynd() {
    return degenerate_ray<T, D>();
}
template <class T, std::size_t D>
inline line<T, D> degenerate_linend() {
    return degenerate_line<T, D>();
}
template <class T, std::size_t D>
inline segment<T, D> degenerate_segmentnd() {
    return degenerate_segment<T, D>();
}
template <class T, std::size_t D>
inline triangle<T, D> degenerate_trianglend() {
    return degenerate_triangle<T, D>();
}
template <class T, std::size_t D>
inline quadrilateral<T, D> degenerate_quadrilateralnd() {
    return degenerate_quadrilateral<T, D>();
}
template <class T, std::size_t D>
inline box<T, D> degenerate_boxnd() {
    const pointnd<T, D> p = degenerate_point<T, D>();
    return make_box(p, p);
}
template <class T, std::size_t D>
inline sphere<T, D> degenerate_spherend() {
    // make_sphere picks the fields to fill by D, so this also works for three dimensions and then
    // equals degenerate_sphere.
    return make_sphere(degenerate_point<T, D>(), infinity<T>());
}
template <class T, std::size_t D>
inline pointnd<T, D> positive_infinite_pointnd() {
    return positive_infinite_point<T, D>();
}
template <class T, std::size_t D>
inline pointnd<T, D> negative_infinite_pointnd() {
    return negative_infinite_point<T, D>();
}

}  // namespace Kyexgeo
