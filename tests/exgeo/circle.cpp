/*
 * Checks the circle through three points and the points where tangents from a given point touch a
 * circle. Where there is no such circle or tangent, the results are infinite.
 */
#include "tests/exgeo/numbers.h"

namespace Kyexgeo {
namespace {

const double inf = infinity<double>();

TEST(Circumcircle, GoesThroughTheThreeCorners) {
    EXPECT_THAT(numbers(circumcircle(0., 0., 2., 0., 0., 2.)), are({1, 1, std::sqrt(2.)}));
    // Half the base is 1 and the height 0.01, so the radius is (1 + 0.0001) / 0.02 = 50.005 and
    // the centre lies 49.995 below the base.
    const circle<double> far = circumcircle(4e6, 3e6, 4e6 + 2, 3e6, 4e6 + 1, 3e6 + 0.01);
    EXPECT_THAT(numbers(far), are({4e6 + 1, 3e6 - 49.995, 50.005}, 1e-5));
}

TEST(Circumcircle, OfCornersOnOneLineIsDegenerate) {
    EXPECT_THAT(numbers(circumcircle(0., 0., 1., 1., 2., 2.)), exactly({inf, inf, inf}));
    EXPECT_THAT(numbers(circumcircle(0., 0., 1e-6, 0., 0., 1e-6)), exactly({inf, inf, inf}));
}

TEST(TangentPoints, LieCounterClockwiseAndClockwiseOfThePoint) {
    point2d<double> t1, t2;
    circle_tangent_points(make_circle(0., 0., 1.), {2, 0}, t1, t2);
    EXPECT_THAT(numbers(t1), are({0.5, std::sqrt(0.75)}));
    EXPECT_THAT(numbers(t2), are({0.5, -std::sqrt(0.75)}));
    circle_tangent_points(make_circle(1., 1., 2.), {1, 3}, t1, t2);
    EXPECT_THAT(numbers(t1), are({1, 3}));
    EXPECT_THAT(numbers(t2), are({1, 3}));
    // A point inside the circle has no tangent.
    circle_tangent_points(make_circle(0., 0., 1.), {0.5, 0}, t1, t2);
    EXPECT_THAT(numbers(t1), exactly({inf, inf}));
    EXPECT_THAT(numbers(t2), exactly({inf, inf}));
}

}  // namespace
}  // namespace Kyexgeo
