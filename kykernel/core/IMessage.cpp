#include "inc/IMessage.h"

#include "inc/CmdFace.h"
#include "inc/KyCursorPosPrecisionMag.h"
#include "inc/KyDocBase.h"
#include "inc/KyViewBase.h"

LRESULT IMessage::ViewMsg(MSG* message) {
    KY_ASSERT(document_);
    if (!document_) return 0;
    return document_->AskInTurn([&] { return message->hwnd ? callMouseHandler(*message) : 0; },
                                [&] { return OnViewMsg(message); });
}

LRESULT IMessage::CmdEditMsg(MSG* message) {
    KY_ASSERT(document_);
    return document_ ? OnCmdEditMsg(message) : 0;
}

LRESULT IMessage::callMouseHandler(const MSG& message) {
    using Handler = LRESULT (IMessage::*)(UINT, KtGePoint2d);
    static constexpr Handler kHandlers[] = {
        // by message number, from WM_MOUSEMOVE on
        &IMessage::OnViewMouseMove,
        &IMessage::OnViewLButtonDown,
        &IMessage::OnViewLButtonUp,
        &IMessage::OnViewLButtonDblClk,
        &IMessage::OnViewRButtonDown,
        &IMessage::OnViewRButtonUp,
        nullptr,
        &IMessage::OnViewMButtonDown,
        &IMessage::OnViewMButtonUp,
        &IMessage::OnViewMButtonDblClk,
    };
    const int low = LowWord(message.lParam), high = HighWord(message.lParam);
    const auto flags = static_cast<UINT>(message.wParam);
    if (message.message == WM_SETCURSOR)
        return OnSetCursor(CWnd::FromHandle(reinterpret_cast<HWND>(message.wParam)), static_cast<UINT>(low),
                           static_cast<WORD>(high));
    if (message.message == WM_MOUSEWHEEL)
        return OnViewMouseWheel(flags & 0xFFFF, static_cast<short>(flags >> 16), CPoint(low, high));

    const UINT row = message.message - WM_MOUSEMOVE;
    if (row >= std::size(kHandlers) || !kHandlers[row]) return 0;
    const CPoint pixel(low, high);
    KyCursorPosPrecisionMag& cursor = document_->CursorPosPrecision();
    if (message.message == WM_MOUSEMOVE) cursor.OnViewMouseMove(pixel);
    return (this->*kHandlers[row])(flags, cursor.GetRealPoint(pixel));
}

LRESULT IMessage::OnViewMsg(MSG* message) {
    const bool isKey = message->message >= WM_KEYDOWN && message->message <= WM_CHAR;
    if (!isKey || !document_->IsTranslateKeyMessage()) return 0;
    CCmdFace& commandLine = *document_->GetCmdFace();
    if (commandLine.IsValidCmdWindow()) {
        if (message->message == WM_KEYDOWN) commandLine.SendKeyboardMsgToCmdWindow(message);
        return 1;
    }
    return document_->AskInTurn(
        [&]() -> LRESULT { return commandLine.GetDynamicInput()->SendKeyboardMsgToInputWindow(message); },
        [&]() -> LRESULT { return OnCmdEditMsg(message) == 1; });
}

LRESULT IMessage::OnCmdEditMsg(MSG* message) {
    if (message->message != WM_MOUSEWHEEL) return 0;
    document_->GetView()->SendMessage(message->message, message->wParam, message->lParam);
    return 1;
}
