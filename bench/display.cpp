// Paints of a view of 1920 x 1080 pixels with a million lines, beside a copy of its picture and the same lines drawn by
// cairo.
#include <benchmark/benchmark.h>
#include <cairo.h>

#include <cmath>
#include <cstring>
#include <random>

#include "inc/GraphUnitOpt.h"
#include "inc/KyDisplay.h"
#include "inc/KyDisplayDC.h"
#include "inc/KyViewData.h"
#include "tests/Host.h"

namespace {
constexpr int kWidth = 1920, kHeight = 1080, kLines = 1'000'000;

struct Line {
    double x1, y1, x2, y2;  // in pixels, which are the document's units too
};
const std::vector<Line>& lines() {
    static const std::vector<Line> all = [] {
        std::mt19937 random(1);
        std::vector<Line> out;
        for (int i = 0; i < kLines; ++i) {
            const double x = random() % kWidth, y = random() % kHeight;
            const double length = 2 + random() % 59, angle = random() % 6283 / 1000.0;
            out.push_back({x, y, x + length * std::cos(angle), y + length * std::sin(angle)});
        }
        return out;
    }();
    return all;
}

struct View {
    host::Frame frame;
    host::Document document{"view"};
    void* display;
    Ky::stuLineGraphProperty property;

    View() {
        Ky::InitKernel(new host::Kernel);
        document.GetView()->Create({0, 0, kWidth + 2, kHeight + 2}, &frame, 1);
        display = document.DispalyTable()->CreateRecord(document.GetView());
        document.DispalyTable()->SetCurDisplayData(display);
        property.color = Ky::stuPixel(0xFF8000);
        Ky::stuDisplayParam look;
        look.graphProperty = &property;
        look.unitFlags = 0x10000;  // so that they could be selected
        GraphUnitOpt builder(display, true);
        for (const Line& l : lines()) {
            builder.ReInitOpt(1);
            builder.SetDisplayParam(&look);
            builder.Line(KtGePoint2d(l.x1, l.y1), KtGePoint2d(l.x2, l.y2));
        }
    }
    void paint() { KyDisplay::UpdateDisplay(&document, display); }
    static View& one() {
        static View& view = *new View;
        return view;
    }
};

void pictureCopied(benchmark::State& state) {
    std::vector<DWORD> from(kWidth * kHeight, 1), to(kWidth * kHeight);
    for (auto _ : state) {
        std::memcpy(to.data(), from.data(), to.size() * sizeof(DWORD));
        benchmark::ClobberMemory();
    }
}
void paintOfValidLayers(benchmark::State& state) {
    View& view = View::one();
    view.paint();
    for (auto _ : state) view.paint();
}
void redraw(benchmark::State& state) {
    View& view = View::one();
    for (auto _ : state) {
        KyDisplay::InvalidateAllBufer(view.display);
        view.paint();
    }
}
void pan(benchmark::State& state) {
    View& view = View::one();
    view.paint();
    int by = 16;
    for (auto _ : state) {
        unsigned status = 0;
        KyDisplay::ViewData(view.display)->OffsetLogicBase(by, by, status, false);
        KyDisplay::InvalidateMoveView(by, -by, view.display);
        view.paint();
        by = -by;
    }
}
void linesByCairo(benchmark::State& state) {
    std::vector<DWORD> pixels(kWidth * kHeight);
    cairo_surface_t* const target = cairo_image_surface_create_for_data(
        reinterpret_cast<unsigned char*>(pixels.data()), CAIRO_FORMAT_RGB24, kWidth, kHeight, kWidth * 4);
    cairo_t* const context = cairo_create(target);
    cairo_set_antialias(context, CAIRO_ANTIALIAS_NONE);
    cairo_set_source_rgb(context, 1, 0.5, 0);
    cairo_set_operator(context, CAIRO_OPERATOR_SOURCE);
    cairo_set_line_width(context, 1);
    for (auto _ : state)
        for (const Line& l : lines()) {
            cairo_move_to(context, l.x1, l.y1);
            cairo_line_to(context, l.x2, l.y2);
            cairo_stroke(context);
        }
    cairo_destroy(context);
    cairo_surface_destroy(target);
}

BENCHMARK(pictureCopied)->Unit(benchmark::kMillisecond);
BENCHMARK(paintOfValidLayers)->Unit(benchmark::kMillisecond);
BENCHMARK(pan)->Unit(benchmark::kMillisecond);
BENCHMARK(redraw)->Unit(benchmark::kMillisecond);
BENCHMARK(linesByCairo)->Unit(benchmark::kMillisecond);
}  // namespace
