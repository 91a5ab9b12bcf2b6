// Units for what the host brings along: marks, pictures, documents, items that it draws itself and viewports.
#include "inc/KyDisplay.h"
#include "inc/PooledRecords.h"
#include "kykernel/builder/Emit.h"
#include "platform/embed.h"
#include "platform/vector.h"

using pooled::newRecord;

namespace {
// Frees what the host has handed over at the end of the scope, unless a unit has taken it.
template <class End>
class Given {
public:
    // Must be declared before the call of `emit`, so that it also cleans up when `emit` never
    // calls the function that makes the unit.
    explicit Given(End end) : end_(std::move(end)) {}
    // A copy would run `end_` a second time on the same data.
    Given(const Given&) = delete;
    Given& operator=(const Given&) = delete;
    ~Given() {
        if (!isTaken_) end_();
    }
    // A kind other than 0 shows that the unit has been built and now holds the data. So this must
    // come after the Bulid call, which sets the unit up.
    void goesTo(const SpaceData::stuGraphUnit& unit) { isTaken_ = unit.kind() != 0; }

private:
    End end_;
    bool isTaken_ = false;
};

// The polygon to which a picture or a viewport is cut. It has no points when memory is short.
struct Boundary {
    // There is no destructor: the arrays belong to the record into which the three fields are
    // copied.
    std::uint32_t count = 0;
    double* x = nullptr;
    double* y = nullptr;

    template <class Point>
    Boundary(std::size_t n, Point point) {
        // No points at all is a valid case, which leaves the count 0 and both pointers null.
        const bool isComplete = n == 0 || pooled::setPoints(*this, n, point);
        KY_ASSERT(isComplete);
    }
};
}  // namespace

void GraphUnitOpt::SelectLine(const KtGePoint3d& from, const KtGePoint3d& to) {
    // The heights are dropped, and the same two points serve for the place and for the record.
    const KtGePoint2d a = toLogic(*view_, from.convertXYPlanar2d()), b = toLogic(*view_, to.convertXYPlanar2d());
    emit({.from = a, .to = b, .isLine = true}, [&](Unit* unit, void* property) {
        using Record = SpaceData::stuSelectLinePropery;
        SpaceData::BulidSelectLine(unit, property, newRecord(Record{nullptr, a.x, a.y, b.x, b.y}));
    });
}

void GraphUnitOpt::PermanentGrid(KtGePoint3d centre, int halfSize, COLORREF colour) {
    const KtGePoint2d at = toLogic(*view_, centre.convertXYPlanar2d());
    // The place is the centre alone. `halfSize` goes into the record unchanged and has no part in
    // it.
    emit({.from = at, .to = at, .isLine = true, .orderShift = -1, .isNeverSmall = true},
         [&](Unit* unit, void* property) {
             using Record = SpaceData::stuPermanentGridPropery;
             SpaceData::BulidPermanentGrid(unit, property, newRecord(Record{nullptr, halfSize, colour}));
         });
}

void GraphUnitOpt::OwnerDraw(KtGePoint2d corner1, const KtGePoint2d& corner2, void* data,
                             SpaceData::stuOwnerDrawPropery::DrawCallback draw,
                             SpaceData::stuOwnerDrawPropery::FreeCallback release, bool drawOnDevices, bool drawFrame) {
    const UnitPlace box{
        .from = toLogic(*view_, corner1), .to = toLogic(*view_, corner2), .orderShift = -1, .isNeverSmall = true};
    // The data is released here if no unit takes it. After that the record carries `release` along
    // with the data. A null `release` means that nothing is to be freed.
    Given given([&] {
        if (release) release(data);
    });
    emit(box, [&](Unit* unit, void* property) {
        using Record = SpaceData::stuOwnerDrawPropery;
        // Halved in document coordinates and then converted: corners at (0, 0) and (10, 4) give
        // (5, 2).
        const KtGePoint2d middle = toLogic(*view_, corner1 + (corner2 - corner1) / 2);
        const Record record{nullptr, middle.x, middle.y, data, drawOnDevices, drawFrame, draw, release};
        SpaceData::BulidOwnerDrawPropery(unit, property, newRecord(record));
        given.goesTo(*unit);
    });
}

