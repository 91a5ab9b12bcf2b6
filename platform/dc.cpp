#include "platform/dc.h"

#include <algorithm>

#include "platform/context.h"
#include "platform/screen.h"
#include "platform/test.h"

using platform::Area;
using platform::Dashes;
using platform::Fill;
using platform::Ink;
using platform::Mix;
using platform::Path;
using platform::pixelOf;
using platform::Surface;
using platform::to_int;

namespace {
// The layer's own objects. They are there as long as the process.
struct Stock {
    std::shared_ptr<PenObject> blackPen = std::make_shared<PenObject>(PS_SOLID, 1, COLORREF{0});
    std::shared_ptr<PenObject> noPen = std::make_shared<PenObject>(PS_NULL, 1, COLORREF{0});
    std::shared_ptr<BrushObject> whiteBrush = std::make_shared<BrushObject>(COLORREF{0xFFFFFF});
    std::shared_ptr<BrushObject> noBrush = std::make_shared<BrushObject>(std::monostate());
    std::shared_ptr<BitmapObject> smallestBitmap = std::make_shared<BitmapObject>(1, 1, false, platform::newPixels(1));
    std::shared_ptr<PaletteObject> palette = std::make_shared<PaletteObject>();
};
const Stock& stock() {
    static const auto& objects = *new Stock;
    return objects;
}
}  // namespace

// ---- What stands behind the handle

ContextObject::ContextObject(std::shared_ptr<BitmapObject> picture, std::function<void(const RECT&)> whenDone)
    : bitmap(std::move(picture)),
      pen(stock().blackPen),
      brush(stock().whiteBrush),
      palette(stock().palette),
      whenDone_(std::move(whenDone)) {}

ContextObject::~ContextObject() {
    if (owner) owner->m_hDC = nullptr;
    if (wrapper) wrapper->m_hDC = nullptr;
    if (changed_.left < changed_.right && changed_.top < changed_.bottom) whenDone_(changed_);
}

const Surface& ContextObject::surface() const {
    static constexpr Surface none;
    return bitmap ? bitmap->surface : none;
}

void ContextObject::touch(const RECT& rect) {
    if (!isWatched()) return;
    const RECT seen = platform::overlap(rect, {0, 0, surface().width, surface().height});
    if (seen.left >= seen.right || seen.top >= seen.bottom) return;
    if (changed_ == RECT{}) changed_ = seen;
    changed_ = {std::min(changed_.left, seen.left), std::min(changed_.top, seen.top),
                std::max(changed_.right, seen.right), std::max(changed_.bottom, seen.bottom)};
}

std::shared_ptr<GdiObject> ContextObject::select(std::shared_ptr<GdiObject> object) {
    // Makes the wrapper that a later call may have to return. Destructors take objects out of contexts again, and must
    // not need memory for it. What only a handle refers to has no wrapper.
    const auto prepare = [&](const std::shared_ptr<GdiObject>& o) {
        if (o && !o->handle) lasting(o);
    };
    const auto into = [&]<class Object>(std::shared_ptr<Object>& place) -> std::shared_ptr<GdiObject> {
        prepare(object);
        prepare(place);
        return std::exchange(place, std::static_pointer_cast<Object>(object));
    };
    switch (object->resource) {
        case platform::Resource::pen:
            return into(pen);
        case platform::Resource::brush:
            return into(brush);
        case platform::Resource::palette:
            return into(palette);
        case platform::Resource::bitmap:
            return isMemory ? into(bitmap) : nullptr;
        case platform::Resource::font:
            if (!font) font = platform::stockFont();
            return into(font);
        default:
            return nullptr;
    }
}

CGdiObject* ContextObject::lasting(const std::shared_ptr<GdiObject>& object) {
    if (!object || object->owner) return object ? object->owner : nullptr;
    std::unique_ptr<CGdiObject>& wrapper = wrappers_[object.get()];
    if (!wrapper) {
        wrapper = object->newWrapper();
        wrapper->object_ = object;
    }
    return wrapper.get();
}

// ---- Painting with the selected pen and brush

