// Somebody installs the library and builds the host of the README against it.
#include <fstream>
#include <sstream>

#include "tests/Picture.h"
#include "tests/XServer.h"

namespace {
namespace fs = std::filesystem;

struct Folder {
    Folder() { ::mkdtemp(name.data()); }
    ~Folder() { fs::remove_all(name); }
    std::string name = (fs::temp_directory_path() / "an install.XXXXXX").string();
};

void run(const std::string& command) { ASSERT_EQ(std::system((command + " > /dev/null").c_str()), 0) << command; }

// Writes each block of code that follows its file's name.
void takeFiles(const fs::path& readme, const fs::path& folder) {
    std::ifstream in(readme);
    std::string name;
    for (std::string line; std::getline(in, line);) {
        const bool isCode = line.starts_with("```");
        if (!isCode && line.starts_with('`')) name = line.substr(1, line.find('`', 1) - 1);
        if (!isCode || name.empty()) continue;
        std::ofstream out(folder / name);
        while (std::getline(in, line) && line != "```") out << line << '\n';
        name.clear();
    }
}

// The host of the README, with another main.cpp if one is given, which then has all headers.
struct Host : Folder {
    explicit Host(const std::string& main = {}) {
        run("cmake --install \"" BUILD "\" --prefix '" + installed + "'");  // the path may have an apostrophe
        fs::create_directory(host);
        takeFiles(SOURCE "/README.md", host);
        if (!main.empty()) {
            std::ofstream out(host + "/main.cpp");
            for (const auto& header : fs::directory_iterator(installed + "/include/kykernel/inc"))
                out << "#include \"inc/" << header.path().filename().string() << "\"\n";
            out << main;
        }
        const std::string there = "cd '" + host + "' && ";
        run(there + "cmake -G Ninja -B build -D CMAKE_PREFIX_PATH='" + installed + "' -D CMAKE_CXX_FLAGS='" FLAGS "'");
        run(there + "cmake --build build");
    }
    const std::string installed = name + "/installed", host = name + "/host", program = host + "/build/line";
};

TEST(Install, AFaultInAHandlerReachesTheCaller) {
    const Host host(R"(
struct Faulting : IMessagePorc {
    Faulting() : IMessagePorc(nullptr) {}
    [[gnu::no_sanitize("address", "undefined")]] LRESULT OnViewLButtonDown(UINT, KtGePoint2d) override {
        static const volatile int* const nothing = nullptr;
        return *nothing;
    }
};

void draw() {}  // the headers leave such names to the host

int main() {
    Ky::InitKernel(new IKernel);
    CFrameWnd frame;
    frame.CreateEx(0, nullptr, nullptr, WS_VISIBLE, {0, 0, 60, 40}, nullptr, 0, nullptr);
    KyDocBase document(new Faulting, new Faulting, new KyViewBase);
    document.GetView()->Create({0, 0, 60, 40}, &frame, 1);
    const MSG click{document.GetView()->m_hWnd, WM_LBUTTONDOWN, 0, 0, 0, {}};
    try {
        DispatchMessageW(&click);
    } catch (const std::exception&) {
        return 0;
    }
    return 1;
}
)");
    run("'" + host.program + "'");
}

TEST(Install, TheReadmesHostDrawsItsLine) {
    const Host host;
    EXPECT_TRUE(fs::exists(host.installed + "/lib/Shx/txt.shx"));

    const XServer server;
    ASSERT_NE(server.name, "");
    Program line(server, host.program);
    const auto isLit = [&] {  // where the line's middle is, inside the view's border
        for (int y = 196; y < 202; ++y)
            if (picture::pixel(server.screen, 301, y) == 0xFFFFFF) return true;
        return false;
    };
    for (int i = 0; i < 1000 && !isLit(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(20));
    EXPECT_TRUE(isLit());
}

TEST(Install, WhatTheMachineLacksIsNamedFirst) {
    // Without a path the script finds no package, and nothing to install them with.
    run("PATH=/nowhere /bin/bash \"" SOURCE "/cmake/build.sh\" release 2> /dev/null | grep ninja-build");
}

TEST(Install, OnlyAProjectThatWasMovedIsConfiguredAnew) {
    // The project in another folder than the one that its build folder was made for.
    const Folder moved;
    const std::string there = "cd '" + moved.name + "' && ";
    run(there + "ln -s \"" SOURCE "\"/* . && rm -f build && mkdir -p build/release && " +
        "cp \"" BUILD "/CMakeCache.txt\" build/release");
    run("'" + moved.name + "/cmake/build.sh' release clean 2> /dev/null");

    // A mistake in the project costs nobody the settings.
    run(there +
        "rm CMakeLists.txt && echo ')' > CMakeLists.txt && echo OWN:STRING=1 >> build/release/CMakeCache.txt && " +
        "! cmake/build.sh release > /dev/null 2>&1 && grep OWN build/release/CMakeCache.txt");
}
}  // namespace
