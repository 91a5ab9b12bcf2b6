/*
 * Measures, from the outside, how much memory freed pixel blocks hold on to and when they let go
 * of it. The heap's own counters tell what stays in use after blocks of various sizes are made and
 * dropped, the process's resident size tells whether a picture's pages return to the system, and a
 * limit on the address space forces other allocations to live off what the kept blocks give up.
 * Malloc's settings and the limit belong to the whole process, so the tests take their own
 * starting figures and lift the limit again.
 */
#include "platform/pixel_block.h"

#include <gtest/gtest.h>
#include <malloc.h>
#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <fstream>
#include <functional>
#include <vector>

#include "kybase/HugePages.h"
#include "kybase/KyMem.h"
#include "platform/picture_file.h"
#include "platform/smooth_area.h"
#include "platform/system.h"

namespace {
using platform::newPixels;

constexpr std::size_t kMillion = 1 << 20;

// Of the process, in bytes.
struct Size {
    std::size_t reserved, resident;
};
// The first two numbers in statm are counts of pages, so both are multiplied by the page size to
// get bytes.
Size size() {
    Size pages;
    std::ifstream("/proc/self/statm") >> pages.reserved >> pages.resident;
    const auto page = static_cast<std::size_t>(getpagesize());
    return {pages.reserved * page, pages.resident * page};
}

class PixelBlock : public testing::Test {
protected:
    void SetUp() override {
        // A heap that isn't glibc's own leaves the arena at 0, and then the figures below would
        // mean nothing.
        if (mallinfo2().arena == 0) GTEST_SKIP() << "a sanitizer's heap keeps what is freed";
    }
};

TEST_F(PixelBlock, IsKeptWhileItsSizeIsInUse) {
    // Adds what is in use within the heap to what malloc has mapped separately, since a block's
    // size decides where it lies. The result is in millions of pixels, like the numbers in the
    // table.
    const auto inUse = [] {
        const auto memory = mallinfo2();
        return double(memory.uordblks + memory.hblkhd) / sizeof(DWORD) / kMillion;
    };
    const double before = inUse();
    // The result is dropped at once, so what still counts as in use afterwards is what is kept for
    // the next request.
    newPixels(4 * kMillion);  // a view's
    // The steps build on each other. The first leaves the view's 4 million and 20 blocks of half a
    // million, 14 in all; the second leaves six blocks of 4 million; the plot changes nothing; and
    // a hundred paints in one size push out all but their own million.
    const struct {
        const char* what;
        int count;
        std::size_t size, growth;
        double kept;  // millions of pixels
    } steps[] = {
        {"a sheet's viewports", 20, kMillion / 2, 1, 4 + 10},
        {"sizes of a window that is dragged", 50, 4 * kMillion, 1, 24},
        {"a plot larger than any screen", 1, 140 * kMillion, 0, 24},
        {"paints in one size", 100, kMillion, 0, 1},
    };
    for (const auto& step : steps) {
        // A growth of 1 makes each request a size of its own, so that no block can simply be used
        // again.
        for (int i = 0; i < step.count; ++i) newPixels(step.size + i * step.growth);
        EXPECT_NEAR(inUse() - before, step.kept, 0.1) << step.what;
    }
}

TEST_F(PixelBlock, OfAPictureGoesBackToTheSystemFromWithinTheHeap) {
    mallopt(M_MMAP_THRESHOLD, 32 * kMillion);  // the heap serves large blocks, too, once such have been freed
    const std::size_t before = size().resident;
    std::vector<platform::Pixels> pictures;
    for (int i = 0; i < 20; ++i) {
        pictures.push_back(platform::newPixels(1000, 1000));
        const platform::Surface surface = platform::surfaceOf(pictures.back());
        // Writing to the pixels makes their pages resident; untouched memory wouldn't show in the
        // figures. Twenty pictures of 1000 by 1000 pixels take 80,000,000 bytes, about 76 of the
        // millions used here, hence the bound of 70.
        std::fill(surface.top, surface.row(surface.height), 0xFFFFFF);
    }
    // Lies behind the pictures in the heap, so that malloc can't return them just by cutting off
    // the heap's end.
    const std::vector<char> behind(100'000);
    EXPECT_GT(size().resident, before + 70 * kMillion);
    pictures.clear();
    EXPECT_LT(size().resident, before + kMillion);
}

TEST_F(PixelBlock, GivesWayWhenTheSystemRefusesMemory) {
    mallopt(M_MMAP_THRESHOLD, kMillion);  // what is freed goes back to the system, not into the heap in pieces
    constexpr std::size_t kBytes = 48 * kMillion;
    const struct {
        const char* what;
        std::function<bool()> isGiven;
    } cases[] = {
        {"a larger picture", [] { return newPixels(kBytes / sizeof(DWORD)) != nullptr; }},
        {"an image", [] { return platform::newPixels(kBytes / sizeof(DWORD) / 1000, 1000) != nullptr; }},
        {"a drawing's records", [] { return MallocAlloc::deallocate(MallocAlloc::allocate(kBytes)), true; }},
        {"the points of a unit",
         [] {
             void* const points = MemPoolAlloc::allocate(kBytes);
             MemPoolAlloc::deallocate(points, kBytes);
             return points != nullptr;
         }},
        {"small records",
         [] {
             constexpr std::size_t kSmall = 1000;
             // 48 * 2^20 bytes make 50,331 records of 1000 bytes. Their addresses are in static
             // storage and need no heap.
             static std::array<void*, kBytes / kSmall> records;  // not made with new, which would free the pictures
             for (void*& record : records) record = MemPoolAlloc::allocate(kSmall);
             const bool areGiven = std::ranges::count(records, nullptr) == 0;
             for (void* const record : records) MemPoolAlloc::deallocate(record, kSmall);
             return areGiven;
         }},
        {"what the host makes with new",
         [] { return std::unique_ptr<char[]>(new (std::nothrow) char[kBytes]) != nullptr; }},
        {"what the host asks for in the system's way",
         [] {
             void* const block = GlobalAlloc(GMEM_ZEROINIT, kBytes);
             GlobalFree(block);
             return block != nullptr;
         }},
        {"a smoothed area", [] { return platform::Zeros<char>().enlarge(kBytes), true; }},
        {"the order of what is drawn", [] { return std::vector<char, HugePages<char>>(kBytes).size() == kBytes; }},
    };
    for (const auto& [what, isGiven] : cases) {
        // Six sizes that differ by one pixel are kept side by side, 6 * 16 = 96 MiB, twice what a
        // case asks for. They are made anew for each case, since the one before has used them up.
        for (std::size_t i = 0; i < 6; ++i) newPixels(4 * kMillion + i);
        rlimit before;
        ASSERT_EQ(getrlimit(RLIMIT_AS, &before), 0);
        // With the limit at what is reserved already, new address space can come only from
        // something given back. The hard limit stays as it was, or the soft one couldn't be raised
        // again.
        const rlimit noMore{size().reserved, before.rlim_max};
        ASSERT_EQ(setrlimit(RLIMIT_AS, &noMore), 0);
        const bool isMade = isGiven();
        // Lifted before the result is checked, because reporting a failure needs memory, too.
        ASSERT_EQ(setrlimit(RLIMIT_AS, &before), 0);
        EXPECT_TRUE(isMade) << what;
    }
}
}  // namespace
