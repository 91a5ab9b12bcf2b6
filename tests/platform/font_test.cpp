// Fonts as callers meet them: a context with a selected font, asked for outlines, measures, tables and faces.
#include "platform/font.h"

#include <gmock/gmock.h>

#include <cmath>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <random>
#include <set>

#include "platform/test.h"
#include "tests/platform/Type1Font.h"

namespace fs = std::filesystem;
using platform::Resource;
namespace test = platform::test;

namespace {
// The numbers expected below are those of these fonts, so the machine must have them installed.
const std::string kFonts = "/usr/share/fonts/truetype/dejavu/";
// Each pair holds the fraction first and then the whole number, so {0, 1} is one.
constexpr MAT2 kIdentity{{0, 1}, {0, 0}, {0, 0}, {0, 1}};

// Keeps the low byte of each character, which is enough for names in plain ASCII.
std::string narrow(const CString& text) {
    std::string result;
    for (int i = 0; i < text.GetLength(); ++i) result += static_cast<char>(text[i]);
    return result;
}

// Holds a context and asks it about the font that choose() selected last. Each call of outline()
// also fills metrics, so a case reads those right after the glyph that it means; records() goes
// through outline() and changes them as well.
struct Fonts : testing::Test {
    Fonts() { dc.CreateCompatibleDC(nullptr); }
    // The em of DejaVu Sans has 2048 units, so with the default height one pixel is one design
    // unit and the results can be compared with the numbers in the font. The CFont ends with this
    // call while it is still selected, and the context goes on using it.
    bool choose(const wchar_t* face, int height = -2048, int weight = 400, BYTE italic = 0, BYTE charset = 0) {
        CFont next;
        if (!next.CreateFont(height, 0, 0, 0, weight, italic, 0, 0, charset, 0, 0, 0, 0, face)) return false;
        dc.SelectObject(&next);
        return true;
    }
    std::string face() {
        CString name;
        dc.GetTextFace(name);
        return narrow(name);
    }
    OUTLINETEXTMETRICW measures() {
        OUTLINETEXTMETRICW m{};
        EXPECT_GE(GetOutlineTextMetricsW(dc.GetSafeHdc(), sizeof m, &m), 232u);
        return m;
    }
    // Asks twice, first for the size and then for the bytes, and expects the same size both times.
    // A failure gives a single byte 1, which can't be mistaken for a blank glyph, whose result is
    // empty, nor for a real outline, which begins with a header of 16 bytes.
    std::vector<BYTE> outline(UINT code, UINT format = GGO_NATIVE) {
        const DWORD size = dc.GetGlyphOutline(code, format, &metrics, 0, nullptr, &kIdentity);
        if (size == GDI_ERROR) return {1};
        std::vector<BYTE> bytes(size);
        EXPECT_EQ(dc.GetGlyphOutline(code, format, &metrics, size, bytes.data(), &kIdentity), size);
        return bytes;
    }
    // "start 1,2 line 3,4 5,6 curve 7,8 1,2", a line of text for each contour
    std::string records(UINT code) {
        const std::vector<BYTE> bytes = outline(code);
        std::string result;
        const auto add = [&](const BYTE* at) {
            POINTFX p;
            // Copied out, since the bytes need not be aligned for the structure.
            std::memcpy(&p, at, sizeof p);
            EXPECT_EQ(p.x.fract + p.y.fract, 0);
            result += " " + std::to_string(p.x.value) + "," + std::to_string(p.y.value);
        };
        for (std::size_t at = 0; at < bytes.size();) {
            TTPOLYGONHEADER header;
            std::memcpy(&header, &bytes[at], sizeof header);
            EXPECT_EQ(header.dwType, TT_POLYGON_TYPE);
            result += "start";
            add(&bytes[at + 8]);
            // The size in the header counts the header itself and all records of its contour, so
            // this is where the next contour begins.
            const std::size_t end = at + header.cb;
            // The start point is the last 8 of the 16 bytes of the header. Each record after it
            // has 4 bytes for its kind and its number of points, then 8 bytes a point.
            for (at += 16; at < end;) {
                WORD head[2];
                std::memcpy(head, &bytes[at], sizeof head);
                result += head[0] == TT_PRIM_LINE ? " line" : " curve";
                at += 4;
                for (int i = 0; i < head[1]; ++i, at += 8) add(&bytes[at]);
            }
            // The records must fill the contour exactly; one that ran over would have moved past
            // the end.
            EXPECT_EQ(at, end);
            result += "\n";
        }
        return result;
    }

