// Every operation of the geometry templates, called once in each of its forms: what does not compile for a scalar type
// or a dimension, or gives another type than it should, fails here.
//
// names_float.cpp, names_double.cpp and names_long_double.cpp run the same lists. They are built without optimisation
// and without sanitizers in every preset, which takes seconds in place of minutes.
#pragma once
#include <gtest/gtest.h>

#include "tests/exgeo/names_core.h"
#include "tests/exgeo/names_predicates.h"
#include "tests/exgeo/names_shapes.h"
#include "tests/exgeo/names_transforms.h"

namespace Kyexgeo {

template <class T>
void call_every_name() {
    call_core_names<T>();
    call_predicate_names<T>();
    call_shape_names<T>();
    call_transform_names<T>();
}

}  // namespace Kyexgeo
