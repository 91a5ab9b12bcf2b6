/*
 * Exercises a message queue with Win32 calls, from posting to delivery. Messages enter through
 * PostMessageW, PostInput, PostQuitMessage or RequestPaint, leave through PeekMessageW or
 * GetMessageW, and reach a window's receive through DispatchMessageW, where the listener keeps
 * them for comparison. Much of what is checked is order: what a filter skips and what waits until
 * the rest is taken. The fixture's record m is reused by the calls of a test, so an expectation on
 * it refers to the latest call that filled it.
 */
#include "platform/message.h"

#include <gmock/gmock.h>

#include <thread>

#include "platform/test.h"

using ::testing::ElementsAre;

namespace {
struct Sent {
    UINT message;
    WPARAM wParam;
    LPARAM lParam;
    friend bool operator==(const Sent&, const Sent&) = default;
};

// A window that notes what it gets and may do something about it.
struct Listener : platform::Receiver {
    // Records before calling the hook, so a hook that removes the window still leaves the message
    // in got. The 7 lets a test tell a delivered message from the 0 of an undelivered one.
    LRESULT receive(UINT message, WPARAM wParam, LPARAM lParam) override {
        got.push_back({message, wParam, lParam});
        if (onMessage) onMessage(message);
        return 7;
    }
    std::vector<Sent> got;
    std::function<void(UINT)> onMessage;
};

struct Messages : ::testing::Test {
    ~Messages() override {
        // A test's hook may capture its locals by reference, and these are gone by now, so it is
        // unset before a later test can empty the queue.
        platform::test::on_empty_queue(nullptr);
        platform::RemoveReceiver(window);
    }

    // The numbers of all messages that an unfiltered loop takes.
    static std::vector<UINT> drain() {
        std::vector<UINT> taken;
        for (MSG m; PeekMessageW(&m, nullptr, 0, 0, 1);) taken.push_back(m.message);
        return taken;
    }

