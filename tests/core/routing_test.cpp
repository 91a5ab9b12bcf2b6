// The road of a message from a view or the command line to the host's handlers.
#include <gmock/gmock.h>

#include "inc/CmdFace.h"
#include "inc/KyCursorPosPrecisionMag.h"
#include "inc/KySystemEventManager.h"
#include "tests/Host.h"

using namespace host;
using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {
// Each test sends messages through the host's document and compares tellings(), the ordered record
// of who was asked, which is emptied as it is read. The returned answers are checked beside it,
// since a message can be swallowed without a telling.
struct Routing : testing::Test, Host {
    Routing() { tellings(); }
};

TEST_F(Routing, EveryMouseMessageHasItsHandler) {
    const LPARAM at = MakeParam(10, -20);
    const struct {
        UINT message;
        // For the wheel this packs two values: in 0xFF880008 the low word 8 holds the keys, and
        // the high word 0xFF88, read as signed, is -120, which gives "wheel 8 -120".
        WPARAM wParam;
        std::string event;
    } rows[] = {{WM_MOUSEMOVE, 0, "move"},
                {WM_LBUTTONDOWN, 0, "left down"},
                {WM_LBUTTONUP, 0, "left up"},
                {WM_LBUTTONDBLCLK, 0, "left twice"},
                {WM_RBUTTONDOWN, 0, "right down"},
                {WM_RBUTTONUP, 0, "right up"},
                {WM_MBUTTONDOWN, 0, "middle down"},
                {WM_MBUTTONUP, 0, "middle up"},
                {WM_MBUTTONDBLCLK, 0, "middle twice"},
                {WM_MOUSEWHEEL, 0xFF880008, "wheel 8 -120"}};
    for (const auto& row : rows) {
        EXPECT_EQ(document.view(row.message, row.wParam, at), 0);
        EXPECT_THAT(tellings(), ElementsAre("first waiting: " + row.event + " 10.0,-20.0"));
    }
    for (const UINT none : {WM_RBUTTONDBLCLK, 0x20Bu, WM_SIZE, WM_PAINT}) document.view(none, 0, at);
    MSG windowless{nullptr, WM_LBUTTONDOWN, 0, at, 0, {}};
    document.MsgManager().ViewMsg(&windowless);
    EXPECT_THAT(tellings(), IsEmpty());
}

TEST_F(Routing, ARepeatedMoveIsDropped) {
    const auto move = [&](int x, int y) { return document.view(WM_MOUSEMOVE, 0, MakeParam(x, y)); };
    EXPECT_EQ(move(5, 6), 0);
    EXPECT_EQ(move(5, 6), 1);
    EXPECT_EQ(move(5, 7), 0);
    EXPECT_EQ(move(-100, 7), 0);  // stands for no last move
    EXPECT_EQ(move(-100, 7), 0);
    // Five moves less the one repetition at 5,6 make four; both moves to -100 count, because that
    // x can't be remembered as a last position.
    EXPECT_EQ(tellings().size(), 4u);
}

TEST_F(Routing, TheHandlersGetTheExactPointUnderTheCursor) {
    // The precise point lies in the same whole pixel as the first click, 10,20, so that click is
    // told with 10.5,20.25 (printed as 20.2). The click at 11,20 is on another pixel and keeps its
    // whole coordinates.
    document.CursorPosPrecision().SetCursorPos(KtGePoint2d(10.5, 20.25));
    runLoop({[&] { document.click(10, 20); }, [&] { document.click(11, 20); }});
    EXPECT_THAT(tellings(), ElementsAre("first waiting: move 10.5,20.2", "first waiting: left down 10.5,20.2",
                                        "first waiting: left down 11.0,20.0"));
}

// Cycle, strategy, intelligent commands in the order in which they were registered: the first answer counts.
TEST_F(Routing, WhoIsAskedFirst) {
    using Command = Teller<IIntelliCmd>;
    using Cycle = Teller<KyTmpMessageCycle>;
    Command first("command 1"), second("command 2"), third("command 3");
    // The fourth registration repeats the first command and the next line passes null; neither
    // adds a caller, as the expected list has command 1 only once.
    for (Command* command : {&first, &second, &third, &first}) document.MsgManager().RegistIntelliCmd(command);
    document.MsgManager().RegistIntelliCmd(nullptr);
    EXPECT_EQ(second.GetDoc(), &document);
    // The command's 5 comes back from view() as 1, while the cycle's 7 further down comes back
    // unchanged. Command 3 isn't asked after it.
    second.answer = 5;
    EXPECT_EQ(document.view(WM_LBUTTONUP), 1);
    EXPECT_THAT(tellings(), ElementsAre("first waiting: left up 0.0,0.0", "command 1: left up 0.0,0.0",
                                        "command 2: left up 0.0,0.0"));

    Document other("second");
    other.open(frame);
    Cycle cycle("cycle", &document);
    std::vector<LRESULT> answers;
    // DoMessageCycle below runs until its flag is set, so the messages have to be sent from inside
    // it, once its queue is empty. The three answers are 1 through command 2 after the cycle said
    // 0, 7 from the cycle alone, and 0 from the second document, to which the cycle doesn't
    // belong.
    platform::test::on_empty_queue([&] {
        answers.push_back(document.view(WM_LBUTTONUP));
        cycle.answer = 7;
        answers.push_back(document.view(WM_LBUTTONUP));
        answers.push_back(other.view(WM_LBUTTONUP));
        Ky::MessageCycleManager().SetExitMessageCycleFlag();
        // The posted thread message gives the loop something to fetch after the flag is set,
        // instead of an empty queue.
        return PostMessageW(nullptr, 0, 0, 0) != 0;
    });
    EXPECT_EQ(Ky::MessageCycleManager().DoMessageCycle(&cycle), 0);
    EXPECT_THAT(answers, ElementsAre(1, 7, 0));
    EXPECT_THAT(tellings(),
                ElementsAre("cycle: left up 0.0,0.0", "first waiting: left up 0.0,0.0", "command 1: left up 0.0,0.0",
                            "command 2: left up 0.0,0.0", "cycle: left up 0.0,0.0", "second waiting: left up 0.0,0.0"));
}

struct CommandWindow : CCmdObserver {
    explicit CommandWindow(std::string n, int valid) : name(std::move(n)), isValid(valid) {}
    void Update(CCmdFace*) override {}
    void SendKeyboardMsgToCmdWindow(MSG* message) override { told.push_back(name + std::to_string(message->message)); }
    int IsValidCmdWindow() override { return isValid; }
    std::string name;
    int isValid;
};

// A handler closes its document and answers 0: the message goes to nobody else.
TEST_F(Routing, AHandlerMayCloseItsDocument) {
    // During a mouse move the window with the focus gets 0x7102, and the document is closed within
    // that inner call. This window isn't the document's, so it can still call its base class
    // afterwards.
    struct Focused : CWnd {
        LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
            if (message == 0x7102) told.push_back("keeps focus?"), close();
            return CWnd::WindowProc(message, wParam, lParam);
        }
        std::function<void()> close;
    } focused;
    focused.CreateEx(0, nullptr, nullptr, WS_VISIBLE, {0, 0, 9, 9}, nullptr, 0, nullptr);
    struct Input : IKyDynamicInput {
        bool SendKeyboardMsgToInputWindow(MSG*) override { return told.push_back("input"), close(), false; }
        std::function<void()> close;
    } input;
    CommandWindow commandWindow("command window ", 1);
    Teller<IIntelliCmd> first("command 1"), second("command 2");
    using Close = std::function<void()>;
    // The input is shared by two rows and outlives each document, so it is unregistered while the
    // document still exists. The inner lambda copies close but only refers to the document, which
    // it must not touch after calling close.
    const auto closeByInput = [&](Document& document, Close close) {
        document.GetCmdFace()->GetDynamicInput()->RegInput(&input);
        input.close = [=, &document] { document.GetCmdFace()->GetDynamicInput()->UnRegInput(), close(); };
    };
    const struct {
        std::string asked;
        UINT message;
        std::function<void(Document&, Close)> prepare;
    } cases[] = {
        {"zoom: left down 0.0,0.0", WM_LBUTTONDOWN,
         [](Document& document, Close close) {
             auto* const zoom = new Teller<CTempMessageCommand>("zoom");
             zoom->react = [=](const std::string&) { close(); };
             CTempMessageCommand* given = zoom;
             document.GetTempMessageCommandManager()->RunCmd(given);
         }},
        {"closing waiting: left down 0.0,0.0", WM_LBUTTONDOWN,
         [](Document& document, Close close) { document.waiting().react = [=](const std::string&) { close(); }; }},
        {"closing waiting: key 65", WM_KEYDOWN,
         [](Document& document, Close close) { document.waiting().react = [=](const std::string&) { close(); }; }},
        {"command 1: move 0.0,0.0", WM_MOUSEMOVE,
         [&](Document& document, Close close) {
             // The strategy is asked before the intelligent commands, so it removes its own entry;
             // what is left is command 1 alone, and command 2 must not follow.
             document.waiting().react = [](const std::string&) { told.pop_back(); };
             first.react = [=](const std::string&) { close(); };
         }},
        {"keeps focus?", WM_MOUSEMOVE,
         [&](Document&, Close close) {
             focused.close = close;
             focused.SetFocus();
         }},
        {"input", WM_KEYDOWN, closeByInput},
        {"input", WM_KEYDOWN,
         [&](Document& document, Close close) {
             document.GetCmdFace()->Attach(&commandWindow);
             closeByInput(document, close);
         }},
    };
    for (const auto& row : cases) {
        auto* const closing = new Document("closing");
        closing->open(frame);
        for (auto* command : {&first, &second}) closing->MsgManager().RegistIntelliCmd(command);
        row.prepare(*closing, [=] { delete closing; });
        const HWND view = closing->GetView()->m_hWnd;
        tellings();
        SendMessageW(view, row.message, 'A', 0);
        EXPECT_THAT(tellings(), ElementsAre(row.asked));
        EXPECT_FALSE(IsWindow(view));
        // The command serves all rows, and its reaction may hold the closing function of a
        // document that is gone.
        first.react = nullptr;
    }
}

