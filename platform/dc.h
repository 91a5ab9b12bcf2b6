// Device contexts: what draws with the selected pen, brush, font and clip onto a bitmap, a window or the screen.
#pragma once
#include "platform/gdi.h"
#include "platform/text.h"

class CFont;

inline constexpr int HORZRES = 8;
inline constexpr int VERTRES = 10;
inline constexpr int RASTERCAPS = 38;
inline constexpr int RC_PALETTE = 0x100;
inline constexpr int R2_XORPEN = 7;
inline constexpr int R2_COPYPEN = 13;
inline constexpr DWORD SRCCOPY = 0xCC0020;
inline constexpr int MM_TEXT = 1;
inline constexpr int MM_ISOTROPIC = 7;
inline constexpr int MM_ANISOTROPIC = 8;

// A new context: pen black and one pixel wide, brush white, text black, background white, copy mode, alternate fill,
// position and brush origin (0, 0), no clip. Select calls return what was selected, valid as long as the context.
class CDC {
public:
    CDC() = default;
    CDC(const CDC&) = delete;
    CDC& operator=(const CDC&) = delete;
    virtual ~CDC();  // deletes only a context made here
    BOOL CreateCompatibleDC(CDC* model);
    void Attach(HDC dc);  // from now on the context ends with this object
    BOOL DeleteDC();
    HDC GetSafeHdc() const { return m_hDC; }
    // The CDC that owns the handle, else a wrapper that lives as long as the context; never deleted by the caller.
    static CDC* FromHandle(HDC dc);

    // HORZRES and VERTRES are of the bitmap for a memory context, else of the screen. Printing hosts set the page.
    int GetDeviceCaps(int index) const;
    void SetDeviceCaps(int index, int value);

    // Null selects nothing and returns null.
    CPen* SelectObject(CPen* pen);
    CBrush* SelectObject(CBrush* brush);
    CFont* SelectObject(CFont* font);
    CBitmap* SelectObject(CBitmap* bitmap);
    HGDIOBJ SelectObject(HGDIOBJ object);
    virtual CGdiObject* SelectStockObject(int index);
    UINT RealizePalette();

    CPoint MoveTo(int x, int y);  // returns the old position
    CPoint MoveTo(POINT p) { return MoveTo(p.x, p.y); }
    BOOL LineTo(int x, int y);
    BOOL LineTo(POINT p) { return LineTo(p.x, p.y); }
    BOOL Polyline(const POINT* points, int n);
    BOOL Polygon(const POINT* points, int n);
    BOOL Ellipse(int x1, int y1, int x2, int y2);
    BOOL PolyBezier(const POINT* points, int n);  // n = 1 + 3k, else FALSE and nothing
    COLORREF SetPixel(int x, int y, COLORREF colour);

    int GetROP2() const;
    int SetROP2(int mode);
    COLORREF SetBkColor(COLORREF colour);
    COLORREF GetBkColor() const;
    COLORREF SetTextColor(COLORREF colour);
    int GetPolyFillMode() const;
    int SetPolyFillMode(int mode);

    void FillRect(const RECT* rect, CBrush* brush);
    void FillSolidRect(const RECT* rect, COLORREF colour);
    BOOL FillRgn(CRgn* region, CBrush* brush);
    int SelectClipRgn(CRgn* region);      // keeps a copy; null removes it
    BOOL GetClipRgn(CRgn* region) const;  // makes the region a copy of it; FALSE when there is none
    BOOL RectVisible(const RECT* rect) const;

    // Until EndPath, MoveTo, LineTo, Polyline and PolyBezier add to the path and paint nothing.
    BOOL BeginPath();
    BOOL EndPath();
    BOOL FillPath();
    BOOL StrokeAndFillPath();
    // Size 0: the count alone. Types 6 start, 2 line, 4 Bezier, +1 on the last point of a closed figure.
    int GetPath(POINT* points, BYTE* types, int size) const;

    BOOL BitBlt(int x, int y, int w, int h, CDC* source, int sx, int sy, DWORD rop);

    // Stored for measuring text; drawing ignores them.
    int GetMapMode() const;
    int SetMapMode(int mode);
    SIZE GetWindowExt() const;
    SIZE SetWindowExt(int cx, int cy);
    SIZE GetViewportExt() const;
    SIZE SetViewportExt(int cx, int cy);

    CFont* GetCurrentFont() const;
    int GetTextFace(CString& face) const;  // the face really chosen for the selected font
    DWORD GetGlyphOutline(UINT code, UINT format, struct GLYPHMETRICS* metrics, DWORD size, void* buffer,
                          const struct MAT2* matrix) const;

    HDC m_hDC = nullptr;

private:
    CGdiObject* select(CGdiObject* object);
};

// A context of the whole screen; no window needed.
HDC GetDC(HWND none);
int ReleaseDC(HWND none, HDC dc);

HGDIOBJ SelectObject(HDC dc, HGDIOBJ object);
BOOL FillRgn(HDC dc, HRGN region, HBRUSH brush);
BOOL BitBlt(HDC target, int x, int y, int w, int h, HDC source, int sx, int sy, DWORD rop);
// Copies pixels whose red, green and blue differ from the key; equal sizes only.
BOOL TransparentBlt(HDC target, int x, int y, int w, int h, HDC source, int sx, int sy, int sw, int sh, UINT key);
