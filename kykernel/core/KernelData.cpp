#include "inc/KernelData.h"

#include "inc/IKernel.h"
#include "inc/KyMessageCycle.h"
#include "inc/KyShxFilesManage.h"
#include "inc/KySystemEventManager.h"
#include "inc/KyTempMemoryBuffer.h"
#include "kybase/KyLog.h"
#include "kybase/KyPath.h"
#include "platform/error.h"
#include "platform/gdi.h"

// Built before the library's other static objects and destroyed after them.
[[gnu::init_priority(101)]] KernelData KernelData::instance;

KernelData* KernelData::Instance() { return &instance; }

KernelData::KernelData()
    : scratch_(std::make_unique<KyTempMemoryBuffer>()),
      displayEvents_(std::make_unique<KySystemEventCallUpDisplayFunManager>()),
      events_(std::make_unique<KySystemEventManager>()) {}

KernelData::~KernelData() = default;

void KernelData::Init(IKernel* host) {
    constexpr LONG kScratchSize = 32768;
    if (!scratch_->AllocBuffer(kScratchSize)) Ky::ErrObj().Out(L"初始时内存分配失败，估计系统中的内存严重不足!");
    host_.reset(host);
    cursorPen_ = std::make_unique<CPen>(PS_SOLID, 1, RGB(255, 255, 255));
    shxFiles_ = std::make_unique<KyShxFilesManage>();
    if (!shxFiles_->Init()) Ky::ErrObj().Out();
    cycles_ = std::make_unique<KyMessageCycleManager>();
    fontCharSets_ = {{L"KaiTi_GB2312", 130}, {L"楷体_GB2312", 130}};
    SetSearchPath(Ky::GetDllPath());
}

IKernel* KernelData::GetKernel() const {
    KY_ASSERT(host_);
    return host_.get();
}

namespace {
template <class Manager>
Manager& existing(const std::unique_ptr<Manager>& manager) {
    if (manager) return *manager;
    KY_ASSERT_TEXT(manager, "Ky::InitKernel has not been called");
    std::abort();
}
}  // namespace

KyShxFilesManage& KernelData::ShxFilesManager() const { return existing(shxFiles_); }
KyMessageCycleManager& KernelData::MessageCycleManager() const { return existing(cycles_); }

int KernelData::GetFontCharSet(CString faceName) const {
    const auto found = fontCharSets_.find(faceName);
    return found == fontCharSets_.end() ? -1 : found->second;
}
