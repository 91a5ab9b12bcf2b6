// How a benchmark program tells what it measures: its function `benchmarks` calls `measure` for what only this library
// does, and `compare` for what others can do too. `bench/run` makes one table of them all.
#pragma once
#include <benchmark/benchmark.h>

#include <string>

namespace bench {
using benchmark::State;

void benchmarks();  // each program has its own

// Stands in a benchmark's name between what is measured and who else does it.
inline constexpr const char* kBy = ", by ";

// `what` is said in plain words, since it is the table's first column. The second is the time of an iteration, or the
// rate where the run calls SetItemsProcessed.
template <class Run>
auto* measure(const std::string& what, Run run) {
    return benchmark::RegisterBenchmark(what.c_str(), run);
}

// Runs `work.operator()<Who>(state)` for the library's side and for each rival: classes with the same functions, where
// a rival's kName is its name in the table.
template <class Here, class... Rivals, class Work>
void compare(const std::string& what, Work work, int threads = 1) {
    const auto add = [&](const std::string& name, auto run) {
        auto* const benchmark = measure(name, run);
        if (threads > 1) benchmark->Threads(threads);
    };
    add(what, [work](State& state) { work.template operator()<Here>(state); });
    (add(what + kBy + Rivals::kName, [work](State& state) { work.template operator()<Rivals>(state); }), ...);
}
// What the work came to, shown beside its time. The table has no ratio where two answers differ by more than a fifth.
inline constexpr const char* kAnswer = "answer";
inline void answer(State& state, double value) { state.counters[kAnswer] = value; }
// A counter that the table shows in the time's place.
inline constexpr const char* kBytes = "bytes";

// What takes long to make: one of each type, kept to the program's end.
template <class T>
T& kept() {
    static T& object = *new T;
    return object;
}
}  // namespace bench
