/*
 * Keeps one message queue and one table of windows for the whole process, shared by all threads
 * under a single mutex. Posting adds entries, and GetMessageW or PeekMessageW takes them out by
 * range. TranslateMessage then puts a key's character ahead of the other messages, and
 * DispatchMessageW hands the message to the window's receiver through SendMessageW. Receivers run
 * on the calling thread without the lock, so they may post, send or pump messages themselves.
 * Paint requests wait in a list of their own and come after other matching messages.
 */
#include "platform/message.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <unordered_map>
#include <vector>

#include "platform/test.h"

using platform::Receiver;

namespace {
constexpr int kClientArea = 1;  // hit code of WM_SETCURSOR

// Bit n is set while a message waits whose number begins with n hundred (hexadecimal), bit 31 for all higher ones.
// Index queries ask for mouse messages at every unit, and this word alone answers them.
constinit std::atomic<std::uint32_t> waitingPages{0};
// 0x0201 falls on page 2, while 0x8001 would be page 128 and is capped at 31.
constexpr UINT pageOf(UINT message) { return std::min(message >> 8, 31u); }

// Zero for both ends means no filter. WM_QUIT answers only such a query, even if a range includes
// its number.
struct Range {
    UINT min, max;
    bool all() const { return min == 0 && max == 0; }
    bool holds(UINT message) const { return all() || (message != WM_QUIT && min <= message && message <= max); }
    // Sets the bits from the page of min to that of max. Pages 1 to 2 give 8 - 2 = 6, which is
    // bits 1 and 2. For page 31 the left term wraps to 0, and the unsigned subtraction still sets
    // all bits from min's page up.
    std::uint32_t pages() const { return all() ? ~0u : (2u << pageOf(max)) - (1u << pageOf(min)); }
};

struct Entry {
    MSG message;
    // The window is then chosen when the message is read, not when it is posted.
    bool toFocus = false;
};

class Queue {
public:
    void add(const Entry& entry) {
        messages_.push_back(entry);
        count(entry.message.message, 1);
        // Wakes all waiting threads, since each may wait for a different range.
        arrived.notify_all();
    }
    void addNext(const MSG& character) {
        const auto isOther = [](const Entry& entry) { return entry.message.message != WM_CHAR; };
        // It comes after the characters of earlier keys.
        messages_.insert(std::ranges::find_if(messages_, isOther), {character});
        // With character a and a key press waiting, a new character b goes between them.
        count(character.message, 1);
    }
    void addLatest(const MSG& message) {
        // Only the very last entry may be replaced, so moves never cross a click: move, press,
        // move, move becomes move, press, move. The page count stays as it is, because the number
        // is the same.
        if (!messages_.empty() && messages_.back().message.message == message.message &&
            messages_.back().message.hwnd == message.hwnd)
            messages_.back().message = message;
        else
            add({message});
    }
    void addPaint(HWND window) {
        // A window waits for at most one paint, however often it is requested.
        if (std::ranges::find(paints_, window) != paints_.end()) return;
        paints_.push_back(window);
        count(WM_PAINT, 1);
        arrived.notify_all();
    }

    std::optional<MSG> peek(Range range) const {
        const auto entry = find(range);
        if (entry != messages_.end()) return addressed(*entry);
        if (!paints_.empty() && range.holds(WM_PAINT)) return MSG{paints_.front(), WM_PAINT, 0, 0, 0, {}};
        return {};
    }
    std::optional<MSG> take(Range range) {
        const std::optional<MSG> message = peek(range);
        if (!message) return {};
        // peek returned a copy, so the entry is looked up again. The caller holds the lock, so the
        // answer is the same, and finding nothing means that the message was the first paint.
        if (const auto entry = find(range); entry != messages_.end())
            messages_.erase(entry);
        else
            paints_.erase(paints_.begin());
        count(message->message, -1);
        return message;
    }
    void forget(HWND window) {
        std::erase_if(messages_, [&](const Entry& entry) {
            const bool gone = entry.message.hwnd == window;
            if (gone) count(entry.message.message, -1);
            return gone;
        });
        if (std::erase(paints_, window)) count(WM_PAINT, -1);
    }

