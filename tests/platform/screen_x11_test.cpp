/*
 * Runs the window layer against a real X server and looks at both ends: pixels are read from the
 * server's screen, while clicks and keys are sent in by an outside tool. A fixture starts the
 * server, makes it the current screen and puts a red view into a blue frame; tests then run the
 * message loop until what they expect has come about, since the server works in its own time.
 * Variants leave out shared memory or connect with a different pass. The rest tests the keyboard
 * on its own, and what happens when a display is missing or gets lost.
 */
#include <gmock/gmock.h>
#include <xcb/xcb.h>

#include <fstream>
#include <future>

#include "platform/window.h"
#include "platform/x11_keys.h"
#include "tests/Picture.h"
#include "tests/XServer.h"

namespace {
// As pixels, with red in the high byte. A COLORREF has it in the low one, so RGB(255, 0, 0) shows
// as 0xFF0000.
constexpr DWORD red = 0xFF0000, blue = 0x0000FF;

// Fills itself with its colour and notes what the mouse and the keys do.
struct Canvas : CWnd {
    explicit Canvas(COLORREF c) : colour(c) {}
    // Painting is settled here, while noted messages still go on to the base class. Mouse moves
    // aren't noted, as their number depends on timing and the tests compare and count what is in
    // got.
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        if (message == WM_PAINT) {
            CPaintDC dc(this);
            CRect all;
            GetClientRect(&all);
            dc.FillSolidRect(&all, colour);
            return 0;
        }
        if ((message >= WM_KEYFIRST && message <= WM_KEYLAST) || (message > WM_MOUSEMOVE && message <= WM_MOUSELAST))
            got.push_back({m_hWnd, message, wParam, lParam, 0, {}});
        return CWnd::WindowProc(message, wParam, lParam);
    }
    COLORREF colour;
    // In the order of arrival, which the tests rely on.
    std::vector<MSG> got;
};

// The frame takes 200 by 150 pixels of the screen from (20, 30) on. The view lies 10 pixels inside
// it and has a border of one pixel, so its own (0, 0) is the screen's (31, 41). Most coordinates
// below follow from this.
struct RealScreen : ::testing::Test {
    RealScreen() = default;
    explicit RealScreen(const char* leftOutExtension) : server("640x480", leftOutExtension) {}
    void SetUp() override {
        ASSERT_NE(server.name, "");
        auto screen = platform::X11Screen(server.name.c_str());
        ASSERT_TRUE(screen);
        // Must come before the windows are made, which appear on the screen that is current.
        platform::UseScreen(std::move(screen));
        ASSERT_TRUE(frame.CreateEx(0, nullptr, nullptr, WS_VISIBLE, {20, 30, 220, 180}, nullptr, 0, nullptr));
        ASSERT_TRUE(view.CreateEx(0, nullptr, nullptr, 0x50800000, {10, 10, 110, 90}, &frame, 1, nullptr));
    }
    ~RealScreen() override {
        // The windows go while their screen is still in use, and the screen goes while the server
        // still runs: members are destroyed only after this body.
        frame.DestroyWindow();
        platform::UseScreen(nullptr);
    }

    // Runs the message loop until the condition holds, for some seconds at most.
    template <class Condition>
    static bool comesTrue(Condition condition) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        // The condition is looked at before the clock, so one that holds already costs no wait,
        // even when time has run out.
        while (!condition()) {
            if (std::chrono::steady_clock::now() > end) return false;
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            // Peeking with 0 leaves the message in the queue, and GetMessageW then takes it
            // without blocking. That way the condition is looked at again even when no messages
            // come.
            for (MSG m; PeekMessageW(&m, nullptr, 0, 0, 0);) {
                // Zero means WM_QUIT, after which waiting is pointless.
                if (!GetMessageW(&m, nullptr, 0, 0)) return false;
                // Makes the WM_CHAR messages out of key strokes; the tests of typed characters
                // need it.
                TranslateMessage(&m);
                DispatchMessageW(&m);
            }
        }
        return true;
    }
    bool shows(int x, int y, DWORD colour) {
        return comesTrue([&] { return picture::pixel(server.screen, x, y) == colour; });
    }
    // Linux lists attached System V segments under names that begin with /SYSV, so this tells
    // whether pictures go to the server through shared memory.
    static bool sharesMemory() {
        std::ifstream maps("/proc/self/maps");
        return std::string(std::istreambuf_iterator(maps), {}).find("/SYSV") != std::string::npos;
    }

    // Declared before the windows and therefore destroyed after them.
    XServer server;
    Canvas frame{RGB(0, 0, 255)}, view{RGB(255, 0, 0)};
};

