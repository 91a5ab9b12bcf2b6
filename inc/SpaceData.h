// The spatial index of one view's graph units. The builder makes units and files them here by their boxes; the display
// asks what a rectangle shows, and the host what lies in a region or under a point.
//
// Coordinates are L, the view's logic ones. Virtual in a name means highlighted. Boxes that only touch do not overlap.
// An entity is the chain of units linked by prev and next; a result is a chain linked by nextResult, the unit found
// last first, and holds until a later query finds one of them. An index serves the thread of its view: one query or
// change at a time.
//
// Hosts mostly ask through KyDisplay, in document coordinates.
#pragma once
#include <algorithm>
#include <atomic>
#include <deque>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "inc/GraphUnit.h"
#include "kyge/KtGeMatrix2d.h"
#include "platform/error.h"

class KyDisplayObjectBufferManager;
class SpaceDataForGet;
class SpaceDataForGetWithExdata;

class SpaceData : public GraphUnitRecords {
public:
    // What makes a query take a unit. kCross: its strokes or outlines meet the region. kWindow: all points of its
    // entity lie in the region. Of points outside the square the index only knows on which sides they lie, so the
    // region has to reach beyond the same sides. kBox: its box overlaps the region's box.
    enum GetFlag { kCross = 1, kWindow = 2, kBox = 3, kCrossPolyline = 4, kWindowPolyline = 5 };

    SpaceData();
    SpaceData(const SpaceData&) = delete;
    SpaceData& operator=(const SpaceData&) = delete;
    virtual ~SpaceData();
    bool ReSet();  // frees every unit; the memory stays
    // How often the index was emptied. Units that were found before the last time no longer exist.
    std::size_t TimesEmptied() const { return timesEmptied_; }

    // ---- Making units: BulidGraphUnit, the operation of its kind, AddGraphUnit -------------------------------------

    // False, and no unit, for what has no finite place or lies outside the square. The previous unit then notes on
    // which sides. A line is clipped to the square, a box clamped. The ids are kept when none of them is 0. A unit that
    // isn't pooled belongs to the caller, who may free it at any time: AddGraphUnit refuses it.
    bool BulidGraphUnit(bool noDisplay, const std::deque<std::int64_t>* containerIds, std::int64_t subEntityId,
                        std::int64_t drawOrder, stuGraphUnit*& unit, double x1, double y1, double x2, double y2,
                        std::int64_t exdata, bool pooled, stuGraphUnit* previous, bool isLine, unsigned extraFlags);
    void AddGraphUnit(stuGraphUnit* unit);
    // Takes back a unit. In the index its neighbours are linked to each other; of a loose entity only the previous unit
    // is touched, when it is given.
    void Free(stuGraphUnit* unit, bool pooled, stuGraphUnit* previous);

