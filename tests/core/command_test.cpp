// Commands that ask the user for points in modal cycles, and everything that can end them.
#include <gmock/gmock.h>

#include "inc/KySystemEventManager.h"
#include "tests/Host.h"

using namespace host;
using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {
// Asks for one point. A right click asks for a detail in a temporary cycle first.
template <class Cycle>
class PointCycle : public Cycle {
public:
    explicit PointCycle(Document* document, std::string n) : Cycle(document), name(std::move(n)) {}

    // Returns when the cycle has ended, however that came about. A result of 0 means that there is
    // no point. Afterwards the manager must be back at the cycle that surrounds this one, or at
    // none for the cycles of the command itself.
    void ask() {
        const int done = Ky::MessageCycleManager().DoMessageCycle(this);
        told.push_back(name + (done ? ": " + text(point.x, point.y) : ": none"));
        EXPECT_EQ(Ky::MessageCycleManager().CurMessageCycle(), outer);
    }

protected:
    // SetExit does not leave the loop at once. It marks the cycle as done, and DoMessageCycle
    // returns 1 after this handler.
    LRESULT OnViewLButtonDown(UINT, KtGePoint2d at) override {
        point = at;
        this->SetExit(1);
        return 1;
    }
    // Runs a whole cycle inside a handler of this one, so this cycle waits until the detail is
    // told. The cast holds because the constructor takes nothing but a Document.
    LRESULT OnViewRButtonDown(UINT, KtGePoint2d) override {
        PointCycle<KyTmpMessageCycle> detail(static_cast<Document*>(this->GetDoc()), "detail");
        detail.outer = this;
        detail.ask();
        return 1;
    }
    // Ends the cycle with success and leaves the point as it is, 0,0 if nobody has clicked.
    int OnEnter() override { return 1; }
    // The cycle ends here as well, but SetSuc(0) makes its result 0, which ask() tells as "none".
    int OnCancel() override {
        this->SetSuc(0);
        return 1;
    }

public:
    std::string name;
    KtGePoint2d point;
    KyMessageCycle* outer = nullptr;
};

// The second point is asked for even if there was no first one, which is why a broken-off command
// tells both "from: none" and "to: none". The locks are released by their destructors, also when a
// handler throws. The end of the command is then not announced.
void measure(Document& document) {
    const KyCommandRunLock run(&document);
    const KyCommandRunNameLock name(&document, L"MEASURE");
    Ky::SystemEventManager().FireStartRunCommand(&document, L"MEASURE", nullptr);
    PointCycle<KyCmdMessageCycle>(&document, "from").ask();
    PointCycle<KyCmdMessageCycle>(&document, "to").ask();
    Ky::SystemEventManager().FireEndRunCommand(&document, L"MEASURE", nullptr);
}

struct CommandTest : testing::Test, Host {
    // The user starts the command and gives the inputs, one by one.
    std::vector<std::string> run(std::vector<std::function<void()>> inputs) {
        // The command starts from within the handling of a message, as it would for a user, so its
        // cycles run inside the loop of the host. The middle button is the signal, and its own
        // entry is taken out of what the test compares.
        document.waiting().react = [this](const std::string& event) {
            if (event.starts_with("middle down")) measure(document);
        };
        inputs.insert(inputs.begin(), [this] { document.post(WM_MBUTTONDOWN, 0); });
        runLoop(inputs);
        auto all = tellings();
        std::erase(all, "first waiting: middle down 0.0,0.0");
        return all;
    }
    std::function<void()> click(int x, int y) {
        return [=, this] { document.click(x, y); };
    }
    std::function<void()> press(int key) {
        return [=, this] { document.press(key); };
    }
    std::function<void()> rightClick = [this] { document.post(WM_RBUTTONDOWN, 0); };
    // Posted to the frame, so that the request arrives while the innermost cycle is the one that
    // fetches messages.
    std::function<void()> mustEnd = [this] { frame.post([this] { document.SetIsMustEndCommand(true); }); };
};

TEST_F(CommandTest, AsksForTwoPoints) {
    const int paints = document.paints;
    EXPECT_THAT(run({click(10, 20), click(30, 40)}), ElementsAre("from: 10.0,20.0", "to: 30.0,40.0"));
    // Each of the two cycles paints at least once.
    EXPECT_GE(document.paints, paints + 2);
    EXPECT_FALSE(document.IsRuningCommand());
    // The strategy for a running command has to be gone again, or later clicks would go to it.
    EXPECT_EQ(&document.MsgManager().CurStrategy(), &document.waiting());
}

TEST_F(CommandTest, AsksForADetailInBetween) {
    // The first two clicks belong to different cycles: 1,2 ends the detail and 10,20 the cycle
    // around it. Esc in the second detail cancels just that one, so "to" still gets its point.
    EXPECT_THAT(run({rightClick, click(1, 2), click(10, 20), rightClick, press(VK_ESCAPE), click(30, 40)}),
                ElementsAre("detail: 1.0,2.0", "from: 10.0,20.0", "detail: none", "to: 30.0,40.0"));
}

TEST_F(CommandTest, EnterTakesThePointAndEscCancels) {
    EXPECT_THAT(run({press(VK_RETURN), press(VK_ESCAPE)}), ElementsAre("from: 0.0,0.0", "to: none"));
}

TEST_F(CommandTest, AMustEndRequestEndsEveryCycleAndRefusesNewOnes) {
    // The request comes during the detail. It ends that cycle and the one around it, and "to" is
    // over as soon as it is asked for.
    EXPECT_THAT(run({rightClick, mustEnd}), ElementsAre("detail: none", "from: none", "to: none"));
    // The request stays in force until it is taken back. Without this line the second run would
    // tell "none" twice.
    document.SetIsMustEndCommand(false);
    EXPECT_THAT(run({click(10, 20), click(30, 40)}), ElementsAre("from: 10.0,20.0", "to: 30.0,40.0"));
}

TEST_F(CommandTest, TheProgramsEndEndsEveryCycleAndRefusesNewOnes) {
    EXPECT_THAT(run({rightClick, [] { PostQuitMessage(0); }}), ElementsAre("detail: none", "from: none", "to: none"));
    EXPECT_TRUE(KySystemEventManager::IsSuddenExitApping());
    EXPECT_TRUE(document.IsFastExit());
    // After the end of the program the view takes no more input: the click returns 0 and reaches
    // no strategy.
    EXPECT_EQ(document.view(WM_LBUTTONDOWN), 0);
    EXPECT_THAT(tellings(), IsEmpty());
}

// Keys that wait before the cycle are not meant for it: they go to the document, and what they typed stays in order.
TEST_F(CommandTest, AQuitAmongTheKeysBeforeItEndsTheCycle) {
    PointCycle<KyTmpMessageCycle> cycle(&document, "point");
    document.press(VK_RETURN);
    document.press('A');
    PostQuitMessage(0);
    document.press('B');
    cycle.ask();
    std::vector<std::string> expected;
    // Pressed keys are messages of their own, and their characters are queued behind what already
    // waits. So the three keys come first and the three characters after them, each group in the
    // order of typing. 'B' was pressed after the quit and still arrives. The letters are small
    // because no shift key is down.
    for (const int key : {VK_RETURN, int('A'), int('B'), VK_RETURN, int('a'), int('b')})
        expected.push_back("first waiting: key " + std::to_string(key));
    expected.push_back("point: none");
    EXPECT_EQ(tellings(), expected);
}

TEST_F(CommandTest, AKeyBeforeItMayEndTheCycle) {
    struct Cycle : KyTmpMessageCycle {
        using KyTmpMessageCycle::KyTmpMessageCycle;
        // The comma makes the handler return 1, so the key counts as handled, after it has marked
        // the cycle as done.
        LRESULT OnCmdEditMsg(MSG* key) override { return key->message == WM_KEYDOWN ? SetExit(1), 1 : 0; }
    } cycle(&document);
    bool hasWaited = false;
    // Called when no message is left. A cycle that goes on to wait is noted here and gets an
    // Enter, so that the test fails instead of hanging.
    platform::test::on_empty_queue([&] { return document.press(VK_RETURN), hasWaited = true; });
    document.press('A');
    EXPECT_EQ(Ky::MessageCycleManager().DoMessageCycle(&cycle), 1);
    EXPECT_FALSE(hasWaited);
}

// What it shows may take a while to paint: a key that is typed meanwhile is meant for it.
TEST_F(CommandTest, EscDuringItsFirstPaintCancelsTheCycle) {
    struct Painted : Document {
        using Document::Document;
        // The key arrives during the painting, after the keys that waited before the cycle have
        // been dealt with. If it were taken for one of those, it would go to the document and the
        // cycle would run on.
        void DrawOrvaltAnimation(void*, CDC*) override { press(VK_ESCAPE); }
    } painted("painted");
    painted.open(frame);
    // The click is the way out if Esc gets lost. The point would then be told, and the comparison
    // below would fail.
    platform::test::on_empty_queue([&] { return painted.click(1, 2), true; });
    PointCycle<KyTmpMessageCycle>(&painted, "point").ask();
    EXPECT_THAT(tellings(), ElementsAre("point: none"));
}

TEST_F(CommandTest, AFrameThatLeavesItsModalStateEndsEveryCycle) {
    // The frame changes its state while the detail is running, and that counts as an end of the
    // whole program, not just of one cycle.
    EXPECT_THAT(run({rightClick, [this] { frame.post([this] { frame.continuesModal = FALSE; }); }}),
                ElementsAre("detail: none", "from: none", "to: none"));
    EXPECT_TRUE(KySystemEventManager::IsSuddenExitApping());
}

// As main frames do, it deletes itself when it is closed. Only some post the quit.
struct MainFrame : CFrameWnd {
    explicit MainFrame(bool quits) : postsQuit(quits) {
        CreateEx(0, nullptr, nullptr, WS_VISIBLE, {0, 0, 90, 70}, nullptr, 0, nullptr);
        Ky::SetMainWnd(this);
    }
    // WM_NCDESTROY is the last message of a window, so the object may go then. The base class has
    // to be done with the message first, and nothing of the object may be touched after the
    // delete. The answer is a local for that reason. An object of this type must come from new.
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        const LRESULT answer = CFrameWnd::WindowProc(message, wParam, lParam);
        if (message == WM_NCDESTROY && postsQuit) PostQuitMessage(0);
        if (message == WM_NCDESTROY) delete this;
        return answer;
    }
    bool postsQuit;
};

