// Filled areas: solid fills, hatches, and the parts of wide polylines. The host computes their outlines.
#include "kykernel/builder/Emit.h"
#include "kykernel/builder/Runs.h"

using Outline = std::vector<KtGePoint2d>;

namespace {
// Cuts the outline when its box crosses the square's border. False when nothing is left.
bool cutToSquare(Outline& outline, const UnitPlace& box) {
    // An outline whose box doesn't cross the border keeps its points as they are, since RegionClip
    // then isn't called. The decision rests on the box alone, so the box must enclose the whole
    // outline, or a part that sticks out goes uncut.
    return !SpaceData::RectIsCrossSpace(box.from.x, box.from.y, box.to.x, box.to.y) || SpaceData::RegionClip(outline);
}

// Stores the centre line, which stands for the band where that would be less than a pixel wide.
template <class Band>
void setCentreLine(Band& band, const KtGePoint2d& from, const KtGePoint2d& to) {
    // The centre line is cut apart from the outline, so it can miss the square although a part of
    // the band lies in it.
    const CutSegment line(from, to);
    const auto stored = [&](double v) {
        // The cast drops the fraction, so 12.9 is stored as 12. Casting a double that doesn't fit,
        // such as a negative one, is undefined in C++, so the marker for a line outside is chosen
        // before any cast.
        return line.isOutside ? SpaceData::c_uiInvalidCoordinateValue : static_cast<unsigned>(v);
    };
    band.lineX1 = stored(line.from.x), band.lineY1 = stored(line.from.y);
    band.lineX2 = stored(line.to.x), band.lineY2 = stored(line.to.y);
}

// Makes a record with the outline's points behind its fixed part. The points are copied unchanged,
// so the outline must already be in logic coordinates, and cut if the record needs that.
template <class Record>
Record* newOutlined(const Record& record, const Outline& outline) {
    return pooled::newRecord(record, outline.size(), [&](std::size_t i) { return outline[i]; });
}

// Null when nothing of the dash lies in the square.
SpaceData::stuPlDashedLineFillProperyUnit* newDash(const KyViewData& view,
                                                   const GraphUnitOpt::stuPlDashedFillUnit& dash) {
    // This box serves the tests below and isn't stored. What the record keeps is the box that
    // RectIntersectSpace writes.
    const UnitPlace box{.from = toLogic(view, {dash.minX, dash.minY}), .to = toLogic(view, {dash.maxX, dash.maxY})};
    const Corners corners =
        toLogic(view, {{{dash.x1, dash.y1}, {dash.x2, dash.y2}, {dash.x3, dash.y3}, {dash.x4, dash.y4}}});
    SpaceData::stuPlDashedLineFillProperyUnit piece{};
    // One call gives both the answer and the piece's box, so the piece must exist before the test.
    // It comes first because it is enough to drop a dash without building its outline.
    if (!SpaceData::RectIntersectSpace(box.from.x, box.from.y, box.to.x, box.to.y, piece.boxX1, piece.boxY1,
                                       piece.boxX2, piece.boxY2))
        return nullptr;
    Outline outline(corners.begin(), corners.end());
    // A slanted dash can have a box that meets the square while the dash itself passes by a
    // corner, so there is this second way to end with null.
    if (!cutToSquare(outline, box)) return nullptr;
    setCentreLine(piece, toLogic(view, {dash.lineX1, dash.lineY1}), toLogic(view, {dash.lineX2, dash.lineY2}));
    return newOutlined(piece, outline);
}

// Null when its box lies outside the square.
SpaceData::stuLoopData* newLoop(const KyViewData& view, const GraphUnitOpt::stuLoop& loop) {
    // The loop brings its own box, which decides alone whether the loop is kept. Its points aren't
    // looked at for that.
    const KtGePoint2d min = toLogic(view, {loop.minX, loop.minY}), max = toLogic(view, {loop.maxX, loop.maxY});
    SpaceData::stuLoopData data{};
    if (!SpaceData::RectIntersectSpace(min.x, min.y, max.x, max.y, data.boxX1, data.boxY1, data.boxX2, data.boxY2))
        return nullptr;
    // Unlike the outline of a dash, a loop is stored uncut, even where it reaches beyond the
    // square. This flag tells the loops that lie wholly within from those that don't.
    data.inSpace = SpaceData::RectIswithinSpace(min.x, min.y, max.x, max.y);
    data.loopValue = static_cast<std::uint32_t>(loop.loopType);
    return pooled::newRecord(data, loop.points.length(), [&](int i) { return toLogic(view, loop.points.at(i)); });
}
}  // namespace

// The box comes from the caller and isn't worked out from the loops, so it has to enclose them
// all. The loops are converted when emit calls the lambda, not before.
void GraphUnitOpt::SolidFill(const std::vector<stuLoop>& loops, double x1, double y1, double x2, double y2,
                             bool useBackgroundColour, unsigned char alpha, bool drawOutline) {
    KY_ASSERT(!loops.empty());
    const UnitPlace box{.from = toLogic(*view_, {x1, y1}), .to = toLogic(*view_, {x2, y2}), .flags = fillOrder()};
    emit(box, [&](Unit* unit, void* property) {
        Chain<SpaceData::stuLoopData> kept;
        // newLoop gives null for a loop outside the square, and append gets that null. The loops
        // that are kept stay in the order of the input.
        for (const stuLoop& loop : loops) kept.append(newLoop(*view_, loop));
        const SpaceData::stuSolidFillPropery record{nullptr, kept.first(), useBackgroundColour, alpha, drawOutline};
        SpaceData::BulidSolidFill(unit, property, newRecord(record, kept));
    });
}

