#include "exgeo/scalar.h"

namespace Kyexgeo {
constinit double default_epsilon = 1e-11;
}
