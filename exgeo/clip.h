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

    // Appends the cut polygon to out. Under 3 points or 3 edges there is nothing to write.
    template <class Iterator, class Output>
    void clip(Iterator begin, Iterator end, Output out) const {
        points current(begin, end), next;
        if (current.size() < 3 || edges.size() < 3) return;
        for (const auto& [first, second] : edges) {
            clip_to_edge(implicit_line(first, second), current, next);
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
    // Two moves of each end suffice; more come from coordinates that are not numbers or overflow.
    for (int moves = 0; code[0] || code[1]; ++moves) {
        if (code[0] & code[1] || moves == 4) return false;
        const int end = code[0] ? 0 : 1;
        const point2d<T> p = out[0];
        const T dx = out[1].x - p.x, dy = out[1].y - p.y;
        if (code[end] & 3) {
            const T y = r[code[end] & 2 ? 0 : 1].y;
            out[end] = {p.x + dx * (y - p.y) / dy, y};
        } else {
            const T x = r[code[end] & 8 ? 1 : 0].x;
            out[end] = {x, p.y + dy * (x - p.x) / dx};
        }
        code[end] = rectangle_region_code(out[end], r);
    }
    return true;
}

}  // namespace Kyexgeo
