// Font files of every kind: what is read of them, and what damaged ones do.
#include <chrono>
#include <random>

#include "tests/font/Fixture.h"

namespace {

// Read back, this gives one stroke from (0,0) to (0,2). The s suffix keeps the zero byte, which a
// conversion from a plain literal would cut off.
const std::string kUp = "\x14\0"s;
const shx::Shape kInformation = shx::font_information("font", 8, 2);

// Open writes the bytes into the test's folder and loads them into the one font, so a test can
// open several files in turn. The sizes start at -7, a value by which a test can see whether Get
// has written to them.
struct FontFile : ShxFolder {
    Shx font;
    double width = -7, height = -7, realWidth = -7;

    bool Open(const std::string& name, const std::string& bytes) {
        Write(name, bytes);
        return font.Open(Path(name));
    }
    // Empty both for a missing glyph and for one that draws nothing; to tell these apart a test
    // has to look at the pointer from Get.
    std::string Glyph(unsigned short code) { return Strokes(font.Get(code, width, height, realWidth)); }
};

}  // namespace

TEST_F(FontFile, KindsAndHeights) {
    const std::vector<shx::Shape> shapes{kInformation, {65, "", kUp}, {0x8140, "", "\x10\0"s}};
    struct {
        std::string bytes;
        Shx::ShxFileFormat format;
        Shx::ShxFileVersion version;
        // The expected width, in which the big font differs: 16 where the others report 0 for the
        // same shape.
        double width;
    } const cases[] = {{shx::shape_file(shapes), Shx::kShapeFile, Shx::kShapes10, 0},
                       {shx::shape_file(shapes, '1'), Shx::kShapeFile, Shx::kShapes11, 0},
                       {shx::unifont(shapes), Shx::kUnifontFile, Shx::kUnifont10, 0},
                       {shx::big_font(shapes), Shx::kBigfontFile, Shx::kBigfont10, 16}};
    for (const auto& c : cases) {
        ASSERT_TRUE(Open("A.SHX", c.bytes));
        EXPECT_EQ(font.GetShxFileFormat(), c.format);
        EXPECT_EQ(font.GetShxFileVersion(), c.version);
        EXPECT_EQ(font.GetAscend(), 8);
        EXPECT_EQ(font.GetDescend(), 2);
        // The name comes back in small letters, though the file was opened as A.SHX.
        EXPECT_EQ(font.GetFileName(), L"a.shx");
        EXPECT_EQ(Glyph(65), "(0,0)(0,2)");
        EXPECT_EQ(width, c.width);
        EXPECT_EQ(height, 16);
        EXPECT_EQ(Glyph(0x8140), "(0,0)(2,0)");
        // The same pointer twice: a glyph is kept after its first reading and not built again.
        EXPECT_EQ(font.Get(65, width, height, realWidth), font.Get(65, width, height, realWidth)) << "read once";
    }
    width = -7;
    EXPECT_EQ(Glyph(66), "");
    // A code without a glyph leaves the sizes as they were.
    EXPECT_EQ(width, -7);
}

TEST_F(FontFile, AboveAndBelowTheOtherWayRound) {
    // The information gives 2 above and 8 below. The shape file still opens with 8 as its ascent,
    // and the big font opens too, but the unifont is refused.
    const std::vector<shx::Shape> shapes{shx::font_information("", 2, 8), {65, "", kUp}};
    ASSERT_TRUE(Open("a.shx", shx::shape_file(shapes)));
    EXPECT_EQ(font.GetAscend(), 8);
    EXPECT_TRUE(Open("a.shx", shx::big_font(shapes)));
    EXPECT_FALSE(Open("a.shx", shx::unifont(shapes)));
    // With both heights zero there is nothing to measure by, and the file is refused.
    EXPECT_FALSE(Open("a.shx", shx::shape_file({shx::font_information("", 0, 0), {65, "", kUp}})));
    EXPECT_FALSE(Open("a.shx", shx::shape_file({kInformation, {65, "", kUp}}, '2')));
}

