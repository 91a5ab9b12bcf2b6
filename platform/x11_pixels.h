// Pixels in memory that this process shares with the X server on its machine: the fast way for whole frames.
// For screen_x11.cpp.
#pragma once
#include <xcb/shm.h>

#include <optional>

#include "platform/types.h"

namespace platform {
class SharedPixels {
public:
    SharedPixels(xcb_connection_t* connection, const xcb_screen_t& screen, xcb_gcontext_t pen);
    ~SharedPixels();
    SharedPixels(const SharedPixels&) = delete;
    SharedPixels& operator=(const SharedPixels&) = delete;

    // For so many pixels, which the server doesn't read any more. Null where it can't share.
    DWORD* room(std::size_t count);
    // What stands there now, row by row.
    void show(xcb_drawable_t target, int left, int top, int width, int height);

private:
    bool make(std::size_t count);
    bool isShared();
    void end();

    xcb_connection_t* const connection_;
    const xcb_screen_t& screen_;
    const xcb_gcontext_t pen_;
    bool serves_;
    xcb_shm_seg_t segment_ = XCB_NONE;
    DWORD* pixels_ = nullptr;
    std::size_t count_ = 0;
    // The server answers in order: this answer says that it has read the picture before.
    std::optional<xcb_get_input_focus_cookie_t> read_;
};
}  // namespace platform
