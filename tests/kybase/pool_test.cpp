/*
 * Exercises the pool allocator from one and from several threads, and MallocAlloc at its limits.
 * Most pool tests get blocks through take(), which fills them with a byte derived from their size,
 * and return them through give(), which checks that byte first, so memory handed out twice shows
 * up as a changed pattern. Byte counts, forced failures and log entries come from the platform's
 * test hooks.
 */
#include <gtest/gtest.h>
#include <malloc.h>

#include <cstring>
#include <mutex>
#include <random>
#include <thread>
#include <vector>

#include "kybase/KyMem.h"
#include "platform/test.h"

using platform::LogKind, platform::Resource;
namespace test = platform::test;

namespace {
struct Piece {
    unsigned char* block;
    std::size_t size;
};

Piece take(std::size_t n) {
    auto* block = static_cast<unsigned char*>(MemPoolAlloc::allocate(n));
    EXPECT_TRUE(block);
    EXPECT_EQ(reinterpret_cast<std::uintptr_t>(block) % 8, 0u);
    // The pattern depends on the size: 300 bytes are filled with 49, 100 bytes with 100. Blocks
    // that overlap therefore spoil each other unless their sizes agree modulo 251.
    std::memset(block, static_cast<int>(n % 251), n);
    return {block, n};
}

// Finds a block that another one overlaps.
void give(const Piece& piece) {
    for (std::size_t i = 0; i < piece.size; ++i) ASSERT_EQ(piece.block[i], piece.size % 251) << piece.size;
    MemPoolAlloc::deallocate(piece.block, piece.size);
}
}  // namespace

TEST(Pool, ServesEveryThread) {
    std::vector<Piece> shared;
    std::mutex mutex;
    const auto work = [&](unsigned seed) {
        std::mt19937 random(seed);
        for (int i = 0; i < 20000; ++i) {
            const Piece mine = take(i % 100 ? random() % 300 : random() % 3000);
            // The lock comes after take(), so threads allocate at the same time, also while
            // another one gives a block back.
            const std::lock_guard lock(mutex);
            shared.push_back(mine);
            std::swap(shared.back(), shared[random() % shared.size()]);
            if (random() % 2) give(shared.back()), shared.pop_back();
        }
    };
    for (unsigned round = 0; round < 3; ++round) {  // later threads give back what earlier ones took
        std::vector<std::thread> threads;
        for (unsigned seed = 0; seed < 4; ++seed) threads.emplace_back(work, round * 4 + seed);
        for (std::thread& thread : threads) thread.join();
    }
    long long bytes = 0;
    for (const Piece& piece : shared) bytes += static_cast<long long>(piece.size);
    // The count is in requested bytes, without rounding, and must hold although threads that
    // allocated have ended.
    EXPECT_EQ(test::live(Resource::pool), bytes);
    for (const Piece& piece : shared) give(piece);
    EXPECT_EQ(test::live(Resource::pool), 0);
}

TEST(Pool, ReusesWhatAnotherThreadGivesBack) {
    const auto held = mallinfo2().uordblks;
    for (int round = 0; round < 200; ++round) {
        std::vector<Piece> pieces;
        for (int i = 0; i < 1000; ++i) pieces.push_back(take(100));
        std::thread([&] {
            for (const Piece& piece : pieces) give(piece);
        }).join();
    }
    // The rounds take 200 * 1000 * 100 = 20,000,000 bytes together, but the heap may grow by less
    // than 1,048,576. Blocks given back by a thread that has ended must therefore serve the next
    // round.
    EXPECT_LT(mallinfo2().uordblks, held + (1 << 20));
}

TEST(Pool, AnswersNullWhenThereIsNone) {
    // Rounding this size up to a multiple of 8 would wrap around to 0 and make the request look
    // tiny.
    EXPECT_FALSE(MemPoolAlloc::allocate(~std::size_t{0}));
    EXPECT_FALSE(MemPoolAlloc::allocate(std::size_t{1} << 62));
    // The second request from here fails: take(0) still gets a block, allocate(8) gets null, and
    // the next take(8) works again.
    test::fail(Resource::pool, 2);
    give(take(0));
    EXPECT_FALSE(MemPoolAlloc::allocate(8));
    give(take(8));
    MemPoolAlloc::deallocate(nullptr, 8);
}

TEST(Pool, AWrongSizeIsReportedAndTheBlockStays) {
    test::expect({L"KyMem.cpp"});
    for (const std::size_t size : {16, 2000}) {
        test::clear_log();
        const Piece piece = take(size);
        // For 16 these are 15, 17 and 5000. Even 15 must be noticed, although it would round up to
        // the same 8-byte step.
        for (const std::size_t wrong : {size - 1, size + 1, std::size_t{5000}})
            MemPoolAlloc::deallocate(piece.block, wrong);
        EXPECT_EQ(test::entries(LogKind::assertion).size(), 3u);
        give(piece);
        EXPECT_EQ(test::entries(LogKind::assertion).size(), 3u);
    }
}

TEST(PoolDeathTest, GivingBackTwiceHandsNothingOutTwice) {
    test::expect({L"was given back already"});
    for (const std::size_t size : {40, 2000}) {
        const Piece piece = take(size);
        give(piece);
#ifdef __SANITIZE_ADDRESS__
        // The death test runs the statement in a child process, so the pool of this process stays
        // as it was.
        EXPECT_DEATH(MemPoolAlloc::deallocate(piece.block, size), "AddressSanitizer");
#else
        test::clear_log();
        MemPoolAlloc::deallocate(piece.block, size);
        EXPECT_EQ(test::entries(LogKind::assertion).size(), 1u);
        // Both blocks are in use at once. Had the second return been accepted, the same block
        // could be handed out for both.
        EXPECT_NE(MemPoolAlloc::allocate(size), MemPoolAlloc::allocate(size));
#endif
    }
}

#ifdef __SANITIZE_ADDRESS__
TEST(PoolDeathTest, NobodyTouchesWhatLiesBesideABlock) {
    const Piece piece = take(40);
    for (const int beside : {-1, 40})
        EXPECT_DEATH(static_cast<volatile unsigned char*>(piece.block)[beside] = 0, "AddressSanitizer");
    give(piece);
}
#endif

TEST(MallocAllocDeathTest, EndsTheProcessWhenMemoryIsGone) {
    MallocAlloc::deallocate(MallocAlloc::allocate(0));
    EXPECT_DEATH(MallocAlloc::allocate(std::size_t{1} << 62), "out of memory");
}
