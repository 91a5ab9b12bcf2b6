// Vertical writing: which characters stand upright in a column of text, and the forms that a face has for them.
#pragma once
#include <unordered_map>

#include "platform/bytes.h"
#include "platform/types.h"

namespace platform {
// Ideographs, syllables and the signs set among them, as wide as they are high.
bool isEastAsian(UINT character);
// Brackets and dashes run along the column: without a form for it they lie, like Latin letters.
bool standsInColumn(UINT character, bool hasVerticalForm);

// Which glyph takes the place of which: all that the feature 'vert' of a face's GSUB table lists one by one.
std::unordered_map<UINT, UINT> verticalForms(Bytes gsub);
}  // namespace platform
