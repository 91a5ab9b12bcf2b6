/*
 * Puts the document's view and a status line into one frame window. The document's information
 * face tells the status line of a change; the line then marks itself for repainting, and its paint
 * handler reads tip and cursor position afresh, so it keeps no copy of them. The frame divides its
 * height between the two when it is created and again when WM_SIZE arrives.
 */
#include "demo/Window.h"

#include "kybase/KyPath.h"
#include "platform/vector.h"

namespace demo {
// ---- The status line -----------------------------------------------------------------------------------------------

LRESULT StatusLine::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    if (message != WM_PAINT) return CWnd::WindowProc(message, wParam, lParam);
    Paint();
    return 0;
}

void StatusLine::Paint() {
    constexpr auto kHelp =
        L"Wheel: zoom    Middle button: pan    Click, drag: select    F: whole sheet    B: background    W: line widths"
        L"    A: smooth    M: measure";
    constexpr COLORREF kBackground = RGB(43, 47, 54);
    constexpr int kCoordinates = 190;  // the width of their place, on the right
    CPaintDC dc(this);
    CRect area;
    GetClientRect(&area);
    dc.FillSolidRect(&area, kBackground);

    CFont face;
    face.CreateFont(-13, 0, 0, 0, 400, 0, 0, 0, 0, 0, 0, 0, 0, L"DejaVu Sans");
    const Gdiplus::Font font(dc.GetSafeHdc(), face);
    const Gdiplus::StringFormat format(Gdiplus::StringFormatFlagsNoClip);
    const Gdiplus::SolidBrush ink(0xFFD8DEE9);
    Gdiplus::Graphics graphics(dc.GetSafeHdc());
    graphics.SetSmoothingMode(Gdiplus::SmoothingModeOn);
    const auto write = [&](const CString& text, int x) {
        graphics.DrawString(text, text.GetLength(), &font, {float(x), 5, float(area.Width()), float(kHeight)}, &format,
                            &ink);
    };
    const CInformationFace& information = *GetSubject();
    const CString tip = information.GetTipInfo();
    double x, y, z;
    information.GetCursorCoord(x, y, z);
    write(tip.IsEmpty() ? CString(kHelp) : tip, 10);
    // Text on the left may run the whole width, so the coordinates' place is cleared after it and
    // before they are written.
    const RECT place{area.right - kCoordinates - 10, 0, area.right, area.bottom};
    dc.FillSolidRect(&place, kBackground);
    write(KyT::Format(L"%.2f,  %.2f mm", x, y), area.Width() - kCoordinates);
}

// ---- The main window -----------------------------------------------------------------------------------------------

Window::Window(int width, int height) {
    CreateEx(0, nullptr, L"KyKernel demo", WS_VISIBLE, {0, 0, width, height}, nullptr, 0, nullptr);
    // Attached before the line has a window, since Paint() uses its subject without a test.
    document_.GetInformationFace()->Attach(&status_);
    status_.CreateEx(0, nullptr, nullptr, WS_CHILD | WS_VISIBLE, {0, height - StatusLine::kHeight, width, height}, this,
                     2, nullptr);
    document_.Open(*this, {0, 0, width, height - StatusLine::kHeight});
}
// document_ is destroyed after this body and before status_, so its information face still exists
// here.
Window::~Window() { document_.GetInformationFace()->Detach(&status_); }

LRESULT Window::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_SIZE) Arrange(LowWord(lParam), HighWord(lParam));
    // The quit message ends the loop in main().
    if (message == WM_DESTROY) PostQuitMessage(0);
    return CFrameWnd::WindowProc(message, wParam, lParam);
}

void Window::Arrange(int width, int height) {
    // WM_SIZE can come before Open() has given the document a display; the constructor then sets
    // both places itself.
    if (!document_.DisplayHandle()) return;
    const int border = height - StatusLine::kHeight;
    document_.Resize({0, 0, width, border});
    status_.MoveWindow({0, border, width, height});
}
}  // namespace demo
