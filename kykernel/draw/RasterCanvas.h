// The memory bitmap as a canvas: for the object layer and highlights.
#pragma once
#include "inc/KyDisplayDC.h"
#include "kykernel/draw/ContextCanvas.h"

namespace kydraw {
// How thin lines are drawn. Only hosts ask for lines cut at a strip. Those of highlights are dashed, and everything
// else has a pattern.
enum class RasterInk { plain, cutAtStrip, highlight };

class RasterCanvas final : public ContextCanvas {
public:
    RasterCanvas(KyDIBSectionDC& bitmap, RasterInk ink, CBrush& pattern, COLORREF background);
    void dot(POINT up, Ky::stuPixel colour) override { bitmap_.SetPixel(up.x, up.y, colour); }
    void thin(std::span<const POINT> up, Ky::stuPixel colour) override;
    void text(std::span<const POINT> up, Ky::stuPixel colour) override;
    void wideLine(POINT from, POINT to, Ky::stuPixel colour, int width) override {
        bitmap_.DrawLineExShowWidth(from.x, from.y, to.x, to.y, colour, width);
    }
    void spot(POINT down, Ky::stuPixel colour, int width) override;
    void wideRun(std::span<const POINT> down, Ky::stuPixel colour, int width) override {
        bitmap_.DrawLinesShowWidth(down.data(), static_cast<int>(down.size()), colour, width);
    }
    void polygon(std::span<const POINT> down, Ky::stuPixel colour, bool hasEdge) override;
    void area(const SolidArea& area) override;
    bool hasLetters() const override { return !isHighlight(); }
    void letter(std::span<const Outline> down, std::span<const Outline> underline, Ky::stuPixel colour) override;
    bool smallBox(POINT upFrom, POINT upTo, Ky::stuPixel colour) override;
    bool smallCell(std::span<const POINT> down, Ky::stuPixel colour) override {
        return polygon(down, colour, true), true;
    }

private:
    template <auto draw>
    void join(std::span<const POINT> up, Ky::stuPixel colour);
    void dashes(const SolidArea& area);
    bool isHighlight() const { return ink_ == RasterInk::highlight; }
    COLORREF gapColour(Ky::stuPixel colour) const override;

    KyDIBSectionDC& bitmap_;
    const RasterInk ink_;
    const COLORREF background_;
    KyDrawCDC context_;
    Gdiplus::Graphics graphics_;
    std::vector<platform::Run> disc_;  // the pixels of a spot round (0, 0)
    int discWidth_ = 0;
};
}  // namespace kydraw
