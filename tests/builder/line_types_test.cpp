// Line types on segments, polylines and curves.
#include "tests/builder/Drawing.h"

namespace {
using namespace drawing;
using Record = SpaceData::stuDashedLinePropery;

TEST(LineTypes, AlongPolylines) {
    const std::vector<double> pattern{3000, -1096, 500, -500};
    const Points corner{{0, 0}, {6000, 0}, {6000, 6000}};
    const struct {
        std::vector<double> pattern;
        Points points;  // two make a line
        bool runsOn;
        std::string geometry;
    } cases[] = {
        {pattern, {{0, 0}, {6000, 0}}, false, "0,0 3000,0 4096,0 4596,0 5096,0 6000,0"},
        {pattern, {{6000, 0}, {0, 0}}, false, "0,0 3000,0 4096,0 4596,0 5096,0 6000,0"},  // from its left end
        {pattern,
         {{-9000, 0}, {5000, 0}},
         false,
         "0,0 3000,0 4096,0 4596,0 4596,0 5000,0"},                         // from the square's border
        {{3000, -1095}, {{0, 0}, {6000, 0}}, false, "0,0 6000,0"},          // too fine to show
        {pattern, {{0, 0}, {4095, 0}}, false, "0,0 4095,0"},                // too short to show it
        {pattern, {{0, 0}, {4096, 0}}, false, "0,0 3000,0 3000,0 4096,0"},  // reaches its end in a gap
        {{-3000, 1096}, {{0, 0}, {6000, 0}}, false, "0,0 3000,0 3000,0 4096,0 4096,0 6000,0"},  // begins drawn
        {pattern, corner, false,
         "0,0 3000,0 4096,0 4596,0 5096,0 6000,0 6000,0 6000,3000 6000,4096 6000,4596 6000,5096 6000,6000"},
        {pattern, corner, true,
         "0,0 3000,0 4096,0 4596,0 5096,0 6000,0 6000,0 6000,2096 6000,3192 6000,3692 6000,4192 6000,6000"},
        // Out of the square and back: the pattern waits.
        {pattern,
         {{2000, 0}, {0, 0}, {-5000, 0}, {-5000, 3000}, {0, 3000}, {5000, 3000}},
         true,
         "2000,0 0,0 0,0 0,0 0,3000 0,3000 0,3000 1000,3000 2096,3000 2596,3000 3096,3000 5000,3000"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        Drawing d;
        d.setPattern(c.pattern);
        if (c.points.size() == 2)
            d.builder.Line(c.points[0], c.points[1]);
        else
            d.builder.Lines(c.points, false, c.runsOn);
        EXPECT_EQ(geometry(*d.unit()), c.geometry);
    }
}

// Exactly at the limit the builder draws dashes, while the question for the host says no.
TEST(LineTypes, AreTheyLongEnoughToShow) {
    Drawing d;
    const struct {
        double length;
        bool answer;
        SpaceData::GraphUnitKind kind;
    } cases[] = {
        {4095, false, SpaceData::kLine}, {4096, false, SpaceData::kDashedLine}, {4097, true, SpaceData::kDashedLine}};
    for (const auto& c : cases) {
        d.setPattern({c.length - 1000, -1000});
        EXPECT_EQ(d.builder.TestCurrentIsDrawDashedLine(), c.answer);
        d.builder.Line(KtGePoint2d(0, 0), KtGePoint2d(9000, 0));
        EXPECT_EQ(d.unit()->kind(), c.kind);
    }
}

TEST(LineTypes, FinePatternsReachTheEndOfLongLines) {
    const struct {
        int most;
        std::string geometry;
    } cases[] = {
        {3, "0,0 3000,0 5000,0 8000,0 8000,0 60000,0"},
        {0, "0,0 60000,0"},
        {11,
         "0,0 3000,0 5000,0 8000,0 10000,0 13000,0 15000,0 18000,0 20000,0 23000,0 25000,0 28000,0 28000,0 60000,0"}};
    for (const auto& c : cases) {
        Drawing d;
        d.setPattern({3000, -2000});
        d.builder.SetMaxDashedLineNum(c.most);
        d.builder.Line(KtGePoint2d(0, 0), KtGePoint2d(60000, 0));
        EXPECT_EQ(geometry(*d.unit()), c.geometry);
    }
    Drawing d;
    d.setPattern({0, 0});
    d.look.patternLength = 5000;
    d.builder.SetMaxDashedLineNum(-1);
    d.builder.Line(KtGePoint2d(0, 0), KtGePoint2d(60000, 0));
    EXPECT_EQ(geometry(*d.unit()), "0,0 60000,0") << "a pattern without length and without a limit ends, too";
}

TEST(LineTypes, LongRecordsComeInRunsOf5120Points) {
    Drawing d;
    d.setPattern({3000, -2000});
    Points points;
    for (int i = 0; i <= 2561; ++i) points.push_back({5000.0 * i, 5});
    d.builder.Lines(points, false, true);
    std::vector<unsigned> counts;
    for (const auto* run = d.record<Record>().dashes; run; run = run->next) counts.push_back(run->count);
    EXPECT_THAT(counts, testing::ElementsAre(5120, 2));
}

// A text for each repetition, along the curve, whether its element or the gap after it makes room: the chords are much
// shorter than that.
TEST(LineTypes, CurvesCarryTheirTexts) {
    constexpr double kRadius = 300000, kText = 40000;
    const KtGePoint2d centre(500000, 500000);
    for (const std::vector<double>& lengths : {std::vector<double>{60000, 0, -kText}, {60000, -kText, 0}}) {
        Drawing d;
        d.look.patternLength = 100000;
        d.look.complexLineType.resize(3);
        for (int i = 0; i < 3; ++i) d.look.complexLineType[i].length = lengths[i];
        Ky::stuComplexLineTypeUnit& item = d.look.complexLineType[1];
        item.type = 3;
        item.text = L"-";
        item.scale = kText;
        item.relativeRotation = 1;
        item.offsetY = -kText * 0.8 * 9 / 21;  // the dash of the letter lies on the line
        d.builder.circle({centre.x, centre.y, 0}, kRadius);

        int texts = 0;
        for (const auto* stroke = d.record<Record>().strokes; stroke; stroke = stroke->next, ++texts) {
            ASSERT_EQ(stroke->count, 2u);
            for (int i = 0; i < 2; ++i)
                EXPECT_NEAR(centre.distanceTo({double(stroke->x[i]), double(stroke->y[i])}), kRadius, 0.02 * kRadius);
        }
        EXPECT_EQ(texts, int(2 * M_PI * kRadius / 100000));
    }
}

// A text that runs on doesn't cross a corner.
TEST(LineTypes, TextsStayOnTheLine) {
    Drawing d;
    d.look.patternLength = 10000;
    d.look.complexLineType.resize(3);
    d.look.complexLineType[0].length = 6000;
    d.look.complexLineType[1].type = 2;
    d.look.complexLineType[1].text = L"-";
    d.look.complexLineType[1].scale = 1000;
    d.look.complexLineType[2].length = -4000;
    const struct {
        Points points;
        bool restarts;
        int texts;
    } cases[] = {{{{0, 5}, {18000, 5}, {28000, 5}}, false, 2},
                 {{{0, 5}, {18000, 5}, {18000, 10000}}, false, 1},
                 {{{0, 5}, {18000, 5}, {18000, 10000}}, true, 2},
                 {{{0, 5}, {8000, 5}, {8000, 1005}, {28000, 1005}}, false, 1},  // a step that it would hide
                 // Where the pattern gives way to a solid line there are none; then both begin again.
                 {{{0, 5}, {20005000, 5}, {20005000, 30005}}, false, 1000 + 2}};
    for (const auto& c : cases) {
        d.builder.Lines(c.points, c.restarts, false);
        int texts = 0;
        for (const auto* stroke = d.record<Record>().strokes; stroke; stroke = stroke->next) ++texts;
        EXPECT_EQ(texts, c.texts) << &c - cases;
    }
}
}  // namespace