TEST_F(Routing, ACommandRegisteredByAHandlerWaitsForTheNextMessage) {
    using Command = Teller<IIntelliCmd>;
    Command first("command 1"), second("command 2");
    // The first message is told to the strategy and command 1 only, two entries, though command 2
    // is registered before it ends. The second message adds command 2 and makes three; registering
    // it again changes nothing.
    first.react = [&](const std::string&) { document.MsgManager().RegistIntelliCmd(&second); };
    document.MsgManager().RegistIntelliCmd(&first);
    document.view(WM_LBUTTONUP);
    EXPECT_EQ(tellings().size(), 2u);
    document.view(WM_LBUTTONUP);
    EXPECT_EQ(tellings().size(), 3u);
}

TEST_F(Routing, ARunningCommandHasAStrategyOfItsOwn) {
    Document other("second");
    Ky::SystemEventManager().FireStartRunCommand(&other, L"LINE", nullptr);
    EXPECT_EQ(&document.MsgManager().CurStrategy(), &document.waiting());
    EXPECT_EQ(&other.MsgManager().CurStrategy(), &other.running());
    Ky::SystemEventManager().FireEndRunCommand(&document, L"LINE", nullptr);
    EXPECT_EQ(&other.MsgManager().CurStrategy(), &other.running());
    Ky::SystemEventManager().FireEndRunCommand(&other, L"LINE", nullptr);
    EXPECT_EQ(&other.MsgManager().CurStrategy(), &other.waiting());
}

