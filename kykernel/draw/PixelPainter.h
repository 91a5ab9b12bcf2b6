// Draws units on a canvas, in whole pixels: lines, areas and letters.
#pragma once
#include "kykernel/draw/Canvas.h"
#include "kykernel/draw/UnitPainter.h"

namespace kydraw {
class PixelPainter final : public UnitPainter {
public:
    // Viewports may show their content smoothed all the same, as when they are highlighted in a smoothed view.
    PixelPainter(const LayerRules& rules, const ViewMap& map, const Frame& frame, Canvas& canvas, bool isSmooth = false,
                 const Gdiplus::Brush* mark = nullptr)
        : UnitPainter(rules, map, frame, canvas.target(), isSmooth, mark), canvas_(canvas) {}
    void dot(const Job& job) override;

private:
    void begin(const Job& job) override {
        canvas_.begin(job.property, job.colour);
        place_ = 0;
    }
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
    void polygon(std::span<const POINT> points, const Job& job, bool hasEdge = false);
    void thin(std::span<const POINT> up, const Job& job);
    void thinPairs(std::span<POINT> up, const Job& job);
    // In pixels: the centre line stands for a wide polyline that is thinner.
    double leastFilled() const { return rules_.onPaper ? 2 : 1; }

    const bool isUpright_ = map_.isUpright();
    Canvas& canvas_;
    int place_ = 0;  // of the unit's next short dash among four in a row
    Points points_;
    Contours contours_;
    Loops loops_;
};
}  // namespace kydraw
