// A guard that lets hardware faults and C++ exceptions pass a filter, and the handler that writes crash files.
#pragma once
#include <exception>
#include <functional>
#include <mutex>
#include <string>

#include "platform/text.h"

// What a filter is asked about: a signal with its address, or a C++ exception. Opaque to callers.
struct EXCEPTION_POINTERS;

namespace platform {
using ExceptionFilter = LONG (*)(EXCEPTION_POINTERS*);

// Runs body. A hardware fault or a C++ exception first calls the filter of the innermost guard. Filter answers 0: the
// exception goes on to the caller unchanged and destructors run; 1: false. Without an exception: true.
// The faulting code needs -fnon-call-exceptions -fasynchronous-unwind-tables.
bool guarded(const std::function<void()>& body, ExceptionFilter filter);

// What a hardware fault under a guard goes on as.
class HardwareFault : public std::exception {
public:
    HardwareFault(int signal, const void* address);
    const char* what() const noexcept override { return text_; }

private:
    char text_[64];
};

// Name and value, each 64 wide characters with the terminator.
struct CrashEntry {
    wchar_t name[64];
    wchar_t value[64];
};

// From construction to destruction, each unhandled exception, fault or abort of the process writes one file
// "%s\KyBug%s.dmp" into the folder: the entries, the fault and the call stack. There is one handler at a time.
class CrashHandler {
public:
    CrashHandler(const CString& folder, const CrashEntry* entries, int count);
    CrashHandler(const CrashHandler&) = delete;
    CrashHandler& operator=(const CrashHandler&) = delete;
    ~CrashHandler();
    // Writes a file through the installed handler, unless this exception has one; nothing without a handler.
    static LONG HandleException(EXCEPTION_POINTERS* exception);

private:
    void write(const EXCEPTION_POINTERS& exception) const;

    // All that a file needs is ready before the fault: by then the heap may be locked or broken.
    std::string path_;
    std::string entries_;
    std::mutex mutex_;
    std::exception_ptr last_;  // kept, so that no other exception can take its address
};
}  // namespace platform
