/*
 * Checks the predicates for collinear, coplanar, parallel and perpendicular figures and for points
 * on outlines, with inputs just within and just beyond the tolerance. Several come in two forms:
 * the plain one bounds a product, which grows with the lengths of the vectors, and the robust one
 * bounds a distance. The same error can therefore pass one form and fail the other. Some bounds
 * apply to squares, which lets through errors up to the root of the tolerance. Tests that pass no
 * epsilon rely on the default of 1e-11.
 */
#include "tests/exgeo/numbers.h"

namespace Kyexgeo {
namespace {

TEST(Collinear, ByAreaOrByDistance) {
    // The base has length 1, so in the plane the product equals y and is held against 1e-11. In
    // space its square is compared: y = 1e-6 passes as 1e-12, y = 1e-5 fails as 1e-10.
    const struct {
        double x, y;  // with (0, 0) and (1, 0)
        bool plane, space, robust;
    } cases[] = {{2, 0, true, true, true},       {2, 1e-6, false, true, false}, {2, 1e-5, false, false, false},
                 {0.5, 5e-12, true, true, true}, {0, 0, true, true, true},      {2, 0.001, false, false, false}};
    for (const auto& [x, y, plane, space, robust] : cases) {
        EXPECT_EQ(collinear(0., 0., 1., 0., x, y), plane) << x << ' ' << y;
        EXPECT_EQ(collinear(0., 0., 0., 1., 0., 0., x, y, 0.), space) << x << ' ' << y;
        EXPECT_EQ(robust_collinear(0., 0., 1., 0., x, y), robust) << x << ' ' << y;
        // In the row (0, 0) the first two points now coincide and give no line, yet the answer
        // must stay true.
        EXPECT_EQ(robust_collinear(x, y, 0., 0., 1., 0.), robust) << x << ' ' << y;
        EXPECT_EQ(robust_collinear(make_line(0., 0., 0., 1., 0., 0.), make_point(x, y, 0.), 1e-11), robust);
    }
    // Small figures pass the plain test only.
    EXPECT_TRUE(collinear(0., 0., 0.001, 0., 0.002, 1e-9));
    // As a product the error is 0.001 * 1e-9 = 1e-12, within the tolerance, but as a distance it
    // is 1e-9, beyond it.
    EXPECT_FALSE(robust_collinear(0., 0., 0.001, 0., 0.002, 1e-9));
}

TEST(Collinear, FromFourDimensionsOnAllowsForTheRoundingOfLongVectors) {
    const auto line_along = [](const vectornd<double, 4>& v) {
        return make_line(pointnd<double, 4>{}, pointnd<double, 4>(v));
    };
    const vectornd<double, 4> v{{7, 3, 5, 0.3}}, x{{1, 0, 0, 0}};
    for (double scale : {5., -1e3, 1e6}) {
        EXPECT_TRUE(lines_parallel(line_along(v), line_along(v * scale))) << scale;
        EXPECT_TRUE(collinear(pointnd<double, 4>{}, v * 0.1, v * scale)) << scale;
    }
    EXPECT_TRUE(lines_parallel(line_along(x), line_along({{1, 1e-6, 0, 0}})));
    EXPECT_FALSE(lines_parallel(line_along(x), line_along({{1, 1e-5, 0, 0}})));
    // The angle is 1e-6, as in the accepted pair above, but the product of the longer vectors is
    // 1000 * 1e-3 = 1. The bound is on the product, not on the angle.
    EXPECT_FALSE(lines_parallel(line_along(x * 1000), line_along({{1000, 1e-3, 0, 0}})));
    EXPECT_TRUE(lines_perpendicular(line_along(x), line_along({{1e-12, 1, 0, 0}})));
    EXPECT_FALSE(lines_perpendicular(line_along(x), line_along({{1e-10, 1, 0, 0}})));
    // The robust test measures the third point's squared distance to the line of the others.
    EXPECT_TRUE(robust_collinear(pointnd<double, 4>{}, x, {{9, 3e-6, 0, 0}}));
    // 3e-6 squared is 9e-12 and passes; 3.2e-6 squared is 1.024e-11 and does not.
    EXPECT_FALSE(robust_collinear(pointnd<double, 4>{}, x, {{9, 3.2e-6, 0, 0}}));
    EXPECT_FALSE(robust_collinear(x, x, x));
}

TEST(PointOnSegment, ReachesPastTheEndsByTheTolerance) {
    // At (5, 5e-12) the plain form sees 10 * 5e-12 = 5e-11 and refuses, while the robust form sees
    // the distance 5e-12 and accepts. Past the end at x = 10 both allow 5e-12 but not 1e-10.
    const struct {
        double x, y;
        bool plain, robust;
    } cases[] = {{5, 0, true, true},           {0, 0, true, true},      {11, 0, false, false},
                 {5, 5e-12, false, true},      {5, 1e-9, false, false}, {10 + 5e-12, 0, true, true},
                 {10 + 1e-10, 0, false, false}};
    for (const auto& [x, y, plain, robust] : cases) {
        EXPECT_EQ(point_on_segment(0., 0., 10., 0., x, y, false), plain) << x << ' ' << y;
        EXPECT_EQ(point_on_segment(10., 0., 0., 0., x, y, true), robust) << x << ' ' << y;
    }
    const segment<double, 4> s = make_segment(pointnd<double, 4>{}, pointnd<double, 4>{{1, 2, 3, 4}});
    for (bool robust : {false, true}) {
        EXPECT_TRUE(point_on_segment(s, {{0.5, 1, 1.5, 2}}, robust));
        EXPECT_TRUE(point_on_segment(s, s[1], robust));
        // In four dimensions the ends have no margin: 1e-13 past the last point is already off the
        // segment.
        EXPECT_FALSE(point_on_segment(s, {{1 + 1e-13, 2, 3, 4}}, robust));
    }
}

TEST(PointOnRay, LiesAheadOfTheOrigin) {
    // The arguments are the point, the origin of the ray and its direction, in that order.
    EXPECT_TRUE(point_on_ray(5., 1 + 1e-12, 1., 1., 2., 0.));
    EXPECT_TRUE(point_on_ray(1., 1., 1., 1., 2., 0.));
    EXPECT_FALSE(point_on_ray(0., 1., 1., 1., 2., 0.));
    // Sideways there is a margin, but behind the origin there is none: 5e-12 is below the default
    // tolerance and still refused.
    EXPECT_FALSE(point_on_ray(1 - 5e-12, 1., 1., 1., 2., 0.));
    EXPECT_TRUE(point_on_ray(1., 1., 0., 0., 0., 0., 1., 1., 0.));
    EXPECT_FALSE(point_on_ray(0., 0., 0., 0., 0., 0.));  // no direction
}

TEST(PointOnOutline, LeavesOutTheInside) {
    const auto box = make_rectangle(0., 0., 2., 1.);
    for (const auto& p : {make_point(1., 0.), make_point(2., 0.5), make_point(0., 0.)}) {
        EXPECT_TRUE(point_on_rectangle(p, box)) << p;
        EXPECT_TRUE(point_on_quadrilateral(p, make_quadrilateral(box))) << p;
        // Swapped corners are not sorted here, unlike in point_in_rectangle, so no point is on
        // such an outline.
        EXPECT_FALSE(point_on_rectangle(p, make_rectangle(2., 1., 0., 0.))) << p;
    }
    EXPECT_FALSE(point_on_rectangle(1., 0.5, box));
    EXPECT_FALSE(point_on_rectangle(3., 0., box));
    EXPECT_FALSE(point_on_triangle(1., 1., 0., 0., 4., 0., 0., 4.));
    EXPECT_TRUE(point_on_triangle(2., 2., 0., 0., 4., 0., 0., 4.));
    EXPECT_TRUE(point_on_circle(3., 4., 0., 0., 5.));
    // The circle is compared without a tolerance. 3 * 3 + 4 * 4 = 25 holds exactly, and the next
    // double after 4 already misses.
    EXPECT_FALSE(point_on_circle(3., std::nextafter(4., 5.), 0., 0., 5.));
    const auto half = make_triangle(1., 0., 0., 1., -1., 0.);
    EXPECT_TRUE(cocircular(half, make_point(0., -1.), 1e-9));
    EXPECT_FALSE(cocircular(half, make_point(0., -1.1), 1e-9));
    // Three points in a line have no circle through them, so the answer is false even with a
    // tolerance as wide as 1.
    EXPECT_FALSE(cocircular(0., 0., 1., 0., 2., 0., 3., 0., 1.));
}

TEST(Coplanar, FourPointsMayMissByTheRootOfTheTolerance) {
    const auto at = [](double z) {
        return coplanar(make_point(0., 0., 0.), make_point(1., 0., 0.), make_point(0., 1., 0.), make_point(5., 5., z));
    };
    // For these points the determinant is z itself and its square is compared with 1e-11: 3e-6
    // gives 9e-12, 4e-6 gives 1.6e-11.
    EXPECT_TRUE(at(0) && at(3e-6));
    EXPECT_FALSE(at(4e-6));
}

TEST(Coplanar, FiguresThatShareAPointOrADirection) {
    const auto s = make_segment(0., 0., 0., 1., 0., 0.);
    EXPECT_TRUE(coplanar(s, make_segment(1., 0., 0., 1., 1., 1.)));
    EXPECT_TRUE(coplanar(s, make_segment(0., 0., 0., 0., 1., 1.)));
    EXPECT_TRUE(coplanar(s, make_segment(0., 2., 1., 5., 2., 1.)));
    // This pair is skew: no common point and no common direction. The pairs above share an end or
    // are parallel, and either is enough for a common plane.
    EXPECT_FALSE(coplanar(s, make_segment(0., 1., 0., 1., 1., 1.)));
    const auto r = make_ray(0., 0., 0., 1., 0., 0.);
    EXPECT_TRUE(coplanar(r, r) && coplanar(r, make_ray(0., 0., 0., 0., 1., 1.)) &&
                coplanar(r, make_ray(0., 1., 0., 1., 0., 0.)));
}

TEST(Coplanar, QuadrilateralsByEveryCorner) {
    const auto flat = make_quadrilateral(0., 0., 0., 1., 0., 0., 1., 1., 0., 0., 1., 0.);
    const auto bent = make_quadrilateral(0., 0., 0., 1., 0., 0., 1., 1., 0., 0., 1., 1.);
    EXPECT_TRUE(coplanar(flat, flat));
    EXPECT_FALSE(coplanar(flat, bent) || coplanar(bent, flat));
    // The first three corners give no normal, so the plane has to come from the fourth. The last
    // check uses a parallel plane at z = 1, which a comparison of directions alone would accept.
    const auto three_in_line = make_quadrilateral(0., 0., 0., 1., 0., 0., 2., 0., 0., 0., 1., 0.);
    EXPECT_TRUE(coplanar(three_in_line, flat));
    EXPECT_FALSE(coplanar(three_in_line, make_quadrilateral(0., 0., 1., 1., 0., 1., 1., 1., 1., 0., 1., 1.)));
}

TEST(Parallel, BoundsAnAreaOrADistance) {
    // The slope of 0.001 over a length of 4 gives the product 4 * 0.001 = 0.004, while the
    // distances of the ends, 1 and 1.001, differ by 0.001. An epsilon of 0.002 lies between the
    // two and separates the forms.
    const struct {
        segment<double, 2> s;  // against (0, 0)-(4, 0)
        double epsilon;
        bool plain, robust;
    } cases[] = {
        {make_segment(0., 1., 4., 1.), 0, true, true},         {make_segment(0., 1., 4., 1.001), 0.0001, false, false},
        {make_segment(0., 1., 4., 1.001), 0.002, false, true}, {make_segment(0., 1., 4., 1.001), 0.01, true, true},
        {make_segment(0., 1., 4., -1.), 0.01, false, false},  // both ends as far away, on two sides
        {make_segment(3., 3., 3., 3.), 0, true, true},
    };
    for (const auto& [s, epsilon, plain, robust] : cases) {
        const auto l = make_line(0., 0., 4., 0.);
        EXPECT_EQ(lines_parallel(l, make_line(s), epsilon), plain) << s << epsilon;
        EXPECT_EQ(robust_lines_parallel(l, s, epsilon), robust) << s << epsilon;
    }
    EXPECT_TRUE(lines_parallel(0., 0., 0., 1., 2., 3., 5., 5., 5., 7., 9., 11., 0.));
    // The product is 0.001 and must fail against 0.0001, so this bound is not on the square, which
    // would be 1e-6 and pass.
    EXPECT_FALSE(lines_parallel(0., 0., 0., 1., 0., 0., 0., 1., 0., 1., 1., 0.001, 0.0001));
}

TEST(Perpendicular, BoundsAProductOrADistance) {
    EXPECT_TRUE(lines_perpendicular(0., 0., 4., 0., 1., -1., 1., 5., 0.));
    EXPECT_FALSE(lines_perpendicular(0., 0., 1., 0., 0., 0., 1., 1., 0.5));
    // The dot product is exactly 1, so the bound includes its limit.
    EXPECT_TRUE(lines_perpendicular(0., 0., 1., 0., 0., 0., 1., 1., 1.));
    EXPECT_TRUE(lines_perpendicular(0., 0., 0., 1., 0., 0., 0., 0., 0., 0., 1., 1., 0.));
    EXPECT_FALSE(robust_lines_perpendicular(0., 0., 4., 0., 2., 1., 2.001, 5., 0.0001));
    // The dot product is 4 * 0.001 = 0.004, which would fail against 0.002. The robust form passes
    // because it measures the sideways shift of 0.001.
    EXPECT_TRUE(robust_lines_perpendicular(0., 0., 4., 0., 2., 1., 2.001, 5., 0.002));
}

}  // namespace
}  // namespace Kyexgeo
