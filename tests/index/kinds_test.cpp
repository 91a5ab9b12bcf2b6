// What each kind of unit shows to selections and picks, and that it gives back all that it owns.
#include <functional>
#include <optional>

#include "exgeo/ExGeoImp.h"
#include "inc/KyDisplay.h"
#include "inc/PooledRecords.h"
#include "platform/embed.h"
#include "platform/test.h"
#include "platform/vector.h"
#include "tests/index/Drawing.h"

namespace {

using S = SpaceData;
using pooled::newArray, pooled::newRecord;
using Points = std::vector<KtGePoint2d>;
using Segments = std::vector<std::pair<KtGePoint2d, KtGePoint2d>>;

// The record's own field types choose T, so one helper serves records with different coordinate
// types, and the doubles are cast to T. Both arrays come from newArray with exactly count entries,
// and the record they are stored in carries them from then on.
template <class T>
void fill(std::uint32_t& count, T*& x, T*& y, const Points& points) {
    count = static_cast<std::uint32_t>(points.size());
    x = newArray<T>(count);
    y = newArray<T>(count);
    for (std::uint32_t i = 0; i < count; ++i) x[i] = static_cast<T>(points[i].x), y[i] = static_cast<T>(points[i].y);
}
// A chain is built from its tail: next has to exist before the run that points to it, so the last
// run of a chain is the innermost call. Run{} leaves the fields that are not set here at zero or
// null.
template <class Run>
Run* run(const Points& points, Run* next = nullptr) {
    Run r{};
    fill(r.count, r.x, r.y, points);
    r.next = next;
    return newRecord(r);
}
S::stuPointRunUnit* line(const Points& points, S::stuPointRunUnit* next = nullptr) { return run(points, next); }

// One row of the table that the tests below walk through. attach makes the record and hands it to
// the unit, and shows lists the segments by which the tests work out the answers they expect from
// selections and picks.
struct Kind {
    const char* name;
    std::function<void(Unit*, void*)> attach;
    Segments shows;
    // Unset means that a pick goes by shows. An empty list is something else: the unit is selected
    // by shows but no pick finds it, as for the grid mark.
    std::optional<Segments> picked = {};  // when a pick takes something else
    bool isLine = false;
};

// With no segments, a crossing selection is expected to miss everywhere, but a window selection to
// succeed everywhere, since "all segments lie inside" holds for an empty list. This and the
// constants below must stay above kKinds, which copies them while it is initialised.
const Segments kNothing;
const Points kBand{{10, 10}, {90, 30}, {85, 50}, {5, 30}};
// The four sides of kBand in order, the last one leading from (5, 30) back to (10, 10).
const Segments kBandEdge{{{10, 10}, {90, 30}}, {{90, 30}, {85, 50}}, {{85, 50}, {5, 30}}, {{5, 30}, {10, 10}}};
const Points kZigzag{{10, 60}, {40, 90}, {70, 60}};
const Segments kTwoEdges{{{10, 60}, {40, 90}}, {{40, 90}, {70, 60}}};
const Segments kCentre{{{8, 20}, {88, 40}}};
constexpr int kPixel = 100'000;  // in L, in the view of a new drawing

// Sets the same four points as kBand, in the same order, so that records with corner fields can
// share kBandEdge as their expected outline.
template <class Record>
void corners(Record& r) {
    r.corner1X = 10, r.corner1Y = 10;
    r.corner2X = 90, r.corner2Y = 30;
    r.corner3X = 85, r.corner3Y = 50;
    r.corner4X = 5, r.corner4Y = 30;
}
// The first list is taken by value, so the shared constants stay as they are when they are joined.
Segments together(Segments a, const Segments& b) {
    a.insert(a.end(), b.begin(), b.end());
    return a;
}

// The centre line runs from (8, 20) to (88, 40).
auto wideLine(int width) {
    // The width is captured by value because the function runs long after wideLine has returned.
    // Each call builds new records, since several tests attach the same kind and every unit needs
    // records of its own.
    return [=](Unit* u, void* g) {
        S::stuPlLineFillPropery r{};
        fill(r.count, r.x, r.y, kBand);
        r.width = width;
        r.lineX1 = 8, r.lineY1 = 20, r.lineX2 = 88, r.lineY2 = 40;
        S::BulidPlLineFill(u, g, newRecord(r));
    };
}
auto wideDashes(int width) {
    return [=](Unit* u, void* g) {
        auto* const outside = run<S::stuPlDashedLineFillProperyUnit>(kBand);
        // This second run has the marker for invalid coordinates in place of a centre line. The
        // expected picks under a pixel therefore contain only the centre line of the first run and
        // the zigzag, and nothing for this one.
        outside->lineX1 = outside->lineY1 = outside->lineX2 = outside->lineY2 = S::c_uiInvalidCoordinateValue;
        auto* const piece = run(kBand, outside);
        piece->lineX1 = 8, piece->lineY1 = 20, piece->lineX2 = 88, piece->lineY2 = 40;
        S::BulidPlDashedLineFill(u, g, newRecord(S::stuPlDashedLineFillPropery{{}, width, piece, line(kZigzag)}));
    };
}
auto wideArc(int width) {
    return [=](Unit* u, void* g) {
        S::stuPlArcFillPropery r{};
        fill(r.count, r.x, r.y, kBand);
        r.width = width;
        // The centre of the arc is a record of its own with a run of points, unlike the four plain
        // numbers of a wide line. Its two points give the same segment, kCentre.
        r.centreArc = newRecord(S::stuDisperseArcPropery{g, line({{8, 20}, {88, 40}})});
        S::BulidPlArcFill(u, g, newRecord(r));
    };
}
// Record is deduced from the signature of the function passed in. The record is value-initialised,
// so these kinds are also tested with zero counts and null pointers.
template <class Record>
auto plain(void (*attach)(Unit*, void*, Record*)) {
    return [=](Unit* u, void* g) { attach(u, g, newRecord(Record{})); };
}

// Each row is a name, the attaching function, the segments shown, then optionally the segments
// picked and whether the unit is built as a line. The first row has no record at all: its segment
// is the diagonal of the box that Sample gives to build.
const Kind kKinds[] = {
    {"line", [](Unit* u, void* g) { S::BulidLine(u, g); }, {{{0, 0}, {100, 80}}}, {}, true},
    {"text",
     [](Unit* u, void* g) {
         S::BulidShxText(u, g, newRecord(S::stuShxTextPropery{{}, line(kZigzag)}));
     },
     kTwoEdges},
    {"text with arcs",
     [](Unit* u, void* g) {
         // The run has two points, yet this kind is expected to show no segment between them.
         S::BulidShxTextEx(
             u, g, newRecord(S::stuShxTextProperyEx{{}, run<S::stuShxTextProperyUnitEx>({{10, 10}, {20, 20}})}));
     },
     kNothing},
    {"polyline in two runs",
     [](Unit* u, void* g) {
         // The runs stay separate: no segment is expected from (90, 30), the end of the first, to
         // (10, 60), the start of the second.
         S::BulidLines(u, g, newRecord(S::stuLinesPropery{{}, line({{10, 10}, {90, 30}}, line(kZigzag))}));
     },
     together({{{10, 10}, {90, 30}}}, kTwoEdges)},
    {"circle in quarters",
     [](Unit* u, void* g) {
         S::stuQuarteredDisperseCirclePropery r{};
         r.centerX = 50, r.centerY = 40;
         // Offsets from the centre for one quarter, which are mirrored into the others. (20, 20)
         // around (50, 40) gives (70, 60), (30, 60), (30, 20) and (70, 20); (30, 0) gives only
         // (80, 40) and (20, 40). That makes eight points and eight segments.
         fill(r.count, r.dx, r.dy, {{30, 0}, {20, 20}, {0, 30}});
         S::BulidQuarteredDisperseCircle(u, g, newRecord(r));
     },
     {{{80, 40}, {70, 60}},
      {{70, 60}, {50, 70}},
      {{50, 70}, {30, 60}},
      {{30, 60}, {20, 40}},
      {{20, 40}, {30, 20}},
      {{30, 20}, {50, 10}},
      {{50, 10}, {70, 20}},
      {{70, 20}, {80, 40}}}},
    {"dashes, a dot and a shape",
     [](Unit* u, void* g) {
         // Points count in pairs here, so nothing joins (30, 15) to (50, 20). The last pair has
         // equal ends and is the dot, a segment without length that must still be found.
         auto* const dashes = line({{10, 10}, {30, 15}, {50, 20}, {70, 25}, {85, 30}, {85, 30}});
         S::BulidDashedLine(u, g, newRecord(S::stuDashedLinePropery{{}, dashes, line(kZigzag)}));
     },
     together({{{10, 10}, {30, 15}}, {{50, 20}, {70, 25}}, {{85, 30}, {85, 30}}}, kTwoEdges)},
    {"hatch",
     [](Unit* u, void* g) {
         // Pairs again: two separate lines, with no segment from (90, 10) to (10, 50).
         auto* const lines = line({{10, 10}, {90, 10}, {10, 50}, {90, 50}});
         S::BulidPatternFill(u, g, newRecord(S::stuPatternFillPropery{{}, lines}));
     },
     {{{10, 10}, {90, 10}}, {{10, 50}, {90, 50}}}},
    {"fill with an open loop",
     [](Unit* u, void* g) {
         // The loop ends at (70, 60) without returning to (10, 60), and the missing side is not
         // expected to be added.
         S::BulidSolidFill(u, g, newRecord(S::stuSolidFillPropery{{}, run<S::stuLoopData>(kZigzag), 0, 255, 0}));
     },
     kTwoEdges},
    {"character",
     [](Unit* u, void* g) {
         S::stuTrueTypePropery r{};
         // A contour of two points, too short for a start and one whole curve. It hangs behind the
         // real contour and must add nothing to what is shown.
         auto* const stray = run<S::stuTrueTypeLoopData>({{10, 10}, {90, 10}});
         Points curves{kBand[0]};  // straight ones
         // After the start point each side adds three: its own start as the first control point,
         // then its end twice, which keeps the curve on the straight side. The remainder takes the
         // last side back to kBand[0], so four sides give 1 + 3 * 4 = 13 points.
         for (std::size_t i = 1; i <= kBand.size(); ++i)
             curves.insert(curves.end(), {kBand[i - 1], kBand[i % kBand.size()], kBand[i % kBand.size()]});
         r.contours = run(curves, stray);
         // Every contour gets one type per point, the stray one included, so that the arrays match
         // its count.
         for (auto* c = r.contours; c; c = c->next) c->types = newArray<std::uint8_t>(c->count);
         r.faceName = static_cast<wchar_t*>(std::calloc(4, sizeof(wchar_t)));
         S::BulidTrueTypeFill(u, g, newRecord(r));
     },
     kBandEdge},
    {"wide line", wideLine(kPixel), kBandEdge},
    {"wide line under a pixel", wideLine(3), kBandEdge, kCentre},
    {"wide dashes", wideDashes(kPixel), together(kBandEdge, kTwoEdges)},
    {"wide dashes under a pixel", wideDashes(3), together(kBandEdge, kTwoEdges), together(kCentre, kTwoEdges)},
    {"wide arc", wideArc(kPixel), kBandEdge},
    {"wide arc under a pixel", wideArc(3), kBandEdge, kCentre},
    {"image",
     [](Unit* u, void* g) {
         S::stuImagePropery r{};
         corners(r);
         // The clip outline does not appear among the expected segments: the image is still found
         // by its four corners alone.
         fill(r.clipCount, r.clipX, r.clipY, kZigzag);
         S::BulidImage(u, g, newRecord(r));
     },
     kBandEdge},
    {"document",
     [](Unit* u, void* g) {
         S::stuOlePropery r{};
         corners(r);
         S::BulidOle(u, g, newRecord(r));
     },
     kBandEdge},
    {"viewport",
     [](Unit* u, void* g) {
         S::stuViewPortPropery r{};
         r.minX = 10, r.minY = 20, r.maxX = 60, r.maxY = 70;
         // As with the image, the boundary is filled in but only the rectangle from (10, 20) to
         // (60, 70) is expected to count.
         fill(r.boundaryCount, r.boundaryX, r.boundaryY, kZigzag);
         S::BulidViewPort(u, g, newRecord(r));
     },
     {{{10, 20}, {10, 70}}, {{10, 70}, {60, 70}}, {{60, 70}, {60, 20}}, {{60, 20}, {10, 20}}}},
    {"owner-drawn",
     [](Unit* u, void* g) {
         S::stuOwnerDrawPropery r{};
         // Known by a single point, which the table writes as a segment with equal ends.
         r.x = 40, r.y = 60;
         S::BulidOwnerDrawPropery(u, g, newRecord(r));
     },
     {{{40, 60}, {40, 60}}}},
    {"selection line",
     [](Unit* u, void* g) {
         // Runs from right to left, so code that takes the first point for the lower left corner
         // would fail here.
         S::BulidSelectLine(u, g, newRecord(S::stuSelectLinePropery{{}, 90, 10, 20, 70}));
     },
     {{{90, 10}, {20, 70}}}},
    {"grid mark", plain(S::BulidPermanentGrid), {{{0, 0}, {100, 80}}}, kNothing},
    {"thick line", plain(S::BulidThickLine), kNothing},
    {"thick lines", plain(S::BulidThickLines), kNothing},
    {"four corners", plain(S::BulidThicksLine), kNothing},
    {"dashed arc", plain(S::BulidPlDashedArcFill), kNothing},
};

// A unit of one kind, alone in a drawing.
struct Sample : Drawing {
    Unit* const unit;
    // The record is attached before the unit enters the index. It receives the address of shown,
    // so a test can change the visibility afterwards without building the unit again.
    explicit Sample(const Kind& kind) : unit(build(1, 0, 0, 100, 80, kind.isLine)) {
        kind.attach(unit, &shown);
        index.AddGraphUnit(unit);
    }
};

// The reference answers for selections: holds counts the border as inside, and meets uses only
// whether KyT::Clip leaves something, not the clipped ends in cut.
struct Frame {
    double x1, y1, x2, y2;
    Points corners() const { return {{x1, y1}, {x2, y1}, {x2, y2}, {x1, y2}}; }
    bool holds(KtGePoint2d p) const { return x1 <= p.x && p.x <= x2 && y1 <= p.y && p.y <= y2; }
    bool meets(KtGePoint2d a, KtGePoint2d b) const {
        double cut[4];
        return KyT::Clip(x1, y1, x2, y2, a.x, a.y, b.x, b.y, cut[0], cut[1], cut[2], cut[3]);
    }
};

// Rectangles all over the unit, small and large, upright, as polygons and in a turned frame.
TEST(UnitKinds, AreSelectedByWhatTheyShow) {
    const KtGeMatrix2d turn = KtGeMatrix2d::rotation(0.7);
    const auto any = [](const Segments& all, const Frame& f) {
        return std::ranges::any_of(all, [&](const auto& s) { return f.meets(s.first, s.second); });
    };
    const auto every = [](const Segments& all, const Frame& f) {
        return std::ranges::all_of(all, [&](const auto& s) { return f.holds(s.first) && f.holds(s.second); });
    };
    for (const Kind& kind : kKinds) {
        Sample sample(kind);
        S& index = sample.index;
        Unit* const unit = sample.unit;
        // Only the expected segments are turned. The unit stays as it is and the index gets the
        // matrix, so the same numbers of f now describe a frame in turned coordinates.
        Segments turned = kind.shows;
        for (auto& [a, b] : turned) a.transformBy(turn), b.transformBy(turn);
        // The starts have hundredths but the step only tenths, so no side of a frame falls on the
        // whole coordinates in the table, and the unturned answers do not hang on mere touching.
        // The larger size can hold a complete zigzag, 60 by 30; the small one mostly tests
        // crossings and misses.
        for (const double size : {0.84, 70.3})
            for (double x = -60.13; x < 100; x += 3.7)
                for (double y = -20.37; y < 130; y += 3.7) {
                    const Frame f{x, y, x + size, y + size};
                    SCOPED_TRACE(testing::Message() << kind.name << " at " << x << ", " << y << ", side " << size);
                    const bool met = any(kind.shows, f), within = every(kind.shows, f);
                    ASSERT_EQ(index.isNeedGetForCross(f.x1, f.y1, f.x2, f.y2, unit), met);
                    ASSERT_EQ(index.isNeedGetForWindow(f.x1, f.y1, f.x2, f.y2, unit), within);
                    // The same rectangle given as a polygon has to lead to the same answers as its
                    // two corners.
                    ASSERT_EQ(index.isNeedGetForCrossPolyline(f.corners(), unit), met);
                    ASSERT_EQ(index.isNeedGetForWindowPolyline(f.corners(), unit), within);
                    ASSERT_EQ(index.isNeedGetForCrossForRotation(f.x1, f.y1, f.x2, f.y2, turn, unit), any(turned, f));
                    ASSERT_EQ(index.isNeedGetForWindowForRotation(f.x1, f.y1, f.x2, f.y2, turn, unit),
                              every(turned, f));
                }
    }
}

TEST(UnitKinds, ArePickedByWhatTheyShow) {
    for (const Kind& kind : kKinds) {
        Sample sample(kind);
        // Picks go through the index and stay inside the box given to build, with x from 1 to 97
        // and y from 1 to 79. The tip of the zigzag at (40, 90) lies above that box and is left to
        // the selections.
        for (int x = 1; x < 100; x += 3)
            for (int y = 1; y < 80; y += 3) {
                const bool hit = std::ranges::any_of(kind.picked.value_or(kind.shows), [&](const auto& s) {
                    return KyT::PointOnLine(s.first.x, s.first.y, s.second.x, s.second.y, x, y, 1.5);
                });
                ASSERT_EQ(sample.pick(x, y, 1.5), hit ? sample.unit : nullptr) << kind.name << " " << x << ", " << y;
            }
    }
}

TEST(UnitKinds, AreNotFoundWhileHidden) {
    for (const Kind& kind : kKinds) {
        SCOPED_TRACE(kind.name);
        Sample sample(kind);
        // This window holds every segment in the table, and kinds without segments pass as well,
        // so the answer depends on visibility alone.
        const auto inWindow = [&] { return sample.index.isNeedGetForWindow(-1, -1, 200, 200, sample.unit); };
        std::uint32_t layer = 0;
        sample.shown.pLayerIsShow = &layer;
        EXPECT_EQ(inWindow(), sample.unit->kind() == S::kViewPort) << "a viewport's layer does not matter";
        layer = 1;
        EXPECT_TRUE(inWindow());
        // The layer is visible again at this point, so only isShow can hide the unit, and that
        // applies to viewports too.
        sample.shown.isShow = 0;
        EXPECT_FALSE(inWindow());
        EXPECT_FALSE(sample.index.isNeedGetForCross(-1, -1, 200, 200, sample.unit));
        EXPECT_EQ(sample.pick(40, 60, 50), nullptr);
    }
}

TEST(UnitKinds, GiveBackTheirMemory) {
    for (const Kind& kind : kKinds) {
        // Counted anew for each kind, so one that keeps memory does not make the following kinds
        // fail. The inner block ends the sample before the second count.
        const long long before = platform::test::live(platform::Resource::pool);
        { const Sample sample(kind); }
        EXPECT_EQ(platform::test::live(platform::Resource::pool), before) << kind.name;
    }
}

// ---- What ends with a unit besides its memory -----------------------------------------------------------------------

std::vector<std::string> events;

struct Picture : Gdiplus::Image {
    ~Picture() override { events.push_back("image"); }
};
// Deletes itself in Release, so it has to be created with new and nothing may touch it after that
// call. The events record the order in which it is closed, removed and released.
struct Item : COleClientItem {
    BOOL Draw(CDC*, const RECT*, int) override { return 1; }
    void Close(int option) override { events.push_back("close " + std::to_string(option)); }
    void Release() override {
        events.push_back("release");
        delete this;
    }
};
struct Document : COleDocument {
    ~Document() override { events.push_back("document"); }
    void RemoveItem(COleClientItem*) override { events.push_back("remove"); }
};

struct OwnedThings : testing::Test {
    Drawing drawing;
    void* const display = KyDisplay::InitDisplay(nullptr);

