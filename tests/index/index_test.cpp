// Units filed, found, changed and removed.
#include <deque>
#include <functional>
#include <limits>
#include <map>
#include <optional>
#include <random>
#include <set>

#include "exgeo/ExGeoImp.h"
#include "inc/PooledRecords.h"
#include "platform/message.h"
#include "platform/test.h"
#include "tests/index/Drawing.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The index covers coordinates from 0 to this value in both directions. What lies beyond is cut
// off or gets no unit.
constexpr double kSquare = SpaceData::c_uiX2;
constexpr double kCell = kSquare / 8;  // of the root space
constexpr double kInfinity = std::numeric_limits<double>::infinity();
constexpr double kNaN = std::numeric_limits<double>::quiet_NaN();

// ---- Beside a plain list --------------------------------------------------------------------------------------------

struct Plain {
    double x1, y1, x2, y2;
    std::int64_t entity;
    bool highlighted;
    // The comparisons are strict, as in the index: boxes that merely touch do not overlap. A box
    // from 10 to 20 is not met by a window that starts at 20.
    bool overlaps(const Plain& w) const { return x1 < w.x2 && w.x1 < x2 && y1 < w.y2 && w.y1 < y2; }
};

// Entities of one to three lines, most of them small and many in one corner, live and die in both.
class BesideAList : public testing::Test {
protected:
    // The fixed seed makes every run go through the same steps, so a failure can be repeated. A
    // further draw anywhere changes all that follow it.
    std::mt19937 random{5};
    Drawing drawing;
    std::deque<Plain> list;
    // One unit is enough to reach the whole entity, since removing and highlighting follow the
    // links between its units.
    std::map<std::int64_t, Unit*> entities;  // by one of their units

    // A whole number from 0 up to, but not including, most. So upTo(2) is a toss between 0 and 1,
    // and upTo(3) is 0 in one case of three.
    double upTo(double most) { return std::floor(std::uniform_real_distribution<double>(0, most)(random)); }
    // Coordinates are whole numbers, because the index cuts off fractions and the list would not.
    // They start at 1 to keep off the edge of the square, where a line is made but never found.
    // Sides are at least 1 long, and one toss chooses between large and tiny boxes, another
    // between the wide square and one crowded corner.
    Plain box(double most) {
        const double side = upTo(2) ? most : most / 1000, extent = upTo(2) ? kSquare * 0.7 : kCell / 1000;
        const double x = 1 + upTo(extent), y = 1 + upTo(extent);
        return {x, y, x + 1 + upTo(side), y + 1 + upTo(side), 0, false};
    }
    void add(std::int64_t entity) {
        Unit* last = nullptr;
        for (double n = 1 + upTo(3); n > 0; --n) {
            Plain p = box(kCell / 50);
            p.entity = entity;
            // Handing over the line before it links the new one to the same entity. The first gets
            // null and starts the entity.
            last = drawing.line(entity, p.x1, p.y1, p.x2, p.y2, last);
            list.push_back(p);
        }
        entities[entity] = last;
    }
    void remove(std::int64_t entity) {
        drawing.index.DelGrapUnitAndPriPubConnection(entities[entity]);
        entities.erase(entity);
        std::erase_if(list, [=](const Plain& p) { return p.entity == entity; });
    }
    void highlight(std::int64_t entity, bool on) {
        SpaceData::SetEntityDisplayDataVirtualFalg(entities[entity], on);
        for (Plain& p : list)
            if (p.entity == entity) p.highlighted = on;
    }
    void move(const Plain& w, double by) {
        const auto found = drawing.select(w.x1, w.y1, w.x2, w.y2);
        if (!found) return;
        const Ids moved = idsOf(found);
        found->Move(by, by);
        // The cursor moves whole entities, also those of their lines that lie outside the window.
        // The list therefore goes by the entity and not by the overlap of each line.
        for (Plain& p : list)
            if (std::ranges::find(moved, p.entity) != moved.end()) p.x1 += by, p.y1 += by, p.x2 += by, p.y2 += by;
    }

    void compare(const Plain& w) {
        // Multisets, since the display and the query for units give an entity once for each line
        // hit. The set below is for select, which names an entity once.
        std::multiset<std::int64_t> plain, highlighted, units;
        std::set<std::int64_t> found;
        for (const Plain& p : list) {
            if (!p.overlaps(w)) continue;
            (p.highlighted ? highlighted : plain).insert(p.entity);
            units.insert(p.entity);
            found.insert(p.entity);
        }
        // The list knows nothing of the order in which the index files units, so both sides are
        // sorted before they are compared. Order has tests of its own further down.
        const auto sorted = [](const Ids& ids) { return std::multiset<std::int64_t>(ids.begin(), ids.end()); };
        std::vector<Unit*> chains;
        Unit* above;
        ASSERT_TRUE(drawing.index.GetForDisplayAndVirtual(w.x1, w.y1, w.x2, w.y2, chains, above));
        ASSERT_EQ(sorted(idsOf(chains[1])), plain);
        const Ids inTheirOrder = idsOf(above);
        ASSERT_EQ(sorted(inTheirOrder), highlighted);
        // The query for highlights alone must return whether there are any, and give them in the
        // same order as the query that fetched them together with the rest.
        ASSERT_EQ(drawing.index.GetForDisplayOnlyVirtual(w.x1, w.y1, w.x2, w.y2, above), !highlighted.empty());
        ASSERT_EQ(idsOf(above), inTheirOrder);
        ASSERT_EQ(sorted(idsOf(drawing.units(w.x1, w.y1, w.x2, w.y2))), units);
        ASSERT_EQ(sorted(idsOf(drawing.select(w.x1, w.y1, w.x2, w.y2))), sorted(Ids(found.begin(), found.end())));
    }
    void comparePick() {
        // Aims at the middle of a line that exists, so that most picks have something to hit. The
        // list must not be empty here.
        const Plain& some = list[static_cast<std::size_t>(upTo(static_cast<double>(list.size())))];
        const double x = std::floor((some.x1 + some.x2) / 2), y = std::floor((some.y1 + some.y2) / 2);
        // Entities get rising numbers and later ones are drawn on top, so the largest number near
        // the point is the one to expect. Numbers start at 1, which leaves 0 free for no hit.
        std::int64_t top = 0;
        for (const Plain& p : list)
            if (KyT::PointOnLine(p.x1, p.y1, p.x2, p.y2, x, y, 500)) top = std::max(top, p.entity);
        const Unit* const picked = drawing.pick(x, y, 500);
        ASSERT_EQ(picked ? picked->exdata : 0, top);
    }
};

// So many queries that their stamps start again several times.
TEST_F(BesideAList, GivesTheSameAnswers) {
    std::int64_t next = 1;
    for (int round = 0; round < 20; ++round) {
        while (entities.size() < 2000) add(next++);
        // Every turn asks the index six times: four queries in compare, one pick and one selection
        // to move. That makes 20 * 20 * 6 = 2400 queries against 255 stamps.
        for (int i = 0; i < 20; ++i) {
            // A fatal failure inside a helper ends the helper alone. Without this wrapper the loop
            // would go on with a list and an index that have already parted.
            ASSERT_NO_FATAL_FAILURE(compare(box(kCell * 2)));
            ASSERT_NO_FATAL_FAILURE(comparePick());
            move(box(kCell / 4), upTo(2) ? 700 : kCell / 100);
        }
        ASSERT_NO_FATAL_FAILURE(compare({0, 0, kSquare, kSquare, 0, false}));
        // Every third of the last 2000 numbers is visited. Two of three entities still alive there
        // are removed, and the others have their highlight set or cleared. The next round fills up
        // to 2000 again, so new units take freed places.
        for (std::int64_t id = next - 2000; id < next; id += 3)
            if (entities.contains(id)) upTo(3) ? remove(id) : highlight(id, upTo(2));
    }
}

// ---- The order in which units are met -------------------------------------------------------------------------------

struct Order : testing::Test {
    Drawing drawing;
    // A small unit in a cell of the root space, at some place in it.
    Unit* in(int column, int row, std::int64_t id, double x = 5, double y = 5) {
        // The unit is 2 wide and high, so x and y must stay below kCell - 2 for it to lie in the
        // one cell.
        return drawing.line(id, column * kCell + x, row * kCell + y, column * kCell + x + 2, row * kCell + y + 2);
    }
    // The chain of a query starts with the unit met last, so it is turned round to give the order
    // of meeting.
    Ids met() {
        Ids ids = idsOf(drawing.units(0, 0, kSquare, kSquare));
        return {ids.rbegin(), ids.rend()};
    }
    void remove(Unit* unit) { drawing.index.DelGrapUnitAndPriPubConnection(unit); }
};

