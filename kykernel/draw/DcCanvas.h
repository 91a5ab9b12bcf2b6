// The host's device contexts as a canvas, through the draw targets for print, XOR and plain drawing, and blinking.
#pragma once
#include <typeinfo>

#include "kykernel/draw/ContextCanvas.h"

namespace kydraw {
class DcCanvas final : public ContextCanvas {
public:
    // isSmooth: the view, over which the units may blink.
    explicit DcCanvas(KyDrawCDC& target, bool isSmooth = false) : ContextCanvas(target), isSmooth_(isSmooth) {}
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
    // A class that a host derives may write a file, where curves stay smooth.
    bool hasLetters() const override {
        const std::type_info& type = typeid(target_);
        return type == typeid(KyPrintDC) || type == typeid(KyDrawCDCEx) || isBlinking();
    }
    // Letters that are too small to read are boxes in the view, and blink as these.
    bool smallBox(POINT upFrom, POINT upTo, Ky::stuPixel colour) override;
    bool smallCell(std::span<const POINT> down, Ky::stuPixel colour) override;
    // Something of smoothed letters would show round those that blink. XOR would take away what edges cover.
    bool addsEdges() const override { return isBlinking() && isSmooth_ && !isXor(); }
    void letter(std::span<const Outline> down, std::span<const Outline> underline, Ky::stuPixel colour) override;

private:
    // The target may have colours of its own.
    COLORREF penColour(Ky::stuPixel) const override { return target_.GetUnitColor(); }
    void blinking(const SolidArea& area);
    void opaque(SolidArea area, std::span<const Outline> outlined, double width = 1);  // in its own colour
    void join(std::span<const POINT> up, CPen& pen);
    bool isBlinking() const { return typeid(target_) == typeid(KyTwinkeDrawDC); }
    bool isHostsOwn() const { return target_.GetDrawType() == 0; }  // a target that the host derived itself

    const bool isSmooth_;
    const Ky::stuLineGraphProperty* property_ = nullptr;
    Ky::stuLineGraphProperty recoloured_;
};
}  // namespace kydraw
