// The arithmetic of points and vectors, their distances, and the comparisons of points and shapes.
//
// Points minus points are vectors, points plus vectors are points. A vector is a point too, so point minus vector is
// the vector of the moved coordinates.
#pragma once
#include "exgeo/types.h"

namespace Kyexgeo {

template <class T, std::size_t D>
inline vectornd<T, D> operator+(const vectornd<T, D>& a, const vectornd<T, D>& b) {
    return build<vectornd<T, D>, D>([&](std::size_t i) { return a[i] + b[i]; });
}
template <class T, std::size_t D>
inline vectornd<T, D> operator-(const vectornd<T, D>& a, const vectornd<T, D>& b) {
    return build<vectornd<T, D>, D>([&](std::size_t i) { return a[i] - b[i]; });
}
template <class T, std::size_t D>
inline vectornd<T, D> operator*(const vectornd<T, D>& v, const scalar<T>& s) {
    return build<vectornd<T, D>, D>([&](std::size_t i) { return v[i] * s; });
}
template <class T, std::size_t D>
inline vectornd<T, D> operator*(const scalar<T>& s, const vectornd<T, D>& v) {
    return v * s;
}
template <class T, std::size_t D>
inline pointnd<T, D> operator*(const pointnd<T, D>& p, const scalar<T>& s) {
    return build<pointnd<T, D>, D>([&](std::size_t i) { return p[i] * s; });
}
template <class T, std::size_t D>
inline pointnd<T, D> operator*(const scalar<T>& s, const pointnd<T, D>& p) {
    return p * s;
}
template <class T, std::size_t D>
inline pointnd<T, D> operator+(const pointnd<T, D>& p, const pointnd<T, D>& q) {
    return build<pointnd<T, D>, D>([&](std::size_t i) { return p[i] + q[i]; });
}
template <class T, std::size_t D>
inline pointnd<T, D> operator+(const pointnd<T, D>& p, const vectornd<T, D>& v) {
    return build<pointnd<T, D>, D>([&](std::size_t i) { return p[i] + v[i]; });
}
template <class T, std::size_t D>
inline pointnd<T, D> operator+(const vectornd<T, D>& v, const pointnd<T, D>& p) {
    return p + v;
}
template <class T, std::size_t D>
inline vectornd<T, D> operator-(const pointnd<T, D>& p, const pointnd<T, D>& q) {
    return build<vectornd<T, D>, D>([&](std::size_t i) { return p[i] - q[i]; });
}

template <class T, std::size_t D>
inline T dot_product(const vectornd<T, D>& a, const vectornd<T, D>& b) {
    T sum = 0;
    for (std::size_t i = 0; i < D; ++i) sum += a[i] * b[i];
    return sum;
}
// In the plane the cross product is its third coordinate: above 0 when b lies counter-clockwise of a.
template <class T>
inline T cross_product(const vector2d<T>& a, const vector2d<T>& b) {
    return a.x * b.y - a.y * b.x;
}
template <class T>
inline vector3d<T> cross_product(const vector3d<T>& a, const vector3d<T>& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
template <class T>
inline T perp_product(const vector2d<T>& a, const vector2d<T>& b) {
    return cross_product(a, b);
}
template <class T>
inline T triple_product(const vector3d<T>& u, const vector3d<T>& v, const vector3d<T>& w) {
    return dot_product(u, cross_product(v, w));
}

template <class T, std::size_t D>
inline T vector_norm(const vectornd<T, D>& v) {
    return sqrt(dot_product(v, v));
}
// By the reciprocal of the length, rounded once. The zero vector gives no numbers.
template <class T, std::size_t D>
inline vectornd<T, D> normalize(const vectornd<T, D>& v) {
    return v * (T(1) / vector_norm(v));
}
// A quarter turn clockwise. In space there is no such one vector: the answer is the degenerate one.
template <class T>
inline vector2d<T> perpendicular(const vector2d<T>& v) {
    return {v.y, -v.x};
}
template <class T>
inline vector3d<T> perpendicular(const vector3d<T>&) {
    return {infinity<T>(), infinity<T>(), infinity<T>()};
}

// ---- Distances of two points ----------------------------------------------------------------------------------------

template <class T, std::size_t D>
inline T squared_distance(const pointnd<T, D>& a, const pointnd<T, D>& b) {
    T sum = 0;
    for (std::size_t i = 0; i < D; ++i) sum += sqr(a[i] - b[i]);
    return sum;
}
template <std::floating_point T>
inline T squared_distance(const T& x1, const T& y1, const T& x2, const T& y2) {
    return squared_distance(point2d<T>{x1, y1}, point2d<T>{x2, y2});
}
template <std::floating_point T>
inline T squared_distance(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2) {
    return squared_distance(point3d<T>{x1, y1, z1}, point3d<T>{x2, y2, z2});
}

template <class T, std::size_t D>
inline T distance(const pointnd<T, D>& a, const pointnd<T, D>& b) {
    return sqrt(squared_distance(a, b));
}
template <class T, std::size_t D>
inline T distance(const curve_point<T, D>& a, const curve_point<T, D>& b) {
    return distance(a.point(), b.point());
}
template <std::floating_point T>
inline T distance(const T& x1, const T& y1, const T& x2, const T& y2) {
    return sqrt(squared_distance(x1, y1, x2, y2));
}
template <std::floating_point T>
inline T distance(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2) {
    return sqrt(squared_distance(x1, y1, z1, x2, y2, z2));
}

// ---- Equality within a tolerance for each coordinate ----------------------------------------------------------------

template <class T, std::size_t D>
inline bool is_equal(const pointnd<T, D>& a, const pointnd<T, D>& b, const scalar<T>& epsilon = T(default_epsilon)) {
    for (std::size_t i = 0; i < D; ++i)
        if (!is_equal(a[i], b[i], epsilon)) return false;
    return true;
}
template <class T, std::size_t D>
inline bool not_equal(const pointnd<T, D>& a, const pointnd<T, D>& b, const scalar<T>& epsilon = T(default_epsilon)) {
    if constexpr (D > 3) return !is_equal(a, b, epsilon);  // true for a coordinate that is not a number
    for (std::size_t i = 0; i < D; ++i)
        if (not_equal(a[i], b[i], epsilon)) return true;
    return false;
}

template <class T, std::size_t D>
inline bool operator==(const pointnd<T, D>& a, const pointnd<T, D>& b) {
    return is_equal(a, b);
}
// The two corners may be given in either order; the other diagonal of the same rectangle is not equal.
template <class T>
inline bool operator==(const rectangle<T>& a, const rectangle<T>& b) {
    return (a[0] == b[0] && a[1] == b[1]) || (a[0] == b[1] && a[1] == b[0]);
}
template <class T, std::size_t D>
inline bool operator==(const box<T, D>& a, const box<T, D>& b) {
    return (a[0] == b[0] && a[1] == b[1]) || (a[0] == b[1] && a[1] == b[0]);
}
template <class T>
inline bool operator==(const circle<T>& a, const circle<T>& b) {
    return is_equal(a.x, a.y, a.radius, b.x, b.y, b.radius);
}
template <class T>
inline bool operator==(const sphere<T, 3>& a, const sphere<T, 3>& b) {
    return is_equal(a.x, a.y, a.z, b.x, b.y, b.z) && is_equal(a.radius, b.radius);
}

// ---- The exact order, coordinate 0 first ----------------------------------------------------------------------------

template <class T, std::size_t D>
inline bool operator<(const pointnd<T, D>& a, const pointnd<T, D>& b) {
    for (std::size_t i = 0; i < D; ++i) {
        if (a[i] < b[i]) return true;
        if (a[i] > b[i]) return false;
    }
    return false;
}
template <class T, std::size_t D>
inline bool operator>(const pointnd<T, D>& a, const pointnd<T, D>& b) {
    return b < a;
}
template <class T, std::size_t D>
inline void swap(pointnd<T, D>& a, pointnd<T, D>& b) {
    const pointnd<T, D> kept = a;
    a = b;
    b = kept;
}

}  // namespace Kyexgeo
