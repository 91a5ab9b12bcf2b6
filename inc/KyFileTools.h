// Small helpers for a host's files and paths. A path may be given with either separator and in any case; one that comes
// back has "/" and the right case, so that std::ifstream opens it.
#pragma once
#include <vector>

#include "platform/text.h"

namespace KyT {
// The first folder's path that exists, or an empty text.
CString GetSearchFilePath(const std::vector<CString>& folders, const CString& fileName);
bool CheckFolderExist(const CString& path);
// A name that no file has yet. No file is made, so another process may take the name meanwhile.
CString GetTmpFileName();
// The same in a folder below the temporary one, which is made when it is missing. clear: the first call in the process
// empties it. When subFolder is not a plain relative name, the answer lies in the temporary folder itself.
CString GetTmpFileNameEx(CString subFolder, bool clear);
bool IsRelativePath(const CString& path);
bool IsWebPath(const wchar_t* path);  // "http://" and more, in any case
// The parts between separators, none of them empty. False, and parts stays as it was, for an empty argument; false
// without a part.
bool AnalyzeString(CString text, CString separators, std::vector<CString>& parts);
int GetDwgVersion(const CString& path);  // -1 for what is no drawing of a known version
}  // namespace KyT
