// The sines and cosines of the whole degrees from 0 to 359, computed once a process: the rotations by whole degrees
// read them (transform.h).
#pragma once
namespace Kyexgeo {

struct trig_table {
    trig_table();
    trig_table(const trig_table&) = delete;
    trig_table& operator=(const trig_table&) = delete;

    double sin_values[360], cos_values[360];
};

extern const trig_table global_trig_table;
extern const double* const sin_table;
extern const double* const cos_table;

}  // namespace Kyexgeo
