// The point of a shape that lies nearest to a point or to another shape.
#pragma once
#include "exgeo/point_in.h"

namespace Kyexgeo {

// ---- Segments, lines and rays ---------------------------------------------------------------------------------------

// An end that is the answer is returned as it is stored. Equal ends give the first.
template <class T, std::size_t D>
inline pointnd<T, D> closest_point_on_segment(const segment<T, D>& s, const pointnd<T, D>& p) {
    // Both tests below compare the dot product before any division, so two equal ends give t = 0
    // and leave at the first return, without a division by zero. From (0, 0) to (4, 0) with p =
    // (1, 3), t is 4 and length2 is 16, so the answer lies at ratio 0.25, which is (1, 0).
    const vectornd<T, D> v = s[1] - s[0];
    const T t = dot_product(v, p - s[0]);
    if (t <= 0) return s[0];
    const T length2 = dot_product(v, v);
    return t >= length2 ? s[1] : point_at_ratio(s[0], s[1], t / length2);
}
// T is deduced from every coordinate, so all must share one floating-point type. An integer
// literal among doubles, or a mix of float and double, does not match.
template <std::floating_point T>
inline point2d<T> closest_point_on_segment(const T& x1, const T& y1, const T& x2, const T& y2, const T& px,
                                           const T& py) {
    return closest_point_on_segment(make_segment(x1, y1, x2, y2), make_point(px, py));
}
template <std::floating_point T>
inline point3d<T> closest_point_on_segment(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                           const T& px, const T& py, const T& pz) {
    return closest_point_on_segment(make_segment(x1, y1, z1, x2, y2, z2), make_point(px, py, pz));
}
template <std::floating_point T>
inline void closest_point_on_segment(const T& x1, const T& y1, const T& x2, const T& y2, const T& px, const T& py,
                                     T& nx, T& ny) {
    // The result is complete before nx and ny are written, so they may be the same variables as px
    // and py. The other overloads with output parameters work the same way.
    unpack(closest_point_on_segment(x1, y1, x2, y2, px, py), nx, ny);
}
template <std::floating_point T>
inline void closest_point_on_segment(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                     const T& px, const T& py, const T& pz, T& nx, T& ny, T& nz) {
    unpack(closest_point_on_segment(x1, y1, z1, x2, y2, z2, px, py, pz), nx, ny, nz);
}

// The foot of the perpendicular. A line through two equal points has none: the answer is not a number.
template <class T, std::size_t D>
inline pointnd<T, D> closest_point_on_line(const line<T, D>& l, const pointnd<T, D>& p) {
    // Unlike on a segment, the ratio is not limited to 0..1 and the foot may lie beyond either
    // point. For the line through (0, 0) and (2, 0) and p = (5, 1) it is 10 / 4 = 2.5, which gives
    // (5, 0).
    const vectornd<T, D> v = l[1] - l[0];
    return point_at_ratio(l[0], l[1], dot_product(v, p - l[0]) / dot_product(v, v));
}
template <std::floating_point T>
inline point2d<T> closest_point_on_line(const T& x1, const T& y1, const T& x2, const T& y2, const T& px, const T& py) {
    return closest_point_on_line(make_line(x1, y1, x2, y2), make_point(px, py));
}
template <std::floating_point T>
inline point3d<T> closest_point_on_line(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                        const T& px, const T& py, const T& pz) {
    return closest_point_on_line(make_line(x1, y1, z1, x2, y2, z2), make_point(px, py, pz));
}
template <std::floating_point T>
inline void closest_point_on_line(const T& x1, const T& y1, const T& x2, const T& y2, const T& px, const T& py, T& nx,
                                  T& ny) {
    unpack(closest_point_on_line(x1, y1, x2, y2, px, py), nx, ny);
}
template <std::floating_point T>
inline void closest_point_on_line(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                  const T& px, const T& py, const T& pz, T& nx, T& ny, T& nz) {
    unpack(closest_point_on_line(x1, y1, z1, x2, y2, z2, px, py, pz), nx, ny, nz);
}

// The direction counts as of unit length.
template <class T, std::size_t D>
inline pointnd<T, D> closest_point_on_ray(const ray<T, D>& r, const pointnd<T, D>& p) {
    // Without a division by the squared length, t is a distance only for a unit direction. A
    // longer one counts twice, in t and again in the product: direction (2, 0) from the origin
    // with p = (3, 0) gives t = 6 and the point (12, 0).
    const T t = dot_product(r.direction, p - r.origin);
    return t < 0 ? r.origin : r.origin + r.direction * t;
}
template <std::floating_point T>
inline point2d<T> closest_point_on_ray(const T& ox, const T& oy, const T& dx, const T& dy, const T& px, const T& py) {
    return closest_point_on_ray(ray<T, 2>{{ox, oy}, {dx, dy}}, make_point(px, py));
}
template <std::floating_point T>
inline point3d<T> closest_point_on_ray(const T& ox, const T& oy, const T& oz, const T& dx, const T& dy, const T& dz,
                                       const T& px, const T& py, const T& pz) {
    return closest_point_on_ray(ray<T, 3>{{ox, oy, oz}, {dx, dy, dz}}, make_point(px, py, pz));
}
template <std::floating_point T>
inline void closest_point_on_ray(const T& ox, const T& oy, const T& dx, const T& dy, const T& px, const T& py, T& nx,
                                 T& ny) {
    unpack(closest_point_on_ray(ox, oy, dx, dy, px, py), nx, ny);
}
template <std::floating_point T>
inline void closest_point_on_ray(const T& ox, const T& oy, const T& oz, const T& dx, const T& dy, const T& dz,
                                 const T& px, const T& py, const T& pz, T& nx, T& ny, T& nz) {
    unpack(closest_point_on_ray(ox, oy, oz, dx, dy, dz, px, py, pz), nx, ny, nz);
}

// ---- Triangles, quadrilaterals, rectangles and boxes, all filled ----------------------------------------------------

// On the outline; of equally near edges the first counts.
template <class T, std::size_t N>
inline point2d<T> closest_point_on_edges(const slots<T, 2, N>& corners, const point2d<T>& p) {
    const auto all = edges(corners);
    // Edge 0 supplies the starting answer, so the loop begins at 1 and there is a result even if
    // no later edge is nearer. Squared distances order the candidates as well as distances do and
    // save the roots.
    point2d<T> nearest = closest_point_on_segment(all[0], p);
    for (std::size_t i = 1; i < N; ++i) {
        const point2d<T> q = closest_point_on_segment(all[i], p);
        if (squared_distance(p, q) < squared_distance(p, nearest)) nearest = q;
    }
    return nearest;
}

template <class T>
inline point2d<T> closest_point_on_triangle(const triangle<T, 2>& t, const point2d<T>& p) {
    // A point in the filled triangle is its own answer, unchanged. For one outside, the nearest
    // point must be on the outline, so the edges are enough.
    return lies_in(p, t) ? p : closest_point_on_edges(t, p);
}
// Finds whether p lies over a corner, an edge or the face of the triangle, and answers the nearest point there.
template <class T>
inline point3d<T> closest_point_on_triangle(const triangle<T, 3>& t, const point3d<T>& p) {
    const auto& [a, b, c] = t.point;
    // Each value tells how far p has advanced from the first named corner towards the second,
    // scaled by the edge length. The two of a pair add up to the squared edge length: with a = (0,
    // 0, 0), b = (4, 0, 0) and p = (1, -2, 0), ab is 4, ba is 12 and their sum is 16.
    const T ab = dot_product(p - a, b - a), ba = dot_product(p - b, a - b);
    const T ac = dot_product(p - a, c - a), ca = dot_product(p - c, a - c);
    const T bc = dot_product(p - b, c - b), cb = dot_product(p - c, b - c);
    // A corner is the answer when p lies behind it along both edges that meet there. With these
    // regions settled first, the edge tests need only look at what remains. Three equal corners
    // make all six products 0 and end here too.
    if (ab <= 0 && ac <= 0) return a;
    if (ba <= 0 && bc <= 0) return b;
    if (ca <= 0 && cb <= 0) return c;

    // The triple products below are signed by the side of each edge on which p lies, seen along
    // the normal: positive towards the third corner, 0 over the edge's line. The height of p above
    // the plane does not change them.
    const vector3d<T> normal = cross_product(b - a, c - a);
    const T over_ab = triple_product(normal, a - p, b - p);
    // An edge is the answer when p is over or outside its line and its foot falls between the
    // ends. The sum is tested because a equal to b makes both products 0; the edge from b to c
    // then answers. The other two edges need no such test, since with their ends equal an earlier
    // return has already been taken.
    if (over_ab <= 0 && ab >= 0 && ba >= 0 && ab + ba > 0) return a + ab / (ab + ba) * (b - a);
    const T over_bc = triple_product(normal, b - p, c - p);
    if (over_bc <= 0 && bc >= 0 && cb >= 0) return b + bc / (bc + cb) * (c - b);
    const T over_ca = triple_product(normal, c - p, a - p);
    if (over_ca <= 0 && ac >= 0 && ca >= 0) return a + ac / (ac + ca) * (c - a);

    // Over the face, the three products are the weights of the opposite corners. For (0, 0, 0),
    // (4, 0, 0), (0, 4, 0) and p = (1, 1, 5) they are 128, 64 and 64 of 256, so the weights 0.5,
    // 0.25 and 0.25 give (1, 1, 0).
    const T whole = over_bc + over_ca + over_ab, u = over_bc / whole, v = over_ca / whole;
    return u * a + v * b + (1 - u - v) * c;
}
template <class T>
inline point2d<T> closest_point_on_triangle(const triangle<T, 2>& t, const scalar<T>& px, const scalar<T>& py) {
    return closest_point_on_triangle(t, point2d<T>{px, py});
}
template <class T>
inline point3d<T> closest_point_on_triangle(const triangle<T, 3>& t, const scalar<T>& px, const scalar<T>& py,
                                            const scalar<T>& pz) {
    return closest_point_on_triangle(t, point3d<T>{px, py, pz});
}
template <std::floating_point T>
inline point2d<T> closest_point_on_triangle(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3,
                                            const T& y3, const T& px, const T& py) {
    return closest_point_on_triangle(make_triangle(x1, y1, x2, y2, x3, y3), px, py);
}
template <std::floating_point T>
inline point3d<T> closest_point_on_triangle(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2,
                                            const T& z2, const T& x3, const T& y3, const T& z3, const T& px,
                                            const T& py, const T& pz) {
    return closest_point_on_triangle(make_triangle(x1, y1, z1, x2, y2, z2, x3, y3, z3), px, py, pz);
}
template <std::floating_point T>
inline void closest_point_on_triangle(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3,
                                      const T& px, const T& py, T& nx, T& ny) {
    unpack(closest_point_on_triangle(x1, y1, x2, y2, x3, y3, px, py), nx, ny);
}
template <std::floating_point T>
inline void closest_point_on_triangle(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                      const T& x3, const T& y3, const T& z3, const T& px, const T& py, const T& pz,
                                      T& nx, T& ny, T& nz) {
    unpack(closest_point_on_triangle(x1, y1, z1, x2, y2, z2, x3, y3, z3, px, py, pz), nx, ny, nz);
}

template <class T>
inline point2d<T> closest_point_on_quadrilateral(const quadrilateral<T, 2>& q, const point2d<T>& p) {
    // The same two steps as for the planar triangle, with four edges to search.
    return lies_in(p, q) ? p : closest_point_on_edges(q, p);
}
template <std::floating_point T>
inline point2d<T> closest_point_on_quadrilateral(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3,
                                                 const T& y3, const T& x4, const T& y4, const T& px, const T& py) {
    return closest_point_on_quadrilateral(make_quadrilateral(x1, y1, x2, y2, x3, y3, x4, y4), make_point(px, py));
}
template <std::floating_point T>
inline void closest_point_on_quadrilateral(const T& x1, const T& y1, const T& x2, const T& y2, const T& x3, const T& y3,
                                           const T& x4, const T& y4, const T& px, const T& py, T& nx, T& ny) {
    unpack(closest_point_on_quadrilateral(x1, y1, x2, y2, x3, y3, x4, y4, px, py), nx, ny);
}

// The corners may come in any order, on each axis its own.
template <class T, std::size_t D>
inline pointnd<T, D> closest_point_between(const pointnd<T, D>& c1, const pointnd<T, D>& c2, const pointnd<T, D>& p) {
    // The sides are parallel to the axes, so each coordinate can be limited on its own. Corners
    // (4, 0) and (0, 3) with p = (6, -1) give (4, 0). A point inside comes back unchanged and is
    // not moved to the outline.
    return build<pointnd<T, D>, D>([&](std::size_t i) { return clamp(p[i], min(c1[i], c2[i]), max(c1[i], c2[i])); });
}
template <class T>
inline point2d<T> closest_point_on_rectangle(const rectangle<T>& r, const point2d<T>& p) {
    return closest_point_between(r[0], r[1], p);
}
template <class T>
inline point2d<T> closest_point_on_rectangle(const rectangle<T>& r, const scalar<T>& px, const scalar<T>& py) {
    return closest_point_on_rectangle(r, point2d<T>{px, py});
}
template <std::floating_point T>
inline point2d<T> closest_point_on_rectangle(const T& x1, const T& y1, const T& x2, const T& y2, const T& px,
                                             const T& py) {
    return closest_point_on_rectangle(make_rectangle(x1, y1, x2, y2), px, py);
}
template <std::floating_point T>
inline void closest_point_on_rectangle(const T& x1, const T& y1, const T& x2, const T& y2, const T& px, const T& py,
                                       T& nx, T& ny) {
    unpack(closest_point_on_rectangle(x1, y1, x2, y2, px, py), nx, ny);
}
// A second name for the same answer, since the rectangle counts as filled under both.
template <class T>
inline point2d<T> closest_point_in_rectangle(const rectangle<T>& r, const point2d<T>& p) {
    return closest_point_on_rectangle(r, p);
}

template <class T, std::size_t D>
inline pointnd<T, D> closest_point_on_box(const box<T, D>& b, const pointnd<T, D>& p) {
    return closest_point_between(b[0], b[1], p);
}
template <class T>
inline point3d<T> closest_point_on_box(const box<T, 3>& b, const scalar<T>& px, const scalar<T>& py,
                                       const scalar<T>& pz) {
    return closest_point_on_box(b, point3d<T>{px, py, pz});
}
template <std::floating_point T>
inline point3d<T> closest_point_on_box(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                       const T& px, const T& py, const T& pz) {
    return closest_point_on_box(make_box(x1, y1, z1, x2, y2, z2), px, py, pz);
}
template <std::floating_point T>
inline void closest_point_on_box(const T& x1, const T& y1, const T& z1, const T& x2, const T& y2, const T& z2,
                                 const T& px, const T& py, const T& pz, T& nx, T& ny, T& nz) {
    unpack(closest_point_on_box(x1, y1, z1, x2, y2, z2, px, py, pz), nx, ny, nz);
}

// ---- Circles, spheres and planes ------------------------------------------------------------------------------------

// On the outline or surface, in the direction of p; for p at the centre in that of the x axis.
template <class T, std::size_t D>
inline pointnd<T, D> closest_point_at_radius(const pointnd<T, D>& centre, const scalar<T>& radius,
                                             const pointnd<T, D>& p) {
    // A point inside is moved outwards to the surface, as the shape does not count as filled here.
    // Centre (0, 0), radius 5 and p = (6, 8) give d = 10, a factor of 0.5 and the point (3, 4). A
    // negative radius gives the point on the far side from p, which the overload for two circles
    // relies on.
    const T d = distance(centre, p);
    if (d != 0) return centre + radius / d * (p - centre);
    pointnd<T, D> r = centre;
    r[0] += radius;
    return r;
}
// On the outline or surface: where the segment crosses it on the way to its far end, else towards the segment.
template <class T, std::size_t D>
inline pointnd<T, D> closest_point_at_radius(const pointnd<T, D>& centre, const scalar<T>& radius,
                                             const segment<T, D>& s) {
    // The boundary counts as inside, so a segment that only touches from without goes past the
    // first return.
    const auto is_inside = [&](const pointnd<T, D>& p) { return squared_distance(centre, p) <= sqr(radius); };
    const pointnd<T, D> near_point = closest_point_on_segment(s, centre);
    if (!is_inside(near_point)) return closest_point_at_radius(centre, radius, near_point);
    // The comparison serves as the index: 1 if the second end is farther from the centre, else 0,
    // also for equal distances. No point of a segment is farther from the centre than this end, so
    // if it is inside, the whole segment is.
    const pointnd<T, D> far_end = s[squared_distance(centre, s[1]) > squared_distance(centre, s[0])];
    if (is_inside(far_end)) return closest_point_at_radius(centre, radius, far_end);
    // One point of the segment is inside and the far end is outside, so the two ends differ and
    // the line has a foot. The crossing lies half a chord from the foot: centre (0, 0), radius 5
    // and the segment from (0, 3) to (10, 3) give sqrt(25 - 9) = 4 and the point (4, 3). The max
    // keeps rounding from putting a negative number under the root.
    const pointnd<T, D> foot = closest_point_on_line(make_line(s), centre);
    return point_at_distance(foot, far_end, sqrt(max(sqr(radius) - squared_distance(centre, foot), T(0))));
}

template <class T>
inline point2d<T> closest_point_on_circle(const circle<T>& c, const point2d<T>& p) {
    return closest_point_at_radius(make_point(c), c.radius, p);
}
template <class T>
inline point2d<T> closest_point_on_circle(const circle<T>& c, const segment<T, 2>& s) {
    return closest_point_at_radius(make_point(c), c.radius, s);
}
// Of circles that cross, the first point that they share.
template <class T>
inline point2d<T> closest_point_on_circle(const circle<T>& c1, const circle<T>& c2) {
    const T d = distance(make_point(c1), make_point(c2));
    // Circles that touch count as apart or nested, so only a true crossing reaches the
    // intersection call. Equal circles with one centre count as within.
    const bool apart = d >= c1.radius + c2.radius, within = d + c1.radius <= c2.radius,
               around = d + c2.radius <= c1.radius;
    if (!apart && !within && !around) {
        point2d<T> first, second;
        circle_intersection_points(c1, c2, first, second);
        return first;
    }
    // The answer lies on c1. When c1 is inside c2, the nearest place is the one turned away from
    // the centre of c2, hence the negative radius. With c1 at (1, 0) of radius 1 and c2 at (0, 0)
    // of radius 5 it is (2, 0), with a gap of 3; the opposite point (0, 0) would have 5.
    return closest_point_at_radius(make_point(c1), within ? -c1.radius : c1.radius, make_point(c2));
}

template <class T, std::size_t D>
inline pointnd<T, D> closest_point_on_sphere(const sphere<T, D>& s, const pointnd<T, D>& p) {
    return closest_point_at_radius(make_point(s), s.radius, p);
}
template <class T>
inline point3d<T> closest_point_on_sphere(const sphere<T, 3>& s, const segment<T, 3>& g) {
    return closest_point_at_radius(make_point(s), s.radius, g);
}
// A plane through both centres cuts two spheres into two circles, which give the answer.
template <class T>
inline point3d<T> closest_point_on_sphere(const sphere<T, 3>& s1, const sphere<T, 3>& s2) {
    const point3d<T> centre = make_point(s1);
    const T d = distance(centre, make_point(s2));
    // In the cutting plane the first centre is the origin and the second lies at distance d on the
    // x axis. The result is turned back into space by the last line.
    const point2d<T> p = closest_point_on_circle(circle<T>{0, 0, s1.radius}, circle<T>{d, 0, s2.radius});
    // The unit vector from the first centre to the second. Going through the radius function gives
    // the x direction for equal centres, where normalizing a zero vector would have no direction.
    const vector3d<T> along = closest_point_at_radius(point3d<T>{}, 1, make_point(s2) - centre) - point3d<T>{};
    // The helper axis must not be parallel to along, or the cross product would vanish. If the x
    // part is at least 0.5 in size, the y part is at most about 0.87, so the y axis is far enough
    // from it.
    const vector3d<T> axis = abs(along.x) < T(0.5) ? vector3d<T>{1, 0, 0} : vector3d<T>{0, 1, 0};
    // p.y differs from 0 only for spheres that cross. These share a whole circle, and the
    // perpendicular chosen here picks one point of it.
    return centre + p.x * along + p.y * normalize(cross_product(along, axis));
}

// The normal counts as of unit length. A point on the plane within the tolerance is its own foot.
template <class T, std::size_t D>
inline pointnd<T, D> closest_point_on_plane(const plane<T, D>& pl, const pointnd<T, D>& p) {
    const T d = signed_distance_to_plane(p, pl);
    // The sign of d lets the one subtraction serve points on both sides of the plane.
    return is_equal(d, T(0)) ? p : pointnd<T, D>(p - d * pl.normal);
}

// ---- Closest approach of two segments or two lines ------------------------------------------------------------------

// The nearest points p = first[0] + s * u and q = second[0] + t * v; u and v are the directions.
template <class T, std::size_t D>
struct approach {
    // Ratios along u and v, not lengths: 0 is the first point of a figure and 1 the second. For
    // segments both stay within 0..1, for lines they can take any value.
    T s, t;
    pointnd<T, D> p, q;
    T squared_gap;
};

// Of two segments (Clamped) or two lines. t always follows from s, as the foot of p on the second figure: taken from
// the determinant on its own it is noise for parallel figures, and the distance with it. Tiny figures pass for parallel
// ones, so s follows from t then.
template <bool Clamped, class T, std::size_t D>
inline approach<T, D> closest_approach(const slots<T, D, 2>& first, const slots<T, D, 2>& second) {
    // The gap w + s * u - t * v is shortest where it is perpendicular to both directions, that is
    // where a * s - b * t = -d and b * s - c * t = -e. The formulas for s and t below solve these
    // two equations.
    const vectornd<T, D> u = first[1] - first[0], v = second[1] - second[0], w = first[0] - second[0];
    const T a = dot_product(u, u), b = dot_product(u, v), c = dot_product(v, v);
    const T d = dot_product(u, w), e = dot_product(v, w), det = a * c - b * b;
    const bool is_parallel = is_equal(det, T(0));
    T s = is_parallel ? T(0) : (b * e - c * d) / det, t;
    // It reads t by reference when called, so t must have its final value first. A first segment
    // shrunk to a point has a = 0 and keeps s at 0.
    const auto on_first = [&] { return a > 0 ? (b * t - d) / a : T(0); };
    if constexpr (Clamped) {
        const auto unit = [](const T& x) { return x < 0 ? T(0) : x > 1 ? T(1) : x; };
        s = unit(s);
        t = c > 0 ? (e + b * s) / c : T(0);
        // s was the best choice for a t without limits. Once t is moved to an end, s must be found
        // again for that end and limited in turn. Segments (0, 0) to (4, 0) and (6, 3) to (6, 1)
        // start with s = 1.5, cut to 1, and t = 1.5, cut to 1; s is again 1, so p = (4, 0), q =
        // (6, 1) and the squared gap is 5.
        if (is_parallel || t < 0 || t > 1 || c == 0) {
            t = unit(t);
            s = unit(on_first());
        }
    } else {
        // The second line must have two different points, as c is the divisor here without a test.
        t = (e + b * s) / c;
        if (is_parallel) s = on_first();
    }
    const vectornd<T, D> gap = (w + s * u) - t * v;
    return {s, t, first[0] + s * u, second[0] + t * v, dot_product(gap, gap)};
}

}  // namespace Kyexgeo
