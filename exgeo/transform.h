// Moving, scaling, turning and mirroring points and shapes.
#pragma once
#include "exgeo/degenerate.h"

namespace Kyexgeo {

// The shape with f applied to each of its points, or to its centre.
template <class S, class F>
requires(S::count > 0) inline S map_points(const S& s, F&& f) {
    S r;
    for (std::size_t i = 0; i < S::count; ++i) r[i] = f(s[i]);
    return r;
}
template <class T, std::size_t D, class F>
inline polygon<T, D> map_points(const polygon<T, D>& s, F&& f) {
    polygon<T, D> r(0);
    r.reserve(s.size());
    for (const pointnd<T, D>& p : s) r.push_back(f(p));
    return r;
}
template <class T, class F>
inline circle<T> map_points(const circle<T>& c, F&& f) {
    return make_circle(f(make_point(c)), c.radius);
}
template <class T, std::size_t D, class F>
inline sphere<T, D> map_points(const sphere<T, D>& s, F&& f) {
    return make_sphere(f(make_point(s)), s.radius);
}

}  // namespace Kyexgeo
