// Shapes as lists of their numbers, so that a test can compare a whole result with what it should be.
#pragma once
#include <gmock/gmock.h>

#include "exgeo/ExGeo.h"

namespace Kyexgeo {

template <class T, std::size_t D>
std::vector<T> numbers(const pointnd<T, D>& p) {
    std::vector<T> r;
    for (std::size_t i = 0; i < D; ++i) r.push_back(p[i]);
    return r;
}
template <class T, class Points>
std::vector<T> numbers_of_each(const Points& points) {
    std::vector<T> r;
    for (const auto& p : points)
        for (const T& x : numbers(p)) r.push_back(x);
    return r;
}
template <class T, std::size_t D, std::size_t N>
std::vector<T> numbers(const slots<T, D, N>& shape) {
    return numbers_of_each<T>(shape.point);
}
template <class T, std::size_t D>
std::vector<T> numbers(const polygon<T, D>& p) {
    return numbers_of_each<T>(p);
}
template <class T, std::size_t D>
std::vector<T> numbers(const std::vector<pointnd<T, D>>& list) {
    return numbers_of_each<T>(list);
}
template <class T>
std::vector<T> numbers(const circle<T>& c) {
    return {c.x, c.y, c.radius};
}
template <class T, std::size_t D>
std::vector<T> numbers(const sphere<T, D>& s) {
    std::vector<T> r = numbers(make_point(s));
    r.push_back(s.radius);
    return r;
}

// EXPECT_THAT(numbers(shape), are({0.5, 2})) allows for rounding; exactly({0.5, 2}) does not.
inline auto are(const std::vector<double>& expected, double tolerance = 1e-12) {
    return testing::Pointwise(testing::DoubleNear(tolerance), expected);
}
inline auto exactly(const std::vector<double>& expected) { return testing::ElementsAreArray(expected); }

}  // namespace Kyexgeo
