// Graph units put together by hand, for drawings without an index or a builder. Points are document points; a new view
// shows (0, 0) to its size, one unit a pixel, y upward. Points at halves lie in the middle of their pixels.
#pragma once
#include <algorithm>
#include <cmath>
#include <memory>
#include <vector>

#include "inc/KyDisplayDC.h"
#include "inc/KyDoFont.h"
#include "inc/KyViewData.h"
#include "kybase/KyMem.h"
#include "platform/embed.h"
#include "platform/test.h"
#include "platform/vector.h"

namespace scene {
using Unit = SpaceData::stuGraphUnit;
using Property = Ky::stuLineGraphProperty;
using Kind = SpaceData::GraphUnitKind;
using Line = std::vector<KtGePoint2d>;

// A view of that size, turned about its middle, one unit a pixel.
inline KyViewData turnedView(int width, int height, double angle) {
    KyViewData view(nullptr, width, height);
    const KtGePoint2d centre(width / 2.0, height / 2.0);
    const auto turn = KtGeMatrix2d::rotation(angle, centre);
    // Turning two opposite corners keeps their distance, so the scale stays at one. For 100 by 80
    // and a quarter turn about (50, 40), (0, 0) goes to (90, -10) and (100, 80) to (10, 90).
    const KtGePoint2d a = KtGePoint2d(0, 0).transformBy(turn), b = KtGePoint2d(width, height).transformBy(turn);
    view.ZoomW(a.x, a.y, b.x, b.y, &angle);
    return view;
}

// Gives one point more than there are steps, so a full turn of 48 steps has 49 points and ends
// where it began. With "to" below "from" it runs backwards, which the inner edge of a wide arc
// needs.
inline Line circle(KtGePoint2d centre, double rx, double ry, double from = 0, double to = 2 * M_PI, int steps = 48) {
    Line out;
    for (int i = 0; i <= steps; ++i) {
        const double angle = from + (to - from) * i / steps;
        out.push_back({centre.x + rx * std::cos(angle), centre.y + ry * std::sin(angle)});
    }
    return out;
}

// A memory picture to draw on and to look at.
struct Sheet : KyDIBSectionDC {
    // The sheet has the view's size in pixels and starts in its background colour, so painted
    // pixels can be told from untouched ones.
    explicit Sheet(const KyViewData& view)
        : KyDIBSectionDC(CRect(0, 0, view.GetVxlong(), view.GetVylong()), nullptr, view.GetBkColor(), 0, 0) {}
    platform::Surface surface() const { return platform::test::picture(GetSafeHdc()); }
};

struct SolidLook {
    bool useBackground = false;
    std::uint8_t alpha = 255;
    bool outline = false;
};

// Owns the units and their records, so it must outlive any drawing of its chains. Points are
// converted when a unit is added, so a later zoom of the view does not move them. It cannot be
// copied, because two destructors would then return the same blocks.
class Scene {
public:
    explicit Scene(const KyViewData& view) : view_(view) {}
    Scene(const Scene&) = delete;
    Scene& operator=(const Scene&) = delete;
    ~Scene() {
        // The pool wants the size back with the block. The units themselves belong to the unique
        // pointers.
        for (const auto& [block, size] : kept_) MemPoolAlloc::deallocate(block, size);
    }
    // A unit is linked behind the one before it while the last entry is set. Setting that entry to
    // null, or appending a null, starts a new chain.
    std::vector<Unit*> chains{nullptr, nullptr};  // units come into the last

    // Every byte of the units and of what they point at.
    std::string bytes() const {
        // Taken before and after a drawing, two such strings show whether it wrote to its input.
        // They hold pointers too, so strings from two scenes are not comparable.
        std::string out;
        for (const auto& [block, size] : kept_) out.append(static_cast<const char*>(block), size);
        for (const auto& block : blocks_) out.append(reinterpret_cast<const char*>(block.get()), kBlock * sizeof(Unit));
        return out;
    }

    // The units that follow have this property.
    Property& property(DWORD rgb, unsigned weight = 0) {
        // A new record each time, so units added earlier keep the property they had. Until the
        // first call units get a null property.
        now_ = &keep(Property());
        now_->color.value = rgb;
        now_->lineWeight = weight;
        return *now_;
    }

