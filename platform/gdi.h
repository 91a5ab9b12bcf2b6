// Pens, brushes, bitmaps, regions and palettes: the objects that a device context draws with.
#pragma once
#include <memory>

#include "platform/surface.h"

class CDC;

// What the handles point at. A context keeps a selected object alive, so deleting it early does no harm.
struct GdiObject;

inline constexpr int PS_SOLID = 0;
inline constexpr int PS_DOT = 2;
inline constexpr int NULL_BRUSH = 5;
inline constexpr int NULL_PEN = 8;
inline constexpr int ALTERNATE = 1;
inline constexpr int WINDING = 2;
inline constexpr int RGN_DIFF = 4;
inline constexpr int COLOR_WINDOW = 5;
inline constexpr int COLOR_BTNFACE = 15;
inline constexpr DWORD BI_RGB = 0;
inline constexpr UINT DIB_RGB_COLORS = 0;

class CGdiObject {
public:
    CGdiObject() = default;
    CGdiObject(const CGdiObject&) = delete;
    CGdiObject& operator=(const CGdiObject&) = delete;
    virtual ~CGdiObject();
    BOOL DeleteObject();
    HGDIOBJ GetSafeHandle() const;

protected:
    std::shared_ptr<GdiObject> object_;
    friend class CDC;
};

class CPen : public CGdiObject {
public:
    CPen() = default;
    CPen(int style, int width, COLORREF colour);
    BOOL CreatePen(int style, int width, COLORREF colour);  // width 0 or less counts as 1
};

class CBitmap : public CGdiObject {
public:
    CBitmap() = default;
    // 8 x 8, one plane, one bit, one 16-bit word a row.
    BOOL CreateBitmap(int w, int h, UINT planes, UINT bits, const void* data);
    // All zero; FALSE when a side is below 1 or memory is short.
    BOOL CreateCompatibleBitmap(CDC* model, int w, int h);
    operator HBITMAP() const;
};

class CBrush : public CGdiObject {
public:
    CBrush() = default;
    explicit CBrush(COLORREF colour);
    BOOL CreateSolidBrush(COLORREF colour);
    BOOL CreatePatternBrush(CBitmap* pattern);  // keeps a copy
    operator HBRUSH() const;
};

class CRgn : public CGdiObject {
public:
    CRgn() = default;
    BOOL CreatePolygonRgn(const POINT* points, int n, int mode);
    BOOL CreateRectRgn(int left, int top, int right, int bottom);
    // RGN_DIFF: a without b. 0 error (the region is as before), 1 empty, 2 one rectangle, 3 any other.
    int CombineRgn(const CRgn* a, const CRgn* b, int mode);
    operator HRGN() const;
};

struct BITMAPINFOHEADER {
    DWORD biSize;
    LONG biWidth;
    LONG biHeight;  // positive: rows bottom-up
    WORD biPlanes;
    WORD biBitCount;
    DWORD biCompression;
    DWORD biSizeImage;
    LONG biXPelsPerMeter;
    LONG biYPelsPerMeter;
    DWORD biClrUsed;
    DWORD biClrImportant;
};
struct BITMAP {
    LONG bmType;
    LONG bmWidth;
    LONG bmHeight;
    LONG bmWidthBytes;
    WORD bmPlanes;
    WORD bmBitsPixel;
    void* bmBits;
};
// 32 bits, all zero, a row is width pixels; null on failure.
HBITMAP CreateDIBSection(HDC none, const BITMAPINFOHEADER* header, UINT usage, void** bits, void* section,
                         DWORD offset);
// Width, height and pixel address really made.
int GetObjectW(HBITMAP bitmap, int size, void* out);
BOOL DeleteObject(HGDIOBJ object);

DWORD GetSysColor(int index);
HBRUSH GetSysColorBrush(int index);
HPALETTE CreateHalftonePalette(HDC dc);
HPALETTE SelectPalette(HDC dc, HPALETTE palette, BOOL background);
