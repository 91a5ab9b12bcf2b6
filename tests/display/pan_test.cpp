// Pans of a view: what they draw again, and that their pictures are those of full redraws.
#include <gmock/gmock.h>

#include <functional>
#include <random>

#include "inc/KyExtents.h"
#include "kykernel/display/KyDisplayBufferControl.h"
#include "platform/embed.h"
#include "platform/vector.h"
#include "tests/display/View.h"

namespace {
constexpr DWORD green = 0x00FF00, white = 0xFFFFFF;

struct Open : KyDisplay {
    using KyDisplay::TraitsDisplayBufferControl;
};

// A view of 100 x 100 pixels with an owner-drawn unit of 3 pixels, whose callback makes every redraw a slow one.
struct PanView : View {
    explicit PanView(double angle = 0, CPoint at = {50, 50}, CPoint size = {100, 100}) : View(size.x, size.y) {
        KyDisplay::ViewData(display)->ZoomW(0, 0, size.x, size.y, &angle);
        const auto draw = [](CDC*, int, int, int, int, int, int, int, DWORD, void* self) {
            PanView& view = *static_cast<PanView*>(self);
            ++view.drawn;
            platform::test::set_tick(GetTickCount() + view.takes);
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
    DWORD takes = 100;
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
        CPoint unit = {50, 50};
    } cases[] = {
        {"strips do", {}, [](PanView& v) { v.move(5, 5); }, 1},
        {"not far enough to the side", {}, [](PanView& v) { v.move(-93, 0); }, 1, {4, 50}},
        {"far enough to the side", {}, [](PanView& v) { v.move(-94, 0); }, 2, {4, 50}},
        {"not far enough down", {}, [](PanView& v) { v.move(0, 94); }, 1, {50, 96}},
        {"far enough down", {}, [](PanView& v) { v.move(0, 95); }, 2, {50, 96}},
        {"two moves", {}, [](PanView& v) { v.move(5, 5), v.move(5, 5); }},
        {"a fast drawing", [](PanView& v) { v.takes = 99; }, [](PanView& v) { v.move(5, 5); }},
        {"not wanted", {}, [](PanView& v) { Ky::SetIsEableUserFastDrawRect(false), v.move(5, 5); }},
        {"fast with widths", [](PanView& v) { KyDisplay::SetIsShowWidth(v.display, true), v.takes = 49; },
         [](PanView& v) { v.move(5, 5); }},
        {"slow with widths", [](PanView& v) { KyDisplay::SetIsShowWidth(v.display, true), v.takes = 50; },
         [](PanView& v) { v.move(5, 5); }, 1},
        {"slow and smoothed", [](PanView& v) { v.smooth(true), v.takes = 50; }, [](PanView& v) { v.move(5, 5); }, 1},
        {"smoothed from now on", {}, [](PanView& v) { v.smooth(true), v.move(5, 5); }},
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
        addLines(view, 1);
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

// ---- Every kind of unit

struct Item : COleClientItem {
    BOOL Draw(CDC* dc, const RECT* r, int) override { return dc->Ellipse(r->left, r->top, r->right, r->bottom); }
};

// Units of all kinds all over the view and around it, each with a place of its own in the draw order.
class Figures {
public:
    Figures(PanView& view, unsigned seed) : view_(view), random_(seed), builder_(view.display, true) {
        for (int i = 0; i < 18 * 12; ++i) add(i % 18);
    }

private:
    double upTo(double most) { return most * random_() / std::mt19937::max(); }
    KtGePoint2d place() {
        const double x = upTo(360) - 100, y = upTo(320) - 100;
        return view_.at(x, y);
    }
    void add(int kind);

    PanView& view_;
    std::mt19937 random_;
    GraphUnitOpt builder_;
    std::int64_t last_ = 0;
    std::vector<std::unique_ptr<Ky::stuLineGraphProperty>> properties_;
};

void Figures::add(int kind) {
    Ky::stuDisplayParam look;
    auto& property = *properties_.emplace_back(std::make_unique<Ky::stuLineGraphProperty>());
    property.color.value = (random_() & 0xFFFFFF) | 0x404040;
    property.lineWeight = random_() % 3 ? 0 : random_() % 212;
    look.graphProperty = &property;
    look.unitFlags = SpaceData::kUnderneath;
    look.drawOrder = ++last_ * 10;
    builder_.ReInitOpt(last_);
    builder_.SetDisplayParam(&look);

    const KtGePoint2d p = place(), q = p + KtGeVector2d{upTo(60) - 30, upTo(60) - 30};
    const double size = 3 + upTo(20);
    const auto box = [&](double w, double h) {
        return std::vector{p, p + KtGeVector2d(0, h), p + KtGeVector2d(w, h), p + KtGeVector2d(w, 0)};
    };
    const auto fill = [&](unsigned char alpha, bool isOutlined) {
        GraphUnitOpt::stuLoop outer, hole;
        hole.loopType = 1;
        for (int i = 0; i < 9; ++i) {
            const KtGeVector2d at(size * std::cos(i), size * std::sin(i));
            outer.points.append(p + at);
            hole.points.append(p + at / 3);
        }
        for (auto* loop : {&outer, &hole}) {
            const double r = loop == &outer ? size : size / 3;
            loop->minX = p.x - r, loop->minY = p.y - r, loop->maxX = p.x + r, loop->maxY = p.y + r;
        }
        builder_.SolidFill({outer, hole}, p.x - size, p.y - size, p.x + size, p.y + size, false, alpha, isOutlined);
    };
    switch (kind) {
        case 0:
            return builder_.Line(p, q);
        case 1:
            return builder_.circle({p.x, p.y, 0}, size);
        case 2:
            return builder_.Ellipse(p, size, size / 2, upTo(3));
        case 3:
            return builder_.Arc(p, size, upTo(3), 5);
        case 4:
            return builder_.Lines({p, q, q + KtGeVector2d(p.y - q.y, q.x - p.x)}, false, false);
        case 5:
            look.dashPattern = {6, -3, 1, -3};
            look.patternLength = 13;
            return builder_.Line(p, q);
        case 6:
            return fill(255, false);
        case 7:
            return fill(100, true);
        case 8: {
            const KtGeVector2d aside = KtGeVector2d(p.y - q.y, q.x - p.x) * (4 / p.distanceTo(q));
            const std::vector outline{p + aside, q + aside, q - aside, p - aside};
            KyExtents around;
            for (const KtGePoint2d& corner : outline) around.addPoint(corner);
            return builder_.PlLineFill(outline, 8, p, q, around.minPoint(), around.maxPoint());
        }
        case 9:
            return builder_.PatternFill(p.x, p.y, p.x + 20, p.y + 20,
                                        {{p.x, p.y, p.x + 20, p.y + 20}, {p.x, p.y + 10, p.x + 10, p.y + 20}});
        case 10:
        case 11:
            return builder_.ShxText(p, L"gjpqy_Q", GraphUnitOpt::kTextLeft, GraphUnitOpt::kTextBase, 0, 0, size,
                                    kind == 10 ? 0 : upTo(6), 1, 0, false, false, false, nullptr);
        case 12:
        case 13:
            return builder_.TrueTypeText(p, L"%%ugjpqy", GraphUnitOpt::kTextLeft, GraphUnitOpt::kTextBase,
                                         L"DejaVu Sans", false, 0, 0, 0, size, kind == 12 ? 0 : upTo(6), 1, false,
                                         false, false, nullptr);
        case 14: {
            static const std::vector<DWORD> pixels(32 * 32, 0x8040C0);
            Gdiplus::Image* image = new Gdiplus::Bitmap(32, 32, pixels.data());
            const auto at = box(size * 2, size);
            return builder_.Image(at[0], at[1], at[2], at[3], image, {});
        }
        case 15: {
            const auto at = box(size * 2, size);
            return builder_.Ole(at[0], at[1], at[2], at[3], new COleDocument, new Item);
        }
        case 16: {
            const auto draw = [](CDC* dc, int x, int y, int w, int h, int, int, int, DWORD, void*) {
                return dc->Ellipse(x - w / 2 - 1, y - h / 2 - 1, x + w / 2, y + h / 2) != 0;
            };
            return builder_.OwnerDraw(p, p + KtGeVector2d(size, size), nullptr, draw, nullptr, false, false);
        }
        case 17:
            return builder_.PermanentGrid({p.x, p.y, 0}, 5, 0x00FFFF);
    }
}

// The pixels that differ by more than a rounding, and those whose colour isn't even near by.
struct Difference {
    Difference(const platform::Surface& a, const platform::Surface& b) {
        for (int y = 0; y < a.height; ++y)
            for (int x = 0; x < a.width; ++x) {
                if (isClose(a.row(y)[x], b.row(y)[x])) continue;
                ++pixels;
                foreign += !isNear(a, x, y, b.row(y)[x]) || !isNear(b, x, y, a.row(y)[x]);
            }
    }
    static bool isClose(DWORD a, DWORD b) {
        const auto apart = [&](int shift) { return std::abs(int(a >> shift & 0xFF) - int(b >> shift & 0xFF)); };
        return apart(0) <= 1 && apart(8) <= 1 && apart(16) <= 1;
    }
    static bool isNear(const platform::Surface& s, int x, int y, DWORD colour) {
        for (int v = std::max(y - 2, 0); v <= std::min(y + 2, s.height - 1); ++v)
            for (int u = std::max(x - 2, 0); u <= std::min(x + 2, s.width - 1); ++u)
                if (isClose(s.row(v)[u], colour)) return true;
        return false;
    }
    int pixels = 0, foreign = 0;
};

// Several in a row, in all forms. Only the edges of what was cut at the view's border may lie beside their place. Set
// PAN_PNG to the beginning of a path to look at the pictures that differ.
TEST(Pan, IsAFullRedraw) {
    const char* const path = std::getenv("PAN_PNG");
    for (unsigned seed = 0; seed < 32; ++seed) {
        const bool isSmooth = seed & 1, hasWidths = seed & 2, isTurned = seed & 4, isWhite = seed & 8;
        PanView view(isTurned ? M_PI / 4 : 0, {80, 60}, {161, 121});
        view.smooth(isSmooth);
        KyDisplay::SetIsShowWidth(view.display, hasWidths);
        KyDisplay::SetBkColor(view.display, isWhite ? white : 0);
        const Figures figures(view, seed);
        view.paint();

        std::mt19937 random(seed);
        for (int i = 0, x = 0, y = 0; i < 6; ++i) {
            const int dx = int(random() % 61) - 30 - x / 2, dy = int(random() % 61) - 30 - y / 2;
            x += dx, y += dy;
            view.move(dx, dy);
            view.paint();
            const auto panned =
                Open::TraitsDisplayBufferControl(view.display)->GetBuffer(kObjectLayer, false, view.display, nullptr);
            SpaceData::stuGraphUnit* highlighted;
            bool isSlow;
            const auto whole = DrawObjectLayer(view.display, highlighted, isSlow, true, nullptr);
            const auto a = platform::test::picture(panned->GetSafeHdc());
            const auto b = platform::test::picture(whole->GetSafeHdc());
            const Difference difference(a, b);
            EXPECT_LE(difference.pixels, 40) << seed << ' ' << i;
            EXPECT_LE(isSmooth ? 0 : difference.foreign, 20) << seed << ' ' << i;
            if (path && difference.pixels > 0)
                picture::savePng(picture::beside({a, b}, 2), path + std::to_string(seed * 10 + i) + ".png");
        }
    }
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
