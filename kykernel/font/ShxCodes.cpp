/*
 * Translates between drawing text and characters, in both directions. For reading, readCharacter
 * cuts off a short head of the text and sends it through afterPercents, escape or plain; the
 * result says how many bytes were used and which Unicode value, byte pair and font number they
 * stand for. GetCharCode boils that result down to one number. For writing, ProcUnicode turns wide
 * text into bytes, and falls back on control codes or "\\U+" escapes where the bytes would be read
 * back as something else.
 */
#include "kykernel/font/ShxCodes.h"

#include <charconv>
#include <cstring>
#include <optional>

#include "inc/KyShxFilesManage.h"

namespace {

using Fonts = KyShxFilesManage;
using Version = KyShxFile::ShxFileVersion;

constexpr char32_t kDiameter = 0x2205, kCrossedO = 0xD8, kCopyright = 0xA9;

bool isSame(char a, char b) {
    return platform::to_upper(static_cast<unsigned char>(a)) == platform::to_upper(static_cast<unsigned char>(b));
}

// Shape fonts number three symbols in their own way; every other character has its Unicode number there.
struct Symbol {
    char letter;  // after "%%"
    char32_t unicode;
    int shapes10, shapes11;
};
constexpr Symbol kSymbols[] = {{'C', kDiameter, 129, 258}, {'D', 0xB0, 127, 256}, {'P', 0xB1, 128, 257}};

// The version decides the number: the degree sign 0xB0 is 127 in kShapes10, 256 in kShapes11 and
// stays 0xB0 elsewhere.
int numberOf(char32_t unicode, Version version) {
    if (version == KyShxFile::kShapes10 || version == KyShxFile::kShapes11)
        for (const Symbol& symbol : kSymbols)
            if (symbol.unicode == unicode) return version == KyShxFile::kShapes10 ? symbol.shapes10 : symbol.shapes11;
    return static_cast<int>(unicode);
}

ShxCharacter single(int size, char32_t unicode, Version version) {
    return {size, unicode, 0, numberOf(unicode, version)};
}
// A pair that is no character gets the number of a question mark, but keeps its bytes in pair.
ShxCharacter paired(int size, char32_t unicode, unsigned pair, Version version) {
    return {size, unicode, pair, unicode ? numberOf(unicode, version) : '?'};
}

// Code page 0 is the system's ANSI code page, here and in the other calls that pass 0.
bool isLead(unsigned byte) { return IsDBCSLeadByteEx(0, static_cast<unsigned char>(byte)); }

// The first character as it stands.
ShxCharacter plain(std::string_view text, Version version) {
    const auto [unicode, size] = platform::firstCharacter(0, text);
    const unsigned byte = static_cast<unsigned char>(text[0]);
    // Pairs are handled before the test for unreadable bytes, so a pair without a Unicode value
    // still counts as double-byte.
    if (size == 2 && isLead(byte))
        return paired(size, unicode, byte << 8 | static_cast<unsigned char>(text[1]), version);
    // A byte that is no character gets a number above 0xFF00 that still shows it: 0x81 becomes
    // 0xFF81.
    if (!unicode) return {size, 0, 0, static_cast<int>(0xFF00 + byte)};
    return single(size, unicode, version);
}

// A number of four hexadecimal digits.
std::optional<unsigned> hex(std::string_view text) {
    constexpr std::size_t kDigits = 4;
    if (text.size() < kDigits) return {};
    unsigned value = 0;
    const char* const end = text.data() + kDigits;
    // The conversion must consume all four digits; "12G4" stops at the G and gives nothing.
    return std::from_chars(text.data(), end, value, 16).ptr == end ? std::optional(value) : std::nullopt;
}

// "\U+XXXX", a UTF-16 unit.
constexpr std::size_t kUnitSize = 7;
std::optional<unsigned> unit(std::string_view text) {
    const bool isUnit = text.size() >= kUnitSize && text[0] == '\\' && isSame(text[1], 'U') && text[2] == '+';
    return isUnit ? hex(text.substr(3)) : std::nullopt;
}

// One unit or the two of a character above U+FFFF, or "\M+nXXXX", a pair of the code page that the digit names.
ShxCharacter escape(std::string_view text, Version version) {
    if (const auto first = unit(text)) {
        // The second unit is 0 when no other escape follows. The count says whether it was used:
        // "\\U+D83D\\U+DE00" is one character of 14 bytes, while a lone "\\U+00B0" takes 7.
        const wchar_t units[] = {static_cast<wchar_t>(*first),
                                 static_cast<wchar_t>(unit(text.substr(kUnitSize)).value_or(0))};
        const auto [unicode, count] = platform::firstCharacter({units, 2});
        ShxCharacter character = single(count * static_cast<int>(kUnitSize), unicode, version);
        const unsigned bytes = platform::bytesOf(0, unicode);
        // An escaped character that the ANSI code page writes with two bytes is treated like those
        // two bytes. A symbol with a number of its own in the text font is left single, or its
        // pair would hide that number.
        if (isLead(bytes >> 8) && character.number == static_cast<int>(unicode)) character.pair = bytes;
        return character;
    }
    const bool isPair = text.size() > 4 && isSame(text[1], 'M') && text[2] == '+' && text[3] >= '0' && text[3] <= '5';
    const auto pair = isPair ? hex(text.substr(4)) : std::nullopt;
    // A backslash that begins no valid escape is an ordinary character, and reading goes on right
    // after it.
    if (!pair) return single(1, '\\', version);
    constexpr int kPairSize = 8;
    constexpr UINT kPages[] = {0, 932, 950, 949, 1361, 936};
    // A first byte below 0x80 can't lead a pair, so such a value is taken as Unicode: "\\M+10041"
    // is the letter A. In "\\M+182A0" the digit 1 picks page 932 for the pair 0x82A0.
    return *pair < 0x8000 ? single(kPairSize, *pair, version)
                          : characterOfPair(kPairSize, kPages[text[3] - '0'], *pair, version);
}

ShxCharacter plainOrEscape(std::string_view text, Version version) {
    return text[0] == '\\' ? escape(text, version) : plain(text, version);
}

// What follows "%%": a switch, a symbol, a number of up to three digits, or any character.
ShxCharacter afterPercents(std::string_view text, Version version) {
    // The text must not be empty. Sizes here leave out the "%%", which readCharacter adds.
    if (isSame(text[0], 'O')) return {1, 0, 0, Fonts::kOverline};
    if (isSame(text[0], 'U')) return {1, 0, 0, Fonts::kUnderline};
    for (const Symbol& symbol : kSymbols)
        if (isSame(symbol.letter, text[0])) return single(1, symbol.unicode, version);
    unsigned number = 0;
    // At most three digits belong to the number: "%%1305" is number 130, and the 5 is the next
    // character. The number goes to the font as it is, without a Unicode value.
    const std::string_view digits = text.substr(0, 3);
    const auto size = std::from_chars(digits.data(), digits.data() + digits.size(), number).ptr - digits.data();
    if (size) return {static_cast<int>(size), 0, 0, static_cast<int>(number)};
    return plainOrEscape(text, version);
}

}  // namespace

