// Text in stroke fonts: its codes, its glyphs and its width.
#include <random>

#include "tests/Picture.h"
#include "tests/font/Fixture.h"

namespace {

struct ShxText : ShxFolder {
    KyShxFilesManage fonts;

    struct Glyph {
        std::string strokes;
        double width, height;
        KyShxFilesManage::CharType type;
    };
    Glyph First(const char* text, std::int64_t textFont = 0, std::int64_t bigFont = 0) {
        Glyph glyph{};
        double realWidth = 0;
        int size;
        const Shx::stuShxPline* strokes;
        fonts.GetData(textFont, bigFont, text, glyph.width, glyph.height, size, glyph.type, strokes, realWidth,
                      nullptr);
        glyph.strokes = Strokes(strokes);
        return glyph;
    }
    std::int64_t Load(const char* name, const std::string& bytes) {
        Write(name, bytes);
        return fonts.LoadShxFile(FromUtf8(name), false, false, nullptr);
    }
};

// A letter that advances by 12 and is drawn up to 8, in a font of height 16.
const std::string kLetter = "\x10\x14\x30\x02\x20\0"s;

}  // namespace

TEST(ShxCode, EachCharacter) {
    struct {
        const char* text;
        Shx::ShxFileVersion version;
        bool toUnicode;
        int code, size;
        bool isDoubleByte = false;
    } const cases[] = {
        {"", Shx::kShapes10, false, KyShxFilesManage::kTextEnd, 1},
        {"Ab", Shx::kShapes10, false, 'A', 1},
        {"%%cx", Shx::kShapes10, false, 129, 3},
        {"%%C", Shx::kShapes11, false, 258, 3},
        {"%%c", Shx::kBigfont10, false, 8709, 3},
        {"%%d", Shx::kShapes10, false, 127, 3},
        {"%%d", Shx::kUnifont10, false, 176, 3},
        {"%%p", Shx::kShapes11, false, 257, 3},
        {"%%o", Shx::kShapes10, false, KyShxFilesManage::kOverline, 3},
        {"%%U", Shx::kShapes10, false, KyShxFilesManage::kUnderline, 3},
        {"%%065", Shx::kShapes10, false, 'A', 5},
        {"%%65x", Shx::kShapes10, false, 'A', 4},
        {"%%1234", Shx::kShapes10, false, 123, 5},
        {"%%-5", Shx::kShapes10, false, '-', 3},
        {"%%%", Shx::kShapes10, false, '%', 3},
        {"%%", Shx::kShapes10, false, '%', 1},
        {"%d", Shx::kShapes10, false, '%', 1},
        {"%%\xD6\xD0", Shx::kShapes10, false, 0xD6D0, 4, true},
        {"%%\xD6\xD0", Shx::kBigfont10, true, 0x4E2D, 4, true},
        {"%%\xFE", Shx::kShapes10, false, 0xFFFE, 3},
        {"%%\xFF", Shx::kShapes10, false, 0xFFFF, 3},
        {"\xB0\xA1", Shx::kShapes10, false, 0xB0A1, 2, true},
        {"\xB0\xA1", Shx::kShapes10, true, 0x554A, 2, true},
        {"\xB0", Shx::kShapes10, false, 0xFFB0, 1},
        {"\xB0 ", Shx::kShapes10, false, 0xFFB0, 1},
        {"\\U+00b0", Shx::kShapes11, false, 256, 7},
        {"\\u+2205", Shx::kShapes10, false, 129, 7},
        {"\\U+00B0", Shx::kBigfont10, false, 0xA1E3, 7, true},
        {"\\U+4E2D", Shx::kShapes10, false, 0xD6D0, 7, true},
        {"\\U+4E2D", Shx::kShapes10, true, 0x4E2D, 7, true},
        {"\\U+0041", Shx::kShapes10, false, 'A', 7},
        {"\\U+004x", Shx::kShapes10, false, '\\', 1},
        {"\\U+41", Shx::kShapes10, false, '\\', 1},
        {"\\P", Shx::kShapes10, false, '\\', 1},
        {"\\", Shx::kShapes10, false, '\\', 1},
        {"\\M+1B0A1", Shx::kShapes10, false, 0xB0A1, 8},
        {"\\M+7B0A1", Shx::kShapes10, false, '\\', 1},
    };
    for (const auto& c : cases) {
        int size;
        bool isDoubleByte;
        EXPECT_EQ(KyShxFilesManage::GetCharCode(c.text, c.version, size, isDoubleByte, c.toUnicode), c.code) << c.text;
        EXPECT_EQ(size, c.size) << c.text;
        EXPECT_EQ(isDoubleByte, c.isDoubleByte) << c.text;
    }
}

