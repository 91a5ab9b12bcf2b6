// Lay line types along segments, as lists of drawn pieces. A length above 0 is a dash, one below 0 a gap, and 0 a dot,
// unless the element has a text or shape; the pattern repeats. Pieces are added to what the lists hold already; a piece
// without length is a dot.
//
// Drawn solid are a pattern of one element or of zeros alone, a segment shorter than 0.0001, and what a segment has
// left after 3,000 elements.
#pragma once
#include <vector>

#include "inc/KernelType.h"
#include "inc/SpaceData.h"
#include "kt-api/KtArray.h"
#include "kyge/KtGeMatrix2d.h"

class GraphUnitOpt;

namespace KyT {
// The pattern begins anew with the segment. When the list is still empty after that, the segment is drawn solid.
// showGapMarks: short marks for gaps at the segment's ends. When the pattern begins with a gap, each repetition has one
// at the end of that gap. Always true.
bool CalcDashedLine(double x1, double y1, double x2, double y2, const KtArray<double>& pattern,
                    std::vector<Ky::stuLineSeg>& pieces, bool showGapMarks);
bool CalcDashedLine(double x1, double y1, double x2, double y2, const std::vector<double>& pattern,
                    std::vector<Ky::stuLineSeg>& pieces, bool showGapMarks);

// The pattern runs on from segment to segment: the caller starts with element 0 and nothing used of it, and passes both
// on. drawToEnd: the segment's last piece is drawn in a gap, too; pendingGaps, which may be null, keeps that gap's
// parts on earlier segments, to be drawn with it. True when the list isn't empty.
bool CalcDashedLine2(double x1, double y1, double x2, double y2, const std::vector<double>& pattern,
                     std::vector<Ky::stuLineSeg>& pieces, int& elementIndex, double& elementUsed, bool drawToEnd);
bool CalcDashedLine2(double x1, double y1, double x2, double y2, const KtArray<double>& pattern,
                     std::vector<Ky::stuLineSeg>& pieces, int& elementIndex, double& elementUsed, bool drawToEnd,
                     std::vector<Ky::stuLineSeg>* pendingGaps);

// The same with texts and shapes, whose strokes go into a chain that belongs to the caller; textTail and textHead are
// its last and first stroke, both null at first. An item is drawn once, where its element begins on the segment that it
// ends on, and only when the next element still fits in there. The matrix, which may be null, applies to the items
// alone.
//
// CalcComplexDashedLine draws the line to its end where the last item has no room, as the builder does: showGapMarks
// matters only to patterns without items.
bool CalcComplexDashedLine(double x1, double y1, double x2, double y2,
                           const std::vector<Ky::stuComplexLineTypeUnit>& pattern, const GraphUnitOpt* builder,
                           std::vector<Ky::stuLineSeg>& pieces, SpaceData::stuShxTextProperyUnit*& textTail,
                           SpaceData::stuShxTextProperyUnit*& textHead, bool showGapMarks, const KtGeMatrix2d* matrix);
// toDocument: the segment is given in L.
bool CalcComplexDashedLine2(double x1, double y1, double x2, double y2,
                            const std::vector<Ky::stuComplexLineTypeUnit>& pattern, const GraphUnitOpt* builder,
                            std::vector<Ky::stuLineSeg>& pieces, SpaceData::stuShxTextProperyUnit*& textTail,
                            SpaceData::stuShxTextProperyUnit*& textHead, int& elementIndex, double& elementUsed,
                            bool drawToEnd, const KtGeMatrix2d* matrix, bool toDocument);
}  // namespace KyT
