// The two allocators behind the kernel's records: a pool that answers null, and one that never fails.
#pragma once
#include <cstddef>

// 8-aligned; 0 bytes is a valid size; any thread. Null when there is no memory; a wrong size on return is an assertion.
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
