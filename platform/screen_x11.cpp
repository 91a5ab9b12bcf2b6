/*
 * Shows windows on an X11 server through XCB and turns its events into Windows-style messages.
 * X11Screen connects, accepts only a server whose pixel layout matches the drawing surfaces, and
 * starts a thread that reads events until the connection ends. The Screen calls send requests
 * while that thread looks up the same list of windows, so a mutex guards the list. Resizing and
 * closing are noted there before the server is told, which lets the event thread tell the
 * program's own changes from those made by others. Requests wait in a buffer until they are
 * flushed.
 */
#include "platform/screen.h"

#ifdef KYKERNEL_XCB
#include <sys/socket.h>

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <mutex>
#include <system_error>
#include <thread>
#include <vector>

#include "platform/text.h"
#include "platform/x11_keys.h"
#include "platform/x11_pixels.h"

namespace platform {
namespace {
constexpr unsigned doubleClickTime = 500;  // milliseconds
constexpr int doubleClickDistance = 4;     // pixels
constexpr int wheelStep = 120;
// How many pixels one request carries. Every server accepts that many, and it shows a large picture several times
// faster when it comes in pieces.
constexpr int mostPixels = 60'000;

// XCB hands out replies, events and errors as malloc memory that the receiver must free. A null
// pointer is held as well, so a failed request shows up as an empty Answer that has to be tested
// before use.
template <class T>
using Answer = std::unique_ptr<T, decltype(&std::free)>;
template <class T>
Answer<T> take(T* answer) {
    return {answer, &std::free};
}

// Each direction is measured by itself, so the limit is a square: (10, 10) and (14, 6) are near
// each other, (15, 10) and (10, 10) are not.
bool isNear(POINT a, POINT b) {
    return std::abs(a.x - b.x) <= doubleClickDistance && std::abs(a.y - b.y) <= doubleClickDistance;
}

struct Button {
    UINT down;  // its other messages follow: released, double click
    WPARAM flag;
};
// The order is that of the X button numbers less 1: left, middle, right. The released and double
// click messages are found by adding 1 and 2 to `down`.
constexpr Button buttons[] = {{WM_LBUTTONDOWN, MK_LBUTTON}, {WM_MBUTTONDOWN, MK_MBUTTON}, {WM_RBUTTONDOWN, MK_RBUTTON}};

// X reports the state from just before the event. A button's own press is therefore still missing
// from it and its own release still contains the button, which onPress and onRelease correct.
WPARAM flagsOf(unsigned state) {
    constexpr std::pair<unsigned, WPARAM> flags[] = {{XCB_BUTTON_MASK_1, MK_LBUTTON},
                                                     {XCB_BUTTON_MASK_2, MK_MBUTTON},
                                                     {XCB_BUTTON_MASK_3, MK_RBUTTON},
                                                     {XCB_MOD_MASK_SHIFT, MK_SHIFT},
                                                     {XCB_MOD_MASK_CONTROL, MK_CONTROL}};
    WPARAM result = 0;
    for (const auto& [mask, flag] : flags) result |= state & mask ? flag : 0;
    return result;
}

const xcb_screen_t* screenAt(xcb_connection_t* connection, int number) {
    auto screens = xcb_setup_roots_iterator(xcb_get_setup(connection));
    // The last screen is kept when the number is too high: with two screens, number 5 yields the
    // second. Stepping past it would leave no valid data.
    for (; screens.rem > 1 && number > 0; --number) xcb_screen_next(&screens);
    return screens.data;
}

// Our pixels go to the display as they are: 32 bits, blue first.
bool takesOurPixels(xcb_connection_t* connection, const xcb_screen_t& screen) {
    const xcb_setup_t* setup = xcb_get_setup(connection);
    const std::span formats(xcb_setup_pixmap_formats(setup), xcb_setup_pixmap_formats_length(setup));
    const auto format = std::ranges::find(formats, screen.root_depth, &xcb_format_t::depth);
    // The bits per pixel can differ from the depth: a server may pack depth 24 into 24 bits, and
    // then rows copied as DWORDs would not fit.
    if (setup->image_byte_order != XCB_IMAGE_ORDER_LSB_FIRST || format == formats.end() || format->bits_per_pixel != 32)
        return false;
    // Only the root's visual matters, because windows are created with the depth and visual of
    // their parent, and so in the end with those of the root.
    for (auto depth = xcb_screen_allowed_depths_iterator(&screen); depth.rem; xcb_depth_next(&depth))
        for (const auto& visual : std::span(xcb_depth_visuals(depth.data), xcb_depth_visuals_length(depth.data)))
            if (visual.visual_id == screen.root_visual) return visual.red_mask == 0xFF0000 && visual.blue_mask == 0xFF;
    return false;
}

class Display final : public Screen {
public:
    Display(xcb_connection_t* connection, const xcb_screen_t& screen) : connection_(connection), screen_(screen) {
        // Otherwise every xcb_copy_area would send back an event about parts that could not be
        // copied, or about there being none.
        const std::uint32_t eventsForCopies = false;
        xcb_create_gc(connection_, pen_, screen_.root, XCB_GC_GRAPHICS_EXPOSURES, &eventsForCopies);
    }
    // False when the machine refuses a thread.
    bool listen() {
        try {
            // Started here and not in the constructor, so that the thread finds all members built,
            // including the atoms it compares with.
            events_ = std::thread([this] { readEvents(); });
        } catch (const std::system_error&) {
        }
        return events_.joinable();
    }
    ~Display() override {
        // Must come before the shutdown: the thread sees the connection break and would otherwise
        // post a quit message for the whole program.
        closing_ = true;
        ::shutdown(xcb_get_file_descriptor(connection_), SHUT_RDWR);  // wakes the thread
        // The thread uses the connection up to its end, so the connection may only be freed after
        // the join.
        if (events_.joinable()) events_.join();
        xcb_disconnect(connection_);
    }

