// Lines and curves with a line type: dashes, and the texts and shapes between them.
#include "inc/LineTypeWalk.h"
#include "kykernel/builder/Paths.h"
#include "kykernel/builder/Runs.h"

using DashedLine = SpaceData::stuDashedLinePropery;
using Pattern = std::vector<double>;
using ComplexLineType = std::vector<Ky::stuComplexLineTypeUnit>;

namespace {
// A gap of a complex line type, or the dash that texts and shapes lie over.
class Gap {
public:
    struct Piece {  // on one chord
        double begin, end;
        KtGePoint2d from, to;
        double angle;

        KtGePoint2d at(double distance) const {
            if (distance <= begin) return from;
            return distance < end ? from + (to - from) * ((distance - begin) / (end - begin)) : to;
        }
    };
    struct Item {  // a text or shape
        int element;
        double begin, end;
    };

    void add(const KtGePoint2d& from, const KtGePoint2d& to, double length, double angle) {
        if (length > 0) pieces_.push_back({this->length(), this->length() + length, from, to, angle});
    }
    double length() const { return pieces_.empty() ? 0 : pieces_.back().end; }
    const Piece& at(double distance) const {
        return *std::prev(std::ranges::upper_bound(pieces_, distance, {}, &Piece::begin));
    }
    // Does the line stay within 60 degrees of its direction in the middle? Rounding mustn't choose among the corners of
    // a hexagon, nor among gaps that end right at a corner.
    bool isStraight(double from, double to) const {
        constexpr double kCorner = KyBase::kPI / 3 - 0.002;
        const double angle = at((from + to) / 2).angle, slack = (to - from) / 100;
        return std::all_of(&at(from + slack), &at(to - slack) + 1, [=](const Piece& piece) {
            const double turn = std::fabs(piece.angle - angle);
            return std::min(turn, KyBase::k2PI - turn) < kCorner;
        });
    }
    void clear() {
        pieces_.clear();
        items.clear();
        isDash = false;
    }

    std::vector<Item> items;
    bool isDash = false;

private:
    std::vector<Piece> pieces_;
};

// Gathers the dashes that a line type makes of segments and paths, and the texts and shapes of a complex one.
class Dashes {
public:
    Dashes(const GraphUnitOpt& builder, const Pattern* pattern) : builder_(builder) {
        KY_ASSERT(pattern && !pattern->empty());
        if (pattern)
            for (const double length : *pattern) addElement(length);
    }
    Dashes(const GraphUnitOpt& builder, const ComplexLineType* lineType) : builder_(builder), lineType_(lineType) {
        KY_ASSERT(lineType && !lineType->empty());
        if (lineType)
            for (const auto& element : *lineType) addElement(element.length);
    }

    // Adds a segment at whose left end the line type begins anew. What is left of it after `most` elements is solid. A
    // segment that is too short to show the line type is left out, with the answer false, or with keepShort drawn
    // solid.
    bool addSegment(const KtGePoint2d& from, const KtGePoint2d& to, int most, bool keepShort) {
        CutSegment segment(from, to);
        if (lengths_.empty() || segment.isOutside) return false;
        segment.startLeft();
        const double size = std::max(segment.to.x - segment.from.x, std::fabs(segment.to.y - segment.from.y));
        const bool isLong = size >= GraphUnitOpt::c_dMinLineTypeSpace;
        const unsigned count = isGettingOn() ? static_cast<unsigned>(most) : 0;
        if (isLong && lineType_)
            layItemsAfresh({segment.from, segment.to}, (segment.to - segment.from).angle(), count);
        else if (isLong)
            layAfresh({segment.from, segment.to}, count);
        else if (keepShort)
            pieces_.add(segment.from, segment.to);
        return isLong || keepShort;
    }

