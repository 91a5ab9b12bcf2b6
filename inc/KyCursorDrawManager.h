// The cursor that a display draws itself, a cross-hair with a pick box or another shape, and the guards with which a
// command changes its shape for a while.
#pragma once
#include "kyge/KtGePoint.h"
#include "platform/dc.h"

class KyDocBase;

// Shapes are drawn in XOR mode, so drawing one twice removes it. The pick box and the cross-hair take their sizes from
// the view's document; an arm of length 0 or less spans the view. Points are view pixels.
class KyCursorDrawManager {
public:
    enum CursorType : int {
        kCrossPickBox = 1,
        kPickBox = 2,
        kNoDrawCursor = 3,
        kCross = 4,
        kPointCursor = 5,
        kCustomRect = 6,
    };

    KyCursorDrawManager(void* display, HICON icon);  // with an icon nothing is drawn until the type is changed
    virtual ~KyCursorDrawManager() = default;

    // Without a device context these draw on the view's window; false when there is none. While the document or the
    // library ends they draw nothing and answer true.
    // Moves the cursor: the host calls it for each mouse move. A point with x = -100 removes it until the next move or
    // paint.
    bool DrawCursor(CPoint point, CDC* dc);
    bool ReDrawCursor(CDC* dc);  // on a picture that doesn't show it yet

    // Returns the previous one. kNoDrawCursor hides the cross, for example while the mouse is in another window.
    CursorType ChangeCursor(CursorType type);
    // 1, or 0 without a view or document.
    int SetCursorRectWidth(int size);
    int SetCursorCrossLong(int length);
    bool SetCustomRectWidth(int width, int height);

    // False, and (0, 0), before the first drawing.
    bool GetCursorPos(CPoint& out) const { return read(position_, out); }
    bool GetBakCursorPos(CPoint& out) const { return read(backup_, out); }
    void SetBakCursorPos(CPoint point) { backup_ = point; }
    bool GetCursorPosDocCoord(KtGePoint2d& out) const;

private:
    static constexpr int kUnset = -100;
    static bool read(CPoint from, CPoint& out);
    void draw(CPoint at, CDC& dc) const;
    void drawShape(CPoint at, CDC& dc) const;
    // Draws the shape at the point; a move first removes the one at the old position. Null: on the window.
    bool redraw(CPoint point, CDC* dc, bool isMove);
    // Changes something that the shape depends on, with the old shape removed and the new one drawn.
    template <class Change>
    void redrawAround(Change change);
    int changeSize(int size, int (KyDocBase::*get)() const, void (KyDocBase::*set)(int));

    CPoint position_{kUnset, kUnset};
    bool isShown_ = false;  // there
    CRect grey_;            // the rows whose ground was a middle grey then: it may have changed by now
    void* display_;
    CursorType type_;
    int customWidth_, customHeight_;
    CPoint backup_{kUnset, kUnset};
};

// Another shape until the end of the scope. Nothing happens once the display, its document or the library ends.
class KySpecialCursor {
public:
    KySpecialCursor(void* display, KyCursorDrawManager::CursorType type);
    virtual ~KySpecialCursor();
    void SetNoRestore() { restores_ = false; }

protected:
    KyCursorDrawManager* drawer() const;  // null when nothing may change any more

    void* display_;
    KyCursorDrawManager::CursorType before_ = KyCursorDrawManager::kCrossPickBox;
    bool restores_ = false;
};

// A rectangle of the given size; only the shape is restored, not the size.
class KySpecialCursorForCoustomRect : public KySpecialCursor {
public:
    KySpecialCursorForCoustomRect(void* display, int width, int height);
    void SetCursorWidth(int width, int height);  // restores the shape again, also after SetNoRestore
};
