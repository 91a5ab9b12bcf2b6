#include "platform/font.h"

#include <cmath>
#include <cstring>
#include <cwchar>

#include "platform/context.h"
#include "platform/face.h"
#include "platform/face_list.h"
#include "platform/outline.h"
#include "platform/vertical.h"

using platform::Face;
using platform::FaceEntry;
using platform::facesMutex;
using platform::Glyph;

constinit std::recursive_mutex platform::facesMutex;

namespace {
constexpr int kRegular = 400;
constexpr int kStandardHeight = -12;

double pixelsPerUnit(int height, const Face::Measures& measures) {
    if (height == 0) height = kStandardHeight;
    return height < 0 ? -static_cast<double>(height) / measures.unitsPerEm
                      : static_cast<double>(height) / (measures.ascent + measures.descent);
}

// The record's name, which need not end within its 32 characters.
CString nameIn(const LOGFONTW& font) {
    return CString(font.lfFaceName, static_cast<int>(wcsnlen(font.lfFaceName, std::size(font.lfFaceName))));
}

Face* open(const FaceEntry* entry) { return entry ? entry->open() : nullptr; }

// What a character set tells of the faces that serve it. It is empty for sets whose letters nearly every face has.
struct Script {
    const char* language = "";
    UINT typical = 0;  // a character that the faces for it have and few others
};
Script scriptOf(BYTE charset) {
    switch (charset) {
        case 128:
            return {"ja", 0x50CD};
        case 129:
        case 130:
            return {"ko", 0xAC00};
        case 134:
            return {"zh-cn", 0x4EEC};
        case 136:
            return {"zh-tw", 0x5011};
        default:
            return {};
    }
}

std::shared_ptr<FontObject> makeFont(const LOGFONTW& asked) {
    const std::lock_guard lock(facesMutex);
    const bool isVertical = asked.lfFaceName[0] == L'@', isItalic = asked.lfItalic != 0;
    const FaceEntry* const named = platform::findFace(nameIn(asked).Mid(isVertical), asked.lfWeight, isItalic);
    const auto [language, typical] = scriptOf(asked.lfCharSet);
    const FaceEntry* const entry = open(named) ? named : platform::substituteFace(language, asked.lfWeight, isItalic);
    Face* const face = open(entry);
    if (!face) return nullptr;
    auto font = makeObject<FontObject>(asked, (isVertical ? L"@" : L"") + entry->name, *face);
    if (!font) return nullptr;
    if (typical && !entry->holds(typical)) font->lacking = typical;
    font->isStandIn = named && entry != named;
    return font;
}

std::shared_ptr<FontObject> selectedFont(HDC dc) {
    if (!dc) return nullptr;
    return std::static_pointer_cast<FontObject>(dc->font ? dc->font : platform::stockFont());
}

FontObject::Drawn find(HDC dc, UINT code, UINT format) {
    const auto font = selectedFont(dc);
    if (!font || (format & ~GGO_GLYPH_INDEX) != GGO_NATIVE) return {nullptr, 1};
    if (!(format & GGO_GLYPH_INDEX)) return font->draw(code);
    const std::lock_guard lock(facesMutex);
    return {font->face.glyph(code), font->scale};
}

template <std::size_t n>
void copy(const CString& text, wchar_t (&to)[n]) {
    std::wcsncpy(to, text, n - 1);
}

LOGFONTW record(int height, int weight, BYTE italic, BYTE charset, const CString& face) {
    LOGFONTW font{};
    font.lfHeight = height;
    font.lfWeight = weight;
    font.lfItalic = italic;
    font.lfCharSet = charset;
    copy(face, font.lfFaceName);
    return font;
}

// What makes one TTPOLYCURVE: as many points on the curve as follow each other, or control points with the point on the
// curve that ends them, which after the last one is the first.
template <class Visit>
void eachRecord(const std::vector<Glyph::Point>& contour, const Visit& visit) {
    for (std::size_t i = 1; i < contour.size();) {
        const bool line = contour[i].onCurve;
        std::size_t end = i;
        while (end < contour.size() && contour[end].onCurve == line) ++end;
        const std::size_t count = end - i + !line;
        visit(line, i, count);
        i += count;
    }
}

DWORD nativeSize(const Glyph& glyph) {
    std::size_t size = 0;
    for (const auto& contour : glyph.contours) {
        size += sizeof(TTPOLYGONHEADER);
        eachRecord(contour, [&](bool, std::size_t, std::size_t count) {
            size += offsetof(TTPOLYCURVE, apfx) + count * sizeof(POINTFX);
        });
    }
    return static_cast<DWORD>(size);
}

// Writes a glyph as TTPOLYGONHEADER and TTPOLYCURVE records.
class NativeWriter {
public:
    NativeWriter(void* to, double scale) : to_(static_cast<BYTE*>(to)), scale_(scale * 65536) {}
    void add(const Glyph& glyph) {
        for (const auto& contour : glyph.contours) add(contour);
    }

private:
    void add(const std::vector<Glyph::Point>& contour) {
        BYTE* const header = to_;
        to_ += offsetof(TTPOLYGONHEADER, dwType);
        put(TT_POLYGON_TYPE);
        put(contour[0]);
        eachRecord(contour, [&](bool line, std::size_t from, std::size_t count) {
            put(line ? TT_PRIM_LINE : TT_PRIM_QSPLINE);
            put(static_cast<WORD>(count));
            for (std::size_t i = from; i < from + count; ++i) put(contour[i < contour.size() ? i : 0]);
        });
        const auto size = static_cast<DWORD>(to_ - header);
        std::memcpy(header, &size, sizeof size);
    }
    void put(Glyph::Point p) {
        put(toFixed(p.x));
        put(toFixed(p.y));
    }
    template <class Value>
    void put(Value value) {
        std::memcpy(to_, &value, sizeof value);
        to_ += sizeof value;
    }
    int toFixed(double v) const { return platform::to_int(v * scale_ + (v < 0 ? -0.5 : 0.5)); }

