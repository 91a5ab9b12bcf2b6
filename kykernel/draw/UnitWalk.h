// Which units of a list are drawn. UnitOrder tells their order, UnitLook their colour and width.
#pragma once
#include <vector>

#include "kykernel/draw/UnitPainter.h"

namespace draw {
// Of the list, the first chain is put in another order where the rules say so, and stays so.
void drawUnits(std::vector<SpaceData::stuGraphUnit*>& chains, const LayerRules& rules, const Pass& pass,
               UnitPainter& painter);
}  // namespace draw
