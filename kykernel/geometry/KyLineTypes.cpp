/*
 * Cuts a straight segment into the drawn pieces of a line type and places the texts and shapes of
 * complex ones. layAfresh starts the pattern anew on the segment, while layOn takes it up where
 * the segment before stopped, as the short segments of a curve need. LineTypeWalk steps through
 * the pattern and calls back for its elements; the callbacks here decide what is drawn. Lines go
 * to the caller's list of pieces, texts and shapes to a linked list that Items extends.
 */
#include "inc/KyLineTypes.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "inc/GraphUnitOpt.h"
#include "inc/KyViewData.h"
#include "inc/LineTypeWalk.h"

namespace {
using Element = LineTypeWalk::Element;
using Pattern = LineTypeWalk::Pattern;
using Pieces = std::vector<Ky::stuLineSeg>;
using LineType = std::vector<Ky::stuComplexLineTypeUnit>;
using Stroke = SpaceData::stuShxTextProperyUnit;

// The pieces of one segment, named by distances from its start.
class Segment : public LineTypeWalk {
public:
    // Keeps a reference to the caller's list, so a Segment passed by value still adds to that same
    // list. It counts as short only if both x and y change by less than 0.0001.
    Segment(double x1, double y1, double x2, double y2, Pieces& pieces)
        : LineTypeWalk({x1, y1}, {x2, y2}),
          pieces_(pieces),
          isShort_(std::max(std::fabs(x2 - x1), std::fabs(y2 - y1)) < 0.0001) {}

    Ky::stuLineSeg piece(double from, double to) const {
        const KtGePoint2d a = at(from), b = at(to);
        return {a.x, a.y, b.x, b.y};
    }
    void draw(double from, double to) { pieces_.push_back(piece(from, to)); }
    void draw(const Pieces& others) { pieces_.insert(pieces_.end(), others.begin(), others.end()); }
    // Looks at the caller's whole list, so pieces put there before this segment count too.
    bool hasPieces() const { return !pieces_.empty(); }

    bool isSolid(const Pattern& pattern) const { return pattern.isSolid() || isShort_; }

private:
    Pieces& pieces_;
    bool isShort_;  // so short that it is drawn solid
};

// The texts and shapes of a complex line type on a segment.
struct Items {
    const LineType& lineType;
    const GraphUnitOpt* builder;
    const KtGeMatrix2d* matrix;
    bool toDocument;
    // The caller's ends of the list: a null tail means an empty one, and a tail must otherwise
    // lead to the last stroke. They are references, so later calls go on from there.
    Stroke *&tail, *&head;

