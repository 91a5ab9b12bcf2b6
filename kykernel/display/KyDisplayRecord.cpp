// How displays begin and end, and who still has one.
#include "inc/KyDisplayRecord.h"

#include <mutex>
#include <optional>
#include <unordered_set>

#include "inc/GraphUnitPropertyManage.h"
#include "inc/KernelData.h"
#include "inc/KyCursorDrawManager.h"
#include "inc/KyDisplay.h"
#include "inc/KyDisplayDC.h"
#include "inc/KyDocBase.h"
#include "inc/KyDrawCoordObject.h"
#include "inc/KyTempDisplayObjectControl.h"
#include "inc/KyViewBase.h"
#include "inc/KyViewData.h"
#include "kybase/KyBase.h"
#include "kykernel/display/KyDisplayBufferControl.h"

using Ky::stuDisplayRecord;

namespace {
// A host may draw one display in a thread of its own while others begin and end.
class LiveRecords {
public:
    // Compares addresses and reads nothing behind the pointer, so a handle of a display that has
    // long ended may be asked about.
    bool contains(void* display) const {
        const std::lock_guard lock(mutex_);
        return records_.contains(display);
    }
    void insert(stuDisplayRecord* record) {
        const std::lock_guard lock(mutex_);
        records_.insert(record);
    }
    void erase(stuDisplayRecord* record) {
        const std::lock_guard lock(mutex_);
        records_.erase(record);
    }
    // Visits under the lock, so no record can leave the list and be deleted meanwhile. The visitor
    // must not call back into this class, as std::mutex can't be locked twice by one thread.
    template <class Visit>
    void each(Visit visit) const {
        const std::lock_guard lock(mutex_);
        for (void* record : records_) visit(*static_cast<stuDisplayRecord*>(record));
    }

private:
    mutable std::mutex mutex_;
    std::unordered_set<void*> records_;
};
// Never destroyed: hosts may release displays from their own static objects.
LiveRecords& live() {
    static auto& records = *new LiveRecords;
    return records;
}

// Null for a display that has ended, and also for one whose InitDisplay hasn't yet made that part,
// since a record is listed before its parts exist.
template <class Part>
Part* part(void* display, Part* stuDisplayRecord::*member) {
    KY_ASSERT(display);
    const stuDisplayRecord* record = stuDisplayRecord::of(display);
    return record ? record->*member : nullptr;
}

// A side without pixels counts as 2.
double sideOf(int pixels) { return KyT::IsZero(pixels, KyBase::kDblEpsilon) ? 2 : pixels; }
}  // namespace

// The cast comes after the lookup, so an ended handle gives null and isn't read. The lock ends
// with the lookup; whoever goes on to run code of the host with the record holds it through use.
stuDisplayRecord* stuDisplayRecord::of(void* display) {
    return live().contains(display) ? static_cast<stuDisplayRecord*>(display) : nullptr;
}

// Empty for an ended display, which keeps it apart from a living one that was emptied 0 times.
std::optional<std::size_t> stuDisplayRecord::timesEmptied(void* display) {
    const stuDisplayRecord* const record = of(display);
    return record ? std::optional(record->m_pSpaceData->TimesEmptied()) : std::nullopt;
}

// Counts one more user, so that Release during the use leaves the record in memory. For an ended
// display the result is null and nothing is counted.
stuDisplayRecord::InUse stuDisplayRecord::use(void* display) {
    stuDisplayRecord* const record = of(display);
    if (record) ++record->users;
    return InUse(record);
}
void stuDisplayRecord::Leave::operator()(stuDisplayRecord* record) const {
    // Two conditions, since a listed display goes on living with 0 users. If Release comes while a
    // paint is the one user, it unlists the record and leaves it; here the count then goes from 1
    // to 0, the record isn't found, and it is deleted.
    if (--record->users == 0 && !of(record)) delete record;
}

