// Circles, ellipses and arcs as units: chords that are as short as the view needs now.
#include "kykernel/builder/Paths.h"

#include "kyge/KtGeCurve2d.h"
#include "kykernel/builder/Emit.h"
#include "kykernel/builder/Runs.h"

namespace {
// Stores the first quarter of a circle or an ellipse. The path leads round the origin, so it needs its points outside
// the square, too.
template <class Path>
SpaceData::stuQuarteredDisperseCirclePropery* quarterOf(const KtGePoint2d& centre, Path path) {
    // The path is a copy, so cutting it to a quarter doesn't affect the caller's.
    path.lastDegree = 90;
    path.chords.length = 0;
    std::vector<KtGePoint2d> points;
    path([&](const KtGePoint2d& p) { points.push_back(p); });
    // Receives the number of points and the two coordinate arrays, which the record then refers
    // to. The points are relative to the centre, which is stored separately.
    struct {
        std::uint32_t count;
        std::int32_t *x, *y;
    } offsets;
    if (!pooled::setPoints(offsets, points.size(), [&](std::size_t i) { return points[i]; })) return nullptr;
    const SpaceData::stuQuarteredDisperseCirclePropery quarter{
        nullptr, platform::to_int(centre.x), platform::to_int(centre.y), offsets.count, offsets.x, offsets.y};
    auto* const record = pooled::newRecord(quarter);
    // Without a record nothing refers to the arrays, so they are released here.
    if (!record) pooled::freePoints(offsets);
    return record;
}
}  // namespace

int GraphUnitOpt::CalcDisperseViewRadius(double radius) const {
    // With this factor the chords from the table stray at most 0.4 pixels from their curve. A smoothed view shows
    // smaller deviations, so there it is 0.24.
    const double factor = view_->GetHightQualityDraw() ? 2.0 : 1.2;
    // A radius of 100 pixels with a display density of 0 gives 120 in a plain view and 200 in a
    // smoothed one. In the chord table these stand for 9 and 6 degrees.
    const double shown = view_->DlongToVlong(radius) * factor + KernelData::Instance()->GetArcDisplayDensity();
    // Keeps the result within the used part of the chord table, where 0 means 45 degrees and 1000
    // means 1 degree.
    return std::clamp(platform::to_int(shown), 0, 1000);
}

// ---- Records --------------------------------------------------------------------------------------------------------

SpaceData::stuDisperseCirclePropery* GraphUnitOpt::CreateDisperseCircle(const KtGePoint3d& centre,
                                                                        double radius) const {
    return newLines(runsAlong(circlePath(*this, centre.convertXYPlanar2d(), radius)));
}

SpaceData::stuDisperseEllipsePropery* GraphUnitOpt::CreateDisperseEllipse(const KtGePoint2d& centre, double a, double b,
                                                                          double rotation) const {
    return newLines(runsAlong(ellipsePath(*this, centre, a, b, rotation)));
}

SpaceData::stuDisperseArcPropery* GraphUnitOpt::CreateDisperseArc(const KtGePoint2d& centre, double radius,
                                                                  double startAngle, double endAngle) const {
    return newLines(runsAlong(arcPath(*this, centre, radius, startAngle, endAngle)));
}

SpaceData::stuQuarteredDisperseCirclePropery* GraphUnitOpt::CreateQuarteredDisperseCircle(const KtGePoint3d& centre,
                                                                                          double radius) const {
    // The path leads round the origin, so its points are offsets; the real centre goes into the
    // record beside them.
    return quarterOf(centre.convertXYPlanar2d(), circlePath(*this, KtGePoint2d::kOrigin, radius));
}

SpaceData::stuQuarteredDisperseEllipsePropery* GraphUnitOpt::CreateQuarteredDisperseEllipse(const KtGePoint2d& centre,
                                                                                            double a, double b,
                                                                                            double rotation) const {
    // The rotation is already part of the path, so the record doesn't carry it. Ellipse asks for
    // this form only at multiples of a quarter turn.
    return quarterOf(centre, ellipsePath(*this, KtGePoint2d::kOrigin, a, b, rotation));
}

// ---- Units ----------------------------------------------------------------------------------------------------------

