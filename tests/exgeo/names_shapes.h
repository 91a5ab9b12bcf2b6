// The operations of angle.h, point_at.h, centroid.h, circle.h, measure.h, polygon.h, degenerate.h, bezier.h, triangle.h
// and random.h.
#pragma once
#include "tests/exgeo/samples.h"

namespace Kyexgeo {

template <class T>
void call_shape_names() {}

}  // namespace Kyexgeo
