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

inline KtGePoint2d onCircle(const KtGePoint2d& centre, double radius, int degrees) {
    const int i = degrees % 360;
    return centre + KtGeVector2d(GraphUnitOpt::c_aryCosValue[i], GraphUnitOpt::c_arySinValue[i]) * radius;
}

struct CirclePath {
    KtGePoint2d centre;
    double radius;
    int chord;
    int lastDegree = 360;  // 90: the first quarter

    template <class To>
    void operator()(To&& to) const {
        for (int degree = 0; degree <= lastDegree; degree += chord) to(onCircle(centre, radius, degree));
    }
};

// The further a point lies from the centre, the fewer degrees the chord after it has.
struct EllipsePath {
    KtGeMatrix2d placement;  // takes an ellipse round the origin, with its radius a along x, to its place
    double a, b;
    double viewScale;  // from its radii to view radii
    int lastDegree = 360;

    template <class To>
    void operator()(To&& to) const {
        for (int degree = 0;;) {
            const double angle = degree * KyBase::kPIDiv180;
            KtGePoint2d p(a * std::cos(angle), b * std::sin(angle));
            const double radius = p.distanceTo(KtGePoint2d::kOrigin);
            to(p.transformBy(placement));
            if (degree == lastDegree) return;
            degree = std::min(degree + chordOf(platform::to_int(viewScale * radius)), lastDegree);
        }
    }
};

// The two ends are exact, and the points between them are those that the whole circle has.
struct ArcPath {
    KtGePoint2d centre;
    double radius;
    double start, end;  // 0 to 2 pi, counter-clockwise
    int chord;

    template <class To>
    void operator()(To&& to) const {
        constexpr double kTiny = 1e-9;
        const double first = degrees(start), last = degrees(end) + (first > degrees(end) ? 360 : 0);
        to(exact(start));
        for (int at = (platform::to_int(first / chord + kTiny) + 1) * chord; at < last - kTiny; at += chord)
            to(onCircle(centre, radius, at));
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
inline CirclePath circlePath(const GraphUnitOpt& builder, const KtGePoint2d& centre, double radius,
                             int lastDegree = 360) {
    const double shown = builder.GetViewData()->LlongToDlongDouble(radius);
    return {centre, radius, chordOf(builder.CalcDisperseViewRadius(shown)), lastDegree};
}
inline EllipsePath ellipsePath(const GraphUnitOpt& builder, const KtGePoint2d& centre, double a, double b,
                               double rotation, int lastDegree = 360) {
    const double larger = std::max(a, b), shown = builder.GetViewData()->LlongToDlongDouble(larger);
    const KtGeMatrix2d placement =
        KtGeMatrix2d::translation(centre - KtGePoint2d::kOrigin) * KtGeMatrix2d::rotation(rotation);
    return {placement, a, b, builder.CalcDisperseViewRadius(shown) / larger, lastDegree};
}
inline ArcPath arcPath(const GraphUnitOpt& builder, const KtGePoint2d& centre, double radius, double start,
                       double end) {
    const KyViewData& view = *builder.GetViewData();
    return {toLogic(view, centre), view.DlongToLlongDouble(radius), start, end,
            chordOf(builder.CalcDisperseViewRadius(radius))};
}