    void open(HWND handle, HWND parent, const RECT& place, DWORD style, const wchar_t* title) override {
        // idOf takes the mutex, which can't be locked twice by one thread, so the parent is looked
        // up before the lock below.
        const xcb_window_t outer = parent ? idOf(parent) : screen_.root;
        const std::uint16_t border = style & WS_BORDER ? 1 : 0;
        const Window window{handle, xcb_generate_id(connection_), border, parent != nullptr, sizeIn(place, border)};
        {
            // The window is listed before the server creates it, so that even its first events
            // find their handle.
            const std::lock_guard lock(mutex_);
            windows_.push_back(window);
        }
        // The values must follow the order of the bits in the mask: gravity first, then events.
        // The gravity keeps the old picture in the upper left corner when the size changes, where
        // the server would otherwise discard it.
        const std::uint32_t values[] = {XCB_GRAVITY_NORTH_WEST,
                                        XCB_EVENT_MASK_KEY_PRESS | XCB_EVENT_MASK_KEY_RELEASE |
                                            XCB_EVENT_MASK_BUTTON_PRESS | XCB_EVENT_MASK_BUTTON_RELEASE |
                                            XCB_EVENT_MASK_POINTER_MOTION | XCB_EVENT_MASK_EXPOSURE |
                                            XCB_EVENT_MASK_STRUCTURE_NOTIFY};
        xcb_create_window(connection_, XCB_COPY_FROM_PARENT, window.id, outer, place.left, place.top, window.size.cx,
                          window.size.cy, border, XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT,
                          XCB_CW_BIT_GRAVITY | XCB_CW_EVENT_MASK, values);
        // Only outermost windows are closed by the window manager. With this property it asks by a
        // message, which onRequest answers, instead of cutting the connection.
        if (!parent)
            xcb_change_property(connection_, XCB_PROP_MODE_REPLACE, window.id, protocols_, XCB_ATOM_ATOM, 32, 1,
                                &close_);
        if (title) name(window.id, ToUtf8(title));
        if (style & WS_VISIBLE) xcb_map_window(connection_, window.id);
        xcb_flush(connection_);
    }

