#include "inc/KyDrawException.h"

#include <memory>

#include "inc/KyKernel.h"
#include "kybase/KyPath.h"
#include "platform/fault.h"
#include "platform/file.h"

namespace {
std::unique_ptr<platform::CrashHandler> installed;

platform::CrashEntry entry(const CString& name, const CString& value) {
    platform::CrashEntry entry{};
    name.view().copy(entry.name, std::size(entry.name) - 1);
    value.view().copy(entry.value, std::size(entry.value) - 1);
    return entry;
}
}  // namespace

namespace Ky {
void KyDrawExceptionInit() {
    KY_ASSERT(!installed);
    if (installed) return;
    const CString folder = ::GetTempPathW();
    OutputDebugStringW(L"Exception Path:" + folder);
    int major, build;
    GetBulidVersion(major, build);
    const platform::CrashEntry entries[] = {entry(L"prod", L"Orvalt52"),
                                            entry(L"ver", KyT::Format(L"%d%d", major, build))};
    installed = std::make_unique<platform::CrashHandler>(folder, entries, std::size(entries));
}

void KyDrawExceptionUnInit() {
    KY_ASSERT(installed);
    installed.reset();
}

LONG CallHandleExceptionFun(EXCEPTION_POINTERS* exception) {
    OutputDebugStringW(L"KyError KyDrawException::CallHandleExceptionFun");
    platform::CrashHandler::HandleException(exception);
    return 0;
}
}  // namespace Ky
