// Fills a display with the entities of a drawing. Each is a group of units with an id of its own, in the order drawn.
#pragma once
#include <unordered_map>

#include "inc/GraphUnitOpt.h"

namespace demo {
// How an entity looks. Lengths are millimetres.
struct Layer {
    std::uint32_t rgb;                // white turns black on a white background
    std::uint32_t weight;             // hundredths of a millimetre, for the time when widths are shown
    std::vector<double> dashes = {};  // above 0 a dash, below 0 a gap
    std::vector<Ky::stuComplexLineTypeUnit> complexType = {};  // the same with letters or shapes in it
    bool isFramed = true;                                      // of a viewport
};

// By their ids, each by one of its units, through which the kernel reaches the others.
using Entities = std::unordered_map<std::int64_t, SpaceData::stuGraphUnit*>;

class Draft {
public:
    explicit Draft(void* display, Entities* entities = nullptr) : builder_(display), entities_(entities) {}
    Draft(const Draft&) = delete;
    Draft& operator=(const Draft&) = delete;
    ~Draft() { finish(); }

    // Begins the next entity: all that the builder is given until the next call.
    GraphUnitOpt& on(const Layer& layer);

private:
    void finish();

    GraphUnitOptForSearchSpace builder_;
    Entities* const entities_;  // gets what is drawn
    Ky::stuDisplayParam look_;
    std::int64_t id_ = 0;
};
}  // namespace demo
