// How a display's picture comes to its window, and to other device contexts.
#include <memory>
#include <optional>

#include "inc/GraphUnitDraw.h"
#include "inc/KyCursorDrawManager.h"
#include "inc/KyDisplay.h"
#include "inc/KyDisplayRecord.h"
#include "inc/KyDrawBackGroundBase.h"
#include "inc/KyKernel.h"
#include "inc/KyTempDisplayObjectControl.h"
#include "inc/KyViewData.h"
#include "kykernel/display/Ending.h"
#include "kykernel/display/KyDisplayBufferControl.h"

namespace {
// Empty when the display has lost its view, which callers treat like a window without pixels.
CRect clientArea(void* display) {
    CRect area;
    if (const KyViewBase* const view = KyDisplay::TraitsView(display)) view->GetClientRect(&area);
    return area;
}
bool isEmpty(const CRect& area) { return area.Width() == 0 || area.Height() == 0; }

// The host's picture under the units; null when it has none.
std::unique_ptr<KyBmpDC> paintBackground(KyDocBase* document, const CRect& area, CDC* target) {
    auto picture = std::make_unique<KyBmpDC>(area, target);
    int keep = 0;
    Ky::GetDrawBackGrondCall()->DrawBackGround(document, picture.get(), keep);
    // A painter that leaves keep at 0 has declined, and its picture is dropped.
    return keep ? std::move(picture) : nullptr;
}
}  // namespace

void KyDisplay::UpdateDisplay(KyDocBase* document, void* display, CDC* target, int plainCopy, int redrawBackground,
                              KyBmpDC* background, int noEvent, bool drawNoBufferObjects) {
    UpdateDisplayImp(document, display, target, plainCopy, redrawBackground, background, noEvent, drawNoBufferObjects);
}

// Brings the layers up to date, copies the topmost into a frame, adds what isn't cached, and
// copies the frame to the target in one go. A plain copy leaves out the host's background, the
// unbuffered objects, the event and the record of what was last shown.
void KyDisplay::UpdateDisplayImp(KyDocBase* document, void* display, CDC* target, int plainCopy, int redrawBackground,
                                 KyBmpDC* background, int noEvent, bool drawNoBufferObjects) {
    if (isEnding(document)) return;
    KY_ASSERT(display);
    // The host's painters and objects called below may release the display; this keeps the record
    // in memory until the function ends.
    const auto record = Ky::stuDisplayRecord::use(display);
    KyViewBase* const view = record ? record->m_pView : nullptr;
    if (!view || !IsWindow(view->m_hWnd) || isEnding(view)) return;
    const CRect area = clientArea(display);
    if (isEmpty(area)) return;
    std::optional<CClientDC> window;
    if (!target) target = &window.emplace(view);

    const bool isCurrent = document && document->DisplayHandle() == display;
    // A plain copy that built the units without the host's background has left isPlain set. The
    // first normal paint after it clears the flag and marks all layers, so the units are drawn
    // again over the background.
    if (!plainCopy && std::exchange(record->isPlain, false)) record->m_pBufferControl->InvalidateAllBufer();
    // Read after the marking above, so that this counts as a rebuild and the background is asked
    // for.
    const bool regenerated = record->m_pBufferControl->IsObjectLayerInvalid(display);
    if (plainCopy && regenerated && isCurrent && Ky::GetDrawBackGrondCall()) record->isPlain = true;
    std::unique_ptr<KyBmpDC> painted;
    // A background is of use when the units are to be drawn on it. If they are still valid and no
    // new background was requested, the kept picture already contains it.
    if (plainCopy || !isCurrent || !Ky::GetDrawBackGrondCall() || !(redrawBackground || regenerated))
        background = nullptr;
    else if (!background) {
        const unsigned before = record->m_pBufferControl->Changes();
        painted = paintBackground(document, area, target);
        // The painter may have panned the view, or given it another size.
        const CRect now = clientArea(display);
        // For example, a background painted for 800 by 600 doesn't fit if the painter itself made
        // the window 640 by 480. It is painted a second time for the new state, and not checked
        // again.
        if (painted && !isEmpty(now) && (now != area || record->m_pBufferControl->Changes() != before)) {
            if (window) target = &window.emplace(view);
            painted = paintBackground(document, now, target);
        }
        if (painted && !painted->IsMade()) return;
        background = painted.get();
    }

    // The shared pointer keeps the picture alive even if code of the host has the layer freed
    // before the end.
    const std::shared_ptr<const KyDisplayDCBase> picture =
        record->m_pBufferControl->GetBuffer(kTempObjectLayer, true, display, background);
    if (!picture || !Ky::stuDisplayRecord::of(display)) return;
    // A copy, because the cursor and the unbuffered objects drawn below would otherwise stay in
    // the cached layer.
    KyBmpDC frame(*picture);
    if (!frame.IsMade()) return;
    if (!plainCopy) {
        // Kept before anything is added to the frame; GetCurrentDisplayBuffer and
        // GetAnimationBuffer copy from it later.
        record->shown = picture;
        if (KyBmpDC* const current = record->m_pCurrentBuffer) {
            // A new picture costs more than a copy, so the old one is kept while it fits.
            const bool fits = current->IsMade() && current->GetWidth() == frame.GetWidth() &&
                              current->GetHeight() == frame.GetHeight();
            fits ? picture->CopyToDc(current) : SetCurrentDisplayBuffer(display, new KyBmpDC(frame));
        }
        if (drawNoBufferObjects) record->m_pTempObjectControlNoBuffer->Draw(frame);
        record->m_pCursorDrawManager->ReDrawCursor(frame);
    } else if (window) {
        record->m_pCursorDrawManager->DrawCursor({-100, 0}, target);  // the copy has none
    }
    // A display may outlive the document that the host has closed meanwhile, but then it has lost its view.
    if (document && record->m_pView && Ky::stuDisplayRecord::of(display)) document->DrawOrvaltAnimation(display, frame);
    frame.CopyToDc(target);
    // Gives back the window's device context before the host's event code runs.
    window.reset();
    if (!plainCopy && !noEvent)
        Ky::SystemEventCallUpDisplayFunManager().FireCallUpDisplayFun(display, isCurrent, regenerated);
}

