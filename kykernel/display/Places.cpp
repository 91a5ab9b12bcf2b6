#include "kykernel/display/Places.h"

#include <algorithm>
#include <utility>

namespace {
// How much work a place is. Units beside it are looked at, too, so a small place costs more than its pixels.
double workIn(const CRect& place) {
    constexpr double kBeside = 16;
    return (place.Width() + 2 * kBeside) * (place.Height() + 2 * kBeside);
}
CRect around(const CRect& a, const CRect& b) {
    return {std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right), std::max(a.bottom, b.bottom)};
}
}  // namespace

void Places::add(CRect place, SIZE picture) {
    place = platform::overlap(place, {0, 0, picture.cx, picture.cy});
    if (place.Width() <= 0 || place.Height() <= 0) return;
    for (auto other = places_.begin(); other != places_.end();) {
        const CRect both = around(place, *other);
        if (workIn(both) <= workIn(place) + workIn(*other)) {
            place = both;
            places_.erase(other);
            other = places_.begin();  // the joined place is larger, so it is compared with all others again
        } else {
            ++other;
        }
    }
    places_.push_back(place);
    if (areAsMuchAs(picture)) places_ = {{0, 0, picture.cx, picture.cy}};  // what follows is then joined at once
}

void Places::move(int dx, int dy, SIZE picture) {
    for (const CRect& p : std::exchange(places_, {}))
        add({p.left - dx, p.top - dy, p.right - dx, p.bottom - dy}, picture);
}

bool Places::areAsMuchAs(SIZE picture) const {
    double work = 0;
    for (const CRect& place : places_) work += workIn(place);
    return work >= workIn({0, 0, picture.cx, picture.cy});
}
