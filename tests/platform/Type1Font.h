// A font file of cubic curves, made in memory: a face whose O is a circle. Cubic faces are rare on a machine that draws
// with TrueType.
#pragma once
#include <cstdint>
#include <string>

// The cipher that such files wear over their private part and their glyphs.
inline std::string type1Cipher(const std::string& plain, std::uint16_t key) {
    std::string result;
    for (const char c : std::string(4, ' ') + plain) {
        const auto coded = static_cast<std::uint8_t>(static_cast<std::uint8_t>(c) ^ key >> 8);
        key = static_cast<std::uint16_t>((coded + key) * 52845u + 22719u);
        result += static_cast<char>(coded);
    }
    return result;
}

// A circle of this radius about (radius, radius), in an em of 1000 units.
inline std::string type1FontWithCircle(int radius, const std::string& family = "Circle",
                                       const std::string& weight = "Regular") {
    const auto number = [](int v) { return std::string{'\xFF', char(v >> 24), char(v >> 16), char(v >> 8), char(v)}; };
    const int bow = static_cast<int>(radius * 0.5522847498), rest = radius - bow;
    // Relative curves: dx1 dy1 dx2 dy2 dx3 dy3 rrcurveto
    const auto quarter = [&](int x1, int y1, int x2, int y2, int x3, int y3) {
        return number(x1) + number(y1) + number(x2) + number(y2) + number(x3) + number(y3) + '\x08';
    };
    const std::string circle = number(0) + number(2 * radius) + '\x0D' +       // hsbw
                               number(2 * radius) + number(radius) + '\x15' +  // rmoveto
                               quarter(0, bow, -rest, rest, -bow, 0) + quarter(-bow, 0, -rest, -rest, 0, -bow) +
                               quarter(0, -bow, rest, -rest, bow, 0) + quarter(bow, 0, rest, rest, 0, bow) + '\x09' +
                               '\x0E';
    const std::string empty = number(0) + number(500) + '\x0D' + '\x0E';
    const auto glyph = [](const std::string& name, const std::string& code) {
        const std::string coded = type1Cipher(code, 4330);
        return "/" + name + " " + std::to_string(coded.size()) + " RD " + coded + " ND\n";
    };
    return "%!PS-AdobeFont-1.0: Circle 1.0\n"
           "12 dict begin\n"
           "/FontInfo 4 dict dup begin /FullName (" +
           family + ") def /FamilyName (" + family + ") def /Weight (" + weight +
           ") def end def\n"
           "/FontName /Circle def /PaintType 0 def /FontType 1 def /Encoding StandardEncoding def\n"
           "/FontMatrix [0.001 0 0 0.001 0 0] def /FontBBox {0 0 1000 1000} def\n"
           "currentdict end\n"
           "currentfile eexec\n" +
           type1Cipher(
               "dup /Private 8 dict dup begin\n"
               "/RD {string currentfile exch readstring pop} def /ND {def} def /NP {put} def\n"
               "/BlueValues [] def /password 5839 def /lenIV 4 def\n"
               "2 index /CharStrings 2 dict dup begin\n" +
                   glyph(".notdef", empty) + glyph("O", circle) +
                   "end end readonly put noaccess put dup /FontName get exch definefont pop mark currentfile "
                   "closefile\n",
               55665) +
           "\n" + std::string(64, '0') + "\ncleartomark\n";
}