    BYTE* to_;
    const double scale_;
};

GLYPHMETRICS measure(const Glyph& glyph, double scale) {
    GLYPHMETRICS metrics{1, 1, {0, 1}, static_cast<SHORT>(std::lround(glyph.advance * scale)), 0};
    if (glyph.contours.empty()) return metrics;
    const double left = std::floor(glyph.left * scale), top = std::ceil(glyph.top * scale);
    metrics.gmptGlyphOrigin = {static_cast<LONG>(left), static_cast<LONG>(top)};
    metrics.gmBlackBoxX = static_cast<UINT>(std::ceil((glyph.left + glyph.width) * scale) - left);
    metrics.gmBlackBoxY = static_cast<UINT>(top - std::floor((glyph.top - glyph.height) * scale));
    return metrics;
}
}  // namespace

FontObject::FontObject(const LOGFONTW& a, CString n, Face& f)
    : GdiObject(kind), asked(a), name(std::move(n)), face(f), scale(pixelsPerUnit(a.lfHeight, f.measures())) {}
std::unique_ptr<CGdiObject> FontObject::newWrapper() const { return std::make_unique<CFont>(); }

FontObject::Drawn FontObject::draw(UINT character) const {
    constexpr UINT kDelete = 0x7F;
    if (character < ' ' || character == kDelete) character = ' ';
    const std::lock_guard lock(facesMutex);
    const char* const language = scriptOf(asked.lfCharSet).language;
    const bool isTheirs = !lacking || !platform::isEastAsian(character);
    Face* from = &face;
    UINT index = isTheirs ? face.glyphIndex(character) : 0;
    for (const UINT wanted : {isTheirs ? character : lacking, character}) {
        const FaceEntry* const other =
            index ? nullptr : platform::linkedFace(wanted, language, asked.lfWeight, asked.lfItalic);
        if (!other) continue;
        from = open(other);
        if (!from) return {nullptr, scale};
        index = from->glyphIndex(character);
    }
    if (!index) from = &face;
    return {asked.lfFaceName[0] == L'@' ? from->columnGlyph(character, index) : from->glyph(index),
            from == &face ? scale : scale * face.measures().unitsPerEm / from->measures().unitsPerEm};
}

std::shared_ptr<GdiObject> platform::stockFont() {
    const std::lock_guard lock(facesMutex);
    static auto& font = *new std::shared_ptr<GdiObject>;
    if (!font) font = makeFont(record(0, kRegular, 0, 0, L""));
    return font;
}

BOOL CFont::CreateFont(int height, int, int, int, int weight, BYTE italic, BYTE underline, BYTE strikeOut, BYTE charset,
                       BYTE, BYTE, BYTE, BYTE, const wchar_t* face) {
    LOGFONTW font = record(height, weight, italic, charset, face);
    font.lfUnderline = underline;
    font.lfStrikeOut = strikeOut;
    return CreateFontIndirect(&font);
}
BOOL CFont::CreateFontIndirect(const LOGFONTW* font) { return own(makeFont(*font)); }
bool CFont::IsStandIn() const {
    const auto* const font = static_cast<const FontObject*>(GetSafeHandle());
    return font && font->isStandIn;
}

