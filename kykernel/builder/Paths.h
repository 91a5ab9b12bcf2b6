// The points of polylines, circles, ellipses and arcs. A path gives them to a receiver one by one, from its start to
// its end; whoever builds a record decides what becomes of them.
#pragma once
#include <algorithm>
#include <cmath>

#include "inc/KyExtents.h"
#include "kybase/KyBase.h"
#include "kykernel/builder/Emit.h"

// A polyline of the document, whose points are handed on in L.
struct PolylinePath {
    const KyViewData& view;
    const std::vector<KtGePoint2d>& points;

    template <class To>
    void operator()(To&& to) const {
        for (const KtGePoint2d& p : points) to(toLogic(view, p));
    }
    UnitPlace box() const {
        KyExtents extents;
        for (const KtGePoint2d& p : points) extents.addPoint(p);
        return {.from = toLogic(view, extents.minPoint()), .to = toLogic(view, extents.maxPoint())};
    }
    void getBox(double& minX, double& minY, double& maxX, double& maxY) const {
        const UnitPlace place = box();
        minX = place.from.x, minY = place.from.y;
        maxX = place.to.x, maxY = place.to.y;
    }
};

// The degrees of a chord for a radius as the view shows it.
inline int chordOf(int viewRadius) { return GraphUnitOpt::c_aryDisperseCircleAngle[std::clamp(viewRadius, 0, 1000)]; }

// A chord has whole degrees, or a degree has several: point i of a curve lies at i * degrees / parts.
struct Chords {
    int degrees;
    int parts = 1;
    double length = 0;  // in L, of a curve that needs no points outside the index square

    // Hands on the points of a circle from i on, until before the end.
    template <class To>
    void alongCircle(const KtGePoint2d& centre, double radius, int i, double end, To&& to) const {
        while (i < end) {
            const KtGePoint2d p = onCircle(centre, radius, i);
            to(p);
            i = after(i, p);
        }
    }
    KtGePoint2d onCircle(const KtGePoint2d& centre, double radius, int i) const {
        const int at = i * degrees % (360 * parts);
        if (parts == 1)
            return centre + KtGeVector2d(GraphUnitOpt::c_aryCosValue[at], GraphUnitOpt::c_arySinValue[at]) * radius;
        // The tables have six decimals, which may be some pixels beside a large circle.
        const double angle = at * KyBase::kPIDiv180 / parts;
        return centre + KtGeVector2d(std::cos(angle), std::sin(angle)) * radius;
    }
    // The point after i, which lies at p. A curve isn't back in the square before it has gone as far as p lies outside.
    int after(int i, const KtGePoint2d& p) const {
        if (length == 0) return i + 1;
        const double outside = std::max({-p.x, -p.y, p.x - SpaceData::c_uiX2, p.y - SpaceData::c_uiX2});
        return i + std::clamp(platform::to_int(outside / length), 1, 360 * parts);
    }
};

// Up to a radius of 6,000 pixels no chord of a degree strays more than a quarter of a pixel.
inline Chords chordsOf(const GraphUnitOpt& builder, double radius, int viewRadius) {
    constexpr double kSmooth = 6000;
    const int degrees = chordOf(viewRadius);
    const double parts = std::ceil(std::sqrt(builder.GetViewData()->DlongToVlong(radius) / kSmooth));
    return {degrees, degrees > 1 ? 1 : std::clamp(platform::to_int(parts), 1, 100)};
}
inline Chords chordsOf(const GraphUnitOpt& builder, double radius) {
    return chordsOf(builder, radius, builder.CalcDisperseViewRadius(radius));
}

struct CirclePath {
    KtGePoint2d centre;
    double radius;
    Chords chords;
    int lastDegree = 360;  // 90: the first quarter

    template <class To>
    void operator()(To&& to) const {
        const int last = lastDegree * chords.parts / chords.degrees;
        chords.alongCircle(centre, radius, 0, last, to);
        to(chords.onCircle(centre, radius, last));
    }
};

// The further a point lies from the centre, the fewer degrees the chord after it has, unless a degree has several.
struct EllipsePath {
    KtGeMatrix2d placement;  // takes an ellipse round the origin, with its radius a along x, to its place
    double a, b;
    double viewScale;  // from its radii to view radii
    Chords chords;     // of its larger radius
    int lastDegree = 360;

    template <class To>
    void operator()(To&& to) const {
        const int last = lastDegree * chords.parts;
        for (int i = 0;;) {
            const double angle = i * KyBase::kPIDiv180 / chords.parts;
            KtGePoint2d p(a * std::cos(angle), b * std::sin(angle));
            const double radius = p.distanceTo(KtGePoint2d::kOrigin);
            to(p.transformBy(placement));
            if (i == last) return;
            i = std::min(chords.parts > 1 ? chords.after(i, p) : i + chordOf(platform::to_int(viewScale * radius)),
                         last);
        }
    }
};

// The two ends are exact, and the points between them are those that the whole circle has.
struct ArcPath {
    KtGePoint2d centre;
    double radius;
    double start, end;  // 0 to 2 pi, counter-clockwise
    Chords chords;

    template <class To>
    void operator()(To&& to) const {
        constexpr double kTiny = 1e-9;
        const double first = degrees(start), last = degrees(end) + (first > degrees(end) ? 360 : 0);
        to(exact(start));
        chords.alongCircle(centre, radius, platform::to_int(first / chords.degrees * chords.parts + kTiny) + 1,
                           (last - kTiny) / chords.degrees * chords.parts, to);
        to(exact(end));
    }

private:
    static double degrees(double angle) {
        constexpr double kRounding = 1e-9;  // a full turn written with twelve digits may miss 2 pi by that much
        const bool isInTurn = angle >= -kRounding && angle <= KyBase::k2PI + kRounding;
        KY_ASSERT(isInTurn);
        if (!isInTurn) KyT::NormalizerAng(&angle);
        return angle * KyBase::k180DivPI;
    }
    KtGePoint2d exact(double angle) const { return centre + KtGeVector2d(std::cos(angle), std::sin(angle)) * radius; }
};

// These give paths as fine as the builder's view shows them. The radii and centres of circles and ellipses are given in
// L, those of arcs in document coordinates.
inline Chords chordsInL(const GraphUnitOpt& builder, double radius) {
    Chords chords = chordsOf(builder, radius);
    if (chords.parts > 1)
        chords.length = builder.GetViewData()->DlongToLlongDouble(radius) * KyBase::kPIDiv180 / chords.parts;
    return chords;
}
inline CirclePath circlePath(const GraphUnitOpt& builder, const KtGePoint2d& centre, double radius) {
    return {centre, radius, chordsInL(builder, builder.GetViewData()->LlongToDlongDouble(radius))};
}
inline EllipsePath ellipsePath(const GraphUnitOpt& builder, const KtGePoint2d& centre, double a, double b,
                               double rotation) {
    const double larger = std::max(a, b), shown = builder.GetViewData()->LlongToDlongDouble(larger);
    const KtGeMatrix2d placement =
        KtGeMatrix2d::translation(centre - KtGePoint2d::kOrigin) * KtGeMatrix2d::rotation(rotation);
    return {placement, a, b, builder.CalcDisperseViewRadius(shown) / larger, chordsInL(builder, shown)};
}
inline ArcPath arcPath(const GraphUnitOpt& builder, const KtGePoint2d& centre, double radius, double start,
                       double end) {
    const KyViewData& view = *builder.GetViewData();
    return {toLogic(view, centre), view.DlongToLlongDouble(radius), start, end, chordsInL(builder, radius)};
}
