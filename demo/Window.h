// The demo's main window: the document's view, and below it a line that tells what a command wants and where the mouse
// is.
#pragma once
#include "demo/Document.h"
#include "inc/InformationFace.h"
#include "platform/window.h"

namespace demo {
class StatusLine : public CWnd, public CInformationObserver {
public:
    static constexpr int kHeight = 26;
    void Update(CInformationFace*) override { Invalidate(); }
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    void Paint();
};

class Window : public CFrameWnd {
public:
    Window(int width, int height);
    ~Window() override;
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
    Document& document() { return document_; }

private:
    void Arrange(int width, int height);

    StatusLine status_;
    Document document_;
};
}  // namespace demo