TEST_F(RealScreen, ShowsWindowsWhereTheyAre) {
    EXPECT_TRUE(shows(20, 30, blue));
    EXPECT_TRUE(shows(31, 41, red));  // inside the border
    // The view reaches to (129, 119) with its border, so this is its last red pixel, and (130,
    // 120) is the first of the frame beyond it.
    EXPECT_TRUE(shows(128, 118, red));
    EXPECT_TRUE(shows(130, 120, blue));
    if (const char* file = std::getenv("SCREEN_PNG")) picture::savePng(server.screen, file);

    CPoint corner(0, 0);
    view.ClientToScreen(&corner);
    EXPECT_EQ(corner, CPoint(31, 41));
    EXPECT_TRUE(comesTrue([&] {  // at the latest when no paint follows any more
        const RECT spot{5, 5, 7, 7};
        // Drawn again in each round, as a paint that is still due would cover it. The spot's (5,
        // 5) is the screen's (36, 46), and three different parts of the colour would reveal
        // swapped bytes.
        CClientDC(&view).FillSolidRect(&spot, RGB(1, 2, 3));
        return picture::pixel(server.screen, 36, 46) == 0x010203;
    }));

    // Relative to the frame: the view's outer corner comes to (120, 80), so (122, 82) lies inside
    // its border. The frame has to repaint the place that was left.
    view.MoveWindow({100, 50, 150, 100});
    EXPECT_TRUE(shows(122, 82, red));
    EXPECT_TRUE(shows(31, 41, blue));
    view.DestroyWindow();
    EXPECT_TRUE(shows(122, 82, blue));
}

TEST_F(RealScreen, APictureStaysUntilTheServerHasReadIt) {
    ASSERT_TRUE(shows(20, 30, blue) && shows(31, 41, red));
    EXPECT_TRUE(sharesMemory());
    // While the server rests, two pictures are drawn one after the other. If the second took over
    // memory that the server hasn't read yet, the first would be lost.
    server.pause(std::chrono::milliseconds(100));
    const RECT all{0, 0, 200, 150};
    frame.colour = RGB(0, 255, 0), view.colour = RGB(255, 255, 0);  // the server may ask for a last paint, too
    for (Canvas* window : {&frame, &view}) CClientDC(window).FillSolidRect(&all, window->colour);
    EXPECT_TRUE(shows(31, 41, 0xFFFF00));
    // Looked at without waiting: the frame was drawn before the view, so its green must be there
    // once the view's yellow is.
    EXPECT_EQ(picture::pixel(server.screen, 20, 30), 0x00FF00u);
}

// The same windows on a server without the extension for shared memory, so that pictures have to
// travel through the connection.
struct ScreenWithoutSharing : RealScreen {
    ScreenWithoutSharing() : RealScreen("MIT-SHM") {}
};
TEST_F(ScreenWithoutSharing, ShowsWindowsInPieces) {
    // The whole screen is 640 * 480 * 4 = 1,228,800 bytes. The last pixel, the first one and the
    // view's first at (11, 11) show that the parts arrive in their places.
    frame.MoveWindow({0, 0, 640, 480});
    EXPECT_TRUE(shows(639, 479, blue));
    EXPECT_TRUE(shows(11, 11, red));
    EXPECT_TRUE(shows(0, 0, blue));
    EXPECT_FALSE(sharesMemory());
}

