// What lies on top, on the screen and for clicks, whatever was removed and built before.
#include <algorithm>
#include <random>
#include <tuple>

#include "inc/SpaceDataForGet.h"
#include "tests/display/View.h"

namespace {
// Lines across the view and filled boxes, each of another colour, beside a plain list of them.
class Drawing {
public:
    // The field at is the left side in pixels for a column or box and the height for a row. The
    // unit belongs to the display, so the pointer is good until the figure is removed or the
    // display is reset.
    struct Figure {
        enum Kind { column, row, box } kind;
        int at;
        std::int64_t order;
        DWORD colour;
        SpaceData::stuGraphUnit* unit = nullptr;

        bool covers(int x, int y) const {
            if (kind != box) return (kind == column ? x : y) == at;
            // Both borders count, so a box at 0 covers x from 0 to 10 and y from 5 to 15, which is
            // 11 pixels each way.
            return x >= at && x <= at + kSide && y >= kTop && y <= kTop + kSide;
        }
        // A click takes a box by its border alone. The box at 0 covers the pixel (5, 10) but isn't
        // hit there, and a figure below it can be.
        bool isHitAt(int x, int y) const {
            const bool isInside = x > at && x < at + kSide && y > kTop && y < kTop + kSide;
            return covers(x, y) && !(kind == box && isInside);
        }
    };

    void build(Figure figure) {
        GraphUnitOpt& builder = view_.entity(figure.colour);
        const int at = figure.at, right = at + kSide, bottom = kTop + kSide;
        if (figure.kind == Figure::column) builder.Line(view_.at(at, 0), view_.at(at, kHeight - 1));
        if (figure.kind == Figure::row) builder.Line(view_.at(0, at), view_.at(kWidth - 1, at));
        if (figure.kind == Figure::box) {
            // Pixel rows run downwards and the document's y upwards, so the lower corner comes
            // from the bottom row.
            const KtGePoint2d low = view_.at(at, bottom), high = view_.at(right, kTop);
            GraphUnitOpt::stuLoop loop;
            for (const KtGePoint2d& p : {low, {low.x, high.y}, high, {high.x, low.y}, low}) loop.points.append(p);
            loop.minX = low.x, loop.minY = low.y, loop.maxX = high.x, loop.maxY = high.y;
            builder.SolidFill({loop}, low.x, low.y, high.x, high.y, false, 255, true);
        }
        figure.unit = builder.GetLastGraphUnitData();
        figure.unit->drawOrder = figure.order;
        SpaceData::ModifyDisplayOrder(figure.unit, SpaceData::kOrdinary);
        // Appending keeps the list in building order, which top() relies on for figures of equal
        // rank.
        figures.push_back(figure);
    }
    // The figure is a copy, since it leaves the list.
    Figure remove(std::size_t i) {
        const Figure figure = figures[i];
        // Frees the unit, so the pointer in the returned copy is stale until build() replaces it.
        KyDisplay::RemoveSpaceData(figure.unit, view_.display);
        figures.erase(figures.begin() + static_cast<std::ptrdiff_t>(i));
        return figure;
    }
    // By a pixel. Boxes stay, since their host would build them again.
    void move(std::size_t i) {
        Figure& figure = figures[i];
        if (figure.kind == Figure::box) return;
        ++figure.at;
        const double pixel = KyDisplay::ViewData(view_.display)->VlongToLlong(1);
        // A former search may have linked further units behind this one. Cutting the link makes
        // the cursor below hold, and so move, this unit alone.
        figure.unit->nextResult = nullptr;
        SpaceDataForGet found(KyDisplay::TraitsSearchSpace(view_.display), figure.unit);
        // A row's number grows downwards, hence the minus sign for the document.
        figure.kind == Figure::column ? found.Move(pixel, 0) : found.Move(0, -pixel);
    }
    void reset() {
        KyDisplay::ReSetSpaceData(view_.display);
        figures.clear();
    }

