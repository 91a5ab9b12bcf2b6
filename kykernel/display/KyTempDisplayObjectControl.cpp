#include "inc/KyTempDisplayObjectControl.h"

#include <algorithm>
#include <utility>

#include "inc/KyDisplay.h"
#include "inc/KyDisplayDC.h"
#include "kykernel/display/Ending.h"

// Objects leave the list before they are deleted: their destructors may ask for it.

namespace {
bool belongsToList(const KyTempDisplayObject& object) { return object.IsAutoFreeMem(); }
bool belongsToList(const KyTempDisplayObjectNoBuffer&) { return true; }
}  // namespace

template <class Object>
bool KyTempObjectList<Object>::insert(Object* object, bool atFront) {
    KY_ASSERT(object);
    const auto same = [object](const Entry& e) { return e.object == object; };
    if (!object || std::any_of(entries_.begin(), entries_.end(), same)) return false;
    object->SetDisplayHandle(display_);
    entries_.insert(atFront ? entries_.begin() : entries_.end(), {object, belongsToList(*object), ++lastNumber_});
    return true;
}

template <class Object>
Object* KyTempObjectList<Object>::take(const Object& like) {
    const auto found = std::find_if(entries_.begin(), entries_.end(),
                                    [&like](const Entry& e) { return e.object == &like || like.IsEqual(*e.object); });
    if (found == entries_.end()) return nullptr;
    Object* const object = found->object;
    entries_.erase(found);
    ++removals_;
    return object;
}

template <class Object>
void KyTempObjectList<Object>::clear() {
    ++removals_;
    for (const Entry& e : std::exchange(entries_, {}))
        if (e.owned) delete e.object;
}

template <class Object>
KyTempObjectList<Object>::~KyTempObjectList() {
    clear();
}

template <class Object>
bool KyTempObjectList<Object>::Get(const KyDynCreate* type, std::vector<Object*>& out) const {
    if (isEnding(KyDisplay::TraitsDoc(display_))) return false;
    KY_ASSERT(type);
    out.clear();
    for (const Entry& e : entries_)
        if (e.object->IsKindOf(type)) out.push_back(e.object);
    return !out.empty();
}

template <class Object>
bool KyTempObjectList<Object>::Del(const KyDynCreate* type) {
    std::list<Entry> dropped;
    for (auto next = entries_.begin(); next != entries_.end();) {
        const auto entry = next++;
        if (entry->object->IsKindOf(type)) dropped.splice(dropped.end(), entries_, entry);
    }
    ++removals_;
    for (const Entry& e : dropped)
        if (belongsToList(*e.object)) delete e.object;
    if (!dropped.empty()) KyDisplay::InvalidateTempObjectBufer(display_);
    return !dropped.empty();
}

template <class Object>
template <class Dc>
void KyTempObjectList<Object>::drawAll(Dc* dc) const {
    const std::vector<Entry> listed(entries_.begin(), entries_.end());
    const unsigned before = removals_;
    for (const Entry& e : listed) {
        const auto same = [&e](const Entry& other) { return other.number == e.number; };
        if (removals_ == before || std::any_of(entries_.begin(), entries_.end(), same)) e.object->Draw(dc);
    }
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
void KyTempDisplayObjectControl::Draw(KyBmpDC* dc) const { drawAll(dc); }

void KyTempDisplayObjectControlNoBuffer::Append(KyTempDisplayObjectNoBuffer* object, bool atFront) {
    const bool isNew = insert(object, atFront);
    KY_ASSERT(isNew);
}
bool KyTempDisplayObjectControlNoBuffer::Del(KyTempDisplayObjectNoBuffer* object, bool free) {
    const KyTempDisplayObjectNoBuffer* const listed = object ? take(*object) : nullptr;
    if (listed && free) delete listed;
    return listed != nullptr;
}
void KyTempDisplayObjectControlNoBuffer::Draw(CDC* dc) const { drawAll(dc); }
