// Handlers that fail: a crash file for each failure, the exception for the caller, and the next message as before.
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "inc/KyDrawException.h"
#include "tests/Host.h"

using namespace host;
namespace fs = std::filesystem;
using ::testing::AllOf;
using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsEmpty;

// Its name stands in the crash file.
__attribute__((noinline, no_sanitize("address", "undefined"))) int ReadNothing() {
    // The pointee is volatile, so the read must really take place. The attributes keep the
    // function a frame of its own and stop the sanitizers from reporting the read before the
    // signal arrives.
    static const volatile int* const nothing = nullptr;
    return *nothing;
}

namespace {
struct Faults : testing::Test {
    Faults() {
        // mkdtemp writes the unique name over the X's, so it needs a buffer it may change. The
        // parent folder is looked up before TMPDIR is redirected to the new one.
        std::string name = (fs::temp_directory_path() / "kyfaultsXXXXXX").string();
        folder = mkdtemp(name.data());
        setenv("TMPDIR", folder.c_str(), 1);
        // The event's text picks the failure: a left press throws, a right press reads through a
        // null pointer, and a release does neither.
        program.document.waiting().react = [](const std::string& event) {
            if (event.starts_with("left down")) throw std::runtime_error("no paper");
            if (event.starts_with("right down")) ReadNothing();
        };
    }
    ~Faults() override { fs::remove_all(folder); }

    // What the crash files hold that two failing handlers leave.
    std::vector<std::string> fail() {
        Document& document = program.document;
        // The release comes last to show that the loop still delivers messages after both
        // failures.
        runLoop({[&] { document.post(WM_LBUTTONDOWN, 0); }, [&] { document.post(WM_RBUTTONDOWN, 0); },
                 [&] { document.post(WM_LBUTTONUP, 0); }});
        // The bad read arrives as an exception too, so both failures are told in the same way.
        EXPECT_THAT(tellings(), ElementsAre("first waiting: left down 0.0,0.0", "exception: no paper",
                                            "first waiting: right down 0.0,0.0", HasSubstr("exception: SIGSEGV"),
                                            "first waiting: left up 0.0,0.0"));
        std::vector<std::string> files;
        for (const auto& entry : fs::directory_iterator(folder)) {
            std::stringstream content;
            content << std::ifstream(entry.path()).rdbuf();
            files.push_back(content.str());
            // Each call removes what it has read, so that the next one counts its own files alone.
            fs::remove(entry.path());
        }
        return files;
    }
    fs::path folder;
    Host program;
};

TEST_F(Faults, EachLeavesACrashFile) {
    platform::test::expect({L"installed"});
    Ky::KyDrawExceptionInit();
    Ky::KyDrawExceptionInit();
    const auto common = AllOf(HasSubstr("prod: Orvalt52"), HasSubstr("ver: 5220170311"));
    // The order in which a folder lists its files is not fixed, so the two contents are matched in
    // any order.
    EXPECT_THAT(fail(), testing::UnorderedElementsAre(AllOf(common, HasSubstr("no paper")),
                                                      AllOf(common, HasSubstr("SIGSEGV"), HasSubstr("ReadNothing"))));
    Ky::KyDrawExceptionUnInit();
    Ky::KyDrawExceptionUnInit();
    // fail() also checks what was told: with the handler gone the exceptions still get through,
    // and merely the files are missing.
    EXPECT_THAT(fail(), IsEmpty());
    Ky::KyDrawExceptionInit();
    EXPECT_EQ(fail().size(), 2u);
}

TEST_F(Faults, WithoutTheGuardAnExceptionLeavesNoFile) {
    Ky::KyDrawExceptionInit();
    Ky::SetEnablePermanentTrySeh(false);
    // With the guard off, the exception leaves view() with its own type, and no file is written
    // although the handler is installed.
    EXPECT_THROW(program.document.view(WM_LBUTTONDOWN), std::runtime_error);
    EXPECT_TRUE(fs::is_empty(folder));
}
}  // namespace
