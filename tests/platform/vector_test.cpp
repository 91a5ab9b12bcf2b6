// Vector graphics on a context's bitmap, by the pixels they leave.
#include "platform/vector.h"

#include <gtest/gtest.h>

#include <functional>
#include <numeric>
#include <random>

#include "platform/context.h"
#include "platform/test.h"
#include "tests/Picture.h"

using namespace Gdiplus;
using picture::pixel;
using platform::Surface;

namespace {
constexpr ARGB kWhite = 0xFFFFFFFF, kRed = 0xFFFF0000;

// Selects a bitmap into a memory context and puts a Graphics on top, so tests draw through
// graphics and read the pixels back through surface. The size is a parameter because some tests
// build larger surfaces by hand beside this one.
struct Vector : testing::Test {
    explicit Vector(int width = 60, int height = 40) {
        dc.CreateCompatibleDC(nullptr);
        bitmap.CreateCompatibleBitmap(&dc, width, height);
        dc.SelectObject(&bitmap);
        graphics = std::make_unique<Graphics>(dc.GetSafeHdc());
    }
    const Surface& surface() const { return dc.GetSafeHdc()->surface(); }
    // Goes past graphics and fills the pixels directly without a clip, so no clip or transform
    // that a test has set can limit it.
    void clear() { fillRect(surface(), nullptr, {0, 0, surface().width, surface().height}, {}); }
    // The brightness of a row's pixels.
    std::vector<int> row(int y, int from, int to) const {
        // Takes the low byte, which is blue. For white drawn on black it tells how much of the
        // pixel is covered, from 0 to 255.
        std::vector<int> result;
        for (int x = from; x < to; ++x) result.push_back(pixel(surface(), x, y) & 0xFF);
        return result;
    }

    // Destruction runs backwards through these members: graphics first, then the context it draws
    // on, then the bitmap selected there.
    CBitmap bitmap;
    CDC dc;
    std::unique_ptr<Graphics> graphics;
};
}  // namespace

TEST_F(Vector, SmoothedEdgesOnWholeCoordinatesCoverHalfAPixel) {
    graphics->SetSmoothingMode(SmoothingModeOn);
    const Pen pen(kWhite, 1);
    // A smoothed pixel reaches half a unit to either side of its whole coordinate. The line covers
    // y from 19.5 to 20.5, so row 20 is full and its neighbours stay black; at x = 10 and x = 50
    // it covers half a pixel, 128.
    graphics->DrawLine(&pen, 10, 20, 50, 20);
    for (int x = 0; x < 60; ++x) {
        const int full = x == 10 || x == 50 ? 128 : x > 10 && x < 50 ? 255 : 0;
        EXPECT_NEAR(row(20, x, x + 1)[0], full, 1) << x;
        EXPECT_EQ(row(19, x, x + 1)[0] + row(21, x, x + 1)[0], 0) << x;
    }
    clear();
    const SolidBrush brush(kWhite);
    const PointF square[] = {{0, 0}, {5, 0}, {5, 5}, {0, 5}};
    graphics->FillPolygon(&brush, square, 4, FillModeAlternate);
    const auto near = [&](int y, std::vector<int> expected) {
        for (int x = 0; x < 7; ++x) EXPECT_NEAR(row(y, x, x + 1)[0], expected[x], 1) << x << " " << y;
    };
    // The square from 0 to 5 covers a quarter of its corner pixels, 64, and half of those along
    // its sides, 128. Pixel 5 begins at 4.5 and is still half covered; pixel 6 begins at 5.5 and
    // stays black.
    near(0, {64, 128, 128, 128, 128, 64, 0});
    near(1, {128, 255, 255, 255, 255, 128, 0});
    near(5, {64, 128, 128, 128, 128, 64, 0});
    near(6, {0, 0, 0, 0, 0, 0, 0});
}

// Lines have a faster way of their own; as a path they are cairo's.
TEST_F(Vector, ASingleSmoothedLineLooksLikeThatOfAPath) {
    std::mt19937 random(5);
    const auto between = [&](int low, int high) { return std::uniform_int_distribution<>(low, high)(random); };
    graphics->SetSmoothingMode(SmoothingModeOn);
    CRgn clip;
    const POINT corners[] = {{5, 3}, {55, 10}, {30, 38}};
    clip.CreatePolygonRgn(corners, 3, WINDING);
    for (int i = 0; i < 3000; ++i) {
        const bool isRound = i % 4 == 0;
        // Used when i is a multiple of 4, so rounds 0, 4, 8 and 12 of each sixteen go through the
        // four combinations of the last two flags.
        const Pen::Form round{true, i % 8 == 0, i % 16 < 8};
        // Odd rounds have width 1, the others 0.1 to 15, with at least 2 for the round forms.
        const float width = i % 2 ? 1.0f : between(isRound ? 20 : 1, 150) / 10.0f;
        const Pen pen(i % 3 ? 0xFFFFFFFF : 0x80FF40FF, width, isRound ? round : Pen::mitred);
        const Point ends[] = {{between(-30, 90), between(-30, 70)}, {between(-30, 90), between(-30, 70)}};
        if (ends[0].X == ends[1].X && ends[0].Y == ends[1].Y) continue;
        dc.SelectClipRgn(i % 5 ? nullptr : &clip);
        // From anywhere in a pixel to anywhere in another.
        const float part = i % 3 ? float(i % 16) / 16 : 0;
        const PointF path[] = {{float(ends[0].X) + part, float(ends[0].Y)},
                               {float(ends[1].X), float(ends[1].Y) - part}};
        clear();
        // Whole ends go through DrawLine with ints, others through DrawStroke, so both ways in are
        // held against DrawPath.
        if (part == 0)
            graphics->DrawLine(&pen, ends[0].X, ends[0].Y, ends[1].X, ends[1].Y);
        else
            graphics->DrawStroke(&pen, platform::Figure{{path[0].X, path[0].Y}, {path[1].X, path[1].Y}});
        // Copies the pixels, since both pictures are drawn on the same bitmap and the next clear
        // wipes it.
        const picture::Sheet own(surface());
        clear();
        GraphicsPath line;
        line.AddLines(path, 2);
        graphics->DrawPath(&pen, &line);
        ASSERT_TRUE(picture::same(own, surface(), isRound ? 32 : 19))
            << i << ": " << path[0].X << "," << path[0].Y << " " << path[1].X << "," << path[1].Y;
    }
}

