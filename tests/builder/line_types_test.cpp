// Line types on segments, polylines and curves.
#include "inc/KyLineTypes.h"
#include "inc/PooledRecords.h"
#include "tests/builder/Drawing.h"
#include "tests/display/View.h"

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
        // Dots
        {{3000, -1000, 0, -1000}, {{0, 0}, {7000, 0}}, false, "0,0 3000,0 4000,0 4000,0 5000,0 7000,0"},
        {{0, -5000}, {{0, 0}, {6000, 0}}, false, "0,0 0,0 5000,0 5000,0 6000,0 6000,0"},  // also at its end
        {{-5000, 0}, {{0, 0}, {6000, 0}}, false, "5000,0 5000,0 6000,0 6000,0"},
        {{400, -5000}, {{0, 0}, {9000, 0}}, false, "0,0 400,0 5400,0 5800,0 9000,0 9000,0"},  // given as short dashes
        {{0, -5000}, corner, true, "0,0 0,0 5000,0 5000,0 6000,4000 6000,4000"},
        {{3000, -2000, 0, 0}, {{0, 0}, {6000, 0}}, false, "0,0 3000,0 5000,0 6000,0"},  // padded
        {{3000, -2000, 0, 0}, corner, true, "0,0 3000,0 5000,0 6000,0 6000,0 6000,2000 6000,4000 6000,6000"},
        // Out of the square and back: the pattern waits.
        {pattern,
         {{2000, 0}, {0, 0}, {-5000, 0}, {-5000, 3000}, {0, 3000}, {5000, 3000}},
         true,
         "2000,0 0,0 0,3000 1000,3000 2096,3000 2596,3000 3096,3000 5000,3000"},
        // A vertex that is given twice leaves no dot in a gap, but a line without length is one.
        {{3000, -2000}, {{0, 5}, {4000, 5}, {4000, 5}, {6000, 5}}, true, "0,5 3000,5 5000,5 6000,5"},
        {{3000, -2000}, {{7, 5}, {7, 5}, {7, 5}}, true, "7,5 7,5"},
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

// Painted pixels that touch, if only at a corner, are one spot.
int spots(picture::Sheet s) {
    const std::function<void(int, int)> wipe = [&](int x, int y) {
        if (x < 0 || y < 0 || x >= s.width || y >= s.height || !picture::pixel(s, x, y)) return;
        s.row(y)[x] = 0;
        for (const int dx : {-1, 0, 1})
            for (const int dy : {-1, 0, 1}) wipe(x + dx, y + dy);
    };
    int count = 0;
    for (int y = 0; y < s.height; ++y)
        for (int x = 0; x < s.width; ++x)
            if (picture::pixel(s, x, y)) wipe(x, y), ++count;
    return count;
}

// The dots of a pattern, as a host puts them on a wide polyline.
void wideDots(GraphUnitOpt& b, const std::vector<double>& pattern, double width) {
    std::vector<Ky::stuLineSeg> dots;
    KyT::CalcDashedLine(10, 10, 105, 10, pattern, dots, false);
    std::vector<GraphUnitOpt::stuPlDashedFillUnit> pieces;
    const double low = 10 - width / 2, high = 10 + width / 2;
    for (const auto& dot : dots)
        pieces.push_back({dot.startX, low, dot.endX, low, dot.endX, high, dot.startX, high, dot.startX, low, dot.endX,
                          high, dot.startX, 10, dot.endX, 10});
    b.PlDashedLineFill(pieces, {10, low}, {105, high}, width, nullptr);
}

