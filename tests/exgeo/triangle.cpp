/*
 * Checks the lines, centres and circles of a triangle, and the bisectors of angles and segments.
 * Simple triangles are compared with numbers worked out by hand; a shared list of less regular
 * ones is tested by properties, such as a least sum of distances or circles that touch. Results in
 * space are checked by placing a flat triangle on a tilted plane and placing the flat result there
 * as well. Corners are counted from 0, and a larger index gives infinite coordinates.
 */
#include "tests/exgeo/numbers.h"

namespace Kyexgeo {
namespace {

const double inf = infinity<double>();
const auto right = make_triangle(0., 0., 4., 0., 0., 3.), half_square = make_triangle(0., 0., 4., 0., 0., 4.);
// The last triangle has an angle of about 145 degrees at (2,1). Above 120 degrees the Fermat point
// is that corner itself, so both kinds of triangle are in the list.
const triangle<double, 2> triangles[] = {right, half_square, make_triangle(0., 0., 7., 1., 2., 5.),
                                         make_triangle(1., 2., 2., 5., 9., 3.), make_triangle(0., 0., 9., 0., 2., 1.)};

TEST(Bisector, OfAnAngleEndsOnTheOppositeSide) {
    // The middle point is the tip of the angle. Its arms are equally long here, so the bisector
    // ends halfway along the side from (0,0) to (1,1).
    EXPECT_THAT(numbers(angle_bisector_segment(0., 0., 1., 0., 1., 1.)), exactly({1, 0, 0.5, 0.5}));
    EXPECT_THAT(numbers(angle_bisector_line(4., 0., 0., 0., 0., 3.)), are({0, 0, 12. / 7, 12. / 7}));
    // In space a straight angle has many perpendiculars, so only the origin of the ray is checked.
    const auto r = angle_bisector_ray(0., 0., 0., 1., 0., 0., 3., 0., 0.);  // a straight angle
    EXPECT_THAT(numbers(r.origin), exactly({1, 0, 0}));
    // Both arms point the same way from the tip (3,0), and the bisector follows them with length
    // 1.
    EXPECT_THAT(numbers(angle_bisector_ray(0., 0., 3., 0., 1., 0.).direction), are({-1, 0}));
}

TEST(Bisector, OfASegmentTurnsLeftAndThePerpendicularAtALinesEndTurnsRight) {
    // The second point lies as far from the midpoint as the segment is long. Swapping the ends, as
    // below, swaps the side.
    EXPECT_THAT(numbers(perpendicular_bisector(0., 0., 2., 0.)), exactly({1, 0, 1, 2}));
    EXPECT_THAT(numbers(perpendicular_bisector(make_segment(2., 0., 0., 0.))), exactly({1, 0, 1, -2}));
    EXPECT_THAT(numbers(perpendicular_at_end(make_line(0., 0., 2., 0.))), exactly({2, 0, 2, -2}));
    EXPECT_THAT(numbers(parallel_segment(make_line(0., 0., 2., 1.), make_point(5., 5.))), exactly({5, 5, 7, 6}));
}

TEST(TriangleLine, RunsFromTheCorner) {
    const double s = std::sqrt(2.);
    EXPECT_THAT(numbers(median_line(make_triangle(0., 0., 4., 0., 0., 2.), 0)), exactly({0, 0, 2, 1}));
    EXPECT_THAT(numbers(internal_bisector_line(half_square, 0)), exactly({0, 0, 2, 2}));
    // The line starts at corner 1, which the second index names. It climbs at 67.5 degrees, at
    // right angles to the internal bisector there: (4s - 4) / (12 - 8s) = 1 + s.
    EXPECT_THAT(numbers(external_bisector_line(half_square, 0, 1)), are({4, 0, 16 - 8 * s, 4 * s - 4}));
    EXPECT_THAT(numbers(symmedian_line(half_square, 0)), are({0, 0, 2, 2}));
    EXPECT_THAT(numbers(cevian_line(half_square, make_point(1., 1.), 0)), exactly({0, 0, 2, 2}));
    // This direction runs alongside the side from (4,0) to (0,4) and never meets it. The second
    // point then only shows the direction, and is half of that side's vector.
    EXPECT_THAT(numbers(cevian_line(half_square, make_point(-1., 1.), 0)), exactly({0, 0, -2, 2}));  // parallel
}

TEST(TriangleLine, PastTheLastCornerIsDegenerate) {
    // size_t(-1) is the largest index, so a check that adds to the index before comparing would
    // wrap round and miss it.
    for (std::size_t i : {std::size_t(3), std::size_t(-1)})
        for (const auto& l :
             {median_line(right, i), internal_bisector_line(right, i), external_bisector_line(right, i, 0),
              external_bisector_line(right, 0, i), symmedian_line(right, i), cevian_line(right, make_point(1., 1.), i),
              make_line(excenter(right, i), anticomplementary_vertex(right, i))})
            EXPECT_THAT(numbers(l), exactly({inf, inf, inf, inf}));
    EXPECT_THAT(numbers(excircle(right, 3)), exactly({inf, inf, inf}));
}

TEST(TriangleCentre, Examples) {
    EXPECT_THAT(numbers(incenter(right)), are({1, 1}));
    EXPECT_THAT(numbers(orthocenter(right)), are({0, 0}));
    // The circle beyond the side opposite corner 2 has radius area / (half perimeter - side) = 6 /
    // (6 - 4) = 3.
    EXPECT_THAT(numbers(excenter(right, 2)), are({3, -3}));
    // From the centroid to the orthocentre, which in a right triangle is the corner with the right
    // angle.
    EXPECT_THAT(numbers(euler_line(right)), are({4. / 3, 1, 0, 0}));
    const auto t = make_triangle(0., 0., 4., 0., 0., 2.);
    // The other two corners added, minus this one: (4,0) + (0,2) - (0,0).
    EXPECT_THAT(numbers(anticomplementary_vertex(t, 0)), are({4, 2}));
    EXPECT_THAT(numbers(anticomplementary_vertex(t, 1)), are({-4, 2}));
    EXPECT_THAT(numbers(anticomplementary_vertex(t, 2)), are({4, -2}));
}

// A plane that lies askew in space.
struct placement {
    point3d<double> origin;
    point3d<double> operator()(const point2d<double>& p) const {
        // Both vectors have length 3 and are at right angles, so after the division by 3 distances
        // and angles stay as in the plane. Without that the placed centres would not be the
        // centres of the placed triangle.
        return origin + (vector3d<double>{2, 1, 2} * (p.x / 3) + vector3d<double>{-2, 2, 1} * (p.y / 3));
    }
    std::vector<double> operator()(const line<double, 2>& l) const {
        return numbers(make_line((*this)(l[0]), (*this)(l[1])));
    }
};
TEST(TriangleCentre, InSpaceIsThatOfThePlaneAlsoFarFromTheOrigin) {
    // At 4000000.7 doubles lie about 5e-10 apart, but its square only about 0.002. The tolerance
    // of 1e-7 can thus be met by working with differences of corners, not by squaring raw
    // coordinates.
    for (const placement& place : {placement{{0, 0, 0}}, placement{{500000.3, 4000000.7, 120}}})
        for (const auto& flat : triangles) {
            const auto t = make_triangle(place(flat[0]), place(flat[1]), place(flat[2]));
            const auto p = incenter(flat);
            EXPECT_THAT(numbers(incenter(t)), are(numbers(place(p)), 1e-7));
            EXPECT_THAT(numbers(euler_line(t)), are(place(euler_line(flat)), 1e-7));
            for (std::size_t i = 0; i < 3; ++i) {
                EXPECT_THAT(numbers(excenter(t, i)), are(numbers(place(excenter(flat, i))), 1e-6));
                EXPECT_THAT(numbers(anticomplementary_vertex(t, i)),
                            are(numbers(place(anticomplementary_vertex(flat, i))), 1e-7));
                EXPECT_THAT(numbers(cevian_line(t, place(p), i)), are(place(cevian_line(flat, p, i)), 1e-7));
                EXPECT_THAT(numbers(symmedian_line(t, i)), are(place(symmedian_line(flat, i)), 1e-7));
            }
        }
}

TEST(FermatPoint, HasTheLeastSumOfDistances) {
    for (const auto& t : triangles)
        for (const auto& corners : {t, make_triangle(t[2], t[1], t[0])}) {
            const auto sum = [&](const point2d<double>& p) {
                return distance(p, t[0]) + distance(p, t[1]) + distance(p, t[2]);
            };
            const auto p = fermat_point(corners);
            // A sum of distances is convex, so a point with no lower neighbour on a small circle
            // around it is close to the minimum everywhere.
            for (double angle = 0; angle < 360; angle += 30) EXPECT_GE(sum(point_at_angle(p, angle, 0.01)), sum(p));
        }
    // With the corners on one line it is the middle one, wherever it stands in the list.
    EXPECT_THAT(numbers(fermat_point(make_triangle(0., 0., 5., 0., 2., 0.))), exactly({2, 0}));
}

TEST(TriangleCircle, Examples) {
    EXPECT_THAT(numbers(incircle(right)), are({1, 1, 1}));
    EXPECT_THAT(numbers(incircle(0., 0., 1., 0., 3., 0.)), are({1, 0, 0}));
    EXPECT_THAT(numbers(excircle(right, 2)), are({3, -3, 3}));
    // Half the circumradius 2 * sqrt(2), around the point halfway between the circumcentre (2,2)
    // and the orthocentre (0,0).
    EXPECT_THAT(numbers(nine_point_circle(half_square)), are({1, 1, std::sqrt(2.)}));
}

TEST(TriangleCircle, OfCornersNearlyOnALineStaysANumber) {
    for (int i = 1; i < 100; ++i) {
        const double x = i / 7., slope = 1.7;
        // Rounding can make the longest side exceed the sum of the others, and a root of the
        // negative product would be NaN. The comparison fails for NaN too.
        EXPECT_LT(incircle(0., 0., x, slope * x, 3 * x, slope * 3 * x).radius, 1e-6) << i;
    }
}

TEST(TriangleCircle, TouchAtTheFeuerbachPoint) {
    for (const auto& t : triangles) {
        const auto p = feuerbach_point(t);
        for (const auto& c : {incircle(t), nine_point_circle(t)})
            EXPECT_NEAR(distance(p, make_point(c)), c.radius, 1e-9);
    }
}

TEST(TriangleSides, AreComparedWithinTheTolerance) {
    // Equal corners count by their side lengths: 0, 0, 0 is equilateral, and 0, 5, 5 is isosceles.
    // An equilateral triangle is isosceles as well.
    const struct {
        triangle<double, 2> t;
        bool equilateral, isosceles;
    } cases[] = {{make_triangle(0., 0., 2., 0., 1., std::sqrt(3.)), true, true},
                 {make_triangle(0., 0., 4., 0., 2., 5.), false, true},
                 {make_triangle(0., 0., 4., 0., 1., 3.), false, false},
                 {make_triangle(1., 1., 1., 1., 1., 1.), true, true},
                 {make_triangle(0., 0., 0., 0., 3., 4.), false, true}};
    for (const auto& [t, equilateral, isosceles] : cases) {
        EXPECT_EQ(is_equilateral_triangle(t), equilateral);
        EXPECT_EQ(is_isosceles_triangle(t), isosceles);
    }
    EXPECT_TRUE(is_equilateral_triangle(make_triangle(1., 0., 0., 0., 1., 0., 0., 0., 1.)));
}

}  // namespace
}  // namespace Kyexgeo
