// A guard that lets hardware faults and C++ exceptions pass a filter, and the handler that writes crash files.
#pragma once
#include <exception>
#include <functional>
#include <string>
#include <vector>

#include "platform/text.h"

// The signal with its address and machine context, or the C++ exception. Opaque to callers.
struct EXCEPTION_POINTERS;

namespace platform {
using ExceptionFilter = LONG (*)(EXCEPTION_POINTERS*);

// Runs body. A hardware fault or a C++ exception first calls the filter of the innermost guard. Filter answers 0: the
// exception goes on to the caller unchanged and destructors run; 1: false. Without an exception: true.
// The faulting code needs -fnon-call-exceptions -fasynchronous-unwind-tables.
bool guarded(const std::function<void()>& body, ExceptionFilter filter);

// Name and value, each 64 wide characters with the terminator.
struct CrashEntry {
    wchar_t name[64];
    wchar_t value[64];
};

// From construction to destruction, each unhandled exception, fault or abort of the process writes one file
// "%s\KyBug%s.dmp" into the folder: the entries, the fault and the call stack.
class CrashHandler {
public:
    CrashHandler(const CString& folder, const CrashEntry* entries, int count);
    CrashHandler(const CrashHandler&) = delete;
    CrashHandler& operator=(const CrashHandler&) = delete;
    ~CrashHandler();
    // Writes a file through the installed handler; nothing without one.
    static LONG HandleException(EXCEPTION_POINTERS* exception);

private:
    CString folder_;
    std::vector<CrashEntry> entries_;
};
}  // namespace platform
