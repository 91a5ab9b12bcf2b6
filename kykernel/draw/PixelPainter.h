// Draws units on a canvas, in whole pixels: lines, areas and letters.
#pragma once
#include "kykernel/draw/Canvas.h"
#include "kykernel/draw/UnitPainter.h"

namespace draw {
class PixelPainter final : public UnitPainter {
public:
    PixelPainter(const LayerRules& rules, const ViewMap& map, const Frame& frame, Canvas& canvas,
                 const Gdiplus::Brush* mark = nullptr)
        : UnitPainter(rules, map, frame, canvas.target(), false, mark), canvas_(canvas) {}
    void dot(const Job& job) override;

private:
    void begin(const Job& job) override { canvas_.begin(job.property, job.colour); }
    // As wide as the job; on a highlight a wide line has the thin one on top.
    void line(const Coords<unsigned>& ends, const Job& job) override;
    void pairs(const Run* first, const Job& job) override;
    void runs(const Run* first, const Job& job) override;
    void text(const Run* first, const Job& job) override;
    void quarters(const Job& job) override;
    void lineFill(const Job& job) override;
    void dashedLineFill(const Job& job) override;
    void arcFill(const Job& job) override;
    void solidFill(const Job& job) override;
    void character(const Job& job) override;
    void outline(std::span<const POINT> up, Ky::stuPixel colour) override { canvas_.thin(up, colour); }
    void viewFrame(std::span<const POINT> up, Ky::stuPixel colour) override { canvas_.viewFrame(up, colour); }
    void polygon(std::span<const POINT> points, const Job& job, bool hasEdge = false);

    const bool isUpright_ = map_.isUpright();
    Canvas& canvas_;
    Points points_;
    Contours contours_;
    Loops loops_;
};
}  // namespace draw
