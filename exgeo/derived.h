// What is built from a triangle or an edge: further triangles, squares and conjugate points.
#pragma once
#include "exgeo/triangle.h"

namespace Kyexgeo {}  // namespace Kyexgeo
