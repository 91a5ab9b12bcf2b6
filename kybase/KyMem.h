// The two allocators behind the kernel's records: one that answers null, and one that never fails.
#pragma once
#include <cstddef>

// Any thread may take a block, and any other give it back. Blocks are aligned to 8 bytes and may have a size of 0. The
// answer is null when there is no memory. A block that comes back with another size than it was taken with is reported
// as an assertion and stays taken.
class MemPoolAlloc {
public:
    static void* allocate(std::size_t n);
    static void deallocate(void* block, std::size_t n);
};

// Never null: ends the process with a message when memory is gone.
class MallocAlloc {
public:
    static void* allocate(std::size_t n);
    static void deallocate(void* block);
};
