#include "platform/surface.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <cwchar>
#include <memory_resource>

namespace platform {
namespace {
// Products of coordinates need more than 64 bits: the ends of a line may lie anywhere.
using Wide = __int128;

RECT overlap(const RECT& a, const RECT& b) {
    return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right), std::min(a.bottom, b.bottom)};
}

template <class Int>
Int floorDiv(Int a, Int b) {  // b > 0
    return a / b - (a % b < 0);
}
template <class Int>
Int ceilDiv(Int a, Int b) {
    return a / b + (a % b > 0);
}

// The largest whole number whose square is at most v; v >= 0.
std::int64_t squareRoot(Wide v) {
    std::int64_t root = static_cast<std::int64_t>(std::sqrt(static_cast<long double>(v)));
    while (Wide{root} * root > v) --root;
    while (Wide{root + 1} * (root + 1) <= v) ++root;
    return root;
}

// ---- Pixels

DWORD mixed(DWORD below, DWORD source, Mix mix) {
    switch (mix) {
        case Mix::copy:
            return source;
        case Mix::exclusive:
            return below ^ (source & 0xFFFFFF);
        case Mix::blend:
            return blended(below, source);
    }
    return below;
}

// Changes runs of pixels that lie on the surface.
class Painter {
public:
    Painter(const Surface& surface, const Area* clip, const Ink& ink)
        : surface_(surface), clip_(clip), ink_(ink), solid_(!ink.tile && ink.mix == Mix::copy) {}

    // Where there is anything to paint.
    RECT box() const {
        if (!clip_) return {0, 0, surface_.width, surface_.height};
        return {0, std::max(0, clip_->top()), surface_.width, std::min(surface_.height, clip_->bottom())};
    }
    // Every pixel of the surface just takes the colour.
    bool plain() const { return solid_ && !clip_; }

    void operator()(int y, int left, int right) const {
        if (!clip_) return paint(y, left, right);
        for (const Span& s : clip_->row(y)) {
            if (s.left >= right) break;
            if (s.right > left) paint(y, std::max(left, s.left), std::min(right, s.right));
        }
    }

private:
    void paint(int y, int left, int right) const {
        DWORD* row = surface_.row(y);
        if (!solid_)
            mix(row, y, left, right);
        else if (right - left < 16)
            for (int x = left; x < right; ++x) row[x] = ink_.colour;
        else
            std::wmemset(reinterpret_cast<wchar_t*>(row + left), static_cast<wchar_t>(ink_.colour), right - left);
    }
    void mix(DWORD* row, int y, int left, int right) const {
        const DWORD* tile = ink_.tile ? ink_.tile->row(y % ink_.tile->height) : nullptr;
        for (int x = left; x < right; ++x)
            row[x] = mixed(row[x], tile ? tile[x % ink_.tile->width] : ink_.colour, ink_.mix);
    }

    const Surface& surface_;
    const Area* clip_;
    const Ink& ink_;
    const bool solid_;
};

// ---- Thin lines

// Pixel k of 0 to n lies k pixels along the longer axis and floor((2 k m + n) / 2 n) along the shorter one, counted
// from the end with the smaller x. Counted from the other end, the same pixels begin with n - 1 in place of n.
class ThinLine {
public:
    ThinLine(POINT from, POINT to) : at_(from) {
        const std::int64_t dx = std::int64_t{to.x} - from.x, dy = std::int64_t{to.y} - from.y;
        const POINT across{dx < 0 ? -1 : 1, 0}, down{0, dy < 0 ? -1 : 1};
        const bool flat = std::abs(dx) > std::abs(dy);
        along_ = flat ? across : down;
        aside_ = flat ? down : across;
        n_ = std::max(std::abs(dx), std::abs(dy));
        m_ = std::min(std::abs(dx), std::abs(dy));
        rest_ = n_ - (dx < 0);
        end_ = std::max<std::int64_t>(n_, 1);
    }
    std::int64_t length() const { return n_; }

    // Leaves out the pixels outside the box; the others stay where they are.
    void cut(const RECT& box) {
        const Steps along = inside(box, along_), aside = inside(box, aside_);
        std::int64_t first = std::max<std::int64_t>(along.first, 0);
        end_ = std::min(end_, along.end);
        if (m_ > 0) {
            first = std::max(first, whenAside(aside.first));
            end_ = std::min(end_, whenAside(aside.end));
        } else if (aside.first > 0 || aside.end <= 0) {
            end_ = 0;
        }
        if (first >= end_)
            end_ = 0;
        else if (first > 0)
            skip(first);
    }

