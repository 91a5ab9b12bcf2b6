// The path of a device context: lines and curves that are gathered first and painted together.
#pragma once
#include "platform/surface.h"

namespace platform {
class Path {
public:
    void line(POINT from, POINT to);  // goes on with the figure that the line before began, unless that was ended
    void endFigure() { goesOn_ = false; }
    void polyline(std::span<const POINT> line);
    void polygon(std::span<const POINT> corners);
    void curves(std::span<const POINT> beziers);  // 1 + 3 k points
    void ellipse(const RECT& box);                // touches the box's four sides

    const std::vector<RealPoint>& points() const { return points_; }
    const std::vector<BYTE>& types() const { return types_; }  // as in CDC::GetPath
    std::vector<Figure> figures() const;

private:
    enum Type : BYTE { closing = 1, straight = 2, bezier = 4, start = 6 };
    void add(RealPoint point, Type type);
    void add(std::span<const POINT> points, Type type);  // the first one starts a figure

    std::vector<RealPoint> points_;
    std::vector<BYTE> types_;
    bool goesOn_ = false;
};
}  // namespace platform