TEST_F(FontFile, NamesOfShapes) {
    // The first shape of a symbol file has a name too.
    std::vector<shx::Shape> shapes{{130, "Gate", "\x10\x14\0"s}, {131, "valve", kUp}};
    ASSERT_TRUE(Open("a.shx", shx::shape_file(shapes)));
    unsigned short code = 7;
    EXPECT_TRUE(font.GetQwmFormSymbolName(L"VALVE", code));
    EXPECT_EQ(code, 131);
    EXPECT_TRUE(font.GetQwmFormSymbolName(L"gate", code));
    EXPECT_EQ(Glyph(code), "(0,0)(2,0)(2,2)");
    EXPECT_FALSE(font.GetQwmFormSymbolName(L"pump", code));
    // A failed search sets the code to 0; it does not keep the one found before.
    EXPECT_EQ(code, 0);

    while (shapes.size() < 301) shapes.push_back({std::uint16_t(shapes.size() + 200), "", kUp});
    // The added shapes have codes from 202 up, clear of 130 and 131. With 301 shapes the names are
    // gone, and the first shape no longer gives a glyph.
    ASSERT_TRUE(Open("a.shx", shx::shape_file(shapes)));
    EXPECT_FALSE(font.GetQwmFormSymbolName(L"valve", code)) << "more than 300 shapes have no names";
    EXPECT_EQ(Glyph(130), "");
    // Back to 300 shapes, the largest number that still has names.
    shapes.pop_back();
    ASSERT_TRUE(Open("a.shx", shx::shape_file(shapes)));
    EXPECT_TRUE(font.GetQwmFormSymbolName(L"valve", code));
}

TEST_F(FontFile, LongestShape) {
    // The number given is two more than the count of moves: one for the closing zero added here,
    // one for a byte outside the program.
    const auto program = [](std::size_t definition) { return std::string(definition - 2, '\x10') + '\0'; };
    ASSERT_TRUE(
        Open("a.shx",
             shx::big_font({kInformation, {65, "", program(4095)}, {66, "", program(4096)}, {67, "", program(4097)}})));
    // 4095 is the longest that can be read. The longer ones come out empty but do not keep the
    // file from opening.
    EXPECT_NE(Glyph(65), "");
    EXPECT_EQ(Glyph(66), "");
    EXPECT_EQ(Glyph(67), "");
}

// The file that the build makes fits the fixed table by which it is read.
TEST_F(FontFile, LinetypeShapes) {
    InstallFonts();
    fs::rename(folder / "ltypeshp.shx", folder / "LTypeShp.shx");
    ASSERT_TRUE(font.Open(Path("LTypeShp.shx")));
    EXPECT_EQ(font.GetShxFileFormat(), Shx::kLtypeShpFile);
    EXPECT_EQ(font.GetAscend(), 50);
    EXPECT_EQ(font.GetDescend(), 0);
    // Each shape by name with its strokes in drawing order. A full circle starts and ends at the
    // same point, and its arc runs from 180 to 540 degrees, a whole turn.
    const char* const drawn[][2] = {
        {"track1", "(0,2)(0,-2)(0,0)"},
        {"zig", "(0,0)(2,2)(4,0)"},
        {"box", "(0,0)(0,2)(4,2)(4,-2)(0,-2)(0,0)"},
        {"circ1", "(0,0)(0,0) arc (2,0) 2 180..540"},
        {"bat", "(0,0)(-2,4) | (6,4)(-2,4) arc (2,4) 4 0..180 | (6,4)(4,0)"},
        {"amzigzag", "(0,0)(2,2)(6,-2)(10,2)(14,-2)(18,2)(22,-2)(26,2)(30,-2)(34,2)(38,-2)(42,2)(46,-2)(48,0)"},
    };
    for (const auto& [name, strokes] : drawn) {
        unsigned short code;
        ASSERT_TRUE(font.GetQwmFormSymbolName(FromUtf8(name), code));
        EXPECT_EQ(Glyph(code), strokes) << name;
        EXPECT_EQ(width, realWidth);
    }
}

