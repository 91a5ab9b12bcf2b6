// The demo in the test's own process: what is selected, thousands of random inputs, and windows that come and go.
#include <gmock/gmock.h>

#include <functional>
#include <random>

#include "demo/Services.h"
#include "demo/Sheet.h"
#include "demo/Window.h"
#include "inc/InformationFace.h"
#include "inc/KyDispalyTable.h"
#include "inc/KyDisplay.h"
#include "inc/KyKernel.h"
#include "inc/KySystemEventManager.h"
#include "inc/KyViewBase.h"
#include "platform/test.h"
#include "tests/Picture.h"

namespace {
using platform::Resource;

// Members are built in the order of their declaration, so the kernel has its services before the
// window is made, and the window stands before the constructor's body hands its address to Ky.
// Messages are only posted here; nothing happens until work() dispatches them.
struct Host : ::testing::Test {
    Host() { Ky::SetMainWnd(&window); }

    HWND view() { return window.document().GetView()->m_hWnd; }
    void press(int key) { PostMessageW(view(), WM_KEYDOWN, static_cast<WPARAM>(key), 0); }

    // From one place on the sheet to another.
    const demo::EntityIds& drag(KtGePoint2d from, KtGePoint2d to) {
        // The place is turned into a pixel when it is posted, with the view as it is then, and the
        // fraction is cut off.
        const auto post = [&](UINT message, WPARAM flags, KtGePoint2d at) {
            const KtGePoint3d pixel = window.document().View().DpointToVpoint(at);
            PostMessageW(view(), message, flags, MakeParam(int(pixel.x), int(pixel.y)));
        };
        post(WM_LBUTTONDOWN, MK_LBUTTON, from);
        post(WM_MOUSEMOVE, MK_LBUTTON, to);
        post(WM_LBUTTONUP, 0, to);
        work();
        // This refers to the document's own selection, which the next drag changes; a test that
        // needs it later copies it.
        return window.document().Selected();
    }

    // A step of the mouse, a button, the wheel or a key.
    void act() {
        // One call in ten presses a key, one turns the wheel, three move the mouse and five use a
        // button. Only wheel and moves draw a new place, so buttons act where the mouse was last.
        constexpr UINT kButtons[] = {WM_LBUTTONDOWN, WM_LBUTTONUP, WM_MBUTTONDOWN,  WM_MBUTTONUP,
                                     WM_RBUTTONDOWN, WM_RBUTTONUP, WM_LBUTTONDBLCLK};
        constexpr int kKeys[] = {'F', 'B', 'W', 'A', 'M', VK_ESCAPE, VK_RETURN, VK_SPACE};
        const auto below = [&](int n) { return static_cast<int>(random() % static_cast<unsigned>(n)); };
        const int what = below(10);
        if (what == 0) return press(kKeys[below(std::size(kKeys))]);
        if (what < 5) mouse = {below(900), below(670)};
        const LPARAM place = MakeParam(mouse.x, mouse.y);
        if (what == 1) {
            // The high word holds the turn: 120 is one notch forward, -120 one back.
            PostMessageW(view(), WM_MOUSEWHEEL, MakeParam(0, below(2) ? 120 : -120), place);
        } else if (what < 5) {
            PostMessageW(view(), WM_MOUSEMOVE, held, place);
        } else {
            const UINT button = kButtons[below(std::size(kButtons))];
            // The message numbers run left, right, middle, with down, up and double click for
            // each, so comparing with the first of a group tells the button.
            const WPARAM flag = button < WM_RBUTTONDOWN   ? MK_LBUTTON
                                : button < WM_MBUTTONDOWN ? MK_RBUTTON
                                                          : MK_MBUTTON;
            // Within each group of three the release has remainder 1: WM_RBUTTONUP is 4 after
            // WM_LBUTTONDOWN, and 4 % 3 is 1, so its flag is cleared. A press or a double click,
            // remainder 0 or 2, sets it.
            held = (button - WM_LBUTTONDOWN) % 3 == 1 ? held & ~flag : held | flag;
            PostMessageW(view(), button, held, place);
        }
    }

    // Dispatches what waits. Each time that nothing does, also while a command waits, the user does the next thing;
    // false: there is none.
    static void work(std::function<bool()> next = [] { return false; }) {
        bool isOver = false;
        // When next() has nothing more, an empty message is posted so that GetMessageW returns
        // instead of waiting, and isOver ends the loop. The loop looks at isOver only after a
        // dispatch has returned, so next() has to end a waiting command before it says false.
        platform::test::on_empty_queue([&] { return next() || (isOver = PostMessageW(nullptr, 0, 0, 0)); });
        for (MSG message; !isOver && GetMessageW(&message, nullptr, 0, 0);)
            if (!AfxPreTranslateMessage(&message)) DispatchMessageW(&message);
        // The callback refers to locals of this call, so it must not outlast it.
        platform::test::on_empty_queue(nullptr);
    }
    void play(int inputs) {
        // Inputs come first, then two Escapes, each only once the queue is empty. play(0)
        // therefore posts just the two Escapes.
        work([&, end = 2]() mutable {
            if (inputs-- > 0) return act(), true;
            return end-- > 0 && (press(VK_ESCAPE), true);  // ends a command, and the selection
        });
    }