TEST(LineTypes, DotsAreSeenOnEveryKindOfLine) {
    const std::vector<double> pattern{0, -20};
    const struct {
        const char* name;
        int dots;
        std::function<void(GraphUnitOpt&)> add;
    } cases[] = {
        {"line", 6, [](auto& b) { b.Line(KtGePoint2d(10, 10), KtGePoint2d(105, 20)); }},
        {"polyline", 7,
         [](auto& b) {
             b.Lines({{10, 10}, {70, 10}, {70, 70}}, true, false);
         }},
        {"polyline that runs on", 6,
         [](auto& b) {
             b.Lines({{10, 10}, {60, 10}, {60, 75}}, true, true);
         }},
        {"circle", 10, [](auto& b) { b.circle(KtGePoint3d(50, 40, 0), 31.8); }},
        {"ellipse", 10, [](auto& b) { b.Ellipse(KtGePoint2d(50, 40), 40, 20, 0.3); }},
        {"arc", 7, [](auto& b) { b.Arc(KtGePoint2d(50, 10), 40, 0, M_PI); }},
        {"wide polyline", 5, [&](auto& b) { wideDots(b, pattern, 8); }},
        {"wide polyline under a pixel", 5, [&](auto& b) { wideDots(b, pattern, 0.1); }},
        {"hatch", 5,
         [&](auto& b) {
             std::vector<Ky::stuLineSeg> dots;
             KyT::CalcDashedLine(10, 10, 105, 20, pattern, dots, false);
             b.PatternFill(10, 10, 105, 20, dots);
         }},
    };
    Ky::stuLineGraphProperty white;
    white.color = Ky::stuPixel(0xFFFFFF);
    white.lineWeight = 100;
    Ky::stuDisplayParam look;
    look.graphProperty = &white;
    look.unitFlags = SpaceData::kOrdinary;
    look.dashPattern = pattern;
    look.patternLength = 20;
    for (const auto& c : cases)
        for (const int size : {1, 2, 4})  // document units for two pixels
            for (const bool isSmooth : {false, true})
                for (const bool hasWidths : {false, true}) {
                    View view(220, 160);
                    KyViewData& data = *KyDisplay::ViewData(view.display);
                    data.SetHightQualityDraw(isSmooth);
                    data.SetIsShowWidth(hasWidths);
                    data.SetShowWidthScale(0.04);
                    data.ZoomWindowOfAlwaysReCalc(0, 0, 110 * size, 80 * size, nullptr);
                    GraphUnitOpt builder(view.display, true);
                    builder.ReInitOpt(1);
                    builder.SetDisplayParam(&look);
                    c.add(builder);
                    view.paint();
                    EXPECT_EQ(spots(picture::Sheet(view.window())), c.dots)
                        << c.name << ", size " << size << ", smoothed " << isSmooth << ", widths " << hasWidths;
                }
}

// The lines that the dashes of a unit make, in their order.
std::string lines(const Drawing& d) {
    std::string all, last;
    std::istringstream points(text(d.record<Record>().dashes));
    for (std::string from, to; points >> from >> to; last = to) {
        if (from != last) all += (all.empty() ? "" : " | ") + from;
        if (to != from) all += ' ' + to;
    }
    return all;
}
int texts(const SpaceData::stuShxTextProperyUnit* strokes) {  // of one stroke each
    int count = 0;
    for (; strokes; strokes = strokes->next) ++count;
    return count;
}
int texts(const Drawing& d) { return texts(d.record<Record>().strokes); }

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

        d.builder.circle({centre.x, centre.y, 0}, 12000);
        EXPECT_FALSE(d.record<Record>().strokes);
        const std::string small = lines(d);
        EXPECT_EQ(small.find('|'), small.npos) << "its only text has no room: " << small;
        EXPECT_TRUE(small.ends_with(" 512000,500000")) << small;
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
        EXPECT_EQ(texts(d), c.texts) << &c - cases;
    }
}

// Elements without length are dots, but not below a text. The line's ends have dots, too.
TEST(LineTypes, TextsHaveNoDots) {
    Drawing d;
    d.look.patternLength = 6000;
    d.look.complexLineType.resize(4);
    d.look.complexLineType[1].length = d.look.complexLineType[3].length = -3000;
    d.look.complexLineType[2].type = 2;
    d.look.complexLineType[2].text = L"-";
    d.look.complexLineType[2].scale = 1000;
    for (const bool restarts : {false, true}) {
        d.builder.Lines({{0, 5000}, {6500, 5000}}, restarts, false);
        EXPECT_EQ(lines(d), "0,5000 | 6000,5000 | 6500,5000");
        EXPECT_NE(d.record<Record>().strokes, nullptr);
    }
}

Ky::stuComplexLineTypeUnit element(double length, bool hasText = false) {
    Ky::stuComplexLineTypeUnit element;
    element.length = length;
    element.type = hasText ? 2 : 0;
    element.text = L"-";
    element.scale = 500;
    return element;
}

