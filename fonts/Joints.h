// Where strokes meet: their ends are brought together, and strokes that meet end to end become one.
#pragma once
#include "fonts/Outline.h"

constexpr double kOneLine = 60;  // lines that lie nearer to each other are the same

// Crossings are those of level and upright strokes.
void moveEndsTogether(std::vector<Polyline>& strokes, const std::vector<KtGePoint2d>& crossings, const Outline& shape);
void joinStrokes(std::vector<Polyline>& strokes);
