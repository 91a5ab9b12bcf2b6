// A strategy: how a document handles its view's messages. A document has one for the time while no command runs and one
// while a command runs.
#pragma once
#include "inc/IMessage.h"
#include "inc/SafeList.h"

// Asks the document's modal cycle first, then its own handlers, then its intelligent commands.
class IMessagePorc : public IMessage {
public:
    explicit IMessagePorc(KyDocBase* document) : IMessage(document) {}
    virtual ~IMessagePorc() = default;

    LRESULT ViewMsg(MSG* message) override;
    LRESULT CmdEditMsg(MSG* message) override;
    // The command stays the caller's. 0 for null and for one that is registered already.
    int RegistIntelliCmd(IIntelliCmd* command);

protected:
    LRESULT ViewMsgToIntelliCmd(MSG* message);  // 1 when one has taken it
    LRESULT CmdEditMsgToIntelliCmd(MSG* message);

private:
    friend class KyMessageManager;
    SafeList<IIntelliCmd> commands_;
};
