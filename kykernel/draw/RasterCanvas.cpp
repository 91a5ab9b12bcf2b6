#include "kykernel/draw/RasterCanvas.h"

namespace draw {
RasterCanvas::RasterCanvas(KyDIBSectionDC& bitmap, RasterInk ink, CBrush& pattern)
    : ContextCanvas(context_, ink >= RasterInk::dashed ? &pattern : nullptr),
      bitmap_(bitmap),
      ink_(ink),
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
        case RasterInk::dashed:
        case RasterInk::dashedOnWhite:
            return bitmap_.DrawHighlight(up, colour, ink_ == RasterInk::dashedOnWhite);
    }
}

// Dashed on white only.
void RasterCanvas::viewFrame(std::span<const POINT> up, Ky::stuPixel colour) {
    ink_ == RasterInk::dashedOnWhite ? thin(up, colour) : join<&KyDIBSectionDC::FastDrawLineEx>(up, colour);
}

// A brush and a pen of the context would take as long as a small polygon.
void RasterCanvas::polygon(std::span<const POINT> down, Ky::stuPixel colour, bool hasEdge) {
    if (hasEdge || isHighlight()) return ContextCanvas::polygon(down, colour, hasEdge);
    const Gdiplus::SolidBrush brush(colour.opaque());
    graphics_.FillPixels(&brush, down);
}

void RasterCanvas::area(const SolidArea& area) {
    if (!isHighlight()) return blendArea(graphics_, area);
    ContextCanvas::area(area);
    if (!area.isSliver) return;
    Points outline = truncated(area.loops[0]);
    outline.push_back(outline.front());
    thin(upward(std::move(outline), bitmap_.Height()), area.colour);
}

bool RasterCanvas::smallBox(POINT upFrom, POINT upTo, Ky::stuPixel colour) {
    if (isHighlight()) return false;
    bitmap_.FastRectFill(upFrom.x, upFrom.y, upTo.x, upTo.y, colour);
    return true;
}

// On white, black would make the pattern a black area.
COLORREF RasterCanvas::brushColour(Ky::stuPixel colour) const {
    return ink_ == RasterInk::dashedOnWhite && colour.value == 0 ? 0xFFFFFF : colour.colourRef();
}
}  // namespace draw
