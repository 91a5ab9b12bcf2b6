#include "inc/GraphUnitDraw.h"

#include <algorithm>

#include "inc/KernelData.h"
#include "inc/KyDisplayRecord.h"
#include "inc/ScopedValue.h"
#include "kykernel/draw/DcCanvas.h"
#include "kykernel/draw/ExactPainter.h"
#include "kykernel/draw/PixelPainter.h"
#include "kykernel/draw/RasterCanvas.h"
#include "kykernel/draw/UnitWalk.h"

using namespace kydraw;

namespace {
constexpr COLORREF kWhite = 0xFFFFFF;

Frame frameOf(int width, int height, double mustClip = 0) {
    if (mustClip == 0) mustClip = std::max(width, height) * GraphUnitDraw::kMustClipParam;
    return {width, height, mustClip, Frame::kFar};
}
Pass passOf(const KyViewData& view, bool showWidths) {
    return {static_cast<unsigned>(view.VlongToLlong(1)),
            view.GetBkColor() == kWhite,
            showWidths,
            view.UsedWidthScale(),
            view.IsPrintSeting(),
            view.DisplayHandle()};
}
}  // namespace

// The list comes as a constant, but its first chain is put in order in place.
GraphUnitDraw::GraphUnitDraw(const std::vector<SpaceData::stuGraphUnit*>& units, const KyViewData& view)
    : units_(const_cast<std::vector<SpaceData::stuGraphUnit*>&>(units)), view_(view) {
    constexpr WORD kRows[] = {0x22, 0x55, 0x88, 0x55, 0x22, 0x55, 0x88, 0x55};
    CBitmap pattern;
    pattern.CreateBitmap(8, 8, 1, 1, kRows);
    if (!patternBrush_.CreatePatternBrush(&pattern)) KyDisplayDCBase::NoteRefused();
    const Gdiplus::Bitmap image(pattern, nullptr);
    textureBrush_ = std::make_unique<Gdiplus::TextureBrush>(&image);
}
GraphUnitDraw::~GraphUnitDraw() = default;

bool GraphUnitDraw::GetParam(KyDIBSectionDC* target, bool forClip) {
    if (units_.empty()) return false;
    if (forClip) return DrawForClip(target);
    if (view_.GetHightQualityDraw()) {
        KyHighQualityDrawCDC smoothed(target, target->Width(), target->Height());
        return smooth(&smoothed, view_.IsShowWidth());
    }
    return view_.IsShowWidth() ? DrawNormalShowWidth(target) : DrawNormal(target);
}
bool GraphUnitDraw::VirtualDraw(KyDIBSectionDC* target) {
    if (units_.empty()) return false;
    return view_.IsShowWidth() ? DrawForVirtualShowWidth(target) : DrawForVirtual(target);
}

bool GraphUnitDraw::DrawNormal(KyDIBSectionDC* target) { return raster(target, kObjectLayer, RasterInk::plain, false); }
bool GraphUnitDraw::DrawNormalShowWidth(KyDIBSectionDC* target) {
    return raster(target, kObjectLayer, RasterInk::plain, true);
}
bool GraphUnitDraw::DrawForClip(KyDIBSectionDC* target) {
    return raster(target, kObjectLayer, RasterInk::cutAtStrip, false);
}
bool GraphUnitDraw::DrawForVirtual(KyDIBSectionDC* target) {
    return raster(target, kHighlightLayer, RasterInk::highlight, false);
}
bool GraphUnitDraw::DrawForVirtualShowWidth(KyDIBSectionDC* target) {
    return raster(target, kHighlightLayer, RasterInk::highlight, true);
}

bool GraphUnitDraw::raster(KyDIBSectionDC* target, const LayerRules& rules, RasterInk ink, bool showWidths) {
    const BitmapMap map(view_);
    RasterCanvas canvas(*target, ink, patternBrush_, view_.GetBkColor());
    const Frame frame = frameOf(target->Width(), target->Height(), view_.MustClipExtent());
    PixelPainter painter(rules, map, frame, canvas, view_.GetHightQualityDraw(),
                         rules.marked ? textureBrush_.get() : nullptr);
    drawUnits(units_, rules, passOf(view_, showWidths), painter);
    return true;
}

bool GraphUnitDraw::smooth(KyHighQualityDrawCDC* target, bool showWidths) {
    if (!target->GetGraphics()) return true;
    const ExactMap map{KyHighQualityDrawViewData(view_)};
    SmoothTarget smoothed(*target);
    const Frame frame = frameOf(target->GetWidth(), target->GetHeight(), view_.MustClipExtent());
    ExactPainter painter(kObjectLayer, map, frame, smoothed);
    drawUnits(units_, kObjectLayer, passOf(view_, showWidths), painter);
    return true;
}

