/*
 * Tests of the cursor that the display draws into its window: its shapes, how it follows the
 * mouse, and what remains once it is removed. A tiny view is made, the cursor is changed or moved,
 * and the window's pixels are compared with a small text picture or with a copy taken before.
 * Moving it to (-100, 0), outside the view, is how the tests take it away. The guards that change
 * the shape for a while are tested last, also after their document is gone.
 */
#include <gmock/gmock.h>

#include "inc/KyCursorDrawManager.h"
#include "inc/KyDisplayDC.h"
#include "tests/display/View.h"

namespace {
using Cursor = KyCursorDrawManager;

// A view of 9 x 7 pixels with a pick box of 4 and arms of 3 pixels.
struct CursorView : View {
    // The sizes are set in the document, from which the cursor takes them.
    CursorView() : View(9, 7) {
        document->SetCursorRectWidth(4);
        document->SetCursorCrossLong(3);
    }
    Cursor& cursor() const { return *KyDisplay::TraitsCursorDrawManager(display); }
    std::string text() const { return picture::text(window()); }
};

const std::string empty = ".........\n.........\n.........\n.........\n.........\n.........\n.........\n";

TEST(Cursors, Shapes) {
    CursorView view;
    // Sizes are halved to each side of (4, 3): the box of 4 reaches 2 each way and is 5 pixels
    // wide, the rectangle of 6 x 3 covers 7 x 3. An arm of 3 starts at 4 - 3 = 1 and stops before
    // 4 + 3 = 7, so the right and lower arms show one pixel less.
    const std::pair<Cursor::CursorType, const char*> shapes[] = {
        // where the cross-hair crosses the box, the picture shows through
        {Cursor::kCrossPickBox, "....#....\n..##.##..\n..#.#.#..\n.#.#.#...\n..#.#.#..\n..##.##..\n.........\n"},
        {Cursor::kPickBox, ".........\n..#####..\n..#...#..\n..#...#..\n..#...#..\n..#####..\n.........\n"},
        {Cursor::kNoDrawCursor, empty.c_str()},
        {Cursor::kCross, "....#....\n....#....\n....#....\n.###.##..\n....#....\n....#....\n.........\n"},
        {Cursor::kPointCursor, ".........\n.........\n.........\n....#....\n.........\n.........\n.........\n"},
        {Cursor::kCustomRect, ".........\n.........\n.#######.\n.#.....#.\n.#######.\n.........\n.........\n"},
    };
    view.cursor().SetCustomRectWidth(6, 3);
    view.cursor().DrawCursor({4, 3}, nullptr);
    for (const auto& [type, shape] : shapes) {
        // The new shape must show at once at the last place, without another DrawCursor.
        view.cursor().ChangeCursor(type);
        EXPECT_EQ(view.text(), shape) << type;
    }
    // Relies on the custom rectangle being the last shape of the list, so that the new size shows
    // immediately.
    view.cursor().SetCustomRectWidth(2, 2);
    EXPECT_EQ(view.text(), ".........\n.........\n...###...\n...#.#...\n...###...\n.........\n.........\n");
}

TEST(Cursors, FollowTheMouseAndSurviveAPaint) {
    CursorView view;
    Cursor& cursor = view.cursor();
    // Not zero, so that the check below proves that a failing GetCursorPos still writes (0, 0).
    CPoint at(1, 1);
    EXPECT_FALSE(cursor.GetCursorPos(at));
    EXPECT_EQ(at, CPoint(0, 0));
    cursor.ReDrawCursor(nullptr);
    EXPECT_EQ(view.text(), empty);

    cursor.ChangeCursor(Cursor::kPointCursor);
    // (3, 2) comes twice: drawing inverts pixels, so a second drawing without removing the first
    // would wipe the cursor out. One painted pixel also means that nothing is left at the place
    // before.
    for (const CPoint to : {CPoint(2, 2), CPoint(3, 2), CPoint(3, 2), CPoint(8, 6)}) {
        EXPECT_TRUE(cursor.DrawCursor(to, nullptr));
        EXPECT_EQ(picture::painted(view.window()), 1);
        EXPECT_EQ(view.pixel(to.x, to.y), 0xFFFFFFu);
        EXPECT_TRUE(cursor.GetCursorPos(at) && at == to);
    }
    KtGePoint2d inDocument;
    EXPECT_TRUE(cursor.GetCursorPosDocCoord(inDocument));
    EXPECT_NEAR(inDocument.x, KyDisplay::ViewData(view.display)->VxToDx(8, 6), 1e-9);

    view.paint();
    EXPECT_EQ(view.pixel(8, 6), 0xFFFFFFu);
    // Takes the cursor off the window, while the last place inside the view is still remembered.
    cursor.DrawCursor({-100, 0}, nullptr);
    EXPECT_EQ(view.text(), empty);
    EXPECT_TRUE(cursor.GetCursorPos(at)) << "the place stays";

    // From here on DrawCursor still answers true but leaves the window alone.
    view.document->SetFastExit(true);
    EXPECT_TRUE(cursor.DrawCursor({1, 1}, nullptr));
    EXPECT_EQ(view.text(), empty);
}

TEST(Cursors, OnceRemovedComeBackAlone) {
    CursorView view;
    Cursor& cursor = view.cursor();
    cursor.ChangeCursor(Cursor::kPointCursor);
    const auto remove = [&] { cursor.DrawCursor({-100, 0}, nullptr); };
    // After each of these the window has no cursor, yet its place is kept, so that a move or a
    // paint brings back just one.
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"removed", remove},
        {"removed twice", [&] { remove(), remove(); }},
        {"another shape",
         [&] { remove(), cursor.ChangeCursor(Cursor::kCross), cursor.ChangeCursor(Cursor::kPointCursor); }},
        {"a plain copy", [&] { KyDisplay::UpdateDisplay(view.document.get(), view.display, nullptr, 1); }},
        {"a picture for an animation",
         [&] {
             remove();
             // The caller owns the picture. It has a cursor although the one in the window was
             // removed just before.
             const std::unique_ptr<KyBmpDC> picture(KyDisplay::GetAnimationBuffer(view.display));
             EXPECT_GT(picture::painted(platform::test::picture(picture->GetSafeHdc())), 0) << "it has a cursor";
         }},
    };
    for (const auto& [name, act] : cases) {
        cursor.DrawCursor({2, 2}, nullptr);
        act();
        EXPECT_EQ(view.text(), empty) << name;
        cursor.DrawCursor({4, 3}, nullptr);
        // More than one pixel would mean that a trace of the cursor at (2, 2) was left or drawn
        // again.
        EXPECT_EQ(picture::painted(view.window()), 1) << name << ", then a move";
        act();
        // No move comes before this paint; the cursor returns to (4, 3) from the remembered place.
        view.paint();
        EXPECT_EQ(view.pixel(4, 3), 0xFFFFFFu) << name << ", then a paint";
    }
}

