// The coordinate axes of a display: the temporary object that each display makes for itself. The host's function draws
// them.
#pragma once
#include "inc/KyTempDisplayObject.h"

class KyDrawCoordObject : public KyTempDisplayObject {
public:
    using DrawFunction = bool (*)(CDC* dc, void* display, bool reverseXY, bool drawOriginPoint);

    KyDrawCoordObject(bool drawAxes, bool reverseAxes, bool drawOriginPoint);
    bool IsEqual(const KyTempDisplayObject& other) const override { return this == &other; }
    void Draw(KyBmpDC* dc) const override;

    // A change shows when the temporary-object layer is built again.
    bool IsDrawCoord() const { return drawAxes_; }
    bool DrawOriginPoint() const { return drawOriginPoint_; }
    bool IsReverseDrawXY() const { return reverseAxes_; }
    void SetIsDrawCoord(bool on) { drawAxes_ = on; }
    void SetIsDrawOriginPoint(bool on) { drawOriginPoint_ = on; }
    void SetIsReverseDrawXY(bool on) { reverseAxes_ = on; }

    // For every display; null keeps the function stored before.
    static void SetDrawCoordFun(DrawFunction function);
    static DrawFunction s_pOwnerDrawCoord;

private:
    bool drawAxes_, drawOriginPoint_, reverseAxes_;
};
