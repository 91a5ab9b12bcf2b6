// What units are drawn on: pixels and colours, nothing of records or logic coordinates. Up and down say from where rows
// are counted.
#pragma once
#include <span>

#include "inc/KernelType.h"

class Canvas {
public:
    virtual ~Canvas() = default;
    virtual void begin(const Ky::stuLineGraphProperty&, Ky::stuPixel) {}  // before each unit

    virtual void dot(POINT up, Ky::stuPixel colour) = 0;
    virtual void thin(std::span<const POINT> up, Ky::stuPixel colour) = 0;  // each point joined to the next
    virtual void text(std::span<const POINT> up, Ky::stuPixel colour) { thin(up, colour); }
    virtual void wideLine(POINT from, POINT to, Ky::stuPixel colour, int width) = 0;  // down
    virtual void wideRun(std::span<const POINT> down, Ky::stuPixel colour, int width) = 0;
};
