// Segments and polylines, plain and with a line type, and the wide lines.
#include "kykernel/builder/Paths.h"
#include "kykernel/builder/Runs.h"

void GraphUnitOpt::Line(const KtGePoint3d& from, const KtGePoint3d& to) {
    Line(from.convertXYPlanar2d(), to.convertXYPlanar2d());
}

// The unit's place is the segment itself, from end to end, so a plain line needs no record. Dashes
// are an addition to it.
void GraphUnitOpt::Line(const KtGePoint2d& from, const KtGePoint2d& to) {
    const KtGePoint2d a = toLogic(*view_, from), b = toLogic(*view_, to);
    emit({.from = a, .to = b, .isLine = true}, [&](Unit* unit, void* property) {
        const Ky::stuDisplayParam& look = *displayParam_;
        DashedLine* dashes = nullptr;
        // The ends are passed on in logic coordinates, as the segment functions expect; the
        // functions for polylines take document points instead. An empty dashPattern means that
        // the complex line type applies.
        if (isDashed(*view_, look))
            dashes = look.dashPattern.empty()
                         ? CreateComplexDashedLine(a.x, a.y, b.x, b.y, &look.complexLineType, false, nullptr)
                         : CreateDashedLine(a.x, a.y, b.x, b.y, &look.dashPattern, false, nullptr);
        // As keepShort is false, a segment too short to show its line type gives null and is drawn
        // as a plain line. The larger of width and height counts: one of 30 by 4 has size 30.
        if (dashes)
            SpaceData::BulidDashedLine(unit, property, dashes);
        else
            SpaceData::BulidLine(unit, property);
    });
}

// The box is written before the runs are made, so the caller gets it even when the answer is null
// because no run is left.
SpaceData::stuLinesPropery* GraphUnitOpt::CreateLines(const std::vector<KtGePoint2d>& points, double& minX,
                                                      double& minY, double& maxX, double& maxY) const {
    const PolylinePath path{*view_, points};
    path.getBox(minX, minY, maxX, maxY);
    Chain<Run> runs = runsAlong(path);
    return runs.isEmpty() ? nullptr : newLines(std::move(runs));
}

// Chooses among four ways to store a polyline: solid, complex line type, simple pattern running
// on, or simple pattern begun anew on each segment. The flag for the other kind of line type has
// no effect.
void GraphUnitOpt::Lines(const std::vector<KtGePoint2d>& points, bool restartComplexLineType, bool runSimplePatternOn) {
    // One point makes no segment, and with none there would be no box to take.
    if (points.size() < 2) return;
    const UnitPlace box = PolylinePath{*view_, points}.box();
    emit(box, [&](Unit* unit, void* property) {
        const Ky::stuDisplayParam& look = *displayParam_;
        const Pattern& pattern = look.dashPattern;
        double x1, y1, x2, y2;  // the functions below give the box once more
        if (!isDashed(*view_, look)) {
            if (auto* const lines = CreateLines(points, x1, y1, x2, y2)) SpaceData::BulidLines(unit, property, lines);
        } else if (pattern.empty()) {
            // With restart each segment begins the line type anew. Without it the line type runs
            // on round the corners, and the line gets a dot at both ends.
            attachDashes(
                unit, property,
                CreateComplexDashedLines(points, x1, y1, x2, y2, &look.complexLineType, restartComplexLineType));
        } else if (runSimplePatternOn) {
            // What is left of an element at a corner goes on after it. With a dash of 5 and a gap
            // of 3, a segment of 6 ends 1 into the gap, and the next one begins with the other 2.
            attachDashes(unit, property, CreateContinueDashedLines(points, x1, y1, x2, y2, &pattern));
        } else {
            // Here each segment begins the pattern at its left end, whichever way it runs, and one
            // too short for the pattern is solid.
            attachDashes(unit, property, CreateDashedLines(points, x1, y1, x2, y2, &pattern));
        }
    });
}

// The ends are in the unit, so the record holds just the width, converted as a double to keep its
// fraction.
void GraphUnitOpt::ThickLine(const KtGePoint2d& from, const KtGePoint2d& to, double width) {
    const UnitPlace segment{
        .from = toLogic(*view_, from), .to = toLogic(*view_, to), .isLine = true, .flags = SpaceData::kOrdinary};
    emit(segment, [&](Unit* unit, void* property) {
        const SpaceData::stuThickLinePropery record{nullptr, view_->DlongToLlongDouble(width)};
        SpaceData::BulidThickLine(unit, property, pooled::newRecord(record));
    });
}

void GraphUnitOpt::ThickLines(const std::vector<KtGePoint2d>& points, double width) {
    if (points.size() < 2) return;
    const PolylinePath path{*view_, points};
    UnitPlace diagonal = path.box();
    // The place is the box of all points, but it is marked as a line and so stands for the
    // diagonal. The real course is in the runs.
    diagonal.isLine = true;
    diagonal.flags = SpaceData::kOrdinary;
    emit(diagonal, [&](Unit* unit, void* property) {
        Chain<Run> runs = runsAlong(path);
        if (runs.isEmpty()) return;
        const SpaceData::stuThickLinesPropery record{nullptr, runs.first(), view_->DlongToLlongDouble(width)};
        SpaceData::BulidThickLines(unit, property, newRecord(record, runs));
    });
}

// Stores a wide line given by its four corners. The corners are converted once, and both the box
// and the record are made from them, so the two agree.
void GraphUnitOpt::ThicksLine(KtGePoint2d corner1, KtGePoint2d corner2, KtGePoint2d corner3, KtGePoint2d corner4) {
    const Corners corners = toLogic(*view_, Corners{corner1, corner2, corner3, corner4});
    UnitPlace diagonal = boxRound(corners);
    diagonal.isLine = true;
    diagonal.flags = SpaceData::kOrdinary;
    emit(diagonal, [&](Unit* unit, void* property) {
        SpaceData::stuThicksLinePropery record{};
        // All four corners are stored as converted, with no cut to the square.
        setCorners(record, corners);
        SpaceData::BulidThicksLine(unit, property, pooled::newRecord(record));
    });
}
