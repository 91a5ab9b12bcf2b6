#include "platform/resource.h"

#include <atomic>

#include "platform/test.h"

namespace platform {
namespace {
struct Count {
    std::atomic<long long> inUse{0};
    std::atomic<int> untilFailure{0};  // 0: none is due
};
constinit Count counts[static_cast<int>(Resource::extensionModule) + 1];
Count& of(Resource resource) { return counts[static_cast<int>(resource)]; }
}  // namespace

bool request(Resource resource, long long n) {
    Count& count = of(resource);
    if (count.untilFailure.load(std::memory_order_relaxed) > 0 && count.untilFailure.fetch_sub(1) == 1) return false;
    count.inUse.fetch_add(n, std::memory_order_relaxed);
    return true;
}

void release(Resource resource, long long n) { of(resource).inUse.fetch_sub(n, std::memory_order_relaxed); }

namespace test {
void fail(Resource resource, int nth) { of(resource).untilFailure = nth; }
long long live(Resource resource) { return of(resource).inUse; }
}  // namespace test
}  // namespace platform
