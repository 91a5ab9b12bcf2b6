/*
 * Runs the whole list of geometry operations with long double scalars.
 */
#include "tests/exgeo/names.h"

TEST(EveryName, LongDouble) { Kyexgeo::call_every_name<long double>(); }
