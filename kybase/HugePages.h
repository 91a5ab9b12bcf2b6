// An allocator for long arrays that are filled anew again and again. It asks for huge pages: the system hands out
// memory page by page as it is first written to, and with small pages that would take longer than the work on the
// array.
#pragma once
#include <sys/mman.h>

#include <cstdlib>
#include <new>

#include "platform/memory.h"

template <class T>
struct HugePages {  // for std::vector and its like
    using value_type = T;
    HugePages() = default;
    template <class U>
    HugePages(const HugePages<U>&) {}
    friend bool operator==(HugePages, HugePages) { return true; }

    T* allocate(std::size_t n) {
        constexpr std::size_t kHugePage = 2 << 20;
        const std::size_t size = n * sizeof(T);
        const bool isLong = size >= kHugePage;
        void* const memory = platform::memoryFrom([=] {
            return isLong ? std::aligned_alloc(kHugePage, (size + kHugePage - 1) / kHugePage * kHugePage)
                          : std::malloc(size);
        });
        if (!memory) throw std::bad_alloc();
        if (isLong) madvise(memory, size, MADV_HUGEPAGE);
        return static_cast<T*>(memory);
    }
    void deallocate(T* memory, std::size_t) { std::free(memory); }
};
