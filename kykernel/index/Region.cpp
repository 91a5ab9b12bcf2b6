/*
 * Builds regions and tests a unit's geometry against them. A turned rectangle is kept twice: as a
 * frame whose sides are parallel to the axes once toFrame has turned the points, and as the
 * upright box around it for quick refusals. isMetBy looks for one segment that touches, contains
 * for points that all lie inside, and both refuse a hidden unit.
 */
#include "kykernel/index/Region.h"

#include "exgeo/ExGeoImp.h"
#include "inc/KyExtents.h"
#include "inc/KyGeometry.h"
#include "inc/KyGeometryTools.h"
#include "kybase/KyBase.h"
#include "kykernel/index/UnitGeometry.h"

namespace {
Box boxOf(const KyExtents& e) { return {e.minPoint().x, e.minPoint().y, e.maxPoint().x, e.maxPoint().y}; }

bool edgeMeets(KtGePoint2d from, KtGePoint2d to, KtGePoint2d a, KtGePoint2d b) {
    // A segment of no length has no direction to intersect with, so it is tested as a point on the
    // edge.
    if (a.x == b.x && a.y == b.y)
        return KyT::PointOnLine(from.x, from.y, to.x, to.y, a.x, a.y, KtGeContext::gTol.equalPoint());
    KtGePoint3d at;
    return CKyGeometry::intersecLineAndLine({a.x, a.y, 0}, {b.x, b.y, 0}, {from.x, from.y, 0}, {to.x, to.y, 0},
                                            CKyGeometry::kOnBothSegments, at, CKyGeometry::kAnywhere);
}
}  // namespace

SpaceData::Region SpaceData::Region::rectangle(double x1, double y1, double x2, double y2, double angle) {
    if (KyT::IsZero(angle)) {
        const Box box = Box::of(x1, y1, x2, y2);
        return {.box = box, .frame = box};
    }
    const KtGeMatrix2d toFrame = KtGeMatrix2d::rotation(-angle);
    KyExtents extents;
    // The two corners stay opposite corners after turning, so their extents are the whole frame.
    // With (0, 0), (10, 0) and 45 degrees its sides are about 7.07 long.
    for (KtGePoint2d p : {KtGePoint2d(x1, y1), KtGePoint2d(x2, y2)}) extents.addPoint(p.transformBy(toFrame));
    return turned(boxOf(extents), toFrame);
}

SpaceData::Region SpaceData::Region::turned(const Box& frame, const KtGeMatrix2d& m) {
    KyExtents box;
    for (const double x : {frame.x1, frame.x2})
        for (const double y : {frame.y1, frame.y2})
            box.addPoint(KtGePoint2d(m(0, 0) * x + m(1, 0) * y, m(0, 1) * x + m(1, 1) * y));
    return {.box = boxOf(box), .frame = frame, .toFrame = m};
}

SpaceData::Region SpaceData::Region::inside(const std::vector<KtGePoint2d>& polygon) {
    KyExtents extents;
    for (const KtGePoint2d& p : polygon) extents.addPoint(p);
    // Only the address is kept: the polygon must outlive the region.
    return {.box = boxOf(extents), .polygon = &polygon};
}

bool SpaceData::Region::isMetBy(const stuGraphUnit& unit) const {
    const UnitGeometry geometry(unit);
    return geometry.isShown() && geometry.anySegment([&](KtGePoint2d a, KtGePoint2d b) { return meets(a, b); });
}

bool SpaceData::Region::contains(const stuGraphUnit& unit, Scope scope) const {
    if (Code outside = unit.outside) {
        // Where the unit's own box doesn't reach the border of the square, only other parts of the entity lie beyond.
        if (scope == Scope::unit) outside &= ClipCode(unit.x1 - 1.0, unit.y1 - 1.0, unit.x2 + 1.0, unit.y2 + 1.0);
        // A side that the unit passes and the region's box doesn't is enough to refuse: a unit
        // beyond the right side isn't in a region that passes only the left one.
        if (outside & ~ClipCode(box.x1, box.y1, box.x2, box.y2)) return false;
    }
    const UnitGeometry geometry(unit);
    return geometry.isShown() && geometry.everyPoint([&](KtGePoint2d p) { return holds(p); });
}

bool SpaceData::Region::holds(KtGePoint2d p) const {
    return polygon ? KyT::PointInPolyline(*polygon, p.x, p.y)
                   : PointIswithinForRotation(p.x, p.y, frame.x1, frame.y1, frame.x2, frame.y2, toFrame);
}

bool SpaceData::Region::meets(KtGePoint2d a, KtGePoint2d b) const {
    if (!polygon) {
        // In the frame's coordinates the sides are upright, so plain clipping will do. The clipped
        // ends are not used.
        const KtGePoint2d p = inFrame(a), q = inFrame(b);
        double x1, y1, x2, y2;
        return KyT::Clip(frame.x1, frame.y1, frame.x2, frame.y2, p.x, p.y, q.x, q.y, x1, y1, x2, y2);
    }
    // Most segments lie elsewhere, as their boxes tell. What touches counts within a tolerance, far below 1.
    const Box near{std::min(a.x, b.x) - 1, std::min(a.y, b.y) - 1, std::max(a.x, b.x) + 1, std::max(a.y, b.y) + 1};
    if (!box.overlaps(near)) return false;
    // This also finds a segment that lies wholly inside and meets no edge.
    if (holds(a) || holds(b)) return true;
    for (std::size_t i = 0; i < polygon->size(); ++i) {
        // The remainder closes the polygon: of four points, the last edge runs from 3 to 0.
        const KtGePoint2d from = (*polygon)[i], to = (*polygon)[(i + 1) % polygon->size()];
        if (near.overlaps(Box::of(from.x, from.y, to.x, to.y)) && edgeMeets(from, to, a, b)) return true;
    }
    return false;
}
