// TrueType text: contours from outlines, and where the characters lie.
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "inc/KyDoFont.h"
#include "platform/bytes.h"
#include "tests/builder/Drawing.h"

namespace {
using namespace drawing;
using G = GraphUnitOpt;
using Character = SpaceData::stuTrueTypePropery;

// Contours with their types: "0,0 3,6' 0,0' 3,6", where ' marks what belongs to the curve only.
std::string contours(const Unit& unit) {
    // The bar follows every contour, the last one too. A unit without contours therefore gives an
    // empty string, while a contour without points would still leave its bar.
    std::ostringstream out;
    for (const auto* c = unit.record<Character>().contours; c; c = c->next, out << '|')
        for (unsigned i = 0; i < c->count; ++i)
            out << (i ? " " : "") << c->x[i] << ',' << c->y[i] << (c->types[i] ? "'" : "");
    return out.str();
}

// The records of an outline, written word by word.
struct Outline : std::vector<DWORD> {
    // Coordinates are fixed-point numbers with 16 bits after the point. The cast keeps the bits of
    // negative ones, so -0.5 becomes 0xFFFF8000.
    static DWORD fixed(double v) { return static_cast<DWORD>(DoubleToFixed(v)); }
    // The header of a contour is four words: its length in bytes, its type and the start point. 16
    // is the length of the header alone, which stays right for a contour without records. The
    // place is kept as an index because the vector may move its words when it grows.
    Outline& contour(double x, double y) {
        insert(end(), {16, TT_POLYGON_TYPE, fixed(x), fixed(y)});
        header_ = size() - 4;
        return *this;
    }
    // Needs a contour() before it, since the length of that contour is brought up to date here.
    // The type fills the lower half of the first word and the number of points the upper half. A
    // header and a line of two points make 4 + 1 + 4 = 9 words, so the length becomes 36.
    Outline& record(WORD type, const Points& points) {
        push_back(type | static_cast<DWORD>(points.size()) << 16);
        for (const KtGePoint2d& p : points) insert(end(), {fixed(p.x), fixed(p.y)});
        (*this)[header_] = static_cast<DWORD>(4 * (size() - header_));
        return *this;
    }

private:
    std::size_t header_ = 0;
};

// Opens members of the builder to the tests, so that outlines written by hand can go in without a
// font.
struct Builder : G {
    using G::AddTrueTypeChar, G::G, G::stuTrueTypeOutline, G::ttfGetOutlineTextMetrics;
};

struct Characters : testing::Test {
    Drawing d;
    Builder builder{d.display, true};

