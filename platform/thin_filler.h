// Finds the pixels inside figures with dropout control (`Thin`), for areas and surface.cpp: what is thinner than a
// pixel may hold no pixel's corner, and has the pixel in which it lies all the same.
//
// The filler goes over the figures twice. Row by row it finds what holds corners, and thin parts that cross a row
// between two of them. A second time, with rows and columns exchanged, it finds the thin parts that cross a column so.
#pragma once
#include <cmath>

#include "platform/filler.h"

namespace platform {
// An edge that knows where it comes from: thin parts may have both sides in one column.
class ThinEdge : public RealEdge {
public:
    ThinEdge(RealPoint a, RealPoint b, const RECT& box) : RealEdge(a, b, box), lowX_(a.y < b.y ? b.x : a.x) {}

    // The order at one place counts: it must not follow from where the box begins.
    bool isBefore(const ThinEdge& other) const {
        if (column != other.column) return column < other.column;
        if (figure != other.figure) return figure < other.figure;
        if (slope_ != other.slope_) return slope_ < other.slope_;
        return top_.y != other.top_.y ? top_.y < other.top_.y : corner < other.corner;
    }
    bool isUpright() const { return slope_ == 0; }
    bool hasColumn(double x) const { return std::min(top_.x, lowX_) <= x && x <= std::max(top_.x, lowX_); }
    // isFirst: the area follows it in the row.
    AreaEdge ofArea(bool isFirst) const { return {figure, corner, isFirst == (direction > 0)}; }
    // Do both begin at one corner, and part there? Where two corners were rounded to one place, a thin part goes on.
    bool forksFrom(const ThinEdge& other) const { return topCorner == other.topCorner && slope_ != other.slope_; }
    // Do they part so fast that the tip between them hardly reaches into the row? Else round letters would have nibs.
    // Only edges that share a corner make a tip: the level side of a beam and the upright part that it meets share
    // none.
    bool isFlatTip(const ThinEdge& other) const {
        return (topCorner == other.topCorner || lowCorner == other.lowCorner) && std::abs(slope_ - other.slope_) > 8;
    }

    int corner = 0;                    // of its figure: where it ends
    int topCorner = 0, lowCorner = 0;  // counted through all figures

private:
    double lowX_;
};

// The same with rows and columns exchanged. A corner on an edge belongs to what lies on its right. Where the edge leads
// down to the right, that lies above it: so it is taken a little lower.
class TurnedEdge : public ThinEdge {
public:
    TurnedEdge(RealPoint a, RealPoint b, const RECT& box) : ThinEdge({a.y, a.x}, {b.y, b.x}, box) {
        if ((a.y < b.y) == (a.x < b.x) && a.y != b.y) further_ = 0x1p-16;
        column += further_;
    }
    void enter(int y) {
        ThinEdge::enter(y);
        column += further_;
    }
    AreaEdge ofArea(bool isFirst) const { return ThinEdge::ofArea(!isFirst); }  // columns and rows are exchanged

private:
    double further_ = 0;
};

// Many middles lie halfway between two pixels, but for their last digit: they always go the same way.
inline int pixelAt(double middle) { return floored(middle + 0.51); }

template <class Edge>
class ThinFiller : private Filler<Edge> {
public:
    // What holds no corner takes the pixel that is nearest to its middle, but none behind the last.
    ThinFiller(const RECT& box, Fill fill, int last, const Thin& thin)
        : Filler<Edge>(box, fill), last_(last), thin_(thin) {}