TEST_F(FontFile, CodesOfTheLinetypeTextFont) {
    const std::string bytes = shx::shape_file({kInformation, {65, "", kUp}});
    ASSERT_TRUE(Open("LtFont_E.shx", bytes));
    const auto moved = [&](unsigned short code, KtGePoint2d p) {
        // The point is a copy, so the caller's stays as it was. Rounding to nine places lets the
        // pairs below be compared exactly.
        p.transformBy(font.GetMat(code));
        return std::pair(std::round(p.x * 1e9) / 1e9, std::round(p.y * 1e9) / 1e9);
    };
    // The codes work in pairs: 131 takes back what 130 does, and 133 what 132 does. An ordinary
    // letter leaves the point in place.
    EXPECT_EQ(moved(130, {10, 0}), std::pair(4., 24.));
    EXPECT_EQ(moved(131, {4, 24}), std::pair(10., 0.));
    EXPECT_EQ(moved(132, {10, 0}), std::pair(5., 6.));
    EXPECT_EQ(moved(133, {5, 6}), std::pair(10., 0.));
    EXPECT_EQ(moved(65, {5, 6}), std::pair(5., 6.));
    // The file defines no shape 130, yet Get returns a glyph for it, with a tiny width that is not
    // zero.
    EXPECT_NE(font.Get(130, width, height, realWidth), nullptr) << "a glyph, though it draws nothing";
    EXPECT_EQ(Glyph(130), "");
    EXPECT_EQ(width, 1e-5);
    EXPECT_EQ(height, 12);
}

// ---- Damage ---------------------------------------------------------------------------------------------------------

// Reads every glyph with a code of one byte; whether the file is a font or not, nothing may go wrong.
static int ReadAll(const CString& path) {
    Shx font;
    int drawn = 0;
    double width, height, realWidth;
    // A file that does not open counts as zero glyphs, which is a proper result here.
    if (font.Open(path))
        for (unsigned short code = 0; code < 256; ++code) drawn += font.Get(code, width, height, realWidth) != nullptr;
    return drawn;
}

// The same seven glyphs, codes 65 to 71, in each of the three kinds of file.
static std::vector<std::string> SmallFonts() {
    std::vector<shx::Shape> shapes{kInformation};
    for (std::uint16_t code = 65; code < 72; ++code)
        shapes.push_back({code, "n", "\x07\x42\x0B\1\2\3\4\5\x0D\2\1\x7F\0\0\x09\1\2\3\4\0\0\x05\x14\x06\0"s});
    return {shx::shape_file(shapes), shx::unifont(shapes), shx::big_font(shapes)};
}

TEST_F(FontFile, CutOffAnywhere) {
    for (const std::string& whole : SmallFonts()) {
        int most = 0;
        // The last round writes the whole file, so the most glyphs found must be exactly the seven
        // that are in it.
        for (std::size_t length = 0; length <= whole.size(); ++length) {
            Write("cut.shx", whole.substr(0, length));
            most = std::max(most, ReadAll(Path("cut.shx")));
        }
        EXPECT_EQ(most, 7);
    }
}

// Runs for a few seconds where the sanitizers watch. A seed that fails is named.
TEST_F(FontFile, RandomBytesChanged) {
#ifdef __SANITIZE_ADDRESS__
    // The macro is set by GCC when it builds with the address sanitizer. The end is a time, not a
    // count, so the number of seeds depends on the machine.
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(5);
#else
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(300);
#endif
    const auto fonts = SmallFonts();
    for (unsigned seed = 0; std::chrono::steady_clock::now() < end; ++seed) {
        SCOPED_TRACE(seed);
        // The standard fixes the sequence of this generator, so a seed gives the same bytes again.
        std::mt19937 random(seed);
        std::string bytes = fonts[random() % fonts.size()];
        for (unsigned changes = 1 + random() % 6; changes > 0; --changes)
            bytes[25 + random() % (bytes.size() - 25)] = char(random() % 3 ? random() : random() % 16);
        Write("a.shx", bytes);
        // The count is not looked at, since damaged files may hold any number of glyphs; what
        // matters is that reading comes to an end without a crash or a sanitizer report.
        ReadAll(Path("a.shx"));
    }
}
