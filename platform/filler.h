// Finds the pixels inside polygons and figures by scanlines, row by row.
//
// An outline becomes its edges, sorted by the row in which they begin; level ones fall away. From row to row the filler
// keeps those that the row meets, in the order of their columns. From left to right each edge leads into the area or
// out of it, by the rule of the fill, and the columns between go to the painter. An edge steps to the next row by an
// addition. Where only two edges are left, as in most of a simple shape, nothing is sorted or counted.
//
// A pixel belongs to the area that holds its upper left corner, and to the one on its right or below when the corner
// lies on an edge: areas that share an edge neither overlap nor leave a gap. Thin parts may hold no corner, and have no
// pixel then; `thin_filler.h` finds them.
#pragma once
#include <algorithm>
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

// The same between fractional points.
class RealEdge {
public:
    RealEdge(RealPoint a, RealPoint b, const RECT& box) : direction(a.y < b.y ? 1 : -1), top_(a.y < b.y ? a : b) {
        first = std::max(ceiled(top_.y), int{box.top});
        end = std::min(ceiled(std::max(a.y, b.y)), int{box.bottom});
        if (first >= end) return;
        slope_ = (b.x - a.x) / (b.y - a.y);
        enter(first);
    }
    void enter(int y) {
        constexpr double kFar = 1 << 30;
        const double x = top_.x + (y - top_.y) * slope_;
        column = even(std::min(std::max(-kFar, x), kFar));
    }

    bool isBefore(const RealEdge& other) const { return column < other.column; }

    int first, end;
    int direction;
    int figure = 0;
    double column = 0;

protected:
    RealPoint top_;
    double slope_ = 0;  // columns to the next row
};

inline std::int64_t firstPixel(std::int64_t column) { return column; }
inline std::int64_t firstPixel(double column) { return ceiled(column); }

// Finds the area inside the edges, row by row.
template <class Edge>
class Filler {
public:
    Filler(const RECT& box, Fill fill) : box_(box), fill_(fill) {}

    // mark(edge, i) may complete the edge that ends at point i.
    template <class Point, class Mark>
    void add(std::span<const Point> figure, const Mark& mark) {
        const int number = figures_++;
        if (figure.empty()) return;
        if (edges_.empty()) edges_.reserve(figure.size());
        Point last = figure.back();
        for (const Point& p : figure) {
            Edge edge(last, p, box_);
            last = p;
            if (edge.first >= edge.end) continue;
            if (fill_ == Fill::holes) edge.figure = number;
            mark(edge, static_cast<int>(&p - figure.data()));
            edges_.push_back(edge);
        }
    }
    template <class Point>
    void add(std::span<const Point> figure) {
        add(figure, [](const Edge&, int) {});
    }

    template <class Paint>
    void paint(const Paint& paint) {
        eachBand([&](int y, int end) {
            if (active_.size() == 2 && active_[0]->figure == 0) return between(y, end, paint);
            for (; y < end; ++y) {
                sort([](const Edge& a, const Edge& b) { return a.isBefore(b); });
                row(y, [&](const Edge&, auto left, const Edge& to) { emit(y, left, to, paint); });
            }
        });
    }

protected:
    // Calls band(y, end) for rows that all meet the same edges.
    template <class Band>
    void eachBand(const Band& band) {
        std::sort(edges_.begin(), edges_.end(),
                  [](const Edge& a, const Edge& b) { return a.first != b.first ? a.first < b.first : a.isBefore(b); });
        active_.reserve(edges_.size());
        if (fill_ == Fill::holes) isIn_.resize(figures_);
        int y = 0;
        for (auto next = edges_.begin(); next != edges_.end() || !active_.empty();) {
            if (active_.empty()) y = next->first;
            for (; next != edges_.end() && next->first == y; ++next) active_.push_back(&*next);
            int end = next != edges_.end() ? next->first : box_.bottom;
            for (const Edge* e : active_) end = std::min(end, e->end);
            band(y, end);
            y = end;
            std::erase_if(active_, [end](const Edge* e) { return e->end == end; });
        }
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
    // Calls part(from, left, to) for what lies in the area, from its first edge, which was met at that column, to its
    // last one.
    template <class Part>
    void row(int y, const Part& part) {
        auto left = active_[0]->column;
        const Edge* from = nullptr;
        int place = fill_ == Fill::winding ? 0 : 1;
        for (Edge* const e : active_) {
            const bool wasInside = isInside(place);
            place = beyond(*e, place);
            if (e->figure != 0) isIn_[e->figure] ^= 1;
            if (!wasInside)
                left = e->column, from = e;
            else if (!isInside(place))
                part(*from, left, *e);
            if (y + 1 < e->end) e->enter(y + 1);
        }
    }

    std::span<Edge* const> active() const { return active_; }  // those that the row meets

    const RECT box_;
    const Fill fill_;

private:
    // Two edges enclose what lies between them, unless it is a hole.
    template <class Paint>
    void between(int y, int end, const Paint& paint) {
        Edge &a = *active_[0], &b = *active_[1];
        while (y < end) {
            const bool isSwapped = b.column < a.column;
            emit(y, std::min(a.column, b.column), isSwapped ? a : b, paint);
            ++y;
            if (y < a.end) a.enter(y);
            if (y < b.end) b.enter(y);
        }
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
    void emit(int y, Column from, const Edge& to, const Paint& paint) const {
        const std::int64_t left = std::max<std::int64_t>(firstPixel(from), box_.left);
        const std::int64_t right = std::min<std::int64_t>(firstPixel(to.column), box_.right);
        if (left < right) paint(y, static_cast<int>(left), static_cast<int>(right));
    }

    int figures_ = 0;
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
template <class Edge, class Paint>
void fillInside(std::span<const Figure> figures, Fill fill, const RECT& box, const Paint& paint) {
    Filler<Edge> filler(box, fill);
    for (const Figure& figure : figures) filler.add(std::span(figure));
    filler.paint(paint);
}
template <class Paint>
void fillInside(std::span<const Figure> figures, Fill fill, const RECT& box, const Paint& paint) {
    const bool areWhole = std::ranges::all_of(figures, [](const Figure& figure) {
        return std::ranges::all_of(figure, [](RealPoint p) { return to_int(p.x) == p.x && to_int(p.y) == p.y; });
    });
    areWhole ? fillInside<WholeEdge>(figures, fill, box, paint) : fillInside<RealEdge>(figures, fill, box, paint);
}
}  // namespace platform
