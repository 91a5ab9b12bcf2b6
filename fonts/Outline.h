// A character's shape as a font file has it, with chords in place of its curves.
#pragma once
#include <vector>

#include "kyge/KtGePoint.h"

using Polyline = std::vector<KtGePoint2d>;

struct Outline {
    std::vector<Polyline> contours;  // closed: the last point is joined to the first; the ink lies to the right
    double advance = 0;

    bool IsInk(KtGePoint2d point) const;
};

inline double Dot(KtGeVector2d a, KtGeVector2d b) { return a.x * b.x + a.y * b.y; }
inline double Cross(KtGeVector2d a, KtGeVector2d b) { return a.x * b.y - a.y * b.x; }