    // Each gives the unit its kind, its record, which the unit then owns, and its graphic property.
    static void BulidLine(stuGraphUnit* u, void* g) {
        KY_ASSERT(u && g);
        if (!u) return;
        u->flags |= kLine;
        u->property = g;
    }
    static void BulidShxText(stuGraphUnit* u, void* g, stuShxTextPropery* r) { attach(u, kShxText, g, r); }
    static void BulidShxTextEx(stuGraphUnit* u, void* g, stuShxTextProperyEx* r) { attach(u, kShxTextEx, g, r); }
    static void BulidCircle(stuGraphUnit* u, void* g, stuCirclePropery* r) { attach(u, kCircle, g, r); }
    static void BulidDisperseCircle(stuGraphUnit* u, void* g, stuDisperseCirclePropery* r) {
        attach(u, kDisperseCircle, g, r);
    }
    static void BulidQuarteredDisperseCircle(stuGraphUnit* u, void* g, stuQuarteredDisperseCirclePropery* r) {
        attach(u, kQuarteredDisperseCircle, g, r);
    }
    static void BulidArc(stuGraphUnit* u, void* g, stuArcPropery* r) { attach(u, kArc, g, r); }
    static void BulidDisperseArc(stuGraphUnit* u, void* g, stuDisperseArcPropery* r) { attach(u, kDisperseArc, g, r); }
    static void BulidEllipse(stuGraphUnit* u, void* g, stuEllipsePropery* r) { attach(u, kEllipse, g, r); }
    static void BulidDisperseEllipse(stuGraphUnit* u, void* g, stuDisperseEllipsePropery* r) {
        attach(u, kDisperseEllipse, g, r);
    }
    static void BulidQuarteredDisperseEllipse(stuGraphUnit* u, void* g, stuQuarteredDisperseEllipsePropery* r) {
        attach(u, kQuarteredDisperseEllipse, g, r);
    }
    static void BulidThickLine(stuGraphUnit* u, void* g, stuThickLinePropery* r) { attach(u, kThickLine, g, r); }
    static void BulidThickLines(stuGraphUnit* u, void* g, stuThickLinesPropery* r) { attach(u, kThickLines, g, r); }
    static void BulidLines(stuGraphUnit* u, void* g, stuLinesPropery* r) { attach(u, kLines, g, r); }
    static void BulidThicksLine(stuGraphUnit* u, void* g, stuThicksLinePropery* r) { attach(u, kThicksLine, g, r); }
    static void BulidSolidFill(stuGraphUnit* u, void* g, stuSolidFillPropery* r) { attach(u, kSolidFill, g, r); }
    static void BulidDashedLine(stuGraphUnit* u, void* g, stuDashedLinePropery* r) { attach(u, kDashedLine, g, r); }
    static void BulidPatternFill(stuGraphUnit* u, void* g, stuPatternFillPropery* r) { attach(u, kPatternFill, g, r); }
    static void BulidPlLineFill(stuGraphUnit* u, void* g, stuPlLineFillPropery* r) { attach(u, kPlLineFill, g, r); }
    static void BulidPlDashedLineFill(stuGraphUnit* u, void* g, stuPlDashedLineFillPropery* r) {
        attach(u, kPlDashedLineFill, g, r);
    }
    static void BulidPlArcFill(stuGraphUnit* u, void* g, stuPlArcFillPropery* r) { attach(u, kPlArcFill, g, r); }
    static void BulidPlDashedArcFill(stuGraphUnit* u, void* g, stuPlDashedArcFillPropery* r) {
        attach(u, kPlDashedArcFill, g, r);
    }
    static void BulidTrueTypeFill(stuGraphUnit* u, void* g, stuTrueTypePropery* r) { attach(u, kTrueTypeFill, g, r); }
    static void BulidImage(stuGraphUnit* u, void* g, stuImagePropery* r) { attach(u, kImage, g, r); }
    static void BulidViewPort(stuGraphUnit* u, void* g, stuViewPortPropery* r) { attach(u, kViewPort, g, r); }
    static void BulidPermanentGrid(stuGraphUnit* u, void* g, stuPermanentGridPropery* r) {
        attach(u, kPermanentGrid, g, r);
    }
    static void BulidOwnerDrawPropery(stuGraphUnit* u, void* g, stuOwnerDrawPropery* r) { attach(u, kOwnerDraw, g, r); }
    static void BulidOle(stuGraphUnit* u, void* g, stuOlePropery* r) { attach(u, kOle, g, r); }
    static void BulidSelectLine(stuGraphUnit* u, void* g, stuSelectLinePropery* r) { attach(u, kSelectLine, g, r); }

    // ---- What a unit owns ------------------------------------------------------------------------------------------

    static void FreePropData(stuGraphUnit* unit);   // everything; the unit is of no use afterwards
    static void FreeImageData(stuGraphUnit* unit);  // only the image, or the data of an owner-drawn unit
    static void FreeOleData(stuGraphUnit* unit);    // only the embedded document and its item
    // How often units have left any index. Whoever holds copies of units has to look at the units again when this has
    // changed.
    static std::size_t TimesRemoved() { return removed_.load(std::memory_order_relaxed); }
    // Changes with every query as well: the units of an earlier result may then be linked in another way, or be gone.
    static std::size_t TimesRelinked() { return asked_ + TimesRemoved(); }
    void FreeAllImageData();
    void FreeAllOleData();

    // ---- Whole entities: any unit stands for its entity ------------------------------------------------------------

    static void ModifyDisplayOrder(stuGraphUnit* unit, unsigned order);              // a DisplayOrderClass
    static void SetEntityDisplayDataVirtualFalg(const stuGraphUnit* unit, bool on);  // highlighted
    // Removes and frees it; the pointer ends null. A unit of another index stays there.
    void DelGrapUnitAndPriPubConnection(stuGraphUnit*& unit);

    // ---- Where units were filed, removed, moved, highlighted or given another class since the display last asked ----
    // It draws these places anew. They take in what the entities paint, but for the width of their lines: one place for
    // an entity, or for several, or many along a large outline. What lies far outside its view has none.

