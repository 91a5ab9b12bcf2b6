#include "inc/KyDrawCDC.h"

#include "exgeo/ExGeoImp.h"
#include "inc/KernelData.h"
#include "kykernel/draw/Stroke.h"
#include "platform/vector.h"

using Ky::stuPixel;

namespace {
std::span<const POINT> run(const POINT* points, int count) {
    return {points, static_cast<std::size_t>(count > 0 ? count : 0)};
}
int printed(int width) { return platform::to_int(width * KernelData::Instance()->GetPrintLineWidthXs()); }
}  // namespace

// ---- KyDrawCDC -----------------------------------------------------------------------------------------------------

KyDrawCDC::KyDrawCDC(CDC* pDC, int flipHeight, double lineWidth, int type)
    : width_(pDC->GetDeviceCaps(HORZRES)),
      height_(pDC->GetDeviceCaps(VERTRES)),
      pDC_(pDC),
      lineWidth_(platform::to_int(lineWidth)),
      flipHeight_(flipHeight),
      type_(type) {}

void KyDrawCDC::stroke(std::span<const POINT> points, int width, COLORREF colour, int style) {
    CPen pen(style, width, colour);
    CPen* const before = SelectPen(&pen);
    pDC_->Polyline(points.data(), static_cast<int>(points.size()));
    SelectPen(before);
}
void KyDrawCDC::strokeUp(int x1, int y1, int x2, int y2, int width, COLORREF colour, int style) {
    const POINT ends[] = {{x1, flipped(y1)}, {x2, flipped(y2)}};
    stroke(ends, width, colour, style);
}

void KyDrawCDC::DrawPixel(int x, int y, const stuPixel& colour) {
    strokeUp(x, y, x, y, lineWidth_, colour.colourRef());
}
void KyDrawCDC::DrawLine(int x1, int y1, int x2, int y2, const stuPixel& colour) {
    strokeUp(x1, y1, x2, y2, lineWidth_, colour.colourRef());
}
void KyDrawCDC::DrawLineShowWidth(int x1, int y1, int x2, int y2, const stuPixel& colour, int width) {
    const POINT ends[] = {{x1, y1}, {x2, y2}};
    stroke(ends, width, colour.colourRef());
}
void KyDrawCDC::DrawLinesShowWidth(POINT* points, int count, const stuPixel& colour, int width) {
    stroke(run(points, count), width, colour.colourRef());
}
CPen* KyDrawCDC::CreatePen(const stuPixel& colour) { return new CPen(PS_SOLID, lineWidth_, colour.colourRef()); }

bool KyDrawCDC::RegionClip(std::vector<KtGePoint2d>& points) { return KyT::RegionClip(points, 0, 0, width_, height_); }
COLORREF KyDrawCDC::GetUnitColor() { return property_ ? property_->pColor->colourRef() : 0xFFFFFF; }

// ---- KyPrintDC -----------------------------------------------------------------------------------------------------

void KyPrintDC::DrawPixel(int x, int y, const stuPixel&) {
    strokeUp(x, y, x, y, printed(GetLineWidth()), GetUnitColor());
}
void KyPrintDC::DrawLine(int x1, int y1, int x2, int y2, const stuPixel& colour) {
    if (!property_) return KyDrawCDC::DrawLine(x1, y1, x2, y2, colour);
    strokeUp(x1, y1, x2, y2, GetUnitLineWidth(), GetUnitColor());
}
CPen* KyPrintDC::CreatePen(const stuPixel& colour) {
    return property_ ? new CPen(PS_SOLID, GetUnitLineWidth(), GetUnitColor()) : KyDrawCDC::CreatePen(colour);
}

int KyPrintDC::GetUnitLineWidth() {
    const unsigned weight = property_ && useLineWeight_ ? *property_->pLineWeight : 0;
    return printed(weight > 0 && weight <= Ky::stuLineGraphProperty::kHeaviest ? ToDeviceWidth(weight / 100.0)
                                                                               : GetLineWidth());
}
COLORREF KyPrintDC::GetUnitColor() {
    return property_ && KernelData::Instance()->GetIsUseBlackAndWhitePrint() ? 0 : KyDrawCDC::GetUnitColor();
}

// ---- KyDrawCDCEx ---------------------------------------------------------------------------------------------------

// Black would leave no trace in XOR mode.
stuPixel KyDrawCDCEx::inked(const stuPixel& colour) const {
    return dashed_ && colour.colourRef() == 0xFFFFFF && GetDC()->GetROP2() != R2_XORPEN ? stuPixel() : colour;
}

