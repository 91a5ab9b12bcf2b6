// Where two figures meet, as a point or as points appended to the caller's list.
//
// None of these asks first whether the figures meet: a missing answer is the value that each operation names, and
// nothing is appended to a list.
#pragma once
#include "exgeo/intersect.h"

namespace Kyexgeo {

// ---- Two segments or two lines --------------------------------------------------------------------------------------

// Where the carrying lines cross, also beyond the ends. Of parallel segments: the start of b when they share a line,
// else the end of b.
template <class T>
inline point2d<T> segment_intersection_point(const segment<T, 2>& a, const segment<T, 2>& b) {
    const vector2d<T> u = a[1] - a[0], v = b[1] - b[0], w = a[0] - b[0];
    const T d = cross_product(u, v);
    if (not_equal(d, T(0))) return point_at_ratio(a[0], a[1], cross_product(v, w) / d);
    return b[is_equal(cross_product(w, u), T(0)) ? 0 : 1];
}
// Where two lines cross. Of parallel lines: b[1] when they are one line, else (0, 0).
template <class T>
inline point2d<T> line_intersection_point(const line<T, 2>& a, const line<T, 2>& b) {
    const vector2d<T> u = a[0] - a[1], v = b[0] - b[1], w = b[1] - a[1];
    const T d = cross_product(v, u);
    if (!is_equal(d, T(0))) return point_at_ratio(b[1], b[0], cross_product(u, w) / d);
    return is_equal(cross_product(v, w), T(0)) ? b[1] : point2d<T>{};
}

// From three dimensions on figures meet when they come within `fuzzy` of each other, in the middle of their nearest
// points; else the answer is +infinity.
template <class T, std::size_t D>
inline pointnd<T, D> middle_of(const approach<T, D>& nearest, const T& fuzzy) {
    const T gap = nearest.squared_gap, allowed = sqr(fuzzy);
    const bool meet = D == 3 ? gap <= allowed : less_than_or_equal(gap, allowed);
    return meet ? (nearest.p + nearest.q) * T(0.5) : positive_infinite_point<T, D>();
}
template <class T, std::size_t D>
inline pointnd<T, D> segment_intersection_point(const segment<T, D>& a, const segment<T, D>& b,
                                                const scalar<T>& fuzzy) {
    return middle_of(closest_approach<true>(a, b), fuzzy);
}
template <class T, std::size_t D>
inline pointnd<T, D> line_intersection_point(const line<T, D>& a, const line<T, D>& b, const scalar<T>& fuzzy) {
    return middle_of(closest_approach<false>(a, b), fuzzy);
}

// Where two lines meet that are known to meet, such as the altitudes of a triangle. In space they do so only up to
// rounding, which the size of the coordinates decides; the distance between the points of a line plays no part.
template <class T, std::size_t D>
inline pointnd<T, D> meeting_point(const line<T, D>& a, const line<T, D>& b) {
    if constexpr (D == 2) {
        return line_intersection_point(a, b);
    } else {
        const vectornd<T, D> u = normalize(a[1] - a[0]), v = normalize(b[1] - b[0]), w = a[0] - b[0];
        const T cosine = dot_product(u, v);
        const T s = (cosine * dot_product(v, w) - dot_product(u, w)) / (1 - sqr(cosine));
        const pointnd<T, D> p = a[0] + u * s, q = closest_point_on_line(b, p);
        T size = 0;
        for (const pointnd<T, D>& point : {a[0], a[1], b[0], b[1], p, q})
            for (std::size_t i = 0; i < D; ++i) size = max(size, abs(point[i]));
        const bool meet = distance(p, q) <= 1024 * std::numeric_limits<T>::epsilon() * size;
        return meet ? midpoint(p, q) : positive_infinite_point<T, D>();
    }
}

template <class T>
inline point2d<T> segment_intersection_point(const point2d<T>& p1, const point2d<T>& p2, const point2d<T>& p3,
                                             const point2d<T>& p4) {
    return segment_intersection_point(make_segment(p1, p2), make_segment(p3, p4));
}
template <class T>
inline point3d<T> segment_intersection_point(const point3d<T>& p1, const point3d<T>& p2, const point3d<T>& p3,
                                             const point3d<T>& p4, const scalar<T>& fuzzy) {
    return segment_intersection_point(make_segment(p1, p2), make_segment(p3, p4), fuzzy);
}
template <class T>
inline void segment_intersection_point(const point2d<T>& p1, const point2d<T>& p2, const point2d<T>& p3,
                                       const point2d<T>& p4, T& ix, T& iy) {
    unpack(segment_intersection_point(p1, p2, p3, p4), ix, iy);
}
template <class T>
inline void segment_intersection_point(const point3d<T>& p1, const point3d<T>& p2, const point3d<T>& p3,
                                       const point3d<T>& p4, T& ix, T& iy, T& iz, const scalar<T>& fuzzy) {
    unpack(segment_intersection_point(p1, p2, p3, p4, fuzzy), ix, iy, iz);
}
template <std::floating_point T>
inline void segment_intersection_point(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3,
                                       const T& x4, const T& y4, T& ix, T& iy) {
    unpack(segment_intersection_point(make_segment(x1, y1, x2, y2), make_segment(x3, y3, x4, y4)), ix, iy);
}
template <std::floating_point T>
inline void segment_intersection_point(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                       const T& x3, const T& y3, const T& z3, const T& x4, const T& y4, const T& z4,
                                       T& ix, T& iy, T& iz, const T& fuzzy) {
    unpack(
        segment_intersection_point(make_segment(x1, y1, z1, x2, y2, z2), make_segment(x3, y3, z3, x4, y4, z4), fuzzy),
        ix, iy, iz);
}
template <std::floating_point T>
inline void line_intersection_point(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                    const T& x3, const T& y3, const T& z3, const T& x4, const T& y4, const T& z4, T& ix,
                                    T& iy, T& iz, const T& fuzzy) {
    unpack(line_intersection_point(make_line(x1, y1, z1, x2, y2, z2), make_line(x3, y3, z3, x4, y4, z4), fuzzy), ix, iy,
           iz);
}

// ---- A segment and a line -------------------------------------------------------------------------------------------

// The segment meets its own projection onto the line.
template <class T, std::size_t D>
inline segment<T, D> projection_onto(const line<T, D>& l, const segment<T, D>& s) {
    return make_segment(closest_point_on_line(l, s[0]), closest_point_on_line(l, s[1]));
}
template <class T>
inline point2d<T> segment_line_intersection_point(const segment<T, 2>& s, const line<T, 2>& l) {
    // Far from the origin the projection of a short segment has lost the line's direction: it serves parallels only.
    const bool crosses = not_equal(cross_product(s[1] - s[0], l[1] - l[0]), T(0));
    return segment_intersection_point(s, crosses ? make_segment(l) : projection_onto(l, s));
}
template <class T>
inline point3d<T> segment_line_intersection_point(const segment<T, 3>& s, const line<T, 3>& l, const scalar<T>& fuzzy) {
    return segment_intersection_point(s, projection_onto(l, s), fuzzy);
}

// ---- Rays -----------------------------------------------------------------------------------------------------------

// The degenerate point when the rays do not meet. Of rays on one line: the origin that lies on the other ray, that of b
// first.
template <class T>
inline point2d<T> ray_intersection_point(const ray<T, 2>& a, const ray<T, 2>& b) {
    const vector2d<T> w = a.origin - b.origin;
    const T d = cross_product(a.direction, b.direction);
    if (is_equal(d, T(0))) {
        if (point_on_ray(b.origin, a)) return b.origin;
        return point_on_ray(a.origin, b) ? a.origin : degenerate_point<T, 2>();
    }
    const T ta = cross_product(b.direction, w) / d, tb = cross_product(a.direction, w) / d;
    if (!greater_than_or_equal(ta, T(0)) || !greater_than_or_equal(tb, T(0))) return degenerate_point<T, 2>();
    return a.origin + a.direction * ta;
}

// ---- Triangles ------------------------------------------------------------------------------------------------------

// Appends where the segment crosses the outline, in the order of the edges. A corner counts once.
template <class T>
inline void segment_triangle_intersection_points(const segment<T, 2>& s, const triangle<T, 2>& t,
                                                 std::vector<point2d<T>>& out) {
    const std::size_t before = out.size();
    point2d<T> p;
    for (const segment<T, 2>& edge : edges(t))
        if (out.size() < before + 2 && segments_intersect_with_point(s, edge, p))
            if (out.size() == before || !is_equal(out.back(), p)) out.push_back(p);
}
// Where the line meets the plane of the triangle, inside or outside. The point of a parallel line is not finite.
template <class T>
inline void line_triangle_intersection_point(const line<T, 3>& l, const triangle<T, 3>& t, point3d<T>& out) {
    const vector3d<T> normal = cross_product(t[1] - t[0], t[2] - t[0]);
    out = point_at_ratio(l[0], l[1], -dot_product(normal, l[0] - t[0]) / dot_product(normal, l[1] - l[0]));
}

// The degenerate point when the ray misses.
template <class T>
inline point3d<T> ray_triangle_intersection_point(const ray<T, 3>& r, const triangle<T, 3>& t) {
    const std::optional<T> way = way_to_triangle(r.origin, r.direction, t);
    return way ? r.origin + r.direction * *way : degenerate_point<T, 3>();
}

// ---- Circles and spheres --------------------------------------------------------------------------------------------

// Of circles that miss each other or share a centre the points are not numbers. Seen from a towards b, p1 lies to the
// right and p2 to the left.
template <class T>
inline void circle_intersection_points(const circle<T>& a, const circle<T>& b, point2d<T>& p1, point2d<T>& p2) {
    const vector2d<T> between = make_point(b) - make_point(a);
    const T d = vector_norm(between), r2 = sqr(a.radius);
    const T foot = (d * d - sqr(b.radius) + r2) / (2 * d);
    T half_chord2 = r2 - sqr(foot);
    if (half_chord2 < 0 && half_chord2 >= -T(default_epsilon) * max(T(1), r2)) half_chord2 = 0;  // they touch
    const point2d<T> middle = make_point(a) + between * (foot / d);
    const vector2d<T> half_chord = perpendicular(between) * (sqrt(half_chord2) / d);
    p1 = middle + half_chord;
    p2 = middle + half_chord * -1;
}

// Appends the ends of the part of the segment that lies in the disc: an end of the segment inside the circle comes
// first, else the point on the side of s[0]. A segment that touches the circle gives one point.
template <class T>
inline void segment_circle_intersection_points(const segment<T, 2>& s, const circle<T>& c,
                                               std::vector<point2d<T>>& out) {
    const point2d<T> centre = make_point(c), foot = closest_point_on_line(make_line(s), centre);
    const T height = distance(foot, centre);
    const vector2d<T> half_chord = normalize(s[1] - s[0]) * sqrt(max(T(0), sqr(c.radius) - sqr(height)));
    const bool starts_inside = point_in_circle(s[0], c), ends_inside = point_in_circle(s[1], c);
    if (starts_inside && ends_inside) {
        out.insert(out.end(), {s[0], s[1]});
    } else if (starts_inside) {
        out.insert(out.end(), {s[0], foot + half_chord});
    } else if (ends_inside) {
        out.insert(out.end(), {s[1], foot - half_chord});
    } else if (const point2d<T> nearest = closest_point_on_segment(s, centre); nearest == s[0] || nearest == s[1]) {
        return;
    } else if (is_equal(height, c.radius)) {
        out.push_back(foot);
    } else if (height < c.radius) {
        out.insert(out.end(), {foot - half_chord, foot + half_chord});
    }
}
template <std::floating_point T>
inline void segment_circle_intersection_points(const T& x1, const T& y1, const T& x2, const T& y2, const T& cx,
                                               const T& cy, const T& r, std::vector<point2d<T>>& out) {
    segment_circle_intersection_points(make_segment(x1, y1, x2, y2), make_circle(cx, cy, r), out);
}

// Calls f(t, point) where a line meets a circle or sphere: at t of the way from l[0] to l[1], the larger t first. A
// line that touches it has one such point.
template <class T, std::size_t D, class Round, class F>
inline void at_each_meeting(const line<T, D>& l, const Round& c, F&& f) {
    const vectornd<T, D> u = l[1] - l[0], w = l[0] - make_point(c);
    const T qa = dot_product(u, u), qb = 2 * dot_product(u, w), qc = dot_product(w, w) - sqr(c.radius);
    const T discriminant = qb * qb - 4 * qa * qc;
    const auto meet = [&](const T& t) { f(t, point_at_ratio(l[0], l[1], t)); };
    if (is_equal(discriminant, T(0))) {
        meet(-qb / (2 * qa));
    } else if (discriminant > 0) {
        const T root = sqrt(discriminant);
        meet((-qb + root) / (2 * qa));
        meet((-qb - root) / (2 * qa));
    }
}
template <class T>
inline void line_circle_intersection_points(const line<T, 2>& l, const circle<T>& c, std::vector<point2d<T>>& out) {
    at_each_meeting(l, c, [&](const T&, const point2d<T>& p) { out.push_back(p); });
}
template <class T>
inline void line_sphere_intersection_points(const line<T, 3>& l, const sphere<T, 3>& s, std::vector<point3d<T>>& out) {
    at_each_meeting(l, s, [&](const T&, const point3d<T>& p) { out.push_back(p); });
}
template <class T>
inline void segment_sphere_intersection_points(const segment<T, 3>& s, const sphere<T, 3>& sp,
                                               std::vector<point3d<T>>& out) {
    at_each_meeting(make_line(s), sp, [&](const T& t, const point3d<T>& p) {
        if (t >= 0 && t <= 1) out.push_back(p);
    });
}
// The farther point first.
template <class T>
inline void ray_circle_intersection_points(const ray<T, 2>& r, const circle<T>& c, std::vector<point2d<T>>& out) {
    at_each_meeting(make_line(r), c, [&](const T&, const point2d<T>& p) {
        if (greater_than_or_equal(dot_product(r.direction, p - r.origin), T(0))) out.push_back(p);
    });
}
// Where the ray enters, then where it leaves. The direction counts as of unit length.
template <class T>
inline void ray_sphere_intersection_points(const ray<T, 3>& r, const sphere<T, 3>& s, std::vector<point3d<T>>& out) {
    const vector3d<T> w = r.origin - make_point(s);
    const T outside = dot_product(w, w) - sqr(s.radius), away = dot_product(r.direction, w);
    const T discriminant = sqr(away) - outside, half_chord = sqrt(max(T(0), discriminant));
    const auto point = [&](const T& t) { return r.origin + r.direction * t; };
    if (less_than_or_equal(outside, T(0))) {
        out.push_back(point(-away + half_chord));
    } else if (greater_than_or_equal(away, T(0))) {
        return;
    } else if (is_equal(discriminant, T(0))) {
        out.push_back(point(-away));
    } else if (discriminant > 0) {
        out.insert(out.end(), {point(-away - half_chord), point(-away + half_chord)});
    }
}

// ---- Reflection -----------------------------------------------------------------------------------------------------

// Where a path from p1 to p2 touches the line of a segment when it leaves at the angle at which it came. True when r
// lies on the segment. Both points must lie on one side of the line; otherwise r stays as it is.
template <class T>
inline bool reflection_point_on_segment(const segment<T, 2>& s, const point2d<T>& p1, const point2d<T>& p2,
                                        point2d<T>& r) {
    if (collinear(s[0], s[1], p1) || collinear(s[0], s[1], p2)) return false;
    if (orientation(s[0], s[1], p1) != orientation(s[0], s[1], p2)) return false;
    const point2d<T> foot1 = closest_point_on_line(make_line(s), p1), foot2 = closest_point_on_line(make_line(s), p2);
    const T height1 = distance(p1, foot1), height2 = distance(p2, foot2);
    r = point_at_ratio(foot1, foot2, height1 / (height1 + height2));
    const vector2d<T> v = s[1] - s[0];
    const T along = dot_product(v, r - s[0]);
    return greater_than_or_equal(along, T(0)) && less_than_or_equal(along, dot_product(v, v));
}
template <std::floating_point T>
inline bool reflection_point_on_segment(const T& x1, const T& y1, const T& x2, const T& y2, const T& px1, const T& py1,
                                        const T& px2, const T& py2, T& rx, T& ry) {
    point2d<T> r{rx, ry};
    const bool found =
        reflection_point_on_segment(make_segment(x1, y1, x2, y2), make_point(px1, py1), make_point(px2, py2), r);
    unpack(r, rx, ry);
    return found;
}

}  // namespace Kyexgeo
