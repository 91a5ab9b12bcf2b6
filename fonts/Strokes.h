// Turns a shape into strokes of a pen. Beside some thresholds in this folder stand characters that need them.
#pragma once
#include "fonts/MiddleLines.h"

std::vector<Polyline> strokesOf(const Outline& outline, const StrokeStyle& style);
