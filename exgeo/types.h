// The value types of the geometry templates: points, vectors and shapes of 2 to 10 dimensions over a scalar T.
//
// They are plain values that check nothing; every operation on them is a free function in the other headers. A new
// value is all zero.
#pragma once
#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

#include "exgeo/scalar.h"

namespace Kyexgeo {

template <class T, std::size_t D>
struct pointnd {
    T coordinate[D]{};
    T& operator[](const std::size_t& i) { return coordinate[i]; }
    const T& operator[](const std::size_t& i) const { return coordinate[i]; }
    void clear() { *this = {}; }
};
template <class T>
struct pointnd<T, 2> {
    T x{}, y{};
    T& operator[](const std::size_t& i) { return i == 0 ? x : y; }
    const T& operator[](const std::size_t& i) const { return i == 0 ? x : y; }
};
template <class T>
struct pointnd<T, 3> {
    T x{}, y{}, z{};
    T& operator[](const std::size_t& i) { return i == 0 ? x : i == 1 ? y : z; }
    const T& operator[](const std::size_t& i) const { return i == 0 ? x : i == 1 ? y : z; }
};

// A displacement. It passes wherever a point is expected.
template <class T, std::size_t D>
struct vectornd : pointnd<T, D> {};
template <class T>
struct vectornd<T, 2> : pointnd<T, 2> {
    vectornd() = default;
    vectornd(const T& x, const T& y) : pointnd<T, 2>{x, y} {}
};
template <class T>
struct vectornd<T, 3> : pointnd<T, 3> {
    vectornd() = default;
    vectornd(const T& x, const T& y, const T& z) : pointnd<T, 3>{x, y, z} {}
};

template <class T>
using point2d = pointnd<T, 2>;
template <class T>
using point3d = pointnd<T, 3>;
template <class T>
using vector2d = vectornd<T, 2>;
template <class T>
using vector3d = vectornd<T, 3>;

// A point or vector from a function of the index, called in index order. Code for every dimension never uses make_point
// or make_vector, which change the dimension of 3D arguments.
template <class Point, std::size_t D, class F>
inline Point build(F&& f) {
    Point r;
    for (std::size_t i = 0; i < D; ++i) r[i] = f(i);
    return r;
}

// The way into the out-parameters of the forms on loose coordinates. They are written last, so that an output may be an
// input too.
template <class T>
inline void unpack(const pointnd<T, 2>& p, T& x, T& y) {
    x = p.x;
    y = p.y;
}
template <class T>
inline void unpack(const pointnd<T, 3>& p, T& x, T& y, T& z) {
    x = p.x;
    y = p.y;
    z = p.z;
}

// A point of a curve and the curve parameter at which it lies.
template <class T, std::size_t D>
struct curve_point {
    pointnd<T, D> place;
    T t{};
    pointnd<T, D>& point() { return place; }
    const pointnd<T, D>& point() const { return place; }
};

// The base of every shape that is made of points.
template <class T, std::size_t D, std::size_t N>
struct slots {
    static constexpr std::size_t count = N;
    pointnd<T, D> point[N];
    pointnd<T, D>& operator[](const std::size_t& i) { return point[i]; }
    const pointnd<T, D>& operator[](const std::size_t& i) const { return point[i]; }
};
template <class T, std::size_t D>
struct segment : slots<T, D, 2> {};
template <class T, std::size_t D>
struct line : slots<T, D, 2> {};
template <class T, std::size_t D>
struct triangle : slots<T, D, 3> {};
template <class T, std::size_t D>
struct quadrilateral : slots<T, D, 4> {};
// Two opposite corners, in the order in which they were given.
template <class T>
struct rectangle : slots<T, 2, 2> {};
// Slots 0 and 1 are two opposite corners, in the order in which they were given; slots 2 and 3 hold no corner.
template <class T, std::size_t D>
struct box : slots<T, D, 4> {};
// The control points in curve order.
template <class T, std::size_t D>
struct quadratic_bezier : slots<T, D, 3> {};
template <class T, std::size_t D>
struct cubic_bezier : slots<T, D, 4> {};
// The polynomial form of a curve, as bezier.h fills it.
template <class T, std::size_t D>
struct quadratic_coefficients : slots<T, D, 2> {};
template <class T, std::size_t D>
struct cubic_coefficients : slots<T, D, 3> {};

template <class T, std::size_t D>
struct ray {
    pointnd<T, D> origin;
    vectornd<T, D> direction;
};
// The points p with dot_product(normal, p) = constant.
template <class T, std::size_t D>
struct plane {
    T constant{};
    vectornd<T, D> normal;
};
template <class T>
struct circle {
    T x{}, y{}, radius{};
};
template <class T, std::size_t D>
struct sphere {
    pointnd<T, D> centre;
    T radius{};
};
template <class T>
struct sphere<T, 3> {
    T x{}, y{}, z{}, radius{};
};
// Two ends, the centre, a third point of the arc, the directions of the ends in degrees, and the third point's side.
template <class T>
struct circular_arc {
    T x1{}, y1{}, x2{}, y2{}, cx{}, cy{}, px{}, py{}, start_angle{}, end_angle{};
    std::int32_t orientation{};
};

// The vertices in order; the edge from the last to the first is implied.
template <class T, std::size_t D>
class polygon {
public:
    using value_type = pointnd<T, D>;

    explicit polygon(std::size_t n) : points(n) {}
    pointnd<T, D>& operator[](const std::size_t& i) { return points[i]; }
    const pointnd<T, D>& operator[](const std::size_t& i) const { return points[i]; }
    void push_back(const pointnd<T, D>& p) { points.push_back(p); }
    void reserve(std::size_t n) { points.reserve(n); }
    void clear() { points.clear(); }
    std::size_t size() const { return points.size(); }
    pointnd<T, D>& front() { return points.front(); }
    const pointnd<T, D>& front() const { return points.front(); }
    pointnd<T, D>& back() { return points.back(); }
    const pointnd<T, D>& back() const { return points.back(); }
    auto begin() const { return points.begin(); }
    auto end() const { return points.end(); }

private:
    std::vector<pointnd<T, D>> points;
};

}  // namespace Kyexgeo
