#include "inc/KyKernel.h"

#include "inc/CmdFace.h"
#include "inc/KernelData.h"
#include "inc/KyAnimationStatus.h"
#include "inc/KyDocBase.h"
#include "inc/KyDrawCoordObject.h"
#include "inc/KyShxFilesManage.h"
#include "inc/KyTempMemoryBuffer.h"
#include "kyge/KtGeMatrix2d.h"

// The library's entry, called after it is loaded and before it is unloaded; 0 when it can't be used.
int DllMain(HINSTANCE module, DWORD reason, void*) {
    enum : DWORD { kProcessDetach, kProcessAttach };
    if (reason == kProcessAttach) {
        KY_TRACE(L"KyKernel52.DLL 正在初始化!\n");
        return platform::InitExtensionModule(module);
    }
    if (reason == kProcessDetach) {
        KY_TRACE(L"KyKernel52.DLL 正在终止!\n");
        platform::TermExtensionModule();
    }
    return 1;
}

namespace {
const struct Loaded {
    Loaded() { KY_ASSERT(DllMain(nullptr, 1, nullptr)); }
    ~Loaded() { DllMain(nullptr, 0, nullptr); }
} loaded;

KernelData& data() { return *KernelData::Instance(); }
}  // namespace

namespace Ky {
void InitKernel(IKernel* host, void*, void*, void*, void*, void*, KyDrawCoordObject::DrawFunction drawAxes) {
    static bool isStarted = false;
    KY_ASSERT(host);
    if (!host || std::exchange(isStarted, true)) return;
    for (const int plane : {0, 1, 2}) KtGePlane::Init(plane);
    KyAnimationStatus::singleThread()->InitSingleThread();
    KyAnimationStatus::SetSupportAnimation(false);
    KyTempMemoryBufferLock::Init();
    data().Init(host);
    KyDrawCoordObject::SetDrawCoordFun(drawAxes);
}

KySystemEventManager& SystemEventManager() { return *data().SystemEventManager(); }
KySystemEventCallUpDisplayFunManager& SystemEventCallUpDisplayFunManager() {
    return *data().SystemEventCallUpDisplayFunManager();
}
KyTempMemoryBuffer* GetTempMemoryBuffer() { return data().GetTempMemoryBuffer(); }
KyShxFilesManage& ShxFilesManager() { return data().ShxFilesManager(); }
KyMessageCycleManager& MessageCycleManager() { return data().MessageCycleManager(); }
bool SetDefaultText(CString fileName) { return ShxFilesManager().SetDefaultText(fileName); }
bool SetDefaultBigText(CString fileName) { return ShxFilesManager().SetDefaultBigText(fileName); }

int GetKernelData() { return 52; }
void GetBulidVersion(int& major, int& build) { major = 52, build = 20170311; }
CString GetBulidName() { return GetLanguageKey().IsEmpty() ? L"Orvalt绘图控件" : L"Orvalt"; }
const wchar_t* _GetBulidName() {
    static const CString name = GetBulidName();
    return name;
}

const wchar_t* GetLanguageString(const char* key, const wchar_t* defaultText) {
    IKernel* const host = data().GetKernel();
    return host ? host->GetLanguageString(key, defaultText) : nullptr;
}
CString GetLanguageKey() {
    IKernel* const host = data().GetKernel();
    return host ? host->GetLanguageKey() : CString();
}

void RestoreCmdStatus(KyDocBase* document) {
    KY_ASSERT(document);
    if (!document || document->IsReleaseFun() || document->IsFastExit()) return;
    const CString prompt = GetLanguageString("ID_COMLINE_COMTIP", L"命令");
    CCmdFace& line = *document->GetCmdFace();
    const bool isIdle = line.GetCmdTip() == CCmdFace::CMDTIP_SPACE_STR && line.GetCmdText().IsEmpty();
    if (isIdle) line.SetCmdTip(L"");
    line.AcutPrintf(isIdle ? L"%s:" : L"\n%s:", prompt);
}
}  // namespace Ky

namespace KyT {
int DownLoad(CString address, CString& localPath) {
    IKernel* const host = data().GetKernel();
    return host ? host->DownLoad(address, localPath) : 0;
}
int FreeOcx(KyDocBase* document) {
    IKernel* const host = data().GetKernel();
    return host ? host->FreeOcx(document) : 0;
}
HICON GetCursor(KyDocBase* document) {
    IKernel* const host = data().GetKernel();
    return host ? host->GetCursor(document) : nullptr;
}
void SetCursor(KyDocBase* document, HICON cursor) {
    if (IKernel* const host = data().GetKernel()) host->SetCursor(document, cursor);
}
void SetCursor(KyDocBase* document, int cursor) {
    if (IKernel* const host = data().GetKernel()) host->SetCursor(document, cursor);
}
void ClearCurrentSelect(KyDocBase* document) {
    if (IKernel* const host = data().GetKernel()) host->ClearCurrentSelect(document);
}
}  // namespace KyT
