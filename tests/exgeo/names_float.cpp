/*
 * Runs the whole list of geometry operations with float scalars.
 */
#include "tests/exgeo/names.h"

TEST(EveryName, Float) { Kyexgeo::call_every_name<float>(); }
