// Finds the pixels inside polygons and figures by scanlines, row by row, for areas and surface.cpp.
//
// An outline becomes its edges, sorted by the row in which they begin; level ones fall away. From row to row the filler
// keeps those that the row meets, in the order of their columns. From left to right each edge leads into the area or
// out of it, by the rule of the fill, and the columns between go to the painter. An edge steps to the next row by an
// addition. Where only two edges are left, as in most of a simple shape, nothing is sorted or counted.
//
// A pixel belongs to the area that holds its upper left corner, and to the one on its right or below when the corner
// lies on an edge: areas that share an edge neither overlap nor leave a gap.
//
// Thin parts of an area may hold no corner. With dropout control (`Thin`) they are found all the same, where they
// cross a row between two corners, and by a second pass where they cross a column so.
#pragma once
#include <algorithm>
#include <cmath>
#include <memory_resource>

#include "platform/area.h"
#include "platform/whole.h"

namespace platform {
// An edge between whole points: `column` is the first one of a row that lies on the edge or right of it.
class WholeEdge {
public:
    WholeEdge(POINT a, POINT b, const RECT& box) : direction(a.y < b.y ? 1 : -1) {
        const POINT &top = a.y < b.y ? a : b, &low = a.y < b.y ? b : a;
        first = std::max(top.y, box.top);
        end = std::min(low.y, box.bottom);
        if (first >= end) return;
        const std::int64_t dx = std::int64_t{low.x} - top.x, rows = std::int64_t{first} - top.y;
        height_ = std::int64_t{low.y} - top.y;
        step_ = floorDiv(dx, height_);
        part_ = dx - step_ * height_;
        rest_ = height_ - 1;
        column = top.x + step_ * rows;
        if (rows > 0) {
            const Wide sum = Wide{rows} * part_ + rest_;
            column += static_cast<std::int64_t>(sum / height_);
            rest_ = static_cast<std::int64_t>(sum % height_);
        }
    }
    WholeEdge(RealPoint a, RealPoint b, const RECT& box) : WholeEdge(whole(a), whole(b), box) {}
    void enter(int) {
        column += step_;
        if ((rest_ += part_) >= height_) rest_ -= height_, ++column;
    }

    bool isBefore(const WholeEdge& other) const { return column < other.column; }

    int first, end;  // rows inside the box
    int direction;
    int figure = 0;
    std::int64_t column;

private:
    static POINT whole(RealPoint p) { return {static_cast<int>(p.x), static_cast<int>(p.y)}; }

    std::int64_t height_, step_, part_;
    std::int64_t rest_;  // how far past the column the edge is, in parts of its height
};

// The same between fractional points. Here the column is exact, since thin parts may have both sides in one.
class RealEdge {
public:
    RealEdge(RealPoint a, RealPoint b, const RECT& box) : direction(a.y < b.y ? 1 : -1), top_(a.y < b.y ? a : b) {
        first = std::max(ceiled(top_.y), int{box.top});
        end = std::min(ceiled(std::max(a.y, b.y)), int{box.bottom});
        if (first >= end) return;
        slope_ = (b.x - a.x) / (b.y - a.y);
        lowX_ = a.y < b.y ? b.x : a.x;
        enter(first);
    }
    void enter(int y) {
        constexpr double kFar = 1 << 30;
        const double x = top_.x + (y - top_.y) * slope_;
        column = even(std::min(std::max(-kFar, x), kFar));
    }
    // Where thin parts are looked for, the order at one place counts: it must not follow from where the box begins.
    bool isBefore(const RealEdge& other) const {
        if (column != other.column) return column < other.column;
        if (figure != other.figure) return figure < other.figure;
        if (slope_ != other.slope_) return slope_ < other.slope_;
        return top_.y != other.top_.y ? top_.y < other.top_.y : corner < other.corner;
    }
    bool isUpright() const { return slope_ == 0; }
    bool hasColumn(double x) const { return std::min(top_.x, lowX_) <= x && x <= std::max(top_.x, lowX_); }
    // isFirst: the area follows it in the row.
    AreaEdge ofArea(bool isFirst) const { return {figure, corner, isFirst == (direction > 0)}; }
    // Do both begin at one corner of a figure, and part there?
    bool forksFrom(const RealEdge& other) const {
        return figure == other.figure && top_ == other.top_ && slope_ != other.slope_;
    }
    // Do they part so fast that the tip between them hardly reaches into the row? Else round letters would have nibs.
    bool isFlatTip(const RealEdge& other) const { return std::abs(slope_ - other.slope_) > 8; }

