/*
 * Owns the list of display handles and remembers the current one. CreateRecord adds a display;
 * RemoveRcord takes it out, fires the event and releases it, while Clear releases all without
 * firing that event itself.
 */
#include "inc/KyDispalyTable.h"

#include <algorithm>
#include <utility>

#include "inc/KyDisplay.h"
#include "inc/KyDisplayRecord.h"
#include "inc/KyKernel.h"
#include "inc/KySystemEventManager.h"
#include "inc/KyViewBase.h"

void* KyDispalyTable::CreateRecord(KyViewBase* view) {
    KY_ASSERT(view && IsWindow(view->m_hWnd));
    displays_.reserve(displays_.size() + 1);  // may throw, so it comes before the display is made
    return displays_.emplace_back(KyDisplay::InitDisplay(view));
}

void KyDispalyTable::RemoveRcord(void* display) {
    const auto found = std::find(displays_.begin(), displays_.end(), display);
    KY_ASSERT(found != displays_.end());
    if (found != displays_.end()) displays_.erase(found);
    if (current_ == display) current_ = nullptr;
    // A handle without a record gets neither the event nor the release.
    if (!Ky::stuDisplayRecord::of(display)) return;
    Ky::SystemEventManager().FireBeginDestoryDispalyHandle(display);
    KyDisplay::Release(display);
}

void KyDispalyTable::Clear() {
    current_ = nullptr;
    // The list is emptied before the first release, so code that runs during one finds no handle
    // here.
    for (void* display : std::exchange(displays_, {})) KyDisplay::Release(display);
}

void* KyDispalyTable::SetCurDisplayData(void* display) {
    KY_ASSERT(display);
    return std::exchange(current_, display);
}

void KyDispalyTable::GetAllDisplayHandle(std::vector<void*>& out) const {
    out.insert(out.end(), displays_.begin(), displays_.end());
}

// The host may end displays while its documents are freed.
void KyDispalyTable::FreeAllOleData() {
    // Loops over a copy, because RemoveRcord erases from displays_ and would invalidate the
    // iterators.
    for (void* display : std::vector(displays_)) KyDisplay::FreeAllOleData(display);
}
void KyDispalyTable::FreeAllImageData() {
    for (void* display : std::vector(displays_)) KyDisplay::FreeAllImageData(display);
}
