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
    std::string name = (fs::temp_directory_path() / "install.XXXXXX").string();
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

TEST(Install, TheReadmesHostDrawsItsLine) {
    const Folder folder;
    const std::string installed = folder.name + "/installed", host = folder.name + "/host";
    run(std::string("cmake --install " BUILD " --prefix ") + installed);
    EXPECT_TRUE(fs::exists(installed + "/lib/Shx/txt.shx"));
    fs::create_directory(host);
    takeFiles(SOURCE "/README.md", host);
    run("cmake -G Ninja -S " + host + " -B " + host + "/build -DCMAKE_PREFIX_PATH=" + installed +
        " -DCMAKE_CXX_FLAGS='" FLAGS "'");
    run("cmake --build " + host + "/build");

    const XServer server;
    ASSERT_NE(server.name, "");
    Program line(server, host + "/build/line");
    const auto isLit = [&] {  // where the line's middle is, inside the view's border
        for (int y = 196; y < 202; ++y)
            if (picture::pixel(server.screen, 301, y) == 0xFFFFFF) return true;
        return false;
    };
    for (int i = 0; i < 1000 && !isLit(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(20));
    EXPECT_TRUE(isLit());
}
}  // namespace
