// The whole layer in one picture: contexts, regions, vector graphics, images and text on one bitmap. Set SCENE_PNG to a
// path to look at it.
#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>
#include <numbers>

#include "platform/context.h"
#include "platform/vector.h"
#include "tests/Picture.h"

using namespace Gdiplus;

namespace {
constexpr int kWidth = 640, kHeight = 400;

// The corners of a five-pointed star in drawing order. Each step turns by 144 degrees and so
// passes over one corner, which makes the sides cross; the first corner is at the top, for
// instance (370, 25) for a radius of 55 around (370, 80).
std::vector<POINT> star(int x, int y, int radius) {
    std::vector<POINT> points;
    for (int i = 0; i < 5; ++i) {
        const double angle = i * 4 * std::numbers::pi / 5 - std::numbers::pi / 2;
        points.push_back(
            {x + platform::to_int(radius * std::cos(angle)), y + platform::to_int(radius * std::sin(angle))});
    }
    return points;
}

void drawLines(CDC& dc) {
    for (int i = 0; i <= 12; ++i) {
        // Every third line is dotted, beginning with the upright one at i = 0. The green part
        // reaches 20 * 12 = 240 and stays within its byte.
        CPen pen(i % 3 ? PS_SOLID : PS_DOT, 1, RGB(40, 20 * i, 160));
        CPen* before = dc.SelectObject(&pen);
        dc.MoveTo(20, 20);
        dc.LineTo(20 + 10 * i, 140);
        // The pen lives for one round only, so the earlier one must be back in the context before
        // it goes.
        dc.SelectObject(before);
    }
    for (int i = 0; i < 5; ++i) {
        // Widths from 2 to 14 pixels, to show how corners are joined as lines grow thick.
        CPen pen(PS_SOLID, 2 + 3 * i, RGB(200, 40 * i, 0));
        CPen* before = dc.SelectObject(&pen);
        const POINT zigzag[] = {{170 + 26 * i, 30}, {185 + 26 * i, 80}, {170 + 26 * i, 130}};
        dc.Polyline(zigzag, 3);
        dc.SelectObject(before);
    }
}

void drawAreas(CDC& dc) {
    CBrush green(RGB(60, 160, 60)), blue(RGB(60, 90, 200));
    CBrush* before = dc.SelectObject(&green);
    dc.Polygon(star(370, 80, 55).data(), 5);
    // The first star was filled in the default mode, alternate, which leaves the pentagon in its
    // middle open. This one is filled throughout.
    dc.SetPolyFillMode(WINDING);
    dc.Polygon(star(480, 80, 55).data(), 5);
    dc.SelectObject(before);
    CRgn ring, hole, outer;
    outer.CreatePolygonRgn(star(585, 80, 55).data(), 5, WINDING);
    hole.CreateRectRgn(570, 70, 600, 100);
    // CombineRgn needs a target that exists already; its first shape doesn't matter, as the result
    // replaces it.
    ring.CreateRectRgn(0, 0, 1, 1);
    ring.CombineRgn(&outer, &hole, RGN_DIFF);
    dc.FillRgn(&ring, &blue);
}

// Draws in XOR, so that a second call with the same lines restores each pixel. The star is large
// enough to cross lines, areas, image and text, and as a polyline of five points it lacks its
// closing side.
void drawFeedback(CDC& dc) {
    const int before = dc.SetROP2(R2_XORPEN);
    CPen pen(PS_SOLID, 1, RGB(255, 255, 255)), wide(PS_SOLID, 7, RGB(255, 0, 255));
    for (CPen* p : {&pen, &wide}) {
        CPen* old = dc.SelectObject(p);
        dc.Polyline(star(300, 200, 190).data(), 5);
        dc.SelectObject(old);
    }
    dc.SetROP2(before);
}

void drawSmoothed(Graphics& g) {
    g.SetSmoothingMode(SmoothingModeOn);
    for (int i = 0; i < 12; ++i) {
        // The factor i goes up to 11, where the red part is 220 and the green part 110, so nothing
        // carries into the next byte. The widths go from 1 to 3.75 in quarters, which whole pixels
        // couldn't show.
        const Pen pen(0xFF000000 | 0x140A00u * i, 1.0f + i / 4.0f);
        const double angle = i * std::numbers::pi / 6;
        g.DrawLine(&pen, 90, 230, 90 + platform::to_int(70 * std::cos(angle)),
                   230 + platform::to_int(70 * std::sin(angle)));
    }
    const PointF leaf[] = {{190, 230}, {230, 140}, {300, 140}, {330, 230}, {300, 320}, {230, 320}, {190, 230}};
    // A start followed by two Bézier curves of three points each: two control points and an end.
    // The second curve ends at (190, 230), where the first began.
    const BYTE types[] = {0, 3, 3, 3, 3, 3, 3};
    const GraphicsPath path(leaf, types, 7, FillModeAlternate);
    const SolidBrush brush(0x80E0A000);
    const Pen edge(0xFF804000, 3);
    // Filled first, so that the inner half of the edge lies over the translucent area.
    g.FillPath(&brush, &path);
    g.DrawPath(&edge, &path);
}

void drawImage(Graphics& g) {
    std::vector<DWORD> pixels;
    // Squares of 8 pixels, light ones alternating with a gradient that reaches 47 * 5 = 235 in red
    // and 31 * 7 = 217 in green.
    for (int y = 0; y < 32; ++y)
        for (int x = 0; x < 48; ++x)
            pixels.push_back((x / 8 + y / 8) % 2 ? 0xF0F0F0 : DWORD(x * 5) << 16 | DWORD(y * 7) << 8);
    Bitmap image(48, 32, pixels.data());
    const UINT state = g.Save();
    g.TranslateTransform(470, 230);
    g.RotateTransform(30);
    // Three times its size and centred on the origin, so that it turns about its own middle, which
    // the translation has put at (470, 230).
    g.DrawImage(&image, -72, -48, 144, 96);
    // The text is drawn with the same graphics afterwards and would be turned as well.
    g.Restore(state);
}

void drawText(CDC& dc, Graphics& g) {
    CFont font;
    // A failure ends this function alone; the test goes on with a scene without text, but counts
    // as failed.
    ASSERT_TRUE(font.CreateFont(-40, 0, 0, 0, 700, 0, TRUE, 0, 0, 0, 0, 0, 0, L"DejaVu Sans"));
    const Font face(dc.GetSafeHdc(), font);
    StringFormat format(StringFormatFlagsNoClip);
    format.SetAlignment(StringAlignmentCenter);
    const SolidBrush brush(0xFF203060);
    const std::wstring text = L"One line of text: ÄÖ§ 90°";
    g.DrawString(text.c_str(), static_cast<int>(text.size()), &face, {0, 335, kWidth, 50}, &format, &brush);
}
}  // namespace

TEST(Scene, EverythingDrawsOnOneBitmapAndFeedbackLeavesNothing) {
    CDC dc;
    CBitmap bitmap;
    dc.CreateCompatibleDC(nullptr);
    ASSERT_TRUE(bitmap.CreateCompatibleBitmap(&dc, kWidth, kHeight));
    dc.SelectObject(&bitmap);
    const RECT all{0, 0, kWidth, kHeight};
    dc.FillSolidRect(&all, RGB(250, 250, 245));
    const platform::Surface& surface = dc.GetSafeHdc()->surface();

    // Works on the same context as dc, so the calls of both kinds land on one surface in the order
    // in which they are made.
    Graphics graphics(dc.GetSafeHdc());
    drawLines(dc);
    drawAreas(dc);
    drawSmoothed(graphics);
    drawImage(graphics);
    drawText(dc, graphics);
    const picture::Sheet before(surface);
    drawFeedback(dc);
    // Without this check the test would also pass if the feedback drew nothing at all.
    EXPECT_FALSE(picture::same(before, surface));
    drawFeedback(dc);
    EXPECT_TRUE(picture::same(before, surface));
    if (const char* path = std::getenv("SCENE_PNG")) picture::savePng(surface, path);
}
