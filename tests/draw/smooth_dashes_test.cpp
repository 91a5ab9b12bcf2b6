// Smoothed lines with a line type and a width: gaps stay open, dots round, and corners closed.
#include <functional>

#include "inc/KyLineTypes.h"
#include "tests/Picture.h"
#include "tests/display/View.h"
#include "tests/draw/Smoothed.h"

namespace {
using namespace scene;
using Pattern = std::vector<double>;

// The lowest byte stands for the whole pixel, since lines here are painted in 0xFFFFFF with equal
// channels: 0x80 gives 128 / 255, about 0.5.
double shade(const platform::Surface& s, int x, int y) { return (picture::pixel(s, x, y) & 0xFF) / 255.0; }

// A view in which the builder makes one unit after the other.
struct LineTypes : View {
    LineTypes(int width, int height) : View(width, height) {
        data.SetHightQualityDraw(true);
        data.SetShowWidthScale(1);
        data.SetIsShowWidth(true);
        property.color.value = 0xFFFFFF;
        look.graphProperty = &property;
        look.unitFlags = SpaceData::kOrdinary;
    }
    // The ends of its dashes, two by two, in L.
    Line build(const Pattern& pattern, unsigned width, const std::function<void(GraphUnitOpt&)>& add) {
        KyDisplay::ReSetSpaceData(display);
        property.lineWeight = width;
        look.dashPattern = pattern;
        look.patternLength = 0;
        // Gaps are negative, so one repeat needs absolute values: {30, -6, 6, -6} gives 48, where
        // a plain sum would give 24.
        for (const double length : pattern) look.patternLength += std::fabs(length);
        GraphUnitOpt builder(display, true);
        builder.ReInitOpt(1);
        builder.SetDisplayParam(&look);
        add(builder);
        Line ends;
        const auto& record = builder.GetLastGraphUnitData()->record<SpaceData::stuDashedLinePropery>();
        // The ends come in a chain of runs and go into one list. An even index begins a dash there
        // as long as each run holds whole dashes.
        for (const auto* run = record.dashes; run; run = run->next)
            for (unsigned i = 0; i < run->count; ++i) ends.emplace_back(run->x[i], run->y[i]);
        return ends;
    }
    // zoom is how many pixels one unit of the drawing takes, not a change against the last call:
    // at 2 half the width and height are seen.
    platform::Surface drawn(double zoom) {
        double angle = 0;
        data.ZoomW(0, 0, data.GetVxlong() / zoom, data.GetVylong() / zoom, &angle);
        KyDisplay::InvalidateAllBufer(display);
        paint();
        return window();
    }
    KyViewData& data = *KyDisplay::ViewData(display);
    Ky::stuLineGraphProperty property;
    Ky::stuDisplayParam look;
};

// Also where a closed curve ends.
TEST(SmoothDashes, GapsStayOpen) {
    const Line bent{{170.3, 30.8}, {100.4, 50.2}, {190.4, 120.9}, {20.2, 180.3}};
    const std::function<void(GraphUnitOpt&)> lines[] = {
        [](GraphUnitOpt& b) { b.Line(KtGePoint2d(10.3, 30.8), KtGePoint2d(190.1, 30.8)); },
        [](GraphUnitOpt& b) { b.Line(KtGePoint2d(10.3, 30.8), KtGePoint2d(180.1, 97.4)); },
        [](GraphUnitOpt& b) { b.Arc(KtGePoint2d(100.3, 100.8), 70.2, 0.5, 4); },
        [](GraphUnitOpt& b) { b.circle(KtGePoint3d(100.3, 100.8, 0), 70.2); },
        [](GraphUnitOpt& b) { b.Ellipse(KtGePoint2d(100.3, 100.8), 80.2, 50.1, 0.4); },
        [&](GraphUnitOpt& b) { b.Lines(bent, false, true); },
        [&](GraphUnitOpt& b) { b.Lines(bent, false, false); },
    };
    LineTypes view(200, 200);
    int gaps = 0;
    for (const Pattern& pattern : {Pattern{12, -6}, {6, -3}, {30, -6, 6, -6}, {12, -6, 0, -6}, {12, -6, 0.5, -6}})
        for (const auto& add : lines)
            for (const unsigned width : {2u, 3u, 6u, 10u}) {
                Line ends = view.build(pattern, width, add);
                // The first end comes again at the back, so the pairs below also take in the gap
                // where a closed curve ends. For an open line the two lie too far apart and are
                // skipped.
                ends.push_back(ends.front());
                for (const double zoom : {0.6, 1.0, 2.3}) {
                    const platform::Surface s = view.drawn(zoom);
                    for (std::size_t i = 1; i + 1 < ends.size(); i += 2) {
                        const KtGePoint2d from = view.data.Display_LpointToMemBmpPoint(ends[i].x, ends[i].y);
                        const KtGePoint2d to = view.data.Display_LpointToMemBmpPoint(ends[i + 1].x, ends[i + 1].y);
                        const double gap = from.distanceTo(to);
                        const KtGePoint2d middle = from + (to - from) / 2;
                        const bool isInside = middle.x > 0 && middle.y > 0 && middle.x < 200 && middle.y < 200;
                        // No dot is smaller than half the line's width and two pixels.
                        const double least = pattern.size() > 2 ? std::max(1.5 * 2, 0.75 * width) : 1.5;
                        // For width 10 and a pattern with dots least is 7.5, so gaps of 6 count
                        // only at zoom 2.3, where they are 13.8 pixels.
                        if (!isInside || gap < least || gap > 6.1 * zoom) continue;
                        const auto isNear = [&](KtGePoint2d corner) {
                            return middle.distanceTo({corner.x * zoom, corner.y * zoom}) < 2 * width;
                        };
                        // Near a corner the paint of the other side may cover a gap. add refers to
                        // an element of lines, so the difference of addresses is its index, and 5
                        // and 6 are the bent ones.
                        if (&add - lines > 4 && std::ranges::any_of(bent, isNear)) continue;
                        ++gaps;
                        EXPECT_LE(shade(s, int(middle.x), 199 - int(middle.y)), 0.5)
                            << "line " << &add - lines << ", width " << width << ", zoom " << zoom << ", gap " << gap;
                    }
                }
            }
    // Many gaps are skipped above; this keeps the test from passing with hardly one looked at.
    EXPECT_GT(gaps, 5000);
}

// How much paint the first, a middle and the last dash of a line have along and across it.
TEST(SmoothDashes, WhatIsMuchShorterThanItsGapsIsADot) {
    // In the sixth row two thirds of the gap are 4, but half the width is 5 and wins; in the
    // seventh 1.67 is raised to two pixels.
    const struct {
        double length, gap;
        unsigned width;
        double along, across;
    } cases[] = {
        {0, 9, 4, 4, 4},     // as wide as the line
        {0.5, 9, 5, 5, 5},   //
        {3, 9, 6, 6, 6},     //
        {3, 9, 2, 3, 2},     // or longer
        {0, 6, 6, 4, 4},     // two thirds of a gap
        {0.5, 6, 10, 5, 5},  // half as wide as the line
        {0, 2.5, 3, 2, 2},   // two pixels
        {6, 6, 10, 6, 10},   // as long as its gaps: a bar
        {3, 3, 8, 3, 8},     //
        {2, 1, 8, 2, 8},     //
    };
    for (const auto& c : cases) {
        Smoothed picture(150, 30);
        picture.scene.property(0xFFFFFF, c.width);
        Line dashes;
        for (int i = 0; i < 9; ++i) {
            const double x = 15 + i * (c.length + c.gap);
            dashes.insert(dashes.end(), {{x, 15}, {x + c.length, 15}});
        }
        picture.scene.dashed({dashes}, {});
        const platform::Surface s = picture.draw();
        const bool isBar = c.along < c.across;  // its ends at those of the line are round
        for (std::size_t i = isBar ? 2 : 0; i < dashes.size() - (isBar ? 2 : 0); i += 2) {
            const double middle = dashes[i].x + c.length / 2, half = (c.length + c.gap) / 2;
            double light = 0;
            for (int x = int(middle - half - 2); x <= int(middle + half + 2); ++x) {
                // The share of column x that lies within one repeat of the pattern around the
                // dash. With middle 15 and half 4.5 the repeat begins at 10.5, so column 10 counts
                // half.
                const double inside = std::clamp(std::min(x + 1 - middle + half, middle + half - x), 0.0, 1.0);
                for (int y = 0; y < 30; ++y) light += inside * shade(s, x, y);
            }
            // A dot is a disc drawn out by what it is longer: 3 by 2 has 3.14 for the disc and 2
            // for the rest.
            const double round = std::min(c.along, c.across), longer = std::max(c.along, c.across) - round;
            const double area = isBar ? c.along * c.across : M_PI / 4 * round * round + longer * round;
            EXPECT_NEAR(light, area, 0.12 * area + 0.3)
                << c.length << ", " << c.gap << ", " << c.width << ": " << i / 2;
        }
    }
}

// Also where the last gap is shorter, and where the line type begins anew at a corner and what is left of a gap is
// drawn.
TEST(SmoothDashes, AllDotsOfALineAreAlike) {
    for (const unsigned width : {4u, 10u}) {
        Smoothed picture(90, 90);
        picture.scene.property(0xFFFFFF, width);
        Line dashes;
        for (int i = 0; i < 9; ++i) dashes.insert(dashes.end(), {{15.0 + 6 * i, 75}, {15.5 + 6 * i, 75}});
        // A dash of 4 instead of 0.5 runs up to the corner: a dot and what is left of its gap. The
        // next dot begins anew in the corner itself.
        dashes.insert(dashes.end(), {{69, 75}, {73, 75}, {73, 75}, {73, 74.5}});
        for (int i = 0; i < 9; ++i) dashes.insert(dashes.end(), {{73, 68.5 - 6 * i}, {73, 68.0 - 6 * i}});
        // The dot before ends at 20, so the last gap is 3 long instead of 5.5.
        dashes.insert(dashes.end(), {{73, 17}, {73, 16.5}});
        picture.scene.dashed({dashes}, {});
        const platform::Surface s = picture.draw();
        const auto across = [&](int x, int y, int dx, int dy) {
            double paint = 0;
            // Reaches 8 pixels one way but 3 the other, since below the corner the next dot of the
            // upright side would be counted too.
            for (int i = -8; i <= 3; ++i) paint += shade(s, x + i * dx, y + i * dy);
            return paint;
        };
        const double dot = across(39, 14, 0, 1);
        // Two thirds of the gap of 5.5 are 3.7, enough for width 4; for width 10 half the width is
        // more.
        EXPECT_NEAR(dot, width == 4 ? 3.6 : 5, 0.5);
        EXPECT_NEAR(across(72, 14, 0, 1), dot, 0.4) << "at the corner, width " << width;
        EXPECT_NEAR(across(73, 73, 1, 0), dot, 0.4) << "at the end, width " << width;
    }
}

// Whichever way a line type runs on the two sides, and however little of its last dash is left at the corner on one.
TEST(SmoothDashes, CornersAreClosed) {
    for (const unsigned width : {2u, 4u, 7u, 10u})
        for (int i = 0; i < 64; ++i) {
            // Turns go from one 17th to sixteen 17ths of a half circle, so the sides neither
            // coincide nor run straight on.
            const double angle = i * 2.4, turn = (i % 16 + 1) * M_PI / 17;
            const KtGePoint2d corner(40.3, 39.8);
            Line dashes;
            // Two dashes on a side, 12 and rest long with 6 between them. From the corner the long
            // one touches it; the other way the rest does.
            const auto add = [&](double direction, bool isFromCorner, double rest) {
                const KtGeVector2d way(std::cos(direction), std::sin(direction));
                for (const double at : {0.0, 12.0, 18.0, 18 + rest})
                    dashes.push_back(corner + way * (isFromCorner ? at : 18 + rest - at));
            };
            // Bits 16 and 32 of i choose the ways of the two sides, so each of the 16 turns meets
            // all four pairings.
            add(angle, i & 16, i % 4 * 0.4 * width + 0.3);
            add(angle + turn, !(i & 32), 0.6 * width);
            Smoothed picture(80, 80);
            picture.scene.property(0xFFFFFF, width);
            picture.scene.dashed({dashes}, {});
            const platform::Surface s = picture.draw();
            // Only pixels well inside a round joint count: for width 10 those whose centres are
            // less than 4.25 from the corner.
            for (int y = 0; y < 80; ++y)
                for (int x = 0; x < 80; ++x)
                    if (corner.distanceTo({x + 0.5, 79.5 - y}) < width / 2.0 - 0.75) {
                        ASSERT_GE(shade(s, x, y), 0.9) << "width " << width << ", " << i << ": " << x << ", " << y;
                    }
        }
}

// Whole pixels would be a stair. A hatch keeps them.
TEST(SmoothDashes, ThinDotsLessThanAPixelApartAreALine) {
    LineTypes view(120, 120);
    constexpr double kCentre = 60.3, kRadius = 45.2;
    const auto spread = [&] {  // how far the paint is from that of a smooth circle
        const platform::Surface s = view.drawn(1);
        double most = 0;
        for (int y = 0; y < 120; ++y)
            for (int x = 0; x < 120; ++x) {
                const double beside = std::hypot(x + 0.5 - kCentre, 119.5 - y - kCentre) - kRadius;
                // A smooth line has full paint on the circle and none a pixel beside it: 0.3 away
                // 0.7 is expected.
                most = std::max(most, std::fabs(shade(s, x, y) - std::max(1 - std::fabs(beside), 0.0)));
            }
        return most;
    };
    const auto circle = [&](GraphUnitOpt& b) { b.circle(KtGePoint3d(kCentre, kCentre, 0), kRadius); };
    for (const Pattern& pattern : {Pattern{0, -0.9}, {0.3, -0.6}, {1.5, -0.4, 0, -0.4}}) {
        view.build(pattern, 1, circle);
        EXPECT_LT(spread(), 0.5) << pattern[0];
    }
    // Just above a pixel apart the dots do take whole pixels, which shows that spread() can tell a
    // stair.
    view.build({0, -1.1}, 1, circle);
    EXPECT_GT(spread(), 0.6);

    // Frames stay crisp and closed, whatever the zoom.
    view.build({0, -3}, 1, [](GraphUnitOpt& b) {
        b.Lines({{30.3, 30.3}, {330.7, 30.3}, {330.7, 230.7}, {30.3, 230.7}, {30.3, 30.3}}, false, true);
    });
    // The gaps of 3 are 0.96 pixels at first and about 0.6 at last, so the dots stay less than a
    // pixel apart.
    for (double zoom = 0.32; zoom > 0.2; zoom /= 1.02) {
        const platform::Surface s = view.drawn(zoom);
        int soft = 0, left = 0, low = 0;
        for (int y = 0; y < 120; ++y)
            for (int x = 0; x < 120; ++x) {
                const double light = shade(s, x, y);
                // Rows count downwards, so this ends at the leftmost pixel of the lowest painted
                // row: the corner at 30.3, 30.3 where the frame begins and closes.
                if (light > 0 && y > low) left = x, low = y;
                soft += light > 0 && light < 1;
            }
        EXPECT_LE(soft, 12) << "only at the other corners; " << zoom;
        EXPECT_EQ(shade(s, left, low), 1) << "where it closes; " << zoom;
    }

    // build() reads the dashes of the last unit, so the circle comes after the hatch. It doesn't
    // touch the pixels looked at below, which lie inside it.
    view.build({0, -0.9}, 1, [&](GraphUnitOpt& b) {
        std::vector<Ky::stuLineSeg> dots;
        KyT::CalcDashedLine(40, 50, 80, 70, Pattern{0, -0.9}, dots, false);
        b.PatternFill(40, 50, 80, 70, dots);
        circle(b);
    });
    const platform::Surface s = view.drawn(1);
    for (int i = 0; i < 40 * 40; ++i) {
        const DWORD pixel = picture::pixel(s, 40 + i % 40, 40 + i / 40);
        EXPECT_TRUE(pixel == 0 || pixel == 0xFFFFFF) << i;
    }
}

TEST(SmoothDashes, ChangeLittleWhileTheViewComesNearer) {
    LineTypes view(220, 40);
    for (const Pattern& pattern :
         {Pattern{6, -3}, {30, -6, 6, -6}, {12, -6, 0, -6}, {12, -6, 0.5, -6}, {0.5, -3}, {3, -1.5, 0, -1.5}})
        for (const unsigned width : {1u, 2u, 3u, 8u})
            for (const double rise : {0.0, 7.3}) {
                if (width == 1 && rise == 0) continue;  // such dashes have whole pixels
                view.build(pattern, width,
                           [&](GraphUnitOpt& b) { b.Line(KtGePoint2d(12.3, 12.2), KtGePoint2d(152.1, 12.2 + rise)); });
                double before = 0;
                for (double zoom = 0.3; zoom < 1.3; zoom *= 1.02) {
                    const platform::Surface s = view.drawn(zoom);
                    // The line grows longer with the zoom but keeps its width in pixels, so its
                    // paint divided by the zoom should stay about the same.
                    double light = 0;
                    for (int y = 0; y < s.height; ++y)
                        for (int x = 0; x < s.width; ++x) light += shade(s, x, y) / zoom;
                    // The first zoom of a line has nothing to be compared with; from then on one
                    // step of 2 per cent may change the paint by 16 per cent at most.
                    if (before > 0) {
                        EXPECT_NEAR(light / before, 1, 0.16) << width << ", " << rise << ", " << zoom;
                    }
                    before = light;
                }
            }
}
}  // namespace
