#include "kybase/KyMem.h"

#include <malloc.h>
#include <pthread.h>

#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <mutex>
#include <utility>

#include "platform/error.h"
#include "platform/memory.h"
#include "platform/resource.h"

using platform::Resource;

namespace {
void* systemMemory(std::size_t n) {
    return platform::memoryFrom([=] { return std::malloc(n); });
}
}  // namespace

#ifdef __SANITIZE_ADDRESS__
// Under the sanitizer every block comes from malloc, so that it sees each misuse.
void* MemPoolAlloc::allocate(std::size_t n) {
    if (!platform::request(Resource::pool, static_cast<long long>(n))) return nullptr;
    void* block = systemMemory(n);
    if (!block) platform::release(Resource::pool, static_cast<long long>(n));
    return block;
}

void MemPoolAlloc::deallocate(void* block, std::size_t n) {
    const bool sameSize = !block || malloc_usable_size(block) == (n ? n : 1);
    KY_ASSERT(sameSize);
    if (!block || !sameSize) return;
    std::free(block);
    platform::release(Resource::pool, static_cast<long long>(n));
}
#else
namespace {
// The head of each block. `next` links free blocks only: in a block that is taken, the memory of its holder begins
// there.
struct Block {
    union {
        std::size_t size;  // the size that was asked for; kFree while the block is in the pool
        Block* nextBatch;  // of the first block of a batch in the store
    };
    Block* next;
};
constexpr std::size_t kHeader = offsetof(Block, next);
constexpr std::size_t kFree = ~std::size_t{0};
constexpr int kBatch = 64;              // blocks that go to the store and back together
constexpr std::size_t kLargest = 1024;  // larger blocks come from malloc
constexpr std::size_t kKinds = kLargest / 8 + 1;
std::size_t kindOf(std::size_t n) { return (n + 7) / 8; }

// The free blocks of one size that a thread keeps. Whole batches go on to the store, so that memory which one thread
// takes and another gives back does not pile up.
struct Shelf {
    Block* open;
    Block* full;  // a whole batch or none
    int inOpen;
};

// One thread's part of the pool, used without a lock. A thread that begins takes over that of one that has ended.
struct Part {
    Shelf shelves[kKinds];
    std::atomic<long long> inUse;  // bytes taken less bytes given back by this thread; only the sum has a meaning
    Part* next;
    Part* nextIdle;

