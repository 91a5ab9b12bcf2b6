/*
 * Answers queries about a display, and changes it, through its opaque handle. Selections turn
 * document coordinates into the logic coordinates of the spatial index, while queries for painting
 * start from pixels and first widen their rectangles. Settings go to the view data and invalidate
 * the buffered layers, since those were drawn with the old values. Changes that free host data do
 * so before and after, as the host may paint in between.
 */
#include "inc/KyDisplay.h"

#include <algorithm>
#include <memory>

#include "inc/KernelData.h"
#include "inc/KyDisplayRecord.h"
#include "inc/KyDocBase.h"
#include "inc/KyViewBase.h"
#include "inc/KyViewData.h"
#include "inc/SpaceDataForGet.h"
#include "kykernel/display/KyDisplayBufferControl.h"

using Unit = SpaceData::stuGraphUnit;

namespace {
// A rectangle or point of the document in logic coordinates, whole numbers held as doubles.
struct LogicRect {
    // The corners aren't sorted: a rectangle given from right to left reaches the index in that
    // order.
    LogicRect(const KyViewData& view, double dx1, double dy1, double dx2, double dy2)
        : x1(view.DxToLx(dx1)), y1(view.DyToLy(dy1)), x2(view.DxToLx(dx2)), y2(view.DyToLy(dy2)) {}
    double x1, y1, x2, y2;
};

// What a query or a setting of a display works on; false while it lacks either.
struct Parts {
    // These are borrowed pointers. Nothing here keeps the display alive, as changeIndex does with
    // its record.
    explicit Parts(void* display)
        : index(KyDisplay::TraitsSearchSpace(display)), view(KyDisplay::TraitsViewData(display)) {}
    explicit operator bool() const { return index && view; }
    SpaceData* index;
    KyViewData* view;
};

// Stores a setting of the display's transform and returns the old one.
template <class T>
T change(void* display, T (KyViewData::*get)() const, void (KyViewData::*set)(T), T value) {
    KyViewData* const view = KyDisplay::TraitsViewData(display);
    // The result is then 0 or false, which looks the same as a real old value.
    if (!view) return T();
    const T before = (view->*get)();
    (view->*set)(value);
    // Happens even if the new value equals the old one, because the two aren't compared.
    KyDisplay::InvalidateAllBufer(display);
    return before;
}
template <class T>
T setting(void* display, T (KyViewData::*get)() const) {
    const KyViewData* const view = KyDisplay::TraitsViewData(display);
    return view ? (view->*get)() : T();
}

// Changes the index in a way that frees data of the host. The host may paint then, or end the display, which lasts
// until the change is done.
template <class Do>
bool changeIndex(void* display, Do change) {
    SpaceData* const index = KyDisplay::TraitsSearchSpace(display);
    if (!index) return false;
    const auto record = Ky::stuDisplayRecord::use(display);
    // A paint during the change must not reuse pictures made before it. The second call below
    // drops what such a paint drew from an index that was only partly changed.
    KyDisplay::InvalidateAllBufer(display);
    const bool isDone = change(*index);
    KyDisplay::InvalidateAllBufer(display);
    return isDone;
}

bool remove(SpaceDataForGetWithExdata* found) {
    // Takes over the cursor and deletes it on return, after Del() has used it. A null cursor means
    // nothing was found, and the result is false.
    const std::unique_ptr<SpaceDataForGetWithExdata> cursor(found);
    if (cursor) cursor->Del();
    return cursor != nullptr;
}

// How far from the mouse a unit is still picked, in pixels: a little beyond the sides of the pick box.
double pickRadius(void* display) { return 0.6 * KyDisplay::GetCursorRectWidth(KyDisplay::TraitsView(display)); }
}  // namespace

// ---- Layers --------------------------------------------------------------------------------------------------------
// Transforms call these, too, and some have no display: a null handle is no mistake here.

namespace {
KyDisplayBufferControl* layersOf(void* display) {
    // Either the record or its control may be absent. The callers then have no layer to drop and
    // still return true.
    const Ky::stuDisplayRecord* const record = Ky::stuDisplayRecord::of(display);
    return record ? record->m_pBufferControl : nullptr;
}
}  // namespace

