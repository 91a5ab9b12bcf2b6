// The kinds that are drawn as areas.
#include "kybase/KyBase.h"
#include "kykernel/draw/PixelFit.h"
#include "kykernel/draw/UnitPainter.h"

namespace draw {
void UnitPainter::polygon(const Points& points, const Job& job, bool hasEdge) {
    if (points.size() >= 3) canvas_.polygon(points, job.colour, hasEdge);
}

// Of a wide line or arc on a smooth canvas.
template <class Number>
void UnitPainter::smoothOutline(const Coords<Number>& outline, const Job& job) {
    exact_.clear();
    for (unsigned i = 0; i < outline.count; ++i) exact_.push_back(map_.exactUp(outline.x[i], outline.y[i]));
    if (exact_.size() < 3) return;
    fitOutline(exact_, slack_);
    const auto isInside = [this](platform::RealPoint p) {
        return p.x >= 0 && p.y >= 0 && p.x <= frame_.width && p.y <= frame_.height;
    };
    if (!std::ranges::all_of(exact_, isInside)) cutToFrame(exact_, frame_);
    if (!exact_.empty()) canvas_.strokeOutline(exact_, job.colour);
}

// What a wide segment is at small scales.
template <class Band>
void UnitPainter::centreLine(const Band& band, const Job& job) {
    const unsigned x[] = {band.lineX1, band.lineX2}, y[] = {band.lineY1, band.lineY2};
    if (band.lineX1 != SpaceData::c_uiInvalidCoordinateValue) line({2, x, y}, job.thin());
}

void UnitPainter::lineFill(const Job& job) {
    const auto& band = job.unit.record<SpaceData::stuPlLineFillPropery>();
    if (KyT::IsZero(pixels(band.width), 1)) return centreLine(band, job);
    if (canvas_.isSmooth()) return smoothOutline(Coords<unsigned>{band.count, band.x, band.y}, job);
    const RECT box = deviceBox(map_, job.unit.x1, job.unit.y1, job.unit.x2, job.unit.y2);
    polygon(deviceBand(map_, frame_, box, {band.count, band.x, band.y}), job);
}

void UnitPainter::dashedLineFill(const Job& job) {
    const auto& record = job.unit.record<SpaceData::stuPlDashedLineFillPropery>();
    const bool isThin = pixels(record.width) == 0;
    for (const auto* dash = record.pieces; dash; dash = dash->next) {
        if (isThin) {
            centreLine(*dash, job);
            continue;
        }
        const RECT box = deviceBox(map_, dash->boxX1, dash->boxY1, dash->boxX2, dash->boxY2);
        if (!frame_.overlaps(box)) continue;
        if (canvas_.isSmooth()) {
            smoothOutline(Coords<unsigned>{dash->count, dash->x, dash->y}, job);
            continue;
        }
        // A dash of a pixel would vanish without its edge.
        const POINT from = map_.up(dash->lineX1, dash->lineY1), to = map_.up(dash->lineX2, dash->lineY2);
        const double dx = double(to.x) - from.x, dy = double(to.y) - from.y;
        polygon(deviceBand(map_, frame_, box, {dash->count, dash->x, dash->y}), job, dx * dx + dy * dy <= 2);
    }
    runs(record.strokes, job.thin());
}

void UnitPainter::arcFill(const Job& job) {
    const auto& arc = job.unit.record<SpaceData::stuPlArcFillPropery>();
    if (pixels(arc.width) != 0 && canvas_.isSmooth())
        return smoothOutline(Coords<double>{arc.count, arc.x, arc.y}, job);
    if (pixels(arc.width) != 0)
        return polygon(truncated(deviceLoop(map_, frame_, {{arc.count, arc.x, arc.y}, arc.inSpace != 0},
                                            arc.maxX - arc.minX, arc.maxY - arc.minY)),
                       job);
    if (arc.centreArc) runs(arc.centreArc->runs, job.thin());
}

void UnitPainter::solidFill(const Job& job) {
    enum : unsigned { boundary, hole };
    constexpr double kSliver = 2.0;  // pixels
    const auto& record = job.unit.record<SpaceData::stuSolidFillPropery>();
    std::optional<COLORREF> background;
    if (record.useBackground) background = map_.background();

    for (const auto* outer = record.loops; outer; outer = outer->next) {
        if (outer->loopValue > hole) continue;
        loops_.clear();
        if (!loops_.add(map_, frame_, *outer)) continue;  // its holes are areas of their own

        const double width = map_.length(double(outer->boxX2) - outer->boxX1);
        const double height = map_.length(double(outer->boxY2) - outer->boxY1);
        const bool isHole = outer->loopValue == hole;
        while (!isHole && outer->next && outer->next->loopValue == hole)
            loops_.add(map_, frame_, *(outer = outer->next));
        canvas_.area({loops_.all(), job.colour, background, record.alpha, std::min(width, height) <= kSliver,
                      record.outline != 0, isHole, std::max(width, height) > frame_.mustClip});
    }
}
}  // namespace draw
