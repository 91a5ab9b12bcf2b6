// The command line and the status display.
#include <gmock/gmock.h>

#include "inc/CmdFace.h"
#include "inc/InformationFace.h"
#include "tests/Host.h"

using namespace host;
using ::testing::ElementsAre;

namespace {
struct Line : CCmdFace {
    // Gives history, prompt and typed text together, so one comparison also catches text that
    // ended up in the wrong place.
    std::vector<std::wstring> state() const {
        const auto text = [](const CString& t) { return std::wstring(t.view()); };
        return {text(GetCmdDisplay()), text(GetCmdTip()), text(GetCmdText())};
    }
};

struct Watcher : CCmdObserver {
    void Update(CCmdFace* face) override {
        EXPECT_EQ(face, GetSubject());
        ++updates;
        // Detaching from inside the update changes the observer list while Notify walks it.
        if (leaves) face->Detach(this);
    }
    void SendKeyboardMsgToCmdWindow(MSG*) override {}
    int IsValidCmdWindow() override { return 0; }
    int updates = 0;
    bool leaves = false;
};

TEST(CommandLine, PrintedLinesMoveIntoTheHistory) {
    // Prompt, typed text and printed text are joined and cut at the last line break. "P", "T" and
    // "a\nb\nc" with a space make "PTa\nb\nc ": the part before the cut goes into the history
    // behind a line break, and "c " becomes the new prompt. Without a break, as in "more", nothing
    // reaches the history. The typed text ends up empty in each row.
    const struct {
        const wchar_t* text;
        int addSpace;
        std::vector<std::wstring> after;
    } rows[] = {{L"a\nb\nc", 1, {L"\nPTa\nb", L"c ", L""}},
                {L"a\nb\nc", 0, {L"\nPTa\nb", L"c", L""}},
                {L"\n", 1, {L"\nPT", L" ", L""}},
                {L"more", 1, {L"", L"PTmore ", L""}},
                {L"\nLINE\n", 0, {L"\nPT\nLINE", L"", L""}}};
    for (const auto& row : rows) {
        Line line;
        line.SetCmdTip(L"P");
        line.SetCmdText(L"T");
        EXPECT_TRUE(line.AcutPrintfNoFormat(row.text, row.addSpace));
        EXPECT_EQ(line.state(), row.after);
    }
}

TEST(CommandLine, EmptyTextsChangeNothingAndTellNobody) {
    Line line;
    Watcher watcher;
    line.Attach(&watcher);
    // It is the formatted result that counts: the format is not empty, but what it yields is.
    EXPECT_FALSE(line.AcutPrintf(L"%s", L""));
    EXPECT_EQ(watcher.updates, 0);
    EXPECT_TRUE(line.AcutPrintf(L"%d of %s", 3, CString(L"four")));
    // This variant takes its text literally, so "%d" stays as it is and needs no argument.
    EXPECT_TRUE(line.AcutPrintf2(L"100%d"));
    EXPECT_EQ(watcher.updates, 2);
    EXPECT_THAT(line.state(), ElementsAre(L"", L"3 of four 100%d ", L""));
}

TEST(CommandLine, ALongHistoryLosesItsStart) {
    // 10240 characters with a marked first one. The length is tested before appending: at 10240
    // "z" is still just added, at 10241 the history is first cut to its last 5000 characters (4999
    // y and the z), and then "!" follows.
    const std::wstring longest = L"x" + std::wstring(10239, L'y');
    Line line;
    line.SetCmdDisplay(longest.c_str());
    line.AddCmdDisplay(L"z");
    EXPECT_EQ(line.GetCmdDisplay().view(), longest + L"z");
    line.AddCmdDisplay(L"!");
    EXPECT_EQ(line.GetCmdDisplay().view(), std::wstring(4999, L'y') + L"z!");
}

TEST(CommandLine, Observers) {
    Line line;
    Watcher once, twice, leaving;
    leaving.leaves = true;
    // An observer attached twice is told twice. The first Notify passes over `once`, giving
    // leaving 1 and twice 2; the second makes once 1 and twice 4. Detach removes a single entry,
    // so the third ends at once 2 and twice 5.
    for (Watcher* watcher : {&leaving, &twice, &once, &twice}) line.Attach(watcher);
    line.Attach(nullptr);
    line.Notify(&once);
    line.Notify();
    line.Detach(&twice);
    line.Notify();
    EXPECT_THAT((std::vector{leaving.updates, once.updates, twice.updates}), ElementsAre(1, 2, 5));
}

TEST(CommandLine, GoesBackToItsIdlePrompt) {
    Host host;
    CCmdFace& line = *host.document.GetCmdFace();
    // The blank prompt counts as nothing worth keeping, so the idle prompt replaces it and the
    // history stays empty. Typed text is kept: prompt and "LI" move into the history first.
    line.SetCmdTip(CCmdFace::CMDTIP_SPACE_STR);
    Ky::RestoreCmdStatus(&host.document);
    EXPECT_EQ(line.GetCmdTip(), L"命令: ");
    EXPECT_EQ(line.GetCmdDisplay(), L"");
    line.SetCmdText(L"LI");
    Ky::RestoreCmdStatus(&host.document);
    EXPECT_EQ(line.GetCmdTip(), L"命令: ");
    EXPECT_EQ(line.GetCmdDisplay(), L"\n命令: LI");
    host.document.SetFastExit(true);
    Ky::RestoreCmdStatus(&host.document);
    EXPECT_EQ(line.GetCmdDisplay(), L"\n命令: LI");
}

TEST(StatusDisplay, TheBarShowsAtMost45Steps) {
    CInformationFace face;
    const auto shown = [&] { return std::pair(face.GetShowProgressBarRange(), face.GetShowProgressBarPos()); };
    // A range of 100 is shown as 45 steps and position 100 as 44. A range of 10 is under the limit
    // and is shown unscaled.
    face.SetProgressBarRange(100);
    face.SetProgressBarPos(100);
    EXPECT_EQ(shown(), std::pair(45u, 44u));
    face.SetProgressBarRange(10);
    face.SetProgressBarPos(9);
    face.StepProgressBar();
    // The second step finds the position at the end of the range and leaves it at 10.
    face.StepProgressBar();
    EXPECT_EQ(face.GetProgressBarPos(), 10u);
    EXPECT_EQ(shown(), std::pair(10u, 10u));
    // An empty range is shown as one step with position 0, while the plain getter still returns
    // the 0 that was set.
    face.SetProgressBarRange(0);
    EXPECT_EQ(shown(), std::pair(1u, 0u));
    EXPECT_EQ(face.GetProgressBarRange(), 0u);
    face.ShowProgressBar(1);
    // The function takes 16-bit units, and wchar_t is wider here, hence the u"" literal and the
    // cast.
    face.SetTipInfo(reinterpret_cast<const std::uint16_t*>(u"线"));
    EXPECT_EQ(face.GetTipInfo(), L"线");
    face.RetSet();
    EXPECT_FALSE(face.IsShowProgressBar());
    EXPECT_EQ(face.GetProgressBarRange(), 1u);
    EXPECT_EQ(face.GetTipInfo(), L"");
}
}  // namespace
