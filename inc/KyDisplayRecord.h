// What a display handle points at: everything that the kernel keeps for one view. Others know the handle alone and ask
// KyDisplay.
//
// ---- What a host may do while it is called back ----
//
// It may use every display, the one at work included: pan, paint, pick and highlight, add and remove units, empty the
// index, release the display, and throw. This holds for what draws units, backgrounds and temporary objects, for
// reactors and commands, and for callbacks that free the host's data; only these mustn't throw while their display
// ends. What was at work leaves out what has gone, and the next paint shows what has changed. Only one thread at a time
// may use a display.
//
// So whoever calls the host has to look afterwards whether what it holds is still there. It asks:
//
//   use() below              keeps the parts of a released display until its last paint has ended
//   of(), timesEmptied()     has the display ended, or its index been emptied? Then no unit found before exists
//   SpaceData::TimesRemoved  has any unit left an index? Then copies of units are looked up again
//   SpaceData::TimesRelinked has an index been asked, too? Then a result is no longer linked as it was
//   Changes() of the layers  has the host marked or moved the picture that is being made? Then it is shown only once
//   isDrawing below          does a unit want to draw the display that it belongs to? That would never end
//   SafeList                 lists of reactors, observers, commands and temporary objects, which may change meanwhile
//
// Before data of the host is freed, its unit is out of the index (SpaceData::end, UnitPool::clear).
#pragma once
#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <utility>

#include "inc/GraphUnitPropertyManage.h"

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
    // What the host finds behind units that aren't shown in their own colour: by tag and whiteAsBlack, which the sets
    // don't compare.
    std::map<std::pair<std::uint32_t, std::uint8_t>, GraphUnitPropertyManage> shownProperties;
    KyDrawCoordObject* m_pDrawCoordObject = nullptr;  // also listed among the temporary objects
    KyBmpDC* m_pCurrentBuffer = nullptr;              // the last painted picture, once the host has asked for it
    std::shared_ptr<const KyDisplayDCBase> shown;     // the same as the layers have it

    bool isDrawing = false;  // its units are being drawn
    bool isPlain = false;    // a plain copy has drawn them, without the host's background
    int users = 0;           // how many paints are at work

    // The record of a handle, null once that display has ended.
    static stuDisplayRecord* of(void* display);
    // How often the display's index was emptied; nothing once the display has ended.
    static std::optional<std::size_t> timesEmptied(void* display);
    // The record of a handle, for a paint: its parts last until the paint has ended.
    struct Leave {
        void operator()(stuDisplayRecord* record) const;
    };
    using InUse = std::unique_ptr<stuDisplayRecord, Leave>;
    static InUse use(void* display);
};
}  // namespace Ky
