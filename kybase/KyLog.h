// The error object, which shows the user what failed, and the debug object, which notes it. Both write to the one log.
#pragma once
#include "platform/text.h"

class KyError {
public:
    template <class... Args>
    void Set1(const wchar_t* format, const Args&... args) {
        text_.Format(format, args...);
    }
    void Out();  // shows the recorded text
    void Out(const wchar_t* text);

private:
    CString text_;
};

// One entry is both texts joined; the second is not formatted.
class KyDebug {
public:
    template <class... Args>
    void OutInfoBegin(const wchar_t* format, const Args&... args) {
        text_.Format(format, args...);
    }
    void OutInfoEndNoFormat(const wchar_t* text);
    static CString ProcFilePath(const char* sourceFile);  // the file's name without its folder

private:
    CString text_;
};

namespace Ky {
KyError& ErrObj();
KyDebug& BugObj();
}  // namespace Ky
