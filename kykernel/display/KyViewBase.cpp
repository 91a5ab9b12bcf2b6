/*
 * Runs the child window in which a document's display is seen. Messages go to the document's
 * handlers first and on to CWnd when these answer 0; painting is left to KyDisplay. Mouse messages
 * can also bring the focus here. Code called on the way may close windows, so handles are noted
 * before and checked after.
 */
#include "inc/KyViewBase.h"

#include <mutex>

#include "inc/KyDisplay.h"
#include "inc/KyDocBase.h"
#include "inc/KyMessageManager.h"
#include "platform/error.h"

const wchar_t* const KyViewBase::VIEW_CLASSNAME = L"OxViewCtrl";
const CRuntimeClass KyViewBase::classKyViewBase{"KyViewBase", sizeof(KyViewBase), 0xFFFF, nullptr, &CWnd::classCWnd};

namespace {
constexpr UINT kKeepsFocus = 0x7102;  // asked of another window before a mouse move takes the focus from it

constexpr MessageMapEntry handlers[] = {
    {WM_PAINT, [](CWnd* w, WPARAM, LPARAM) -> LRESULT { return static_cast<KyViewBase*>(w)->OnPaint(), 0; }},
    {WM_ERASEBKGND,
     [](CWnd* w, WPARAM, LPARAM) -> LRESULT { return static_cast<KyViewBase*>(w)->OnEraseBkgnd(nullptr); }},
};

// The windows are kept as handles, since a window that is asked may close others.
bool keepsFocus(const CWnd* window) {
    if (!window) return false;
    const HWND own = window->m_hWnd;
    CWnd* const parent = window->GetParent();
    return (parent && parent->SendMessage(kKeepsFocus)) || SendMessageW(own, kKeepsFocus, 0, 0);
}
}  // namespace

const MessageMap KyViewBase::messageMap{&CWnd::messageMap, handlers, std::size(handlers)};
const MessageMap* KyViewBase::GetMessageMap() const { return &messageMap; }
const CRuntimeClass* KyViewBase::GetRuntimeClass() const { return &classKyViewBase; }

KyViewBase::KyViewBase(KyDocBase* document) : document_(document) { RegisterWindowClass(); }
// Displays may outlive their view, so they must drop their pointers to it.
KyViewBase::~KyViewBase() { KyDisplay::ForgetView(this); }

// Each view calls this, and all but the first find the class there. A failure is thrown, so the
// result is TRUE whenever there is one.
int KyViewBase::RegisterWindowClass() {
    constexpr int kButtonFace = 15;
    static std::mutex mutex;  // displays may begin in several threads at once
    const std::lock_guard lock(mutex);
    WNDCLASSW view{};
    if (GetClassInfoW(AfxGetInstanceHandle(), VIEW_CLASSNAME, &view)) return TRUE;
    view.style = CS_VREDRAW | CS_HREDRAW | CS_DBLCLKS;
    view.lpfnWndProc = DefWindowProcW;
    view.hInstance = AfxGetInstanceHandle();
    view.hCursor = LoadStandardCursor(IDC_ARROW);
    view.hbrBackground = GetSysColorBrush(kButtonFace);
    view.lpszClassName = VIEW_CLASSNAME;
    if (!AfxRegisterClass(&view)) AfxThrowResourceException();
    return TRUE;
}

int KyViewBase::Create(const RECT& place, CWnd* parent, unsigned id) {
    KY_ASSERT(parent && IsWindow(parent->m_hWnd));
    return CreateEx(0, VIEW_CLASSNAME, nullptr, WS_CHILD | WS_VISIBLE | WS_BORDER, place, parent, id, nullptr);
}

KyDocBase* KyViewBase::GetDoc() const {
    KY_ASSERT(document_);
    return document_;
}

bool KyViewBase::isRouted() const { return document_ && !document_->IsReleaseFun() && !document_->IsFastExit(); }

LRESULT KyViewBase::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    isClosed_ = message == WM_NCDESTROY;  // the last one, until there is another window
    // The two messages that end the window skip the document and go straight to CWnd.
    if (isRouted() && message != WM_DESTROY && message != WM_NCDESTROY) {
        MSG routed{m_hWnd, message, wParam, lParam, 0, {}};
        const LRESULT answer = document_->AskInTurn([&] { return takeFocus(message), 0; },
                                                    [&] { return document_->MsgManager().ViewMsg(&routed); });
        if (answer) return answer;
    }
    return CWnd::WindowProc(message, wParam, lParam);
}

// A button or the wheel takes the focus at once. A mere move does so if autoActive_ is set and
// neither the focused window nor its parent objects.
void KyViewBase::takeFocus(UINT message) {
    CWnd* const focused = GetFocus();
    if (message < WM_MOUSEMOVE || message > WM_MOUSEWHEEL || focused == this) return;
    const HWND own = m_hWnd;
    if (message == WM_MOUSEMOVE && (!autoActive_ || keepsFocus(focused))) return;
    // The windows just asked may have closed this one.
    if (IsWindow(own)) SetFocus();
}

// Covers key down, key up and characters. TRUE ends the message here whatever the handlers
// answered, so it isn't dispatched to the window as well.
BOOL KyViewBase::PreTranslateMessage(MSG* message) {
    const bool isKey = message->message >= WM_KEYDOWN && message->message <= WM_CHAR;
    if (!isKey || !isRouted() || !document_->IsTranslateKeyMessage()) return CWnd::PreTranslateMessage(message);
    document_->MsgManager().ViewMsg(message);
    return TRUE;
}

void KyViewBase::OnPaint() {
    // Made even without a document, since beginning a paint validates the area; otherwise Windows
    // would send WM_PAINT again and again.
    CPaintDC dc(this);
    if (document_) KyDisplay::UpdateDisplay(document_, document_->DisplayHandle(), &dc);
}
