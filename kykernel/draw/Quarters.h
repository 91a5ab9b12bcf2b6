// Closed curves of which one quarter is stored, from one axis to the other.
#pragma once
#include <cmath>

#include "kykernel/draw/UnitPainter.h"
#include "platform/error.h"

namespace kydraw {
// Convert takes a logic point to the target; move shifts such a point by lengths in pixels. The offsets of a curve that
// lies along the axes are mirrored in pixels, so that all quarters are alike.
template <class Convert, class Move>
class Quarters {
public:
    Quarters(const Job& job, const ViewMap& map, Convert convert, Move move)
        : record_(job.unit.record<Record>()),
          isAslant_(job.unit.kind() == SpaceData::kQuarteredDisperseEllipse && map.isTurned()),
          map_(map),
          convert_(convert),
          move_(move) {
        KY_ASSERT(record_.count >= 2);
    }
    bool isCurve() const { return record_.count >= 2; }

    // Adds the points of a quarter, in the order of the record or against it.
    template <class Points>
    void add(int signX, int signY, bool isReversed, Points& points) const {
        const double x = record_.centerX, y = record_.centerY;
        const auto centre = convert_(x, y);
        for (unsigned i = 0; i < record_.count; ++i) {
            const unsigned k = isReversed ? record_.count - 1 - i : i;
            const double dx = signX * double(record_.dx[k]), dy = signY * double(record_.dy[k]);
            points.push_back(isAslant_ ? convert_(x + dx, y + dy) : move_(centre, map_.length(dx), map_.length(dy)));
        }
    }
    // The whole curve, which ends where it begins. The second quarter begins on the axis where the first one ends.
    template <class Points>
    void addAll(Points& points) const {
        const unsigned last = record_.count - 1;
        const int next = std::fabs(record_.dx[last]) < std::fabs(record_.dy[last]) ? 1 : -1;
        add(1, 1, false, points);
        add(-next, next, true, points);
        add(-1, -1, false, points);
        add(next, -next, true, points);
    }

private:
    using Record = SpaceData::stuQuarteredDisperseCirclePropery;
    const Record& record_;
    const bool isAslant_;
    const ViewMap& map_;
    const Convert convert_;
    const Move move_;
};
}  // namespace kydraw