TEST_F(Order, RowByRowAndWhatReachesIntoSeveralCellsFirst) {
    in(0, 1, 1);
    in(1, 0, 2);
    in(0, 0, 3);
    // Runs from x = 5 to kCell + 5 and so belongs to two cells of the first row. It was built last
    // but is met before the units that fit into one cell.
    drawing.line(4, 5, 5, kCell + 5, 8);
    EXPECT_THAT(met(), ElementsAre(4, 3, 2, 1));
}

TEST_F(Order, AFreedPlaceIsTakenNext) {
    Unit* const first = in(0, 0, 1);
    Unit* const second = in(0, 0, 2);
    in(0, 0, 3);
    // The place freed last is the first to be taken: 4 goes where 2 was, 5 where 1 was, and 6
    // finds no gap and goes to the end. Read by place, this gives 5, 4, 3, 6.
    remove(first);
    remove(second);
    for (const int id : {4, 5, 6}) in(0, 0, id);
    EXPECT_THAT(met(), ElementsAre(5, 4, 3, 6));
}

// The 33rd unit makes a space of the cell. Spaces come after the cells round them, the last one first.
TEST_F(Order, OfDividedCells) {
    // The 33 units of a cell are spread over three spots, at 5, kCell / 4 + 5 and kCell / 2 + 5,
    // with eleven units in each.
    for (const int column : {0, 1})
        for (int i = 0; i < 33; ++i) in(column, 0, 100 * column + i, (i % 3) * kCell / 4 + 5);
    in(2, 0, 300);
    // 300 lies alone in an undivided cell and comes first. Then follows the space of column 1,
    // spot by spot: 100, 103 and so on to 130, then 101 to 131 and 102 to 132. Column 0 comes last
    // in the same manner.
    Ids expected{300};
    for (const int column : {1, 0})
        for (const int third : {0, 1, 2})
            for (int i = third; i < 33; i += 3) expected.push_back(100 * column + i);
    EXPECT_EQ(met(), expected);
}

// Units in one spot end up in one of the smallest cells, whose blocks of 32 come newest first.
TEST_F(Order, OfManyUnitsInOneSpot) {
    std::vector<Unit*> units;
    for (int i = 0; i < 70; ++i) units.push_back(in(0, 0, i));
    // The 70 units fill two blocks of 32 and begin a third with 6. The newest block is met first,
    // but within a block the order is that of building: 64 to 69, 32 to 63, 0 to 31.
    Ids expected;
    for (const auto& [from, to] : {std::pair(64, 70), {32, 64}, {0, 32}})
        for (int i = from; i < to; ++i) expected.push_back(i);
    EXPECT_EQ(met(), expected);

    remove(units[3]);
    remove(units[40]);
    // 100 takes the place of 40, which was freed last, and 101 that of 3. With no gap left, 102
    // joins the newest block after its six units, hence the insertion at position 6.
    for (const int id : {100, 101, 102}) in(0, 0, id);
    std::ranges::replace(expected, 40, 100);
    std::ranges::replace(expected, 3, 101);
    expected.insert(expected.begin() + 6, 102);
    EXPECT_EQ(met(), expected);
}

// ---- Making units ---------------------------------------------------------------------------------------------------

struct Made {
    bool isLine;
    double x1, y1, x2, y2;
    std::optional<std::array<unsigned, 4>> box;  // none: no unit
    unsigned flags = 0;
    // Whether a query over the whole square finds the unit once it has been added.
    bool filed = true;
};

TEST(MakingUnits, CutsThemToTheSquare) {
    constexpr unsigned top = SpaceData::c_uiX2;
    constexpr unsigned reversed = SpaceData::c_uiFlagLineReversed, clipped = SpaceData::c_uiFlagLineClipped;
    using Box = std::array<unsigned, 4>;
    // A line from (0, 10) to (10, 0) gets the box 0, 0, 10, 10, which alone would mean the rising
    // diagonal, so a flag records the falling one. The direction is not kept: the same line drawn
    // backwards gives the same unit. Fractions are cut off, so 3.9 becomes 3. Boxes that are not
    // lines are cut to the square without a flag, and infinite or undefined coordinates yield no
    // unit.
    const Made cases[] = {
        {true, -10, 5, 10, 5, Box{0, 5, 10, 5}, clipped},
        {true, 0, 10, 10, 0, Box{0, 0, 10, 10}, reversed},
        {true, 10, 0, 0, 10, Box{0, 0, 10, 10}, reversed},
        {true, 3.9, 4.9, 3.9, 4.9, Box{3, 4, 3, 4}},
        {true, -10, -5, -1, -1, {}},
        {true, 0, 5, 0, 9, Box{0, 5, 0, 9}, 0, false},  // on the edge: made, but never found
        {true, top + 5.0, 5, 5, 5, Box{5, 5, top, 5}, clipped},
        {true, 5, 5, kInfinity, 5, {}},
        {true, 5, kNaN, 9, 9, {}},
        {false, 9, 2, 4, 7.5, Box{4, 2, 9, 7}},
        {false, -5, -5, kSquare * 2, 5, Box{0, 0, top, 5}},
        {false, 0, 5, 0, 9, {}},
        {false, kSquare, 0, kSquare + 5, 5, {}},
        {false, -kInfinity, 0, 5, 5, {}},
        {false, 0, 0, kNaN, 5, {}},
    };
    for (const Made& c : cases) {
        SCOPED_TRACE(testing::Message() << c.isLine << ": " << c.x1 << ", " << c.y1 << ", " << c.x2 << ", " << c.y2);
        Drawing drawing;
        Unit* const unit = drawing.build(1, c.x1, c.y1, c.x2, c.y2, c.isLine);
        ASSERT_EQ(unit != nullptr, c.box.has_value());
        if (!unit) continue;
        EXPECT_EQ((Box{unit->x1, unit->y1, unit->x2, unit->y2}), *c.box);
        // The order class that build hands in is kept beside the flags found while clipping.
        EXPECT_EQ(unit->flags, c.flags | 0x10000);
        EXPECT_EQ(unit->extent, std::max(unit->x2 - unit->x1, unit->y2 - unit->y1));
        SpaceData::BulidLine(unit, &drawing.shown);
        drawing.index.AddGraphUnit(unit);
        // The number of units is compared with a truth value, so it must be exactly 1 or 0. The
        // view is larger than the square on purpose, to show that a unit on the edge is not found
        // even then.
        EXPECT_EQ(drawing.drawn(-5, -5, kSquare + 5, kSquare + 5).size(), c.filed);
    }
}

TEST(MakingUnits, KeepsTheIdsOfItsContainers) {
    const auto idsOf = [](std::int64_t subEntity, const std::deque<std::int64_t>& containers) {
        SpaceData index;
        Unit* unit;
        index.BulidGraphUnit(false, &containers, subEntity, 0, unit, 1, 1, 2, 2, 1, true, nullptr, true, 0);
        // The ids are copied before the index ends with this scope and takes the unit along.
        return Ids(unit->ids, unit->ids + unit->idCount);
    };
    // The sub-entity comes first, followed by its containers. A zero anywhere among them leaves
    // the unit without ids.
    EXPECT_THAT(idsOf(7, {8, 9}), ElementsAre(7, 8, 9));
    EXPECT_THAT(idsOf(0, {8, 9}), IsEmpty());
    EXPECT_THAT(idsOf(7, {8, 0}), IsEmpty());
    // With the sub-entity, 65534 containers make 65535 ids, the most that fit. One more drops the
    // whole list instead of cutting it short.
    EXPECT_EQ(idsOf(7, std::deque<std::int64_t>(65534, 1)).size(), 65535u);
    EXPECT_THAT(idsOf(7, std::deque<std::int64_t>(65535, 1)), IsEmpty()) << "more than a unit can count";
    Unit* unit;
    EXPECT_TRUE(SpaceData().BulidGraphUnit(false, nullptr, 7, 0, unit, 1, 1, 2, 2, 1, true, nullptr, true, 0))
        << "without containers";
}

