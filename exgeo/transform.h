// Points and shapes moved, scaled, turned, mirrored and resized. Every operation returns the changed copy, its points
// in the order of the original: the corners of a rectangle or a box are not sorted anew.
#pragma once
#include "exgeo/degenerate.h"
#include "exgeo/trig_table.h"

namespace Kyexgeo {

// The shape with f applied to each of its points, or to its centre. A radius stays.
template <class S, class F>
requires(S::count > 0) inline S map_points(const S& s, F&& f) {
    // The result starts as a default shape and the loop overwrites each of its points, so S needs
    // a default constructor, and f must return something that can be assigned to a point of S.
    S r;
    for (std::size_t i = 0; i < S::count; ++i) r[i] = f(s[i]);
    return r;
}
// A polygon has its number of points only at run time, so it is filled by appending in the order
// of the original. An empty polygon gives an empty one, and f is not called.
template <class T, std::size_t D, class F>
inline polygon<T, D> map_points(const polygon<T, D>& s, F&& f) {
    // The points are appended below, so r has to start without any; points already in it would
    // stand in front of the mapped ones.
    polygon<T, D> r(0);
    r.reserve(s.size());
    for (const pointnd<T, D>& p : s) r.push_back(f(p));
    return r;
}
// Only the centre goes through f. An operation that also changes the size must set the radius
// itself, as scale_circle and inverse do.
template <class T, class F>
inline circle<T> map_points(const circle<T>& c, F&& f) {
    return make_circle(f(make_point(c)), c.radius);
}
// The same contract as for a circle: f receives the centre as a point and the radius is copied
// over.
template <class T, std::size_t D, class F>
inline sphere<T, D> map_points(const sphere<T, D>& s, F&& f) {
    return make_sphere(f(make_point(s)), s.radius);
}

// ---- Translation: by a vector, by one number for every axis, or by a number for each --------------------------------

template <class T, std::size_t D>
struct translation {
    // Both constructors are implicit on purpose: the translate functions take an offset, and a
    // caller passes a plain vector or a plain number in its place.
    translation(const pointnd<T, D>& v) : by(v) {}
    // One number is repeated for each axis, so moving (1,5) by the number 2 gives (3,7).
    translation(const T& d) : by(build<pointnd<T, D>, D>([&](std::size_t) { return d; })) {}
    // Being callable with a point is what lets a translation be handed to map_points as its f.
    pointnd<T, D> operator()(const pointnd<T, D>& p) const { return p + by; }