    // The whole sheet, as at first.
    picture::Sheet reset() {
        // The Switch calls turn a setting over, so each is made only when the setting differs from
        // the one at the start.
        demo::Document& document = window.document();
        if (KyDisplay::GetBkColor(document.DisplayHandle()) != 0) document.SwitchBackground();
        if (!KyDisplay::GetIsShowWidth(document.DisplayHandle())) document.SwitchWidths();
        if (!document.View().GetHightQualityDraw()) document.SwitchSmoothing();
        document.ShowBand({});
        document.ZoomAll();
        // act() goes on from these two, so they must be the same before a sequence can be repeated
        // from the same seed.
        mouse = {5, 5}, held = 0;
        PostMessageW(view(), WM_MOUSEMOVE, 0, MakeParam(5, 5));
        play(0);
        return shown();
    }
    // What is still posted is dispatched first, so that the picture includes its effect.
    picture::Sheet shown() {
        work();
        return picture::Sheet(platform::test::picture(view()));
    }
    // The order of kinds is fixed, so two results can be compared as they are.
    static std::vector<long long> inUse() {
        std::vector<long long> amounts;
        for (const Resource r : {Resource::pool, Resource::globalMemory, Resource::bitmap, Resource::region,
                                 Resource::font, Resource::window})
            amounts.push_back(platform::test::live(r));
        return amounts;
    }

