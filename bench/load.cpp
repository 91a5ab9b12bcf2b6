// A user at work in a drawing of a million lines and 100,000 characters: messages to the view's window, what a host
// does then, and the paint that follows.
#include "bench/common/Measure.h"
#include "bench/common/View.h"
#include "inc/KyCursorDrawManager.h"
#include "inc/SpaceDataForGet.h"

namespace {
using namespace bench;

// The mouse moves the cursor, a click picks, the wheel zooms about the cursor, and a key changes the background.
class Host : public IIntelliCmd, public View {
public:
    // The drawing is built before the host registers itself with the message manager, so no input
    // can reach it half made.
    Host() {
        buildLargeDrawing(*this);
        document.MsgManager().RegistIntelliCmd(this);
    }

protected:
    LRESULT OnViewMouseMove(UINT, KtGePoint2d at) override {
        KyDisplay::TraitsCursorDrawManager(display)->DrawCursor({int(at.x), int(at.y)}, nullptr);
        return shown();
    }
    LRESULT OnViewLButtonDown(UINT, KtGePoint2d at) override {
        const KtGePoint2d point = data().VpointToDpoint2d(at);
        // The caller owns the object that was picked and frees it at once. Where the result is
        // null, delete does nothing.
        delete KyDisplay::GetDataFromPoint(point.x, point.y, display, 0);
        return shown();
    }
    LRESULT OnViewMouseWheel(UINT, short delta, CPoint at) override {
        constexpr double kStep = 1.25, kFinest = 0.05;  // document units a pixel
        // A turn up shrinks the units a pixel covers: a scale of 1 becomes 0.8. A turn down
        // multiplies by 1.25.
        const double factor = delta > 0 ? 1 / kStep : kStep, scale = data().GetDVscale() * factor;
        // A step that would leave the range is swallowed without a paint. From a scale of 1,
        // thirteen turns up are taken (about 0.055) and the fourteenth (about 0.044) is refused.
        if (scale < kFinest || scale > 1) return 1;
        const KtGePoint2d fixed = data().VpointToDpoint2d(KtGePoint2d(at.x, at.y));
        // The lower left corner moves towards the point under the cursor by the same factor, which
        // keeps that point in its pixel. With the cursor at x = 1000, the corner at 0 and a scale
        // of 1, a factor of 0.8 puts the corner at 200; the 800 units between them at 0.8 a pixel
        // are again 1000 pixels.
        const KtGePoint2d a = fixed + (data().VpointToDpoint2d({0, kHeight - 1}) - fixed) * factor;
        data().ZoomW(a.x, a.y, a.x + kWidth * scale, a.y + (kHeight - 1) * scale);
        KyDisplay::InvalidateAllBufer(display);
        return shown();
    }
    LRESULT OnCmdEditMsg(MSG*) override {
        // Subtracting from white inverts each channel, so a second key press brings the first
        // colour back.
        KyDisplay::SetBkColor(display, 0xFFFFFF - KyDisplay::GetBkColor(display));
        return shown();
    }

private:
    // Painting inside the handler makes the paint part of the time measured for the message.
    LRESULT shown() {
        paint();
        return 1;
    }
};

class User {
public:
    void showAll() { host_.data().ZoomW(0, 0, kWidth, kHeight - 1); }
    void move() { send(WM_MOUSEMOVE); }
    void click() { send(WM_LBUTTONDOWN); }
    void turnWheel() { send(WM_MOUSEWHEEL, MakeParam(0, below(5) < 3 ? 120 : -120)); }
    void pressKey() { host_.document.commandLine(WM_KEYDOWN, 'B'); }
    void doAnything() {
        const int what = below(100);
        // Of 100 inputs about 60 are moves, 20 clicks, 15 turns of the wheel and 5 keys.
        what < 60 ? move() : what < 80 ? click() : what < 95 ? turnWheel() : pressKey();
    }

private:
    int below(int n) { return int(random_() % unsigned(n)); }
    void send(UINT message, WPARAM wParam = 0) {
        SendMessageW(host_.document.GetView()->m_hWnd, message, wParam, MakeParam(below(kWidth), below(kHeight)));
    }
    // The fixed seed gives each new User the same sequence of inputs.
    std::mt19937 random_{1};
    Host& host_ = kept<Host>();
};

auto inputs(const std::string& what, int count, void (User::*act)()) {
    return measure(what, [=](State& state) {
        User user;
        user.showAll();
        // The key press paints once before the pool is counted, so blocks that the first paint
        // takes and keeps do not pass for growth.
        user.pressKey();
        const auto before = platform::test::live(platform::Resource::pool);
        for (auto _ : state)
            for (int i = 0; i < count; ++i) (user.*act)();
        if (platform::test::live(platform::Resource::pool) != before) state.SkipWithError("memory has grown");
    });
}
}  // namespace

void bench::benchmarks() {
    inputs("A mouse move over 1.1 million units", 1, &User::move);
    inputs("A click that picks one of 1.1 million units", 1, &User::click);
    inputs("A redraw of 1.1 million units", 1, &User::pressKey);
    inputs("3,000 random inputs over 1.1 million units", 3000, &User::doAnything)->Iterations(1)->Repetitions(1);
}
