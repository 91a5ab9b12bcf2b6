#include "kybase/KyMem.h"

#include <sanitizer/asan_interface.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "platform/error.h"
#include "platform/memory.h"
#include "platform/resource.h"

using platform::Resource;

namespace {
void* systemMemory(std::size_t n) {
    return platform::memoryFrom([=] { return std::malloc(n); });
}

// Before each block stands its size. Under the sanitizer a gap follows, which nobody may touch.
#ifdef __SANITIZE_ADDRESS__
constexpr std::size_t kHead = 16;
#else
constexpr std::size_t kHead = 8;
#endif
}  // namespace

void* MemPoolAlloc::allocate(std::size_t n) {
    const auto bytes = static_cast<long long>(n);
    if (!platform::request(Resource::pool, bytes)) return nullptr;
    char* const head = static_cast<char*>(systemMemory(std::max(n, kHead + n)));  // the sum may begin anew at 0
    if (!head) return platform::release(Resource::pool, bytes), nullptr;
    new (head) std::size_t(n);
    ASAN_POISON_MEMORY_REGION(head + sizeof n, kHead - sizeof n);
    return head + kHead;
}

void MemPoolAlloc::deallocate(void* block, std::size_t n) {
    if (!block) return;
    // Volatile, since the compiler may leave out what is written right before the end.
    volatile std::size_t& size = *reinterpret_cast<std::size_t*>(static_cast<char*>(block) - kHead);
    const bool isTaken = size == n;
    KY_ASSERT_TEXT(isTaken, "the block has another size, or was given back already");
    if (!isTaken) return;
    size = ~std::size_t{0};
    std::free(const_cast<std::size_t*>(&size));
    platform::release(Resource::pool, static_cast<long long>(n));
}

void* MallocAlloc::allocate(std::size_t n) {
    if (void* block = systemMemory(n ? n : 1)) return block;
    std::fputs("KyKernel: out of memory\n", stderr);
    std::abort();
}
void MallocAlloc::deallocate(void* block) { std::free(block); }