TEST_F(Vector, AClipLeavesThePixelsOfASmoothedStrokeAsTheyAre) {
    std::mt19937 random(5);
    const auto between = [&](int low, int high) { return std::uniform_int_distribution<>(low, high)(random); };
    graphics->SetSmoothingMode(SmoothingModeOn);
    for (int i = 0; i < 2000; ++i) {
        const Pen pen(kWhite, float(i % 4 < 2 ? 1 : between(2, 12)), i % 8 < 4 ? Pen::mitred : Pen::round);
        platform::Figure stroke;
        // Quarters are exact in floating point. From -10 to 100 across and -10 to 50 down, strokes
        // can cross the borders of the surface.
        for (int n = between(2, 9); n > 0; --n) stroke.push_back({between(-40, 400) / 4.0, between(-40, 200) / 4.0});
        if (i % 3 == 0) stroke.push_back(platform::RealPoint(stroke[0]));
        // Sets the clip on each call, null included, so the whole picture isn't cut by the clip of
        // the round before.
        const auto drawn = [&](CRgn* clip) {
            dc.SelectClipRgn(clip);
            clear();
            graphics->DrawStroke(&pen, stroke);
            return picture::Sheet(surface());
        };
        // Some corners turn back: then there are rows with two spans.
        std::vector<POINT> corners;
        for (int n = between(3, 6); n > 0; --n) corners.push_back({between(-9, 69), between(-9, 49)});
        CRgn clip;
        clip.CreatePolygonRgn(corners.data(), static_cast<int>(corners.size()), ALTERNATE);
        if (i % 2) {  // as while several places are drawn anew
            // One rectangle of 1 to 12 pixels each way at each corner; they may overlap, and
            // together they take the polygon's place in the clip.
            std::vector<CRect> places;
            for (const POINT& p : corners) places.push_back({p.x, p.y, p.x + between(1, 12), p.y + between(1, 12)});
            clip.CreateRectsRgn(places);
        }
        const picture::Sheet whole = drawn(nullptr), part = drawn(&clip);
        dc.SelectClipRgn(&clip);
        // Asks the context for the spans of its clip in this row, right end out, so the check
        // doesn't depend on how the clip was made.
        const auto isInside = [&](int x, int y) {
            const auto in = [x](const platform::Span& s) { return s.left <= x && x < s.right; };
            return std::ranges::any_of(dc.GetSafeHdc()->clipArea()->row(y), in);
        };
        for (int y = 0; y < 40; ++y)
            for (int x = 0; x < 60; ++x)
                ASSERT_NEAR(int(pixel(part, x, y) & 0xFF), isInside(x, y) ? int(pixel(whole, x, y) & 0xFF) : 0, 1)
                    << i << ": " << x << ", " << y;
    }
}

// Strokes have a faster way of their own; as a path they are cairo's.
TEST_F(Vector, AWideSmoothedStrokeLooksLikeThatOfAPath) {
    std::mt19937 random(5);
    const auto between = [&](double low, double high) { return std::uniform_real_distribution<>(low, high)(random); };
    graphics->SetSmoothingMode(SmoothingModeOn);
    CRgn clip;
    const POINT triangle[] = {{5, 3}, {55, 10}, {30, 38}};
    clip.CreatePolygonRgn(triangle, 3, WINDING);
    for (int i = 0; i < 3000; ++i) {
        // Round a point, some to their beginning.
        const double x = between(-5, 65), y = between(-5, 45), radius = between(4, 30);
        // Gives 3 to 29 corners. They are taken in order of their angle and lie 0.8 to 1 of the
        // radius out, so the stroke goes round once with small dents.
        const int corners = static_cast<int>(between(3, 30));
        std::vector<PointF> points;
        for (int k = 0; k < corners; ++k) {
            const double angle = k * 2 * M_PI / corners, far = radius * between(0.8, 1);
            points.push_back({float(x + far * std::cos(angle)), float(y + far * std::sin(angle))});
        }
        if (i % 2) points.push_back(points[0]);
        // Made from the floats and not from the doubles they came from, so both ways of drawing
        // get equal coordinates.
        platform::Figure exact;
        for (const PointF& p : points) exact.push_back({p.X, p.Y});

        const Pen pen(i % 5 ? kWhite : 0x80FF40FF, i % 3 ? float(2 + i % 3) : float(between(1, 8)),
                      i % 4 < 2 ? Pen::mitred : Pen::Form{true, i % 8 > 3, i % 16 > 7});
        dc.SelectClipRgn(i % 7 ? nullptr : &clip);
        clear();
        graphics->DrawStroke(&pen, exact);
        picture::Sheet own(surface());
        clear();
        GraphicsPath path;
        path.AddLines(points.data(), static_cast<int>(points.size()));
        graphics->DrawPath(&pen, &path);
        // On the inside of tight bends a few pixels are covered more than they should be.
        int different = 0;
        for (int y = 0; y < 40; ++y)
            for (int x = 0; x < 60; ++x)
                different += std::abs(int(pixel(own, x, y) & 0xFF) - int(pixel(surface(), x, y) & 0xFF)) > 24;
        // Bounds how many of the 2,400 pixels may be off by more than 24, as a limit for single
        // pixels would fail at some bends.
        ASSERT_LE(different, 12) << i;
    }
}