    CDC dc;
    GLYPHMETRICS metrics{};
};

// A folder of font files that takes the place of the machine's own.
struct Folder {
    Folder() { fs::create_directories(path); }
    ~Folder() { fs::remove_all(path); }
    fs::path path = fs::temp_directory_path() / ("fonts-" + std::to_string(::getpid()));
};
}  // namespace

TEST_F(Fonts, OutlinesComeInDesignUnits) {
    ASSERT_TRUE(choose(L"DejaVu Sans"));
    EXPECT_EQ(records('L'), "start 201,1493 line 403,1493 403,170 1130,170 1130,0 201,0\n");
    EXPECT_EQ(metrics.gmCellIncX, 1141);
    EXPECT_EQ(metrics.gmptGlyphOrigin, (POINT{201, 1493}));
    // The box follows from the points: 1130 - 201 = 929 wide and 1493 high. The origin is its
    // upper left corner.
    EXPECT_EQ(metrics.gmBlackBoxX, 929u);
    EXPECT_EQ(metrics.gmBlackBoxY, 1493u);
    // Control points up to the next point on the curve make one record; the last one ends on the start.
    EXPECT_EQ(records('o'),
              "start 627,991 curve 479,991 307,760 307,559 curve 307,358 478,127 627,127 curve 774,127 946,359 946,559 "
              "curve 946,758 774,991 627,991\n"
              "start 627,1147 curve 867,1147 1141,835 1141,559 curve 1141,284 867,-29 627,-29 curve 386,-29 113,284 "
              "113,559 curve 113,835 386,1147 627,1147\n");
}

TEST_F(Fonts, GlyphsThatAreEmptyMissingOrImpossible) {
    ASSERT_TRUE(choose(L"DejaVu Sans"));
    // Control characters behave like the space: no outline, but the same advance. Their box is
    // still one pixel and not zero.
    for (const UINT blank : {'\0', '\t', '\n', '\r', '\x1F', '\x7F', ' '}) {
        EXPECT_TRUE(outline(blank).empty()) << blank;
        EXPECT_EQ(metrics.gmCellIncX, 651) << blank;
    }
    EXPECT_EQ(metrics.gmBlackBoxX, 1u);
    EXPECT_EQ(metrics.gmBlackBoxY, 1u);
    EXPECT_EQ(metrics.gmptGlyphOrigin, (POINT{0, 1}));
    // No face has this character, so it is drawn as glyph 0, the sign for a missing one.
    EXPECT_EQ(outline(0xE123), outline(0, GGO_NATIVE | GGO_GLYPH_INDEX)) << "a private character";

    BYTE bytes[4];
    const HDC context = dc.GetSafeHdc();
    // There is no glyph of this number. The calls after it fail for a buffer of 4 bytes that is
    // too small, for a format that asks for a bitmap, and for a missing context.
    EXPECT_EQ(GetGlyphOutlineW(context, 0xFFFF, GGO_NATIVE | GGO_GLYPH_INDEX, nullptr, 0, nullptr, &kIdentity),
              GDI_ERROR);
    EXPECT_EQ(GetGlyphOutlineW(context, 'L', GGO_NATIVE, nullptr, sizeof bytes, bytes, &kIdentity), GDI_ERROR);
    EXPECT_EQ(GetGlyphOutlineW(context, 'L', 1, nullptr, 0, nullptr, &kIdentity), GDI_ERROR);
    EXPECT_EQ(GetGlyphOutlineW(nullptr, 'L', GGO_NATIVE, nullptr, 0, nullptr, &kIdentity), GDI_ERROR);
}

