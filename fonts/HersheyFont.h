// The letter shapes that Dr. A. V. Hershey drew, read from the .jhf files of Debian's hershey-fonts-data.
#pragma once
#include <filesystem>
#include <vector>

#include "fonts/ShxWriter.h"

struct HersheyGlyph {
    // From the origin at the left end of the base line, y up.
    std::vector<shx::Stroke> strokes;
    int advance;
};

// The file's glyphs in its order. baseLine is where their base line lies below the middle of the file's square.
// Throws std::runtime_error when the file is missing or damaged.
std::vector<HersheyGlyph> read_hershey_font(const std::filesystem::path& file, int baseLine);
