// The steps of the routine that classes of the host may call by themselves.
#include <algorithm>

#include "inc/GraphUnitDraw.h"
#include "kybase/KyMem.h"
#include "kyge/KtGeCurve2d.h"
#include "kykernel/draw/DcCanvas.h"
#include "kykernel/draw/ExactPainter.h"
#include "kykernel/draw/PixelPainter.h"
#include "kykernel/draw/RasterCanvas.h"

using namespace kydraw;

namespace {
using Loop = SpaceData::stuLoopData;

Outline outlineOf(const Loop* loop, const ViewMap& map, const Frame& frame) {
    KY_ASSERT(loop);
    Loops loops;
    return loop && loops.add(map, frame, *loop) ? loops.all()[0] : Outline();
}

CRgn* newRegion(const Outline& outline) { return outline.empty() ? nullptr : regionOf(outline).release(); }
Gdiplus::Region* newRegion(const Outline& outline, Gdiplus::GraphicsPath*& path) {
    path = nullptr;
    if (outline.empty()) return nullptr;
    path = new Gdiplus::GraphicsPath(pathOf(outline));
    return new Gdiplus::Region(path);
}

bool newPoints(const Points& from, POINT*& points, unsigned& count) {
    points = nullptr;
    count = 0;
    if (from.empty()) return false;
    points = static_cast<POINT*>(MemPoolAlloc::allocate(from.size() * sizeof(POINT)));
    if (!points) return false;
    count = static_cast<unsigned>(from.size());
    std::ranges::copy(from, points);
    return true;
}

// As it is, on a target of its own.
void drawAlone(const SpaceData::stuGraphUnit& unit, UnitPainter&& painter) {
    const auto* const property = static_cast<const Ky::stuLineGraphProperty*>(unit.graphProperty());
    painter.unit({unit, *property, *property->pColor, 1, true});
}
}  // namespace

CRgn* GraphUnitDraw::CreateRgnFromLoop(const Loop* loop, int width, int height, double extent,
                                       const KyCDCViewData& view) {
    return newRegion(outlineOf(loop, *mapOf(view), {width, height, extent}));
}
Gdiplus::Region* GraphUnitDraw::CreateRegenFromLoop(const Loop* loop, int width, int height, double extent,
                                                    Gdiplus::GraphicsPath*& outline, const KyCDCViewData& view) {
    return newRegion(outlineOf(loop, *mapOf(view), {width, height, extent}), outline);
}
bool GraphUnitDraw::GetClipRegenForDraw(const double* x, const double* y, unsigned count, double minX, double minY,
                                        double maxX, double maxY, int width, int height, double extent, bool inSpace,
                                        POINT*& points, unsigned& pointCount, const KyCDCViewData& view) {
    const Frame frame{width, height, extent};
    return newPoints(truncated(deviceLoop(*mapOf(view), frame, {{count, x, y}, inSpace}, maxX - minX, maxY - minY)),
                     points, pointCount);
}

// ---- Characters ----------------------------------------------------------------------------------------------------

void GraphUnitDraw::DrawTureType(const SpaceData::stuGraphUnit* unit, KyDIBSectionDC* target, double extent,
                                 const KyViewData& view) {
    RasterCanvas canvas(*target, RasterInk::plain, patternBrush_, view.GetBkColor());
    drawAlone(*unit, PixelPainter(kObjectLayer, BitmapMap(view), {target->Width(), target->Height(), extent}, canvas));
}
void GraphUnitDraw::DrawTureType(const SpaceData::stuGraphUnit* unit, KyDrawCDC* target, double extent,
                                 const KyCDCViewData& view) {
    DcCanvas canvas(*target, view_.GetHightQualityDraw());
    drawAlone(*unit,
              PixelPainter(kDeviceContext, *mapOf(view), {target->GetWidth(), target->GetHeight(), extent}, canvas));
}
void GraphUnitDraw::DrawTureType(const SpaceData::stuGraphUnit* unit, KyHighQualityDrawCDC* target, double extent,
                                 const KyHighQualityDrawViewData& view) {
    SmoothTarget smoothed(*target);
    drawAlone(*unit,
              ExactPainter(kObjectLayer, ExactMap(view), {target->GetWidth(), target->GetHeight(), extent}, smoothed));
}
void GraphUnitDraw::DrawTureTypeForVirtual(const SpaceData::stuGraphUnit* unit, KyDIBSectionDC* target, double extent,
                                           bool, const KyViewData& view) {
    RasterCanvas canvas(*target, RasterInk::highlight, patternBrush_, view.GetBkColor());
    drawAlone(*unit,
              PixelPainter(kHighlightLayer, BitmapMap(view), {target->Width(), target->Height(), extent}, canvas));
}

