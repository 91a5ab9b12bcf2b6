// Where segments, lines, rays, circles and triangles meet.
#pragma once
#include "exgeo/intersect.h"

namespace Kyexgeo {}  // namespace Kyexgeo
