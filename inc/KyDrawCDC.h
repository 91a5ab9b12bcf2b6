// What the drawing routine draws on when it isn't the memory bitmap: a device context, with the pens that printing, XOR
// feedback, blinking and anti-aliased drawing need. A target never deletes what it is given.
#pragma once
#include <memory>
#include <span>
#include <vector>

#include "inc/KernelType.h"
#include "kyge/KtGePoint.h"
#include "platform/dc.h"

namespace Gdiplus {
class Graphics;
}

// Coordinates are pixels. DrawPixel, DrawLine, MoveTo and LineTo count y upward and draw at flipHeight - y; all others
// count it downward. Select calls return what was selected.
//
// Which functions come for which units:
//     DrawPixel                                     what is no larger than a pixel, except for solid fills, and for
//                                                   lines that are printed or whose weight is shown: these come as
//                                                   lines without length
//     DrawLine                                      lines, curves and hatches; frames of what the host draws; wide
//                                                   polylines of less than 2 pixels, and their arcs and dashes of less
//                                                   than 1
//     DrawLineShowWidth, DrawLinesShowWidth         lines and curves whose line weight is shown
//     CreatePen, SelectPen, MoveTo, LineTo          text in stroke fonts
//     SelectPen, MoveTo, LineTo                     on paper: all of these polylines of less than 2 pixels
//     SelectBrush, Polygon                          wider ones
//     FillRgn                                       solid fills; in XOR mode also dashed lines whose weight is shown.
//                                                   Classes derived from KyDrawCDC itself get GetSafeHdc for the fills
//                                                   and DrawLineShowWidth for the lines
//     BeginPath, PolyBezier, EndPath,               TrueType text. Letters much larger than the target come by
//     StrokeAndFillPath                             MoveToDC, LineToDC and FillPath instead
//     SelectPen, MoveToDC, LineToDC                 frames of viewports
//     SelectClipRgn, GetCDC, GetSafeHdc             pictures, documents, viewports, what the host draws
class KyDrawCDC {
public:
    KyDrawCDC(CDC* pDC, int flipHeight, double lineWidth) : KyDrawCDC(pDC, flipHeight, lineWidth, 0) {}
    KyDrawCDC(const KyDrawCDC&) = delete;
    KyDrawCDC& operator=(const KyDrawCDC&) = delete;
    virtual ~KyDrawCDC() = default;

    // A line of length zero is a dot of the pen's width.
    virtual void DrawPixel(int x, int y, const Ky::stuPixel& colour);
    virtual void DrawLine(int x1, int y1, int x2, int y2, const Ky::stuPixel& colour);
    virtual void DrawLineShowWidth(int x1, int y1, int x2, int y2, const Ky::stuPixel& colour, int width);
    virtual void DrawLinesShowWidth(POINT* points, int count, const Ky::stuPixel& colour, int width);
    virtual CPen* CreatePen(const Ky::stuPixel& colour);  // the caller deletes it
    virtual void MoveTo(int x, int y) { pDC_->MoveTo(x, flipped(y)); }
    virtual BOOL LineTo(int x, int y) { return pDC_->LineTo(x, flipped(y)); }
    // Cuts to the target's size. False, the points untouched, when fewer than 3 would be left.
    virtual bool RegionClip(std::vector<KtGePoint2d>& points);
    virtual CBrush* SelectBrush(CBrush* brush) { return pDC_->SelectObject(brush); }
    virtual CPen* SelectPen(CPen* pen) { return pDC_->SelectObject(pen); }
    virtual CBrush* SelectObject(CBrush* brush) { return pDC_->SelectObject(brush); }
    virtual CPen* SelectObject(CPen* pen) { return pDC_->SelectObject(pen); }
    virtual CGdiObject* SelectStockObject(int index) { return pDC_->SelectStockObject(index); }
    virtual BOOL Polygon(const POINT* points, int count) { return pDC_->Polygon(points, count); }
    virtual BOOL Ellipse(int x1, int y1, int x2, int y2) { return pDC_->Ellipse(x1, y1, x2, y2); }
    virtual HDC GetSafeHdc() { return pDC_->GetSafeHdc(); }
    virtual BOOL BeginPath() { return pDC_->BeginPath(); }
    virtual BOOL EndPath() { return pDC_->EndPath(); }
    virtual int GetPolyFillMode() { return pDC_->GetPolyFillMode(); }
    virtual int SetPolyFillMode(int mode) { return pDC_->SetPolyFillMode(mode); }
    virtual BOOL FillPath() { return pDC_->FillPath(); }
    virtual BOOL PolyBezier(const POINT* points, int count) { return pDC_->PolyBezier(points, count); }
    virtual BOOL StrokeAndFillPath() { return pDC_->StrokeAndFillPath(); }
    virtual int SelectClipRgn(CRgn* region) { return pDC_->SelectClipRgn(region); }  // null removes the clip
    virtual int GetLineWidth() { return lineWidth_; }
    virtual CPoint MoveToDC(int x, int y) { return pDC_->MoveTo(x, y); }
    virtual BOOL LineToDC(int x, int y) { return pDC_->LineTo(x, y); }
    virtual int ToDeviceWidth(double width) { return platform::to_int(width); }
    virtual int GetWidth() { return width_; }
    virtual int GetHeight() { return height_; }
    virtual BOOL FillRgn(HRGN region, CBrush* brush) { return brush ? ::FillRgn(GetSafeHdc(), region, *brush) : FALSE; }
    virtual int GetUnitLineWidth() { return lineWidth_; }
    virtual COLORREF GetUnitColor();  // of the current property; white without one
    virtual COLORREF GetDrawColor() { return GetUnitColor(); }

