// Which units of a list are drawn, in which order, colour and width.
#pragma once
#include <vector>

#include "kykernel/draw/UnitPainter.h"

namespace draw {
struct Pass {           // what holds for a whole drawing
    unsigned onePixel;  // in logic units
    bool whiteToBlack;
    bool showWidths;
    double widthScale;  // pixels per line weight
    bool isPrintSetup;
    void* display = nullptr;  // whose units are drawn; null for loose ones
};

// Of the list, the first chain is put in another order where the rules say so, and stays so.
void drawUnits(std::vector<SpaceData::stuGraphUnit*>& chains, const LayerRules& rules, const Pass& pass,
               UnitPainter& painter);
}  // namespace draw
