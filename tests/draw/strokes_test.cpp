// What each kind of lines asks of the canvas, on every layer, thin and wide.
#include <gmock/gmock.h>

#include "tests/draw/Recorder.h"
#include "tests/draw/Scene.h"

namespace {
using namespace scene;
using testing::ElementsAre;
using testing::ElementsAreArray;
using Calls = std::vector<std::string>;

// The calls for what is in the scene, which is empty afterwards.
Calls draw(Scene& scene, const KyViewData& view, const LayerRules& rules, bool isWide) {
    Recorder canvas;
    const BitmapMap map(view);
    PixelPainter painter(rules, map, {view.GetVxlong(), view.GetVylong(), 1000}, canvas);
    drawUnits(scene.chains, rules, {unsigned(view.VlongToLlong(1)), false, isWide, 1, false}, painter);
    // Emptying the chain lets a caller add the next shape to the same scene, but it also means
    // that a shape must be added again before each draw.
    scene.chains[1] = nullptr;
    return canvas.calls;
}

TEST(Strokes, EachKind) {
    const KyViewData view(nullptr, 100, 80);  // rows counted from the top are 79 - y
    Scene scene(view);
    const Line a{{10.5, 10.5}, {20.5, 10.5}, {20.5, 30.5}}, b{{40.5, 10.5}, {50.5, 15.5}};
    // Four points make two separate dashes, 1 to 5 and 9 to 13, when a pattern fill or a dashed
    // line takes them in pairs. The stretch from 5 to 9 must stay blank.
    const Line dots{{1.5, 1.5}, {5.5, 1.5}, {9.5, 1.5}, {13.5, 1.5}};
    // Thin calls keep y counted from below, while wide ones have rows counted from the top: the
    // point 10.5,10.5 is 10,10 in a thin call and 10,69 in a wide one.
    const std::string thinA = "thin 10,10 20,10 20,30", thinB = "thin 40,10 50,15";
    const std::string wideA = "run of 3 10,69 20,69 20,49", wideB = "run of 3 40,69 50,64";
    // The lists differ by layer as well as by width. On the highlight layer a wide shape is drawn
    // wide first and then thin on top, so the order of the calls matters. Shapes that ignore the
    // width, such as text and pattern fills, appear only once even there.
    const struct {
        std::function<void()> add;
        Calls thin, wide, highlight;
    } cases[] = {
        {[&] { scene.line(b[0], b[1]); }, {thinB}, {"line of 3 40,69 50,64"}, {"line of 3 40,69 50,64", thinB}},
        {[&] {
             // A falling line keeps its direction, with the start point still first.
             scene.line({40.5, 15.5}, {50.5, 10.5});
         },
         {"thin 40,15 50,10"},
         {"line of 3 40,64 50,69"},
         {"line of 3 40,64 50,69", "thin 40,15 50,10"}},
        // Runs are never joined to each other.
        {[&] {
             scene.lines(SpaceData::kLines, {a, b});
         },
         {thinA, thinB},
         {wideA, wideB},
         {wideA, wideB, thinA, thinB}},
        {[&] { scene.lines(SpaceData::kDisperseArc, {b}); }, {thinB}, {wideB}, {wideB, thinB}},
        {[&] { scene.lines(SpaceData::kShxText, {a}); },
         {"text 10,10 20,10 20,30"},
         {"text 10,10 20,10 20,30"},
         {"text 10,10 20,10 20,30"}},
        {[&] { scene.lines(SpaceData::kPatternFill, {dots}); },
         {"thin 1,1 5,1", "thin 9,1 13,1"},
         {"thin 1,1 5,1", "thin 9,1 13,1"},
         {"thin 1,1 5,1", "thin 9,1 13,1"}},
        {[&] { scene.dashed({dots}, {a}); },
         {"thin 1,1 5,1", "thin 9,1 13,1", thinA},
         {"line of 3 1,78 5,78", "line of 3 9,78 13,78", thinA},
         {"line of 3 1,78 5,78", "line of 3 9,78 13,78", "thin 1,1 5,1", "thin 9,1 13,1", thinA}},
    };
    // The 3 is the width that returns as "of 3" in the wide calls. It is set once and has to hold
    // for all the cases, although each draw empties the chain of shapes.
    scene.property(1, 3);
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        c.add();
        EXPECT_THAT(draw(scene, view, kObjectLayer, false), ElementsAreArray(c.thin));
        c.add();
        EXPECT_THAT(draw(scene, view, kObjectLayer, true), ElementsAreArray(c.wide));
        c.add();
        EXPECT_THAT(draw(scene, view, kHighlightLayer, true), ElementsAreArray(c.highlight));
        c.add();
        // Without wide lines the highlight layer has nothing to put beneath, so it must match the
        // object layer.
        EXPECT_THAT(draw(scene, view, kHighlightLayer, false), ElementsAreArray(c.thin));
    }
}