namespace {
// The ink of a brush or a pen. The set bits of a pattern have the context's background colour, and the clear ones its
// text colour.
class PaintInk {
public:
    PaintInk(const BrushObject::Paint& paint, const ContextObject& dc, Mix mix) : paints_(paint.index() != 0) {
        ink_.mix = mix;
        if (const auto* colour = std::get_if<COLORREF>(&paint)) ink_.colour = pixelOf(*colour);
        if (const auto* pattern = std::get_if<BrushObject::Pattern>(&paint)) {
            const DWORD set = pixelOf(dc.background), clear = pixelOf(dc.text);
            std::ranges::transform(*pattern, pixels_, [=](bool isSet) { return isSet ? set : clear; });
            ink_.tile = &tile_;
        }
    }
    PaintInk(const PaintInk&) = delete;
    explicit operator bool() const { return paints_; }
    const Ink& operator*() const { return ink_; }

private:
    bool paints_;
    DWORD pixels_[64];
    const Surface tile_{pixels_, 8, 8, 8};
    Ink ink_;
};

// Tells the context which of its pixels a pen may have changed.
template <class Points>
void touch(ContextObject& dc, const Points& points) {
    if (!dc.isWatched() || std::empty(points)) return;
    const auto [left, right] = std::ranges::minmax(points, {}, [](const auto& p) { return p.x; });
    const auto [top, bottom] = std::ranges::minmax(points, {}, [](const auto& p) { return p.y; });
    const double margin = dc.pen->width + 1.0;
    dc.touch({to_int(left.x - margin), to_int(top.y - margin), to_int(right.x + margin), to_int(bottom.y + margin)});
}
RECT placed(int x, int y, int w, int h) { return {x, y, to_int(double(x) + w), to_int(double(y) + h)}; }

constexpr Dashes newDots{3, 3};
// The pattern that a dotted pen goes on with; null for every other pen, which leaves it where it was.
Dashes* dotted(const ContextObject& dc, Dashes& dots) {
    return dc.pen->style == PS_DOT && dc.pen->width == 1 ? &dots : nullptr;
}

void stroke(ContextObject& dc, std::span<const POINT> points, Dashes* dots = nullptr) {
    const PaintInk ink(dc.pen->paint, dc, dc.mix);
    if (dc.pen->style == PS_NULL || !ink) return;
    Dashes own = newDots;
    drawLines(dc.surface(), dc.clipArea(), points, dc.pen->width, *ink, dotted(dc, dots ? *dots : own));
    touch(dc, points);
}

void fill(const ContextObject& dc, std::span<const POINT> polygon, const Ink& ink) {
    fillPolygon(dc.surface(), dc.clipArea(), polygon, dc.fill, ink);
}
void fill(const ContextObject& dc, std::span<const platform::Figure> figures, const Ink& ink) {
    fillFigures(dc.surface(), dc.clipArea(), figures, dc.fill, ink);
}

using Edges = std::vector<std::vector<POINT>>;
void addClosed(Edges& edges, std::vector<POINT> points) {
    points.erase(std::unique(points.begin(), points.end()), points.end());  // a curve has several steps on a pixel
    points.push_back(points.front());
    edges.push_back(std::move(points));
}

// Of a polygon's corners or a path's figures, the pen takes the pixels of the edges, the brush the rest.
template <class Shape>
void fillAndStroke(ContextObject& dc, Shape shape, const Edges& edges) {
    const PaintInk brush(dc.brush->paint, dc, dc.mix);
    if (dc.mix == Mix::copy || edges.empty()) {
        if (brush) fill(dc, shape, *brush);
        for (const auto& edge : edges) stroke(dc, edge);
        return;
    }
    const RECT box{0, 0, dc.surface().width, dc.surface().height};
    std::vector<platform::Run> runs;
    for (const auto& edge : edges) {
        Dashes dots = newDots;
        addLines(runs, box, edge, dc.pen->width, dotted(dc, dots));
    }
    const Area edge(std::move(runs));
    if (brush) fillArea(dc.surface(), dc.clipArea(), Area::of(shape, dc.fill, box).without(edge), *brush);
    if (const PaintInk pen(dc.pen->paint, dc, dc.mix); pen) fillArea(dc.surface(), dc.clipArea(), edge, *pen);
}

void paint(ContextObject& dc, const Path& path, bool withPen) {
    const std::vector<platform::Figure> figures = path.figures();
    Edges edges;
    for (const platform::Figure& figure : figures) {
        if (withPen && dc.pen->style != PS_NULL) addClosed(edges, rounded(figure));
        touch(dc, figure);
    }
    fillAndStroke(dc, std::span(figures), edges);
}

// Paints the finished path and uses it up.
BOOL paintPath(HDC dc, bool withPen) {
    if (!dc || !dc->path || dc->isRecording) return FALSE;
    paint(*dc, *std::exchange(dc->path, std::nullopt), withPen);
    return TRUE;
}
}  // namespace

