// Turns a shape into strokes of a pen.
#pragma once
#include "fonts/Outline.h"

struct StrokeStyle {
    double inset;      // how far the strokes end before the shape does
    double closeness;  // how far the strokes may lie beside the middle lines
};
std::vector<Polyline> StrokesOf(const Outline& outline, const StrokeStyle& style);
