// The units of one entity.
#pragma once
#include "inc/SpaceData.h"

// The unit itself, those before it and those after it: cells fill up again in the order in which units leave them.
template <class Visit>
void eachOfEntity(SpaceData::stuGraphUnit* unit, Visit visit) {
    if (!unit) return;
    SpaceData::stuGraphUnit* after = unit->next;
    for (; unit; unit = unit->prev) visit(*unit);
    for (; after; after = after->next) visit(*after);
}