void GraphUnitOpt::Ole(const KtGePoint2d& corner1, const KtGePoint2d& corner2, const KtGePoint2d& corner3,
                       const KtGePoint2d& corner4, COleDocument* document, COleClientItem* item) {
    const Corners corners = toLogic(*view_, Corners{corner1, corner2, corner3, corner4});
    UnitPlace box = boxRound(corners);
    box.orderShift = -1;
    SpaceData::stuOlePropery record{};
    setCorners(record, corners);
    record.document = document;
    record.item = item;
    // FreeOleData takes a unit, so a temporary one is put round the local record. The record is
    // declared before `given` and therefore still exists when this runs.
    Given given([&] {
        Unit unmade{};
        unmade.flags = SpaceData::kOle;
        unmade.property = &record;
        SpaceData::FreeOleData(&unmade);
    });
    emit(box, [&](Unit* unit, void* property) {
        SpaceData::BulidOle(unit, property, newRecord(record));
        given.goesTo(*unit);
    });
}

void GraphUnitOpt::Image(const KtGePoint2d& corner1, const KtGePoint2d& corner2, const KtGePoint2d& corner3,
                         const KtGePoint2d& corner4, Gdiplus::Image*& image, const std::vector<KtGePoint2d>& clip) {
    KY_ASSERT(image);
    const Corners corners = toLogic(*view_, Corners{corner1, corner2, corner3, corner4});
    UnitPlace box = boxRound(corners);
    box.flags = fillOrder();
    // From here on the caller's pointer is null and the picture has one owner: `given` until the
    // unit takes it.
    Gdiplus::Image* const picture = std::exchange(image, nullptr);
    Given given([&] { delete picture; });
    const bool isMade = emit(box, [&](Unit* unit, void* property) {
        SpaceData::stuImagePropery record{};
        setCorners(record, corners);
        record.image = picture;
        auto* const made = newRecord(record);
        SpaceData::BulidImage(unit, property, made);
        given.goesTo(*unit);
        // Fewer than three points enclose no area, so the picture stays whole. It also stays whole
        // when memory is too short for the boundary.
        if (!made || clip.size() < 3) return;
        const Boundary boundary(clip.size(), [&](std::size_t i) { return toLogic(*view_, clip[i]); });
        // The unit already points at this record, so the boundary can be added after it has been
        // built.
        made->clipCount = boundary.count;
        made->clipX = boundary.x;
        made->clipY = boundary.y;
    });
    // The caller gets to see the picture again only if `emit` reports success. Otherwise the
    // pointer stays null, since `given` may delete the picture on return.
    if (isMade) image = picture;
}

void GraphUnitOpt::ViewPort(const KtGePoint3d& corner1, const KtGePoint3d& corner2,
                            const KtArray<KtGePoint3d>& boundary, void* display, double viewValue) {
    KY_ASSERT(display);
    KtGePoint2d min = toLogic(*view_, corner1.convertXYPlanar2d()), max = toLogic(*view_, corner2.convertXYPlanar2d());
    // The place and the record both use the corners as this call leaves them, so it has to come
    // before them.
    SpaceData::ProcRegionCoord(min.x, min.y, max.x, max.y);
    // The display passes to this method with the call: it is released at the end unless the unit
    // has taken it.
    Given given([&] { KyDisplay::Release(display); });
    const UnitPlace box{.from = min, .to = max, .flags = SpaceData::kUnderneath};
    emit(box, [&](Unit* unit, void* property) {
        using Record = SpaceData::stuViewPortPropery;
        // The boundary starts out empty, with a count of 0 and null pointers, and is filled in
        // below once the display has found its owner.
        auto* const made =
            newRecord(Record{nullptr, 0, nullptr, nullptr, min.x, min.y, max.x, max.y, viewValue, display});
        SpaceData::BulidViewPort(unit, property, made);
        given.goesTo(*unit);
        if (!made) return;
        // An empty boundary gives no points and no assertion, and the viewport keeps just its
        // rectangle.
        const Boundary cut(boundary.length(),
                           [&](int i) { return toLogic(*view_, boundary.at(i).convertXYPlanar2d()); });
        made->boundaryCount = cut.count;
        made->boundaryX = cut.x;
        made->boundaryY = cut.y;
    });
}
