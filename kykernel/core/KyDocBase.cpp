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
// Deletes a part and only then forgets it: the part's destructor may run code of the host that still asks the document
// for it.
template <class Part>
void destroy(std::unique_ptr<Part>& part) {
    delete part.get();
    static_cast<void>(part.release());
}
}  // namespace

KyDynCreate* KyDocBase::GetRuntimeClass() const { return &classKyDocBase; }

KyDocBase::KyDocBase(IMessagePorc* waitStrategy, IMessagePorc* runningStrategy, KyViewBase* view)
    : KyDocBase(std::unique_ptr<IMessagePorc>(waitStrategy), std::unique_ptr<IMessagePorc>(runningStrategy),
                std::unique_ptr<KyViewBase>(view)) {}

// From the view's SetDoc on, its messages reach the document, so what they need is made before.
KyDocBase::KyDocBase(std::unique_ptr<IMessagePorc> waitStrategy, std::unique_ptr<IMessagePorc> runningStrategy,
                     std::unique_ptr<KyViewBase> view)
    : view_(std::move(view)), cursorRectWidth_(Ky::CursorRectWidth()), cursorCrossLong_(Ky::CursorCrossLong()) {
    KY_ASSERT(waitStrategy && runningStrategy && view_);
    waitStrategy->SetDoc(this);
    runningStrategy->SetDoc(this);
    msgManager_ = std::make_unique<KyMessageManager>(std::move(waitStrategy), std::move(runningStrategy), this);
    cursorPosPrecision_ = std::make_unique<KyCursorPosPrecisionMag>(this);
    view_->SetDoc(this);
    cmdFace_ = std::make_unique<CCmdFace>();
    dispalyTable_ = std::make_unique<KyDispalyTable>();
    informationFace_ = std::make_unique<CInformationFace>();
    tempCommands_ = std::make_unique<CTempMessageCommandManager>(this);
    // Last, since a constructor that throws must leave no reactor behind.
    Ky::SystemEventManager().RegisterReactor(msgManager_.get());
}

KyDocBase::~KyDocBase() {
    SetIsReleaseFun();
    Ky::SystemEventManager().RemoveReactor(msgManager_.get());
    destroy(msgManager_);
    destroy(tempCommands_);
    destroy(cursorPosPrecision_);
    destroy(cmdFace_);
    destroy(informationFace_);
    destroy(view_);
    destroy(dispalyTable_);
    if (Ky::ActiveDoc() == this) Ky::SetActiveDoc(nullptr);
}

void KyDocBase::FirstRelease() { destroy(tempCommands_); }

void* KyDocBase::DisplayHandle() const { return dispalyTable_->DisplayHandle(); }

bool KyDocBase::IsFastExit() const {
    return fastExit_ || KySystemEventManager::IsSuddenExitApping() || KySystemEventManager::IsSystemDestroying();
}

void KyDocBase::SetIsMustEndCommand(bool mustEnd) {
    mustEndCommand_ = mustEnd;
    if (mustEnd) Ky::MessageCycleManager().SetExitMessageCycleFlag();
}
