#include "platform/area.h"

#include "platform/thin_filler.h"

namespace platform {
constexpr std::size_t kUsualRows = 64;  // few areas on a screen are higher

Area::Area(const RECT& rect) {
    if (rect.left >= rect.right) return;
    const int end = std::min(rect.bottom, everywhere.bottom);
    for (int y = std::max(rect.top, everywhere.top); y < end; ++y) add(y, rect.left, rect.right);
}
Area::Area(std::vector<Run> runs) {
    const auto place = [](const Run& run) { return std::int64_t{run.y} * (std::int64_t{1} << 32) + run.left; };
    std::ranges::sort(runs, {}, place);  // one number is compared sooner than two
    for (const Run& r : runs) add(r.y, r.left, r.right);
}
Area Area::of(std::span<const POINT> polygon, Fill rule, const RECT& box) {
    Area area;
    area.reserve(kUsualRows);
    fillInside(polygon, rule, box, [&](int y, int left, int right) { area.add(y, left, right); });
    return area;
}
Area Area::of(std::span<const Figure> figures, Fill rule, const RECT& box, const Thin& thin) {
    if (thin.areKept) {  // these rows come in no order
        std::vector<Run> runs;
        fillInside(figures, rule, box, thin, [&](int y, int left, int right) { runs.push_back({y, left, right}); });
        return Area(std::move(runs));
    }
    Area area;
    area.reserve(kUsualRows);
    fillInside(figures, rule, box, [&](int y, int left, int right) { area.add(y, left, right); });
    return area;
}

void Area::reserve(std::size_t rows) {
    starts_.reserve(rows + 1);
    spans_.reserve(rows);
}

void Area::add(int y, int left, int right) {
    if (empty()) top_ = y, left_ = left, right_ = right;
    left_ = std::min(left_, left), right_ = std::max(right_, right);
    if (y < bottom() && left <= spans_.back().right) {
        int& end = spans_.back().right;
        pixels_ += std::max(std::int64_t{right} - end, std::int64_t{0});
        end = std::max(end, right);
        return;
    }
    pixels_ += std::int64_t{right} - left;
    while (bottom() <= y) starts_.push_back(starts_.back());
    spans_.push_back({left, right});
    ++starts_.back();
}

template <class Keep>
Area Area::combined(const Area& other, Keep keep) const {
    Area out;
    out.reserve(starts_.size());
    for (int y = top(); y < bottom(); ++y) {
        const std::span<const Span> a = row(y), b = other.row(y);
        if (b.empty()) {
            for (const Span& s : keep(true, false) ? a : b) out.add(y, s.left, s.right);
            continue;
        }
        // The borders of a row by number: an even one opens a span, an odd one closes it.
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
bool Area::limitToRows(RECT& box) const {
    const int first = std::max(top_, int{box.top}), end = std::min(bottom(), int{box.bottom});
    int left = box.right, right = box.left, top = end, last = first;
    std::int64_t pixels = 0;
    for (int y = first; y < end; ++y) {
        const Span* s = spans_.data() + starts_[static_cast<std::size_t>(y - top_)];
        const Span* const next = spans_.data() + starts_[static_cast<std::size_t>(y - top_) + 1];
        while (s < next && s->right <= box.left) ++s;
        for (; s < next && s->left < box.right; ++s) {
            const int from = std::max(s->left, int{box.left}), to = std::min(s->right, int{box.right});
            left = std::min(left, from), right = std::max(right, to);
            top = std::min(top, y), last = y;
            pixels += to - from;
        }
    }
    box = pixels > 0 ? RECT{left, top, right, last + 1} : RECT{};
    return pixels == (std::int64_t{right} - left) * (last + 1 - top);
}

Area Area::without(const Area& other) const {
    return combined(other, [](bool here, bool there) { return here && !there; });
}
Area Area::within(const Area& other) const {
    return combined(other, [](bool here, bool there) { return here && there; });
}

double signedArea(const Figure& figure) {
    double twice = 0;
    for (std::size_t i = 1; i + 1 < figure.size(); ++i) {
        // Measured from the first point: far from the origin the products of the coordinates themselves would lose the
        // small differences.
        twice += cross(figure[i] - figure[0], figure[i + 1] - figure[0]);
    }
    return twice / 2;
}

Extent extentOf(std::span<const Figure> figures) {
    Extent extent{0, 0};
    for (const Figure& figure : figures) {
        const double area = std::abs(signedArea(figure));
        extent.area += &figure == &figures[0] ? area : -area;
        for (std::size_t i = 0, last = figure.size() - 1; i < figure.size(); last = i++)
            extent.border += length(figure[i] - figure[last]);
    }
    return extent;
}

double Extent::thickness() const { return 4 * area / (border + std::sqrt(std::max(border * border - 16 * area, 0.0))); }

void addCurve(Figure& figure, RealPoint control1, RealPoint control2, RealPoint end, double closeness) {
    const RealPoint start = figure.back();
    const auto isEnd = [&](RealPoint p) { return p == start || p == end; };
    const auto bend = [](RealPoint a, RealPoint b, RealPoint c) { return length(a - b * 2 + c); };
    if (isEnd(control1) && isEnd(control2)) return figure.push_back(end);
    const double most = std::max(bend(start, control1, control2), bend(control1, control2, end));
    const int n = std::clamp(ceiled(std::sqrt(0.75 / closeness * most)), 1, 1 << 20);
    for (int i = 1; i < n; ++i) {
        const double t = static_cast<double>(i) / n, s = 1 - t;
        const double a = s * s * s, b = 3 * s * s * t, c = 3 * s * t * t, d = t * t * t;
        figure.push_back({even(a * start.x + b * control1.x + c * control2.x + d * end.x),
                          even(a * start.y + b * control1.y + c * control2.y + d * end.y)});
    }
    figure.push_back(end);
}

std::vector<POINT> rounded(const Figure& figure) {
    std::vector<POINT> points;
    points.reserve(figure.size());
    for (const RealPoint& p : figure) points.push_back({floored(p.x + 0.5), floored(p.y + 0.5)});
    return points;
}
}  // namespace platform