// The angle of its turn is lost in rounding.
TEST_F(Vector, ASmoothedStrokeThatRunsBackOnItselfHasNoHoles) {
    std::mt19937 random(5);
    const auto between = [&](double low, double high) { return std::uniform_real_distribution<>(low, high)(random); };
    graphics->SetSmoothingMode(SmoothingModeOn);
    const Pen pen(kWhite, 5, Pen::round);
    for (int i = 0; i < 3000; ++i) {
        const platform::RealPoint from{between(5, 55), between(5, 35)}, to{between(5, 55), between(5, 35)};
        // Share 0 is the turning point and share 1 the start. The third point therefore lies on
        // the first piece, up to rounding, and the stroke covers its own way back.
        const auto at = [&](double share) {
            return platform::RealPoint{to.x + (from.x - to.x) * share, to.y + (from.y - to.y) * share};
        };
        clear();
        graphics->DrawStroke(&pen, platform::Figure{from, to, at(between(0, 1))});
        // Steps of 1/64 are exact, so the last one is 1 itself. The farthest corner of the nearest
        // pixel is at most 1.42 from the middle of the stroke, well within half the width, 2.5, so
        // the pixel must be fully white.
        for (double share = 0; share <= 1; share += 1.0 / 64)
            ASSERT_EQ(pixel(surface(), int(at(share).x + 0.5), int(at(share).y + 0.5)), 0xFFFFFF) << i << ", " << share;
    }
}

// Most corners of a huge one are left out, and nothing of it shows.
TEST_F(Vector, APartOfASmoothedStrokeIsThatOfTheWholeOne) {
    constexpr int kLeft = 130, kTop = 110;
    // A second, larger fixture made by hand inside the test. TestBody is pure virtual in
    // testing::Test, so it needs a body before an object can exist.
    struct Large : Vector {
        Large() : Vector(320, 260) {}
        void TestBody() override {}
    } whole;
    std::mt19937 random(5);
    const auto between = [&](double low, double high) { return std::uniform_real_distribution<>(low, high)(random); };
    for (int i = 0; i < 500; ++i) {
        platform::Figure line{{between(0, 320), between(0, 260)}};
        double angle = 0;
        for (int k = 0; k < 200; ++k) {
            // Turns by up to one radian and goes on 20 pixels, held 5 pixels inside the large
            // surface, so the line can wander in and out of the small window.
            angle += between(-1, 1);
            const platform::RealPoint last = line.back();
            line.push_back({std::clamp(last.x + 20 * std::cos(angle), 5.0, 315.0),
                            std::clamp(last.y + 20 * std::sin(angle), 5.0, 255.0)});
        }
        if (i % 3 == 0) line.push_back(platform::RealPoint(line[0]));
        const Pen pen(kWhite, float(between(1.5, 9)), i % 2 ? Pen::mitred : Pen::round);
        const auto draw = [&](Vector& on, double left, double top) {
            platform::Figure moved = line;
            // Moving by whole pixels keeps the place of a point within its pixel, so the coverage
            // stays the same apart from rounding.
            for (platform::RealPoint& p : moved) p = {p.x - left, p.y - top};
            on.clear();
            on.graphics->SetSmoothingMode(SmoothingModeOn);
            on.graphics->DrawStroke(&pen, moved);
        };
        draw(whole, 0, 0);
        // Puts pixel (130, 110) of the large picture at the corner of this surface. The points
        // outside the window are still passed, and leaving them out must not change what shows.
        draw(*this, kLeft, kTop);
        picture::Sheet expected(60, 40);
        copyPixels(expected, nullptr, 0, 0, 60, 40, whole.surface(), kLeft, kTop);
        ASSERT_TRUE(picture::same(expected, surface(), 2)) << i;
    }
}

