// Transient drawings over a view, such as the rubber band of a command. The host derives them from one of these bases
// and hands them to a display, which then draws them.
#pragma once
#include "kybase/KyObj.h"
#include "platform/dc.h"

class KyBmpDC;
class KyViewBase;
class KyViewData;

// What both kinds know of the display that lists them.
class KyDisplayedObject : public KyObj {
public:
    void* GetDisplayHandle() const { return display_; }  // null until the object is listed
    KyViewBase* GetView() const;                         // until then the active document's
    const KyViewData& GetViewData() const;               // of a display that has ended: a plain one

private:
    template <class Object>
    friend class KyTempObjectList;
    void SetDisplayHandle(void* display) { display_ = display; }

    void* display_ = nullptr;
};

// Drawn into the cached temporary-object layer, which is built again only when its objects change.
class KyTempDisplayObject : public KyDisplayedObject {
public:
    static KyDynCreate classKyTempDisplayObject;
    KyDynCreate* GetRuntimeClass() const override { return &classKyTempDisplayObject; }
    virtual bool IsEqual(const KyTempDisplayObject& other) const = 0;  // does it stand for the same drawing?
    virtual void Draw(KyBmpDC* dc) const = 0;

    bool IsAutoFreeMem() const { return autoFree_; }

protected:
    void SetIsAutoFreeMem(bool on) { autoFree_ = on; }  // false: the object stays its maker's

private:
    bool autoFree_ = true;
};

// Drawn on every painted frame; always belongs to the display that lists it.
class KyTempDisplayObjectNoBuffer : public KyDisplayedObject {
public:
    static KyDynCreate classKyTempDisplayObjectNoBuffer;
    KyDynCreate* GetRuntimeClass() const override { return &classKyTempDisplayObjectNoBuffer; }
    virtual void Draw(CDC* dc) const = 0;
    virtual bool IsEqual(const KyTempDisplayObjectNoBuffer& other) const { return this == &other; }
};
