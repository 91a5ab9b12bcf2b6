/*
 * Checks centroids of point pairs, boxes, triangles, quadrilaterals and polygons. Triangles take
 * the mean of their corners; the larger outlines are weighted by area and fall back to the mean of
 * their vertices when the area is next to nothing.
 */
#include "tests/exgeo/numbers.h"

namespace Kyexgeo {
namespace {

TEST(Centroid, OfTwoPointsIsTheMiddle) {
    EXPECT_THAT(numbers(midpoint(make_segment(1., 2., 3., 8.))), exactly({2, 5}));
    EXPECT_THAT(numbers(midpoint(make_point(1., 2., 3.), make_point(3., 4., 5.))), exactly({2, 3, 4}));
    EXPECT_THAT(numbers(rectangle_centroid(make_rectangle(4., 2., 0., 0.))), exactly({2, 1}));
    EXPECT_THAT(numbers(box_centroid(make_box(0., 0., 0., 2., 4., 6.))), exactly({1, 2, 3}));
}

TEST(Centroid, OfATriangleIsTheMeanOfItsCorners) {
    EXPECT_THAT(numbers(triangle_centroid(make_triangle(0., 0., 3., 0., 0., 3.))), exactly({1, 1}));
    EXPECT_THAT(numbers(triangle_centroid(make_triangle(0., 0., 1., 1., 2., 2.))), exactly({1, 1}));
    EXPECT_THAT(numbers(triangle_centroid(make_triangle(0., 0., 0., 3e-7, 0., 0., 0., 3e-7, 9.))),
                are({1e-7, 1e-7, 3}, 1e-20));
}

TEST(Centroid, OfAnAreaDoesNotSufferFromAFarOrigin) {
    // At 4000000 neighbouring doubles are about 5e-10 apart, so 1e-9 leaves room for hardly more
    // than the rounding of the result itself.
    for (const point2d<double>& o : {make_point(0., 0.), make_point(500000.3, 4000000.7)}) {
        const auto square =
            make_quadrilateral(o, o + make_point(1., 0.), o + make_point(1., 1.), o + make_point(0., 1.));
        const auto dart =
            make_polygon(std::vector{o, o + make_point(6., 0.), o + make_point(2., 2.), o + make_point(0., 6.)});
        EXPECT_THAT(numbers(quadrilateral_centroid(square)), are({o.x + 0.5, o.y + 0.5}, 1e-9));
        EXPECT_THAT(numbers(polygon_centroid(make_polygon(square))), are({o.x + 0.5, o.y + 0.5}, 1e-9));
        // The diagonal from o to (2, 2) splits the dart into two triangles of area 6, with
        // centroids (8/3, 2/3) and (2/3, 8/3); their mean is (5/3, 5/3).
        EXPECT_THAT(numbers(polygon_centroid(dart)), are({o.x + 5. / 3, o.y + 5. / 3}, 1e-9));
    }
}

TEST(Centroid, WithoutAnAreaIsTheMeanOfTheVertices) {
    // The two halves of this bow tie cancel out.
    EXPECT_THAT(numbers(quadrilateral_centroid(make_quadrilateral(0., 0., 2., 2., 2., 0., 0., 2.))), exactly({1, 1}));
    EXPECT_THAT(numbers(quadrilateral_centroid(make_quadrilateral(0., 1., 1., 1., 5., 1., 2., 1.))), exactly({2, 1}));
    EXPECT_THAT(numbers(polygon_centroid(make_polygon(make_triangle(0., 0., 3e-6, 0., 0., 3e-6)))),
                are({1e-6, 1e-6}, 1e-20));
    // Fewer than three vertices give the origin, not the point they share.
    for (std::size_t n : {0, 1, 2}) {
        polygon<double, 2> few(0);
        for (std::size_t i = 0; i < n; ++i) few.push_back({5, 7});
        EXPECT_THAT(numbers(polygon_centroid(few)), exactly({0, 0})) << n;
    }
}

}  // namespace
}  // namespace Kyexgeo