    int first, end;
    int direction;
    int figure = 0, corner = 0;
    double column = 0;

private:
    RealPoint top_;
    double lowX_ = 0;
    double slope_ = 0;  // columns to the next row
};

// The same with rows and columns exchanged. A corner on a slanted edge belongs to what lies on its right: so the edge
// is taken a little further to the right.
class TurnedEdge : public RealEdge {
public:
    TurnedEdge(RealPoint a, RealPoint b, const RECT& box) : RealEdge({a.y, a.x}, {b.y, b.x}, box) {
        if ((a.y < b.y) == (a.x < b.x) && a.y != b.y) further_ = 0x1p-16;
        column += further_;
    }
    void enter(int y) {
        RealEdge::enter(y);
        column += further_;
    }
    AreaEdge ofArea(bool isFirst) const { return RealEdge::ofArea(!isFirst); }  // columns and rows are exchanged

private:
    double further_ = 0;
};

// Many middles lie halfway between two pixels, but for their last digit: they always go the same way.
inline int pixelAt(double middle) { return floored(middle + 0.51); }

// Which parts of a row are painted: those that hold a pixel's corner, those that hold none, or all.
enum class Parts { wide, narrow, all };

// Finds the area inside the edges, row by row.
template <class Edge, Parts parts = Parts::wide>
class Filler {
public:
    // What holds no corner takes the pixel that is nearest to its middle, but none behind the last.
    Filler(const RECT& box, Fill fill, int last = 0, const Thin& thin = {})
        : box_(box), fill_(fill), last_(last), thin_(thin) {}

    template <class Point>
    void add(std::span<const Point> figure) {
        const int number = figures_++;
        if (figure.empty()) return;
        if (edges_.empty()) edges_.reserve(figure.size());
        Point last = figure.back();
        for (const Point& p : figure) {
            Edge edge(last, p, box_);
            if (fill_ == Fill::holes) edge.figure = number;
            if constexpr (parts != Parts::wide) edge.corner = static_cast<int>(&p - figure.data());
            if (edge.first < edge.end) edges_.push_back(edge);
            last = p;
        }
    }

