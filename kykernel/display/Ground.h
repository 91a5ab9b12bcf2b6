// What lies under the units of a view: one colour, a gradient, or the picture of the host's background painter.
#pragma once
#include <memory>

#include "inc/KyDisplayDC.h"

// A picture filled with the view's background; null when it can't be made.
std::unique_ptr<KyDIBSectionDC> newPicture(void* display, CRect area);

// The rows of a view whose background is a middle grey, on which white in XOR mode can't be seen. The height is 0 when
// there are none.
CRect middleGreyRows(void* display);

class Ground {
public:
    Ground() = default;
    // hosts: the picture of the host's background painter, or null.
    Ground(void* display, const CRect& area, const KyDisplayDCBase* hosts);
    bool isMade() const { return isMade_; }  // false when memory is short

    // With the units: the pixel at (x, y) is now at (x - dx, y - dy).
    void move(int dx, int dy) { moved_ = {moved_.x + dx, moved_.y + dy}; }
    // Is this the other ground as it was moved, in all pixels that both have?
    bool continues(const Ground& before) const;
    void copyTo(KyDIBSectionDC& picture, const CRect& place) const;

private:
    bool isMade_ = false;
    COLORREF colour_ = 0;
    std::unique_ptr<KyDIBSectionDC> picture_;  // none when it is one colour
    POINT moved_{};
};