TEST_F(ScreenWithoutSharing, NobodySeesPartsOfTwoPictures) {
    const RECT all{0, 0, 640, 480};
    frame.MoveWindow(all);
    ASSERT_TRUE(shows(639, 479, blue));
    // Reads the leftmost column over its full height, 300 times, on a connection of its own. The
    // frame has one colour there, so a column whose ends differ has caught two pictures at once.
    auto mixed = std::async(std::launch::async, [&] {  // among the screenshots of another program
        xcb_connection_t* const connection = xcb_connect(server.name.c_str(), nullptr);
        const xcb_window_t screen = xcb_setup_roots_iterator(xcb_get_setup(connection)).data->root;
        int count = 0;
        for (int i = 0; i < 300; ++i) {
            const auto request = xcb_get_image(connection, XCB_IMAGE_FORMAT_Z_PIXMAP, screen, 0, 0, 1, all.bottom, ~0u);
            xcb_get_image_reply_t* const column = xcb_get_image_reply(connection, request, nullptr);
            const auto* const pixels = reinterpret_cast<const DWORD*>(xcb_get_image_data(column));
            count += pixels[0] != pixels[all.bottom - 1];
            std::free(column);
        }
        xcb_disconnect(connection);
        return count;
    });
    // Paints red and blue in turn until the reader is done. This relies on std::launch::async
    // above: a deferred task would never be reported as ready, and the loop wouldn't end.
    for (int i = 0; mixed.wait_for(std::chrono::seconds(0)) != std::future_status::ready; ++i)
        CClientDC(&frame).FillSolidRect(&all, i % 2 ? RGB(0, 0, 255) : RGB(255, 0, 0));
    EXPECT_EQ(mixed.get(), 0);
}

TEST_F(ScreenWithoutSharing, ShowsWindowsLargerThanItself) {
    // Keeps the window's lower right corner at the screen's and lets the rest hang out at the top
    // left: with 700 it begins at (-60, -220). A new colour each time keeps the previous picture
    // from passing for this one.
    const auto showsItsEnd = [&](int size, COLORREF colour) {
        frame.colour = colour;
        frame.MoveWindow({640 - size, 480 - size, 640, 480});
        return shows(0, 0, platform::pixelOf(colour)) && shows(639, 479, platform::pixelOf(colour));
    };
    EXPECT_TRUE(showsItsEnd(700, RGB(0, 255, 0)));
    EXPECT_TRUE(showsItsEnd(1000, RGB(255, 255, 0)));
    // 16 MiB, less than the 3000 * 3000 * 4 = 36,000,000 bytes of the next picture.
    server.limitMemory(16 << 20);
    EXPECT_TRUE(showsItsEnd(3000, RGB(0, 255, 255))) << "36 MB, which the server can't keep";
}

TEST_F(RealScreen, AnotherProgramEndsTheWindow) {
    ASSERT_TRUE(shows(20, 30, blue));
    server.act("search --onlyvisible --name '' windowclose %2");  // the first window is the screen itself
    // The news comes as an event, so the message loop has to run before the frame is gone. The
    // view, as its child, must be gone at the same moment.
    EXPECT_TRUE(comesTrue([&] { return !IsWindow(frame.m_hWnd); }));
    EXPECT_FALSE(IsWindow(view.m_hWnd));
}

TEST_F(RealScreen, TheUserResizesAWindow) {
    ASSERT_TRUE(shows(20, 30, blue));
    server.act("search --onlyvisible --name '' windowsize %2 300 250");  // the first window is the screen itself
    // The frame still begins at (20, 30), so with 300 by 250 pixels this is its new last one,
    // painted only if the window has learned its new size.
    EXPECT_TRUE(shows(319, 279, blue));
    CRect area;
    frame.GetClientRect(&area);
    EXPECT_EQ(area, CRect(0, 0, 300, 250));
}

