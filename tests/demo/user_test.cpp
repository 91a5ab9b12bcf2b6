// The demo as its user has it: a program on a screen, the mouse and the keys. Places are millimetres on the sheet.
#include "demo/Sheet.h"
#include "inc/KyViewData.h"
#include "tests/Picture.h"
#include "tests/XServer.h"

namespace {
using picture::Sheet;
constexpr DWORD kWhite = 0xFFFFFF, kAxis = 0xE5533D, kBand = 0xF0961E;
// In pixels; the view inside the border and above the status line is 898 x 672.
constexpr int kWidth = 900, kHeight = 700, kStatusLine = 26, kBorder = 1;

// The demo runs in a process of its own, so the tests see only the screen. They work out where a
// place must be with a KyViewData of their own, and wait for pictures instead of for calls.
struct User : ::testing::Test {
    void SetUp() override {
        ASSERT_NE(server.name, "");
        fit(kWidth, kHeight);
        // The white frame tells that the sheet has been drawn. The picture kept as whole must not
        // be taken earlier, and it includes the resting cursor.
        ASSERT_TRUE(comesTrue([&] { return shows(20, 150, kWhite); }));
        restCursor();
        ASSERT_TRUE(comesTrue([&] { return picture::pixel(server.screen, 20, 2) == kWhite; }));  // its right arm
        whole = now();
    }

