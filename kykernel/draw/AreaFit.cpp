#include "kykernel/draw/AreaFit.h"

#include <algorithm>
#include <bitset>
#include <cmath>
#include <memory_resource>
#include <optional>
#include <set>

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
    Sides(std::span<Figure> loops, double slack) : loops_(loops), slack_(slack) {
        std::size_t points = 0;
        for (const Figure& loop : loops) points += loop.size();
        edges_.resize(points);
        next_ = edges_.data();
    }
    // Reads the next loop. isLeft: the area lies to its left, in the direction in which the points follow each other.
    void read(const Figure& loop, double thickness, bool isLeft) {
        const double halfX = halfOfThin(loop, &RealPoint::x, thickness, slack_);
        const double halfY = halfOfThin(loop, &RealPoint::y, thickness, slack_);
        eachEdge(loop, [&](RealPoint a, RealPoint b) {
            constexpr double kLong = 1;  // pixels
            const double x = std::fabs(a.x - b.x), y = std::fabs(a.y - b.y);
            Edge& edge = *next_++;
            edge.isLevel = y <= slack_;
            edge.isUpright = x <= slack_;
            edge.isDiagonal = std::fabs(x - y) <= 2 * slack_ && x > kLong / 2;
            if (edge.isLevel && x > kLong) level_.move(edge, (a.y + b.y) / 2, halfY, (a.x < b.x) == isLeft);
            if (edge.isUpright && y > kLong) upright_.move(edge, (a.x + b.x) / 2, halfX, (a.y > b.y) == isLeft);
        });
    }
    void skip(const Figure& loop) { next_ += loop.size(); }  // the next one stays as it is

    // A wall between two rooms, or the web of a beam, may be thinner than a pixel though the whole area isn't. When
    // both its sides have moved to one border, they move on to both sides of the pixel in which it lies.
    void keepThinParts() {
        if (level_.mayMeet()) keepThinParts(&RealPoint::x, &RealPoint::y, &Edge::isLevel);
        if (upright_.mayMeet()) keepThinParts(&RealPoint::y, &RealPoint::x, &Edge::isUpright);
    }
    void fit() {
        const Edge* edge = edges_.data();
        std::pmr::vector<RealPoint> fitted(&memory_);
        fitted.reserve(edges_.size() + 4);
        for (Figure& loop : loops_) {
            fitted.clear();
            for (std::size_t i = 0; i < loop.size(); ++i)
                addCorner(loop[i], edge[i ? i - 1 : loop.size() - 1], edge[i], fitted);
            edge += loop.size();
            loop.assign(fitted.begin(), fitted.end());
        }
    }

