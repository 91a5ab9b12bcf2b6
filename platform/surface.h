// The pixel block under windows, bitmaps, contexts and vector graphics, and the one place where lines, wide pens, areas
// and transfers become pixels. The point (x, y) is the middle of the pixel in column x, row y.
//
// Draw at once with drawLine, drawLines, fillPolygon, fillFigures and copyPixels. Each takes the surface, the clip
// (null: none) and the ink, and changes every pixel of its set exactly once. To combine sets first, or to do something
// else with their pixels, make an Area, take its rows, or hand it to fillArea:
//
//     drawLine(surface, clip, {0, 0}, {40, 20}, {pixelOf(RGB(255, 0, 0))});
//     Area ring = Area::of(outer, Fill::alternate).without(Area::of(inner, Fill::alternate));
//     fillArea(surface, clip, ring, {0x80FF0000, Mix::blend});
#pragma once
#include "platform/area.h"

namespace platform {
// A pixel is blue | green << 8 | red << 16 | reserved << 24. A bottom-up section has a negative stride.
struct Surface {
    DWORD* top = nullptr;  // the top row
    int stride = 0;        // pixels from one row to the next
    int width = 0;
    int height = 0;
    DWORD* row(int y) const { return top + static_cast<std::ptrdiff_t>(y) * stride; }
    friend bool operator==(const Surface&, const Surface&) = default;
};

constexpr DWORD pixelOf(COLORREF colour) { return (colour & 0xFF) << 16 | (colour & 0xFF00) | (colour >> 16 & 0xFF); }

// The source over the pixel below, by the alpha in the source's high byte.
constexpr DWORD blended(DWORD below, DWORD source) {
    const DWORD a = source >> 24;
    // Two channels at a time, each in 16 bits: (source * a + below * (255 - a) + 127) / 255.
    const auto pair = [&](int shift) {
        const DWORD sum = (source >> shift & 0xFF00FF) * a + (below >> shift & 0xFF00FF) * (255 - a) + 0x7F007F;
        return (sum + 0x10001 + (sum >> 8 & 0xFF00FF)) >> 8 & 0xFF00FF;
    };
    return pair(0) | (pair(8) & 0xFF) << 8;
}

enum class Mix {
    copy,       // replaces the pixel
    exclusive,  // pixel ^= colour, on the low 24 bits: drawn twice, it leaves nothing
    blend       // mixed in by the alpha in the colour's high byte
};

struct Ink {
    DWORD colour = 0;  // a pixel
    Mix mix = Mix::copy;
    const Surface* tile = nullptr;  // takes the colour's place; repeats from the surface's (0, 0) on
};

// Pixels painted and left out in turn, at least one together. Drawing a line counts its pixels on, so that the next one
// takes up the pattern.
struct Dashes {
    int on, off;
    int place = 0;
};

// The thin line without the pixel of its end, so that the next line can begin there; one of length zero has one pixel.
void drawLine(const Surface& surface, const Area* clip, POINT from, POINT to, const Ink& ink, Dashes* dashes = nullptr);
// Each point joined to the next: by drawLine, or with round ends and joins from a width of 2 on. Wide lines have both
// their ends and no dashes.
void drawLines(const Surface& surface, const Area* clip, std::span<const POINT> points, int width, const Ink& ink,
               Dashes* dashes = nullptr);
// Adds what drawLines paints inside the box, for an Area of several lines.
void addLines(std::vector<Run>& runs, const RECT& box, std::span<const POINT> points, int width,
              Dashes* dashes = nullptr);

// Left and top borders belong to the area, right and bottom borders do not; open figures are closed.
void fillPolygon(const Surface& surface, const Area* clip, std::span<const POINT> points, Fill fill, const Ink& ink);
// Thin parts can only be kept with Mix::copy.
void fillFigures(const Surface& surface, const Area* clip, std::span<const Figure> figures, Fill fill, const Ink& ink,
                 const Thin& thin = {});
void fillArea(const Surface& surface, const Area* clip, const Area& area, const Ink& ink);
void fillRect(const Surface& surface, const Area* clip, const RECT& rect, const Ink& ink);

// Copies w x h whole pixels, cut at both surfaces, which may be one and overlap. With a key, pixels of that colour are
// left out.
void copyPixels(const Surface& surface, const Area* clip, int x, int y, int w, int h, const Surface& from, int fromX,
                int fromY, const DWORD* key = nullptr);
}  // namespace platform
