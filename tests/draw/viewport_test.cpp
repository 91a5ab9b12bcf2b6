// Viewports on displays with units of their own.
#include <gmock/gmock.h>

#include <functional>
#include <random>

#include "inc/GraphUnitDraw.h"
#include "inc/KernelSettings.h"
#include "inc/KyDisplay.h"
#include "inc/KyDrawCoordObject.h"
#include "inc/KyTempDisplayObjectControl.h"
#include "tests/Host.h"
#include "tests/Picture.h"
#include "tests/display/View.h"
#include "tests/draw/Scene.h"

namespace {
using namespace scene;
using picture::pixel;
using testing::ElementsAre;

// Of 100 x 100 pixels, one unit a pixel.
struct Display {
    Display() { property.color.value = 0x00FF00; }
    // The body runs before the members are destroyed, so the property that the display's units
    // were built with is still there while the display is released.
    ~Display() { KyDisplay::Release(handle); }
    KyViewData& view() { return *KyDisplay::TraitsViewData(handle); }
    // Takes pixel positions of this display and converts them to its logical coordinates. The
    // order matters: BulidGraphUnit supplies the unit through its reference parameter, BulidLine
    // makes it a line with the property, and then it goes into the index.
    void line(KtGePoint2d from, KtGePoint2d to) {
        SpaceData& index = *KyDisplay::TraitsSearchSpace(handle);
        Unit* unit = nullptr;
        const std::deque<std::int64_t> containers;
        ASSERT_TRUE(index.BulidGraphUnit(false, &containers, 0, 0, unit, view().DxToLxDouble(from.x),
                                         view().DyToLyDouble(from.y), view().DxToLxDouble(to.x),
                                         view().DyToLyDouble(to.y), 1, true, nullptr, true, 0x10000));
        SpaceData::BulidLine(unit, &property);
        index.AddGraphUnit(unit);
    }
    Property property;
    void* handle = KyDisplay::InitDisplay(nullptr);
};

// Scene and sheet are built from the view, so the view has to be declared before them. Tests put a
// viewport into the scene, draw, and read pixels of the sheet, whose row 0 is the top while scene
// coordinates go upward: y 35 is row 4 of 40.
struct ViewPorts : testing::Test {
    ViewPorts() { scene.property(0xFF8000); }
    DWORD at(int x, int y) const { return pixel(sheet.surface(), x, y); }
    template <class Form>
    void draw(Form form) {
        // The sheet is reused, so what an earlier draw left is covered with the current background
        // first.
        const CRect all(0, 0, 60, 40);
        sheet.FillSolidRect(&all, view.GetBkColor());
        GraphUnitDraw painter(scene.chains, view);
        form(painter);
    }
    void draw() {
        draw([&](GraphUnitDraw& painter) { painter.GetParam(&sheet, false); });
    }

