#include "exgeo/ExGeo.h"

namespace Kyexgeo {

constinit double default_epsilon = 1e-11;

}  // namespace Kyexgeo
