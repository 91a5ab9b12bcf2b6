// The cached picture of a display, in three layers that each build on a copy of the one below: the units, the
// highlighted units, the temporary objects (first those in viewports). Marking a layer frees its picture; the next
// paint builds it again, and all above it. Of the lowest one a pan or a changed unit marks only places.
#pragma once
#include <array>
#include <memory>

#include "inc/KyDisplayDC.h"
#include "inc/SpaceData.h"
#include "kykernel/display/Ground.h"
#include "kykernel/display/Places.h"

class KyViewData;

enum DisplayLayer : int { kObjectLayer, kVirtualLayer, kTempObjectLayer };

// A layer with its picture, which is null while it has not been made, or can't be made.
class KyDisplayBufferManagerBase {
public:
    virtual ~KyDisplayBufferManagerBase() = default;
    virtual bool IsValid(void* display) const { return m_pBuffer && !isOutdated_; }
    // Builds the picture on the lower one; false when it can't be made.
    virtual bool Update(KyDisplayDCBase* lower, void* display) = 0;
    unsigned Changes() const { return changes_; }
    void FreeBuffer() {
        ++changes_;
        m_pBuffer.reset();
    }

    // Shared, since the host's code may ask for a new one while this one is drawn on or shown.
    std::shared_ptr<KyDisplayDCBase> m_pBuffer;

protected:
    // Makes the picture. It is shown only once when the host's code that draws asks for a new one meanwhile, or when
    // there was no memory for the content of a viewport or the like.
    template <class Draw>
    bool make(Draw draw) {
        const unsigned before = changes_, refused = KyDisplayDCBase::TimesRefused();
        m_pBuffer = draw();
        isOutdated_ = changes_++ != before || KyDisplayDCBase::TimesRefused() != refused;
        return m_pBuffer != nullptr;
    }
    bool isOutdated_ = false;
    unsigned changes_ = 0;  // how often the picture was made, moved or freed
};

// The units. A kept picture is drawn anew only in places: where a pan has uncovered them, and where units have
// changed. A highlight changes them, too, since highlighted units belong to the next layer.
class KyDisplayObjectBufferManager : public KyDisplayBufferManagerBase {
public:
    bool IsValid(void* display) const override;
    bool Update(KyDisplayDCBase* base, void* display) override;
    void InvalidateMoveView(int dx, int dy);

private:
    struct Form {  // how and where a view shows its units
        Form() = default;
        explicit Form(const KyViewData& view);
        bool operator==(const Form&) const = default;
        bool isSmooth = false, hasWidths = false, isPrintSetup = false;
        double widthScale = 0, scale = 0, angle = 0;
        POINT origin{};  // the pixel in which the logic square begins
    };
    SIZE size() const { return {m_pBuffer->GetWidth() + 1, m_pBuffer->GetHeight() + 1}; }
    bool isKept(void* display) const;
    bool drawPlaces(void* display);

    Places places_;  // to draw anew
    Form form_;      // of the picture
    Ground ground_;  // under it
};

// While nothing is highlighted it hands out the picture of the units, whatever lower one Update is given.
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
    std::shared_ptr<KyDisplayDCBase> GetBuffer(int layer, bool regenerate, void* display, KyDisplayDCBase* base);
    bool IsObjectLayerInvalid(void* display) const { return !objects_.IsValid(display); }

    // Changes with every layer that is marked or built.
    unsigned Changes() const { return objects_.Changes() + highlights_.Changes() + tempObjects_.Changes(); }

    void InvalidateBuffer(int layer);
    void InvalidateAllBufer() { InvalidateBuffer(kObjectLayer); }
    void InvalidateMoveView(int dx, int dy) { objects_.InvalidateMoveView(dx, dy); }

private:
    KyDisplayObjectBufferManager objects_;
    KyVirtualDisplayBufferManager highlights_{objects_};
    KyTempObjectDisplayBufferManager tempObjects_;
    std::array<KyDisplayBufferManagerBase*, 3> layers_{&objects_, &highlights_, &tempObjects_};
};

// How many pixels beside its box a unit may paint: half the width of a line, or a mark of the permanent grid.
double PaintedBeside(const KyViewData& view, const SpaceData& index);

// The layers' pictures, also for a display that is drawn somewhere else. fromView: as large as the view's window, else
// as the display's transform. Of a base only some places may be shown. Null when the picture can't be made.
std::unique_ptr<KyDIBSectionDC> DrawObjectLayer(void* display, bool fromView, const KyDisplayDCBase* base);
// Over the units; highlighted: the chain that KyDisplay::GetDisplayVirtualData finds, or null.
void DrawHighlighted(SpaceData::stuGraphUnit* highlighted, void* display, KyDIBSectionDC& picture);
std::unique_ptr<KyBmpDC> DrawTempObjectLayer(const KyDisplayDCBase& lower, void* display);