    struct ChangedPlace {
        bool operator==(const ChangedPlace&) const = default;
        double x1, y1, x2, y2;
        int slant = 0;      // not 0: it is painted only along the diagonal that rises (1) or falls (-1)
        double beside = 0;  // how far from that diagonal at most
    };
    bool HasChanged() const;
    // Nothing when everything has changed: at first, and after the index was emptied.
    const std::optional<std::vector<ChangedPlace>>& ChangedPlaces() const;

    // ---- Selection: any two opposite corners; an angle turns the rectangle's sides ---------------------------------
    // The caller deletes the cursor; null when nothing was found. Units of display-order class 0 are never selected.

    SpaceDataForGet* Get(double x1, double y1, double x2, double y2, GetFlag flag, double angle);
    SpaceDataForGet* Get(const std::vector<KtGePoint2d>& polygon, GetFlag flag);
    // Every unit for itself instead of one for its entity.
    SpaceDataForGet* GetSubEntity(double x1, double y1, double x2, double y2, GetFlag flag, double angle);
    // Null also as soon as a mouse message waits.
    SpaceDataForGet* GetForFastExitWhenMessage(double x1, double y1, double x2, double y2, GetFlag flag, double angle);

    // These put what they find in front of the result, which they do not clear; true when it then holds anything.
    bool GetSubEntity(double x1, double y1, double x2, double y2, stuGraphUnit*& result, GetFlag flag);
    bool GetForRotationSubEntity(double x1, double y1, double x2, double y2, double angle, stuGraphUnit*& result,
                                 GetFlag flag);

    // The first unit with the value; with a rectangle, one that touches it. Without one every unit is looked at: for
    // many values, walk through a selection instead.
    SpaceDataForGetWithExdata* GetWithExdata(std::int64_t exdata);
    SpaceDataForGetWithExdata* GetWithExdata(double x1, double y1, double x2, double y2, std::int64_t exdata);

    // ---- Display: the units whose boxes or letters overlap the area ------------------------------------------------
    // `chains` gets one result for each display-order class, the lowest first, and `highlight` the highlighted units,
    // which are in none of them. A result has the order of the units' places in memory, which doesn't tell what lies on
    // top: GraphUnitDraw sees to that. False when the area lies outside the square; GetForDisplayOnlyVirtual also
    // answers false when nothing is highlighted.

    struct DisplayArea {
        double x1, y1, x2, y2;  // two opposite corners
        double angle = 0;       // turns its sides
    };
    bool GetForDisplayAndVirtual(const DisplayArea& area, std::vector<stuGraphUnit*>& chains, stuGraphUnit*& highlight);
    bool GetForDisplayNoVirtual(const DisplayArea& area, std::vector<stuGraphUnit*>& chains);
    // All that several areas show, with the highlighted units among the others or without them.
    bool GetForDisplayNoVirtual(std::span<const DisplayArea> areas, std::vector<stuGraphUnit*>& chains,
                                bool withHighlighted = false);
    bool GetForDisplayOnlyVirtual(std::span<const DisplayArea> areas, stuGraphUnit*& highlight);
    bool GetForDisplayAndVirtual(double x1, double y1, double x2, double y2, std::vector<stuGraphUnit*>& chains,
                                 stuGraphUnit*& highlight) {
        return GetForDisplayAndVirtual({x1, y1, x2, y2}, chains, highlight);
    }
    bool GetForDisplayNoVirtual(double x1, double y1, double x2, double y2, std::vector<stuGraphUnit*>& chains) {
        return GetForDisplayNoVirtual({x1, y1, x2, y2}, chains);
    }
    bool GetForDisplayOnlyVirtual(double x1, double y1, double x2, double y2, stuGraphUnit*& highlight) {
        const DisplayArea area{x1, y1, x2, y2};
        return GetForDisplayOnlyVirtual({&area, 1}, highlight);
    }
    const std::vector<stuGraphUnit*>& ViewPorts() const;  // wherever they lie
    // How many pixels the marks of the permanent grid reach to each side; the index files them as points. Whoever asks
    // for all that a rectangle shows has to widen it by this.
    int LargestGridMark() const { return largestGridMark_; }
    // The heaviest line weight with which a unit was built: its line reaches beyond its box, too.
    std::uint32_t HeaviestLine() const { return heaviestLine_; }

    // ---- What a selection asks of one unit -------------------------------------------------------------------------
    // fx1 to fy2 is a rectangle in a turned frame, and toFrame turns L into it (its translation is not used).

