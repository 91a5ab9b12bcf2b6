// Angles in degrees: of directions, at a vertex, between vectors.
#pragma once
#include "exgeo/orientation.h"

namespace Kyexgeo {}  // namespace Kyexgeo
