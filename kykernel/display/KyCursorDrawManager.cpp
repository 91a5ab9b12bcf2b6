#include "inc/KyCursorDrawManager.h"

#include <algorithm>
#include <optional>

#include "inc/KernelData.h"
#include "inc/KyDisplay.h"
#include "inc/KyViewBase.h"
#include "inc/KyViewData.h"
#include "kykernel/display/Ending.h"
#include "kykernel/display/Ground.h"

namespace {
// A coordinate that would exceed 32 bits becomes the largest or smallest one.
CPoint moved(CPoint p, double dx, double dy) { return {platform::to_int(p.x + dx), platform::to_int(p.y + dy)}; }

// A closed rectangle of the given half sizes round the point.
void drawBox(CDC& dc, CPoint at, double w, double h) {
    dc.MoveTo(moved(at, -w, h));
    dc.LineTo(moved(at, w, h));
    dc.LineTo(moved(at, w, -h));
    dc.LineTo(moved(at, -w, -h));
    dc.LineTo(moved(at, -w, h));
}
void drawCross(CDC& dc, CPoint at, double arm) {
    dc.MoveTo(moved(at, -arm, 0));
    dc.LineTo(moved(at, arm, 0));
    dc.MoveTo(moved(at, 0, -arm));
    dc.LineTo(moved(at, 0, arm));
}

// A pen in XOR mode, for the length of a scope.
class XorPen {
public:
    XorPen(CDC& dc, CPen* pen) : dc_(dc), pen_(dc.SelectObject(pen)), mode_(dc.SetROP2(R2_XORPEN)) {
        dc.GetClipRgn(&clip_);
    }
    // Paints in the part alone.
    XorPen(CDC& dc, CPen* pen, const CRect& part) : XorPen(dc, pen) {
        CRgn region;
        region.CreateRectRgn(part.left, part.top, part.right, part.bottom);
        if (clip_.GetSafeHandle()) region.CombineRgn(&region, &clip_, RGN_AND);
        dc.SelectClipRgn(&region);
    }
    XorPen(const XorPen&) = delete;
    XorPen& operator=(const XorPen&) = delete;
    ~XorPen() {
        dc_.SelectClipRgn(&clip_);
        dc_.SetROP2(mode_);
        dc_.SelectObject(pen_);
    }

private:
    CDC& dc_;
    CPen* pen_;
    int mode_;
    CRgn clip_;
};
}  // namespace

KyCursorDrawManager::KyCursorDrawManager(void* display, HICON icon)
    : display_(display),
      type_(icon ? kNoDrawCursor : kCrossPickBox),
      customWidth_(KyDisplay::GetCursorRectWidth(KyDisplay::TraitsView(display))),
      customHeight_(customWidth_) {}

void KyCursorDrawManager::draw(CPoint at, CDC& dc) const {
    if (grey_.Height() > 0) {
        CPen grey(PS_SOLID, 1, 0xFFFFFF ^ 0x808080);  // with the white one it changes a pixel by 0x808080
        const XorPen pen(dc, &grey, grey_);
        drawShape(at, dc);
    }
    const XorPen pen(dc, KernelData::Instance()->GetCursorPen());
    drawShape(at, dc);
}

void KyCursorDrawManager::drawShape(CPoint at, CDC& dc) const {
    KyViewBase* const view = KyDisplay::TraitsView(display_);
    const int half = KyDisplay::GetCursorRectWidth(view) / 2;
    double arm = KyDisplay::GetCursorCrossLong(view);
    if (arm <= 0) {
        const KyViewData* const data = KyDisplay::TraitsViewData(display_);
        KY_ASSERT(data);
        arm = data ? std::max(data->GetVxlong(), data->GetVylong()) + 2.0 : 2000;
    }
    if (type_ == kCrossPickBox || type_ == kPickBox) drawBox(dc, at, half, half);
    if (type_ == kCrossPickBox || type_ == kCross) drawCross(dc, at, arm);
    if (type_ == kCustomRect) drawBox(dc, at, customWidth_ / 2, customHeight_ / 2);
    if (type_ == kPointCursor) {
        dc.MoveTo(at);
        dc.LineTo(at);
    }
}