    std::mutex mutex;  // guards everything here
    std::condition_variable arrived;
    std::unordered_map<HWND, std::shared_ptr<Receiver>> windows;
    // Handles count upwards, the first being 0x10002, so a stale one doesn't come to mean a newer
    // window.
    std::uintptr_t lastHandle = 0x10000;
    HWND focus = nullptr;
    std::function<bool()> onEmpty;

private:
    std::deque<Entry>::const_iterator find(Range range) const {
        return std::ranges::find_if(messages_, [&](const Entry& entry) { return range.holds(entry.message.message); });
    }
    MSG addressed(const Entry& entry) const {
        MSG message = entry.message;
        // Keys that already wait follow a change of focus. With no focus they keep the window they
        // were posted to.
        if (entry.toFocus && focus) message.hwnd = focus;
        return message;
    }
    void count(UINT message, int change) {
        const UINT page = pageOf(message);
        perPage_[page] += change;
        // Loading and storing separately is enough, because writers hold the mutex. The bit goes
        // only when the page's count reaches zero: taking one of two mouse messages leaves it set.
        const std::uint32_t others = waitingPages.load(std::memory_order_relaxed) & ~(1u << page);
        waitingPages.store(others | (perPage_[page] ? 1u << page : 0), std::memory_order_relaxed);
    }

    std::deque<Entry> messages_;
    std::vector<HWND> paints_;
    std::array<int, 32> perPage_{};
};

// Never destroyed: other threads may post until the process ends.
Queue& queue() {
    static Queue& queue = *new Queue;
    return queue;
}

// The character of a key whose message does not name one. Shift and the layout of the keyboard are not known then.
WPARAM plainCharacter(WPARAM key) {
    if (key >= 'A' && key <= 'Z') return key - 'A' + 'a';
    if ((key >= '0' && key <= '9') || key == VK_SPACE || key == VK_RETURN || key == VK_ESCAPE || key == VK_BACK ||
        key == VK_TAB)
        return key;
    return 0;
}

bool isKey(UINT message) { return message >= WM_KEYFIRST && message <= WM_KEYLAST; }
bool isMouse(UINT message) { return message >= WM_MOUSEFIRST && message <= WM_MOUSELAST; }
}  // namespace

BOOL GetMessageW(MSG* message, HWND, UINT min, UINT max) {
    Queue& q = queue();
    const Range range{min, max};
    std::unique_lock lock(q.mutex);
    std::optional<MSG> next;
    // Being woken proves nothing, as another thread may have taken the message or it may be out of
    // range, so the queue is searched again each time.
    while (!(next = q.take(range))) {
        if (!q.onEmpty) {
            q.arrived.wait(lock);
            continue;
        }
        // The hook is copied and called without the lock, because it may post messages or replace
        // itself. It must leave something that fits the range, or the call throws instead of
        // blocking.
        const auto onEmpty = q.onEmpty;
        lock.unlock();
        const bool goesOn = onEmpty();
        lock.lock();
        if (!goesOn || !q.peek(range)) throw std::runtime_error("GetMessageW would wait for ever: nothing was posted");
    }
    *message = *next;
    return message->message != WM_QUIT;
}

BOOL PeekMessageW(MSG* message, HWND, UINT min, UINT max, UINT remove) {
    const Range range{min, max};
    // Answers without the lock when no page of the range has anything. A set bit is only a hint,
    // since the page may hold other numbers, and the search below decides. A message posted at
    // this very moment may be seen only by the next call.
    if (!(waitingPages.load(std::memory_order_relaxed) & range.pages())) return FALSE;
    const std::lock_guard lock(queue().mutex);
    const std::optional<MSG> next = remove ? queue().take(range) : queue().peek(range);
    if (next && message) *message = *next;
    return next.has_value();
}

BOOL TranslateMessage(const MSG* message) {
    if (message->message != WM_KEYDOWN || message->lParam & platform::deadKey) return FALSE;
    // The upper 32 bits of lParam carry the character if it is known: 0x000000E900000001 gives
    // 0xE9. The unsigned cast keeps the sign from being shifted in.
    const WPARAM told = static_cast<ULONGLONG>(message->lParam) >> 32;
    const WPARAM character = told ? told : plainCharacter(message->wParam);
    if (!character) return FALSE;
    MSG next = *message;
    next.message = WM_CHAR;
    next.wParam = character;
    const std::lock_guard lock(queue().mutex);
    queue().addNext(next);
    return TRUE;
}