    // Calls visit(place, k) for each pixel.
    template <class Visit>
    void each(Visit visit) {
        for (; k_ < end_; ++k_) {
            visit(at_, k_);
            at_.x += along_.x, at_.y += along_.y;
            if (turn()) at_.x += aside_.x, at_.y += aside_.y;
        }
    }
    // The same for a line that lies on the surface as a whole.
    void paint(const Surface& surface, DWORD colour) {
        const std::ptrdiff_t along = along_.x + std::ptrdiff_t{along_.y} * surface.stride;
        const std::ptrdiff_t aside = aside_.x + std::ptrdiff_t{aside_.y} * surface.stride;
        for (DWORD* pixel = surface.row(at_.y) + at_.x; k_ < end_; ++k_, pixel += along) {
            *pixel = colour;
            if (turn()) pixel += aside;
        }
    }

private:
    struct Steps {
        std::int64_t first, end;
    };
    // The steps in one direction that stay inside the box.
    Steps inside(const RECT& box, POINT direction) const {
        const bool across = direction.x != 0;
        const std::int64_t at = across ? at_.x : at_.y;
        const std::int64_t low = across ? box.left : box.top, high = across ? box.right : box.bottom;
        return direction.x + direction.y > 0 ? Steps{low - at, high - at} : Steps{at - high + 1, at - low + 1};
    }
    // The first pixel that lies that many steps aside.
    std::int64_t whenAside(std::int64_t steps) const {
        const Wide k = ceilDiv<Wide>(Wide{2} * n_ * steps - rest_, 2 * m_);
        return static_cast<std::int64_t>(std::clamp<Wide>(k, 0, end_));
    }
    void skip(std::int64_t k) {
        const Wide sum = Wide{2} * k * m_ + rest_;
        const auto aside = static_cast<std::int64_t>(sum / (2 * n_));
        rest_ = static_cast<std::int64_t>(sum % (2 * n_));
        at_.x = static_cast<LONG>(at_.x + along_.x * k + aside_.x * aside);
        at_.y = static_cast<LONG>(at_.y + along_.y * k + aside_.y * aside);
        k_ = k;
    }
    bool turn() {
        rest_ += 2 * m_;
        if (rest_ < 2 * n_) return false;
        rest_ -= 2 * n_;
        return true;
    }

    POINT at_, along_, aside_;
    std::int64_t n_, m_;
    std::int64_t rest_;  // 2 k m + n, less 2 n for each step aside
    std::int64_t k_ = 0, end_;
};

bool contains(const RECT& box, POINT p) {
    return p.x >= box.left && p.x < box.right && p.y >= box.top && p.y < box.bottom;
}

template <class Paint>
void thinLine(const RECT& box, POINT from, POINT to, Dashes* dashes, const Paint& paint) {
    ThinLine line(from, to);
    if (!contains(box, from) || !contains(box, to)) line.cut(box);
    if (!dashes) return line.each([&](POINT p, std::int64_t) { paint(p.y, p.x, p.x + 1); });
    const int period = dashes->on + dashes->off;
    line.each([&](POINT p, std::int64_t k) {
        if ((dashes->place + k) % period < dashes->on) paint(p.y, p.x, p.x + 1);
    });
    dashes->place = static_cast<int>((dashes->place + line.length()) % period);
}

// ---- Wide lines

// The pixels whose middle lies within half a pen's width of a segment. Everything is counted in half pixels, so that
// the middle of an even pen, which lies between pixels, is a whole number. Int holds the products.
template <class Int>
class WideLine {
public:
    WideLine(POINT from, POINT to, std::int64_t width)
        : even_(width % 2 == 0),
          ax_(Int{2} * from.x - even_),
          ay_(Int{2} * from.y - even_),
          bx_(Int{2} * to.x - even_),
          by_(Int{2} * to.y - even_),
          dx_(Int{to.x} - from.x),
          dy_(Int{to.y} - from.y),
          width_(width),
          square_(dx_ * dx_ + dy_ * dy_),
          reach_(squareRoot(Wide{width} * width * square_ - (square_ > 0))) {}

