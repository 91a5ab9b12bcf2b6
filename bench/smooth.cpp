// Smoothed lines of 3 to 5 pixels and polygons of 10, as the anti-aliased target draws them, beside cairo itself. The
// mean brightness of the picture tells that equal work was done.
#include <benchmark/benchmark.h>
#include <cairo.h>

#include <random>

#include "platform/context.h"
#include "platform/vector.h"

namespace {
constexpr int kSize = 512;
constexpr std::size_t kCount = 1000;

struct Line {
    int x1, y1, x2, y2;
};
std::vector<Line> lines() {
    std::mt19937 random(1);
    const auto between = [&](int low, int high) { return std::uniform_int_distribution<>(low, high)(random); };
    std::vector<Line> result;
    while (result.size() < kCount) {
        // Starts keep 10 pixels from the edges and ends lie at most 5 away in each direction, so
        // lines and the polygons around their starts stay within the picture.
        const int x = between(10, kSize - 10), y = between(10, kSize - 10), dx = between(-5, 5), dy = between(-5, 5);
        // Comparing squares keeps lengths from 3 to 5 without a root: (3, 4) gives 25 and is
        // taken, (1, 2) gives 5 and (5, 1) gives 26, and both are drawn again. The loop runs until
        // kCount lines are found.
        if (const int square = dx * dx + dy * dy; square >= 9 && square <= 25) result.push_back({x, y, x + dx, y + dy});
    }
    return result;
}
// A diamond 10 pixels wide and high around the line's start; the line's end plays no part.
std::vector<Gdiplus::PointF> corners(const Line& l) {
    const float x = static_cast<float>(l.x1), y = static_cast<float>(l.y1);
    return {{x, y - 5}, {x + 5, y}, {x, y + 5}, {x - 5, y}};
}

struct Target {
    // The bitmap is selected before anyone asks for the surface, which is then that of the bitmap.
    Target() {
        dc.CreateCompatibleDC(nullptr);
        bitmap.CreateCompatibleBitmap(&dc, kSize, kSize);
        dc.SelectObject(&bitmap);
    }
    const platform::Surface& surface() { return dc.GetSafeHdc()->surface(); }
    void report(benchmark::State& state) {
        double sum = 0;
        for (int y = 0; y < kSize; ++y)
            for (int x = 0; x < kSize; ++x) sum += surface().row(y)[x] & 0xFF;
        state.counters["brightness"] = sum / kSize / kSize;
        state.SetItemsProcessed(state.iterations() * static_cast<std::int64_t>(kCount));
    }
    // Declared before the context, so that it is destroyed after it.
    CBitmap bitmap;
    CDC dc;
};

template <class Draw>
void withLayer(benchmark::State& state, Draw draw) {
    Target target;
    Gdiplus::Graphics graphics(target.dc.GetSafeHdc());
    graphics.SetSmoothingMode(Gdiplus::SmoothingModeOn);
    const auto all = lines();
    for (auto _ : state)
        for (const Line& l : all) draw(graphics, l);
    target.report(state);
}
template <class Draw>
void withCairo(benchmark::State& state, Draw draw) {
    Target target;
    const platform::Surface& s = target.surface();
    // Cairo draws straight into the target's own pixels, so report reads both contestants in the
    // same way. The stride is counted in pixels here and in bytes by cairo, hence the factor of 4.
    cairo_surface_t* surface = cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(s.top),
                                                                   CAIRO_FORMAT_RGB24, s.width, s.height, s.stride * 4);
    cairo_t* cairo = cairo_create(surface);
    // Cairo puts pixel centres at halves; the shift makes whole coordinates hit them.
    cairo_translate(cairo, 0.5, 0.5);
    cairo_set_line_width(cairo, 1);
    const auto all = lines();
    for (auto _ : state)
        for (const Line& l : all) {
            // Set for each shape, as the layer's functions make a pen or brush for each.
            cairo_set_source_rgb(cairo, 1, 1, 1);
            draw(cairo, l);
        }
    // The context goes first, as it holds a reference to the surface. Destroying the surface then
    // finishes cairo's work on the pixels before report reads them; the memory itself stays with
    // the target.
    cairo_destroy(cairo);
    cairo_surface_destroy(surface);
    target.report(state);
}

void lineOfLayer(benchmark::State& state) {
    withLayer(state, [](Gdiplus::Graphics& graphics, const Line& l) {
        const Gdiplus::Pen pen(0xFFFFFFFF, 1);
        graphics.DrawLine(&pen, l.x1, l.y1, l.x2, l.y2);
    });
}
void lineOfCairo(benchmark::State& state) {
    withCairo(state, [](cairo_t* cairo, const Line& l) {
        cairo_move_to(cairo, l.x1, l.y1);
        cairo_line_to(cairo, l.x2, l.y2);
        cairo_stroke(cairo);
    });
}
void polygonOfLayer(benchmark::State& state) {
    withLayer(state, [](Gdiplus::Graphics& graphics, const Line& l) {
        const Gdiplus::SolidBrush brush(0xFFFFFFFF);
        const auto points = corners(l);
        graphics.FillPolygon(&brush, points.data(), 4, Gdiplus::FillModeAlternate);
    });
}
void polygonOfCairo(benchmark::State& state) {
    withCairo(state, [](cairo_t* cairo, const Line& l) {
        // With no current point the first cairo_line_to acts as a move. The fill closes the shape
        // and clears the path, so the next polygon starts afresh.
        for (const auto& p : corners(l)) cairo_line_to(cairo, p.X, p.Y);
        cairo_fill(cairo);
    });
}
BENCHMARK(lineOfLayer);
BENCHMARK(lineOfCairo);
BENCHMARK(polygonOfLayer);
BENCHMARK(polygonOfCairo);
}  // namespace
