// Plane polygons: points in and on them, convexity, turning sense, their corners one by one, and sums of point sets.
//
// The outline closes by itself: the last vertex does not repeat the first. Orientations are +1 for a turn to the left
// (counter-clockwise, y upwards), -1 to the right and 0 for none.
#pragma once
#include "exgeo/distance.h"

namespace Kyexgeo {

// ---- Points against a polygon: false for fewer than three vertices --------------------------------------------------

// Whether f(from, to) holds for an edge, the closing one first.
template <class T, class F>
inline bool any_edge(const polygon<T, 2>& p, F&& f) {
    for (std::size_t i = 0; i < p.size(); ++i)
        if (f(i == 0 ? p.back() : p[i - 1], p[i])) return true;
    return false;
}

// Strictly on the inner side of every edge of a convex polygon, given in either order.
template <class T>
inline bool point_in_convex_polygon(const point2d<T>& pt, const polygon<T, 2>& p) {
    if (p.size() < 3) return false;
    const int side = orientation(p.back(), p[0], pt);
    return !any_edge(p, [&](const point2d<T>& a, const point2d<T>& b) { return orientation(a, b, pt) != side; });
}
template <class T>
inline bool point_on_polygon(const point2d<T>& pt, const polygon<T, 2>& p) {
    if (p.size() < 3) return false;
    return any_edge(p, [&](const point2d<T>& a, const point2d<T>& b) { return point_on_segment(b, a, pt, true); });
}
// By the even-odd rule. Of the outline itself, what lies to the left and below counts as inside.
template <class T>
inline bool point_in_polygon(const point2d<T>& pt, const polygon<T, 2>& p) {
    if (p.size() < 3) return false;
    bool inside = false;
    any_edge(p, [&](const point2d<T>& a, const point2d<T>& b) {
        const bool crossed = (b.y <= pt.y && pt.y < a.y) || (a.y <= pt.y && pt.y < b.y);
        if (crossed && (a.x - b.x) * (pt.y - b.y) / (a.y - b.y) > pt.x - b.x) inside = !inside;
        return false;
    });
    return inside;
}
// By the non-zero rule: where outlines that turn the same way overlap is inside too.
template <class T>
inline bool point_in_polygon_winding(const point2d<T>& pt, const polygon<T, 2>& p) {
    int winding = 0;
    any_edge(p, [&](const point2d<T>& a, const point2d<T>& b) {
        if (a.y <= pt.y && b.y > pt.y && orientation(a, b, pt) == 1) ++winding;
        if (a.y > pt.y && b.y <= pt.y && orientation(a, b, pt) == -1) --winding;
        return false;
    });
    return winding != 0;
}

template <class T>
inline bool point_in_convex_polygon(const scalar<T>& x, const scalar<T>& y, const polygon<T, 2>& p) {
    return point_in_convex_polygon(point2d<T>{x, y}, p);
}
template <class T>
inline bool point_on_polygon(const scalar<T>& x, const scalar<T>& y, const polygon<T, 2>& p) {
    return point_on_polygon(point2d<T>{x, y}, p);
}
template <class T>
inline bool point_in_polygon(const scalar<T>& x, const scalar<T>& y, const polygon<T, 2>& p) {
    return point_in_polygon(point2d<T>{x, y}, p);
}
template <class T>
inline bool point_in_polygon_winding(const scalar<T>& x, const scalar<T>& y, const polygon<T, 2>& p) {
    return point_in_polygon_winding(point2d<T>{x, y}, p);
}

// ---- Convexity and turning sense ------------------------------------------------------------------------------------

// True also for four corners on one line.
template <class T>
inline bool is_convex_quadrilateral(const quadrilateral<T, 2>& q) {
    const int side = orientation(q[0], q[2], q[1]);
    return orientation(q[1], q[3], q[2]) == side && orientation(q[2], q[0], q[3]) == side &&
           orientation(q[3], q[1], q[0]) == side;
}
// Each diagonal parts the other two corners. Whether the corners lie in one plane is not asked.
template <class T>
inline bool is_convex_quadrilateral(const quadrilateral<T, 3>& q) {
    const vector3d<T> u = q[3] - q[1], v = q[2] - q[0];
    if (greater_than_or_equal(dot_product(cross_product(u, q[0] - q[1]), cross_product(u, q[2] - q[1])), T(0)))
        return false;
    return dot_product(cross_product(v, q[3] - q[0]), cross_product(v, q[1] - q[0])) < 0;
}

// All corners that turn, turn the same way, and one does. An outline that crosses itself can pass.
template <class T>
inline bool is_convex_polygon(const polygon<T, 2>& p) {
    const std::size_t n = p.size();
    int sense = 0;
    for (std::size_t i = 0; n > 2 && i < n; ++i) {
        const int turn = orientation(p[i], p[(i + 1) % n], p[(i + 2) % n]);
        if (turn == 0) continue;
        if (turn == -sense) return false;
        sense = turn;
    }
    return sense != 0;
}

// +1 also for an outline without area, 0 for fewer than three vertices.
template <class T>
inline int polygon_orientation(const polygon<T, 2>& p) {
    if (p.size() < 3) return 0;
    return greater_than_or_equal(signed_double_area(p), T(0)) ? 1 : -1;
}

// ---- Single corners: false, or the degenerate triangle, for an index past the end or under two vertices -------------

// The corner between its neighbours.
template <class T>
inline triangle<T, 2> vertex_triangle(const std::size_t& corner, const polygon<T, 2>& p) {
    const std::size_t n = p.size();
    if (corner >= n || n < 2) return degenerate_triangle<T, 2>();
    return make_triangle(p[(corner + n - 1) % n], p[corner], p[(corner + 1) % n]);
}
template <class T>
inline bool vertex_has_orientation(const std::size_t& corner, const polygon<T, 2>& p, int turn) {
    return corner < p.size() && p.size() > 1 && orientation(vertex_triangle(corner, p)) == turn;
}
template <class T>
inline bool vertex_is_collinear(const std::size_t& corner, const polygon<T, 2>& p) {
    const triangle<T, 2> t = vertex_triangle(corner, p);
    return corner < p.size() && p.size() > 1 && robust_collinear(t[0], t[1], t[2]);
}
// Whether the corner can be cut off: it turns with the polygon, and its triangle holds no other vertex.
template <class T>
inline bool vertex_is_ear(const std::size_t& corner, const polygon<T, 2>& p) {
    const std::size_t n = p.size();
    if (!vertex_has_orientation(corner, p, polygon_orientation(p)) || vertex_is_collinear(corner, p)) return false;
    const triangle<T, 2> t = vertex_triangle(corner, p);
    for (std::size_t i = 2; i + 1 < n; ++i)  // from the corner on, past its next and up to its previous neighbour
        if (point_in_triangle(p[(corner + i) % n], t)) return false;
    return true;
}

// Appends the points at which the outline turns. Each is judged between the last one kept and the next; the first
// against the last point of the input, which comes last itself and is judged against the first one kept.
template <class T>
inline void remove_collinear_points(const std::vector<point2d<T>>& points, std::vector<point2d<T>>& out) {
    std::vector<point2d<T>> kept;
    const std::size_t n = points.size();
    for (std::size_t i = 0; i < n; ++i) {
        const point2d<T>& before = kept.empty() ? points.back() : kept.back();
        const point2d<T>& after = i + 1 < n ? points[i + 1] : kept.empty() ? points.front() : kept.front();
        if (orientation(before, points[i], after) != 0) kept.push_back(points[i]);
    }
    out.insert(out.end(), kept.begin(), kept.end());
}
template <class T>
inline polygon<T, 2> remove_collinear_points(const polygon<T, 2>& p) {
    std::vector<point2d<T>> kept;
    remove_collinear_points(std::vector<point2d<T>>(p.begin(), p.end()), kept);
    return make_polygon(kept);
}

// ---- Sums and differences of point sets -----------------------------------------------------------------------------

// The vertices of a shape as a point set; a circle counts as 360 points.
template <class T>
inline const polygon<T, 2>& point_set(const polygon<T, 2>& p) {
    return p;
}
template <class T>
inline polygon<T, 2> point_set(const circle<T>& c) {
    return make_polygon(c, 360);
}
template <class T>
inline polygon<T, 2> point_set(const triangle<T, 2>& t) {
    return make_polygon(t);
}
template <class T>
inline polygon<T, 2> point_set(const quadrilateral<T, 2>& q) {
    return make_polygon(q);
}
template <class T>
inline polygon<T, 2> point_set(const rectangle<T>& r) {
    return make_polygon(r);
}

template <class T, class F>
inline polygon<T, 2> combine_point_sets(const polygon<T, 2>& a, const polygon<T, 2>& b, F&& f) {
    polygon<T, 2> r(0);
    r.reserve(a.size() * b.size());
    for (const point2d<T>& p : a)
        for (const point2d<T>& q : b) r.push_back(f(p, q));
    return r;
}

template <class T>
inline point2d<T> point_set_sum(const point2d<T>& a, const point2d<T>& b) {
    return a + b;
}
template <class T>
inline point2d<T> point_set_difference(const point2d<T>& a, const point2d<T>& b) {
    return a - b;
}
// Every vertex of a with every vertex of b, those of b in the inner loop. No hull is taken.
template <class A, class B>
requires requires(const A& a, const B& b) { point_set(a), point_set(b); }
inline auto point_set_sum(const A& a, const B& b) {
    return combine_point_sets(point_set(a), point_set(b), [](const auto& p, const auto& q) { return p + q; });
}
template <class A, class B>
requires requires(const A& a, const B& b) { point_set(a), point_set(b); }
inline auto point_set_difference(const A& a, const B& b) {
    return combine_point_sets(point_set(a), point_set(b), [](const auto& p, const auto& q) { return p - q; });
}

}  // namespace Kyexgeo
