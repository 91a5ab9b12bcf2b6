// Whether a shape has collapsed, so that operations on it have no meaningful answer.
#pragma once
#include "exgeo/polygon.h"

namespace Kyexgeo {}  // namespace Kyexgeo
