// Text in stroke fonts: its control codes, the glyph of each character, and how wide it runs.
#include <algorithm>
#include <charconv>
#include <cstring>
#include <iterator>
#include <string_view>

#include "inc/KyDoFont.h"
#include "inc/KyShxFilesManage.h"
#include "kybase/KyPath.h"

namespace {

using Shx = KyShxFile;

constexpr int kFullWidthBlank = 0xA1A1;

struct Character {
    int code, size;
    bool isDoubleByte;
};

bool IsSame(char a, char b) {
    return platform::to_upper(static_cast<unsigned char>(a)) == platform::to_upper(static_cast<unsigned char>(b));
}

// Shape fonts number three symbols in their own way.
struct Symbol {
    char letter;           // after "%%"
    std::string_view hex;  // after "\U+"
    int shapes10, shapes11, unicode;

    int CodeFor(Shx::ShxFileVersion version) const {
        return version == Shx::kShapes10 ? shapes10 : version == Shx::kShapes11 ? shapes11 : unicode;
    }
};
constexpr Symbol kSymbols[] = {
    {'C', "2205", 129, 258, 0x2205}, {'D', "00B0", 127, 256, 0x00B0}, {'P', "00B1", 128, 257, 0x00B1}};

template <class Test>
const Symbol* FindSymbol(Test test) {
    const auto* found = std::find_if(std::begin(kSymbols), std::end(kSymbols), test);
    return found != std::end(kSymbols) ? found : nullptr;
}

bool IsPair(std::string_view text) {
    return text.size() >= 2 && IsDBCSLeadByteEx(0, static_cast<unsigned char>(text[0])) &&
           static_cast<unsigned char>(text[1]) >= 0x40;
}

int PairCode(std::string_view pair) {
    return static_cast<unsigned char>(pair[0]) << 8 | static_cast<unsigned char>(pair[1]);
}

// The first character as it stands.
Character Plain(std::string_view text, bool toUnicode) {
    if (IsPair(text))
        return {toUnicode ? static_cast<int>(MultiByteToWideChar(0, text.data(), 2)[0]) : PairCode(text), 2, true};
    const int byte = static_cast<unsigned char>(text[0]);
    const int unit = byte < 0x80 ? byte : MultiByteToWideChar(0, text.data(), 1)[0];
    return {byte >= 0x80 && unit == '?' ? 0xFF00 + byte : unit, 1, false};  // a byte that is no character
}

// What follows "%%": a switch, a symbol, a code of up to three digits, or any character.
Character AfterPercents(std::string_view text, Shx::ShxFileVersion version, bool toUnicode) {
    if (IsSame(text[0], 'O')) return {KyShxFilesManage::kOverline, 1, false};
    if (IsSame(text[0], 'U')) return {KyShxFilesManage::kUnderline, 1, false};
    if (const Symbol* symbol = FindSymbol([&](const Symbol& s) { return IsSame(s.letter, text[0]); }))
        return {symbol->CodeFor(version), 1, false};
    unsigned code = 0;
    const std::string_view digits = text.substr(0, 3);
    const auto size = std::from_chars(digits.data(), digits.data() + digits.size(), code).ptr - digits.data();
    return size ? Character{static_cast<int>(code), static_cast<int>(size), false} : Plain(text, toUnicode);
}

// "\U+XXXX" or "\M+nXXXX": a UTF-16 unit in hexadecimal, drawn from the big font when the code page has a pair for it.
Character Escape(std::string_view text, Shx::ShxFileVersion version, bool toUnicode) {
    constexpr std::size_t kDigits = 4;
    const Character backslash{'\\', 1, false};
    if (text.size() < 4 || text[2] != '+') return backslash;
    const bool isUnicode = IsSame(text[1], 'U');
    const bool isMultiByte = IsSame(text[1], 'M') && text[3] >= '0' && text[3] <= '5';
    if (!isUnicode && !isMultiByte) return backslash;
    const std::string_view hex = text.substr(isUnicode ? 3 : 4, kDigits);
    unsigned unit = 0;
    const char* const end = hex.data() + hex.size();
    if (hex.size() < kDigits || std::from_chars(hex.data(), end, unit, 16).ptr != end) return backslash;

    const int size = static_cast<int>(end - text.data());
    const auto isSymbol = [&](const Symbol& s) { return std::equal(hex.begin(), hex.end(), s.hex.begin(), IsSame); };
    const Symbol* const symbol = isUnicode ? FindSymbol(isSymbol) : nullptr;
    if (symbol && (version == Shx::kShapes10 || version == Shx::kShapes11))
        return {symbol->CodeFor(version), size, false};

    const auto character = static_cast<wchar_t>(unit);
    const CStringA bytes = WideCharToMultiByte(0, &character, 1);
    const bool isDoubleByte = IsPair(bytes.view());
    return {isDoubleByte && !toUnicode ? PairCode(bytes.view()) : static_cast<int>(unit), size, isDoubleByte};
}

Character Decode(std::string_view text, Shx::ShxFileVersion version, bool toUnicode) {
    if (text.size() > 2 && text.substr(0, 2) == "%%") {
        Character character = AfterPercents(text.substr(2), version, toUnicode);
        character.size += 2;
        return character;
    }
    return text[0] == '\\' ? Escape(text, version, toUnicode) : Plain(text, toUnicode);
}

// Characters that the code page lacks become escapes, which the text is read back from.
CStringA Encoded(const CString& text, UINT codePage) {
    const CStringA whole = WideCharToMultiByte(codePage, text);
    if (whole.Find('?') < 0) return whole;
    CStringA bytes;
    for (const wchar_t character : text.view()) {
        const CStringA own = WideCharToMultiByte(codePage, &character, 1);
        const bool isMissing = character != '?' && own == "?";
        bytes += isMissing ? WideCharToMultiByte(codePage, KyT::Format(L"\\U+%04X", unsigned(character))) : own;
    }
    return bytes;
}
}  // namespace

