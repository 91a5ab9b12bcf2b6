// Smoothed fills and wide polylines as the eye sees them: crisp where they are level, without seams where they meet,
// and never too thin to see.
#include <gmock/gmock.h>

#include <random>

#include "kykernel/draw/AreaFit.h"
#include "tests/Picture.h"
#include "tests/display/View.h"
#include "tests/draw/Smoothed.h"

namespace {
using namespace scene;
using platform::Surface;

int shade(const Surface& s, int x, int y) { return static_cast<int>(picture::pixel(s, x, y) & 0xFF); }

TEST(SmoothAreas, LevelAndUprightEdgesLieBetweenPixels) {
    const struct {
        const char* what;
        platform::Figure outline, fitted;
    } cases[] = {
        {"a rectangle", {{1.2, 3.9}, {9.7, 3.9}, {9.7, 8.4}, {1.2, 8.4}}, {{1, 4}, {10, 4}, {10, 8}, {1, 8}}},
        {"from middle to middle",
         {{1.5, 3.499}, {9.5, 3.501}, {9.5, 6.5}, {1.5, 6.5}},
         {{2, 4}, {10, 4}, {10, 7}, {2, 7}}},
        {"a slanted side keeps its corners",
         {{1, 3.8}, {9, 3.8}, {7, 9}, {3, 8}},
         {{1, 3.8}, {1, 4}, {9, 4}, {9, 3.8}, {7, 9}, {3, 8}}},
        {"the mitre of a frame",
         {{2.3, 2.3}, {20.4, 2.3}, {16.4, 6.3}, {6.3, 6.3}},
         {{2, 2}, {20, 2}, {16, 6}, {6, 6}}},
        {"edges of a pixel stay", {{1.2, 1.2}, {2.1, 1.2}, {5, 5}, {3, 7}}, {{1.2, 1.2}, {2.1, 1.2}, {5, 5}, {3, 7}}},
        {"thinner than a pixel",
         {{1.2, 3.6}, {9.7, 3.6}, {9.7, 4.2}, {1.2, 4.2}},
         {{1.2, 3}, {9.7, 3}, {9.7, 4}, {1.2, 4}}},
        {"an angle thinner than a pixel",
         {{1, 1.6}, {9, 1.6}, {9, 2.2}, {1.6, 2.2}, {1.6, 9}, {1, 9}},
         {{1, 1}, {9, 1}, {9, 2}, {2, 2}, {2, 9}, {1, 9}}},
        {"a beam whose web is thinner than a pixel",
         {{1, 1}, {9, 1}, {9, 4}, {5.4, 4}, {5.4, 9}, {9, 9}, {9, 12}, {1, 12}, {1, 9}, {4.7, 9}, {4.7, 4}, {1, 4}},
         {{1, 1}, {9, 1}, {9, 4}, {6, 4}, {6, 9}, {9, 9}, {9, 12}, {1, 12}, {1, 9}, {5, 9}, {5, 4}, {1, 4}}},
        {"no larger than a pixel", {{1.7, 1.6}, {2.5, 1.7}, {2.2, 2.2}}, {{2, 1}, {3, 1}, {3, 2}, {2, 2}}},
        {"a point", {{1.7, 1.6}, {1.7, 1.6}, {1.7, 1.6}}, {{1, 1}, {2, 1}, {2, 2}, {1, 2}}},
        {"no height", {{2, 3.7}, {5, 3.7}, {8, 3.7}}, {{8, 4}, {2, 4}, {2, 3}, {8, 3}}},
        {"an arrowhead", {{3.2, 2}, {6.6, 2}, {4.9, 12.4}}, {{2.8, 2}, {6.2, 2}, {4.5, 12.4}}},
        {"no arrowhead", {{3.2, 2}, {6.6, 2}, {4.5, 12.4}}, {{3.2, 2}, {6.6, 2}, {4.5, 12.4}}},
    };
    for (const auto& c : cases) {
        platform::Figure fitted = c.outline;
        kydraw::fitArea({&fitted, 1}, 0.005);
        const auto rest = std::ranges::unique(fitted);
        fitted.erase(rest.begin(), rest.end());
        EXPECT_EQ(text(fitted), text(c.fitted)) << c.what;
    }
}

// Of four wide segments that meet in mitres, at any zoom.
TEST(SmoothAreas, FramesHaveNoSeams) {
    for (const double angle : {0.0, M_PI / 2, 0.4})
        for (const double width : {1.0, 1.4, 2.0, 3.7, 8.0}) {
            SCOPED_TRACE(testing::Message() << "width " << width << ", angle " << angle);
            Smoothed picture(90, 90, angle);
            picture.scene.property(0xFFFFFF);
            const Line corners{{22.3, 24.8}, {66.6, 24.8}, {66.6, 61.2}, {22.3, 61.2}};
            const KtGeVector2d mitres[] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}};
            for (int i = 0; i < 4; ++i) {
                const int k = (i + 1) % 4;
                const KtGeVector2d from = mitres[i] * (width / 2), to = mitres[k] * (width / 2);
                picture.scene.wideLine(corners[i], corners[k], width,
                                       {corners[i] - from, corners[k] - to, corners[k] + to, corners[i] + from});
            }
            const Surface s = picture.draw();
            for (int i = 0; i < 4; ++i)
                for (double share = 0; share < 1; share += 0.01) {
                    const KtGePoint2d on = corners[i] + (corners[(i + 1) % 4] - corners[i]) * share;
                    const KtGePoint2d p = picture.view.DpointToVpoint(on).convertXYPlanar2d();
                    int most = 0;
                    for (int y = -1; y < 2; ++y)
                        for (int x = -1; x < 2; ++x)
                            most = std::max(most, shade(s, int(std::floor(p.x)) + x, int(std::floor(p.y)) + y));
                    EXPECT_GE(most, angle == 0.4 && width < 2 ? 150 : 230) << share << " of side " << i;
                }
        }
}

