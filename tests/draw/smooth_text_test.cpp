// Smoothed text comes from the font itself, not from the stored contours, and has to look like them.
#include <gtest/gtest.h>

#include "inc/GraphUnitDraw.h"
#include "tests/Picture.h"
#include "tests/draw/Scene.h"

namespace {
// The box of what is more than half white.
RECT inkOf(const Ky::stuPixel* pixels, int width, int height) {
    RECT box{width, height, 0, 0};
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            if (pixels[y * width + x].green > 127)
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
            KyDIBSectionDC picture({0, 0, kSize, kSize}, nullptr, 0, 0, 0);
            GraphUnitDraw(scene.chains, view).GetParam(&picture, false);
            ink[isSmooth] = inkOf(picture.Data(), kSize, kSize);
        }
        EXPECT_GT(ink[0].bottom - ink[0].top, 50);
        for (const auto side : {&RECT::left, &RECT::top, &RECT::right, &RECT::bottom})
            EXPECT_NEAR(ink[0].*side, ink[1].*side, 1) << &c - cases;
    }
}
}  // namespace