TEST(MakingUnits, TakesBackTheLastOne) {
    Drawing drawing;
    // Free must unlink the unit from the one before it whether or not the caller names that one.
    for (const bool named : {true, false}) {
        Unit* const first = drawing.line(1, 5, 5, 9, 9);
        Unit* const second = drawing.line(2, 20, 5, 29, 9, first);
        drawing.index.Free(second, true, named ? first : nullptr);
        EXPECT_EQ(first->next, nullptr);
        EXPECT_THAT(drawing.drawn(), ElementsAre(1)) << "the rest of the entity stays";
        drawing.index.ReSet();
    }
}

TEST(MakingUnits, TakesBackOneBetweenOthers) {
    Drawing drawing;
    Unit* const first = drawing.line(1, 5, 5, 9, 9);
    Unit* const second = drawing.line(1, 20, 5, 29, 9, first);
    Unit* third = drawing.line(1, 40, 5, 49, 9, second);
    // The neighbours have to be linked to each other again. Otherwise removing the entity through
    // its third line would leave the first behind.
    drawing.index.Free(second, true, nullptr);
    drawing.line(2, 60, 5, 69, 9);  // in its place
    // Units are drawn by their place in memory order, so 2 appears between the two lines of entity
    // 1, where the freed one was.
    EXPECT_THAT(drawing.drawn(), ElementsAre(1, 2, 1));
    drawing.index.DelGrapUnitAndPriPubConnection(third);
    EXPECT_THAT(drawing.drawn(), ElementsAre(2));
}

TEST(MakingUnits, LooseOnesBelongToTheCaller) {
    const long long before = platform::test::live(platform::Resource::pool);
    const std::deque<std::int64_t> containers{3};
    SpaceData index;
    Unit *first, *second;
    // The false before the previous unit makes the unit loose: it comes from the pool and not from
    // the index. Free has to be told the same, as its second argument says who holds the unit.
    index.BulidGraphUnit(false, &containers, 1, 0, first, 1, 1, 2, 2, 1, false, nullptr, true, 0);
    index.BulidGraphUnit(false, &containers, 1, 0, second, 1, 1, 2, 2, 1, false, first, true, 0);
    // The reset clears what the index holds. The two loose units and the link between them must
    // survive it.
    index.ReSet();
    EXPECT_EQ(second->prev, first);
    platform::test::expect({L"owns"});
    index.AddGraphUnit(second);
    EXPECT_EQ(second->cellLink, nullptr) << "the caller may free it";
    // This count is shared by all indexes, and loose units that go must not raise it.
    const std::size_t removed = SpaceData::TimesRemoved();
    index.Free(second, false, first);
    EXPECT_EQ(first->next, nullptr);
    // With the pool failing, the unit cannot be made. The call returns false and must not leave
    // the first unit linked to one that was never finished.
    platform::test::fail(platform::Resource::pool);
    EXPECT_FALSE(index.BulidGraphUnit(false, &containers, 1, 0, second, 1, 1, 2, 2, 1, false, first, true, 0));
    EXPECT_EQ(first->next, nullptr);
    index.Free(first, false, nullptr);
    // Both units were given back, and the failed attempt has kept nothing.
    EXPECT_EQ(platform::test::live(platform::Resource::pool), before);
    EXPECT_EQ(SpaceData::TimesRemoved(), removed) << "a drawing would look at all its units again";
}

// Whatever comes in, what is left lies in the square, and clipping ends.
TEST(LineClip, OfAnySegment) {
    std::mt19937_64 random(3);
    // Borders, a negative zero, the tiniest step outside, values whose differences overflow, and
    // values that are no numbers. These are the inputs on which clipping might loop or leave the
    // square.
    const double odd[] = {0, -0.0, 1, -1e-300, 0.5, kSquare, kSquare + 1e-6, -3e9, 1e200, -1e308, kInfinity, kNaN};
    const auto any = [&] {
        // Half of the values are odd ones. The others are -0.7, -0.2, 0.3, 0.8 or 1.3 times the
        // side, so that ends fall inside and on either side of the square.
        return random() % 2 ? odd[random() % std::size(odd)] : kSquare * (random() % 5 / 2.0 - 0.7);
    };
    for (int i = 0; i < 100'000; ++i) {
        const double in[] = {any(), any(), any(), any()};
        double out[4];
        SpaceData::Code code1, code2;
        const bool left = SpaceData::LineClipDoubleNoModifyParam(in[0], in[1], in[2], in[3], out[0], out[1], out[2],
                                                                 out[3], code1, code2);
        // If nothing is left, all four results hold the invalid value. An undefined number fails
        // both comparisons with the square, so it cannot slip through as a result.
        for (const double v : out)
            ASSERT_TRUE(left ? v >= 0 && v <= kSquare : v == SpaceData::c_uiInvalid)
                << in[0] << ", " << in[1] << ", " << in[2] << ", " << in[3] << ": " << v;
    }
}

// ---- Selection ------------------------------------------------------------------------------------------------------

TEST(Selection, ByTheUnitsOfAnEntity) {
    Drawing drawing;
    Unit* const first = drawing.line(1, 10, 10, 20, 20);
    drawing.line(1, 100, 10, 110, 20, first);
    drawing.line(2, 12, 10, 18, 20);
    // The second line of entity 1 lies at x = 100 to 110. A window up to 50 therefore holds one of
    // its lines but not the entity: select gives 2 alone, while the query for units also gives the
    // line of 1. A box asks for overlap of boxes, a crossing for the line itself. Corners may come
    // in any order, as in the case from 105, 50 to 50, 0.
    const struct {
        SpaceData::GetFlag flag;
        double x1, y1, x2, y2;
        Ids entities, units;
    } cases[] = {
        {SpaceData::kBox, 0, 0, 200, 50, {2, 1}, {2, 1, 1}},
        {SpaceData::kWindow, 0, 0, 200, 50, {2, 1}, {2, 1, 1}},
        {SpaceData::kWindow, 0, 0, 50, 50, {2}, {2, 1}},  // half of the first lies outside
        {SpaceData::kCross, 50, 0, 105, 50, {1}, {1}},
        {SpaceData::kCross, 10, 18, 12, 20, {}, {}},  // in the corner of a box, off its line
        {SpaceData::kBox, 10, 18, 12, 20, {1}, {1}},
        {SpaceData::kBox, 20, 0, 100, 50, {}, {}},  // touched only
        {SpaceData::kCross, 105, 50, 50, 0, {1}, {1}},
        {SpaceData::kCrossPolyline, 0, 0, 200, 50, {}, {}},  // needs a polygon
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.flag << ": " << c.x1 << ", " << c.y1 << ", " << c.x2 << ", " << c.y2);
        EXPECT_EQ(idsOf(drawing.select(c.x1, c.y1, c.x2, c.y2, c.flag)), c.entities);
        EXPECT_EQ(idsOf(drawing.units(c.x1, c.y1, c.x2, c.y2, c.flag)), c.units);
    }
    // The order is changed through the second line, yet the whole entity drops out of the
    // selection.
    SpaceData::ModifyDisplayOrder(first->next, 0);
    EXPECT_THAT(idsOf(drawing.select(0, 0, 200, 50)), ElementsAre(2)) << "the lowest class is only displayed";
}

TEST(Selection, InATurnedRectangle) {
    Drawing drawing;
    drawing.line(1, 1000, 1000, 1010, 1010);
    drawing.line(2, 1040, 1000, 1050, 1010);  // in the box round the turned rectangle only
    const auto found = [&](SpaceData::GetFlag flag) {
        // Both corners share x = 1005, so without the angle the rectangle would have no width.
        // Turned by 45 degrees, they are the lower and upper tip of a square around (1005, 1005)
        // that reaches 30 to every side along the axes.
        return idsOf(drawing.select(1005, 975, 1005, 1035, flag, M_PI / 4));
    };
    EXPECT_THAT(found(SpaceData::kCross), ElementsAre(1));
    EXPECT_THAT(found(SpaceData::kWindow), ElementsAre(1));
}

TEST(Selection, InAPolygon) {
    Drawing drawing;
    drawing.line(1, 10, 10, 20, 20);
    drawing.line(2, 60, 60, 70, 70);  // in the notch
    drawing.line(3, 5, 45, 60, 50);   // leaves it
    const std::vector<KtGePoint2d> polygon{{0, 0}, {100, 0}, {50, 40}, {40, 100}, {0, 100}};
    const auto found = [&](SpaceData::GetFlag flag, const std::vector<KtGePoint2d>& points) {
        return idsOf(Drawing::Cursor(drawing.index.Get(points, flag)));
    };
    EXPECT_THAT(found(SpaceData::kCrossPolyline, polygon), ElementsAre(3, 1));
    EXPECT_THAT(found(SpaceData::kWindowPolyline, polygon), ElementsAre(1));
    EXPECT_THAT(found(SpaceData::kBox, polygon), IsEmpty());
    EXPECT_THAT(found(SpaceData::kCrossPolyline, {{0, 0}, {100, 100}}), IsEmpty());
}