void KyDrawCDCEx::DrawLine(int x1, int y1, int x2, int y2, const stuPixel& colour) {
    if (!dashed_) return KyDrawCDC::DrawLine(x1, y1, x2, y2, colour);
    if (!useVectorGraphics_) return strokeUp(x1, y1, x2, y2, GetLineWidth(), inked(colour).colourRef(), PS_DOT);
    const float oneInFive[] = {1.0f, 4.0f};
    Gdiplus::Pen pen(inked(colour).opaque(), 1.0f);
    pen.SetDashStyle(Gdiplus::DashStyleCustom);
    pen.SetDashPattern(oneInFive, 2);
    Gdiplus::Graphics graphics(GetSafeHdc());
    graphics.SetPageUnit(Gdiplus::UnitPixel);
    graphics.DrawLine(&pen, x1, flipped(y1), x2, flipped(y2));
}
void KyDrawCDCEx::DrawLineShowWidth(int x1, int y1, int x2, int y2, const stuPixel& colour, int width) {
    KyDrawCDC::DrawLineShowWidth(x1, y1, x2, y2, inked(colour), width);
}
void KyDrawCDCEx::DrawLinesShowWidth(POINT* points, int count, const stuPixel& colour, int width) {
    KyDrawCDC::DrawLinesShowWidth(points, count, inked(colour), width);
}
CPen* KyDrawCDCEx::CreatePen(const stuPixel& colour) {
    return new CPen(dashed_ ? PS_DOT : PS_SOLID, GetLineWidth(), inked(colour).colourRef());
}

// ---- KyTwinkeDrawDC ------------------------------------------------------------------------------------------------

void KyTwinkeDrawDC::DrawLineShowWidth(int x1, int y1, int x2, int y2, const stuPixel&, int width) {
    const POINT ends[] = {{x1, y1}, {x2, y2}};
    ::stroke(*GetDC(), ends, width, colour_);
}
void KyTwinkeDrawDC::DrawLinesShowWidth(POINT* points, int count, const stuPixel&, int width) {
    ::stroke(*GetDC(), run(points, count), width, colour_);
}

// ---- KyHighQualityDrawCDC ------------------------------------------------------------------------------------------

KyHighQualityDrawCDC::KyHighQualityDrawCDC(CDC* pDC, int width, int height) : KyDrawCDC(pDC, height - 1, 1.0) {
    width_ = width;
    height_ = height;
    if (!GetSafeHdc()) return;  // a context without a bitmap has nothing to draw on
    graphics_ = std::make_unique<Gdiplus::Graphics>(GetSafeHdc());
    graphics_->SetSmoothingMode(Gdiplus::SmoothingModeOn);
    graphics_->SetTextRenderingHint(Gdiplus::TextRenderingHintSmooth);
    graphics_->SetPageUnit(Gdiplus::UnitPixel);
}
KyHighQualityDrawCDC::~KyHighQualityDrawCDC() = default;

void KyHighQualityDrawCDC::DrawPixel(int x, int y, const stuPixel& colour) {
    GetCDC()->SetPixel(x, flipped(y), colour.colourRef());
}
void KyHighQualityDrawCDC::DrawLine(int x1, int y1, int x2, int y2, const stuPixel& colour) {
    if (x1 == x2 && y1 == y2) return DrawPixel(x1, y1, colour);
    DrawLineShowWidth(x1, flipped(y1), x2, flipped(y2), colour, GetLineWidth());
}
void KyHighQualityDrawCDC::DrawLineShowWidth(int x1, int y1, int x2, int y2, const stuPixel& colour, int width) {
    if (x1 == x2 && y1 == y2) {
        const auto next = [](int v) { return platform::to_int(v + 1.0); };
        return KyDrawCDC::DrawLineShowWidth(x1, y1, next(x2), next(y2), colour, width);
    }
    if (!graphics_) return;
    const Gdiplus::Pen pen(colour.opaque(), static_cast<float>(width), Gdiplus::Pen::round);
    graphics_->DrawLine(&pen, x1, y1, x2, y2);
}
void KyHighQualityDrawCDC::DrawLinesShowWidth(POINT* points, int count, const stuPixel& colour, int width) {
    if (count < 2 || !graphics_) return;
    std::vector<Gdiplus::Point> line;
    for (const POINT& p : run(points, count)) line.push_back({p.x, p.y});
    const Gdiplus::Pen pen(colour.opaque(), static_cast<float>(width), Gdiplus::Pen::round);
    graphics_->DrawLines(&pen, line.data(), count);
}
