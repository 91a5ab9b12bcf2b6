/*
 * Implements CWnd on top of the screen and the table of receivers. Each handle leads to a Window,
 * which links the CWnd object with its parent, its children and the picture of its client area. A
 * message comes in through receive, goes to the object's WindowProc and from there to the first
 * fitting entry of its message maps, or else to DefWindowProcW. CreateEx sets a window up and
 * end() takes it down; object and Window can go separately, so detach() cuts the link on both
 * sides.
 */
#include "platform/window.h"

#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "platform/context.h"
#include "platform/error.h"
#include "platform/resource.h"
#include "platform/test.h"

using platform::CurrentScreen;

namespace {
// What the handle of a CWnd stands for.
struct Window final : platform::Receiver {
    Window(CWnd* object, HWND parent, DWORD style) : object(object), parent(parent), style(style) {
        platform::count(platform::Resource::window);
    }
    ~Window() override { platform::release(platform::Resource::window); }

    LRESULT receive(UINT message, WPARAM wParam, LPARAM lParam) override {
        // Comes before the object hears of the new size, so that its handler already finds a
        // picture that fits.
        if (message == WM_SIZE) fit();
        return object ? object->WindowProc(message, wParam, lParam) : 0;
    }
    // Takes over the size that the screen has for the window, since the user may have changed it.
    void fit() {
        const CRect area = CurrentScreen().client(handle);
        // A picture of the right size stays, with all that is drawn on it.
        if (picture && area.Width() == picture->surface.width && area.Height() == picture->surface.height) return;
        // Goes first, so that the window does not hold two pictures at once, and no picture of the
        // wrong size remains if the new one cannot be made.
        picture.reset();
        picture = newBitmap(area.Width(), area.Height());
        if (picture) invalidate();
    }
    // The picture of the client area. Null when that has no pixels, or when memory is short; then the next call tries
    // again.
    const std::shared_ptr<BitmapObject>& shown() {
        // A window that is ending gets no new picture, or a late call would bring back the one
        // that end() has dropped.
        if (!picture && !ending) fit();
        return picture;
    }
    void invalidate() const {
        if (style & WS_VISIBLE) platform::RequestPaint(handle);
    }
    void detach() {
        if (object) object->m_hWnd = nullptr;
        object = nullptr;
    }

    CWnd* object;  // null once detached
    HWND handle = nullptr;
    HWND parent;
    DWORD style;
    std::vector<HWND> children;
    std::shared_ptr<BitmapObject> picture;  // see shown()
    bool ending = false;
};

// The cast is unchecked, so whatever is added as a receiver has to be a Window.
std::shared_ptr<Window> find(HWND window) { return std::static_pointer_cast<Window>(platform::FindReceiver(window)); }

// Ends a window and its children. False for an unknown handle or a window that is already ending,
// so a handler may call DestroyWindow again during its last messages. The local shared pointer
// keeps the Window alive until the end.
bool end(HWND handle) {
    const auto window = find(handle);
    if (!window || window->ending) return false;
    window->ending = true;
    while (!window->children.empty()) {
        const HWND child = window->children.back();
        // The child leaves the list before it ends: the loop then gets on even if end() returns
        // false, and the child's own erase from this list cannot disturb it.
        window->children.pop_back();
        end(child);
    }
    // Both messages go out while the handle is still registered, so handlers can still find the
    // window. Its removal from the table comes last.
    SendMessageW(handle, WM_DESTROY, 0, 0);
    SendMessageW(handle, WM_NCDESTROY, 0, 0);
    window->detach();
    window->picture.reset();
    if (const auto parent = find(window->parent)) std::erase(parent->children, handle);
    CurrentScreen().close(handle);
    platform::RemoveReceiver(handle);
    return true;
}

std::map<std::wstring, WNDCLASSW>& classes() {
    static std::map<std::wstring, WNDCLASSW> classes;
    return classes;
}

constexpr MessageMapEntry handlers[] = {
    {WM_CREATE,
     [](CWnd* w, WPARAM, LPARAM create) -> LRESULT { return w->OnCreate(reinterpret_cast<CREATESTRUCT*>(create)); }},
    {WM_NCDESTROY, [](CWnd* w, WPARAM, LPARAM) -> LRESULT { return w->OnNcDestroy(), 0; }},
    {WM_PAINT, [](CWnd* w, WPARAM, LPARAM) -> LRESULT { return w->OnPaint(), 0; }},
    {WM_ERASEBKGND,
     [](CWnd* w, WPARAM dc, LPARAM) -> LRESULT { return w->OnEraseBkgnd(CDC::FromHandle(reinterpret_cast<HDC>(dc))); }},
};

CWinThread* thread = nullptr;
// An object that has no window yet but is expected to get one; IsGone does not count it as gone.
const CWnd* awaited = nullptr;  // see AwaitWindow
int tempMapLocks = 0;
}  // namespace