stuDisplayRecord::~stuDisplayRecord() {
    // Release has done this already, but when InitDisplay throws half way this is what takes the
    // record off the list. It comes first, so that no lookup finds a record whose parts are going.
    live().erase(this);
    delete m_pSpaceData;
    delete m_pViewData;
    delete m_pBufferControl;
    delete m_pTempObjectControl;
    delete m_pTempObjectControlNoBuffer;
    delete m_pPropertyManage;
    delete m_pCursorDrawManager;
    // The list deleted above held this object without owning it, so it is freed here, and after
    // that list.
    delete m_pDrawCoordObject;
    delete m_pCurrentBuffer;
}

// The unique_ptr owns the record until the last line, so an exception from one of the parts
// deletes it again. A null view, or one without a window, is accepted and gives a display of 100
// by 100 with default settings.
void* KyDisplay::InitDisplay(KyViewBase* view) {
    auto made = std::make_unique<stuDisplayRecord>();
    stuDisplayRecord* const record = made.get();
    record->m_pView = view;  // first, since another thread that ends a view looks at it in all that are listed
    live().insert(record);
    record->m_pSpaceData = new SpaceData;
    record->m_pPropertyManage = new GraphUnitPropertyManage;

    const bool hasWindow = view && IsWindow(view->m_hWnd);
    std::optional<KyViewBase> untouched;  // a new view has the library's settings
    // The optional stays filled until the function ends, because settings refers to the view in
    // it.
    const KyViewBase& settings = hasWindow ? *view : untouched.emplace();
    CRect area(0, 0, 100, 100);
    if (hasWindow) view->GetClientRect(&area);

    const bool highQuality = settings.GetHightQualityDraw(), showWidth = settings.IsShowWidth();
    const COLORREF background = settings.GetBkColor();
    const double widthScale = settings.ShowWidthScale();
    int gradientMode = 0;
    const COLORREF gradient = settings.GetBkGradientColor(gradientMode);
    // A window without height, say 300 by 0, gives a view of 300 by 2, so neither side of the view
    // data begins as zero.
    record->m_pViewData = new KyViewData(record, sideOf(area.Width()), sideOf(area.Height()), &highQuality, &background,
                                         &showWidth, &widthScale);
    record->m_pViewData->SetBkGradientColor(gradient, gradientMode);

    record->m_pBufferControl = new KyDisplayBufferControl;
    record->m_pTempObjectControl = new KyTempDisplayObjectControl(record);
    record->m_pTempObjectControlNoBuffer = new KyTempDisplayObjectControlNoBuffer(record);
    record->m_pCursorDrawManager = new KyCursorDrawManager(record, settings.DefaultCursor());
    record->m_pDrawCoordObject =
        new KyDrawCoordObject(settings.IsDrawCoord(), settings.IsReverseDrawXY(), settings.IsDrawOriginPoint());
    // Added at the back. The list doesn't free it, as its constructor switched IsAutoFreeMem off;
    // the record does.
    record->m_pTempObjectControl->Append(record->m_pDrawCoordObject, false);
    return made.release();
}

// A second call with the same handle finds nothing and returns.
void KyDisplay::Release(void* display) {
    stuDisplayRecord* const record = stuDisplayRecord::of(display);
    if (!record) return;
    live().erase(record);  // from here on the host's objects, which end below, find no display
    // With users left, the last Leave deletes the record.
    if (record->users == 0) delete record;
}

// Called by the view's destructor. The displays live on, and TraitsView and TraitsDoc give null
// for them from then on. All records are visited, since several may show the same view.
void KyDisplay::ForgetView(const KyViewBase* view) {
    live().each([view](stuDisplayRecord& record) {
        if (record.m_pView == view) record.m_pView = nullptr;
    });
}

