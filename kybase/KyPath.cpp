#include "kybase/KyPath.h"

#include <dlfcn.h>

#include <filesystem>

#include "platform/file.h"

namespace Ky {
// Found at the first call and kept: the loader may know the file by a path from the working folder, which the host may
// change later.
CString GetDllPath() {
    static const CString& folder = *new CString([] {
        Dl_info library{};
        std::error_code error;
        if (!dladdr(reinterpret_cast<void*>(&GetDllPath), &library)) return CString();
        return FromUtf8(std::filesystem::canonical(library.dli_fname, error).parent_path().c_str());
    }());
    return folder;
}

CString GetTempPathW() {
    const CString folder = ::GetTempPathW();
    return folder.GetLength() > 1 ? folder.Left(folder.GetLength() - 1) : folder;
}
}  // namespace Ky

namespace KyT {
CString AnalyzeFileName(const CString& path, int) { return platform::FileName(path); }
}  // namespace KyT
