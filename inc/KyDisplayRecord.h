// What a display handle points at: everything that the kernel keeps for one view. Others know the handle alone and ask
// KyDisplay.
#pragma once

class GraphUnitPropertyManage;
class KyBmpDC;
class KyCursorDrawManager;
class KyDisplayBufferControl;
class KyDrawCoordObject;
class KyTempDisplayObjectControl;
class KyTempDisplayObjectControlNoBuffer;
class KyViewBase;
class KyViewData;
class SpaceData;

namespace Ky {
// Never moved: its parts keep the handle. It owns them all but the view.
struct stuDisplayRecord {
    KyViewBase* m_pView = nullptr;
    SpaceData* m_pSpaceData = nullptr;
    KyViewData* m_pViewData = nullptr;
    KyDisplayBufferControl* m_pBufferControl = nullptr;
    KyTempDisplayObjectControl* m_pTempObjectControl = nullptr;
    KyCursorDrawManager* m_pCursorDrawManager = nullptr;
    KyTempDisplayObjectControlNoBuffer* m_pTempObjectControlNoBuffer = nullptr;
    GraphUnitPropertyManage* m_pPropertyManage = nullptr;
    KyDrawCoordObject* m_pDrawCoordObject = nullptr;  // also listed among the temporary objects
    KyBmpDC* m_pCurrentBuffer = nullptr;

    bool isDrawing = false;  // its units are being drawn: a viewport among them must not show this display again

    // The record of a handle, null once that display has ended.
    static stuDisplayRecord* of(void* display);
};
}  // namespace Ky