TEST_F(CommandTest, AMainWindowThatIsClosedEndsEveryCycle) {
    // Nobody deletes it here: closing the window does that.
    const auto* main = new MainFrame(true);
    EXPECT_THAT(run({rightClick, [&] { PostMessageW(main->m_hWnd, WM_CLOSE, 0, 0); }}),
                ElementsAre("detail: none", "from: none", "to: none"));
    EXPECT_TRUE(KySystemEventManager::IsSuddenExitApping());
}

TEST_F(CommandTest, NoCycleWaitsWithoutAMainWindow) {
    (new MainFrame(false))->DestroyWindow();
    // No input is given, and no quit was posted. A cycle that waited all the same would never
    // return.
    EXPECT_THAT(run({}), ElementsAre("from: none", "to: none"));
}

TEST_F(CommandTest, AMainWindowMayBeSetBeforeItIsMade) {
    CFrameWnd main;
    // The window is known to the program but has no handle yet. That must not be taken for a
    // window that was closed, so both cycles run as usual in the first round.
    Ky::SetMainWnd(&main);
    for (const bool isMade : {false, true}) {
        if (isMade) main.CreateEx(0, nullptr, nullptr, WS_VISIBLE, {0, 0, 90, 70}, nullptr, 0, nullptr);
        EXPECT_THAT(run({click(10, 20), click(30, 40)}), ElementsAre("from: 10.0,20.0", "to: 30.0,40.0")) << isMade;
    }
    main.DestroyWindow();
    EXPECT_THAT(run({}), ElementsAre("from: none", "to: none"));
}

