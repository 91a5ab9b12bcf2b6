// Smoothed strokes as the eye sees them: round curves of an even brightness, crisp frames, and letters that aren't
// pale.
#include <gmock/gmock.h>

#include <functional>
#include <map>

#include "kykernel/draw/PixelFit.h"
#include "tests/Picture.h"
#include "tests/display/View.h"
#include "tests/draw/Smoothed.h"

namespace {
using namespace scene;
using platform::Surface;

// What a stroke looks like in one direction from a point: how far away its middle is, and how much paint it has.
struct Cut {
    // middle is the mean distance weighted by paint; paint is the sum of shades along the way in
    // pixels: 6 for a full white line of width 6 crossed at a right angle.
    double middle, paint;
};
// Walks from the point in steps of 0.05 pixels. Places are counted in pixels here: a whole number
// is the centre of a pixel, and y grows downwards, so a place in the drawing needs half a pixel
// taken off.
Cut cut(const Surface& s, KtGePoint2d from, double angle, double start, double end) {
    constexpr double kStep = 0.05;
    const auto at = [&](int x, int y) {
        const bool isInside = x >= 0 && y >= 0 && x < s.width && y < s.height;
        return isInside ? (picture::pixel(s, x, y) & 0xFF) / 255.0 : 0;
    };
    Cut sum{};
    // A start below 0 would count paint on the far side of the point: with radius 5 and width 12
    // the circles below ask for -4.
    for (double r = std::max(start, 0.0); r < end; r += kStep) {
        const double x = from.x + r * std::cos(angle), y = from.y + r * std::sin(angle);
        const int column = int(std::floor(x)), row = int(std::floor(y));
        // The shade between four pixel centres is blended by nearness: a quarter of the way to the
        // next column takes 0.75 of this one and 0.25 of that.
        const double u = x - column, v = y - row;
        const double paint = (at(column, row) * (1 - u) + at(column + 1, row) * u) * (1 - v) +
                             (at(column, row + 1) * (1 - u) + at(column + 1, row + 1) * u) * v;
        sum.middle += paint * r * kStep, sum.paint += paint * kStep;
    }
    // Until here middle is a sum. Without any paint it becomes 0 / 0, so it means something only
    // where the way crosses a stroke.
    sum.middle /= sum.paint;
    return sum;
}

// The centre of gravity of all paint, in the same coordinates as cut(). As it comes from the
// picture itself, a figure that was shifted as a whole is still cut from its own centre.
KtGePoint2d middleOf(const Surface& s) {
    KtGePoint2d sum(0, 0);
    double weight = 0;
    for (int y = 0; y < s.height; ++y)
        for (int x = 0; x < s.width; ++x) {
            const double paint = picture::pixel(s, x, y) & 0xFF;
            sum.x += paint * x, sum.y += paint * y, weight += paint;
        }
    return {sum.x / weight, sum.y / weight};
}

// The distance to the nearest side. Two equal points in a row would divide 0 by 0, and fewer than
// two points give infinity.
double distanceTo(const Line& line, KtGePoint2d p) {
    double nearest = std::numeric_limits<double>::infinity();
    for (std::size_t i = 1; i < line.size(); ++i) {
        const KtGeVector2d way = line[i] - line[i - 1], from = p - line[i - 1];
        // Where the foot of p falls on the side, held within its ends: for (0, 0) to (4, 0) and p
        // at (6, 3) 24 / 16 is cut to 1, which leaves the distance from (4, 0), about 3.6.
        const double share = std::clamp((from.x * way.x + from.y * way.y) / (way.x * way.x + way.y * way.y), 0.0, 1.0);
        nearest = std::min(nearest, (from - way * share).length());
    }
    return nearest;
}

// At any angle, whether they are units of their own, one polyline, or an arc that runs on into a line.
TEST(SmoothStrokes, WhereLinesMeetAllIsPaintedWithinHalfTheWidthAndNothingBeyond) {
    for (const unsigned width : {2u, 3u, 4u, 6u, 10u, 11u, 20u})
        for (int i = 1; i < 60; ++i) {
            const double angle = i * 2.4, turn = i * M_PI / 30;
            // The fractions move the corner about within a pixel, as a joint may depend on where
            // it falls in the grid.
            const KtGePoint2d corner(40 + i % 7 / 7.0, 40 + i % 5 / 5.0);
            const auto towards = [&](double a) { return KtGeVector2d(std::cos(a), std::sin(a)); };
            const Line bent{corner + towards(angle) * 25, corner, corner + towards(angle + turn) * 25};
            // The centre lies 15 beside the corner at a right angle to the first side, so the arc
            // ends in the corner and points along that side: the line goes on without a bend.
            Line curved = circle(corner + towards(angle + M_PI / 2) * 15, 15, 15, angle - 2, angle - M_PI / 2, 12);
            curved.push_back(corner + towards(angle) * 25);
            const std::function<void(Scene&)> draws[] = {
                [&](Scene& s) { s.line(bent[0], bent[1]), s.line(bent[1], bent[2]); },
                [&](Scene& s) { s.lines(SpaceData::kLines, {bent}); },
                [&](Scene& s) {
                    s.lines(SpaceData::kDisperseArc, {Line(curved.begin(), curved.end() - 1)});
                    s.line(corner, curved.back());
                },
            };
            for (const auto& draw : draws) {
                SCOPED_TRACE(testing::Message()
                             << "form " << &draw - draws << ", width " << width << ", turned by " << turn);
                Smoothed picture(80, 80);
                picture.scene.property(0xFFFFFF, width);
                draw(picture.scene);
                const Surface s = picture.draw();
                for (int y = 0; y < 80; ++y)
                    for (int x = 0; x < 80; ++x) {
                        // The third form has its own shape to be measured against; draw refers to
                        // an element of draws, so its address tells which it is.
                        const double far = distanceTo(&draw == &draws[2] ? curved : bent, {x + 0.5, 79.5 - y});
                        const int shade = static_cast<int>(picture::pixel(s, x, y) & 0xFF);
                        // For width 4 pixels closer than 1.25 must be nearly full and those
                        // farther than 2.75 nearly empty. Between them both limits allow
                        // everything, as the soft edge lies there.
                        ASSERT_GE(shade, far < width / 2.0 - 0.75 ? 240 : 0) << x << ", " << y;
                        ASSERT_LE(shade, far > width / 2.0 + 0.75 ? 15 : 255) << x << ", " << y;
                    }
            }
        }
}

TEST(SmoothStrokes, CirclesAreRoundAndEven) {
    // With as many chords in a quarter as the builder gives them.
    for (const auto& [radius, chords] : {std::pair(5.0, 5), {8.3, 5}, {20.0, 9}, {61.7, 10}, {150.0, 15}, {300.0, 45}})
        for (const int width : {1, 2, 3, 5, 8, 12})
            for (const double angle : {0.0, 0.3}) {
                SCOPED_TRACE(testing::Message() << "radius " << radius << ", width " << width << ", angle " << angle);
                const int size = int(2 * radius) + 40;
                Smoothed picture(size, size, angle);
                picture.scene.property(0xFFFFFF, unsigned(width));
                picture.scene.quartered(SpaceData::kQuarteredDisperseCircle, {size / 2.0 + 0.37, size / 2.0 - 0.21},
                                        radius, radius, chords);
                const Surface s = picture.draw();
                const KtGePoint2d centre = middleOf(s);
                std::vector<double> middles, paints;
                for (int degree = 0; degree < 360; ++degree) {
                    const double reach = width / 2.0 + 3;
                    const Cut c = cut(s, centre, degree * M_PI / 180, radius - reach, radius + reach);
                    middles.push_back(c.middle), paints.push_back(c.paint);
                }
                // Round: over all directions the middle of the stroke moves by less than half a
                // pixel. Even: the palest place has at least 0.8 of the paint of the fullest.
                EXPECT_LE(std::ranges::max(middles) - std::ranges::min(middles), 0.45);
                if (width > 1) {
                    EXPECT_GE(std::ranges::min(paints), 0.8 * std::ranges::max(paints));
                }
            }
}

// Of short lines, each a unit of its own, smaller than a pixel or not.
TEST(SmoothStrokes, CirclesOfSeparateLinesAreEven) {
    // Around a circle of 188 pixels the lines are 4.7 pixels long at 40 steps and 0.4 at 500.
    for (const int steps : {40, 50, 70, 100, 150, 200, 300, 500}) {
        SCOPED_TRACE(steps);
        Smoothed picture(80, 80);
        picture.scene.property(0xFFFFFF, 6);
        const Line points = circle({40.2, 39.7}, 30, 30, 0, 2 * M_PI, steps);
        for (std::size_t i = 1; i < points.size(); ++i) picture.scene.line(points[i - 1], points[i]);
        const Surface s = picture.draw();
        // The way from 20 to 40 crosses the stroke at radius 30 squarely, so its paint is the
        // width.
        for (int degree = 0; degree < 360; ++degree)
            EXPECT_NEAR(cut(s, middleOf(s), degree * M_PI / 180, 20, 40).paint, 6, 1.1) << degree;
    }
}

TEST(SmoothStrokes, FramesOfSeparateLinesAreCrisp) {
    for (const double angle : {0.0, M_PI / 2})
        for (const int width : {1, 2, 3, 4}) {
            SCOPED_TRACE(testing::Message() << "width " << width << ", angle " << angle);
            Smoothed picture(60, 60, angle);
            // The fractions lie off the pixel grid, so the sides are crisp only if they are moved
            // onto it.
            const Line corners{{10.3, 12.8}, {45.6, 12.8}, {45.6, 40.2}, {10.3, 40.2}};
            picture.scene.property(0xFFFFFF, unsigned(width));
            for (int i = 0; i < 4; ++i) picture.scene.line(corners[i], corners[(i + 1) % 4]);
            const Surface s = picture.draw();
            // Row 25 and column 25 each cross two opposite sides and touch no corner, which makes
            // four times the width.
            int across = 0;
            for (int i = 0; i < 60; ++i)
                for (const DWORD shade : {picture::pixel(s, i, 25), picture::pixel(s, 25, i)}) {
                    EXPECT_TRUE(shade == 0 || shade == 0xFFFFFF);
                    across += shade != 0;
                }
            EXPECT_EQ(across, 4 * width);
            if (width > 1) continue;
            // Thin ones lie where the plain form has them, with every corner.
            Sheet plain(picture.view);
            // The smoothed picture is already taken, so the view can be switched for a second
            // drawing of the same units. Brighter than half there must mean painted here.
            picture.view.SetHightQualityDraw(false);
            GraphUnitDraw(picture.scene.chains, picture.view).GetParam(&plain, false);
            for (int y = 0; y < 60; ++y)
                for (int x = 0; x < 60; ++x)
                    EXPECT_EQ(picture::pixel(s, x, y) > 0x808080, picture::pixel(plain.surface(), x, y) != 0);
        }
}

// Of a letter as high as a few pixels no stroke is paler than a whole line, wherever it lies.
TEST(SmoothStrokes, SmallLettersAreNotPale) {
    Smoothed picture(200, 20, 0);
    picture.scene.property(0xFFFFFF);
    const auto paint = [&](double height) {
        double sum = 0;
        const double chords[] = {0, 0.13, 0.31, 0.5, 0.69, 0.87, 1};
        Line arch;
        for (const double c : chords) arch.push_back({10.4 + height * c, 5.3 + height * std::sin(c * M_PI)});
        // One picture serves all heights. Without this and the black rectangle below the earlier
        // arches would be drawn and counted again.
        picture.scene.chains[1] = nullptr;
        picture.scene.lines(SpaceData::kShxText, {arch});
        CRect all(0, 0, 200, 20);
        picture.sheet.FillSolidRect(&all, 0);
        const Surface s = picture.draw();
        for (int y = 0; y < 20; ++y)
            for (int x = 0; x < 200; ++x) sum += (picture::pixel(s, x, y) & 0xFF) / 255.0;
        double length = 0;
        for (std::size_t i = 1; i < arch.size(); ++i) length += arch[i].distanceTo(arch[i - 1]);
        // Paint for each pixel of length: 1 is what a full line one pixel wide has.
        return sum / length;
    };
    for (const double height : {2.5, 4.0, 6.0, 12.0}) EXPECT_NEAR(paint(height), 1, 0.1) << height;
}

TEST(SmoothStrokes, PiecesThatMeetAreOneStroke) {
    // 90 chords share an arc of 54 pixels, so each piece is 0.6 long, less than a pixel.
    const Line chords = circle({100, 100}, 60, 60, 0.3, 1.2, 90);
    for (const bool isBack : {false, true}) {  // each piece runs the other way
        Line pieces;
        for (std::size_t i = 1; i < chords.size(); ++i) {
            // isBack counts as 0 or 1: if false a piece leads from chords[i] to chords[i - 1], if
            // true the other way, while the pieces follow each other in the same order.
            const KtGePoint2d &from = chords[i - isBack], &to = chords[i - !isBack];
            pieces.insert(pieces.end(), {from, from, to, to, from, to});  // dots at the vertices don't part them
        }
        const KtGePoint2d end(180, 60);  // nor does one elsewhere
        pieces.insert(isBack ? pieces.end() - 2 : pieces.end(), 2, end);
        for (const unsigned width : {1u, 6u}) {
            Smoothed apart(200, 200, 0), whole(200, 200, 0);
            // In grey, a place painted twice where pieces meet could come out brighter; white
            // would have no room for that.
            apart.scene.property(0x808080, width);
            apart.scene.dashed({pieces}, {});
            whole.scene.property(0x808080, width);
            whole.scene.lines(SpaceData::kDisperseArc, {chords});
            whole.scene.dashed({{end, end}}, {});
            EXPECT_TRUE(picture::same(apart.draw(), whole.draw(), 1)) << width << ", " << isBack;
        }
    }
}

// Thin ones are whole pixels, wide ones round spots in their exact place, whatever is drawn so small.
TEST(SmoothStrokes, DotsStayInSight) {
    // In a picture 30 high this falls into column 15 and, counted from the top, row 15 (30 - 14.2
    // = 15.8).
    const KtGePoint2d at(15.7, 14.2);
    const struct {
        const char* what;
        std::function<Unit&(Scene&)> add;
    } cases[] = {
        {"without length",
         [&](Scene& s) -> Unit& {
             return s.dashed({{at, at}}, {});
         }},
        {"twice, and in two runs",
         [&](Scene& s) -> Unit& {
             return s.dashed({{at, at, at, at}, {at, at}}, {});
         }},
        {"a short dash",
         [&](Scene& s) -> Unit& {
             return s.dashed({{at + KtGeVector2d(-0.4, -0.2), at + KtGeVector2d(0.4, 0.2)}}, {});
         }},
        {"a short level dash",
         [&](Scene& s) -> Unit& {
             return s.dashed({{at + KtGeVector2d(-0.5, 0), at + KtGeVector2d(0.5, 0)}}, {});
         }},
        {"a small circle",
         [&](Scene& s) -> Unit& { return s.lines(SpaceData::kDisperseCircle, {circle(at, 0.45, 0.45)}); }},
        {"one in quarters",
         [&](Scene& s) -> Unit& { return s.quartered(SpaceData::kQuarteredDisperseCircle, at, 0.45, 0.45); }},
    };
    for (const auto& c : cases)
        for (const unsigned width : {1u, 2u, 3u, 7u}) {
            SCOPED_TRACE(testing::Message() << c.what << ", width " << width);
            Smoothed picture(30, 30, 0);
            picture.scene.property(0xFFFFFF, width);
            // add gives back the unit in the scene by reference, so the change of its extent below
            // reaches what is drawn.
            Unit& unit = c.add(picture.scene);
            if (width == 1) unit.extent = SpaceData::c_uiX2;  // a part of something larger
            const Surface s = picture.draw();
            EXPECT_GE(picture::pixel(s, 15, 15), width == 1 ? 0xFFFFFF : 0xE8E8E8);
            if (width == 1) {
                EXPECT_EQ(picture::painted(s), 1);
                continue;
            }
            const KtGePoint2d middle = middleOf(s);
            // middleOf() counts from pixel centres, so 15.7 becomes 15.2 and, seen from the top,
            // 14.2 becomes 15.3.
            EXPECT_NEAR(middle.x, at.x - 0.5, 0.1);
            EXPECT_NEAR(middle.y, 29.5 - at.y, 0.1);
            const double reach = width / 2.0 + 2;
            // From the centre of a round spot half the width is painted in every direction; a
            // square or a bar would differ along its diagonal or length.
            for (int degree = 0; degree < 360; degree += 15)
                EXPECT_NEAR(cut(s, middle, degree * M_PI / 180, 0, reach).paint, width / 2.0, 0.55) << degree;
        }
}

// The dots of a line type are often short dashes, that grow longer than a pixel while the view comes nearer.
TEST(SmoothStrokes, ShortDashesNeitherFadeNorShrinkAllAtOnce) {
    for (const unsigned width : {1u, 2u, 6u})
        for (const double angle : {0.0, 0.2}) {
            double lightBefore = 0, crispBefore = 0;
            for (double length = 0.9; length < 6; length += 0.1) {
                SCOPED_TRACE(testing::Message() << "width " << width << ", angle " << angle << ", length " << length);
                Smoothed picture(200, 60, angle);
                picture.scene.property(0xFFFFFF, width);
                Line dashes;
                // 13.37 is no whole number, so the dozen dashes begin at different places within a
                // pixel and a length isn't judged by one lucky place.
                for (double x = 20; x < 180; x += 13.37) dashes.insert(dashes.end(), {{x, 30.2}, {x + length, 30.2}});
                picture.scene.dashed({dashes}, {});
                const Surface s = picture.draw();
                double light = 0, crisp = 0;
                for (int y = 0; y < s.height; ++y)
                    for (int x = 0; x < s.width; ++x) {
                        const double shade = (picture::pixel(s, x, y) & 0xFF) / 255.0;
                        light += shade, crisp += shade * shade;
                    }
                // The mean shade weighted by itself: 1 if all painted pixels are full, 0.5 if all
                // are half painted.
                crisp /= light;
                if (lightBefore > 0) {
                    EXPECT_NEAR(light / lightBefore, 1, 0.2);
                    EXPECT_GE(crisp, crispBefore - 0.2);
                }
                lightBefore = light, crispBefore = crisp;
            }
        }
}

// Also where a curve ends and begins. A dot on a dash would stand out.
TEST(SmoothStrokes, DashesThatMeetAreJoined) {
    const Line curve = circle({20, 20}, 12, 12, 0, 2 * M_PI, 36);
    Line chords;
    for (std::size_t i = 1; i < curve.size(); ++i)
        chords.insert(chords.end(), {curve[i - 1], curve[i - 1], curve[i - 1], curve[i]});
    for (const unsigned width : {1u, 5u}) {
        Smoothed apart(40, 40, 0), whole(40, 40, 0);
        apart.scene.property(0xFFFFFF, width);
        // 60 points are 15 chords, so the cut falls between two dashes and both runs hold whole
        // ones.
        apart.scene.dashed({Line(chords.begin(), chords.begin() + 60), Line(chords.begin() + 60, chords.end())}, {});
        whole.scene.property(0xFFFFFF, width);
        whole.scene.lines(SpaceData::kDisperseCircle, {curve});
        EXPECT_TRUE(picture::same(apart.draw(), whole.draw(), 1)) << width;
    }
}

// Whatever a line type lies on, and from how far it is seen.
TEST(SmoothStrokes, LineTypesKeepTheirDots) {
    View view(200, 200);
    KyViewData& data = *KyDisplay::ViewData(view.display);
    data.SetHightQualityDraw(true);
    data.SetShowWidthScale(1);
    Ky::stuLineGraphProperty property;
    property.color.value = 0xFFFFFF;
    Ky::stuDisplayParam look;
    look.graphProperty = &property;
    look.unitFlags = SpaceData::kOrdinary;
    GraphUnitOpt builder(view.display, true);
    const std::function<void()> lines[] = {
        [&] { builder.Line(KtGePoint2d(10.3, 30.8), KtGePoint2d(180.1, 30.8)); },
        [&] { builder.Line(KtGePoint2d(10.3, 30.8), KtGePoint2d(180.1, 97.4)); },
        [&] { builder.circle(KtGePoint3d(100.3, 100.8, 0), 70.2); },
        [&] { builder.Ellipse(KtGePoint2d(100.3, 100.8), 70.2, 30.1, 0.4); },
        [&] { builder.Arc(KtGePoint2d(100.3, 100.8), 70.2, 0.5, 4); },
        [&] {
            builder.Lines({{10.3, 30.8}, {100.4, 50.2}, {100.4, 120.9}, {170.2, 180.3}}, false, true);
        },
    };
    int dots = 0;
    for (const std::vector<double>& pattern : {std::vector{8.0, -6.0, 0.01, -6.0}, {0.01, -7.0}, {0.3, -6.0}}) {
        look.dashPattern = pattern;
        look.patternLength = 0;
        for (const double length : pattern) look.patternLength += std::fabs(length);
        for (const auto& add : lines) {
            // One builder serves all rounds. It is set up anew after the reset and before the line
            // is added, so the last unit is the one just made.
            KyDisplay::ReSetSpaceData(view.display);
            builder.ReInitOpt(1);
            builder.SetDisplayParam(&look);
            add();
            const auto& record = builder.GetLastGraphUnitData()->record<SpaceData::stuDashedLinePropery>();
            using Place = std::pair<unsigned, unsigned>;
            std::vector<std::pair<Place, Place>> dashes;
            std::map<Place, int> ends;
            for (const auto* run = record.dashes; run; run = run->next)
                for (unsigned i = 0; i + 1 < run->count; i += 2) {
                    const Place from(run->x[i], run->y[i]), to(run->x[i + 1], run->y[i + 1]);
                    dashes.emplace_back(from, to);
                    // A dot without length has one place, not two, so it counts once and isn't
                    // taken for two dashes that meet.
                    ++ends[from], ends[to] += from != to;
                }
            // Dashes that share an end are part of a longer stroke. What is left stands alone and
            // must be seen by itself.
            std::erase_if(dashes, [&](const auto& dash) { return ends[dash.first] > 1 || ends[dash.second] > 1; });

            for (const double zoom : {1.0, 0.6, 2.3})
                for (const unsigned width : {1u, 2u, 5u}) {
                    property.lineWeight = width;
                    data.SetIsShowWidth(width > 1);
                    double angle = 0;
                    data.ZoomW(0, 0, 200 / zoom, 200 / zoom, &angle);
                    KyDisplay::InvalidateAllBufer(view.display);
                    view.paint();
                    const Surface s = view.window();
                    for (const auto& [from, to] : dashes) {
                        const KtGePoint2d a = data.Display_LpointToMemBmpPoint(from.first, from.second);
                        const KtGePoint2d b = data.Display_LpointToMemBmpPoint(to.first, to.second);
                        const KtGePoint2d middle = a + (b - a) / 2;
                        const bool isInside = middle.x > 0 && middle.y > 0 && middle.x < 200 && middle.y < 200;
                        // Judged in pixels of this zoom: the dash of 0.3 stays a dot even at 2.3,
                        // with 0.69, while 8 is 4.8 at 0.6 and is passed over.
                        if (!isInside || a.distanceTo(b) > 1) continue;
                        ++dots;
                        // 0xB0 of 0xFF is 0.69 of the full brightness, so a dot may lose a little
                        // between pixels but not fade.
                        EXPECT_GE(picture::pixel(s, int(middle.x), 199 - int(middle.y)), 0xB0B0B0u)
                            << "line " << &add - lines << ", zoom " << zoom << ", width " << width;
                    }
                }
        }
    }
    EXPECT_GT(dots, 1000);
}

TEST(SmoothStrokes, WidePolylinesAreAreasFromOnePixelOn) {
    const KtGePoint2d from(3, 4), to(33, 24), middle(18, 14);
    const std::function<void(Scene&, double)> pieces[] = {
        [&](Scene& s, double width) { s.wideLine(from, to, width); },
        [&](Scene& s, double width) {
            s.wideDashes({{from, to}}, width, {});
        },
        [&](Scene& s, double width) {
            // A flat piece of a large circle: 0.04 either way of the top is 12 pixels at radius
            // 300, and the top lies in middle.
            s.wideArc({18, 14 - 300.0}, 300, M_PI / 2 - 0.04, M_PI / 2 + 0.04, width);
        },
    };
    for (const auto& add : pieces)
        for (const auto& [width, least, most] : {std::tuple(0.3, 0.9, 1.1), {0.9, 0.9, 1.1}, {1.6, 1.5, 2.4}}) {
            Smoothed picture(36, 28, 0);
            picture.scene.property(0xFFFFFF);
            add(picture.scene, width);
            // Rows run downwards, so the line goes 30 right and 20 up, and 20 right and 30 down is
            // square to it.
            const double across = &add == &pieces[2] ? M_PI / 2 : std::atan2(30, 20);
            const Surface s = picture.draw();
            const KtGePoint2d at(middle.x - 0.5, 27.5 - middle.y);
            // cut() looks one way from a point, so two opposite ways from the middle of the line
            // give its whole width.
            const double paint = cut(s, at, across, 0, 6).paint + cut(s, at, across + M_PI, 0, 6).paint;
            EXPECT_GE(paint, least) << &add - pieces << ", width " << width;
            EXPECT_LE(paint, most) << &add - pieces << ", width " << width;
        }
}

TEST(SmoothStrokes, WideDashesReachEveryBorder) {
    Smoothed picture(20, 20, 0);
    picture.scene.property(0xFFFFFF);
    // With a width of 1.1 the first dash covers -0.15 to 0.95: it leaves the picture, and still
    // the outermost pixel must be full.
    picture.scene.wideDashes(
        {{{0.4, 5}, {0.4, 15}}, {{19.6, 5}, {19.6, 15}}, {{5, 0.4}, {15, 0.4}}, {{5, 19.6}, {15, 19.6}}}, 1.1, {});
    const Surface s = picture.draw();
    for (const auto& [x, y] : {std::pair(0, 10), {19, 10}, {10, 0}, {10, 19}})
        EXPECT_EQ(picture::pixel(s, x, y), 0xFFFFFFu) << x;
}

TEST(SmoothStrokes, WideUnitsMeetWithoutASeam) {
    for (const double angle : {0.0, M_PI / 2}) {
        Smoothed picture(80, 80, angle);
        picture.scene.property(0xFFFFFF);
        picture.scene.wideLine({10.3, 10.4}, {30.7, 10.4}, 4);
        // Begins exactly where the line before ends, as the second arc does where the first ends,
        // at a quarter turn.
        picture.scene.wideLine({30.7, 10.4}, {60.2, 10.4}, 4);
        picture.scene.wideArc({40.4, 40.3}, 20.2, 0, M_PI / 2, 5);
        picture.scene.wideArc({40.4, 40.3}, 20.2, M_PI / 2, M_PI, 5);
        const Surface s = picture.draw();
        const auto at = [&](double x, double y) {
            const KtGePoint2d p = picture.view.DpointToVpoint(KtGePoint2d(x, y)).convertXYPlanar2d();
            return picture::pixel(s, int(std::round(p.x)), int(std::round(p.y)));
        };
        for (double x = 12; x < 59; ++x) EXPECT_EQ(at(x, 10.4), 0xFFFFFFu) << x;
        // Steps of 0.02 are 0.4 pixels at this radius, so the places looked at lie closer than a
        // pixel around the joint at M_PI / 2.
        for (double turn = 0.1; turn < 3; turn += 0.02)
            EXPECT_EQ(at(40.4 + 20.2 * std::cos(turn), 40.3 + 20.2 * std::sin(turn)), 0xFFFFFFu) << turn;
    }
}

TEST(SmoothStrokes, LongSidesAreFittedAcross) {
    // Lines of odd width go to the middle of a pixel, even ones to a border: 3.9 becomes 3.5 for
    // width 1 and 4 for width 2. Sides move across themselves, and where such a side ends freely,
    // its end also moves along it.
    const struct {
        const char* what;
        platform::Figure stroke;
        int width;
        // A side 2.9 long stays where it is as part of a larger stroke, while short pieces that
        // make up 3.3 are moved as one. A stroke that is just one level line moves even if it is
        // 1.9 long.
        platform::Figure fitted;
    } cases[] = {
        {"level", {{1.2, 3.9}, {9.7, 3.9}}, 1, {{1.5, 3.5}, {9.5, 3.5}}},
        {"level, even", {{1.2, 3.9}, {9.7, 3.9}}, 2, {{1, 4}, {10, 4}}},
        {"nearly level", {{1.2, 3.9}, {9.7, 3.904}}, 1, {{1.5, 3.5}, {9.5, 3.5}}},
        {"nearly level across a border", {{1.2, 3.999}, {9.7, 4.001}}, 1, {{1.5, 3.5}, {9.5, 3.5}}},
        {"flat", {{1.2, 3.9}, {9.7, 4}}, 1, {{1.2, 3.9}, {9.7, 4}}},
        {"a corner", {{1, 1.2}, {5.2, 1.2}, {5.2, 8}, {9, 9}}, 1, {{1.5, 1.5}, {5.5, 1.5}, {5.5, 8}, {9, 9}}},
        {"a short whole one", {{1.2, 3.9}, {3.1, 3.9}}, 1, {{1.5, 3.5}, {3.5, 3.5}}},
        {"a short side", {{1, 1.2}, {3.9, 1.2}, {5, 4}}, 1, {{1, 1.2}, {3.9, 1.2}, {5, 4}}},
        {"a side of short pieces",
         {{1, 1.2}, {2.1, 1.2}, {3.2, 1.2}, {4.3, 1.2}, {5, 4}},
         1,
         {{1.5, 1.5}, {2.1, 1.5}, {3.2, 1.5}, {4.3, 1.5}, {5, 4}}},
        {"closed", {{1.2, 1.2}, {7, 5}, {1.2, 5}, {1.2, 1.2}}, 1, {{1.5, 1.2}, {7, 5.5}, {1.5, 5.5}, {1.5, 1.2}}},
        {"closed within a side",
         {{3, 1.2}, {5, 1.2}, {4, 5}, {1.2, 1.2}, {3, 1.2}},
         1,
         {{3, 1.5}, {5, 1.5}, {4, 5}, {1.2, 1.5}, {3, 1.5}}},
        {"closed by a slant",
         {{1.2, 1.2}, {7, 1.2}, {5, 5}, {1.2, 1.2}},
         1,
         {{1.2, 1.5}, {7, 1.5}, {5, 5}, {1.2, 1.5}}},
        {"points too close to see",
         {{1, 1}, {1.2, 1.3}, {1.5, 1.5}, {4, 3}, {4.1, 3.2}},
         1,
         {{1, 1}, {1.5, 1.5}, {4, 3}, {4.1, 3.2}}},
        {"a point twice", {{1, 1}, {4, 3}, {4, 3}, {8, 4}}, 1, {{1, 1}, {4, 3}, {8, 4}}},
        {"a point close to an end", {{1.1, 3.9}, {1.3, 3.9}, {9.7, 3.9}}, 1, {{1.5, 3.5}, {1.7, 3.5}, {9.5, 3.5}}},
        {"no larger than wide",
         {{1, 1}, {1.5, 1.4}, {2, 1.6}, {2.6, 1.5}},
         3,
         {{1, 1}, {1.5, 1.4}, {2, 1.6}, {2.6, 1.5}}},
    };
    for (const auto& c : cases) {
        platform::Figure fitted;
        // 0.005 is how far a side may lean and still count as level: the leans of 0.002 and 0.004
        // above are fitted, that of 0.1 isn't.
        kydraw::fitStroke(c.stroke, c.width, 0.005, fitted);
        EXPECT_EQ(text(fitted), text(c.fitted)) << c.what;
    }
}
}  // namespace
