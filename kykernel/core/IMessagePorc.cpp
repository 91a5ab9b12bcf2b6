#include "inc/IMessagePorc.h"

#include "inc/KernelData.h"
#include "inc/KyMessageCycle.h"

namespace {
using Entry = LRESULT (IMessage::*)(MSG*);

LRESULT AskCycleOf(const KyDocBase* document, Entry entry, MSG* message) {
    KyMessageCycle* const cycle = KernelData::Instance()->MessageCycleManager().CurMessageCycle();
    return cycle && cycle->GetDoc() == document ? (cycle->*entry)(message) : 0;
}

LRESULT AskCommands(const SafeList<IIntelliCmd>& commands, Entry entry, MSG* message) {
    return commands.FirstAnswer([&](IIntelliCmd& command) { return (command.*entry)(message) != 0; });
}
}  // namespace

LRESULT IMessagePorc::ViewMsg(MSG* message) {
    LRESULT answer = AskCycleOf(GetDoc(), &IMessage::ViewMsg, message);
    if (!answer) answer = IMessage::ViewMsg(message);
    return answer ? answer : ViewMsgToIntelliCmd(message);
}

LRESULT IMessagePorc::CmdEditMsg(MSG* message) {
    LRESULT answer = AskCycleOf(GetDoc(), &IMessage::CmdEditMsg, message);
    if (!answer) answer = IMessage::CmdEditMsg(message);
    return answer ? answer : CmdEditMsgToIntelliCmd(message);
}

LRESULT IMessagePorc::ViewMsgToIntelliCmd(MSG* message) { return AskCommands(commands_, &IMessage::ViewMsg, message); }
LRESULT IMessagePorc::CmdEditMsgToIntelliCmd(MSG* message) {
    return AskCommands(commands_, &IMessage::CmdEditMsg, message);
}

int IMessagePorc::RegistIntelliCmd(IIntelliCmd* command) {
    if (!command || commands_.Holds(command)) return 0;
    commands_.Add(command);
    return 1;
}
