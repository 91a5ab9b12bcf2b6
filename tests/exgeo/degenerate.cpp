/*
 * Holds is_degenerate to what counts as degenerate for each kind of figure: points that coincide,
 * a missing radius, corners on one line, a plane quadrilateral that is not convex, an arc whose
 * fields disagree. Lengths are probed just on either side of the tolerance, so 1e-11 counts as
 * nothing and 2e-11 as something. Plane triangles are checked a second time at height 1, where the
 * overload for space has to agree.
 */
#include "tests/exgeo/numbers.h"

namespace Kyexgeo {
namespace {

TEST(Degenerate, SegmentsLinesAndRectanglesHaveEqualPoints) {
    EXPECT_TRUE(is_degenerate(make_segment(0., 0., 1e-11, 0.)));
    EXPECT_FALSE(is_degenerate(make_line(0., 0., 2e-11, 0.)));
    // The ends differ in z alone, so the third coordinate has to be compared too.
    EXPECT_FALSE(is_degenerate(make_segment(0., 0., 0., 0., 0., 1.)));
    // Having no height is not enough: the two corners still differ in x.
    EXPECT_FALSE(is_degenerate(make_rectangle(0., 0., 5., 0.)));
}

TEST(Degenerate, CirclesAndSpheresHaveNoRadius) {
    const std::pair<double, bool> cases[] = {{1e-11, true}, {-1, true}, {2e-11, false}};
    for (const auto& [radius, degenerate] : cases) {
        EXPECT_EQ(is_degenerate(make_circle(0., 0., radius)), degenerate);
        EXPECT_EQ(is_degenerate(make_sphere(0., 0., 0., radius)), degenerate);
    }
}

TEST(Degenerate, ValuesThatStandForNoAnswerAreNot) {
    // is_degenerate cannot tell a caller that a construction found no answer, since it returns
    // false for these values.
    EXPECT_FALSE(is_degenerate(degenerate_segment<double, 2>()));
    EXPECT_FALSE(is_degenerate(degenerate_rectangle<double>()));
    EXPECT_FALSE(is_degenerate(degenerate_circle<double>()));
}

TEST(Degenerate, TrianglesLieOnALine) {
    const std::pair<triangle<double, 2>, bool> cases[] = {{make_triangle(0., 0., 1., 1., 2., 2.), true},
                                                          {make_triangle(0., 0., 1., 0., 1., 0.), true},
                                                          {make_triangle(0., 0., 1., 0., 0., 1.), false}};
    for (const auto& [t, degenerate] : cases) {
        EXPECT_EQ(is_degenerate(t), degenerate);
        EXPECT_EQ(is_degenerate(make_triangle(make_point(t[0], 1), make_point(t[1], 1), make_point(t[2], 1))),
                  degenerate);
    }
}

TEST(Degenerate, PlaneQuadrilateralsAreNotConvex) {
    // In the dart the corner (1, 1) lies inside the triangle of the other three, as 1 + 1 < 4, so
    // the turn there goes the other way.
    const struct {
        const char* what;
        quadrilateral<double, 2> q;
        bool degenerate;
    } cases[] = {
        {"square", make_quadrilateral(0., 0., 1., 1.), false},
        {"clockwise", make_quadrilateral(0., 0., 0., 1., 1., 1., 1., 0.), false},
        {"crossed", make_quadrilateral(0., 0., 1., 1., 1., 0., 0., 1.), true},
        {"dart", make_quadrilateral(0., 0., 4., 0., 1., 1., 0., 4.), true},
        {"three on a line", make_quadrilateral(0., 0., 1., 0., 2., 0., 0., 1.), true},
        {"equal corners", make_quadrilateral(0., 0., 1., 0., 1., 1., 1., 0.), true},
    };
    for (const auto& [what, q, degenerate] : cases) EXPECT_EQ(is_degenerate(q), degenerate) << what;
}

TEST(Degenerate, QuadrilateralsInSpaceMayBeSkew) {
    EXPECT_FALSE(is_degenerate(make_quadrilateral(0., 0., 0., 1., 0., 0., 1., 0., 1., 0., 0., 1.)));
    EXPECT_FALSE(is_degenerate(make_quadrilateral(0., 0., 0., 1., 0., 0., 1., 1., 1., 0., 1., 0.)));
    // The dart passes in space, but the crossed order in the next check does not.
    EXPECT_FALSE(is_degenerate(make_quadrilateral(0., 0., 0., 4., 0., 0., 1., 1., 0., 0., 4., 0.)));
    EXPECT_TRUE(is_degenerate(make_quadrilateral(0., 0., 0., 1., 1., 0., 1., 0., 0., 0., 1., 0.)));
}

TEST(Degenerate, ArcsContradictThemselves) {
    // From 270 to 90 degrees, through the point in the direction of their difference.
    const circular_arc<double> sound{0, -1, 0, 1, 0, 0, -1, 0, 270, 90, 1};
    EXPECT_FALSE(is_degenerate(sound));
    auto arc = sound;
    arc.orientation = -1;
    EXPECT_TRUE(is_degenerate(arc));
    arc = sound;
    // One step of a double above 1 is enough, so the end is matched without a tolerance.
    arc.y2 = std::nextafter(1., 2.);
    EXPECT_TRUE(is_degenerate(arc));
}

}  // namespace
}  // namespace Kyexgeo
