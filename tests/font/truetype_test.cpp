// TrueType faces by name, their glyphs as contours, and font files with damaged tables.
#include <random>

#include "inc/KyDoFont.h"
#include "inc/TTFInfoGetter.h"
#include "kykernel/font/GlyphOutline.h"
#include "platform/test.h"
#include "tests/font/Fixture.h"

using testing::ElementsAre;

namespace {

constexpr const wchar_t* kFace = L"DejaVu Sans";
constexpr const wchar_t* kChineseFace = L"WenQuanYi Micro Hei";
constexpr UINT kChinese = 0x4E2D;

// Tests share one device context, so whichever font was selected last is the one in force. The
// destructor turns font linking back on, which keeps a test that switched it off from affecting
// the tests after it, even when it ends early.
struct TrueType : ShxFolder {
    CDC dc;
    TrueType() { dc.CreateCompatibleDC(nullptr); }
    ~TrueType() override { platform::test::font_linking(true); }

    // Only the fonts in the test's folder exist while this lives.
    struct OwnFonts {
        // Switches the folder for the whole process, and the destructor switches it back. Keep it
        // in a named local, because a temporary would restore the system fonts at the end of its
        // own statement.
        explicit OwnFonts(const fs::path& folder) { platform::test::use_fonts(folder); }
        ~OwnFonts() { platform::test::use_fonts("/usr/share/fonts"); }
    };

    // The caller owns the font while the context merely has it selected. Making a second font
    // leaves that one selected, so a test with two of them must select the first again before
    // reading glyphs from it.
    std::unique_ptr<KyDoFont> Font(const wchar_t* face) {
        std::unique_ptr<KyDoFont> font(KyDoFont::NewFont(face, &dc, false, false, 0, 0, 0));
        dc.SelectObject(font.get());
        return font;
    }
};

// One line per contour, with "/ " after each segment. As the expected texts show, the first
// segment also holds the contour's start, so a straight first segment has two points and later
// straight ones have one.
std::string Text(const GlyphContours& contours) {
    std::ostringstream text;
    for (const Contour& contour : contours) {
        for (const ContourSegment& segment : contour) {
            for (int i = 0; i < segment.count; ++i) text << segment.points[i].x << ',' << segment.points[i].y << ' ';
            text << "/ ";
        }
        text << '\n';
    }
    return text.str();
}

}  // namespace

TEST_F(TrueType, CatalogueFindsFacesByNameWithoutCase) {
    TTFInfoGetter catalogue;
    {
        const OwnFonts none(folder);
        EXPECT_EQ(catalogue.FindFaces(kFace, DEFAULT_CHARSET, nullptr), 0);
    }
    // The same catalogue missed this face a moment ago and must find it now, so a miss by name may
    // not be remembered.
    const int records = catalogue.FindFaces(L"DEJAVU sans", DEFAULT_CHARSET, nullptr);
    ASSERT_GT(records, 1) << "one for each character set";
    for (int i = 0; i < records; ++i) EXPECT_STREQ(catalogue.GetResult(i)->elfLogFont.lfFaceName, kFace);
    // A name that is merely the beginning of a face name does not match.
    EXPECT_EQ(catalogue.FindFaces(L"DejaVu San", DEFAULT_CHARSET, nullptr), 0);

    const int chinese = catalogue.FindFaces(nullptr, 134, dc.GetSafeHdc());
    EXPECT_GT(chinese, 0);
    EXPECT_EQ(catalogue.FindFaces(kFace, 134, nullptr), 0);
    EXPECT_EQ(catalogue.FindFaces(nullptr, 200, nullptr), 0);
    // This must come after the first query for set 134: the system fonts are gone now, so an equal
    // count can only stem from that earlier answer.
    const OwnFonts fonts(folder);
    EXPECT_EQ(catalogue.FindFaces(nullptr, 134, nullptr), chinese) << "the system is asked once";
}