    template <class Paint>
    void paint(const RECT& box, const Paint& paint) const {
        const Int first = std::max<Int>(box.top, floorDiv<Int>(std::min(ay_, by_) - width_, 2));
        const Int last = std::min<Int>(box.bottom - 1, ceilDiv<Int>(std::max(ay_, by_) + width_, 2));
        for (Int y = first; y <= last; ++y) {
            // The three parts of one convex shape: together they have no gap.
            const Columns parts[] = {cap(ax_, 2 * y - ay_), cap(bx_, 2 * y - by_), body(box, 2 * y - ay_)};
            Int left = box.right, right = box.left - 1;
            for (const Columns& c : parts)
                if (c.first <= c.last) left = std::min(left, c.first), right = std::max(right, c.last);
            left = std::max<Int>(left, box.left), right = std::min<Int>(right, box.right - 1);
            if (left <= right) paint(static_cast<int>(y), static_cast<int>(left), static_cast<int>(right) + 1);
        }
    }

private:
    struct Columns {
        Int first, last;
        // Keeps the x with low <= factor * x <= high.
        void limit(Int factor, Int low, Int high) {
            if (factor < 0) return limit(-factor, -high, -low);
            if (factor > 0)
                first = std::max(first, ceilDiv(low, factor)), last = std::min(last, floorDiv(high, factor));
            else if (low > 0 || high < 0)
                last = first - 1;
        }
    };
    Columns cap(Int middle, Int v) const {
        if (v <= -width_ || v >= width_) return {1, 0};
        const Int half = squareRoot(width_ * width_ - v * v - 1);
        return {ceilDiv<Int>(middle - half, 2), floorDiv<Int>(middle + half, 2)};
    }
    Columns body(const RECT& box, Int v) const {
        if (square_ == 0) return {1, 0};
        Columns columns{box.left, box.right - 1};
        columns.limit(2 * dy_, ax_ * dy_ + v * dx_ - reach_, ax_ * dy_ + v * dx_ + reach_);
        columns.limit(2 * dx_, ax_ * dx_ - v * dy_, ax_ * dx_ - v * dy_ + 2 * square_);
        return columns;
    }

    Int even_;
    Int ax_, ay_, bx_, by_;
    Int dx_, dy_;
    Int width_;
    Int square_;  // of the length in pixels
    Int reach_;   // the largest cross product within the pen
};

template <class Paint>
void wideLines(const RECT& box, std::span<const POINT> points, int width, const Paint& paint) {
    // Up to here 64 bits hold the products. Wider pens cover every surface anyway.
    constexpr int most = 1 << 28;
    const auto small = [](POINT p) { return std::abs(std::int64_t{p.x}) < most && std::abs(std::int64_t{p.y}) < most; };
    width = std::min(width, most);
    for (std::size_t i = 1; i < points.size(); ++i)
        if (small(points[i - 1]) && small(points[i]))
            WideLine<std::int64_t>(points[i - 1], points[i], width).paint(box, paint);
        else
            WideLine<Wide>(points[i - 1], points[i], width).paint(box, paint);
}

// ---- Areas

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
    void enter(int) {
        column += step_;
        if ((rest_ += part_) >= height_) rest_ -= height_, ++column;
    }

    int first, end;  // rows inside the box
    int direction;
    std::int64_t column;

private:
    std::int64_t height_, step_, part_;
    std::int64_t rest_;  // how far past the column the edge is, in parts of its height
};

// The same between fractional points.
class RealEdge {
public:
    RealEdge(RealPoint a, RealPoint b, const RECT& box) : direction(a.y < b.y ? 1 : -1) {
        top_ = a.y < b.y ? a : b, low_ = a.y < b.y ? b : a;
        first = std::max(to_int(std::ceil(top_.y)), int{box.top});
        end = std::min(to_int(std::ceil(low_.y)), int{box.bottom});
        if (first < end) enter(first);
    }
    void enter(int y) { column = to_int(std::ceil(top_.x + (y - top_.y) * (low_.x - top_.x) / (low_.y - top_.y))); }

    int first, end;
    int direction;
    std::int64_t column;

private:
    RealPoint top_, low_;
};

// Finds the area inside the edges, row by row.
template <class Edge>
class Filler {
public:
    Filler(const RECT& box, Fill fill) : box_(box), winding_(fill == Fill::winding) {}

