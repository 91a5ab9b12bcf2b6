// One view's display behind an opaque handle: its index, transform, picture layers and temporary objects. The host and
// the kernel work on a display only through these static members; a handle whose display has ended is ignored. L:
// logic coordinates, see KyViewData. Virtual in a name means highlighted.
#pragma once
#include <vector>

#include "inc/SpaceData.h"
#include "kyge/KtGePoint.h"

class CDC;
class GraphUnitPropertyManage;
class KyBmpDC;
class KyCursorDrawManager;
class KyDisplayBufferControl;
class KyDocBase;
class KyDrawCoordObject;
class KyTempDisplayObjectControl;
class KyTempDisplayObjectControlNoBuffer;
class KyViewBase;
class KyViewData;
class SpaceDataForGet;
class SpaceDataForGetPoint;
namespace Ky {
struct stuDisplayRecord;
}

class KyDisplay {
public:
    // ---- The display's life and parts. A null view gives a display of 100 by 100 pixels with the library's settings.
    static void* InitDisplay(KyViewBase* view);
    static void Release(void* display);  // its memory may stay with the heap until the host calls malloc_trim(0)
    static void ForgetView(const KyViewBase* view);  // for the end of a view whose displays live on

    static KyViewBase* TraitsView(void* display);  // of a null handle: the active document's view
    static KyDocBase* TraitsDoc(void* display);
    static SpaceData* TraitsSearchSpace(void* display);
    static KyViewData* TraitsViewData(void* display);
    static KyViewData* ViewData(void* display) { return TraitsViewData(display); }
    static KyTempDisplayObjectControl* TraitsTempDisplayObjectControl(void* display);
    static KyCursorDrawManager* TraitsCursorDrawManager(void* display);
    static KyTempDisplayObjectControlNoBuffer* TraitsTempDispObjControlNoBuffer(void* display);
    static GraphUnitPropertyManage* TraitsGraphUnitPropertyManage(void* display);
    static KyDrawCoordObject* TraitsKyDrawCoordObject(void* display);
    // Null until the first full paint. It ends with a new size of the view.
    static KyBmpDC* GetCurrentDisplayBuffer(void* display);
    static void SetCurrentDisplayBuffer(void* display, KyBmpDC* buffer);  // the display owns what it is given

    // ---- Paints the view's window, or another device context. Nothing while the document or the library ends.
    // plainCopy: only the layers and the document's overlay. redrawBackground: ask the background painter even when the
    // object layer is valid. background: a picture to use instead of asking it. What either gives is only seen once
    // that layer is drawn anew: mark the display. noEvent: don't tell the reactors.
    static void UpdateDisplay(KyDocBase* document, void* display, CDC* target = nullptr, int plainCopy = 0,
                              int redrawBackground = 0, KyBmpDC* background = nullptr, int noEvent = 0,
                              bool drawNoBufferObjects = true);
    // The last painted picture with unbuffered objects and cursor, for the caller to delete; null before the first.
    static KyBmpDC* GetAnimationBuffer(void* display);
    // Draws a document window of the display onto any device context, through a transform of its own. Highlights are
    // drawn, too. What lies on the window's border may be cut off: leave a margin of a pixel. Both sides need at least
    // 10 pixels. Null colours take the view's. A ground of one colour needs a gradient colour and a mode of 0, too;
    // round the sheet of a paper space it is grey. False when the window can't be shown, when memory is short for the
    // picture or for a viewport's, and for a display whose units are being drawn just now.
    // For a picture file draw onto a KyDIBSectionDC, whose Data has the rows from the bottom up. Write three channels:
    // the fourth byte is no alpha. The library writes no files. The background painter isn't asked: for a grid below
    // the drawing, paint it on a KyBmpDC and call DrawThrough with that. As on the screen, hatches and texts in stroke
    // fonts are one pixel thin: for paper take GraphUnitDraw::PrintDraw, which gives them their weight.
    static bool CoustomViewParamForDisplay(void* display, int width, int height, double x1, double y1, double x2,
                                           double y2, CDC* target, COLORREF* background, bool drawTempObjects,
                                           bool drawNoBufferObjects, COLORREF* gradientColour, int* gradientMode);
    // The same through a transform of the caller's: a copy of the display's own, in whose logic square the units lie,
    // with the picture's size, colours and quality. Under: a picture to draw over, in place of the background. Without
    // the temporary objects those in its viewports are drawn all the same, unless the last flag is off, too.
    static bool DrawThrough(KyViewData& view, void* display, CDC* target, const KyBmpDC* under, bool drawTempObjects,
                            bool drawNoBufferObjects, bool drawThoseInViewPorts = true);

    // ---- Marks what the next paint rebuilds; CWnd::Invalidate asks for one. Always true.
    // What is built, removed, moved, highlighted or given another display-order class needs no mark: the next paint
    // draws these places anew. Mark the display when units are hidden by their flags, when their draw order, their
    // properties, their layer's values or their records change, when an owner-drawn unit has something new to show, and
    // after any change in another display that one of its viewports shows.
    // Marking the display draws everything anew. To change a single unit, build it anew. For a change that one viewport
    // shows, build a fill (no outline) over its place on the sheet, and remove it again: only that place is drawn.

    // The pixel at (x, y) is now at (x - dx, y - dy).
    static bool InvalidateMoveView(int dx, int dy, void* display);
    static bool InvalidateRect(const CRect& rect, void* display);  // everything, whatever the rectangle
    static bool InvalidateAllBufer(void* display);
    static bool InvalidateTempObjectBufer(void* display);

