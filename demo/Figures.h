// What a technical drawing is made of, put together from the builder's units. Lengths are millimetres, angles radians.
#pragma once
#include <numbers>
#include <vector>

#include "inc/GraphUnitOpt.h"

namespace demo {
using Point = KtGePoint2d;
using Points = std::vector<KtGePoint2d>;
using Align = GraphUnitOpt::TextHorzMode;
inline constexpr double kPi = std::numbers::pi;

inline KtGePoint3d inSpace(Point p) { return {p.x, p.y, 0}; }
inline Point polar(Point centre, double radius, double angle) {
    return {centre.x + radius * std::cos(angle), centre.y + radius * std::sin(angle)};
}

void closed(GraphUnitOpt& on, Points points);
void rectangle(GraphUnitOpt& on, Point a, Point b);
void solid(GraphUnitOpt& on, const Points& points);
// Lines at 45 degrees inside an odd number of the loops.
void hatch(GraphUnitOpt& on, const std::vector<Points>& loops, double distance);
// A closed line as wide as it would be printed, with mitred corners.
void wide(GraphUnitOpt& on, const Points& corners, double width);

// In the stroke font, with the height of its capitals. It starts, ends or is centred at the point.
void text(GraphUnitOpt& on, Point at, const CString& text, double height, Align align = GraphUnitOpt::kTextLeft,
          double angle = 0);
void letters(GraphUnitOpt& on, Point at, const CString& text, double height, const wchar_t* face, bool bold = false);

// ---- Dimensions ----

// The dimension line runs through a point, at an angle of 0 to measure widths, of a quarter turn to measure heights.
void dimension(GraphUnitOpt& on, Point from, Point to, double angle, Point through, const CString& text);
void angularDimension(GraphUnitOpt& on, Point centre, double radius, double from, double to, const CString& text);
// An arrow to the first point; the text stands on the shelf that the last two points make.
void leader(GraphUnitOpt& on, const Points& points, const CString& text);
void arrow(GraphUnitOpt& on, Point tip, double direction);
// The sign of a machined surface on the point, with its roughness.
void roughness(GraphUnitOpt& on, Point at, double angle, const CString& value);
enum class Characteristic { position, perpendicularity };
void toleranceFrame(GraphUnitOpt& on, Point lowerLeft, Characteristic sign, const std::vector<CString>& texts);
void datum(GraphUnitOpt& on, Point at, const CString& name);  // hangs below the point
}  // namespace demo
