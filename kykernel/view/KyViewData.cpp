#include "inc/KyViewData.h"

#include <cmath>
#include <utility>

#include "inc/KernelData.h"
#include "inc/KyDisplay.h"
#include "inc/KyExtents.h"
#include "kybase/KyBase.h"

namespace {
double orSmallest(double scale) {
    const bool zero = KyT::IsZero(scale, KyBase::kDblEpsilon);
    KY_ASSERT(!zero);
    return zero ? KyViewData::c_dDscaleMin : scale;
}

int atLeastOne(int side) { return side == 0 ? 1 : side; }

// Rounded down. A value just below a whole pixel counts as that pixel: it is there by rounding, and might lie just
// above it after a pan.
int wholeBase(double base) { return platform::to_int(std::floor(base + 1e-6)); }
}  // namespace

KyViewData::KyViewData(void* display, double width, double height, const bool* highQuality, const COLORREF* bkColor,
                       const bool* showWidth, const double* showWidthScale)
    : m_pDisplayHandle(display) {
    const KernelData& settings = *KernelData::Instance();
    stuCDPRet at;
    AllCalculateOrthoDisplayParameter(1.0, width / 2, height / 2, width, height, at, kSquareFactor);
    m_nVxlong = platform::to_int(width);
    m_nVylong = platform::to_int(height);
    m_nVylongJs = platform::to_int(m_nVylong - 1.0);
    m_bkColor = m_bkGradientColor = bkColor ? *bkColor : settings.GetDefBkColor();
    m_bHightQualityDraw = highQuality ? *highQuality : settings.GetIsHighQualityDraw();
    m_bShowWidth = showWidth ? *showWidth : settings.IsShowWidth();
    m_dShowWidthScale = showWidthScale ? *showWidthScale : settings.ShowWidthScale();
    place(at);
}

// A transform that the host has made for itself may have no display.
void KyViewData::invalidateDisplay() const {
    if (m_pDisplayHandle) KyDisplay::InvalidateAllBufer(m_pDisplayHandle);
}
void KyViewData::emptyDisplay() const {
    if (m_pDisplayHandle) KyDisplay::ReSetSpaceData(m_pDisplayHandle);
}

bool KyViewData::IsViewRotation() const { return !KyT::IsZero(m_dViewAng, KyBase::kDblEpsilon); }

double KyViewData::UsedWidthScale() const {
    constexpr double kUsual = 0.1, kLargest = 100;
    return KyT::IsZero(m_dShowWidthScale, KyBase::kDblEpsilon) ? kUsual : std::min(m_dShowWidthScale, kLargest);
}

void KyViewData::setBase(double x, double y) {
    m_dVLBx = x;
    m_dVLBy = y;
    m_nVLBx = wholeBase(x);
    m_nVLBy = wholeBase(y);
}

void KyViewData::place(const stuCDPRet& at) {
    m_dDx1 = at.dDx1;
    m_dDy1 = at.dDy1;
    m_dDscale = at.dDscale;
    m_dVscale = at.dVscale;
    m_dDVscale = m_dDscale / m_dVscale;
    setBase(at.dVLBx, at.dVLBy);
    ClacMat();
}

void KyViewData::ClacMat() {
    const auto turn = [](double angle) { return KtGeMatrix2d::rotation(angle, KtGePoint2d::kOrigin); };
    const auto shift = [](double x, double y) { return KtGeMatrix2d::translation({x, y}); };
    const auto scale = [](double factor) { return KtGeMatrix2d::scaling(factor, KtGePoint2d::kOrigin); };

    m_dDVscale = orSmallest(m_dDVscale);
    m_matDocToView = turn(-m_dViewAng) * shift(-m_dVLBx, -m_dVLBy) * scale(1 / m_dDVscale) * shift(-m_dDx1, -m_dDy1);
    m_matViewToDoc = shift(m_dDx1, m_dDy1) * scale(m_dDVscale) * shift(m_dVLBx, m_dVLBy) * turn(m_dViewAng);
    m_dVscale = orSmallest(m_dVscale);
    m_matLogicToView = turn(-m_dViewAng) * scale(m_dVscale);

    const KtGePoint2d base = KtGePoint2d(m_dVLBx, m_dVLBy).transformBy(turn(-m_dViewAng));
    m_dRotationVLBx = base.x;
    m_dRotationVLBy = base.y;
    m_nRotationVLBx = wholeBase(base.x);
    m_nRotationVLBy = wholeBase(base.y);
}