    KyViewData view{nullptr, 60, 40};
    Scene scene{view};
    Sheet sheet{view};
    Display other;
};

constexpr DWORD kGreen = 0x00FF00, kFrame = 0xFF8000;

// The other's 100 columns are as wide as the viewport, and its rows begin at the top.
TEST_F(ViewPorts, ShowAnotherDisplay) {
    // Yields 40 when there is no green, which is far enough from the expected positions to fail
    // the checks. Rows end at 40, so the scan stays on the sheet.
    const auto firstGreen = [&](auto pixelAt) {
        int i = 0;
        while (i < 40 && pixelAt(i) != kGreen) ++i;
        return i;
    };
    const auto rowAt = [&](int x) { return firstGreen([&](int y) { return at(x, y); }); };
    const auto columnAt = [&](int y) { return firstGreen([&](int x) { return at(x, y); }); };
    // The viewport is 50 wide for 100 columns, so the content is halved. This line is 20.5 below
    // the top of its display, which makes 10 rows below row 4; the upright one at 40.5 comes 20
    // columns right of column 5.
    other.line({0.5, 79.5}, {99.5, 79.5});
    other.line({40.5, 50.5}, {40.5, 99.5});
    scene.viewPort({5, 5}, {55, 35}, other.handle);
    draw();
    EXPECT_NEAR(rowAt(10), 4 + 10, 1);
    EXPECT_NEAR(columnAt(20), 5 + 20, 1);
    EXPECT_THAT((std::vector{at(10, 4), at(55, 20), at(10, 34), at(3, 20), at(10, 2)}),
                ElementsAre(kFrame, kFrame, kFrame, 0, 0));

    // A part of it outside, with that side of the frame; the content stays where it was.
    scene.chains[1] = nullptr;
    // Now the left edge is at -5, and the same upright line is expected at -5 + 20 = 15. Column 0
    // is inside the viewport and stays black, since the left side of the frame is off the sheet.
    scene.viewPort({-5, 5}, {45, 35}, other.handle);
    draw();
    EXPECT_NEAR(rowAt(10), 4 + 10, 1);
    EXPECT_NEAR(columnAt(20), -5 + 20, 1);
    EXPECT_THAT((std::vector{at(0, 20), at(45, 20), at(0, 4)}), ElementsAre(0, kFrame, kFrame));

    // All but the frame.
    scene.chains[1] = nullptr;
    // Just the right side is left, in column 0.
    scene.viewPort({-50, 5}, {0, 35}, other.handle);
    draw();
    EXPECT_EQ(at(0, 20), kFrame);
}

TEST(ViewPortContent, HasTheSamePixelsWhereverItIsCut) {
    Ky::InitKernel(new host::Kernel);
    Display other;
    std::vector<std::unique_ptr<Property>> properties;
    // The fixed seed gives the same drawing on each run, so a failing form can be repeated.
    std::mt19937 random(1);
    const auto upTo = [&](double most) { return most * random() / std::mt19937::max(); };
    GraphUnitOpt builder(other.handle, true);
    for (int i = 0; i < 60; ++i) {
        Ky::stuDisplayParam look;
        look.unitFlags = SpaceData::kUnderneath;
        // The display parameter takes a plain pointer. Holding the properties by unique_ptr keeps
        // their addresses unchanged while the vector grows.
        look.graphProperty = properties.emplace_back(std::make_unique<Property>()).get();
        properties.back()->color.value = random() & 0xFFFFFF;
        // One unit in five has a weight, which makes a difference in the forms that show widths.
        properties.back()->lineWeight = i % 5 ? 0 : 60;
        builder.ReInitOpt(i + 1);
        builder.SetDisplayParam(&look);
        // Points range from -10 to 110 on a display of 100 by 100, so some shapes cross its edge
        // and are cut there as well.
        const KtGePoint2d p(upTo(120) - 10, upTo(120) - 10), q(upTo(120) - 10, upTo(120) - 10);
        if (i == 0)  // cut in a small picture, but not in that of the whole viewport
            builder.TrueTypeText({-20, 0}, L"R", GraphUnitOpt::kTextLeft, GraphUnitOpt::kTextBase, L"DejaVu Sans",
                                 false, 0, 0, 0, 180, 0, 1, false, false, false, nullptr);
        else if (i % 3 == 0)
            builder.Line(p, q);
        else if (i % 3 == 1)
            builder.circle({p.x, p.y, 0}, 1 + upTo(15));
        else
            builder.ShxText(p, L"Rag", GraphUnitOpt::kTextLeft, GraphUnitOpt::kTextBase, 0, 0, 4 + upTo(15), upTo(6), 1,
                            0, false, false, false, nullptr);
    }
    constexpr int kWidth = 160, kHeight = 120;
    // Five independent switches, one per bit, give 32 combinations. Form 21, for example, is 16 +
    // 4 + 1: a round boundary, a turned outer view and smoothing.
    for (int form = 0; form < 32; ++form) {
        const bool isSmooth = form & 1, hasWidths = form & 2, isTurned = form & 4, isInnerTurned = form & 8;
        KyViewData whole = turnedView(kWidth, kHeight, isTurned ? 0.3 : 0);
        whole.SetHightQualityDraw(isSmooth);
        double angle = isInnerTurned ? 0.4 : 0;
        // The shown display is shared by the forms, so its zoom, angle and widths are set anew in
        // each of them.
        other.view().ZoomW(3.3, 5.1, 90, 80, &angle);
        other.view().SetIsShowWidth(hasWidths);
        Scene scene(whole);
        scene.property(kFrame);
        // The corners are fixed in pixels and converted back through the view, so they stay at the
        // same place on the sheet whether or not the view is turned. Their fractions put the edges
        // between pixels.
        const Line corners = {whole.VpointToDpoint2d({20.3, 100.4}), whole.VpointToDpoint2d({130.7, 15.1})};
        scene.viewPort(corners[0], corners[1], other.handle, form & 16 ? circle({75, 60}, 40, 40) : Line());
        const auto drawn = [&](KyViewData& view) {
            auto sheet = std::make_unique<Sheet>(view);
            GraphUnitDraw(scene.chains, view).GetParam(sheet.get(), false);
            return sheet;
        };
        const auto expected = drawn(whole);
        // Two empty pictures would compare as equal, so the reference has to hold something.
        EXPECT_GT(picture::painted(expected->surface()), 1000);
        // Each shift pushes a part of the viewport off the sheet. A shift of 40 moves the picture
        // left and takes the corner at 20.3 to -19.7; one of -71 takes the corner at 130.7 to
        // 201.7, beyond the 160 columns.
        for (const CPoint by : {CPoint{40, 0}, {-71, 0}, {0, 33}, {0, -50}, {57, 61}, {-105, -80}}) {
            // Starting from a copy keeps the shifts from adding up.
            KyViewData moved(whole);
            unsigned status;
            moved.OffsetLogicBase(by.x, by.y, status, false);
            // The drawn sheet is a temporary that lives until the end of this full expression,
            // long enough for its surface to be compared. The sign of y changes because rows count
            // downward.
            EXPECT_TRUE(picture::sameMoved(expected->surface(), drawn(moved)->surface(), {by.x, -by.y}, isSmooth))
                << form << ", by " << by.x << ", " << by.y;
        }
    }
}

TEST_F(ViewPorts, AreCutToTheirBoundary) {
    // The line runs across the whole display at mid-height, so the number of green pixels tells
    // how much of the width is visible: about 50 when nothing is cut.
    other.line({0.5, 50.5}, {99.5, 50.5});
    const auto shown = [&](const Line& boundary) {
        scene.chains[1] = nullptr;
        scene.viewPort({5, 5}, {55, 35}, other.handle, boundary);
        draw();
        const std::string all = picture::text(sheet.surface(), kGreen);
        return std::ranges::count(all, '#');
    };
    const auto whole = shown({});
    EXPECT_GE(whole, 49);
    // Two points enclose no area, and such a boundary is ignored instead of hiding the content.
    EXPECT_EQ(shown({{5, 5}, {30, 5}}), whole);
    // The boundary ends at x 30, halfway between 5 and 55, so half of the line remains. The last
    // case does the same with corners far off the sheet.
    EXPECT_NEAR(shown({{5, 0}, {30, 0}, {30, 40}, {5, 40}}), whole / 2, 1);
    // This triangle reaches up to y 7, while the line is at about y 20.
    EXPECT_EQ(shown({{5, 5}, {15, 5}, {15, 7}}), 0);
    EXPECT_NEAR(shown({{-9999, -9999}, {30, -9999}, {30, 9999}, {-9999, 9999}}), whole / 2, 1);
}

TEST_F(ViewPorts, FramesFollowTheLayer) {
    other.line({0.5, 79.5}, {99.5, 79.5});
    std::uint32_t isShown = 1;
    // The layer's switch is held by pointer, so changing isShown takes effect at the next draw
    // without building the viewport again.
    scene.property(kFrame).pLayerIsShow = &isShown;
    scene.viewPort({5, 5}, {55, 35}, other.handle);
    draw([&](GraphUnitDraw& painter) { painter.NormalCDCDraw(&sheet, false, 0); });
    EXPECT_EQ(at(20, 4), kFrame);
    EXPECT_EQ(at(20, 14), 0u) << "on a device the frame alone";
    for (const bool ordered : {false, true}) {
        Ky::SetEnableDrawOrder(ordered);
        isShown = 0;
        draw();
        EXPECT_EQ(at(20, 4), 0u) << "hidden, without its frame";
        EXPECT_EQ(at(20, 14), kGreen);
        // The next round and the checks on highlights need the layer visible again.
        isShown = 1;
    }

    // That of a highlight is dashed, and the content as it was.
    other.line({0.5, 10.5}, {99.5, 60.5});
    for (const COLORREF background : {0x000000, 0x808080, 0xFFFFFF})
        for (const bool isSmooth : {false, true}) {
            view.SetBkColor(background);
            view.SetHightQualityDraw(isSmooth);
            draw();
            // The highlight is painted on the same sheet, so the picture before it has to be
            // copied.
            const picture::Sheet before(sheet.surface());
            draw([&](GraphUnitDraw& painter) { painter.VirtualDraw(&sheet); });
            int framed = 0, others = 0;
            // Columns 6 to 54 leave out the upright sides. Of these 49 pixels in the bottom row
            // about 25 have the frame's colour, that is, every other one on average; the rows
            // between top and bottom must not differ at all.
            for (int x = 6; x < 55; ++x) {
                framed += at(x, 34) == kFrame;
                for (int y = 5; y < 34; ++y) others += at(x, y) != pixel(before, x, y);
            }
            EXPECT_NEAR(framed, 25, 2);
            EXPECT_EQ(others, 0) << background << (isSmooth ? ", smoothed" : "");
        }
    view.SetHightQualityDraw(false);

    // The loop ended on a white background, on which a count of painted pixels would not be zero.
    view.SetBkColor(0);
    scene.chains[1] = nullptr;
    scene.viewPort({5, 5}, {7, 35}, other.handle);
    draw();
    EXPECT_EQ(picture::painted(sheet.surface()), 0) << "two pixels are too few";
    draw([&](GraphUnitDraw& painter) { painter.VirtualDraw(&sheet); });
    EXPECT_GT(picture::painted(sheet.surface()), 0);
}

TEST_F(ViewPorts, ShowTheTargetBehindTheirContent) {
    // White is the colour that changes with the background: on white the line has to come out
    // black, on the other backgrounds it stays white.
    other.property.color.value = 0xFFFFFF;
    other.line({0.5, 79.5}, {99.5, 79.5});
    scene.viewPort({5, 5}, {55, 35}, other.handle);
    const struct {
        COLORREF background, gradient;
        DWORD line;
    } cases[] = {{0, 0, 0xFFFFFF},
                 {0xFFFFFF, 0xFFFFFF, 0},
                 {RGB(0x20, 0x40, 0x60), RGB(0x20, 0x40, 0x60), 0xFFFFFF},
                 {RGB(0x20, 0x40, 0x60), RGB(0x80, 0x80, 0x80), 0xFFFFFF}};
    for (const auto& c : cases) {
        view.SetBkColor(c.background);
        // The gradient is switched on in the last case alone, where the colours differ. Even there
        // the content has the plain background colour behind it.
        view.SetBkGradientColor(c.gradient, c.gradient != c.background);
        for (const bool isSmooth : {false, true}) {
            view.SetHightQualityDraw(isSmooth);
            draw();
            SCOPED_TRACE(std::to_string(&c - cases) + (isSmooth ? ", smoothed" : ""));
            EXPECT_EQ(at(20, 14), c.line);
            // A COLORREF has red in its lowest byte and a pixel has it in the highest, so the
            // colour is converted: 0x604020 is compared as 0x204060.
            EXPECT_EQ(at(20, 25), platform::pixelOf(c.background));
            EXPECT_THAT((std::vector{at(5, 20), at(20, 4), at(55, 20), at(20, 34)}), testing::Each(kFrame));
        }
    }
}

TEST_F(ViewPorts, AreHighlightedOnTheirFrame) {
    const auto framed = [&](auto form) {
        draw(form);
        return picture::text(sheet.surface(), kFrame);
    };
    for (int i = 0; i < 40; ++i) {
        // The steps are fractions of a pixel, so the edges fall at many different places between
        // pixels. In round 10 the corner is at 5.7 and 3.3 and the size is 13.7.
        const double x = 3 + i * 0.27, y = 2 + i * 0.13, size = 10 + i * 0.37;
        scene.chains[1] = nullptr;
        scene.viewPort({x, y}, {x + size, y + size}, nullptr);
        // This adds to the base left by the round before: after ten rounds the view has moved by
        // 3.1 and 1.7.
        view.SetViewBase(view.GetVLBx() + 0.31, view.GetVLBy() + 0.17);
        const std::string plain = framed([&](GraphUnitDraw& painter) { painter.GetParam(&sheet, false); });
        const std::string marked = framed([&](GraphUnitDraw& painter) { painter.VirtualDraw(&sheet); });
        int beside = 0;
        // Both texts come from the same sheet, so equal indexes mean equal pixels. A dash where
        // the plain frame has none would be left behind when the highlight goes.
        for (std::size_t at = 0; at < plain.size(); ++at) beside += marked[at] == '#' && plain[at] != '#';
        EXPECT_EQ(beside, 0);
        EXPECT_NEAR(std::ranges::count(marked, '#'), std::ranges::count(plain, '#') * picture::kShareOfHighlight, 2);
    }
}

TEST_F(ViewPorts, LendTheirQualityAndNoColour) {
    platform::test::expect({L"bitmap_.GetSafeHandle()"});
    // Both displays draw in one layer's colour, which is dimmed once.
    std::uint8_t dimming = 50;
    Ky::stuPixel layer(0x00C8C8C8);
    Property& frame = scene.property(0);
    frame.pColor = other.property.pColor = &layer;
    frame.pLayerBright = other.property.pLayerBright = &dimming;
    other.line({0.5, 79.5}, {99.5, 79.5});
    scene.viewPort({5, 5}, {55, 35}, other.handle);
    draw();
    EXPECT_EQ(at(20, 14), 0x969696u);
    EXPECT_EQ(at(20, 4), 0x969696u);

    // The shown display takes over the quality of the view around it, and the value is still there
    // after the draw.
    for (const bool smooth : {true, false}) {
        view.SetHightQualityDraw(smooth);
        draw();
        EXPECT_EQ(other.view().GetHightQualityDraw(), smooth);
    }
    platform::test::fail(platform::Resource::bitmap, 2);  // the first is the pattern of highlights
    draw();
    EXPECT_EQ(at(20, 4), 0x969696u);
    EXPECT_EQ(at(20, 14), 0u) << "without a picture the frame alone";
}

TEST_F(ViewPorts, ADisplayThatShowsItselfEndsThere) {
    other.line({0.5, 79.5}, {99.5, 79.5});
    SpaceData& index = *KyDisplay::TraitsSearchSpace(other.handle);
    const std::deque<std::int64_t> containers;
    Unit* unit = nullptr;
    const KyViewData& v = other.view();
    // Halved and placed in the outer viewport, the left side at 20 comes to column 5 + 10 = 15,
    // and the top at 60 comes to row 4 + 20 = 24. Pixel (15, 28) is therefore on the inner frame.
    const double x1 = v.DxToLxDouble(20), y1 = v.DyToLyDouble(20), x2 = v.DxToLxDouble(80), y2 = v.DyToLyDouble(60);
    index.BulidGraphUnit(false, &containers, 0, 0, unit, x1, y1, x2, y2, 2, true, nullptr, false, 0x10000);
    auto* const record = new (MemPoolAlloc::allocate(sizeof(SpaceData::stuViewPortPropery)))
        SpaceData::stuViewPortPropery{nullptr, 0, nullptr, nullptr, x1, y1, x2, y2, 0, other.handle};
    SpaceData::BulidViewPort(unit, &other.property, record);
    index.AddGraphUnit(unit);

    scene.viewPort({5, 5}, {55, 35}, other.handle);
    draw();
    EXPECT_EQ(at(20, 14), kGreen);
    EXPECT_EQ(at(15, 28), kGreen) << "the inner frame";
    record->display = nullptr;  // else the display would end itself
}

// Of the lower left corner of what is seen.
bool drawAxes(CDC* dc, void* display, bool, bool) {
    // A single pixel is enough: axes drawn twice or in the wrong place appear as a further or
    // another position in what axes() finds.
    dc->SetPixel(0, KyDisplay::ViewData(display)->GetVylong() - 1, RGB(255, 0, 0));
    return true;
}
// Goes row by row from the top and by column within a row, which is the order the expected lists
// have to follow.
std::vector<std::pair<int, int>> axes(const platform::Surface& picture) {
    std::vector<std::pair<int, int>> found;
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x)
            if (pixel(picture, x, y) == 0xFF0000) found.emplace_back(x, y);
    return found;
}
// Moves what is seen by dx to the left and dy upward, in window pixels. OffsetLogicBase counts y
// the other way, hence the minus; InvalidateMoveView is told afterwards, once the view has its new
// base.
void pan(View& view, int dx, int dy) {
    unsigned status = 0;
    KyDisplay::ViewData(view.display)->OffsetLogicBase(dx, -dy, status, false);
    KyDisplay::InvalidateMoveView(dx, dy, view.display);
}

