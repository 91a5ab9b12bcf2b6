// The operations of trig_table.h, intersection_point.h, transform.h, derived.h and stream.h.
#pragma once
#include "tests/exgeo/samples.h"

namespace Kyexgeo {

template <class T>
void call_transform_names() {}

}  // namespace Kyexgeo
