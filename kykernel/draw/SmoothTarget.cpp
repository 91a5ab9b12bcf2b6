#include "kykernel/draw/SmoothTarget.h"

namespace kydraw {
static constexpr BYTE kStart = 0, kLine = 1, kCurve = 3;  // the points of a path

void SmoothTarget::stroke(std::span<const platform::RealPoint> up, Ky::stuPixel colour, double width,
                          const Gdiplus::Pen::Form& form) {
    stroke_.assign(up.begin(), up.end());
    turn(stroke_);
    const Gdiplus::Pen pen(colour.opaque(), static_cast<float>(width), form);
    graphics_.DrawStroke(&pen, stroke_);
}

void SmoothTarget::area(std::span<Outline> up, DWORD colour) {
    for (Outline& loop : up) turn(loop);
    const Gdiplus::SolidBrush brush(colour);
    graphics_.FillFigures(&brush, up);
}

void SmoothTarget::turn(Outline& points) const {
    for (platform::RealPoint& p : points) p = {p.x - 0.5, context_.GetHeight() - 0.5 - p.y};
}

void SmoothTarget::letter(const Contours& down, Ky::stuPixel colour) { fillLetter(down, kCurve, colour, true); }
void SmoothTarget::letter(std::span<const Outline> down, Ky::stuPixel colour, bool hasEdge) {
    fillLetter(down, kLine, colour, hasEdge);
}

template <class Figures>
void SmoothTarget::fillLetter(const Figures& down, BYTE type, Ky::stuPixel colour, bool hasEdge) {
    std::vector<Gdiplus::PointF> points;
    std::vector<BYTE> types;
    for (std::size_t i = 0; i < down.size(); ++i)
        for (const auto& p : down[i]) {
            points.push_back({float(p.x), float(p.y)});
            types.push_back(&p == &down[i][0] ? kStart : type);
        }
    const Gdiplus::GraphicsPath path(points.data(), types.data(), static_cast<int>(points.size()),
                                     Gdiplus::FillModeWinding);
    const Gdiplus::SolidBrush brush(colour.opaque());
    hasEdge ? graphics_.FillPathWithEdge(&brush, &path) : graphics_.FillPath(&brush, &path);
}

const SmoothTarget::Letters& SmoothTarget::lettersOf(const SpaceData::stuTrueTypePropery& character) {
    using Record = SpaceData::stuTrueTypePropery;
    const int style = character.ttFlags & (Record::c_bold | Record::c_underline);
    const wchar_t* const face = character.faceName ? character.faceName : L"";
    const std::tuple key(character.fontHeight, style, character.charset, character.pitchAndFamily, face);
    if (const auto known = letters_.find(key); known != letters_.end()) return known->second;

    CFont font;
    font.CreateFont(-character.fontHeight, 0, 0, 0, style & Record::c_bold ? 700 : 400, FALSE,
                    (style & Record::c_underline) != 0, FALSE, character.charset, 0, 0, 0,
                    character.pitchAndFamily & 0xFF, face);
    const HDC dc = context_.GetSafeHdc();
    OUTLINETEXTMETRICW metrics{};
    const HGDIOBJ before = SelectObject(dc, font.GetSafeHandle());
    GetOutlineTextMetricsW(dc, sizeof metrics, &metrics);
    SelectObject(dc, before);
    return letters_.emplace(key, Letters{Gdiplus::Font(dc, font), float(metrics.otmAscent)}).first->second;
}

void SmoothTarget::fontLetter(const FontCharacter& character, Ky::stuPixel colour) {
    const auto& record = character.font;
    const float width = float(record.fontWidth), height = float(record.fontHeight);
    const Letters& letters = lettersOf(record);
    Gdiplus::StringFormat format(Gdiplus::StringFormatFlagsNoClip);
    format.SetAlignment(Gdiplus::StringAlignmentCenter);
    const Gdiplus::SolidBrush brush(colour.opaque());

    // From the font's cell to the character's, which may be slanted and mirrored as well.
    const KtGePoint2d& corner = character.topLeft;
    const KtGeVector2d right = character.bottomRight - character.origin, below = character.origin - corner;
    const Gdiplus::Matrix place(float(right.x) / width, float(right.y) / width, float(below.x) / height,
                                float(below.y) / height, float(corner.x), float(corner.y));
    const UINT state = graphics_.Save();
    graphics_.MultiplyTransform(&place);
    const wchar_t code = static_cast<wchar_t>(record.charCode);
    // The letters are as large as their contours and stand on the same base line.
    graphics_.DrawString(&code, 1, &letters.font, {0, height - letters.ascent, width, height}, &format, &brush);
    graphics_.Restore(state);
}

void SmoothTarget::cell(std::span<const POINT> down, Ky::stuPixel colour) {
    CPen pen(PS_SOLID, 1, colour.colourRef());
    CBrush brush(colour.colourRef());
    CPen* const oldPen = context_.SelectPen(&pen);
    CBrush* const oldBrush = context_.SelectBrush(&brush);
    context_.Polygon(down.data(), static_cast<int>(down.size()));
    context_.SelectBrush(oldBrush);
    context_.SelectPen(oldPen);
}
}  // namespace kydraw
