/*
 * Runs the drawing, clipping, copying and curve functions on small sheets and compares the pixels
 * they leave with pictures or slow reference rules. A Draw packs one call with its arguments;
 * drawn runs it on a new black sheet, while painted asks a Rule about each pixel of another sheet,
 * and the two must match. The rules decide pixels one by one, in 128-bit integers where
 * coordinates are whole, so values near the ends of int don't overflow. Generators have fixed
 * seeds, so a failing round can be repeated.
 */
#include "platform/surface.h"

#include <array>
#include <cmath>
#include <functional>
#include <limits>
#include <random>

#include "tests/Picture.h"

namespace {
using namespace platform;
using picture::Sheet;
using Points = std::vector<POINT>;

constexpr DWORD white = 0xFFFFFF;
constexpr int lowest = std::numeric_limits<int>::min(), highest = std::numeric_limits<int>::max();

// Draws white on black.
using Draw = std::function<void(const Surface&, const Area* clip, Mix mix)>;

Draw line(POINT from, POINT to) {
    return [=](const Surface& s, const Area* clip, Mix mix) { drawLine(s, clip, from, to, {white, mix}); };
}
Draw lines(int width, Points points) {
    return [=](const Surface& s, const Area* clip, Mix mix) { drawLines(s, clip, points, width, {white, mix}); };
}
Draw polygon(Points points, Fill fill = Fill::alternate) {
    return [=](const Surface& s, const Area* clip, Mix mix) { fillPolygon(s, clip, points, fill, {white, mix}); };
}
Draw figures(std::vector<Figure> figures, Fill fill = Fill::alternate) {
    return [=](const Surface& s, const Area* clip, Mix mix) { fillFigures(s, clip, figures, fill, {white, mix}); };
}
Sheet drawn(int width, int height, const Draw& draw, const Area* clip = nullptr, Mix mix = Mix::copy) {
    Sheet sheet(width, height);
    draw(sheet, clip, mix);
    return sheet;
}

// A pixel is inside a shape when its whole-number point is, with left and top borders in and right
// and bottom ones out. In row 1 of the triangle (0,0), (4,0), (0,4) the slanted side is at x = 3,
// so pixels 0 to 2 are painted; of the other half of that square, pixel 3 alone is. A line leaves
// out its last point, so (0,0) to (4,2) and its reverse differ just in which end is missing.
TEST(Surface, WorkedExamples) {
    const struct {
        Draw draw;
        const char* picture;
    } examples[] = {
        {polygon({{0, 0}, {4, 0}, {4, 4}, {0, 4}}), "####..\n####..\n####..\n####..\n......\n"},
        {polygon({{0, 0}, {4, 0}, {0, 4}}), "####..\n###...\n##....\n#.....\n......\n"},
        {polygon({{4, 0}, {4, 4}, {0, 4}}), "......\n...#..\n..##..\n.###..\n......\n"},
        {line({0, 0}, {4, 2}), "#.....\n.##...\n...#..\n......\n......\n"},
        {line({4, 2}, {0, 0}), "......\n.##...\n...##.\n......\n......\n"},
        {line({2, 2}, {3, 3}), "......\n......\n..#...\n......\n......\n"},
        {line({2, 2}, {2, 2}), "......\n......\n..#...\n......\n......\n"},
        {lines(2, {{3, 3}, {3, 3}}), "......\n......\n..##..\n..##..\n......\n"},
        {lines(3, {{3, 3}, {3, 3}}), "......\n......\n..###.\n..###.\n..###.\n"},
        {lines(4, {{3, 3}, {3, 3}}), "......\n..##..\n.####.\n.####.\n..##..\n"},
        {lines(2, {{2, 2}, {4, 2}}), "......\n.####.\n.####.\n......\n......\n"},
        {lines(3, {{2, 2}, {4, 2}}), "......\n.#####\n.#####\n.#####\n......\n"},
        // The middle of pixel (3, 4) lies outside, but by less than a double can tell.
        {lines(4, {{2, 3}, {2 + 89223751, 3 - 42612572}}), "...###\n.#####\n######\n######\n.##...\n"},
    };
    for (const auto& example : examples) EXPECT_EQ(picture::text(drawn(6, 5, example.draw)), example.picture);
}

// ---- The rules as they are stated: slow, pixel by pixel. What draws fast is held against them.

using Rule = std::function<bool(int x, int y)>;  // does the call paint this pixel?

Sheet painted(int width, int height, const Rule& rule) {
    Sheet out(width, height);
    for (int y = 0; y < out.height; ++y)
        for (int x = 0; x < out.width; ++x) out.row(y)[x] = rule(x, y) ? white : 0;
    return out;
}

// A line of one point paints that point. Otherwise the last point is left out, which must be
// decided before the ends are ordered by x; the ordering makes a line and its reverse pick the
// same pixels in between.
bool onThinLine(POINT from, POINT to, int x, int y) {
    if (from == to) return POINT{x, y} == from;
    if (POINT{x, y} == to) return false;
    const POINT a = to.x < from.x ? to : from, b = to.x < from.x ? from : to;
    // Differences reach 2^32 and 2 * k * m below reaches 2^65, more than 64 bits hold.
    const __int128 dx = __int128{b.x} - a.x, dy = b.y < a.y ? __int128{a.y} - b.y : __int128{b.y} - a.y;
    const __int128 n = std::max(dx, dy), m = std::min(dx, dy), down = b.y < a.y ? -1 : 1;
    const __int128 k = dx > dy ? __int128{x} - a.x : down * (__int128{y} - a.y);
    if (k < 0 || k > n) return false;
    // k * m / n rounded, halves up. From (0,0) to (4,2), n = 4 and m = 2: k = 1 gives 8 / 8 = 1
    // and k = 2 gives 12 / 8 = 1, so the pixels are (1,1) and (2,1). n isn't zero, as equal ends
    // were handled above.
    const __int128 q = (2 * k * m + n) / (2 * n);
    return dx > dy ? y == a.y + down * q : x == a.x + q;
}

// Looks for a segment less than half the width away, which gives round ends and joins. Coordinates
// are doubled, so half pixels stay whole and the limit on the distance is the width itself. A path
// of fewer than two points covers nothing.
bool underWidePen(const Points& path, int width, int x, int y) {
    // An even width moves the path half a pixel up and left. Width 2 at (3,3) has its centre at 5
    // in doubled units, between pixels 2 and 3; width 3 has it at 6, on pixel 3.
    const int o = width % 2 == 0;
    for (std::size_t i = 1; i < path.size(); ++i) {
        const __int128 ax = 2 * __int128{path[i - 1].x} - o, ay = 2 * __int128{path[i - 1].y} - o;
        const __int128 dx = 2 * __int128{path[i].x} - o - ax, dy = 2 * __int128{path[i].y} - o - ay;
        const __int128 px = 2 * __int128{x} - ax, py = 2 * __int128{y} - ay;
        const __int128 length = dx * dx + dy * dy, along = px * dx + py * dy, cross = px * dy - py * dx;
        // The length is at most |dx| + |dy|, so a cross product beyond this is out of reach
        // anyway. Turning it away first keeps cross * cross from overflowing: cross can come near
        // 2^66, and its square needs more than 128 bits.
        const __int128 w = width, most = w * ((dx < 0 ? -dx : dx) + (dy < 0 ? -dy : dy));
        const auto near = [&](__int128 u, __int128 v) { return u * u + v * v < w * w; };
        // Before the start and past the end the distance to that end counts, in between the
        // distance to the line, squared to avoid a root. A segment without length has along = 0
        // and becomes a dot: width 4 drops corners with 9 + 9 >= 16 but keeps 9 + 1 < 16.
        if (along <= 0        ? near(px, py)
            : along >= length ? near(px - dx, py - dy)
                              : cross <= most && -cross <= most && cross * cross < w * w * length)
            return true;
    }
    return false;
}

// Counts the sides at or to the left of the pixel in its row. With __int128 products are compared
// exactly, but fractions of the points would be cut off, so the caller must choose double where
// there are some.
template <class Number, class Point>
bool inside(std::span<const std::vector<Point>> figures, Fill fill, int x, int y) {
    if (fill == Fill::holes) {
        const auto isIn = [&](const auto& figure) {
            return inside<Number>(std::span(&figure, 1), Fill::alternate, x, y);
        };
        return isIn(figures.front()) && std::ranges::none_of(figures.subspan(1), isIn);
    }
    int crossings = 0, turns = 0;
    for (const auto& figure : figures)
        for (std::size_t i = 0; i < figure.size(); ++i) {
            const Point &a = figure[i], &b = figure[(i + 1) % figure.size()];
            const Point &top = a.y < b.y ? a : b, &bottom = a.y < b.y ? b : a;
            // With the top in and the bottom out, a corner where the border goes on downwards
            // counts once, and level sides drop out. So dy is above zero below, and multiplying by
            // it keeps the direction of the comparison.
            if (!(top.y <= y && y < bottom.y)) continue;
            const Number dx = Number(bottom.x) - Number(top.x), dy = Number(bottom.y) - Number(top.y);
            const Number down = Number(y) - Number(top.y);
            bool left;
            if constexpr (std::is_same_v<Number, double>)
                left = top.x + down * dx / dy <= x;
            else
                left = down * dx <= (Number(x) - Number(top.x)) * dy;
            // A side exactly on the pixel counts as left of it: in a square from 0 to 4, pixel 0
            // has one crossing and is inside, pixel 4 has two and is outside. Sides going down add
            // 1 to turns, those going up take 1 away.
            if (left) ++crossings, turns += a.y < b.y ? 1 : -1;
        }
    return fill == Fill::winding ? turns != 0 : crossings % 2 != 0;
}

// Each new Random starts from the same seed, so an added or moved draw changes the inputs of what
// follows it.
struct Random {
    int operator()(int low, int high) { return std::uniform_int_distribution<int>(low, high)(generator); }
    // On the sheet, beside it, or anywhere that a coordinate can lie.
    POINT point() {
        const POINT p{(*this)(-20, 60), (*this)(-20, 50)};
        if ((*this)(0, 3) > 0) return p;
        const double angle = (*this)(0, 359) * 0.0174532925, far = std::exp2((*this)(8, 33));
        return {to_int(p.x + far * std::cos(angle)), to_int(p.y + far * std::sin(angle))};
    }
    Points points(int n) {
        Points out;
        std::generate_n(std::back_inserter(out), n, [&] { return point(); });
        return out;
    }
    std::vector<Figure> figures() {
        std::vector<Figure> out((*this)(1, 3));
        // Eighths are exact in double. With part 0 the offsets are still drawn, but the points
        // stay whole.
        const double part = (*this)(0, 1) / 8.0;  // or whole points
        for (Figure& figure : out)
            for (const POINT& p : points((*this)(3, 7)))
                figure.push_back({p.x + (*this)(0, 7) * part, p.y + (*this)(0, 7) * part});
        return out;
    }
    std::mt19937 generator{4711};
};

TEST(Surface, FastFormsFollowTheRules) {
    Random random;
    int marked = 0;
    for (int i = 0; i < 3000; ++i) {
        SCOPED_TRACE(i);
        const Points p = random.points(random(2, 8));
        const std::vector<Figure> f = random.figures();
        const bool areWhole = std::ranges::all_of(f, [](const Figure& figure) {
            return std::ranges::all_of(figure,
                                       [](RealPoint p) { return p.x == std::round(p.x) && p.y == std::round(p.y); });
        });
        const int width = random(2, 12);
        const Fill fill = std::array{Fill::alternate, Fill::winding, Fill::holes}[random(0, 2)];
        const struct {
            Draw draw;
            Rule rule;
        } cases[] = {
            {line(p[0], p[1]), [&](int x, int y) { return onThinLine(p[0], p[1], x, y); }},
            {lines(width, p), [&](int x, int y) { return underWidePen(p, width, x, y); }},
            {polygon(p, fill), [&](int x, int y) { return inside<__int128>(std::span(&p, 1), fill, x, y); }},
            {figures(f, fill),
             [&](int x, int y) {
                 return areWhole ? inside<__int128>(std::span(f), fill, x, y)
                                 : inside<double>(std::span(f), fill, x, y);
             }},
        };
        for (const auto& c : cases) {
            const Sheet fast = drawn(40, 30, c.draw);
            ASSERT_TRUE(picture::same(fast, painted(40, 30, c.rule))) << "case " << &c - cases;
            marked += picture::painted(fast) > 0;
        }
    }
    // Of 12,000 pictures more than half must show something; otherwise the comparisons could pass
    // on black sheets.
    EXPECT_GT(marked, 6000);
}

// Areas made on their own, and clips in front of any call, leave the same pixels.
TEST(Surface, ClipsAndAreasLeavePixelsOut) {
    Random random;
    for (int i = 0; i < 200; ++i) {
        SCOPED_TRACE(i);
        const Points a = random.points(7), b = random.points(5);
        const Area first = Area::of(a, Fill::alternate), second = Area::of(b, Fill::winding);
        const Sheet one = drawn(40, 30, polygon(a)), other = drawn(40, 30, polygon(b, Fill::winding));
        const auto both = [&](auto keep) {
            return painted(40, 30, [&](int x, int y) { return keep(one.row(y)[x] != 0, other.row(y)[x] != 0); });
        };
        // The Draw refers to the area and doesn't copy it. The results of within and without below
        // live to the end of their statement, which is long enough for drawn.
        const auto area = [](const Area& area) {
            return [&](const Surface& s, const Area* clip, Mix mix) { fillArea(s, clip, area, {white, mix}); };
        };
        // Of two bools, greater holds just for true and false: in the first area, not in the
        // second.
        const Sheet within = both(std::logical_and()), without = both(std::greater());
        ASSERT_TRUE(picture::same(drawn(40, 30, area(first)), one));
        ASSERT_TRUE(picture::same(drawn(40, 30, area(first.within(second))), within));
        ASSERT_TRUE(picture::same(drawn(40, 30, area(first.without(second))), without));
        for (const Draw& draw : {line(b[0], b[1]), lines(5, b), polygon(b), Draw(area(second))}) {
            const Sheet whole = drawn(40, 30, draw);
            const Sheet cut = painted(40, 30, [&](int x, int y) { return whole.row(y)[x] && one.row(y)[x]; });
            ASSERT_TRUE(picture::same(drawn(40, 30, draw, &first), cut));
        }
    }
}

TEST(Surface, LinesOfOneCallDoNotCancel) {
    // The path crosses itself and ends where it began. In exclusive mode on black a pixel painted
    // twice would be black again, so equality with the copied picture shows that the pieces don't
    // cancel where they meet.
    const Points cross{{2, 2}, {30, 25}, {30, 2}, {2, 25}, {36, 14}, {2, 2}};
    for (const int width : {1, 2, 7}) {
        const Sheet copied = drawn(40, 30, lines(width, cross));
        const Sheet once = drawn(40, 30, lines(width, cross), nullptr, Mix::exclusive);
        EXPECT_TRUE(picture::same(once, copied)) << width;
    }
}

TEST(Surface, DashesGoOnRoundCornersAndBehindTheClip) {
    Dashes dashes{3, 2};
    Sheet whole(12, 6), part(12, 6);
    // Ten steps right and five down make 15 pixels, three periods of 3 + 2, so place ends at 0.
    // The corner is pixel 10, where a new dash starts and goes on downwards.
    drawLines(whole, nullptr, Points{{0, 0}, {10, 0}, {10, 5}}, 1, {white}, &dashes);
    EXPECT_EQ(dashes.place, 0);
    EXPECT_EQ(picture::text(whole),
              "###..###..#.\n..........#.\n..........#.\n............\n............\n............\n");
    // Column 0 lies 2,000,000,000 pixels from the start, a multiple of 5. Beginning at place 1, it
    // is the second pixel of a dash, hence two marks before the first gap; pixels off the sheet
    // have to count too.
    dashes.place = 1;
    drawLine(part, nullptr, {-2000000000, 3}, {2000000000, 3}, {white}, &dashes);
    EXPECT_EQ(picture::text(part).substr(3 * 13, 13), "##..###..###\n");
}

TEST(Surface, InksMixAndRepeatTheirTile) {
    DWORD pixels[] = {0xFF112233, 0x80FFFFFF, 0x00FFFFFF};
    // One row of three pixels with the alphas 255, 128 and 0. It repeats from the sheet's corner,
    // not the rectangle's, so column 1 gets tile pixel 1.
    const Surface tile{pixels, 3, 3, 1};
    Sheet sheet(5, 3, 0x102030);
    fillRect(sheet, nullptr, {1, -9, 99, 1}, {0, Mix::copy, &tile});
    // White with alpha 128 on 0x10 gives 128 + 16 * 127 / 255, about 136 = 0x88. Alpha 0 leaves
    // the ground, alpha 255 replaces it.
    fillRect(sheet, nullptr, {1, 1, 5, 2}, {0, Mix::blend, &tile});
    fillRect(sheet, nullptr, {1, 2, 5, 3}, {0xFF0000FF, Mix::exclusive});
    const std::vector<DWORD> expected{0x102030, 0xFFFFFF, 0xFFFFFF, 0x112233, 0xFFFFFF,   //
                                      0x102030, 0x889098, 0x102030, 0x112233, 0x889098,   //
                                      0x102030, 0x1020CF, 0x1020CF, 0x1020CF, 0x1020CF};  //
    for (int i = 0; i < 15; ++i) EXPECT_EQ(picture::pixel(sheet, i % 5, i / 5), expected[i]) << i;
}

TEST(Surface, TransfersOverlapAndAreCut) {
    Random random;
    for (int i = 0; i < 2000; ++i) {
        SCOPED_TRACE(i);
        Sheet sheet(20, 15);
        for (DWORD& pixel : sheet.pixels) pixel = random(0, 3);
        // Source and target are the same sheet, so the expected pixels must come from a copy made
        // before the call.
        const Sheet before = sheet;
        const int x = random(-9, 25), y = random(-9, 20), w = random(-2, 25), h = random(-2, 20);
        const int fromX = random(-9, 25), fromY = random(-9, 20);
        const Area clip = Area::of(random.points(6), Fill::alternate, {0, 0, 20, 15});
        const DWORD key = 2;
        const bool clipped = random(0, 1), keyed = random(0, 1);
        copyPixels(sheet, clipped ? &clip : nullptr, x, y, w, h, sheet, fromX, fromY, keyed ? &key : nullptr);
        const Sheet allowed = clipped ? drawn(20, 15, [&](auto& s, auto, auto) { fillArea(s, nullptr, clip, {white}); })
                                      : Sheet(20, 15, white);
        for (int ty = 0; ty < 15; ++ty)
            for (int tx = 0; tx < 20; ++tx) {
                // A target pixel's source has the same offset from the source corner. A width or
                // height of zero or less makes copied false everywhere.
                const int sx = tx - x + fromX, sy = ty - y + fromY;
                const bool copied = tx >= x && tx < x + w && ty >= y && ty < y + h && sx >= 0 && sx < 20 && sy >= 0 &&
                                    sy < 15 && allowed.row(ty)[tx] && !(keyed && before.row(sy)[sx] == key);
                ASSERT_EQ(sheet.row(ty)[tx], copied ? before.row(sy)[sx] : before.row(ty)[tx]) << tx << ' ' << ty;
            }
    }
    // Sums such as x + w would overflow int here. The target lies off the sheet, so its 16 pixels
    // keep their 7.
    Sheet sheet(4, 4, 7);
    copyPixels(sheet, nullptr, highest, lowest, highest, highest, sheet, lowest, highest);
    EXPECT_EQ(picture::painted(sheet), 16);
}

TEST(Surface, CurvesBecomeChords) {
    const auto chords = [](RealPoint a, RealPoint b, RealPoint c, RealPoint d) {
        Figure figure{a};
        addCurve(figure, b, c, d);
        return figure;
    };
    // A straight curve needs just its start and end, though the formula used for the quarter below
    // would ask for 83 chords.
    EXPECT_EQ(chords({0, 0}, {0, 0}, {900, 0}, {900, 0}).size(), 2u);
    const Figure quarter = chords({100, 0}, {100, 55}, {55, 100}, {0, 100});  // the larger bend is hypot(45, 10)
    // 7.5 * 46.1 is about 346 and its root 18.6, so there are 19 chords and the start. That many
    // equal steps keep chords within 0.75 * 46.1 / 19^2, about 0.1 of a pixel, of the curve.
    EXPECT_EQ(quarter.size(), 1 + std::ceil(std::sqrt(7.5 * std::hypot(45, 10))));
    EXPECT_EQ(quarter.back().y, 100);
    for (const RealPoint& p : quarter) EXPECT_NEAR(std::hypot(p.x, p.y), 100, 0.3);
    EXPECT_LE(chords({0, 0}, {1e300, 0}, {0, 1e300}, {0, 0}).size(), 2000000u);
    EXPECT_EQ(rounded({{-0.5, 0.5}, {1e300, -0.51}}), (Points{{0, 1}, {highest, -1}}));
}

// As after a pan, which draws a part of them anew.
TEST(Surface, CurvesKeepTheirPixelsWhereverTheyLie) {
    std::mt19937 random(1);
    for (int i = 0; i < 10000; ++i) {
        std::array<RealPoint, 4> curve;
        for (RealPoint& p : curve) p = {double(random() % 120), double(random() % 120)};
        // Moves the control points and not the finished chords, so that addCurve itself works at
        // the far place and its rounding there is compared.
        const auto movedBy = [&](int by) {
            const auto at = [&](int k) { return RealPoint{curve[k].x + by, curve[k].y + by}; };
            Figure figure{at(0)};
            addCurve(figure, at(1), at(2), at(3));
            return figure;
        };
        constexpr int kBy = 5000;
        const Figure here = movedBy(0), there = movedBy(kBy);
        Points back = rounded(there);
        for (POINT& p : back) p = {p.x - kBy, p.y - kBy};
        ASSERT_EQ(rounded(here), back) << i;
        const Area area = Area::of({&here, 1}, Fill::winding), moved = Area::of({&there, 1}, Fill::winding);
        for (int y = 0; y < 120; ++y)
            ASSERT_TRUE(std::ranges::equal(area.row(y), moved.row(y + kBy), [](Span a, Span b) {
                return a.left + kBy == b.left && a.right + kBy == b.right;
            })) << i;
    }
}

TEST(Area, HugeOnesAreCutAndKnowTheirShape) {
    const Points corners{{lowest, lowest}, {highest, lowest}, {highest, highest}, {lowest, highest}};
    const Area all = Area::of(corners, Fill::alternate);
    EXPECT_EQ(all, Area(RECT{lowest, lowest, highest, highest}));
    EXPECT_TRUE(all.isRectangle());
    EXPECT_TRUE(Area(RECT{5, 5, 5, 9}).empty());
    // A run is row, left and right, and runs may come unsorted, touching or overlapping. In row 7,
    // 5 to 9, 0 to 3 and 2 to 5 become the one span 0 to 9. The bounds end at 8, one past the last
    // row.
    const Area apart(std::vector<platform::Run>{{7, 5, 9}, {4, 8, 12}, {7, 0, 3}, {7, 2, 5}});
    EXPECT_EQ(apart.bounds(), (RECT{0, 4, 12, 8}));
    EXPECT_TRUE(std::ranges::equal(apart.row(7), std::vector<Span>{{0, 9}}));
    EXPECT_TRUE(apart.row(5).empty());
    EXPECT_FALSE(apart.isRectangle());
}

TEST(Area, AnEmptyContourOfALetterIsNothing) {
    const Figure figures[] = {{{0, 0}, {6, 0}, {6, 3}, {0, 3}}, {}};
    EXPECT_EQ(Area::of(figures, Fill::winding, {0, 0, 9, 9}, {.areKept = true}), Area(RECT{0, 0, 6, 3}));
}

// Whichever contour comes first.
TEST(Area, ASmallHoleOfALetterIsOpen) {
    // The hole runs the other way round, so the turns cancel under Fill::winding. (3,3) is the one
    // whole point within it: 36 pixels less 1.
    const Figure letter{{0, 0}, {6, 0}, {6, 6}, {0, 6}}, hole{{2.9, 2.9}, {2.9, 3.5}, {3.5, 3.5}, {3.5, 2.9}};
    for (const std::vector<Figure>& figures : {std::vector{letter, hole}, {hole, letter}})
        EXPECT_EQ(Area::of(figures, Fill::winding, Area::everywhere, {.areKept = true}).pixels(), 35);
}

// To go through all columns of the hole would take minutes.
TEST(Area, AHoleMayReachFarBeyondIt) {
    const Figure figures[] = {{{0, 0}, {6, 0}, {6, 3}, {0, 3}}, {{-1e9, 1}, {1e9, 1}, {1e9, 2}, {-1e9, 3}}};
    const Area area = Area::of(figures, Fill::holes, Area::everywhere, {.areKept = true});
    EXPECT_EQ(area, Area(RECT{0, 0, 6, 3}).without(Area(RECT{0, 1, 6, 2})));
}
}  // namespace
