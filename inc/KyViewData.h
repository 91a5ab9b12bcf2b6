// The transform of one view between document, logic, window and bitmap coordinates, with the settings that the view is
// drawn with. The builder, the index, the drawing routine and the host's commands all convert through it.
//
// D: the document's coordinates. L: logic coordinates, a square of 2^30 units that holds the drawing's geometry.
// V: window pixels, y down. MemBmp: pixels of the memory bitmap, y up. VV: device pixels, y down.
// Whole results are truncated toward zero, pixels to draw at are rounded down. Names ending in OnRotation serve only a
// view whose angle is 0.
#pragma once
#include <algorithm>
#include <cfloat>
#include <cmath>

#include "inc/SpaceData.h"
#include "kyge/KtGeMatrix2d.h"
#include "platform/whole.h"

class KyViewData {
public:
    static constexpr double c_dDiscreteScale = 20.0;
    static constexpr double c_dDxmin = -DBL_MAX, c_dDymin = -DBL_MAX;
    static constexpr double c_dDxMax = DBL_MAX, c_dDyMax = DBL_MAX;
    static constexpr double c_dDoubleMin = -DBL_MAX, c_dDoubleMax = DBL_MAX;
    static constexpr double c_dDlongMax = DBL_MAX;
    static constexpr double c_dDoubleEpsilon = DBL_EPSILON;
    static constexpr double c_dDscaleMin = DBL_EPSILON;
    static constexpr double c_dVscaleMax = 1.0;  // pixels per logic unit
    static constexpr unsigned c_uiLxy1 = 0;
    static constexpr unsigned c_uiLxy2 = SpaceData::c_uiX2;
    static constexpr unsigned c_uiLlong = SpaceData::c_uiX2;
    static constexpr double c_dDlongMin = DBL_EPSILON * c_uiLlong;
    static constexpr double c_dDscaleMax = DBL_MAX / c_uiLlong;

    // Why a view doesn't fit into its logic square: the side on which it sticks out, or its scale.
    enum OverflowStatus : unsigned {
        kOverflowRight = 1,
        kOverflowTop = 2,
        kOverflowLeft = 4,
        kOverflowBottom = 8,
    };
    enum ScaleError : unsigned { kScaleTaken = 0, kVscaleTooLarge = 16, kViewOutOfLogicRange = 32 };

    // A null pointer takes the library-wide setting.
    KyViewData(void* display, double width, double height, const bool* highQuality = nullptr,
               const COLORREF* bkColor = nullptr, const bool* showWidth = nullptr,
               const double* showWidthScale = nullptr);
    KyViewData(const KyViewData&) = default;
    KyViewData& operator=(const KyViewData&) = default;
    virtual ~KyViewData() = default;

    // ---- State -----------------------------------------------------------------------------------------------------

    void* DisplayHandle() const { return m_pDisplayHandle; }
    double GetDVscale() const { return m_dDVscale; }  // document units per pixel
    const double& GetVscale() const { return m_dVscale; }
    const double& GetDscale() const { return m_dDscale; }  // document units per logic unit
    const double& GetDx1() const { return m_dDx1; }        // where the logic square begins
    const double& GetDy1() const { return m_dDy1; }
    int GetVxlong() const { return m_nVxlong; }  // the view's size in pixels
    int GetVylong() const { return m_nVylong; }
    int GetVylongJs() const { return m_nVylongJs; }  // the lowest row
    double GetVLBx() const { return m_dVLBx; }       // the view's lower left corner
    double GetVLBy() const { return m_dVLBy; }
    double GetRotationVLBx() const { return m_dRotationVLBx; }
    double GetRotationVLBy() const { return m_dRotationVLBy; }
    double GetViewAng() const { return m_dViewAng; }
    bool IsViewRotation() const;

    // These setters mark nothing; those of KyDisplay do. Curves have more chords in a smoothed view: build them again.

