// Vertices converted from logic coordinates to pixels: every one of a drawing passes here.
#include <random>

#include "bench/common/Measure.h"
#include "inc/KyViewData.h"

namespace {
using namespace bench;

// Builds the points and the view outside the timed loop, so only the conversions count. convert
// returns both results added, so that one value keeps both computed.
template <class Convert>
void conversions(const std::string& what, Convert convert) {
    measure(what, [=](State& state) {
        // The fixed seed yields the same 1000 points in each run, so timings can be compared.
        std::mt19937 random(1);
        std::vector<std::pair<int, int>> points(1000);
        for (auto& [x, y] : points) {
            // The remainder keeps coordinates within 0 to c_uiLlong - 1.
            x = static_cast<int>(random() % KyViewData::c_uiLlong);
            y = static_cast<int>(random() % KyViewData::c_uiLlong);
        }
        const KyViewData view(nullptr, 1920, 1080);
        for (auto _ : state)
            for (const auto& [x, y] : points) benchmark::DoNotOptimize(convert(view, x, y));
        // An item is one vertex: 10 iterations over 1000 points count as 10000.
        state.SetItemsProcessed(state.iterations() * static_cast<std::int64_t>(points.size()));
    });
}
}  // namespace

void bench::benchmarks() {
    conversions("Vertices converted to pixels", [](const KyViewData& view, int x, int y) {
        return view.Display_LxToVVx(x, y) + view.Display_LyToVVy(x, y);
    });
    conversions("Vertices converted to pixels, view not turned", [](const KyViewData& view, int x, int y) {
        return view.Display_LxToVVxOnRotation(x) + view.Display_LyToVVyOnRotation(y);
    });
    conversions("Vertices converted to pixels, from doubles", [](const KyViewData& view, double x, double y) {
        return view.Display_LxToVVxDouble(x, y) + view.Display_LyToVVyDouble(x, y);
    });
}
