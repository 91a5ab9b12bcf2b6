/*
 * Creates the objects that drawing uses and settles who keeps each of them alive. Apart from the
 * system brushes, they come from makeObject, which may refuse. The result goes either to own,
 * which ties it to a wrapper, or to toHandle, which lets it hold itself until the free
 * DeleteObject. Bitmaps get their 32-bit pixels through newBitmap, while regions wrap an Area that
 * CombineRgn replaces in place. System colours and their brushes sit in static maps that last as
 * long as the process.
 */
#include "platform/gdi.h"

#include <cstring>
#include <map>

#include "platform/context.h"
#include "platform/test.h"

using platform::Area;

CGdiObject::~CGdiObject() { DeleteObject(); }

BOOL CGdiObject::DeleteObject() {
    if (!object_) return FALSE;
    // The object can outlive this wrapper while a context has it selected, so it must not keep
    // pointing here. A different owner is left alone.
    if (object_->owner == this) object_->owner = nullptr;
    object_.reset();
    return TRUE;
}

BOOL CGdiObject::own(std::shared_ptr<GdiObject> object) {
    // The old object goes even when the new one is null, so a failed Create call leaves the
    // wrapper empty.
    DeleteObject();
    object_ = std::move(object);
    if (object_) object_->owner = this;
    return object_ != nullptr;
}

// Emptying the handle may drop the last reference and destroy the object within this call, so the
// caller must not use the pointer afterwards unless something else holds the object.
BOOL DeleteObject(HGDIOBJ object) {
    if (!object) return FALSE;
    // False when an object of the caller, or the layer itself, owns it.
    return std::exchange(object->handle, nullptr) != nullptr;
}

std::unique_ptr<CGdiObject> PenObject::newWrapper() const { return std::make_unique<CPen>(); }
std::unique_ptr<CGdiObject> BrushObject::newWrapper() const { return std::make_unique<CBrush>(); }
std::unique_ptr<CGdiObject> BitmapObject::newWrapper() const { return std::make_unique<CBitmap>(); }
std::unique_ptr<CGdiObject> RegionObject::newWrapper() const { return std::make_unique<CRgn>(); }
std::unique_ptr<CGdiObject> PaletteObject::newWrapper() const { return std::make_unique<CGdiObject>(); }

BOOL CPen::CreatePen(int style, int width, COLORREF colour) { return own(makeObject<PenObject>(style, width, colour)); }
BOOL CPen::CreatePen(int style, int width, const CBrush& brush) {
    const HBRUSH from = brush;
    return own(from ? makeObject<PenObject>(style, width, from->paint) : nullptr);
}

BitmapObject::BitmapObject(int w, int h, bool bottomUp, platform::PixelBlock memory)
    : GdiObject(kind), pixels(std::move(memory)) {
    // Row 0 is the top of the picture in both layouts. For 4 x 3 pixels stored bottom-up it starts
    // at pixel (3 - 1) * 4 = 8 and the step is -4, so row 2 starts at pixel 0.
    if (pixels) surface = {bottomUp ? pixels.get() + std::size_t(h - 1) * w : pixels.get(), bottomUp ? -w : w, w, h};
}

static std::shared_ptr<BitmapObject> newBitmap(int w, int h, bool bottomUp,
                                               platform::PixelBlock (*allocate)(std::size_t)) {
    if (w < 1 || h < 1) return nullptr;
    auto bitmap = makeObject<BitmapObject>(w, h, bottomUp, allocate(static_cast<std::size_t>(w) * h));
    // An object whose pixels could not be allocated is dropped here, so callers need only test for
    // null.
    return bitmap && bitmap->pixels ? bitmap : nullptr;
}
std::shared_ptr<BitmapObject> newBitmap(int w, int h, bool bottomUp) {
    return newBitmap(w, h, bottomUp, platform::newPixels);
}

