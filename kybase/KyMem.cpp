#include "kybase/KyMem.h"

#include <cstdio>
#include <cstdlib>

void* MemPoolAlloc::allocate(std::size_t n) { return std::malloc(n); }
void MemPoolAlloc::deallocate(void* block, std::size_t) { std::free(block); }

void* MallocAlloc::allocate(std::size_t n) {
    if (void* block = std::malloc(n ? n : 1)) return block;
    std::fputs("KyKernel: out of memory\n", stderr);
    std::abort();
}
void MallocAlloc::deallocate(void* block) { std::free(block); }