// Meant for pans, where much of the picture can stay. With dx = 10, the object layer's own
// InvalidateMoveView shifts its picture 10 pixels to the left and leaves a strip of that width at
// the right to be drawn.
bool KyDisplay::InvalidateMoveView(int dx, int dy, void* display) {
    if (auto* const layers = layersOf(display)) layers->InvalidateMoveView(dx, dy);
    return true;
}
// The rectangle isn't used: whatever its size, the call is the same as InvalidateAllBufer.
bool KyDisplay::InvalidateRect(const CRect&, void* display) { return InvalidateAllBufer(display); }
bool KyDisplay::InvalidateAllBufer(void* display) {
    if (auto* const layers = layersOf(display)) layers->InvalidateAllBufer();
    return true;
}
// Leaves the lower layers alone, so that GetBuffer can reuse them if they are valid and draw just
// the top one again.
bool KyDisplay::InvalidateTempObjectBufer(void* display) {
    if (auto* const layers = layersOf(display)) layers->InvalidateBuffer(kTempObjectLayer);
    return true;
}

// ---- Units to draw -------------------------------------------------------------------------------------------------

namespace {
constexpr double kFrame = 3;  // that of highlighted pictures, of which half lies outside

// The area in which units lie that a rectangle of the view shows. Some lie outside the rectangle and paint inside, by
// their width or as a mark; `least` is the least number of pixels by which it is widened for them.
SpaceData::DisplayArea shownIn(const Parts& parts, double left, double top, double right, double bottom,
                               double least = 2) {
    const KyViewData& view = *parts.view;
    // If the heaviest line shows 10 pixels wide and no grid mark is larger, this is 5 + 1.5 = 6.5
    // pixels. A heaviest line of 1 pixel gives 0.5 + 1.5 = 2, the default of `least`.
    const double beside = std::max(least, PaintedBeside(view, *parts.index) + 1.5);
    // The margin is added in pixels, before the conversion, so it covers the same width on the
    // screen at every scale.
    const KtGePoint2d a = view.VpointToDpoint2d({left - beside, top - beside});
    const KtGePoint2d b = view.VpointToDpoint2d({right + beside, bottom + beside});
    // The angle goes along because in a turned view two opposite corners alone don't tell which
    // rectangle they span.
    return {view.DxToLxDouble(a.x), view.DyToLyDouble(a.y), view.DxToLxDouble(b.x), view.DyToLyDouble(b.y),
            view.GetViewAng()};
}
SpaceData::DisplayArea wholeView(const Parts& parts) {
    return shownIn(parts, 0, 0, parts.view->GetVxlong(), parts.view->GetVylong(), kFrame);
}
std::vector<SpaceData::DisplayArea> shownIn(const Parts& parts, std::span<const CRect> places, double least = 2) {
    // No places means the whole view, not an empty result. `least` has no effect then, since
    // wholeView uses kFrame.
    if (places.empty()) return {wholeView(parts)};
    std::vector<SpaceData::DisplayArea> areas;
    for (const CRect& p : places) areas.push_back(shownIn(parts, p.left, p.top, p.right, p.bottom, least));
    return areas;
}
}  // namespace

bool KyDisplay::GetDisplayDataAndVirtual(std::vector<Unit*>& chains, Unit*& highlighted, void* display) {
    // Set before the parts are checked, so the caller has a defined pointer even if the query
    // can't run.
    highlighted = nullptr;
    const Parts parts(display);
    return parts && parts.index->GetForDisplayAndVirtual(wholeView(parts), chains, highlighted);
}

bool KyDisplay::GetDisplayVirtualData(Unit*& highlighted, void* display, std::span<const CRect> places) {
    highlighted = nullptr;
    const Parts parts(display);
    return parts && parts.index->GetForDisplayOnlyVirtual(shownIn(parts, places, kFrame), highlighted);
}

bool KyDisplay::GetDisplayDataNoVirtual(double x1, double y1, double x2, double y2, std::vector<Unit*>& chains,
                                        void* display) {
    const Parts parts(display);
    // The corners must be sorted, since shownIn moves the first one up and left and the second
    // down and right. With x from 50 to 10 and a margin of 2, unsorted corners would give 48 to
    // 12, which is narrower instead of wider.
    return parts && parts.index->GetForDisplayNoVirtual(
                        shownIn(parts, std::min(x1, x2), std::min(y1, y2), std::max(x1, x2), std::max(y1, y2)), chains);
}

bool KyDisplay::GetDisplayDataNoVirtual(std::span<const CRect> places, std::vector<Unit*>& chains, void* display,
                                        bool withHighlighted) {
    const Parts parts(display);
    return parts && parts.index->GetForDisplayNoVirtual(shownIn(parts, places), chains, withHighlighted);
}

// ---- Selection -----------------------------------------------------------------------------------------------------

