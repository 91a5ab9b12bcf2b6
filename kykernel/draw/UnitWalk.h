// Which units of a list are drawn. UnitOrder tells their order, UnitLook their colour and width.
#pragma once
#include <vector>

#include "kykernel/draw/UnitPainter.h"

namespace kydraw {
// Where the rules say so, the first chain of the list is put in another order, and keeps it afterwards.
void drawUnits(std::vector<SpaceData::stuGraphUnit*>& chains, const LayerRules& rules, const Pass& pass,
               UnitPainter& painter);
}  // namespace kydraw
