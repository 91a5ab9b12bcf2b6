/*
 * Checks figures derived from a triangle in three ways: against corners worked out by hand,
 * against known theorems, and against each other in the plane and in space. The figures are
 * flattened to lists of coordinates, corner after corner, so the order in which a function returns
 * its corners is tested along with their places. The last part checks when two triangles are in
 * perspective and where their axis lies.
 */
#include <random>

#include "tests/exgeo/numbers.h"

namespace Kyexgeo {
namespace {

constexpr double inf = std::numeric_limits<double>::infinity();
const triangle<double, 2> slanted = make_triangle(0., 0., 4., 0., 1., 3.);
// The sides are 3, 4 and 5 with the right angle at corner 0, which gives an inradius of 1, the
// incentre (1, 1) and short fractions in the table below.
const triangle<double, 2> right_angled = make_triangle(0., 0., 4., 0., 0., 3.);
const triangle<double, 2> acute = make_triangle(0., 0., 4., 0.3, 1.3, 3.1);

struct named_triangle {
    const char* name;
    triangle<double, 2> built;
    std::vector<double> expected;
};

TEST(Derived, TrianglesMatchTheirKnownCorners) {
    // p lies outside right_angled: on the long side 3x + 4y = 12, but here it is 14. Its foot
    // there is (2, 2) - 2/25 * (3, 4) = (1.76, 1.68).
    const point2d<double> p{2, 2};
    // The order of the corners differs by function. The medial, contact, orthic, pedal and vecten
    // triangles follow the edges 0-1, 1-2, 2-0, while the cevian, incentral, excentral and extouch
    // ones follow the corner each vertex belongs to, so their first vertex goes with corner 0.
    const named_triangle cases[] = {
        {"medial", medial_triangle(make_triangle(0., 0., 4., 0., 0., 2.)), {2, 0, 2, 1, 0, 1}},
        {"cevian", cevian_triangle(slanted, triangle_centroid(slanted)), {2.5, 1.5, 0.5, 1.5, 2, 0}},
        {"cevian through a corner", cevian_triangle(slanted, slanted[0]), {4, 0, 0, 0, 0, 0}},
        {"line cevian", line_cevian_triangle(right_angled, triangle_centroid(right_angled)), {2, 1.5, 0, 1.5, 2, 0}},
        {"incentral", incentral_triangle(right_angled), {12 / 7., 12 / 7., 0, 4 / 3., 1.5, 0}},
        {"anticevian", anticevian_triangle(slanted, {1.5, 1}), {6, 4, -2, 2.4, 2.5, -3}},
        {"anticomplementary", anticomplementary_triangle(slanted), {5, 3, -3, 3, 3, -3}},
        {"contact", contact_triangle(right_angled), {1, 0, 1.6, 1.8, 0, 1}},
        {"orthic", orthic_triangle(right_angled), {0, 0, 1.44, 1.92, 0, 0}},
        {"pedal", pedal_triangle(p, right_angled), {2, 0, 1.76, 1.68, 0, 2}},
        {"pedal perpendicular", pedal_perpendicular_triangle(p, right_angled), {4, 0, 0, 0, 0, 3}},
        {"pedal perpendicular on a side", pedal_perpendicular_triangle({2, 0}, right_angled), {4, 0, 0, 0, 0, 3}},
        {"excentral", excentral_triangle(right_angled), {6, 6, -2, 2, 3, -3}},
        {"extouch", extouch_triangle(right_angled), {2.4, 1.2, 0, 2, 3, 0}},
        {"inner vecten", inner_vecten_triangle(slanted), {2, 2, 1, 0, 2, 1}},
        {"outer vecten", outer_vecten_triangle(slanted), {2, -2, 4, 3, -1, 2}},
    };
    for (const auto& [name, built, expected] : cases) EXPECT_THAT(numbers(built), are(expected)) << name;
}

TEST(Derived, NapoleonAndTrisectorTrianglesAreEquilateral) {
    // Swapping two corners reverses the direction of travel. Inner and outer must still mean
    // towards and away from the triangle, not left and right of an edge.
    const triangle<double, 2> turned = make_triangle(slanted[0], slanted[2], slanted[1]);
    for (const triangle<double, 2>& t : {slanted, turned, acute}) {
        for (const auto& built : {inner_napoleon_triangle(t), outer_napoleon_triangle(t), trisector_triangle(t)})
            EXPECT_TRUE(is_equilateral_triangle(built)) << built;
        EXPECT_EQ(triangle_centroid(inner_napoleon_triangle(t)), triangle_centroid(t));
    }
    // The first edge of turned runs from (0, 0) to (1, 3). The centre of its inward equilateral
    // triangle is the midpoint (0.5, 1.5) moved by (3, -1) / (2 * sqrt(3)), so y = 1.5 - 0.288675.
    EXPECT_NEAR(inner_napoleon_triangle(turned)[0].y, 1.211325, 1e-6);
    EXPECT_NEAR(outer_napoleon_triangle(slanted)[0].y, -1.154701, 1e-6);
    EXPECT_THAT(numbers(trisector_triangle(slanted)),
                are({1.50926, 0.667393, 1.08551, 1.19339, 1.75291, 1.29736}, 1e-5));
}

TEST(Derived, AnticevianVertexIsMissingHalfwayToTheSide) {
    const triangle<double, 2> t = make_triangle(0., 0., 4., 0., 2., 4.);
    // The line from (2, 4) through p meets the side at (3, 0), and p is the midpoint of that
    // stretch. The vertex then lies at infinity, and (0, 0) is returned in its place.
    EXPECT_EQ(anticevian_triangle(t, {2.5, 2})[2], make_point(0., 0.));
    EXPECT_EQ(anticevian_triangle(t, triangle_centroid(t))[2], make_point(2., -4.));  // p on an altitude
}

TEST(Derived, FeuerbachTriangleTouchesTheExcircles) {
    for (const triangle<double, 2>& t : {acute, right_angled}) {
        const triangle<double, 2> built = feuerbach_triangle(t);
        for (std::size_t i = 0; i < 3; ++i) {
            // The nine-point circle touches each excircle at one point, so a vertex has to lie on
            // both circles, and vertex i has to belong to excircle i.
            EXPECT_TRUE(cocircular(nine_point_circle(t), built[i], 1e-12));
            EXPECT_TRUE(cocircular(excircle(t, i), built[i], 1e-12));
        }
    }
    EXPECT_TRUE(cocircular(extouch_circle(acute), extouch_triangle(acute)[2], 1e-12));
}

TEST(Derived, ConjugatePointsComeInPairs) {
    // The cevian triangles of the centroid and the orthocenter are inscribed in the same circle,
    // the nine-point circle, which makes the two points conjugates.
    EXPECT_EQ(cyclocevian_conjugate(triangle_centroid(acute), acute), orthocenter(acute));
    EXPECT_EQ(cyclocevian_conjugate(orthocenter(acute), acute), triangle_centroid(acute));
    // The lines through (1, 1) meet the sides at (4/3, 4/3), (0, 2) and (4/3, 0). The circle
    // through these cuts the axes again at (-1, 0) and (0, -2/3), and the lines from the opposite
    // corners to those points cross at (-14/11, -12/11).
    EXPECT_EQ(cyclocevian_conjugate({1, 1}, make_triangle(0., 0., 2., 0., 0., 4.)), make_point(-14 / 11., -12 / 11.));
    const point2d<double> p{1.5, 1};
    EXPECT_EQ(median_reflection_conjugate(median_reflection_conjugate(p, acute), acute), p);
    EXPECT_EQ(median_reflection_conjugate(acute), triangle_centroid(acute));
}

TEST(Derived, LeftOfTheEdgeStandEquilateralTrianglesAndSquares) {
    const double h = std::sqrt(3.);
    EXPECT_THAT(numbers(equilateral_triangle(0., 0., 2., 0.)), are({0, 0, 2, 0, 1, h}));
    // The height is h = sqrt(3) for side 2, and the centre sits a third of it above the base.
    EXPECT_THAT(numbers(equilateral_triangle_at(5., 5., 2.)), are({4, 5 - h / 3, 6, 5 - h / 3, 5, 5 + 2 * h / 3}));
    EXPECT_THAT(numbers(equilateral_triangle_at(5., 5., 1e-7)[0]), are({5 - 5e-8, 5 - 5e-8 / h}));
    // Going from (1, 0) to (0, 0), left is down, hence the corners at y = -1.
    EXPECT_THAT(numbers(square_on_segment(1., 0., 0., 0.)), exactly({1, 0, 0, 0, 0, -1, 1, -1}));
    EXPECT_THAT(numbers(centered_square(5., 5., 2.)), exactly({4, 4, 6, 4, 6, 6, 4, 6}));
    EXPECT_THAT(numbers(centered_square(5., 5., 0.)), exactly({5, 5, 5, 5, 5, 5, 5, 5}));
    double x = 1, y = 0;  // an output may be an input
    // x and y serve as the second corner and as the result, so both must be read before either is
    // written.
    equilateral_triangle_apex(0., 0., x, y, x, y);
    EXPECT_EQ(make_point(x, y), make_point(0.5, h / 2));
}

TEST(Derived, BaseAnglesPlaceTheApexOnTheRight) {
    const double h = std::sqrt(3.) / 2;
    // The apex comes first, then the ends of the base. Positive angles put it on the right of the
    // base and negative ones on the left. When the rays part, the apex alone is infinite; when the
    // angles add up to 180 and the rays are parallel, all the corners are.
    const struct {
        double angle1, angle2;
        std::vector<double> expected;
    } cases[] = {
        {60, 60, {0.5, -h, 0, 0, 1, 0}},           {-60, -60, {0.5, h, 0, 0, 1, 0}}, {0, 60, {1, 0, 0, 0, 1, 0}},
        {120, -30, {inf, inf, 0, 0, 1, 0}},  // the rays part
        {100, 80, {inf, inf, inf, inf, inf, inf}},
    };
    for (const auto& [angle1, angle2, expected] : cases)
        EXPECT_THAT(numbers(triangle_from_base_angles(make_segment(0., 0., 1., 0.), angle1, angle2)), are(expected))
            << angle1 << ' ' << angle2;
    EXPECT_THAT(numbers(isosceles_triangle(make_point(2., 0.), make_point(0., 0.), 45)), are({1, 1, 2, 0, 0, 0}));
}

// A plane triangle laid into space must give the same figures there: its lines then meet only up to rounding.
TEST(Derived, TrianglesInSpaceMatchThoseOfThePlane) {
    std::mt19937 random(1);
    std::uniform_real_distribution<double> in_square(-1, 1);
    for (const double size : {0.001, 1., 1000.})
        for (int i = 0; i < 200; ++i) {
            const auto coordinate = [&] { return size * in_square(random); };
            const triangle<double, 2> t =
                make_triangle(coordinate(), coordinate(), coordinate(), coordinate(), coordinate(), coordinate());
            if (incircle(t).radius < 0.05 * size) continue;  // too thin to compare
            const auto lay = [&](const point2d<double>& p) {
                // The shift grows with size, so the rounding error does too, and the comparisons
                // below allow 1e-9 * size.
                return rotate_point(20, 40, 60, make_point(p, 0)) + point3d<double>{size, 2 * size, 3 * size};
            };
            const auto laid = [&](const triangle<double, 2>& flat) {
                return make_triangle(lay(flat[0]), lay(flat[1]), lay(flat[2]));
            };
            const triangle<double, 3> s = laid(t);
            // The incentre lies inside the triangle, so the line from a corner through it does
            // reach the opposite side.
            const point2d<double> p = incenter(t);
            const std::pair<triangle<double, 3>, triangle<double, 2>> pairs[] = {
                {excentral_triangle(s), excentral_triangle(t)},
                {extouch_triangle(s), extouch_triangle(t)},
                {cevian_triangle(s, lay(p)), cevian_triangle(t, p)},
                {anticevian_triangle(s, lay(p)), anticevian_triangle(t, p)},
                {anticomplementary_triangle(s), anticomplementary_triangle(t)},
            };
            for (const auto& [solid, flat] : pairs)
                ASSERT_THAT(numbers(solid), are(numbers(laid(flat)), 1e-9 * size)) << t;
            ASSERT_THAT(numbers(median_reflection_conjugate(s)), are(numbers(triangle_centroid(s)), 1e-9 * size));
        }
}

TEST(Perspective, NeedsThreeSidesThatMeetOnOneLine) {
    // Sides 0-1 meet at (6, -4), sides 1-2 at (6, 4) and sides 2-0 at (6, 12). All lie on x = 6,
    // and the axis is given by the first two.
    const triangle<double, 2> a = make_triangle(2., 0., 0., 2., 3., 3.), b = make_triangle(3., 0., 0., 4., 4., 4.);
    EXPECT_TRUE(triangles_in_perspective(a, b));
    EXPECT_THAT(numbers(perspective_axis(a, b)), are({6, -4, 6, 4}));
    // The moved copy has parallel sides that never meet. In the other triangle sides 2-0 meet at
    // (0, -6), off the line x = 6 through the other two points.
    for (const auto& other : {translate_triangle(5, 1, a), make_triangle(3., 0., 0., 4., 5., 4.)}) {
        EXPECT_FALSE(triangles_in_perspective(a, other));
        EXPECT_EQ(perspective_axis(a, other)[1].y, inf);
    }
    const auto raised = [](const triangle<double, 2>& t) {
        return make_triangle(make_point(t[0], 1), make_point(t[1], 1), make_point(t[2], 1));
    };
    EXPECT_THAT(numbers(perspective_axis(raised(a), raised(b))), are({6, -4, 1, 6, 4, 1}));
}

}  // namespace
}  // namespace Kyexgeo
