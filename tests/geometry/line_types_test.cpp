// Line types laid along segments: pieces as "0,0-2,0", the state that runs on, and where texts and shapes go.
#include "inc/KyLineTypes.h"

#include "inc/PooledRecords.h"
#include "tests/builder/Drawing.h"

namespace {
using testing::ElementsAreArray;
using Pieces = std::vector<Ky::stuLineSeg>;

std::string text(const Pieces& pieces) {
    std::ostringstream out;
    // Rounding hides the noise of the arithmetic, and adding 0.0 turns a negative zero into 0,
    // which would otherwise print as "-0".
    const auto rounded = [](double v) { return std::round(v * 1e6) / 1e6 + 0.0; };
    for (const auto& p : pieces)
        out << (out.tellp() ? " " : "") << rounded(p.startX) << ',' << rounded(p.startY) << '-' << rounded(p.endX)
            << ',' << rounded(p.endY);
    return out.str();
}

KtArray<double> arrayOf(const std::vector<double>& values) {
    KtArray<double> array;
    for (const double v : values) array.append(v);
    return array;
}

TEST(DashedLine, BeginsWithTheSegment) {
    // Positive lengths are dashes, negative ones gaps and zeros dots. From 3,4 towards 0,0 the
    // direction is -0.6,-0.8: the dash of 2.5 ends at 1.5,2, the gap of 1 at 0.9,1.2 and the dash
    // of 0.5 at 0.6,0.8. The last gap uses up the length of 5. With gap marks, a gap cut off by
    // the end of the segment gets a short piece there, such as 2.44 to 2.5. Patterns that yield
    // nothing to draw give the whole segment.
    const struct {
        double x1, y1, x2, y2;
        std::vector<double> pattern;
        bool showGapMarks;
        std::string pieces;
    } cases[] = {
        {0, 0, 10, 0, {2, -1}, false, "0,0-2,0 3,0-5,0 6,0-8,0 9,0-10,0"},
        {10, 0, 0, 0, {2, -1}, false, "10,0-8,0 7,0-5,0 4,0-2,0 1,0-0,0"},
        {3, 4, 0, 0, {2.5, -1, 0.5, -1}, false, "3,4-1.5,2 0.9,1.2-0.6,0.8"},
        {0, 0, 2.5, 0, {2, -1}, false, "0,0-2,0"},
        {0, 0, 2.5, 0, {2, -1}, true, "0,0-2,0 2.44,0-2.5,0"},
        {0, 0, 4.5, 0, {-1, 2}, true, "0.94,0-1,0 1,0-3,0 3.94,0-4,0 4,0-4.5,0"},
        {0, 0, 3, 0, {0, -2}, true, "0,0-0,0 2,0-2,0 2.96,0-3,0"},
        {0, 0, 10, 0, {4, -2, 0, -2}, false, "0,0-4,0 6,0-6,0 8,0-10,0"},
        {0, 0, 4.5, 0, {0, 0, 2, -1, 0, 0}, false, "0,0-2,0 3,0-4.5,0"},  // padded: no dots on dashes
        {0, 0, 9, 0, {0, 0}, false, "0,0-9,0"},
        {0, 0, 9, 0, {-1, -2}, false, "0,0-9,0"},        // nothing was drawn
        {0, 0, 9, 0, {-5}, false, "0,0-9,0"},            // no pattern
        {0, 0, 5e-5, 0, {2, -1}, false, "0,0-5e-05,0"},  // no length
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        // The overloads for vector and array must agree, so each row runs through both.
        Pieces fromVector, fromArray;
        EXPECT_TRUE(KyT::CalcDashedLine(c.x1, c.y1, c.x2, c.y2, c.pattern, fromVector, c.showGapMarks));
        EXPECT_TRUE(KyT::CalcDashedLine(c.x1, c.y1, c.x2, c.y2, arrayOf(c.pattern), fromArray, c.showGapMarks));
        EXPECT_EQ(text(fromVector), c.pieces);
        EXPECT_EQ(text(fromArray), c.pieces);
    }
}

TEST(DashedLine, RunsOnRoundCorners) {
    const drawing::Points path{{0, 0}, {1, 0}, {3, 0}, {3, 4}, {3, 4}, {5, 4}};
    // The state after each segment is the current element and how much of it is used. An element
    // that ends exactly with the segment stays current: after the second one it is the gap with 1
    // of 1 used, and the step to the next dash is left to the following call.
    const struct {
        std::string pieces;
        int element;
        double used;
    } steps[] = {{"0,0-1,0", 0, 1},          // half of the first dash
                 {"1,0-2,0", 1, 1},          // the gap ends with the segment …
                 {"3,0-3,2 3,3-3,4", 0, 1},  // … and the next dash begins after the corner
                 {"3,4-3,4", 0, 0},          // a segment without length starts the pattern again
                 {"3,4-5,4", 0, 2}};
    const std::vector<double> pattern{2, -1};
    // Each overload needs a state of its own, because the call both reads and changes it.
    int element = 0, sameElement = 0;
    double used = 0, sameUsed = 0;
    for (std::size_t i = 0; i < std::size(steps); ++i) {
        SCOPED_TRACE(i);
        const auto [x1, y1] = path[i];
        const auto [x2, y2] = path[i + 1];
        Pieces pieces, samePieces;
        EXPECT_TRUE(KyT::CalcDashedLine2(x1, y1, x2, y2, pattern, pieces, element, used, false));
        EXPECT_EQ(text(pieces), steps[i].pieces);
        EXPECT_EQ(element, steps[i].element);
        EXPECT_DOUBLE_EQ(used, steps[i].used);
        KyT::CalcDashedLine2(x1, y1, x2, y2, arrayOf(pattern), samePieces, sameElement, sameUsed, false, nullptr);
        EXPECT_EQ(text(samePieces), steps[i].pieces);
    }
}

// Where a gap ends with a segment, the dot lies at the start of the next one.
TEST(DashedLine, DotsRunOnRoundCorners) {
    int element = 0;
    double used = 0;
    Pieces pieces;
    // The gap of 3 takes 2 from the first segment and 1 from the second, which puts a dot at 2,1.
    // The next gap ends exactly at the corner 2,4, and the dot there appears once, drawn by the
    // third segment. Pieces are appended, so one list collects the whole path.
    const drawing::Points path{{0, 0}, {2, 0}, {2, 4}, {2, 6}};
    for (std::size_t i = 1; i < path.size(); ++i)
        KyT::CalcDashedLine2(path[i - 1].x, path[i - 1].y, path[i].x, path[i].y, std::vector<double>{0, -3}, pieces,
                             element, used, false);
    EXPECT_EQ(text(pieces), "0,0-0,0 2,1-2,1 2,4-2,4");
}

// A gap across three segments: kept while it lasts, then drawn with the last segment.
TEST(DashedLine, DrawsAGapThatTheLineEndsIn) {
    int element = 0;
    double used = 0;
    Pieces pieces, gaps;
    const auto lay = [&](double from, double to, bool drawToEnd) {
        // The gap is 9 long but the line has only 5 left after the dash, so it never ends by
        // itself. The list of gaps gathers its parts from call to call and must be passed each
        // time.
        KyT::CalcDashedLine2(from, 0, to, 0, arrayOf({2, -9}), pieces, element, used, drawToEnd, &gaps);
    };
    lay(0, 4, false);
    lay(4, 6, false);
    EXPECT_EQ(text(pieces), "0,0-2,0");
    EXPECT_EQ(text(gaps), "2,0-4,0 4,0-6,0");
    // The last call draws its own part first, then moves the kept ones behind it and empties the
    // list. Pieces are therefore not in order along the line.
    lay(6, 7, true);
    EXPECT_EQ(text(pieces), "0,0-2,0 6,0-7,0 2,0-4,0 4,0-6,0");
    EXPECT_TRUE(gaps.empty());
}

TEST(DashedLine, AFinePatternStillReachesTheEnd) {
    Pieces afresh, onward;
    KyT::CalcDashedLine(0, 0, 10000, 0, std::vector<double>{0.5, -0.5}, afresh, false);
    // The pattern repeats 10000 times over this length. After 1500 dashes it is given up, and a
    // single piece covers the rest, hence 1501. The assertion also guards the call of back()
    // below.
    ASSERT_EQ(afresh.size(), 1501u);
    EXPECT_EQ(text({afresh.back()}), "1500,0-10000,0");

    int element = 0;
    double used = 0;
    KyT::CalcDashedLine2(0, 0, 10000, 0, std::vector<double>{0.5, -0.5}, onward, element, used, false);
    EXPECT_EQ(onward.back().endX, 10000);
    // Giving up the pattern also resets the state, so a following segment would start with the
    // first dash.
    EXPECT_EQ(element, 0);
    EXPECT_EQ(used, 0);
}

TEST(DashedLine, MendsAStateThatDoesNotFitThePattern) {
    // An element outside the pattern restarts it, and its used length is dropped too: 7 with 1
    // used still draws the full dash of 2. A used length outside the element is brought into its
    // range: 99 becomes 2, which leaves a dash of no length at 0,0, and -5 becomes 0, which leaves
    // the whole gap up to 1.
    const struct {
        int element;
        double used;
        std::string pieces;
    } cases[] = {{7, 1, "0,0-2,0"}, {-1, 0, "0,0-2,0"}, {0, 99, "0,0-0,0 1,0-3,0"}, {1, -5, "1,0-3,0"}};
    for (const auto& c : cases) {
        int element = c.element;
        double used = c.used;
        Pieces pieces;
        KyT::CalcDashedLine2(0, 0, 3, 0, std::vector<double>{2, -1}, pieces, element, used, false);
        EXPECT_EQ(text(pieces), c.pieces) << c.element << ' ' << c.used;
    }
}

// ---- Texts and shapes on a line -------------------------------------------------------------------------------------

using LineType = std::vector<Ky::stuComplexLineTypeUnit>;
using Stroke = SpaceData::stuShxTextProperyUnit;

// Elements by their lengths; the one with this index has a text.
LineType lineType(const std::vector<double>& lengths, std::size_t item) {
    LineType elements(lengths.size());
    for (std::size_t i = 0; i < lengths.size(); ++i) elements[i].length = lengths[i];
    // The index is not checked, so it must be less than the number of lengths.
    elements[item].type = 3;
    elements[item].text = L"X";
    elements[item].scale = 20;
    elements[item].relativeRotation = 1;
    return elements;
}

// The place of a text and the direction of the line there, in radians.
struct Item {
    KtGePoint2d at;
    double angle;
};
// Builds the expected strokes with the builder's own function, so the tests below compare the
// place, angle and order of the items and not the shape of the letters. Each chain goes back to
// the pool once its text is taken.
std::string strokesOf(const drawing::Drawing& d, const LineType& type, std::size_t item,
                      const std::vector<Item>& items) {
    std::string all;
    for (const Item& i : items) {
        Stroke* const strokes = d.builder.CreateComplexDashedLineText(type[item], i.at, i.angle);
        all += (all.empty() ? "" : " | ") + drawing::text(strokes);
        pooled::freeChain(strokes);
    }
    return all;
}

TEST(ComplexLineType, PlacesItsItemsWhereTheNextElementFits) {
    drawing::Drawing d;
    const double up = M_PI / 2;
    // An item is placed only if the element after it still fits. In the first row it lies at 200 +
    // 100 + 50 = 350 and the next gap reaches 400, within 500. In the second the line ends at 390,
    // so the item is left out and its gap stays blank.
    const struct {
        std::vector<double> lengths;
        std::size_t item;
        drawing::Points path;  // one segment: begins afresh as well
        // In the last row the text's element begins at x = 300 and has 30 of its 60 left at the
        // corner, where the item lies, turned upwards. The rest and the gap of 50 put the next
        // dash at y = 280.
        std::vector<Item> onward;
        std::string pieces;
    } cases[] = {
        {{100, -50, 0, -50}, 2, {{200, 200}, {500, 200}}, {{{350, 200}, 0}}, "200,200-300,200 400,200-500,200"},
        {{100, -50, 0, -50}, 2, {{200, 200}, {390, 200}}, {}, "200,200-300,200"},
        {{0, -50, 0, -50}, 2, {{200, 200}, {390, 200}}, {{{250, 200}, 0}}, "200,200-200,200 300,200-300,200"},
        {{100, -50, 0, -50}, 2, {{200, 200}, {200, 500}}, {{{200, 350}, up}}, "200,200-200,300 200,400-200,500"},
        // An element of its own length over many short segments has its text once, as on one long segment.
        {{100, -60, -50},
         1,
         {{200, 200}, {290, 200}, {310, 200}, {330, 200}, {350, 200}, {370, 200}, {450, 200}},
         {{{350, 200}, 0}},
         "200,200-290,200 290,200-300,200 410,200-450,200"},
        // … and after a corner it lies on the line.
        {{100, -60, -50},
         1,
         {{200, 200}, {330, 200}, {330, 400}},
         {{{330, 200}, up}},
         "200,200-300,200 330,280-330,380"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        const LineType type = lineType(c.lengths, c.item);
        Pieces pieces;
        // The strokes form one chain that grows over all segments of the path, as do the pieces,
        // the element and the used length. Resetting any of them inside the loop would begin the
        // line type afresh at each corner.
        Stroke *tail = nullptr, *head = nullptr;
        int element = 0;
        double used = 0;
        for (std::size_t i = 1; i < c.path.size(); ++i)
            KyT::CalcComplexDashedLine2(c.path[i - 1].x, c.path[i - 1].y, c.path[i].x, c.path[i].y, type, &d.builder,
                                        pieces, tail, head, element, used, false, nullptr, true);
        EXPECT_EQ(text(pieces), c.pieces);
        EXPECT_EQ(drawing::text(head), strokesOf(d, type, c.item, c.onward));
        // The tail must be the last stroke of the chain, since the next call appends there.
        EXPECT_TRUE(!tail || !tail->next);
        pooled::freeChain(head);
    }
}

TEST(ComplexLineType, BeginsWithTheSegment) {
    drawing::Drawing d;
    // A quarter turn about the start moves the item from 350,200 to 200,350 and turns it as well.
    // The pieces are expected unturned, so the matrix applies to the items only.
    const KtGeMatrix2d turn = KtGeMatrix2d::rotation(M_PI / 2, {200, 200});
    // Unlike the calls that carry a state, this one fills the space of an item that has no room.
    // In the row that ends at 599, the second item would need the line to reach 600, so a piece
    // runs from 500 to 599 instead.
    const struct {
        std::vector<double> lengths;
        std::size_t item;
        double end;
        const KtGeMatrix2d* matrix;
        std::vector<Item> items;
        std::string pieces;
    } cases[] = {
        {{100, -50, 0, -40}, 2, 400, nullptr, {{{350, 200}, 0}}, "200,200-300,200 390,200-400,200"},
        {{100, -50, 0, -40}, 2, 400, &turn, {{{200, 350}, M_PI / 2}}, "200,200-300,200 390,200-400,200"},
        // Without room for the text the line runs on: one of dots in dots.
        {{100, -50, 0, 100}, 2, 400, nullptr, {}, "200,200-300,200 300,200-400,200"},
        {{100, -50, 0, -50}, 2, 599, nullptr, {{{350, 200}, 0}}, "200,200-300,200 400,200-500,200 500,200-599,200"},
        {{0, -50, 0, -50},
         2,
         320,
         nullptr,
         {{{250, 200}, 0}},
         "200,200-200,200 300,200-300,200 310,200-310,200 320,200-320,200"},
        {{0, -50}, 0, 280, nullptr, {{{200, 200}, 0}}, "225,200-280,200"},  // texts alone
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        const LineType type = lineType(c.lengths, c.item);
        Pieces pieces;
        Stroke *tail = nullptr, *head = nullptr;
        KyT::CalcComplexDashedLine(200, 200, c.end, 200, type, &d.builder, pieces, tail, head, false, c.matrix);
        EXPECT_EQ(text(pieces), c.pieces);
        EXPECT_EQ(drawing::text(head), strokesOf(d, type, c.item, c.items));
        // The chain belongs to the caller, who must free it from its head.
        pooled::freeChain(head);
    }
}
}  // namespace