    OwnedThings() {
        // The list is global and would otherwise still hold the events of the previous test.
        events.clear();
        S::stuImagePropery image{};
        image.image = new Picture;
        S::BulidImage(drawing.build(1, 0, 0, 9, 9, false), &drawing.shown, newRecord(image));
        S::stuOwnerDrawPropery owner{};
        owner.userData = &drawing;
        S::BulidOwnerDrawPropery(drawing.build(2, 0, 0, 9, 9, false), &drawing.shown, newRecord(owner));
        // Unit 2 has user data but no callback, unit 3 the same data with one. Only one "data" is
        // therefore expected.
        owner.freeCallback = [](void*) { return events.push_back("data"), true; };
        S::BulidOwnerDrawPropery(drawing.build(3, 0, 0, 9, 9, false), &drawing.shown, newRecord(owner));
        S::stuOlePropery ole{};
        ole.document = new Document;
        ole.item = new Item;
        S::BulidOle(drawing.build(4, 0, 0, 9, 9, false), &drawing.shown, newRecord(ole));
        S::stuViewPortPropery viewport{};
        viewport.display = display;
        S::BulidViewPort(drawing.build(5, 0, 0, 9, 9, false), &drawing.shown, newRecord(viewport));
    }
};

TEST_F(OwnedThings, EndWithTheUnits) {
    drawing.index.ReSet();
    // The item is closed, removed and released while its document still exists; the document goes
    // last.
    EXPECT_THAT(events, testing::ElementsAre("image", "data", "close 1", "remove", "release", "document"));
    EXPECT_EQ(KyDisplay::TraitsSearchSpace(display), nullptr) << "a viewport's display";
}

TEST_F(OwnedThings, EndOnceWhenFreedEarly) {
    // Covers owner-drawn data as well as images, but leaves the document and its item alone.
    drawing.index.FreeAllImageData();
    EXPECT_THAT(events, testing::ElementsAre("image", "data"));
    drawing.index.FreeAllOleData();
    // The two events from before plus close, remove, release and document. The calls that follow
    // must add none, as everything has already ended.
    EXPECT_EQ(events.size(), 6u);
    drawing.index.FreeAllImageData();
    drawing.index.ReSet();
    EXPECT_EQ(events.size(), 6u);
}

// Many owner-drawn objects remove their entity when they are released; others tidy up the whole drawing.
TEST(OwnerDrawn, MayUseTheIndexWhileItIsReleased) {
    // These are static because freeCallback is a plain function pointer: its lambda cannot capture
    // and can reach only objects that need no capture.
    static Drawing* drawing;
    static std::function<void()> release;
    static Unit* first;
    const auto add = [](std::int64_t id) { return drawing->line(id, 10, 10, 20, 20); };
    const std::function<void()> releases[] = {
        [] {
            // Null once entity 1 is gone, for instance when the call that led here has already
            // taken it out.
            const std::unique_ptr<SpaceDataForGetWithExdata> own(drawing->index.GetWithExdata(1));
            if (own) own->Del();
        },
        [] {
            Unit* own = first;
            drawing->index.DelGrapUnitAndPriPubConnection(own);
        },
        [] { drawing->index.ReSet(); },
        [] { drawing->select(0, 0, 100, 100) ? drawing->select(0, 0, 100, 100)->Del() : void(); },
    };
    const std::function<void(Unit*)> ends[] = {
        [](Unit* unit) { drawing->index.DelGrapUnitAndPriPubConnection(unit); },
        [](Unit*) { drawing->select(0, 0, 100, 100)->Del(); },
        [](Unit*) { drawing->index.ReSet(); },
        [](Unit*) { drawing->index.FreeAllImageData(); },
        [](Unit* unit) { drawing->index.Free(unit, true, nullptr); },
    };
    // Every reaction of a callback meets every way of ending a unit, 4 * 5 = 20 rounds, each in a
    // fresh drawing.
    for (const auto& useIndex : releases)
        for (const auto& end : ends) {
            SCOPED_TRACE(testing::Message() << &useIndex - releases << ", " << &end - ends);
            Drawing current;
            drawing = &current;
            int released = 0;
            release = [&] {
                if (released++ == 0) useIndex(), add(7);
            };
            Unit* unit = first = add(1);
            for (int i = 0; i < 2; ++i) {
                S::stuOwnerDrawPropery owner{};
                owner.userData = &current;
                owner.freeCallback = [](void*) { return release(), true; };
                // Both owner-drawn units belong to entity 1 and are linked to the unit before
                // them, so the entity consists of the line and these two. The variable ends up
                // with the last one.
                unit = drawing->build(1, 30, 30, 40, 40, false, unit);
                S::BulidOwnerDrawPropery(unit, &drawing->shown, newRecord(owner));
                drawing->index.AddGraphUnit(unit);
            }
            end(unit);
            // Forty new lines show that the index still takes and draws units after being changed
            // in the middle of a release.
            for (int id = 100; id < 140; ++id) add(id);
            const Ids drawn = drawing->drawn();
            EXPECT_EQ(std::ranges::count_if(drawn, [](std::int64_t id) { return id >= 100; }), 40);
            EXPECT_EQ(std::ranges::count(drawn, 7), 1) << "drawn meanwhile";
            drawing->index.ReSet();
            // Checked only after ReSet, so an object that the chosen way of ending left alone has
            // had its turn too. Exactly 2 means that neither was skipped or released twice.
            EXPECT_EQ(released, 2);
            EXPECT_THAT(drawing->drawn(), testing::IsEmpty());
        }
}

// Also when the host removes it then and builds it again: the new one keeps its data.
TEST(OwnerDrawn, LosesItsDataOnce) {
    static Drawing* drawing;
    static Ids freed;
    // A static pointer lets the callback inside the function call the function again without
    // capturing it.
    static void (*build)(std::int64_t id);
    build = [](std::int64_t id) {
        S::stuOwnerDrawPropery owner{};
        // The id itself travels in the pointer and is cast back in the callback; nothing is ever
        // read through it.
        owner.userData = reinterpret_cast<void*>(id);
        owner.freeCallback = [](void* data) {
            const auto own = reinterpret_cast<std::int64_t>(data);
            freed.push_back(own);
            const std::unique_ptr<SpaceDataForGetWithExdata> unit(drawing->index.GetWithExdata(own));
            // Removing the unit here must not call back again for the same data, and the newly
            // built unit must keep its own. The limit of nine stops the rebuilding if that fails,
            // so the test ends with a wrong list instead of running on.
            if (unit && freed.size() < 9) unit->Del(), build(own);
            return true;
        };
        S::BulidOwnerDrawPropery(drawing->build(id, 30, 30, 40, 40, false), &drawing->shown, newRecord(owner));
    };
    Drawing current;
    drawing = &current;
    for (const int id : {1, 2, 3}) build(id);
    drawing->index.FreeAllImageData();
    EXPECT_THAT(freed, testing::ElementsAre(1, 2, 3));
}

TEST(OwnerDrawn, MayChangeHighlightsWhileTheIndexIsEmptied) {
    static Unit* marked;
    Drawing drawing;
    S::stuOwnerDrawPropery owner{};
    owner.userData = &drawing;
    // Runs in the middle of ReSet and writes to unit 2, so that unit's memory must still be valid
    // at this moment, whatever the order in which units are taken down.
    owner.freeCallback = [](void*) { return S::SetEntityDisplayDataVirtualFalg(marked, false), true; };
    S::BulidOwnerDrawPropery(drawing.build(1, 30, 30, 40, 40, false), &drawing.shown, newRecord(owner));
    marked = drawing.line(2, 10, 10, 20, 20);
    S::SetEntityDisplayDataVirtualFalg(marked, true);
    drawing.index.ReSet();
    // A new highlight after the emptying shows that the set of highlighted units is still sound:
    // only 3 may be in it, with no trace of unit 2.
    S::SetEntityDisplayDataVirtualFalg(drawing.line(3, 10, 10, 20, 20), true);
    Unit* highlighted;
    drawing.index.GetForDisplayOnlyVirtual(0, 0, 99, 99, highlighted);
    EXPECT_THAT(idsOf(highlighted), testing::ElementsAre(3));
}

TEST(OwnerDrawn, MayReplaceAUnitWhileTheIndexIsEmptied) {
    static Unit* old;
    Drawing drawing;
    S::stuOwnerDrawPropery owner{};
    owner.userData = &drawing;
    owner.freeCallback = [](void* data) {
        Drawing& here = *static_cast<Drawing*>(data);
        // Added while ReSet is under way, so it belongs to the new content and must survive,
        // whereas the old unit removed next must not be freed a second time by ReSet.
        here.line(3, 10, 10, 20, 20);
        here.index.DelGrapUnitAndPriPubConnection(old);
        return true;
    };
    S::BulidOwnerDrawPropery(drawing.build(1, 30, 30, 40, 40, false), &drawing.shown, newRecord(owner));
    old = drawing.line(2, 10, 10, 20, 20);
    drawing.index.ReSet();
    EXPECT_THAT(drawing.drawn(), testing::ElementsAre(3));
}

}  // namespace
