// The view window: which messages it routes, when it takes the focus, and the exact point under its cursor.
#include <gmock/gmock.h>

#include "inc/KyCursorPosPrecisionMag.h"
#include "tests/Host.h"

using namespace host;
using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {
constexpr UINT kKeepsFocus = 0x7102;

struct Window : CWnd {
    explicit Window(CWnd* parent) { CreateEx(0, nullptr, nullptr, WS_CHILD, {0, 0, 9, 9}, parent, 0, nullptr); }
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        // The answer is set by the test, so a plain window can play one that wants to keep the
        // focus. Other messages take the usual way.
        return message == kKeepsFocus ? keepsFocus : CWnd::WindowProc(message, wParam, lParam);
    }
    LRESULT keepsFocus = 0;
};

struct ViewWindow : testing::Test, Host {
    // Taking the tellings empties them, so a test does not see what was told while the host was
    // made.
    ViewWindow() { tellings(); }
    // The bases are built before the members, so the document exists when its view is bound here.
    KyViewBase& view = *document.GetView();
};

TEST_F(ViewWindow, TakesTheFocus) {
    // The edit lies inside the panel, so the rows can let either the focused window or its parent
    // object.
    Window panel(&frame), edit(&panel);
    // A mouse move takes the focus if automatic activation is on and neither window objects. The
    // right button and the wheel take it even when both object. The message after the wheel and a
    // key leave it alone.
    const struct {
        bool autoActive;
        UINT message;
        LRESULT panelKeeps, editKeeps;
        bool takes;
    } rows[] = {{true, WM_MOUSEMOVE, 0, 0, true},       {true, WM_MOUSEMOVE, 1, 0, false},
                {true, WM_MOUSEMOVE, 0, 1, false},      {false, WM_MOUSEMOVE, 0, 0, false},
                {false, WM_RBUTTONUP, 1, 1, true},      {true, WM_MOUSEWHEEL, 1, 1, true},
                {true, WM_MOUSEWHEEL + 1, 0, 0, false}, {true, WM_KEYDOWN, 0, 0, false}};
    for (const auto& row : rows) {
        SCOPED_TRACE(testing::Message() << row.message << row.autoActive << row.panelKeeps << row.editKeeps);
        view.SetAutoActive(row.autoActive);
        panel.keepsFocus = row.panelKeeps;
        edit.keepsFocus = row.editKeeps;
        // The focus goes back before each row, or a row in which the view took it would decide the
        // next one.
        edit.SetFocus();
        view.SendMessage(row.message);
        EXPECT_EQ(CWnd::GetFocus() == &view, row.takes);
    }
}

TEST_F(ViewWindow, PaintsUnlessTheRoutingTakesThePaint) {
    struct Taker : IIntelliCmd {
        LRESULT ViewMsg(MSG* message) override { return message->message == WM_PAINT && takes; }
        bool takes = true;
    } taker;
    document.MsgManager().RegistIntelliCmd(&taker);
    // Paints from the making of the view must not count.
    document.paints = 0;
    view.SendMessage(WM_PAINT);
    EXPECT_EQ(document.paints, 0);
    taker.takes = false;
    view.SendMessage(WM_PAINT);
    EXPECT_EQ(document.paints, 1);
    // TRUE tells the system that the background needs no more erasing.
    EXPECT_EQ(view.SendMessage(WM_ERASEBKGND), TRUE);
}

TEST_F(ViewWindow, KeysAreTakenBeforeTheyAreDispatched) {
    MSG key{view.m_hWnd, WM_KEYDOWN, 'A', 0, 0, {}};
    EXPECT_TRUE(AfxPreTranslateMessage(&key));
    EXPECT_THAT(tellings(), ElementsAre("first waiting: key 65"));
    document.SetTranslateKeyMessage(false);
    EXPECT_FALSE(AfxPreTranslateMessage(&key));
    // Translation is on again, so the refusal that follows can come only from the release switch.
    document.SetTranslateKeyMessage(true);
    document.SetIsReleaseFun();
    EXPECT_FALSE(AfxPreTranslateMessage(&key));
    view.SendMessage(WM_LBUTTONDOWN);
    EXPECT_THAT(tellings(), IsEmpty());
}