// Half the width and height that the calls reach over.
std::pair<int, int> reach(const Calls& calls) {
    std::vector<int> x, y;
    for (const std::string& call : calls) {
        // Reading starts at the first number, which has to be a coordinate. That holds for thin
        // calls, but in "run of 3 40,69" the width would be taken for an x. At least one point is
        // needed, since the extremes of an empty list are undefined.
        std::istringstream points(call.substr(call.find_first_of("-0123456789")));
        for (int px, py; points >> px && points.ignore() && points >> py;) x.push_back(px), y.push_back(py);
    }
    const auto half = [](std::vector<int>& v) { return (std::ranges::max(v) - std::ranges::min(v)) / 2; };
    return {half(x), half(y)};
}

TEST(Strokes, AQuarterMakesAWholeEllipseThatTurnsWithTheView) {
    // A quarter turn swaps the two halves. At an eighth of a turn both are the root of (40.5² +
    // 20.5²) / 2, about 32.1, hence 32.
    const struct {
        double angle;
        int halfWidth, halfHeight;
    } cases[] = {{0, 40, 20}, {M_PI, 40, 20}, {M_PI / 2, 20, 40}, {M_PI / 4, 32, 32}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.angle);
        const KyViewData view = turnedView(300, 200, c.angle);
        Scene scene(view);
        scene.property(1, 3);
        const auto add = [&](Kind kind, double rx, double ry) { scene.quartered(kind, {150.5, 100.5}, rx, ry); };
        add(SpaceData::kQuarteredDisperseEllipse, 40.5, 20.5);
        const Calls thin = draw(scene, view, kObjectLayer, false);
        EXPECT_EQ(thin.size(), 4u);
        EXPECT_EQ(reach(thin), std::pair(c.halfWidth, c.halfHeight));
        add(SpaceData::kQuarteredDisperseEllipse, 40.5, 20.5);
        const Calls wide = draw(scene, view, kObjectLayer, true);
        // The thin outline comes as four calls, but the wide one must be a single run, so that no
        // line ends show where the quarters meet.
        EXPECT_EQ(wide.size(), 1u) << "closed";
        add(SpaceData::kQuarteredDisperseCircle, 20.5, 20.5);
        EXPECT_EQ(reach(draw(scene, view, kObjectLayer, false)), std::pair(20, 20));
    }
}

TEST(Strokes, AQuarterMayReachToTheEndOfItsNumbers) {
    const KyViewData view(nullptr, 100, 80);
    Scene scene(view);
    scene.property(1, 3);
    // The lowest int has no positive counterpart, so mirroring this radius into the other quarters
    // overflows unless it is done in a wider type.
    const double radius = view.LlongToDlongDouble(std::numeric_limits<int>::min());
    scene.quartered(SpaceData::kQuarteredDisperseCircle, {50.5, 40.5}, radius, radius, 2);
    // The radius comes to 3200 pixels around 50,39, and being negative it starts the run on the
    // left, at 50 - 3200 = -3150. Each quarter gives three points, the middle one 3200 * cos 45°,
    // about 2262, away on both axes. Points shared by two quarters appear twice, and the last
    // point equals the first.
    EXPECT_THAT(draw(scene, view, kObjectLayer, true),
                ElementsAre("run of 3 -3150,39 -2212,-2223 50,-3161 50,-3161 2312,-2223 3250,39 "
                            "3250,39 2312,2301 50,3239 50,3239 -2212,2301 -3150,39"));
}
}  // namespace
