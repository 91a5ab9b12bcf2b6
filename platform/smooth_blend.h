// Smoothed lines and areas in the pixels, four of a row at once, for smooth_line.cpp and smooth_area.cpp.
#pragma once
#include <algorithm>
#include <array>
#include <cstring>
#include <limits>

#include "platform/stroke.h"
#include "platform/surface.h"

namespace platform {
using Shares = float __attribute__((vector_size(16)));
using Pixels = std::uint32_t __attribute__((vector_size(16)));
using Whole = std::int32_t __attribute__((vector_size(16)));
using Channels = std::uint16_t __attribute__((vector_size(16)));
inline constexpr int kAtOnce = 4;

template <class Four, class Value>
Four load(const Value* values) {
    Four four;
    std::memcpy(&four, values, sizeof four);
    return four;
}

inline Shares atMost1(Shares v) { return v < 1 ? v : Shares{} + 1; }
// Signs are handled as bits: comparing the numbers takes longer.
inline Whole signs(Shares v) { return reinterpret_cast<Whole>(v) & std::numeric_limits<std::int32_t>::min(); }
inline Shares turned(Shares v, Whole signs) { return reinterpret_cast<Shares>(reinterpret_cast<Whole>(v) ^ signs); }
inline Shares magnitude(Shares v) { return turned(v, signs(v)); }

inline RECT boxOf(const Surface& surface) { return {0, 0, surface.width, surface.height}; }

// Where a clip leaves a figure visible. A clip may have many parts, as while many places are drawn anew, but mostly is
// one rectangle within the figure's box. Then it becomes a smaller box and needs no further look.
struct Visible {
    // The figure's box lies on the surface.
    Visible(const Surface& whole, const Area* area, const RECT& figure) : surface(whole), clip(area), box(figure) {
        if (clip && clip->limit(box)) clip = nullptr;
        if (box.right < figure.right) surface.width = box.right;
    }
    // The part of the box in which a piece of the figure may be seen, painted so far beside the line between its ends.
    RECT partFor(RealPoint from, RealPoint to, double beside) const {
        RECT part = paintedBox(box, std::array{from, to}, beside);
        if (clip && !isEmpty(part)) clip->limit(part);
        return part;
    }
    Surface surface;
    const Area* clip;
    RECT box;  // paint begins in it
};

// Mixes the colour in by the shares that are covered. Its high byte is its alpha.
class Blend {
public:
    Blend(const Surface& surface, const Area* clip, DWORD colour)
        : surface_(surface), clip_(clip), colour_(colour & 0xFFFFFF), opaque_(static_cast<float>(colour >> 24)) {}

    void operator()(int y, int x, Shares shares) const {
        const Whole alpha = __builtin_convertvector(shares * opaque_ + 0.5f, Whole);
        const Pixels most = reinterpret_cast<Pixels>(alpha < 255 ? alpha : Whole{} + 255);
        if (clip_ || x + kAtOnce > surface_.width) return mixSingly(y, x, most);
        DWORD* const pixels = surface_.row(y) + x;
        const Channels source = reinterpret_cast<Channels>(most | most << 16), rest = 255 - source;
        const Pixels below = load<Pixels>(pixels);
        const auto mixed = [&](Pixels now, DWORD colour) {
            const Channels sum = reinterpret_cast<Channels>(Pixels{} + (colour & 0xFF00FF)) * source +
                                 reinterpret_cast<Channels>(now & 0xFF00FF) * rest + 127;
            return reinterpret_cast<Pixels>((sum + 1 + (sum >> 8)) >> 8);
        };
        const Pixels result = mixed(below, colour_) | (mixed(below >> 8, colour_ >> 8) & 0xFF) << 8;
        std::memcpy(pixels, &result, sizeof result);
    }
    // From x to the end, each with the same share.
    void run(int y, int x, int end, float share) const {
        if (clip_) return runInClip(y, x, end, Shares{} + share);
        if (share * opaque_ + 0.5f >= 255) {
            const Pixels same = Pixels{} + colour_;
            for (const int last = std::min(end, surface_.width) - kAtOnce; x <= last; x += kAtOnce)
                std::memcpy(surface_.row(y) + x, &same, sizeof same);
        }
        for (; x < end; x += kAtOnce) (*this)(y, x, Shares{} + share);
    }

private:
    void runInClip(int y, int x, int end, Shares shares) const {
        for (const Span& s : clip_->row(y)) {
            if (s.left > x) x += (s.left - x) / kAtOnce * kAtOnce;
            for (; x < std::min(end, s.right); x += kAtOnce) (*this)(y, x, shares);
        }
    }
    [[gnu::noinline]] void mixSingly(int y, int x, Pixels alpha) const {
        for (int i = 0; i < kAtOnce; ++i)
            if (isVisible(x + i, y)) surface_.row(y)[x + i] = blended(surface_.row(y)[x + i], colour_ | alpha[i] << 24);
    }
    bool isVisible(int x, int y) const {
        if (x >= surface_.width) return false;
        return !clip_ || std::ranges::any_of(clip_->row(y), [x](const Span& s) { return s.left <= x && x < s.right; });
    }
    const Surface& surface_;
    const Area* const clip_;
    const DWORD colour_;
    const float opaque_;
};
}  // namespace platform
