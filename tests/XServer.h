// An X server of the test's own, and what happens outside of the program under test: its screen, the mouse, the keys.
// A test may also start whole programs there.
#pragma once
#include <fcntl.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>
#include <thread>

#include "platform/surface.h"

class XServer {
public:
    explicit XServer(const std::string& size = "640x480", const char* leftOutExtension = "SELinux") {
        int ready[2];
        if (!::mkdtemp(folder_.data()) || ::pipe(ready)) return;
        process_ = ::fork();
        if (process_ == 0) {
            ::prctl(PR_SET_PDEATHSIG, SIGKILL);
            const std::string fd = std::to_string(ready[1]);
            ::execlp("Xvfb", "Xvfb", "-displayfd", fd.c_str(), "-screen", "0", (size + "x24").c_str(), "-fbdir",
                     folder_.c_str(), "-nolisten", "tcp", "-noreset", "-extension", leftOutExtension, nullptr);
            ::_exit(1);
        }
        ::close(ready[1]);
        std::string number;  // with a line's end when the server is ready
        for (char c; waitsToRead(ready[0]) && ::read(ready[0], &c, 1) == 1 && c != '\n';) number += c;
        ::close(ready[0]);
        if (number.empty()) return;
        name = ":" + number;
        screen = mapScreen();
    }
    ~XServer() {
        stop();
        std::filesystem::remove_all(folder_);
    }
    void stop() {
        if (process_ <= 0) return;
        if (waker_.joinable()) waker_.join();
        ::kill(process_, SIGKILL);
        ::waitpid(process_, nullptr, 0);
        process_ = 0;
    }

    // It does nothing for so long, as under load.
    void pause(std::chrono::milliseconds time) {
        ::kill(process_, SIGSTOP);
        waker_ = std::jthread([this, time] {
            std::this_thread::sleep_for(time);
            ::kill(process_, SIGCONT);
        });
    }

    // From now on it gets that many bytes more at most.
    void limitMemory(std::size_t more) const {
        std::size_t pages = 0;
        std::ifstream("/proc/" + std::to_string(process_) + "/statm") >> pages;
        const rlim_t most = pages * ::sysconf(_SC_PAGESIZE) + more;
        const rlimit limit{most, most};
        EXPECT_EQ(::prlimit(process_, RLIMIT_AS, &limit, nullptr), 0);
    }

    // A user's act, as a command of xdotool.
    void act(const std::string& command) const { run("xdotool " + command); }
    void useKeyboard(const std::string& layout) const { run("setxkbmap -option '' " + layout); }
    // A file for XAUTHORITY: whoever connects with it gets what `ssh -X` gives, without the keyboard extension.
    std::string passWithoutTrust() const {
        const std::string path = folder_ + "/pass";
        run("xauth -q -f " + path + " generate " + name + " . untrusted 2>/dev/null");
        return path;
    }

    std::string name;          // of the display; empty when there is none
    platform::Surface screen;  // what it shows, now and from now on

private:
    void run(const std::string& command) const {
        EXPECT_EQ(std::system(("DISPLAY=" + name + " timeout 20 " + command).c_str()), 0) << command;
    }
    static bool waitsToRead(int file) {
        pollfd line{file, POLLIN, 0};
        return ::poll(&line, 1, 20'000) == 1;
    }
    // The server keeps its screen in a file, behind a header of big-endian words.
    platform::Surface mapScreen() const {
        const std::string path = folder_ + "/Xvfb_screen0";
        const int file = ::open(path.c_str(), O_RDONLY);
        void* const map = ::mmap(nullptr, std::filesystem::file_size(path), PROT_READ, MAP_SHARED, file, 0);
        ::close(file);
        auto* const words = static_cast<DWORD*>(map);
        const auto word = [&](int i) { return __builtin_bswap32(words[i]); };
        const DWORD header = word(0), width = word(4), height = word(5), rowBytes = word(12), colours = word(19);
        constexpr DWORD bytesOfColour = 12;
        return {words + (header + colours * bytesOfColour) / 4, int(rowBytes / 4), int(width), int(height)};
    }

    std::string folder_ = (std::filesystem::temp_directory_path() / "xserver.XXXXXX").string();
    pid_t process_ = 0;
    std::jthread waker_;
};

// A program of its own on that server, ended at the latest with this object.
class Program {
public:
    Program(const XServer& server, const std::string& path) : process_(::fork()) {
        if (process_ != 0) return;
        ::prctl(PR_SET_PDEATHSIG, SIGKILL);
        ::setenv("DISPLAY", server.name.c_str(), 1);
        ::execl(path.c_str(), path.c_str(), nullptr);
        ::_exit(127);
    }
    ~Program() {
        if (process_ <= 0) return;
        ::kill(process_, SIGKILL);
        ::waitpid(process_, nullptr, 0);
    }
    // What it answers when it ends by itself; -1 when it doesn't, or was killed.
    int answer() {
        for (int i = 0, status = 0; i < 2000; ++i, std::this_thread::sleep_for(std::chrono::milliseconds(10)))
            if (::waitpid(process_, &status, WNOHANG) > 0) {
                process_ = 0;
                return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
            }
        return -1;
    }

private:
    pid_t process_;
};