// Whatever is drawn anew, in a window and in other pictures.
TEST_F(ViewPorts, HaveAxesOnceInTheCornerOfWhatIsSeen) {
    View window;
    // With the window's own axes off, the red pixels come from viewports.
    KyDisplay::TraitsKyDrawCoordObject(window.display)->SetIsDrawCoord(false);
    KyDrawCoordObject::SetDrawCoordFun(drawAxes);
    const auto show = [&](KtGePoint2d a, KtGePoint2d b, const KtArray<KtGePoint3d>& boundary) {
        window.entity().ViewPort({a.x, a.y, 0}, {b.x, b.y, 0}, boundary, other.handle, 1);
    };
    const KtGePoint2d a = window.at(5, 25), b = window.at(35, 5);
    show(a, b, {});
    // A triangle in the upper right. It leaves out the lower left corner of the second viewport,
    // so that one must not add a mark, although it shows the same display.
    KtArray<KtGePoint3d> withoutCorner;
    for (const KtGePoint2d& p : {window.at(15, 5), b, window.at(35, 15)}) withoutCorner.append({p.x, p.y, 0});
    show(window.at(4, 26), window.at(36, 4), withoutCorner);
    Unit* const line = window.addLine(0, 20, 39, 15);
    // Paints first, then demands exactly one mark.
    const auto expectAt = [&](int x, int y) {
        window.paint();
        EXPECT_THAT(axes(window.window()), ElementsAre(std::pair(x, y)));
    };
    expectAt(5, 23);
    KyDisplay::SetEntityDisplayDataVirtualFalg(line, true);
    expectAt(5, 23);
    pan(window, 3, 0);
    expectAt(2, 23);
    // The corner would be at column 2 - 7 = -5 and row 23 + 8 = 31, both outside. The axes go to
    // the corner of the part still visible: column 0, and row 29, the last one.
    pan(window, 7, -8);
    expectAt(0, 29);
    // This undoes both earlier moves, so the axes must return to where they began.
    pan(window, -10, 8);
    expectAt(5, 23);

    for (const bool withOwn : {false, true}) {
        Sheet picture(*KyDisplay::ViewData(window.display));
        EXPECT_TRUE(KyDisplay::DrawThrough(*KyDisplay::ViewData(window.display), window.display, &picture, nullptr,
                                           withOwn, false));
        EXPECT_THAT(axes(picture.surface()), ElementsAre(std::pair(5, 23)));
    }
    // The same rule on a sheet of 40 rows: the frame is in row 34, and the axes are just above it.
    scene.viewPort({5, 5}, {55, 35}, other.handle);
    draw();
    EXPECT_THAT(axes(sheet.surface()), ElementsAre(std::pair(5, 33)));

    for (Unit* const hidden : KyDisplay::TraitsSearchSpace(window.display)->ViewPorts())
        hidden->flags |= SpaceData::c_uiFlagNoDisplay;
    // The flags were changed directly in the units, so the buffers have to be dropped for the next
    // paint to take notice.
    KyDisplay::InvalidateAllBufer(window.display);
    window.paint();
    EXPECT_THAT(axes(window.window()), testing::IsEmpty());
}

