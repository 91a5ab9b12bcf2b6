// Scalar helpers and comparisons of the geometry templates, and their process-wide tolerance.
//
// All are constrained to floating point: an open template would win over the point overloads when two vectors are
// compared.
#pragma once
#include <cmath>
#include <concepts>
#include <initializer_list>
#include <limits>
#include <type_traits>

namespace Kyexgeo {

// The tolerance of every operation that is called without one, read anew at each comparison. It is an absolute value:
// in float it lies below rounding for coordinates near 1, which makes the tests exact there.
extern double default_epsilon;

// A scalar that stands beside a point is not deduced, so that v * 2 compiles for float.
template <class T>
using scalar = std::type_identity_t<T>;

template <std::floating_point T>
inline T sqr(const T& x) {
    return x * x;
}
template <std::floating_point T>
inline T abs(const T& x) {
    return std::fabs(x);
}
// On a tie, and when either is not a number, min and max return a.
template <std::floating_point T>
inline T min(const T& a, const T& b) {
    return b < a ? b : a;
}
template <std::floating_point T>
inline T max(const T& a, const T& b) {
    return a < b ? b : a;
}
template <std::floating_point T>
inline T min3(const T& a, const T& b, const T& c) {
    return min(a, min(b, c));
}
template <std::floating_point T>
inline T max3(const T& a, const T& b, const T& c) {
    return max(a, max(b, c));
}
template <std::floating_point T>
inline T clamp(const T& value, const T& low, const T& high) {
    return low > value ? low : value > high ? high : value;
}
template <std::floating_point T>
inline T infinity() {
    return std::numeric_limits<T>::infinity();
}
template <std::floating_point T>
inline T sqrt(const T& x) {
    return std::sqrt(x);
}

// Angles of long double go through the double functions, so that rotations by a computed sine and by the degree tables
// agree at every whole degree.
template <std::floating_point T>
using angle_scalar = std::conditional_t<std::is_same_v<T, long double>, double, T>;

template <std::floating_point T>
inline T sin(const T& x) {
    return std::sin(angle_scalar<T>(x));
}
template <std::floating_point T>
inline T cos(const T& x) {
    return std::cos(angle_scalar<T>(x));
}
template <std::floating_point T>
inline T tan(const T& x) {
    return std::tan(angle_scalar<T>(x));
}
template <std::floating_point T>
inline T atan(const T& x) {
    return std::atan(angle_scalar<T>(x));
}
template <std::floating_point T>
inline T acos(const T& x) {
    return std::acos(angle_scalar<T>(x));
}

// ---- Polynomial sine, cosine and tangent of 0 to 360 degrees -------------------------------------------------------

// An angle of 0 to 360 degrees folded into the first quadrant, in radians, with the signs that its own quadrant gives.
template <std::floating_point T>
struct folded_angle {
    T radians, sin_sign, cos_sign;
};
template <std::floating_point T>
inline folded_angle<T> fold_degrees(const T& x) {
    const T degree = T(3.141592653589793 / 180);
    if (x > 90 && x <= 180) return {(180 - x) * degree, 1, -1};
    if (x > 180 && x <= 270) return {(x - 180) * degree, -1, -1};
    if (x > 270 && x <= 360) return {(360 - x) * degree, -1, 1};
    return {x * degree, 1, 1};
}
// The polynomial in x with these coefficients, the highest power first.
template <std::floating_point T>
inline T polynomial(const T& x, std::initializer_list<double> coefficients) {
    T value = 0;
    for (double coefficient : coefficients) value = value * x + T(coefficient);
    return value;
}

template <std::floating_point T>
inline T approx_sin_deg(T x) {
    const auto [r, sin_sign, cos_sign] = fold_degrees(x);
    return sin_sign * r * polynomial(r * r, {-2.39e-8, 2.7526e-6, -0.000198409, 0.0083333315, -0.1666666664, 1});
}
template <std::floating_point T>
inline T approx_cos_deg(T x) {
    const auto [r, sin_sign, cos_sign] = fold_degrees(x);
    return cos_sign * polynomial(r * r, {-2.605e-7, 2.47609e-5, -0.0013888397, 0.0416666418, -0.4999999963, 1});
}
// Made for angles up to 45 degrees; it stays finite at 90.
template <std::floating_point T>
inline T approx_tan_deg(T x) {
    const auto [r, sin_sign, cos_sign] = fold_degrees(x);
    return sin_sign * cos_sign * r *
           polynomial(r * r, {0.0095168091, 0.002900525, 0.0245650893, 0.0533740603, 0.1333923995, 0.3333314036, 1});
}

// ---- Comparisons within a tolerance: false whenever the difference is not a number ----------------------------------

template <std::floating_point T>
inline bool is_equal(const T& a, const T& b, const scalar<T>& epsilon = T(default_epsilon)) {
    const T difference = a - b;
    return -epsilon <= difference && difference <= epsilon;
}
template <std::floating_point T>
inline bool is_equal(const T& x1, const T& y1, const T& x2, const T& y2) {
    return is_equal(x1, x2) && is_equal(y1, y2);
}
template <std::floating_point T>
inline bool is_equal(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2) {
    return is_equal(x1, x2) && is_equal(y1, y2) && is_equal(z1, z2);
}

template <std::floating_point T>
inline bool not_equal(const T& a, const T& b, const scalar<T>& epsilon = T(default_epsilon)) {
    const T difference = a - b;
    return -epsilon > difference || difference > epsilon;
}

template <std::floating_point T>
inline bool less_than_or_equal(const T& a, const T& b, const scalar<T>& epsilon = T(default_epsilon)) {
    return a < b || is_equal(a, b, epsilon);
}
template <std::floating_point T>
inline bool greater_than_or_equal(const T& a, const T& b, const scalar<T>& epsilon = T(default_epsilon)) {
    return a > b || is_equal(a, b, epsilon);
}

// Smaller or greater by more than the tolerance.
template <std::floating_point T>
inline bool less_than(const T& a, const T& b) {
    return a < b && not_equal(a, b);
}
template <std::floating_point T>
inline bool greater_than(const T& a, const T& b) {
    return a > b && not_equal(a, b);
}

}  // namespace Kyexgeo
