// Polygons, segments and boxes cut to a rectangle or another shape.
#pragma once
#include <algorithm>
#include <iterator>
#include <utility>
#include <vector>

#include "exgeo/intersection_point.h"

namespace Kyexgeo {

// ---- Polygons -------------------------------------------------------------------------------------------------------

// The line a * x + b * y + c = 0 through p and q. Its inside lies to the right of the direction from p to q, with the
// y axis up; points on the line are not inside.
struct implicit_line {
    double a, b, c;

    implicit_line(const point2d<double>& p, const point2d<double>& q)
        : a(q.y - p.y), b(p.x - q.x), c(-a * p.x - b * p.y) {}

    bool inside(const point2d<double>& p) const { return a * p.x + b * p.y + c > 0.0; }

    // Where the line through p and q meets this one; p when rounding makes the two parallel.
    point2d<double> intersection(const point2d<double>& p, const point2d<double>& q) const {
        const implicit_line other(p, q);
        const double divisor = other.b * a - b * other.a;
        if (divisor == 0) return p;
        const double k = 1.0 / divisor;
        return {(b * other.c - other.b * c) * k, (other.a * c - a * other.c) * k};
    }
};

// Cuts polygons to the common inside of its edges, one edge after the other. A polygon that leaves the region and comes
// back stays one polygon, joined along the edge.
class polygon_clipper {
public:
    using points = std::vector<point2d<double>>;

    std::vector<std::pair<point2d<double>, point2d<double>>> edges;

    void add_edge(const point2d<double>& p, const point2d<double>& q) { edges.emplace_back(p, q); }

    // Appends the cut polygon to out. Under 3 points or 3 edges there is nothing to write. A pass that would keep every
    // point is left out, which most passes are.
    template <class Iterator, class Output>
    void clip(Iterator begin, Iterator end, Output out) const {
        points current(begin, end), next;
        if (current.size() < 3 || edges.size() < 3) return;
        for (const auto& [first, second] : edges) {
            const implicit_line line(first, second);
            if (std::all_of(current.begin(), current.end(), [&](const auto& p) { return line.inside(p); })) continue;
            clip_to_edge(line, current, next);
            std::swap(current, next);
        }
        std::copy(current.begin(), current.end(), out);
    }

