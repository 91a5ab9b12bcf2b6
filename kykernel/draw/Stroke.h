// Lines of a solid colour on a device context, whatever pen it has.
#pragma once
#include <span>

#include "platform/dc.h"

inline void stroke(CDC& dc, std::span<const POINT> points, int width, COLORREF colour) {
    CPen pen(PS_SOLID, width, colour);
    CPen* const before = dc.SelectObject(&pen);
    dc.Polyline(points.data(), static_cast<int>(points.size()));
    dc.SelectObject(before);
}