    // Stays above window: the comma runs InitKernel and then gives true, all before the window's
    // constructor.
    const bool started = (Ky::InitKernel(new demo::Services), true);
    demo::Window window{900, 700};
    std::mt19937 random;
    CPoint mouse;
    WPARAM held = 0;
};

TEST_F(Host, DragsSelectWhatTheyHoldOrToTheLeftWhatTheyCross) {
    const KtGePoint2d a(285, 50), b(295, 60);  // in between runs a line of the title block
    EXPECT_GT(drag({-2, -2}, {422, 299}).size(), 100u);
    // The line is longer than this small box, so a drag to the right doesn't hold it whole. That
    // nothing is selected also shows that a drag replaces the selection before it.
    EXPECT_EQ(drag(a, b).size(), 0u);
    const demo::EntityIds line = drag(b, a);
    EXPECT_EQ(line.size(), 1u);
    // A drag without length is a click: nothing lies at this corner, while the next one hits the
    // line itself.
    EXPECT_EQ(drag(a, a).size(), 0u);
    EXPECT_EQ(drag({290, 55}, {290, 55}), line);
    window.document().ZoomAll();
    EXPECT_EQ(window.document().Selected(), line);

    const KyViewData& view = window.document().View();
    const double angle = M_PI * 3 / 4;  // what lies to the left in the window lies to the right on the sheet
    KyDisplay::ViewData(window.document().DisplayHandle())->ZoomW(0, 0, 1, 1, &angle);
    // ZoomW turned the view but left only a piece of 1 x 1 in it, so the whole sheet is fetched
    // back before places are taken.
    window.document().ZoomAll();
    const KtGePoint3d middle = view.DpointToVpoint(KtGePoint2d(290, 55));
    // The offsets are in pixels of the window, whose left and right decide how a drag selects, not
    // those of the sheet.
    const auto beside = [&](int pixels) { return view.VpointToDpoint2d({middle.x + pixels, middle.y + pixels}); };
    EXPECT_EQ(drag(beside(-4), beside(4)).size(), 0u);
    EXPECT_EQ(drag(beside(4), beside(-4)), line);
}

TEST_F(Host, EscAndCommandsEndADrag) {
    const picture::Sheet before = reset();
    const auto post = [&](UINT message, WPARAM flags, int at) {
        PostMessageW(view(), message, flags, MakeParam(at, at));
    };
    for (const int key : {VK_ESCAPE, int('M')}) {
        post(WM_LBUTTONDOWN, MK_LBUTTON, 5);
        post(WM_MOUSEMOVE, MK_LBUTTON, 600);
        press(key);
        // After 'M' a command waits inside the dispatch, and only an Escape lets work() return.
        // After Escape no command runs and this ends at once.
        work([&] { return window.document().IsRuningCommand() && (press(VK_ESCAPE), true); });
        // Back to where reset() left the mouse, or the cursor alone would make the pictures
        // differ.
        post(WM_MOUSEMOVE, 0, 5);
        EXPECT_TRUE(picture::same(shown(), before)) << key;
        // The button comes up after its drag has ended, and must not select anything.
        post(WM_LBUTTONUP, 0, 600);
        work();
        EXPECT_EQ(window.document().Selected().size(), 0u) << key;
    }
}

TEST_F(Host, ZoomsKeepThePointUnderTheMouse) {
    demo::Document& document = window.document();
    // The point is taken once, before the first zoom, so errors of all thirty steps add up in the
    // comparison.
    const KtGePoint2d pixel(123, 456), point = document.View().VpointToDpoint2d(pixel);
    for (int i = 0; i < 30; ++i) {
        // Three steps in and two out make 1.25 * 1.25 * 1.25 * 0.8 * 0.8 = 1.25 for each five, so
        // the scale ends near 3.8 times the first.
        document.Zoom(i % 5 < 3 ? 1.25 : 0.8, pixel);
        const KtGePoint3d now = document.View().DpointToVpoint(point);
        ASSERT_NEAR(now.x, pixel.x, 1e-5) << i;
        ASSERT_NEAR(now.y, pixel.y, 1e-5) << i;
    }
}

TEST_F(Host, TheStatusLineTellsThePlaceUnderTheMouse) {
    demo::Document& document = window.document();
    document.Zoom(4, {0, 0});
    PostMessageW(view(), WM_MOUSEMOVE, 0, MakeParam(123, 456));
    // In the second round the mouse hasn't moved, but F has changed the view, so the same pixel
    // must be told as another place.
    for (const char* const when : {"after a move", "after F"}) {
        work();
        const KtGePoint2d place = document.View().VpointToDpoint2d({123, 456});
        double x, y, z;
        document.GetInformationFace()->GetCursorCoord(x, y, z);
        EXPECT_NEAR(x, place.x, 1e-9) << when;
        EXPECT_NEAR(y, place.y, 1e-9) << when;
        press('F');
    }
}

// Highlights that the document doesn't know of last as long as the units.
TEST_F(Host, ZoomsBuildUnitsOnlyForAMuchFinerScaleOrANewSquare) {
    demo::Document& document = window.document();
    // Turns the highlights in the view over; false when there were none.
    const auto highlight = [&](bool on) {
        std::vector<SpaceData::stuGraphUnit*> chains;
        SpaceData::stuGraphUnit* highlighted = nullptr;
        KyDisplay::GetDisplayDataAndVirtual(chains, highlighted, document.DisplayHandle());
        // Turning off needs only the highlighted chain; its absence means that the units were
        // built anew since the highlight was set.
        if (!on) chains = {highlighted};
        for (SpaceData::stuGraphUnit* unit : chains)
            for (; unit; unit = unit->nextResult) KyDisplay::SetEntityDisplayDataVirtualFalg(unit, on);
        KyDisplay::InvalidateAllBufer(document.DisplayHandle());
        document.Repaint();
        return highlighted != nullptr;
    };
    // The factors multiply from the whole sheet: 1.4 keeps the units and 1.4 * 1.4 = 1.96 doesn't.
    // "in and out" passes 0.5, 0.25, 1, 1.4 and 0.42, so it never goes beyond 1.4.
    const struct {
        const char* name;
        std::vector<double> factors;
        bool keeps;
    } zooms[] = {{"in", {1.4}, true},
                 {"further in", {1.4, 1.4}, false},
                 {"out", {0.5}, true},
                 {"in and out", {0.5, 0.5, 4, 1.4, 0.3}, true},
                 {"out of the square", {0.5, 0.4, 0.3}, false}};
    for (const auto& zoom : zooms) {
        SCOPED_TRACE(zoom.name);
        document.ZoomAll();
        highlight(true);
        for (const double factor : zoom.factors) document.Zoom(factor, {400, 300});
        EXPECT_EQ(highlight(false), zoom.keeps);

        const picture::Sheet kept = shown();
        // Two switches leave the setting as it was, but the units are new.
        document.SwitchWidths(), document.SwitchWidths();  // builds
        const picture::Sheet built = shown();
        int others = 0;
        // The shift drops the top byte, so only the colour counts: a difference of 0xFF000000
        // becomes 0.
        for (std::size_t i = 0; i < built.pixels.size(); ++i) others += (kept.pixels[i] ^ built.pixels[i]) << 8 != 0;
        EXPECT_LT(others, picture::painted(built) / 5) << "curves may have fewer chords";
    }
}

// The same inputs a second time need no more than the first time.
TEST_F(Host, ThreeThousandInputs) {
    const picture::Sheet before = reset();
    std::vector<long long> amounts[2];
    for (auto& amount : amounts) {
        // The same seed, after the same reset(), gives the same inputs in both rounds. The amounts
        // are read after reset() too, so that they belong to the same state.
        random.seed(1);
        play(1500);
        EXPECT_TRUE(picture::same(reset(), before));
        amount = inUse();
    }
    EXPECT_EQ(amounts[0], amounts[1]);
}

TEST_F(Host, WindowsComeAndGo) {
    std::vector<long long> amounts;
    for (int i = 0; i < 20; ++i) {
        {
            demo::Window other(300 + i, 200 + i);
            work();
            // Odd windows are destroyed before their destructor runs, even ones by it; both ways
            // must give back the same.
            if (i % 2) other.DestroyWindow();
        }
        // The first two rounds, one of each way, may still create what stays; from the third on
        // nothing may be added.
        if (i < 2)
            amounts = inUse();
        else
            EXPECT_EQ(inUse(), amounts);
    }
}

// A second view of the document, with a display of its own.
struct SecondView : KyViewBase {
    explicit SecondView(demo::Window& window) : KyViewBase(&window.document()) {
        Create({0, 0, 400, 300}, &window, 3);
        display = GetDoc()->DispalyTable()->CreateRecord(this);
        demo::Draft draft(display);
        demo::sheet::draw(draft);
    }
    ~SecondView() override { GetDoc()->DispalyTable()->RemoveRcord(display); }
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        if (message != WM_PAINT) return KyViewBase::WindowProc(message, wParam, lParam);
        // Made even though it is only passed on: it marks the window as painted, without which
        // WM_PAINT would come again and again.
        CPaintDC dc(this);
        KyDisplay::UpdateDisplay(GetDoc(), display, &dc);
        return 0;
    }
    void* display = nullptr;
};

