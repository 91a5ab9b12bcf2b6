// One view's display behind an opaque handle: its index, transform, picture layers and temporary objects. The host and
// the kernel work on a display only through these static members; a handle whose display has ended is ignored.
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

class KyDisplay {
public:
    // ---- The display's life and parts. A null view gives a display of 100 by 100 pixels with the library's settings.
    static void* InitDisplay(KyViewBase* view);
    static void Release(void* display);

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
    static KyBmpDC* GetCurrentDisplayBuffer(void* display);  // null until the first full paint
    static void SetCurrentDisplayBuffer(void* display, KyBmpDC* buffer);

    // Paints the display into its view's window, or into the given context. Nothing happens while its document exits
    // fast or is being deleted.
    static void UpdateDisplay(KyDocBase* document, void* display, CDC* target = nullptr, int plainCopy = 0,
                              int redrawBackground = 0, KyBmpDC* background = nullptr, int noEvent = 0,
                              bool drawUnbufferedObjects = true);

    // ---- Marks what the next paint rebuilds; nothing paints at once.
    static bool InvalidateMoveView(int dx, int dy, void* display);
    static bool InvalidateRect(const CRect& rect, void* display);
    static bool InvalidateAllBufer(void* display);
    static bool InvalidateTempObjectBufer(void* display);

    // ---- Empties the index, or frees the pictures or documents in it; invalidates first.
    static bool ReSetSpaceData(void* display);
    static bool FreeAllOleData(void* display);
    static bool FreeAllImageData(void* display);

protected:
    static KyDisplayBufferControl* TraitsDisplayBufferControl(void* display);
};
