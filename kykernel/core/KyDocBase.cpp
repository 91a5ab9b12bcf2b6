#include "inc/KyDocBase.h"

#include "inc/CmdFace.h"
#include "inc/InformationFace.h"
#include "inc/KyCursorPosPrecisionMag.h"
#include "inc/KyDispalyTable.h"
#include "inc/KyKernel.h"
#include "inc/KyMessageCycle.h"
#include "inc/KyMessageManager.h"
#include "inc/KyViewBase.h"
#include "inc/TempMessageCommand.h"

const wchar_t* const KyDocBase::kDefDisplayDataRecordName = L"Model";
constinit KyDynCreate KyDocBase::classKyDocBase{"KyDocBase", sizeof(KyDocBase), nullptr};
static const KY_CLASSINIT classInit(KyDocBase::classKyDocBase);

namespace {
// The document knows the part until it is gone: the part's end may run code of the host, which still asks for it.
template <class Part>
void Delete(std::unique_ptr<Part>& part) {
    delete part.get();
    static_cast<void>(part.release());
}
}  // namespace

KyDynCreate* KyDocBase::GetRuntimeClass() const { return &classKyDocBase; }

// The view's messages reach the document from SetDoc on: what they need is made before.
KyDocBase::KyDocBase(IMessagePorc* waitStrategy, IMessagePorc* runningStrategy, KyViewBase* view)
    : view_(view), cursorRectWidth_(Ky::CursorRectWidth()), cursorCrossLong_(Ky::CursorCrossLong()) {
    KY_ASSERT(waitStrategy && runningStrategy && view);
    waitStrategy->SetDoc(this);
    runningStrategy->SetDoc(this);
    msgManager_ = std::make_unique<KyMessageManager>(waitStrategy, runningStrategy, this);
    cursorPosPrecision_ = std::make_unique<KyCursorPosPrecisionMag>(this);
    view->SetDoc(this);
    cmdFace_ = std::make_unique<CCmdFace>();
    dispalyTable_ = std::make_unique<KyDispalyTable>();
    Ky::SystemEventManager().RegisterReactor(msgManager_.get());
    informationFace_ = std::make_unique<CInformationFace>();
    tempCommands_ = std::make_unique<CTempMessageCommandManager>(this);
}

KyDocBase::~KyDocBase() {
    SetIsReleaseFun();
    Ky::SystemEventManager().RemoveReactor(msgManager_.get());
    Delete(msgManager_);
    Delete(tempCommands_);
    Delete(cursorPosPrecision_);
    Delete(cmdFace_);
    Delete(informationFace_);
    Delete(view_);
    Delete(dispalyTable_);
    if (Ky::ActiveDoc() == this) Ky::SetActiveDoc(nullptr);
}

void KyDocBase::FirstRelease() { Delete(tempCommands_); }

void* KyDocBase::DisplayHandle() const { return dispalyTable_->DisplayHandle(); }

bool KyDocBase::IsFastExit() const {
    return fastExit_ || KySystemEventManager::IsSuddenExitApping() || KySystemEventManager::IsSystemDestroying();
}

void KyDocBase::SetIsMustEndCommand(bool mustEnd) {
    mustEndCommand_ = mustEnd;
    if (mustEnd) Ky::MessageCycleManager().SetExitMessageCycleFlag();
}
