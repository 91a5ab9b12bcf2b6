// The pool beside malloc, on what a drawing asks of it: for each unit a record, a run and two arrays of coordinates.
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <random>
#include <vector>

#include "bench/common/Measure.h"
#include "kybase/KyMem.h"

namespace {
using namespace bench;

// Both allocators offer the same two static functions, so drawings and shortLived can take either
// as a template argument. The pool wants the size back with the block; Malloc ignores it.
struct Here {
    static void* take(std::size_t n) { return MemPoolAlloc::allocate(n); }
    static void give(void* block, std::size_t n) { MemPoolAlloc::deallocate(block, n); }
};
struct Malloc {
    static constexpr const char* kName = "malloc";
    static void* take(std::size_t n) { return std::malloc(n); }
    static void give(void* block, std::size_t) { std::free(block); }
};

// The size comes first so that {size} fills it alone and leaves the block null until one is taken.
struct Piece {
    std::size_t size;
    void* block = nullptr;
};
std::vector<Piece> drawing(int units) {
    std::vector<Piece> all;
    std::mt19937 random(1);
    for (int i = 0; i < units; ++i) {
        // Three times in four the array has 2 to 7 elements of four bytes (8 to 28 bytes),
        // otherwise 2 to 61 (8 to 244). No block is thus smaller than the eight bytes that
        // drawings reads from it. The fixed seed gives both allocators the same sizes.
        const std::size_t array = 4 * (2 + (random() % 4 ? random() % 6 : random() % 60));
        for (const std::size_t size : {std::size_t(24), std::size_t(32), array, array}) all.push_back({size});
    }
    return all;
}

// Built, read once in order and released.
template <class Allocator>
void drawings(State& state, int units) {
    std::vector<Piece> pieces = drawing(units);
    std::uint64_t sum = 0;
    for (auto _ : state) {
        // Starting again from zero in each pass keeps the answer independent of the number of
        // passes. The sum wraps around 64 bits, in the same way for both allocators.
        sum = 0;
        for (Piece& piece : pieces) {
            piece.block = Allocator::take(piece.size);
            std::memset(piece.block, 1, piece.size);
        }
        for (const Piece& piece : pieces) sum += *static_cast<const std::uint64_t*>(piece.block);
        for (const Piece& piece : pieces) Allocator::give(piece.block, piece.size);
    }
    answer(state, static_cast<double>(sum));
}

// Arrays that live as long as a line is drawn.
template <class Allocator>
void shortLived(State& state) {
    for (auto _ : state)
        for (std::size_t n = 8; n <= 8000; n += 8) {
            // The sizes run through the multiples of 8 from 8 to 512: n = 8 gives 16, 504 gives
            // 512 and 512 gives 8. The release must repeat the same expression.
            void* block = Allocator::take(n % 512 + 8);
            benchmark::DoNotOptimize(block);
            Allocator::give(block, n % 512 + 8);
        }
}
}  // namespace

void bench::benchmarks() {
    compare<Here, Malloc>("Memory blocks of 10,000 units taken and released",
                          []<class Allocator>(State& state) { drawings<Allocator>(state, 10'000); });
    compare<Here, Malloc>("Memory blocks of a million units taken and released",
                          []<class Allocator>(State& state) { drawings<Allocator>(state, 1'000'000); });
    compare<Here, Malloc>("1,000 arrays taken and released one by one",
                          []<class Allocator>(State& state) { shortLived<Allocator>(state); });
    compare<Here, Malloc>(
        "1,000 arrays taken and released in four threads",
        []<class Allocator>(State& state) { shortLived<Allocator>(state); }, 4);
}