// Small areas have a faster way of their own; with a speck far away the same area is cairo's.
TEST_F(Vector, ASmallSmoothedAreaLooksLikeAPartOfALargeOne) {
    std::mt19937 random(5);
    const auto between = [&](double low, double high) { return std::uniform_real_distribution<>(low, high)(random); };
    graphics->SetSmoothingMode(SmoothingModeOn);
    CRgn clip;
    const POINT triangle[] = {{5, 3}, {55, 10}, {30, 38}};
    clip.CreatePolygonRgn(triangle, 3, WINDING);
    for (int i = 0; i < 2000; ++i) {
        std::vector<PointF> points;
        std::vector<BYTE> types;
        const BYTE type = i % 2 ? 1 : 3;  // by lines, or by Bezier curves
        // Adds a closed loop of 6, 9 or 12 corners and then its start again. After the start, a
        // Bezier curve takes three points, so the number of corners must be a multiple of three: 6
        // corners make 7 points, the start and two curves.
        const auto addLoop = [&](double x, double y, double radius, int direction) {
            const int corners = 3 * static_cast<int>(between(2, 5));
            for (int k = 0; k < corners; ++k) {
                const double angle = direction * k * 2 * M_PI / corners, far = radius * between(0.8, 1);
                points.push_back({float(x + far * std::cos(angle)), float(y + far * std::sin(angle))});
                types.push_back(k ? type : 0);
            }
            points.push_back(points[points.size() - corners]);
            types.push_back(type);
        };
        const double x = between(-5, 65), y = between(-5, 45), radius = between(1, 30);
        addLoop(x, y, radius, 1);
        // The other way round: a hole, or beside it, as some fonts have it, an area like the first.
        if (radius > 10) addLoop(i % 7 ? x : x + 1.5 * radius, y, radius / 4, -1);

        dc.SelectClipRgn(i % 5 ? nullptr : &clip);
        // Builds the path from the points as they are at the call, so calling area again after
        // another loop was added draws the longer path with the same brush and clip.
        const auto draw = [&](auto fill, ARGB colour) {
            clear();
            const GraphicsPath path(points.data(), types.data(), static_cast<int>(points.size()), i % 3 != 0);
            const SolidBrush brush(colour);
            (*graphics.*fill)(&brush, &path);
            return picture::Sheet(surface());
        };
        const auto area = [&] { return draw(&Graphics::FillPath, i % 4 ? kWhite : 0x80FF40FF); };
        const auto withEdge = [&] { return draw(&Graphics::FillPathWithEdge, kWhite); };
        const picture::Sheet small = area(), smallWithEdge = withEdge();
        // Column 500 is far beyond the 60 of the surface, so the speck itself doesn't show and the
        // pictures stay comparable.
        addLoop(500, 0, 1, 1);
        ASSERT_TRUE(picture::same(small, area(), 30)) << i;
        // cairo mixes in the edge by itself, which makes some pixels brighter.
        EXPECT_TRUE(picture::same(smallWithEdge, withEdge(), 36)) << i;
    }
}

TEST_F(Vector, WhatReachesFarOutsideTheSurfaceShowsWhereItCrossesIt) {
    graphics->SetSmoothingMode(SmoothingModeOn);
    const Pen thin(kWhite, 1), wide(kWhite, 3);
    graphics->DrawLine(&thin, -2000000000, 10, 2000000000, 10);
    graphics->DrawLine(&thin, 30, 2000000000, 30, -2000000000);
    graphics->DrawLine(&thin, 2000000000, 0, 2000000000, 40);
    graphics->DrawLine(&thin, 5, 5, 5, 5);  // without length it covers nothing
    const double none = std::numeric_limits<double>::quiet_NaN(), endless = std::numeric_limits<double>::infinity();
    graphics->DrawStroke(&thin, platform::Figure{{none, 5}, {20, 5}});
    graphics->DrawStroke(&thin, platform::Figure{{20, 5}, {10, -endless}, {20, 5}, {20, none}, {20, 5}});
    // A full row of 60 and a full column of 40 share the pixel (30, 10). The line at x =
    // 2,000,000,000, the one without length and the strokes with points that aren't finite add
    // nothing.
    EXPECT_EQ(picture::painted(surface()), 60 + 40 - 1);

    // The same picture as from points nearby.
    const SolidBrush brush(0xFF4060A0);
    // The slopes don't depend on far: the sides of the angle have slope 1/2 and those of the
    // triangle slope 1, so on the surface the borders lie alike for both distances.
    const auto draw = [&](int far) {
        clear();
        const Point angle[] = {{30 - far, 12 - far / 2}, {30, 12}, {30 + far, 12 - far / 2}};
        const float edge = static_cast<float>(far);
        // At 2^30 neighbouring floats lie 128 apart, so the added 30 and 20 are lost. Over 60
        // pixels the tilt this causes is far too small to see.
        const PointF triangle[] = {{30, 20}, {30 + edge, 20 + edge}, {30 - edge, 20 + edge}};
        graphics->FillPolygon(&brush, triangle, 3, FillModeAlternate);
        graphics->DrawLines(&wide, angle, 3);
    };
    draw(1 << 30);
    picture::Sheet far(surface());
    draw(100);
    EXPECT_GT(picture::painted(surface()), 100);
    EXPECT_TRUE(picture::same(far, surface(), 18));

    // A pen that reaches far over every border.
    const Pen huge(kWhite, 1e9f);
    clear();
    graphics->DrawLine(&huge, -90, 20, 90, 20);
    EXPECT_EQ(picture::painted(surface()), 60 * 40);
}

TEST_F(Vector, WhatCannotBeDrawnLeavesTheRestAlone) {
    const std::vector<DWORD> pixels(4, 0xFFFFFF);
    Bitmap image(2, 2, pixels.data());
    Pen dashed(kWhite, 0);
    const float lengths[] = {1, 4};
    dashed.SetDashPattern(lengths, 2);
    // Squeezes x to 0. Its determinant is 0 * 1 - 0 * 0 = 0, so it has no inverse.
    const Matrix flat(0, 0, 0, 1, 0, 0);
    const std::function<void()> calls[] = {
        [&] { graphics->DrawLine(&dashed, 0, 0, 50, 30); },
        [&] { graphics->MultiplyTransform(&flat), graphics->DrawImage(&image, 0, 0, 9, 9); },
        [&] { graphics->DrawImage(nullptr, 0, 0, 9, 9); },
    };
    const SolidBrush white(kWhite);
    const PointF square[] = {{10, 10}, {20, 10}, {20, 20}, {10, 20}};
    graphics->SetSmoothingMode(SmoothingModeOn);
    // After each of these calls a plain square must still come out, so no error may stay behind in
    // graphics. The transform is reset first, because the flat one would squeeze the square as
    // well.
    for (const auto& call : calls) {
        clear();
        call();
        EXPECT_EQ(picture::painted(surface()), 0);
        graphics->ResetTransform();
        graphics->FillPolygon(&white, square, 4, FillModeAlternate);
        // With smoothing the square covers pixels 10 to 20 at least in part, eleven each way.
        EXPECT_EQ(picture::painted(surface()), 11 * 11) << &call - calls;
    }
}