namespace {
using RectangleQuery = SpaceDataForGet* (SpaceData::*)(double, double, double, double, SpaceData::GetFlag, double);

// The query is a member pointer, so the three kinds of rectangle search share one conversion and
// one check for missing parts. Without useViewAngle the index gets the angle 0.
SpaceDataForGet* select(RectangleQuery query, double x1, double y1, double x2, double y2, void* display,
                        SpaceData::GetFlag test, bool useViewAngle) {
    const Parts parts(display);
    if (!parts) return nullptr;
    const LogicRect r(*parts.view, x1, y1, x2, y2);
    return (parts.index->*query)(r.x1, r.y1, r.x2, r.y2, test, useViewAngle ? parts.view->GetViewAng() : 0);
}
SpaceDataForGet* selectByPolygon(std::vector<KtGePoint2d>& polygon, void* display, SpaceData::GetFlag test) {
    const Parts parts(display);
    if (!parts) return nullptr;
    // Overwrites the points in place. Both callers took their polygon by value, so the points of
    // the code that called them stay in document coordinates.
    for (KtGePoint2d& p : polygon) p = KtGePoint2d(parts.view->DxToLx(p.x), parts.view->DyToLy(p.y));
    return parts.index->Get(polygon, test);
}
}  // namespace

SpaceDataForGet* KyDisplay::GetFastSelectData(double x1, double y1, double x2, double y2, void* display,
                                              SpaceData::GetFlag test, bool useViewAngle) {
    return select(&SpaceData::Get, x1, y1, x2, y2, display, test, useViewAngle);
}
SpaceDataForGet* KyDisplay::GetFastSelectDataSubEntity(double x1, double y1, double x2, double y2, void* display,
                                                       SpaceData::GetFlag test, bool useViewAngle) {
    return select(&SpaceData::GetSubEntity, x1, y1, x2, y2, display, test, useViewAngle);
}
SpaceDataForGet* KyDisplay::GetFastSelectDataForFastExitWhenMessage(double x1, double y1, double x2, double y2,
                                                                    void* display, SpaceData::GetFlag test) {
    return select(&SpaceData::GetForFastExitWhenMessage, x1, y1, x2, y2, display, test, true);
}
SpaceDataForGet* KyDisplay::GetFastSelectDataForCrossPolyline(std::vector<KtGePoint2d> polygon, void* display) {
    return selectByPolygon(polygon, display, SpaceData::kCrossPolyline);
}
SpaceDataForGet* KyDisplay::GetFastSelectDataForWindowPolyline(std::vector<KtGePoint2d> polygon, void* display) {
    return selectByPolygon(polygon, display, SpaceData::kWindowPolyline);
}

SpaceDataForGet* KyDisplay::GetDataFromPointForFastExitWhenMessage(double x, double y, void* display,
                                                                   double tolerance) {
    const KyViewData* const view = TraitsViewData(display);
    if (!view) return nullptr;
    // A cursor box 10 pixels wide gives a radius of 6: 5 to its side and 1 beyond. The negated
    // test sends NaN here too, along with zero and negative values. The tolerance is in document
    // units, because select() converts the corners later.
    if (!(tolerance > 0)) tolerance = view->VlongToDlong(pickRadius(display));
    // Half the diagonal of a square around the point, turned with the view. For a tolerance of 6
    // it is (6, 6) at angle 0, so the corners are (x - 6, y - 6) and (x + 6, y + 6). After half a
    // turn it is (-6, -6), and the two corners change places.
    const KtGePoint2d corner =
        KtGePoint2d(tolerance, tolerance).transformBy(KtGeMatrix2d::rotation(view->GetViewAng()));
    return GetFastSelectDataForFastExitWhenMessage(x - corner.x, y - corner.y, x + corner.x, y + corner.y, display,
                                                   SpaceData::kCross);
}
SpaceDataForGetPoint* KyDisplay::GetDataFromPoint(double x, double y, void* display, double tolerance) {
    const Parts parts(display);
    if (!parts) return nullptr;
    // Here the tolerance is in logic units, unlike in the function above. One given by the caller
    // is passed on without conversion.
    if (!(tolerance > 0)) tolerance = parts.view->VlongToLlong(pickRadius(display));
    auto found = std::make_unique<SpaceDataForGetPoint>(parts.index, parts.view->DxToLx(x), parts.view->DyToLy(y),
                                                        tolerance, *parts.view);
    // A result that isn't null has data and belongs to the caller. An empty cursor is deleted
    // here.
    return found->Data() ? found.release() : nullptr;
}

bool KyDisplay::RectIsCrossOrWithinSpace(double x1, double y1, double x2, double y2, void* display) {
    // Needs the view data only for the conversion. The test itself is static, so a display without
    // an index can still get an answer.
    const KyViewData* const view = TraitsViewData(display);
    if (!view) return false;
    const LogicRect r(*view, x1, y1, x2, y2);
    return SpaceData::RectIsCrossOrWithinSpaceEx(r.x1, r.y1, r.x2, r.y2);
}

