/*
 * Takes windows through their whole lives: opening, painting, moving, focus, drawing, and ending,
 * even inside their own handlers. Teller writes the messages it gets to a list shared by all
 * tests, lets the test's hook act, and passes them on to CWnd unless the hook returns true.
 * Creation and destruction are told at once, while painting and posted messages wait for
 * runLoop(), so tests call it before comparing. tellings() hands over the list and empties it,
 * which keeps one check apart from the next. Counts of live windows show whether one was left
 * behind.
 */
#include "platform/window.h"

#include <gmock/gmock.h>

#include <functional>
#include <map>
#include <string>

#include "platform/test.h"
#include "tests/Picture.h"

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {
std::vector<std::string> told;  // by all windows, in order

// Tells of its messages, after the test has had its say.
struct Teller : CWnd {
    explicit Teller(std::string n = "") : name(std::move(n)) {}
    // The message is noted before the hook runs, so it is told even if the hook deletes this
    // object. A hook that returns true ends the handling here, and CWnd never sees the message.
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        static const std::map<UINT, std::string> names{
            {WM_CREATE, "create"}, {WM_DESTROY, "destroy"},  {WM_NCDESTROY, "ncdestroy"}, {WM_SIZE, "size"},
            {WM_PAINT, "paint"},   {WM_ERASEBKGND, "erase"}, {WM_MOUSEMOVE, "move"},      {WM_SETCURSOR, "cursor"}};
        const auto known = names.find(message);
        told.push_back(name + (known == names.end() ? std::to_string(message) : known->second));
        if (onMessage && onMessage(message, lParam)) return answer;  // nothing of this object is touched before
        return CWnd::WindowProc(message, wParam, lParam);
    }
    // FALSE leaves the message unhandled, so that the parent is asked next.
    BOOL PreTranslateMessage(MSG*) override {
        told.push_back(name + "pretranslate");
        return FALSE;
    }
    bool open(const RECT& place, CWnd* parent = nullptr, DWORD style = WS_VISIBLE) {
        return CreateEx(0, nullptr, nullptr, style, place, parent, 0, nullptr);
    }
    const std::string name;
    // Static, so that it can still be read after the hook has deleted the object; one value serves
    // all Tellers until it is set again.
    static inline LRESULT answer = 0;
    std::function<bool(UINT, LPARAM)> onMessage;
};

std::vector<std::string> tellings() { return std::exchange(told, {}); }

void runLoop() {
    // The peek leaves the message in the queue and GetMessageW takes it out. Without the peek
    // GetMessageW would wait for ever on an empty queue.
    for (MSG m; PeekMessageW(&m, nullptr, 0, 0, 0);) {
        GetMessageW(&m, nullptr, 0, 0);
        DispatchMessageW(&m);
    }
}

CRect clientOf(const CWnd& window) {
    CRect area;
    window.GetClientRect(&area);
    return area;
}

TEST(Windows, OpenMoveAndClose) {
    Teller frame, view("view.");
    ASSERT_TRUE(frame.open({100, 50, 500, 350}));
    ASSERT_TRUE(view.open({10, 20, 210, 120}, &frame, WS_CHILD | WS_VISIBLE | WS_BORDER));
    // The view is 200 by 100 outside, and its border takes one pixel on each side.
    EXPECT_EQ(clientOf(view), CRect(0, 0, 198, 98));
    CPoint corner(0, 0);
    view.ClientToScreen(&corner);
    // Across, 100 of the frame, 10 of the view and 1 of its border make 111; down, 50, 20 and 1
    // make 71.
    EXPECT_EQ(corner, CPoint(111, 71));
    view.ScreenToClient(&corner);
    EXPECT_EQ(corner, CPoint(0, 0));
    EXPECT_EQ(view.GetParent(), &frame);
    EXPECT_EQ(CWnd::FromHandle(view.m_hWnd), &view);

    runLoop();
    // Both creations are told during open(), the painting only by the loop, parent before child.
    EXPECT_THAT(tellings(), ElementsAre("create", "view.create", "paint", "erase", "view.paint", "view.erase"));
    view.MoveWindow({0, 0, 52, 42});
    EXPECT_EQ(clientOf(view), CRect(0, 0, 50, 40));
    EXPECT_EQ(platform::test::picture(view.m_hWnd).width, 50);
    runLoop();
    EXPECT_THAT(tellings(), ElementsAre("view.size", "view.paint", "view.erase"));

    // Kept because the object's own m_hWnd is null once the window has ended.
    const HWND handle = view.m_hWnd;
    EXPECT_TRUE(frame.DestroyWindow());
    // The child has ended completely before its parent hears of its own end.
    EXPECT_THAT(tellings(), ElementsAre("view.destroy", "view.ncdestroy", "destroy", "ncdestroy"));
    EXPECT_EQ(view.m_hWnd, nullptr);
    EXPECT_FALSE(IsWindow(handle));
    EXPECT_FALSE(view.DestroyWindow());
    EXPECT_EQ(platform::test::live(platform::Resource::window), 0);
}

