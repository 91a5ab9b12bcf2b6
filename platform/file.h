// Files and folders under kernel paths, which may use either separator and any case.
#pragma once
#include <cstdio>
#include <memory>
#include <string>
#include <vector>

#include "platform/text.h"

namespace platform {
// The one way from a kernel path to a native one: '\' becomes '/', and where the exact name is missing each component
// is matched without case, first in sorted order. "..", links and missing names stay as given.
std::string to_native(const CString& path);
// Begins with "/" or contains ":\".
bool is_absolute(const CString& path);
bool IsFolder(const CString& path);  // also a link to one
bool IsFile(const CString& path);    // likewise; no pipe, which would keep its reader waiting, and no device
bool IsLink(const CString& path);
// What follows the last separator.
CString FileName(const CString& path);
// From the last "." of the name on; empty without one.
CString Extension(const CString& path);
}  // namespace platform

class CFile {
public:
    enum : UINT { modeRead = 0, readShared = 0x8040 };
    enum : UINT { begin = 0, current = 1 };

    // FALSE for what is no file: see platform::IsFile.
    BOOL Open(const wchar_t* path, UINT flags);
    bool IsOpen() const { return file_ != nullptr; }
    void Close() { file_.reset(); }
    // Beyond the end is allowed; before the start throws CFileException*.
    ULONGLONG Seek(LONGLONG offset, UINT from);
    ULONGLONG GetPosition() const;
    // Fewer than n bytes at the end without an exception; an I/O error throws CFileException*.
    UINT Read(void* buffer, UINT n);

    static BOOL GetStatus(const wchar_t* path);
    // Removes a file, or a link itself; throws CFileException* when it cannot.
    static void Remove(const wchar_t* path);

private:
    struct Closer {
        void operator()(std::FILE* f) const { std::fclose(f); }
    };
    std::unique_ptr<std::FILE, Closer> file_;
};

// Lists "folder\*.ext", sorted by name, without "." and "..":
// BOOL more = find.FindFile(pattern); while (more) { more = find.FindNextFile(); use find.GetFilePath(); }
class CFileFind {
public:
    BOOL FindFile(const wchar_t* pattern);
    BOOL FindNextFile();
    bool IsDots() const { return false; }
    bool IsDirectory() const;
    CString GetFilePath() const;

private:
    std::vector<CString> found_;
    std::size_t next_ = 0;
};

BOOL CreateDirectoryW(const wchar_t* path);
// The folder named by TMPDIR; the system's where there is none. Ends in a separator.
CString GetTempPathW();
