/*
 * Checks the functions that find the nearest point of a figure, and the distance between two
 * segments or lines. Hand-picked cases pin the places where the answer changes over, such as from
 * a side to a corner, and degenerate figures like a segment of no length. Random triangles and
 * parallel figures are then held against a property that their results must have. The random
 * numbers start from fixed seeds, so a failure comes back on the next run.
 */
#include <random>

#include "tests/exgeo/numbers.h"

namespace Kyexgeo {
namespace {

TEST(ClosestPoint, OnSegmentsLinesAndRays) {
    const struct {
        // (-2, 5) lies before the start: the segment and the ray stop at the origin while the line
        // goes on to -2. (12, -1) lies past the end, where the segment alone stops.
        double px, py;
        std::vector<double> on_segment, on_line, on_ray;
    } cases[] = {{4, 3, {4, 0}, {4, 0}, {4, 0}},
                 {-2, 5, {0, 0}, {-2, 0}, {0, 0}},
                 {12, -1, {10, 0}, {12, 0}, {12, 0}},
                 {0, 7, {0, 0}, {0, 0}, {0, 0}}};
    for (const auto& [px, py, on_segment, on_line, on_ray] : cases) {
        EXPECT_THAT(numbers(closest_point_on_segment(0., 0., 10., 0., px, py)), exactly(on_segment));
        EXPECT_THAT(numbers(closest_point_on_line(0., 0., 10., 0., px, py)), exactly(on_line));
        EXPECT_THAT(numbers(closest_point_on_ray(0., 0., 1., 0., px, py)), exactly(on_ray));
    }
    EXPECT_THAT(numbers(closest_point_on_segment(3., 3., 3., 3., 7., 9.)), exactly({3, 3}));
    // The direction has to be of length 1 to give the nearest point. With (2, 0) the projection is
    // 3 * 2 = 6 and the step 6 * 2 = 12, beyond the point itself.
    EXPECT_THAT(numbers(closest_point_on_ray(0., 0., 2., 0., 3., 0.)), exactly({12, 0}));
    EXPECT_TRUE(std::isnan(closest_point_on_line(3., 3., 3., 3., 7., 9.).x));
    // An end is returned as it is stored.
    const auto s = make_segment(0.1, 0.7, 0.3, 0.2);
    EXPECT_THAT(numbers(closest_point_on_segment(s, make_point(9., -9.))), exactly({0.3, 0.2}));
}

TEST(ClosestPoint, OnFilledShapes) {
    // For (12, -0.1) the second side is nearer than the base: the answer lies 0.95 of the way
    // along (1, 1) from (10, 0). The third triangle repeats the second with its corners in the
    // other direction.
    const struct {
        triangle<double, 2> t;
        point2d<double> p;
        std::vector<double> nearest;
    } triangles[] = {
        {make_triangle(0., 0., 4., 0., 0., 4.), {1, 1}, {1, 1}},
        {make_triangle(0., 0., 4., 0., 0., 4.), {2, -3}, {2, 0}},
        {make_triangle(0., 0., 0., 4., 4., 0.), {2, -3}, {2, 0}},
        {make_triangle(0., 0., 10., 0., 11., 1.), {12, -0.1}, {10.95, 0.95}},  // beyond a blunt corner
        {make_triangle(0., 0., 1., 0., 2., 0.), {5, 0}, {2, 0}},               // corners on a line
    };
    for (const auto& [t, p, nearest] : triangles)
        EXPECT_THAT(numbers(closest_point_on_triangle(t, p)), are(nearest)) << t << p;

    const auto square = make_quadrilateral(0., 0., 4., 0., 4., 4., 0., 4.);
    EXPECT_THAT(numbers(closest_point_on_quadrilateral(square, make_point(6., 2.))), exactly({4, 2}));
    EXPECT_THAT(numbers(closest_point_on_quadrilateral(square, make_point(6., 6.))), exactly({4, 4}));
    EXPECT_THAT(numbers(closest_point_on_quadrilateral(square, make_point(2., 1.))), exactly({2, 1}));
    EXPECT_THAT(numbers(closest_point_on_rectangle(2., 2., 0., 0., 5., 1.)), exactly({2, 1}));
    // The point is (2, 0, 2). The box's corners have y = 2 and y = -1, so they may come in either
    // order; z is held to 1.
    EXPECT_THAT(numbers(closest_point_on_box(2., 0., 2., 0., 2., 0., 3., -1., 1.)), exactly({2, 0, 1}));
}

TEST(ClosestPoint, OnATriangleInSpace) {
    const auto t = make_triangle(0., 0., 0., 4., 0., 0., 0., 4., 0.);
    const struct {
        point3d<double> p;
        std::vector<double> nearest;
    } cases[] = {{{-1, -1, 3}, {0, 0, 0}}, {{5, -1, 0}, {4, 0, 0}}, {{0, 6, 0}, {0, 4, 0}}, {{2, -3, 1}, {2, 0, 0}},
                 {{3, 3, 2}, {2, 2, 0}},   {{-3, 2, 1}, {0, 2, 0}}, {{1, 1, 5}, {1, 1, 0}}};
    for (const auto& [p, nearest] : cases) EXPECT_THAT(numbers(closest_point_on_triangle(t, p)), exactly(nearest)) << p;
    // Two corners coincide, so the triangle has no normal and the answer lies on the remaining
    // segment.
    const auto flat = make_triangle(0., 0., 0., 0., 0., 0., 4., 0., 0.);
    EXPECT_THAT(numbers(closest_point_on_triangle(flat, make_point(3., 1., 1.))), exactly({3, 0, 0}));
}

// No point of the shape may lie nearer than the answer.
TEST(ClosestPoint, OnTrianglesIsTheNearestOfAllTheirPoints) {
    std::mt19937 random(1);
    std::uniform_real_distribution<double> place(-5, 5), part(0, 1);
    const auto point = [&] { return make_point(place(random), place(random), place(random)); };
    for (int i = 0; i < 200; ++i) {
        const auto t = make_triangle(point(), point(), point());
        const point3d<double> p = point();
        const auto flat = make_triangle(make_point(t[0]), make_point(t[1]), make_point(t[2]));
        const double least = distance(p, closest_point_on_triangle(t, p));
        const double least_flat = distance(make_point(p), closest_point_on_triangle(flat, make_point(p)));
        for (int j = 0; j < 200; ++j) {
            // v is scaled by 1 - u, so u + v stays at most 1 and q inside the triangle.
            const double u = part(random), v = part(random) * (1 - u);
            const point3d<double> q = t[0] + u * (t[1] - t[0]) + v * (t[2] - t[0]);
            ASSERT_LE(least, distance(p, q) + 1e-12) << t << p;
            ASSERT_LE(least_flat, distance(make_point(p), make_point(q)) + 1e-12) << flat << p;
        }
    }
}

TEST(ClosestPoint, OnACircleOrSphere) {
    const auto c = make_circle(0., 0., 5.);
    const auto s = make_sphere(0., 0., 0., 5.);
    // A segment with equal ends stands for a point. The centre has no direction of its own and
    // gets (5, 0); a point inside, such as (0.6, 0.8), is moved outwards to (3, 4).
    const struct {
        segment<double, 2> from;
        std::vector<double> nearest;
    } cases[] = {
        {make_segment(6., 8., 6., 8.), {3, 4}},     {make_segment(0.6, 0.8, 0.6, 0.8), {3, 4}},
        {make_segment(0., 0., 0., 0.), {5, 0}},     {make_segment(10., -1., 10., 1.), {5, 0}},
        {make_segment(-10., 3., 10., 3.), {-4, 3}},  // through: where it comes in
        {make_segment(1., 0., 2., 0.), {5, 0}},      // inside: beyond the far end
        {make_segment(0., 1., 0., 9.), {0, 5}},
    };
    for (const auto& [from, nearest] : cases) {
        EXPECT_THAT(numbers(closest_point_on_circle(c, from)), are(nearest)) << from;
        const auto raised = make_segment(make_point(from[0], 0), make_point(from[1], 0));
        EXPECT_THAT(numbers(closest_point_on_sphere(s, raised)), are({nearest[0], nearest[1], 0})) << from;
        if (from[0] == from[1]) {
            EXPECT_THAT(numbers(closest_point_on_circle(c, from[0])), are(nearest)) << from;
        }
    }
    const double nan = std::numeric_limits<double>::quiet_NaN();
    EXPECT_TRUE(std::isnan(closest_point_on_circle(c, make_point(nan, 1.)).x)) << "not taken for the centre";
    const auto far = make_sphere(pointnd<double, 4>{{1, 1, 1, 1}}, 2.);
    EXPECT_THAT(numbers(closest_point_on_sphere(far, pointnd<double, 4>{{1, 1, 1, 1.5}})), exactly({1, 1, 1, 3}));
}

TEST(ClosestPoint, OfTwoCirclesOrSpheres) {
    // With the second circle around the first, at 0.5 with radius 4, the gap is 2.5 on the left
    // and 3.5 on the right, so (-1, 0) is nearest. Concentric circles are equally near everywhere
    // and crossing ones at two points; these rows fix which is returned.
    const struct {
        double x, radius;  // of the second; the first is the unit circle
        std::vector<double> nearest;
    } cases[] = {{5, 2, {1, 0}},
                 {-5, 2, {-1, 0}},
                 {0.5, 4, {-1, 0}},
                 {0.2, 0.1, {1, 0}},
                 {0, 3, {-1, 0}},
                 {3, 2, {1, 0}},
                 {1, 1, {0.5, -std::sqrt(0.75)}}};
    for (const auto& [x, radius, nearest] : cases) {
        EXPECT_THAT(numbers(closest_point_on_circle(make_circle(0., 0., 1.), make_circle(x, 0., radius))),
                    are(nearest));
        const sphere<double, 3> a = make_sphere(0., 7., 0., 1.), b = make_sphere(0., 7., x, radius);
        const point3d<double> p = closest_point_on_sphere(a, b);
        EXPECT_NEAR(distance(p, make_point(a)), 1, 1e-12) << x;
        // The centres lie apart in z, so the answer is read there, except for concentric spheres,
        // which answer along x. Crossing spheres share a whole circle, and the position on it is
        // left unchecked.
        EXPECT_NEAR(x == 0 ? p.x : p.z, nearest[0], 1e-12) << x;
    }
}

TEST(ClosestPoint, OnAPlaneLeavesItsOwnPointsAlone) {
    const plane<double, 4> p{2, {{{0, 0, 0, 1}}}};
    EXPECT_THAT(numbers(closest_point_on_plane(p, pointnd<double, 4>{{5, 6, 7, 9}})), exactly({5, 6, 7, 2}));
    // Within rounding of the plane, the point comes back unchanged instead of being moved to 2.
    const double just_above = 2 + 1e-12;
    EXPECT_EQ(closest_point_on_plane(p, pointnd<double, 4>{{5, 6, 7, just_above}})[3], just_above);
}

// ---- Closest approach of two segments or lines ----------------------------------------------------------------------

TEST(ClosestApproach, OfParallelAndPointlikeSegments) {
    // The last two rows are nearest at their ends: (1, 0) to (4, 4) is 5, and (2, 0) to (3, 1) is
    // sqrt(2).
    const struct {
        segment<double, 2> a, b;
        double distance;
    } cases[] = {
        {make_segment(0., 0., 20., 0.), make_segment(3., 1., 18.1, 1.), 1},
        {make_segment(0., 0., 4., 0.), make_segment(2., 3., 2., 3.), 3},
        {make_segment(0., 0., 1., 0.), make_segment(3., 0., 5., 0.), 2},
        {make_segment(0., 0., 0., 0.), make_segment(3., 4., 3., 4.), 5},
        {make_segment(0., 0., 4., 4.), make_segment(0., 4., 4., 0.), 0},
        {make_segment(0., 0., 1., 0.), make_segment(4., 4., 4., 8.), 5},
        {make_segment(0., 0., 2., 0.), make_segment(5., 3., 3., 1.), std::sqrt(2)},
    };
    for (const auto& [a, b, expected] : cases) {
        EXPECT_NEAR(distance_between_segments(a, b), expected, 1e-12) << a << b;
        EXPECT_NEAR(distance_between_segments(b, a), expected, 1e-12) << b << a;
        EXPECT_NEAR(distance_between_segments(reverse_segment(a), b), expected, 1e-12) << a << b;
    }
}

// One so short that it passes for parallel to everything.
TEST(ClosestApproach, OfATinyFigure) {
    // b runs along z and is 1e-7 long. If the two count as parallel, the distance has to be taken
    // from b to a, which gives 3; from the start of a to b it would be sqrt(13).
    const auto a = make_segment(0., 0., 0., 4., 0., 0.), b = make_segment(2., 3., -5e-8, 2., 3., 5e-8);
    EXPECT_NEAR(distance_between_segments(a, b), 3, 1e-12);
    EXPECT_NEAR(distance_between_segments(b, a), 3, 1e-12);
    EXPECT_NEAR(distance_between_lines(make_line(a), make_line(b)), 3, 1e-12);
    EXPECT_NEAR(distance_between_lines(make_line(b), make_line(a)), 3, 1e-12);
}

// Parallel segments and lines of every length and direction, near the origin and far from it.
TEST(ClosestApproach, OfParallelFiguresIsTheirGap) {
    std::mt19937 random(2);
    std::uniform_real_distribution<double> place(-1, 1);
    for (double size : {1., 1000.})
        for (double origin : {0., 4e6})
            for (int i = 0; i < 500; ++i) {
                const vector2d<double> along{size * place(random), size * place(random)};
                const vector2d<double> across = normalize(perpendicular(along)) * 2.5;
                const point2d<double> p = make_point(origin, origin) + along * place(random);
                const auto a = make_segment(p, p + along);
                // b starts at 0.3 of a and ends between 0.8 and 2.8, so the two overlap and the
                // gap of 2.5 is the distance.
                const auto b = make_segment(p + across + along * 0.3, p + across + along * (1.8 + place(random)));
                // This is 1e-9 at the origin and about 4e-6 at 4000000, where coordinates are
                // rounded more coarsely.
                const double rounding = 1e-9 * (1 + origin / 1e3);
                ASSERT_NEAR(distance_between_segments(a, b), 2.5, rounding) << a << b;
                ASSERT_NEAR(distance_between_lines(make_line(a), make_line(b)), 2.5, 100 * rounding) << a << b;
            }
}

}  // namespace
}  // namespace Kyexgeo