TEST_F(RealScreen, TheMouseReachesTheWindowUnderIt) {
    ASSERT_TRUE(shows(31, 41, red));
    server.act("mousemove 51 61 keydown shift click 1 keyup shift click 3 click 4 click 5");
    server.act("mousemove 61 61 click --repeat 3 --delay 20 1 mousemove 71 61 click 1");
    // Fourteen mouse messages, and the Shift key going down and up.
    ASSERT_TRUE(comesTrue([&] { return view.got.size() >= 16; }));
    using Event = std::array<int, 3>;  // message, flags with the turn of the wheel, column
    std::vector<Event> got;
    for (const MSG& m : view.got) {
        // Key messages have lower numbers than those of the mouse, so this passes over the Shift
        // key.
        if (m.message < WM_MOUSEFIRST) continue;
        // As an int, a wheel turned down gives a negative number, as in the table. Columns count
        // from the view's corner, for the wheel as well: 51 - 31 = 20.
        got.push_back({int(m.message), int(m.wParam), LowWord(m.lParam)});
        EXPECT_EQ(HighWord(m.lParam), 20);
    }
    const std::vector<Event> expected{
        {WM_LBUTTONDOWN, MK_SHIFT | MK_LBUTTON, 20},
        {WM_LBUTTONUP, MK_SHIFT, 20},
        {WM_RBUTTONDOWN, MK_RBUTTON, 20},
        {WM_RBUTTONUP, 0, 20},
        {WM_MOUSEWHEEL, 120 * 0x10000, 20},
        {WM_MOUSEWHEEL, -120 * 0x10000, 20},
        {WM_LBUTTONDOWN, MK_LBUTTON, 30},  // three times: the second is a double click
        {WM_LBUTTONUP, 0, 30},
        {WM_LBUTTONDBLCLK, MK_LBUTTON, 30},
        {WM_LBUTTONUP, 0, 30},
        {WM_LBUTTONDOWN, MK_LBUTTON, 30},
        {WM_LBUTTONUP, 0, 30},
        {WM_LBUTTONDOWN, MK_LBUTTON, 40},  // too far away for one
        {WM_LBUTTONUP, 0, 40},
    };
    EXPECT_EQ(got, expected);
}

TEST_F(RealScreen, KeysReachTheFocusWithTheirCharacters) {
    ASSERT_TRUE(shows(31, 41, red));
    // The mouse stays over the view while the frame has the focus, so the keys show which of the
    // two decides.
    frame.SetFocus();
    // 96 is the code of F12: for its name some versions of xdotool press Alt as well.
    const struct {
        const char* press;
        UINT message;
        WPARAM key;
        // Zero where no WM_CHAR may come. With Ctrl, a letter gives its place in the alphabet, so
        // A gives 1.
        WPARAM character;
    } cases[] = {
        {"a", WM_KEYDOWN, 'A', 'a'},        {"shift+a", WM_KEYDOWN, 'A', 'A'},    {"ctrl+a", WM_KEYDOWN, 'A', 1},
        {"alt+a", WM_SYSKEYDOWN, 'A', 0},   {"shift+7", WM_KEYDOWN, '7', '&'},    {"period", WM_KEYDOWN, 0xBE, '.'},
        {"Return", WM_KEYDOWN, 0x0D, '\r'}, {"KP_Enter", WM_KEYDOWN, 0x0D, '\r'}, {"Escape", WM_KEYDOWN, 0x1B, 0x1B},
        {"Left", WM_KEYDOWN, 0x25, 0},      {"96", WM_KEYDOWN, 0x7B, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.press);
        frame.got.clear();
        server.act(std::string("mousemove 51 61 key ") + c.press);
        ASSERT_TRUE(comesTrue([&] {
            // The release comes last, so the messages of the stroke are all there once it is seen.
            // With Alt it may be of either kind, depending on which key is let go first.
            return std::ranges::any_of(frame.got, [&](const MSG& m) {
                return m.wParam == c.key && (m.message == WM_KEYUP || m.message == WM_SYSKEYUP);
            });
        }));
        // Takes the first message with this number. For Shift and A the character is 'A' as well,
        // but it follows the key.
        EXPECT_EQ(std::ranges::find(frame.got, c.key, &MSG::wParam)->message, c.message);
        const auto character = std::ranges::find(frame.got, WM_CHAR, &MSG::message);
        EXPECT_EQ(character == frame.got.end() ? 0 : character->wParam, c.character);
    }
    EXPECT_TRUE(view.got.empty());
}

// Runs its tests twice. Without trust, XAUTHORITY names another pass for as long as the connection
// is being made; afterwards it is removed, even if the set-up has failed, since an assertion there
// only leaves the inner function.
struct ScreenWithOrWithoutTrust : RealScreen, ::testing::WithParamInterface<bool> {
    void SetUp() override {
        if (!GetParam()) ::setenv("XAUTHORITY", server.passWithoutTrust().c_str(), true);
        RealScreen::SetUp();
        ::unsetenv("XAUTHORITY");
    }
};
INSTANTIATE_TEST_SUITE_P(Keys, ScreenWithOrWithoutTrust, ::testing::Bool());

