// Draws one unit by its kind. What looks the same in whole pixels and smoothed is drawn here: pictures, embedded
// documents, what the host draws itself, grid marks and viewports. Lines, areas and letters are left to PixelPainter
// and ExactPainter.
#pragma once
#include "inc/KyDrawCDC.h"
#include "kykernel/draw/DevicePolygon.h"
#include "kykernel/draw/LayerRules.h"

namespace Gdiplus {
class Brush;
}

namespace kydraw {
struct Job {  // one unit, as the walk hands it on
    const SpaceData::stuGraphUnitHead& unit;
    const Ky::stuLineGraphProperty& property;
    Ky::stuPixel colour;  // what it is drawn in
    int width;            // of its lines, in pixels; 1 is thin
    bool isShown;         // false: a hidden viewport
    int paperWidth = 0;   // of thin lines on paper; 0: they follow the line weight

    Job thin() const { return {unit, property, colour, 1, isShown}; }
    // The centre line of a wide polyline that is too thin to fill.
    Job centreLine(double width) const { return {unit, property, colour, 1, isShown, width < 1.5 ? 1 : 2}; }
};

class UnitPainter {
public:
    UnitPainter(const UnitPainter&) = delete;
    UnitPainter& operator=(const UnitPainter&) = delete;
    virtual ~UnitPainter() = default;
    void unit(const Job& job);
    virtual void dot(const Job& job) = 0;
    // The content is drawn on the memory bitmap and on paper, elsewhere the frame alone. The display that is shown
    // keeps the target's smoothing afterwards.
    void viewPort(const SpaceData::stuViewPortPropery& record, Ky::stuPixel colour, bool hasFrame);

protected:
    using Run = SpaceData::stuPointRunUnit;
    // mark: the brush that frames highlighted pictures.
    UnitPainter(const LayerRules& rules, const ViewMap& map, const Frame& frame, KyDrawCDC& target, bool isSmooth,
                const Gdiplus::Brush* mark = nullptr)
        : rules_(rules), map_(map), frame_(frame), target_(target), isSmooth_(isSmooth), mark_(mark) {}

    virtual void begin(const Job&) {}  // before each unit
    virtual void line(const Coords<unsigned>& ends, const Job& job) = 0;
    virtual void pairs(const Run* first, const Job& job) = 0;  // a line between each two points
    virtual void runs(const Run* first, const Job& job) = 0;
    virtual void text(const Run* first, const Job& job) = 0;  // always thin
    virtual void quarters(const Job& job) = 0;
    virtual void lineFill(const Job& job) = 0;
    virtual void dashedLineFill(const Job& job) = 0;
    virtual void arcFill(const Job& job) = 0;
    virtual void solidFill(const Job& job) = 0;
    virtual void character(const Job& job) = 0;
    // A thin frame round what the host draws, and round highlighted viewports.
    virtual void outline(std::span<const POINT> up, Ky::stuPixel colour) = 0;

    // Draws the centre line of a wide segment, where the segment is too thin to fill.
    template <class Band>
    void centreLine(const Band& band, const Job& job) {
        const unsigned x[] = {band.lineX1, band.lineX2}, y[] = {band.lineY1, band.lineY2};
        if (band.lineX1 != SpaceData::c_uiInvalidCoordinateValue) line({2, x, y}, job);
    }
    // The width of a wide polyline, in pixels. It is stored as a whole number of logic units, rounded down, so one more
    // is added.
    double shownWidth(double width) const { return map_.length(width + 1); }

    const LayerRules& rules_;
    const ViewMap& map_;
    const Frame frame_;

private:
    // May the unit paint within the clip? It is worth asking for units that take long to turn into pixels.
    bool isVisible(const SpaceData::stuGraphUnitHead& unit) const;
    void image(const Job& job);
    void document(const Job& job);
    void ownerDrawn(const Job& job);
    void gridMark(const Job& job);

    KyDrawCDC& target_;    // for what host code and vector graphics draw
    const bool isSmooth_;  // whether viewports show their content smoothed
    const Gdiplus::Brush* const mark_;
};
}  // namespace kydraw
