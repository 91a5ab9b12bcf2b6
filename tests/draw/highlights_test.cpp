// Selected dashes: whatever the line type, and from far and near, they look selected, and none vanishes.
#include <functional>

#include "inc/GraphUnitDraw.h"
#include "inc/KyLineTypes.h"
#include "tests/display/View.h"
#include "tests/draw/Scene.h"

namespace {
using namespace scene;

// Draws dashes along one row of pixels and spells that row out as text. In the first case the dots
// at columns 1 and 4 show, 7 and 10 don't, 13 and 16 show again, and 19 and 22 don't.
TEST(HighlightedDashes, OfShortOnesTwoAreShownAndTwoAreNot) {
    using Ends = std::vector<double>;  // from column to column, two by two
    const Ends dots{1, 1, 4, 4, 7, 7, 10, 10, 13, 13, 16, 16, 19, 19, 22, 22};
    const struct {
        const char* row;  // a point is a gap
        // In the sixth case the dash from 0 to 3 covers four pixels and is drawn as two of colour
        // and two of gap. It also restarts the count, so both dots after it, at 5 and 8, are
        // shown.
        std::vector<Ends> runs;
        Kind kind = SpaceData::kDashedLine;
        bool isWide = false;
    } cases[] = {
        {" #  #        #  #       ", {dots}},
        {"##. ##.         ##. ##. ", {{0, 2, 4, 6, 8, 10, 12, 14, 16, 18, 20, 22}}},
        {" #  #        #          ", {{1, 1, 4, 4, 7, 7}, {10, 10, 13, 13}}},          // runs go on
        {" #  #        #          ", {{1, 1, 1.2, 1.2, 4, 4, 7, 7, 10, 10, 13, 13}}},  // two dots on a pixel
        {" #  #                   ", {{1, 1, 4, 4, 1, 1, 7, 7}}},                      // not shown, on one that is
        {"##.. #  #  ##.. #  #    ", {{0, 3, 5, 5, 8, 8, 11, 14, 16, 16, 19, 19}}},    // a longer one begins anew
        {"#######.##.########.##.#", {dots}, SpaceData::kDashedLine, true},
        {" #  #     .  #  #     . ", {dots}, SpaceData::kPatternFill},
        {"## ## ## ## ##          ", {{0, 1}, {3, 4}, {6, 7}, {9, 10}, {12, 13}}, SpaceData::kLines},
    };
    for (const auto& c : cases) {
        KyViewData view(nullptr, 24, 6);
        view.SetIsShowWidth(c.isWide);
        view.SetShowWidthScale(1);
        Scene scene(view);
        scene.property(0xFF0000, 3);
        std::vector<Line> runs;
        for (const Ends& ends : c.runs) {
            runs.emplace_back();
            // The half puts a point in the middle of its pixel. A height of 2.5 in a view 6 high,
            // measured from the bottom, is 3.5 from the top, hence row 3 below.
            for (const double x : ends) runs.back().push_back({x + 0.5, 2.5});
        }
        // The count begins anew with each unit, so a second one in the same place changes nothing.
        for (int unit = 0; unit < 2; ++unit)
            c.kind == SpaceData::kDashedLine ? scene.dashed(runs, {}) : scene.lines(c.kind, runs);
        Sheet sheet(view);
        const CRect all(0, 0, 24, 6);
        // Differs from both the dash colour and the 0 of a gap, so a pixel that was never drawn on
        // can be told from a painted gap.
        sheet.FillSolidRect(&all, 0x123456);
        GraphUnitDraw(scene.chains, view).VirtualDraw(&sheet);
        std::string row;
        for (int x = 0; x < 24; ++x) {
            const DWORD pixel = picture::pixel(sheet.surface(), x, 3);
            row += pixel == 0xFF0000 ? '#' : pixel == 0 ? '.' : ' ';
        }
        EXPECT_EQ(row, c.row) << &c - cases;
    }
}

// Compares the selected picture with the plain one for 6 patterns, 4 shapes and 15 zooms.
TEST(HighlightedDashes, AreSeenFromFarAndNear) {
    View window(160, 160);
    KyViewData& view = *KyDisplay::ViewData(window.display);
    Ky::stuLineGraphProperty property;
    property.color.value = 0xFFFFFF;
    Ky::stuDisplayParam look;
    look.graphProperty = &property;
    look.unitFlags = SpaceData::kOrdinary;
    GraphUnitOpt builder(window.display, true);
    const std::function<void()> forms[] = {
        [&] { builder.Line(KtGePoint2d(0, 0), KtGePoint2d(1200, 700)); },
        [&] {
            builder.Lines({{0, 0}, {1200, 300}, {1200, 1200}, {200, 900}}, false, true);
        },
        [&] {
            builder.circle({600, 0, 0}, 600);
        },
        [&] {
            std::vector<Ky::stuLineSeg> pieces;
            for (int y = 0; y < 600; ++y) KyT::CalcDashedLine(y / 3.0, y, 600, y, look.dashPattern, pieces, false);
            builder.PatternFill(0, 0, 600, 600, pieces);
        },
    };
    const std::vector<double> patterns[] = {{0, -3}, {1, -3}, {3, -1}, {0, -3, 0, -9}, {9, -3, 0, -3}, {20, -9}};
    for (const auto& pattern : patterns)
        for (const auto& add : forms) {
            look.dashPattern = pattern;
            look.patternLength = 0;
            // Gaps are negative, so lengths are added without their sign: {9, -3, 0, -3} gives 15,
            // where a plain sum would give 3.
            for (const double length : pattern) look.patternLength += std::fabs(length);
            builder.ReInitOpt(1);
            builder.SetDisplayParam(&look);
            add();
            std::vector<Unit*> units{nullptr, builder.GetLastGraphUnitData()};
            // Goes from 4 down to about 0.18 in steps of a fifth, so the window shows from 40 to
            // about 910 units across.
            for (double zoom = 4; zoom > 0.15; zoom *= 0.8) {
                double angle = 0;
                view.ZoomW(0, 0, 160 / zoom, 160 / zoom, &angle);
                Sheet plain(view), selected(view);
                GraphUnitDraw draw(units, view);
                // This call paints the unselected picture, whose pixel count is the divisor of the
                // share.
                draw.GetParam(&plain, false);
                draw.VirtualDraw(&selected);
                const double share = double(picture::painted(selected.surface())) / picture::painted(plain.surface());
                // Allows 0.30 to 0.74: near 0 the dashes would have vanished, near 1 they would
                // not look selected.
                EXPECT_NEAR(share, 0.52, 0.22) << &pattern - patterns << ", form " << &add - forms << ", zoom " << zoom;
            }
        }
}
}  // namespace