TEST(Windows, Refused) {
    Teller window, dead;
    // A parent that was never opened has no window to hold a child.
    EXPECT_FALSE(window.open({0, 0, 9, 9}, &dead));
    EXPECT_FALSE(window.CreateEx(0, L"never registered", nullptr, 0, {0, 0, 9, 9}, nullptr, 0, nullptr));
    platform::test::fail(platform::Resource::window);
    EXPECT_FALSE(window.open({0, 0, 9, 9}));
    // These three attempts fail before WM_CREATE, so no handler hears of them.
    EXPECT_THAT(tellings(), IsEmpty());

    // An answer of -1 to WM_CREATE refuses the window, this time after its handler has run.
    Teller::answer = -1;
    window.onMessage = [](UINT message, LPARAM) { return message == WM_CREATE; };
    EXPECT_FALSE(window.open({0, 0, 9, 9}));
    EXPECT_EQ(window.m_hWnd, nullptr);
    window.onMessage = nullptr;
    EXPECT_TRUE(window.open({0, 0, 9, 9}));  // the object can try again
}

TEST(Windows, AWindowEndsInItsOwnHandler) {
    Teller frame;
    ASSERT_TRUE(frame.open({0, 0, 100, 100}));
    // Each message in turn is the one during which the window ends, once by DestroyWindow() and
    // once by deleting the object.
    for (const UINT last :
         {WM_CREATE, WM_SIZE, WM_PAINT, WM_ERASEBKGND, WM_SETCURSOR, WM_MOUSEMOVE, WM_CLOSE, WM_DESTROY, WM_NCDESTROY})
        for (const bool deleted : {false, true}) {
            SCOPED_TRACE(testing::Message() << std::hex << last << (deleted ? " deleted" : " destroyed"));
            auto* const window = new Teller;
            window->onMessage = [=](UINT message, LPARAM) {
                if (message != last) return false;
                // The hook is a member of the window, so its captures are gone after the delete;
                // the result has to be a constant. True also keeps Teller from calling CWnd on the
                // dead object.
                if (deleted) return delete window, true;
                // For WM_DESTROY and WM_NCDESTROY this call comes while the window is already
                // ending, and must not start the same messages over without end.
                window->DestroyWindow();
                return false;
            };
            const bool opened = window->open({0, 0, 50, 50}, &frame);
            // Of the messages listed, only WM_CREATE arrives during open(), so only there does the
            // opening fail.
            EXPECT_EQ(opened, last != WM_CREATE);
            if (opened) {
                const HWND handle = window->m_hWnd;
                // The move serves the cases of WM_SETCURSOR and WM_MOUSEMOVE, and painting comes
                // with the loop; the lines below bring on the remaining messages.
                PostMessageW(handle, WM_MOUSEMOVE, 0, 0);
                if (last == WM_SIZE) window->MoveWindow({0, 0, 20, 20});
                if (last == WM_CLOSE) PostMessageW(handle, WM_CLOSE, 0, 0);
                if (last == WM_DESTROY || last == WM_NCDESTROY) window->DestroyWindow();
                runLoop();
                EXPECT_FALSE(IsWindow(handle));
            }
            if (!deleted) delete window;
            // The one left is the frame.
            EXPECT_EQ(platform::test::live(platform::Resource::window), 1);
        }
}

