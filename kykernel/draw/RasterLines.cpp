// The raster lines of the memory bitmap. They run for every segment of every repaint, so they write straight into the
// pixels, and clip only when an end lies outside.
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <utility>

#include "inc/KyDisplayDC.h"
#include "kykernel/draw/Stroke.h"
#include "platform/thin_line.h"
#include "platform/whole.h"

using Ky::stuPixel;
using platform::ThinLine;

namespace {
// Of the pixels along a highlighted line, forward or backward: two of the first, two of the other.
class HighlightColours {
public:
    HighlightColours(stuPixel colour, stuPixel other, unsigned place = 0, int step = 1)
        : colour_(colour), other_(other), place_(place), step_(static_cast<unsigned>(step)) {
        colour_.reserved = 0;
    }
    void skip(unsigned pixels) { place_ += pixels * step_; }
    stuPixel operator()() { return std::exchange(place_, place_ + step_) & 2 ? other_ : colour_; }

private:
    stuPixel colour_, other_;
    unsigned place_, step_;
};

// Calls draw with the part of a line that lies in a picture of that size, if there is any; needs x1 <= x2. There are
// two calls, so that the compiler makes two loops: the one for the many lines that lie inside needs no calculation
// before.
template <class Draw>
void within(int width, int height, int x1, int y1, int x2, int y2, Draw draw) {
    KY_ASSERT(x1 <= x2);
    if (x1 > x2) return;
    ThinLine line({x1, y1}, {x2, y2}, ThinLine::End::included);
    const auto isInside = [=](int x, int y) { return unsigned(x) < unsigned(width) && unsigned(y) < unsigned(height); };
    if (isInside(x1, y1) && isInside(x2, y2)) return draw(line);
    line.cut({0, 0, width, height});
    if (line.pixelsLeft() > 0) draw(line);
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

void KyDIBSectionDC::DrawHighlight(std::span<const POINT> run, stuPixel colour, stuPixel gap) {
    const bool isSingle = run.size() == 2;  // looks the same drawn either way
    unsigned place = 0;
    for (std::size_t i = 1; i < run.size(); ++i) {
        POINT a = run[i - 1], b = run[i];
        const bool isBackward = a.x > b.x;
        if (isBackward) std::swap(a, b);
        const unsigned end = place + static_cast<unsigned>(ThinLine(a, b).length());
        HighlightColours next(colour, gap, isBackward && !isSingle ? end : place, isBackward && !isSingle ? -1 : 1);
        within(pixelWidth_, pixelHeight_, a.x, a.y, b.x, b.y, [&](const ThinLine& line) {
            next.skip(static_cast<unsigned>(line.first()));
            line.draw(pixels_, pixelWidth_, next);
        });
        place = end;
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

// Each column gets its two nearest pixels where the circle is flat, and each row where it is steep. Only those of the
// picture are looked at, however large the circle is.
void KyDIBSectionDC::FastDrawCircle(int xc, int yc, int r, const stuPixel& colour) {
    const auto draw = [r](int centre, int otherCentre, int last, auto set) {
        const std::int64_t from = std::max<std::int64_t>(0, std::int64_t{centre} - r);
        const std::int64_t to = std::min<std::int64_t>(last, std::int64_t{centre} + r);
        for (std::int64_t at = from; at <= to; ++at) {
            const std::int64_t along = std::abs(at - centre);
            const std::int64_t aside = std::llround(std::sqrt(double((r - along) * (r + along))));
            if (along > aside) continue;
            for (const std::int64_t other : {otherCentre - aside, otherCentre + aside})
                set(static_cast<int>(at), platform::to_int(static_cast<double>(other)));
        }
    };
    draw(xc, yc, Width2(), [&](int x, int y) { SetPixel(x, y, colour); });
    draw(yc, xc, Height2(), [&](int y, int x) { SetPixel(x, y, colour); });
}

void KyDIBSectionDC::FastDrawLine(int x1, int y1, int x2, int y2, const stuPixel& colour) {
    within(pixelWidth_, pixelHeight_, x1, y1, x2, y2,
           [=, this](const ThinLine& line) { line.draw(pixels_, pixelWidth_, [colour] { return colour; }); });
}
void KyDIBSectionDC::FastDrawXorLine(int x1, int y1, int x2, int y2, stuPixel colour) {
    within(pixelWidth_, pixelHeight_, x1, y1, x2, y2,
           [=, this](const ThinLine& line) { line.draw(pixels_, pixelWidth_, HighlightColours(colour, stuPixel())); });
}
void KyDIBSectionDC::FastDrawXorLineForWhite(int x1, int y1, int x2, int y2, stuPixel colour) {
    within(pixelWidth_, pixelHeight_, x1, y1, x2, y2, [=, this](const ThinLine& line) {
        line.draw(pixels_, pixelWidth_, HighlightColours(colour, stuPixel(0xFFFFFF)));
    });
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
