// Temporary commands: who sees which message, and every way in which a command ends.
#include <gmock/gmock.h>

#include "inc/KySystemEventManager.h"
#include "tests/Host.h"

using namespace host;
using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {
// Tells of its beginning, end and deletion, so that a test can see where each falls among the
// messages. The hooks run after their entry is made, so whatever they set off is told later.
class Command : public Teller<CTempMessageCommand> {
public:
    explicit Command(const std::string& n) : Teller(n), name(n) {}
    ~Command() override { told.push_back(name + " deleted"); }

protected:
    void OnBeginCommand() override {
        told.push_back(name + " begins");
        if (onBegin) onBegin();
    }
    void OnEndCommand(bool isClosing) override {
        told.push_back(name + (isClosing ? " ends, closing" : " ends"));
        if (onEnd) onEnd();
    }

public:
    std::string name;
    std::function<void()> onBegin, onEnd;
};

struct TempCommand : testing::Test, Host {
    // RunCmd clears the variable it is given when it takes the command, so the returned pointer is
    // good only until the manager has ended and deleted the command.
    Command* start(const std::string& name, Document& on) {
        auto* const command = new Command(name);
        CTempMessageCommand* given = command;
        on.GetTempMessageCommandManager()->RunCmd(given);
        EXPECT_EQ(given, nullptr);
        return command;
    }
    Command* start(const std::string& name) { return start(name, document); }
    CTempMessageCommandManager& manager = *document.GetTempMessageCommandManager();
};

TEST_F(TempCommand, SeesMessagesBeforeTheStrategyWhileNoCommandRuns) {
    Command* const zoom = start("zoom");
    EXPECT_EQ(zoom->GetDoc(), &document);
    // The command's 4 ends the message there; with 0, further down, it goes on to the strategy.
    zoom->answer = 4;
    EXPECT_EQ(document.view(WM_LBUTTONDOWN), 4);
    EXPECT_EQ(document.view(WM_KEYDOWN, 'A'), 1);  // keys go nowhere
    zoom->answer = 0;
    document.view(WM_LBUTTONUP);
    EXPECT_THAT(tellings(), ElementsAre("zoom begins", "zoom: left down 0.0,0.0", "zoom: left up 0.0,0.0",
                                        "first waiting: left up 0.0,0.0"));
    // A running command hides zoom but doesn't end it: neither a message to zoom nor "zoom ends"
    // is told.
    Ky::SystemEventManager().FireStartRunCommand(&document, L"LINE", nullptr);
    document.view(WM_LBUTTONUP);
    EXPECT_THAT(tellings(), ElementsAre("first running: left up 0.0,0.0"));
}

TEST_F(TempCommand, EndsByEscByAnotherOneAndByItsDocument) {
    start("zoom");
    start("pan");
    EXPECT_THAT(tellings(), ElementsAre("zoom begins", "zoom ends", "zoom deleted", "pan begins"));
    EXPECT_EQ(document.view(WM_KEYDOWN, VK_ESCAPE), 1);
    EXPECT_EQ(document.view(WM_KEYDOWN, VK_ESCAPE), 0);
    EXPECT_THAT(tellings(), ElementsAre("pan ends", "pan deleted", "first waiting: key 27"));
    {
        Document other("second");
        // The hook calls EndCmd again while the closing document is already ending the command;
        // the end is told once all the same.
        start("orbit", other)->onEnd = [&] { other.GetTempMessageCommandManager()->EndCmd(); };
    }
    EXPECT_THAT(tellings(), ElementsAre("orbit begins", "orbit ends, closing", "orbit deleted"));
}

// Whatever a command does to itself, it lives until its handler returns, and the next one is not touched.
TEST_F(TempCommand, EndsInItsOwnHandler) {
    const std::function<void(Command*)> ways[] = {
        [](Command* zoom) { zoom->SetExitCmd(true); },
        [this](Command*) { manager.EndCmd(); },
        [this](Command* zoom) {
            zoom->SetExitCmd(true);
            start("pan");
        },
        [this](Command*) { document.commandLine(WM_KEYDOWN, VK_ESCAPE); },
    };
    for (const auto& way : ways) {
        Command* const zoom = start("zoom");
        zoom->answer = 6;
        zoom->react = [&](const std::string&) {
            way(zoom);
            // Reads the command after it was ended, so it must still be alive here. The answer 6
            // below shows that its return value still counts, and that pan isn't asked in its
            // place.
            told.push_back(zoom->name + " returns");
        };
        tellings();
        EXPECT_EQ(document.view(WM_LBUTTONDOWN), 6);
        const auto all = tellings();
        EXPECT_EQ(all.back(), "zoom deleted");
        EXPECT_EQ(std::ranges::count(all, "zoom ends"), 1);
        // A missing entry gives end(), so this also fails when the handler didn't get to its last
        // line.
        EXPECT_LT(std::ranges::find(all, "zoom returns"), all.end() - 1);
    }
    manager.EndCmd();
}

TEST_F(TempCommand, MayCloseItsDocument) {
    auto* const closing = new Document("second");
    closing->open(frame);
    Command* const zoom = start("zoom", *closing);
    zoom->answer = 1;
    // The end is told within the delete, but the command itself is deleted only after this handler
    // has returned.
    zoom->react = [&](const std::string&) {
        delete closing;
        told.push_back(zoom->name + " returns");
    };
    tellings();
    EXPECT_EQ(closing->view(WM_LBUTTONDOWN), 1);
    EXPECT_THAT(tellings(),
                ElementsAre("zoom: left down 0.0,0.0", "zoom ends, closing", "zoom returns", "zoom deleted"));
}

TEST_F(TempCommand, TheHooksMayCallTheManager) {
    // The expected assertion comes from the RunCmd in onEnd: while a command is ending no other
    // one can start, and the variable keeps its pointer. The refused command is thus still the
    // test's own and can be a local, deleted when the hook returns.
    platform::test::expect({L"!commands_->isEnding"});
    auto* const zoom = new Command("zoom");
    zoom->onBegin = [this] { manager.EndCmd(); };
    zoom->onEnd = [this] {
        manager.EndCmd();
        Command refused("pan");
        CTempMessageCommand* given = &refused;
        manager.RunCmd(given);
        EXPECT_EQ(given, &refused);
    };
    CTempMessageCommand* given = zoom;
    manager.RunCmd(given);
    EXPECT_THAT(tellings(), ElementsAre("zoom begins", "zoom ends", "pan deleted", "zoom deleted"));
}

TEST_F(TempCommand, AMessageInsideAMessageIsDropped) {
    Document other("second");
    start("orbit", other);
    std::vector<LRESULT> answers;
    start("zoom")->react = [&](const std::string& event) {
        // The key from the command line below enters this reaction again, and the guard keeps it
        // from sending messages without end.
        if (!event.starts_with("left")) return;
        answers = {document.view(WM_RBUTTONDOWN), other.view(WM_RBUTTONDOWN), document.commandLine(WM_KEYUP, 'A')};
    };
    tellings();
    document.view(WM_LBUTTONDOWN);
    // Both views drop the inner message with 1, even the one of another document, while the
    // command line's key gets through to zoom and the strategy.
    EXPECT_THAT(answers, ElementsAre(1, 1, 0));
    EXPECT_THAT(tellings(), ElementsAre("zoom: left down 0.0,0.0", "zoom: key 65", "first waiting: key 65",
                                        "first waiting: left down 0.0,0.0"));
}

TEST_F(TempCommand, AThrowingCommandKeepsWorking) {
    Command* const zoom = start("zoom");
    zoom->react = [](const std::string&) { throw 1; };
    EXPECT_THROW(document.view(WM_LBUTTONDOWN), int);
    zoom->react = nullptr;
    tellings();
    // This message would be dropped as an inner one if the throw had left the first still marked
    // as being handled.
    document.view(WM_LBUTTONUP);
    EXPECT_EQ(tellings().front(), "zoom: left up 0.0,0.0");
}
}  // namespace