// Also where one of them meets a slanted side, as the walls of a house do.
TEST(SmoothAreas, SidesOfAFrameAreEquallyThick) {
    for (double scale = 1; scale < 3; scale *= 1.013) {
        SCOPED_TRACE(scale);
        Smoothed picture(150, 150);
        picture.scene.property(0xFFFFFF);
        const double width = 1.1 * scale, half = width / 2;
        const auto at = [&](double x, double y) { return KtGePoint2d(7.3 + x * scale, 8.9 + y * scale); };
        const KtGePoint2d lowLeft = at(0, 0), lowRight = at(40, 0), left = at(0, 30), right = at(40, 30);
        const KtGeVector2d in(half, half), out(half, -half), eave(half, half / 2);
        picture.scene.wideLine(lowLeft, lowRight, width, {lowLeft - in, lowRight + out, lowRight - out, lowLeft + in});
        picture.scene.wideLine(lowLeft, left, width, {lowLeft - in, lowLeft + in, left + eave, left - eave});
        picture.scene.wideLine(lowRight, right, width,
                               {lowRight - out, lowRight + out, right + KtGeVector2d(half, -half / 2),
                                right - KtGeVector2d(half, -half / 2)});
        const Surface s = picture.draw();
        const int row = 150 - int(8.9 + 15 * scale), middle = int(7.3 + 20 * scale);
        int below = 0, leftWall = 0, rightWall = 0;
        for (int i = 0; i < 150; ++i) {
            below += shade(s, middle, i) == 255;
            (i < middle ? leftWall : rightWall) += shade(s, i, row) == 255;
        }
        EXPECT_NEAR(below, width, 0.51);
        EXPECT_EQ(leftWall, below);
        EXPECT_EQ(rightWall, below);
    }
}

// One wide polyline that runs to and fro fills a plane.
TEST(SmoothAreas, RowsOfAZigzagLeaveNothingBetweenThem) {
    for (double width = 1; width < 6; width *= 1.07) {
        Smoothed picture(100, 100);
        picture.scene.property(0xFFFFFF);
        constexpr int kRows = 12;
        const double half = width / 2;
        for (int i = 0; i < kRows; ++i) {
            const double y = 12.3 + i * width;
            const KtGePoint2d left(10.4, y), right(90.7, y);
            const KtGeVector2d mitre = i % 2 ? KtGeVector2d(half, half) : KtGeVector2d(-half, half);
            picture.scene.wideLine(left, right, width, {left - mitre, right - mitre, right + mitre, left + mitre});
        }
        const Surface s = picture.draw();
        int least = 255;
        for (double y = 12.3 + 1; y < 12.3 + (kRows - 1) * width - 1; ++y)
            least = std::min(least, shade(s, 50, 99 - int(y)));
        EXPECT_EQ(least, 255) << width;
    }
}

