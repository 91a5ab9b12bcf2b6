/*
 * Checks the functions that move, scale, turn, mirror, invert, resize and centre shapes. The tests
 * pass a shape through a function and mostly compare its flat list of numbers, points in order and
 * a radius last, with a list worked out by hand or with the result of a second function. A box
 * lists twelve numbers, because two more points follow its corners, and the expected lists show
 * what becomes of those.
 */
#include <climits>

#include "tests/exgeo/numbers.h"

namespace Kyexgeo {
namespace {

const box<double, 3> small_box = make_box(1., 2., 3., 4., 5., 6.);

TEST(Translate, TakesAVectorOrOneNumberOrANumberForEachAxis) {
    const point2d<double> p{1, 2};
    EXPECT_THAT(numbers(translate_point(3, p)), exactly({4, 5}));
    EXPECT_THAT(numbers(translate_point(3, -2, p)), exactly({4, 0}));
    EXPECT_THAT(numbers(translate_point(make_vector(3., -2.), p)), exactly({4, 0}));
    EXPECT_THAT(numbers(translate_triangle(1, 2, 3, triangle<double, 3>{})), exactly({1, 2, 3, 1, 2, 3, 1, 2, 3}));
}

TEST(Translate, KeepsRadiusAndSlots) {
    EXPECT_THAT(numbers(translate_circle(1, 2, make_circle(1., 1., -3.))), exactly({2, 3, -3}));
    EXPECT_THAT(numbers(translate_rectangle(1, make_rectangle(4., 5., 1., 2.))), exactly({5, 6, 2, 3}));
    // The two points behind the corners start at zero and are shifted like the corners, hence the
    // six ones.
    EXPECT_THAT(numbers(translate_box(1, small_box)), exactly({2, 3, 4, 5, 6, 7, 1, 1, 1, 1, 1, 1}));
    EXPECT_EQ(translate_polygon(1, polygon<double, 2>(0)).size(), 0u);
}

TEST(Translate, GoesInADirectionInDegrees) {
    EXPECT_THAT(numbers(polar_translate_segment(make_segment(0., 0., 1., 2.), 90, 3)), exactly({0, 3, 1, 5}));
    EXPECT_THAT(numbers(polar_translate_circle(make_circle(1., 1., 2.), 180, 1)), exactly({0, 1, 2}));
}

TEST(Scale, MovesPointsButOnlyTheRadiusOfRoundShapes) {
    EXPECT_THAT(numbers(scale_point(2, 3, make_point(1., -1.))), exactly({2, -3}));
    // A negative factor does not sort the corners again: the first corner stays first, though its
    // x is now the larger.
    EXPECT_THAT(numbers(scale_rectangle(-1, 1, make_rectangle(1., 2., 3., 4.))), exactly({-1, 2, -3, 4}));
    EXPECT_THAT(numbers(scale_box(1, 2, 3, small_box)), exactly({1, 4, 9, 4, 10, 18, 0, 0, 0, 0, 0, 0}));
    // The centre stays where it is, and the radius keeps the sign of the factor: 1 * -2 = -2.
    EXPECT_THAT(numbers(scale_circle(-2, make_circle(2., 3., 1.))), exactly({2, 3, -2}));
    EXPECT_THAT(numbers(scale_sphere(2, make_sphere(2., 3., 4., 1.))), exactly({2, 3, 4, 2}));
}

TEST(Rotate, TurnsFromXTowardsYAboutACentre) {
    EXPECT_THAT(numbers(rotate_point(90, make_point(1., 0.))), are({0, 1}));
    // Seen from the centre (2,1) the first end is (1,0), which turns by -90 degrees to (0,-1),
    // that is (2,0). The other end is the centre itself and stays.
    EXPECT_THAT(numbers(rotate_segment(-90, make_segment(3., 1., 2., 1.), make_point(2., 1.))), are({2, 0, 2, 1}));
    EXPECT_THAT(numbers(rotate_point(0, make_point(0.1, 0.7))), exactly({0.1, 0.7}));
    EXPECT_NE(rotate_point(360, make_point(1., 0.)).y, 0);  // the sine is taken of the angle as given
}

TEST(Rotate, TurnsInSpaceByTheSecondAngleFirst) {
    // The fourth case tells the order of turns apart. The second angle takes (0,1,0) to (0,0,1),
    // and the first then takes that to (-1,0,0). The other way round, the first angle would leave
    // (0,1,0) alone and the result would be (0,0,1).
    const struct {
        double a1, a2, a3;
        point3d<double> from, to;
    } cases[] = {
        {90, 0, 0, {1, 0, 0}, {0, 0, 1}},   {0, 90, 0, {0, 1, 0}, {0, 0, 1}},    {0, 0, 90, {1, 0, 0}, {0, 1, 0}},
        {90, 90, 0, {0, 1, 0}, {-1, 0, 0}}, {90, 90, 90, {0, 1, 0}, {0, -1, 0}},
    };
    const point3d<double> centre{5, 6, 7};
    for (const auto& [a1, a2, a3, from, to] : cases) {
        // Points are compared by their own ==, which allows a small tolerance, so the rounding
        // left by sines and cosines of 90 degrees does no harm.
        EXPECT_EQ(rotate_point(a1, a2, a3, from), to);
        EXPECT_EQ(table_rotate_point(int(a1), int(a2), int(a3), from + centre, centre), to + centre);
    }
}

template <class T>
void expect_tables_to_match_computed_rotations() {
    const point3d<T> p{T(1.1), T(-2.3), T(0.7)};
    for (int angle = 0; angle < 360; ++angle) {
        ASSERT_EQ(numbers(table_rotate_point(angle, make_point(p))), numbers(rotate_point(angle, make_point(p))));
        // The fixed 7 keeps the middle turn at work while the outer two run through the whole
        // degrees.
        ASSERT_EQ(numbers(table_rotate_point(angle, 7, angle, p)), numbers(rotate_point(angle, 7, angle, p)));
    }
}
TEST(TableRotate, MatchesTheComputedRotationToTheBit) {
    expect_tables_to_match_computed_rotations<double>();
    expect_tables_to_match_computed_rotations<long double>();
}

TEST(TableRotate, TakesEveryAngle) {
    const point2d<double> p{3, 4};
    // Angles are reduced to 0..359, negative ones upwards. INT_MAX is 5965232 * 360 + 127. INT_MIN
    // leaves -128, which becomes 232; negating it first would overflow.
    for (const auto& [angle, same] :
         {std::pair{-1, 359}, {-360, 0}, {360, 0}, {725, 5}, {INT_MAX, 127}, {INT_MIN, 232}})
        EXPECT_EQ(numbers(table_rotate_point(angle, p)), numbers(table_rotate_point(same, p))) << angle;
}

template <std::size_t D>
void expect_mirror_to_turn_about_the_first_axis() {
    const auto p = build<pointnd<double, D>, D>([](std::size_t i) { return i + 1.; });
    const auto image = build<pointnd<double, D>, D>([](std::size_t i) { return i == 0 ? 1 : -(i + 1.); });
    // The axis is the first coordinate axis, given by two points at 7 and -3, so neither the
    // origin nor the direction of the line may matter. The coordinates not set here have to start
    // at zero.
    line<double, D> axis;
    axis[0][0] = 7;
    axis[1][0] = -3;
    EXPECT_EQ(numbers(mirror_point(p, axis)), numbers(image));
    EXPECT_EQ(numbers(mirror_sphere(make_sphere(p, 2), axis)), numbers(make_sphere(image, 2)));
}
TEST(Mirror, TurnsHalfAroundALineInEveryDimension) {
    EXPECT_THAT(numbers(mirror_point(make_point(1., 2.), make_line(0., 0., 1., 1.))), exactly({2, 1}));
    expect_mirror_to_turn_about_the_first_axis<3>();
    expect_mirror_to_turn_about_the_first_axis<4>();
    expect_mirror_to_turn_about_the_first_axis<10>();
}

TEST(Mirror, MovesShapesPointByPoint) {
    const line<double, 2> axis = make_line(0., 0., 1., 0.);
    EXPECT_THAT(numbers(mirror_rectangle(make_rectangle(0., 0., 2., 1.), axis)), exactly({0, 0, 2, -1}));
    EXPECT_THAT(numbers(mirror_circle(make_circle(1., 2., 3.), axis)), exactly({1, -2, 3}));
    // The plane z = 1: the height 3 goes to 2 * 1 - 3 = -1, and the height 1 stays.
    const plane<double, 3> floor{1, {0, 0, 1}};
    EXPECT_THAT(numbers(mirror_segment(make_segment(1., 2., 3., 1., 2., 1.), floor)), exactly({1, 2, -1, 1, 2, 1}));
    // The two points behind the corners are mirrored too, from height 0 to height 2.
    EXPECT_THAT(numbers(mirror_box(make_box(1., 2., 3., 4., 5., 6.), floor)),
                exactly({1, 2, -1, 4, 5, -4, 0, 0, 2, 0, 0, 2}));
}

TEST(ScaledMirror, GoesPartOfTheWayToTheImage) {
    const line<double, 2> axis = make_line(0., 0., 1., 0.);
    // The height is 2 - 4 * ratio: 0.5 ends on the axis, 1 at the full image, and a negative ratio
    // moves away from the axis.
    for (const auto& [ratio, y] : {std::pair{0., 2.}, {0.25, 1.}, {0.5, 0.}, {1., -2.}, {-0.5, 4.}})
        EXPECT_THAT(numbers(scaled_mirror_point(make_point(1., 2.), ratio, axis)), exactly({1, y})) << ratio;
    EXPECT_THAT(numbers(scaled_mirror_sphere(make_sphere(1., 2., 3., 4.), 0.5, plane<double, 3>{0, {0, 0, 1}})),
                exactly({1, 2, 0, 4}));
}

TEST(Invert, ExchangesInsideAndOutside) {
    const circle<double> unit = make_circle(0., 0., 1.);
    EXPECT_THAT(numbers(invert_point(make_point(2., 0.), unit)), exactly({0.5, 0}));
    // The distance becomes radius squared over distance: 2 * 2 / 4 = 1.
    EXPECT_THAT(numbers(invert_point(make_point(0., 0., 4.), make_sphere(0., 0., 0., 2.))), exactly({0, 0, 1}));
    // The centre has no image, and the result is NaN, not infinity.
    EXPECT_TRUE(std::isnan(invert_point(make_point(0., 0.), unit).x));
    // The radius 9 plays no part; the image is twice the centre minus the point.
    EXPECT_THAT(numbers(mirror_point_through_center(make_point(1., 2., 3.), make_sphere(1., 1., 1., 9.))),
                exactly({1, 0, -1}));
}

TEST(Invert, GivesACircleAPositiveRadiusFromInsideToo) {
    const circle<double> in = make_circle(0., 0., 2.);
    // The circle cuts the x axis at 2 and 4, which go to 2 and 1, so the image has centre 1.5 and
    // radius 0.5. The image of the centre, 4 / 3, is not the centre of the image.
    EXPECT_THAT(numbers(invert_circle(make_circle(3., 0., 1.), in)), exactly({1.5, 0, 0.5}));
    // The centre of inversion lies inside this circle. The usual factor 4 / (1 * 1 - 3 * 3) is
    // then -0.5, which is right for the centre but would make the radius -1.5.
    EXPECT_THAT(numbers(invert_circle(make_circle(1., 0., 3.), in)), exactly({-0.5, 0, 1.5}));  // 4 and -2 go to 1, -2
    EXPECT_THAT(numbers(invert_sphere(make_sphere(0., 3., 0., 1.), make_sphere(0., 0., 0., 2.))),
                exactly({0, 1.5, 0, 0.5}));
}

TEST(ResizeSegment, TakesHalfTheAmountAtEachEnd) {
    const segment<double, 2> s = make_segment(0., 0., 10., 0.);
    // Shortening stops at the midpoint: 12 is more than the length 10 and still gives 5 and 5. A
    // negative amount lengthens.
    for (const auto& [amount, x0, x1] : {std::tuple{4., 2., 8.}, {10., 5., 5.}, {12., 5., 5.}, {-4., -2., 12.}})
        EXPECT_THAT(numbers(shorten_segment(s, amount)), exactly({x0, 0, x1, 0})) << amount;
    // Lengthening by a negative amount has no such stop: -14 takes 7 off each end, and the ends
    // change places at 7 and 3.
    for (const auto& [amount, x0, x1] : {std::tuple{4., -2., 12.}, {-10., 5., 5.}, {-14., 7., 3.}})
        EXPECT_THAT(numbers(lengthen_segment(s, amount)), exactly({x0, 0, x1, 0})) << amount;
}

// Such a segment has no direction to move its ends in, so it has to come back as it was, without
// NaN.
TEST(ResizeSegment, LeavesASegmentOfLengthZero) {
    const segment<double, 3> dot = make_segment(1., 2., 3., 1., 2., 3.);
    for (const double amount : {-1., 0., 1.}) {
        EXPECT_EQ(numbers(shorten_segment(dot, amount)), numbers(dot));
        EXPECT_EQ(numbers(lengthen_segment(dot, amount)), numbers(dot));
    }
}

TEST(Center, PutsTheCentroidAtTheLocation) {
    EXPECT_THAT(numbers(center_segment_at(make_segment(0., 0., 2., 0.), 5, 5)), exactly({4, 5, 6, 5}));
    EXPECT_THAT(numbers(center_rectangle_at(make_rectangle(4., 2., 0., 0.), make_point(0., 0.))),
                exactly({2, 1, -2, -1}));
    EXPECT_THAT(numbers(center_triangle_at(make_triangle(0., 0., 3., 0., 0., 3.), 0, 0)), are({-1, -1, 2, -1, -1, 2}));
    // The centroid (1,2,3) comes from the two corners alone. The points behind them take the same
    // shift, from zero to (-1,-2,-3).
    EXPECT_THAT(numbers(center_box_at(make_box(0., 0., 0., 2., 4., 6.), 0, 0, 0)),
                exactly({-1, -2, -3, 1, 2, 3, -1, -2, -3, -1, -2, -3}));
    EXPECT_THAT(numbers(center_circle_at(make_circle(1., 1., 2.), 4, 5)), exactly({4, 5, 2}));
    // The products of these coordinates are near 1e12, where doubles lie about 1e-4 apart, while
    // the area is only 4. A sum of such raw products would lose the centroid.
    EXPECT_THAT(numbers(center_polygon_at(make_polygon(make_rectangle(1e6, 1e6, 1e6 + 2, 1e6 + 2)), 0, 0)),
                are({-1, -1, 1, -1, 1, 1, -1, 1}));
}

}  // namespace
}  // namespace Kyexgeo
