/*
 * Keeps one shared record for each distinct line property, so that equal values get the same
 * address. Order decides what counts as equal.
 */
#include "inc/GraphUnitPropertyManage.h"

#include <tuple>

#include "platform/error.h"

using Ky::stuLineGraphProperty;

bool GraphUnitPropertyManage::Order::operator()(const stuLineGraphProperty& a, const stuLineGraphProperty& b) const {
    const auto key = [](const stuLineGraphProperty& p) {
        // A colour or weight held by reference counts as 0, because its value may change later,
        // and a key in the map mustn't change its place.
        return std::tuple(p.orderKey, p.colorByRef, p.colorByRef ? 0 : p.pColor->value, p.lineWeightByRef,
                          p.lineWeightByRef ? 0 : *p.pLineWeight, p.isShow, p.pLayerIsShow, p.pLayerBright);
    };
    return key(a) < key(b);
}

const stuLineGraphProperty* GraphUnitPropertyManage::GetLineGraphProperty(const stuLineGraphProperty& value) {
    KY_ASSERT((value.pColor == &value.color) == (value.colorByRef == 0));
    KY_ASSERT((value.pLineWeight == &value.lineWeight) == (value.lineWeightByRef == 0));
    // If an equal record exists, try_emplace leaves it alone and gives that one.
    const stuLineGraphProperty& shared = records_.try_emplace(value, value).first->second;
    KY_ASSERT((value.pColor->value & 0xFFFFFF) == 0 || shared.pColor->value == value.pColor->value);
    return &shared;
}
