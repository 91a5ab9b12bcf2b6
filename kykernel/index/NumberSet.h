// A set of numbers that hands them on in ascending order. That takes time for those it has, not for those it could
// have.
#pragma once
#include <array>
#include <bit>
#include <cstdint>
#include <type_traits>
#include <vector>

class NumberSet {
public:
    void makeRoom(std::size_t end) {  // for the numbers below
        for (auto& level : levels_) {
            end = end / 64 + 1;
            if (level.size() < end) level.resize(end);
        }
    }
    void insert(std::size_t number) {
        for (auto& level : levels_) {
            std::uint64_t& word = level[number / 64];
            const bool wasEmpty = !word;
            word |= 1ull << number % 64;
            if (!wasEmpty) return;
            number /= 64;
        }
    }
    void erase(std::size_t number) {
        for (auto& level : levels_) {
            std::uint64_t& word = level[number / 64];
            word &= ~(1ull << number % 64);
            if (word) return;
            number /= 64;
        }
    }
    template <class Visit>
    void each(Visit visit) const {
        eachOf(levels_, visit);
    }
    // The same, and empties the set.
    template <class Visit>
    void takeEach(Visit visit) {
        eachOf(levels_, visit);
    }

private:
    template <class Levels, class Visit>
    static void eachOf(Levels& levels, Visit& visit) {
        for (std::size_t i = 0; i < levels.back().size(); ++i) eachIn<kLevels - 1>(levels, i, visit);
    }
    template <int level, class Levels, class Visit>
    static void eachIn(Levels& levels, std::size_t word, Visit& visit) {
        std::uint64_t left = levels[level][word];
        if constexpr (!std::is_const_v<Levels>) levels[level][word] = 0;
        for (; left; left &= left - 1) {
            const std::size_t number = word * 64 + static_cast<std::size_t>(std::countr_zero(left));
            if constexpr (level > 0)
                eachIn<level - 1>(levels, number, visit);
            else
                visit(number);
        }
    }

    // Of the first, each bit stands for a number; of the others, for a word below that isn't empty.
    static constexpr int kLevels = 3;
    std::array<std::vector<std::uint64_t>, kLevels> levels_;
};
