// Bisectors and the lines, centres and circles of a triangle.
#pragma once
#include "exgeo/bezier.h"

namespace Kyexgeo {}  // namespace Kyexgeo