TEST_F(TrueType, GlyphsInUnitsOfTheDesign) {
    // Has to be announced before the last check of this test, where NewFont gets a null device
    // context and returns null.
    platform::test::expect({L"dc"});
    const auto font = Font(kFace);
    ASSERT_TRUE(font);
    EXPECT_EQ(font->GetOtm()->otmTextMetrics.tmHeight, 2384);
    // Both contours close on their start: the inner triangle returns to 700,1294 and the outer
    // shape to 586,1493.
    const CGlyphData* const a = font->GetGlyph('A', &dc);
    EXPECT_EQ(Text(a->contours),
              "700,1294 426,551 / 975,551 / 700,1294 / \n"
              "586,1493 815,1493 / 1384,0 / 1174,0 / 1038,383 / 365,383 / 229,0 / 16,0 / 586,1493 / \n");
    EXPECT_THAT((std::array{a->metrics.gmCellIncX, a->metrics.gmCellIncY}), ElementsAre(1401, 2384));
    // The same pointer comes back, so a glyph is built once per font and stays valid across
    // further calls.
    EXPECT_EQ(font->GetGlyph('A', &dc), a);
    EXPECT_THAT(font->GetGlyph(' ', &dc)->contours, ElementsAre());
    EXPECT_EQ(KyDoFont::NewFont(kFace, nullptr, false, false, 0, 0, 0), nullptr);
}

TEST_F(TrueType, AMissingCharacterComesFromALinkedFontOrIsGlyph0) {
    // The font is a temporary that dies with this statement, so its contours are turned into text
    // within it.
    const std::string chinese = Text(Font(kChineseFace)->GetGlyph(kChinese, &dc)->contours);
    EXPECT_EQ(Text(Font(kFace)->GetGlyph(kChinese, &dc)->contours), chinese);
    platform::test::font_linking(false);
    // Made afresh after linking was switched off, since a font keeps the glyphs it has already
    // built.
    const auto font = Font(kFace);
    const std::string missing = Text(font->GetGlyph(kChinese, &dc)->contours);
    EXPECT_NE(missing, chinese);
    EXPECT_EQ(Text(font->GetGlyph(0xE000, &dc)->contours), missing);
}

// The catalogue still lists the face, so the font is made a second time, and its tables are those of what it got.
TEST_F(TrueType, AFaceThatWentAwayIsReplaced) {
    // Fills the shared catalogue while the system fonts are still visible. Done after the switch
    // below, it would not list kFace, and the replacement would not be exercised.
    GetTTFInfoGetter().FindFaces(nullptr, DEFAULT_CHARSET, nullptr);
    fs::copy_file("/usr/share/fonts/truetype/wqy/wqy-microhei.ttc", folder / "a.ttc");
    const OwnFonts fonts(folder);
    const auto font = Font(kFace), chinese = Font(kChineseFace);
    // Making the Chinese font left that one selected.
    dc.SelectObject(font.get());
    EXPECT_EQ(font->GetOtm()->otmTextMetrics.tmHeight, chinese->GetOtm()->otmTextMetrics.tmHeight);
    const std::string glyph = Text(font->GetGlyph('A', &dc)->contours);
    dc.SelectObject(chinese.get());
    EXPECT_EQ(Text(chinese->GetGlyph('A', &dc)->contours), glyph);
}

TEST_F(TrueType, TextWidth) {
    KyShxFilesManage fonts;
    const auto width = [&](const char* text) {
        return fonts.ComputeTrueTypeTextWidth(text, kChineseFace, false, 0, 0, 50, 2);
    };
    EXPECT_GT(width("A"), 0);
    EXPECT_EQ(width("%%uA%%o"), width("A"));
    EXPECT_EQ(width("\xD6\xD0"), width("\\U+4E2D")) << "the character, not the glyph of its two bytes";
    // The last two arguments give 50 * 2 = 100 for a cell of 2401 units, of which the em takes
    // 2048: about 85.3.
    EXPECT_NEAR(width("\xD6\xD0"), 100 * 2048 / 2401., 1) << "a square of the cell's em";
    EXPECT_EQ(width(""), 0);
}