// What lies outside the square has no units, or none with points there: a window must not take the entity for whole.
TEST(Selection, OfWhatLeavesTheSquare) {
    Drawing drawing;
    Unit* const inside = drawing.line(1, 10, 10, 20, 20);
    // No unit comes of this line, but naming the previous one lets entity 1 know that a part of it
    // lies outside.
    EXPECT_FALSE(drawing.build(1, -20, 10, -10, 20, true, inside));
    Unit* const cut = drawing.line(2, -5, 30, 5, 30);
    drawing.line(3, 10, 40, 20, 40);
    // The second window reaches below the square but not to its left, where the missing parts are,
    // so entity 1 is still not whole. The third starts at -30 and takes in both the lost line at
    // -20 and the cut one at -5.
    const struct {
        double x1, y1, x2, y2;
        Ids entities, units;
    } cases[] = {
        {0, 0, 50, 50, {3}, {3, 1}},
        {1, -30, 50, 50, {3}, {3, 1}},
        {-30, 0, 50, 50, {3, 2, 1}, {3, 2, 1}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.x1 << ", " << c.y1);
        EXPECT_EQ(idsOf(drawing.select(c.x1, c.y1, c.x2, c.y2, SpaceData::kWindow)), c.entities);
        EXPECT_EQ(idsOf(drawing.units(c.x1, c.y1, c.x2, c.y2, SpaceData::kWindow)), c.units);
        // A quarter turn leaves the rectangle between the same corners as it is, so the way
        // through turned rectangles must give the same entities.
        EXPECT_EQ(idsOf(drawing.select(c.x1, c.y1, c.x2, c.y2, SpaceData::kWindow, M_PI / 2)), c.entities);
        const std::vector<KtGePoint2d> polygon{{c.x1, c.y1}, {c.x2, c.y1}, {c.x2, c.y2}, {c.x1, c.y2}};
        EXPECT_EQ(idsOf(Drawing::Cursor(drawing.index.Get(polygon, SpaceData::kWindowPolyline))), c.entities);
        const bool isWhole = c.x1 < 0;
        EXPECT_EQ(drawing.index.isNeedGetForWindow(c.x1, c.y1, c.x2, c.y2, cut), isWhole);
        EXPECT_EQ(drawing.index.isNeedGetForWindowPolyline(polygon, cut), isWhole);
        const KtGeMatrix2d quarter = KtGeMatrix2d::rotation(-M_PI / 2);  // takes (x, y) to (y, -x)
        // The window is handed over in turned coordinates. From -30, 0 to 50, 50 it becomes 0, -50
        // to 50, 30, since x and y change places and the new y is the old x negated.
        EXPECT_EQ(drawing.index.isNeedGetForWindowForRotation(c.y1, -c.x2, c.y2, -c.x1, quarter, cut), isWhole);
    }
}

TEST(Selection, OfWhatTouchesAPolygon) {
    Drawing drawing;
    const std::vector<KtGePoint2d> square{{0, 0}, {10, 0}, {10, 10}, {0, 10}};
    // The border belongs to the polygon for a crossing, unlike for a box, where touching is not
    // enough. The line from (5, 15) to (15, 5) meets the square in its corner (10, 10) and nowhere
    // else.
    const std::array<double, 4> touching[] = {
        {10, 5, 10, 5}, {5, 10, 5, 10}, {10, 10, 10, 10},  // points
        {10, 5, 20, 5}, {5, 20, 5, 10}, {10, 10, 20, 30}, {5, 15, 15, 5}, {10, 10, 10, 20}, {5, 5, 5, 5},
    };
    for (const auto& [x1, y1, x2, y2] : touching) {
        Unit* const line = drawing.line(1, x1, y1, x2, y2);
        EXPECT_TRUE(drawing.index.isNeedGetForCrossPolyline(square, line)) << x1 << ", " << y1;
    }
    EXPECT_FALSE(drawing.index.isNeedGetForCrossPolyline(square, drawing.line(1, 11, 5, 20, 5)));
}

TEST(Selection, GivesWayToTheMouse) {
    struct Nobody : platform::Receiver {
        LRESULT receive(UINT, WPARAM, LPARAM) override { return 0; }
    };
    Drawing drawing;
    drawing.line(1, 10, 10, 20, 20);
    const auto find = [&](double angle) {
        return idsOf(Drawing::Cursor(drawing.index.GetForFastExitWhenMessage(0, 0, 99, 99, SpaceData::kBox, angle)));
    };
    const HWND window = platform::AddReceiver(std::make_shared<Nobody>());
    // A key waiting in the queue must not end the search, so this is checked before the mouse
    // message joins it.
    PostMessageW(window, WM_KEYDOWN, 0, 0);
    EXPECT_THAT(find(0), ElementsAre(1));
    EXPECT_THAT(find(0.1), ElementsAre(1));
    PostMessageW(window, WM_MOUSEMOVE, 0, 0);
    // The search may look at the queue but has to leave the message there, or the turned search
    // after it would run to its end. A selection of the ordinary kind pays no heed to the queue.
    EXPECT_THAT(find(0), IsEmpty());
    EXPECT_THAT(find(0.1), IsEmpty());
    EXPECT_THAT(idsOf(drawing.select(0, 0, 99, 99)), ElementsAre(1));
}

// ---- Display --------------------------------------------------------------------------------------------------------

TEST(Display, ToldOnceWhereUnitsHaveChanged) {
    Drawing drawing;
    // Gives the places told since the last call and forgets them, so that every check below sees
    // its own changes alone. It may not be used while everything counts as new, since there is no
    // list then.
    const auto changed = [&drawing] {
        std::vector<std::string> places;
        EXPECT_TRUE(drawing.index.HasChanged());
        for (const auto& p : drawing.index.ChangedPlaces().value())
            places.push_back(testing::PrintToString(std::array{p.x1, p.y1, p.x2, p.y2}));
        drawing.index.ForgetChanges();
        EXPECT_FALSE(drawing.index.HasChanged());
        return places;
    };
    Unit* line = drawing.line(1, 10, 10, 20, 20);
    EXPECT_EQ(drawing.index.ChangedPlaces(), std::nullopt) << "everything is new";
    drawing.index.ForgetChanges();

    Unit* const first = drawing.line(2, 30, 10, 40, 20);
    // The boxes from 30 to 40 and from 50 to 60 are joined because both lines belong to entity 2.
    Unit* last = drawing.line(2, 50, 10, 60, 20, first);
    EXPECT_THAT(changed(), ElementsAre("{ 30, 10, 60, 20 }")) << "one place for an entity";
    SpaceData::ModifyDisplayOrder(first, SpaceData::kInFront);
    SpaceData::ModifyDisplayOrder(first, SpaceData::kInFront);
    EXPECT_THAT(changed(), ElementsAre("{ 30, 10, 60, 20 }"));
    drawing.index.DelGrapUnitAndPriPubConnection(last);
    EXPECT_THAT(changed(), ElementsAre("{ 30, 10, 60, 20 }"));
    // Entity 2 is gone by now, so the selection moves the first line alone. The old place must be
    // told as well as the new one, to wipe what was painted there.
    drawing.select(0, 0, 99, 99)->Move(100, 0);
    EXPECT_THAT(changed(), ElementsAre("{ 10, 10, 20, 20 }", "{ 110, 10, 120, 20 }"));
    SpaceData::SetEntityDisplayDataVirtualFalg(line, true);
    EXPECT_THAT(changed(), ElementsAre("{ 110, 10, 120, 20 }"));

    drawing.line(3, 10, 30, 20, 40, drawing.line(3, 30, 30, 40, 40));
    EXPECT_THAT(changed(), ElementsAre("{ 10, 30, 40, 40 }"));
    drawing.select(0, 30, 99, 40)->Move(1000, 0);
    EXPECT_THAT(changed(), ElementsAre("{ 10, 30, 40, 40 }", "{ 1010, 30, 1040, 40 }")) << "not all between";

    // The list stops at 1000 places. The first 999 lines have one each, and the last place takes
    // in all lines from 1000 on, which reach to 5001.
    for (int i = 1; i <= 5000; ++i) drawing.line(i, i, i, i + 1, i + 1);
    const auto many = changed();
    EXPECT_EQ(many.size(), 1000u);
    EXPECT_EQ(many.back(), "{ 1000, 1000, 5001, 5001 }");
    drawing.index.ReSet();
    EXPECT_EQ(drawing.index.ChangedPlaces(), std::nullopt);
}

