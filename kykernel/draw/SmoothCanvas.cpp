#include "kykernel/draw/SmoothCanvas.h"

namespace draw {
namespace {
ARGB opaque(Ky::stuPixel colour) { return colour.value | 0xFF000000; }
Gdiplus::PointF real(POINT p) { return {float(p.x), float(p.y)}; }
}  // namespace

void SmoothCanvas::stroke(std::span<const platform::RealPoint> up, Ky::stuPixel colour, int width) {
    stroke_.clear();
    for (const platform::RealPoint p : up) stroke_.push_back({p.x - 0.5, target_.GetHeight() - 0.5 - p.y});
    const Gdiplus::Pen pen(opaque(colour), static_cast<float>(width));
    graphics_.DrawStroke(&pen, stroke_);
}

void SmoothCanvas::strokeOutline(std::span<const platform::RealPoint> up, Ky::stuPixel colour) {
    std::vector<Gdiplus::PointF> points;
    for (const platform::RealPoint p : up) points.push_back({float(p.x - 0.5), float(target_.GetHeight() - 0.5 - p.y)});
    const Gdiplus::SolidBrush brush(opaque(colour));
    graphics_.FillPolygon(&brush, points.data(), static_cast<int>(points.size()), Gdiplus::FillModeAlternate);
}

void SmoothCanvas::character(const Contours& down, Ky::stuPixel colour, bool isCut) {
    if (isCut) return ContextCanvas::character(down, colour, isCut);
    enum : BYTE { start = 0, curve = 3 };
    std::vector<Gdiplus::PointF> points;
    std::vector<BYTE> types;
    for (std::size_t i = 0; i < down.size(); ++i)
        for (const POINT& p : down[i]) {
            points.push_back(real(p));
            types.push_back(&p == &down[i][0] ? start : curve);
        }
    const Gdiplus::GraphicsPath path(points.data(), types.data(), static_cast<int>(points.size()),
                                     Gdiplus::FillModeWinding);
    const Gdiplus::SolidBrush brush(opaque(colour));
    graphics_.FillPathWithEdge(&brush, &path);
}

void SmoothCanvas::fontText(const FontCharacter& character, Ky::stuPixel colour) {
    using Record = SpaceData::stuTrueTypePropery;
    const Record& record = character.font;
    const auto isSet = [&](std::uint8_t flag) { return (record.ttFlags & flag) != 0; };
    const float width = float(record.fontWidth), height = float(record.fontHeight);

    CFont font;
    font.CreateFont(-record.fontHeight, 0, 0, 0, isSet(Record::c_bold) ? 700 : 400, FALSE, isSet(Record::c_underline),
                    FALSE, record.charset, 0, 0, 0, record.pitchAndFamily & 0xFF,
                    record.faceName ? record.faceName : L"");
    const Gdiplus::Font face(target_.GetSafeHdc(), font);
    Gdiplus::StringFormat format(Gdiplus::StringFormatFlagsNoClip);
    format.SetAlignment(Gdiplus::StringAlignmentCenter);
    const Gdiplus::SolidBrush brush(opaque(colour));

    // The letters are as large as their contours and stand on the same base line.
    const HDC dc = target_.GetSafeHdc();
    OUTLINETEXTMETRICW metrics{};
    const HGDIOBJ before = SelectObject(dc, font.GetSafeHandle());
    GetOutlineTextMetricsW(dc, sizeof metrics, &metrics);
    SelectObject(dc, before);
    const float down = height - float(metrics.otmAscent);

    // From the font's cell to the character's, which may be slanted and mirrored as well.
    const KtGePoint2d& corner = character.topLeft;
    const KtGeVector2d right = character.bottomRight - character.origin, below = character.origin - corner;
    const Gdiplus::Matrix place(float(right.x) / width, float(right.y) / width, float(below.x) / height,
                                float(below.y) / height, float(corner.x), float(corner.y));
    const UINT state = graphics_.Save();
    graphics_.MultiplyTransform(&place);
    const wchar_t code = static_cast<wchar_t>(record.charCode);
    graphics_.DrawString(&code, 1, &face, {0, down, width, height}, &format, &brush);
    graphics_.Restore(state);
}
}  // namespace draw
