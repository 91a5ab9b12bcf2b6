// Viewports: another display, shown in a rectangle of the one that is drawn.
#pragma once
#include "kykernel/draw/Canvas.h"
#include "kykernel/draw/LayerRules.h"

namespace draw {
// The content is drawn on the memory bitmap and on paper, elsewhere the frame alone. The display that is shown keeps
// the target's smoothing afterwards.
void drawViewPort(const SpaceData::stuViewPortPropery& record, const ViewMap& map, const Frame& frame, Canvas& canvas,
                  const LayerRules& rules, Ky::stuPixel colour, bool hasFrame);
}  // namespace draw