    void draw(int i, const Segment& segment, double distance) const {
        // The ends go through the matrix first, so the angle is that of the line as finally
        // placed.
        const KtGePoint2d a = placed(segment.at(0)), b = placed(segment.at(segment.length()));
        KtGePoint2d at = segment.at(distance);
        if (toDocument) {
            const KyViewData& view = *builder->GetViewData();
            // Converted before the matrix is applied. The angle does not take part in this
            // conversion.
            at = {view.LxToDxDouble(at.x), view.LyToDyDouble(at.y)};
        }
        Stroke* const strokes = builder->CreateComplexDashedLineText(lineType[i], placed(at), (b - a).angle());
        // No strokes leaves the list as it was. Otherwise they may be a chain of several, so the
        // tail must then be moved to its end or the next text would cut off the rest.
        if (!strokes) return;
        (tail ? tail->next : tail) = strokes;
        if (!head) head = strokes;
        while (tail->next) tail = tail->next;
    }

private:
    KtGePoint2d placed(KtGePoint2d p) const { return matrix ? p.transformBy(*matrix) : p; }
};

std::vector<double> lengthsOf(const LineType& lineType) {
    std::vector<double> lengths;
    for (const auto& element : lineType) lengths.push_back(element.length);
    return lengths;
}

void layWithoutItems(Segment& segment, const Pattern& pattern, bool showGapMarks, bool isSimple) {
    const double length = segment.length();
    double mark = 0;  // length of the short dash that marks a gap's end: a fiftieth of the pattern
    // Lengths of 10 and -5 make 15 in all and a mark of 0.3.
    for (const double l : pattern.lengths) mark += std::fabs(l) / 50;
    const double end = segment.elements(pattern, 0, 0, LineTypeWalk::kMost, [&](const Element& e) {
        const double l = pattern.lengths[e.index];
        // The segment's end cuts this element off. If a gap runs from 10 to 13 with a mark of 0.3,
        // only 12.7 to 13 is drawn, so the line's end can be seen; without gap marks nothing is.
        if (segment.isLast(e)) {
            if (showGapMarks && l < 0)
                segment.draw(length - mark, length);
            else if (showGapMarks || l > 0)
                segment.draw(e.begin, length);
            return;
        }
        // Inside the line only a gap that opens the pattern is marked, at its far end. A simple
        // line type has that in each repeat, a complex one only at the segment's start.
        if (pattern.isDrawn(e.index))
            segment.draw(e.begin, e.end);
        else if (l < 0 && showGapMarks && e.index == 0 && (e.begin == 0 || isSimple))
            segment.draw(e.end - mark, e.end);
    });
    // A walk that stops before the segment's end leaves a rest, which is drawn solid.
    if (end < length) segment.draw(end, length);
}

bool layAfresh(Segment segment, const Pattern& pattern, bool showGapMarks, const Items* items) {
    const double length = segment.length();
    // A solid pattern or a very short segment becomes one piece, with no texts or shapes.
    if (segment.isSolid(pattern)) return segment.draw(0, length), true;
    if (items && std::ranges::any_of(items->lineType, &Ky::stuComplexLineTypeUnit::hasItem)) {
        constexpr double kRoom = 1, kSlack = 0;  // a text or shape needs all of the element after it
        segment.layItems(
            pattern, LineTypeWalk::kMost, kRoom, kSlack, [&](double from, double to) { segment.draw(from, to); },
            [&](int i, double at) { items->draw(i, segment, at); });
    } else {
        layWithoutItems(segment, pattern, showGapMarks, !items);
    }
    // With the list still empty the whole segment is drawn, so that the line does not vanish.
    if (!segment.hasPieces()) segment.draw(0, length);
    return true;
}

// elementIndex and elementUsed carry the pattern from one segment to the next: they are read at
// the start and written at the end. The segments must therefore come in drawing order with the
// same two variables.
bool layOn(Segment segment, const Pattern& pattern, int& elementIndex, double& elementUsed, bool drawToEnd,
           Pieces* pendingGaps, const Items* items) {
    const double length = segment.length();
    // An index outside the pattern, such as -1, starts it from the beginning.
    const bool isKnown = elementIndex >= 0 && elementIndex < pattern.count();
    const int first = isKnown ? elementIndex : 0;
    const double used = isKnown ? std::clamp(elementUsed, 0.0, pattern.lengthOf(first)) : 0;
    const auto forgetGaps = [&] {
        if (pendingGaps) pendingGaps->clear();
    };
    // Must come after first and used are taken. A segment drawn solid leaves these zeros, so the
    // next one starts the pattern anew.
    elementIndex = 0;
    elementUsed = 0;
    if (segment.isSolid(pattern)) return forgetGaps(), segment.draw(0, length), true;

    const double end = segment.elements(pattern, first, used, LineTypeWalk::kMost + 1, [&](const Element& e) {
        // An element begun on an earlier segment starts before 0: with 4 of its 10 used, it runs
        // from -4 to 6, and only 0 to 6 belongs to this segment.
        const double l = pattern.lengths[e.index], begin = std::max(e.begin, 0.0);
        if (segment.isLast(e)) {
            elementIndex = e.index;
            // Counts from the element's true start, earlier segments included: used 4, on a
            // segment of length 3, becomes 7.
            elementUsed = length - e.begin;
            if (l > 0 || drawToEnd) {
                segment.draw(begin, length);
                // If the line is to be drawn to its end and stops in a gap, the parts of that gap
                // on earlier segments are filled in as well. pendingGaps must not be the list of
                // pieces itself, as a vector cannot insert its own range.
                if (l < 0 && pendingGaps) segment.draw(*pendingGaps);
                forgetGaps();
            } else if (l < 0 && pendingGaps) {
                // Kept back and not drawn, since only a later segment shows whether the line ends
                // in this gap.
                pendingGaps->push_back(segment.piece(begin, length));
            }
            return;
        }
        if (pattern.isDrawn(e.index)) {
            segment.draw(begin, e.end);
            // Something drawn ends the gap, so its parts are no longer needed.
            forgetGaps();
        }
        // An element may lie on several segments, since those of a curve are short. Its text or shape is drawn once, on
        // the segment where it ends.
        if (!pattern.endsSign(e.index)) return;
        const double next = e.index + 1 < pattern.count() ? pattern.lengthOf(e.index + 1) : 0;
        // The sign needs room for the element after it: from 2 with a next length of 5, it is left
        // out on a segment of length 6. items is not tested for null, so a pattern that has signs
        // must come with its items.
        if (e.begin + next < length) pattern.drawSign(e.index, [&](int i) { items->draw(i, segment, begin); });
    });
    if (end < length) {
        segment.draw(end, length);
        forgetGaps();
    }
    // Tells whether the list holds pieces at all, not whether this segment added one.
    return segment.hasPieces();
}

Pattern patternOf(const KtArray<double>& lengths) { return {{lengths.begin(), lengths.end()}}; }
}  // namespace

