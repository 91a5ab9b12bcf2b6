// Runs the cases of a test program. The library starts once a process, so each case needs one of its own: a program
// that is to run several starts itself again for each.
#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/wait.h>

#include <cstdio>
#include <cstdlib>
#include <string>
#include <vector>

namespace {
// When two or more cases are selected, it takes over before the first one starts, runs each in a
// child process by its full name, prints the failed ones and exits. With fewer it steps aside, and
// the library runs the case here.
class OneByOne : public testing::EmptyTestEventListener {
public:
    explicit OneByOne(std::vector<char*> arguments) : arguments_(std::move(arguments)) {}

    void OnTestProgramStart(const testing::UnitTest& all) override {
#ifdef __SANITIZE_ADDRESS__
        if (!std::getenv("LSAN_OPTIONS")) {
            std::puts("The sanitizers need the options of the preset: ctest --preset checked -R <a part of the name>");
            std::exit(EXIT_FAILURE);
        }
#endif
        // A child is filtered to one case, so it returns here and runs it. Without this line each
        // child would start another.
        if (all.test_to_run_count() < 2) return;
        std::vector<std::string> failed;
        for (int i = 0; i < all.total_test_suite_count(); ++i) {
            const testing::TestSuite& suite = *all.GetTestSuite(i);
            for (int k = 0; k < suite.total_test_count(); ++k) {
                const testing::TestInfo& test = *suite.GetTestInfo(k);
                const std::string name = std::string(suite.name()) + '.' + test.name();
                if (test.should_run() && !passes(name)) failed.push_back(name);
            }
        }
        std::printf("\n%d run, %zu failed\n", all.test_to_run_count(), failed.size());
        for (const std::string& name : failed) std::printf("  %s\n", name.c_str());
        // Leaves before RUN_ALL_TESTS would run the same cases again in this process.
        std::exit(failed.empty() ? EXIT_SUCCESS : EXIT_FAILURE);
    }

private:
    bool passes(const std::string& name) const {
        std::string filter = "--gtest_filter=" + name, brief = "--gtest_brief=1";
        std::vector<char*> arguments = arguments_;
        // A filter given by the user is still in the list, but the later one wins. The list must
        // end with a null pointer.
        arguments.insert(arguments.end(), {filter.data(), brief.data(), nullptr});
        // Puts the text printed so far ahead of the child's output.
        std::fflush(nullptr);
        pid_t process;
        int status = 0;
        return posix_spawn(&process, "/proc/self/exe", nullptr, nullptr, arguments.data(), environ) == 0 &&
               waitpid(process, &status, 0) == process && status == 0;
    }

    std::vector<char*> arguments_;  // as the program got them
};
}  // namespace

int main(int argc, char** argv) {
    // Copied first, because InitGoogleTest takes its own flags out of argv.
    std::vector<char*> arguments(argv, argv + argc);
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new OneByOne(std::move(arguments)));
    return RUN_ALL_TESTS();
}