    void move(HWND handle, const RECT& place) override {
        const std::lock_guard lock(mutex_);
        const auto window = std::ranges::find(windows_, handle, &Window::handle);
        if (window == windows_.end()) return;
        // Stored before the request goes out, so that onPlaced finds the size it already knows and
        // posts no WM_SIZE for it.
        window->size = sizeIn(place, window->border);
        const std::uint32_t values[] = {std::uint32_t(place.left), std::uint32_t(place.top),
                                        std::uint32_t(window->size.cx), std::uint32_t(window->size.cy)};
        xcb_configure_window(
            connection_, window->id,
            XCB_CONFIG_WINDOW_X | XCB_CONFIG_WINDOW_Y | XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT, values);
        xcb_flush(connection_);
    }

    void close(HWND handle) override {
        xcb_window_t id = XCB_NONE;
        {
            const std::lock_guard lock(mutex_);
            const auto window = std::ranges::find(windows_, handle, &Window::handle);
            if (window == windows_.end()) return;  // the window has been closed meanwhile
            id = window->id;
            // Once the entry is gone, onGone ignores the server's notice and doesn't post WM_CLOSE
            // for a window that the program closed itself.
            windows_.erase(window);
        }
        xcb_destroy_window(connection_, id);
        xcb_flush(connection_);
    }

    RECT client(HWND handle) const override {
        const xcb_window_t id = idOf(handle);
        // Both requests go out before the first reply is awaited, so the two together cost one
        // trip to the server instead of two.
        const auto placeRequest = xcb_translate_coordinates(connection_, id, screen_.root, 0, 0);
        const auto sizeRequest = xcb_get_geometry(connection_, id);
        const auto place = take(xcb_translate_coordinates_reply(connection_, placeRequest, nullptr));
        const auto size = take(xcb_get_geometry_reply(connection_, sizeRequest, nullptr));
        if (!place || !size) return {};
        return {place->dst_x, place->dst_y, place->dst_x + size->width, place->dst_y + size->height};
    }

    void show(HWND handle, const Surface& surface, const RECT& changed) override {
        const xcb_window_t id = idOf(handle);
        // The changed part is cut to the surface, since pixels outside it don't exist: on a
        // surface 1920 wide, -5 to 2000 becomes 0 to 1920.
        const int left = std::max<int>(changed.left, 0), right = std::min<int>(changed.right, surface.width);
        const int top = std::max<int>(changed.top, 0), bottom = std::min<int>(changed.bottom, surface.height);
        if (left >= right || top >= bottom) return;
        const int width = right - left, height = bottom - top;
        // Packs the rows without gaps, as both ways of sending below expect, even when the changed
        // part is narrower than the surface.
        const auto copy = [&](int row, int rows, DWORD* to) {
            for (const int end = row + rows; row < end; ++row) to = std::copy_n(surface.row(row) + left, width, to);
        };
        // Without shared room the pixels travel inside the requests themselves, in pieces.
        if (DWORD* const room = shared_.room(std::size_t(width) * height)) {
            copy(top, height, room);
            shared_.show(id, left, top, width, height);
        } else {
            // For 1920 by 1080 pixels this gives 31 rows a piece, so 35 pieces, the last with 26
            // rows. A part 200 wide and 100 high would allow 300 rows, is held to 100 and goes in
            // one request. The lower limit of 1 keeps the loop moving when a single row exceeds
            // mostPixels.
            const int most = std::clamp(mostPixels / width, 1, height);
            std::vector<DWORD> pixels(std::size_t(most) * width);
            // Several pieces meet out of sight first, or the user would see parts of two pictures.
            const xcb_pixmap_t sheet = most < height ? sheetFor(surface) : XCB_NONE;
            for (int y = top, rows; y < bottom; y += rows) {
                rows = std::min(most, bottom - y);
                copy(y, rows, pixels.data());
                xcb_put_image(connection_, XCB_IMAGE_FORMAT_Z_PIXMAP, sheet ? sheet : id, pen_, width, rows, left, y, 0,
                              screen_.root_depth, rows * width * sizeof(DWORD), reinterpret_cast<BYTE*>(pixels.data()));
            }
            // The pieces lie on the sheet at their places in the window, so source and target are
            // the same. The server works through requests in order, so the sheet may be used again
            // at once.
            if (sheet) xcb_copy_area(connection_, sheet, id, pen_, left, top, left, top, width, height);
        }
        xcb_flush(connection_);
    }