TEST(ShxCode, OnlyALeadByteOfTheCodePageBeginsAPair) {
    const auto decoded = [](const wchar_t* text, bool toUnicode) {
        const CStringA bytes = KyShxFilesManage::ProcUnicode(text, 0);
        std::wstring all;
        int size;
        bool isDoubleByte;
        for (const char* at = bytes; *at; at += size)
            all +=
                static_cast<wchar_t>(KyShxFilesManage::GetCharCode(at, Shx::kShapes10, size, isDoubleByte, toUnicode));
        return all;
    };
    for (const bool toUnicode : {false, true}) {
        SetACP(936);
        for (const wchar_t* text : {L"€uro", L"Größe"}) EXPECT_EQ(decoded(text, toUnicode), text);
        SetACP(1251);
        EXPECT_EQ(decoded(L"Привет", toUnicode), L"Привет");
    }
}

TEST(ShxCode, AnyBytesAreTextAndEachBelongsToOneCharacter) {
    const std::string_view likely = "%%\\U+0M1\xD6\xFF";
    std::mt19937 random(1);
    for (int round = 0; round < 20000; ++round) {
        std::string text;
        for (unsigned n = random() % 12; n > 0; --n)
            text += random() % 4 ? likely[random() % likely.size()] : char(1 + random() % 255);
        std::size_t at = 0;
        while (at < text.size()) {
            int size;
            bool isDoubleByte;
            ASSERT_NE(KyShxFilesManage::GetCharCode(&text[at], Shx::kShapes10, size, isDoubleByte, round % 2),
                      KyShxFilesManage::kTextEnd);
            ASSERT_GE(size, 1);
            at += static_cast<std::size_t>(size);
        }
        ASSERT_EQ(at, text.size()) << text;
    }
}

TEST(ShxCode, WideTextKeepsWhatTheCodePageLacks) {
    EXPECT_EQ(KyShxFilesManage::ProcUnicode(L"Ø5 \u2205 \x82\x83 \\U+008C\\U+00D7 ©中 Größe?", 936),
              "%%c5 %%c %%130%%131 \xA1\xC1 \\U+00A9\xD6\xD0 Gr\\U+00F6\\U+00DFe?");
}

TEST_F(ShxText, TheBigFontIsAskedFirstThenTheTextFontThenTheQuestionMark) {
    InstallFonts();
    ASSERT_TRUE(fonts.Init());
    const auto information = shx::font_information("f", 8, 2);
    const std::int64_t text = Load("t.shx", shx::shape_file({information, {65, "", "\x14\0"s}, {66, "", "\x24\0"s}}));
    const std::int64_t big = Load("b.shx", shx::big_font({information, {65, "", "\x10\0"s}, {0xB0A1, "", "\x20\0"s}}));
    EXPECT_EQ(First("A", text, big).strokes, "(0,0)(2,0)");
    EXPECT_EQ(First("B", text, big).strokes, "(0,0)(0,4)");
    EXPECT_EQ(First("\xB0\xA1", text, big).strokes, "(0,0)(4,0)");

    const std::string question = "(0,10)(2,12)(4,12)(6,10)(6,8)(4,6)(4,4) | (4,2)(4,0)";
    for (const char* missing : {"C", "\xB0\xA2"}) {
        EXPECT_EQ(First(missing, text, big).strokes, question);
        EXPECT_EQ(First(missing, text, big).height, 12);
    }
    const Glyph blank = First("\xA1\xA1", text, big), space = First(" ", text, big);
    EXPECT_THAT((std::array{blank.width, blank.height, space.width, space.height}),
                testing::ElementsAre(16, 16, 50, 100));
    EXPECT_EQ(blank.strokes + space.strokes + First("%%10", text, big).strokes, "");
    EXPECT_EQ(First("%%u", text, big).type, KyShxFilesManage::kUnderlineSwitch);
    EXPECT_EQ(First("%%o", text, big).type, KyShxFilesManage::kOverlineSwitch);

    // By code, the caller decides on the question mark.
    double width = 1, height = 2, realWidth = 3;
    KyShxFilesManage::CharType type;
    const Shx::stuShxPline* strokes;
    fonts.GetData(text, big, 0xB0A2, width, height, type, strokes, realWidth, false);
    EXPECT_EQ(strokes, nullptr);
    EXPECT_EQ(height, 2);
    fonts.GetData(text, big, 'C', width, height, type, strokes, realWidth, false);
    EXPECT_EQ(strokes, nullptr);
    EXPECT_EQ(height, 12);
    fonts.GetData(text, big, 'C', width, height, type, strokes, realWidth, true);
    EXPECT_EQ(Strokes(strokes), question);
    fonts.GetData(text, big, ' ', width, height, type, strokes, realWidth, true);
    EXPECT_EQ(strokes, nullptr);
    EXPECT_EQ(width, 5);
}