    std::shared_ptr<Listener> listener = std::make_shared<Listener>();
    // Members are initialised in the order of declaration, so listener must stay above window.
    HWND window = platform::AddReceiver(listener);
    MSG m{};
};

TEST_F(Messages, AFilteredCallTakesItsRangeInOrderAndLeavesTheRest) {
    for (UINT message : {WM_MOUSEMOVE, WM_KEYDOWN, UINT{0x7102}, WM_KEYUP}) PostMessageW(window, message, message, -1);
    // WM_MOUSEMOVE lies just below this range, so the call finds nothing although a mouse message
    // is waiting.
    EXPECT_FALSE(PeekMessageW(&m, nullptr, WM_LBUTTONDOWN, WM_MOUSELAST, 0));
    EXPECT_TRUE(PeekMessageW(&m, nullptr, WM_KEYDOWN, WM_KEYUP, 0));
    EXPECT_EQ(m.message, WM_KEYDOWN);

    // The peek above had flag 0 and left the key in the queue, so the same one comes again.
    EXPECT_TRUE(GetMessageW(&m, nullptr, WM_KEYDOWN, WM_KEYUP));
    EXPECT_EQ(m.message, WM_KEYDOWN);
    EXPECT_TRUE(GetMessageW(&m, nullptr, WM_KEYDOWN, WM_KEYUP));
    EXPECT_EQ(m.hwnd, window);
    EXPECT_EQ(m.wParam, WM_KEYUP);
    EXPECT_EQ(m.lParam, -1);
    EXPECT_THAT(drain(), ElementsAre(WM_MOUSEMOVE, 0x7102));
}

TEST_F(Messages, QuitWaitsForAnUnfilteredCall) {
    PostQuitMessage(3);
    PostMessageW(window, WM_KEYDOWN, 0, 0);
    // A lower bound of 1 makes this a filter, while 0 and 0 mean no filter at all.
    EXPECT_FALSE(PeekMessageW(&m, nullptr, 1, WM_KEYDOWN - 1, 0));
    EXPECT_TRUE(GetMessageW(&m, nullptr, 1, WM_KEYDOWN));
    EXPECT_EQ(m.message, WM_KEYDOWN);

    EXPECT_TRUE(PeekMessageW(&m, nullptr, 0, 0, 0));
    EXPECT_FALSE(GetMessageW(&m, nullptr, 0, 0));
    EXPECT_EQ(m.wParam, 3u);
    EXPECT_FALSE(PeekMessageW(&m, nullptr, 0, 0, 0));
}

TEST_F(Messages, AnEmptyQueueAsksTheTestAndNeverHangs) {
    int asked = 0;
    // The first call posts a key for the first GetMessageW. The second posts a key that the mouse
    // filter cannot take, so that call throws and the key is left for the third. The last call
    // makes asked 3, posts nothing and returns false.
    platform::test::on_empty_queue([&] { return ++asked < 3 && PostMessageW(window, WM_KEYDOWN, 0, 0); });
    EXPECT_TRUE(GetMessageW(&m, nullptr, 0, 0));
    EXPECT_ANY_THROW(GetMessageW(&m, nullptr, WM_MOUSEMOVE, WM_MOUSELAST));  // a key alone does not help it
    EXPECT_TRUE(GetMessageW(&m, nullptr, 0, 0));
    EXPECT_ANY_THROW(GetMessageW(&m, nullptr, 0, 0));
    EXPECT_EQ(asked, 3);
}

TEST_F(Messages, OtherThreadsPostInTheirOrderAndWakeTheLoop) {
    constexpr int threads = 4, each = 2000;
    std::vector<std::jthread> posters;
    for (int t = 0; t < threads; ++t)
        posters.emplace_back([=, this] {
            for (int i = 0; i < each; ++i) PostMessageW(window, 0x7000 + t, i, 0);
        });
    // The message number names the poster and wParam counts its posts, so next holds the count due
    // from each thread. The threads may interleave freely.
    std::array<WPARAM, threads> next{};
    for (int i = 0; i < threads * each; ++i) {
        ASSERT_TRUE(GetMessageW(&m, nullptr, 0, 0));
        EXPECT_EQ(m.wParam, next[m.message - 0x7000]++);
    }
    EXPECT_FALSE(PeekMessageW(&m, nullptr, 0, 0, 0));
}

TEST_F(Messages, ACharacterComesRightBehindItsKey) {
    const struct {
        WPARAM key;
        LPARAM told;
        WPARAM character;
    } cases[] = {{'A', 0, 'a'},       {'7', 0, '7'}, {VK_SPACE, 0, ' '}, {VK_RETURN, 0, '\r'},
                 {0x70 /*F1*/, 0, 0}, {0x25, 0, 0},  {'A', 'A', 'A'},    {0xBC, 0x4E2D, 0x4E2D}};
    for (const auto& c : cases) {
        // The upper half of lParam can carry the character the key produced. With 0 there it is
        // derived from the key, so 'A' gives 'a', but 'A' told as 'A' stays a capital.
        PostMessageW(window, WM_KEYDOWN, c.key, c.told << 32 | 1);
        PostMessageW(window, WM_KEYUP, c.key, 0);
        GetMessageW(&m, nullptr, 0, 0);
        EXPECT_EQ(TranslateMessage(&m), c.character != 0);
        // WM_KEYUP was queued before the translation, so the character has to be put in front of
        // it, not at the end.
        GetMessageW(&m, nullptr, 0, 0);
        if (c.character) {
            EXPECT_EQ(m.message, WM_CHAR);
            EXPECT_EQ(m.wParam, c.character);
            EXPECT_FALSE(TranslateMessage(&m));
            GetMessageW(&m, nullptr, 0, 0);
        }
        EXPECT_EQ(m.message, WM_KEYUP);
    }
}

TEST_F(Messages, AMouseMessageIsPrecededByItsCursorQuestion) {
    m = {window, WM_LBUTTONDOWN, MK_LBUTTON, MakeParam(-5, 20), 0, {}};
    // Dispatching has to keep its own copy of the message, or the click after the cursor question
    // would arrive as zeros.
    listener->onMessage = [&](UINT) { m = {}; };  // a loop inside the handler reads into the same record
    EXPECT_EQ(DispatchMessageW(&m), 7);
    EXPECT_THAT(listener->got, ElementsAre(Sent{WM_SETCURSOR, reinterpret_cast<WPARAM>(window), 1 | 0x201 << 16},
                                           Sent{WM_LBUTTONDOWN, MK_LBUTTON, MakeParam(-5, 20)}));
    EXPECT_EQ(LowWord(listener->got[1].lParam), -5);
}

TEST_F(Messages, ADeadWindowGetsNothing) {
    PostMessageW(window, WM_KEYDOWN, VK_RETURN, 0);
    PostMessageW(nullptr, WM_KEYUP, 0, 0);
    platform::RequestPaint(window);
    // The window goes away inside the cursor question, so the mouse message itself must not be
    // delivered any more.
    listener->onMessage = [&](UINT) { platform::RemoveReceiver(window); };
    m = {window, WM_MOUSEMOVE, 0, 0, 0, {}};
    EXPECT_EQ(DispatchMessageW(&m), 0);  // its last message was the cursor question
    EXPECT_EQ(listener->got.size(), 1u);

    EXPECT_FALSE(IsWindow(window));
    EXPECT_FALSE(PostMessageW(window, WM_KEYDOWN, 0, 0));
    EXPECT_EQ(SendMessageW(window, WM_KEYDOWN, 0, 0), 0);
    EXPECT_THAT(drain(), ElementsAre(WM_KEYUP));
    const HWND next = platform::AddReceiver(listener);
    EXPECT_NE(next, window);
    platform::RemoveReceiver(next);
}

TEST_F(Messages, APaintComesLastAndOnce) {
    platform::RequestPaint(window);
    platform::RequestPaint(window);
    PostMessageW(window, WM_KEYDOWN, 0, 0);
    EXPECT_TRUE(PeekMessageW(&m, nullptr, WM_PAINT, WM_PAINT, 0));
    // Taking the paint message is enough to clear the request; otherwise drain would never end.
    EXPECT_THAT(drain(), ElementsAre(WM_KEYDOWN, WM_PAINT));
}

TEST_F(Messages, InputFromTheScreen) {
    auto other = std::make_shared<Listener>();
    const HWND focused = platform::AddReceiver(other);
    platform::PostInput(window, WM_MOUSEMOVE, 0, 1, {});
    platform::PostInput(window, WM_MOUSEMOVE, 0, 2, {30, 40});
    platform::PostInput(window, WM_LBUTTONDOWN, 0, 2, {});
    // The click stands between this motion and the earlier one, so the two are not merged.
    platform::PostInput(window, WM_MOUSEMOVE, 0, 3, {});
    platform::PostInput(window, WM_KEYDOWN, VK_RETURN, 0, {});

    GetMessageW(&m, nullptr, 0, 0);
    EXPECT_EQ(m.lParam, 2);  // took the place of the first motion
    EXPECT_EQ(m.pt, (POINT{30, 40}));
    GetMessageW(&m, nullptr, 0, 0);
    EXPECT_EQ(m.message, WM_LBUTTONDOWN);
    GetMessageW(&m, nullptr, 0, 0);
    EXPECT_EQ(m.lParam, 3);
    EXPECT_TRUE(PeekMessageW(&m, nullptr, 0, 0, 0));
    EXPECT_EQ(m.hwnd, window);
    // A key's window is settled when it is read, not when it is posted: the peek named window, and
    // now the same key goes to focused.
    platform::SetFocusWindow(focused);  // by the handler of the click, when the key was waiting already
    GetMessageW(&m, nullptr, 0, 0);
    EXPECT_EQ(m.hwnd, focused);
    platform::RemoveReceiver(focused);
    EXPECT_EQ(platform::FocusWindow(), nullptr);
}
}  // namespace
