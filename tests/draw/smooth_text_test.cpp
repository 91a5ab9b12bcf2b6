// Smoothed text comes from the font itself, not from the stored contours, and has to look like them.
#include <gtest/gtest.h>

#include <random>
#include <string_view>

#include "inc/GraphUnitDraw.h"
#include "inc/KernelSettings.h"
#include "tests/Picture.h"
#include "tests/display/View.h"
#include "tests/draw/Scene.h"

namespace {
// The box of what is more than half white.
RECT inkOf(const platform::Surface& picture) {
    // The box starts inside out, so the first bright pixel sets all four sides. Right and bottom
    // are the last bright column and row themselves, not one past them. Without ink the box stays
    // inverted: in a 160 by 160 picture its height is 0 - 160 = -160.
    RECT box{picture.width, picture.height, 0, 0};
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x)
            if ((picture::pixel(picture, x, y) & 0xFF) > 127)
                box = {std::min(box.left, x), std::min(box.top, y), std::max(box.right, x), std::max(box.bottom, y)};
    return box;
}

TEST(SmoothText, LettersLieOnTheirContours) {
    constexpr int kSize = 160;
    const struct {
        wchar_t letter;
        double slant = 0, widthFactor = 1;
    } cases[] = {{L'H'}, {L'g'}, {L'l'}, {L'O', 0.4}, {L'F', 0, -1}};
    for (const auto& c : cases) {
        RECT ink[2];
        for (const bool isSmooth : {false, true}) {
            KyViewData view(nullptr, kSize, kSize);
            view.SetHightQualityDraw(isSmooth);
            scene::Scene scene(view);
            scene.property(0xFFFFFF);
            // A mirrored letter runs leftwards from its start, so the one with a factor of -1
            // begins at 130 to stay inside the picture.
            scene.character(c.letter, {c.widthFactor < 0 ? 130.0 : 30.0, 50}, 100, 0, c.slant, c.widthFactor);
            scene::Sheet picture(view);
            GraphUnitDraw(scene.chains, view).GetParam(&picture, false);
            ink[isSmooth] = inkOf(picture.surface());
        }
        // An empty picture has a negative height here, so two empty pictures cannot pass for a
        // match.
        EXPECT_GT(ink[0].bottom - ink[0].top, 50);
        for (const auto side : {&RECT::left, &RECT::top, &RECT::right, &RECT::bottom})
            EXPECT_NEAR(ink[0].*side, ink[1].*side, 1) << &c - cases;
    }
}

TEST(SmoothText, UnderlinesBoldLettersAndAccentsLieWhereThoseOfContoursDo) {
    // The spaces leave no ink, so the underline and the dot are each measured alone. The texts are
    // told apart below by pointer, not by their characters.
    const wchar_t *const underline = L"%%u  ", *const bold = L"l", *const accent = L" \u0323";  // a dot below
    for (const wchar_t* const text : {underline, bold, accent}) {
        View view(100, 100);
        view.entity().TrueTypeText(view.at(10, 50), text, GraphUnitOpt::kTextLeft, GraphUnitOpt::kTextBase,
                                   L"DejaVu Sans", text == bold, 0, 0, 0, 60, 0, 1, false, false, false, nullptr);
        const auto drawn = [&](bool isSmooth, bool isFromFont) {
            KyDisplay::ViewData(view.display)->SetHightQualityDraw(isSmooth);
            Ky::SetIsSpecialDrawTTT(isFromFont);
            // One view is painted three times with only the settings changed, so its buffers are
            // invalidated before each paint; otherwise an earlier pass could be measured again.
            KyDisplay::InvalidateAllBufer(view.display);
            view.paint();
            return inkOf(view.window());
        };
        const RECT plain = drawn(false, false), fromContours = drawn(true, false), fromFont = drawn(true, true);
        if (text == underline) {  // 40 to 130 design units below the base line, where capitals are 1493 high
            // The base line is at row 50 and the text is 60 high: 40 * 60 / 1493 is about 1.6 and
            // 130 * 60 / 1493 about 5.2, so the line should span rows 51.6 to 55.2.
            EXPECT_NEAR(plain.top, 50 + 40 * 60 / 1493.0, 1.5);
            EXPECT_NEAR(plain.bottom, 50 + 130 * 60 / 1493.0, 1.5);
        }
        for (const auto side : {&RECT::left, &RECT::top, &RECT::right, &RECT::bottom}) {
            EXPECT_NEAR(plain.*side, fromContours.*side, 1);
            EXPECT_NEAR(plain.*side, fromFont.*side, 1);
        }
    }
}

TEST(SmoothText, AccentsOfTheirOwnAreAsThinAsThoseOfLetters) {
    // Light is added up because a thicker accent can have nearly the same box as a thin one. A
    // pixel of 51 counts as 0.2, wherever it lies.
    const auto shade = [](const wchar_t* text) {  // in white pixels
        View view(30, 30);
        KyDisplay::ViewData(view.display)->SetHightQualityDraw(true);
        view.entity().TrueTypeText(view.at(5, 20), text, GraphUnitOpt::kTextLeft, GraphUnitOpt::kTextBase,
                                   L"DejaVu Sans", false, 0, 0, 0, 12, 0, 1, false, false, false, nullptr);
        view.paint();
        double sum = 0;
        for (int y = 0; y < 30; ++y)
            for (int x = 0; x < 30; ++x) sum += (picture::pixel(view.window(), x, y) & 0xFF) / 255.0;
        return sum;
    };
    // The first text is a letter followed by a combining breve, the second is the same letter and
    // accent as a single character.
    EXPECT_NEAR(shade(L"a\u0306"), shade(L"\u0103"), 2);  // ă
}

