// Smoothed wide lines of several pieces, which are drawn in great numbers.
#pragma once
#include "platform/surface.h"

namespace platform {
class SmoothStrokes {
public:
    // With flat ends and mitred joins; closed when it ends on its first point. Each pixel takes the colour by the share
    // of its square that is covered. The colour's high byte is its alpha.
    void draw(const Surface& surface, const Area* clip, std::span<const RealPoint> points, double width, DWORD colour);

private:
    Figure outline_;
    // What the outline changes from one pixel to the next, and a bit for four pixels in which there is a change.
    // Between two strokes all are 0.
    std::vector<float> changes_;
    std::vector<std::uint64_t> changed_;
};
}  // namespace platform