TEST_F(Fonts, NegativeHeightsAreOfTheEmPositiveOnesOfTheCell) {
    // The cell of this face is 2384 high for an em of 2048, so both heights must lead to the same
    // size and the same measures.
    for (const int height : {-2048, 2384}) {
        ASSERT_TRUE(choose(L"DejaVu Sans", height));
        EXPECT_EQ(measures().otmTextMetrics.tmHeight, 2384);
        EXPECT_EQ(measures().otmTextMetrics.tmAscent, 1901);
        EXPECT_EQ(measures().otmAscent, 1901);
        EXPECT_EQ(measures().otmTextMetrics.tmAveCharWidth, 1038);
    }
    ASSERT_TRUE(choose(L"DejaVu Sans", -1024));
    outline('L');
    EXPECT_EQ(metrics.gmCellIncX, 571);  // 570.5
    // At half size the corner is at 100.5 and 746.5. The box grows outwards to whole pixels, so
    // the left side goes down to 100 and the top up to 747.
    EXPECT_EQ(metrics.gmptGlyphOrigin, (POINT{100, 747}));
}

TEST_F(Fonts, ChoosesTheFamilysOwnFaces) {
    const struct {
        const wchar_t* face;
        int weight;
        BYTE italic;
        const char* chosen;
        // 1141 is the regular face and 1305 the bold one. The name that the context reports is the
        // same for both, so only the width shows that the weight was respected, also for the
        // substitute of an unknown name.
        int widthOfL;  // tells the faces of a family apart
    } cases[] = {
        {L"DejaVu Sans", 400, 0, "DejaVu Sans", 1141},
        {L"dejavu SANS", 700, 0, "DejaVu Sans", 1305},
        {L"DejaVu Sans Condensed", 400, 0, "DejaVu Sans Condensed", 1026},
        {L"@DejaVu Serif", 400, 255, "@DejaVu Serif", 1360},
        {L"No Such Face", 700, 0, "DejaVu Sans", 1305},
        {L"", 400, 0, "DejaVu Sans", 1141},
    };
    for (const auto& c : cases) {
        ASSERT_TRUE(choose(c.face, -2048, c.weight, c.italic));
        // The name comes back in the face's own spelling, whatever case was asked for. An @ in
        // front is kept, and an unknown name is answered with the face that took its place.
        EXPECT_EQ(face(), c.chosen);
        outline('L');
        EXPECT_EQ(metrics.gmCellIncX, c.widthOfL) << c.chosen << c.weight;
    }
    test::set_substitute(L"DejaVu Serif");
    ASSERT_TRUE(choose(L"No Such Face"));
    EXPECT_EQ(face(), "DejaVu Serif");
}