TEST_F(CommandTest, AMainWindowMayEndBeforeItIsMade) {
    // The object is gone at the end of this line, without ever having had a handle. The program
    // has to notice the end of the object itself, since no window message tells of it.
    Ky::SetMainWnd(std::make_unique<CFrameWnd>().get());
    EXPECT_THAT(run({}), ElementsAre("from: none", "to: none"));
}

// Nobody could give the point any more. The main window need not be known.
TEST_F(CommandTest, AViewThatIsClosedEndsEveryCycle) {
    Ky::SetMainWnd(nullptr);
    // The handle is copied into the input, which is carried out later.
    const auto close = [](HWND window) { return [=] { PostMessageW(window, WM_CLOSE, 0, 0); }; };
    EXPECT_THAT(run({close(frame.m_hWnd)}), ElementsAre("from: none", "to: none"));
    Frame other;
    // The view lost its window with the frame and gets a new one in another frame. Cycles that
    // begin now have to watch the new surroundings: closing the other frame ends "to", after
    // "from" got its point.
    document.GetView()->Create({0, 0, 802, 602}, &other, 1);
    EXPECT_THAT(run({click(10, 20), close(other.m_hWnd)}), ElementsAre("from: 10.0,20.0", "to: none"))
        << "in a new window";
    // Unlike the end of the main window, this does not end the program.
    EXPECT_FALSE(KySystemEventManager::IsSuddenExitApping());
}

