#include <gmock/gmock.h>

#include <functional>
#include <random>

#include "inc/KyDisplayDC.h"
#include "platform/test.h"
#include "tests/Picture.h"

namespace {
using Ky::stuPixel;
using platform::test::picture;

const stuPixel white(0xFFFFFF);
constexpr int lowest = std::numeric_limits<int>::min(), highest = std::numeric_limits<int>::max();

// A black picture with its protected calls open.
struct Bitmap : KyDIBSectionDC {
    Bitmap(int w, int h) : KyDIBSectionDC(CRect(0, 0, w, h), nullptr, 0, 0, 0) {}
    Bitmap(Ky::OffsetDisplayClipPos pos, POINT from, POINT to, int dx, int dy, int w, int h)
        : KyDIBSectionDC(pos, from.x, from.y, to.x, to.y, dx, dy, CRect(0, 0, w, h), nullptr, 0, 0, 0) {}
    platform::Surface surface() const { return picture(GetSafeHdc()); }
    std::string text() const { return picture::text(surface()); }
};
std::string drawn(int w, int h, const std::function<void(KyDIBSectionDC&)>& draw) {
    Bitmap bitmap(w, h);
    draw(bitmap);
    return bitmap.text();
}

TEST(RasterLines, CountYUpwardAndIncludeBothEnds) {
    platform::test::expect({L"x1 <= x2 && y1 <= y2"});
    const struct {
        std::function<void(KyDIBSectionDC&)> draw;
        const char* picture;
    } examples[] = {
        {[](auto& b) { b.FastDrawLine(0, 0, 4, 2, white); }, "......\n......\n...##.\n.##...\n#.....\n"},
        {[](auto& b) { b.FastDrawLineEx(4, 0, 0, 4, white); }, "#.....\n.#....\n..#...\n...#..\n....#.\n"},
        {[](auto& b) { b.FastDrawLineEx(1, 3, 1, 3, white); }, "......\n.#....\n......\n......\n......\n"},
        {[](auto& b) { b.FastDrawLineEx(-5, -5, 5, 5, white); }, "....#.\n...#..\n..#...\n.#....\n#.....\n"},
        {[](auto& b) { b.FastDrawLineEx(-1, 0, -1, 4, white); }, "......\n......\n......\n......\n......\n"},
        {[](auto& b) { b.SetPixel(5, 4, white); }, ".....#\n......\n......\n......\n......\n"},
        {[](auto& b) { b.SetPixel(6, 0, white), b.SetPixel(0, -1, white); },
         "......\n......\n......\n......\n......\n"},
        {[](auto& b) { b.FastRectFill(-3, -3, 2, 1, white); }, "......\n......\n......\n###...\n###...\n"},
        {[](auto& b) { b.FastRectFill(5, 0, 4, 0, white); }, "......\n......\n......\n......\n......\n"},
        {[](auto& b) { b.FastDrawCircle(2, 2, 1, white); }, "......\n..#...\n.#.#..\n..#...\n......\n"},
        {[](auto& b) { b.FastDrawCircle(2, 2, 0, white); }, "......\n......\n..#...\n......\n......\n"},
        {[](auto& b) { b.DrawLineExShowWidth(1, 1, 3, 1, white, 2); }, "####..\n####..\n......\n......\n......\n"},
    };
    for (const auto& example : examples) EXPECT_EQ(drawn(6, 5, example.draw), example.picture);
}

TEST(RasterLines, AreTheThinLinesOfTheLayerWithTheirEnd) {
    std::mt19937 random(5);
    for (int i = 0; i < 3000; ++i) {
        const int x1 = random() % 40, y1 = random() % 30, x2 = random() % 40, y2 = random() % 30;
        Bitmap bitmap(40, 30);
        bitmap.FastDrawLineEx(x1, y1, x2, y2, white);
        picture::Sheet expected(40, 30);
        platform::drawLine(expected, nullptr, {x1, 29 - y1}, {x2, 29 - y2}, {0xFFFFFF});
        expected.row(29 - y2)[x2] = 0xFFFFFF;
        ASSERT_TRUE(picture::same(bitmap.surface(), expected)) << x1 << ' ' << y1 << ' ' << x2 << ' ' << y2;
    }
}

TEST(RasterLines, CrossThePictureFromFarOutside) {
    std::mt19937 random(6);
    for (int i = 0; i < 2000; ++i) {
        const int reach = i % 2 ? 100 : 1'000'000'000;
        const auto far = [&] { return int(random() % (2u * reach)) - reach; };
        const int x1 = far(), y1 = far(), x2 = far(), y2 = far();
        Bitmap bitmap(40, 30);
        bitmap.FastDrawLineEx(x1, y1, x2, y2, white);
        picture::Sheet exact(40, 30);
        platform::drawLine(exact, nullptr, {x1, 29 - y1}, {x2, 29 - y2}, {0xFFFFFF});
        if (x2 >= 0 && x2 < 40 && y2 >= 0 && y2 < 30) exact.row(29 - y2)[x2] = 0xFFFFFF;
        ASSERT_TRUE(picture::same(bitmap.surface(), exact)) << x1 << ' ' << y1 << ' ' << x2 << ' ' << y2;
        const double dx = double(x2) - x1, dy = double(y2) - y1;
        const platform::Surface s = bitmap.surface();
        for (int y = 0; y < 30; ++y)
            for (int x = 0; x < 40; ++x)
                if (picture::pixel(s, x, 29 - y)) {
                    const double off = std::fabs(dx * (y - double(y1)) - dy * (x - double(x1)));
                    ASSERT_LE(off, 0.75 * std::max(std::fabs(dx), std::fabs(dy)))
                        << x1 << ' ' << y1 << ' ' << x2 << ' ' << y2;
                }
    }
    Bitmap bitmap(40, 30);
    bitmap.SetWdith(4000);  // says nothing of the pixels
    bitmap.FastDrawLineEx(lowest, lowest, highest, highest, white);
    EXPECT_EQ(picture::painted(bitmap.surface()), 30);
}

// Otherwise a level one would have gaps where a pan has moved its cut end into the view.
TEST(RasterLines, AreTheSameWhereverTheyAreCut) {
    std::mt19937 random(7);
    for (int i = 0; i < 2000; ++i) {
        const int x1 = random() % 120, y1 = random() % 90, x2 = random() % 120, y2 = random() % 90;
        Bitmap whole(120, 90), part(40, 30);
        whole.FastDrawLineEx(x1, y1, x2, y2, white);
        part.FastDrawLineEx(x1 - 40, y1 - 30, x2 - 40, y2 - 30, white);
        const platform::Surface s = whole.surface();
        ASSERT_TRUE(picture::same(part.surface(), {s.row(30) + 40, s.stride, 40, 30}))
            << x1 << ' ' << y1 << ' ' << x2 << ' ' << y2;
    }
}

// However large it is, and wherever it lies, only its pixels of the picture cost time.
TEST(RasterLines, CirclesOfAnySize) {
    const std::string none = "......\n......\n......\n......\n......\n";
    const struct {
        int x, y, r;
        std::string picture;
    } cases[] = {
        {highest, 2, highest - 3, "...#..\n...#..\n...#..\n...#..\n...#..\n"},
        {lowest + 4, 2, highest, "...#..\n...#..\n...#..\n...#..\n...#..\n"},
        {2, highest, highest - 1, "......\n......\n......\n######\n......\n"},
        {highest, highest, highest, none},
        {lowest, lowest, highest, none},
        {2, 2, highest, none},
        {2, 2, lowest, none},
    };
    for (const auto& c : cases)
        EXPECT_EQ(drawn(6, 5, [&](auto& b) { b.FastDrawCircle(c.x, c.y, c.r, white); }), c.picture)
            << c.x << ' ' << c.y << ' ' << c.r;
}

TEST(RasterLines, HighlightsRepeatFourPixelsFromTheFirstThatShows) {
    const stuPixel red(0xAAFF0000);
    const auto row = [](const std::function<void(KyDIBSectionDC&)>& draw) {
        Bitmap bitmap(7, 1);
        bitmap.FastRectFill(0, 0, 6, 0, stuPixel(0x123456));
        draw(bitmap);
        return std::vector<DWORD>(&bitmap.Data()->value, &bitmap.Data()->value + 7);
    };
    using ::testing::ElementsAre;
    constexpr DWORD r = 0xFF0000, w = 0xFFFFFF;
    EXPECT_THAT(row([&](auto& b) { b.FastDrawXorLineEx(6, 0, 0, 0, red); }), ElementsAre(r, r, 0, 0, r, r, 0));
    EXPECT_THAT(row([&](auto& b) { b.FastDrawXorLineExForWhite(-9, 0, 6, 0, red); }), ElementsAre(r, r, w, w, r, r, w));
    EXPECT_THAT(row([&](auto& b) { b.FastDrawXorLineForWhite(0, 0, 6, 0, stuPixel(0x80FFFFFF)); }),
                ElementsAre(w, w, w, w, w, w, w));
    EXPECT_THAT(row([&](auto& b) {  // each call begins anew
                    b.FastDrawXorLine(0, 0, 2, 0, red);
                    b.FastDrawXorLine(3, 0, 6, 0, red);
                }),
                ElementsAre(r, r, 0, r, r, 0, 0));
}

// ---- Lines cut at the border of a strip

TEST(StripLines, KeepTheirPartInTheStrip) {
    // The view moved by 3 pixels along x or 2 along y; the old picture had 8 x 6 pixels.
    const struct {
        Ky::OffsetDisplayClipPos pos;
        POINT from, to, move;
        const char* picture;
    } examples[] = {
        {Ky::kOffsetClipLeft, {0, 0}, {0, 5}, {-3, 0}, "........\n........\n####....\n........\n........\n........\n"},
        {Ky::kOffsetClipRight, {7, 0}, {7, 5}, {3, 0}, "........\n........\n....####\n........\n........\n........\n"},
        {Ky::kOffsetClipTop, {0, 5}, {7, 5}, {0, -2}, "..#.....\n..#.....\n..#.....\n........\n........\n........\n"},
        {Ky::kOffsetClipBottom, {0, 0}, {7, 0}, {0, 2}, "........\n........\n........\n..#.....\n..#.....\n..#.....\n"},
    };
    for (const auto& e : examples)
        for (const bool swapped : {false, true}) {
            Bitmap bitmap(e.pos, e.from, e.to, e.move.x, e.move.y, 8, 6);
            const bool upright = e.pos == Ky::kOffsetClipTop || e.pos == Ky::kOffsetClipBottom;
            POINT a = upright ? POINT{2, -90} : POINT{-90, 3}, b = upright ? POINT{2, 90} : POINT{90, 3};
            if (swapped) std::swap(a, b);
            bitmap.FastDrawLineWithClipEx(a.x, a.y, b.x, b.y, white);
            EXPECT_EQ(bitmap.text(), e.picture) << e.pos;
        }
}

TEST(StripLines, NeverLeaveThePicture) {
    Bitmap corner(Ky::kOffsetClipLeft, {0, 5}, {0, 47}, -8, -5, 64, 48);  // its line goes through the clip line's end
    corner.FastDrawLineWithClipEx(-369197612, -499854740, 32050323, 43392755, white);
    EXPECT_LE(picture::painted(corner.surface()), 48);

    std::mt19937 random(9);
    for (int i = 0; i < 4000; ++i) {
        const int dx = int(random() % 41) - 20, dy = int(random() % 31) - 15;
        if (dx == 0) continue;
        const auto pos = dx > 0 ? Ky::kOffsetClipRight : Ky::kOffsetClipLeft;
        const int border = dx > 0 ? 63 : 0;
        Bitmap strip(pos, {border, std::max(-dy, 0)}, {border, 47 - std::max(dy, 0)}, dx, dy, 64, 48);
        const int reach = i % 3 ? 200 : highest;
        const auto place = [&] { return int(random() % unsigned(reach)) - reach / 2; };
        strip.FastDrawLineWithClipEx(place(), place(), place(), place(), white);  // the checked build looks at the rest
    }
    Bitmap widest(Ky::kOffsetClipRight, {63, 0}, {63, 47}, 8, 0, 64, 48);
    widest.FastDrawLineWithClipEx(lowest, lowest, highest, highest, white);
}
}  // namespace