// Two of them in a third one, while another display changes.
TEST_F(ViewPorts, HaveAxesAlsoInAViewPort) {
    KyDrawCoordObject::SetDrawCoordFun([](CDC* dc, void* display, bool, bool) {
        // Resetting an unrelated index in the middle of a paint must not disturb the viewports
        // being drawn.
        SpaceData().ReSet();
        return drawAxes(dc, display, false, false);
    });
    View window;
    Display outer;
    for (void* const display : {window.display, outer.handle})
        KyDisplay::TraitsKyDrawCoordObject(display)->SetIsDrawCoord(false);
    Ky::stuDisplayParam look;
    look.graphProperty = &outer.property;
    GraphUnitOpt builder(outer.handle, true);
    builder.SetDisplayParam(&look);
    for (const double x : {10, 60})
        builder.ViewPort({x, 10, 0}, {x + 30, 90, 0}, {}, KyDisplay::InitDisplay(nullptr), 0);
    // The outer display's 100 units take 20 columns from column 10 on. Its viewports at 10 and 60
    // thus begin at columns 12 and 22. After the move by 14 these would be -2 and 8, and the first
    // is held at 0.
    const KtGePoint2d a = window.at(10, 25), b = window.at(30, 5);
    window.entity().ViewPort({a.x, a.y, 0}, {b.x, b.y, 0}, {}, outer.handle, 0);
    window.paint();
    EXPECT_THAT(axes(window.window()), ElementsAre(std::pair(12, 20), std::pair(22, 20)));
    pan(window, 14, 0);
    window.paint();
    EXPECT_THAT(axes(window.window()), ElementsAre(std::pair(0, 20), std::pair(8, 20)));
}

