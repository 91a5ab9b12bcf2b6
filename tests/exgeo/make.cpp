/*
 * Checks how figures are built from coordinates, points or other figures, and how edges and
 * corners are picked out of them by index. Corners keep the order in which they were given, and
 * that order decides where an outline starts and which way its edges run. An index out of range
 * gives infinite coordinates, except for polygons, which give zeros.
 */
#include "tests/exgeo/numbers.h"

namespace Kyexgeo {
namespace {

const double inf = HUGE_VAL;

TEST(Make, KeepsCornersInTheOrderGiven) {
    EXPECT_THAT(numbers(make_rectangle(3., 4., 1., 2.)), exactly({3, 4, 1, 2}));
    // A box holds four points, of which the first two are the corners; the other two stay zero.
    EXPECT_THAT(numbers(make_box(4., 5., 6., 1., 2., 3.)), exactly({4, 5, 6, 1, 2, 3, 0, 0, 0, 0, 0, 0}));
    // The two missing corners go between the given ones, and the outline starts at the first one
    // given, not at the least.
    const auto corners = exactly({3, 4, 1, 4, 1, 2, 3, 2});
    EXPECT_THAT(numbers(make_quadrilateral(3., 4., 1., 2.)), corners);
    EXPECT_THAT(numbers(make_polygon(make_rectangle(3., 4., 1., 2.))), corners);
}

// Directions get length 1 in two and three dimensions, but in four (3, 4, 0, 0) is kept. A zero
// direction cannot be scaled and turns into NaN.
TEST(Make, NormalizesRaysUpToThreeDimensions) {
    EXPECT_THAT(numbers(make_ray(0., 0., 3., 4.).direction), are({0.6, 0.8}));
    EXPECT_THAT(numbers(make_ray(point3d<double>{}, vector3d<double>{0, 0, 2}).direction), exactly({0, 0, 1}));
    const vectornd<double, 4> v{{3, 4, 0, 0}};
    EXPECT_THAT(numbers(make_ray(pointnd<double, 4>{}, v).direction), exactly({3, 4, 0, 0}));
    EXPECT_TRUE(std::isnan(make_ray(1., 2., 0., 0.).direction.x));
}

TEST(Make, TurnsRaysToAnyAngle) {
    const struct {
        double angle, x, y;
    } cases[] = {{0, 1, 0}, {90, 0, 1}, {180, -1, 0}, {270, 0, -1}, {-90, 0, -1}, {450, 0, 1}};
    for (const auto& [angle, x, y] : cases) {
        const ray<double, 2> r = make_ray(make_point(5., 6.), angle);
        // Plain == asks for exact zeros at the quarter turns, where a cosine taken in radians
        // would leave about 6e-17, yet it lets a negative zero pass.
        EXPECT_TRUE(r.direction.x == x && r.direction.y == y) << angle;
    }
    // The second point is the origin plus the unit direction, so (0, 2) leads to (1, 2) and not
    // (1, 3).
    EXPECT_THAT(numbers(make_line(make_ray(1., 1., 0., 2.))), exactly({1, 1, 1, 2}));
}

TEST(Make, RoundShapesAndPlanes) {
    EXPECT_THAT(numbers(make_circle(make_point(0., 0.), make_point(4., 0.))), exactly({2, 0, 2}));
    EXPECT_THAT(numbers(make_sphere(make_point(0., 0., 0.), make_point(0., 0., 6.))), exactly({0, 0, 3, 3}));
    EXPECT_THAT(numbers(make_circle(make_point(0., 0.), make_point(2., 0.), make_point(0., 2.))),
                are({1, 1, std::sqrt(2)}));
    // The constant is the dot product of normal and corner, 5 for z = 5, and the order of the
    // corners turns the normal upwards.
    const plane<double, 3> p = make_plane(0., 0., 5., 1., 0., 5., 0., 1., 5.);
    EXPECT_THAT(numbers(p.normal), exactly({0, 0, 1}));
    EXPECT_EQ(p.constant, 5);
}

TEST(Make, PolygonsOfCirclesRunCounterClockwise) {
    EXPECT_THAT(numbers(make_polygon(make_circle(5., 0., 1.), 4)), are({6, 0, 5, 1, 4, 0, 5, -1}));
    EXPECT_EQ(make_polygon(make_circle(5., 0., 1.), 0).size(), 0U);
    EXPECT_EQ(make_polygon(make_circle(5., 0., 1.), 360).size(), 360U);
}

TEST(Make, DegenerateValuesAreInfiniteInEveryCoordinate) {
    EXPECT_THAT(numbers(degenerate_ray<double, 2>().direction), exactly({inf, inf}));
    EXPECT_THAT(numbers(degenerate_quadrilateral<double, 3>()), testing::Each(inf));
    EXPECT_THAT(numbers(degenerate_circle<double>()), testing::Each(inf));
    EXPECT_THAT(numbers(negative_infinite_pointnd<double, 10>()), testing::Each(-inf));
    EXPECT_THAT(numbers(degenerate_boxnd<double, 4>()),
                exactly({inf, inf, inf, inf, inf, inf, inf, inf, 0, 0, 0, 0, 0, 0, 0, 0}));
}

TEST(Edge, WalksEveryOutlineTheSameWay) {
    const auto box = make_rectangle(0., 0., 2., 1.);
    const std::vector<double> sides[] = {{0, 0, 2, 0}, {2, 0, 2, 1}, {2, 1, 0, 1}, {0, 1, 0, 0}, {inf, inf, inf, inf}};
    for (std::size_t i = 0; i < 5; ++i) {
        EXPECT_THAT(numbers(rectangle_edge(box, i)), exactly(sides[i])) << i;
        EXPECT_THAT(numbers(quadrilateral_edge(make_quadrilateral(box), i)), exactly(sides[i])) << i;
    }
    // Edge 0 leaves the first corner given and keeps its y, so with swapped corners it runs along
    // the top.
    EXPECT_THAT(numbers(rectangle_edge(make_rectangle(2., 1., 0., 0.), 0)), exactly({2, 1, 0, 1}));

    const auto t = make_triangle(0., 0., 4., 0., 0., 3.);
    EXPECT_THAT(numbers(triangle_edge(t, 2)), exactly({0, 3, 0, 0}));
    EXPECT_THAT(numbers(opposite_edge(t, 0)), exactly({4, 0, 0, 3}));
    EXPECT_THAT(numbers(opposite_edge(t, 3)), testing::Each(inf));
    // The greatest index there is: adding 1 to it would wrap round to 0.
    EXPECT_THAT(numbers(triangle_edge(t, std::size_t(-1))), testing::Each(inf));
}

TEST(Edge, OfAPolygonPastItsEndIsZero) {
    const auto p = make_polygon(make_triangle(1., 1., 3., 1., 2., 4.));
    EXPECT_THAT(numbers(polygon_edge(p, 2)), exactly({2, 4, 1, 1}));
    EXPECT_THAT(numbers(polygon_edge(p, 3)), exactly({0, 0, 0, 0}));
    // With no vertices there is no first one to close the outline to, so even index 0 is past the
    // end.
    EXPECT_THAT(numbers(polygon_edge(polygon<double, 3>(0), 0)), exactly({0, 0, 0, 0, 0, 0}));
}

// Corners 0 to 3 lie at the least z and 4 to 7 above them. Going round the face makes corner 7 (0,
// 2, 3), where counting in binary would give (1, 2, 3).
TEST(Edge, CornersOfABoxGoRoundEachFace) {
    const auto b = make_box(0., 0., 0., 1., 2., 3.);
    EXPECT_THAT(numbers(box_corner(b, 1)), exactly({1, 0, 0}));
    EXPECT_THAT(numbers(box_corner(b, 4)), exactly({0, 0, 3}));
    EXPECT_THAT(numbers(box_corner(b, 7)), exactly({0, 2, 3}));
    EXPECT_THAT(numbers(box_corner(b, 8)), exactly({inf, inf, inf}));
}

}  // namespace
}  // namespace Kyexgeo