ShxCharacter characterOfPair(int size, UINT page, unsigned pair, Version version) {
    // What can't be a pair of its code page comes from a Chinese drawing.
    if (!IsDBCSLeadByteEx(page, static_cast<unsigned char>(pair >> 8))) page = kChinesePage;
    const char bytes[] = {static_cast<char>(pair >> 8), static_cast<char>(pair)};
    const char32_t unicode = platform::firstCharacter(page, {bytes, 2}).code;
    return paired(size, unicode, pair, version);
}

ShxCharacter readCharacter(const char* text, Version version) {
    // The longest form is "%%" followed by two escaped units, 16 bytes. Looking no further keeps
    // the cost of a character independent of the length of the text.
    constexpr std::size_t kLongestCharacter = 2 + 2 * kUnitSize;
    KY_ASSERT(text);
    const std::string_view head(text ? text : "", text ? strnlen(text, kLongestCharacter) : 0);
    // Null and empty text both give kTextEnd, with a size of 1.
    if (head.empty()) return {1, 0, 0, Fonts::kTextEnd};
    // "%%" at the very end of the text has nothing to modify and is read as plain percent signs,
    // one at a time.
    if (head.size() <= 2 || head.substr(0, 2) != "%%") return plainOrEscape(head, version);
    ShxCharacter character = afterPercents(head.substr(2), version);
    character.size += 2;
    return character;
}

