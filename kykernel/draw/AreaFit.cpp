#include "kykernel/draw/AreaFit.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace kydraw {
using platform::Figure;
using platform::RealPoint;
using Axis = double RealPoint::*;

namespace {
// The nearest border between two pixels. Many points lie in the middle of a pixel: they always go the same way,
// whatever rounding has made of their last digit.
double border(double v) { return std::floor(v + 0.51); }

struct Range {
    double low, high;
    double size() const { return high - low; }
    double middle() const { return (low + high) / 2; }
};
Range rangeOf(const Figure& figure, Axis axis) {
    const auto [low, high] = std::ranges::minmax(figure, {}, axis);
    return {low.*axis, high.*axis};
}

// Leaves out repeated points, and those of fine outlines that lie too close to see. The ends of long edges stay, so
// that these keep their direction.
void dropUnseen(Figure& loop) {
    const auto isNear = [](RealPoint a, RealPoint b) {
        constexpr double kSeen = 0.1;  // pixels
        return dot(a - b, a - b) < kSeen * kSeen;
    };
    std::size_t kept = 0;
    for (std::size_t i = 0; i < loop.size(); ++i) {
        const RealPoint p = loop[i];
        const bool isFine = kept > 0 && i + 1 < loop.size() && isNear(p, loop[kept - 1]) && isNear(p, loop[i + 1]);
        if (!isFine && !(kept > 0 && p == loop[kept - 1])) loop[kept++] = p;
    }
    while (kept > 1 && loop[kept - 1] == loop[0]) --kept;
    loop.resize(kept);
}

// An area no larger than a pixel is the one in which its middle lies.
bool becomesPixel(Figure& loop) {
    const Range x = rangeOf(loop, &RealPoint::x), y = rangeOf(loop, &RealPoint::y);
    if (!(x.size() <= 1 && y.size() <= 1)) return false;
    const double left = std::floor(x.middle()), low = std::floor(y.middle());
    loop = {{left, low}, {left + 1, low}, {left + 1, low + 1}, {left, low + 1}};
    return true;
}

// An area whose points all lie on one line gets the width of a pixel.
bool becomesLine(Figure& loop) {
    constexpr double kNothing = 0.05;  // pixels
    const auto farFrom = [&loop](RealPoint p) {
        return *std::ranges::max_element(loop, {}, [p](RealPoint q) { return length(q - p); });
    };
    const RealPoint from = farFrom(loop[0]), to = farFrom(from);
    const RealPoint way = to - from;
    const double size = length(way);
    const auto isBeside = [&](RealPoint p) { return std::fabs(cross(p - from, way)) > kNothing * size; };
    if (std::ranges::any_of(loop, isBeside)) return false;
    const RealPoint aside = RealPoint{-way.y, way.x} * (0.5 / size);
    loop = {from - aside, to - aside, to + aside, from + aside};
    return true;
}

// The tip of an arrowhead that points along an axis lies in the middle of a pixel, as its line does.
void centreArrowhead(Figure& loop, double slack) {
    if (loop.size() != 3) return;
    for (const auto& [along, across] : {std::pair(&RealPoint::x, &RealPoint::y), {&RealPoint::y, &RealPoint::x}})
        for (int i = 0; i < 3; ++i) {
            const RealPoint &tip = loop[i], &a = loop[(i + 1) % 3], &b = loop[(i + 2) % 3];
            const double base = std::fabs(a.*across - b.*across), height = std::fabs(tip.*along - a.*along);
            const bool isOver = std::fabs((a.*across + b.*across) / 2 - tip.*across) <= 2 * slack;
            if (std::fabs(a.*along - b.*along) > slack || !isOver || height < 1.5 * base) continue;
            const double aside = std::floor(tip.*across) + 0.5 - tip.*across;
            for (RealPoint& p : loop) p.*across += aside;
            return;
        }
}

// Half the thickness, across an axis, of an area that is thinner than a pixel; 0 for a thicker one. For a band along
// the axis it is measured exactly, for others taken from area and border.
double halfOfThin(const Figure& loop, Axis across, double thickness, double slack) {
    const Range range = rangeOf(loop, across);
    const auto isOnBorder = [&](RealPoint p) {
        return p.*across <= range.low + slack || p.*across >= range.high - slack;
    };
    if (range.size() <= 1 + slack && std::ranges::all_of(loop, isOnBorder)) return range.size() / 2;
    constexpr double kAtLeastAPixel = 0.98;  // so that rounding leaves it two pixels wide rather than none
    return thickness < 1 - slack ? thickness / 2 * kAtLeastAPixel : 0;
}

// Moves level and upright edges to the nearest border between pixels, or to both sides of one pixel where the area is
// thinner. Where one meets a slanted edge, a short step joins them: a corner that moved would open a seam to the next
// area there.
class Sides {
public:
    // isLeft: the area lies to the left of its border, in the direction in which the points follow each other.
    Sides(const Figure& exact, double thickness, bool isLeft, double slack)
        : exact_(exact),
          slack_(slack),
          halfX_(halfOfThin(exact, &RealPoint::x, thickness, slack)),
          halfY_(halfOfThin(exact, &RealPoint::y, thickness, slack)),
          isLeft_(isLeft) {}

