// Points placed on a line, a segment, a ray or in a direction, by a ratio, a distance or an angle.
#pragma once
#include "exgeo/angle.h"

namespace Kyexgeo {

// ---- On the line from p towards q -----------------------------------------------------------------------------------

// Ratio 0 is p itself, 1 is q up to rounding, 2 is p mirrored in q.
template <class T, std::size_t D>
inline pointnd<T, D> point_at_ratio(const pointnd<T, D>& p, const pointnd<T, D>& q, const scalar<T>& t) {
    // The same weight works on each axis and t is not clamped, so a negative ratio runs back
    // behind p. With p = (1, 2), q = (5, 4) and t = 0.25 the answer is (1 + 0.25 * 4, 2 + 0.25 *
    // 2) = (2, 2.5).
    return build<pointnd<T, D>, D>([&](std::size_t i) { return p[i] + t * (q[i] - p[i]); });
}
// The new point is complete before `unpack` writes it, so nx and ny may name the same variables as
// the input coordinates.
template <std::floating_point T>
inline void point_at_ratio(const T& x1, const T& y1, const T& x2, const T& y2, const T& t, T& nx, T& ny) {
    unpack(point_at_ratio(make_point(x1, y1), make_point(x2, y2), t), nx, ny);
}
template <std::floating_point T>
inline void point_at_ratio(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2, const T& t,
                           T& nx, T& ny, T& nz) {
    unpack(point_at_ratio(make_point(x1, y1, z1), make_point(x2, y2, z2), t), nx, ny, nz);
}

// Equal points have no direction: the answer is not a number.
template <class T, std::size_t D>
inline pointnd<T, D> point_at_distance(const pointnd<T, D>& p, const pointnd<T, D>& q, const scalar<T>& d) {
    // Dividing by the length of pq turns the distance into a ratio: from (0, 0) towards (3, 4), d
    // = 10 gives 10 / 5 = 2 and so (6, 8). A negative d leads away from q. When p equals q the
    // division by zero is then multiplied by a zero difference, which makes every coordinate not a
    // number.
    return point_at_ratio(p, q, d / distance(p, q));
}
template <std::floating_point T>
inline void point_at_distance(const T& x1, const T& y1, const T& x2, const T& y2, const T& d, T& nx, T& ny) {
    unpack(point_at_distance(make_point(x1, y1), make_point(x2, y2), d), nx, ny);
}
template <std::floating_point T>
inline void point_at_distance(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2, const T& d,
                              T& nx, T& ny, T& nz) {
    unpack(point_at_distance(make_point(x1, y1, z1), make_point(x2, y2, z2), d), nx, ny, nz);
}

// ---- On a segment or a ray: the degenerate point for a parameter outside it -----------------------------------------

// Both ends are exact.
template <class T, std::size_t D>
inline pointnd<T, D> point_on_segment_at(const segment<T, D>& s, const scalar<T>& t) {
    // A ratio that is not a number fails both comparisons, so it goes on to the sum below and
    // spoils the coordinates there instead of giving the degenerate point.
    if (t < 0 || t > 1) return degenerate_point<T, D>();
    // The weights are exactly 1 and 0 at either end, so finite ends come back unrounded. The form
    // in `point_at_ratio` takes q - p first, and that difference may already be rounded at t = 1.
    return s[0] * (1 - t) + s[1] * t;
}
template <class T, std::size_t D>
inline pointnd<T, D> point_on_ray_at(const ray<T, D>& r, const scalar<T>& t) {
    if (t < 0) return degenerate_point<T, D>();
    // The parameter counts lengths of the direction vector, and is a distance only when that has
    // unit length: with direction (0, 2), t = 3 lands 6 away from the origin.
    return r.origin + r.direction * t;
}

// ---- In a direction -------------------------------------------------------------------------------------------------

// The angle in degrees. The four directions of the axes are exact. An angle that is not finite leaves p where it is.
template <class T>
inline point2d<T> point_at_angle(const point2d<T>& p, const scalar<T>& angle, const scalar<T>& d) {
    const T turn = normalize_angle(angle);
    const int q = quadrant(turn);
    // Only the angle past the start of the quadrant goes into cos and sin. On an axis this rest
    // must be 0, so that cos gives exactly 1 and sin exactly 0; an axis therefore has to count to
    // the quadrant that it opens.
    const T radians = (turn - 90 * (q - 1)) * T(0.017453292519943295);
    const T along = cos(radians) * d, across = sin(radians) * d;
    // Each case turns (along, across) by one more quarter. For 120 degrees and d = 10 the rest is
    // 30, along is about 8.66 and across is 5, so case 2 moves p by (-5, 8.66).
    switch (q) {
        case 1:
            return {p.x + along, p.y + across};
        case 2:
            return {p.x - across, p.y + along};
        case 3:
            return {p.x - along, p.y - across};
        case 4:
            return {p.x + across, p.y - along};
        default:
            return p;
    }
}
template <std::floating_point T>
inline void point_at_angle(const T& x, const T& y, const T& angle, const T& d, T& nx, T& ny) {
    unpack(point_at_angle(make_point(x, y), angle, d), nx, ny);
}

// What each axis has of a distance along the diagonal.
template <std::floating_point T>
inline T diagonal_share(const T& d) {
    // The factor is the square root of one half, so that a step of this size on both axes is d
    // long: d = 10 gives about 7.07 on each.
    return T(0.7071067811865476) * d;
}
// East is towards larger x and north towards larger y in all eight functions. A negative d goes
// the opposite way.
template <class T>
inline point2d<T> point_east(const point2d<T>& p, const scalar<T>& d) {
    return {p.x + d, p.y};
}
template <class T>
inline point2d<T> point_north_east(const point2d<T>& p, const scalar<T>& d) {
    return {p.x + diagonal_share(d), p.y + diagonal_share(d)};
}
template <class T>
inline point2d<T> point_north(const point2d<T>& p, const scalar<T>& d) {
    return {p.x, p.y + d};
}
template <class T>
inline point2d<T> point_north_west(const point2d<T>& p, const scalar<T>& d) {
    return {p.x - diagonal_share(d), p.y + diagonal_share(d)};
}
template <class T>
inline point2d<T> point_west(const point2d<T>& p, const scalar<T>& d) {
    return {p.x - d, p.y};
}
template <class T>
inline point2d<T> point_south_west(const point2d<T>& p, const scalar<T>& d) {
    return {p.x - diagonal_share(d), p.y - diagonal_share(d)};
}
template <class T>
inline point2d<T> point_south(const point2d<T>& p, const scalar<T>& d) {
    return {p.x, p.y - d};
}
template <class T>
inline point2d<T> point_south_east(const point2d<T>& p, const scalar<T>& d) {
    return {p.x + diagonal_share(d), p.y - diagonal_share(d)};
}

template <std::floating_point T>
inline void point_east(const T& x, const T& y, const T& d, T& nx, T& ny) {
    unpack(point_east(make_point(x, y), d), nx, ny);
}
template <std::floating_point T>
inline void point_north_east(const T& x, const T& y, const T& d, T& nx, T& ny) {
    unpack(point_north_east(make_point(x, y), d), nx, ny);
}
template <std::floating_point T>
inline void point_north(const T& x, const T& y, const T& d, T& nx, T& ny) {
    unpack(point_north(make_point(x, y), d), nx, ny);
}
template <std::floating_point T>
inline void point_north_west(const T& x, const T& y, const T& d, T& nx, T& ny) {
    unpack(point_north_west(make_point(x, y), d), nx, ny);
}
template <std::floating_point T>
inline void point_west(const T& x, const T& y, const T& d, T& nx, T& ny) {
    unpack(point_west(make_point(x, y), d), nx, ny);
}
template <std::floating_point T>
inline void point_south_west(const T& x, const T& y, const T& d, T& nx, T& ny) {
    unpack(point_south_west(make_point(x, y), d), nx, ny);
}
template <std::floating_point T>
inline void point_south(const T& x, const T& y, const T& d, T& nx, T& ny) {
    unpack(point_south(make_point(x, y), d), nx, ny);
}
template <std::floating_point T>
inline void point_south_east(const T& x, const T& y, const T& d, T& nx, T& ny) {
    unpack(point_south_east(make_point(x, y), d), nx, ny);
}

}  // namespace Kyexgeo
