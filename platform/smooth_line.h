// Smoothed lines, which are drawn in great numbers. Up to one pixel wide they have flat ends whatever their form.
#pragma once
#include "platform/stroke.h"
#include "platform/surface.h"

namespace platform {
// Each pixel takes the colour by the share of its square that is covered. The colour's high byte is its alpha.
class SmoothLines {
public:
    void draw(const Surface& surface, const Area* clip, RealPoint from, RealPoint to, double width,
              const LineForm& form, DWORD colour);
    // A thin stroke, each point joined to the next. What the pieces cover of a pixel is added up and mixed in once:
    // where they meet, they overlap on one side by what they lack on the other.
    void draw(const Surface& surface, const Area* clip, std::span<const RealPoint> points, double width,
              const LineForm& form, DWORD colour);

private:
    std::vector<float> sums_;     // of a stroke's pixels; all 0 between two
    std::vector<POINT> touched_;  // each the first of four in a row
};
}  // namespace platform
