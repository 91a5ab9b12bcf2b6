#include "kykernel/draw/DevicePolygon.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "exgeo/ExGeoImp.h"
#include "platform/whole.h"

namespace kydraw {
void cutToFrame(Outline& outline, const Frame& frame) {
    const double low = -frame.border, right = double(frame.width) + frame.border,
                 bottom = double(frame.height) + frame.border;
    const auto isInside = [=](platform::RealPoint p) {
        return p.x >= low && p.y >= low && p.x <= right && p.y <= bottom;
    };
    if (std::ranges::all_of(outline, isInside)) return;
    std::vector<KtGePoint2d> points;
    for (const auto& [x, y] : outline) points.emplace_back(x, y);
    outline.clear();
    if (points.size() < 3 || !KyT::RegionClip(points, low, low, right, bottom)) return;
    for (const KtGePoint2d& p : points) outline.push_back({platform::settled(p.x), platform::settled(p.y)});
}

Outline deviceOutline(const ViewMap& map, const RealCoords& outline) {
    Outline out;
    out.reserve(outline.count);
    if (outline.inSpace) {
        Points points;
        for (const POINT& p : map.down(outline, points)) out.push_back({double(p.x), double(p.y)});
        return out;
    }
    for (unsigned i = 0; i < outline.count; ++i) {
        const double x = outline.x[i], y = outline.y[i];
        const KtGePoint2d p = outline.isPicture ? map.picture(x, y) : map.exact(x, y);
        out.push_back({p.x, p.y});
    }
    return out;
}

std::span<const POINT> devicePoints(const ViewMap& map, const RealCoords& outline, Points& list) {
    if (outline.inSpace) return map.down(outline, list);
    return list = truncated(deviceOutline(map, outline));
}

RECT deviceBox(const ViewMap& map, double x1, double y1, double x2, double y2) {
    const POINT corners[] = {map.down(x1, y1), map.down(x1, y2), map.down(x2, y1), map.down(x2, y2)};
    const auto [left, right] = std::ranges::minmax(corners, {}, &POINT::x);
    const auto [top, bottom] = std::ranges::minmax(corners, {}, &POINT::y);
    return {left.x, top.y, right.x, bottom.y};
}

// Replaces the outline's points by those of the loop. A fine loop has many points in the same pixel, of which one is
// kept. But at least three stay in all, since a loop with fewer isn't drawn.
static void readLoop(const ViewMap& map, const Frame& frame, const RealCoords& loop, double width, double height,
                     Points& points, Outline& outline) {
    if (loop.inSpace) {
        outline.clear();
        const std::span<const POINT> all = map.down(loop, points);
        outline.reserve(all.size());
        for (std::size_t i = 0; i < all.size(); ++i)
            if (i == 0 || all[i] != all[i - 1] || all.size() - i + outline.size() <= 3)
                outline.push_back({double(all[i].x), double(all[i].y)});
    } else {
        outline = deviceOutline(map, loop);
    }
    if (std::max(map.length(std::fabs(width)), map.length(std::fabs(height))) > frame.mustClip)
        cutToFrame(outline, frame);
}
Outline deviceLoop(const ViewMap& map, const Frame& frame, const RealCoords& loop, double width, double height) {
    Points points;
    Outline outline;
    readLoop(map, frame, loop, width, height, points, outline);
    return outline;
}

// Rounded down on both sides of 0, so that an area keeps its form when a pan takes it across the view's border.
Points truncated(const Outline& outline) {
    const auto below = [](double v) { return platform::to_int(std::floor(platform::settled(v))); };
    Points points;
    for (const auto& [x, y] : outline) points.push_back({below(x), below(y)});
    return points;
}

Points upward(Points down, int height) {
    for (POINT& p : down) p.y = platform::to_int(height - 1.0 - p.y);
    return down;
}

static bool isConvex(const Outline& loop) {
    double left = 0, right = 0;
    for (std::size_t i = 0, n = loop.size(); i < n; ++i) {
        const platform::RealPoint& corner = loop[i];
        const double turn = cross(corner - loop[i ? i - 1 : n - 1], loop[i + 1 < n ? i + 1 : 0] - corner);
        left = std::max(left, turn), right = std::min(right, turn);
    }
    return left == 0 || right == 0;
}

// Holes that cover the area or reach out of it by a pixel are a fault of the drawing. Rounded, they may only seem so.
static bool hasFaultyHoles(const SolidArea& area, bool seemsCovered) {
    const double onePixel = 1 / area.scale;
    std::vector<Outline> exact;
    const auto* loop = &area.border;
    for (std::size_t i = 0; i < area.loops.size(); ++i, loop = loop->next) {
        if (loop->boxX1 < area.border.boxX1 - onePixel || loop->boxX2 > area.border.boxX2 + onePixel ||
            loop->boxY1 < area.border.boxY1 - onePixel || loop->boxY2 > area.border.boxY2 + onePixel)
            return true;
        if (!seemsCovered) continue;
        Outline& outline = exact.emplace_back(loop->count);
        for (unsigned k = 0; k < loop->count; ++k) outline[k] = {loop->x[k], loop->y[k]};
    }
    return seemsCovered && platform::extentOf(exact).area <= 0;
}

// Thick ones keep to the usual rule, by which areas side by side share no pixel. A convex one has no thinner parts than
// its tips.
platform::Thin SolidArea::thin() const {
    constexpr double kThick = 3;  // pixels, on average
    const double thickness = platform::extentOf(loops).thickness();
    if (thickness > kThick) return platform::Thin::lost;
    const bool isUsual = loops.size() > 1 ? hasFaultyHoles(*this, thickness <= 0) : thickness >= 1 && isConvex(loops[0]);
    return isUsual ? platform::Thin::lost : platform::Thin::kept;
}

bool Loops::add(const ViewMap& map, const Frame& frame, const SpaceData::stuLoopData& loop) {
    if (count_ == loops_.size()) loops_.emplace_back();
    readLoop(map, frame, {{loop.count, loop.x, loop.y}, loop.inSpace != 0}, double(loop.boxX2) - loop.boxX1,
             double(loop.boxY2) - loop.boxY1, points_, loops_[count_]);
    if (loops_[count_].size() < 3) return false;
    if (!loop.inSpace)  // exact points, whose rounding must not cost the area a column
        for (auto& [x, y] : loops_[count_]) x = platform::settled(x), y = platform::settled(y);
    ++count_;
    return true;
}

bool Loops::add(const ExactMap& map, const Frame&, const SpaceData::stuLoopData& loop) {
    if (count_ == loops_.size()) loops_.emplace_back();
    map.exactUp(Coords<double>{loop.count, loop.x, loop.y}, loops_[count_]);
    const bool isDrawn = loop.count >= 3;
    count_ += isDrawn;
    return isDrawn;
}

static RealCoords pointsOf(const SpaceData::stuTrueTypePropery& character,
                           const SpaceData::stuTrueTypeLoopData& contour) {
    KY_ASSERT(contour.count >= 3);
    const bool inSpace = (character.ttFlags & SpaceData::stuTrueTypePropery::c_inSpace) != 0;
    return {{contour.count, contour.x, contour.y}, inSpace, true};
}

void Contours::read(const SpaceData::stuTrueTypePropery& character, const ViewMap& map) {
    points_.clear();
    ends_.clear();
    for (const auto* contour = character.contours; contour; contour = contour->next) {
        const std::span<const POINT> points = devicePoints(map, pointsOf(character, *contour), contour_);
        if (points.size() < 3) continue;
        points_.insert(points_.end(), points.begin(), points.end());
        ends_.push_back(points_.size());
    }
}

// Adds a curve to a polygon that has its first point already. What is much larger than the frame is halved as long as
// it may have a part there; halves beyond all measure are lines.
static void addPiece(Outline& polygon, const std::array<platform::RealPoint, 4>& curve, const Frame& frame,
                     int halvings = 64) {
    const auto [left, right] = std::ranges::minmax(curve, {}, &platform::RealPoint::x);
    const auto [top, bottom] = std::ranges::minmax(curve, {}, &platform::RealPoint::y);
    constexpr double kEdge = 10;  // smoothed letters have one, which may be longer at tips
    const bool isBeside =
        right.x < -kEdge || left.x > frame.width + kEdge || bottom.y < -kEdge || top.y > frame.height + kEdge;
    const double size = std::max(right.x - left.x, bottom.y - top.y);
    if (isBeside || halvings == 0 || !std::isfinite(size)) return polygon.push_back(curve[3]);
    if (size <= std::max(frame.mustClip, 1.0)) return platform::addCurve(polygon, curve[1], curve[2], curve[3]);
    const auto middle = [](platform::RealPoint a, platform::RealPoint b) {
        return platform::RealPoint{a.x / 2 + b.x / 2, a.y / 2 + b.y / 2};
    };
    const platform::RealPoint a = middle(curve[0], curve[1]), b = middle(curve[1], curve[2]),
                              c = middle(curve[2], curve[3]), ab = middle(a, b), bc = middle(b, c),
                              half = middle(ab, bc);
    addPiece(polygon, {curve[0], a, ab, half}, frame, halvings - 1);
    addPiece(polygon, {half, bc, c, curve[3]}, frame, halvings - 1);
}

// onDevice: gives the device points of a contour, or none when it isn't wanted.
template <class Convert>
static std::vector<Outline> polygons(const SpaceData::stuTrueTypePropery& character, const Frame& frame,
                                     const Convert& onDevice) {
    std::vector<Outline> polygons;
    for (const auto* contour = character.contours; contour; contour = contour->next) {
        const Outline points = onDevice(*contour);
        if (points.size() < 3) continue;
        Outline polygon{points[0]};
        for (std::size_t i = 1; i + 2 < points.size(); i += 3) {
            const bool isStraight = contour->types[i] != 0;
            if (isStraight)
                polygon.push_back(points[i + 2]);
            else
                addPiece(polygon, {points[i - 1], points[i], points[i + 1], points[i + 2]}, frame);
        }
        cutToFrame(polygon, frame);
        if (polygon.size() >= 3) polygons.push_back(std::move(polygon));
    }
    return polygons;
}
std::vector<Outline> cutContours(const SpaceData::stuTrueTypePropery& character, const ViewMap& map,
                                 const Frame& frame) {
    return polygons(character, frame, [&](const SpaceData::stuTrueTypeLoopData& contour) {
        return deviceOutline(map, pointsOf(character, contour));
    });
}
std::vector<Outline> exactContours(const SpaceData::stuTrueTypePropery& character, const ViewMap& map,
                                   const Frame& frame, bool isUnderline) {
    const bool isUnderlined = character.ttFlags & SpaceData::stuTrueTypePropery::c_underline;
    return polygons(character, frame, [&](const SpaceData::stuTrueTypeLoopData& contour) {
        if (isUnderline != (isUnderlined && !contour.next)) return Outline();
        Outline points(contour.count);
        for (unsigned i = 0; i < contour.count; ++i) {
            const platform::RealPoint p = map.middle(contour.x[i], contour.y[i]);
            points[i] = {platform::even(p.x), platform::even(p.y)};
        }
        return points;
    });
}
}  // namespace kydraw