TEST_F(CommandTest, ADocumentThatIsClosedEndsItsCycle) {
    auto* const closing = new Document("closing");
    closing->open(frame);
    // The document is deleted in its own reaction to the click, deep inside DoMessageCycle. The
    // two locks and the cycle still exist then and are destroyed after it, so none of them may
    // rely on the document by that time.
    closing->running().react = [=](const std::string&) { delete closing; };
    platform::test::on_empty_queue([=] { return closing->click(1, 2), true; });
    const KyCommandRunLock run(closing);
    const KyCommandRunNameLock name(closing, L"LINE");
    Ky::SystemEventManager().FireStartRunCommand(closing, L"LINE", nullptr);
    KyCmdMessageCycle cycle(closing);
    EXPECT_EQ(Ky::MessageCycleManager().DoMessageCycle(&cycle), 0);
    EXPECT_THAT(tellings(), ElementsAre("closing running: left down 1.0,2.0"));
}

TEST_F(CommandTest, ADocumentMayCloseBeforeItsCycleWaits) {
    // Static, because the local classes below cannot capture variables of the test. Each round
    // gives it a new document to close.
    static std::function<void()> close;
    struct Cycle : KyTmpMessageCycle {
        using KyTmpMessageCycle::KyTmpMessageCycle;
        // Returns 1 in both cases: the cycle does not refuse to start, it merely finds its
        // document gone.
        int BeginMsgCyc() override { return closesFirst ? close(), 1 : 1; }
        bool closesFirst = false;
    };
    struct Reactor : KySystemEventReactor {
        void InMessageCycle(KyMessageCycle*) override { close(); }
    } reactor;
    struct Painted : Document {
        using Document::Document;
        void DrawOrvaltAnimation(void*, CDC*) override { close(); }
    };
    for (const std::string when : {"as it begins", "as the reactors hear of it", "at its first paint"}) {
        auto* closing = new Painted("closing");
        closing->open(frame);
        // The exchange sets the pointer to null before the delete, so a second call deletes
        // nothing, and the null shows afterwards that the closing took place.
        close = [&] { delete std::exchange(closing, nullptr); };
        Cycle cycle(closing);
        // Each round closes at the earliest chance it allows. In the last round neither the cycle
        // nor the reactor does it, and the first paint is left.
        cycle.closesFirst = when == "as it begins";
        if (when == "as the reactors hear of it") Ky::SystemEventManager().RegisterReactor(&reactor);
        EXPECT_EQ(Ky::MessageCycleManager().DoMessageCycle(&cycle), 0) << when;
        EXPECT_FALSE(closing) << when;
        Ky::SystemEventManager().RemoveReactor(&reactor);
    }
}

TEST_F(CommandTest, AThrowingHandlerLeavesNoCycleBehind) {
    struct Reactor : KySystemEventReactor {
        void InMessageCycle(KyMessageCycle*) override { ++open; }
        void OutMessageCycle(KyMessageCycle*) override { --open; }
        int open = 0;
    } reactor;
    Ky::SystemEventManager().RegisterReactor(&reactor);
    const auto fail = [this] { frame.post([] { throw std::runtime_error("no"); }); };
    // The exception leaves two nested cycles and the command, and the loop of the host tells it.
    // Neither "detail" nor "from" tells anything, as ask() is left before that line.
    EXPECT_THAT(run({rightClick, fail}), ElementsAre("exception: no"));
    // Every cycle that was announced as entered must be announced as left, also on the way of an
    // exception.
    EXPECT_EQ(reactor.open, 0);
    EXPECT_EQ(Ky::MessageCycleManager().CurMessageCycle(), nullptr);
    // The exception skipped this call in measure(). It is made up for here, before the command is
    // started again.
    Ky::SystemEventManager().FireEndRunCommand(&document, L"MEASURE", nullptr);
    EXPECT_THAT(run({click(10, 20), click(30, 40)}), ElementsAre("from: 10.0,20.0", "to: 30.0,40.0"));
    Ky::SystemEventManager().RemoveReactor(&reactor);
}

// ---- Single cycles ----

using Stacking = CommandTest;

