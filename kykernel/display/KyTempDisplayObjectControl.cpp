/*
 * Keeps the temporary objects of a display in drawing order, in one list for those that go into a
 * cached layer and one for those drawn over each finished frame. The shared template finds, adds
 * and removes objects and remembers which of them it has to free; the two controls add the
 * drawing. Changes to the first list mark its layer, so that the next paint shows them.
 */
#include "inc/KyTempDisplayObjectControl.h"

#include <algorithm>
#include <utility>

#include "inc/KyDisplay.h"
#include "inc/KyDisplayDC.h"
#include "inc/KyDisplayRecord.h"
#include "kykernel/display/Ending.h"

// Objects leave the list before they are deleted: their destructors may ask for it.

namespace {
// Decides who frees an object: a buffered one belongs to the list while its flag is set, an
// unbuffered one in every case.
bool belongsToList(const KyTempDisplayObject& object) { return object.IsAutoFreeMem(); }
bool belongsToList(const KyTempDisplayObjectNoBuffer&) { return true; }

// The host may have a list of its own, without a display.
bool hasEnded(void* display) { return display && !Ky::stuDisplayRecord::of(display); }
}  // namespace

// False for null and for an object already listed, which would otherwise be drawn and freed twice.
template <class Object>
bool KyTempObjectList<Object>::insert(Object* object, bool atFront) {
    KY_ASSERT(object);
    if (!object || objects_.Holds(object)) return false;
    // An object for which memory is refused stays the caller's, so it is listed once nothing else can fail.
    std::set<const Object*> owned;
    if (belongsToList(*object)) owned.insert(object);
    atFront ? objects_.AddFirst(object) : objects_.Add(object);
    // Moves the node made above into the set without asking for memory, so this step can't fail
    // after the object is listed.
    owned_.merge(owned);
    object->SetDisplayHandle(display_);
    return true;
}

// Finds the first object that is the given one or equal to it, so the result may be another object
// than the argument. Callers therefore free the result. Ownership passes to them.
template <class Object>
Object* KyTempObjectList<Object>::take(const Object& like) {
    const auto isLike = [&like](const Object* object) { return object == &like || like.IsEqual(*object); };
    const auto found = std::find_if(objects_.begin(), objects_.end(), isLike);
    if (found == objects_.end()) return nullptr;
    Object* const object = *found;
    objects_.Remove(object);
    owned_.erase(object);
    return object;
}

template <class Object>
void KyTempObjectList<Object>::clear() {
    const auto owned = std::exchange(owned_, {});
    // Goes by the addresses noted at insertion and doesn't read the objects, since one that the
    // list doesn't own may be gone already.
    for (const auto& [number, object] : objects_.Take([](const Object&) { return true; }))
        if (owned.contains(object)) delete object;
}

template <class Object>
KyTempObjectList<Object>::~KyTempObjectList() {
    clear();
}

template <class Object>
bool KyTempObjectList<Object>::Get(const KyDynCreate* type, std::vector<Object*>& out) const {
    // Leaves out as it was, while a search without a match empties it.
    if (isEnding(KyDisplay::TraitsDoc(display_))) return false;
    KY_ASSERT(type);
    out.clear();
    for (Object* const object : objects_)
        if (object->IsKindOf(type)) out.push_back(object);
    return !out.empty();
}

template <class Object>
bool KyTempObjectList<Object>::HoldsOthers(const Object* than) const {
    return std::any_of(objects_.begin(), objects_.end(), [than](const Object* object) { return object != than; });
}

template <class Object>
bool KyTempObjectList<Object>::Del(const KyDynCreate* type) {
    const auto dropped = objects_.Take([type](const Object& object) { return object.IsKindOf(type); });
    // All are struck from the set before the first is deleted, as a destructor may come back to
    // this list.
    for (const auto& [number, object] : dropped) owned_.erase(object);
    for (const auto& [number, object] : dropped)
        if (belongsToList(*object)) delete object;
    if (!dropped.empty()) KyDisplay::InvalidateTempObjectBufer(display_);
    return !dropped.empty();
}

template class KyTempObjectList<KyTempDisplayObject>;
template class KyTempObjectList<KyTempDisplayObjectNoBuffer>;

void KyTempDisplayObjectControl::Append(KyTempDisplayObject* object, bool atFront) {
    if (insert(object, atFront)) KyDisplay::InvalidateTempObjectBufer(display_);
}
bool KyTempDisplayObjectControl::Del(const KyTempDisplayObject* object) {
    const KyTempDisplayObject* const listed = object ? take(*object) : nullptr;
    if (!listed) return false;
    if (listed->IsAutoFreeMem()) delete listed;
    return KyDisplay::InvalidateTempObjectBufer(display_);
}
void KyTempDisplayObjectControl::DelAll(bool invalidate) {
    clear();
    if (invalidate) KyDisplay::InvalidateTempObjectBufer(display_);
}
void KyTempDisplayObjectControl::Draw(KyBmpDC* dc) const {
    objects_.ForEach([this, dc](const KyTempDisplayObject& object) {
        // Asked before each object, because the Draw of the one before may have released the
        // display.
        if (!hasEnded(display_)) object.Draw(dc);
    });
}

// Marks no layer: these objects are drawn anew on each frame. Unlike the buffered list, this one
// asserts when the object is null or already there.
void KyTempDisplayObjectControlNoBuffer::Append(KyTempDisplayObjectNoBuffer* object, bool atFront) {
    const bool isNew = insert(object, atFront);
    KY_ASSERT(isNew);
}
// Without free, the object taken out is left to the caller, who must still have a pointer to it.
bool KyTempDisplayObjectControlNoBuffer::Del(KyTempDisplayObjectNoBuffer* object, bool free) {
    const KyTempDisplayObjectNoBuffer* const listed = object ? take(*object) : nullptr;
    if (listed && free) delete listed;
    return listed != nullptr;
}
void KyTempDisplayObjectControlNoBuffer::Draw(CDC* dc) const {
    objects_.ForEach([this, dc](const KyTempDisplayObjectNoBuffer& object) {
        if (!hasEnded(display_)) object.Draw(dc);
    });
}
