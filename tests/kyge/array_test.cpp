/*
 * Tests KtArray's growth, shrinking and index checks, and how KyExtents widens. The array tests
 * compare whole contents through all(), so a misplaced or lost element shows up wherever it is.
 */
#include "kt-api/KtArray.h"

#include <gmock/gmock.h>

#include <vector>

#include "inc/KyExtents.h"
#include "platform/test.h"

using testing::ElementsAre;

static std::vector<double> all(const KtArray<double>& a) { return {a.begin(), a.end()}; }

TEST(Array, InsertsItsOwnElementsWhenItIsFull) {
    KtArray<double, KtArrayMemCopyReallocator<double>> a(2, 1);  // as hosts may write the type, too
    a.append(1);
    a.append(2);
    // The argument refers into the array's own storage, which growing replaces and inserting
    // shifts. Its value must survive that: {1, 2} becomes {2, 1, 2}.
    a.insertAt(0, a.at(1));
    for (int i = 0; i < 5; ++i) EXPECT_EQ(a.append(a.at(0)), 3 + i);
    EXPECT_THAT(all(a), ElementsAre(2, 1, 2, 2, 2, 2, 2, 2));
    // Eight elements become seven, then six, and a physical length of 3 cuts off the rest.
    EXPECT_THAT(all(KtArray<double>(a).removeAt(7).removeAt(1).setPhysicalLength(3)), ElementsAre(2, 2, 2));
    EXPECT_TRUE(a.setPhysicalLength(0).isEmpty());
    EXPECT_THAT(all(KtArray<double>(std::vector{3, 1, 2})), ElementsAre(3, 1, 2));
}

TEST(Array, AWrongIndexIsReportedAndHarmsNothing) {
    platform::test::expect({L"KtArray.h"});
    KtArray<double> a;
    a.append(1);
    platform::test::clear_log();
    a.at(1) = 5;
    a.at(-1) = 5;
    a.insertAt(3, 5).removeAt(1).setPhysicalLength(-1);
    EXPECT_EQ(std::as_const(a).at(9), 0);
    // One entry for each wrong call: three at(), insertAt, removeAt and setPhysicalLength.
    EXPECT_EQ(platform::test::entries(platform::LogKind::assertion).size(), 6u);
    EXPECT_THAT(all(a), ElementsAre(1));
}

TEST(Extents, GrowAxisByAxis) {
    KyExtents half, box({0, 0}, {1, 1});
    half.addX(7);
    EXPECT_FALSE(half.isValid());
    // With only x known, half must not widen the box, not even to x = 7.
    box.addExt(half);
    EXPECT_TRUE(box.maxPoint().isEqualTo({1, 1}));
    half.addY(-3);
    box.addExt(half);
    EXPECT_TRUE(box.minPoint().isEqualTo({0, -3}));
    EXPECT_TRUE(box.maxPoint().isEqualTo({7, 1}));
    box.setInValid();
    box.addPoint(KtGePoint2d(5, 5));
    EXPECT_TRUE(box.minPoint().isEqualTo({5, 5}) && box.maxPoint().isEqualTo({5, 5}));
}
