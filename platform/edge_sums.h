// What the edges of smoothed areas cover of each pixel, its coverage, for smooth_area.cpp.
#pragma once
#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/area.h"

namespace platform {
// A box of pixels. An edge adds the height that it passes in a row to all pixels right of it, which is kept as the
// change from one pixel to the next: the sums of a row tell how often each pixel is covered, with a sign.
struct EdgeSums {
    // Room for changes behind the last pixel, by an edge that passes there or is rounded up to it.
    static constexpr int kSpare = 2;

    float* changes;
    int stride;  // from one row to the next
    int left, top, width, height;
    float* row(int y) const { return changes + static_cast<std::ptrdiff_t>(y) * stride; }

    // Calls touch(y, first, last) for the changes in a row.
    template <class Touch>
    void add(RealPoint from, RealPoint to, const Touch& touch) const {
        const float sign = from.y < to.y ? 1 : -1;
        if (from.y > to.y) std::swap(from, to);
        // Pixel 0 of the box reaches from 0 to 1 here.
        const double start = from.y + 0.5 - top, end = to.y + 0.5 - top;
        const double first = std::max(start, 0.0), last = std::min<double>(end, height);
        if (!(first < last)) return;
        const double slope = (to.x - from.x) / (end - start);
        // An upright edge, for which this is infinite, never uses it.
        const float steepness = static_cast<float>(1 / std::abs(slope));
        double x = from.x + 0.5 - left + slope * (first - start);
        for (int y = static_cast<int>(first); y < last; ++y) {
            const double passed = std::min(last, y + 1.0) - std::max<double>(first, y), next = x + slope * passed;
            double x0 = std::min(x, next), x1 = std::max(x, next);
            float height = static_cast<float>(passed);
            x = next;
            if (x0 < 0 || x1 > width) {
                // What passes left of the box counts as on its border, and what passes right of it not at all.
                if (x0 < 0) {
                    row(y)[0] += sign * (x1 <= 0 ? height : steepness * static_cast<float>(-x0));
                    touch(y, 0, 0);
                }
                x0 = std::clamp<double>(x0, 0, width), x1 = std::clamp<double>(x1, 0, width);
                if (x0 == x1) continue;
                height = steepness * static_cast<float>(x1 - x0);
            }
            touch(y, static_cast<int>(x0), static_cast<int>(x1) + 1);
            pass(row(y), static_cast<float>(x0), static_cast<float>(x1), sign * height, sign * steepness / 2);
        }
    }

private:
    static void pass(float* changes, float x0, float x1, float height, float steepness) {
        const int first = static_cast<int>(x0), last = static_cast<int>(x1);
        if (first == last) {
            const float beside = height * ((x0 + x1) / 2 - static_cast<float>(first));
            changes[first] += height - beside;
            changes[first + 1] += beside;
            return;
        }
        // What the edge covers of pixel i is the integral, from i to i + 1, of the height it has passed.
        float passed = 0, before = 0;
        for (int i = first; i < last; ++i) {
            const float way = static_cast<float>(i + 1) - x0, sum = steepness * way * way;
            changes[i] += sum - passed - before;
            before = sum - passed, passed = sum;
        }
        const float covered = height * (static_cast<float>(last + 1) - (x0 + x1) / 2) - passed;
        changes[last] += covered - before;
        changes[last + 1] += height - covered;
    }
};
}  // namespace platform
