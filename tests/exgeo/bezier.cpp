/*
 * Checks sampling and measuring of quadratic and cubic Bezier curves on small examples. The
 * coefficients give a point at a parameter, and a row of such points gives the chords on which the
 * length and the closest point are found. Results therefore depend on the number of samples, and
 * fewer than two leave no chord.
 */
#include "tests/exgeo/numbers.h"

namespace Kyexgeo {
namespace {

const quadratic_bezier<double, 2> arch{{{{0, 0}, {1, 2}, {2, 0}}}};
const cubic_bezier<double, 2> bridge{{{{0, 0}, {0, 1}, {1, 1}, {1, 0}}}};

TEST(Bezier, CoefficientsStandAxisByAxisFromTheHighestPower) {
    quadratic_coefficients<double, 2> quadratic;
    // For y the points 0, 2, 0 give 0 - 2 * 2 + 0 = -4 for the square and 2 * (2 - 0) = 4 for the
    // linear term; the start is not among the coefficients.
    calculate_bezier_coefficients(arch, quadratic);
    EXPECT_THAT(numbers(quadratic), exactly({0, 2, -4, 4}));
    cubic_coefficients<double, 2> cubic;
    calculate_bezier_coefficients(bridge, cubic);
    EXPECT_THAT(numbers(cubic), exactly({-2, 3, 0, 0, -3, 3}));

    const cubic_bezier<double, 3> spatial{{{{1, 2, 3}, {4, 6, 8}, {10, 13, 16}, {20, 24, 28}}}};
    cubic_coefficients<double, 3> holder;
    calculate_bezier_coefficients(spatial, holder);
    double ax, bx, cx, ay, by, cy, az, bz, cz;
    calculate_bezier_coefficients(spatial, ax, bx, cx, ay, by, cy, az, bz, cz);
    EXPECT_THAT(numbers(holder), exactly({ax, bx, cx, ay, by, cy, az, bz, cz}));
    EXPECT_THAT(numbers(bezier_point_at(spatial[0], ax, bx, cx, ay, by, cy, az, bz, cz, 1)), exactly({20, 24, 28}));
}

TEST(Bezier, PointsAtAParameterGoBeyondTheEnds) {
    EXPECT_THAT(numbers(bezier_point_at(arch[0], bezier_coefficients(arch), 0.5)), exactly({1, 1}));
    // x = 2 * 2 = 4 and y = -4 * 4 + 4 * 2 = -8: the parameter is not held to the range from 0 to
    // 1.
    EXPECT_THAT(numbers(bezier_point_at(arch[0], bezier_coefficients(arch), 2)), exactly({4, -8}));
    EXPECT_THAT(numbers(bezier_point_at(bridge[0], bezier_coefficients(bridge), 0.5)), exactly({0.5, 0.75}));
}

TEST(Bezier, SamplesReplaceTheListUnlessNoneIsAskedFor) {
    std::vector<point2d<double>> list{{7, 7}};
    generate_bezier_points(arch, 0, list);
    EXPECT_THAT(numbers(list), exactly({7, 7}));
    generate_bezier_points(arch, 1, list);
    EXPECT_THAT(numbers(list), exactly({0, 0}));
    generate_bezier_points(arch, 3, list);
    EXPECT_THAT(numbers(list), exactly({0, 0, 1, 1, 2, 0}));

    std::vector<curve_point<double, 2>> with_parameters;
    generate_bezier_points(arch, 3, with_parameters);
    ASSERT_EQ(with_parameters.size(), 3u);
    EXPECT_EQ(with_parameters[1].t, 0.5);
    EXPECT_THAT(numbers(with_parameters[1].point()), exactly({1, 1}));
}

TEST(Bezier, TheParameterGrowsByAddingItsStep) {
    std::vector<curve_point<double, 2>> samples;
    generate_bezier_points(bridge, 11, samples);
    // Ten additions of 0.1 end just short of 1, so the last sample misses the last control point
    // by a hair.
    EXPECT_EQ(samples.back().t, 0.9999999999999999);
    EXPECT_THAT(numbers(samples.back().point()), exactly({0.9999999999999998, 4.440892098500626e-16}));
}

TEST(Bezier, LengthIsThatOfTheChords) {
    // Three samples are (0, 0), (1, 1) and (2, 0), which makes two chords of length sqrt(2).
    const std::pair<std::size_t, double> cases[] = {{0, 0}, {1, 0}, {2, 2}, {3, 2.8284271247461903}};
    for (const auto& [n, length] : cases) EXPECT_DOUBLE_EQ(bezier_curve_length(arch, n), length) << n;
}

TEST(Bezier, ANegativeCountIsRefused) {
    std::vector<point2d<double>> list;
    // The largest std::size_t, more than a vector can hold.
    const std::size_t n(-1);
    EXPECT_THROW(generate_bezier_points(arch, n, list), std::length_error);
    EXPECT_THROW(bezier_curve_length(arch, n), std::length_error);
    EXPECT_THROW(closest_point_on_bezier(arch, make_point(1., 1.), n), std::length_error);
    EXPECT_THROW(segment_bezier_intersect(make_segment(5., 5., 6., 6.), arch, n), std::length_error);
}

TEST(Bezier, ClosestPointLiesOnTheChords) {
    EXPECT_THAT(numbers(closest_point_on_bezier(arch, make_point(0., -1.), 3)), exactly({0, 0}));
    EXPECT_THAT(numbers(closest_point_on_bezier(arch, make_point(2., -1.), 3)), exactly({2, 0}));
    EXPECT_THAT(numbers(closest_point_on_bezier(arch, make_point(1., 0.), 3)), are({0.5, 0.5}));  // the first of two
    for (std::size_t n : {0, 1})
        EXPECT_THAT(numbers(closest_point_on_bezier(arch, make_point(0., 0.), n)), testing::Each(infinity<double>()));

    EXPECT_TRUE(point_on_bezier(make_point(0.5, 0.5), arch, 3, 1e-9));
    // At t = 0.25 the curve passes (0.5, 0.75). Three samples skip that parameter and their chord
    // runs through (0.5, 0.5); five samples have it.
    EXPECT_FALSE(point_on_bezier(make_point(0.5, 0.75), arch, 3, 1e-9));  // on the curve, off its chord
    EXPECT_TRUE(point_on_bezier(make_point(0.5, 0.75), arch, 5, 1e-9));
}

TEST(Bezier, ControlPointsMakeAQuadrilateralThatDoesNotCrossItself) {
    // Where the points in their own order would cross, two neighbours change places and the start
    // stays first: the second row swaps its last two, the third its middle two.
    const std::vector<double> cases[][2] = {
        {{0, 0, 0, 1, 1, 1, 1, 0}, {0, 0, 0, 1, 1, 1, 1, 0}},
        {{0, 0, 1, 1, 2, 0, 3, 1}, {0, 0, 1, 1, 3, 1, 2, 0}},
        {{0, 0, 1, 1, 2, 0, 0, 2}, {0, 0, 2, 0, 1, 1, 0, 2}},
        {{0, 0, 1, 0, 2, 0, 3, 0}, {0, 0, 2, 0, 1, 0, 3, 0}},
    };
    for (const auto& [c, expected] : cases) {
        const cubic_bezier<double, 2> curve{{{{c[0], c[1]}, {c[2], c[3]}, {c[4], c[5]}, {c[6], c[7]}}}};
        EXPECT_THAT(numbers(bezier_control_quadrilateral(curve)), exactly(expected));
    }
    EXPECT_THAT(numbers(bezier_control_triangle(arch)), exactly({0, 0, 1, 2, 2, 0}));
}

}  // namespace
}  // namespace Kyexgeo
