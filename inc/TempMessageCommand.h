// A short-lived handler that a host puts before a document's strategy while no command runs, and the manager that runs
// one of them at a time.
#pragma once
#include <list>
#include <memory>

#include "inc/IMessage.h"

// While it handles a message, all others of the view are dropped, paints too. So before it waits in a cycle or a dialog
// it calls KySystemEventManager::FireStartRunCommand, and afterwards FireEndRunCommand.
class CTempMessageCommand : public IMessage {
public:
    virtual ~CTempMessageCommand() = default;
    void SetExitCmd(bool exit) { exit_ = exit; }  // true: the command ends after the message that is being handled
    bool IsExitCmd() const { return exit_; }

protected:
    friend class CTempMessageCommandManager;
    virtual void OnBeginCommand() {}
    // The last call. Closing: the document goes. No command can be started or ended in here.
    virtual void OnEndCommand(bool isClosing) {}

private:
    bool exit_ = false;
};

class CTempMessageCommandManager {
public:
    explicit CTempMessageCommandManager(KyDocBase* document);
    CTempMessageCommandManager(const CTempMessageCommandManager&) = delete;
    CTempMessageCommandManager& operator=(const CTempMessageCommandManager&) = delete;
    virtual ~CTempMessageCommandManager();

    // Takes the command over and sets the caller's pointer to null; the one that ran before ends first.
    void RunCmd(CTempMessageCommand*& command);
    void EndCmd();

    // 0 without a command. Key-downs are taken and reach nobody; Esc ends the command.
    LRESULT ViewMsg(MSG* message);
    LRESULT CmdEditMsg(MSG* message);

protected:
    void StartCmd();

private:
    // Outlives the manager while a command is on the stack that has closed its document.
    struct Commands {
        using List = std::list<std::unique_ptr<CTempMessageCommand>>;  // a command goes over without needing memory
        CTempMessageCommand* current() const { return running.empty() ? nullptr : running.front().get(); }

        List running;  // one or none
        List ended;    // but still on the stack
        int uses = 0;  // calls into commands that have not returned
        bool isEnding = false;
    };
    class InUse;
    LRESULT deliver(LRESULT (IMessage::*entry)(MSG*), MSG* message);
    void end(bool isClosing);

    std::shared_ptr<Commands> commands_ = std::make_shared<Commands>();
    KyDocBase* document_;
};