    // Adds a path along which the line type runs on from chord to chord.
    template <class Path>
    Dashes& addPath(const Path& path, bool hasDotsAtEnds = false) {
        int element = 0;
        double used = 0;
        const LineTypeWalk::Pattern pattern = patternInL();
        const std::size_t most = isGettingOn() && !pattern.isSolid() ? LineTypeWalk::kMost + 1 : 0;
        std::optional<KtGePoint2d> last, lineEnd;
        bool isPoint = true;
        path([&](const KtGePoint2d& p) {
            const auto from = std::exchange(last, p);
            const CutSegment chord(from.value_or(p), p);
            if (!from || chord.isOutside) return;
            if (!lineEnd && hasDotsAtEnds) pieces_.add(chord.from, chord.from);
            lineEnd = chord.to;
            if (chord.from.isEqualTo(chord.to)) return;
            isPoint = false;
            const LineTypeWalk walk(chord.from, chord.to);
            const double angle = lineType_ ? (chord.to - chord.from).angle() : 0;
            const double end = walk.elements(pattern, element, used, most, [&](const Element& e) {
                element = e.index;
                used = std::min(walk.length() - e.begin, pattern.lengthOf(element));
                const double begin = std::max(e.begin, 0.0);
                if (lineType_ && e.begin >= 0) beginElement(element);
                if (pattern.isDrawn(element)) pieces_.add(walk.at(begin), walk.at(e.end));
                if (lineType_ && (gap_.isDash || !pattern.isDrawn(element)))
                    gap_.add(walk.at(begin), walk.at(e.end), std::min(e.end, walk.length()) - begin, angle);
            });
            if (!(end < walk.length())) return;
            // The line type did not reach the end of this chord: the rest is solid, and the next chord begins the line
            // type anew.
            if (lineType_) endLine(element, used);
            pieces_.add(walk.at(end), chord.to);
            element = 0;
            used = 0;
        });
        if (lineType_) endLine(element, used);
        if (lineEnd && (hasDotsAtEnds || isPoint)) pieces_.add(*lineEnd, *lineEnd);
        return *this;
    }

    bool runsOnInDots() const { return patternInL().dotsApart() > 0; }
    DashedLine* record() {
        Chain<Run> runs = pieces_.take();
        return newRecord(DashedLine{nullptr, runs.first(), strokes_.first()}, runs, strokes_);
    }
    DashedLine* recordOrNull() { return pieces_.isEmpty() && strokes_.isEmpty() ? nullptr : record(); }

private:
    using Element = LineTypeWalk::Element;

    void addElement(double length) {
        lengths_.push_back(builder_.GetViewData()->DlongToLlongDouble(length));
        patternLength_ += std::fabs(lengths_.back());
    }
    bool isGettingOn() const { return patternLength_ >= 1; }  // a shorter pattern would repeat almost on the spot
    LineTypeWalk::Pattern patternInL() const { return {lengths_, lineType_}; }
    void addItem(int i, const KtGePoint2d& at, double angle) {
        const KtGePoint2d anchor = toDocument(*builder_.GetViewData(), at);
        strokes_.append(builder_.CreateComplexDashedLineText((*lineType_)[i], anchor, angle));
    }

    // A line of dots: no dash is as long as a tenth of the pattern.
    bool isDotted() const {
        const double longest = std::ranges::max(lengths_);
        return longest >= 0 && longest < patternLength_ / 10;
    }
    // The gaps at the ends of a line are drawn, so that it can be seen to reach there; a dotted one has a dot at its
    // end instead.
    bool isDrawnGap(const Element& e, bool isLast) const {
        return lengths_[e.index] < 0 && (isLast || e.index == 0) && !isDotted();
    }
    void layAfresh(const LineTypeWalk& walk, unsigned most) {
        const LineTypeWalk::Pattern pattern = patternInL();
        const double end = walk.elements(pattern, 0, 0, most, [&](const Element& e) {
            const bool isLast = walk.isLast(e);
            if (isDrawnGap(e, isLast) || pattern.isDrawn(e.index))
                pieces_.add(walk.at(e.begin), walk.at(e.end));
            else if (isLast)
                pieces_.add(walk.at(e.end), walk.at(e.end));
        });
        if (end < walk.length()) pieces_.add(walk.at(end), walk.at(walk.length()));
    }
    void layItemsAfresh(const LineTypeWalk& walk, double angle, unsigned most) {
        // A text needs all of its gap but a tenth. The segment's ends are whole numbers, and a line that ends with its
        // gap mustn't get a dot there by rounding.
        constexpr double kRoom = 0.9, kSlack = 2;
        walk.layItems(
            patternInL(), most, kRoom, kSlack, [&](double from, double to) { pieces_.add(walk.at(from), walk.at(to)); },
            [&](int i, double at) { addItem(i, walk.at(at), angle); });
    }

