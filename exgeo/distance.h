// Distances of points and shapes. The distance of two points stands in vector.h.
#pragma once
#include "exgeo/clip.h"

namespace Kyexgeo {

// ---- From a point to a segment or a line ----------------------------------------------------------------------------

template <class T, std::size_t D>
inline T distance_to_segment(const pointnd<T, D>& p, const segment<T, D>& s) {
    return distance(p, closest_point_on_segment(s, p));
}
template <std::floating_point T>
inline T distance_to_segment(const T& px, const T& py, const T& x1, const T& y1, const T& x2, const T& y2) {
    return distance_to_segment(make_point(px, py), make_segment(x1, y1, x2, y2));
}
template <std::floating_point T>
inline T distance_to_segment(const T& px, const T& py, const T& pz, const T& x1, const T& y1, const T& z1, const T& x2,
                             const T& y2, const T& z2) {
    return distance_to_segment(make_point(px, py, pz), make_segment(x1, y1, z1, x2, y2, z2));
}

template <class T, std::size_t D>
inline T distance_to_line(const pointnd<T, D>& p, const line<T, D>& l) {
    return distance(p, closest_point_on_line(l, p));
}
template <std::floating_point T>
inline T distance_to_line(const T& px, const T& py, const T& x1, const T& y1, const T& x2, const T& y2) {
    return distance_to_line(make_point(px, py), make_line(x1, y1, x2, y2));
}
template <std::floating_point T>
inline T distance_to_line(const T& px, const T& py, const T& pz, const T& x1, const T& y1, const T& z1, const T& x2,
                          const T& y2, const T& z2) {
    return distance_to_line(make_point(px, py, pz), make_line(x1, y1, z1, x2, y2, z2));
}

}  // namespace Kyexgeo
