#include "kykernel/draw/DevicePolygon.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "exgeo/ExGeoImp.h"
#include "platform/whole.h"

namespace kydraw {
bool cutToFrame(Outline& outline, const Frame& frame) {
    const double low = -frame.border, right = double(frame.width) + frame.border,
                 bottom = double(frame.height) + frame.border;
    const auto isInside = [=](platform::RealPoint p) {
        return p.x >= low && p.y >= low && p.x <= right && p.y <= bottom;
    };
    if (std::ranges::all_of(outline, isInside)) return false;
    std::vector<KtGePoint2d> points;
    for (const auto& [x, y] : outline) points.emplace_back(x, y);
    outline.clear();
    if (points.size() < 3 || !KyT::RegionClip(points, low, low, right, bottom)) return true;
    for (const KtGePoint2d& p : points) outline.push_back({platform::settled(p.x), platform::settled(p.y)});
    return true;
}

Outline outlineOf(std::span<const POINT> points) {
    Outline outline;
    outline.reserve(points.size());
    for (const POINT& p : points) outline.push_back({double(p.x), double(p.y)});
    return outline;
}
Outline deviceOutline(const ViewMap& map, const RealCoords& outline) {
    Points points;
    if (outline.inSpace) return outlineOf(map.down(outline, points));
    Outline out;
    out.reserve(outline.count);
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

// Replaces the outline's points by those of the loop, and tells which each one is. A fine loop has many points in the
// same pixel, of which one is kept. But at least three stay in all, since a loop with fewer isn't drawn.
static void readLoop(const ViewMap& map, const Frame& frame, const RealCoords& loop, double width, double height,
                     Points& points, Outline& outline, std::vector<unsigned>& corners) {
    corners.clear();
    if (loop.inSpace) {
        outline.clear();
        const std::span<const POINT> all = map.down(loop, points);
        outline.reserve(all.size());
        corners.reserve(all.size());
        for (unsigned i = 0; i < all.size(); ++i)
            if (i == 0 || all[i] != all[i - 1] || all.size() - i + outline.size() <= 3) {
                outline.push_back({double(all[i].x), double(all[i].y)});
                corners.push_back(i);
            }
    } else {
        outline = deviceOutline(map, loop);
    }
    const bool isLarge = std::max(map.length(std::fabs(width)), map.length(std::fabs(height))) > frame.mustClip;
    if (isLarge && cutToFrame(outline, frame)) corners.clear();
}
Outline deviceLoop(const ViewMap& map, const Frame& frame, const RealCoords& loop, double width, double height) {
    Points points;
    Outline outline;
    std::vector<unsigned> corners;
    readLoop(map, frame, loop, width, height, points, outline, corners);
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

static Outline exactLoop(const SpaceData::stuLoopData& loop) {
    Outline exact(loop.count);
    for (unsigned i = 0; i < loop.count; ++i) exact[i] = {loop.x[i], loop.y[i]};
    return exact;
}

// A hole that covers the whole area is a fault of the drawing. A round one may touch all sides.
static bool isCovered(std::span<const LoopSource> loops) {
    const SpaceData::stuLoopData& outer = *loops[0].loop;
    const auto size = [](const auto& loop) { return std::abs(platform::signedArea(exactLoop(loop))); };
    return std::ranges::any_of(loops.subspan(1), [&](const LoopSource& source) {
        const SpaceData::stuLoopData& hole = *source.loop;
        return hole.boxX1 <= outer.boxX1 && hole.boxX2 >= outer.boxX2 && hole.boxY1 <= outer.boxY1 &&
               hole.boxY2 >= outer.boxY2 && size(hole) >= size(outer);
    });
}

constexpr double kNothing = 1.5;  // logic units: where a corner lies on a slanted edge, it is rounded to whole ones

bool SolidArea::isLine() const {
    if (loops.size() > 1 || std::abs(platform::signedArea(loops[0])) > 1) return false;
    const Outline exact = exactLoop(*sources[0].loop);
    return platform::extentOf({&exact, 1}).thickness() < kNothing;
}

bool SolidArea::isHead() const {
    constexpr double kSmall = 24;       // pixels round it
    constexpr std::size_t kPoints = 5;  // a corner may come twice, and the first one again at the end
    if (sources[0].loop->count > kPoints || !isSliver() || platform::extentOf(loops).border >= kSmall) return false;
    Outline corners = exactLoop(*sources[0].loop);
    corners.erase(std::unique(corners.begin(), corners.end()), corners.end());
    if (corners.front() == corners.back()) corners.pop_back();
    if (corners.size() != 3) return false;
    // Its tip lies over the middle of its base. Halves of bars and pieces of rings, of which letters may be made, lean.
    const auto at = [&](int i) { return corners[i % 3]; };
    for (int i = 0; i < 3; ++i) {
        const platform::RealPoint base = at(i + 1) - at(i), tip = at(i + 2) - (at(i) + at(i + 1)) * 0.5;
        if (dot(tip, tip) > dot(base, base) && std::abs(dot(tip, base)) < dot(base, base) / 20) return true;
    }
    return false;
}

// How far the second edge lies from the first, in logic units, towards the area. Not a number where a loop was cut or
// where they cross.
static double distance(std::span<const LoopSource> loops, platform::AreaEdge a, platform::AreaEdge b) {
    if (loops[a.figure].corners.empty() || loops[b.figure].corners.empty()) return NAN;
    using Ends = std::array<platform::RealPoint, 2>;
    const auto ends = [&](const platform::AreaEdge& edge) -> Ends {
        const auto& [loop, corners] = loops[edge.figure];
        const unsigned to = corners[edge.corner], from = (to ? to : loop->count) - 1;
        return {{{loop->x[from], loop->y[from]}, {loop->x[to], loop->y[to]}}};
    };
    Ends line = ends(a), other = ends(b);  // measured from the longer one
    const auto size = [](const Ends& ends) { return dot(ends[1] - ends[0], ends[1] - ends[0]); };
    if (size(line) < size(other)) std::swap(line, other), std::swap(a, b);
    const auto sides = [](const Ends& line, bool isLeft, const Ends& other) {
        const platform::RealPoint way = line[1] - line[0];
        const double scale = (isLeft ? 1 : -1) / length(way);
        const double from = cross(way, other[0] - line[0]) * scale, to = cross(way, other[1] - line[0]) * scale;
        return std::pair(std::min(from, to), std::max(from, to));
    };
    const auto isCut = [](const auto& sides) { return sides.first <= -kNothing && sides.second >= kNothing; };
    auto found = sides(line, a.isLeft, other);
    // Near a corner the other one may lie on both sides of its line, but not the other way round.
    if (isCut(found)) found = sides(other, b.isLeft, line);
    if (isCut(found)) return NAN;
    return std::abs(found.second) < kNothing ? 0 : found.second;
}

// Thick ones keep to the usual rule, by which areas side by side share no pixel. A convex one has no thinner parts than
// its tips.
platform::Thin SolidArea::thin() const {
    // In pixels, on average. A plan of several rooms may have outer walls much thicker than the inner ones.
    const double thick = loops.size() > 2 ? 12 : 4;
    const double thickness = platform::extentOf(loops).thickness();
    if (thickness > thick || isCovered(sources)) return {};
    const bool isSimple = loops.size() == 1 && isConvex(loops[0]);
    if (isSimple && thickness >= 1) return {};
    if (isSimple || isLine()) return {.areKept = true};
    return {true, [this](platform::AreaEdge a, platform::AreaEdge b) { return distance(sources, a, b); }};
}

void Loops::grow() {
    if (count_ < loops_.size()) return;
    loops_.emplace_back();
    sources_.emplace_back();
}

bool Loops::add(const ViewMap& map, const Frame& frame, const SpaceData::stuLoopData& loop) {
    grow();
    sources_[count_].loop = &loop;
    readLoop(map, frame, {{loop.count, loop.x, loop.y}, loop.inSpace != 0}, double(loop.boxX2) - loop.boxX1,
             double(loop.boxY2) - loop.boxY1, points_, loops_[count_], sources_[count_].corners);
    if (loops_[count_].size() < 3) return false;
    if (!loop.inSpace)  // exact points, whose rounding must not cost the area a column
        for (auto& [x, y] : loops_[count_]) x = platform::settled(x), y = platform::settled(y);
    ++count_;
    return true;
}

bool Loops::add(const ExactMap& map, const Frame&, const SpaceData::stuLoopData& loop) {
    grow();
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
                                   const Frame& frame, bool ofUnderline) {
    return polygons(character, frame, [&](const SpaceData::stuTrueTypeLoopData& contour) {
        if (ofUnderline != isUnderline(character, &contour)) return Outline();
        Outline points(contour.count);
        for (unsigned i = 0; i < contour.count; ++i) {
            const platform::RealPoint p = map.middle(contour.x[i], contour.y[i]);
            points[i] = {platform::even(p.x), platform::even(p.y)};
        }
        return points;
    });
}
}  // namespace kydraw
