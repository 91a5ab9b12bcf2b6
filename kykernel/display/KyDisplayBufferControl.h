// The cached picture of a display, in three layers that each build on a copy of the one below: the units, the
// highlighted units, the temporary objects. Marking a layer frees its picture; the next paint builds it again, and all
// above it.
#pragma once
#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "inc/KyDisplayDC.h"
#include "inc/SpaceData.h"

enum DisplayLayer : int { kObjectLayer, kVirtualLayer, kTempObjectLayer };

// A pictured layer. Null: the picture has to be made, or can't be.
class KyDisplayBufferManagerBase {
public:
    virtual ~KyDisplayBufferManagerBase() = default;
    virtual bool IsValid() const { return m_pBuffer != nullptr; }
    // Builds the picture on the lower one; false when it can't be made.
    virtual bool Update(KyDisplayDCBase* lower, void* display) = 0;
    void FreeBuffer() { m_pBuffer.reset(); }

    std::unique_ptr<KyDisplayDCBase> m_pBuffer;
};

namespace Ky {
// A strip that a view move uncovered. Rectangles and points are device pixels, y down.
struct stuOffsetDisplayInvalidRect {
    CRect rcDisplay;  // what is drawn again: the strip and one pixel of the kept picture
    CRect rcSearch;   // where its units are looked for, in view pixels
    // The part of the old picture's border that now borders the strip, in the old picture. Lines are cut there.
    CPoint ptClipStart, ptClipEnd;
    OffsetDisplayClipPos clipPos = kOffsetClipNone;
    int offsetX = 0, offsetY = 0;  // the move
};
}  // namespace Ky

class KyDisplayObjectBufferManager : public KyDisplayBufferManagerBase {
public:
    bool IsValid() const override { return m_pBuffer && m_vecInvalidRect.empty(); }
    bool Update(KyDisplayDCBase* lower, void* display) override;
    void InvalidateMoveView(int dx, int dy, void* display);

    // The highlighted units, once Update has found them. They stay linked only until the index is asked again.
    std::optional<SpaceData::stuGraphUnit*> m_pVirtualData;

private:
    bool canDrawStrips(void* display, int movedY) const;
    bool drawStrip(const Ky::stuOffsetDisplayInvalidRect& strip, void* display);

    std::vector<Ky::stuOffsetDisplayInvalidRect> m_vecInvalidRect;  // not drawn yet
    bool m_bFastDrawRect = false;  // the last whole redraw was slow enough to make strips worth while
};

class KyVirtualDisplayBufferManager : public KyDisplayBufferManagerBase {
public:
    explicit KyVirtualDisplayBufferManager(KyDisplayObjectBufferManager& objects) : objects_(objects) {}
    bool Update(KyDisplayDCBase* lower, void* display) override;

private:
    KyDisplayObjectBufferManager& objects_;
};

class KyTempObjectDisplayBufferManager : public KyDisplayBufferManagerBase {
public:
    bool Update(KyDisplayDCBase* lower, void* display) override;
};

class KyDisplayBufferControl {
public:
    KyDisplayBufferControl() = default;
    KyDisplayBufferControl(const KyDisplayBufferControl&) = delete;
    KyDisplayBufferControl& operator=(const KyDisplayBufferControl&) = delete;
    virtual ~KyDisplayBufferControl() = default;

    // The layer's picture; regenerate: built again from the lowest invalid layer up, the units over the base picture.
    // Null when it can't be made.
    KyDisplayDCBase* GetBuffer(int layer, bool regenerate, void* display, KyDisplayDCBase* base);
    bool IsObjectLayerInvalid() const { return !objects_.IsValid(); }

    void InvalidateBuffer(int layer);
    void InvalidateAllBufer() { InvalidateBuffer(kObjectLayer); }
    void InvalidateMoveView(int dx, int dy, void* display) { objects_.InvalidateMoveView(dx, dy, display); }

private:
    KyDisplayObjectBufferManager objects_;
    KyVirtualDisplayBufferManager highlights_{objects_};
    KyTempObjectDisplayBufferManager tempObjects_;
    std::array<KyDisplayBufferManagerBase*, 3> layers_{&objects_, &highlights_, &tempObjects_};
};

// The layers' pictures, also for a display that is drawn somewhere else. fromView: as large as the view's window, else
// as the display's transform. Null when the picture can't be made.
std::unique_ptr<KyDIBSectionDC> DrawObjectLayer(void* display, SpaceData::stuGraphUnit*& highlighted, bool& slow,
                                                bool fromView, const KyDisplayDCBase* base);
std::unique_ptr<KyDIBSectionDC> DrawVirtualLayer(const KyDisplayDCBase& lower, void* display,
                                                 SpaceData::stuGraphUnit* highlighted, bool fromView);
std::unique_ptr<KyBmpDC> DrawTempObjectLayer(const KyDisplayDCBase& lower, void* display, bool fromView);
