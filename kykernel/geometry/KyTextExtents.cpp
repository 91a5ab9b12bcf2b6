/*
 * Measures a line of text, in a TrueType face when one is named and otherwise in SHX fonts.
 * CalcTextWidth bounds the text as placed in the drawing: it takes the width, lets ComputeText
 * make a start point and a matrix from it, and encloses the four corners. CalcTextMextric gives
 * the unplaced boxes of advance and ink. For TrueType it selects the font into a device context,
 * adds up glyph metrics in design units and scales the sums at the end.
 */
#include "inc/KyTextExtents.h"

#include <algorithm>
#include <memory>
#include <span>

#include "inc/KernelSettings.h"
#include "inc/KyDoFont.h"
#include "inc/KyGeometryTools.h"
#include "inc/KyKernel.h"
#include "inc/KyShxFilesManage.h"
#include "inc/TrueTypeLine.h"
#include "kybase/KyBase.h"

namespace {
bool isGiven(const wchar_t* text) { return text && *text; }

// What a line of text measures, in design units of the font. The two scales take these to units of the drawing.
struct stuTrueTypeTextMetrics {
    double inkWidth = 0, inkHeight = 0;
    double ascent = 0;
    double minOriginX = 0;                      // the first glyph's left side
    double firstOriginX = 0, firstOriginY = 0;  // the first glyph's top left corner; x is moved by the slant
    double advanceX = 0, advanceY = 0;
    double trailing = 0;  // the width of the blanks at the end
    double scaleX = 1, scaleY = 1;
};

// False when a glyph can't be read.
bool CalcTrueTypeTextMetrics(std::span<const TrueTypeLine::Character> text, CDC& context, KyDoFont& font, double slant,
                             double widthFactor, double scaleX, double scaleY, stuTrueTypeTextMetrics& m) {
    const TEXTMETRICW& metrics = font.GetOtm()->otmTextMetrics;
    m = {};
    // Only these two modes have extents that can be set; in the others the ratio stays 1. A window
    // of 200 over a viewport of 100 doubles the scale.
    const bool isScaled = context.GetMapMode() == MM_ISOTROPIC || context.GetMapMode() == MM_ANISOTROPIC;
    const SIZE window = isScaled ? context.GetWindowExt() : SIZE{1, 1};
    const SIZE viewport = isScaled ? context.GetViewportExt() : SIZE{1, 1};
    m.scaleX = scaleX * window.cx / viewport.cx;
    m.scaleY = scaleY * window.cy / viewport.cy;

    // Widening also moves the glyphs apart, but narrowing doesn't push them together: with an
    // average width of 500, a factor of 1.25 adds 125 units to each advance and 0.75 adds none.
    const double spacing = std::max(0.0, metrics.tmAveCharWidth * (widthFactor - 1));
    double descent = 0, inkWithoutBlanks = 0;
    for (const TrueTypeLine::Character& character : text) {
        const CGlyphData* const glyph = font.GetGlyph(character.code, &context);
        if (!glyph) return false;
        const double width = glyph->metrics.gmBlackBoxX, height = glyph->metrics.gmBlackBoxY, pen = m.advanceX;
        const double left = glyph->metrics.gmptGlyphOrigin.x, top = glyph->metrics.gmptGlyphOrigin.y;
        m.advanceX += std::trunc(glyph->metrics.gmCellIncX + spacing);
        m.advanceY = std::max<double>(m.advanceY, glyph->metrics.gmCellIncY);
        if (&character == &text.front()) {
            m.minOriginX = m.firstOriginX = left;
            m.firstOriginY = top;
            // With more characters the next one overwrites this. It lasts only in
            // inkWithoutBlanks, when nothing but blanks follows the first glyph.
            m.inkWidth = text.size() == 1 ? width : m.advanceX - left;
        } else {
            m.inkWidth = pen + width + left;
        }
        // top is counted from the baseline, so a glyph with top > height floats above it, as a
        // quotation mark does, and doesn't raise the ascent. A glyph with top 500 and height 700
        // has a descent of 200.
        if (top <= height) m.ascent = std::max(m.ascent, top);
        descent = std::max(descent, height - top);
        if (character.code > ' ') inkWithoutBlanks = m.inkWidth;
    }
    // The ascent is at least the height of a capital A, so a text of low letters alone doesn't
    // come out lower than one with capitals.
    const CGlyphData* const capital = font.GetGlyph('A', &context);
    KY_ASSERT(capital);
    m.ascent = std::max<double>(m.ascent, capital ? capital->metrics.gmBlackBoxY : metrics.tmAscent);
    m.inkHeight = m.ascent + descent;
    m.trailing = m.inkWidth - inkWithoutBlanks;

    // The slant comes last: it needs the final height, and trailing must be taken before the ink
    // gets wider. With a slant of 0.25, a top left corner 700 units up moves by 175.
    m.firstOriginX += std::trunc(m.firstOriginY * slant);
    m.inkWidth += std::trunc(m.inkHeight * slant);
    m.advanceX += std::trunc(m.inkHeight * slant);
    return true;
}

void GetTextMetricsBox(const stuTrueTypeTextMetrics& m, KtGePoint3d& min, KtGePoint3d& max) {
    min = {-m.firstOriginX * m.scaleX, 0, 0};
    max = {m.advanceX * m.scaleX, m.advanceY * m.scaleY, 0};
}

// How far letters lean for their height. An angle that would lay them flat is made a little smaller, since its tangent
// is infinite.
double slantOf(double oblique) {
    constexpr double kHair = 1e-10;
    KyT::NormalizerAng(&oblique);
    const bool isFlat =
        KyT::IsEqual(oblique, KyBase::kPI / 2, kHair) || KyT::IsEqual(oblique, 1.5 * KyBase::kPI, kHair);
    return std::tan(isFlat ? oblique - kHair : oblique);
}
}  // namespace

