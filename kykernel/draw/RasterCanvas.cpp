#include "kykernel/draw/RasterCanvas.h"

#include <algorithm>

#include "platform/surface.h"

namespace kydraw {
RasterCanvas::RasterCanvas(KyDIBSectionDC& bitmap, RasterInk ink, CBrush& pattern, COLORREF background)
    : ContextCanvas(context_, ink == RasterInk::highlight ? &pattern : nullptr),
      bitmap_(bitmap),
      ink_(ink),
      background_(background),
      context_(&bitmap, bitmap.Height2(), 1),
      graphics_(bitmap.GetSafeHdc()) {}

// The constant makes each of these a loop of its own.
template <auto draw>
void RasterCanvas::join(std::span<const POINT> up, Ky::stuPixel colour) {
    for (std::size_t i = 1; i < up.size(); ++i) (bitmap_.*draw)(up[i - 1].x, up[i - 1].y, up[i].x, up[i].y, colour);
}

void RasterCanvas::thin(std::span<const POINT> up, Ky::stuPixel colour) {
    switch (ink_) {
        case RasterInk::plain:
            return join<&KyDIBSectionDC::FastDrawLineEx>(up, colour);
        case RasterInk::cutAtStrip:
            return join<&KyDIBSectionDC::FastDrawLineWithClipEx>(up, colour);
        case RasterInk::highlight:
            return bitmap_.DrawHighlight(up, colour, Ky::stuPixel(platform::pixelOf(background_)));
    }
}

void RasterCanvas::text(std::span<const POINT> up, Ky::stuPixel colour) {
    if (!isHighlight()) return thin(up, colour);
    bitmap_.DrawHighlight(up, colour, Ky::stuPixel(platform::pixelOf(gapColour(colour))));
}

// A view from afar may have very many of one width, and a pen of the context would work out the disc for each.
void RasterCanvas::spot(POINT down, Ky::stuPixel colour, int width) {
    constexpr int kMost = 1 << 15, kFar = 1 << 30;  // pixels: covers any view; outside any view
    width = std::min(width, kMost);
    if (width != discWidth_) {
        const POINT middle[] = {{0, 0}, {0, 0}};
        disc_.clear();
        platform::addLines(disc_, {-width, -width, width, width}, middle, width);
        discWidth_ = width;
    }
    const int x = std::clamp<int>(down.x, -kFar, kFar), up = bitmap_.Height2() - std::clamp<int>(down.y, -kFar, kFar);
    for (const platform::Run& row : disc_)
        bitmap_.FastRectFill(x + row.left, up - row.y, x + row.right - 1, up - row.y, colour);
}

// A brush and a pen of the context would take as long as a small polygon.
void RasterCanvas::polygon(std::span<const POINT> down, Ky::stuPixel colour, bool hasEdge) {
    if (hasEdge || isHighlight()) return ContextCanvas::polygon(down, colour, hasEdge);
    const Gdiplus::SolidBrush brush(colour.opaque());
    graphics_.FillPixels(&brush, down);
}

// The pattern has nothing on every other diagonal, and a thin area may lie on a single one.
static bool mayMissPattern(const SolidArea& area) {
    constexpr double kThick = 2;  // pixels
    const bool hasFaultyHoles = area.loops.size() > 1 && !area.thin().areKept;
    return !hasFaultyHoles && !(platform::extentOf(area.loops).thickness() >= kThick);  // not a number for a dot
}

void RasterCanvas::area(const SolidArea& area) {
    if (!isHighlight()) return blendArea(graphics_, area);
    const bool isLine = area.isLine();
    if (!isLine) mayMissPattern(area) ? dashes(area) : ContextCanvas::area(area);
    if (!area.isOutlined && !isLine && !area.isHead()) return;
    const bool isLost = area.isOutlined && area.colour.colourRef() == area.ground;
    const bool isDot = platform::extentOf(area.loops.first(1)).border == 0;
    if (isDot && !isLine && !isLost) return;  // an outline would hide that the pixel is selected
    Points outline = truncated(area.loops[0]);
    outline.push_back(outline.front());
    const Ky::stuPixel colour = isLost ? Ky::stuPixel(platform::pixelOf(area.outlineColour())) : area.colour;
    text(upward(std::move(outline), bitmap_.Height()), colour);
}

// Along it, in whichever direction, two pixels show and two don't. Of what reaches far beyond the target, they are
// counted from the target's corner, as by a brush: so those of a place that is drawn anew meet those beside.
void RasterCanvas::dashes(const SolidArea& area) {
    constexpr int kShort = 2;  // pixels in a row: there the area leads from row to row
    RECT box = area.box();
    if (area.isFar) box.left -= kShort, box.right += kShort;  // or the target's border would make rows short
    const auto pixels = platform::Area::of(area.loops, platform::Fill::holes, box, area.thin());
    const Ky::stuPixel own(platform::pixelOf(area.colour.colourRef())), gap(platform::pixelOf(gapColour(area.colour)));
    // A single pixel takes the middle of both, so that many of them are as bright as a larger area.
    if (pixels.pixels() == 1)
        return bitmap_.SetPixel(pixels.bounds().left, bitmap_.Height2() - pixels.top(),
                                Ky::stuPixel(platform::blended(gap.value, own.value | 0x80000000)));
    const Ky::stuPixel colours[] = {gap, own, own, gap};  // so that two pixels look selected, too
    for (int y = pixels.top(); y < pixels.bottom(); ++y)
        for (const auto& [left, right] : pixels.row(y))
            for (int x = left; x < right; ++x) {
                const int place = !area.isFar ? x - left + y - pixels.top() : right - left > kShort ? x : y;
                bitmap_.SetPixel(x, bitmap_.Height2() - y, colours[place & 3]);
            }
}

void RasterCanvas::letter(std::span<const Outline> down, std::span<const Outline> underline, Ky::stuPixel colour) {
    const Gdiplus::SolidBrush brush(colour.opaque());
    for (const auto& part : {down, underline})
        if (!part.empty()) graphics_.FillPixels(&brush, part, platform::Fill::winding, {.areKept = true});
}

bool RasterCanvas::smallBox(POINT upFrom, POINT upTo, Ky::stuPixel colour) {
    if (isHighlight()) return false;
    bitmap_.FastRectFill(upFrom.x, upFrom.y, upTo.x, upTo.y, colour);
    return true;
}

// So much of the own colour that small letters can be read, and so little that the pattern shows.
COLORREF RasterCanvas::gapColour(Ky::stuPixel colour) const {
    const COLORREF own = colour.colourRef();
    COLORREF mixed = 0;
    for (int shift = 0; shift < 24; shift += 8)
        mixed |= ((own >> shift & 0xFF) + 2 * (background_ >> shift & 0xFF)) / 3 << shift;
    return mixed;
}
}  // namespace kydraw
