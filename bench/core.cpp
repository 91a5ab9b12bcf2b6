// Messages on their way from a view's window to a host's handlers.
#include "bench/common/Measure.h"
#include "tests/Host.h"

namespace {
using namespace bench;

// Counts the moves that reach it, and leaves them to whoever comes after.
struct Counter : IIntelliCmd {
    // The comma counts the move and then returns 0.
    LRESULT OnViewMouseMove(UINT, KtGePoint2d) override { return ++moves, 0; }
    std::int64_t moves = 0;
};

// kept never destroys it, so the pointers to frame and counters that are handed out here stay
// valid.
struct Sheet {
    Sheet() {
        Ky::InitKernel(new host::Kernel);
        document = std::make_unique<KyDocBase>(new IMessagePorc(nullptr), new IMessagePorc(nullptr), new KyViewBase);
        document->GetView()->Create({0, 0, 800, 600}, &frame, 1);
        for (Counter& counter : counters) document->MsgManager().RegistIntelliCmd(&counter);
    }
    // x goes 1, 0, 1, 0, so no two moves in a row have the same place.
    LPARAM nextPixel() { return MakeParam(x ^= 1, 0); }  // a repeated move would be dropped

    int x = 0;
    host::Frame frame;
    std::unique_ptr<KyDocBase> document;
    Counter counters[10];
};

template <class Send>
void moves(const std::string& what, bool isGuarded, Send send) {
    measure(what, [=](State& state) {
        Sheet& sheet = kept<Sheet>();
        Ky::SetEnablePermanentTrySeh(isGuarded);
        const HWND view = sheet.document->GetView()->m_hWnd;
        // The counters run on from one run to the next, so only the difference belongs to this
        // one.
        const std::int64_t before = sheet.counters[9].moves;
        for (auto _ : state) send(view, sheet.nextPixel());
        // The last counter registered must have seen at least one move for each iteration, else
        // the run reports an error in place of a time.
        if (sheet.counters[9].moves - before < state.iterations()) state.SkipWithError("a message was lost");
        state.SetItemsProcessed(state.iterations());
    });
}
// Returns once the window has handled the message.
void send(HWND view, LPARAM place) { SendMessageW(view, WM_MOUSEMOVE, 0, place); }
void post(HWND view, LPARAM place) {
    PostMessageW(view, WM_MOUSEMOVE, 0, place);
    MSG message;
    // Takes one message for each one posted; with an empty queue it would wait.
    GetMessageW(&message, nullptr, 0, 0);
    DispatchMessageW(&message);
}
}  // namespace

void bench::benchmarks() {
    moves("Mouse moves brought to ten handlers", false, send);
    moves("Mouse moves under the exception guard", true, send);
    moves("Mouse moves through the message queue", false, post);
}
