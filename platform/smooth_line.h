// Smoothed lines, which are drawn in great numbers: wide ones with flat or round ends, those up to
// one pixel wide with flat ends.
#pragma once
#include "platform/surface.h"

namespace platform {
// Each pixel takes the colour by the share of its square that is covered. The colour's high byte is its alpha.
class SmoothLines {
public:
    void draw(const Surface& surface, const Area* clip, RealPoint from, RealPoint to, double width, bool isRound,
              DWORD colour);
    // A thin stroke, each point joined to the next. What the pieces cover of a pixel is added up and mixed in once:
    // where they meet, they overlap on one side by what they lack on the other.
    void draw(const Surface& surface, const Area* clip, std::span<const RealPoint> points, double width, bool isRound,
              DWORD colour);

private:
    std::vector<float> sums_;     // of a stroke's pixels; all 0 between two
    std::vector<POINT> touched_;  // each the first of four in a row
};
}  // namespace platform
