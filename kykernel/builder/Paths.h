// The points of polylines, circles, ellipses and arcs. A path gives them to a receiver one by one, from its start to
// its end; whoever builds a record decides what becomes of them.
#pragma once
#include <algorithm>
#include <cmath>

#include "inc/KyExtents.h"
#include "kybase/KyBase.h"
#include "kykernel/builder/Emit.h"
#include "platform/whole.h"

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

// Each chord of a curve has some whole degrees, or each degree of a large curve has some chords.
struct Chords {
    int degrees;
    int parts = 1;      // chords of a degree
    double length = 0;  // of one, in L; 0 when a large curve needs its points outside the index square, too

    // Hands on place(way) for the directions from one degree to another: the points of a large curve. None of them is
    // taken from the tables, whose six decimals may be some pixels there.
    template <class Place, class To>
    void along(double first, double last, Place place, To&& to) const {
        const int end = platform::floored(last * parts);
        const KtGeVector2d turn = wayTo(1);
        int i = platform::ceiled(first * parts);
        for (KtGeVector2d way = wayTo(i); i <= end;) {
            const KtGePoint2d p = place(way);
            to(p);
            const int steps = i < end ? std::min(stepsFrom(p), end - i) : 1;
            i += steps;
            way = steps > 1 || i == end
                      ? wayTo(i)
                      : KtGeVector2d(way.x * turn.x - way.y * turn.y, way.x * turn.y + way.y * turn.x);
        }
    }

private:
    KtGeVector2d wayTo(int i) const {
        const double angle = i % (360 * parts) * KyBase::kPIDiv180 / parts;
        return {std::cos(angle), std::sin(angle)};
    }
    // A curve isn't back in the square before it has gone as far as the point lies outside.
    int stepsFrom(const KtGePoint2d& p) const {
        if (length == 0) return 1;
        const double outside = std::max({-p.x, -p.y, p.x - SpaceData::c_uiX2, p.y - SpaceData::c_uiX2});
        return std::max(platform::to_int(outside / length), 1);
    }
};

// Up to a radius of 6,000 pixels a chord of a degree strays less than a quarter of a pixel from its curve.
inline Chords chordsOf(const GraphUnitOpt& builder, double radius, int viewRadius) {
    constexpr double kLarge = 6000;
    const int degrees = chordOf(viewRadius);
    if (degrees > 1) return {degrees};
    const double parts = std::ceil(std::sqrt(builder.GetViewData()->DlongToVlong(radius) / kLarge));
    return {degrees, std::clamp(platform::to_int(parts), 1, 100)};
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
        const auto place = [this](const KtGeVector2d& way) { return centre + way * radius; };
        if (chords.parts > 1) return chords.along(0, lastDegree, place, to);
        for (int degree = 0; degree <= lastDegree; degree += chords.degrees) to(onCircle(centre, radius, degree));
    }
};

// The further a point lies from the centre, the fewer degrees the chord after it has. That would show in a large
// ellipse, whose chords all have the fewest.
struct EllipsePath {
    KtGeMatrix2d placement;  // takes an ellipse round the origin, with its radius a along x, to its place
    double a, b;
    double viewScale;  // from its radii to view radii
    Chords chords;     // of the larger one
    int lastDegree = 360;

    template <class To>
    void operator()(To&& to) const {
        const auto place = [this](const KtGeVector2d& way) {
            return KtGePoint2d(a * way.x, b * way.y).transformBy(placement);
        };
        if (chords.degrees == 1) return chords.along(0, lastDegree, place, to);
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
    Chords chords;

    template <class To>
    void operator()(To&& to) const {
        constexpr double kTiny = 1e-9;
        const double first = degrees(start), last = degrees(end) + (first > degrees(end) ? 360 : 0);
        to(exact(start));
        const auto place = [this](const KtGeVector2d& way) { return centre + way * radius; };
        const int chord = chords.degrees;
        if (chords.parts > 1)
            chords.along(first + kTiny, last - kTiny, place, to);
        else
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
inline Chords chordsInL(const GraphUnitOpt& builder, double radius) {
    Chords chords = chordsOf(builder, radius);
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