    void add(const Figure& figure) {
        const int size = static_cast<int>(figure.size());
        const auto before = [&](int i) { return (i ? i : size) - 1; };
        Filler<Edge>::add(std::span(figure), [&](Edge& edge, int end) {
            int start = before(end);
            while (figure[before(start)] == figure[start]) start = before(start);  // equal points are one corner
            edge.corner = end;
            edge.topCorner = points_ + start, edge.lowCorner = points_ + end;
            if (edge.direction < 0) std::swap(edge.topCorner, edge.lowCorner);
        });
        points_ += size;
    }
    // Calls paint with rectangles: rows that are the same come as one.
    template <class Paint>
    void paint(const Paint& paint) {
        this->eachBand([&](int y, int end) {
            const bool isSteady = std::ranges::all_of(this->active(), &Edge::isUpright);
            for (const int rows = isSteady ? end - y : 1; y < end; y += rows) block(y, y + rows, paint);
        });
    }

private:
    // Rows that are all the same. The thin parts of a fine comb share pixels, which are painted once.
    template <class Paint>
    void block(int y, int end, const Paint& paint) {
        Span all{};
        const auto paintAll = [&] {
            if (all.left < all.right) paint(RECT{all.left, y, all.right, end});
        };
        parts(y, [&](Span part) {
            const bool meet = all.left < all.right && part.left <= all.right && all.left <= part.right;
            if (!meet) paintAll(), all = part;
            all = {std::min(all.left, part.left), std::max(all.right, part.right)};
        });
        paintAll();
    }
    // Did the first pass, by rows, paint it already? Of a letter's stroke that is a single pixel high it may have left
    // out that one, as a flat tip.
    bool isFound(Span part) const {
        return std::is_same_v<Edge, TurnedEdge> && part.right > part.left + (this->fill_ == Fill::winding ? 1 : 0);
    }
    static Span between(double from, double to) { return {ceiled(from), ceiled(to)}; }
    template <class Paint>
    void parts(int y, const Paint& paint) {
        const auto emit = [&](Span part, double middle) {
            if (part.left >= part.right) part.left = std::min(pixelAt(middle), last_), part.right = part.left + 1;
            part = {std::max<int>(part.left, this->box_.left), std::min<int>(part.right, this->box_.right)};
            if (part.left < part.right) paint(part);
        };
        this->sort([](const Edge& a, const Edge& b) { return a.isBefore(b); });
        if (thin_.distance && isCrowded()) return crowd(y, emit);
        // Edges that nearly meet may have changed places when their corners were rounded. What is near to what isn't an
        // order, so the result would depend on where the box begins if the edges weren't in order before.
        if (thin_.distance)
            this->sort([this](const Edge& a, const Edge& b) { return a.column - b.column <= 1 && distance(a, b) > 0; });
        this->row(y, [&](const Edge& from, double column, const Edge& to) {
            const Span part = between(column, to.column);
            if (!isFound(part) && !isNothing(from, column, to)) emit(part, (column + to.column) / 2);
        });
    }
    // Does no pixel show a single part, as in a grating of thousands of bars? To ask for all distances would take
    // seconds.
    bool isCrowded() const {
        constexpr std::size_t kMany = 1000;
        const auto edges = this->active();
        return edges.size() > kMany && edges.size() > 4 * (edges.back()->column - edges.front()->column);
    }
    // What is narrower than a pixel is painted, bars and gaps alike: so a fine grating is solid.
    template <class Emit>
    void crowd(int y, const Emit& emit) {
        const auto edges = this->active();
        bool isInside = false;  // the first figure; its holes may reach beyond it
        for (std::size_t i = 1; i < edges.size(); ++i) {
            const Edge &from = *edges[i - 1], &to = *edges[i];
            isInside ^= from.figure == 0;
            const bool isNear = isInside || from.figure == 0 || to.figure == 0;
            if (isNear && to.column - from.column < 1) emit({}, (from.column + to.column) / 2);
        }
        this->row(y, [&](const Edge&, double from, const Edge& to) {
            const Span part = between(from, to.column);
            if (part.left < part.right && !isFound(part)) emit(part, 0);
        });
    }
    // A corner that only touches the row is no part of it, nor is the edge that two holes share.
    bool isNothing(const Edge& from, double column, const Edge& to) const {
        constexpr double kSmall = 2;  // pixels
        const bool isSmall = to.column - column <= kSmall;
        if (isSmall && ((column == to.column && from.forksFrom(to)) || from.isFlatTip(to))) return true;
        // Where nearly level edges touch, their rounded corners may leave many columns between them.
        const double middle = (column + to.column) / 2;
        return thin_.distance && (isSmall || (from.hasColumn(middle) && to.hasColumn(middle))) &&
               distance(from, to) <= 0;
    }
    double distance(const Edge& from, const Edge& to) const {
        return thin_.distance(from.ofArea(true), to.ofArea(false));
    }

