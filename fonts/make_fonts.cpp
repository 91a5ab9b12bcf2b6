// Makes the stroke fonts that the library asks for when it starts: txt.shx, hztxt.shx and ltypeshp.shx.
// Run by the build: make_fonts <face of the Latin letters> <face of the ideographs> <output folder>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <functional>
#include <stdexcept>

#include "fonts/ShxWriter.h"
#include "fonts/Strokes.h"
#include "platform/text.h"

namespace {

namespace fs = std::filesystem;
using platform::Face;

// In units of the fonts.
constexpr int kHeight = 250, kDepth = 83;

// In units of the faces.
constexpr StrokeStyle kLetters{41, 7, 35, true}, kSigns{0, 10, 60, true, 150}, kIdeographs{0, 10, 60, false};
constexpr double kSquare = 2048;
constexpr double kCapital = 1493, kLetterScale = kHeight / (kCapital - 2 * kLetters.inset);

using Placing = std::function<KtGePoint2d(KtGePoint2d)>;

shx::Shape shapeOf(uint16_t code, const std::vector<Polyline>& strokes, const Placing& place, double advance) {
    std::vector<shx::Stroke> placed;
    for (const Polyline& stroke : strokes) {
        shx::Stroke& points = placed.emplace_back();
        for (const KtGePoint2d point : stroke) {
            const KtGePoint2d at = place(point);
            const shx::Point rounded{static_cast<int>(std::lround(at.x)), static_cast<int>(std::lround(at.y))};
            if (points.empty() || points.back().x != rounded.x || points.back().y != rounded.y)
                points.push_back(rounded);
        }
    }
    return {code, "", shx::program(placed, static_cast<int>(std::lround(advance)))};
}

// Round and pointed letters reach a little over flat ones, or not quite as far. With strokes of one pixel that looks
// uneven: all of them end on the same lines.
void endOnLines(Polyline& stroke) {
    constexpr double kSmallLetter = 1120, kNear = 45;
    const auto shift = [](KtGePoint2d p) {
        for (const double line : {kLetters.inset, kSmallLetter - kLetters.inset, kCapital - kLetters.inset})
            if (std::abs(line - p.y) < kNear) return line - p.y;
        return 0.;
    };
    const Polyline old = stroke;
    const std::size_t last = old.size() - 1;
    const bool isClosed = old.front().distanceTo(old.back()) == 0;
    const auto turns = [&](std::size_t i) {
        return i == 0 || i == last || (old[i].y - old[i - 1].y) * (old[i + 1].y - old[i].y) <= 0;
    };
    const auto shiftOfTurn = [&](std::size_t i) { return isClosed || (i > 0 && i < last) ? shift(old[i]) : 0; };
    for (std::size_t i = 0, from = 0, to = 0; i <= last; ++i) {
        if (i > to)
            for (from = to++; !turns(to);) ++to;
        const double way = old[to].y - old[from].y, part = way == 0 ? 0 : (old[i].y - old[from].y) / way;
        stroke[i].y += std::lerp(shiftOfTurn(from), shiftOfTurn(to), part);
    }
}

// Capitals stand on the base line and are as high as the text.
KtGePoint2d placeLetter(KtGePoint2d p) { return {p.x * kLetterScale, (p.y - kLetters.inset) * kLetterScale}; }

// In the middle of a square, and narrower when it wouldn't fit.
Placing placeLetterInSquare(double advance) {
    const double width = std::max(advance * kLetterScale, double(kHeight)), left = width - advance * kLetterScale;
    return [=](KtGePoint2d p) {
        const KtGePoint2d placed = placeLetter(p);
        return KtGePoint2d((placed.x + left / 2) * kHeight / width, placed.y);
    };
}

constexpr double kBottom = -150, kTop = 1640;  // of ideographs

// As high as capitals, in the middle of its cell.
Placing placeIdeograph(double advance, double cell) {
    return [=](KtGePoint2d p) {
        const double x = p.x + (cell - advance) / 2;
        return KtGePoint2d(x * kHeight / kSquare, (p.y - kBottom) * kHeight / (kTop - kBottom));
    };
}

// Across the whole square.
Placing placeBoxLine(double advance) {
    constexpr double kBottom = -448, kTop = 2040;
    return [=](KtGePoint2d p) {
        const double x = std::clamp(p.x / advance, 0., 1.), y = (p.y - kBottom) / (kTop - kBottom);
        return KtGePoint2d(x * kHeight, y * kHeight);
    };
}

// Lines across a sign, close enough to look solid as long as the text is less than 125 pixels high.
void fill(std::vector<Polyline>& strokes) {
    constexpr double kApart = 2 * (kTop - kBottom) / kHeight;
    const std::vector<Polyline> sides = strokes;
    for (double y = kBottom; y < kTop; y += kApart) {
        std::vector<double> ends;
        for (const Polyline& line : sides)
            for (std::size_t i = 1; i < line.size(); ++i)
                if ((line[i - 1].y > y) != (line[i].y > y))
                    ends.push_back(cutOf(line[i], line[i] - line[i - 1], {0, y}, {1, 0}).fromB);
        std::ranges::sort(ends);
        for (std::size_t i = 1; i < ends.size(); i += 2) strokes.push_back({{ends[i - 1], y}, {ends[i], y}});
    }
}

// Of the ideographs' face, in a cell of this width.
shx::Shape shapeInCell(uint16_t code, char32_t character, const Outline& outline, double cell) {
    const bool isBoxLine = character >= 0x2500 && character < 0x2580;
    const bool isIdeograph = character >= 0x3400 && character < 0xFB00;
    const bool isFilledSign = character >= U'■' && character <= U'★' && outline.contours.size() == 1;
    std::vector<Polyline> strokes = strokesOf(outline, isIdeograph ? kIdeographs : kSigns);
    if (isFilledSign) fill(strokes);
    return shapeOf(code, strokes, isBoxLine ? placeBoxLine(outline.advance) : placeIdeograph(outline.advance, cell),
                   cell * kHeight / kSquare);
}

shx::Shape squareShape(uint16_t code, char32_t character, Face& ideographs, Face& letters) {
    if (character == U'☉') character = U'⊙';  // looks the same, and neither face has the other
    const Outline outline = readOutline(ideographs, character);
    if (!outline.contours.empty()) return shapeInCell(code, character, outline, kSquare);
    const Outline letter = readOutline(letters, character);
    return shapeOf(code, strokesOf(letter, kLetters), placeLetterInSquare(letter.advance), kHeight);
}

constexpr UINT kSimplifiedChinese = 936;  // the code page that numbers the big font

std::string textFont(Face& letters, Face& ideographs) {
    constexpr uint16_t kDegree = 127, kPlusMinus = 128;
    std::vector<shx::Shape> shapes{shx::font_information("txt", kHeight, kDepth)};
    const auto add = [&](uint16_t code, const Outline& outline) {
        if (outline.contours.empty()) return;
        std::vector<Polyline> strokes = strokesOf(outline, kLetters);
        std::ranges::for_each(strokes, endOnLines);
        shapes.push_back(shapeOf(code, strokes, placeLetter, outline.advance * kLetterScale));
    };
    const auto addAll = [&](char32_t first, char32_t last) {
        for (char32_t c = first; c <= last; ++c) add(static_cast<uint16_t>(c), readOutline(letters, c));
    };
    shapes.push_back({' ', "", shx::program({}, kHeight / 2)});  // as wide as the library's usual blank
    addAll(U'!', U'~');
    add(kDegree, readOutline(letters, U'°'));
    add(kPlusMinus, readOutline(letters, U'±'));
    addAll(0xA1, 0x52F);
    addAll(0x1E00, 0x1EFF);  // Vietnamese among others
    addAll(0x2010, 0x22FF);
    for (const uint16_t diameter : {129, 0x2300}) add(diameter, readOutline(letters, U'Ø'));
    // What notes need and the big font can't number: Hangul, kana, signs. (⅜ has lost its 3 in this face.)
    for (char32_t c = 0x370; c <= 0xFFFF; ++c) {
        if (letters.glyphIndex(c) || platform::bytesOf(kSimplifiedChinese, c) || c == U'⅜') continue;
        const Outline outline = readOutline(ideographs, c);
        const auto code = static_cast<uint16_t>(c);
        if (outline.advance != kSquare && outline.advance != kSquare / 2)
            add(code, outline);
        else if (!outline.contours.empty())
            shapes.push_back(shapeInCell(code, c, outline, outline.advance));
    }
    std::ranges::sort(shapes, {}, &shx::Shape::code);  // then the library needn't
    return shx::shape_file(shapes);
}

std::string bigFont(Face& ideographs, Face& letters) {
    constexpr wchar_t kFirst = 0x500;  // what lies below has its own width in the text font
    std::vector<shx::Shape> shapes{shx::font_information("hztxt", kHeight, 0)};
    for (int lead = 0x81; lead < 0xFF; ++lead)
        for (int trail = 0x40; trail < 0xFF; ++trail) {
            const char pair[] = {static_cast<char>(lead), static_cast<char>(trail)};
            const CString character = MultiByteToWideChar(kSimplifiedChinese, pair, 2);
            if (character.GetLength() != 1 || character[0] < kFirst) continue;
            const auto code = static_cast<uint16_t>(lead << 8 | trail);
            shapes.push_back(squareShape(code, static_cast<char32_t>(character[0]), ideographs, letters));
        }
    return shx::big_font(shapes);
}

// KyShxFile finds these six by fixed positions: the order and the lengths of names and programs can't change.
std::string linetypeShapes() {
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

Face& openFace(const char* file) {
    Face* const face = Face::open(file, 0);
    if (!face || face->measures().unitsPerEm != kSquare) throw std::runtime_error("can't read " + std::string(file));
    return *face;
}

void save(const fs::path& file, const std::string& bytes) {
    std::ofstream out(file, std::ios::binary);
    if (!out.write(bytes.data(), std::streamsize(bytes.size())).flush())
        throw std::runtime_error("can't write " + file.string());
}

}  // namespace

int main(int argc, char** argv) {
    try {
        if (argc != 4) throw std::runtime_error("usage: make_fonts <Latin face> <ideographs' face> <output folder>");
        Face &letters = openFace(argv[1]), &ideographs = openFace(argv[2]);
        const fs::path folder = argv[3];
        fs::create_directories(folder);
        save(folder / "txt.shx", textFont(letters, ideographs));
        save(folder / "hztxt.shx", bigFont(ideographs, letters));
        save(folder / "ltypeshp.shx", linetypeShapes());
    } catch (const std::exception& error) {
        std::fprintf(stderr, "make_fonts: %s\n", error.what());
        return 1;
    }
}