// ---- The context as a class

CDC::~CDC() {
    if (m_hDC && m_hDC->owner == this) DeleteDC();
}
BOOL CDC::CreateCompatibleDC(CDC*) {
    const auto dc = new ContextObject(stock().smallestBitmap);
    dc->isMemory = true;
    Attach(dc);
    return TRUE;
}
void CDC::Attach(HDC dc) {
    DeleteDC();
    m_hDC = dc;
    if (dc) dc->owner = this;
}
BOOL CDC::DeleteDC() {
    if (!m_hDC) return FALSE;
    delete m_hDC;  // which clears m_hDC
    return TRUE;
}
CDC* CDC::FromHandle(HDC dc) {
    if (!dc || dc->owner) return dc ? dc->owner : nullptr;
    if (!dc->wrapper) {
        dc->wrapper = std::make_unique<CDC>();
        dc->wrapper->m_hDC = dc;
    }
    return dc->wrapper.get();
}

HDC GetDC(HWND) { return new ContextObject(nullptr); }
int ReleaseDC(HWND, HDC dc) {
    delete dc;
    return dc != nullptr;
}

int CDC::GetDeviceCaps(int index) const {
    if (!m_hDC) return 0;
    if (const auto fixed = m_hDC->caps.find(index); fixed != m_hDC->caps.end()) return fixed->second;
    const Surface& surface = m_hDC->surface();
    if (index == HORZRES) return m_hDC->isMemory ? surface.width : platform::CurrentScreen().size().cx;
    if (index == VERTRES) return m_hDC->isMemory ? surface.height : platform::CurrentScreen().size().cy;
    return 0;
}
void CDC::SetDeviceCaps(int index, int value) {
    if (m_hDC) m_hDC->caps[index] = value;
}

CGdiObject* CDC::select(CGdiObject* object) {
    return m_hDC && object && object->object_ ? m_hDC->lasting(m_hDC->select(object->object_)) : nullptr;
}
CPen* CDC::SelectObject(CPen* pen) { return static_cast<CPen*>(select(pen)); }
CBrush* CDC::SelectObject(CBrush* brush) { return static_cast<CBrush*>(select(brush)); }
CBitmap* CDC::SelectObject(CBitmap* bitmap) { return static_cast<CBitmap*>(select(bitmap)); }
HGDIOBJ CDC::SelectObject(HGDIOBJ object) { return ::SelectObject(m_hDC, object); }
HGDIOBJ SelectObject(HDC dc, HGDIOBJ object) {
    if (!dc || !object) return nullptr;
    return dc->select(object->shared_from_this()).get();  // valid though its maker may have deleted it already
}
CGdiObject* CDC::SelectStockObject(int index) {
    if (!m_hDC || (index != NULL_PEN && index != NULL_BRUSH)) return nullptr;
    return m_hDC->lasting(index == NULL_PEN ? m_hDC->select(stock().noPen) : m_hDC->select(stock().noBrush));
}
UINT CDC::RealizePalette() { return 0; }

