// Small helpers for a host's files and paths.
#pragma once
#include <vector>

#include "platform/text.h"

namespace KyT {
// The first folder's path that exists, or an empty text.
CString GetSearchFilePath(const std::vector<CString>& folders, const CString& fileName);
bool CheckFolderExist(const CString& path);
// Free at the moment of the answer; no file is made.
CString GetTmpFileName();
// In a folder below the temporary one, which is made when missing. The first call in the process may empty it. What is
// no plain relative name gives a name in the temporary folder itself.
CString GetTmpFileNameEx(CString subFolder, bool clear);
bool IsRelativePath(const CString& path);
bool IsWebPath(const wchar_t* path);  // "http://" and more, in any case
// The parts between separators, none of them empty. False, and parts stays as it was, for an empty argument; false
// without a part.
bool AnalyzeString(CString text, CString separators, std::vector<CString>& parts);
int GetDwgVersion(const CString& path);  // -1 for what is no drawing of a known version
}  // namespace KyT
