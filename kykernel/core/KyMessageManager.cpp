#include "inc/KyMessageManager.h"

#include "inc/KernelData.h"
#include "inc/KyDocBase.h"
#include "inc/KyDrawException.h"
#include "inc/TempMessageCommand.h"
#include "kybase/KyLog.h"
#include "platform/fault.h"

KyMessageManager::KyMessageManager(std::unique_ptr<IMessagePorc> wait, std::unique_ptr<IMessagePorc> running,
                                   KyDocBase* document)
    : running_(std::move(running)), wait_(std::move(wait)), current_(wait_.get()), document_(document) {}
KyMessageManager::~KyMessageManager() = default;

LRESULT KyMessageManager::ViewMsg(MSG* message) { return guarded(&KyMessageManager::ViewMsgImpOpt, message); }
LRESULT KyMessageManager::CmdEditMsg(MSG* message) { return guarded(&KyMessageManager::CmdEditMsgImpOpt, message); }

LRESULT KyMessageManager::guarded(LRESULT (KyMessageManager::*step)(MSG*), MSG* message) {
    if (document_->IsFastExit()) return 0;
    if (!KernelData::Instance()->IsEnablePermanentTrySeh()) return (this->*step)(message);
    LRESULT answer = 0;
    const auto body = [&] { answer = (this->*step)(message); };
    if (platform::guarded(std::ref(body), Ky::CallHandleExceptionFun)) return answer;
    Ky::BugObj().OutInfoEndNoFormat(L"an exception of a message handler was held back");
    return 0;
}

LRESULT KyMessageManager::ViewMsgImpOpt(MSG* message) {
    if (message->message == WM_MOUSEMOVE && isRepeatedMove(*message)) return 1;
    return offer(&CTempMessageCommandManager::ViewMsg, &IMessage::ViewMsg, message);
}

LRESULT KyMessageManager::CmdEditMsgImpOpt(MSG* message) {
    const UINT number = message->message;
    const bool isInput =
        (number >= WM_KEYFIRST && number <= WM_KEYLAST) || (number >= WM_MOUSEFIRST && number <= WM_MOUSELAST);
    return isInput ? offer(&CTempMessageCommandManager::CmdEditMsg, &IMessage::CmdEditMsg, message) : 0;
}

LRESULT KyMessageManager::offer(LRESULT (CTempMessageCommandManager::*toCommand)(MSG*),
                                LRESULT (IMessage::*toStrategy)(MSG*), MSG* message) {
    CTempMessageCommandManager* const commands = document_->GetTempMessageCommandManager();
    const bool asksCommand = current_ == wait_.get() && commands;
    return document_->AskInTurn([&] { return asksCommand ? (commands->*toCommand)(message) : 0; },
                                [&] { return (current_->*toStrategy)(message); });
}

bool KyMessageManager::isRepeatedMove(const MSG& message) {
    const CPoint pixel(LowWord(message.lParam), HighWord(message.lParam));
    const CPoint last = std::exchange(lastMove_, pixel);
    return message.hwnd && pixel == last && last.x != -100 && last.y != -100;
}

void KyMessageManager::RegistIntelliCmd(IIntelliCmd* command) {
    if (!command) return;
    command->SetDoc(document_);
    const bool isNew = wait_->RegistIntelliCmd(command);
    try {
        running_->RegistIntelliCmd(command);
    } catch (...) {  // the caller may delete what he couldn't register
        if (isNew) wait_->commands_.Remove(command);
        throw;
    }
}

void KyMessageManager::StartRunCommand(KyDocBase* document, const CString&, const KtEdCommand*) {
    if (document == document_) current_ = running_.get();
}
void KyMessageManager::EndRunCommand(KyDocBase* document, const CString&, const KtEdCommand*) {
    if (document == document_) current_ = wait_.get();
}