    Unit& line(KtGePoint2d from, KtGePoint2d to) {
        Unit& unit = add(SpaceData::kLine, now_, {from, to});
        // The box keeps just the lower and upper bounds, so this flag tells which diagonal is
        // meant. From (0, 10) to (10, 0) x grows and y falls, so it is set. For a level or upright
        // line both diagonals are the same, and the flag may come out either way.
        if ((from.x < to.x) != (from.y < to.y)) unit.flags |= SpaceData::c_uiFlagLineReversed;
        return unit;
    }
    Unit& lines(Kind kind, const std::vector<Line>& runs) {  // polylines, curves, SHX text, hatches
        return add(kind, &keep(SpaceData::stuLinesPropery{now_, chain(runs)}), all(runs));
    }
    Unit& dashed(const std::vector<Line>& dashes, const std::vector<Line>& strokes) {
        // The box is taken from the dashes alone; the strokes only travel along in the record.
        return add(SpaceData::kDashedLine, &keep(SpaceData::stuDashedLinePropery{now_, chain(dashes), chain(strokes)}),
                   all(dashes));
    }
    Unit& quartered(Kind kind, KtGePoint2d centre, double rx, double ry, int steps = 12) {
        // One quarter, from the right to the top, is kept as distances from the centre. They are
        // therefore converted as lengths, without the view's origin, while the centre is converted
        // as a point.
        const Line quarter = circle({0, 0}, rx, ry, 0, M_PI / 2, steps);
        std::vector<int> dx, dy;
        for (const auto& p : quarter) {
            dx.push_back(view_.DlongToLlong(p.x));
            dy.push_back(view_.DlongToLlong(p.y));
        }
        const KtGePoint2d l = logic(centre);
        return add(
            kind,
            &keep(SpaceData::stuQuarteredDisperseCirclePropery{now_, int(l.x), int(l.y), unsigned(quarter.size()),
                                                               keep(dx.data(), dx.size()), keep(dy.data(), dy.size())}),
            {{centre.x - rx, centre.y - ry}, {centre.x + rx, centre.y + ry}});
    }

