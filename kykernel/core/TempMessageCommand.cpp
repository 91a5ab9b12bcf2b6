#include "inc/TempMessageCommand.h"

#include "inc/ScopedValue.h"

// Held around every call into a command: one that has ended stays until the last call returns.
class CTempMessageCommandManager::InUse {
public:
    explicit InUse(CTempMessageCommandManager& manager) : manager_(manager) { ++manager_.uses_; }
    InUse(const InUse&) = delete;
    InUse& operator=(const InUse&) = delete;
    ~InUse() {
        if (--manager_.uses_ == 0) std::exchange(manager_.ended_, {}).clear();
    }

private:
    CTempMessageCommandManager& manager_;
};

CTempMessageCommandManager::CTempMessageCommandManager(KyDocBase* document) : document_(document) {
    KY_ASSERT(document);
}
CTempMessageCommandManager::~CTempMessageCommandManager() { End(true); }

void CTempMessageCommandManager::RunCmd(CTempMessageCommand*& command) {
    KY_ASSERT(command && !isEnding_);
    if (!command || isEnding_) return;
    End(false);
    command_.reset(std::exchange(command, nullptr));
    command_->SetDoc(document_);
    StartCmd();
}

void CTempMessageCommandManager::StartCmd() {
    const InUse use(*this);
    if (command_) command_->OnBeginCommand();
}

void CTempMessageCommandManager::EndCmd() { End(false); }

void CTempMessageCommandManager::End(bool isClosing) {
    if (!command_ || isEnding_) return;
    const InUse use(*this);
    const ScopedValue ending(isEnding_, true);
    command_->OnEndCommand(isClosing);
    ended_.push_back(std::move(command_));
}

LRESULT CTempMessageCommandManager::ViewMsg(MSG* message) {
    static bool isDelivering = false;  // by any document's manager
    if (!command_) return 0;
    if (isDelivering) return 1;
    const ScopedValue delivering(isDelivering, true);
    return Deliver(&IMessage::ViewMsg, message);
}

LRESULT CTempMessageCommandManager::CmdEditMsg(MSG* message) {
    return command_ ? Deliver(&IMessage::CmdEditMsg, message) : 0;
}

LRESULT CTempMessageCommandManager::Deliver(LRESULT (IMessage::*entry)(MSG*), MSG* message) {
    if (message->message == WM_KEYDOWN) {
        if (message->wParam == VK_ESCAPE) EndCmd();
        return 1;
    }
    const InUse use(*this);
    CTempMessageCommand* const command = command_.get();
    const LRESULT answer = (command->*entry)(message);
    if (command == command_.get() && command->IsExitCmd()) EndCmd();
    return answer;
}
