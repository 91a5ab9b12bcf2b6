// Points placed on a line, a segment, a ray or in a direction, by a ratio, a distance or an angle.
#pragma once
#include "exgeo/angle.h"

namespace Kyexgeo {

template <class T, std::size_t D>
inline pointnd<T, D> point_at_ratio(const pointnd<T, D>& p, const pointnd<T, D>& q, const scalar<T>& t) {
    return build<pointnd<T, D>, D>([&](std::size_t i) { return p[i] + t * (q[i] - p[i]); });
}

}  // namespace Kyexgeo
