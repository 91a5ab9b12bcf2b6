// Whether points, lines and planes lie on, along or across one another.
#pragma once
#include "exgeo/closest.h"

namespace Kyexgeo {}  // namespace Kyexgeo