LRESULT DispatchMessageW(const MSG* message) {
    const MSG m = *message;  // a handler that pumps messages may reuse the caller's record
    // The window settles its cursor before it sees the mouse message. If it is removed meanwhile,
    // the second send finds no receiver and returns 0.
    if (isMouse(m.message))
        SendMessageW(m.hwnd, WM_SETCURSOR, reinterpret_cast<WPARAM>(m.hwnd), MakeParam(kClientArea, m.message));
    return SendMessageW(m.hwnd, m.message, m.wParam, m.lParam);
}

BOOL PostMessageW(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    const DWORD now = GetTickCount();
    const std::lock_guard lock(queue().mutex);
    // A null window is allowed, which PostQuitMessage needs. A handle that isn't in the table is
    // refused.
    if (window && !queue().windows.contains(window)) return FALSE;
    queue().add({{window, message, wParam, lParam, now, {}}});
    return TRUE;
}

void PostQuitMessage(int code) { PostMessageW(nullptr, WM_QUIT, code, 0); }

LRESULT SendMessageW(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    // The shared pointer keeps the receiver alive until it returns, even if its window is removed
    // while it handles the message.
    const auto receiver = platform::FindReceiver(window);
    return receiver ? receiver->receive(message, wParam, lParam) : 0;
}

BOOL IsWindow(HWND window) { return platform::FindReceiver(window) != nullptr; }

namespace platform {
HWND AddReceiver(std::shared_ptr<Receiver> receiver) {
    const std::lock_guard lock(queue().mutex);
    const auto window = reinterpret_cast<HWND>(queue().lastHandle += 2);
    queue().windows.emplace(window, std::move(receiver));
    return window;
}

void RemoveReceiver(HWND window) {
    const std::lock_guard lock(queue().mutex);
    // Done under the same lock as the erasure, and posting checks the table, so no message for
    // this window can remain or arrive later.
    queue().forget(window);
    if (queue().focus == window) queue().focus = nullptr;
    // This may drop the last reference while the mutex is held, so a receiver's destructor must
    // not call back into the queue.
    queue().windows.erase(window);
}

std::shared_ptr<Receiver> FindReceiver(HWND window) {
    const std::lock_guard lock(queue().mutex);
    const auto found = queue().windows.find(window);
    return found == queue().windows.end() ? nullptr : found->second;
}

bool AnyReceiver(const std::function<bool(const Receiver&)>& test) {
    const std::lock_guard lock(queue().mutex);
    // The test runs under the lock, which isn't recursive, so it must not post, send or look up
    // windows.
    return std::ranges::any_of(queue().windows, [&](const auto& window) { return test(*window.second); });
}

void PostInput(HWND window, UINT message, WPARAM wParam, LPARAM lParam, POINT cursor) {
    const MSG input{window, message, wParam, lParam, GetTickCount(), cursor};
    const std::lock_guard lock(queue().mutex);
    if (!queue().windows.contains(window)) return;
    // Only the newest position or size matters, so a run of these for one window shrinks to one
    // entry.
    if (message == WM_MOUSEMOVE || message == WM_SIZE)
        queue().addLatest(input);
    else
        queue().add({input, isKey(message)});
}

void RequestPaint(HWND window) {
    const std::lock_guard lock(queue().mutex);
    if (queue().windows.contains(window)) queue().addPaint(window);
}

HWND FocusWindow() {
    const std::lock_guard lock(queue().mutex);
    return queue().focus;
}

void SetFocusWindow(HWND window) {
    const std::lock_guard lock(queue().mutex);
    queue().focus = window;
}

void test::on_empty_queue(std::function<bool()> hook) {
    const std::lock_guard lock(queue().mutex);
    // An empty function makes GetMessageW block again when nothing fits.
    queue().onEmpty = std::move(hook);
}
}  // namespace platform
