// Exact arithmetic on coordinates, for lines and areas whose points may lie anywhere.
#pragma once
#include <cmath>
#include <cstdint>

#include "platform/types.h"

namespace platform {
// Holds any product of two differences of coordinates.
using Wide = __int128;

template <class Int>
Int floorDiv(Int a, Int b) {  // b > 0
    return a / b - (a % b < 0);
}
template <class Int>
Int ceilDiv(Int a, Int b) {
    return a / b + (a % b > 0);
}

// The same as to_int(std::floor(v)) and to_int(std::ceil(v)), but always inline: the compiler may make function calls
// of those.
inline int floored(double v) {
    const int whole = to_int(v);
    return whole > v && whole > std::numeric_limits<int>::min() ? whole - 1 : whole;
}
inline int ceiled(double v) {
    const int whole = to_int(v);
    return whole < v && whole < std::numeric_limits<int>::max() ? whole + 1 : whole;
}

// A calculated coordinate, as where a line is cut: rounding leaves it a little beside the whole number that it stands
// for.
inline double settled(double v) {
    const double whole = std::round(v);
    return std::abs(v - whole) < 1e-6 ? whole : v;
}

// Many calculated points lie halfway between two pixels, or on a row, but for their last digits. These change when a
// pan moves the point, and a pixel with them: so they go.
inline double even(double v) {
    constexpr double kCoarse = 3ull << 31;  // doubles of this size tell millionths apart, and no less
    return v + kCoarse - kCoarse;
}

// The largest whole number whose square is at most v; v >= 0.
inline std::int64_t squareRoot(Wide v) {
    std::int64_t root = static_cast<std::int64_t>(std::sqrt(static_cast<double>(v)));
    while (Wide{root} * root > v) --root;
    while (Wide{root + 1} * (root + 1) <= v) ++root;
    return root;
}
}  // namespace platform
