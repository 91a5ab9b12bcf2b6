// Draws units on the smoothed target, from exact points: lines, areas and letters.
#pragma once
#include "kykernel/draw/PixelFit.h"
#include "kykernel/draw/SmoothTarget.h"
#include "kykernel/draw/UnitPainter.h"

namespace kydraw {
class ExactPainter final : public UnitPainter {
public:
    ExactPainter(const LayerRules& rules, const ExactMap& map, const Frame& frame, SmoothTarget& target)
        : UnitPainter(rules, map, frame, target.context(), true), exactMap_(map), target_(target) {}
    void dot(const Job& job) override;

private:
    void line(const Coords<unsigned>& ends, const Job& job) override;
    void pairs(const Run* first, const Job& job) override;
    void runs(const Run* first, const Job& job) override;
    void text(const Run* first, const Job& job) override { runs(first, job.thin()); }
    void quarters(const Job& job) override;
    void lineFill(const Job& job) override;
    void dashedLineFill(const Job& job) override;
    void arcFill(const Job& job) override;
    void solidFill(const Job& job) override;
    void character(const Job& job) override;
    void outline(std::span<const POINT> up, Ky::stuPixel colour) override;

    void pieces(Outline& points, const Job& job);  // between each two of them
    void thinDashes(std::span<platform::RealPoint> pieces, const Job& job);
    void thinDash(std::span<const platform::RealPoint> up, const Job& job);
    // Points are as exact as the slack.
    bool isDot(std::span<const platform::RealPoint> up) const { return isWithin(up, 1 + slack_); }
    void dot(platform::RealPoint up, const Job& job);  // as wide as the job
    void stroke(std::span<const platform::RealPoint> up, const Job& job);
    template <class Number>
    void band(const Coords<Number>& outline, const Job& job);  // of a wide segment, dash or arc
    void area(std::span<Outline> loops, DWORD colour);         // the colour's high byte is its alpha

    const ExactMap& exactMap_;
    // Points are stored in whole logic units: lines within so many pixels of it are level or upright.
    const double slack_ = std::min(map_.length(1.5), 0.01);
    SmoothTarget& target_;
    Outline exact_, fitted_;                             // of one unit, and of one stroke
    std::vector<std::span<platform::RealPoint>> lines_;  // of thin dashes
    Points points_;
    Contours contours_;
    Loops loops_;
};
}  // namespace kydraw
