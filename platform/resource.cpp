/*
 * Keeps an in-use counter and a failure countdown per kind of resource; a request passes the
 * countdown before it is counted, so a refused one needs no release.
 */
#include "platform/resource.h"

#include "platform/test.h"

namespace platform {
constinit ResourceCount resourceCounts[static_cast<int>(Resource::extensionModule) + 1];

namespace {
ResourceCount& of(Resource resource) { return resourceCounts[static_cast<int>(resource)]; }
}  // namespace

void count(Resource resource, long long n) { of(resource).inUse.fetch_add(n, std::memory_order_relaxed); }
void release(Resource resource, long long n) { of(resource).inUse.fetch_sub(n, std::memory_order_relaxed); }
bool request(Resource resource, long long n) {
    if (refused(resource)) return false;
    count(resource, n);
    return true;
}

namespace test {
// With nth = 3 two more requests pass and the third is refused, which leaves the countdown at 0.
void fail(Resource resource, int nth) { of(resource).untilFailure = nth; }
long long live(Resource resource) { return of(resource).inUse.load(); }
}  // namespace test
}  // namespace platform
