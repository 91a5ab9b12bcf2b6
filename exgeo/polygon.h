// Whether points lie in polygons, whether polygons are convex, and what their vertices are.
#pragma once
#include "exgeo/distance.h"

namespace Kyexgeo {}  // namespace Kyexgeo