TEST(SmoothAreas, ArrowheadsAreSymmetricalAboutTheirLine) {
    for (int i = 0; i < 20; ++i)
        for (const double length : {5.0, 9.0, 16.0}) {
            const double x = 20 + i * 0.137, y = 20 + i * 0.291;
            Smoothed picture(40, 40);
            picture.scene.property(0xFFFFFF);
            picture.scene.line({x, y - 15}, {x, y});
            picture.scene.solid({{{x, y + length}, {x - length / 6, y}, {x + length / 6, y}}});
            const Surface s = picture.draw();
            const int column = int(x);
            for (int row = 0; row < 40; ++row)
                for (int aside = 1; aside < 5; ++aside)
                    EXPECT_NEAR(shade(s, column - aside, row), shade(s, column + aside, row), 2) << x << ", " << row;
            EXPECT_EQ(shade(s, column, 25), 255) << "the line";
        }
}

TEST(SmoothAreas, BothHolesOfAFillAreOpen) {
    Smoothed picture(14, 14);
    picture.scene.property(0xFFFFFF);
    picture.scene.solid({{{1.2, 4.1}, {12.8, 4.1}, {12.8, 10.2}, {1.2, 10.2}},
                         {{3.1, 6}, {6.1, 6}, {6.1, 8.2}, {3.1, 8.2}},
                         {{7.9, 6}, {11, 6}, {11, 9.1}, {7.9, 9.1}}},
                        {0, 1, 1});
    EXPECT_EQ(picture::text(picture.draw()),
              "..............\n"
              "..............\n"
              "..............\n"
              "..............\n"
              ".############.\n"
              ".#######...##.\n"
              ".##...##...##.\n"
              ".##...##...##.\n"
              ".############.\n"
              ".############.\n"
              "..............\n"
              "..............\n"
              "..............\n"
              "..............\n");
}

// One fill has all walls, with the rooms as its holes. The outer ones are much thicker.
TEST(SmoothAreas, ThinWallsBetweenRoomsAreAPixelThick) {
    for (const bool isSmooth : {false, true})
        for (const double angle : {0.0, M_PI / 2})
            for (const double wall : {0.05, 0.2, 0.5, 0.95})
                for (double at = 20; at < 21; at += 0.07) {
                    SCOPED_TRACE(testing::Message() << isSmooth << ", " << angle << ": " << wall << " at " << at);
                    const auto room = [](double x1, double y1, double x2, double y2) {
                        return Line{{x1, y1}, {x2, y1}, {x2, y2}, {x1, y2}};
                    };
                    Smoothed picture(40, 40, angle);
                    picture.view.SetHightQualityDraw(isSmooth);
                    picture.scene.property(0xFFFFFF);
                    picture.scene.solid({room(2, 2, 38, 38), room(8, 8, at, at), room(at + wall, 8, 32, at),
                                         room(8, at + wall, 32, 32)},
                                        {0, 1, 1, 1});
                    const Surface s = picture.draw();
                    int across = 0, up = 0;
                    for (int i = 10; i < 30; ++i) across += shade(s, i, 28), up += shade(s, 12, i);
                    EXPECT_EQ(across, 255);
                    EXPECT_EQ(up, 255);
                }
}

