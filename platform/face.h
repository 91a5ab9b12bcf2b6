// One font face, read through FreeType: outlines, measures and raw tables in the units of its design. Fonts of every
// size share it, and it stays open for the life of the process.
#pragma once
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "platform/types.h"

struct FT_FaceRec_;

namespace platform {
// A glyph's closed contours, y up. Each begins with a point on the curve; points off it are the control points of
// quadratic curves, and between two of them lies the middle one on the curve.
struct Glyph {
    struct Point {
        float x, y;
        bool onCurve;
    };
    int advance = 0;
    int left = 0, top = 0, width = 0, height = 0;  // the box round the curves
    std::vector<std::vector<Point>> contours;
};

class Face {
public:
    // The same face at each call; null for a file that is missing, broken or holds no outlines. Files that couldn't be
    // read are tried again, at most once a second.
    static Face* open(const std::string& file, int index);
    Face(const Face&) = delete;
    Face& operator=(const Face&) = delete;

    // The number of the character's glyph. It is 0, which stands for the shape of missing glyphs, when the face lacks
    // the character, or has an empty glyph for one that should be visible.
    UINT glyphIndex(UINT character);
    const Glyph* glyph(UINT index);  // null when the face has no such glyph, or it can't be read now
    // For text that runs from left to right and is then turned into a column: ideographs are turned to the left about
    // the middle of their cell, so that they stand upright there, and take their vertical form.
    const Glyph* columnGlyph(UINT character, UINT index);

    // A raw big-endian table from offset on: the bytes there are, at most size of them copied. -1 without the table.
    long long table(DWORD tag, DWORD offset, void* buffer, DWORD size) const;
    std::vector<BYTE> charsets() const;  // those of the code pages that the face says it covers

    struct Measures {
        int unitsPerEm;
        int ascent, descent;  // both positive
        int averageWidth;
        int underlinePosition, underlineThickness;  // the line's middle, above the base line
    };
    const Measures& measures() const { return measures_; }

private:
    explicit Face(FT_FaceRec_* face);
    FT_FaceRec_* face_;
    Measures measures_;
    std::unordered_map<UINT, Glyph> glyphs_, turned_;
    std::optional<std::unordered_map<UINT, UINT>> verticalForms_;
};
}  // namespace platform
