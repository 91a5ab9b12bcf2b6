// Fills a display with the entities of a drawing. Each is a group of units with an id of its own, in the order drawn.
#pragma once
#include <set>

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

using EntityIds = std::set<std::int64_t>;

class Draft {
public:
    // The entities with these ids are highlighted.
    explicit Draft(void* display, EntityIds highlighted = {})
        : builder_(display), highlighted_(std::move(highlighted)) {}
    Draft(const Draft&) = delete;
    Draft& operator=(const Draft&) = delete;
    ~Draft() { finish(); }

    // Begins the next entity: all that the builder is given until the next call.
    GraphUnitOpt& on(const Layer& layer);

private:
    void finish();

    GraphUnitOptForSearchSpace builder_;
    const EntityIds highlighted_;
    Ky::stuDisplayParam look_;
    std::int64_t id_ = 0;
};
}  // namespace demo
