// Frees what graph units own.
#include <cstdlib>

#include "inc/KyDisplay.h"
#include "inc/PooledRecords.h"
#include "platform/embed.h"
#include "platform/vector.h"

using namespace pooled;

namespace {
// The pointer becomes null, so this may run again when the whole record is freed; deleting null
// does nothing.
void freeImage(SpaceData::stuImagePropery& r) { delete std::exchange(r.image, nullptr); }

void freeUserData(SpaceData::stuOwnerDrawPropery& r) {
    // Cleared before the callback runs, so that a host that comes back here during it can't have
    // the same data freed twice.
    void* const data = std::exchange(r.userData, nullptr);
    if (data && r.freeCallback) r.freeCallback(data);
}

void freeDocument(SpaceData::stuOlePropery& r) {
    // Deletes the document at the end of the scope, after the item has been closed and taken out
    // of it. A document without an item is deleted as well.
    const std::unique_ptr<COleDocument> document(std::exchange(r.document, nullptr));
    COleClientItem* const item = std::exchange(r.item, nullptr);
    if (!document || !item) return;
    constexpr int kDontSave = 1;
    item->Close(kDontSave);
    document->RemoveItem(item);
    item->Release();
}

// These free what a record holds. This one is for records that hold nothing.
template <class Record>
void freeParts(Record&) {}
// An overload for the exact type wins over the empty template above. A new record type that owns
// something needs its own overload, or its parts are silently kept.
void freeParts(SpaceData::stuShxTextPropery& r) { freeChain(r.strokes); }
void freeParts(SpaceData::stuShxTextProperyEx& r) { freeChain(r.strokes); }
void freeParts(SpaceData::stuLinesPropery& r) { freeChain(r.runs); }
void freeParts(SpaceData::stuThickLinesPropery& r) { freeChain(r.runs); }
void freeParts(SpaceData::stuSolidFillPropery& r) { freeChain(r.loops); }
void freeParts(SpaceData::stuPatternFillPropery& r) { freeChain(r.lines); }
void freeParts(SpaceData::stuPlLineFillPropery& r) { freePoints(r); }
void freeParts(SpaceData::stuPlDashedArcFillPropery& r) { freeChain(r.pieces); }
void freeParts(SpaceData::stuImagePropery& r) {
    freeImage(r);
    // The pool has to be told the length of an array, so the count must still be the one it was
    // made with.
    freeArray(r.clipX, r.clipCount);
    freeArray(r.clipY, r.clipCount);
}
void freeParts(SpaceData::stuOwnerDrawPropery& r) { freeUserData(r); }
void freeParts(SpaceData::stuOlePropery& r) { freeDocument(r); }
void freeParts(SpaceData::stuQuarteredDisperseCirclePropery& r) {
    freeArray(r.dx, r.count);
    freeArray(r.dy, r.count);
}
void freeParts(SpaceData::stuDashedLinePropery& r) {
    freeChain(r.dashes);
    freeChain(r.strokes);
}
void freeParts(SpaceData::stuPlDashedLineFillPropery& r) {
    freeChain(r.pieces);
    freeChain(r.strokes);
}
void freeParts(SpaceData::stuPlArcFillPropery& r) {
    freePoints(r);
    // The centre line is optional. Its runs go first, since they can only be reached through it.
    if (!r.centreArc) return;
    freeChain(r.centreArc->runs);
    freeArray(r.centreArc, 1);
}
void freeParts(SpaceData::stuTrueTypePropery& r) {
    // The face name comes from the C heap, unlike the contours, which go back to the pool.
    std::free(r.faceName);
    freeChain(r.contours);
}
void freeParts(SpaceData::stuViewPortPropery& r) {
    freeArray(r.boundaryX, r.boundaryCount);
    freeArray(r.boundaryY, r.boundaryCount);
    // The display is released through its own function and not deleted here.
    if (r.display) KyDisplay::Release(r.display);
}

template <class Record>
Record& recordOf(const SpaceData::stuGraphUnit& unit) {
    // The cast is unchecked: the record type must be the one that belongs to the unit's kind.
    return *static_cast<Record*>(unit.property);
}
template <class Record>
void freeRecord(const SpaceData::stuGraphUnit& unit) {
    // The parts go before the record, which holds the only pointers used to find them.
    freeParts(recordOf<Record>(unit));
    freeArray(&recordOf<Record>(unit), 1);
}
}  // namespace

