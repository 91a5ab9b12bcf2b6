/*
 * Pins down the signs that the orientation and circumcircle predicates return, using small figures
 * whose answers can be worked out by hand. Plus is left of a directed line in the plane, but in
 * space it is the side facing away from the triangle's normal. The circle and sphere tests also
 * take their sign from the order of the corners, so reversing a figure flips the answer.
 */
#include "tests/exgeo/numbers.h"

namespace Kyexgeo {
namespace {

TEST(Orientation, InThePlaneLeftIsPlus) {
    const struct {
        double x, y;
        int exact, robust;
    } cases[] = {{0, 1, 1, 1}, {0, -1, -1, -1}, {5, 0, 0, 0}, {0, 1e-15, 1, 0}, {0, -1e-10, -1, -1}};
    for (const auto& [x, y, exact, robust] : cases) {
        EXPECT_EQ(orientation(0., 0., 1., 0., x, y), exact) << x << ' ' << y;
        EXPECT_EQ(robust_orientation(0., 0., 1., 0., x, y), robust) << x << ' ' << y;
        EXPECT_EQ(orientation(make_line(1., 0., 0., 0.), make_point(x, y)), -exact);
        EXPECT_EQ(orientation_determinant(0., 0., 1., 0., x, y), y);
    }
    EXPECT_EQ(orientation(make_triangle(0., 0., 0., 1., 1., 0.)), -1);
}

TEST(Orientation, InSpaceTheSideOfTheNormalIsMinus) {
    const auto t = make_triangle(0., 0., 0., 1., 0., 0., 0., 1., 0.);
    EXPECT_EQ(orientation(t, make_point(0., 0., 1.)), -1);
    EXPECT_EQ(orientation(t, make_point(0., 0., -1.)), 1);
    EXPECT_EQ(orientation(t, make_point(3., 4., 0.)), 0);
    // With the first corner at the origin the result is minus the triple product of the other
    // three: -(1 * (1 * 1 - 5 * 2)) = 9.
    EXPECT_EQ(orientation_determinant(0., 0., 0., 1., 0., 0., 0., 1., 5., 2., 2., 1.), 9);
    EXPECT_EQ(robust_orientation(0., 0., 0., 1., 0., 0., 0., 1., 0., 0., 0., 1e-12), 0);
}

TEST(Orientation, TellsTheInsideOfTheCircleThroughThreePoints) {
    const auto t = make_triangle(1., 0., 0., 1., -1., 0.), clockwise = make_triangle(1., 0., -1., 0., 0., 1.);
    const struct {
        point2d<double> p;
        int side;
    } cases[] = {{{0, 0}, 1}, {{5, 5}, -1}, {{0, -1}, 0}};
    for (const auto& [p, side] : cases) {
        EXPECT_EQ(in_circumcircle(t, p), side);
        EXPECT_EQ(in_circumcircle(clockwise, p), -side);
        // Outside means "not plus" here. A point on the circle counts as outside in either
        // winding, and for the clockwise triangle so does the centre.
        EXPECT_EQ(point_outside_circumcircle(t[0], t[1], t[2], p), side <= 0);
        EXPECT_EQ(point_outside_circumcircle(clockwise[0], clockwise[1], clockwise[2], p), side >= 0);
    }
}

TEST(Orientation, TellsTheInsideOfTheSphereThroughFourPoints) {
    const auto inside = [](double top, const point3d<double>& p) {
        return in_circumsphere(make_quadrilateral(0., 0., 0., 1., 0., 0., 0., 1., 0., 0., 0., top), p);
    };
    EXPECT_EQ(inside(-1, make_point(0.5, 0.5, -0.5)), 1);
    EXPECT_EQ(inside(-1, make_point(10.5, 0.5, -0.5)), -1);
    EXPECT_EQ(inside(-1, make_point(1., 1., -1.)), 0);
    EXPECT_EQ(inside(1, make_point(0.5, 0.5, 0.5)), -1);
}

}  // namespace
}  // namespace Kyexgeo
