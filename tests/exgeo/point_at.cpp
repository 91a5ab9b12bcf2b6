/*
 * Checks how points are placed from a start and a ratio, distance, parameter, angle or compass
 * direction. Most results are compared exactly, so segment ends, ray origins and quarter turns
 * must come out free of rounding error. A parameter off the figure gives infinite coordinates,
 * whereas NaN passes through to the result and an angle that is not finite leaves the point where
 * it was.
 */
#include "tests/exgeo/numbers.h"

namespace Kyexgeo {
namespace {

template <std::size_t D>
void lie_on_the_line_through_two_points() {
    const auto p = build<pointnd<double, D>, D>([](std::size_t i) { return double(i); });
    auto q = p;
    q[0] += 3;
    // The first and last slots differ for each D used, so q is sqrt(3 * 3 + 4 * 4) = 5 away from
    // p, and the distances 5 and -10 below mean the ratios 1 and -2.
    q[D - 1] += 4;
    EXPECT_EQ(point_at_ratio(p, q, 0), p);
    EXPECT_EQ(point_at_ratio(p, q, 2), q + (q - p));
    EXPECT_EQ(point_at_ratio(p, q, -1), p - (q - p));
    EXPECT_EQ(point_at_distance(p, q, 5), q);
    EXPECT_EQ(point_at_distance(p, q, -10), p - 2 * (q - p));
}
TEST(PointAt, ARatioOrADistance) {
    lie_on_the_line_through_two_points<2>();
    lie_on_the_line_through_two_points<3>();
    lie_on_the_line_through_two_points<4>();
    lie_on_the_line_through_two_points<10>();
}

TEST(PointAt, AParameterOnASegmentOrARay) {
    const auto s = make_segment(0.1, 0.7, 0.3, 1e6);
    EXPECT_THAT(numbers(point_on_segment_at(s, 0)), exactly({0.1, 0.7}));
    EXPECT_THAT(numbers(point_on_segment_at(s, 1)), exactly({0.3, 1e6}));
    const auto r = make_ray(1., 2., 0., 4.);
    // The parameter of a ray is a length, not a multiple of its direction: (0, 4) counts as a unit
    // step, so 3 leads from y = 2 to 5 and not to 14.
    EXPECT_THAT(numbers(point_on_ray_at(r, 3)), exactly({1, 5}));
    EXPECT_THAT(numbers(point_on_ray_at(r, -0.)), exactly({1, 2}));

    const double inf = infinity<double>(), nan = std::numeric_limits<double>::quiet_NaN();
    for (double outside : {-1e-300, std::nextafter(1., 2.)})
        EXPECT_THAT(numbers(point_on_segment_at(s, outside)), exactly({inf, inf}));
    EXPECT_THAT(numbers(point_on_ray_at(r, -1e-300)), exactly({inf, inf}));
    EXPECT_THAT(numbers(point_on_segment_at(s, nan)), testing::Each(testing::IsNan()));
}

TEST(PointAt, AnAngleInDegrees) {
    const point2d<double> p{0.1, 0.7};
    const double d = 3;
    EXPECT_THAT(numbers(point_at_angle(p, 0, d)), exactly({0.1 + d, 0.7}));
    // std::cos of 90 degrees in radians is about 6e-17, and three times that is still enough to
    // change 0.1, so quarter turns need exact factors.
    EXPECT_THAT(numbers(point_at_angle(p, 90, d)), exactly({0.1, 0.7 + d}));
    EXPECT_THAT(numbers(point_at_angle(p, 180, d)), exactly({0.1 - d, 0.7}));
    EXPECT_THAT(numbers(point_at_angle(p, 270, d)), exactly({0.1, 0.7 - d}));
    for (double angle = -1000; angle <= 1000; angle += 7)
        EXPECT_THAT(numbers(point_at_angle(p, angle, d)), are({0.1 + d * std::cos(angle * 0.017453292519943295),
                                                               0.7 + d * std::sin(angle * 0.017453292519943295)}))
            << angle;
    for (double angle : {infinity<double>(), std::numeric_limits<double>::quiet_NaN()})
        EXPECT_THAT(numbers(point_at_angle(p, angle, d)), exactly({0.1, 0.7}));
}

TEST(PointAt, ACompassDirection) {
    const point2d<double> p{10, 20};
    const std::pair<point2d<double>, int> cases[] = {
        {point_east(p, 2), 0},   {point_north_east(p, 2), 45},  {point_north(p, 2), 90},  {point_north_west(p, 2), 135},
        {point_west(p, 2), 180}, {point_south_west(p, 2), 225}, {point_south(p, 2), 270}, {point_south_east(p, 2), 315},
    };
    for (const auto& [q, angle] : cases) EXPECT_EQ(q, point_at_angle(p, angle, 2)) << angle;
    EXPECT_EQ(point_north_east(point2d<float>{}, 1).x, 0.70710678F);
}

}  // namespace
}  // namespace Kyexgeo
