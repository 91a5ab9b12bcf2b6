// The pool beside malloc, on what a drawing asks of it: for each unit a record, a run and two arrays of coordinates.
#include <benchmark/benchmark.h>

#include <cstdint>
#include <cstring>
#include <random>
#include <vector>

#include "kybase/KyMem.h"

namespace {
struct Pool {
    static void* take(std::size_t n) { return MemPoolAlloc::allocate(n); }
    static void give(void* block, std::size_t n) { MemPoolAlloc::deallocate(block, n); }
};
struct Malloc {
    static void* take(std::size_t n) { return std::malloc(n); }
    static void give(void* block, std::size_t) { std::free(block); }
};

struct Piece {
    void* block;
    std::size_t size;
};

std::vector<std::size_t> sizes(int units) {
    std::vector<std::size_t> all;
    std::mt19937 random(1);
    for (int i = 0; i < units; ++i) {
        const std::size_t array = 4 * (2 + (random() % 4 ? random() % 6 : random() % 60));
        all.insert(all.end(), {24, 32, array, array});
    }
    return all;
}

// A drawing is built, read once in order and released.
template <class Allocator>
void Drawing(benchmark::State& state) {
    const std::vector<std::size_t> all = sizes(static_cast<int>(state.range(0)));
    std::vector<Piece> pieces(all.size());
    std::uint64_t sum = 0;
    for (auto _ : state) {
        for (std::size_t i = 0; i < all.size(); ++i) {
            pieces[i] = {Allocator::take(all[i]), all[i]};
            std::memset(pieces[i].block, 1, all[i]);
        }
        for (const Piece& piece : pieces) sum += *static_cast<const std::uint64_t*>(piece.block);
        for (const Piece& piece : pieces) Allocator::give(piece.block, piece.size);
    }
    benchmark::DoNotOptimize(sum);
    state.SetItemsProcessed(static_cast<std::int64_t>(state.iterations() * all.size()));
}

// One array that lives as long as a line is drawn, in each of the threads.
template <class Allocator>
void Short(benchmark::State& state) {
    std::size_t n = 8;
    for (auto _ : state) {
        n = n % 512 + 8;
        void* const block = Allocator::take(n);
        benchmark::DoNotOptimize(block);
        Allocator::give(block, n);
    }
}

BENCHMARK(Drawing<Pool>)->Arg(10'000)->Arg(1'000'000)->Unit(benchmark::kMillisecond);
BENCHMARK(Drawing<Malloc>)->Arg(10'000)->Arg(1'000'000)->Unit(benchmark::kMillisecond);
BENCHMARK(Short<Pool>)->Threads(1)->Threads(4);
BENCHMARK(Short<Malloc>)->Threads(1)->Threads(4);
}  // namespace
