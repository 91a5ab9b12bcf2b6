/*
 * Puts KyDisplay's queries and its drawing into other targets to the test on small views. The
 * selection tests build lines or texts, ask for them by rectangle, polygon or point, and reduce
 * each answer to a number through found(), which also frees it. The remaining tests draw a display
 * into a bitmap, or a viewport within a display, and count pixels of the expected colour. Some of
 * them refuse bitmaps on purpose and look at what the picture and the returned bool then say.
 */
#include <gtest/gtest.h>

#include "inc/KyDisplayDC.h"
#include "inc/SpaceDataForGet.h"
#include "tests/display/View.h"

namespace {
constexpr DWORD red = 0xFF0000, white = 0xFFFFFF;

// What a query found, by the values that the lines were given: 1 for the first.
std::int64_t found(SpaceDataForGet* result) {
    // Takes ownership: the query hands out a heap object, which is deleted on return, so a result
    // can be passed in just once.
    const std::unique_ptr<SpaceDataForGet> cursor(result);
    // No result reads as 0, which can't be mistaken for a line, since their numbers start at 1.
    return cursor ? cursor->Data()->exdata : 0;
}
std::int64_t found(SpaceDataForGetPoint* result) {
    const std::unique_ptr<SpaceDataForGetPoint> cursor(result);
    return cursor ? cursor->Data()->exdata : 0;
}

TEST(Selection, ByDocumentRectanglesAndPolygons) {
    View view(100, 100);
    void* const d = view.display;
    view.addLine(20, 50, 60, 50);  // in the document: (20, 49) to (60, 49)
    // The line enters this rectangle at x = 30 and leaves it at x = 40. Crossing is enough for
    // kCross, while kWindow wants both ends inside, as the rectangle from 10 to 70 has them.
    EXPECT_EQ(found(KyDisplay::GetFastSelectData(30, 40, 40, 60, d, SpaceData::kCross, false)), 1);
    EXPECT_EQ(found(KyDisplay::GetFastSelectData(30, 40, 40, 60, d, SpaceData::kWindow, false)), 0);
    EXPECT_EQ(found(KyDisplay::GetFastSelectData(10, 40, 70, 60, d, SpaceData::kWindow, false)), 1);
    EXPECT_EQ(found(KyDisplay::GetFastSelectDataSubEntity(10, 40, 70, 60, d, SpaceData::kWindow, false)), 1);
    EXPECT_EQ(found(KyDisplay::GetFastSelectData(70, 70, 80, 80, d, SpaceData::kCross, false)), 0);
    // At the height of the line, 49, the triangle reaches from x = 32.25 to 37.75, so the line
    // crosses it with both ends outside.
    EXPECT_EQ(found(KyDisplay::GetFastSelectDataForCrossPolyline({{30, 40}, {40, 40}, {35, 60}}, d)), 1);
    EXPECT_EQ(found(KyDisplay::GetFastSelectDataForWindowPolyline({{30, 40}, {40, 40}, {35, 60}}, d)), 0);
    EXPECT_EQ(found(KyDisplay::GetFastSelectDataForWindowPolyline({{0, 0}, {99, 0}, {99, 99}, {0, 99}}, d)), 1);
    EXPECT_TRUE(KyDisplay::RectIsCrossOrWithinSpace(0, 0, 10, 10, d));
    EXPECT_FALSE(KyDisplay::RectIsCrossOrWithinSpace(1e7, 0, 2e7, 10, d));

    // The same query twice. With a mouse message waiting for the view's window it gives up and
    // returns nothing, so an empty answer doesn't prove that there is nothing to select.
    EXPECT_EQ(found(KyDisplay::GetFastSelectDataForFastExitWhenMessage(30, 40, 40, 60, d, SpaceData::kCross)), 1);
    PostMessageW(view.document->GetView()->m_hWnd, WM_MOUSEMOVE, 0, 0);
    EXPECT_EQ(found(KyDisplay::GetFastSelectDataForFastExitWhenMessage(30, 40, 40, 60, d, SpaceData::kCross)), 0);
}

TEST(Selection, OfWhatLiesUnderTheMouse) {
    View view(100, 100);
    void* const d = view.display;
    view.addLine(20, 50, 60, 50);
    EXPECT_EQ(KyDisplay::GripRectWdith(view.document->GetView()), 10);
    // Zero and negative tolerances both stand for the default, 0.6 * 6 = 3.6 pixels. The line lies
    // at 49 in the document: 52 is 3 away and found, 54 is 5 away and not.
    for (const double tolerance : {0.0, -1.0}) {  // 0.6 of the pick box of 6 pixels
        EXPECT_EQ(found(KyDisplay::GetDataFromPoint(40, 52, d, tolerance)), 1);
        EXPECT_EQ(found(KyDisplay::GetDataFromPoint(40, 54, d, tolerance)), 0);
        EXPECT_EQ(found(KyDisplay::GetDataFromPointForFastExitWhenMessage(40, 52, d, tolerance)), 1);
        EXPECT_EQ(found(KyDisplay::GetDataFromPointForFastExitWhenMessage(40, 54, d, tolerance)), 0);
    }
    // The point at 57 is 8 from the line, beyond the default of 3.6 but within 10. The two queries
    // take an explicit tolerance in different units, so the ten pixels are converted for the first
    // one alone.
    const double tenPixels = KyDisplay::ViewData(d)->DlongToLlongDouble(10);
    EXPECT_EQ(found(KyDisplay::GetDataFromPoint(40, 57, d, tenPixels)), 1) << "in logic units";
    EXPECT_EQ(found(KyDisplay::GetDataFromPointForFastExitWhenMessage(40, 57, d, 10)), 1) << "in document units";
    // The grip follows the document's pick box: 10 wide before, 8 once the box is set to 5.
    view.document->SetCursorRectWidth(5);
    EXPECT_EQ(KyDisplay::GripRectWdith(view.document->GetView()), 8);
    EXPECT_EQ(KyDisplay::GetCursorRectWidth(nullptr), 6);
}

TEST(Selection, HoversFindWhatClicksDoInTurnedViews) {
    for (int degrees = 0; degrees < 360; degrees += 15) {
        View view(100, 100);
        const double angle = degrees * M_PI / 180;
        // The view is turned before the line is built, so that the line and the probed points,
        // both given in pixels, go through the same transform. The expected rows are then the same
        // for each angle.
        KyDisplay::ViewData(view.display)->ZoomW(0, 0, 100, 100, &angle);
        view.addLine(20, 50, 80, 50);
        for (int y = 40; y < 60; ++y) {
            const KtGePoint2d p = view.at(50, y);
            // The default tolerance of 3.6 pixels takes in whole distances up to 3, so rows 47 to
            // 53 count as near.
            const int isNear = std::abs(y - 50) < 4;
            EXPECT_EQ(found(KyDisplay::GetDataFromPoint(p.x, p.y, view.display, 0)), isNear) << degrees << ", " << y;
            EXPECT_EQ(found(KyDisplay::GetDataFromPointForFastExitWhenMessage(p.x, p.y, view.display, 0)), isNear)
                << degrees << ", " << y;
        }
    }
}

// Letters reach beyond the boxes of their units: their tails, the lines under them and the texts of a line type.
TEST(Selection, AClickTakesATextWhereItHasInk) {
    using B = GraphUnitOpt;
    // The cases below refer to this property and look by pointer and reference, so both have to
    // outlive the loop that runs them.
    Ky::stuLineGraphProperty property;
    property.color.value = white;
    Ky::stuDisplayParam look;
    look.graphProperty = &property;
    look.unitFlags = SpaceData::kOrdinary;
    look.complexLineType = {{.length = 10, .text = L""},
                            {.type = 2, .length = -30, .text = L"gap", .scale = 15, .offsetY = -7}};
    // The lengths above without their signs: 10 + 30. A line of 80 units thus holds the pattern
    // twice.
    look.patternLength = 40;
    const struct {
        const char* name;
        std::function<void(B&, KtGePoint2d)> add;
    } cases[] = {
        {"TrueType",
         [](B& b, KtGePoint2d at) {
             // The code %%u turns the underline on, and g, j, p, q and y have tails, so there is
             // ink below the base line at which the text is placed.
             b.TrueTypeText(at, L"%%ugjpqy", B::kTextLeft, B::kTextBase, L"DejaVu Sans", false, 0, 0, 0, 20, 0, 1,
                            false, false, false, nullptr);
         }},
        {"stroke font",
         [](B& b, KtGePoint2d at) {
             b.ShxText(at, L"%%ugjpqy", B::kTextLeft, B::kTextBase, 0, 0, 20, 0, 1, 0, false, false, false, nullptr);
         }},
        {"line type",
         [&](B& b, KtGePoint2d at) {
             b.SetDisplayParam(&look);
             b.Line(at, at + KtGeVector2d(80, 0));
         }},
    };
    for (const auto& c : cases) {
        View view(100, 60);
        c.add(view.entity(), view.at(10, 35));
        view.paint();
        const platform::Surface seen = view.window();
        // Pixels outside the window count as blank, so the search around a border pixel needs no
        // limits of its own.
        const auto isInk = [&](int x, int y) {
            return x >= 0 && y >= 0 && x < seen.width && y < seen.height && picture::pixel(seen, x, y) != 0;
        };
        // Two opposite errors: ink on which a click finds nothing, and clicks that find the text
        // although no ink is near.
        int missed = 0, taken = 0;
        for (int y = 0; y < seen.height; ++y)
            for (int x = 0; x < seen.width; ++x) {
                const KtGePoint2d p = view.at(x, y);
                const bool isHit = found(KyDisplay::GetDataFromPoint(p.x, p.y, view.display, 0)) != 0;
                bool isNear = false;  // the pick box reaches less than 4 pixels to each side
                // Walks a square of 9 by 9 pixels in one loop: i = 0 is the offset (-4, -4), i =
                // 40 the pixel itself and i = 80 the offset (4, 4).
                for (int i = 0; i < 81; ++i) isNear = isNear || isInk(x + i % 9 - 4, y + i / 9 - 4);
                missed += !isHit && isInk(x, y);
                taken += isHit && !isNear;
            }
        EXPECT_EQ(missed, 0) << c.name;
        EXPECT_EQ(taken, 0) << c.name << ", blank space";
    }
}

// ---- A display drawn somewhere else

TEST(OtherTargets, GetAWindowOfTheDrawing) {
    platform::test::expect({L"display && target", L"section_"});
    View view(100, 100);
    view.addLine(20, 50, 60, 50, red);
    view.paint();
    // A copy, not a reference, so that the end of the test can tell whether drawing elsewhere has
    // changed the display's own transform.
    const KyViewData before = *KyDisplay::ViewData(view.display);
    // The CDC lives until the end of this statement, so it serves just to create the bitmap.
    KyBmpDC picture(CRect(0, 0, 50, 40), std::make_unique<CDC>().get());
    COLORREF background = 0xFFFFFF;
    const auto draw = [&](double x1, double x2, CDC* target) {
        // The height from 39 to 59 goes onto 40 pixels, and the line at 49 comes out near the
        // middle.
        return KyDisplay::CoustomViewParamForDisplay(view.display, 50, 40, x1, 39, x2, 59, target, &background, true,
                                                     true, nullptr, nullptr);
    };
    ASSERT_TRUE(draw(30, 55, picture));  // two pixels a unit
    const platform::Surface drawn = platform::test::picture(picture.GetSafeHdc());
    int reds = 0;
    // One row at two pixels a unit: the line isn't thickened with the scale.
    for (int y = 0; y < 40; ++y) reds += picture::pixel(drawn, 25, y) == red;
    EXPECT_EQ(reds, 1);
    EXPECT_EQ(picture::pixel(drawn, 25, 5), white);
    EXPECT_FALSE(draw(30, 55, nullptr));
    platform::test::fail(platform::test::Resource::bitmap);
    EXPECT_FALSE(draw(30, 55, picture)) << "without memory";
    EXPECT_FALSE(draw(1e9, 2e9, picture)) << "a window that the transform can't show";

    // Neither the successful draw nor the failed ones may leave their window, scale or white
    // background behind in the display.
    EXPECT_EQ(KyDisplay::ViewData(view.display)->GetVxlong(), before.GetVxlong());
    EXPECT_EQ(KyDisplay::ViewData(view.display)->GetDVscale(), before.GetDVscale());
    EXPECT_EQ(KyDisplay::GetBkColor(view.display), 0u);
    view.paint();
    EXPECT_EQ(view.pixel(40, 50), red);
}

// A sheet shows another display, and that one shows a third. Each picture that is refused leaves something out.
TEST(OtherTargets, AreToldWhenAViewportIsEmpty) {
    platform::test::expect({L"section_", L"bitmap_.GetSafeHandle()"});
    View view(100, 100);
    void *const inner = KyDisplay::InitDisplay(nullptr), *const innermost = KyDisplay::InitDisplay(nullptr);
    // A chain of three: the view shows inner, inner shows innermost, and that one has just its
    // line.
    for (const auto& [display, shown] : {std::pair(view.display, inner), {inner, innermost}, {innermost, nullptr}}) {
        GraphUnitOpt builder(display, true);
        builder.SetDisplayParam(view.entity(red).GetDisplayParam());
        builder.Line({10, 50}, {90, 50});
        if (shown) builder.ViewPort({5, 5, 0}, {95, 80, 0}, {}, shown, 0);
    }
    KyBmpDC picture(CRect(0, 0, 100, 100), std::make_unique<CDC>().get());
    const auto draw = [&] {
        // The bitmap is used again for each draw. Without clearing it, red rows from the draw
        // before would be counted as drawn.
        picture.FillSolidColor(0);
        return KyDisplay::CoustomViewParamForDisplay(view.display, 100, 100, 0, 0, 100, 100, &picture, nullptr, false,
                                                     false, nullptr, nullptr);
    };
    const auto reds = [&] {
        int rows = 0;
        for (int y = 0; y < 100; ++y)
            rows += picture::pixel(platform::test::picture(picture.GetSafeHdc()), 50, y) == red;
        return rows;
    };
    ASSERT_TRUE(draw());
    const int all = reds();
    bool isPartShown = false;
    // Refuses one bitmap per round, the first, then the second and so on, so that the shortage
    // strikes at a different place each time.
    for (int nth = 1; nth < 12; ++nth) {
        platform::test::fail(platform::test::Resource::bitmap, nth);
        const bool isWhole = draw();
        // Takes the refusal back, in case the draw needed fewer than nth bitmaps and it is still
        // pending.
        platform::test::fail(platform::test::Resource::bitmap, 0);
        // A draw that reports success must show each red row. One that reports failure is free to
        // show fewer.
        EXPECT_TRUE(!isWhole || reds() == all) << "without picture " << nth;
        isPartShown = isPartShown || reds() == all - 1;  // without the innermost line
    }
    EXPECT_TRUE(isPartShown) << "what a viewport can show stays";
}

TEST(OtherTargets, AViewportThatShowsItselfKeepsItsFrame) {
    View view(100, 100);
    view.addLine(10, 50, 90, 50, red);
    const KtGePoint2d low = view.at(20, 80), high = view.at(80, 20);
    const auto show = [&](GraphUnitOpt& in, void* display) {  // which then belongs to the viewport
        in.ViewPort({low.x, low.y, 0}, {high.x, high.y, 0}, {}, display, 0);
    };
    // The view contains itself directly here, and further down also by way of another display that
    // shows the view again. Drawing has to end in both cases.
    show(view.entity(), view.display);
    void* const other = view.document->DispalyTable()->CreateRecord(view.document->GetView());
    show(view.entity(), other);
    GraphUnitOpt builder(other, true);
    builder.SetDisplayParam(view.entity().GetDisplayParam());
    show(builder, view.display);
    view.paint();
    EXPECT_EQ(view.pixel(50, 50), red);
    int frame = 0;
    for (int y = 20; y < 80; ++y) frame += view.pixel(20, y) == white;
    // The left edge of the frame has 60 rows, from 20 to 79. Two may be covered by something else,
    // such as the red line that runs through row 50.
    EXPECT_GE(frame, 58);
    // For looking at the picture by eye. The result of the test doesn't depend on it.
    if (const char* file = std::getenv("VIEW_PNG")) picture::savePng(view.window(), file);
}
}  // namespace
