// The operations of orientation.h, point_in.h, closest.h, point_on.h, intersect.h, clip.h and distance.h.
#pragma once
#include "tests/exgeo/samples.h"

namespace Kyexgeo {

template <class T>
void call_predicate_names() {}

}  // namespace Kyexgeo
