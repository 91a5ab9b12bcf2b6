/*
 * Keeps one log for the whole process and prints its entries to the standard error output.
 * Assertions and traces get their file and line in front and then pass through log(), which prints
 * first, then stores, and drops the oldest entry when the log is full. One mutex guards both the
 * entries and the list of expected assertions. The test functions read the log back, empty it, and
 * name in advance the assertions that are to be kept without being printed.
 */
#include "platform/error.h"

#include <algorithm>
#include <cstdio>
#include <deque>
#include <mutex>
#include <new>
#include <string>
#include <vector>

#include "platform/file.h"
#include "platform/test.h"

namespace platform {
namespace {
struct Entry {
    LogKind kind;
    std::wstring text;
};
// Never destroyed: what runs at unload still reports here.
struct Log {
    static constexpr std::size_t kKept = 10000;  // so that the log of a host that runs for weeks stays small
    std::mutex mutex;
    std::deque<Entry> entries;
    std::vector<std::wstring> expected;  // parts of assertions that aren't printed
};
Log& theLog() {
    static Log& log = *new Log;
    return log;
}

#ifdef KYKERNEL_PRINTS_TRACES
constexpr bool kPrintsTraces = true;
#else
constexpr bool kPrintsTraces = false;
#endif

const char* name(LogKind kind) {
    // In the order of LogKind, whose value is the index.
    static constexpr const char* kNames[] = {"assertion", "trace", "debugger", "debug entry", "error"};
    return kNames[static_cast<int>(kind)];
}

bool isExpected(LogKind kind, std::wstring_view text) {
    Log& log = theLog();
    // Takes the lock itself, and the mutex isn't recursive: log() must call this before it locks.
    const std::lock_guard lock(log.mutex);
    return kind == LogKind::assertion &&
           std::ranges::any_of(log.expected, [&](const std::wstring& part) { return text.find(part) != text.npos; });
}

void logAt(const char* file, int line, LogKind kind, const CString& text) {
    log(kind, (format(L"%s(%d): ", {FileName(FromUtf8(file)), line}) + text).view());
}
}  // namespace

void log(LogKind kind, std::wstring_view text) {
    const bool isForDebugging = kind == LogKind::trace || kind == LogKind::debugger;
    if ((kPrintsTraces || !isForDebugging) && !isExpected(kind, text)) {
        const std::string line = ToUtf8(CString(text));
        std::fprintf(stderr, "%s: %s%s", name(kind), line.c_str(), line.ends_with('\n') ? "" : "\n");
    }
    Log& log = theLog();
    const std::lock_guard lock(log.mutex);
    if (log.entries.size() == Log::kKept) log.entries.pop_front();
    log.entries.push_back({kind, std::wstring(text)});
}

// When memory is short, the assertion is printed but not kept: this must not throw, since assertions are also reported
// in destructors.
void assertion(const char* file, int line, std::string_view text) {
    try {
        logAt(file, line, LogKind::assertion, FromUtf8(std::string(text).c_str()));
    } catch (const std::bad_alloc&) {
        // The length is passed along because a string_view need not end with a null.
        std::fprintf(stderr, "assertion: %s(%d): %.*s\n", file, line, static_cast<int>(text.size()), text.data());
    }
}

void trace(const char* file, int line, std::wstring_view text) { logAt(file, line, LogKind::trace, CString(text)); }

namespace test {
std::vector<std::wstring> entries(LogKind kind) {
    Log& log = theLog();
    const std::lock_guard lock(log.mutex);
    // Copies the texts, oldest first, so the caller needs no lock to read them.
    std::vector<std::wstring> texts;
    for (const Entry& entry : log.entries)
        if (entry.kind == kind) texts.push_back(entry.text);
    return texts;
}

void expect(std::initializer_list<std::wstring_view> assertions) {
    Log& log = theLog();
    const std::lock_guard lock(log.mutex);
    // Replaces the former list, so an empty one makes all assertions print again. An empty part
    // would match every assertion.
    log.expected.assign(assertions.begin(), assertions.end());
}

void clear_log() {
    Log& log = theLog();
    const std::lock_guard lock(log.mutex);
    log.entries.clear();
}
}  // namespace test
}  // namespace platform

void OutputDebugStringW(const wchar_t* text) { platform::log(platform::LogKind::debugger, text ? text : L""); }

void AfxThrowResourceException() { throw new CResourceException; }