    void count(long long n) { inUse.store(inUse.load(std::memory_order_relaxed) + n, std::memory_order_relaxed); }
};

// What all threads share. Constant-initialised and never destroyed: blocks come and go until the library is gone.
struct Store {
    std::mutex mutex;
    Block* batches[kKinds];
    Part* parts;
    Part* idle;
    bool hasKey;
    pthread_key_t key;  // tells that a thread ends
};
constinit Store store{};
[[gnu::tls_model("initial-exec")]] constinit thread_local Part* part = nullptr;  // read with every call

void leave(void* ended) {
    const std::lock_guard lock(store.mutex);
    part = static_cast<Part*>(ended);
    part->nextIdle = std::exchange(store.idle, part);
    part = nullptr;
}

long long bytesInUse() {
    const std::lock_guard lock(store.mutex);
    long long sum = 0;
    for (const Part* p = store.parts; p; p = p->next) sum += p->inUse.load(std::memory_order_relaxed);
    return sum;
}

// Gives the thread its part; false when memory is short.
bool join() {
    const std::lock_guard lock(store.mutex);
    if (!store.hasKey) {
        store.hasKey = pthread_key_create(&store.key, leave) == 0;
        platform::countBy(Resource::pool, bytesInUse);
    }
    if (store.idle) {
        part = std::exchange(store.idle, store.idle->nextIdle);
    } else if (void* memory = std::calloc(1, sizeof(Part))) {
        part = new (memory) Part{};
        part->next = std::exchange(store.parts, part);
    }
    if (part && store.hasKey) pthread_setspecific(store.key, part);
    return part;
}

// Runs at the unload, after the last static object is gone: a thread that ends later must not call `leave`, which is no
// longer there.
[[gnu::destructor(101)]] void forgetThreads() {
    if (std::exchange(store.hasKey, false)) pthread_key_delete(store.key);
}

Block* newBatch(std::size_t kind) {
    const std::size_t stride = kHeader + 8 * std::max<std::size_t>(kind, 1);
    char* const memory = static_cast<char*>(systemMemory(kBatch * stride));
    if (!memory) return nullptr;
    Block* first = nullptr;
    for (int i = kBatch - 1; i >= 0; --i) {
        Block* const block = new (memory + i * stride) Block;
        block->size = kFree;
        block->next = std::exchange(first, block);
    }
    return first;
}

// Gives an empty shelf a batch: the full one that the thread has put aside, one from the store, or new memory.
void fill(Shelf& shelf, std::size_t kind) {
    shelf.open = std::exchange(shelf.full, nullptr);
    if (!shelf.open) {
        const std::lock_guard lock(store.mutex);
        if (Block* const batch = store.batches[kind]) {
            store.batches[kind] = std::exchange(batch->nextBatch, nullptr);
            batch->size = kFree;
            shelf.open = batch;
        }
    }
    if (!shelf.open) shelf.open = newBatch(kind);
    shelf.inOpen = shelf.open ? kBatch : 0;
}

// Makes room when the open batch is full: it is put aside, and the one that lay there goes to the store.
void startBatch(Shelf& shelf, std::size_t kind) {
    if (shelf.full) {
        const std::lock_guard lock(store.mutex);
        shelf.full->nextBatch = std::exchange(store.batches[kind], shelf.full);
    }
    shelf.full = std::exchange(shelf.open, nullptr);
    shelf.inOpen = 0;
}

void* handOut(Part& mine, Block* block, std::size_t n) {
    block->size = n;
    mine.count(static_cast<long long>(n));
    return &block->next;
}

void* take(Part& mine, Shelf& shelf, std::size_t n) {
    Block* const block = shelf.open;
    shelf.open = block->next;
    --shelf.inOpen;
    return handOut(mine, block, n);
}

void put(Shelf& shelf, Block* block) {
    block->size = kFree;
    block->next = std::exchange(shelf.open, block);
    ++shelf.inOpen;
}

// The rare cases stand in functions of their own, so that the common one stays a few instructions.
[[gnu::noinline]] void* allocateSlowly(std::size_t n) {
    if (!part && !join()) return nullptr;
    if (n > kLargest) {
        void* const memory = n < kFree - kHeader ? systemMemory(kHeader + n) : nullptr;
        return memory ? handOut(*part, new (memory) Block, n) : nullptr;
    }
    Shelf& shelf = part->shelves[kindOf(n)];
    if (!shelf.open) fill(shelf, kindOf(n));
    return shelf.open ? take(*part, shelf, n) : nullptr;
}

[[gnu::noinline]] void deallocateSlowly(Block* block, std::size_t n) {
    KY_ASSERT_TEXT(block->size == n, "the block has another size, or is in the pool already");
    if (block->size != n || (!part && !join())) return;
    part->count(-static_cast<long long>(n));
    if (n > kLargest) return std::free(block);
    Shelf& shelf = part->shelves[kindOf(n)];
    if (shelf.inOpen == kBatch) startBatch(shelf, kindOf(n));
    put(shelf, block);
}
}  // namespace

void* MemPoolAlloc::allocate(std::size_t n) {
    if (platform::refused(Resource::pool)) return nullptr;
    Part* const mine = part;
    if (mine && n <= kLargest)
        if (Shelf& shelf = mine->shelves[kindOf(n)]; shelf.open) return take(*mine, shelf, n);
    return allocateSlowly(n);
}

void MemPoolAlloc::deallocate(void* memory, std::size_t n) {
    if (!memory) return;
    Block* const block = reinterpret_cast<Block*>(static_cast<char*>(memory) - kHeader);
    Part* const mine = part;
    if (mine && n <= kLargest && block->size == n)
        if (Shelf& shelf = mine->shelves[kindOf(n)]; shelf.inOpen < kBatch) {
            mine->count(-static_cast<long long>(n));
            return put(shelf, block);
        }
    deallocateSlowly(block, n);
}
#endif

void* MallocAlloc::allocate(std::size_t n) {
    if (void* block = systemMemory(n ? n : 1)) return block;
    std::fputs("KyKernel: out of memory\n", stderr);
    std::abort();
}
void MallocAlloc::deallocate(void* block) { std::free(block); }