// Their viewport goes, with its display.
TEST(ViewPortWithAxes, MayEndWhileTheyAreDrawn) {
    // Static, so that the callback can reach it without a capture.
    static std::function<void()> meanwhile;
    KyDrawCoordObject::SetDrawCoordFun([](CDC*, void*, bool, bool) {
        // The action is taken out before it runs, so it runs once, even if it causes the callback
        // to be called again.
        if (const auto act = std::exchange(meanwhile, nullptr)) act();
        return true;
    });
    View view;
    const auto show = [&] {
        const KtGePoint2d a = view.at(5, 25), b = view.at(35, 5);
        GraphUnitOpt& builder = view.entity();
        builder.ViewPort({a.x, a.y, 0}, {b.x, b.y, 0}, {}, KyDisplay::InitDisplay(nullptr), 1);
        return builder.GetLastGraphUnitData();
    };
    for (const bool all : {false, true}) {
        // The second viewport is still waiting to be drawn when the first one goes, or when
        // everything goes in the second round.
        Unit* const first = show();
        show();
        meanwhile = [&] {
            all ? KyDisplay::ReSetSpaceData(view.display) : KyDisplay::RemoveSpaceData(first, view.display);
        };
        view.paint();
        // An empty action proves that the axes were drawn and the removal really took place during
        // the paint.
        EXPECT_FALSE(meanwhile);
        view.paint();
    }
}

