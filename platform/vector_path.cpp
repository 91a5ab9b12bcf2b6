/*
 * Collects points and their types in two parallel vectors and turns them into polylines. For that,
 * figures() passes a sink to replay: start opens a figure, and line and curve add to the last one,
 * so start has to come first.
 */
#include "platform/vector.h"

namespace Gdiplus {
using platform::RealPoint;

GraphicsPath::GraphicsPath(int mode)
    : fill_(mode == FillModeWinding ? platform::Fill::winding : platform::Fill::alternate) {}

GraphicsPath::GraphicsPath(const PointF* points, const BYTE* types, int n, int mode) : GraphicsPath(mode) {
    reserve(static_cast<std::size_t>(n));
    for (int i = 0; i < n; ++i) add(types[i], {points[i].X, points[i].Y});
}

void GraphicsPath::AddLines(const PointF* points, int n) {
    reserve(static_cast<std::size_t>(n));
    for (int i = 0; i < n; ++i) add(line, {points[i].X, points[i].Y});
}

void GraphicsPath::reserve(std::size_t more) {
    points_.reserve(points_.size() + more);
    types_.reserve(types_.size() + more);
}
void GraphicsPath::add(BYTE type, RealPoint point) {
    // The first point of a path becomes a start whatever its type. So AddLines can begin a path,
    // while on a path with points it goes on from the last one.
    types_.push_back(points_.empty() ? BYTE{start} : type);
    points_.push_back(point);
}

std::vector<platform::Figure> GraphicsPath::figures(double closeness) const {
    constexpr std::size_t kUsualPoints = 32;
    struct {
        double closeness;
        std::vector<platform::Figure> figures;
        void start(RealPoint p) {
            figures.emplace_back().reserve(kUsualPoints);
            line(p);
        }
        void line(RealPoint p) { figures.back().push_back(p); }
        void curve(RealPoint a, RealPoint b, RealPoint end) { addCurve(figures.back(), a, b, end, closeness); }
        void close() {}
    } sink{closeness, {}};
    replay(sink);
    // A plain return would copy the vectors, since a member of a local variable is not moved by
    // itself.
    return std::move(sink.figures);
}
}  // namespace Gdiplus