    void placeCursor(POINT place) override {
        xcb_warp_pointer(connection_, XCB_NONE, screen_.root, 0, 0, 0, 0, place.x, place.y);
        xcb_flush(connection_);
    }
    bool readCursor(POINT* place) const override {
        const auto pointer =
            take(xcb_query_pointer_reply(connection_, xcb_query_pointer(connection_, screen_.root), nullptr));
        // On failure the caller's point stays as it was.
        if (pointer) *place = {pointer->root_x, pointer->root_y};
        return pointer != nullptr;
    }
    SIZE size() const override { return {screen_.width_in_pixels, screen_.height_in_pixels}; }

private:
    struct Window {
        HWND handle;
        xcb_window_t id;
        std::uint16_t border;
        bool isInner;
        SIZE size;  // as the window was last told
    };

    // The display knows no windows without pixels, nor any that are longer than this.
    static SIZE sizeIn(const RECT& place, int border) {
        // The rectangle includes the border, while X counts a window's size without it: 100 pixels
        // with a border of 1 leave 98, and an empty rectangle still gives 1.
        const auto inside = [=](int length) { return std::clamp(length - 2 * border, 1, 0x7FFF); };
        return {inside(place.right - place.left), inside(place.bottom - place.top)};
    }
    xcb_atom_t atom(std::string_view name) {
        // The 0 lets the server create a name it doesn't know yet. The call waits for the reply,
        // and yields XCB_NONE if there is none.
        const auto request = xcb_intern_atom(connection_, 0, name.size(), name.data());
        const auto answer = take(xcb_intern_atom_reply(connection_, request, nullptr));
        return answer ? answer->atom : XCB_NONE;
    }
    void name(xcb_window_t window, const std::string& title) {
        for (const xcb_atom_t property : {xcb_atom_t{XCB_ATOM_WM_NAME}, atom("_NET_WM_NAME")})
            xcb_change_property(connection_, XCB_PROP_MODE_REPLACE, window, property, atom("UTF8_STRING"), 8,
                                title.size(), title.data());
    }
    // A pixmap of the server with room for the picture; none when it refuses. One is kept for all windows, since making
    // it takes far longer than showing a picture.
    xcb_pixmap_t sheetFor(const Surface& picture) {
        if (sheet_ && picture.width <= sheetSize_.cx && picture.height <= sheetSize_.cy) return sheet_;
        // The sheet grows in each direction and never shrinks: after one of 1920 by 1080, a
        // picture of 2500 by 800 leads to 2500 by 1080.
        const SIZE size{std::max<int>(picture.width, sheetSize_.cx), std::max<int>(picture.height, sheetSize_.cy)};
        const xcb_pixmap_t sheet = xcb_generate_id(connection_);
        const auto request =
            xcb_create_pixmap_checked(connection_, screen_.root_depth, sheet, screen_.root, size.cx, size.cy);
        // The check waits for the server's verdict. When it refuses, the old sheet and its size
        // stay valid, and show draws the pieces straight into the window.
        if (take(xcb_request_check(connection_, request))) return XCB_NONE;
        if (sheet_) xcb_free_pixmap(connection_, sheet_);
        sheetSize_ = size;
        return sheet_ = sheet;
    }
    xcb_window_t idOf(HWND handle) const {
        const std::lock_guard lock(mutex_);
        const auto window = std::ranges::find(windows_, handle, &Window::handle);
        return window == windows_.end() ? XCB_NONE : window->id;
    }
    HWND handleOf(xcb_window_t id) const {
        const std::lock_guard lock(mutex_);
        const auto window = std::ranges::find(windows_, id, &Window::id);
        return window == windows_.end() ? nullptr : window->handle;
    }