// Frees the ids and the record but not the unit, so it also works on a copy whose original place
// has been given back. It may run once per record, as the property pointer isn't cleared.
void SpaceData::FreePropData(stuGraphUnit* unit) {
    // Done ahead of the switch because units of every kind can have ids, even lines, which return
    // early.
    delete[] std::exchange(unit->ids, nullptr);
    unit->idCount = 0;
    // The kind alone decides how the record is read. A new kind needs a case here, or its record
    // stays allocated.
    switch (unit->kind()) {
        case kLine:
            return;  // it has no record
        case kShxText:
            return freeRecord<stuShxTextPropery>(*unit);
        case kShxTextEx:
            return freeRecord<stuShxTextProperyEx>(*unit);
        case kCircle:
            return freeRecord<stuCirclePropery>(*unit);
        case kArc:
            return freeRecord<stuArcPropery>(*unit);
        case kEllipse:
            return freeRecord<stuEllipsePropery>(*unit);
        // These four kinds share one record type, as do the two quartered ones below.
        case kLines:
        case kDisperseCircle:
        case kDisperseArc:
        case kDisperseEllipse:
            return freeRecord<stuLinesPropery>(*unit);
        case kQuarteredDisperseCircle:
        case kQuarteredDisperseEllipse:
            return freeRecord<stuQuarteredDisperseCirclePropery>(*unit);
        case kThickLine:
            return freeRecord<stuThickLinePropery>(*unit);
        case kThickLines:
            return freeRecord<stuThickLinesPropery>(*unit);
        case kThicksLine:
            return freeRecord<stuThicksLinePropery>(*unit);
        case kSolidFill:
            return freeRecord<stuSolidFillPropery>(*unit);
        case kDashedLine:
            return freeRecord<stuDashedLinePropery>(*unit);
        case kPatternFill:
            return freeRecord<stuPatternFillPropery>(*unit);
        case kPlLineFill:
            return freeRecord<stuPlLineFillPropery>(*unit);
        case kPlDashedLineFill:
            return freeRecord<stuPlDashedLineFillPropery>(*unit);
        case kPlArcFill:
            return freeRecord<stuPlArcFillPropery>(*unit);
        case kPlDashedArcFill:
            return freeRecord<stuPlDashedArcFillPropery>(*unit);
        case kTrueTypeFill:
            return freeRecord<stuTrueTypePropery>(*unit);
        case kImage:
            return freeRecord<stuImagePropery>(*unit);
        case kViewPort:
            return freeRecord<stuViewPortPropery>(*unit);
        case kPermanentGrid:
            return freeRecord<stuPermanentGridPropery>(*unit);
        case kOwnerDraw:
            return freeRecord<stuOwnerDrawPropery>(*unit);
        case kOle:
            return freeRecord<stuOlePropery>(*unit);
        case kSelectLine:
            return freeRecord<stuSelectLinePropery>(*unit);
    }
}

// Frees only the image or the host's data, while the record remains for the unit. Because the
// pointers are cleared, calling this twice or ending the unit later is harmless.
void SpaceData::FreeImageData(stuGraphUnit* unit) {
    if (unit->kind() == kImage) freeImage(recordOf<stuImagePropery>(*unit));
    if (unit->kind() == kOwnerDraw) freeUserData(recordOf<stuOwnerDrawPropery>(*unit));
}

// The record keeps its corners, so the unit can still be selected by its outline.
void SpaceData::FreeOleData(stuGraphUnit* unit) {
    if (unit->kind() == kOle) freeDocument(recordOf<stuOlePropery>(*unit));
}