    COLORREF GetBkColor() const { return m_bkColor; }
    void SetBkColor(COLORREF colour) { m_bkColor = colour; }
    COLORREF GetBkGradientColor(int& mode) const {
        mode = m_bPaperSpace ? 0 : m_nBkGradientMode;
        return m_bPaperSpace ? m_bkColor : m_bkGradientColor;
    }
    void SetBkGradientColor(COLORREF colour, int mode) { m_bkGradientColor = colour, m_nBkGradientMode = mode; }
    // What the object layer is filled with: grey round the sheet of a paper space.
    COLORREF GetBkFillColor() const { return m_bPaperSpace && !m_bPrintSeting ? 0xA9A9A9 : m_bkColor; }
    bool IsPaperSpace() const { return m_bPaperSpace; }
    // The host draws the page, as a PlLineFill of the class kBackground: a SolidFill would cover the viewports.
    bool SetIsPaperSpace(bool on) { return m_bPaperSpace = on; }
    bool IsPrintSeting() const { return m_bPrintSeting; }
    bool SetIsPrintSeting(bool on) { return m_bPrintSeting = on; }
    // In print set-up highlighted units look like all others, also in viewports. The view of a viewport's content only
    // hides the highlights: in print set-up itself it would leave out background units, too.
    bool ShowsHighlights() const { return m_bShowsHighlights && !m_bPrintSeting; }
    void HideHighlights() { m_bShowsHighlights = false; }
    bool GetHightQualityDraw() const { return m_bHightQualityDraw; }
    void SetHightQualityDraw(bool on) { m_bHightQualityDraw = on; }
    bool IsShowWidth() const { return m_bShowWidth; }
    void SetIsShowWidth(bool on) { m_bShowWidth = on; }
    double ShowWidthScale() const { return m_dShowWidthScale; }
    void SetShowWidthScale(double scale) { m_dShowWidthScale = scale; }
    // The scale that lines are really drawn with: the usual one when it is 0, and at most one with which a line fills
    // any view.
    double UsedWidthScale() const;
    // The width in pixels of a line with that weight.
    double ShownWidth(std::uint32_t weight) const {
        return m_bShowWidth ? std::max(weight * UsedWidthScale(), 1.0) : 1;
    }
    void SetDlongToLlongDoubleForViewPortLineType(double factor) { m_dViewPortLineTypeScale = factor; }
    // In pixels: larger letters are cut before they are drawn. 0: it follows from the size of the picture.
    double MustClipExtent() const { return m_dMustClipExtent; }
    void SetMustClipExtent(double pixels) { m_dMustClipExtent = std::max(0.0, pixels); }

    // ---- What the view shows ---------------------------------------------------------------------------------------
    // Windows are given by two opposite document corners. One without width or height changes nothing: a drawing that
    // is one level line needs a margin. In a turned view their sides run along the view's axes: to show a whole box of
    // the document, give two corners of the turned box round it. A zoom shows the whole window, with its middle at the
    // pixel (w / 2, (h - 1) / 2); the view itself is the window from the pixel (0, h - 1) to (w, 0). The angle: radians
    // by which the view's x axis is turned, counter-clockwise; null: as it is.

