// Messages on their way from a view's window to a host's handlers.
#include <benchmark/benchmark.h>

#include "inc/KyDocBase.h"
#include "inc/KyKernel.h"
#include "inc/KyMessageManager.h"
#include "inc/KyViewBase.h"
#include "tests/Host.h"

namespace {
// Counts the moves that reach it, and leaves them to whoever comes after.
struct Counter : IIntelliCmd {
    LRESULT OnViewMouseMove(UINT, KtGePoint2d) override { return ++moves, 0; }
    std::int64_t moves = 0;
};

struct Sheet {
    Sheet() {
        Ky::InitKernel(new host::Kernel);
        document = std::make_unique<KyDocBase>(new IMessagePorc(nullptr), new IMessagePorc(nullptr), new KyViewBase);
        document->GetView()->Create({0, 0, 800, 600}, &frame, 1);
        for (Counter& counter : counters) document->MsgManager().RegistIntelliCmd(&counter);
    }
    LPARAM nextPixel() { return MakeParam(x ^= 1, 0); }  // a repeated move would be dropped

    int x = 0;
    host::Frame frame;
    std::unique_ptr<KyDocBase> document;
    Counter counters[10];
};

Sheet& sheet() {
    static Sheet& sheet = *new Sheet;
    return sheet;
}

// A mouse move through the window, the strategy and ten intelligent commands; argument 1: under the exception guard.
void Move(benchmark::State& state) {
    Ky::SetEnablePermanentTrySeh(state.range(0));
    const HWND view = sheet().document->GetView()->m_hWnd;
    const std::int64_t before = sheet().counters[9].moves;
    for (auto _ : state) SendMessageW(view, WM_MOUSEMOVE, 0, sheet().nextPixel());
    if (sheet().counters[9].moves - before < state.iterations()) state.SkipWithError("a message was lost");
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(Move)->ArgName("guarded")->Arg(0)->Arg(1);

// The same posted, read and dispatched, as a program's loop does it.
void MoveThroughTheQueue(benchmark::State& state) {
    const HWND view = sheet().document->GetView()->m_hWnd;
    for (auto _ : state) {
        PostMessageW(view, WM_MOUSEMOVE, 0, sheet().nextPixel());
        MSG message;
        GetMessageW(&message, nullptr, 0, 0);
        DispatchMessageW(&message);
    }
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(MoveThroughTheQueue);
}  // namespace