// Where a gap has no room for its text, the line runs on there. Vertices with room beside them leave no dots.
TEST(LineTypes, GapsWithoutRoomAreDrawn) {
    const double up = std::sqrt(3) / 2;
    const std::vector<double> one{6000, -2000, 0, -2000}, two{6000, -1000, 0, -2000, 0, -1000};  // 0: a text
    const struct {
        std::vector<double> lengths;
        Points points;
        int texts;
        std::string lines;
    } cases[] = {
        {one, {{0, 5}, {7000, 5}, {7500, 5}, {7500, 5}, {9000, 5}, {12000, 5}}, 1, "0,5 6000,5 | 10000,5 12000,5"},
        {one, {{0, 5}, {8000, 5}, {11000, 5005}}, 1, "0,5 6000,5 | 9028,1719 11000,5005"},  // by 59 degrees
        {one, {{0, 5}, {8000, 5}, {11000, 5 + 6000 * up}}, 0, "0,5 6000,5 8000,5 9000,1737 11000,5201"},  // by 60
        // A gap ends at a corner, but for rounding.
        {one, {{0, 5}, {5000, 5 + 10000 * up}, {11000, 5 + 10000 * up}}, 1, "0,5 3000,5201 | 5000,8665 11000,8665"},
        {one, {{0, 5}, {6500, 5}, {6500, 9005}}, 0, "0,5 6000,5 6500,5 6500,1505 6500,3505 6500,9005"},
        {one, {{0, 5}, {7000, 5}}, 0, "0,5 6000,5 7000,5"},
        {{6000, -2000, 0}, {{0, 5}, {9000, 5}}, 1, "0,5 6000,5 | 8000,5 9000,5"},  // right before the last dash
        {two, {{0, 5}, {9500, 5}}, 1, "0,5 6000,5 | 8000,5 9000,5 9500,5"},
        {two, {{0, 5}, {9500, 5}, {9500, 4005}}, 1, "0,5 6000,5 | 8000,5 9000,5 9500,5 9500,505 9500,4005"},
        {two, {{0, 5}, {6500, 5}, {6500, 9005}}, 1, "0,5 6000,5 6500,5 6500,505 6500,1505 | 6500,3505 6500,9005"},
        {{5000, 0, 5000}, {{0, 5}, {12000, 5}}, 1, "0,5 5000,5 10000,5 12000,5"},  // on the line
        {{5000, 0, 5000}, {{0, 5}, {7000, 5}, {7000, 5005}}, 0, "0,5 5000,5 7000,5 7000,3005 7000,5005"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        Drawing d;
        d.look.patternLength = 10000;
        for (const double length : c.lengths) d.look.complexLineType.push_back(element(length, length == 0));
        d.builder.Lines(c.points, false, false);
        EXPECT_EQ(texts(d), c.texts);
        EXPECT_EQ(lines(d), c.lines);
    }
}

// A line type that begins anew at each vertex reaches the next one, unless a text with its gap lies there.
TEST(LineTypes, LinesWithTextsReachTheirEnds) {
    using LineType = std::vector<Ky::stuComplexLineTypeUnit>;
    const auto text = [](double length = 0) { return element(length, true); };
    const LineType one{element(6000), element(-2000), text(), element(-2000)};
    const struct {
        LineType type;
        Points points;
        int texts;
        std::string lines;
    } cases[] = {
        {one, {{0, 5}, {5000, 5}}, 0, "0,5 5000,5"},
        {one, {{0, 5}, {6000, 5}}, 0, "0,5 6000,5"},
        {one, {{9700, 5}, {0, 5}}, 0, "0,5 6000,5 9700,5"},  // from its left end
        {one, {{0, 5}, {9900, 5}}, 1, "0,5 6000,5"},         // but for a tenth of the gap
        {one, {{0, 5}, {10001, 5}}, 1, "0,5 6000,5"},        // but for rounding
        {one, {{0, 5}, {10500, 5}}, 1, "0,5 6000,5 | 10000,5 10500,5"},
        {one, {{0, 5}, {7000, 5}, {7000, 9005}}, 0, "0,5 6000,5 7000,5 7000,6005 7000,9005"},
        // Two texts share a gap.
        {{element(6000), element(-1000), text(), element(-2000), text(), element(-1000)},
         {{0, 5}, {9500, 5}},
         1,
         "0,5 6000,5 | 8000,5 9500,5"},
        // Two stand at one place.
        {{element(6000), element(-1000), text(), text(), element(-3000)}, {{0, 5}, {9000, 5}}, 0, "0,5 6000,5 9000,5"},
        {{element(6000), element(-1000), text(), text(), element(-3000)}, {{0, 5}, {9800, 5}}, 2, "0,5 6000,5"},
        // The text's own element is the gap, and the line ends in the next dash.
        {{element(5000), text(-3000)}, {{0, 5}, {11000, 5}}, 0, "0,5 5000,5 11000,5"},
        {{element(5000), text(-3000)}, {{0, 5}, {12900, 5}}, 1, "0,5 5000,5 | 8000,5 12900,5"},
        // Texts on the line leave the other gaps alone, but for the last.
        {{text(3000), element(-3000)}, {{0, 5}, {8000, 5}}, 1, "0,5 3000,5 | 6000,5 8000,5"},
        {{text(3000), element(-3000)}, {{0, 5}, {5900, 5}}, 1, "0,5 3000,5 5900,5"},
        {{element(-5000), text(), element(-2000)}, {{0, 5}, {4500, 5}}, 0, "0,5 4500,5"},  // begins with a gap
        {{text(-5000), element(3000)}, {{0, 5}, {8000, 5}}, 1, "5000,5 8000,5"},           // … and with a text in it
        {{element(-2000), text(-3000), element(6000)}, {{0, 5}, {10800, 5}}, 1, "5000,5 10800,5"},  // … after it
        {{element(-2000), text(3000)}, {{0, 5}, {7000, 5}}, 1, "0,5 2000,5 5000,5 7000,5"},         // … on the line
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        Drawing d;
        d.look.patternLength = 10000;
        d.look.complexLineType = c.type;
        d.builder.Lines(c.points, true, false);
        EXPECT_EQ(texts(d), c.texts);
        EXPECT_EQ(lines(d), c.lines);
    }
}

// Two texts in one place are a sign: both are drawn or none, whichever of them has the gap or the dash.
TEST(LineTypes, SignsAreWhole) {
    const auto text = [](double length = 0) { return element(length, true); };
    const std::vector<Ky::stuComplexLineTypeUnit> types[] = {
        {text(), text(), element(-3000)},
        {element(4000), text(), text(-3000)},
        {element(4000), element(-1000), text(), text(3000)},
    };
    Drawing d;
    d.look.patternLength = 10000;
    for (const auto& type : types)
        for (double end = 4100; end < 20000; end += 700) {
            SCOPED_TRACE(testing::Message() << "line type " << &type - types << ", up to " << end);
            d.look.complexLineType = type;
            d.builder.Line(KtGePoint2d(0, 5), KtGePoint2d(end, 5));
            EXPECT_EQ(texts(d) % 2, 0);
            d.builder.Lines({{0, 5}, {end, 5}, {end, 9005}}, false, false);
            EXPECT_EQ(texts(d) % 2, 0);

            std::vector<Ky::stuLineSeg> pieces;
            SpaceData::stuShxTextProperyUnit *tail = nullptr, *head = nullptr;
            KyT::CalcComplexDashedLine(0, 5, end, 5, type, &d.builder, pieces, tail, head, false, nullptr);
            EXPECT_EQ(texts(head) % 2, 0);
            EXPECT_TRUE(!head || pieces.front().endX - pieces.front().startX < end) << "solid right through its signs";
            pooled::freeChain(head);
        }
}

// … also those at the start of a dash, right after the gap of another text.
TEST(LineTypes, SignsFollowTexts) {
    Drawing d;
    d.look.patternLength = 10000;
    d.look.complexLineType = {element(4000), element(-3000, true), element(0, true), element(3000, true)};
    d.builder.Line(KtGePoint2d(0, 5), KtGePoint2d(24000, 5));
    EXPECT_EQ(texts(d), 6);
    d.builder.Lines({{0, 5}, {12000, 5}, {24000, 5}}, false, false);
    EXPECT_EQ(texts(d), 6);
}

// Where a text has no room they are as close as elsewhere, but between a fiftieth and a tenth of the pattern apart.
TEST(LineTypes, LinesOfDotsRunOnInDots) {
    const auto dot = element(0), text = element(0, true);
    const auto gap = [](double length) { return element(-length); };
    using LineType = std::vector<Ky::stuComplexLineTypeUnit>;
    const LineType cable{dot, gap(3000), dot, gap(3000), dot, gap(1000), text, gap(1000)};
    const struct {
        LineType type;
        Points points;
        std::string lines;
    } cases[] = {
        {{dot, gap(1500), dot, gap(1500), text, gap(17000)},
         {{0, 5}, {6000, 5}},
         "0,5 | 1500,5 | 3000,5 | 4500,5 | 6000,5"},
        {{dot, gap(100), dot, gap(100), text, gap(49800)},
         {{0, 5}, {4600, 5}},
         "0,5 | 100,5 | 1000,5 | 1900,5 | 2800,5 | 3700,5 | 4600,5"},
        {{dot, gap(9000), text, gap(9000)}, {{0, 5}, {4500, 5}}, "0,5 | 1500,5 | 3000,5 | 4500,5"},
        {{gap(3000), dot, gap(9000), text, gap(8000)}, {{0, 5}, {5000, 5}}, "3000,5 | 5000,5"},
        {cable, {{0, 5}, {7500, 5}}, "0,5 | 3000,5 | 6000,5 | 6750,5 | 7500,5"},
        {cable,
         {{0, 5}, {7000, 5}, {7000, 7005}},
         "0,5 | 3000,5 | 6000,5 | 6666,5 | 7000,338 | 7000,1005 | 7000,4005 | 7000,7005"},
    };
    Drawing d;
    d.look.patternLength = 10000;
    for (const auto& c : cases) {
        d.look.complexLineType = c.type;
        if (c.points.size() == 2)
            d.builder.Line(c.points[0], c.points[1]);
        else
            d.builder.Lines(c.points, false, false);
        EXPECT_EQ(lines(d), c.lines) << &c - cases;
    }
    d.look.complexLineType = cable;
    d.builder.Arc(KtGePoint2d(50000, 50000), 2400, 0, M_PI);
    EXPECT_TRUE(lines(d).ends_with(" | 47600,50000")) << "an arc reaches its end: " << lines(d);
    d.builder.SetMaxDashedLineNum(5);
    d.builder.Line(KtGePoint2d(0, 5), KtGePoint2d(20000, 5));
    EXPECT_EQ(lines(d), "0,5 | 3000,5 | 6000,5 20000,5") << "what is left is solid";
}

// A host's own builder may ask for one.
TEST(LineTypes, WithoutElementsALineIsSolid) {
    platform::test::expect({L"lineType && !lineType->empty()"});
    struct Builder : GraphUnitOpt {
        using GraphUnitOpt::CreateComplexDashedLines;
    };
    Drawing d;
    double side;
    Record* const record = (d.builder.*&Builder::CreateComplexDashedLines)({{0, 5}, {9000, 5}}, side, side, side, side,
                                                                           &d.look.complexLineType, false);
    EXPECT_EQ(text(record->dashes), "0,5 0,5 0,5 9000,5 9000,5 9000,5");
    pooled::freeChain(record->dashes);
    pooled::freeArray(record, 1);
}

// At a slight corner a text has the direction of the line below its middle; at a sharp one there is none.
TEST(LineTypes, TextsTurnWithTheLine) {
    Drawing d;
    d.look.patternLength = 10000;
    d.look.complexLineType.resize(2);
    d.look.complexLineType[0].length = 6000;
    d.look.complexLineType[1].length = -4000;
    d.look.complexLineType[1].type = 2;
    d.look.complexLineType[1].text = L"-";
    d.look.complexLineType[1].scale = 1000;
    d.look.complexLineType[1].relativeRotation = 1;
    for (const auto& [corner, degrees] : {std::pair(7900, 45), {8100, 0}}) {
        d.builder.Lines({{0, 5000}, {double(corner), 5000}, {corner + 4000.0, 9000}}, false, false);
        const auto* text = d.record<Record>().strokes;
        ASSERT_TRUE(text && !text->next) << corner;
        const double angle = std::atan2(double(text->y[1]) - text->y[0], double(text->x[1]) - text->x[0]);
        EXPECT_NEAR(angle * 180 / M_PI, degrees, 0.5) << corner;
    }
    d.builder.Lines({{0, 5000}, {7900, 5000}, {9300, 9000}}, false, false);  // by 71 degrees
    EXPECT_FALSE(d.record<Record>().strokes);
}
}  // namespace
