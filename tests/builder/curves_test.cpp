// How fine curves are, and the point lists that hosts get of them.
#include <cfloat>
#include <chrono>

#include "exgeo/ExGeoImp.h"
#include "inc/KernelSettings.h"
#include "kyge/KtGeCurve2d.h"
#include "kykernel/builder/Paths.h"
#include "kykernel/index/UnitGeometry.h"
#include "tests/builder/Drawing.h"

namespace {
using namespace drawing;
using G = GraphUnitOpt;
// One pixel in L, the inverse of the scale that Drawing gives its view.
constexpr double kPixel = 1024;

TEST(Curves, TablesOfWholeDegrees) {
    for (int i = 0; i <= 360; ++i) {
        const double angle = i * M_PI / 180;
        // Entries whose last digit is one further from zero than rounding gives. The sine of 153
        // degrees is 0.4539904997, which rounds to 0.453990, but the table has 0.453991.
        const bool isLargerSine = i == 153 || i == 178 || i == 333 || i == 358;
        const bool isLargerCosine = i == 63 || i == 243 || i == 268;
        const auto entry = [](double exact, bool isLarger) {
            // copysign moves away from zero on either side, so 333 degrees gives -0.453991. A
            // whole number divided by 1e6 is the double nearest to that decimal, which is why the
            // tables can be compared exactly.
            return (std::round(exact * 1e6) + (isLarger ? std::copysign(1, exact) : 0)) / 1e6;
        };
        EXPECT_EQ(G::c_arySinValue[i], entry(std::sin(angle), isLargerSine)) << i;
        EXPECT_EQ(G::c_aryCosValue[i], entry(std::cos(angle), isLargerCosine)) << i;
    }
}

TEST(Curves, HowLargeARadiusAppears) {
    Drawing d;
    const auto shown = [&](double pixels) { return d.builder.CalcDisperseViewRadius(pixels * kPixel); };
    // The radius in pixels times 1.2, cut to a whole number and to 1000 at most: 100 gives 120,
    // and 0.99 gives 0. Negative radii and NaN count as 0.
    const std::pair<double, int> cases[] = {{0, 0},        {0.99 / 1.2, 0}, {100, 120}, {1000.5 / 1.2, 1000},
                                            {1e300, 1000}, {-50, 0},        {NAN, 0}};
    for (const auto& [pixels, radius] : cases) EXPECT_EQ(shown(pixels), radius) << pixels;
    d.builder.GetViewData()->SetHightQualityDraw(true);
    EXPECT_EQ(shown(100), 200);
    Ky::SetArcDisplayDensity(50);
    EXPECT_EQ(shown(100), 250);
    // The density belongs to no drawing, so it would reach the tests that run after this one.
    Ky::SetArcDisplayDensity(0);
}

// The closed list of a circle has a point more than it has chords.
TEST(Curves, ChordsForEachSize) {
    Drawing d;
    // The values are on both sides of each step: 20 is the last radius with 20 chords and 21 the
    // first with 24. Below zero counts as zero, and above 998 it stays at 360.
    const std::pair<int, int> cases[] = {{0, 8},     {1, 12},    {5, 12},     {6, 20},     {20, 20},    {21, 24},
                                         {35, 24},   {36, 36},   {60, 36},    {61, 40},    {140, 40},   {141, 60},
                                         {351, 60},  {352, 72},  {486, 72},   {487, 120},  {590, 120},  {591, 180},
                                         {997, 180}, {998, 360}, {1000, 360}, {1007, 360}, {5000, 360}, {-7, 8}};
    for (const auto& [viewRadius, chords] : cases) {
        KtArray<KtGePoint2d> points;
        KtGePoint2d min, max;
        EXPECT_TRUE(d.builder.ToolDisperseCircle({10, 20}, 5, points, min, max, viewRadius));
        EXPECT_EQ(points.length(), chords + 1) << viewRadius;
        EXPECT_TRUE(points.at(0).isEqualTo(points.at(chords)));
        // The box is the exact one of the circle, even with 8 chords. Each number of chords is a
        // multiple of four, so the outermost points on both axes can be points of the list.
        EXPECT_TRUE(min.isEqualTo({5, 15}) && max.isEqualTo({15, 25}));
    }
}

// No chord strays further from the curve than its size allows, before and after a zoom.
TEST(Curves, StaySmoothWhenTheViewIsZoomed) {
    const double r = 100 * kPixel;
    const KtGePoint2d c(300 * kPixel, 300 * kPixel);
    std::size_t lastCount = 0;
    for (const double zoom : {1.0, 8.0}) {
        Drawing d;
        d.builder.GetViewData()->SetVscale(zoom / kPixel);
        // The allowed distance is in L; times zoom / kPixel it is in pixels of the zoomed view,
        // where it has to stay below half a pixel.
        const double stray = d.builder.ToolCalcDisperseApproxEps(r);
        EXPECT_LT(stray * zoom / kPixel, 0.5) << "pixels";
        d.builder.Arc(c, r, 0.3, 6);
        const auto& run = *d.record<SpaceData::stuDisperseArcPropery>().runs;
        for (unsigned i = 1; i < run.count; ++i) {
            // A chord is furthest from its arc in the middle. Dividing by 2.0 keeps the half when
            // the coordinates are whole numbers.
            const KtGePoint2d middle((run.x[i - 1] + run.x[i]) / 2.0, (run.y[i - 1] + run.y[i]) / 2.0);
            // Two units more than allowed, about 1/500 of a pixel before the zoom, leave room for
            // the rounding of coordinates.
            EXPECT_NEAR(middle.distanceTo(c), r, stray + 2);
        }
        // The larger view needs more points; a fixed number of chords would fail in the second
        // round.
        EXPECT_GT(run.count, lastCount);
        lastCount = run.count;
    }
}

// However near the user comes, a curve goes through its own points, and so does the border of a fill.
TEST(Curves, LargeOnesStrayAQuarterOfAPixelAtMost) {
    using List = KtArray<KtGePoint2d>;
    const KtGePoint2d middle(kSide / 2, kSide / 2);
    // 5999 and 6001 are on both sides of the radius up to which the points of whole degrees are
    // kept.
    for (const double pixels : {5999.0, 6001.0, 1e5, 5e5, 5e7}) {
        const double r = pixels * kPixel;
        const auto check = [&](const char* what, double b, auto draw) {
            const auto at = [&](double angle) { return KtGeVector2d(r * std::cos(angle), b * std::sin(angle)); };
            // A curve that fits is centred in the square. A larger one is shifted until its point
            // at angle 1 is in the middle, so that the piece under test is inside.
            const KtGePoint2d c = 2 * r < kSide ? middle : middle - at(1);
            Drawing d;
            List points;
            draw(d.builder, c, points);
            // Drawing calls leave a unit and the border tools fill the list; the chords of either
            // end up here, so one check serves both.
            std::vector<std::pair<KtGePoint2d, KtGePoint2d>> chords;
            for (int i = 1; i < points.length(); ++i) chords.emplace_back(points.at(i - 1), points.at(i));
            if (d.unit())
                UnitGeometry(*d.unit()).anySegment([&](const KtGePoint2d& from, const KtGePoint2d& to) {
                    chords.emplace_back(from, to);
                    // False lets the visit go on; true would end it at the first segment.
                    return false;
                });
            for (int i = -20; i <= 20; ++i) {
                // 41 points round angle 1. The step is 0.02 at most, which keeps within the arcs
                // from 0.5 to 1.5, and for large radii 1/50 of the side, so that 20 steps cover
                // 0.4 of it and stay inside the square.
                const KtGePoint2d p = c + at(1 + i * std::min(0.02, kSide / 50 / r));
                EXPECT_TRUE(std::ranges::any_of(chords,
                                                [&](const auto& chord) {
                                                    const auto& [from, to] = chord;
                                                    return KyT::PointOnLine(from.x, from.y, to.x, to.y, p.x, p.y,
                                                                            kPixel / 4);
                                                }))
                    << what << " of " << pixels << " pixels, point " << i;
            }
        };
        KtGePoint2d min, max;
        check("circle", r, [&](G& on, KtGePoint2d c, List&) { on.circle({c.x, c.y, 0}, r); });
        check("arc", r, [&](G& on, KtGePoint2d c, List&) { on.Arc(c, r, 0.5, 1.5); });
        check("ellipse", r / 2, [&](G& on, KtGePoint2d c, List&) { on.Ellipse(c, r, r / 2, 0); });
        // The long axis is the second one here, and the quarter turn lays it along x, so the curve
        // is that of the case before.
        check("turned ellipse", r / 2, [&](G& on, KtGePoint2d c, List&) { on.Ellipse(c, r / 2, r, M_PI / 2); });
        check("border of a circle", r, [&](G& on, KtGePoint2d c, List& points) {
            on.ToolDisperseCircle(c, r, points, min, max, on.CalcDisperseViewRadius(r));
        });
        check("border of an arc", r, [&](G& on, KtGePoint2d c, List& points) {
            on.ToolDisperseArc(KtGeCircArc2d(c, r, 0.5, 1.5), points, min, max, 1);
        });
        check("border of an ellipse", r / 2, [&](G& on, KtGePoint2d c, List& points) {
            on.ToolDisperseEllipArc(KtGeEllipArc2d(c, {1, 0}, r, r / 2, 0, 2), points, min, max, 0);
        });
    }
}

// Hosts may know them: the tables' whole degrees.
TEST(Curves, HaveTheSamePointsAsEverUpToSixThousandPixels) {
    Drawing d;
    const double r = 6000 * kPixel;
    KtArray<KtGePoint2d> points;
    KtGePoint2d min, max;
    // A view radius of -1 asks for the finest steps here: 361 points, one for each degree, with
    // the first repeated at the end.
    d.builder.ToolDisperseCircle({1, 2}, r, points, min, max, -1);
    ASSERT_EQ(points.length(), 361);
    for (int i = 0; i <= 360; ++i) {
        EXPECT_EQ(points.at(i).x, 1 + G::c_aryCosValue[i] * r);
        EXPECT_EQ(points.at(i).y, 2 + G::c_arySinValue[i] * r);
    }
}

// A drawing may have thousands of circles that are much larger than the square.
TEST(Curves, NeedFewPointsOutsideTheSquare) {
    Drawing d;
    for (const double pixels : {1e6, 1e7, 1e9}) {
        int count = 0;
        const double r = pixels * kPixel;
        // The centre is a radius to the left of the middle, so the curve crosses the square there.
        // At 1e9 pixels, chords within a quarter of a pixel all the way round would be about
        // 140,000; the limit holds only when the part outside is coarse.
        circlePath(d.builder, {kSide / 2 - r, kSide / 2}, r)([&](const KtGePoint2d&) { ++count; });
        EXPECT_LT(count, 1000) << pixels;
    }
}

// Their sums end where the numbers do.
TEST(Curves, OfAnySizeAnywhere) {
    // The limits of 32-bit numbers, values far beyond them, and DBL_MAX, where centre plus radius
    // is infinite.
    const double numbers[] = {0, 1e5, 2147483647, -2147483648.0, 1e18, 1e300, -1e300, DBL_MAX};
    for (const bool isDashed : {false, true})
        for (const double at : numbers)
            for (const double radius : numbers) {
                if (radius < 0) continue;
                Drawing d;
                // A dash and gap of five pixels would repeat without a useful end on a curve of
                // 1e300, so dashes need the time limit most.
                if (isDashed) d.setPattern({3 * kPixel, -2 * kPixel});
                const auto start = std::chrono::steady_clock::now();
                d.builder.circle({at, 1000, 0}, radius);
                d.builder.Arc({1000, at}, radius, 1, 4);
                if (radius > 0) d.builder.Ellipse({at, at}, radius, radius / 3, 0.5);
                KtArray<KtGePoint2d> points;
                KtGePoint2d min, max;
                d.builder.ToolDisperseCircle({at, at}, radius, points, min, max, -1);
                d.builder.ToolDisperseArc(KtGeCircArc2d({at, at}, radius, 1, 4), points, min, max, 1);
                EXPECT_LT(points.length(), 54000);
                EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(1))
                    << isDashed << ' ' << at << ' ' << radius;
            }
}