    bool IsNeedGet(double x1, double y1, double x2, double y2, stuGraphUnit* unit, GetFlag flag);
    bool IsNeedGet(double x1, double y1, double x2, double y2, const std::vector<KtGePoint2d>& polygon,
                   stuGraphUnit* unit, GetFlag flag);
    bool IsNeedGetSubEntity(double x1, double y1, double x2, double y2, stuGraphUnit* unit, GetFlag flag);
    bool IsNeedGetForRotation(double x1, double y1, double x2, double y2, double fx1, double fy1, double fx2,
                              double fy2, const KtGeMatrix2d& toFrame, stuGraphUnit* unit, GetFlag flag);
    bool IsNeedGetForRotationSubEntity(double x1, double y1, double x2, double y2, double fx1, double fy1, double fx2,
                                       double fy2, const KtGeMatrix2d& toFrame, stuGraphUnit* unit, GetFlag flag);

    // Does a stroke or an outline of the unit meet the region, border included? A fill's inside does not count.
    bool isNeedGetForCross(double x1, double y1, double x2, double y2, stuGraphUnit* unit);
    bool isNeedGetForCrossForRotation(double fx1, double fy1, double fx2, double fy2, const KtGeMatrix2d& toFrame,
                                      stuGraphUnit* unit);
    bool isNeedGetForCrossPolyline(const std::vector<KtGePoint2d>& polygon, stuGraphUnit* unit);
    // Do all points that the unit stores lie in the region, border included? Not when the unit reaches beyond a side of
    // the square and the region doesn't.
    bool isNeedGetForWindow(double x1, double y1, double x2, double y2, stuGraphUnit* unit);
    bool isNeedGetForWindowForRotation(double fx1, double fy1, double fx2, double fy2, const KtGeMatrix2d& toFrame,
                                       stuGraphUnit* unit);
    bool isNeedGetForWindowPolyline(const std::vector<KtGePoint2d>& polygon, stuGraphUnit* unit);

    // ---- Clips to the square ---------------------------------------------------------------------------------------
    // The ends move onto the border; the outputs hold them truncated, or as doubles. The codes tell where the ends lay
    // at first (1 left, 2 right, 4 below, 8 above). False, and c_uiInvalid in every output, when nothing is left.

    using Code = unsigned char;
    static void ClipCode(double x, double y, unsigned xMax, unsigned yMax, Code& code) {
        code = static_cast<Code>((x < 0 ? 1 : x > xMax ? 2 : 0) | (y < 0 ? 4 : y > yMax ? 8 : 0));
    }
    // Beyond which sides of the square does one of two points lie? Less than a unit may be rounding and doesn't count.
    static Code ClipCode(double x1, double y1, double x2, double y2) {
        const auto beyond = [](double a, double b) {
            return (std::min(a, b) <= -1 ? 1 : 0) | (std::max(a, b) >= c_uiX2 + 1.0 ? 2 : 0);
        };
        return static_cast<Code>(beyond(x1, x2) | beyond(y1, y2) * 4);
    }
    template <class T>
    static bool LineClip(double& x1, double& y1, double& x2, double& y2, unsigned xMax, unsigned yMax, T& ox1, T& oy1,
                         T& ox2, T& oy2, Code& code1, Code& code2) {
        const bool left = clip(x1, y1, x2, y2, xMax, yMax, code1, code2);
        ox1 = static_cast<T>(left ? x1 : c_uiInvalid);
        oy1 = static_cast<T>(left ? y1 : c_uiInvalid);
        ox2 = static_cast<T>(left ? x2 : c_uiInvalid);
        oy2 = static_cast<T>(left ? y2 : c_uiInvalid);
        return left;
    }
    static bool LineClipDouble(double& x1, double& y1, double& x2, double& y2, unsigned xMax, unsigned yMax,
                               double& ox1, double& oy1, double& ox2, double& oy2, Code& code1, Code& code2) {
        return LineClip(x1, y1, x2, y2, xMax, yMax, ox1, oy1, ox2, oy2, code1, code2);
    }
    static bool LineClip(double& x1, double& y1, double& x2, double& y2, unsigned& ox1, unsigned& oy1, unsigned& ox2,
                         unsigned& oy2, Code& code1, Code& code2) {
        return LineClip(x1, y1, x2, y2, c_uiX2, c_uiY2, ox1, oy1, ox2, oy2, code1, code2);
    }
    static bool LineClipNoModifyParam(double x1, double y1, double x2, double y2, unsigned& ox1, unsigned& oy1,
                                      unsigned& ox2, unsigned& oy2, Code& code1, Code& code2) {
        return LineClip(x1, y1, x2, y2, ox1, oy1, ox2, oy2, code1, code2);
    }
    static bool LineClipDouble(double& x1, double& y1, double& x2, double& y2, double& ox1, double& oy1, double& ox2,
                               double& oy2, Code& code1, Code& code2) {
        return LineClip(x1, y1, x2, y2, c_uiX2, c_uiY2, ox1, oy1, ox2, oy2, code1, code2);
    }
    static bool LineClipDoubleNoModifyParam(double x1, double y1, double x2, double y2, double& ox1, double& oy1,
                                            double& ox2, double& oy2, Code& code1, Code& code2) {
        return LineClipDouble(x1, y1, x2, y2, ox1, oy1, ox2, oy2, code1, code2);
    }
    // Cuts a closed polygon; false, the points untouched, when fewer than 3 would be left.
    static bool RegionClip(std::vector<KtGePoint2d>& points);

