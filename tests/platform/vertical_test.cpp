// Which characters stand in a column, and the tables that tell their forms.
#include "platform/vertical.h"

#include <gmock/gmock.h>

#include <random>

using platform::verticalForms;
using testing::Pair;
using testing::UnorderedElementsAre;

namespace {
// Only the low sixteen bits of a word are kept, high byte first, so -1 becomes FF FF and can serve
// as a negative shift.
std::vector<std::uint8_t> bigEndian(std::initializer_list<int> words) {
    std::vector<std::uint8_t> bytes;
    for (int word : words) bytes.insert(bytes.end(), {std::uint8_t(word >> 8), std::uint8_t(word)});
    return bytes;
}
// Version, scripts, features, lookups; the feature 'vert' with one lookup; the lookup's type, flags and subtable.
std::vector<std::uint8_t> table(int type, std::initializer_list<int> subtable) {
    // Offsets count bytes from the start of the list or lookup that holds them: 10 plus 8 leads to
    // the feature at 18, 24 plus 4 to the lookup at 28, and 28 plus 8 to the subtable at 36, just
    // where these eighteen words end.
    auto bytes = bigEndian({1, 0, 10, 10, 24, 1, 0x7665, 0x7274, 8, 0, 1, 0, 1, 4, type, 0, 1, 8});
    const auto rest = bigEndian(subtable);
    bytes.insert(bytes.end(), rest.begin(), rest.end());
    return bytes;
}
}  // namespace

TEST(VerticalForms, OfEveryKindOfTable) {
    const auto listed = table(1, {2, 10, 2, 70, 71, 1, 2, 5, 6});
    EXPECT_THAT(verticalForms(listed), UnorderedElementsAre(Pair(5, 70), Pair(6, 71)));
    // A range is first glyph, last glyph and index of the first one's form, so 9 to 9 with index 2
    // takes the third form, 72.
    const auto ranges = table(1, {2, 12, 3, 70, 71, 72, 2, 2, 5, 6, 0, 9, 9, 2});
    EXPECT_THAT(verticalForms(ranges), UnorderedElementsAre(Pair(5, 70), Pair(6, 71), Pair(9, 72)));
    const auto shifted = table(1, {1, 6, 100, 1, 1, 5});
    EXPECT_THAT(verticalForms(shifted), UnorderedElementsAre(Pair(5, 105)));
    // Type 7 wraps another type: the real subtable lies 8 bytes on and shifts glyph 5 by -1 to 4.
    const auto extended = table(7, {1, 1, 0, 8, 1, 6, -1, 1, 1, 5});
    EXPECT_THAT(verticalForms(extended), UnorderedElementsAre(Pair(5, 4)));
    EXPECT_TRUE(verticalForms(table(4, {2, 10, 2, 70, 71, 1, 2, 5, 6})).empty()) << "ligatures";
    EXPECT_TRUE(verticalForms(std::vector<std::uint8_t>()).empty());
}

TEST(VerticalForms, OfDamagedTables) {
    const auto whole = table(1, {2, 12, 3, 70, 71, 72, 2, 2, 5, 6, 0, 9, 9, 2});
    // No result is compared; the call need only return, whatever the length.
    for (std::size_t length = 0; length < whole.size(); ++length)
        verticalForms(std::vector<std::uint8_t>(whole.begin(), whole.begin() + length));
    // The fixed seed repeats the same damage in each run, so a failing round can be found again.
    std::mt19937 random(1);
    for (int round = 0; round < 5000; ++round) {
        auto bytes = whole;
        for (int i = 0; i < 3; ++i) bytes[random() % bytes.size()] = std::uint8_t(random() % 2 ? random() : 0);
        EXPECT_LE(verticalForms(bytes).size(), 0x10000u);
    }
}

TEST(VerticalWriting, WhoStandsInAColumn) {
    using platform::standsInColumn;
    for (const wchar_t c : {L'中', L'あ', L'한', L'。', L'Ａ'}) EXPECT_TRUE(standsInColumn(c, false)) << int(c);
    for (const wchar_t c : {L'A', L'1', L'—', L'ｱ', L'é'}) EXPECT_FALSE(standsInColumn(c, true)) << int(c);
    // For these the second argument decides.
    for (const wchar_t c : {L'（', L'」', L'ー'}) {
        EXPECT_FALSE(standsInColumn(c, false)) << int(c);
        EXPECT_TRUE(standsInColumn(c, true)) << int(c);
    }
}
