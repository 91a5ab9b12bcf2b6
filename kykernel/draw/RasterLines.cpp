// The raster lines of the memory bitmap. They run for every segment of every repaint, so they write straight into the
// pixels, and clip only when an end lies outside.
#include <algorithm>
#include <cstdlib>

#include "inc/KyDisplayDC.h"
#include "kykernel/draw/Stroke.h"
#include "platform/whole.h"

using Ky::stuPixel;

namespace {
// Gives each pixel from (x1, y1) to (x2, y2), both included and inside, the next colour. Needs x1 <= x2. On a tie the
// line steps aside.
template <class Next>
void drawPixels(stuPixel* pixels, std::ptrdiff_t rowUp, int x1, int y1, int x2, int y2, Next next) {
    const int dx = x2 - x1, dy = std::abs(y2 - y1);
    const std::ptrdiff_t row = y2 < y1 ? -rowUp : rowUp;
    const std::uint64_t length = std::max(dx, dy), aside = std::min(dx, dy);
    const std::ptrdiff_t forward = dx > dy ? 1 : row, sideways = dx > dy ? row : 1;
    stuPixel* pixel = pixels + y1 * rowUp + x1;
    // How far aside a pixel lies, in steps of 2^-32: rounded up, so that a tie stays one.
    const std::uint64_t slope = length ? ((aside << 32) + length - 1) / length : 0;
    std::uint64_t at = 1ull << 31;
    for (std::uint64_t i = 0; i <= length; ++i, at += slope, pixel += forward)
        pixel[static_cast<std::ptrdiff_t>(at >> 32) * sideways] = next();
}

bool reaches(int from, int to, int a, int b) {  // do the two ranges meet?
    return std::max(from, to) >= std::min(a, b) && std::max(a, b) >= std::min(from, to);
}
}  // namespace

bool KyDIBSectionDC::LineClipEx(int& x1, int& y1, int& x2, int& y2) const {
    double cx1 = x1, cy1 = y1, cx2 = x2, cy2 = y2;
    if (!clipLine(cx1, cy1, cx2, cy2, Width2(), Height2())) return false;
    x1 = static_cast<int>(platform::settled(cx1));
    y1 = static_cast<int>(platform::settled(cy1));
    x2 = static_cast<int>(platform::settled(cx2));
    y2 = static_cast<int>(platform::settled(cy2));
    return true;
}

bool KyDIBSectionDC::shows(int& x1, int& y1, int& x2, int& y2) const {
    KY_ASSERT(x1 <= x2);
    return x1 <= x2 && ((holds(x1, y1) && holds(x2, y2)) || LineClipEx(x1, y1, x2, y2));
}

unsigned KyDIBSectionDC::drawHighlight(int x1, int y1, int x2, int y2, stuPixel colour, stuPixel other, unsigned place,
                                       bool isBackward) {
    if (!shows(x1, y1, x2, y2)) return place;
    colour.reserved = 0;
    const unsigned end = place + std::max(x2 - x1, std::abs(y2 - y1));
    unsigned at = isBackward ? end : place;
    drawPixels(pixels_, pixelWidth_, x1, y1, x2, y2, [&] { return (isBackward ? at-- : at++) & 2 ? other : colour; });
    return end;
}

void KyDIBSectionDC::DrawHighlight(std::span<const POINT> run, stuPixel colour, bool isOnWhite) {
    const stuPixel other(isOnWhite ? 0xFFFFFF : 0);
    const bool isSingle = run.size() == 2;  // looks the same drawn either way
    unsigned place = 0;
    for (std::size_t i = 1; i < run.size(); ++i) {
        const POINT a = run[i - 1], b = run[i];
        place = a.x > b.x ? drawHighlight(b.x, b.y, a.x, a.y, colour, other, place, !isSingle)
                          : drawHighlight(a.x, a.y, b.x, b.y, colour, other, place, false);
    }
}

void KyDIBSectionDC::SetPixel(int x, int y, const stuPixel& colour) {
    if (holds(x, y)) pixels_[std::ptrdiff_t{y} * pixelWidth_ + x] = colour;
}

void KyDIBSectionDC::FastRectFill(int x1, int y1, int x2, int y2, const stuPixel& colour) {
    KY_ASSERT(x1 <= x2 && y1 <= y2);
    x1 = std::max(x1, 0);
    y1 = std::max(y1, 0);
    x2 = std::min(x2, Width2());
    y2 = std::min(y2, Height2());
    if (x1 > x2) return;
    for (int y = y1; y <= y2; ++y) std::fill_n(pixels_ + std::ptrdiff_t{y} * pixelWidth_ + x1, x2 - x1 + 1, colour);
}

void KyDIBSectionDC::FastDrawCircle(int xc, int yc, int r, const stuPixel& colour) {
    double decision = 1.25 - r;
    for (int x = 0, y = r; x <= y + 1;) {
        for (const int sx : {x, -x})
            for (const int sy : {y, -y}) {
                SetPixel(xc + sx, yc + sy, colour);
                SetPixel(xc + sy, yc + sx, colour);
            }
        ++x;
        if (decision >= 0) decision -= 2 * --y;
        decision += 2 * x + 1;
    }
}

void KyDIBSectionDC::FastDrawLine(int x1, int y1, int x2, int y2, const stuPixel& colour) {
    if (shows(x1, y1, x2, y2)) drawPixels(pixels_, pixelWidth_, x1, y1, x2, y2, [colour] { return colour; });
}
void KyDIBSectionDC::FastDrawXorLine(int x1, int y1, int x2, int y2, stuPixel colour) {
    drawHighlight(x1, y1, x2, y2, colour, stuPixel(), 0, false);
}
void KyDIBSectionDC::FastDrawXorLineForWhite(int x1, int y1, int x2, int y2, stuPixel colour) {
    drawHighlight(x1, y1, x2, y2, colour, stuPixel(0xFFFFFF), 0, false);
}

