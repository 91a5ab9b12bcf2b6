// Turns a shape into strokes of a pen.
#pragma once
#include "fonts/MiddleLines.h"

std::vector<Polyline> strokesOf(const Outline& outline, const StrokeStyle& style);