bool KyCursorDrawManager::redraw(CPoint point, CDC* dc, bool isMove) {
    KyViewBase* const view = KyDisplay::TraitsView(display_);
    if (isEnding(view)) return true;
    std::optional<CClientDC> window;
    if (!dc) {
        if (!view || !IsWindow(view->m_hWnd)) return false;
        dc = &window.emplace(view);
    }
    if (isMove && isShown_) {
        if (position_ == point) return true;
        draw(position_, *dc);
    }
    isShown_ = false;
    if (point.x == kUnset) return true;
    grey_ = middleGreyRows(display_);
    draw(point, *dc);
    isShown_ = true;
    position_ = point;
    if (isMove) backup_ = point;
    return true;
}

template <class Change>
void KyCursorDrawManager::redrawAround(Change change) {
    if (!isShown_) return change();
    {
        struct Changed {  // the change is made even when drawing on the window fails
            ~Changed() { change(); }
            Change& change;
        } const changed{change};
        redraw({kUnset, kUnset}, nullptr, true);
    }
    redraw(position_, nullptr, false);
}

bool KyCursorDrawManager::DrawCursor(CPoint point, CDC* dc) { return redraw(point, dc, true); }
bool KyCursorDrawManager::ReDrawCursor(CDC* dc) { return redraw(position_, dc, false); }

KyCursorDrawManager::CursorType KyCursorDrawManager::ChangeCursor(CursorType type) {
    const CursorType before = type_;
    redrawAround([&] { type_ = type; });
    return before;
}

int KyCursorDrawManager::changeSize(int size, int (KyDocBase::*get)() const, void (KyDocBase::*set)(int)) {
    const KyViewBase* const view = KyDisplay::TraitsView(display_);
    KyDocBase* const document = view ? view->GetDoc() : nullptr;
    if (!document) return 0;
    if ((document->*get)() != size) redrawAround([&] { (document->*set)(size); });
    return 1;
}
int KyCursorDrawManager::SetCursorRectWidth(int size) {
    return changeSize(size, &KyDocBase::CursorRectWidth, &KyDocBase::SetCursorRectWidth);
}
int KyCursorDrawManager::SetCursorCrossLong(int length) {
    return changeSize(length, &KyDocBase::CursorCrossLong, &KyDocBase::SetCursorCrossLong);
}

bool KyCursorDrawManager::SetCustomRectWidth(int width, int height) {
    const auto store = [&] { customWidth_ = width, customHeight_ = height; };
    if (type_ != kCustomRect)
        store();
    else if (width != customWidth_ || height != customHeight_)
        redrawAround(store);
    return true;
}

bool KyCursorDrawManager::read(CPoint from, CPoint& out) {
    const bool isSet = from.x != kUnset && from.y != kUnset;
    out = isSet ? from : CPoint();
    return isSet;
}

bool KyCursorDrawManager::GetCursorPosDocCoord(KtGePoint2d& out) const {
    CPoint at;
    const KyViewData* const view = KyDisplay::TraitsViewData(display_);
    if (!view || !GetCursorPos(at)) return false;
    out = view->VpointToDpoint2d(KtGePoint2d(at.x, at.y));
    return true;
}

// ---- Guards --------------------------------------------------------------------------------------------------------

KyCursorDrawManager* KySpecialCursor::drawer() const {
    return isEnding(KyDisplay::TraitsDoc(display_)) ? nullptr : KyDisplay::TraitsCursorDrawManager(display_);
}

KySpecialCursor::KySpecialCursor(void* display, KyCursorDrawManager::CursorType type) : display_(display) {
    if (KyCursorDrawManager* const cursor = drawer()) {
        before_ = cursor->ChangeCursor(type);
        restores_ = true;
    }
}
KySpecialCursor::~KySpecialCursor() {
    KyCursorDrawManager* const cursor = restores_ ? drawer() : nullptr;
    try {
        if (cursor) cursor->ChangeCursor(before_);
    } catch (const std::bad_alloc&) {
        // The next paint shows the shape.
    }
}

KySpecialCursorForCoustomRect::KySpecialCursorForCoustomRect(void* display, int width, int height)
    : KySpecialCursor(display, KyCursorDrawManager::kCustomRect) {
    SetCursorWidth(width, height);
}

void KySpecialCursorForCoustomRect::SetCursorWidth(int width, int height) {
    KyCursorDrawManager* const cursor = drawer();
    if (!cursor) return;
    cursor->SetCustomRectWidth(width, height);
    restores_ = true;
}