TEST(Windows, ParentAndChildEndEachOther) {
    Teller frame;
    Teller first("first."), second("second.");
    frame.open({0, 0, 100, 100});
    first.open({0, 0, 10, 10}, &frame);
    second.open({0, 0, 10, 10}, &frame);
    // The frame's DestroyWindow() succeeds, so the hook returns false and second's message still
    // goes on to CWnd.
    second.onMessage = [&](UINT message, LPARAM) { return message == WM_DESTROY && !frame.DestroyWindow(); };
    tellings();
    second.DestroyWindow();
    // The frame goes down with first while second is halfway through its own end; second is not
    // told to end twice, and its last message follows when the frame is gone.
    EXPECT_THAT(tellings(), ElementsAre("second.destroy", "first.destroy", "first.ncdestroy", "destroy", "ncdestroy",
                                        "second.ncdestroy"));
    EXPECT_EQ(platform::test::live(platform::Resource::window), 0);
}

TEST(Windows, TheLastMessagesOfADeletedObjectReachItsBase) {
    {
        Teller window;
        window.open({0, 0, 10, 10});
    }
    // When the base destructor closes the window, the Teller part is already gone, so the virtual
    // call reaches CWnd::WindowProc and nothing more is told.
    EXPECT_THAT(tellings(), ElementsAre("create"));
    EXPECT_EQ(platform::test::live(platform::Resource::window), 0);
}

TEST(WindowsDeathTest, AHostsStaticWindowMayOutliveMain) {
    const auto host = [] {
        // Statics are destroyed in reverse order of construction, so whatever is first built
        // during open() goes before this window, whose destructor must manage without it.
        static Teller window;
        window.open({0, 0, 10, 10});
        std::exit(0);
    };
    EXPECT_EXIT(host(), testing::ExitedWithCode(0), "");
}

TEST(Windows, ContextsDrawOnTheClientArea) {
    Teller window;
    window.open({5, 5, 11, 9});
    const HWND handle = window.m_hWnd;
    const RECT white{1, 1, 3, 2}, all{0, 0, 6, 4};
    {
        CClientDC dc(&window);
        dc.FillSolidRect(&white, RGB(255, 255, 255));
        // Right and bottom edges are left out: from 1,1 to 3,2 covers two pixels of the second
        // row.
        EXPECT_EQ(picture::text(platform::test::picture(handle)), "......\n.##...\n......\n......\n");
        window.DestroyWindow();
        dc.FillSolidRect(&all, RGB(1, 2, 3));  // the picture lives as long as its context
    }
    EXPECT_EQ(platform::test::picture(handle).top, nullptr);
    CClientDC none(&window);
    // The window was destroyed above, so there is nothing to draw on; a null window, as below,
    // means the whole screen.
    EXPECT_EQ(none.GetSafeHdc(), nullptr);
    CClientDC screen(nullptr);
    EXPECT_NE(screen.GetSafeHdc(), nullptr);

    platform::test::fail(platform::Resource::bitmap);
    EXPECT_TRUE(window.open({5, 5, 11, 9}));
    EXPECT_EQ(clientOf(window), CRect(0, 0, 6, 4)) << "no memory for its picture, but then it is tried again";
}

TEST(Windows, TheCursorMovesOverTheInnermostWindow) {
    Teller frame, below("below."), above("above.");
    frame.open({100, 100, 300, 300});
    below.open({0, 0, 50, 50}, &frame);
    // On the screen this one covers 120 to 150 both ways, over the corner of below, which covers
    // 100 to 150.
    above.open({20, 20, 50, 50}, &frame);
    runLoop();
    tellings();
    SetCursorPos(110, 110);
    runLoop();
    SetCursorPos(125, 130);
    runLoop();
    SetCursorPos(200, 200);
    runLoop();
    SetCursorPos(0, 0);
    runLoop();
    // The points hit below, then above, where both lie, then the bare frame; 0,0 is outside them
    // all and tells nothing.
    EXPECT_THAT(tellings(), ElementsAre("below.cursor", "below.move", "above.cursor", "above.move", "cursor", "move"));

    POINT place{};
    platform::test::set_cursor({7, 8});
    EXPECT_TRUE(GetCursorPos(&place));
    EXPECT_EQ(place, (POINT{7, 8}));
    platform::test::cursor_readable(false);
    EXPECT_FALSE(GetCursorPos(&place));
}

