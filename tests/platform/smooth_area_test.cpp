// Smoothed areas, held against the same counted in the finest steps, and their look: no seams, no pale slivers.
#include "platform/smooth_area.h"

#include <cmath>
#include <limits>
#include <random>

#include "tests/Picture.h"

namespace {
using namespace platform;
using picture::Sheet;

// Opaque white on a black sheet, so that a pixel's brightness is the share of it that is covered.
constexpr DWORD kWhite = 0xFFFFFFFF;

double shade(const Surface& s, int x, int y) { return (picture::pixel(s, x, y) & 0xFF) / 255.0; }
// The covered area in pixels, with partly covered ones counted by their share.
double paint(const Surface& s) {
    double sum = 0;
    for (int y = 0; y < s.height; ++y)
        for (int x = 0; x < s.width; ++x) sum += shade(s, x, y);
    return sum;
}

// Turns the figure about its own origin and then moves that origin to the given point.
Figure turned(const Figure& figure, double angle, RealPoint to) {
    Figure out;
    const double sine = std::sin(angle), cosine = std::cos(angle);
    for (const auto& [x, y] : figure) out.push_back({to.x + x * cosine - y * sine, to.y + x * sine + y * cosine});
    return out;
}

// The share of each pixel inside the first figure and outside the others, from 256 places in it.
std::vector<double> counted(const std::vector<Figure>& figures, Fill rule, int width, int height) {
    constexpr int kSteps = 16;
    std::vector<double> shares(static_cast<std::size_t>(width) * static_cast<std::size_t>(height));
    // Whole coordinates are the middles of pixels, so a pixel begins half a unit earlier. Scaling
    // has to start from that edge: -0.5 stays -0.5, and 0.5 becomes 15.5, the end of the 16th fine
    // step.
    std::vector<Figure> fine = figures;
    for (Figure& figure : fine)
        for (RealPoint& p : figure) p = {(p.x + 0.5) * kSteps - 0.5, (p.y + 0.5) * kSteps - 0.5};
    const Area inside = Area::of(fine, rule, {0, 0, width * kSteps, height * kSteps});
    for (int y = inside.top(); y < inside.bottom(); ++y)
        for (const Span& span : inside.row(y))
            for (int x = span.left; x < span.right; ++x)
                shares[static_cast<std::size_t>(y / kSteps * width + x / kSteps)] += 1.0 / (kSteps * kSteps);
    return shares;
}

TEST(SmoothAreas, CoverWhatLiesInside) {
    // A fixed seed, so that a failing triangle comes again in the next run.
    std::mt19937 random(7);
    const auto any = [&](double from, double to) { return std::uniform_real_distribution(from, to)(random); };
    SmoothAreas areas;
    for (int i = 0; i < 300; ++i) {
        constexpr int kWidth = 41, kHeight = 30;
        const double far = i % 3 == 0 ? 300 : 10;  // mostly beyond the picture, or just across its border
        std::vector<Figure> triangle(1);
        for (int k = 0; k < 3; ++k) triangle[0].push_back({any(-far, kWidth + far), any(-far, kHeight + far)});
        Sheet sheet(kWidth, kHeight);
        areas.cover(sheet, nullptr, triangle, Fill::alternate, kWhite);
        // The count is itself an approximation in steps of 1/256, and the 0.07 allowed below
        // amounts to about 18 of its places.
        const std::vector<double> shares = counted(triangle, Fill::alternate, kWidth, kHeight);
        for (int y = 0; y < kHeight; ++y)
            for (int x = 0; x < kWidth; ++x)
                ASSERT_NEAR(shade(sheet, x, y), shares[static_cast<std::size_t>(y * kWidth + x)], 0.07)
                    << i << ": " << x << ", " << y;
    }
}

TEST(SmoothAreas, AllHolesAreOpen) {
    // Corners at halves lie on the borders between pixels, so each pixel is either in or out, and
    // the results can be compared exactly.
    const Figure outer{{3.5, 3.5}, {43.5, 3.5}, {43.5, 23.5}, {3.5, 23.5}};
    const Figure hole{{9.5, 9.5}, {19.5, 9.5}, {19.5, 17.5}, {9.5, 17.5}};
    // Shares an area with the first hole. By the alternate rule that part would be filled again;
    // here it must stay open.
    Figure overlapping{{15.5, 13.5}, {25.5, 13.5}, {25.5, 27.5}, {15.5, 27.5}};  // and beyond the border
    const Figure apart{{30.5, 9.5}, {36.5, 9.5}, {36.5, 15.5}, {30.5, 15.5}};
    SmoothAreas areas;
    for (int turn = 0; turn < 2; ++turn) {
        Sheet sheet(48, 30);
        areas.fill(sheet, nullptr, std::vector{outer, hole, overlapping, apart}, kWhite);
        const auto shares = counted({outer, hole, overlapping, apart}, Fill::holes, 48, 30);
        for (int y = 0; y < 30; ++y)
            for (int x = 0; x < 48; ++x)
                EXPECT_EQ(shade(sheet, x, y), shares[static_cast<std::size_t>(y * 48 + x)]) << x << ", " << y;
        // The second round goes around this hole the other way, which must make no difference.
        std::ranges::reverse(overlapping);
    }
}

TEST(SmoothAreas, WhereAnAreaIsCutChangesNothing) {
    const std::vector<Figure> area{turned({{-50, -9}, {60, -12}, {40, 30}, {-20, 14}}, 0.3, {50, 40}),
                                   turned({{-20, -3}, {20, -3}, {20, 7}, {-20, 7}}, 0.3, {50, 40})};
    SmoothAreas areas;
    // The translucent colour would also show pixels that are painted twice.
    for (const DWORD colour : {kWhite, 0x60FFFFFFu}) {
        Sheet whole(100, 80);
        areas.fill(whole, nullptr, area, colour);
        Area corner = Area(RECT{13, 10, 51, 47});
        // The second clip has a window in it, so some of its rows consist of two spans. Both cut
        // right through the sloping edges, where shares would differ if they depended on where a
        // row starts.
        for (const Area& clip : {corner, corner.without(Area(RECT{20, 20, 30, 30}))}) {
            Sheet part(100, 80);
            areas.fill(part, &clip, area, colour);
            for (int y = 0; y < 80; ++y)
                for (int x = 0; x < 100; ++x) {
                    const auto row = clip.row(y);
                    const bool isIn = std::ranges::any_of(row, [x](Span s) { return s.left <= x && x < s.right; });
                    // Exactly equal inside the clip, partly covered pixels included, and untouched
                    // outside.
                    EXPECT_EQ(picture::pixel(part, x, y), isIn ? picture::pixel(whole, x, y) : 0) << x << ", " << y;
                }
        }
    }
}

TEST(SmoothAreas, PointsMayLieAnywhere) {
    constexpr double kFar = 1e15, kNone = std::numeric_limits<double>::quiet_NaN();
    constexpr double kEndless = std::numeric_limits<double>::infinity();
    SmoothAreas areas;
    // Counts the pixels that got any paint. The sheet has 20 * 20 = 400, and a band from -0.5 to
    // 4.5 covers five rows of 20.
    const auto painted = [&](const Figure& figure) {
        Sheet sheet(20, 20);
        areas.fill(sheet, nullptr, {&figure, 1}, kWhite);
        return picture::painted(sheet);
    };
    EXPECT_EQ(painted({{-kFar, -kFar}, {kFar, -kFar}, {kFar, kFar}, {-kFar, kFar}}), 400);
    EXPECT_EQ(painted({{-kFar, -0.5}, {kFar, -0.5}, {kFar, 4.5}, {-kFar, 4.5}}), 100);
    EXPECT_EQ(painted({{-kFar, kFar}, {kFar, kFar}, {0, 2 * kFar}}), 0);
    EXPECT_EQ(painted({{kFar, 0}, {2 * kFar, 0}, {kFar, 9}}), 0);
    // One such coordinate drops the whole figure, though its other corners lie on the sheet. 1e300
    // is finite but treated like the rest, whereas 1e15 above is still drawn properly.
    for (const double nowhere : {kNone, kEndless, -kEndless, 1e300}) {
        EXPECT_EQ(painted({{0, 0}, {nowhere, 0}, {9, 9}}), 0) << nowhere;
        EXPECT_EQ(painted({{0, 0}, {9, nowhere}, {9, 9}}), 0) << nowhere;
    }
    EXPECT_EQ(painted({}), 0);
    EXPECT_EQ(painted({{4, 4}, {4, 4}, {4, 4}}), 0);
}

// A mesh of triangles in one colour is one area, and a translucent one has nowhere more than its alpha.
TEST(SmoothAreas, MeetWithoutSeams) {
    for (const int alpha : {255, 128, 40}) {
        constexpr int kSize = 120;
        Sheet sheet(kSize, kSize);
        SmoothAreas areas;
        // Calculated from the indices alone, so neighbouring triangles get exactly the same
        // corners and share their edges to the last bit.
        const auto at = [](int i, int k) {  // corners out of line
            return RealPoint{i * 17.3 + 5 * std::sin(i * 3.1 + k * 1.7) - 9, k * 14.9 + 4 * std::cos(i * 1.3 + k) - 9};
        };
        for (int i = 0; i < 9; ++i)
            for (int k = 0; k < 10; ++k)
                for (const Figure& half : {Figure{at(i, k), at(i + 1, k), at(i, k + 1)},
                                           Figure{at(i + 1, k), at(i + 1, k + 1), at(i, k + 1)}})
                    areas.fill(sheet, nullptr, {&half, 1}, static_cast<DWORD>(alpha) << 24 | 0xFFFFFF);
        double palest = 1, darkest = 0;
        for (int y = 10; y < kSize - 10; ++y)
            for (int x = 10; x < kSize - 10; ++x)
                palest = std::min(palest, shade(sheet, x, y)), darkest = std::max(darkest, shade(sheet, x, y));
        // If two triangles each covered half of an edge pixel and were simply blended, it would
        // reach 1 - 0.5 * 0.5 = 0.75 of the full colour, which this bound doesn't let pass.
        EXPECT_GE(palest, 0.8 * alpha / 255) << alpha;  // where six corners share a pixel
        // Painting a pixel twice with alpha 128 would give about 0.75, while the limit is 0.52.
        EXPECT_LE(darkest, 1.02 * alpha / 255 + 0.01) << alpha;
    }
}

TEST(SmoothAreas, SliversAreAsBrightAsLines) {
    SmoothAreas areas;
    // A little more than half a turn, after which the directions repeat.
    for (double angle = 0.01; angle < 3.2; angle += 0.13)
        for (const double thickness : {0.02, 0.1, 0.3, 0.7, 1.0}) {
            const Figure sliver = turned({{-40, 0}, {40, 0}, {40, thickness}, {-40, thickness}}, angle, {50.3, 50.8});
            // Wide enough for a sliver of length 80 at any angle, so no paint is lost at the
            // border.
            Sheet sheet(101, 101);
            areas.fill(sheet, nullptr, {&sliver, 1}, kWhite);
            // Paint divided by length is the visible thickness. It must be about one pixel even
            // for a sliver of 0.02, whose true share would hardly be seen.
            EXPECT_NEAR(paint(sheet) / 80, 1, 0.15) << thickness << " at " << angle;
        }
}

// Thin bands keep their thickness, and wider ones gain little.
TEST(SmoothAreas, BandsKeepTheirThickness) {
    SmoothAreas areas;
    for (const double angle : {0.2, 0.5, 0.9, 1.3, 2.2})
        for (const double thickness : {1.2, 1.5, 2.0, 3.0, 6.0}) {
            const Figure band = turned({{-40, 0}, {40, 0}, {40, thickness}, {-40, thickness}}, angle, {50.3, 46.8});
            Sheet sheet(101, 101);
            areas.fill(sheet, nullptr, {&band, 1}, kWhite);
            // Allows from 0.05 less to 0.45 more than the true thickness: a band of 1.2 may look
            // between 1.15 and 1.65 thick, and one of 6 between 5.95 and 6.45.
            EXPECT_NEAR(paint(sheet) / 80, thickness + 0.2, 0.25) << thickness << " at " << angle;
        }
}
}  // namespace
