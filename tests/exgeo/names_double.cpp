/*
 * Runs the whole list of geometry operations with double scalars.
 */
#include "tests/exgeo/names.h"

TEST(EveryName, Double) { Kyexgeo::call_every_name<double>(); }