TEST(Windows, ClassesAreFoundOnceRegistered) {
    WNDCLASSW found, made{};
    std::wstring name = L"Canvas";
    made.style = CS_VREDRAW | CS_HREDRAW | CS_DBLCLKS;
    made.lpszClassName = name.c_str();
    EXPECT_FALSE(GetClassInfoW(AfxGetInstanceHandle(), L"Canvas", &found));
    platform::test::fail(platform::Resource::windowClass);
    EXPECT_FALSE(AfxRegisterClass(&made));
    EXPECT_TRUE(AfxRegisterClass(&made));
    // Registering the same class again counts as success.
    EXPECT_TRUE(AfxRegisterClass(&made));
    // The registered class must hold its own copy of the name, for this changes the string that
    // lpszClassName pointed into.
    name = L"another";
    ASSERT_TRUE(GetClassInfoW(AfxGetInstanceHandle(), L"Canvas", &found));
    // 1 for CS_VREDRAW, 2 for CS_HREDRAW and 8 for CS_DBLCLKS.
    EXPECT_EQ(found.style, 11u);
    EXPECT_STREQ(found.lpszClassName, L"Canvas");
    CWnd window;
    EXPECT_TRUE(window.CreateEx(0, L"Canvas", nullptr, 0, {0, 0, 1, 1}, nullptr, 0, nullptr));
}

TEST(Windows, TheMostDerivedHandlerAnswers) {
    struct Base : CWnd {
        const MessageMap* GetMessageMap() const override {
            static constexpr MessageMapEntry entries[] = {{0x7102, [](CWnd*, WPARAM, LPARAM) -> LRESULT { return 1; }},
                                                          {0x7103, [](CWnd*, WPARAM, LPARAM) -> LRESULT { return 2; }}};
            static const MessageMap map{&messageMap, entries, 2};
            return &map;
        }
    };
    struct Derived : Base {
        const MessageMap* GetMessageMap() const override {
            static constexpr MessageMapEntry entries[] = {
                {0x7102, [](CWnd*, WPARAM w, LPARAM) -> LRESULT { return w; }}};
            // The first member links to the base's map, where the search goes on when no entry
            // here fits; the last is the number of entries. Both map and entries are static
            // because pointers to them outlive the call.
            static const MessageMap map{Base::GetMessageMap(), entries, 1};
            return &map;
        }
    } window;
    EXPECT_EQ(window.SendMessage(0x7102, 5), 0);  // no window yet
    window.CreateEx(0, nullptr, nullptr, 0, {0, 0, 9, 9}, nullptr, 0, nullptr);
    EXPECT_EQ(window.SendMessage(0x7102, 5), 5);
    // Derived has no entry for 0x7103, so Base answers; 0x7104 is in neither map and gives 0.
    EXPECT_EQ(window.SendMessage(0x7103, 5), 2);
    EXPECT_EQ(window.SendMessage(0x7104, 5), 0);
}

TEST(Windows, KeysAreOfferedFromTheWindowOutwards) {
    Teller frame("frame."), view("view.");
    frame.open({0, 0, 100, 100});
    view.open({0, 0, 10, 10}, &frame);
    tellings();
    EXPECT_EQ(view.SetFocus(), nullptr);
    // SetFocus() returns the window that had the focus before, hence null at first and now the
    // view.
    EXPECT_EQ(frame.SetFocus(), &view);
    EXPECT_EQ(CWnd::GetFocus(), &frame);
    EXPECT_THAT(tellings(), IsEmpty());

    MSG m{view.m_hWnd, WM_KEYDOWN, VK_RETURN, 0, 0, {}};
    EXPECT_FALSE(CWinThread().PreTranslateMessage(&m));
    EXPECT_THAT(tellings(), ElementsAre("view.pretranslate", "frame.pretranslate"));
    // Without a window there is nobody to offer the key to.
    m.hwnd = nullptr;
    EXPECT_FALSE(AfxPreTranslateMessage(&m));
    frame.DestroyWindow();
    EXPECT_EQ(CWnd::GetFocus(), nullptr);
}
}  // namespace
