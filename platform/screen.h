// Where windows show and where input comes from: a frame buffer in memory, or the X11 display.
#pragma once
#include <memory>

#include "platform/message.h"
#include "platform/surface.h"

inline constexpr DWORD WS_CHILD = 0x40000000;
inline constexpr DWORD WS_VISIBLE = 0x10000000;
inline constexpr DWORD WS_BORDER = 0x00800000;  // the client area is one pixel smaller on each side

namespace platform {
// A screen knows where its windows are; their pictures belong to the windows. Places of windows include their borders
// and count from the client area of the parent, or from the corner of the screen without one.
class Screen {
public:
    virtual ~Screen() = default;
    // The title, which may be null, is for the user's window manager.
    virtual void open(HWND window, HWND parent, const RECT& place, DWORD style, const wchar_t* title) = 0;
    virtual void move(HWND window, const RECT& place) = 0;
    virtual void close(HWND window) = 0;         // after its children
    virtual RECT client(HWND window) const = 0;  // its client area in screen pixels
    virtual void show(HWND window, const Surface& surface, const RECT& changed) = 0;
    virtual void placeCursor(POINT place) = 0;  // the window there gets a WM_MOUSEMOVE
    virtual bool readCursor(POINT* place) const = 0;
    virtual SIZE size() const = 0;
};

// Before the first window; without it, or with null, the memory screen serves.
void UseScreen(std::unique_ptr<Screen> screen);
Screen& CurrentScreen();

// Every window has a surface of its client size; input comes from posted messages.
std::unique_ptr<Screen> MemoryScreen(int w = 1920, int h = 1080);
// Real windows. A thread of its own waits for events and posts them, so that a click is seen during a long query.
// Null when there is no such display, no thread to be had, or no xcb in this build; also when the screen's pixels don't
// have 8 bits for each colour.
std::unique_ptr<Screen> X11Screen(const char* display = nullptr);
}  // namespace platform
