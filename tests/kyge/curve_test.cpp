/*
 * Tests plane curves through what callers see of them: direction, angles, bounds, crossings and
 * sampled points. Corners and Samples run the bounds and the sampling once in their constructors,
 * so that a test can read the results as plain fields. Arcs that cannot be built must throw
 * std::domain_error, while a spline with unfitting knots is reported and yields no points.
 */
#include <gmock/gmock.h>

#include <stdexcept>

#include "kyge/KtGeCurve2d.h"
#include "platform/test.h"

namespace {

constexpr double kPi = M_PI;

struct Corners {
    KtGePoint2d min, max;
    explicit Corners(const KtGeCurve2d& curve) { curve.orthoBoundBlock().getMinMaxPoints(min, max); }
};

void expectPoint(const KtGePoint2d& p, double x, double y, double within = 1e-9) {
    EXPECT_NEAR(p.x, x, within);
    EXPECT_NEAR(p.y, y, within);
}

// Points and parameters are filled together. last() needs at least one point.
struct Samples {
    KtArray<KtGePoint2d> points{0, 8};
    KtArray<double> parameters{0, 8};
    Samples(const KtGeCurve2d& curve, double tolerance) { curve.InnerGetSamplePoints(tolerance, points, parameters); }
    KtGePoint2d last() const { return points.at(points.length() - 1); }
};

TEST(CircArc2d, ThroughThreePoints) {
    const KtGeCircArc2d left({5, 0}, {0, 5}, {-5, 0});
    EXPECT_FALSE(left.isClockWise());
    EXPECT_NEAR(left.radius(), 5, 1e-12);
    expectPoint(left.center(), 0, 0);
    const KtGeCircArc2d right({-5, 0}, {0, 5}, {5, 0});
    EXPECT_TRUE(right.isClockWise());
    // The angles grow along the arc even when it runs clockwise, so the sweep is positive.
    EXPECT_NEAR(right.endAng() - right.startAng(), kPi, 1e-12);
    expectPoint(Corners(right).min, -5, 0);
    expectPoint(Corners(right).max, 5, 5);
    EXPECT_THROW(KtGeCircArc2d({0, 0}, {1, 1}, {2, 2}), std::domain_error);
    // Doubles of this size lie about 1e-9 apart, so the middle point is rounded slightly off the
    // line. A test for exactly zero area would miss that the three are collinear.
    const KtGePoint2d start(4500000, 5400000), end(4500300.5, 5400200.3);  // as maps have it
    EXPECT_THROW(KtGeCircArc2d(start, start + (end - start) * 0.3, end), std::domain_error);
}

TEST(CircArc2d, FromABulgeRunsFromStartToEnd) {
    for (const double bulge : {1.0, 0.2, -0.2, -3.0}) {
        const KtGeCircArc2d arc({1, 2}, {7, 10}, bulge);
        EXPECT_EQ(arc.isClockWise(), bulge < 0);
        // A bulge is the tangent of a quarter of the sweep, and its sign gives the direction: 1 is
        // a half circle, -3 about 286 degrees clockwise.
        EXPECT_NEAR(std::tan((arc.endAng() - arc.startAng()) / 4), std::fabs(bulge), 1e-9);
        const Samples samples(arc, 0.01);
        expectPoint(samples.points.at(0), 1, 2);
        expectPoint(samples.last(), 7, 10);
    }
    for (const double none : {0.0, -1.1e-16, 1e-9})
        EXPECT_THROW(KtGeCircArc2d({0, 0}, {1, 1}, none), std::domain_error) << none;
}

TEST(CircArc2d, MirrorTurnsTheDirection) {
    KtGeCircArc2d arc({0, 0}, 5, 0, kPi / 2);
    // Mirroring at the x axis keeps the start (5, 0) and moves the end from (0, 5) to (0, -5). The
    // arc must still run from start to end, so its direction flips.
    arc.transformBy(KtGeMatrix2d::mirroring(KtGeLineSeg2d({0, 0}, {1, 0})));
    EXPECT_TRUE(arc.isClockWise());
    const Samples samples(arc, 0.1);
    expectPoint(samples.points.at(0), 5, 0);
    expectPoint(samples.last(), 0, -5);
}

TEST(CircArc2d, MeetsSegments) {
    struct Case {
        KtGeLineSeg2d line;
        int n;
        KtGePoint2d first;
    } const cases[] = {
        {{{-10, 3}, {10, 3}}, 2, {-4, 3}},  // in the segment's direction
        {{{10, 3}, {-10, 3}}, 2, {4, 3}},
        {{{-10, 5}, {10, 5}}, 1, {0, 5}},  // a touch counts once
        {{{0, 0}, {0, 5}}, 1, {0, 5}},     // ends included
        {{{0, 0}, {0, 4.9}}, 0, {}},
        {{{3, -10}, {3, 10}}, 1, {3, 4}},  // the lower crossing is not on the half circle
        {{{-10, 6}, {10, 6}}, 0, {}},
    };
    const KtGeCircArc2d half({0, 0}, 5, 0, kPi);
    for (const Case& c : cases) {
        // Starts at -1 so that a count of 0 has to be written. Without a crossing, p1 must still
        // equal a default point.
        int n = -1;
        KtGePoint2d p1, p2;
        EXPECT_EQ(half.intersectWith(c.line, n, p1, p2), c.n > 0);
        EXPECT_EQ(n, c.n);
        expectPoint(p1, c.first.x, c.first.y);
    }
}

TEST(CircArc2d, ALaterTurnAddsNothingToTheBounds) {
    // 7 is just over one turn, 2 pi being about 6.28. Stepping through quarter turns up to the end
    // angle would never finish for infinity.
    for (const double end : {7.0, 1e300, std::numeric_limits<double>::infinity()}) {
        const Corners box(KtGeCircArc2d({0, 0}, 5, 0, end));
        expectPoint(box.min, -5, -5);
        expectPoint(box.max, 5, 5);
    }
}

TEST(EllipArc2d, BoundsOfATurnedEllipseAreTight) {
    // Half the extent of an ellipse turned by 45 degrees: sqrt(16 * 0.5 + 4 * 0.5), about 3.16. A
    // box around its turned axes' rectangle would reach 4.24.
    const double h = std::sqrt((16 + 4) / 2.0);
    const Corners box(KtGeEllipArc2d({10, 10}, {1, 1}, 4, 2, 0, 2 * kPi));
    expectPoint(box.min, 10 - h, 10 - h);
    expectPoint(box.max, 10 + h, 10 + h);
}

TEST(Curves, EveryChordStaysWithinTheTolerance) {
    const KtGeCircArc2d arc({0, 0}, 1000, 0.3, 5);
    const Samples samples(arc, 0.05);
    for (int i = 1; i < samples.points.length(); ++i) {
        const KtGePoint2d a = samples.points.at(i - 1), b = samples.points.at(i);
        // A chord is farthest from the arc at its middle, so the radius less the middle's distance
        // is the error. The last digits allow for rounding.
        EXPECT_LE(1000 - KtGePoint2d((a.x + b.x) / 2, (a.y + b.y) / 2).distanceTo({0, 0}), 0.0500001);
    }
    // The tolerance allows steps of about 0.02, so a sweep of 4.7 needs some 235 chords. The limit
    // keeps the sampling from being much finer than necessary.
    EXPECT_LT(samples.points.length(), 250);
}

template <class T>
KtArray<T> array(std::initializer_list<T> values) {
    KtArray<T> a(0, 8);
    for (const T& v : values) a.append(v);
    return a;
}

// A quarter circle as a rational spline: its points lie on the circle only when weights count.
TEST(NurbCurve2d, RationalQuarterCircle) {
    // At the middle the weights give (70.7, 70.7), which is 100 from the centre. Without them it
    // would be (75, 75), about 106 away.
    const KtGeNurbCurve2d curve(2, array<double>({0, 0, 0, 1, 1, 1}),
                                array<KtGePoint2d>({{100, 0}, {100, 100}, {0, 100}}),
                                array<double>({1, std::sqrt(0.5), 1}));
    const Samples samples(curve, 0.01);
    EXPECT_GT(samples.points.length(), 20);
    for (const KtGePoint2d& p : samples.points) EXPECT_NEAR(p.distanceTo({0, 0}), 100, 1e-9);
    expectPoint(samples.last(), 0, 100);
}

TEST(NurbCurve2d, BoundsHoldTheBulgeNotTheControlPoints) {
    const KtGeNurbCurve2d curve(2, array<double>({0, 0, 0, 1, 1, 1}), array<KtGePoint2d>({{0, 0}, {1, 2}, {2, 0}}),
                                array<double>({}));
    // The middle control point has y = 2, but the curve only reaches 0.5 * 2 = 1.
    expectPoint(Corners(curve).max, 2, 1);
}

TEST(NurbCurve2d, KnotsThatDoNotFitGiveNothing) {
    platform::test::expect({L"knots and points belong together"});
    // Degree 3 with two points would take 2 + 3 + 1 = 6 knots, and here are two.
    const KtGeNurbCurve2d curve(3, array<double>({0, 1}), array<KtGePoint2d>({{0, 0}, {1, 1}}), array<double>({}));
    EXPECT_EQ(Samples(curve, 0.1).points.length(), 0);
}

}  // namespace
