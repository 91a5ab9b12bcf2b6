/*
 * Turns a character into a glyph number by reading the face's own tables, whose numbers are stored
 * with the high byte first. Load fetches 'cmap', copies its 16-bit Unicode subtable into m_words
 * and, for vertical text, fills m_verticalForms from 'GSUB'. GetGlyphIndex then works on these
 * copies alone and needs no device context.
 */
#include "kykernel/font/TrueTypeCmapTable.h"

#include <algorithm>

namespace {

constexpr DWORD kCmap = 0x636D6170, kGsub = 0x47535542, kVert = 0x76657274;  // four letters each

// Empty when the face has no such table.
std::vector<BYTE> ReadTable(HDC dc, DWORD tag) {
    // The first call asks only for the size, the second fetches the bytes.
    const DWORD size = GetFontData(dc, tag, 0, nullptr, 0);
    std::vector<BYTE> table(size == GDI_ERROR ? 0 : size);
    const DWORD read = table.empty() ? 0 : GetFontData(dc, tag, 0, table.data(), size);
    // GDI_ERROR is the largest DWORD, so min alone would turn a failed read into a full table of
    // zeros.
    table.resize(read == GDI_ERROR ? 0 : std::min(read, size));
    return table;
}

// The subtable for the characters of 16 bits; empty without one of the usual format.
Bytes UnicodeSubtable(Bytes cmap) {
    // Platform 3 and encoding 1, two words compared as one number, 0x00030001.
    constexpr DWORD kWindowsUnicode = 3 << 16 | 1;
    constexpr std::size_t kRecords = 4, kRecordSize = 8;
    constexpr int kSegments = 4;
    const std::size_t end = kRecords + kRecordSize * cmap.BigWord(2);
    for (std::size_t record = kRecords; record < end; record += kRecordSize) {
        if (cmap.BigDoubleWord(record) != kWindowsUnicode) continue;
        // The offset counts from the start of 'cmap'. The first matching record decides: if its
        // subtable has another format, no further record is tried.
        const Bytes subtable = cmap.From(cmap.BigDoubleWord(record + 4));
        return subtable.BigWord(0) == kSegments ? subtable : Bytes(nullptr, 0);
    }
    return {nullptr, 0};
}

// The first lookup of the feature 'vert'.
Bytes VerticalLookup(Bytes gsub) {
    constexpr std::size_t kRecords = 2, kRecordSize = 6;
    // Words 6 and 8 of the header are the places of the feature list and the lookup list.
    const Bytes features = gsub.From(gsub.BigWord(6)), lookups = gsub.From(gsub.BigWord(8));
    const std::size_t end = kRecords + kRecordSize * features.BigWord(0);
    for (std::size_t record = kRecords; record < end; record += kRecordSize) {
        if (features.BigDoubleWord(record) != kVert) continue;
        const Bytes feature = features.From(features.BigWord(record + 4));
        // The feature's first lookup is a number in the lookup list, whose offsets start at byte
        // 2: lookup 3 has its offset at byte 8.
        const std::size_t lookup = feature.BigWord(4);
        return lookup < lookups.BigWord(0) ? lookups.From(lookups.BigWord(2 + 2 * lookup)) : Bytes(nullptr, 0);
    }
    return {nullptr, 0};
}

}  // namespace

bool TrueTypeCmapTable::Load(HDC dc, bool vertical) {
    // 'GSUB' is read only for vertical text and only once the characters are in. Both readers copy
    // what they keep, so the table may vanish after the call.
    return ReadCharacters(ReadTable(dc, kCmap)) && (!vertical || ReadVerticalForms(ReadTable(dc, kGsub)));
}

bool TrueTypeCmapTable::ReadCharacters(Bytes cmap) {
    const Bytes subtable = UnicodeSubtable(cmap);
    // The length the subtable states is capped by the bytes really there.
    m_words.resize(std::min<std::size_t>(subtable.BigWord(2), subtable.size()) / 2);
    for (std::size_t i = 0; i < m_words.size(); ++i) m_words[i] = subtable.BigWord(2 * i);
    // The file stores twice the count: 8 means 4 segments. End codes then start at word 7, start
    // codes at 12, deltas at 16, range offsets at 20 and glyphs at 24.
    m_segmentCount = subtable.BigWord(6) / 2;
    // GetGlyphIndex reads the four segment arrays without checking places, so a subtable too short
    // for them must count as having no segments.
    if (Glyphs() > m_words.size()) m_segmentCount = 0;
    return m_segmentCount > 0;
}

// The lookup's first subtable holds a list of glyphs and the list of those that replace them.
bool TrueTypeCmapTable::ReadVerticalForms(Bytes gsub) {
    const Bytes lookup = VerticalLookup(gsub);
    const Bytes substitution = lookup.From(lookup.BigWord(6));
    const Bytes coverage = substitution.From(substitution.BigWord(2));
    const std::size_t count = coverage.BigWord(2);
    // Only a plain list of glyphs with a plain list of replacements is understood. Any other
    // layout makes Load fail for vertical text.
    if (substitution.BigWord(0) != 2 || coverage.BigWord(0) != 1) return false;
    // Ten glyphs need 24 bytes of coverage and 26 of substitution.
    if (coverage.size() < 4 + 2 * count || substitution.size() < 6 + 2 * count) return false;
    for (std::size_t i = 0; i < count; ++i)
        m_verticalForms.emplace(coverage.BigWord(4 + 2 * i), substitution.BigWord(6 + 2 * i));
    return true;
}

UINT TrueTypeCmapTable::GetGlyphIndex(UINT character) const {
    // End codes rise, so the first one not below the character marks the only segment that can
    // hold it. Without segments the range is empty and the result is 0.
    const WORD* const ends = m_words.data() + (m_segmentCount > 0 ? EndCodes() : 0);
    const std::size_t segment = std::lower_bound(ends, ends + m_segmentCount, character) - ends;
    if (segment == m_segmentCount || character < m_words[StartCodes() + segment]) return 0;

    // An offset counts from its own place.
    const std::size_t offset = m_words[RangeOffsets() + segment] / 2u;
    // Offsets are in bytes, hence the halving above. With 4 segments, segment 1 has its offset at
    // word 21; an offset of 6 leads to word 24, the first glyph, and the character two after the
    // start code to word 26.
    const std::size_t place = RangeOffsets() + segment + offset + character - m_words[StartCodes() + segment];
    UINT glyph = offset == 0 ? character : place < m_words.size() ? m_words[place] : 0;
    // Sums wrap at 16 bits: character 0x41 with delta 0xFFE3 gives 0x24. A 0 read from the glyph
    // list means a missing character and must stay 0, so it gets no delta.
    if (glyph != 0 || offset == 0) glyph = (glyph + m_words[Deltas() + segment]) & 0xFFFF;
    const auto form = m_verticalForms.find(static_cast<WORD>(glyph));
    return form != m_verticalForms.end() ? form->second : glyph;
}