    // The view of a window of that size, as long as it shows the whole sheet.
    void fit(int width, int height) {
        // Has to follow the demo's own layout and its margin of 4, or every place in the tests is
        // off.
        view = KyViewData(nullptr, width - 2 * kBorder, height - kStatusLine - 2 * kBorder);
        view.ZoomW(-4, -4, demo::sheet::kWidth + 4, demo::sheet::kHeight + 4);
    }
    POINT pixel(double x, double y) const {
        const KtGePoint3d p = view.DpointToVpoint(KtGePoint2d(x, y));
        return {int(p.x) + kBorder, int(p.y) + kBorder};
    }
    // Spaces at both ends let it be joined to other commands.
    std::string place(double x, double y) const {
        return " mousemove " + std::to_string(pixel(x, y).x) + " " + std::to_string(pixel(x, y).y) + " ";
    }
    // Somewhere near the place.
    bool shows(double x, double y, DWORD colour) const {
        const POINT p = pixel(x, y);
        // A line may fall on a neighbouring pixel through rounding, so 5 x 5 pixels are searched.
        for (int dy = -2; dy <= 2; ++dy)
            for (int dx = -2; dx <= 2; ++dx)
                if (picture::pixel(server.screen, p.x + dx, p.y + dy) == colour) return true;
        return false;
    }
    // Asks up to 2000 times with 10 ms between, about 20 seconds, before it gives up. The
    // condition is asked once more for the result, so it should be one that stays true.
    template <class Condition>
    static bool comesTrue(Condition condition) {
        for (int i = 0; i < 2000 && !condition(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
        return condition();
    }

    // Leaves out the status line, whose text changes with the mouse, and the top byte, which is no
    // part of the colour.
    Sheet now() const {
        Sheet copy(kWidth, kHeight - kStatusLine);
        platform::copyPixels(copy, nullptr, 0, 0, copy.width, copy.height, server.screen, 0, 0);
        for (DWORD& p : copy.pixels) p &= 0xFFFFFF;
        return copy;
    }
    // Two steps, so that the mouse really moves even if it already rests at 2, 2.
    void restCursor() const { server.act("mousemove 3 3 mousemove 2 2"); }
    bool becomesWhole() const {
        restCursor();
        return comesTrue([&] { return now().pixels == whole.pixels; });
    }

    // The server comes before the program that needs it, and is destroyed after it.
    XServer server{std::to_string(kWidth) + "x" + std::to_string(kHeight)};
    Program program{server, DEMO};
    KyViewData view{nullptr, 1, 1};
    Sheet whole{1, 1};
};

TEST_F(User, ZoomsAboutTheMouseAndBackToTheWholeSheet) {
    constexpr double kX = 104, kY = 182;  // where two axes cross
    EXPECT_TRUE(shows(kX, kY, kAxis));
    // Button 4 is the wheel turned forward. The mouse is on the crossing, so that must stay in
    // place while the rest moves away.
    server.act(place(kX, kY) + "click 4 click 4 click 4 click 4 click 4");
    EXPECT_TRUE(comesTrue([&] { return !shows(20, 150, kWhite); }));  // the sheet's frame leaves the view
    restCursor();
    EXPECT_TRUE(comesTrue([&] { return shows(kX, kY, kAxis); }));
    server.act("key f");
    EXPECT_TRUE(becomesWhole());
}

TEST_F(User, PansWithTheMiddleButton) {
    server.act("mousemove 300 300 mousedown 2 mousemove 320 310 mousemove 350 330 mouseup 2");
    restCursor();
    EXPECT_TRUE(comesTrue([&] {
        const Sheet moved = now();
        // The drag went 50 to the right and 30 down. The samples start at 60, clear of the resting
        // cursor's arms, and end where the moved pixel is still inside the picture.
        for (int y = 60; y < 600; y += 7)
            for (int x = 60; x < 800; x += 7)
                if (picture::pixel(moved, x + 50, y + 30) != picture::pixel(whole, x, y)) return false;
        return true;
    }));
}

TEST_F(User, HighlightsWhatIsClicked) {
    // Counts what isn't black in one column of pixels along the line. A highlight leaves only a
    // share of them, and 2 pixels are allowed for where its pattern begins.
    const auto lit = [&] {  // of a line of the title block
        int n = 0;
        for (int y = pixel(290, 64).y; y < pixel(290, 46).y; ++y)
            n += picture::pixel(server.screen, pixel(290, 0).x, y) != 0;
        return n;
    };
    const int all = lit();
    EXPECT_GT(all, 30);
    server.act(place(290, 55) + "click 1");
    restCursor();
    EXPECT_TRUE(comesTrue([&] { return std::abs(lit() - all * picture::kShareOfHighlight) <= 2; }));
    server.act("key Escape");
    EXPECT_TRUE(becomesWhole());
}

TEST_F(User, ChangesHowTheSheetIsShown) {
    for (const char* const key : {"b", "w", "a"}) {
        // Each key turns a setting over, so the second press must bring back the very same
        // picture.
        server.act(std::string("key ") + key);
        EXPECT_TRUE(comesTrue([&] { return now().pixels != whole.pixels; })) << key;
        server.act(std::string("key ") + key);
        EXPECT_TRUE(becomesWhole()) << key;
    }
}

TEST_F(User, MeasuresBetweenTwoPoints) {
    server.act("key m" + place(100, 80) + "click 1" + place(200, 80));
    EXPECT_TRUE(comesTrue([&] { return shows(150, 80, kBand); }));
    server.act("click 1");
    EXPECT_TRUE(becomesWhole());
}

TEST_F(User, TheSheetFitsAWindowOfAnotherSize) {
    server.act("search --name 'KyKernel demo' windowsize 700 500");
    // Places are worked out for the new size from here on; the two checked are near the left and
    // the right end of the sheet.
    fit(700, 500);
    EXPECT_TRUE(comesTrue([&] { return shows(20, 150, kWhite) && shows(410, 150, kWhite); }));
}

TEST_F(User, TheScreenMayGoInTheMiddleOfACommand) {
    server.act("key m" + place(100, 80) + "click 1" + place(200, 80));
    ASSERT_TRUE(comesTrue([&] { return shows(150, 80, kBand); }));
    // The command still waits for its second point when the screen goes; the program is expected
    // to end with 0 all the same.
    server.stop();
    EXPECT_EQ(program.answer(), 0);
}
}  // namespace
