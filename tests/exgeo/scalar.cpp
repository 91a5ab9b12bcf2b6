/*
 * Checks the scalar helpers: minimum, maximum and clamp, polynomial sine, cosine and tangent in
 * degrees, and comparisons with a tolerance. The edge cases are NaN, infinities, signed zeros and
 * swapped bounds, where the outcome depends on which comparison is made first. The tolerance
 * defaults to a global variable that is read at each call, so changing it affects later
 * comparisons.
 */
#include "exgeo/scalar.h"

#include <gtest/gtest.h>

namespace Kyexgeo {
namespace {

const double nan = std::numeric_limits<double>::quiet_NaN();

TEST(Scalar, MinMaxAndClampKeepTheirFirstArgumentWhenNothingDecides) {
    EXPECT_TRUE(std::isnan(max(nan, 1.)));
    EXPECT_EQ(max(1., nan), 1);
    EXPECT_EQ(min(1., nan), 1);
    EXPECT_TRUE(std::signbit(max(-0., 0.)));
    EXPECT_EQ(max3(1., 3., 2.), 3);
    EXPECT_EQ(min3(2., 3., 1.), 1);
    // The last two rows swap the bounds. 5 is below 10 and above 0 but gives 10, so the lower
    // bound is tested first.
    const double cases[][4] = {{5, 0, 10, 5}, {15, 0, 10, 10}, {-5, 0, 10, 0}, {5, 10, 0, 10}, {15, 10, 0, 0}};
    for (const auto& [x, low, high, expected] : cases) EXPECT_EQ(clamp(x, low, high), expected) << x << ' ' << low;
}

TEST(Scalar, PolynomialAnglesHoldToNineDigits) {
    for (int i = 0; i <= 360; ++i) {
        const double radians = i * 3.141592653589793 / 180;
        EXPECT_NEAR(approx_sin_deg(double(i)), std::sin(radians), 3e-9) << i;
        EXPECT_NEAR(approx_cos_deg(double(i)), std::cos(radians), 3e-9) << i;
    }
    for (int i = 0; i <= 45; ++i) EXPECT_NEAR(approx_tan_deg(double(i)), std::tan(i * 3.141592653589793 / 180), 3e-8);
    EXPECT_EQ(approx_cos_deg(180.), -1);
    // The true tangent has a pole here; the polynomial gives a finite number instead.
    EXPECT_NEAR(approx_tan_deg(270.), 10.618, 1e-3);
    EXPECT_NEAR(approx_tan_deg(135.), -1, 3e-8);
    EXPECT_NEAR(approx_sin_deg(400.), -9.35, 0.01);  // past the last quadrant nothing is folded
}

TEST(Scalar, ComparesWithinTheTolerance) {
    const struct {
        double a, b;
        bool equal, unequal, at_most, at_least, below;
    } cases[] = {
        {1, 1 + 1e-12, true, false, true, true, false}, {1, 1 + 1e-10, false, true, true, false, true},
        {2, 1, false, true, false, true, false},        {0, 1e-11, true, false, true, true, false},
        {nan, 1, false, false, false, false, false},    {HUGE_VAL, HUGE_VAL, false, false, false, false, false},
    };
    // For NaN, and for infinity minus infinity, which is NaN too, the comparisons are all false.
    // not_equal is therefore not the negation of is_equal.
    for (const auto& [a, b, equal, unequal, at_most, at_least, below] : cases) {
        EXPECT_EQ(is_equal(a, b), equal) << a << ' ' << b;
        EXPECT_EQ(not_equal(a, b), unequal) << a << ' ' << b;
        EXPECT_EQ(less_than_or_equal(a, b), at_most) << a << ' ' << b;
        EXPECT_EQ(greater_than_or_equal(a, b), at_least) << a << ' ' << b;
        EXPECT_EQ(less_than(a, b), below) << a << ' ' << b;
        EXPECT_EQ(greater_than(b, a), below) << a << ' ' << b;
    }
    // Neighbouring floats near 1 are about 1.2e-7 apart, far more than 1e-11, so for them the
    // default amounts to an exact comparison.
    EXPECT_FALSE(is_equal(1.F, std::nextafter(1.F, 2.F)));
    EXPECT_FALSE(is_equal(1., 1., -1e-3));
}

TEST(Scalar, ReadsTheDefaultToleranceAtEachCall) {
    ASSERT_EQ(default_epsilon, 1e-11);
    default_epsilon = 0.5;
    EXPECT_TRUE(is_equal(1.F, 1.4F));
    EXPECT_TRUE(less_than_or_equal(1.4, 1.));
    // Restores the default for the tests that run afterwards in the same program. The checks above
    // are EXPECT and not ASSERT, so a failure still reaches this line.
    default_epsilon = 1e-11;
    EXPECT_FALSE(is_equal(1.F, 1.4F));
}

}  // namespace
}  // namespace Kyexgeo
