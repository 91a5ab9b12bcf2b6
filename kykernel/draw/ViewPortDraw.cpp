// Viewports: another display, shown in a rectangle of the one that is drawn.

#include <algorithm>

#include "inc/GraphUnitDraw.h"
#include "inc/IKernel.h"
#include "inc/KernelData.h"
#include "inc/KyDisplay.h"
#include "inc/KyDisplayDC.h"
#include "inc/KyDisplayRecord.h"
#include "inc/KyDrawCoordObject.h"
#include "inc/KyTempDisplayObjectControl.h"
#include "kybase/KyBase.h"
#include "kykernel/draw/ContextCanvas.h"
#include "kykernel/draw/UnitPainter.h"
#include "platform/whole.h"

namespace kydraw {
namespace {
struct Box {  // in device pixels, down
    double left, top, right, bottom;

    double longerSide() const { return std::max(right - left, bottom - top); }
    Points outline() const {
        return truncated({{left, top}, {right, top}, {right, bottom}, {left, bottom}, {left, top}});
    }
};

// Limits the target to a polygon for the length of a scope, within the limit that it has, as while a strip is drawn.
class ClipTo {
public:
    ClipTo(KyDrawCDC& target, const Frame& frame, const Points& polygon) : target_(target) {
        if (polygon.empty()) return;
        CRgn region;
        region.CreatePolygonRgn(polygon.data(), static_cast<int>(polygon.size()), ALTERNATE, frame.target());
        if (target.GetCDC()->GetClipRgn(&before_)) region.CombineRgn(&region, &before_, RGN_AND);
        isLimited_ = region.GetSafeHandle();
        if (isLimited_) target_.SelectClipRgn(&region);
    }
    ClipTo(const ClipTo&) = delete;
    ClipTo& operator=(const ClipTo&) = delete;
    ~ClipTo() {
        if (isLimited_) target_.SelectClipRgn(before_.GetSafeHandle() ? &before_ : nullptr);
    }

private:
    KyDrawCDC& target_;
    CRgn before_;
    bool isLimited_ = false;
};

struct Window {  // in the document that is shown
    KtGePoint2d topLeft, bottomRight;
};

void print(const SpaceData::stuViewPortPropery& record, const Box& seen, const Window& window, const Frame& frame,
           const Points& clip, KyPrintDC& printer) {
    IKernel* const host = KernelData::Instance()->GetKernel();
    if (!host) return;
    const ClipTo clipped(printer, frame, clip);
    const double height = printer.GetHeight();
    host->DrawViewPort(&record, printer.GetCDC(), seen.left, height - seen.bottom, seen.right, height - seen.top,
                       window.topLeft.x, window.topLeft.y, window.bottomRight.x, window.bottomRight.y,
                       printer.GetLineWidth(), printer.GetLineWidthFactor());
}

// The pixels of the whole viewport that can be seen and will be kept: in a strip only those. The patterns of highlights
// begin at the first one, which lies at a whole number of them from the viewport's corner: so they meet those beside.
CRect seenPixels(const Box& whole, const Frame& frame, CDC& dc) {
    using platform::to_int;
    CRect seen(0, 0, frame.width, frame.height);
    if (CRgn clip; dc.GetClipRgn(&clip)) clip.GetRgnBox(&seen);
    const double left = std::floor(whole.left), top = std::floor(whole.top);
    const auto first = [](double corner, int shown) {
        constexpr double kPattern = 8;
        return shown > corner ? shown - to_int(std::fmod(shown - corner, kPattern)) : to_int(corner);
    };
    return {first(left, std::max<int>(seen.left, 0)), first(top, std::max<int>(seen.top, 0)),
            std::min({to_int(left + std::trunc(whole.right - whole.left)), seen.right, frame.width}),
            std::min({to_int(top + std::trunc(whole.bottom - whole.top)), seen.bottom, frame.height})};
}

// When only some places of the target will be shown, finds those in the pixels, counted from their corner. False when
// there are none.
bool findPlaces(const CRect& pixels, const CDC* target, std::vector<CRect>& places) {
    const auto* const picture = dynamic_cast<const KyDisplayDCBase*>(target);
    if (!picture || picture->ShownPlaces().empty()) return true;
    for (const CRect& place : picture->ShownPlaces()) {
        const CRect part = platform::overlap(place, pixels);
        if (part.Width() > 0 && part.Height() > 0)
            places.emplace_back(part.left - pixels.left, part.top - pixels.top, part.right - pixels.left,
                                part.bottom - pixels.top);
    }
    return !places.empty();
}

// The transform of the display onto these pixels. Wherever they are cut, it differs by whole pixels.
KyViewData viewOnto(const CRect& seen, const Box& whole, const KyViewData& view) {
    const double scale = (whole.right - whole.left) / view.GetVxlong();
    const double left = seen.left - std::floor(whole.left), top = seen.top - std::floor(whole.top);
    const KtGePoint2d base(view.GetRotationVLBx() * scale + left,
                           (view.GetRotationVLBy() + view.GetVylongJs()) * scale + 0.5 - top - seen.Height());
    KyViewData part(view);
    part.SetVscale(view.GetVscale() * scale);
    part.SetViewSize(seen.Width(), seen.Height(), false);
    const KtGePoint2d turned =
        KtGePoint2d(base).transformBy(KtGeMatrix2d::rotation(view.GetViewAng(), KtGePoint2d::kOrigin));
    part.SetViewBase(turned.x, turned.y);
    return part;
}

// Most displays have none, and a picture for them would take as long as all else in a paint.
bool hasTempObjects(const Ky::stuDisplayRecord& record) {
    const bool hasAxes = record.m_pDrawCoordObject->IsDrawCoord() && KyDrawCoordObject::s_pOwnerDrawCoord;
    return hasAxes || record.m_pTempObjectControl->HoldsOthers(record.m_pDrawCoordObject) ||
           record.m_pTempObjectControlNoBuffer->HoldsOthers(nullptr) || !record.m_pSpaceData->ViewPorts().empty();
}
void drawTempObjects(void* display, KyViewData& view, KyBmpDC& picture) {
    const KyDispalyTempReplaceViewData lent(&view, display);  // the record lasts as long
    const Ky::stuDisplayRecord& record = *Ky::stuDisplayRecord::of(display);
    GraphUnitDraw::DrawTempObjects(display, &picture);
    record.m_pTempObjectControl->Draw(&picture);
    record.m_pTempObjectControlNoBuffer->Draw(&picture);
}

// Draws the display over what the target shows, in a picture of its own, so that only the pixels in the clip change.
void copyContent(void* display, const Box& whole, const Frame& frame, const Points& clip, const ViewMap& map,
                 KyDrawCDC& target, bool isSmooth, bool tempObjects) {
    const Ky::stuDisplayRecord& record = *Ky::stuDisplayRecord::of(display);
    if (record.isDrawing) return;  // it would show itself without end
    if (tempObjects && !hasTempObjects(record)) return;
    const ClipTo clipped(target, frame, clip);
    CRect seen = seenPixels(whole, frame, *target.GetCDC());
    if (tempObjects) seen.left = std::max<int>(seen.left, 0), seen.top = std::max<int>(seen.top, 0);  // no patterns
    if (seen.right <= seen.left || seen.bottom <= seen.top) return;
    std::vector<CRect> places;
    if (!findPlaces(seen, target.GetCDC(), places)) return;
    KyDisplay::TraitsViewData(display)->SetHightQualityDraw(isSmooth);
    KyViewData view = viewOnto(seen, whole, *KyDisplay::TraitsViewData(display));
    if (view.GetVscale() > KyViewData::c_dVscaleMax) return;  // points would jump from unit to unit
    // Not that of the picture, which is smaller while a place is drawn anew.
    view.SetMustClipExtent(std::min(frame.mustClip, GraphUnitDraw::kMustClipParam * whole.longerSide()));
    view.SetBkColor(map.background());
    view.SetBkGradientColor(map.background(), 0);
    const auto* const around = Ky::stuDisplayRecord::of(map.display());
    if (around && !around->m_pViewData->ShowsHighlights()) view.HideHighlights();

    KyBmpDC picture({0, 0, seen.Width(), seen.Height()}, target.GetCDC());
    if (!picture.IsMade()) return;
    picture.ShowOnly(std::move(places));
    picture.BitBlt(0, 0, seen.Width(), seen.Height(), target.GetCDC(), seen.left, seen.top, SRCCOPY);
    const bool isWhole = !around || !around->isDrawing;  // else they follow above all units
    if (tempObjects)
        drawTempObjects(display, view, picture);
    else  // what it can show stays, whatever it answers
        KyDisplay::DrawThrough(view, display, &picture, &picture, isWhole, isWhole, isWhole);
    target.GetCDC()->BitBlt(seen.left, seen.top, seen.Width(), seen.Height(), &picture, 0, 0, SRCCOPY);
}
}  // namespace

void UnitPainter::viewPort(const SpaceData::stuViewPortPropery& record, Ky::stuPixel colour, bool hasFrame) {
    constexpr double kSmallest = 2.0;
    using platform::settled;
    const KtGePoint2d a = map_.exact(record.minX, record.minY), b = map_.exact(record.maxX, record.maxY);
    const Box whole{settled(std::min(a.x, b.x)), settled(std::min(a.y, b.y)), settled(std::max(a.x, b.x)),
                    settled(std::max(a.y, b.y))};
    // Round a highlighted one, also where it isn't seen or too small for its content.
    if (rules_.marked) outline(upward(whole.outline(), frame_.height), colour);
    if (whole.right - whole.left <= kSmallest || whole.bottom - whole.top <= kSmallest) return;
    if (hasFrame && !rules_.marked) drawPath(target_, whole.outline(), colour.colourRef(), 1);
    Box seen;
    bool unused = false;
    if (!KyT::RectIntersect(0, 0, frame_.width, frame_.height, whole.left, whole.top, whole.right, whole.bottom,
                            seen.left, seen.top, seen.right, seen.bottom, unused))
        return;

    const KyViewData* const view = record.display ? KyDisplay::TraitsViewData(record.display) : nullptr;
    KyPrintDC* const printer = dynamic_cast<KyPrintDC*>(&target_);
    if (!view || (rules_.onDevice && !printer)) return;
    Points clip;
    if (record.boundaryCount > 2) {
        const RealCoords boundary{{record.boundaryCount, record.boundaryX, record.boundaryY}, false};
        clip = truncated(deviceLoop(map_, frame_, boundary, record.maxX - record.minX, record.maxY - record.minY));
        if (clip.empty()) return;
    }

    // The whole viewport is as wide as the view of its display.
    const double scale = view->GetVxlong() / (whole.right - whole.left);
    const auto inside = [&](double x, double y) {
        return view->VpointToDpoint2d({(x - whole.left) * scale, (y - whole.top) * scale});
    };
    const Window window{inside(seen.left, seen.top), inside(seen.right, seen.bottom)};
    if (printer)
        print(record, seen, window, frame_, clip.empty() ? seen.outline() : clip, *printer);
    else
        copyContent(record.display, whole, frame_, clip, map_, target_, isSmooth_, rules_.tempObjects);
}
}  // namespace kydraw
