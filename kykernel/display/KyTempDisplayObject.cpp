/*
 * Describes the two classes of temporary objects to the run-time type system, and lets a displayed
 * object reach its view and view data through its display handle. The handle is looked up at each
 * call, so an object may outlive its display. The coordinate axes are drawn by a function that the
 * host sets for all displays together.
 */
#include "inc/KyTempDisplayObject.h"

#include "inc/KyDisplay.h"
#include "inc/KyDisplayDC.h"
#include "inc/KyDrawCoordObject.h"
#include "inc/KyViewData.h"

constinit KyDynCreate KyTempDisplayObject::classKyTempDisplayObject{"KyTempDisplayObject", sizeof(KyTempDisplayObject),
                                                                    nullptr};
constinit KyDynCreate KyTempDisplayObjectNoBuffer::classKyTempDisplayObjectNoBuffer{
    "KyTempDisplayObjectNoBuffer", sizeof(KyTempDisplayObjectNoBuffer), nullptr};

namespace {
const KY_CHILDCLASSINIT buffered(KyTempDisplayObject::classKyTempDisplayObject, KyObj::classKyObj);
const KY_CHILDCLASSINIT unbuffered(KyTempDisplayObjectNoBuffer::classKyTempDisplayObjectNoBuffer, KyObj::classKyObj);
}  // namespace

KyViewBase* KyDisplayedObject::GetView() const { return KyDisplay::TraitsView(display_); }

const KyViewData& KyDisplayedObject::GetViewData() const {
    if (const KyViewData* view = KyDisplay::TraitsViewData(display_)) return *view;
    static const KyViewData none(nullptr, 100, 100);  // an object may ask in its destructor, when its display is gone
    return none;
}

KyDrawCoordObject::DrawFunction KyDrawCoordObject::s_pOwnerDrawCoord = nullptr;

KyDrawCoordObject::KyDrawCoordObject(bool drawAxes, bool reverseAxes, bool drawOriginPoint)
    : drawAxes_(drawAxes), drawOriginPoint_(drawOriginPoint), reverseAxes_(reverseAxes) {
    // The display's record deletes this object, so the list that draws it must not.
    SetIsAutoFreeMem(false);
}

void KyDrawCoordObject::Draw(KyBmpDC* dc) const {
    if (drawAxes_ && s_pOwnerDrawCoord) s_pOwnerDrawCoord(dc, GetDisplayHandle(), reverseAxes_, drawOriginPoint_);
}

// Null is ignored: a function once set can be replaced but not taken away.
void KyDrawCoordObject::SetDrawCoordFun(DrawFunction function) {
    if (function) s_pOwnerDrawCoord = function;
}