CPoint CDC::MoveTo(int x, int y) {
    if (!m_hDC) return {};
    m_hDC->dots.place = 0;
    if (m_hDC->isRecording) m_hDC->path->endFigure();
    return std::exchange(m_hDC->position, POINT{x, y});
}
BOOL CDC::LineTo(int x, int y) {
    if (!m_hDC) return FALSE;
    const POINT from = std::exchange(m_hDC->position, POINT{x, y}), line[] = {from, {x, y}};
    if (m_hDC->isRecording)
        m_hDC->path->line(from, {x, y});
    else
        stroke(*m_hDC, line, &m_hDC->dots);
    return TRUE;
}
BOOL CDC::Polyline(const POINT* points, int n) {
    if (!m_hDC || !points || n < 2) return FALSE;
    if (m_hDC->isRecording)
        m_hDC->path->polyline({points, points + n});
    else
        stroke(*m_hDC, {points, points + n});
    return TRUE;
}
BOOL CDC::PolyBezier(const POINT* points, int n) {
    if (!m_hDC || !points || n < 4 || n % 3 != 1) return FALSE;
    if (m_hDC->isRecording) {
        m_hDC->path->curves({points, points + n});
    } else {
        Path path;
        path.curves({points, points + n});
        stroke(*m_hDC, rounded(path.figures().front()));
    }
    return TRUE;
}
BOOL CDC::Polygon(const POINT* points, int n) {
    if (!m_hDC || !points || n < 2) return FALSE;
    const std::span corners(points, n);
    if (m_hDC->isRecording) {
        m_hDC->path->polygon(corners);
    } else {
        Edges edges;
        if (m_hDC->pen->style != PS_NULL) addClosed(edges, {points, points + n});
        fillAndStroke(*m_hDC, corners, edges);
        touch(*m_hDC, corners);
    }
    return TRUE;
}
BOOL CDC::Ellipse(int x1, int y1, int x2, int y2) {
    if (!m_hDC || x1 == x2 || y1 == y2) return FALSE;
    const RECT box{std::min(x1, x2), std::min(y1, y2), std::max(x1, x2) - 1, std::max(y1, y2) - 1};
    if (m_hDC->isRecording) {
        m_hDC->path->ellipse(box);
    } else {
        Path path;
        path.ellipse(box);
        paint(*m_hDC, path, true);
    }
    return TRUE;
}
COLORREF CDC::SetPixel(int x, int y, COLORREF colour) {
    if (!m_hDC) return 0;
    drawLine(m_hDC->surface(), m_hDC->clipArea(), {x, y}, {x, y}, {pixelOf(colour)});
    touch(*m_hDC, std::initializer_list<POINT>{{x, y}});
    return colour;
}

int CDC::GetROP2() const {
    if (!m_hDC) return 0;
    return m_hDC->mix == Mix::exclusive ? R2_XORPEN : R2_COPYPEN;
}
int CDC::SetROP2(int mode) {
    const int before = GetROP2();
    if (m_hDC) m_hDC->mix = mode == R2_XORPEN ? Mix::exclusive : Mix::copy;
    return before;
}
COLORREF CDC::SetBkColor(COLORREF colour) { return m_hDC ? std::exchange(m_hDC->background, colour) : 0; }
COLORREF CDC::SetTextColor(COLORREF colour) { return m_hDC ? std::exchange(m_hDC->text, colour) : 0; }
COLORREF CDC::GetBkColor() const { return m_hDC ? m_hDC->background : 0; }
int CDC::GetPolyFillMode() const { return m_hDC ? m_hDC->fill == Fill::winding ? WINDING : ALTERNATE : 0; }
int CDC::SetPolyFillMode(int mode) {
    const int before = GetPolyFillMode();
    if (m_hDC) m_hDC->fill = mode == WINDING ? Fill::winding : Fill::alternate;
    return before;
}

