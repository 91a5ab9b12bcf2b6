/*
 * Draws lines, polygons, areas and rectangles with an ink, and copies pixels between surfaces.
 * Most shapes are broken up into runs of a row, which go to a Painter that cuts them to the clip
 * and then sets or mixes the pixels. The Painter doesn't check runs against the surface, so
 * whoever makes them must keep them within its box. A thin plain line inside the surface goes
 * straight to the pixels, and copyPixels does its own cutting.
 */
#include "platform/surface.h"

#include <algorithm>
#include <cstring>
#include <cwchar>

#include "platform/thin_filler.h"
#include "platform/thin_line.h"
#include "platform/wide_line.h"

namespace platform {
namespace {
// Changes runs of pixels that lie on the surface.
class Painter {
public:
    // Surface and ink are held by reference and the clip by pointer, so a painter must not outlive
    // them.
    Painter(const Surface& surface, const Area* clip, const Ink& ink)
        : surface_(surface), clip_(clip), ink_(ink), solid_(!ink.tile && ink.mix == Mix::copy) {}

    // Where there is anything to paint.
    RECT box() const {
        // A clip narrows only the rows here. Its columns differ from row to row and are cut in
        // paint.
        if (!clip_) return {0, 0, surface_.width, surface_.height};
        return {0, std::max(0, clip_->top()), surface_.width, std::min(surface_.height, clip_->bottom())};
    }
    // Every pixel of the surface just takes the colour.
    bool plain() const { return solid_ && !clip_; }

    void operator()(int y, int left, int right) const {
        if (plain())
            set(surface_.row(y), left, right);
        else
            paint(y, left, right);
    }

private:
    // An empty run, even one with left past right, takes the loop and changes nothing. The other
    // branch needs a wchar_t as large as a DWORD.
    void set(DWORD* row, int left, int right) const {
        if (right - left < 16)
            for (int x = left; x < right; ++x) row[x] = ink_.colour;
        else
            std::wmemset(reinterpret_cast<wchar_t*>(row + left), static_cast<wchar_t>(ink_.colour), right - left);
    }
    void paint(int y, int left, int right) const {
        const Span whole{left, right};
        for (const Span& s : clip_ ? clip_->row(y) : std::span(&whole, 1)) {
            // This relies on spans that go from left to right. With a run from 10 to 30 and spans
            // 0-12, 20-25 and 40-50, it paints 10-12 and 20-25 and stops at the third.
            if (s.left >= right) break;
            if (s.right <= left) continue;
            const int first = std::max(left, s.left), end = std::min(right, s.right);
            if (solid_)
                set(surface_.row(y), first, end);
            else
                mix(surface_.row(y), y, first, end);
        }
    }
    void mix(DWORD* row, int y, int left, int right) const {
        switch (ink_.mix) {
            case Mix::copy:
                return change(row, y, left, right, [](DWORD, DWORD source) { return source; });
            case Mix::exclusive:
                // The high byte below is kept, and painting the same again brings back the old
                // colour.
                return change(row, y, left, right,
                              [](DWORD below, DWORD source) { return below ^ (source & 0xFFFFFF); });
            case Mix::blend:
                return change(row, y, left, right, blended);
        }
    }
    template <class Change>
    void change(DWORD* row, int y, int left, int right, Change change) const {
        // Tiles are laid from the surface's corner, not the shape's, so shapes painted one by one
        // fit together. In a tile 8 wide, a run from 21 begins at column 5. Without a tile the
        // colour serves as one of a single pixel.
        const DWORD* tile = ink_.tile ? ink_.tile->row(y % ink_.tile->height) : &ink_.colour;
        const int width = ink_.tile ? ink_.tile->width : 1;
        for (int x = left, i = left % width; x < right; ++x, i = i + 1 == width ? 0 : i + 1)
            row[x] = change(row[x], tile[i]);
    }

