// Quadratic and cubic Bezier curves: their points, their lengths, and what lies nearest to them.
#pragma once
#include "exgeo/transform.h"

namespace Kyexgeo {}  // namespace Kyexgeo