    Unit& solid(const std::vector<Line>& loops, const std::vector<unsigned>& values = {}, SolidLook look = {}) {
        SpaceData::stuLoopData* next = nullptr;
        // From the last loop to the first, so that each can point to its successor and the first
        // ends up at the head. Without loops the head stays null.
        for (std::size_t i = loops.size(); i-- > 0;) {
            const auto [x, y] = coordinates<double>(loops[i]);
            // The bounds are read from the converted coordinates, so a loop needs at least one
            // point.
            const auto [x1, x2] = std::minmax_element(x, x + loops[i].size());
            const auto [y1, y2] = std::minmax_element(y, y + loops[i].size());
            next = &keep(SpaceData::stuLoopData{true, unsigned(loops[i].size()), x, y, unsigned(*x1), unsigned(*y1),
                                                unsigned(*x2), unsigned(*y2), i < values.size() ? values[i] : 0, next});
        }
        return add(SpaceData::kSolidFill,
                   &keep(SpaceData::stuSolidFillPropery{now_, next, look.useBackground, look.alpha, look.outline}),
                   all(loops));
    }
    // The outline is worked out from the ends; the other overload takes one that need not fit
    // them.
    Unit& wideLine(KtGePoint2d from, KtGePoint2d to, double width) {
        return wideLine(from, to, width, band(from, to, width));
    }
    Unit& wideLine(KtGePoint2d from, KtGePoint2d to, double width, const Line& outline) {
        const auto [x, y] = coordinates<unsigned>(outline);
        // The ends of the middle line, kept beside the outline: index 0 is the start and index 1
        // the end.
        const auto [lx, ly] = coordinates<unsigned>({from, to});
        // The count is fixed at four, so an outline must have that many points, and further ones
        // would enter just the box.
        return add(SpaceData::kPlLineFill,
                   &keep(SpaceData::stuPlLineFillPropery{now_, 4, x, y, view_.DlongToLlong(width), lx[0], ly[0], lx[1],
                                                         ly[1]}),
                   outline);
    }
    Unit& wideDashes(const std::vector<Line>& dashes, double width, const std::vector<Line>& strokes) {
        SpaceData::stuPlDashedLineFillProperyUnit* next = nullptr;
        Line within;
        for (std::size_t i = dashes.size(); i-- > 0;) {
            // A dash is its first two points. Its outline also goes into the common list, from
            // which the box of the whole unit is taken.
            const Line outline = band(dashes[i][0], dashes[i][1], width);
            within.insert(within.end(), outline.begin(), outline.end());
            const auto [x, y] = coordinates<unsigned>(outline);
            const auto [lx, ly] = coordinates<unsigned>(dashes[i]);
            const auto [x1, x2] = std::minmax_element(x, x + 4);
            const auto [y1, y2] = std::minmax_element(y, y + 4);
            next = &keep(SpaceData::stuPlDashedLineFillProperyUnit{*x1, *y1, *x2, *y2, 4, x, y, lx[0], ly[0], lx[1],
                                                                   ly[1], next});
        }
        return add(SpaceData::kPlDashedLineFill,
                   &keep(SpaceData::stuPlDashedLineFillPropery{now_, view_.DlongToLlong(width), next, chain(strokes)}),
                   within);
    }
    Unit& wideArc(KtGePoint2d centre, double radius, double from, double to, double width) {
        // Along the outer edge and back along the inner one, so the loop closes without crossing
        // itself. Radius 20 and width 4 give edges at 22 and 18 with 49 points each, 98 together.
        Line outline = circle(centre, radius + width / 2, radius + width / 2, from, to);
        const Line inner = circle(centre, radius - width / 2, radius - width / 2, to, from);
        outline.insert(outline.end(), inner.begin(), inner.end());
        const auto [x, y] = coordinates<double>(outline);
        const auto [x1, x2] = std::minmax_element(x, x + outline.size());
        const auto [y1, y2] = std::minmax_element(y, y + outline.size());
        // The middle line is a record of its own with the same property, and the filled arc points
        // to it.
        auto& arc = keep(SpaceData::stuDisperseArcPropery{now_, chain({circle(centre, radius, radius, from, to)})});
        return add(SpaceData::kPlArcFill,
                   &keep(SpaceData::stuPlArcFillPropery{now_, true, *x1, *y1, *x2, *y2, unsigned(outline.size()), x, y,
                                                        view_.DlongToLlong(width), &arc}),
                   outline);
    }
    // Of DejaVu Sans, with the em height given. A width factor below 0 mirrors it.
    Unit& character(wchar_t code, KtGePoint2d origin, double height, double angle = 0, double slant = 0,
                    double widthFactor = 1) {
        CDC dc;
        dc.CreateCompatibleDC(nullptr);
        const std::unique_ptr<KyDoFont> font(KyDoFont::NewFont(L"DejaVu Sans", &dc, false, false, 0, 0, 0));
        dc.SelectObject(font.get());
        const CGlyphData& glyph = *font->GetGlyph(code, &dc);
        // Turns font units into document units, so that a full em comes out at the height asked
        // for.
        const double scale = height / KyDoFont::kEmHeight;
        const auto turn = KtGeMatrix2d::rotation(angle, origin);
        const auto at = [&](double x, double y) {
            // The width factor acts on x alone, then the slant pushes the point sideways by its
            // height, and the turn comes last. At scale 1, factor -1 and slant 0.5, (10, 20) goes
            // to x = -10 + 10 = 0 and y = 20.
            KtGePoint2d p(origin.x + (x * widthFactor + y * slant) * scale, origin.y + y * scale);
            return p.transformBy(turn);
        };
        const auto between = [](KtGePoint2d a, KtGePoint2d b, double share) { return a + (b - a) * share; };

        SpaceData::stuTrueTypeLoopData* next = nullptr;
        for (const Contour& contour : glyph.contours) {
            Line points{at(contour[0].points[0].x, contour[0].points[0].y)};
            std::vector<BYTE> types{0};
            for (const ContourSegment& s : contour) {
                // The first segment also carries the starting point of the contour, so there a
                // curve has three points and a line two. Later segments have one fewer.
                const bool isCurve = s.count == (&s == &contour[0] ? 3 : 2);
                const KtGePoint2d from = points.back(), to = at(s.points[s.count - 1].x, s.points[s.count - 1].y);
                const KtGePoint2d control = isCurve ? at(s.points[s.count - 2].x, s.points[s.count - 2].y) : to;
                // A curve with one control point becomes one with two, each two thirds of the way
                // from an end to the control. From (0, 0) over (3, 3) to (6, 0) they are (2, 2)
                // and (4, 2). A line fills the two places with its own ends.
                points.push_back(isCurve ? between(from, control, 2 / 3.0) : to);
                points.push_back(isCurve ? between(to, control, 2 / 3.0) : from);
                points.push_back(to);
                // A segment adds three points and three types, so both lists stay equally long.
                // The ones mark the two fillers of a line; a curve has zeros throughout.
                types.insert(types.end(), {BYTE(!isCurve), BYTE(!isCurve), 0});
            }
            const auto [x, y] = coordinates<double>(points);
            // Each contour is put before the last, so the chain runs in the reverse of the glyph's
            // order.
            next = &keep(
                SpaceData::stuTrueTypeLoopData{unsigned(points.size()), x, y, keep(types.data(), types.size()), next});
        }

        using Record = SpaceData::stuTrueTypePropery;
        const int advance = glyph.metrics.gmCellIncX, em = KyDoFont::kEmHeight;
        // From the lower left corner up, across and down again. It starts on the baseline and
        // covers the advance by the em, whatever the shape of the letter.
        const Line cell{at(0, 0), at(0, em), at(advance, em), at(advance, 0)};
        auto& record = newRecord<Record>();
        record.charSize = view_.DlongToLlongDouble(std::max(advance, em) * scale);
        fill(record, cell);
        record.contours = next;
        // Upright means an angle of exactly 0; a slant does not count against it.
        record.ttFlags = Record::c_inSpace | (angle == 0 ? Record::c_upright : 0);
        record.charCode = code;
        record.fontHeight = em;
        record.fontWidth = advance;
        // Static, because the record keeps the pointer after this function has returned.
        static wchar_t face[] = L"DejaVu Sans";
        record.faceName = face;
        record.faceValue = -1;
        return add(SpaceData::kTrueTypeFill, &record, cell);
    }
    // Corners of a picture: 1 to 4 its width, 1 to 2 its height.
    Unit& image(const Line& corners, Gdiplus::Image* image, const Line& clip = {}) {
        auto& record = newRecord<SpaceData::stuImagePropery>();
        fill(record, corners);
        // The scene stores the pointer and does not delete the picture, so the caller keeps it
        // until the last drawing.
        record.image = image;
        record.clipCount = unsigned(clip.size());
        std::tie(record.clipX, record.clipY) = coordinates<double>(clip);
        return add(SpaceData::kImage, &record, corners);
    }
    Unit& document(const Line& corners, COleDocument* document, COleClientItem* item) {
        auto& record = newRecord<SpaceData::stuOlePropery>();
        fill(record, corners);
        record.document = document;
        record.item = item;
        return add(SpaceData::kOle, &record, corners);
    }
    Unit& ownerDrawn(KtGePoint2d from, KtGePoint2d to, SpaceData::stuOwnerDrawPropery::DrawCallback draw, void* data,
                     bool onDevices = false, bool framed = false) {
        const KtGePoint2d middle = logic(from + (to - from) / 2);
        Unit& unit =
            add(SpaceData::kOwnerDraw,
                &keep(SpaceData::stuOwnerDrawPropery{now_, middle.x, middle.y, data, onDevices, framed, draw, nullptr}),
                {from, to});
        // Overrides the extent that the box gave. A small box thus still has the largest extent,
        // as has a grid mark, whose box is a single point.
        unit.extent = SpaceData::c_uiX2;
        return unit;
    }
    Unit& gridMark(KtGePoint2d at, int size, COLORREF colour) {
        Unit& unit =
            add(SpaceData::kPermanentGrid, &keep(SpaceData::stuPermanentGridPropery{now_, size, colour}), {at});
        unit.extent = SpaceData::c_uiX2;
        return unit;
    }
    Unit& viewPort(KtGePoint2d from, KtGePoint2d to, void* display, const Line& boundary = {}) {
        const auto [x, y] = coordinates<double>(boundary);
        const KtGePoint2d a = logic(from), b = logic(to);
        return add(
            SpaceData::kViewPort,
            &keep(SpaceData::stuViewPortPropery{now_, unsigned(boundary.size()), x, y, a.x, a.y, b.x, b.y, 0, display}),
            {from, to});
    }
    // Of any kind, with nothing to draw.
    Unit& empty(Kind kind, const Line& within) {
        // The property comes first, then zeros, so a reader of another record type finds nulls and
        // zero counts. That holds for types no longer than this one.
        struct Record {
            void* property;
            std::uint64_t fields[15];
        };
        return add(kind, &keep(Record{now_, {}}), within);
    }

protected:
    // As the builder takes records and arrays.
    template <class T>
    T* keep(const T* values, std::size_t n) {
        // The blocks go back to the pool without a destructor being run, so a type that needs one
        // must not get in.
        static_assert(std::is_trivially_destructible_v<T>);
        void* const block = MemPoolAlloc::allocate(n * sizeof(T));
        kept_.emplace_back(block, n * sizeof(T));
        // The copy returns the end of the new array, and stepping back by n gives its start.
        return std::uninitialized_copy_n(values, n, static_cast<T*>(block)) - n;
    }
    template <class T>
    T& keep(const T& value) {
        return *keep(&value, 1);
    }
    template <class Record>
    Record& newRecord() {
        // The other fields start at zero, and the caller fills in those that matter through the
        // reference to the kept record.
        Record& record = keep(Record{});
        record.graphProperty = now_;
        return record;
    }
    Unit& newUnit() {  // in blocks, as the index makes them
        // A full block is never enlarged. The next one is added beside it, so references to units
        // and the links between them stay valid.
        if (unitCount_ % kBlock == 0) blocks_.push_back(std::make_unique<Unit[]>(kBlock));
        return blocks_.back()[unitCount_++ % kBlock];
    }
    KtGePoint2d logic(KtGePoint2d p) const { return {view_.DxToLxDouble(p.x), view_.DyToLyDouble(p.y)}; }
    Unit& add(Kind kind, void* record, const Line& within) {
        Unit& unit = newUnit();
        unit.property = record;
        unit.flags = kind;
        // The lower bounds start at the largest value and the upper ones at the zero of a new
        // unit, so the first point sets all four. The list must not be empty.
        unit.x1 = unit.y1 = ~0u;
        for (const KtGePoint2d& p : within) {
            // Clamping comes before the conversion, because a negative double has no unsigned
            // value. Points outside land on the edge of the square.
            const auto inSquare = [](double v) { return unsigned(std::clamp(v, 0.0, double(SpaceData::c_uiX2))); };
            const unsigned x = inSquare(logic(p).x), y = inSquare(logic(p).y);
            unit.x1 = std::min(unit.x1, x), unit.x2 = std::max(unit.x2, x);
            unit.y1 = std::min(unit.y1, y), unit.y2 = std::max(unit.y2, y);
        }
        unit.extent = std::max(unit.x2 - unit.x1, unit.y2 - unit.y1);
        (chains.back() ? last_->nextResult : chains.back()) = &unit;
        // The last unit is looked at only while the chain has a head, so clearing the head is
        // enough to begin anew.
        return *(last_ = &unit);
    }
    template <class Record>
    void fill(Record& record, const Line& corners) {
        // Writes x and y in turn through one pointer, so the record must hold eight doubles in a
        // row from here on, and four corners must be given.
        double* const out = &record.corner1X;
        for (int i = 0; i < 4; ++i) out[2 * i] = logic(corners[i]).x, out[2 * i + 1] = logic(corners[i]).y;
    }
    static Line band(KtGePoint2d from, KtGePoint2d to, double width) {
        const KtGeVector2d along = to - from;
        // A quarter turn of the direction, shortened to half the width. From (0, 0) to (10, 0)
        // with width 4 it is (0, 2), and the corners are (0, 2), (10, 2), (10, -2) and (0, -2).
        // The ends must differ, as the length is a divisor.
        const KtGeVector2d aside = KtGeVector2d(-along.y, along.x) * (width / 2 / along.length());
        return {from + aside, to + aside, to - aside, from - aside};
    }
    static Line all(const std::vector<Line>& runs) {
        Line out;
        for (const Line& run : runs) out.insert(out.end(), run.begin(), run.end());
        return out;
    }
    template <class T>
    std::pair<T*, T*> coordinates(const Line& line) {
        std::vector<T> x, y;
        for (const KtGePoint2d& p : line) {
            // Whole number types cut the fraction off. For unsigned ones the logical point must
            // not be negative, since nothing is clamped here.
            x.push_back(T(logic(p).x));
            y.push_back(T(logic(p).y));
        }
        return {keep(x.data(), x.size()), keep(y.data(), y.size())};
    }
    SpaceData::stuPointRunUnit* chain(const std::vector<Line>& runs) {
        SpaceData::stuPointRunUnit* next = nullptr;
        // Built from the back, so that the runs are linked in the order given.
        for (std::size_t i = runs.size(); i-- > 0;) {
            const auto [x, y] = coordinates<unsigned>(runs[i]);
            next = &keep(SpaceData::stuPointRunUnit{unsigned(runs[i].size()), x, y, next});
        }
        return next;
    }

private:
    static constexpr std::size_t kBlock = 32;
    // A reference, so the view must live as long as the scene.
    const KyViewData& view_;
    std::vector<std::pair<void*, std::size_t>> kept_;
    std::vector<std::unique_ptr<Unit[]>> blocks_;
    std::size_t unitCount_ = 0;
    Property* now_ = nullptr;
    Unit* last_ = nullptr;
};
}  // namespace scene