// A paint in their midst finds the viewport's display at work, and its transform lent. The next one shows it again.
TEST(ViewPortWithAxes, MayPaintTheWindowWhileTheyAreDrawn) {
    static std::function<void()> meanwhile;
    KyDrawCoordObject::SetDrawCoordFun([](CDC*, void*, bool, bool) {
        if (const auto act = std::exchange(meanwhile, nullptr)) act();
        return true;
    });
    View view;
    void* const shown = KyDisplay::InitDisplay(nullptr);
    Ky::stuDisplayParam look;
    Property property;
    property.color.value = 0xFFFFFF;
    look.graphProperty = &property;
    GraphUnitOpt builder(shown, true);
    builder.SetDisplayParam(&look);
    builder.Line({0, 0}, {100, 100});
    // The same hook inside the content. Whichever is reached first, the owner-drawn unit or the
    // axes, runs the action.
    const auto own = [](CDC*, int, int, int, int, int, int, int, DWORD, void*) {
        if (const auto act = std::exchange(meanwhile, nullptr)) act();
        return true;
    };
    builder.OwnerDraw({10, 10}, {20, 20}, nullptr, own, nullptr, false, false);
    const KtGePoint2d a = view.at(5, 25), b = view.at(35, 5);
    GraphUnitOpt& sheet = view.entity();
    sheet.ViewPort({a.x, a.y, 0}, {b.x, b.y, 0}, {}, shown, 1);
    Unit* const port = sheet.GetLastGraphUnitData();
    Unit* const line = view.addLine(2, 2, 30, 20);
    view.paint();

    const std::function<void()> cases[] = {[&] { KyDisplay::InvalidateAllBufer(view.display); },
                                           [&] { SpaceData::SetEntityDisplayDataVirtualFalg(line, false); }};
    for (const auto& change : cases)
        for (const bool isRefused : {false, true}) {
            // One of the changes takes the line out of the selection, so each round selects it
            // again and paints to fill the buffers before the disturbance.
            SpaceData::SetEntityDisplayDataVirtualFalg(line, true);
            view.paint();
            meanwhile = [&] {
                change(), view.paint();
                // Set after the inner paint is through, so a refusal hits the outer paint as it
                // goes on: true counts as 1, the next bitmap, and false as 0, none.
                platform::test::fail(platform::Resource::bitmap, isRefused);
            };
            // Without this the paint could use what it has buffered, and the action would not run.
            KyDisplay::InvalidateTempObjectBufer(view.display);
            view.paint();
            platform::test::fail(platform::Resource::bitmap, 0);
            EXPECT_FALSE(meanwhile);
            view.paint();
            EXPECT_TRUE(view.staysWhenRedrawn()) << &change - cases << ", memory refused: " << isRefused;
        }

    // The viewport is selected. After the other paint the one at work fails, or its axes paint, too.
    SpaceData::SetEntityDisplayDataVirtualFalg(port, true);
    for (const bool fails : {true, false}) {
        meanwhile = [&] {
            view.paint();
            if (fails) throw 1;
            // The running action was moved out of the variable before the call, so a new one can
            // be stored here without destroying it. It runs at the next hook, when the outer paint
            // goes on.
            meanwhile = [&] { view.paint(); };
        };
        if (fails)
            EXPECT_THROW(view.paint(), int);
        else
            view.paint();
        EXPECT_FALSE(meanwhile);
        view.paint();
        EXPECT_TRUE(view.staysWhenRedrawn()) << fails;
        // The next round has to draw the viewport anew, or its action would not be reached.
        KyDisplay::InvalidateAllBufer(view.display);
    }
}