TEST_F(Vector, WhatIsNotFiniteIsLeftOut) {
    constexpr double kNone = std::numeric_limits<double>::quiet_NaN(),
                     kEndless = std::numeric_limits<double>::infinity();
    for (const bool isSmooth : {false, true}) {
        graphics->SetSmoothingMode(isSmooth ? SmoothingModeOn : SmoothingModeOff);
        for (const double bad : {kNone, kEndless, -kEndless, 1e308})
            for (const platform::RealPoint p : {platform::RealPoint{bad, 20}, {20, bad}, {bad, bad}})
                for (const float width : {1.f, 5.f})
                    for (const std::size_t points : {2, 3, 4}) {
                        // With 4 points the last piece runs between finite ones, and even so
                        // nothing may be painted: a bad point drops the whole stroke, not just the
                        // pieces that touch it.
                        const platform::RealPoint stroke[] = {{10, 10}, p, {30, 30}, {10, 10}};
                        const Pen pen(kWhite, width);
                        graphics->DrawStroke(&pen, {stroke, points});
                    }
        for (const double width : {kNone, kEndless}) {
            const platform::RealPoint stroke[] = {{10, 10}, {20, 10}, {30, 30}};
            const Pen pen(kWhite, static_cast<float>(width));
            graphics->DrawStroke(&pen, stroke);
        }
    }
    // Nothing is cleared in between, so a pixel left by one of the strokes above would still be
    // here.
    EXPECT_EQ(picture::painted(surface()), 0);
}

TEST_F(Vector, WithoutSmoothingPixelsAreWholeAndPensObeyTheMixMode) {
    // The dashed pen is set up inside a lambda so that it can be const afterwards.
    const Pen pen(kWhite, 1), dashed = [] {
        Pen p(kWhite, 1);
        const float lengths[] = {1, 4};
        p.SetDashStyle(DashStyleCustom);
        p.SetDashPattern(lengths, 2);
        return p;
    }();
    const SolidBrush white(kWhite);
    const PointF triangle[] = {{4, 0}, {4, 4}, {0, 4}};
    graphics->FillPolygon(&white, triangle, 3, FillModeAlternate);
    graphics->DrawLine(&pen, 8, 0, 12, 2);
    // One pixel on and four off leaves pixels 0, 5 and 10 of the line. Their row is 6 + (2 * k * 3
    // + 12) / 24 in whole numbers, which gives (0,6), (5,7) and (10,9).
    graphics->DrawLine(&dashed, 0, 6, 12, 9);
    // A view of the top left 13 by 10 pixels, with the same memory and stride but a smaller size.
    const Surface part{surface().top, surface().stride, 13, 10};
    EXPECT_EQ(picture::text(part),
              "........#....\n"
              "...#.....##..\n"
              "..##.......#.\n"
              ".###.........\n"
              ".............\n"
              ".............\n"
              "#............\n"
              ".....#.......\n"
              ".............\n"
              "..........#..\n");

    // Drawn twice in XOR mode nothing stays; fills copy in any mode.
    clear();
    dc.SetROP2(R2_XORPEN);
    const Point star[] = {{5, 5}, {50, 30}, {50, 5}, {5, 30}, {5, 5}};
    const Pen wide(0xFF3070F0, 5);
    // The first drawing must leave pixels although the star crosses itself, and the second must
    // turn each of them black again. For the dashed pen this needs both drawings to begin the
    // pattern at the same place.
    for (const Pen* p : {&pen, &dashed, &wide}) {
        graphics->DrawLines(p, star, 5);
        EXPECT_GT(picture::painted(surface()), 20);
        graphics->DrawLines(p, star, 5);
        EXPECT_EQ(picture::painted(surface()), 0);
    }
    for (int i = 0; i < 2; ++i) graphics->FillPolygon(&white, triangle, 3, FillModeAlternate);
    // The triangle has 1 + 2 + 3 pixels. Had the fill obeyed the XOR mode, the second one would
    // have wiped out the first.
    EXPECT_EQ(picture::painted(surface()), 6);
}

TEST_F(Vector, AWideStrokeIsTheAreaWithinHalfItsWidth) {
    const Pen pen(kWhite, 5);
    graphics->DrawRectangle(&pen, 10, 10, 20, 12);
    // 7.5 to 32.5 without 12.5 to 27.5: pixels 8 to 32 without 13 to 27, and so on down.
    for (int y = 0; y < 40; ++y)
        for (int x = 0; x < 60; ++x) {
            // Down, the sides lie at 10 and 22, so the outer border runs from 7.5 to 24.5 and the
            // inner one from 12.5 to 19.5: pixels 8 to 24 without 13 to 19.
            const bool outer = x >= 8 && x <= 32 && y >= 8 && y <= 24, inner = x >= 13 && x <= 27 && y >= 13 && y <= 19;
            ASSERT_EQ(pixel(surface(), x, y) != 0, outer && !inner) << x << " " << y;
        }
}