    template <class Paint>
    void paint(const Paint& paint) {
        std::sort(edges_.begin(), edges_.end(),
                  [](const Edge& a, const Edge& b) { return a.first != b.first ? a.first < b.first : a.isBefore(b); });
        active_.reserve(edges_.size());
        if (fill_ == Fill::holes) isIn_.resize(figures_);
        auto next = edges_.begin();
        while (next != edges_.end() || !active_.empty()) {
            int y = active_.empty() ? next->first : y_;
            for (; next != edges_.end() && next->first == y; ++next) active_.push_back(&*next);
            int end = next != edges_.end() ? next->first : box_.bottom;
            for (const Edge* e : active_) end = std::min(end, e->end);
            if (isSteady())
                row(y, [&](int, int left, int right) {
                    for (int same = y; same < end; ++same) paint(same, left, right);
                });
            else if (parts == Parts::wide && active_.size() == 2 && active_[0]->figure == 0)
                between(y, end, paint);
            else
                for (; y < end; ++y) row(y, paint);
            y_ = end;
            std::erase_if(active_, [end](const Edge* e) { return e->end == end; });
        }
    }

private:
    // Are all rows up to the next corner the same?
    bool isSteady() const {
        if constexpr (parts == Parts::wide)
            return false;
        else
            return std::ranges::all_of(active_, [](const Edge* edge) { return edge->isUpright(); });
    }
    // Two edges enclose what lies between them, unless it is a hole.
    template <class Paint>
    void between(int y, int end, const Paint& paint) {
        Edge &a = *active_[0], &b = *active_[1];
        while (y < end) {
            const bool isSwapped = b.column < a.column;
            emit(y, isSwapped ? b : a, std::min(a.column, b.column), isSwapped ? a : b, paint);
            ++y;
            if (y < a.end) a.enter(y);
            if (y < b.end) b.enter(y);
        }
    }
    template <class Paint>
    void row(int y, const Paint& paint) {
        sort();
        auto left = active_[0]->column;
        const Edge* from = nullptr;
        int place = fill_ == Fill::winding ? 0 : 1;
        for (std::size_t i = 0; i < active_.size(); ++i) {
            const bool wasInside = isInside(place);
            Edge& e = *active_[i];
            place = beyond(e, place);
            if (e.figure != 0) isIn_[e.figure] ^= 1;
            if (!wasInside)
                left = e.column, from = &e;
            else if (!isInside(place))
                emit(y, *from, left, e, paint);
            if (y + 1 < e.end) e.enter(y + 1);
        }
    }
    void sort() {
        sort([](const Edge& a, const Edge& b) { return a.isBefore(b); });
        // Edges that nearly meet may have changed places when their corners were rounded. What is near to what isn't an
        // order, so the result would depend on where the box begins if the edges weren't in order before.
        if constexpr (parts != Parts::wide)
            if (thin_.distance)
                sort([this](const Edge& a, const Edge& b) { return a.column - b.column <= 1 && distance(a, b) > 0; });
    }
    template <class IsBefore>
    void sort(IsBefore isBefore) {
        for (std::size_t i = 1; i < active_.size(); ++i) {  // nearly in order since the row before
            Edge* const edge = active_[i];
            std::size_t k = i;
            for (; k > 0 && isBefore(*edge, *active_[k - 1]); --k) active_[k] = active_[k - 1];
            active_[k] = edge;
        }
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
    // Where a place in the row lies is told by a number: with winding fill its winding number, else 0 inside the first
    // figure and 1 outside it, and 2 more for each hole that it lies in.
    bool isInside(int place) const { return (place != 0) == (fill_ == Fill::winding); }
    int beyond(const Edge& edge, int place) const {
        if (fill_ == Fill::winding) return place + edge.direction;
        if (edge.figure == 0) return place ^ 1;
        return isIn_[edge.figure] ? place - 2 : place + 2;
    }
    template <class Column, class Paint>
    void emit(int y, const Edge& from, Column column, const Edge& to, const Paint& paint) const {
        std::int64_t left = firstPixel(column), right = firstPixel(to.column);
        if constexpr (parts != Parts::wide) {
            const bool isNarrow = left >= right;
            if ((!isNarrow && parts == Parts::narrow) || isNothing(from, column, to)) return;
            if (isNarrow) left = std::min(pixelAt((column + to.column) / 2), last_), right = left + 1;
        }
        left = std::max<std::int64_t>(left, box_.left), right = std::min<std::int64_t>(right, box_.right);
        if (left < right) paint(y, static_cast<int>(left), static_cast<int>(right));
    }
    static std::int64_t firstPixel(std::int64_t column) { return column; }
    static std::int64_t firstPixel(double column) { return ceiled(column); }

    const RECT box_;
    const Fill fill_;
    const int last_;
    const Thin thin_;
    int figures_ = 0;
    int y_ = 0;
    // Most polygons have few corners and need no memory beyond this.
    std::byte buffer_[8192];
    std::pmr::monotonic_buffer_resource memory_{buffer_, sizeof buffer_};
    std::pmr::vector<Edge> edges_{&memory_};
    std::pmr::vector<Edge*> active_{&memory_};
    std::pmr::vector<int> isIn_{&memory_};  // the figures in which the place in the row lies
};

template <class Paint>
void fillInside(std::span<const POINT> polygon, Fill fill, const RECT& box, const Paint& paint) {
    Filler<WholeEdge> filler(box, fill);
    filler.add(polygon);
    filler.paint(paint);
}
template <class Edge, Parts parts = Parts::wide, class Paint>
void fillInside(std::span<const Figure> figures, Fill fill, const RECT& box, const Paint& paint, int last = 0,
                const Thin& thin = {}) {
    Filler<Edge, parts> filler(box, fill, last, thin);
    for (const Figure& figure : figures) filler.add(std::span<const RealPoint>(figure));
    filler.paint(paint);
}
// With dropout control; a pixel may be painted twice.
template <class Paint>
void fillWithThin(std::span<const Figure> figures, Fill fill, const RECT& box, const Thin& thin, const Paint& paint) {
    if (figures.empty() || figures[0].empty()) return;
    const auto [left, right] = std::ranges::minmax(figures[0], {}, &RealPoint::x);
    const auto [top, low] = std::ranges::minmax(figures[0], {}, &RealPoint::y);
    // Like all areas, this one has no pixels in its last column and row, unless these are the only ones.
    const auto last = [&](double from, double to) {
        return fill == Fill::holes ? std::max(ceiled(from), ceiled(to) - 1) : std::numeric_limits<int>::max();
    };
    const POINT corner{last(left.x, right.x), last(top.y, low.y)};
    fillInside<RealEdge, Parts::all>(figures, fill, box, paint, corner.x, thin);
    const RECT turned{box.top, box.left, box.bottom, box.right};
    const auto paintOne = [&](int x, int y, int) { paint(y, x, x + 1); };
    fillInside<TurnedEdge, Parts::narrow>(figures, fill, turned, paintOne, corner.y, thin);
    // What is smaller than two pixels may touch rows and columns by its corners alone. The first contour of a letter
    // may be its hole.
    const double small = fill == Fill::holes ? 2 : 1;
    const POINT middle{std::min(pixelAt((left.x + right.x) / 2), corner.x),
                       std::min(pixelAt((top.y + low.y) / 2), corner.y)};
    const bool isDot = right.x - left.x < small && low.y - top.y < small;
    if (isDot && contains(box, middle)) paint(middle.y, middle.x, middle.x + 1);
}
template <class Paint>
void fillInside(std::span<const Figure> figures, Fill fill, const RECT& box, const Thin& thin, const Paint& paint) {
    if (thin.areKept) return fillWithThin(figures, fill, box, thin, paint);
    const bool areWhole = std::ranges::all_of(figures, [](const Figure& figure) {
        return std::ranges::all_of(figure, [](RealPoint p) { return to_int(p.x) == p.x && to_int(p.y) == p.y; });
    });
    areWhole ? fillInside<WholeEdge>(figures, fill, box, paint) : fillInside<RealEdge>(figures, fill, box, paint);
}
}  // namespace platform
