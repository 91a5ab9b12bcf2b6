// Fonts by name: defaults, stand-ins for missing ones, and names that lead elsewhere.
#include "kybase/KyLog.h"
#include "platform/test.h"
#include "tests/font/Fixture.h"

using testing::ElementsAre;

namespace {

// A new fixture is built for each test, so fonts loaded and names that failed in one test are
// unknown to the registry of the next.
struct Registry : ShxFolder {
    KyShxFilesManage fonts;

    void WriteFont(const fs::path& name) {
        // One shape, code 65, that goes up by one unit. The 8 given here is what GetShxFileParam
        // reports as the ascent once such a font is the default.
        Write(name, shx::shape_file({shx::font_information("f", 8, 2), {65, "", "\x14\0"s}}));
    }
    std::vector<CString> Failed() {
        std::vector<CString> names;
        fonts.GetLoadFailedShxFile(names);
        return names;
    }
    std::int64_t Load(const wchar_t* name) { return fonts.LoadShxFile(name, false, false, nullptr); }
    std::wstring LoadWithStandIn(const wchar_t* name, bool isBigFont, std::int64_t& font) {
        // It starts without a value, so LoadShxFile has to set it on each path, to null when there
        // is nothing to say. The caller owns the message, hence the copy before free.
        wchar_t* message;
        font = fonts.LoadShxFile(name, isBigFont, true, &message);
        const std::wstring text = message ? message : L"";
        free(message);
        return text;
    }
    static std::wstring ErrorText() {
        // The log is cleared first so that entry 0 is the one Out writes; at() throws if there is
        // none.
        platform::test::clear_log();
        Ky::ErrObj().Out();
        return platform::test::entries(platform::LogKind::userError).at(0);
    }
};

}  // namespace

TEST_F(Registry, ANameIsOneFontWhateverItsFolderAndCase) {
    WriteFont("Sub/Txt.shx");
    const std::int64_t id = Load(L"sub\\TXT");
    ASSERT_NE(id, 0);
    // The id depends on the bare name. Folder, letter case and extension make no other font, so
    // "other/txt" finds it although there is no such folder.
    EXPECT_EQ(Load(L"txt.shx"), id);
    EXPECT_EQ(fonts.GetIdForShxFileName(L"other/txt"), id);
    EXPECT_EQ(fonts.GetIdForShxFileName(L"txt2"), 0);
    EXPECT_EQ(fonts.GetIdForShxFileName(L""), 0);
    EXPECT_EQ(Load(L""), 0);
    EXPECT_EQ(fonts.ReLoadShxFile(L"txt"), id);
    // With the file gone, the same id can only come from memory. Clear forgets it, so the next
    // Load has to look on disk and finds nothing.
    fs::remove(folder / "Sub/Txt.shx");
    EXPECT_EQ(fonts.ReLoadShxFile(L"txt"), id) << "it isn't read again";
    fonts.Clear();
    EXPECT_EQ(Load(L"txt"), 0);
}

TEST_F(Registry, ADefaultFontStandsForAMissingOneUntilItIsReloaded) {
    InstallFonts();
    ASSERT_TRUE(fonts.Init());
    const std::int64_t text = fonts.GetIdForShxFileName(L"txt"), big = fonts.GetIdForShxFileName(L"hztxt");
    std::int64_t id;
    EXPECT_EQ(Load(L"abc"), 0);
    EXPECT_THAT(Failed(), ElementsAre());
    // Message and list show the name in lower case with its extension: "ABC" becomes "abc.shx".
    // The second request for it below adds no second entry.
    EXPECT_EQ(LoadWithStandIn(L"ABC", false, id), L"正在用[txt.shx] 替换 [abc.shx]");
    EXPECT_EQ(id, text);
    EXPECT_EQ(LoadWithStandIn(L"def", true, id), L"正在用[hztxt.shx] 替换 [def.shx]");
    EXPECT_EQ(id, big);
    EXPECT_EQ(LoadWithStandIn(L"abc", false, id), L"") << "said once";
    EXPECT_EQ(id, text);
    EXPECT_THAT(Failed(), ElementsAre(L"abc.shx", L"def.shx"));

    EXPECT_EQ(fonts.ReLoadShxFile(L"abc"), 0);
    WriteFont("abc.shx");
    EXPECT_EQ(Load(L"abc"), text) << "a name that failed isn't tried again by itself";
    const std::int64_t reloaded = fonts.ReLoadShxFile(L"abc");
    EXPECT_TRUE(reloaded != 0 && reloaded != text);
    EXPECT_EQ(Load(L"abc"), reloaded);
    EXPECT_THAT(Failed(), ElementsAre(L"def.shx"));
}

TEST_F(Registry, NamesThatLeadOutOfTheFolderAreMissing) {
    InstallFonts();
    ASSERT_TRUE(fonts.Init());
    // This font lies just above the font folder, so each name below would reach a real file if its
    // ".." were followed. The last one mixes both separators and passes through sub, which exists.
    WriteFont("secret.shx");
    // Two dots inside a file name are no step upwards, so this name must stay allowed.
    WriteFont("fonts/sub/a..b.shx");
    Ky::SetShxFileDir(Path("fonts"));
    for (const wchar_t* name : {L"..\\secret", L"../secret.shx", L"sub\\../..\\secret"}) {
        EXPECT_FALSE(fonts.IsHaveShxFile(name)) << ToUtf8(name);
        EXPECT_EQ(Load(name), 0);
        EXPECT_EQ(fonts.ReLoadShxFile(name), 0);
    }
    EXPECT_TRUE(fonts.IsHaveShxFile(L"sub\\a..b.shx"));
    EXPECT_NE(Load(L"sub\\a..b.shx"), 0);
    EXPECT_FALSE(fonts.IsHaveShxFile(L""));
}

