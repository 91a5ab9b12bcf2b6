/*
 * Compares the extents and metrics calculated for a text with the geometry that the builder makes
 * of the same text. A Look says how the text lies and goes both to the builder and to the
 * constructor of Extents, which keeps the box in its base and the four corners in its fields.
 * Stroke texts are checked against the box of their unit and the points of their strokes, TrueType
 * texts against the corners of their character cells. The metrics are checked against design units
 * of a face and, for stroke texts, against Extents.
 */
#include "inc/KyTextExtents.h"

#include "inc/KyKernel.h"
#include "inc/KyShxFilesManage.h"
#include "tests/builder/Drawing.h"

namespace {
using G = GraphUnitOpt;
using testing::DoubleNear;

// The matrix is borrowed, so what it points to must outlive the Look. Null stands for no further
// transformation.
struct Look {
    G::TextHorzMode horizontal;
    G::TextVertMode vertical;
    double rotation, widthFactor, oblique;
    bool backward;
    const KtGeMatrix2d* matrix;
};
const KtGeMatrix2d kMoved = KtGeMatrix2d::translation({300, 7000});
const Look kLooks[] = {{G::kTextLeft, G::kTextBase, 0, 1, 0, false, nullptr},
                       {G::kTextRight, G::kTextTop, 0.5, 1.5, 0.2, true, &kMoved}};
constexpr KtGePoint2d kAt(50000, 60000);

struct Extents : KyExtents {
    // With realWidth the right corners lie at the end of the ink, without it at the end of the
    // advance. TextMetrics.OfStrokeText relies on both.
    Extents(const wchar_t* text, const wchar_t* face, const Look& l, bool realWidth = true) {
        KyT::CalcTextWidth(*this, {kAt.x, kAt.y, 0}, {}, l.rotation, 1000, l.widthFactor, l.oblique, text, false,
                           l.backward, false, l.horizontal, l.vertical, 0, 0, l.matrix, face, false, false, 0, 0,
                           &leftBottom, &leftTop, &rightBottom, &rightTop, realWidth);
    }
    KtGePoint2d leftBottom, leftTop, rightBottom, rightTop;
};

// A stroke text's extents are the box of its unit.
TEST(TextExtents, OfStrokeText) {
    for (const Look& l : kLooks) {
        SCOPED_TRACE(&l - kLooks);
        drawing::Drawing d;
        d.builder.ShxText(kAt, L"Bore %%c5", l.horizontal, l.vertical, 0, 0, 1000, l.rotation, l.widthFactor, l.oblique,
                          false, l.backward, false, l.matrix);
        const Extents extents(L"Bore %%c5", nullptr, l);
        // The box of a unit holds whole numbers and the extents do not, hence the tolerance of one
        // unit.
        EXPECT_THAT(extents.minPoint().x, DoubleNear(d.unit()->x1, 1));
        EXPECT_THAT(extents.minPoint().y, DoubleNear(d.unit()->y1, 1));
        EXPECT_THAT(extents.maxPoint().x, DoubleNear(d.unit()->x2, 1));
        EXPECT_THAT(extents.maxPoint().y, DoubleNear(d.unit()->y2, 1));
    }
    // The copy keeps just the box. This look carries kMoved, yet the expected point is kAt itself
    // and not kAt shifted by (300, 7000).
    const KyExtents none = Extents(L"", nullptr, kLooks[1]);
    EXPECT_TRUE(none.minPoint().isEqualTo(kAt) && none.maxPoint().isEqualTo(kAt)) << "an empty text is its point";
}

// Whatever a text says and however it lies, its strokes end where its extents do.
TEST(TextExtents, HoldEveryStroke) {
    drawing::Drawing d;
    const KtGeMatrix2d squeezed = KtGeMatrix2d::scaling(0.5) * KtGeMatrix2d::rotation(0.5, {0, 0});
    // The texts include characters that some of these code pages cannot express, so strokes and
    // extents have to agree on what stands in for them too.
    for (const UINT page : {936, 1252, 65001}) {
        SetACP(page);
        for (const wchar_t* text : {L"Maß", L"Größe 5%%ö", L"é e\x301", L"45°", L"未注圆角R3，2×45°", L"Чертёж №",
                                    L"東京タワー ¥", L"“Bore” – …", L"\U0001F600", L"한국어"}) {
            for (const Look& l : {kLooks[0], kLooks[1], Look{G::kTextCenter, G::kTextVertMid, 2, 0.7, 0, true, nullptr},
                                  Look{G::kTextRight, G::kTextBase, 0, 1, -0.3, false, &squeezed}}) {
                d.begin(1);
                d.builder.ShxText(kAt, text, l.horizontal, l.vertical, 0, 0, 1000, l.rotation, l.widthFactor, l.oblique,
                                  false, l.backward, false, l.matrix);
                const Extents extents(text, nullptr, l);
                // Takes the left bottom corner to (0, 0), the right bottom to x = 1 and the left
                // top to y = 1. The x of a stroke point is then its share of the width, however
                // the text is turned, slanted or mirrored.
                const KtGeMatrix2d toBox =
                    KtGeMatrix2d()
                        .setCoordSystem(extents.leftBottom, extents.rightBottom - extents.leftBottom,
                                        extents.leftTop - extents.leftBottom)
                        .invert();
                // The limits start crossed over. Without a single stroke right would stay 0 and
                // fail the check for 1 below.
                double left = 1, right = 0;
                for (const auto* run = d.record<SpaceData::stuShxTextPropery>().strokes; run; run = run->next)
                    for (unsigned i = 0; i < run->count; ++i) {
                        const double x = KtGePoint2d(run->x[i], run->y[i]).transformBy(toBox).x;
                        left = std::min(left, x);
                        right = std::max(right, x);
                    }
                // The strokes may begin inside the extents, but on the right they must reach the
                // end to within half a percent of the width.
                EXPECT_GE(left, -0.005) << ToUtf8(text) << " in " << page;
                EXPECT_NEAR(right, 1, 0.005) << ToUtf8(text) << " in " << page;
            }
        }
    }
}

// The base line of a TrueType text runs from the cell of its first character to that of its last.
TEST(TextExtents, OfTrueTypeText) {
    for (const Look& l : kLooks) {
        SCOPED_TRACE(&l - kLooks);
        drawing::Drawing d;
        d.builder.TrueTypeText(kAt, L"%%uBore%%u 中 %%c5", l.horizontal, l.vertical, L"DejaVu Sans", false, 0, 0,
                               l.oblique, 1000, l.rotation, l.widthFactor, false, l.backward, false, l.matrix);
        const Extents extents(L"%%uBore%%u 中 %%c5", L"DejaVu Sans", l);
        const auto& last = d.record<SpaceData::stuTrueTypePropery>();
        // The text may be split into several units. The drawing gives the last of them, and
        // following prev leads to the one made first.
        const drawing::Unit* first = d.unit();
        while (first->prev) first = first->prev;
        const auto& start = first->record<SpaceData::stuTrueTypePropery>();
        EXPECT_TRUE(extents.leftBottom.isEqualTo({start.corner1X, start.corner1Y}, KtGeTol()));
        EXPECT_LT(extents.rightBottom.distanceTo({last.corner4X, last.corner4Y}), 1e-6);
    }
}

// At this height a design unit of the face is one unit of the drawing.
TEST(TextMetrics, OfTrueTypeText) {
    constexpr double kCapital = 1493;
    // In "AB " the ink reaches 2661 and trailing adds 146, which makes 2807. A slant of atan(0.5)
    // carries the top of the letter 1493 * 0.5 = 746.5 to the right, which counts as 746. The tail
    // of g adds 426 to the height but nothing to the ascent.
    const struct {
        const wchar_t* text;
        double widthFactor, oblique;
        double advance, inkWidth, inkHeight, trailing;
    } cases[] = {
        {L"A", 1, 0, 1401, 1368, 1493, 0},
        {L"AB", 1, 0, 1401 + 1405, 2661, 1493, 0},
        {L"AB ", 1, 0, 1401 + 1405 + 651, 2807, 1493, 146},  // the bearing of B
        {L"AB\n", 1, 0, 1401 + 1405 + 651, 2807, 1493, 146},
        {L"Ag", 1, 0, 1401 + 1300, 2515, 1493 + 426, 0},
        {L"A", 2, 0, 2 * (1401 + 1038), 2 * 1368, 1493, 0},       // wider letters stand further apart
        {L"A一", 1, 0, 1401 + 2048, 1401 + 168 + 1704, 1493, 0},  // from another face
        {L"A", 1, std::atan(0.5), 1401 + 746, 1368 + 746, 1493, 0},
        {L"%%uA%%uB\\U+0020", 1, 0, 1401 + 1405 + 651, 2807, 1493, 146},  // as it is drawn
        {L"A\U0001D538", 1, 0, 1401 + 1517, 1401 + 1500, 1493, 0},
        {L"A\xD835\xDD38", 1, 0, 1401 + 1517, 1401 + 1500, 1493, 0},  // the same character in two units
    };
    drawing::Drawing d;
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        KtGePoint3d advanceMin, advanceMax, inkMin, inkMax;
        double ascent, left, trailing;
        ASSERT_TRUE(KyT::CalcTextMextric(advanceMin, advanceMax, inkMin, inkMax, ascent, left, trailing, kCapital,
                                         c.widthFactor, c.oblique, c.text, 0, 0, L"DejaVu Sans", false, false, 0, 0,
                                         nullptr, -1));
        EXPECT_DOUBLE_EQ(advanceMax.x, c.advance);
        EXPECT_DOUBLE_EQ(inkMax.x, c.inkWidth);
        EXPECT_DOUBLE_EQ(inkMax.y, c.inkHeight);
        EXPECT_DOUBLE_EQ(trailing, c.trailing);
        EXPECT_DOUBLE_EQ(ascent, kCapital);
    }
}

