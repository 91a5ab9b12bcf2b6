/*
 * Opens a view on two kinds of screen, one in memory and one served by an X server, and puts both
 * through the same checks. The shared routine is handed three functions, to read a pixel, to move
 * the mouse and to damage the window, so each test brings its own means. The follower passes mouse
 * moves on to the cursor and new sizes to the view data. The checks wait by pumping messages,
 * because input and painting arrive through the loop.
 */
#include <gtest/gtest.h>

#include "inc/KyCursorDrawManager.h"
#include "tests/XServer.h"
#include "tests/display/View.h"

namespace {
constexpr DWORD red = 0xFF0000;

// What a host does when the mouse moves over its view, and when the view gets another size.
struct Follower : IIntelliCmd {
    LRESULT ViewMsg(MSG* message) override {
        void* const display = GetDoc()->DisplayHandle();
        if (message->message == WM_MOUSEMOVE)
            KyDisplay::TraitsCursorDrawManager(display)->DrawCursor(
                {LowWord(message->lParam), HighWord(message->lParam)}, nullptr);
        if (message->message == WM_SIZE)
            KyDisplay::ViewData(display)->SetViewSize(LowWord(message->lParam), HighWord(message->lParam), true);
        return 0;
    }
};

// Runs the message loop until the condition holds, for some seconds at most.
template <class Condition>
bool comesTrue(Condition condition) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!condition()) {
        if (std::chrono::steady_clock::now() > end) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        // Peeking with 0 leaves the message in the queue, so GetMessageW finds it there and takes
        // it out without waiting.
        for (MSG m; PeekMessageW(&m, nullptr, 0, 0, 0);) {
            GetMessageW(&m, nullptr, 0, 0);
            DispatchMessageW(&m);
        }
    }
    return true;
}

// The same on the screen in memory and on a real one: a drawing appears, the cursor follows the mouse, and a new size
// or an uncovered window is painted again.
void showsItsDrawing(View& view, const std::function<DWORD(int x, int y)>& pixel,
                     const std::function<void(int x, int y)>& moveMouse, const std::function<void()>& uncover) {
    Follower follower;
    view.document->MsgManager().RegistIntelliCmd(&follower);
    view.addLine(10, 20, 150, 20, red);
    EXPECT_TRUE(comesTrue([&] { return pixel(10, 20) == red && pixel(30, 20) == red; }));

    // The cross-hair's arms have 30 pixels.
    for (const POINT to : {POINT{60, 50}, POINT{80, 60}}) {
        moveMouse(to.x, to.y);
        EXPECT_TRUE(
            comesTrue([&] { return pixel(to.x, to.y - 25) == 0xFFFFFF && pixel(to.x + 25, to.y) == 0xFFFFFF; }));
    }
    // The first cross reached up from row 50 to row 20, over this pixel and onto the red line. The
    // second, about (80, 60), touches neither pixel, so what was beneath the first must be back.
    EXPECT_EQ(pixel(60, 25), 0u) << "it has left";
    EXPECT_EQ(pixel(60, 20), red);

    view.document->GetView()->MoveWindow({0, 0, 202, 152});
    // Rows count from the top: 50 more of them above a fixed lower edge move the line from row 20
    // to row 70. Column 150 lay outside the first width of 120.
    EXPECT_TRUE(comesTrue([&] { return pixel(150, 70) == red; })) << "the lower left corner stays";
    EXPECT_TRUE(comesTrue([&] { return pixel(80, 35) == 0xFFFFFF; }));
    uncover();
    EXPECT_TRUE(comesTrue([&] { return pixel(150, 70) == red; }));
}

TEST(Screens, InMemory) {
    View view(120, 100);
    const HWND window = view.document->GetView()->m_hWnd;
    showsItsDrawing(
        view, [&](int x, int y) { return view.pixel(x, y); },
        [&](int x, int y) { PostMessageW(window, WM_MOUSEMOVE, 0, MakeParam(x, y)); },
        [&] {
            // Blackening the window by hand first means that red can come back only through a new
            // paint.
            const RECT all{0, 0, 200, 150};
            CClientDC(view.document->GetView()).FillSolidRect(&all, 0);
            view.document->GetView()->Invalidate();
        });
}

TEST(Screens, Real) {
    XServer server;
    ASSERT_NE(server.name, "");
    auto screen = platform::X11Screen(server.name.c_str());
    ASSERT_TRUE(screen);
    // The assertions above leave the test before this, so a failed start does not change the
    // screen in use.
    platform::UseScreen(std::move(screen));
    {
        // The inner braces end the view before its screen is taken away.
        View view(120, 100);
        CPoint corner(0, 0);
        view.document->GetView()->ClientToScreen(&corner);
        showsItsDrawing(
            view, [&](int x, int y) { return picture::pixel(server.screen, corner.x + x, corner.y + y); },
            [&](int x, int y) {
                server.act("mousemove " + std::to_string(corner.x + x) + " " + std::to_string(corner.y + y));
            },
            [&] { server.act("search --onlyvisible --name '' windowunmap --sync %2 windowmap --sync %2"); });
        if (const char* file = std::getenv("SCREEN_PNG")) picture::savePng(server.screen, file);
    }
    platform::UseScreen(nullptr);
}
}  // namespace
