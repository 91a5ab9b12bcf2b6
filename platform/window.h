// Windows, their contexts and classes, focus, cursor and the thread's object. Host classes derive from CWnd.
#pragma once
#include "platform/dc.h"
#include "platform/screen.h"

class CWnd;

struct CRuntimeClass {
    const char* m_lpszClassName;
    int m_nObjectSize;
    UINT m_wSchema;
    CWnd* (*m_pfnCreateObject)();  // may be null
    const CRuntimeClass* m_pBaseClass;
};

// Pairs of message and handler, the most derived class first.
struct MessageMapEntry {
    UINT message;
    LRESULT (*handler)(CWnd* window, WPARAM wParam, LPARAM lParam);
};
struct MessageMap {
    const MessageMap* base;
    const MessageMapEntry* entries;
    int count;
};

struct CREATESTRUCT {
    CWnd* parent;
    DWORD style;
    RECT place;
    UINT id;
    const wchar_t* className;
};

class CWnd {
public:
    CWnd() = default;
    CWnd(const CWnd&) = delete;
    CWnd& operator=(const CWnd&) = delete;

    static const CRuntimeClass classCWnd;
    virtual const CRuntimeClass* GetRuntimeClass() const;
    virtual ~CWnd();  // destroys a window that still exists; its last messages reach CWnd::WindowProc only
    virtual const MessageMap* GetMessageMap() const;
    virtual BOOL PreTranslateMessage(MSG* message);
    virtual LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam);

    int OnCreate(CREATESTRUCT* create);  // -1 refuses the window
    void OnNcDestroy();                  // detaches the handle, the object stays
    void OnPaint();
    int OnEraseBkgnd(CDC* dc);

    // Sends WM_CREATE; a visible window then has a WM_PAINT waiting. FALSE when refused: by OnCreate, or for a class
    // that is not registered (null needs none) or a parent without a window.
    BOOL CreateEx(DWORD exStyle, const wchar_t* className, const wchar_t* title, DWORD style, const RECT& place,
                  CWnd* parent, UINT id, void* parameter);
    BOOL DestroyWindow();  // children first, WM_DESTROY, then WM_NCDESTROY
    void MoveWindow(const RECT& place);
    void Invalidate();

    void GetClientRect(RECT* rect) const;
    void ClientToScreen(POINT* point) const;
    void ScreenToClient(POINT* point) const;

    static CWnd* GetFocus();
    CWnd* SetFocus();
    CWnd* GetParent() const;
    LRESULT SendMessage(UINT message, WPARAM wParam = 0, LPARAM lParam = 0);

    // The CWnd that owns the handle, null for null and for a destroyed window.
    static CWnd* FromHandle(HWND window);

    HWND m_hWnd = nullptr;

protected:
    static const MessageMap messageMap;
};

// Answers 0. A WM_CLOSE, by which the user closes a window of the real screen, destroys the window.
LRESULT DefWindowProcW(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

// Contexts of the client area. When one ends, the screen shows what it changed.
class CClientDC : public CDC {
public:
    explicit CClientDC(CWnd* window);  // null: the whole screen
};
// The same for a WM_PAINT: the window erases its background first.
class CPaintDC : public CClientDC {
public:
    explicit CPaintDC(CWnd* window);
};

// Count, nest and delete nothing: wrappers live as long as their handle.
void LockTempMaps();
void UnlockTempMaps();

// Screen pixels. The window under the new place gets a WM_MOUSEMOVE; reading may fail.
BOOL GetCursorPos(POINT* place);
BOOL SetCursorPos(int x, int y);

inline constexpr UINT CS_VREDRAW = 1;
inline constexpr UINT CS_HREDRAW = 2;
inline constexpr UINT CS_DBLCLKS = 8;
using WNDPROC = LRESULT (*)(HWND, UINT, WPARAM, LPARAM);
struct WNDCLASSW {
    UINT style;
    WNDPROC lpfnWndProc;
    int cbClsExtra, cbWndExtra;
    HINSTANCE hInstance;
    HICON hIcon, hCursor;
    HBRUSH hbrBackground;
    const wchar_t* lpszMenuName;
    const wchar_t* lpszClassName;
};
BOOL GetClassInfoW(HINSTANCE instance, const wchar_t* name, WNDCLASSW* out);
BOOL AfxRegisterClass(const WNDCLASSW* windowClass);  // on FALSE the caller throws the resource exception
HINSTANCE AfxGetInstanceHandle();
inline constexpr int IDC_ARROW = 32512;
HICON LoadStandardCursor(int id);

class CWinThread {
public:
    virtual ~CWinThread() = default;
    virtual BOOL PreTranslateMessage(MSG* message);
    CWnd* m_pMainWnd = nullptr;
};
// The thread's object and main window, null until a host sets them.
CWinThread* AfxGetThread();
void AfxSetThread(CWinThread* thread);
CWnd* AfxGetMainWnd();
namespace platform {
// Whether a main window has none any more. It may have deleted itself: only its address is read. Null isn't gone.
bool IsGone(const CWnd* object);
// One that is told here isn't gone before it has had its window.
void AwaitWindow(const CWnd* object);
}  // namespace platform
// Asks the message's window, then its parents; non-zero = taken.
BOOL AfxPreTranslateMessage(MSG* message);

class CFrameWnd : public CWnd {
public:
    virtual BOOL ContinueModal() { return TRUE; }  // TRUE until the host ends the frame's modal state
};
