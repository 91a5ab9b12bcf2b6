// Reactors, and lists that change while they are walked.
#include <gmock/gmock.h>

#include "tests/Host.h"

using namespace host;
using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {
// Every override goes through tell(), so one log shows which reactors an event reached and in what
// order, whatever the event was.
class Reactor : public KySystemEventReactor {
public:
    explicit Reactor(std::string n) : name(std::move(n)) {}
    std::string name;
    std::function<void()> react;
    int answer = 0;

private:
    void SystemInited() override { tell(); }
    void KyViewOnSize(KyDocBase*, unsigned, int, int) override { tell(); }
    // The comma runs tell() first and reads `answer` afterwards, so a reaction could still change
    // the answer of its own call.
    int MessageCycleGetGetMessage(KyDocBase*, MSG&, bool&, bool&) override { return tell(), answer; }
    void tell() {
        told.push_back(name);
        // A copy runs, because a reaction may assign `react` while it is being executed and would
        // otherwise destroy the function it is in.
        if (const auto now = react) now();
    }
};

struct Events : testing::Test {
    Events() {
        // `a` comes twice and a null follows. The tests expect a, b, c, so neither a repeat nor a
        // null gets a place in the list.
        for (Reactor* reactor : {&a, &b, &a, &c}) events.RegisterReactor(reactor);
        events.RegisterReactor(nullptr);
    }
    std::vector<std::string> fire() { return events.FireSystemInitedEvent(), tellings(); }

    KySystemEventManager events;
    Reactor a{"a"}, b{"b"}, c{"c"}, d{"d"};
};

TEST_F(Events, ReachReactorsInTheOrderOfRegistration) {
    EXPECT_THAT(fire(), ElementsAre("a", "b", "c"));
    EXPECT_THAT(std::vector(events.Begin(), events.End()), ElementsAre(&a, &b, &c));
    EXPECT_THAT(std::vector(events.RBegin(), events.REnd()), ElementsAre(&c, &b, &a));
    events.RemoveReactor(&a);
    events.RemoveReactor(&d);
    events.RegisterReactor(&a);
    EXPECT_THAT(fire(), ElementsAre("b", "c", "a"));
}

TEST_F(Events, WhoLeavesDuringAnEventIsSkippedAndWhoJoinsWaits) {
    // The outer event tells a, which leaves the list as c, d, b. The inner event walks that list
    // at once. Back in the outer walk only c is left to tell: b lost its old place and, having
    // joined again, waits like d.
    a.react = [&] {
        events.RemoveReactor(&a);
        events.RemoveReactor(&b);
        events.RegisterReactor(&d);
        events.RegisterReactor(&b);
        if (d.react) return;
        d.react = [] {};
        EXPECT_THAT(fire(), ElementsAre("a", "c", "d", "b"));  // what was told so far, and an event inside the event
    };
    EXPECT_THAT(fire(), ElementsAre("c"));
    EXPECT_THAT(fire(), ElementsAre("c", "d", "b"));
}

TEST_F(Events, TheFirstReactorThatTakesAMessageIsTheLastAsked) {
    MSG message{};
    bool dispatch = true, exitCycle = false;
    const auto ask = [&] { return events.FireMessageCycleGetGetMessage(nullptr, message, dispatch, exitCycle); };
    EXPECT_EQ(ask(), 0);
    b.answer = 9;
    // Throws away the three names of the first question, so that the next check sees the second
    // alone.
    tellings();
    EXPECT_EQ(ask(), 9);
    EXPECT_THAT(tellings(), ElementsAre("a", "b"));
}

TEST_F(Events, ANewSizeInsideANewSizeIsNotTold) {
    // If the inner size were told, a would fire again from its own reaction without end.
    a.react = [&] { events.FireKyViewOnSize(nullptr, 0, 2, 2); };
    events.FireKyViewOnSize(nullptr, 0, 1, 1);
    EXPECT_THAT(tellings(), ElementsAre("a", "b", "c"));
    // The mark that blocks nested sizes has to be undone when an exception passes through, or the
    // last call here would tell nobody.
    a.react = [] { throw 1; };
    EXPECT_THROW(events.FireKyViewOnSize(nullptr, 0, 1, 1), int);
    a.react = nullptr;
    tellings();
    events.FireKyViewOnSize(nullptr, 0, 1, 1);
    EXPECT_THAT(tellings(), ElementsAre("a", "b", "c"));
}

TEST_F(Events, TheProgramsEndIsRememberedWithoutReactorsToo) {
    KySystemEventManager none;
    none.FireSystemDestroyStarted();
    EXPECT_TRUE(KySystemEventManager::IsSystemDestroying());
    // Has to be asked before the sudden exit is fired; both states are read from the class, not
    // from `none`.
    EXPECT_FALSE(KySystemEventManager::IsSuddenExitApping());
    none.FireSystemSuddenExitInMessageCycle();
    EXPECT_TRUE(KySystemEventManager::IsSuddenExitApping());
}
}  // namespace
