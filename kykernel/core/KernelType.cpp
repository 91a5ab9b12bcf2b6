#include "inc/KernelType.h"

namespace Ky {

std::uint32_t stuLineGraphProperty::s_dwLayerIsShowFromEmptyLayerRec = 1;
std::uint8_t stuLineGraphProperty::s_byteLayerBrightFromEmptyLayerRec = 0;

const stuLineGraphProperty& stuLineGraphProperty::operator=(const stuLineGraphProperty& other) {
    KY_ASSERT(other.pLayerIsShow != &other.isShow);  // the copy would point into the other record
    const bool ownColour = other.pColor == &other.color;
    const bool ownWeight = other.pLineWeight == &other.lineWeight;
    color = other.color;
    lineWeight = other.lineWeight;
    orderKey = other.orderKey;
    colorByRef = other.colorByRef;
    lineWeightByRef = other.lineWeightByRef;
    pColor = ownColour ? &color : other.pColor;
    pLineWeight = ownWeight ? &lineWeight : other.pLineWeight;
    pLayerIsShow = other.pLayerIsShow;
    isShow = other.isShow;
    whiteAsBlack = other.whiteAsBlack;
    tag = other.tag;
    pLayerBright = other.pLayerBright;
    return *this;
}

}  // namespace Ky