// Here a null display is allowed and stands for the view of the active document; the other Traits
// functions assert on it.
KyViewBase* KyDisplay::TraitsView(void* display) {
    if (display) return part(display, &stuDisplayRecord::m_pView);
    const KyDocBase* active = KernelData::Instance()->ActiveDoc();
    return active ? active->GetView() : nullptr;
}
KyDocBase* KyDisplay::TraitsDoc(void* display) {
    const KyViewBase* view = part(display, &stuDisplayRecord::m_pView);
    return view ? view->GetDoc() : nullptr;
}
SpaceData* KyDisplay::TraitsSearchSpace(void* display) { return part(display, &stuDisplayRecord::m_pSpaceData); }
KyViewData* KyDisplay::TraitsViewData(void* display) { return part(display, &stuDisplayRecord::m_pViewData); }
KyDisplayBufferControl* KyDisplay::TraitsDisplayBufferControl(void* display) {
    return part(display, &stuDisplayRecord::m_pBufferControl);
}
KyTempDisplayObjectControl* KyDisplay::TraitsTempDisplayObjectControl(void* display) {
    return part(display, &stuDisplayRecord::m_pTempObjectControl);
}
KyCursorDrawManager* KyDisplay::TraitsCursorDrawManager(void* display) {
    return part(display, &stuDisplayRecord::m_pCursorDrawManager);
}
KyTempDisplayObjectControlNoBuffer* KyDisplay::TraitsTempDispObjControlNoBuffer(void* display) {
    return part(display, &stuDisplayRecord::m_pTempObjectControlNoBuffer);
}
GraphUnitPropertyManage* KyDisplay::TraitsGraphUnitPropertyManage(void* display) {
    return part(display, &stuDisplayRecord::m_pPropertyManage);
}
KyDrawCoordObject* KyDisplay::TraitsKyDrawCoordObject(void* display) {
    return part(display, &stuDisplayRecord::m_pDrawCoordObject);
}
KyBmpDC* KyDisplay::GetCurrentDisplayBuffer(void* display) {
    KY_ASSERT(display);
    stuDisplayRecord* const record = stuDisplayRecord::of(display);
    if (!record) return nullptr;
    // The copy is made at the first request, from the picture last shown, and belongs to the
    // record. Before the first paint there is none, and the result is null.
    if (!record->m_pCurrentBuffer && record->shown) record->m_pCurrentBuffer = new KyBmpDC(*record->shown);
    return record->m_pCurrentBuffer;
}
// The record takes over the buffer and frees the one before. Handing in the buffer it already has
// changes nothing, as it would otherwise delete what it keeps. If the display has ended, the
// buffer stays the caller's.
void KyDisplay::SetCurrentDisplayBuffer(void* display, KyBmpDC* buffer) {
    KY_ASSERT(display);
    stuDisplayRecord* const record = stuDisplayRecord::of(display);
    if (record && record->m_pCurrentBuffer != buffer) delete std::exchange(record->m_pCurrentBuffer, buffer);
}

// Puts a borrowed view into the record for the lifetime of this object. The use is kept as a raw
// pointer, which the destructor wraps again to count it off.
KyDispalyTempReplaceViewData::KyDispalyTempReplaceViewData(KyViewData* viewData, void* display)
    : record_(stuDisplayRecord::use(display).release()) {
    KY_ASSERT(display);
    if (!record_) return;
    own_ = std::exchange(record_->m_pViewData, viewData);
    changes_ = record_->m_pBufferControl->Changes();
}
KyDispalyTempReplaceViewData::~KyDispalyTempReplaceViewData() {
    const stuDisplayRecord::InUse record(record_);
    if (!record) return;
    // Has to happen before the use ends: that may delete the record, and with it the view data it
    // holds, which must be its own and not the lent one.
    record->m_pViewData = own_;
    KyDisplayBufferControl& layers = *record->m_pBufferControl;
    // A layer marked or built meanwhile may show the lent view, so all are built again at the next
    // paint.
    if (layers.Changes() != changes_) layers.InvalidateAllBufer();
}