// Each hatch line is converted and cut by itself, and what is left of them all goes into one
// record as runs. No line type is applied here.
void GraphUnitOpt::PatternFill(double x1, double y1, double x2, double y2, const std::vector<Ky::stuLineSeg>& pieces) {
    const UnitPlace box{.from = toLogic(*view_, {x1, y1}), .to = toLogic(*view_, {x2, y2}), .flags = fillOrder()};
    emit(box, [&](Unit* unit, void* property) {
        Pieces kept;
        for (const Ky::stuLineSeg& piece : pieces) {
            CutSegment line(toLogic(*view_, {piece.startX, piece.startY}), toLogic(*view_, {piece.endX, piece.endY}));
            // From here on line.from is the left end, so lines given in opposite directions are
            // stored alike.
            line.startLeft();
            if (!line.isOutside) kept.add(line.from, line.to);
        }
        Chain<Run> lines = kept.take();
        // With no line in the square, or no pieces at all, the unit gets no pattern fill property.
        if (lines.isEmpty()) return;
        const SpaceData::stuPatternFillPropery record{nullptr, lines.first()};
        SpaceData::BulidPatternFill(unit, property, newRecord(record, lines));
    });
}

// Stores one straight part of a wide polyline as a cut outline, with its width and centre line.
// The min and max must enclose the outline, because cutToSquare judges by them.
void GraphUnitOpt::PlLineFill(const std::vector<KtGePoint2d>& outline, double width, KtGePoint2d centreStart,
                              KtGePoint2d centreEnd, KtGePoint2d min, KtGePoint2d max) {
    KY_ASSERT(outline.size() >= 3);
    // Fewer than three points enclose no area. The test stands here again so that the method
    // doesn't depend on the assert to stop it.
    if (outline.size() < 3) return;
    const UnitPlace box{.from = toLogic(*view_, min), .to = toLogic(*view_, max)};
    emit(box, [&](Unit* unit, void* property) {
        Outline inLogic;
        for (const KtGePoint2d& p : outline) inLogic.push_back(toLogic(*view_, p));
        // The outline is converted first, as the square is in logic coordinates. When the cut
        // leaves nothing, no record is made.
        if (!cutToSquare(inLogic, box)) return;
        SpaceData::stuPlLineFillPropery band{};
        band.width = view_->DlongToLlong(width);
        setCentreLine(band, toLogic(*view_, centreStart), toLogic(*view_, centreEnd));
        SpaceData::BulidPlLineFill(unit, property, newOutlined(band, inLogic));
    });
}

// Stores many dashes as one unit with one width, together with the strokes handed in by the
// caller. Each dash has its own box, outline and centre line, while min and max are for the whole.
void GraphUnitOpt::PlDashedLineFill(const std::vector<stuPlDashedFillUnit>& pieces, KtGePoint2d min, KtGePoint2d max,
                                    double width, SpaceData::stuShxTextProperyUnit* strokes) {
    KY_ASSERT(!pieces.empty());
    Chain<Run> items;
    // The strokes go into the chain before emit is called, so they are held here whether or not
    // the lambda runs.
    items.append(strokes);
    emit({.from = toLogic(*view_, min), .to = toLogic(*view_, max)}, [&](Unit* unit, void* property) {
        Chain<SpaceData::stuPlDashedLineFillProperyUnit> dashes;
        // A dash outside the square comes back as null, so the chain can hold fewer dashes than
        // there are pieces.
        for (const stuPlDashedFillUnit& piece : pieces) dashes.append(newDash(*view_, piece));
        const SpaceData::stuPlDashedLineFillPropery record{nullptr, view_->DlongToLlong(width), dashes.first(),
                                                           items.first()};
        SpaceData::BulidPlDashedLineFill(unit, property, newRecord(record, dashes, items));
    });
}

// Stores one curved part of a wide polyline. In contrast to PlLineFill the outline isn't cut; the
// record holds the whole box and a flag that tells whether it lies within the square. The centre
// line is a separate arc record.
void GraphUnitOpt::PlArcFill(const KtGePoint2d& centre, double radius, double startAngle, double endAngle,
                             const std::vector<KtGePoint2d>& outline, double width, const KtGePoint2d& min,
                             const KtGePoint2d& max) {
    KY_ASSERT(outline.size() >= 3);
    if (outline.size() < 3) return;
    const KtGePoint2d from = toLogic(*view_, min), to = toLogic(*view_, max);
    emit({.from = from, .to = to}, [&](Unit* unit, void* property) {
        SpaceData::stuPlArcFillPropery band{};
        band.inSpace = SpaceData::RectIswithinSpace(from.x, from.y, to.x, to.y);
        band.minX = from.x, band.minY = from.y;
        band.maxX = to.x, band.maxY = to.y;
        band.width = view_->DlongToLlong(width);
        // Each point is converted while it is written to the record, so no converted copy of the
        // outline is needed in between.
        auto* const record =
            pooled::newRecord(band, outline.size(), [&](std::size_t i) { return toLogic(*view_, outline[i]); });
        SpaceData::BulidPlArcFill(unit, property, record);
        // The record can be null, and the arc below is hung on it, so there must be a record
        // before the arc is made.
        if (!record) return;
        record->centreArc = CreateDisperseArc(centre, radius, startAngle, endAngle);
        // The arc has a property pointer of its own. It gets the one used for the unit, so that
        // centre line and band share their look.
        if (record->centreArc) record->centreArc->graphProperty = property;
    });
}

void GraphUnitOpt::PlDashedArcFill(const std::vector<stuPlDashedFillUnit>&, double) { KY_ASSERT(displayParam_); }
