// A character's shape, with chords in place of its curves, and how a face's file is read into it.
#pragma once
#include "fonts/Lines.h"
#include "platform/face.h"

struct Outline {
    std::vector<Polyline> contours;  // closed: the last point is joined to the first; the ink lies to the right
    double advance = 0;

    bool isInk(KtGePoint2d point) const;
    bool isInkBetween(KtGePoint2d a, KtGePoint2d b) const;
};

// Without contours for a character that the face lacks or has as a blank.
Outline readOutline(platform::Face& face, char32_t character);