void GraphUnitOpt::circle(KtGePoint3d centre, double radius) {
    KY_ASSERT(radius >= 0);
    const KtGePoint2d at = toLogic(*view_, centre.convertXYPlanar2d());
    // The absolute value keeps the box below in order, from its lower to its upper corner.
    const double r = std::fabs(view_->DlongToLlongDouble(radius));
    const UnitPlace box{.from = at - KtGeVector2d(r, r), .to = at + KtGeVector2d(r, r)};
    // emit runs this function only after the index has accepted the box, so a circle that is left
    // out costs no points.
    emit(box, [&](Unit* unit, void* property) {
        const Ky::stuDisplayParam& look = *displayParam_;
        const KtGePoint3d c(at.x, at.y, 0);
        // Dashes come first, and a plain dash pattern takes precedence over a complex line type. A
        // pattern too short to be seen counts as solid. A solid circle is stored as a quarter only
        // if its whole box lies in the square; otherwise it gets the full run of chords.
        if (isDashed(*view_, look))
            attachDashes(unit, property,
                         look.dashPattern.empty() ? CreateComplexDashedCircle(c, r, look.complexLineType)
                                                  : CreateDashedCircle(c, r, &look.dashPattern));
        else if (isInSquare(box))
            SpaceData::BulidQuarteredDisperseCircle(unit, property, CreateQuarteredDisperseCircle(c, r));
        else
            SpaceData::BulidDisperseCircle(unit, property, CreateDisperseCircle(c, r));
    });
}

void GraphUnitOpt::Ellipse(KtGePoint2d centre, double a, double b, double rotation) {
    // Tested on the lengths as given, before the conversion to L changes them.
    const bool isFlat = KyT::IsZero(a) || KyT::IsZero(b);
    KY_ASSERT(!isFlat);
    if (isFlat) return;
    const KtGePoint2d c = toLogic(*view_, centre);
    // From here on a and b are lengths in L; the function passed to emit sees these values.
    a = std::fabs(view_->DlongToLlongDouble(a));
    b = std::fabs(view_->DlongToLlongDouble(b));
    // The corners of the upright box, in order round the centre, are turned together with the
    // ellipse.
    Corners corners{c + KtGeVector2d(-a, -b), c + KtGeVector2d(a, -b), c + KtGeVector2d(a, b), c + KtGeVector2d(-a, b)};
    for (KtGePoint2d& corner : corners) corner.transformBy(KtGeMatrix2d::rotation(rotation, c));
    // The upright box round the turned corners encloses the ellipse but may be larger: with a = b
    // = 1 and a turn of 45 degrees it reaches 1.41 from the centre instead of 1.
    const UnitPlace box = boxRound(corners);
    emit(box, [&](Unit* unit, void* property) {
        const Ky::stuDisplayParam& look = *displayParam_;
        // True at 0, 90, 180 and 270 degrees. Only there do the axes of the ellipse lie along x
        // and y, so that one quarter can stand for the others by reflection.
        const bool isUpright = KyT::IsZero(std::remainder(rotation, KyBase::kPI / 2));
        if (isDashed(*view_, look))
            attachDashes(unit, property,
                         look.dashPattern.empty() ? CreateComplexDashedEllipse(c, a, b, rotation, look.complexLineType)
                                                  : CreateDashedEllipse(c, a, b, rotation, &look.dashPattern));
        else if (isUpright && isInSquare(box))
            SpaceData::BulidQuarteredDisperseEllipse(unit, property, CreateQuarteredDisperseEllipse(c, a, b, rotation));
        else
            SpaceData::BulidDisperseEllipse(unit, property, CreateDisperseEllipse(c, a, b, rotation));
    });
}

void GraphUnitOpt::Arc(const KtGePoint2d& centre, double radius, double startAngle, double endAngle) {
    KY_ASSERT(radius >= 0);
    KtGePoint2d min, max;
    // The box of the arc alone, which can be much smaller than that of its circle, so an arc is
    // not kept for parts of the circle that it doesn't cover.
    KtGeCircArc2d(centre, radius, startAngle, endAngle).orthoBoundBlock().getMinMaxPoints(min, max);
    // Only the box is converted here; the functions that make the records get centre and radius as
    // they came in.
    emit({.from = toLogic(*view_, min), .to = toLogic(*view_, max)}, [&](Unit* unit, void* property) {
        const Ky::stuDisplayParam& look = *displayParam_;
        // There is no quarter form in this choice, since an arc need not be symmetrical about both
        // axes. Solid arcs get their chords directly.
        if (isDashed(*view_, look))
            attachDashes(unit, property,
                         look.dashPattern.empty()
                             ? CreateComplexDashedArc(centre, radius, startAngle, endAngle, look.complexLineType)
                             : CreateDashedArc(centre, radius, startAngle, endAngle, &look.dashPattern));
        else
            SpaceData::BulidDisperseArc(unit, property, CreateDisperseArc(centre, radius, startAngle, endAngle));
    });
}