unsigned KyViewData::ViewOverflowStatus() const {
    KyViewData current = *this;
    current.ClacMat();
    KyExtents view;
    for (const double vx : {0, m_nVxlong})
        for (const double vy : {0, m_nVylong}) {
            view.addX(std::trunc(current.DxToLxDouble(current.VxToDx(vx, vy))));
            view.addY(std::trunc(current.DyToLyDouble(current.VyToDy(vx, vy))));
        }
    const KtGePoint2d min = view.minPoint(), max = view.maxPoint();
    return (min.x < c_uiLxy1 ? kOverflowLeft : 0u) | (min.y < c_uiLxy1 ? kOverflowBottom : 0u) |
           (max.x > c_uiLxy2 ? kOverflowRight : 0u) | (max.y > c_uiLxy2 ? kOverflowTop : 0u);
}

void KyViewData::ClacOrthViewRect(const KtGePoint2d& p1, const KtGePoint2d& p2, KtGePoint2d& q1,
                                  KtGePoint2d& q2) const {
    const KtGePoint3d w1 = DpointToVpoint(p1), w2 = DpointToVpoint(p2);
    q1 = VpointToDpoint2d({w1.x, w2.y});
    q2 = VpointToDpoint2d({w2.x, w1.y});
}

void KyViewData::GetDocBound(double& x1, double& y1, double& x2, double& y2) const {
    x1 = LxToDxDouble(c_uiLxy1);
    y1 = LyToDyDouble(c_uiLxy1);
    x2 = LxToDxDouble(c_uiLxy2);
    y2 = LyToDyDouble(c_uiLxy2);
}

void KyViewData::GetVisibleDocOrthRect(double& x1, double& y1, double& x2, double& y2) const {
    KyExtents box;
    for (const double vx : {0, m_nVxlong})
        for (const double vy : {0, m_nVylong}) {
            box.addX(VxToLx(vx, vy));
            box.addY(VyToLy(vx, vy));
        }
    x1 = box.minPoint().x;
    y1 = box.minPoint().y;
    x2 = box.maxPoint().x;
    y2 = box.maxPoint().y;
}

void KyViewData::ZoomW(double x1, double y1, double x2, double y2, const double* angle) {
    const double turn = angle ? *angle : m_dViewAng;
    if (!isWindow(x1, y1, x2, y2, turn)) return;
    const double before = std::exchange(m_dViewAng, turn);
    unsigned status;
    if (!ZoomWImp(x1, y1, x2, y2, status, false, -1.0)) m_dViewAng = before;
}

bool KyViewData::OnlyZoomW(double x1, double y1, double x2, double y2, unsigned& status) {
    return ZoomWImp(x1, y1, x2, y2, status, true, -1.0);
}

bool KyViewData::ZoomWImp(double x1, double y1, double x2, double y2, unsigned& status, bool onlyZoom, double factor) {
    stuCDPRet at;
    if (CalculateDisplayParameter(x1, y1, x2, y2, m_nVxlong, m_nVylong, m_dViewAng, m_dDscale, m_dDx1, m_dDy1, false,
                                  at, status)) {
        place(at);
        if (!onlyZoom) invalidateDisplay();
        return true;
    }
    if (onlyZoom) return false;
    status = 0;
    return ZoomWindowOfAlwaysReCalc(x1, y1, x2, y2, nullptr, factor);
}

void KyViewData::ZoomWTest(double x1, double y1, double x2, double y2, bool& mustRecalculate, unsigned& status,
                           const double* angle) const {
    stuCDPRet at;
    mustRecalculate = !CalculateDisplayParameter(x1, y1, x2, y2, m_nVxlong, m_nVylong, angle ? *angle : m_dViewAng,
                                                 m_dDscale, m_dDx1, m_dDy1, false, at, status);
}

bool KyViewData::ZoomWindowOfAlwaysReCalc(double x1, double y1, double x2, double y2, const double* angle,
                                          double factor) {
    const double turn = angle ? *angle : m_dViewAng;
    if (!isWindow(x1, y1, x2, y2, turn)) return false;
    stuCDPRet at;
    AllCalculateDisplayParameter(x1, y1, x2, y2, m_nVxlong, m_nVylong, turn, at, factor > 0 ? factor : kSquareFactor);
    if (!isFinite(at)) return false;
    m_dViewAng = turn;
    place(at);
    emptyDisplay();
    return true;
}