void GraphUnitDraw::DrawTempObjects(void* display, KyDisplayDCBase* target) {
    const auto record = Ky::stuDisplayRecord::use(display);
    if (!record) return;
    const ScopedValue drawing(record->isDrawing, true);
    const KyViewData& view = *record->m_pViewData;
    const BitmapMap map(view);
    KyDrawCDC context(target, 0, 1);
    DcCanvas canvas(context);
    PixelPainter painter(kTempObjects, map, frameOf(context.GetWidth(), context.GetHeight()), canvas,
                         view.GetHightQualityDraw());
    const std::vector<SpaceData::stuGraphUnit*>& viewPorts = record->m_pSpaceData->ViewPorts();
    // The host's code that draws may remove some, or end the display.
    for (std::size_t i = 0; i < viewPorts.size() && Ky::stuDisplayRecord::of(display); ++i)
        if (!(viewPorts[i]->flags & SpaceData::c_uiFlagNoDisplay))
            painter.viewPort(viewPorts[i]->record<SpaceData::stuViewPortPropery>(), {}, false);
}

// ---- On device contexts of the host --------------------------------------------------------------------------------

bool GraphUnitDraw::CDCDraw(KyCDCViewData* viewData, KyDrawCDC* target, unsigned onePixel, bool whiteToBlack,
                            double mustClipExtent) {
    constexpr int kBorder = 1;  // an outline along a cut doesn't show
    return onDevice(*viewData, *target, onePixel, whiteToBlack, mustClipExtent, kBorder);
}

bool GraphUnitDraw::onDevice(const KyCDCViewData& viewData, KyDrawCDC& target, unsigned onePixel, bool whiteToBlack,
                             double mustClip, int border) {
    constexpr int kPrint = 1;  // whose pens follow the line weight by themselves
    const bool isPaper = target.GetDrawType() == kPrint;
    const LayerRules& rules = isPaper ? kPaper : kDeviceContext;
    const std::unique_ptr<ViewMap> map = mapOf(viewData);
    DcCanvas canvas(target, view_.GetHightQualityDraw());
    PixelPainter painter(rules, *map, {target.GetWidth(), target.GetHeight(), mustClip, border}, canvas);
    const Pass pass{onePixel,
                    whiteToBlack && viewData.GetBkColor() == kWhite,
                    view_.IsShowWidth() && !isPaper,
                    view_.UsedWidthScale(),
                    false,
                    view_.DisplayHandle()};
    drawUnits(units_, rules, pass, painter);
    return true;
}

bool GraphUnitDraw::PrintDraw(double lineWidth, KtGeMatrix2d& deviceMatrix, double scale, double lineWidthFactor,
                              CDC* dc, int width, int height, int useLineWeights) {
    if (units_.empty()) return false;
    if (width <= 0) width = dc->GetDeviceCaps(HORZRES);
    if (height <= 0) height = dc->GetDeviceCaps(VERTRES);
    KyPrintViewData viewData(&deviceMatrix, scale, &view_, height);
    KyPrintDC target(dc, lineWidth, height, lineWidthFactor, useLineWeights);
    return onDevice(viewData, target, static_cast<unsigned>(viewData.VlongToLlong(1)), true,
                    frameOf(width, height).mustClip, Frame::kFar);
}

bool GraphUnitDraw::onWindow(KyDrawCDC& target, bool whiteToBlack) {
    const KyXorDrawViewData viewData(&view_);
    return onDevice(viewData, target, static_cast<unsigned>(viewData.VlongToLlong(1)), whiteToBlack,
                    frameOf(view_.GetVxlong(), view_.GetVylong()).mustClip, Frame::kFar);
}
bool GraphUnitDraw::onWindow(CDC* dc, bool dotted, int dotStyle, bool whiteToBlack) {
    KyDrawCDCEx target(dc, view_.GetVylongJs(), dotted);
    target.SetUseGdiPlus(dotted && dotStyle == 1);
    return onWindow(target, whiteToBlack);
}

bool GraphUnitDraw::NormalCDCDraw(CDC* dc, bool dotted, int dotStyle) {
    return !units_.empty() && onWindow(dc, dotted, dotStyle, true);
}
bool GraphUnitDraw::XorDraw(CDC* dc, bool dotted, int dotStyle) {
    if (units_.empty()) return false;
    dc->SetROP2(R2_XORPEN);
    return onWindow(dc, dotted, dotStyle, false);
}

int GraphUnitDraw::s_iColorIndex = 0;
void GraphUnitDraw::RetSetColorIndex() { s_iColorIndex = 0; }

bool GraphUnitDraw::TwinkeDraw(CDC* dc) {
    if (units_.empty()) return false;
    const KernelData& settings = *KernelData::Instance();
    if (s_iColorIndex >= settings.GetTwinkeColorCount()) s_iColorIndex = 0;
    const COLORREF colour = settings.GetTwinkeColor(s_iColorIndex++);

    struct Tools {  // the target draws with what the context has
        Tools(CDC& context, COLORREF colour) : dc(context), pen(PS_SOLID, 1, colour), brush(colour) {}
        ~Tools() {
            dc.SelectObject(oldPen);
            dc.SelectObject(oldBrush);
        }
        CDC& dc;
        CPen pen;
        CBrush brush;
        CPen* const oldPen = dc.SelectObject(&pen);
        CBrush* const oldBrush = dc.SelectObject(&brush);
    } tools(*dc, colour);
    KyTwinkeDrawDC target(dc, view_.GetVylongJs(), &tools.brush, colour);
    return onWindow(target, false);
}
