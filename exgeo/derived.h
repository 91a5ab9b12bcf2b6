// What is built from a triangle or an edge: further triangles, squares and conjugate points.
//
// A figure on an edge stands to the left of its direction, with the y axis pointing up. Corner i of a triangle lies
// opposite edge i + 1. Corners that coincide or lie on one line mostly leave an operation without an answer; what comes
// back then is not a number, infinite or (0, 0).
#pragma once
#include "exgeo/triangle.h"

namespace Kyexgeo {

// ---- Equilateral triangles and squares ------------------------------------------------------------------------------

template <class T>
inline point2d<T> equilateral_triangle_apex(const point2d<T>& p1, const point2d<T>& p2) {
    const T height = T(0.8660254037844386);  // of a side of 1
    const vector2d<T> v = p2 - p1;
    return {(v.x * T(0.5) - v.y * height) + p1.x, (v.y * T(0.5) + v.x * height) + p1.y};
}
template <class T>
inline void equilateral_triangle_apex(const point2d<T>& p1, const point2d<T>& p2, point2d<T>& p3) {
    p3 = equilateral_triangle_apex(p1, p2);
}
template <std::floating_point T>
inline void equilateral_triangle_apex(const T& x1, const T& y1, const T& x2, const T& y2, T& x3, T& y3) {
    unpack(equilateral_triangle_apex(make_point(x1, y1), make_point(x2, y2)), x3, y3);
}
template <class T>
inline triangle<T, 2> equilateral_triangle(const point2d<T>& p1, const point2d<T>& p2) {
    return make_triangle(p1, p2, equilateral_triangle_apex(p1, p2));
}
template <std::floating_point T>
inline triangle<T, 2> equilateral_triangle(const T& x1, const T& y1, const T& x2, const T& y2) {
    return equilateral_triangle(make_point(x1, y1), make_point(x2, y2));
}
// About its centroid, on a base parallel to the x axis.
template <class T>
inline triangle<T, 2> equilateral_triangle_at(const point2d<T>& centre, const scalar<T>& side) {
    return center_triangle_at(equilateral_triangle(-side * T(0.5), T(0), side * T(0.5), T(0)), centre);
}
template <std::floating_point T>
inline triangle<T, 2> equilateral_triangle_at(const T& x, const T& y, const T& side) {
    return equilateral_triangle_at(make_point(x, y), side);
}

template <class T>
inline quadrilateral<T, 2> square_on_segment(const point2d<T>& p1, const point2d<T>& p2) {
    const vector2d<T> outwards = perpendicular(p2 - p1);
    return make_quadrilateral(p1, p2, p2 - outwards, p1 - outwards);
}
template <class T>
inline quadrilateral<T, 2> square_on_segment(const segment<T, 2>& s) {
    return square_on_segment(s[0], s[1]);
}
template <std::floating_point T>
inline quadrilateral<T, 2> square_on_segment(const T& x1, const T& y1, const T& x2, const T& y2) {
    return square_on_segment(make_point(x1, y1), make_point(x2, y2));
}
// The two corners that follow p1 and p2.
template <class T>
inline void square_corners(const point2d<T>& p1, const point2d<T>& p2, point2d<T>& p3, point2d<T>& p4) {
    const quadrilateral<T, 2> square = square_on_segment(p1, p2);
    p3 = square[2];
    p4 = square[3];
}
template <std::floating_point T>
inline void square_corners(const T& x1, const T& y1, const T& x2, const T& y2, T& x3, T& y3, T& x4, T& y4) {
    const quadrilateral<T, 2> square = square_on_segment(x1, y1, x2, y2);
    unpack(square[2], x3, y3);
    unpack(square[3], x4, y4);
}
template <class T>
inline quadrilateral<T, 2> centered_square(const point2d<T>& centre, const scalar<T>& side) {
    return center_quadrilateral_at(square_on_segment(-side * T(0.5), T(0), side * T(0.5), T(0)), centre);
}
template <std::floating_point T>
inline quadrilateral<T, 2> centered_square(const T& x, const T& y, const T& side) {
    return centered_square(make_point(x, y), side);
}

// ---- From a base and two angles -------------------------------------------------------------------------------------

// The apex comes first and lies to the right of the base for positive angles. Angles of 180 degrees together have no
// triangle: all corners are +infinity.
template <class T>
inline triangle<T, 2> triangle_from_base_angles(const point2d<T>& p1, const point2d<T>& p2, const scalar<T>& angle1,
                                                const scalar<T>& angle2) {
    if (greater_than_or_equal(angle1 + angle2, T(180))) return degenerate_triangle<T, 2>();
    const T base = cartesian_angle(make_point(p2 - p1));
    return make_triangle(ray_intersection_point(make_ray(p1, base - angle1), make_ray(p2, base + 180 + angle2)), p1,
                         p2);
}
template <class T>
inline triangle<T, 2> triangle_from_base_angles(const segment<T, 2>& s, const scalar<T>& angle1,
                                                const scalar<T>& angle2) {
    return triangle_from_base_angles(s[0], s[1], angle1, angle2);
}
template <class T>
inline triangle<T, 2> isosceles_triangle(const point2d<T>& p1, const point2d<T>& p2, const scalar<T>& angle) {
    return triangle_from_base_angles(p1, p2, angle, angle);
}
template <class T>
inline triangle<T, 2> isosceles_triangle(const segment<T, 2>& s, const scalar<T>& angle) {
    return isosceles_triangle(s[0], s[1], angle);
}

// ---- One corner from each edge or corner of a triangle --------------------------------------------------------------

template <class F>
inline auto triangle_of(F&& corner) {
    return make_triangle(corner(0), corner(1), corner(2));
}

// Where the trisectors of neighbouring angles meet: an equilateral triangle, clockwise.
template <class T>
inline triangle<T, 2> trisector_triangle(const triangle<T, 2>& t) {
    const triangle<T, 2> w = orientation(t) == 1 ? make_triangle(t[1], t[0], t[2]) : t;
    const auto third = [&](std::size_t i) {
        return vertex_angle(w[(i + 2) % 3], w[i % 3], w[(i + 1) % 3]) * T(0.3333333333333333);
    };
    return triangle_of(
        [&](std::size_t i) { return triangle_from_base_angles(triangle_edge(w, i), third(i), third(i + 1))[0]; });
}

template <class T, std::size_t D>
inline triangle<T, D> medial_triangle(const triangle<T, D>& t) {
    return triangle_of([&](std::size_t i) { return midpoint(triangle_edge(t, i)); });
}
template <class T, std::size_t D>
inline triangle<T, D> anticomplementary_triangle(const triangle<T, D>& t) {
    return triangle_of([&](std::size_t i) { return anticomplementary_vertex(t, i); });
}
template <class T, std::size_t D>
inline triangle<T, D> excentral_triangle(const triangle<T, D>& t) {
    return triangle_of([&](std::size_t i) { return excenter(t, i); });
}

// The feet of p on the lines of the edges.
template <class T, std::size_t D>
inline triangle<T, D> pedal_triangle(const pointnd<T, D>& p, const triangle<T, D>& t) {
    return triangle_of([&](std::size_t i) { return closest_point_on_line(make_line(triangle_edge(t, i)), p); });
}
// Where the incircle touches the edges.
template <class T, std::size_t D>
inline triangle<T, D> contact_triangle(const triangle<T, D>& t) {
    return pedal_triangle(incenter(t), t);
}
// The feet of the altitudes.
template <class T, std::size_t D>
inline triangle<T, D> orthic_triangle(const triangle<T, D>& t) {
    return triangle_of(
        [&](std::size_t i) { return closest_point_on_line(make_line(triangle_edge(t, i)), t[(i + 2) % 3]); });
}
// Bounded by the perpendiculars at the feet of a point, and these are the edges themselves whatever the point.
template <class T>
inline triangle<T, 2> pedal_perpendicular_triangle(const point2d<T>&, const triangle<T, 2>& t) {
    return make_triangle(t[1], t[0], t[2]);
}

// Where the lines from the corners through p meet the lines of the opposite edges.
template <class T, std::size_t D>
inline triangle<T, D> cevian_triangle(const triangle<T, D>& t, const pointnd<T, D>& p) {
    return triangle_of([&](std::size_t i) {
        const segment<T, D> cevian = make_segment(t[i], p), side = opposite_edge(t, i);
        if constexpr (D == 2)
            return segment_intersection_point(cevian, side);
        else
            return meeting_point(make_line(cevian), make_line(side));
    });
}
// The same, but for lines that are parallel: it gives (0, 0), or t[i + 2] when they are one line.
template <class T>
inline triangle<T, 2> line_cevian_triangle(const triangle<T, 2>& t, const point2d<T>& p) {
    return triangle_of(
        [&](std::size_t i) { return line_intersection_point(make_line(t[i], p), make_line(opposite_edge(t, i))); });
}
template <class T, std::size_t D>
inline triangle<T, D> incentral_triangle(const triangle<T, D>& t) {
    return cevian_triangle(t, incenter(t));
}
// The triangle whose cevian triangle for p is t. Halfway between a corner and the opposite side p has no such vertex:
// the answer is (0, 0), in space +infinity.
template <class T, std::size_t D>
inline triangle<T, D> anticevian_triangle(const triangle<T, D>& t, const pointnd<T, D>& p) {
    return triangle_of([&](std::size_t i) {
        const pointnd<T, D> foot = closest_point_on_line(make_line(opposite_edge(t, i)), t[i]);
        const vectornd<T, D> altitude = t[i] - foot;
        const T rest = 1 - 2 * (dot_product(p - foot, altitude) / dot_product(altitude, altitude));
        if (is_equal(rest, T(0))) return D == 2 ? pointnd<T, D>{} : degenerate_point<T, D>();
        return point_at_ratio(t[i], p, 1 / rest);
    });
}

// Where the excircles touch the edges, in the order of the opposite corners.
template <class T, std::size_t D>
inline triangle<T, D> extouch_triangle(const triangle<T, D>& t) {
    return triangle_of([&](std::size_t i) { return closest_point_on_segment(opposite_edge(t, i), excenter(t, i)); });
}
template <class T>
inline circle<T> extouch_circle(const triangle<T, 2>& t) {
    return circumcircle(extouch_triangle(t));
}
// Where the excircles touch the nine-point circle.
template <class T>
inline triangle<T, 2> feuerbach_triangle(const triangle<T, 2>& t) {
    const circle<T> nine_point = nine_point_circle(t);
    return triangle_of(
        [&](std::size_t i) { return point_at_distance(make_point(nine_point), excenter(t, i), nine_point.radius); });
}

// ---- Figures on the edges of a triangle, joined by their centres ----------------------------------------------------

// centre(edge) is that of the figure to the left of the edge. Corners on one line count as counter-clockwise.
template <class T, class Centre>
inline triangle<T, 2> triangle_of_figures(const triangle<T, 2>& t, bool inside, Centre&& centre) {
    const bool left_is_inside = orientation(t) != -1;
    return triangle_of([&](std::size_t i) {
        const segment<T, 2> edge = triangle_edge(t, i);
        return centre(inside == left_is_inside ? edge : reverse_segment(edge));
    });
}
template <class T>
inline point2d<T> equilateral_centre(const segment<T, 2>& s) {
    return triangle_centroid(equilateral_triangle(s[0], s[1]));
}
template <class T>
inline point2d<T> square_centre(const segment<T, 2>& s) {
    return quadrilateral_centroid(square_on_segment(s));
}
template <class T>
inline triangle<T, 2> inner_napoleon_triangle(const triangle<T, 2>& t) {
    return triangle_of_figures(t, true, equilateral_centre<T>);
}
template <class T>
inline triangle<T, 2> outer_napoleon_triangle(const triangle<T, 2>& t) {
    return triangle_of_figures(t, false, equilateral_centre<T>);
}
template <class T>
inline triangle<T, 2> inner_vecten_triangle(const triangle<T, 2>& t) {
    return triangle_of_figures(t, true, square_centre<T>);
}
template <class T>
inline triangle<T, 2> outer_vecten_triangle(const triangle<T, 2>& t) {
    return triangle_of_figures(t, false, square_centre<T>);
}

// ---- Conjugate points -----------------------------------------------------------------------------------------------

// Where the lines from two corners through p meet when each is mirrored in the median of its corner.
template <class T, std::size_t D>
inline pointnd<T, D> median_reflection_conjugate(const pointnd<T, D>& p, const triangle<T, D>& t) {
    const auto mirrored = [&](std::size_t i) { return mirror_line(make_line(t[i], p), median_line(t, i)); };
    return meeting_point(mirrored(0), mirrored(1));
}
template <class T, std::size_t D>
inline pointnd<T, D> median_reflection_conjugate(const triangle<T, D>& t) {
    return median_reflection_conjugate(triangle_centroid(t), t);
}
// The circle through the feet of the cevians of p cuts each side a second time. The lines from the corners to these
// points meet as well: that is the conjugate.
template <class T>
inline point2d<T> cyclocevian_conjugate(const point2d<T>& p, const triangle<T, 2>& t) {
    const triangle<T, 2> feet = line_cevian_triangle(t, p);
    const point2d<T> centre = circumcenter(feet);
    const auto second_cevian = [&](std::size_t i) {
        const point2d<T> middle = closest_point_on_line(make_line(opposite_edge(t, i)), centre);
        return make_line(t[i], point_at_ratio(feet[i], middle, 2));
    };
    return line_intersection_point(second_cevian(0), second_cevian(1));
}

// ---- Two triangles in perspective -----------------------------------------------------------------------------------

// The line on which the corresponding sides of the triangles meet. There is none, and the answer is +infinity, when two
// of these sides are parallel or the three meeting points are not on one line.
template <class T, std::size_t D>
inline line<T, D> perspective_axis(const triangle<T, D>& a, const triangle<T, D>& b) {
    for (std::size_t i = 0; i < 3; ++i)
        if (robust_lines_parallel(triangle_edge(a, i), triangle_edge(b, i), T(default_epsilon)))
            return degenerate_line<T, D>();
    const triangle<T, D> x = triangle_of(
        [&](std::size_t i) { return meeting_point(make_line(triangle_edge(a, i)), make_line(triangle_edge(b, i))); });
    return robust_collinear(x[0], x[1], x[2]) ? make_line(x[0], x[1]) : degenerate_line<T, D>();
}
template <class T, std::size_t D>
inline bool triangles_in_perspective(const triangle<T, D>& a, const triangle<T, D>& b) {
    return perspective_axis(a, b)[0][0] < infinity<T>();
}

}  // namespace Kyexgeo
