// One drawing with every primitive, built into a display and read back through its index.
#include <map>

#include "inc/KyExtents.h"
#include "platform/embed.h"
#include "platform/vector.h"
#include "tests/builder/Drawing.h"

namespace {
using namespace drawing;
using S = SpaceData;
using G = GraphUnitOpt;
using platform::test::Resource;

// Shared by everything below that counts an end. One pass of buildEverything hands over three
// counted things, a picture, a document and an owner-draw callback, so the tests set this to 0
// before a pass and expect 3 after it.
int ended = 0;
struct Document : COleDocument {
    ~Document() override { ++ended; }
};
// Its end isn't counted; only the document that goes with it raises ended.
struct Item : COleClientItem {
    BOOL Draw(CDC*, const RECT*, int) override { return TRUE; }
};
struct Picture : Gdiplus::Image {
    ~Picture() override { ++ended; }
};
// The comma raises the counter first and then yields true. The pointer must be that of an int, as
// it is cast without a check.
bool release(void* count) { return ++*static_cast<int*>(count), true; }

// The extents come from the points themselves, so a loop and its box can't disagree.
G::stuLoop loop(const Points& points, int type = 0) {
    G::stuLoop loop;
    KyExtents box;
    for (const KtGePoint2d& p : points) loop.points.append(p), box.addPoint(p);
    loop.minX = box.minPoint().x, loop.minY = box.minPoint().y;
    loop.maxX = box.maxPoint().x, loop.maxY = box.maxPoint().y;
    loop.loopType = type;
    return loop;
}

// Every primitive, an entity each. made(kind, place, geometry) ends the entity; the place is the unit's box, its class
// of the display order and its draw order.
template <class Made>
void buildEverything(G& b, Ky::stuDisplayParam& look, Made made) {
    // Given from right to left but read back from its left end: 10,20 to 5,40 becomes 5,40 to
    // 10,20.
    b.Line(KtGePoint2d(10, 20), KtGePoint2d(5, 40));
    made(S::kLine, "5,20 10,40 1 7", "5,40 10,20");

    // Cut at the square's border: halfway along, at x = 0, y is 10. The height 9 leaves no trace.
    b.Line(KtGePoint3d(-10, 0, 9), KtGePoint3d(10, 20, 9));
    made(S::kLine, "0,10 10,20 1 7", "0,10 10,20");

    // Falls below y = 0 at 20,0 and comes back at 40,0, so one polyline becomes two runs.
    b.Lines({{10, 10}, {20, 10}, {20, -10}, {40, -10}, {40, 30}}, false, false);
    made(S::kLines, "10,0 40,30 1 7", "10,10 20,10 20,0 | 40,0 40,30");

    // A circle wholly inside keeps its centre and the offsets of one quarter, 35 being 50 times
    // the cosine of 45 degrees without its fraction. The next one crosses x = 0 and needs its
    // points written out, in two runs.
    b.circle({100, 100, 0}, 50);
    made(S::kQuarteredDisperseCircle, "50,50 150,150 1 7", "100,100 + 50,0 35,35 0,50");

    b.circle({0, 100, 0}, 50);
    made(S::kDisperseCircle, "0,50 50,150 1 7", "50,100 35,135 0,150 0,150 | 0,50 0,50 35,64 50,100");

    b.Ellipse({100, 100}, 50, 20, M_PI / 2);
    made(S::kQuarteredDisperseEllipse, "80,50 120,150 1 7", "100,100 + 0,50 -14,35 -20,0");

    // The box reaches about 50 from the centre, the long half-axis, although the turned outline
    // reaches only about 38. A box may be larger than its shape.
    b.Ellipse({100, 100}, 50, 20, M_PI / 4);
    made(S::kDisperseEllipse, "50,50 149,149 1 7", "135,135 115,135 85,114 65,85 64,64 84,65 114,85 135,114 135,135");

    // Runs from 5.5 through zero to 1 radian, so its rightmost point is 150 at angle 0 and not one
    // of its ends.
    b.Arc({100, 100}, 50, 5.5, 1);
    made(S::kDisperseArc, "127,64 150,142 1 7", "135,64 150,100 135,135 127,142");

    // Only the box is cut at the border here; the geometry keeps the end at -10,0.
    b.SelectLine({-10, 0, 0}, {10, 20, 0});
    made(S::kSelectLine, "0,10 10,20 1 7", "-10,0 10,20");

    b.ThickLine({10, 10}, {40, 30}, 5);
    made(S::kThickLine, "10,10 40,30 2 7", "width 5");

    b.ThickLines({{10, 10}, {40, 30}, {70, 10}}, 5);
    made(S::kThickLines, "10,10 70,30 2 7", "10,10 40,30 70,10 width 5");

    b.ThicksLine({10, 10}, {40, 10}, {50, 30}, {20, 30});
    made(S::kThicksLine, "10,10 50,30 2 7", "10,10 40,10 50,30 20,30");

    b.SolidFill({loop({{10, 10}, {90, 10}, {90, 90}}), loop({{70, 20}, {80, 20}, {80, 30}}, 1),
                 loop({{-5, 5}, {5, 5}, {5, 9}})},
                -5, 5, 90, 90, true, 128, false);
    made(S::kSolidFill, "0,5 90,90 2 7",
         "loop 10,10 90,10 90,90; hole 70,20 80,20 80,30; loop -5,5 5,5 5,9 leaves; 1 128 0");

    // The second segment is turned to start at its left end, the third lies left of the square and
    // is dropped, and the fourth is cut at x = 0, where y is 20.
    b.PatternFill(0, 0, 50, 50, {{10, 10, 40, 20}, {40, 30, 10, 30}, {-9, 5, -1, 5}, {-10, 0, 10, 40}});
    made(S::kPatternFill, "0,0 50,50 2 7", "10,10 40,20 10,30 40,30 0,20 10,40");

    b.PlLineFill({{10, 10}, {50, 10}, {50, 20}, {10, 20}}, 10.5, {10, 15}, {50, 15}, {10, 10}, {50, 20});
    made(S::kPlLineFill, "10,10 50,20 1 7", "10,10 50,10 50,20 10,20 centre 10,15 50,15 width 10");

    // The outline is cut at y = 0, but the centre line at y = -5 lies wholly outside. Both its
    // ends read back as one number far from the fill instead of as points on the border.
    b.PlLineFill({{10, -15}, {50, -15}, {50, 5}, {10, 5}}, 20, {10, -5}, {50, -5}, {10, -15}, {50, 5});
    made(S::kPlLineFill, "10,0 50,5 1 7",
         "10,0 50,0 50,5 10,5 centre 1073741826,1073741826 1073741826,1073741826 width 20");

    // The second piece lies left of x = 0 and is dropped, while the box given for the whole is cut
    // to start at 0.
    b.PlDashedLineFill({{10, 10, 20, 10, 20, 14, 10, 14, 10, 10, 20, 14, 10, 12, 20, 12},
                        {-9, 10, -4, 10, -4, 14, -9, 14, -9, 10, -4, 14, -9, 12, -4, 12}},
                       {-9, 10}, {20, 14}, 4, nullptr);
    made(S::kPlDashedLineFill, "0,10 20,14 1 7", "10,10 20,10 20,14 10,14 centre 10,12 20,12; width 4");

    b.PlArcFill({100, 100}, 50, 0, 1, {{145, 100}, {155, 100}, {127, 142}}, 10, {127, 100}, {155, 142});
    made(S::kPlArcFill, "127,100 155,142 1 7", "145,100 155,100 127,142 width 10 arc 150,100 135,135 127,142");

    // The draw order is one below the look's 7, as it is for the owner-drawn and OLE units.
    b.PermanentGrid({30, 40, 0}, 5, 0xFF);
    made(S::kPermanentGrid, "30,40 30,40 1 6", "5 in ff");

    b.OwnerDraw({50, 40}, {20, 60}, &ended, nullptr, release, true, false);
    made(S::kOwnerDraw, "20,40 50,60 1 6", "35,50 10");

    // A variable and not a temporary, because the call may change it: afterwards it is null
    // exactly when no unit was made.
    Gdiplus::Image* image = new Picture;
    b.Image({10, 40}, {10, 10}, {50, 10}, {50, 40}, image, {{10, 10}, {50, 10}, {50, 40}});
    EXPECT_EQ(image != nullptr, b.GetLastGraphUnitData() != nullptr);
    made(S::kImage, "10,10 50,40 2 7", "10,40 10,10 50,10 50,40 clip 10,10 50,10 50,40");

    b.Ole({10, 40}, {10, 10}, {50, 10}, {50, 40}, new Document, new Item);
    made(S::kOle, "10,10 50,40 1 6", "10,40 10,10 50,10 50,40");

    KtArray<KtGePoint3d> boundary;
    for (const KtGePoint3d& p : {KtGePoint3d(20, 20, 0), KtGePoint3d(80, 20, 0), KtGePoint3d(50, 80, 0)})
        boundary.append(p);
    // The new display passes to the unit. Nothing here releases it, and the tests' memory counts
    // would show it if the unit didn't.
    b.ViewPort({90, 90, 0}, {10, 10, 0}, boundary, KyDisplay::InitDisplay(nullptr), 2.5);
    made(S::kViewPort, "10,10 90,90 1 7", "10,10 90,90 value 2.5 boundary 20,20 80,20 50,80");

    b.ShxText({100, 100}, L"-", G::kTextLeft, G::kTextBase, 0, 0, 21, 0, 1, 0, false, false, false, nullptr);
    made(S::kShxText, "100,100 108,121 1 7", "102,107 108,107");

    // Takes the same arguments as the call before but keeps fractions: 102.1,107.728 where the
    // other has 102,107.
    b.ShxTextEx({100, 100}, L"-", G::kTextLeft, G::kTextBase, 0, 0, 21, 0, 1, 0, false, false, false, nullptr);
    made(S::kShxTextEx, "100,100 108,121 1 7", "102.1,107.728 108.904,107.728");

    b.TrueTypeText({100, 100}, L"-", G::kTextLeft, G::kTextBase, L"DejaVu Sans", false, 0, 0, 0, 1493, 0, 1, false,
                   false, false, nullptr);
    made(
        S::kTrueTypeFill, "100,100 835,2138 1 7",
        "199.53,739.978 735.997,739.978 199.53,739.978 735.997,739.978 735.997,576.749 735.997,739.978 735.997,576.749 "
        "199.53,576.749 735.997,576.749 199.53,576.749 199.53,739.978 199.53,576.749 199.53,739.978");

    // A dash of 4000 and a gap of 1000. The line of 10000 would end in its second gap, so that gap
    // is drawn, from 9100 to 10100, to reach the end.
    look.patternLength = 5000;
    look.dashPattern = {4000, -1000};
    b.Line(KtGePoint2d(100, 100), KtGePoint2d(100, 10100));
    made(S::kDashedLine, "100,100 100,10100 1 7", "100,100 100,4100 100,5100 100,9100 100,9100 100,10100");
    b.circle({100, 100, 0}, 5000);
    made(S::kDashedLine, "0,0 5100,5100 1 7",
         "5100,100 4430,2600 4430,2600 3431,3598 2724,4305 2600,4430 2600,4430 100,5100 100,5100 0,5073 5073,0 "
         "5100,100");

    look.dashPattern.clear();
    look.complexLineType.resize(2);
    look.complexLineType[0].length = 4000;
    // Negative lengths are gaps. This one carries the text as well, whose stroke at y = 4394 lies
    // in the first gap, 4100 to 5100.
    look.complexLineType[1].length = -1000;
    look.complexLineType[1].type = 3;
    look.complexLineType[1].text = L"-";
    look.complexLineType[1].scale = 1000;
    b.Lines({{100, 100}, {100, 10100}}, true, false);
    made(S::kDashedLine, "100,100 100,10100 1 7",
         "100,100 100,4100 100,5100 100,9100 100,9100 100,10100 with 180,4394 439,4394");
    // The look outlives this call, and some tests pass it in again, where the first lines must be
    // solid once more.
    look.complexLineType.clear();
}

std::string placeOf(const Unit& u) {
    // The shift binds tighter than the mask, so this takes bits 16 and 17: flags of 0x20000 give
    // 2. The format must match the place strings above exactly.
    std::ostringstream out;
    out << u.x1 << ',' << u.y1 << ' ' << u.x2 << ',' << u.y2 << ' ' << (u.flags >> 16 & 3) << ' ' << u.drawOrder;
    return out.str();
}

// What the fonts keep of their glyphs isn't the drawing's.
long long memoryWithFonts() {
    {
        // A first pass makes the fonts load their glyphs. The drawing is gone before the count, so
        // what remains is the baseline for later passes.
        Drawing d;
        buildEverything(d.builder, d.look, [&](auto...) { d.begin(1); });
    }
    ended = 0;
    return platform::test::live(Resource::pool);
}

TEST(Builder, EachPrimitive) {
    struct Expected {
        S::GraphUnitKind kind;
        std::string place, geometry;
    };
    std::vector<Expected> expected;
    const long long before = memoryWithFonts();
    {
        Drawing d;
        d.look.drawOrder = 7;
        buildEverything(d.builder, d.look, [&](S::GraphUnitKind kind, const char* place, const char* geometry) {
            expected.push_back({kind, place, geometry});
            // Numbers the entity for the next unit. After the first push this is 2, so expected[i]
            // belongs to entity i + 1.
            d.begin(static_cast<int>(expected.size()) + 1);
        });
        std::vector<Unit*> chains;
        std::map<std::size_t, const Unit*> found;
        KyDisplay::TraitsSearchSpace(d.display)->GetForDisplayNoVirtual(0, 0, kSide, kSide, chains);
        // A result can head a chain of further ones. The map sorts them by entity, as the search
        // needn't return them in the order they were built.
        for (const Unit* u : chains)
            for (; u; u = u->nextResult) found[static_cast<std::size_t>(u->exdata)] = u;
        for (std::size_t i = 0; i < expected.size(); ++i) {
            SCOPED_TRACE(expected[i].geometry);
            // A missing entity gives a null pointer here, which the assertion catches before it is
            // used.
            const Unit* const unit = found[i + 1];
            ASSERT_TRUE(unit);
            EXPECT_EQ(unit->kind(), expected[i].kind);
            EXPECT_EQ(unit->graphProperty(), &d.property);
            EXPECT_EQ(placeOf(*unit), expected[i].place);
            EXPECT_EQ(geometry(*unit), expected[i].geometry);
        }
    }
    EXPECT_EQ(ended, 3) << "the units owned what the host gave them";
    EXPECT_EQ(platform::test::live(Resource::pool), before);
}

// Near views need many points for a round one. Without its boundary a viewport would show all around it, too.
TEST(Builder, ViewPortsKeepLongBoundaries) {
    Drawing d;
    KtArray<KtGePoint3d> boundary;
    for (int i = 0; i < 36001; ++i) boundary.append({i % 100 * 1.0, i / 400.0, 0});
    d.builder.ViewPort({10, 10, 0}, {90, 90, 0}, boundary, KyDisplay::InitDisplay(nullptr), 1);
    EXPECT_EQ(d.record<S::stuViewPortPropery>().boundaryCount, 36001u);
}

TEST(Builder, NothingIsLowerThanTheLowestDrawOrder) {
    Drawing d;
    d.look.drawOrder = INT64_MIN;
    // Owner-drawn because such a unit goes one below the look's order, which would overflow from
    // INT64_MIN.
    d.builder.OwnerDraw({50, 40}, {20, 60}, &d, nullptr, nullptr, true, false);
    EXPECT_EQ(d.unit()->drawOrder, INT64_MIN);
}

// What a unit would have owned ends at once, and nothing is left over.
TEST(Builder, OutsideTheSquare) {
    const long long before = memoryWithFonts();
    Drawing d;
    // From just outside to beyond the range of any integer. NaN is false in every ordered
    // comparison, so a test for being too large doesn't catch it.
    for (const double far : {1e4, 1e300, double(INFINITY), double(NAN)}) {
        d.builder.GetViewData()->SetDxy1(far, 0);
        ended = 0;
        buildEverything(d.builder, d.look, [&](auto...) {
            EXPECT_FALSE(d.unit());
            d.begin(1);
        });
        // Ownership passes with the call, whether or not a unit comes of it.
        EXPECT_EQ(ended, 3) << far;
        d.builder.OwnerDraw({50, 40}, {20, 60}, &ended, nullptr, nullptr, true, false);  // nobody to tell
        // Compared while the drawing still lives, so a builder without units may hold nothing from
        // the pool.
        EXPECT_EQ(platform::test::live(Resource::pool), before);
    }
}

TEST(Builder, WithoutADisplayBuildsNothing) {
    platform::test::expect({L"display", L"unit"});
    const long long before = memoryWithFonts();
    Drawing d;
    // A handle that was valid once. The builder has to tell it from a live one, not just from
    // null.
    void* const gone = KyDisplay::InitDisplay(nullptr);
    KyDisplay::Release(gone);
    for (void* const display : {static_cast<void*>(nullptr), gone}) {
        ended = 0;
        G builder(display, true);
        builder.SetDisplayParam(&d.look);
        buildEverything(builder, d.look, [&](auto...) { EXPECT_FALSE(builder.GetLastGraphUnitData()); });
        EXPECT_EQ(ended, 3);
    }
    EXPECT_EQ(platform::test::live(Resource::pool), before);
    KyDisplay::TraitsSearchSpace(d.display)->AddGraphUnit(nullptr);
}

// A builder that gives its units to whoever derives from it.
struct Collector : G {
    explicit Collector(void* display) : G(display, false) {}
    ~Collector() {
        // These units never enter a display, so nobody else frees them.
        for (Unit* unit : units) FreeGraphUnitStatic(unit);
    }
    void OnAddGraphUnitData(Unit* unit) override { units.push_back(unit); }
    std::vector<Unit*> units;
};

// Whichever piece of memory can't be had: the unit lacks a part or isn't made, and nothing is lost.
TEST(Builder, WithoutMemory) {
    platform::test::expect({L"unit && graphProperty && record", L"isComplete"});
    const long long before = memoryWithFonts();
    Drawing d;
    int failing = 0;
    // Each round fails a later request than the one before, until a round gets through without a
    // failure.
    for (bool hasFailed = true; hasFailed;) {
        ended = 0;
        {
            // Made before the failure is set, and gone at the end of the block, so that its units
            // are freed before the counts are compared.
            Collector builder(d.display);
            platform::test::fail(Resource::pool, ++failing);
            builder.SetDisplayParam(&d.look);
            buildEverything(builder, d.look, [&](auto...) {
                builder.ReInitOpt(1);
                // Given again after each ReInitOpt, as for a new entity.
                builder.SetDisplayParam(&d.look);
            });
            hasFailed = !platform::refused(Resource::pool);
            platform::test::fail(Resource::pool, 0);
        }
        // Asserts rather than expects, so the first bad round ends the test and names its request.
        ASSERT_EQ(ended, 3) << failing;
        ASSERT_EQ(platform::test::live(Resource::pool), before) << failing;
    }
    // Guards against a loop that stops early and so proves nothing.
    EXPECT_GT(failing, 100) << "as many as there are";
}
}  // namespace
