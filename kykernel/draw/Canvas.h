// What units are drawn on in whole pixels: pixels and colours, nothing of records or logic coordinates. `up` means that
// rows are counted from the bottom, and `down` from the top.
#pragma once
#include "inc/KyDrawCDC.h"
#include "kykernel/draw/DevicePolygon.h"

namespace kydraw {
class Canvas {
public:
    virtual ~Canvas() = default;
    virtual void begin(const Ky::stuLineGraphProperty&, Ky::stuPixel) {}  // before each unit

    virtual KyDrawCDC& target() = 0;  // for what host code and vector graphics draw

    virtual void dot(POINT up, Ky::stuPixel colour) = 0;
    virtual void thin(std::span<const POINT> up, Ky::stuPixel colour) = 0;  // each point joined to the next
    // So many pixels wide on paper, where thin lines are as wide as their line weight.
    virtual void centreLine(std::span<const POINT> up, Ky::stuPixel colour, int width) { thin(up, colour); }
    virtual void text(std::span<const POINT> up, Ky::stuPixel colour) { thin(up, colour); }
    virtual void wideLine(POINT from, POINT to, Ky::stuPixel colour, int width) = 0;  // down
    // A wide line without length.
    virtual void spot(POINT down, Ky::stuPixel colour, int width) { wideLine(down, down, colour, width); }
    // One line for every two points.
    virtual void wideLines(std::span<const POINT> down, Ky::stuPixel colour, int width) {
        for (std::size_t i = 1; i < down.size(); i += 2) wideLine(down[i - 1], down[i], colour, width);
    }
    virtual void wideRun(std::span<const POINT> down, Ky::stuPixel colour, int width) = 0;
    // The quarters of a closed curve, each from one axis to the other.
    virtual void thinQuarters(std::span<const Points> up, Ky::stuPixel colour) {
        for (const Points& quarter : up) thin(quarter, colour);
    }
    virtual void polygon(std::span<const POINT> down, Ky::stuPixel colour, bool hasEdge) = 0;
    virtual void area(const SolidArea& area) = 0;

    // A character in one colour, by exact contours: whole numbers are the middles of pixels. False: it can't draw that,
    // and gets the character as below.
    virtual bool hasLetters() const { return false; }
    virtual void letter(std::span<const Outline> down, std::span<const Outline> underline, Ky::stuPixel colour) {}
    virtual bool addsEdges() const { return false; }  // to letters: it gets the character as below, too
    // A character: its contours as Bezier curves, with an edge; or as polygons, cut to the target.
    virtual void character(const Contours& down, Ky::stuPixel colour) = 0;
    virtual void cutCharacter(std::span<const Outline> down, Ky::stuPixel colour) = 0;
    // A canvas may draw a small character as a box: by two corners, which both belong to it, when it stands upright,
    // else by its cell. False: it drew nothing, and the character is drawn as usual.
    virtual bool smallBox(POINT upFrom, POINT upTo, Ky::stuPixel colour) { return false; }
    virtual bool smallCell(std::span<const POINT> down, Ky::stuPixel colour) { return false; }
};
}  // namespace kydraw
