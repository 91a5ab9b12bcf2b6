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
    bool isWithAlt = false;
    bool isDead = false;  // it types a part of a later key's character, such as an accent
};

// For the thread that reads the connection's events.
class Keyboard {
public:
    // The names of the user's layouts are a property of the root window.
    Keyboard(xcb_connection_t* connection, xcb_window_t root, xcb_atom_t layoutNames);
    Key keyOf(const xcb_key_press_event_t& event, bool down);
    void follow(const xcb_generic_event_t& event);  // which may tell of another layout

private:
    template <class T>
    using Owned = std::unique_ptr<T, void (*)(T*)>;

    void readLayout();
    xkb_keymap* namedLayout() const;
    WPARAM numberAt(xkb_keycode_t key) const;

    xcb_connection_t* const connection_;
    const xcb_window_t root_;
    const xcb_atom_t layoutNames_;
    int device_ = -1;  // stays so where the server hides it, as from programs that `ssh -X` doesn't trust
    std::uint8_t layoutEvent_ = XCB_MAPPING_NOTIFY;  // or that of the device
    bool isChanged_ = true;                          // since the layout was read
    bool isAltGrHeld_ = false;
    bool isSecondLayout_ = false;  // of a hidden device
    // The usual folders are added later: without any of them there would be no context.
    const Owned<xkb_context> context_{xkb_context_new(XKB_CONTEXT_NO_DEFAULT_INCLUDES), &xkb_context_unref};
    Owned<xkb_keymap> us_{nullptr, &xkb_keymap_unref};
    Owned<xkb_state> state_{nullptr, &xkb_state_unref};
    Owned<xkb_compose_state> accents_{nullptr, &xkb_compose_state_unref};
};
}  // namespace platform