TEST_P(ScreenWithOrWithoutTrust, EveryLayoutTypesItsOwnLetters) {
    ASSERT_TRUE(shows(31, 41, red));
    server.act("mousemove 51 61");
    // Keys have their codes here, since xdotool changes the keyboard for letters that it doesn't find there. Those with
    // names are in the second of two layouts.
    const std::string altE = " keydown 108 key 26 keyup 108 ";  // with the Alt key on the right
    // In "de", key 49 is a dead ^, which types nothing by itself: with key 26 it becomes ê, while
    // x has no such form and comes out plain. Ctrl with the Z gives 0x1A, as Z is the 26th letter.
    // The numbers show that shortcuts find a Latin letter even where the layout types others, as
    // in "ru".
    const struct {
        std::string layout, press;
        std::wstring typed;
        std::string numbers;  // letters, digits and +,-./ and * for all others
    } cases[] = {
        {"us", "key 29 34 ctrl+52", L"y[\x1A", "Y*Z"},
        {"de", "key 29 49 26 shift+38 49 53 ctrl+29 21 shift+38" + altE, L"zêAx\x1AÁ€", "ZEAXZAE"},
        {"fr", "key 24 11 34 26 66 11 66 ctrl+25", L"aéêÉ\x1A", "A2E2Z"},
        {"fr -variant bepo", "key 25 ctrl+25 ctrl+28 ctrl+35", L"ééè\x17", "W"},  // its é lies on the W
        {"ru", "key 38 66 52 66 ctrl+52", L"фЯ\x1A", "AZZ"},
        {"gr", "key 47 38 ctrl+52" + altE, L"ά\x1A€", "AZE"},
        {"pl", "key 26" + altE, L"eę", "EE"},
        {"cz", "key 11 47 21 26", L"ěůé", "2E"},
        {"se", "key ctrl+20 ctrl+61 ctrl+21", L"+-", "+-"},  // its + lies where others have the -
        {"et", "key 49 39", L"ሰ", "S"},                      // its first key types nothing
        {"tr", "key 31 48 66 48 66", L"ıiİ", "III"},
        {"tm", "key ctrl+54", L"\x03", "C"},  // its ç has the place of the C, which it lacks
        {"us -variant intl", "key shift+15 26 15", L"ê6", "6E6"},
        {"us,ru", "key 52 Cyrillic_ya ctrl+Cyrillic_ya 52", L"zя\x1Az", "ZZZZ"},
        {"ru,de", "key 29 z ctrl+z EuroSign", L"нz\x1A€", "ZZZE"},
        {"ru,de -option grp:caps_toggle", "key 29 z ctrl+z EuroSign", L"нz\x1A€", "ZZZE"},
        {"us,ru -option grp:toggle", "key 52 Cyrillic_ya ctrl+Cyrillic_ya 52", L"zя\x1Az", "ZZZZ"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.layout);
        view.got.clear();
        server.useKeyboard(c.layout);
        server.act(c.press + " key 96");  // F12 comes last
        // Events keep their order, so once F12 has been released, everything typed before it has
        // arrived.
        ASSERT_TRUE(comesTrue([&] {
            return !view.got.empty() && view.got.back().message == WM_KEYUP && view.got.back().wParam == 0x7B;
        }));
        std::wstring typed;
        std::string numbers;
        for (const MSG& m : view.got) {
            if (m.message == WM_CHAR) typed += wchar_t(m.wParam);
            // Shift, Ctrl, Alt and Caps Lock have numbers below that of the space and drop out.
            // The numbers from 0xBB to 0xBF become the five signs; 0xBD, for instance, becomes the
            // minus. Smaller ones wrap around in the unsigned subtraction and end up as a star,
            // like those above.
            if (m.message == WM_KEYDOWN && m.wParam > VK_SPACE && m.wParam != 0x7B)
                numbers += m.wParam <= 'Z' ? char(m.wParam) : m.wParam - 0xBB < 5 ? "+,-./"[m.wParam - 0xBB] : '*';
        }
        EXPECT_EQ(typed, c.typed);
        EXPECT_EQ(numbers, c.numbers);
    }
}

