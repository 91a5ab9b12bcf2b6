// Messages, the queue of the thread that owns the windows, and the message numbers.
#pragma once
#include <functional>
#include <memory>

#include "platform/system.h"

struct MSG {
    HWND hwnd;  // may be null
    UINT message;
    WPARAM wParam;
    LPARAM lParam;
    DWORD time;
    POINT pt;  // the cursor on the screen, for input from the screen
};

// Mouse messages: lParam low word x, high word y, both signed 16-bit client pixels; wParam flags.
// Wheel: wParam low word flags (unsigned), high word delta (signed).
// Set cursor: wParam window handle; lParam low word hit code (signed), high word mouse message.
// Keys: wParam the key; lParam from bit 32 on the character that it makes, when the screen tells it. With Ctrl a letter
// makes a control character: 0x1A for Ctrl+Z.
inline constexpr UINT WM_CREATE = 0x1;
inline constexpr UINT WM_DESTROY = 0x2;
inline constexpr UINT WM_SIZE = 0x5;
inline constexpr UINT WM_PAINT = 0xF;
inline constexpr UINT WM_CLOSE = 0x10;
inline constexpr UINT WM_QUIT = 0x12;
inline constexpr UINT WM_ERASEBKGND = 0x14;
inline constexpr UINT WM_SETCURSOR = 0x20;
inline constexpr UINT WM_NCDESTROY = 0x82;
inline constexpr UINT WM_KEYFIRST = 0x100;
inline constexpr UINT WM_KEYDOWN = 0x100;
inline constexpr UINT WM_KEYUP = 0x101;
inline constexpr UINT WM_CHAR = 0x102;
inline constexpr UINT WM_SYSKEYDOWN = 0x104;
inline constexpr UINT WM_SYSKEYUP = 0x105;
inline constexpr UINT WM_KEYLAST = 0x109;
inline constexpr UINT WM_MOUSEFIRST = 0x200;
inline constexpr UINT WM_MOUSEMOVE = 0x200;
inline constexpr UINT WM_LBUTTONDOWN = 0x201;
inline constexpr UINT WM_LBUTTONUP = 0x202;
inline constexpr UINT WM_LBUTTONDBLCLK = 0x203;
inline constexpr UINT WM_RBUTTONDOWN = 0x204;
inline constexpr UINT WM_RBUTTONUP = 0x205;
inline constexpr UINT WM_RBUTTONDBLCLK = 0x206;
inline constexpr UINT WM_MBUTTONDOWN = 0x207;
inline constexpr UINT WM_MBUTTONUP = 0x208;
inline constexpr UINT WM_MBUTTONDBLCLK = 0x209;
inline constexpr UINT WM_MOUSEWHEEL = 0x20A;
inline constexpr UINT WM_MOUSELAST = 0x20D;
inline constexpr UINT WM_KICKIDLE = 0x36A;

// wParam flags of mouse messages.
inline constexpr WPARAM MK_LBUTTON = 0x1;
inline constexpr WPARAM MK_RBUTTON = 0x2;
inline constexpr WPARAM MK_SHIFT = 0x4;
inline constexpr WPARAM MK_CONTROL = 0x8;
inline constexpr WPARAM MK_MBUTTON = 0x10;

// Other keys have their usual numbers: 0x2E delete, 0x11 control, 0x70 F1.
inline constexpr int VK_BACK = 0x08;
inline constexpr int VK_TAB = 0x09;
inline constexpr int VK_RETURN = 0x0D;
inline constexpr int VK_MENU = 0x12;  // Alt
inline constexpr int VK_ESCAPE = 0x1B;
inline constexpr int VK_SPACE = 0x20;

inline constexpr int LowWord(LPARAM v) { return static_cast<SHORT>(v & 0xFFFF); }
inline constexpr int HighWord(LPARAM v) { return static_cast<SHORT>(v >> 16 & 0xFFFF); }
inline constexpr LPARAM MakeParam(int low, int high) {
    return static_cast<LPARAM>(static_cast<WORD>(low)) | static_cast<LPARAM>(static_cast<WORD>(high)) << 16;
}

// Waits for, removes and returns the thread's next message in the range (0, 0 = all); 0 for WM_QUIT, which stays until
// an unfiltered call takes it. An empty queue waits for other threads and the screen.
BOOL GetMessageW(MSG* message, HWND none, UINT min, UINT max);
// Non-zero when one waits; takes it out when `remove` isn't 0, and dispatches nothing. One relaxed atomic read when
// nothing waits.
BOOL PeekMessageW(MSG* message, HWND none, UINT min, UINT max, UINT remove);
// Puts the WM_CHAR of a key-down right behind it, for keys that make a character.
BOOL TranslateMessage(const MSG* message);
// Calls the window's procedure, before a mouse message with WM_SETCURSOR; a null or dead window gives 0.
LRESULT DispatchMessageW(const MSG* message);
// From any thread to the window's thread, in order. FALSE for a dead window.
BOOL PostMessageW(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
void PostQuitMessage(int code);
// Calls the procedure now.
LRESULT SendMessageW(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
BOOL IsWindow(HWND window);  // false for null and for a destroyed window

namespace platform {
// What a window handle stands for. Whoever sends it a message keeps it alive until the answer, so that a window may end
// in its own handler.
class Receiver {
public:
    virtual ~Receiver() = default;
    virtual LRESULT receive(UINT message, WPARAM wParam, LPARAM lParam) = 0;
};
// A handle is a number that is never used again, so what was meant for a dead window reaches nobody.
HWND AddReceiver(std::shared_ptr<Receiver> receiver);
void RemoveReceiver(HWND window);  // with the messages that wait for it
std::shared_ptr<Receiver> FindReceiver(HWND window);
bool AnyReceiver(const std::function<bool(const Receiver&)>& test);

// Input from the screen, on any thread. A motion or a new size replaces the last message when that is the same; a key
// goes to the window that has the focus when it is taken, and to the given one when none has it.
void PostInput(HWND window, UINT message, WPARAM wParam, LPARAM lParam, POINT cursor);
// In the lParam of a key-down: the key types nothing by itself, but an accent on a later key's letter.
inline constexpr LPARAM deadKey = 1 << 25;
// One WM_PAINT, on any thread: it comes when no other message waits and is gone once taken.
void RequestPaint(HWND window);

HWND FocusWindow();
void SetFocusWindow(HWND window);
}  // namespace platform
