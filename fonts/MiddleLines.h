// The middle lines of the strokes that a shape is made of.
#pragma once
#include "fonts/Outline.h"

// A side of the shape, moved inwards by half the width of the stroke that it bounds: it lies on the stroke's middle
// line, as the opposite side does.
struct MovedSide {
    KtGePoint2d from, to;
    bool isLevel, isUpright;
    bool isEnd;  // of a stroke: a point
};
struct MovedContour {
    std::vector<MovedSide> sides;
    bool isSolid;  // a dot or an area: no stroke of a pen
};

// The strokes' ends move inwards by `inset`.
std::vector<MovedContour> MoveSidesInwards(const Outline& outline, double inset);
