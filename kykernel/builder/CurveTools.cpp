// Curves as point lists, for hosts that build or measure with them.
#include <stdexcept>

#include "kyge/KtGeCurve2d.h"
#include "kykernel/builder/Paths.h"

using Points = KtArray<KtGePoint2d>;

namespace {
// The returned function refers to the caller's list, which must outlive it.
auto addTo(Points& points) {
    return [&](const KtGePoint2d& p) { points.append(p); };
}

// How far a chord strays from a circle.
double strayOf(double radius, const Chords& chords) {
    // The gap at the middle of a chord. degrees / parts is the angle of one chord, and half of it
    // enters the cosine: with radius 100 and 10 degrees in one part, 100 * (1 - cos 5) is about
    // 0.38.
    return radius * (1 - std::cos(chords.degrees * KyBase::kPIDiv180 / chords.parts / 2));
}

// For a curve without size: a single point, which is also its whole box.
bool addPoint(const KtGePoint2d& p, Points& points, KtGePoint2d& min, KtGePoint2d& max) {
    min = max = p;
    points.append(p);
    return true;
}

// chordsFor(size) tells the chords of a curve of that size. True when a stray end point was dropped.
template <class ChordsFor>
bool sample(const KtGeNurbCurve2d& curve, Points& points, KtGePoint2d& min, KtGePoint2d& max, ChordsFor chordsFor) {
    // The box comes first, as its longer side picks the chords and thereby the tolerance. The
    // curve is treated like a circle with that side as its radius.
    curve.orthoBoundBlock().getMinMaxPoints(min, max);
    const double size = std::max(max.x - min.x, max.y - min.y);
    // A list of its own, so that the trimming can't touch points the caller has already gathered.
    Points samples;
    KtArray<double> parameters;
    curve.InnerGetSamplePoints(strayOf(size, chordsFor(size)), samples, parameters);
    bool isTrimmed = false;
    if (samples.length() >= 5) {
        // The end is handled before the start, with an index counted from the still untrimmed
        // list.
        isTrimmed = KyT::ProcNurbCurveDispersePoint(samples.length() - 4, samples, parameters);
        // With |= the start is handled whether or not the end was trimmed.
        isTrimmed |= KyT::ProcNurbCurveDispersePoint(0, samples, parameters);
    }
    for (const KtGePoint2d& p : samples) points.append(p);
    return isTrimmed;
}
}  // namespace

double GraphUnitOpt::ToolCalcDisperseApproxEps(double radius) const { return strayOf(radius, chordsOf(*this, radius)); }

bool GraphUnitOpt::ToolDisperseCircle(KtGePoint2d centre, double radius, Points& points, KtGePoint2d& min,
                                      KtGePoint2d& max, int viewRadius) const {
    min = centre - KtGeVector2d(radius, radius);
    max = centre + KtGeVector2d(radius, radius);
    // -1 asks for the view radius that belongs to the radius; another value changes the fineness
    // but not the size of the circle.
    if (viewRadius == -1) viewRadius = CalcDisperseViewRadius(radius);
    CirclePath{centre, radius, chordsOf(*this, radius, viewRadius)}(addTo(points));
    return true;
}