TEST_F(Stacking, WhichCycleStartsInsideWhich) {
    struct Nested : KyMessageCycle {
        using KyMessageCycle::KyMessageCycle;
        // Starts the inner cycle from within the start of the outer one. If the outer one is
        // refused, this is not reached and "started" stays -1, which differs from 0, an inner
        // cycle that was refused.
        int BeginMsgCyc() override {
            if (inside) started = Ky::MessageCycleManager().DoMessageCycle(inside);
            return 1;
        }
        KyMessageCycle* inside = nullptr;
        int started = -1;
    };
    constexpr auto kTmp = KyMessageCycle::kTmpCycle, kCmd = KyMessageCycle::kCmdCycle;
    const auto run = [&](KyMessageCycle::CycleType outer, KyMessageCycle::CycleType inner) {
        Nested second(&document, inner), first(&document, outer);
        first.inside = &second;
        // Enter ends whichever cycle is waiting, with success.
        platform::test::on_empty_queue([&] { return document.press(VK_RETURN), true; });
        const int done = Ky::MessageCycleManager().DoMessageCycle(&first);
        // An inner cycle that was refused counts as ended, too, so that whoever asks it does not
        // believe it to be running.
        EXPECT_TRUE(second.IsExit() || first.started < 0);
        return std::pair(done, first.started);
    };
    // The pairs hold the results of the outer and the inner cycle. A temporary cycle lets nothing
    // start inside it. A cycle of a command needs a running command, and inside it a temporary
    // cycle may start but not another one of its kind.
    EXPECT_EQ(run(kTmp, kTmp), std::pair(1, 0));
    EXPECT_EQ(run(kTmp, kCmd), std::pair(1, 0));
    EXPECT_EQ(run(kCmd, kTmp), std::pair(0, -1));  // no command runs
    const KyCommandRunLock command(&document);
    EXPECT_EQ(run(kCmd, kCmd), std::pair(1, 0));
    EXPECT_EQ(run(kCmd, kTmp), std::pair(1, 1));
}

TEST_F(Stacking, Space) {
    KyTmpMessageCycle cycle(&document);
    // The messages go straight to PrvMsg, without a loop. The key and its character are tested
    // apart, as the key ends the cycle and the character is what a text would receive.
    MSG key{nullptr, WM_KEYDOWN, VK_SPACE, 0, 0, {}}, character{nullptr, WM_CHAR, ' ', 0, 0, {}};
    int notHandled;
    for (const int allowed : {0, 1}) {
        cycle.SetAllowSpacesKeyIn(allowed);
        cycle.PrvMsg(&key, notHandled);
        EXPECT_EQ(cycle.IsExit(), !allowed);
        cycle.PrvMsg(&character, notHandled);
        // A space that is allowed is left for others to handle, while one that ended the cycle
        // must not show up as a typed character.
        EXPECT_EQ(notHandled, allowed);
    }
}

// A reactor may take a message from the cycle, and end it.
TEST_F(Stacking, AReactorInTheCycle) {
    struct Reactor : KySystemEventReactor {
        int MessageCycleGetGetMessage(KyDocBase*, MSG& message, bool& dispatch, bool& exitCycle) override {
            if (message.message != WM_LBUTTONDOWN) return 0;
            // Two independent answers: whether the click still goes to the document, and that the
            // cycle shall end. The 1 says that the reactor has dealt with the message.
            dispatch = passesOn, exitCycle = true;
            return 1;
        }
        bool passesOn = false;
    } reactor;
    Ky::SystemEventManager().RegisterReactor(&reactor);
    const auto ask = [&] {
        KyTmpMessageCycle cycle(&document);
        bool isAtEnd = false;
        platform::test::on_empty_queue([&] {
            // The first time that the queue is empty the user clicks, and after that he presses
            // Enter, so a cycle that survives the click ends as well.
            std::exchange(isAtEnd, true) ? document.press(VK_RETURN) : document.click(1, 1);
            return true;
        });
        const int done = Ky::MessageCycleManager().DoMessageCycle(&cycle);
        return std::pair(done, isAtEnd);
    };
    EXPECT_EQ(ask(), std::pair(0, true));
    // The reactor kept the click to itself, so the document heard nothing.
    EXPECT_THAT(tellings(), IsEmpty());
    reactor.passesOn = true;  // then it runs on, without a result
    EXPECT_EQ(ask(), std::pair(0, true));
    // Just the first entry is compared, because the Enter that follows may be told as well.
    EXPECT_EQ(tellings().front(), "first waiting: left down 1.0,1.0");
    Ky::SystemEventManager().RemoveReactor(&reactor);
}
}  // namespace
