// Drawings built into the index of a view of 1920 x 1080 pixels, beside the filing of the same lines alone.
#include <benchmark/benchmark.h>

#include <cmath>
#include <random>

#include "inc/GraphUnitOpt.h"
#include "inc/KyDisplay.h"
#include "inc/KyViewData.h"
#include "tests/Host.h"

namespace {
constexpr int kWidth = 1920, kHeight = 1080;

struct Place {
    KtGePoint2d at;
    KtGeVector2d along;  // 2 to 60 pixels
};
// Drawn once, on the first call, and from a fixed seed, so every benchmark here gets the same
// million places in the same order.
const std::vector<Place>& places() {
    static const std::vector<Place> all = [] {
        std::mt19937 random(1);
        std::vector<Place> out(1'000'000);
        for (Place& p : out) {
            // random() % 59 gives 0 to 58, hence lengths of 2 to 60; random() % 6283 / 1000.0
            // gives angles of 0 to 6.282, just short of a full turn.
            const double length = 2 + random() % 59, angle = random() % 6283 / 1000.0;
            p = {{double(random() % kWidth), double(random() % kHeight)},
                 {length * std::cos(angle), length * std::sin(angle)}};
        }
        return out;
    }();
    return all;
}

// look points at property in the same object, so a View must stay where it was made; build keeps
// it by reference and never copies it.
struct View {
    View() {
        Ky::InitKernel(new host::Kernel);
        display = KyDisplay::InitDisplay(nullptr);
        KyViewData& view = *KyDisplay::ViewData(display);
        view.SetViewSize(kWidth, kHeight, false);
        view.ZoomW(0, 0, kWidth, kHeight);
        look.graphProperty = &property;
        look.unitFlags = 0x10000;
    }
    Ky::stuLineGraphProperty property;
    Ky::stuDisplayParam look;
    void* display;
};

// Builds a unit at each of the first `count` places, an entity each.
template <class Build>
void build(benchmark::State& state, int count, std::vector<double> pattern, Build build) {
    // As build is a template, each benchmark's lambda gets a static view of its own. It lasts
    // through the repeated calls that the benchmark library makes to settle the number of
    // iterations.
    static View& view = *new View;
    view.look.dashPattern = std::move(pattern);
    view.look.patternLength = 0;
    // Negative lengths count by their size: {6, -3, 1, -3} gives 13, and no pattern gives 0.
    for (const double length : view.look.dashPattern) view.look.patternLength += std::fabs(length);
    for (auto _ : state) {
        GraphUnitOpt builder(view.display, true);
        for (int i = 0; i < count; ++i) {
            builder.ReInitOpt(i + 1);
            builder.SetDisplayParam(&view.look);
            build(builder, places()[i]);
        }
        // Emptying the index is not timed, and each iteration starts without the units of the one
        // before.
        state.PauseTiming();
        KyDisplay::ReSetSpaceData(view.display);
        state.ResumeTiming();
    }
    // Makes the library report entities per second beside the time for all of them.
    state.SetItemsProcessed(state.iterations() * count);
}

// Takes the steps by hand, with no call of the builder's Line: makes a unit from the two ends as
// the view converts them, gives it the line's property, then adds it to the index. The builder
// only supplies the handle, the view and the look.
void linesFiled(benchmark::State& state) {
    build(state, 1'000'000, {}, [](GraphUnitOpt& b, const Place& p) {
        static const std::deque<std::int64_t> none;
        SpaceData& index = *KyDisplay::TraitsSearchSpace(b.DisplayHandle());
        const KyViewData& view = *b.GetViewData();
        const KtGePoint2d to = p.at + p.along;
        SpaceData::stuGraphUnit* unit;
        // unit has no value until this call succeeds, so a failure must return before the two
        // calls below use it.
        if (!index.BulidGraphUnit(false, &none, 0, 0, unit, view.DxToLxDouble(p.at.x), view.DyToLyDouble(p.at.y),
                                  view.DxToLxDouble(to.x), view.DyToLyDouble(to.y), 1, true, nullptr, true, 0x10000))
            return;
        SpaceData::BulidLine(unit, b.GetDisplayParam()->graphProperty);
        index.AddGraphUnit(unit);
    });
}
void lines(benchmark::State& state) {
    build(state, 1'000'000, {}, [](GraphUnitOpt& b, const Place& p) { b.Line(p.at, p.at + p.along); });
}
void dashedLines(benchmark::State& state) {
    build(state, 100'000, {6, -3, 1, -3}, [](GraphUnitOpt& b, const Place& p) { b.Line(p.at, p.at + p.along); });
}
void circles(benchmark::State& state) {
    build(state, 100'000, {}, [](GraphUnitOpt& b, const Place& p) { b.circle({p.at.x, p.at.y, 0}, p.along.length()); });
}
void dashedCircles(benchmark::State& state) {
    build(state, 100'000, {6, -3, 1, -3}, [](GraphUnitOpt& b, const Place& p) {
        b.circle({p.at.x, p.at.y, 0}, p.along.length());
    });
}

// Texts of ten characters.
void strokeText(benchmark::State& state) {
    // The rate counts texts, not characters: 10,000 in an iteration, which are 100,000 characters.
    build(state, 10'000, {}, [](GraphUnitOpt& b, const Place& p) {
        b.ShxText(p.at, L"Bore 12 H7", GraphUnitOpt::kTextLeft, GraphUnitOpt::kTextBase, 0, 0, 12, p.along.angle(), 1,
                  0, false, false, false, nullptr);
    });
}
void trueTypeText(benchmark::State& state) {
    build(state, 10'000, {}, [](GraphUnitOpt& b, const Place& p) {
        b.TrueTypeText(p.at, L"Bore 12 H7", GraphUnitOpt::kTextLeft, GraphUnitOpt::kTextBase, L"DejaVu Sans", false, 0,
                       0, 0, 12, p.along.angle(), 1, false, false, false, nullptr);
    });
}

BENCHMARK(linesFiled)->Unit(benchmark::kMillisecond);
BENCHMARK(lines)->Unit(benchmark::kMillisecond);
BENCHMARK(dashedLines)->Unit(benchmark::kMillisecond);
BENCHMARK(circles)->Unit(benchmark::kMillisecond);
BENCHMARK(dashedCircles)->Unit(benchmark::kMillisecond);
BENCHMARK(strokeText)->Unit(benchmark::kMillisecond);
BENCHMARK(trueTypeText)->Unit(benchmark::kMillisecond);
}  // namespace
