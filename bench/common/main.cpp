// Runs a benchmark program: with --table it prints its rows of the table that bench/run makes, else it does as Google
// Benchmark does.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <iostream>
#include <string_view>

#include "bench/common/Measure.h"

namespace {
using Run = benchmark::BenchmarkReporter::Run;

// The processor's time, since others may be at work on the machine.
double seconds(const Run& run) { return run.cpu_accumulated_time / static_cast<double>(run.iterations); }

// In the first unit that leaves less than a thousand.
std::string amount(double value, std::initializer_list<const char*> units) {
    auto unit = units.begin();
    for (; value >= 999.5 && unit + 1 != units.end(); ++unit) value /= 1000;
    char text[40];
    std::snprintf(text, sizeof text, "%.3g%s", value, *unit);
    return text;
}

// Empty unless it has failed. Version 1.8 of the benchmark library renamed the member.
template <class AnyRun>
const std::string& failureOf(const AnyRun& run) {
    if constexpr (requires { run.error_message; }) {
        return run.error_message;
    } else {
        return run.skip_message;
    }
}

struct Result {
    std::string text;
    double value = 0, answer = 0;
};
Result resultOf(const Run& run) {
    const auto counter = [&](const char* name) {
        const auto found = run.counters.find(name);
        return found == run.counters.end() ? 0 : found->second.value;
    };
    const double answer = counter(bench::kAnswer), time = seconds(run);
    if (!failureOf(run).empty()) return {failureOf(run)};
    if (const double bytes = counter(bench::kBytes)) return {amount(bytes, {" bytes", " kB", " MB"}), bytes, answer};
    if (const double rate = counter("items_per_second"))
        return {amount(rate, {"/s", " thousand/s", " million/s", " billion/s"}), rate, answer};
    return {amount(time * 1e9, {" ns", " µs", " ms", " s"}), time, answer};
}

// Nothing where one has failed, or the two have done different work. Pictures differ a little.
std::string ratio(const Result& here, const Result& other) {
    const bool isSameWork = std::abs(here.answer - other.answer) <= 0.2 * std::abs(other.answer);
    if (here.value == 0 || other.value == 0 || !isSameWork) return "";
    char text[40];
    std::snprintf(text, sizeof text, "%.2f", here.value / other.value);
    return text;
}

class Table : public benchmark::BenchmarkReporter {
public:
    bool ReportContext(const Context&) override { return true; }

    // All repetitions of one benchmark: the fastest counts.
    void ReportRuns(const std::vector<Run>& runs) override {
        if (runs[0].run_type != Run::RT_Iteration) return;
        const Run& run = *std::ranges::min_element(runs, {}, seconds);
        const std::string& name = run.run_name.function_name;
        const auto by = name.find(bench::kBy);
        const Result result = resultOf(run);
        if (by == std::string::npos) {
            rows_.push_back({name, result});
        } else if (!rows_.empty() && rows_.back().what == name.substr(0, by)) {
            if (!rows_.back().other.empty()) rows_.push_back({rows_.back().what, rows_.back().here});
            rows_.back().other = name.substr(by + std::string_view(bench::kBy).size()) + ": " + result.text;
            rows_.back().ratio = ratio(rows_.back().here, result);
        }
    }
    void Finalize() override {
        for (const Row& row : rows_)
            std::cout << "| " << padded(row.what, 54) << " | " << padded(row.here.text, 14) << " | "
                      << padded(row.other, 42) << " | " << padded(row.ratio, 5) << " |\n";
    }

private:
    struct Row {
        std::string what;
        Result here;
        std::string other = {}, ratio = {};
    };
    static std::string padded(const std::string& text, std::ptrdiff_t width) {
        const auto isCharacter = [](char c) { return (c & 0xC0) != 0x80; };  // not a later byte of one
        const auto missing = width - std::ranges::count_if(text, isCharacter);
        return text + std::string(static_cast<std::size_t>(std::max<std::ptrdiff_t>(missing, 0)), ' ');
    }

    std::vector<Row> rows_;
};
}  // namespace

int main(int argc, char** argv) {
    benchmark::SetDefaultTimeUnit(benchmark::kMicrosecond);
    bench::benchmarks();
    benchmark::Initialize(&argc, argv);
    if (argc == 2 && argv[1] == std::string_view("--table")) {
        Table table;
        benchmark::RunSpecifiedBenchmarks(&table);
    } else if (benchmark::ReportUnrecognizedArguments(argc, argv)) {
        return 1;
    } else {
        benchmark::RunSpecifiedBenchmarks();
    }
}
