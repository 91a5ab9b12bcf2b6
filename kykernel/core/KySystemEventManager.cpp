#include "inc/KySystemEventManager.h"

#include "inc/ScopedValue.h"

bool KySystemEventManager::s_isSuddenExitApping = false;
bool KySystemEventManager::s_isSystemDestroying = false;

bool KySystemEventManager::IsSuddenExitApping() { return s_isSuddenExitApping; }
bool KySystemEventManager::IsSystemDestroying() { return s_isSystemDestroying; }

using Reactor = KySystemEventReactor;

void KySystemEventManager::FireSystemInitStartedEvent() { Broadcast(&Reactor::SystemInitStarted); }
void KySystemEventManager::FireSystemInitedEvent() { Broadcast(&Reactor::SystemInited); }
void KySystemEventManager::FireSystemDestroyStarted() {
    s_isSystemDestroying = true;
    Broadcast(&Reactor::SystemDestroyStarted);
}
void KySystemEventManager::FireSystemDestroyed() { Broadcast(&Reactor::SystemDestroyed); }
void KySystemEventManager::FireSystemSuddenExitInMessageCycle() {
    s_isSuddenExitApping = s_isSystemDestroying = true;
    Broadcast(&Reactor::SystemSuddenExitInMessageCycle);
}

void KySystemEventManager::FireStartRunCommand(KyDocBase* document, const CString& name, const KtEdCommand* command) {
    Broadcast(&Reactor::StartRunCommand, document, name, command);
}
void KySystemEventManager::FireEndRunCommand(KyDocBase* document, const CString& name, const KtEdCommand* command) {
    Broadcast(&Reactor::EndRunCommand, document, name, command);
}
void KySystemEventManager::FireDatabaseReInit(KyDocBase* document) { Broadcast(&Reactor::DatabaseReInit, document); }
void KySystemEventManager::FireEndDatabaseReInit(KyDocBase* document) {
    Broadcast(&Reactor::EndDatabaseReInit, document);
}
void KySystemEventManager::FireInMessageCycle(KyMessageCycle* cycle) { Broadcast(&Reactor::InMessageCycle, cycle); }
void KySystemEventManager::FireOutMessageCycle(KyMessageCycle* cycle) { Broadcast(&Reactor::OutMessageCycle, cycle); }
void KySystemEventManager::FireBeginDestoryDispalyHandle(void* display) {
    Broadcast(&Reactor::BeginDestoryDispalyHandle, display);
}
void KySystemEventManager::FireOcxDlgCreateComplete(KyDocBase* document) {
    Broadcast(&Reactor::OcxDlgCreateComplete, document);
}
void KySystemEventManager::FireOcxOpenDwgFile(KyDocBase* document) { Broadcast(&Reactor::OcxOpenDwgFile, document); }

int KySystemEventManager::FireMessageCycleGetGetMessage(KyDocBase* document, MSG& message, bool& dispatch,
                                                        bool& exitCycle) {
    return FirstAnswer([&](KySystemEventReactor& reactor) {
        return reactor.MessageCycleGetGetMessage(document, message, dispatch, exitCycle);
    });
}

void KySystemEventManager::FireKyViewOnSize(KyDocBase* document, unsigned type, int width, int height) {
    static bool isFiring = false;
    if (isFiring) return;
    const ScopedValue firing(isFiring, true);
    Broadcast(&Reactor::KyViewOnSize, document, type, width, height);
}

void KySystemEventCallUpDisplayFunManager::FireCallUpDisplayFun(void* display, bool isCurrent, bool regenerated) {
    static bool isFiring = false;
    if (isFiring) return;
    const ScopedValue firing(isFiring, true);
    Broadcast(&KySystemEventCallUpDisplayReactor::CallUpDisplayFun, display, isCurrent, regenerated);
}
