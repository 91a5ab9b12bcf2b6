#include "platform/file.h"

#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <optional>

namespace platform {
namespace {
// A link exists even when what it leads to does not.
bool exists(const std::string& native) {
    struct stat entry;
    return lstat(native.c_str(), &entry) == 0;
}

// Sorted, without "." and "..". A folder that cannot be read has none.
std::vector<std::string> names(const std::string& folder) {
    std::vector<std::string> found;
    std::error_code error;
    std::filesystem::directory_iterator entry(folder.empty() ? "." : folder, error);
    for (; !error && entry != end(entry); entry.increment(error)) found.push_back(entry->path().filename());
    std::sort(found.begin(), found.end());
    return found;
}

std::optional<std::string> sameButForCase(const std::string& folder, const std::string& name) {
    const CString wanted = FromUtf8(name.c_str());
    for (const std::string& other : names(folder))
        if (wanted.CompareNoCase(FromUtf8(other.c_str())) == 0) return other;
    return {};
}

// The part behind the last separator begins here.
int nameAt(const CString& path) { return std::max(path.ReverseFind(L'\\'), path.ReverseFind(L'/')) + 1; }
}  // namespace

std::string to_native(const CString& path) {
    std::string native;
    for (const char c : ToUtf8(path))
        if (const bool separator = c == '\\' || c == '/'; !separator || !native.ends_with('/'))
            native += separator ? '/' : c;
    if (exists(native)) return native;

    std::string found;
    for (std::size_t at = 0; at < native.size();) {
        const std::size_t end = std::min(native.find('/', at), native.size());
        std::string name = native.substr(at, end - at);
        if (!name.empty() && !exists(found + name)) {
            const auto other = sameButForCase(found, name);
            if (!other) return found + native.substr(at);
            name = *other;
        }
        found += name;
        if (end < native.size()) found += '/';
        at = end + 1;
    }
    return found;
}

bool is_absolute(const CString& path) { return path.Left(1) == L"/" || path.Find(L":\\") >= 0; }

bool IsFolder(const CString& path) {
    std::error_code error;
    return std::filesystem::is_directory(to_native(path), error);
}

bool IsFile(const CString& path) {
    std::error_code error;
    return std::filesystem::is_regular_file(to_native(path), error);
}

bool IsLink(const CString& path) {
    std::error_code error;
    return std::filesystem::is_symlink(to_native(path), error);
}

CString FileName(const CString& path) { return path.Mid(nameAt(path)); }

CString Extension(const CString& path) {
    const CString name = FileName(path);
    const int dot = name.ReverseFind(L'.');
    return dot < 0 ? CString() : name.Mid(dot);
}
}  // namespace platform

using namespace platform;

BOOL CFile::Open(const wchar_t* path, UINT) {
    file_.reset(IsFile(path) ? std::fopen(to_native(path).c_str(), "rbe") : nullptr);
    return IsOpen();
}

ULONGLONG CFile::Seek(LONGLONG offset, UINT from) {
    KY_ASSERT(IsOpen());
    if (!IsOpen()) return 0;
    if (fseeko(file_.get(), offset, from == current ? SEEK_CUR : SEEK_SET) != 0) throw new CFileException;
    return GetPosition();
}

ULONGLONG CFile::GetPosition() const {
    KY_ASSERT(IsOpen());
    return IsOpen() ? static_cast<ULONGLONG>(ftello(file_.get())) : 0;
}

UINT CFile::Read(void* buffer, UINT n) {
    KY_ASSERT(IsOpen());
    if (!IsOpen()) return 0;
    const std::size_t got = std::fread(buffer, 1, n, file_.get());
    if (got < n && std::ferror(file_.get())) {
        std::clearerr(file_.get());  // so that the next read is tried again
        throw new CFileException;
    }
    return static_cast<UINT>(got);
}

BOOL CFile::GetStatus(const wchar_t* path) { return exists(to_native(path)); }

void CFile::Remove(const wchar_t* path) {
    if (unlink(to_native(path).c_str()) != 0) throw new CFileException;
}

namespace {
// "*" stands for any run of characters, "?" for one.
bool matches(const wchar_t* name, const wchar_t* pattern) {
    if (*pattern == L'*') return matches(name, pattern + 1) || (*name && matches(name + 1, pattern));
    if (!*name || !*pattern) return *name == *pattern;
    return (*pattern == L'?' || *pattern == *name) && matches(name + 1, pattern + 1);
}
}  // namespace

BOOL CFileFind::FindFile(const wchar_t* pattern) {
    const CString path(pattern);
    const std::string folder = to_native(path.Left(nameAt(path)));
    CString wanted = FileName(path);
    wanted = wanted == L"*.*" ? L"*" : wanted.MakeLower();
    found_.clear();
    next_ = 0;
    for (const std::string& file : names(folder)) {
        const CString name = FromUtf8(file.c_str());
        if (matches(CString(name).MakeLower(), wanted)) found_.push_back(FromUtf8((folder + file).c_str()));
    }
    return !found_.empty();
}

BOOL CFileFind::FindNextFile() {
    if (next_ < found_.size()) ++next_;
    return next_ < found_.size();
}

bool CFileFind::IsDirectory() const { return IsFolder(GetFilePath()); }

CString CFileFind::GetFilePath() const {
    KY_ASSERT(next_ > 0);
    return next_ > 0 ? found_[next_ - 1] : CString();
}

BOOL CreateDirectoryW(const wchar_t* path) { return mkdir(to_native(path).c_str(), 0777) == 0; }

CString GetTempPathW() {
    std::error_code error;
    const std::filesystem::path folder = std::filesystem::temp_directory_path(error);
    const CString path = FromUtf8(error ? P_tmpdir : folder.c_str());
    return path.Right(1) == L"/" ? path : path + L"/";
}
