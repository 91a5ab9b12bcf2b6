// What units are drawn on smoothed: strokes, areas and letters from exact points. Up and down say from where rows are
// counted.
#pragma once
#include <map>
#include <string>
#include <tuple>

#include "kykernel/draw/ContextCanvas.h"

namespace kydraw {
struct FontCharacter {
    const SpaceData::stuTrueTypePropery& font;
    KtGePoint2d origin, topLeft, bottomRight;  // of its cell, down
};

class SmoothTarget {
public:
    // The context has a surface.
    explicit SmoothTarget(KyHighQualityDrawCDC& context) : context_(context), graphics_(*context.GetGraphics()) {}
    KyDrawCDC& context() { return context_; }

    void dot(POINT up, Ky::stuPixel colour) { context_.DrawPixel(up.x, up.y, colour); }
    // Between exact points, of which pixel 0 reaches from 0 to 1.
    void stroke(std::span<const platform::RealPoint> up, Ky::stuPixel colour, double width,
                const Gdiplus::Pen::Form& form = Gdiplus::Pen::round);
    // Inside the first loop and outside the others, which are turned upside down for it.
    void area(std::span<Outline> up, DWORD colour);
    // A character: its contours as Bezier curves; as polygons; from the font itself; or its cell, when it is small. The
    // edge makes contours half a pixel wider than letters from the font.
    void letter(const Contours& down, Ky::stuPixel colour);
    void letter(std::span<const Outline> down, Ky::stuPixel colour, bool hasEdge = true);
    void fontLetter(const FontCharacter& character, Ky::stuPixel colour);
    void cell(std::span<const POINT> down, Ky::stuPixel colour);

private:
    struct Letters {
        Gdiplus::Font font;
        float ascent;
    };
    void turn(Outline& points) const;  // upside down
    // The type is that of the points after each figure's first.
    template <class Figures>
    void fillLetter(const Figures& down, BYTE type, Ky::stuPixel colour, bool hasEdge);
    const Letters& lettersOf(const SpaceData::stuTrueTypePropery& character);

    KyHighQualityDrawCDC& context_;
    Gdiplus::Graphics& graphics_;
    // By height, style, character set, pitch and family, and face: a copy, since the host may end the text meanwhile.
    std::map<std::tuple<int, int, BYTE, int, std::wstring>, Letters, std::less<>> letters_;
    Outline stroke_;
};
}  // namespace kydraw
