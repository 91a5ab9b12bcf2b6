// The library-wide events. A host derives from a reactor interface, overrides the events it cares about and registers
// the object with the manager: Ky::SystemEventManager() or Ky::SystemEventCallUpDisplayFunManager().
#pragma once
#include "inc/ReactorControl.h"
#include "platform/message.h"
#include "platform/text.h"

class KtEdCommand;  // the host's command object; the kernel only passes it on
class KyDocBase;
class KyMessageCycle;

class KySystemEventReactor {
protected:
    KySystemEventReactor() = default;

    virtual void SystemInitStarted() {}
    virtual void SystemInited() {}
    virtual void SystemDestroyStarted() {}
    virtual void SystemDestroyed() {}
    virtual void SystemSuddenExitInMessageCycle() {}
    virtual void StartRunCommand(KyDocBase* document, const CString& name, const KtEdCommand* command) {}
    // The command may have closed its document, as a message cycle may.
    virtual void EndRunCommand(KyDocBase* document, const CString& name, const KtEdCommand* command) {}
    virtual void DatabaseReInit(KyDocBase* document) {}
    virtual void EndDatabaseReInit(KyDocBase* document) {}
    virtual void InMessageCycle(KyMessageCycle* cycle) {}
    virtual void OutMessageCycle(KyMessageCycle* cycle) {}  // its document may have ended
    virtual void BeginDestoryDispalyHandle(void* display) {}
    virtual void OcxDlgCreateComplete(KyDocBase* document) {}
    virtual void OcxOpenDwgFile(KyDocBase* document) {}
    // Each message that a modal cycle has read. Not 0: this reactor takes charge, no later one is asked. Then dispatch
    // tells whether the cycle still handles the message, and exitCycle whether it ends, without a result.
    virtual int MessageCycleGetGetMessage(KyDocBase* document, MSG& message, bool& dispatch, bool& exitCycle) {
        return 0;
    }
    virtual void KyViewOnSize(KyDocBase* document, unsigned type, int width, int height) {}

    friend class KySystemEventManager;
};

// The host fires what it does itself: start-up, shut-down, commands, databases, new view sizes. The kernel fires the
// events of modal cycles and displays.
class KySystemEventManager : public CReactorControl<KySystemEventReactor> {
public:
    void FireSystemInitStartedEvent();
    void FireSystemInitedEvent();
    void FireSystemDestroyStarted();  // from here on every document exits fast
    void FireSystemDestroyed();
    void FireSystemSuddenExitInMessageCycle();  // likewise, and no modal cycle starts any more
    void FireStartRunCommand(KyDocBase* document, const CString& name, const KtEdCommand* command);
    void FireEndRunCommand(KyDocBase* document, const CString& name, const KtEdCommand* command);
    void FireDatabaseReInit(KyDocBase* document);
    void FireEndDatabaseReInit(KyDocBase* document);
    void FireInMessageCycle(KyMessageCycle* cycle);
    void FireOutMessageCycle(KyMessageCycle* cycle);
    void FireBeginDestoryDispalyHandle(void* display);
    void FireOcxDlgCreateComplete(KyDocBase* document);
    void FireOcxOpenDwgFile(KyDocBase* document);
    int FireMessageCycleGetGetMessage(KyDocBase* document, MSG& message, bool& dispatch, bool& exitCycle);
    // Does nothing while a reactor handles this event.
    void FireKyViewOnSize(KyDocBase* document, unsigned type, int width, int height);

    // Once true, both stay so.
    static bool IsSuddenExitApping();
    static bool IsSystemDestroying();

private:
    static bool s_isSuddenExitApping;
    static bool s_isSystemDestroying;
};

class KySystemEventCallUpDisplayReactor {
public:
    // A display has been painted. Current: it is its document's display; regenerated: its object layer was redrawn.
    virtual void CallUpDisplayFun(void* display, bool isCurrent, bool regenerated) = 0;
};

class KySystemEventCallUpDisplayFunManager : public CReactorControl<KySystemEventCallUpDisplayReactor> {
public:
    // Does nothing while a reactor handles this event.
    void FireCallUpDisplayFun(void* display, bool isCurrent, bool regenerated);
};
