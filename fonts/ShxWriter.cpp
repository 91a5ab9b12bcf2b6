/*
 * Puts together the bytes of AutoCAD's compiled shape files, in memory. font_information and
 * program make the contents of shapes; the last three functions put shapes behind the header and
 * index of their format. Numbers go through little_endian, so the result doesn't depend on the
 * machine, and one that is too large throws instead of being cut. The strings hold zero bytes, so
 * they must be written by size.
 */
#include "fonts/ShxWriter.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace shx {
namespace {

constexpr char kPenDown = 1, kPenUp = 2, kMove = 8, kMoves = 9;

std::string little_endian(size_t value, int bytes) {
    // 70000 in 2 bytes leaves 1 after the shift and throws. bytes must be less than the size of
    // size_t.
    if (value >> (8 * bytes)) throw std::out_of_range("value doesn't fit its field");
    std::string out;
    for (int i = 0; i < bytes; ++i) out += char(value >> (8 * i));
    return out;
}

std::string word(size_t value) { return little_endian(value, 2); }

// The sizes in the indexes count the name and its zero as well as the program.
std::string definition(const Shape& shape) { return shape.name + '\0' + shape.program; }

// A move reaches 127 units each way: a longer one is made in equal parts.
std::string moves(Point from, Point to, char each) {
    const int x = to.x - from.x, y = to.y - from.y;
    // Rounds up: 255 units take 3 parts. No distance gives no parts, which matters in a list,
    // where a pair of zeros would end it.
    const int parts = (std::max(std::abs(x), std::abs(y)) + 126) / 127;
    std::string out;
    Point pen{0, 0};
    for (int i = 1; i <= parts; ++i) {
        // Each place is rounded from the whole way, so errors don't add up: 100 in 3 parts gives
        // 33, 34 and 33.
        const auto part = [&](int whole) { return static_cast<int>(std::lround(double(whole) * i / parts)); };
        const Point next{part(x), part(y)};
        if (each) out += each;
        out += {char(next.x - pen.x), char(next.y - pen.y)};
        pen = next;
    }
    return out;
}

}  // namespace

Shape font_information(std::string name, uint8_t above, uint8_t below) {
    constexpr char kHorizontalOnly = 0;
    // Code 0 marks the shape that describes the font.
    return {0, std::move(name), {char(above), char(below), kHorizontalOnly, 0}};
}

std::string program(const std::vector<Stroke>& strokes, int advance) {
    constexpr char kInList = 0;
    std::string out{kPenUp};
    Point pen{0, 0};
    for (const Stroke& stroke : strokes) {
        if (stroke.empty()) continue;
        out += moves(pen, stroke[0], kMove);
        out += {kPenDown, kMoves};
        for (std::size_t i = 1; i < stroke.size(); ++i) out += moves(stroke[i - 1], stroke[i], kInList);
        // The pair of zeros closes the list of moves; the pen is then up for the way to the next
        // stroke.
        out += {0, 0, kPenUp};
        pen = stroke.back();
    }
    // Ends at the advance on the base line, where the next character starts.
    return out + moves(pen, {advance, 0}, kMove) + '\0';
}

std::string shape_file(const std::vector<Shape>& shapes, char version) {
    std::string index, definitions;
    // Start values that the first shape replaces; without shapes they are written as they are.
    uint16_t first = 0xFFFF, last = 0;
    for (const Shape& shape : shapes) {
        const std::string bytes = definition(shape);
        index += word(shape.code) + word(bytes.size());
        definitions += bytes;
        first = std::min(first, shape.code);
        last = std::max(last, shape.code);
    }
    return std::string("AutoCAD-86 shapes 1.") + version + "\r\n\x1A" + word(first) + word(last) + word(shapes.size()) +
           index + definitions;
}

std::string unifont(const std::vector<Shape>& shapes) {
    std::string out = "AutoCAD-86 unifont 1.0\r\n\x1A" + little_endian(shapes.size(), 4);
    for (const Shape& shape : shapes) {
        const std::string bytes = definition(shape);
        // The first shape goes without its code, so the font's information must come first. It is
        // counted all the same.
        if (&shape != &shapes.front()) out += word(shape.code);
        out += word(bytes.size()) + bytes;
    }
    return out;
}

std::string big_font(const std::vector<Shape>& shapes) {
    constexpr size_t kEntrySize = 8, kFirstLeadByte = 0x81, kLastLeadByte = 0xFE;
    const std::string head = "AutoCAD-86 bigfont 1.0\r\n\x1A" + word(kEntrySize) + word(shapes.size()) + word(1) +
                             word(kFirstLeadByte) + word(kLastLeadByte);
    // Offsets count from the start of the file. The head takes 35 bytes, so with 2 shapes the
    // first definition lies at 51 and the second follows it directly. An entry's 2 + 2 + 4 bytes
    // must match kEntrySize.
    const size_t start = head.size() + kEntrySize * shapes.size();
    std::string index, definitions;
    for (const Shape& shape : shapes) {
        const std::string bytes = definition(shape);
        index += word(shape.code) + word(bytes.size()) + little_endian(start + definitions.size(), 4);
        definitions += bytes;
    }
    return head + index + definitions;
}

}  // namespace shx