TEST_F(ViewWindow, ItsEndIsNotRouted) {
    struct Listener : IIntelliCmd {
        // The comma records the message and then returns 1, which claims it.
        LRESULT ViewMsg(MSG* message) override { return seen.push_back(message->message), 1; }
        std::vector<UINT> seen;
    } listener;
    document.MsgManager().RegistIntelliCmd(&listener);
    view.SendMessage(WM_SIZE);
    view.DestroyWindow();
    // Destroying a window sends it further messages, and none of them may reach the listener.
    EXPECT_THAT(listener.seen, ElementsAre(WM_SIZE));
    EXPECT_FALSE(IsWindow(view.m_hWnd));
}

TEST_F(ViewWindow, WithoutADocumentItIsAPlainWindow) {
    // The closed parent at the end makes this assertion fail, so it is announced beforehand.
    platform::test::expect({L"IsWindow(parent->m_hWnd)"});
    KyViewBase lonely;
    ASSERT_TRUE(lonely.Create({0, 0, 50, 50}, &frame, 2));
    for (const UINT message : {WM_PAINT, WM_MOUSEMOVE, WM_LBUTTONDOWN}) EXPECT_EQ(lonely.SendMessage(message), 0);
    MSG key{lonely.m_hWnd, WM_KEYDOWN, 'A', 0, 0, {}};
    EXPECT_FALSE(lonely.PreTranslateMessage(&key));
    Window closed(&frame);
    closed.DestroyWindow();
    EXPECT_FALSE(KyViewBase().Create({0, 0, 50, 50}, &closed, 2));
}

// A plain test without the fixture, which would make a view, and with it the class, before the
// body runs.
TEST(ViewWindowClass, IsRegisteredByTheFirstView) {
    platform::test::fail(platform::Resource::windowClass);
    try {
        KyViewBase refused;
        ADD_FAILURE() << "made without a window class";
    } catch (CResourceException* exception) {
        exception->Delete();
    }
    KyViewBase first;
    // Registering is set to fail once more, so a second view that tried it would throw.
    platform::test::fail(platform::Resource::windowClass);
    EXPECT_NO_THROW(KyViewBase());
}

TEST_F(ViewWindow, TheExactPointHoldsWhileTheMouseStaysOnItsPixel) {
    platform::test::expect({L"isReadable"});
    KyCursorPosPrecisionMag& cursor = document.CursorPosPrecision();
    const auto real = [&](int x, int y) { return text(cursor.GetRealPoint({x, y}).x, cursor.GetRealPoint({x, y}).y); };
    cursor.SetCursorPos(KtGePoint3d(10.4, 20.7, 3));
    // The point 10.4, 20.7 lies in pixel (10, 20), so that pixel gives the fractions back, while
    // its neighbour gives whole numbers.
    EXPECT_EQ(real(10, 20), "10.4,20.7");
    EXPECT_EQ(real(11, 20), "11.0,20.0");
    EXPECT_EQ(cursor.GetReal3dPoint().z, 3);
    EXPECT_EQ(cursor.GetCurCursorPos().x, 10.4);  // the mouse was moved there
    // Setting the cursor also moved the mouse. The loop handles what that queued, and the exact
    // point must outlast it.
    runLoop({});
    EXPECT_EQ(real(10, 20), "10.4,20.7");
    platform::test::cursor_readable(false);
    EXPECT_EQ(cursor.GetCurCursorPos().x, 10.4);
    // One step to the next pixel gives the exact point up, and coming back does not restore it.
    cursor.OnViewMouseMove({11, 20});
    cursor.OnViewMouseMove({10, 20});
    EXPECT_EQ(real(10, 20), "10.0,20.0");
    EXPECT_EQ(cursor.GetReal3dPoint().x, 10);
}
}  // namespace
