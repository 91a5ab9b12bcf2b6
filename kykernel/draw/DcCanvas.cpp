#include "kykernel/draw/DcCanvas.h"

#include <algorithm>

namespace kydraw {
using platform::RealPoint;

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

void DcCanvas::centreLine(std::span<const POINT> up, Ky::stuPixel colour, int width) {
    CPen pen(PS_SOLID, width, penColour(colour));
    join(up, pen);
}
void DcCanvas::text(std::span<const POINT> up, Ky::stuPixel colour) {
    const std::unique_ptr<CPen> pen(target_.CreatePen(colour));
    join(up, *pen);
}
void DcCanvas::join(std::span<const POINT> up, CPen& pen) {
    CPen* const before = target_.SelectPen(&pen);
    if (up.size() > 1) {
        target_.MoveTo(up[0].x, up[0].y);
        eachPiece(up, [&](POINT, POINT to) { target_.LineTo(to.x, to.y); });
        // A thin pen leaves the end out, where another line may end, too.
        if (!isXor()) target_.LineTo(up.back().x, up.back().y);
    }
    target_.SelectPen(before);
}

// XOR takes away what two lines both paint: so they are one region.
void DcCanvas::wideLines(std::span<const POINT> down, Ky::stuPixel colour, int width) {
    if (isHostsOwn() || !isXor()) return Canvas::wideLines(down, colour, width);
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

void DcCanvas::area(const SolidArea& area) {
    if (isHostsOwn() && area.isHole) return;
    if (isHostsOwn()) return opaque(area, area.loops.first(1));
    if (isBlinking()) return blinking(area);
    const auto changesRow = [&](RealPoint p) { return p.y != area.loops[0][0].y; };
    if (std::ranges::any_of(area.loops[0], changesRow)) return ContextCanvas::area(area);
    // What lies within a single row is drawn in the one above, like the lowest row of thicker areas: so those that lie
    // side by side, as in a gradient, end alike.
    Outline above = area.loops[0];
    for (RealPoint& p : above) p.y -= 1;
    SolidArea moved = area;
    moved.loops = {&above, 1};
    ContextCanvas::area(moved);
}
// As the view draws it. Smoothed areas reach a little further, thin ones more so: an outline covers that.
void DcCanvas::blinking(const SolidArea& area) {
    if (isXor()) return ContextCanvas::area(area);
    SolidArea own = area;
    own.colour = Ky::stuPixel(platform::pixelOf(target_.GetDrawColor()));
    own.erases = false;
    if (isSmooth_) return opaque(own, area.loops, platform::extentOf(area.loops).thickness() < 1 ? 1.5 : 1);
    opaque(own, area.loops.first(area.isOutlined ? 1 : 0));
}
void DcCanvas::opaque(SolidArea area, std::span<const Outline> outlined, double width) {
    area.alpha = 255;
    area.isOutlined = false;
    Gdiplus::Graphics graphics(target_.GetSafeHdc());
    blendArea(graphics, area);
    outline(graphics, outlined, area.fillColour(), width);
}

bool DcCanvas::smallBox(POINT upFrom, POINT upTo, Ky::stuPixel colour) {
    if (!isBlinking() || isSmooth_) return false;
    const int low = target_.flipped(upFrom.y), top = target_.flipped(upTo.y);
    const POINT corners[] = {{upFrom.x, low}, {upTo.x, low}, {upTo.x, top}, {upFrom.x, top}};
    return polygon(corners, colour, true), true;
}
bool DcCanvas::smallCell(std::span<const POINT> down, Ky::stuPixel colour) {
    if (isBlinking()) polygon(down, colour, true);
    return isBlinking();
}
void DcCanvas::letter(std::span<const Outline> down, std::span<const Outline> underline, Ky::stuPixel colour) {
    const RECT box{0, 0, target_.GetWidth(), target_.GetHeight()};
    const platform::Thin thin{.areKept = true};
    CRgn letter, line;
    letter.CreateFiguresRgn(down, platform::Fill::winding, box, thin);
    CBrush brush(penColour(colour));
    target_.FillRgn(letter, &brush);
    if (underline.empty() || !line.CreateFiguresRgn(underline, platform::Fill::winding, box, thin)) return;
    line.CombineRgn(&line, &letter, RGN_DIFF);  // XOR takes away what both paint
    target_.FillRgn(line, &brush);
}
}  // namespace kydraw
