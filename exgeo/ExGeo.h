// The geometry templates, whole: points, vectors and shapes of 2 to 10 dimensions, and every operation on them.
//
// The headers stand in the order in which they call each other. A template may also call what stands after it when an
// argument is a point or a shape: the compiler finds that where the template is used.
#pragma once
// clang-format off
#include "exgeo/scalar.h"
#include "exgeo/types.h"
#include "exgeo/trig_table.h"
#include "exgeo/vector.h"
#include "exgeo/make.h"
#include "exgeo/edge.h"
#include "exgeo/orientation.h"
#include "exgeo/angle.h"
#include "exgeo/point_at.h"
#include "exgeo/centroid.h"
#include "exgeo/circle.h"
#include "exgeo/point_in.h"
#include "exgeo/closest.h"
#include "exgeo/point_on.h"
#include "exgeo/measure.h"
#include "exgeo/intersect.h"
#include "exgeo/intersection_point.h"
#include "exgeo/clip.h"
#include "exgeo/distance.h"
#include "exgeo/polygon.h"
#include "exgeo/degenerate.h"
#include "exgeo/transform.h"
#include "exgeo/bezier.h"
#include "exgeo/triangle.h"
#include "exgeo/derived.h"
#include "exgeo/random.h"
#include "exgeo/stream.h"
