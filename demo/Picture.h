// A shaded picture of the flange with a quarter cut away, for the demo's sheet.
#pragma once
#include <vector>

#include "platform/types.h"

namespace demo::flange {
inline constexpr int kPictureSize = 400;  // pixels a side
const std::vector<DWORD>& picture();      // made at the first call
}  // namespace demo::flange
