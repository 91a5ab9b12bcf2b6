// Random values, points and shapes, drawn from the C runtime's generator.
//
// Nobody seeds it here. After the caller has, the same calls give the same values: how many draws each operation takes,
// and in which order, is part of what it does.
#pragma once
#include <cstdlib>

#include "exgeo/derived.h"

namespace Kyexgeo {

// One draw, 0 to 32767, whatever the runtime's own range is.
inline int random_draw() { return std::rand() / ((RAND_MAX - 32767) / 32768 + 1); }

// From 0 to the range, both included. Computed in double for float too, so that it is rounded once.
template <std::floating_point T>
inline T random_value(const T& range) {
    return T(double(range) * random_draw() / 32767);
}

// ---- Points ---------------------------------------------------------------------------------------------------------

// From the origin up to the given extent. In the plane and in space the last coordinate is drawn first, beyond that
// coordinate 0.
template <class T, std::size_t D>
inline pointnd<T, D> random_point(const pointnd<T, D>& extent) {
    pointnd<T, D> r;
    for (std::size_t i = 0; i < D; ++i) {
        const std::size_t axis = D > 3 ? i : D - 1 - i;
        r[axis] = random_value(extent[axis]);
    }
    return r;
}
template <std::floating_point T>
inline point2d<T> random_point(const T& x_range, const T& y_range) {
    return random_point(make_point(x_range, y_range));
}
template <std::floating_point T>
inline point3d<T> random_point(const T& x_range, const T& y_range, const T& z_range) {
    return random_point(make_point(x_range, y_range, z_range));
}

template <class T, std::size_t D>
inline pointnd<T, D> random_point_on_segment(const segment<T, D>& s) {
    return point_on_segment_at(s, random_value(T(1)));
}
// Even over the triangle's area.
template <class T, std::size_t D>
inline pointnd<T, D> random_point_in_triangle(const triangle<T, D>& t) {
    T a = random_value(T(1)), b = random_value(T(1));
    if (a + b > 1) {
        a = 1 - a;
        b = 1 - b;
    }
    return t[0] * a + t[1] * b + t[2] * (1 - a - b);
}
// Even over the area of a parallelogram only.
template <class T, std::size_t D>
inline pointnd<T, D> random_point_in_quadrilateral(const quadrilateral<T, D>& q) {
    const T u = 2 * random_value(T(1)) - 1, v = 2 * random_value(T(1)) - 1;
    return (q[0] * ((1 - u) * (1 - v)) + q[1] * ((1 + u) * (1 - v)) + q[2] * ((1 + u) * (1 + v)) +
            q[3] * ((1 - u) * (1 + v))) *
           T(0.25);
}
// Between two opposite corners, given in any order.
template <class T, std::size_t D>
inline pointnd<T, D> random_point_between(const pointnd<T, D>& a, const pointnd<T, D>& b) {
    const auto extent = build<pointnd<T, D>, D>([&](std::size_t i) { return abs(b[i] - a[i]); });
    const auto least = build<pointnd<T, D>, D>([&](std::size_t i) { return min(a[i], b[i]); });
    return least + random_point(extent);
}
template <class T>
inline point2d<T> random_point_in_rectangle(const rectangle<T>& r) {
    return random_point_between(r[0], r[1]);
}
template <class T, std::size_t D>
inline pointnd<T, D> random_point_in_box(const box<T, D>& b) {
    return random_point_between(b[0], b[1]);
}

// ---- Lists filled with random points; their length stays ------------------------------------------------------------

template <class T, std::size_t D>
inline void fill_random_points_on_segment(const segment<T, D>& s, std::vector<pointnd<T, D>>& points) {
    for (pointnd<T, D>& p : points) p = random_point_on_segment(s);
}
template <class T, std::size_t D>
inline void fill_random_points_in_triangle(const triangle<T, D>& t, std::vector<pointnd<T, D>>& points) {
    for (pointnd<T, D>& p : points) p = random_point_in_triangle(t);
}
template <class T, std::size_t D>
inline void fill_random_points_in_quadrilateral(const quadrilateral<T, D>& q, std::vector<pointnd<T, D>>& points) {
    for (pointnd<T, D>& p : points) p = random_point_in_quadrilateral(q);
}
template <class T, std::size_t D>
inline void fill_random_points_in_box(const box<T, D>& b, std::vector<pointnd<T, D>>& points) {
    for (pointnd<T, D>& p : points) p = random_point_in_box(b);
}
// The region begins at the first corner and extends upwards from there, whatever the order of the corners.
template <class T>
inline void fill_random_points_in_rectangle(const rectangle<T>& r, std::vector<point2d<T>>& points) {
    const point2d<T> extent{abs(r[1].x - r[0].x), abs(r[1].y - r[0].y)};
    for (point2d<T>& p : points) p = r[0] + random_point(extent);
}
template <class T>
inline void fill_random_points_in_rectangle(const scalar<T>& x1, const scalar<T>& y1, const scalar<T>& x2,
                                            const scalar<T>& y2, std::vector<point2d<T>>& points) {
    fill_random_points_in_rectangle(rectangle<T>{{{{x1, y1}, {x2, y2}}}}, points);
}
// Even over the circle's area.
template <class T>
inline void fill_random_points_in_circle(const circle<T>& c, std::vector<point2d<T>>& points) {
    for (point2d<T>& p : points) {
        const T angle = random_value(T(360)), distance = c.radius * sqrt(random_value(T(1)));
        p = rotate_point(angle, make_point(c.x + distance, c.y), make_point(c));
    }
}

// ---- Shapes in a region that begins at (x1, y1) and extends upwards by the distances to (x2, y2) --------------------

// Drawn anew while it is degenerate. A region that holds no other shape gives the degenerate value in the end.
template <class Shape, class T>
inline Shape random_shape(const T& x1, const T& y1, const T& x2, const T& y2) {
    const T width = abs(x2 - x1), height = abs(y2 - y1);
    Shape shape;
    for (int attempt = 0; attempt < 1000; ++attempt) {
        for (point2d<T>& p : shape.point) {
            p.x = x1 + random_value(width);
            p.y = y1 + random_value(height);
        }
        if (!is_degenerate(shape)) return shape;
    }
    return map_points(shape, [](const point2d<T>&) { return degenerate_point<T, 2>(); });
}
template <class T>
inline void random_segment(const scalar<T>& x1, const scalar<T>& y1, const scalar<T>& x2, const scalar<T>& y2,
                           segment<T, 2>& out) {
    out = random_shape<segment<T, 2>>(x1, y1, x2, y2);
}
// The least corner comes first.
template <class T>
inline void random_rectangle(const scalar<T>& x1, const scalar<T>& y1, const scalar<T>& x2, const scalar<T>& y2,
                             rectangle<T>& out) {
    out = rectangle_bounding_rectangle(random_shape<rectangle<T>>(x1, y1, x2, y2));
}
template <class T>
inline void random_triangle(const scalar<T>& x1, const scalar<T>& y1, const scalar<T>& x2, const scalar<T>& y2,
                            triangle<T, 2>& out) {
    out = random_shape<triangle<T, 2>>(x1, y1, x2, y2);
}
template <class T>
inline void random_quadrilateral(const scalar<T>& x1, const scalar<T>& y1, const scalar<T>& x2, const scalar<T>& y2,
                                 quadrilateral<T, 2>& out) {
    out = random_shape<quadrilateral<T, 2>>(x1, y1, x2, y2);
}
// Wholly inside the region.
template <class T>
inline void random_circle(const scalar<T>& x1, const scalar<T>& y1, const scalar<T>& x2, const scalar<T>& y2,
                          circle<T>& out) {
    const T width = abs(x2 - x1), height = abs(y2 - y1);
    const T radius = random_value(min(width, height) * T(0.5));
    const T x = x1 + radius + random_value(width - 2 * radius);
    const T y = y1 + radius + random_value(height - 2 * radius);
    out = make_circle(x, y, radius);
}

}  // namespace Kyexgeo
