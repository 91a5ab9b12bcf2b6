// Fonts, the faces that exist, glyph outlines and metrics, for whoever draws or measures TrueType text. Any thread may,
// with fonts and contexts of its own.
#pragma once
#include <mutex>

#include "platform/dc.h"

namespace platform {
class Face;
struct Glyph;

// Held while faces are read, and by whoever keeps what all threads have read of them. Never held while the host is
// called.
extern std::recursive_mutex facesMutex;
}  // namespace platform

struct LOGFONTW {
    LONG lfHeight;  // negative = em height, positive = cell height
    LONG lfWidth;
    LONG lfEscapement;
    LONG lfOrientation;
    LONG lfWeight;
    BYTE lfItalic;  // 255 = on
    BYTE lfUnderline;
    BYTE lfStrikeOut;
    BYTE lfCharSet;
    BYTE lfOutPrecision;
    BYTE lfClipPrecision;
    BYTE lfQuality;
    BYTE lfPitchAndFamily;
    wchar_t lfFaceName[32];
};
struct ENUMLOGFONTEXW {
    LOGFONTW elfLogFont;
    wchar_t elfFullName[64];
    wchar_t elfStyle[32];
    wchar_t elfScript[32];
};
inline constexpr BYTE DEFAULT_CHARSET = 1;
inline constexpr BYTE OUT_TT_ONLY_PRECIS = 7;
inline constexpr DWORD TRUETYPE_FONTTYPE = 4;

// A face at a size.
struct FontObject : GdiObject {
    static constexpr auto kind = platform::Resource::font;
    FontObject(const LOGFONTW& asked, CString name, platform::Face& face);
    std::unique_ptr<CGdiObject> newWrapper() const override;

    struct Drawn {
        const platform::Glyph* glyph;  // null when it can't be read
        double scale;                  // pixels in a unit of its design
    };
    // What the face lacks comes from another one in the same size. So do all ideographs when the face doesn't cover the
    // character set that was asked for; letters keep their face. Glyph 0 for what no face has. Control characters are
    // blanks, though some faces have pictures for them.
    Drawn draw(UINT character) const;

    const LOGFONTW asked;
    const CString name;  // of the face really chosen
    platform::Face& face;
    const double scale;      // pixels in a unit of the face's design
    UINT lacking = 0;        // a character of the set that the face should have
    bool isStandIn = false;  // for a face that exists, but can't be read now
};
class CFont : public CGdiObject {
public:
    // Weight 700 and italic take the family's own faces.
    // The face is matched without case. A missing one gives one whose letters are as wide, such as Liberation Sans for
    // Arial, or else one fixed substitute. "@" before a name is the same face for text that is turned into a column:
    // ideographs lie on their backs, so that they stand upright there.
    BOOL CreateFont(int height, int width, int escapement, int orientation, int weight, BYTE italic, BYTE underline,
                    BYTE strikeOut, BYTE charset, BYTE outPrecision, BYTE clipPrecision, BYTE quality,
                    BYTE pitchAndFamily, const wchar_t* face);
    BOOL CreateFontIndirect(const LOGFONTW* font);
    // Its face exists, but couldn't be read for now: later fonts may look different.
    bool IsStandIn() const;
    operator HFONT() const { return static_cast<HFONT>(GetSafeHandle()); }
};

// One call a face for the record's charset; DEFAULT_CHARSET: one for each face and charset. Non-zero goes on.
// A face is a family's regular one; its record is an ENUMLOGFONTEXW of the height at which pixels are design units.
using FONTENUMPROCW = int (*)(const LOGFONTW* font, const void* none, DWORD type, LPARAM data);
int EnumFontFamiliesExW(HDC dc, LOGFONTW* font, FONTENUMPROCW callback, LPARAM data, DWORD flags);

struct FIXED {  // 16.16
    WORD fract;
    SHORT value;
};
struct MAT2 {
    FIXED eM11, eM12, eM21, eM22;
};
struct POINTFX {
    FIXED x, y;
};
struct GLYPHMETRICS {
    UINT gmBlackBoxX, gmBlackBoxY;
    POINT gmptGlyphOrigin;  // left, top above the base line
    SHORT gmCellIncX, gmCellIncY;
};
struct TTPOLYGONHEADER {
    DWORD cb;  // size of the whole contour
    DWORD dwType;
    POINTFX pfxStart;
};
struct TTPOLYCURVE {  // followed by the other cpfx - 1 points
    WORD wType;
    WORD cpfx;
    POINTFX apfx[1];
};
inline constexpr DWORD GDI_ERROR = 0xFFFFFFFF;
inline constexpr UINT GGO_NATIVE = 2;
inline constexpr UINT GGO_GLYPH_INDEX = 0x80;
inline constexpr DWORD TT_POLYGON_TYPE = 24;
inline constexpr WORD TT_PRIM_LINE = 1;
inline constexpr WORD TT_PRIM_QSPLINE = 2;

// Bytes; 0 for a glyph without outline; GDI_ERROR on failure. No buffer: the size, metrics filled. y up, unhinted.
// A character that the face lacks comes from another one that has it, a glyph index is of the face itself.
DWORD GetGlyphOutlineW(HDC dc, UINT code, UINT format, GLYPHMETRICS* metrics, DWORD size, void* buffer,
                       const MAT2* matrix);

struct TEXTMETRICW {
    LONG tmHeight, tmAscent, tmDescent, tmInternalLeading, tmExternalLeading;
    LONG tmAveCharWidth, tmMaxCharWidth, tmWeight, tmOverhang, tmDigitizedAspectX, tmDigitizedAspectY;
    wchar_t tmFirstChar, tmLastChar, tmDefaultChar, tmBreakChar;
    BYTE tmItalic, tmUnderlined, tmStruckOut, tmPitchAndFamily, tmCharSet;
};
struct OUTLINETEXTMETRICW {
    UINT otmSize;
    TEXTMETRICW otmTextMetrics;
    UINT otmfsSelection, otmfsType;
    int otmsCharSlopeRise, otmsCharSlopeRun, otmItalicAngle;
    UINT otmEMSquare;
    int otmAscent, otmDescent;
    UINT otmLineGap, otmsCapEmHeight, otmsXHeight;
    RECT otmrcFontBox;
    int otmMacAscent, otmMacDescent;
    UINT otmMacLineGap, otmusMinimumPPEM;
    POINT otmptSubscriptSize, otmptSubscriptOffset, otmptSuperscriptSize, otmptSuperscriptOffset;
    UINT otmsStrikeoutSize;
    int otmsStrikeoutPosition, otmsUnderscoreSize, otmsUnderscorePosition;
    std::uint64_t otmNames[4];
};
static_assert(sizeof(OUTLINETEXTMETRICW) >= 232);

// Size 0: the size; 0 without metrics.
UINT GetOutlineTextMetricsW(HDC dc, UINT size, OUTLINETEXTMETRICW* metrics);
// A raw big-endian table; null buffer = size; GDI_ERROR without it. The tag's first letter stands in the high byte:
// 'cmap' is 0x636D6170.
DWORD GetFontData(HDC dc, DWORD tag, DWORD offset, void* buffer, DWORD size);
