// The places of a picture that have to be drawn anew, its dirty rectangles: what a pan has uncovered, and where units
// have changed.
#pragma once
#include <vector>

#include "platform/types.h"

class Places {
public:
    // The part of it in the picture, joined with others where one place is less work than two. All become the whole
    // picture as soon as they are as much work.
    void add(CRect place, SIZE picture);
    // With the picture. The pixel at (x, y) is now at (x - dx, y - dy).
    void move(int dx, int dy, SIZE picture);
    void clear() { places_.clear(); }

    bool isEmpty() const { return places_.empty(); }
    // Are they as much work as the whole picture?
    bool areAsMuchAs(SIZE picture) const;
    const std::vector<CRect>& all() const { return places_; }

private:
    std::vector<CRect> places_;
};
