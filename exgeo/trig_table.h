// Sines and cosines of the whole degrees 0 to 360, computed once when the library is loaded.
#pragma once
#include "exgeo/types.h"

namespace Kyexgeo {}  // namespace Kyexgeo