    void readEvents() {
        // The keyboard's state lives on this thread alone and so needs no lock.
        Keyboard keyboard(connection_, screen_.root, atom("_XKB_RULES_NAMES"));
        // Null means that the connection is broken, by the destructor's shutdown or by the loss of
        // the server.
        while (const auto event = take(xcb_wait_for_event(connection_))) {
            switch (event->response_type & 0x7F) {  // the high bit: sent by another program
                case XCB_KEY_PRESS:
                    onKey(keyboard, as<xcb_key_press_event_t>(*event), true);
                    break;
                case XCB_KEY_RELEASE:
                    // X gives press and release events the same layout, so one type serves both.
                    onKey(keyboard, as<xcb_key_press_event_t>(*event), false);
                    break;
                case XCB_BUTTON_PRESS:
                    onPress(as<xcb_button_press_event_t>(*event));
                    break;
                case XCB_BUTTON_RELEASE:
                    onRelease(as<xcb_button_press_event_t>(*event));
                    break;
                case XCB_MOTION_NOTIFY:
                    onMotion(as<xcb_motion_notify_event_t>(*event));
                    break;
                case XCB_EXPOSE:
                    RequestPaint(handleOf(as<xcb_expose_event_t>(*event).window));
                    break;
                case XCB_CONFIGURE_NOTIFY:
                    onPlaced(as<xcb_configure_notify_event_t>(*event));
                    break;
                case XCB_DESTROY_NOTIFY:
                    onGone(as<xcb_destroy_notify_event_t>(*event).window);
                    break;
                case XCB_CLIENT_MESSAGE:
                    onRequest(as<xcb_client_message_event_t>(*event));
                    break;
                // Errors of unchecked requests arrive here too, as events of type 0.
                default:
                    keyboard.follow(*event);
            }
        }
        if (!closing_) PostQuitMessage(1);  // the display is gone, and with it all input
    }
    template <class Event>
    static Event& as(xcb_generic_event_t& event) {
        return reinterpret_cast<Event&>(event);
    }
    // At the event's own place in its window.
    template <class Event>
    void post(const Event& event, UINT message, WPARAM wParam) {
        PostInput(handleOf(event.event), message, wParam, MakeParam(event.event_x, event.event_y),
                  {event.root_x, event.root_y});
    }

    void onKey(Keyboard& keyboard, const xcb_key_press_event_t& event, bool down) {
        const Key key = keyboard.keyOf(event, down);
        const bool system = key.isWithAlt || key.number == VK_MENU;
        // The message for a released key follows the one for a pressed key, hence the 1. In the
        // LPARAM the character takes the upper 32 bits, and the lowest bit is a repeat count of
        // one.
        PostInput(handleOf(event.event), (system ? WM_SYSKEYDOWN : WM_KEYDOWN) + (down ? 0 : 1), key.number,
                  static_cast<LPARAM>(key.character) << 32 | (key.isDead ? deadKey : 0) | 1,
                  {event.root_x, event.root_y});
    }

    void onPress(const xcb_button_press_event_t& event) {
        // X reports each notch of the wheel as a press and release of button 4 or 5. The press
        // alone becomes a message; onRelease drops the other half.
        if (event.detail == XCB_BUTTON_INDEX_4 || event.detail == XCB_BUTTON_INDEX_5) {
            const int turn = event.detail == XCB_BUTTON_INDEX_4 ? wheelStep : -wheelStep;
            return post(event, WM_MOUSEWHEEL, MakeParam(flagsOf(event.state), turn));
        }
        if (event.detail > std::size(buttons)) return;
        const Button& button = buttons[event.detail - 1];
        const Press press{event.detail, event.event, event.time, {event.event_x, event.event_y}};
        // Times are unsigned and wrap around, and so does their difference: from 0xFFFFFF00 to
        // 0x64 it is 356 ms, still a double click.
        const bool second = press.button == last_.button && press.window == last_.window &&
                            press.time - last_.time <= doubleClickTime && isNear(press.place, last_.place);
        // A double click is forgotten at once, so that a third quick click counts as a first one.
        // The empty Press has button 0, which matches no real button.
        last_ = second ? Press{} : press;
        post(event, button.down + (second ? 2 : 0), flagsOf(event.state) | button.flag);
    }

