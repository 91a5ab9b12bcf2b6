// The entries for device contexts of the host: print, plain, XOR and blinking.
#include <gmock/gmock.h>

#include "inc/GraphUnitDraw.h"
#include "inc/KernelSettings.h"
#include "tests/Picture.h"
#include "tests/display/View.h"
#include "tests/draw/Scene.h"

namespace {
using namespace scene;
using picture::pixel;
using testing::ElementsAre;

struct Devices : testing::Test {
    DWORD at(int x, int y) const { return pixel(sheet.surface(), x, y); }
    void clear(COLORREF colour = 0) {
        const CRect all(0, 0, 30, 20);
        sheet.FillSolidRect(&all, colour);
    }
    KyViewData view{nullptr, 30, 20};
    Scene scene{view};
    Sheet sheet{view};
    KtGeMatrix2d same;
};

TEST_F(Devices, NothingHappensForAnEmptyList) {
    scene.chains.clear();
    GraphUnitDraw draw(scene.chains, view);
    EXPECT_FALSE(draw.GetParam(&sheet, false));
    EXPECT_FALSE(draw.VirtualDraw(&sheet));
    EXPECT_FALSE(draw.PrintDraw(1, same, 1, 1, &sheet, 0, 0, 0));
    EXPECT_FALSE(draw.NormalCDCDraw(&sheet, false, 0));
    EXPECT_FALSE(draw.XorDraw(&sheet, false, 0));
    EXPECT_FALSE(draw.TwinkeDraw(&sheet));
    EXPECT_EQ(sheet.SetROP2(R2_COPYPEN), R2_COPYPEN);
    struct Forms : GraphUnitDraw {
        using GraphUnitDraw::DrawNormal;
        using GraphUnitDraw::GraphUnitDraw;
    };
    EXPECT_TRUE(Forms(scene.chains, view).DrawNormal(&sheet));
}

TEST_F(Devices, WhatIsDrawnTwiceByXorIsGone) {
    scene.property(0xFF8000);
    scene.line({2.5, 2.5}, {12.5, 2.5});
    scene.lines(SpaceData::kShxText, {{{2.5, 12.5}, {8.5, 16.5}}});
    scene.solid({{{15.5, 5.5}, {25.5, 5.5}, {25.5, 15.5}}});
    scene.wideLine({2.5, 8.5}, {12.5, 8.5}, 3);
    GraphUnitDraw draw(scene.chains, view);
    draw.XorDraw(&sheet, false, 0);
    EXPECT_EQ(at(5, 17), 0xFF8000u);
    EXPECT_EQ(at(5, 11), 0xFF8000u);
    draw.XorDraw(&sheet, false, 0);
    EXPECT_EQ(picture::painted(sheet.surface()), 0);
    EXPECT_EQ(sheet.SetROP2(R2_COPYPEN), R2_XORPEN) << "the context stays in the mode";
}

// Fine curves have several points in a pixel.
TEST_F(Devices, LinesDrawnOnceByXorAreWhole) {
    const struct {
        const char* name;
        std::function<void()> add;
        int lastPixels = 1;  // that lines on devices don't have
    } cases[] = {
        {"curve",
         [&] {
             scene.lines(SpaceData::kDisperseCircle, {circle({14.5, 9.5}, 7, 7, 0, 2 * M_PI, 200)});
         },
         0},
        {"arc",
         [&] {
             scene.lines(SpaceData::kDisperseArc, {circle({14.5, 9.5}, 7, 7, 0.3, 2, 100)});
         }},
        {"quartered",
         [&] {
             scene.quartered(SpaceData::kQuarteredDisperseCircle, {14.5, 9.5}, 7, 7, 50);
         },
         0},
        {"small",
         [&] {
             scene.quartered(SpaceData::kQuarteredDisperseCircle, {14.5, 9.5}, 0.9, 0.9, 50);
         },
         0},
        {"text",
         [&] {
             scene.lines(SpaceData::kShxText, {circle({14.5, 9.5}, 2, 3, 0.3, 5, 24)});
         }},
        {"point of a text",
         [&] {
             scene.lines(SpaceData::kShxText, {{{3.1, 9.5}, {3.3, 9.5}, {3.5, 9.5}}, {{9.5, 9.5}, {9.5, 15.5}}});
         }},
    };
    for (const auto& c : cases) {
        scene.property(0xFFFFFF);
        scene.chains[1] = nullptr;
        c.add();
        GraphUnitDraw draw(scene.chains, view);
        clear();
        draw.GetParam(&sheet, false);
        const int whole = picture::painted(sheet.surface());
        clear();
        draw.XorDraw(&sheet, false, 0);
        EXPECT_EQ(picture::painted(sheet.surface()), whole - c.lastPixels) << c.name;
        draw.XorDraw(&sheet, false, 0);
        EXPECT_EQ(picture::painted(sheet.surface()), 0) << c.name;
        sheet.SetROP2(R2_COPYPEN);
    }
}

// A quartered circle meets its axes at 15 and 5, 10 and 10.
TEST_F(Devices, AWideCircleHasNoHolesByXor) {
    view.SetIsShowWidth(true);
    view.SetShowWidthScale(1);
    scene.property(0xFFFFFF, 3);
    scene.quartered(SpaceData::kQuarteredDisperseCircle, {10.5, 9.5}, 5.5, 5.5);
    GraphUnitDraw(scene.chains, view).XorDraw(&sheet, false, 0);
    for (const auto& [x, y] : {std::pair(15, 10), {5, 10}, {10, 15}, {10, 5}}) EXPECT_EQ(at(x, y), 0xFFFFFFu) << x;
}

// Its pieces meet, and its dots lie on each other; so do its ends, and those of its runs.
TEST_F(Devices, WideDashesAreTheSameByXor) {
    view.SetIsShowWidth(true);
    view.SetShowWidthScale(1);
    scene.property(0xFFFFFF, 5);
    const Line circle = scene::circle({14.5, 9.5}, 7, 7);
    Line chords, dots;
    for (std::size_t i = 1; i < circle.size(); ++i) chords.insert(chords.end(), {circle[i - 1], circle[i]});
    for (double x = 2; x < 28; x += 2.3) dots.insert(dots.end(), {{x, 9.5}, {x, 9.5}});
    scene.dashed({chords, dots}, {});
    GraphUnitDraw draw(scene.chains, view);
    draw.NormalCDCDraw(&sheet, false, 0);
    const picture::Sheet normal(sheet.surface());
    clear();
    draw.XorDraw(&sheet, false, 0);
    EXPECT_TRUE(picture::same(sheet.surface(), normal));
    draw.XorDraw(&sheet, false, 0);
    EXPECT_EQ(picture::painted(sheet.surface()), 0);
}

TEST_F(Devices, TheHostsTargetsGetLinesOneByOne) {
    struct Target : KyDrawCDC {
        using KyDrawCDC::KyDrawCDC;
        void DrawLine(int x1, int y1, int, int, const Ky::stuPixel&) override { starts.emplace_back(x1, y1); }
        void DrawLineShowWidth(int x1, int y1, int, int, const Ky::stuPixel&, int) override {
            starts.emplace_back(x1, y1);
        }
        std::vector<std::pair<int, int>> starts;
    } target(&sheet, 19, 1);
    scene.property(0xFFFFFF);
    scene.quartered(SpaceData::kQuarteredDisperseCircle, {10.5, 9.5}, 5.5, 5.5, 2);
    KyXorDrawViewData data(&view);
    GraphUnitDraw(scene.chains, view).CDCDraw(&data, &target, 1, false, 1000);
    using P = std::pair<int, int>;
    EXPECT_THAT(target.starts,
                ElementsAre(P(15, 9), P(5, 9), P(5, 9), P(15, 9), P(13, 12), P(7, 12), P(7, 6), P(13, 6)))
        << "quarters grow side by side";

    view.SetIsShowWidth(true);
    view.SetShowWidthScale(1);
    scene.chains[1] = nullptr;
    scene.property(0xFFFFFF, 5);
    scene.dashed({{{2.5, 9.5}, {8.5, 9.5}, {8.5, 9.5}, {12.5, 9.5}}}, {});
    target.starts.clear();
    sheet.SetROP2(R2_XORPEN);
    GraphUnitDraw(scene.chains, view).CDCDraw(&data, &target, 1, false, 1000);
    EXPECT_THAT(target.starts, ElementsAre(P(2, 10), P(8, 10))) << "wide dashes that meet, in XOR mode";
}

TEST_F(Devices, BlinkingTakesTheNextColourEachTime) {
    scene.property(0x123456);
    scene.line({2.5, 2.5}, {12.5, 2.5});
    scene.wideLine({2.5, 8.5}, {12.5, 8.5}, 3);
    scene.solid({{{15.5, 5.5}, {25.5, 5.5}, {25.5, 15.5}}});
    scene.line({2.5, 14.5}, {12.5, 14.5});
    GraphUnitDraw draw(scene.chains, view);
    const long long pens = platform::test::live(platform::Resource::pen);
    const auto blink = [&] {
        clear();
        draw.TwinkeDraw(&sheet);
        EXPECT_EQ(at(5, 11), at(5, 17));
        EXPECT_EQ(at(23, 12), at(5, 17));
        EXPECT_EQ(at(5, 5), at(5, 17)) << "lines after a fill";
        return at(5, 17);
    };
    EXPECT_THAT((std::vector{blink(), blink(), blink(), blink()}), ElementsAre(0xFF0000, 0x00FF00, 0x0000FF, 0xFF0000));
    GraphUnitDraw::RetSetColorIndex();
    EXPECT_EQ(blink(), 0xFF0000u);
    EXPECT_EQ(platform::test::live(platform::Resource::pen), pens);
}

TEST_F(Devices, WhiteIsBlackOnWhitePaper) {
    Ky::SetIsUseBlackAndWhitePrint(false);
    scene.chains = {nullptr};
    scene.property(0xFFFFFF);
    scene.line({2.5, 2.5}, {12.5, 2.5});
    scene.chains.push_back(nullptr);
    scene.line({2.5, 5.5}, {12.5, 5.5});
    scene.wideLine({2.5, 8.5}, {12.5, 8.5}, 3);
    scene.property(0xFF8000);
    scene.line({2.5, 14.5}, {12.5, 14.5});
    GraphUnitDraw draw(scene.chains, view);
    clear(0xFFFFFF);
    draw.PrintDraw(1, same, 1, 1, &sheet, 0, 0, 0);
    EXPECT_THAT((std::vector{at(5, 18), at(5, 15), at(5, 12), at(5, 6)}), ElementsAre(0xFFFFFF, 0, 0, 0xFF8000))
        << "but not in the first chain";
    clear();
    draw.NormalCDCDraw(&sheet, false, 0);  // on the view's black background
    EXPECT_EQ(at(5, 14), 0xFFFFFFu);
    view.SetBkColor(0xFFFFFF);
    draw.NormalCDCDraw(&sheet, false, 0);
    EXPECT_EQ(at(5, 14), 0u);

    Ky::SetIsUseBlackAndWhitePrint(true);
    draw.PrintDraw(1, same, 1, 1, &sheet, 0, 0, 0);
    EXPECT_EQ(at(5, 6), 0u) << "black and white";
}

// Wherever they lie: one of 0.3 pixels, and 40 side by side that are 10 pixels wide together.
TEST_F(Devices, FillsThinnerThanAPixelShow) {
    Ky::SetIsUseBlackAndWhitePrint(false);
    const auto box = [](double x1, double y1, double x2, double y2) {
        return Line{{x1, y1}, {x2, y1}, {x2, y2}, {x1, y2}};
    };
    const struct {
        const char* name;
        bool (*draw)(GraphUnitDraw&, Sheet&);
        bool showsAll;
        int levelGradient = 120;
    } forms[] = {
        {"print",
         [](GraphUnitDraw& draw, Sheet& on) {
             KtGeMatrix2d same;
             return draw.PrintDraw(1, same, 1, 1, &on, 0, 0, 0);
         },
         true},
        {"plain", [](GraphUnitDraw& draw, Sheet& on) { return draw.NormalCDCDraw(&on, false, 0); }, true},
        {"blinking", [](GraphUnitDraw& draw, Sheet& on) { return draw.TwinkeDraw(&on); }, true, 132},  // as in the view
        {"XOR", [](GraphUnitDraw& draw, Sheet& on) { return draw.XorDraw(&on, false, 0); }, false},
    };
    for (const auto& form : forms)
        for (const bool isLevel : {false, true}) {
            const auto painted = [&](double from, double width, int count) {
                scene.chains[1] = nullptr;
                scene.property(0xFF8000);
                for (int i = 0; i < count; ++i) {
                    const double low = from + i * width, high = low + width;
                    scene.solid({isLevel ? box(3.5, low, 15.5, high) : box(low, 3.5, high, 15.5)});
                }
                clear();
                GraphUnitDraw draw(scene.chains, view);
                form.draw(draw, sheet);
                return picture::painted(sheet.surface());
            };
            for (double from = 4.05; form.showsAll && from < 5; from += 0.1)
                EXPECT_EQ(painted(from, 0.3, 1), 12) << form.name << " at " << from;
            EXPECT_EQ(painted(4.1, 0.25, 40), isLevel ? form.levelGradient : 120) << form.name << ", a gradient";
        }
}

// Wherever it lies, one of 12 pixels with walls of 0.6: from each side a row has one pixel.
TEST_F(Devices, ATubeWithThinWallsIsClosed) {
    const auto square = [](double low, double high) {
        return Line{{low, low}, {high, low}, {high, high}, {low, high}};
    };
    for (double from = 4.05; from < 5; from += 0.1) {
        scene.chains[1] = nullptr;
        scene.property(0xFF8000);
        scene.solid({square(from, from + 12), square(from + 0.6, from + 11.4)}, {0, 1});
        clear();
        sheet.SetROP2(R2_COPYPEN);
        GraphUnitDraw(scene.chains, view).NormalCDCDraw(&sheet, false, 0);
        EXPECT_EQ(picture::painted(sheet.surface()), 44) << from;
    }
}

TEST_F(Devices, ATubeWithOneThickWallKeepsIt) {
    scene.property(0xFF8000);
    scene.solid({{{4, 4}, {16, 4}, {16, 16}, {4, 16}}, {{7, 4.1}, {15.9, 4.1}, {15.9, 15.9}, {7, 15.9}}}, {0, 1});
    GraphUnitDraw(scene.chains, view).NormalCDCDraw(&sheet, false, 0);
    EXPECT_EQ(picture::painted(sheet.surface()), 3 * 12 + 9 * 2 + 10);
}

// Where a row or a column of one has no pixel it gets one, and there are no others. A corner is no part of a row.
TEST_F(Devices, ThinFillsAreAsThickAsTheyShould) {
    scene.property(0xFF8000);
    const auto painted = [&](const std::vector<Line>& loops, auto draw) {
        scene.chains[1] = nullptr;
        scene.solid(loops, {0, 1});
        clear();
        sheet.SetROP2(R2_COPYPEN);
        draw(GraphUnitDraw(scene.chains, view));
        return picture::painted(sheet.surface());
    };
    const auto normal = [&](GraphUnitDraw draw) { draw.NormalCDCDraw(&sheet, false, 0); };
    const auto exclusive = [&](GraphUnitDraw draw) { draw.XorDraw(&sheet, false, 0); };  // keeps no thin parts
    constexpr double kLength = 12;
    for (const double thickness : {0.3, 0.6, 1.0}) {
        int all = 0, plates = 0;
        for (double angle = 0.1; angle < 3; angle += 0.1, ++plates) {
            const KtGePoint2d corner(14.5, 3.5);
            const KtGeVector2d along(kLength * std::cos(angle), kLength * std::sin(angle)),
                aside = KtGeVector2d(-along.y, along.x) * thickness / kLength;
            const int pixels = painted({{corner, corner + along, corner + along + aside, corner + aside}}, normal);
            EXPECT_GE(pixels, std::max(std::abs(along.x), std::abs(along.y)) - 2) << thickness << ", " << angle;
            all += pixels;
        }
        EXPECT_NEAR(all / (kLength * plates), 1, 0.12) << thickness;
    }
    const std::vector<Line> valve{{{4.5, 4.5}, {18.5, 14.5}, {18.5, 4.5}, {4.5, 14.5}}};
    EXPECT_EQ(painted(valve, normal), painted(valve, exclusive));
    const std::vector<Line> holeBeside{{{2.5, 4.5}, {12.5, 4.5}, {12.5, 14.5}, {2.5, 14.5}},
                                       {{15.5, 4.6}, {25.5, 4.6}, {25.5, 14.5}, {15.5, 14.5}}};
    EXPECT_EQ(painted(holeBeside, normal), painted(holeBeside, exclusive));
}

// So that they cover it while they are dragged or blink, wherever the view lies.
TEST_F(Devices, UnitsLieOnThoseOfTheView) {
    const std::vector<DWORD> pixels(64, 0xFF336699);
    Gdiplus::Bitmap image(8, 8, pixels.data());
    const struct {
        const char* name;
        std::function<void()> add;
    } cases[] = {
        {"letter",
         [&] {
             scene.character(L'g', {6.5, 6.5}, 14);
         }},
        {"text in a stroke font",
         [&] {
             scene.lines(SpaceData::kShxText, {{{2.5, 3.5}, {14.2, 5.5}, {9.5, 12.5}}});
         }},
        {"points of several widths",
         [&] {
             for (const unsigned width : {5, 2, 8, 3, 3}) {
                 scene.property(0xFF8000, width);
                 scene.line({3.0 * width, 2.0 * width}, {3.0 * width, 2.0 * width});
             }
         }},
        {"image",
         [&] {
             scene.image({{5.2, 4.3}, {5.2, 12.3}, {17.2, 12.3}, {17.2, 4.3}}, &image);
         }},
    };
    view.SetIsShowWidth(true);
    view.SetShowWidthScale(1);
    for (const double angle : {0.0, 0.4})
        for (const auto& c : cases) {
            view.ZoomW(0.4, 0.7, 27.4, 18.7, &angle);
            scene.chains[1] = nullptr;
            scene.property(0xFF8000);
            c.add();
            GraphUnitDraw draw(scene.chains, view);
            Sheet own(view);
            draw.GetParam(&own, false);
            EXPECT_GT(picture::painted(own.surface()), 10) << c.name;
            clear();
            draw.NormalCDCDraw(&sheet, false, 0);
            EXPECT_TRUE(picture::same(own.surface(), sheet.surface())) << c.name << ", angle " << angle;
        }
}

// A wide polyline has a width of its own. Below 2 pixels its centre line stands for it: on paper as wide, in whole
// pixels.
TEST_F(Devices, PrintedLinesHaveTheirOwnWidth) {
    const KtGePoint2d from(2.5, 10.5), middle(12.5, 10.5), beside(12.9, 10.5), to(25.5, 10.5), centre(12.5, 2.5);
    const std::vector<Line> dashes{{from, to}};
    const struct {
        const char* name;
        std::function<void()> add;
        int byThePen, byWeight, onScreen;
    } cases[] = {
        {"line", [&] { scene.line(from, to); }, 3, 4, 9},
        {"point", [&] { scene.line(middle, middle); }, 3, 4, 9},
        {"wide polyline", [&] { scene.wideLine(from, to, 1.4); }, 1, 1, 1},
        {"its last pixel", [&] { scene.wideLine(from, middle, 1.4); }, 1, 1, 0},
        {"its dashes", [&] { scene.wideDashes(dashes, 1.4, {}); }, 1, 1, 2},
        {"its arc", [&] { scene.wideArc(centre, 8, 0.5, 2.5, 1.4); }, 1, 1, 2},
        {"wider polyline", [&] { scene.wideLine(from, to, 1.6); }, 2, 2, 1},
        {"wider dashes", [&] { scene.wideDashes(dashes, 1.9, {}); }, 2, 2, 2},
        {"gap between dashes",
         [&] {
             scene.wideDashes({{from, {11, 10.5}}, {{14, 10.5}, to}}, 1.9, {});
         },
         0, 0, 0},
        {"wider arc", [&] { scene.wideArc(centre, 8, 0.5, 2.5, 1.9); }, 2, 2, 2},
        {"a short piece", [&] { scene.wideLine(middle, beside, 0.5); }, 1, 1, 1},
    };
    view.SetIsShowWidth(true);
    view.SetShowWidthScale(1);
    Ky::SetIsUseBlackAndWhitePrint(false);
    for (const auto& c : cases) {
        scene.chains[1] = nullptr;
        scene.property(0xFF8000, 9);
        c.add();
        GraphUnitDraw draw(scene.chains, view);
        const auto rows = [&](auto form) {
            clear();
            form();
            int painted = 0;
            for (int y = 0; y < 20; ++y) painted += at(12, y) != 0;
            return painted;
        };
        EXPECT_EQ(rows([&] { draw.PrintDraw(3, same, 1, 1, &sheet, 0, 0, 0); }), c.byThePen) << c.name;
        EXPECT_EQ(rows([&] { draw.PrintDraw(3, same, 1, 50, &sheet, 0, 0, 1); }), c.byWeight)
            << c.name << ", 9 hundredths of 50 pixels";
        EXPECT_EQ(rows([&] { draw.NormalCDCDraw(&sheet, false, 0); }), c.onScreen) << c.name;
    }
}

// Also where the host has them cut.
TEST_F(Devices, ThinFillsLeaveNoGapsBesideThickOnes) {
    scene.property(0xFF8000);
    for (double low = -20; low < 30; low += 3.7)
        for (const auto& [from, to] : {std::pair(low, low + 3.3), {low + 3.3, low + 3.7}})
            scene.solid({{{-9, from}, {39, from + 17}, {39, to + 17}, {-9, to}}});
    KyXorDrawViewData data(&view);
    KyDrawCDCEx target(&sheet, 19, false);
    for (const double mustClip : {0, 1000}) {
        clear();
        GraphUnitDraw(scene.chains, view).CDCDraw(&data, &target, 1, false, mustClip);
        EXPECT_EQ(picture::painted(sheet.surface()), 30 * 20) << mustClip;
    }
}

// Nothing of the view shows through what blinks, and in plain views nothing blinks beside it.
TEST_F(Devices, WhatBlinksCoversTheView) {
    const auto letter = [&](double height) { return [this, height] { scene.character(L'g', {6.5, 6.5}, height); }; };
    const auto area = [&](const Line& outline) { return [this, outline] { scene.solid({outline}); }; };
    const struct {
        const char* name;
        std::function<void()> add;
        bool isSmooth;
    } cases[] = {
        {"letter", letter(14), false},
        {"small letter, a box", letter(4), false},
        {"small letter, smoothed", letter(4), true},
        {"arrowhead", area({{5.2, 5.3}, {11.2, 7.7}, {11.9, 5.8}}), false},
        {"plate", area({{5.2, 5.3}, {21.2, 9.3}, {21.2, 10.1}, {5.2, 6.1}}), false},
        {"plate, smoothed", area({{5.2, 5.3}, {21.2, 9.3}, {21.2, 10.1}, {5.2, 6.1}}), true},
        {"level plate", area({{5, 5}, {21, 5}, {21, 5.4}, {5, 5.4}}), false},
    };
    for (const auto& c : cases) {
        clear();
        scene.chains[1] = nullptr;
        scene.property(0x00FF00);
        c.add();
        view.SetHightQualityDraw(c.isSmooth);
        GraphUnitDraw draw(scene.chains, view);
        draw.GetParam(&sheet, false);
        const int shown = picture::painted(sheet.surface());
        GraphUnitDraw::RetSetColorIndex();
        draw.TwinkeDraw(&sheet);  // red
        int green = 0;
        for (int y = 0; y < 20; ++y)
            for (int x = 0; x < 30; ++x) green += (at(x, y) & 0x00FF00) != 0;
        EXPECT_EQ(green, 0) << c.name;
        EXPECT_GT(shown, 0) << c.name;
        if (!c.isSmooth) {
            EXPECT_EQ(picture::painted(sheet.surface()), shown) << c.name;
        }
    }
}

// Else the tracks of a circuit board would run together.
TEST_F(Devices, GapsBetweenFillsStayOpenWhileTheyBlinkOverASmoothedView) {
    view.SetHightQualityDraw(true);
    for (const auto& [angle, share] : {std::pair(0.0, 0.6), {0.4, 0.95}}) {
        const KtGeVector2d along(20 * std::cos(angle), 20 * std::sin(angle)), across(-along.y, along.x);
        int ground = 0, open = 0, shown = 0, left = 0;
        for (double place = 0; place < 1; place += 0.1) {
            clear();
            scene.chains[1] = nullptr;
            scene.property(0x00FF00);
            const KtGePoint2d middle(15, 10 + place);
            for (const double side : {-1, 1}) {
                const KtGePoint2d near = middle + across * (0.075 * side), far = middle + across * side;
                scene.solid({{near - along, near + along, far + along, far - along}});
            }
            GraphUnitDraw draw(scene.chains, view);
            draw.GetParam(&sheet, false);
            const picture::Sheet before(sheet.surface());
            GraphUnitDraw::RetSetColorIndex();
            draw.TwinkeDraw(&sheet);  // red
            for (int y = 0; y < 20; ++y)
                for (int x = 0; x < 30; ++x) {
                    const DWORD green = pixel(before, x, y) >> 8;
                    ground += green == 0, open += at(x, y) == 0;
                    shown += green, left += at(x, y) >> 8 & 0xFF;
                }
        }
        EXPECT_GT(open, ground * share) << angle;
        EXPECT_LT(left, shown * 0.01) << angle;
    }
}

TEST_F(Devices, LettersByXorAreThoseOfTheView) {
    View window(60, 40);
    window.entity().TrueTypeText(window.at(5, 25), L"%%ugjp", GraphUnitOpt::kTextLeft, GraphUnitOpt::kTextBase,
                                 L"DejaVu Sans", false, 0, 0, 0, 24, 0, 1, false, false, false, nullptr);
    std::vector<Unit*> underlined;
    KyDisplay::GetDisplayDataNoVirtual(std::span<const CRect>{}, underlined, window.display);
    GraphUnitDraw draw(underlined, *KyDisplay::ViewData(window.display));
    const auto painted = [&](auto form) {
        Sheet picture(*KyDisplay::ViewData(window.display));
        form(picture);
        return picture::text(picture.surface());
    };
    const std::string view = painted([&](Sheet& on) { draw.GetParam(&on, false); });
    EXPECT_EQ(painted([&](Sheet& on) { draw.XorDraw(&on, false, 0); }), view);
}

// XOR takes away what a letter and its edge both paint.
TEST_F(Devices, LettersBlinkWholeOnAContextLeftInXorMode) {
    scene.property(0xFF8000);
    scene.character(L'g', {6.5, 6.5}, 14);
    for (const bool isSmooth : {false, true}) {
        view.SetHightQualityDraw(isSmooth);
        GraphUnitDraw draw(scene.chains, view);
        clear();
        draw.XorDraw(&sheet, false, 0);
        const int painted = picture::painted(sheet.surface());
        clear();
        draw.TwinkeDraw(&sheet);
        EXPECT_EQ(picture::painted(sheet.surface()), painted) << isSmooth;
    }
}

// Its context is as high as the screen. Letters too small to read are boxes in the view.
TEST_F(Devices, SmallTextsBlinkInAWindow) {
    View window(60, 40);
    window.entity(0x00FF00).TrueTypeText(window.at(5, 25), L"AB50", GraphUnitOpt::kTextLeft, GraphUnitOpt::kTextBase,
                                         L"DejaVu Sans", false, 0, 0, 0, 3, 0, 1, false, false, false, nullptr);
    window.paint();
    const std::string shown = picture::text(window.window(), 0x00FF00);
    EXPECT_GT(std::ranges::count(shown, '#'), 20);
    std::vector<Unit*> units;
    KyDisplay::GetDisplayDataNoVirtual(std::span<const CRect>{}, units, window.display);
    CClientDC context(window.document->GetView());
    GraphUnitDraw::RetSetColorIndex();
    GraphUnitDraw(units, *KyDisplay::ViewData(window.display)).TwinkeDraw(&context);
    EXPECT_EQ(picture::text(window.window(), 0xFF0000), shown);
}

// They may write a file.
TEST_F(Devices, ClassesOfAHostGetLettersAsCurves) {
    struct File final : KyPrintDC {
        using KyPrintDC::KyPrintDC;
        BOOL PolyBezier(const POINT*, int) override { return ++curves; }
        int curves = 0;
    } file(&sheet, 1, 20, 1, 0);
    scene.property(0xFF8000);
    scene.character(L'g', {6.5, 6.5}, 14);
    KyXorDrawViewData data(&view);
    GraphUnitDraw(scene.chains, view).CDCDraw(&data, &file, 1, false, 1000);
    EXPECT_EQ(file.curves, 2);
}

// As in smoothed views, a line of 5 pixels that is no longer than one is a spot of 5.
TEST_F(Devices, ShortLinesKeepTheirWidth) {
    constexpr int kSpot = 21;  // pixels
    const KtGePoint2d middle(14.5, 9.5), from(14.4, 9.4), to(14.6, 9.6);
    const std::vector<Line> runs{{from, to}, {to, from, to, from}};
    const std::function<void()> kinds[] = {
        [&] { scene.line(middle, middle); },
        [&] { scene.lines(SpaceData::kLines, runs); },
        [&] { scene.dashed(runs, {}); },
        [&] { scene.quartered(SpaceData::kQuarteredDisperseCircle, middle, 0.4, 0.4); },
    };
    const struct {
        const char* name;
        std::function<void(GraphUnitDraw&)> draw;
    } forms[] = {
        {"view", [&](GraphUnitDraw& draw) { draw.GetParam(&sheet, false); }},
        {"highlight", [&](GraphUnitDraw& draw) { draw.VirtualDraw(&sheet); }},
        {"plain", [&](GraphUnitDraw& draw) { draw.NormalCDCDraw(&sheet, false, 0); }},
        {"blinking", [&](GraphUnitDraw& draw) { draw.TwinkeDraw(&sheet); }},
        {"print", [&](GraphUnitDraw& draw) { draw.PrintDraw(1, same, 1, 100, &sheet, 0, 0, 1); }},
        {"XOR", [&](GraphUnitDraw& draw) { draw.XorDraw(&sheet, false, 0); }},
    };
    view.SetIsShowWidth(true);
    view.SetShowWidthScale(1);
    Ky::SetIsUseBlackAndWhitePrint(false);
    for (const auto& add : kinds) {
        scene.chains[1] = nullptr;
        scene.property(0xFF8000, 5);
        add();
        GraphUnitDraw draw(scene.chains, view);
        sheet.SetROP2(R2_COPYPEN);
        for (const auto& form : forms) {
            clear();
            form.draw(draw);
            EXPECT_EQ(picture::painted(sheet.surface()), kSpot) << form.name << ", kind " << &add - kinds;
            EXPECT_NE(at(14, 10), 0u) << form.name;
        }
        draw.XorDraw(&sheet, false, 0);
        EXPECT_EQ(picture::painted(sheet.surface()), 0) << "twice by XOR";
    }
}

// Whatever crosses the edges between them.
TEST_F(Devices, SeveralPagesShowTogetherWhatALargeOneShows) {
    Ky::SetIsUseBlackAndWhitePrint(false);
    scene.property(0xFF8000);
    scene.line({3, 4}, {27, 15});
    scene.wideLine({2, 16}, {24, 3}, 2);
    scene.quartered(SpaceData::kQuarteredDisperseCircle, {14, 9}, 7, 7);
    scene.solid({{{17, 2}, {27, 9}, {20, 17}}});
    scene.character(L'g', {5, 4}, 14);
    std::vector<DWORD> pixels(20 * 10);
    for (std::size_t i = 0; i < pixels.size(); ++i) pixels[i] = 0x40608 * (i + 1) & 0xFFFFFF;
    Gdiplus::Bitmap photo(20, 10, pixels.data());
    scene.image({{6, 17}, {6, 12}, {16, 12}, {16, 17}}, &photo);
    const auto plot = [&](int width, int height, double dx, double dy) {
        Sheet page(KyViewData(nullptr, width, height));
        KtGeMatrix2d device = KtGeMatrix2d::translation({dx, dy}) * KtGeMatrix2d::scaling(2, KtGePoint2d::kOrigin);
        GraphUnitDraw(scene.chains, view).PrintDraw(1, device, 2, 1, &page, 0, 0, 0);
        return picture::Sheet(page.surface());
    };
    const picture::Sheet large = plot(60, 40, 0, 0);
    for (const int x : {0, 20, 40})
        for (const int y : {0, 20}) {
            picture::Sheet part(20, 20);
            platform::copyPixels(part, nullptr, 0, 0, 20, 20, large, x, y);
            EXPECT_TRUE(picture::same(plot(20, 20, -x, y - 20), part)) << "page at " << x << ", " << y;
        }
    constexpr int kRoll = 70000;  // pixels: 3 m
    picture::Sheet end(60, 40);
    platform::copyPixels(end, nullptr, 0, 0, 60, 40, plot(60, kRoll, 0, 0), 0, kRoll - 40);
    EXPECT_TRUE(picture::same(end, large)) << "at the end of a roll";
}
}  // namespace
