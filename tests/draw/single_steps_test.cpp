// The steps that classes of the host may call by themselves.
#include <gmock/gmock.h>

#include "inc/GraphUnitDraw.h"
#include "tests/Picture.h"
#include "tests/draw/Scene.h"

namespace {
using namespace scene;
using picture::pixel;

struct Steps : GraphUnitDraw {
    using GraphUnitDraw::CreateRegenFromLoop;
    using GraphUnitDraw::CreateRgnFromLoop;
    using GraphUnitDraw::DrawTrueTypeClipPath;
    using GraphUnitDraw::DrawTureType;
    using GraphUnitDraw::DrawTureTypeForVirtual;
    using GraphUnitDraw::GetClipRegenForDraw;
    using GraphUnitDraw::GetIntersectPoint;
    using GraphUnitDraw::GraphUnitDraw;
};

TEST(SingleSteps, LoopsAsRegionsPathsAndPoints) {
    const KyViewData view(nullptr, 30, 20);
    Scene scene(view);
    scene.property(0);
    const auto loopOf = [&](const Line& outline) {
        return scene.solid({outline}).record<SpaceData::stuSolidFillPropery>().loops;
    };
    const auto* const square = loopOf({{2.5, 2.5}, {12.5, 2.5}, {12.5, 12.5}, {2.5, 12.5}});
    const auto* const far = loopOf({{-900.5, -900.5}, {-100.5, -900.5}, {-100.5, -100.5}});

    Sheet sheet(view);
    CBrush white(0xFFFFFF);
    const std::unique_ptr<CRgn> region(Steps::CreateRgnFromLoop(square, 30, 20, 120, view));
    sheet.FillRgn(region.get(), &white);
    EXPECT_EQ(picture::painted(sheet.surface()), 100);
    EXPECT_EQ(Steps::CreateRgnFromLoop(far, 30, 20, 120, view), nullptr) << "cut away";

    Gdiplus::GraphicsPath* path = nullptr;
    const std::unique_ptr<Gdiplus::Region> area(Steps::CreateRegenFromLoop(square, 30, 20, 120, path, view));
    const std::unique_ptr<Gdiplus::GraphicsPath> outline(path);
    EXPECT_TRUE(area && outline);
    EXPECT_EQ(Steps::CreateRegenFromLoop(far, 30, 20, 120, path, view), nullptr);
    EXPECT_EQ(path, nullptr);

    // Only what is larger than the extent is cut.
    for (const auto& [extent, right] : {std::pair{10.5, 12}, {9.5, 8}}) {
        POINT* points = nullptr;
        unsigned count = 0;
        ASSERT_TRUE(Steps::GetClipRegenForDraw(square->x, square->y, 4, square->x[0], square->y[0], square->x[2],
                                               square->y[2], 8, 20, extent, true, points, count, view));
        EXPECT_EQ(std::max_element(points, points + count, [](POINT a, POINT b) { return a.x < b.x; })->x, right);
        MemPoolAlloc::deallocate(points, count * sizeof(POINT));
    }
}

TEST(SingleSteps, CharactersByThemselves) {
    const KyViewData view(nullptr, 60, 60);
    Scene scene(view);
    scene.property(0xFF8000);
    const Unit& letter = scene.character('I', {20.5, 10.5}, 50);
    Steps steps(scene.chains, view);
    const auto inkOf = [&](auto form) {
        Sheet sheet(view);
        form(sheet);
        std::vector<DWORD> row;
        for (int x = 22; x < 34; ++x) row.push_back(pixel(sheet.surface(), x, 30));
        return std::ranges::count_if(row, [](DWORD p) { return p != 0; });
    };
    const auto plain = inkOf([&](Sheet& s) { steps.DrawTureType(&letter, &s, 240, view); });
    EXPECT_GT(plain, 3);
    EXPECT_EQ(inkOf([&](Sheet& s) {
                  KyDrawCDCEx target(&s, 59, false);
                  steps.DrawTureType(&letter, &target, 240, KyXorDrawViewData(&view));
              }),
              plain);
    EXPECT_GT(inkOf([&](Sheet& s) { steps.DrawTureTypeForVirtual(&letter, &s, 240, false, view); }), 1);
    EXPECT_NEAR(inkOf([&](Sheet& s) {
                    CBrush white(0xFFFFFF);
                    CBrush* const before = s.SelectObject(&white);
                    s.BeginPath();
                    Steps::DrawTrueTypeClipPath(&letter.record<SpaceData::stuTrueTypePropery>(), &s, 60, 60, view);
                    s.EndPath();
                    s.FillPath();
                    s.SelectObject(before);
                }),
                plain, 1);
}

TEST(SingleSteps, WhereACircleMeetsARectangle) {
    const struct {
        double x, y, radius;
        std::vector<double> points;  // those that are set
        bool answer;
    } cases[] = {
        {5, 0, 2, {3, 0, 7, 0}, true},    // twice on the first side
        {5, 5, 2, {}, false},             // inside
        {10, 8, 3, {10, 5, 7, 8}, true},  // on two sides
        {5, -2, 2, {5, 0}, false},        // touching
    };
    for (const auto& c : cases) {
        constexpr double kUnset = -99;
        KtGePoint2d a(kUnset, 0), b(kUnset, 0);
        EXPECT_EQ(Steps::GetIntersectPoint(0, 0, 10, 8, c.x, c.y, c.radius, a, b), c.answer) << &c - cases;
        std::vector<double> points;
        for (const KtGePoint2d& p : {a, b})
            if (p.x != kUnset) points.insert(points.end(), {p.x, p.y});
        EXPECT_THAT(points, testing::Pointwise(testing::DoubleNear(1e-9), c.points)) << &c - cases;
    }
}
}  // namespace
