// Areas, perimeters, bounds, and projections onto a line.
#pragma once
#include "exgeo/point_on.h"

namespace Kyexgeo {}  // namespace Kyexgeo
