#include "platform/surface.h"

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

bool onThinLine(POINT from, POINT to, int x, int y) {
    if (from == to) return POINT{x, y} == from;
    if (POINT{x, y} == to) return false;
    const POINT a = to.x < from.x ? to : from, b = to.x < from.x ? from : to;
    const __int128 dx = __int128{b.x} - a.x, dy = b.y < a.y ? __int128{a.y} - b.y : __int128{b.y} - a.y;
    const __int128 n = std::max(dx, dy), m = std::min(dx, dy), down = b.y < a.y ? -1 : 1;
    const __int128 k = dx > dy ? __int128{x} - a.x : down * (__int128{y} - a.y);
    if (k < 0 || k > n) return false;
    const __int128 q = (2 * k * m + n) / (2 * n);
    return dx > dy ? y == a.y + down * q : x == a.x + q;
}

bool underWidePen(const Points& path, int width, int x, int y) {
    const int o = width % 2 == 0;
    for (std::size_t i = 1; i < path.size(); ++i) {
        const __int128 ax = 2 * __int128{path[i - 1].x} - o, ay = 2 * __int128{path[i - 1].y} - o;
        const __int128 dx = 2 * __int128{path[i].x} - o - ax, dy = 2 * __int128{path[i].y} - o - ay;
        const __int128 px = 2 * __int128{x} - ax, py = 2 * __int128{y} - ay;
        const __int128 length = dx * dx + dy * dy, along = px * dx + py * dy, cross = px * dy - py * dx;
        const __int128 w = width, most = w * ((dx < 0 ? -dx : dx) + (dy < 0 ? -dy : dy));
        const auto near = [&](__int128 u, __int128 v) { return u * u + v * v < w * w; };
        if (along <= 0        ? near(px, py)
            : along >= length ? near(px - dx, py - dy)
                              : cross <= most && -cross <= most && cross * cross < w * w * length)
            return true;
    }
    return false;
}

template <class Point, class Number>
bool insidePolygon(std::span<const std::vector<Point>> figures, Fill fill, int x, int y) {
    int crossings = 0, turns = 0;
    for (const auto& figure : figures)
        for (std::size_t i = 0; i < figure.size(); ++i) {
            const Point &a = figure[i], &b = figure[(i + 1) % figure.size()];
            const Point &top = a.y < b.y ? a : b, &bottom = a.y < b.y ? b : a;
            if (!(top.y <= y && y < bottom.y)) continue;
            const Number dx = Number(bottom.x) - top.x, dy = Number(bottom.y) - top.y, down = Number(y) - top.y;
            bool left;
            if constexpr (std::is_same_v<Number, double>)
                left = top.x + down * dx / dy <= x;
            else
                left = down * dx <= (Number(x) - top.x) * dy;
            if (left) ++crossings, turns += a.y < b.y ? 1 : -1;
        }
    return fill == Fill::winding ? turns != 0 : crossings % 2 != 0;
}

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
    std::mt19937 generator{4711};
};

TEST(Surface, FastFormsFollowTheRules) {
    Random random;
    int marked = 0;
    for (int i = 0; i < 3000; ++i) {
        SCOPED_TRACE(i);
        const Points p = random.points(random(2, 8));
        const int width = random(2, 12);
        const Fill fill = random(0, 1) ? Fill::winding : Fill::alternate;
        const struct {
            Draw draw;
            Rule rule;
        } cases[] = {
            {line(p[0], p[1]), [&](int x, int y) { return onThinLine(p[0], p[1], x, y); }},
            {lines(width, p), [&](int x, int y) { return underWidePen(p, width, x, y); }},
            {polygon(p, fill),
             [&](int x, int y) { return insidePolygon<POINT, __int128>(std::span(&p, 1), fill, x, y); }},
        };
        for (const auto& c : cases) {
            const Sheet fast = drawn(40, 30, c.draw);
            ASSERT_TRUE(picture::same(fast, painted(40, 30, c.rule))) << &c - cases;
            marked += picture::painted(fast) > 0;
        }
    }
    EXPECT_GT(marked, 5000);
}
}  // namespace