TEST_F(Fonts, AMissingFaceGivesWayToOneWhoseLettersAreAsWide) {
    const std::pair<std::wstring, std::string> cases[] = {
        {L"Arial", "Liberation Sans"},
        {L"ARIAL narrow", "Liberation Sans Narrow"},
        {L"Calibri", "Carlito"},
        {L"Times New Roman", "Liberation Serif"},
        {L"Courier New", "Liberation Mono"},
        {L"Cambria", "Caladea"},
    };
    const Folder folder;
    // Adds a font file and makes the folder the source of fonts again, so that the new file is
    // seen. The circle's radius serves as a mark, as the advance is twice the radius.
    const auto install = [&](const std::string& family, const std::string& weight, int radius) {
        std::ofstream(folder.path / (family + weight + ".pfa"), std::ios::binary)
            << type1FontWithCircle(radius, family, weight);
        test::use_fonts(folder.path);
    };
    install("DejaVu Sans", "Regular", 100);
    ASSERT_TRUE(choose(L"Arial"));
    // None of the faces with the right widths is there yet, so the general substitute is used.
    // Arimo, installed next, goes before it.
    EXPECT_EQ(face(), "DejaVu Sans");
    install("Arimo", "Regular", 200);
    ASSERT_TRUE(choose(L"Arial"));
    EXPECT_EQ(face(), "Arimo");
    // From here on Liberation Sans is there too, and the loop below expects it for Arial although
    // Arimo is still installed.
    for (const auto& [missing, other] : cases) install(other, "Regular", 200);
    install("Liberation Sans", "Bold", 300);
    for (const auto& [missing, other] : cases) {
        ASSERT_TRUE(choose(missing.c_str()));
        EXPECT_EQ(face(), other);
        ASSERT_TRUE(choose((L"@" + missing).c_str()));
        EXPECT_EQ(face(), "@" + other);
    }
    ASSERT_TRUE(choose(L"Arial", -1000, 700));
    outline('O');
    // The bold file has a radius of 300 in an em of 1000, so its advance at this height is 600;
    // the regular one would give 400.
    EXPECT_EQ(metrics.gmCellIncX, 600) << "the bold one";
    install("Arial", "Regular", 400);
    ASSERT_TRUE(choose(L"Arial", -1000, 700));
    // Only a regular Arial exists while bold is asked for. The right family still goes before a
    // bold face of another one.
    EXPECT_EQ(face(), "Arial") << "no longer missing";
}

TEST_F(Fonts, ANameMayFillItsRecord) {
    // Has a piece of the heap to itself, so that the address sanitizer notices a read past the
    // record.
    const auto wanted = std::make_unique<LOGFONTW>();
    std::ranges::fill(wanted->lfFaceName, L'x');  // no end, and nothing behind it
    CFont font;
    ASSERT_TRUE(font.CreateFontIndirect(wanted.get()));
    dc.SelectObject(&font);
    EXPECT_EQ(face(), "DejaVu Sans");
}

TEST_F(Fonts, ListsFacesByCharset) {
    std::multiset<std::string> found;
    const auto list = [&](BYTE charset) {
        LOGFONTW wanted{};
        wanted.lfCharSet = charset;
        found.clear();
        EnumFontFamiliesExW(
            dc.GetSafeHdc(), &wanted,
            [](const LOGFONTW* font, const void*, DWORD type, LPARAM data) {
                // The result is a multiset, so a face that is listed several times is also counted
                // several times. Returning 1 asks for the next one.
                if (type & TRUETYPE_FONTTYPE)
                    reinterpret_cast<std::multiset<std::string>*>(data)->insert(narrow(font->lfFaceName));
                return 1;
            },
            reinterpret_cast<LPARAM>(&found), 0);
    };
    constexpr BYTE greek = 161, chinese = 134;
    list(greek);
    EXPECT_EQ(found.count("DejaVu Sans"), 1u);
    list(chinese);
    EXPECT_EQ(found.count("DejaVu Sans"), 0u);
    EXPECT_EQ(found.count("WenQuanYi Micro Hei"), 1u);
    list(DEFAULT_CHARSET);
    // Without a particular charset the face is listed once for each that it covers, hence more
    // than five times.
    EXPECT_GT(found.count("DejaVu Sans"), 5u);
}

