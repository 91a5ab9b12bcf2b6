// The edges and corners of shapes by their index, and with it the direction in which every outline is walked.
//
// Edge i runs from corner i to the next one, the last edge closes the shape. An index past the end gives the degenerate
// value, and a zero segment for polygons.
#pragma once
#include <array>

#include "exgeo/make.h"

namespace Kyexgeo {

template <class T, std::size_t D>
inline segment<T, D> triangle_edge(const triangle<T, D>& t, const std::size_t& i) {
    return i < 3 ? make_segment(t[i], t[(i + 1) % 3]) : degenerate_segment<T, D>();
}
template <class T, std::size_t D>
inline segment<T, D> quadrilateral_edge(const quadrilateral<T, D>& q, const std::size_t& i) {
    return i < 4 ? make_segment(q[i], q[(i + 1) % 4]) : degenerate_segment<T, D>();
}
template <class T, std::size_t D>
inline segment<T, D> polygon_edge(const polygon<T, D>& p, const std::size_t& i) {
    if (i >= p.size()) return {};
    return make_segment(p[i], p[i + 1 == p.size() ? 0 : i + 1]);
}
template <class T, std::size_t D>
inline segment<T, D> opposite_edge(const triangle<T, D>& t, const std::size_t& vertex) {
    return vertex < 3 ? triangle_edge(t, (vertex + 1) % 3) : degenerate_segment<T, D>();
}
template <class T, std::size_t D>
inline segment<T, D> reverse_segment(const segment<T, D>& s) {
    return make_segment(s[1], s[0]);
}

// Counter-clockwise from slot 0 when that is the minimum, or the maximum, corner.
template <class T>
inline point2d<T> rectangle_corner(const rectangle<T>& r, const std::size_t& i) {
    if (i > 3) return degenerate_point<T, 2>();
    return {r[i == 1 || i == 2].x, r[i > 1].y};
}
template <class T>
inline segment<T, 2> rectangle_edge(const rectangle<T>& r, const std::size_t& i) {
    if (i > 3) return degenerate_segment<T, 2>();
    return make_segment(rectangle_corner(r, i), rectangle_corner(r, (i + 1) % 4));
}
// Corners 0 to 3 are those of the face at slot 0, corners 4 to 7 the same at slot 1.
template <class T>
inline point3d<T> box_corner(const box<T, 3>& b, const std::size_t& i) {
    if (i > 7) return degenerate_point<T, 3>();
    return make_point(rectangle_corner(make_rectangle(make_point(b[0]), make_point(b[1])), i % 4), b[i > 3].z);
}

// All edges of a triangle, quadrilateral or rectangle in turn.
template <class T, std::size_t D, std::size_t N>
inline std::array<segment<T, D>, N> edges(const slots<T, D, N>& corners) {
    static_assert(N > 2);
    std::array<segment<T, D>, N> r;
    for (std::size_t i = 0; i < N; ++i) r[i] = make_segment(corners[i], corners[(i + 1) % N]);
    return r;
}
template <class T>
inline std::array<segment<T, 2>, 4> edges(const rectangle<T>& r) {
    return edges(make_quadrilateral(r));
}

}  // namespace Kyexgeo