    // One pass from in to out; in is left empty.
    void clip_to_edge(const implicit_line& line, points& in, points& out) const {
        if (in.size() < 2) {
            in.clear();
            out.clear();
            return;
        }
        point2d<double> previous = in.back();
        bool was_inside = line.inside(previous);
        for (const point2d<double>& p : in) {
            const bool is_inside = line.inside(p);
            if (is_inside != was_inside)
                out.push_back(is_inside ? line.intersection(previous, p) : line.intersection(p, previous));
            if (is_inside) out.push_back(p);
            previous = p;
            was_inside = is_inside;
        }
        in.clear();
    }
};

// The part of the polygon strictly inside the rectangle. Corners that are not the minimum and the maximum, in either
// order, leave nothing. Under 3 points out stays as it was.
inline void clip_polygon_to_rectangle(const rectangle<double>& r, const polygon<double, 2>& in,
                                      polygon<double, 2>& out) {
    if (in.size() < 3) return;
    polygon_clipper clipper;
    for (std::size_t i = 0; i < 4; ++i) {
        const segment<double, 2> edge = rectangle_edge(r, i);
        clipper.add_edge(edge[1], edge[0]);
    }
    polygon<double, 2> result(0);
    result.reserve(in.size());
    clipper.clip(in.begin(), in.end(), std::back_inserter(result));
    out = std::move(result);
}

// ---- Segments -------------------------------------------------------------------------------------------------------

// 0 for a point in the rectangle or on its border, else a sum of 1 above, 2 below, 4 left and 8 right. Corner 0 is the
// minimum.
template <class T>
inline int rectangle_region_code(const point2d<T>& p, const rectangle<T>& r) {
    const int y = p.y < r[0].y ? 2 : p.y > r[1].y ? 1 : 0;
    const int x = p.x < r[0].x ? 4 : p.x > r[1].x ? 8 : 0;
    return x | y;
}

// Writes the part of s in the rectangle to out. Where nothing is left, out holds the segment as far as it was cut.
template <class T>
inline bool clip_segment_to_rectangle(const segment<T, 2>& s, const rectangle<T>& r, segment<T, 2>& out) {
    out = s;
    int code[2] = {rectangle_region_code(out[0], r), rectangle_region_code(out[1], r)};
    // Near a corner, rounding may put an end back beyond the border at which it was cut before. It is not cut there
    // again.
    int cut[2] = {};
    // Two moves of each end suffice; more come from coordinates that are not numbers or overflow.
    for (int moves = 0; code[0] || code[1]; ++moves) {
        if (code[0] & code[1] || moves == 4) return false;
        const int end = code[0] ? 0 : 1;
        const point2d<T> p = out[0];
        const T dx = out[1].x - p.x, dy = out[1].y - p.y;
        const int border = code[end] & 3 ? code[end] & 3 : code[end];
        if (border < 4) {
            const T y = r[border == 2 ? 0 : 1].y;
            out[end] = {p.x + dx * (y - p.y) / dy, y};
        } else {
            const T x = r[border == 8 ? 1 : 0].x;
            out[end] = {x, p.y + dy * (x - p.x) / dx};
        }
        cut[end] |= border;
        code[end] = rectangle_region_code(out[end], r) & ~cut[end];
    }
    return true;
}

// The longest part of s between the points where it crosses the outline and its ends inside the shape. Parts of an edge
// that s runs along do not cross it; with no such point at all s is left whole.
template <class T, class Shape, class Inside>
inline segment<T, 2> clipped_to_edges(const segment<T, 2>& s, const Shape& shape, Inside&& inside) {
    segment<T, 2> part = s;
    bool found = false;
    const auto add = [&](const point2d<T>& p) {
        if (!found) part = make_segment(p, p);
        if (squared_distance(part[0], p) > segment_squared_length(part)) part[1] = p;
        found = true;
    };
    point2d<T> crossing;
    for (const segment<T, 2>& edge : edges(shape))
        if (segments_intersect_with_point(s, edge, crossing)) add(crossing);
    for (const point2d<T>& end : s.point)
        if (inside(end, shape)) add(end);
    return part;
}
template <class T>
inline bool clip_segment_to_triangle(const segment<T, 2>& s, const triangle<T, 2>& t, segment<T, 2>& out) {
    if (!segment_triangle_intersect(s, t)) return false;
    out = clipped_to_edges(s, t, [](const auto& p, const auto& shape) { return point_in_triangle(p, shape); });
    return true;
}
template <class T>
inline bool clip_segment_to_quadrilateral(const segment<T, 2>& s, const quadrilateral<T, 2>& q, segment<T, 2>& out) {
    if (!segment_quadrilateral_intersect(s, q)) return false;
    out = clipped_to_edges(s, q, [](const auto& p, const auto& shape) { return point_in_quadrilateral(p, shape); });
    return true;
}
// False also for a segment that only touches the circle.
template <class T>
inline bool clip_segment_to_circle(const segment<T, 2>& s, const circle<T>& c, segment<T, 2>& out) {
    std::vector<point2d<T>> ends;
    segment_circle_intersection_points(s, c, ends);
    if (ends.size() != 2) return false;
    out = make_segment(ends[0], ends[1]);
    return true;
}

// ---- Rectangles and boxes, corner 0 the minimum ---------------------------------------------------------------------

template <class T, std::size_t D, std::size_t N>
inline bool clip_corners(const slots<T, D, N>& a, const slots<T, D, N>& b, slots<T, D, N>& out) {
    if (!corners_overlap(a, b)) return false;
    for (std::size_t i = 0; i < D; ++i) {
        const T low = max(a[0][i], b[0][i]), high = min(a[1][i], b[1][i]);
        out[0][i] = low;
        out[1][i] = high;
    }
    return true;
}
template <class T>
inline bool clip_rectangle_to_rectangle(const rectangle<T>& a, const rectangle<T>& b, rectangle<T>& out) {
    return clip_corners(a, b, out);
}
template <std::floating_point T>
inline bool clip_rectangle_to_rectangle(const T& x1a, const T& y1a, const T& x2a, const T& y2a, const T& x1b,
                                        const T& y1b, const T& x2b, const T& y2b, T& ox1, T& oy1, T& ox2, T& oy2) {
    rectangle<T> out;
    if (!clip_corners(make_rectangle(x1a, y1a, x2a, y2a), make_rectangle(x1b, y1b, x2b, y2b), out)) return false;
    unpack(out, ox1, oy1, ox2, oy2);
    return true;
}
template <class T>
inline bool clip_box_to_box(const box<T, 3>& a, const box<T, 3>& b, box<T, 3>& out) {
    return clip_corners(a, b, out);
}
template <std::floating_point T>
inline bool clip_box_to_box(const T& x1a, const T& y1a, const T& z1a, const T& x2a, const T& y2a, const T& z2a,
                            const T& x1b, const T& y1b, const T& z1b, const T& x2b, const T& y2b, const T& z2b, T& ox1,
                            T& oy1, T& oz1, T& ox2, T& oy2, T& oz2) {
    box<T, 3> out;
    if (!clip_corners(make_box(x1a, y1a, z1a, x2a, y2a, z2a), make_box(x1b, y1b, z1b, x2b, y2b, z2b), out))
        return false;
    unpack(out, ox1, oy1, oz1, ox2, oy2, oz2);
    return true;
}

}  // namespace Kyexgeo