TEST_F(Routing, TheCommandLinesWindowSendsKeysAndMouseMessagesOnly) {
    // The four values lie on either side of two ranges: 0xFF and 0x10A around the key messages,
    // 0x1FF and 0x20E around the mouse messages.
    for (const UINT message : {0xFFu, 0x10Au, 0x1FFu, 0x20Eu}) EXPECT_EQ(document.commandLine(message), 0);
    EXPECT_THAT(tellings(), IsEmpty());
    // Here the strategy's 3 is returned as it is, whereas for a key sent to the view only an
    // answer of 1 counts.
    document.waiting().answer = 3;
    for (const UINT message : {WM_KEYDOWN, WM_SYSKEYDOWN, WM_KEYLAST, WM_MOUSEMOVE, WM_MOUSELAST})
        EXPECT_EQ(document.commandLine(message), 3);
    tellings();
    // The high word of 0x780000 is 0x78, a turn of 120 with no key held. The answer is 1 and not
    // the strategy's 3, though the strategy hears of the turn.
    EXPECT_EQ(document.commandLine(WM_MOUSEWHEEL, 0x780000), 1);  // turns the view's wheel
    EXPECT_THAT(tellings(), ElementsAre("first waiting: wheel 0 120 0.0,0.0"));
}

struct InputWindow : IKyDynamicInput {
    bool SendKeyboardMsgToInputWindow(MSG* message) override {
        told.push_back("input " + std::to_string(message->message));
        return takes;
    }
    bool IsEnableEdit() const override { return true; }
    bool takes = false;
};