    // Held by value, so a translation made from a temporary vector stays usable after that vector
    // is gone.
    pointnd<T, D> by;
};
template <class T, std::size_t D>
using offset = std::type_identity_t<translation<T, D>>;  // converted from the argument, not deduced

// T and D are deduced from the point alone; the first argument is then converted to a translation
// of that type. This is why a vector and a single number both fit here, and the same holds for the
// shapes below.
template <class T, std::size_t D>
inline pointnd<T, D> translate_point(const offset<T, D>& by, const pointnd<T, D>& p) {
    return by(p);
}
// The numbers for each axis are packed into a vector and passed on to the overload above, so the
// arithmetic is in one place. As they are not deduced either, double literals can move a float
// point.
template <class T>
inline point2d<T> translate_point(const scalar<T>& dx, const scalar<T>& dy, const point2d<T>& p) {
    return translate_point(make_point(dx, dy), p);
}
template <class T>
inline point3d<T> translate_point(const scalar<T>& dx, const scalar<T>& dy, const scalar<T>& dz, const point3d<T>& p) {
    return translate_point(make_point(dx, dy, dz), p);
}
// Both points that fix the line move by the same vector, so its direction is unchanged.
template <class T, std::size_t D>
inline line<T, D> translate_line(const offset<T, D>& by, const line<T, D>& l) {
    return map_points(l, by);
}
template <class T>
inline line<T, 2> translate_line(const scalar<T>& dx, const scalar<T>& dy, const line<T, 2>& l) {
    return translate_line(make_point(dx, dy), l);
}
template <class T>
inline line<T, 3> translate_line(const scalar<T>& dx, const scalar<T>& dy, const scalar<T>& dz, const line<T, 3>& l) {
    return translate_line(make_point(dx, dy, dz), l);
}
template <class T, std::size_t D>
inline segment<T, D> translate_segment(const offset<T, D>& by, const segment<T, D>& s) {
    return map_points(s, by);
}
template <class T>
inline segment<T, 2> translate_segment(const scalar<T>& dx, const scalar<T>& dy, const segment<T, 2>& s) {
    return translate_segment(make_point(dx, dy), s);
}
template <class T>
inline segment<T, 3> translate_segment(const scalar<T>& dx, const scalar<T>& dy, const scalar<T>& dz,
                                       const segment<T, 3>& s) {
    return translate_segment(make_point(dx, dy, dz), s);
}
template <class T, std::size_t D>
inline triangle<T, D> translate_triangle(const offset<T, D>& by, const triangle<T, D>& t) {
    return map_points(t, by);
}
template <class T>
inline triangle<T, 2> translate_triangle(const scalar<T>& dx, const scalar<T>& dy, const triangle<T, 2>& t) {
    return translate_triangle(make_point(dx, dy), t);
}
template <class T>
inline triangle<T, 3> translate_triangle(const scalar<T>& dx, const scalar<T>& dy, const scalar<T>& dz,
                                         const triangle<T, 3>& t) {
    return translate_triangle(make_point(dx, dy, dz), t);
}
template <class T, std::size_t D>
inline quadrilateral<T, D> translate_quadrilateral(const offset<T, D>& by, const quadrilateral<T, D>& q) {
    return map_points(q, by);
}
template <class T>
inline quadrilateral<T, 2> translate_quadrilateral(const scalar<T>& dx, const scalar<T>& dy,
                                                   const quadrilateral<T, 2>& q) {
    return translate_quadrilateral(make_point(dx, dy), q);
}
template <class T>
inline quadrilateral<T, 3> translate_quadrilateral(const scalar<T>& dx, const scalar<T>& dy, const scalar<T>& dz,
                                                   const quadrilateral<T, 3>& q) {
    return translate_quadrilateral(make_point(dx, dy, dz), q);
}
// Each corner gets the same vector, so corners that were in ascending order stay in that order;
// scaling by a negative factor and mirroring do not promise this.
template <class T>
inline rectangle<T> translate_rectangle(const offset<T, 2>& by, const rectangle<T>& r) {
    return map_points(r, by);
}
template <class T>
inline rectangle<T> translate_rectangle(const scalar<T>& dx, const scalar<T>& dy, const rectangle<T>& r) {
    return translate_rectangle(make_point(dx, dy), r);
}
// This form works in any dimension, while the one with a number for each axis exists for three
// dimensions only.
template <class T, std::size_t D>
inline box<T, D> translate_box(const offset<T, D>& by, const box<T, D>& b) {
    return map_points(b, by);
}
template <class T>
inline box<T, 3> translate_box(const scalar<T>& dx, const scalar<T>& dy, const scalar<T>& dz, const box<T, 3>& b) {
    return translate_box(make_point(dx, dy, dz), b);
}
template <class T>
inline circle<T> translate_circle(const offset<T, 2>& by, const circle<T>& c) {
    return map_points(c, by);
}
template <class T>
inline circle<T> translate_circle(const scalar<T>& dx, const scalar<T>& dy, const circle<T>& c) {
    return translate_circle(make_point(dx, dy), c);
}
// The vector moves the centre, and map_points carries the radius over unchanged.
template <class T, std::size_t D>
inline sphere<T, D> translate_sphere(const offset<T, D>& by, const sphere<T, D>& s) {
    return map_points(s, by);
}
template <class T>
inline sphere<T, 3> translate_sphere(const scalar<T>& dx, const scalar<T>& dy, const scalar<T>& dz,
                                     const sphere<T, 3>& s) {
    return translate_sphere(make_point(dx, dy, dz), s);
}
template <class T, std::size_t D>
inline polygon<T, D> translate_polygon(const offset<T, D>& by, const polygon<T, D>& p) {
    return map_points(p, by);
}
template <class T>
inline polygon<T, 2> translate_polygon(const scalar<T>& dx, const scalar<T>& dy, const polygon<T, 2>& p) {
    return translate_polygon(make_point(dx, dy), p);
}
template <class T>
inline polygon<T, 3> translate_polygon(const scalar<T>& dx, const scalar<T>& dy, const scalar<T>& dz,
                                       const polygon<T, 3>& p) {
    return translate_polygon(make_point(dx, dy, dz), p);
}

// In a direction given in degrees from +x towards +y.
template <class T>
inline point2d<T> polar_translate_point(const point2d<T>& p, const scalar<T>& angle, const scalar<T>& d) {
    // The point at distance d from the origin in the given direction serves as the vector to move
    // by. An angle of 90 and a distance of 2 give about (0,2), so (1,1) goes to about (1,3).
    return translate_point(point_at_angle(point2d<T>{}, angle, d), p);
}
// The vector is worked out once and used for both ends, so rounding in the sine and cosine cannot
// turn the segment. The other polar functions work the same way.
template <class T>
inline segment<T, 2> polar_translate_segment(const segment<T, 2>& s, const scalar<T>& angle, const scalar<T>& d) {
    return translate_segment(point_at_angle(point2d<T>{}, angle, d), s);
}
template <class T>
inline triangle<T, 2> polar_translate_triangle(const triangle<T, 2>& t, const scalar<T>& angle, const scalar<T>& d) {
    return translate_triangle(point_at_angle(point2d<T>{}, angle, d), t);
}
template <class T>
inline quadrilateral<T, 2> polar_translate_quadrilateral(const quadrilateral<T, 2>& q, const scalar<T>& angle,
                                                         const scalar<T>& d) {
    return translate_quadrilateral(point_at_angle(point2d<T>{}, angle, d), q);
}
// Angle and distance describe the movement of the centre; the radius plays no part in it.
template <class T>
inline circle<T> polar_translate_circle(const circle<T>& c, const scalar<T>& angle, const scalar<T>& d) {
    return translate_circle(point_at_angle(point2d<T>{}, angle, d), c);
}
template <class T>
inline polygon<T, 2> polar_translate_polygon(const polygon<T, 2>& p, const scalar<T>& angle, const scalar<T>& d) {
    return translate_polygon(point_at_angle(point2d<T>{}, angle, d), p);
}

// ---- Scaling: points about the origin, a factor for each axis; circles and spheres keep their centre ----------------

template <class T, std::size_t D>
inline auto scaling(const pointnd<T, D>& factors) {
    // The factors are captured by copy because callers pass a temporary vector, and the returned
    // function has to outlive the call that made it.
    return [=](const pointnd<T, D>& p) {
        // Each coordinate is multiplied by the factor of its own axis: (1,2) with the factors
        // (3,-1) becomes (3,-2). A factor of 0 flattens a shape onto the other axes.
        return build<pointnd<T, D>, D>([&](std::size_t i) { return p[i] * factors[i]; });
    };
}

// The origin is the fixed point, so scaling also moves whatever lies away from it: (10,10) by 2
// and 2 goes to (20,20). To resize a shape in place, centre it at the origin first and move it
// back afterwards.
template <class T>
inline point2d<T> scale_point(const scalar<T>& sx, const scalar<T>& sy, const point2d<T>& p) {
    return scaling(make_point(sx, sy))(p);
}
template <class T>
inline point3d<T> scale_point(const scalar<T>& sx, const scalar<T>& sy, const scalar<T>& sz, const point3d<T>& p) {
    return scaling(make_point(sx, sy, sz))(p);
}
// Unequal factors change the direction of a slanted line: through (0,0) and (1,1), the factors 2
// and 1 give a line through (0,0) and (2,1).
template <class T>
inline line<T, 2> scale_line(const scalar<T>& sx, const scalar<T>& sy, const line<T, 2>& l) {
    return map_points(l, scaling(make_point(sx, sy)));
}
template <class T>
inline line<T, 3> scale_line(const scalar<T>& sx, const scalar<T>& sy, const scalar<T>& sz, const line<T, 3>& l) {
    return map_points(l, scaling(make_point(sx, sy, sz)));
}
template <class T>
inline segment<T, 2> scale_segment(const scalar<T>& sx, const scalar<T>& sy, const segment<T, 2>& s) {
    return map_points(s, scaling(make_point(sx, sy)));
}
template <class T>
inline segment<T, 3> scale_segment(const scalar<T>& sx, const scalar<T>& sy, const scalar<T>& sz,
                                   const segment<T, 3>& s) {
    return map_points(s, scaling(make_point(sx, sy, sz)));
}
template <class T>
inline triangle<T, 2> scale_triangle(const scalar<T>& sx, const scalar<T>& sy, const triangle<T, 2>& t) {
    return map_points(t, scaling(make_point(sx, sy)));
}
template <class T>
inline triangle<T, 3> scale_triangle(const scalar<T>& sx, const scalar<T>& sy, const scalar<T>& sz,
                                     const triangle<T, 3>& t) {
    return map_points(t, scaling(make_point(sx, sy, sz)));
}
template <class T>
inline quadrilateral<T, 2> scale_quadrilateral(const scalar<T>& sx, const scalar<T>& sy, const quadrilateral<T, 2>& q) {
    return map_points(q, scaling(make_point(sx, sy)));
}
template <class T>
inline quadrilateral<T, 3> scale_quadrilateral(const scalar<T>& sx, const scalar<T>& sy, const scalar<T>& sz,
                                               const quadrilateral<T, 3>& q) {
    return map_points(q, scaling(make_point(sx, sy, sz)));
}
// A negative factor reverses the order of the corners along its axis: with -1 and 1 the corners
// (1,1) and (2,2) become (-1,1) and (-2,2). Code that relies on the smaller corner coming first
// must sort them again.
template <class T>
inline rectangle<T> scale_rectangle(const scalar<T>& sx, const scalar<T>& sy, const rectangle<T>& r) {
    return map_points(r, scaling(make_point(sx, sy)));
}
// The corners of a box are treated like those of a rectangle, so the sign of a factor decides
// whether their order along that axis is kept.
template <class T>
inline box<T, 3> scale_box(const scalar<T>& sx, const scalar<T>& sy, const scalar<T>& sz, const box<T, 3>& b) {
    return map_points(b, scaling(make_point(sx, sy, sz)));
}
template <class T>
inline polygon<T, 2> scale_polygon(const scalar<T>& sx, const scalar<T>& sy, const polygon<T, 2>& p) {
    return map_points(p, scaling(make_point(sx, sy)));
}
template <class T>
inline polygon<T, 3> scale_polygon(const scalar<T>& sx, const scalar<T>& sy, const scalar<T>& sz,
                                   const polygon<T, 3>& p) {
    return map_points(p, scaling(make_point(sx, sy, sz)));
}
// There is a single factor because different ones for the two axes would make an ellipse. Unlike
// the point shapes above, the circle does not move away from or towards the origin.
template <class T>
inline circle<T> scale_circle(const scalar<T>& factor, const circle<T>& c) {
    return make_circle(c.x, c.y, c.radius * factor);
}
template <class T>
inline sphere<T, 3> scale_sphere(const scalar<T>& factor, const sphere<T, 3>& s) {
    return make_sphere(s.x, s.y, s.z, s.radius * factor);
}

// ---- Rotation, in degrees, about the origin or a centre -------------------------------------------------------------

// The sine and cosine of an angle. Turns the plane of two axes from the first towards the second.
template <class T>
struct turn {
    // The order of these two matters: turn_by and table_turn_by fill them by position, the sine
    // first.
    T sine, cosine;
    // Both coordinates are changed in place. With sine 1 and cosine 0, a quarter turn, (1,0)
    // becomes (0,1) and (0,1) becomes (-1,0).
    void operator()(T& a, T& b) const {
        // The new first coordinate is kept aside, since the next line still needs the old a.
        // Writing it to a at once would mix the turned value into b.
        const T turned = a * cosine - b * sine;
        b = b * cosine + a * sine;
        a = turned;
    }
};
// Takes any angle, also negative or beyond a full circle, without folding it first. Quarter turns
// are not exact: in double the cosine of 90 degrees comes out near 6e-17 instead of 0.
template <class T>
inline turn<T> turn_by(const T& degrees) {
    const T radians = degrees * T(0.017453292519943295);
    return {Kyexgeo::sin(radians), Kyexgeo::cos(radians)};
}
template <class T>
inline turn<T> table_turn_by(int degrees) {
    // The remainder of a negative number is negative in C++, so 360 is added before the second
    // remainder. -90 gives -90, then 270, and 270 stays; 450 gives 90, then 450, then 90. The
    // index is thus 0 to 359 for any int.
    const int i = (degrees % 360 + 360) % 360;
    return {T(sin_table[i]), T(cos_table[i])};
}

// The returned function works for one point and as the f of map_points alike. The sine and cosine
// are inside it, so a shape of many points needs them computed only once.
template <class T>
inline auto rotation(const turn<T>& by, const point2d<T>& centre) {
    // The turn and the centre are captured by copy, since callers build the turn as a temporary
    // argument.
    return [=](const point2d<T>& p) {
        // The turn itself knows only the origin, so the point is first taken relative to the
        // centre, and the centre is added back after turning.
        T x = p.x - centre.x, y = p.y - centre.y;
        by(x, y);
        return make_point(x + centre.x, y + centre.y);
    };
}
// In space three turns follow each other: by the second angle from +y towards +z, by the first from +x towards +z, by
// the third from +x towards +y.
template <class T>
inline auto rotation(const turn<T>& first, const turn<T>& second, const turn<T>& third, const point3d<T>& centre) {
    return [=](const point3d<T>& p) {
        T x = p.x - centre.x, y = p.y - centre.y, z = p.z - centre.z;
        // The order is fixed, because turns in different planes do not commute. With the angles
        // 90, 90 and 0, (0,1,0) goes to (0,0,1) here and then to (-1,0,0); with the first angle
        // applied before the second it would end at (0,0,1).
        second(y, z);
        // This turn runs from +x to +z, which is the opposite of the right-hand rule about the y
        // axis. The other two follow that rule about x and z, so take care with angles from
        // elsewhere.
        first(x, z);
        third(x, y);
        return make_point(x + centre.x, y + centre.y, z + centre.z);
    };
}

// A positive angle turns +x towards +y, and the origin is the centre when none is given. T comes
// from the point, so an integer angle is accepted and converted.
template <class T>
inline point2d<T> rotate_point(const scalar<T>& angle, const point2d<T>& p, const point2d<T>& centre = {}) {
    return rotation(turn_by<T>(angle), centre)(p);
}
template <class T>
inline segment<T, 2> rotate_segment(const scalar<T>& angle, const segment<T, 2>& s, const point2d<T>& centre = {}) {
    return map_points(s, rotation(turn_by<T>(angle), centre));
}
template <class T>
inline triangle<T, 2> rotate_triangle(const scalar<T>& angle, const triangle<T, 2>& t, const point2d<T>& centre = {}) {
    return map_points(t, rotation(turn_by<T>(angle), centre));
}
template <class T>
inline quadrilateral<T, 2> rotate_quadrilateral(const scalar<T>& angle, const quadrilateral<T, 2>& q,
                                                const point2d<T>& centre = {}) {
    return map_points(q, rotation(turn_by<T>(angle), centre));
}
// All points share one turn and one centre, so the polygon keeps its shape up to rounding.
template <class T>
inline polygon<T, 2> rotate_polygon(const scalar<T>& angle, const polygon<T, 2>& p, const point2d<T>& centre = {}) {
    return map_points(p, rotation(turn_by<T>(angle), centre));
}
// The three angles go to rotation in the order first, second, third, although the second one is
// applied first.
template <class T>
inline point3d<T> rotate_point(const scalar<T>& a1, const scalar<T>& a2, const scalar<T>& a3, const point3d<T>& p,
                               const point3d<T>& centre = {}) {
    return rotation(turn_by<T>(a1), turn_by<T>(a2), turn_by<T>(a3), centre)(p);
}
template <class T>
inline segment<T, 3> rotate_segment(const scalar<T>& a1, const scalar<T>& a2, const scalar<T>& a3,
                                    const segment<T, 3>& s, const point3d<T>& centre = {}) {
    return map_points(s, rotation(turn_by<T>(a1), turn_by<T>(a2), turn_by<T>(a3), centre));
}
// The default centre is the origin and not the centroid; to turn a triangle on the spot, pass the
// centroid as the centre.
template <class T>
inline triangle<T, 3> rotate_triangle(const scalar<T>& a1, const scalar<T>& a2, const scalar<T>& a3,
                                      const triangle<T, 3>& t, const point3d<T>& centre = {}) {
    return map_points(t, rotation(turn_by<T>(a1), turn_by<T>(a2), turn_by<T>(a3), centre));
}
template <class T>
inline quadrilateral<T, 3> rotate_quadrilateral(const scalar<T>& a1, const scalar<T>& a2, const scalar<T>& a3,
                                                const quadrilateral<T, 3>& q, const point3d<T>& centre = {}) {
    return map_points(q, rotation(turn_by<T>(a1), turn_by<T>(a2), turn_by<T>(a3), centre));
}
template <class T>
inline polygon<T, 3> rotate_polygon(const scalar<T>& a1, const scalar<T>& a2, const scalar<T>& a3,
                                    const polygon<T, 3>& p, const point3d<T>& centre = {}) {
    return map_points(p, rotation(turn_by<T>(a1), turn_by<T>(a2), turn_by<T>(a3), centre));
}

// The turned point is complete before anything is written, so nx and ny may be the same variables
// as x and y. All arguments take part in deducing T here, so the angle must have the type of the
// coordinates; an integer literal does not compile.
template <std::floating_point T>
inline void rotate_point(const T& angle, const T& x, const T& y, T& nx, T& ny) {
    unpack(rotate_point(angle, make_point(x, y)), nx, ny);
}
// The centre stands between the point and the results. The plain coordinate overloads are told
// apart by their number of arguments: 5 or 7 in the plane, 9 or 12 in space.
template <std::floating_point T>
inline void rotate_point(const T& angle, const T& x, const T& y, const T& ox, const T& oy, T& nx, T& ny) {
    unpack(rotate_point(angle, make_point(x, y), make_point(ox, oy)), nx, ny);
}
template <std::floating_point T>
inline void rotate_point(const T& a1, const T& a2, const T& a3, const T& x, const T& y, const T& z, T& nx, T& ny,
                         T& nz) {
    unpack(rotate_point(a1, a2, a3, make_point(x, y, z)), nx, ny, nz);
}
// The order is three angles, the point, the centre and last the three results, which are written
// only after the whole rotation is done.
template <std::floating_point T>
inline void rotate_point(const T& a1, const T& a2, const T& a3, const T& x, const T& y, const T& z, const T& ox,
                         const T& oy, const T& oz, T& nx, T& ny, T& nz) {
    unpack(rotate_point(a1, a2, a3, make_point(x, y, z), make_point(ox, oy, oz)), nx, ny, nz);
}

// By whole degrees, with the sine and cosine from the tables.
template <class T>
inline point2d<T> table_rotate_point(int angle, const point2d<T>& p, const point2d<T>& centre = {}) {
    return rotation(table_turn_by<T>(angle), centre)(p);
}
template <class T>
inline segment<T, 2> table_rotate_segment(int angle, const segment<T, 2>& s, const point2d<T>& centre = {}) {
    return map_points(s, rotation(table_turn_by<T>(angle), centre));
}
template <class T>
inline triangle<T, 2> table_rotate_triangle(int angle, const triangle<T, 2>& t, const point2d<T>& centre = {}) {
    return map_points(t, rotation(table_turn_by<T>(angle), centre));
}
template <class T>
inline quadrilateral<T, 2> table_rotate_quadrilateral(int angle, const quadrilateral<T, 2>& q,
                                                      const point2d<T>& centre = {}) {
    return map_points(q, rotation(table_turn_by<T>(angle), centre));
}
template <class T>
inline polygon<T, 2> table_rotate_polygon(int angle, const polygon<T, 2>& p, const point2d<T>& centre = {}) {
    return map_points(p, rotation(table_turn_by<T>(angle), centre));
}
// Each of the three angles is wrapped into the table range on its own; the order of the turns is
// the same as for rotate_point, as both go through the same rotation.
template <class T>
inline point3d<T> table_rotate_point(int a1, int a2, int a3, const point3d<T>& p, const point3d<T>& centre = {}) {
    return rotation(table_turn_by<T>(a1), table_turn_by<T>(a2), table_turn_by<T>(a3), centre)(p);
}
template <class T>
inline segment<T, 3> table_rotate_segment(int a1, int a2, int a3, const segment<T, 3>& s,
                                          const point3d<T>& centre = {}) {
    return map_points(s, rotation(table_turn_by<T>(a1), table_turn_by<T>(a2), table_turn_by<T>(a3), centre));
}
template <class T>
inline triangle<T, 3> table_rotate_triangle(int a1, int a2, int a3, const triangle<T, 3>& t,
                                            const point3d<T>& centre = {}) {
    return map_points(t, rotation(table_turn_by<T>(a1), table_turn_by<T>(a2), table_turn_by<T>(a3), centre));
}
template <class T>
inline quadrilateral<T, 3> table_rotate_quadrilateral(int a1, int a2, int a3, const quadrilateral<T, 3>& q,
                                                      const point3d<T>& centre = {}) {
    return map_points(q, rotation(table_turn_by<T>(a1), table_turn_by<T>(a2), table_turn_by<T>(a3), centre));
}
template <class T>
inline polygon<T, 3> table_rotate_polygon(int a1, int a2, int a3, const polygon<T, 3>& p,
                                          const point3d<T>& centre = {}) {
    return map_points(p, rotation(table_turn_by<T>(a1), table_turn_by<T>(a2), table_turn_by<T>(a3), centre));
}
// Here the angle takes no part in deducing T, so an integer literal beside double coordinates is
// fine, unlike in the plain rotate_point.
template <std::floating_point T>
inline void table_rotate_point(int angle, const T& x, const T& y, T& nx, T& ny) {
    unpack(table_rotate_point(angle, make_point(x, y)), nx, ny);
}
template <std::floating_point T>
inline void table_rotate_point(int angle, const T& x, const T& y, const T& ox, const T& oy, T& nx, T& ny) {
    unpack(table_rotate_point(angle, make_point(x, y), make_point(ox, oy)), nx, ny);
}
template <std::floating_point T>
inline void table_rotate_point(int a1, int a2, int a3, const T& x, const T& y, const T& z, T& nx, T& ny, T& nz) {
    unpack(table_rotate_point(a1, a2, a3, make_point(x, y, z)), nx, ny, nz);
}
// As with the other plain overloads, the results may overwrite the inputs, because the point is
// computed as a whole first.
template <std::floating_point T>
inline void table_rotate_point(int a1, int a2, int a3, const T& x, const T& y, const T& z, const T& ox, const T& oy,
                               const T& oz, T& nx, T& ny, T& nz) {
    unpack(table_rotate_point(a1, a2, a3, make_point(x, y, z), make_point(ox, oy, oz)), nx, ny, nz);
}

// ---- Mirroring in a line or a plane ---------------------------------------------------------------------------------

template <class T, std::size_t D>
inline pointnd<T, D> foot_on(const line<T, D>& l, const pointnd<T, D>& p) {
    return closest_point_on_line(l, p);
}
// The mirroring functions know their mirror only through foot_on. This pair of overloads is what
// makes the template parameter Mirror accept a line as well as a plane.
template <class T, std::size_t D>
inline pointnd<T, D> foot_on(const plane<T, D>& pl, const pointnd<T, D>& p) {
    return closest_point_on_plane(pl, p);
}

// Ratio 1 is the mirror image, 0.5 the foot on the mirror, 0 the point itself.
template <class T, class Mirror>
inline auto mirroring(const Mirror& mirror, const T& ratio) {
    // The foot is the halfway point to the mirror image, hence the doubled ratio. For (0,3) and
    // the x axis the foot is (0,0): ratio 1 goes twice the way, to (0,-3), and ratio 0.5 stops at
    // the foot. The mirror is captured by reference, so the function must not outlive it; the
    // callers below use it up within the same expression.
    return [&mirror, twice = 2 * ratio](const auto& p) { return point_at_ratio(p, foot_on(mirror, p), twice); };
}

// Ratio 1 is written as T(1) because mirroring deduces its number type from it; a plain 1 would
// make the ratio an int.
template <class T, std::size_t D, class Mirror>
inline pointnd<T, D> mirror_point(const pointnd<T, D>& p, const Mirror& mirror) {
    return mirroring(mirror, T(1))(p);
}
template <class T, std::size_t D, class Mirror>
inline line<T, D> mirror_line(const line<T, D>& l, const Mirror& mirror) {
    return map_points(l, mirroring(mirror, T(1)));
}
template <class T, std::size_t D, class Mirror>
inline segment<T, D> mirror_segment(const segment<T, D>& s, const Mirror& mirror) {
    return map_points(s, mirroring(mirror, T(1)));
}
// Mirroring reverses the sense of rotation in the plane: corners that ran counterclockwise run
// clockwise in the image, as their order in the triangle is kept.
template <class T, std::size_t D, class Mirror>
inline triangle<T, D> mirror_triangle(const triangle<T, D>& t, const Mirror& mirror) {
    return map_points(t, mirroring(mirror, T(1)));
}
template <class T, std::size_t D, class Mirror>
inline quadrilateral<T, D> mirror_quadrilateral(const quadrilateral<T, D>& q, const Mirror& mirror) {
    return map_points(q, mirroring(mirror, T(1)));
}
// The order of the corners can be reversed: in the line x = 0, (1,1) and (2,2) become (-1,1) and
// (-2,2), so the first corner no longer has the smaller x.
template <class T, class Mirror>
inline rectangle<T> mirror_rectangle(const rectangle<T>& r, const Mirror& mirror) {
    return map_points(r, mirroring(mirror, T(1)));
}
template <class T, std::size_t D, class Mirror>
inline box<T, D> mirror_box(const box<T, D>& b, const Mirror& mirror) {
    return map_points(b, mirroring(mirror, T(1)));
}
// Mirroring keeps lengths, so moving the centre is enough and the radius stays right.
template <class T, class Mirror>
inline circle<T> mirror_circle(const circle<T>& c, const Mirror& mirror) {
    return map_points(c, mirroring(mirror, T(1)));
}
template <class T, std::size_t D, class Mirror>
inline sphere<T, D> mirror_sphere(const sphere<T, D>& s, const Mirror& mirror) {
    return map_points(s, mirroring(mirror, T(1)));
}
template <class T, std::size_t D, class Mirror>
inline polygon<T, D> mirror_polygon(const polygon<T, D>& p, const Mirror& mirror) {
    return map_points(p, mirroring(mirror, T(1)));
}
template <std::floating_point T>
inline void mirror_point(const T& px, const T& py, const T& x1, const T& y1, const T& x2, const T& y2, T& nx, T& ny) {
    // The line is a temporary held by reference inside mirroring. It lives until the end of this
    // full expression, and by then the image has been computed as a value.
    unpack(mirror_point(make_point(px, py), make_line(x1, y1, x2, y2)), nx, ny);
}
template <std::floating_point T>
inline void mirror_point(const T& px, const T& py, const T& pz, const T& x1, const T& y1, const T& z1, const T& x2,
                         const T& y2, const T& z2, T& nx, T& ny, T& nz) {
    unpack(mirror_point(make_point(px, py, pz), make_line(x1, y1, z1, x2, y2, z2)), nx, ny, nz);
}

// Part of the way to the mirror image, or beyond it.
template <class T, std::size_t D, class Mirror>
inline pointnd<T, D> scaled_mirror_point(const pointnd<T, D>& p, const scalar<T>& ratio, const Mirror& mirror) {
    return mirroring(mirror, ratio)(p);
}
// Each end moves by the given part of its own way to its image, so the end farther from the mirror
// moves farther.
template <class T, std::size_t D, class Mirror>
inline segment<T, D> scaled_mirror_segment(const segment<T, D>& s, const scalar<T>& ratio, const Mirror& mirror) {
    return map_points(s, mirroring(mirror, ratio));
}
// Distances across the mirror are multiplied by 1 - 2 * ratio, while those along it stay. Ratio
// 0.25 halves them, 0.5 flattens the triangle onto the mirror, and 2 puts (0,3) at (0,-9) for the
// x axis.
template <class T, std::size_t D, class Mirror>
inline triangle<T, D> scaled_mirror_triangle(const triangle<T, D>& t, const scalar<T>& ratio, const Mirror& mirror) {
    return map_points(t, mirroring(mirror, ratio));
}
template <class T, std::size_t D, class Mirror>
inline quadrilateral<T, D> scaled_mirror_quadrilateral(const quadrilateral<T, D>& q, const scalar<T>& ratio,
                                                       const Mirror& mirror) {
    return map_points(q, mirroring(mirror, ratio));
}
template <class T, class Mirror>
inline rectangle<T> scaled_mirror_rectangle(const rectangle<T>& r, const scalar<T>& ratio, const Mirror& mirror) {
    return map_points(r, mirroring(mirror, ratio));
}
template <class T, std::size_t D, class Mirror>
inline box<T, D> scaled_mirror_box(const box<T, D>& b, const scalar<T>& ratio, const Mirror& mirror) {
    return map_points(b, mirroring(mirror, ratio));
}
// Only the centre follows the ratio. With 0.5 the circle is centred on the mirror at its full
// radius, not flattened like the point shapes.
template <class T, class Mirror>
inline circle<T> scaled_mirror_circle(const circle<T>& c, const scalar<T>& ratio, const Mirror& mirror) {
    return map_points(c, mirroring(mirror, ratio));
}
template <class T, std::size_t D, class Mirror>
inline sphere<T, D> scaled_mirror_sphere(const sphere<T, D>& s, const scalar<T>& ratio, const Mirror& mirror) {
    return map_points(s, mirroring(mirror, ratio));
}
template <class T, std::size_t D, class Mirror>
inline polygon<T, D> scaled_mirror_polygon(const polygon<T, D>& p, const scalar<T>& ratio, const Mirror& mirror) {
    return map_points(p, mirroring(mirror, ratio));
}
// The ratio comes after the coordinates of the line here, but before the mirror in the overload
// for points.
template <std::floating_point T>
inline void scaled_mirror_point(const T& px, const T& py, const T& x1, const T& y1, const T& x2, const T& y2,
                                const T& ratio, T& nx, T& ny) {
    unpack(scaled_mirror_point(make_point(px, py), ratio, make_line(x1, y1, x2, y2)), nx, ny);
}

// ---- Reflection through a centre, and inversion in a circle or sphere -----------------------------------------------

template <class T, std::size_t D, class Round>
inline pointnd<T, D> mirror_point_through_center(const pointnd<T, D>& p, const Round& c) {
    // Going twice the way to the centre lands as far behind it: (1,1) through (3,0) gives (5,-1).
    // The radius of c plays no part.
    return point_at_ratio(p, make_point(c), 2);
}
// The inverse of a point lies on its ray from the centre; the product of their distances is the squared radius. The
// centre itself has none: its coordinates are not numbers.
template <class T, std::size_t D, class Round>
inline pointnd<T, D> invert_point(const pointnd<T, D>& p, const Round& c) {
    // Measured from the centre, the point is moved to the fraction radius² / distance² of its way.
    // With radius 2 about the origin, (4,0) has 4 / 16 = 0.25 and goes to (1,0). Points on the
    // circle have the fraction 1 and stay.
    return point_at_ratio(make_point(c), p, sqr(c.radius) / squared_distance(p, make_point(c)));
}

// The image of a circle or sphere, whether the centre of inversion lies inside it or outside. Through that centre the
// image would be straight, and the result is not finite.
template <class Round>
inline Round inverse(const Round& c, const Round& in) {
    const auto centre = make_point(in);
    // The divisor is the squared distance of the centres less the squared radius of c. For radius
    // 2 about the origin and a circle of radius 1 at (3,0) it is 9 - 1 = 8, and the ratio is 4 / 8
    // = 0.5. The divisor is negative when the centre of inversion lies inside c.
    const auto ratio = sqr(in.radius) / (squared_distance(centre, make_point(c)) - sqr(c.radius));
    // The centre of the image is not the inverse of the centre of c: in the example it is (1.5,0),
    // whereas invert_point would send (3,0) to about (1.33,0). That is why the ratio above is used
    // and not invert_point.
    Round image = map_points(c, [&](const auto& p) { return point_at_ratio(centre, p, ratio); });
    // map_points has copied the old radius, which is replaced here; in the example it becomes 0.5,
    // so the image spans 1 to 2 on the x axis. The ratio is negative when the centre of inversion
    // lies inside c, and abs keeps the radius positive then.
    image.radius = abs(ratio) * c.radius;
    return image;
}
// The circle to be changed comes first, the circle of inversion second; swapping them gives a
// different result.
template <class T>
inline circle<T> invert_circle(const circle<T>& c, const circle<T>& in) {
    return inverse(c, in);
}
template <class T>
inline sphere<T, 3> invert_sphere(const sphere<T, 3>& s, const sphere<T, 3>& in) {
    return inverse(s, in);
}

// ---- Shortening and lengthening a segment, half of the amount at each end -------------------------------------------

// The ends meet in the middle when the amount exceeds the length. A segment of length 0 has no direction and stays.
template <class T, std::size_t D>
inline segment<T, D> shorten_segment(const segment<T, D>& s, const scalar<T>& amount) {
    const T length = distance(s[0], s[1]);
    // Tested exactly and before the division below, which a length of 0 would spoil.
    if (length == 0) return s;
    // Without this the ratio would exceed 0.5 and the ends would pass each other, leaving a
    // segment that points the other way.
    if (amount > length) return make_segment(midpoint(s), midpoint(s));
    // Half of the amount as a fraction of the length: length 10 and amount 4 give 4 / 20 = 0.2, so
    // the ends move to 2 and 8 and a length of 6 remains. An amount equal to the length gives 0.5,
    // which is the middle for both ends.
    const T ratio = amount / (2 * length);
    // Both new ends are measured on the original segment; using the already moved first end for
    // the second would take off too little there.
    return make_segment(point_at_ratio(s[0], s[1], ratio), point_at_ratio(s[1], s[0], ratio));
}
template <class T, std::size_t D>
inline segment<T, D> lengthen_segment(const segment<T, D>& s, const scalar<T>& amount) {
    const T length = distance(s[0], s[1]);
    if (length == 0) return s;
    return map_points(s, [&, middle = midpoint(s)](const pointnd<T, D>& p) {
        // Both ends are pushed away from the middle by the same factor. Length 10 and amount 4
        // give 14 / 10 = 1.4, so the half length of 5 becomes 7 and the ends 0 and 10 move to -2
        // and 12. There is no limit as in shorten_segment: an amount below minus the length makes
        // the factor negative and the ends change places.
        return point_at_ratio(middle, p, (amount + length) / length);
    });
}
// The coordinates are input and output at once. The new segment is held in s until both ends are
// known, and only then are the variables overwritten.
template <std::floating_point T>
inline void shorten_segment(T& x1, T& y1, T& x2, T& y2, const T& amount) {
    const segment<T, 2> s = shorten_segment(make_segment(x1, y1, x2, y2), amount);
    unpack(s[0], x1, y1);
    unpack(s[1], x2, y2);
}
template <std::floating_point T>
inline void shorten_segment(T& x1, T& y1, T& z1, T& x2, T& y2, T& z2, const T& amount) {
    const segment<T, 3> s = shorten_segment(make_segment(x1, y1, z1, x2, y2, z2), amount);
    unpack(s[0], x1, y1, z1);
    unpack(s[1], x2, y2, z2);
}
// A segment of length 0 comes back with the same coordinates, as there is no direction to lengthen
// it in.
template <std::floating_point T>
inline void lengthen_segment(T& x1, T& y1, T& x2, T& y2, const T& amount) {
    const segment<T, 2> s = lengthen_segment(make_segment(x1, y1, x2, y2), amount);
    unpack(s[0], x1, y1);
    unpack(s[1], x2, y2);
}
template <std::floating_point T>
inline void lengthen_segment(T& x1, T& y1, T& z1, T& x2, T& y2, T& z2, const T& amount) {
    const segment<T, 3> s = lengthen_segment(make_segment(x1, y1, z1, x2, y2, z2), amount);
    unpack(s[0], x1, y1, z1);
    unpack(s[1], x2, y2, z2);
}

// ---- Centring at a location -----------------------------------------------------------------------------------------

template <class T, std::size_t D>
inline segment<T, D> center_segment_at(const segment<T, D>& s, const pointnd<T, D>& at) {
    // The vector from the present middle to the target moves the whole segment. For (0,0) to (4,0)
    // centred at (5,5) it is (3,5), which gives (3,5) to (7,5).
    return translate_segment(at - midpoint(s), s);
}
template <class T>
inline segment<T, 2> center_segment_at(const segment<T, 2>& s, const scalar<T>& x, const scalar<T>& y) {
    return center_segment_at(s, make_point(x, y));
}
template <class T>
inline segment<T, 3> center_segment_at(const segment<T, 3>& s, const scalar<T>& x, const scalar<T>& y,
                                       const scalar<T>& z) {
    return center_segment_at(s, make_point(x, y, z));
}
// The reference point is the centroid, so the triangle lands with its centroid at the target; the
// middle of its bounding rectangle is in general elsewhere.
template <class T>
inline triangle<T, 2> center_triangle_at(const triangle<T, 2>& t, const point2d<T>& at) {
    return translate_triangle(at - triangle_centroid(t), t);
}
template <class T>
inline triangle<T, 2> center_triangle_at(const triangle<T, 2>& t, const scalar<T>& x, const scalar<T>& y) {
    return center_triangle_at(t, make_point(x, y));
}
// Size, orientation and the order of the corners are kept, since the same vector is added to each
// corner.
template <class T>
inline quadrilateral<T, 2> center_quadrilateral_at(const quadrilateral<T, 2>& q, const point2d<T>& at) {
    return translate_quadrilateral(at - quadrilateral_centroid(q), q);
}
template <class T>
inline quadrilateral<T, 2> center_quadrilateral_at(const quadrilateral<T, 2>& q, const scalar<T>& x,
                                                   const scalar<T>& y) {
    return center_quadrilateral_at(q, make_point(x, y));
}
// As this is a pure translation, the order of the corners is not disturbed, and sorted corners
// stay sorted.
template <class T>
inline rectangle<T> center_rectangle_at(const rectangle<T>& r, const point2d<T>& at) {
    return translate_rectangle(at - rectangle_centroid(r), r);
}
template <class T>
inline rectangle<T> center_rectangle_at(const rectangle<T>& r, const scalar<T>& x, const scalar<T>& y) {
    return center_rectangle_at(r, make_point(x, y));
}
template <class T>
inline box<T, 3> center_box_at(const box<T, 3>& b, const point3d<T>& at) {
    return translate_box(at - box_centroid(b), b);
}
template <class T>
inline box<T, 3> center_box_at(const box<T, 3>& b, const scalar<T>& x, const scalar<T>& y, const scalar<T>& z) {
    return center_box_at(b, make_point(x, y, z));
}
// The centre is stored, so it is simply replaced and no vector is needed; the circle gets exactly
// the given centre, without rounding from a subtraction and an addition.
template <class T>
inline circle<T> center_circle_at(const circle<T>& c, const point2d<T>& at) {
    return make_circle(at, c.radius);
}
template <class T>
inline circle<T> center_circle_at(const circle<T>& c, const scalar<T>& x, const scalar<T>& y) {
    return center_circle_at(c, make_point(x, y));
}
// The vector is added to each point, so a centroid that is not finite would make the whole polygon
// useless. Make sure that polygon_centroid has a proper result for the polygon before centring it.
template <class T>
inline polygon<T, 2> center_polygon_at(const polygon<T, 2>& p, const point2d<T>& at) {
    return translate_polygon(at - polygon_centroid(p), p);
}
template <class T>
inline polygon<T, 2> center_polygon_at(const polygon<T, 2>& p, const scalar<T>& x, const scalar<T>& y) {
    return center_polygon_at(p, make_point(x, y));
}

}  // namespace Kyexgeo
