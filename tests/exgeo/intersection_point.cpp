/*
 * Pins down what the intersection functions return for segments, lines, rays, triangles, circles
 * and spheres, and where a reflection point on a segment falls. Results are mostly flattened with
 * numbers and matched coordinate by coordinate, so the order of the points is part of what is
 * expected, and it differs between functions. A missing answer takes several forms that a caller
 * has to tell apart: infinite coordinates, nothing appended to the list, NaN, or an output left as
 * it was. Some plane functions return a point even for parallel lines.
 */
#include "tests/exgeo/numbers.h"

namespace Kyexgeo {
namespace {

constexpr double inf = std::numeric_limits<double>::infinity();

// A returned point is no proof that the segments touch. In the second case (3, 0) lies two units
// to the right of a and one below b.
TEST(SegmentIntersectionPoint, IsWhereTheCarryingLinesCross) {
    const struct {
        segment<double, 2> a, b;
        point2d<double> meet;
    } cases[] = {
        {make_segment(0., 0., 2., 2.), make_segment(0., 2., 2., 0.), {1, 1}},
        {make_segment(0., 0., 1., 0.), make_segment(3., 1., 3., 2.), {3, 0}},  // on neither segment
        {make_segment(0., 0., 1., 0.), make_segment(0., 1., 1., 1.), {1, 1}},  // parallel: the end of b
        {make_segment(0., 0., 1., 0.), make_segment(2., 0., 3., 0.), {2, 0}},  // on one line: the start of b
    };
    for (const auto& [a, b, meet] : cases) EXPECT_EQ(segment_intersection_point(a, b), meet) << a << b;
}

// Here the distance between the nearest points decides. At z = 1 they are (1, 0, 0) and (1, 0, 1),
// so a fuzzy of 1 just admits the midpoint (1, 0, 0.5) and 0.999 refuses it; the sign of fuzzy
// does not matter. The segment at x = 3 is nearest to the end (2, 0, 0), which gives 2.5. For the
// parallel pair the midpoint is taken at the starts.
TEST(SegmentIntersectionPoint, InSpaceIsBetweenTheNearestPoints) {
    const auto first = make_segment(0., 0., 0., 2., 0., 0.);
    const struct {
        segment<double, 3> second;
        double fuzzy;
        std::vector<double> meet;
    } cases[] = {
        {make_segment(1., -1., 0., 1., 1., 0.), 0, {1, 0, 0}},
        {make_segment(1., -1., 1., 1., 1., 1.), 1, {1, 0, 0.5}},
        {make_segment(1., -1., 1., 1., 1., 1.), -1, {1, 0, 0.5}},
        {make_segment(1., -1., 1., 1., 1., 1.), 0.999, {inf, inf, inf}},
        {make_segment(3., -1., 0., 3., 1., 0.), 1, {2.5, 0, 0}},
        {make_segment(0., 1., 0., 1., 1., 0.), 1, {0, 0.5, 0}},
        {make_segment(1., 0., 0., 1., 0., 0.), 0, {1, 0, 0}},  // a second segment of length 0
        {make_segment(1., -1., 1e-7, 1., 1., 1e-7), 0, {inf, inf, inf}},
    };
    for (const auto& [second, fuzzy, meet] : cases)
        EXPECT_THAT(numbers(segment_intersection_point(first, second, fuzzy)), exactly(meet)) << second;
}

TEST(SegmentIntersectionPoint, FromFourDimensionsOnAllowsForTheTolerance) {
    segment<double, 4> first, second;
    // Only one coordinate is set, as the test relies on new segments starting with all coordinates
    // zero.
    first[1][0] = 2;
    second[0] = {{1, -1, 0, 1e-6}};
    second[1] = {{1, 1, 0, 1e-6}};
    EXPECT_THAT(numbers(segment_intersection_point(first, second, 0)), exactly({1, 0, 0, 5e-7}));
    EXPECT_THAT(numbers(line_intersection_point(make_line(first), make_line(second), 0)), exactly({1, 0, 0, 5e-7}));
    second[0][3] = second[1][3] = 4e-6;
    EXPECT_THAT(numbers(segment_intersection_point(first, second, 0)), exactly({inf, inf, inf, inf}));
}

// In the plane the segment is extended: (1, 1)-(2, 2) meets the axis at (0, 0), before its start.
// A parallel segment still gives a point, here the second point of the axis.
TEST(SegmentLineIntersectionPoint, ReachesBeyondTheSegmentOnlyInThePlane) {
    const line<double, 2> axis = make_line(0., 0., 1., 0.);
    EXPECT_EQ(segment_line_intersection_point(make_segment(1., 1., 2., 2.), axis), make_point(0., 0.));
    EXPECT_EQ(segment_line_intersection_point(make_segment(1., 1., 1., 2.), axis), make_point(1., 0.));
    EXPECT_EQ(segment_line_intersection_point(make_segment(0., 1., 1., 1.), axis), make_point(1., 0.));
    // A quarter-unit step has to be carried 280 times backwards: 70 units from (500040, 4000060)
    // along the diagonal leads to (499970, 3999990). With coordinates in the millions rounding
    // shows, hence the tolerance.
    const auto short_one = make_segment(500040., 4000060., 500040.25, 4000060.25);
    EXPECT_THAT(numbers(segment_line_intersection_point(short_one, make_line(500000., 4000000., 500090., 4000030.))),
                are({499970, 3999990}, 1e-8));

    const line<double, 3> x = make_line(0., 0., 0., 1., 0., 0.);
    const auto meet = [&](const segment<double, 3>& s) { return numbers(segment_line_intersection_point(s, x, 0)); };
    EXPECT_THAT(meet(make_segment(1., 1., 0., 2., -1., 0.)), exactly({1.5, 0, 0}));
    EXPECT_THAT(meet(make_segment(1., 1., 0., 1., -1., 0.)), exactly({1, 0, 0}));  // at a right angle
    // Extended, this segment would reach the line at the origin; in space that counts as no
    // meeting.
    EXPECT_THAT(meet(make_segment(1., 1., 0., 2., 2., 0.)), exactly({inf, inf, inf}));
}

TEST(LineIntersectionPoint, OfParallelLinesIsTheOriginOrAPointOfTheSecond) {
    // This line starts at the origin, so the (0, 0) expected for the parallel line is also its
    // first point. For coinciding lines the second point of the second line comes back.
    const line<double, 2> a = make_line(0., 0., 2., 2.);
    EXPECT_EQ(line_intersection_point(a, make_line(0., 2., 2., 0.)), make_point(1., 1.));
    EXPECT_EQ(line_intersection_point(a, make_line(0., 1., 2., 3.)), make_point(0., 0.));
    EXPECT_EQ(line_intersection_point(a, make_line(5., 5., 7., 7.)), make_point(7., 7.));
}

// A crossing must lie ahead of both rays: from (-3, 0) downwards b reaches the line of a at (-3,
// -4), but that is behind a. For rays on one line the answer is the origin of b if it lies ahead
// of a, as (9, 12) does, else the origin of a if b runs towards it.
TEST(RayIntersectionPoint, LiesAheadOfBothOrigins) {
    const ray<double, 2> a = make_ray(0., 0., 3., 4.);
    const struct {
        ray<double, 2> b;
        std::vector<double> meet;
    } cases[] = {
        {make_ray(6., 0., 0., 1.), {6, 8}},         {make_ray(6., 0., 0., -1.), {inf, inf}},
        {make_ray(-3., 0., 0., -1.), {inf, inf}},   {make_ray(9., 12., 9., 12.), {9, 12}},  // one line, up to rounding
        {make_ray(9., 12., -3., -4.), {9, 12}},     {make_ray(-3., -4., 3., 4.), {0, 0}},
        {make_ray(-3., -4., -3., -4.), {inf, inf}}, {make_ray(1., 0., 3., 4.), {inf, inf}},
    };
    for (const auto& [b, meet] : cases) EXPECT_THAT(numbers(ray_intersection_point(a, b)), are(meet)) << b;
}

// Edges are tried from corner 0 to 1, 1 to 2 and 2 to 0, so the segment at y = 1 yields (3, 1)
// before (0, 1) although it runs the other way. Corner (4, 0) belongs to two edges yet is listed
// once. A segment wholly inside adds nothing.
TEST(TriangleIntersectionPoints, CountACornerOnceAndLeaveWhatTheListHolds) {
    const triangle<double, 2> t = make_triangle(0., 0., 4., 0., 0., 4.);
    const struct {
        segment<double, 2> s;
        std::vector<double> meet;
    } cases[] = {
        {make_segment(-1., 1., 5., 1.), {9, 9, 3, 1, 0, 1}},   // in the order of the edges
        {make_segment(6., -1., -2., 3.), {9, 9, 4, 0, 0, 2}},  // through corner 1
        {make_segment(1., 1., 2., 1.), {9, 9}},
        {make_segment(1., 1., 1., -1.), {9, 9, 1, 0}},
    };
    for (const auto& [s, meet] : cases) {
        // The point already present must survive, which shows that results are appended.
        std::vector<point2d<double>> out{{9, 9}};
        segment_triangle_intersection_points(s, t, out);
        EXPECT_THAT(numbers(out), are(meet)) << s;
    }
}

TEST(TriangleIntersectionPoints, InSpaceLieAheadOfARayButAnywhereOnALine) {
    const triangle<double, 3> t = make_triangle(0., 0., 1., 4., 0., 1., 0., 4., 1.);
    EXPECT_THAT(numbers(ray_triangle_intersection_point(make_ray(1., 1., 0., 0., 0., 1.), t)), exactly({1, 1, 1}));
    EXPECT_THAT(numbers(ray_triangle_intersection_point(make_ray(4., 0., 0., 0., 0., 1.), t)), exactly({4, 0, 1}));
    // These point away from the plane z = 1, pass outside the triangle (3 + 3 is more than 4), or
    // run parallel to it.
    for (const auto& missing :
         {make_ray(1., 1., 0., 0., 0., -1.), make_ray(3., 3., 0., 0., 0., 1.), make_ray(1., 1., 0., 1., 0., 0.)})
        EXPECT_THAT(numbers(ray_triangle_intersection_point(missing, t)), exactly({inf, inf, inf}));
    point3d<double> p;
    // The line version meets the whole plane of the triangle: (9, 9, 1) is outside the triangle
    // and before the first point of the line.
    line_triangle_intersection_point(make_line(9., 9., 3., 9., 9., 5.), t, p);
    EXPECT_EQ(p, make_point(9., 9., 1.));
}

TEST(CircleIntersectionPoints, AreOneWhereTheCirclesTouch) {
    const auto meet = [](const circle<double>& a, const circle<double>& b) {
        std::vector<point2d<double>> points(2);
        circle_intersection_points(a, b, points[0], points[1]);
        return numbers(points);
    };
    const double h = std::sqrt(3.);
    EXPECT_THAT(meet(make_circle(0., 0., 2.), make_circle(2., 0., 2.)), are({1, -h, 1, h}));
    // The centres are 1.3 apart, exactly 0.9 + 0.4, so both outputs hold the touching point 0.9 /
    // 1.3 of the way along. The tolerance is wide because a root taken near zero magnifies
    // rounding.
    EXPECT_THAT(meet(make_circle(0., 0., 0.9), make_circle(0.5, 1.2, 0.4)),
                are({0.9 / 2.6, 2.16 / 2.6, 0.9 / 2.6, 2.16 / 2.6}, 1e-7));
    EXPECT_TRUE(std::isnan(meet(make_circle(0., 0., 1.), make_circle(3., 0., 1.))[0]));
}

// Unlike a plain list of crossings, this also reports an end that lies inside the disc, so a
// segment wholly inside gives back both its ends.
TEST(SegmentCircleIntersectionPoints, AreTheEndsOfThePartInTheDisc) {
    const struct {
        segment<double, 2> s;
        std::vector<double> meet;
    } cases[] = {
        {make_segment(-2., 0., 2., 0.), {-1, 0, 1, 0}},
        {make_segment(2., 0., -2., 0.), {1, 0, -1, 0}},
        {make_segment(0., 0., 3., 0.), {0, 0, 1, 0}},
        {make_segment(3., 0., 0., 0.), {0, 0, 1, 0}},  // the end inside comes first
        {make_segment(0.5, 0., 0., 0.5), {0.5, 0, 0, 0.5}},
        {make_segment(-2., 1., 2., 1.), {0, 1}},
        {make_segment(2., 0., 3., 0.), {}},
        {make_segment(-2., 1.1, 2., 1.1), {}},
        {make_segment(2., 2., 2., 2.), {}},
    };
    for (const auto& [s, meet] : cases) {
        std::vector<point2d<double>> out;
        segment_circle_intersection_points(s, make_circle(0., 0., 1.), out);
        EXPECT_THAT(numbers(out), are(meet)) << s;
    }
    // (8, 8) is at offset (3, 4) from the centre and the segment runs along (-4, 3), at a right
    // angle to it. The point is then listed twice, as end and as touching point.
    std::vector<point2d<double>> out;  // an end on the circle, the rest along the tangent
    segment_circle_intersection_points(make_segment(8., 8., 7.6, 8.3), make_circle(5., 4., 5.), out);
    EXPECT_THAT(numbers(out), are({8, 8, 8, 8}, 1e-6));
}

// For lines and rays against a circle, and segments against a sphere, the point further along
// comes first; a ray against a sphere gives the nearer one first. Ends inside the sphere are not
// reported, and a tangent gives one point.
TEST(RoundIntersectionPoints, ComeInTheOrderOfEachFigure) {
    const circle<double> c = make_circle(0., 0., 1.);
    const sphere<double, 3> s = make_sphere(0., 0., 0., 1.);
    std::vector<point2d<double>> flat;
    line_circle_intersection_points(make_line(-5., 0., 5., 0.), c, flat);
    line_circle_intersection_points(make_line(-5., 1., 5., 1.), c, flat);
    line_circle_intersection_points(make_line(-5., 2., 5., 2.), c, flat);
    EXPECT_THAT(numbers(flat), are({1, 0, -1, 0, 0, 1}));

    flat.clear();
    for (const double x : {-5., 0., 5.}) ray_circle_intersection_points(make_ray(x, 0., 1., 0.), c, flat);
    EXPECT_THAT(numbers(flat), are({1, 0, -1, 0, 1, 0}));

    std::vector<point3d<double>> solid;
    segment_sphere_intersection_points(make_segment(-5., 0., 0., 5., 0., 0.), s, solid);
    segment_sphere_intersection_points(make_segment(0., 0., 0., 5., 0., 0.), s, solid);
    segment_sphere_intersection_points(make_segment(0., 0., 0., 0.5, 0., 0.), s, solid);
    EXPECT_THAT(numbers(solid), are({1, 0, 0, -1, 0, 0, 1, 0, 0}));

    solid.clear();
    for (const double x : {-5., 0., 5.}) ray_sphere_intersection_points(make_ray(x, 0., 0., 1., 0., 0.), s, solid);
    ray_sphere_intersection_points(make_ray(-5., 0., 1., 1., 0., 0.), s, solid);
    EXPECT_THAT(numbers(solid), are({-1, 0, 0, 1, 0, 0, 1, 0, 0, 0, 0, 1}));
}

// The square of 4e6 is 1.6e13, where doubles are about 0.002 apart, so subtracting squares of raw
// coordinates could not meet the 1e-8 demanded here.
TEST(RoundIntersectionPoints, AreFoundFarFromTheOrigin) {
    const double far = 4e6;
    std::vector<point2d<double>> out;
    line_circle_intersection_points(make_line(far - 5, far, far + 5, far), make_circle(far, far, 1.), out);
    ray_circle_intersection_points(make_ray(100., 0., 1., 2.), make_circle(3100., 6000., 1000.), out);
    const double x = 1000 / std::sqrt(5.);
    EXPECT_THAT(numbers(out), are({far + 1, far, far - 1, far, 3100 + x, 6000 + 2 * x, 3100 - x, 6000 - 2 * x}, 1e-8));
}

// With feet at 2 and 8 and heights 3 and 1 the point is 2 + 6 * 3 / 4 = 6.5. In the slanted case
// the feet are (1000, 600) and (3000, 1800), the heights again 3 to 1, which gives (2500, 1500).
TEST(ReflectionPoint, DividesTheFeetByTheHeights) {
    const struct {
        segment<double, 2> s;
        point2d<double> p1, p2;
        bool on_segment;
        point2d<double> r;
    } cases[] = {
        {make_segment(0., 0., 10., 0.), {2, 3}, {8, 1}, true, {6.5, 0}},
        {make_segment(0., 0., 5., 0.), {2, 3}, {8, 1}, false, {6.5, 0}},
        {make_segment(0., 0., 10., 0.), {2, 3}, {2, 1}, true, {2, 0}},    // over one foot
        {make_segment(0., 0., 10., 0.), {2, 3}, {8, -1}, false, {9, 9}},  // on both sides
        {make_segment(0., 0., 10., 0.), {2, 3}, {8, 0}, false, {9, 9}},
        {make_segment(0., 0., 5000., 3000.), {100, 2100}, {2700, 2300}, true, {2500, 1500}},
    };
    for (const auto& [s, p1, p2, on_segment, expected] : cases) {
        // False has two meanings: past the end of the segment r is still written, but with the
        // points on opposite sides, or one on the line, it keeps this 9, 9.
        point2d<double> r{9, 9};
        EXPECT_EQ(reflection_point_on_segment(s, p1, p2, r), on_segment) << s << p1 << p2;
        EXPECT_THAT(numbers(r), are(numbers(expected), 1e-9)) << s << p1 << p2;
    }
}

}  // namespace
}  // namespace Kyexgeo
