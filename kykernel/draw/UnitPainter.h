// Draws one unit by its kind: from its record, through a view map, onto a canvas.
#pragma once
#include "kykernel/draw/Canvas.h"
#include "kykernel/draw/LayerRules.h"
#include "kykernel/draw/ViewMap.h"

namespace Gdiplus {
class Brush;
}

namespace draw {
struct Job {  // one unit, as the walk hands it on
    const SpaceData::stuGraphUnitHead& unit;
    const Ky::stuLineGraphProperty& property;
    Ky::stuPixel colour;  // what it is drawn in
    int width;            // of its lines, in pixels; 1 or less is thin
    bool isShown;         // false: a hidden viewport

    Job thin() const { return {unit, property, colour, 1, isShown}; }
};

class UnitPainter {
public:
    // Mark: what highlighted pictures are framed with.
    UnitPainter(const LayerRules& rules, const ViewMap& map, const Frame& frame, Canvas& canvas,
                const Gdiplus::Brush* mark = nullptr)
        : rules_(rules), map_(map), frame_(frame), canvas_(canvas), mark_(mark) {}
    void dot(const Job& job);
    void unit(const Job& job);

private:
    // As wide as the job; on a highlight a wide line has the thin one on top.
    void line(const Coords<unsigned>& ends, const Job& job);
    void pairs(const SpaceData::stuPointRunUnit* first, const Job& job);
    void runs(const SpaceData::stuPointRunUnit* first, const Job& job);
    void quarters(const Job& job);
    void text(const SpaceData::stuPointRunUnit* first, const Job& job);  // always thin
    // The same on a smooth canvas.
    void smoothRuns(const SpaceData::stuPointRunUnit* first, const Job& job);
    void smoothPairs(const SpaceData::stuPointRunUnit* first, const Job& job);
    void smoothDots(const SpaceData::stuPointRunUnit& run, const Job& job);
    void smoothStroke(std::span<const platform::RealPoint> up, const Job& job);
    template <class Number>
    void smoothOutline(const Coords<Number>& outline, const Job& job);

    void lineFill(const Job& job);
    void dashedLineFill(const Job& job);
    void arcFill(const Job& job);
    void solidFill(const Job& job);
    void character(const Job& job);

    void image(const Job& job);
    void document(const Job& job);
    void ownerDrawn(const Job& job);
    void gridMark(const Job& job);
    template <class Band>
    void centreLine(const Band& band, const Job& job);
    int pixels(double length) const { return platform::to_int(map_.length(length)); }
    void polygon(const Points& points, const Job& job, bool hasEdge = false);

    const LayerRules& rules_;
    const ViewMap& map_;
    const Frame frame_;
    const bool isTurned_ = map_.isTurned(), isUpright_ = map_.isUpright();
    // Points are stored in whole logic units: lines within so many pixels of it are level or upright.
    const double slack_ = std::min(map_.length(1.5), 0.01);
    Canvas& canvas_;
    const Gdiplus::Brush* const mark_;
    Points points_;
    Outline exact_, fitted_;  // of one smoothed stroke
    Contours contours_;
    Loops loops_;
};
}  // namespace draw
