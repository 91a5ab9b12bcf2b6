#include "kykernel/draw/ExactPainter.h"

#include <algorithm>

#include "inc/KernelData.h"
#include "kybase/KyBase.h"
#include "kykernel/draw/PixelFit.h"
#include "kykernel/draw/Quarters.h"

namespace draw {
using platform::RealPoint;

// ---- Lines ---------------------------------------------------------------------------------------------------------

void ExactPainter::line(const Coords<unsigned>& ends, const Job& job) {
    exactMap_.exactUp(ends, exact_);
    stroke(exact_, job);
}

void ExactPainter::runs(const Run* first, const Job& job) {
    for (const Run* run = first; run; run = run->next) {
        exactMap_.exactUp(Coords<unsigned>{run->count, run->x, run->y}, exact_);
        stroke(exact_, job);
    }
}

// Pieces that meet end to end, as the dashes on the chords of a curve, are one stroke. Dots may lie between them.
void ExactPainter::pairs(const Run* first, const Job& job) {
    for (const Run* run = first; run; run = run->next) {
        KY_ASSERT(run->count % 2 == 0);
        const auto isSame = [run](unsigned i, unsigned k) { return run->x[i] == run->x[k] && run->y[i] == run->y[k]; };
        exactMap_.exactUp(Coords<unsigned>{run->count, run->x, run->y}, exact_);
        std::size_t start = 0, end = 0;  // of the stroke that is gathered, in the list itself
        const auto finish = [&] {
            if (start < end) stroke({&exact_[start], end - start}, job);
            start = end;
        };
        bool hasDots = false;
        for (unsigned i = 0, last = 0; i + 1 < run->count; i += 2) {
            if (isSame(i, i + 1)) {
                hasDots = true;
                continue;
            }
            if (!isSame(last, i)) finish();
            exact_[end++] = exact_[i], exact_[end++] = exact_[i + 1];
            last = i + 1;
        }
        finish();
        if (hasDots) dots(*run, job);
    }
}

// Where a piece ends there is paint already; a dot on it would stand out.
void ExactPainter::dots(const Run& run, const Job& job) {
    const auto at = [&run](unsigned i) { return std::pair(run.x[i], run.y[i]); };
    std::vector<std::pair<unsigned, unsigned>> ends;
    for (unsigned i = 0; i + 1 < run.count; i += 2)
        if (at(i) != at(i + 1)) ends.insert(ends.end(), {at(i), at(i + 1)});
    std::ranges::sort(ends);
    for (unsigned i = 0; i + 1 < run.count; i += 2) {
        if (at(i) != at(i + 1) || std::ranges::binary_search(ends, at(i))) continue;
        const RealPoint dot = exactMap_.exactUp(run.x[i], run.y[i]);
        stroke({&dot, 1}, job);
    }
}

void ExactPainter::quarters(const Job& job) {
    const Quarters curve(
        job, map_, [this](double x, double y) { return exactMap_.exactUp(x, y); },
        [](RealPoint p, double dx, double dy) {
            return RealPoint{p.x + dx, p.y + dy};
        });
    if (!curve.isCurve()) return;
    exact_.clear();
    curve.addAll(exact_);
    stroke(exact_, job);
}

void ExactPainter::stroke(std::span<const RealPoint> up, const Job& job) {
    fitStroke(up, job.width, slack_, fitted_);
    if (fitted_.size() > 1) return target_.stroke(fitted_, job.colour, job.width);
    for (const RealPoint p : fitted_)
        target_.dot({platform::to_int(std::floor(p.x)), platform::to_int(std::floor(p.y))}, job.colour);
}

void ExactPainter::outline(std::span<const POINT> up, Ky::stuPixel colour) {
    const auto middle = [](POINT p) { return RealPoint{p.x + 0.5, p.y + 0.5}; };
    for (std::size_t i = 1; i < up.size(); ++i) {
        const RealPoint side[] = {middle(up[i - 1]), middle(up[i])};
        target_.stroke(side, colour, 1);
    }
}

// ---- Areas ---------------------------------------------------------------------------------------------------------

template <class Number>
void ExactPainter::band(const Coords<Number>& outline, const Job& job) {
    exactMap_.exactUp(outline, exact_);
    if (exact_.size() < 3) return;
    fitOutline(exact_, slack_);
    const auto isInside = [this](RealPoint p) {
        return p.x >= 0 && p.y >= 0 && p.x <= frame_.width && p.y <= frame_.height;
    };
    if (!std::ranges::all_of(exact_, isInside)) cutToFrame(exact_, frame_);
    if (!exact_.empty()) target_.polygon(exact_, job.colour);
}

void ExactPainter::lineFill(const Job& job) {
    const auto& record = job.unit.record<SpaceData::stuPlLineFillPropery>();
    if (KyT::IsZero(pixels(record.width), 1)) return centreLine(record, job);
    band(Coords<unsigned>{record.count, record.x, record.y}, job);
}

void ExactPainter::dashedLineFill(const Job& job) {
    const auto& record = job.unit.record<SpaceData::stuPlDashedLineFillPropery>();
    const bool isThin = pixels(record.width) == 0;
    for (const auto* dash = record.pieces; dash; dash = dash->next) {
        if (isThin)
            centreLine(*dash, job);
        else if (frame_.overlaps(deviceBox(map_, dash->boxX1, dash->boxY1, dash->boxX2, dash->boxY2)))
            band(Coords<unsigned>{dash->count, dash->x, dash->y}, job);
    }
    runs(record.strokes, job.thin());
}

void ExactPainter::arcFill(const Job& job) {
    const auto& arc = job.unit.record<SpaceData::stuPlArcFillPropery>();
    if (pixels(arc.width) != 0) return band(Coords<double>{arc.count, arc.x, arc.y}, job);
    if (arc.centreArc) runs(arc.centreArc->runs, job.thin());
}

void ExactPainter::solidFill(const Job& job) {
    eachArea(job.unit.record<SpaceData::stuSolidFillPropery>(), job.colour, map_, frame_, loops_,
             [this](const SolidArea& area) { target_.area(area); });
}

// ---- Letters -------------------------------------------------------------------------------------------------------

void ExactPainter::character(const Job& job) {
    const auto& record = job.unit.record<SpaceData::stuTrueTypePropery>();
    const double size = map_.length(record.charSize);
    const Cell cell(record);
    if (size <= kUnreadable) return target_.cell(devicePoints(map_, cell, points_), job.colour);
    if (size > frame_.mustClip) return target_.letter(cutContours(record, map_, frame_), job.colour);
    if (KernelData::Instance()->IsSpecialDrawTTT() && (record.faceValue == -1 || size <= record.faceValue)) {
        const Outline corners = deviceOutline(map_, cell);
        const auto corner = [&](int i) { return KtGePoint2d(corners[i].x, corners[i].y); };
        return target_.fontLetter({record, corner(0), corner(1), corner(3)}, job.colour);
    }
    contours_.read(record, map_);
    target_.letter(contours_, job.colour);
}
}  // namespace draw
