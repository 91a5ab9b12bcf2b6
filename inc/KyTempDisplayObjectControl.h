// The ordered lists of a display's temporary objects, drawn from front to back: those of the cached layer, and those
// that go straight onto each painted frame.
#pragma once
#include <set>
#include <vector>

#include "inc/KyTempDisplayObject.h"
#include "inc/SafeList.h"

// What both lists do. An object belongs to the list unless its auto-free flag was off when it was added.
template <class Object>
class KyTempObjectList {
public:
    KyTempObjectList(const KyTempObjectList&) = delete;
    KyTempObjectList& operator=(const KyTempObjectList&) = delete;
    virtual ~KyTempObjectList();

    bool Del(const KyDynCreate* type);  // every object of the class; true when there was one
    // The objects of the class replace what out holds. False, out untouched, once the document or the library ends.
    bool Get(const KyDynCreate* type, std::vector<Object*>& out) const;
    bool HoldsOthers(const Object* than) const;

protected:
    explicit KyTempObjectList(void* display) : display_(display) {}
    bool insert(Object* object, bool atFront);  // false when it is listed already
    // Takes out the first that is the given object or that it equals; null when there is none.
    Object* take(const Object& like);
    void clear();

    void* display_;
    SafeList<Object> objects_;
    std::set<const Object*> owned_;  // the others may have ended when the list does
};

// Changes mark the display's temporary-object layer for the next paint.
class KyTempDisplayObjectControl : public KyTempObjectList<KyTempDisplayObject> {
public:
    explicit KyTempDisplayObjectControl(void* display) : KyTempObjectList(display) {}
    void Append(KyTempDisplayObject* object, bool atFront);  // nothing when it is listed already
    using KyTempObjectList::Del;
    bool Del(const KyTempDisplayObject* object);  // also an equal one; the listed one is deleted when it is auto-free
    void DelAll(bool invalidate);
    void Draw(KyBmpDC* dc) const;
};

class KyTempDisplayObjectControlNoBuffer : public KyTempObjectList<KyTempDisplayObjectNoBuffer> {
public:
    explicit KyTempDisplayObjectControlNoBuffer(void* display) : KyTempObjectList(display) {}
    void Append(KyTempDisplayObjectNoBuffer* object, bool atFront);
    using KyTempObjectList::Del;
    bool Del(KyTempDisplayObjectNoBuffer* object, bool free);
    void Draw(CDC* dc) const;
};