int KyShxFilesManage::GetCharCode(const char* text, Version version, int& charSize, bool& isDoubleByte,
                                  bool toUnicode) {
    const ShxCharacter character = readCharacter(text, version);
    charSize = character.size;
    isDoubleByte = character.pair != 0;
    // With toUnicode, a character without a Unicode value falls through to its font number.
    // Without it, a double-byte character is returned as its byte pair and any other one as its
    // font number.
    if (toUnicode && character.unicode) return static_cast<int>(character.unicode);
    return isDoubleByte && !toUnicode ? static_cast<int>(character.pair) : character.number;
}

// ---- From wide text -------------------------------------------------------------------------------------------------

namespace {

// The character's bytes in the page, when the ANSI code page reads the same character from them; else 0. Two signs
// have codes of their own in every page.
unsigned safeBytes(char32_t character, UINT page) {
    if (character < 0x80) return character;
    // A result of 0 makes ProcUnicode write an escape instead.
    if (character == kCopyright || character == kDiameter || character > 0xFFFF) return 0;
    const unsigned bytes = platform::bytesOf(page, character);
    // Readers decode with the ANSI code page, so bytes of another page are used only where both
    // pages agree.
    return page == 0 || bytes == platform::bytesOf(0, character) ? bytes : 0;
}

void appendBytes(std::string& text, unsigned bytes) {
    // The recursion writes the high byte first: 0x82A0 becomes 0x82, then 0xA0.
    if (bytes > 0xFF) appendBytes(text, bytes >> 8);
    text += static_cast<char>(bytes);
}

void appendEscape(std::string& text, char32_t character) {
    const auto append = [&](unsigned unit) {
        text += "\\U+";
        for (int bit = 12; bit >= 0; bit -= 4) text += "0123456789ABCDEF"[unit >> bit & 15];
    };
    // Above U+FFFF the character is split into two surrogates: U+1F600 gives D83D and DE00, which
    // escape joins again.
    if (character > 0xFFFF) append(0xD800 + ((character - 0x10000) >> 10));
    append(character > 0xFFFF ? 0xDC00 + (character & 0x3FF) : character);
}

// A control code that stands for the character, whatever the code page.
const char* codeFor(char32_t character) {
    switch (character) {
        case kDiameter:
            return "%%c";
        // These are the decimal values of the characters. Three digits fill the number completely,
        // so a digit that follows in the text can't join it.
        case 0x82:
            return "%%130";
        case 0x83:
            return "%%131";
        case 0x84:
            return "%%132";
        default:
            return nullptr;
    }
}

}  // namespace

CStringA KyShxFilesManage::ProcUnicode(CString text, int codePage) {
    static constexpr const wchar_t* kReplacements[][2] = {{L"\\U+00D7", L"\u00D7"}, {L"\\U+008C", L""},
                                                          {L"\\U+008D", L""},       {L"\\U+2160", L"\u2160"},
                                                          {L"\\U+201C", L"\u201C"}, {L"\\U+201D", L"\u201D"}};
    // Only the listed escapes are replaced or removed. Others pass through below as plain ASCII.
    // The text is a copy, so the caller's string doesn't change.
    if (text.Find(L'\\') >= 0)
        for (const auto& [from, to] : kReplacements) text.Replace(from, to);

    std::string narrow;
    std::wstring_view rest(static_cast<const wchar_t*>(text));  // up to its first null
    narrow.reserve(rest.size());
    while (!rest.empty()) {
        auto [character, size] = platform::firstCharacter(rest);
        rest.remove_prefix(static_cast<std::size_t>(size));
        // This must come before codeFor, so that the crossed O is also written as "%%c".
        if (character == kCrossedO) character = kDiameter;
        // Such a character goes on to safeBytes; the diameter sign gets 0 there and so ends up as
        // an escape.
        const bool isAfterPercent = !narrow.empty() && narrow.back() == '%';  // "%%%c" isn't "%" and "%%c"
        const char* const code = isAfterPercent ? nullptr : codeFor(character);
        if (code)
            narrow += code;
        else if (const unsigned bytes = safeBytes(character, static_cast<UINT>(codePage)))
            appendBytes(narrow, bytes);
        else
            appendEscape(narrow, character);
    }
    return CStringA(narrow);
}
