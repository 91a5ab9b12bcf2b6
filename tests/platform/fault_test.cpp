/*
 * Raises real memory faults, signals and C++ exceptions, and checks what guarded() and the
 * CrashHandler make of them. The filters goOn and handle count their calls in asked, so a case
 * sets it to 0 before it counts; report passes the failure on to the handler. The fixture gives
 * the handler a folder named after the process, and files() reads back what was written. Cases
 * that end a process do so in a child made by the death test, while the parent reads the files.
 */
#include "platform/fault.h"

#include <gmock/gmock.h>
#include <sys/mman.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>

using namespace platform;
using testing::HasSubstr, testing::AllOf, testing::Not;
namespace fs = std::filesystem;

namespace {
// A real fault, unlike a null pointer also where the sanitizers watch.
void touchForbidden() {
    // Mapped once and without any access, so each write to it raises SIGSEGV. Being volatile keeps
    // the compiler from dropping the write.
    static volatile int* const page =
        static_cast<int*>(mmap(nullptr, 4096, PROT_NONE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0));
    *page = 1;
}
void throwText() { throw std::runtime_error("no paper"); }

int asked = 0;
// An answer of 0 lets the exception go on to the caller. With 1, as below, it ends at the guard,
// and guarded() returns false.
LONG goOn(EXCEPTION_POINTERS*) { return ++asked, 0; }
LONG handle(EXCEPTION_POINTERS*) { return ++asked, 1; }
LONG report(EXCEPTION_POINTERS* exception) { return CrashHandler::HandleException(exception); }

struct Crash : testing::Test {
    fs::path folder = fs::temp_directory_path() / ("kycrash" + std::to_string(getpid()));
    CrashEntry entries[2] = {{L"prod", L"Orvalt52"}, {L"ver", L"5220170311"}};
    Crash() { fs::create_directories(folder); }
    ~Crash() override { fs::remove_all(folder); }
    CrashHandler handler() { return {FromUtf8(folder.c_str()) + L"\\", entries, 2}; }

    std::vector<std::string> files() const {
        std::vector<std::string> texts;
        for (const auto& entry : fs::directory_iterator(folder)) {
            EXPECT_THAT(entry.path().filename().native(),
                        testing::MatchesRegex("KyBug[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}\\.dmp"));
            std::stringstream text;
            text << std::ifstream(entry.path()).rdbuf();
            texts.push_back(text.str());
        }
        return texts;
    }
};
using CrashDeathTest = Crash;
}  // namespace

TEST(Guard, AsksTheFilterOnceAndLetsTheExceptionGoOn) {
    for (void (*body)() : {touchForbidden, throwText}) {
        struct Unwound {
            bool& seen;
            ~Unwound() { seen = true; }
        };
        bool unwound = false;
        const auto run = [&] {
            const Unwound mark{unwound};
            body();
        };
        asked = 0;
        EXPECT_THROW(guarded(run, goOn), std::exception);
        EXPECT_EQ(asked, 1);
        // Resets the mark as it reads it, so that the check after the handled run sees a new
        // unwinding.
        EXPECT_TRUE(std::exchange(unwound, false));
        EXPECT_FALSE(guarded(run, handle));
        EXPECT_TRUE(unwound);
        EXPECT_THROW(guarded([&] { guarded(run, goOn); }, goOn), std::exception);
        // One call from the first run, one from the handled one and two from the nested guards
        // make 4.
        EXPECT_EQ(asked, 4) << "the outer guard's filter is asked after the inner one's";
        // The inner guard deals with the failure, so for the outer one nothing has happened and it
        // returns true.
        EXPECT_TRUE(guarded([&] { EXPECT_FALSE(guarded(run, handle)); }, goOn));
    }
    EXPECT_TRUE(guarded([] {}, goOn));
    EXPECT_THROW(guarded([] { throw 5; }, goOn), int) << "the exception itself, unchanged";
}

TEST(Guard, AFaultOfTheFilterIsForTheGuardAround) {
    const auto faulty = [](EXCEPTION_POINTERS*) -> LONG { return touchForbidden(), 0; };
    asked = 0;
    // The inner filter doesn't count, so the one call comes from the outer filter, asked about the
    // fault.
    EXPECT_FALSE(guarded([&] { guarded(throwText, faulty); }, handle));
    EXPECT_EQ(asked, 1);
}

TEST_F(Crash, AFailureUnderGuardsWritesOneFile) {
    EXPECT_THROW(guarded(touchForbidden, report), HardwareFault);
    EXPECT_TRUE(files().empty()) << "without a handler";
    for (void (*body)() : {touchForbidden, throwText}) {
        const CrashHandler installed = handler();
        // Both guards report the same failure, yet it may give only one file. Two bodies therefore
        // make the two files expected below; the throw after the handler is gone adds none.
        EXPECT_THROW(guarded([&] { guarded(body, report); }, report), std::exception);
    }
    EXPECT_THROW(guarded(throwText, report), std::runtime_error);
    const auto common = AllOf(HasSubstr("prod: Orvalt52\nver: 5220170311\ntime: 20"), HasSubstr("test_platform"));
    EXPECT_THAT(files(), testing::UnorderedElementsAre(
                             AllOf(common, HasSubstr("signal: SIGSEGV at 0x")),
                             AllOf(common, HasSubstr("exception: std::runtime_error: no paper\nstack:\n"))));
}

TEST_F(CrashDeathTest, WhatEndsTheProcessWritesOneFile) {
    struct {
        void (*end)();
        const char* reason;
    } const cases[] = {
        {touchForbidden, "signal: SIGSEGV"},
        {std::abort, "signal: SIGABRT"},
        {[] { raise(SIGFPE); }, "signal: SIGFPE"},
        {[]() noexcept { throwText(); }, "exception: std::runtime_error: no paper"},
        {[]() noexcept { guarded(throwText, report); }, "exception: std::runtime_error: no paper"},
    };
    for (const auto& [end, reason] : cases) {
        const auto endHandled = [&] {
            const CrashHandler installed = handler();
            end();
        };
        EXPECT_DEATH(endHandled(), "crash file: ");
        EXPECT_THAT(files(), testing::ElementsAre(AllOf(HasSubstr(reason), HasSubstr("libkykernel.so"))));
        fs::remove_all(folder);
        fs::create_directories(folder);
    }
}

TEST_F(CrashDeathTest, WritesAFileWhenTheStackIsUsedUp) {
    struct Deep {
        static int run(int levels) {
            volatile char here[4096];
            here[0] = 1;
            return levels ? run(levels - 1) + here[0] : 0;
        }
    };
    const auto overflow = [&] {
        const CrashHandler installed = handler();
        // About a million levels of at least 4096 bytes need over 4 GiB. The array is read after
        // the inner call, so the recursion can't become a loop. No stack is left to the handler
        // but one of its own.
        Deep::run(1 << 20);
    };
    EXPECT_DEATH(overflow(), "crash file: ");
    EXPECT_EQ(files().size(), 1u);
}

TEST_F(CrashDeathTest, WithoutAHandlerTheProcessEndsAsBefore) {
    // Uses a guard and a handler once and lets both go. After that a fault must end the process by
    // its plain signal again.
    guarded([] {}, goOn);
    { const CrashHandler gone = handler(); }
    EXPECT_EXIT(touchForbidden(), testing::KilledBySignal(SIGSEGV), "");
    EXPECT_EXIT(std::abort(), testing::KilledBySignal(SIGABRT), "");
    EXPECT_TRUE(files().empty());
}