// In a plan the rooms, the door between them and a window are holes, which share their borders or reach out a little.
TEST(SmoothAreas, DoorsAreOpenInAllViews) {
    const auto box = [](double x1, double y1, double x2, double y2) {
        return Line{{x1, y1}, {x2, y1}, {x2, y2}, {x1, y2}};
    };
    for (const bool isSmooth : {false, true})
        for (const double angle : {0.0, M_PI / 2, 0.3})
            for (const double reach : {0.0, 0.3})
                for (const double wall : {isSmooth ? 1.4 : 0.6, 2.3})  // a smoothed door may be darker than the room
                    for (double at = 20; at < 21; at += 0.14) {
                        SCOPED_TRACE(testing::Message() << isSmooth << ", angle " << angle << ", reach " << reach
                                                        << ", wall " << wall << " at " << at);
                        Smoothed picture(44, 44, angle);
                        picture.view.SetHightQualityDraw(isSmooth);
                        picture.view.SetIsShowWidth(false);
                        picture.scene.property(0xFFFFFF);
                        const double left = at - 12, right = at + 12;
                        picture.scene.solid({box(left, 8, right, 32), box(left + wall, 8 + wall, at, 32 - wall),
                                             box(at + wall, 8 + wall, right - wall, 32 - wall),
                                             box(at - reach, 15, at + wall + reach, 25),
                                             box(left - reach, 15, left + wall + reach, 25)},
                                            {0, 1, 1, 1, 1});
                        const Surface s = picture.draw();
                        const auto brightest = [&](double x, double y) {
                            const KtGePoint3d place = picture.view.DpointToVpoint(KtGePoint2d(x, y));
                            int most = 0;
                            for (int i = 0; i < 9; ++i)
                                most = std::max(most, shade(s, static_cast<int>(place.x) + i % 3 - 1,
                                                            static_cast<int>(place.y) + i / 3 - 1));
                            return most;
                        };
                        EXPECT_EQ(brightest(at + wall / 2, 20), 0) << "the door";
                        EXPECT_EQ(brightest(left + wall / 2, 20), 0) << "the window";
                        EXPECT_GT(brightest(at + wall / 2, 11), 100) << "the wall";
                    }
}

TEST(SmoothAreas, ABentLineThatIsFilledLooksLikeALine) {
    const KtGePoint2d a(5.2, 6.3), b(16.8, 14.9), c(31.4, 14.9), d(34.1, 30.6);
    const KtGeVector2d aside(0, 0.002);
    const Line fills[] = {
        {a, b, c, d, c, b}, {a, b, c, d, c, b, a}, {a, b, c, d, d + aside, c + aside, b + aside, a + aside}};
    for (const double angle : {0.0, 0.4}) {
        Smoothed line(40, 40, angle);
        line.scene.property(0xFFFFFF);
        line.scene.lines(SpaceData::kLines, {{a, b, c, d}});
        const Surface expected = line.draw();
        for (const Line& fill : fills) {
            Smoothed picture(40, 40, angle);
            picture.scene.property(0xFFFFFF);
            picture.scene.solid({fill});
            EXPECT_TRUE(picture::same(picture.draw(), expected, 3)) << fill.size();
        }
    }
    Smoothed valve(14, 8);
    valve.scene.property(0xFFFFFF);
    valve.scene.solid({{{1, 1}, {1, 7}, {13, 1}, {13, 7}}});
    const Surface s = valve.draw();
    EXPECT_EQ(shade(s, 2, 4), 255) << "what crosses itself is an area";
    EXPECT_EQ(shade(s, 7, 1), 0);
}

TEST(SmoothAreas, NothingIsTooSmallToSee) {
    for (double size = 0; size < 1; size += 0.31) {
        Smoothed picture(60, 60);
        picture.scene.property(0xFFFFFF);
        for (int i = 0; i < 10; ++i)
            for (int k = 0; k < 10; ++k) {
                const KtGePoint2d p(2 + i * 5.37, 2 + k * 5.21);
                picture.scene.solid({{p, {p.x + size, p.y}, {p.x, p.y + size}}});
            }
        const std::string all = picture::text(picture.draw());
        EXPECT_EQ(std::ranges::count(all, '#'), 100) << size;
        EXPECT_EQ(std::ranges::count(all, '?'), 0) << size;
    }
}

