// Which glyph of a TrueType face stands for a character, read from the face's own tables.
#pragma once
#include <map>
#include <vector>

#include "kykernel/font/Bytes.h"
#include "platform/font.h"

class TrueTypeCmapTable {
public:
    // Of the font selected in the context. False when the face has no plain Unicode table, or no vertical forms
    // although they are asked for.
    bool Load(HDC dc, bool vertical);
    bool ReadCharacters(Bytes cmap);
    bool ReadVerticalForms(Bytes gsub);
    // 0 for a character that the face lacks.
    UINT GetGlyphIndex(UINT character) const;

private:
    std::vector<WORD> m_words;  // the subtable; its arrays begin at these places
    std::size_t m_segmentCount = 0;
    std::size_t EndCodes() const { return 7; }
    std::size_t StartCodes() const { return EndCodes() + m_segmentCount + 1; }
    std::size_t Deltas() const { return StartCodes() + m_segmentCount; }
    std::size_t RangeOffsets() const { return Deltas() + m_segmentCount; }
    std::size_t Glyphs() const { return RangeOffsets() + m_segmentCount; }

    std::map<WORD, WORD> m_verticalForms;
};
