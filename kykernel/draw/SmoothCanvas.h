// The anti-aliased target as a canvas.
#pragma once
#include <map>
#include <string>
#include <tuple>

#include "kykernel/draw/ContextCanvas.h"

namespace draw {
class SmoothCanvas final : public ContextCanvas {
public:
    // The target has a surface.
    explicit SmoothCanvas(KyHighQualityDrawCDC& target) : ContextCanvas(target), graphics_(*target.GetGraphics()) {}
    bool isSmooth() const override { return true; }
    void stroke(std::span<const platform::RealPoint> up, Ky::stuPixel colour, int width) override;
    void strokeOutline(std::span<const platform::RealPoint> up, Ky::stuPixel colour) override;
    void area(const SolidArea& area) override { blendArea(graphics_, area); }
    void character(const Contours& down, Ky::stuPixel colour) override;
    void cutCharacter(std::span<const Outline> down, Ky::stuPixel colour) override;
    bool smallCell(std::span<const POINT> down, Ky::stuPixel colour) override {
        return polygon(down, colour, true), true;
    }
    void fontText(const FontCharacter& character, Ky::stuPixel colour) override;

private:
    struct Letters {
        Gdiplus::Font font;
        float ascent;
    };
    // Points and types are those of a path.
    void fillCharacter(const std::vector<Gdiplus::PointF>& points, const std::vector<BYTE>& types, Ky::stuPixel colour);
    const Letters& lettersOf(const SpaceData::stuTrueTypePropery& character);

    Gdiplus::Graphics& graphics_;
    // By height, style, character set, pitch and family, and face: a copy, since the host may end the text meanwhile.
    std::map<std::tuple<int, int, BYTE, int, std::wstring>, Letters, std::less<>> letters_;
    platform::Figure stroke_;
};
}  // namespace draw
