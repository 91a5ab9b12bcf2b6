/*
 * Checks distances first on figures whose answer is a whole number or a known root, then on random
 * ones whose answer follows from how they were built. Shapes that share a point have distance 0,
 * also when one lies inside the other and no edges cross. The random tests vary size and place to
 * show that the error grows with the scale of the drawing and no faster.
 */
#include <random>

#include "tests/exgeo/numbers.h"

namespace Kyexgeo {
namespace {

TEST(Distance, OfAPointToStraightFigures) {
    // From (6, 4) the nearest point of the segment is its end (3, 0), 5 away, while the line
    // passes right below at 4.
    const struct {
        double x, y, to_segment, to_line;  // the segment from (0, 0) to (3, 0)
    } cases[] = {{6, 4, 5, 4}, {0, 5, 5, 5}, {-3, 4, 5, 4}, {2, 0, 0, 0}};
    for (const auto& [x, y, to_segment, to_line] : cases) {
        EXPECT_EQ(distance_to_segment(x, y, 0., 0., 3., 0.), to_segment);
        // The same picture stood up in the x-z plane, with y as height.
        EXPECT_EQ(distance_to_segment(x, 0., y, 0., 0., 0., 3., 0., 0.), to_segment);
        EXPECT_EQ(distance_to_line(x, y, 0., 0., 3., 0.), to_line);
    }
    // A segment with equal ends acts as a point.
    EXPECT_EQ(distance_to_segment(3., 4., 0., 0., 0., 0.), 5);
    EXPECT_EQ(distance(make_point(-3., 4.), make_ray(0., 0., 1., 0.)), 5);
    const plane<double, 3> p = make_plane(0., 0., 2., 1., 0., 2., 0., 1., 2.);
    // The plane is z = 2 and its normal points up, so a point at z = -1 gets a negative distance.
    EXPECT_EQ(signed_distance_to_plane(make_point(5., 5., -1.), p), -3);
    EXPECT_EQ(squared_distance_to_plane(make_point(5., 5., -1.), p), 9);
}

TEST(Distance, ByCoordinate) {
    // The differences are 2, 5, 1.5 and 7: their sum is 15.5, and signs do not count.
    const pointnd<double, 4> a{{0, 0, 0, 0}}, b{{2, -5, 1.5, 7}};
    EXPECT_EQ(coordinate_sum_distance(a, b), 15.5);
    EXPECT_EQ(coordinate_max_distance(a, b), 7);
    EXPECT_EQ(coordinate_min_distance(a, b), 1.5);
    EXPECT_EQ(coordinate_sum_distance(make_point(-2., 1.), make_ray(0., 0., 1., 0.)), 3);
}

TEST(Distance, OfShapesThatMeetIsZero) {
    const auto t = make_triangle(0., 0., 10., 0., 0., 10.);
    // The larger corner comes first, so the corners have to be put in order before use.
    const auto box = make_rectangle(10., 10., 0., 0.);
    const auto c = make_circle(0., 0., 5.);
    EXPECT_EQ(distance(make_segment(1., 1., 2., 1.), t), 0);
    EXPECT_EQ(distance(make_segment(4., 4., 6., 6.), box), 0);
    EXPECT_EQ(distance(make_segment(-10., 3., 10., 3.), c), 0);
    EXPECT_EQ(distance(make_segment(-10., 0., 10., 0.), c), 0);
    // The triangles form a star: neither has a corner inside the other, and the crossing edges
    // alone show that they meet.
    EXPECT_EQ(distance(make_triangle(0., 0., 4., 0., 2., 4.), make_triangle(0., 3., 4., 3., 2., -1.)), 0);
    EXPECT_EQ(distance(t, make_rectangle(2., 2., 1., 1.)), 0);
    EXPECT_EQ(distance(box, make_rectangle(9., 9., 20., 20.)), 0);
    // The rims are 9 apart, yet the small circle lies within the large one.
    EXPECT_EQ(distance(make_circle(0., 0., 20.), make_circle(10., 0., 1.)), 0);
}

TEST(Distance, OfShapesThatAreApart) {
    const auto box = make_rectangle(2., 2., 0., 0.);
    EXPECT_EQ(distance(make_point(5., 6.), box), 5);
    EXPECT_EQ(distance(make_rectangle(7., 8., 5., 6.), box), 5);
    EXPECT_EQ(distance(box, make_circle(5., 6., 1.)), 4);
    EXPECT_EQ(distance(make_segment(5., 6., 20., 6.), box), 5);
    EXPECT_EQ(distance(make_segment(-10., 8., 10., 8.), make_circle(0., 0., 5.)), 3);
    EXPECT_EQ(distance(make_triangle(0., 0., 4., 0., 2., 4.), make_triangle(10., 0., 14., 0., 12., 4.)), 6);
    // Flat but for rounding, and the point lies on its line.
    EXPECT_NEAR(distance(make_point(0.6, 0.7), make_triangle(0.1, 0.2, 0.4, 0.5, 0.5, 0.6)), std::sqrt(0.02), 1e-12);
    EXPECT_EQ(distance(make_triangle(5., 6., 9., 6., 5., 9.), box), 5);
    EXPECT_EQ(distance(make_circle(0., 0., 3.), make_circle(10., 0., 2.)), 5);
    EXPECT_EQ(distance(make_sphere(0., 0., 0., 3.), make_sphere(0., 0., 10., 2.)), 5);
}

// Also but for rounding, wherever in the drawing and however large.
TEST(Distance, ToAShapeWhoseCornersLieOnOneLine) {
    std::mt19937 random(5);
    std::uniform_real_distribution<double> place(-5, 5);
    for (int i = 0; i < 3000; ++i) {
        // Sizes run from 1e-4 to 1e4.
        const double size = std::pow(10, i % 9 - 4);
        const vector2d<double> along{size * place(random), size * place(random)};
        const auto from = make_point(size * place(random), size * place(random));
        const auto at = [&](double t) { return from + t * along; };
        const auto flat = make_triangle(at(0), at(0.4), at(1));
        const double length = vector_norm(along), rounding = 1e-13 * size;
        // Everything lies on one line, with the nearest points at(1) and at(5), hence 4 lengths.
        // The rectangle has at(5) as its nearest corner, since both coordinates run one way along
        // the line.
        for (const double apart :
             {distance(at(5), flat), distance(make_segment(at(5), at(7)), flat),
              distance(flat, make_triangle(at(5), at(7), at(6))), distance(flat, make_rectangle(at(5), at(7))),
              distance(at(5), make_quadrilateral(at(0), at(0.4), at(1), at(0.7)))})
            ASSERT_NEAR(apart, 4 * length, rounding) << flat;

        // This is along turned by a quarter, so the segment crosses the flat triangle squarely at
        // at(0.3).
        const vector2d<double> aside{-along.y, along.x};
        const auto across = make_segment(at(0.3) - aside, at(0.3) + aside);
        for (const double apart : {distance(at(0.7), flat), distance(across, flat),
                                   distance(make_triangle(across[0], across[1], at(0.3)), flat),
                                   distance(flat, make_rectangle(at(-1), at(2)))})
            ASSERT_NEAR(apart, 0, rounding) << flat;
    }
}

TEST(Distance, OfASegmentAndATriangleInSpace) {
    const auto t = make_triangle(0., 0., 0., 10., 0., 0., 0., 10., 0.);
    // The expected values are squares. The fourth segment passes the edge x = 0 at x = -1 and z =
    // 2, which gives 1 + 4 = 5.
    const struct {
        segment<double, 3> s;
        double squared;
    } cases[] = {
        {make_segment(1., 1., 1., 1., 1., 2.), 1},     {make_segment(1., 1., -1., 1., 1., 2.), 0},
        {make_segment(20., 0., 0., 20., 9., 0.), 100}, {make_segment(-1., -5., 2., -1., 5., 2.), 5},
        {make_segment(1., 1., 5., 2., 2., 2.), 4},
    };
    for (const auto& [s, squared] : cases) {
        EXPECT_NEAR(squared_distance(s, t), squared, 1e-12) << s;
        EXPECT_NEAR(squared_distance(reverse_segment(s), t), squared, 1e-12) << s;
    }
}

// Shapes apart: their distance is that of their nearest corners and edges, wherever in the drawing they lie.
TEST(Distance, DoesNotDependOnThePlaceInTheDrawing) {
    std::mt19937 random(5);
    std::uniform_real_distribution<double> place(-5, 5);
    const auto point = [&] { return make_point(place(random), place(random)); };
    const vector2d<double> far{4e6, 3e6};
    for (int i = 0; i < 2000; ++i) {
        const auto a = make_triangle(point(), point(), point()), b = make_triangle(point(), point(), point());
        double edges_apart = HUGE_VAL;
        // The reference answer is the least distance over all pairs of edges, independent of how
        // distance finds its own.
        for (const auto& edge : edges(a))
            for (const auto& other : edges(b)) edges_apart = min(edges_apart, distance_between_segments(edge, other));
        // If no edges cross, a triangle is wholly inside or wholly outside the other, so one
        // corner of each decides. If some do cross, the least distance is already 0.
        const bool nested = point_in_triangle(a[0], b) || point_in_triangle(b[0], a);
        ASSERT_NEAR(distance(a, b), nested ? 0 : edges_apart, 1e-9) << a << b;
        const auto moved = [&](const triangle<double, 2>& t) {
            return make_triangle(t[0] + far, t[1] + far, t[2] + far);
        };
        // Near 4e6 neighbouring doubles are about 5e-10 apart, so moving the corners costs digits
        // and the bound is wider than the one above.
        ASSERT_NEAR(distance(moved(a), moved(b)), distance(a, b), 1e-8) << a << b;
    }
}

}  // namespace
}  // namespace Kyexgeo
