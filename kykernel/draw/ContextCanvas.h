// Draws through the draw target of a device context, with pens and brushes: what all canvases have in common.
#pragma once
#include "kykernel/draw/Canvas.h"
#include "platform/vector.h"

namespace kydraw {
// What lies in the box; null without any points.
std::unique_ptr<CRgn> regionOf(const Outline& outline, const RECT& box = platform::Area::everywhere);
Gdiplus::GraphicsPath pathOf(const Outline& outline);
// Adds the polygons to the open path of the target.
void addPolygons(KyDrawCDC& target, std::span<const Outline> polygons);
// Joins the points by a pen of the target.
void drawPath(KyDrawCDC& target, std::span<const POINT> down, COLORREF colour, int width);
// Fills the area by its alpha, with an outline where it asks for one.
void blendArea(Gdiplus::Graphics& graphics, const SolidArea& area);
void outline(Gdiplus::Graphics& graphics, std::span<const Outline> loops, COLORREF colour, double width = 1);

class ContextCanvas : public Canvas {
public:
    KyDrawCDC& target() override { return target_; }
    void dot(POINT up, Ky::stuPixel colour) override { target_.DrawPixel(up.x, up.y, colour); }
    void wideLine(POINT from, POINT to, Ky::stuPixel colour, int width) override {
        target_.DrawLineShowWidth(from.x, from.y, to.x, to.y, colour, width);
    }
    void wideRun(std::span<const POINT> down, Ky::stuPixel colour, int width) override {
        // The host's targets are compiled with this parameter, though none of them changes the points.
        target_.DrawLinesShowWidth(const_cast<POINT*>(down.data()), static_cast<int>(down.size()), colour, width);
    }
    void polygon(std::span<const POINT> down, Ky::stuPixel colour, bool hasEdge) override;
    void area(const SolidArea& area) override;
    void character(const Contours& down, Ky::stuPixel colour) override;
    void cutCharacter(std::span<const Outline> down, Ky::stuPixel colour) override;

protected:
    // With a pattern, areas and their edges are drawn in it instead of a solid colour.
    explicit ContextCanvas(KyDrawCDC& target, CBrush* pattern = nullptr) : target_(target), pattern_(pattern) {}
    virtual COLORREF penColour(Ky::stuPixel colour) const { return colour.colourRef(); }
    virtual COLORREF gapColour(Ky::stuPixel) const { return 0; }  // the second colour of the pattern
    bool isXor() const { return target_.GetCDC()->GetROP2() == R2_XORPEN; }

    KyDrawCDC& target_;

private:
    class AreaBrush;
    class Tools;
    std::unique_ptr<CRgn> regionOf(const SolidArea& area) const;  // null: there is nothing to fill
    void fillPath(Ky::stuPixel colour, bool hasEdge);             // ends the open path and fills it

    CBrush* const pattern_;
};
}  // namespace kydraw