// Keys go to the host's input window, then to its command window, then to the strategy.
TEST_F(Routing, WhereKeysGo) {
    const auto keys = [&] {
        std::vector<LRESULT> answers;
        for (const UINT message : {WM_KEYDOWN, WM_KEYUP, WM_CHAR}) answers.push_back(document.view(message, 'A'));
        return answers;
    };
    CCmdFace& line = *document.GetCmdFace();
    InputWindow input;
    EXPECT_FALSE(line.GetDynamicInput()->IsEnableEdit());
    line.GetDynamicInput()->RegInput(&input);
    EXPECT_THAT(keys(), ElementsAre(0, 0, 0));
    EXPECT_THAT(tellings(), ElementsAre("input 256", "first waiting: key 65", "input 257", "first waiting: key 65",
                                        "input 258", "first waiting: key 65"));
    document.waiting().answer = 1;
    EXPECT_THAT(keys(), ElementsAre(1, 1, 1));
    document.waiting().answer = 2;  // only 1 counts
    EXPECT_THAT(keys(), ElementsAre(0, 0, 0));
    input.takes = true;
    tellings();
    EXPECT_THAT(keys(), ElementsAre(1, 1, 1));
    EXPECT_EQ(tellings().size(), 3u);

    CommandWindow hidden("hidden ", 0), shown("shown ", 1);
    line.Attach(&hidden);
    line.Attach(&shown);
    EXPECT_FALSE(line.IsValidCmdWindow());  // the first observer decides
    line.Detach(&hidden);
    input.takes = false;
    EXPECT_THAT(keys(), ElementsAre(1, 1, 1));  // with a command window the others go nowhere
    EXPECT_THAT(tellings(), ElementsAre("input 256", "shown 256"));
    line.Detach(&shown);
    // With the hidden window first again, a key sent directly still skips it and reaches the shown
    // one: delivery looks at each window's own validity, while IsValidCmdWindow goes by the first
    // observer alone.
    line.Attach(&hidden);
    line.Attach(&shown);
    MSG key{nullptr, WM_KEYDOWN, 'A', 0, 0, {}};
    line.SendKeyboardMsgToCmdWindow(&key);
    EXPECT_THAT(tellings(), ElementsAre("input 256", "shown 256"));

    document.SetTranslateKeyMessage(false);
    EXPECT_THAT(keys(), ElementsAre(0, 0, 0));
    EXPECT_THAT(tellings(), IsEmpty());
    // The input is a local that ends before the fixture's document, so the command line must let
    // go of it here.
    line.GetDynamicInput()->UnRegInput();
}

// Closing is safe in a handler that then says that it has taken the message.
TEST_F(Routing, AHandlerMayDeleteItsDocument) {
    for (const UINT message : {WM_LBUTTONDOWN, WM_KEYDOWN}) {
        auto* const closing = new Document("second");
        closing->open(frame);
        const HWND window = closing->GetView()->m_hWnd;
        // Unlike the closing handlers above, which answer 0, this one answers 1, and the sender
        // must get that 1 although the document is deleted by then.
        closing->waiting().answer = 1;
        closing->waiting().react = [=](const std::string&) { delete closing; };
        EXPECT_EQ(SendMessageW(window, message, 0, 0), 1);
        EXPECT_FALSE(IsWindow(window));
    }
}

TEST_F(Routing, ADocumentThatExitsFastIsInert) {
    document.waiting().answer = 1;
    document.SetFastExit(true);
    EXPECT_EQ(document.view(WM_LBUTTONDOWN), 0);
    EXPECT_EQ(document.commandLine(WM_KEYDOWN), 0);
    document.SetFastExit(false);
    EXPECT_EQ(document.view(WM_LBUTTONDOWN), 1);
    // This event names no document, yet it silences this one just as SetFastExit does;
    // IsSuddenExitApping is a separate state and stays false.
    Ky::SystemEventManager().FireSystemDestroyStarted();
    EXPECT_EQ(document.view(WM_LBUTTONDOWN), 0);
    EXPECT_FALSE(KySystemEventManager::IsSuddenExitApping());
}
}  // namespace
