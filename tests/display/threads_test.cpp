// What a host may do in two threads at once. Run by "./test threads", the thread sanitizer watches.
#include <thread>

#include "inc/GraphUnitDraw.h"
#include "tests/display/View.h"
#include "tests/draw/Scene.h"

namespace {
TEST(Threads, OneDrawsADisplayWhileAnotherOpensAndClosesOthers) {
    View view;
    for (int i = 0; i < 30; ++i) view.addLine(i, 0, 39 - i, 29);
    std::vector<SpaceData::stuGraphUnit*> lines;
    SpaceData::stuGraphUnit* highlighted;
    KyDisplay::GetDisplayDataAndVirtual(lines, highlighted, view.display);
    KyViewData ownView(*KyDisplay::ViewData(view.display));

    const std::jthread host([&](const std::stop_token& end) {
        while (!end.stop_requested()) {
            ownView.SetHightQualityDraw(!ownView.GetHightQualityDraw());
            scene::Sheet sheet(ownView);
            GraphUnitDraw(lines, ownView).GetParam(&sheet, false);
            EXPECT_GT(picture::painted(sheet.surface()), 30);
        }
    });
    Ky::stuLineGraphProperty white;
    Ky::stuDisplayParam look;
    look.graphProperty = &white;
    for (int i = 0; i < 1000; ++i) {
        void* const other = KyDisplay::InitDisplay(view.document->GetView());
        GraphUnitOpt builder(other, true);
        builder.ReInitOpt(1);
        builder.SetDisplayParam(&look);
        builder.Line({0, 0}, {10, 10});
        EXPECT_TRUE(builder.GetLastGraphUnitData());
        KyDisplay::Release(other);
    }
}

TEST(Threads, TwoDrawAtOnce) {
    const auto draw = [] {
        KyViewData view(nullptr, 100, 80);
        scene::Scene drawing(view);
        drawing.property(0xFFFFFF);
        for (int i = 0; i < 50; ++i) drawing.line({10.5 + i, 10.5}, {60.5, 60.5});
        scene::Sheet sheet(view);
        for (int i = 0; i < 2000; ++i) GraphUnitDraw(drawing.chains, view).GetParam(&sheet, false);
        EXPECT_GT(picture::painted(sheet.surface()), 50);
    };
    const std::jthread other(draw);
    draw();
}
}  // namespace