    Characters() { builder.SetDisplayParam(&d.look); }
    // Fewer bytes than the outline has make it look cut off. The glyph merely points at the words
    // of the outline, which must therefore live until the call is over. The contours are read from
    // the unit added last, so earlier characters do not disturb the result.
    std::string build(const Outline& outline, std::size_t bytes) {
        const Builder::stuTrueTypeOutline glyph{static_cast<std::uint32_t>(bytes), 1000, 'x',
                                                reinterpret_cast<const BYTE*>(outline.data())};
        builder.AddTrueTypeChar(glyph, {}, 2048, false, 1, 1, 'x', 0, L"Face", false, false, 0);
        return contours(*builder.GetLastGraphUnitData());
    }
    std::string build(const Outline& outline) { return build(outline, outline.size() * sizeof(DWORD)); }
};

TEST_F(Characters, BecomeCubicContours) {
    constexpr WORD line = TT_PRIM_LINE, curve = TT_PRIM_QSPLINE, cubic = 3;
    // A line from P to Q is written as the cubic P, Q', P', Q: its control points are its own
    // ends, crosswise. A quadratic curve gets control points two thirds of the way from its ends
    // to its own control point. In the third case the first half runs from 0,0 to the midpoint
    // 30,60 around 0,60, which gives 0,40 and 30 - 20 = 10,60. A record of the cubic type is
    // passed over and does not move the current point, so the line after it still starts at 0,0.
    const std::pair<Outline, const char*> cases[] = {
        // Closed by a line that only the curve needs.
        {Outline().contour(0, 0).record(line, {{3, 6}, {6, 0}}), "0,0 3,6' 0,0' 3,6 6,0' 3,6' 6,0 0,0' 6,0' 0,0'|"},
        {Outline().contour(0, 0).record(line, {{3, 6}, {6, 0}, {0, 0}}),
         "0,0 3,6' 0,0' 3,6 6,0' 3,6' 6,0 0,0' 6,0' 0,0|"},
        // Two control points: the curve passes midway between them.
        {Outline().contour(0, 0).record(curve, {{0, 60}, {60, 60}, {60, 0}}).record(line, {{0, 0}}),
         "0,0 0,40 10,60 30,60 50,60 60,40 60,0 0,0' 60,0' 0,0|"},
        {Outline().contour(0.5, 0.49).record(line, {{-0.5, 9}, {5, 5}}),
         "1,0 0,9' 1,0' 0,9 5,5' 0,9' 5,5 1,0' 5,5' 1,0'|"},  // a half goes up
        {Outline().contour(0, 0).record(cubic, {{1, 1}, {2, 2}, {3, 3}}).record(line, {{3, 6}}),
         "0,0 3,6' 0,0' 3,6 0,0' 3,6' 0,0'|"},
        {Outline().contour(7, 7).contour(0, 0).record(line, {{3, 6}}),
         "0,0 3,6' 0,0' 3,6 0,0' 3,6' 0,0'|"},  // a point is no contour
        {Outline(), ""},
    };
    for (const auto& [outline, expected] : cases) EXPECT_EQ(build(outline), expected);
}

TEST_F(Characters, WithDamagedOrHugeOutlines) {
    Outline outline;
    outline.contour(0, 0).record(TT_PRIM_LINE, {{3, 6}, {6, 0}});
    const std::string whole = build(outline);
    outline.contour(5, 5).record(TT_PRIM_QSPLINE, {{9, 5}, {9, 9}});
    // The first contour takes 36 bytes and so does the second. With every length from 36 to 71 the
    // second one is incomplete, and it has to vanish as a whole instead of leaving a part.
    for (std::size_t bytes = 36; bytes < 36 + 36; ++bytes) EXPECT_EQ(build(outline, bytes), whole) << bytes;
    // Word 9 is the first one after those 36 bytes, the length in the second header. A reader that
    // trusted a length of 0 would never get past it.
    outline[9] = 0;
    EXPECT_EQ(build(outline), whole) << "a record without length ends the outline";

    Points points;
    for (int i = 0; i < 3000; ++i) points.push_back({i + 1.0, i * 2.0});
    build(Outline().contour(0, 0).record(TT_PRIM_LINE, points));
    // The start point, then three points for each of the 3000 lines and for the one that closes
    // the contour: 1 + 3 * 3001 = 9004.
    EXPECT_EQ(builder.GetLastGraphUnitData()->record<Character>().contours->count, 1 + 3 * 3001u);
}

// DejaVu Sans: capitals are 1493 design units high, so that at this height a design unit is 0.9953 of a unit.
TEST_F(Characters, LieSideBySide) {
    constexpr double kScale = 0.9953;
    // Starts from an empty builder each time, so that the units found are those of this text. They
    // are chained from the last to the first, and inserting at the front restores the order of the
    // text. The pointers lead into units of the builder, so they are used up before the next call.
    const auto write = [&](const wchar_t* text, double rotation, double widthFactor, bool bold, double height = 1493) {
        builder.ReInitOpt(1);
        builder.SetDisplayParam(&d.look);
        builder.TrueTypeText({5000, 6000}, text, G::kTextLeft, G::kTextBase, L"DejaVu Sans", bold, 0, 0, 0, height,
                             rotation, widthFactor, false, false, false, nullptr);
        std::vector<const Character*> characters;
        for (const Unit* u = builder.GetLastGraphUnitData(); u; u = u->prev)
            characters.insert(characters.begin(), &u->record<Character>());
        return characters;
    };
    const auto letters = write(L"%%uA%%u\x200E B\xFEFF", 0, 2, false);  // with marks that nobody sees
    ASSERT_EQ(letters.size(), 3u);
    double x = 5000;
    // Advances in design units for 'A', the space and 'B'. The 'A' stands between the two %%u and
    // is the one whose flags have 0x08 as well.
    const int advances[] = {1401, 651, 1405}, flags[] = {0x0B, 0x03, 0x03};
    for (int i = 0; i < 3; ++i) {
        const Character& c = *letters[i];
        EXPECT_NEAR(c.corner1X, x, 1e-6);
        EXPECT_NEAR(c.corner2Y, 6000 + 2048 * kScale, 1e-6);
        EXPECT_EQ(c.charCode, unsigned(L"A B"[i]));
        EXPECT_EQ(c.fontWidth, advances[i]);
        EXPECT_EQ(c.ttFlags, flags[i]);
        EXPECT_STREQ(c.faceName, L"DejaVu Sans");
        // The size is the larger one of the stretched advance and the em. For 'A' that is 2 * 1401
        // = 2802, but the space has just 1302 and gets 2048.
        EXPECT_NEAR(c.charSize, std::max(2 * advances[i], 2048) * kScale, 1e-6);
        // The next character begins after the stretched advance: 'A' starts at 5000, the space at
        // 5000 + 2 * 0.9953 * 1401, about 7788.8.
        x += 2 * kScale * advances[i];
    }
    EXPECT_FALSE(letters[1]->contours) << "a space has a unit, too";
    double top = 0;
    for (const auto* c = letters[0]->contours; c; c = c->next)
        top = std::max(top, *std::max_element(c->y, c->y + c->count));
    EXPECT_NEAR(top, 6000 + 1493 * kScale, 1e-6);

    // Signs of the height and the width factor mirror a letter but leave its size positive.
    for (const auto& [widthFactor, height] : {std::pair(2, -1493), {-2, 1493}, {-2, -1493}})
        EXPECT_NEAR(write(L"A", 0, widthFactor, false, height)[0]->charSize, 2 * 1401 * kScale, 1e-6);

    const auto turned = write(L"AB", M_PI / 2, 1, true);
    EXPECT_NEAR(turned[1]->corner1X, 5000, 1e-6);
    // Turned by 90 degrees the text runs upwards, so the advance of 'A' shows in y and x stays at
    // 5000.
    EXPECT_GT(turned[1]->corner1Y, 6000 + 1401 * kScale) << "bold letters are wider";
    EXPECT_EQ(turned[1]->ttFlags, Character::c_inSpace | Character::c_bold);

    // The face was asked for every glyph once: no font is needed any more.
    const std::string again = contours(*builder.GetLastGraphUnitData());
    platform::test::fail(platform::Resource::font);
    write(L"AB", M_PI / 2, 1, true);
    EXPECT_EQ(contours(*builder.GetLastGraphUnitData()), again);
    // The failure is a setting outside this test, so it has to be lifted for the tests that
    // follow.
    platform::test::fail(platform::Resource::font, 0);
}

// Letters keep their face and their size; another one draws what it lacks.
TEST_F(Characters, OfSeveralFacesInOneText) {
    const auto write = [&](const wchar_t* text, const wchar_t* face) {
        builder.ReInitOpt(1);
        builder.SetDisplayParam(&d.look);
        builder.TrueTypeText({0, 0}, text, G::kTextLeft, G::kTextBase, face, false, 0, 0, 0, 1000, 0, 1, false, false,
                             false, nullptr);
        const Unit* last = builder.GetLastGraphUnitData();
        // Holds for texts of two characters: one unit for each, the later one last.
        return std::array<const Unit*, 2>{last->prev, last};
    };
    for (const wchar_t* face : {L"SimSun", L"宋体", L"DejaVu Sans"}) {
        const auto [letter, ideograph] = write(L"A中", face);
        const auto &a = letter->record<Character>(), &middle = ideograph->record<Character>();
        // The letter has the same advance under all three names, and the ideograph fills a whole
        // em under all three. The charsets, 0 and 134, differ within one text, so they belong to
        // the character and not to the call.
        EXPECT_EQ(a.fontWidth, 1401);
        EXPECT_EQ(a.charset, 0);
        EXPECT_NEAR(a.corner2Y, 1000 * 0.9953 * 2048 / 1493, 1e-6);
        EXPECT_EQ(middle.fontWidth, 2048) << "the sign for a missing character is narrower";
        EXPECT_EQ(middle.charset, 134);
    }
}

// A face that puts its underlines as high as it can say, and makes them as thick.
TEST_F(Characters, UnderlinesOfABrokenFaceEndWhereItsNumbersDo) {
    std::ifstream in("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", std::ios::binary);
    std::string face{std::istreambuf_iterator<char>(in), {}};
    // The directory at the start of the font file names each table, and the offset of the table
    // stands 8 bytes after the start of its name. The first match is therefore the directory
    // entry. Numbers in the file have their high byte first.
    const auto put = [&face](const char* table, std::size_t at, int value) {
        at += Bytes(face.data(), face.size()).From(face.find(table)).BigDoubleWord(8);
        face[at] = char(value >> 8), face[at + 1] = char(value);
    };
    put("post", 8, 0x7FFF);   // where they lie
    put("post", 10, 0x7FFF);  // how thick they are
    put("head", 18, 1024);    // units in an em
    // The process number keeps test programs that run side by side out of each other's folder.
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("underline" + std::to_string(::getpid()));
    std::filesystem::create_directory(folder);
    // The stream is a temporary, so the file is written and closed at the end of this line, before
    // the fonts are looked for.
    std::ofstream(folder / "face.ttf", std::ios::binary) << face;
    platform::test::use_fonts(folder);

    // By the scale of the tests above this height gives 2 units for a design unit of a 2048 em: 2
    // * 1493 / 0.9953 * 0.9953 / 1493. A space has no contour of its own, so the first contour
    // found is the underline.
    builder.TrueTypeText({0, 0}, L"%%u ", G::kTextLeft, G::kTextBase, L"DejaVu Sans", false, 0, 0, 0, 2 * 1493 / 0.9953,
                         0, 1, false, false, false, nullptr);
    // Removed before the checks, since a failing ASSERT leaves the test at once.
    std::filesystem::remove_all(folder);
    const auto* const line = builder.GetLastGraphUnitData()->record<Character>().contours;
    ASSERT_TRUE(line);
    const auto [bottom, top] = std::minmax_element(line->y, line->y + line->count);
    EXPECT_NEAR(*bottom, 0, 1e-6);
    EXPECT_NEAR(*top, 0x8000, 1e-6);
}

TEST_F(Characters, AboveTheOthersAreDrawnOnce) {
    // The same character twice: as one wide character, and as a pair of surrogates, (0xD835 -
    // 0xD800) * 0x400 + (0xDD38 - 0xDC00) + 0x10000 = 0x1D538. Either way it has to become a
    // single unit, whatever the code page is.
    for (const wchar_t* text : {L"\U0001D538", L"\xD835\xDD38"}) {
        for (const UINT page : {936, 1252, 65001}) {
            SetACP(page);
            builder.ReInitOpt(1);
            builder.SetDisplayParam(&d.look);
            builder.TrueTypeText({0, 0}, text, G::kTextLeft, G::kTextBase, L"DejaVu Sans", false, 0, 0, 0, 1000, 0, 1,
                                 false, false, false, nullptr);
            const Unit* unit = builder.GetLastGraphUnitData();
            EXPECT_EQ(unit->prev, nullptr);
            EXPECT_EQ(unit->record<Character>().charCode, 0x1D538u);
            EXPECT_EQ(unit->record<Character>().fontWidth, 1517);
        }
    }
}

TEST_F(Characters, ACrossedOIsALetterAndNoDiameterSign) {
    for (const UINT page : {936, 949, 1252, 65001}) {
        SetACP(page);
        builder.TrueTypeText({0, 0}, L"KØ%%Ø%%c\x2205", G::kTextLeft, G::kTextBase, L"DejaVu Sans", false, 0, 0, 0,
                             1000, 0, 1, false, false, false, nullptr);
        const Unit* unit = builder.GetLastGraphUnitData();
        // The chain runs backwards, so the codes are listed from the end of the text. %%c and
        // U+2205 give the same sign, while the %% before the second Ø is dropped and the letter
        // stays. Units of the earlier pages may lie behind these five and are not looked at.
        for (const unsigned code : {0x2205, 0x2205, 0xD8, 0xD8, int('K')}) {
            EXPECT_EQ(unit->record<Character>().charCode, code) << page;
            unit = unit->prev;
        }
    }
}

TEST_F(Characters, WhatTheFontSays) {
    CDC dc;
    dc.CreateCompatibleDC(nullptr);
    CFont font;
    // A negative height asks for the em instead of the line, so with 2048 units in an em one
    // design unit is one pixel and the metrics come out in design units.
    font.CreateFont(-2048, 0, 0, 0, 400, 0, 0, 0, 0, 0, 0, 0, 0, L"DejaVu Sans");
    dc.SelectObject(&font);
    double ascent;
    EXPECT_TRUE(G::GetOtmAscent(&dc, ascent));
    EXPECT_EQ(ascent, 1493);
    EXPECT_FALSE(G::GetOtmAscent(nullptr, ascent));
    // The caller owns the metrics, which are allocated as an array of bytes and have to be freed
    // as such.
    const std::unique_ptr<BYTE[]> metrics(reinterpret_cast<BYTE*>(builder.ttfGetOutlineTextMetrics(&dc)));
    ASSERT_TRUE(metrics);
    EXPECT_EQ(reinterpret_cast<const OUTLINETEXTMETRICW*>(metrics.get())->otmEMSquare, 2048u);

    EXPECT_FALSE(G::IsHz(L"abc"));
    EXPECT_TRUE(G::IsHz(L"ab中"));
    // Beyond ASCII is not enough: the euro sign does not count, an ideograph does.
    EXPECT_FALSE(G::IsHz(L"€uro"));
    const unsigned short text[] = {'a', 0x4E2D, 0};
    EXPECT_TRUE(G::IsHz2(text));
}
}  // namespace
