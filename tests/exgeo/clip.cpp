/*
 * Checks clipping of polygons, segments, rectangles and boxes against rectangles and other convex
 * figures. Polygons are cut by one edge after another, and a plain version of these passes serves
 * as the reference for random outlines. Segments report by a bool whether something is left. What
 * counts as inside on the border, and what the output holds after a refusal, differ from function
 * to function.
 */
#include <bit>
#include <random>

#include "tests/exgeo/numbers.h"

namespace Kyexgeo {
namespace {

const double nan = std::numeric_limits<double>::quiet_NaN(), inf = HUGE_VAL;
const rectangle<double> window = make_rectangle(0., 0., 10., 10.);

polygon<double, 2> outline(std::initializer_list<point2d<double>> points) {
    return make_polygon(std::vector<point2d<double>>(points));
}
// Starts from an empty polygon because the clipper leaves its output alone for inputs of fewer
// than three points.
polygon<double, 2> clipped(const rectangle<double>& r, const polygon<double, 2>& p) {
    polygon<double, 2> out(0);
    clip_polygon_to_rectangle(r, p, out);
    return out;
}

TEST(ClipPolygon, KeepsThePartInsideTheRectangle) {
    // Results are compared as lists, so the starting vertex matters as well. In the triangle (5,
    // 5), (15, 5), (5, 15) the long side x + y = 20 meets the window just at (10, 10), which
    // leaves a square.
    const struct {
        polygon<double, 2> p;
        std::vector<double> part;
    } cases[] = {
        {outline({{1, 1}, {9, 1}, {5, 9}}), {1, 1, 9, 1, 5, 9}},
        {outline({{11, 1}, {19, 1}, {15, 9}}), {}},
        {outline({{5, 0}, {8, 5}, {2, 5}}), {5, 0, 5, 0, 8, 5, 2, 5}},  // a corner on the border counts as outside
        {outline({{0, 0}, {10, 0}, {10, 10}, {0, 10}}), {0, 10, 0, 0, 10, 0, 10, 10}},
        {outline({{0, 0}, {0, 10}, {10, 10}, {10, 0}}), {0, 10, 10, 10, 10, 0, 0, 0}},
        {outline({{-5, -5}, {15, -5}, {15, 15}, {-5, 15}}), {0, 10, 0, 0, 10, 0, 10, 10}},
        {outline({{5, 5}, {15, 5}, {5, 15}}), {5, 10, 5, 5, 10, 5, 10, 10}},
        {outline({{-1, 2}, {11, 2}, {11, 8}, {-1, 8}, {-1, 6}, {9, 6}, {9, 4}, {-1, 4}}),
         {0, 2, 10, 2, 10, 8, 0, 8, 0, 6, 9, 6, 9, 4, 0, 4}},
    };
    for (const auto& [p, part] : cases) EXPECT_THAT(numbers(clipped(window, p)), exactly(part));
}

TEST(ClipPolygon, TakesTheCornersInEitherOrderButNotMixed) {
    const auto large = outline({{-5, -5}, {15, -5}, {15, 15}, {-5, 15}});
    EXPECT_THAT(numbers(clipped(make_rectangle(10., 10., 0., 0.), large)), exactly({10, 10, 0, 10, 0, 0, 10, 0}));
    const auto small = outline({{1, 1}, {9, 1}, {5, 9}});
    // Mixed corners or a width of 0 leave no point inside all four edges, so even the polygon
    // around the whole window comes out empty.
    for (const auto& r : {make_rectangle(10., 0., 0., 10.), make_rectangle(5., 0., 5., 10.)}) {
        EXPECT_EQ(clipped(r, large).size(), 0U) << r;
        EXPECT_EQ(clipped(r, small).size(), 0U) << r;
    }
}

TEST(ClipPolygon, LeavesTheOutputAloneUnder3PointsAndMayWriteOverItsInput) {
    polygon<double, 2> p = outline({{1, 1}, {2, 2}});
    clip_polygon_to_rectangle(window, outline({{5, 5}, {6, 6}}), p);
    EXPECT_THAT(numbers(p), exactly({1, 1, 2, 2}));
    p = outline({{5, 5}, {15, 5}, {5, 15}});
    // Input and output are one object, so no point may be overwritten while it is still to be
    // read.
    clip_polygon_to_rectangle(window, p, p);
    EXPECT_THAT(numbers(p), exactly({5, 10, 5, 5, 10, 5, 10, 10}));
    p = outline({{1, 1}, {9, 1}, {5, 9}});
    clip_polygon_to_rectangle(window, p, p);
    EXPECT_THAT(numbers(p), exactly({1, 1, 9, 1, 5, 9}));
}

// All four passes over every point, one after the other.
std::vector<point2d<double>> clipped_plainly(const rectangle<double>& r, const polygon<double, 2>& p) {
    std::vector<point2d<double>> in(p.begin(), p.end()), out;
    for (std::size_t i = 0; i < 4; ++i) {
        const segment<double, 2> edge = rectangle_edge(r, i);
        // After a swap, out still holds the points of the pass before, so clip_to_edge must
        // replace them and not append.
        polygon_clipper().clip_to_edge(implicit_line(edge[1], edge[0]), in, out);
        std::swap(in, out);
    }
    return in;
}

std::vector<std::uint64_t> bits(const std::vector<double>& numbers) {
    std::vector<std::uint64_t> r;
    // As bits, equal NaNs compare equal and 0 differs from -0, neither of which comparing doubles
    // would give.
    for (double x : numbers) r.push_back(std::bit_cast<std::uint64_t>(x));
    return r;
}

TEST(ClipPolygon, GivesToTheBitWhatFourPassesGive) {
    std::mt19937 random(4);
    for (int i = 0; i < 20000; ++i) {
        // Reaches 3 to 9 below the window and 3 to 7 above it, so outlines of 3 to 14 points cross
        // its sides in many ways.
        std::uniform_real_distribution<double> place(-3 - i % 7, 13 + i % 5);
        std::vector<point2d<double>> points(3 + i % 12);
        for (auto& p : points) {
            p = {place(random), place(random)};
            // Corners on the border, and now and then one that is not finite.
            if (random() % 8 == 0) p.x = random() % 2 ? 0 : 10;
            if (random() % 500 == 0) p.y = random() % 2 ? nan : inf;
        }
        const auto p = make_polygon(points);
        const auto r = i % 3 ? window : make_rectangle(10., 10., 0., 0.);
        ASSERT_EQ(bits(numbers(clipped(r, p))), bits(numbers(clipped_plainly(r, p)))) << i;
    }
}

TEST(ClipPolygon, ToAnyConvexRegion) {
    polygon_clipper clipper;
    std::vector<point2d<double>> out;
    const std::vector<point2d<double>> square{{0, 0}, {4, 0}, {4, 4}, {0, 4}};
    // The inside lies to the right of an edge's direction: from (4, 0) to (0, 0) it is the side
    // above. Together with the other two edges this bounds the triangle (0, 0), (4, 0), (0, 4).
    clipper.add_edge({4, 0}, {0, 0});
    clipper.add_edge({0, 4}, {4, 0});
    clipper.clip(square.begin(), square.end(), std::back_inserter(out));
    EXPECT_TRUE(out.empty());  // two edges bound nothing
    clipper.add_edge({0, 0}, {0, 4});
    clipper.clip(square.begin(), square.end(), std::back_inserter(out));
    EXPECT_THAT(numbers(out), are({0, 4, 0, 0, 4, 0}));
    const implicit_line flat({0, 0}, {1, 0});
    EXPECT_THAT(numbers(flat.intersection({3, 1}, {5, 1})), exactly({3, 1}));
}

TEST(ClipSegment, ToARectangle) {
    // The part is meaningful when left is true. The segment from (-2, 9) to (2, 13) is first cut
    // to start at (0, 11), then given up as above the window, and out keeps it half cut. Touching
    // a corner, as at (0, 10), gives a segment without length.
    const struct {
        segment<double, 2> s;
        bool left;
        std::vector<double> part;
    } cases[] = {
        {make_segment(2., 2., 3., 3.), true, {2, 2, 3, 3}},
        {make_segment(-5., 5., 15., 5.), true, {0, 5, 10, 5}},
        {make_segment(5., 15., 5., -5.), true, {5, 10, 5, 0}},
        {make_segment(-5., -5., 15., 15.), true, {0, 0, 10, 10}},
        {make_segment(-3., -3., -1., 20.), false, {-3, -3, -1, 20}},
        {make_segment(-2., 9., 2., 13.), false, {0, 11, 2, 13}},
        {make_segment(-1., 9., 2., 12.), true, {0, 10, 0, 10}},
        {make_segment(-1., 5., 0., 5.), true, {0, 5, 0, 5}},
    };
    for (const auto& [s, left, part] : cases) {
        segment<double, 2> out;
        EXPECT_EQ(clip_segment_to_rectangle(s, window, out), left) << s;
        EXPECT_THAT(numbers(out), exactly(part)) << s;
    }
    // Out through a corner that rounding misses on either side.
    segment<double, 2> out;
    EXPECT_TRUE(clip_segment_to_rectangle(make_segment(0., 0.3, 5.4, 2.1), make_rectangle(0., 0., 1.8, 0.9), out));
    EXPECT_THAT(numbers(out), are({0, 0.3, 1.8, 0.9}));
    // These opposite corners share no bits: 5 is 4 + 1 and 10 is 8 + 2. A point on the border has
    // code 0 and so is inside, unlike in polygon clipping.
    EXPECT_EQ(rectangle_region_code(make_point(-1., 11.), window), 5);
    EXPECT_EQ(rectangle_region_code(make_point(11., -1.), window), 10);
    EXPECT_EQ(rectangle_region_code(make_point(10., 0.), window), 0);
}

TEST(ClipSegment, EndsForReversedCornersAndWildCoordinates) {
    const double wild[] = {nan, inf, -inf, 1e308, -1e308, 1e-308, 5, 0};
    const rectangle<double> corners[] = {make_rectangle(10., 10., 0., 0.), make_rectangle(10., 0., 0., 10.), window,
                                         make_rectangle(1e308, nan, -1e308, inf)};
    segment<double, 2> out;
    // These 4 * 8^4 = 16384 calls just have to return, and their results are not looked at. Moving
    // an end to the border again and again could go on for ever if NaN or reversed corners kept it
    // outside.
    for (const auto& r : corners)
        for (double x1 : wild)
            for (double y1 : wild)
                for (double x2 : wild)
                    for (double y2 : wild) clip_segment_to_rectangle(make_segment(x1, y1, x2, y2), r, out);
    EXPECT_FALSE(clip_segment_to_rectangle(make_segment(1., 1., 2., 2.), corners[0], out));
    EXPECT_FALSE(clip_segment_to_rectangle(make_segment(-20., 1., 20., 2.), corners[1], out));
}

TEST(ClipSegment, ToATriangleOrQuadrilateral) {
    const auto t = make_triangle(0., 0., 4., 0., 0., 4.);
    // The part may run against its segment: from (-1, 1) to (5, 1) it starts at (3, 1) and ends at
    // (0, 1).
    const struct {
        segment<double, 2> s;
        std::vector<double> part;
    } cases[] = {
        {make_segment(1., 1., 2., 1.), {1, 1, 2, 1}},  {make_segment(-1., 1., 1., 1.), {0, 1, 1, 1}},
        {make_segment(-1., 1., 5., 1.), {3, 1, 0, 1}}, {make_segment(6., -1., -2., 3.), {4, 0, 0, 2}},
        {make_segment(2., 0., 1., 1.), {2, 0, 1, 1}},  {make_segment(-1., 0., 2., 0.), {0, 0, 2, 0}},
    };
    for (const auto& [s, part] : cases) {
        segment<double, 2> out;
        EXPECT_TRUE(clip_segment_to_triangle(s, t, out)) << s;
        EXPECT_THAT(numbers(out), are(part)) << s;
        EXPECT_TRUE(clip_segment_to_quadrilateral(s, make_quadrilateral(t[0], t[1], make_point(2., 2.), t[2]), out));
        EXPECT_THAT(numbers(out), are(part)) << s;
    }
    segment<double, 2> untouched = cases[0].s;
    EXPECT_FALSE(clip_segment_to_triangle(make_segment(5., 0., 0., 5.), t, untouched));
    EXPECT_THAT(numbers(untouched), exactly({1, 1, 2, 1}));
}

TEST(ClipSegment, ToACircle) {
    const auto c = make_circle(0., 0., 5.);
    segment<double, 2> out;
    EXPECT_TRUE(clip_segment_to_circle(make_segment(-10., 0., 10., 0.), c, out));
    EXPECT_THAT(numbers(out), exactly({-5, 0, 5, 0}));
    EXPECT_TRUE(clip_segment_to_circle(make_segment(0., 0., 10., 0.), c, out));
    EXPECT_THAT(numbers(out), exactly({0, 0, 5, 0}));
    EXPECT_FALSE(clip_segment_to_circle(make_segment(-10., 5., 10., 5.), c, out));  // touches it
    EXPECT_FALSE(clip_segment_to_circle(make_segment(-10., 6., 10., 6.), c, out));
}

TEST(ClipBoxes, KeepsTheOverlap) {
    rectangle<double> r = window;
    EXPECT_FALSE(clip_rectangle_to_rectangle(make_rectangle(0., 0., 1., 1.), make_rectangle(2., 0., 3., 1.), r));
    EXPECT_THAT(numbers(r), exactly({0, 0, 10, 10}));
    // r is input and output at once. The overlap takes the larger lower and the smaller upper
    // bound: x from 2 to 10, y from 1 to 3.
    EXPECT_TRUE(clip_rectangle_to_rectangle(r, make_rectangle(2., 1., 16., 3.), r));
    EXPECT_THAT(numbers(r), exactly({2, 1, 10, 3}));
    double x1, y1, z1, x2, y2, z2;
    // In z the boxes meet at 4 alone, and an overlap without depth still counts.
    EXPECT_TRUE(clip_box_to_box(0., 0., 0., 4., 4., 4., 2., 1., 4., 6., 3., 9., x1, y1, z1, x2, y2, z2));
    EXPECT_THAT((std::vector{x1, y1, z1, x2, y2, z2}), exactly({2, 1, 4, 4, 3, 4}));
}

}  // namespace
}  // namespace Kyexgeo
