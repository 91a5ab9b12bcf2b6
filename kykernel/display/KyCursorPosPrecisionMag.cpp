/*
 * Keeps the exact coordinates of a cursor position set by code, which whole pixels would lose.
 * SetCursorPos stores the point together with its pixel; the getters return that point while
 * isExactAt accepts the mouse position, and otherwise the plain pixel.
 */
#include "inc/KyCursorPosPrecisionMag.h"

#include "inc/KyDocBase.h"
#include "inc/KyViewBase.h"
#include "platform/error.h"

using platform::to_int;

KyCursorPosPrecisionMag::KyCursorPosPrecisionMag(KyDocBase* document) : document_(document) { KY_ASSERT(document); }

void KyCursorPosPrecisionMag::SetCursorPos(const KtGePoint3d& point) {
    isValid_ = true;
    exact_ = point;
    // For x = 10.7 the pixel is 10, while exact_ keeps 10.7.
    pixel_ = lastMouse_ = {to_int(point.x), to_int(point.y)};
    CPoint place = pixel_;
    document_->GetView()->ClientToScreen(&place);
    ::SetCursorPos(place.x, place.y);
}

void KyCursorPosPrecisionMag::OnViewMouseMove(const CPoint& point) {
    isValid_ = isExactAt(point);
    lastMouse_ = point;
}

KtGePoint2d KyCursorPosPrecisionMag::GetRealPoint(const CPoint& point) const {
    return isExactAt(point) ? exact_.convertXYPlanar2d() : KtGePoint2d(point.x, point.y);
}

KtGePoint3d KyCursorPosPrecisionMag::GetReal3dPoint() const {
    return isExactAt(lastMouse_) ? exact_ : KtGePoint3d(lastMouse_.x, lastMouse_.y, 0);
}

KtGePoint2d KyCursorPosPrecisionMag::GetCurCursorPos() const {
    CPoint place;
    const bool isReadable = GetCursorPos(&place);
    KY_ASSERT(isReadable);
    // Without a readable position, the last point set by code is the answer.
    if (!isReadable) return exact_.convertXYPlanar2d();
    document_->GetView()->ScreenToClient(&place);
    return GetRealPoint(place);
}
