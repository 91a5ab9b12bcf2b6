// A line of text in a TrueType face, read character by character: the builder draws it, the text extents measure it.
#pragma once
#include <memory>
#include <vector>

#include "platform/text.h"

class TrueTypeLine {
public:
    // In design units, 2048 an em. The outline is in the records of GetGlyphOutlineW.
    struct Glyph {
        std::vector<BYTE> outline;
        SHORT advance = 0;
    };
    struct Character {
        unsigned code;  // in Unicode
        bool isUnderlined;
        BYTE charSet;  // that of the code page for its double-byte characters, else 0
        std::shared_ptr<const Glyph> glyph;
    };

    // Control codes are taken out of the text.
    TrueTypeLine(const CString& text, const CString& face, bool bold, int pitchAndFamily, double height);

    const std::vector<Character>& characters() const { return characters_; }
    // Document units in a design unit: capitals become nearly as high as the text.
    double scale() const { return scale_; }
    double width(double widthFactor) const;

private:
    std::vector<Character> characters_;
    double scale_;
};
