#include "inc/KyMessageCycle.h"

#include "inc/KyDisplay.h"
#include "inc/KyDocBase.h"
#include "inc/KyKernel.h"
#include "inc/KySystemEventManager.h"
#include "inc/KyViewBase.h"
#include "platform/window.h"

namespace {
struct TempMapsLock {
    TempMapsLock() { LockTempMaps(); }
    TempMapsLock(const TempMapsLock&) = delete;
    TempMapsLock& operator=(const TempMapsLock&) = delete;
    ~TempMapsLock() { UnlockTempMaps(); }
};

bool continuesModal(CWnd* mainWindow) {
    if (platform::IsGone(mainWindow)) return false;
    auto* const frame = dynamic_cast<CFrameWnd*>(mainWindow);
    return !frame || frame->ContinueModal();
}
}  // namespace

int KyMessageCycle::refuse() {
    exit_ = 1;
    return result_ = 0;
}

void KyMessageCycle::exitSuddenly() {
    Ky::SystemEventManager().FireSystemSuddenExitInMessageCycle();
    refuse();
}

int KyMessageCycle::Do() {
    result_ = 1;
    exit_ = 0;
    const TempMapsLock lock;
    const std::weak_ptr<const void> document = GetDoc()->Life();
    if (!BeginMsgCyc()) return 0;
    KySystemEventManager& events = Ky::SystemEventManager();
    const auto leave = [&] {
        events.FireOutMessageCycle(this);
        EndMsgCyc();
    };
    try {
        events.FireInMessageCycle(this);
        InMessageCycle(document);
    } catch (...) {
        leave();
        throw;
    }
    leave();
    return result_;
}

void KyMessageCycle::InMessageCycle(const std::weak_ptr<const void>& document) {
    if (document.expired()) return static_cast<void>(refuse());
    const auto mustEnd = [&] { return fastExit_ || document.expired() || GetDoc()->GetView()->IsClosed(); };
    // Keys that were typed before the cycle began are not meant for it, so they are handled first. Those that are typed
    // during its first paint are.
    MSG key;
    while (PeekMessageW(&key, nullptr, WM_KEYDOWN, WM_KEYUP, 0) && GetMessageW(&key, nullptr, WM_KEYDOWN, WM_KEYUP)) {
        TranslateMessage(&key);
        DispatchMessageW(&key);
    }
    if (!document.expired()) KyDisplay::UpdateDisplay(GetDoc(), GetDoc()->DisplayHandle());
    if (platform::IsGone(Ky::GetMainWnd())) return exitSuddenly();
    while (!exit_ && !mustEnd() && InPumpMessageCycle())
        if (!fastExit_ && !continuesModal(Ky::GetMainWnd())) return exitSuddenly();
    if (mustEnd()) refuse();
}

// Handles one message; false when the cycle ends after it. The message is a local variable, since a handler may run
// another cycle.
bool KyMessageCycle::InPumpMessageCycle() {
    MSG message;
    if (!GetMessageW(&message, nullptr, 0, 0)) return exitSuddenly(), false;

    bool dispatch = true, exitCycle = false;
    if (Ky::SystemEventManager().FireMessageCycleGetGetMessage(GetDoc(), message, dispatch, exitCycle)) {
        exit_ = exitCycle;
        if (exitCycle) result_ = 0;
    } else {
        dispatch = true;
    }
    if (dispatch && message.message != WM_KICKIDLE) handle(message);
    return !exit_;
}

void KyMessageCycle::handle(MSG& message) {
    int notHandled = 0;
    PrvMsg(&message, notHandled);
    if (!notHandled) return;
    CWinThread* const thread = AfxGetThread();
    if (thread ? thread->PreTranslateMessage(&message) : AfxPreTranslateMessage(&message)) return;
    TranslateMessage(&message);
    DispatchMessageW(&message);
}

void KyMessageCycle::PrvMsg(MSG* message, int& notHandled) {
    exit_ = 0;
    notHandled = OnPrvMsg(message) == 0;
}

LRESULT KyMessageCycle::OnPrvMsg(MSG* message) {
    const bool isSpace = message->wParam == VK_SPACE && !allowSpaces_;
    if (message->message == WM_CHAR) return isSpace;
    if (message->message != WM_KEYDOWN) return 0;
    const bool isCancel = message->wParam == VK_ESCAPE;
    if (!isCancel && !isSpace && message->wParam != VK_RETURN) return 0;
    exit_ = 1;
    return (isCancel ? OnCancel() : OnEnter()) != 0;
}

LRESULT KyMessageCycle::OnViewRButtonDown(UINT, KtGePoint2d) { return OnEnter() != 0; }
