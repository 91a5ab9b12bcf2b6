// The memory bitmap as a canvas: for the object layer, its strips, and highlights.
#pragma once
#include "inc/KyDisplayDC.h"
#include "kykernel/draw/Canvas.h"

// How thin lines are drawn.
enum class RasterInk { plain, cutAtStrip, dashed, dashedOnWhite };

class RasterCanvas final : public Canvas {
public:
    RasterCanvas(KyDIBSectionDC& bitmap, RasterInk ink) : bitmap_(bitmap), ink_(ink) {}
    void dot(POINT up, Ky::stuPixel colour) override { bitmap_.SetPixel(up.x, up.y, colour); }
    void thin(std::span<const POINT> up, Ky::stuPixel colour) override;
    void wideLine(POINT from, POINT to, Ky::stuPixel colour, int width) override {
        bitmap_.DrawLineExShowWidth(from.x, from.y, to.x, to.y, colour, width);
    }
    void wideRun(std::span<const POINT> down, Ky::stuPixel colour, int width) override {
        bitmap_.DrawLinesShowWidth(down.data(), static_cast<int>(down.size()), colour, width);
    }

private:
    KyDIBSectionDC& bitmap_;
    RasterInk ink_;
};