TEST_F(Host, TwoViewsOfOneDocument) {
    const picture::Sheet before = reset();
    // Read before the first second view, so that even that one must leave nothing behind.
    const auto amounts = inUse();
    for (int i = 0; i < 5; ++i) {
        const SecondView second(window);
        work();
        EXPECT_GT(picture::painted(platform::test::picture(second.m_hWnd)), 1000);
        EXPECT_TRUE(picture::same(reset(), before));
    }
    EXPECT_EQ(inUse(), amounts);
}

// A right click, like Enter, gives no point: the command ends with it.
TEST_F(Host, ARightClickEndsMeasuring) {
    int step = 0;
    // Starts as true, so the test also fails if the third step is never reached.
    bool runsOn = true;
    work([&] {
        if (++step == 1) return press('M'), true;
        if (step == 2) return PostMessageW(view(), WM_RBUTTONDOWN, MK_RBUTTON, MakeParam(50, 50)) != 0;
        // The state is noted before Escape, which ends the command in case the right click didn't,
        // so that work() can't hang.
        if (step == 3) return runsOn = window.document().IsRuningCommand(), press(VK_ESCAPE), true;
        return false;
    });
    EXPECT_FALSE(runsOn);
}

// The other one works on.
TEST_F(Host, ASecondWindowIsClosedInTheMiddleOfACommand) {
    // With 0 the window goes while the command waits for its first point, with 1 after one click.
    for (const int clicks : {0, 1}) {
        auto second = std::make_unique<demo::Window>(300, 200);
        const HWND itsView = second->document().GetView()->m_hWnd;
        int step = 0;
        work([&] {
            if (step++ == 0) return PostMessageW(itsView, WM_KEYDOWN, 'M', 0) != 0;
            if (step - 2 < clicks) return PostMessageW(itsView, WM_LBUTTONDOWN, MK_LBUTTON, MakeParam(50, 50)) != 0;
            // The exchanged pointer is a temporary, so the window is destroyed at the end of this
            // statement, inside its own command's wait. The message to the other view is posted
            // before that. On the next call the pointer is null, which ends work().
            return std::exchange(second, nullptr) && PostMessageW(view(), WM_MOUSEMOVE, 0, 0);
        });
        EXPECT_FALSE(KySystemEventManager::IsSuddenExitApping());
        EXPECT_GT(drag({-2, -2}, {422, 299}).size(), 100u);
    }
}

TEST_F(Host, TheWindowIsClosedInTheMiddleOfACommand) {
    int step = 0;
    // The close is posted only once the queue is empty again after 'M', so it arrives while the
    // command waits.
    work([&] {
        if (++step > 2) return false;
        return step == 1 ? (press('M'), true) : PostMessageW(window.m_hWnd, WM_CLOSE, 0, 0) != 0;
    });
    EXPECT_TRUE(KySystemEventManager::IsSuddenExitApping());
    EXPECT_FALSE(IsWindow(window.m_hWnd));
}
}  // namespace
