// The middle lines of the strokes that a shape is made of: every side moves inwards by half the width of the stroke
// that it bounds, and then lies on the stroke's middle line, as the opposite side does.
#pragma once
#include "fonts/Outline.h"

struct StrokeStyle {
    double inset;       // how far the strokes end before the shape does
    double closeness;   // how far the strokes may lie beside the middle lines
    double apart;       // lines that lie nearer to each other are one
    bool hasDots;       // what is as wide as high is a dot, and no short stroke
    double dotPen = 0;  // how wide the pen is that draws the outlines of dots: they lie half of it inside
};

struct MovedSide {
    KtGePoint2d from, to;
    bool isLevel, isUpright;
    bool isEnd;  // of a stroke: mostly a point
};
struct MovedContour {
    std::vector<MovedSide> sides;
    bool isSolid;  // a dot or an area: no stroke of a pen
};

std::vector<MovedContour> moveSidesInwards(const Outline& outline, const StrokeStyle& style);
