// The part on the demo's sheet: a bearing flange, as views in a drawing and as a shaded picture.
#pragma once
#include "demo/Draft.h"
#include "demo/Figures.h"

namespace demo::flange {
// Half of the section through the part, closed: the distance from the flange's face, and from the axis. Chords stay
// within the tolerance of the one round edge.
Points profile(double tolerance);
// Round holes in the flange.
inline constexpr int kBolts = 6;
inline constexpr double kBoltCircle = 51, kBoltHole = 4.5, kFlangeThickness = 14;
inline constexpr double kLength = 46, kRadius = 62;  // of the whole part

void drawFace(Draft& draft, Point centre);
// The face lies on the right.
void drawSection(Draft& draft, Point faceCentre);
// Where the detail lies: the groove of the retaining ring.
Point groove(Point faceCentre);
}  // namespace demo::flange
