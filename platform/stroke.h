// What a pen with flat ends covers: the area of a wide stroke, and smoothed lines and thin strokes, which are drawn in
// great numbers.
#pragma once
#include "platform/surface.h"

namespace platform {
// A join whose tip would lie further out, in half widths, is cut off.
inline constexpr double kMitreLimit = 10;

// Within half the width of the figure, joins mitred. One that ends on its first point is closed. Fill it by winding.
std::vector<Figure> strokeArea(const Figure& figure, double width);

// Each pixel takes the colour by the share of its square that the line covers. The colour's high byte is its alpha.
void drawSmoothLine(const Surface& surface, const Area* clip, RealPoint from, RealPoint to, double width, DWORD colour);

// Draws thin strokes in the same way, each point joined to the next. What the pieces cover of a pixel is added up and
// mixed in once: where they meet, they overlap on one side by what they lack on the other. Keeps its memory from one
// stroke to the next.
class SmoothStroke {
public:
    void draw(const Surface& surface, const Area* clip, std::span<const RealPoint> points, double width, DWORD colour);

private:
    std::vector<float> sums_;  // all 0 between strokes
    std::vector<POINT> touched_;
};
}  // namespace platform
