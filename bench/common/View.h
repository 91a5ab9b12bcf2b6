// A host's document with one view of 1920 × 1080 pixels, which are the document's units too. A program has one.
#pragma once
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
    void pan(int by) {
        unsigned status = 0;
        data().OffsetLogicBase(by, by, status, false);
        KyDisplay::InvalidateMoveView(by, -by, display);
        paint();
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

inline const std::vector<Line>& millionLines() {
    static const std::vector<Line> all = lines(1'000'000, 2, 60);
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