    // Keeps the logic square while the window fits into it, at a scale that its whole numbers can tell apart. Else it
    // makes a new square, which empties the display's index: the host then builds its units again. ZoomWTest tells
    // before, GetDocBound and GetDscale after. In the old square the units serve on; only curves, which have as many
    // chords as their scale asked for, want to be built again once it is much finer: of many only those in sight.
    //
    // Line types that were too short to be seen when the square was made stay solid in it, also when they are built
    // again: once the square is more than 256 times as long as the view, call ReCalcData(0, 0, 16) first. But what lies
    // wholly outside that small square isn't in the index: to select all, or in a window from one detail to another,
    // ask the host's own list, or make a larger square first.
    //
    // A copy still belongs to its display, whose index its zooms empty as well: for a copy, ask ZoomWTest first, or
    // take OnlyZoomW.
    void ZoomW(double x1, double y1, double x2, double y2, const double* angle = nullptr);
    // Only when the window fits; nothing is invalidated.
    bool OnlyZoomW(double x1, double y1, double x2, double y2, unsigned& status);
    bool ZoomWImp(double x1, double y1, double x2, double y2, unsigned& status, bool onlyZoom, double factor);
    // Would the zoom need a new square?
    void ZoomWTest(double x1, double y1, double x2, double y2, bool& mustRecalculate, unsigned& status,
                   const double* angle = nullptr) const;
    // A new square, factor times as long as the view's larger side.
    bool ZoomWindowOfAlwaysReCalc(double x1, double y1, double x2, double y2, const double* angle = nullptr,
                                  double factor = -1.0);
    // A new square round the unchanged view; a factor below 0 is chosen from the size of the drawing.
    void ReCalcData(double width, double height, double factor);
    // Pans by pixels along the view's own axes, y up; each axis is accepted or refused by itself. True when the view
    // moved at all; status tells the sides on which it couldn't. With invalidate everything is drawn anew; without it,
    // and with KyDisplay::InvalidateMoveView(dx, -dy, display) afterwards, only what the pan uncovers.
    bool OffsetLogicBase(int dx, int dy, unsigned& status, bool invalidate = true);

    void SetVscale(const double& scale);
    bool SetVscale(const double& scale, ScaleError& error);
    // The lower left corner stays where it is. Outside its logic square a view shows nothing, as when it was made for a
    // small window that then grows. The form with a status refuses such a size: set it with the other one, call
    // ReCalcData or ZoomW, and build the units again.
    void SetViewSize(int width, int height, bool invalidate);
    bool SetViewSize(int width, int height, unsigned& status);
    void SetViewBase(double x, double y);
    // Nothing happens for what is infinite or not a number.
    void SetDxy1(double x, double y);
    void SetDscale(const double& scale);

    void GetDocBound(double& x1, double& y1, double& x2, double& y2) const;  // the logic square in the document
    // The box round the visible area, in logic coordinates: what a display query asks for.
    void GetVisibleDocOrthRect(double& x1, double& y1, double& x2, double& y2) const;

    // ---- Lengths ---------------------------------------------------------------------------------------------------

    int DlongToLlong(double d) const { return platform::to_int(d / m_dDscale); }
    double DlongToLlongDouble(double d) const { return d / m_dDscale; }
    double LlongToDlongDouble(double l) const { return l * m_dDscale; }
    double DlongToLlongDoubleForViewPortLineType(double d) const {
        return m_dViewPortLineTypeScale < 0 ? DlongToLlongDouble(d) : m_dViewPortLineTypeScale * d;
    }
    double VlongToDlong(double v) const { return v * m_dDVscale; }
    double DlongToVlong(double d) const { return d / m_dDVscale; }
    int VlongToLlong(double v) const { return platform::to_int(v / m_dVscale); }

    int Display_LxlongToMemBmp(int l) const { return platform::to_int(l * m_dVscale); }
    int Display_LylongToMemBmp(int l) const { return Display_LxlongToMemBmp(l); }
    int Display_LxlongToVv(int l) const { return Display_LxlongToMemBmp(l); }
    int Display_LylongToVv(int l) const { return Display_LxlongToMemBmp(l); }
    int Display_LxlongToMemBmpDouble(double l) const { return platform::to_int(l * m_dVscale); }
    int Display_LylongToMemBmpDouble(double l) const { return Display_LxlongToMemBmpDouble(l); }
    int Display_LxlongToVvDouble(double l) const { return Display_LxlongToMemBmpDouble(l); }
    int Display_LylongToVvDouble(double l) const { return Display_LxlongToMemBmpDouble(l); }
    double Display_LxlongToVvDoubleEx(double l) const { return l * m_dVscale; }
    double Display_LylongToVvDoubleEx(double l) const { return l * m_dVscale; }