bool GraphUnitOpt::ToolDisperseArc(const KtGeCircArc2d& arc, Points& points, KtGePoint2d& min, KtGePoint2d& max,
                                   double scale) const {
    const double radius = arc.radius();
    if (KyT::IsZero(radius)) return addPoint(arc.center(), points, min, max);
    // Begins as a full turn, which the branch for partial arcs narrows. The scale affects just the
    // choice of chords.
    ArcPath path{arc.center(), radius, 0, KyBase::k2PI, chordsOf(*this, radius * scale)};
    // A full circle keeps the angles 0 to 2 pi, whatever its own start angle is, and its box
    // follows from the radius.
    if (KyT::IsEqual(arc.endAng() - arc.startAng(), KyBase::k2PI, 1e-6)) {
        min = path.centre - KtGeVector2d(radius, radius);
        max = path.centre + KtGeVector2d(radius, radius);
    } else {
        arc.orthoBoundBlock().getMinMaxPoints(min, max);
        const double reference = arc.refVec().angle();
        // The angles of a clockwise arc count down from the reference vector, so start and end
        // change places to keep the path ascending. With the reference at 90 degrees and an arc
        // from 0 to 30, the path runs from 60 to 90.
        path.start = arc.isClockWise() ? reference - arc.endAng() : reference + arc.startAng();
        path.end = arc.isClockWise() ? reference - arc.startAng() : reference + arc.endAng();
        KyT::NormalizerAng(&path.start, &path.end);
    }
    if (!arc.isClockWise()) return path(addTo(points)), true;
    // The path yields a clockwise arc from its end to its start. Its points are collected and
    // appended in reverse, which leaves earlier points in the list where they are.
    std::vector<KtGePoint2d> backward;
    path([&](const KtGePoint2d& p) { backward.push_back(p); });
    std::for_each(backward.rbegin(), backward.rend(), addTo(points));
    return true;
}

bool GraphUnitOpt::ToolDisperseArc(const KtGePoint2d& start, const KtGePoint2d& end, double bulge, Points& points,
                                   KtGePoint2d& min, KtGePoint2d& max) const {
    try {
        return ToolDisperseArc(KtGeCircArc2d(start, end, bulge, false), points, min, max, 1.0);
    } catch (const std::domain_error&) {  // a bulge of 0, or no length: a straight segment
        // The function takes four corners, so both ends are passed twice.
        KyT::GetOrthoBound(start, end, start, end, min, max);
        points.append(start);
        points.append(end);
        return true;
    }
}

bool GraphUnitOpt::ToolDisperseEllipArc(const KtGeEllipArc2d& arc, Points& points, KtGePoint2d& min, KtGePoint2d& max,
                                        double radius) const {
    // The radius sets only the fineness. Without a positive one the longer half axis decides.
    if (radius <= 0) radius = std::max(arc.minorRadius(), arc.majorRadius());
    if (KyT::IsZero(radius)) return addPoint(arc.center(), points, min, max);
    arc.orthoBoundBlock().getMinMaxPoints(min, max);
    KtArray<double> parameters;
    arc.InnerGetSamplePoints(ToolCalcDisperseApproxEps(radius), points, parameters);
    return true;
}

bool GraphUnitOpt::ToolDisperseNurbCurve(const KtGeNurbCurve2d& curve, Points& points, KtGePoint2d& min,
                                         KtGePoint2d& max) const {
    // Whether an end point was trimmed is not reported here; the static variant passes it on.
    sample(curve, points, min, max, [this](double size) { return chordsOf(*this, size); });
    return true;
}

bool GraphUnitOpt::ToolDisperseNurbCurveStatic(const KtGeNurbCurve2d& curve, Points& points, KtGePoint2d& min,
                                               KtGePoint2d& max, bool& trimmed) {
    constexpr Chords kChords{5};  // without a view: smooth enough for most sizes
    trimmed = sample(curve, points, min, max, [&](double) { return kChords; });
    return true;
}

bool GraphUnitOpt::ToolLineClip(double& x1, double& y1, double& x2, double& y2) const {
    // The clipping is done in L, so both ends are converted first. A part that is left goes back
    // to document coordinates.
    const KtGePoint2d from = toLogic(*view_, {x1, y1}), to = toLogic(*view_, {x2, y2});
    KtGePoint2d a, b;
    SpaceData::Code code1, code2;
    const bool isLeft =
        SpaceData::LineClipDoubleNoModifyParam(from.x, from.y, to.x, to.y, a.x, a.y, b.x, b.y, code1, code2);
    x1 = isLeft ? view_->LxToDxDouble(a.x) : from.x;
    y1 = isLeft ? view_->LyToDyDouble(a.y) : from.y;
    x2 = isLeft ? view_->LxToDxDouble(b.x) : to.x;
    y2 = isLeft ? view_->LyToDyDouble(b.y) : to.y;
    return isLeft;
}
