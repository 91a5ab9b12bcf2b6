// Sets of whole pixels: regions, clips, and what one call paints; and the figures with fractional points that they are
// made of.
#pragma once
#include <cmath>
#include <functional>
#include <span>
#include <vector>

#include "platform/types.h"

namespace platform {
enum class Fill {
    alternate,
    winding,
    holes  // inside the first figure and outside all others, each of them filled alternately by itself
};

// An edge of an area: that of a figure which ends at a corner, both told by their numbers.
struct AreaEdge {
    int figure, corner;
    bool isLeft;  // lies the area to its left, as one looks along it?
};

// What becomes of parts of an area that lie between two pixels in a row or in a column.
struct Thin {
    bool areKept = false;  // they take the pixel in which they lie: dropout control
    // How far the second edge lies behind the first one, on the side where the area is; 0 where they touch, as those of
    // two holes may. Once the corners are rounded, only who made them can tell that from a thin part. Not a number
    // where nobody can: it counts as a thin part then.
    std::function<double(AreaEdge, AreaEdge)> distance = {};
};

struct RealPoint {
    double x, y;
    friend bool operator==(const RealPoint&, const RealPoint&) = default;
};
inline RealPoint operator+(RealPoint a, RealPoint b) { return {a.x + b.x, a.y + b.y}; }
inline RealPoint operator-(RealPoint a, RealPoint b) { return {a.x - b.x, a.y - b.y}; }
inline RealPoint operator*(RealPoint a, double f) { return {a.x * f, a.y * f}; }
inline double dot(RealPoint a, RealPoint b) { return a.x * b.x + a.y * b.y; }
inline double cross(RealPoint a, RealPoint b) { return a.x * b.y - a.y * b.x; }
inline double length(RealPoint p) { return std::sqrt(dot(p, p)); }

using Figure = std::vector<RealPoint>;

// Adds a Bezier piece to a figure that has its first point already, as chords at equal steps that lie so close to it.
void addCurve(Figure& figure, RealPoint control1, RealPoint control2, RealPoint end, double closeness = 0.1);
// The points through which a pen follows the figure.
std::vector<POINT> rounded(const Figure& figure);

// How large an area is inside the first figure and outside the others, which lie inside it.
struct Extent {
    double area, border;  // the length of all borders
    // How thick a rectangle with the same area and the same border is.
    double thickness() const;
};
Extent extentOf(std::span<const Figure> figures);
double signedArea(const Figure& figure);  // negative when the figure runs the other way round

// Columns of one row; the right one does not belong to it.
struct Span {
    int left, right;
    friend bool operator==(const Span&, const Span&) = default;
};

// Some columns of one row while an area is being put together.
struct Run {
    int y, left, right;
};

// A set of whole pixels, row by row: a region, a clip, or what one call paints.
class Area {
public:
    // No surface has more rows: areas are cut there, so that a large one does not take all memory.
    static constexpr RECT everywhere{std::numeric_limits<int>::min(), -(1 << 18), std::numeric_limits<int>::max(),
                                     1 << 18};

    Area() = default;
    explicit Area(const RECT& rect);
    explicit Area(std::vector<Run> runs);  // in any order; they may overlap
    static Area of(std::span<const POINT> polygon, Fill fill, const RECT& box = everywhere);
    static Area of(std::span<const Figure> figures, Fill fill, const RECT& box = everywhere, const Thin& thin = {});

    bool empty() const { return spans_.empty(); }
    std::int64_t pixels() const { return pixels_; }
    bool isRectangle() const { return pixels_ > 0 && pixels_ == (std::int64_t{right_} - left_) * (bottom() - top_); }
    RECT bounds() const { return {left_, top_, right_, bottom()}; }  // without columns for the empty area
    int top() const { return top_; }
    int bottom() const { return top_ + static_cast<int>(starts_.size()) - 1; }
    // From left to right, with a gap between any two; none for a row outside top() to bottom().
    std::span<const Span> row(int y) const {
        if (y < top_ || y >= bottom()) return {};
        const unsigned* const start = &starts_[static_cast<std::size_t>(y - top_)];
        return {spans_.data() + start[0], start[1] - start[0]};
    }

    // Shrinks a box to the part of the area in it. True when the area fills the box then.
    bool limit(RECT& box) const {
        if (!isRectangle()) return limitToRows(box);
        box = overlap(box, bounds());
        return true;
    }
    Area without(const Area& other) const;
    Area within(const Area& other) const;
    friend bool operator==(const Area&, const Area&) = default;

private:
    template <class Keep>
    Area combined(const Area& other, Keep keep) const;
    bool limitToRows(RECT& box) const;
    void reserve(std::size_t rows);
    void add(int y, int left, int right);  // from the top to the bottom, from left to right

    int top_ = 0, left_ = 0, right_ = 0;
    std::int64_t pixels_ = 0;
    std::vector<unsigned> starts_{0};  // where each row begins in spans_, and the end of the last
    std::vector<Span> spans_;
};
}  // namespace platform
