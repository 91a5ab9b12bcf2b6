// Pens, brushes, bitmaps, regions and palettes: the objects that a device context draws with.
#pragma once
#include <array>
#include <memory>
#include <variant>

#include "platform/pixel_block.h"
#include "platform/resource.h"
#include "platform/surface.h"

class CDC;
class CGdiObject;

// What the handles point at. A context keeps a selected object alive, so deleting it early does no harm.
struct GdiObject : std::enable_shared_from_this<GdiObject> {
    explicit GdiObject(platform::Resource r) : resource(r) { platform::count(r); }
    virtual ~GdiObject() { platform::release(resource); }
    // A new CPen, CBrush and so on, without an object. A context holds this object in it when that of the caller is
    // gone.
    virtual std::unique_ptr<CGdiObject> newWrapper() const = 0;

    const platform::Resource resource;
    CGdiObject* owner = nullptr;  // the caller's object that holds this one, if any
    // Points to the object itself while only a plain handle refers to it, and so keeps it until DeleteObject.
    std::shared_ptr<GdiObject> handle;
};

inline constexpr int PS_SOLID = 0;
inline constexpr int PS_DOT = 2;
inline constexpr int PS_NULL = 5;  // paints nothing
inline constexpr int NULL_BRUSH = 5;
inline constexpr int NULL_PEN = 8;
inline constexpr int ALTERNATE = 1;
inline constexpr int WINDING = 2;
inline constexpr int RGN_AND = 1;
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
    HGDIOBJ GetSafeHandle() const { return object_.get(); }

protected:
    // Takes the place of the object held so far; FALSE for null, which leaves none.
    BOOL own(std::shared_ptr<GdiObject> object);

    std::shared_ptr<GdiObject> object_;
    friend class CDC;
    friend struct ContextObject;
};

// A new object of the layer, counted by its kind; null when there is none left.
template <class Object, class... Args>
std::shared_ptr<Object> makeObject(Args&&... args) {
    return platform::refused(Object::kind) ? nullptr : std::make_shared<Object>(std::forward<Args>(args)...);
}
// Turns a new object into one that its handle alone keeps, until DeleteObject; null stays null.
template <class Object>
Object* toHandle(std::shared_ptr<Object> object) {
    if (object) object->handle = object;
    return object.get();
}

struct BitmapObject : GdiObject {
    static constexpr auto kind = platform::Resource::bitmap;
    // w and h at least 1; without pixels when memory is short. See newBitmap.
    BitmapObject(int w, int h, bool bottomUp, platform::PixelBlock memory);
    std::unique_ptr<CGdiObject> newWrapper() const override;
    const platform::PixelBlock pixels;
    platform::Surface surface;
};
// All zero; null when a side is below 1 or memory is short.
std::shared_ptr<BitmapObject> newBitmap(int w, int h, bool bottomUp = false);

class CBitmap : public CGdiObject {
public:
    CBitmap() = default;
    // 8 x 8, one plane, one bit, one 16-bit word a row. Kept as white and black pixels.
    BOOL CreateBitmap(int w, int h, UINT planes, UINT bits, const void* data);
    // All zero; FALSE when a side is below 1 or memory is short.
    BOOL CreateCompatibleBitmap(CDC* model, int w, int h);
    BOOL CreateCopy(const CDC& picture);  // of what the context shows
    operator HBITMAP() const { return static_cast<HBITMAP>(GetSafeHandle()); }
};

struct BrushObject : GdiObject {
    static constexpr auto kind = platform::Resource::brush;
    using Pattern = std::array<bool, 64>;                           // 8 rows from the top, each from the left
    using Paint = std::variant<std::monostate, COLORREF, Pattern>;  // nothing, one colour, or a pattern
    explicit BrushObject(Paint p) : GdiObject(kind), paint(p) {}
    std::unique_ptr<CGdiObject> newWrapper() const override;
    const Paint paint;
};
class CBrush : public CGdiObject {
public:
    CBrush() = default;
    explicit CBrush(COLORREF colour) { CreateSolidBrush(colour); }
    BOOL CreateSolidBrush(COLORREF colour);
    BOOL CreatePatternBrush(CBitmap* pattern);  // keeps a copy
    operator HBRUSH() const { return static_cast<HBRUSH>(GetSafeHandle()); }
};

struct PenObject : GdiObject {
    static constexpr auto kind = platform::Resource::pen;
    PenObject(int s, int w, const BrushObject::Paint& p) : GdiObject(kind), style(s), width(w < 1 ? 1 : w), paint(p) {}
    std::unique_ptr<CGdiObject> newWrapper() const override;
    const int style, width;
    const BrushObject::Paint paint;
};
class CPen : public CGdiObject {
public:
    CPen() = default;
    CPen(int style, int width, COLORREF colour) { CreatePen(style, width, colour); }
    BOOL CreatePen(int style, int width, COLORREF colour);      // width 0 or less counts as 1
    BOOL CreatePen(int style, int width, const CBrush& brush);  // paints as the brush does
};

struct RegionObject : GdiObject {
    static constexpr auto kind = platform::Resource::region;
    explicit RegionObject(platform::Area a) : GdiObject(kind), area(std::move(a)) {}
    std::unique_ptr<CGdiObject> newWrapper() const override;
    int shape() const;  // 1 empty, 2 one rectangle, 3 any other
    platform::Area area;
};
class CRgn : public CGdiObject {
public:
    CRgn() = default;
    // Only what lies in the box.
    BOOL CreatePolygonRgn(const POINT* points, int n, int mode, const RECT& box = platform::Area::everywhere);
    BOOL CreateFiguresRgn(std::span<const platform::Figure> figures, platform::Fill fill, const RECT& box,
                          const platform::Thin& thin);
    BOOL CreateRectRgn(int left, int top, int right, int bottom);
    BOOL CreateRectsRgn(std::span<const CRect> rects);  // all of them together
    // What a pen of that width paints in the box with one line for every two points.
    BOOL CreateLinesRgn(std::span<const POINT> ends, int width, const RECT& box);
    // RGN_AND: what both have. RGN_DIFF: a without b. 0 error (the region is as before), 1 empty, 2 one rectangle, 3
    // any other.
    int CombineRgn(const CRgn* a, const CRgn* b, int mode);
    int GetRgnBox(RECT* box) const;  // the same answers; all 0 for an empty one
    operator HRGN() const { return static_cast<HRGN>(GetSafeHandle()); }
};

struct PaletteObject : GdiObject {
    static constexpr auto kind = platform::Resource::palette;
    PaletteObject() : GdiObject(kind) {}
    std::unique_ptr<CGdiObject> newWrapper() const override;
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
