// How much room a line of text takes, in a stroke font or in a TrueType face. For the host; angles are radians.
#pragma once
#include "inc/GraphUnitOpt.h"
#include "inc/KyExtents.h"

namespace KyT {
// The box round a text as GraphUnitOpt places it, from the base line to the height of capitals. It replaces what the
// extents held; an empty text only adds its insertion point. A null or empty face means a stroke font. The corners are
// written when leftBottom isn't null. realWidth: a stroke text ends where its last character's strokes do. Always true.
bool CalcTextWidth(KyExtents& extents, const KtGePoint3d& insertion, const KtGeVector3d&, double rotation,
                   double height, double widthFactor, double oblique, const wchar_t* text, bool upsideDown,
                   bool backward, bool, GraphUnitOpt::TextHorzMode horizontal, GraphUnitOpt::TextVertMode vertical,
                   std::int64_t textFont, std::int64_t bigFont, const KtGeMatrix2d* matrix, const wchar_t* face,
                   bool bold, bool, int, int pitchAndFamily, KtGePoint2d* leftBottom, KtGePoint2d* leftTop,
                   KtGePoint2d* rightBottom, KtGePoint2d* rightTop, bool realWidth);

// The boxes of a text that begins at the origin: its advance and its ink. The ink's corner is always (0, 0), which lies
// below the base line where a TrueType text has tails. False, the results untouched, for an empty text or a font that
// can't be read. A null context means the screen's, code page -1 the library's setting.
bool CalcTextMextric(KtGePoint3d& advanceMin, KtGePoint3d& advanceMax, KtGePoint3d& inkMin, KtGePoint3d& inkMax,
                     double& ascent, double& leftmostOrigin, double& trailingBlank, double height, double widthFactor,
                     double oblique, const wchar_t* text, std::int64_t textFont, std::int64_t bigFont,
                     const wchar_t* face, bool bold, bool italic, int charSet, int pitchAndFamily, CDC* context,
                     int codePage);
}  // namespace KyT
