// Text in stroke fonts: the glyph of each character, and how wide it runs.
#include "inc/KyDoFont.h"
#include "inc/KyShxFilesManage.h"
#include "kykernel/font/ShxCodes.h"

using Shx = KyShxFile;

namespace {
constexpr char32_t kFullWidthBlank = 0x3000, kFullWidthTilde = 0xFF5E, kWaveDash = 0x301C;

// Blanks that keep words together, and those of typesetters: stroke fonts have one for all of them.
bool isBlank(char32_t c) { return c == 0xA0 || (c >= 0x2000 && c <= 0x200A) || c == 0x202F || c == 0x205F; }
}  // namespace

// Characters that steer the text but show nothing, such as the zero-width joiner 0x200D, the marks
// of writing direction and 0xFEFF. findGlyph gives them no width and ComputeTrueTypeTextWidth
// leaves their metrics at zero, so both kinds of font measure them alike.
bool isUnseen(char32_t c) {
    return (c >= 0x200B && c <= 0x200F) || (c >= 0x2028 && c <= 0x202E) || (c >= 0x2060 && c <= 0x206F) ||
           (c >= 0xFE00 && c <= 0xFE0F) || c == 0xFEFF;
}

// ---- Glyphs ---------------------------------------------------------------------------------------------------------

// False when no font has the character.
bool KyShxFilesManage::findGlyph(Fonts fonts, const ShxCharacter& character, Glyph glyph) const {
    // Glyph refers to the caller's variables, so a hit writes straight into them. Shapes are
    // numbered with 16 bits: 0x10041 would be cut to 0x41 and draw another letter, so a number
    // that changes in the cast counts as absent. So does a negative one, which is huge once
    // unsigned.
    const auto get = [&](KyShxFile* font, unsigned number) {
        const auto shape = static_cast<unsigned short>(number);
        return font && shape == number &&
               (glyph.strokes = font->Get(shape, glyph.width, glyph.height, glyph.realWidth));
    };
    const auto getChinese = [&] { return get(m_chinese, platform::bytesOf(kChinesePage, character.unicode)); };
    const auto number = static_cast<unsigned>(character.number);
    // The full-width blank needs no shape. It is a square of twice the big font's ascent: 8 gives
    // 16 by 16. The strokes stay null, as both GetData set them before the call, and returning
    // true keeps standIn from putting a '?' here.
    if (character.unicode == kFullWidthBlank) {
        glyph.width = fonts.big ? 2 * fonts.big->GetAscend() : m_question.width;
        glyph.height = fonts.big ? glyph.width : m_question.height;
        glyph.realWidth = glyph.width;
        return true;
    }
    // Only the widths are set. The height stays as the caller left it, and measure needs one that
    // is not zero.
    if (isUnseen(character.unicode)) return glyph.width = glyph.realWidth = 0, true;
    // Without a pair the text font goes first and the Chinese font is the spare.
    if (!character.pair) return get(fonts.text, number) || getChinese();
    // What a user has added to hztxt.shx has no number in Unicode, only its pair.
    const bool hasOtherNumbers = fonts.big == m_chinese && (character.unicode || GetACP() != kChinesePage);
    // The Chinese font is asked by the bytes of the Unicode number, another big font by the pair
    // itself. The text font comes last in either case.
    return (hasOtherNumbers ? getChinese() : get(fonts.big, character.pair)) || get(fonts.text, number);
}

// Puts '?' in the place of a character that no font has. Spaces and control characters draw nothing.
void KyShxFilesManage::standIn(int number, double spaceWidth, double spaceHeight, Glyph glyph) const {
    // Numbers above 32 get the '?' with its strokes and real width. The space gets the size passed
    // in. A tab, number 9, gets the size of '?' but no strokes, and its real width is its full
    // width.
    const bool isSpace = number == ' ';
    glyph.width = isSpace ? spaceWidth : m_question.width;
    glyph.height = isSpace ? spaceHeight : m_question.height;
    glyph.realWidth = number > ' ' ? m_question.realWidth : glyph.width;
    glyph.strokes = number > ' ' ? m_question.pline : nullptr;
}

// Returns true even when no font has the code, so a caller learns of a missing glyph only from
// null strokes or from the '?' in its place.
bool KyShxFilesManage::GetData(std::int64_t textFont, std::int64_t bigFont, unsigned short code, double& width,
                               double& height, CharType& type, const Shx::stuShxPline*& strokes, double& realWidth,
                               bool useQuestionGlyph) {
    const bool isDoubleByte = IsDoubleByte(code);
    const Fonts fonts = fontsOf(textFont, bigFont);
    const Glyph glyph{strokes, width, height, realWidth};
    type = isDoubleByte ? kDoubleByteChar : kSingleByteChar;
    strokes = nullptr;
    const ShxCharacter character =
        isDoubleByte ? characterOfPair(2, 0, code, versionOf(fonts.text)) : ShxCharacter{1, code, 0, code};
    if (!findGlyph(fonts, character, glyph)) {
        if (useQuestionGlyph || !isDoubleByte) standIn(character.number, 5, 10, glyph);
        if (!useQuestionGlyph) strokes = nullptr;
    }
    return true;
}