    void compare() {
        // Drops the kept pictures, so that the comparison sees the units in the order in which
        // they are drawn now.
        KyDisplay::InvalidateAllBufer(view_.display);
        view_.paint();
        for (int y = 0; y < kHeight; ++y)
            for (int x = 0; x < kWidth; ++x) {
                const Figure* const seen = top([=](const Figure& f) { return f.covers(x, y); });
                ASSERT_EQ(view_.pixel(x, y), seen ? seen->colour : 0) << x << ", " << y;
                const Figure* const hit = top([=](const Figure& f) { return f.isHitAt(x, y); });
                ASSERT_EQ(picked(x, y), hit ? hit->unit : nullptr) << x << ", " << y;
            }
    }

    static constexpr int kWidth = 40, kHeight = 30, kTop = 5, kSide = 10;
    std::vector<Figure> figures;  // in the order in which they were built

private:
    template <class Is>
    const Figure* top(Is is) const {
        const Figure* top = nullptr;
        // Ranks by order first, and lines above boxes within one order: a box of order 1 covers a
        // line of order 0, but a box of order 0 lies under it. Between equals the >= below lets
        // the later one win.
        const auto place = [](const Figure& f) { return std::pair(f.order, f.kind != Figure::box); };
        for (const Figure& f : figures)
            if (is(f) && (!top || place(f) >= place(*top))) top = &f;
        return top;
    }
    const SpaceData::stuGraphUnit* picked(int x, int y) {
        const KtGePoint2d p = view_.at(x, y);
        // Less than half a pixel, so a line in the next row or column isn't picked.
        const double tolerance = KyDisplay::ViewData(view_.display)->VlongToLlong(0.4);
        const std::unique_ptr<SpaceDataForGetPoint> found(
            KyDisplay::GetDataFromPoint(p.x, p.y, view_.display, tolerance));
        return found ? found->Data() : nullptr;
    }

    View view_{kWidth, kHeight};
};

TEST(Order, TwoBoxesMovedTogetherKeepIt) {
    Drawing drawing;
    drawing.build({Drawing::Figure::box, 0, 0, 0xFF0000});
    drawing.build({Drawing::Figure::box, 5, 0, 0x00FF00});
    for (int i = 0; i < 10; ++i) {
        // The first removal shifts the list, so the second remove(0) takes the former second box.
        // Building them in the same sequence must keep the green one on top.
        auto lower = drawing.remove(0), upper = drawing.remove(0);
        ++lower.at, ++upper.at;
        drawing.build(lower);
        drawing.build(upper);
        ASSERT_NO_FATAL_FAILURE(drawing.compare()) << i;
    }
}

TEST(Order, WhatWasBuiltLastLiesOnTop) {
    // A fixed seed gives the same steps in each run, so the number in a failure message can be
    // reproduced.
    std::mt19937 random(1);
    const auto below = [&](std::size_t n) { return random() % n; };
    Drawing drawing;
    DWORD colour = 0;
    for (int step = 0; step < 300; ++step) {
        std::vector<Drawing::Figure>& figures = drawing.figures;
        if (figures.size() < 20) {
            const auto kind = static_cast<Drawing::Figure::Kind>(below(3));
            // Gives -1, 0 or 1, few enough values that figures often tie and the building order
            // decides.
            const auto order = static_cast<std::int64_t>(below(3)) - 1;
            // Positions up to 24 keep a new box, which ends at 34, inside the view. At most 300
            // colours are used, and 300 * 0x3A57 stays below 0xFFFFFF, so no two new figures share
            // one.
            drawing.build({kind, static_cast<int>(below(25)), order, colour += 0x3A57});
        } else if (below(50) == 0) {
            drawing.reset();
        } else if (below(3) == 0) {
            drawing.move(below(figures.size()));
        } else {  // some are removed, of which most come back
            std::vector<Drawing::Figure> removed;
            for (std::size_t n = 1 + below(6); n > 0; --n) removed.push_back(drawing.remove(below(figures.size())));
            // Those that return go to the end of the list and so on top of their equals. Their
            // pointers are stale here, and build() sets them anew.
            for (const auto& figure : removed)
                if (below(4)) drawing.build(figure);
        }
        ASSERT_NO_FATAL_FAILURE(drawing.compare()) << step;
    }
}
}  // namespace
