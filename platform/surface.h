// The pixel block under windows, bitmaps, contexts and vector graphics, and the rules by which lines, wide pens and
// areas become pixels. The point (x, y) is the middle of the pixel in column x, row y.
#pragma once
#include <span>
#include <vector>

#include "platform/types.h"

namespace platform {
// A pixel is blue | green << 8 | red << 16 | reserved << 24. A bottom-up section has a negative stride.
struct Surface {
    DWORD* top = nullptr;  // the top row
    int stride = 0;        // pixels from one row to the next
    int width = 0;
    int height = 0;
    DWORD* row(int y) const { return top + static_cast<std::ptrdiff_t>(y) * stride; }
};
}  // namespace platform