void GraphUnitDraw::DrawTrueTypeClipPath(const SpaceData::stuTrueTypePropery* record, CDC* target, int width,
                                         int height, const KyViewData& view) {
    KyDrawCDC context(target, 0, 1);
    addPolygons(context, cutContours(*record, BitmapMap(view), {width, height, 0}));
}
void GraphUnitDraw::DrawTrueTypeClipPath(const SpaceData::stuTrueTypePropery* record, KyDrawCDC* target, int width,
                                         int height, const KyCDCViewData& view) {
    addPolygons(*target, cutContours(*record, *mapOf(view), {width, height, 0}));
}

// ---- Viewports -----------------------------------------------------------------------------------------------------

void GraphUnitDraw::DrawViewPort(const SpaceData::stuViewPortPropery* record, KyDIBSectionDC* target,
                                 const KyViewData& view, double extent, bool hasFrame, const Ky::stuPixel* colour) {
    RasterCanvas canvas(*target, RasterInk::plain, patternBrush_, view.GetBkColor());
    PixelPainter(kObjectLayer, BitmapMap(view), {target->Width(), target->Height(), extent}, canvas)
        .viewPort(*record, *colour, hasFrame);
}
void GraphUnitDraw::DrawViewPort(const SpaceData::stuViewPortPropery* record, KyDrawCDC* target,
                                 const KyCDCViewData& view, double extent, bool hasFrame, const Ky::stuPixel* colour) {
    DcCanvas canvas(*target);
    PixelPainter(kDeviceContext, *mapOf(view), {target->GetWidth(), target->GetHeight(), extent}, canvas)
        .viewPort(*record, *colour, hasFrame);
}
void GraphUnitDraw::DrawViewPort(const SpaceData::stuViewPortPropery* record, KyHighQualityDrawCDC* target,
                                 const KyHighQualityDrawViewData& view, double extent, bool hasFrame,
                                 const Ky::stuPixel* colour) {
    SmoothTarget smoothed(*target);
    ExactPainter(kObjectLayer, ExactMap(view), {target->GetWidth(), target->GetHeight(), extent}, smoothed)
        .viewPort(*record, *colour, hasFrame);
}
void GraphUnitDraw::DrawViewPortForVirtual(const SpaceData::stuViewPortPropery* record, KyDIBSectionDC* target,
                                           const KyViewData& view, double extent, bool, const Ky::stuPixel* colour,
                                           bool) {
    RasterCanvas canvas(*target, RasterInk::highlight, patternBrush_, view.GetBkColor());
    PixelPainter(kHighlightLayer, BitmapMap(view), {target->Width(), target->Height(), extent}, canvas,
                 view.GetHightQualityDraw())
        .viewPort(*record, *colour, false);
}

bool GraphUnitDraw::GetIntersectPoint(const double& rectX1, const double& rectY1, const double& rectX2,
                                      const double& rectY2, const double& circleX, const double& circleY,
                                      const double& radius, KtGePoint2d& point1, KtGePoint2d& point2) {
    const KtGeCircArc2d circle({circleX, circleY}, radius);
    const KtGePoint2d corners[] = {{rectX1, rectY1}, {rectX2, rectY1}, {rectX2, rectY2}, {rectX1, rectY2}};
    bool isFound = false;
    for (int side = 0; side < 4; ++side) {
        int count = 0;
        KtGePoint2d first, second;
        if (!circle.intersectWith(KtGeLineSeg2d(corners[side], corners[(side + 1) % 4]), count, first, second))
            continue;
        if (isFound) return point2 = first, true;
        point1 = first;
        if (count == 2) return point2 = second, true;
        isFound = true;
    }
    return false;
}