TEST(Cursors, AreSeenOnAnyGroundAndLeaveNothingWhenItChanges) {
    CursorView view;
    Cursor& cursor = view.cursor();
    // The expected colours are the ground either wholly inverted or with only the top bit of each
    // channel turned: 0 gives 0xFFFFFF, but 0x808080 would become the similar 0x7F7F7F and so
    // gives 0. With a gradient this is decided pixel by pixel: 0x939393 gives 0x131313, 0xB7B7B7
    // gives 0x484848.
    const struct Ground {
        DWORD bottom, top;
        DWORD corner, side;  // of the box, from above
    } grounds[] = {{0, 0, 0xFFFFFF, 0xFFFFFF},
                   {0x808080, 0x808080, 0, 0},
                   {0xFFFFFF, 0x808080, 0x131313, 0x484848},  // on 0x939393 and 0xB7B7B7
                   {0x7F7F7F, 0x7F7F7F, 0xFFFFFF, 0xFFFFFF},
                   {0x9F6070, 0x9F6070, 0x1FE0F0, 0x1FE0F0},
                   {0x5F8080, 0x5F8080, 0xA07F7F, 0xA07F7F},
                   {0, 0xFFFFFF, 0x282828, 0x0F0F0F},   // on 0xD7D7D7 and 0x8F8F8F
                   {0xFFFFFF, 0, 0xD8D8D8, 0xEFEFEF}};  // on 0x272727 and 0x6F6F6F
    const auto lay = [&](const Ground& ground) {
        KyDisplay::SetBkColor(view.display, platform::pixelOf(ground.bottom));
        KyDisplay::SetBkGradientColor(view.display, platform::pixelOf(ground.top), 1);
    };
    // What may happen between a change of the ground and the next paint: nothing, a move, another
    // shape or another size of the view. With 8 grounds before and 8 after this makes 256 cases.
    const std::function<void()> acts[] = {[] {},
                                          [&] {
                                              cursor.DrawCursor({5, 3}, nullptr);
                                          },
                                          [&] { cursor.ChangeCursor(Cursor::kCross); },
                                          [&] { KyDisplay::ViewData(view.display)->SetViewSize(5, 4, true); }};
    for (const Ground& before : grounds)
        for (const Ground& after : grounds)
            for (const auto& act : acts) {
                // The act of the round before may have left a smaller view or another shape, so
                // both are set again.
                KyDisplay::ViewData(view.display)->SetViewSize(9, 7, true);
                lay(before);
                cursor.ChangeCursor(Cursor::kPickBox);
                cursor.DrawCursor({4, 3}, nullptr);
                view.paint();
                // The box reaches from (2, 1) to (6, 5): this is its upper left corner, and (2, 3)
                // the middle of its left side.
                EXPECT_EQ(view.pixel(2, 1), before.corner) << &before - grounds;
                EXPECT_EQ(view.pixel(2, 3), before.side) << &before - grounds;
                cursor.DrawCursor({-100, 0}, nullptr);
                // The old ground without a cursor; the cursor is put back before the ground
                // changes.
                const picture::Sheet plain = view.copy();
                cursor.DrawCursor({4, 3}, nullptr);
                lay(after);
                act();  // while the window still shows the one before
                // The removal has to undo what was drawn on the old ground. Working it out from
                // the new colours would leave marks.
                cursor.DrawCursor({-100, 0}, nullptr);
                EXPECT_TRUE(picture::same(view.window(), plain)) << &before - grounds << ", then " << &after - grounds;
            }
}

