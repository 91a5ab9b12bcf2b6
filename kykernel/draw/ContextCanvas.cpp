#include "kykernel/draw/ContextCanvas.h"

#include <optional>

namespace kydraw {
std::unique_ptr<CRgn> regionOf(const Outline& outline, const RECT& box) {
    const Points points = truncated(outline);
    auto region = std::make_unique<CRgn>();
    const bool isMade = region->CreatePolygonRgn(points.data(), static_cast<int>(points.size()), ALTERNATE, box);
    return isMade ? std::move(region) : nullptr;
}

Gdiplus::GraphicsPath pathOf(const Outline& outline) {
    std::vector<Gdiplus::PointF> points;
    points.reserve(outline.size() + 1);
    for (const auto& [x, y] : outline) points.push_back({float(x), float(y)});
    points.push_back(points.front());
    Gdiplus::GraphicsPath path;
    path.AddLines(points.data(), static_cast<int>(points.size()));
    return path;
}

void addPolygons(KyDrawCDC& target, std::span<const Outline> polygons) {
    for (const Outline& polygon : polygons) {
        const Points points = platform::rounded(polygon);
        target.MoveToDC(points.back().x, points.back().y);
        for (const POINT& p : points) target.LineToDC(p.x, p.y);
    }
}

void drawPath(KyDrawCDC& target, std::span<const POINT> down, COLORREF colour, int width) {
    CPen pen(PS_SOLID, width, colour);
    CPen* const before = target.SelectPen(&pen);
    target.MoveToDC(down[0].x, down[0].y);
    for (const POINT& p : down.subspan(1)) target.LineToDC(p.x, p.y);
    target.SelectPen(before);
}

// What areas of the colour are filled with, for the length of a scope.
class ContextCanvas::AreaBrush {
public:
    AreaBrush(const ContextCanvas& canvas, Ky::stuPixel colour, std::optional<COLORREF> solid = std::nullopt)
        : dc_(*canvas.target_.GetCDC()), pattern_(canvas.pattern_) {
        if (!pattern_) {
            solid_.CreateSolidBrush(solid.value_or(canvas.penColour(colour)));
            return;
        }
        set_ = dc_.SetBkColor(colour.colourRef());
        clear_ = dc_.SetTextColor(canvas.gapColour(colour));
    }
    AreaBrush(const AreaBrush&) = delete;
    AreaBrush& operator=(const AreaBrush&) = delete;
    ~AreaBrush() {
        if (!pattern_) return;
        dc_.SetBkColor(set_);
        dc_.SetTextColor(clear_);
    }
    operator CBrush*() { return pattern_ ? pattern_ : &solid_; }

private:
    CDC& dc_;
    CBrush* const pattern_;
    CBrush solid_;
    COLORREF set_ = 0, clear_ = 0;  // what the context had for the pattern's bits
};

// Brush and pen in the target for the length of a scope; without an edge the area is the brush's alone.
class ContextCanvas::Tools {
public:
    Tools(const ContextCanvas& canvas, Ky::stuPixel colour, bool hasEdge)
        : target_(canvas.target_), brush_(canvas, colour) {
        oldBrush_ = target_.SelectBrush(brush_);
        if (hasEdge) {
            canvas.pattern_ ? pen_.CreatePen(PS_SOLID, 1, *canvas.pattern_)
                            : pen_.CreatePen(PS_SOLID, 1, canvas.penColour(colour));
            oldPen_ = target_.SelectPen(&pen_);
        } else {
            oldPen_ = static_cast<CPen*>(target_.SelectStockObject(NULL_PEN));
        }
    }
    Tools(const Tools&) = delete;
    Tools& operator=(const Tools&) = delete;
    ~Tools() {
        target_.SelectBrush(oldBrush_);
        // Not SelectPen, with which a blinking target selects nothing: it would be left without a pen.
        target_.SelectObject(oldPen_);
    }

private:
    KyDrawCDC& target_;
    AreaBrush brush_;
    CPen pen_;
    CBrush* oldBrush_;
    CPen* oldPen_;
};

void ContextCanvas::polygon(std::span<const POINT> down, Ky::stuPixel colour, bool hasEdge) {
    const Tools tools(*this, colour, hasEdge);
    target_.Polygon(down.data(), static_cast<int>(down.size()));
}

void ContextCanvas::area(const SolidArea& area) {
    const std::unique_ptr<CRgn> region = regionOf(area);
    if (!region) return;
    AreaBrush brush(*this, area.colour, area.erases ? std::optional(area.ground) : std::nullopt);
    target_.FillRgn(*region, brush);
}
std::unique_ptr<CRgn> ContextCanvas::regionOf(const SolidArea& area) const {
    constexpr int kEmpty = 1;
    const RECT& box = area.box();
    // Areas side by side may share the pixels of thin parts, and XOR takes away what is painted twice.
    if (const platform::Thin thin = isXor() ? platform::Thin{} : area.thin(); thin.areKept) {
        // Whole points, as for thick areas: gaps would show between those that share an edge.
        std::vector<Outline> loops;
        for (const Outline& loop : area.loops) loops.push_back(outlineOf(truncated(loop)));
        auto region = std::make_unique<CRgn>();
        return region->CreateFiguresRgn(loops, platform::Fill::holes, box, thin) ? std::move(region) : nullptr;
    }
    auto region = kydraw::regionOf(area.loops[0], box);
    for (const Outline& outline : area.loops.subspan(1)) {
        const auto hole = kydraw::regionOf(outline, box);
        if (!region || !hole) continue;
        auto rest = std::make_unique<CRgn>();
        rest->CreateRectRgn(0, 0, 1, 1);
        const int left = rest->CombineRgn(region.get(), hole.get(), RGN_DIFF);
        if (left == kEmpty && area.isFar) return nullptr;  // the view shows only the inside of the hole
        // Else a hole that covers the whole area is left out: it is a fault of the drawing.
        if (left > kEmpty) region = std::move(rest);
    }
    return region;
}

void ContextCanvas::character(const Contours& down, Ky::stuPixel colour) {
    target_.BeginPath();
    for (std::size_t i = 0; i < down.size(); ++i) target_.PolyBezier(down[i].data(), static_cast<int>(down[i].size()));
    fillPath(colour, true);
}
void ContextCanvas::cutCharacter(std::span<const Outline> down, Ky::stuPixel colour) {
    target_.BeginPath();
    addPolygons(target_, down);
    fillPath(colour, false);
}
void ContextCanvas::fillPath(Ky::stuPixel colour, bool hasEdge) {
    target_.EndPath();
    const Tools tools(*this, colour, hasEdge);
    const int mode = target_.SetPolyFillMode(WINDING);
    hasEdge ? target_.StrokeAndFillPath() : target_.FillPath();
    target_.SetPolyFillMode(mode);
}

void blendArea(Gdiplus::Graphics& graphics, const SolidArea& area) {
    const bool isOpaque = area.alpha == 255;
    const Gdiplus::SolidBrush brush(platform::pixelOf(area.fillColour()) | static_cast<DWORD>(area.alpha) << 24);
    const bool isPenned = isOpaque && (area.isLine() || area.isHead());
    // Transparent areas side by side would show the pixels that they share.
    graphics.FillPixels(&brush, area.loops, platform::Fill::holes,
                        isOpaque && !isPenned ? area.thin() : platform::Thin{});
    if (area.isOutlined)
        outline(graphics, area.loops.first(1), area.outlineColour());
    else if (isOpaque ? isPenned : area.isSliver())
        outline(graphics, area.loops.first(1), area.fillColour());
}
void outline(Gdiplus::Graphics& graphics, std::span<const Outline> loops, COLORREF colour, double width) {
    // The mitres of a wider pen would stick out of the tips of arrowheads.
    const Gdiplus::Pen pen(Ky::stuPixel(platform::pixelOf(colour)).opaque(), static_cast<float>(width),
                           width > 1 ? Gdiplus::Pen::round : Gdiplus::Pen::mitred);
    for (Outline closed : loops) {
        closed.push_back(closed.front());
        graphics.DrawStroke(&pen, closed);
    }
}
}  // namespace kydraw