TEST_F(Vector, RegionsAreWholePixelsMixedByAlpha) {
    const auto square = [](float from, float to) {
        const PointF corners[] = {{from, from}, {to, from}, {to, to}, {from, to}, {from, from}};
        const BYTE types[] = {0, 1, 1, 1, 1};
        return GraphicsPath(corners, types, 5, FillModeAlternate);
    };
    // A pixel belongs to a region if its whole-number point does, left border in and right one
    // out: 5.5 to 8 holds pixels 6 and 7, and 2 to 12 holds 2 to 11. Smoothing is on below, yet
    // the borders must stay hard.
    const GraphicsPath outer = square(2, 12), hole = square(5.5f, 8);
    Region ring(&outer);
    const Region inside(&hole);
    ring.Exclude(&inside);
    graphics->SetSmoothingMode(SmoothingModeOn);
    const SolidBrush half(0x80FF0000);
    graphics->FillRegion(&half, &ring);
    // Red 0xFF with alpha 0x80 on black leaves 0x80, the colour that the picture is asked for.
    EXPECT_EQ(picture::text(Surface{surface().top, surface().stride, 14, 14}, 0x800000),
              "..............\n"
              "..............\n"
              "..##########..\n"
              "..##########..\n"
              "..##########..\n"
              "..##########..\n"
              "..####..####..\n"
              "..####..####..\n"
              "..##########..\n"
              "..##########..\n"
              "..##########..\n"
              "..##########..\n"
              "..............\n"
              "..............\n");
}

TEST_F(Vector, ClipsStayWhereTheTransformPutThemUntilRestored) {
    const PointF corners[] = {{0, 0}, {10, 0}, {10, 10}, {0, 10}};
    GraphicsPath path;
    path.AddLines(corners, 4);
    const UINT before = graphics->Save();
    // The scale applies to the path first and the shift after it: (10,10) goes to (20,10) and on
    // to (40,15). The clip therefore covers x from 20 to 40 and y from 5 to 15.
    graphics->TranslateTransform(20, 5);
    graphics->ScaleTransform(2, 1);
    graphics->SetClip(&path);
    graphics->ResetTransform();
    const SolidBrush white(kWhite);
    const PointF all[] = {{-1, -1}, {60, -1}, {60, 40}, {-1, 40}};
    CRgn outer;
    outer.CreateRectRgn(0, 0, 60, 12);
    // The context's own clip is set after SetClip and still counts. Rows 0 to 11 and 5 to 14 share
    // rows 5 to 11, hence 20 * 7 pixels.
    dc.SelectClipRgn(&outer);
    for (const int mode : {SmoothingModeOff, SmoothingModeOn}) {
        clear();
        graphics->SetSmoothingMode(mode);
        graphics->FillPolygon(&white, all, 4, FillModeAlternate);
        EXPECT_EQ(picture::painted(surface()), 20 * 7);
        // The AND is white just when both the first and the last pixel of the common area are.
        EXPECT_EQ(pixel(surface(), 20, 5) & pixel(surface(), 39, 11), 0xFFFFFFu);
    }
    // Brings back the state saved before SetClip. With the context's region gone too, the whole
    // surface is painted.
    graphics->Restore(before);
    dc.SelectClipRgn(nullptr);
    graphics->FillPolygon(&white, all, 4, FillModeAlternate);
    EXPECT_EQ(picture::painted(surface()), 60 * 40);
}

TEST_F(Vector, ImagesAreCopiedScaledAndTurned) {
    const DWORD pixels[] = {0xFFFFFF, 0xFF0000, 0x00FF00, 0x0000FF, 0x010203, 0x102030};
    Bitmap image(3, 2, pixels);
    const auto shown = [&](int x, int y, int w, int h) {
        std::vector<DWORD> result;
        for (int j = y; j < y + h; ++j)
            for (int i = x; i < x + w; ++i) result.push_back(pixel(surface(), i, j));
        return result;
    };
    using Pixels = std::vector<DWORD>;
    graphics->DrawImage(&image, 4, 5, 3, 2);
    EXPECT_EQ(shown(4, 5, 3, 2), Pixels(pixels, pixels + 6));
    EXPECT_EQ(picture::painted(surface()), 6);

    // A quarter turn about (20, 20): what pointed right points down.
    clear();
    // The last of the three calls applies first: (20,20) moves to the origin, the image turns, and
    // it moves back. An offset (dx, dy) becomes (-dy, dx), so 3 by 2 pixels starting at x = 20
    // become 2 by 3 starting at x = 18.
    graphics->TranslateTransform(20, 20);
    graphics->RotateTransform(90);
    graphics->TranslateTransform(-20, -20);
    graphics->DrawImage(&image, 20, 20, 3, 2);
    // The left column of the image, read from the bottom up, has become the top row.
    EXPECT_EQ(shown(18, 20, 2, 3), (Pixels{0x0000FF, 0xFFFFFF, 0x010203, 0xFF0000, 0x102030, 0x00FF00}));
    EXPECT_EQ(picture::painted(surface()), 6);

    // Stretched by 9 and cut at the surface: the middle of each pixel keeps its colour.
    clear();
    graphics->ResetTransform();
    // Image column 0 falls on -9 to -1 and is cut off. Column 1 covers 0 to 8 with its middle at
    // 4, and column 2 covers 9 to 17 with its middle at 13. The masks below ignore the low bits,
    // so small errors of scaling pass.
    graphics->DrawImage(&image, -9, 9, 27, 18);
    EXPECT_EQ(pixel(surface(), 4, 13) & 0xF0F0F0, 0xF00000u);
    EXPECT_EQ(pixel(surface(), 13, 13) & 0xF0F0F0, 0x00F000u);
    EXPECT_EQ(pixel(surface(), 18, 13), 0u);
    EXPECT_EQ(picture::painted(surface()), 18 * 18);

    // Squeezed in one direction, it stays sharp in the other.
    std::vector<DWORD> stripes(40 * 4);
    // Rows 0 and 2 are white, 1 and 3 black. Twenty columns shrink into one while the height stays
    // 4, so the rows must not blur into each other.
    for (const int y : {0, 2}) std::fill_n(&stripes[y * 40], 40, 0xFFFFFF);
    Bitmap wide(40, 4, stripes.data());
    clear();
    graphics->DrawImage(&wide, 0, 0, 2, 4);
    EXPECT_EQ(shown(1, 0, 1, 4), (Pixels{0xFFFFFF, 0, 0xFFFFFF, 0}));
}