    // A gap ends where a dash begins. A text or shape that has none lies over the next dash, but texts and shapes in
    // one place stay together.
    void beginElement(int i) {
        const LineTypeWalk::Pattern pattern = patternInL();
        const bool isDrawn = pattern.isDrawn(i);
        const bool isGapEnd = gap_.isDash || (isDrawn && gap_.length() > 0);
        const bool isWithLast = isGapEnd && !gap_.items.empty() && gap_.items.back().begin == gap_.length();
        if (isGapEnd && !isWithLast) closeGap(gap_.length(), false);
        if (pattern.hasItem(i)) gap_.items.push_back({i, gap_.length(), gap_.length() + pattern.lengthOf(i)});
        if (isWithLast) closeGap(gap_.length(), false);
        gap_.isDash = isDrawn && pattern.lengthOf(i) > 0 && !gap_.items.empty();
    }

    // The line ends when so much of an element is used. In a gap there may have been texts to come.
    void endLine(int element, double used) {
        if (!isGettingOn()) return;  // all is solid; there may be no elements at all
        const LineTypeWalk::Pattern pattern = patternInL();
        double end = gap_.length() + pattern.lengthOf(element) - used;
        for (int i = pattern.after(element); i != element && !pattern.isDrawn(i); i = pattern.after(i)) {
            const double begin = std::exchange(end, end + pattern.lengthOf(i));
            if (pattern.hasItem(i)) gap_.items.push_back({i, begin, end});
        }
        closeGap(end, true);
    }

    // Each text or shape has its part of the gap. Where it has no room there, the line runs on instead. One that stands
    // right at the end of the gap is drawn there, unless the line ends, too.
    void closeGap(double gapEnd, bool isLineEnd) {
        const std::span<const Gap::Item> items = gap_.length() > 0 ? gap_.items : std::span<const Gap::Item>();
        double from = 0;
        for (std::size_t i = 0; i < items.size();) {
            std::size_t next = i + 1;
            while (next < items.size() && items[next].begin == items[i].begin) ++next;  // on top of each other
            const double to = next < items.size() ? (items[next - 1].end + items[next].begin) / 2 : gapEnd;
            if ((isLineEnd && to >= gap_.length()) || !gap_.isStraight(from, to)) {
                patternInL().runOn(from, std::min(to, gap_.length()), [this](double a, double b) {
                    if (gap_.isDash || !(a < gap_.length())) return;  // the dot at its end comes next
                    for (const Gap::Piece* piece = &gap_.at(a); piece <= &gap_.at(b); ++piece)
                        pieces_.add(piece->at(a), piece->at(b));
                });
            } else {
                for (const Gap::Item& item : items.subspan(i, next - i))
                    addItem(item.element, gap_.at(item.begin).at(item.begin), gap_.at((from + to) / 2).angle);
            }
            i = next;
            from = to;
        }
        gap_.clear();
    }

    const GraphUnitOpt& builder_;
    const ComplexLineType* lineType_ = nullptr;  // null for a simple one
    Pattern lengths_;                            // in L
    double patternLength_ = 0;
    Pieces pieces_;
    Chain<Run> strokes_;
    Gap gap_;  // that a path is in
};

template <class LineType>
DashedLine* segmentRecord(const GraphUnitOpt& builder, const KtGePoint2d& from, const KtGePoint2d& to,
                          const LineType* lineType, int most, bool keepShort, Run** lastRun) {
    Dashes dashes(builder, lineType);
    if (!dashes.addSegment(from, to, most, keepShort)) return nullptr;
    DashedLine* const record = dashes.record();
    for (Run* run = record && lastRun ? record->dashes : nullptr; run; run = run->next) *lastRun = run;
    return record;
}

template <class LineType>
DashedLine* polylineRecord(const GraphUnitOpt& builder, const PolylinePath& path, const LineType* lineType, int most) {
    Dashes dashes(builder, lineType);
    std::optional<KtGePoint2d> last;
    path([&](const KtGePoint2d& p) {
        if (last) dashes.addSegment(*last, p, most, true);
        last = p;
    });
    return dashes.recordOrNull();
}
}  // namespace

