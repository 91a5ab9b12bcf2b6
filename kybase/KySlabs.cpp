#include "kybase/KySlabs.h"

#include <sys/mman.h>

#include <cstdint>

#include "kybase/KyMem.h"

namespace {
constexpr std::size_t kHugePage = 2 << 20;
constexpr std::size_t kSlab = 16 * kHugePage;

char* firstPage(void* slab) {
    return reinterpret_cast<char*>((reinterpret_cast<std::uintptr_t>(slab) + kHugePage - 1) / kHugePage * kHugePage);
}
}  // namespace

KySlabs::~KySlabs() {
    for (void* slab : slabs_) MallocAlloc::deallocate(slab);
}

void KySlabs::clear() {
    inUse_ = 0;
    next_ = end_ = nullptr;
}

void KySlabs::nextSlab() {
    if (inUse_ == slabs_.size()) {
        slabs_.reserve(inUse_ + 1);  // may throw, and nothing is allocated yet that could be lost
        slabs_.push_back(MallocAlloc::allocate(kSlab + kHugePage));
        // Huge pages, since the system would take longer to hand out small ones than the records take to be filled. The
        // first 2 MB keep small pages, so that an index with few units uses little memory.
        const std::size_t small = inUse_ == 0 ? kHugePage : 0;
        madvise(firstPage(slabs_.back()) + small, kSlab - small, MADV_HUGEPAGE);
    }
    next_ = firstPage(slabs_[inUse_++]);
    end_ = next_ + kSlab;
}