TEST(Keyboard, TypesAsInTheUSWhereTheServerTellsNoLayout) {
    // Nothing answers there, but xcb returns an object in an error state rather than null, and
    // this has to be released as well.
    xcb_connection_t* const none = xcb_connect(":54321", nullptr);
    platform::Keyboard keyboard(none, XCB_NONE, XCB_NONE);
    keyboard.follow({});
    xcb_key_press_event_t shiftA{};
    // Key 38 is the A on a US keyboard.
    shiftA.detail = 38, shiftA.state = XCB_MOD_MASK_SHIFT;
    EXPECT_EQ(keyboard.keyOf(shiftA, true).character, 'A');
    xcb_disconnect(none);
}

// Another program may give a key a letter for one stroke alone.
TEST(Keyboard, ReadsAChangedLayoutOnlyAtTheNextKey) {
    const XServer server;
    xcb_connection_t* const connection = xcb_connect(server.name.c_str(), nullptr);
    platform::Keyboard keyboard(connection, XCB_NONE, XCB_NONE);
    xcb_key_press_event_t key{};
    // The key that types q in the US and a in France.
    key.detail = 24;
    EXPECT_EQ(keyboard.keyOf(key, true).character, 'q');

    server.useKeyboard("fr");
    const auto request = xcb_get_input_focus(connection);
    // A round trip: the server answers in order, so events that it sent before this reply are in
    // the queue now and polling finds them without a wait.
    std::free(xcb_get_input_focus_reply(connection, request, nullptr));
    int events = 0;
    while (xcb_generic_event_t* const event = xcb_poll_for_event(connection)) {
        keyboard.follow(*event);
        std::free(event);
        ++events;
    }
    EXPECT_GT(events, 1);
    // Requests on a connection are numbered one by one. Had the keyboard asked the server for
    // anything while it followed the events, this number would be higher.
    EXPECT_EQ(xcb_get_input_focus(connection).sequence, request.sequence + 1);
    EXPECT_EQ(keyboard.keyOf(key, true).character, 'a');
    xcb_disconnect(connection);
}

TEST_F(RealScreen, AClickIsSeenDuringALongQuery) {
    ASSERT_TRUE(shows(31, 41, red));
    EXPECT_FALSE(PeekMessageW(nullptr, nullptr, WM_MOUSEFIRST, WM_MOUSELAST, 0));
    server.act("mousemove 51 61 click 1");
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    MSG m{};
    // Nothing is fetched or dispatched here, so peeking alone must bring in the click, as a
    // program does that wants to know during long work whether to stop. The range begins above
    // mouse moves, which would otherwise be found first.
    while (!PeekMessageW(&m, nullptr, WM_LBUTTONDOWN, WM_MOUSELAST, 0) && std::chrono::steady_clock::now() < end)
        continue;
    EXPECT_EQ(m.message, WM_LBUTTONDOWN);
    // The position is the screen's, not the window's.
    EXPECT_EQ(m.pt, (POINT{51, 61}));
}

TEST_F(RealScreen, ALostDisplayEndsTheLoop) {
    server.stop();
    MSG m{};
    while (GetMessageW(&m, nullptr, 0, 0)) DispatchMessageW(&m);
    // The loop ends through WM_QUIT, whose exit code of 1 tells a lost display from a normal end.
    EXPECT_EQ(m.wParam, 1u);
}

TEST(NoScreen, TheMemoryServes) {
    EXPECT_FALSE(platform::X11Screen(":54321"));
    // Handing over an empty screen selects the one in memory, which is 1920 pixels wide.
    platform::UseScreen(platform::X11Screen(":54321"));
    EXPECT_EQ(platform::CurrentScreen().size().cx, 1920);
}

TEST(NoScreen, WithoutAThreadForItsEvents) {
    const XServer server("640x480");
    ASSERT_NE(server.name, "");
    // Made with the usual threads first, so that the failure below can't be put down to the
    // server.
    const auto screen = platform::X11Screen(server.name.c_str());
    EXPECT_TRUE(screen);
    pthread_attr_t tooLarge;
    pthread_attr_init(&tooLarge);
    // 2^47 bytes are 128 TiB, for which the address space has no room, so no thread with default
    // attributes can start.
    pthread_attr_setstacksize(&tooLarge, std::size_t{1} << 47);
    ASSERT_EQ(pthread_setattr_default_np(&tooLarge), 0);
    EXPECT_FALSE(platform::X11Screen(server.name.c_str()));
}
}  // namespace
