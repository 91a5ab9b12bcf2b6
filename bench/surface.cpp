// Lines, areas and transfers of platform/surface.h, each beside the same done with cairo on the same kind of pixels.
#include "platform/surface.h"

#include <benchmark/benchmark.h>
#include <cairo.h>

#include <cmath>
#include <cstring>
#include <random>

namespace {
using namespace platform;
using Points = std::vector<POINT>;

constexpr int kWidth = 1920, kHeight = 1080;

// The surface points into the vector beside it, so the pixels must be declared first, and a copied
// sheet would still draw on the pixels of the one it came from. Rows follow without gaps, which
// makes the stride equal to the width.
struct Sheet {
    std::vector<DWORD> pixels = std::vector<DWORD>(kWidth * kHeight);
    Surface surface{pixels.data(), kWidth, kWidth, kHeight};
};

// The base is built first, so the pixels exist when cairo is given them, and the context follows
// the surface it draws on.
struct Cairo : Sheet {
    cairo_surface_t* target = cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(pixels.data()),
                                                                  CAIRO_FORMAT_RGB24, kWidth, kHeight, kWidth * 4);
    cairo_t* context = cairo_create(target);
    Cairo() {
        // Without smoothing and with the source operator, pixels are replaced and not blended, as
        // a plain copy or fill does. The colour corresponds to the 0xFF8000 used on the other
        // side.
        cairo_set_antialias(context, CAIRO_ANTIALIAS_NONE);
        cairo_set_source_rgb(context, 1, 0.5, 0);
        cairo_set_operator(context, CAIRO_OPERATOR_SOURCE);
        cairo_set_line_cap(context, CAIRO_LINE_CAP_ROUND);
        cairo_set_line_join(context, CAIRO_LINE_JOIN_ROUND);
    }
    ~Cairo() {
        cairo_destroy(context);
        cairo_surface_destroy(target);
    }
    // Only adds to the path, its first point acting as a move. The caller must stroke or fill,
    // which also clears the path for the next shape.
    void path(const Points& points) const {
        for (const POINT& p : points) cairo_line_to(context, p.x, p.y);
    }
};

// Shapes of one size all over the sheet, the same for both.
template <class Shape>
std::vector<Points> scattered(int size, Shape shape) {
    std::mt19937 random(1);
    std::vector<Points> out(1000);
    for (Points& points : out) {
        // The position keeps a distance of size from each edge: for 300, x runs from 300 to 1619
        // and y from 300 to 779. Size must stay below 540, where the range for y would become
        // empty.
        const int x = size + random() % (kWidth - 2 * size), y = size + random() % (kHeight - 2 * size);
        // The generator is passed on by reference, so a shape may draw further numbers from the
        // same sequence.
        points = shape(x, y, size, random);
    }
    return out;
}
std::vector<Points> segments(int size) {
    return scattered(size, [](int x, int y, int size, auto& random) {
        // A whole number of degrees turned into radians: 90 gives about 1.57.
        const double angle = random() % 360 * 0.01745;
        return Points{{x, y}, {x + int(size * std::cos(angle)), y + int(size * std::sin(angle))}};
    });
}
std::vector<Points> octagons(int size) {
    return scattered(size, [](int x, int y, int size, auto&) {
        Points points;
        // Eight corners, from 0.2 to about 5.7 radians. The radius is half the size in whole
        // numbers, so the shape is about size pixels across.
        for (double angle = 0.2; angle < 6.2; angle += 0.785)
            points.push_back({x + int(size / 2 * std::cos(angle)), y + int(size / 2 * std::sin(angle))});
        return points;
    });
}

template <class Draw>
void run(benchmark::State& state, const std::vector<Points>& shapes, Draw draw) {
    std::size_t i = 0;
    // One shape for each iteration, starting over after the last, so the time reported is that of
    // a single shape. The list must not be empty.
    for (auto _ : state) draw(shapes[i++ % shapes.size()]);
}

void thinLine(benchmark::State& state) {
    // The constant sheet can still be drawn on: const covers the surface's pointer, not the pixels
    // behind it.
    const Sheet sheet;
    run(state, segments(state.range(0)),
        [&](const Points& p) { drawLine(sheet.surface, nullptr, p[0], p[1], {0xFF8000}); });
}
void thinLineCairo(benchmark::State& state) {
    const Cairo cairo;
    cairo_set_line_width(cairo.context, 1);
    run(state, segments(state.range(0)), [&](const Points& p) { cairo.path(p), cairo_stroke(cairo.context); });
}
BENCHMARK(thinLine)->Arg(4)->Arg(100);
BENCHMARK(thinLineCairo)->Arg(4)->Arg(100);

void wideLine(benchmark::State& state) {
    const Sheet sheet;
    run(state, segments(state.range(0)), [&](const Points& p) { drawLines(sheet.surface, nullptr, p, 5, {0xFF8000}); });
}
void wideLineCairo(benchmark::State& state) {
    const Cairo cairo;
    cairo_set_line_width(cairo.context, 5);
    run(state, segments(state.range(0)), [&](const Points& p) { cairo.path(p), cairo_stroke(cairo.context); });
}
BENCHMARK(wideLine)->Arg(10)->Arg(100);
BENCHMARK(wideLineCairo)->Arg(10)->Arg(100);

void octagon(benchmark::State& state) {
    const Sheet sheet;
    // The octagons are convex, so the alternate rule and cairo's default winding rule fill the
    // same area.
    run(state, octagons(state.range(0)),
        [&](const Points& p) { fillPolygon(sheet.surface, nullptr, p, Fill::alternate, {0xFF8000}); });
}
void octagonCairo(benchmark::State& state) {
    const Cairo cairo;
    run(state, octagons(state.range(0)), [&](const Points& p) { cairo.path(p), cairo_fill(cairo.context); });
}
BENCHMARK(octagon)->Arg(10)->Arg(50)->Arg(300);
BENCHMARK(octagonCairo)->Arg(10)->Arg(50)->Arg(300);

void transfer(benchmark::State& state) {
    const Sheet from, to;
    // The first argument of the benchmark is the width, the second the height.
    for (auto _ : state) copyPixels(to.surface, nullptr, 0, 0, state.range(0), state.range(1), from.surface, 0, 0);
}
void transferMemcpy(benchmark::State& state) {
    const Sheet from;
    Sheet to;
    for (auto _ : state)
        for (int y = 0; y < state.range(1); ++y)
            std::memcpy(to.surface.row(y), from.surface.row(y), state.range(0) * 4);
}
void transferCairo(benchmark::State& state) {
    const Cairo from, to;
    // The source stays the same for all copies, so it is set once, outside the timed loop, in
    // place of the constructor's colour. The source operator set there makes the fill a plain
    // copy.
    cairo_set_source_surface(to.context, from.target, 0, 0);
    for (auto _ : state) {
        cairo_rectangle(to.context, 0, 0, state.range(0), state.range(1));
        cairo_fill(to.context);
    }
}
BENCHMARK(transfer)->Args({kWidth, kHeight})->Args({300, 200});
BENCHMARK(transferMemcpy)->Args({kWidth, kHeight})->Args({300, 200});
BENCHMARK(transferCairo)->Args({kWidth, kHeight})->Args({300, 200});
}  // namespace
