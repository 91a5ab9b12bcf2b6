// What an index consists of.
#pragma once
#include "kykernel/index/Cells.h"
#include "kykernel/index/UnitPool.h"

struct SpaceData::Store {
    KySlabs memory;
    UnitPool units{memory};
    Cells cells{memory};

    void file(stuGraphUnit& unit) {
        cells.file(unit);
        units.changes.add(unit);
        if (unit.flags & c_uiFlagVirtual) units.highlighted.insert(UnitPool::numberOf(unit));
        if (unit.kind() == kViewPort) units.viewPorts.push_back(&unit);
    }
    void unfile(stuGraphUnit& unit) {
        if (UnitPool::ofFiled(unit) != &units) return;  // a unit of an emptied index has no cells to leave
        units.changes.add(unit);
        if (unit.flags & c_uiFlagVirtual) units.highlighted.erase(UnitPool::numberOf(unit));
        if (unit.kind() == kViewPort) std::erase(units.viewPorts, &unit);
        cells.unfile(unit);
    }
    // The host hears of the end of what it brought along. It may use the index then, and finds it empty.
    void clear() {
        ++clearing;
        cells.clear();
        units.clear();
        if (--clearing == 0 && units.isEmpty()) memory.clear();
    }

private:
    int clearing = 0;
};