// Where the old or the new one takes in the other.
TEST(Display, ToldOnceOfWhatIsBuiltAnewWhereItWas) {
    using Place = SpaceData::ChangedPlace;
    using Lines = std::vector<std::array<double, 4>>;
    // The fifth value of a place is 1 for a long line that rises or is level and -1 for one that
    // falls. Without it the place is a whole box, as for short lines or entities of several lines.
    // A turned line has the same box as before but another diagonal, so it needs two places.
    const struct {
        const char* what;
        Lines before, after;
        std::vector<Place> places;
    } cases[] = {
        {"a line", {{10, 10, 500, 300}}, {{10, 10, 500, 300}}, {{10, 10, 500, 300, 1}}},
        {"turned", {{10, 10, 500, 300}}, {{10, 300, 500, 10}}, {{10, 10, 500, 300, 1}, {10, 10, 500, 300, -1}}},
        {"moved", {{10, 10, 500, 300}}, {{10, 20, 500, 310}}, {{10, 10, 500, 300, 1}, {10, 20, 500, 310, 1}}},
        {"longer", {{10, 10, 500, 10}}, {{10, 10, 700, 10}}, {{10, 10, 500, 10, 1}, {10, 10, 700, 10, 1}}},
        {"far away", {{10, 10, 50, 10}}, {{200, 10, 240, 10}}, {{10, 10, 50, 10}, {200, 10, 240, 10}}},
        {"two", {{10, 10, 40, 70}, {40, 10, 70, 70}}, {{40, 10, 70, 70}, {10, 10, 40, 70}}, {{10, 10, 70, 70}}},
        {"smaller", {{10, 10, 40, 70}, {40, 10, 70, 70}}, {{20, 20, 40, 40}}, {{10, 10, 70, 70}}},
    };
    for (const auto& c : cases) {
        Drawing drawing;
        const auto build = [&](const Lines& lines) {
            Unit* unit = nullptr;
            for (const auto& [x1, y1, x2, y2] : lines) unit = drawing.line(1, x1, y1, x2, y2, unit);
            return unit;
        };
        Unit* unit = build(c.before);
        drawing.index.ForgetChanges();
        drawing.index.DelGrapUnitAndPriPubConnection(unit);
        build(c.after);
        // A removal is held against what is built right after it. This line ends the comparison,
        // and its own place is dropped from the list below.
        drawing.line(2, 5000, 5000, 5001, 5001);  // what comes next
        std::vector<Place> places = drawing.index.ChangedPlaces().value();
        places.pop_back();
        EXPECT_EQ(places, c.places) << c.what;
    }

    Drawing drawing;
    std::vector<Unit*> units;
    // 900 entities removed and built anew in place give 900 places. If each were told twice, the
    // 1800 would exceed the limit of 1000, and the last place would be wider than 5.
    for (int i = 0; i < 900; ++i) units.push_back(drawing.line(i, i * 10, 10, i * 10 + 5, 20));
    drawing.index.ForgetChanges();
    for (int i = 0; i < 900; ++i) {
        drawing.index.DelGrapUnitAndPriPubConnection(units[i]);
        drawing.line(i, i * 10, 10, i * 10 + 5, 20);
    }
    for (const Place& place : drawing.index.ChangedPlaces().value()) EXPECT_EQ(place.x2 - place.x1, 5);
}

// The stretches of an outline that are too small to be drawn by themselves share a place.
TEST(Display, ToldWhereLargeOutlinesRun) {
    using Place = SpaceData::ChangedPlace;
    using Points = std::vector<KtGePoint2d>;
    Drawing drawing;
    Unit* unit = nullptr;
    SpaceData::DisplayArea shown{0, 0, SpaceData::c_uiX2, SpaceData::c_uiX2};
    // The area shown is read at the time of the call, so changing it below affects what is told
    // from then on.
    const auto changedBy = [&](auto act) {
        drawing.index.ForgetChanges(shown);
        act();
        EXPECT_TRUE(drawing.index.HasChanged());
        return drawing.index.ChangedPlaces().value();
    };
    const auto outline = [&](const Points& points, bool isDashed) {
        return changedBy([&] {
            // The box is given by hand and must enclose the points of every outline used here.
            unit = drawing.build(1, 100, 100, 900, 900, false);
            auto* const run = pooled::newRecord(SpaceData::stuPointRunUnit{}, points.size(),
                                                [&](std::size_t i) { return points[i]; });
            if (isDashed)
                SpaceData::BulidDashedLine(unit, &drawing.shown,
                                           pooled::newRecord(SpaceData::stuDashedLinePropery{nullptr, run, nullptr}));
            else
                SpaceData::BulidLines(unit, &drawing.shown,
                                      pooled::newRecord(SpaceData::stuLinesPropery{nullptr, run}));
            drawing.index.AddGraphUnit(unit);
        });
    };
    // The vertex at (500, 101) lies about 0.47 beside the straight line from (100, 100) to (850,
    // 101), so the two stretches share one place that notes the deviation. The short stretches of
    // the round corner share a box without a diagonal. The points of dashes go in pairs: those
    // from (100, 900) to (900, 100) lie on one falling line and make a single place.
    const struct {
        const char* what;
        bool isDashed;
        Points points;
        std::vector<Place> places;
    } cases[] = {
        {"a triangle",
         false,
         {{100, 100}, {900, 100}, {500, 900}, {100, 100}},
         {{100, 100, 900, 100, 1}, {500, 100, 900, 900, -1}, {100, 100, 500, 900, 1}}},
        {"with a round corner and a vertex on the way",
         false,
         {{100, 100}, {500, 101}, {850, 101}, {880, 110}, {890, 120}, {900, 150}, {900, 900}},
         {{100, 100, 850, 101, 1, 1}, {850, 101, 900, 150}, {900, 150, 900, 900, 1}}},
        {"dashes, of which the first is a dot",
         true,
         {{100, 900}, {100, 900}, {110, 890}, {150, 850}, {200, 800}, {900, 100}, {900, 110}, {900, 130}},
         {{100, 100, 900, 900, -1}, {900, 110, 900, 130, 1}}},
    };
    for (const auto& c : cases) {
        std::vector<Place> places = outline(c.points, c.isDashed);
        // The deviation is a fraction, 0.47 for instance. Rounding up turns it into 1 but leaves 0
        // as it is, so an exact line stays distinct.
        for (Place& place : places) place.beside = std::ceil(place.beside);
        EXPECT_EQ(places, c.places) << c.what;
    }

    // The index moves the box alone.
    const Place whole{100, 100, 900, 900};
    EXPECT_THAT(changedBy([&] { SpaceDataForGet(&drawing.index, unit).Move(1000, 0); }),
                ElementsAre(whole, Place{1100, 100, 1900, 900}, whole));

    // Half the view's size around it counts as in sight.
    const Points saw{{100, 100}, {200, 900}, {300, 100}, {400, 900}, {500, 100}, {600, 900}, {900, 100}};
    // The view is 80 wide, so 40 on either side count too, which gives 370 to 530. Of the zigzag,
    // the three strokes between x = 300 and 600 reach into that.
    shown = {410, 0, 490, 1000};
    EXPECT_THAT(outline(saw, false),
                ElementsAre(Place{300, 100, 400, 900, 1}, Place{400, 100, 500, 900, -1}, Place{500, 100, 600, 900, 1}));
    // With half its width around it this view starts at 950, past the outline's end at 900. The
    // change is noted, but there is no place to tell.
    shown = {1000, 0, 1100, 1000};
    EXPECT_THAT(outline(saw, true), IsEmpty());
}

