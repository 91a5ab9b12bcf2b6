// Draws a list of graph units, as an index query returns it, with one view's transform onto one target.
#pragma once
#include <vector>

#include "inc/KyDisplayDC.h"
#include "inc/KyViewData.h"

// Keeps the list and the transform by reference. Of the list, the first chain is put in another order and stays so.
class GraphUnitDraw {
public:
    GraphUnitDraw(const std::vector<SpaceData::stuGraphUnit*>& units, const KyViewData& view);
    virtual ~GraphUnitDraw();

    // Onto the memory bitmap; forClip: with lines cut at the border of the bitmap's strip. False for an empty list.
    bool GetParam(KyDIBSectionDC* target, bool forClip);
    // The same for highlighted units.
    bool VirtualDraw(KyDIBSectionDC* target);
};