bool KyT::CalcDashedLine(double x1, double y1, double x2, double y2, const KtArray<double>& pattern, Pieces& pieces,
                         bool showGapMarks) {
    return layAfresh({x1, y1, x2, y2, pieces}, patternOf(pattern), showGapMarks, nullptr);
}

bool KyT::CalcDashedLine(double x1, double y1, double x2, double y2, const std::vector<double>& pattern, Pieces& pieces,
                         bool showGapMarks) {
    return layAfresh({x1, y1, x2, y2, pieces}, {pattern}, showGapMarks, nullptr);
}

bool KyT::CalcDashedLine2(double x1, double y1, double x2, double y2, const std::vector<double>& pattern,
                          Pieces& pieces, int& elementIndex, double& elementUsed, bool drawToEnd) {
    return layOn({x1, y1, x2, y2, pieces}, {pattern}, elementIndex, elementUsed, drawToEnd, nullptr, nullptr);
}

// For a line of many segments, pass one pendingGaps through all the calls and set drawToEnd on the
// last, so that a gap at the line's end can still be filled.
bool KyT::CalcDashedLine2(double x1, double y1, double x2, double y2, const KtArray<double>& pattern, Pieces& pieces,
                          int& elementIndex, double& elementUsed, bool drawToEnd, Pieces* pendingGaps) {
    return layOn({x1, y1, x2, y2, pieces}, patternOf(pattern), elementIndex, elementUsed, drawToEnd, pendingGaps,
                 nullptr);
}

bool KyT::CalcComplexDashedLine(double x1, double y1, double x2, double y2, const LineType& pattern,
                                const GraphUnitOpt* builder, Pieces& pieces, Stroke*& textTail, Stroke*& textHead,
                                bool showGapMarks, const KtGeMatrix2d* matrix) {
    // The pattern and the items are made from the same line type, so an element's index means the
    // same in both.
    const Items items{pattern, builder, matrix, false, textTail, textHead};
    return layAfresh({x1, y1, x2, y2, pieces}, {lengthsOf(pattern), &pattern}, showGapMarks, &items);
}

bool KyT::CalcComplexDashedLine2(double x1, double y1, double x2, double y2, const LineType& pattern,
                                 const GraphUnitOpt* builder, Pieces& pieces, Stroke*& textTail, Stroke*& textHead,
                                 int& elementIndex, double& elementUsed, bool drawToEnd, const KtGeMatrix2d* matrix,
                                 bool toDocument) {
    const Items items{pattern, builder, matrix, toDocument, textTail, textHead};
    return layOn({x1, y1, x2, y2, pieces}, {lengthsOf(pattern), &pattern}, elementIndex, elementUsed, drawToEnd,
                 nullptr, &items);
}
