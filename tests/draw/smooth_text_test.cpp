// Smoothed text comes from the font itself, not from the stored contours, and has to look like them.
#include <gtest/gtest.h>

#include "inc/GraphUnitDraw.h"
#include "inc/KernelSettings.h"
#include "tests/Picture.h"
#include "tests/display/View.h"
#include "tests/draw/Scene.h"

namespace {
// The box of what is more than half white.
RECT inkOf(const platform::Surface& picture) {
    RECT box{picture.width, picture.height, 0, 0};
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x)
            if ((picture::pixel(picture, x, y) & 0xFF) > 127)
                box = {std::min(box.left, x), std::min(box.top, y), std::max(box.right, x), std::max(box.bottom, y)};
    return box;
}

TEST(SmoothText, LettersLieOnTheirContours) {
    constexpr int kSize = 160;
    const struct {
        wchar_t letter;
        double slant = 0, widthFactor = 1;
    } cases[] = {{L'H'}, {L'g'}, {L'l'}, {L'O', 0.4}, {L'F', 0, -1}};
    for (const auto& c : cases) {
        RECT ink[2];
        for (const bool isSmooth : {false, true}) {
            KyViewData view(nullptr, kSize, kSize);
            view.SetHightQualityDraw(isSmooth);
            scene::Scene scene(view);
            scene.property(0xFFFFFF);
            scene.character(c.letter, {c.widthFactor < 0 ? 130.0 : 30.0, 50}, 100, 0, c.slant, c.widthFactor);
            scene::Sheet picture(view);
            GraphUnitDraw(scene.chains, view).GetParam(&picture, false);
            ink[isSmooth] = inkOf(picture.surface());
        }
        EXPECT_GT(ink[0].bottom - ink[0].top, 50);
        for (const auto side : {&RECT::left, &RECT::top, &RECT::right, &RECT::bottom})
            EXPECT_NEAR(ink[0].*side, ink[1].*side, 1) << &c - cases;
    }
}

TEST(SmoothText, UnderlinesLieWhereThoseOfContoursDo) {
    View view(100, 100);
    view.entity().TrueTypeText(view.at(10, 50), L"%%u  ", GraphUnitOpt::kTextLeft, GraphUnitOpt::kTextBase,
                               L"DejaVu Sans", false, 0, 0, 0, 60, 0, 1, false, false, false, nullptr);
    const auto drawn = [&](bool isSmooth, bool isFromFont) {
        KyDisplay::ViewData(view.display)->SetHightQualityDraw(isSmooth);
        Ky::SetIsSpecialDrawTTT(isFromFont);
        KyDisplay::InvalidateAllBufer(view.display);
        view.paint();
        return inkOf(view.window());
    };
    const RECT plain = drawn(false, false), fromContours = drawn(true, false), fromFont = drawn(true, true);
    // 40 to 130 design units below the base line, where capitals are 1493 high.
    EXPECT_NEAR(plain.top, 50 + 40 * 60 / 1493.0, 1.5);
    EXPECT_NEAR(plain.bottom, 50 + 130 * 60 / 1493.0, 1.5);
    for (const auto side : {&RECT::left, &RECT::top, &RECT::right, &RECT::bottom}) {
        EXPECT_NEAR(plain.*side, fromContours.*side, 1);
        EXPECT_NEAR(plain.*side, fromFont.*side, 1);
    }
}
}  // namespace
