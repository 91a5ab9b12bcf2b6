/*
 * Tests angles between vectors and the matrices for turning, moving, scaling, mirroring and
 * shearing. Matrices are checked mostly by where they send a point, which also fixes the order of
 * factors and the centre of each operation.
 */
#include <gmock/gmock.h>

#include "kyge/KtGeCurve2d.h"

namespace {

constexpr double kPi = M_PI;

void expectPoint(const KtGePoint2d& p, double x, double y, double within = 1e-9) {
    EXPECT_NEAR(p.x, x, within);
    EXPECT_NEAR(p.y, y, within);
}

TEST(Vector2d, AngleLiesBetweenMinusPiAndPi) {
    // atan2 gives -pi for a y of -0.0; the range leaves -pi out, so pi is expected.
    EXPECT_EQ(KtGeVector2d(-1, -0.0).angle(), kPi);
    EXPECT_EQ(KtGeVector2d(0, -1).angle(), -kPi / 2);
    EXPECT_EQ(KtGeVector2d().angle(), 0);
    EXPECT_DOUBLE_EQ(KtGeVector2d(1, 0).angleTo({-1, -1e-300}), kPi);
    EXPECT_DOUBLE_EQ(KtGeVector2d(1, 0).angleTo({1, -1}), kPi / 4);
}

TEST(Matrix2d, QuarterTurnsAreExact) {
    // All three are the same quarter turn. The cosine of a rounded pi / 2 is about 6e-17, so exact
    // zeros need snapping, which must not catch the angle 1e-9 further on.
    for (const double angle : {kPi / 2, -3 * kPi / 2, 5 * kPi / 2}) {
        const KtGeMatrix2d m = KtGeMatrix2d::rotation(angle, {0, 0});
        EXPECT_EQ(m(0, 0), 0);
        EXPECT_EQ(m(0, 1), -1);
        EXPECT_EQ(m(1, 0), 1);
    }
    const KtGeMatrix2d nearly = KtGeMatrix2d::rotation(kPi / 2 + 1e-9, {0, 0});
    EXPECT_NE(nearly(0, 0), 0);
}

TEST(Matrix2d, RightFactorActsFirstAndInverseUndoes) {
    const KtGeMatrix2d turn = KtGeMatrix2d::rotation(kPi / 2, {10, 10});
    const KtGeMatrix2d m = KtGeMatrix2d::translation({5, 0}) * turn;
    // The turn takes (20, 10) to (10, 20), then the move adds 5 to x.
    expectPoint(KtGePoint2d(20, 10).transformBy(m), 15, 20);
    expectPoint(KtGePoint2d(15, 20).transformBy(KtGeMatrix2d(m).invert()), 20, 10);
    KtGeMatrix2d flat = KtGeMatrix2d::scaling(0, {3, 4});
    // Scaling by 0 has no inverse; the matrix must go on sending points to its centre.
    expectPoint(KtGePoint2d(100, 100).transformBy(flat.invert()), 3, 4);
}

TEST(Matrix2d, MirrorsAndShearsAboutWhereItIsTold) {
    const KtGeMatrix2d mirror = KtGeMatrix2d::mirroring(KtGeLineSeg2d({1, 0}, {2, 1}));
    // The mirror line is y = x - 1, so (x, y) goes to (y + 1, x - 1).
    expectPoint(KtGePoint2d(1, 5).transformBy(mirror), 6, 0);
    // x grows by 0.5 * (7 - 5) = 1, measured from the centre's y.
    expectPoint(KtGePoint2d(3, 7).transformBy(KtGeMatrix2d::shear(0.5, 0, {0, 5})), 4, 7);
}

}  // namespace
