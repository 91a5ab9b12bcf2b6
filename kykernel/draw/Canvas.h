// What units are drawn on: pixels and colours, nothing of records or logic coordinates. Up and down say from where rows
// are counted.
#pragma once
#include <optional>

#include "inc/KyDrawCDC.h"
#include "kykernel/draw/DevicePolygon.h"

namespace draw {
struct SolidArea {
    std::span<const Outline> loops;      // the outer one and its holes
    Ky::stuPixel colour;                 // of the unit
    std::optional<COLORREF> background;  // fills in its place
    std::uint8_t alpha;
    bool isSliver;    // so narrow that only its outline is sure to show
    bool isOutlined;  // in a colour that stands out
    bool isHole;      // of nothing
    bool isCut;       // to the target
};

struct FontCharacter {
    const SpaceData::stuTrueTypePropery& font;
    KtGePoint2d origin, topLeft, bottomRight;  // of its cell, down
};

class Canvas {
public:
    virtual ~Canvas() = default;
    virtual void begin(const Ky::stuLineGraphProperty&, Ky::stuPixel) {}  // before each unit

    virtual KyDrawCDC& target() = 0;  // for what host code and vector graphics draw
    virtual bool isSmooth() const { return false; }

    virtual void dot(POINT up, Ky::stuPixel colour) = 0;
    virtual void thin(std::span<const POINT> up, Ky::stuPixel colour) = 0;  // each point joined to the next
    virtual void viewFrame(std::span<const POINT> up, Ky::stuPixel colour) { thin(up, colour); }  // of a highlight
    virtual void text(std::span<const POINT> up, Ky::stuPixel colour) { thin(up, colour); }
    virtual void wideLine(POINT from, POINT to, Ky::stuPixel colour, int width) = 0;  // down
    virtual void wideRun(std::span<const POINT> down, Ky::stuPixel colour, int width) = 0;
    // The quarters of a closed curve, each from one axis to the other.
    virtual void thinQuarters(std::span<const Points> up, Ky::stuPixel colour) {
        for (const Points& quarter : up) thin(quarter, colour);
    }
    // On a smooth canvas, in place of all these: exact points, of which pixel 0 reaches from 0 to 1.
    virtual void stroke(std::span<const platform::RealPoint> up, Ky::stuPixel colour, int width) {}
    virtual void strokeOutline(std::span<const platform::RealPoint> up, Ky::stuPixel colour) {}
    virtual void polygon(std::span<const POINT> down, Ky::stuPixel colour, bool hasEdge) = 0;
    virtual void area(const SolidArea& area) = 0;

    // A character: its contours as Bezier curves, with an edge; or as polygons, cut to the target.
    virtual void character(const Contours& down, Ky::stuPixel colour) = 0;
    virtual void cutCharacter(std::span<const Outline> down, Ky::stuPixel colour) = 0;
    // What a canvas may have in place of a small character; false: nothing. The box of an upright one, both corners
    // included, or its cell.
    virtual bool smallBox(POINT upFrom, POINT upTo, Ky::stuPixel colour) { return false; }
    virtual bool smallCell(std::span<const POINT> down, Ky::stuPixel colour) { return false; }
    virtual void fontText(const FontCharacter& character, Ky::stuPixel colour) {}  // on a smooth canvas
};
}  // namespace draw
