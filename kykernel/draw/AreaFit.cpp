#include "kykernel/draw/AreaFit.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace draw {
using platform::Figure;
using platform::RealPoint;
using Axis = double RealPoint::*;

namespace {
// The nearest border between two pixels. Middles of pixels are common places: which way they go must not hang on the
// last digit.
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
        const double x = a.x - b.x, y = a.y - b.y;
        return x * x + y * y < kSeen * kSeen;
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

// One whose points all lie on a line gets the width of a pixel.
bool becomesLine(Figure& loop) {
    constexpr double kNothing = 0.05;  // pixels
    const auto farFrom = [&loop](RealPoint p) {
        return *std::ranges::max_element(loop, {}, [p](RealPoint q) { return std::hypot(q.x - p.x, q.y - p.y); });
    };
    const RealPoint from = farFrom(loop[0]), to = farFrom(from);
    const double length = std::hypot(to.x - from.x, to.y - from.y);
    const double x = (to.x - from.x) / length, y = (to.y - from.y) / length;
    const auto isBeside = [&](RealPoint p) { return std::fabs((p.x - from.x) * y - (p.y - from.y) * x) > kNothing; };
    if (std::ranges::any_of(loop, isBeside)) return false;
    const double dx = -y / 2, dy = x / 2;
    loop = {{from.x - dx, from.y - dy}, {to.x - dx, to.y - dy}, {to.x + dx, to.y + dy}, {from.x + dx, from.y + dy}};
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

// Where the points of a level band thinner than a pixel lie across it: it is a pixel wide.
class Thin {
public:
    Thin(const Figure& loop, Axis across, double slack) : range_(rangeOf(loop, across)) {
        const auto isOnBorder = [&](RealPoint p) {
            return p.*across <= range_.low + slack || p.*across >= range_.high - slack;
        };
        isBand_ = range_.size() <= 1 + slack && std::ranges::all_of(loop, isOnBorder);
    }
    bool isBand() const { return isBand_; }
    double place(double v) const { return isBand_ ? border(range_.middle() - 0.5) + (v > range_.middle()) : border(v); }

private:
    Range range_;
    bool isBand_;
};

// Moves level and upright edges to the nearest border between pixels. Where one meets a slanted edge, a short step
// joins them: a corner that moved would open a seam to the next area there.
class Sides {
public:
    Sides(const Figure& exact, double slack, const Thin& x, const Thin& y)
        : exact_(exact), slack_(slack), x_(x), y_(y) {}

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
        if (edge.isLevel && x > kLong) edge.place = y_.place((a.y + b.y) / 2);
        if (edge.isUpright && y > kLong) edge.place = x_.place((a.x + b.x) / 2);
        return edge;
    }
    void addCorner(RealPoint p, const Edge& before, const Edge& next, Figure& out) const {
        if ((before.isLevel && next.isUpright) || (before.isUpright && next.isLevel))
            return out.push_back(before.moved(next.moved(p)));
        // As in the mitre of a frame, whose other half ends there too.
        if ((before.place && next.isDiagonal) || (before.isDiagonal && next.place))
            return out.push_back(before.moved(next.moved({x_.place(p.x), y_.place(p.y)})));
        if (before.place) out.push_back(before.moved(p));
        if (!before.place || !next.place) out.push_back(p);
        if (next.place) out.push_back(next.moved(p));
    }

    const Figure& exact_;
    const double slack_;
    const Thin &x_, &y_;
};
}  // namespace

void fitArea(std::span<Figure> loops, double slack) {
    for (Figure& loop : loops) dropUnseen(loop);
    Figure& outer = loops[0];
    if (outer.empty()) return;
    if (becomesPixel(outer)) {
        for (Figure& hole : loops.subspan(1)) hole.clear();
        return;
    }
    constexpr double kNothing = 0.01;
    const double thickness = platform::extentOf(loops).thickness();
    const bool isThin = thickness < 1 - slack && !(thickness < kNothing && becomesLine(outer));
    if (loops.size() == 1) centreArrowhead(outer, slack);
    for (Figure& loop : loops) {
        if (loop.size() < 3) continue;
        const Thin x(loop, &RealPoint::x, slack), y(loop, &RealPoint::y, slack);
        const bool isOuter = &loop == &outer;
        // What is thinner than a pixel elsewhere could vanish between its borders.
        const bool canVanish = isThin || (!isOuter && platform::extentOf({&loop, 1}).thickness() < 1);
        if (canVanish && !(isOuter && (x.isBand() || y.isBand()))) continue;
        loop = Sides(loop, slack, x, y).fitted();
    }
}
}  // namespace draw
