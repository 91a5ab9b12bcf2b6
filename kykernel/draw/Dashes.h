// The dashes of a line as a wide pen draws them: their gaps stay open, and dots stay dots.
#pragma once
#include "platform/stroke.h"

namespace kydraw {
struct Dash {
    std::span<platform::RealPoint> line;
    double width = 0;
    platform::LineForm form{true};
    bool isDot = false;
};

// Leaves out dots that lie on the end of a piece, and all but the last of several in one place: there is paint already,
// and a second layer of it would stand out. The dot at the end of a polyline may be listed before the pieces of the
// last segment: it comes behind them.
void orderDots(platform::Figure& pieces);

// Gives the dashes of a line, in their order, the forms that they have with that width. Beside a gap they end flat.
// What is much shorter than its gaps is a dot: round, and between close gaps smaller than the line is wide.
void formDashes(std::span<Dash> dashes, double width);
}  // namespace kydraw
