// What shapes measure: areas, perimeters, bounding rectangles and boxes, and their shadow on a line.
//
// Nothing here compares with a tolerance, but for what a point in a rectangle or a box is.
#pragma once
#include "exgeo/point_on.h"

namespace Kyexgeo {

// ---- Areas ----------------------------------------------------------------------------------------------------------

// In the plane the areas of triangles and quadrilaterals have a sign: above 0 for counter-clockwise corners.
template <class T>
inline T triangle_area(const point2d<T>& a, const point2d<T>& b, const point2d<T>& c) {
    return cross_product(b - a, c - a) * T(0.5);
}
template <class T>
inline T triangle_area(const point3d<T>& a, const point3d<T>& b, const point3d<T>& c) {
    return vector_norm(cross_product(b - a, c - a)) * T(0.5);
}
template <class T, std::size_t D>
inline T triangle_area(const triangle<T, D>& t) {
    return triangle_area(t[0], t[1], t[2]);
}

template <class T>
inline T quadrilateral_area(const quadrilateral<T, 2>& q) {
    return cross_product(q[2] - q[0], q[3] - q[1]) * T(0.5);
}
// Two triangles on the diagonal from corner 0 to 2. They lie on one side of it when the diagonal runs outside.
template <class T>
inline T quadrilateral_area(const quadrilateral<T, 3>& q) {
    const vector3d<T> first = cross_product(q[1] - q[0], q[2] - q[0]), second = cross_product(q[3] - q[2], q[0] - q[2]);
    const T a = vector_norm(first) * T(0.5), b = vector_norm(second) * T(0.5);
    return dot_product(first, second) < 0 ? abs(a - b) : a + b;
}

template <class T>
inline T rectangle_area(const rectangle<T>& r) {
    return abs(r[1].x - r[0].x) * abs(r[1].y - r[0].y);
}
template <class T>
inline T circle_area(const circle<T>& c) {
    return T(3.141592653589793) * c.radius * c.radius;
}

// Twice the area, above 0 for counter-clockwise vertices and 0 for fewer than three. Summed from vertex 0: far from the
// origin the products of the coordinates themselves would lose the figure.
template <class T>
inline T signed_double_area(const polygon<T, 2>& p) {
    T sum = 0;
    for (std::size_t i = 2; i < p.size(); ++i) sum += cross_product(p[i - 1] - p[0], p[i] - p[0]);
    return sum;
}
template <class T>
inline T polygon_area(const polygon<T, 2>& p) {
    return abs(signed_double_area(p) * T(0.5));
}

// ---- Perimeters -----------------------------------------------------------------------------------------------------

template <class T, std::size_t D>
inline T triangle_perimeter(const pointnd<T, D>& a, const pointnd<T, D>& b, const pointnd<T, D>& c) {
    return distance(a, b) + distance(b, c) + distance(c, a);
}
template <class T, std::size_t D>
inline T triangle_perimeter(const triangle<T, D>& t) {
    return triangle_perimeter(t[0], t[1], t[2]);
}
template <class T, std::size_t D>
inline T quadrilateral_perimeter(const quadrilateral<T, D>& q) {
    return distance(q[0], q[1]) + distance(q[1], q[2]) + distance(q[2], q[3]) + distance(q[3], q[0]);
}
template <class T>
inline T rectangle_perimeter(const rectangle<T>& r) {
    return 2 * (abs(r[1].x - r[0].x) + abs(r[1].y - r[0].y));
}
// Below 0 for a radius below 0.
template <class T>
inline T circle_perimeter(const circle<T>& c) {
    return 2 * T(3.141592653589793) * c.radius;
}
// A plane polygon under three vertices has none; from three dimensions on, two vertices count there and back.
template <class T, std::size_t D>
inline T polygon_perimeter(const polygon<T, D>& p) {
    if (p.size() < (D == 2 ? 3u : 1u)) return 0;
    T sum = distance(p.back(), p[0]);
    for (std::size_t i = 1; i < p.size(); ++i) sum += distance(p[i - 1], p[i]);
    return sum;
}

// ---- Bounding rectangles and boxes: the least corner in slot 0, the greatest in slot 1 ------------------------------

template <class T, std::size_t D>
inline void extend_bounds(pointnd<T, D>& least, pointnd<T, D>& greatest, const pointnd<T, D>& p) {
    for (std::size_t i = 0; i < D; ++i) {
        if (least[i] > p[i])
            least[i] = p[i];
        else if (p[i] > greatest[i])
            greatest[i] = p[i];
    }
}
// Of a list of points; an empty one gives both corners at the origin.
template <class Bound, class Points>
inline Bound bounds(const Points& points) {
    Bound r;
    if (std::begin(points) != std::end(points)) r[0] = r[1] = *std::begin(points);
    for (const auto& p : points) extend_bounds(r[0], r[1], p);
    return r;
}

template <class T>
inline rectangle<T> segment_bounding_rectangle(const segment<T, 2>& s) {
    return bounds<rectangle<T>>(s.point);
}
template <class T>
inline rectangle<T> triangle_bounding_rectangle(const triangle<T, 2>& t) {
    return bounds<rectangle<T>>(t.point);
}
template <class T>
inline rectangle<T> rectangle_bounding_rectangle(const rectangle<T>& r) {
    return bounds<rectangle<T>>(r.point);
}
template <class T>
inline rectangle<T> quadrilateral_bounding_rectangle(const quadrilateral<T, 2>& q) {
    return bounds<rectangle<T>>(q.point);
}
// A radius below 0 puts the greatest corner first.
template <class T>
inline rectangle<T> circle_bounding_rectangle(const circle<T>& c) {
    return make_rectangle(c.x - c.radius, c.y - c.radius, c.x + c.radius, c.y + c.radius);
}
// Fewer than three vertices give both corners at the origin.
template <class T>
inline rectangle<T> polygon_bounding_rectangle(const polygon<T, 2>& p) {
    return p.size() < 3 ? rectangle<T>{} : bounds<rectangle<T>>(p);
}
template <class T>
inline box<T, 3> segment_bounding_box(const segment<T, 3>& s) {
    return bounds<box<T, 3>>(s.point);
}
template <class T>
inline box<T, 3> triangle_bounding_box(const triangle<T, 3>& t) {
    return bounds<box<T, 3>>(t.point);
}
template <class T>
inline box<T, 3> box_bounding_box(const box<T, 3>& b) {
    return segment_bounding_box(make_segment(b[0], b[1]));
}
template <class T>
inline box<T, 3> quadrilateral_bounding_box(const quadrilateral<T, 3>& q) {
    return bounds<box<T, 3>>(q.point);
}
template <class T>
inline box<T, 3> sphere_bounding_box(const sphere<T, 3>& s) {
    return make_box(s.x - s.radius, s.y - s.radius, s.z - s.radius, s.x + s.radius, s.y + s.radius, s.z + s.radius);
}
template <class T>
inline box<T, 3> polygon_bounding_box(const polygon<T, 3>& p) {
    return bounds<box<T, 3>>(p);
}

// The same into loose coordinates.
template <class T>
inline void unpack(const rectangle<T>& r, T& x1, T& y1, T& x2, T& y2) {
    unpack(r[0], x1, y1);
    unpack(r[1], x2, y2);
}
template <class T>
inline void unpack(const box<T, 3>& b, T& x1, T& y1, T& z1, T& x2, T& y2, T& z2) {
    unpack(b[0], x1, y1, z1);
    unpack(b[1], x2, y2, z2);
}
template <class T>
inline void segment_bounding_rectangle(const segment<T, 2>& s, T& x1, T& y1, T& x2, T& y2) {
    unpack(segment_bounding_rectangle(s), x1, y1, x2, y2);
}
template <class T>
inline void triangle_bounding_rectangle(const triangle<T, 2>& t, T& x1, T& y1, T& x2, T& y2) {
    unpack(triangle_bounding_rectangle(t), x1, y1, x2, y2);
}
template <class T>
inline void rectangle_bounding_rectangle(const rectangle<T>& r, T& x1, T& y1, T& x2, T& y2) {
    unpack(rectangle_bounding_rectangle(r), x1, y1, x2, y2);
}
template <class T>
inline void quadrilateral_bounding_rectangle(const quadrilateral<T, 2>& q, T& x1, T& y1, T& x2, T& y2) {
    unpack(quadrilateral_bounding_rectangle(q), x1, y1, x2, y2);
}
template <class T>
inline void circle_bounding_rectangle(const circle<T>& c, T& x1, T& y1, T& x2, T& y2) {
    unpack(circle_bounding_rectangle(c), x1, y1, x2, y2);
}
template <class T>
inline void polygon_bounding_rectangle(const polygon<T, 2>& p, T& x1, T& y1, T& x2, T& y2) {
    unpack(polygon_bounding_rectangle(p), x1, y1, x2, y2);
}
template <class T>
inline void segment_bounding_box(const segment<T, 3>& s, T& x1, T& y1, T& z1, T& x2, T& y2, T& z2) {
    unpack(segment_bounding_box(s), x1, y1, z1, x2, y2, z2);
}
template <class T>
inline void triangle_bounding_box(const triangle<T, 3>& t, T& x1, T& y1, T& z1, T& x2, T& y2, T& z2) {
    unpack(triangle_bounding_box(t), x1, y1, z1, x2, y2, z2);
}
template <class T>
inline void box_bounding_box(const box<T, 3>& b, T& x1, T& y1, T& z1, T& x2, T& y2, T& z2) {
    unpack(box_bounding_box(b), x1, y1, z1, x2, y2, z2);
}
template <class T>
inline void quadrilateral_bounding_box(const quadrilateral<T, 3>& q, T& x1, T& y1, T& z1, T& x2, T& y2, T& z2) {
    unpack(quadrilateral_bounding_box(q), x1, y1, z1, x2, y2, z2);
}
template <class T>
inline void sphere_bounding_box(const sphere<T, 3>& s, T& x1, T& y1, T& z1, T& x2, T& y2, T& z2) {
    unpack(sphere_bounding_box(s), x1, y1, z1, x2, y2, z2);
}
template <class T>
inline void polygon_bounding_box(const polygon<T, 3>& p, T& x1, T& y1, T& z1, T& x2, T& y2, T& z2) {
    unpack(polygon_bounding_box(p), x1, y1, z1, x2, y2, z2);
}

// ---- Shapes grown just enough to take in a point; one that holds it already comes back as it is ---------------------

template <class T>
inline rectangle<T> grow_rectangle_to_point(const rectangle<T>& r, const point2d<T>& p) {
    return point_in_rectangle(p, r) ? r : triangle_bounding_rectangle(make_triangle(r[0], r[1], p));
}
template <class T>
inline box<T, 3> grow_box_to_point(const box<T, 3>& b, const point3d<T>& p) {
    return point_in_box(p, b) ? b : triangle_bounding_box(make_triangle(b[0], b[1], p));
}
// For a circle or a sphere: the far side from the point stays where it is.
template <class Ball, class T, std::size_t D>
inline Ball grow_ball_to_point(const Ball& ball, const pointnd<T, D>& p) {
    const vectornd<T, D> v = p - make_point(ball);
    const T squared_length = dot_product(v, v);
    if (!(squared_length > sqr(ball.radius))) return ball;
    const T length = sqrt(squared_length), radius = (ball.radius + length) * T(0.5);
    const vectornd<T, D> shift = v * ((radius - ball.radius) / length);
    Ball grown = map_points(ball, [&](const pointnd<T, D>& centre) { return centre + shift; });
    grown.radius = radius;
    return grown;
}
template <class T>
inline circle<T> grow_circle_to_point(const circle<T>& c, const point2d<T>& p) {
    return grow_ball_to_point(c, p);
}
template <class T>
inline sphere<T, 3> grow_sphere_to_point(const sphere<T, 3>& s, const point3d<T>& p) {
    return grow_ball_to_point(s, p);
}

// ---- The stretch of a line that a shape covers when its points move to their feet on it -----------------------------
// It runs from the least to the greatest foot in the exact order of points, whichever way the line was given.

// An empty list gives the degenerate segment.
template <class Points, class T, std::size_t D>
inline segment<T, D> project_points_onto_line(const Points& points, const line<T, D>& l) {
    if (std::begin(points) == std::end(points)) return degenerate_segment<T, D>();
    pointnd<T, D> least = closest_point_on_line(l, *std::begin(points)), greatest = least;
    for (const pointnd<T, D>& p : points) {
        const pointnd<T, D> foot = closest_point_on_line(l, p);
        if (foot < least) least = foot;
        if (foot > greatest) greatest = foot;
    }
    return make_segment(least, greatest);
}
template <class T, std::size_t D>
inline segment<T, D> project_point_onto_line(const pointnd<T, D>& p, const line<T, D>& l) {
    const pointnd<T, D> foot = closest_point_on_line(l, p);
    return make_segment(foot, foot);
}
template <class T, std::size_t D>
inline segment<T, D> project_triangle_onto_line(const triangle<T, D>& t, const line<T, D>& l) {
    return project_points_onto_line(t.point, l);
}
template <class T, std::size_t D>
inline segment<T, D> project_quadrilateral_onto_line(const quadrilateral<T, D>& q, const line<T, D>& l) {
    return project_points_onto_line(q.point, l);
}
template <class T, std::size_t D>
inline segment<T, D> project_polygon_onto_line(const polygon<T, D>& p, const line<T, D>& l) {
    return project_points_onto_line(p, l);
}

// Of all the corners between a and b only the first and the last along the line matter.
template <class T, std::size_t D>
inline segment<T, D> project_corners_onto_line(const pointnd<T, D>& a, const pointnd<T, D>& b, const line<T, D>& l) {
    pointnd<T, D> corner[2];
    for (std::size_t i = 0; i < D; ++i) {
        const bool rising = (a[i] < b[i]) == (l[0][i] < l[1][i]);
        corner[0][i] = rising ? a[i] : b[i];
        corner[1][i] = rising ? b[i] : a[i];
    }
    return project_points_onto_line(corner, l);
}
template <class T>
inline segment<T, 2> project_rectangle_onto_line(const rectangle<T>& r, const line<T, 2>& l) {
    return project_corners_onto_line(r[0], r[1], l);
}
template <class T, std::size_t D>
inline segment<T, D> project_box_onto_line(const box<T, D>& b, const line<T, D>& l) {
    return project_corners_onto_line(b[0], b[1], l);
}

// A radius to either side of the centre's foot.
template <class T, std::size_t D>
inline segment<T, D> project_ball_onto_line(const pointnd<T, D>& centre, const T& radius, const line<T, D>& l) {
    const pointnd<T, D> foot = closest_point_on_line(l, centre);
    const vectornd<T, D> reach = normalize(l[0] - l[1]) * radius;
    const pointnd<T, D> ends[] = {foot + reach, foot - reach};
    return project_points_onto_line(ends, l);
}
template <class T>
inline segment<T, 2> project_circle_onto_line(const circle<T>& c, const line<T, 2>& l) {
    return project_ball_onto_line(make_point(c), c.radius, l);
}
template <class T, std::size_t D>
inline segment<T, D> project_sphere_onto_line(const sphere<T, D>& s, const line<T, D>& l) {
    return project_ball_onto_line(make_point(s), s.radius, l);
}

}  // namespace Kyexgeo
