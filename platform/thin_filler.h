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
    // Do both begin at one corner of a figure, and part there?
    bool forksFrom(const ThinEdge& other) const {
        return figure == other.figure && top_ == other.top_ && slope_ != other.slope_;
    }
    // Do they part so fast that the tip between them hardly reaches into the row? Else round letters would have nibs.
    bool isFlatTip(const ThinEdge& other) const { return std::abs(slope_ - other.slope_) > 8; }

    int corner = 0;  // of the figure: where it ends

private:
    double lowX_;
};

// The same with rows and columns exchanged. A corner on a slanted edge belongs to what lies on its right: so the edge
// is taken a little further to the right.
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
        Filler<Edge>::add(std::span(figure), [](Edge& edge, int corner) { edge.corner = corner; });
    }
    template <class Paint>
    void paint(const Paint& paint) {
        this->eachBand([&](int y, int end) {
            const bool isSteady = std::ranges::all_of(this->active(), &Edge::isUpright);
            for (const int rows = isSteady ? end - y : 1; y < end; y += rows)
                parts(y, [&](int left, int right) {
                    for (int same = y; same < y + rows; ++same) paint(same, left, right);
                });
        });
    }

private:
    static constexpr bool kOnlyThin = std::is_same_v<Edge, TurnedEdge>;  // the rows have found the rest

    template <class Paint>
    void parts(int y, const Paint& paint) {
        this->sort([](const Edge& a, const Edge& b) { return a.isBefore(b); });
        // Edges that nearly meet may have changed places when their corners were rounded. What is near to what isn't an
        // order, so the result would depend on where the box begins if the edges weren't in order before.
        if (thin_.distance)
            this->sort([this](const Edge& a, const Edge& b) { return a.column - b.column <= 1 && distance(a, b) > 0; });
        this->row(y, [&](const Edge& from, double column, const Edge& to) {
            int left = ceiled(column), right = ceiled(to.column);
            const bool isThin = left >= right;
            if ((kOnlyThin && !isThin) || isNothing(from, column, to)) return;
            if (isThin) left = std::min(pixelAt((column + to.column) / 2), last_), right = left + 1;
            left = std::max<int>(left, this->box_.left), right = std::min<int>(right, this->box_.right);
            if (left < right) paint(left, right);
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
};

template <class Edge, class Paint>
void fillThin(std::span<const Figure> figures, Fill fill, const RECT& box, int last, const Thin& thin,
              const Paint& paint) {
    ThinFiller<Edge> filler(box, fill, last, thin);
    for (const Figure& figure : figures) filler.add(figure);
    filler.paint(paint);
}
// A pixel may be painted twice.
template <class Paint>
void fillInside(std::span<const Figure> figures, Fill fill, const RECT& box, const Thin& thin, const Paint& paint) {
    if (!thin.areKept) return fillInside(figures, fill, box, paint);
    if (figures.empty() || figures[0].empty()) return;
    const auto [left, right] = std::ranges::minmax(figures[0], {}, &RealPoint::x);
    const auto [top, low] = std::ranges::minmax(figures[0], {}, &RealPoint::y);
    // Like all areas, this one has no pixels in its last column and row, unless these are the only ones.
    const auto last = [&](double from, double to) {
        return fill == Fill::holes ? std::max(ceiled(from), ceiled(to) - 1) : std::numeric_limits<int>::max();
    };
    const POINT corner{last(left.x, right.x), last(top.y, low.y)};
    fillThin<ThinEdge>(figures, fill, box, corner.x, thin, paint);
    const RECT turned{box.top, box.left, box.bottom, box.right};
    fillThin<TurnedEdge>(figures, fill, turned, corner.y, thin, [&](int x, int y, int) { paint(y, x, x + 1); });
    // What is smaller than two pixels may touch rows and columns by its corners alone. The first contour of a letter
    // may be its hole.
    const double small = fill == Fill::holes ? 2 : 1;
    const POINT middle{std::min(pixelAt((left.x + right.x) / 2), corner.x),
                       std::min(pixelAt((top.y + low.y) / 2), corner.y)};
    const bool isDot = right.x - left.x < small && low.y - top.y < small;
    if (isDot && contains(box, middle)) paint(middle.y, middle.x, middle.x + 1);
}
}  // namespace platform
