// For every test that looks at pixels: read one, compare pictures on the low 24 bits, show a small picture as text, and
// write a large one as a PNG for looking at.
#pragma once
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <string>
#include <vector>

#include "demo/Png.h"
#include "platform/surface.h"

namespace picture {
using platform::Surface;

// Of the pixels of a line, those that keep its colour when it is selected; the others are gaps.
inline constexpr double kShareOfHighlight = 0.5;

// 0xRRGGBB
inline DWORD pixel(const Surface& s, int x, int y) { return s.row(y)[x] & 0xFFFFFF; }

// A surface with pixels of its own.
struct Sheet : Surface {
    Sheet(int w, int h, DWORD background = 0) : Surface{nullptr, w, w, h}, pixels(std::size_t(w) * h, background) {
        top = pixels.data();
    }
    explicit Sheet(const Surface& from) : Sheet(from.width, from.height) {
        platform::copyPixels(*this, nullptr, 0, 0, width, height, from, 0, 0);
    }
    Sheet(const Sheet& other) : Surface(other), pixels(other.pixels) { top = pixels.data(); }
    Sheet& operator=(Sheet other) {
        static_cast<Surface&>(*this) = other;
        pixels.swap(other.pixels);
        return *this;
    }
    std::vector<DWORD> pixels;
};

// One line a row: '#' where the pixel has the colour, '.' where it is black, '?' for anything else.
inline std::string text(const Surface& s, DWORD colour = 0xFFFFFF) {
    std::string out;
    for (int y = 0; y < s.height; ++y, out += '\n')
        for (int x = 0; x < s.width; ++x) out += pixel(s, x, y) == colour ? '#' : pixel(s, x, y) ? '?' : '.';
    return out;
}

// How many pixels are not black.
inline int painted(const Surface& s) {
    int n = 0;
    for (int y = 0; y < s.height; ++y)
        for (int x = 0; x < s.width; ++x) n += pixel(s, x, y) != 0;
    return n;
}

// EXPECT_TRUE(picture::same(a, b)) names the first pixel that differs by more than the tolerance in any channel.
inline ::testing::AssertionResult same(const Surface& a, const Surface& b, int tolerance = 0) {
    if (a.width != b.width || a.height != b.height) return ::testing::AssertionFailure() << "the sizes differ";
    for (int y = 0; y < a.height; ++y)
        for (int x = 0; x < a.width; ++x)
            for (int shift = 0; shift < 24; shift += 8)
                if (std::abs(int(a.row(y)[x] >> shift & 0xFF) - int(b.row(y)[x] >> shift & 0xFF)) > tolerance)
                    return ::testing::AssertionFailure() << "pixel (" << x << ", " << y << "): " << std::hex
                                                         << pixel(a, x, y) << " and " << pixel(b, x, y);
    return ::testing::AssertionSuccess();
}

// The same where both show a drawing: what the first has at (x, y) is at (x - by.x, y - by.y) in the second.
inline ::testing::AssertionResult sameMoved(const Surface& a, const Surface& b, POINT by, int tolerance = 0) {
    const int x = std::max<int>(by.x, 0), y = std::max<int>(by.y, 0);
    const int width = a.width - std::abs(by.x), height = a.height - std::abs(by.y);
    Sheet before(width, height), after(width, height);
    platform::copyPixels(before, nullptr, 0, 0, width, height, a, x, y);
    platform::copyPixels(after, nullptr, 0, 0, width, height, b, x - by.x, y - by.y);
    return same(before, after, tolerance);
}

// Pictures of one size in one, for a look at all of them together.
inline Sheet beside(const std::vector<Surface>& pictures, int columns) {
    constexpr int kGap = 4;
    const int w = pictures.front().width + kGap, h = pictures.front().height + kGap;
    const int rows = (static_cast<int>(pictures.size()) + columns - 1) / columns;
    Sheet out(columns * w, rows * h, 0x808080);
    for (int i = 0; i < static_cast<int>(pictures.size()); ++i)
        platform::copyPixels(out, nullptr, i % columns * w, i / columns * h, w - kGap, h - kGap, pictures[i], 0, 0);
    return out;
}

using demo::savePng;
}  // namespace picture
