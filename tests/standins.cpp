// What the display will supply, for tests of what stands below it. A paint only draws the document's overlay.
#include <utility>

#include "inc/KyDispalyTable.h"
#include "inc/KyDisplay.h"
#include "inc/KyDocBase.h"
#include "inc/KyDrawCoordObject.h"

bool KyDisplay::InvalidateAllBufer(void*) { return true; }
bool KyDisplay::ReSetSpaceData(void*) { return true; }
void KyDisplay::ForgetView(const KyViewBase*) {}
void KyDisplay::UpdateDisplay(KyDocBase* document, void* display, CDC* target, int, int, KyBmpDC*, int, bool) {
    document->DrawOrvaltAnimation(display, target);
}

void* KyDispalyTable::CreateRecord(KyViewBase* view) { return displays_.emplace_back(view); }
void* KyDispalyTable::SetCurDisplayData(void* display) { return std::exchange(current_, display); }
void KyDispalyTable::Clear() { displays_.clear(); }

void KyDrawCoordObject::SetDrawCoordFun(DrawFunction) {}
