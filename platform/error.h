// The process's one log, assertions that report and let execution go on, and the exceptions thrown by pointer.
//
// Which way to the log to take: KY_ASSERT for what a caller did wrong, Ky::ErrObj() for what the user has to know,
// Ky::BugObj() for what failed and was passed over, KY_TRACE for steps worth knowing while debugging.
#pragma once
#include <string_view>

#include "platform/types.h"

namespace platform {
enum class LogKind { assertion, trace, debugger, debugEntry, userError };

// Behind all of them: keeps the text for those who look at the log and writes it to the standard error output. Traces
// and debugger lines are printed in debug and checked builds only.
void log(LogKind kind, std::wstring_view text);
void assertion(const char* file, int line, std::string_view text);
void trace(const char* file, int line, std::wstring_view text);
}  // namespace platform

#define KY_ASSERT_TEXT(condition, text) \
    ((condition) ? static_cast<void>(0) : ::platform::assertion(__FILE__, __LINE__, text))
#define KY_ASSERT(condition) KY_ASSERT_TEXT(condition, #condition)
#define KY_TRACE(text) ::platform::trace(__FILE__, __LINE__, text)

void OutputDebugStringW(const wchar_t* text);

// Thrown with `throw new X`; who catches it calls Delete().
class CException {
public:
    virtual ~CException() = default;
    void Delete() { delete this; }
};
class CFileException : public CException {};
class CResourceException : public CException {};

[[noreturn]] void AfxThrowResourceException();
