// What a key of the X11 keyboard means under the layout in use. For screen_x11.cpp.
#pragma once
#include <xcb/xcb.h>
#include <xkbcommon/xkbcommon-compose.h>

#include <memory>

#include "platform/types.h"

namespace platform {
struct Key {
    WPARAM number = 0;    // as in WM_KEYDOWN; 0 for a key without one
    DWORD character = 0;  // that it types with the modifiers held, 0 for none
    bool isDead = false;  // it types a part of a later key's character, such as an accent
};

// For the thread that reads the connection's events.
class Keyboard {
public:
    explicit Keyboard(xcb_connection_t* connection);
    Key keyOf(const xcb_key_press_event_t& event, bool down);
    void follow(const xcb_generic_event_t& event);  // reads the layout anew when the event tells of another one

private:
    template <class T>
    using Owned = std::unique_ptr<T, void (*)(T*)>;

    void readLayout();
    WPARAM numberAt(xkb_keycode_t key) const;

    xcb_connection_t* const connection_;
    std::uint8_t layoutEvent_ = 0;  // stays 0 where the server doesn't tell its layout
    // The usual folders are added later: without any of them there would be no context.
    const Owned<xkb_context> context_{xkb_context_new(XKB_CONTEXT_NO_DEFAULT_INCLUDES), &xkb_context_unref};
    Owned<xkb_keymap> us_{nullptr, &xkb_keymap_unref};
    Owned<xkb_state> state_{nullptr, &xkb_state_unref};
    Owned<xkb_compose_state> accents_{nullptr, &xkb_compose_state_unref};
};
}  // namespace platform
