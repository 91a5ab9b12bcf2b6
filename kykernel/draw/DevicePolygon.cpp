#include "kykernel/draw/DevicePolygon.h"

#include <algorithm>

#include "exgeo/ExGeoImp.h"

void cutToFrame(Outline& outline, const Frame& frame) {
    const bool isPolygon = outline.size() >= 3;
    if (!isPolygon || !KyT::RegionClip(outline, -frame.border, -frame.border, frame.width, frame.height))
        outline.clear();
}
RECT deviceBox(const ViewMap& map, double x1, double y1, double x2, double y2) {
    const POINT corners[] = {map.down(x1, y1), map.down(x1, y2), map.down(x2, y1), map.down(x2, y2)};
    const auto [left, right] = std::ranges::minmax(corners, {}, &POINT::x);
    const auto [top, bottom] = std::ranges::minmax(corners, {}, &POINT::y);
    return {left.x, top.y, right.x, bottom.y};
}

Points deviceBand(const ViewMap& map, const Frame& frame, const RECT& box, const Coords& band) {
    Points points;
    const auto all = map.down(band, points);
    if (frame.holds(box)) return points;
    Outline outline;
    for (const POINT& p : all) outline.emplace_back(p.x, p.y);
    cutToFrame(outline, frame);
    return truncated(outline);
}

Outline deviceLoop(const ViewMap& map, const Frame& frame, const RealCoords& loop, double width, double height) {
    Outline outline;
    outline.reserve(loop.count);
    for (unsigned i = 0; i < loop.count; ++i) {
        if (!loop.inSpace) {
            outline.push_back(map.exact(loop.x[i], loop.y[i]));
            continue;
        }
        const POINT p = map.down(std::trunc(loop.x[i]), std::trunc(loop.y[i]));
        outline.emplace_back(p.x, p.y);
    }
    if (std::max(map.length(std::fabs(width)), map.length(std::fabs(height))) > frame.mustClip)
        cutToFrame(outline, frame);
    return outline;
}

Points truncated(const Outline& outline) {
    Points points;
    for (const KtGePoint2d& p : outline) points.push_back({platform::to_int(p.x), platform::to_int(p.y)});
    return points;
}
