// What each command of a shape program draws.
#include <fcntl.h>

#include "platform/test.h"
#include "tests/font/Fixture.h"

namespace {

struct Drawn {
    std::string strokes;
    double width, realWidth;
};
Drawn Draw(const std::string& program, double scale = 1) {
    // A definition is the shape's name, a zero byte and then the commands, and the size passed on
    // counts all of them. The s suffix keeps zero bytes inside a literal.
    std::string definition = "A\0"s + program;
    Shx::stuShxData glyph{};
    Shx().RealGenShape(reinterpret_cast<unsigned char*>(definition.data()), {65, std::uint16_t(definition.size()), 0},
                       glyph.width, false, scale, Shx::kShapeFile, glyph.pline, glyph.realWidth, nullptr, nullptr,
                       nullptr, nullptr);
    // The strokes are turned into text first, because the next line frees them.
    const Drawn drawn{Strokes(glyph.pline), glyph.width, glyph.realWidth};
    Shx::FrreShxData(glyph);
    return drawn;
}

// The last opened one of the file.
int descriptorOf(const fs::path& path) {
    // The system hands out the lowest free number, so with no gaps the highest match is the
    // newest. The result stays -1 if the file isn't open.
    int last = -1;
    for (const auto& entry : fs::directory_iterator("/proc/self/fd")) {
        // An entry can vanish between listing and reading; with an error code read_symlink doesn't
        // throw then.
        std::error_code gone;
        if (fs::read_symlink(entry, gone) == path) last = std::max(last, std::stoi(entry.path().filename()));
    }
    return last;
}

}  // namespace

// \x14 goes up by one unit, \x10 right.
TEST(Shape, Commands) {
    // A vector byte holds the length in its high half and one of 16 directions in its low half.
    // \x21 is length 2 in direction 1, which adds (2,1); \x18 is length 1 to the left and ends at
    // (1,1). Scales multiply up: after a division by 2 a step is 0.5, and times 6 it is 3, so the
    // pen ends at 3.5. Dividing by zero is ignored, but multiplying by zero holds and stops the
    // pen. A pop with nothing pushed has no effect.
    struct {
        // Arcs are written counterclockwise, so a clockwise one shows its end first. In \xC2 the
        // top bit means clockwise, 4 is the first octant and 2 the count: from 180 degrees to 90.
        // The offsets of \x0B are 256ths of an octant, so \x80 is 22.5 degrees. An end offset of 0
        // means the whole last octant, and an octant count of 0 means eight.
        const char* what;
        // A bulge of \x7F is a half circle over its chord, and \x81 is the same on the other side.
        // \x0E skips the next command together with its operands; the \x10 that ends those
        // programs would go astray if an operand were left over. \x0F does nothing and doesn't use
        // up the skip, so the pen command after it is the one left out.
        std::string program, strokes;
    } const cases[] = {
        {"vector", "\x21\x18\0"s, "(0,0)(2,1)(1,1)"},
        {"pen up and down", "\x14\x02\x10\x01\x14\0"s, "(0,0)(0,1) | (1,1)(1,2)"},
        {"a single point is no stroke", "\x02\x10\x01\x02\x10\0"s, ""},
        {"scale", "\x03\x02\x14\x04\x06\x14\0"s, "(0,0)(0,0.5)(0,3.5)"},
        {"scale by zero", "\x03\0\x14\x04\0\x14\0"s, "(0,0)(0,1)(0,1)"},
        {"push and pop", "\x05\x14\x06\x10\x06\x20\0"s, "(0,0)(0,1) | (0,0)(1,0)(3,0)"},
        {"move", "\x08\x03\xFE\0"s, "(0,0)(3,-2)"},
        {"moves", "\x09\x01\x02\0\x01\xFF\0\0\0\x14\0"s, "(0,0)(1,2)(1,3)(0,3)(0,4)"},
        {"whole circle", "\x0A\x01\0\0"s, "(0,0)(0,0) arc (-1,0) 1 0..360"},
        {"clockwise octants", "\x0A\x02\xC2\x10\0"s, "(2,2)(0,0) arc (2,0) 2 90..180 | (2,2)(3,2)"},
        {"from between two octants", "\x0B\x80\0\0\x01\x01\0"s,
         "(0,0)(-0.216773,0.324423) arc (-0.92388,-0.382683) 1 22.5..45"},
        {"to between two octants, clockwise", "\x0B\0\x80\x01\0\x82\0"s,
         "(-158.033,-236.513)(0,0) arc (-256,0) 256 -67.5..0"},
        {"octant count 0 is eight", "\x0B\0\x80\0\x01\0\0"s, "(0,0)(-0.07612,-0.382683) arc (-1,0) 1 0..337.5"},
        {"round to an angle just before the first", "\x0B\x80\x40\0\x01\x01\0"s,
         "(0,0)(0.056906,-0.187593) arc (-0.92388,-0.382683) 1 22.5..11.25"},
        {"bulge", "\x0C\x02\0\x7F\x14\0"s, "(0,0)(2,0) arc (1,0) 1 180..360 | (2,0)(2,1)"},
        {"negative bulge", "\x0C\x02\0\x81\0"s, "(2,0)(0,0) arc (1,0) 1 0..180"},
        {"bulge 0 is straight", "\x0C\x02\x01\0\x14\0"s, "(0,0)(2,1)(2,2)"},
        {"bulge without a chord", "\x0C\0\0\x7F\x14\0"s, "(0,0)(0,1)"},
        {"bulges", "\x0D\0\x02\x7F\x02\0\0\0\0\x14\0"s, "(0,0)(0,2) arc (0,1) 1 -90..90 | (0,2)(2,2)(2,3)"},
        {"vertical only: vector", "\x0E\x14\x10\0"s, "(0,0)(1,0)"},
        {"vertical only: moves", "\x0E\x09\x01\x02\x03\x04\x05\x06\0\0\x10\0"s, "(0,0)(1,0)"},
        {"vertical only: bulge", "\x0E\x0C\x02\0\x7F\x10\0"s, "(0,0)(1,0)"},
        {"vertical only: bulges", "\x0E\x0D\x02\0\x7F\x02\x01\0\0\0\x10\0"s, "(0,0)(1,0)"},
        {"vertical only: pen, through a command without effect", "\x0E\x0F\x02\x10\0"s, "(0,0)(1,0)"},
        {"operands past the end are 0", "\x14\x09\x02\x03"s, "(0,0)(0,1)(2,4)"}};
    for (const auto& c : cases) EXPECT_EQ(Draw(c.program).strokes, c.strokes) << c.what;
}