// Lines and marks of the permanent grid move with their box. All else is painted where it was until it is built anew.
TEST(Display, ToldWhereMovedUnitsArePainted) {
    using Box = std::array<double, 4>;
    Drawing drawing;
    const auto changedBy = [&drawing](auto act) {
        drawing.index.ForgetChanges();
        act();
        // A set, because the order of the places and any repeats do not matter here.
        std::set<Box> places;
        for (const auto& p : drawing.index.ChangedPlaces().value()) places.insert({p.x1, p.y1, p.x2, p.y2});
        return places;
    };
    const auto circle = [&drawing](double x, Unit* previous = nullptr) {
        Unit* const unit = drawing.build(1, x, 10, x + 10, 20, false, previous);
        SpaceData::BulidCircle(unit, &drawing.shown, pooled::newRecord(SpaceData::stuCirclePropery{}));
        drawing.index.AddGraphUnit(unit);
        return unit;
    };
    Unit* const first = circle(10);
    Unit* unit = circle(30, first);  // of the same entity
    // The distance is copied into the inner function, as that is called after this parameter has
    // ended.
    const auto move = [&](double dx) { return [&, dx] { SpaceDataForGet(&drawing.index, unit).Move(dx, 0); }; };
    const Box painted{10, 10, 40, 20}, once{110, 10, 140, 20}, twice{210, 10, 240, 20};
    EXPECT_THAT(changedBy(move(100)), ElementsAre(painted, once));
    // After two moves three places count: where the circles are still painted, the box of the
    // first move, and the box of the second.
    EXPECT_THAT(changedBy(move(100)), ElementsAre(painted, once, twice));
    EXPECT_THAT(changedBy([&] { SpaceData::SetEntityDisplayDataVirtualFalg(unit, true); }),
                ElementsAre(painted, twice));
    EXPECT_THAT(changedBy([&] { SpaceData::ModifyDisplayOrder(unit, SpaceData::kInFront); }),
                ElementsAre(painted, twice));
    EXPECT_THAT(changedBy([&] { drawing.index.DelGrapUnitAndPriPubConnection(unit); }), ElementsAre(painted, twice));

    // The next ones in its place are painted where they are, also after one that had left the square.
    EXPECT_THAT(changedBy([&] { unit = circle(50); }), ElementsAre(Box{50, 10, 60, 20}));
    // The circle leaves the square, so there is no new place to tell. Removing it afterwards
    // changes nothing that is displayed.
    EXPECT_THAT(changedBy(move(-100)), ElementsAre(Box{50, 10, 60, 20}));
    EXPECT_THAT(changedBy([&] { drawing.index.DelGrapUnitAndPriPubConnection(unit); }), IsEmpty());
    EXPECT_THAT(changedBy([&] { circle(70); }), ElementsAre(Box{70, 10, 80, 20}));
}

TEST(Display, AnAreaMayBeTurned) {
    Drawing drawing;
    drawing.line(1, 95, 145, 105, 155);
    drawing.line(2, 55, 105, 60, 110);  // beside the area, though in the box round it
    drawing.line(3, 160, 149, 162, 151);
    std::vector<Unit*> chains;
    drawing.index.GetForDisplayNoVirtual({100, 100, 100, 200, M_PI / 4}, chains);
    EXPECT_THAT(idsOf(chains[1]), ElementsAre(1));
}

TEST(Display, SeveralAreasShowEachUnitOnce) {
    Drawing drawing;
    drawing.line(1, 10, 10, 990, 20);
    drawing.line(2, 500, 10, 510, 20);  // in none of them
    drawing.line(3, 900, 10, 910, 20);
    drawing.line(4, 100, 10, 110, 20);
    std::vector<Unit*> chains;
    const SpaceData::DisplayArea areas[] = {{890, 0, 920, 30}, {90, 0, 120, 30}, {-90, 0, -20, 30}, {95, 0, 105, 30}};
    EXPECT_TRUE(drawing.index.GetForDisplayNoVirtual(areas, chains));
    EXPECT_THAT(idsOf(chains[1]), ElementsAre(1, 3, 4));
    EXPECT_FALSE(drawing.index.GetForDisplayNoVirtual(std::span(areas).subspan(2, 1), chains));
}

TEST(Display, ChainsByOrderClassAndHighlight) {
    Drawing drawing;
    // The class stands in the bits from 16 up, and class i is expected in chain i.
    for (const unsigned i : {0, 1, 2, 3}) SpaceData::ModifyDisplayOrder(drawing.line(i, 10, 10, 20, 20), i << 16);
    drawing.line(5, 10, 10, 20, 20)->flags |= SpaceData::c_uiFlagNoDisplay;
    Unit* const both = drawing.line(6, 10, 10, 20, 20);
    both->flags |= SpaceData::c_uiFlagNoDisplay;
    SpaceData::SetEntityDisplayDataVirtualFalg(both, true);

    // The chains start with something in them, to show that a query replaces what it is given.
    std::vector<Unit*> chains{both};
    Unit* highlighted = nullptr;
    const auto expectChains = [&] {
        ASSERT_EQ(chains.size(), 4u);
        for (const int i : {0, 1, 2, 3}) EXPECT_THAT(idsOf(chains[i]), ElementsAre(i));
    };
    EXPECT_TRUE(drawing.index.GetForDisplayAndVirtual(0, 0, 99, 99, chains, highlighted));
    expectChains();
    EXPECT_THAT(idsOf(highlighted), ElementsAre(6));
    EXPECT_TRUE(drawing.index.GetForDisplayNoVirtual(0, 0, 99, 99, chains));
    expectChains();
    const SpaceData::DisplayArea area{0, 0, 99, 99};
    EXPECT_TRUE(drawing.index.GetForDisplayNoVirtual({&area, 1}, chains, true));
    expectChains();  // where highlights aren't shown, both are hidden
    Unit* passing = drawing.line(7, 10, 10, 20, 20);
    // Setting a highlight that is already set must not count twice. Otherwise the removal of the
    // line would leave a trace among the highlighted ones.
    for (const bool on : {false, true, true}) SpaceData::SetEntityDisplayDataVirtualFalg(passing, on);
    drawing.index.DelGrapUnitAndPriPubConnection(passing);
    EXPECT_TRUE(drawing.index.GetForDisplayOnlyVirtual(0, 0, 99, 99, highlighted));
    EXPECT_THAT(idsOf(highlighted), ElementsAre(6));
    // The lines end at x = 20, so this view merely touches them and finds no highlight.
    EXPECT_FALSE(drawing.index.GetForDisplayOnlyVirtual(20, 0, 99, 99, highlighted));
    EXPECT_TRUE(drawing.index.GetForDisplayNoVirtual(20, 0, 99, 99, chains)) << "also when nothing is there";
    // A view without units is still a success, while one that does not reach into the square
    // returns false and leaves no chains.
    EXPECT_FALSE(drawing.index.GetForDisplayNoVirtual(-9, 0, 0, 99, chains));
    EXPECT_TRUE(chains.empty());
    EXPECT_THAT(drawing.drawn(-1000, -1000, 99, 99), ElementsAre(1)) << "a view beyond the square";
}

// Wherever the view lies, and however the units are filed.
TEST(Display, InTheOrderInWhichTheyWereBuilt) {
    Drawing drawing;
    std::vector<Unit*> units;
    Ids expected;
    for (int i = 0; i < 200; ++i) {
        // The lines lie around the corner where four cells of the root meet. Every third is as
        // long as a cell and reaches into several, so units filed in different ways are mixed in
        // the order of building.
        const double x = i * 17 % 50, side = i % 3 ? 5 : kCell;
        units.push_back(drawing.line(i, kCell - x, kCell - x, kCell - x + side, kCell - x + side));
        expected.push_back(i);
    }
    for (const int i : {70, 20, 130}) {
        SpaceData::SetEntityDisplayDataVirtualFalg(units[i], true);
        std::erase(expected, i);
    }
    // The views start at the edge or near the shared corner and end just past it or at the far
    // edge, so they meet cells in different ways.
    for (const double from : {0.0, kCell - 1})
        for (const double to : {kCell + 10, kSquare}) EXPECT_EQ(drawing.drawn(from - 60, 0, to, to), expected);
    Unit* highlighted;
    drawing.index.GetForDisplayOnlyVirtual(0, 0, kSquare, kSquare, highlighted);
    EXPECT_THAT(idsOf(highlighted), ElementsAre(20, 70, 130));

    drawing.index.DelGrapUnitAndPriPubConnection(units[70]);
    drawing.line(300, kCell, kCell, kCell + 9, kCell + 9);  // in its place
    // 20 lies before 70 and was taken out of the list as highlighted, so 69 entries come before
    // the gap. The new line does not inherit the highlight of the one whose place it takes.
    expected.insert(expected.begin() + 69, 300);
    EXPECT_EQ(drawing.drawn(), expected);
}