// Wherever the view ends, and at any distance of the corners.
TEST(SmoothAreas, LookTheSameWhereverTheyAreCut) {
    const auto draw = [](Scene& scene) {
        scene.property(0xFFFFFF);
        scene.solid({{{-900, 20.3}, {45.5, 20.3}, {30, 60}, {-500, 900}}, {{10, 30}, {20, 31}, {15, 45}}}, {0, 1});
        scene.wideLine({-3000, -2100}, {900, 700}, 3.4);
        scene.wideArc({-40, 30}, 90, -1, 1, 2.6);
        scene.solid({{{70, -3}, {71, 100}, {70.6, 100}}}, {}, {.alpha = 100});
    };
    Smoothed whole(120, 90);
    draw(whole.scene);
    const Surface large = whole.draw();
    for (const auto& [x, y] : {std::pair(13, 8), {40, 33}}) {
        Smoothed part(50, 40);
        part.view.ZoomW(x, y, x + 50, y + 40);
        draw(part.scene);
        const Surface small = part.draw();
        for (int row = 0; row < 40; ++row)
            for (int column = 0; column < 50; ++column)
                EXPECT_NEAR(shade(small, column, row), shade(large, x + column, 90 - 40 - y + row), 1)
                    << column << ", " << row;
    }
}

// A pan draws strips of the picture anew.
TEST(SmoothAreas, StayWhereTheyAreWhenTheViewIsPanned) {
    for (const double angle : {0.0, 0.3}) {
        View view(200, 150);
        KyViewData& transform = *KyDisplay::ViewData(view.display);
        transform.ZoomW(0, 0, 200, 150, &angle);
        transform.SetHightQualityDraw(true);
        std::mt19937 random(3);
        const auto any = [&](double from, double to) { return std::uniform_real_distribution(from, to)(random); };
        for (int i = 0; i < 500; ++i) {
            const KtGePoint2d at(any(-100, 300), any(-100, 250));
            const double size = any(0, i % 10 ? 12 : 90), thickness = any(0, i % 2 ? 3 : size);
            Line corners{at, {at.x + size, at.y}, {at.x + size, at.y + thickness}, {at.x, at.y + thickness}};
            if (i % 3 == 0) corners = {at, {at.x + thickness, at.y}, {at.x + thickness / 2, at.y + size}};
            if (i % 9 == 2) {  // an angle with a thin leg
                const double leg = at.x + 0.4, foot = at.y + thickness, right = at.x + size, top = at.y + size;
                corners = {at, {right, at.y}, {right, foot}, {leg, foot}, {leg, top}, {at.x, top}};
            }
            if (i % 3 == 1)
                for (KtGePoint2d& p : corners) p.transformBy(KtGeMatrix2d::rotation(any(1, 1.1), at));
            GraphUnitOpt::stuLoop loop;
            const KtGePoint2d low(at.x - 130, at.y - 130), high(at.x + 130, at.y + 130);
            loop.minX = low.x, loop.minY = low.y, loop.maxX = high.x, loop.maxY = high.y;
            for (const KtGePoint2d& p : corners) loop.points.append(p);
            GraphUnitOpt& builder = view.entity(0x40C080);
            if (i % 4 == 0)
                builder.PlLineFill(corners, 2, at, corners[1], low, high);
            else
                builder.SolidFill({loop}, low.x, low.y, high.x, high.y, false, i % 5 ? 255 : 120, i % 7 == 0);
        }
        view.paint();
        for (int i = 0; i < 30; ++i) {
            const int dx = static_cast<int>(random() % 41) - 20, dy = static_cast<int>(random() % 41) - 20;
            unsigned status = 0;
            transform.OffsetLogicBase(dx, -dy, status, false);
            KyDisplay::InvalidateMoveView(dx, dy, view.display);
            view.paint();
            ASSERT_TRUE(view.staysWhenRedrawn(5)) << angle << ": " << i << ": " << dx << ", " << dy;
        }
    }
}

TEST(SmoothAreas, OutlinesAreClosed) {
    Smoothed picture(14, 14);
    picture.scene.property(0xFF8000);
    picture.scene.solid({{{2.5, 4.5}, {11.5, 4.5}, {11.5, 9.5}, {2.5, 9.5}}}, {}, {.alpha = 0, .outline = true});
    EXPECT_EQ(picture::text(picture.draw(), 0xFF8000),
              "..............\n"
              "..............\n"
              "..............\n"
              "..............\n"
              "..##########..\n"
              "..#........#..\n"
              "..#........#..\n"
              "..#........#..\n"
              "..#........#..\n"
              "..##########..\n"
              "..............\n"
              "..............\n"
              "..............\n"
              "..............\n");
}
}  // namespace
