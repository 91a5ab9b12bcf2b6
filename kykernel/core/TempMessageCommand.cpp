#include "inc/TempMessageCommand.h"

#include "inc/KyDocBase.h"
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
CTempMessageCommandManager::~CTempMessageCommandManager() {
    try {
        end(true);
    } catch (...) {
        KY_ASSERT_TEXT(false, "a temporary command failed as its document was closed");
    }
}

void CTempMessageCommandManager::RunCmd(CTempMessageCommand*& command) {
    KY_ASSERT(command && !commands_->isEnding);
    if (!command || commands_->isEnding) return;
    const std::weak_ptr<const void> document = document_->Life();
    end(false);
    if (document.expired()) return;
    Commands::List next(1);
    command->SetDoc(document_);
    next.front().reset(std::exchange(command, nullptr));
    commands_->running.swap(next);
    StartCmd();
}

void CTempMessageCommandManager::StartCmd() {
    const InUse use(commands_);
    if (CTempMessageCommand* const command = commands_->current()) command->OnBeginCommand();
}

void CTempMessageCommandManager::EndCmd() { end(false); }

void CTempMessageCommandManager::end(bool isClosing) {
    Commands& commands = *commands_;
    if (!commands.current() || commands.isEnding) return;
    const InUse use(commands_);
    const ScopedValue ending(commands.isEnding, true);
    struct Ended {  // the command has ended even when OnEndCommand throws
        ~Ended() { commands.ended.splice(commands.ended.end(), commands.running); }
        Commands& commands;
    } const ended{commands};
    commands.current()->OnEndCommand(isClosing);
}

LRESULT CTempMessageCommandManager::ViewMsg(MSG* message) {
    static bool isDelivering = false;  // true while the manager of any document hands a message on
    if (!commands_->current()) return 0;
    if (isDelivering) return 1;
    const ScopedValue delivering(isDelivering, true);
    return deliver(&IMessage::ViewMsg, message);
}

LRESULT CTempMessageCommandManager::CmdEditMsg(MSG* message) {
    return commands_->current() ? deliver(&IMessage::CmdEditMsg, message) : 0;
}

LRESULT CTempMessageCommandManager::deliver(LRESULT (IMessage::*entry)(MSG*), MSG* message) {
    if (message->message == WM_KEYDOWN) {
        if (message->wParam == VK_ESCAPE) EndCmd();
        return 1;
    }
    const Commands& commands = *commands_;
    const InUse use(commands_);
    CTempMessageCommand* const command = commands.current();
    const LRESULT answer = (command->*entry)(message);
    if (command == commands.current() && command->IsExitCmd()) EndCmd();
    return answer;
}