TEST_F(Fonts, WhatTheFaceLacksComesFromAnother) {
    constexpr BYTE chinese = 134;
    constexpr UINT kMiddle = 0x4E2D, kDiameter = 0x2205, kCelsius = 0x2103, kPrivate = 0xE123;
    const struct {
        const wchar_t* face;
        BYTE charset;
        UINT character;
        const wchar_t* from;
    } cases[] = {
        {L"WenQuanYi Micro Hei", chinese, kCelsius, L"DejaVu Sans"},  // it has this only as a blank
        {L"No Such Face", chinese, kMiddle, L"WenQuanYi Micro Hei"},
        {L"DejaVu Serif", chinese, kMiddle, L"WenQuanYi Micro Hei"},
        {L"DejaVu Serif", 0, kMiddle, L"WenQuanYi Micro Hei"},
        {L"DejaVu Serif", chinese, 'A', L"DejaVu Serif"},
        {L"DejaVu Serif", chinese, kDiameter, L"DejaVu Sans"},
    };
    // Takes the outline from the face that should supply the character, then asks for the same
    // character through the other face. Both are selected at the same height, so the bytes must be
    // equal.
    for (const auto& c : cases) {
        ASSERT_TRUE(choose(c.from));
        const std::vector<BYTE> expected = outline(c.character);
        ASSERT_TRUE(choose(c.face, -2048, 400, 0, c.charset));
        EXPECT_EQ(outline(c.character), expected) << &c - cases;
    }
    const std::vector<BYTE> missing = outline(0, GGO_NATIVE | GGO_GLYPH_INDEX);
    EXPECT_EQ(outline(kPrivate), missing);
    EXPECT_NE(outline(kMiddle), missing);
    test::font_linking(false);
    // With linking off, a character that another face supplied a moment ago turns into the sign
    // for a missing one.
    EXPECT_EQ(outline(kMiddle), missing);
    ASSERT_TRUE(choose(L"WenQuanYi Micro Hei"));
    // The ideographic space has no outline by nature. An empty result alone must not make it count
    // as missing.
    EXPECT_TRUE(outline(0x3000).empty()) << "a blank that is one";
}

// The user reads Japanese, as drawings do whose character set has no language of its own.
TEST_F(Fonts, OtherFacesAreAskedInTheOrderForTheLanguage) {
    const Folder folder;
    std::ofstream file(folder.path / "fonts.conf");
    file << "<fontconfig><dir>/usr/share/fonts/truetype</dir>";
    for (const auto& [language, face] : {std::pair("zh-cn", "DejaVu Sans Mono"), std::pair("ja", "DejaVu Serif")})
        file << "<match><test name='lang'><string>" << language << "</string></test>"
             << "<edit name='family' mode='prepend' binding='strong'><string>" << face << "</string></edit></match>";
    // The stream stays open until the case ends, so without the flush fontconfig could read half a
    // file.
    file << "</fontconfig>" << std::flush;
    // Both variables must be set before the first font is chosen, because fontconfig reads them
    // when it starts.
    setenv("FONTCONFIG_FILE", (folder.path / "fonts.conf").c_str(), true);
    setenv("FC_LANG", "ja", true);
    test::set_substitute(L"WenQuanYi Micro Hei");

    constexpr UINT kArmenian = 0x531;
    constexpr BYTE latin = 0, japanese = 128, chinese = 134;
    // Charset 134 stands for zh-cn, which the file above gives the Mono face, and 128 for ja with
    // the Serif. Charset 0 names no language, so the user's own, ja, decides and gives the Serif
    // again.
    for (const auto& [charset, from] : {std::pair(chinese, L"DejaVu Sans Mono"), std::pair(japanese, L"DejaVu Serif"),
                                        std::pair(latin, L"DejaVu Serif")}) {
        ASSERT_TRUE(choose(from));
        const std::vector<BYTE> expected = outline(kArmenian);
        ASSERT_TRUE(choose(L"WenQuanYi Micro Hei", -2048, 400, 0, charset));
        EXPECT_EQ(outline(kArmenian), expected) << int(charset);
    }
    test::set_substitute(L"No Such Face");
    ASSERT_TRUE(choose(L"SimSun", -2048, 400, 0, chinese));
    // Neither the wanted face nor the substitute exists. The first face in the order for Chinese
    // is then taken.
    EXPECT_EQ(face(), "DejaVu Sans Mono");
}