// How bright a line is in all tells that it's whole, and how bright an area is tells where its border lies: also where
// halved copies of odd sides are drawn.
TEST_F(Vector, SmallImagesKeepTheirThinLines) {
    std::mt19937 random(5);
    for (int i = 0; i < 400; ++i) {
        // Shows at most 50 columns and at most 3/8 of the width, so the image shrinks to less than
        // half. A width of 20 allows 1 to 7 columns.
        const int width = 20 + random() % 1000, shown = 1 + random() % std::min(50, width * 3 / 8);
        const double scale = double(shown) / width;
        const int height = static_cast<int>(4 / scale);
        // Odd rounds fill from here to the right border, even ones draw a line three columns wide.
        const int from = random() % (width - 3), to = i % 2 ? width : from + 3;
        std::vector<DWORD> pixels(width * height);
        for (int y = 0; y < height; ++y) std::fill_n(&pixels[y * width + from], to - from, 0xFF);
        Bitmap image(width, height, pixels.data());
        clear();
        graphics->DrawImage(&image, 0, 0, shown, 4);
        const std::vector<int> pixelsShown = row(2, 0, shown);
        // Shrinking spreads the light but must keep its sum: three columns of 255, with 50 of
        // 1,000 columns shown, give 3 * 0.05 * 255, about 38, over the row.
        EXPECT_NEAR(std::accumulate(pixelsShown.begin(), pixelsShown.end(), 0), (to - from) * scale * 255, 20)
            << from << " to " << to << " of " << width << ", " << shown << " shown";
    }
}

TEST_F(Vector, ATurnedImageCoversThePixelsWhoseMiddleLiesInside) {
    const std::vector<DWORD> white(100, 0xFFFFFF);
    Bitmap image(10, 10, white.data());
    graphics->TranslateTransform(30, 20);
    graphics->RotateTransform(30);
    graphics->DrawImage(&image, -12, -7, 24, 14);
    const double c = std::cos(M_PI / 6), s = std::sin(M_PI / 6);
    for (int y = 0; y < 40; ++y)
        for (int x = 0; x < 60; ++x) {
            // Takes the middle of the pixel from the centre at (30, 20). The next line turns it
            // back by 30 degrees into the image's own directions, where being inside is a plain
            // comparison with half the size, 12 by 7.
            const double dx = x + 0.5 - 30, dy = y + 0.5 - 20;
            const bool inside = std::abs(dx * c + dy * s) < 12 && std::abs(dy * c - dx * s) < 7;
            ASSERT_EQ(pixel(surface(), x, y), inside ? 0xFFFFFFu : 0u) << x << " " << y;
        }
}

// Cairo's own surfaces end at 32,767 pixels.
TEST_F(Vector, APartOfAVeryLongSurfaceIsThatOfAShortOne) {
    std::vector<DWORD> pixels(40 * 30);
    // Five white pixels and five coloured by their index take turns, so that a shifted or swapped
    // part is noticed.
    for (std::size_t i = 0; i < pixels.size(); ++i) pixels[i] = i / 5 % 2 ? 0xFFFFFF : i * 0x30507 & 0xFFFFFF;
    Bitmap image(40, 30, pixels.data());
    const Bitmap tile(3, 8, pixels.data());
    const TextureBrush texture(&tile);
    const PointF corners[] = {{2, 3}, {58, 9}, {21, 38}, {2, 3}};
    GraphicsPath triangle;
    triangle.AddLines(corners, 4);
    Pen dashes(0x80FFFFFF, 4);
    const float lengths[] = {1.5f, 1};
    dashes.SetDashPattern(lengths, 2);
    const struct {
        const char* name;
        std::function<void(Graphics&)> draw;
        int tolerance;
    } cases[] = {
        {"image", [&](Graphics& on) { on.DrawImage(&image, 5, 5, 40, 30); }, 0},
        {"turned image", [&](Graphics& on) { on.RotateTransform(90), on.DrawImage(&image, 3, -50, 40, 30); }, 0},
        {"larger image", [&](Graphics& on) { on.DrawImage(&image, -5, -5, 80, 60); }, 2},
        {"texture", [&](Graphics& on) { on.FillPath(&texture, &triangle); }, 16},
        {"dashes", [&](Graphics& on) { on.DrawPath(&dashes, &triangle); }, 16},
        {"rectangle", [&](Graphics& on) { on.DrawRectangle(&dashes, 4, 4, 50, 30); }, 16},
    };
    // Inherits the constructor that takes the size. These objects serve as surfaces to draw on,
    // one too long across and one too long down, so their test body stays empty.
    struct Long : Vector {
        using Vector::Vector;
        void TestBody() override {}
    } wide(66000, 40), high(60, 66000);
    // The starts below are multiples of 24, which both the 3 columns and the 8 rows of the tile
    // divide, so the texture begins alike at each of them. 40008 and 63984 lie past 32,767.
    for (const auto& c : cases)
        for (const int start : {0, 31992, 40008, 63984}) {  // whole tiles
            // Shifts the drawing with the transform and then copies the same 60 by 40 pixels out,
            // so a place far along can be compared with the corner of the short surface.
            const auto drawn = [&](Vector& on, int x, int y) {
                on.clear();
                on.graphics->ResetTransform();
                on.graphics->TranslateTransform(float(x), float(y));
                on.graphics->SetSmoothingMode(SmoothingModeOn);
                c.draw(*on.graphics);
                picture::Sheet part(60, 40);
                copyPixels(part, nullptr, 0, 0, 60, 40, on.surface(), x, y);
                return part;
            };
            const picture::Sheet expected = drawn(*this, 0, 0);
            EXPECT_TRUE(picture::same(drawn(wide, start, 0), expected, c.tolerance))
                << c.name << " at column " << start;
            EXPECT_TRUE(picture::same(drawn(high, 0, start), expected, c.tolerance)) << c.name << " at row " << start;
        }
}