TEST(TextMetrics, OfStrokeText) {
    drawing::Drawing d;
    // Values that no measurement would give by chance, to show that a failed call writes nothing.
    KtGePoint3d advanceMin, advanceMax, inkMin, inkMax(1, 2, 3);
    double ascent, left, trailing;
    const auto measure = [&](const wchar_t* text) {
        return KyT::CalcTextMextric(advanceMin, advanceMax, inkMin, inkMax, ascent, left, trailing, 1000, 1, 0, text, 0,
                                    0, nullptr, false, false, 0, 0, nullptr, -1);
    };
    EXPECT_FALSE(measure(L""));
    EXPECT_EQ(inkMax.x, 1) << "the results stay untouched";
    const Look& look = kLooks[0];
    for (const UINT page : {936, 1252, 65001}) {  // the library's setting stays as it is
        SetACP(page);
        for (const wchar_t* text : {L"Bore", L"Größe 中"}) {
            ASSERT_TRUE(measure(text));
            // This look is neither turned nor moved and starts at kAt, so the distance of the
            // right corner from kAt.x is the plain width.
            EXPECT_DOUBLE_EQ(advanceMax.x, Extents(text, nullptr, look, false).rightTop.x - kAt.x) << page;
            EXPECT_DOUBLE_EQ(inkMax.x, Extents(text, nullptr, look, true).rightTop.x - kAt.x) << page;
            EXPECT_LE(inkMax.x, advanceMax.x);
            EXPECT_EQ(inkMax.y, 1000);
        }
    }
}
}  // namespace
