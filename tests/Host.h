// A small host as a program on the library would have it: the host object, documents with views in a frame window, and
// a message loop. What happens is told in one list of texts.
#pragma once
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "inc/KyDispalyTable.h"
#include "inc/KyDocBase.h"
#include "inc/KyKernel.h"
#include "inc/KyMessageCycle.h"
#include "inc/KyMessageManager.h"
#include "inc/KyViewBase.h"
#include "inc/TempMessageCommand.h"
#include "platform/test.h"

namespace host {
// One list for all tellers, kernels and loops of the program, in the order of the events, so a
// test can check the order between objects as well.
inline std::vector<std::string> told;
// Empties the list as it returns it, so a second call gives only what came after the first.
inline std::vector<std::string> tellings() { return std::exchange(told, {}); }

inline std::string text(double x, double y) {
    // Cuts after one decimal and doesn't round: 2.96 becomes "2.960000", the point is at 1, and
    // the first 3 characters give "2.9".
    const auto number = [](double v) { return std::to_string(v).substr(0, std::to_string(v).find('.') + 2); };
    return number(x) + "," + number(y);
}

// Any message handler of the library, that tells what reaches it and answers what the test wants.
template <class Base>
class Teller : public Base {
public:
    template <class... Arguments>
    explicit Teller(std::string name, Arguments... arguments) : Base(arguments...), name_(std::move(name)) {}
    LRESULT answer = 0;
    std::function<void(const std::string& event)> react;

protected:
    LRESULT OnViewMouseMove(UINT, KtGePoint2d p) override { return tell("move", p); }
    LRESULT OnViewLButtonDown(UINT, KtGePoint2d p) override { return tell("left down", p); }
    LRESULT OnViewLButtonUp(UINT, KtGePoint2d p) override { return tell("left up", p); }
    LRESULT OnViewLButtonDblClk(UINT, KtGePoint2d p) override { return tell("left twice", p); }
    LRESULT OnViewRButtonDown(UINT, KtGePoint2d p) override { return tell("right down", p); }
    LRESULT OnViewRButtonUp(UINT, KtGePoint2d p) override { return tell("right up", p); }
    LRESULT OnViewMButtonDown(UINT, KtGePoint2d p) override { return tell("middle down", p); }
    LRESULT OnViewMButtonUp(UINT, KtGePoint2d p) override { return tell("middle up", p); }
    LRESULT OnViewMButtonDblClk(UINT, KtGePoint2d p) override { return tell("middle twice", p); }
    LRESULT OnViewMouseWheel(UINT flags, short delta, CPoint p) override {
        // The braces make a KtGePoint2d of the whole pixels, so a wheel step of 120 without flags
        // at 5, 6 reads "wheel 0 120 5.0,6.0".
        return tell("wheel " + std::to_string(flags) + " " + std::to_string(delta), {double(p.x), double(p.y)});
    }
    LRESULT OnCmdEditMsg(MSG* message) override {
        if (message->message == WM_MOUSEWHEEL) return Base::OnCmdEditMsg(message);
        // Only wParam is told: messages of different kinds with the same wParam give the same
        // text.
        return tell("key " + std::to_string(message->wParam));
    }

    LRESULT tell(const std::string& event, KtGePoint2d p) { return tell(event + " " + text(p.x, p.y)); }
    LRESULT tell(const std::string& event) {
        told.push_back(name_ + ": " + event);
        // Answer and reaction are copied first and no member is read after the call. So a reaction
        // may replace itself, or even delete this object; a new answer counts from the next event
        // on.
        const LRESULT answered = answer;
        if (const auto reaction = react) reaction(event);
        return answered;
    }

private:
    std::string name_;
};
using Strategy = Teller<IMessagePorc>;

class Kernel : public IKernel {
public:
    ~Kernel() override { ++deleted; }
    void DrawViewPort(const SpaceData::stuViewPortPropery*, CDC*, double, double, double, double, double, double,
                      double, double, double, double) override {}
    // The comma fills localPath before 7 is returned.
    int DownLoad(CString address, CString& localPath) override { return localPath = L"local " + address, 7; }
    int FreeOcx(KyDocBase*) override { return 8; }
    HICON GetCursor(KyDocBase*) override { return cursor; }
    void SetCursor(KyDocBase*, HICON icon) override { cursor = icon; }
    void SetCursor(KyDocBase*, int number) override { cursor = LoadStandardCursor(number); }
    void ClearCurrentSelect(KyDocBase*) override { told.push_back("selection cleared"); }
    const wchar_t* GetLanguageString(const char*, const wchar_t* defaultText) override { return defaultText; }
    CString GetLanguageKey() override { return languageKey; }