private:
    struct Edge {
        bool isLevel = false, isUpright = false, isDiagonal = false;
        bool isLow = false;                // the area lies above it, or to its right
        std::optional<double> place = {};  // where it is moved

        RealPoint moved(RealPoint p) const {
            if (place) (isLevel ? p.y : p.x) = *place;
            return p;
        }
    };
    struct Moves {  // of all level edges, or all upright ones
        double highestLow = -HUGE_VAL, lowestHigh = HUGE_VAL;

        void move(Edge& edge, double from, double half, bool isLow) {
            edge.isLow = isLow;
            edge.place = half == 0 ? border(from) : isLow ? border(from + half - 0.5) : border(from - half - 0.5) + 1;
            if (isLow)
                highestLow = std::max(highestLow, *edge.place);
            else
                lowestHigh = std::min(lowestHigh, *edge.place);
        }
        bool mayMeet() const { return highestLow >= lowestHigh; }  // never those of a convex area
    };
    template <class Use>
    static void eachEdge(const Figure& loop, Use use) {
        for (std::size_t i = 0; i < loop.size(); ++i) use(loop[i], loop[i + 1 < loop.size() ? i + 1 : 0]);
    }

    void keepThinParts(Axis along, Axis across, bool Edge::*isAlong) {
        const auto isMoved = [=](const Edge& edge) { return edge.place && edge.*isAlong; };
        // Most borders have sides of one kind only. They are told by a bit for each border, which some have in common.
        constexpr std::size_t kBits = 512;
        const auto bit = [](const Edge& edge) {
            return static_cast<std::size_t>(platform::to_int(*edge.place)) % kBits;
        };
        std::bitset<kBits> low, high;
        for (const Edge& edge : edges_)
            if (isMoved(edge)) (edge.isLow ? low : high).set(bit(edge));
        const std::bitset<kBits> both = low & high;
        if (both.none()) return;

        using Side = std::pair<double, Edge*>;  // with its exact place
        struct End {
            double border, at;
            Side side;
        };
        std::vector<End> ends;
        Edge* edge = edges_.data();
        for (const Figure& loop : loops_)
            eachEdge(loop, [&](RealPoint a, RealPoint b) {
                if (isMoved(*edge) && both[bit(*edge)])
                    for (const RealPoint& end : {a, b})
                        ends.push_back({*edge->place, end.*along, {(a.*across + b.*across) / 2, edge}});
                ++edge;
            });
        std::ranges::sort(ends, {}, [](const End& end) { return std::pair(end.border, end.at); });
        std::set<Side> here;  // the sides on one border that lie above each other
        for (std::size_t i = 0; i < ends.size(); ++i) {
            constexpr double kSeen = 0.49;  // pixels
            if (!here.erase(ends[i].side)) here.insert(ends[i].side);
            if (here.empty() || ends[i + 1].at - ends[i].at < kSeen) continue;
            const auto [bottom, lowest] = *here.begin();
            const auto [top, highest] = *here.rbegin();
            if (!lowest->isLow || highest->isLow || top - bottom <= 2 * slack_) continue;
            const double pixel = border((bottom + top) / 2 - 0.5);
            lowest->place = std::min(*lowest->place, pixel);
            highest->place = std::max(*highest->place, pixel + 1);
        }
    }
    void addCorner(RealPoint p, const Edge& before, const Edge& next, std::pmr::vector<RealPoint>& out) const {
        if ((before.isLevel && next.isUpright) || (before.isUpright && next.isLevel))
            return out.push_back(before.moved(next.moved(p)));
        // As in the mitre of a frame, whose other half ends there too.
        if ((before.place && next.isDiagonal) || (before.isDiagonal && next.place))
            return out.push_back(before.moved(next.moved({border(p.x), border(p.y)})));
        if (before.place) out.push_back(before.moved(p));
        if (!before.place || !next.place) out.push_back(p);
        if (next.place) out.push_back(next.moved(p));
    }

    const std::span<Figure> loops_;
    const double slack_;
    std::byte buffer_[4096];  // most areas need no other memory
    std::pmr::monotonic_buffer_resource memory_{buffer_, sizeof buffer_};
    std::pmr::vector<Edge> edges_{&memory_};
    Edge* next_;
    Moves level_, upright_;
};

// On borders between pixels, as near as they can to where they were.
void setApart(RealPoint& a, RealPoint& b, Axis axis, double whole) {
    const double low = border((a.*axis + b.*axis - whole) / 2);
    const bool isUp = a.*axis < b.*axis;
    a.*axis = isUp ? low : low + whole;
    b.*axis = isUp ? low + whole : low;
}
}  // namespace

std::span<const RealPoint> bentLine(std::span<const RealPoint> loop) {
    constexpr double kNothing = 0.01;  // pixels
    if (loop.front() == loop.back()) loop = loop.first(loop.size() - 1);
    const std::size_t n = loop.size();
    for (const std::size_t first : {1, 0}) {  // the way back ends on the first point, or beside it
        std::size_t i = first;
        while (i <= n / 2 && length(loop[i] - loop[n - 1 + first - i]) < kNothing) ++i;
        if (i <= n / 2) continue;
        Figure straight(loop.begin(), loop.end());
        return becomesLine(straight) ? std::span<const RealPoint>() : loop.first(i);
    }
    return {};
}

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

void fitArea(std::span<Figure> loops, double slack, bool isOpaque) {
    for (Figure& loop : loops) dropUnseen(loop);
    Figure& outer = loops[0];
    if (outer.empty()) return;
    if (becomesPixel(outer)) {
        for (Figure& hole : loops.subspan(1)) hole.clear();
        return;
    }
    constexpr double kNothing = 0.01;
    double thickness = std::max(platform::extentOf(loops).thickness(), 0.0);  // holes may be larger than the area
    if (thickness < kNothing && becomesLine(outer)) thickness = 1;
    if (loops.size() == 1) centreArrowhead(outer, slack);
    Sides sides(loops, slack);
    for (const Figure& loop : loops) {
        const bool isHole = &loop != &outer;
        // A hole thinner than a pixel could close.
        if (loop.size() < 3 || (isHole && platform::extentOf({&loop, 1}).thickness() < 1))
            sides.skip(loop);
        else
            sides.read(loop, thickness, (platform::signedArea(loop) > 0) != isHole);
    }
    if (isOpaque) sides.keepThinParts();
    sides.fit();
}
}  // namespace kydraw