BOOL CBitmap::CreateBitmap(int w, int h, UINT planes, UINT bits, const void* data) {
    const auto bitmap = planes == 1 && bits == 1 && data ? newBitmap(w, h) : nullptr;
    if (!bitmap) return own(nullptr);
    // A width of 8 gives 23 / 16 * 2 = 2 bytes, a width of 17 gives 32 / 16 * 2 = 4.
    const std::size_t bytes = (static_cast<std::size_t>(w) + 15) / 16 * 2;  // a row fills whole 16-bit words
    // The leftmost pixel is the highest bit of its byte. For x = 10 byte 1 is shifted left by 2,
    // which brings its bit 0x20 to 0x80. Clear bits need no write, as new pixels are zero.
    for (int y = 0; y < h; ++y)
        for (int x = 0; x < w; ++x)
            if (static_cast<const BYTE*>(data)[y * bytes + x / 8] << x % 8 & 0x80) bitmap->surface.row(y)[x] = 0xFFFFFF;
    return own(bitmap);
}
BOOL CBitmap::CreateCompatibleBitmap(CDC*, int w, int h) { return own(newBitmap(w, h)); }
BOOL CBitmap::CreateCopy(const CDC& picture) {
    const platform::Surface from = picture.GetSafeHdc() ? picture.GetSafeHdc()->surface() : platform::Surface{};
    // The memory needn't be cleared, because the copy below covers the whole size.
    const auto copy = newBitmap(from.width, from.height, false, platform::unclearedPixels);
    if (copy) platform::copyPixels(copy->surface, nullptr, 0, 0, from.width, from.height, from, 0, 0);
    return own(copy);
}

HBITMAP CreateDIBSection(HDC, const BITMAPINFOHEADER* header, UINT, void** bits, void*, DWORD) {
    // The lowest LONG is turned away because std::abs has no positive value for it.
    const bool understood = header && header->biPlanes == 1 && header->biBitCount == 32 &&
                            header->biCompression == BI_RGB && header->biHeight != std::numeric_limits<LONG>::min();
    const HBITMAP bitmap =
        understood ? toHandle(newBitmap(header->biWidth, std::abs(header->biHeight), header->biHeight > 0)) : nullptr;
    // This is the start of the memory, not row 0 of the surface: with a positive height the bottom
    // row comes first. On failure the caller's pointer becomes null.
    if (bits) *bits = bitmap ? bitmap->pixels.get() : nullptr;
    return bitmap;
}

int GetObjectW(HBITMAP bitmap, int size, void* out) {
    if (!bitmap || !out || size < static_cast<int>(sizeof(BITMAP))) return 0;
    const platform::Surface& s = bitmap->surface;
    const BITMAP made{0, s.width, s.height, static_cast<LONG>(s.width * sizeof(DWORD)), 1, 32, bitmap->pixels.get()};
    std::memcpy(out, &made, sizeof made);
    return sizeof made;
}

BOOL CBrush::CreateSolidBrush(COLORREF colour) { return own(makeObject<BrushObject>(colour)); }
BOOL CBrush::CreatePatternBrush(CBitmap* pattern) {
    const HBITMAP bitmap = pattern ? *pattern : HBITMAP{};
    if (!bitmap || bitmap->surface.width < 8 || bitmap->surface.height < 8) return own(nullptr);
    BrushObject::Pattern bits;
    // Any colour but black sets the bit, and the top byte is ignored. Of a larger bitmap only the
    // top left 8 x 8 pixels count.
    for (int i = 0; i < 64; ++i) bits[i] = bitmap->surface.row(i / 8)[i % 8] & 0xFFFFFF;
    return own(makeObject<BrushObject>(bits));
}

