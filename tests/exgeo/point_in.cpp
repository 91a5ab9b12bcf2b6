/*
 * Checks which points count as inside rectangles, boxes, triangles, quadrilaterals, circles and
 * spheres. The border belongs to the inside, so the tables try edges, corners and the lines of
 * edges beyond their ends, where a test of sides gives zero. How far the order of corners matters
 * differs by shape: triangles may wind either way, rectangles take opposite corners in two of the
 * possible orders, and boxes from four dimensions on take just one.
 */
#include "tests/exgeo/numbers.h"

namespace Kyexgeo {
namespace {

const double nan = std::numeric_limits<double>::quiet_NaN();

TEST(PointInRectangle, TakesEitherCornerFirstButNoMixedOnes) {
    const struct {
        double x, y;
        bool inside;
    } cases[] = {{1, 0.5, true}, {2, 1, true}, {2, 0.5, true}, {2.0000001, 0.5, false}, {nan, 0.5, false}};
    for (const auto& [x, y, inside] : cases) {
        EXPECT_EQ(point_in_rectangle(x, y, 0., 0., 2., 1.), inside) << x;
        EXPECT_EQ(point_in_rectangle(x, y, 2., 1., 0., 0.), inside) << x;
        // The corners (0, 1) and (2, 0) span the same rectangle but pair the smaller x with the
        // larger y, so neither order fits both axes and nothing is inside.
        EXPECT_FALSE(point_in_rectangle(x, y, 0., 1., 2., 0.)) << x;
        EXPECT_EQ(point_in_box(make_point(x, y, 3.), make_point(2., 1., 3.), make_point(0., 0., 0.)), inside) << x;
    }
}

TEST(PointInBox, FromFourDimensionsOnSlot0IsTheMinimum) {
    const pointnd<double, 4> low{{0, 0, 0, 0}}, high{{1, 1, 1, 1}};
    EXPECT_TRUE(point_in_box(high, make_box(low, high)));
    EXPECT_FALSE(point_in_box(pointnd<double, 4>{{1, 1, 1, 1 + 1e-15}}, make_box(low, high)));
    // Swapped corners describe a range from 1 down to 0 in each slot, which is empty, so even a
    // corner of the box is outside.
    EXPECT_FALSE(point_in_box(low, make_box(high, low)));
}

TEST(PointInTriangle, CountsTheBorderInEitherWinding) {
    const struct {
        double x, y;
        bool inside;
    } cases[] = {{1, 1, true}, {2, 0, true}, {0, 0, true}, {2, 2, true}, {3, 3, false}, {5, 0, false}, {-1, 0, false}};
    for (const auto& [x, y, inside] : cases) {
        EXPECT_EQ(point_in_triangle(x, y, 0., 0., 4., 0., 0., 4.), inside) << x << ' ' << y;
        EXPECT_EQ(point_in_triangle(x, y, 0., 0., 0., 4., 4., 0.), inside) << x << ' ' << y;
    }
}

TEST(PointInQuadrilateral, CountsTheBorderOfConvexOnes) {
    const auto square = make_quadrilateral(0., 0., 4., 0., 4., 4., 0., 4.);
    for (const auto& p : {make_point(2., 2.), make_point(2., 0.), make_point(4., 4.), make_point(0., 2.)})
        EXPECT_TRUE(point_in_quadrilateral(p, square)) << p;
    for (const auto& p : {make_point(5., 0.), make_point(6., 2.), make_point(0., -1.)})
        EXPECT_FALSE(point_in_quadrilateral(p, square)) << p;
    const auto dart = make_quadrilateral(0., 0., 4., 0., 1., 1., 0., 4.);
    EXPECT_TRUE(point_in_quadrilateral(0.5, 0.5, dart));
    // The line of the edge from (1, 1) to (0, 4) meets y = 0 at x = 4/3, so this point is on its
    // far side too. It still counts because it lies on an edge.
    EXPECT_TRUE(point_in_quadrilateral(2., 0., dart));
    EXPECT_FALSE(point_in_quadrilateral(2., 0.3, dart));  // behind the line of an edge at the inner corner
}

TEST(PointInQuadrilateral, IsATriangleWithACornerOnASide) {
    const point2d<double> corners[] = {{0, 0}, {4, 0}, {0, 4}};
    const point2d<double> inside[] = {{1, 1}, {2, 2}, {0, 4}, {2, 0}, {3, 0}, {0, 3}, {1, 3}};
    const point2d<double> outside[] = {{3, 3}, {1, -1}, {-1, 1}, {5, 0}, {-1, 0}, {0, 5}, {0, -1}, {5, -1}, {-1, 5}};
    for (const double share : {0., 0.5, 1.})  // of its side; at either end a corner stands there twice
        for (std::size_t side = 0; side < 3; ++side)
            for (std::size_t first = 0; first < 4; ++first) {
                const auto &from = corners[side], &to = corners[(side + 1) % 3];
                quadrilateral<double, 2> q;
                // Places the end of the chosen side, the opposite corner and the start of the
                // side, beginning at slot `first`. The extra corner then follows the start, which
                // keeps the winding of the triangle while the degenerate corner visits each slot.
                for (std::size_t i = 0; i < 3; ++i) q[(first + i) % 4] = corners[(side + 1 + i) % 3];
                q[(first + 3) % 4] = from + (to - from) * share;
                for (const auto& p : inside) EXPECT_TRUE(point_in_quadrilateral(p, q)) << p << " in " << q;
                for (const auto& p : outside) EXPECT_FALSE(point_in_quadrilateral(p, q)) << p << " in " << q;
            }
}

TEST(PointInCircle, IsExactWherePointInSphereHasTheTolerance) {
    const auto c = make_circle(0., 0., 5.);
    EXPECT_TRUE(point_in_circle(3., 4., c) && point_in_circle(0., 0., c));
    EXPECT_FALSE(point_in_circle(3., 4.000001, c));
    const auto s = make_sphere(0., 0., 0., 1.);
    // The sphere accepts 4e-12 beyond its radius of 1 and refuses 1e-11, while the circle above
    // has no such margin.
    EXPECT_TRUE(point_in_sphere(1 + 4e-12, 0., 0., s));
    EXPECT_FALSE(point_in_sphere(1 + 1e-11, 0., 0., s));
    EXPECT_FALSE(point_in_sphere(nan, 0., 0., s));
    // The radius enters squared, so its sign is lost: (1, 1, 1, 1) is at squared distance 4 = (-2)
    // * (-2) and is on the border.
    const auto flat = make_sphere(pointnd<double, 4>{}, -2.);
    EXPECT_TRUE(point_in_sphere(pointnd<double, 4>{{1, 1, 1, 1}}, flat));
}

}  // namespace
}  // namespace Kyexgeo
