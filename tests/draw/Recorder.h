// A canvas that tells what it is asked to draw, one line of text a call.
#pragma once
#include <string>
#include <vector>

#include "kykernel/draw/PixelPainter.h"
#include "kykernel/draw/UnitWalk.h"

using namespace kydraw;

// The order of calls is the order of drawing, so a test can compare the whole list. Beginning a
// unit goes to a list of its own and adds no line to the calls.
class Recorder final : public Canvas {
public:
    std::vector<std::string> calls;
    std::vector<unsigned> units;  // the colours that units were begun in

    KyDrawCDC& target() override {  // a context that draws nothing
        // Both are static, so recorders share one context. The wrapper holds the address of the
        // first, which is therefore declared before it and destroyed after it.
        static CDC dc;
        static KyDrawCDC nowhere(&dc, 0, 1);
        return nowhere;
    }
    void begin(const Ky::stuLineGraphProperty&, Ky::stuPixel colour) override { units.push_back(colour.value); }
    void dot(POINT up, Ky::stuPixel) override { tell("dot", {&up, 1}); }
    void thin(std::span<const POINT> up, Ky::stuPixel) override { tell("thin", up); }
    void text(std::span<const POINT> up, Ky::stuPixel) override { tell("text", up); }
    void wideLine(POINT from, POINT to, Ky::stuPixel, int width) override {
        const POINT ends[] = {from, to};
        tell("line of " + std::to_string(width), ends);
    }
    void wideRun(std::span<const POINT> down, Ky::stuPixel, int width) override {
        tell("run of " + std::to_string(width), down);
    }
    void polygon(std::span<const POINT> down, Ky::stuPixel, bool hasEdge) override {
        tell(hasEdge ? "polygon with edge" : "polygon", down);
    }
    void area(const SolidArea& area) override {
        // The first loop is the outer one and must exist; those after it are holes. A square with
        // one hole gives an "area" line and then a "without" line. Fractions are cut off.
        tell("area", truncated(area.loops[0]));
        for (const Outline& hole : area.loops.subspan(1)) tell("without", truncated(hole));
    }
    void character(const Contours& down, Ky::stuPixel) override {
        // A character of two contours, such as an "o", gives two lines.
        for (std::size_t i = 0; i < down.size(); ++i) tell("contour", down[i]);
    }
    void cutCharacter(std::span<const Outline> down, Ky::stuPixel) override {
        for (const Outline& polygon : down) tell("cut contour", truncated(polygon));
    }
    bool smallBox(POINT upFrom, POINT upTo, Ky::stuPixel) override {
        const POINT corners[] = {upFrom, upTo};
        // The comma records the call, then answers true.
        return tell("box", corners), true;
    }
    bool smallCell(std::span<const POINT> down, Ky::stuPixel) override { return tell("cell", down), true; }

private:
    // The call is taken by value and extended: "dot" with the point (3, 4) becomes "dot 3,4".
    void tell(std::string call, std::span<const POINT> points) {
        for (const POINT& p : points) call += " " + std::to_string(p.x) + "," + std::to_string(p.y);
        calls.push_back(call);
    }
};
