/*
 * Checks the yes-or-no intersection tests, from segments and lines through closed shapes and rays
 * to curves. Most cases sit at a boundary: a touch, an overlap along one line, a figure shrunk to
 * a point, or one shape inside the other. Many plane cases are repeated at a fixed height so that
 * the versions for space must give the same answer. How much slack is allowed differs between
 * functions, and several cases pin that down.
 */
#include <random>

#include "tests/exgeo/numbers.h"

namespace Kyexgeo {
namespace {

const double nan = std::numeric_limits<double>::quiet_NaN();

// ---- Segments and lines ---------------------------------------------------------------------------------------------

TEST(Segments, TouchCrossOrMiss) {
    // meet asks for a shared point, cross for a single one where the directions differ. straddle
    // looks at sides of the lines and not at extent: (0, 0)-(1, 1) and (2, 2)-(3, 3) lie on one
    // line and straddle without meeting. With NaN no comparison can show that both ends are on one
    // side, so straddle stays true while meet is false.
    const struct {
        segment<double, 2> a, b;
        bool meet, cross, straddle;
        point2d<double> at;
    } cases[] = {
        {make_segment(0., 0., 2., 0.), make_segment(1., -1., 1., 1.), true, true, true, {1, 0}},
        {make_segment(0., 0., 1., 0.), make_segment(1., 0., 2., 1.), true, true, true, {1, 0}},
        {make_segment(0., 0., 2., 0.), make_segment(1., 0., 3., 0.), true, false, true, {}},
        {make_segment(0., 0., 2., 2.), make_segment(1., 0., 3., 2.), false, false, false, {}},
        {make_segment(0., 0., 1., 1.), make_segment(2., 2., 3., 3.), false, false, true, {}},
        {make_segment(1., 0., 1., 0.), make_segment(0., 0., 2., 0.), true, false, true, {}},
        {make_segment(0., 0., 1., 0.), make_segment(0., nan, 1., nan), false, false, true, {}},
    };
    for (const auto& [a, b, meet, cross, straddle, at] : cases) {
        EXPECT_EQ(segments_intersect(a, b), meet) << a << b;
        EXPECT_EQ(segments_straddle(a, b), straddle) << a << b;
        // The start value shows that the output is left untouched on a false result, also for
        // segments that overlap and so have no single crossing point.
        point2d<double> p{7, 7};
        EXPECT_EQ(segments_intersect_with_point(a, b, p), cross) << a << b;
        EXPECT_EQ(p, cross ? at : make_point(7., 7.)) << a << b;
    }
}

TEST(Segments, CrossAtAPointThatMayMissAnEndByTheTolerance) {
    // The second segment starts about 1.4e-12 beside the line y = x. The form that computes a
    // point accepts this, the plain yes-or-no form does not, so the two can disagree.
    const auto a = make_segment(0., 0., 2., 2.), just_beside = make_segment(1 + 1e-12, 1 - 1e-12, 2., 0.);
    double x = 0, y = 0;
    EXPECT_TRUE(segments_intersect_with_point(a, just_beside, x, y));
    EXPECT_NEAR(x, 1, 1e-11);
    EXPECT_FALSE(segments_intersect(a, just_beside));
}

TEST(Segments, InSpaceMeetWithinTheGivenDistance) {
    const auto a = make_segment(0., 0., 0., 2., 0., 0.);
    const auto above = [](double z) { return make_segment(1., -1., z, 1., 1., z); };
    // A bound of 0 still leaves room for rounding.
    EXPECT_TRUE(segments_intersect(a, above(0), 0));
    EXPECT_TRUE(segments_intersect(a, above(0), 1));
    EXPECT_TRUE(segments_intersect(a, above(3e-6), 0));  // the bound is on the square
    // At height 0.5 the squared distance is 0.25, so 0.2 is too small and 0.25 itself is just
    // enough.
    EXPECT_FALSE(segments_intersect(a, above(0.5), 0.2));
    EXPECT_TRUE(segments_intersect(a, above(0.5), 0.25));

    // In four dimensions the bound is on the distance itself, unlike the form for three. The
    // segments are 0.5 apart: 0.5 accepts and 0.4 refuses, although the square, 0.25, would be
    // below both.
    segment<double, 4> b, c;
    b[1][0] = 2;
    c = make_segment(pointnd<double, 4>{{1, -1, 0, 0.5}}, pointnd<double, 4>{{1, 1, 0, 0.5}});
    EXPECT_TRUE(segments_intersect(b, c, 0.5) && lines_intersect(make_line(b), make_line(c), 2));
    EXPECT_FALSE(segments_intersect(b, c, 0.4) || lines_intersect(make_line(b), make_line(c), 0.4));
}

TEST(Segments, ParallelToTheAxes) {
    // The vertical segment goes first. Its ends may come in either order, here from top to bottom.
    EXPECT_TRUE(vertical_horizontal_segments_intersect(make_segment(1., 2., 1., 0.), make_segment(0., 1., 2., 1.)));
    EXPECT_FALSE(vertical_horizontal_segments_intersect(make_segment(1., 2., 1., 0.), make_segment(0., 3., 2., 3.)));
    const auto a = make_segment(0., 2., 0., 0.);
    EXPECT_TRUE(vertical_segments_overlap(a, make_segment(0., 1., 0., 5.)));
    EXPECT_TRUE(vertical_segments_overlap(a, make_segment(0., -1., 0., 3.)));
    EXPECT_FALSE(vertical_segments_overlap(a, make_segment(0., 3., 0., 5.)));
    // The x values are compared without a tolerance, so a shift of 1e-12 already puts the segments
    // on different lines.
    EXPECT_FALSE(vertical_segments_overlap(a, make_segment(1e-12, 1., 1e-12, 5.)));
    EXPECT_TRUE(horizontal_segments_overlap(make_segment(0., 1., 2., 1.), make_segment(5., 1., -5., 1.)));
}

TEST(Lines, CrossUnlessTheyAreParallelUpToRounding) {
    EXPECT_TRUE(lines_intersect(0., 0., 1., 0., 5., 3., 5., 4.));
    // A line meets itself, although its directions are parallel.
    EXPECT_TRUE(lines_intersect(0., 0., 1., 0., 5., 0., 9., 0.));
    EXPECT_FALSE(lines_intersect(0., 0., 1., 0., 5., 3., 7., 3.));
    // In decimals the second direction, (140.4, 1022.4), is exactly twice the first. In doubles
    // the subtraction 1032.4 - 10 may leave a tiny difference, which must not be taken for a
    // distant crossing.
    EXPECT_FALSE(lines_intersect(0., 0., 70.2, 511.2, 0., 10., 140.4, 1032.4));
    EXPECT_NEAR(distance_between_lines(0., 0., 70.2, 511.2, 0., 10., 140.4, 1032.4), 1.36, 0.01);
}

// ---- Segments and lines against shapes ------------------------------------------------------------------------------

TEST(SegmentAndRectangle, MeetAlsoWhenOneIsFlat) {
    const auto box = make_rectangle(0., 0., 10., 10.);
    // The segment from (-3, 2) to (2, -3) has x and y ranges that overlap those of the box but
    // passes beyond the corner (0, 0), so comparing ranges alone would be wrong.
    const struct {
        segment<double, 2> s;
        bool meet;
    } cases[] = {
        {make_segment(-5., 5., 15., 5.), true},  {make_segment(2., 2., 3., 3.), true},
        {make_segment(5., 5., 5., 5.), true},    {make_segment(-2., 2., 2., -2.), true},  // touches a corner
        {make_segment(-3., 2., 2., -3.), false}, {make_segment(11., 0., 11., 10.), false},
        {make_segment(3., 10., 20., 10.), true},
    };
    for (const auto& [s, meet] : cases) {
        EXPECT_EQ(segment_rectangle_intersect(s, box), meet) << s;
        EXPECT_EQ(segment_rectangle_intersect(reverse_segment(s), box), meet) << s;
        EXPECT_EQ(segment_quadrilateral_intersect(s, make_quadrilateral(box)), meet) << s;
        // At height 1 the segment is halfway up a box from 0 to 2, so only x and y decide.
        const auto standing = make_segment(make_point(s[0], 1), make_point(s[1], 1));
        EXPECT_EQ(segment_box_intersect(standing, make_box(0., 0., 0., 10., 10., 2.)), meet) << s;
    }
    // The rectangle is the single point (2, 2), which lies on the segment.
    EXPECT_TRUE(segment_rectangle_intersect(make_segment(0., 0., 5., 5.), make_rectangle(2., 2., 2., 2.)));
    EXPECT_FALSE(segment_box_intersect(make_segment(-3., 2., 0., 2., -3., 2.), make_box(0., 0., 0., 10., 10., 2.)));
}

TEST(SegmentAndCircle, MeetOnlyOnTheSegment) {
    const auto c = make_circle(0., 0., 1.);
    const auto s = make_sphere(0., 0., 0., 1.);
    // The last segment is a point inside the circle. Its line has no direction, and still counts
    // as meeting the circle.
    const struct {
        segment<double, 2> s;
        bool on_segment, on_line;
    } cases[] = {
        {make_segment(-2., 0., 2., 0.), true, true},
        {make_segment(2., 0., 3., 0.), false, true},  // points at the centre and stops short
        {make_segment(-2., 1., 2., 1.), true, true},
        {make_segment(-2., 1.1, 2., 1.1), false, false},
        {make_segment(0.5, 0., 0.5, 0.), true, true},
    };
    for (const auto& [g, on_segment, on_line] : cases) {
        const auto raised = make_segment(make_point(g[0], 0), make_point(g[1], 0));
        EXPECT_EQ(segment_circle_intersect(g, c), on_segment) << g;
        EXPECT_EQ(segment_sphere_intersect(raised, s), on_segment) << g;
        EXPECT_EQ(line_circle_intersect(make_line(g), c), on_line) << g;
        EXPECT_EQ(line_sphere_intersect(make_line(raised), s), on_line) << g;
    }
    // Far from the origin the square of a coordinate has no digits left for a radius.
    EXPECT_FALSE(line_circle_intersect(make_line(4e6, 3e6, 4e6 + 9, 3e6), make_circle(4e6, 3e6 + 1.001, 1.)));
    // Squares of these coordinates add up to about 2.5e13, where doubles are about 0.004 apart.
    // The squares of 1.001 and 1 differ by only 0.002, so the test has to work relative to the
    // centre.
    EXPECT_TRUE(line_circle_intersect(make_line(4e6, 3e6, 4e6 + 9, 3e6), make_circle(4e6, 3e6 + 0.999, 1.)));
}

TEST(SegmentAndLine, MeetInThePlaneBySidesAndInSpaceByDistance) {
    const auto axis = make_line(0., 0., 1., 0.);
    // One end lies on the line, which is enough.
    EXPECT_TRUE(segment_line_intersect(make_segment(5., 0., 6., 1.), axis));
    EXPECT_FALSE(segment_line_intersect(make_segment(5., 1., 6., 2.), axis));
    const auto x = make_line(0., 0., 0., 1., 0., 0.);
    EXPECT_TRUE(segment_line_intersect(make_segment(5., 1., 0., 5., -1., 0.), x, 0));  // at a right angle
    // The segment passes over the line at height 1, beyond the bound of 0.5.
    EXPECT_FALSE(segment_line_intersect(make_segment(5., 1., 1., 5., -1., 1.), x, 0.5));
    EXPECT_TRUE(line_triangle_intersect(axis, make_triangle(5., 0., 6., 1., 7., 1.)));
    EXPECT_FALSE(line_quadrilateral_intersect(axis, make_quadrilateral(5., 1., 9., 4.)));
}

TEST(SegmentAndPlane, MeetWithinTheTolerance) {
    // The corners run counterclockwise seen from above, so the normal points to positive z.
    const plane<double, 3> floor = make_plane(0., 0., 0., 1., 0., 0., 0., 1., 0.);
    EXPECT_TRUE(segment_plane_intersect(make_segment(0., 0., -1., 5., 5., 1.), floor));
    // The segment starts just above the plane and rises, so it never crosses. The tolerance on its
    // lower end makes it count.
    EXPECT_TRUE(segment_plane_intersect(make_segment(0., 0., 1e-12, 5., 5., 1.), floor));
    EXPECT_FALSE(segment_plane_intersect(make_segment(0., 0., 0.5, 5., 5., 1.), floor));
    // The directions of the normals are compared, not the places of the planes. Swapping two
    // corners, as in the next check, turns the normal round.
    EXPECT_TRUE(plane_normals_agree(floor, make_plane(0., 0., 9., 1., 0., 9., 0., 1., 9.)));
    EXPECT_FALSE(plane_normals_agree(floor, make_plane(0., 0., 9., 0., 1., 9., 1., 0., 9.)));
    // The answer is false once the whole sphere is past the plane on the side of the normal. At z
    // = 1 it still touches, at z = 2 there is a gap of 1.
    for (const auto& [z, expected] : {std::pair{-100., true}, {1., true}, {2., false}})
        EXPECT_EQ(sphere_not_in_front_of_plane(floor, make_sphere(0., 0., z, 1.)), expected) << z;
}

// ---- Two shapes -----------------------------------------------------------------------------------------------------

TEST(Triangles, MeetAlsoAsAStarOrOneInTheOther) {
    const auto t = make_triangle(0., 0., 4., 0., 2., 4.);
    // No corner of either lies in the other, so this needs the test of edges. The next case has no
    // crossing edges and needs the test of corners.
    EXPECT_TRUE(triangles_intersect(t, make_triangle(0., 3., 4., 3., 2., -1.)));
    EXPECT_TRUE(triangles_intersect(t, make_triangle(2., 1., 2.1, 1., 2., 1.1)));
    // A gap of 5e-12 falls within the tolerance.
    EXPECT_TRUE(triangles_intersect(t, make_triangle(4. + 5e-12, 0., 5., 0., 5., 1.)));
    EXPECT_FALSE(triangles_intersect(t, make_triangle(4.1, 0., 5., 0., 5., 1.)));
    EXPECT_TRUE(triangle_rectangle_intersect(t, make_rectangle(1.9, 1., 2.1, 1.1)));
    EXPECT_TRUE(triangle_rectangle_intersect(t, make_rectangle(-9., -9., 9., 9.)));
    // The rectangle is inside the x and y ranges of the triangle but left of its side y = 2x,
    // which reaches y = 3 at x = 1.5.
    EXPECT_FALSE(triangle_rectangle_intersect(t, make_rectangle(0., 3., 0.5, 4.)));
}

TEST(RoundShapes, MeetWhenTheyTouch) {
    EXPECT_TRUE(circles_intersect(make_circle(0., 0., 1.), make_circle(2., 0., 1.)));
    EXPECT_FALSE(circles_intersect(make_circle(0., 0., 1.), make_circle(2.0000001, 0., 1.)));
    EXPECT_TRUE(spheres_intersect(make_sphere(0., 0., 0., 5.), make_sphere(1., 0., 0., 1.)));
    EXPECT_TRUE(rectangle_circle_intersect(make_rectangle(2., 2., 0., 0.), make_circle(3., 1., 1.)));
    // The nearest corner, (2, 2), is sqrt(2) away, although the circle reaches x = 2 and y = 2.
    EXPECT_FALSE(rectangle_circle_intersect(make_rectangle(2., 2., 0., 0.), make_circle(3., 3., 1.)));
    // The nearest point is on the short edge near (10.95, 0.95), about 1.485 away, so a radius of
    // 1.4 misses and 1.5 meets.
    EXPECT_FALSE(triangle_circle_intersect(make_triangle(0., 0., 10., 0., 11., 1.), make_circle(12., -0.1, 1.4)));
    EXPECT_TRUE(triangle_circle_intersect(make_triangle(0., 0., 10., 0., 11., 1.), make_circle(12., -0.1, 1.5)));
    EXPECT_TRUE(box_sphere_intersect(make_box(0., 0., 0., 1., 1., 1.), make_sphere(2., 0.5, 0.5, 1 - 1e-12)));
}

TEST(Overlap, WantsTheMinimumFirstWhereContainmentDoesNot) {
    // Sharing the corner (1, 1) is enough.
    EXPECT_TRUE(rectangles_intersect(0., 0., 1., 1., 1., 1., 2., 2.));
    // The second rectangle lies inside the first, but with the maximum given first the ranges are
    // empty and no overlap is found. Callers have to order the corners.
    EXPECT_FALSE(rectangles_intersect(10., 10., 0., 0., 2., 2., 3., 3.));
    EXPECT_TRUE(boxes_intersect(0., 0., 0., 1., 1., 1., 1., 1., 1., 2., 2., 2.));
    EXPECT_FALSE(boxes_intersect(0., 0., 0., 1., 1., 1., 0., 0., 1.1, 2., 2., 2.));

    // Containment accepts the minimum or the maximum first, but not a corner that mixes the two,
    // as in mixed.
    const auto box = make_rectangle(10., 10., 0., 0.), mixed = make_rectangle(0., 10., 10., 0.);
    const auto inner = make_triangle(0., 0., 10., 0., 5., 5.);
    EXPECT_TRUE(triangle_within_rectangle(inner, box));
    EXPECT_FALSE(triangle_within_rectangle(inner, mixed));
    EXPECT_FALSE(triangle_within_rectangle(make_triangle(0., 0., 10., 0., 5., 10.1), box));
    // With no corners there is none that could lie outside, so an empty polygon is within even
    // this rectangle.
    EXPECT_TRUE(polygon_within_rectangle(polygon<double, 2>(0), mixed));
    EXPECT_TRUE(circle_within_rectangle(5., 5., -5., 0., 0., 10., 10.));
    EXPECT_FALSE(circle_within_rectangle(5., 5., 5.1, 0., 0., 10., 10.));
    EXPECT_TRUE(box_within_box(0., 0., 0., 1., 1., 1., 2., 2., 2., -1., -1., -1.));
    // The sphere reaches z = 10 and the box ends at 9. In x and y it touches the walls, which
    // would be allowed.
    EXPECT_FALSE(sphere_within_box(5., 5., 5., 5., 0., 0., 0., 10., 10., 9.));
    // The inner circle touches the outer at (2, 0), as 1 + 1 = 2. Moved by 0.1 it sticks out.
    EXPECT_TRUE(circle_within_circle(make_circle(1., 0., 1.), make_circle(0., 0., 2.)));
    EXPECT_FALSE(circle_within_circle(make_circle(1.1, 0., 1.), make_circle(0., 0., 2.)));
}

TEST(SegmentTangentToCircle, TouchesBetweenItsEnds) {
    const auto c = make_circle(0., 0., 1.);
    EXPECT_TRUE(segment_tangent_to_circle(make_segment(-1., 1., 6., 1.), c));
    // The line of this segment is tangent at (0, 1), but that point is not between the ends.
    EXPECT_FALSE(segment_tangent_to_circle(make_segment(5., 1., 6., 1.), c));
    // Both ends lie on the circle, yet the segment is a chord through the centre and not a
    // tangent.
    EXPECT_FALSE(segment_tangent_to_circle(make_segment(-1., 0., 1., 0.), c));
}

// ---- Rays -----------------------------------------------------------------------------------------------------------

TEST(Ray, MeetsARay) {
    const auto a = make_ray(0., 0., 3., 4.);
    // The first ray meets a at (6, 8), two directions from its origin. The third is on a line that
    // crosses that of a at (-6, -8), behind the origin of a. The fifth shares the line of a but
    // leads away from it.
    const struct {
        ray<double, 2> b;
        bool meet;
    } cases[] = {
        {make_ray(6., 0., 0., 1.), true},      {make_ray(6., 0., 0., -1.), false},
        {make_ray(-6., 0., 0., -1.), false},   {make_ray(9., 12., 9., 12.), true},  // along one line, up to rounding
        {make_ray(-3., -4., -3., -4.), false}, {make_ray(0., 1., 3., 4.), false},
    };
    for (const auto& [b, meet] : cases) {
        EXPECT_EQ(rays_intersect(a, b), meet) << b;
        const auto raised = [](const ray<double, 2>& r) {
            return make_ray(make_point(r.origin, 1), make_vector(r.direction, 0));
        };
        EXPECT_EQ(rays_intersect(raised(a), raised(b)), meet) << b;
    }
    // Seen from above the rays cross at (1, 0), but the second passes at height 1.
    EXPECT_FALSE(rays_intersect(make_ray(0., 0., 0., 1., 0., 0.), make_ray(1., -1., 1., 0., 1., 0.)));
}

TEST(Ray, MeetsASegment) {
    const auto r = make_ray(0., 0., 1., 0.);
    // A crossing of the lines is not enough: x = -1 lies behind the origin. Segments along the ray
    // count when some part of them is ahead, so one from -1 to 2 meets it and one from -5 to -3
    // does not.
    const struct {
        segment<double, 2> s;
        bool meet;
    } cases[] = {
        {make_segment(1., -1., 1., 1.), true}, {make_segment(-1., -1., -1., 1.), false},
        {make_segment(0., -1., 2., 1.), true}, {make_segment(-1., 0., 2., 0.), true},
        {make_segment(3., 0., 5., 0.), true},  {make_segment(-5., 0., -3., 0.), false},
        {make_segment(1., 1., 1., 0.), true},  {make_segment(1., 1., 2., 1.), false},
    };
    for (const auto& [s, meet] : cases) {
        EXPECT_EQ(ray_segment_intersect(r, s), meet) << s;
        const auto raised = make_segment(make_point(s[0], 2), make_point(s[1], 2));
        EXPECT_EQ(ray_segment_intersect(make_ray(0., 0., 2., 1., 0., 0.), raised), meet) << s;
    }
    // At a right angle, where the segment's shadow on the ray is a point but for rounding.
    EXPECT_TRUE(ray_segment_intersect(make_ray(2., 1., 3., 4., 0., 1.), make_segment(27., 1., -12., 17., 1., 28.)));
}

// Every ray from outside towards a point of the shape meets it, and none that leads away.
TEST(Ray, MeetsWhatLiesAhead) {
    std::mt19937 random(3);
    std::uniform_real_distribution<double> part(0.01, 0.99), turn(0, 6.28);
    const auto box = make_rectangle(1., 1., 4., 3.);
    const auto t = make_triangle(1., 1., 4., 1., 1., 3.);
    const auto solid = make_box(1., 1., 0., 4., 3., 2.);
    const auto face = make_triangle(1., 1., 1., 4., 1., 1., 1., 3., 1.);
    for (int i = 0; i < 1000; ++i) {
        // Scaling v by 1 - u keeps u + v below 1, so the target stays inside the triangle: with u
        // = 0.6, v is below 0.4. The box has this triangle as one half and contains the target as
        // well.
        const double u = part(random), v = part(random) * (1 - u), angle = turn(random);
        const point2d<double> target = t[0] + u * (t[1] - t[0]) + v * (t[2] - t[0]);
        // The start is 10 away from the target. The longest stretch within the box is sqrt(13),
        // about 3.6, so the start is outside at whatever angle.
        const point2d<double> origin = target + vector2d<double>{10 * std::cos(angle), 10 * std::sin(angle)};
        // With -1 the ray keeps its line, which still runs through the shape. Only the direction
        // can make the answer false.
        for (const double ahead : {1., -1.}) {
            const auto r = make_ray(origin, (target - origin) * ahead);
            ASSERT_EQ(ray_rectangle_intersect(r, box), ahead > 0) << r;
            ASSERT_EQ(ray_triangle_intersect(r, t), ahead > 0) << r;
            ASSERT_EQ(ray_quadrilateral_intersect(r, make_quadrilateral(box)), ahead > 0) << r;
            ASSERT_EQ(ray_polygon_intersect(r, make_polygon(t)), ahead > 0) << r;
            ASSERT_EQ(ray_circle_intersect(r, make_circle(target, 0.1)), ahead > 0) << r;
            // The ray comes down from height 9 to height 1, which is the middle of the solid and
            // the plane of the face.
            const point3d<double> above = make_point(origin, 9), aim = make_point(target, 1);
            const auto down = make_ray(above, (aim - above) * ahead);
            ASSERT_EQ(ray_box_intersect(down, solid), ahead > 0) << down;
            ASSERT_EQ(ray_triangle_intersect(down, face), ahead > 0) << down;
            ASSERT_EQ(ray_sphere_intersect(down, make_sphere(aim, 0.1)), ahead > 0) << down;
        }
    }
}

TEST(Ray, AtTheEdgesOfShapes) {
    const auto unit = make_triangle(0., 0., 0., 1., 0., 0., 0., 1., 0.);
    // The ray goes through a corner, which counts as a hit.
    EXPECT_TRUE(ray_triangle_intersect(make_ray(1., 0., 1., 0., 0., -1.), unit));
    // The edge opposite the origin is x + y = 1, and 0.6 + 0.6 = 1.2 is beyond it.
    EXPECT_FALSE(ray_triangle_intersect(make_ray(0.6, 0.6, 1., 0., 0., -1.), unit));
    // In the plane the ray would run through the triangle, but a parallel ray is refused without
    // looking at that.
    EXPECT_FALSE(ray_triangle_intersect(make_ray(-1., 0.2, 0., 1., 0., 0.), unit));  // along the plane
    const auto c = make_circle(0., 0., 1.);
    // The start is on the circle and counts, although the ray leads straight away.
    EXPECT_TRUE(ray_circle_intersect(make_ray(1., 0., 1., 0.), c));
    // The ray touches the circle at (0, 1).
    EXPECT_TRUE(ray_circle_intersect(make_ray(2., 1., -1., 0.), c));
    EXPECT_FALSE(ray_circle_intersect(make_ray(2., 0., 1., 0.), c));
    // The maximum corner is given first and still works here.
    const auto b = make_box(1., 1., 1., 0., 0., 0.);
    // The ray runs along an upright edge of the box, which belongs to it.
    EXPECT_TRUE(ray_box_intersect(make_ray(1., 1., -5., 0., 0., 1.), b));
    EXPECT_FALSE(ray_box_intersect(make_ray(1.1, 1., -5., 0., 0., 1.), b));
    // Starting inside the box does not help a ray with a zero direction.
    EXPECT_FALSE(ray_box_intersect(make_ray(0.5, 0.5, 0.5, 0., 0., 0.), b));  // no direction
    EXPECT_FALSE(ray_polygon_intersect(make_ray(0., 0., 1., 0.), make_polygon(std::vector<point2d<double>>(2))));
}

// ---- Curves ---------------------------------------------------------------------------------------------------------

TEST(Curve, MeetsAShapeWhenAChordDoes) {
    // The number passed with a curve is how many points are taken on it, ends included, and
    // neighbours are joined by chords. The answer is about those chords and not the curve itself.
    const quadratic_bezier<double, 2> arch{{{{0, 0}, {1, 2}, {2, 0}}}};  // its top is (1, 1)
    const auto s = make_segment(0., 0.9, 2., 0.9);
    // Two points leave the single chord from (0, 0) to (2, 0), far below the segment.
    EXPECT_FALSE(segment_bezier_intersect(s, arch, 2));
    // The height at parameter t is 4t(1 - t). With four points the highest are at t = 1/3 and 2/3,
    // at 0.889, just below 0.9. With three the top is hit, and with six t = 0.4 already gives
    // 0.96.
    for (std::size_t n = 3; n < 20; ++n) EXPECT_EQ(segment_bezier_intersect(s, arch, n), n != 4) << n;
    // Fewer than two points make no chord, so nothing is met even by a rectangle that covers the
    // curve.
    for (std::size_t n : {0, 1}) EXPECT_FALSE(rectangle_bezier_intersect(make_rectangle(-9., -9., 9., 9.), arch, n));
    EXPECT_TRUE(rectangle_bezier_intersect(make_rectangle(-9., -9., 9., 9.), arch, 2));
    // The top is 0.5 below the centre, so a radius of 0.51 reaches it and 0.49 does not, however
    // fine the chords.
    EXPECT_TRUE(circle_bezier_intersect(make_circle(1., 1.5, 0.51), arch, 3));
    EXPECT_FALSE(circle_bezier_intersect(make_circle(1., 1.5, 0.49), arch, 101));

    // Evenly spaced control points on the x axis give a straight curve from 0 to 3 at even speed,
    // so four points fall on 0, 1, 2 and 3.
    const cubic_bezier<double, 3> straight{{{{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0}}}};
    // The line crosses at x = 1.5, between two of the points, so the chords themselves have to be
    // tested.
    EXPECT_TRUE(line_bezier_intersect(make_line(1.5, 1., 0., 1.5, 2., 0.), straight, 4));
    EXPECT_FALSE(line_bezier_intersect(make_line(1.5, 1., 1., 1.5, 2., 1.), straight, 4));
    // The sphere begins at x = 4, past the end of the curve at 3. The one in the next check begins
    // at 2.5.
    EXPECT_FALSE(sphere_bezier_intersect(make_sphere(5., 0., 0., 1.), straight, 4));
    EXPECT_TRUE(sphere_bezier_intersect(make_sphere(3.5, 0., 0., 1.), straight, 4));
}

}  // namespace
}  // namespace Kyexgeo
