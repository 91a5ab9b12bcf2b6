#include "kyge/KtGeCurve2d.h"

#include <initializer_list>
#include <limits>
#include <stdexcept>

namespace {
constexpr double kTurn = 2 * M_PI;
// The bulge of a line, as rounding leaves it. The centre of an arc as flat as that is too far off to tell its ends.
constexpr double kFlat = 1e-9;

// Into [0, 2 pi).
double positive(double angle) {
    const double a = std::fmod(angle, kTurn);
    return a < 0 ? a + kTurn : a;
}

class Box {
public:
    void add(const KtGePoint2d& p) {
        min_ = {std::min(min_.x, p.x), std::min(min_.y, p.y)};
        max_ = {std::max(max_.x, p.x), std::max(max_.y, p.y)};
    }
    operator KtGeBoundBlock2d() const { return {min_, max_}; }

private:
    static constexpr double kFar = std::numeric_limits<double>::infinity();
    KtGePoint2d min_{kFar, kFar}, max_{-kFar, -kFar};
};

// The box round a curve whose parameter is an angle. It reaches furthest at its ends or at a critical angle, and these
// repeat every half turn.
template <class PointAt>
KtGeBoundBlock2d boxOverAngles(double start, double end, std::initializer_list<double> critical, PointAt at) {
    Box box;
    box.add(at(start));
    box.add(at(end));
    end = std::min(end, start + kTurn);  // after a full turn the curve repeats itself
    for (const double c : critical)
        for (double t = start + std::fmod(positive(c - start), M_PI); t < end; t += M_PI) box.add(at(t));
    return box;
}

// A chord over the angle h strays by r * (1 - cos(h / 2)) from a circle, and by no more from an ellipse inside it.
template <class PointAt>
void sampleOverAngles(double start, double end, double radius, double tolerance, KtArray<KtGePoint2d>& points,
                      KtArray<double>& parameters, PointAt at) {
    constexpr double kMostChords = 100000;
    const double cosine = 1 - tolerance / radius;
    const double step = cosine > -1 ? 2 * std::acos(std::min(cosine, 1.0)) : M_PI;
    const double chords = step > 0 ? std::ceil((end - start) / step) : kMostChords;
    const int n = static_cast<int>(std::clamp(chords, 1.0, kMostChords));
    for (int i = 0; i <= n; ++i) {
        const double t = i < n ? start + (end - start) * i / n : end;
        points.append(at(t));
        parameters.append(t);
    }
}
}  // namespace

KtGeBoundBlock2d KtGeLineSeg2d::orthoBoundBlock() const {
    Box box;
    box.add(start_);
    box.add(end_);
    return box;
}

void KtGeLineSeg2d::InnerGetSamplePoints(double, KtArray<KtGePoint2d>& points, KtArray<double>& parameters) const {
    points.append(start_);
    parameters.append(0);
    points.append(end_);
    parameters.append(1);
}

KtGeCircArc2d::KtGeCircArc2d(const KtGePoint2d& centre, double radius) : KtGeCircArc2d(centre, radius, 0, kTurn) {}

KtGeCircArc2d::KtGeCircArc2d(const KtGePoint2d& centre, double radius, double start, double end,
                             const KtGeVector2d& refVec, bool clockwise)
    : centre_(centre),
      radius_(radius),
      start_(start),
      end_(end < start ? end + kTurn : end),
      refVec_(refVec),
      clockwise_(clockwise) {}

KtGeCircArc2d::KtGeCircArc2d(const KtGePoint2d& start, const KtGePoint2d& mid, const KtGePoint2d& end)
    : KtGeCircArc2d(start, 0) {
    const KtGeVector2d m = mid - start, e = end - start;
    const double cross = m.x * e.y - m.y * e.x, mm = m.x * m.x + m.y * m.y, ee = e.x * e.x + e.y * e.y;
    if (!(std::fabs(cross) > kFlat * std::sqrt(mm * ee))) throw std::domain_error("an arc through points on one line");
    const KtGeVector2d c{(e.y * mm - m.y * ee) / (2 * cross), (m.x * ee - e.x * mm) / (2 * cross)};
    centre_ = start + c;
    radius_ = c.length();
    clockwise_ = cross < 0;
    const double turn = clockwise_ ? -1 : 1;
    start_ = positive(turn * (start - centre_).angle());
    end_ = start_ + positive(turn * (end - centre_).angle() - start_);
}

KtGeCircArc2d::KtGeCircArc2d(const KtGePoint2d& start, const KtGePoint2d& end, double bulge, bool)
    : KtGeCircArc2d(start, 0) {
    const KtGeVector2d chord = end - start;
    if (!(std::fabs(bulge) > kFlat) || !(chord.length() > 0)) throw std::domain_error("an arc without bulge or length");
    // The centre lies on the chord's bisector, to the left of the chord for a flat arc that runs counter-clockwise.
    const double off = (1 - bulge * bulge) / (4 * bulge);
    centre_ = start + chord * 0.5 + KtGeVector2d(-chord.y, chord.x) * off;
    radius_ = chord.length() * (1 + bulge * bulge) / (4 * std::fabs(bulge));
    clockwise_ = bulge < 0;
    start_ = positive((clockwise_ ? -1 : 1) * (start - centre_).angle());
    end_ = start_ + 4 * std::atan(std::fabs(bulge));
}

