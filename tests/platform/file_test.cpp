/*
 * Checks the file functions against real files: paths with foreign case and separators, reading,
 * removing, searching and the temporary folder. The fixture makes a folder named after the
 * process, with a subfolder Fonts, and deletes it all at the end. Cases fill it with write() and
 * ask for the same names through path().
 */
#include "platform/file.h"
#include "platform/test.h"

#include <gmock/gmock.h>
#include <sys/stat.h>

#include <filesystem>
#include <fstream>

using namespace platform;
namespace fs = std::filesystem;

namespace {
struct File : testing::Test {
    fs::path folder = fs::temp_directory_path() / ("kyfile" + std::to_string(getpid()));
    File() { fs::create_directories(folder / "Fonts"); }
    ~File() override { fs::remove_all(folder); }
    void write(const char* name, const char* text = "") { std::ofstream(folder / name) << text; }
    CString path(const char* name) const { return FromUtf8((folder / name).c_str()); }
};
}  // namespace

TEST_F(File, NativePathsMatchCaseOnlyWhenNeeded) {
    write("Fonts/Txt.shx");
    write("Fonts/tXT.shx");
    write("Fonts/日.shx");
    const std::string root = folder.native();
    const auto native = [&](const CString& below) { return to_native(FromUtf8(root.c_str()) + below); };
    // A name with the exact case wins over others that differ only in case, and runs of separators
    // count as one.
    EXPECT_EQ(native(L"\\\\fonts\\/tXT.shx"), root + "/Fonts/tXT.shx");
    // Neither file has this case. Capitals sort before small letters, so Txt comes first.
    EXPECT_EQ(native(L"\\FONTS\\TXT.SHX"), root + "/Fonts/Txt.shx") << "the first in sorted order";
    EXPECT_EQ(native(L"\\fonts\\日.SHX"), root + "/Fonts/日.shx");
    // Where nothing matches, the name stays as it was written.
    EXPECT_EQ(native(L"\\fonts\\..\\Missing\\A.b"), root + "/Fonts/../Missing/A.b");
    EXPECT_EQ(to_native(L"C:\\Fonts\\a"), "C:/Fonts/a");
    EXPECT_EQ(to_native(L""), "");
    EXPECT_TRUE(is_absolute(L"/a") && is_absolute(L"C:\\a") && !is_absolute(L"a\\b") && !is_absolute(L""));
}

TEST_F(File, ReadsAndSeeks) {
    platform::test::expect({L"IsOpen()"});
    write("a.bin", "0123456789");
    CFile file;
    // The file is a.bin; opening it finds the name in another case.
    ASSERT_TRUE(file.Open(path("A.BIN"), CFile::readShared));
    char bytes[8] = {};
    EXPECT_EQ(file.Seek(7, CFile::begin), 7u);
    EXPECT_EQ(file.Read(bytes, 8), 3u);
    EXPECT_STREQ(bytes, "789");
    // Reading stopped at the end, 10, so four back is 6.
    EXPECT_EQ(file.Seek(-4, CFile::current), 6u);
    // A position behind the end is allowed and only leaves nothing to read; one before the start
    // throws.
    EXPECT_EQ(file.Seek(100, CFile::begin), 100u);
    EXPECT_EQ(file.Read(bytes, 8), 0u);
    CFileException* thrown = nullptr;
    try {
        file.Seek(-1, CFile::begin);
    } catch (CFileException* e) {
        thrown = e;
    }
    ASSERT_TRUE(thrown);
    thrown->Delete();
    EXPECT_FALSE(file.Open(path("Fonts"), CFile::modeRead));
    EXPECT_FALSE(file.Open(path("missing"), CFile::modeRead));
    EXPECT_EQ(file.Read(bytes, 8), 0u) << "a closed file has nothing";
}

TEST_F(File, RemovesALinkButNoFolder) {
    write("target");
    fs::create_symlink(folder / "target", folder / "link");
    fs::create_symlink(folder / "nowhere", folder / "broken");
    fs::create_directory_symlink(folder / "Fonts", folder / "linked");
    EXPECT_TRUE(IsFolder(path("linked")) && !IsFolder(path("target")) && !IsFolder(path("none")));
    // The broken link has a status although its target is missing.
    EXPECT_TRUE(CFile::GetStatus(path("broken")) && CFile::GetStatus(path("Fonts")) && !CFile::GetStatus(path("none")));
    CFile::Remove(path("link"));
    EXPECT_TRUE(fs::exists(folder / "target"));
    for (const char* kept : {"Fonts", "none"}) {
        try {
            CFile::Remove(path(kept));
            // Reached only if Remove() did not throw, as it must for a folder and for a missing
            // name.
            ADD_FAILURE() << kept;
        } catch (CFileException* e) {
            e->Delete();
        }
    }
}

TEST_F(File, FindsByPattern) {
    for (const char* name : {"b.SHX", "a.shx", "a.shxx", "noext"}) write(name);
    const auto found = [&](const wchar_t* pattern) {
        std::vector<std::string> names;
        CFileFind find;
        BOOL more = find.FindFile(path("") + pattern);
        while (more) {
            // Moves to the next match and tells whether another follows. The name is therefore
            // taken even when the answer is false, or the last one would be lost.
            more = find.FindNextFile();
            names.push_back(ToUtf8(FileName(find.GetFilePath())) + (find.IsDirectory() ? "/" : ""));
        }
        return names;
    };
    EXPECT_THAT(found(L"*.shx"), testing::ElementsAre("a.shx", "b.SHX"));
    // This pattern also takes names without a dot, and folders.
    EXPECT_THAT(found(L"*.*"), testing::ElementsAre("Fonts/", "a.shx", "a.shxx", "b.SHX", "noext"));
    EXPECT_THAT(found(L"?.s*"), testing::ElementsAre("a.shx", "a.shxx", "b.SHX"));
    EXPECT_THAT(found(L"none\\*.*"), testing::IsEmpty());
}

TEST_F(File, TemporaryFolderAndNames) {
    setenv("TMPDIR", folder.c_str(), 1);
    // path("") ends with a separator, and so must the answer.
    EXPECT_EQ(GetTempPathW(), path(""));
    EXPECT_TRUE(CreateDirectoryW(GetTempPathW() + L"new") && !CreateDirectoryW(path("new")));
    setenv("TMPDIR", (folder / "none").c_str(), 1);
    // A folder that doesn't exist is passed over for /tmp.
    EXPECT_EQ(GetTempPathW(), L"/tmp/");
    EXPECT_EQ(Extension(L"a.b\\c.tar.Longer"), L".Longer");
    // The dot belongs to the folder, not to the name.
    EXPECT_EQ(Extension(L"a.b/c"), L"");
}