    template <class Point>
    void add(std::span<const Point> figure) {
        if (figure.empty()) return;
        edges_.reserve(edges_.size() + figure.size());
        Point last = figure.back();
        for (const Point& p : figure) {
            const Edge edge(last, p, box_);
            if (edge.first < edge.end) edges_.push_back(edge);
            last = p;
        }
    }

    template <class Paint>
    void paint(const Paint& paint) {
        std::sort(edges_.begin(), edges_.end(), [](const Edge& a, const Edge& b) { return a.first < b.first; });
        active_.reserve(edges_.size());
        auto next = edges_.begin();
        while (next != edges_.end() || !active_.empty()) {
            int y = active_.empty() ? next->first : y_;
            for (; next != edges_.end() && next->first == y; ++next) active_.push_back(&*next);
            int end = next != edges_.end() ? next->first : box_.bottom;
            for (const Edge* e : active_) end = std::min(end, e->end);
            if (active_.size() == 2)
                between(y, end, paint);
            else
                for (; y < end; ++y) row(y, paint);
            y_ = end;
            std::erase_if(active_, [end](const Edge* e) { return e->end == end; });
        }
    }

private:
    // Two edges enclose what lies between them, by either rule.
    template <class Paint>
    void between(int y, int end, const Paint& paint) {
        Edge a = *active_[0], b = *active_[1];
        while (y < end) {
            emit(y, std::min(a.column, b.column), std::max(a.column, b.column), paint);
            ++y;
            a.enter(y), b.enter(y);
        }
        *active_[0] = a, *active_[1] = b;
    }
    template <class Paint>
    void row(int y, const Paint& paint) {
        for (std::size_t i = 1; i < active_.size(); ++i)  // nearly in order since the row before
            for (std::size_t k = i; k > 0 && active_[k]->column < active_[k - 1]->column; --k)
                std::swap(active_[k], active_[k - 1]);
        std::int64_t left = 0;
        int inside = 0;
        for (Edge* e : active_) {
            const int before = inside;
            inside = winding_ ? inside + e->direction : !inside;
            if (before == 0)
                left = e->column;
            else if (inside == 0)
                emit(y, left, e->column, paint);
            e->enter(y + 1);
        }
    }
    template <class Paint>
    void emit(int y, std::int64_t left, std::int64_t right, const Paint& paint) const {
        left = std::max<std::int64_t>(left, box_.left), right = std::min<std::int64_t>(right, box_.right);
        if (left < right) paint(y, static_cast<int>(left), static_cast<int>(right));
    }

    const RECT box_;
    const bool winding_;
    int y_ = 0;
    // Most polygons have few corners and need no memory beyond this.
    std::byte buffer_[2048];
    std::pmr::monotonic_buffer_resource memory_{buffer_, sizeof buffer_};
    std::pmr::vector<Edge> edges_{&memory_};
    std::pmr::vector<Edge*> active_{&memory_};
};

template <class Paint>
void fill(std::span<const POINT> polygon, Fill fill, const RECT& box, const Paint& paint) {
    Filler<WholeEdge> filler(box, fill);
    filler.add(polygon);
    filler.paint(paint);
}
template <class Paint>
void fill(std::span<const Figure> figures, Fill fill, const RECT& box, const Paint& paint) {
    Filler<RealEdge> filler(box, fill);
    for (const Figure& figure : figures) filler.add(std::span<const RealPoint>(figure));
    filler.paint(paint);
}
}  // namespace

Area::Area(const RECT& rect) {
    if (rect.left >= rect.right) return;
    const int end = std::min(rect.bottom, everywhere.bottom);
    for (int y = std::max(rect.top, everywhere.top); y < end; ++y) add(y, rect.left, rect.right);
}
Area::Area(std::vector<Run> runs) {
    std::sort(runs.begin(), runs.end(),
              [](const Run& a, const Run& b) { return a.y != b.y ? a.y < b.y : a.left < b.left; });
    for (const Run& r : runs) add(r.y, r.left, r.right);
}
Area Area::of(std::span<const POINT> polygon, Fill rule, const RECT& box) {
    Area area;
    fill(polygon, rule, box, [&](int y, int left, int right) { area.add(y, left, right); });
    return area;
}
Area Area::of(std::span<const Figure> figures, Fill rule, const RECT& box) {
    Area area;
    fill(figures, rule, box, [&](int y, int left, int right) { area.add(y, left, right); });
    return area;
}

