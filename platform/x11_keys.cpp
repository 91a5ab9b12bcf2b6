#ifdef KYKERNEL_XCB
#include "platform/x11_keys.h"

#include <xkbcommon/xkbcommon-x11.h>

#define explicit isExplicit  // this header is written for C
#include <xcb/xkb.h>
#undef explicit

#include <cstdlib>
#include <sstream>

namespace platform {
namespace {
// Neighbouring symbols that stand for neighbouring key numbers.
struct Range {
    xkb_keysym_t first;
    unsigned count;
    WPARAM number;
};
constexpr Range numbers[] = {
    {'a', 26, 'A'},     {0x2B9, 1, 'I'},   {'0', 10, '0'},     {' ', 1, ' '},  // letters, the Turkish ı, digits, space
    {'\'', 1, 0xDE},    {'+', 5, 0xBB},    {';', 1, 0xBA},     {'=', 1, 0xBB},    {'[', 3, 0xDB},
    {'`', 1, 0xC0},     {0xFF08, 2, 0x08}, {0xFF0D, 1, 0x0D},  {0xFF1B, 1, 0x1B},  // backspace and tab, return, escape
    {0xFF50, 5, 0x24},  {0xFF55, 3, 0x21}, {0xFF63, 1, 0x2D},   // home and arrows, page up to end, insert
    {0xFF8D, 1, 0x0D},  {0xFF95, 5, 0x24}, {0xFF9A, 3, 0x21},   // the same on the keypad
    {0xFF9E, 2, 0x2D},  {0xFFAA, 6, 0x6A}, {0xFFB0, 10, 0x60},  // its insert and delete, signs and digits
    {0xFFBE, 24, 0x70},                                         // F1 to F24
    {0xFFE1, 1, 0x10},  {0xFFE2, 1, 0x10}, {0xFFE3, 1, 0x11},  {0xFFE4, 1, 0x11},  // shift, control
    {0xFFE5, 1, 0x14},  {0xFFE9, 1, 0x12}, {0xFFEA, 1, 0x12},  {0xFFFF, 1, 0x2E},  // caps lock, alt, delete
};

WPARAM numberOf(xkb_keysym_t symbol) {
    for (const Range& range : numbers)
        if (symbol - range.first < range.count) return range.number + (symbol - range.first);
    return 0;
}

bool isKeypad(xkb_keysym_t symbol) { return symbol >= 0xFFAA && symbol <= 0xFFB9; }  // signs and digits

DWORD characterOf(xkb_keysym_t symbol) { return symbol == XKB_KEY_Delete ? 0 : xkb_keysym_to_utf32(symbol); }

// What the key types without any modifier.
xkb_keysym_t symbolAt(xkb_keymap* keyboard, xkb_keycode_t key, xkb_layout_index_t layout) {
    const xkb_keysym_t* symbols;
    return xkb_keymap_key_get_syms_by_level(keyboard, key, layout, 0, &symbols) ? *symbols : XKB_KEY_NoSymbol;
}
// Of a letter or digit that everybody has.
WPARAM latinNumberAt(xkb_keymap* keyboard, xkb_keycode_t key, xkb_layout_index_t layout) {
    const WPARAM number = numberOf(symbolAt(keyboard, key, layout));
    return number >= '0' && number <= 'Z' ? number : 0;
}

// A key that has a modifier, such as Alt or Caps Lock, shares it with AltGr when it switches layouts.
unsigned modifiersOfSwitch(xkb_state* state) {
    const xkb_mod_index_t altGr = xkb_keymap_mod_get_index(xkb_state_get_keymap(state), "AltGr");
    xkb_state_update_mask(state, altGr == XKB_MOD_INVALID ? 0 : 1u << altGr, 0, 0, 0, 0, 0);
    return xkb_state_serialize_mods(state, XKB_STATE_MODS_EFFECTIVE) & ~XCB_MOD_MASK_5;
}
}  // namespace

Keyboard::Keyboard(xcb_connection_t* connection, xcb_window_t root, xcb_atom_t layoutNames)
    : connection_(connection), root_(root), layoutNames_(layoutNames) {
    constexpr xkb_rule_names us{"evdev", "pc105", "us", "", ""};
    xkb_context_include_path_append_default(context_.get());
    us_.reset(xkb_keymap_new_from_names(context_.get(), &us, XKB_KEYMAP_COMPILE_NO_FLAGS));
    if (us_) state_.reset(xkb_state_new(us_.get()));
    // The accents are the same in nearly all languages, and the user's own may bring none.
    xkb_compose_table* const accents =
        xkb_compose_table_new_from_locale(context_.get(), "en_US.UTF-8", XKB_COMPOSE_COMPILE_NO_FLAGS);
    if (accents) accents_.reset(xkb_compose_state_new(accents, XKB_COMPOSE_STATE_NO_FLAGS));
    xkb_compose_table_unref(accents);

    // The server tells the layout in use only to those who use its extension.
    if (!xkb_x11_setup_xkb_extension(connection, XKB_X11_MIN_MAJOR_XKB_VERSION, XKB_X11_MIN_MINOR_XKB_VERSION,
                                     XKB_X11_SETUP_XKB_EXTENSION_NO_FLAGS, nullptr, nullptr, &layoutEvent_, nullptr))
        return;
    constexpr int changes = XCB_XKB_EVENT_TYPE_NEW_KEYBOARD_NOTIFY | XCB_XKB_EVENT_TYPE_MAP_NOTIFY;
    constexpr int allParts = 0xFF;
    xcb_xkb_select_events(connection, XCB_XKB_ID_USE_CORE_KBD, changes, 0, changes, allParts, allParts, nullptr);
    device_ = xkb_x11_get_core_keyboard_device_id(connection);
}

void Keyboard::readLayout() {
    xkb_keymap* const layout =
        device_ < 0 ? namedLayout()
                    : xkb_x11_keymap_new_from_device(context_.get(), connection_, device_, XKB_KEYMAP_COMPILE_NO_FLAGS);
    if (layout) state_.reset(xkb_state_new(layout));
    xkb_keymap_unref(layout);
    isChanged_ = false;
}

xkb_keymap* Keyboard::namedLayout() const {
    const auto request = xcb_get_property(connection_, false, root_, layoutNames_, XCB_ATOM_STRING, 0, 1024);
    const std::unique_ptr<xcb_get_property_reply_t, decltype(&std::free)> answer(
        xcb_get_property_reply(connection_, request, nullptr), &std::free);
    if (!answer) return nullptr;
    const auto* const text = static_cast<const char*>(xcb_get_property_value(answer.get()));
    std::istringstream parts(std::string(text, xcb_get_property_value_length(answer.get())));
    std::string rules, model, layout, variant, options;
    for (std::string* part : {&rules, &model, &layout, &variant, &options}) std::getline(parts, *part, '\0');
    const xkb_rule_names names{rules.c_str(), model.c_str(), layout.c_str(), variant.c_str(), options.c_str()};
    return xkb_keymap_new_from_names(context_.get(), &names, XKB_KEYMAP_COMPILE_NO_FLAGS);
}

// One change comes as several events, and reading takes its time. So the layout is read once, when a key is pressed.
void Keyboard::follow(const xcb_generic_event_t& event) { isChanged_ |= event.response_type == layoutEvent_; }

// The letter on the key tells its number. One of another script has that of the Latin letter there: in another layout
// of the user's, or else on a US keyboard. Signs have only their own, since in each country they lie elsewhere.
// Nor has an accented letter the number of one that has a key of its own: a bépo keyboard's é lies on the W of others.
WPARAM Keyboard::numberAt(xkb_keycode_t key) const {
    xkb_keymap* const keyboard = xkb_state_get_keymap(state_.get());
    const auto symbolOn = [&](xkb_keycode_t any) {
        return symbolAt(keyboard, any, xkb_state_key_get_layout(state_.get(), any));
    };
    const xkb_keysym_t own = symbolOn(key);
    WPARAM number = numberOf(own);
    if (number) return number;
    const xkb_layout_index_t layouts = own > 0xFF ? xkb_keymap_num_layouts_for_key(keyboard, key) : 0;
    for (xkb_layout_index_t other = 0; !number && other < layouts; ++other)
        number = latinNumberAt(keyboard, key, other);
    if (!number && us_) number = latinNumberAt(us_.get(), key, 0);
    const xkb_keycode_t last = number >= 'A' ? xkb_keymap_max_keycode(keyboard) : 0;
    for (xkb_keycode_t other = xkb_keymap_min_keycode(keyboard); other <= last; ++other)
        if (numberOf(symbolOn(other)) == number) return 0;
    return number;
}

Key Keyboard::keyOf(const xcb_key_press_event_t& event, bool down) {
    if (down && isChanged_) readLayout();
    if (!state_) return {};
    const xkb_keycode_t code = event.detail;
    unsigned modifiers = event.state & 0xFF, layout = event.state >> 13 & 3;
    if (device_ < 0 && xkb_keymap_num_layouts(xkb_state_get_keymap(state_.get())) > 1) {
        // The second layout comes with all modifiers of AltGr.
        if (!isAltGrHeld_) {
            isSecondLayout_ = modifiers & XCB_MOD_MASK_5;
            modifiers &= ~XCB_MOD_MASK_5;
        }
        if (isSecondLayout_) modifiers &= ~modifiersOfSwitch(state_.get());
        layout = isSecondLayout_;
    }
    xkb_state_update_mask(state_.get(), modifiers, 0, 0, 0, 0, layout);
    const xkb_keysym_t symbol = xkb_state_key_get_one_sym(state_.get(), code);
    if (symbol == XKB_KEY_ISO_Level3_Shift) isAltGrHeld_ = down;
    Key key{isKeypad(symbol) ? numberOf(symbol) : numberAt(code), characterOf(symbol)};
    key.isWithAlt = modifiers & XCB_MOD_MASK_1;

    if (event.state & XCB_MOD_MASK_CONTROL) {
        const bool isLetter = key.number >= 'A' && key.number <= 'Z';
        if (isLetter && !(modifiers & XCB_MOD_MASK_5)) key.character = key.number & 0x1F;
    } else if (down && accents_ && xkb_compose_state_feed(accents_.get(), symbol) == XKB_COMPOSE_FEED_ACCEPTED) {
        // A key that is ignored, such as Shift, would give the last composed letter again.
        key.isDead = xkb_compose_state_get_status(accents_.get()) == XKB_COMPOSE_COMPOSING;
        const DWORD composed = characterOf(xkb_compose_state_get_one_sym(accents_.get()));
        if (composed || key.isDead) key.character = composed;
    }
    return key;
}
}  // namespace platform
#endif
