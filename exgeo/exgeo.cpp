// What may exist only once in a process: the default tolerance and the degree tables.
#include "exgeo/ExGeo.h"

namespace Kyexgeo {

constinit double default_epsilon = 1e-11;

trig_table::trig_table() {
    for (int i = 0; i < 360; ++i) {
        const double x = i * 0.017453292519943295;
        sin_values[i] = std::sin(x);
        cos_values[i] = std::cos(x);
    }
}

// Filled at run time, before other static objects may turn a point: the sines that the compiler would fold in differ
// from those of the runtime at two of the angles.
[[gnu::init_priority(101)]] const trig_table global_trig_table;
constinit const double* const sin_table = global_trig_table.sin_values;
constinit const double* const cos_table = global_trig_table.cos_values;

}  // namespace Kyexgeo
