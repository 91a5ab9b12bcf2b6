// A drawing of a million lines and a hundred thousand characters, from its building to a user who moves about in it.
#include <benchmark/benchmark.h>

#include <cmath>
#include <random>

#include "inc/GraphUnitOpt.h"
#include "inc/KyDisplay.h"
#include "inc/KyViewData.h"
#include "inc/SpaceDataForGet.h"
#include "tests/Host.h"

namespace {
constexpr int kWidth = 1920, kHeight = 1080, kLines = 1'000'000, kTexts = 10'000;
const CString kText = L"Ky-kernel1";  // ten characters

struct Drawing {
    Drawing() {
        Ky::InitKernel(new host::Kernel);
        document.GetView()->Create({0, 0, kWidth + 2, kHeight + 2}, &frame, 1);
        display = document.DispalyTable()->CreateRecord(document.GetView());
        document.DispalyTable()->SetCurDisplayData(display);
        property.color = Ky::stuPixel(0xFF8000);
        look.graphProperty = &property;
        look.unitFlags = 0x20000;
    }
    static Drawing& one() {
        static Drawing& drawing = *new Drawing;
        return drawing;
    }
    int below(int n) { return static_cast<int>(random() % static_cast<unsigned>(n)); }
    KtGePoint2d anywhere() { return {double(below(kWidth)), double(below(kHeight))}; }

    // Each figure is an entity.
    template <class Figure>
    void build(int n, Figure figure) {
        GraphUnitOpt builder(display, true);
        for (int i = 0; i < n; ++i) {
            builder.ReInitOpt(++entity);
            builder.SetDisplayParam(&look);
            figure(builder);
        }
    }
    void buildLines() {
        build(kLines, [this](GraphUnitOpt& builder) {
            const KtGePoint2d from = anywhere();
            builder.Line(from, from + KtGeVector2d(below(60) - 30, below(60) - 30));
        });
    }
    void buildStrokeTexts() {
        build(kTexts, [this](GraphUnitOpt& builder) {
            builder.ShxText(anywhere(), kText, GraphUnitOpt::kTextLeft, GraphUnitOpt::kTextBase, 0, 0, 6, 0, 1, 0,
                            false, false, false, nullptr);
        });
    }
    void buildLetters() {
        build(kTexts, [this](GraphUnitOpt& builder) {
            builder.TrueTypeText(anywhere(), kText, GraphUnitOpt::kTextLeft, GraphUnitOpt::kTextBase, L"DejaVu Sans",
                                 false, 0, 0, 0, 6, 0, 1, false, false, false, nullptr);
        });
    }

    host::Frame frame;
    host::Document document{"load"};
    void* display;
    Ky::stuLineGraphProperty property;
    Ky::stuDisplayParam look;
    std::mt19937 random{1};
    std::int64_t entity = 0;
};

void build(benchmark::State& state, void (Drawing::*figures)(), int count) {
    Drawing& drawing = Drawing::one();
    for (auto _ : state) {
        state.PauseTiming();
        KyDisplay::ReSetSpaceData(drawing.display);
        state.ResumeTiming();
        (drawing.*figures)();
    }
    state.SetItemsProcessed(state.iterations() * count);
}

// What the user does at one moment, and the paint that follows.
void input(benchmark::State& state, void (*act)(Drawing&, KyViewData&)) {
    Drawing& drawing = Drawing::one();
    KyViewData& view = *KyDisplay::ViewData(drawing.display);
    KyDisplay::ReSetSpaceData(drawing.display);
    drawing.buildLines();
    drawing.buildLetters();
    const auto paint = [&] { KyDisplay::UpdateDisplay(&drawing.document, drawing.display); };
    paint();
    const auto before = platform::test::live(platform::Resource::pool);
    for (auto _ : state) {
        act(drawing, view);
        paint();
    }
    state.counters["bytes more"] = double(platform::test::live(platform::Resource::pool) - before);
    view.ZoomW(0, 0, kWidth, kHeight);
}
void pick(Drawing& drawing, KyViewData&) {
    const KtGePoint2d at = drawing.anywhere();
    delete KyDisplay::GetDataFromPoint(at.x, at.y, drawing.display, 0);
}
void selectWindow(Drawing& drawing, KyViewData&) {
    const KtGePoint2d a = drawing.anywhere(), b = a + KtGeVector2d(drawing.below(200), drawing.below(200));
    delete KyDisplay::GetFastSelectData(a.x, a.y, b.x, b.y, drawing.display, SpaceData::kCross, false);
}
void zoomIn(Drawing& drawing, KyViewData& view) {
    const KtGePoint2d at = drawing.anywhere();
    view.ZoomW(at.x, at.y, at.x + kWidth / 4.0, at.y + kHeight / 4.0);
}
void zoomAll(Drawing&, KyViewData& view) { view.ZoomW(0, 0, kWidth, kHeight); }

BENCHMARK_CAPTURE(build, lines, &Drawing::buildLines, kLines)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(build, strokeText, &Drawing::buildStrokeTexts, 10 * kTexts)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(build, letters, &Drawing::buildLetters, 10 * kTexts)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(input, pick, pick)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(input, window, selectWindow)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(input, zoomIn, zoomIn)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(input, zoomAll, zoomAll)->Unit(benchmark::kMillisecond);
}  // namespace
