// What an index consists of.
#pragma once
#include "kykernel/index/Cells.h"
#include "kykernel/index/UnitPool.h"

struct SpaceData::Store {
    KySlabs memory;
    UnitPool units{memory};
    Cells cells{memory};
};
