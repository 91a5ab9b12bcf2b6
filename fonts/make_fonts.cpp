// Makes the stroke fonts that the library asks for when it starts: txt.shx, hztxt.shx and ltypeshp.shx.
// Run by the build: make_fonts <folder of the Hershey fonts> <output folder>

#include <iconv.h>

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <set>
#include <stdexcept>

#include "fonts/HersheyFont.h"
#include "fonts/ShxWriter.h"

namespace {

namespace fs = std::filesystem;

constexpr int kLetterBaseLine = 9, kLetterHeight = 21, kLetterDepth = 7;
constexpr int kIdeographBaseLine = 13, kIdeographHeight = 27;

// The glyphs of japanese.jhf in their order there; a dot stands where the file has none.
const char32_t kJapanese[] =
    U"。、ー日円年大国人東中本京出時上者十一二三四五六七八九······"
    U"あいうえおかきくけこさしすせそたちつてとなにぬねのはひふへほまみむめもやいゆえよらりるれろわゐうゑをん····"
    U"がぎぐげござじずぜぞだぢづでどばびぶべぼぱぴぷぺぽ"
    U"アイウエオカキクケコサシスセソタチツテトナニヌネノハヒフヘホマミムメモヤイユエヨラリルレロワヰウヱヲン····"
    U"ガギグゲゴザジズゼゾダヂヅデドバビブベボパピプペポ";

// The file joins the strokes of this one, so that it reads as another character.
const char32_t kJoined = U'八';
const std::vector<shx::Stroke> kApart{{{10, 19}, {9, 14}, {7, 9}, {5, 5}, {3, 3}},
                                      {{10, 19}, {12, 18}, {10, 12}, {8, 8}, {6, 5}, {3, 3}},
                                      {{15, 22}, {16, 16}, {18, 10}, {20, 6}, {23, 3}, {25, 4}},
                                      {{15, 22}, {17, 21}, {18, 15}, {20, 10}, {22, 7}, {25, 4}},
                                      {{21, 6}, {23, 4}}};

// The character's two bytes in code page 936, as big fonts number their shapes.
uint16_t double_byte_code(char32_t character) {
    const iconv_t converter = iconv_open("CP936", "UTF-32LE");
    char *in = reinterpret_cast<char*>(&character), bytes[2] = {}, *out = bytes;
    size_t in_left = sizeof character, out_left = sizeof bytes;
    const bool converted = iconv(converter, &in, &in_left, &out, &out_left) != size_t(-1) && out_left == 0;
    iconv_close(converter);
    if (!converted) throw std::runtime_error("a character without a double-byte code");
    return uint16_t(uint8_t(bytes[0]) << 8 | uint8_t(bytes[1]));
}

shx::Shape shape(uint16_t code, const HersheyGlyph& glyph) {
    return {code, "", shx::program(glyph.strokes, glyph.advance)};
}

struct Symbols {
    HersheyGlyph degree, plus_minus, times, divided;
};

std::string text_font(const std::vector<HersheyGlyph>& letters, const Symbols& symbols) {
    constexpr uint16_t kSpace = 32, kDegree = 127, kPlusMinus = 128, kDiameter = 129;
    std::vector<shx::Shape> shapes{shx::font_information("txt", kLetterHeight, kLetterDepth)};
    for (size_t i = 1; kSpace + i < kDegree; ++i) shapes.push_back(shape(uint16_t(kSpace + i), letters.at(i)));
    shapes.push_back(shape(kDegree, symbols.degree));
    shapes.push_back(shape(kPlusMinus, symbols.plus_minus));
    HersheyGlyph diameter = letters.at('O' - kSpace);
    diameter.strokes.push_back({{2, -3}, {diameter.advance - 2, kLetterHeight + 3}});
    shapes.push_back(shape(kDiameter, diameter));
    return shx::shape_file(shapes);
}

std::string big_font(const std::vector<HersheyGlyph>& japanese, const Symbols& symbols) {
    std::vector<shx::Shape> shapes{
        shx::font_information("hztxt", kIdeographHeight, 0), shape(double_byte_code(U'°'), symbols.degree),
        shape(double_byte_code(U'±'), symbols.plus_minus), shape(double_byte_code(U'×'), symbols.times),
        shape(double_byte_code(U'÷'), symbols.divided)};
    std::set<char32_t> seen{U'·'};
    for (size_t i = 0; i < japanese.size(); ++i)
        if (seen.insert(kJapanese[i]).second) shapes.push_back(shape(double_byte_code(kJapanese[i]), japanese[i]));
    std::sort(shapes.begin(), shapes.end(), [](const auto& a, const auto& b) { return a.code < b.code; });
    return shx::big_font(shapes);
}

// KyShxFile finds these six by fixed positions: the order and the lengths of names and programs can't change.
std::string linetype_shapes() {
    using namespace std::string_literals;
    return shx::shape_file({
        {130, "TRACK1", "\x02\x14\x01\x2C\x14\x00"s},
        {131, "ZIG", "\x12\x1E\x00"s},
        {132, "BOX", "\x14\x20\x2C\x28\x14\x00"s},
        {133, "CIRC1", "\x0A\x01\x40\x00"s},
        {134, "BAT", "\x25\x0A\x02\xC4\x2B\x00"s},
        {135, "AMZIGZAG", "\x12\x2E\x22\x2E\x22\x2E\x22\x2E\x22\x2E\x22\x2E\x12\x00"s},
    });
}

void write(const fs::path& file, const std::string& bytes) {
    std::ofstream out(file, std::ios::binary);
    if (!out.write(bytes.data(), std::streamsize(bytes.size())).flush())
        throw std::runtime_error("can't write " + file.string());
}

void make_fonts(const fs::path& hershey, const fs::path& output) {
    const auto letters = read_hershey_font(hershey / "rowmans.jhf", kLetterBaseLine);
    const auto mathematics = read_hershey_font(hershey / "mathlow.jhf", kLetterBaseLine);
    auto japanese = read_hershey_font(hershey / "japanese.jhf", kIdeographBaseLine);
    if (japanese.size() != std::size(kJapanese) - 1) throw std::runtime_error("japanese.jhf has other glyphs");
    japanese[std::u32string_view(kJapanese).find(kJoined)].strokes = kApart;
    const Symbols symbols{letters.at(95), mathematics.at(1), mathematics.at(3), mathematics.at(88)};

    fs::create_directories(output);
    write(output / "txt.shx", text_font(letters, symbols));
    write(output / "hztxt.shx", big_font(japanese, symbols));
    write(output / "ltypeshp.shx", linetype_shapes());
}

}  // namespace

int main(int argc, char** argv) {
    try {
        if (argc != 3) throw std::runtime_error("usage: make_fonts <folder of the Hershey fonts> <output folder>");
        make_fonts(argv[1], argv[2]);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "make_fonts: %s\n", error.what());
        return 1;
    }
}