    // The record of the unit that is drawn next.
    void SetLineGraphProperty(const Ky::stuLineGraphProperty* property) { property_ = property; }
    int GetDrawType() const { return type_; }  // 0, 1 print, 2 XOR and plain, 3 blink
    CDC* GetDC() const { return pDC_; }
    CDC* GetCDC() const { return pDC_; }
    int flipped(int y) const { return platform::to_int(double(flipHeight_) - y); }  // a row counted upward

protected:
    KyDrawCDC(CDC* pDC, int flipHeight, double lineWidth, int type);
    // These two make a pen for the call and select it through SelectPen. strokeUp counts y upward.
    void stroke(std::span<const POINT> points, int width, COLORREF colour, int style = PS_SOLID);
    void strokeUp(int x1, int y1, int x2, int y2, int width, COLORREF colour, int style = PS_SOLID);

    const Ky::stuLineGraphProperty* property_ = nullptr;
    int width_, height_;  // of the device

private:
    CDC* pDC_;
    int lineWidth_;
    int flipHeight_;
    int type_;
};

// Pens follow each unit's line weight, in black when printing is black and white.
class KyPrintDC : public KyDrawCDC {
public:
    // lineWeightScale: the pixels of a line weight of 100. Without useLineWeight every line has the line width.
    KyPrintDC(CDC* pDC, double lineWidth, int flipHeight, double lineWeightScale, int useLineWeight)
        : KyDrawCDC(pDC, flipHeight, lineWidth, 1), scale_(lineWeightScale), useLineWeight_(useLineWeight != 0) {}

    void DrawPixel(int x, int y, const Ky::stuPixel& colour) override;
    void DrawLine(int x1, int y1, int x2, int y2, const Ky::stuPixel& colour) override;
    CPen* CreatePen(const Ky::stuPixel& colour) override;
    int ToDeviceWidth(double width) override { return platform::to_int(scale_ * width); }
    int GetUnitLineWidth() override;
    COLORREF GetUnitColor() override;

    double GetLineWeightScale() const { return scale_; }
    double GetLineWidthFactor() const { return scale_; }

private:
    double scale_;
    bool useLineWeight_;
};

// Plain and XOR drawing, with dotted lines on request; white lines are then dotted in black.
class KyDrawCDCEx : public KyDrawCDC {
public:
    KyDrawCDCEx(CDC* pDC, int flipHeight, bool dashed) : KyDrawCDC(pDC, flipHeight, 1.0, 2), dashed_(dashed) {}

    void DrawLine(int x1, int y1, int x2, int y2, const Ky::stuPixel& colour) override;
    void DrawLineShowWidth(int x1, int y1, int x2, int y2, const Ky::stuPixel& colour, int width) override;
    void DrawLinesShowWidth(POINT* points, int count, const Ky::stuPixel& colour, int width) override;
    CPen* CreatePen(const Ky::stuPixel& colour) override;

    // Dots one pixel in five by vector graphics, instead of the dotted pen.
    void SetUseGdiPlus(bool on) { useVectorGraphics_ = on; }

private:
    Ky::stuPixel inked(const Ky::stuPixel& colour) const;

    bool dashed_;
    bool useVectorGraphics_ = false;
};

// Everything in one colour: pens and brushes can't be selected, so those that the caller selected stay in force.
class KyTwinkeDrawDC : public KyDrawCDC {
public:
    KyTwinkeDrawDC(CDC* pDC, int flipHeight, CBrush* blinkBrush, COLORREF blinkColour)
        : KyDrawCDC(pDC, flipHeight, 1.0, 3), brush_(blinkBrush), colour_(blinkColour) {}

    void DrawLineShowWidth(int x1, int y1, int x2, int y2, const Ky::stuPixel& colour, int width) override;
    void DrawLinesShowWidth(POINT* points, int count, const Ky::stuPixel& colour, int width) override;
    CBrush* SelectBrush(CBrush*) override { return nullptr; }
    CPen* SelectPen(CPen*) override { return nullptr; }
    BOOL FillRgn(HRGN region, CBrush*) override { return KyDrawCDC::FillRgn(region, brush_); }
    COLORREF GetDrawColor() override { return colour_; }

private:
    CBrush* brush_;
    COLORREF colour_;
};

// Anti-aliased lines on the memory bitmap, by vector graphics; everything else as on any device context.
class KyHighQualityDrawCDC : public KyDrawCDC {
public:
    KyHighQualityDrawCDC(CDC* pDC, int width, int height);
    ~KyHighQualityDrawCDC() override;

    void DrawPixel(int x, int y, const Ky::stuPixel& colour) override;
    void DrawLine(int x1, int y1, int x2, int y2, const Ky::stuPixel& colour) override;
    void DrawLineShowWidth(int x1, int y1, int x2, int y2, const Ky::stuPixel& colour, int width) override;
    void DrawLinesShowWidth(POINT* points, int count, const Ky::stuPixel& colour, int width) override;

    Gdiplus::Graphics* GetGraphics() const { return graphics_.get(); }

private:
    std::unique_ptr<Gdiplus::Graphics> graphics_;
};
