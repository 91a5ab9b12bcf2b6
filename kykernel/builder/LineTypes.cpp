// Lines and curves with a line type: dashes, and the texts and shapes between them.
#include "inc/LineTypeWalk.h"
#include "kykernel/builder/Paths.h"
#include "kykernel/builder/Runs.h"

using DashedLine = SpaceData::stuDashedLinePropery;
using Pattern = std::vector<double>;
using ComplexLineType = std::vector<Ky::stuComplexLineTypeUnit>;

namespace {
// Chords that follow each other as one long line.
class ChordLine {
public:
    struct Chord {
        double begin;  // its distance from the line's start
        LineTypeWalk walk;
        double angle;
    };

    void add(const KtGePoint2d& from, const KtGePoint2d& to) {
        chords_.push_back({length_, {from, to}, (to - from).angle()});
        length_ += chords_.back().walk.length();
    }
    std::size_t count() const { return chords_.size(); }
    double length() const { return length_; }
    const Chord& at(double distance) const {
        return *std::prev(std::ranges::upper_bound(chords_, distance, {}, &Chord::begin));
    }
    // Does the line turn by 60 degrees or more between the two distances?
    bool hasCorner(double from, double to) const {
        constexpr double kCorner = KyBase::kPI / 3;
        const Chord &first = at(from), &last = at(to);
        return std::any_of(&first, &last + 1, [&](const Chord& chord) {
            return std::fabs(std::remainder(chord.angle - first.angle, KyBase::k2PI)) >= kCorner;
        });
    }

private:
    std::vector<Chord> chords_;
    double length_ = 0;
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
        if (isLong)
            layAfresh({segment.from, segment.to}, (segment.to - segment.from).angle(), static_cast<unsigned>(most));
        else if (keepShort)
            pieces_.add(segment.from, segment.to);
        return isLong || keepShort;
    }

    // Adds a path along which the line type runs on from chord to chord.
    template <class Path>
    Dashes& addPath(const Path& path, bool hasDotsAtVertices = false) {
        int element = 0;
        double used = 0;
        const LineTypeWalk::Pattern pattern = patternInL();
        const std::size_t most = isGettingOn() && !pattern.isSolid() ? LineTypeWalk::kMost + 1 : 0;
        ChordLine line;
        std::optional<KtGePoint2d> last;
        path([&](const KtGePoint2d& p) {
            const auto from = std::exchange(last, p);
            const CutSegment chord(from.value_or(p), p);
            if (!from || chord.isOutside) return;
            if (chord.from.isEqualTo(chord.to)) return pieces_.add(chord.from, chord.to);
            if (hasDotsAtVertices) {
                pieces_.add(chord.from, chord.from);
                pieces_.add(chord.to, chord.to);
            }
            const LineTypeWalk walk(chord.from, chord.to);
            const double end = walk.elements(pattern, element, used, most, [&](const Element& e) {
                if (pattern.isDrawn(e.index)) pieces_.add(walk.at(std::max(e.begin, 0.0)), walk.at(e.end));
                element = e.index;
                used = std::min(walk.length() - e.begin, pattern.lengthOf(element));
            });
            if (lineType_) line.add(chord.from, walk.at(end));
            if (!(end < walk.length())) return;
            // The line type did not reach the end of this chord: the rest is solid, and the next chord begins the line
            // type anew.
            pieces_.add(walk.at(end), chord.to);
            element = 0;
            used = 0;
            if (lineType_) addItems(std::exchange(line, {}));
        });
        if (lineType_) addItems(line);
        return *this;
    }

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
    // end instead. A complex line type draws only the gap that it begins with.
    bool isDrawnGap(const Element& e, bool isLast) const {
        if (!(lengths_[e.index] < 0)) return false;
        return lineType_ ? !isLast && e.index == 0 && e.begin == 0 : (isLast || e.index == 0) && !isDotted();
    }
    void layAfresh(const LineTypeWalk& walk, double angle, unsigned most) {
        if (!isGettingOn()) most = 0;
        const LineTypeWalk::Pattern pattern = patternInL();
        const double end = walk.elements(pattern, 0, 0, most, [&](const Element& e) {
            const bool isLast = walk.isLast(e), hasItem = pattern.hasItem(e.index);
            if (isDrawnGap(e, isLast) || (pattern.isDrawn(e.index) && !(isLast && hasItem)))
                pieces_.add(walk.at(e.begin), walk.at(e.end));
            else if (isLast && !lineType_)
                pieces_.add(walk.at(e.end), walk.at(e.end));
            if (!hasItem) return;
            // A text or shape is drawn only when the element after it lies on the segment, too, apart from a tenth of
            // its length.
            const double next = pattern.lengthOf(pattern.after(e.index));
            if (e.end + 0.9 * next < walk.length()) addItem(e.index, walk.at(e.begin), angle);
        });
        if (end < walk.length()) pieces_.add(walk.at(end), walk.at(walk.length()));
    }

    // Adds the texts and shapes of a path. The chords of a curve are shorter than these, so each of them needs a
    // stretch without a corner rather than a single chord that is long enough.
    void addItems(const ChordLine& line) {
        if (!isGettingOn()) return;
        const LineTypeWalk whole({0, 0}, {line.length(), 0});
        const LineTypeWalk::Pattern pattern = patternInL();
        whole.elements(pattern, 0, 0, LineTypeWalk::kMost * line.count(), [&](const Element& e) {
            if (!pattern.hasItem(e.index)) return;
            const double next = e.index + 1 < pattern.count() ? pattern.lengthOf(e.index + 1) : 0;
            const double end = std::max(e.end, e.begin + next);
            if (!(end < line.length()) || line.hasCorner(e.begin, end)) return;
            const ChordLine::Chord& chord = line.at(e.begin);
            addItem(e.index, chord.walk.at(e.begin - chord.begin), line.at((e.begin + end) / 2).angle);
        });
    }

    const GraphUnitOpt& builder_;
    const ComplexLineType* lineType_ = nullptr;  // null for a simple one
    Pattern lengths_;                            // in L
    double patternLength_ = 0;
    Pieces pieces_;
    Chain<Run> strokes_;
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
    return Dashes(*this, &lineType).addPath(arcPath(*this, centre, radius, startAngle, endAngle)).recordOrNull();
}