TEST(Display, HighlightsOfMovedUnits) {
    Drawing drawing;
    SpaceData::SetEntityDisplayDataVirtualFalg(drawing.line(1, 10, 10, 20, 20), true);
    const auto found = drawing.select(0, 0, 99, 99);
    for (const bool isInside : {true, false}) {
        // The first move leads to 110, the second from there to -90, outside the square. The
        // highlight itself is never cleared, but a unit that has left is no longer displayed.
        found->Move(isInside ? 100 : -200, 0);
        Unit* highlighted;
        EXPECT_EQ(drawing.index.GetForDisplayOnlyVirtual(0, 0, kSquare, kSquare, highlighted), isInside);
        EXPECT_EQ(idsOf(highlighted), isInside ? Ids{1} : Ids{});
    }
}

// A letter on the border of two cells, whose tail hangs into the lower one.
TEST(Display, LettersBeyondTheirBox) {
    Drawing drawing;
    Unit* const letter = drawing.build(1, 1000, kCell + 10, 1100, kCell + 110, false);
    // The stroke ends at kCell - 40, which is 50 below the box and in the cell underneath. The
    // index has to look for the letter there as well.
    const KtGePoint2d tail[] = {{1050, kCell + 50}, {1050, kCell - 40}};
    auto* const stroke = pooled::newRecord(SpaceData::stuPointRunUnit{}, 2, [&](std::size_t i) { return tail[i]; });
    SpaceData::BulidShxText(letter, &drawing.shown, pooled::newRecord(SpaceData::stuShxTextPropery{{}, stroke}));
    drawing.index.AddGraphUnit(letter);

    // The display finds the letter by its tail, while selections go by the box and miss it. A
    // strip 40 lower finds nothing, so the margin around the box must fit the strokes.
    const auto expectTail = [&](double x) {
        const double low = kCell - 40, high = kCell - 30;
        EXPECT_THAT(drawing.drawn(x + 1040, low, x + 1060, high), ElementsAre(1));
        EXPECT_THAT(drawing.drawn(x + 1040, low - 40, x + 1060, high - 40), IsEmpty()) << "no further than needed";
        for (const auto flag : {SpaceData::kBox, SpaceData::kCross})
            EXPECT_THAT(idsOf(drawing.select(x + 1040, low, x + 1060, high, flag)), IsEmpty());
    };
    expectTail(0);
    EXPECT_EQ(drawing.pick(1050, kCell - 40, 5), letter);
    EXPECT_EQ(drawing.pick(1040, kCell - 40, 5), nullptr) << "beside the tail";
    // The margin for the tail has to move with the box and must leave nothing behind in the old
    // cells.
    drawing.select(1000, kCell, 1100, kCell + 100)->Move(5 * kCell, 0);
    EXPECT_THAT(drawing.drawn(0, 0, kCell, kSquare), IsEmpty());
    expectTail(5 * kCell);
    drawing.select(5 * kCell, kCell, 6 * kCell, kCell + 100)->Del();
    EXPECT_THAT(drawing.drawn(), IsEmpty());
}

// What the host draws stays upright when the view is turned by any angle.
TEST(Display, UprightUnitsBesideTheirBox) {
    Drawing drawing;
    Unit* const unit = drawing.build(1, 1000, 1000, 1800, 1600, false);
    SpaceData::stuOwnerDrawPropery middle{};
    // The box is 800 by 600, so half its diagonal is 500. The circle around the middle has its
    // lowest point at 1300 - 500 = 800: a view from 801 to 802 meets it, one that ends at 700 does
    // not.
    middle.x = 1400, middle.y = 1300;
    SpaceData::BulidOwnerDrawPropery(unit, &drawing.shown, pooled::newRecord(middle));
    drawing.index.AddGraphUnit(unit);
    EXPECT_THAT(drawing.drawn(1399, 801, 1401, 802), ElementsAre(1)) << "the lowest point of the circle round it";
    EXPECT_THAT(drawing.drawn(1399, 0, 1401, 700), IsEmpty());
    EXPECT_EQ(drawing.select(1399, 801, 1401, 802), nullptr);
}

// ---- Picks ----------------------------------------------------------------------------------------------------------

TEST(Pick, TheEntityOnTop) {
    Drawing drawing;
    Unit* const lower = drawing.line(1, 100, 100, 200, 200);
    Unit* const upper = drawing.line(2, 100, 200, 200, 100);
    // Chained to upper although it runs elsewhere, to show that a pick returns the unit that was
    // hit and not the first of its entity.
    Unit* const sibling = drawing.line(2, 145, 140, 146, 190, upper);
    EXPECT_EQ(drawing.pick(150.9, 150.9, 1), upper) << "the point is truncated";
    EXPECT_EQ(drawing.pick(110, 110, 1), lower);
    EXPECT_EQ(drawing.pick(145, 160, 1), sibling);
    EXPECT_EQ(drawing.pick(130, 160, 1), nullptr);
    // With equal draw orders something else has to decide between the two lines that cross at
    // (150, 150).
    lower->drawOrder = upper->drawOrder;
    EXPECT_EQ(drawing.pick(150, 150, 1), upper) << "of equals the one built last, which covers the other";
}

// The square round the point has its sides along the screen's, and so has the box in which units are looked for.
TEST(Pick, InATurnedView) {
    Drawing drawing;
    Unit* const line = drawing.line(1, 1000, 1000, 3000, 1000);
    const double angle = M_PI / 4;
    drawing.view.ZoomW(0, 0, 100, 100, &angle);
    EXPECT_EQ(drawing.pick(2000, 1009, 10), line);
    EXPECT_EQ(drawing.pick(2000, 1012, 10), nullptr);
}

// ---- Cursors --------------------------------------------------------------------------------------------------------

struct Cursors : testing::Test {
    Drawing drawing;
    // The fields are set up in the order of their declaration, so the drawing has to stand before
    // the lines and first before second.
    Unit* const first = drawing.line(1, 10, 10, 20, 20);
    Unit* const second = drawing.line(1, 30, 10, 40, 20, first);
    Unit* const other = drawing.line(2, 500, 10, 510, 20);
};

// The result names the first entity twice.
TEST_F(Cursors, MoveAndRemoveEachEntityOnce) {
    const auto found = drawing.units(0, 0, 100, 100);
    EXPECT_THAT(idsOf(found), ElementsAre(1, 1));
    // Entity 1 is named twice but must move once: x1 goes from 10 to 110 and not to 210, and y2 of
    // the second line from 20 to 25.
    found->Move(100, 5);
    EXPECT_EQ(first->x1, 110u);
    EXPECT_EQ(second->y2, 25u);
    EXPECT_THAT(drawing.drawn(0, 0, 100, 100), IsEmpty());
    EXPECT_THAT(drawing.drawn(100, 0, 200, 100), ElementsAre(1, 1));
    found->Del();
    // After the removal the cursor is empty, and using it again has no effect. Entity 2 must still
    // be there at the end.
    EXPECT_EQ(found->Data(), nullptr);
    found->Del();
    found->Move(1, 1);
    EXPECT_THAT(drawing.drawn(), ElementsAre(2));
}

TEST_F(Cursors, MoveOutOfTheSquare) {
    // The first line then runs from (-5, 10) to (5, 20) and meets the edge x = 0 at y = 15. The
    // second ends up at 15 to 25 and stays whole.
    drawing.select(0, 0, 100, 100)->Move(-15, 0);
    EXPECT_EQ(first->x1, 0u);
    EXPECT_EQ(first->y1, 15u) << "cut along the box's diagonal";
    EXPECT_TRUE(first->flags & SpaceData::c_uiFlagLineClipped);
    EXPECT_FALSE(second->flags & SpaceData::c_uiFlagLineClipped);
    EXPECT_THAT(idsOf(drawing.select(0, 0, 100, 100, SpaceData::kWindow)), IsEmpty()) << "a part lies outside";
    drawing.select(0, 0, 100, 100)->Move(-100, 0);
    // An entity entirely outside keeps its units, marked by invalid coordinates. It can no longer
    // be found by place, only by its value.
    EXPECT_EQ(first->x1, SpaceData::c_uiInvalid);
    EXPECT_THAT(drawing.drawn(), ElementsAre(2));
    const std::unique_ptr<SpaceDataForGetWithExdata> lost(drawing.index.GetWithExdata(1));
    ASSERT_TRUE(lost) << "it is still there";
    lost->Del();
    EXPECT_EQ(drawing.index.GetWithExdata(1), nullptr);
}

