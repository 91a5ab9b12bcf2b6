#include "kykernel/draw/DcCanvas.h"

#include <algorithm>

namespace kydraw {
// Targets take colour and width from the record of the current unit.
void DcCanvas::begin(const Ky::stuLineGraphProperty& property, Ky::stuPixel colour) {
    property_ = &property;
    if (property.pColor->value == colour.value) return target_.SetLineGraphProperty(&property);
    recoloured_ = property;
    recoloured_.color = colour;
    recoloured_.pColor = &recoloured_.color;
    target_.SetLineGraphProperty(&recoloured_);
}
DcCanvas::~DcCanvas() {
    if (property_) target_.SetLineGraphProperty(property_);
}

// Calls draw with the pieces between the points. One without length would paint a pixel that belongs to the next piece
// too, and XOR takes away what is painted twice: so it comes only when the line has no other pixel.
template <class Draw>
static void eachPiece(std::span<const POINT> line, Draw draw) {
    bool hasPixels = false;
    for (std::size_t i = 1; i < line.size(); ++i)
        if (line[i] != line[i - 1]) draw(line[i - 1], line[i]), hasPixels = true;
    if (!hasPixels && line.size() > 1) draw(line[0], line[0]);
}

void DcCanvas::thin(std::span<const POINT> up, Ky::stuPixel colour) {
    eachPiece(up, [&](POINT from, POINT to) { target_.DrawLine(from.x, from.y, to.x, to.y, colour); });
}

void DcCanvas::text(std::span<const POINT> up, Ky::stuPixel colour) {
    const std::unique_ptr<CPen> pen(target_.CreatePen(colour));
    CPen* const before = target_.SelectPen(pen.get());
    if (up.size() > 1) {
        target_.MoveTo(up[0].x, up[0].y);
        eachPiece(up, [&](POINT, POINT to) { target_.LineTo(to.x, to.y); });
    }
    target_.SelectPen(before);
}

// XOR takes away what two lines both paint: so they are one region.
void DcCanvas::wideLines(std::span<const POINT> down, Ky::stuPixel colour, int width) {
    if (isHostsOwn() || target_.GetCDC()->GetROP2() != R2_XORPEN) return Canvas::wideLines(down, colour, width);
    CRgn region;
    region.CreateLinesRgn(down, width, {0, 0, target_.GetWidth(), target_.GetHeight()});
    CBrush brush(penColour(colour));
    target_.FillRgn(region, &brush);
}

// All quarters grow side by side: a host that derives its own target gets their lines in this order. On other targets
// every other quarter runs backward: since a line has no pixel at its end, they then have each pixel of the curve once.
void DcCanvas::thinQuarters(std::span<const Points> up, Ky::stuPixel colour) {
    bool hasPixels = false;
    for (std::size_t i = 1; i < up[0].size(); ++i)
        for (std::size_t k = 0; k < up.size(); ++k) {
            POINT piece[] = {up[k][i - 1], up[k][i]};
            if (piece[0] == piece[1]) continue;
            if (k % 2 && !isHostsOwn()) std::swap(piece[0], piece[1]);
            thin(piece, colour);
            hasPixels = true;
        }
    if (!hasPixels) thin({up[0].data(), 2}, colour);
}

// Pixels may miss the inside of such an area, or the walls of one with holes, but not its outline.
static bool isThinnerThanAPixel(const SolidArea& area) {
    constexpr double kThick = 4;  // pixels: rounding adds less to a thin one
    if (platform::extentOf(area.loops).thickness() > kThick) return false;
    std::vector<Outline> exact;
    for (const auto* loop = &area.border; exact.size() < area.loops.size(); loop = loop->next) {
        Outline& outline = exact.emplace_back(loop->count);
        for (unsigned i = 0; i < loop->count; ++i) outline[i] = {loop->x[i], loop->y[i]};
    }
    const platform::Extent extent = platform::extentOf(exact);
    const bool isFault = exact.size() > 1 && extent.area <= 0;  // the hole is as large as the area
    if (isFault || platform::settled(extent.thickness() * area.scale) >= 1) return false;
    // A valve's sign crosses itself, so its halves take each other away in the extent, as does a hole that lies beside
    // the area. Their pixels tell: what is thinner than one has up to 1.42 across, when it lies aslant.
    constexpr double kMost = 1.5;
    const double length = extent.border * area.scale / 2;
    return platform::Area::of(area.loops, platform::Fill::holes, area.box()).pixels() <= kMost * length;
}

// Leaves out the last column and row, as areas do: so those that lie side by side, as in a gradient, end alike. What
// lies within a single row is drawn in the one above, like the lowest row of thicker areas.
void DcCanvas::thinOutline(const SolidArea& area) {
    Points outline = truncated(area.loops[0]);
    const auto [left, right] = std::ranges::minmax(outline, {}, &POINT::x);
    const int column = std::max(left.x, platform::to_int(right.x - 1.0));
    const int row = platform::to_int(std::ranges::max(outline, {}, &POINT::y).y - 1.0);
    for (POINT& p : outline) p = {std::min(p.x, column), std::min(p.y, row)};
    outline.push_back(outline.front());
    drawPath(target_, outline, area.erases ? area.ground : penColour(area.colour), 1);
}

void DcCanvas::area(const SolidArea& area) {
    if (!isHostsOwn()) {
        const bool isXor = target_.GetCDC()->GetROP2() == R2_XORPEN;  // takes away what fill and outline both paint
        const bool isThin = !isXor && isThinnerThanAPixel(area);
        SolidArea inside = area;
        inside.isFar = area.isFar || isThin;  // a hole that covers all pixels stays a hole
        ContextCanvas::area(inside);
        if (isThin) thinOutline(area);
        return;
    }
    if (area.isHole) return;
    SolidArea opaque = area;
    opaque.alpha = 255;
    opaque.isNarrow = true;  // an outline in its own colour
    opaque.isOutlined = false;
    Gdiplus::Graphics graphics(target_.GetSafeHdc());
    blendArea(graphics, opaque);
}
}  // namespace kydraw
