#include "exgeo/ExGeoImp.h"

#include "exgeo/ExGeo.h"
#include "platform/error.h"

using namespace Kyexgeo;

CKyExGeoTol::CKyExGeoTol(double tolerance) : saved_(default_epsilon) { default_epsilon = tolerance; }
CKyExGeoTol::~CKyExGeoTol() { default_epsilon = saved_; }

namespace {
rectangle<double> rectangleOf(double x1, double y1, double x2, double y2) {
    rectangle<double> r;
    r[0] = {x1, y1};
    r[1] = {x2, y2};
    return r;
}
}  // namespace

bool KyT::Clip(double minX, double minY, double maxX, double maxY, double x1, double y1, double x2, double y2,
               double& outX1, double& outY1, double& outX2, double& outY2) {
    segment<double, 2> s, cut;
    s[0] = {x1, y1};
    s[1] = {x2, y2};
    if (!clip_segment_to_rectangle(s, rectangleOf(minX, minY, maxX, maxY), cut)) return false;
    outX1 = cut[0].x;
    outY1 = cut[0].y;
    outX2 = cut[1].x;
    outY2 = cut[1].y;
    return true;
}

bool KyT::RegionClip(std::vector<KtGePoint2d>& points, double x1, double y1, double x2, double y2) {
    KY_ASSERT(points.size() >= 3);
    if (points.size() < 3) return false;
    polygon<double, 2> in(0), cut(0);
    in.reserve(points.size());
    for (const KtGePoint2d& p : points) in.push_back({p.x, p.y});
    clip_polygon_to_rectangle(rectangleOf(x1, y1, x2, y2), in, cut);
    if (cut.size() < 3) return false;
    points.clear();
    for (const auto& p : cut) points.emplace_back(p.x, p.y);
    return true;
}

bool KyT::PointOnLine(double x1, double y1, double x2, double y2, double px, double py, double tolerance) {
    const auto between = [=](double v, double a, double b) {
        return v >= std::min(a, b) - tolerance && v <= std::max(a, b) + tolerance;
    };
    if (!between(px, x1, x2) || !between(py, y1, y2)) return false;
    // From the corner opposite the longest side: near an end of the segment the other heights are mostly rounding.
    const point2d<double> a{x1, y1}, b{x2, y2}, p{px, py};
    const double ab = squared_distance(a, b), bp = squared_distance(b, p), pa = squared_distance(p, a);
    const double longest = std::max({ab, bp, pa});
    if (longest == 0) return true;
    const double height = ab == longest   ? distance_to_line(px, py, x1, y1, x2, y2)
                          : bp == longest ? distance_to_line(x1, y1, x2, y2, px, py)
                                          : distance_to_line(x2, y2, px, py, x1, y1);
    return is_equal(height, 0.0, tolerance);
}
