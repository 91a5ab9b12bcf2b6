// A host's document with one view, of which a program has one. At first it has 1920 × 1080 pixels, which are the
// document's units too.
#pragma once
#include <benchmark/benchmark.h>

#include "bench/common/Figures.h"
#include "inc/GraphUnitOpt.h"
#include "inc/KyDisplay.h"
#include "inc/KyViewData.h"
#include "tests/Host.h"

namespace bench {
struct View {
    View() {
        Ky::InitKernel(new host::Kernel);
        document.GetView()->Create({0, 0, kWidth + 2, kHeight + 2}, &frame, 1);
        display = document.DispalyTable()->CreateRecord(document.GetView());
        document.DispalyTable()->SetCurDisplayData(display);
        white.color = Ky::stuPixel(0xFFFFFF);
        look.graphProperty = &white;
        look.unitFlags = SpaceData::kUnderneath;  // so that they could be selected
    }
    KyViewData& data() { return *KyDisplay::ViewData(display); }
    void paint() { KyDisplay::UpdateDisplay(&document, display); }
    void redraw() {
        KyDisplay::InvalidateAllBufer(display);
        paint();
    }
    // The view still shows the document's first 1920 units across its width.
    void resize(int width, int height) {
        document.GetView()->MoveWindow({0, 0, width + 2, height + 2});
        data().SetViewSize(width, height, false);
        data().ZoomW(0, 0, kWidth, kWidth * (height - 1.0) / width);  // from the middle of the lowest row
    }
    void setForm(bool isSmooth, bool hasWidths) {
        data().SetHightQualityDraw(isSmooth);
        KyDisplay::SetIsShowWidth(display, hasWidths);
    }
    // In turns to one side and back.
    void measurePans(benchmark::State& state) {
        redraw();
        auto pan = [this, by = 16]() mutable {
            unsigned status = 0;
            data().OffsetLogicBase(by, 0, status, false);
            KyDisplay::InvalidateMoveView(by, 0, display);
            paint();
            by = -by;
        };
        pan();  // the first after a new size also gets its memory
        for (auto _ : state) pan();
    }
    platform::Surface picture() { return platform::test::picture(document.GetView()->m_hWnd); }
    void clear() { KyDisplay::ReSetSpaceData(display); }

    // An entity at each place.
    template <class Place = Line, class Figure>
    void build(const std::vector<Place>& places, Figure figure) {
        GraphUnitOpt builder(display, true);
        std::int64_t entity = 0;
        for (const Place& place : places) {
            builder.ReInitOpt(++entity);
            builder.SetDisplayParam(&look);
            figure(builder, place);
        }
    }

    host::Frame frame;
    host::Document document{"view"};
    void* display;
    Ky::stuLineGraphProperty white;
    Ky::stuDisplayParam look;
};

// Up to the view's border and beyond, so that a pan uncovers as many as it hides.
inline const std::vector<Line>& millionLines() {
    static const std::vector<Line> all = lines(1'000'000, 2, 60, 60);
    return all;
}
inline void line(GraphUnitOpt& builder, const Line& l) { builder.Line(l.from, l.to); }
// Ten characters along a line.
inline void trueTypeText(GraphUnitOpt& builder, const Line& l) {
    builder.TrueTypeText(l.from, L"Bore 12 H7", GraphUnitOpt::kTextLeft, GraphUnitOpt::kTextBase, L"DejaVu Sans", false,
                         0, 0, 0, 6, (l.to - l.from).angle(), 1, false, false, false, nullptr);
}

// A million lines and 100,000 characters.
inline void buildLargeDrawing(View& view) {
    view.build(millionLines(), line);
    view.build({millionLines().begin(), millionLines().begin() + 10'000}, trueTypeText);
}
}  // namespace bench
