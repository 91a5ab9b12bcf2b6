#include "fonts/HersheyFont.h"

#include <algorithm>
#include <fstream>
#include <iterator>
#include <stdexcept>

namespace {

// Every number is one character, counted from 'R'. A pair starts with the left and right border, then come points with
// y down; " R" lifts the pen.
HersheyGlyph parse(const std::string& pairs, int baseLine) {
    const auto number = [&](size_t i) { return pairs[i] - 'R'; };
    const int left = number(0);
    HersheyGlyph glyph{{{}}, number(1) - left};
    for (size_t i = 2; i < pairs.size(); i += 2) {
        if (pairs[i] == ' ')
            glyph.strokes.emplace_back();
        else
            glyph.strokes.back().push_back({number(i) - left, baseLine - number(i + 1)});
    }
    return glyph;
}

}  // namespace

std::vector<HersheyGlyph> read_hershey_font(const std::filesystem::path& file, int baseLine) {
    std::ifstream in(file);
    if (!in) throw std::runtime_error("missing " + file.string());
    std::string text(std::istreambuf_iterator<char>(in), {});
    std::erase_if(text, [](char c) { return c == '\n' || c == '\r'; });

    // A glyph is a number of 5 characters, its count of pairs in 3 and the pairs; long ones run over several lines.
    constexpr size_t kNumber = 5, kHead = 8;
    std::vector<HersheyGlyph> glyphs;
    for (size_t at = 0; at < text.size();) {
        const size_t length = at + kHead < text.size() ? 2 * std::stoul(text.substr(at + kNumber, kHead - kNumber)) : 0;
        if (length == 0 || at + kHead + length > text.size()) throw std::runtime_error("damaged " + file.string());
        glyphs.push_back(parse(text.substr(at + kHead, length), baseLine));
        at += kHead + length;
    }
    return glyphs;
}
