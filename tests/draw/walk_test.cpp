// Which units of a list are drawn, in which order, colour and width.
#include <gmock/gmock.h>

#include <random>

#include "inc/DebugDrawCount.h"
#include "inc/KernelData.h"
#include "inc/KyAnimationStatus.h"
#include "platform/test.h"
#include "tests/draw/Recorder.h"
#include "tests/draw/Scene.h"

namespace {
using namespace scene;
using testing::ElementsAre;
using testing::IsEmpty;

// A test fills scene, adjusts pass and calls walk, often several times in a row. Members are
// initialised in the order they are declared, so view has to stay first: pass converts a pixel
// through it and scene is built from it.
class Walk : public testing::Test {
protected:
    // Paints into a new Recorder through a new map, so the result holds the drawing of this one
    // call. The chains are the fixture's own, and a reordering that drawUnits makes in them is
    // still there at the next call.
    Recorder walk(const LayerRules& rules) {
        Recorder canvas;
        const BitmapMap map(view);
        PixelPainter painter(rules, map, {view.GetVxlong(), view.GetVylong(), 1000}, canvas);
        drawUnits(scene.chains, rules, pass, painter);
        return canvas;
    }
    // A line that tells itself by its colour.
    Unit& line(unsigned colour, std::int64_t order = 0) {
        scene.property(colour);
        Unit& unit = scene.line({10.5, 10.5}, {20.5, 20.5});
        unit.drawOrder = order;
        return unit;
    }
    Unit& fill(unsigned colour, std::int64_t order = 0) {
        scene.property(colour);
        Unit& unit = scene.solid({{{10.5, 10.5}, {20.5, 10.5}, {20.5, 20.5}}});
        unit.drawOrder = order;
        return unit;
    }