CFont* CDC::SelectObject(CFont* font) { return static_cast<CFont*>(select(font)); }
CFont* CDC::GetCurrentFont() const {
    const auto font = selectedFont(m_hDC);
    return font ? static_cast<CFont*>(m_hDC->lasting(font)) : nullptr;
}
int CDC::GetTextFace(CString& face) const {
    const auto font = selectedFont(m_hDC);
    face = font ? font->name : CString();
    return face.GetLength();
}

int EnumFontFamiliesExW(HDC, LOGFONTW* wanted, FONTENUMPROCW callback, LPARAM data, DWORD) {
    const CString name = nameIn(*wanted);
    std::unique_lock lock(facesMutex);
    for (const FaceEntry* entry : platform::families()) {
        if (!name.IsEmpty() && name.CompareNoCase(entry->name) != 0) continue;
        const Face* face = open(entry);
        if (!face) continue;
        for (const BYTE charset : face->charsets()) {
            if (wanted->lfCharSet != DEFAULT_CHARSET && wanted->lfCharSet != charset) continue;
            ENUMLOGFONTEXW font{};
            font.elfLogFont =
                record(-face->measures().unitsPerEm, entry->weight, entry->italic ? 255 : 0, charset, entry->name);
            copy(entry->fullName, font.elfFullName);
            copy(entry->style, font.elfStyle);
            lock.unlock();  // the host may wait for a thread that reads faces
            if (!callback(&font.elfLogFont, nullptr, entry->trueType ? TRUETYPE_FONTTYPE : 0, data)) return 0;
            lock.lock();
        }
    }
    return 1;
}

DWORD GetGlyphOutlineW(HDC dc, UINT code, UINT format, GLYPHMETRICS* metrics, DWORD size, void* buffer, const MAT2*) {
    const auto [glyph, scale] = find(dc, code, format);
    if (!glyph) return GDI_ERROR;
    if (metrics) *metrics = measure(*glyph, scale);
    const DWORD needed = nativeSize(*glyph);
    if (!buffer || needed == 0) return needed;
    if (size < needed) return GDI_ERROR;
    NativeWriter(buffer, scale).add(*glyph);
    return needed;
}
bool platform::readOutline(HDC dc, UINT code, UINT format, GLYPHMETRICS& metrics, std::vector<BYTE>& records) {
    const auto [glyph, scale] = find(dc, code, format);
    if (!glyph) return false;
    metrics = measure(*glyph, scale);
    records.resize(nativeSize(*glyph));
    NativeWriter(records.data(), scale).add(*glyph);
    return true;
}
DWORD CDC::GetGlyphOutline(UINT code, UINT format, GLYPHMETRICS* metrics, DWORD size, void* buffer,
                           const MAT2* matrix) const {
    return GetGlyphOutlineW(m_hDC, code, format, metrics, size, buffer, matrix);
}

UINT GetOutlineTextMetricsW(HDC dc, UINT size, OUTLINETEXTMETRICW* metrics) {
    const auto font = selectedFont(dc);
    if (!font) return 0;
    if (size == 0 || !metrics) return sizeof *metrics;
    const Face::Measures& design = font->face.measures();
    const auto pixels = [&](int units) { return static_cast<int>(std::lround(units * font->scale)); };
    OUTLINETEXTMETRICW m{};
    m.otmSize = sizeof m;
    m.otmEMSquare = static_cast<UINT>(design.unitsPerEm);
    m.otmAscent = m.otmTextMetrics.tmAscent = pixels(design.ascent);
    m.otmTextMetrics.tmDescent = pixels(design.descent);
    m.otmDescent = -m.otmTextMetrics.tmDescent;
    m.otmTextMetrics.tmHeight = m.otmTextMetrics.tmAscent + m.otmTextMetrics.tmDescent;
    m.otmTextMetrics.tmAveCharWidth = pixels(design.averageWidth);
    m.otmsUnderscoreSize = static_cast<UINT>(pixels(design.underlineThickness));
    m.otmsUnderscorePosition = pixels(design.underlinePosition + design.underlineThickness / 2);
    std::memcpy(metrics, &m, std::min<std::size_t>(size, sizeof m));
    return sizeof m;
}

DWORD GetFontData(HDC dc, DWORD tag, DWORD offset, void* buffer, DWORD size) {
    const auto font = selectedFont(dc);
    const std::lock_guard lock(facesMutex);
    const long long count = font ? font->face.table(tag, offset, buffer, size) : -1;
    return count < 0 ? GDI_ERROR : static_cast<DWORD>(count);
}