TEST_F(Cursors, SelectFurther) {
    const auto found = drawing.select(0, 0, 25, 100);
    EXPECT_THAT(idsOf(found->Get(0, 0, 1000, 100, SpaceData::kBox, false)), ElementsAre(2, 1));
    EXPECT_THAT(idsOf(found->Get(0, 0, 100, 100, SpaceData::kBox, true)), ElementsAre(1));
    EXPECT_EQ(found->Get(600, 0, 700, 100, SpaceData::kBox, true), nullptr);
    drawing.line(3, 600, 10, 610, 20);
    EXPECT_THAT(idsOf(found->Get(600, 0, 700, 100, SpaceData::kBox, false)), ElementsAre(3));
    found->Del();
    EXPECT_THAT(drawing.drawn(), ElementsAre(1, 1, 2)) << "what it found last has gone, drawn later or not";
}

TEST(Cursor, KeepsToWhatItFound) {
    // Two cursors and one by value are taken first, then act changes the index behind their backs.
    // left names the entities that must remain after the cursors have moved and deleted theirs,
    // further what a cursor holds after selecting the strip at x = 500 in addition.
    const struct {
        const char* meanwhile;
        std::function<void(Drawing&, Unit*)> act;
        Ids left, further;
    } cases[] = {
        {"painted and asked again",
         [](Drawing& d, Unit*) { d.drawn(), d.select(0, 0, 1000, 100), delete d.index.GetWithExdata(2); },
         {3, 4},
         {4, 2, 1}},
        {"one removed, and its place taken",
         [](Drawing& d, Unit* second) {
             d.index.DelGrapUnitAndPriPubConnection(second);
             d.line(5, 30, 10, 40, 20);
         },
         {3, 4, 5},
         {4, 1}},
        {"emptied and built anew",
         [](Drawing& d, Unit*) {
             d.index.ReSet();
             for (int i = 5; i < 8; ++i) d.line(i, 100 * i, 10, 100 * i + 10, 20);
         },
         {5, 6, 7},
         {5}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.meanwhile);
        Drawing drawing;
        drawing.line(1, 10, 10, 20, 20);
        Unit* const second = drawing.line(2, 30, 10, 40, 20);
        drawing.line(3, 300, 10, 310, 20);
        drawing.line(4, 500, 10, 510, 20);
        const auto found = drawing.select(0, 0, 100, 100), grown = drawing.select(0, 0, 100, 100);
        const std::unique_ptr<SpaceDataForGetWithExdata> byValue(drawing.index.GetWithExdata(2));
        c.act(drawing, second);
        const auto isLeft = testing::UnorderedElementsAreArray(c.left);
        // A third chain through the same units. Moving and extending by other cursors must not
        // relink it.
        const auto all = drawing.select(0, 0, kSquare, 1000);
        const Ids before = idsOf(all);
        // Takes the lines found at first above y = 1000, out of the view that follows. Units built
        // since then in the same places must stay.
        found->Move(0, 5000);
        EXPECT_EQ(idsOf(all), before) << "others' chains stay linked";
        EXPECT_THAT(drawing.drawn(0, 0, kSquare, 1000), isLeft);
        EXPECT_THAT(idsOf(grown->Get(500, 0, 510, 100, SpaceData::kBox, false)), c.further);
        byValue->Del();
        found->Del();
        found->Del();
        EXPECT_THAT(drawing.drawn(), isLeft);
        EXPECT_EQ(found->Get(0, 0, 1, 1, SpaceData::kBox, false), nullptr);
    }
}

// So many that other records lie where they lay. What is read there then passes for a unit, by the large ids.
TEST(Cursor, KeepsNothingOfAnEmptiedIndex) {
    constexpr int kUnits = 10'000;
    Drawing drawing;
    for (int i = 0; i < kUnits; ++i) drawing.line(1, 5 * i, 5, 5 * i + 9, 9);
    const auto found = drawing.select(0, 0, kSquare, kSquare);
    drawing.index.ReSet();
    for (int i = 0; i < kUnits; ++i) drawing.line(200'000, i * 100'000.0, i * 100'000.0, i * 100'000.0 + 9, 9);
    // The units found before the reset no longer exist. If the cursor went by where they lay, some
    // of the new ones would vanish and the count would fall below 10,000.
    found->Del();
    EXPECT_EQ(drawing.drawn().size(), kUnits);
}

TEST(Cursor, DoesNothingOnceItsIndexHasEnded) {
    auto drawing = std::make_unique<Drawing>();
    drawing->line(1, 10, 10, 20, 20);
    const auto found = drawing->select(0, 0, 100, 100);
    // The cursor outlives the index here, so each call has to notice that the index has ended
    // before touching any unit.
    drawing.reset();
    found->Move(5, 5);
    EXPECT_EQ(found->Get(0, 0, 100, 100, SpaceData::kBox, false), nullptr);
    found->Del();
}

TEST_F(Cursors, FindByValue) {
    const auto at = [&](double x1, double y1, double x2, double y2, std::int64_t value) {
        const std::unique_ptr<SpaceDataForGetWithExdata> found(drawing.index.GetWithExdata(x1, y1, x2, y2, value));
        return found ? found->Data() : nullptr;
    };
    EXPECT_EQ(at(500, 10, 510, 20, 2), other);
    EXPECT_EQ(at(0, 0, kSquare, kSquare, 2), other) << "anywhere in the rectangle";
    EXPECT_EQ(at(500, 10, 510, 20, 7), nullptr);
    EXPECT_EQ(at(520, 10, 530, 20, 2), nullptr) << "in the same cell, but beside it";
    // The line has no width, and neither has the rectangle that looks for it. Overlap in the
    // strict sense would miss it.
    Unit* const upright = drawing.line(4, 700.6, 10.6, 700.6, 20.6);
    EXPECT_EQ(at(700.6, 10.6, 700.6, 20.6, 4), upright);
    // Filed below the root, since the unit before was, although it reaches the border of two of the root's cells.
    for (int i = 0; i < 40; ++i) drawing.line(100 + i, kCell - 1000 * i - 100, 5, kCell - 1000 * i - 90, 10);
    // The 40 lines before exceed the 32 units a cell takes, so the cell has been divided and this
    // one is filed further down.
    Unit* const atBorder = drawing.line(3, kCell - 10, 5, kCell, 10);
    EXPECT_EQ(at(kCell - 10, 5, kCell, 10, 3), atBorder);
}

// A query knows the units that it has handled by one of 255 stamps.
TEST(Index, FindsAUnitAfterAnyNumberOfQueries) {
    Drawing drawing;
    drawing.line(1, 5, 5, 9, 9);
    drawing.line(2, kCell * 3, 5, kCell * 3 + 5, 9);
    for (int others = 250; others < 260; ++others) {
        EXPECT_THAT(drawing.drawn(0, 0, 50, 50), ElementsAre(1)) << others;
        for (int i = 0; i < others; ++i) drawing.drawn(kCell * 3, 0, kCell * 3 + 50, 50);
        EXPECT_THAT(drawing.drawn(0, 0, 50, 50), ElementsAre(1)) << others;
    }
}

// More than one slab of memory holds.
TEST(Index, KeepsItsUnitsWhenAnotherIsAskedToRemoveOne) {
    Drawing one, other;
    Unit* unit = one.line(1, 10, 10, 20, 20);
    platform::test::expect({L"isOthers"});
    // The request goes out with a copy of the pointer, so that unit still leads to the line when
    // its own index removes it below.
    Unit* wrong = unit;
    other.index.DelGrapUnitAndPriPubConnection(wrong);
    other.line(2, 10, 10, 20, 20);
    EXPECT_THAT(one.drawn(), ElementsAre(1));
    EXPECT_THAT(other.drawn(), ElementsAre(2));
    one.index.DelGrapUnitAndPriPubConnection(unit);
    EXPECT_THAT(one.drawn(), IsEmpty());
}

TEST(Index, StartsAnewAfterAReset) {
    constexpr int kUnits = 300'000;
    Drawing drawing;
    for (int round = 0; round < 2; ++round) {
        // Every line has its own number, so a set as large as the count shows that none was lost.
        // The second round fills the index again after the reset, which has to leave it as good as
        // new.
        for (int i = 0; i < kUnits; ++i) drawing.line(i, i, 5, i + 10, 9);
        const Ids ids = drawing.drawn();
        EXPECT_EQ(std::set(ids.begin(), ids.end()).size(), kUnits);
        EXPECT_TRUE(drawing.index.ReSet());
        EXPECT_THAT(drawing.drawn(), IsEmpty());
        EXPECT_EQ(drawing.index.GetWithExdata(1), nullptr);
    }
}

}  // namespace