    // ---- Units to draw, as chains by display-order class; the highlighted ones in a chain of their own. Draw them at
    // once, not after a dialog: the next paint or query links the units anew. False without an index, and when the area
    // lies outside the index square. The rectangle is in view pixels.
    static bool GetDisplayDataAndVirtual(std::vector<SpaceData::stuGraphUnit*>& chains,
                                         SpaceData::stuGraphUnit*& highlighted, void* display);
    static bool GetDisplayDataNoVirtual(double x1, double y1, double x2, double y2,
                                        std::vector<SpaceData::stuGraphUnit*>& chains, void* display);
    // All that several rectangles show; without any, what the whole view shows. The highlighted units are left out, or
    // lie among the others.
    static bool GetDisplayDataNoVirtual(std::span<const CRect> places, std::vector<SpaceData::stuGraphUnit*>& chains,
                                        void* display, bool withHighlighted = false);
    static bool GetDisplayVirtualData(SpaceData::stuGraphUnit*& highlighted, void* display,
                                      std::span<const CRect> places = {});

    // ---- Selection, by a document rectangle, polygon or point. The caller deletes what was found; null for nothing.
    // A click asks GetDataFromPoint, a dragged rectangle GetFastSelectData. The fast-exit forms, for what follows the
    // mouse, also give up when a mouse message waits. Like rectangles they miss the tails of letters: to show what a
    // click would take, ask GetDataFromPoint. A tolerance that isn't above 0 follows the pick box. What reaches beyond
    // a side of the view's logic square lies only in a window that does so, too: to select all, ask for one larger than
    // GetDocBound, unless the square is smaller than the drawing (KyViewData::ZoomW). With useViewAngle, and in the
    // fast-exit form, the rectangle's sides lie along the window's, as the user drags them, else along the document's
    // axes.
    static SpaceDataForGet* GetFastSelectData(double x1, double y1, double x2, double y2, void* display,
                                              SpaceData::GetFlag test, bool useViewAngle);
    static SpaceDataForGet* GetFastSelectDataSubEntity(double x1, double y1, double x2, double y2, void* display,
                                                       SpaceData::GetFlag test, bool useViewAngle);
    static SpaceDataForGet* GetFastSelectDataForFastExitWhenMessage(double x1, double y1, double x2, double y2,
                                                                    void* display, SpaceData::GetFlag test);
    static SpaceDataForGet* GetFastSelectDataForCrossPolyline(std::vector<KtGePoint2d> polygon, void* display);
    static SpaceDataForGet* GetFastSelectDataForWindowPolyline(std::vector<KtGePoint2d> polygon, void* display);
    static SpaceDataForGet* GetDataFromPointForFastExitWhenMessage(double x, double y, void* display,
                                                                   double tolerance);  // in document units
    static SpaceDataForGetPoint* GetDataFromPoint(double x, double y, void* display, double tolerance);  // in L
    static bool RectIsCrossOrWithinSpace(double x1, double y1, double x2, double y2,
                                         void* display);  // the index square

    // ---- Units in the index. Removing by value takes the first entity that has it; without a rectangle every unit is
    // looked at.

    // Highlights the unit's whole entity, or ends that. A highlighted fill covers what lies on it: to keep a room's
    // label in sight, make the fill an entity of its own and highlight the walls.
    static bool SetEntityDisplayDataVirtualFalg(const SpaceData::stuGraphUnit* unit, bool highlighted);
    static bool RemoveSpaceData(SpaceData::stuGraphUnit* unit, void* display);  // its whole entity
    static bool RemoveSpaceData(std::int64_t exdata, void* display);
    static bool RemoveSpaceData(double x1, double y1, double x2, double y2, std::int64_t exdata, void* display);
    // These empty the index, or free the pictures or documents in it; they invalidate first.
    static bool ReSetSpaceData(void* display);
    static bool FreeAllOleData(void* display);
    static bool FreeAllImageData(void* display);

    // ---- Settings of the display's transform; the view keeps its own. Setters invalidate and return the old value.
    static COLORREF GetBkColor(void* display);
    static COLORREF SetBkColor(void* display, COLORREF colour);
    static COLORREF GetBkGradientColor(void* display, int& mode);
    static void SetBkGradientColor(void* display, COLORREF colour, int mode);
    static bool GetIsShowWidth(void* display);
    static bool SetIsShowWidth(void* display, bool on);
    static double GetShowWidthScale(void* display);
    static double SetShowWidthScale(void* display, double scale);
    // Of the view's document, in pixels; of a null view the library's.
    static int GetCursorRectWidth(KyViewBase* view);
    static int GripRectWdith(KyViewBase* view);  // 1.7 times the pick box
    static int GetCursorCrossLong(KyViewBase* view);

protected:
    static KyDisplayBufferControl* TraitsDisplayBufferControl(void* display);
    static void UpdateDisplayImp(KyDocBase* document, void* display, CDC* target, int plainCopy, int redrawBackground,
                                 KyBmpDC* background, int noEvent, bool drawNoBufferObjects);
};

// Lends a display another transform for the length of a scope: a changed copy of its own. Mark the display, and what is
// painted meanwhile shows that one. What the host's code that draws changes in KyDisplay::ViewData ends with it.
class KyDispalyTempReplaceViewData {
public:
    KyDispalyTempReplaceViewData(KyViewData* viewData, void* display);
    KyDispalyTempReplaceViewData(const KyDispalyTempReplaceViewData&) = delete;
    KyDispalyTempReplaceViewData& operator=(const KyDispalyTempReplaceViewData&) = delete;
    virtual ~KyDispalyTempReplaceViewData();

private:
    Ky::stuDisplayRecord* record_;
    KyViewData* own_ = nullptr;
    unsigned changes_ = 0;  // of the display's layers, when it was lent
};