KtGePoint2d KtGeCircArc2d::pointAt(double angle) const {
    const double a = refVec_.angle() + (clockwise_ ? -angle : angle);
    return {centre_.x + radius_ * std::cos(a), centre_.y + radius_ * std::sin(a)};
}

KtGeCircArc2d& KtGeCircArc2d::transformBy(const KtGeMatrix2d& m) {
    const KtGePoint2d tip = (centre_ + refVec_).transformBy(m);
    centre_.transformBy(m);
    const double det = m(0, 0) * m(1, 1) - m(0, 1) * m(1, 0);
    if (tip.distanceTo(centre_) > 0) refVec_ = tip - centre_;
    radius_ *= std::sqrt(std::fabs(det));
    if (det < 0) clockwise_ = !clockwise_;
    return *this;
}

bool KtGeCircArc2d::intersectWith(const KtGeLinearEnt2d& line, int& n, KtGePoint2d& p1, KtGePoint2d& p2,
                                  const KtGeTol& tol) const {
    n = 0;
    const KtGePoint2d from = line.startPoint();
    const KtGeVector2d along = line.endPoint() - from, out = centre_ - from;
    const double length = along.length(), slack = tol.equalPoint();
    if (!(length > slack)) return false;
    const KtGeVector2d unit = along / length;
    const double foot = out.x * unit.x + out.y * unit.y;
    const double away = std::fabs(out.x * unit.y - out.y * unit.x);
    if (!(away <= radius_ + slack)) return false;
    const double half = std::sqrt(std::max(0.0, radius_ * radius_ - away * away));
    const bool touches = std::fabs(away - radius_) <= slack;
    for (const double at : {foot - half, foot + half}) {
        const double t = touches ? foot : at;
        if (t < -slack || t > length + slack || (touches && n > 0)) continue;
        const KtGePoint2d p = from + unit * std::clamp(t, 0.0, length);
        const double angle = positive((clockwise_ ? -1 : 1) * ((p - centre_).angle() - refVec_.angle()) - start_);
        const double spare = radius_ > 0 ? slack / radius_ : 0;
        if (angle > end_ - start_ + spare && angle < kTurn - spare) continue;
        (n++ == 0 ? p1 : p2) = p;
    }
    return n > 0;
}

KtGeBoundBlock2d KtGeCircArc2d::orthoBoundBlock() const {
    const double ref = clockwise_ ? refVec_.angle() : -refVec_.angle();
    return boxOverAngles(start_, end_, {ref, ref + M_PI_2}, [this](double t) { return pointAt(t); });
}

void KtGeCircArc2d::InnerGetSamplePoints(double tolerance, KtArray<KtGePoint2d>& points,
                                         KtArray<double>& parameters) const {
    sampleOverAngles(start_, end_, radius_, tolerance, points, parameters, [this](double t) { return pointAt(t); });
}

KtGeEllipArc2d::KtGeEllipArc2d(const KtGePoint2d& centre, const KtGeVector2d& majorAxis, double majorRadius,
                               double minorRadius, double start, double end)
    : centre_(centre),
      majorAxis_(majorAxis.length() > 0 ? majorAxis / majorAxis.length() : KtGeVector2d::kXAxis),
      majorRadius_(majorRadius),
      minorRadius_(minorRadius),
      start_(start),
      end_(end < start ? end + kTurn : end) {}

KtGePoint2d KtGeEllipArc2d::pointAt(double angle) const {
    const double u = majorRadius_ * std::cos(angle), v = minorRadius_ * std::sin(angle);
    return {centre_.x + u * majorAxis_.x - v * majorAxis_.y, centre_.y + u * majorAxis_.y + v * majorAxis_.x};
}

KtGeBoundBlock2d KtGeEllipArc2d::orthoBoundBlock() const {
    const double extremeX = std::atan2(-minorRadius_ * majorAxis_.y, majorRadius_ * majorAxis_.x);
    const double extremeY = std::atan2(minorRadius_ * majorAxis_.x, majorRadius_ * majorAxis_.y);
    return boxOverAngles(start_, end_, {extremeX, extremeY}, [this](double t) { return pointAt(t); });
}

void KtGeEllipArc2d::InnerGetSamplePoints(double tolerance, KtArray<KtGePoint2d>& points,
                                          KtArray<double>& parameters) const {
    sampleOverAngles(start_, end_, std::max(majorRadius_, minorRadius_), tolerance, points, parameters,
                     [this](double t) { return pointAt(t); });
}