const CRuntimeClass CWnd::classCWnd{"CWnd", sizeof(CWnd), 0xFFFF, nullptr, nullptr};
const CRuntimeClass* CWnd::GetRuntimeClass() const { return &classCWnd; }

CWnd::~CWnd() {
    if (awaited == this) awaited = nullptr;
    // Messages sent from here reach only CWnd's own handlers, since the derived part of the object
    // no longer exists.
    DestroyWindow();
    // The object may be deleted while it handles its last messages.
    if (const auto window = find(m_hWnd)) window->detach();
}

const MessageMap CWnd::messageMap{nullptr, handlers, std::size(handlers)};
const MessageMap* CWnd::GetMessageMap() const { return &messageMap; }

BOOL CWnd::PreTranslateMessage(MSG*) { return FALSE; }

LRESULT CWnd::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    // Goes from the map of the most derived class to its bases and stops at the first match, so a
    // derived entry hides that of its base.
    for (const MessageMap* map = GetMessageMap(); map; map = map->base)
        for (const MessageMapEntry& entry : std::span(map->entries, map->count))
            if (entry.message == message) return entry.handler(this, wParam, lParam);
    return DefWindowProcW(m_hWnd, message, wParam, lParam);
}

LRESULT DefWindowProcW(HWND window, UINT message, WPARAM, LPARAM) {
    if (message == WM_CLOSE) end(window);
    return 0;
}

int CWnd::OnCreate(CREATESTRUCT*) { return 0; }
void CWnd::OnNcDestroy() {
    if (const auto window = find(m_hWnd)) window->detach();
}
void CWnd::OnPaint() { CPaintDC dc(this); }
int CWnd::OnEraseBkgnd(CDC*) { return FALSE; }

BOOL CWnd::CreateEx(DWORD, const wchar_t* className, const wchar_t* title, DWORD style, const RECT& place, CWnd* parent,
                    UINT id, void*) {
    const auto outer = parent ? find(parent->m_hWnd) : nullptr;
    KY_ASSERT(!m_hWnd);
    // A parent that is ending takes no more children, as end() is just emptying its list. A null
    // class name is allowed, an unregistered one is not.
    if (m_hWnd || (className && !classes().contains(className)) || (parent && (!outer || outer->ending)) ||
        platform::refused(platform::Resource::window))
        return FALSE;

    const auto window = std::make_shared<Window>(this, outer ? outer->handle : nullptr, style);
    const HWND handle = m_hWnd = window->handle = platform::AddReceiver(window);
    // If an exception comes before the release below, this ends the half-made window, so that no
    // handle stays behind in the parent, the screen or the table.
    std::unique_ptr<std::remove_pointer_t<HWND>, bool (*)(HWND)> unopened(handle, end);  // on an exception
    if (outer) outer->children.push_back(handle);
    CurrentScreen().open(handle, window->parent, place, style, title);
    window->fit();
    static_cast<void>(unopened.release());

    CREATESTRUCT create{parent, style, place, id, className};
    // A handler refuses the window by returning -1. The structure lives only during this call, so
    // handlers must not keep its address.
    if (SendMessageW(handle, WM_CREATE, 0, reinterpret_cast<LPARAM>(&create)) == -1) end(handle);
    // Asks by the local handle: the window may have ended during WM_CREATE and the object may be
    // deleted with it, so no member is read before this test.
    if (!IsWindow(handle)) return FALSE;
    if (awaited == this) awaited = nullptr;
    return TRUE;
}

BOOL CWnd::DestroyWindow() { return end(m_hWnd); }

void CWnd::MoveWindow(const RECT& place) {
    if (!IsWindow(m_hWnd)) return;
    CurrentScreen().move(m_hWnd, place);
    const CRect area = CurrentScreen().client(m_hWnd);
    // Sent even if only the place has changed; fit() then keeps the picture.
    SendMessage(WM_SIZE, 0, MakeParam(area.Width(), area.Height()));
}

void CWnd::Invalidate() {
    if (const auto window = find(m_hWnd)) window->invalidate();
}

void CWnd::GetClientRect(RECT* rect) const {
    const auto window = find(m_hWnd);
    // The size comes from the picture, so it is what can be drawn on. Without a picture the
    // rectangle is empty.
    const auto picture = window ? window->shown() : nullptr;
    *rect = picture ? RECT{0, 0, picture->surface.width, picture->surface.height} : RECT{};
}

void CWnd::ClientToScreen(POINT* point) const {
    // The client area's corner is added: if its left edge is at 100, x = 5 becomes 105. Without a
    // window the point stays as it is.
    if (!IsWindow(m_hWnd)) return;
    const RECT area = CurrentScreen().client(m_hWnd);
    *point = {point->x + area.left, point->y + area.top};
}

