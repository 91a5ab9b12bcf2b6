// Where windows show and where input comes from: a frame buffer in memory, or the X11 display.
#pragma once
#include <memory>

#include "platform/message.h"
#include "platform/surface.h"

namespace platform {
class Screen {
public:
    virtual ~Screen() = default;
    virtual void open(HWND window, const RECT& place) = 0;
    virtual void move(HWND window, const RECT& place) = 0;
    virtual void close(HWND window) = 0;
    virtual void show(HWND window, const Surface& surface, const RECT& changed) = 0;
    virtual void placeCursor(POINT place) = 0;
    virtual SIZE size() const = 0;
};

// Before the first window; without it the memory screen serves.
void UseScreen(std::unique_ptr<Screen> screen);
Screen& CurrentScreen();

// Every window has a surface of its client size; input comes from posted messages.
class MemoryScreen;
// A real window. A thread of its own waits for events and posts them, so that a click is seen during a long query.
class X11Screen;
}  // namespace platform
