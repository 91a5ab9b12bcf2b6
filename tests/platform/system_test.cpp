/*
 * Exercises the lock, the objects kept per thread, global memory, the clocks and the log. What
 * needs a second thread runs on a short-lived one, joined before its result is read. Memory
 * counts, forced failures, set clocks and log entries go through platform::test, whose state
 * outlives a single call, so the log is cleared before its entries are checked.
 */
#include "platform/system.h"

#include <gmock/gmock.h>

#include <atomic>
#include <thread>

#include "platform/test.h"

using namespace platform;

// This thread enters twice and so must leave twice: after the first Leave another thread still
// fails, after the second it gets in.
TEST(System, LockIsReentrantForItsThreadOnly) {
    CriticalSection section;
    section.Enter();
    ASSERT_TRUE(section.TryEnter());
    section.Leave();
    const auto otherEnters = [&] {
        bool entered = false;
        std::thread([&] {
            entered = section.TryEnter();
            if (entered) section.Leave();
        }).join();
        return entered;
    };
    EXPECT_FALSE(otherEnters());
    section.Leave();
    EXPECT_TRUE(otherEnters());
}

namespace {
struct Counted : CNoTrackObject {
    // Atomic, since objects are made and destroyed on more than one thread.
    static inline std::atomic<int> alive = 0;
    Counted() { ++alive; }
    ~Counted() override { --alive; }
};
}  // namespace

TEST(System, OneObjectAThread) {
    {
        CThreadLocal<Counted> local;
        EXPECT_EQ(Counted::alive, 0);
        Counted* const mine = local.GetData();
        EXPECT_EQ(local.GetData(), mine);
        // The other thread's object must go with its thread, so after the join the count is back
        // to 1.
        std::thread([&] { EXPECT_NE(local.GetData(), mine); }).join();
        EXPECT_EQ(Counted::alive, 1);
    }
    EXPECT_EQ(Counted::alive, 0);
}

TEST(System, GlobalMemoryIsZeroedAndCounted) {
    void* const handle = GlobalAlloc(GHND, 64);
    ASSERT_TRUE(handle);
    // The range ends at the handle plus 64, so it needs GlobalLock to return the handle's own
    // address.
    EXPECT_THAT(std::vector<char>(static_cast<char*>(GlobalLock(handle)), static_cast<char*>(handle) + 64),
                testing::Each(0));
    GlobalUnlock(handle);
    EXPECT_EQ(test::live(Resource::globalMemory), 1);
    GlobalFree(handle);
    GlobalFree(nullptr);
    EXPECT_EQ(test::live(Resource::globalMemory), 0);

    // The second allocation from here fails; the first still works and is freed at once.
    test::fail(Resource::globalMemory, 2);
    GlobalFree(GlobalAlloc(GHND, 1));
    EXPECT_FALSE(GlobalAlloc(GHND, 1));
    EXPECT_FALSE(GlobalAlloc(GHND, std::size_t{1} << 62)) << "more than there is";
    EXPECT_EQ(test::live(Resource::globalMemory), 0);
}

TEST(System, ClocksCanBeSet) {
    const DWORD before = GetTickCount();
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    // The unsigned difference stays right even if the tick wraps round to 0 in between.
    EXPECT_GE(GetTickCount() - before, 20u);
    test::set_tick(0xFFFFFFF0);
    EXPECT_EQ(GetTickCount(), 0xFFFFFFF0);
    test::set_local_time({2024, 3, 5, 10, 7, 9});
    EXPECT_EQ(GetLocalTime().minute, 7);
}

TEST(System, LogKeepsTextsByKind) {
    test::expect({L"1 + 1 == 3", L"größer"});
    test::clear_log();  // the library tells of its start
    KY_ASSERT(1 + 1 == 3);
    KY_ASSERT_TEXT(false, "größer");
    KY_TRACE(L"KyKernel52.DLL 正在初始化!\n");
    OutputDebugStringW(L"seen");
    OutputDebugStringW(nullptr);
    using testing::ElementsAre, testing::MatchesRegex, testing::EndsWith, testing::StartsWith;
    EXPECT_THAT(test::entries(LogKind::assertion), ElementsAre(EndsWith(L": 1 + 1 == 3"), EndsWith(L": größer")));
    EXPECT_THAT(test::entries(LogKind::trace), ElementsAre(StartsWith(L"system_test.cpp(")));
    EXPECT_THAT(test::entries(LogKind::debugger), ElementsAre(L"seen", L""));
    test::clear_log();
    EXPECT_THAT(test::entries(LogKind::debugger), ElementsAre());
}

TEST(System, HostsDoNotPrintTheLibrarysTraces) {
#ifdef KYKERNEL_PRINTS_TRACES
    const std::string traces = "trace: 1\ndebugger: 2\n";
#else
    const std::string traces;
#endif
    testing::internal::CaptureStderr();
    // This text brings its own line break and the next one doesn't, yet both make a single line.
    platform::log(LogKind::trace, L"1\n");
    platform::log(LogKind::debugger, L"2");
    platform::log(LogKind::assertion, L"3");
    platform::log(LogKind::debugEntry, L"4");
    platform::log(LogKind::userError, L"5");
    EXPECT_EQ(testing::internal::GetCapturedStderr(), traces + "assertion: 3\ndebug entry: 4\nerror: 5\n");
}