    // ---- Document and logic ----------------------------------------------------------------------------------------

    double DxToLxDouble(double x) const { return (x - m_dDx1) / m_dDscale; }
    double DyToLyDouble(double y) const { return (y - m_dDy1) / m_dDscale; }
    int DxToLx(double x) const { return platform::to_int(DxToLxDouble(x)); }
    int DyToLy(double y) const { return platform::to_int(DyToLyDouble(y)); }
    double LxToDxDouble(double lx) const { return lx * m_dDscale + m_dDx1; }
    double LyToDyDouble(double ly) const { return ly * m_dDscale + m_dDy1; }

    // ---- Window pixels to and from document and logic --------------------------------------------------------------

    double VxToDx(double vx, double vy) const { return row(m_matViewToDoc, 0, vx, m_nVylongJs - vy); }
    double VyToDy(double vx, double vy) const { return row(m_matViewToDoc, 1, vx, m_nVylongJs - vy); }
    double DxToVx(double dx, double dy) const { return row(m_matDocToView, 0, dx, dy); }
    double DyToVy(double dx, double dy) const { return m_nVylongJs - row(m_matDocToView, 1, dx, dy); }
    KtGePoint3d VpointToDpoint(const CPoint& p) const { return {VxToDx(p.x, p.y), VyToDy(p.x, p.y), 0}; }
    KtGePoint3d VpointToDpoint(const KtGePoint2d& p) const { return {VxToDx(p.x, p.y), VyToDy(p.x, p.y), 0}; }
    KtGePoint2d VpointToDpoint2d(const KtGePoint2d& p) const { return {VxToDx(p.x, p.y), VyToDy(p.x, p.y)}; }
    KtGePoint3d DpointToVpoint(const KtGePoint2d& p) const { return {DxToVx(p.x, p.y), DyToVy(p.x, p.y), 0}; }
    KtGePoint3d DpointToVpoint(const KtGePoint3d& p) const { return DpointToVpoint(p.convertXYPlanar2d()); }
    int VxToLx(double vx, double vy) const { return DxToLx(VxToDx(vx, vy)); }
    int VyToLy(double vx, double vy) const { return DyToLy(VyToDy(vx, vy)); }

    // ---- Logic to pixels, any angle --------------------------------------------------------------------------------

    int Display_LxToMemBmpVx(int lx, int ly) const { return pixel(px(lx, ly), m_nRotationVLBx); }
    int Display_LyToMemBmpVy(int lx, int ly) const { return pixel(py(lx, ly), m_nRotationVLBy); }
    int Display_LxToVVx(int lx, int ly) const { return Display_LxToMemBmpVx(lx, ly); }
    int Display_LyToVVy(int lx, int ly) const { return down(py(lx, ly), m_nRotationVLBy); }

    int Display_LxToMemBmpVxDouble(double lx, double ly) const { return pixel(px(lx, ly), m_nRotationVLBx); }
    int Display_LyToMemBmpVyDouble(double lx, double ly) const { return pixel(py(lx, ly), m_nRotationVLBy); }
    int Display_LxToVVxDouble(double lx, double ly) const { return Display_LxToMemBmpVxDouble(lx, ly); }
    int Display_LyToVVyDouble(double lx, double ly) const { return down(py(lx, ly), m_nRotationVLBy); }

    double Display_LxToMemBmpVxDoubleEx(double lx, double ly) const { return px(lx, ly) - m_dRotationVLBx; }
    double Display_LyToMemBmpVyDoubleEx(double lx, double ly) const { return py(lx, ly) - m_dRotationVLBy; }
    double Display_LxToVVxDoubleEx(double lx, double ly) const { return px(lx, ly) - m_dRotationVLBx; }
    double Display_LyToVVyDoubleEx(double lx, double ly) const { return (m_nVylongJs + m_dRotationVLBy) - py(lx, ly); }