// The width is measured first, since ComputeText takes it together with the alignment. Empty text
// adds the insertion point alone and still answers true, whereas CalcTextMextric answers false for
// it.
bool KyT::CalcTextWidth(KyExtents& extents, const KtGePoint3d& insertion, const KtGeVector3d&, double rotation,
                        double height, double widthFactor, double oblique, const wchar_t* text, bool upsideDown,
                        bool backward, bool flag, GraphUnitOpt::TextHorzMode horizontal,
                        GraphUnitOpt::TextVertMode vertical, std::int64_t textFont, std::int64_t bigFont,
                        const KtGeMatrix2d* matrix, const wchar_t* face, bool bold, bool, int, int pitchAndFamily,
                        KtGePoint2d* leftBottom, KtGePoint2d* leftTop, KtGePoint2d* rightBottom, KtGePoint2d* rightTop,
                        bool realWidth) {
    if (!isGiven(text)) return extents.addPoint(insertion), true;
    const double width = isGiven(face) ? TrueTypeLine(text, face, bold, pitchAndFamily, height).width(widthFactor)
                                       : Ky::ShxFilesManager().ComputeShxTextWidth(CString(text), textFont, bigFont,
                                                                                   height, widthFactor, realWidth);
    KtGePoint2d start;
    KtGeMatrix2d placement;
    GraphUnitOpt::ComputeText(insertion.convertXYPlanar2d(), width, horizontal, vertical, height, rotation, oblique,
                              upsideDown, backward, flag, matrix, start, placement);
    const auto corner = [&](double x, double y) { return (start + KtGeVector2d(x, y)).transformBy(placement); };
    const KtGePoint2d corners[] = {corner(0, 0), corner(0, height), corner(width, 0), corner(width, height)};
    // leftBottom stands for all four pointers: whoever passes it must pass the other three, too.
    if (leftBottom) {
        *leftBottom = corners[0];
        *leftTop = corners[1];
        *rightBottom = corners[2];
        *rightTop = corners[3];
    }
    KtGePoint2d min, max;
    GetOrthoBound(corners[0], corners[1], corners[2], corners[3], min, max);
    extents.set(min, max);
    return true;
}

// Where the answer is false, none of the results has been written.
bool KyT::CalcTextMextric(KtGePoint3d& advanceMin, KtGePoint3d& advanceMax, KtGePoint3d& inkMin, KtGePoint3d& inkMax,
                          double& ascent, double& leftmostOrigin, double& trailingBlank, double height,
                          double widthFactor, double oblique, const wchar_t* text, std::int64_t textFont,
                          std::int64_t bigFont, const wchar_t* face, bool bold, bool italic, int charSet,
                          int pitchAndFamily, CDC* context, int codePage) {
    if (!isGiven(text)) return false;
    if (codePage == -1) codePage = Ky::SystemCodePage();
    if (!isGiven(face)) {
        double advance = 0, ink = 0;
        Ky::ShxFilesManager().ComputeShxTextWidthEx(KyShxFilesManage::ProcUnicode(text, codePage), textFont, bigFont,
                                                    height, widthFactor, advance, ink, true);
        advanceMin = inkMin = {0, 0, 0};
        advanceMax = {advance, height, 0};
        inkMax = {ink, height, 0};
        ascent = height;
        leftmostOrigin = trailingBlank = 0;
        return true;
    }

    // Declared outside the condition because context may point to it until the function ends.
    CDC screen;
    if (!context) {
        screen.CreateCompatibleDC(nullptr);
        context = &screen;
    }
    const std::unique_ptr<KyDoFont> font(
        KyDoFont::NewFont(face, context, bold, italic, charSet, static_cast<BYTE>(pitchAndFamily), codePage));
    if (!font || !font->GetOtm()) return false;
    // Glyphs are read through the selected font. From here on even a failure has to pass the line
    // that selects the previous font again, since ours is deleted on return and must not be in use
    // by the context then.
    CFont* const previous = context->SelectObject(font.get());
    if (!previous) return false;
    // height is that of the capitals: 5 over 1250 design units gives a scale of 0.004.
    const double capital = capitalHeight(*context).value_or(font->GetOtm()->otmAscent), scale = height / capital;
    const TrueTypeLine line(text, face, bold, pitchAndFamily, height);
    stuTrueTypeTextMetrics metrics;
    // capital is tested first, since with zero the scale is of no use.
    const bool isRead = capital > 0 && CalcTrueTypeTextMetrics(line.characters(), *context, *font, slantOf(oblique),
                                                               widthFactor, scale * widthFactor, scale, metrics);
    context->SelectObject(previous);
    if (!isRead) return false;
    GetTextMetricsBox(metrics, advanceMin, advanceMax);
    inkMin = {0, 0, 0};
    inkMax = {metrics.inkWidth * metrics.scaleX, metrics.inkHeight * metrics.scaleY, 0};
    ascent = metrics.ascent * metrics.scaleY;
    leftmostOrigin = metrics.minOriginX * metrics.scaleX;
    trailingBlank = metrics.trailing * metrics.scaleX;
    return true;
}
