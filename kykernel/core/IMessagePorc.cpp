#include "inc/IMessagePorc.h"

#include "inc/KernelData.h"
#include "inc/KyDocBase.h"
#include "inc/KyMessageCycle.h"

namespace {
using Entry = LRESULT (IMessage::*)(MSG*);

LRESULT askCycleOf(const KyDocBase* document, Entry entry, MSG* message) {
    KyMessageCycle* const cycle = KernelData::Instance()->MessageCycleManager().CurMessageCycle();
    return cycle && cycle->GetDoc() == document ? (cycle->*entry)(message) : 0;
}

LRESULT askCommands(const SafeList<IIntelliCmd>& commands, Entry entry, MSG* message) {
    return commands.FirstAnswer([&](IIntelliCmd& command) { return (command.*entry)(message) != 0; });
}
}  // namespace

LRESULT IMessagePorc::ViewMsg(MSG* message) {
    if (!GetDoc()) return IMessage::ViewMsg(message);
    return GetDoc()->AskInTurn([&] { return askCycleOf(GetDoc(), &IMessage::ViewMsg, message); },
                               [&] { return IMessage::ViewMsg(message); },
                               [&] { return ViewMsgToIntelliCmd(message); });
}

LRESULT IMessagePorc::CmdEditMsg(MSG* message) {
    if (!GetDoc()) return IMessage::CmdEditMsg(message);
    return GetDoc()->AskInTurn([&] { return askCycleOf(GetDoc(), &IMessage::CmdEditMsg, message); },
                               [&] { return IMessage::CmdEditMsg(message); },
                               [&] { return CmdEditMsgToIntelliCmd(message); });
}

LRESULT IMessagePorc::ViewMsgToIntelliCmd(MSG* message) { return askCommands(commands_, &IMessage::ViewMsg, message); }
LRESULT IMessagePorc::CmdEditMsgToIntelliCmd(MSG* message) {
    return askCommands(commands_, &IMessage::CmdEditMsg, message);
}

int IMessagePorc::RegistIntelliCmd(IIntelliCmd* command) {
    if (!command || commands_.Holds(command)) return 0;
    commands_.Add(command);
    return 1;
}
