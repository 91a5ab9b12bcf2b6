// Glyph outlines in the records of GetGlyphOutlineW: asking for one, and reading it. For whoever draws or measures
// TrueType characters by their shapes.
#pragma once
#include <cstddef>
#include <cstring>
#include <vector>

#include "platform/font.h"

// Numbers of the records: 16.16, a half goes up.
inline int FixedToIntRound(LONG v) { return (v >> 16) + ((v & 0xFFFF) >= 0x8000); }
inline LONG FixedMidpoint(LONG a, LONG b) { return static_cast<LONG>((LONGLONG{a} + b) / 2); }

// The transform of every outline query.
inline constexpr MAT2 kIdentityMatrix{{0, 1}, {0, 0}, {0, 0}, {0, 1}};

namespace platform {
struct FixedPoint {
    LONG x, y;
    friend bool operator==(const FixedPoint&, const FixedPoint&) = default;
};
inline FixedPoint middle(FixedPoint a, FixedPoint b) { return {FixedMidpoint(a.x, b.x), FixedMidpoint(a.y, b.y)}; }

// The records are empty for a glyph without strokes. False when the font can't answer.
bool readOutline(HDC dc, UINT code, UINT format, GLYPHMETRICS& metrics, std::vector<BYTE>& records);

// Tells the receiver each contour: start(point), then lineTo(point) and curveTo(control, point), then close(). False,
// without the close, at the first record that doesn't fit. Records of unknown kinds are passed over, or end it too.
template <class Receiver>
bool eachContour(const void* records, std::size_t size, bool passOverUnknown, Receiver& receiver) {
    constexpr std::size_t kPolygon = sizeof(TTPOLYGONHEADER), kCurve = offsetof(TTPOLYCURVE, apfx);
    const auto load = [&]<class T>(T value, std::size_t at) {
        std::memcpy(&value, static_cast<const BYTE*>(records) + at, sizeof value);
        return value;
    };
    for (std::size_t at = 0, end; at < size; at = end) {
        if (size - at < kPolygon) return false;
        const auto polygon = load(TTPOLYGONHEADER(), at);
        if (polygon.cb < kPolygon || polygon.cb > size - at) return false;
        end = at + polygon.cb;
        if (polygon.dwType != TT_POLYGON_TYPE) {
            if (!passOverUnknown) return false;
            continue;
        }
        receiver.start(load(FixedPoint(), at + offsetof(TTPOLYGONHEADER, pfxStart)));
        for (std::size_t curve = at + kPolygon, next; curve < end; curve = next) {
            if (end - curve < kCurve) return false;
            const WORD type = load(WORD(), curve), count = load(WORD(), curve + offsetof(TTPOLYCURVE, cpfx));
            next = curve + kCurve + count * sizeof(POINTFX);
            if (next > end) return false;
            const auto point = [&](std::size_t i) { return load(FixedPoint(), curve + kCurve + i * sizeof(POINTFX)); };
            if (type == TT_PRIM_LINE) {
                for (std::size_t i = 0; i < count; ++i) receiver.lineTo(point(i));
            } else if (type == TT_PRIM_QSPLINE) {
                // All but the last are control points; the curve passes midway between two of them.
                for (std::size_t i = 0; i + 1 < count; ++i)
                    receiver.curveTo(point(i), i + 2 < count ? middle(point(i), point(i + 1)) : point(i + 1));
            } else if (!passOverUnknown) {
                return false;
            }
        }
        receiver.close();
    }
    return true;
}
}  // namespace platform
