// The units of one entity.
#pragma once
#include "inc/SpaceData.h"

// Visits the unit itself, then those before it, then those after it.
template <class Visit>
void eachOfEntity(SpaceData::stuGraphUnit* unit, Visit visit) {
    if (!unit) return;
    SpaceData::stuGraphUnit* after = unit->next;
    for (; unit; unit = unit->prev) visit(*unit);
    for (; after; after = after->next) visit(*after);
}
