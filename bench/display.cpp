// Paints of a view with a million lines, beside a copy of its picture and the same lines drawn by cairo.
#include <cstring>

#include "bench/common/CairoPicture.h"
#include "bench/common/Measure.h"
#include "bench/common/View.h"

namespace {
using namespace bench;

struct Here : View {
    Here() { build(millionLines(), line); }
    void giveDrawOrders() {  // to each its own
        clear();
        build(millionLines(), [this](GraphUnitOpt& builder, const Line& l) {
            ++look.drawOrder;
            line(builder, l);
        });
    }
};
struct Memcpy {
    static constexpr const char* kName = "memcpy of the picture";
    std::vector<DWORD> from = std::vector<DWORD>(kWidth * kHeight, 1), to = from;
    void paint() { std::memcpy(to.data(), from.data(), to.size() * sizeof(DWORD)); }
};
struct Cairo : CairoPicture {
    void giveDrawOrders() {}  // they are drawn as they come
    void redraw() {
        for (const Line& l : millionLines()) line(l.from, l.to);
    }
};
}  // namespace

void bench::benchmarks() {
    compare<Here, Memcpy>("A paint when nothing has changed", []<class Drawing>(State& state) {
        Drawing& drawing = kept<Drawing>();
        drawing.paint();
        for (auto _ : state) {
            drawing.paint();
            benchmark::ClobberMemory();
        }
    });
    for (const bool isSmooth : {false, true})
        measure(isSmooth ? "The same, smoothed" : "A pan by 16 pixels over a million lines", [isSmooth](State& state) {
            Here& drawing = kept<Here>();
            drawing.data().SetHightQualityDraw(isSmooth);
            drawing.redraw();
            int by = 16;
            for (auto _ : state) {
                drawing.pan(by);
                by = -by;
            }
            drawing.data().SetHightQualityDraw(false);
        });
    compare<Here, Cairo>("A redraw of a million lines of 2 to 60 pixels", []<class Drawing>(State& state) {
        Drawing& drawing = kept<Drawing>();
        for (auto _ : state) drawing.redraw();
        answer(state, painted(drawing.picture()));
    });
    compare<Here, Cairo>("The same, each with its own draw order", []<class Drawing>(State& state) {
        Drawing& drawing = kept<Drawing>();
        drawing.giveDrawOrders();
        for (auto _ : state) drawing.redraw();
        answer(state, painted(drawing.picture()));
    });
}
