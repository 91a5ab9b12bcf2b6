// Whether a point lies in a shape.
#pragma once
#include "exgeo/circle.h"

namespace Kyexgeo {}  // namespace Kyexgeo
