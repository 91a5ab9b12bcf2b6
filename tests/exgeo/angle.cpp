/*
 * Checks the angle functions, which work in degrees, against tables of inputs and results. The
 * cases cover bringing an angle into one turn, mirroring, quadrants, the angle at a corner and
 * that of a direction. Where the results are compared exactly, a change in rounding is enough to
 * fail a test.
 */
#include "tests/exgeo/numbers.h"

namespace Kyexgeo {
namespace {

const double nan = std::numeric_limits<double>::quiet_NaN();

TEST(Angle, IsBroughtIntoOneTurn) {
    const double cases[][2] = {{450, 90}, {720, 0}, {360, 360},    {1000, 280},      {-90, 270},
                               {-360, 0}, {0, 0},   {36e8 + 7, 7}, {-36e8 - 7, 353}, {-360001, 359}};
    // 360 stays as it is, while other whole turns such as 720 and -360 become 0.
    for (const auto& [angle, normal] : cases) EXPECT_EQ(normalize_angle(angle), normal) << angle;
    for (double angle : {nan, infinity<double>(), -infinity<double>()})
        EXPECT_TRUE(std::isnan(normalize_angle(angle))) << angle;
    EXPECT_GE(normalize_angle(-1e300), 0);
}

TEST(Angle, IsMirroredInTheAxes) {
    // Mirroring in x gives 360 - a and in y 180 - a, the latter plus a turn if negative: 200
    // becomes 160 and 340. At 0, 180 and 360, within a small tolerance, the mirror in x returns
    // its input.
    const double cases[][3] = {
        {30, 330, 150},  {0, 0, 180},     {180, 180, 0},  {180 + 5e-12, 180 + 5e-12, 360 - 5e-12},
        {200, 160, 340}, {360, 360, 180}, {-90, 450, 270}};
    for (const auto& [angle, in_x, in_y] : cases) {
        EXPECT_EQ(horizontal_mirror_angle(angle), in_x) << angle;
        EXPECT_DOUBLE_EQ(vertical_mirror_angle(angle), in_y) << angle;
    }
}

TEST(Angle, LiesInTheQuadrantThatItsFirstAxisBegins) {
    const std::pair<double, int> angles[] = {{0, 1},   {90, 2}, {180, 3}, {270, 4},
                                             {360, 1}, {-1, 0}, {400, 0}, {nan, 0}};
    for (const auto& [angle, expected] : angles) EXPECT_EQ(quadrant(angle), expected) << angle;
    // The last number below each axis, as a double or a float, still belongs to the quadrant
    // before that axis.
    for (int q = 1; q <= 4; ++q) {
        EXPECT_EQ(quadrant(std::nextafter(90. * q, 0.)), q);
        EXPECT_EQ(quadrant(std::nextafter(90.F * float(q), 0.F)), q);
    }
    const std::pair<point2d<double>, int> points[] = {{{1, 0}, 1},  {{0, 1}, 2}, {{-1, 0}, 3},
                                                      {{0, -1}, 4}, {{0, 0}, 0}, {{nan, 1}, 0}};
    for (const auto& [p, expected] : points) EXPECT_EQ(quadrant(p), expected);
}

TEST(Angle, AtACornerGoesFrom0To180) {
    const struct {
        point2d<double> a, b, c;
        double angle;
    } cases[] = {
        {{1, 0}, {0, 0}, {0, 1}, 90},
        {{1, 0}, {0, 0}, {-1, 0}, 180},
        {{1, 0}, {0, 0}, {2, 0}, 0},
        {{0.001, 0}, {0, 0}, {0, 0.001}, 0},  // too short an arm
        {{4e6, 3e6 + 1}, {4e6, 3e6}, {4e6 - 1, 3e6 + 1}, 45},
    };
    for (const auto& [a, b, c, angle] : cases) {
        EXPECT_NEAR(vertex_angle(a, b, c), angle, 1e-12);
        EXPECT_NEAR(vertex_angle(make_point(a, 5), make_point(b, 5), make_point(c, 5)), angle, 1e-12);
    }
}

TEST(Angle, AtACornerStaysANumberWhenTheCosineRoundsPast1) {
    // The second arm is 1.3 times the first, so the cosine may round above 1, where acos gives
    // NaN. The comparison below also fails for NaN.
    EXPECT_EQ(vertex_angle(-5., 1.8, -1.6, 0., 0., 0., -6.5, 2.34, -2.08), 0);
    EXPECT_LT(vertex_angle(0.1F, 1.3F, 0.F, 0.F, 0.3F, 3.9F), 0.1F);
}

TEST(Angle, AtACornerIsCompletedOnTheOtherSide) {
    EXPECT_EQ(oriented_vertex_angle(1., 0., 0., 0., 0., 1., -1), 90);
    EXPECT_EQ(oriented_vertex_angle(1., 0., 0., 0., 0., 1., 1), 270);
    EXPECT_EQ(oriented_vertex_angle(0., 0., 1., 0., 2., 0., 1), 180);
}

TEST(Angle, OfADirectionIsExactOnTheAxesAndDiagonals) {
    const struct {
        point2d<double> p;
        double angle;
    } cases[] = {{{1, 0}, 0},     {{1, 1}, 45},   {{0, 1}, 90},   {{-1, 1}, 135}, {{-1, 0}, 180},
                 {{-1, -1}, 225}, {{0, -1}, 270}, {{1, -1}, 315}, {{0, 0}, 0},    {{nan, 1}, 0}};
    for (const auto& [p, angle] : cases) {
        EXPECT_EQ(cartesian_angle(p), angle);
        EXPECT_EQ(robust_cartesian_angle(p.x, p.y), angle);
    }
    EXPECT_NEAR(cartesian_angle(-1., 1000.), 90.0573, 1e-4);
    // The direction leads from the second point to the first: (1, 1) lies at 225 degrees from (2,
    // 2).
    EXPECT_EQ(cartesian_angle(1., 1., 2., 2.), 225);
    EXPECT_EQ(cartesian_angle(make_point(2., 2.), make_point(1., 1.)), 45);
}

}  // namespace
}  // namespace Kyexgeo
