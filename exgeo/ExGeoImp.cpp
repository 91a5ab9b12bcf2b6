/*
 * Turns the kernel's coordinates into double shapes of the geometry templates, runs an operation
 * on them and copies the answer back. The only state that outlives a call is default_epsilon,
 * which a CKyExGeoTol replaces and later restores. Such objects must end in reverse order of their
 * start, or an old tolerance stays behind.
 */
#include "exgeo/ExGeoImp.h"

#include "exgeo/ExGeo.h"
#include "platform/error.h"

using namespace Kyexgeo;

CKyExGeoTol::CKyExGeoTol(double tolerance) : saved_(default_epsilon) { default_epsilon = tolerance; }
CKyExGeoTol::~CKyExGeoTol() { default_epsilon = saved_; }

bool KyT::Clip(double minX, double minY, double maxX, double maxY, double x1, double y1, double x2, double y2,
               double& outX1, double& outY1, double& outX2, double& outY2) {
    segment<double, 2> cut;
    if (!clip_segment_to_rectangle(make_segment(x1, y1, x2, y2), make_rectangle(minX, minY, maxX, maxY), cut))
        return false;
    unpack(cut[0], outX1, outY1);
    unpack(cut[1], outX2, outY2);
    return true;
}

bool KyT::RegionClip(std::vector<KtGePoint2d>& points, double x1, double y1, double x2, double y2) {
    KY_ASSERT(points.size() >= 3);
    if (points.size() < 3) return false;
    polygon<double, 2> in(0), cut(0);
    in.reserve(points.size());
    for (const KtGePoint2d& p : points) in.push_back({p.x, p.y});
    clip_polygon_to_rectangle(make_rectangle(x1, y1, x2, y2), in, cut);
    // A polygon wholly outside ends here with an empty cut, before points is cleared.
    if (cut.size() < 3) return false;
    points.clear();
    for (const auto& p : cut) points.emplace_back(p.x, p.y);
    return true;
}

bool KyT::PointOnLine(double x1, double y1, double x2, double y2, double px, double py, double tolerance) {
    // The collinearity test alone would accept points beyond the ends. From 0 to 10 with tolerance
    // 0.5, 10.4 passes and 10.6 fails.
    const auto between = [=](double v, double a, double b) {
        return v >= std::min(a, b) - tolerance && v <= std::max(a, b) + tolerance;
    };
    if (!between(px, x1, x2) || !between(py, y1, y2)) return false;
    const point2d<double> a{x1, y1}, b{x2, y2}, p{px, py};
    const bool is_one_point = squared_distance(a, b) == 0 && squared_distance(a, p) == 0;
    return is_one_point || robust_collinear(a, b, p, tolerance);
}
