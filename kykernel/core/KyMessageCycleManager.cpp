#include "inc/KernelSettings.h"
#include "inc/KyDocBase.h"
#include "inc/KyMessageCycle.h"
#include "inc/KySystemEventManager.h"

// Makes a cycle the current one for the length of a scope. When it was told to end at once, or the program ends, the
// cycle round it ends at once, too.
class KyMessageCycleManager::Running {
public:
    Running(KyMessageCycleManager& manager, KyMessageCycle& cycle)
        : manager_(manager), cycle_(cycle), outer_(std::exchange(manager.current_, &cycle)) {}
    Running(const Running&) = delete;
    Running& operator=(const Running&) = delete;
    ~Running() {
        const bool mustEnd = cycle_.fastExit_ || KySystemEventManager::IsSuddenExitApping();
        if (outer_ && mustEnd) outer_->SetFastExitCycle();
        cycle_.fastExit_ = 0;
        manager_.current_ = outer_;
    }

private:
    KyMessageCycleManager& manager_;
    KyMessageCycle& cycle_;
    KyMessageCycle* outer_;
};

int KyMessageCycleManager::DoMessageCycle(KyMessageCycle* cycle) {
    KY_ASSERT(cycle && cycle != current_);
    if (!cycle || cycle == current_) return 0;
    if (!mayStart(*cycle)) return cycle->refuse();
    const Running running(*this, *cycle);
    return cycle->Do();
}

bool KyMessageCycleManager::mayStart(const KyMessageCycle& cycle) const {
    const KyDocBase* const document = cycle.GetDoc();
    KY_ASSERT(document);
    if (!document || document->IsMustEndCommand() || KySystemEventManager::IsSuddenExitApping()) return false;
    const bool isTemporary = cycle.GetType() == KyMessageCycle::kTmpCycle;
    if (current_) return isTemporary && current_->GetType() == KyMessageCycle::kCmdCycle;
    return isTemporary || document->IsRuningCommand();
}

int KyMessageCycleManager::IsCanInput() const {
    if (!Ky::ActiveDoc()) return 0;
    return current_ ? current_->IsCanInput() : 1;
}

void KyMessageCycleManager::SetExitMessageCycleFlag() {
    if (current_) current_->SetFastExitCycle();
}