bool GraphUnitOpt::TestCurrentIsDrawDashedLine() const {
    KY_ASSERT(displayParam_);
    return displayParam_ && lineTypeSpace(*view_, *displayParam_) > c_dMinLineTypeSpace;
}

DashedLine* GraphUnitOpt::CreateDashedLine(double x1, double y1, double x2, double y2, const Pattern* pattern,
                                           bool keepShort, Run** lastRun) const {
    return segmentRecord(*this, {x1, y1}, {x2, y2}, pattern, maxDashes_, keepShort, lastRun);
}

DashedLine* GraphUnitOpt::CreateComplexDashedLine(double x1, double y1, double x2, double y2,
                                                  const ComplexLineType* lineType, bool keepShort,
                                                  Run** lastRun) const {
    return segmentRecord(*this, {x1, y1}, {x2, y2}, lineType, maxDashes_, keepShort, lastRun);
}

DashedLine* GraphUnitOpt::CreateDashedLines(const std::vector<KtGePoint2d>& points, double& minX, double& minY,
                                            double& maxX, double& maxY, const Pattern* pattern) const {
    const PolylinePath path{*view_, points};
    path.getBox(minX, minY, maxX, maxY);
    return polylineRecord(*this, path, pattern, maxDashes_);
}

DashedLine* GraphUnitOpt::CreateContinueDashedLines(const std::vector<KtGePoint2d>& points, double& minX, double& minY,
                                                    double& maxX, double& maxY, const Pattern* pattern) const {
    const PolylinePath path{*view_, points};
    path.getBox(minX, minY, maxX, maxY);
    return Dashes(*this, pattern).addPath(path).recordOrNull();
}

DashedLine* GraphUnitOpt::CreateComplexDashedLines(const std::vector<KtGePoint2d>& points, double& minX, double& minY,
                                                   double& maxX, double& maxY, const ComplexLineType* lineType,
                                                   bool restart) const {
    const PolylinePath path{*view_, points};
    path.getBox(minX, minY, maxX, maxY);
    return restart ? polylineRecord(*this, path, lineType, maxDashes_)
                   : Dashes(*this, lineType).addPath(path, true).recordOrNull();
}

DashedLine* GraphUnitOpt::CreateDashedCircle(const KtGePoint3d& centre, double radius, const Pattern* pattern) const {
    return Dashes(*this, pattern).addPath(circlePath(*this, centre.convertXYPlanar2d(), radius)).recordOrNull();
}

DashedLine* GraphUnitOpt::CreateComplexDashedCircle(const KtGePoint3d& centre, double radius,
                                                    const ComplexLineType& lineType) const {
    return Dashes(*this, &lineType).addPath(circlePath(*this, centre.convertXYPlanar2d(), radius)).recordOrNull();
}

DashedLine* GraphUnitOpt::CreateDashedEllipse(const KtGePoint2d& centre, double a, double b, double rotation,
                                              const Pattern* pattern) const {
    return Dashes(*this, pattern).addPath(ellipsePath(*this, centre, a, b, rotation)).recordOrNull();
}

DashedLine* GraphUnitOpt::CreateComplexDashedEllipse(const KtGePoint2d& centre, double a, double b, double rotation,
                                                     const ComplexLineType& lineType) const {
    return Dashes(*this, &lineType).addPath(ellipsePath(*this, centre, a, b, rotation)).recordOrNull();
}

DashedLine* GraphUnitOpt::CreateDashedArc(const KtGePoint2d& centre, double radius, double startAngle, double endAngle,
                                          const Pattern* pattern) const {
    return Dashes(*this, pattern).addPath(arcPath(*this, centre, radius, startAngle, endAngle)).recordOrNull();
}

DashedLine* GraphUnitOpt::CreateComplexDashedArc(const KtGePoint2d& centre, double radius, double startAngle,
                                                 double endAngle, const ComplexLineType& lineType) const {
    Dashes dashes(*this, &lineType);
    const auto path = arcPath(*this, centre, radius, startAngle, endAngle);
    return dashes.addPath(path, dashes.runsOnInDots()).recordOrNull();
}
