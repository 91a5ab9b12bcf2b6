#include "platform/system.h"

#include <atomic>
#include <chrono>
#include <ctime>
#include <optional>

#include "platform/memory.h"
#include "platform/test.h"

namespace {
constinit std::atomic<std::int64_t> fixedTick{-1};
constinit std::optional<platform::LocalTime> fixedTime;
}  // namespace

void* GlobalAlloc(UINT flags, std::size_t n) {
    if (!platform::request(platform::Resource::globalMemory)) return nullptr;
    void* block = platform::memoryFrom(
        [=] { return flags & GMEM_ZEROINIT ? std::calloc(n ? n : 1, 1) : std::malloc(n ? n : 1); });
    if (!block) platform::release(platform::Resource::globalMemory);
    return block;
}

void* GlobalLock(void* handle) { return handle; }
void GlobalUnlock(void*) {}

void GlobalFree(void* handle) {
    if (!handle) return;
    std::free(handle);
    platform::release(platform::Resource::globalMemory);
}

DWORD GetTickCount() {
    using namespace std::chrono;
    if (const auto tick = fixedTick.load(std::memory_order_relaxed); tick >= 0) return static_cast<DWORD>(tick);
    return static_cast<DWORD>(duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
}

namespace platform {
LocalTime GetLocalTime() {
    if (fixedTime) return *fixedTime;
    const std::time_t now = std::time(nullptr);
    std::tm t{};
    localtime_r(&now, &t);
    return {t.tm_year + 1900, t.tm_mon + 1, t.tm_mday, t.tm_hour, t.tm_min, t.tm_sec};
}

bool InitExtensionModule(HINSTANCE) { return request(Resource::extensionModule); }
void TermExtensionModule() { release(Resource::extensionModule); }

namespace test {
void set_tick(DWORD tick) { fixedTick = tick; }
void set_local_time(const LocalTime& time) { fixedTime = time; }
}  // namespace test
}  // namespace platform
