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
    // Font id 0 stands for the default text font or the default big font, so a test may leave both
    // out once the registry has its defaults.
    Glyph First(const char* text, std::int64_t textFont = 0, std::int64_t bigFont = 0) {
        Glyph glyph{};
        double realWidth = 0;
        int size;
        const Shx::stuShxPline* strokes;
        fonts.GetData(textFont, bigFont, text, glyph.width, glyph.height, size, glyph.type, strokes, realWidth,
                      nullptr);
        // The strokes stay with the font that made them, so they are copied as text and not freed
        // here.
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

// GetCharCode reads one character from the start of the text and tells how many bytes it took, so
// a caller can step through a line. The rows go from plain bytes over percent codes and pairs to
// \U+ and \M+ escapes.
TEST(ShxCode, EachCharacter) {
    struct {
        // An escape that isn't complete is no error: its first sign is taken alone with size 1,
        // and the rest is read as plain text. So "\U+41", with two digits instead of four, gives a
        // backslash. After two percent signs at most three digits count: "%%1234" is 123 and
        // leaves the 4.
        const char* text;
        // The special signs have numbers that depend on the kind of font. The diameter sign is 129
        // in shapes 1.0, 258 in shapes 1.1 and 8709, which is U+2205, in a big font.
        Shx::ShxFileVersion version;
        // Without it, pairs keep the number they have in their code page; with it, they become
        // Unicode: 0xD6D0 turns into 0x4E2D. Two \U+ escapes that form a surrogate pair are then
        // one character of 14 bytes, while a high half without its low half stays alone with 7.
        bool toUnicode;
        // The digit after \M+ names the code page of the four hex digits, so E1A1 gives four
        // different characters under 1, 2, 3 and 4. A lead byte without a second byte isn't
        // dropped: \xB0 becomes 0xFFB0, above the range of single bytes.
        int code, size;
        // It tells of the code and not of the bytes read: "\U+4E2D" sets it with seven plain
        // bytes, and "\U+0041" doesn't.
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
        {"\\M+1B0A1", Shx::kShapes10, false, 0xB0A1, 8, true},
        {"\\M+5B0A1", Shx::kBigfont10, true, 0x554A, 8, true},
        {"\\M+1E1A1", Shx::kBigfont10, true, U'癸', 8, true},
        {"\\M+2E1A1", Shx::kBigfont10, true, U'寣', 8, true},
        {"\\m+3e1a1", Shx::kBigfont10, true, U'聖', 8, true},
        {"\\M+4E1A1", Shx::kBigfont10, true, U'棨', 8, true},
        {"\\M+4E031", Shx::kBigfont10, true, U'伽', 8, true},  // other code pages begin at 40
        {"\\M+3E1A1", Shx::kBigfont10, false, 0xE1A1, 8, true},
        {"%%\\U+00F6", Shx::kShapes10, false, 0xF6, 9},
        {"%%\\U+4e2d", Shx::kBigfont10, true, 0x4E2D, 9, true},
        {"\\U+D83D\\U+DE00", Shx::kBigfont10, true, 0x1F600, 14},
        {"%%\\U+D83D\\U+DE00x", Shx::kBigfont10, true, 0x1F600, 16},
        {"\\U+D83D\\U+D83D", Shx::kBigfont10, true, 0xD83D, 7},
        {"\\M+7B0A1", Shx::kShapes10, false, '\\', 1},
        {"\\M+3E1A", Shx::kShapes10, false, '\\', 1},
    };
    for (const auto& c : cases) {
        // Neither variable has a start value, so GetCharCode has to set both in each case, even at
        // the end of the text.
        int size;
        bool isDoubleByte;
        EXPECT_EQ(KyShxFilesManage::GetCharCode(c.text, c.version, size, isDoubleByte, c.toUnicode), c.code) << c.text;
        EXPECT_EQ(size, c.size) << c.text;
        EXPECT_EQ(isDoubleByte, c.isDoubleByte) << c.text;
    }
}

// Takes text the whole way: ProcUnicode writes it as bytes, and GetCharCode takes the bytes apart
// again. The big font version is used because its special signs have their Unicode numbers, such
// as 0xB0 for the degree sign.
std::u32string ReadBack(const CString& text, int codePage = 0, bool toUnicode = true) {
    const CStringA bytes = KyShxFilesManage::ProcUnicode(text, codePage);
    std::u32string all;
    int size;
    bool isDoubleByte;
    // The bytes are held by a variable of their own because the pointer walks through them. The
    // loop relies on a size of at least 1.
    for (const char* at = bytes; *at; at += size)
        all += static_cast<char32_t>(KyShxFilesManage::GetCharCode(at, Shx::kBigfont10, size, isDoubleByte, toUnicode));
    return all;
}

TEST(ShxCode, OnlyALeadByteOfTheCodePageBeginsAPair) {
    for (const bool toUnicode : {false, true}) {
        SetACP(936);
        EXPECT_TRUE(ReadBack(L"€uro Größe", 0, toUnicode) == U"€uro Größe");
        // In code page 1251 these letters are single bytes that code page 936 would take for lead
        // bytes. Reading them as pairs would give half as many characters.
        SetACP(1251);
        EXPECT_TRUE(ReadBack(L"Привет", 0, toUnicode) == U"Привет");
    }
}

// The first four have pairs of bytes, and 65001 is UTF-8. It has to stay last, because the test of
// characters above U+FFFF goes on with the page its loop set last.
constexpr UINT kCodePages[] = {936, 950, 932, 949, 1250, 1251, 1252, 1253, 1254, 1255, 1256, 1257, 1258, 874, 65001};

TEST(ShxCode, EveryCharacterIsReadBackInEveryCodePage) {
    CString text;
    std::u32string expected;
    // This includes the halves of surrogate pairs. They are kept apart by other signs, so no two
    // of them join into one character.
    for (char32_t c = 1; c < 0x10000; ++c) {
        if (c == '%') continue;  // "%%%p" is "%p"
        // U+00D8 is written as the diameter sign %%c and therefore comes back as U+2205.
        const char32_t read = c == 0xD8 ? 0x2205 : c;
        // The signs around the character are guards. If it were read with a byte too many or too
        // few, the degree sign before it or the plus-minus sign after it would be wrong as well.
        text += CString(L"%%d") + static_cast<wchar_t>(c) + L"%%p";
        expected.append({0xB0, read, 0xB1});
        if (c < 0x80) continue;  // a control code after a percent sign
        // A character directly after one percent sign leaves that sign alone, while after two of
        // them the signs vanish and just the character is left.
        text += CString(L"%") + static_cast<wchar_t>(c) + L" %%" + static_cast<wchar_t>(c);
        expected.append({'%', read, ' ', read});
    }
    for (const UINT page : kCodePages) {
        SetACP(page);
        // The bytes are made for the named page but read under the active one, so the text has to
        // survive even when the two differ.
        for (const int named : {0, 936, 1252}) {  // the host may name another code page
            const std::u32string read = ReadBack(text, named);
            // The place of the first difference, needed just for the message. If the result is
            // merely too long, this is the size of the expected text, where a string still has its
            // closing zero to read.
            const auto at = std::ranges::mismatch(read, expected).in2 - expected.begin();
            EXPECT_TRUE(read == expected) << page << ": U+" << std::hex << std::uint32_t{expected[at]};
        }
    }
}

TEST(ShxCode, ACharacterAboveTheOthersIsOneOfTwoUnits) {
    // The first text holds the character as one wide unit, the second as what FromUtf16 makes of
    // its two halves. Both have to give the same two escapes.
    const CString one(L"a\U0001F600b"),
        two = FromUtf16(std::array<std::uint16_t, 5>{'a', 0xD83D, 0xDE00, 'b', 0}.data());
    for (const UINT page : kCodePages) {
        SetACP(page);
        for (const CString& text : {one, two}) {
            EXPECT_EQ(KyShxFilesManage::ProcUnicode(text, 0), "a\\U+D83D\\U+DE00b");
            EXPECT_EQ(ReadBack(text), U"a\U0001F600b");
        }
    }
    int size;
    bool isDoubleByte;
    // The bytes are UTF-8 and are read under page 65001, which the loop above leaves active. Under
    // another page they would be several characters.
    EXPECT_EQ(KyShxFilesManage::GetCharCode("\xF0\x9F\x98\x80", Shx::kBigfont10, size, isDoubleByte, true), 0x1F600);
    EXPECT_EQ(size, 4);
}

TEST(ShxCode, AnyBytesAreTextAndEachBelongsToOneCharacter) {
    // Pieces of the escapes and some high bytes. Purely random bytes would rarely form even the
    // start of an escape, so three of four bytes come from here.
    const std::string_view likely = "%%\\U+0DM1\xD6\xFF\xE4\xB8";
    // A fixed seed makes a failure come back with the same text.
    std::mt19937 random(1);
    for (int round = 0; round < 20000; ++round) {
        // Two rounds in a row share a code page and differ in toUnicode, so each page is tried
        // both ways. The other bytes run from 1 to 255, as a zero would end the text early.
        SetACP(kCodePages[round / 2 % std::size(kCodePages)]);
        std::string text;
        for (unsigned n = random() % 12; n > 0; --n)
            text += random() % 4 ? likely[random() % likely.size()] : char(1 + random() % 255);
        std::size_t at = 0;
        while (at < text.size()) {
            int size;
            bool isDoubleByte;
            ASSERT_NE(KyShxFilesManage::GetCharCode(&text[at], Shx::kShapes10, size, isDoubleByte, round % 2),
                      KyShxFilesManage::kTextEnd);
            // A size of 0 would keep this loop from ending.
            ASSERT_GE(size, 1);
            at += static_cast<std::size_t>(size);
        }
        // The sizes have to add up exactly. More would mean that a character, such as a lead byte
        // at the end, took the closing zero and the caller read on behind it.
        ASSERT_EQ(at, text.size()) << text;
    }
}

TEST(ShxCode, WideTextKeepsWhatTheCodePageLacks) {
    EXPECT_EQ(KyShxFilesManage::ProcUnicode(L"Ø5 \u2205 \x82\x83 \\U+008C\\U+00D7 ©中 Größe?", 936),
              "%%c5 %%c %%130%%131 \xA1\xC1 \\U+00A9\xD6\xD0 Gr\\U+00F6\\U+00DFe?");
}

TEST_F(ShxText, EachCharacterComesFromItsFontOrIsAQuestionMark) {
    InstallFonts();
    ASSERT_TRUE(fonts.Init());
    const auto information = shx::font_information("f", 8, 2);
    // Both fonts have an A, drawn upwards in the text font and to the right in the big font, so
    // the strokes tell which of them was asked.
    const std::int64_t text = Load("t.shx", shx::shape_file({information, {65, "", "\x14\0"s}, {66, "", "\x24\0"s}}));
    const std::int64_t big = Load("b.shx", shx::big_font({information, {65, "", "\x10\0"s}, {0xB0A1, "", "\x20\0"s}}));
    EXPECT_EQ(First("A", text, big).strokes, "(0,0)(0,2)");
    EXPECT_EQ(First("B", text, big).strokes, "(0,0)(0,4)");
    EXPECT_EQ(First("\xB0\xA1", text, big).strokes, "(0,0)(4,0)");

    // Neither font has a question mark. It comes with a height of 12 instead of their 16, so a
    // caller has to scale by the height returned with each glyph.
    const std::string question = "(0,10)(2,12)(4,12)(6,10)(6,8)(4,6)(4,4) | (4,2)(4,0)";
    for (const char* missing : {"C", "\xB0\xA2"}) {
        EXPECT_EQ(First(missing, text, big).strokes, question);
        EXPECT_EQ(First(missing, text, big).height, 12);
    }
    // The pair A1A1 is the wide space of code page 936. It is as wide as it is high, 16 by 16,
    // while the plain space is half as wide as high, 50 by 100.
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
    // A space has no strokes but isn't missing, so it brings no question mark even when that is
    // allowed.
    fonts.GetData(text, big, ' ', width, height, type, strokes, realWidth, true);
    EXPECT_EQ(strokes, nullptr);
    EXPECT_EQ(width, 5);
}

// Each shape is a line of its own length, by which the test knows it.
TEST_F(ShxText, FontsAreAskedByTheirOwnNumbers) {
    // The length says which font and which number were used: 1 to 7 are in txt, 11, 12, 15 and 16
    // in hztxt, 13 and 14 in taiwan.
    const auto shape = [](unsigned code, int length) {
        return shx::Shape{std::uint16_t(code), "", shx::program({{{0, 0}, {length, 0}}}, 20)};
    };
    const auto information = shx::font_information("f", 8, 2);
    const std::string text = shx::shape_file({information, shape('A', 1), shape(127, 2), shape(128, 3), shape(129, 4),
                                              shape(0xE9, 5), shape(0x201C, 6), shape(0x4E00, 7)});
    const std::string hztxt = shx::big_font(
        {information, shape(0xA1AB, 16), shape(0xA1B0, 11), shape(0xD6D0, 12), shape(0xC7D1, 15)});  // ～ “ 中
    // The number 0xD6D0 is in hztxt too, with another length. So a right number that is sent to
    // the wrong font shows up as well.
    const std::string taiwan = shx::big_font({information, shape(0xA4A4, 13), shape(0xD6D0, 14)});   // 中 in 950
    Write("txt.shx", text);
    Write("hztxt.shx", hztxt);
    Write("taiwan.shx", taiwan);
    ASSERT_TRUE(fonts.Init());
    const std::int64_t own = fonts.LoadShxFile(L"taiwan", true, true, nullptr);
    // No such file exists, so the default big font stands in and gives the same 12 as font 0.
    const std::int64_t missing = fonts.LoadShxFile(L"missing", true, true, nullptr);
    // The question mark doesn't start with a line along the base line, so length() can't read it
    // and gives 0.
    constexpr int kQuestion = 0;
    const struct {
        // The default big font is asked by its 936 number whatever page is active, while a big
        // font the caller names is asked by the number of the active page or of the \M+ escape. So
        // the same character is 13 in taiwan under 950 and 14 under 936. Page 1252 has no number
        // for it, and the default font draws it. U+10041 must not lose its upper part, or it would
        // be drawn as 0x41, the A of length 1.
        const wchar_t* text;
        UINT page;
        std::int64_t bigFont;
        int length;
    } cases[] = {
        {L"中", 936, 0, 12},
        {L"中", 950, 0, 12},
        {L"中", 932, 0, 12},
        {L"中", 949, 0, 12},
        {L"中", 1252, 0, 12},
        {L"中", 65001, 0, 12},
        {L"中", 950, missing, 12},
        {L"中", 950, own, 13},
        {L"中", 936, own, 14},
        {L"中", 1252, own, 12},
        {L"一", 936, 0, 7},
        {L"\\M+5D6D0", 936, 0, 12},
        {L"\\M+5D6D0", 1252, 0, 12},
        {L"\\M+2A4A4", 936, 0, 12},
        {L"\\M+2A4A4", 936, own, 13},
        {L"\\M+3C7D1", 936, 0, kQuestion},  // 한
        {L"“", 936, 0, 11},
        {L"“", 1252, 0, 6},
        {L"～", 936, 0, 16},
        {L"〜", 936, 0, 16},  // U+301C
        {L"〜", 932, 0, 16},
        {L"é", 936, 0, 5},
        {L"é", 1252, 0, 5},
        {L"é", 65001, 0, 5},
        {L"É", 1252, 0, kQuestion},
        {L"한", 949, 0, kQuestion},  // C7D1 there
        {L"\U0001F600", 936, 0, kQuestion},
        {L"\U00010041", 936, 0, kQuestion},
    };
    const auto length = [&](const wchar_t* character, std::int64_t bigFont) {
        const std::string strokes = First(KyShxFilesManage::ProcUnicode(character, 0), 0, bigFont).strokes;
        int twice = 0;
        // Coordinates come out doubled, so a line of length 12 ends at 24 and is halved again.
        return std::sscanf(strokes.c_str(), "(0,0)(%d,0)", &twice) == 1 ? twice / 2 : kQuestion;
    };
    for (const auto& c : cases) {
        SetACP(c.page);
        EXPECT_EQ(length(c.text, c.bigFont), c.length) << ToUtf8(c.text) << " in " << c.page;
    }
    for (const UINT page : kCodePages) {
        SetACP(page);
        // One number for three signs: degree 2, plus-minus 3 and diameter 4 give 2 + 30 + 400 =
        // 432. Sign and percent code have to agree on each page.
        EXPECT_EQ(length(L"°", 0) + 10 * length(L"±", 0) + 100 * length(L"∅", 0), 432) << page;
        EXPECT_EQ(length(L"%%d", 0) + 10 * length(L"%%p", 0) + 100 * length(L"%%c", 0), 432) << page;
        const Glyph wide = First(KyShxFilesManage::ProcUnicode(L"\x3000", 0)), space = First(" ");
        EXPECT_EQ(wide.strokes, "") << page;
        // Blanks may come from fonts of different heights, so only width in relation to height can
        // be compared.
        EXPECT_EQ(wide.width / wide.height, 1) << page;
        for (const wchar_t* blank : {L"\xA0", L"\x2009", L"\x202F"}) {
            const Glyph narrow = First(KyShxFilesManage::ProcUnicode(blank, 0));
            EXPECT_EQ(narrow.strokes, "") << page;
            EXPECT_EQ(narrow.width / narrow.height, space.width / space.height) << page;
        }
        // These characters steer the layout or join others. They have to be empty and without
        // width, not question marks or spaces.
        for (const wchar_t* unseen : {L"\x200B", L"\x200F", L"\x202A", L"\x2060", L"\xFE0F", L"\xFEFF"}) {
            const Glyph nothing = First(KyShxFilesManage::ProcUnicode(unseen, 0));
            EXPECT_EQ(nothing.strokes, "") << page;
            EXPECT_EQ(nothing.width, 0) << page;
        }
    }
    ASSERT_TRUE(fonts.SetDefaultBigText(L"taiwan"));
    SetACP(1252);
    // Taiwan is the default big font now, but 12 is the length of the shape in hztxt. So hztxt
    // still helps out where the active page has no number for the character.
    EXPECT_EQ(length(L"中", 0), 12);
}

TEST_F(ShxText, SomeFontsTakeTheSpaceOfTheBigFont) {
    const auto information = shx::font_information("f", 8, 2);
    // Both files have the same bytes, so the difference in the blank can only come from the names
    // they are loaded by.
    const std::string font = shx::shape_file({information, {65, "", kLetter}});
    const std::int64_t text = Load("gbenor.shx", font), big = Load("txt.shx", font);
    // Under this name the text font takes the blank of the big font, 100 here, if there is one;
    // alone it has 44.
    EXPECT_EQ(First(" ", text, big).width, 100);
    EXPECT_EQ(First(" ", text).width, 44);
    EXPECT_EQ(First(" ").width, 50);
}

TEST_F(ShxText, TheUsualTextFontHasABlankOfItsOwn) {
    const auto information = shx::font_information("f", 8, 2);
    // The width is given for a height of 100. An advance of 3 is 6 in doubled units, and 6 / 16 *
    // 100 = 37.5. A blank that doesn't advance counts as none and gives 100, and under another
    // file name the blank in the file is ignored in favour of 50.
    const struct {
        const char* name;
        std::vector<shx::Shape> shapes;
        double width;
    } cases[] = {{"txt.shx", {information, {32, "", shx::program({}, 3)}}, 37.5},
                 {"txt.shx", {information, {32, "", shx::program({}, 0)}}, 100},
                 {"txt.shx", {information, {65, "", kLetter}}, 100},
                 {"other.shx", {information, {32, "", shx::program({}, 3)}}, 50}};
    for (const auto& c : cases) {
        EXPECT_EQ(First(" ", Load(c.name, shx::shape_file(c.shapes))).width, c.width) << c.name;
        // Without this the next txt.shx would be the one already loaded, since a known name isn't
        // read again.
        fonts.Clear();
    }
    Ky::SetShxFileDir(L"Shx");
    ASSERT_TRUE(fonts.Init());
    // The default font and the same font loaded by its name must not differ in their blank.
    EXPECT_EQ(First(" ", fonts.LoadShxFile(L"txt", false, false, nullptr)).width, First(" ").width);
}

TEST_F(ShxText, WidthEndsAtTheLastLettersStrokes) {
    InstallFonts();
    ASSERT_TRUE(fonts.Init());
    const std::int64_t text = Load("t.shx", shx::shape_file({shx::font_information("f", 8, 2), {65, "", kLetter}}));
    // The text height equals the font height, 16, so an A counts with its own 12 and 8. Two of
    // them end at 12 + 8 = 20. A space counts in full both ways, 12 + 8 = 20. B is missing, and
    // its question mark, 10 wide and drawn up to 6 at height 12, is scaled by 16 / 12 to 13.33 and
    // 8.
    struct {
        const char* text;
        double width, realWidth;
    } const cases[] = {{"", 0, 0},
                       {"%%U", 0, 0},
                       {"A", 12, 8},
                       {"AA", 24, 20},
                       {"%%UAA%%U", 24, 20},
                       {"A ", 20, 20},
                       {"AAB", 24 + 16 * 10 / 12., 24 + 8}};
    for (const auto& c : cases) {
        EXPECT_DOUBLE_EQ(fonts.ComputeShxTextWidth(c.text, text, 0, 16, 1, false), c.width) << c.text;
        EXPECT_DOUBLE_EQ(fonts.ComputeShxTextWidth(c.text, text, 0, 16, 1, true), c.realWidth) << c.text;
        double width, realWidth;
        // Twice the height at half the width factor gives the same widths as above, which checks
        // both arguments together.
        EXPECT_TRUE(fonts.ComputeShxTextWidthEx(c.text, text, 0, 32, 0.5, width, realWidth, true));
        EXPECT_DOUBLE_EQ(width, c.width);
        EXPECT_DOUBLE_EQ(realWidth, c.realWidth);
    }
}

// ---- The library's own fonts ----------------------------------------------------------------------------------------

TEST_F(ShxText, TheUsualFontsHaveEveryCharacterOfMostCodePages) {
    Ky::SetShxFileDir(L"Shx");
    ASSERT_TRUE(fonts.Init());
    // Returns the address of the strokes and not a copy. A font keeps a finished glyph, so equal
    // addresses mean the same glyph, which is how the question mark is recognised below.
    const auto strokesOf = [&](std::wstring character) {
        double width, height, realWidth;
        int size;
        KyShxFilesManage::CharType type;
        const Shx::stuShxPline* strokes;
        fonts.GetData(0, 0, KyShxFilesManage::ProcUnicode(character.c_str(), 0), width, height, size, type, strokes,
                      realWidth, nullptr);
        return strokes;
    };
    for (const UINT page : {932, 936, 949, 950, 1250, 1251, 1252, 1253, 1254, 1257, 1258}) {
        SetACP(page);
        // No font here has this character, so what comes back is the question mark. It is fetched
        // anew for each page.
        const auto* const question = strokesOf(L"\U00010041");
        std::wstring missing;
        for (wchar_t c = 0xA1; c < 0xFFFF; ++c) {
            // The private use area has no fixed characters, so a font can't be expected to draw
            // them.
            const bool isPrivate = c >= 0xE000 && c < 0xF900;
            // A character counts as missing only if the page can write it at all.
            if (!isPrivate && platform::bytesOf(page, c) && strokesOf({c}) == question) missing += c;
        }
        EXPECT_EQ(ToUtf8(missing.c_str()), page == 949 ? "ː⅜\u3164" : "") << page;
    }
}

struct Lettering : ShxText {
    // Draws a line of text with its base line at y and returns where it ends.
    double Draw(const platform::Surface& sheet, const wchar_t* line, double x, double y, double textHeight) {
        // It has to outlive the loop, which walks through its bytes.
        const CStringA narrow = KyShxFilesManage::ProcUnicode(line, 0);
        double width, height, realWidth = 0;
        int size;
        KyShxFilesManage::CharType type;
        const Shx::stuShxPline* stroke;
        for (const char* text = narrow;
             fonts.GetData(0, 0, text, width, height, size, type, stroke, realWidth, nullptr); text += size) {
            // The switches have nothing to draw and no width. The loop still steps over their
            // bytes, as continue goes on with text += size.
            if (type == KyShxFilesManage::kUnderlineSwitch || type == KyShxFilesManage::kOverlineSwitch) continue;
            // The scale is worked out for each glyph, since characters of one line may come from
            // fonts of different heights.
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
    // With the base line at 11 and a height of 11, capitals reach the top row, and the tail of the
    // g goes below row 11.
    Draw(small, L"Ag%%d 中", 1, 11, 11);
    EXPECT_EQ(picture::text(small), R"(......#..................##....................
......##................#..#............#......
.....#.#................#..#.........########..
.....#..#......####.#...#..#.........#..#...#..
.....#..#.....##...##....##..........#..#...#..
....#....#....#.....#................#..#...#..
....#....#....#.....#................#..#...#..
...#######....#.....#................########..
...#......#...#.....#................#..#......
...#......#...#.....#...................#......
..#........#..##...##...................#......
...........#...####.#...................#......
....................#..........................
...................#...........................
...............#####...........................
)");

    picture::Sheet signs(48, 9);
    Draw(signs, L"■□▲△", 1, 10, 12);
    EXPECT_EQ(picture::text(signs), R"(................................................
....#######......#####.........#...........#....
....#######......#...#........###..........#....
....#######......#...#........###.........#.#...
....#######......#...#.......#####........#.#...
....#######......#...#.......#####.......#...#..
....#######......#...#......#######......#####..
....#######......#####..........................
................................................
)");

    const wchar_t* const lines[] = {L"The quick brown fox", L"%%u45%%d%%u %%o%%p0.1%%o %%c8", L"東京タワー 日本 ±3×4"};
    picture::Sheet sheet(560, 130);
    double y = 30;
    for (const wchar_t* line : lines) {
        const double end = Draw(sheet, line, 5, y, 24);
        // Draw adds up the scaled advances itself, so this holds the measured width against what
        // is really drawn, with switches, percent codes and wide characters in the line.
        EXPECT_NEAR(end - 5, fonts.ComputeShxTextWidth(CString(line), 0, 0, 24, 1, false), 1e-9);
        y += 40;
    }
    // Pictures are written only if the environment names a folder for them, so a usual run leaves
    // no files behind.
    if (const char* folder = std::getenv("KY_PICTURES")) picture::savePng(sheet, folder + "/lettering.png"s);
}
