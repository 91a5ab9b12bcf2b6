// Where a host begins: it starts the library once, before its first document, and reaches the library-wide managers and
// the host's own services through these functions. The settings are in KernelSettings.h.
#pragma once
#include "inc/IKernel.h"
#include "inc/KernelSettings.h"

class KyMessageCycleManager;
class KyShxFilesManage;
class KySystemEventCallUpDisplayFunManager;
class KySystemEventManager;
class KyTempMemoryBuffer;

namespace Ky {
// The first call with a host counts; the library then owns the host object until it is unloaded: a host that is
// unloaded itself must be loaded with RTLD_NOW, since its functions can't be looked up then. The function draws the
// coordinate axes and may be null.
//
// When `new` finds no memory, the library's new-handler frees what is kept for the next pictures. It is set when the
// library is loaded, unless the host has one. A handler that the host sets later should call it, until the library is
// unloaded.
void InitKernel(IKernel* host, void* = nullptr, void* = nullptr, void* = nullptr, void* = nullptr, void* = nullptr,
                bool (*drawAxes)(CDC* dc, void* display, bool reverseAxes, bool drawOriginPoint) = nullptr);

KySystemEventManager& SystemEventManager();
KySystemEventCallUpDisplayFunManager& SystemEventCallUpDisplayFunManager();
KyTempMemoryBuffer* GetTempMemoryBuffer();
// These two exist from InitKernel on; before it, asking for them ends the process with a message.
KyShxFilesManage& ShxFilesManager();
KyMessageCycleManager& MessageCycleManager();

// The default stroke fonts, by the names of files in the folder of Ky::SetShxFileDir; false when one can't be loaded.
bool SetDefaultText(CString fileName);
bool SetDefaultBigText(CString fileName);

int GetKernelData();
void GetBulidVersion(int& major, int& build);
CString GetBulidName();
const wchar_t* _GetBulidName();

// Relays to the host object; before InitKernel they answer 0, null or an empty text.
const wchar_t* GetLanguageString(const char* key, const wchar_t* defaultText);
CString GetLanguageKey();
// Puts the document's command line back to its idle prompt.
void RestoreCmdStatus(KyDocBase* document);
}  // namespace Ky

namespace KyT {
int DownLoad(CString address, CString& localPath);
int FreeOcx(KyDocBase* document);
HICON GetCursor(KyDocBase* document);
void SetCursor(KyDocBase* document, HICON cursor);
void SetCursor(KyDocBase* document, int cursor);
void ClearCurrentSelect(KyDocBase* document);
}  // namespace KyT
