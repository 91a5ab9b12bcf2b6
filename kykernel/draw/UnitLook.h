// In which colour and width a unit is drawn.
#pragma once
#include <algorithm>
#include <cstdint>
#include <limits>

#include "inc/KernelData.h"
#include "inc/KernelType.h"
#include "kykernel/draw/LayerRules.h"

namespace kydraw {
class UnitLook {
public:
    UnitLook(const LayerRules& rules, const Pass& pass)
        : rules_(rules), pass_(pass), selection_(rules.selection ? KernelData::Instance()->GetSelectColor() : 0) {}

    Ky::stuPixel colour(const Ky::stuLineGraphProperty& property, bool isInFirstChain) const {
        constexpr unsigned kWhite = 0xFFFFFF;
        Ky::stuPixel colour = *property.pColor;
        if (selection_ != 0)
            colour.value = (colour.value & ~kWhite) | selection_;
        else if (pass_.whiteToBlack && (!isInFirstChain || rules_.firstRecoloured) && (colour.value & kWhite) == kWhite)
            colour.value &= ~kWhite;

        constexpr int kDarkest = 110;  // dark colours turn into grey instead, or dimming would hide them on black
        const int dimming = rules_.dimmed ? *property.pLayerBright : 0;
        if (dimming != 0)
            for (std::uint8_t* const channel : {&colour.red, &colour.green, &colour.blue})
                *channel = static_cast<std::uint8_t>(std::max(*channel - dimming, kDarkest));
        return colour;
    }

    // The width of the unit's lines, in pixels; 1 is a thin one.
    int width(const Ky::stuLineGraphProperty& property) const {
        if (!pass_.showWidths) return 1;
        constexpr int kMost = std::numeric_limits<int>::max();
        const double width = property.shownWeight() * pass_.widthScale;
        return width > 1 && width <= kMost ? static_cast<int>(width) : 1;
    }

private:
    const LayerRules& rules_;
    const Pass& pass_;
    const unsigned selection_;
};
}  // namespace kydraw
