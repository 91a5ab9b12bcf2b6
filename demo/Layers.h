// The layers of the demo's sheet. Their colours read well on black and on white.
#pragma once
#include "demo/Draft.h"

namespace demo {
inline const Layer kEdges{0xFFFFFF, 50};
inline const Layer kHidden{0x4C9BE8, 35, {3.0, -1.2}};
inline const Layer kAxes{0xE5533D, 18, {9.0, -1.2, 1.0, -1.2}};
inline const Layer kHatch{0x8C8C8C, 18};
inline const Layer kDimensions{0x2FA36B, 18};
inline const Layer kNotes{0xFFFFFF, 25};
inline const Layer kFrame{0xFFFFFF, 0};  // has a width of its own
inline const Layer kCut{0xFFFFFF, 70};
}  // namespace demo
