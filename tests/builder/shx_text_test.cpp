// Text in stroke fonts: where each stroke lies.
#include "inc/KyKernel.h"
#include "inc/PooledRecords.h"
#include "tests/builder/Drawing.h"
#include "tests/font/Fixture.h"

namespace {
using namespace drawing;
using G = GraphUnitOpt;

// The letters of these fonts are 4 wide and 8 high: 'a' is a line from its foot to its top, 'b' goes round to the left
// of it, 'c' is a quarter of a circle and 'o' a whole one.
struct ShxUnits : ShxFolder {
    // The fonts have to be in the folder before load() asks for them. Both files hold the same
    // bytes, so where their letters come out differently, the name of the file decides. The
    // letters are 8 units high and most tests below draw them 80 high, which makes a font unit 10
    // units of the drawing: 'a' is a line of 80, and the next letter stands 40 further on.
    ShxUnits() {
        InstallFonts();
        const std::string font = shx::shape_file({shx::font_information("f", 8, 0),
                                                  {'a', "", shx::program({{{0, 0}, {0, 8}}}, 4)},
                                                  {'b', "", shx::program({{{0, 0}, {-4, 4}, {0, 8}}}, 4)},
                                                  {'c', "", "\x0A\x04\x02\0"s},
                                                  {'o', "", "\x0A\x04\x20\0"s}});
        Write("plain.shx", font);
        Write("LtFont_E.shx", font);
        d = std::make_unique<Drawing>();
        plain = load(L"plain.shx");
    }
    // What the manager returns stands for the font in the calls of the builder below.
    static std::int64_t load(const wchar_t* name) {
        return Ky::ShxFilesManager().LoadShxFile(name, false, false, nullptr);
    }
    std::unique_ptr<Drawing> d;
    std::int64_t plain;
};

TEST_F(ShxUnits, PlaceTheirStrokes) {
    constexpr auto kLeft = G::kTextLeft;
    constexpr auto kBase = G::kTextBase;
    const KtGeMatrix2d moved = KtGeMatrix2d::translation({1000, 0});
    // Each row changes little against the first, so that its numbers show one rule. A width factor
    // of 1.5 moves the second letter by 60 instead of 40. Right alignment measures to the last
    // stroke, not to the end of its advance: the strokes are 40 apart, so they lie at 960 and
    // 1000. A slant of atan(0.5) shifts the top by 80 * 0.5 = 40. The matrix comes last: backward
    // text runs from 1000 to 960, then moves by 1000. Lines under and over a letter keep a
    // distance of 16, a fifth of the height, and are as long as its advance.
    const struct {
        const wchar_t* text;
        G::TextHorzMode horizontal;
        G::TextVertMode vertical;
        double rotation, widthFactor, oblique;
        bool upsideDown, backward;
        const KtGeMatrix2d* matrix;
        std::string geometry;
    } cases[] = {
        {L"aa", kLeft, kBase, 0, 1, 0, false, false, nullptr, "1000,1000 1000,1080 | 1040,1000 1040,1080"},
        {L"aa", kLeft, kBase, 0, 1.5, 0, false, false, nullptr, "1000,1000 1000,1080 | 1060,1000 1060,1080"},
        {L"aa", G::kTextRight, G::kTextTop, 0, 1, 0, false, false, nullptr, "960,920 960,1000 | 1000,920 1000,1000"},
        {L" aa ", G::kTextCenter, G::kTextVertMid, 0, 1, 0, false, false, nullptr,
         "980,960 980,1040 | 1020,960 1020,1040"},
        {L"aa", G::kTextMid, kBase, 0, 1, 0, false, false, nullptr, "980,1000 980,1080 | 1020,1000 1020,1080"},
        {L"aa", kLeft, kBase, M_PI / 2, 1, 0, false, false, nullptr, "1000,1000 920,1000 | 1000,1040 920,1040"},
        {L"aa", kLeft, kBase, 0, 1, 0, true, false, nullptr, "1000,1000 1000,920 | 1040,1000 1040,920"},
        {L"aa", kLeft, kBase, 0, 1, 0, false, true, &moved, "2000,1000 2000,1080 | 1960,1000 1960,1080"},
        {L"aa", kLeft, kBase, 0, 1, std::atan(0.5), false, false, nullptr, "1000,1000 1040,1080 | 1040,1000 1080,1080"},
        {L"aa", kLeft, kBase, 0, 1, 1.5 * M_PI, false, false, nullptr,
         "1000,1000 1000,1080 | 1040,1000 1040,1080"},  // too flat to lean
        {L"%%ua%%ua", kLeft, kBase, 0, 1, 0, false, false, nullptr,
         "1000,1000 1000,1080 | 1000,984 1040,984 | 1040,1000 1040,1080"},
        {L"%%oa", kLeft, kBase, 0, 1, 0, false, false, nullptr, "1000,1000 1000,1080 | 1000,1096 1040,1096"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        d->builder.ShxText({1000, 1000}, c.text, c.horizontal, c.vertical, plain, 0, 80, c.rotation, c.widthFactor,
                           c.oblique, c.upsideDown, c.backward, false, c.matrix);
        EXPECT_EQ(geometry(*d->unit()), c.geometry);
    }
}

TEST_F(ShxUnits, BecomeRunsInTheSquare) {
    // The point of 'b' would lie at x = 20 - 40 = -20, outside the square, so both of its lines
    // are cut at x = 0, at heights 1020 and 1060, and two runs remain. Curves become chords of 45
    // degrees: the circle has radius 40 around 1000,960, and its second point, 971.7,988.3, shows
    // as 971,988.
    const struct {
        double x;
        const wchar_t* text;
        std::string geometry;
    } cases[] = {{20, L"b", "20,1000 0,1020 | 0,1060 20,1080"},  // from the border on
                 {1000, L"o", "1000,1000 971,988 960,960 971,931 1000,920 1028,931 1040,960 1028,988 1000,1000"},
                 {1000, L"c", "1000,1000 988,1028 960,1040"}};  // the font holds but the ends of an arc
    for (const auto& c : cases) {
        d->builder.ShxText({c.x, 1000}, c.text, G::kTextLeft, G::kTextBase, plain, 0, 80, 0, 1, 0, false, false, false,
                           nullptr);
        EXPECT_EQ(geometry(*d->unit()), c.geometry);
    }
}

// Codes of the line-type text font change the letters after them, until another code undoes that.
TEST_F(ShxUnits, ObeyTransformsOfTheirFont) {
    const std::int64_t font = load(L"LtFont_E.shx");
    const auto strokes = [&](const wchar_t* text) {
        d->builder.ShxText({1000, 1000}, text, G::kTextLeft, G::kTextBase, font, 0, 80, 0, 1, 0, false, false, false,
                           nullptr);
        return geometry(*d->unit());
    };
    // The code shrinks the letter to 0.4 of its height, 80 * 0.4 = 32, and lifts it by one and a
    // half heights, 120. The second code takes both back before the letter is drawn.
    EXPECT_EQ(strokes(L"%%130a"), "1000,1120 1000,1152");
    EXPECT_EQ(strokes(L"%%130%%131a"), "1000,1000 1000,1080");
}

TEST_F(ShxUnits, KeepArcsInTheDocument) {
    // An arc survives as long as it stays a part of a circle. A width factor that differs from 1
    // by mere rounding still counts as 1, while 1.1 would make an ellipse. Backward text mirrors
    // the centre from 960 to 1040 and turns the angles 0..90 into 180 - 90 = 90 to 180 - 0 = 180.
    const struct {
        double widthFactor;
        bool backward;
        std::string arc;  // centre, radius and angles in degrees
    } cases[] = {{1 + 1e-13, false, "960,1000 40 0..90"}, {1, true, "1040,1000 40 90..180"}, {1.1, false, "none"}};
    for (const auto& c : cases) {
        d->builder.ShxTextEx({1000, 1000}, L"c", G::kTextLeft, G::kTextBase, plain, 0, 80, 0, c.widthFactor, 0, false,
                             c.backward, false, nullptr);
        const auto& stroke = *d->record<SpaceData::stuShxTextProperyEx>().strokes;
        std::ostringstream arc;
        // The record holds its angles in radians.
        const auto degrees = [](double angle) { return std::lround(angle * 180 / M_PI); };
        arc << std::lround(stroke.centerX) << ',' << std::lround(stroke.centerY) << ' ' << std::lround(stroke.radius)
            << ' ' << degrees(stroke.startAngle) << ".." << degrees(stroke.endAngle);
        EXPECT_EQ(stroke.isArc ? arc.str() : "none", c.arc);
    }
}

// On a line type a text is 0.8 of its scale high, a shape half of its scale a unit.
TEST_F(ShxUnits, OnLineTypes) {
    // A shape number other than 0 takes the place of the text: "aa" with shape 'a' gives one
    // stroke, not two. The offset turns with the text, so 50 along a text that runs upwards moves
    // it from 1000,1000 to 1000,1050.
    const struct {
        const wchar_t* text;
        int shape;
        double rotation, offsetX;
        std::string strokes;
    } cases[] = {{L"a", 0, 0, 0, "1000,1000 1000,1080"},
                 {L"aa", 'a', 0, 0, "1000,1000 1000,1800"},
                 {L"a", 0, M_PI / 2, 50, "1000,1050 920,1050"},
                 {L"", 0, 0, 0, ""}};
    for (const auto& c : cases) {
        SpaceData::stuShxTextProperyUnit* const strokes = d->builder.CreateComplexDashedLineText(
            {1000, 1000}, c.text, plain, 0, 100, c.rotation, 1, c.offsetX, 0, c.shape);
        EXPECT_EQ(drawing::text(strokes), c.strokes);
        // The strokes belong to the caller, who gives the whole chain back.
        pooled::freeChain(strokes);
    }
}
}  // namespace
