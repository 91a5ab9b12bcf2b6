// Pans of a view and changed highlights: what they draw again, and that their pictures are those of full redraws.
#include <functional>
#include <random>

#include "tests/display/View.h"

namespace {
constexpr DWORD green = 0x00FF00;

// A view of 100 x 100 pixels with an owner-drawn unit of 3 pixels, which tells whether its place is drawn anew.
struct PanView : View {
    explicit PanView(double angle = 0, CPoint at = {50, 50}, CPoint size = {100, 100}) : View(size.x, size.y) {
        KyDisplay::ViewData(display)->ZoomW(0, 0, size.x, size.y, &angle);
        const auto draw = [](CDC*, int, int, int, int, int, int, int, DWORD, void* self) {
            PanView& view = *static_cast<PanView*>(self);
            ++view.drawn;
            if (const auto doOnce = std::exchange(view.meanwhile, nullptr)) doOnce(view);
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
    void smooth(bool on) { KyDisplay::ViewData(display)->SetHightQualityDraw(on); }
    int drawn = 0;
    std::function<void(PanView&)> meanwhile;  // what the host does the next time that it draws
};

// The lines of a drawing, in the view and around it.
void addLines(View& view, unsigned seed) {
    std::mt19937 random(seed);
    for (int i = 0; i < 400; ++i) {
        const int x = int(random() % 200) - 50, y = int(random() % 200) - 50;
        view.addLine(x, y, x + int(random() % 41) - 20, y + int(random() % 41) - 20, green);
    }
}

TEST(Pan, DrawsTheUncoveredStripsAlone) {
    unsigned seed = 0;
    for (const double angle : {0.0, 0.5})
        for (const int dx : {-20, 0, 17})
            for (const int dy : {-9, 0, 30}) {
                PanView view(angle);
                addLines(view, ++seed);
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
    } cases[] = {
        {"strips do", {}, [](PanView& v) { v.move(5, 5); }, 1},
        {"two moves", {}, [](PanView& v) { v.move(5, 5), v.move(-9, 3); }, 1},
        {"there and back", {}, [](PanView& v) { v.move(60, 0), v.move(-60, 0); }, 2},
        {"they would be as much work", {}, [](PanView& v) { v.move(50, 50); }},
        {"further than the view is wide", {}, [](PanView& v) { v.move(-100, 0), v.move(100, 0); }},
        {"not wanted", {}, [](PanView& v) { Ky::SetIsEableUserFastDrawRect(false), v.move(5, 5); }},
        {"smoothed from now on", {}, [](PanView& v) { v.smooth(true), v.move(5, 5); }},
        {"another transform than was told", {}, [](PanView& v) { KyDisplay::InvalidateMoveView(5, 5, v.display); }},
        {"a gradient", [](PanView& v) { KyDisplay::SetBkGradientColor(v.display, 0xFFFFFF, 1); },
         [](PanView& v) { v.move(5, 5); }},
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
        PanView view;
        addLines(view, 1);
        if (c.before) c.before(view);
        view.paint();
        c.move(view);
        view.paint();
        EXPECT_EQ(view.drawn, c.drawn) << c.why;
        const picture::Sheet panned = view.copy();
        KyDisplay::InvalidateAllBufer(view.display);
        view.paint();
        EXPECT_TRUE(picture::same(panned, view.window())) << c.why;
    }
}

// The search reaches further than the strip.
TEST(Pan, AsksTheHostOnlyForWhatLiesInAStrip) {
    for (const double angle : {0.0, M_PI / 4})
        for (const int x : {94, 97}) {
            PanView view(angle, {x, 50});
            view.paint();
            view.move(5, 0);
            view.paint();
            EXPECT_EQ(view.drawn, x == 94 ? 1 : 2) << angle << ' ' << x;
        }
}

TEST(Highlight, DrawsItsPlaceAlone) {
    PanView view;
    std::vector<SpaceData::stuGraphUnit*> lines;
    for (int i = 0; i < 20; ++i) lines.push_back(view.addLine(5, 5 * i, 15, 5 * i, green));
    SpaceData::stuGraphUnit* const across = view.addLine(0, 99, 99, 0, green);
    view.paint();
    const auto drawnFor = [&](const std::vector<SpaceData::stuGraphUnit*>& units) {
        const int before = view.drawn;
        for (const auto* unit : units) KyDisplay::SetEntityDisplayDataVirtualFalg(unit, true);
        view.paint();
        return view.drawn - before;
    };
    EXPECT_EQ(drawnFor({lines[0]}), 0);
    EXPECT_EQ(drawnFor(lines), 0) << "they are one place";
    EXPECT_EQ(drawnFor(lines), 0) << "nothing has changed";
    EXPECT_EQ(drawnFor({across}), 1);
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

TEST(Pan, TheHostMayDoAnythingWhileItsUnitIsDrawn) {
    const struct {
        const char* what;
        std::function<void(PanView&)> act;
    } cases[] = {
        {"asks for a repaint", [](PanView& v) { KyDisplay::InvalidateAllBufer(v.display); }},
        {"sets a background", [](PanView& v) { KyDisplay::SetBkColor(v.display, 0x402010); }},
        {"sets a size", [](PanView& v) { KyDisplay::ViewData(v.display)->SetViewSize(90, 80, true); }},
        {"paints", [](PanView& v) { v.paint(); }},
        {"pans", [](PanView& v) { v.move(3, 3); }},
        {"draws everything anew", [](PanView& v) { KyDisplay::ReSetSpaceData(v.display), addLines(v, 2); }},
        {"fails", [](PanView&) { throw std::runtime_error("of the host"); }},
    };
    for (const auto& c : cases) {
        PanView view(0, {-1, 50});
        addLines(view, 1);
        view.paint();
        view.move(-5, -5);
        view.meanwhile = c.act;
        try {
            view.paint();
        } catch (const std::runtime_error&) {
            view.paint();
        }
        EXPECT_FALSE(view.meanwhile) << c.what;
        const picture::Sheet shown = view.copy();
        KyDisplay::InvalidateAllBufer(view.display);
        view.paint();
        EXPECT_TRUE(picture::same(shown, view.window())) << c.what;
    }

    PanView view(0, {-1, 50});
    view.paint();
    view.move(-5, 0);
    view.meanwhile = [](PanView& v) { v.document->DispalyTable()->RemoveRcord(v.display); };
    view.paint();
    EXPECT_FALSE(view.meanwhile) << "ends the display";
}
}  // namespace
