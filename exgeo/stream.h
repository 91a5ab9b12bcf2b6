// Points and shapes of two and three dimensions written to a text stream, as (x,y) with six digits after the decimal
// point. The stream keeps the number format that was set for them.
#pragma once
#include <initializer_list>
#include <ostream>

#include "exgeo/types.h"

namespace Kyexgeo {

template <class T>
inline std::ostream& write_scalars(std::ostream& out, std::initializer_list<T> values, int digits = 6) {
    out.setf(std::ios::scientific, std::ios::floatfield);
    out.setf(std::ios::showpoint);
    out.precision(digits);
    char before = '(';
    for (const T& value : values) {
        out << before << value;
        before = ',';
    }
    return out << ')';
}

template <class T>
inline std::ostream& operator<<(std::ostream& out, const point2d<T>& p) {
    return write_scalars(out, {p.x, p.y});
}
template <class T>
inline std::ostream& operator<<(std::ostream& out, const point3d<T>& p) {
    return write_scalars(out, {p.x, p.y, p.z});
}
template <class T>
inline std::ostream& operator<<(std::ostream& out, const ray<T, 2>& r) {
    return write_scalars(out, {r.origin.x, r.origin.y, r.direction.x, r.direction.y});
}
template <class T>
inline std::ostream& operator<<(std::ostream& out, const ray<T, 3>& r) {
    return write_scalars(out, {r.origin.x, r.origin.y, r.origin.z, r.direction.x, r.direction.y, r.direction.z});
}
template <class T>
inline std::ostream& operator<<(std::ostream& out, const circle<T>& c) {
    return write_scalars(out, {c.x, c.y, c.radius}, 10);
}
template <class T>
inline std::ostream& operator<<(std::ostream& out, const sphere<T, 3>& s) {
    return write_scalars(out, {s.x, s.y, s.z, s.radius});
}

// Segments, lines, triangles, quadrilaterals, rectangles and boxes: their points one after the other, nothing between.
template <class T, std::size_t D, std::size_t N>
inline std::ostream& operator<<(std::ostream& out, const slots<T, D, N>& shape) {
    for (const pointnd<T, D>& p : shape.point) out << p;
    return out;
}

}  // namespace Kyexgeo