void KyViewData::ReCalcData(double width, double height, double factor) {
    if (factor < 0) {
        factor = kSquareFactor;
        if (width > 0 && height > 0) {
            KyExtents view;
            const KtGeMatrix2d turn = KtGeMatrix2d::rotation(m_dViewAng, KtGePoint2d::kOrigin);
            for (const double x : {0, m_nVxlong})
                for (const double y : {0, m_nVylong}) view.addPoint(KtGePoint2d(x, y).transformBy(turn));
            const KtGeVector2d extent = view.maxPoint() - view.minPoint();
            const double eh = KyT::IsZero(extent.y, KyBase::kDblEpsilon) ? c_dDoubleEpsilon : extent.y;
            const bool alongY = extent.x / eh > width / height;
            const double share = alongY ? DlongToVlong(height) / eh : DlongToVlong(width) / extent.x;
            // The larger the drawing is beside the view, the more room pans and zooms will need in the square.
            factor = share > 1.2 ? 512 : share > 0.5 ? 16 : 4;
        }
    }
    const KtGePoint2d p1(VxToDx(0, m_nVylongJs), VyToDy(0, m_nVylongJs));
    const KtGePoint2d p2(VxToDx(m_nVxlong, 0), VyToDy(m_nVxlong, 0));
    stuCDPRet at;
    AllCalculateDisplayParameter(p1.x, p1.y, p2.x, p2.y, m_nVxlong, m_nVylong, m_dViewAng, at, factor);
    setBase(at, p1);
    if (!isFinite(at)) return;
    place(at);
    emptyDisplay();
}

bool KyViewData::moveBase(const KtGeVector2d& by) {
    const double x = m_dVLBx, y = m_dVLBy;
    setBase(x + by.x, y + by.y);
    if (ViewOverflowStatus() == 0) return true;
    setBase(x, y);
    return false;
}

bool KyViewData::OffsetLogicBase(int dx, int dy, unsigned& status, bool invalidate) {
    const KtGeMatrix2d turn = KtGeMatrix2d::rotation(m_dViewAng, KtGePoint2d::kOrigin);
    const KtGePoint2d from(m_dVLBx, m_dVLBy);
    const KtGeVector2d alongX = KtGePoint2d(m_dRotationVLBx + dx, m_dRotationVLBy).transformBy(turn) - from;
    const KtGeVector2d alongY = KtGePoint2d(m_dRotationVLBx, m_dRotationVLBy + dy).transformBy(turn) - from;
    status = 0;
    if (!moveBase(alongX)) status |= dx <= 0 ? kOverflowLeft : kOverflowRight;
    if (!moveBase(alongY)) status |= dy <= 0 ? kOverflowBottom : kOverflowTop;
    ClacMat();
    if (KyT::IsEqual(m_dVLBx, from.x, KyBase::kDblEpsilon) && KyT::IsEqual(m_dVLBy, from.y, KyBase::kDblEpsilon))
        return false;
    if (invalidate) invalidateDisplay();
    return true;
}

void KyViewData::SetVscale(const double& scale) {
    m_dVscale = scale;
    m_dDVscale = m_dDscale / scale;
    ClacMat();
}

bool KyViewData::SetVscale(const double& scale, ScaleError& error) {
    error = scale > c_dVscaleMax ? kVscaleTooLarge : kScaleTaken;
    if (error) return false;
    KyViewData changed = *this;
    changed.SetVscale(scale);
    if (!(scale > 0) || changed.ViewOverflowStatus() != 0) {
        error = kViewOutOfLogicRange;
        return false;
    }
    *this = changed;
    invalidateDisplay();
    return true;
}

void KyViewData::SetViewSize(int width, int height, bool invalidate) {
    m_nVxlong = atLeastOne(width);
    m_nVylong = atLeastOne(height);
    m_nVylongJs = platform::to_int(m_nVylong - 1.0);
    ClacMat();
    if (invalidate) invalidateDisplay();
}

bool KyViewData::SetViewSize(int width, int height, unsigned& status) {
    KyViewData changed = *this;
    changed.SetViewSize(width, height, false);
    status = changed.ViewOverflowStatus();
    if (status != 0) return false;
    *this = changed;
    invalidateDisplay();
    return true;
}

void KyViewData::SetViewBase(double x, double y) {
    setBase(x, y);
    ClacMat();
}

void KyViewData::SetDxy1(double x, double y) {
    if (!std::isfinite(x) || !std::isfinite(y)) return;
    m_dDx1 = x;
    m_dDy1 = y;
    ClacMat();
}

void KyViewData::SetDscale(const double& scale) {
    if (!std::isfinite(scale)) return;
    m_dDscale = scale;
    m_dDVscale = scale / m_dVscale;
    ClacMat();
}
