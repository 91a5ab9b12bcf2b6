// Midpoints and centroids.
#pragma once
#include "exgeo/point_at.h"

namespace Kyexgeo {}  // namespace Kyexgeo
