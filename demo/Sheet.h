// The demo's drawing: a sheet of format A3 with a bearing flange. The document builds it again for much finer scales.
#pragma once
#include "demo/Draft.h"

namespace demo::sheet {
inline constexpr double kWidth = 420, kHeight = 297;
void draw(Draft& draft);
}  // namespace demo::sheet
