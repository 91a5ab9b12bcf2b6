/*
 * Draws each entity of a sheet into the display as a group of units with its own id and look, and
 * records one unit of each under that id when the next entity begins or the Draft ends.
 */
#include "demo/Draft.h"

#include <cmath>

#include "inc/GraphUnitPropertyManage.h"
#include "inc/KyDisplay.h"

namespace demo {
namespace {
double patternLength(const Layer& layer) {
    double sum = 0;
    // Gaps are negative, so a dash of 3 and a gap of -1 make a length of 4.
    for (const double dash : layer.dashes) sum += std::abs(dash);
    for (const auto& element : layer.complexType) sum += std::abs(element.length);
    return sum;
}
}  // namespace

GraphUnitOpt& Draft::on(const Layer& layer) {
    // Must precede ++id_: finish files the last unit under the id it was drawn with.
    finish();
    Ky::stuLineGraphProperty property;
    property.color = Ky::stuPixel(layer.rgb);
    property.lineWeight = layer.weight;
    property.isShow = layer.isFramed;
    auto& properties = *KyDisplay::TraitsGraphUnitPropertyManage(builder_.DisplayHandle());

    ++id_;
    look_.graphProperty = const_cast<Ky::stuLineGraphProperty*>(properties.GetLineGraphProperty(property));
    look_.unitFlags = SpaceData::kOrdinary;
    look_.dashPattern = layer.dashes;
    look_.complexLineType = layer.complexType;
    look_.patternLength = patternLength(layer);
    look_.drawOrder = id_;
    builder_.ReInitOpt(id_);
    builder_.SetDisplayParam(&look_);
    return builder_;
}

void Draft::finish() {
    SpaceData::stuGraphUnit* const last = builder_.GetLastGraphUnitData();
    if (last && entities_) entities_->emplace(id_, last);
}
}  // namespace demo
