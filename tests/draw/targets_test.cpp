/*
 * Paints small shapes onto an in-memory page through the screen, blinking, printing and smoothing
 * targets, and compares the pixels with pictures written as text or with colour values. Plain
 * lines and pixels are given with y upward, while the functions that take a width count y from the
 * top row. The last test paints nothing: it checks the coordinates that the view adapters derive
 * from one shared view. Black-and-white printing is a global setting, so the tests that depend on
 * it set it themselves.
 */
#include <gmock/gmock.h>

#include <functional>

#include "inc/KernelSettings.h"
#include "inc/KyCDCViewData.h"
#include "inc/KyDisplayDC.h"
#include "inc/KyDrawCDC.h"
#include "platform/test.h"
#include "tests/Picture.h"

namespace {
using Ky::stuPixel;

// The third colour is needed because a dotted line in pure white comes out black, which can't be
// told from an empty page.
const stuPixel white(0xFFFFFF), red(0xFF0000), almostWhite(0xFFFFFE);

struct Page : KyBmpDC {
    explicit Page(int w = 8, int h = 5) : KyBmpDC(CRect(0, 0, w, h), std::make_unique<CDC>().get()) {}
    platform::Surface surface() const { return platform::test::picture(GetSafeHdc()); }
    DWORD pixel(int x, int y) const { return picture::pixel(surface(), x, y); }
};

Ky::stuLineGraphProperty property(stuPixel colour, unsigned weight = 0) {
    Ky::stuLineGraphProperty p;
    p.color = colour;
    p.lineWeight = weight;
    return p;
}

TEST(DrawTargets, WhatEachPaints) {
    Ky::SetIsUseBlackAndWhitePrint(false);
    const Ky::stuLineGraphProperty heavyRed = property(red, 100);
    CBrush blinkBrush(RGB(255, 0, 0));
    POINT bend[] = {{1, 1}, {4, 1}, {4, 3}};
    // The 4 is the last row of a five-row page, so y lands in row 4 - y: the dot at (1, 0) marks
    // column 1 of row 4.
    const auto screen = [](CDC& dc) { return KyDrawCDCEx(&dc, 4, false); };
    const auto dotted = [](CDC& dc) { return KyDrawCDCEx(&dc, 4, true); };
    const auto blink = [&](CDC& dc) { return KyTwinkeDrawDC(&dc, 4, &blinkBrush, RGB(255, 0, 0)); };
    const auto print = [&](CDC& dc) { return KyPrintDC(&dc, 1.0, 4, 2.0, 1); };
    const struct {
        const char* name;
        std::function<void(CDC&)> draw;
        DWORD colour;
        const char* picture;
    } examples[] = {
        {"a line, y upward", [&](CDC& dc) { screen(dc).DrawLine(1, 4, 5, 0, white); }, 0xFFFFFF,
         ".#......\n..#.....\n...#....\n....#...\n........\n"},
        {"a dot", [&](CDC& dc) { screen(dc).DrawPixel(1, 0, white); }, 0xFFFFFF,
         "........\n........\n........\n........\n.#......\n"},
        {"both ends equal", [&](CDC& dc) { screen(dc).DrawLine(1, 0, 1, 0, white); }, 0xFFFFFF,
         "........\n........\n........\n........\n.#......\n"},
        {"a wide line, y downward", [&](CDC& dc) { screen(dc).DrawLineShowWidth(2, 1, 4, 1, white, 2); }, 0xFFFFFF,
         ".####...\n.####...\n........\n........\n........\n"},
        {"a wide polyline", [&](CDC& dc) { screen(dc).DrawLinesShowWidth(bend, 3, red, 1); }, 0xFF0000,
         "........\n.####...\n....#...\n........\n........\n"},
        {"dots", [&](CDC& dc) { dotted(dc).DrawLine(0, 4, 8, 4, almostWhite); }, 0xFFFFFE,
         "###...##\n........\n........\n........\n........\n"},
        {"one dot in five",
         [&](CDC& dc) {
             // Through GDI+ the dotted line has another rhythm: one pixel painted and four left
             // out, where the plain one paints three and leaves three.
             KyDrawCDCEx target(&dc, 4, true);
             target.SetUseGdiPlus(true);
             target.DrawLine(0, 4, 8, 4, red);
         },
         0xFF0000, "#....#..\n........\n........\n........\n........\n"},
        {"in the unit's colour and weight",
         [&](CDC& dc) {
             KyPrintDC target = print(dc);
             // The property wins over the white passed to DrawLine, and its weight of 100 gives
             // the full unit width of 2.0, hence two rows.
             target.SetLineGraphProperty(&heavyRed);
             target.DrawLine(2, 3, 4, 3, white);
         },
         0xFF0000, ".####...\n.####...\n........\n........\n........\n"},
        {"with the caller's pen",
         [&](CDC& dc) {
             CPen blue(PS_SOLID, 1, RGB(0, 0, 255));
             // Thin lines of a blinking target use the pen already selected in the page: neither
             // the white argument nor the red blink colour shows.
             dc.SelectObject(&blue);
             blink(dc).DrawLine(1, 4, 4, 4, white);
         },
         0x0000FF, ".###....\n........\n........\n........\n........\n"},
        {"wide in the blink colour", [&](CDC& dc) { blink(dc).DrawLineShowWidth(2, 1, 4, 1, white, 2); }, 0xFF0000,
         ".####...\n.####...\n........\n........\n........\n"},
    };
    for (const auto& e : examples) {
        // A page shared between examples would carry marks of the same colour into the next
        // picture.
        Page page;
        e.draw(page);
        EXPECT_EQ(picture::text(page.surface(), e.colour), e.picture) << e.name;
    }
}

// A pixel drawn twice in XOR mode is gone, also where a line has shrunk to a point.
TEST(DrawTargets, FeedbackIsTakenBack) {
    Page page;
    KyDrawCDCEx target(&page, 4, false);
    page.SetROP2(R2_XORPEN);
    // The first round leaves nine pixels: one for the line without length, seven for the line
    // whose end at x 7 isn't drawn, and one for the dot. They don't overlap, so the second round
    // clears them exactly.
    for (int i = 0; i < 2; ++i) {
        target.DrawLine(3, 3, 3, 3, white);
        target.DrawLine(0, 0, 7, 2, white);
        target.DrawPixel(5, 4, white);
        EXPECT_EQ(picture::painted(page.surface()), i == 0 ? 9 : 0);
    }
}

TEST(DrawTargets, PrintedWidths) {
    Page page;
    // A weight counts as hundredths of 4.0 with the fraction cut off: 50 gives 2, and 211 gives
    // 8.44, so 8. Weights of 0, 212 and the largest number fall back to the 2.0. With 0 as the
    // last argument the weight is ignored, and 2.9 is cut to 2.
    KyPrintDC byWeight(&page, 2.0, 4, 4.0, 1), plain(&page, 2.9, 4, 4.0, 0);
    EXPECT_EQ(byWeight.GetUnitColor(), 0xFFFFFFu);
    for (const auto& [weight, width] :
         {std::pair(50u, 2), {0u, 2}, {211u, 8}, {212u, 2}, {0xFFFFFFFFu, 2}, {100u, 4}}) {
        const Ky::stuLineGraphProperty p = property(red, weight);
        byWeight.SetLineGraphProperty(&p);
        plain.SetLineGraphProperty(&p);
        EXPECT_EQ(byWeight.GetUnitLineWidth(), width) << weight;
        EXPECT_EQ(plain.GetUnitLineWidth(), 2) << weight;
    }
    const Ky::stuLineGraphProperty p = property(red, 100);
    byWeight.SetLineGraphProperty(&p);
    // The setting is looked up when the colour is asked for, so the same target answers black now
    // and red once it is switched back.
    Ky::SetIsUseBlackAndWhitePrint(true);
    EXPECT_EQ(byWeight.GetDrawColor(), 0u);
    Ky::SetIsUseBlackAndWhitePrint(false);
    EXPECT_EQ(byWeight.GetDrawColor(), RGB(255, 0, 0));
    // 4.0 times 1.6 is 6.4, cut to 6.
    Ky::SetPrintLineWidthXs(1.6);
    EXPECT_EQ(byWeight.GetUnitLineWidth(), 6);
}

TEST(DrawTargets, DottedWhiteIsBlackButInXorMode) {
    Page page;
    // On blue a black line can be told from a blank page, and XOR with white has a visible result:
    // 0x0000FF becomes 0xFFFF00.
    page.FillSolidColor(RGB(0, 0, 255));
    KyDrawCDCEx target(&page, 4, true);
    target.DrawLine(0, 4, 8, 4, white);
    target.DrawLineShowWidth(0, 1, 8, 1, white, 1);
    EXPECT_EQ(page.pixel(0, 0), 0u);
    EXPECT_EQ(page.pixel(0, 1), 0u);
    page.SetROP2(R2_XORPEN);
    target.DrawLine(0, 2, 8, 2, white);
    EXPECT_EQ(page.pixel(0, 2), 0xFFFF00u);
}

TEST(DrawTargets, ABlinkingTargetKeepsTheCallersObjects) {
    Page page;
    CBrush blink(RGB(255, 0, 0)), other(RGB(0, 255, 0));
    CPen pen(PS_SOLID, 1, 0);
    KyTwinkeDrawDC target(&page, 4, &blink, RGB(255, 0, 0));
    EXPECT_EQ(target.SelectPen(&pen), nullptr);
    EXPECT_EQ(target.SelectBrush(&other), nullptr);
    EXPECT_NE(target.SelectObject(&pen), nullptr);
    CRgn region;
    region.CreateRectRgn(1, 1, 3, 3);
    // Green is asked for, but the region has to come out in the red of the blink brush.
    target.FillRgn(region, &other);
    EXPECT_EQ(page.pixel(1, 1), 0xFF0000u);
}

TEST(DrawTargets, SmoothLines) {
    Page page(20, 10);
    KyHighQualityDrawCDC target(&page, 20, 10);
    target.DrawPixel(3, 0, white);
    target.DrawLine(5, 0, 5, 0, white);
    EXPECT_EQ(picture::painted(page.surface()), 2);
    EXPECT_EQ(page.pixel(3, 9), 0xFFFFFFu);
    target.DrawLine(2, 8, 17, 4, white);
    // At x 9 the line is at y 6.13, or 2.87 rows from the top, so it covers row 3 in part. White
    // on black makes one channel enough to read the coverage.
    const DWORD middle = page.pixel(9, 3) & 0xFF;
    EXPECT_TRUE(middle > 0 && middle < 255) << middle;
    POINT line[] = {{0, 6}, {19, 6}};
    // A count of 1 has to paint nothing, although the array holds two points.
    target.DrawLinesShowWidth(line, 1, red, 3);
    EXPECT_EQ(page.pixel(9, 6), 0u);
    target.DrawLinesShowWidth(line, 2, red, 3);
    EXPECT_EQ(page.pixel(9, 6), 0xFF0000u);
    EXPECT_EQ(page.pixel(9, 7), 0xFF0000u);

    CDC none;
    KyHighQualityDrawCDC nowhere(&none, 20, 10);
    nowhere.DrawLine(2, 8, 17, 4, white);
    nowhere.DrawLinesShowWidth(line, 2, white, 3);
}

TEST(DrawTargets, Adapters) {
    const KyViewData view(nullptr, 800, 600);
    const double l = view.DxToLxDouble(100), m = view.DyToLyDouble(50);

    const KyXorDrawViewData onScreen(&view);
    const KyHighQualityDrawViewData smooth(view);
    for (const KyCDCViewData* adapter :
         {static_cast<const KyCDCViewData*>(&onScreen), static_cast<const KyCDCViewData*>(&smooth)}) {
        EXPECT_NEAR(adapter->LxToVVxEx(l, m), 100, 1e-6);
        EXPECT_NEAR(adapter->LyToMemBmpVyEx(l, m), 50, 1e-6);
        EXPECT_NEAR(adapter->LyToVVyEx(l, m), 549, 1e-6);
        EXPECT_EQ(adapter->LyToMemBmpVy(l, m) + adapter->LyToVVy(l, m), 599);
        EXPECT_EQ(adapter->VlongToLlong(1), view.VlongToLlong(1));
        EXPECT_EQ(adapter->GetBkColor(), view.GetBkColor());
    }

    // Printed at 2.5 pixels a unit, 7 to the right and 125.7 up.
    KtGeMatrix2d device = KtGeMatrix2d::translation({7, 125.7}) * KtGeMatrix2d::scaling(2.5, KtGePoint2d::kOrigin);
    const KyPrintViewData onPaper(&device, 2.5, &view, 1000);
    EXPECT_NEAR(onPaper.LxToVVxEx(l, m), 257, 1e-6);
    EXPECT_EQ(onPaper.LyToMemBmpVy(l, m), 250);
    // The whole-number form subtracts the 250 that was already cut, while the exact one subtracts
    // 250.7. Cutting 749.3 would therefore give another row.
    EXPECT_EQ(onPaper.LyToVVy(l, m), 750);
    EXPECT_NEAR(onPaper.LyToVVyEx(l, m), 749.3, 1e-6);
    EXPECT_EQ(onPaper.VlongToLlong(10), view.DlongToLlong(4.0));
    EXPECT_NEAR(onPaper.LlongToVlongEx(view.DlongToLlongDouble(4)), 10, 1e-6);
    EXPECT_EQ(onPaper.GetBkColor(), 0xFFFFFFu);
}
}  // namespace