void Area::add(int y, int left, int right) {
    if (empty()) top_ = y;
    if (y < bottom() && left <= spans_.back().right) {
        spans_.back().right = std::max(spans_.back().right, right);
        return;
    }
    while (bottom() <= y) starts_.push_back(starts_.back());
    spans_.push_back({left, right});
    ++starts_.back();
}

std::span<const Span> Area::row(int y) const {
    if (y < top_ || y >= bottom()) return {};
    const unsigned* start = &starts_[y - top_];
    return {spans_.data() + start[0], start[1] - start[0]};
}

bool Area::isRectangle() const {
    return !empty() && spans_.size() == starts_.size() - 1 &&
           std::all_of(spans_.begin(), spans_.end(), [&](const Span& s) { return s == spans_.front(); });
}

RECT Area::bounds() const {
    if (empty()) return {};
    RECT box{spans_[0].left, top(), spans_[0].right, bottom()};
    for (const Span& s : spans_) box.left = std::min(box.left, s.left), box.right = std::max(box.right, s.right);
    return box;
}

template <class Keep>
Area Area::combined(const Area& other, Keep keep) const {
    Area out;
    for (int y = top(); y < bottom(); ++y) {
        const std::span<const Span> a = row(y), b = other.row(y);
        // Each border in turn: the even ones open a span, the odd ones close it.
        const auto border = [](std::span<const Span> s, std::size_t i) {
            return i % 2 ? s[i / 2].right : s[i / 2].left;
        };
        int left = 0;
        for (std::size_t i = 0, k = 0; i < 2 * a.size();) {
            const bool before = keep(i % 2, k % 2);
            const int x = k < 2 * b.size() ? std::min(border(a, i), border(b, k)) : border(a, i);
            if (border(a, i) == x) ++i;
            if (k < 2 * b.size() && border(b, k) == x) ++k;
            if (keep(i % 2, k % 2) == before) continue;
            if (before)
                out.add(y, left, x);
            else
                left = x;
        }
    }
    return out;
}
Area Area::without(const Area& other) const {
    return combined(other, [](bool here, bool there) { return here && !there; });
}
Area Area::within(const Area& other) const {
    return combined(other, [](bool here, bool there) { return here && there; });
}

void addCurve(Figure& figure, RealPoint control1, RealPoint control2, RealPoint end) {
    const RealPoint start = figure.back();
    const auto isEnd = [&](RealPoint p) {
        return (p.x == start.x && p.y == start.y) || (p.x == end.x && p.y == end.y);
    };
    const auto bend = [](RealPoint a, RealPoint b, RealPoint c) {
        return std::hypot(a.x - 2 * b.x + c.x, a.y - 2 * b.y + c.y);
    };
    const double most = std::max(bend(start, control1, control2), bend(control1, control2, end));
    const int n =
        isEnd(control1) && isEnd(control2) ? 1 : std::clamp(to_int(std::ceil(std::sqrt(7.5 * most))), 1, 1 << 20);
    for (int i = 1; i < n; ++i) {
        const double t = static_cast<double>(i) / n, s = 1 - t;
        const double a = s * s * s, b = 3 * s * s * t, c = 3 * s * t * t, d = t * t * t;
        figure.push_back({a * start.x + b * control1.x + c * control2.x + d * end.x,
                          a * start.y + b * control1.y + c * control2.y + d * end.y});
    }
    figure.push_back(end);
}

std::vector<POINT> rounded(const Figure& figure) {
    std::vector<POINT> points;
    points.reserve(figure.size());
    for (const RealPoint& p : figure) points.push_back({to_int(std::floor(p.x + 0.5)), to_int(std::floor(p.y + 0.5))});
    return points;
}

// ---- What is called to draw

void drawLine(const Surface& surface, const Area* clip, POINT from, POINT to, const Ink& ink, Dashes* dashes) {
    const Painter painter(surface, clip, ink);
    if (painter.plain() && !dashes && contains(painter.box(), from) && contains(painter.box(), to))
        ThinLine(from, to).paint(surface, ink.colour);
    else
        thinLine(painter.box(), from, to, dashes, painter);
}

