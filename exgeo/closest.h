// The point of a shape that lies nearest to a point or to another shape.
#pragma once
#include "exgeo/point_in.h"

namespace Kyexgeo {

// ---- Segments, lines and rays ---------------------------------------------------------------------------------------

// An end that is the answer is returned as it is stored. Equal ends give the first.
template <class T, std::size_t D>
inline pointnd<T, D> closest_point_on_segment(const segment<T, D>& s, const pointnd<T, D>& p) {
    const vectornd<T, D> v = s[1] - s[0];
    const T t = dot_product(v, p - s[0]);
    if (t <= 0) return s[0];
    const T length2 = dot_product(v, v);
    return t >= length2 ? s[1] : point_at_ratio(s[0], s[1], t / length2);
}
template <std::floating_point T>
inline point2d<T> closest_point_on_segment(const T& x1, const T& y1, const T& x2, const T& y2, const T& px,
                                           const T& py) {
    return closest_point_on_segment(make_segment(x1, y1, x2, y2), make_point(px, py));
}
template <std::floating_point T>
inline point3d<T> closest_point_on_segment(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                           const T& px, const T& py, const T& pz) {
    return closest_point_on_segment(make_segment(x1, y1, z1, x2, y2, z2), make_point(px, py, pz));
}
template <std::floating_point T>
inline void closest_point_on_segment(const T& x1, const T& y1, const T& x2, const T& y2, const T& px, const T& py,
                                     T& nx, T& ny) {
    unpack(closest_point_on_segment(x1, y1, x2, y2, px, py), nx, ny);
}
template <std::floating_point T>
inline void closest_point_on_segment(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                     const T& px, const T& py, const T& pz, T& nx, T& ny, T& nz) {
    unpack(closest_point_on_segment(x1, y1, z1, x2, y2, z2, px, py, pz), nx, ny, nz);
}

// The foot of the perpendicular. A line through two equal points has none: the answer is not a number.
template <class T, std::size_t D>
inline pointnd<T, D> closest_point_on_line(const line<T, D>& l, const pointnd<T, D>& p) {
    const vectornd<T, D> v = l[1] - l[0];
    return point_at_ratio(l[0], l[1], dot_product(v, p - l[0]) / dot_product(v, v));
}
template <std::floating_point T>
inline point2d<T> closest_point_on_line(const T& x1, const T& y1, const T& x2, const T& y2, const T& px, const T& py) {
    return closest_point_on_line(make_line(x1, y1, x2, y2), make_point(px, py));
}
template <std::floating_point T>
inline point3d<T> closest_point_on_line(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                        const T& px, const T& py, const T& pz) {
    return closest_point_on_line(make_line(x1, y1, z1, x2, y2, z2), make_point(px, py, pz));
}
template <std::floating_point T>
inline void closest_point_on_line(const T& x1, const T& y1, const T& x2, const T& y2, const T& px, const T& py, T& nx,
                                  T& ny) {
    unpack(closest_point_on_line(x1, y1, x2, y2, px, py), nx, ny);
}
template <std::floating_point T>
inline void closest_point_on_line(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                  const T& px, const T& py, const T& pz, T& nx, T& ny, T& nz) {
    unpack(closest_point_on_line(x1, y1, z1, x2, y2, z2, px, py, pz), nx, ny, nz);
}

// The direction counts as of unit length.
template <class T, std::size_t D>
inline pointnd<T, D> closest_point_on_ray(const ray<T, D>& r, const pointnd<T, D>& p) {
    const T t = dot_product(r.direction, p - r.origin);
    return t < 0 ? r.origin : r.origin + r.direction * t;
}
template <std::floating_point T>
inline point2d<T> closest_point_on_ray(const T& ox, const T& oy, const T& dx, const T& dy, const T& px, const T& py) {
    return closest_point_on_ray(ray<T, 2>{{ox, oy}, {dx, dy}}, make_point(px, py));
}
template <std::floating_point T>
inline point3d<T> closest_point_on_ray(const T& ox, const T& oy, const T& oz, const T& dx, const T& dy, const T& dz,
                                       const T& px, const T& py, const T& pz) {
    return closest_point_on_ray(ray<T, 3>{{ox, oy, oz}, {dx, dy, dz}}, make_point(px, py, pz));
}
template <std::floating_point T>
inline void closest_point_on_ray(const T& ox, const T& oy, const T& dx, const T& dy, const T& px, const T& py, T& nx,
                                 T& ny) {
    unpack(closest_point_on_ray(ox, oy, dx, dy, px, py), nx, ny);
}
template <std::floating_point T>
inline void closest_point_on_ray(const T& ox, const T& oy, const T& oz, const T& dx, const T& dy, const T& dz,
                                 const T& px, const T& py, const T& pz, T& nx, T& ny, T& nz) {
    unpack(closest_point_on_ray(ox, oy, oz, dx, dy, dz, px, py, pz), nx, ny, nz);
}

// ---- Closest approach of two segments or two lines ------------------------------------------------------------------

// The nearest points p = first[0] + s * u and q = second[0] + t * v; u and v are the directions.
template <class T, std::size_t D>
struct approach {
    T s, t;
    pointnd<T, D> p, q;
    T squared_gap;
};

// Of two segments (Clamped) or two lines. t always follows from s, as the foot of p on the second figure: taken from
// the determinant on its own it is noise for parallel figures, and the distance with it.
template <bool Clamped, class T, std::size_t D>
inline approach<T, D> closest_approach(const slots<T, D, 2>& first, const slots<T, D, 2>& second) {
    const vectornd<T, D> u = first[1] - first[0], v = second[1] - second[0], w = first[0] - second[0];
    const T a = dot_product(u, u), b = dot_product(u, v), c = dot_product(v, v);
    const T d = dot_product(u, w), e = dot_product(v, w), det = a * c - b * b;
    T s = is_equal(det, T(0)) ? T(0) : (b * e - c * d) / det, t;
    if constexpr (Clamped) {
        const auto unit = [](const T& x) { return x < 0 ? T(0) : x > 1 ? T(1) : x; };
        const auto on_first = [&](const T& x) { return a > 0 ? unit(x / a) : T(0); };
        s = unit(s);
        t = c > 0 ? (e + b * s) / c : T(0);
        if (t < 0 || c == 0) {
            t = 0;
            s = on_first(-d);
        } else if (t > 1) {
            t = 1;
            s = on_first(b - d);
        }
    } else {
        t = (e + b * s) / c;
    }
    const vectornd<T, D> gap = (w + s * u) - t * v;
    return {s, t, first[0] + s * u, second[0] + t * v, dot_product(gap, gap)};
}

}  // namespace Kyexgeo
