// Images, embedded documents, what the host draws itself, and grid marks.
#include <gmock/gmock.h>

#include <set>

#include "inc/GraphUnitDraw.h"
#include "inc/KernelSettings.h"
#include "tests/Picture.h"
#include "tests/draw/Scene.h"

namespace {
using namespace scene;
using picture::pixel;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct Pictures : testing::Test {
    Pictures() { scene.property(0xFF8000); }
    // In rows counted from the top, of which the view has 20.
    static Line corners(double left, double top, double right, double bottom) {
        return {{left, 19 - top}, {left, 19 - bottom}, {right, 19 - bottom}, {right, 19 - top}};
    }
    template <class Form>
    void draw(Form form) {
        GraphUnitDraw painter(scene.chains, view);
        form(painter);
        scene.chains[1] = nullptr;
    }
    void draw() {
        draw([&](GraphUnitDraw& painter) { painter.GetParam(&sheet, false); });
    }
    DWORD at(int x, int y) const { return pixel(sheet.surface(), x, y); }

    KyViewData view{nullptr, 30, 20};
    Scene scene{view};
    Sheet sheet{view};
};

TEST_F(Pictures, ImagesLieOnTheirCorners) {
    const DWORD red = 0xFF0000, green = 0x00FF00, blue = 0x0000FF, white = 0xFFFFFF;
    const DWORD pixels[] = {red, green, blue, white, white, white};
    Gdiplus::Bitmap image(3, 2, pixels);
    scene.image(corners(5, 6, 8, 8), &image);
    draw();
    EXPECT_THAT((std::vector{at(4, 6), at(5, 6), at(6, 6), at(7, 6), at(8, 6), at(5, 5), at(5, 7), at(5, 8)}),
                ElementsAre(0, red, green, blue, 0, 0, white, 0));

    // The width runs downward: a quarter turn clockwise.
    const Line upright = corners(15, 6, 17, 9);
    scene.image({upright[3], upright[0], upright[1], upright[2]}, &image);
    draw();
    EXPECT_THAT((std::vector{at(16, 6), at(16, 7), at(16, 8), at(15, 6)}), ElementsAre(red, green, blue, white));
}

TEST_F(Pictures, ImagesAreCutToTheirPolygon) {
    const DWORD white = 0xFFFFFF;
    Gdiplus::Bitmap image(1, 1, &white);
    scene.image(corners(0, 0, 10, 10), &image, {{0, 19}, {0, 9}, {10, 19}});
    scene.image(corners(12, 0, 22, 10), &image, {{12, 19}, {12, 9}});
    scene.image(corners(24, 0, 28, 4), nullptr);  // released
    draw();
    EXPECT_EQ(at(2, 2), white);
    EXPECT_EQ(at(8, 8), 0u);
    EXPECT_EQ(at(20, 8), white) << "two points cut nothing";
    EXPECT_EQ(at(25, 2), 0u);

    scene.image(corners(10, 8, 20, 16), nullptr);
    draw([&](GraphUnitDraw& painter) { painter.VirtualDraw(&sheet); });
    int marked = 0;
    for (int y = 6; y < 11; ++y) marked += at(15, y) == white;
    EXPECT_GT(marked, 0) << "a highlight keeps its frame";

    // A cut that lies inside the frame has the pattern, too, as far as the picture reaches.
    const RECT all{0, 0, 30, 20};
    sheet.FillSolidRect(&all, 0);
    const DWORD black = 0;
    Gdiplus::Bitmap dark(1, 1, &black);
    scene.image(corners(2, 2, 20, 18), &dark, {{8, 15}, {28, 15}, {28, 5}, {8, 5}});
    draw([&](GraphUnitDraw& painter) { painter.VirtualDraw(&sheet); });
    int alongCut = 0, beyond = 0;
    for (int y = 0; y < 20; ++y) alongCut += at(8, y) == white, beyond += at(24, y) == white;
    EXPECT_GT(alongCut, 0);
    EXPECT_EQ(beyond, 0) << "in a viewport it would be missing at times";

    // … also along the cut of a turned one.
    const picture::Sheet upright(sheet.surface());
    Line turned = corners(2, 2, 20, 18);
    std::ranges::rotate(turned, turned.begin() + 1);
    sheet.FillSolidRect(&all, 0);
    scene.image(turned, &dark, {{8, 15}, {28, 15}, {28, 5}, {8, 5}});
    draw([&](GraphUnitDraw& painter) { painter.VirtualDraw(&sheet); });
    EXPECT_TRUE(picture::same(sheet.surface(), upright));
}

struct Failure : CException {
    static inline int deleted = 0;
    ~Failure() override { ++deleted; }
};
struct Item : COleClientItem {
    BOOL Draw(CDC* dc, const RECT* bounds, int aspect) override {
        EXPECT_EQ(aspect, -1);
        drawn.push_back(*bounds);
        sheet = {dc->GetDeviceCaps(HORZRES), dc->GetDeviceCaps(VERTRES)};
        if (unit) colour = static_cast<const Property*>(unit->graphProperty())->pColor->value;
        dc->SetPixel(bounds->left, bounds->top, RGB(0, 0, 255));
        if (fails) throw new Failure;
        return TRUE;
    }
    std::vector<RECT> drawn;
    SIZE sheet{};
    const Unit* unit = nullptr;
    unsigned colour = 0;
    bool fails = false;
};

TEST_F(Pictures, DocumentsDrawThemselvesOnTheWindowColour) {
    COleDocument document;
    Item item;
    std::uint8_t dimming = 100;
    Property& property = scene.property(0xFF8000);
    property.pLayerBright = &dimming;
    item.unit = &scene.document(corners(5.7, 6.2, 12.9, 9.8), &document, &item);
    scene.document(corners(5, 6, 8, 8), nullptr, &item);
    scene.document(corners(5, 6, 8, 8), &document, nullptr);
    draw();
    EXPECT_THAT(item.drawn, ElementsAre(RECT{5, 6, 12, 9}));
    EXPECT_EQ(item.colour, 0x9B6E6Eu) << "the drawing colour";
    EXPECT_EQ(property.color.value, 0xFF8000u);
    EXPECT_EQ(at(5, 6), 0x0000FFu);
    EXPECT_EQ(at(11, 8), 0xFFFFFFu);
    EXPECT_EQ(at(12, 8), 0u);
}

TEST_F(Pictures, ATurnedDocumentGoesThroughAPicture) {
    platform::test::expect({L"bitmap_.GetSafeHandle()"});
    COleDocument document;
    Item item;
    const auto add = [&](KtGePoint2d at, double width, double height, double angle) {
        const auto turn = KtGeMatrix2d::rotation(-angle, at);
        Line corners{{at.x, at.y}, {at.x, at.y - height}, {at.x + width, at.y - height}, {at.x + width, at.y}};
        for (KtGePoint2d& p : corners) p.transformBy(turn);
        scene.document(corners, &document, &item);
    };
    add({15, 15}, 8.7, 4.9, M_PI / 2);
    draw();
    EXPECT_THAT(item.drawn, ElementsAre(RECT{0, 0, 8, 4}));
    EXPECT_EQ(at(12, 8), 0xFFFFFFu);

    // Zoomed in far, only the part that is seen; or too narrow for a picture.
    item.drawn.clear();
    add({15 - 1e5 * std::cos(1), 15 + 1e5 * std::sin(1)}, 300000, 2000, 1);  // its upper side runs through (15, 15)
    add({15, 15}, 10, 0.5, 1);
    draw();
    ASSERT_EQ(item.drawn.size(), 1u);
    EXPECT_EQ(item.drawn[0].right - item.drawn[0].left, 300000);
    EXPECT_EQ(item.drawn[0].bottom - item.drawn[0].top, 2000);
    EXPECT_EQ(at(5, 18), 0xFFFFFFu);
    EXPECT_EQ(at(25, 1), 0u);
    EXPECT_LT(item.sheet.cx, 50);
    EXPECT_LT(item.sheet.cy, 50);
    item.drawn.clear();
    add({15, 15}, 10, 5, 1);
    platform::test::fail(platform::Resource::bitmap, 2);  // the first is the pattern of highlights
    draw();
    EXPECT_THAT(item.drawn, IsEmpty());
}

TEST_F(Pictures, ADocumentThatFailsIsLoggedAndTheDrawingGoesOn) {
    platform::test::expect({L"an embedded document could not draw itself"});
    COleDocument document;
    Item item;
    item.fails = true;
    std::set<std::wstring> lines;
    for (const double angle : {0.0, 1.0}) {
        platform::test::clear_log();
        Line place = corners(5, 6, 12, 9);
        for (KtGePoint2d& p : place) p.transformBy(KtGeMatrix2d::rotation(angle, {8, 12}));
        scene.document(place, &document, &item);
        scene.line({0.5, 0.5}, {20.5, 0.5});
        draw();
        EXPECT_EQ(at(10, 19), 0xFF8000u);
        const auto log = platform::test::entries(platform::LogKind::debugEntry);
        ASSERT_EQ(log.size(), 1u);
        EXPECT_EQ(platform::test::entries(platform::LogKind::assertion).size(), 1u);
        EXPECT_THAT(log[0], HasSubstr(L"File:UnitPictures.cpp,Line:"));
        EXPECT_THAT(log[0], HasSubstr(L"pOlePropery->pOleItem->Draw(pDC,rcBound) FALID"));
        lines.insert(log[0]);
    }
    EXPECT_EQ(lines.size(), 2u) << "upright and turned ones can be told apart";
    EXPECT_EQ(Failure::deleted, 2);
}

// The arguments of one call, without the context.
using Call = std::vector<long>;
struct Host {
    std::vector<Call> calls;
    bool answer = true;
    static bool draw(CDC* dc, int x, int y, int w, int h, int width, int height, int type, DWORD colour, void* self) {
        EXPECT_TRUE(dc);
        Host& host = *static_cast<Host*>(self);
        host.calls.push_back({x, y, w, h, width, height, type, static_cast<long>(colour)});
        return host.answer;
    }
};

TEST_F(Pictures, TheHostDrawsItsOwnUnits) {
    Host host;
    const auto add = [&](bool onDevices, bool framed) {
        scene.ownerDrawn({5.5, 5.5}, {15.5, 9.5}, Host::draw, &host, onDevices, framed);
    };
    const auto isFramed = [&] { return at(5, 12) == 0xFF8000 && at(15, 10) == 0xFF8000; };
    add(false, false);
    draw();
    EXPECT_THAT(host.calls, ElementsAre(Call{10, 12, 10, 4, 30, 20, 4, 0}));
    EXPECT_FALSE(isFramed());
    host.answer = false;
    add(false, false);
    draw();
    EXPECT_TRUE(isFramed());

    // On devices only when it asks for that; the blink colour comes along.
    host = {};
    add(true, false);
    draw([&](GraphUnitDraw& painter) {
        KtGeMatrix2d same;
        painter.PrintDraw(1, same, 1, 1, &sheet, 0, 0, 0);
        painter.NormalCDCDraw(&sheet, false, 0);
        painter.TwinkeDraw(&sheet);
    });
    add(false, true);
    draw([&](GraphUnitDraw& painter) { painter.NormalCDCDraw(&sheet, false, 0); });
    ASSERT_EQ(host.calls.size(), 3u);
    EXPECT_EQ(host.calls[0][6], 1);
    EXPECT_EQ(host.calls[1][6], 2);
    EXPECT_EQ(host.calls[2][6], 3);
    EXPECT_EQ(host.calls[2][7], 0x0000FF);

    scene.property(0x00FF00);
    scene.ownerDrawn({5.5, 5.5}, {15.5, 9.5}, nullptr, nullptr);
    draw();
    EXPECT_EQ(at(5, 12), 0x00FF00u) << "without a callback its frame shows the place";
}

TEST_F(Pictures, FramesOfAnySizeAreSeen) {
    for (int i = 0; i < 60; ++i) {
        const double x = 5 + i * 0.17, y = 5 + i * 0.13, size = i % 6 * 0.3;
        const auto frame = [&](bool isSmooth) {
            view.SetHightQualityDraw(isSmooth);
            Sheet target(view);
            scene.ownerDrawn({x, y}, {x + size, y + size}, nullptr, nullptr);
            draw([&](GraphUnitDraw& painter) { painter.GetParam(&target, false); });
            return picture::text(target.surface(), 0xFF8000);
        };
        const std::string plain = frame(false);
        EXPECT_THAT(plain, HasSubstr("#"));
        EXPECT_EQ(frame(true), plain) << size;
    }
}

// Others share its property and its layer.
TEST_F(Pictures, TheHostMayDrawOtherUnitsMeanwhile) {
    std::uint8_t dimming = 100;
    Ky::stuPixel layer(0xFF8000);
    struct Host {
        void draw() {
            shown = static_cast<const Property*>(unit->graphProperty())->pColor->value;
            Sheet other(view);
            std::vector<Unit*> chains{nullptr, line};
            GraphUnitDraw(chains, view).GetParam(&other, false);
            ofLine = pixel(other.surface(), 5, 14);
        }
        const KyViewData& view;
        Unit *line, *unit = nullptr;
        unsigned shown = 0, ofLine = 0;
    };
    for (const bool isByLayer : {false, true}) {
        Property& property = scene.property(0xFF8000);
        property.pLayerBright = &dimming;
        if (isByLayer) property.colorByRef = 1, property.pColor = &layer;
        Host host{view, &scene.line({2.5, 5.5}, {12.5, 5.5})};
        scene.chains[1] = nullptr;
        const auto drawn = [](CDC*, int, int, int, int, int, int, int, DWORD, void* self) {
            static_cast<Host*>(self)->draw();
            return true;
        };
        host.unit = &scene.ownerDrawn({5.5, 5.5}, {15.5, 9.5}, drawn, &host);
        const std::string before = scene.bytes();
        draw();
        EXPECT_EQ(host.shown, 0x9B6E6Eu);
        EXPECT_EQ(host.ofLine, 0x9B6E6Eu) << "dimmed once";
        EXPECT_EQ(scene.bytes(), before);
        EXPECT_EQ(layer.value, 0xFF8000u);
    }
}

TEST_F(Pictures, GridMarksKeepTheirSizeAndColour) {
    std::uint8_t dimming = 100;
    scene.property(0xFF8000).pLayerBright = &dimming;
    scene.gridMark({10.5, 9.5}, 3, RGB(10, 20, 30));
    draw([&](GraphUnitDraw& painter) { painter.NormalCDCDraw(&sheet, false, 0); });
    EXPECT_EQ(picture::painted(sheet.surface()), 0) << "no mark on a device";
    scene.gridMark({10.5, 9.5}, 3, RGB(10, 20, 30));
    draw();
    EXPECT_EQ(at(7, 10), 0x0A141Eu);
    EXPECT_EQ(at(13, 13), 0x0A141Eu);
    EXPECT_EQ(at(10, 10), 0u);
}
}  // namespace
