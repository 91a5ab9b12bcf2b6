// Areas: wide segments, loops with holes, and characters.
#include <gmock/gmock.h>
#include <sys/resource.h>

#include <random>
#include <set>

#include "inc/GraphUnitDraw.h"
#include "tests/Picture.h"
#include "tests/display/View.h"
#include "tests/draw/Recorder.h"
#include "tests/draw/Scene.h"

namespace {
using namespace scene;
using picture::pixel;
using testing::ElementsAreArray;
using testing::IsEmpty;
using testing::StartsWith;

// How many pieces the painted pixels are, or the others. Only painted ones hold together by their corners.
int pieces(const platform::Surface& s, bool arePainted) {
    std::set<std::pair<int, int>> rest;
    for (int y = 0; y < s.height; ++y)
        for (int x = 0; x < s.width; ++x)
            if ((pixel(s, x, y) != 0) == arePainted) rest.insert({x, y});
    int count = 0;
    for (; !rest.empty(); ++count)
        for (std::vector todo{*rest.begin()}; !todo.empty();) {
            const auto [x, y] = todo.back();
            todo.pop_back();
            for (int dy = -1; dy <= 1; ++dy)
                for (int dx = -1; dx <= 1; ++dx)
                    if (const std::pair next(x + dx, y + dy); (arePainted || dx * dy == 0) && rest.erase(next))
                        todo.push_back(next);
        }
    return count;
}

struct Fills : testing::Test {
    Fills() { scene.property(0xFF8000); }
    // What is in the scene goes onto the canvas, and is gone.
    std::vector<std::string> calls() {
        Recorder canvas;
        const BitmapMap map(view);
        PixelPainter painter(kObjectLayer, map, {20, 10, 20 * GraphUnitDraw::kMustClipParam}, canvas);
        drawUnits(scene.chains, kObjectLayer, {unsigned(view.VlongToLlong(1)), false, false, 1, false}, painter);
        scene.chains[1] = nullptr;
        return canvas.calls;
    }
    KyViewData view{nullptr, 20, 10};
    Scene scene{view};
};

TEST_F(Fills, WideSegmentsAreLinesWhereTheyAreNarrow) {
    const Line dash{{2.5, 5.5}, {8.5, 5.5}}, speck{{2.5, 5.5}, {3.5, 5.5}}, outside{{-9.5, 5.5}, {-1.5, 5.5}};
    const std::string line = "thin 2,5 8,5", stroke = "thin 1,1 5,1";
    const struct {
        std::function<void()> add;
        std::vector<std::string> calls;  // how each begins
    } cases[] = {
        {[&] { scene.wideLine(dash[0], dash[1], 1.9); }, {line}},
        {[&] { scene.wideLine(dash[0], dash[1], 2); }, {"polygon 2,3 8,3 8,5 2,5"}},
        {[&] {
             scene.wideDashes({dash}, 0.9, {{{1.5, 1.5}, {5.5, 1.5}}});
         },
         {line, stroke}},
        {[&] {
             scene.wideDashes({dash}, 4.2, {{{1.5, 1.5}, {5.5, 1.5}}});
         },
         {"polygon 2,2 8,2 8,6 2,6", stroke}},
        {[&] {
             scene.wideDashes({speck, outside}, 4.2, {});
         },
         {"polygon with edge 2,2 3,2 3,6 2,6"}},
        {[&] {
             scene.wideDashes({{{-0.5, 5.5}, {0.5, 5.5}}, {{2.5, 10.5}, {3.5, 10.5}}}, 2.2, {});
         },
         {"polygon with edge -1,3 0,3 0,5 -1,5", "polygon with edge 2,-2 3,-2 3,0 2,0"}},
        {[&] {
             scene.wideArc({10.5, 2.5}, 4, 0, 2, 0.9);
         },
         {"thin"}},
        {[&] {
             scene.wideArc({10.5, 2.5}, 4, 0, 2, 1.1);
         },
         {"polygon"}},
    };
    for (const auto& c : cases) {
        c.add();
        std::vector<testing::Matcher<std::string>> expected(c.calls.begin(), c.calls.end());
        for (std::size_t i = 0; i < expected.size(); ++i) expected[i] = StartsWith(c.calls[i]);
        EXPECT_THAT(calls(), ElementsAreArray(expected)) << &c - cases;
    }
}

// A band's box is that of its corners on the screen, not of two of them.
TEST(TurnedFills, ADashAcrossTheViewIsDrawn) {
    KyViewData view = turnedView(100, 80, M_PI / 4);
    Scene scene(view);
    scene.property(0xFF8000);
    const auto at = [&](double x, double y) { return view.VpointToDpoint2d({x, y}); };
    scene.wideDashes({{at(50.5, 19.5), at(50.5, 159.5)}}, 6, {});
    Sheet sheet(view);
    GraphUnitDraw(scene.chains, view).GetParam(&sheet, false);
    EXPECT_EQ(pixel(sheet.surface(), 50, 60), 0xFF8000u);
    EXPECT_EQ(pixel(sheet.surface(), 50, 79), 0xFF8000u) << "down to the last row";
    EXPECT_EQ(pixel(sheet.surface(), 50, 15), 0u);
}

// What covers the view or leaves it empty does so up to its borders, wherever the area is cut.
TEST(FillsAlongTheBorder, LeaveNoLineAndNoGap) {
    constexpr int kWidth = 100, kHeight = 80;
    const KyViewData home(nullptr, kWidth, kHeight);
    Scene scene(home);
    scene.property(0xFF8000);
    const struct {
        const char* name;
        std::function<void()> add;
        std::vector<KtGePoint2d> near;  // places inside it and in its hole
    } cases[] = {
        {"wide line",
         [&] {
             scene.wideLine({-20, 41}, {131, 38}, 30);
         },
         {{50, 40}, {51.5, 20}}},
        {"wide arc",
         [&] {
             scene.wideArc({50, 40}, 30, 0, 6, 8.5);
         },
         {{23, 52}, {58, 33}}},
        {"ring",
         [&] {
             scene.solid({circle({50, 40}, 35, 35), circle({50, 40}, 20, 20)}, {0, 1});
         },
         {{50, 67}, {50, 40}}},
        {"letter",
         [&] {
             scene.character('O', {20, 20}, 60);
         },
         {{27, 42}, {43, 42}}},
    };
    const struct {
        const char* name;
        std::function<void(GraphUnitDraw&, Sheet&)> draw;
    } forms[] = {
        {"bitmap", [](GraphUnitDraw& draw, Sheet& sheet) { draw.GetParam(&sheet, false); }},
        {"device context", [](GraphUnitDraw& draw, Sheet& sheet) { draw.NormalCDCDraw(&sheet, false, 0); }},
        {"highlights", [](GraphUnitDraw& draw, Sheet& sheet) { draw.VirtualDraw(&sheet); }},
    };
    std::mt19937 random(1);
    std::uniform_real_distribution<double> part(-1, 1);
    for (const auto& c : cases) {
        c.add();
        for (int i = 0; i < 60; ++i) {
            KyViewData view = home;
            const KtGePoint2d at = c.near[i % 2];
            const double size = std::exp2(part(random) - 2), x = at.x + part(random), y = at.y + part(random);
            view.ZoomW(x, y, x + size, y + size * kHeight / kWidth);
            for (const bool isSmooth : {false, true}) {
                view.SetHightQualityDraw(isSmooth);
                for (const auto& form : forms) {
                    Sheet sheet(view);
                    GraphUnitDraw draw(scene.chains, view);
                    form.draw(draw, sheet);
                    // Highlights have a pattern of 8 pixels.
                    const platform::Surface s = sheet.surface();
                    const auto isAlike = [&](int px, int py) {
                        return pixel(s, px, py) == pixel(s, px % 8 + 8, py % 8 + 8);
                    };
                    int others = 0;
                    for (int py = 0; py < kHeight; ++py)
                        for (int px = 0; px < kWidth; ++px) others += !isAlike(px, py);
                    EXPECT_EQ(others, 0) << c.name << " at " << x << ", " << y << ", " << size << " wide, " << form.name
                                         << (isSmooth ? ", smoothed" : "");
                    EXPECT_EQ(picture::painted(s) > 0, i % 2 == 0);
                }
            }
        }
        scene.chains[1] = nullptr;
    }

    // At the view's own scale.
    scene.wideLine({-50, 40}, {150, 40}, 200);
    Sheet sheet(home);
    GraphUnitDraw(scene.chains, home).GetParam(&sheet, false);
    EXPECT_EQ(picture::painted(sheet.surface()), kWidth * kHeight);
}

// What a pan keeps of them meets what is drawn anew.
TEST(LargeAreas, HaveTheSamePixelsWhereverTheViewEnds) {
    constexpr int kWidth = 120, kHeight = 90;
    const KyViewData home(nullptr, kWidth, kHeight);
    Scene scene(home);
    scene.property(0xFF8000);
    scene.wideLine({-700.3, 11.2}, {900.7, 83.1}, 9.3);
    scene.wideLine({20.3, -50.2}, {61.7, 140.1}, 5.3);
    scene.wideDashes({{{90.1, -31.3}, {66.8, 44.4}}, {{64.2, 52.1}, {10.3, 231.2}}}, 7.7, {});
    scene.wideArc({-330.3, 45.2}, 400, 0, 6, 9.3);
    scene.solid({{{-700.3, 60.2}, {900.7, 71.1}, {900.7, 72.1}}});
    for (const double scale : {1.0, 0.31}) {
        KyViewData whole(home);
        whole.ZoomW(1, 2, 1 + kWidth * scale, 2 + kHeight * scale);
        const auto drawn = [&](const KyViewData& view) {
            auto sheet = std::make_unique<Sheet>(view);
            GraphUnitDraw(scene.chains, view).GetParam(sheet.get(), false);
            return sheet;
        };
        const auto expected = drawn(whole);
        EXPECT_GT(picture::painted(expected->surface()), 1000);
        for (const CPoint by : {CPoint{40, 0}, {-71, 0}, {0, 33}, {0, -50}, {57, 61}}) {
            KyViewData moved(whole);
            unsigned status;
            moved.OffsetLogicBase(by.x, by.y, status, false);
            EXPECT_TRUE(picture::sameMoved(expected->surface(), drawn(moved)->surface(), {by.x, -by.y}))
                << scale << ", by " << by.x << ", " << by.y;
        }
    }
}

TEST_F(Fills, HolesAreOpen) {
    const auto square = [](double from, double to) -> Line {
        return {{from + 0.5, from + 0.5}, {to + 0.5, from + 0.5}, {to + 0.5, to + 0.5}, {from + 0.5, to + 0.5}};
    };
    const Line outer = square(1, 9), inner = square(3, 6);
    const struct {
        std::vector<Line> loops;
        std::vector<unsigned> values;
        int painted, onDevice, highlighted;  // pixels
    } cases[] = {
        {{outer, inner}, {0, 1}, 64 - 9, 64 - 9, 64 - 9},
        {{outer, inner}, {0, 0}, 64, 64, 64},
        {{inner, outer}, {1, 2}, 9, 9, 9},
        {{outer, inner}, {2, 1}, 9, 9, 9},
        {{{{1.5, 1.5}, {2.5, 2.5}}, inner}, {0, 1}, 9, 9, 9},
        // A hole that covers everything.
        {{outer, outer}, {0, 1}, 0, 64, 64},
        // The view lies inside the hole, and both reach far beyond it.
        {{square(-60, 70), square(-50, 60)}, {0, 1}, 0, 0, 0},
        // A large area that has no pixel's corner in the view.
        {{{{16, -700}, {24, 1100}, {700, 1100}, {700, -700}}}, {0}, 0, 0, 0},
    };
    for (const auto& c : cases) {
        scene.solid(c.loops, c.values);
        view.SetBkColor(0x202020);
        GraphUnitDraw draw(scene.chains, view);
        const auto painted = [&](auto form) {
            Sheet sheet(view);
            form(sheet);
            const std::string all = picture::text(sheet.surface(), 0x202020);
            return std::ranges::count_if(all, [](char pixel) { return pixel == '.' || pixel == '?'; });
        };
        SCOPED_TRACE(&c - cases);
        EXPECT_EQ(painted([&](Sheet& s) { draw.GetParam(&s, false); }), c.painted);
        EXPECT_EQ(painted([&](Sheet& s) { draw.NormalCDCDraw(&s, false, 0); }), c.onDevice);
        EXPECT_EQ(painted([&](Sheet& s) { draw.VirtualDraw(&s); }), c.highlighted);
        scene.chains[1] = nullptr;
    }
}

// What reaches out of the index square keeps its exact points, which rounding may leave beside a pixel's border.
TEST(ExactFills, AreAsLargeAsTheyShould) {
    const KyViewData view(nullptr, 300, 200);
    Scene scene(view);
    scene.property(0xFF8000);
    for (int i = 0; i < 49; ++i) {
        const double x = 6 * i, y = 4 * i;
        const Unit& area = scene.solid({{{x, y}, {x + 3, y}, {x + 3, y + 3}, {x, y + 3}}});
        const_cast<SpaceData::stuLoopData*>(area.record<SpaceData::stuSolidFillPropery>().loops)->inSpace = false;
    }
    Sheet sheet(view);
    GraphUnitDraw(scene.chains, view).GetParam(&sheet, false);
    EXPECT_EQ(picture::painted(sheet.surface()), 49 * 3 * 3);
}

// A fine outline has many points in a pixel.
TEST_F(Fills, PointsCountOnceInAPixel) {
    const auto pointsOf = [](const std::string& call) { return std::ranges::count(call, ','); };
    scene.solid({circle({10.5, 5.5}, 4, 4, 0, 2 * M_PI, 5000)});
    scene.solid({circle({10.5, 5.5}, 0.2, 0.2, 0, 2 * M_PI, 5000)});
    scene.wideArc({10.5, 2.5}, 4, 0, 2, 1.1);
    const std::vector<std::string> drawn = calls();
    ASSERT_EQ(drawn.size(), 3u);
    EXPECT_LT(pointsOf(drawn[0]), 40);
    EXPECT_EQ(pointsOf(drawn[1]), 3) << "still an area, whose outline shows";
    EXPECT_LT(pointsOf(drawn[2]), 30);
}

TEST_F(Fills, OutlinesStandOut) {
    const struct {
        DWORD colour;
        SolidLook look;
        DWORD outline, inside;  // on a background of 0x204060
    } cases[] = {
        {0xFF8000, {}, 0xFF8000, 0xFF8000},
        {0xFF8000, {.alpha = 0}, 0x204060, 0x204060},
        {0xFF8000, {.alpha = 0, .outline = true}, 0xFF8000, 0x204060},
        {0xFF8000, {.useBackground = true, .outline = true}, 0xFF8000, 0x204060},
        {0x000000, {.outline = true}, 0xFFFFFF, 0x000000},
        {0xFFFFFF, {.outline = true}, 0x000000, 0xFFFFFF},
    };
    view.SetBkColor(RGB(0x20, 0x40, 0x60));
    for (const auto& c : cases) {
        scene.property(c.colour);
        scene.solid({{{2.5, 2.5}, {9.5, 2.5}, {9.5, 7.5}, {2.5, 7.5}}}, {}, c.look);
        Sheet sheet(view);
        GraphUnitDraw(scene.chains, view).GetParam(&sheet, false);
        scene.chains[1] = nullptr;
        EXPECT_EQ(pixel(sheet.surface(), 2, 5), c.outline) << &c - cases;
        EXPECT_EQ(pixel(sheet.surface(), 5, 5), c.inside) << &c - cases;
    }
    scene.property(0xFF8000);
    scene.solid({{{2.5, 2.5}, {15.5, 2.5}, {15.5, 4.5}, {2.5, 4.5}}}, {}, {.alpha = 0});
    Sheet sheet(view);
    GraphUnitDraw(scene.chains, view).GetParam(&sheet, false);
    EXPECT_EQ(pixel(sheet.surface(), 10, 7), 0xFF8000u) << "a sliver shows by its outline, whatever its alpha";

    view.SetBkColor(0);
    scene.chains[1] = nullptr;
    scene.solid({{{-60, -60}, {70, -60}, {70, 70}, {-60, 70}}}, {}, {.alpha = 0, .outline = true});
    for (const bool isSmooth : {false, true}) {
        view.SetHightQualityDraw(isSmooth);
        Sheet inside(view);
        GraphUnitDraw(scene.chains, view).GetParam(&inside, false);
        EXPECT_EQ(picture::painted(inside.surface()), 0) << "the view's border is no outline";
    }
}

TEST_F(Fills, InTheColourOfTheGroundShowTheirOutline) {
    const std::pair<DWORD, DWORD> cases[] = {{0, 0xFFFFFF}, {0x204060, 0xDFBF9F}, {0x808080, 0}, {0x9F6060, 0x1FE0E0}};
    for (const auto& [ground, outline] : cases)
        for (const bool isSmooth : {false, true}) {
            view.SetBkColor(platform::pixelOf(ground));
            view.SetHightQualityDraw(isSmooth);
            scene.chains[1] = nullptr;
            scene.property(ground);
            scene.solid({{{2.5, 2.5}, {14.5, 2.5}, {14.5, 7.5}, {2.5, 7.5}}}, {}, {.outline = true});
            GraphUnitDraw draw(scene.chains, view);
            Sheet plain(view), highlighted(view);
            draw.GetParam(&plain, false);
            draw.VirtualDraw(&highlighted);
            const auto pixels = [&](Sheet& sheet) {
                const std::string text = picture::text(sheet.surface(), outline);
                return std::ranges::count(text, '#');
            };
            SCOPED_TRACE(testing::Message() << std::hex << ground << (isSmooth ? ", smoothed" : ""));
            EXPECT_EQ(pixels(plain), 34);
            EXPECT_NEAR(pixels(highlighted), 34 * picture::kShareOfHighlight, 1);
        }
}

TEST_F(Fills, ANarrowOneIsSeenWhenItIsHighlighted) {
    for (const Line& outline : {Line{{2.5, 4.3}, {15.5, 4.3}, {15.5, 4.6}, {2.5, 4.6}}, circle({5.5, 5.5}, 0.3, 0.3)})
        for (const COLORREF background : {0, 0xFFFFFF}) {
            view.SetBkColor(background);
            scene.chains[1] = nullptr;
            scene.solid({outline});
            GraphUnitDraw draw(scene.chains, view);
            Sheet plain(view), highlighted(view);
            draw.GetParam(&plain, false);
            draw.VirtualDraw(&highlighted);
            const auto pixels = [&](Sheet& sheet) {
                const std::string text = picture::text(sheet.surface(), 0xFF8000);
                return std::ranges::count(text, '#');
            };
            EXPECT_GT(pixels(plain), 0);
            EXPECT_NEAR(pixels(highlighted), pixels(plain) * picture::kShareOfHighlight, 1.5);
        }
}

// Selected ones, too: thousands of them together are no fainter than a large fill.
TEST(Slivers, ShowHoweverShortTheyAre) {
    const KyViewData view(nullptr, 14, 14);
    Scene scene(view);
    scene.property(0xFF8000);
    const auto brightness = [](const platform::Surface& s) {
        int sum = 0;
        for (int y = 0; y < s.height; ++y)
            for (int x = 0; x < s.width; ++x) sum += pixel(s, x, y) >> 16;
        return sum;
    };
    for (const double size : {0.3, 0.7, 1.5, 2.2})
        for (double angle = 0.05; angle < 3; angle += 0.3)
            for (int i = 0; i < 25; ++i) {
                const KtGePoint2d corner(5 + i % 5 * 0.2, 5 + i / 5 * 0.2);
                const KtGeVector2d along(size * std::cos(angle), size * std::sin(angle)),
                    aside(-along.y / 3, along.x / 3);
                for (const Line& outline : {Line{corner, corner + along, corner + along + aside, corner + aside},
                                            Line{corner, corner + along + aside * 0.5, corner + aside}}) {
                    SCOPED_TRACE(testing::Message() << outline.size() << " corners, size " << size << ", angle "
                                                    << angle << ", place " << i);
                    scene.chains[1] = nullptr;
                    scene.solid({outline}, {}, {.outline = i % 2 == 1});
                    Sheet sheet(view);
                    GraphUnitDraw(scene.chains, view).GetParam(&sheet, false);
                    EXPECT_GT(picture::painted(sheet.surface()), 0);
                    const std::string plain = picture::text(sheet.surface(), 0xFF8000);
                    const int bright = brightness(sheet.surface());
                    GraphUnitDraw(scene.chains, view).VirtualDraw(&sheet);
                    EXPECT_NE(picture::text(sheet.surface(), 0xFF8000), plain);
                    EXPECT_GE(brightness(sheet.surface()), bright / 2);
                }
            }
}

// A solid fill is one piece however thin it is, at any angle, and is seen along its whole length when it is
// highlighted.
TEST(Slivers, HaveNoGaps) {
    const KyViewData view(nullptr, 70, 70);
    Scene scene(view);
    scene.property(0xFF8000);
    for (const double width : {0.1, 0.6, 0.95, 1.3})
        for (int i = 0; i < 60; ++i) {
            const double angle = i * M_PI / 60 + 0.01;
            const KtGeVector2d along(30 * std::cos(angle), 30 * std::sin(angle));
            const KtGeVector2d aside(-along.y * width / 60, along.x * width / 60);
            const KtGePoint2d middle(35 + i % 7 * 0.13, 35.1);
            scene.chains[1] = nullptr;
            scene.solid(
                {{middle - along - aside, middle + along - aside, middle + along + aside, middle - along + aside}});
            Sheet sheet(view), highlighted(view);
            GraphUnitDraw draw(scene.chains, view);
            draw.GetParam(&sheet, false);
            draw.VirtualDraw(&highlighted);
            const platform::Surface s = sheet.surface(), h = highlighted.surface();
            EXPECT_EQ(picture::painted(h), picture::painted(s)) << width << " at " << angle;
            const bool isLevel = std::abs(along.x) > std::abs(along.y);
            const int reach = static_cast<int>(std::max(std::abs(along.x), std::abs(along.y))) - 2;
            int gaps = 0, unlit = 0, longest = 0;
            for (int at = 35 - reach; at <= 35 + reach; ++at) {
                int painted = 0, lit = 0;
                for (int across = 0; across < 70; ++across) {
                    const int x = isLevel ? at : across, y = isLevel ? across : at;
                    painted += pixel(s, x, y) != 0;
                    lit += pixel(h, x, y) == 0xFF8000;
                }
                gaps += painted == 0;
                unlit = lit ? 0 : unlit + 1;
                longest = std::max(longest, unlit);
            }
            EXPECT_EQ(gaps, 0) << width << " at " << angle;
            EXPECT_LE(longest, 5) << width << " at " << angle << ", highlighted";
        }
}

// The sides of a thin river or of an angle iron may have corners in the same pixels, and yet neither falls apart. A
// bend may miss a pixel.
TEST(Slivers, WithBendsHoldTogether) {
    const KyViewData view(nullptr, 70, 70);
    Scene scene(view);
    scene.property(0xFF8000);
    for (const double width : {0.5, 0.8, 1.3, 2.0})
        for (double angle = 0; angle < 3; angle += 0.07) {
            std::vector<KtGePoint2d> river, iron{{0, 0}, {20, 0}, {20, width}, {width, width}, {width, 20}, {0, 20}};
            for (double x = -25; x <= 25; x += 2) river.emplace_back(x, 8 * std::sin(x / 7));
            for (std::size_t i = river.size(); i-- > 0;) river.emplace_back(river[i].x, river[i].y + width);
            for (auto* outline : {&river, &iron}) {
                for (KtGePoint2d& p : *outline)
                    p = {35 + p.x * std::cos(angle) - p.y * std::sin(angle),
                         35 + p.x * std::sin(angle) + p.y * std::cos(angle)};
                scene.chains[1] = nullptr;
                scene.solid({*outline});
                Sheet sheet(view);
                GraphUnitDraw(scene.chains, view).GetParam(&sheet, false);
                EXPECT_LE(pieces(sheet.surface(), true), 2)
                    << width << " at " << angle << (outline == &iron ? ", iron" : ", river");
            }
        }
}

// From afar the bars of a grating are finer than pixels. A window beside them stays open.
TEST(Slivers, ThoseOfAGratingAreSolid) {
    const KyViewData view(nullptr, 70, 70);
    Scene scene(view);
    scene.property(0xFF8000);
    const auto box = [](double x1, double y1, double x2, double y2) {
        const auto turned = [](double x, double y) {
            return KtGePoint2d(35 + x * 0.8 - y * 0.6, 35 + x * 0.6 + y * 0.8);
        };
        return Line{turned(x1, y1), turned(x2, y1), turned(x2, y2), turned(x1, y2)};
    };
    constexpr int kBars = 3'000;
    std::vector<Line> loops{box(-20, -20, 20, 20), box(5, -15, 15, 15)};
    for (int i = 0; i < kBars; ++i)
        loops.push_back(box(-20 + 20 * (i + 0.3) / kBars, -19.9, -20 + 20 * (i + 0.7) / kBars, 19.9));
    std::vector<unsigned> values(loops.size(), 1);
    values[0] = 0;
    scene.solid(loops, values);
    Sheet sheet(view);
    GraphUnitDraw(scene.chains, view).GetParam(&sheet, false);
    EXPECT_NEAR(picture::painted(sheet.surface()), 40 * 40 - 10 * 30, 60);
    EXPECT_EQ(pieces(sheet.surface(), false), 2);
}

// In the gaps of its pattern a selected unit shows the ground, or a third of its colour where it would be lost.
TEST(Highlights, StandOutAndCanBeRead) {
    KyViewData view(nullptr, 60, 40);
    Scene scene(view);
    const struct {
        const char* name;
        bool isMixed;
        std::function<void()> add;
    } cases[] = {
        {"line", false,
         [&] {
             scene.line({3.5, 3.5}, {50.5, 30.5});
         }},
        {"narrow segment", false,
         [&] {
             scene.wideLine({3.5, 3.5}, {50.5, 30.5}, 0.9);
         }},
        {"segment", true,
         [&] {
             scene.wideLine({3.5, 3.5}, {50.5, 3.5}, 1.7);
         }},
        {"dashes", true,
         [&] {
             scene.wideDashes({{{3.5, 13.5}, {20.5, 13.5}}, {{30.5, 13.5}, {50.5, 13.5}}}, 5, {});
         }},
        {"arc", true,
         [&] {
             scene.wideArc({30, 10}, 20, 0, 3, 4);
         }},
        {"arrowhead", true,
         [&] {
             scene.solid({{{10.5, 10.5}, {40.5, 5.5}, {40.5, 15.5}}});
         }},
        {"outlined fill", true,
         [&] {
             scene.solid({{{10.5, 10.5}, {40.5, 10.5}, {40.5, 25.5}, {10.5, 25.5}}}, {}, {.outline = true});
         }},
        {"stroke text", true,
         [&] {
             scene.lines(SpaceData::kShxText, {circle({30, 20}, 10, 12)});
         }},
        {"letter", true,
         [&] {
             scene.character('B', {10.5, 10.5}, 20);
         }},
        {"small letter", true,
         [&] {
             scene.character('B', {10.5, 10.5}, 10);
         }},
        {"unreadable letter", true,
         [&] {
             scene.character('B', {10.5, 10.5}, 4.9);
         }},
    };
    for (const DWORD ground : {0x000000, 0x808080, 0xFFFFFF})
        for (const DWORD colour : {0xFF0000, 0x303030}) {
            const auto channel = [&](int shift) {
                return ((colour >> shift & 0xFF) + 2 * (ground >> shift & 0xFF)) / 3 << shift;
            };
            const DWORD mixed = channel(0) | channel(8) | channel(16);
            view.SetBkColor(ground);
            scene.property(colour);
            for (const auto& c : cases) {
                SCOPED_TRACE(c.name);
                scene.chains[1] = nullptr;
                c.add();
                Sheet sheet(view);
                const CRect all(0, 0, 60, 40);
                sheet.FillSolidRect(&all, 0x123456);  // so that the gaps are seen
                const DWORD below = pixel(sheet.surface(), 0, 0);
                GraphUnitDraw(scene.chains, view).VirtualDraw(&sheet);
                int own = 0, gaps = 0, others = 0;
                for (int y = 0; y < 40; ++y)
                    for (int x = 0; x < 60; ++x) {
                        const DWORD p = pixel(sheet.surface(), x, y);
                        if (p != below) ++(p == colour ? own : p == (c.isMixed ? mixed : ground) ? gaps : others);
                    }
                EXPECT_EQ(others, 0);
                EXPECT_GT(own, 0);
                EXPECT_GT(gaps, own * 0.6);
                EXPECT_GT(own, gaps * 0.3);
            }
        }
}

TEST_F(Fills, CharactersBySize) {
    const struct {
        double height, angle;
        const char* call;  // how the first begins
    } cases[] = {{4.9, 0, "box"}, {4.9, 0.5, "cell"}, {5.1, 0, "contour"}, {79, 0, "contour"}, {81, 0, "cut contour"}};
    for (const auto& c : cases) {
        scene.character('o', {2.5, -10.5}, c.height, c.angle);
        EXPECT_THAT(calls().at(0), StartsWith(c.call)) << c.height;
    }
    scene.character('o', {500.5, 2.5}, 100);
    EXPECT_THAT(calls(), IsEmpty()) << "nothing is left of its contours";
    for (const double height : {0.9, 4.9, 20.0}) scene.character(' ', {2.5, 2.5}, height);
    EXPECT_THAT(calls(), IsEmpty()) << "blanks";
}

// A single pixel above or below a round letter would look like a nib.
TEST(Characters, RoundOnesEndFlat) {
    const KyViewData view(nullptr, 70, 70);
    Scene scene(view);
    scene.property(0xFFFFFF);
    for (double height = 14; height < 50; height += 0.23) {
        scene.chains[1] = nullptr;
        scene.character('O', {4.5, 8.5}, height);
        Sheet sheet(view);
        GraphUnitDraw(scene.chains, view).GetParam(&sheet, false);
        const platform::Surface s = sheet.surface();
        std::vector<int> rows;  // the painted pixels of each
        for (int y = 0; y < 70; ++y) {
            int painted = 0;
            for (int x = 0; x < 70; ++x) painted += pixel(s, x, y) != 0;
            if (painted) rows.push_back(painted);
        }
        ASSERT_GT(rows.size(), 5u);
        EXPECT_GT(rows.front(), 1) << height;
        EXPECT_GT(rows.back(), 1) << height;
    }
}

// Else "1:50" would read as "1.50", and "0" as an arch.
TEST(Characters, SmallOnesHaveAllDotsAndAreClosed) {
    const KyViewData view(nullptr, 24, 24);
    Scene scene(view);
    scene.property(0xFFFFFF);
    for (const auto& [letter, isDotted] : {std::pair(L':', true), {L'o', false}})
        for (double height = 9; height < 18; height += 0.9)
            for (int i = 0; i < 25; ++i) {
                scene.chains[1] = nullptr;
                scene.character(letter, {5 + i % 5 * 0.2, 6 + i / 5 * 0.2}, height);
                Sheet sheet(view);
                GraphUnitDraw(scene.chains, view).GetParam(&sheet, false);
                EXPECT_EQ(pieces(sheet.surface(), isDotted), 2) << char(letter) << height << ", place " << i;
            }
}

// A character that a host makes may have the flag without the line, which is a rectangle after the other contours.
TEST(Characters, OnlyARectangleAtTheEndIsAnUnderline) {
    const KyViewData view(nullptr, 24, 24);
    Scene scene(view);
    scene.property(0xFFFFFF);
    auto& record = *static_cast<SpaceData::stuTrueTypePropery*>(scene.character(L'o', {5, 6}, 16).property);
    GraphUnitDraw draw(scene.chains, view);
    Sheet plain(view), flagged(view);
    draw.GetParam(&plain, false);
    record.ttFlags |= record.c_underline;
    draw.GetParam(&flagged, false);
    EXPECT_TRUE(picture::same(plain.surface(), flagged.surface()));
}

// In the middle of an "o" that is far wider than the view lie its upper and its lower side, however wide it is.
TEST(LargeCharacters, AWrongWidthCostsNoMemory) {
    const auto memory = [] {
        rusage usage{};
        getrusage(RUSAGE_SELF, &usage);
        return usage.ru_maxrss;  // kilobytes
    };
    View view(40, 30);
    const auto drawn = [&](double widthFactor) {
        KyDisplay::ReSetSpaceData(view.display);
        view.entity().TrueTypeText(view.at(20, 25), L"o", GraphUnitOpt::kTextCenter, GraphUnitOpt::kTextBase,
                                   L"DejaVu Sans", false, 0, 0, 0, 20, 0, widthFactor, false, false, false, nullptr);
        view.paint();
        return picture::text(view.window());
    };
    const std::string expected = drawn(1e3);
    EXPECT_THAT(expected, testing::HasSubstr(std::string(40, '#')));
    const long before = memory();
    for (const double widthFactor : {1e12, -1e12}) EXPECT_EQ(drawn(widthFactor), expected) << widthFactor;
    for (const double widthFactor : {1e30, -1e300}) drawn(widthFactor);
    EXPECT_LT(memory() - before, 50'000);
}

// Characters that are cut to the view look as they do in a view that holds them.
TEST(LargeCharacters, KeepTheirCurves) {
    constexpr int kWhole = 900, kPart = 120;
    KyViewData whole(nullptr, kWhole, kWhole);
    Scene scene(whole);
    scene.property(0xFFFFFF);
    scene.character('O', {-110.5, -90.5}, 1000);
    const std::function<void(GraphUnitDraw&, Sheet&)> forms[] = {
        [](GraphUnitDraw& draw, Sheet& sheet) { draw.GetParam(&sheet, false); },
        [](GraphUnitDraw& draw, Sheet& sheet) { draw.NormalCDCDraw(&sheet, false, 0); },
    };
    for (const bool isSmooth : {false, true})
        for (const auto& form : forms) {
            whole.SetHightQualityDraw(isSmooth);
            KyViewData part(whole);
            part.SetViewSize(kPart, kPart, false);
            Sheet expected(whole), cut(part);
            GraphUnitDraw inWhole(scene.chains, whole), inPart(scene.chains, part);
            form(inWhole, expected);
            form(inPart, cut);
            int others = 0, painted = 0;
            for (int y = 0; y < kPart; ++y)
                for (int x = 0; x < kPart; ++x) {
                    const int light = picture::pixel(cut.surface(), x, y) & 0xFF;
                    painted += light > 127;
                    others += std::abs(light - int(picture::pixel(expected.surface(), x, kWhole - kPart + y) & 0xFF));
                }
            EXPECT_GT(painted, 1000);
            EXPECT_LT(others / 255, kPart) << isSmooth;
        }
}

// Each takes minutes when the pieces of curves that are cut become too small.
TEST(LargeCharacters, MayHaveALimitOfZeroOrLess) {
    KyViewData view(nullptr, 60, 60);
    Scene scene(view);
    scene.property(0xFFFFFF);
    scene.character('g', {20.5, 20.5}, 40);
    GraphUnitDraw draw(scene.chains, view);
    for (const bool isSmooth : {false, true}) {
        view.SetHightQualityDraw(isSmooth);
        Sheet usual(view), below(view);
        draw.GetParam(&usual, false);
        view.SetMustClipExtent(-1);
        draw.GetParam(&below, false);
        view.SetMustClipExtent(0);
        EXPECT_TRUE(picture::same(usual.surface(), below.surface())) << isSmooth;
    }
    Sheet sheet(view);
    KyXorDrawViewData data(&view);
    KyDrawCDCEx target(&sheet, 59, false);
    draw.CDCDraw(&data, &target, 1, false, 0);
    EXPECT_GT(picture::painted(sheet.surface()), 100);
}
}  // namespace
