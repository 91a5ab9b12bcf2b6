// Integer widths, handles, points and rectangles that every layer shares, and the one way from a double to a pixel.
#pragma once
#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <limits>

using BYTE = std::uint8_t;
using WORD = std::uint16_t;
using SHORT = std::int16_t;
using LONG = std::int32_t;
using ULONG = std::uint32_t;
using DWORD = std::uint32_t;
using UINT = std::uint32_t;
using BOOL = std::int32_t;
using COLORREF = std::uint32_t;  // red | green << 8 | blue << 16
using ARGB = std::uint32_t;      // alpha << 24 | red << 16 | green << 8 | blue
using LONGLONG = std::int64_t;
using ULONGLONG = std::uint64_t;
using LRESULT = std::int64_t;
using LPARAM = std::int64_t;
using WPARAM = std::uint64_t;

inline constexpr BOOL TRUE = 1;
inline constexpr BOOL FALSE = 0;

// Opaque handles; null means none. The graphics objects derive from GdiObject (gdi.h), so each passes as an HGDIOBJ.
using HWND = struct WindowObject*;
using HDC = struct ContextObject*;
using HGDIOBJ = struct GdiObject*;
using HBITMAP = struct BitmapObject*;
using HBRUSH = struct BrushObject*;
using HFONT = struct FontObject*;
using HRGN = struct RegionObject*;
using HPALETTE = struct PaletteObject*;
using HICON = struct IconObject*;
using HINSTANCE = struct ModuleObject*;

struct POINT {
    LONG x, y;
    friend bool operator==(const POINT&, const POINT&) = default;
};
struct CPoint : POINT {
    CPoint() : POINT{} {}
    CPoint(int px, int py) : POINT{px, py} {}
    CPoint(const POINT& p) : POINT(p) {}
};

// The right and the bottom edge do not belong to the rectangle.
struct RECT {
    LONG left, top, right, bottom;
    friend bool operator==(const RECT&, const RECT&) = default;
};
struct CRect : RECT {
    CRect() : RECT{} {}
    CRect(int l, int t, int r, int b) : RECT{l, t, r, b} {}
    CRect(const RECT& r) : RECT(r) {}
    int Width() const { return right - left; }
    int Height() const { return bottom - top; }
};

struct SIZE {
    LONG cx, cy;
};

constexpr COLORREF RGB(unsigned red, unsigned green, unsigned blue) { return red | green << 8 | blue << 16; }

namespace platform {
// Truncates toward zero; what lies outside 32 bits becomes the nearest end, not-a-number becomes 0.
inline int to_int(double v) {
    if (v > -2147483649.0 && v < 2147483648.0) return static_cast<int>(v);
    if (v != v) return 0;
    return v < 0 ? std::numeric_limits<int>::min() : std::numeric_limits<int>::max();
}

inline bool contains(const RECT& r, POINT p) {
    return p.x >= r.left && p.x < r.right && p.y >= r.top && p.y < r.bottom;
}
inline bool isEmpty(const RECT& r) { return r.left >= r.right || r.top >= r.bottom; }
// Of rectangles that are apart or only touch, one without an area.
inline RECT overlap(const RECT& a, const RECT& b) {
    return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right), std::min(a.bottom, b.bottom)};
}
}  // namespace platform
