/*
 * Tells which characters stand upright in a column, and reads a font's substitutions for vertical
 * text. The character tests search sorted tables of ranges. The reader goes from features to
 * lookups, to their subtables and to the glyphs these cover, and gathers the pairs in one map. One
 * count of steps is shared by the whole walk, so a reader serves for a single read.
 */
#include "platform/vertical.h"

#include <algorithm>
#include <iterator>

namespace platform {
namespace {
struct Range {
    UINT first, last;
};
template <std::size_t n>
bool isIn(const Range (&ranges)[n], UINT character) {
    // Finds the first range that does not end before the character, so only its start is left to
    // test. The ranges must be sorted and must not overlap. In kAlongTheColumn, 0x3012 passes over
    // 0x3008 to 0x3011 and lands on the range from 0x3014, which starts too late: false.
    const auto* range = std::lower_bound(std::begin(ranges), std::end(ranges), character,
                                         [](const Range& r, UINT c) { return r.last < c; });
    return range != std::end(ranges) && range->first <= character;
}

constexpr Range kEastAsian[] = {{0x1100, 0x11FF}, {0x2E80, 0xA4CF}, {0xA960, 0xA97F},
                                {0xAC00, 0xD7FF}, {0xF900, 0xFAFF}, {0xFE10, 0xFE1F},
                                {0xFE30, 0xFE6F}, {0xFF01, 0xFF60}, {0xFFE0, 0xFFE6}};
constexpr Range kAlongTheColumn[] = {{0x3008, 0x3011}, {0x3014, 0x301F}, {0x3030, 0x3030}, {0x30A0, 0x30A0},
                                     {0x30FC, 0x30FC}, {0xFE59, 0xFE5E}, {0xFF08, 0xFF09}, {0xFF0D, 0xFF0D},
                                     {0xFF1A, 0xFF1E}, {0xFF3B, 0xFF3B}, {0xFF3D, 0xFF3D}, {0xFF3F, 0xFF3F},
                                     {0xFF5B, 0xFF60}, {0xFFE3, 0xFFE3}};

// Walks from the feature to the single substitutions of its lookups. All of it is made of big-endian words, and of
// offsets from the table that they stand in.
class FormReader {
public:
    std::unordered_map<UINT, UINT> read(Bytes gsub) {
        constexpr std::uint32_t kVert = 0x76657274;
        const Bytes features = gsub.From(gsub.BigWord(6)), lookups = gsub.From(gsub.BigWord(8));
        // A feature record takes six bytes, a tag of four and an offset of two, after a count of
        // two. Record 1 thus has its tag at 8 and its offset at 12. Scripts and languages are not
        // looked at, so each feature with this tag adds its forms.
        for (std::size_t i = 0; i < features.BigWord(0) && isGoing(); ++i) {
            if (features.BigDoubleWord(2 + 6 * i) != kVert) continue;
            const Bytes feature = features.From(features.BigWord(6 + 6 * i));
            for (std::size_t k = 0; k < feature.BigWord(2) && isGoing(); ++k) {
                const std::size_t lookup = feature.BigWord(4 + 2 * k);
                if (lookup < lookups.BigWord(0)) readLookup(lookups.From(lookups.BigWord(2 + 2 * lookup)));
            }
        }
        return std::move(forms_);
    }

private:
    enum Type { kSingle = 1, kExtension = 7 };

    // A damaged table may refer to its own parts without end, so the steps are limited.
    bool isGoing() { return steps_ < kMostSteps && ++steps_; }

    void readLookup(Bytes lookup) {
        for (std::size_t i = 0; i < lookup.BigWord(4) && isGoing(); ++i) {
            const Bytes subtable = lookup.From(lookup.BigWord(6 + 2 * i));
            if (lookup.BigWord(0) == kSingle) readSubstitution(subtable);
            // An extension subtable names the real type in its second word and leads to the real
            // subtable by a 32-bit offset, counted from itself.
            if (lookup.BigWord(0) == kExtension && subtable.BigWord(2) == kSingle)
                readSubstitution(subtable.From(subtable.BigDoubleWord(4)));
        }
    }
    // Adds a number to each glyph, or lists the new ones.
    void readSubstitution(Bytes table) {
        eachCovered(table.From(table.BigWord(2)), [&](UINT glyph, std::size_t i) {
            // The sum wraps at 16 bits, which lets the table subtract: glyph 5 plus 0xFFFE gives
            // 3. As emplace keeps an existing entry, the first substitution found for a glyph
            // wins.
            if (table.BigWord(0) == 1) forms_.emplace(glyph, (glyph + table.BigWord(4)) & 0xFFFF);
            if (table.BigWord(0) == 2 && i < table.BigWord(4)) forms_.emplace(glyph, table.BigWord(6 + 2 * i));
        });
    }
    // A coverage lists glyphs, or ranges of them.
    template <class Visit>
    void eachCovered(Bytes coverage, Visit visit) {
        const std::size_t count = coverage.BigWord(2);
        for (std::size_t i = 0; coverage.BigWord(0) == 1 && i < count && isGoing(); ++i)
            visit(coverage.BigWord(4 + 2 * i), i);
        // The index i runs on from one range to the next, since it picks the new glyph from a
        // list: with ranges 10 to 12 and 20 to 21, glyph 20 has index 3. The glyph is wider than
        // 16 bits, so a range that ends at 0xFFFF ends too.
        for (std::size_t i = 0, range = 4; coverage.BigWord(0) == 2 && range < 4 + 6 * count && isGoing(); range += 6)
            for (UINT glyph = coverage.BigWord(range); glyph <= coverage.BigWord(range + 2) && isGoing(); ++glyph)
                visit(glyph, i++);
    }

    static constexpr int kMostSteps = 0x20000;
    int steps_ = 0;
    std::unordered_map<UINT, UINT> forms_;
};
}  // namespace

bool isEastAsian(UINT character) { return character >= kEastAsian[0].first && isIn(kEastAsian, character); }

bool standsInColumn(UINT character, bool hasVerticalForm) {
    return isEastAsian(character) && (hasVerticalForm || !isIn(kAlongTheColumn, character));
}

std::unordered_map<UINT, UINT> verticalForms(Bytes gsub) { return FormReader().read(gsub); }
}  // namespace platform