    // ---- Boxes -----------------------------------------------------------------------------------------------------

    // Orders the corners of a segment's box; reversed: the segment then runs from (x1, y2) to (x2, y1).
    template <class T>
    static void ProcRegionCoord(T& x1, T& y1, T& x2, T& y2, bool& reversed) {
        if (x1 > x2) std::swap(x1, x2), std::swap(y1, y2);
        reversed = y1 > y2;
        if (reversed) std::swap(y1, y2);
    }
    template <class T>
    static void ProcRegionCoord(T& x1, T& y1, T& x2, T& y2) {
        bool reversed;
        ProcRegionCoord(x1, y1, x2, y2, reversed);
    }

    // Of box a and box b. Not-a-number overlaps nothing.
    static bool RegionIsCross(double ax1, double ay1, double ax2, double ay2, double bx1, double by1, double bx2,
                              double by2) {
        return ax1 < bx2 && bx1 < ax2 && ay1 < by2 && by1 < ay2;
    }
    static bool RegionIsNoCross(double ax1, double ay1, double ax2, double ay2, double bx1, double by1, double bx2,
                                double by2) {
        return !RegionIsCross(ax1, ay1, ax2, ay2, bx1, by1, bx2, by2);
    }
    // Is a in b, or on its border?
    static bool RegionIswithin(double ax1, double ay1, double ax2, double ay2, double bx1, double by1, double bx2,
                               double by2) {
        return ax1 >= bx1 && ax2 <= bx2 && ay1 >= by1 && ay2 <= by2;
    }
    static bool PointIswithin(double x, double y, double bx1, double by1, double bx2, double by2) {
        return RegionIswithin(x, y, x, y, bx1, by1, bx2, by2);
    }
    // The same after the box's two corners, or the point, have been turned.
    static bool RegionIswithinForRotation(double ax1, double ay1, double ax2, double ay2, double bx1, double by1,
                                          double bx2, double by2, const KtGeMatrix2d& m) {
        return PointIswithinForRotation(ax1, ay1, bx1, by1, bx2, by2, m) &&
               PointIswithinForRotation(ax2, ay2, bx1, by1, bx2, by2, m);
    }
    static bool PointIswithinForRotation(double x, double y, double bx1, double by1, double bx2, double by2,
                                         const KtGeMatrix2d& m) {
        return PointIswithin(m(0, 0) * x + m(0, 1) * y, m(1, 0) * x + m(1, 1) * y, bx1, by1, bx2, by2);
    }

