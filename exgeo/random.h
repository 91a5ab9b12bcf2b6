// Random values, points and shapes, drawn from the C runtime's generator.
#pragma once
#include "exgeo/derived.h"

namespace Kyexgeo {}  // namespace Kyexgeo
