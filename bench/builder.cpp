// Drawings built into the index of a view, beside the filing of the same lines alone.
#include "bench/common/Measure.h"
#include "bench/common/View.h"

namespace {
using namespace bench;

// `count` units, where each figure makes `each` of them.
template <class Figure>
void built(const std::string& what, int count, std::vector<double> pattern, Figure figure, int each = 1) {
    // Copies everything it needs, since the library runs it after built has returned.
    measure(what, [=](State& state) {
        View& view = kept<View>();
        // The view is shared by all the benchmarks here, so each run sets the pattern and its
        // length anew, an empty one too.
        view.look.dashPattern = pattern;
        view.look.patternLength = 0;
        for (const double length : pattern) view.look.patternLength += std::fabs(length);
        // Copied before the timed loop. count may be at most 1,000,000, the number of lines there
        // are.
        const std::vector<Line> places(millionLines().begin(), millionLines().begin() + count);
        for (auto _ : state) {
            view.build(places, figure);
            state.PauseTiming();
            view.clear();
            state.ResumeTiming();
        }
        // With 10,000 texts and each = 10, an iteration counts as 100,000 characters.
        state.SetItemsProcessed(state.iterations() * count * each);
    });
}

// Has the signature of a figure, so built can time it in place of line. It skips the builder's
// Line and goes straight to the index: make the unit, give it its property, add it.
void file(GraphUnitOpt& builder, const Line& line) {
    static const std::deque<std::int64_t> none;
    SpaceData& index = *KyDisplay::TraitsSearchSpace(builder.DisplayHandle());
    const KyViewData& view = *builder.GetViewData();
    SpaceData::stuGraphUnit* unit;
    // Until this succeeds, unit holds nothing that the calls below could use.
    if (!index.BulidGraphUnit(false, &none, 0, 0, unit, view.DxToLxDouble(line.from.x), view.DyToLyDouble(line.from.y),
                              view.DxToLxDouble(line.to.x), view.DyToLyDouble(line.to.y), 1, true, nullptr, true,
                              0x10000))
        return;
    SpaceData::BulidLine(unit, builder.GetDisplayParam()->graphProperty);
    index.AddGraphUnit(unit);
}
void circle(GraphUnitOpt& builder, const Line& line) {
    // The line's start is the centre and its length the radius.
    builder.circle({line.from.x, line.from.y, 0}, (line.to - line.from).length());
}
void strokeText(GraphUnitOpt& builder, const Line& line) {
    builder.ShxText(line.from, L"Bore 12 H7", GraphUnitOpt::kTextLeft, GraphUnitOpt::kTextBase, 0, 0, 6,
                    (line.to - line.from).angle(), 1, 0, false, false, false, nullptr);
}
}  // namespace

void bench::benchmarks() {
    const std::vector<double> dashes{6, -3, 1, -3};
    built("Lines built", 1'000'000, {}, line);
    built("Lines put into the index without the builder", 1'000'000, {}, file);
    built("Lines with a line type built", 100'000, dashes, line);
    built("Circles built", 100'000, {}, circle);
    built("Circles with a line type built", 100'000, dashes, circle);
    built("Characters of stroke text built", 10'000, {}, strokeText, 10);
    built("Characters of TrueType text built", 10'000, {}, trueTypeText, 10);
    measure("A million lines and 100,000 characters built", [](State& state) {
        View& view = kept<View>();
        // The benchmarks with a line type leave their dashes in this same view.
        view.look.dashPattern.clear();
        for (auto _ : state) {
            buildLargeDrawing(view);
            state.PauseTiming();
            view.clear();
            state.ResumeTiming();
        }
    });
}
