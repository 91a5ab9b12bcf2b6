// The library leaves a process that goes on without it.
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <malloc.h>

#include <new>

TEST(Library, LoadsStartsAndUnloadsAgain) {
    // Adds the blocks that malloc has mapped apart from its heap to those inside it, as large
    // pictures may lie in either.
    const auto inUse = [] {
        const auto memory = mallinfo2();
        return memory.uordblks + memory.hblkhd;
    };
    const std::size_t before = inUse();
    for (int round = 0; round < 3; ++round) {
        int deleted = 0;
        void* const host = dlopen(HOST_MODULE, RTLD_NOW);
        ASSERT_TRUE(host) << dlerror();
        reinterpret_cast<void (*)(int*)>(dlsym(host, "run"))(&deleted);
        EXPECT_EQ(deleted, 0);
        EXPECT_EQ(dlclose(host), 0);
        EXPECT_EQ(deleted, 1);
        EXPECT_FALSE(dlopen(LIBRARY, RTLD_LAZY | RTLD_NOLOAD)) << "still loaded";
        EXPECT_FALSE(std::get_new_handler()) << "it is called when memory is short";
        // The count before is taken once for three rounds, so a leak of 400 KB a round adds up to
        // 1.2 MB and fails.
        EXPECT_LT(inUse(), before + (1 << 20)) << "pictures are still kept";
    }
}
