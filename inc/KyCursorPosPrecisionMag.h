// Keeps an exact point that the host has put under the mouse, such as a snapped corner: while the mouse stays on its
// pixel, the document's handlers get the exact point instead of the pixel. Each document has one.
#pragma once
#include "kyge/KtGePoint.h"
#include "platform/types.h"

class KyDocBase;

// All points are pixels of the document's view, y down.
class KyCursorPosPrecisionMag {
public:
    explicit KyCursorPosPrecisionMag(KyDocBase* document);
    virtual ~KyCursorPosPrecisionMag() = default;

    // Moves the mouse there.
    void SetCursorPos(const KtGePoint2d& point) { SetCursorPos(KtGePoint3d(point.x, point.y, 0)); }
    void SetCursorPos(const KtGePoint3d& point);
    void OnViewMouseMove(const CPoint& point);

    KtGePoint2d GetRealPoint(const CPoint& point) const;
    KtGePoint3d GetReal3dPoint() const;   // of the last mouse point
    KtGePoint2d GetCurCursorPos() const;  // of the place where the mouse is now

private:
    bool isExactAt(const CPoint& point) const { return isValid_ && point == pixel_; }

    KtGePoint3d exact_{-100, -100, 0};
    CPoint pixel_{-100, -100};
    bool isValid_ = false;
    CPoint lastMouse_{-100, -100};
    KyDocBase* document_;
};
