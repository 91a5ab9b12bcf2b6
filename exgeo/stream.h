// Points and shapes as text on an output stream.
#pragma once
#include "exgeo/random.h"

namespace Kyexgeo {}  // namespace Kyexgeo