    HICON cursor = nullptr;
    CString languageKey;
    // Counts over all kernels of the program, so a test compares it with the value it had before.
    static inline int deleted = 0;
};

// The main window. A test runs code in it as the handler of a posted message.
class Frame : public CFrameWnd {
public:
    Frame() { CreateEx(0, nullptr, nullptr, WS_VISIBLE, {0, 0, 900, 700}, nullptr, 0, nullptr); }
    BOOL ContinueModal() override { return continuesModal; }
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        // The function is taken out before it runs, so it may itself post the next one. The comma
        // then answers 0.
        if (message == kRun) return std::exchange(work, nullptr)(), 0;
        return CFrameWnd::WindowProc(message, wParam, lParam);
    }
    void post(std::function<void()> run) {
        // There is room for one function: a second post before the first has run replaces it.
        work = std::move(run);
        PostMessageW(m_hWnd, kRun, 0, 0);
    }
    BOOL continuesModal = TRUE;

private:
    static constexpr UINT kRun = 0x8000;
    std::function<void()> work;
};

class Document : public KyDocBase {
public:
    explicit Document(const std::string& name)
        : KyDocBase(new Strategy(name + " waiting", nullptr), new Strategy(name + " running", nullptr),
                    new KyViewBase) {}
    // Called here, while the object is still a Document: in the base's destructor virtual calls
    // would no longer reach the overrides of this class.
    ~Document() override { FirstRelease(); }
    void DrawOrvaltAnimation(void*, CDC*) override { ++paints; }

    void open(CWnd& frame) {
        // post() and view() address the view by its window handle, so open() comes before them.
        GetView()->Create({0, 0, 802, 602}, &frame, 1);
        DispalyTable()->SetCurDisplayData(DispalyTable()->CreateRecord(GetView()));
        Ky::SetActiveDoc(this);
    }
    // The cast holds as long as the manager has the strategies that the constructor made.
    Strategy& waiting() { return static_cast<Strategy&>(MsgManager().WaitStrategy()); }
    Strategy& running() { return static_cast<Strategy&>(MsgManager().RuningStrategy()); }

    void post(UINT message, WPARAM wParam, LPARAM lParam = 0) {
        PostMessageW(GetView()->m_hWnd, message, wParam, lParam);
    }
    void click(int x, int y) { post(WM_LBUTTONDOWN, MK_LBUTTON, MakeParam(x, y)); }
    void press(int key) { post(WM_KEYDOWN, static_cast<WPARAM>(key)); }
    // Goes straight to the manager, past the queue and the window, so the test gets the answer at
    // once; post() only leaves the message waiting.
    LRESULT view(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) {
        MSG routed{GetView()->m_hWnd, message, wParam, lParam, 0, {}};
        return MsgManager().ViewMsg(&routed);
    }
    LRESULT commandLine(UINT message, WPARAM wParam = 0) {
        MSG routed{nullptr, message, wParam, 0, 0, {}};
        return MsgManager().CmdEditMsg(&routed);
    }

    using KyDocBase::SetIsMustEndCommand;
    int paints = 0;
};

// Dispatches what waits, and each time that nothing does, the user's next input. Ends with the last one, or with the
// program. An exception of a handler is told, and the loop goes on.
inline void runLoop(std::vector<std::function<void()>> inputs) {
    std::size_t next = 0;
    bool isOver = false;
    platform::test::on_empty_queue([&] {
        // The index moves on before the input runs: if that input starts a cycle of its own which
        // empties the queue, the cycle gets the following input and not the same one again.
        if (next < inputs.size()) return inputs[next++](), true;
        if (std::exchange(isOver, true)) return false;  // a cycle still waits
        // An empty message wakes the waiting GetMessageW, after which the loop sees isOver. With
        // two inputs, the first two calls run them, the third posts this and a fourth returns
        // false.
        return PostMessageW(nullptr, 0, 0, 0) != 0;
    });
    // The try is inside the loop, so an exception costs only the message that threw it.
    for (MSG message; !isOver && GetMessageW(&message, nullptr, 0, 0);) try {
            if (AfxPreTranslateMessage(&message)) continue;
            TranslateMessage(&message);
            DispatchMessageW(&message);
        } catch (const std::exception& exception) {
            told.push_back(std::string("exception: ") + exception.what());
        }
    // The function refers to locals of this call and must not outlive it.
    platform::test::on_empty_queue(nullptr);
}

struct Host {
    Host() {
        Ky::InitKernel(kernel);
        Ky::SetMainWnd(&frame);
        document.open(frame);
    }
    // Host doesn't delete it; Kernel::deleted shows whether somebody did.
    Kernel* kernel = new Kernel;
    Frame frame;
    // Declared after the frame and so destroyed before it, while the parent of its view still
    // exists. Its strategies tell as "first waiting" and "first running".
    Document document{"first"};
};
}  // namespace host
