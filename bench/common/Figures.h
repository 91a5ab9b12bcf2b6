// What the benchmarks draw into a picture, the same for all who draw it, and how much of the picture they paint.
#pragma once
#include <cmath>
#include <random>
#include <vector>

#include "kyge/KtGePoint.h"
#include "platform/surface.h"

namespace bench {
inline constexpr int kWidth = 1920, kHeight = 1080;

struct Line {
    KtGePoint2d from, to;
};
// From one pixel to another that lies `shortest` to `longest` pixels away. They begin all over the picture and `around`
// it; below 0, so far inside.
inline std::vector<Line> lines(int count, int shortest, int longest, int around) {
    std::mt19937 random(1);
    const auto between = [&](int low, int high) { return low + int(random() % unsigned(high - low + 1)); };
    std::vector<Line> lines(static_cast<std::size_t>(count));
    for (auto& [from, to] : lines) {
        from = KtGePoint2d(between(-around, kWidth + around), between(-around, kHeight + around));
        const double length = between(shortest, longest), angle = between(0, 359) * M_PI / 180;
        to = from + KtGeVector2d(std::round(length * std::cos(angle)), std::round(length * std::sin(angle)));
    }
    return lines;
}
// None leaves the picture.
inline std::vector<Line> lines(int count, int shortest, int longest) {
    return lines(count, shortest, longest, -longest);
}

// In white pixels on black; smoothed ones count by their brightness.
inline double painted(const platform::Surface& picture) {
    double sum = 0;
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) sum += picture.row(y)[x] & 0xFF;
    return sum / 0xFF;
}
}  // namespace bench
