/*
 * Replaces rand() with a scripted list so that the output of the random generators can be
 * predicted to the digit. A test usually calls script(), runs a generator and compares
 * coordinates, and `taken` tells how many draws were used. The list and the counter are shared by
 * the whole program, so the script has to be set before the calls whose values matter. Draws of 0
 * and 32767 reach the two ends of a range.
 */
#include "tests/exgeo/numbers.h"

// The draws are scripted: the program's own generator takes the place of the runtime's.
static std::vector<int> draws{0, 32767, 9000, 20000, 31000, 500, 14000};
static std::size_t taken = 0;
// The scripted number fills the upper bits: 32767 * 65536 + 65535 is exactly the largest 32-bit
// int. The low 16 bits are ones and must not count, since a draw of 0 returns 65535 and is still
// expected to give 0. The remainder restarts the list when it runs out.
int rand() noexcept { return draws[taken++ % draws.size()] * 65536 + 65535; }

namespace Kyexgeo {
namespace {

const int least = 0, most = 32767;

// The list must not be empty, as rand() divides by its size.
void script(std::vector<int> next) {
    draws = std::move(next);
    taken = 0;
}

TEST(Random, ValuesReachBothEndsOfTheirRange) {
    script({least, most, 16384});
    EXPECT_EQ(random_value(5.), 0);
    EXPECT_EQ(random_value(1.F), 1);
    EXPECT_EQ(random_value(-32767.), -16384);
}

TEST(Random, PointsTakeTheLastCoordinateFirstInThePlaneAndInSpace) {
    script({1, 2, 3});
    EXPECT_THAT(numbers(random_point(32767., 32767.)), exactly({2, 1}));
    script({1, 2, 3});
    EXPECT_THAT(numbers(random_point(32767., 32767., 32767.)), exactly({3, 2, 1}));
    script({1, 2, 3, 4});
    // Here slots are drawn in ascending order and counted from the smaller bound. The last slot
    // has no extent and still uses up a draw.
    const pointnd<double, 4> a{{32767, 0, 32767, 5}}, b{{0, 32767, 0, 5}};
    EXPECT_THAT(numbers(random_point_in_box(make_box(a, b))), exactly({1, 2, 3, 5}));
    EXPECT_EQ(taken, 4u);
}

TEST(Random, PointsOfAShapeReachItsCorners) {
    const auto s = make_segment(0.1, 0.2, 0.3, 0.7);
    script({least, most});
    EXPECT_THAT(numbers(random_point_on_segment(s)), exactly({0.1, 0.2}));
    EXPECT_THAT(numbers(random_point_on_segment(s)), exactly({0.3, 0.7}));

    const auto t = make_triangle(1., 2., 3., 5., 8., 13.);
    // The draws act as weights of corners 0 and 1, with the rest going to corner 2. Two full
    // weights add up to more than 1 and have to land on corner 2 as well.
    const std::pair<std::vector<int>, int> corners_of_t[] = {
        {{most, least}, 0}, {{least, most}, 1}, {{least, least}, 2}, {{most, most}, 2}};
    for (const auto& [two_draws, corner] : corners_of_t) {
        script(two_draws);
        EXPECT_EQ(numbers(random_point_in_triangle(t)), numbers(t[corner]));
    }
    const auto q = make_quadrilateral(1., 2., 3., 5., 8., 13., 21., 34.);
    const std::pair<std::vector<int>, int> corners_of_q[] = {
        {{least, least}, 0}, {{most, least}, 1}, {{most, most}, 2}, {{least, most}, 3}};
    for (const auto& [two_draws, corner] : corners_of_q) {
        script(two_draws);
        EXPECT_EQ(numbers(random_point_in_quadrilateral(q)), numbers(q[corner]));
    }
}

TEST(Random, FillsOverwriteEveryElementInOrder) {
    std::vector<point2d<double>> list(2);
    script({1, 2, 3, 4});
    // Both sides are 32767 long, so a draw adds itself. The first point takes y = 2 + 1 and then x
    // = 4 + 2, whereas the single draws further down count x from the smaller bound: -32763 + 2 =
    // -32761.
    fill_random_points_in_rectangle(4, 2, -32763, 32769, list);  // from the first corner upwards
    EXPECT_THAT(numbers(list), exactly({6, 3, 8, 5}));
    script({1, 2, 3, 4});
    for (point2d<double>& p : list) p = random_point_in_rectangle(make_rectangle(4., 2., -32763., 32769.));
    EXPECT_THAT(numbers(list), exactly({-32761, 3, -32759, 5}));

    script({most, most, least, least});
    fill_random_points_in_circle(make_circle(1., 2., 3.), list);
    EXPECT_THAT(numbers(list), are({4, 2, 1, 2}));
    std::vector<point2d<double>> none;
    fill_random_points_on_segment(make_segment(0., 0., 1., 1.), none);
    EXPECT_EQ(taken, 4u);
}

TEST(Random, ShapesAreDrawnAnewWhileTheyAreDegenerate) {
    // The first six numbers place three points on a diagonal, so six more are drawn, which makes
    // the 12 checked below.
    script({1, 1, 2, 2, 3, 3, /* on one line, then: */ 0, 0, 5, 0, 0, 5});
    triangle<double, 2> t;
    random_triangle(10, 0, -32757, 32767, t);
    EXPECT_THAT(numbers(t), exactly({10, 0, 15, 0, 10, 5}));
    EXPECT_EQ(taken, 12u);

    script({9, 1, 3, 7});
    rectangle<double> r;
    random_rectangle(0, 0, 32767, 32767, r);
    EXPECT_THAT(numbers(r), exactly({3, 1, 9, 7}));
}

TEST(Random, ShapesEndAsDegenerateValuesWhereNoneFits) {
    quadrilateral<double, 2> q;
    // A region without height holds no proper quadrilateral, so redrawing has to stop at some
    // point and report infinity.
    random_quadrilateral(0, 0, 5, 0, q);
    EXPECT_THAT(numbers(q), testing::Each(infinity<double>()));
    rectangle<double> r;
    random_rectangle(1, 1, 1, 1, r);
    EXPECT_THAT(numbers(r), testing::Each(infinity<double>()));
}

TEST(Random, CirclesLieInsideTheirRegion) {
    circle<double> c;
    // The first draw sets the radius. Its upper limit is half the shorter side of the 8 by 2
    // region, which is 1.
    script({most, least, most});
    random_circle(10, 0, 2, 2, c);
    EXPECT_THAT(numbers(c), exactly({11, 1, 1}));
    script({least, most, most});
    random_circle(10, 0, 2, 2, c);
    EXPECT_THAT(numbers(c), exactly({18, 2, 0}));
}

}  // namespace
}  // namespace Kyexgeo
