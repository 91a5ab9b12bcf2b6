// The coordinate axes of a display. The host draws them.
#pragma once

class CDC;

class KyDrawCoordObject {
public:
    using DrawFunction = bool (*)(CDC* dc, void* display, bool reverseAxes, bool drawOriginPoint);
    static void SetDrawCoordFun(DrawFunction function);  // null changes nothing
};