TEST_F(Registry, DefaultFonts) {
    EXPECT_FALSE(fonts.Init());
    EXPECT_EQ(ErrorText(), L"加载txt.shx字型文件失败!");
    // Each start value differs from the expected one, which shows that all three are written even
    // without a default font.
    double ascent = 0, descent = 1, space = 0;
    fonts.GetShxFileParam(0, ascent, descent, space);
    EXPECT_THAT((std::array{ascent, descent, space}), ElementsAre(1, 0, 0.5));

    InstallFonts();
    fs::remove(folder / "ltypeshp.shx");
    EXPECT_TRUE(fonts.Init()) << "line types go without their shapes";
    // Id 0 means the default text font, so the ascent is 250 here and 8 once new.shx is the
    // default.
    fonts.GetShxFileParam(0, ascent, descent, space);
    EXPECT_THAT((std::array{ascent, descent, space}), ElementsAre(250, 83, 0.5));

    // A name that a default font stands for is no font yet.
    std::int64_t standIn;
    // The name now leads to the id of txt. SetDefaultText has to tell that from a font of the
    // name's own, or it would accept a missing file.
    LoadWithStandIn(L"new", false, standIn);
    EXPECT_FALSE(fonts.SetDefaultText(L"new"));
    EXPECT_EQ(ErrorText(), L"加载new字型文件失败!");
    EXPECT_STREQ(KyShxFilesManage::GetDefTxtShx(), L"txt.shx");
    WriteFont("new.shx");
    EXPECT_TRUE(fonts.SetDefaultText(L"new"));
    EXPECT_TRUE(fonts.SetDefaultBigText(L"new"));
    EXPECT_STREQ(KyShxFilesManage::GetDefTxtShx(), L"new");
    EXPECT_STREQ(KyShxFilesManage::GetDefBigTxtShx(), L"new");
    fonts.GetShxFileParam(0, ascent, descent, space);
    EXPECT_EQ(ascent, 8);
}

TEST_F(Registry, ReadsTheFontsBesideTheLibraryByDefault) {
    Ky::SetShxFileDir(L"Shx");
    EXPECT_TRUE(fonts.Init());
    std::vector<CString> files;
    EXPECT_TRUE(fonts.GetAllShxFile(files));
    EXPECT_EQ(files.size(), 3u);
    Ky::SetShxFileDir(L"");
    EXPECT_TRUE(fonts.IsHaveShxFile(L"Shx\\txt"));
}

TEST_F(Registry, ListsFontsOfFoldersThatAreNamedLikeFonts) {
    WriteFont("b.shx/c.SHX");
    WriteFont("other/d.shx");
    WriteFont("a.shx");
    std::vector<CString> files;
    EXPECT_TRUE(fonts.GetAllShxFile(files));
    for (CString& file : files) {
        EXPECT_TRUE(std::ifstream(ToUtf8(file))) << ToUtf8(file);
        file = KyT::AnalyzeFileName(file);
    }
    // A folder is searched if its own name ends like a font's: c.SHX is found in b.shx, while
    // d.shx in other is left out.
    EXPECT_THAT(files, ElementsAre(L"a.shx", L"c.SHX"));
}

TEST_F(Registry, KindsByTheFirstLine) {
    struct {
        std::string head;
        Shx::ShxFileFormat format;
    } const cases[] = {{"AutoCAD-86 shapes 1.0\r\n?", Shx::kShapeFile},
                       {"AutoCAD-86 shapes 1.1\r\n\x1A", Shx::kShapeFile},
                       {"AutoCAD-86 shapes 1.1\r\n?", Shx::kNotShxFile},
                       {"AutoCAD-86 shapes 1.0\r", Shx::kNotShxFile},
                       {"AutoCAD-86 unifont 1.0\r\n\x1A more", Shx::kUnifontFile},
                       {"AutoCAD-86 bigfont 1.0\r\n\x1A", Shx::kBigfontFile}};
    for (const auto& c : cases) {
        // The same path is rewritten for each case, so the kind has to be read from the file at
        // each call.
        Write("a.shx", c.head);
        EXPECT_EQ(KyShxFilesManage::GetShxFileFormat2(Path("a.shx")), c.format) << c.head;
    }
    EXPECT_EQ(KyShxFilesManage::GetShxFileFormat2(Path("b.shx")), Shx::kNotShxFile);
}

TEST_F(Registry, KnownFontsHaveValuesOfTheirOwn) {
    // The file itself says 8 above the base line, yet the font reports 92: for this name the
    // values go by the name, not the contents.
    WriteFont("GbcBig.shx");
    Shx font;
    ASSERT_TRUE(font.Open(Path("GbcBig.shx")));
    double width, height, realWidth;
    font.Get(65, width, height, realWidth);
    EXPECT_THAT((std::array{font.GetAscend(), font.GetSpaceWidth(), width, height}), ElementsAre(92, 0.95, 134, 184));
    double value;
    // The lookup ignores case and returns 0 for a known name. For an unknown one it returns 1 and
    // still sets a value, 0.5.
    EXPECT_EQ(KyShxFilesManage::GetShxFileHeight(L"GBCBIG.SHX", value), 0);
    EXPECT_EQ(value, 1);
    EXPECT_EQ(KyShxFilesManage::GetShxFileSpaceWidth(L"abc.shx", value), 1);
    EXPECT_EQ(value, 0.5);
}