// The display around ends with the first axes in its viewports: nothing more of it is drawn.
TEST(ViewPortWithAxes, MayEndTheDisplayAround) {
    static void* around;
    static int drawn;
    struct Mark : KyTempDisplayObjectNoBuffer {
        // Counts as well, so a temporary object drawn after the display has ended raises the total
        // above 1.
        void Draw(CDC*) const override { ++drawn; }
    };
    KyDrawCoordObject::SetDrawCoordFun([](CDC*, void*, bool, bool) {
        ++drawn;
        return KyDisplay::Release(around), true;
    });
    Property property;
    const auto fill = [&](void* display) {
        Ky::stuDisplayParam look;
        look.graphProperty = &property;
        GraphUnitOpt builder(display, true);
        builder.SetDisplayParam(&look);
        // Two viewports, so that there are second axes which must not be drawn after the first
        // have released the display.
        for (const double x : {10, 60})
            builder.ViewPort({x, 10, 0}, {x + 30, 90, 0}, {}, KyDisplay::InitDisplay(nullptr), 0);
        KyDisplay::TraitsTempDispObjControlNoBuffer(display)->Append(new Mark, false);
        return around = display;
    };
    const std::pair<const char*, std::function<void(View&)>> cases[] = {
        {"in its window", [&](View& view) { fill(view.display), view.paint(); }},
        {"in a viewport",
         [&](View& view) {
             // The window's own axes would call the same function and be counted too.
             KyDisplay::TraitsKyDrawCoordObject(view.display)->SetIsDrawCoord(false);
             view.entity().ViewPort({0, 0, 0}, {90, 90, 0}, {}, fill(KyDisplay::InitDisplay(nullptr)), 0);
             view.paint();
         }},
        {"on a picture of the host",
         [&](View& view) {
             // A copy, because the display and its view data end while DrawThrough is still at
             // work with the view it was given.
             KyViewData through(*KyDisplay::ViewData(fill(view.display)));
             Sheet picture(through);
             KyDisplay::DrawThrough(through, view.display, &picture, nullptr, true, true);
         }},
    };
    for (const auto& [name, draw] : cases) {
        View view(100, 100);
        drawn = 0;
        draw(view);
        EXPECT_EQ(drawn, 1) << name;
    }
}

