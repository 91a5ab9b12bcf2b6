// The dashes of a line, from the pieces that are stored. A wide pen keeps their gaps open, and dots stay dots.
#pragma once
#include "platform/stroke.h"

namespace kydraw {
// Leaves out dots where there is paint already, since a second layer of it would stand out, and lets neither a dot nor
// the beginning of a closed curve part pieces that meet. Thin dots are whole pixels, which may lie on each other.
void orderPieces(platform::Figure& pieces, bool isThin);

struct Dash {
    std::span<platform::RealPoint> line;
    double length, width;
    double before = 0, after = 0;  // the gaps beside it: 0 where the line ends or has a corner
    platform::LineForm form{true};
    bool isDot = false;
};
// The dashes that ordered pieces make, as a pen of that width draws them. Beside a gap they end flat. What is much
// shorter than its gaps is a dot: round, and between close gaps smaller than the line is wide.
std::vector<Dash> wideDashes(std::span<platform::RealPoint> pieces, double width);
}  // namespace kydraw