void CDC::FillRect(const RECT* rect, CBrush* brush) {
    const HBRUSH with = brush ? *brush : HBRUSH{};
    if (!m_hDC || !rect || !with) return;
    if (const PaintInk ink(with->paint, *m_hDC, Mix::copy); ink)
        fillRect(m_hDC->surface(), m_hDC->clipArea(), *rect, *ink);
    m_hDC->touch(*rect);
}
void CDC::FillSolidRect(const RECT* rect, COLORREF colour) {
    if (!m_hDC || !rect) return;
    fillRect(m_hDC->surface(), m_hDC->clipArea(), *rect, {pixelOf(colour)});
    m_hDC->touch(*rect);
}
BOOL FillRgn(HDC dc, HRGN region, HBRUSH brush) {
    if (!dc || !region || !brush) return FALSE;
    if (const PaintInk ink(brush->paint, *dc, dc->mix); ink)
        fillArea(dc->surface(), dc->clipArea(), region->area, *ink);
    dc->touch(region->area.bounds());
    return TRUE;
}
BOOL CDC::FillRgn(CRgn* region, CBrush* brush) { return region && brush ? ::FillRgn(m_hDC, *region, *brush) : FALSE; }
int CDC::SelectClipRgn(CRgn* region) {
    if (!m_hDC) return 0;
    const HRGN handle = region ? *region : HRGN{};
    m_hDC->clip = handle ? std::optional(handle->area) : std::nullopt;
    return handle ? handle->shape() : 2;
}
BOOL CDC::GetClipRgn(CRgn* region) const {
    if (!m_hDC || !m_hDC->clip || !region->CreateRectRgn(0, 0, 0, 0)) return FALSE;
    static_cast<HRGN>(*region)->area = *m_hDC->clip;
    return TRUE;
}
BOOL CDC::RectVisible(const RECT* rect) const {
    if (!m_hDC || !m_hDC->clip) return TRUE;
    RECT part = *rect;
    m_hDC->clip->limit(part);
    return !platform::isEmpty(part);
}

BOOL CDC::BeginPath() {
    if (!m_hDC) return FALSE;
    m_hDC->path.emplace();
    return m_hDC->isRecording = true;
}
BOOL CDC::EndPath() { return m_hDC && std::exchange(m_hDC->isRecording, false); }
BOOL CDC::FillPath() { return paintPath(m_hDC, false); }
BOOL CDC::StrokeAndFillPath() { return paintPath(m_hDC, true); }
int CDC::GetPath(POINT* points, BYTE* types, int size) const {
    if (!m_hDC || !m_hDC->path || m_hDC->isRecording) return 0;
    const std::vector<POINT> made = rounded(m_hDC->path->points());
    const int n = static_cast<int>(made.size());
    if (size == 0) return n;
    if (size < n || !points || !types) return 0;
    std::ranges::copy(made, points);
    std::ranges::copy(m_hDC->path->types(), types);
    return n;
}

BOOL BitBlt(HDC target, int x, int y, int w, int h, HDC source, int sx, int sy, DWORD rop) {
    if (!target || !source || rop != SRCCOPY) return FALSE;
    copyPixels(target->surface(), target->clipArea(), x, y, w, h, source->surface(), sx, sy);
    target->touch(placed(x, y, w, h));
    return TRUE;
}
BOOL CDC::BitBlt(int x, int y, int w, int h, CDC* source, int sx, int sy, DWORD rop) {
    return ::BitBlt(m_hDC, x, y, w, h, source ? source->m_hDC : nullptr, sx, sy, rop);
}
BOOL TransparentBlt(HDC target, int x, int y, int w, int h, HDC source, int sx, int sy, int sw, int sh, UINT key) {
    if (!target || !source || w != sw || h != sh) return FALSE;
    const DWORD left = pixelOf(key);
    copyPixels(target->surface(), target->clipArea(), x, y, w, h, source->surface(), sx, sy, &left);
    target->touch(placed(x, y, w, h));
    return TRUE;
}

int CDC::GetMapMode() const { return m_hDC ? m_hDC->mapMode : 0; }
int CDC::SetMapMode(int mode) { return m_hDC ? std::exchange(m_hDC->mapMode, mode) : 0; }
SIZE CDC::GetWindowExt() const { return m_hDC ? m_hDC->windowExt : SIZE{}; }
SIZE CDC::SetWindowExt(int cx, int cy) { return m_hDC ? std::exchange(m_hDC->windowExt, SIZE{cx, cy}) : SIZE{}; }
SIZE CDC::GetViewportExt() const { return m_hDC ? m_hDC->viewportExt : SIZE{}; }
SIZE CDC::SetViewportExt(int cx, int cy) { return m_hDC ? std::exchange(m_hDC->viewportExt, SIZE{cx, cy}) : SIZE{}; }

Surface platform::test::picture(HDC dc) { return dc ? dc->surface() : Surface{}; }