    KyViewData view{nullptr, 100, 80};
    Pass pass{unsigned(view.VlongToLlong(1)), false, false, 1.0, false};
    Scene scene{view};
};

TEST_F(Walk, SolidFillsLieUnderTheirOwnDrawOrderOnly) {
    line(1, 5), line(2, -3), line(3, -3), fill(4, -3), fill(5, 7), fill(6, 5);
    EXPECT_THAT(walk(kObjectLayer).units, ElementsAre(4, 2, 3, 6, 1, 5));
    Ky::SetEnableDrawOrder(false);
    EXPECT_THAT(walk(kObjectLayer).units, ElementsAre(1, 2, 3, 4, 5, 6));
}

// Any orders, many of them equal, beside a plain sort: as the units were built, and after edits.
TEST_F(Walk, ManyUnitsInTheirDrawOrder) {
    std::mt19937_64 random(4);
    using Limits = std::numeric_limits<std::int64_t>;
    // Random orders lie strictly between -most and most, while ids 9 and 11 get most and -most -
    // 1. With the largest value these two reach both limits of the type without overflow.
    for (const std::int64_t most :
         {std::int64_t{1}, std::int64_t{3}, std::int64_t{100'000}, std::int64_t{1} << 40, Limits::max()}) {
        for (const bool isEdited : {false, true}) {
            scene.chains.back() = nullptr;
            // The sort key: draw order, then fills before the rest since false sorts before true,
            // then made, and the id where made is equal.
            std::vector<std::tuple<std::int64_t, bool, std::uint64_t, unsigned>> places;
            for (unsigned id = 1; id <= 3000; ++id) {
                const std::int64_t order = id == 9    ? most
                                           : id == 11 ? -most - 1
                                                      : static_cast<std::int64_t>(random()) % most;
                const bool isFill = random() % 3 == 0;
                Unit& unit = isFill ? fill(id, order) : line(id, order);
                unit.made = isEdited ? random() >> 16 : id;
                places.emplace_back(order, !isFill, std::uint64_t{unit.made}, id);
            }
            std::ranges::sort(places);
            std::vector<unsigned> expected;
            for (const auto& place : places) expected.push_back(std::get<unsigned>(place));
            EXPECT_EQ(walk(kObjectLayer).units, expected) << most << ", edited " << isEdited;
        }
    }
}

TEST_F(Walk, TheFirstChainStartsWithFillsAndImages) {
    scene.chains = {nullptr};
    Unit &a = line(1, 5), &b = fill(2, 9), &c = line(3, 1), &d = fill(4, 1);
    EXPECT_THAT(walk(kDeviceContext).units, ElementsAre(4, 3, 1, 2)) << "by draw order";
    EXPECT_EQ(scene.chains[0], &a) << "as it came";
    // Fills 2 and 4 move to the front, each group keeping its linked order. This rewrites the
    // links themselves, so the chain now starts with b, goes on with d and ends with c.
    EXPECT_THAT(walk(kObjectLayer).units, ElementsAre(2, 4, 1, 3)) << "without draw order";
    EXPECT_EQ(scene.chains[0], &b);
    EXPECT_EQ(b.nextResult, &d);
    EXPECT_EQ(c.nextResult, nullptr);
    EXPECT_THAT(walk(kHighlightLayer).units, ElementsAre(4, 3, 1, 2));

    pass.isPrintSetup = true;
    EXPECT_THAT(walk(kObjectLayer).units, IsEmpty());
    EXPECT_THAT(walk(kHighlightLayer).units, IsEmpty());
    EXPECT_EQ(walk(kDeviceContext).units.size(), 4u);
}

TEST_F(Walk, WhatIsHiddenOrSmallerThanAPixel) {
    enum Drawn { nothing, dot, whole };
    const struct {
        Kind kind;
        bool isSmall, isShown;
        // ordered is with draw order on and small objects off, linked the reverse,
        // linkedWithoutSmall with both off. A small fill is the one case that differs between the
        // first two: whole against a dot.
        Drawn ordered, linked, linkedWithoutSmall;
    } cases[] = {
        {SpaceData::kLines, false, true, whole, whole, whole},
        {SpaceData::kLines, true, true, dot, dot, nothing},
        {SpaceData::kCircle, true, true, dot, dot, nothing},
        {SpaceData::kSolidFill, true, true, whole, dot, nothing},
        {SpaceData::kLines, false, false, nothing, nothing, nothing},
        {SpaceData::kLines, true, false, nothing, nothing, nothing},
        {SpaceData::kViewPort, false, false, whole, whole, whole},
        {SpaceData::kViewPort, true, false, nothing, nothing, nothing},
    };
    const auto drawn = [&] {
        const Recorder canvas = walk(kObjectLayer);
        // The first call tells a dot, at pixel 10 for the coordinate 10.5. A unit recorded without
        // a call counts as whole.
        return canvas.units.empty() ? nothing : !canvas.calls.empty() && canvas.calls[0] == "dot 10,10" ? dot : whole;
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << std::hex << c.kind << " small " << c.isSmall << " shown " << c.isShown);
        scene.chains[1] = nullptr;
        // The property keeps a pointer to this variable, so it must live until the last walk of
        // the case.
        std::uint32_t layerIsShown = c.isShown;
        scene.property(7).pLayerIsShow = &layerIsShown;
        // A small unit is exactly one pixel in extent and the other a single step more, which puts
        // the limit between them.
        scene.empty(c.kind, {{10.5, 10.5}, {30.5, 30.5}}).extent = pass.onePixel + !c.isSmall;

        Ky::SetEnableDrawOrder(true);
        Ky::SetIsDisplaySmallObject(false);
        EXPECT_EQ(drawn(), c.ordered);
        Ky::SetEnableDrawOrder(false);
        EXPECT_EQ(drawn(), c.linkedWithoutSmall);
        Ky::SetIsDisplaySmallObject(true);
        EXPECT_EQ(drawn(), c.linked);

        // An animation shows small units whatever the settings, and follows no draw order.
        Ky::SetEnableDrawOrder(true);
        Ky::SetIsDisplaySmallObject(false);
        KyAnimationStatus::SetSupportAnimation(true);
        KyAnimationStatus::Instance()->Start();
        EXPECT_EQ(drawn(), c.linked);
        KyAnimationStatus::Instance()->End();
    }
}

TEST_F(Walk, Colours) {
    const struct {
        const LayerRules& rules;
        bool isFirstChain, onWhite;
        unsigned selection;
        std::uint8_t dimming;
        // The dimming is taken off each channel, down to 0x6E at the least: 0xC8A096 less 50 is
        // 0x966E6E. White turns black before that, so dimmed white on white is 0x6E6E6E, and the
        // selection colour is also put in first. The top byte stays as it is.
        unsigned colour, drawn;
    } cases[] = {
        {kObjectLayer, false, false, 0, 0, 0x12FFFFFF, 0x12FFFFFF},
        {kObjectLayer, false, true, 0, 0, 0x12FFFFFF, 0x12000000},
        {kObjectLayer, true, true, 0, 0, 0x12FFFFFF, 0x12FFFFFF},
        {kObjectLayer, false, true, 0, 0, 0xFFFFFE, 0xFFFFFE},
        {kObjectLayer, false, true, 0, 50, 0xFFFFFF, 0x6E6E6E},
        {kObjectLayer, false, false, 0, 50, 0x12C8A096, 0x12966E6E},
        {kObjectLayer, false, false, 0, 200, 0xFF8000, 0x6E6E6E},
        {kObjectLayer, false, false, 0x0000FF, 0, 0x345678, 0x345678},
        {kHighlightLayer, true, true, 0, 0, 0xFFFFFF, 0x000000},
        {kHighlightLayer, true, true, 0x0000FF, 0, 0x12FFFFFF, 0x120000FF},
        {kHighlightLayer, true, false, 0x0000FF, 10, 0x345678, 0x6E6EF5},
        {kDeviceContext, false, true, 0x0000FF, 50, 0xFFFFFF, 0x000000},
        {kDeviceContext, true, true, 0, 50, 0xFFFFFF, 0xFFFFFF},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        scene.chains = std::vector<Unit*>(c.isFirstChain ? 1 : 2);
        std::uint8_t dimming = c.dimming;
        Property& property = scene.property(c.colour);
        property.pLayerBright = &dimming;
        property.tag = 99;
        // Two units share the record, which is byte for byte what it was.
        scene.line({10.5, 10.5}, {20.5, 20.5});
        scene.line({10.5, 10.5}, {20.5, 20.5});
        // Taken after the last change to the record. If the painter stored its colour there, the
        // second unit would be altered twice: 0xC8 dimmed by 50 is 0x96, dimmed again 0x6E.
        const std::string before(reinterpret_cast<char*>(&property), sizeof property);
        Ky::SetSelectColor(c.selection);
        pass.whiteToBlack = c.onWhite;
        EXPECT_THAT(walk(c.rules).units, ElementsAre(c.drawn, c.drawn));
        EXPECT_EQ(std::string(reinterpret_cast<char*>(&property), sizeof property), before);
    }
}

TEST_F(Walk, WidthsInWholePixels) {
    const struct {
        unsigned weight;
        double scale;
        // Products are cut, not rounded: 1.9 is 1. Whatever is below 1, not a number or beyond an
        // int also gives 1, while 0x7FFFFFFF itself still fits.
        int width;
    } cases[] = {
        {19, 0.1, 1},
        {20, 0.1, 2},
        {5, -3, 1},
        {0, 1, 1},
        {0xFFFFFFFF, 0.1, 1},
        {0x7FFFFFFF, 100, 1},
        {0x7FFFFFFF, 1, 0x7FFFFFFF},
        {5, std::nan(""), 1},
    };
    pass.showWidths = true;
    for (const auto& c : cases) {
        scene.chains[1] = nullptr;
        scene.property(1, c.weight);
        scene.line({10.5, 10.5}, {20.5, 10.5});
        pass.widthScale = c.scale;
        const std::string call = walk(kObjectLayer).calls.at(0);
        EXPECT_EQ(call.substr(0, call.find(" 10,")), c.width > 1 ? "line of " + std::to_string(c.width) : "thin")
            << c.weight << " * " << c.scale;
    }
}

TEST_F(Walk, WithoutAPropertyAUnitIsReportedAndSkipped) {
    platform::test::expect({L"property"});
    line(1).property = nullptr;
    line(2);
    // Drops what was logged while building, so the count below is of the walk alone.
    platform::test::clear_log();
    EXPECT_THAT(walk(kObjectLayer).units, ElementsAre(2));
    EXPECT_EQ(platform::test::entries(platform::LogKind::assertion).size(), 1u);

    scene.chains = {nullptr, nullptr};
    EXPECT_THAT(walk(kObjectLayer).units, IsEmpty());
    scene.chains.clear();
    EXPECT_THAT(walk(kObjectLayer).units, IsEmpty());
}
}  // namespace