std::string text(const KtArray<KtGePoint2d>& points) {
    std::ostringstream out;
    // tellp() is 0 before the first point, which therefore gets no blank. Rounding turns 984.8
    // into 985.
    for (const KtGePoint2d& p : points) out << (out.tellp() ? " " : "") << std::lround(p.x) << ',' << std::lround(p.y);
    return out.str();
}

// Chords of 45 degrees: inner points on whole chords, ends exact, from start to end in either direction.
TEST(CurveTools, Arcs) {
    Drawing d;
    const double degree = M_PI / 180;
    // Angles are in degrees and count from the reference: with {0, 1}, 0 to 90 starts at 0,1000
    // and ends at -1000,0.
    const auto arc = [&](double start, double end, bool clockwise = false, KtGeVector2d reference = {1, 0}) {
        return KtGeCircArc2d({0, 0}, 1000, start * degree, end * degree, reference, clockwise);
    };
    const std::string wholeCircle = "1000,0 707,707 0,1000 -707,707 -1000,0 -707,-707 0,-1000 707,-707 1000,0";
    const struct {
        KtGeCircArc2d arc;
        std::string points, box;
    } cases[] = {
        {arc(10, 100), "985,174 707,707 0,1000 -174,985", "-174,174 985,1000"},
        {arc(350, 370), "985,-174 1000,0 985,174", "985,-174 1000,174"},
        {arc(10, 100, true), "985,-174 707,-707 0,-1000 -174,-985", "-174,-1000 985,-174"},
        {arc(0, 90, false, {0, 1}), "0,1000 -707,707 -1000,0", "-1000,0 0,1000"},
        {arc(0, 360), wholeCircle, "-1000,-1000 1000,1000"},
        {arc(77, 437), wholeCircle, "-1000,-1000 1000,1000"},
        {KtGeCircArc2d({5, 6}, 0), "5,6", "5,6 5,6"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        KtArray<KtGePoint2d> points;
        KtGePoint2d min, max;
        // From 10 to 100 degrees the list has the exact start, the whole chords at 45 and 90, and
        // the exact end. The box takes in the top at 0,1000. A full turn from 77 degrees is listed
        // from 0, like any other circle.
        EXPECT_TRUE(d.builder.ToolDisperseArc(c.arc, points, min, max, 0.001));
        EXPECT_EQ(text(points), c.points);
        KtArray<KtGePoint2d> box;
        box.append(min);
        box.append(max);
        EXPECT_EQ(text(box), c.box);
    }
}

TEST(CurveTools, ArcsBetweenTwoPoints) {
    Drawing d;
    const std::pair<double, const char*> cases[] = {
        {1, "0,0 146,-354 500,-500 854,-354 1000,0"},
        {-1, "0,0 146,354 500,500 854,354 1000,0"},
        {0, "0,0 1000,0"},
        {-1.1e-16, "0,0 1000,0"},  // as files have it after mirroring
    };
    // A bulge of 1 is a half circle, anticlockwise from start to end and so below this line; -1 is
    // its mirror image. With -1.1e-16 the radius would be about 2e18, so the arc has to become the
    // straight line.
    for (const auto& [bulge, expected] : cases) {
        KtArray<KtGePoint2d> points;
        KtGePoint2d min, max;
        EXPECT_TRUE(d.builder.ToolDisperseArc(KtGePoint2d(0, 0), KtGePoint2d(1000, 0), bulge, points, min, max));
        EXPECT_EQ(text(points), expected);
    }
}

// With chords of one degree: more points than a circle has.
TEST(Curves, ArcsThatComeRoundOrNearlyDo) {
    Drawing d;
    // From 0.5 to 0.4 degrees the arc goes on to 360.4: 360 whole degrees and two ends make 362
    // points. 6.28318530718 is a trace more than a full turn and must not add a point to the 361.
    const struct {
        double from, to;
        unsigned points;
    } cases[] = {{0.5 * M_PI / 180, 0.4 * M_PI / 180, 362}, {0, 2 * M_PI, 361}, {0, 6.28318530718, 361}};
    for (const auto& c : cases) {
        // 850 pixels times 1.2 is above 1000, the largest view radius, so the chords are one
        // degree each.
        d.builder.Arc({900 * kPixel, 900 * kPixel}, 850 * kPixel, c.from, c.to);
        EXPECT_EQ(d.record<SpaceData::stuDisperseArcPropery>().runs->count, c.points) << c.to;
    }
    EXPECT_THAT(platform::test::entries(platform::LogKind::assertion), testing::IsEmpty());
}

TEST(CurveTools, EllipsesAndSplines) {
    Drawing d;
    const double r = 200 * kPixel;
    // Point 0 is the one put in beforehand: the tools append, and their box covers only what they
    // add. One unit of slack is for rounding.
    const auto check = [&](const KtArray<KtGePoint2d>& points, const KtGePoint2d& min, const KtGePoint2d& max) {
        ASSERT_GT(points.length(), 5);
        EXPECT_EQ(points.at(0).x, -1) << "what the list held stays";
        for (int i = 1; i < points.length(); ++i) {
            EXPECT_TRUE(points.at(i).x >= min.x - 1 && points.at(i).x <= max.x + 1);
            EXPECT_TRUE(points.at(i).y >= min.y - 1 && points.at(i).y <= max.y + 1);
        }
    };
    KtArray<KtGePoint2d> list;
    list.append({-1, 0});
    KtGePoint2d min, max;

    KtArray<KtGePoint2d> ellipse = list;
    EXPECT_TRUE(
        d.builder.ToolDisperseEllipArc(KtGeEllipArc2d({0, 0}, {1, 0}, r, r / 2, 0, M_PI), ellipse, min, max, 0));
    check(ellipse, min, max);
    EXPECT_TRUE(ellipse.at(1).isEqualTo({r, 0}));

    KtArray<double> knots, weights;
    // Four equal knots at each end and four control points make a single cubic piece that begins
    // at the first control point and ends at the last, which the end of the test relies on.
    for (const double knot : {0, 0, 0, 0, 1, 1, 1, 1}) knots.append(knot);
    for (int i = 0; i < 4; ++i) weights.append(1);
    KtArray<KtGePoint2d> control, spline = list, forAnyView = list;
    for (const KtGePoint2d& p :
         {KtGePoint2d(0, 0), KtGePoint2d(r, 3 * r), KtGePoint2d(2 * r, -3 * r), KtGePoint2d(3 * r, 0)})
        control.append(p);
    const KtGeNurbCurve2d curve(3, knots, control, weights);
    // Starts as true, so that the false expected below can only come from the call.
    bool isTrimmed = true;
    EXPECT_TRUE(d.builder.ToolDisperseNurbCurve(curve, spline, min, max));
    check(spline, min, max);
    // The static variant has no builder and thus no view to take a size from; it has to keep to
    // the same rules for the list and the box.
    EXPECT_TRUE(G::ToolDisperseNurbCurveStatic(curve, forAnyView, min, max, isTrimmed));
    check(forAnyView, min, max);
    EXPECT_FALSE(isTrimmed);
    EXPECT_TRUE(spline.at(1).isEqualTo(control.at(0)));
    EXPECT_TRUE(spline.at(spline.length() - 1).isEqualTo(control.at(3)));
}

TEST(CurveTools, CutsASegmentToTheSquare) {
    Drawing d;
    d.builder.GetViewData()->SetDxy1(1000, 1000);
    double x1 = 900, y1 = 900, x2 = 1200, y2 = 1200;
    // On success the ends come back in the document's coordinates: the view starts at 1000, so 900
    // is moved to 1000 while 1200 stays.
    EXPECT_TRUE(d.builder.ToolLineClip(x1, y1, x2, y2));
    EXPECT_EQ(x1, 1000);
    EXPECT_EQ(y2, 1200);
    y1 = y2 = 500;
    EXPECT_FALSE(d.builder.ToolLineClip(x1, y1, x2, y2));
    // Without a part in the square the ends are left converted: 500 less the origin of 1000 is
    // -500. A caller must not go on using them as document coordinates after false.
    EXPECT_EQ(y1, -500) << "in L";
}
}  // namespace