    const int last_;
    const Thin thin_;
    int points_ = 0;  // of all figures so far
};

template <class Edge, class Paint>
void fillThin(std::span<const Figure> figures, Fill fill, const RECT& box, int last, const Thin& thin,
              const Paint& paint) {
    ThinFiller<Edge> filler(box, fill, last, thin);
    for (const Figure& figure : figures) filler.add(figure);
    filler.paint(paint);
}
// The corners of the box round a figure.
inline std::pair<RealPoint, RealPoint> cornersOf(const Figure& figure) {
    const auto [left, right] = std::ranges::minmax(figure, {}, &RealPoint::x);
    const auto [top, low] = std::ranges::minmax(figure, {}, &RealPoint::y);
    return {{left.x, top.y}, {right.x, low.y}};
}
// A pixel may be painted twice.
template <class Paint>
void fillInside(std::span<const Figure> figures, Fill fill, const RECT& box, const Thin& thin, const Paint& paint) {
    if (!thin.areKept) return fillInside(figures, fill, box, paint);
    if (figures.empty() || figures[0].empty()) return;
    const bool isLetter = fill == Fill::winding;
    POINT last{std::numeric_limits<int>::max(), std::numeric_limits<int>::max()};
    RECT inside = box;
    if (!isLetter) {
        const auto [from, to] = cornersOf(figures[0]);
        // Like all areas, this one has no pixels in its last column and row, unless these are the only ones.
        last = {std::max(ceiled(from.x), ceiled(to.x) - 1), std::max(ceiled(from.y), ceiled(to.y) - 1)};
        // Holes may reach far beyond it.
        inside = overlap(box, {floored(from.x), floored(from.y), to_int(last.x + 1.0), to_int(last.y + 1.0)});
    }
    const auto paintAll = [&](const RECT& part) {
        for (int y = part.top; y < part.bottom; ++y) paint(y, part.left, part.right);
    };
    fillThin<ThinEdge>(figures, fill, inside, last.x, thin, paintAll);
    // Rows are columns here, and are cut like rows: no surface has more.
    const RECT turned = overlap({inside.top, inside.left, inside.bottom, inside.right}, Area::everywhere);
    fillThin<TurnedEdge>(figures, fill, turned, last.y, thin, [&](const RECT& part) {
        paintAll({part.top, part.left, part.bottom, part.right});
    });

    // What is smaller than two pixels, or a dot of a letter, may touch rows and columns by its corners alone.
    const double small = isLetter ? 1 : 2;
    const std::span<const Figure> outer = isLetter ? figures : figures.first(1);
    double all = 0;  // their area: the holes of letters run the other way round
    for (const Figure& figure : outer) all += signedArea(figure);
    for (const Figure& figure : outer) {
        const auto isNear = [&](RealPoint p) { return std::abs(p.x - figure[0].x) < small; };
        // Most have a point far off, which is found at once.
        if (figure.empty() || !std::ranges::all_of(figure, isNear) || signedArea(figure) * all < 0) continue;
        const auto [from, to] = cornersOf(figure);
        if (to.x - from.x >= small || to.y - from.y >= small) continue;
        const POINT middle{std::min(pixelAt((from.x + to.x) / 2), int{last.x}),
                           std::min(pixelAt((from.y + to.y) / 2), int{last.y})};
        if (contains(box, middle)) paint(middle.y, middle.x, middle.x + 1);
    }
}
}  // namespace platform
