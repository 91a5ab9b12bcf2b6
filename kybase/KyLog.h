// The error object, which shows the user what failed, and the debug object, which notes it. Both write to the one log.
#pragma once
#include <mutex>

#include "platform/text.h"

// The text that such an object holds between two calls. Any thread may set and read it.
class KyNote {
public:
    void Set(const CString& text);
    CString Get() const;

private:
    mutable std::mutex mutex_;
    CString text_;
};

class KyError {
public:
    template <class... Args>
    void Set1(const wchar_t* format, const Args&... args) {
        recorded_.Set(platform::format(format, {platform::FormatArgument(args)...}));
    }
    void Out();  // shows the recorded text
    void Out(const wchar_t* text);

private:
    KyNote recorded_;
};

// Writes an entry in two steps: OutInfoBegin keeps the first part, and OutInfoEndNoFormat adds the second, as it is,
// and writes both.
class KyDebug {
public:
    template <class... Args>
    void OutInfoBegin(const wchar_t* format, const Args&... args) {
        begin_.Set(platform::format(format, {platform::FormatArgument(args)...}));
    }
    void OutInfoEndNoFormat(const wchar_t* text);
    // The source file's name without its folder.
    static CString ProcFilePath(const char* sourceFile);

private:
    KyNote begin_;
};

namespace Ky {
KyError& ErrObj();
KyDebug& BugObj();
}  // namespace Ky