// A face that draws the ideographs from 0x56C0 to 0x56FF, and no other.
TEST_F(Fonts, IdeographsComeFromAFaceThatCoversTheCharacterSet) {
    constexpr UINT kCountry = 0x56FD;
    const Folder folder;
    std::ifstream in(kFonts + "DejaVuSans.ttf", std::ios::binary);
    std::string few{std::istreambuf_iterator<char>(in), {}};
    const std::string symbols{0, 0, 0x4D, char(0xC0), 0, 0, 0x4D, char(0xFF)};
    const std::size_t range = few.find(symbols);
    ASSERT_NE(range, few.npos);
    // Changes the range 0x4DC0 to 0x4DFF into 0x56C0 to 0x56FF. The glyphs stay as they were, so
    // for 0x56FD this face now draws a symbol that differs from the real ideograph.
    few[range + 2] = few[range + 6] = 0x56;
    std::ofstream(folder.path / "few.ttf", std::ios::binary) << few;
    fs::copy("/usr/share/fonts/truetype/wqy/wqy-microhei.ttc", folder.path);
    test::use_fonts(folder.path);

    ASSERT_TRUE(choose(L"WenQuanYi Micro Hei"));
    const std::vector<BYTE> expected = outline(kCountry), letter = outline('A');
    ASSERT_TRUE(choose(L"DejaVu Sans", -2048, 400, 0, 134));
    // The font is asked for with the Chinese charset, so the few false ideographs of the face are
    // passed over for a face that covers the set. Its letters are still its own.
    EXPECT_EQ(outline(kCountry), expected);
    EXPECT_NE(outline('A'), letter);
    ASSERT_TRUE(choose(L"DejaVu Sans"));
    // Without that charset the face's own glyph is used, false as it is.
    EXPECT_NE(outline(kCountry), expected);
}

TEST_F(Fonts, ForColumnsIdeographsAreTurnedToTheLeft) {
    constexpr UINT kOne = 0x4E00, kBracket = 0xFF08;
    ASSERT_TRUE(choose(L"WenQuanYi Micro Hei"));
    const std::vector<BYTE> letter = outline('A'), bracket = outline(kBracket);
    outline(kOne);
    EXPECT_EQ(metrics.gmptGlyphOrigin, (POINT{168, 896}));
    EXPECT_EQ(metrics.gmBlackBoxX, 1704u);
    ASSERT_TRUE(choose(L"@WenQuanYi Micro Hei"));
    EXPECT_EQ(outline('A'), letter);
    EXPECT_EQ(outline(kBracket), bracket) << "the face has no form for columns";
    // The stroke was 1704 wide and lay flat. Turned it is 152 wide and 1704 high, while the
    // advance stays at the full em. Letters, checked before, are not turned.
    const std::string turned = records(kOne);
    EXPECT_EQ(metrics.gmCellIncX, 2048);
    EXPECT_EQ(metrics.gmptGlyphOrigin, (POINT{845, 1565})) << turned;
    EXPECT_EQ(metrics.gmBlackBoxX, 152u);
    EXPECT_EQ(metrics.gmBlackBoxY, 1704u);
    ASSERT_TRUE(choose(L"@DejaVu Sans"));
    // DejaVu Sans has no such character. The one that it borrows must be turned just as in its own
    // face.
    EXPECT_EQ(records(kOne), turned) << "also from another face";
}

TEST_F(Fonts, GivesRawTables) {
    // The letters of the name in order, the first in the highest byte.
    constexpr DWORD cmap = 0x636D6170, none = 0x58585858;
    ASSERT_TRUE(choose(L"DejaVu Sans"));
    const HDC context = dc.GetSafeHdc();
    const DWORD size = GetFontData(context, cmap, 0, nullptr, 0);
    ASSERT_NE(size, GDI_ERROR);
    std::vector<BYTE> table(size + 10);
    EXPECT_EQ(GetFontData(context, cmap, 0, table.data(), size + 10), size);
    // Asks for 10 bytes where only 3 are left and puts them behind the table, into the spare room
    // of the buffer. There they are compared with the table's own last three.
    EXPECT_EQ(GetFontData(context, cmap, size - 3, table.data() + size, 10), 3u);
    EXPECT_EQ(table[0] << 8 | table[1], 0);  // the version, then the number of subtables
    EXPECT_EQ(table[2] << 8 | table[3], 5);
    EXPECT_TRUE(std::equal(&table[size - 3], &table[size], &table[size]));
    EXPECT_EQ(GetFontData(context, none, 0, nullptr, 0), GDI_ERROR);
    // An offset behind the end is an error and not an empty answer.
    EXPECT_EQ(GetFontData(context, cmap, size + 1, table.data(), 1), GDI_ERROR);
}

