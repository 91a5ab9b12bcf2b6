// The builder itself: entities as chains, units taken back, and the shared properties of a display.
#include "inc/GraphUnitPropertyManage.h"
#include "tests/builder/Drawing.h"

namespace {
using namespace drawing;

TEST(Builder, ChainsTheUnitsOfAnEntity) {
    Drawing d;
    // Hands out the unit just built, so that the links can be compared by address.
    const auto line = [&] {
        d.builder.Line(KtGePoint2d(10, 10), KtGePoint2d(50, 20));
        return d.builder.GetLastGraphUnitData();
    };
    // The ids of a unit begin with the sub-entity, and the containers follow in their order: 5,
    // then 7 and 8.
    d.look.containerIds = {7, 8};
    d.builder.ReSubEntityInitOpt(5);
    Unit* const first = line();
    Unit* const second = line();
    EXPECT_EQ(second->prev, first);
    EXPECT_EQ(first->next, second);
    EXPECT_THAT(std::vector(second->ids, second->ids + second->idCount), testing::ElementsAre(5, 7, 8));

    // Taking back the last unit makes its predecessor the last again and clears that one's next; a
    // stale pointer there would lead into a freed unit.
    d.builder.FreeGraphUnit(second);
    EXPECT_EQ(d.unit(), first);
    EXPECT_FALSE(first->next);
    EXPECT_EQ(line()->prev, first) << "the chain goes on";

    // A new entity starts with no last unit, so its first line has nothing to link to, although
    // the display still holds the units of entity 1.
    d.begin(2);
    EXPECT_FALSE(d.unit());
    EXPECT_FALSE(line()->prev) << "another entity, another chain";
}

TEST(Builder, TakesBackAUnitBetweenOthers) {
    // Names the assertion that the null unit at the end of the test runs into.
    platform::test::expect({L"index_ && unit"});
    Drawing d;
    const auto line = [&](double y) {
        d.builder.Line(KtGePoint2d(10, y), KtGePoint2d(50, y));
        return d.builder.GetLastGraphUnitData();
    };
    Unit *const first = line(10), *const second = line(20), *const third = line(30);
    // The unit is in the middle of the chain: its neighbours must be joined to each other, and the
    // third stays the last, which the line at 40 shows by its prev.
    d.builder.FreeGraphUnitNoPrvGraph(second);
    EXPECT_EQ(first->next, third);
    EXPECT_EQ(line(40)->prev, third);
    d.begin(2);
    Unit* const foreign = line(50);
    // Removes the whole of entity 1, including the line built after the middle one was taken back.
    // Only the chain of entity 2 may be left in the search.
    KyDisplay::RemoveSpaceData(1, d.display);
    std::vector<Unit*> chains;
    KyDisplay::TraitsSearchSpace(d.display)->GetForDisplayNoVirtual(0, 0, kSide, kSide, chains);
    // The search may leave null entries in its list, and these don't count as chains.
    std::erase(chains, nullptr);
    ASSERT_THAT(chains, testing::ElementsAre(foreign));
    EXPECT_FALSE(foreign->nextResult);
    d.builder.FreeGraphUnit(nullptr);
}

// Of a group whose border lies outside the square, a window round its number must not take the border as well.
TEST(Builder, TellsThatPartsLieOutsideTheSquare) {
    using Builder = GraphUnitOpt;
    // A short line well inside the window of 0 to 99, in place of the number in the group.
    const auto number = [](Builder& b) { b.Line(KtGePoint2d(10, 10), KtGePoint2d(20, 20)); };
    const struct {
        const char* what;
        std::function<void(Builder&)> build;
        // Whether the window finds the entity in spite of the part.
        bool isTaken = false;
    } parts[] = {
        {"line", [](Builder& b) { b.Line(KtGePoint2d(-20, 10), KtGePoint2d(-10, 10)); }},
        {"circle",
         [](Builder& b) {
             // The centre is the middle of the square, whose corners are about 0.71 kSide away.
             // With a radius of kSide the whole curve passes outside.
             b.circle({kSide / 2, kSide / 2, 0}, kSide);
         }},
        {"frame",
         [](Builder& b) {
             b.Lines({{-9, -9}, {2 * kSide, -9}, {2 * kSide, 2 * kSide}}, true, false);
         }},
        {"hatch",
         [](Builder& b) {
             b.PatternFill(-9, -9, 9, 9, {{-9, -9, 9, -9}});
         }},
        {"line beside one that is taken back",
         [&](Builder& b) {
             // Only the number is taken back here; the line outside remains, and the entity must
             // still count as leaving the square.
             b.Line(KtGePoint2d(-20, 10), KtGePoint2d(-10, 10));
             number(b);
             b.FreeGraphUnit(b.GetLastGraphUnitData());
         }},
        {"line that is taken back",
         [](Builder& b) {
             // The only part that left the square is gone again, so nothing may keep the entity
             // from being taken.
             b.Line(KtGePoint2d(-20, 10), KtGePoint2d(10, 10));
             b.FreeGraphUnit(b.GetLastGraphUnitData());
         },
         true},
        {"line that is outside by rounding", [](Builder& b) { b.Line(KtGePoint2d(-1e-9, 10), KtGePoint2d(10, 10)); },
         true},
        {"line without an end", [](Builder& b) { b.Line(KtGePoint2d(-20, 10), KtGePoint2d(-INFINITY, 10)); }, true},
    };
    for (const auto& part : parts)
        for (const bool isFirst : {true, false}) {
            // A new display for each case, with the part built once before the number and once
            // after it, because the order must not matter.
            Drawing d;
            if (isFirst) part.build(d.builder);
            number(d.builder);
            if (!isFirst) part.build(d.builder);
            // Entity 2 lies wholly in the window and is found in each case, which shows that the
            // search itself works.
            d.begin(2);
            number(d.builder);
            const std::unique_ptr<SpaceDataForGet> found(
                KyDisplay::TraitsSearchSpace(d.display)->Get(0, 0, 99, 99, SpaceData::kWindow, 0));
            std::vector<std::int64_t> entities;
            // Results hang together by nextResult, and exdata holds the number given to begin().
            // The later entity comes first, hence {2, 1}.
            for (const Unit* unit = found->Data(); unit; unit = unit->nextResult) entities.push_back(unit->exdata);
            EXPECT_EQ(entities, part.isTaken ? std::vector<std::int64_t>({2, 1}) : std::vector<std::int64_t>({2}))
                << part.what << (isFirst ? " first" : " last");
        }
}

TEST(Builder, WithoutDisplayParametersBuildsNothing) {
    platform::test::expect({L"displayParam_ && index_"});
    Drawing d;
    // Drops the parameters that the constructor of Drawing had set; begin() isn't used because it
    // would set them again.
    d.builder.ReInitOpt(1);
    d.builder.Line(KtGePoint2d(10, 10), KtGePoint2d(50, 20));
    d.builder.ShxText({10, 10}, L"a", GraphUnitOpt::kTextLeft, GraphUnitOpt::kTextBase, 0, 0, 9, 0, 1, 0, false, false,
                      false, nullptr);
    EXPECT_FALSE(d.unit());
    // The missing parameters have to be reported too; building nothing in silence would not do.
    EXPECT_FALSE(platform::test::entries(platform::LogKind::assertion).empty());
}

TEST(SharedProperties, AreOneForEachLook) {
    Drawing d;
    GraphUnitPropertyManage& shared = *KyDisplay::TraitsGraphUnitPropertyManage(d.display);
    using Property = Ky::stuLineGraphProperty;
    std::uint32_t shownLayer = 1;
    std::uint8_t brightness = 5;
    Ky::stuPixel layerColour(0x123456);
    // Each variant starts from a new Property and changes one thing, so a separate record can only
    // be due to that change.
    const auto with = [](auto change) {
        Property p;
        p.color.value = 0xFF;
        change(p);
        return p;
    };
    const Property plain = with([](Property&) {});
    const Property* const record = shared.GetLineGraphProperty(plain);
    // A shared record can outlive the property it was asked for with, so its pointer has to lead
    // to its own colour.
    EXPECT_EQ(record->pColor, &record->color) << "not the caller's";
    EXPECT_EQ(shared.GetLineGraphProperty(plain), record);
    // The tag is no part of the look: a property that differs only there gets the same record.
    EXPECT_EQ(shared.GetLineGraphProperty(with([](Property& p) { p.tag = 9; })), record);

    // Starts with the plain record, so an insertion fails when a variant shares its record with
    // the plain one or with an earlier variant.
    std::set<const Property*> others{record};
    for (const Property& other :
         {with([](Property& p) { p.color.value = 0xFE; }), with([](Property& p) { p.lineWeight = 2; }),
          with([](Property& p) { p.orderKey = 1; }), with([](Property& p) { p.isShow = 0; }),
          with([&](Property& p) { p.pLayerIsShow = &shownLayer; }),
          with([&](Property& p) { p.pLayerBright = &brightness; }),
          with([&](Property& p) { p.colorByRef = 1, p.pColor = &layerColour; })}) {
        const Property* const its = shared.GetLineGraphProperty(other);
        EXPECT_TRUE(others.insert(its).second);
        EXPECT_EQ(shared.GetLineGraphProperty(other), its);
    }
    // Of a colour from elsewhere only the layer counts.
    Ky::stuPixel sameColour(0x123456);
    // The value is the same but the address is another; the answer must be one of the records
    // collected above, not a new one.
    EXPECT_TRUE(others.contains(
        shared.GetLineGraphProperty(with([&](Property& p) { p.colorByRef = 1, p.pColor = &sameColour; }))));
}
}  // namespace
