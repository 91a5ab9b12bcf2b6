// Temporary names, paths and versions of drawing files.
#include <gmock/gmock.h>
#include <sys/stat.h>

#include <filesystem>
#include <fstream>

#include "inc/KyFileTools.h"
#include "platform/file.h"
#include "platform/test.h"

namespace fs = std::filesystem;
using ::testing::ElementsAre;
using ::testing::EndsWith;
using ::testing::StartsWith;

namespace {
struct Files : testing::Test {
    // TMPDIR is one level below `root`, so a test can put files beside the temporary folder and
    // see whether they survive.
    Files() {
        std::string name = (fs::temp_directory_path() / "kyfilesXXXXXX").string();
        root = mkdtemp(name.data());
        fs::create_directory(root / "tmp");
        setenv("TMPDIR", (root / "tmp").c_str(), 1);
        // The clock stands still because the names contain the time: 2024, 3, 5, minute 7 and
        // second 9 give "20243579", without the hour and without leading zeros.
        platform::test::set_local_time({2024, 3, 5, 10, 7, 9});
    }
    ~Files() override { fs::remove_all(root); }
    CString make(const fs::path& name, const std::string& content = "x") const {
        fs::create_directories((root / name).parent_path());
        // The temporary stream closes at the end of this statement, so the content is on disk
        // before the path is returned.
        std::ofstream(root / name) << content;
        return FromUtf8((root / name).c_str());
    }
    bool has(const fs::path& name) const { return fs::exists(root / name); }
    fs::path root;
};

std::string native(const CString& path) { return fs::path(platform::to_native(path)).lexically_normal(); }

TEST_F(Files, TemporaryNamesAreFree) {
    const std::string first = (root / "tmp/Orvalt50TmpFile_20243579-1").string();
    EXPECT_EQ(native(KyT::GetTmpFileName()), first);
    // Asking does not create the file, so the same name is still free. Once it exists, the number
    // at the end goes up to 2.
    EXPECT_EQ(native(KyT::GetTmpFileName()), first);
    make("tmp/Orvalt50TmpFile_20243579-1");
    EXPECT_THAT(native(KyT::GetTmpFileName()), EndsWith("9-2"));
    // The first round creates "sub" and the second finds it despite the capitals. Numbering starts
    // at 1 again, since the file in the parent folder does not count.
    for (const wchar_t* folder : {L"sub", L"SUB"})
        EXPECT_EQ(ToUtf8(KyT::GetTmpFileNameEx(folder, false)), root / "tmp/sub/Orvalt50TmpFile_20243579-1");
    EXPECT_TRUE(has("tmp/sub"));
}

TEST_F(Files, OnlyTheFirstCallEmptiesAFolder) {
    make("tmp/sub/file");
    make("tmp/sub/inner/file");
    make("elsewhere/file");
    // Links in the folder are themselves removed, but what they point to has to stay, for a file
    // as well as for a folder.
    fs::create_symlink(root / "elsewhere/file", root / "tmp/sub/link");
    fs::create_symlink(root / "elsewhere", root / "tmp/sub/folder link");
    KyT::GetTmpFileNameEx(L"sub", true);
    EXPECT_FALSE(has("tmp/sub/file"));
    EXPECT_FALSE(fs::is_symlink(root / "tmp/sub/link"));
    EXPECT_FALSE(fs::is_symlink(root / "tmp/sub/folder link"));
    EXPECT_TRUE(has("elsewhere/file"));
    // Emptying does not go down into real subfolders.
    EXPECT_TRUE(has("tmp/sub/inner/file"));
    // Later calls must keep this file, as it may be a temporary one made since the first call.
    make("tmp/sub/file");
    KyT::GetTmpFileNameEx(L"sub", true);
    EXPECT_TRUE(has("tmp/sub/file"));
}

TEST_F(Files, NothingOutsideTheFolderIsEmptied) {
    make("file");
    make("tmp/file");
    make("elsewhere/inner/file");
    fs::create_symlink(root / "elsewhere", root / "tmp/link");
    // These names mean the temporary folder itself, a place above it or a root. The answer is then
    // a name directly in the temporary folder, and nothing is deleted.
    for (const wchar_t* folder : {L".", L"..", L"a\\..\\..", L"./", L"\\", L"/", L"C:", L"C:\\x"})
        EXPECT_THAT(native(KyT::GetTmpFileNameEx(folder, true)), StartsWith((root / "tmp/Orvalt50").string()));
    // The name looks harmless, but the link leads out of the temporary folder; following it would
    // delete elsewhere/inner/file.
    KyT::GetTmpFileNameEx(L"link\\inner", true);
    EXPECT_TRUE(has("file") && has("tmp/file") && has("elsewhere/inner/file"));
}

TEST_F(Files, FoundInTheFirstFolderThatHasThem) {
    const CString folder = FromUtf8(root.c_str());
    // "a" does not exist and is passed over; "b" comes before "c" and wins. The result carries the
    // file's spelling on disk, not the one asked for.
    make("b/font.shx");
    make("c/font.shx");
    EXPECT_EQ(KyT::GetSearchFilePath({folder + L"\\a", folder + L"\\b", folder + L"\\c"}, L"Font.shx"),
              folder + L"/b/font.shx");
    // The folder's own subfolders are not searched.
    EXPECT_EQ(KyT::GetSearchFilePath({folder}, L"font.shx"), L"");
    EXPECT_TRUE(KyT::CheckFolderExist(folder + L"\\b"));
    EXPECT_FALSE(KyT::CheckFolderExist(folder + L"\\b\\font.shx"));
}

TEST_F(Files, VersionsOfDrawings) {
    // Case does not matter, nor does what follows the sixth character: "ac1015+" is 15. Unknown
    // codes and codes cut short give -1.
    const std::pair<const char*, int> codes[] = {{"AC1006", 10},  {"AC1009", 12}, {"AC1012", 13}, {"AC1014", 14},
                                                 {"ac1015+", 15}, {"AC1018", 16}, {"AC1021", 17}, {"AC1027", 27},
                                                 {"AC1024", -1},  {"AC10", -1}};
    for (const auto& [code, version] : codes) EXPECT_EQ(KyT::GetDwgVersion(make("a.dwg", code)), version) << code;
    EXPECT_EQ(KyT::GetDwgVersion(make("a.DWG", "AC1015")), 15);
    // The same content under another extension is refused, so the name is decisive too.
    EXPECT_EQ(KyT::GetDwgVersion(make("a.dxf", "AC1015")), -1);
    // The path is longer than 440 characters although each part stays within the usual 255, so a
    // short fixed path buffer would fail here.
    EXPECT_EQ(KyT::GetDwgVersion(make(std::string(200, 'f') + "/" + std::string(240, 'n') + ".dwg", "AC1015")), 15);
    EXPECT_EQ(KyT::GetDwgVersion(L"missing.dwg"), -1);
    EXPECT_EQ(KyT::GetDwgVersion(L""), -1);
    // Opening a pipe for reading normally blocks until somebody writes. The creation is asserted,
    // because a missing file would also give -1 and the check would prove nothing.
    ASSERT_EQ(mkfifo((root / "pipe.dwg").c_str(), 0600), 0);
    EXPECT_EQ(KyT::GetDwgVersion(FromUtf8((root / "pipe.dwg").c_str())), -1) << "without waiting for a writer";
}

TEST(Paths, Kinds) {
    // A drive needs a separator after its colon to count as absolute, so "a:b" is relative, and so
    // is a path that begins with two backslashes.
    for (const wchar_t* path : {L"a\\b", L"\\\\server\\x", L"", L"a:b"}) EXPECT_TRUE(KyT::IsRelativePath(path));
    for (const wchar_t* path : {L"C:\\b", L"C:/b", L"/b"}) EXPECT_FALSE(KyT::IsRelativePath(path));
    EXPECT_TRUE(KyT::IsWebPath(L"HTTP://x"));
    // The bare prefix is not enough, and "https" is not recognised.
    for (const wchar_t* path : {L"http://", L"https://x", L""}) EXPECT_FALSE(KyT::IsWebPath(path));
}

TEST(Paths, PartsBetweenSeparators) {
    // The old entry shows that an empty text or an empty separator list leaves the result alone.
    std::vector<CString> parts{L"old"};
    EXPECT_FALSE(KyT::AnalyzeString(L"", L",", parts));
    EXPECT_FALSE(KyT::AnalyzeString(L"a", L"", parts));
    EXPECT_THAT(parts, ElementsAre(L"old"));
    // Each character of the second argument separates by itself, and empty parts are dropped:
    // ",a,;b;" gives a and b.
    EXPECT_TRUE(KyT::AnalyzeString(L",a,;b;", L",;", parts));
    EXPECT_THAT(parts, ElementsAre(L"a", L"b"));
    // Nothing but separators also returns false, but unlike the empty inputs it clears the result.
    EXPECT_FALSE(KyT::AnalyzeString(L",,", L",", parts));
    EXPECT_TRUE(parts.empty());
}
}  // namespace