// ---- Units in the index --------------------------------------------------------------------------------------------

bool KyDisplay::SetEntityDisplayDataVirtualFalg(const Unit* unit, bool highlighted) {
    // No display is passed in, so this call invalidates no layer.
    SpaceData::SetEntityDisplayDataVirtualFalg(unit, highlighted);
    return true;
}
bool KyDisplay::RemoveSpaceData(Unit* unit, void* display) {
    KY_ASSERT(unit);
    SpaceData* const index = TraitsSearchSpace(display);
    // Nothing happens if the unit or the index is missing, yet the result is still true. The
    // overloads that take exdata return false when they find nothing.
    if (unit && index) index->DelGrapUnitAndPriPubConnection(unit);
    return true;
}
bool KyDisplay::RemoveSpaceData(std::int64_t exdata, void* display) {
    SpaceData* const index = TraitsSearchSpace(display);
    return index && remove(index->GetWithExdata(exdata));
}
bool KyDisplay::RemoveSpaceData(double x1, double y1, double x2, double y2, std::int64_t exdata, void* display) {
    const Parts parts(display);
    if (!parts) return false;
    const LogicRect r(*parts.view, x1, y1, x2, y2);
    // Same as the overload above, but the search is limited to the rectangle, given in document
    // coordinates.
    return remove(parts.index->GetWithExdata(r.x1, r.y1, r.x2, r.y2, exdata));
}

bool KyDisplay::ReSetSpaceData(void* display) {
    return changeIndex(display, [](SpaceData& index) { return index.ReSet(); });
}
bool KyDisplay::FreeAllOleData(void* display) {
    // The comma makes the lambda return true after the call, so false is left to mean that the
    // display has no index.
    return changeIndex(display, [](SpaceData& index) { return index.FreeAllOleData(), true; });
}
bool KyDisplay::FreeAllImageData(void* display) {
    return changeIndex(display, [](SpaceData& index) { return index.FreeAllImageData(), true; });
}

// ---- Settings ------------------------------------------------------------------------------------------------------

COLORREF KyDisplay::GetBkColor(void* display) { return setting(display, &KyViewData::GetBkColor); }
COLORREF KyDisplay::SetBkColor(void* display, COLORREF colour) {
    return change(display, &KyViewData::GetBkColor, &KyViewData::SetBkColor, colour);
}
COLORREF KyDisplay::GetBkGradientColor(void* display, int& mode) {
    const KyViewData* const view = TraitsViewData(display);
    // Without view data the colour is 0 and mode keeps the value the caller gave it.
    return view ? view->GetBkGradientColor(mode) : 0;
}
void KyDisplay::SetBkGradientColor(void* display, COLORREF colour, int mode) {
    // Colour and mode are set together, which change() can't do with its single value. No old
    // setting is returned.
    if (KyViewData* const view = TraitsViewData(display)) view->SetBkGradientColor(colour, mode);
    InvalidateAllBufer(display);
}
bool KyDisplay::GetIsShowWidth(void* display) { return setting(display, &KyViewData::IsShowWidth); }
bool KyDisplay::SetIsShowWidth(void* display, bool on) {
    return change(display, &KyViewData::IsShowWidth, &KyViewData::SetIsShowWidth, on);
}
double KyDisplay::GetShowWidthScale(void* display) { return setting(display, &KyViewData::ShowWidthScale); }
double KyDisplay::SetShowWidthScale(void* display, double scale) {
    return change(display, &KyViewData::ShowWidthScale, &KyViewData::SetShowWidthScale, scale);
}

int KyDisplay::GetCursorRectWidth(KyViewBase* view) {
    const KyDocBase* const document = view ? view->GetDoc() : nullptr;
    // The document's own setting comes first. A null view, or one without a document, falls back
    // to the kernel's, so pickRadius can pass on what TraitsView gives without a check.
    return document ? document->CursorRectWidth() : KernelData::Instance()->CursorRectWidth();
}
// The cast cuts the fraction: a width of 5 gives 8, not 8.5, and 7 gives 11.
int KyDisplay::GripRectWdith(KyViewBase* view) { return static_cast<int>(GetCursorRectWidth(view) * 1.7); }
int KyDisplay::GetCursorCrossLong(KyViewBase* view) {
    const KyDocBase* const document = view ? view->GetDoc() : nullptr;
    // Same order as for the rectangle width: document first, then kernel.
    return document ? document->CursorCrossLong() : KernelData::Instance()->CursorCrossLong();
}
