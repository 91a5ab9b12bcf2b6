/*
 * Draws through device contexts into small bitmaps and compares the result with text, one
 * character for a pixel: a dot for black, # for white and ? for another colour. Most cases build a
 * Memory, select pens, brushes or regions into it, draw, and read the picture back. Others check
 * handles, return values and the number of live objects of a kind, which should be back at its old
 * value when a scope ends. Calls such as fail() and set_sys_color() change state of the whole
 * process, so they come right before the step that they are meant for.
 */
#include "platform/dc.h"

#include "platform/context.h"
#include "platform/test.h"
#include "tests/Picture.h"

namespace {
using platform::Resource;
using platform::Surface;
using platform::test::live;
using Points = std::vector<POINT>;

constexpr COLORREF white = 0xFFFFFF, red = 0x0000FF;  // as pixels: 0xFFFFFF, 0xFF0000

// A memory context on a bitmap of its own, which begins black.
struct Memory : CDC {
    // The bitmap is a member and so is destroyed before the CDC base, while it is still selected.
    // The cases that count live bitmaps cover this order too.
    Memory(int w, int h) {
        CreateCompatibleDC(nullptr);
        bitmap.CreateCompatibleBitmap(nullptr, w, h);
        SelectObject(&bitmap);
    }
    Surface surface() const { return platform::test::picture(m_hDC); }
    std::string text() const { return picture::text(surface()); }
    CBitmap bitmap;
};

void polygon(CDC& dc, const Points& points) { dc.Polygon(points.data(), static_cast<int>(points.size())); }

// Corners at 0 and 4, 0 and 3 give 5 by 4 pixels with a pen, since the edge is drawn on the far
// sides too, but 4 by 3 without one. The picture has to be the same in both modes: on black, XOR
// changes nothing unless a pixel is touched twice. If the brush also filled under the edge, white
// and red would mix there and show as ?.
TEST(Context, ThePenTakesTheEdgeAndTheBrushTheRest) {
    for (const int mode : {R2_COPYPEN, R2_XORPEN}) {
        Memory dc(6, 5);
        CPen pen(PS_SOLID, 1, white);
        CBrush brush(red);
        dc.SelectObject(&pen);
        dc.SelectObject(&brush);
        dc.SetROP2(mode);
        polygon(dc, {{0, 0}, {4, 0}, {4, 3}, {0, 3}});
        EXPECT_EQ(dc.text(), "#####.\n#???#.\n#???#.\n#####.\n......\n");

        Memory withoutEdge(6, 5);
        withoutEdge.SelectStockObject(NULL_PEN);
        polygon(withoutEdge, {{0, 0}, {4, 0}, {4, 3}, {0, 3}});
        EXPECT_EQ(withoutEdge.text(), "####..\n####..\n####..\n......\n......\n");
    }
}

// XOR undoes itself only if the second drawing touches exactly the pixels of the first. This is
// tried for each kind of figure over a background of many colours, with a thin, a dotted and a
// wide pen.
TEST(Context, FeedbackDrawnTwiceLeavesNothing) {
    Memory dc(80, 60);
    for (int y = 0; y < 60; ++y)
        for (int x = 0; x < 80; ++x) dc.surface().row(y)[x] = x * 0x030201 + y * 0x010509;
    // The surface gives access to the bitmap's own pixels, as the loop above uses it, so the state
    // before drawing has to be copied.
    const picture::Sheet before = [&] {
        picture::Sheet sheet(80, 60);
        copyPixels(sheet, nullptr, 0, 0, 80, 60, dc.surface(), 0, 0);
        return sheet;
    }();
    CBrush brush(0x40C0F0);
    CRgn region;
    region.CreatePolygonRgn(Points{{50, 5}, {75, 20}, {55, 55}}.data(), 3, ALTERNATE);
    dc.SetROP2(R2_XORPEN);
    dc.SelectObject(&brush);
    const auto draw = [&](int style, int width) {
        CPen pen(style, width, 0x40C0F0);
        dc.SelectObject(&pen);
        // Sets the start anew. Without it the second round would begin at (10, 30), where the last
        // line of the first ended, and draw other pixels.
        dc.MoveTo(-10, 5);
        dc.LineTo(70, 50);
        dc.LineTo(10, 30);
        dc.Polyline(Points{{5, 5}, {40, 40}, {5, 40}, {40, 5}}.data(), 4);
        polygon(dc, {{20, 10}, {60, 15}, {30, 50}, {10, 20}, {60, 40}});
        dc.Ellipse(30, 5, 70, 45);
        dc.FillRgn(&region, &brush);
        dc.BeginPath();
        dc.PolyBezier(Points{{5, 55}, {20, 0}, {50, 0}, {75, 55}}.data(), 4);
        dc.EndPath();
        dc.StrokeAndFillPath();
    };
    for (const auto& [style, width] : {std::pair{PS_SOLID, 1}, {PS_DOT, 1}, {PS_SOLID, 4}}) {
        draw(style, width);
        // Makes sure that something was drawn at all; otherwise the comparison after the second
        // round would prove nothing.
        EXPECT_FALSE(picture::same(dc.surface(), before));
        draw(style, width);
        EXPECT_TRUE(picture::same(dc.surface(), before)) << style << ' ' << width;
    }
}

// The pattern is three pixels on and three off, and its count runs on through LineTo and the
// corners of a polyline. The line to x = 5 ends inside the first gap, and the next one goes on
// there, so 6 to 8 are set, then 12. The end point 13 stays black, as a line leaves out its last
// pixel.
TEST(Context, DotsCountFromTheLastMove) {
    Memory dc(14, 3);
    CPen pen(PS_DOT, 1, white);
    dc.SelectObject(&pen);
    dc.MoveTo(0, 0);
    dc.LineTo(5, 0);
    dc.LineTo(13, 0);
    dc.MoveTo(13, 1);  // to the left: counted from the right
    dc.LineTo(0, 1);
    dc.Polyline(Points{{0, 2}, {2, 2}, {13, 2}}.data(), 3);
    EXPECT_EQ(dc.text(), "###...###...#.\n.#...###...###\n###...###...#.\n");
}

TEST(Context, PatternsTakeTheBackgroundColourAndStayInPlace) {
    // Each number is a row of eight pixels. 0x81 sets the first and the last one, 0x0F the right
    // half.
    const WORD rows[8] = {0x81, 0, 0, 0, 0, 0, 0, 0x0F};
    CBitmap bitmap;
    ASSERT_TRUE(bitmap.CreateBitmap(8, 8, 1, 1, rows));
    CBrush brush;
    ASSERT_TRUE(brush.CreatePatternBrush(&bitmap));
    // The brush is used only after its bitmap is gone, so it must not depend on it.
    bitmap.DeleteObject();
    Memory dc(18, 9);
    const RECT all{0, 0, 18, 9}, part{3, 0, 17, 9};
    dc.FillSolidRect(&all, red);
    dc.SetBkColor(white);
    dc.FillRect(&part, &brush);
    // The pattern counts from the corner of the context and not from that of the rectangle: the
    // set pixels are at 7, 8, 15 and 16, although the filling begins at 3. Set bits take the
    // background colour, the others stay black. A line of text has 19 characters, the line end
    // included, so the next check begins at row 7, and row 8 repeats row 0.
    EXPECT_EQ(dc.text().substr(0, 19), "???....##......##?\n");
    EXPECT_EQ(dc.text().substr(7 * 19, 38), "???.####....####.?\n???....##......##?\n");
}

TEST(Context, ObjectsMayGoWhileTheyAreSelected) {
    Memory(1, 1);  // with it the layer's own objects exist
    const long long pens = live(Resource::pen), bitmaps = live(Resource::bitmap);
    {
        Memory dc(4, 1);
        CPen* first;
        {
            // This pen leaves its scope while it is selected. The context must go on drawing with
            // it, and later hand out a pointer that can be selected again.
            CPen pen(PS_SOLID, 1, white);
            first = dc.SelectObject(&pen);
            ASSERT_NE(first, nullptr);
        }
        dc.LineTo(2, 0);
        EXPECT_EQ(dc.text(), "##..\n");
        CPen other(PS_SOLID, 1, red);
        CPen* gone = dc.SelectObject(&other);  // still an object that can be selected
        EXPECT_EQ(dc.SelectObject(gone), &other);
        dc.LineTo(4, 0);
        EXPECT_EQ(dc.text(), "####\n");
        EXPECT_NE(dc.SelectObject(first), nullptr);
        // Selecting nothing is answered with null.
        EXPECT_EQ(dc.SelectObject(static_cast<CPen*>(nullptr)), nullptr);

        const BITMAPINFOHEADER header{40, 4, 1, 1, 32, BI_RGB, 0, 0, 0, 0, 0};
        void* bits = nullptr;
        const HBITMAP section = CreateDIBSection(nullptr, &header, DIB_RGB_COLORS, &bits, nullptr, 0);
        const HGDIOBJ before = dc.SelectObject(section);
        EXPECT_EQ(before, dc.bitmap.GetSafeHandle());
        // Deleting a selected section succeeds, yet its pixels must stay usable until another
        // bitmap takes its place. The next lines draw into it and read the memory directly.
        EXPECT_TRUE(DeleteObject(section));
        dc.SetPixel(3, 0, white);
        EXPECT_EQ(static_cast<DWORD*>(bits)[3], 0xFFFFFFu);
        dc.SelectObject(before);
        // The first bitmap still has its own four pixels; the drawing in between went to the
        // section.
        EXPECT_EQ(dc.text(), "####\n");
    }
    EXPECT_EQ(live(Resource::pen), pens);
    EXPECT_EQ(live(Resource::bitmap), bitmaps);
}

TEST(Context, StockObjectsGoBackThroughSelect) {
    Memory dc(3, 1);
    CPen pen(PS_SOLID, 1, white);
    dc.SelectObject(&pen);
    CGdiObject* before = dc.SelectStockObject(NULL_PEN);
    EXPECT_EQ(before, &pen);
    dc.LineTo(3, 0);
    EXPECT_EQ(dc.text(), "...\n");
    dc.SelectObject(static_cast<CPen*>(before));
    // Goes back to the left, since the line with the null pen has moved the position to 3 even
    // though it drew nothing.
    dc.MoveTo(0, 0);
    dc.LineTo(3, 0);
    EXPECT_EQ(dc.text(), "###\n");
}

TEST(Context, TheLayersOwnObjectsCannotBeDeleted) {
    EXPECT_EQ(GetSysColor(COLOR_WINDOW), 0xFFFFFFu);
    // A brush handed out before the colour changes keeps the old one. The first pixel is filled
    // with it and comes out white, the second with a newly asked brush and comes out red.
    const HBRUSH before = GetSysColorBrush(COLOR_WINDOW);
    EXPECT_FALSE(DeleteObject(before));
    platform::test::set_sys_color(COLOR_WINDOW, red);
    Memory dc(2, 1);
    CRgn region;
    region.CreateRectRgn(0, 0, 1, 1);
    FillRgn(dc.m_hDC, region, before);
    region.CreateRectRgn(1, 0, 2, 1);
    FillRgn(dc.m_hDC, region, GetSysColorBrush(COLOR_WINDOW));
    EXPECT_EQ(dc.text(), "#?\n");

    const long long palettes = live(Resource::palette);
    const HPALETTE halftone = CreateHalftonePalette(dc.m_hDC);
    const HPALETTE old = SelectPalette(dc.m_hDC, halftone, FALSE);
    EXPECT_NE(old, nullptr);
    EXPECT_EQ(SelectPalette(dc.m_hDC, old, FALSE), halftone);
    DeleteObject(halftone);
    EXPECT_EQ(live(Resource::palette), palettes);
}

TEST(Bitmap, FailsWhenItCannotBeMade) {
    CBitmap bitmap;
    EXPECT_FALSE(bitmap.CreateCompatibleBitmap(nullptr, 0, 5));
    // At four bytes a pixel this would be 1.6e19 bytes, more than a signed 64-bit number holds, so
    // the size must be checked before it is used.
    EXPECT_FALSE(bitmap.CreateCompatibleBitmap(nullptr, 2000000000, 2000000000));
    BITMAPINFOHEADER header{40, 2000000000, 2000000000, 1, 32, BI_RGB, 0, 0, 0, 0, 0};
    // Starts as something other than null, so that the check below sees the failed call reset it.
    void* bits = &bitmap;
    EXPECT_EQ(CreateDIBSection(nullptr, &header, DIB_RGB_COLORS, &bits, nullptr, 0), nullptr);
    EXPECT_EQ(bits, nullptr);
    platform::test::fail(Resource::bitmap);
    EXPECT_FALSE(bitmap.CreateCompatibleBitmap(nullptr, 5, 5));
    EXPECT_EQ(live(Resource::bitmap), 0);
}

// The first round leaves its bitmap white. The second is likely to get the same memory and must
// still begin black.
TEST(Bitmap, IsBlackInUsedMemoryToo) {
    for (int i = 0; i < 2; ++i) {
        Memory dc(1024, 600);
        EXPECT_EQ(picture::painted(dc.surface()), 0);
        const RECT whole{0, 0, 1024, 600};
        dc.FillSolidRect(&whole, white);
    }
}

TEST(Bitmap, RowsOfASectionCountFromTheBottom) {
    const BITMAPINFOHEADER header{40, 3, 2, 1, 32, BI_RGB, 0, 0, 0, 0, 0};
    void* bits = nullptr;
    const HBITMAP section = CreateDIBSection(nullptr, &header, DIB_RGB_COLORS, &bits, nullptr, 0);
    BITMAP made{};
    ASSERT_EQ(GetObjectW(section, sizeof made, &made), static_cast<int>(sizeof made));
    EXPECT_EQ(made.bmWidth, 3);
    EXPECT_EQ(made.bmHeight, 2);
    EXPECT_EQ(made.bmBits, bits);
    CDC dc;
    dc.CreateCompatibleDC(nullptr);
    dc.SelectObject(section);
    EXPECT_EQ(dc.GetDeviceCaps(HORZRES), 3);
    // With a positive height the first pixel in memory is the left one of the bottom row.
    static_cast<DWORD*>(bits)[0] = 0xFFFFFF;
    EXPECT_EQ(picture::text(platform::test::picture(dc.m_hDC)), "...\n#..\n");
    DeleteObject(section);
}

// The results are 0 for a failure, 1 for an empty region, 2 for one rectangle and 3 for anything
// else. Square without half leaves x from 3 to 6, one rectangle; square without hole leaves a
// frame.
TEST(Region, CombinedOnesTellTheirShapeAndKeepTheTargetOnFailure) {
    CRgn square, hole, half, triangle, result;
    square.CreateRectRgn(0, 0, 6, 6);
    hole.CreateRectRgn(2, 2, 4, 4);
    half.CreateRectRgn(-5, -5, 3, 20);
    triangle.CreatePolygonRgn(Points{{0, 0}, {6, 0}, {0, 6}}.data(), 3, ALTERNATE);
    EXPECT_EQ(result.CombineRgn(&square, &hole, RGN_DIFF), 0);  // not created yet
    ASSERT_TRUE(result.CreateRectRgn(0, 0, 1, 1));
    EXPECT_EQ(result.CombineRgn(&square, &square, RGN_DIFF), 1);
    EXPECT_EQ(result.CombineRgn(&square, &half, RGN_DIFF), 2);
    EXPECT_EQ(result.CombineRgn(&square, &half, RGN_AND), 2);
    RECT box;
    EXPECT_EQ(result.GetRgnBox(&box), 2);
    EXPECT_EQ(std::tuple(box.left, box.top, box.right, box.bottom), std::tuple(0, 0, 3, 6));
    EXPECT_EQ(square.CombineRgn(&square, &hole, RGN_DIFF), 3);
    platform::test::fail(Resource::region);
    // The target is also a source here. The forced failure must leave the frame in it, which the
    // picture below shows.
    EXPECT_EQ(square.CombineRgn(&square, &triangle, RGN_DIFF), 0);
    Memory dc(7, 6);
    CBrush brush(white);
    dc.FillRgn(&square, &brush);
    EXPECT_EQ(dc.text(), "######.\n######.\n##..##.\n##..##.\n######.\n######.\n");
}

// Each way of drawing would cover all 16 pixels, so what appears is the clip itself: rows of 4, 3,
// 2 and 1. Drawn again without the clip, each must fill the rest.
TEST(Context, TheClipLimitsWhateverIsDrawn) {
    CRgn clip;
    clip.CreatePolygonRgn(Points{{0, 0}, {4, 0}, {0, 4}}.data(), 3, ALTERNATE);
    Memory source(4, 4);
    const RECT all{0, 0, 4, 4};
    source.FillSolidRect(&all, white);
    const std::function<void(CDC&)> calls[] = {
        [&](CDC& dc) { dc.FillSolidRect(&all, white); },
        [&](CDC& dc) { dc.BitBlt(0, 0, 4, 4, &source, 0, 0, SRCCOPY); },
        [&](CDC& dc) { TransparentBlt(dc.m_hDC, 0, 0, 4, 4, source.m_hDC, 0, 0, 4, 4, red); },
        [&](CDC& dc) {
            dc.SelectStockObject(NULL_PEN), polygon(dc, {{-3, -3}, {9, -3}, {9, 9}, {-3, 9}});
        },
        [&](CDC& dc) {
            CPen pen(PS_SOLID, 20, white);
            // In the second round the position is already (3, 3). The line then has no length, but
            // its wide pen still covers the bitmap.
            dc.SelectObject(&pen), dc.LineTo(3, 3);
        },
    };
    for (const auto& draw : calls) {
        Memory dc(4, 4);
        EXPECT_EQ(dc.SelectClipRgn(&clip), 3);
        draw(dc);
        EXPECT_EQ(dc.text(), "####\n###.\n##..\n#...\n") << &draw - calls;
        CRgn kept;
        EXPECT_TRUE(dc.GetClipRgn(&kept));
        // An empty difference means that the region read back has nothing outside the clip.
        EXPECT_EQ(kept.CombineRgn(&kept, &clip, RGN_DIFF), 1);
        dc.SelectClipRgn(nullptr);
        EXPECT_FALSE(dc.GetClipRgn(&kept));
        draw(dc);
        EXPECT_EQ(picture::painted(dc.surface()), 16) << &draw - calls;
    }
}

TEST(Context, TransfersLeaveTheKeyOutAndDoNotStretch) {
    Memory source(3, 1), dc(3, 1);
    const RECT all{0, 0, 3, 1};
    source.SetPixel(1, 0, red);
    source.SetPixel(2, 0, 0xFF0000);
    dc.FillSolidRect(&all, white);
    // Source and target differ in width, which is refused instead of stretched.
    EXPECT_FALSE(TransparentBlt(dc.m_hDC, 0, 0, 3, 1, source.m_hDC, 0, 0, 2, 1, red));
    EXPECT_TRUE(TransparentBlt(dc.m_hDC, 0, 0, 3, 1, source.m_hDC, 0, 0, 3, 1, red));
    EXPECT_EQ(dc.text(), ".#?\n");
}

TEST(Path, GathersWhatIsDrawnAndIsUsedUp) {
    Memory dc(8, 6);
    dc.BeginPath();
    dc.MoveTo(1, 1);
    dc.LineTo(5, 1);
    dc.LineTo(5, 5);
    dc.PolyBezier(Points{{1, 1}, {2, 2}, {3, 3}, {4, 4}}.data(), 4);
    // Curves need one start and three points for each piece, so 4 points are accepted and 3 are
    // not. The refused call adds nothing to the 12 points counted below.
    EXPECT_FALSE(dc.PolyBezier(Points{{1, 1}, {2, 2}, {3, 3}}.data(), 3));
    dc.LineTo(1, 5);  // from the last position of a line
    polygon(dc, {{0, 0}, {1, 0}, {0, 1}});
    EXPECT_FALSE(dc.FillPath());
    dc.EndPath();
    EXPECT_EQ(picture::painted(dc.surface()), 0);

    ASSERT_EQ(dc.GetPath(nullptr, nullptr, 0), 12);
    Points points(12);
    std::vector<BYTE> types(12);
    ASSERT_EQ(dc.GetPath(points.data(), types.data(), 12), 12);
    // In the types 6 begins a figure, 2 is a line, 4 a curve point, and the 1 added in the last
    // one closes the figure. The curves bring their own start and leave the position alone, so the
    // line after them begins a new figure at (5, 5).
    EXPECT_EQ(types, (std::vector<BYTE>{6, 2, 2, 6, 4, 4, 4, 6, 2, 6, 2, 3}));
    EXPECT_EQ(points,
              (Points{{1, 1}, {5, 1}, {5, 5}, {1, 1}, {2, 2}, {3, 3}, {4, 4}, {5, 5}, {1, 5}, {0, 0}, {1, 0}, {0, 1}}));

    EXPECT_TRUE(dc.FillPath());
    EXPECT_EQ(dc.text(), "#.......\n.####...\n..###...\n...##...\n....#...\n........\n");
    EXPECT_FALSE(dc.FillPath());
}

TEST(Context, TellsItsOwnerWhatChanged) {
    const auto picture = newBitmap(50, 40);
    RECT changed{};
    const auto use = [&](auto draw) {
        changed = {};
        CDC dc;
        // The callback overwrites the rectangle, so the last report must cover both the filled
        // area and the single pixel. The right side may lie a little beyond 31, but not at the
        // full width of 50.
        dc.Attach(new ContextObject(picture, [&](const RECT& rect) { changed = rect; }));
        draw(dc);
    };
    use([](CDC& dc) { dc.MoveTo(3, 4); });
    EXPECT_EQ(changed, RECT{});
    use([](CDC& dc) {
        const RECT rect{-5, 10, 20, 30};
        dc.FillSolidRect(&rect, white);
        dc.SetPixel(30, 35, white);
    });
    EXPECT_LE(changed.left, 0);
    EXPECT_LE(changed.top, 10);
    EXPECT_GE(changed.right, 31);
    EXPECT_GE(changed.bottom, 36);
    EXPECT_LE(changed.right, 40);
}

TEST(Context, HandlesFindTheirObjects) {
    const HDC screen = GetDC(nullptr);
    CDC* wrapper = CDC::FromHandle(screen);
    EXPECT_EQ(wrapper, CDC::FromHandle(screen));
    EXPECT_EQ(wrapper->GetDeviceCaps(HORZRES), 1920);
    wrapper->SetDeviceCaps(HORZRES, 5000);
    EXPECT_EQ(wrapper->GetDeviceCaps(HORZRES), 5000);
    wrapper->LineTo(5, 5);  // no picture: nothing happens
    ReleaseDC(nullptr, screen);
    Memory dc(1, 1);
    EXPECT_EQ(CDC::FromHandle(dc.m_hDC), &dc);
    CDC none;
    EXPECT_FALSE(none.LineTo(1, 1));
}
}  // namespace