TEST(TrueTypeValues, CharacterSetsAndFixedNumbers) {
    EXPECT_EQ(GetCharsetFromACP(), 134);
    SetACP(1252);
    EXPECT_EQ(GetCharsetFromACP(), 0);
    SetACP(1257);
    EXPECT_EQ(GetCharsetFromACP(), 186);
    // The fraction has 16 bits: 1.5 * 65536 = 98304 = 0x18000. The negative value scales to -1.9
    // and gives -1, so the conversion cuts towards zero, where rounding would give -2.
    EXPECT_EQ(DoubleToFixed(1.5), 0x18000);
    EXPECT_EQ(DoubleToFixed(-1 / 65536. * 1.9), -1);
}

// ---- Tables and records ---------------------------------------------------------------------------------------------

// Calls the reader with the bytes cut off anywhere and changed at random, each time in a block of their own size.
template <class Read>
static void Damage(const std::string& whole, Read read) {
    const auto try_bytes = [&](const std::string& bytes) { read(std::vector<BYTE>(bytes.begin(), bytes.end())); };
    for (std::size_t length = 0; length <= whole.size(); ++length) try_bytes(whole.substr(0, length));
    // The fixed seed makes a failing round repeatable.
    std::mt19937 random(1);
    for (int round = 0; round < 20000; ++round) {
        std::string bytes = whole;
        // Half of the changes write zero, which random bytes would seldom hit. The input must not
        // be empty, as its size is the divisor here.
        for (int i = 0; i < 3; ++i) bytes[random() % bytes.size()] = char(random() % 2 ? random() : 0);
        try_bytes(bytes);
    }
}

// Two contours: a curve with two control points, and a line that comes back to its start.
static std::string Outline() {
    const auto at = [](int v) { return static_cast<DWORD>(DoubleToFixed(v)); };
    const auto record = [](DWORD type, DWORD count) { return type | count << 16; };
    // Each contour starts with its size in bytes: 16 for the header, 4 for the record and 8 per
    // point, so 16 + 4 + 3 * 8 = 44 and 16 + 4 + 2 * 8 = 36.
    const DWORD words[] = {
        44, TT_POLYGON_TYPE, at(0), at(0), record(TT_PRIM_QSPLINE, 3), at(0), at(2), at(2), at(2), at(2), at(0),
        36, TT_POLYGON_TYPE, at(5), at(5), record(TT_PRIM_LINE, 2),    at(6), at(5), at(5), at(5)};
    return {reinterpret_cast<const char*>(words), sizeof words};
}

TEST(GlyphOutline, BecomesClosedContours) {
    const std::string outline = Outline();
    GlyphContours contours;
    EXPECT_TRUE(ConvertOutline({outline.data(), outline.size()}, contours));
    // Between the control points 0,2 and 2,2 the curve is split at their midpoint 1,2. The first
    // contour gets a closing line to 0,0, while the second already ends at its start and gets
    // none.
    EXPECT_EQ(Text(contours), "0,0 0,2 1,2 / 2,2 2,0 / 0,0 / \n5,5 6,5 / 5,5 / \n");
}

TEST(GlyphOutline, Damaged) {
    const std::string outline = Outline();
    Damage(outline, [&](const std::vector<BYTE>& bytes) {
        GlyphContours contours;
        const bool converted = ConvertOutline(bytes, contours);
        // A shortened outline converts only if the cut falls between contours: at 0, at 44 or at
        // the full length.
        EXPECT_TRUE(!converted || bytes.size() == outline.size() || bytes.size() == 44 || bytes.empty());
    });
    std::string endless = outline;
    // Byte 44 is the low byte of the second contour's size, which turns from 36 to 0. A reader
    // that steps ahead by this size would stay in place for good.
    endless[44] = 0;
    GlyphContours contours;
    EXPECT_FALSE(ConvertOutline({endless.data(), endless.size()}, contours));
    EXPECT_EQ(contours.size(), 1u) << "the contour before it stays";
}