    // An exact place in the memory bitmap. Rounded down, it is the pixel that the functions above give.
    KtGePoint2d Display_LpointToMemBmpPoint(double lx, double ly) const {
        return {px(lx, ly) - m_nRotationVLBx, py(lx, ly) - m_nRotationVLBy};
    }

    // ---- Logic to pixels, one axis of an unrotated view ------------------------------------------------------------

    int Display_LxToMemBmpVxOnRotation(int lx) const { return pixel(lx * m_dVscale, m_nVLBx); }
    int Display_LyToMemBmpVyOnRotation(int ly) const { return pixel(ly * m_dVscale, m_nVLBy); }
    int Display_LxToVVxOnRotation(int lx) const { return Display_LxToMemBmpVxOnRotation(lx); }
    int Display_LyToVVyOnRotation(int ly) const { return down(ly * m_dVscale, m_nVLBy); }

    int Display_LxToMemBmpVxDoubleOnRotation(double lx) const { return pixel(lx * m_dVscale, m_nVLBx); }
    int Display_LyToMemBmpVyDoubleOnRotation(double ly) const { return pixel(ly * m_dVscale, m_nVLBy); }
    int Display_LxToVVxDoubleOnRotation(double lx) const { return pixel(lx * m_dVscale, m_nVLBx); }
    int Display_LyToVVyDoubleOnRotation(double ly) const { return down(ly * m_dVscale, m_nVLBy); }

    // These subtract the whole base; a fraction of the base shifts pictures and characters by up to a pixel.
    double Display_LxToMemBmpVxDoubleExOnRotation(double lx) const { return lx * m_dVscale - m_nVLBx; }
    double Display_LyToMemBmpVyDoubleExOnRotation(double ly) const { return ly * m_dVscale - m_nVLBy; }
    double Display_LxToVVxDoubleExOnRotation(double lx) const { return lx * m_dVscale - m_nVLBx; }
    double Display_LyToVVyDoubleExOnRotation(double ly) const { return double(m_nVylongJs) + m_nVLBy - ly * m_dVscale; }

    // ---- Window and document points to the pixel of the logic point they fall in -----------------------------------

    int Display_VxToMemBmpVx(double vx, double vy) const {
        return Display_LxToMemBmpVxDouble(VxToLx(vx, vy), VyToLy(vx, vy));
    }
    int Display_VyToMemBmpVy(double vx, double vy) const {
        return Display_LyToMemBmpVyDouble(VxToLx(vx, vy), VyToLy(vx, vy));
    }
    int Display_VxToVVx(double vx, double vy) const { return Display_LxToVVxDouble(VxToLx(vx, vy), VyToLy(vx, vy)); }
    int Display_VyToVVy(double vx, double vy) const { return Display_LyToVVyDouble(VxToLx(vx, vy), VyToLy(vx, vy)); }
    CPoint Display_VpointToVVpoint(const KtGePoint2d& p) const {
        return {Display_VxToVVx(p.x, p.y), Display_VyToVVy(p.x, p.y)};
    }
    CPoint Display_VpointToVVpoint(const KtGePoint3d& p) const {
        return Display_VpointToVVpoint(p.convertXYPlanar2d());
    }
    int Display_DxToVVx(double dx, double dy) const { return Display_LxToVVxDouble(DxToLx(dx), DyToLy(dy)); }
    int Display_DyToVVy(double dx, double dy) const { return Display_LyToVVyDouble(DxToLx(dx), DyToLy(dy)); }

    // The other two corners of a document rectangle whose sides run along the view's edges.
    void ClacOrthViewRect(const KtGePoint2d& p1, const KtGePoint2d& p2, KtGePoint2d& q1, KtGePoint2d& q2) const;

protected:
    // What a placement of the view in a logic square yields.
    struct stuCDPRet {
        double dDscale, dVscale, dDx1, dDy1, dVLBx, dVLBy;
    };