void drawLines(const Surface& surface, const Area* clip, std::span<const POINT> points, int width, const Ink& ink,
               Dashes* dashes) {
    const Painter painter(surface, clip, ink);
    if (ink.mix != Mix::copy && points.size() > 2) {  // where lines overlap, the ink still counts once
        std::vector<Run> runs;
        addLines(runs, painter.box(), points, width, dashes);
        fillArea(surface, clip, Area(std::move(runs)), ink);
    } else if (width > 1) {
        wideLines(painter.box(), points, width, painter);
    } else {
        for (std::size_t i = 1; i < points.size(); ++i) drawLine(surface, clip, points[i - 1], points[i], ink, dashes);
    }
}

void addLines(std::vector<Run>& runs, const RECT& box, std::span<const POINT> points, int width, Dashes* dashes) {
    const auto add = [&](int y, int left, int right) { runs.push_back({y, left, right}); };
    if (width > 1) return wideLines(box, points, width, add);
    for (std::size_t i = 1; i < points.size(); ++i) thinLine(box, points[i - 1], points[i], dashes, add);
}

void fillPolygon(const Surface& surface, const Area* clip, std::span<const POINT> points, Fill rule, const Ink& ink) {
    const Painter painter(surface, clip, ink);
    fill(points, rule, painter.box(), painter);
}
void fillFigures(const Surface& surface, const Area* clip, std::span<const Figure> figures, Fill rule, const Ink& ink) {
    const Painter painter(surface, clip, ink);
    fill(figures, rule, painter.box(), painter);
}

void fillArea(const Surface& surface, const Area* clip, const Area& area, const Ink& ink) {
    const Painter painter(surface, clip, ink);
    const RECT box = painter.box();
    const int end = std::min(area.bottom(), int{box.bottom});
    for (int y = std::max(area.top(), int{box.top}); y < end; ++y)
        for (const Span& s : area.row(y)) {
            const int left = std::max(s.left, int{box.left}), right = std::min(s.right, int{box.right});
            if (left < right) painter(y, left, right);
        }
}

void fillRect(const Surface& surface, const Area* clip, const RECT& rect, const Ink& ink) {
    const Painter painter(surface, clip, ink);
    const RECT box = overlap(painter.box(), rect);
    if (box.left < box.right)
        for (int y = box.top; y < box.bottom; ++y) painter(y, box.left, box.right);
}

void copyPixels(const Surface& surface, const Area* clip, int x, int y, int w, int h, const Surface& from, int fromX,
                int fromY, const DWORD* key) {
    // Pixel (x, y) comes from (x + dx, y + dy).
    const std::int64_t dx = std::int64_t{fromX} - x, dy = std::int64_t{fromY} - y;
    const auto cut = [](std::int64_t start, std::int64_t size, std::int64_t d, std::int64_t limit,
                        std::int64_t fromLimit) {
        const std::int64_t first = std::max({start, std::int64_t{0}, -d});
        const std::int64_t end = std::min({start + size, limit, fromLimit - d});
        return Span{static_cast<int>(first), static_cast<int>(std::max(first, end))};
    };
    const Span columns = cut(x, w, dx, surface.width, from.width), rows = cut(y, h, dy, surface.height, from.height);

    // Where source and target overlap, no pixel is written before it was read.
    const bool upward = dy < 0, backward = dx < 0;
    const auto copy = [&](int row, Span s) {
        DWORD* target = surface.row(row) + s.left;
        const DWORD* source = from.row(static_cast<int>(row + dy)) + s.left + dx;
        const int n = s.right - s.left;
        if (!key) {
            std::memmove(target, source, sizeof(DWORD) * n);
            return;
        }
        for (int i = 0; i < n; ++i) {
            const int at = backward ? n - 1 - i : i;
            if ((source[at] ^ *key) & 0xFFFFFF) target[at] = source[at];
        }
    };
    for (int i = 0; i < rows.right - rows.left; ++i) {
        const int row = upward ? rows.right - 1 - i : rows.left + i;
        const std::span<const Span> spans = clip ? clip->row(row) : std::span(&columns, 1);
        for (std::size_t k = 0; k < spans.size(); ++k) {
            const Span& s = spans[backward ? spans.size() - 1 - k : k];
            const Span both{std::max(s.left, columns.left), std::min(s.right, columns.right)};
            if (both.left < both.right) copy(row, both);
        }
    }
}
}  // namespace platform
