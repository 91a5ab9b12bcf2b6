// Viewports: another display, shown in a rectangle of the one that is drawn.

#include <algorithm>

#include "inc/IKernel.h"
#include "inc/KernelData.h"
#include "inc/KyDisplay.h"
#include "inc/KyDisplayDC.h"
#include "inc/KyDisplayRecord.h"
#include "inc/ScopedValue.h"
#include "kybase/KyBase.h"
#include "kykernel/draw/ContextCanvas.h"
#include "kykernel/draw/UnitPainter.h"

namespace draw {
namespace {
struct Box {  // in device pixels, down
    double left, top, right, bottom;

    Points outline() const {
        return truncated({{left, top}, {right, top}, {right, bottom}, {left, bottom}, {left, top}});
    }
};

// Limits the target to a polygon for the length of a scope; afterwards it has no limit.
class ClipTo {
public:
    ClipTo(KyDrawCDC& target, const Points& polygon) : target_(target) {
        if (polygon.empty()) return;
        region_.CreatePolygonRgn(polygon.data(), static_cast<int>(polygon.size()), ALTERNATE);
        target_.SelectClipRgn(&region_);
    }
    ClipTo(const ClipTo&) = delete;
    ClipTo& operator=(const ClipTo&) = delete;
    ~ClipTo() {
        if (region_.GetSafeHandle()) target_.SelectClipRgn(nullptr);
    }

private:
    KyDrawCDC& target_;
    CRgn region_;
};

struct Window {  // in the document that is shown
    KtGePoint2d topLeft, bottomRight;
};

void print(const SpaceData::stuViewPortPropery& record, const Box& seen, const Window& window, const Points& clip,
           KyPrintDC& printer, Ky::stuPixel colour) {
    IKernel* const host = KernelData::Instance()->GetKernel();
    if (!host) return;
    const ClipTo clipped(printer, clip);
    const ScopedValue shown(*static_cast<Ky::stuLineGraphProperty*>(record.graphProperty)->pColor, colour);
    const double height = printer.GetHeight();
    host->DrawViewPort(&record, printer.GetCDC(), seen.left, height - seen.bottom, seen.right, height - seen.top,
                       window.topLeft.x, window.topLeft.y, window.bottomRight.x, window.bottomRight.y,
                       printer.GetLineWidth(), printer.GetLineWidthFactor());
}

// Draws the display in a picture of its own, whose background, that of the view, lets the target show through.
void copyContent(void* display, const Box& seen, const Window& window, const Points& clip, const ViewMap& map,
                 KyDrawCDC& target, bool isSmooth) {
    if (Ky::stuDisplayRecord::of(display)->isDrawing) return;  // it shows itself
    const CRect size(0, 0, platform::to_int(seen.right - seen.left), platform::to_int(seen.bottom - seen.top));
    if (size.right < 1 || size.bottom < 1) return;
    KyBmpDC picture(size, target.GetCDC());
    if (!picture.GetBitmap()->GetSafeHandle()) return;

    KyDisplay::TraitsViewData(display)->SetHightQualityDraw(isSmooth);
    COLORREF background = map.background(), gradient = background;
    int plain = 0;
    if (!KyDisplay::CoustomViewParamForDisplay(display, size.right, size.bottom, window.topLeft.x, window.topLeft.y,
                                               window.bottomRight.x, window.bottomRight.y, &picture, &background, true,
                                               true, &gradient, &plain))
        return;
    const ClipTo clipped(target, clip);
    TransparentBlt(target.GetSafeHdc(), platform::to_int(seen.left), platform::to_int(seen.top), size.right,
                   size.bottom, picture.GetSafeHdc(), 0, 0, size.right, size.bottom, map.background());
}
}  // namespace

void UnitPainter::viewPort(const SpaceData::stuViewPortPropery& record, Ky::stuPixel colour, bool hasFrame) {
    constexpr double kSmallest = 2.0;
    const KtGePoint2d a = map_.exact(record.minX, record.minY), b = map_.exact(record.maxX, record.maxY);
    const Box whole{std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
    // Round a highlighted one, also where it isn't seen or too small for its content.
    if (rules_.marked) viewFrame(upward(whole.outline(), frame_.height), colour);
    Box seen;
    bool unused = false;
    if (whole.right - whole.left <= kSmallest || whole.bottom - whole.top <= kSmallest ||
        !KyT::RectIntersect(0, 0, frame_.width, frame_.height, whole.left, whole.top, whole.right, whole.bottom,
                            seen.left, seen.top, seen.right, seen.bottom, unused))
        return;
    if (hasFrame && !rules_.marked) drawPath(target_, seen.outline(), colour.colourRef(), 1);

    const KyViewData* const view = KyDisplay::TraitsViewData(record.display);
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
        print(record, seen, window, clip.empty() ? seen.outline() : clip, *printer, colour);
    else
        copyContent(record.display, seen, window, clip, map_, target_, isSmooth_);
}
}  // namespace draw