// Sideways the pen goes to 5, to -2 and, lifted, to 8. At scale 2 the advance is 16, while ink
// lies between -4 and 10.
TEST(Shape, WidthIsTheAdvanceAndRealWidthWhatIsDrawn) {
    const Drawn drawn = Draw("\x08\x05\0\x08\xF9\0\x02\x08\x0A\x01\0"s, 2);
    EXPECT_EQ(drawn.width, 16);
    EXPECT_EQ(drawn.realWidth, 14) << "from -4 to 10";
}

TEST(Shape, LongStrokesAreCutWhereTheyMeet) {
    std::string definition = "\0"s + std::string(2000, '\x10') + '\0';
    Shx::stuShxData glyph{};
    Shx().RealGenShape(reinterpret_cast<unsigned char*>(definition.data()), {65, std::uint16_t(definition.size()), 0},
                       glyph.width, false, 1, Shx::kShapeFile, glyph.pline, glyph.realWidth, nullptr, nullptr, nullptr,
                       nullptr);
    // The list begins with the piece drawn last, so the walk goes from x = 2000 back to 0. Each
    // piece has to end on the point where the following one starts, or the line would show a gap.
    double end = 2000;
    for (const auto* stroke = glyph.pline; stroke; stroke = stroke->next) {
        EXPECT_LE(stroke->count, Shx::kMaxPoints);
        EXPECT_EQ(stroke->x[stroke->count - 1], end);
        end = stroke->x[0];
    }
    EXPECT_EQ(end, 0);
    Shx::FrreShxData(glyph);
}

// A glyph that calls its shapes for ever is cut off, and stays as it is.
TEST_F(ShxFolder, AGlyphRunsThroughABoundedAmountOfCode) {
    constexpr std::size_t kMostPoints = 1'000'000;
    // Each run calls three more, so a limit on depth alone would still let the work grow threefold
    // per level.
    const std::string calls = "\x07\x41\x07\x42\x07\x41\0"s;
    const std::string line(4000, '\x14');
    Write("a.shx", shx::shape_file({shx::font_information("f", 8, 2), {65, "", line + calls}, {66, "", line + calls}}));
    Shx font;
    ASSERT_TRUE(font.Open(Path("a.shx")));
    double width, height, realWidth;
    const Shx::stuShxPline* const glyph = font.Get(65, width, height, realWidth);
    std::size_t points = 0;
    for (const auto* stroke = glyph; stroke; stroke = stroke->next) points += stroke->count;
    // More points than one run of the line draws, so the calls do take effect before the cut.
    EXPECT_GT(points, 4000u);
    EXPECT_LT(points, kMostPoints);
    // The same pointer means that the cut glyph was kept and its program not run again.
    EXPECT_EQ(font.Get(65, width, height, realWidth), glyph);
}

