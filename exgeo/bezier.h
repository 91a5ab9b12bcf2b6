// Quadratic and cubic Bezier curves: their power form, points and samples, length, and what lies near them.
//
// The power form holds the coefficients axis by axis, within an axis from the highest power down. The start point is
// not part of it. Wherever a count n of samples is asked for, the curve stands for the chain of chords between them.
#pragma once
#include <stdexcept>

#include "exgeo/transform.h"

namespace Kyexgeo {

// ---- The power form -------------------------------------------------------------------------------------------------

// The coefficients fill the holder's coordinates as one run, from slot 0 up.
template <class T, std::size_t D, std::size_t N>
inline T& coefficient(slots<T, D, N>& holder, std::size_t i) {
    return holder[i / D][i % D];
}
template <class T, std::size_t D, std::size_t N>
inline const T& coefficient(const slots<T, D, N>& holder, std::size_t i) {
    return holder[i / D][i % D];
}

template <class T, std::size_t D>
inline quadratic_coefficients<T, D> bezier_coefficients(const quadratic_bezier<T, D>& curve) {
    quadratic_coefficients<T, D> r;
    for (std::size_t i = 0; i < D; ++i) {
        const T b = 2 * (curve[1][i] - curve[0][i]);
        coefficient(r, 2 * i) = curve[2][i] - curve[0][i] - b;
        coefficient(r, 2 * i + 1) = b;
    }
    return r;
}
template <class T, std::size_t D>
inline cubic_coefficients<T, D> bezier_coefficients(const cubic_bezier<T, D>& curve) {
    cubic_coefficients<T, D> r;
    for (std::size_t i = 0; i < D; ++i) {
        const T c = 3 * (curve[1][i] - curve[0][i]), b = 3 * (curve[2][i] - curve[1][i]) - c;
        coefficient(r, 3 * i) = curve[3][i] - curve[0][i] - c - b;
        coefficient(r, 3 * i + 1) = b;
        coefficient(r, 3 * i + 2) = c;
    }
    return r;
}

template <class T, std::size_t D>
inline void calculate_bezier_coefficients(const quadratic_bezier<T, D>& curve, quadratic_coefficients<T, D>& out) {
    out = bezier_coefficients(curve);
}
template <class T, std::size_t D>
inline void calculate_bezier_coefficients(const cubic_bezier<T, D>& curve, cubic_coefficients<T, D>& out) {
    out = bezier_coefficients(curve);
}
template <class T>
inline void calculate_bezier_coefficients(const quadratic_bezier<T, 2>& curve, T& ax, T& bx, T& ay, T& by) {
    const quadratic_coefficients<T, 2> r = bezier_coefficients(curve);
    unpack(r[0], ax, bx);
    unpack(r[1], ay, by);
}
template <class T>
inline void calculate_bezier_coefficients(const quadratic_bezier<T, 3>& curve, T& ax, T& bx, T& ay, T& by, T& az,
                                          T& bz) {
    const quadratic_coefficients<T, 3> r = bezier_coefficients(curve);
    unpack(r[0], ax, bx, ay);
    unpack(r[1], by, az, bz);
}
template <class T>
inline void calculate_bezier_coefficients(const cubic_bezier<T, 2>& curve, T& ax, T& bx, T& cx, T& ay, T& by, T& cy) {
    const cubic_coefficients<T, 2> r = bezier_coefficients(curve);
    unpack(r[0], ax, bx);
    unpack(r[1], cx, ay);
    unpack(r[2], by, cy);
}
template <class T>
inline void calculate_bezier_coefficients(const cubic_bezier<T, 3>& curve, T& ax, T& bx, T& cx, T& ay, T& by, T& cy,
                                          T& az, T& bz, T& cz) {
    const cubic_coefficients<T, 3> r = bezier_coefficients(curve);
    unpack(r[0], ax, bx, cx);
    unpack(r[1], ay, by, cy);
    unpack(r[2], az, bz, cz);
}

// ---- Points and samples ---------------------------------------------------------------------------------------------

// A holder of N slots is the power form of a curve of degree N. The parameter may lie outside 0 to 1.
template <class T, std::size_t D, std::size_t N>
inline pointnd<T, D> bezier_point_at(const pointnd<T, D>& start, const slots<T, D, N>& coefficients,
                                     const scalar<T>& t) {
    T power[N];
    power[N - 1] = t;
    for (std::size_t k = N - 1; k > 0; --k) power[k - 1] = power[k] * t;
    return build<pointnd<T, D>, D>([&](std::size_t i) {
        T sum = 0;
        for (std::size_t k = 0; k < N; ++k) sum += coefficient(coefficients, i * N + k) * power[k];
        return sum + start[i];
    });
}
template <class T>
inline point2d<T> bezier_point_at(const point2d<T>& start, const scalar<T>& ax, const scalar<T>& bx,
                                  const scalar<T>& ay, const scalar<T>& by, const scalar<T>& t) {
    return bezier_point_at(start, quadratic_coefficients<T, 2>{{{{ax, bx}, {ay, by}}}}, t);
}
template <class T>
inline point3d<T> bezier_point_at(const point3d<T>& start, const scalar<T>& ax, const scalar<T>& bx,
                                  const scalar<T>& ay, const scalar<T>& by, const scalar<T>& az, const scalar<T>& bz,
                                  const scalar<T>& t) {
    return bezier_point_at(start, quadratic_coefficients<T, 3>{{{{ax, bx, ay}, {by, az, bz}}}}, t);
}
template <class T>
inline point2d<T> bezier_point_at(const point2d<T>& start, const scalar<T>& ax, const scalar<T>& bx,
                                  const scalar<T>& cx, const scalar<T>& ay, const scalar<T>& by, const scalar<T>& cy,
                                  const scalar<T>& t) {
    return bezier_point_at(start, cubic_coefficients<T, 2>{{{{ax, bx}, {cx, ay}, {by, cy}}}}, t);
}
template <class T>
inline point3d<T> bezier_point_at(const point3d<T>& start, const scalar<T>& ax, const scalar<T>& bx,
                                  const scalar<T>& cx, const scalar<T>& ay, const scalar<T>& by, const scalar<T>& cy,
                                  const scalar<T>& az, const scalar<T>& bz, const scalar<T>& cz, const scalar<T>& t) {
    return bezier_point_at(start, cubic_coefficients<T, 3>{{{{ax, bx, cx}, {ay, by, cy}, {az, bz, cz}}}}, t);
}

// Whether f(point, t) holds for one of n samples, taken in the curve's order up to that one. The parameter grows by
// adding its step, so the last sample may miss the end of the curve by rounding.
template <class Curve, class F>
inline bool any_bezier_sample(const Curve& curve, std::size_t n, F&& f) {
    using T = std::remove_cvref_t<decltype(curve[0][0])>;
    if (n == 0) return false;
    if (std::ptrdiff_t(n) < 0) throw std::length_error("a negative number of samples");
    const auto coefficients = bezier_coefficients(curve);
    const T step = 1 / (T(n) - 1);
    T t = 0;
    for (std::size_t i = 0; i < n; ++i, t += step)
        if (f(bezier_point_at(curve[0], coefficients, t), t)) return true;
    return false;
}
// Whether f(segment) holds for one of the n - 1 chords between the samples.
template <class Curve, class F>
inline bool any_bezier_chord(const Curve& curve, std::size_t n, F&& f) {
    auto previous = curve[0];
    return any_bezier_sample(curve, n, [&](const auto& p, const auto& t) {
        const bool found = t > 0 && f(make_segment(previous, p));
        previous = p;
        return found;
    });
}

// Into a list of points, or of curve points, which carry their parameter. It replaces what the list holds; a count of 0
// leaves it alone.
template <class Curve, class Sample>
inline void generate_bezier_points(const Curve& curve, const std::size_t& n, std::vector<Sample>& out) {
    if (n == 0) return;
    out.reserve(n);
    out.clear();
    any_bezier_sample(curve, n, [&](const auto& p, const auto& t) {
        if constexpr (requires { out[0].t; })
            out.push_back({p, t});
        else
            out.push_back(p);
        return false;
    });
}

// ---- The curve as a chain of chords ---------------------------------------------------------------------------------

template <class Curve>
inline auto bezier_curve_length(const Curve& curve, const std::size_t& n) {
    std::remove_cvref_t<decltype(curve[0][0])> length = 0;
    any_bezier_chord(curve, n, [&](const auto& chord) {
        length += distance(chord[0], chord[1]);
        return false;
    });
    return length;
}

// The earliest on a tie; the degenerate point for fewer than two samples.
template <class Curve, class T, std::size_t D>
inline pointnd<T, D> closest_point_on_bezier(const Curve& curve, const pointnd<T, D>& p, const std::size_t& n) {
    pointnd<T, D> closest = degenerate_point<T, D>();
    T least = infinity<T>();
    any_bezier_chord(curve, n, [&](const segment<T, D>& chord) {
        const pointnd<T, D> q = closest_point_on_segment(chord, p);
        const T d = distance(q, p);
        if (d < least) {
            least = d;
            closest = q;
        }
        return false;
    });
    return closest;
}
template <class T, std::size_t D, class Curve>
inline bool point_on_bezier(const pointnd<T, D>& p, const Curve& curve, const std::size_t& n,
                            const scalar<T>& epsilon) {
    return is_equal(distance(closest_point_on_bezier(curve, p, n), p), T(0), epsilon);
}

// ---- The shape of the control points --------------------------------------------------------------------------------

template <class T>
inline triangle<T, 2> bezier_control_triangle(const quadratic_bezier<T, 2>& curve) {
    return make_triangle(curve[0], curve[1], curve[2]);
}
// In the first order of the control points, start point first, in which a diagonal parts the other two; of points on
// one line in the last of the three.
template <class T>
inline quadrilateral<T, 2> bezier_control_quadrilateral(const cubic_bezier<T, 2>& curve) {
    const auto parts = [&](int end, int a, int b) {
        return orientation(curve[0], curve[end], curve[a]) != orientation(curve[0], curve[end], curve[b]);
    };
    if (parts(2, 1, 3)) return make_quadrilateral(curve[0], curve[1], curve[2], curve[3]);
    if (parts(3, 1, 2)) return make_quadrilateral(curve[0], curve[1], curve[3], curve[2]);
    return make_quadrilateral(curve[0], curve[2], curve[1], curve[3]);
}

// ---- Whether a curve meets a shape: any of its chords does ----------------------------------------------------------

template <class T>
inline bool chord_meets(const segment<T, 2>& chord, const segment<T, 2>& s) {
    return segments_intersect(chord, s);
}
template <class T>
inline bool chord_meets(const segment<T, 3>& chord, const segment<T, 3>& s) {
    return segments_intersect(chord, s, T(0));
}
template <class T>
inline bool chord_meets(const segment<T, 2>& chord, const line<T, 2>& l) {
    return segment_line_intersect(chord, l);
}
template <class T>
inline bool chord_meets(const segment<T, 3>& chord, const line<T, 3>& l) {
    return segment_line_intersect(chord, l, T(0));
}
template <class T>
inline bool chord_meets(const segment<T, 2>& chord, const triangle<T, 2>& t) {
    return segment_triangle_intersect(chord, t);
}
template <class T>
inline bool chord_meets(const segment<T, 2>& chord, const rectangle<T>& r) {
    return segment_rectangle_intersect(chord, r);
}
template <class T>
inline bool chord_meets(const segment<T, 2>& chord, const quadrilateral<T, 2>& q) {
    return segment_quadrilateral_intersect(chord, q);
}
template <class T>
inline bool chord_meets(const segment<T, 2>& chord, const circle<T>& c) {
    return segment_circle_intersect(chord, c);
}
template <class T>
inline bool chord_meets(const segment<T, 3>& chord, const sphere<T, 3>& s) {
    return segment_sphere_intersect(chord, s);
}

// False for fewer than two samples.
template <class Shape, class Curve>
inline bool bezier_chords_intersect(const Shape& shape, const Curve& curve, const std::size_t& n) {
    return any_bezier_chord(curve, n, [&](const auto& chord) { return chord_meets(chord, shape); });
}
template <class T, std::size_t D, class Curve>
inline bool segment_bezier_intersect(const segment<T, D>& s, const Curve& curve, const std::size_t& n) {
    return bezier_chords_intersect(s, curve, n);
}
template <class T, std::size_t D, class Curve>
inline bool line_bezier_intersect(const line<T, D>& l, const Curve& curve, const std::size_t& n) {
    return bezier_chords_intersect(l, curve, n);
}
template <class T, class Curve>
inline bool triangle_bezier_intersect(const triangle<T, 2>& t, const Curve& curve, const std::size_t& n) {
    return bezier_chords_intersect(t, curve, n);
}
template <class T, class Curve>
inline bool rectangle_bezier_intersect(const rectangle<T>& r, const Curve& curve, const std::size_t& n) {
    return bezier_chords_intersect(r, curve, n);
}
template <class T, class Curve>
inline bool quadrilateral_bezier_intersect(const quadrilateral<T, 2>& q, const Curve& curve, const std::size_t& n) {
    return bezier_chords_intersect(q, curve, n);
}
template <class T, class Curve>
inline bool circle_bezier_intersect(const circle<T>& c, const Curve& curve, const std::size_t& n) {
    return bezier_chords_intersect(c, curve, n);
}
template <class T, class Curve>
inline bool sphere_bezier_intersect(const sphere<T, 3>& s, const Curve& curve, const std::size_t& n) {
    return bezier_chords_intersect(s, curve, n);
}

}  // namespace Kyexgeo
