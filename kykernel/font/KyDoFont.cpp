/*
 * Creates a GDI font for a named face and caches the outlines of its characters. Create selects
 * the font into the given context for a while to see which face was really chosen and to read the
 * metrics, then puts the previous font back. GetGlyph selects nothing itself, so its context needs
 * this font selected before the call.
 */
#include "inc/KyDoFont.h"

#include <algorithm>
#include <iterator>

#include "inc/TTFInfoGetter.h"
#include "kykernel/font/GlyphOutline.h"
#include "platform/outline.h"

bool KyDoFont::Create(CString face, CDC* dc, bool bold, bool italic, int charSet, BYTE pitchAndFamily, int) {
    KY_ASSERT(dc);
    if (!dc) return false;
    if (face.IsEmpty()) face = L"Arial";
    LOGFONTW font{};
    // A negative height asks GDI for the height of the em square, not of the character cell.
    font.lfHeight = -kEmHeight;
    font.lfWeight = bold ? 700 : 400;
    font.lfItalic = italic ? 255 : 0;
    font.lfCharSet = charSet ? static_cast<BYTE>(charSet) : GetCharsetFromACP();
    font.lfOutPrecision = OUT_TT_ONLY_PRECIS;
    font.lfPitchAndFamily = pitchAndFamily;
    // At most 31 characters are copied: the last element keeps the zero from the initialization
    // and ends the name.
    face.view().copy(font.lfFaceName, std::size(font.lfFaceName) - 1);
    if (!CreateFontIndirect(&font)) return false;

    CFont* const previous = dc->SelectObject(this);
    CString chosen;
    dc->GetTextFace(chosen);
    std::span<const TTFInfo> faces;
    // GDI silently picks another face when the request can't be met, so a different name here
    // means the charset or family has to come from the installed face.
    if (chosen.CompareNoCase(face) != 0) faces = GetTTFInfoGetter().Named(face, DEFAULT_CHARSET, dc->GetSafeHdc());
    if (!faces.empty()) {
        // The face exists, only not as it was asked for.
        font.lfCharSet = faces[0].elfLogFont.lfCharSet;
        font.lfPitchAndFamily = faces[0].elfLogFont.lfPitchAndFamily;
        // A font must not be deleted while a context has it selected, so the previous one goes
        // back first.
        dc->SelectObject(previous);
        DeleteObject();
        if (!CreateFontIndirect(&font)) return false;
        dc->SelectObject(this);
    }
    readMetrics(dc->GetSafeHdc());
    dc->SelectObject(previous);
    return true;
}

void KyDoFont::readMetrics(HDC handle) {
    // The first call only asks for the size. It is 0 for a font without outline metrics, and then
    // m_metrics stays null.
    const UINT size = GetOutlineTextMetricsW(handle, 0, nullptr);
    KY_ASSERT(size == 0 || size >= sizeof(OUTLINETEXTMETRICW));
    m_metrics.reset(size ? new BYTE[size] : nullptr);
    if (size && !GetOutlineTextMetricsW(handle, size, GetOtm())) m_metrics.reset();
}

KyDoFont* KyDoFont::NewFont(CString face, CDC* dc, bool bold, bool italic, int charSet, BYTE pitchAndFamily,
                            int codePage) {
    auto font = std::make_unique<KyDoFont>();
    return font->Create(face, dc, bold, italic, charSet, pitchAndFamily, codePage) ? font.release() : nullptr;
}

OUTLINETEXTMETRICW* KyDoFont::GetOtm() const { return reinterpret_cast<OUTLINETEXTMETRICW*>(m_metrics.get()); }

const CGlyphData* KyDoFont::GetGlyph(UINT character, CDC* dc) {
    const auto known = m_glyphs.find(character);
    if (known != m_glyphs.end()) return &known->second;
    CGlyphData glyph;
    std::vector<BYTE> outline;
    if (!platform::readOutline(dc->GetSafeHdc(), character, GGO_NATIVE, glyph.metrics, outline)) return nullptr;
    // Failures aren't cached, so the next call for this character tries again.
    if (!ConvertOutline(outline, glyph.contours)) return nullptr;
    if (glyph.metrics.gmCellIncY == 0 && m_metrics)
        glyph.metrics.gmCellIncY = static_cast<SHORT>(GetOtm()->otmTextMetrics.tmHeight);
    return &m_glyphs.emplace(character, std::move(glyph)).first->second;
}

std::optional<double> capitalHeight(const CDC& dc) {
    struct {
        // The first point counts even when it lies below the baseline, since there is no starting
        // value of 0.
        void start(platform::FixedPoint p) { highest = std::max(highest.value_or(p.y), p.y); }
        void lineTo(platform::FixedPoint p) { start(p); }
        void curveTo(platform::FixedPoint control, platform::FixedPoint p) { start(control), start(p); }
        void close() {}
        std::optional<LONG> highest;
    } points;
    GLYPHMETRICS metrics;
    std::vector<BYTE> outline;
    if (!platform::readOutline(dc.GetSafeHdc(), 'A', GGO_NATIVE, metrics, outline)) return {};
    platform::eachContour(outline.data(), outline.size(), true, points);
    return points.highest ? std::optional(*points.highest / 65536.0) : std::nullopt;
}

BYTE GetCharsetFromACP() {
    static constexpr struct {
        UINT page;
        BYTE charSet;
    } kCharSets[] = {{874, 222},  {932, 128},  {936, 134},  {949, 129},  {950, 136},  {1250, 238},
                     {1251, 204}, {1253, 161}, {1254, 162}, {1255, 177}, {1256, 178}, {1257, 186}};
    const auto* const known =
        std::find_if(std::begin(kCharSets), std::end(kCharSets), [](const auto& row) { return row.page == GetACP(); });
    return known != std::end(kCharSets) ? known->charSet : 0;
}

// In 16.16 fixed point 1.5 becomes 98304; from 32768 on a value exceeds a 32-bit LONG.
LONG DoubleToFixed(double value) { return platform::to_int(value * 65536); }
