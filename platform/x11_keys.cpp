#ifdef KYKERNEL_XCB
#include "platform/x11_keys.h"

namespace platform {
namespace {
// Neighbouring symbols that stand for neighbouring key numbers.
struct Range {
    xcb_keysym_t first;
    unsigned count;
    WPARAM number;
};
constexpr Range numbers[] = {
    {'a', 26, 'A'},     {'0', 10, '0'},    {' ', 1, ' '},  // letters, digits, space
    {'\'', 1, 0xDE},    {',', 4, 0xBC},    {';', 1, 0xBA},     {'=', 1, 0xBB},    {'[', 3, 0xDB},
    {'`', 1, 0xC0},     {0xFF08, 2, 0x08}, {0xFF0D, 1, 0x0D},  {0xFF1B, 1, 0x1B},  // backspace and tab, return, escape
    {0xFF50, 5, 0x24},  {0xFF55, 3, 0x21}, {0xFF63, 1, 0x2D},   // home and arrows, page up to end, insert
    {0xFF8D, 1, 0x0D},  {0xFF95, 5, 0x24}, {0xFF9A, 3, 0x21},   // the same on the keypad
    {0xFF9E, 2, 0x2D},  {0xFFAA, 6, 0x6A}, {0xFFB0, 10, 0x60},  // its insert and delete, signs and digits
    {0xFFBE, 24, 0x70},                                         // F1 to F24
    {0xFFE1, 1, 0x10},  {0xFFE2, 1, 0x10}, {0xFFE3, 1, 0x11},  {0xFFE4, 1, 0x11},  // shift, control
    {0xFFE5, 1, 0x14},  {0xFFE9, 1, 0x12}, {0xFFEA, 1, 0x12},  {0xFFFF, 1, 0x2E},  // caps lock, alt, delete
};

WPARAM numberOf(xcb_keysym_t symbol) {
    for (const Range& range : numbers)
        if (symbol - range.first < range.count) return range.number + (symbol - range.first);
    return 0;
}

bool isLetter(xcb_keysym_t symbol) { return (symbol | 0x20) - 'a' < 26; }
bool isKeypad(xcb_keysym_t symbol) { return symbol >= 0xFFAA && symbol <= 0xFFB9; }  // signs and digits

DWORD characterOf(xcb_keysym_t symbol) {
    if ((symbol >= 0x20 && symbol <= 0x7E) || (symbol >= 0xA0 && symbol <= 0xFF)) return symbol;
    if (symbol >> 24 == 1) return symbol & 0xFFFFFF;  // named by its code point
    // Backspace, tab, escape, and return on either side of the keyboard.
    const bool control = symbol == 0xFF08 || symbol == 0xFF09 || symbol == 0xFF1B || (symbol & ~0x80u) == 0xFF0D;
    return control || isKeypad(symbol) ? symbol & 0x7F : 0;
}
}  // namespace

Key KeyOf(xcb_key_symbols_t* layout, const xcb_key_press_event_t& press) {
    const auto symbolAt = [&](int column) { return xcb_key_symbols_get_keysym(layout, press.detail, column); };
    const bool numLock = press.state & XCB_MOD_MASK_2;
    if (numLock && isKeypad(symbolAt(1))) return {numberOf(symbolAt(1)), characterOf(symbolAt(1))};

    // Two columns for each of the first two layouts, then two for the first one's third level.
    const int group = press.state & XCB_MOD_MASK_5 ? 4 : press.state >> 13 & 3 ? 2 : 0;
    xcb_keysym_t symbol = symbolAt(group);
    const bool upper = !(press.state & XCB_MOD_MASK_SHIFT) != !(press.state & XCB_MOD_MASK_LOCK && isLetter(symbol));
    if (const xcb_keysym_t shifted = symbolAt(group + 1); upper && shifted) symbol = shifted;
    const bool control = press.state & XCB_MOD_MASK_CONTROL && isLetter(symbol);
    return {numberOf(symbolAt(0)), control ? symbol & 0x1F : characterOf(symbol)};
}
}  // namespace platform
#endif
