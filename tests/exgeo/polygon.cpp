/*
 * Checks point location, convexity, orientation, ears, removal of flat corners and sums of point
 * sets for polygons. Two outlines serve most tests: a convex square and a dart whose corner 2 is
 * reflex, both counterclockwise, and reversed() supplies the clockwise versions. Predicates answer
 * false, and orientation 0, for fewer than three vertices, and a corner that does not exist yields
 * an infinite triangle. Order matters in the results as well: tests compare which vertex comes
 * first and which operand varies fastest.
 */
#include "tests/exgeo/numbers.h"

namespace Kyexgeo {
namespace {

using points = std::vector<point2d<double>>;

const points square{{0, 0}, {10, 0}, {10, 10}, {0, 10}}, dart{{0, 0}, {10, 0}, {3, 3}, {0, 10}};

polygon<double, 2> reversed(points p) {
    std::reverse(p.begin(), p.end());
    return make_polygon(p);
}

TEST(PointInPolygon, CountsTheLeftAndLowerEdges) {
    // Left and lower edges are inside, right and upper ones are not, so squares laid side by side
    // would share no point. Of the corners only (0, 0) is both left and lower. The convex test
    // leaves out the whole border.
    const struct {
        point2d<double> p;
        bool inside, on, strictly_inside;
    } cases[] = {
        {{5, 5}, true, false, true},   {{0, 5}, true, true, false},   {{5, 0}, true, true, false},
        {{0, 0}, true, true, false},   {{10, 5}, false, true, false}, {{5, 10}, false, true, false},
        {{10, 0}, false, true, false}, {{0, 10}, false, true, false}, {{11, 0}, false, false, false},
    };
    for (const auto& outline : {make_polygon(square), reversed(square)})
        for (const auto& [p, inside, on, strictly_inside] : cases) {
            EXPECT_EQ(point_in_polygon(p, outline), inside) << p.x << ' ' << p.y;
            EXPECT_EQ(point_in_polygon_winding(p, outline), inside) << p.x << ' ' << p.y;
            EXPECT_EQ(point_on_polygon(p, outline), on) << p.x << ' ' << p.y;
            EXPECT_EQ(point_in_convex_polygon(p.x, p.y, outline), strictly_inside) << p.x << ' ' << p.y;
        }
}

TEST(PointInPolygon, DiffersByTheRuleWhereAnOutlineOverlapsItself) {
    // The outline runs round the centre twice. The winding rule sees a number other than zero
    // there, while the crossing rule sees an even count and says outside. The tip at (0, 7) is
    // enclosed once, so both rules would agree on it.
    const auto star = make_polygon(points{{0, 10}, {6, -8}, {-10, 4}, {10, 4}, {-6, -8}});
    EXPECT_TRUE(point_in_polygon_winding(0, 0, star));
    EXPECT_FALSE(point_in_polygon(0, 0, star));
    EXPECT_TRUE(point_in_polygon(0, 7, star));
}

TEST(PointInPolygon, IsFalseForFewVertices) {
    for (const points& few : {points{}, points{{0, 0}}, points{{0, 0}, {2, 0}}}) {
        const auto p = make_polygon(few);
        // (0, 0) is itself a vertex of two of these outlines and is still neither in nor on them.
        EXPECT_FALSE(point_in_polygon(0, 0, p) || point_in_polygon_winding(0, 0, p) || point_on_polygon(0, 0, p) ||
                     point_in_convex_polygon(0, 0, p) || is_convex_polygon(p));
        EXPECT_EQ(polygon_orientation(p), 0);
    }
}

TEST(Convex, PolygonsMayHaveCornersThatDoNotTurn) {
    points with_a_flat_corner{{0, 0}, {5, 0}, {10, 0}, {10, 10}, {0, 10}};
    // Each rotation moves the flat corner to another index. Its turn is zero, so it must not fix
    // the expected direction when it comes first, nor count as a change of direction later.
    for (std::size_t i = 0; i < 5; ++i) {
        EXPECT_TRUE(is_convex_polygon(make_polygon(with_a_flat_corner))) << i;
        std::rotate(with_a_flat_corner.begin(), with_a_flat_corner.begin() + 1, with_a_flat_corner.end());
    }
    EXPECT_TRUE(is_convex_polygon(reversed(square)));
    EXPECT_FALSE(is_convex_polygon(make_polygon(dart)));
    // An outline that turns nowhere is not convex.
    EXPECT_FALSE(is_convex_polygon(make_polygon(points{{0, 0}, {1, 1}, {2, 2}})));
}

TEST(Convex, Quadrilaterals) {
    const struct {
        quadrilateral<double, 2> q;
        bool convex;
    } cases[] = {{make_quadrilateral(0., 0., 10., 10.), true},
                 {make_quadrilateral(0., 0., 10., 0., 3., 3., 0., 10.), false},
                 {make_quadrilateral(0., 0., 10., 10., 10., 0., 0., 10.), false}};
    for (const auto& [q, convex] : cases) {
        // The first shape is built from two opposite corners; the last crosses itself, so its
        // turns change sign just as at a reflex corner.
        EXPECT_EQ(is_convex_quadrilateral(q), convex);
        const auto lifted =
            make_quadrilateral(make_point(q[0], 7), make_point(q[1], 7), make_point(q[2], 7), make_point(q[3], 7));
        EXPECT_EQ(is_convex_quadrilateral(lifted), convex);
    }
}

TEST(PolygonOrientation, IsFoundFarFromTheOrigin) {
    // The scaled dart has an area of 30 * 1e-8 = 3e-7. At the second origin products of
    // coordinates reach about 2e12, where neighbouring doubles are some 2e-4 apart, so the sum has
    // to use differences from a nearby point to keep the sign.
    for (const point2d<double>& o : {make_point(0., 0.), make_point(500000.3, 4000000.7)}) {
        points small;
        for (const auto& p : dart) small.push_back(o + p * 1e-4);
        EXPECT_EQ(polygon_orientation(make_polygon(small)), 1);
        EXPECT_EQ(polygon_orientation(reversed(small)), -1);
    }
    // With three vertices an area of zero is reported as 1; the result 0 is seen only for outlines
    // with fewer.
    EXPECT_EQ(polygon_orientation(make_polygon(points{{0, 0}, {1, 1}, {2, 2}})), 1);
}

TEST(PolygonCorner, IsAnEarWhenItCanBeCutOff) {
    const auto p = make_polygon(dart), clockwise = reversed(dart);
    for (std::size_t i = 0; i < 4; ++i) {
        EXPECT_EQ(vertex_has_orientation(i, p, 1), i != 2) << i;
        EXPECT_EQ(vertex_is_ear(i, p), i == 1 || i == 3) << i;  // 0 holds the reflex corner 2
        // Reversal turns index i into 3 - i, so the ears 1 and 3 become 2 and 0 and the reflex
        // corner becomes 1.
        EXPECT_EQ(vertex_is_ear(i, clockwise), i == 0 || i == 2) << i;
    }
    const auto flat = make_polygon(points{{0, 0}, {5, 0}, {10, 0}, {10, 10}, {0, 10}});
    EXPECT_TRUE(vertex_is_collinear(1, flat));
    EXPECT_FALSE(vertex_is_ear(1, flat));
    EXPECT_TRUE(vertex_is_ear(0, flat));
    // The triangle lists the previous vertex, the vertex itself and the next one, wrapping round
    // at both ends of the list.
    EXPECT_THAT(numbers(vertex_triangle(0, make_polygon(square))), exactly({0, 10, 0, 0, 10, 0}));
    EXPECT_THAT(numbers(vertex_triangle(3, make_polygon(square))), exactly({10, 10, 0, 10, 0, 0}));
}

TEST(PolygonCorner, ThatDoesNotExistHasNoProperty) {
    const auto p = make_polygon(square), one = make_polygon(points{{1, 1}});
    // std::size_t(-1) is the largest index, and adding 1 to it wraps to 0, so a range check
    // written as index + 1 would let it through. Index 0 of a single point is in range but has no
    // neighbours.
    for (const auto& [index, outline] : {std::pair{std::size_t(4), p}, {std::size_t(-1), p}, {std::size_t(0), one}}) {
        EXPECT_FALSE(vertex_has_orientation(index, outline, 0));
        EXPECT_FALSE(vertex_is_collinear(index, outline));
        EXPECT_FALSE(vertex_is_ear(index, outline));
        EXPECT_THAT(numbers(vertex_triangle(index, outline)), testing::Each(infinity<double>()));
    }
}

TEST(RemoveCollinearPoints, KeepsThePointsAtWhichTheOutlineTurns) {
    // When the first point is flat or repeats the last, it is the one dropped, so the result
    // starts at (10, 0) instead of (0, 0). Two points leave nothing.
    const std::pair<points, points> cases[] = {
        {{{0, 0}, {5, 0}, {10, 0}, {10, 10}, {0, 10}}, square},
        {{{0, 0}, {10, 0}, {10, 10}, {0, 10}, {0, 5}}, square},
        {{{5, 0}, {10, 0}, {10, 10}, {0, 10}, {0, 0}}, {{10, 0}, {10, 10}, {0, 10}, {0, 0}}},
        {{{0, 0}, {10, 0}, {10, 10}, {0, 10}, {0, 0}}, {{10, 0}, {10, 10}, {0, 10}, {0, 0}}},
        {{{0, 0}, {1, 0}}, {}},
        {{}, {}},
    };
    for (const auto& [in, expected] : cases) {
        EXPECT_EQ(numbers(remove_collinear_points(make_polygon(in))), numbers(expected));
        points out = in;
        // Input and output are the same vector here. Appending may move its storage, so the input
        // must not be read through references or iterators taken before the growth.
        remove_collinear_points(out, out);
        ASSERT_EQ(out.size(), in.size() + expected.size());
        EXPECT_TRUE(std::equal(expected.begin(), expected.end(), out.begin() + std::ptrdiff_t(in.size())));
    }
}

TEST(PointSets, CombineEveryVertexWithEveryOther) {
    const auto a = make_rectangle(0., 0., 2., 1.), b = make_rectangle(10., 10., 11., 12.);
    const auto sum = numbers(point_set_sum(a, b));
    ASSERT_EQ(sum.size(), 32u);
    // The second operand varies fastest: four sums with the vertex (0, 0) of a, then (2, 0) + (10,
    // 10) = (12, 10).
    EXPECT_THAT((std::vector(sum.begin(), sum.begin() + 10)), exactly({10, 10, 11, 10, 11, 12, 10, 12, 12, 10}));

    const auto t = make_triangle(1., 2., 3., 5., 8., 13.);
    const auto difference = point_set_difference(t, t);
    ASSERT_EQ(difference.size(), 9u);
    // In a 3 by 3 table stored row by row these are the diagonal, where a vertex is subtracted
    // from itself.
    for (std::size_t i : {0, 4, 8}) EXPECT_THAT(numbers(difference[i]), exactly({0, 0}));
    EXPECT_THAT(numbers(difference[1]), exactly({-2, -3}));

    const auto with_circle = point_set_sum(t, make_circle(1., 1., 0.));
    // The circle contributes 360 points, so there are 3 * 360 sums. With radius 0 they coincide at
    // (1, 1), and index 360 is the first that belongs to the second vertex.
    ASSERT_EQ(with_circle.size(), 1080u);
    EXPECT_THAT(numbers(with_circle[359]), exactly({2, 3}));
    EXPECT_THAT(numbers(with_circle[360]), exactly({4, 6}));
    EXPECT_EQ(point_set_sum(make_polygon(t), polygon<double, 2>(0)).size(), 0u);
}

}  // namespace
}  // namespace Kyexgeo
