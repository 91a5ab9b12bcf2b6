/*
 * Stands in for a display: it records windows in the order they were opened, works out client
 * areas by walking up the parents, and turns a cursor move into a posted mouse message for the
 * window underneath. Nothing is drawn. The cursor and whether it can be read are shared with the
 * test hooks and outlast a change of screen, while the list of windows belongs to one screen. One
 * screen is current at a time, and replacing it destroys the one before.
 */
#include <algorithm>
#include <vector>

#include "platform/screen.h"
#include "platform/test.h"

namespace platform {
namespace {
POINT cursor{};
bool cursorIsReadable = true;

class FrameBuffer final : public Screen {
public:
    FrameBuffer(int w, int h) : size_{w, h} {}

    void open(HWND window, HWND parent, const RECT& place, DWORD style, const wchar_t*) override {
        windows_.push_back({window, parent, place, style});
    }
    void move(HWND window, const RECT& place) override {
        if (const auto found = find(window); found != windows_.end()) found->place = place;
    }
    void close(HWND window) override {
        std::erase_if(windows_, [&](const Window& w) { return w.handle == window; });
    }
    RECT client(HWND window) const override {
        const auto found = std::ranges::find(windows_, window, &Window::handle);
        if (found == windows_.end()) return {0, 0, 0, 0};
        // The recursion ends at a parent that isn't in the list, such as null, which gives the
        // corner 0, 0. A bordered window at 100, 50, 300, 250 has the client area 101, 51, 299,
        // 249; a borderless child at 10, 10, 60, 40 then covers 111, 61, 161, 91.
        const RECT parent = client(found->parent);
        const int border = found->style & WS_BORDER ? 1 : 0;
        const auto& [left, top, right, bottom] = found->place;
        const int x = parent.left + left + border;
        const int y = parent.top + top + border;
        // A window narrower than its borders gets an empty area, not a reversed one.
        return {x, y, std::max(x, parent.left + right - border), std::max(y, parent.top + bottom - border)};
    }
    void show(HWND, const Surface&, const RECT&) override {}
    void placeCursor(POINT place) override {
        cursor = place;
        const HWND window = windowAt(nullptr, place);
        if (!window) return;
        const RECT area = client(window);
        PostInput(window, WM_MOUSEMOVE, 0, MakeParam(place.x - area.left, place.y - area.top), place);
    }
    bool readCursor(POINT* place) const override {
        if (cursorIsReadable) *place = cursor;
        return cursorIsReadable;
    }
    SIZE size() const override { return size_; }

private:
    struct Window {
        HWND handle;
        HWND parent;
        RECT place;
        DWORD style;
    };
    std::vector<Window>::iterator find(HWND window) { return std::ranges::find(windows_, window, &Window::handle); }

    // The innermost visible window at the place; of siblings the last opened lies on top.
    HWND windowAt(HWND parent, POINT place) const {
        // Children are reached only through a visible parent whose client area holds the place, so
        // a hidden window hides them too.
        for (auto w = windows_.rbegin(); w != windows_.rend(); ++w)
            if (w->parent == parent && w->style & WS_VISIBLE && contains(client(w->handle), place)) {
                const HWND child = windowAt(w->handle, place);
                return child ? child : w->handle;
            }
        return nullptr;
    }

    std::vector<Window> windows_;
    SIZE size_;
};

// Never destroyed: a host's static windows end after the library's own static objects.
std::unique_ptr<Screen>& current() {
    static auto& screen = *new std::unique_ptr<Screen>(MemoryScreen());
    return screen;
}
// When even those are gone: the thread of a real screen must not outlive the library.
[[gnu::destructor]] void leaveScreen() { UseScreen(nullptr); }
}  // namespace

std::unique_ptr<Screen> MemoryScreen(int w, int h) { return std::make_unique<FrameBuffer>(w, h); }
// Null is replaced at once by a new memory screen, so that CurrentScreen still has one to return.
void UseScreen(std::unique_ptr<Screen> screen) { current() = screen ? std::move(screen) : MemoryScreen(); }
Screen& CurrentScreen() { return *current(); }

void test::set_cursor(POINT place) { cursor = place; }
void test::cursor_readable(bool readable) { cursorIsReadable = readable; }
}  // namespace platform
