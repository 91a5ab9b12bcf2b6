// Scalar helpers and comparisons of the geometry templates, and their process-wide tolerance.
#pragma once

namespace Kyexgeo {
extern double default_epsilon;
}