TEST_F(Fonts, WithoutAnyFaceEverythingFailsQuietly) {
    const Folder folder;
    std::ofstream(folder.path / "broken.ttf") << "no font at all";
    test::use_fonts(folder.path);
    EXPECT_FALSE(choose(L"DejaVu Sans"));
    // The single byte is the mark of outline() for a failure.
    EXPECT_EQ(outline('L'), std::vector<BYTE>{1});
    EXPECT_EQ(GetOutlineTextMetricsW(dc.GetSafeHdc(), 0, nullptr), 0u);
    EXPECT_EQ(GetFontData(dc.GetSafeHdc(), 0x636D6170, 0, nullptr, 0), GDI_ERROR);
    EXPECT_EQ(face(), "");
}

TEST_F(Fonts, AFaceWhoseFileIsGoneOrCutOffGivesTheSubstitute) {
    const Folder folder;
    for (const char* name : {"DejaVuSans.ttf", "DejaVuSerif.ttf", "DejaVuSansMono.ttf"})
        fs::copy(kFonts + name, folder.path);
    // Comes before the damage, so that all three faces are known when one file vanishes and
    // another is cut to 200 bytes. The trouble then shows only when a face is opened.
    test::use_fonts(folder.path);
    fs::remove(folder.path / "DejaVuSerif.ttf");
    fs::resize_file(folder.path / "DejaVuSansMono.ttf", 200);
    for (const wchar_t* name : {L"DejaVu Serif", L"DejaVu Sans Mono"}) {
        ASSERT_TRUE(choose(name));
        EXPECT_EQ(face(), "DejaVu Sans");
    }
}

// Without file handles, fontconfig finds no face, and those that it found earlier can't be opened.
TEST_F(Fonts, WhatWasMissingForAMomentIsTriedAgainOnceASecond) {
    const Folder folder;
    const fs::path none = folder.path / "fonts.conf", serif = folder.path / "serif", chinese = folder.path / "chinese";
    std::ofstream(none) << "<fontconfig/>";
    setenv("FONTCONFIG_FILE", none.c_str(), true);
    DWORD now = 0;
    // Sets the clock by hand, so that the second before a new attempt passes exactly when the case
    // wants it.
    test::set_tick(now);
    EXPECT_FALSE(choose(L"DejaVu Sans"));
    unsetenv("FONTCONFIG_FILE");
    // The fonts are back, but the clock hasn't moved, so the earlier failure still holds. After
    // 1000 ms the same call succeeds.
    EXPECT_FALSE(choose(L"DejaVu Sans"));
    test::set_tick(now += 1000);
    EXPECT_TRUE(choose(L"DejaVu Sans"));

    fs::remove(none);
    fs::copy(kFonts + "DejaVuSans.ttf", folder.path);
    fs::copy(kFonts + "DejaVuSerif.ttf", serif);
    fs::copy("/usr/share/fonts/truetype/wqy/wqy-microhei.ttc", chinese);
    test::use_fonts(folder.path);
    // Makes a new font on each call, so each one shows what the layer would choose at that moment.
    const auto isStandIn = [] {
        CFont font;
        return font.CreateFont(-10, 0, 0, 0, 400, 0, 0, 0, 0, 0, 0, 0, 0, L"DejaVu Serif") && font.IsStandIn();
    };
    // The faces are already known, but their files can't be found under these names any more until
    // they are renamed back.
    for (const fs::path& file : {serif, chinese}) fs::rename(file, file.string() + ".away");
    ASSERT_TRUE(choose(L"DejaVu Sans"));
    EXPECT_TRUE(isStandIn());
    EXPECT_EQ(outline(0x4E2D), std::vector<BYTE>{1}) << "a failure, not the sign for a missing character";
    for (const fs::path& file : {serif, chinese}) fs::rename(file.string() + ".away", file);
    // The files are there again, yet the substitute stays until the second is over.
    EXPECT_TRUE(isStandIn());
    test::set_tick(now += 1000);
    EXPECT_FALSE(isStandIn());
    EXPECT_GT(outline(0x4E2D).size(), 1u);
}

