// The fonts that come with the library: which characters they have, and how well strokes stand for shapes.
#include "fonts/Strokes.h"
#include "tests/font/Fixture.h"

namespace {

// A test calls Open first; Has and Reach then read the one open font. Both overwrite the sizes
// through Get, so height is meaningful only after one of them has run.
struct DefaultFonts : ShxFolder {
    Shx font;
    double width = 0, height = 0, realWidth = 0;

    void Open(const char* name) {
        // copy_file refuses a target that exists, so a test can do this once in its folder.
        InstallFonts();
        ASSERT_TRUE(font.Open(Path(name)));
    }
    // A glyph that draws nothing still counts, since only a null pointer means that the character
    // is absent.
    bool Has(int code) { return font.Get(static_cast<unsigned short>(code), width, height, realWidth) != nullptr; }
    // From the lowest to the highest point.
    std::pair<double, double> Reach(int code) {
        // The range starts inside out, so that the first stroke replaces both ends. A character
        // without strokes returns it unchanged.
        std::pair reach(1e9, -1e9);
        for (const auto* s = font.Get(static_cast<unsigned short>(code), width, height, realWidth); s; s = s->next) {
            const auto [low, high] = std::minmax_element(s->y, s->y + s->count);
            reach = {std::min(reach.first, *low), std::max(reach.second, *high)};
        }
        return reach;
    }
};

}  // namespace

TEST_F(DefaultFonts, TheTextFontHasLettersByTheirUnicodeNumbers) {
    Open("txt.shx");
    // Both ends of a range belong to it. The gap at 0x3A2 is a number to which Unicode gives no
    // character.
    constexpr std::pair<int, int> kLetters[] = {{'!', '~'},     {127, 129},     {0xA1, 0x17F},    {0x391, 0x3A1},
                                                {0x3A3, 0x3C9}, {0x400, 0x45F}, {0x1EA0, 0x1EF9}, {0x2018, 0x201E}};
    for (const auto& [first, last] : kLetters)
        for (int code = first; code <= last; ++code) EXPECT_TRUE(Has(code)) << std::hex << code;
}

TEST_F(DefaultFonts, LettersStandOnOneLineAndAreEquallyHigh) {
    Open("txt.shx");
    const auto capital = Reach('H'), small = Reach('x');
    EXPECT_EQ(capital, std::pair(0., height));
    // H is the measure, and J and Q are not in the list. The s suffix makes a std::string; looping
    // over the bare literal would also test its closing zero.
    for (const char letter : "ABCDEFGIKLMNOPRSTUVWXYZ0123456789"s) EXPECT_EQ(Reach(letter), capital) << letter;
    for (const char letter : "acemnosuvwz"s) EXPECT_EQ(Reach(letter), small) << letter;
}

// A colon with large hollow dots reads as an 8.
TEST_F(DefaultFonts, DotsOfChineseTextAreSmall) {
    Open("hztxt.shx");
    for (const int code : {0xA3BA, 0xA3AE, 0xA1AD})  // ：．…
        for (const auto* s = font.Get(static_cast<unsigned short>(code), width, height, realWidth); s; s = s->next) {
            const auto [left, right] = std::minmax_element(s->x, s->x + s->count);
            EXPECT_LT(*right - *left, height / 10) << std::hex << code;
        }
}

TEST_F(DefaultFonts, TheBigFontHasWhatTheTextFontLacksOfTheCodePage) {
    Open("hztxt.shx");
    std::wstring wrong;
    int ideographs = 0;
    for (int code = 0x8140; code < 0xFEFF; ++code) {
        // The high byte comes first, as code page 936 expects it.
        const char pair[] = {static_cast<char>(code >> 8), static_cast<char>(code)};
        const CString character = MultiByteToWideChar(936, pair, 2);
        // Passes over pairs whose second byte is too low, and codes that do not give one
        // character. A conversion that fails may also show as a question mark.
        if ((code & 0xFF) < 0x40 || character.GetLength() != 1 || character == L"?") continue;
        const bool has = Has(code);
        // Collects mistakes of both kinds: a character from 0x500 up that is absent, and a lower
        // one that is present.
        if (has != (character[0] >= 0x500)) wrong += character[0];
        ideographs += has && character[0] >= 0x4E00 && character[0] < 0x9FA6;
    }
    EXPECT_EQ(wrong, L"\u3000") << "the blank";
    // The whole range: 0x9FA6 - 0x4E00 = 20902.
    EXPECT_EQ(ideographs, 20902);
}

// Of every twentieth ideograph: all ink lies near a stroke, and the strokes lie in the ink.
TEST(MiddleLines, StandForTheWholeShape) {
    // In units of the outline. The same step serves for points along the strokes and for the grid
    // laid over the character.
    constexpr double kNear = 100, kStep = 40;
    platform::Face* const face = platform::Face::open(CHINESE_FACE, 0);
    ASSERT_TRUE(face);
    int ink = 0, bare = 0, drawn = 0, beside = 0;
    for (char32_t character = 0x4E00; character < 0x9FA6; character += 20) {
        const Outline outline = readOutline(*face, character);
        Polyline points;
        for (const Polyline& stroke : strokesOf(outline, {0, 10, 60, false}))
            for (std::size_t i = 1; i < stroke.size(); ++i)
                for (double at = 0, length = stroke[i - 1].distanceTo(stroke[i]); at < length; at += kStep)
                    points.push_back(between(stroke[i - 1], stroke[i], at / length));
        // The comma counts the point in either case and adds one more to beside when it lies
        // outside the ink.
        for (const KtGePoint2d p : points) ++drawn, beside += !outline.isInk(p);
        for (double x = 0; x < 2048; x += kStep)
            for (double y = -300; y < 1800; y += kStep) {
                if (!outline.isInk({x, y})) continue;
                ++ink;
                // A grid point in the ink is bare when no stroke point lies within 100 units of
                // it.
                bare += std::none_of(points.begin(), points.end(), [&](KtGePoint2d p) {
                    return p.distanceTo({x, y}) < kNear;
                });
            }
    }
    // Both limits are integer divisions over the sum of all sampled characters, so one poor
    // character may be outweighed by the rest.
    EXPECT_LT(bare, ink / 1000);
    EXPECT_LT(beside, drawn / 80);
}
