// Lines as points, and the little geometry that making strokes takes. Ways are vectors of length 1.
#pragma once
#include <vector>

#include "kyge/KtGePoint.h"

using Polyline = std::vector<KtGePoint2d>;

inline double Dot(KtGeVector2d a, KtGeVector2d b) { return a.x * b.x + a.y * b.y; }
inline double Cross(KtGeVector2d a, KtGeVector2d b) { return a.x * b.y - a.y * b.x; }
inline KtGePoint2d Between(KtGePoint2d a, KtGePoint2d b, double part = 0.5) { return a + (b - a) * part; }

double LengthOf(const Polyline& line);
KtGeVector2d Way(KtGePoint2d from, KtGePoint2d to);  // zero for one point
inline bool IsStraight(KtGeVector2d way) { return std::abs(way.x) < 1e-6 || std::abs(way.y) < 1e-6; }

// A line's straight parts.
struct Part {
    KtGePoint2d from;
    KtGeVector2d way;
    double length;
};
std::vector<Part> PartsOf(const Polyline& line);

// Where the lines through two points cross: how far from each point, along its way. turn is the sine of the angle from
// one to the other; parallel lines cross nowhere.
struct Cut {
    double turn, fromA, fromB;
};
inline Cut CutOf(KtGePoint2d a, KtGeVector2d wayOfA, KtGePoint2d b, KtGeVector2d wayOfB) {
    const double turn = Cross(wayOfA, wayOfB);
    return {turn, Cross(b - a, wayOfB) / turn, Cross(b - a, wayOfA) / turn};
}

// Leaves out where a line turns back for a little way.
Polyline WithoutHooks(Polyline line);
// Leaves out points that lie within closeness of the line without them. Level and upright parts stay as they are.
Polyline WithoutNeedlessPoints(const Polyline& line, double closeness);
