/*
 * Checks displays from their creation to their release, and the temporary objects listed in them,
 * through the calls a host makes. Most tests take a View, which brings a document, a window and a
 * display, then change something and compare pixels or the log in host::told. Destructors, draw
 * functions and a listener write to that log, and host::tellings() hands it over and empties it,
 * so an expectation sees just what came since the last reading. Displays made with InitDisplay()
 * are released by the test itself, while those of a document's table end with the table's record
 * or the document.
 */
#include <gmock/gmock.h>

#include "inc/KyCursorDrawManager.h"
#include "inc/KyDisplayDC.h"
#include "inc/KyDrawCoordObject.h"
#include "inc/KyTempDisplayObjectControl.h"
#include "tests/display/View.h"

namespace {
using ::testing::ElementsAre;
using ::testing::IsEmpty;

TEST(Displays, BeginWithTheSettingsOfTheirView) {
    Ky::SetDefBkColor(0x112233);
    // Without a view there is nothing to take settings from: the background is the default colour
    // set just before, and the transform is 100 wide rather than empty.
    void* const plain = KyDisplay::InitDisplay(nullptr);
    EXPECT_EQ(KyDisplay::TraitsView(plain), nullptr);
    EXPECT_EQ(KyDisplay::TraitsViewData(plain)->GetVxlong(), 100);
    EXPECT_EQ(KyDisplay::GetBkColor(plain), 0x112233u);

    View view;
    KyViewBase& window = *view.document->GetView();
    // The window needs its settings before InitDisplay() runs, because the display takes them
    // over. From then on the two are separate, as the change to colour 5 further down shows.
    window.SetBkColor(0xABCDEF);
    window.SetBkGradientColor(0x010203, 1);
    window.SetShowWidth(true);
    window.SetShowWidthScale(3);
    window.SetIsReverseDrawXY(true);
    window.SetDefaultCursor(LoadStandardCursor(IDC_ARROW));
    void* const display = KyDisplay::InitDisplay(&window);
    EXPECT_EQ(KyDisplay::TraitsDoc(display), view.document.get());
    EXPECT_EQ(KyDisplay::ViewData(display)->GetVxlong(), 40);
    EXPECT_EQ(KyDisplay::ViewData(display)->GetVylong(), 30);
    // The temporary View lives until the end of the whole statement, so its display is still there
    // when the width is read. Even a window of 0 by 0 gets a transform with an extent.
    EXPECT_EQ(KyDisplay::ViewData(View(0, 0).display)->GetVxlong(), 2) << "an empty window";
    EXPECT_EQ(KyDisplay::GetBkColor(display), 0xABCDEFu);
    int mode = 0;
    EXPECT_EQ(KyDisplay::GetBkGradientColor(display, mode), 0x010203u);
    EXPECT_EQ(mode, 1);
    EXPECT_TRUE(KyDisplay::GetIsShowWidth(display));
    EXPECT_EQ(KyDisplay::GetShowWidthScale(display), 3);
    EXPECT_TRUE(KyDisplay::TraitsKyDrawCoordObject(display)->IsReverseDrawXY());
    EXPECT_EQ(KyDisplay::TraitsCursorDrawManager(display)->ChangeCursor(KyCursorDrawManager::kCross),
              KyCursorDrawManager::kNoDrawCursor);

    // The setter returns the colour it replaces, so 0xABCDEF comes back here and 5 is read
    // afterwards.
    EXPECT_EQ(KyDisplay::SetBkColor(display, 5), 0xABCDEFu);
    EXPECT_EQ(KyDisplay::GetBkColor(display), 5u);
    EXPECT_EQ(window.GetBkColor(), 0xABCDEFu) << "the view keeps its own";
    KyDisplay::Release(display);
    KyDisplay::Release(plain);
}

// Tells of its end, and asks for its view and transform then, as host objects do.
struct LastWords : KyTempDisplayObjectNoBuffer {
    explicit LastWords(std::string n) : name(std::move(n)) {}
    ~LastWords() override {
        // In all tests below the answer is "without a view": the display is cut off from its view
        // before its objects end, yet GetViewData() must still give them a transform with a width.
        host::told.push_back(name + (GetView() ? " with a view" : " without a view"));
        EXPECT_GT(GetViewData().GetVxlong(), 0);
    }
    void Draw(CDC*) const override {}
    std::string name;
};
void leaveWords(void* display, const char* name) {
    KyDisplay::TraitsTempDispObjControlNoBuffer(display)->Append(new LastWords(name), false);
}

struct Listener : KySystemEventReactor {
    // The manager is given the bare address of this object, so the destructor has to take it out
    // again before the object is gone.
    Listener() { Ky::SystemEventManager().RegisterReactor(this); }
    ~Listener() { Ky::SystemEventManager().RemoveReactor(this); }
    void BeginDestoryDispalyHandle(void* display) override {
        // A search space that can still be reached shows that the listener is called before the
        // display is taken apart.
        host::told.push_back(KyDisplay::TraitsSearchSpace(display) ? "a display ends" : "nothing ends");
    }
};

TEST(Displays, EndOnceAndLeaveNothingBehind) {
    // Names the condition that may fail in this test: a search of the table that finds no record,
    // as in the second RemoveRcord(third).
    platform::test::expect({L"found != displays_.end()"});
    const Listener listener;
    View view;
    KyDispalyTable& table = *view.document->DispalyTable();
    leaveWords(view.display, "first");
    void* const second = table.CreateRecord(view.document->GetView());
    void* const third = table.CreateRecord(view.document->GetView());
    leaveWords(second, "second");
    leaveWords(third, "third");
    EXPECT_EQ(table.DisplayHandle(), view.display);
    // Returns the display that was current until now. Since third is the current one afterwards,
    // its removal below leaves the table with no current display instead of falling back on
    // another.
    EXPECT_EQ(table.SetCurDisplayData(third), view.display);

    // The handles are appended to what the vector holds already, so the null at its front stays.
    std::vector<void*> all{nullptr};
    table.GetAllDisplayHandle(all);
    EXPECT_THAT(all, ElementsAre(nullptr, view.display, second, third));

    table.RemoveRcord(third);
    EXPECT_EQ(table.DisplayHandle(), nullptr);
    table.RemoveRcord(third);  // nobody is told, nothing is freed
    EXPECT_THAT(host::tellings(), ElementsAre("a display ends", "third without a view"));

    // An ended handle may still be passed to all of these calls. They answer with null or false,
    // InvalidateMoveView() with true, and the Release() adds nothing to the log read at the end.
    EXPECT_EQ(KyDisplay::TraitsViewData(third), nullptr);
    EXPECT_FALSE(KyDisplay::ReSetSpaceData(third));
    EXPECT_EQ(KyDisplay::GetDataFromPointForFastExitWhenMessage(5, 5, third, 0), nullptr) << "the mouse is over it";
    EXPECT_TRUE(KyDisplay::InvalidateMoveView(3, 3, third));
    KyDisplay::UpdateDisplay(view.document.get(), third);
    KyDisplay::Release(third);
    // The document ends its two remaining displays in the order of the table. Unlike
    // RemoveRcord(), this does not call the listener, or the log would hold "a display ends" as
    // well.
    view.document.reset();
    EXPECT_THAT(host::tellings(), ElementsAre("first without a view", "second without a view"));
}

TEST(Displays, OutliveTheirView) {
    View view;
    // This display is not in the document's table, so the end of the document only takes its view
    // away. Its objects live on until Release().
    void* const display = KyDisplay::InitDisplay(view.document->GetView());
    leaveWords(display, "orphan");
    view.document.reset();
    EXPECT_EQ(KyDisplay::TraitsView(display), nullptr);
    KyDisplay::UpdateDisplay(nullptr, display);
    KyDisplay::Release(display);
    EXPECT_THAT(host::tellings(), ElementsAre("orphan without a view"));
}

TEST(Displays, LendTheirTransform) {
    void* const display = KyDisplay::InitDisplay(nullptr);
    KyViewData* const own = KyDisplay::TraitsViewData(display);
    // Declared outside the block, so that it outlives the time for which it is lent. The display's
    // own transform is kept meanwhile, and the same address is back after the block.
    KyViewData other(nullptr, 7, 7);
    {
        const KyDispalyTempReplaceViewData lent(&other, display);
        EXPECT_EQ(KyDisplay::TraitsViewData(display), &other);
    }
    EXPECT_EQ(KyDisplay::TraitsViewData(display), own);
    KyDisplay::Release(display);
}

// The host hears of the end of its data, and ends the display or paints it.
TEST(Displays, TheHostMayUseThemWhileItsDataEnds) {
    // Static, so that release can reach it without a capture.
    static std::function<void()> meanwhile;
    const auto draw = [](CDC* dc, int, int, int, int, int, int, int, DWORD, void* data) {
        // The comma makes the result true in any case; the pixel is set only if there is data.
        return data && dc->SetPixel(5, 5, RGB(255, 255, 255)), true;
    };
    const auto release = [](void*) {
        // Emptied before it is called, so that units released during the action do not start it
        // again. An empty function afterwards also proves that release was called.
        if (const auto act = std::exchange(meanwhile, nullptr)) act();
        return true;
    };
    const auto add = [&](View& view) {
        view.entity().OwnerDraw(view.at(5, 20), view.at(20, 5), &view, draw, release, false, false);
    };
    for (const auto empty : {&KyDisplay::ReSetSpaceData, &KyDisplay::FreeAllImageData}) {
        View view;
        for (int i = 0; i < 3; ++i) add(view);
        meanwhile = [&] { view.paint(); };
        EXPECT_TRUE(empty(view.display));
        view.paint();
        EXPECT_EQ(picture::painted(view.window()), 0);

        add(view);
        // With a second record the table still has a display left when the host removes
        // view.display in the middle of the call.
        view.document->DispalyTable()->CreateRecord(view.document->GetView());
        meanwhile = [&] { view.document->DispalyTable()->RemoveRcord(view.display); };
        empty == &KyDisplay::ReSetSpaceData ? static_cast<void>(empty(view.display))
                                            : view.document->DispalyTable()->FreeAllImageData();
        EXPECT_FALSE(meanwhile);
    }
}

// ---- Temporary objects

struct Shape : KyTempDisplayObject {
    explicit Shape(int n, bool autoFree = true) : number(n) { SetIsAutoFreeMem(autoFree); }
    ~Shape() override { host::told.push_back("end " + std::to_string(number)); }
    // Equal numbers make shapes equal, so a shape that was never listed can be used to find a
    // listed one. For an object of another class the cast gives null, and the answer is false.
    bool IsEqual(const KyTempDisplayObject& other) const override {
        const auto* const shape = dynamic_cast<const Shape*>(&other);
        return shape && shape->number == number;
    }
    void Draw(KyBmpDC*) const override { host::told.push_back("draw " + std::to_string(number)); }
    int number;
};

TEST(TemporaryObjects, AreDrawnInOrderAndFreedWhenTheyBelongToTheDisplay) {
    View view;
    KyTempDisplayObjectControl& list = *KyDisplay::TraitsTempDisplayObjectControl(view.display);
    // Lives on the stack, so the list must not free it. It also ends before view does, and
    // therefore has to be taken out of the list before the test is over.
    Shape mine(4, false);
    list.Append(new Shape(1), false);
    // True puts an object at the front, false at the end: 1, then 2 1, then 3 2 1, then 3 2 1 4.
    // The second Append() of mine neither moves it nor lists it twice.
    list.Append(new Shape(2), true);
    list.Append(new Shape(3), true);
    list.Append(&mine, false);
    list.Append(&mine, true);  // listed already
    EXPECT_EQ(mine.GetView(), view.document->GetView());

    view.paint();
    view.paint();  // the layer is still valid
    EXPECT_THAT(host::tellings(), ElementsAre("draw 3", "draw 2", "draw 1", "draw 4"));

    std::vector<KyTempDisplayObject*> found;
    EXPECT_TRUE(list.Get(&KyTempDisplayObject::classKyTempDisplayObject, found));
    EXPECT_EQ(found.size(), 5u) << "the axes too";
    EXPECT_FALSE(list.Get(&KyTempDisplayObjectNoBuffer::classKyTempDisplayObjectNoBuffer, found));

    {
        const Shape like(2, false);
        EXPECT_TRUE(list.Del(&like));
        EXPECT_THAT(host::tellings(), ElementsAre("end 2")) << "the listed one";
        EXPECT_FALSE(list.Del(&like));
    }
    // Drops the "end 2" that like itself wrote at the end of the block.
    host::tellings();
    EXPECT_TRUE(list.Del(&mine));
    EXPECT_THAT(host::tellings(), IsEmpty());
    view.paint();
    EXPECT_THAT(host::tellings(), ElementsAre("draw 3", "draw 1"));
    EXPECT_TRUE(list.Del(&KyTempDisplayObject::classKyTempDisplayObject));
    EXPECT_FALSE(list.Del(&KyTempDisplayObject::classKyTempDisplayObject));
    EXPECT_THAT(host::tellings(), ElementsAre("end 3", "end 1"));

    view.document->SetFastExit(true);
    EXPECT_FALSE(list.Get(&KyTempDisplayObject::classKyTempDisplayObject, found));
}

TEST(TemporaryObjects, WithoutBufferAreDrawnOnEveryPaint) {
    struct Mark : KyTempDisplayObjectNoBuffer {
        explicit Mark(int at) : x(at) {}
        void Draw(CDC* dc) const override { dc->SetPixel(x, 5, RGB(255, 255, 255)); }
        int x;
    };
    View view;
    auto& list = *KyDisplay::TraitsTempDispObjControlNoBuffer(view.display);
    auto* const mark = new Mark(3);
    list.Append(mark, false);
    list.Append(new Mark(9), false);
    view.paint();
    EXPECT_EQ(picture::painted(view.window()), 2);
    // Nothing is marked as changed: objects without a buffer are drawn afresh by each paint, so
    // the pixel at 3 disappears by itself.
    mark->x = 20;
    view.paint();
    EXPECT_EQ(view.pixel(20, 5), 0xFFFFFFu);
    EXPECT_EQ(view.pixel(3, 5), 0u);
    // False takes the object out without freeing it, so the test has to delete it.
    EXPECT_TRUE(list.Del(mark, false));
    EXPECT_FALSE(list.Del(mark, true));
    delete mark;
    // The mark at 9 is still listed, but this update leaves out the objects without a buffer, and
    // no pixel is painted.
    KyDisplay::UpdateDisplay(view.document.get(), view.display, nullptr, 0, 0, nullptr, 0, false);
    EXPECT_EQ(picture::painted(view.window()), 0);
}

TEST(TemporaryObjects, AreDrawnFromAListWithoutADisplay) {
    struct Mark : KyTempDisplayObjectNoBuffer {
        void Draw(CDC*) const override { host::told.push_back("mark"); }
    };
    KyTempDisplayObjectControl shapes(nullptr);
    shapes.Append(new Shape(1), false);
    shapes.Draw(nullptr);
    KyTempDisplayObjectControlNoBuffer marks(nullptr);
    marks.Append(new Mark, false);
    marks.Draw(nullptr);
    EXPECT_THAT(host::tellings(), ElementsAre("draw 1", "mark"));
}

TEST(TemporaryObjects, MayChangeTheirListWhileTheyAreDrawn) {
    struct Once : KyTempDisplayObjectNoBuffer {
        explicit Once(std::function<void()> f) : draw(std::move(f)) {}
        void Draw(CDC*) const override {
            const auto act = draw;  // it may end the object
            act();
        }
        std::function<void()> draw;
    };
    struct Buffered : KyTempDisplayObject {
        explicit Buffered(std::function<void()> f) : draw(std::move(f)) {}
        bool IsEqual(const KyTempDisplayObject& other) const override { return this == &other; }
        void Draw(KyBmpDC*) const override {
            const auto act = draw;  // it may end the object
            act();
        }
        std::function<void()> draw;
    };
    const auto tell = [](const char* what) { return [what] { host::told.push_back(what); }; };
    View view;
    {
        auto& list = *KyDisplay::TraitsTempDispObjControlNoBuffer(view.display);
        auto* const first = new Once(nullptr);
        auto* const second = new Once(tell("second"));
        // The first paint starts with first, second and third. This action ends the first two and
        // adds "new", so only third is still drawn; an object added during a paint waits for the
        // next one.
        first->draw = [&, first, second] {
            list.Append(new Once(tell("new")), false);
            list.Del(second, true);
            list.Del(first, true);
        };
        list.Append(first, false);
        list.Append(second, false);
        list.Append(new Once(tell("third")), false);
        view.paint();
        EXPECT_THAT(host::tellings(), ElementsAre("third"));
        view.paint();
        EXPECT_THAT(host::tellings(), ElementsAre("third", "new"));
        // Ends "third" and "new", which would otherwise write to the log in the second half.
        list.Del(&KyTempDisplayObjectNoBuffer::classKyTempDisplayObjectNoBuffer);
    }
    auto& list = *KyDisplay::TraitsTempDisplayObjectControl(view.display);
    // Both listed objects end while the first is drawn, so the second must not be drawn any more,
    // and the layer just built must not be kept as valid.
    list.Append(new Buffered([&] {
                    list.DelAll(true);
                    list.Append(new Buffered(tell("new")), false);
                }),
                false);
    list.Append(new Buffered(tell("second")), false);
    view.paint();
    EXPECT_THAT(host::tellings(), IsEmpty());
    view.paint();
    EXPECT_THAT(host::tellings(), ElementsAre("new")) << "the layer is built again";
}

TEST(TemporaryObjects, AxesAreTheHosts) {
    static void* shown;
    KyDrawCoordObject::SetDrawCoordFun([](CDC*, void* display, bool reverse, bool origin) {
        shown = display;
        return host::told.push_back(std::string(reverse ? "x" : "y") + (origin ? " with" : " without")), true;
    });
    // Null does not replace the function: the paints below still reach the one set above.
    KyDrawCoordObject::SetDrawCoordFun(nullptr);
    View view;
    KyDrawCoordObject& axes = *KyDisplay::TraitsKyDrawCoordObject(view.display);
    view.paint();
    EXPECT_EQ(shown, view.display);
    axes.SetIsDrawOriginPoint(false);
    axes.SetIsReverseDrawXY(true);
    // The axes are part of the buffered layer, so a changed setting shows only after that layer is
    // marked as invalid.
    KyDisplay::InvalidateTempObjectBufer(view.display);
    view.paint();
    axes.SetIsDrawCoord(false);
    KyDisplay::InvalidateTempObjectBufer(view.display);
    view.paint();
    EXPECT_THAT(host::tellings(), ElementsAre("y with", "x without"));
}
}  // namespace