int KyShxFilesManage::GetCharCode(const char* text, Shx::ShxFileVersion version, int& charSize, bool& isDoubleByte,
                                  bool toUnicode) {
    constexpr std::size_t kLongestCharacter = 8;
    KY_ASSERT(text);
    const std::string_view head(text ? text : "", text ? strnlen(text, kLongestCharacter) : 0);
    const Character character = head.empty() ? Character{kTextEnd, 1, false} : Decode(head, version, toUnicode);
    charSize = character.size;
    isDoubleByte = character.isDoubleByte;
    return character.code;
}

CStringA KyShxFilesManage::ProcUnicode(CString text, int codePage) {
    static constexpr const wchar_t* kReplacements[][2] = {
        {L"\u2205", L"%%c"},      {L"\u00D8", L"%%c"},      {L"\\U+00D7", L"\u00D7"}, {L"\\U+008C", L""},
        {L"\\U+008D", L""},       {L"\\U+2160", L"\u2160"}, {L"\\U+201C", L"\u201C"}, {L"\\U+201D", L"\u201D"},
        {L"\u00A9", L"\\U+00A9"}, {L"\x82", L"%%130"},      {L"\x83", L"%%131"},      {L"\x84", L"%%132"}};
    for (const auto& [from, to] : kReplacements) text.Replace(from, to);
    return Encoded(text, static_cast<UINT>(codePage));
}

// ---- Glyphs ---------------------------------------------------------------------------------------------------------

// False when neither font has the character.
bool KyShxFilesManage::FindGlyph(Fonts fonts, int code, bool isDoubleByte, Glyph glyph) const {
    const auto get = [&](KyShxFile* font) {
        const auto shape = static_cast<unsigned short>(code);
        return font && (glyph.strokes = font->Get(shape, glyph.width, glyph.height, glyph.realWidth));
    };
    if (!isDoubleByte) return fonts.text && (get(fonts.big) || get(fonts.text));
    if (code != kFullWidthBlank) return get(fonts.big);
    glyph.width = fonts.big ? 2 * fonts.big->GetAscend() : m_question.width;
    glyph.height = fonts.big ? glyph.width : m_question.height;
    return true;
}

// Puts '?' in the place of a character that no font has. Spaces and control characters draw nothing.
void KyShxFilesManage::StandIn(int code, double spaceWidth, double spaceHeight, Glyph glyph) const {
    const bool isSpace = code == ' ';
    glyph.width = isSpace ? spaceWidth : m_question.width;
    glyph.height = isSpace ? spaceHeight : m_question.height;
    glyph.strokes = code > ' ' ? m_question.pline : nullptr;
}

bool KyShxFilesManage::GetData(std::int64_t textFont, std::int64_t bigFont, unsigned short code, double& width,
                               double& height, CharType& type, const Shx::stuShxPline*& strokes, double& realWidth,
                               bool useQuestionGlyph) {
    const bool isDoubleByte = IsDoubleByte(code);
    const Glyph glyph{strokes, width, height, realWidth};
    type = isDoubleByte ? kDoubleByteChar : kSingleByteChar;
    strokes = nullptr;
    if (!FindGlyph(FontsOf(textFont, bigFont), code, isDoubleByte, glyph)) {
        if (useQuestionGlyph || !isDoubleByte) StandIn(code, 5, 10, glyph);
        if (!useQuestionGlyph) strokes = nullptr;
    }
    return true;
}

