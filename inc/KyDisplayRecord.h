// What a display handle points at: everything that the kernel keeps for one view. Others know the handle alone and ask
// KyDisplay.
#pragma once
#include <cstddef>
#include <memory>
#include <optional>

class GraphUnitPropertyManage;
class KyBmpDC;
class KyCursorDrawManager;
class KyDisplayBufferControl;
class KyDisplayDCBase;
class KyDrawCoordObject;
class KyTempDisplayObjectControl;
class KyTempDisplayObjectControlNoBuffer;
class KyViewBase;
class KyViewData;
class SpaceData;

namespace Ky {
// Never moved: its parts keep the handle. It owns them all but the view.
struct stuDisplayRecord {
    ~stuDisplayRecord();

    KyViewBase* m_pView = nullptr;
    SpaceData* m_pSpaceData = nullptr;
    KyViewData* m_pViewData = nullptr;
    KyDisplayBufferControl* m_pBufferControl = nullptr;
    KyTempDisplayObjectControl* m_pTempObjectControl = nullptr;
    KyCursorDrawManager* m_pCursorDrawManager = nullptr;
    KyTempDisplayObjectControlNoBuffer* m_pTempObjectControlNoBuffer = nullptr;
    GraphUnitPropertyManage* m_pPropertyManage = nullptr;
    KyDrawCoordObject* m_pDrawCoordObject = nullptr;  // also listed among the temporary objects
    KyBmpDC* m_pCurrentBuffer = nullptr;              // the last painted picture, once the host has asked for it
    std::shared_ptr<const KyDisplayDCBase> shown;     // the same as the layers have it

    bool isDrawing = false;  // its units are being drawn: a viewport among them must not show this display again
    int users = 0;           // paints at work

    // The record of a handle, null once that display has ended.
    static stuDisplayRecord* of(void* display);
    // When this has changed, the units found before are gone: who draws them, and lets the host draw, looks each time.
    static std::optional<std::size_t> timesEmptied(void* display);
    // The same for a paint: should the host's code release the display meanwhile, its parts last to the paint's end.
    struct Leave {
        void operator()(stuDisplayRecord* record) const;
    };
    using InUse = std::unique_ptr<stuDisplayRecord, Leave>;
    static InUse use(void* display);
};
}  // namespace Ky