TEST_F(Fonts, BrokenFacesNeverFault) {
    const Folder folder;
    std::ifstream in(kFonts + "DejaVuSansMono.ttf", std::ios::binary);
    const std::string whole{std::istreambuf_iterator<char>(in), {}};
    // A fixed seed makes the same damage in each run, so a failure can be repeated.
    std::mt19937 random(3);
    int opened = 0;
    for (int i = 0; i < 60; ++i) {
        std::string broken = whole;
        // Between 20 and 2560 bytes are changed, more with each of eight steps. The first 300 stay
        // whole, so that enough files can still be opened to be worth trying.
        for (int k = 0; k < 20 << i % 8; ++k)
            broken[300 + random() % (broken.size() - 300)] = static_cast<char>(random());
        const fs::path file = folder.path / (std::to_string(i) + ".ttf");
        std::ofstream(file, std::ios::binary) << broken;
        test::use_fonts(folder.path);
        if (choose(L"", 2000)) {
            ++opened;
            measures();
            // The outlines themselves don't matter. The calls only have to return, whatever the
            // glyphs contain.
            for (UINT glyph = 0; glyph < 300; ++glyph) outline(glyph, GGO_NATIVE | GGO_GLYPH_INDEX);
        }
        fs::remove(file);
    }
    EXPECT_GT(opened, 10);
}

TEST_F(Fonts, CubicFacesAreTurnedIntoQuadratics) {
    const Folder folder;
    std::ofstream(folder.path / "circle.pfa", std::ios::binary) << type1FontWithCircle(500);
    test::use_fonts(folder.path);
    ASSERT_TRUE(choose(L"Circle", -1000));
    const std::vector<BYTE> bytes = outline('O');
    ASSERT_GT(bytes.size(), 16u);
    // Every point on the curve lies on the circle as closely as its four cubic quarters do.
    int onCurve = 0;
    // The glyph is one contour, so its records follow the header of 16 bytes without a break. Each
    // is expected to have 4 bytes and two points of 8, a control point and then the end at offset
    // 12.
    for (std::size_t at = 16; at < bytes.size(); at += 4 + 8 * 2, ++onCurve) {
        WORD head[2];
        POINTFX end;
        std::memcpy(head, &bytes[at], sizeof head);
        std::memcpy(&end, &bytes[at + 12], sizeof end);
        ASSERT_EQ(head[0], TT_PRIM_QSPLINE);
        ASSERT_EQ(head[1], 2);
        const double x = end.x.value + end.x.fract / 65536.0, y = end.y.value + end.y.fract / 65536.0;
        // The radius is half the em and the height is the em, so the circle has its centre at
        // (500, 500). Fractions count in parts of 65536.
        EXPECT_NEAR(std::hypot(x - 500, y - 500), 500, 0.5);
    }
    // Four quarters in at least two pieces each.
    EXPECT_GE(onCurve, 8);
}

TEST_F(Fonts, CountsFontsAndAnswersFalseWhenThereIsNoneLeft) {
    const long long before = test::live(Resource::font);
    {
        CFont font;
        // Makes only the next creation fail; the same call right after it succeeds and is the one
        // that is counted.
        test::fail(Resource::font);
        EXPECT_FALSE(font.CreateFont(-10, 0, 0, 0, 400, 0, 0, 0, 0, 0, 0, 0, 0, L"DejaVu Sans"));
        EXPECT_TRUE(font.CreateFont(-10, 0, 0, 0, 400, 0, 0, 0, 0, 0, 0, 0, 0, L"DejaVu Sans"));
        EXPECT_EQ(test::live(Resource::font), before + 1);
    }
    EXPECT_EQ(test::live(Resource::font), before);
}
