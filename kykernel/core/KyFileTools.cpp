#include "inc/KyFileTools.h"

#include "kybase/KyLog.h"
#include "kybase/KyPath.h"
#include "platform/file.h"
#include "platform/system.h"

namespace {
// The path as std::ifstream and others outside the library take it.
CString openable(const CString& path) { return FromUtf8(platform::to_native(path).c_str()); }

// The first name that no file has: the prefix, the time, a counter.
CString freeName(const CString& prefix) {
    const platform::LocalTime t = platform::GetLocalTime();
    const CString base =
        KyT::Format(L"%sOrvalt50TmpFile_%d%d%d%d%d", prefix, t.year, t.month, t.day, t.minute, t.second);
    for (int n = 1;; ++n)
        if (const CString name = KyT::Format(L"%s-%d", base, n); !CFile::GetStatus(name)) return name;
}

// Leads from any folder into that folder, never beside or above it.
bool isInnerPath(const CString& path) {
    if (path.Find(L':') >= 0 || path[0] == L'\\' || path[0] == L'/') return false;
    for (int at = 0; at >= 0;)
        if (const CString name = path.Tokenize(L"\\/", at); name == L"." || name == L"..") return false;
    return true;
}

// Whether the path leaves the folder by a link.
bool hasLink(const CString& folder, const CString& subFolder) {
    CString path = folder;
    for (int at = 0; at >= 0;) {
        path += L"\\" + subFolder.Tokenize(L"\\/", at);
        if (platform::IsLink(path)) return true;
    }
    return false;
}

void removeFile(const CString& path) {
    try {
        CFile::Remove(path);
    } catch (CFileException* exception) {
        exception->Delete();
        Ky::BugObj().OutInfoBegin(L"File:%s,Line:%d CString变量%s=", KyDebug::ProcFilePath(__FILE__), __LINE__,
                                  L"message");
        Ky::BugObj().OutInfoEndNoFormat(L"CFile::Remove faild");
    }
}

void removeFilesIn(const CString& folder) {
    CFileFind find;
    for (BOOL more = find.FindFile(folder + L"\\*.*"); more;) {
        more = find.FindNextFile();
        if (const CString path = find.GetFilePath(); !find.IsDirectory() || platform::IsLink(path)) removeFile(path);
    }
}
}  // namespace

namespace KyT {
CString GetSearchFilePath(const std::vector<CString>& folders, const CString& fileName) {
    for (const CString& folder : folders)
        if (const CString path = folder + L"/" + fileName; CFile::GetStatus(path)) return openable(path);
    return {};
}

bool CheckFolderExist(const CString& path) { return platform::IsFolder(path); }

CString GetTmpFileName() { return freeName(GetTempPathW()); }

CString GetTmpFileNameEx(CString subFolder, bool clear) {
    static bool isFirst = true;
    const CString tempFolder = Ky::GetTempPathW();
    if (subFolder.IsEmpty() || !isInnerPath(subFolder)) return GetTmpFileName();
    const CString folder = openable(tempFolder + L"/" + subFolder);
    const bool exists = CheckFolderExist(folder) || CreateDirectoryW(folder);
    KY_ASSERT(exists);
    if (!exists) return GetTmpFileName();
    if (std::exchange(isFirst, false) && clear && !hasLink(tempFolder, subFolder)) removeFilesIn(folder);
    return freeName(folder + L"/");
}

bool IsRelativePath(const CString& path) {
    return path.Left(1) != L"/" && path.Find(L":\\") < 0 && path.Find(L":/") < 0;
}

bool IsWebPath(const wchar_t* path) {
    const CString address(path);
    return address.GetLength() > 7 && address.Left(7).CompareNoCase(L"http://") == 0;
}

bool AnalyzeString(CString text, CString separators, std::vector<CString>& parts) {
    if (text.IsEmpty() || separators.IsEmpty()) return false;
    parts.clear();
    for (int at = 0; at >= 0;)
        if (const CString part = text.Tokenize(separators, at); !part.IsEmpty()) parts.push_back(part);
    return !parts.empty();
}

int GetDwgVersion(const CString& path) {
    static constexpr struct {
        std::string_view code;
        int version;
    } kVersions[] = {{"AC1006", 10}, {"AC1009", 12}, {"AC1012", 13}, {"AC1014", 14},
                     {"AC1015", 15}, {"AC1018", 16}, {"AC1021", 17}, {"AC1027", 27}};
    CFile file;
    char start[6] = {};
    if (platform::Extension(path).CompareNoCase(L".dwg") != 0 || !file.Open(path, CFile::modeRead)) return -1;
    try {
        if (file.Read(start, sizeof start) < sizeof start) return -1;
    } catch (CFileException* exception) {
        exception->Delete();
        return -1;
    }
    const CStringA code = CStringA(start, sizeof start).MakeUpper();
    for (const auto& known : kVersions)
        if (known.code == code.view()) return known.version;
    return -1;
}
}  // namespace KyT