bool KyShxFilesManage::GetData(std::int64_t textFont, std::int64_t bigFont, const char* text, double& width,
                               double& height, int& charSize, CharType& type, const Shx::stuShxPline*& strokes,
                               double& realWidth, int* code) {
    const Fonts fonts = FontsOf(textFont, bigFont);
    const Shx::ShxFileVersion version = fonts.text ? fonts.text->GetShxFileVersion() : Shx::kShapes10;
    bool isDoubleByte;
    const int character = GetCharCode(text, version, charSize, isDoubleByte, false);
    if (code) *code = character;
    type = character == kOverline    ? kOverlineSwitch
           : character == kUnderline ? kUnderlineSwitch
           : isDoubleByte            ? kDoubleByteChar
                                     : kSingleByteChar;
    strokes = nullptr;
    width = m_question.width;
    height = m_question.height;
    const Glyph glyph{strokes, width, height, realWidth};
    if (character >= 0 && !FindGlyph(fonts, character, isDoubleByte, glyph))
        StandIn(character, 100 * SpaceWidth(textFont, bigFont), 100, glyph);
    return character != kTextEnd;
}

// ---- Widths ---------------------------------------------------------------------------------------------------------

KyShxFilesManage::TextWidth KyShxFilesManage::Measure(const char* text, std::int64_t textFont, std::int64_t bigFont,
                                                      double height, double widthFactor) {
    TextWidth total{0, 0};
    double glyphWidth, glyphHeight, realWidth = 0;
    int size;
    CharType type;
    const Shx::stuShxPline* strokes;
    while (GetData(textFont, bigFont, text, glyphWidth, glyphHeight, size, type, strokes, realWidth, nullptr)) {
        text += size;
        if (type == kUnderlineSwitch || type == kOverlineSwitch) continue;
        KY_ASSERT(glyphHeight != 0);
        if (glyphHeight == 0) continue;
        total.advance += height / glyphHeight * glyphWidth * widthFactor;
        total.real = total.advance - height / glyphHeight * (glyphWidth - realWidth) * widthFactor;
    }
    return total;
}

double KyShxFilesManage::ComputeShxTextWidth(const char* text, std::int64_t textFont, std::int64_t bigFont,
                                             double height, double widthFactor, bool realWidth) {
    const TextWidth width = Measure(text, textFont, bigFont, height, widthFactor);
    return realWidth ? width.real : width.advance;
}

double KyShxFilesManage::ComputeShxTextWidth(CString text, std::int64_t textFont, std::int64_t bigFont, double height,
                                             double widthFactor, bool realWidth) {
    return ComputeShxTextWidth(static_cast<const char*>(ProcUnicode(text, 0)), textFont, bigFont, height, widthFactor,
                               realWidth);
}

bool KyShxFilesManage::ComputeShxTextWidthEx(const char* text, std::int64_t textFont, std::int64_t bigFont,
                                             double height, double widthFactor, double& width, double& realWidth,
                                             bool wantRealWidth) {
    constexpr double kUnknown = 1e-7;
    const TextWidth measured = Measure(text, textFont, bigFont, height, widthFactor);
    width = measured.advance;
    realWidth = wantRealWidth ? measured.real : kUnknown;
    return true;
}

double KyShxFilesManage::ComputeTrueTypeTextWidth(const char* text, CString faceName, bool bold, int, int,
                                                  double height, double widthFactor) {
    constexpr int kFontHeight = 100, kNormal = 400, kBold = 700, kSwissFamily = 0x20;
    CFont font;
    const BOOL created =
        font.CreateFont(kFontHeight, 0, 0, 0, bold ? kBold : kNormal, 0, 0, 0, 0, 0, 0, 0, kSwissFamily, faceName);
    KY_ASSERT(created);
    CDC dc;
    dc.CreateCompatibleDC(nullptr);
    dc.SelectObject(&font);
    double width = 0;
    for (int size;; text += size) {
        bool isDoubleByte;
        const int code = GetCharCode(text, Shx::kBigfont10, size, isDoubleByte, true);
        if (code == kTextEnd) return width;
        GLYPHMETRICS metrics{};
        if (code >= 0) dc.GetGlyphOutline(static_cast<UINT>(code), GGO_NATIVE, &metrics, 0, nullptr, &kIdentityMatrix);
        width += metrics.gmCellIncX * height / kFontHeight * widthFactor;
    }
}
