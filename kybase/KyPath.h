// The library's folder, the temporary folder, file names, and the formatter under its kernel name.
#pragma once
#include "platform/text.h"

namespace Ky {
// No separator at the end.
CString GetDllPath();
CString GetTempPathW();
}  // namespace Ky

namespace KyT {
// Name with extension, after the last '\' or '/'.
CString AnalyzeFileName(const CString& path, int part = 1);

template <class... Args>
CString Format(const wchar_t* format, const Args&... args) {
    CString text;
    text.Format(format, args...);
    return text;
}
}  // namespace KyT