void KyDIBSectionDC::FastDrawLineEx(int x1, int y1, int x2, int y2, const stuPixel& colour) {
    x1 > x2 ? FastDrawLine(x2, y2, x1, y1, colour) : FastDrawLine(x1, y1, x2, y2, colour);
}
void KyDIBSectionDC::FastDrawLineWithClipEx(int x1, int y1, int x2, int y2, const stuPixel& colour) {
    x1 > x2 ? FastDrawLineWithClip(x2, y2, x1, y1, colour) : FastDrawLineWithClip(x1, y1, x2, y2, colour);
}
void KyDIBSectionDC::FastDrawXorLineEx(int x1, int y1, int x2, int y2, stuPixel colour) {
    x1 > x2 ? FastDrawXorLine(x2, y2, x1, y1, colour) : FastDrawXorLine(x1, y1, x2, y2, colour);
}
void KyDIBSectionDC::FastDrawXorLineExForWhite(int x1, int y1, int x2, int y2, stuPixel colour) {
    x1 > x2 ? FastDrawXorLineForWhite(x2, y2, x1, y1, colour) : FastDrawXorLineForWhite(x1, y1, x2, y2, colour);
}

// ---- Lines cut at the border of a strip ----------------------------------------------------------------------------

bool KyDIBSectionDC::intersect(int x1, int y1, int x2, int y2, int x3, int y3, int x4, int y4, int& x, int& y,
                               Ky::OffsetDisplayClipPos pos) {
    if (!reaches(x1, x2, x3, x4) || !reaches(y1, y2, y3, y4)) return false;

    // Far ends are not clipped yet, so the products need more than 64 bits.
    using Wide = __int128;
    const Wide ax = Wide{x2} - x1, ay = Wide{y2} - y1, bx = Wide{x3} - x4, by = Wide{y3} - y4;
    const Wide cx = Wide{x1} - x3, cy = Wide{y1} - y3;
    const Wide whole = ay * bx - ax * by;
    const auto onSegment = [whole](Wide part) {
        return whole > 0 ? part >= 0 && part <= whole : part <= 0 && part >= whole;
    };
    if (!onSegment(by * cx - bx * cy) || !onSegment(ax * cy - ay * cx)) return false;

    const double dx = double(x4) - x3, dy = double(y4) - y3;
    double atX = x1, atY = y1;
    if (pos == Ky::kOffsetClipLeft || pos == Ky::kOffsetClipRight) {
        if (dx == 0) return false;
        atY = y3 + dy * (double(x1) - x3) / dx;
    } else if (pos == Ky::kOffsetClipTop || pos == Ky::kOffsetClipBottom) {
        if (dy == 0) return false;
        atX = x3 + dx * (double(y1) - y3) / dy;
    } else {
        return false;
    }
    // Rounding may put the crossing of a line through an end one pixel beyond it.
    x = std::clamp(platform::to_int(platform::settled(atX)), std::min(x1, x2), std::max(x1, x2));
    y = std::clamp(platform::to_int(platform::settled(atY)), std::min(y1, y2), std::max(y1, y2));
    return true;
}

void KyDIBSectionDC::FastDrawLineWithClip(int x1, int y1, int x2, int y2, const stuPixel& colour) {
    const Strip& s = strip_;
    KY_ASSERT(x1 <= x2 && s.pos != Ky::kOffsetClipNone);
    const auto moved = [](int v, int by) { return platform::to_int(double(v) + by); };
    POINT cut;
    if (!intersect(s.x1, s.y1, s.x2, s.y2, moved(x1, s.offsetX), moved(y1, -s.offsetY), moved(x2, s.offsetX),
                   moved(y2, -s.offsetY), cut.x, cut.y, s.pos))
        return FastDrawLine(x1, y1, x2, y2, colour);
    cut.x -= s.offsetX;
    cut.y += s.offsetY;

    // What remains runs from the crossing to the end on the strip's side.
    if (!LineClipEx(x1, y1, x2, y2)) return;
    const bool first = s.pos == Ky::kOffsetClipLeft || (s.pos == Ky::kOffsetClipTop && y1 > y2) ||
                       (s.pos == Ky::kOffsetClipBottom && y1 <= y2);
    const POINT end = first ? POINT{x1, y1} : POINT{x2, y2};
    const bool gone = s.pos == Ky::kOffsetClipLeft    ? end.x > cut.x
                      : s.pos == Ky::kOffsetClipRight ? end.x < cut.x
                      : s.pos == Ky::kOffsetClipTop   ? end.y < cut.y
                                                      : end.y > cut.y;
    if (!gone) FastDrawLineEx(end.x, end.y, cut.x, cut.y, colour);
}

// ---- Wide lines ----------------------------------------------------------------------------------------------------

void KyDIBSectionDC::DrawLineExShowWidth(int x1, int y1, int x2, int y2, const stuPixel& colour, int width) {
    const POINT ends[] = {{x1, y1}, {x2, y2}};
    stroke(*this, ends, width, colour.colourRef());
}
void KyDIBSectionDC::DrawLinesShowWidth(const POINT* points, int count, const stuPixel& colour, int width) {
    if (count > 1) stroke(*this, {points, static_cast<std::size_t>(count)}, width, colour.colourRef());
}