    // A box and the index square; only the Ex form and RectIntersectSpace take the corners in any order.
    static bool RectIsCrossOrWithinSpace(double x1, double y1, double x2, double y2) {
        return RegionIsCross(x1, y1, x2, y2, c_uiX1, c_uiY1, c_uiX2, c_uiY2);
    }
    static bool RectIsCrossOrWithinSpaceEx(double x1, double y1, double x2, double y2) {
        ProcRegionCoord(x1, y1, x2, y2);
        return RectIsCrossOrWithinSpace(x1, y1, x2, y2);
    }
    static bool RectIswithoutSpace(double x1, double y1, double x2, double y2) {
        return !RectIsCrossOrWithinSpace(x1, y1, x2, y2);
    }
    static bool RectIswithinSpace(double x1, double y1, double x2, double y2) {
        return RegionIswithin(x1, y1, x2, y2, c_uiX1, c_uiY1, c_uiX2, c_uiY2);
    }
    static bool RectIsCrossSpace(double x1, double y1, double x2, double y2) {
        return RectIsCrossOrWithinSpace(x1, y1, x2, y2) && !RectIswithinSpace(x1, y1, x2, y2);
    }
    // The part in the square, truncated; false, the outputs untouched, when the two do not overlap.
    static bool RectIntersectSpace(double x1, double y1, double x2, double y2, unsigned& ox1, unsigned& oy1,
                                   unsigned& ox2, unsigned& oy2);

protected:
    // Selections by entity that put what they find in front of the result, as GetSubEntity does.
    bool Get(double x1, double y1, double x2, double y2, stuGraphUnit*& result, GetFlag flag);
    bool Get(const std::vector<KtGePoint2d>& polygon, stuGraphUnit*& result, GetFlag flag);
    bool GetForRotation(double x1, double y1, double x2, double y2, double angle, stuGraphUnit*& result, GetFlag flag);
    bool GetForFastExitWhenMessage(double x1, double y1, double x2, double y2, stuGraphUnit*& result, GetFlag flag);
    bool GetForFastExitWhenMessageForRotation(double x1, double y1, double x2, double y2, stuGraphUnit*& result,
                                              GetFlag flag, double angle);

    // These remove and move each entity of a result once, however many of its units are in it.
    void Del(stuGraphUnit*& head);
    void Move(stuGraphUnit* head, double dx, double dy);  // the boxes alone; what leaves the square is filed no more

    void Add(stuGraphUnit* unit);  // files a unit when its box overlaps the square
    // The display has drawn them. What it shows lies in that upright area, with pixels of that size.
    void ForgetChanges(const DisplayArea& shown, double pixel);
    // Begins a new query: each one marks the units that it has handled by a stamp of its own.
    void IncreaseRetFlagCount();

private:
    friend class KyDisplayObjectBufferManager;
    friend class SpaceDataForGet;
    friend class SpaceDataForGetPoint;
    friend class SpaceDataForGetWithExdata;
    enum class Scope { entity, unit };
    struct Region;
    struct Store;

    template <class Record>
    static void attach(stuGraphUnit* unit, GraphUnitKind kind, void* graphProperty, Record* record) {
        KY_ASSERT(unit && graphProperty && record);
        if (!unit || !record) return;
        unit->flags |= kind;
        unit->property = record;
        record->graphProperty = graphProperty;
    }

    static bool clip(double& x1, double& y1, double& x2, double& y2, unsigned xMax, unsigned yMax, Code& code1,
                     Code& code2);

    bool isStamped(const stuGraphUnit& unit) const {
        return (unit.flags & c_uiRetFlagMask) == stamp_ && unit.stampRound == stampRound_;
    }
    void stamp(stuGraphUnit& unit) const {
        unit.flags = (unit.flags & ~c_uiRetFlagMask) | stamp_;
        unit.stampRound = stampRound_;
    }
    void stamp(stuGraphUnit& unit, Scope scope) const;
    void unfile(stuGraphUnit* entity);
    void end(std::span<stuGraphUnit* const> entities);
    void move(std::span<stuGraphUnit* const> entities, double dx, double dy);
    template <class FreePart>
    void freeOfAll(FreePart free);
    SpaceDataForGetWithExdata* withExdata(stuGraphUnit* unit);
    bool isWanted(const Region& region, stuGraphUnit& unit, GetFlag flag, Scope scope) const;
    bool select(const Region& region, stuGraphUnit*& result, GetFlag flag, Scope scope, bool giveWay = false,
                SpaceDataForGet* cursor = nullptr);
    bool forDisplay(std::span<const DisplayArea> areas, std::vector<stuGraphUnit*>* chains, stuGraphUnit** highlight,
                    bool withHighlighted = false);
    SpaceDataForGet* cursor(const Region& region, GetFlag flag, Scope scope, bool giveWay = false);

    // Of all indexes: one thread may draw a display while another asks or ends its own.
    static inline std::atomic<std::size_t> removed_ = 0, asked_ = 0;

    std::shared_ptr<Store> store_;  // nobody else owns it, but results watch whether it is still there
    unsigned stamp_ = c_uiRetFlagMinCount;
    unsigned stampRound_ = 0;
    std::size_t timesEmptied_ = 0;
    std::int32_t largestGridMark_ = 0;
    std::uint32_t heaviestLine_ = 0;
};
