// The circle through three points, and the tangents from a point to a circle.
#pragma once
#include "exgeo/centroid.h"

namespace Kyexgeo {}  // namespace Kyexgeo
