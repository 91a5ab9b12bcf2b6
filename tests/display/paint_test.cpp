/*
 * Checks what a paint leaves in the window, which pictures it keeps and whom it tells. Host code
 * plugged in by the tests (listeners, background painters, owner-drawn units) notes its calls in
 * host::told, and host::tellings() returns the notes and empties them, so each check sees what
 * came since the last one. Later tests let that code act in the middle of a paint: it paints
 * again, changes units or ends the display. The outcome is then compared with an earlier copy of
 * the window or with a full redraw.
 */
#include <gmock/gmock.h>

#include "inc/KyCursorDrawManager.h"
#include "inc/KyDisplayDC.h"
#include "inc/KyDrawBackGroundBase.h"
#include "inc/KyTempDisplayObjectControl.h"
#include "inc/SpaceDataForGet.h"
#include "tests/display/View.h"

namespace {
using platform::test::Resource;
using ::testing::ElementsAre;
using ::testing::IsEmpty;

constexpr COLORREF kBackground = RGB(10, 20, 30);
// The same colour as a pixel value. COLORREF has red in its lowest byte and a pixel has it in the
// highest, so 10, 20, 30 reads 0x0A141E here.
constexpr DWORD kBackgroundPixel = 0x0A141E;

// Listens for as long as it lives. The destructor takes it off the list, so that a paint in a
// later test doesn't call an object that is gone.
struct Listener : KySystemEventCallUpDisplayReactor {
    Listener() { Ky::SystemEventCallUpDisplayFunManager().RegisterReactor(this); }
    ~Listener() { Ky::SystemEventCallUpDisplayFunManager().RemoveReactor(this); }
    void CallUpDisplayFun(void*, bool isCurrent, bool regenerated) override {
        host::told.push_back(std::string(isCurrent ? "current" : "other") + (regenerated ? ", redrawn" : ""));
    }
};

// Installs itself as the one background painter of the process and clears that place again when it
// goes, so two of them can't be in use at the same time.
struct Painter : KyDrawBackGroundBase {
    Painter() { Ky::SetDrawBackGrondCall(this); }
    ~Painter() override { Ky::SetDrawBackGrondCall(nullptr); }
    void DrawBackGround(KyDocBase*, KyBmpDC* picture, int& keep) override {
        host::told.push_back("background " + std::to_string(keep));
        picture->FillSolidColor(RGB(0, 255, 0));
        CRgn clip;  // left behind: it isn't one for the units
        clip.CreateRectRgn(0, 0, 5, 5);
        picture->SelectClipRgn(&clip);
        keep = keeps;
    }
    // What the painter answers through keep: with 1 its picture becomes the background, with 0 the
    // display falls back on its own colour.
    int keeps = 1;
};

// A view with a known background and a cursor at (5, 5), which shows there as an inverted pixel.
// The cursor's kind is set before it is drawn.
struct PaintView : View {
    PaintView() {
        KyDisplay::SetBkColor(display, kBackground);
        cursor().ChangeCursor(KyCursorDrawManager::kPointCursor);
        cursor().DrawCursor({5, 5}, nullptr);
    }
    KyCursorDrawManager& cursor() const { return *KyDisplay::TraitsCursorDrawManager(display); }
    // Would hide the paint() without arguments, which the using declaration below brings back.
    void paint(int plainCopy, int redrawBackground, KyBmpDC* background, int noEvent) {
        KyDisplay::UpdateDisplay(document.get(), display, nullptr, plainCopy, redrawBackground, background, noEvent);
    }
    using View::paint;
};

TEST(Paint, TellsWhoWantsToKnow) {
    const Listener listener;
    PaintView view;
    view.paint();
    view.paint();
    KyDisplay::InvalidateTempObjectBufer(view.display);
    view.paint();
    KyDisplay::InvalidateRect({}, view.display);
    view.paint();
    view.paint(0, 0, nullptr, 1);
    view.paint(1, 0, nullptr, 0);
    KyDisplay::UpdateDisplay(nullptr, view.display);
    // Seven paints give five tellings. The one with noEvent and the plain copy are silent, and the
    // last, without a document, counts as another display. Invalidating temporary objects doesn't
    // draw the units again, invalidating a rectangle does.
    EXPECT_THAT(host::tellings(), ElementsAre("current, redrawn", "current", "current", "current, redrawn", "other"));
    // The paint without a document has no overlay to ask for, which leaves six of the seven.
    EXPECT_EQ(view.document->paints, 6) << "the overlay, also on a plain copy";
}

TEST(Paint, KeepsThePictureWithoutCursor) {
    platform::test::expect({L"bitmap_.GetSafeHandle()"});
    PaintView view;
    EXPECT_EQ(KyDisplay::GetAnimationBuffer(view.display), nullptr);
    view.paint(1, 0, nullptr, 0);
    // A plain copy goes to the window alone and leaves no kept picture.
    EXPECT_EQ(KyDisplay::GetCurrentDisplayBuffer(view.display), nullptr);
    EXPECT_EQ(view.pixel(5, 5), kBackgroundPixel) << "no cursor on a plain copy";
    platform::test::fail(Resource::bitmap);  // a paint without memory for it has left an empty one
    // The refusal armed above hits this bitmap, so the display is given a buffer without pixels.
    // The next paint has to replace it instead of drawing into it.
    KyDisplay::SetCurrentDisplayBuffer(view.display, new KyBmpDC(CRect(0, 0, 40, 30), std::make_unique<CDC>().get()));
    view.paint();
    // The cursor inverts what is under it: 0x0A141E becomes 0xF5EBE1.
    EXPECT_EQ(view.pixel(5, 5), kBackgroundPixel ^ 0xFFFFFF);
    const auto pixelOf = [](KyBmpDC* buffer) {
        return picture::pixel(platform::test::picture(buffer->GetSafeHdc()), 5, 5);
    };
    EXPECT_EQ(pixelOf(KyDisplay::GetCurrentDisplayBuffer(view.display)), kBackgroundPixel);
    // The animation picture is a new object with the cursor in it, and the caller has to delete
    // it. The current buffer, without cursor, stays with the display.
    const std::unique_ptr<KyBmpDC> picture(KyDisplay::GetAnimationBuffer(view.display));
    EXPECT_EQ(pixelOf(picture.get()), kBackgroundPixel ^ 0xFFFFFF);
}

TEST(Paint, AsksTheHostForABackground) {
    Painter painter;
    PaintView view;
    view.addLine(20, 10, 30, 10);
    view.paint();
    EXPECT_EQ(view.pixel(0, 0), 0x00FF00u);
    EXPECT_EQ(view.pixel(25, 10), 0xFFFFFFu);
    view.paint();
    EXPECT_THAT(host::tellings(), ElementsAre("background 0")) << "only when the units are drawn anew";
    // Asks for the background again although nothing has been invalidated.
    view.paint(0, 1, nullptr, 0);
    EXPECT_THAT(host::tellings(), ElementsAre("background 0"));

    painter.keeps = 0;
    KyDisplay::InvalidateAllBufer(view.display);
    view.paint();
    EXPECT_EQ(view.pixel(0, 0), kBackgroundPixel) << "declined";

    // Empties the notes, so that the check below sees the paint with the caller's own background
    // by itself.
    host::tellings();
    CClientDC window(view.document->GetView());
    KyBmpDC own(CRect(0, 0, 40, 30), &window);
    own.FillSolidColor(RGB(0, 0, 255));
    KyDisplay::InvalidateAllBufer(view.display);
    // A background passed by the caller takes the place of the painter, which isn't asked at all.
    view.paint(0, 0, &own, 0);
    EXPECT_EQ(view.pixel(0, 0), 0x0000FFu);
    EXPECT_THAT(host::tellings(), IsEmpty());

    void* const other = view.document->DispalyTable()->CreateRecord(view.document->GetView());
    KyDisplay::UpdateDisplay(view.document.get(), other);
    EXPECT_THAT(host::tellings(), IsEmpty()) << "not the document's current display";
}

TEST(Paint, AfterAPlainCopyTheBackgroundComesBack) {
    const Painter painter;
    PaintView view;
    view.paint();
    view.addLine(20, 10, 30, 10);
    // Draws the new line over the plain colour. The picture with that colour mustn't be taken for
    // the finished one, or the next paint would lose the painter's green.
    view.paint(1, 0, nullptr, 0);
    EXPECT_EQ(view.pixel(0, 0), kBackgroundPixel);
    view.paint();
    EXPECT_EQ(view.pixel(0, 0), 0x00FF00u);
    // The notes are shared by the tests, so what is left is dropped before the next one reads
    // them.
    host::tellings();
}

TEST(Paint, ABackgroundFillsTheViewThatItsPainterHasMadeLarger) {
    struct Enlarging : Painter {
        void DrawBackGround(KyDocBase* document, KyBmpDC* picture, int& keep) override {
            // Enlarges window and view inside the callback, when the picture handed in still has
            // the old size. The paint has to start over with a larger one, which is why the
            // painter is called twice. The window is 2 larger than the view each way.
            document->GetView()->MoveWindow({0, 0, 62, 52});
            KyDisplay::ViewData(document->DisplayHandle())->SetViewSize(60, 50, false);
            Painter::DrawBackGround(document, picture, keep);
        }
    } painter;
    PaintView view;
    view.paint();
    EXPECT_EQ(view.pixel(59, 49), 0x00FF00u);
    EXPECT_THAT(host::tellings(), ElementsAre("background 0", "background 0"));
}

TEST(Paint, WhatTheHostDrawsOnTheLastPictureEndsWithTheNextPaint) {
    PaintView view;
    view.paint();
    // Paints over the very buffer that the display keeps. The next paint has to leave the window
    // and the picture for animations alike, without red in just one of them.
    KyDisplay::GetCurrentDisplayBuffer(view.display)->FillSolidColor(RGB(255, 0, 0));
    view.paint();
    const std::unique_ptr<KyBmpDC> picture(KyDisplay::GetAnimationBuffer(view.display));
    EXPECT_TRUE(picture::same(platform::test::picture(picture->GetSafeHdc()), view.window()));
}

// The host paints and pans while another window of its document is drawn.
TEST(Paint, APictureThroughAnotherTransformIsShownOnce) {
    // Static, because the draw callback captures nothing and has no other way to reach it.
    static std::function<void()> meanwhile;
    const auto draw = [](CDC*, int, int, int, int, int, int, int, DWORD, void*) {
        // The action is taken out before it runs. It may paint and so come back here, and would
        // otherwise start itself again without end.
        if (const auto act = std::exchange(meanwhile, nullptr)) act();
        return true;
    };
    View view;
    view.entity().OwnerDraw(view.at(5, 20), view.at(20, 5), nullptr, draw, nullptr, false, false);
    for (int i = 0; i < 8; ++i) view.addLine(2, i * 3, 38, i * 3 + 2);
    // A full redraw, a shift of the kept picture, and a shift followed by a paint. The view's own
    // transform stays as it is, so the window has to look as before after each of them.
    const std::function<void()> acts[] = {
        [&] { KyDisplay::InvalidateAllBufer(view.display), view.paint(); },
        [&] { KyDisplay::InvalidateMoveView(3, 0, view.display); },
        [&] { KyDisplay::InvalidateMoveView(3, 0, view.display), view.paint(); },
    };
    view.paint();
    const picture::Sheet before = view.copy();
    for (const auto& act : acts) {
        CClientDC window(view.document->GetView());
        KyBmpDC other(CRect(0, 0, 80, 60), &window);
        meanwhile = act;
        // Shows 20 by 15 units on 80 by 60 pixels, a scale unlike the window's, so a picture mixed
        // up between the two would be noticed.
        EXPECT_TRUE(KyDisplay::CoustomViewParamForDisplay(view.display, 80, 60, 0, 0, 20, 15, &other, nullptr, false,
                                                          false, nullptr, nullptr));
        // Proves that the unit was drawn and the action has run. Otherwise the comparison would
        // say nothing.
        EXPECT_FALSE(meanwhile);
        view.paint();
        EXPECT_TRUE(picture::same(before, view.window()));
    }
}

TEST(Paint, LeavesTheWindowAloneWhenItCannotOrMustNot) {
    platform::test::expect({L"section_", L"bitmap_.GetSafeHandle()", L"display"});
    const Listener listener;
    PaintView view;
    view.paint();
    host::tellings();
    // From here on, a paint that gets through would turn the window black. The old colour at (9,
    // 9) thus shows that the window was left alone.
    KyDisplay::SetBkColor(view.display, 0);
    const auto nothingHappens = [&](const char* why) {
        view.paint();
        EXPECT_EQ(view.pixel(9, 9), kBackgroundPixel) << why;
        EXPECT_THAT(host::tellings(), IsEmpty()) << why;
    };
    // Each round refuses a different one of the first three bitmaps that the redraw asks for.
    for (int picture = 1; picture <= 3; ++picture) {
        KyDisplay::InvalidateAllBufer(view.display);
        platform::test::fail(Resource::bitmap, picture);
        nothingHappens("no memory for a picture");
    }
    view.document->SetFastExit(true);
    nothingHappens("the document exits fast");
    view.document->SetFastExit(false);
    view.document->SetIsReleaseFun();
    nothingHappens("the document is being deleted");

    // A view without height, and then one whose window is gone: there is nothing to compare, and
    // the paints just have to return.
    View none(30, 0);
    none.paint();
    none.document->GetView()->DestroyWindow();
    none.paint();
    KyDisplay::UpdateDisplay(nullptr, nullptr);
    // Comes last, since after this event even a display that is still there isn't painted.
    Ky::SystemEventManager().FireSystemDestroyStarted();
    KyDisplay::UpdateDisplay(nullptr, view.display);
    EXPECT_EQ(view.pixel(9, 9), kBackgroundPixel);
}

TEST(Paint, ShowsEverythingOnceThereIsMemoryAgain) {
    platform::test::expect({L"section_", L"bitmap_.GetSafeHandle()"});
    Painter painter;
    PaintView view;
    // The scene is put together from things that ask for pictures of their own: a viewport with a
    // display inside, and a highlighted fill over half of it. That gives the refusals below many
    // places to strike.
    void* const detail = KyDisplay::InitDisplay(nullptr);
    GraphUnitOpt inside(detail, true);
    Ky::stuDisplayParam look;
    Ky::stuLineGraphProperty white;
    white.color = Ky::stuPixel(0xFFFFFF);
    look.graphProperty = &white;
    inside.SetDisplayParam(&look);
    inside.Line(KtGePoint2d(0, 0), {100, 100});
    const KtGePoint2d low = view.at(5, 25), high = view.at(35, 5);
    view.entity(0xFF0000).ViewPort({low.x, low.y, 0}, {high.x, high.y, 0}, {}, detail, 0);
    GraphUnitOpt::stuLoop corner{KtArray<KtGePoint2d>(), low.x, low.y, high.x, high.y, 0};
    for (const KtGePoint2d& p : {low, high, KtGePoint2d(high.x, low.y)}) corner.points.append(p);
    GraphUnitOpt& builder = view.entity(0x00FF00);
    builder.SolidFill({corner}, low.x, low.y, high.x, high.y, false, 255, false);
    KyDisplay::SetEntityDisplayDataVirtualFalg(builder.GetLastGraphUnitData(), true);  // in a pattern
    view.paint();
    const picture::Sheet expected = view.copy();
    for (int picture = 1; picture <= 12; ++picture) {
        KyDisplay::InvalidateAllBufer(view.display);
        platform::test::fail(Resource::bitmap, picture);
        view.paint();
        platform::test::fail(Resource::bitmap, 0);
        // Nothing is invalidated in between. The display has to remember by itself that the paint
        // before was incomplete, or the gaps would stay in its kept pictures.
        view.paint();
        EXPECT_TRUE(picture::same(expected, view.window())) << picture;
    }
}

TEST(Paint, ShowsGridMarksAndWhatTheHostDrawsFromAnyDistance) {
    View view;
    const KtGePoint2d p = view.at(20, 15);
    // The colour is a COLORREF, so 0x00FFFF is red and green and reads 0xFFFF00 as a pixel. The
    // mark checked below is one step of 5 away from the middle, at (15, 10).
    view.entity().PermanentGrid({p.x, p.y, 0}, 5, 0x00FFFF);
    bool isDrawn = false;
    const auto draw = [](CDC*, int, int, int, int, int, int, int, DWORD, void* done) {
        return *static_cast<bool*>(done) = true;
    };
    // The box of the unit is a hundredth of a unit wide, far less than a pixel, and the host still
    // has to be called.
    view.entity().OwnerDraw(p, p + KtGeVector2d(0.01, 0.01), &isDrawn, draw, nullptr, false, false);
    view.paint();
    EXPECT_EQ(view.pixel(15, 10), 0xFFFF00u);
    EXPECT_TRUE(isDrawn);
}

TEST(Paint, AFillThatComesAndGoesShowsWhatIsNewInAViewport) {
    View view(100, 100);
    const auto count = [](CDC*, int, int, int, int, int, int, int, DWORD, void* drawn) {
        // Counts its calls. The comparison makes it return true each time.
        return ++*static_cast<int*>(drawn) > 0;
    };
    int drawn = 0;
    // Lies in the corner beside the viewport, which starts at 10. Its counter shows whether the
    // redraw goes beyond the area of the fill.
    view.entity().OwnerDraw(view.at(2, 98), view.at(8, 92), &drawn, count, nullptr, false, false);
    void* const model = KyDisplay::InitDisplay(nullptr);
    const KtGePoint2d low = view.at(10, 90), high = view.at(90, 10);
    view.entity().ViewPort({low.x, low.y, 0}, {high.x, high.y, 0}, {}, model, 0);
    view.paint();

    // Adds a square to the model after the first paint. The view isn't told of it directly.
    GraphUnitOpt inside(model, true);
    inside.SetDisplayParam(view.entity().GetDisplayParam());
    inside.Lines({{30, 30}, {70, 30}, {70, 70}, {30, 70}}, true, false);
    const KtGePoint2d from = view.at(30, 70), to = view.at(70, 30);
    GraphUnitOpt::stuLoop area{KtArray<KtGePoint2d>(), from.x, from.y, to.x, to.y, 0};
    for (const KtGePoint2d& p : {from, {to.x, from.y}, to, {from.x, to.y}}) area.points.append(p);
    GraphUnitOpt& builder = view.entity();
    builder.SolidFill({area}, from.x, from.y, to.x, to.y, false, 255, false);
    // The fill is gone before it was ever painted, but its area still has to be drawn again, and
    // with it what is new in the viewport there.
    KyDisplay::RemoveSpaceData(builder.GetLastGraphUnitData(), view.display);
    view.paint();
    EXPECT_EQ(drawn, 1) << "beside it";
    EXPECT_TRUE(view.staysWhenRedrawn());
}

// It may measure with it, or just have nothing to show.
TEST(Paint, AHostsPictureWithoutPixelsCostsNoRedraw) {
    platform::test::expect({L"section_", L"bitmap_.GetSafeHandle()"});
    const auto draw = [](CDC* dc, int, int, int, int, int, int, int, DWORD, void* drawn) {
        // A height of 0 gives bitmaps without pixels. The display mustn't take them for a lack of
        // memory, since it would then draw the units again with each paint.
        const CRect flat(0, 0, 8, 0);
        const KyBmpDC bitmap(flat, dc), copy(bitmap);
        const KyDIBSectionDC section(flat, dc, 0, 0, 0);
        return ++*static_cast<int*>(drawn) > 0;
    };
    PaintView view;
    int drawn = 0;
    view.entity().OwnerDraw(view.at(5, 20), view.at(20, 5), &drawn, draw, nullptr, false, false);
    view.paint();
    view.paint();
    EXPECT_EQ(drawn, 1);
}

// Whatever the host draws, it may find a reason to end the display, its whole document, or the document alone.
TEST(Paint, LastsWhileTheHostEndsItsDisplay) {
    static std::function<void()> end;
    struct Background : KyDrawBackGroundBase {
        // The answer is given before end(), after which the display may no longer exist.
        void DrawBackGround(KyDocBase*, KyBmpDC*, int& keep) override { keep = 1, end(); }
    };
    struct Buffered : KyTempDisplayObject {
        bool IsEqual(const KyTempDisplayObject& other) const override { return this == &other; }
        void Draw(KyBmpDC*) const override { end(); }
    };
    struct Unbuffered : KyTempDisplayObjectNoBuffer {
        void Draw(CDC*) const override { end(); }
    };
    // Four places in which a paint runs host code: the background, an owner-drawn unit, and
    // temporary objects with and without a buffer. With three ways to end things, that makes
    // twelve combinations.
    const std::function<void(View&)> places[] = {
        [](View&) { Ky::SetDrawBackGrondCall(new Background); },
        [](View& v) {
            const auto draw = [](CDC*, int, int, int, int, int, int, int, DWORD, void*) { return end(), true; };
            v.entity().OwnerDraw(v.at(5, 20), v.at(20, 5), nullptr, draw, nullptr, false, false);
        },
        [](View& v) { KyDisplay::TraitsTempDisplayObjectControl(v.display)->Append(new Buffered, false); },
        [](View& v) { KyDisplay::TraitsTempDispObjControlNoBuffer(v.display)->Append(new Unbuffered, false); },
    };
    enum class Ends { display, all, document };
    for (const Ends ends : {Ends::display, Ends::all, Ends::document})
        for (const auto& place : places) {
            View view;
            // This display isn't in the document's table, so it outlives the document and the test
            // has to release it.
            if (ends == Ends::document) view.display = KyDisplay::InitDisplay(view.document->GetView());
            place(view);
            end = [&] {
                ends == Ends::display ? view.document->DispalyTable()->RemoveRcord(view.display)
                                      : view.document.reset();
            };
            view.paint();
            // Where the display has ended, its handle leads to nothing. Where just the document
            // went, the units are still there.
            EXPECT_EQ(KyDisplay::TraitsSearchSpace(view.display) != nullptr, ends == Ends::document);
            KyDisplay::Release(view.display);
            // Frees the painter that the first place has installed. In the other places the
            // pointer is null, and deleting that does nothing.
            delete Ky::GetDrawBackGrondCall();
            Ky::SetDrawBackGrondCall(nullptr);
        }
}

// Units on a dimmed layer that the host draws itself. It finds the colour in which they are shown.
struct HostView : View {
    // White after dimming: 0x9B is 155, which is 255 less the 100 of the layer.
    static constexpr DWORD kShown = 0x9B9B9B;
    struct Item {
        HostView& view;
        Ky::stuLineGraphProperty usual;
        SpaceData::stuGraphUnit* unit = nullptr;
        const Ky::stuLineGraphProperty* found = nullptr;
    };
    HostView() {
        for (Item& item : items) {
            item.usual.color.value = 0xFFFFFF;
            item.usual.pLayerBright = &dimming;
            // The items get (tag, whiteAsBlack) = (0, 0), (0, 1) and (1, 0). Their colours are
            // equal, so a copy shared between them would show up in one of these two fields.
            const auto number = unsigned(&item - items.data());
            item.usual.tag = number / 2;
            item.usual.whiteAsBlack = number % 2;
            GraphUnitOpt& builder = build(item.usual);
            builder.OwnerDraw(at(5, 20), at(20, 5), &item, draw, nullptr, false, false);
            item.unit = builder.GetLastGraphUnitData();
        }
    }
    // Keeps a pointer to the property instead of a copy, so the property has to last until the
    // unit is built. Each call starts an entity with the next number.
    GraphUnitOpt& build(const Ky::stuLineGraphProperty& property) {
        look.graphProperty = const_cast<Ky::stuLineGraphProperty*>(&property);
        look.unitFlags = SpaceData::kUnderneath;
        builder.ReInitOpt(++last);
        builder.SetDisplayParam(&look);
        return builder;
    }
    static bool draw(CDC*, int, int, int, int, int, int, int, DWORD, void* data) {
        Item& item = *static_cast<Item*>(data);
        const auto* const found = static_cast<Ky::stuLineGraphProperty*>(item.unit->graphProperty());
        // Remembers the first pointer and expects the same one in later paints, so a host may hold
        // on to it.
        if (!item.found) item.found = found;
        EXPECT_EQ(item.found, found) << "one copy for all paints";
        // Runs before the checks below, which read through the pointer again. They show that it
        // survives a nested paint, the end of the display and the removal of its own unit.
        if (const auto act = std::exchange(item.view.meanwhile, nullptr)) act(item);
        EXPECT_EQ(found->pColor->value, kShown);
        EXPECT_EQ(found->tag, item.usual.tag);
        EXPECT_EQ(found->whiteAsBlack, item.usual.whiteAsBlack);
        return true;
    }
    std::uint8_t dimming = 100;
    std::array<Item, 3> items{Item{*this, {}}, Item{*this, {}}, Item{*this, {}}};
    std::function<void(Item&)> meanwhile;
    Ky::stuDisplayParam look;
    GraphUnitOpt builder{display, true};
    std::int64_t last = 0;
};

TEST(Paint, WhatTheHostFindsBehindItsUnitLasts) {
    const struct {
        const char* what;
        std::function<void(HostView::Item&)> act;
        // The colour expected at (10, 25). It is black unless the action builds a line there.
        DWORD line = 0;
    } cases[] = {
        {"nothing", [](HostView::Item&) {}},
        {"paints, and ends the display in there",
         [](HostView::Item& item) {
             HostView& view = item.view;
             // Waits for the next item that is drawn, which happens in the nested paint. The
             // display so ends two paints deep, and the outer item must still find its property.
             view.meanwhile = [](HostView::Item& inner) {
                 inner.view.document->DispalyTable()->RemoveRcord(inner.view.display);
             };
             view.paint();
             EXPECT_EQ(item.unit->graphProperty(), item.found);
         }},
        {"builds a line with it",
         [](HostView::Item& item) { item.view.build(*item.found).Line(item.view.at(2, 25), item.view.at(38, 25)); },
         HostView::kShown},
        {"removes the unit", [](HostView::Item& item) { KyDisplay::RemoveSpaceData(item.unit, item.view.display); }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        HostView view;
        view.meanwhile = c.act;
        // The action runs in the first round. The others show whether later paints still hand out
        // the same copy.
        for (int i = 0; i < 3; ++i) {
            KyDisplay::InvalidateAllBufer(view.display);
            view.paint();
        }
        EXPECT_EQ(view.pixel(10, 25), c.line);
        // Dimming works on the copy and leaves the host's own property white.
        for (const auto& item : view.items) EXPECT_EQ(item.usual.color.value, 0xFFFFFFu);
    }
}

// In the same chain as what the host draws, or in a later one.
TEST(Paint, TheHostRemovesAnEntityBeforeItIsDrawn) {
    for (const unsigned order : {0x10000, 0x20000}) {
        View view;
        const auto draw = [](CDC*, int, int, int, int, int, int, int, DWORD, void* display) {
            // Entity 4 is the polyline: the owner-drawn unit is 1 and the two lines are 2 and 3.
            return KyDisplay::RemoveSpaceData(4, display);
        };
        view.entity().OwnerDraw(view.at(5, 20), view.at(20, 5), view.display, draw, nullptr, false, false);
        // These two stay. They show that the paint goes on with the rest of the chain after one of
        // its units has gone.
        for (const int y : {22, 28}) SpaceData::ModifyDisplayOrder(view.addLine(2, y, 38, y), order);
        GraphUnitOpt& builder = view.entity();
        builder.Lines({view.at(2, 25), view.at(38, 25), view.at(38, 2)}, false, false);
        SpaceData::ModifyDisplayOrder(builder.GetLastGraphUnitData(), order);
        view.paint();
        EXPECT_EQ(view.pixel(10, 22), 0xFFFFFFu) << order;
        EXPECT_EQ(view.pixel(10, 25), 0u) << order;
        EXPECT_EQ(view.pixel(10, 28), 0xFFFFFFu) << order;
    }
}

// Each time the next paint shows what a full redraw does.
TEST(Paint, TheHostChangesThePictureWhileItsUnitIsDrawn) {
    static std::function<void()> meanwhile;
    const auto draw = [](CDC*, int, int, int, int, int, int, int, DWORD, void*) {
        if (const auto act = std::exchange(meanwhile, nullptr)) act();
        return true;
    };
    const struct {
        const char* what;
        std::function<void(View&)> act;
    } cases[] = {
        {"a background", [](View& v) { KyDisplay::SetBkColor(v.display, kBackground); }},
        {"a new line", [](View& v) { v.addLine(0, 15, 39, 15), KyDisplay::InvalidateAllBufer(v.display); }},
        {"a highlighted line less", [](View& v) { KyDisplay::RemoveSpaceData(5, v.display); }},
        {"a pick, which links the units anew",
         [](View& v) {
             // A rectangle over the whole view, so the search links the units while the paint is
             // still going through them. The result itself isn't needed and is deleted.
             const KtGePoint2d a = v.at(0, 29), b = v.at(39, 0);
             delete KyDisplay::GetFastSelectData(a.x, a.y, b.x, b.y, v.display, SpaceData::kCross, false);
         }},
    };
    for (const auto& c : cases) {
        View view;
        view.entity().OwnerDraw(view.at(5, 20), view.at(20, 5), nullptr, draw, nullptr, false, false);
        // The lines are the entities 2 to 9, and the odd i are highlighted. Entity 5, which one
        // case removes, has i = 3 and is one of these.
        for (int i = 0; i < 8; ++i)
            SpaceData::SetEntityDisplayDataVirtualFalg(view.addLine(2, i * 3, 38, i * 3 + 2), i % 2);
        meanwhile = [&] { c.act(view); };
        view.paint();
        EXPECT_FALSE(meanwhile) << c.what;
        // The paint before may have shown a mixture, since the change came in the middle of it.
        // This one has to put it right without being told.
        view.paint();
        EXPECT_TRUE(view.staysWhenRedrawn()) << c.what;
    }
}

// What the index holds then lies where the old units were, which other chains and layers still had to draw.
TEST(Paint, TheHostDrawsEverythingAnewWhileItsUnitIsDrawn) {
    static std::function<void()> meanwhile;
    const auto draw = [](CDC*, int, int, int, int, int, int, int, DWORD, void*) {
        if (const auto act = std::exchange(meanwhile, nullptr)) act();
        return true;
    };
    const std::function<void(View&)> empties[] = {
        [](View& v) { KyDisplay::ReSetSpaceData(v.display); },
        [](View& v) { KyDisplay::ViewData(v.display)->ZoomWindowOfAlwaysReCalc(0, 0, 400, 300, nullptr, -1); },
    };
    const auto fill = [](View& v, DWORD colour) {
        // 3000 lines and another 750 in a later chain, so that the second filling takes up the
        // places of the first. The remainders keep the lines within the view of 40 by 30.
        for (int i = 0; i < 3000; ++i) {
            v.addLine(i % 37, i % 23, i % 37 + 3, i % 23 + 4, colour);
            if (i % 4 == 0) SpaceData::ModifyDisplayOrder(v.addLine(i % 37, i % 29, 39, 29, colour), 0x20000);
        }
    };
    for (const auto& empty : empties)
        for (const bool isHighlighted : {false, true}) {
            View view;
            GraphUnitOpt& builder = view.entity();
            builder.OwnerDraw(view.at(5, 20), view.at(20, 5), nullptr, draw, nullptr, false, false);
            KyDisplay::SetEntityDisplayDataVirtualFalg(builder.GetLastGraphUnitData(), isHighlighted);
            fill(view, 0xFF0000);
            KyDisplay::SetEntityDisplayDataVirtualFalg(view.addLine(2, 2, 30, 20), true);
            // Replaces the red lines by green ones while the paint still has red ones before it.
            // Going on with the old units would read what now belongs to others.
            meanwhile = [&] { empty(view), fill(view, 0x00FF00); };
            view.paint();
            EXPECT_FALSE(meanwhile);
            view.paint();
            EXPECT_TRUE(view.staysWhenRedrawn());
        }
}

TEST(Paint, AWindowIsClosedWhileACommandWaits) {
    struct Cycle : KyTmpMessageCycle {
        using KyTmpMessageCycle::KyTmpMessageCycle;
    };
    PaintView view;
    Cycle cycle(view.document.get());
    host::Frame other;
    other.post([&] {
        // Lives until the command ends, which is after its window has been destroyed, so putting
        // the cursor back has to work without one.
        const KySpecialCursor shape(view.display, KyCursorDrawManager::kPickBox);
        // Doesn't return until SetExit is called. Meanwhile the messages posted below are handled
        // inside it.
        Ky::MessageCycleManager().DoMessageCycle(&cycle);
        host::told.push_back("the command goes on");
    });
    host::runLoop({[&] { other.post([&] { view.document->GetView()->DestroyWindow(); }); },
                   [&] {
                       other.post([&] {
                           view.paint();
                           EXPECT_FALSE(view.cursor().DrawCursor({7, 7}, nullptr));
                           // Lets the waiting command continue, which then leaves the note that
                           // the test expects.
                           cycle.SetExit(1);
                       });
                   }});
    EXPECT_THAT(host::tellings(), ElementsAre("the command goes on"));
}

TEST(Paint, FollowsTheWindowsSize) {
    PaintView view;
    view.paint();
    view.document->GetView()->MoveWindow({0, 0, 62, 52});
    KyDisplay::ViewData(view.display)->SetViewSize(60, 50, true);
    view.paint();
    // The last pixel of the larger view, outside the first picture of 40 by 30, so a kept picture
    // of the old size would not reach it.
    EXPECT_EQ(view.pixel(59, 49), kBackgroundPixel);
}
}  // namespace