void CWnd::ScreenToClient(POINT* point) const {
    if (!IsWindow(m_hWnd)) return;
    const RECT area = CurrentScreen().client(m_hWnd);
    *point = {point->x - area.left, point->y - area.top};
}

CWnd* CWnd::GetFocus() { return FromHandle(platform::FocusWindow()); }
CWnd* CWnd::SetFocus() {
    // Read before the focus moves, since the caller gets the earlier holder.
    CWnd* const before = GetFocus();
    if (IsWindow(m_hWnd)) platform::SetFocusWindow(m_hWnd);
    return before;
}

CWnd* CWnd::GetParent() const {
    const auto window = find(m_hWnd);
    return window ? FromHandle(window->parent) : nullptr;
}

LRESULT CWnd::SendMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    return SendMessageW(m_hWnd, message, wParam, lParam);
}

CWnd* CWnd::FromHandle(HWND handle) {
    const auto window = find(handle);
    return window ? window->object : nullptr;
}

CClientDC::CClientDC(CWnd* window) {
    if (!window)
        Attach(GetDC(nullptr));
    else if (const auto target = find(window->m_hWnd); target && target->shown())
        Attach(new ContextObject(target->picture, [target, picture = target->picture](const RECT& changed) {
            // The context may outlive the picture, which it keeps alive. After a change of size or
            // the end of the window, the window no longer has this picture, and drawing on it must
            // not reach the screen.
            if (target->picture == picture) CurrentScreen().show(target->handle, picture->surface, changed);
        }));
}

CPaintDC::CPaintDC(CWnd* window) : CClientDC(window) {
    // Clears the background before the caller draws. Without a picture there is no context, and no
    // message is sent.
    if (m_hDC && window) window->SendMessage(WM_ERASEBKGND, reinterpret_cast<WPARAM>(m_hDC));
}

void LockTempMaps() { ++tempMapLocks; }
void UnlockTempMaps() {
    KY_ASSERT(tempMapLocks > 0);
    --tempMapLocks;
}

BOOL GetCursorPos(POINT* place) { return CurrentScreen().readCursor(place); }
BOOL SetCursorPos(int x, int y) {
    CurrentScreen().placeCursor({x, y});
    return TRUE;
}

BOOL GetClassInfoW(HINSTANCE, const wchar_t* name, WNDCLASSW* out) {
    const auto found = classes().find(name);
    if (found == classes().end()) return FALSE;
    *out = found->second;
    return TRUE;
}

BOOL AfxRegisterClass(const WNDCLASSW* windowClass) {
    // A second registration under the same name succeeds but changes nothing: the first one stays.
    if (classes().contains(windowClass->lpszClassName)) return TRUE;
    if (!platform::request(platform::Resource::windowClass)) return FALSE;
    const auto added = classes().emplace(windowClass->lpszClassName, *windowClass).first;
    // The caller's string may go, so the name now points to the map's own key. Entries of a
    // std::map do not move, so the pointer stays good as the map grows.
    added->second.lpszClassName = added->first.c_str();
    return TRUE;
}

// The address merely serves as a value that is not null and stays the same while the program runs.
HINSTANCE AfxGetInstanceHandle() { return reinterpret_cast<HINSTANCE>(&thread); }
HICON LoadStandardCursor(int id) { return reinterpret_cast<HICON>(static_cast<std::uintptr_t>(id)); }

BOOL CWinThread::PreTranslateMessage(MSG* message) { return AfxPreTranslateMessage(message); }
CWinThread* AfxGetThread() { return thread; }
void AfxSetThread(CWinThread* host) { thread = host; }
CWnd* AfxGetMainWnd() { return thread ? thread->m_pMainWnd : nullptr; }

bool platform::IsGone(const CWnd* object) {
    // Only compares addresses and never reads the object, so it can be asked about one that has
    // been deleted. Null does not count as gone.
    return object && object != awaited &&
           !AnyReceiver([&](const Receiver& window) { return static_cast<const Window&>(window).object == object; });
}
void platform::AwaitWindow(const CWnd* object) {
    // Has to be cleared first: IsGone returns false for the awaited object, so a second call for
    // the same one would forget it.
    awaited = nullptr;
    if (IsGone(object)) awaited = object;
}

BOOL AfxPreTranslateMessage(MSG* message) {
    // Asks the window of the message first, then its parents outwards, until one takes the
    // message. A detached window ends the walk.
    for (auto window = find(message->hwnd); window && window->object; window = find(window->parent))
        if (window->object->PreTranslateMessage(message)) return TRUE;
    return FALSE;
}

platform::Surface platform::test::picture(HWND handle) {
    const auto window = find(handle);
    // Reads the picture directly and not through shown(), so that looking at a window does not
    // make a picture for it.
    return window && window->picture ? window->picture->surface : Surface{};
}