// Letters of the default stroke font, each in a cell of its own.
class Letters {
public:
    struct Cell {
        int side;
        std::vector<float> shades;  // from 0 to 1
    };

    Letters(int columns, int rows, double height, int scale)
        : height_(height), scale_(scale), view_(columns * side_ * scale, rows * side_ * scale) {
        KyDisplay::ViewData(view_.display)->SetHightQualityDraw(true);
    }
    // The distance of a letter from its cell's corner is in pixels.
    void add(wchar_t letter, int column, int row, double dx, double dy) {
        const wchar_t text[] = {letter, 0};
        // With a side of 13, column 2 and dx 0.25 at scale 8, x is (26 + 3 + 0.25) * 8 = 234.
        const KtGePoint2d at((column * side_ + kMargin + dx) * scale_, (row * side_ + kMargin + dy) * scale_);
        view_.entity().ShxText(at, text, GraphUnitOpt::kTextLeft, GraphUnitOpt::kTextBase, 0, 0, height_ * scale_, 0, 1,
                               0, false, false, false, nullptr);
    }
    // Call this after the last add and before the first cell, since cells are cut from the copy
    // made here.
    void draw() {
        view_.paint();
        picture_ = view_.copy();
    }
    Cell cell(int column, int row) const {
        Cell cell{side_, std::vector<float>(std::size_t(side_ * side_))};
        // Row 0 is the lowest in the view while picture rows count from the top, so y runs upwards
        // from the bottom edge and the shades start with the cell's lowest row.
        const int left = column * side_ * scale_, bottom = picture_.height - row * side_ * scale_;
        // The sum is divided by the scale, not by its square, so that thin lines keep their
        // brightness. A line one pixel wide across an 8 by 8 block lights 8 pixels, and 8 / 8 is
        // 1. Fuller blocks exceed 1 and are capped below.
        for (int y = 0; y < side_ * scale_; ++y)
            for (int x = 0; x < side_ * scale_; ++x)
                cell.shades[std::size_t(y / scale_ * side_ + x / scale_)] +=
                    float(picture::pixel(picture_, left + x, bottom - 1 - y) & 0xFF) / 255 / float(scale_);
        for (float& shade : cell.shades) shade = std::min(shade, 1.0f);
        return cell;
    }

private:
    static constexpr int kMargin = 3;
    const double height_;
    // Members are initialised in the order declared, so the side must stay after the height and
    // before the view, whose size is computed from it. A height of 6.7 gives 6 + 2 * 3 + 1 = 13.
    const int scale_, side_ = int(height_) + 2 * kMargin + 1;
    View view_;
    picture::Sheet picture_{1, 1};
};

// How alike two cells are when one may be shifted by a pixel.
double likeness(const Letters::Cell& a, const Letters::Cell& b) {
    double most = 0;
    for (const int shift : {0, 1, -1, a.side, -a.side}) {
        double both = 0, ofA = 0, ofB = 0;
        // The first and last rows are skipped so that a shift by a whole row stays inside the
        // other cell. Both cells must have the same side.
        for (int i = a.side; i < a.side * (a.side - 1); ++i) {
            const double p = a.shades[std::size_t(i)], q = b.shades[std::size_t(i + shift)];
            both += p * q, ofA += p * p, ofB += q * q;
        }
        // The quotient is 1 for cells that differ only in brightness. An empty cell gives 0 / 0,
        // and std::max then keeps its first argument, so such a cell scores 0.
        most = std::max(most, both / std::sqrt(ofA * ofB));
    }
    return most;
}

// Each is compared with all of them as they look from afar, at places a quarter of a pixel apart.
TEST(SmoothText, SmallRoundLettersAreNotMistaken) {
    constexpr std::wstring_view kRound = L"oO0aGC";
    constexpr int kPlaces = 4, kColumns = 25, kRows = 24;
    std::mt19937 random(1);
    const auto anywhere = [&] { return random() % 1000 / 1000.0; };
    int mistaken = 0;
    for (const double height : {6.0, 6.7, 7.5, 8.4, 10.0, 12.3, 16.0, 21.0, 30.0}) {
        Letters large(kPlaces * kPlaces, int(kRound.size()), height, 8), small(kColumns, kRows, height, 1);
        // Rows hold letters and columns hold places: k = 7 is shifted by 3/4 of a pixel across and
        // 1/4 up.
        for (int i = 0; i < int(kRound.size()); ++i)
            for (int k = 0; k < kPlaces * kPlaces; ++k)
                large.add(kRound[i], k, i, k % kPlaces / double(kPlaces), k / kPlaces / double(kPlaces));
        large.draw();
        std::vector<Letters::Cell> known;
        for (int i = 0; i < int(kRound.size()); ++i)
            for (int k = 0; k < kPlaces * kPlaces; ++k) known.push_back(large.cell(k, i));

        for (int i = 0; i < kColumns * kRows; ++i)
            small.add(kRound[i % kRound.size()], i % kColumns, i / kColumns, anywhere(), anywhere());
        small.draw();
        for (int i = 0; i < kColumns * kRows; ++i) {
            const Letters::Cell seen = small.cell(i % kColumns, i / kColumns);
            const auto read =
                std::ranges::max_element(known, {}, [&](const auto& cell) { return likeness(seen, cell); });
            // Known cells lie in groups of 16 per letter, in the order of kRound, so a best match
            // at position 37 means letter 37 / 16 = 2, the zero.
            mistaken += (read - known.begin()) / (kPlaces * kPlaces) != i % int(kRound.size());
        }
    }
    EXPECT_LE(mistaken, 1) << "of 5,400";
}
}  // namespace
