/*
 * Turns mouse and key messages into calls on the document. Navigation pans, zooms and switches how
 * the sheet looks; Waiting keeps the sheet point of a press and turns its release into a pick or a
 * rectangle selection. M leads Waiting to measure, which runs one PointCycle after another, each
 * waiting in a message cycle of its own for one click. Handlers return 1 for input they have dealt
 * with and 0 for what others may still use, even if they have drawn a band for it.
 */
#include "demo/Commands.h"

#include <cmath>
#include <utility>

#include "inc/KyCursorDrawManager.h"
#include "inc/KyDisplay.h"
#include "inc/KyKernel.h"
#include "inc/KyMessageCycle.h"
#include "inc/KySystemEventManager.h"
#include "kybase/KyPath.h"

namespace demo {
namespace {
CPoint rounded(KtGePoint2d p) { return CPoint(platform::to_int(p.x), platform::to_int(p.y)); }
}  // namespace

// ---- Navigation ----------------------------------------------------------------------------------------------------

LRESULT Navigation::OnViewMouseWheel(UINT, short delta, CPoint point) {
    // One wheel notch is 120, so delta 120 zooms by 1.25 and -120 by 0.8, which undo each other.
    // Dividing by 120.0 keeps the fractions that finer wheels send.
    document().Zoom(std::pow(1.25, delta / 120.0), KtGePoint2d(point.x, point.y));
    return 1;
}

LRESULT Navigation::OnViewMButtonDown(UINT, KtGePoint2d point) {
    last_ = point;
    return 1;
}

LRESULT Navigation::OnViewMButtonDblClk(UINT, KtGePoint2d point) {
    last_ = point;
    document().ZoomAll();
    return 1;
}

LRESULT Navigation::OnViewMouseMove(UINT flags, KtGePoint2d point) {
    if (flags & MK_MBUTTON) {
        // Each end is converted to whole pixels before subtracting, so the end of one step is the
        // start of the next and no fractions are lost over a long drag.
        const CPoint from = rounded(last_), to = rounded(point);
        document().Pan(to.x - from.x, to.y - from.y);
        last_ = point;
    }
    // TellPlace asks the same manager for the cursor's position, so the cursor is drawn at the new
    // place first.
    KyDisplay::TraitsCursorDrawManager(document().DisplayHandle())->DrawCursor(rounded(point), nullptr);
    document().TellPlace();
    return 1;
}

LRESULT Navigation::OnCmdEditMsg(MSG* message) {
    if (message->message != WM_KEYDOWN) return 0;
    switch (message->wParam) {
        case 'F':
            return document().ZoomAll(), 1;
        case 'B':
            return document().SwitchBackground(), 1;
        case 'W':
            return document().SwitchWidths(), 1;
        case 'A':
            return document().SwitchSmoothing(), 1;
    }
    return 0;
}

// ---- Selecting -----------------------------------------------------------------------------------------------------

LRESULT Waiting::OnViewLButtonDown(UINT, KtGePoint2d point) {
    // Kept as a point on the sheet, not a pixel, so zooming or panning during the drag leaves the
    // corner on the same spot of the drawing.
    start_ = document().View().VpointToDpoint2d(point);
    return 1;
}

LRESULT Waiting::OnViewMouseMove(UINT flags, KtGePoint2d point) {
    if (start_ && flags & MK_LBUTTON) {
        const KyViewData& view = document().View();
        const KtGePoint3d start = view.DpointToVpoint(*start_);  // the band's sides lie along the window's
        document().ShowBand({*start_, view.VpointToDpoint2d({point.x, start.y}), view.VpointToDpoint2d(point),
                             view.VpointToDpoint2d({start.x, point.y}), *start_});
    }
    return 0;
}

LRESULT Waiting::OnViewLButtonUp(UINT, KtGePoint2d point) {
    constexpr double kClick = 3;  // pixels that the mouse may move in a click
    const auto start = std::exchange(start_, std::nullopt);
    if (!start) return 0;  // the end of a click that a command has taken
    const KtGePoint2d end = document().View().VpointToDpoint2d(point);
    document().ShowBand({});
    // The distance is turned from millimetres into pixels, so the limit is the same at every
    // scale: at 0.5 mm per pixel a move of 1 mm is 2 pixels and still a click.
    if (document().View().DlongToVlong(end.distanceTo(*start)) <= kClick)
        document().Pick(end);
    else  // dragged to the left: also what it crosses
        document().SelectIn(*start, end, point.x < document().View().DpointToVpoint(*start).x);
    return 1;
}

LRESULT Waiting::OnCmdEditMsg(MSG* message) {
    const bool isCancel = message->wParam == VK_ESCAPE;
    if (message->message != WM_KEYDOWN || (!isCancel && message->wParam != 'M')) return 0;
    start_.reset();  // it also ends a drag
    document().ShowBand({});
    if (isCancel) return document().Select({}), document().Tell(L""), 1;
    return measure(document()), 1;
}

// ---- Measuring -----------------------------------------------------------------------------------------------------

namespace {
// From here to the end of the scope the document runs a command.
class Command {
public:
    // The locks are members, so they are made before this event fires and released after the one
    // in the destructor.
    Command(Document& document, const CString& name)
        : document_(document), name_(name), lock_(&document), nameLock_(&document, name) {
        Ky::SystemEventManager().FireStartRunCommand(&document_, name_, nullptr);
    }
    ~Command() { Ky::SystemEventManager().FireEndRunCommand(&document_, name_, nullptr); }

private:
    Document& document_;
    const CString name_;
    const KyCommandRunLock lock_;
    const KyCommandRunNameLock nameLock_;
};

// Waits for a click; with a first point, a line follows the mouse from there.
class PointCycle : public KyCmdMessageCycle {
public:
    explicit PointCycle(Document& document, const KtGePoint2d* from = nullptr)
        : KyCmdMessageCycle(&document), document_(document), from_(from) {}
    // None when the user cancels, or closes the document's window.
    std::optional<KtGePoint2d> Ask(const CString& tip) {
        document_.Tell(tip);
        if (Ky::MessageCycleManager().DoMessageCycle(this)) return point_;
        // The document may be gone after the cycle; document_ then refers to nothing, and only
        // life_ can tell.
        if (!life_.expired()) document_.Tell(L"");
        return std::nullopt;
    }

protected:
    LRESULT OnViewLButtonDown(UINT, KtGePoint2d pixel) override {
        point_ = document_.View().VpointToDpoint2d(pixel);
        SetExit(1);
        return 1;
    }
    LRESULT OnViewMouseMove(UINT, KtGePoint2d pixel) override {
        if (from_) document_.ShowBand({*from_, document_.View().VpointToDpoint2d(pixel)});
        // With 0 the move goes on to the navigation, which draws the cursor and can still pan.
        return 0;
    }
    int OnEnter() override { return OnCancel(); }  // no point has been given
    int OnCancel() override {
        SetSuc(0);
        SetExit(1);  // a right click calls this, too, but ends nothing by itself
        return 1;
    }
    void EndMsgCyc() override {
        if (!life_.expired()) document_.ShowBand({});
    }

private:
    Document& document_;
    const std::weak_ptr<const void> life_ = document_.Life();
    const KtGePoint2d* from_;
    KtGePoint2d point_;
};
}  // namespace

void measure(Document& document) {
    const Command command(document, L"MEASURE");
    const auto from = PointCycle(document).Ask(L"Measure: click the first point, Esc ends");
    if (!from) return;
    const auto to = PointCycle(document, &*from).Ask(L"Measure: click the second point, Esc ends");
    if (!to) return;
    document.Tell(
        KyT::Format(L"Distance %.3f mm   (dx %.3f, dy %.3f)", to->distanceTo(*from), to->x - from->x, to->y - from->y));
}
}  // namespace demo
