// The library's start, its settings and the small services that it offers from then on.
#include <gmock/gmock.h>

#include <cmath>
#include <thread>

#include "inc/KernelData.h"
#include "inc/KyAnimationStatus.h"
#include "inc/KyShxFilesManage.h"
#include "inc/KyTempMemoryBuffer.h"
#include "tests/Host.h"

using namespace host;
using ::testing::ElementsAre;

// Declared by hand so that a test can call the entry point itself, as the system's loader would.
int DllMain(HINSTANCE, DWORD, void*);

namespace {
TEST(Start, BeforeItRelaysAnswerNothing) {
    // Needs a process in which InitKernel has not run yet, since the kernel data is shared by the
    // whole process.
    platform::test::expect({L"host_"});
    CString path;
    EXPECT_EQ(KyT::DownLoad(L"x", path), 0);
    EXPECT_EQ(KyT::FreeOcx(nullptr), 0);
    EXPECT_EQ(KyT::GetCursor(nullptr), nullptr);
    // These return nothing; the test is that they come back without a host to pass the call on to.
    KyT::SetCursor(nullptr, 1);
    KyT::SetCursor(nullptr, HICON());
    KyT::ClearCurrentSelect(nullptr);
    EXPECT_EQ(Ky::GetLanguageString("", L"default"), nullptr);
    EXPECT_EQ(Ky::GetLanguageKey(), L"");
    EXPECT_EQ(Ky::GetTempMemoryBuffer()->GetUseRight(1), nullptr);
    EXPECT_EQ(Ky::GetSearchPath(), L"");
    // A death test runs its statement in a child process, so the abort does not end this test.
    EXPECT_DEATH(Ky::ShxFilesManager(), "InitKernel");
    EXPECT_DEATH(Ky::MessageCycleManager(), "InitKernel");
}

TEST(Start, CountsOnceAndOnlyWithAHost) {
    platform::test::expect({L"host"});
    // A null host must not use up the one start, or the real one below would be ignored.
    Ky::InitKernel(nullptr);
    auto* const kernel = new Kernel;
    kernel->languageKey = L"en";
    Ky::InitKernel(kernel);
    // This host lives on the stack. Were it accepted, the kernel would keep a pointer that dangles
    // after the test.
    Kernel second;
    Ky::InitKernel(&second);
    EXPECT_EQ(KernelData::Instance()->GetKernel(), kernel);
    EXPECT_EQ(Ky::GetBulidName(), L"Orvalt");
    // The name changes at once, so the key is read from the host at each call and not remembered
    // from the start.
    kernel->languageKey = L"";
    EXPECT_NE(Ky::GetBulidName(), L"Orvalt");
    CString path;
    // Shows that a relay passes on both the host's return value and what it wrote into the
    // argument.
    EXPECT_EQ(KyT::DownLoad(L"x", path), 7);
    EXPECT_EQ(path, L"local x");
    EXPECT_FALSE(Ky::GetSearchPath().IsEmpty());
    EXPECT_EQ(KernelData::Instance()->GetFontCharSet(L"楷体_GB2312"), 130);
    EXPECT_EQ(KernelData::Instance()->GetFontCharSet(L"KaiTi_GB2312"), 130);
    // Font names are compared with their case, unlike the file names looked up elsewhere.
    EXPECT_EQ(KernelData::Instance()->GetFontCharSet(L"kaiti_gb2312"), -1);
    std::int64_t font = 0;
    EXPECT_NO_FATAL_FAILURE(font = Ky::ShxFilesManager().LoadShxFile(L"missing", false, false, nullptr));
    EXPECT_EQ(font, 0);
}

TEST(Start, WithoutAnExtensionModuleTheEntryRefuses) {
    // The failure hits one attempt. Reason 1 is the process attaching and needs the module; reason
    // 2, a thread attaching, succeeds without it. The last call attaches again and works.
    platform::test::fail(platform::Resource::extensionModule);
    EXPECT_EQ(DllMain(nullptr, 1, nullptr), 0);
    EXPECT_EQ(DllMain(nullptr, 2, nullptr), 1);
    EXPECT_EQ(DllMain(nullptr, 1, nullptr), 1);
}

TEST(Settings, ThoseWithRules) {
    Ky::SetCursorRectWidth(7);
    EXPECT_EQ(Ky::GripRectWdith(), 11);
    for (const double none : {-2.5, std::nan("")}) {
        // Setting 5 first makes sure that the 0 comes from the refused value and is not left from
        // the round before. NaN compares false with everything, so a plain test for negative
        // values would let it through.
        Ky::SetArcDisplayDensity(5);
        Ky::SetArcDisplayDensity(none);
        EXPECT_EQ(Ky::GetArcDisplayDensity(), 0);
    }
    Ky::SetTwinkeColor({1});
    // The answer for an index depends on the whole list: 2 gives 0xFF0000 with one colour set and
    // 255 with two.
    EXPECT_EQ(KernelData::Instance()->GetTwinkeColor(2), 0xFF0000u);
    Ky::SetTwinkeColor({1, 2});
    EXPECT_EQ(KernelData::Instance()->GetTwinkeColorCount(), 2);
    EXPECT_EQ(KernelData::Instance()->GetTwinkeColor(2), 255u);

    CWinThread thread;
    CWnd main, other;
    thread.m_pMainWnd = &main;
    AfxSetThread(&thread);
    // Until a window is set, the thread's main window serves; an explicit one then takes
    // precedence.
    EXPECT_EQ(Ky::GetMainWnd(), &main);
    Ky::SetMainWnd(&other);
    EXPECT_EQ(Ky::GetMainWnd(), &other);
    // The thread object is local, so it has to be unregistered before it goes out of scope.
    AfxSetThread(nullptr);
}

TEST(ScratchBuffer, IsLentToOneUserAtATimeAndAlwaysEmpty) {
    platform::test::expect({L"isLent_", L"size >= 1"});
    Ky::InitKernel(new Kernel);
    KyTempMemoryBuffer& buffer = *Ky::GetTempMemoryBuffer();
    const KyTempMemoryBufferLock lock;
    // The buffer starts with 32768 bytes, so this is one too many. A refusal does not count as
    // lending, and the next request succeeds.
    EXPECT_EQ(buffer.GetUseRight(32769), nullptr);
    char* const block = buffer.GetUseRight(32768);
    ASSERT_NE(block, nullptr);
    // Marks the very last byte. The later request for a single byte finds it zero, so the whole
    // block is cleared and not just the part asked for.
    block[32767] = 1;
    EXPECT_EQ(buffer.GetUseRight(1), nullptr);
    // Resizing while the block is lent would leave its user with a stale pointer.
    EXPECT_FALSE(buffer.AllocBuffer(100));
    EXPECT_TRUE(buffer.FreeUseRight());
    EXPECT_FALSE(buffer.FreeUseRight());
    EXPECT_EQ(buffer.GetUseRight(1)[32767], 0);
    buffer.FreeUseRight();
    EXPECT_TRUE(buffer.AllocBuffer(100));
    EXPECT_EQ(buffer.GetUseRight(101), nullptr);
    EXPECT_FALSE(buffer.AllocBuffer(0));
    EXPECT_EQ(buffer.GetUseRight(0), nullptr);
}

template <class Work>
auto onAnotherThread(Work work) {
    // Written by the other thread through a reference; join() comes before the return, so the
    // value is complete when it is read. The result type needs a default constructor.
    decltype(work()) answer;
    std::thread([&] { answer = work(); }).join();
    return answer;
}

TEST(Animation, IsOfOneThreadOnceSupported) {
    platform::test::expect({L"!isSingleThread_"});
    Ky::InitKernel(new Kernel);
    KyAnimationStatus* const shared = KyAnimationStatus::Instance();
    EXPECT_FALSE(KyAnimationStatus::IsSupportAnimation());
    // Until support is switched on, all threads get this one object, and Start has no effect on
    // it.
    EXPECT_EQ(onAnotherThread(KyAnimationStatus::Instance), shared);
    shared->Start();
    EXPECT_FALSE(shared->IsAnimation());

    KyAnimationStatus::IintAnimation();
    // Instance() is asked anew because from here on each thread has its own object; `shared` may
    // no longer be the right one.
    KyAnimationStatus::Instance()->Start();
    EXPECT_TRUE(KyAnimationStatus::Instance()->IsAnimation());
    EXPECT_FALSE(onAnotherThread([] { return KyAnimationStatus::Instance()->IsAnimation(); }));
    KyAnimationStatus::Instance()->End();
    EXPECT_FALSE(KyAnimationStatus::Instance()->IsAnimation());
}

TEST(Animation, ThreadsKeepApart) {
    // The lock is a temporary and is gone at the end of the expression, so asking leaves nothing
    // locked.
    const auto enters = [] { return KyMyAnimationThreadTryLock().IsLock(); };
    {
        const KyMyAnimationThreadLock lock;
        EXPECT_FALSE(onAnotherThread(enters));
        // Asked twice because a failed attempt must not release the lock of the thread that holds
        // it.
        EXPECT_FALSE(onAnotherThread(enters));
    }
    EXPECT_TRUE(onAnotherThread(enters));
    EXPECT_TRUE(enters());
}

TEST(Documents, TakeTheSettingsOfTheirStart) {
    Ky::InitKernel(new Kernel);
    Ky::SetCursorCrossLong(12);
    // On the heap, so that the test can choose the moment of its end. It copies the cursor setting
    // when created and keeps 12 after the change to 50.
    auto document = std::make_unique<Document>("first");
    Document other("second");
    Ky::SetCursorCrossLong(50);
    EXPECT_EQ(document->CursorCrossLong(), 12);
    EXPECT_TRUE(document->IsKindOf(&KyDocBase::classKyDocBase));
    EXPECT_TRUE(document->IsKindOf(&KyObj::classKyObj));

    Ky::SetActiveDoc(&other);
    EXPECT_EQ(Ky::MessageCycleManager().IsCanInput(), 1);
    // Ending a document that is not active leaves the active one in place. Ending the active one
    // below clears the pointer, and input is then refused.
    document.reset();
    EXPECT_EQ(Ky::ActiveDoc(), &other);
    document = std::make_unique<Document>("third");
    Ky::SetActiveDoc(document.get());
    document.reset();
    EXPECT_EQ(Ky::ActiveDoc(), nullptr);
    EXPECT_EQ(Ky::MessageCycleManager().IsCanInput(), 0);
}

TEST(Documents, ACommandsNameAndStateLastAsLongAsItsGuards) {
    Ky::InitKernel(new Kernel);
    Document document("first");
    {
        const KyCommandRunLock outer(&document);
        const KyCommandRunNameLock name(&document, L"LINE");
        { const KyCommandRunLock inner(&document); }
        // The inner guard's end already clears the running state, although `outer` still lives:
        // the guards do not count. The name has its own guard and stays.
        EXPECT_FALSE(document.IsRuningCommand());
        EXPECT_EQ(document.GetRuningCommandName(), L"LINE");
    }
    EXPECT_EQ(document.GetRuningCommandName(), L"");
}
}  // namespace