    // New squares; those without "All" use the existing one, or a new one when told so.
    static void AllCalculateOrthoDisplayParameter(double s, double cx, double cy, double w, double h, stuCDPRet& result,
                                                  double f);
    static bool CalculateOrthoDisplayParameter(double s, double cx, double cy, double w, double h, double dscale,
                                               double dx1, double dy1, bool recalculate, stuCDPRet& result,
                                               unsigned& status);
    // Reduces a window seen through a rotated view to the box round it.
    static void CalculateOrthDisplayData(double x1, double y1, double x2, double y2, double w, double h, double angle,
                                         double& s, KtGePoint2d& centre, double& extentWidth, double& extentHeight,
                                         KtGePoint2d& base);
    static void AllCalculateDisplayParameter(double x1, double y1, double x2, double y2, double w, double h,
                                             double angle, stuCDPRet& result, double f);
    static bool CalculateDisplayParameter(double x1, double y1, double x2, double y2, double w, double h, double angle,
                                          double dscale, double dx1, double dy1, bool recalculate, stuCDPRet& result,
                                          unsigned& status);

    unsigned ViewOverflowStatus() const;  // 0: the view lies in its logic square
    void ClacMat();                       // derives the matrices and the rotated base from the other fields

private:
    static double row(const KtGeMatrix2d& m, int r, double x, double y) { return m(r, 0) * x + m(r, 1) * y + m(r, 2); }
    double px(double lx, double ly) const { return m_matLogicToView(0, 0) * lx + m_matLogicToView(0, 1) * ly; }
    double py(double lx, double ly) const { return m_matLogicToView(1, 0) * lx + m_matLogicToView(1, 1) * ly; }
    // Rounded down, since the pixels of a turned view pass 0 and have to shift by the same on both sides of it. A
    // corner far outside the square stays on its side.
    static int pixel(double v, int base) { return platform::floored(v - base); }
    int down(double v, int base) const { return platform::ceiled(double(m_nVylongJs) + base - v); }

    static constexpr double kSquareFactor = 16.0;  // a new square is this much longer than the view's larger side
    // False also for a window or an angle that is infinite or not a number.
    static bool isWindow(double x1, double y1, double x2, double y2, double angle);
    static void setBase(stuCDPRet& at, const KtGePoint2d& base) {
        at.dVLBx = (base.x - at.dDx1) / at.dDscale * at.dVscale;
        at.dVLBy = (base.y - at.dDy1) / at.dDscale * at.dVscale;
    }

    void invalidateDisplay() const;
    void emptyDisplay() const;
    static bool isFinite(const stuCDPRet& at);
    void place(const stuCDPRet& at);
    void setBase(double x, double y);
    bool moveBase(const KtGeVector2d& by);

    void* m_pDisplayHandle;
    COLORREF m_bkColor;
    COLORREF m_bkGradientColor;
    int m_nBkGradientMode = 0;
    bool m_bPaperSpace = false;
    bool m_bPrintSeting = false;
    bool m_bShowsHighlights = true;
    double m_dDx1, m_dDy1;
    double m_dDscale;
    int m_nVLBx, m_nVLBy;  // the whole part of the next two
    double m_dVLBx, m_dVLBy;
    int m_nRotationVLBx, m_nRotationVLBy;
    double m_dRotationVLBx, m_dRotationVLBy;
    double m_dVscale;
    int m_nVxlong, m_nVylong, m_nVylongJs;
    double m_dDVscale;
    double m_dViewAng = 0;
    KtGeMatrix2d m_matDocToView;
    KtGeMatrix2d m_matViewToDoc;
    KtGeMatrix2d m_matLogicToView;  // without the base
    bool m_bHightQualityDraw;
    bool m_bShowWidth;
    double m_dShowWidthScale;
    double m_dViewPortLineTypeScale = -1.0;  // below 0: unset
    double m_dMustClipExtent = 0;
};
