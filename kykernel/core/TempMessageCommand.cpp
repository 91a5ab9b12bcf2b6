#include "inc/TempMessageCommand.h"

#include "inc/ScopedValue.h"

// Held around every call into a command: one that has ended stays until the last call returns.
class CTempMessageCommandManager::InUse {
public:
    explicit InUse(std::shared_ptr<Commands> commands) : commands_(std::move(commands)) { ++commands_->uses; }
    InUse(const InUse&) = delete;
    InUse& operator=(const InUse&) = delete;
    ~InUse() {
        if (--commands_->uses == 0) std::exchange(commands_->ended, {}).clear();
    }

private:
    const std::shared_ptr<Commands> commands_;
};

CTempMessageCommandManager::CTempMessageCommandManager(KyDocBase* document) : document_(document) {
    KY_ASSERT(document);
}
CTempMessageCommandManager::~CTempMessageCommandManager() { End(true); }

void CTempMessageCommandManager::RunCmd(CTempMessageCommand*& command) {
    KY_ASSERT(command && !commands_->isEnding);
    if (!command || commands_->isEnding) return;
    End(false);
    command->SetDoc(document_);
    commands_->running.reset(std::exchange(command, nullptr));
    StartCmd();
}

void CTempMessageCommandManager::StartCmd() {
    const InUse use(commands_);
    if (commands_->running) commands_->running->OnBeginCommand();
}

void CTempMessageCommandManager::EndCmd() { End(false); }

void CTempMessageCommandManager::End(bool isClosing) {
    Commands& commands = *commands_;
    if (!commands.running || commands.isEnding) return;
    const InUse use(commands_);
    const ScopedValue ending(commands.isEnding, true);
    commands.running->OnEndCommand(isClosing);
    commands.ended.push_back(std::move(commands.running));
}

LRESULT CTempMessageCommandManager::ViewMsg(MSG* message) {
    static bool isDelivering = false;  // by any document's manager
    if (!commands_->running) return 0;
    if (isDelivering) return 1;
    const ScopedValue delivering(isDelivering, true);
    return Deliver(&IMessage::ViewMsg, message);
}

LRESULT CTempMessageCommandManager::CmdEditMsg(MSG* message) {
    return commands_->running ? Deliver(&IMessage::CmdEditMsg, message) : 0;
}

LRESULT CTempMessageCommandManager::Deliver(LRESULT (IMessage::*entry)(MSG*), MSG* message) {
    if (message->message == WM_KEYDOWN) {
        if (message->wParam == VK_ESCAPE) EndCmd();
        return 1;
    }
    const Commands& commands = *commands_;
    const InUse use(commands_);
    CTempMessageCommand* const command = commands.running.get();
    const LRESULT answer = (command->*entry)(message);
    if (command == commands.running.get() && command->IsExitCmd()) EndCmd();
    return answer;
}