TEST_F(Vector, ATextureKeepsToTheDevicesPixels) {
    const WORD rows[8] = {0x80, 0x40, 0x20, 0x10, 8, 4, 2, 1};  // a diagonal of set bits, which are white
    CBitmap pattern;
    pattern.CreateBitmap(8, 8, 1, 1, rows);
    const Bitmap image(pattern, nullptr);
    const TextureBrush brush(&image);
    const PointF corners[] = {{0, 0}, {20, 0}, {20, 20}, {0, 20}};
    // Moves the square to columns 3 to 22 and rows 2 to 21. The diagonal must not move with it: it
    // stays where x % 8 == y % 8, counted from the corner of the surface.
    graphics->TranslateTransform(3, 2);
    graphics->FillPolygon(&brush, corners, 4, FillModeAlternate);
    for (int y = 0; y < 24; ++y)
        for (int x = 0; x < 24; ++x)
            ASSERT_EQ(pixel(surface(), x, y) != 0, x >= 3 && x < 23 && y >= 2 && y < 22 && x % 8 == y % 8)
                << x << " " << y;
}

TEST_F(Vector, TextStandsOnItsBaseLineAndIsCentred) {
    CFont font;
    // A height of -32 makes the 2048 units 32 pixels, 64 units to a pixel. The advance of 604
    // units is 9.44 pixels, so centred in 60 it starts at 25.28, and the stem starts at 25.28 +
    // 201 / 64 = 28.42.
    ASSERT_TRUE(font.CreateFont(-32, 0, 0, 0, 400, 0, TRUE, 0, 0, 0, 0, 0, 0, L"DejaVu Sans"));
    const Font drawn(dc.GetSafeHdc(), font);
    StringFormat format(StringFormatFlagsNoClip);
    format.SetAlignment(StringAlignmentCenter);
    const SolidBrush white(kWhite);
    graphics->DrawString(L"I", 1, &drawn, {0, 0, 60, 10}, &format, &white);
    // In 2048 units: advance 604, the stem from 201 to 403, 1493 high; ascent 1901. So the stem reaches from 28.4 to
    // 31.6 and from 6.4 to 29.7, and the rule lies under the whole advance.
    EXPECT_NEAR(row(20, 28, 29)[0], 255 * 0.08, 20);
    // Pixel 28 ends at 28.5, so the stem covers 0.08 of it. Pixels 29 to 31 reach from 28.5 to
    // 31.5 and lie wholly inside the stem.
    EXPECT_EQ(row(20, 29, 32), (std::vector<int>{255, 255, 255}));
    EXPECT_EQ(row(5, 0, 60), std::vector<int>(60));
    // Row 7 begins at 6.5, just below the top of the stem at 6.4, so it is full, while row 5 ends
    // at 5.5 and must be empty.
    EXPECT_GT(row(7, 30, 31)[0], 250);
    int underlined = 0;
    for (const int v : row(31, 0, 60)) underlined += v > 100;
    EXPECT_NEAR(underlined, 9, 1);
}

TEST_F(Vector, WithoutAContextOrPixelsNothingHappens) {
    Graphics none(nullptr);
    const Pen pen(kRed, 1);
    const SolidBrush brush(kRed);
    const PointF corners[] = {{0, 0}, {20, 0}, {20, 20}};
    // Adds nothing to Image and so brings no pixels. It is drawn both without a context and on the
    // fixture's real one, and neither may paint anything.
    struct HostImage : Image {
    } image;
    for (const int mode : {SmoothingModeOff, SmoothingModeOn}) {
        none.SetSmoothingMode(mode);
        none.DrawLine(&pen, 0, 0, 10, 10);
        none.FillPolygon(&brush, corners, 3, FillModeAlternate);
        none.DrawImage(&image, 0, 0, 10, 10);
    }
    graphics->DrawImage(&image, 0, 0, 10, 10);
    // Made from a null font handle; text drawn with it must leave the surface black.
    const Font font(dc.GetSafeHdc(), nullptr);
    const StringFormat format(0);
    graphics->DrawString(L"A", 1, &font, {0, 0, 60, 10}, &format, &brush);
    EXPECT_EQ(picture::painted(surface()), 0);
}
