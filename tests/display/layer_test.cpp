#include <gmock/gmock.h>

#include <functional>
#include <random>

#include "inc/KyCursorDrawManager.h"
#include "inc/KyDisplayDC.h"
#include "inc/SpaceDataForGet.h"
#include "kykernel/display/KyDisplayBufferControl.h"
#include "tests/display/View.h"

namespace {
constexpr DWORD red = 0xFF0000, green = 0x00FF00, white = 0xFFFFFF;

TEST(Layers, ShowTheUnitsUnderTheHighlightedOnes) {
    View view;
    view.addLine(5, 10, 30, 10, red);
    SpaceData::stuGraphUnit* const marked = view.addLine(10, 5, 10, 20, green);
    view.paint();
    EXPECT_EQ(view.pixel(5, 10), red);
    EXPECT_EQ(view.pixel(30, 10), red);
    EXPECT_EQ(view.pixel(31, 10), 0u);
    EXPECT_EQ(view.pixel(10, 15), green);

    KyDisplay::SetEntityDisplayDataVirtualFalg(marked, true);
    view.paint();
    EXPECT_EQ(view.pixel(10, 12), green) << "nothing paints before it is invalidated";
    KyDisplay::InvalidateAllBufer(view.display);
    view.paint();
    std::string column;
    for (int y = 5; y <= 20; ++y) column += view.pixel(10, y) == green ? '#' : '.';
    EXPECT_EQ(column, "##..##..##..##..");

    EXPECT_FALSE(KyDisplay::RemoveSpaceData(99, view.display));
    EXPECT_TRUE(KyDisplay::RemoveSpaceData(2, view.display));
    view.paint();
    EXPECT_EQ(view.pixel(10, 15), 0u);
    EXPECT_TRUE(KyDisplay::ReSetSpaceData(view.display));
    view.paint();
    EXPECT_EQ(picture::painted(view.window()), 0);
}
struct Open : KyDisplay {
    using KyDisplay::TraitsDisplayBufferControl;
};

TEST(Layers, FindTheHighlightedUnitsAgain) {
    View view;
    SpaceData::stuGraphUnit* const marked = view.addLine(5, 10, 30, 10, red);
    KyDisplay::SetEntityDisplayDataVirtualFalg(marked, true);
    view.paint();
    KyDisplayBufferControl& layers = *Open::TraitsDisplayBufferControl(view.display);
    layers.InvalidateBuffer(kVirtualLayer);
    view.paint();
    EXPECT_EQ(view.pixel(5, 10), red);
    EXPECT_EQ(layers.GetBuffer(3, false, view.display, nullptr), layers.GetBuffer(2, false, view.display, nullptr));

    KyDisplay::RemoveSpaceData(marked, view.display);
    layers.InvalidateBuffer(kVirtualLayer);
    EXPECT_EQ(layers.GetBuffer(kVirtualLayer, false, view.display, nullptr), nullptr);
    view.paint();
    EXPECT_EQ(picture::painted(view.window()), 0);
}

// ---- Pans

// A view of 100 x 100 pixels with an owner-drawn unit of 3 pixels, whose callback makes every redraw a slow one.
struct PanView : View {
    explicit PanView(double angle = 0, CPoint at = {50, 50}) : View(100, 100) {
        KyDisplay::ViewData(display)->ZoomW(0, 0, 100, 100, &angle);
        const auto draw = [](CDC*, int, int, int, int, int, int, int, DWORD, void* self) {
            ++static_cast<PanView*>(self)->drawn;
            platform::test::set_tick(GetTickCount() + static_cast<PanView*>(self)->takes);
            return true;
        };
        entity().OwnerDraw(this->at(at.x, at.y), this->at(at.x + 3, at.y - 3), this, draw, nullptr, false, false);
    }
    // As a host scrolls: the pixel at (x, y) goes to (x - dx, y - dy).
    void move(int dx, int dy) {
        unsigned status = 0;
        KyDisplay::ViewData(display)->OffsetLogicBase(dx, -dy, status, false);
        KyDisplay::InvalidateMoveView(dx, dy, display);
    }
    int drawn = 0;
    DWORD takes = 100;
};

// The lines of a drawing, except those that cross the view's border before or after the move.
void addLines(View& view, int dx, int dy, unsigned seed) {
    std::mt19937 random(seed);
    const auto crosses = [](POINT a, POINT b, int left, int top) {
        const auto isInside = [&](POINT p) { return p.x > left && p.x < left + 99 && p.y > top && p.y < top + 99; };
        const bool isOutside = std::max(a.x, b.x) < left - 2 || std::min(a.x, b.x) > left + 102 ||
                               std::max(a.y, b.y) < top - 2 || std::min(a.y, b.y) > top + 102;
        return !isOutside && !(isInside(a) && isInside(b));
    };
    for (int i = 0; i < 400; ++i) {
        const POINT a{int(random() % 200) - 50, int(random() % 200) - 50};
        const POINT b{a.x + int(random() % 41) - 20, a.y + int(random() % 41) - 20};
        const DWORD colours[] = {red, green, white, 0x0000FF};
        if (!crosses(a, b, 0, 0) && !crosses(a, b, dx, dy)) view.addLine(a.x, a.y, b.x, b.y, colours[i % 4]);
    }
}

TEST(Pan, DrawsTheUncoveredStripsAlone) {
    unsigned seed = 0;
    for (const double angle : {0.0, 0.5})
        for (const int dx : {-20, 0, 17})
            for (const int dy : {-9, 0, 30}) {
                PanView view(angle);
                addLines(view, dx, dy, ++seed);
                view.paint();
                view.move(dx, dy);
                view.paint();
                EXPECT_EQ(view.drawn, 1) << dx << ' ' << dy;
                const picture::Sheet panned = view.copy();
                KyDisplay::InvalidateAllBufer(view.display);
                view.paint();
                EXPECT_EQ(view.drawn, 2);
                EXPECT_TRUE(picture::same(panned, view.window())) << dx << ' ' << dy;
            }
}

TEST(Pan, RedrawsEverythingWhereStripsWontDo) {
    const struct {
        const char* why;
        std::function<void(PanView&)> before, move;
        int drawn = 2;
        CPoint unit = {50, 50};
    } cases[] = {
        {"strips do", {}, [](PanView& v) { v.move(5, 5); }, 1},
        {"not far enough to the side", {}, [](PanView& v) { v.move(-93, 0); }, 1, {3, 50}},
        {"far enough to the side", {}, [](PanView& v) { v.move(-94, 0); }, 2, {3, 50}},
        {"not far enough down", {}, [](PanView& v) { v.move(0, 94); }, 1, {50, 97}},
        {"far enough down", {}, [](PanView& v) { v.move(0, 95); }, 2, {50, 97}},
        {"two moves", {}, [](PanView& v) { v.move(5, 5), v.move(5, 5); }},
        {"a fast drawing", [](PanView& v) { v.takes = 99; }, [](PanView& v) { v.move(5, 5); }},
        {"not wanted", {}, [](PanView& v) { Ky::SetIsEableUserFastDrawRect(false), v.move(5, 5); }},
        {"widths are shown", [](PanView& v) { KyDisplay::SetIsShowWidth(v.display, true); },
         [](PanView& v) { v.move(5, 5); }},
        {"smoothed", [](PanView& v) { KyDisplay::ViewData(v.display)->SetHightQualityDraw(true); },
         [](PanView& v) { v.move(5, 5); }},
        {"a gradient", [](PanView& v) { KyDisplay::SetBkGradientColor(v.display, 0xFFFFFF, 1); },
         [](PanView& v) { v.move(5, 5); }},
        {"a viewport's frame ends at the border",
         [](PanView& v) {
             const KtGePoint2d a = v.at(-20, 60), b = v.at(30, 40);
             v.entity().ViewPort({a.x, a.y, 0}, {b.x, b.y, 0}, KtArray<KtGePoint3d>(), nullptr, 0);
         },
         [](PanView& v) { v.move(-5, 0); }},
        {"another size",
         {},
         [](PanView& v) {
             v.move(5, 5);
             v.document->GetView()->MoveWindow({0, 0, 82, 92});
             KyDisplay::ViewData(v.display)->SetViewSize(80, 90, false);
         }},
    };
    for (const auto& c : cases) {
        Ky::SetIsEableUserFastDrawRect(true);
        PanView view(0, c.unit);
        addLines(view, 5, 5, 1);
        if (c.before) c.before(view);
        view.paint();
        c.move(view);
        view.paint();
        EXPECT_EQ(view.drawn, c.drawn) << c.why;
    }
}

TEST(Pan, HighlightsStay) {
    PanView view;
    KyDisplay::SetEntityDisplayDataVirtualFalg(view.addLine(20, 70, 40, 70, green), true);
    view.paint();
    view.move(5, 5);
    view.paint();
    EXPECT_EQ(view.drawn, 1);
    EXPECT_EQ(view.pixel(15, 65), green);
}
}  // namespace
