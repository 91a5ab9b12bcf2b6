#include "platform/fault.h"

#include <cxxabi.h>
#include <execinfo.h>
#include <fcntl.h>
#include <signal.h>
#include <sys/random.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <climits>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <span>
#include <typeinfo>
#include <utility>

#include "platform/file.h"

struct EXCEPTION_POINTERS {
    int signal = 0;
    const void* address = nullptr;
    std::exception_ptr exception;  // none while a hardware fault is only a signal
    bool isWritten = false;
};

namespace platform {
namespace {
constinit std::atomic<CrashHandler*> installed{nullptr};
constinit std::terminate_handler terminateBefore = nullptr;

// Both are read in signal handlers, where a thread's first use of an ordinary thread_local could allocate.
[[gnu::tls_model("initial-exec")]] constinit thread_local const class Guard* innermost = nullptr;
[[gnu::tls_model("initial-exec")]] constinit thread_local bool isEnding = false;  // this thread's last file is begun

class Guard {
public:
    explicit Guard(ExceptionFilter filter) : outer_(innermost), filter_(filter) { innermost = this; }
    Guard(const Guard&) = delete;
    Guard& operator=(const Guard&) = delete;
    ~Guard() { innermost = outer_; }

    LONG ask(EXCEPTION_POINTERS& exception) const {
        innermost = outer_;  // while the filter runs, its own faults go to the next guard outside
        const LONG answer = filter_(&exception);
        innermost = this;
        return answer;
    }

private:
    const Guard* const outer_;
    const ExceptionFilter filter_;
};

// The exception that a hardware fault becomes. The filter of the innermost guard has answered before, while the stack
// was still complete.
struct AnsweredFault : HardwareFault {
    AnsweredFault(const EXCEPTION_POINTERS& fault, const Guard* by, LONG a)
        : HardwareFault(fault.signal, fault.address), guard(by), answer(a), isWritten(fault.isWritten) {}
    const Guard* guard;
    LONG answer;
    bool isWritten;
};

// The exception that is being handled, or none.
EXCEPTION_POINTERS current() {
    EXCEPTION_POINTERS exception;
    exception.exception = std::current_exception();
    try {
        if (exception.exception) throw;
    } catch (const AnsweredFault& fault) {
        exception.isWritten = fault.isWritten;
    } catch (...) {
    }
    return exception;
}

struct Watched {
    int signal;
    struct sigaction before;
};
constinit Watched watched[] = {{SIGSEGV, {}}, {SIGBUS, {}}, {SIGFPE, {}}, {SIGILL, {}}, {SIGABRT, {}}};

// Hands the signal to the handler that was installed before ours. Without one, the process ends as if there were no
// guard.
void passOn(int signal, siginfo_t* info, void* context) {
    const auto isIt = [&](const Watched& entry) { return entry.signal == signal; };
    const struct sigaction& before = std::find_if(std::begin(watched), std::end(watched), isIt)->before;
    if (before.sa_flags & SA_SIGINFO) return before.sa_sigaction(signal, info, context);
    if (before.sa_handler != SIG_DFL && before.sa_handler != SIG_IGN) return before.sa_handler(signal);
    ::signal(signal, SIG_DFL);
    if (info->si_code <= 0) raise(signal);  // a fault comes again by itself, a signal that was sent does not
}

void onSignal(int signal, siginfo_t* info, void* context) {
    const bool isFault = signal != SIGABRT && info->si_code > 0;
    EXCEPTION_POINTERS exception{signal, isFault ? info->si_addr : nullptr, nullptr, false};
    if (const Guard* const guard = innermost; guard && isFault) {
        const LONG answer = guard->ask(exception);
        throw AnsweredFault(exception, guard, answer);
    }
    if (!std::exchange(isEnding, true)) CrashHandler::HandleException(&exception);
    passOn(signal, info, context);
}

void onTerminate() {
    if (!std::exchange(isEnding, true)) {
        EXCEPTION_POINTERS exception = current();
        CrashHandler::HandleException(&exception);
    }
    terminateBefore();
}

void watchSignals() {
    [[maybe_unused]] static const bool once = [] {
        struct sigaction ours {};
        ours.sa_sigaction = onSignal;
        ours.sa_flags = SA_SIGINFO | SA_NODEFER | SA_ONSTACK;
        for (Watched& entry : watched) sigaction(entry.signal, &ours, &entry.before);
        return true;
    }();
}

// Where a thread that has used up its stack handles the signal.
alignas(16) constinit char spareStack[64 * 1024]{};

void useSpareStack(bool on) {
    stack_t now;
    sigaltstack(nullptr, &now);
    const bool isOurs = now.ss_sp == spareStack, isNone = now.ss_flags & SS_DISABLE;
    const stack_t wanted{spareStack, on ? 0 : SS_DISABLE, sizeof spareStack};
    if (on ? isNone : isOurs) sigaltstack(&wanted, nullptr);
}

void uninstall() {
    useSpareStack(false);
    if (std::get_terminate() == onTerminate) std::set_terminate(terminateBefore);
}

// After the last static object, also when a host has left its handler installed.
[[gnu::destructor(101)]] void leaveProcess() {
    if (installed.exchange(nullptr)) uninstall();
    for (const Watched& entry : watched) {
        struct sigaction now {};
        sigaction(entry.signal, nullptr, &now);
        if (now.sa_sigaction == onSignal) sigaction(entry.signal, &entry.before, nullptr);
    }
}

// The type of a C++ exception, with its text where it has one.
std::string describe(const std::exception_ptr& exception) {
    if (!exception) return "none";
    std::string text;
    const std::type_info* type = nullptr;
    try {
        std::rethrow_exception(exception);
    } catch (const std::exception& e) {
        type = &typeid(e);
        text = std::string(": ") + e.what();
    } catch (...) {
        type = abi::__cxa_current_exception_type();
    }
    const std::unique_ptr<char, void (*)(void*)> name(
        type ? abi::__cxa_demangle(type->name(), nullptr, nullptr, nullptr) : nullptr, std::free);
    return (name ? name.get() : "unknown") + text;
}
}  // namespace

HardwareFault::HardwareFault(int signal, const void* address) {
    std::snprintf(text_, sizeof text_, "SIG%s at %p", sigabbrev_np(signal), address);
}

bool guarded(const std::function<void()>& body, ExceptionFilter filter) {
    watchSignals();
    const Guard guard(filter);
    const auto ask = [&] {
        EXCEPTION_POINTERS exception = current();
        return guard.ask(exception);
    };
    try {
        body();
        return true;
    } catch (const AnsweredFault& fault) {
        if (!(fault.guard == &guard ? fault.answer : ask())) throw;
    } catch (...) {
        if (!ask()) throw;
    }
    return false;
}

CrashHandler::CrashHandler(const CString& folder, const CrashEntry* entries, int count)
    : path_(to_native(folder) + "/KyBug") {
    for (const CrashEntry& entry : std::span(entries, static_cast<std::size_t>(count)))
        entries_ += ToUtf8(CString(entry.name) + L": " + entry.value + L"\n");
    CrashHandler* none = nullptr;
    const bool isFirst = installed.compare_exchange_strong(none, this);
    KY_ASSERT(isFirst);
    if (!isFirst) return;
    void* frame;
    backtrace(&frame, 1);  // the first call loads a library
    watchSignals();
    useSpareStack(true);
    terminateBefore = std::set_terminate(onTerminate);
}

CrashHandler::~CrashHandler() {
    CrashHandler* self = this;
    if (installed.compare_exchange_strong(self, nullptr)) uninstall();
}

LONG CrashHandler::HandleException(EXCEPTION_POINTERS* exception) {
    CrashHandler* const handler = installed;
    if (!handler || !exception || std::exchange(exception->isWritten, true)) return 0;
    if (exception->exception) {
        const std::lock_guard lock(handler->mutex_);
        if (exception->exception == handler->last_) return 0;
        handler->last_ = exception->exception;
    }
    handler->write(*exception);
    return 0;
}

// After a signal nothing here uses the heap; only C++ exceptions are described with its help.
void CrashHandler::write(const EXCEPTION_POINTERS& exception) const {
    std::uint32_t id[4] = {};
    [[maybe_unused]] const auto filled = getrandom(id, sizeof id, 0);
    char path[PATH_MAX];
    std::snprintf(path, sizeof path, "%s%08x-%04x-4%03x-%04x-%04x%08x.dmp", path_.c_str(), id[0], id[1] >> 16,
                  id[1] & 0xFFF, (id[2] >> 16 & 0x3FFF) | 0x8000, id[2] & 0xFFFF, id[3]);
    const int file = open(path, O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    dprintf(STDERR_FILENO, file < 0 ? "cannot write the crash file %s\n" : "crash file: %s\n", path);
    if (file < 0) return;

    using namespace std::chrono;
    const auto now = floor<seconds>(system_clock::now());
    const year_month_day day(floor<days>(now));
    const hh_mm_ss time(now - floor<days>(now));
    char program[PATH_MAX];
    const auto length = readlink("/proc/self/exe", program, sizeof program);
    dprintf(file, "%stime: %d-%02u-%02u %02d:%02d:%02d UTC\nprogram: %.*s, process %d, thread %d\n", entries_.c_str(),
            static_cast<int>(day.year()), static_cast<unsigned>(day.month()), static_cast<unsigned>(day.day()),
            static_cast<int>(time.hours().count()), static_cast<int>(time.minutes().count()),
            static_cast<int>(time.seconds().count()), static_cast<int>(std::max<ssize_t>(length, 0)), program, getpid(),
            gettid());
    if (exception.signal)
        dprintf(file, "signal: SIG%s at %p\n", sigabbrev_np(exception.signal), exception.address);
    else
        dprintf(file, "exception: %s\n", describe(exception.exception).c_str());
    dprintf(file, "stack:\n");
    void* frames[256];
    backtrace_symbols_fd(frames, backtrace(frames, std::size(frames)), file);
    close(file);
}
}  // namespace platform
