// A TrueType font at a fixed em height, whose glyphs come as plain contours in the units of the font's design.
// The text-measure functions read its metrics and glyphs.
#pragma once
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "kyge/KtGePoint.h"
#include "platform/outline.h"

// One step of a contour: a straight line to its last point, or with a control point before it a quadratic curve. The
// first segment of a contour begins with the contour's start; every other continues from the one before.
struct ContourSegment {
    short count = 0;
    KtGePoint3d points[3];
};
using Contour = std::vector<ContourSegment>;  // closed
using GlyphContours = std::vector<Contour>;

struct CGlyphData {
    GLYPHMETRICS metrics{};
    GlyphContours contours;
};

class KyDoFont : public CFont {
public:
    static constexpr int kEmHeight = 2048;

    // Character set 0 is the one of the ANSI code page, an empty face "Arial"; "@" before the face is for vertical
    // writing. The last argument isn't used.
    bool Create(CString face, CDC* dc, bool bold, bool italic, int charSet, BYTE pitchAndFamily, int codePage);
    static KyDoFont* NewFont(CString face, CDC* dc, bool bold, bool italic, int charSet, BYTE pitchAndFamily,
                             int codePage);

    OUTLINETEXTMETRICW* GetOtm() const;  // null when the font has none
    // Kept as long as the font; null when it can't be read. The font must be selected into the context.
    const CGlyphData* GetGlyph(UINT character, CDC* dc);

private:
    void readMetrics(HDC dc);

    std::unique_ptr<BYTE[]> m_metrics;
    std::map<UINT, CGlyphData> m_glyphs;
};

// How high the capital A of the font in the context is drawn, in the font's units; nothing when it draws none.
std::optional<double> capitalHeight(const CDC& dc);
// The character set of the ANSI code page.
BYTE GetCharsetFromACP();
// 16.16, truncated toward zero.
LONG DoubleToFixed(double value);
