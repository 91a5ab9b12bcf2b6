// The one way from a document's windows to the host's handlers. It switches between the document's two strategies when
// the host fires the start and the end of a command.
#pragma once
#include <memory>

#include "inc/IMessagePorc.h"
#include "inc/KySystemEventManager.h"

class CTempMessageCommandManager;

class KyMessageManager : public KySystemEventReactor {
public:
    KyMessageManager(std::unique_ptr<IMessagePorc> wait, std::unique_ptr<IMessagePorc> running, KyDocBase* document);
    KyMessageManager(const KyMessageManager&) = delete;
    KyMessageManager& operator=(const KyMessageManager&) = delete;
    virtual ~KyMessageManager();

    // 0: nobody has handled the message, or the document exits fast. An exception of a handler reaches the caller,
    // after a crash file where the library's exception guard is on.
    LRESULT ViewMsg(MSG* message);
    LRESULT CmdEditMsg(MSG* message);  // keys and mouse messages only

    // The command then sees this document's messages, while a command runs and while none does. It stays the caller's,
    // has to live as long as the document, and can't serve another one.
    void RegistIntelliCmd(IIntelliCmd* command);
    IMessagePorc& CurStrategy() const { return *current_; }
    IMessagePorc& WaitStrategy() const { return *wait_; }
    IMessagePorc& RuningStrategy() const { return *running_; }

protected:
    void StartRunCommand(KyDocBase* document, const CString& name, const KtEdCommand* command) override;
    void EndRunCommand(KyDocBase* document, const CString& name, const KtEdCommand* command) override;

private:
    LRESULT ViewMsgImpOpt(MSG* message);
    LRESULT CmdEditMsgImpOpt(MSG* message);
    LRESULT guarded(LRESULT (KyMessageManager::*step)(MSG*), MSG* message);
    LRESULT offer(LRESULT (CTempMessageCommandManager::*toCommand)(MSG*), LRESULT (IMessage::*toStrategy)(MSG*),
                  MSG* message);
    bool isRepeatedMove(const MSG& message);

    std::unique_ptr<IMessagePorc> running_, wait_;
    IMessagePorc* current_;
    KyDocBase* document_;
    CPoint lastMove_{-100, -100};  // a coordinate of -100: none
};