    const Surface& surface_;
    const Area* clip_;
    const Ink& ink_;
    const bool solid_;
};
}  // namespace

void drawLine(const Surface& surface, const Area* clip, POINT from, POINT to, const Ink& ink, Dashes* dashes) {
    const Painter painter(surface, clip, ink);
    // A line between two points of the surface stays on it, so here no pixel needs a check.
    // Otherwise the box and the painter do the cutting.
    if (painter.plain() && !dashes && contains(painter.box(), from) && contains(painter.box(), to))
        ThinLine(from, to).draw(surface.row(0), surface.stride, [colour = ink.colour] { return colour; });
    else
        thinLine(painter.box(), from, to, dashes, painter);
}

void drawLines(const Surface& surface, const Area* clip, std::span<const POINT> points, int width, const Ink& ink,
               Dashes* dashes) {
    const Painter painter(surface, clip, ink);
    // With Mix::exclusive a pixel that two pieces share would be changed back. So the runs of all
    // pieces are first joined to one area.
    if (ink.mix != Mix::copy && points.size() > 2) {  // where lines overlap, the ink still counts once
        std::vector<Run> runs;
        addLines(runs, painter.box(), points, width, dashes);
        fillArea(surface, clip, Area(std::move(runs)), ink);
    } else if (width > 1) {
        wideLines(painter.box(), points, width, painter);
    } else {
        // The same dashes are handed on from piece to piece.
        for (std::size_t i = 1; i < points.size(); ++i) drawLine(surface, clip, points[i - 1], points[i], ink, dashes);
    }
}

// Appends to the runs and leaves those already there, so that several lines can be gathered for
// one area. Dashes count only up to a width of 1.
void addLines(std::vector<Run>& runs, const RECT& box, std::span<const POINT> points, int width, Dashes* dashes) {
    const auto add = [&](int y, int left, int right) { runs.push_back({y, left, right}); };
    if (width > 1) return wideLines(box, points, width, add);
    for (std::size_t i = 1; i < points.size(); ++i) thinLine(box, points[i - 1], points[i], dashes, add);
}

void fillPolygon(const Surface& surface, const Area* clip, std::span<const POINT> points, Fill rule, const Ink& ink) {
    // The painter's box goes along, since a plain painter writes whatever run it is given.
    const Painter painter(surface, clip, ink);
    fillInside(points, rule, painter.box(), painter);
}
void fillFigures(const Surface& surface, const Area* clip, std::span<const Figure> figures, Fill rule, const Ink& ink,
                 const Thin& thin) {
    const Painter painter(surface, clip, ink);
    fillInside(figures, rule, painter.box(), thin, painter);
}

void fillArea(const Surface& surface, const Area* clip, const Area& area, const Ink& ink) {
    const Painter painter(surface, clip, ink);
    const RECT box = painter.box();
    // The area may reach past the surface on every side, so both its rows and its spans are cut to
    // the box before the painter sees them.
    const int end = std::min(area.bottom(), int{box.bottom});
    for (int y = std::max(area.top(), int{box.top}); y < end; ++y)
        for (const Span& s : area.row(y)) {
            const int left = std::max(s.left, int{box.left}), right = std::min(s.right, int{box.right});
            if (left < right) painter(y, left, right);
        }
}

void fillRect(const Surface& surface, const Area* clip, const RECT& rect, const Ink& ink) {
    const Painter painter(surface, clip, ink);
    // If the two don't meet, either the columns or the rows are empty and nothing is painted.
    const RECT box = overlap(painter.box(), rect);
    if (box.left < box.right)
        for (int y = box.top; y < box.bottom; ++y) painter(y, box.left, box.right);
}

void copyPixels(const Surface& surface, const Area* clip, int x, int y, int w, int h, const Surface& from, int fromX,
                int fromY, const DWORD* key) {
    // Pixel (x, y) comes from (x + dx, y + dy).
    const std::int64_t dx = std::int64_t{fromX} - x, dy = std::int64_t{fromY} - y;
    // Cuts one axis to both surfaces, in 64 bits so that start + size can't overflow. Source pixel
    // 0 lands at -d. With start -5, size 20, d 8, limit 100 and fromLimit 12, the targets are 0 to
    // 3, read from 8 to 11. If nothing is left, the span is empty rather than negative.
    const auto cut = [](std::int64_t start, std::int64_t size, std::int64_t d, std::int64_t limit,
                        std::int64_t fromLimit) {
        const std::int64_t first = std::max({start, std::int64_t{0}, -d});
        const std::int64_t end = std::min({start + size, limit, fromLimit - d});
        return Span{static_cast<int>(first), static_cast<int>(std::max(first, end))};
    };
    const Span columns = cut(x, w, dx, surface.width, from.width), rows = cut(y, h, dy, surface.height, from.height);

    // Where source and target overlap, no pixel is written before it was read.
    const bool upward = dy < 0, backward = dx < 0;
    // Copies one span of a row. memmove copes with an overlap within the span, but the loop for a
    // key must go backward when the source lies to the left, or it would read pixels it has just
    // written.
    const auto copy = [&](int row, Span s) {
        DWORD* target = surface.row(row) + s.left;
        const DWORD* source = from.row(static_cast<int>(row + dy)) + s.left + dx;
        const int n = s.right - s.left;
        if (!key) {
            std::memmove(target, source, sizeof(DWORD) * n);
            return;
        }
        for (int i = 0; i < n; ++i) {
            const int at = backward ? n - 1 - i : i;
            // Pixels of the key's colour are left out, whatever their high byte.
            if ((source[at] ^ *key) & 0xFFFFFF) target[at] = source[at];
        }
    };
    // If the source lies higher, the lowest row goes first, as its pixels would otherwise be
    // overwritten by the rows above it. For the same reason the spans of a row go from right to
    // left when the source lies to the left.
    for (int i = 0; i < rows.right - rows.left; ++i) {
        const int row = upward ? rows.right - 1 - i : rows.left + i;
        const std::span<const Span> spans = clip ? clip->row(row) : std::span(&columns, 1);
        for (std::size_t k = 0; k < spans.size(); ++k) {
            const Span& s = spans[backward ? spans.size() - 1 - k : k];
            const Span both{std::max(s.left, columns.left), std::min(s.right, columns.right)};
            if (both.left < both.right) copy(row, both);
        }
    }
}
}  // namespace platform