// Highlights aren't smoothed, but a display that shows itself in one stays so.
TEST(ViewPortOnItself, LeavesTheQualityOfItsWindow) {
    View view;
    GraphUnitOpt& builder = view.entity();
    const KtGePoint2d a = view.at(5, 25), b = view.at(35, 5);
    builder.ViewPort({a.x, a.y, 0}, {b.x, b.y, 0}, {}, view.display, 1);
    Unit* const unit = builder.GetLastGraphUnitData();
    // The display shown and the one around are the same here, so the quality lent to the content
    // for the highlight is written to the window's own view data and has to be put back.
    KyDisplay::SetEntityDisplayDataVirtualFalg(unit, true);
    KyDisplay::ViewData(view.display)->SetHightQualityDraw(true);
    view.paint();
    EXPECT_TRUE(KyDisplay::ViewData(view.display)->GetHightQualityDraw());
    // Else the display would end itself.
    static_cast<SpaceData::stuViewPortPropery*>(unit->property)->display = nullptr;
}

// Plays the host in printing: notes what it is called with, then fills the area of the whole
// sheet, so that clipping shows in the pixels. The notes are taken before it throws.
struct Kernel : host::Kernel {
    void DrawViewPort(const SpaceData::stuViewPortPropery* record, CDC* dc, double left, double bottom, double right,
                      double top, double x1, double y1, double x2, double y2, double width, double factor) override {
        const auto* const property = static_cast<const Property*>(record->graphProperty);
        drawn = {left, bottom, right, top, x1, y1, x2, y2, width, factor};
        colour = property->pColor->value;
        const CRect all(0, 0, 60, 40);
        dc->FillSolidRect(&all, RGB(0, 255, 0));
        if (throws) throw std::runtime_error("of the host");
    }
    std::vector<double> drawn;
    unsigned colour = 0;
    bool throws = false;
};

TEST_F(ViewPorts, OnPaperTheHostDrawsTheContent) {
    auto* const kernel = new Kernel;
    Ky::InitKernel(kernel);
    // Otherwise the black expected below could come from black-and-white printing instead of from
    // white being turned to black for paper.
    Ky::SetIsUseBlackAndWhitePrint(false);
    Property& property = scene.property(0xFFFFFF);  // black on paper
    // Reaches to 105 on a sheet 60 wide, so the host has to be given the visible part.
    scene.viewPort({5, 5}, {105, 35}, other.handle);
    KtGeMatrix2d same;
    const auto print = [&] {
        draw([&](GraphUnitDraw& painter) { painter.PrintDraw(3, same, 1, 2.5, &sheet, 0, 0, 0); });
    };
    print();
    // The loop below reads ten values; if the host wasn't called there are none.
    ASSERT_EQ(kernel->drawn.size(), 10u);
    // The right edge is cut from 105 to 60, and 55 of the 100 columns remain. The height of 30
    // takes the content from its top at 99.5 down to 69.5. The 3 and 2.5 are handed on from
    // PrintDraw.
    const double expected[] = {5, 5, 60, 35, 0, 99.5, 55, 69.5, 3, 2.5};
    for (int i = 0; i < 10; ++i) EXPECT_NEAR(kernel->drawn[i], expected[i], 0.6) << i;
    EXPECT_EQ(kernel->colour, 0u);
    EXPECT_EQ(at(30, 20), kGreen);
    EXPECT_EQ(at(30, 2), 0u) << "clipped to the viewport";

    kernel->throws = true;
    EXPECT_THROW(print(), std::runtime_error);
    // The host saw black, but the property itself must be white again, also when the host fails.
    EXPECT_EQ(property.color.value, 0xFFFFFFu);
    const CRect all(0, 0, 60, 40);
    // Pixel (0, 0) is outside the viewport, so blue can reach it when the clipping was taken back
    // despite the exception.
    sheet.FillSolidRect(&all, RGB(0, 0, 255));
    EXPECT_EQ(at(0, 0), 0x0000FFu) << "nothing is clipped any more";
}
}  // namespace