// Refuses the library memory, or the font file, while a glyph is first asked for.
TEST_F(ShxFolder, AnUnfinishedGlyphIsNotKept) {
    using platform::Resource;
    const std::string filler(20'000, '\x14');  // so that the glyph has to be read again
    Write("a.shx", shx::shape_file({shx::font_information("f", 8, 2),
                                    {65, "", "\x14\x02\x10\x01\x14\0"s},
                                    {66, "", "\x10\x02\x07\x41\x07\x50\x01\x0A\x01\x04\0"s},
                                    {67, "", filler},
                                    {68, "", filler}}));
    const auto draw = [](Shx& font) {
        double width = 0, height = 0, realWidth = 0;
        const std::string strokes = Strokes(font.Get(66, width, height, realWidth));
        return strokes + " " + std::to_string(width) + " " + std::to_string(realWidth);
    };
    Shx whole;
    ASSERT_TRUE(whole.Open(Path("a.shx")));
    // Four strokes: one of the glyph's own, two from shape 65 and the final arc. Shape 80 isn't in
    // the font, and its call adds nothing.
    const std::string expected = draw(whole);
    EXPECT_EQ(std::ranges::count(expected, '|'), 3) << expected;

    const long long before = platform::test::live(Resource::pool);
    int refusals = 0;
    for (bool isWhole = false; !isWhole; ++refusals) {
        Shx font;
        ASSERT_TRUE(font.Open(Path("a.shx")));
        // Each round refuses a later allocation, until one round needs fewer than that and the
        // glyph comes out whole.
        platform::test::fail(Resource::pool, refusals + 1);
        const std::string now = draw(font);
        platform::test::fail(Resource::pool, 0);
        isWhole = now == expected;
        // The text starts with a space just when there are no strokes, so a refusal has to give
        // nothing rather than a part.
        EXPECT_TRUE(isWhole || now[0] == ' ') << "half a glyph: " << now;
        // The same font is asked again: had it kept the empty result, the glyph would stay blank
        // for good.
        EXPECT_EQ(draw(font), expected) << refusals;
    }
    // Twelve refusals hit, three allocations for each of the four strokes, and round 13 runs
    // undisturbed.
    EXPECT_EQ(refusals, 4 * 3 + 1);
    EXPECT_EQ(platform::test::live(Resource::pool), before);

    // The file becomes a folder for a moment, which can't be read.
    Shx font;
    ASSERT_TRUE(font.Open(Path("a.shx")));
    // The font named whole has the same file open, so the newest descriptor is needed to hit this
    // one.
    const int file = descriptorOf(folder / "a.shx"), kept = dup(file), unreadable = open("/", O_RDONLY);
    // The font keeps its number, which now leads to a folder, so its next read fails. The copy in
    // kept brings the file back afterwards.
    dup2(unreadable, file);
    EXPECT_EQ(draw(font)[0], ' ');
    dup2(kept, file);
    close(kept);
    close(unreadable);
    EXPECT_EQ(draw(font), expected);
}

struct Subshape : ShxFolder {
    // The strokes of the second shape of a font of this kind.
    std::string Drawn(const std::string& file) {
        Write("a.shx", file);
        Shx font;
        EXPECT_TRUE(font.Open(Path("a.shx")));
        double width, height, realWidth;
        return Strokes(font.Get(66, width, height, realWidth));
    }
};

TEST_F(Subshape, StartsAtThePenWithItsScaleAndLeavesItAtItsEnd) {
    // The called shape goes up, halves the scale, steps right and lifts the pen. The caller steps
    // right before and after it, which shows what carries over.
    const auto font = [](std::uint16_t code, const std::string& call) {
        return std::vector<shx::Shape>{shx::font_information("f", 8, 2),
                                       {code, "", "\x14\x03\x02\x10\x02\0"s},
                                       {66, "", "\x10" + call + "\x10\0"s}};
    };
    // Get doubles the units. The call starts at (2,0), goes up to (2,2) and by half a step to
    // (3,2). The last step is 2 long again and drawn, so scale and pen are the caller's own; only
    // the position carries over.
    const std::string drawn = "(0,0)(2,0) | (2,0)(2,2)(3,2) | (3,2)(5,2)";
    // The three kinds differ in how a call names its shape: one byte here, two in a unifont, and a
    // zero before the two bytes in a big font.
    EXPECT_EQ(Drawn(shx::shape_file(font(65, "\x07\x41"))), drawn);
    EXPECT_EQ(Drawn(shx::unifont(font(65, "\x07\0\x41"s))), drawn);
    EXPECT_EQ(Drawn(shx::big_font(font(0x8140, "\x07\0\x81\x40"s))), drawn);
    // Even a call that finds nothing ends the stroke, whereas a call skipped by \x0E below leaves
    // it in one piece.
    EXPECT_EQ(Drawn(shx::shape_file(font(65, "\x07\x43"))), "(0,0)(2,0) | (2,0)(4,0)") << "a shape that isn't there";
    EXPECT_EQ(Drawn(shx::shape_file(font(65, "\x0E\x07\x41"))), "(0,0)(2,0)(4,0)") << "for vertical text";
}

TEST_F(Subshape, CallsThatWouldNotEndAreIgnored) {
    const auto information = shx::font_information("f", 8, 2);
    const std::string once = Drawn(shx::shape_file({information, {66, "", "\x10\x07\x42\0"s}}));
    EXPECT_EQ(std::count(once.begin(), once.end(), '|'), 16) << "itself, 16 deep";
    // Each shape calls the other twice. With depth 16 as the sole limit, the deepest level alone
    // would run 2^16 = 65,536 times, so the number of calls has to be bounded too.
    const std::string often =
        Drawn(shx::shape_file({information, {65, "", "\x07\x42\x07\x42\0"s}, {66, "", "\x10\x07\x41\x07\x41\0"s}}));
    EXPECT_LE(std::count(often.begin(), often.end(), '|'), 4096);
}
