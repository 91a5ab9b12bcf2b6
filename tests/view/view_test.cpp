/*
 * Checks the arithmetic that carries a point from document units to logic units and on to pixels,
 * and back. The logic units split a square of the document into 2^30 steps a side, and the view is
 * a window into that square. A test builds its own view, changes it by zoom, pan, size or scale,
 * and reads the outcome through the conversions. Refused changes are caught by comparing snapshots
 * taken before and after. Background colours and line widths come last, apart from this geometry.
 */
#include "inc/KyViewData.h"

#include <gmock/gmock.h>

#include <functional>
#include <limits>
#include <random>

#include "platform/test.h"

namespace {

constexpr double kInfinity = std::numeric_limits<double>::infinity();
constexpr double kNaN = std::numeric_limits<double>::quiet_NaN();

struct View : KyViewData {
    explicit View(int w = 800, int h = 600) : KyViewData(nullptr, w, h) {}
    using KyViewData::AllCalculateOrthoDisplayParameter;
    using KyViewData::stuCDPRet;
    using KyViewData::ViewOverflowStatus;
    // Everything that a refused change must leave alone.
    std::vector<double> state() const {
        // Snapshots are compared without tolerance. A NaN that got in would show as well, since
        // NaN never equals itself. The last two values pass through the whole conversion, so they
        // also depend on the turn.
        return {GetDx1(),     GetDy1(),     GetDscale(),       GetVscale(),    GetVLBx(),     GetVLBy(),
                GetDVscale(), GetViewAng(), GetRotationVLBx(), DxToVx(10, 20), DyToVy(10, 20)};
    }
};

TEST(ViewData, ANewViewShowsOneUnitAPixelInTheMiddleOfItsSquare) {
    View::stuCDPRet at;
    // The square's side is 16 * 800 = 12800, with its middle at 400, 300. Its left edge is then at
    // 400 - 6400 = -6000 and its bottom at 300 - 6400 = -6100, so the view's corner at 0, 0 lies
    // 6000 and 6100 pixels inside it.
    View::AllCalculateOrthoDisplayParameter(1.0, 400, 300, 800, 600, at, 16.0);
    EXPECT_EQ(at.dDscale, 12800 / 1073741824.0);
    EXPECT_EQ(at.dDx1, 400 - 6400);
    EXPECT_EQ(at.dVLBx, 6000);
    EXPECT_EQ(at.dVLBy, 6100);

    const View view;
    EXPECT_EQ(view.GetVylongJs(), 599);
    EXPECT_EQ(view.ViewOverflowStatus(), 0u);
    EXPECT_NEAR(view.VxToDx(400, 299), 400, 1e-9);
    // Document 10 is 6010 from the square's left edge, or 504155340.8 logic units. Cut to
    // 504155340 this gives pixel 9.99999, which is cut again to 9.
    EXPECT_EQ(view.Display_DxToVVx(10, 0), 9) << "coordinates truncate";
}

TEST(ViewData, WholeResultsTruncateTowardZero) {
    const View view;
    const double unit = view.GetDscale();
    EXPECT_EQ(view.DxToLx(view.GetDx1() - 2.7 * unit), -2);
    EXPECT_NEAR(view.DxToLxDouble(view.GetDx1() - 2.7 * unit), -2.7, 1e-6);
}

// Zoomed in and out, turned, panned and far from the origin: a document point goes to its pixel and back.
TEST(ViewData, PointsReturnFromTheirPixels) {
    std::mt19937 random(7);
    std::uniform_real_distribution<double> spread(-1, 1);
    for (const double centre : {0.0, 4.5e6})
        for (const double size : {1e-3, 50.0, 1e7})
            for (const double angle : {0.0, 0.7, M_PI / 2}) {
                View view;
                view.ZoomW(centre - size, centre - size, centre + size, centre + size, &angle);
                unsigned status;
                view.OffsetLogicBase(37, -15, status);
                const double pixel = view.GetDVscale();
                for (int i = 0; i < 20; ++i) {
                    const KtGePoint2d d(centre + size * spread(random), centre + size * spread(random));
                    const KtGePoint3d v = view.DpointToVpoint(d);
                    const KtGePoint2d back = view.VpointToDpoint2d(v.convertXYPlanar2d());
                    // Around 4.5e6 the second term allows 4.5e-6 for the rounding of large
                    // doubles. At the closest zoom a pixel is only about 0.002 / 600 = 3.3e-6, so
                    // the first term alone would allow just 3.3e-9.
                    EXPECT_LT(back.distanceTo(d), pixel * 1e-3 + centre * 1e-12);
                    // The whole pixel of the logic point is the pixel that the exact point lies in, or its neighbour.
                    EXPECT_NEAR(view.Display_DxToVVx(d.x, d.y), v.x, 2.01);
                    EXPECT_NEAR(view.Display_DyToVVy(d.x, d.y), v.y, 2.01);
                }
            }
}

TEST(ViewData, OneAxisFormsAgreeInAnUnturnedView) {
    View view;
    view.ZoomW(-100.3, 20.7, 431.9, 600);
    for (const int l : {-536870912, -1, 0, 1, 500000000, 536870912, 536999999}) {
        EXPECT_EQ(view.Display_LxToMemBmpVxOnRotation(l), view.Display_LxToMemBmpVx(l, 12345));
        EXPECT_EQ(view.Display_LyToVVyOnRotation(l), view.Display_LyToVVy(12345, l));
        // The two y values count from opposite edges, so for one point they add up to the height
        // less one, 599.
        EXPECT_EQ(view.Display_LyToVVyDouble(7, l) + view.Display_LyToMemBmpVyDouble(7, l), view.GetVylongJs());
        EXPECT_NEAR(view.Display_LxToVVxDoubleExOnRotation(l) - view.Display_LxToVVxDoubleEx(l, 0),
                    view.GetVLBx() - std::trunc(view.GetVLBx()), 1e-6);
    }
}

TEST(ViewData, CornersFarOutsideKeepTheirSide) {
    platform::test::expect({L"dVscale <= c_dVscaleMax"});
    const View view;
    // Converting a double beyond the range of int is undefined in C++, so results have to be
    // clamped first. Y runs the other way on the screen, hence a huge positive y ends at the
    // lowest int. NaN lies on neither side and becomes 0.
    EXPECT_EQ(view.Display_LxToVVxDouble(1e30, 0), std::numeric_limits<int>::max());
    EXPECT_EQ(view.Display_LyToVVyDouble(0, 1e30), std::numeric_limits<int>::min());
    EXPECT_EQ(view.Display_LxToVVxDoubleOnRotation(-1e300), std::numeric_limits<int>::min());
    EXPECT_EQ(view.DxToLx(-kInfinity), std::numeric_limits<int>::min());
    EXPECT_EQ(view.DxToLx(kNaN), 0);

    View near;  // so near that a logic unit is wider than any number of pixels
    ASSERT_TRUE(near.ZoomWindowOfAlwaysReCalc(0, 0, 800, 600, nullptr, 1e300));
    EXPECT_EQ(near.Display_LxToMemBmpVx(1 << 30, 0), std::numeric_limits<int>::max());
    EXPECT_EQ(near.Display_LyToVVy(0, 1 << 30), std::numeric_limits<int>::min());
    EXPECT_EQ(near.Display_LxToVVxOnRotation(-1), std::numeric_limits<int>::min());
}

TEST(ViewData, ZoomsInsideTheSquareKeepIt) {
    View view;
    const double dx1 = view.GetDx1(), dscale = view.GetDscale();
    view.ZoomW(1000, 1000, 1400, 1300);
    EXPECT_EQ(view.GetDx1(), dx1);
    EXPECT_EQ(view.GetDscale(), dscale);
    EXPECT_NEAR(view.VxToDx(400, 299.5), 1200, 1e-6);

    const auto before = view.state();
    unsigned status = 0;
    // The y range of 0 to 100 lies well inside the square. Taken as 2e5 high like the width, it
    // reaches 1e5 either way from its middle at 50 and passes bottom and top too, so all four bits
    // are set.
    EXPECT_FALSE(view.OnlyZoomW(-1e5, 0, 1e5, 100, status));
    EXPECT_EQ(status, 0xFu) << "the larger side counts in both directions";
    bool recalculate = false;
    view.ZoomWTest(-1e5, 0, 1e5, 100, recalculate, status);
    EXPECT_TRUE(recalculate);
    EXPECT_EQ(view.state(), before);

    view.ZoomW(-1e5, 0, 1e5, 100);
    EXPECT_NEAR(view.GetDscale() * KyViewData::c_uiLlong, 16 * 2e5, 1e-3) << "a new square";
    EXPECT_TRUE(platform::test::entries(platform::LogKind::assertion).empty()) << "it needs no display";
}

TEST(ViewData, RefusedWindowsChangeNothing) {
    View view;
    const auto before = view.state();
    const double angle = M_PI / 2, notANumber = kNaN;
    view.ZoomW(0, 0, 10, 0, &angle);  // a line along an axis, there and here
    view.ZoomW(5, 5, 5, 5, &angle);
    view.ZoomW(0, 0, kInfinity, 10, &angle);
    view.ZoomW(0, kNaN, 10, 10);
    view.ZoomW(0, 0, 10, 10, &notANumber);
    EXPECT_FALSE(view.ZoomWindowOfAlwaysReCalc(-kInfinity, 0, 10, 10, &angle));
    unsigned status = 77;
    EXPECT_FALSE(view.OnlyZoomW(0, 0, kNaN, 10, status));
    // A window that isn't finite is turned down without an overflow being reported, so status
    // keeps what the caller put there and tells nothing about this call.
    EXPECT_EQ(status, 77u);
    view.SetDxy1(kNaN, 0);
    view.SetDscale(kNaN);
    EXPECT_EQ(view.state(), before);
}

TEST(ViewData, AWindowOfATurnedViewMayHaveItsCornersSideBySide) {
    const double angle = M_PI / 4;
    // The corners 0, 0 and 100, 0 are 100 apart, which at 45 degrees is 70.71 along each axis of
    // the view. The height of 600 pixels is the tighter limit, so a pixel is 70.71 / 600 = 0.118
    // units.
    constexpr double side = 100 * M_SQRT1_2;
    const struct {
        const char* what;
        std::function<void(View&)> zoom;
        double pixel = side / 600;
    } cases[] = {
        {"with the angle", [&](View& v) { v.ZoomW(0, 0, 100, 0, &angle); }},
        {"of a view already turned", [&](View& v) { v.ZoomW(0, 0, 9, 5, &angle), v.ZoomW(0, 0, 100, 0); }},
        {"upright", [&](View& v) { v.ZoomW(50, -50, 50, 50, &angle); }},
        {"into a new square", [&](View& v) { v.ZoomWindowOfAlwaysReCalc(0, 0, 100, 0, &angle); }},
        {"a square of the document", [&](View& v) { v.ZoomW(0, -50, 100, 50, &angle); }, 2 * side / 800},
    };
    // In the last case only the two given corners count. They lie 141.42 apart along the view's x
    // axis and level in y, so the width decides with 141.42 / 800. A box round all four turned
    // corners would need 141.42 / 600.
    for (const auto& c : cases) {
        View view;
        c.zoom(view);
        EXPECT_NEAR(view.GetDVscale(), c.pixel, 1e-9) << c.what;
        EXPECT_NEAR(view.DxToVx(50, 0), 400, 1e-6) << c.what;
        EXPECT_NEAR(view.DyToVy(50, 0), 299.5, 1e-6) << c.what;
    }
}

// Their corners turn beyond the ends of double.
TEST(ViewData, WindowsThatCannotBeTurnedAreRefused) {
    // The window's width is still finite, exactly the largest double. Turned by 0.5 it grows by
    // cos 0.5 + sin 0.5 = 1.36 and becomes infinite.
    constexpr double far = std::numeric_limits<double>::max() / 2;
    const double angle = 0.5;
    View view(1000, 10);
    const auto before = view.state();
    view.ZoomW(-far, -far, far, far, &angle);
    EXPECT_FALSE(view.ZoomWindowOfAlwaysReCalc(-far, -far, far, far, &angle));
    EXPECT_EQ(view.state(), before);
    // This zoom leaves the view turned, so the next one, though it passes no angle, must still
    // turn its corners and is refused. The last zoom shows that the view remains usable.
    view.ZoomW(0, 0, 1000, 10, &angle);
    view.ZoomW(-far, -far, far, far);
    view.ZoomW(0, 0, 1000, 10);
    EXPECT_NEAR(view.DxToVx(500, 5), 500, 1);
}

TEST(ViewData, SizesNearTheEndsOfIntSaturate) {
    platform::test::expect({L"dVscale <= c_dVscaleMax"});
    View view;
    for (const int size : {std::numeric_limits<int>::min(), std::numeric_limits<int>::max()}) {
        view.SetViewSize(size, size, false);
        EXPECT_EQ(view.GetVxlong(), size) << "as given";
        EXPECT_NEAR(view.GetVylongJs(), size - 1.0, 1);
        double x1, y1, x2, y2;
        view.GetVisibleDocOrthRect(x1, y1, x2, y2);
        view.ReCalcData(10, 10, -1);
    }
    view.SetViewSize(800, 600, false);
    view.ZoomW(0, 0, 800, 600);
    EXPECT_NEAR(view.DxToVx(400, 300), 400, 1);
    for (const double far : {2e9, 1e300}) {
        EXPECT_GT(view.Display_VpointToVVpoint(KtGePoint2d(far, 0)).x, 800);
        EXPECT_LT(view.Display_VpointToVVpoint(KtGePoint2d(-far, 0)).x, 0);
    }
    const View tall(1, std::numeric_limits<int>::max());
    EXPECT_NEAR(tall.Display_LyToVVyDoubleExOnRotation(0), 2.0 * tall.GetVylongJs(), 2);
}

TEST(ViewData, ADeepZoomKeepsItsScale) {
    View view;
    view.ZoomW(0, 0, 1e-6, 1e-6);
    EXPECT_NEAR(view.GetDVscale() * 599, 1e-6, 5e-9);
    // In the first square a logic unit is 12800 / 2^30 = 1.2e-5 wide, about 7000 of the new
    // pixels. The limit is one pixel, so the zoom has to make a finer square.
    EXPECT_LE(view.GetVscale(), 1.0);
}

TEST(ViewData, PansStopAtTheEdgeAxisByAxis) {
    View view;
    unsigned status = 0;
    EXPECT_TRUE(view.OffsetLogicBase(100, 0, status));
    EXPECT_NEAR(view.VxToDx(0, 599), 100, 1e-6);
    // True means that an axis has moved: x is turned down here, but y still goes its 50. Further
    // down, a lone y past the bottom and a pan by nothing both give false.
    EXPECT_TRUE(view.OffsetLogicBase(100000, 50, status));
    EXPECT_EQ(status, KyViewData::kOverflowRight);
    EXPECT_NEAR(view.VyToDy(0, 599), 50, 1e-6);
    EXPECT_FALSE(view.OffsetLogicBase(0, -100000, status));
    EXPECT_EQ(status, KyViewData::kOverflowBottom);
    EXPECT_FALSE(view.OffsetLogicBase(0, 0, status));

    const double turned = M_PI / 2;
    view.ZoomW(0, 0, 800, 600, &turned);
    const double x = view.VxToDx(10, 10), y = view.VyToDy(10, 10), pixel = view.GetDVscale();
    EXPECT_TRUE(view.OffsetLogicBase(20, 0, status));
    EXPECT_NEAR(view.VxToDx(10, 10), x, 1e-6);
    EXPECT_NEAR(view.VyToDy(10, 10), y + 20 * pixel, 1e-6) << "along the view's own axis";
}

TEST(ViewData, OverflowIsToldFarFromTheSquare) {
    View view;
    view.SetViewBase(-1000, 100);
    EXPECT_EQ(view.ViewOverflowStatus(), KyViewData::kOverflowLeft);
    view.SetViewBase(1e12, 100);
    EXPECT_EQ(view.ViewOverflowStatus(), KyViewData::kOverflowRight);
}

TEST(ViewData, ScalesAndSizesThatDoNotFitAreRefused) {
    platform::test::expect({L"!zero"});
    View view;
    const auto before = view.state();
    KyViewData::ScaleError error;
    EXPECT_FALSE(view.SetVscale(1.5, error));
    EXPECT_EQ(error, KyViewData::kVscaleTooLarge);
    for (const double scale : {view.GetVscale() / 10, 0.0, kNaN}) {
        EXPECT_FALSE(view.SetVscale(scale, error));
        EXPECT_EQ(error, KyViewData::kViewOutOfLogicRange);
    }
    unsigned status;
    // Counted from the base at 6000, the right edge would come to 26000, past the square's 12800
    // pixels. The height of 100 fits, so only one flag is set.
    EXPECT_FALSE(view.SetViewSize(20000, 100, status));
    EXPECT_EQ(status, KyViewData::kOverflowRight);
    EXPECT_EQ(view.state(), before);
    EXPECT_EQ(view.GetVxlong(), 800);
    view.SetViewSize(0, 0, false);
    // An empty view gives 0, not the -1 that height less one would come to.
    EXPECT_EQ(view.GetVylongJs(), 0);
}

TEST(ViewData, ANewSquareRoundTheViewFollowsTheDrawingsSize) {
    // The factor is the side of the new square in view widths. A drawing as large as the view gets
    // 16 * 800 = 12800, one three times as large gets 512 * 800, and an empty one gets the same 16
    // as the first.
    const struct { double drawing, factor; } cases[] = {{3, 512}, {1, 16}, {0.25, 4}, {0, 16}};
    for (const auto& c : cases) {
        View view;
        const double x = view.VxToDx(0, 599), y = view.VyToDy(0, 599), pixel = view.GetDVscale();
        view.ReCalcData(800 * c.drawing, 600 * c.drawing, -1.0);
        EXPECT_NEAR(view.GetDscale() * KyViewData::c_uiLlong / 800, c.factor, 1e-6);
        EXPECT_NEAR(view.VxToDx(0, 599), x, 1e-6);
        EXPECT_NEAR(view.VyToDy(0, 599), y, 1e-6);
        EXPECT_NEAR(view.GetDVscale(), pixel, 0.002);
    }
}

TEST(ViewData, PaperSpaceHasItsOwnBackground) {
    View view;
    view.SetBkColor(0x123456);
    view.SetBkGradientColor(0x654321, 2);
    int mode = -1;
    EXPECT_EQ(view.GetBkGradientColor(mode), 0x654321u);
    view.SetIsPaperSpace(true);
    EXPECT_EQ(view.GetBkFillColor(), 0xA9A9A9u);
    EXPECT_EQ(view.GetBkGradientColor(mode), 0x123456u);
    EXPECT_EQ(mode, 0);
    view.SetIsPrintSeting(true);
    EXPECT_EQ(view.GetBkFillColor(), 0x123456u);
}

TEST(ViewData, KnowsHowWideLinesAreShown) {
    KyViewData view(nullptr, 100, 100);
    EXPECT_EQ(view.ShownWidth(30), 1) << "widths aren't shown";
    view.SetIsShowWidth(true);
    // The width is scale times weight within limits: 0.5 * 30 = 15 is kept, while 0.5 * 1 is
    // raised to 1. Scale 0 still shows weight 30 as 3, and scale 500 gives 100 instead of 500.
    const struct {
        double scale;
        unsigned weight;
        double width;
    } cases[] = {{0.5, 30, 15}, {0.5, 1, 1}, {0, 30, 3}, {500, 1, 100}};
    for (const auto& c : cases) {
        view.SetShowWidthScale(c.scale);
        EXPECT_DOUBLE_EQ(view.ShownWidth(c.weight), c.width) << c.scale;
    }
}
}  // namespace