BOOL CRgn::CreatePolygonRgn(const POINT* points, int n, int mode, const RECT& box) {
    if (!points || n < 1) return own(nullptr);
    const auto fill = mode == WINDING ? platform::Fill::winding : platform::Fill::alternate;
    return own(makeObject<RegionObject>(Area::of(std::span(points, n), fill, box)));
}
BOOL CRgn::CreateFiguresRgn(std::span<const platform::Figure> figures, platform::Fill fill, const RECT& box,
                            const platform::Thin& thin) {
    return own(makeObject<RegionObject>(Area::of(figures, fill, box, thin)));
}
BOOL CRgn::CreateRectRgn(int left, int top, int right, int bottom) {
    return own(makeObject<RegionObject>(
        Area(RECT{std::min(left, right), std::min(top, bottom), std::max(left, right), std::max(top, bottom)})));
}
BOOL CRgn::CreateRectsRgn(std::span<const CRect> rects) {
    std::vector<platform::Run> runs;
    // A rectangle from (2, 5) to (9, 8) adds the rows 5, 6 and 7, each from 2 to 9. One whose
    // bottom isn't below its top adds nothing.
    for (const CRect& r : rects)
        for (int y = r.top; y < r.bottom; ++y) runs.push_back({y, r.left, r.right});
    return own(makeObject<RegionObject>(Area(std::move(runs))));
}
BOOL CRgn::CreateLinesRgn(std::span<const POINT> ends, int width, const RECT& box) {
    std::vector<platform::Run> runs;
    // Points pair up as 0 and 1, 2 and 3, and so on. Of five points the last has no partner and is
    // ignored.
    for (std::size_t i = 1; i < ends.size(); i += 2) platform::addLines(runs, box, ends.subspan(i - 1, 2), width);
    return own(makeObject<RegionObject>(Area(std::move(runs))));
}
int CRgn::CombineRgn(const CRgn* a, const CRgn* b, int mode) {
    const HRGN target = *this;
    const HRGN first = a ? *a : HRGN{}, second = b ? *b : HRGN{};
    if (!target || !first || !second || (mode != RGN_AND && mode != RGN_DIFF)) return 0;
    // The result is built apart from the target, so the target may also be a or b, and a refusal
    // leaves it as it was.
    const auto combined = makeObject<RegionObject>(mode == RGN_AND ? first->area.within(second->area)
                                                                   : first->area.without(second->area));
    if (!combined) return 0;
    // Only the area changes hands. The target object stays the same, so whoever holds its handle
    // sees the new shape.
    std::swap(target->area, combined->area);
    return target->shape();
}
int CRgn::GetRgnBox(RECT* box) const {
    const HRGN region = *this;
    if (!region) return 0;
    *box = region->area.bounds();
    return region->shape();
}
int RegionObject::shape() const { return area.empty() ? 1 : area.isRectangle() ? 2 : 3; }

namespace {
std::map<int, COLORREF>& sysColors() {
    static auto& colors = *new std::map<int, COLORREF>{{COLOR_WINDOW, 0xFFFFFF}, {COLOR_BTNFACE, 0xF0F0F0}};
    return colors;
}
}  // namespace

DWORD GetSysColor(int index) {
    const auto found = sysColors().find(index);
    return found == sysColors().end() ? 0 : found->second;
}
void platform::test::set_sys_color(int index, COLORREF colour) { sysColors()[index] = colour; }

HBRUSH GetSysColorBrush(int index) {
    // The key is the colour, not the index, so indexes of equal colour share a brush. After a
    // colour changes, brushes handed out before stay valid and keep their old paint.
    static auto& brushes = *new std::map<COLORREF, std::shared_ptr<BrushObject>>;
    auto& brush = brushes[GetSysColor(index)];
    // Made without makeObject, so it can't be refused. Its handle member stays null, which is why
    // DeleteObject answers FALSE and leaves it alone.
    if (!brush) brush = std::make_shared<BrushObject>(GetSysColor(index));
    return brush.get();
}

HPALETTE CreateHalftonePalette(HDC) { return toHandle(makeObject<PaletteObject>()); }
HPALETTE SelectPalette(HDC dc, HPALETTE palette, BOOL) { return static_cast<HPALETTE>(SelectObject(dc, palette)); }
