// Lines as points, and the little geometry that making strokes takes. Ways are vectors of length 1.
#pragma once
#include <vector>

#include "kyge/KtGePoint.h"

using Polyline = std::vector<KtGePoint2d>;

inline double dot(KtGeVector2d a, KtGeVector2d b) { return a.x * b.x + a.y * b.y; }
inline double cross(KtGeVector2d a, KtGeVector2d b) { return a.x * b.y - a.y * b.x; }
inline KtGePoint2d between(KtGePoint2d a, KtGePoint2d b, double part = 0.5) { return a + (b - a) * part; }

double lengthOf(const Polyline& line);
KtGeVector2d direction(KtGePoint2d from, KtGePoint2d to);  // zero for one point
inline bool isStraight(KtGeVector2d way) { return std::abs(way.x) < 1e-6 || std::abs(way.y) < 1e-6; }

// A line's straight parts.
struct Part {
    KtGePoint2d from;
    KtGeVector2d way;
    double length;
};
std::vector<Part> partsOf(const Polyline& line);

// Where the lines through two points cross: how far from each point, along its way. turn is the sine of the angle from
// one to the other; parallel lines cross nowhere.
struct Cut {
    double turn, fromA, fromB;
};
inline Cut cutOf(KtGePoint2d a, KtGeVector2d wayOfA, KtGePoint2d b, KtGeVector2d wayOfB) {
    const double turn = cross(wayOfA, wayOfB);
    return {turn, cross(b - a, wayOfB) / turn, cross(b - a, wayOfA) / turn};
}

// Leaves out where a line turns back for a little way.
Polyline withoutHooks(Polyline line);
// Leaves out points that lie within closeness of the line without them. Level and upright parts stay as they are.
Polyline withoutNeedlessPoints(const Polyline& line, double closeness);