    void onRelease(const xcb_button_press_event_t& event) {
        if (event.detail > std::size(buttons)) return;
        const Button& button = buttons[event.detail - 1];
        post(event, button.down + 1, flagsOf(event.state) & ~button.flag);
    }

    void onMotion(const xcb_motion_notify_event_t& event) { post(event, WM_MOUSEMOVE, flagsOf(event.state)); }

    void onPlaced(const xcb_configure_notify_event_t& event) {
        HWND resized = nullptr;
        {
            const std::lock_guard lock(mutex_);
            const auto window = std::ranges::find(windows_, event.window, &Window::id);
            // Mere moves and echoes of our own sizes end here. If 800 by 600 was asked for and the
            // window manager grants 800 by 580, the sizes differ and WM_SIZE follows.
            if (window == windows_.end() || (window->size.cx == event.width && window->size.cy == event.height)) return;
            window->size = {event.width, event.height};
            resized = window->handle;
        }
        PostInput(resized, WM_SIZE, 0, MakeParam(event.width, event.height), {});
    }

    // Another program has ended a window of ours, as if the user had closed it.
    void onGone(xcb_window_t id) {
        HWND outer = nullptr;
        {
            const std::lock_guard lock(mutex_);
            const auto window = std::ranges::find(windows_, id, &Window::id);
            if (window == windows_.end()) return;
            // An inner window usually goes down with its outer one, whose own notice is enough to
            // tell the program.
            if (!window->isInner) outer = window->handle;
            windows_.erase(window);
        }
        if (outer) PostMessageW(outer, WM_CLOSE, 0, 0);
    }

    void onRequest(const xcb_client_message_event_t& event) {
        if (event.data.data32[0] == close_) PostMessageW(handleOf(event.window), WM_CLOSE, 0, 0);
    }

    struct Press {
        xcb_button_t button = 0;
        xcb_window_t window = 0;
        xcb_timestamp_t time = 0;
        POINT place{};
    };

    xcb_connection_t* const connection_;
    // Points into the connection's setup data, so it is valid only until xcb_disconnect.
    const xcb_screen_t& screen_;
    // Members are built in this order: the id needs the connection, and shared_ needs the id. The
    // pen itself is created later, in the constructor's body.
    const xcb_gcontext_t pen_ = xcb_generate_id(connection_);
    SharedPixels shared_{connection_, screen_, pen_};
    xcb_pixmap_t sheet_ = XCB_NONE;  // see sheetFor
    // Starts at the size of the screen, so the first sheet already fits any window that isn't
    // larger.
    SIZE sheetSize_ = size();
    const xcb_atom_t protocols_ = atom("WM_PROTOCOLS");
    const xcb_atom_t close_ = atom("WM_DELETE_WINDOW");
    // The sheet is not covered by it, so calls of show must not overlap.
    mutable std::mutex mutex_;  // guards the windows
    std::vector<Window> windows_;
    Press last_;
    std::atomic<bool> closing_ = false;
    std::thread events_;
};
}  // namespace

std::unique_ptr<Screen> X11Screen(const char* name) {
    int number = 0;
    xcb_connection_t* const connection = xcb_connect(name, &number);
    if (!xcb_connection_has_error(connection)) {
        const xcb_screen_t* screen = screenAt(connection, number);
        if (takesOurPixels(connection, *screen)) {
            // From here on the display owns the connection; if the thread can't start, its
            // destructor disconnects.
            auto display = std::make_unique<Display>(connection, *screen);
            return display->listen() ? std::move(display) : nullptr;
        }
    }
    // XCB returns an object even when connecting fails, and that one must be released as well.
    xcb_disconnect(connection);
    return nullptr;
}
}  // namespace platform
#else
// Without XCB the function still links, and callers get the same null as when no display can be
// used.
std::unique_ptr<platform::Screen> platform::X11Screen(const char*) { return nullptr; }
#endif