TEST_F(ShxText, SomeFontsTakeTheSpaceOfTheBigFont) {
    const auto information = shx::font_information("f", 8, 2);
    const std::string font = shx::shape_file({information, {65, "", kLetter}});
    const std::int64_t text = Load("gbenor.shx", font), big = Load("txt.shx", font);
    EXPECT_EQ(First(" ", text, big).width, 100);
    EXPECT_EQ(First(" ", text).width, 44);
    EXPECT_EQ(First(" ").width, 50);
}

TEST_F(ShxText, WidthEndsAtTheLastLettersStrokes) {
    const std::int64_t text = Load("t.shx", shx::shape_file({shx::font_information("f", 8, 2), {65, "", kLetter}}));
    struct {
        const char* text;
        double width, realWidth;
    } const cases[] = {{"", 0, 0}, {"%%U", 0, 0}, {"A", 12, 8}, {"AA", 24, 20}, {"%%UAA%%U", 24, 20}};
    for (const auto& c : cases) {
        EXPECT_EQ(fonts.ComputeShxTextWidth(c.text, text, 0, 16, 1, false), c.width) << c.text;
        EXPECT_EQ(fonts.ComputeShxTextWidth(c.text, text, 0, 16, 1, true), c.realWidth) << c.text;
        double width, realWidth;
        EXPECT_TRUE(fonts.ComputeShxTextWidthEx(c.text, text, 0, 32, 0.5, width, realWidth, true));
        EXPECT_EQ(width, c.width);
        EXPECT_EQ(realWidth, c.realWidth);
    }
}

// ---- The library's own fonts ----------------------------------------------------------------------------------------

struct Lettering : ShxText {
    // Draws a line of text with its base line at y and returns where it ends.
    double Draw(const platform::Surface& sheet, const wchar_t* line, double x, double y, double textHeight) {
        const CStringA narrow = KyShxFilesManage::ProcUnicode(line, 0);
        double width, height, realWidth = 0;
        int size;
        KyShxFilesManage::CharType type;
        const Shx::stuShxPline* stroke;
        for (const char* text = narrow;
             fonts.GetData(0, 0, text, width, height, size, type, stroke, realWidth, nullptr); text += size) {
            if (type == KyShxFilesManage::kUnderlineSwitch || type == KyShxFilesManage::kOverlineSwitch) continue;
            const double scale = textHeight / height;
            for (; stroke; stroke = stroke->next) {
                platform::Figure figure;
                for (unsigned i = 0; i < stroke->count; ++i)
                    figure.push_back({x + scale * stroke->x[i], y - scale * stroke->y[i]});
                drawLines(sheet, nullptr, rounded(figure), 1, {0xFFFFFF});
            }
            x += scale * width;
        }
        return x;
    }
};

TEST_F(Lettering, LooksAsItShould) {
    Ky::SetShxFileDir(L"Shx");
    ASSERT_TRUE(fonts.Init());
    picture::Sheet small(47, 15);
    Draw(small, L"Ag%%d 中", 1, 11, 11);
    EXPECT_EQ(picture::text(small), R"(......#................###.....................
......#...............#...#............#.......
.....#.#..............#...#............#.......
.....#.#..............#...#........#########...
.....#.#......#####...#####........#...#..##...
....#...#....#....#................#...#..##...
....#...#....#....#................#...#..##...
...#####.#..#.....#................#######.....
...#.....#..#.....#....................#.......
...#.....#...#....#....................#.......
..#.......#...#..##............................
...............##.#............................
..................#............................
..................#............................
.................##............................
)");

    const wchar_t* const lines[] = {L"The quick brown fox", L"%%u45%%d%%u %%o%%p0.1%%o %%c8", L"東京タワー 日本 ±3×4"};
    picture::Sheet sheet(560, 130);
    double y = 30;
    for (const wchar_t* line : lines) {
        const double end = Draw(sheet, line, 5, y, 24);
        EXPECT_NEAR(end - 5, fonts.ComputeShxTextWidth(CString(line), 0, 0, 24, 1, false), 1e-9);
        y += 40;
    }
    if (const char* folder = std::getenv("KY_PICTURES")) picture::savePng(sheet, folder + "/lettering.png"s);
}
