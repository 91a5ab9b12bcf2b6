/*
 * Checks the plane geometry helpers: clipping, distance to a segment, crossings of lines, arc
 * bulges, clean-up of sampled curves, polygons and boxes. Most helpers return a success flag and
 * write their results through reference arguments, so tests preset these with odd values or reuse
 * earlier results to see whether a call wrote anything. Larger sets of cases are tables run in a
 * loop. Points are compared by x and y within a small tolerance, and a third coordinate needs a
 * check of its own.
 */
#include <gmock/gmock.h>

#include "exgeo/ExGeo.h"
#include "exgeo/ExGeoImp.h"
#include "inc/KyGeometry.h"
#include "inc/KyGeometryTools.h"
#include "platform/test.h"

namespace {

using Points = std::vector<KtGePoint2d>;

// Looks at x and y only, so it takes 2D and 3D points alike and says nothing about z.
MATCHER_P2(At, x, y, "") { return std::fabs(arg.x - x) < 1e-8 && std::fabs(arg.y - y) < 1e-8; }

TEST(ExGeoTol, NestedTolerancesAreRestored) {
    {
        // The tolerance is a global that each guard changes for its own lifetime. Leaving the
        // inner scope must give back 0.5 and not the initial 1e-11, which returns only when the
        // outer guard ends.
        const CKyExGeoTol outer(0.5);
        { const CKyExGeoTol inner(2); }
        EXPECT_EQ(Kyexgeo::default_epsilon, 0.5);
    }
    EXPECT_EQ(Kyexgeo::default_epsilon, 1e-11);
}

TEST(Clip, SegmentsKeepTheirDirectionAndTheBorder) {
    double x1 = 7, y1 = 7, x2 = 7, y2 = 7;
    EXPECT_TRUE(KyT::Clip(0, 0, 10, 10, 0, -5, 0, 20, x1, y1, x2, y2));
    EXPECT_THAT(Points({{x1, y1}, {x2, y2}}), testing::ElementsAre(At(0, 0), At(0, 10)));
    EXPECT_TRUE(KyT::Clip(0, 0, 10, 10, 15, 5, 5, 5, x1, y1, x2, y2));
    EXPECT_THAT(Points({{x1, y1}, {x2, y2}}), testing::ElementsAre(At(10, 5), At(5, 5)));
    // The segment's bounding box overlaps the square, but the segment passes outside the corner
    // 10,0: it reaches y = 0 only at x = 11.4. x1 still holds the 10 of the call before.
    EXPECT_FALSE(KyT::Clip(0, 0, 10, 10, 9, -3, 13, 2, x1, y1, x2, y2));
    EXPECT_EQ(x1, 10) << "a segment that misses writes nothing";
}

TEST(Clip, Polygons) {
    // Belongs to the polygon of two points at the end, which is refused.
    platform::test::expect({L"points.size() >= 3"});
    Points inside{{1, 1}, {5, 2}, {3, 8}};
    EXPECT_TRUE(KyT::RegionClip(inside, 0, 0, 10, 10));
    EXPECT_EQ(inside.size(), 3u);
    EXPECT_THAT(inside[0], At(1, 1));
    // A corner on the border can come out twice: three points become four, with 0,5 repeated. Code
    // that uses the result must cope with edges of no length.
    Points onBorder{{0, 5}, {5, 2}, {5, 8}};
    EXPECT_TRUE(KyT::RegionClip(onBorder, 0, 0, 10, 10));
    EXPECT_THAT(onBorder, testing::ElementsAre(At(0, 5), At(0, 5), At(5, 2), At(5, 8)));
    Points outside{{20, 5}, {25, 2}, {25, 8}};
    EXPECT_FALSE(KyT::RegionClip(outside, 0, 0, 10, 10));
    EXPECT_THAT(outside[0], At(20, 5));
    Points two{{1, 1}, {2, 2}};
    EXPECT_FALSE(KyT::RegionClip(two, 0, 0, 10, 10));
}

TEST(PointOnLine, WithinTheToleranceOfTheSegment) {
    const struct {
        double x, y;
        // The tolerance of 1 applies beyond the ends too, so -0.9 is on the line and -1.1 is not.
        // A distance of exactly 1 still counts.
        bool on;
    } cases[] = {{5, 1, true}, {5, 1.01, false}, {-0.9, 0, true}, {-1.1, 0, false}, {10, 0, true}};
    for (const auto& c : cases) EXPECT_EQ(KyT::PointOnLine(0, 0, 10, 0, c.x, c.y, 1), c.on) << c.x << ", " << c.y;
    EXPECT_TRUE(KyT::PointOnLine(3, 4, 3, 4, 3, 4, 0.1)) << "a point lies on itself";
    EXPECT_FALSE(KyT::PointOnLine(3, 4, 3, 4, 3.2, 4, 0.1));
}

// One row of the table below; the expected point is compared only where a crossing is found.
struct Meeting {
    KtGePoint3d p1, p2, p3, p4;
    CKyGeometry::Intersect mode;
    int mask;
    bool found;
    KtGePoint3d at;
};

TEST(IntersectLines, ByModeAndMask) {
    using G = CKyGeometry;
    const KtGePoint3d o(0, 0, 0), east(10, 0, 0);
    // The mask tells beyond which ends a crossing may lie. The line through x = 15 from y = 1 to 5
    // meets the first one at 15,0, which is past p2 and also outside the second segment at p3. So
    // kBeyondP2 alone is refused, and both flags together are accepted.
    const Meeting cases[] = {
        {o, east, {5, -5, 0}, {5, 5, 0}, G::kOnBothSegments, 15, true, {5, 0, 0}},
        {o, east, {5, 0, 0}, {5, 5, 0}, G::kOnBothSegments, 15, true, {5, 0, 0}},  // end to middle
        {o, east, {5, 0.001, 0}, {5, 5, 0}, G::kOnBothSegments, 15, false, {}},
        {o, east, {5, 0, 0}, {15, 0, 0}, G::kOnBothSegments, 15, false, {}},         // overlapping
        {o, east, {10, 0, 0}, {20, 0, 0}, G::kOnBothSegments, 0, true, {10, 0, 0}},  // a shared end
        {o, east, {15, 1, 0}, {15, 5, 0}, G::kExtendBoth, 15, true, {15, 0, 0}},
        {o, east, {15, 1, 0}, {15, 5, 0}, G::kExtendBoth, G::kBeyondP2, false, {}},
        {o, east, {15, 1, 0}, {15, 5, 0}, G::kExtendBoth, G::kBeyondP2 | G::kBeyondP3, true, {15, 0, 0}},
        {o, east, {15, -5, 0}, {15, 5, 0}, G::kExtendFirst, G::kBeyondP2, true, {15, 0, 0}},
        {o, east, {15, 1, 0}, {15, 5, 0}, G::kExtendFirst, 15, false, {}},
        {o, east, {5, 1, 0}, {5, 5, 0}, G::kExtendSecond, G::kBeyondP3, true, {5, 0, 0}},
        {o, east, {0, 1, 0}, {10, 1, 0}, G::kExtendBoth, 15, false, {}},         // parallel
        {o, east, {20, 0, 0}, {30, 0, 0}, G::kExtendBoth, 0, true, {30, 0, 0}},  // one carrier
        {o, east, {5, -5, 0}, {5, 5, 0}, static_cast<G::Intersect>(9), 15, false, {}},
    };
    for (const Meeting& c : cases) {
        // Gives the row's index. It needs c to be a reference into the array, since a copy would
        // have an unrelated address.
        SCOPED_TRACE(&c - cases);
        KtGePoint3d out(0, 0, 77);
        EXPECT_EQ(G::intersecLineAndLine(c.p1, c.p2, c.p3, c.p4, c.mode, out, c.mask), c.found);
        if (c.found) {
            EXPECT_THAT(out, At(c.at.x, c.at.y));
        }
    }
    KtGePoint3d out(0, 0, 77);
    G::intersecLineAndLine(o, east, {5, -5, 0}, {5, 5, 0}, G::kOnBothSegments, out, 15);
    // The crossing is written to x and y only, so the caller's z survives.
    EXPECT_EQ(out.z, 77);
}

TEST(IntersectLines, PointsBeyondAnEndNeedItsFlag) {
    const KtGePoint2d a(0, 0), b(10, 0);
    // With mask 1 a point before a passes and one past b does not; the latter passes with 12.
    EXPECT_TRUE(CKyGeometry::IsAddIntersectPoint(a, b, KtGePoint2d(-5, 0), 1));
    EXPECT_FALSE(CKyGeometry::IsAddIntersectPoint(a, b, KtGePoint2d(15, 0), 1));
    EXPECT_TRUE(CKyGeometry::IsAddIntersectPoint(a, b, KtGePoint2d(15, 0), 12));
}

TEST(ArcTools, BulgeThereAndBack) {
    double bulge = 9;
    EXPECT_TRUE(KyT::GetArcBulge({1, 0}, {0, 1}, {-1, 0}, bulge));
    // The bulge is the tangent of a quarter of the arc's angle, so a half circle gives tan(45°) =
    // 1. Counterclockwise is positive, and the way back gives -1.
    EXPECT_NEAR(bulge, 1, 1e-12);
    EXPECT_TRUE(KyT::GetArcBulge({-1, 0}, {0, 1}, {1, 0}, bulge));
    EXPECT_NEAR(bulge, -1, 1e-12);
    EXPECT_FALSE(KyT::GetArcBulge({0, 0}, {1, 1}, {2, 2}, bulge));
    // Points on one line make no arc: the call fails, yet it sets the bulge to 0 for a straight
    // segment.
    EXPECT_EQ(bulge, 0);

    KtGePoint2d mid;
    EXPECT_TRUE(KyT::GetAtArcCenPt({1, 0}, {-1, 0}, 1, mid));
    EXPECT_THAT(mid, At(0, 1));
    KyT::GetAtArcCenPt({2, 2}, {4, 6}, 0, mid);
    EXPECT_THAT(mid, At(3, 4)) << "a straight segment";
    // One arc of less than half a circle, and a clockwise one of more than half, about 273
    // degrees.
    for (const double b : {0.3, -2.5}) {
        KyT::GetAtArcCenPt({1, 2}, {7, 3}, b, mid);
        KyT::GetArcBulge({1, 2}, mid, {7, 3}, bulge);
        EXPECT_NEAR(bulge, b, 1e-12);
    }
}

TEST(CurveTools, DropsTheStrayEndOfASampledSpline) {
    const KtGePoint2d all[] = {{0, 500}, {0, 0}, {1, 0}, {2, 0.01}, {3, 0}, {3, 300}};
    KtArray<KtGePoint2d> points(0, 8);
    KtArray<double> params(0, 8);
    for (const KtGePoint2d& p : all) points.append(p), params.append(p.x);
    // With six points the index is 2, which leaves four points up to the end; the next call takes
    // the start. Once four points remain, index 1 leaves just three and is refused.
    EXPECT_TRUE(KyT::ProcNurbCurveDispersePoint(points.length() - 4, points, params));
    EXPECT_TRUE(KyT::ProcNurbCurveDispersePoint(0, points, params));
    EXPECT_THAT(std::vector(points.begin(), points.end()),
                testing::ElementsAre(At(0, 0), At(1, 0), At(2, 0.01), At(3, 0)));
    // Parameters are dropped together with their points, so both arrays stay parallel.
    EXPECT_EQ(params.length(), 4);
    EXPECT_FALSE(KyT::ProcNurbCurveDispersePoint(1, points, params));
}

TEST(PolygonTools, PointInPolygonIsHalfOpen) {
    const Points square{{0, 0}, {10, 0}, {10, 10}, {0, 10}};
    // The left and bottom edges belong to the square, the right and top ones do not. Of two
    // squares side by side, only one thus contains a point on their common edge.
    const struct {
        double x, y;
        bool in;
    } cases[] = {{5, 5, true}, {10, 5, false}, {0, 5, true}, {5, 0, true}, {5, 10, false}, {-1, 0, false}};
    for (const auto& c : cases) EXPECT_EQ(KyT::PointInPolyline(square, c.x, c.y), c.in) << c.x << ", " << c.y;
    EXPECT_FALSE(KyT::PointInPolyline({{0, 0}, {10, 10}}, 5, 5));
}

TEST(PolygonTools, BoxOfATurnedRectangle) {
    double w = 0, h = 0, minX = 0, maxY = 0;
    // The rectangle turns about its centre 1,0.5, so it spans x from 0.5 to 1.5 and y from -0.5 to
    // 1.5. Results that are not wanted may be null.
    KyT::CalcRotationRect(0, 0, 2, 1, M_PI / 2, &w, &h, nullptr, nullptr, &minX, nullptr, nullptr, &maxY);
    EXPECT_DOUBLE_EQ(w, 1);
    EXPECT_DOUBLE_EQ(h, 2);
    EXPECT_DOUBLE_EQ(minX, 0.5);
    EXPECT_DOUBLE_EQ(maxY, 1.5);
}

TEST(ImageTools, AMissingImageIsTenByTen) {
    int w = 0, h = 0;
    EXPECT_EQ(KyT::GetImageSize(L"/nowhere/x.png", w, h), 0);
    // The sizes are filled in although the call returns 0, so they alone do not reveal a failure.
    EXPECT_EQ(w + h, 20);
}

}  // namespace
