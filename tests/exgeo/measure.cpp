/*
 * Checks areas, perimeters, bounding boxes, growth to take in a point, and projection onto a line.
 * The cases concentrate on what depends on the order of corners, the number of dimensions or the
 * sign of a radius, since related functions differ there. Empty and very short polygons have
 * results of their own, which vary between zeros, infinities and a single point.
 */
#include "tests/exgeo/numbers.h"

namespace Kyexgeo {
namespace {

const double inf = infinity<double>(), nan = std::numeric_limits<double>::quiet_NaN();

// Lets the tests write a polygon as a braced list of points.
polygon<double, 2> outline(std::vector<point2d<double>> points) { return make_polygon(points); }

// Counterclockwise is positive in the plane. In space there is no side to look from, so the same
// clockwise triangle that gives -0.5 in the plane gives 0.5.
TEST(Area, HasTheSignOfTheTurningSenseForPlaneTrianglesAndQuadrilaterals) {
    EXPECT_EQ(triangle_area(make_triangle(0., 0., 1., 0., 0., 1.)), 0.5);
    EXPECT_EQ(triangle_area(make_triangle(0., 0., 0., 1., 1., 0.)), -0.5);
    EXPECT_EQ(triangle_area(make_triangle(0., 0., 0., 0., 1., 0., 1., 0., 0.)), 0.5);
    EXPECT_EQ(quadrilateral_area(make_quadrilateral(0., 0., 1., 1.)), 1);
    EXPECT_EQ(quadrilateral_area(make_quadrilateral(0., 0., 0., 1., 1., 1., 1., 0.)), -1);
}

// The corner (2, 2) is a dent. Cut from there the halves are 6 and 6, but cut between (6, 0) and
// (0, 6) they are 18 and 6, and only a sum that keeps their opposite signs gives 12 from each
// start.
TEST(Area, OfAQuadrilateralInSpaceDoesNotDependOnItsFirstCorner) {
    const point3d<double> dart[] = {{0, 0, 5}, {6, 0, 5}, {2, 2, 5}, {0, 6, 5}};
    for (int i = 0; i < 4; ++i)
        EXPECT_DOUBLE_EQ(
            quadrilateral_area(make_quadrilateral(dart[i], dart[(i + 1) % 4], dart[(i + 2) % 4], dart[(i + 3) % 4])),
            12);
}

// Polygons, unlike plane triangles, have no negative area: the clockwise square gives 1. A
// negative radius is squared away here, but circle_perimeter keeps its sign.
TEST(Area, OfOtherShapes) {
    EXPECT_EQ(rectangle_area(make_rectangle(2., 3., 0., 0.)), 6);
    EXPECT_EQ(circle_area(make_circle(0., 0., -2.)), 12.566370614359172);
    EXPECT_EQ(polygon_area(outline({{0, 0}, {2, 0}, {2, 2}, {1, 1}, {0, 2}})), 3);
    EXPECT_EQ(polygon_area(outline({{0, 0}, {0, 1}, {1, 1}, {1, 0}})), 1);
    EXPECT_EQ(polygon_area(outline({{0, 0}, {3, 4}})), 0);
    // The products of these coordinates are near 2e12, where doubles are about 0.0002 apart, so
    // offsets between vertices must be taken before multiplying to come within 1e-9.
    EXPECT_NEAR(polygon_area(outline({{5e5 + 0.3, 4e6 + 0.7}, {5e5 + 1.3, 4e6 + 0.7}, {5e5 + 0.3, 4e6 + 1.7}})), 0.5,
                1e-9);
}

TEST(Perimeter, CountsTheClosingEdge) {
    EXPECT_EQ(triangle_perimeter(make_triangle(0., 0., 3., 0., 3., 4.)), 12);
    EXPECT_EQ(quadrilateral_perimeter(make_quadrilateral(0., 0., 1., 2.)), 6);
    EXPECT_EQ(rectangle_perimeter(make_rectangle(2., 3., 0., 0.)), 10);
    EXPECT_EQ(circle_perimeter(make_circle(0., 0., -1.)), -6.283185307179586);
    EXPECT_EQ(polygon_perimeter(outline({{0, 0}, {3, 0}, {3, 4}})), 12);
}

// Puts the vertices on the last axis, so that a sum which left out the last coordinate would give
// 0.
template <std::size_t D>
double perimeter_of_points_on_an_axis(std::vector<double> xs) {
    polygon<double, D> p(xs.size());
    for (std::size_t i = 0; i < xs.size(); ++i) p[i][D - 1] = xs[i];
    return polygon_perimeter(p);
}
// Beyond the plane the closing edge is counted even for two vertices, 5 there and 5 back, while in
// the plane fewer than three make no outline.
TEST(Perimeter, OfTwoVerticesIsNothingInThePlaneAndTwiceTheirDistanceBeyondIt) {
    EXPECT_EQ(perimeter_of_points_on_an_axis<2>({0, 5}), 0);
    EXPECT_EQ(perimeter_of_points_on_an_axis<4>({0, 5}), 10);
    EXPECT_EQ(perimeter_of_points_on_an_axis<10>({0, 5}), 10);
    EXPECT_EQ(perimeter_of_points_on_an_axis<4>({5}), 0);
    EXPECT_EQ(perimeter_of_points_on_an_axis<4>({}), 0);
}

TEST(Bounds, PutTheLeastCornerFirst) {
    EXPECT_THAT(numbers(segment_bounding_rectangle(make_segment(4., 1., 0., 3.))), exactly({0, 1, 4, 3}));
    EXPECT_THAT(numbers(triangle_bounding_rectangle(make_triangle(0., 0., 4., -1., 2., 3.))), exactly({0, -1, 4, 3}));
    EXPECT_THAT(numbers(rectangle_bounding_rectangle(make_rectangle(1., 4., 5., 1.))), exactly({1, 1, 5, 4}));
    EXPECT_THAT(numbers(circle_bounding_rectangle(make_circle(2., 3., 1.))), exactly({1, 2, 3, 4}));
    box<double, 3> b = make_box(5., 1., 2., 1., 4., 0.);
    // Filling the spare points with low values shows that they neither pull the bounds down nor
    // get copied into the result.
    b[2] = b[3] = {-9, -9, -9};  // no corners
    EXPECT_THAT(numbers(box_bounding_box(b)), exactly({1, 1, 0, 5, 4, 2, 0, 0, 0, 0, 0, 0}));
    double x1, y1, z1, x2, y2, z2;
    sphere_bounding_box(make_sphere(1., 2., 3., 4.), x1, y1, z1, x2, y2, z2);
    EXPECT_THAT((std::vector{x1, y1, z1, x2, y2, z2}), exactly({-3, -2, -1, 5, 6, 7}));
}

// A plane polygon needs three vertices to have bounds, but in space a single vertex gives a box of
// no size at that point.
TEST(Bounds, OfPolygonsWithFewVertices) {
    EXPECT_THAT(numbers(polygon_bounding_rectangle(outline({}))), exactly({0, 0, 0, 0}));
    EXPECT_THAT(numbers(polygon_bounding_rectangle(outline({{1, 1}, {5, 5}}))), exactly({0, 0, 0, 0}));
    EXPECT_THAT(numbers(polygon_bounding_rectangle(outline({{1, 1}, {5, 5}, {3, 0}}))), exactly({1, 0, 5, 5}));
    EXPECT_EQ(polygon_bounding_box(polygon<double, 3>(0)), (box<double, 3>{}));
    polygon<double, 3> one(0);
    one.push_back({1, 2, 3});
    EXPECT_EQ(polygon_bounding_box(one), make_box(1., 2., 3., 1., 2., 3.));
}

// A point inside or on the border returns the shape untouched, even with its corners in swapped
// order; only growing sorts them.
TEST(Grow, TakesInAPointAndLeavesAShapeThatHoldsIt) {
    const auto r = make_rectangle(5., 4., 1., 1.);
    EXPECT_THAT(numbers(grow_rectangle_to_point(r, {2, 1})), exactly({5, 4, 1, 1}));
    EXPECT_THAT(numbers(grow_rectangle_to_point(r, {7, 0})), exactly({1, 0, 7, 4}));
    const auto b = make_box(0., 0., 0., 1., 1., 1.);
    EXPECT_EQ(grow_box_to_point(b, {1, 1, 0.5}), b);
    EXPECT_EQ(grow_box_to_point(b, {2, 0.5, -1}), make_box(0., 0., -1., 2., 1., 1.));

    const auto c = make_circle(0., 0., 1.);
    // The new circle spans from the far side at -1 to the point at 3, hence centre 1 and radius 2.
    // The old centre is not kept.
    EXPECT_THAT(numbers(grow_circle_to_point(c, {3, 0})), exactly({1, 0, 2}));
    EXPECT_THAT(numbers(grow_circle_to_point(c, {1, 0})), exactly({0, 0, 1}));
    EXPECT_THAT(numbers(grow_circle_to_point(make_circle(0., 0., 0.), {4, 0})), exactly({2, 0, 2}));
    EXPECT_THAT(numbers(grow_sphere_to_point(make_sphere(0., 0., 0., 1.), {0, 0, -3})), exactly({0, 0, -1, 2}));
}

// The foot with the least x comes first, or the least y on a vertical line, so reversing the line
// does not swap the ends. The square projected on a falling line starts at (-1, 1). A negative
// radius acts by its size.
TEST(Projection, RunsFromTheLeastToTheGreatestFootWhicheverWayTheLineRuns) {
    const auto leftwards = make_line(10., 0., 0., 0.), downwards = make_line(3., 8., 3., 0.);
    EXPECT_THAT(numbers(project_triangle_onto_line(make_triangle(8., 5., 2., 1., 5., -3.), leftwards)),
                exactly({2, 0, 8, 0}));
    EXPECT_THAT(numbers(project_rectangle_onto_line(make_rectangle(0., 4., 6., 1.), downwards)), exactly({3, 1, 3, 4}));
    EXPECT_THAT(numbers(project_rectangle_onto_line(make_rectangle(0., 0., 2., 2.), make_line(0., 0., 1., -1.))),
                exactly({-1, 1, 1, -1}));
    EXPECT_THAT(numbers(project_circle_onto_line(make_circle(0., 5., -2.), leftwards)), are({-2, 0, 2, 0}));
    EXPECT_THAT(numbers(project_point_onto_line(make_point(4., 4.), leftwards)), exactly({4, 0, 4, 0}));
}

// Both corners that define the box fall on the origin of this line. The spread of 0.5 each way
// comes from the corners (1, 0) and (0, 1), which have to be worked out.
TEST(Projection, OfABoxCountsAllItsCorners) {
    const pointnd<double, 4> origin{}, corner{{1, 1, 0, 0}}, falling{{1, -1, 0, 0}};
    EXPECT_THAT(numbers(project_box_onto_line(make_box(origin, corner), make_line(origin, falling))),
                exactly({-0.5, 0.5, 0, 0, 0.5, -0.5, 0, 0}));
    const pointnd<double, 4> a{{0, 5, 0, 0}}, b{{1, 5, 0, 0}};
    EXPECT_THAT(numbers(project_sphere_onto_line(make_sphere(origin, 2), make_line(a, b))),
                exactly({-2, 5, 0, 0, 2, 5, 0, 0}));
}

TEST(Projection, WithoutAnAnswer) {
    const auto axis = make_line(0., 0., 1., 0.);
    EXPECT_THAT(numbers(project_polygon_onto_line(outline({}), axis)), exactly({inf, inf, inf, inf}));
    EXPECT_THAT(numbers(project_polygon_onto_line(outline({{2, 9}}), axis)), exactly({2, 0, 2, 0}));
    // A NaN in the first vertex must show in the result, even though a finite vertex follows.
    EXPECT_THAT(numbers(project_polygon_onto_line(outline({{nan, 0}, {1, nan}, {2, 2}}), axis))[0], testing::IsNan());
    // Two equal points give the line no direction, so the projection divides zero by zero.
    EXPECT_THAT(numbers(project_circle_onto_line(make_circle(1., 1., 1.), make_line(2., 2., 2., 2.))),
                testing::Each(testing::IsNan()));
}

}  // namespace
}  // namespace Kyexgeo