// The caller owns the result. It is a copy of the last picture with unbuffered objects and cursor
// added, or null if nothing has been shown yet.
KyBmpDC* KyDisplay::GetAnimationBuffer(void* display) {
    const auto record = Ky::stuDisplayRecord::use(display);
    if (!record) return nullptr;
    const KyDisplayDCBase* const last = record->m_pCurrentBuffer ? record->m_pCurrentBuffer : record->shown.get();
    if (!last) return nullptr;
    auto picture = std::make_unique<KyBmpDC>(*last);
    record->m_pTempObjectControlNoBuffer->Draw(picture.get());
    KyCursorDrawManager(*record->m_pCursorDrawManager).ReDrawCursor(picture.get());  // it isn't that of the window
    return picture.release();
}

bool KyDisplay::CoustomViewParamForDisplay(void* display, int width, int height, double x1, double y1, double x2,
                                           double y2, CDC* target, COLORREF* background, bool drawTempObjects,
                                           bool drawNoBufferObjects, COLORREF* gradientColour, int* gradientMode) {
    KY_ASSERT(display && target);
    const Ky::stuDisplayRecord* const record = Ky::stuDisplayRecord::of(display);
    // Refused while the display is being drawn, since the view data that the drawing relies on
    // would be exchanged under it.
    if (!record || !target || record->isDrawing) return false;

    // Size, colours and zoom are set on a copy, so the display's own view stays as it is.
    KyViewData view(*record->m_pViewData);
    view.SetViewSize(width, height, false);
    if (background) view.SetBkColor(*background);
    if (gradientColour && gradientMode) view.SetBkGradientColor(*gradientColour, *gradientMode);
    unsigned status = 0;
    // If the zoom fails, nothing is drawn and the target stays untouched.
    return view.OnlyZoomW(x1, y1, x2, y2, status) &&
           DrawThrough(view, display, target, nullptr, drawTempObjects, drawNoBufferObjects);
}

// Draws the display as another view would show it. The layers are built directly and not through
// the buffer control, so the cached pictures aren't replaced.
bool KyDisplay::DrawThrough(KyViewData& view, void* display, CDC* target, const KyBmpDC* under, bool drawTempObjects,
                            bool drawNoBufferObjects, bool drawThoseInViewPorts) {
    const Ky::stuDisplayRecord* const record = Ky::stuDisplayRecord::of(display);
    if (!record || record->isDrawing) return false;
    const unsigned refused = KyDisplayDCBase::TimesRefused();
    // The drawing functions get just the display and find the view data through it, so the view
    // has to stand in the record until they are done.
    const KyDispalyTempReplaceViewData lent(&view, display);
    std::unique_ptr<KyDIBSectionDC> units = DrawObjectLayer(display, false, under);
    if (!units) return false;
    SpaceData::stuGraphUnit* highlighted;
    if (view.ShowsHighlights() && KyDisplay::GetDisplayVirtualData(highlighted, display, units->ShownPlaces()))
        DrawHighlighted(highlighted, display, *units);
    std::unique_ptr<KyDisplayDCBase> picture = std::move(units);
    // The new picture is complete before the assignment frees the lower one it was made from.
    if (drawTempObjects) picture = DrawTempObjectLayer(*picture, display);
    if (!picture) return false;
    // The layer of temporary objects already includes those in viewports, so they are drawn
    // separately when that layer is left out.
    if (!drawTempObjects && drawThoseInViewPorts) GraphUnitDraw::DrawTempObjects(display, picture.get());
    picture->CopyToDc(target);
    // After the copy, which would cover them.
    if (drawNoBufferObjects) record->m_pTempObjectControlNoBuffer->Draw(target);
    // False also when memory was refused on the way, although the target then has a picture that
    // may lack parts.
    return KyDisplayDCBase::TimesRefused() == refused;
}
