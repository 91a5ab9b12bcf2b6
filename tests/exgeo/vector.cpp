/*
 * Checks the arithmetic, order and equality of vectors and points, then equality of shapes. The
 * typed tests run the same body in 2, 3, 4 and 10 dimensions, on vectors that are zero between
 * their first and last coordinate, so the expected values hold in each. Products that exist in the
 * plane or in space have tests of their own.
 */
#include "tests/exgeo/numbers.h"

namespace Kyexgeo {
namespace {

const double nan = std::numeric_limits<double>::quiet_NaN(), inf = HUGE_VAL;

template <class D>
class VectorOfDimension : public testing::Test {};
using Dimensions = testing::Types<std::integral_constant<std::size_t, 2>, std::integral_constant<std::size_t, 3>,
                                  std::integral_constant<std::size_t, 4>, std::integral_constant<std::size_t, 10>>;
TYPED_TEST_SUITE(VectorOfDimension, Dimensions);

// The vector (first, 0, ..., 0, last).
template <std::size_t D>
vectornd<double, D> vector_of(double first, double last) {
    // The coordinates that are not set have to start at zero, or the norm of (3, ..., 4) would not
    // be 5.
    vectornd<double, D> v;
    v[0] = first;
    v[D - 1] = last;
    return v;
}

TYPED_TEST(VectorOfDimension, AddsScalesAndMeasuresEveryCoordinate) {
    constexpr std::size_t D = TypeParam::value;
    const auto v = vector_of<D>(3, 4), w = vector_of<D>(1, 2);
    const pointnd<double, D> p = v, q = w;
    EXPECT_EQ(vector_norm(v), 5);
    EXPECT_EQ(dot_product(v, w), 11);
    EXPECT_EQ(numbers(v + w), numbers(vector_of<D>(4, 6)));
    EXPECT_EQ(numbers(v - w), numbers(vector_of<D>(2, 2)));
    EXPECT_EQ(numbers(2 * p), numbers(vector_of<D>(6, 8)));
    EXPECT_EQ(numbers(w + p), numbers(vector_of<D>(4, 6)));
    EXPECT_EQ(numbers(p - w), numbers(vector_of<D>(2, 2)));
    EXPECT_EQ(distance(p, q), std::sqrt(8));
    // 49 * (1 / 49.) is just below 1 in doubles. The expected value follows normalize in
    // multiplying by the reciprocal; a plain 1 would not match.
    EXPECT_EQ(numbers(normalize(vector_of<D>(49, 0))), numbers(vector_of<D>(49 * (1 / 49.), 0)));
    EXPECT_TRUE(std::isnan(normalize(vector_of<D>(0, 0))[0]));
}

TYPED_TEST(VectorOfDimension, OrdersExactlyAndComparesWithinTheTolerance) {
    constexpr std::size_t D = TypeParam::value;
    const pointnd<double, D> a = vector_of<D>(1, 5), b = vector_of<D>(1, 6),
                             near_a = vector_of<D>(1 + 9e-12, 5 + 9e-12);
    EXPECT_TRUE(a < b && b > a && !(b < a) && !(a < a));
    // Both hold at once: == forgives the 9e-12 while < does not, so points that are equal can
    // still have an order.
    EXPECT_TRUE(a == near_a && a < near_a);
    EXPECT_TRUE(a != b);
    const pointnd<double, D> unknown = vector_of<D>(nan, 5);
    // NaN is neither less nor greater than 1, so the comparison goes on to 5 < 6.
    EXPECT_TRUE(unknown < b);  // the next coordinate decides
    EXPECT_FALSE(unknown == unknown);
    // In two and three dimensions a NaN makes points neither equal nor unequal; in more dimensions
    // not_equal is true.
    EXPECT_EQ(not_equal(unknown, unknown, 1), D > 3);
    auto c = a, d = b;
    swap(c, d);
    EXPECT_TRUE(c == b && d == a);
}

TEST(Vector, ProductsTellTurnsAndVolumes) {
    const vector2d<double> x{1, 0}, y{0, 1};
    EXPECT_EQ(cross_product(x, y), 1);
    EXPECT_EQ(perp_product(y, x), -1);
    EXPECT_THAT(numbers(perpendicular(vector2d<double>{2, 3})), exactly({3, -2}));
    const vector3d<double> a{1, 0, 0}, b{0, 1, 0}, c{0, 0, 1};
    EXPECT_THAT(numbers(cross_product(a, b)), exactly({0, 0, 1}));
    EXPECT_EQ(triple_product(a, b, c), 1);
    // A vector along the third axis gets infinities in place of a perpendicular.
    EXPECT_THAT(numbers(perpendicular(c)), exactly({inf, inf, inf}));
}

TEST(Shapes, AreEqualByEitherOrderOfTheirDiagonal) {
    EXPECT_EQ(make_rectangle(0., 0., 1., 1.), make_rectangle(1., 1., 0., 0.));
    // The same square, but given by its other diagonal, counts as a different rectangle.
    EXPECT_FALSE(make_rectangle(0., 0., 1., 1.) == make_rectangle(0., 1., 1., 0.));
    EXPECT_EQ(make_box(0., 0., 0., 1., 1., 1.), make_box(1., 1., 1., 0., 0., 0.));
    EXPECT_EQ(make_circle(1., 2., 3.), make_circle(1 + 1e-12, 2., 3.));
    EXPECT_FALSE(make_sphere(1., 2., 3., 4.) == make_sphere(1., 2., 3., 5.));
}

}  // namespace
}  // namespace Kyexgeo
