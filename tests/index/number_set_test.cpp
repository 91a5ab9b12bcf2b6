/*
 * Drives a NumberSet and a std::set with the same random inserts and erases and compares them
 * after each of two ranges of numbers. The comparison is ordered, so each() must visit in
 * ascending order; takeEach() must visit the same way and leave the set empty but usable.
 */
#include "kykernel/index/NumberSet.h"

#include <gmock/gmock.h>

#include <random>
#include <set>

TEST(NumberSet, HasWhatWasPutInAndNotTakenOut) {
    constexpr std::size_t kEnd = 3'000'000;  // so that every level has several words
    std::mt19937 random(1);
    NumberSet set;
    std::set<std::size_t> expected;
    const auto numbers = [&] {
        std::vector<std::size_t> all;
        set.each([&](std::size_t number) { all.push_back(number); });
        return all;
    };
    set.makeRoom(kEnd);
    for (const std::size_t end : {std::size_t{100}, kEnd}) {
        for (int i = 0; i < 3000; ++i) {
            const std::size_t number = random() % end;
            if (i % 3)
                set.insert(number), expected.insert(number);
            else
                set.erase(number), expected.erase(number);
        }
        // Growing must keep the members. The second pass asks for room that is already there.
        set.makeRoom(2 * kEnd);
        EXPECT_THAT(numbers(), testing::ElementsAreArray(expected));
    }
    const std::vector<std::size_t> all = numbers();
    std::vector<std::size_t> taken;
    set.takeEach([&](std::size_t number) { taken.push_back(number); });
    EXPECT_EQ(taken, all);
    set.insert(7);
    EXPECT_THAT(numbers(), testing::ElementsAre(7)) << "it was empty";
}
