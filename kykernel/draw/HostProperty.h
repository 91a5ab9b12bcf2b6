// What the host finds behind a unit that it draws by itself.
#pragma once
#include <optional>

#include "inc/KernelType.h"
#include "inc/KyDisplayRecord.h"
#include "inc/SpaceData.h"

namespace kydraw {
// Gives the unit a property of its own for the length of a scope, in the colour in which it is shown. Other units share
// the usual one and the layer's colour, and the host may draw them meanwhile.
class HostProperty {
public:
    // The display is null for loose units.
    HostProperty(const SpaceData::stuGraphUnit& unit, const Ky::stuLineGraphProperty& usual, Ky::stuPixel colour,
                 void* display)
        : unit_(unit), record_(unit.property), display_(display), own_(usual) {
        own_.color = colour;
        own_.colorByRef = 0;
        own_.pColor = &own_.color;
        usual_ = std::exchange(current(), &own_);
    }
    HostProperty(const HostProperty&) = delete;
    HostProperty& operator=(const HostProperty&) = delete;
    ~HostProperty() {
        // The host may have ended the unit, or changed it.
        const bool isThere = Ky::stuDisplayRecord::timesEmptied(display_) == timesEmptied_ && unit_.property == record_;
        if (isThere && current() == &own_) current() = usual_;
    }

private:
    void*& current() { return *static_cast<void**>(record_); }  // every record begins with it

    const SpaceData::stuGraphUnit& unit_;
    void* const record_;
    void* const display_;
    const std::optional<std::size_t> timesEmptied_ = Ky::stuDisplayRecord::timesEmptied(display_);
    Ky::stuLineGraphProperty own_;
    void* usual_;
};
}  // namespace kydraw
