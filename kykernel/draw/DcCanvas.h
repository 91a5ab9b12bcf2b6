// The host's device contexts as a canvas, through the draw targets for print, XOR and plain drawing, and blinking.
#pragma once
#include "kykernel/draw/ContextCanvas.h"

namespace kydraw {
class DcCanvas final : public ContextCanvas {
public:
    explicit DcCanvas(KyDrawCDC& target) : ContextCanvas(target) {}
    DcCanvas(const DcCanvas&) = delete;
    DcCanvas& operator=(const DcCanvas&) = delete;
    ~DcCanvas() override;
    void begin(const Ky::stuLineGraphProperty& property, Ky::stuPixel colour) override;
    void thin(std::span<const POINT> up, Ky::stuPixel colour) override;
    void centreLine(std::span<const POINT> up, Ky::stuPixel colour, int width) override;
    void text(std::span<const POINT> up, Ky::stuPixel colour) override;
    void wideLines(std::span<const POINT> down, Ky::stuPixel colour, int width) override;
    void thinQuarters(std::span<const Points> up, Ky::stuPixel colour) override;
    void area(const SolidArea& area) override;
    bool hasLetters() const override { return !isHostsOwn(); }
    // Something of smoothed letters would show round those that blink.
    bool addsEdges() const override { return target_.GetDrawType() == kBlink; }
    void letter(std::span<const Outline> down, Ky::stuPixel colour) override;

private:
    static constexpr int kBlink = 3;
    // The target may have colours of its own.
    COLORREF penColour(Ky::stuPixel) const override { return target_.GetUnitColor(); }
    void outlined(const SolidArea& area);  // in its own colour
    void join(std::span<const POINT> up, CPen& pen);
    bool isHostsOwn() const { return target_.GetDrawType() == 0; }  // a target that the host derived itself

    const Ky::stuLineGraphProperty* property_ = nullptr;
    Ky::stuLineGraphProperty recoloured_;
};
}  // namespace kydraw
