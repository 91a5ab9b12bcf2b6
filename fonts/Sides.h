// The straight sides of a shape, and how wide the stroke is that each of them bounds.
#pragma once
#include "fonts/Outline.h"

constexpr double kWidestStroke = 260;

struct Side {
    KtGePoint2d from, to;
    KtGeVector2d way, inwards;  // of length 1
    double length;
    double width = 0;    // of the stroke; more than the widest where the side bounds none
    bool isEnd = false;  // of a stroke
};
using Sides = std::vector<Side>;  // of one contour

std::vector<Sides> sidesOf(const Outline& outline);
// The middle one, by the sides' lengths.
double usualWidth(const std::vector<Sides>& shape);
