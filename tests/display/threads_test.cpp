// What a host may do in two threads at once. Run by "./test threads", the thread sanitizer watches.
#include <thread>

#include "inc/GraphUnitDraw.h"
#include "inc/KyTextExtents.h"
#include "tests/display/View.h"
#include "tests/draw/Scene.h"

namespace {
#ifdef __SANITIZE_THREAD__
constexpr int kDisplays = 100;  // it takes a tenth of a second to follow the memory of each
#else
constexpr int kDisplays = 1000;
#endif

TEST(Threads, OneDrawsADisplayWhileAnotherOpensAndClosesOthers) {
    View view;
    // The lines run from (0, 0)-(39, 29) to (29, 0)-(10, 29), so they cross one another.
    for (int i = 0; i < 30; ++i) view.addLine(i, 0, 39 - i, 29);
    std::vector<SpaceData::stuGraphUnit*> lines;
    SpaceData::stuGraphUnit* highlighted;
    KyDisplay::GetDisplayDataAndVirtual(lines, highlighted, view.display);
    // The thread switches the quality on this copy, and the display's own view data stays as it
    // is.
    KyViewData ownView(*KyDisplay::ViewData(view.display));

    // It is declared after the lines and the view it refers to, so at the end of the test it is
    // stopped and joined before they go.
    const std::jthread host([&](const std::stop_token& end) {
        while (!end.stop_requested()) {
            // Switching on every pass lets both ways of drawing meet the opening and closing in
            // the other thread.
            ownView.SetHightQualityDraw(!ownView.GetHightQualityDraw());
            scene::Sheet sheet(ownView);
            GraphUnitDraw(lines, ownView).GetParam(&sheet, false);
            EXPECT_GT(picture::painted(sheet.surface()), 30);
        }
    });
    Ky::stuLineGraphProperty white;
    Ky::stuDisplayParam look;
    look.graphProperty = &white;
    for (int i = 0; i < kDisplays; ++i) {
        void* const other = KyDisplay::InitDisplay(view.document->GetView());
        GraphUnitOpt builder(other, true);
        builder.ReInitOpt(1);
        builder.SetDisplayParam(&look);
        builder.Line({0, 0}, {10, 10});
        // The display must have received its unit, or the loop would open and close empty displays
        // and prove little.
        EXPECT_TRUE(builder.GetLastGraphUnitData());
        KyDisplay::Release(other);
    }
}

TEST(Threads, TwoDrawAtOnce) {
    // Each thread makes its own view, units and sheet, so what the two can still collide on is
    // state that the drawing code itself shares.
    const auto draw = [] {
        KyViewData view(nullptr, 100, 80);
        scene::Scene drawing(view);
        drawing.property(0xFFFFFF);
        // Fifty lines fan out from row 10 to one common end, and the sheet is not cleared between
        // the passes.
        for (int i = 0; i < 50; ++i) drawing.line({10.5 + i, 10.5}, {60.5, 60.5});
        scene::Sheet sheet(view);
        for (int i = 0; i < 2000; ++i) GraphUnitDraw(drawing.chains, view).GetParam(&sheet, false);
        EXPECT_GT(picture::painted(sheet.surface()), 50);
    };
    const std::jthread other(draw);
    draw();
}

TEST(Threads, TwoDrawTheSamePictures) {
    const std::vector<DWORD> white(64 * 64, 0xFFFFFF);
    std::vector<std::unique_ptr<Gdiplus::Image>> pictures;
    // Many pictures, because a clash at the first use of one can happen just once for each.
    for (int i = 0; i < 500; ++i) pictures.push_back(std::make_unique<Gdiplus::Bitmap>(64, 64, white.data()));
    const auto draw = [&] {
        KyViewData view(nullptr, 30, 20);
        scene::Scene drawing(view);
        drawing.property(0xFFFFFF);
        for (const auto& picture : pictures) {
            scene::Sheet sheet(view);
            drawing.image({{5, 5}, {5, 10}, {10, 10}, {10, 5}}, picture.get());
            GraphUnitDraw(drawing.chains, view).GetParam(&sheet, false);
            // At one unit a pixel the corners 5 and 10 enclose 5 by 5 pixels, so a picture that
            // was drawn in part gives another count.
            EXPECT_EQ(picture::painted(sheet.surface()), 25);
            // With the head cleared, the next image starts a new chain. Otherwise it would be
            // linked behind this one, and each pass would draw the earlier pictures again.
            drawing.chains[1] = nullptr;
        }
    };
    const std::jthread other(draw);
    draw();
}

// Each has a display of its own, and no face has been read before.
TEST(Threads, TwoBuildMeasureAndDrawTrueTypeTexts) {
    Ky::InitKernel(new host::Kernel);
    const auto draw = [] {
        void* const display = KyDisplay::InitDisplay(nullptr);
        KyViewData& view = *KyDisplay::ViewData(display);
        Ky::stuLineGraphProperty white;
        white.color = Ky::stuPixel(0xFFFFFF);
        Ky::stuDisplayParam look;
        look.graphProperty = &white;
        GraphUnitOpt builder(display, true);
        for (const wchar_t* face : {L"DejaVu Sans", L"SimSun", L"@DejaVu Serif"}) {
            builder.ReInitOpt(1);
            builder.SetDisplayParam(&look);
            // From '!' up to 'y' there are 89 letters, each joined by a different ideograph, so
            // new glyphs are asked for throughout and both threads keep reading the faces.
            for (wchar_t letter = L'!'; letter < L'z'; ++letter) {
                const wchar_t text[] = {L'%', L'%', L'u', letter, static_cast<wchar_t>(L'一' + letter), 0};
                builder.TrueTypeText({10, 10}, text, GraphUnitOpt::kTextLeft, GraphUnitOpt::kTextBase, face, false, 0,
                                     0, 0, 40, 0, 1, false, false, false, nullptr);
                KtGePoint3d box[4];
                double measures[3];
                EXPECT_TRUE(KyT::CalcTextMextric(box[0], box[1], box[2], box[3], measures[0], measures[1], measures[2],
                                                 40, 1, 0, text, 0, 0, face, false, false, 0, 0, nullptr, -1));
            }
        }
        // These point to units of the display, so the display is released after the last drawing.
        std::vector<SpaceData::stuGraphUnit*> letters;
        SpaceData::stuGraphUnit* highlighted;
        KyDisplay::GetDisplayDataAndVirtual(letters, highlighted, display);
        // The same units are drawn smoothed and then plain, each time on a new sheet, so the count
        // belongs to one way alone.
        for (const bool isSmooth : {true, false}) {
            view.SetHightQualityDraw(isSmooth);
            scene::Sheet sheet(view);
            GraphUnitDraw(letters, view).GetParam(&sheet, false);
            EXPECT_GT(picture::painted(sheet.surface()), 500);
        }
        KyDisplay::Release(display);
    };
    const std::jthread other(draw);
    draw();
}

TEST(Threads, WhoeverIsToldOfFacesMayWaitForAThreadThatReadsThem) {
    LOGFONTW wanted{};
    int faces = 0;
    const auto readElsewhere = [](const LOGFONTW* font, const void*, DWORD, LPARAM count) {
        // The join holds up the enumeration until the other thread has made its font. If the
        // enumeration kept a lock that making a font needs, the two would wait for each other and
        // the test would not end.
        std::jthread([font] { EXPECT_TRUE(CFont().CreateFontIndirect(font)); }).join();
        // The count is never zero here, and a result other than zero asks for the next face.
        return ++*reinterpret_cast<int*>(count);
    };
    EnumFontFamiliesExW(nullptr, &wanted, readElsewhere, reinterpret_cast<LPARAM>(&faces), 0);
    EXPECT_GT(faces, 1);
}
}  // namespace
