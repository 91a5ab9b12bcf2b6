#include "kykernel/draw/DcCanvas.h"

namespace kydraw {
// Targets take colour and width from the record of the current unit.
void DcCanvas::begin(const Ky::stuLineGraphProperty& property, Ky::stuPixel colour) {
    property_ = &property;
    if (property.pColor->value == colour.value) return target_.SetLineGraphProperty(&property);
    recoloured_ = property;
    recoloured_.color = colour;
    recoloured_.pColor = &recoloured_.color;
    target_.SetLineGraphProperty(&recoloured_);
}
DcCanvas::~DcCanvas() {
    if (property_) target_.SetLineGraphProperty(property_);
}

void DcCanvas::text(std::span<const POINT> up, Ky::stuPixel colour) {
    const std::unique_ptr<CPen> pen(target_.CreatePen(colour));
    CPen* const before = target_.SelectPen(pen.get());
    if (up.size() > 1) {
        target_.MoveTo(up[0].x, up[0].y);
        for (const POINT& p : up.subspan(1)) target_.LineTo(p.x, p.y);
    }
    target_.SelectPen(before);
}

// All quarters grow side by side: a host that derives its own target gets their lines in this order.
void DcCanvas::thinQuarters(std::span<const Points> up, Ky::stuPixel colour) {
    for (std::size_t i = 1; i < up[0].size(); ++i)
        for (const Points& quarter : up) thin({&quarter[i - 1], 2}, colour);
}

void DcCanvas::area(const SolidArea& area) {
    constexpr int kHostsOwn = 0;  // a target that the host derived itself
    if (target_.GetDrawType() != kHostsOwn) return ContextCanvas::area(area);
    if (area.isHole) return;
    SolidArea opaque = area;
    opaque.alpha = 255;
    opaque.isNarrow = true;  // an outline in its own colour
    opaque.isOutlined = false;
    Gdiplus::Graphics graphics(target_.GetSafeHdc());
    blendArea(graphics, opaque);
}
}  // namespace kydraw