// Reads the one character at text and gives its length in charSize, by which the caller steps on.
// False means the end of the text. The underline and overline switches return true and must be
// told apart by type, since width and height are filled in for them too.
bool KyShxFilesManage::GetData(std::int64_t textFont, std::int64_t bigFont, const char* text, double& width,
                               double& height, int& charSize, CharType& type, const Shx::stuShxPline*& strokes,
                               double& realWidth, int* code) {
    const Fonts fonts = fontsOf(textFont, bigFont);
    ShxCharacter character = readCharacter(text, versionOf(fonts.text));
    // Only the number changes, so the text font is asked for its shape 32, and code reports 32 for
    // such a blank unless it came as a pair.
    if (isBlank(character.unicode)) character.number = ' ';
    if (character.unicode == kWaveDash) character.unicode = kFullWidthTilde;  // many Japanese texts have the dash
    charSize = character.size;
    if (code) *code = character.pair ? static_cast<int>(character.pair) : character.number;
    type = character.number == kOverline    ? kOverlineSwitch
           : character.number == kUnderline ? kUnderlineSwitch
           : character.pair                 ? kDoubleByteChar
                                            : kSingleByteChar;
    strokes = nullptr;
    // Set before the lookup, because a negative number skips both findGlyph and standIn, and
    // findGlyph gives an unseen character no height.
    width = m_question.width;
    height = m_question.height;
    const Glyph glyph{strokes, width, height, realWidth};
    // The space's width is taken as a share of its height: 0.6 gives 60 by 100. Only the ratio
    // matters to measure, which scales by height / glyphHeight.
    if (character.number >= 0 && !findGlyph(fonts, character, glyph))
        standIn(character.number, 100 * spaceWidth(textFont, bigFont), 100, glyph);
    return character.number != kTextEnd;
}

// ---- Widths ---------------------------------------------------------------------------------------------------------

KyShxFilesManage::TextWidth KyShxFilesManage::measure(const char* text, std::int64_t textFont, std::int64_t bigFont,
                                                      double height, double widthFactor) {
    // advance runs to the end of the last glyph's cell, real only as far as that glyph's real
    // width.
    TextWidth total{0, 0};
    double glyphWidth, glyphHeight, realWidth = 0;
    int size;
    CharType type;
    const Shx::stuShxPline* strokes;
    while (GetData(textFont, bigFont, text, glyphWidth, glyphHeight, size, type, strokes, realWidth, nullptr)) {
        text += size;
        // GetData gives the switches the size of '?', so without this test they would widen the
        // text.
        if (type == kUnderlineSwitch || type == kOverlineSwitch) continue;
        KY_ASSERT(glyphHeight != 0);
        if (glyphHeight == 0) continue;
        if (glyphWidth == 0) continue;  // an accent on the letter before it
        // With height 10, factor 1 and a glyph 20 high, 12 wide and 9 in real width, advance grows
        // by 6 and real ends up 1.5 less than advance. Since real is worked out anew from advance
        // each time, only the last glyph that has a width loses its empty edge.
        total.advance += height / glyphHeight * glyphWidth * widthFactor;
        total.real = total.advance - height / glyphHeight * (glyphWidth - realWidth) * widthFactor;
    }
    return total;
}

double KyShxFilesManage::ComputeShxTextWidth(const char* text, std::int64_t textFont, std::int64_t bigFont,
                                             double height, double widthFactor, bool realWidth) {
    const TextWidth width = measure(text, textFont, bigFont, height, widthFactor);
    return realWidth ? width.real : width.advance;
}

double KyShxFilesManage::ComputeShxTextWidth(CString text, std::int64_t textFont, std::int64_t bigFont, double height,
                                             double widthFactor, bool realWidth) {
    // A temporary made by ProcUnicode lives until this statement ends, so the pointer holds for
    // the whole call. Kept in a variable of its own, the pointer could outlive the string.
    return ComputeShxTextWidth(static_cast<const char*>(ProcUnicode(text, 0)), textFont, bigFont, height, widthFactor,
                               realWidth);
}

bool KyShxFilesManage::ComputeShxTextWidthEx(const char* text, std::int64_t textFont, std::int64_t bigFont,
                                             double height, double widthFactor, double& width, double& realWidth,
                                             bool wantRealWidth) {
    // Written to realWidth when the caller does not want it, so the output is set in either case.
    constexpr double kUnknown = 1e-7;
    const TextWidth measured = measure(text, textFont, bigFont, height, widthFactor);
    width = measured.advance;
    realWidth = wantRealWidth ? measured.real : kUnknown;
    return true;
}

// Measures with a font 100 high and scales the result: a cell step of 55 at height 5 and factor 1
// adds 2.75. The two unnamed numbers have no effect.
double KyShxFilesManage::ComputeTrueTypeTextWidth(const char* text, CString faceName, bool bold, int, int,
                                                  double height, double widthFactor) {
    constexpr int kFontHeight = 100, kNormal = 400, kBold = 700, kSwissFamily = 0x20;
    CFont font;
    const BOOL created =
        font.CreateFont(kFontHeight, 0, 0, 0, bold ? kBold : kNormal, 0, 0, 0, 0, 0, 0, 0, kSwissFamily, faceName);
    KY_ASSERT(created);
    // Declared after the font so that it is destroyed first: a font cannot be deleted while a
    // context still has it selected.
    CDC dc;
    dc.CreateCompatibleDC(nullptr);
    dc.SelectObject(&font);
    double width = 0;
    for (int size;; text += size) {
        bool isDoubleByte;
        const int code = GetCharCode(text, Shx::kBigfont10, size, isDoubleByte, true);
        if (code == kTextEnd) return width;
        // Zeroed for each character, so an unseen one or a negative code adds no width.
        // GetGlyphOutline gets no buffer, as only the metrics are wanted.
        GLYPHMETRICS metrics{};
        if (code >= 0 && !isUnseen(static_cast<char32_t>(code)))
            dc.GetGlyphOutline(static_cast<UINT>(code), GGO_NATIVE, &metrics, 0, nullptr, &kIdentityMatrix);
        width += metrics.gmCellIncX * height / kFontHeight * widthFactor;
    }
}