TEST(Cursors, TakeTheirSizeFromTheDocument) {
    CursorView view;
    view.cursor().ChangeCursor(Cursor::kPickBox);
    view.cursor().DrawCursor({4, 3}, nullptr);
    // Set through the cursor, the width must arrive in the document as well. Half of 3 is 1, so
    // the box is 3 x 3.
    EXPECT_EQ(view.cursor().SetCursorRectWidth(3), 1);
    EXPECT_EQ(view.document->CursorRectWidth(), 3);
    EXPECT_EQ(view.text(), ".........\n.........\n...###...\n...#.#...\n...###...\n.........\n.........\n");
    view.cursor().ChangeCursor(Cursor::kCross);
    // A length of 0 stands for arms that reach the edges of the view.
    EXPECT_EQ(view.cursor().SetCursorCrossLong(0), 1);
    EXPECT_EQ(view.text(), "....#....\n....#....\n....#....\n####.####\n....#....\n....#....\n....#....\n");

    // A display without a document has nowhere to keep sizes, so setting one answers 0 and drawing
    // answers false. No table holds it, so the test releases it itself.
    void* const orphan = KyDisplay::InitDisplay(nullptr);
    EXPECT_EQ(KyDisplay::TraitsCursorDrawManager(orphan)->SetCursorRectWidth(5), 0);
    EXPECT_FALSE(KyDisplay::TraitsCursorDrawManager(orphan)->DrawCursor({1, 1}, nullptr));
    KyDisplay::Release(orphan);
}

TEST(Cursors, OfAnySizeAnywhere) {
    constexpr int lowest = std::numeric_limits<int>::min(), highest = std::numeric_limits<int>::max();
    CursorView view;
    view.cursor().ChangeCursor(Cursor::kCross);
    view.cursor().DrawCursor({4, 3}, nullptr);
    // Adding such an arm to the place would overflow an int; the picture must be that of arms cut
    // off at the edges.
    view.cursor().SetCursorCrossLong(highest);
    EXPECT_EQ(view.text(), "....#....\n....#....\n....#....\n####.####\n....#....\n....#....\n....#....\n");
    for (const int size : {0, highest, lowest})
        for (const CPoint at : {CPoint(highest, lowest), CPoint(lowest, highest), CPoint(4, highest)})
            for (const auto type : {Cursor::kCrossPickBox, Cursor::kCustomRect, Cursor::kPointCursor}) {
                CursorView other;
                other.document->SetCursorRectWidth(size);
                other.document->SetCursorCrossLong(size);
                other.cursor().SetCustomRectWidth(size, size);
                other.cursor().ChangeCursor(type);
                other.cursor().DrawCursor(at, nullptr);
                // Whether or not anything could be drawn, removing it must leave the window empty.
                other.cursor().DrawCursor({-100, 0}, nullptr);
                EXPECT_EQ(other.text(), empty) << size << ' ' << at.x << ' ' << at.y << ' ' << type;
            }
}

TEST(Cursors, GuardsNestAndOutliveTheView) {
    CursorView view;
    // ChangeCursor returns the shape before it, so the current one is read by changing it and
    // putting it back.
    const auto type = [&] {
        const Cursor::CursorType now = view.cursor().ChangeCursor(Cursor::kCross);
        view.cursor().ChangeCursor(now);
        return now;
    };
    {
        const KySpecialCursor outer(view.display, Cursor::kPickBox);
        {
            KySpecialCursorForCoustomRect inner(view.display, 4, 4);
            EXPECT_EQ(type(), Cursor::kCustomRect);
        }
        EXPECT_EQ(type(), Cursor::kPickBox);
        {
            KySpecialCursor kept(view.display, Cursor::kPointCursor);
            // The inner guard leaves its shape behind, so the point cursor stays until the outer
            // guard ends.
            kept.SetNoRestore();
        }
        EXPECT_EQ(type(), Cursor::kPointCursor);
    }
    // The outer guard brings back the shape from before it, whatever was set in between.
    EXPECT_EQ(type(), Cursor::kCrossPickBox);

    const KySpecialCursor late(view.display, Cursor::kPickBox);
    KySpecialCursorForCoustomRect lateRect(view.display, 4, 4);
    // The document goes while both guards are alive. The call below and their destructors at the
    // end of the test must cope without it.
    view.document.reset();
    lateRect.SetCursorWidth(5, 5);
}
}  // namespace
