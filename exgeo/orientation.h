// On which side of a line, a plane or a circle a point lies.
#pragma once
#include "exgeo/edge.h"

namespace Kyexgeo {}  // namespace Kyexgeo
