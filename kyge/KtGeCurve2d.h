// Curves of the plane: segments, arcs, ellipses and splines, with their bounds and sample points.
#pragma once
#include <vector>

#include "kt-api/KtArray.h"
#include "kyge/KtGeMatrix2d.h"

class KtGeBoundBlock2d {
public:
    KtGeBoundBlock2d(const KtGePoint2d& min, const KtGePoint2d& max) : min_(min), max_(max) {}
    void getMinMaxPoints(KtGePoint2d& min, KtGePoint2d& max) const { min = min_, max = max_; }

private:
    KtGePoint2d min_, max_;
};

class KtGeCurve2d {
public:
    virtual ~KtGeCurve2d() = default;
    virtual KtGeBoundBlock2d orthoBoundBlock() const = 0;  // the tight box
    // Every chord lies within the tolerance of the curve; from start to end, both included, each with its parameter.
    virtual void InnerGetSamplePoints(double tolerance, KtArray<KtGePoint2d>& points,
                                      KtArray<double>& parameters) const = 0;
};

class KtGeLinearEnt2d : public KtGeCurve2d {
public:
    KtGePoint2d startPoint() const { return start_; }
    KtGePoint2d endPoint() const { return end_; }

protected:
    KtGeLinearEnt2d(const KtGePoint2d& start, const KtGePoint2d& end) : start_(start), end_(end) {}
    KtGePoint2d start_, end_;
};

class KtGeLineSeg2d : public KtGeLinearEnt2d {
public:
    KtGeLineSeg2d() : KtGeLinearEnt2d({}, {}) {}
    KtGeLineSeg2d(const KtGePoint2d& start, const KtGePoint2d& end) : KtGeLinearEnt2d(start, end) {}
    KtGeLineSeg2d& set(const KtGePoint2d& start, const KtGePoint2d& end) { return start_ = start, end_ = end, *this; }
    KtGeBoundBlock2d orthoBoundBlock() const override;
    void InnerGetSamplePoints(double tolerance, KtArray<KtGePoint2d>& points,
                              KtArray<double>& parameters) const override;
};

// Angles run from refVec in the arc's own direction; an end below the start gets 2 pi added.
class KtGeCircArc2d : public KtGeCurve2d {
public:
    KtGeCircArc2d(const KtGePoint2d& centre, double radius);  // the whole circle
    KtGeCircArc2d(const KtGePoint2d& centre, double radius, double start, double end,
                  const KtGeVector2d& refVec = KtGeVector2d::kXAxis, bool clockwise = false);
    // Points on one line and a bulge of up to 1e-9, which is none, throw std::domain_error.
    KtGeCircArc2d(const KtGePoint2d& start, const KtGePoint2d& mid, const KtGePoint2d& end);
    KtGeCircArc2d(const KtGePoint2d& start, const KtGePoint2d& end, double bulge, bool flag = false);

    KtGePoint2d center() const { return centre_; }
    double radius() const { return radius_; }
    double startAng() const { return start_; }
    double endAng() const { return end_; }
    KtGeVector2d refVec() const { return refVec_; }
    bool isClockWise() const { return clockwise_; }

    // A mirror turns the direction; under shear the centre and a mean radius stay.
    KtGeCircArc2d& transformBy(const KtGeMatrix2d& m);
    // True with n = 1 or 2 points on the segment, ends included, in the segment's direction; a touch counts once.
    bool intersectWith(const KtGeLinearEnt2d& line, int& n, KtGePoint2d& p1, KtGePoint2d& p2,
                       const KtGeTol& tol = KtGeContext::gTol) const;

    KtGeBoundBlock2d orthoBoundBlock() const override;
    void InnerGetSamplePoints(double tolerance, KtArray<KtGePoint2d>& points,
                              KtArray<double>& parameters) const override;

private:
    KtGePoint2d pointAt(double angle) const;

    KtGePoint2d centre_;
    double radius_;
    double start_, end_;
    KtGeVector2d refVec_;
    bool clockwise_;
};

class KtGeEllipArc2d : public KtGeCurve2d {
public:
    KtGeEllipArc2d(const KtGePoint2d& centre, const KtGeVector2d& majorAxis, double majorRadius, double minorRadius,
                   double start, double end);
    KtGePoint2d center() const { return centre_; }
    double majorRadius() const { return majorRadius_; }
    double minorRadius() const { return minorRadius_; }
    KtGeVector2d majorAxis() const { return majorAxis_; }
    double startAng() const { return start_; }
    double endAng() const { return end_; }

    KtGeBoundBlock2d orthoBoundBlock() const override;
    void InnerGetSamplePoints(double tolerance, KtArray<KtGePoint2d>& points,
                              KtArray<double>& parameters) const override;

private:
    KtGePoint2d pointAt(double angle) const;

    KtGePoint2d centre_;
    KtGeVector2d majorAxis_;
    double majorRadius_, minorRadius_;
    double start_, end_;
};

class KtGeNurbCurve2d : public KtGeCurve2d {
public:
    KtGeNurbCurve2d(int degree, const KtArray<double>& knots, const KtArray<KtGePoint2d>& points,
                    const KtArray<double>& weights);
    KtGeBoundBlock2d orthoBoundBlock() const override;
    void InnerGetSamplePoints(double tolerance, KtArray<KtGePoint2d>& points,
                              KtArray<double>& parameters) const override;

private:
    KtGePoint2d pointAt(double t) const;
    std::vector<double> pieces() const;

    int degree_;
    std::vector<double> knots_;
    std::vector<KtGePoint2d> points_;
    std::vector<double> weights_;
};
