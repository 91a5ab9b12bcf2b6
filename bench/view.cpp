// Vertices converted from logic coordinates to pixels: every one of a drawing passes here.
#include <benchmark/benchmark.h>

#include <random>

#include "inc/KyViewData.h"

namespace {

struct Points {
    std::vector<unsigned> x, y;
    Points() {
        std::mt19937 random(1);
        for (int i = 0; i < 1000; ++i) {
            x.push_back(random() % KyViewData::c_uiLlong);
            y.push_back(random() % KyViewData::c_uiLlong);
        }
    }
};

template <class Convert>
void convert(benchmark::State& state, Convert convert) {
    const Points points;
    const KyViewData view(nullptr, 1920, 1080);
    for (auto _ : state)
        for (std::size_t i = 0; i < points.x.size(); ++i)
            benchmark::DoNotOptimize(convert(view, static_cast<int>(points.x[i]), static_cast<int>(points.y[i])));
    state.SetItemsProcessed(state.iterations() * static_cast<std::int64_t>(points.x.size()));
}

void anyAngle(benchmark::State& state) {
    convert(state, [](const KyViewData& v, int x, int y) { return v.Display_LxToVVx(x, y) + v.Display_LyToVVy(x, y); });
}
void oneAxis(benchmark::State& state) {
    convert(state, [](const KyViewData& v, int x, int y) {
        return v.Display_LxToVVxOnRotation(x) + v.Display_LyToVVyOnRotation(y);
    });
}
void fromDoubles(benchmark::State& state) {
    convert(state, [](const KyViewData& v, double x, double y) {
        return v.Display_LxToVVxDouble(x, y) + v.Display_LyToVVyDouble(x, y);
    });
}
BENCHMARK(anyAngle);
BENCHMARK(oneAxis);
BENCHMARK(fromDoubles);

}  // namespace
