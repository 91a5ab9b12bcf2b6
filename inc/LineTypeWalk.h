// How the elements of a line type follow each other along one segment. The dash functions and the builder lay their
// pieces over this walk; each decides which elements it draws.
#pragma once
#include <cstddef>

#include "kyge/KtGePoint.h"

class LineTypeWalk {
public:
    // An element by its distances from the segment's start. One that began on the segment before has a negative begin,
    // and the last one ends at the segment's end or beyond it.
    struct Element {
        int index;
        double begin, end;
    };

    static constexpr std::size_t kMost = 3000;  // the usual limit for the elements on a segment

    LineTypeWalk(const KtGePoint2d& from, const KtGePoint2d& to)
        : from_(from), to_(to), length_(from.distanceTo(to)), along_((to - from) / length_) {}

    double length() const { return length_; }
    bool isLast(const Element& element) const { return !(element.end < length_); }
    // The point at a distance from the start. A negative one lies on the line before the segment; for one beyond the
    // end the answer is the end.
    KtGePoint2d at(double distance) const { return distance < length_ ? from_ + along_ * distance : to_; }

    // Visits the elements in turn, from the first, of which a part may be used up, to the one that reaches the
    // segment's end, but no more than `most`. Returns where the last one ends.
    template <class LengthOf, class Visit>
    double elements(int count, LengthOf lengthOf, int first, double used, std::size_t most, Visit visit) const {
        double end = -used;
        for (int i = first; most > 0 && end < length_; --most, i = i + 1 < count ? i + 1 : 0) {
            const double begin = end;
            end += lengthOf(i);
            visit(Element{i, begin, end});
        }
        return end;
    }

private:
    KtGePoint2d from_, to_;
    double length_;
    KtGeVector2d along_;
};
