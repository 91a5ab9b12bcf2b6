/*
 * Gathers points and their types in two parallel arrays, index for index, and turns them into one
 * list of points per figure when asked. Whole shapes end the current figure, so only calls of line
 * in a row join up.
 */
#include "platform/path.h"

namespace platform {
void Path::add(RealPoint point, Type type) {
    points_.push_back(point);
    types_.push_back(type);
}
void Path::add(std::span<const POINT> points, Type type) {
    const std::size_t first = types_.size();
    types_.resize(first + points.size(), type);
    if (!points.empty()) types_[first] = start;
    for (const POINT& p : points) points_.push_back({double(p.x), double(p.y)});
    endFigure();
}

void Path::line(POINT from, POINT to) {
    // While a figure goes on, `from` is ignored. Adding it ends the figure, so goesOn_ is set only
    // afterwards.
    if (!goesOn_) add(std::span(&from, 1), start);
    add({double(to.x), double(to.y)}, straight);
    goesOn_ = true;
}
void Path::polyline(std::span<const POINT> line) { add(line, straight); }
void Path::polygon(std::span<const POINT> corners) {
    add(corners, straight);
    types_.back() |= closing;
}
void Path::curves(std::span<const POINT> beziers) { add(beziers, bezier); }

void Path::ellipse(const RECT& box) {
    constexpr double k = 0.5522847498;  // how far a quarter's control points lie along the radius
    const double rx = (double(box.right) - box.left) / 2, ry = (double(box.bottom) - box.top) / 2;
    const double x = box.left + rx, y = box.top + ry;
    add({x + rx, y}, start);
    // For the box 0, 0, 10, 20 the first quarter starts at (10, 10), has control points near (10,
    // 15.5) and (7.8, 20), and ends at (5, 20).
    for (const auto& [ux, uy] : {std::pair{1, 0}, {0, 1}, {-1, 0}, {0, -1}}) {  // from (ux, uy) on to (-uy, ux)
        add({x + rx * (ux - k * uy), y + ry * (uy + k * ux)}, bezier);
        add({x + rx * (k * ux - uy), y + ry * (k * uy + ux)}, bezier);
        add({x - rx * uy, y + ry * ux}, bezier);
    }
    types_.back() |= closing;
    endFigure();
}

std::vector<Figure> Path::figures() const {
    std::vector<Figure> figures;
    for (std::size_t i = 0; i < points_.size(); ++i) {
        // start (6) shares bits with straight (2) and bezier (4), so types are compared whole once
        // closing is masked off.
        const int type = types_[i] & ~closing;
        if (type == start) figures.emplace_back();
        if (type == bezier) {
            addCurve(figures.back(), points_[i], points_[i + 1], points_[i + 2]);
            i += 2;
        } else {
            figures.back().push_back(points_[i]);
        }
    }
    return figures;
}
}  // namespace platform