    Figure fitted() const {
        Figure out;
        out.reserve(exact_.size() + 4);
        Edge before = edge(exact_.back(), exact_.front());
        for (std::size_t i = 0; i < exact_.size(); ++i) {
            const Edge next = edge(exact_[i], exact_[i + 1 < exact_.size() ? i + 1 : 0]);
            addCorner(exact_[i], before, next, out);
            before = next;
        }
        return out;
    }

private:
    struct Edge {
        bool isLevel, isUpright, isDiagonal;
        std::optional<double> place;  // where it is moved

        RealPoint moved(RealPoint p) const {
            if (place) (isLevel ? p.y : p.x) = *place;
            return p;
        }
    };
    Edge edge(RealPoint a, RealPoint b) const {
        constexpr double kLong = 1;  // pixels
        const double x = std::fabs(a.x - b.x), y = std::fabs(a.y - b.y);
        Edge edge{y <= slack_, x <= slack_, std::fabs(x - y) <= 2 * slack_ && x > kLong / 2, {}};
        if (edge.isLevel && x > kLong) edge.place = place((a.y + b.y) / 2, halfY_, (a.x < b.x) == isLeft_);
        if (edge.isUpright && y > kLong) edge.place = place((a.x + b.x) / 2, halfX_, (a.y > b.y) == isLeft_);
        return edge;
    }
    static double place(double v, double half, bool isLow) {
        if (half == 0) return border(v);
        return isLow ? border(v + half - 0.5) : border(v - half - 0.5) + 1;
    }
    void addCorner(RealPoint p, const Edge& before, const Edge& next, Figure& out) const {
        if ((before.isLevel && next.isUpright) || (before.isUpright && next.isLevel))
            return out.push_back(before.moved(next.moved(p)));
        // As in the mitre of a frame, whose other half ends there too.
        if ((before.place && next.isDiagonal) || (before.isDiagonal && next.place))
            return out.push_back(before.moved(next.moved({border(p.x), border(p.y)})));
        if (before.place) out.push_back(before.moved(p));
        if (!before.place || !next.place) out.push_back(p);
        if (next.place) out.push_back(next.moved(p));
    }

    const Figure& exact_;
    const double slack_, halfX_, halfY_;
    const bool isLeft_;
};

// On borders between pixels, as near as they can to where they were.
void setApart(RealPoint& a, RealPoint& b, Axis axis, double whole) {
    const double low = border((a.*axis + b.*axis - whole) / 2);
    const bool isUp = a.*axis < b.*axis;
    a.*axis = isUp ? low : low + whole;
    b.*axis = isUp ? low + whole : low;
}
}  // namespace

void evenMitres(Figure& segment, double slack) {
    if (segment.size() != 4) return;
    const auto at = [&](int corner) { return segment[corner % 4]; };
    const auto size = [&](int from, Axis axis) { return std::fabs(at(from).*axis - at(from + 1).*axis); };
    for (const auto& [along, across] : {std::pair(&RealPoint::x, &RealPoint::y), {&RealPoint::y, &RealPoint::x}})
        for (const int side : {0, 1}) {  // the ends lie between the sides
            const double width = size(side + 1, across);
            const auto isMitre = [&](int end) { return std::fabs(size(end, along) - width) <= 2 * slack; };
            if (size(side, across) > slack || size(side + 2, across) > slack) continue;
            if (!isMitre(side + 1) && !isMitre(side + 3)) continue;
            // Where the line turns left at one end and right at the other, its next piece may lie right beside this
            // one.
            if (std::fabs(size(side, along) - size(side + 2, along)) <= 2 * slack) continue;
            if (size(side + 1, along) <= slack || size(side + 3, along) <= slack) continue;
            const double whole = std::max(border(width), 1.0);
            Figure even;
            for (const int end : {side + 1, side + 3}) {
                const RealPoint from = at(end), to = at(end + 1);
                RealPoint a = from, b = to;
                setApart(a, b, across, whole);
                if (isMitre(end)) {
                    setApart(a, b, along, whole);
                    even.insert(even.end(), {a, b});
                } else {
                    even.insert(even.end(), {a, from, to, b});  // what meets it there may keep its width
                }
            }
            segment = std::move(even);
            return;
        }
}

void fitArea(std::span<Figure> loops, double slack) {
    for (Figure& loop : loops) dropUnseen(loop);
    Figure& outer = loops[0];
    if (outer.empty()) return;
    if (becomesPixel(outer)) {
        for (Figure& hole : loops.subspan(1)) hole.clear();
        return;
    }
    constexpr double kNothing = 0.01;
    double thickness = platform::extentOf(loops).thickness();
    if (thickness < kNothing && becomesLine(outer)) thickness = 1;
    if (loops.size() == 1) centreArrowhead(outer, slack);
    for (Figure& loop : loops) {
        const bool isHole = &loop != &outer;
        // A hole thinner than a pixel could close.
        if (loop.size() < 3 || (isHole && platform::extentOf({&loop, 1}).thickness() < 1)) continue;
        loop = Sides(loop, thickness, (platform::signedArea(loop) > 0) != isHole, slack).fitted();
    }
}
}  // namespace kydraw
