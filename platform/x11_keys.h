// What a key of the X11 keyboard means under the layout in use. For screen_x11.cpp.
#pragma once
#include <xcb/xcb_keysyms.h>

#include "platform/types.h"

namespace platform {
struct Key {
    WPARAM number = 0;    // as in WM_KEYDOWN; 0 for a key without one
    DWORD character = 0;  // that it types with the modifiers held, 0 for none
};
Key KeyOf(xcb_key_symbols_t* layout, const xcb_key_press_event_t& press);
}  // namespace platform
