// What a process can run out of, counted: tests let the next request fail and find what was never given back.
#pragma once
#include <atomic>

namespace platform {
enum class Resource {
    pool,
    globalMemory,
    bitmap,
    region,
    pen,
    brush,
    font,
    palette,
    window,
    windowClass,
    extensionModule
};

struct ResourceCount {
    std::atomic<long long> inUse{0};
    std::atomic<int> untilFailure{0};  // 0: none is due
};
extern ResourceCount resourceCounts[static_cast<int>(Resource::extensionModule) + 1];

// Whether this is the request that a test lets fail.
inline bool refused(Resource resource) {
    std::atomic<int>& left = resourceCounts[static_cast<int>(resource)].untilFailure;
    return left.load(std::memory_order_relaxed) > 0 && left.fetch_sub(1) == 1;
}

// n is a number of objects, or of bytes for memory.
void count(Resource resource, long long n = 1);
void release(Resource resource, long long n = 1);
// False: there is none left, so nothing is counted.
bool request(Resource resource, long long n = 1);
}  // namespace platform
